/*
 * Drives the form and the functions beneath it that pay, divide, put in custody and delete titles,
 * and checks what becomes of the rows bound to a title in `recpag`. The column `vinculo` tells
 * such rows apart: 'R' marks shares, and 'D', 'S' and 'T' mark what was posted beside the title. A
 * test posts titles, queues its answers in `robo` and only then clicks, because the click raises
 * the questions. Results are read as stored columns or as the total of the income statement, which
 * a row counted twice or not at all would change.
 */
#include "common/titulos/familia.h"

#include <random>

#include "common/sessao/listas.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/valores.h"
#include "core/conversao/valores.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/traslado.h"
#include "finance/baixa/baixa_em_lote.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/dre/demonstrativo.h"
#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo.h"
#include "finance/titulos/paradeiro.h"
#include "finance/titulos/taxa_cartao.h"
#include "platform/texto.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

// Part of the question that a change of a title's party raises. An edit of `cliente` that is to
// succeed needs a yes to it queued beforehand.
constexpr char PassaAOutro[] = "Deseja passá-lo a";

/// What the income statement makes of all the titles.
class Familia : public TTesteDeContas {
protected:
    // The client and the supplier share the name OUTRO, so one loop can pass both receivables and
    // bills to another party by typing the same text.
    Familia() {
        Sql("insert into cliente (fantasia,nome,empresa) values ('OUTRO','OUTRO','MATRIZ')");
        Sql("insert into fornec (fantasia,empresa) values ('OUTRO','MATRIZ')");
        Sql("insert into ccustop (descricao,tipox) values ('OBRA','A'),('JUROS','A')");
        Sql("insert into conta (clienteconta,ativa,tipo) values ('COFRE','S','C')");
    }

    // Takes the total of the statement's last line. The period is wide enough for every due date
    // and payment date used here. Income adds and expense subtracts, so a bill paid at 120 gives
    // -120, and open titles count with what is still owed.
    static TMoeda Demonstrativo() {
        return CalculaDre({.Inicio = {2000, 1, 1},
                           .Fim = {2040, 12, 31},
                           .EmpresasReceita = Variaveis.EmpresaVisivel,
                           .EmpresasDespesa = Variaveis.EmpresaVisivel},
                          {1999, 1, 1})
            .Linhas.back()
            .Total();
    }

    /// A title of 100,00 paid at that value, with the difference posted as `destino`.
    static TTitulo ComDiferenca(TTipoTitulo tipo, TMoeda valor, TTipoTitulo destino,
                                const QString& lancamento = Lancamento::Normal) {
        // The planned value stays at 100, so `valor` alone decides the difference: 120 leaves an
        // excess of 20 and 90 leaves 10 lacking. The row for it gets the document NF1-D.
        const TTitulo pago =
            Lanca({.Tipo = tipo, .Documento = "NF1", .DataPagamento = HojeDoTeste, .ValorReal = valor});
        LancaDiferenca(pago.Recno, LancamentoDaDiferenca(tipo, pago,
                                                         {.Tipo = destino,
                                                          .CustoPrincipal = "JUROS",
                                                          .Conta = "CAIXA",
                                                          .Vencimento = HojeDoTeste + 30,
                                                          .TipoLancamento = lancamento}));
        // Read back, so that the caller holds the row as it is stored once the difference has been
        // posted.
        return Guardado(pago.Recno);
    }

    /// Two shares of one title by hand, of 60 and 40 per cent.
    static TTitulo Rateado(const TTitulo& titulo = {}) {
        const TTitulo pai = Lanca(titulo);
        TTitulo maior = pai, menor = pai;
        maior.ValorPrevisto = pai.ValorPrevisto.Percentual(60);
        // The smaller share is the rest and not 40 per cent worked out by itself, so the two add
        // up to the title whatever the rounding. A title of 100 gives 60 and 40.
        menor.ValorPrevisto = pai.ValorPrevisto - maior.ValorPrevisto;
        RateiaTitulo(pai, {maior, menor});
        return Guardado(pai.Recno);
    }
    // Shares carry a paid value even while their title is open, so a fresh division of 100 already
    // reads 60 and 40 here.
    static QStringList Partes() { return ColunasDosTitulos("valorreal", "vinculo='R'"); }

    // The kind comes from the stored row and not from `titulo`, because tests keep using the copy
    // they got at posting after the title was paid, reopened or written off. With the old kind the
    // form would list other titles than the one sought.
    TCprContas& AbreEm(const TTitulo& titulo) {
        TCprContas& form = Abre({.Registro = titulo.Recno, .TipoSelecionado = Guardado(titulo.Recno).Tipo});
        Escolhe(form, "recno", titulo.Recno);
        return form;
    }
    // Changes one field and saves, as an operator would. Whatever the save asks must have its
    // answer queued before this call.
    void Edita(const TTitulo& titulo, const QString& campo, const QString& texto) {
        TCprContas& form = AbreEm(titulo);
        form.RecPag()[campo].Digita(texto);
        Clica(form, "Salvar");
    }
};

TEST_F(Familia, WhatStandsForATitleFollowsEveryEditAndGoesWithIt) {
    // Each row gives the title's kind, what was paid on 100, the kind of the difference and the
    // expected total. Received 120 with the excess kept counts 120; received 90 with a discount
    // counts 90; received 120 with 20 paid back counts 100; a bill paid at 120 counts -120.
    const struct {
        TTipoTitulo Tipo;
        TMoeda Pago;
        TTipoTitulo Destino;
        TMoeda NoDemonstrativo;
    } casos[] = {
        {Recebido, 120, Recebido, 120}, {Recebido, 90, Pago, 90}, {Recebido, 120, Pago, 100}, {Pago, 120, Pago, -120}};
    for (const auto& [tipo, valor, destino, esperado] : casos) {
        SCOPED_TRACE(CodigoDoTipo(tipo).toStdString() + " " + CodigoDoTipo(destino).toStdString());
        const TTitulo titulo = ComDiferenca(tipo, valor, destino);
        // The edits build on one another: each is saved on top of those before it, and neither the
        // statement nor the total in the window title may move after any of them. An edit that
        // reached the title but not its difference would show in the checks below the loop.
        for (const auto& [campo, texto] : {std::pair{"historico", "ligar"},
                                           {"documento", "NF2"},
                                           {"datavencimento", "20/03/2024"},
                                           {"cliente", "OUTRO"},
                                           {"datapagamento", "14/03/2024"},
                                           {"custoprincipal", "OBRA"},
                                           {"clienteconta", "COFRE"}}) {
            if (campo == QLatin1StringView("cliente")) robo.Sim(PassaAOutro);
            Edita(titulo, campo, texto);
            EXPECT_EQ(Demonstrativo(), esperado) << campo;
            EXPECT_TRUE(Abre(tipo).windowTitle().endsWith("( " + EmMoeda(valor) + " )")) << campo;
        }
        // Grouping by distinct values leaves one entry per document, so this proves both that the
        // difference was renamed from NF1-D to NF2-D and that no row kept the old party.
        EXPECT_EQ(Valor("select group_concat(distinct cliente,documento order by documento) from recpag"),
                  "OUTRONF2,OUTRONF2-D");
        // Two rows, the title and its difference, must have taken the new cost centre and the new
        // payment date.
        EXPECT_EQ(Valor("select count(*) from recpag where custoprincipal='OBRA' and datapagamento='2024-03-14'"), "2");
        // A difference bound by 'D' can be neither distributed nor deleted alone. The excess paid
        // back in the third case is bound by 'T', so the loop finds nothing to try there.
        for (const TTitulo& parte : LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='D'"})) {
            EXPECT_THROW(ExigeDistribuiveis({&parte, 1}), TRecusa);
            robo.Ok("exclua o próprio título");
            Clica(AbreEm(parte), "Excluir");
        }
        // Deleting the title empties the table, which the next case relies on: its queries have no
        // condition on the document.
        Clica(AbreEm(titulo), "Excluir");
        EXPECT_EQ(ColunasDosTitulos("documento"), QStringList());
    }
}

// Repeats the discount and the open remainder with the entry kind `Distribuidor` in place of
// `Normal`, which must make no difference to the total.
TEST_F(Familia, ADifferenceCountsWhateverItsKind) {
    ComDiferenca(Recebido, 90, Pago, Lancamento::Distribuidor);
    EXPECT_EQ(Demonstrativo(), 90) << "less the discount";
    // The first title is still stored, so this one adds to it: 90 received and 10 still owed make
    // 100, and 90 + 100 = 190.
    ComDiferenca(Recebido, 90, Receber, Lancamento::Distribuidor);
    EXPECT_EQ(Demonstrativo(), 190) << "with what is still owed";
}

TEST_F(Familia, TheSharesOfADiscountFollowTheTitleToo) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    // Two rules for the same cost centre and company, so whatever is posted to LUZ falls into
    // shares of 60 and 40 per cent.
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',60),('LUZ','MATRIZ',40)");
    const TTitulo titulo = ComDiferenca(Recebido, 90, Pago);
    const TTitulo desconto = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='D' and tipo='3'"}).at(0);
    // The discount is 10, and moving it to LUZ divides it into 6 and 4. The statement must stay at
    // 90, since the shares stand for the discount and do not add to it.
    Edita(desconto, "custosecundario", "LUZ");
    EXPECT_EQ(Partes(), QStringList({"6", "4"}));
    EXPECT_EQ(Demonstrativo(), 90);
    robo.Sim(PassaAOutro);
    Edita(titulo, "cliente", "OUTRO");
    // The shares are two steps away from the title: it passes the date to its discount, and the
    // discount to its shares. They carry it as their payment date too.
    Edita(titulo, "datavencimento", "20/03/2024");
    EXPECT_EQ(ColunasDosTitulos("distinct cliente,datavencimento"), QStringList("OUTRO|20/03/2024"));
    EXPECT_EQ(ColunasDosTitulos("distinct datapagamento", "vinculo='R'"), QStringList("20/03/2024"));
    Clica(AbreEm(titulo), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("documento"), QStringList());
}

TEST_F(Familia, ACardsFeeIsAShareOfItsInstalmentAndNothingOfARefusedOne) {
    // The card keeps 3 of 100: `ValorPrevisto` is what the firm gets and `ValorComTaxa` what the
    // client pays. The fee is posted next as a paid title of its own, bound to this one by
    // `TParentesco::Taxa`.
    const TTitulo titulo =
        Lanca({.Documento = "AT-1-F01", .ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    Lanca({.Tipo = Pago,
           .Documento = "AT-1-F01",
           .ValorPrevisto = 3,
           .DataPagamento = HojeDoTeste,
           .ValorReal = 3,
           .NovoVinculo = {TParentesco::Taxa, titulo.Identidade}});
    // No means that 48,50 is what the firm gets and not what the client pays. At the title's own
    // rate of 3 per cent that is 50 before the fee, so the fee falls from 3 to 1,50.
    robo.Nao("ele paga R$ 50,00");
    Edita(titulo, "valorprevisto", "48,50");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "vinculo='T'"), QStringList("3|1,5"));
    robo.Sim("fundos perdido");
    Clica(AbreEm(titulo).Botao(TComando::Perdido));
    // Written off, the title brings no income, and its fee may not remain as an expense either, or
    // the total would be -1,50.
    EXPECT_EQ(Demonstrativo(), 0);
    robo.Sim("a Receber/Recebida");
    Clica(AbreEm(titulo).Botao(TComando::AtivarPerdido));
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "vinculo='T'"), QStringList("3|1,5"));

    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    // The new form keeps 5 per cent of the same 50 that the client pays, so the title falls to
    // 47,50 and the fee rises to 2,50.
    robo.Sim("passa de R$ 48,50 a R$ 47,50");
    Edita(titulo, "formapagamento", "ELO");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "vinculo='T'"), QStringList("3|2,5"));

    robo.Sim("passa de R$ 47,50 a R$ 50,00");
    Edita(titulo, "formapagamento", "DINHEIRO");
    // Cash has no fee, so the title is back at the full 50 and nothing may be subtracted from it.
    EXPECT_EQ(Demonstrativo(), 50);
}

TEST_F(Familia, TheFeeOfAWholeCardPaymentFollowsItsValueAndItsForm) {
    // LOJA has three rates, one of them without a company. The title belongs to MATRIZ, so its 3
    // per cent must win over the 8 of the general row and the 9 of the branch.
    Sql("insert into formapag (empresa,descricao,administracao) values ('FILIAL','LOJA',9),('',"
        "'LOJA',8),('MATRIZ','LOJA',3),('','ELO',5)");
    Configuracoes.CartaoPrincipal = "JUROS";
    const TTitulo entrada = Lanca({.Tipo = Recebido,
                                   .ValorPrevisto = 1000,
                                   .DataPagamento = HojeDoTeste,
                                   .ValorReal = 1000,
                                   .FormaPagamento = "LOJA"});
    // Here the title stands at the full 1000 and the 30 withheld are a separate expense, unlike
    // the titles that are stored net of their fee.
    LancaTaxaRetida(entrada, 1000, 30, HojeDoTeste);
    // Whoever it was paid to, it stays the title's.
    const TTitulo taxa = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='T'"}).at(0);
    robo.Sim("alterar um lançamento conciliado").Sim(PassaAOutro);
    Edita(taxa, "cliente", "FORNEC");
    TCprContas& form = AbreEm(entrada);
    // Both values are typed before one save. Saved one at a time, the planned and the paid value
    // would differ in between, and the form would have a difference to ask about.
    for (const char* valor : {"valorprevisto", "valorreal"}) form.RecPag()[valor].Digita("100");
    Clica(form, "Salvar");
    // The fee shrinks with the payment, from 30 of 1000 to 3 of 100, which leaves 97.
    EXPECT_EQ(Demonstrativo(), 97);
    // Cash comes first so that the fee has to go to nothing and then return: 5 of 100 for ELO, 3
    // of 100 for LOJA.
    for (const auto& [forma, esperado] : {std::pair{"DINHEIRO", 100}, {"ELO", 95}, {"LOJA", 97}}) {
        Edita(entrada, "formapagamento", forma);
        EXPECT_EQ(Demonstrativo(), esperado) << forma;
    }
    // The bank's form says nothing of how the client paid.
    const TTitulo paga = Guardado(entrada.Recno);
    CustodiaTitulos(
        {&paga, 1},
        {.Data = HojeDoTeste, .Taxa = 3, .Conta = "COFRE", .Forma = "DINHEIRO", .SubstituiPagamentos = true});
    // Had the custody's DINHEIRO been taken for the client's form, the fee would have gone and the
    // total would be 100.
    EXPECT_EQ(Demonstrativo(), 97);
}

TEST_F(Familia, WhatWasPostedBesideACardsTitleOutlivesTheUndoOfItsOwnPayment) {
    DefineInterruptor("vidaclientebaixacartaovalorcheio");
    // Received 107 where 97 were due, so the excess is 10. The fee of 3 and the repayment of 10
    // are posted below as two expenses beside the title.
    const TTitulo titulo = Lanca({.Tipo = Recebido,
                                  .Documento = "AT-1-F01",
                                  .ValorPrevisto = 97,
                                  .DataPagamento = HojeDoTeste,
                                  .ValorReal = 107,
                                  .ValorComTaxa = 100});
    LancaTaxaCartao({.Titulo = titulo.Identidade,
                     .Documento = titulo.Documento,
                     .Empresa = titulo.Empresa,
                     .Cliente = titulo.Cliente,
                     .Hoje = HojeDoTeste,
                     .Vencimento = HojeDoTeste,
                     .ClienteConta = "CAIXA",
                     .ValorTaxa = 3,
                     .ValorTotal = 100,
                     .SoTaxa = true});
    LancaDiferenca(
        titulo.Recno,
        LancamentoDaDiferenca(
            Recebido, titulo,
            {.Tipo = Pago, .CustoPrincipal = "JUROS", .Conta = "CAIXA", .TipoLancamento = Lancamento::Distribuido}));
    EXPECT_EQ(Demonstrativo(), 97) << "10 was paid back";
    // Takes open and paid expenses alike, since the loop below turns the paid ones into open ones
    // and the same condition has to find them again.
    const TSql despesas = "vinculo='T' and tipo in ('1','3')";
    for (const TTitulo& despesa : LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = despesas})) {
        // The question about reconciled entries comes for reconciled rows alone, and it comes
        // before the one about reopening, so the answers are queued in that order.
        if (despesa.Conciliado) robo.Sim("alterar um lançamento conciliado");
        robo.Sim("volta a ficar em aberto");
        Edita(despesa, "datapagamento", "");
    }
    // Marking the title as reconciled must not pay or reconcile the two expenses again after they
    // were reopened on their own.
    Edita(titulo, "conciliado", "SIM");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorprevisto,conciliado", despesas), QStringList({"1|3|NÃO", "1|10|NÃO"}));
    EXPECT_EQ(Demonstrativo(), 97);

    const TTitulo taxa = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = despesas}).at(0);
    robo.Sim("não serão pagas");
    // The fee is now marked as not to be paid. The edit of the title's document that follows may
    // not bring it back to life.
    Clica(AbreEm(taxa), "Não pagar");
    robo.Sim("alterar um lançamento conciliado");
    Edita(titulo, "documento", "AT-2-F01");
    EXPECT_EQ(Guardado(taxa.Recno).Tipo, NaoPagar);

    // The row with the card's full value would count beside the title.
    const TTitulo total = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='T' and tipo='4'"}).at(0);
    robo.Sim("alterar um lançamento conciliado").Ok("Conta Corrente Inexistente");
    // The account is what keeps this row out of the total, so the form has to refuse another one.
    Protege([&] { Edita(total, "clienteconta", "COFRE"); });
    EXPECT_EQ(Guardado(total.Recno).ClienteConta, ContaInexistente);
}

TEST_F(Familia, NothingIsMissingFromAnAdvanceOfTheBankNorFromCashInPlaceOfACard) {
    // Custody stores the bank's interest as a lower paid value: 100 planned and 97 received. A
    // card that keeps the same 3 per cent could be mistaken for the cause, and then the planned
    // value would fall to 97 as well.
    const TTitulo adiantado = Lanca({.DataVencimento = HojeDoTeste + 30});
    CustodiaTitulos({&adiantado, 1}, {.Data = HojeDoTeste, .Taxa = 3, .Conta = "CAIXA"});
    for (const auto& [campo, texto] :
         {std::pair{"clienteconta", "COFRE"}, {"datapagamento", "14/03/2024"}, {"formapagamento", "AMERICAN"}})
        Edita(adiantado, campo, texto);
    const TTitulo editado = Guardado(adiantado.Recno);
    EXPECT_EQ(editado.ValorPrevisto, 100) << "the card keeps 3 per cent too";
    EXPECT_EQ(editado.ValorReal, 97);
    // The receipt is for what the client owed, not for what the bank advanced.
    EXPECT_EQ(MontaRecibo({&editado, 1}, HojeDoTeste).Principal(), 100);
    // The title looks paid but is in custody, so it has to be refused, and for that reason: the
    // text of the refusal is checked too.
    EXPECT_THAT(
        [&] {
            ExigeDistribuiveis({&editado, 1});
        },
        testing::ThrowsMessage<TRecusa>(testing::HasSubstr("em custódia")));

    const TTitulo cartao = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    TCprContas& form = AbreEm(cartao);
    for (const auto& [campo, texto] :
         {std::pair{"formapagamento", "DINHEIRO"}, {"datapagamento", "15/03/2024"}, {"valorreal", "97"}})
        form.RecPag()[campo].Digita(texto);
    // Esc gives no fee up.
    robo.Janela("passa de R$ 97,00 a R$ 100,00", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Escape); });
    Clica(form, "Salvar");
    // Esc gives up the whole save, not just the question, so the stored fee is as it was.
    EXPECT_EQ(ColunasDosTitulos("valorcomtaxa", {"recno=?", cartao.Recno}), QStringList("100"));
    // The same form is used on, still with DINHEIRO typed in it. With 100 as the amount paid
    // nothing is left to ask, and the value before the fee is cleared because cash has none.
    form.RecPag()["valorreal"].Digita("100");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa", {"recno=?", cartao.Recno}),
              QStringList("100|100|0"));
}

TEST_F(Familia, ACardsTitleThatIsReopenedOwesItsWholeValueOnceAnotherFormIsToPayIt) {
    // The two rounds differ only in the last answer: yes raises the title to its whole value, no
    // leaves it at 97.
    for (const bool inteiro : {false, true}) {
        const TTitulo titulo = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
        const auto reaberto = [&] {
            Edita(titulo, "datapagamento", "");
            return ColunasDosTitulos("formapagamento,valorprevisto,valorcomtaxa", {"recno=?", titulo.Recno});
        };
        CustodiaTitulos({&titulo, 1}, {.Data = HojeDoTeste, .Taxa = 3, .Conta = "CAIXA", .Forma = "BOLETO"});
        robo.Sim("é desfeito");
        // BOLETO came from the custody and not from the client, so undoing it brings back VISA
        // with 97 and 100, and no new value is offered.
        EXPECT_EQ(reaberto(), QStringList("VISA|97|100"));
        Edita(titulo, "datapagamento", "15/03/2024");
        robo.Nao("passa de R$ 97,00 a R$ 100,00");
        // Now the operator changes the form herself. Her no holds for the paid title only; once it
        // is reopened the question is put again.
        Edita(titulo, "formapagamento", "BOLETO");
        robo.Sim("é desfeito");
        inteiro ? robo.Sim("passa de R$ 97,00 a R$ 100,00") : robo.Nao("passa de R$ 97,00 a R$ 100,00");
        EXPECT_EQ(reaberto(), QStringList(inteiro ? "BOLETO|100|0" : "BOLETO|97|0"));
    }
}

TEST_F(Familia, APaidTitleGetsAnotherFormsValueUnlessItIsKnownWhatCameIn) {
    Sql("insert into formapag (descricao,administracao) values ('ELO',5),('MASTER',3)");
    // `Muda` is written straight into the row before the form is changed. ELO turns the 100 before
    // the fee into 95. Nothing is asked where the amount paid already fits the new form, as 95
    // does for ELO and 100 for cash. The 106,70 are 97 per cent of 110, so cash makes them 110.
    // MASTER has the rate already applied, so a centavo of rounding, 96,99, stays. A reconciled
    // payment keeps its values.
    const struct {
        const char *Forma, *Muda, *Pergunta, *Esperado;
    } casos[] = {{"DINHEIRO", "valorreal=97", "de R$ 97,00 a R$ 100,00. Deseja", "100|100|0"},
                 {"ELO", "valorreal=97", "de R$ 97,00 a R$ 95,00. Deseja", "95|95|100"},
                 {"ELO", "valorreal=95,numeroprotocolo='D'", "", "95|95|100"},
                 {"DINHEIRO", "valorreal=100,numeroprotocolo='D'", "", "100|100|0"},
                 {"DINHEIRO", "valorreal=106.7,numeroprotocolo='D'", "pago, de R$ 106,70 a R$ 110,00", "100|110|0"},
                 {"MASTER", "valorreal=96.99,valorprevisto=96.99", "", "96,99|96,99|100"},
                 {"DINHEIRO", "conciliado='SIM'", "alterar um lançamento conciliado", "97|97|100"}};
    for (const auto& [forma, muda, pergunta, esperado] : casos) {
        const TTitulo titulo = Lanca({.Tipo = Recebido,
                                      .ValorPrevisto = 97,
                                      .DataPagamento = HojeDoTeste,
                                      .ValorReal = 97,
                                      .FormaPagamento = "VISA",
                                      .ValorComTaxa = 100});
        // `muda` is a piece of the statement with column names in it, so it has to go in as SQL;
        // bound as a value it would be one string.
        Sql({"update recpag set ? where recno=?", TSql::DeTextoConfiavel(muda), titulo.Recno});
        // An empty text stands for a case in which no question is expected, so nothing is queued
        // for it.
        if (*pergunta) robo.Sim(pergunta);
        Edita(titulo, "formapagamento", forma);
        EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa", {"recno=?", titulo.Recno}),
                  QStringList(esperado));
    }
    // Without this right a change of form may not alter what was received, upwards or downwards.
    DefineDireito("CprMudaValorRecebido", false);
    for (const char* forma : {"BOLETO", "VISA"}) {
        const TTitulo titulo =
            Lanca({.Tipo = Recebido, .DataPagamento = HojeDoTeste, .ValorReal = 100, .FormaPagamento = "TROCA"});
        // Gives the title a fee first, so that BOLETO would have a reason to raise the payment to
        // 103. In the other round VISA would lower the 100.
        if (forma == QLatin1StringView("BOLETO"))
            Sql({"update recpag set formapagamento='VISA',valorcomtaxa=103 where recno=?", titulo.Recno});
        Edita(titulo, "formapagamento", forma);
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, 100);
    }
}

TEST_F(Familia, ATitleThatIsPaidByCardAfterAllMayLoseItsFeeUnlessThatIsKnown) {
    // VISA keeps 3,5 per cent here, so 100 become 96,50 in all four titles: one open, one paid in
    // full, one paid with interest of 10 and one paid at what the operator passes on.
    const TTitulo semTaxa{.FormaPagamento = "BOLETO"},
        pago{.Tipo = Recebido, .DataPagamento = HojeDoTeste, .ValorReal = 100, .FormaPagamento = "BOLETO"};
    TTitulo conciliado = pago;
    conciliado.Conciliado = true;
    TTitulo comJuros = pago;
    comJuros.ValorReal = 110;
    // What the operator paid was typed.
    TTitulo liquido = pago;
    liquido.ValorReal = 96.5_rs;
    // The expected text is planned value, paid value and value before the fee. With interest the
    // fee is taken from all of the 110, and 110 x 0,965 = 106,15.
    for (const auto& [titulo, esperado] : {std::pair{semTaxa, "96,5|0|100"},
                                           {pago, "96,5|96,5|100"},
                                           {comJuros, "96,5|106,15|100"},
                                           {liquido, "96,5|96,5|100"}}) {
        const TTitulo lancado = Lanca(titulo);
        if (titulo.ValorReal == 110) robo.Nao("Existe uma diferença");
        // The title paid at 96,50 already shows what came in, so its planned value is lowered
        // without a question.
        if (titulo.ValorReal != liquido.ValorReal)
            robo.Sim(titulo.ValorReal == 110 ? "fica em R$ 96,50, e o pago, em R$ 106,15" : "fica em R$ 96,50.");
        Edita(lancado, "formapagamento", "VISA");
        EXPECT_EQ(ColunasDosTitulos("valorprevisto,coalesce(valorreal,0),valorcomtaxa", {"recno=?", lancado.Recno}),
                  QStringList(esperado));
    }
    Configuracoes.CartaoPrincipal = "JUROS";
    const TTitulo comDespesa = Lanca(pago);
    // The fee is already posted as an expense of this title. Lowering the payment as well would
    // take it off twice.
    LancaTaxaRetida(comDespesa, 100, 3.5_rs, HojeDoTeste);
    // One answer is enough for the loop, because only the first of its two titles is reconciled.
    robo.Sim("alterar um lançamento conciliado");
    for (const TTitulo& titulo : {Lanca(conciliado), comDespesa}) {
        Edita(titulo, "formapagamento", "VISA");
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, 100);
    }

    // A title typed in as paid by card in one go is offered the deduction too, and a yes stores
    // 96,50.
    TCprContas& form = Abre(Recebido);
    Clica(form, "Incluir");
    for (const auto& [campo, texto] : {std::pair{"cliente", "ACME"},
                                       {"documento", "NF9"},
                                       {"valorprevisto", "100"},
                                       {"datapagamento", "15/03/2024"},
                                       {"formapagamento", "VISA"},
                                       {"clienteconta", "CAIXA"}})
        form.RecPag()[campo].Digita(texto);
    robo.Sim("Deseja abater o percentual");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("valorreal", "documento='NF9'"), QStringList("96,5"));
}

TEST_F(Familia, ACardsFeeIsOfferedNeitherOnABillNorTwiceNorOnWhatIsBoundToOtherTitles) {
    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    // The card's title that the cases start from. `parte` is marked as part of a distribution,
    // `recebido` is the same title already paid.
    const TTitulo noCartao{.ValorPrevisto = 97, .FormaPagamento = "MASTER", .ValorComTaxa = 100};
    TTitulo parte = noCartao, recebido = noCartao;
    parte.DocumentoAuxiliar = "DT-00000001/a0";
    recebido.Tipo = Recebido;
    recebido.DataPagamento = HojeDoTeste;
    recebido.ValorReal = 97;
    // No fee is offered on a bill, on a title that was with a card before at its full value, on a
    // part of a distribution, or on a title whose remainder is a title of its own. The last case
    // reopens a payment and has to keep 97 of 100.
    const struct {
        TTitulo Titulo;
        const char *Campo, *Texto, *Esperado;
    } casos[] = {{Lanca({.Tipo = Pagar, .FormaPagamento = "BOLETO"}), "formapagamento", "VISA", "100|0|0"},
                 {Lanca({.FormaPagamento = "ELO"}), "formapagamento", "VISA", "100|0|0"},
                 {Lanca(parte), "formapagamento", "DINHEIRO", "97|0|100"},
                 {ComDiferenca(Recebido, 90, Receber), "formapagamento", "VISA", "100|90|0"},
                 // Its operator keeps more by now.
                 {Lanca(recebido), "datapagamento", "", "97|0|100"}};
    // Added after the titles of the cases were posted, so the last one still carries 3 per cent
    // while its form now says 4.
    Sql("insert into formapag (descricao,administracao) values ('MASTER',4)");
    for (const auto& [titulo, campo, texto, esperado] : casos) {
        // An empty text clears the payment date, and that alone raises a question here.
        if (!*texto) robo.Sim("é desfeito");
        Edita(titulo, campo, texto);
        EXPECT_EQ(ColunasDosTitulos("valorprevisto,coalesce(valorreal,0),coalesce(valorcomtaxa,0)",
                                    {"recno=?", titulo.Recno}),
                  QStringList(esperado));
    }
}

/// Its slip would ask for more than the list shows.
TEST_F(Familia, ACardsTitleThatWasSplitOwesTheFeeTooWhenItIsToBePaidBySlip) {
    const TTitulo noCartao{.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100};
    // The same title twice: one is distributed, which makes new titles of its halves, and the
    // other is divided into shares, which remain below it.
    const TTitulo dividido = Lanca(noCartao), rateado = Lanca(noCartao);
    TTitulo metade = dividido;
    // The halves are given without their value before the fee. The untouched one must nevertheless
    // end with 50, its part of the 100.
    metade.ValorPrevisto = 48.5_rs;
    metade.ValorComTaxa = 0;
    DistribuiValores({&dividido, 1}, dividido, {metade, metade});
    RateiaTitulo(rateado, {metade, metade});
    // The number after `rateado` belongs to the first half of `dividido`: both titles were posted
    // before either was divided, and the distribution came first.
    const qint64 parte = rateado.Recno + 1;
    for (const auto& [recno, pergunta] :
         {std::pair{parte, "de R$ 48,50 a R$ 50,00"}, {rateado.Recno, "de R$ 97,00 a R$ 100,00"}}) {
        robo.Sim(pergunta);
        Edita(Guardado(recno), "formapagamento", "BOLETO");
    }
    // In the order of posting: the distributed source, whose parts now make 50 + 48,50 = 98,50;
    // the shared title, raised to 100; the half raised to 50; the half left at 48,50; and the two
    // shares, which followed their title to 50 each.
    EXPECT_THAT(ColunasDosTitulos("valorprevisto,coalesce(valorreal,0),coalesce(valorcomtaxa,0)"),
                ElementsAre("97|98,5|100", "100|0|0", "50|0|0", "48,5|0|50", "50|50|0", "50|50|0"));
}

TEST_F(Familia, ACardsTitleThatGoesToAnotherCompanyMayGetTheFeeOfItsCard) {
    MostraFilial();
    Sql("insert into formapag (descricao,empresa,administracao) values ('ELO','MATRIZ',3),('ELO','FILIAL',5)");
    const TTitulo titulo =
        Lanca({.Cliente = "OUTRO", .ValorPrevisto = 97, .FormaPagamento = "ELO", .ValorComTaxa = 100});
    // The client pays 100 in either company, but ELO keeps 3 per cent in one and 5 in the other,
    // so the move takes the title from 97 to 95.
    robo.Sim("de R$ 97,00 a R$ 95,00");
    Edita(titulo, "empresa", "FILIAL");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorcomtaxa"), QStringList("95|100"));
}

TEST_F(Familia, ACardsTitleIsPaidWithoutItsFeeAlsoWhereTheAmountOfTheCardsReceiptIsTyped) {
    for (const bool liquido : {true, false}) {
        const TTitulo titulo = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
        // With yes, the 100 typed are read as the receipt's amount and 97 are stored. With no, the
        // 100 stand as received, which is 3 more than planned, so the question about the
        // difference follows.
        liquido ? robo.Sim("Baixa com os R$ 97,00") : robo.Nao("Baixa com os R$ 97,00").Nao("Existe uma diferença");
        Edita(titulo, "valorreal", "100");
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, liquido ? 97 : 100);
    }
}

/// Her client pays 100, or another price, and maybe interest of 10. She types the price, the form, the company and the
/// payment as she learns of them, in any order, from the client's receipt or from the operator's statement, and
/// corrects them.
TEST_F(Familia, WhoeverTypesTheTruthAboutACardGetsWhatTheFirmReceives) {
    MostraFilial();
    Sql("insert into formapag (descricao,empresa,administracao) values ('ELO','MATRIZ',3),('ELO','FILIAL',4),"
        "('MASTER','',5),('PIX','',0)");
    // The seed is fixed, so every run draws the same cases. The draws share one sequence: a draw
    // added or left out changes all the cases after it.
    std::mt19937 dado(1);
    const auto umDe = [&](const QStringList& valores) { return valores[dado() % valores.size()]; };
    TMoeda preco;
    // Answers truthfully whatever is asked. A question whether an amount is what the client pays
    // gets a no unless it names the current price, and differences are not posted. `preco` is
    // captured by reference and must be up to date before the save.
    robo.Outras([&](QWidget& pergunta) {
        const QString texto = TextoDaJanela(pergunta);
        const bool liquido = texto.contains("cliente paga ?") && !texto.contains("Os " + EmMoeda(preco));
        Clica(pergunta, texto.contains("Existe uma diferença") || liquido ? "Não" : "Sim");
    });
    for (int caso = 0; caso < 40; ++caso) {
        const TTitulo titulo = Lanca({.FormaPagamento = "PIX"});
        QString forma = "PIX", empresa = "MATRIZ", diario;
        // What the client has paid so far, with interest; 0 means that the title is open.
        TMoeda doCliente;
        preco = 100;
        // What the firm gets of an amount under the form and the company as they stand at the
        // call. Both are captured by reference, so the expected values below follow every change.
        const auto recebe = [&](TMoeda valor) { return valor - TaxaRetidaDe(valor, forma, empresa); };
        for (int passo = 0; passo < 4; ++passo) {
            TCprContas& form = AbreEm(titulo);
            const auto digita = [&](const char* campo, const QString& texto) {
                diario += QString(" %1=%2").arg(campo, texto);
                // Also notes the field and its text in `diario`, so that a failed check can print
                // the steps that led to it.
                form.RecPag()[campo].Digita(texto);
            };
            // A step pays only an open title and reopens only a paid one. The second draw of each
            // pair is made only where the first condition holds.
            const bool paga = doCliente == 0 && dado() % 2, desfaz = doCliente > 0 && dado() % 4 == 0;
            // Without a payment the form is always typed, so no step saves an untouched title. The
            // price changes only while the title is open.
            const bool mudaForma = !paga || dado() % 2, mudaPreco = doCliente == 0 && dado() % 3 == 0;
            if (!paga && dado() % 3 == 0) digita("empresa", empresa = umDe({"MATRIZ", "FILIAL"}));
            if (mudaForma) digita("formapagamento", forma = umDe({"ELO", "MASTER", "PIX"}));
            if (desfaz) digita("datapagamento", "");
            if (mudaPreco) {
                preco = 100 + 10 * TMoeda(dado() % 5);
                // Typed along with a new form, the price is always the one the client pays.
                // Otherwise it is at random that or what the firm gets, say 100 or 97 for ELO in
                // MATRIZ.
                digita("valorprevisto", Texto(mudaForma || dado() % 2 ? preco : recebe(preco)));
            }
            // Interest of 10 comes only where neither the form nor the price changes in the same
            // step, so the paid amount can still be told from the price.
            if (paga) doCliente = preco + (mudaForma || mudaPreco || dado() % 2 ? 0 : 10);
            if (desfaz) doCliente = 0;
            // With interest the net amount is always typed. Without it, either amount may be, and
            // the answers above have to lead to the same result.
            if (paga) digita("valorreal", Texto(doCliente == preco && dado() % 2 ? doCliente : recebe(doCliente)));
            Clica(form, "Salvar");
            const TTitulo guardado = Guardado(titulo.Recno);
            // For a price of 100 by ELO in MATRIZ these are 97 planned, 97 paid, or 106,70 with
            // interest, and 100 due from the client. An open title has 0 paid.
            ASSERT_EQ(guardado.ValorPrevisto, recebe(preco)) << diario.toStdString();
            ASSERT_EQ(guardado.ValorReal, recebe(doCliente)) << diario.toStdString();
            ASSERT_EQ(guardado.ValorDevido(), preco) << diario.toStdString();
        }
    }
}

TEST_F(Familia, ACardsTitleGetsTheValueTypedAsWhatItsClientPaysOrAsWhatTheFirmGets) {
    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    const char* doCliente = "são o que o cliente paga ?";
    // Every title starts at 97 of 100 by VISA. Typed with ELO, 95 is recognised as what is left of
    // 100. A yes that the client pays 120 gives 114 by ELO and 116,40 by VISA. A no to the same
    // question for 116,40 finds 120 before the fee.
    const struct {
        QString Forma, Valor, Esperado;
        std::vector<const char*> Sim, Nao;
    } casos[] = {{"DINHEIRO", "100", "100|0"},
                 {"DINHEIRO", "90", "90|0"},
                 {"DINHEIRO", "97", "97|0", {}, {"Deseja corrigi-lo"}},
                 {"ELO", "95", "95|100"},
                 {"ELO", "97", "97|100", {}, {"Deseja corrigi-lo"}},
                 {"ELO", "120", "114|120", {doCliente}},
                 {"VISA", "120", "116,4|120", {doCliente}},
                 {"VISA", "116,40", "116,4|120", {}, {doCliente}}};
    for (const auto& [forma, valor, esperado, sim, nao] : casos) {
        const TTitulo titulo = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
        TCprContas& form = AbreEm(titulo);
        // Value and form are typed before one save, so the value has to be judged by the new form.
        // VISA keeps the title's own 3 per cent.
        form.RecPag()["valorprevisto"].Digita(valor);
        form.RecPag()["formapagamento"].Digita(forma);
        for (const char* pergunta : sim) robo.Sim(pergunta);
        for (const char* pergunta : nao) robo.Nao(pergunta);
        Clica(form, "Salvar");
        EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorcomtaxa", {"recno=?", titulo.Recno}), QStringList(esperado));
    }
}

/// Both answers to the question what the client pays would leave another value in the list than on the slip.
TEST_F(Familia, AValueTypedForASlipWhoseFormHasNoFeeAnyMoreIsWhatItsClientPays) {
    const TTitulo titulo = Lanca({.ValorPrevisto = 98, .FormaPagamento = "BOLETO", .ValorComTaxa = 100});
    // No answer is queued: BOLETO has no fee, so 100 is the price and the old value before the fee
    // is cleared.
    Edita(titulo, "valorprevisto", "100");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorcomtaxa"), QStringList("100|0"));
}

TEST_F(Familia, APriceTypedBackAfterASaveThatWasGivenUpHasTheFeeThatItHad) {
    TCprContas& form = AbreEm(Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100}));
    // The first round is given up at the question about the difference, after 200 was already
    // accepted as the client's price. The second round types the old 97 into the same form, which
    // must save with 100 before the fee and nothing left over from the 200.
    for (const auto& [previsto, pago] : {std::pair{"200", "97"}, {"97", "97"}}) {
        form.RecPag()["valorprevisto"].Digita(previsto);
        form.RecPag()["valorreal"].Digita(pago);
        if (previsto == QLatin1StringView("200")) {
            robo.Sim("são o que o cliente paga");
            robo.Janela("Existe uma diferença", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Escape); });
        }
        Clica(form, "Salvar");
    }
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa"), QStringList("97|97|100"));
}

TEST_F(Familia, TheMarkPaysWhatTheFirmGetsOfACardsTitleWhosePriceIsCorrected) {
    TCprContas& form = AbreEm(Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100}));
    // The client pays 200, so the firm gets 194. The mark pays the title without an amount being
    // typed, and must take the 194 and not the 97 that were stored.
    form.RecPag()["valorprevisto"].Digita("200");
    form.RecPag()["conciliado"].Digita("SIM");
    robo.Sim("são o que o cliente paga ?");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa"), QStringList("194|194|200"));
}

TEST_F(Familia, AValueLacksNoFeeOfTheCardThatAColleagueTookOffTheTitleMeanwhile) {
    const TTitulo titulo = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    TCprContas& form = AbreEm(titulo);
    // Changes the row behind the open form, which still shows VISA with 97 of 100. The save has to
    // go by the stored row, where no fee is left, and so it stores 98 without a question.
    Sql("update recpag set formapagamento='DINHEIRO',valorcomtaxa=null");
    form.RecPag()["valorprevisto"].Digita("98");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorcomtaxa"), QStringList("98|"));
}

TEST_F(Familia, ADeletionTellsWhatItLeaves) {
    // The 10 lacking are posted as an open title bound by 'S'. Unlike a discount it is money of
    // its own, so deleting the title leaves it, and the question has to name it.
    const TTitulo titulo = ComDiferenca(Recebido, 90, Receber);
    robo.Nao("[NF1-D] de ACME, R$ 10,00, está em aberto");
    Clica(AbreEm(titulo), "Excluir");
    // Turns the remainder into a paid one without the form, so that the second question must tell
    // of a payment and its date. Both answers are no, so both titles stay.
    Sql("update recpag set tipo='4',datapagamento='2024-03-15',valorreal=10 where vinculo='S'");
    robo.Nao("[NF1-D] de ACME, R$ 10,00, foi quitado em 15/03/2024");
    Clica(AbreEm(titulo), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("documento"), QStringList({"NF1", "NF1-D"}));
}

TEST_F(Familia, AnExcessPaidBackToAnotherPartyIsNoLongerTheTitles) {
    const TTitulo titulo = ComDiferenca(Recebido, 120, Pago);
    // The 20 paid back are bound by 'T'. Passing them to FORNEC makes them a payment of their own.
    const TTitulo devolvido = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='T'"}).at(0);
    robo.Sim(PassaAOutro);
    Edita(devolvido, "cliente", "FORNEC");
    // The document of the title changes and that of the repayment must not: it still reads NF1-D
    // at the end. The total stays at 120 - 20 = 100.
    Edita(titulo, "documento", "NF2");
    EXPECT_EQ(Demonstrativo(), 100);
    robo.Sim("[NF1-D] de FORNEC, R$ 20,00, foi quitado");
    Clica(AbreEm(titulo), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("cliente,documento"), QStringList("FORNEC|NF1-D"));
}

TEST_F(Familia, MoneyOwedBackToAClientIsPaidInItsClonesToo) {
    // The 20 received too much are an open bill, but one owed to a client and not to a supplier.
    // The clone must keep that, or it could not be paid like the first.
    ComDiferenca(Recebido, 120, Pagar);
    const TTitulo devido = LeTitulos(DoTeste("tipo='1'")).at(0);
    ClonaTitulo(devido, {.Quantidade = 1});
    const TTitulo clone = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "documento='NF1-D-C01'"}).at(0);
    Clica(AbreEm(clone).Botao(TComando::Realizado));
    EXPECT_EQ(Guardado(clone.Recno).ValorReal, 20);

    // The client's new name reaches it, though a supplier is called like him.
    Sql("insert into fornec (fantasia,empresa) values ('ACME','MATRIZ')");
    // The bill counts among the client's titles here, so the renaming for
    // `TFamiliaTitulo::Receber` has to reach it although it is one to be paid.
    PropagaRenome(TcDb->Rede, TitulosDe("ACME", "cliente", TFamiliaTitulo::Receber), {"ACME", "ZE", DaMatriz});
    EXPECT_EQ(ColunasDosTitulos("distinct cliente"), QStringList("ZE"));
}

TEST_F(Familia, ARemainderKeepsTheServiceOrderAndItsShareOfTheCardsFee) {
    // 60 of 100 were paid, so 40 remain. The remainder gets the same part of the value before the
    // fee: 40 per cent of 105 is 42.
    const TTitulo pago = Lanca({.Tipo = Recebido,
                                .DataPagamento = HojeDoTeste,
                                .ValorReal = 60,
                                .DocumentoAuxiliar = "OS-00000001",
                                .ValorComTaxa = 105});
    LancaDiferenca(
        pago.Recno,
        LancamentoDaDiferenca(Recebido, pago, {.Tipo = Receber, .Conta = "CAIXA", .Vencimento = HojeDoTeste + 30}));
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,documentoauxiliar,valorcomtaxa"),
              QStringList({"100|OS-00000001|105", "40|OS-00000001|42"}));
}

TEST_F(Familia, ARemainderIsOfferedOnceWhateverIsEdited) {
    // The question about the difference was settled when the remainder was posted. None of the
    // edits that follow may raise it again, whatever `numeroprotocolo` holds.
    const TTitulo titulo = ComDiferenca(Recebido, 90, Receber);
    Edita(titulo, "numeroprotocolo", "");
    Edita(titulo, "documento", "NF2");
    Sql("update recpag set numeroprotocolo='2024000123' where valorreal>0");
    Edita(titulo, "documento", "NF3");
    // The amount cannot be changed while the remainder exists: 100 received and 10 still owed
    // would count 110.
    robo.Ok("já foi lançado a difrença");
    Protege([&] { Edita(titulo, "valorreal", "100"); });
    EXPECT_EQ(Demonstrativo(), 100);

    // Without it the payment can be corrected.
    Sql("delete from recpag where vinculo='S'");
    Edita(titulo, "valorreal", "100");
    EXPECT_EQ(ColunasDosTitulos("valorreal"), QStringList{"100"});
}

TEST_F(Familia, SharesFollowAPaymentOfAnotherValueHoweverItIsMade) {
    // Three ways to pay 50 on a title of 100: typed in the form, by a receipt with 50 taken off,
    // and by custody in which the bank keeps 50 per cent.
    const std::pair<const char*, std::function<void(const TTitulo&)>> casos[] = {
        {"form", [&](const TTitulo& t) { Edita(t, "valorreal", "50"); }},
        {"receipt",
         [](const TTitulo& t) {
             EfetivaRecibo(MontaRecibo({&t, 1}, HojeDoTeste), {.Baixar = true, .Acrescimos = {-50, 0}});
         }},
        {"custody", [](const TTitulo& t) {
             CustodiaTitulos({&t, 1}, {HojeDoTeste, 50, "COFRE", "DINHEIRO"});
         }}};
    for (const auto& [nome, paga] : casos) {
        const TTitulo titulo = Rateado({.DataVencimento = HojeDoTeste + 30});
        EXPECT_EQ(Partes(), QStringList({"60", "40"}));
        // At once in the form; after the receipt, when the title is next saved there. A bank's interest is no
        // difference.
        if (nome != casos[2].first) robo.Nao("diferença de ( 50,00 )");
        paga(titulo);
        // Divided as before, 60 and 40 per cent of the 50 received are 30 and 20. The same must
        // hold after any of the three payments.
        EXPECT_EQ(Partes(), QStringList({"30", "20"})) << nome;
        Edita(titulo, "historico", "ligar");
        robo.Sim(PassaAOutro);
        Edita(titulo, "cliente", "OUTRO");
        EXPECT_EQ(Valor("select group_concat(distinct cliente) from recpag"), "OUTRO") << nome;
        robo.Sim("volta a ficar em aberto");
        // Reopened, the title owes its 100 again, so the shares have to return to 60 and 40.
        Edita(titulo, "datapagamento", "");
        EXPECT_EQ(Partes(), QStringList({"60", "40"})) << nome;
        Sql("delete from recpag");
    }
}

TEST_F(Familia, SharesGoToTheAccountThatPaysAndToTheCompanyUnlessDividedAmongSeveral) {
    MontaEmpresasVisiveis();
    const auto partes = [] { return ColunasDosTitulos("empresa,clienteconta", "vinculo='R'"); };
    const TTitulo titulo = Rateado({.Tipo = Pagar, .Cliente = "OUTRO"});
    // The batch pays one title: the count of 1 shows that the shares are not paid as titles of
    // their own. They take its account, COFRE, as the next check shows.
    EXPECT_EQ(BaixaTitulos({.Tipo = Pagar, .Inicio = titulo.DataVencimento, .Fim = titulo.DataVencimento},
                           {.ClienteConta = "COFRE"}),
              1);
    Edita(titulo, "empresa", "FILIAL");
    EXPECT_EQ(partes(), QStringList({"FILIAL|COFRE", "FILIAL|COFRE"}));
    // Moves just the first share, so the shares now belong to two companies.
    Sql("update recpag set empresa='MATRIZ' where vinculo='R' order by recno limit 1");
    Edita(titulo, "empresa", "MATRIZ");
    // A division among companies was made on purpose, so the title's move to MATRIZ leaves the
    // second share with FILIAL.
    EXPECT_EQ(partes(), QStringList({"MATRIZ|COFRE", "FILIAL|COFRE"}));
}

TEST_F(Familia, TakenOutOfCustodyATitleHasItsOwnAccountAndFormAgain) {
    Sql("insert into formapag (descricao) values ('VISA'),('ANTECIPACAO')");
    const auto custodia = [](const TTitulo& titulo) {
        CustodiaTitulos(
            {&titulo, 1},
            {.Data = HojeDoTeste, .Taxa = 3, .Conta = "COFRE", .Forma = "ANTECIPACAO", .SubstituiPagamentos = true});
        return Guardado(titulo.Recno);
    };
    const TTitulo cartao = Lanca({.DataVencimento = HojeDoTeste + 30,
                                  .ValorPrevisto = 97,
                                  .FormaPagamento = "VISA",
                                  .ClienteConta = "CAIXA",
                                  .ValorComTaxa = 100});
    // Put in custody twice. The second time the title already has COFRE and ANTECIPACAO, and those
    // must not replace the CAIXA and VISA that were kept the first time.
    custodia(custodia(cartao));
    ClonaTitulo(Guardado(cartao.Recno), {.Quantidade = 1});
    // The clone is not in custody, so it gets the title's own account and form. It is the only
    // open row, which is why the condition on the kind finds it.
    EXPECT_EQ(ColunasDosTitulos("clienteconta,formapagamento", "tipo=2"), QStringList{"CAIXA|VISA"});
    Sql("delete from recpag where tipo=2");
    Edita(cartao, "datapagamento", "14/03/2024");
    robo.Sim("o que o banco creditou");
    Edita(cartao, "valorreal", "93,80");
    // After the bank's amount was corrected, the client's 100 must still be known.
    EXPECT_EQ(ValorComTaxaAdministracao("ANTECIPACAO", cartao.Recno, 93.8_rs), 100);
    // The form is renamed while the title is in custody, and reopening must find it under its new
    // name.
    Sql("update formapag set descricao='CARTAO VISA' where descricao='VISA'");
    robo.Sim("volta a ficar em aberto");
    Edita(cartao, "datapagamento", "");
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta,formapagamento,valorprevisto,valorcomtaxa"),
              QStringList{"2|CAIXA|CARTAO VISA|97|100"});
    // What was kept for the custody goes once it is undone.
    EXPECT_EQ(Valor("select count(*) from fatotitulo where fato='C'"), "0");

    // As the exchange does.
    custodia(Guardado(cartao.Recno));
    // After a new name, now a new number: the form has to be found in this case too.
    Sql("update formapag set recno=recno+1000");
    robo.Sim("volta a ficar em aberto");
    Edita(cartao, "datapagamento", "");
    EXPECT_EQ(ColunasDosTitulos("clienteconta,formapagamento"), QStringList{"CAIXA|CARTAO VISA"});

    const TTitulo cheque = custodia(Lanca({.DataVencimento = HojeDoTeste + 30, .ClienteConta = "CAIXA"}));
    // A corrected amount must not make the title forget that it was in custody: reopened, it
    // returns to CAIXA.
    Edita(cheque, "valorreal", "100");
    robo.Sim("volta a ficar em aberto");
    Edita(cheque, "datapagamento", "");
    EXPECT_EQ(Guardado(cheque.Recno).ClienteConta, "CAIXA");
    Sql({"delete from recpag where recno=?", cheque.Recno});

    // The version before did not keep them.
    custodia(Guardado(cartao.Recno));
    // Clears what was kept at the custody. With nothing to go back to, the title is still reopened
    // but stays with the custody's account and form.
    Sql("update fatotitulo set id_conta=0,documento=null where fato='C'");
    robo.Sim("volta a ficar em aberto");
    Edita(cartao, "datapagamento", "");
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta,formapagamento"), QStringList{"2|COFRE|ANTECIPACAO"});
}

TEST_F(Familia, AFewCentavosTypedByMistakeChangeNeitherWhatIsDividedNorACardsFee) {
    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    const TTitulo cartao = Lanca({.ValorPrevisto = 95, .FormaPagamento = "ELO", .ValorComTaxa = 100});
    // At 5 per cent, 0,10 would be 0,105 before the fee, which whole centavos cannot hold. A rate
    // worked out again from such rounded values would no longer lead from 95 back to 100.
    for (const char* valor : {"0,10", "95"}) {
        robo.Nao("são o que o cliente paga");
        Edita(cartao, "valorprevisto", valor);
    }
    EXPECT_EQ(Guardado(cartao.Recno).ValorComTaxa, 100);
    Sql("delete from recpag");

    // Pays one centavo by mistake and then the right 100. The caller checks afterwards that what
    // hangs on the title has its old proportions.
    const auto corrige = [&](const TTitulo& titulo) {
        robo.Nao("Existe uma diferença");
        Edita(titulo, "valorreal", "0,01");
        Translacao();
        EXPECT_EQ(Demonstrativo(), 0.01_rs);
        Edita(titulo, "valorreal", "100");
    };
    // One centavo cannot be divided into 60 and 40 per cent, so the shares of the wrong payment
    // say nothing of the proportion. It has to come from elsewhere.
    corrige(Rateado());
    EXPECT_EQ(Partes(), QStringList({"60", "40"}));

    Sql("delete from recpag");
    const TTitulo pago{.Tipo = Recebido, .DataPagamento = HojeDoTeste};
    std::vector<TTitulo> origens;
    // The other way round: two received titles of 60 and 40 are joined into a single part of 100.
    // Correcting that part must give each source its own amount back.
    for (const TMoeda valor : {60, 40}) {
        TTitulo origem = pago;
        origem.ValorPrevisto = origem.ValorReal = valor;
        origens.push_back(Lanca(origem));
    }
    TTitulo inteiro = origens[0];
    inteiro.ValorPrevisto = inteiro.ValorReal = 100;
    DistribuiValores(origens, inteiro, {inteiro});
    corrige(PartesDaDistribuicao(Guardado(origens[0].Recno)).front());
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "tipolancamento='DISTRIBUIDO'"), (QStringList{"4|60", "4|40"}));
}

TEST_F(Familia, SharesThatWereArchivedAloneGoWithTheirTitleToo) {
    const TTitulo titulo = Rateado();
    // Moves the shares to `hstconta` and leaves the title in `recpag`, so a deletion that looked
    // only beside the title would miss them.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "vinculo='R'"});
    ExcluiComDependentes(titulo);
    EXPECT_EQ(Demonstrativo(), 0);
}

TEST_F(Familia, TitlesOfOneServiceOrderHaveSharesOfTheirOwn) {
    Sql("insert into rateio (secundario,empresa,secundarioratiar,percentual) values ('LUZ','MATRIZ','LOJA',100)");
    // The second title is a copy of the first, service order included, so the shares cannot be
    // told apart by `DocumentoAuxiliar`.
    const TTitulo um = Lanca({.CustoSecundario = "LUZ", .DocumentoAuxiliar = "OS-1"}), outro = Lanca(um);
    // The rule is applied twice to the first title. It must replace that title's share and leave
    // the other's alone, so that two shares remain and not one or three.
    for (const TTitulo& titulo : {um, outro, um}) RatAutomatico(titulo.Recno, HojeDoTeste);
    EXPECT_EQ(Partes().size(), 2);
    robo.Ok("só pode ser alterado pelo ditribuidor");
    Protege(
        [&] { Edita(LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='R'"}).at(0), "cliente", "OUTRO"); });
    EXPECT_EQ(ColunasDosTitulos("distinct cliente"), QStringList("ACME"));
    // The transaction is a temporary that ends with this statement, without a commit, so the
    // deletion is undone.
    ExcluiFamilia(TTransacaoDeTitulos(), {um.Identidade});
    EXPECT_EQ(Partes().size(), 2) << "the transaction was not committed";
    // Deleted through the form, the first title takes its own share with it and the other title
    // keeps its one.
    Clica(AbreEm(um), "Excluir");
    EXPECT_EQ(Partes().size(), 1);
}

TEST_F(Familia, WhatIsGivenUpOfASplitIsNoIncome) {
    // Sources of 100 and 70 become parts of 110 and 60. The sum of 170 must count once, for the
    // parts, although the sources are still stored.
    const std::vector<TTitulo> origens{Lanca(), Lanca({.ValorPrevisto = 70})};
    TTitulo maior = origens[0], menor = origens[0];
    maior.ValorPrevisto = 110, menor.ValorPrevisto = 60;
    DistribuiValores(origens, origens[0], {maior, menor});
    const std::vector<TTitulo> partes = PartesDaDistribuicao(Guardado(origens[0].Recno));
    EXPECT_EQ(Demonstrativo(), 170);

    robo.Sim("fundos perdido");
    Clica(AbreEm(partes[0]), "Perdido");
    // Writing off the part of 110 leaves the 60, and the sources may not step in for what was
    // given up.
    EXPECT_EQ(Demonstrativo(), 60);
    // Answers for three clicks to come: the deletion of the second part, the reactivation of the
    // first, and its deletion.
    robo.Sim("feito por uma distribuição").Sim("Receber/Recebida").Sim("feito por uma distribuição");
    Clica(AbreEm(partes[1]), "Excluir");
    EXPECT_EQ(Demonstrativo(), 0);
    Clica(AbreEm(partes[0]), "Ativar");
    EXPECT_EQ(Demonstrativo(), 110);
    // With the last part gone nothing stands for the sources any more, so they have to be deleted
    // with it or their 170 would count again.
    Clica(AbreEm(partes[0]), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("documento"), QStringList()) << "the sources are gone too";
}

TEST_F(Familia, NoRowOfAGroupGetsAKindOrAPartyByWhichItsMoneyCountsTwiceOrNever) {
    ComDiferenca(Recebido, 120, Recebido);
    const TTitulo cartao = Lanca({.ValorPrevisto = 97, .ValorComTaxa = 100}), inteiro = Lanca();
    Lanca({.Tipo = Pago,
           .ValorPrevisto = 3,
           .DataPagamento = HojeDoTeste,
           .ValorReal = 3,
           .TipoLancamento = Lancamento::Distribuido,
           .NovoVinculo = {TParentesco::Taxa, cartao.Identidade}});
    DistribuiValores({&inteiro, 1}, inteiro, {inteiro});
    Clica(AbreEm(PartesDaDistribuicao(Guardado(inteiro.Recno)).front()), "Conciliado");
    // 120 for the title with its excess, 97 for the card's title and 100 for the distributed one
    // make 317.
    EXPECT_EQ(Demonstrativo(), 317);

    const QStringList antes = ColunasDosTitulos("tipolancamento,cliente");
    // Goes through the rows whose kind of entry decides whether they count: differences, the fee,
    // and whatever belongs to a distribution.
    for (const TTitulo& linha :
         LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo in ('D','T') or documentoauxiliar like 'DT%'"})) {
        for (const QString& tipo : {Lancamento::Normal, Lancamento::Distribuidor}) {
            // Typing the kind that the row already has would change nothing, so there would be no
            // refusal to expect.
            if (tipo == linha.TipoLancamento) continue;
            if (linha.Conciliado) robo.Sim("alterar um lançamento conciliado");
            robo.Ok("não é permitido alterar");
            Protege([&] { Edita(linha, "tipolancamento", tipo); });
        }
        // Only the rows of a distribution refuse another party. Differences and fees are left out
        // of this check.
        if (!linha.NoGrupo("DT")) continue;
        robo.Sim("alterar um lançamento conciliado").Ok("não é permitido alterar");
        Protege([&] { Edita(linha, "cliente", "OUTRO"); });
    }
    EXPECT_EQ(ColunasDosTitulos("tipolancamento,cliente"), antes);
}

TEST_F(Familia, WhatWasPostedWithTheSourceOfASplitGoesWithItsLastPart) {
    // The title counts 100 and its fee -3. The split into a single part keeps the 97, so the fee
    // still counts while its title is only a source.
    const TTitulo cartao = Lanca();
    Lanca({.Tipo = Pago,
           .ValorPrevisto = 3,
           .DataPagamento = HojeDoTeste,
           .ValorReal = 3,
           .TipoLancamento = Lancamento::Distribuido,
           .NovoVinculo = {TParentesco::Taxa, cartao.Identidade}});
    DistribuiValores({&cartao, 1}, cartao, {cartao});
    EXPECT_EQ(Demonstrativo(), 97);
    robo.Sim("feito por uma distribuição");
    // The only part is also the last one, so its deletion takes the source and the fee bound to
    // it. A fee left behind would count as -3.
    Clica(AbreEm(PartesDaDistribuicao(Guardado(cartao.Recno)).front()), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("documento"), QStringList());
    // The source can still be asked about by its identity after its row is gone.
    EXPECT_EQ(ParadeiroDe(cartao.Identidade).Texto(), "foi excluído");
}

TEST_F(Familia, AnUndoneSplitGivesBackWhatHadBeenPaidWhateverBecameOfItsParts) {
    // One source is paid at 100 and the other is open with 70; each has a part of the same value.
    const TTitulo pago = Lanca({.Tipo = Recebido, .DataPagamento = HojeDoTeste, .ValorReal = 100});
    const TTitulo aberto = Lanca({.ValorPrevisto = 70});
    TTitulo parte = aberto;
    parte.ValorPrevisto = 70;
    DistribuiValores(std::vector{pago, aberto}, aberto, {pago, parte});
    robo.Sim("feito por uma distribuição");
    Clica(AbreEm(PartesDaDistribuicao(Guardado(pago.Recno)).front()), "Excluir");
    EXPECT_EQ(Demonstrativo(), 70);
    // The paid part was deleted before, so the payment of 100 has to come from the source itself.
    // Both sources return as they were, one received and one open.
    DesfazDistribuicao(Guardado(pago.Recno));
    EXPECT_EQ(ColunasDosTitulos("tipo,valorprevisto,valorreal"), QStringList({"4|100|100", "2|70|"}));
}

TEST_F(Familia, WhatIsGivenUpAfterTheLastRuleWentHasNoSharesLeft) {
    Sql("insert into rateio (secundario,empresa,secundarioratiar,percentual) values ('LUZ','MATRIZ','LOJA',100)");
    const TTitulo titulo = Lanca({.CustoSecundario = "LUZ"});
    RatAutomatico(titulo.Recno, HojeDoTeste);
    // Without any rule there is nothing to divide the title by again, so the removal of its shares
    // may not depend on finding one. A share left over would still count in the statement after
    // the title was written off.
    Sql("delete from rateio");
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    robo.Sim();
    Clica(AbreEm(titulo), "Perdido");
    EXPECT_EQ(Demonstrativo(), 0);
}

}  // namespace
}  // namespace torvic
