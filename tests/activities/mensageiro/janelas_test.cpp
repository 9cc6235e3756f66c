/*
 * Drives real windows and the document lookup against a test database, checking what reaches the
 * tables, the screen and the disk. Each test inserts its rows, opens a form, acts through
 * simulated keys and clicks, then compares query results or visible texts. TRobo is told which
 * message to expect before the action that raises it, so the order of those pairs matters. The
 * last two tests share one set of rows, first asking for the documents behind a reference and then
 * choosing among them in a popup.
 */
#include <gmock/gmock.h>

#include <QApplication>
#include <QTest>

#include "activities/organizador/equipe.h"
#include "activities/rapida/megafone.h"
#include "activities/responsabilidades/responsabilidades.h"
#include "activities/vinculos/acesso_modulo.h"
#include "activities/vinculos/referencia.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using AtividadeRapida = TTesteDeAtividades;
using Responsabilidades = TTesteDeAtividades;

TEST_F(AtividadeRapida, ARefusalOrAFailureKeepsTheTextsAndASaveClearsThem) {
    DefineInterruptor("ostrelareplicarprazo", false);
    TTorvicMegafone form;
    TRobo robo;
    // Each round presses the button before filling the field, so the refusals must come in the
    // order title, responsible, description. Texts from earlier rounds have to survive, or the
    // same refusal would return.
    for (const auto& [recusa, campo, texto] :
         {std::tuple{"Título da atividade não", "Título da Atividade", "Caixa d'água"},
          {"Responsável não pode", "Responsável", "BRUNO"},
          {"Descrição não pode", "Descrição", " Ver o 'cano' "}}) {
        robo.Ok(recusa);
        Clica(form, "Siga");
        // An open popup grabs keyboard and mouse input, so a list left by the refusal would get in
        // the way of the next steps.
        if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
        DefineTextoDoControle(ControleDe(form, campo), texto);
    }
    // Part of a name picks the colleague, or the task would go to nobody.
    Foco(ControleDe(form, "Título da Atividade"));
    // Focus was put on the title first so that this call really moves it and brings up the list of
    // colleagues.
    Foco(ControleDe(form, "Responsável"));
    // An ASSERT, because the next line dereferences the popup.
    ASSERT_TRUE(EsperaAte([] { return QApplication::activePopupWidget() != nullptr; }));
    Digita(*QApplication::activePopupWidget(), "BRU\n");
    Clica(form, "Privado - Apenas envolvidos");
    SalvaPng(form, "atividade_rapida");

    // The title now matches a customer of MARIANA, and without the right the save is refused. The
    // row is deleted afterwards so that the same title can pass.
    Sql("insert into cliente (fantasia,vendedor) values ('Caixa d''água','MARIANA')");
    DefineDireito("cliveroutrovendedor", false);
    robo.Ok("é de outra empresa ou de outro vendedor");
    Clica(form, "Siga");
    Sql("delete from cliente");

    // The trigger makes the database itself reject the insert, a failure the form's own checks
    // cannot foresee. The texts must survive it, since the next click saves without retyping.
    Sql("create trigger recusa before insert on andamat for each row signal sqlstate '45000'");
    robo.Ok("Erro");
    Clica(form, "Siga");
    Sql("drop trigger recusa");
    robo.Ok("Atividade Registrada");
    Clica(form, "Siga");
    // ElementsAre demands exactly one row, so anything left by the failed attempt would show here.
    // The description was entered as " Ver o 'cano' " and is stored without its outer spaces.
    EXPECT_THAT(
        Linhas("select numero,setor,empresa,privado,cliente,contato,assunto,resumoproblema,prioridade,"
               "responsavel,problema,prazoconclusao=inicio from atendcli"),
        ElementsAre(numero_ + "|Financeiro|MATRIZ|T|Caixa d'água|ANA|Fast job|Fast job|Urgente|BRUNO|Ver o 'cano'|1"));
    // One save writes two steps: the creator's has a prazo (0) and the responsible's has none (1).
    EXPECT_THAT(
        Linhas("select atendente,andamento,prazo is null from andamat"),
        ElementsAre("ANA|<- Criador -> \r\nVer o 'cano'|0", "BRUNO|<- Responsável Atenção -> \r\nVer o 'cano'|1"));
    EXPECT_TRUE(form.close());
}

TEST_F(AtividadeRapida, AnEnterTooManySendsNothingThatIsGivenUp) {
    TTorvicMegafone form;
    for (const auto& [campo, texto] :
         {std::pair{"Título da Atividade", "Caixa"}, {"Responsável", "BRUNO"}, {"Descrição", "Confira o caixa do Rui"}})
        DefineTextoDoControle(ControleDe(form, campo), texto);
    TRobo robo;
    // Return takes the question's default answer, which must discard the texts: the count below
    // stays 0.
    robo.Janela("grava", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Return); });
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(Valor("select count(*) from atendcli"), "0");
}

TEST_F(Responsabilidades, ListsTheUsersOwnAndFetchesAProcedure) {
    const auto totais = [] { return TextoDaJanela(*std::make_unique<TFrmTcAtividade>()); };
    // With no activities the percentage must still read 0,00 instead of dividing by zero.
    EXPECT_TRUE(totais().contains("Qtde =0 com Procedimento =0 Concluído = 0,00 %"));
    Sql("insert into icatividade (recno,nomeatividade,descricaoatividade,linkbrisapdf) values "
        "(71,'Fechar o caixa','Conte tudo','x'),(72,'Abrir a loja','Chegue cedo',null),(73,'Cobrar','',''),"
        "(74,'De outro','','x')");
    // Activity 74 goes to seller 9 and the other three to the current user, so it must stay out of
    // the list.
    Sql(
        {"insert into vendedoratividade (id_vendedor,id_atividade) select if(recno=74,9,?),recno from icatividade "
         "where recno>70",
         IdDeAna});
    TFrmTcAtividade form;
    Ativa(form);
    SalvaPng(form, "responsabilidades");
    auto* grade = ControleDe<TGrade>(form);
    EXPECT_THAT(TextosDaColuna(grade, "nomeatividade"), ElementsAre("Abrir a loja", "Cobrar", "Fechar o caixa"));
    // Null and empty links both count as no procedure, leaving activity 71 alone: 1 of 3 is 33,33
    // %.
    EXPECT_TRUE(TextoDaJanela(form).contains("Qtde =3 com Procedimento =1 Concluído = 33,33 %"));

    TRobo robo;
    robo.Ok("não existe Procedimento para [Abrir a loja]");
    DuploClique(grade, 0, "nomeatividade");

    const TServidorFtp ftp;
    const TContaFtp conta = ftp.Conta();
    // The three-argument arg() fills the places in one pass, so a percent sign in the password is
    // not mistaken for another place.
    GravaArquivo(CaminhoPrograma("servicos.ini"), QString("[downloads]\nendereco=%1\nusuario=%2\nsenha=\"%3\"\n")
                                                      .arg(conta.Endereco, conta.Usuario, conta.Senha)
                                                      .toUtf8());
    GravaArquivo(ftp.Caminho("pdf71.pdf"), "procedimento");
    AdicionaAoZip(ftp.Caminho("public/procedimentos/pdf/pdf71.zip"), {{ftp.Caminho("pdf71.pdf")}});
    // There is no viewer here.
    robo.Ok("não foi possível abrir o arquivo");
    // Row 2 is "Fechar o caixa", recno 71. Its link is just "x", while the archive fetched is
    // pdf71.zip, named after the recno.
    DuploClique(grade, 2, "linkbrisapdf");
    // The file must be unpacked in the program's folder even though opening it failed.
    EXPECT_EQ(LeArquivo(CaminhoPrograma("procedimentos/pdf/pdf71.pdf")), "procedimento");
    EXPECT_EQ(ControleDe<TMemo>(form)->Texto(), "Conte tudo");
}

// The rows collide on purpose: one number exists in two companies or two tables, and recno 6 is in
// both os and producao, so a lookup by the wrong key gives a visibly wrong answer.
class DocumentosDaReferencia : public TTesteComUsuario {
protected:
    DocumentosDaReferencia() {
        Sql("insert into recpag (recno) values (1234)");
        Sql("insert into venda (recno,empresa,numero) values (1,'FILIAL','VN-000123/26'),(2,'MATRIZ','VN-000123/26'),"
            "(3,'MATRIZ','001-CP-000009'),(4,'MATRIZ','PV0007')");
        Sql("insert into os (recno,empresa,numero) values (5,'MATRIZ','OR-000045/26'),(6,'MATRIZ','OS-000010/26')");
        Sql("insert into producao (recno,empresa,numero) values (6,'MATRIZ','OR-000046/26'),"
            "(8,'MATRIZ','OR-000045/26'),(9,'MATRIZ','OP-000001/26')");
        GravaSql("insert into projeto (recno) values (7)");
        GravaSql("insert into sindicatolicitacao (recno) values (7)");
    }
};

TEST_F(DocumentosDaReferencia, EachFormNamesItsRecords) {
    // Achados lists type and recno in the order found, and is empty when nothing matches. The
    // company decides between equal numbers, as VN-000123/26 gives 2 for MATRIZ, yet 001-CP-000009
    // is found from FILIAL although its row belongs to MATRIZ.
    const struct {
        const char *Referencia, *Empresa, *Achados;
    } casos[] = {
        {"FIN=[1234]", "", "Financeiro 1234"},
        {"boleto cob=[ 1.234 ]-F", "MATRIZ", "Financeiro 1234"},
        {"FIN=[1235]", "", ""},
        {"FIN=[]1234", "", ""},
        {"PRJ=[7] LIC=[7]", "", "Projeto 7, sindicatolicitacao 7"},
        {"VN-000123/26", "MATRIZ", "Movimento 2"},
        {"VN-000123/26", "", "Movimento 1"},
        {"001-CP-000009", "FILIAL", "Movimento 3"},
        {"PV0007", "", "Movimento 4"},
        {"OP-000001/26", "", "Produção 9"},
        {"OR-000045/26", "", "Orçamento 5, Oficina 5"},
        {"OR-000045/26", "MATRIZ", "Produção 8, Orçamento 5, Oficina 5"},
        {"OR-000046/26", "MATRIZ", "Produção 6"},  // and not the service order that has the same recno
        {"OS-000010/26-F2", "", "Ordem de Serviço 6, Oficina 6"},
    };
    for (const auto& caso : casos) {
        QStringList achados;
        for (const TDocumentoVinculado& documento : DocumentosVinculados(caso.Referencia, caso.Empresa))
            achados << documento.Tipo + " " + QString::number(documento.Recno);
        EXPECT_EQ(achados.join(", "), caso.Achados) << caso.Referencia;
    }
}

TEST_F(DocumentosDaReferencia, TheMenuOpensWhatIsChosen) {
    QStringList abertos;
    // The hook is shared by the program and the lambda refers to a local list, so the old value
    // must be back before that list is gone.
    const QScopedValueRollback abertura(Navegacao.AbrirDocumentoVinculado);
    Navegacao.AbrirDocumentoVinculado = [&](const TAberturaDocumento& pedido) {
        abertos << pedido.Tipo + " " + pedido.Documento;
    };
    TForm chamador("Contas");
    Ativa(chamador);
    using enum Qt::Key;
    for (const auto& teclas : std::vector<std::vector<Qt::Key>>{{Key_Escape}, {Key_Down, Key_Return}, {Key_Return}}) {
        // The keys are queued beforehand because the call below waits while its menu is open.
        Depois(&chamador, [teclas] {
            for (const Qt::Key tecla : teclas) QTest::keyClick(QApplication::activePopupWidget(), tecla);
        });
        VerificarModulos("OS-000010/26", {}, &chamador);
    }
    // Of the three rounds one opens a document: Escape cancels, and Return without Down chooses
    // nothing.
    EXPECT_THAT(abertos, ElementsAre("Ordem de Serviço 6"));

    TRobo robo;
    robo.Ok("ANA não foi encontrado nenhum documento relacionado a [NF 12]");
    VerificarModulos("NF 12", {}, &chamador);
}

}  // namespace
}  // namespace torvic
