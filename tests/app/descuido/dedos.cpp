/*
 * Sends pointer and key events to the X server through the XTest library, resolving each function
 * by name at the call. The constructor opens the display connection that the other methods pass
 * along, and the destructor closes it. Each gesture ends in Envia, which flushes the requests and
 * waits until the server has processed them.
 */
#include "app/descuido/dedos.h"

#include <QStringList>

#include "base/erro.h"

namespace torvic {

// The two libraries are looked up by name so that nobody needs their headers to build the tests.

template <class TFuncao>
TFuncao* TDedos::Funcao(QLibrary& biblioteca, const char* nome) {
    const auto funcao = reinterpret_cast<TFuncao*>(biblioteca.resolve(nome));
    // Callers invoke the result at once, so a missing library or symbol throws here and null is
    // never returned.
    if (!funcao) throw TErro("no " + std::string(nome) + ": " + biblioteca.errorString().toStdString());
    return funcao;
}

TDedos::TDedos() {
    tela_ = Funcao<void*(const char*)>(x11_, "XOpenDisplay")(nullptr);
    if (!tela_) throw TErro("no X display");
}

TDedos::~TDedos() {
    Funcao<int(void*)>(x11_, "XCloseDisplay")(tela_);
}

void TDedos::Move(QPoint naTela) {
    // Screen -1 stands for the one that the pointer is on.
    Funcao<int(void*, int, int, int, unsigned long)>(xtst_, "XTestFakeMotionEvent")(tela_, -1, naTela.x(), naTela.y(),
                                                                                    0);
    Envia();
}

void TDedos::Botao(int botao, bool embaixo) {
    Funcao<int(void*, unsigned, int, unsigned long)>(xtst_, "XTestFakeButtonEvent")(tela_, botao, embaixo, 0);
    Envia();
}

void TDedos::Tecla(const QString& nome) {
    static const QHash<QString, QString> modificadores{{"ctrl", "Control_L"}, {"alt", "Alt_L"}, {"shift", "Shift_L"}};
    const auto simbolo = Funcao<unsigned long(const char*)>(x11_, "XStringToKeysym");
    const auto codigo = Funcao<unsigned char(void*, unsigned long)>(x11_, "XKeysymToKeycode");
    const auto envia = Funcao<int(void*, unsigned, int, unsigned long)>(xtst_, "XTestFakeKeyEvent");
    const QStringList teclas = nome.split('+');
    const auto passa = [&](const QString& tecla, bool embaixo) {
        envia(tela_, codigo(tela_, simbolo(modificadores.value(tecla, tecla).toLatin1())), embaixo, 0);
    };
    // "ctrl+d" presses Control_L and d, then releases d and Control_L, so the modifier is down for
    // as long as the key.
    for (const QString& tecla : teclas) passa(tecla, true);
    for (auto tecla = teclas.rbegin(); tecla != teclas.rend(); ++tecla) passa(*tecla, false);
    Envia();
}

void TDedos::Envia() {
    Funcao<int(void*, int)>(x11_, "XSync")(tela_, false);
}

}  // namespace torvic
