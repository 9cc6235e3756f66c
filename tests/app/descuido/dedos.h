#pragma once

#include <QLibrary>
#include <QPoint>
#include <QString>

namespace torvic {

/// The mouse and the keyboard of the X display in use, whose server cannot tell these events from a user's.
class TDedos {
public:
    TDedos();
    ~TDedos();
    TDedos(const TDedos&) = delete;

    void Move(QPoint naTela);
    /// 1 is the left button, 3 the right one; 4 and 5 turn the wheel.
    void Aperta(int botao) { Botao(botao, true), Botao(botao, false); }
    void Botao(int botao, bool embaixo);
    /// Named as X does: "a", "5", "Return", "ctrl+d".
    void Tecla(const QString& nome);

private:
    template <class TFuncao>
    TFuncao* Funcao(QLibrary& biblioteca, const char* nome);
    void Envia();

    QLibrary x11_{"X11", 6}, xtst_{"Xtst", 6};
    void* tela_ = nullptr;
};

}  // namespace torvic
