/*
 * Gives each slip the instalment pair it prints: read from the document for agreements, counted
 * per client for the others.
 */
#include "finance/boletos/parcelas.h"

#include <QRegularExpression>

#include "platform/maiusculas.h"

namespace torvic {

QHash<QString, boleto::TParcelaImpressa> ParcelasImpressas(std::vector<TBoleto> boletos) {
    static const QRegularExpression DeAcordo(R"(^CO-(\d+)/(\d+)-)");
    // Places are counted in this order; slips due on the same day keep the order given.
    std::ranges::stable_sort(boletos, {}, &TBoleto::Vencimento);
    QHash<QString, boleto::TParcelaImpressa> parcelas;
    QHash<QString, QStringList> avulsos;
    for (const TBoleto& boleto : boletos) {
        // "CO-2/5-" at the start gives 2 of 5.
        if (const QRegularExpressionMatch acordo = DeAcordo.match(boleto.Documento); acordo.hasMatch())
            parcelas[boleto.Numero] = {acordo.captured(1).toInt(), acordo.captured(2).toInt()};
        else
            avulsos[EmMaiusculas(boleto.Cliente.trimmed())] << boleto.Numero;
    }
    // Three loose slips of one client become 1 of 3, 2 of 3 and 3 of 3.
    for (const QStringList& numeros : avulsos)
        for (int i = 0; i < numeros.size(); ++i) parcelas[numeros[i]] = {i + 1, static_cast<int>(numeros.size())};
    return parcelas;
}

}  // namespace torvic
