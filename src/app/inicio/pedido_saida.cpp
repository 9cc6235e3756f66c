#include "app/inicio/pedido_saida.h"

#include <sys/eventfd.h>

#include <QCoreApplication>
#include <QSocketNotifier>
#include <cerrno>
#include <csignal>

#include "db/encerramento.h"

namespace torvic {
namespace {

int campainha = -1;

/// A signal handler may do next to nothing, so it only leaves word for whoever is waiting and wakes the event loop.
void Toca(int) {
    const int erroAnterior = errno;
    SaidaPedida = true;
    eventfd_write(campainha, 1);
    errno = erroAnterior;
}

}  // namespace

TPedidoSaida::TPedidoSaida() {
    campainha = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    connect(new QSocketNotifier(campainha, QSocketNotifier::Read, this), &QSocketNotifier::activated, this, [this] {
        eventfd_t toques = 0;
        eventfd_read(campainha, &toques);
        Atende();
    });
    for (const int sinal : {SIGTERM, SIGINT, SIGHUP}) std::signal(sinal, Toca);
    qApp->installEventFilter(this);
}

bool TPedidoSaida::eventFilter(QObject* alvo, QEvent* evento) {
    // Left to Qt, it would close the main window, which only logs the user off.
    if (alvo != qApp || evento->type() != QEvent::Quit) return false;
    Atende();
    return true;
}

void TPedidoSaida::Atende() {
    SaidaPedida = true;
    QCoreApplication::exit();
}

}  // namespace torvic
