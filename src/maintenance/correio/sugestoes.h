#pragma once

#include <QStringList>

namespace torvic {

/// The addresses connected with a client, each as "Name [tag] < address >": its own, its seller's, its contacts' and
/// its referrer's. With `cobranca` its billing address comes first. A client with neither address nor seller is sought
/// among the prospects, and then among the suppliers. Where several clients have the name, `destinatario`, an address
/// of the one who is meant, tells which; without it, there are none.
QStringList SugestoesDeEmail(const QString& clienteFoco, bool cobranca, const QString& destinatario = {});

/// The address of such an entry; one without "<" is the address itself.
QString EnderecoDaSugestao(const QString& sugestao);

}  // namespace torvic
