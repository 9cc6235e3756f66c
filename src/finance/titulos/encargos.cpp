#include "finance/titulos/encargos.h"

#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Per cent. A negative rate is an exemption, never a discount.
TMoeda TaxaTotal(const TEncargos& encargos, int dias) {
    return std::max(encargos.Multa, TMoeda()) + std::max(encargos.Juros, TMoeda()) * dias;
}

}  // namespace

TEncargos TEncargos::DaFirma() {
    return {.Multa = TMoeda::DeReal(Configuracoes.MultaAtraso), .Juros = TMoeda::DeReal(Configuracoes.JurosMora)};
}

TMoeda ValorCorrigido(TMoeda valor, int dias, const TEncargos& encargos) {
    return valor + valor.Percentual(TaxaTotal(encargos, dias));
}

TAtraso AtrasoPelaFirma(TMoeda valor, TData vencimento, TData hoje, const TEncargos& firma) {
    if (vencimento.Vazia()) return {0, valor};
    const int dias = hoje - vencimento;
    return {dias, dias < 0 ? valor : ValorCorrigido(valor, dias, firma)};
}

TAtraso AtrasoPeloCliente(TMoeda valor, TData vencimento, TData hoje, const TEncargos& cliente,
                          const TEncargos& firma) {
    const TAtraso atraso = AtrasoPelaFirma(valor, vencimento, hoje, TaxaTotal(cliente, 1) > 0 ? cliente : firma);
    return atraso.Dias >= 0 && atraso.Dias <= cliente.DiasDeCarencia ? TAtraso{0, valor} : atraso;
}

bool TEncargosDosClientes::Tem(const QString& fantasia) const {
    return porNome_.contains(ParaBusca(fantasia));
}

void TEncargosDosClientes::Carrega(const QStringList& fantasias) {
    // Entered first, so that a failed query is not sent again for each of them.
    for (const QString& fantasia : fantasias) porNome_[ParaBusca(fantasia)];
    for (const TLinha& cliente :
         LeSql({"select fantasia,multa,juros,diasjuros from cliente where fantasia in (?)", fantasias})) {
        porNome_[ParaBusca(cliente[0].Texto())] = {cliente[1].Moeda(), cliente[2].Moeda(),
                                                   static_cast<int>(cliente[3].Inteiro())};
    }
}

TEncargos TEncargosDosClientes::De(const QString& fantasia) const {
    return porNome_.value(ParaBusca(fantasia));
}

}  // namespace torvic
