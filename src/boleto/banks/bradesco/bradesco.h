/*
 * Declares the Bradesco layout: overrides for the title's number, its records and the texts of its
 * reasons, on top of the behaviour inherited from TLeiauteBanco.
 */
#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 237. Its headers, trailers and return readers are the interbank ones.
class TBancoBradesco : public TLeiauteBanco {
public:
    explicit TBancoBradesco(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    TNossoNumeroRemessa NossoNumeroRemessa(const TTitulo& titulo) const override;

    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    // The check digit follows the eleven digits of the number: 46 + 11 = 57 in CNAB 240 and 71 +
    // 11 = 82 in CNAB 400, the columns that the remessa also uses.
    int PosicaoDigitoRetorno() const override { return Layout() == c240 ? 57 : 82; }
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
