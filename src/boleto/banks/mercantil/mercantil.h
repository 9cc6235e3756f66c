#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 389. CNAB 240 is only read. Both readers are the interbank ones, with no table of return codes.
class TBancoMercantil : public TLeiauteBanco {
public:
    explicit TBancoMercantil(const TMotorBoleto& motor);

    /// The agency, the modality, the carteira and the number.
    static std::string NumeroSemDigito(const TTitulo& titulo);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
