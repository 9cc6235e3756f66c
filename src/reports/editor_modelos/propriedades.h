#pragma once

#include <QScrollArea>

#include "base/evento.h"
#include "reports/editor_modelos/rascunho.h"

namespace torvic {

class TControleDeDados;
struct TPropriedade;

/// The fields of the selected page, detail, group, band or element.
class TPainelPropriedades : public QScrollArea {
public:
    TPainelPropriedades();

    void Mostra(const TNoModelo& no);
    /// The focus goes to the field that matters most.
    void FocaPrincipal();

    /// At each key or click in a field: its caption, and the node as the field now has it.
    TEvento<const QString&, const TNoModelo&> AoAlterar;

private:
    struct TCampoDoPainel {
        const TPropriedade& Propriedade;
        QWidget* Controle;
        TControleDeDados* Dado;
    };

    void Alterou(const TCampoDoPainel& campo);

    std::vector<TCampoDoPainel> campos_;
    TNoModelo no_;
};

}  // namespace torvic
