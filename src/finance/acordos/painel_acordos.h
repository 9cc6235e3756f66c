#pragma once

#include "finance/cobranca/ficha.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The desk's page of a client's agreements. It reads them only while it is on show.
class TPainelAcordos : public QWidget {
public:
    TPainelAcordos();

    /// An empty name shows nobody.
    void Mostra(const TFichaDevedor& cliente);

    /// The accounts form or a new agreement was open, and any title may have changed.
    TEvento<> AoMudarTitulos;

    TDataset Parcelas;
    TDataset Substituidos;
    TGrade* DbgParcelas;
    TGrade* DbgSubstituidos;

protected:
    void showEvent(QShowEvent*) override;

private:
    void Le();
    /// The document of the first row, whose agreement is the latest.
    QString UltimoAcordo() const;
    void ParcelaMudou();
    void AbreParcela();
    void Renegocia();

    TFichaDevedor cliente_;
    QAbstractButton* abrir_;
    QAbstractButton* imprimir_;
    QAbstractButton* renegociar_;
};

}  // namespace torvic
