#pragma once

#include "finance/titulos/titulo.h"

/// The two ways of dividing money by hand. A split settles some titles and replaces them with others of the same total;
/// an apportionment leaves one title as it is and hangs settled rows on it, one per result centre.
///
/// Each write is all or nothing, and throws when a title is no longer as it was seen or the parts do not add up.
/// Of a part they take company, party, dates, values, centre, chart, form, account, number and history.
namespace torvic {

TMoeda ValorADistribuir(std::span<const TTitulo> titulos);

/// Refuses, with `TRecusa`, titles that cannot be split together.
void ExigeDistribuiveis(std::span<const TTitulo> titulos);
/// The title to propose after `partes`: what one of the parties still owes, or has paid, of the sources.
TTitulo ProximaParte(std::span<const TTitulo> origens, std::span<const TTitulo> partes);
/// Whether a part is paid at another value than the expected one. The rest would be owed by nobody, and an excess be
/// received from nowhere.
inline bool MalPaga(const TTitulo& parte) {
    return parte.ValorReal > 0 && !IguaisEmCentavos(parte.ValorReal, parte.ValorPrevisto);
}
/// What the user is told of one.
inline constexpr char AvisoDaParteMalPaga[] =
    ", o valor pago é diferente do previsto: lance o restante em outra linha !!!";
/// The parts at what their clients owe. They add up to the sources, from whose value a card's fee may have been taken;
/// whoever pays a part without a card owes that too.
std::vector<TTitulo> SemTaxaDeCartao(std::span<const TTitulo> origens, std::vector<TTitulo> partes);
/// The new titles take their family and invoice number from `modelo`. Each party keeps its sum, but for a card's fee,
/// and what was paid stays paid. Returns the number of the split.
QString DistribuiValores(std::span<const TTitulo> origens, const TTitulo& modelo, std::vector<TTitulo> partes);
/// One of the titles that a split settled.
bool EhOrigemDeDistribuicao(const TTitulo& titulo);
/// The new titles of the source's split.
std::vector<TTitulo> PartesDaDistribuicao(const TTitulo& origem);
/// What was first paid in that split itself, so that its undo takes the payment back.
TMoeda PagoSoNaDistribuicao(const TTitulo& origem);
/// Refuses, with `TRecusa`, to undo that split where it would lose money.
void ExigeDesfazivel(const TTitulo& origem);
/// Deletes and logs the new titles, and gives every source back as it was. Refuses as `ExigeDesfazivel`.
void DesfazDistribuicao(const TTitulo& origem);

/// An open title that a split made becomes one of its own, with its slips and commissions. The split keeps the others.
TTitulo TiraDaDistribuicao(const TTransacaoDeTitulos& transacao, const TTitulo& travado);

/// Refuses, with `TRecusa`, a title that cannot be apportioned.
void ExigeRateavel(const TTitulo& titulo);
/// Returns the number of the apportionment.
QString RateiaTitulo(const TTitulo& pai, std::vector<TTitulo> partes);
/// Of an apportionment by hand or an automatic one.
bool EhPaiDeRateio(const TTitulo& titulo);
void DesfazRateio(const TTitulo& pai);

}  // namespace torvic
