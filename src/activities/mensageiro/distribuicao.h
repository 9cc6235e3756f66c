#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Where the user ticks who is to get one same message.
class TPainelDistribuir : public TPainelFlutuante {
public:
    /// `envia` takes the names ticked, those on line first. The panel stays open when it throws.
    TPainelDistribuir(TForm* form, std::function<void(const QStringList&)> envia);

    /// Lists the colleagues afresh, with those on line ticked.
    void Abre();

private:
    struct TLado {
        TListaMarcavel* Lista = new TListaMarcavel;
        QPushButton* Marcar = nullptr;

        /// Sets what the button will do next.
        void Oferece(bool marcar) const;
    };

    static QWidget* MontaLado(TLado& lado, const QString& titulo, const QColor& cor);

    TLado onLine_, offLine_;
};

}  // namespace torvic
