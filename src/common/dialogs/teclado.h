#pragma once

#include <QString>

class QWidget;

namespace torvic {

struct TPedidoTeclado {
    /// An edit, memo, label or grid. The keyboard opens under it and writes into it.
    QWidget* Controle = nullptr;
    bool Numerico = false;
    /// Opens even where the workstation's switch "UsoTouchScreen" is off.
    bool Forcar = false;
    /// The grid's column to write; by default the selected one. "senha" hides what is typed, as a password edit does.
    QString NomeDoCampo;
};

/// The on-screen keyboard. True when a text was confirmed and written. A combo box never gets it.
bool Teclado(const TPedidoTeclado& pedido);

}  // namespace torvic
