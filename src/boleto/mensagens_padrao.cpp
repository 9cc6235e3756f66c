// The instructions that a slip prints by default.

#include <algorithm>
#include <cstdlib>

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

std::string Reais(TMoeda valor) {
    return "R$ " + valor.Formatada();
}

// The business-day form uses the stored count, raised to at least 1, so a count of 0 prints "no 1º
// dia útil". The other form ignores that count and prints the distance between the two dates
// without its sign: due on the 10th and protested on the 15th gives "em 5 dias corridos".
std::string Prazo(std::string_view verbo, TTipoDias tipo, int diasUteis, int diasCorridos) {
    if (tipo == dcUteis) {
        return Junta(verbo, " no ", std::to_string(std::max(diasUteis, 1)), "º dia útil após o vencimento");
    }
    return Junta(verbo, " em ", std::to_string(std::abs(diasCorridos)), " dias corridos após o vencimento");
}

// Builds the candidate sentences first and lets the type choose one. For a percentage type `valor`
// is a rate on the document's value, so 5 on a title of 200,00 prints R$ 10,00; otherwise it is
// already the amount. The sentence with a date is empty when `data` is.
std::string Desconto(const TTitulo& titulo, TTipoDesconto tipo, TData data, TMoeda valor) {
    const std::string conceder =
        "Conceder desconto de " + Reais(EhPercentual(tipo) ? titulo.ValorDocumento.Percentual(valor) : valor);
    const std::string ateAData = data.Vazia() ? "" : conceder + " para pagamento até " + data.Brasileiro();
    const std::string porDiaCorrido = conceder + " por dia de antecipaçao corrido.";
    switch (tipo) {
        // With no type given the date decides: a positive value without a date is read as a
        // discount per calendar day, and anything else as one that is valid until the date.
        case tdNaoInformado: return data.Vazia() && valor > 0 ? porDiaCorrido : ateAData;
        case tdValorFixoAteData:
        case tdPercentualAteData: return ateAData;
        case tdValorAntecipacaoDiaCorrido:
        case tdPercentualAntecipacaoDiaCorrido: return porDiaCorrido;
        case tdValorAntecipacaoDiaUtil:
        case tdPercentualAntecipacaoDiaUtil: return conceder + " por dia de antecipaçao útil.";
        default: return {};
    }
}

std::string Inicio(bool temDataPropria, TData data) {
    return temDataPropria ? "a partir de " + data.Brasileiro() : "após o vencimento";
}

std::string Juros(const TTitulo& titulo) {
    // Either source is enough to make the interest monthly, the typed field or the text code. The
    // value then prints as a rate with "% ao mês" instead of an amount in reais per day.
    const bool mensal = titulo.TipoMoraJuros == tmjTaxaMensal || titulo.TipoMoraJuros == tmjValorMensal ||
                        titulo.Textos->CodigoMoraJuros == "2" || titulo.Textos->CodigoMoraJuros == "B";
    const TData data = titulo.DataMoraJuros;
    // An interest date equal to the due date counts as no date of its own, and the text then says
    // "após o vencimento".
    return Junta("Cobrar juros de ",
                 mensal ? titulo.ValorMoraJuros.Brasileiro() + "% ao mês" : Reais(titulo.ValorMoraJuros) + " por dia",
                 " de atraso para pagamento ", Inicio(!data.Vazia() && data != titulo.Vencimento, data), ".");
}

}  // namespace

// Appends to `linhas` and leaves what is there. The order of the blocks is the order on the slip,
// and each is skipped when its own date or value is not set.
void TMotorBoleto::AdicionaMensagensPadrao(const TTitulo& t, TLinhas& linhas) const {
    if (!ImprimirMensagemPadrao) return;
    if (!t.DataProtesto.Vazia()) {
        linhas.push_back(Prazo("Protestar", t.TipoDiasProtesto, t.DiasDeProtesto, t.DataProtesto - t.Vencimento));
    }
    if (!t.DataNegativacao.Vazia()) {
        linhas.push_back(
            Prazo("Negativar", t.TipoDiasNegativacao, t.DiasDeNegativacao, t.DataNegativacao - t.Vencimento));
    }
    if (t.ValorAbatimento != 0) {
        linhas.push_back("Conceder abatimento de " + Reais(t.ValorAbatimento) +
                         (t.DataAbatimento.Vazia() ? "" : " para pagamento ate " + t.DataAbatimento.Brasileiro()));
    }
    if (t.ValorDesconto != 0) linhas.push_back(Desconto(t, t.TipoDesconto, t.DataDesconto, t.ValorDesconto));
    if (t.ValorDesconto2 != 0) linhas.push_back(Desconto(t, t.TipoDesconto2, t.DataDesconto2, t.ValorDesconto2));
    // The third discount passes a fixed type, so its value is always an amount in reais and never
    // a percentage.
    if (t.ValorDesconto3 != 0) linhas.push_back(Desconto(t, tdValorFixoAteData, t.DataDesconto3, t.ValorDesconto3));
    if (t.ValorMoraJuros != 0) linhas.push_back(Juros(t));
    if (t.PercentualMulta != 0) {
        // The fine prints as an amount, though the test above is on its percentage. Only a date
        // later than the due date is named.
        linhas.push_back(Junta("Cobrar multa de R$", t.MultaEmReais().Formatada(), " para pagamento ",
                               Inicio(t.DataMulta > t.Vencimento, t.DataMulta), "."));
    }
    // A count of zero falls to the second branch, where the date tells a limit on the due date
    // itself from no limit at all.
    if (const int dias = t.DiasAte(t.DataLimitePagamento)) {
        linhas.push_back("Não Receber após " + std::to_string(dias) + " dias");
    } else if (!t.DataLimitePagamento.Vazia()) {
        linhas.push_back("Não Receber após o Vencimento");
    }
}

}  // namespace torvic::boleto
