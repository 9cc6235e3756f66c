#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 070. Its remittance is a file of its own, which only registers titles. CNAB 240 is only read.
class TBancoBRB : public TLeiauteBanco {
public:
    explicit TBancoBRB(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
