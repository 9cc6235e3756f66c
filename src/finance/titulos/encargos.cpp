/*
 * Works out what a late title is worth and holds the clients' rates for it. `AtrasoPeloCliente`
 * chooses whose rates apply, leaves the sum to `AtrasoPelaFirma` and then grants the grace. Names
 * have to go through `Carrega` before `De` can answer for them.
 */
#include "finance/titulos/encargos.h"

#include "base/erro.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Per cent. A negative rate is an exemption, never a discount.
TMoeda TaxaTotal(const TEncargos& encargos, int dias) {
    // With a fine of 2 and interest of 0,1 a day, 10 days give 3 per cent, so 100,00 becomes
    // 103,00.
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
    // A title without a due date is never late.
    if (vencimento.Vazia()) return {0, valor};
    const int dias = hoje - vencimento;
    return {dias, dias < 0 ? valor : ValorCorrigido(valor, dias, firma)};
}

TAtraso AtrasoPeloCliente(TMoeda valor, TData vencimento, TData hoje, const TEncargos& cliente,
                          const TEncargos& firma) {
    // One day is enough to tell whether the client has a positive rate, even with interest alone
    // and no fine.
    const TAtraso atraso = AtrasoPelaFirma(valor, vencimento, hoje, TaxaTotal(cliente, 1) > 0 ? cliente : firma);
    // Grace only postpones the charge: with 3 days of it, the fourth day bears interest for all 4.
    // Even without any, a title due today owes nothing extra here.
    return atraso.Dias >= 0 && atraso.Dias <= cliente.DiasDeCarencia ? TAtraso{0, valor} : atraso;
}

bool TEncargosDosClientes::Tem(const QString& fantasia) const {
    return falhou_ || porNome_.contains(ParaBusca(fantasia));
}

void TEncargosDosClientes::Carrega(const QStringList& fantasias) {
    falhou_ = true;  // until there is an answer: a failed query is not sent again for each of them
    const TResultado clientes = LeSql(
        {"select fantasia,empresa,multa,juros,diasjuros from cliente where fantasia in (?) order by recno", fantasias});
    falhou_ = false;
    // Leaves an empty entry for a name that no client has, so that `Tem` counts it as loaded.
    for (const QString& fantasia : fantasias) porNome_[ParaBusca(fantasia)];
    for (const TLinha& cliente : clientes) {
        porNome_[ParaBusca(cliente[0].Texto())].push_back(
            {cliente[1].Texto(), {cliente[2].Moeda(), cliente[3].Moeda(), static_cast<int>(cliente[4].Inteiro())}});
    }
}

TEncargos TEncargosDosClientes::De(const QString& fantasia, const QString& empresa) const {
    if (falhou_) Aborta();
    const auto fichas = porNome_.constFind(ParaBusca(fantasia));
    if (fichas == porNome_.constEnd() || fichas->empty()) return {};
    // The client registered in the title's company is preferred; failing that, the first of the
    // name serves.
    const auto daqui = std::ranges::find_if(*fichas, [&](const TFicha& f) { return Iguais(f.Empresa, empresa); });
    return (daqui == fichas->end() ? fichas->front() : *daqui).Encargos;
}

}  // namespace torvic
