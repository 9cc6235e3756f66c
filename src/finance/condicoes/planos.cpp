/*
 * Turns the terms typed on a payment page into rows, with one Pagamento function for each kind of
 * payment. Each refuses incomplete terms, naming the edit at fault, and adds its rows through
 * TPlano, which copies the base's model row, numbers the documents and shares out what is left of
 * the total. The down payment must go in before the instalments, because these take only what it
 * leaves. Interest is not in the rows: ValorComJuros works it out for one row at a time.
 */
#include "finance/condicoes/planos.h"

#include <span>

#include "core/conversao/numeros.h"
#include "core/recusa.h"
#include "finance/titulos/partes_iguais.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const QString SemForma = ", você não definiu a Forma de Pagamento, Por Favor Verifique !!!";
const QString SemFormaDaEntrada = ", você não definiu a forma de pagamento da entrada, por favor verifique !!!";
const QString SemDataInicial = ", a data inicial da contagem não pode ficar em branco !!!";
const QString SemDias =
    ", o valor da Entrada está menor que o do Total da Compra, e não existe dados em P1,P2,P3... para distribuir o "
    "restante, Verifique !!!";

/// Gathers the rows, numbering their documents.
class TPlano {
public:
    explicit TPlano(const TBaseDoPlano& base, bool documentoUnico = false) : base_(base), unico_(documentoUnico) {}

    // The document number is counted after the row is added, so the first gets F01. The reference
    // points into Parcelas and may dangle once another row is added, so finish with it first.
    TParcelaAPagar& Aberta(TData vencimento, TMoeda valor, const QString& forma, const QString& historico) {
        TParcelaAPagar& parcela = Parcelas.emplace_back(base_.Modelo);
        parcela.DataVencimento = vencimento;
        parcela.ValorPrevisto = valor;
        parcela.FormaPagamento = forma;
        parcela.Documento = unico_ ? base_.Numero : DocumentoDaPrestacao(base_.Numero, Quantas());
        parcela.Historico = historico + " Ref.:" + base_.Numero;
        return parcela;
    }

    /// It is paid unless its date is still to come.
    void Entrada(const TEntradaDoPlano& entrada, const QString& paga, const QString& futura) {
        if (entrada.Valor <= 0) return;
        const bool venceu = entrada.Data <= base_.Hoje;
        TParcelaAPagar& parcela = Aberta(entrada.Data, entrada.Valor, entrada.Forma, venceu ? paga : futura);
        if (venceu) parcela.Realiza();
    }

    /// Shares what the rows so far lack of the total among those dates, and returns the new rows.
    std::span<TParcelaAPagar> Prestacoes(const std::vector<TData>& vencimentos, TArredondamento modo,
                                         const QString& forma, const QString& historico) {
        const int partes = static_cast<int>(vencimentos.size());
        // Rows already added are taken off the total, so Entrada has to run before this. A down
        // payment of 40 on 100 leaves 60 to share.
        const std::vector<TMoeda> valores = PartesIguais(base_.Total - TotalPrevisto(Parcelas), partes, modo);
        // Counts the rows already there: after a down payment, three instalments read 02/04, 03/04
        // and 04/04, or 2/4 to 4/4 with a single document number.
        const QString total = Ordinal(Quantas() + partes);
        for (int i = 0; i < partes; ++i)
            Aberta(vencimentos[i], valores[i], forma, historico + ' ' + Ordinal(Quantas() + 1) + '/' + total);
        return std::span(Parcelas).last(partes);
    }

    // Affects only rows added from now on; earlier ones keep their numbers.
    void DefineDocumentoUnico(bool unico) { unico_ = unico; }

    TParcelasAPagar Parcelas;

private:
    int Quantas() const { return static_cast<int>(Parcelas.size()); }
    QString Ordinal(int n) const { return unico_ ? QString::number(n) : ZerosEsquerda(n, 2); }

    const TBaseDoPlano& base_;
    bool unico_;
};

std::vector<TData> VencimentosDaLista(TData inicio, const std::vector<int>& dias) {
    std::vector<TData> vencimentos;
    for (const int prazo : dias) {
        // Unused days are skipped wherever they stand, and the order typed is kept: 30, 0, 60
        // gives two dates.
        if (prazo > 0) vencimentos.push_back(inicio + prazo);
    }
    return vencimentos;
}

std::vector<TData> VencimentosDaSerie(const TTermosAPrazo& termos) {
    std::vector<TData> vencimentos;
    // Each date counts from the start, not from the one before, and the first falls one step after
    // it: 3 instalments every 15 days give days 15, 30 and 45.
    for (int i = 1; i <= termos.Parcelas; ++i) {
        vencimentos.push_back(termos.IncrementarMes ? termos.DataContagem.MaisMeses(i)
                                                    : termos.DataContagem + i * termos.Frequencia);
    }
    return vencimentos;
}

TFormaDePagamento Cartao(const TFormasDePagamento& formas, const QString& nome, const QString& controle) {
    // Without this check an unknown card would read as one with no fee and no days.
    ExigeNoCampo(formas.contains(ChaveDoNome(nome)), controle,
                 ", Nome de Cartão Não Encontrado, Por Favor Verifique !!!");
    return formas[ChaveDoNome(nome)];
}

}  // namespace

TParcelasAPagar PagamentoAVista(const TBaseDoPlano& base, const QString& forma, const QString& chequeBanco) {
    ExigeNoCampo(!forma.isEmpty(), "CbForma", SemForma);
    // Copied, since the TPlano is a temporary that is gone at the end of this statement.
    TParcelaAPagar parcela = TPlano(base).Aberta(base.Hoje, base.Total, forma, "Pg a Vista");
    parcela.NumeroDocumento = chequeBanco;
    parcela.Realiza();
    return {parcela};
}

TParcelasAPagar PagamentoContaCliente(const TBaseDoPlano& base, const QString& forma, const QString& chequeBanco) {
    ExigeNoCampo(!forma.isEmpty(), "CbFormaCc", SemForma);
    TParcelaAPagar parcela = TPlano(base).Aberta(base.Hoje, base.Total, forma, "Pag. Conta Cliente,");
    parcela.NumeroDocumento = chequeBanco;
    // Replaces the number that Aberta gave. The row stays open, unlike that of PagamentoAVista.
    parcela.Documento = DocumentoContaCliente;
    return {parcela};
}

TParcelasAPagar PagamentoPreDatado(const TBaseDoPlano& base, const TTermosAPrazo& termos) {
    const TEntradaDoPlano& entrada = termos.Entrada;
    const bool comEntrada = entrada.Valor > 0;
    ExigeNoCampo(!comEntrada || !entrada.Forma.isEmpty(), "CbFormaEntrada", SemFormaDaEntrada);
    ExigeNoCampo(!termos.Forma.isEmpty(), "CbFormaParcela",
                 ", você não definiu a forma de pagamento das parcelas, por favor verifique !!!");
    ExigeNoCampo(entrada.Valor <= base.Total, "Entrada",
                 ", o valor do primeiro pagamento está maior que o valor Total, verifique.");
    ExigeNoCampo(!comEntrada || !entrada.Data.Vazia(), "DataEntrada",
                 ", Preencha a data do Primeiro Pagamento pois existe um Valor de Entrada !!!");

    // The series wins over the listed days. It needs a count and a step, in days or months; a
    // count with no step falls through to the other cases.
    const bool serie = termos.Parcelas > 0 && (termos.Frequencia > 0 || termos.IncrementarMes);
    const std::vector<TData> lista = VencimentosDaLista(termos.DataContagem, termos.Dias);
    // A down payment of the whole total leaves nothing to share, so the listed days are then
    // ignored.
    const bool comLista = !lista.empty() && entrada.Valor < base.Total;
    ExigeNoCampo(!(serie || comLista) || !termos.DataContagem.Vazia(), "DataContagem", SemDataInicial);

    // A series numbers its documents even if the base asks for a single one.
    TPlano plano(base, base.DocumentoUnico && !serie);
    if (serie) {
        plano.Entrada(entrada, "Pag. entrada", "Pag. entrada,");
        plano.Prestacoes(VencimentosDaSerie(termos), TArredondamento::Comercial, termos.Forma, "Pag. Pré, Prestação");
    } else if (comLista) {
        const QString historico = base.DocumentoUnico ? "Pag. à vista Entrada" : "Pag. à vista entrada";
        plano.Entrada(entrada, historico, historico);
        plano.Prestacoes(lista, TArredondamento::Corte, termos.Forma, "Pag. Pré, Prestação");
    } else if (comEntrada) {
        // With no dates, nothing could take the rest of a smaller down payment: 40 on 100 is
        // refused here.
        ExigeNoCampo(entrada.Valor == base.Total, "P1", SemDias);
        plano.Entrada(entrada, "Pag. à vista", "Pag. pré datado");
    } else {
        // Neither down payment nor days: one title for the total, on the date of the down-payment
        // edit, left open even if that day has come.
        plano.Aberta(entrada.Data, base.Total, base.DocumentoUnico ? entrada.Forma : termos.Forma, "Pag. pré datado");
    }
    return plano.Parcelas;
}

TParcelasAPagar PagamentoCartaoPre(const TBaseDoPlano& base, const TTermosDoCartao& termos,
                                   const TFormasDePagamento& formas) {
    const TEntradaDoPlano& entrada = termos.Entrada;
    if (entrada.Valor > 0) {
        ExigeNoCampo(!entrada.Forma.isEmpty(), "CartaoPreEntrada", SemFormaDaEntrada);
        ExigeNoCampo(entrada.Valor <= base.Total, "ValorEntradaCartao",
                     ", o valor da entrada não pode ser maior que o valor Total. Por Favor Verifique !!!");
        ExigeNoCampo(!entrada.Data.Vazia(), "DataEntradaCartao",
                     ", Preencha a data do primeiro pagamento pois existe um valor de entrada !!!");
        ExigeNoCampo(!termos.NumeroCartao.isEmpty(), "NumeroCartaoPre",
                     ", informe o Número e o Vencimento do Cartão !!!");
    }

    TPlano plano(base);
    // The down payment's form is the card here. A total of 200.00 with a fee of 3 % and 30 days
    // gives 194.00 due 30 days from today, with 200.00 as the gross; the date typed is not used.
    if (entrada.Valor == base.Total) {
        const TFormaDePagamento cartao = Cartao(formas, entrada.Forma, "CartaoPreEntrada");
        TParcelaAPagar& parcela =
            plano.Aberta(base.Hoje + cartao.Dias, cartao.Liquido(base.Total), entrada.Forma, "Pg Cartão");
        parcela.ValorBruto = base.Total;
        parcela.NumeroDocumento = termos.NumeroCartao;
        return plano.Parcelas;
    }

    const std::vector<TData> vencimentos = VencimentosDaLista(termos.DataContagem, termos.Dias);
    ExigeNoCampo(!vencimentos.empty(), "CartaoP1", SemDias);
    ExigeNoCampo(!termos.Cartao.isEmpty(), "NomeCartaoPre", ", informe o nome do Cartão  !!!");
    ExigeNoCampo(!termos.DataContagem.Vazia(), "DataContagemCartao", SemDataInicial);
    const TFormaDePagamento cartao = Cartao(formas, termos.Cartao, "NomeCartaoPre");

    plano.Entrada(entrada, "Ent Ct Pré", "Ent Ct Pré");
    // Switched only after the down payment, which keeps its numbered document while the
    // instalments may share the plain one.
    plano.DefineDocumentoUnico(base.DocumentoUnico);
    const auto prestacoes = plano.Prestacoes(vencimentos, TArredondamento::Corte, termos.Cartao, "Ct Pré Parcela");
    TLiquidos liquidos;
    for (TParcelaAPagar& parcela : prestacoes) {
        parcela.ValorBruto = parcela.ValorPrevisto;
        // The fee is worked out on the running sum. Three of 33.33 at 2.5 %, rounded to the
        // nearest centavo, give 32.50, 32.49 and 32.50: 97.49, as for 99.99 at once, where
        // rounding each alone would give 97.50.
        parcela.ValorPrevisto = liquidos.Proximo(cartao, parcela.ValorBruto);
        parcela.NumeroDocumento = termos.NumeroCartao;
    }
    return plano.Parcelas;
}

TMoeda ValorComJuros(const TParcelaAPagar& parcela, TMoeda juros, TData hoje) {
    const TData vencimento = parcela.DataVencimento;
    if (parcela.Paga() || juros <= 0 || vencimento <= hoje) return parcela.ValorPrevisto;
    const int diasDoMes = UltimoDiaDoMes(vencimento.Ano(), vencimento.Mes());
    // The monthly rate is spread over the days of the month in which the row falls due: 100.00 at
    // 3 %, due in 10 days in a 30-day month, gains 1.00. It is simple interest, so 60 days would
    // gain 6.00.
    return parcela.ValorPrevisto + parcela.ValorPrevisto.Proporcao(juros * (vencimento - hoje), 100 * diasDoMes, 2);
}

}  // namespace torvic
