#pragma once

#include <QPointer>
#include <QWidget>

namespace torvic {

class TDataset;

enum class TModoRelatorio {
    Visualizar,
    Imprimir,  ///< at once, with no dialog
    Tablet,    ///< a PDF and page pictures in "tablet"
    Email,     ///< the same in "brisa/email"
};

/// Where a report goes, and what its caller gets back then.
struct TSaidaRelatorio {
    TModoRelatorio Modo = TModoRelatorio::Visualizar;
    /// Less than 1 prints one.
    int Copias = 1;
    /// The base name of exported files; "relimg" when empty.
    QString NomeArquivo{};

    /// Gets the focus back when the viewer closes.
    QPointer<QWidget> ControleRetornoRelatorio{};
    /// Comes back maximised when the viewer closes.
    QPointer<QWidget> FormRetornoRelatorio{};
    /// Once the pages are prepared it goes to the row of `RecnoRetorno`, or with 0 to its first row. Without it, every
    /// dataset stays where it was.
    TDataset* Dataset = nullptr;
    qint64 RecnoRetorno = 0;

    /// What the viewer's e-mail button offers to the composer.
    QString EmailPendente{};
    QString AssociadoPendente{};
    /// The pages are several clients' own, and none of them should get another's unasked.
    bool DeVariosClientes = false;
};

}  // namespace torvic
