#pragma once

#include <QString>

#include <functional>

class QWidget;

namespace torvic {

struct TAberturaTabela {
    QString Tabela;
    /// Waits until the editor is closed.
    bool Modal = false;
    /// The right that opening it takes; none when empty.
    QString Direito;
    /// The row on which the editor opens.
    QString Posicao;
    /// Gets the focus back when the right is refused.
    QWidget* Controle = nullptr;
};

/// How one area reaches what lives in another, or above it. `app/` fills these in at start-up. An opener may be empty:
/// test it, and grey the button that would call it.
struct TNavegacao {
    /// Writes a row of the activity log for the logged-in user.
    std::function<void(const QString& operacao, const QString& detalhe)> GravaLog;

    /// Opens a help file at a topic. Either may be empty, for the default.
    std::function<void(const QString& topico, const QString& arquivo)> AbreAjuda;

    std::function<void(const TAberturaTabela&)> AbrirTabelaPorNome;
};

inline TNavegacao Navegacao;

}  // namespace torvic
