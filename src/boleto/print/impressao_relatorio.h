#pragma once

#include "boleto/print/impressao_boleto.h"
#include "platform/report/documento.h"

namespace torvic::boleto {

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

    /// The pages, with no output. Throws when a title cannot have a barcode.
    TDocumento MontaPaginas() const;

private:
    void GerarRelatorio(QIODevice* stream);
    void Apresenta(TDocumento documento) const;
};

}  // namespace torvic::boleto
