/*
 * Drives the titles window as a user would and checks what it says and stores when a title is
 * corrected, deleted or moved to another type. Rows are first made with Lanca, Paga or plain Sql,
 * then the dialogs to come are queued on robo with the answer to each, and only then is a field
 * typed or a button clicked. An answer queued after the click would come too late. Results are
 * read back from recpag, from the log or from the form's current title.
 */
#include "finance/contas/edicao.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;
using testing::Truly;

TEST_F(Edicao, TheRestOfATitlePaidInPartIsNamedToWhoeverCorrectsTheClientOrTheCompanyOrDeletesIt) {
    MostraFilial();
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    const TTitulo pago = Paga({.Documento = "NF1", .ValorPrevisto = 110});
    // The rest of 10 is tied to NF1 by its Identidade, not by the likeness of the two document
    // names. Through this link the dialogs below can name it.
    Lanca({.Documento = "NF1-D", .ValorPrevisto = 10, .NovoVinculo = {TParentesco::Saldo, pago.Identidade}});
    TCprContas& form = Abre(Recebido);
    Escolhe(form, "documento", "NF1");
    robo.Sim("Deseja passá-lo a [BETA]").Ok("em nome de [ACME]:\n[NF1-D] de ACME, R$ 10,00, está em aberto.");
    Digita(form, "cliente", "BETA");
    Clica(form, "Salvar");
    robo.Ok("em nome de [MATRIZ]:\n[NF1-D]");
    Digita(form, "empresa", "FILIAL");
    Clica(form, "Salvar");
    // The rest stays with ACME and MATRIZ after NF1 has gone to BETA and FILIAL: the dialogs name
    // it, but nothing carries it along.
    EXPECT_EQ(ColunasDosTitulos("cliente,empresa"), (QStringList{"BETA|FILIAL", "ACME|MATRIZ"}));
    // Nor do the other company's books keep its commission unsaid.
    Lanca({.Tipo = ComissaoPaga,
           .Empresa = "FILIAL",
           .Cliente = "ROSA",
           .Documento = "NF1",
           .ValorPrevisto = 11,
           .NovoVinculo = {TParentesco::Comissao, pago.Identidade}});
    robo.Ok("em nome de [FILIAL]:\n[NF1-D] de ACME, R$ 10,00, está em aberto;\n[NF1] de ROSA, R$ 11,00");
    Digita(form, "empresa", "MATRIZ");
    Clica(form, "Salvar");
    Sql("delete from recpag where cliente='ROSA'");

    // With the commission gone, the rest is the one dependent left. The answer is no, and what is
    // checked here is the wording of the question.
    robo.Nao("em aberto de [NF1], e deixa de ser devido, a menos que você desfaça");
    Clica(AbreNoPrimeiro(), "Excluir");
}

TEST_F(Edicao, APairIsChangedAndDeletedTogetherOrNotAtAll) {
    Paga({.DocumentoAuxiliar = "DOC-1"});
    Paga({.Tipo = Pago, .DocumentoAuxiliar = "DOC-1"});
    TCprContas& form = Abre(Recebido);
    robo.Ok("não é permitido alterar esse campo");
    Digita(form, "cliente", "X");
    Digita(form, "valorreal", "70");
    Clica(form, "Salvar");
    // 280 is four times 70: the expected and the paid value in both halves, though 70 was typed in
    // one of them. The refused client must not keep the value from being saved.
    EXPECT_EQ(Valor("select sum(valorprevisto+valorreal) from recpag"), "280");

    // Just the half of type 3 goes to the history. That is enough to refuse both changing and
    // deleting the other half, hence two answers below: one for the value typed, one for Excluir.
    Sql("insert into hstconta (tipo,documentoauxiliar,datadocumento) select tipo,documentoauxiliar,datadocumento from "
        "recpag where tipo='3'");
    robo.Ok("está no histórico").Ok("está no histórico");
    Digita(form, "valorreal", "80");
    Tecla(form, Qt::Key_Escape);
    Clica(form, "Excluir");
    // While the history holds that half, the deletions below would be refused before they ask
    // about the associated document.
    Sql("delete from hstconta");

    robo.Nao("documento associado");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
    robo.Sim("documento associado");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
    // Two rows went, but it was one deletion and so one row in the log.
    EXPECT_EQ(LinhasDoLog("Exclusão de Financeiro").size(), 1);
}

TEST_F(Edicao, DeletingATitleTellsOfItsSlipWhichCanStillBePaid) {
    DefineInterruptor("confirmaexclusao");
    Lanca({.FormaPagamento = "BOLETO", .NumeroDocumento = "105"});
    robo.Nao("(105). O cliente ainda pode pagar");
    Clica(Abre(), "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, HalfAPairIsNotWrittenByWhoeverMayNotSeeTheOtherHalf) {
    Paga({.DocumentoAuxiliar = "DOC-1"});
    Paga({.Tipo = Pago, .DocumentoAuxiliar = "DOC-1"});
    // The received half becomes ANA's, who is the user of these tests, and the paid one RUI's.
    // Without the right withdrawn in the next line she could see both.
    Sql("update recpag set operador=if(tipo='4','ANA','RUI')");
    DefineDireito("cprverusuariologado", false);
    TCprContas& form = Abre(Recebido);
    Digita(form, "valorreal", "70");
    robo.Ok("não tem direito a ver");
    Clica(form, "Salvar");
    // 200 is the 100 of each half untouched. A sum of 170 would mean that her half had been
    // written alone.
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "200");
    form.RecPag().Cancela();
}

TEST_F(Edicao, DeletingAsksBeforeItDropsWhatWasTyped) {
    Lanca();
    TCprContas& form = Abre();
    Digita(form, "valorprevisto", "77");
    robo.Nao("descarta o que não foi gravado");
    Clica(form, "Excluir");
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, TMoeda(77));
    form.RecPag().Cancela();

    Clica(form, "Incluir");
    Digita(form, "documento", "NOVO");
    // One answer for each of the two clicks: the first keeps NOVO on the screen, the second drops
    // it. The count of 1 then shows that the stored title was not deleted in its place.
    robo.Nao("descarta o que não foi gravado").Sim("descarta o que não foi gravado");
    Clica(form, "Excluir");
    EXPECT_EQ(form.TituloAtual().Documento, "NOVO");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, TheSourceOfASplitCannotBeDeleted) {
    Paga({.TipoLancamento = Lancamento::Distribuido, .DocumentoAuxiliar = "DT-1{M}"});
    Lanca({.TipoLancamento = Lancamento::Distribuidor, .DocumentoAuxiliar = "DT-1"});
    robo.Ok("existe um (DISTRIBUIDOR) associado");
    Clica(Abre(Recebido), "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
}

TEST_F(Edicao, MovesBetweenTypesAreLoggedOnlyWhenSaved) {
    const qint64 recno = Lanca({.Cliente = "SUMIU"}).Recno;
    // SUMIU is no registered client, and without this right it cannot be registered on the way. So
    // the move stops after its question was answered yes, and must leave no log row.
    DefineDireito("AeiIncluirCliente", false);
    robo.Sim("fundos perdido").Ok("não Cadastrado");
    Clica(AbreNoPrimeiro(), "Perdido");
    EXPECT_THAT(LinhasDoLog("Fundos Perdidos Envio"), ElementsAre());

    // Its slip may still be paid, or protested.
    Sql("update recpag set cliente='ACME',numerodocumento='101'");
    robo.Sim("fundos perdido ) ?\n\nTêm número de boleto:");
    Clica(AbreNoPrimeiro(), "Perdido");
    // Exactly one row: that of the move that was saved. A row left by the refused attempt would
    // make two.
    EXPECT_THAT(LinhasDoLog("Fundos Perdidos Envio"),
                ElementsAre(Truly([](const QString& linha) { return linha.endsWith("Cliente=ACME Valor=100,00"); })));
    robo.Sim("Receber/Recebida");
    Clica(AbreNoPrimeiro(Perdido), "Ativar");
    EXPECT_EQ(Guardado(recno).Tipo, Receber);

    const qint64 conta = Lanca({.Tipo = Pagar}).Recno;
    // Both answers are queued at once and used up by different clicks: the first by Não pagar, the
    // second by Ativar Pagar.
    robo.Sim("não serão pagas").Sim("contas a pagar");
    Clica(AbreNoPrimeiro(Pagar), "Não pagar");
    EXPECT_EQ(Guardado(conta).Tipo, NaoPagar);
    Clica(AbreNoPrimeiro(NaoPagar), "Ativar Pagar");
    Tecla(AbreNoPrimeiro(Pagar), Qt::ALT | Qt::Key_C);
    // One Alt+C turned the payable into a paid title of type 3, reconciled, with its 100 as the
    // value paid.
    EXPECT_EQ(Valor({"select concat(tipo,conciliado,valorreal) from recpag where recno=?", conta}), "3SIM100.0000");
}

}  // namespace
}  // namespace torvic
