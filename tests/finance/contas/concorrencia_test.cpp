/*
 * Drives the title form TCprContas while the database changes behind it, to see what a save,
 * payment or deletion does with an outdated copy. A test opens the form, lets Sql or a direct call
 * play the other workstation, then clicks a command and looks at the table or at what the form
 * shows. Expected dialogs are announced to robo before the click that raises them. After many of
 * the refusals the form holds the new data, and a repeated click works on that.
 */
#include <sys/socket.h>
#include <sys/un.h>

#include <QDir>

#include "common/sessao/listas.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/edicao.h"
#include "finance/recibo/recibo_novo.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

// The client is renamed from AntesDeGravar, once the save is under way, so a check made only at
// its start would let ACME into the row. The single APEX at the end also shows that the two
// refused saves inserted nothing, as group_concat would list their rows too.
TEST_F(Edicao, ANewTitleDoesNotTakeANameChangedAfterItsChecks) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    robo.Ok("nome da empresa não cadastrado");
    Clica(form, "Salvar");
    Sql("update empresa set descricao='MATRIZ' where descricao='SEDE'");
    {
        // As while one of the questions is open.
        const auto renomeia = form.RecPag().AntesDeGravar.Inscreve(
            [] { Sql("update cliente set fantasia='APEX' where fantasia='ACME'"); });
        robo.Ok("[ACME] não consta no cadastro");
        Clica(form, "Salvar");
    }
    form.RecPag()["cliente"] = "APEX";
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(cliente) from recpag"), "APEX");
}

/// Else the clerk was asked to register the client again, and could not enter the payment.
TEST_F(Edicao, ATitleOnShowFollowsTheNamesThatAnotherWorkstationChanged) {
    Lanca({.Cliente = "ACME", .FormaPagamento = "VISA", .ClienteConta = "CAIXA"});
    TCprContas& form = AbreNoPrimeiro();
    Sql("update cliente set fantasia='APEX' where fantasia='ACME'");
    Sql("update conta set clienteconta='COFRE' where clienteconta='CAIXA'");
    Sql("update formapag set descricao='CIELO' where descricao='VISA'");
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    Sql("update cliente set empresa='SEDE'");
    Sql("update recpag set cliente='APEX',clienteconta='COFRE',formapagamento='CIELO',empresa='SEDE'");
    // Only the client and the company are entered in renome; the account and the payment form are
    // renamed without a trace there, yet all four new names must survive the save.
    Sql("insert into renome (campo,antigo,novo,momento) values ('cliente','ACME','APEX',now()),"
        "('empresa','MATRIZ','SEDE',now())");
    form.RecPag().Edita();
    form.RecPag()["datapagamento"] = HojeDoTeste;
    form.RecPag()["valorreal"] = 100;
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws(' ',valorreal,cliente,clienteconta,formapagamento,empresa) from recpag"),
              "100.0000 APEX COFRE CIELO SEDE");
    EXPECT_EQ(form.TituloAtual().Cliente, "APEX");
}

/// What is sent to the server still arrives, but no answer comes back on the connections now open.
void EnsurdeceConexoes() {
    for (const QString& descritor : QDir("/proc/self/fd").entryList(QDir::System | QDir::Files)) {
        sockaddr_un par{};
        socklen_t tamanho = sizeof par;
        // On a descriptor that is not a socket this fails and leaves par as it was, which is why
        // par is cleared anew for each one.
        getpeername(descritor.toInt(), reinterpret_cast<sockaddr*>(&par), &tamanho);
        if (TcDb->Rede.Parametros.Socket == par.sun_path) shutdown(descritor.toInt(), SHUT_RD);
    }
}

TEST_F(Edicao, ACommitWhoseAnswerIsLostEndsTheEditAndReloads) {
    TCprContas& form = Abre();
    // Added after the form was opened, so finding it later proves that the list was read again.
    Lanca({.Documento = "DE FORA"});
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["documento"] = "NOVO";

    robo.Ok("pode ter sido gravada");
    // Junto runs inside the save, so the connections go deaf before the commit is answered.
    Protege([&] { form.Grava({.ComRegras = false, .Junto = [](const TTitulo&) { EnsurdeceConexoes(); }}); });
    EXPECT_FALSE(form.RecPag().EmEdicao());
    // The form cannot know whether the commit went through, so it must not claim Gravado, though
    // the row does turn up in the end.
    EXPECT_NE(form.Status()->Estado(), "Gravado");
    EXPECT_TRUE(form.RecPag().Localiza("documento", "DE FORA"));
    EXPECT_TRUE(EsperaAte([] { return Valor("select count(*) from recpag where documento='NOVO'") == "1"; }));
}

TEST_F(Edicao, ATitleThatAColleaguePutOffIsMovedToNoWorkingDayAfterItsFormerDueDate) {
    DefineInterruptor("mudadiautil");
    for (const TTipoTitulo tipo : {Receber, Recebido}) {
        Sql("delete from recpag where recno>0");
        // 16/03/2024 is a Saturday, a date for mudadiautil to move. The colleague's 20/05/2024
        // must survive a save that changes only the history.
        const TTitulo titulo{.DataVencimento = {2024, 3, 16}};
        tipo == Receber ? Lanca(titulo) : Paga(titulo);
        TCprContas& form = Abre(tipo);
        Sql("update recpag set datavencimento='2024-05-20'");
        Preenche(ControleDe(form, "EHistorico"), "ligar antes");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select concat_ws(' ',datavencimento,historico) from recpag"), "2024-05-20 ligar antes");
    }
}

TEST_F(Edicao, ADifferenceLeavesTheProtocolThatAColleagueTypedMeanwhile) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    // The form read the title before this, so a save that wrote its whole copy back would lose the
    // protocol.
    Sql("update recpag set numeroprotocolo='123'");
    Digita(form, "valorreal", "40");
    robo.Nao("diferença de ( 60,00 )");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat(valorreal,' ',numeroprotocolo) from recpag"), "40.0000 123");
}

TEST_F(Edicao, ATitleSettledElsewhereIsNotReopened) {
    const TTitulo titulo = Lanca();
    TCprContas& form = Abre();
    Preenche(ControleDe(form, "EHistorico"), "ligar amanhã");
    BaixaTitulo(titulo, HojeDoTeste, 100);

    robo.Ok("já foi pago em outra estação: 100,00 em 15/03/2024, por ANA");
    Clica(form, "Salvar");
    // Nothing follows the value: the payment made elsewhere stands, and the history typed here was
    // not written.
    EXPECT_EQ(Valor("select concat(tipo,' ',valorreal,historico) from recpag"), "4 100.0000");
    EXPECT_EQ(form.TituloAtual().Tipo, Recebido);
}

TEST_F(Edicao, AStaleListGetsRoundNeitherAReconciliationNorADifferenceDealtWith) {
    DefineDireito("CprExcluirConciliado", false);
    Paga({.ValorPrevisto = 95});
    TCprContas& form = Abre(Recebido);
    Sql("update recpag set numeroprotocolo='D'");
    robo.Ok("recarregue a lista");
    Clica(form, "Salvar");

    // The user may not delete a reconciled title. The form's copy does not have this SIM yet, so a
    // check on that copy alone would let the deletion through.
    Sql("update recpag set conciliado='SIM'");
    robo.Ok("recarregue a lista");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

/// Told to repeat it, the user would delete the title that has the cursor by then.
TEST_F(Edicao, WhoeverDeletesATitleThatIsGoneIsToldSo) {
    const TTitulo repetido = Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2"});
    TCprContas& form = AbreNoPrimeiro();
    {
        // The event is empty until the block ends, so the deletion is not announced to the open
        // form and its list stays outdated.
        const QScopedValueRollback<TEvento<>> semAviso(TitulosMudaram, {});
        ExcluiComDependentes(repetido);
    }
    robo.Ok("[NF1], registro " + QString::number(repetido.Recno) +
            ", mudou em outra estação: foi excluído. Nada foi gravado.");
    Clica(form, "Excluir");

    TCprContas& outra = AbreNoPrimeiro();
    Sql("update recpag set tipo='8'");
    robo.Ok("mudou em outra estação: foi enviado para fundos perdidos. Nada foi gravado.");
    Clica(outra, "Excluir");
}

/// Or the date typed anew would settle the next client's.
TEST_F(Edicao, WhoeverPaysATitleThatIsGoneIsLeftOnTheClient) {
    const TTitulo pago = Lanca();
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    {
        const QScopedValueRollback<TEvento<>> semAviso(TitulosMudaram, {});
        ExcluiComDependentes(pago);
    }
    Digita(form, "datapagamento", "15/03/2024");
    robo.Ok("foi excluído");
    Clica(form, "Salvar");
    // With the cursor on the client column, whatever is typed next does not land in the payment
    // date of the remaining title.
    EXPECT_TRUE(EsperaAte([&] { return form.RecPag().Total() == 1 && form.Grade().NaColuna("cliente"); }));
}

TEST_F(Edicao, AStaleListDeletesNoTitleWhoseDocumentWasCorrectedMeanwhile) {
    const TTitulo repetido = Lanca({.Documento = "NF10"});
    TCprContas& form = AbreNoPrimeiro();
    Sql({"update recpag set documento='NF11' where recno=?", repetido.Recno});
    robo.Ok("recarregue a lista");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select documento from recpag"), "NF11");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
}

/// Overdue in the list, it is given up unasked, or its client pays interest.
TEST_F(Edicao, NobodySettlesOrGivesUpATitleThatAColleaguePutOffMeanwhile) {
    for (const auto& [tipo, comando] : {std::pair(Receber, "Perdido"), {Pagar, "Não pagar"}, {Receber, "Realizado"}}) {
        Sql("delete from recpag where recno>0");
        // Overdue on the test's date of 15/03/2024, but not once moved to 20/05/2024, so com
        // Atraso has to leave the status after the refusal.
        Lanca({.Tipo = tipo, .DataVencimento = {2024, 1, 10}});
        TCprContas& form = AbreNoPrimeiro(tipo);
        Sql("update recpag set datavencimento='2024-05-20'");
        robo.Ok("recarregue a lista");
        Clica(form, comando);
        EXPECT_EQ(Guardado(Valor("select recno from recpag").toInt()).Tipo, tipo);
        EXPECT_TRUE(EsperaAte([&] { return !form.Status()->Texto().contains("com Atraso"); })) << comando;
    }
}

TEST_F(Edicao, ARefusedPaymentHidesNothingOfWhatAnotherWindowSettledMeanwhile) {
    for (const char* documento : {"1", "2"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    form.RecPag()["valorreal"].Digita("100");
    Sql("update recpag set tipo='4',datapagamento='2024-03-15',valorreal=100 where documento='2'");
    TitulosMudaram();
    Sql("update recpag set datavencimento='2024-05-20' where documento='1'");
    robo.Ok("recarregue a lista");
    Clica(form, "Salvar");
    // Localiza has to come first, since it puts the cursor on title 2 for TituloAtual to read.
    // Either the title has left the list or it is shown as paid; still open would be wrong.
    EXPECT_TRUE(EsperaAte([&] { return !form.RecPag().Localiza("documento", "2") || form.TituloAtual().Pago(); }));
}

TEST_F(Edicao, AStaleListSettlesAndDeletesNothingOfSomebodyWhoGotTheTitleMeanwhile) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    // concat_ws skips nulls, so this text also requires valorreal to be null still: a value there
    // would add a third word.
    const QString guardado = "2 BETA";
    for (const char* comando : {"Excluir", "Realizado", "Conciliado", "Perdido", "Salvar"}) {
        SCOPED_TRACE(comando);
        Sql("delete from recpag");
        Lanca();
        TCprContas& form = AbreNoPrimeiro();
        Sql("update recpag set cliente='BETA'");
        robo.Ok("recarregue a lista");
        Clica(form, comando);
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,cliente,valorreal) from recpag"), guardado);
        EXPECT_EQ(form.TituloAtual().Cliente, "BETA");
    }
}

TEST_F(Edicao, APaymentGoesIntoNoAccountThatAColleagueGaveTheTitleMeanwhile) {
    Sql("insert into conta (clienteconta,ativa) values ('COFRE','S')");
    MostraFilial();
    // The title is given another account, another company, or an account where it had none; the
    // last case repeats the first change but settles through Salvar.
    for (const auto& [antes, empresa, conta, comando] : {std::tuple("CAIXA", "MATRIZ", "COFRE", "Realizado"),
                                                         {"CAIXA", "FILIAL", "CAIXA", "Realizado"},
                                                         {"", "MATRIZ", "COFRE", "Realizado"},
                                                         {"CAIXA", "MATRIZ", "COFRE", "Salvar"}}) {
        Sql("delete from recpag where recno>0");
        Lanca();
        Sql({"update recpag set clienteconta=?", antes});
        TCprContas& form = AbreNoPrimeiro();
        Sql({"update recpag set empresa=?,clienteconta=?", empresa, conta});
        const QString dada = QString(" ") + empresa + ' ' + conta;
        const auto paga = [&, botao = comando] {
            if (botao == QString("Salvar")) form.RecPag()["conciliado"].Digita("SIM");
            Clica(form, botao);
        };
        robo.Ok("recarregue a lista");
        paga();
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,empresa,clienteconta) from recpag"), "2" + dada);
        // Repeated after the refusal, the same command settles the title, type 2 becoming 4, in
        // the company and account that the colleague chose.
        paga();
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,empresa,clienteconta) from recpag"), "4" + dada);
    }

    Sql("delete from recpag where recno>0");
    Lanca({.ClienteConta = "CAIXA"});
    TCprContas& form = Abre();
    Sql("update recpag set clienteconta='COFRE'");
    DuploClique(&form.Grade(), 0, "documento");
    robo.Ok("recarregue a lista");
    Clica(form, "Recibo");
    // By the time the receipt opens, the form must hold COFRE and not the CAIXA it first read.
    robo.Janela<TReciboNovo>([&](TReciboNovo&) { EXPECT_EQ(form.TituloAtual().ClienteConta, "COFRE"); });
    Clica(form, "Recibo");
}

TEST_F(Edicao, NoTitleGetsAnotherCompanysAccountOrNamesakeBecauseAColleagueChangedOneOfThemMeanwhile) {
    // BB belongs to MATRIZ and COFRE to no company, while there is a BETA in both companies. Two
    // changes that are each valid alone could thus leave a title of FILIAL with the account or the
    // client of MATRIZ.
    Sql("insert into conta (clienteconta,empresa,ativa) values ('BB','MATRIZ','S'),('COFRE',null,'S')");
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ'),('BETA','FILIAL')");
    MostraFilial();
    // soONome is a company that was merely renamed, MATRIZ to SETE: the title has not moved, so
    // the user's change must be saved.
    const std::pair<QString, QString> empresa{"empresa", "FILIAL"}, conta{"clienteconta", "BB"},
        cliente{"cliente", "BETA"}, soONome{"empresa", "SETE"};
    for (const auto& [minha, dele] : {std::pair(empresa, conta),
                                      {empresa, cliente},
                                      {conta, empresa},
                                      {cliente, empresa},
                                      {conta, soONome},
                                      {cliente, soONome}}) {
        SCOPED_TRACE(qPrintable(minha.first + ' ' + dele.second));
        Sql("delete from recpag where recno>0");
        Lanca({.ClienteConta = "COFRE"});
        TCprContas& form = AbreNoPrimeiro();
        if (dele == soONome) Sql("update empresa set descricao='SETE' where descricao='MATRIZ'");
        Sql({"update recpag set ?=?", Identificador(dele.first), dele.second});
        const QStringList guardado = ColunasDosTitulos("empresa,cliente,clienteconta");
        // This question comes up while the client is typed, so its answer is queued before Digita;
        // the one about the company is queued for the save.
        if (minha == cliente) robo.Sim("Deseja passá-lo");
        form.RecPag()[minha.first].Digita(minha.second);
        if (minha == empresa) robo.Sim("é outro");
        if (dele != soONome) robo.Ok("recarregue a lista");
        Clica(form, "Salvar");
        // Compared with the row as the colleague left it: equal after a refusal, different when
        // only the name changed and the save went through.
        EXPECT_EQ(ColunasDosTitulos("empresa,cliente,clienteconta") == guardado, dele != soONome);
        Sql("update empresa set descricao='MATRIZ' where descricao='SETE'");
        MontaEmpresasVisiveis();
    }
}

TEST_F(Edicao, ATitleThatAColleagueTookOverLeavesTheListOnceItIsRefused) {
    DefineDireito("cprverusuariologado", false);
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    Lanca({.Documento = "NF1"}), Lanca({.Documento = "NF2"}), Lanca({.Documento = "NF3"});
    TCprContas& form = Abre();
    for (const auto& [documento, coluna, valor] :
         {std::tuple("NF1", "operador", "RUI"), {"NF3", "empresa", "FILIAL"}}) {
        // The row is looked up by document each time, because the first refusal takes NF1 out of
        // the list and can shift the others.
        ClicaCelula(&form.Grade(), TextosDaColuna(&form.Grade(), "documento").indexOf(documento), "documento");
        Sql({"update recpag set ?=? where documento=?", Identificador(coluna), valor, documento});
        robo.Ok("não tem direito a ver");
        Clica(form, "Realizado");
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "documento"), QStringList{"NF2"});
}

TEST_F(Edicao, HalfAPairIsNotWrittenOnceTheOtherHalfWasArchivedMeanwhile) {
    const TTitulo recebido = Paga({.DocumentoAuxiliar = "DOC-1"});
    TCprContas& form = Abre(Recebido);
    Digita(form, "valorreal", "70");
    // Archives the other half of the pair, type 3 with the same auxiliary document and date. The
    // half still in recpag can then be neither changed nor deleted, and its 100 stays.
    Sql("insert into hstconta (tipo,documentoauxiliar,datadocumento) select '3','DOC-1',datadocumento from recpag");
    robo.Ok("está no histórico");
    Clica(form, "Salvar");
    EXPECT_THROW(ExcluiComDependentes(recebido), TErro);
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "100");
    form.RecPag().Cancela();
}

TEST_F(Edicao, DeletingATitleTellsNothingOfWhatAColleaguePostedFromIt) {
    const TTitulo titulo = Lanca();
    // The commission is linked to the title but belongs to RUI, whose entries this user may not
    // see. Deleting the title leaves it in place, and no dialog about it is announced to robo.
    Lanca({.Tipo = ComissaoPagar, .Operador = "RUI", .NovoVinculo = {TParentesco::Comissao, titulo.Identidade}});
    DefineDireito("cprverusuariologado", false);
    TCprContas& form = Abre();
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select group_concat(operador) from recpag"), "RUI");
}

}  // namespace
}  // namespace torvic
