#pragma once

#include "boleto/print/impressao_boleto.h"
#include "platform/report/documento.h"

namespace torvic::boleto {

struct TParcelaImpressa {
    int Numero = 0, Total = 0;
};

/// Draws the engine's titles in one of the ten layouts, and previews, prints or saves them. The preview waits until it
/// is closed.
///
///     TImpressaoBoletoRelatorio impressao;
///     impressao.SetMotorBoleto(&motor);
///     impressao.LayOut = lCarne;
///     impressao.SetNomeArquivo(caminho);
///     impressao.GravaPDF();
class TImpressaoBoletoRelatorio : public TImpressaoBoleto {
public:
    void ImprimeTitulos() override;
    void ImprimeTitulosEmStream(QIODevice* stream) override;

    /// The pages, with no output. Throws when a title cannot have a barcode. The instructions that follow from a
    /// title's terms always print; `incompletos` gets the document of each title that had no room for all its own
    /// lines.
    TDocumento MontaPaginas(QStringList* incompletos = nullptr) const;

    /// By the title's place in the list, printed in place of its own instalment, which a barcode may depend on.
    std::vector<TParcelaImpressa> Parcelas;

private:
    void GerarRelatorio(QIODevice* stream);
    void Apresenta(TDocumento documento) const;
};

}  // namespace torvic::boleto
