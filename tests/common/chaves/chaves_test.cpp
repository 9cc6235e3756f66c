/*
 * Checks rights and switches from the stored rows up to what the user sees: the answers of
 * TemDireito, ConfigAtiva and ConfigLocal, locked buttons and the settings tree. Values live both
 * in database tables and in the memory of the session, and several tests make the two differ on
 * purpose to show which one answers. The later tests cover how the tables are brought in line with
 * the definitions and filled from the older text memos. Most expectations there are read back with
 * plain SQL through Le.
 */
#include <gtest/gtest-spi.h>

#include <QPushButton>

#include "common/chaves/arvore.h"
#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/chaves/sincronia.h"
#include "common/chaves/tabela_chaves.h"
#include "platform/widgets/aparencia/icones.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using Chaves = TTesteComUsuario;

// Flattens a result into one line with blanks between the values, so a query of several rows needs
// an "order by" to be comparable.
QString Le(const TSql& sql) {
    return TcDb->Rede.Consulta(sql).Textos().join(' ');
}

TEST_F(Chaves, ARightIsTheUsersOwnAndItsRefusalIsShownOnRequest) {
    EXPECT_TRUE(TemDireito("FornecedorVer", true));
    GravaDireito(1, "fornecedorver", true);
    // Changes the session alone. The row that GravaDireito stored for user 1 stays granted, which
    // is what the reload below brings back.
    DefineDireito("FornecedorVer", false);
    EXPECT_FALSE(TemDireito("fornecedorver"));
    // The expected message is queued before the call that shows it. The call without the second
    // argument, just above, must stay silent.
    TRobo robo;
    robo.Ok("ANA você não tem direito a usar essa função, consulte o administrador");
    EXPECT_FALSE(TemDireito("fornecedorver", true));

    // Loading replaces the rights of the session instead of adding to them: agendaver, which has
    // no stored grant, is gone afterwards.
    CarregaDireitos(1);
    EXPECT_TRUE(TemDireito("fornecedorver"));
    EXPECT_FALSE(TemDireito("agendaver"));
    // A key without a definition fails the running test, so that failure is caught here and has to
    // name the key.
    EXPECT_NONFATAL_FAILURE(TemDireito(QString("sem") + "linha"), "semlinha");
}

TEST_F(Chaves, SwitchesOfTheFirmTheWorkstationAndACompanyAreApart) {
    EXPECT_TRUE(ConfigAtiva("NaoContarNumeracaoNfeNfce"));
    EXPECT_TRUE(ConfigLocal("FinanceiroRecarrega50"));
    // With the row gone, the answer for the firm can come just from what DefineInterruptor sets
    // next.
    TcDb->Rede.Executa("delete from cfblob where nome='calcularicmsretido'");
    DefineInterruptor("calcularicmsretido");
    DefineInterruptor("financeirorecarrega50", false);
    MontaMemoConfigDireito();
    EXPECT_FALSE(ConfigLocal("financeirorecarrega50"));
    EXPECT_TRUE(ConfigAtiva("calcularicmsretido", ""));
    // A company does not inherit the switch of the firm. Its own column in empresa decides, and an
    // unknown company such as OUTRA counts as off although the update touches the whole table.
    EXPECT_FALSE(ConfigAtiva("calcularicmsretido", "MATRIZ"));
    TcDb->Rede.Executa("update empresa set calcularicmsretido='T'");
    EXPECT_TRUE(ConfigAtiva("calcularicmsretido", "MATRIZ"));
    EXPECT_FALSE(ConfigAtiva("calcularicmsretido", "OUTRA"));
}

TEST_F(Chaves, ASwitchChangedElsewhereCountsAtOnceUnlessTheLoginHoldsIt) {
    // Both directions are run so that no default can pass by chance. With ligado true, the table
    // says T throughout: UsarPapelA4 follows it without a reload, while MudaDiaUtil keeps the
    // false set for the session.
    for (const bool ligado : {true, false}) {
        DefineInterruptor("mudadiautil", !ligado);
        TcDb->Rede.Executa({"update cfblob set status=?", ligado ? "T" : "F"});
        EXPECT_EQ(ConfigAtiva("UsarPapelA4"), ligado);
        EXPECT_EQ(ConfigAtiva("MudaDiaUtil"), !ligado);
    }
}

TEST_F(Chaves, ALockedButtonStaysLockedUntilItIsAllowed) {
    QWidget janela;
    auto* botao = new QPushButton(Icone("gravar"), "Gravar", &janela);
    // The cache key identifies the icon's content, so it shows later that the original icon came
    // back and not a lookalike.
    const qint64 icone = botao->icon().cacheKey();
    botao->setToolTip("Grava");
    DefineDireito("fornecedorver", false);
    // "false" comes twice because locking a locked button must neither append the hint again nor
    // take the greyed icon for the original.
    for (const char* chave : {"false", "false", "fornecedorver", ""}) {
        EstadoBotao(botao, chave);
        EXPECT_FALSE(botao->isEnabled());
        EXPECT_EQ(botao->toolTip(), "Grava [você não tem direito]");
        EXPECT_NE(botao->icon().cacheKey(), icone);
    }
    SalvaPng(janela, "botao_sem_direito");
    botao->hide();
    EstadoBotao(botao, "agendaver");
    // isHidden looks at the button itself, whereas isVisible would also depend on its window.
    EXPECT_TRUE(botao->isEnabled() && !botao->isHidden());
    EXPECT_EQ(botao->toolTip(), "Grava");
    EXPECT_EQ(botao->icon().cacheKey(), icone);
}

TEST_F(Chaves, ASyncAddsRelabelsAndDeletesButKeepsEveryChoice) {
    const auto chaves = [](const TDefinicoes& definicoes, TData data) {
        return TTabelaChaves{TcDb->Rede, "cfblob", definicoes, data};
    };
    const TDefinicoes antigas("[A]<B>(Um){um}/F\\\n[A]<B>(Dois){dois}/T\\", TMarcador::Interruptor, "");
    // Against the old list, um gets new labels and a mobile mark and is matched despite its
    // capitals, dois disappears and tres is new.
    const TDefinicoes novas("[A]<B>(C)|Novo!{UM}/F\\ &VM\n[A]<B>(Três){tres}/T\\", TMarcador::Interruptor, "");
    const TData data(2023, 4, 27);
    TcDb->Rede.Executa("truncate cfblob");
    chaves(antigas, data).Sincroniza();
    // Puts um on T, against its default F, so that a sync which reset choices would be noticed.
    TcDb->Rede.Executa("update cfblob set status='T'");
    EXPECT_FALSE(chaves(antigas, data).Pendente());
    // Either a later date or other definitions make a sync due; with both unchanged there is
    // nothing to do.
    EXPECT_TRUE(chaves(antigas, data + 1).Pendente());
    EXPECT_TRUE(chaves(novas, data).Pendente());

    // concat_ws skips nulls, so the empty places in "Três///S" also prove that blank columns hold
    // '' and not null.
    const TSql linhas =
        "select concat_ws('/',id_cfblob,nome,status,terciario,quaternario,mobile,testado) from cfblob order by recno";
    const QString antes = Le(linhas);
    // Makes the removal of dois fail in the middle of the sync. The rows must then be as before,
    // without the new label or tres, so the steps have to stand or fall together.
    TcDb->Rede.Executa("create trigger falha before delete on cfblob for each row signal sqlstate '45000'");
    EXPECT_THROW(chaves(novas, data).Sincroniza(), TErroSql);
    EXPECT_EQ(Le(linhas), antes);

    TcDb->Rede.Executa("drop trigger falha");
    chaves(novas, data).Sincroniza();
    EXPECT_EQ(Le(linhas), "1/um/T/C/Novo/VM/S 3/tres/T/Três///S");
    EXPECT_FALSE(chaves(novas, data).Pendente());
}

TEST_F(Chaves, TheChoicesOfAnEarlierVersionAreCarriedOver) {
    TcDb->Rede.Executa("drop table cfblob");
    TcDb->Rede.Executa(
        "update configgeral set configuracao='[a]<b>(c){mudadiautil} [T]\r\n"
        "[a]<b>(d){naocontarnumeracaonfenfce} [F]\r\n[a]<b>(e){extinta} [T]'");
    VerificaCfBlob();
    // extinta was on in the memo but has no definition, so it gets no row.
    EXPECT_EQ(Le("select nome from cfblob where status='T' and (recno<=3 or nome='extinta')"), "mudadiautil");
    EXPECT_EQ(Le("select count(distinct id_cfblob) from cfblob"), QString::number(ConfigBase().Todas().size()));

    TcDb->Rede.Executa(
        "update vendedor set direitos='[a]<b>(c){AgendaVer} [T]\r\n[a]<b>(d){ocorrenciaincluir}' where id_vendedor=1");
    TransfereDireitoAntigo(1);
    ASSERT_TRUE(DireitosDesatualizados(1));
    AtualizaDireitosUsuario(1);
    AtivaPrimeiroAcesso("Otávio", true);
    EXPECT_FALSE(DireitosDesatualizados(1));
    // The null-safe comparison makes a row without id_cfblob count as a mismatch too; with a plain
    // "=" it would slip through.
    EXPECT_EQ(Le("select count(*) from vensenblob where not id_cfblob<=>recno"), "0");
    // The session still has the rights from before the transfer. Just the reload that follows
    // shows the stored ones, where an entry without [T] is off.
    EXPECT_TRUE(TemDireito("fornecedorver"));
    CarregaDireitos(1);
    EXPECT_TRUE(TemDireito("agendaver"));
    EXPECT_FALSE(TemDireito("ocorrenciaincluir"));
    EXPECT_FALSE(TemDireito("fornecedorver"));
}

TEST_F(Chaves, WhereNobodyHasRightsTheFirstSupervisorGetsThemAll) {
    TcDb->Rede.Executa("delete from vensenblob");
    TcDb->Rede.Executa("delete from vendedor");
    TcDb->Rede.Executa(
        "insert into vendedor (id_vendedor,apelido,tipousuario,direitos) values (7,'RUI','VENDEDOR',null),"
        "(8,'ANA','SUPERVISOR',null),(9,'BIA','SUPERVISOR','[a]<b>(c){utilitariodireitos} [T]')");
    const auto administradores = [] {
        for (const int id : {7, 8, 9}) {
            // Each user's rows are cleared right before that user's turn. When 8 is handled, the
            // right of 9 is therefore known from the old memo alone, and it must still keep 8 from
            // becoming administrator.
            TcDb->Rede.Executa({"delete from vensenblob where id_vendedor=?", id});
            TransfereDireitoAntigo(id);
            AtualizaDireitosUsuario(id);
        }
        return Le("select id_vendedor from vensenblob where nome='utilitariodireitos' and status='T'");
    };
    EXPECT_EQ(administradores(), "9");
    // The rows of 9 from the first run would otherwise still count as somebody having rights. Now
    // 7 is passed over as a seller and 8 comes before 9.
    TcDb->Rede.Executa("delete from vensenblob");
    TcDb->Rede.Executa("update vendedor set direitos=''");
    EXPECT_EQ(administradores(), "8");
}

// Draws a branch as text(children) and a leaf as its text with + or - for its state and * if the
// search found it. The root has no text, hence the leading bracket.
QString Desenho(const QTreeWidgetItem* no) {
    if (const auto* folha = dynamic_cast<const TFolhaConfig*>(no))
        return no->text(0) + (folha->Ligada() ? "+" : "-") + (folha->Encontrada() ? "*" : "");
    QStringList filhos;
    for (int i = 0; i < no->childCount(); ++i) filhos << Desenho(no->child(i));
    return no->text(0) + "(" + filhos.join(", ") + ")";
}

TEST_F(Chaves, TheTreeGroupsRowsAndMarksTheSearchedLeaves) {
    TcDb->Rede.Executa("truncate cfblob");
    TcDb->Rede.Executa(
        "insert into cfblob (id_cfblob,principal,secundario,terciario,quaternario,status) values "
        "(250,'Z','B','Juros','','T'),(7,'A','B','Juros','Ver','T'),(8,'A','B','Juros','Liberar juros','F')");
    QTreeWidget arvore;
    // A hit needs the word in the leaf's own label, in any case: Ver is not marked although it
    // hangs under Juros. A row without quaternario becomes a leaf at the level above.
    EXPECT_EQ(MontaArvoreConfig(&arvore, TcDb->Rede, "cfblob", {}, {.Filtro = "JUROS"}), 2);
    EXPECT_EQ(Desenho(arvore.invisibleRootItem()),
              "(A(B(Juros([008] Liberar juros-*, [007] Ver+))), Z(B([250] Juros+*)))");

    // The mark of the chosen row is all that says whether the double click took.
    const QIcon marca = arvore.findItems("[007] Ver", Qt::MatchRecursive).at(0)->icon(0);
    // Styles usually tint an icon in a selected row, which would alter the mark, so both modes
    // must give the same pixels.
    EXPECT_EQ(marca.pixmap(16, QIcon::Selected).toImage(), marca.pixmap(16).toImage());
}

}  // namespace
}  // namespace torvic
