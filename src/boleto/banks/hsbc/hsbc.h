#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 399. Carteira "CSB", or 1, is registered; "CNR", or 2, is not, and so has no remittance. CNAB 240 is only read.
class TBancoHSBC : public TLeiauteBanco {
public:
    explicit TBancoHSBC(const TMotorBoleto& motor);

    static bool EhRegistrada(std::string_view carteira);
    /// From a return. It is not zero-filled: the length tells a registered number from an unregistered one.
    static void GuardaNumero(TTitulo& titulo, std::string_view numero);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    int CalculoTamanhoNossoNumero(std::string_view carteira, std::string_view nossoNumero) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
