#pragma once

#include "boleto/print/leiautes/valores.h"
#include "platform/report/leiaute/layout.h"

namespace torvic::boleto {

/// One section of a slip, drawn once for each title.
struct TFaixaBoleto {
    double Altura;
    void (*Desenha)(TQuadro&, const TValoresBoleto&);
    bool NoPe = false;
    /// Only for a title that asks for its back side.
    bool SoNoVerso = false;
};

struct TModeloImpresso {
    std::vector<TFaixaBoleto> Faixas;
    QSizeF Papel = PapelA4;
    QMarginsF Margens{4, 5, 3, 5};
};

/// The width of the sections on an A4 sheet.
inline constexpr double LarguraA4 = 201.5;

TModeloImpresso ModeloImpresso(TModeloBoleto modelo);

TModeloImpresso LayoutBoleto(TModeloBoleto modelo);
TModeloImpresso BoletoReciboTopo();
TModeloImpresso BoletoCarne();
TModeloImpresso LayoutTermica();
TModeloImpresso LayoutFaturaDetal();
TModeloImpresso LayoutServicos();

}  // namespace torvic::boleto
