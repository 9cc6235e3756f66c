#include <QApplication>

#include <cstdio>
#include <cstdlib>

#include "app/inicio/programa.h"

namespace {

/// Without a display that answers, Qt would print a page about its plugins and abort.
void AvisaFaltaDeTela(QtMsgType tipo, const QMessageLogContext&, const QString&) {
    if (tipo != QtFatalMsg) return;
    std::fputs("No display: run this from a graphical desktop, over 'ssh -X', or under 'xvfb-run'.\n", stderr);
    std::_Exit(EXIT_FAILURE);
}

}  // namespace

int main(int argc, char** argv) {
    if (const auto codigo = torvic::RespondeNoTerminal(QStringList(argv + 1, argv + argc))) return *codigo;
    qInstallMessageHandler(AvisaFaltaDeTela);
    // Wayland itself, which Qt prefers where its plugin is installed, lets no program place or raise a window, and
    // tells `TFilaDoX11` nothing. Such desktops run X11's programs, too.
    constexpr const char* Plataforma = "QT_QPA_PLATFORM";
    const bool escolhida = !qEnvironmentVariableIsEmpty(Plataforma);
    if (!escolhida) qputenv(Plataforma, qEnvironmentVariableIsSet("WAYLAND_DISPLAY") ? "xcb;wayland" : "xcb");
    const QApplication aplicacao(argc, argv);
    if (!escolhida) qunsetenv(Plataforma);  // the user's PDF viewer chooses for itself
    qInstallMessageHandler(nullptr);
    // By now Qt has taken its own options out.
    return torvic::ExecutaPrograma(QApplication::arguments().mid(1));
}
