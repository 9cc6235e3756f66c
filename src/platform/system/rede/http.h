#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

namespace torvic {

/// The body of a small answer to an HTTP or HTTPS GET. Any failure throws `TErro` with the reason alone, for the
/// address may hold a key. `esperando` is called at least once a second; throwing from it gives up.
QByteArray LeDaWeb(const QString& endereco, int limiteSegundos, const std::function<void()>& esperando = {});

}  // namespace torvic
