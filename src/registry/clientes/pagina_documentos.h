#pragma once

#include <QLabel>
#include <QListWidget>
#include <QTabWidget>

#include "platform/dataset/dataset.h"

namespace torvic {

/// The files of the client on show. The server is asked when the page is turned to, not for every client that a search
/// passes over.
class TPaginaDocumentos : public QWidget {
public:
    TPaginaDocumentos(const TDataset& ficha, QTabWidget* paginas);

    /// After the row, or its state, changed.
    void Acompanha();

private:
    void Lista();
    /// Refuses when there is none.
    QString Escolhido() const;
    void EnviarClick();
    void AbrirClick();
    void RemoverClick();

    const TDataset& ficha_;
    QListWidget* const arquivos_ = new QListWidget;
    QLabel* const nota_;
    /// Whose files are listed; -1 before the first row.
    qint64 cliente_ = -1;
};

}  // namespace torvic
