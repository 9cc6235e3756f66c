#pragma once

#include <QObject>

namespace torvic {

/// Turns SIGTERM, SIGINT, SIGHUP and the desktop's request to quit into the end of every running event loop, so that
/// the program leaves by its usual road. There is one per process.
class TPedidoSaida : private QObject {
public:
    TPedidoSaida();

    /// Also true for a request that came before the main loop started.
    bool Chegou() const { return chegou_; }

private:
    bool eventFilter(QObject* alvo, QEvent* evento) override;
    void Atende();

    bool chegou_ = false;
};

}  // namespace torvic
