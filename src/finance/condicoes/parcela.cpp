/*
 * Holds the rules of a single row of the payment terms: when it counts as paid, what a card's fee
 * leaves of it and which account takes it. Functions that alter a row return a changed copy, apart
 * from Realiza and Reabre, which work in place. ConfereParcela checks the fields, then settles
 * cash that is due, then sets the account, using the table that LeFormasDePagamento loads.
 */
#include "finance/condicoes/parcela.h"

#include "common/chaves/interruptores.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool EmDinheiro(const TParcelaAPagar& parcela) {
    return Iguais(parcela.FormaPagamento, NomeAtualDaForma("DINHEIRO"));
}

bool DinheiroVencido(const TParcelaAPagar& parcela, TData hoje) {
    return parcela.DataVencimento <= hoje && EmDinheiro(parcela);
}

}  // namespace

void TParcelaAPagar::Realiza(TMoeda desconto) {
    ExigeNoCampo(desconto >= 0 && desconto < 100, "EdPagamentoDesconto",
                 ", o desconto tem que ser de 0 a menos de 100 % !!!");
    DataPagamento = DataVencimento;
    // The discount is cut to whole centavos: 5 % of 9.99 is 0.4995, cut to 0.49, so 9.50 is paid.
    // As the rate stays below 100, a value of one centavo or more never comes out as zero.
    ValorReal = ValorPrevisto - ValorPrevisto.Percentual(desconto, 2, TArredondamento::Corte);
}

void TParcelaAPagar::Reabre() {
    DataPagamento = {};
    ValorReal = 0;
    // Cleared along with the payment, because ConfereParcela refuses a reconciled row that has no
    // payment date.
    Conciliado = "NÃO";
}

TMoeda TotalPrevisto(const TParcelasAPagar& parcelas) {
    TMoeda total;
    for (const TParcelaAPagar& parcela : parcelas) total += parcela.ValorPrevisto;
    return total;
}

TFormasDePagamento LeFormasDePagamento(const QString& empresa) {
    TFormasDePagamento formas;
    for (const TLinha& forma : LeSql({"select descricao,administracao,dias,clienteconta from formapag order by ?",
                                      FormasParaAEmpresa({"?", empresa})})) {
        const QString nome = ChaveDoNome(forma["descricao"].Texto());
        // The query puts the company's own form first, so the first of each name is kept and later
        // namesakes are dropped.
        if (formas.contains(nome)) continue;
        formas[nome] = {forma["administracao"].Moeda(), static_cast<int>(forma["dias"].Inteiro()),
                        forma["clienteconta"].Texto().trimmed()};
    }
    return formas;
}

QString ContaVinculada(const QString& forma, const TFormasDePagamento& formas) {
    return ConfigAtiva("contacorrenteviculada") ? formas.value(ChaveDoNome(forma)).ClienteConta : QString();
}

QString ContaSemAForma(const QString& conta, const QString& anterior, const TParcelaAPagar& modelo,
                       const TFormasDePagamento& formas) {
    const QString vinculada = ContaVinculada(anterior, formas);
    return !vinculada.isEmpty() && Iguais(conta, vinculada) ? modelo.ClienteConta : conta;
}

TParcelaAPagar ComATaxaDe(const TFormaDePagamento& forma, TParcelaAPagar parcela, bool valorDigitado) {
    if (valorDigitado) {
        parcela.ValorBruto = ValorComTaxa(parcela.ValorPrevisto, forma.Administracao).Arredondada();
        return parcela;
    }
    // Must be read before ValorPrevisto changes. A row paid in full follows the new net value,
    // while one paid at a discount keeps its amount. A gross of 100.00 with a fee of 5 % gives
    // 95.00.
    const bool semDesconto = parcela.ValorReal == parcela.ValorPrevisto;
    parcela.ValorPrevisto = forma.Liquido(parcela.ValorBruto);
    if (semDesconto) parcela.ValorReal = parcela.ValorPrevisto;
    return parcela;
}

TParcelaAPagar ParcelaAvulsa(TParcelaAPagar modelo) {
    if (EmDinheiro(modelo)) modelo.FormaPagamento.clear();
    return modelo;
}

TParcelaAPagar ComOsTermos(TParcelaAPagar parcela, const TParcelaAPagar& antes, const TParcelaAPagar& agora) {
    using P = TParcelaAPagar;
    // Read before the loop, which may fill CustoPrincipal first and so hide that the row had no
    // terms.
    const bool semTermos = parcela.CustoPrincipal.isEmpty();
    // A chart account is one of its centre's, so neither follows alone.
    const bool doCentro = parcela.CustoPrincipal == antes.CustoPrincipal &&
                          parcela.CustoSecundario == antes.CustoSecundario && !agora.CustoPrincipal.isEmpty();
    const std::pair<QString P::*, bool> campos[] = {
        {&P::CustoPrincipal, doCentro},
        {&P::CustoSecundario, doCentro},
        {&P::ClienteConta, parcela.ClienteConta == antes.ClienteConta},
        {&P::FormaPagamento, parcela.FormaPagamento == antes.FormaPagamento},
    };
    // A field still equal to the old term follows; one edited by hand stays. If the form goes from
    // A to B, a row with A gets B, but one set to C keeps C.
    for (const auto& [campo, segue] : campos)
        if (segue || (semTermos && (parcela.*campo).isEmpty())) parcela.*campo = agora.*campo;
    return parcela;
}

TParcelaAPagar ConfereParcela(TParcelaAPagar p, const TFormasDePagamento& formas, TData hoje) {
    ExigeNoCampo(p.ClienteConta.isEmpty() || Existe("conta", "clienteconta", p.ClienteConta, ContasDeVenda),
                 "clienteconta", ", conta corrente não cadastrada !!!");
    // Cash of a mistyped name would stay owed, a card's fee be forgotten, and the activity's slips be refused.
    ExigeNoCampo(p.FormaPagamento.isEmpty() || Existe("formapag", "descricao", p.FormaPagamento), "formapagamento",
                 ", forma de pagamento não cadastrada !!! Tecle F3 para escolher.");
    ExigeNoCampo(p.Conciliado == "SIM" || p.Conciliado == "NÃO", "conciliado",
                 ", conciliado tem que ser (Sim ou Não) !!!");
    ExigeNoCampo(p.Conciliado != "SIM" || p.Paga(), "datapagamento",
                 ", conciliado (Sim) tem que ter data de pagamento !!!");
    ExigeNoCampo(!p.DataVencimento.Vazia(), "datavencimento", ", a data de vencimento não pode ficar em branco !!!");
    ExigeNoCampo(p.ValorPrevisto.Centavos() > 0, "valorprevisto", ", o valor previsto não pode ficar zerado !!!");
    // With the next check this keeps one rule: the paid value is above 0 when there is a payment
    // date, and 0 when there is none.
    ExigeNoCampo(!p.Paga() || p.ValorReal > 0, "valorreal", ", o valor pago não pode ficar zerado !!!");
    ExigeNoCampo(p.Paga() || p.ValorReal == 0, "datapagamento", ", Valor Pago sem Data Pagamento !!! ");

    // Comes after the checks, as Realiza would overwrite a paid value typed without a date instead
    // of letting it be refused.
    if (!p.Paga() && DinheiroVencido(p, hoje)) p.Realiza();
    p.ClienteConta = PrimeiroPreenchido({ContaVinculada(p.FormaPagamento, formas), p.ClienteConta});
    return p;
}

// An unchanged payment date means that nobody entered it anew. Cash paid because it was due today,
// then moved to tomorrow, gives true; with a new payment date it gives false.
bool PagamentoIncerto(const TParcelaAPagar& antes, const TParcelaAPagar& parcela, TData hoje) {
    const bool mudou = parcela.FormaPagamento != antes.FormaPagamento || parcela.DataVencimento != antes.DataVencimento;
    return parcela.Paga() && parcela.DataPagamento == antes.DataPagamento && mudou && EmDinheiro(antes) &&
           !DinheiroVencido(parcela, hoje);
}

QString DocumentoDaPrestacao(const QString& numero, int prestacao) {
    return numero + "-F" + ZerosEsquerda(prestacao, 2);
}

QString ProximoDocumento(const QString& numero, const QString& ultimoDocumento, const QStringList& emUso) {
    const QString prefixo = numero + "-F";
    // After AT-1-F03 the search starts at 4, and moves to 5 if AT-1-F04 is in use. A last document
    // with another prefix, or no number after it, starts it at 1.
    int prestacao = ultimoDocumento.startsWith(prefixo) ? ultimoDocumento.mid(prefixo.size()).toInt() + 1 : 1;
    while (emUso.contains(DocumentoDaPrestacao(numero, prestacao))) ++prestacao;
    return DocumentoDaPrestacao(numero, prestacao);
}

}  // namespace torvic
