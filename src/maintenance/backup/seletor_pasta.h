#pragma once

#include <QLineEdit>
#include <QListWidget>
#include <QTreeWidget>

#include "base/evento.h"
#include "platform/widgets/controles/combo.h"

namespace torvic {

/// Chooses a folder, on this computer's disk or on mounted media, and shows the zip archives that it holds.
class TSeletorPasta : public QWidget {
public:
    TSeletorPasta();

    /// Empty while none is chosen.
    const QString& Pasta() const { return pasta_; }
    /// Chooses the folder, or none when it cannot be read.
    void Abre(const QString& pasta);

    TEvento<> AoMudar;

private:
    void DriveChange();
    void DiretorioDuploClique();
    void ProcurarClick();
    void ListaPastas();
    void ListaArquivosZip();

    QString pasta_;
    TCombo* Drive;
    QListWidget* Diretorio;
    QTreeWidget* ListaArquivo;
    QLineEdit* NomeDiretorio;
};

}  // namespace torvic
