#pragma once

#include <QObject>

namespace torvic {

/// Turns SIGTERM, SIGINT, SIGHUP and the desktop's request to quit into the end of every running event loop, so that
/// the program leaves by its usual road, and sets `SaidaPedida`. There is one per process.
class TPedidoSaida : private QObject {
public:
    TPedidoSaida();

private:
    bool eventFilter(QObject* alvo, QEvent* evento) override;
    void Atende();
};

}  // namespace torvic
