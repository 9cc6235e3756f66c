#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 104. Its carteiras are "RG" (registered) and "SR" (unregistered); any other is refused.
class TBancoCaixa : public TLeiauteBanco {
public:
    explicit TBancoCaixa(const TMotorBoleto& motor);

    /// Whether the layout versions chosen are those with a payee code of seven digits rather than six.
    static bool CodigoDe7Digitos(const TMotorBoleto& motor);
    static std::string CodigoBeneficiarioFormatado(const TMotorBoleto& motor);
    /// Two digits: registered or not, and who prints the slip.
    static std::string CodigoModalidade(const TTitulo& titulo);
    /// The modality and the title's fifteen digits.
    static std::string NossoNumeroCompleto(const TTitulo& titulo);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string TextoLocalPagamento() const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    std::string CodigoAceiteSN(const TTitulo& titulo) const override { return CodigoAceiteAN(titulo); }
    void VerificaDigitoAgencia() const override {}

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;

    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;
    static std::string DescricaoCanalLiquidacao(int canal);

private:
    void DefineCodigos();
    std::string DigitoCodigoBeneficiario() const;
};

}  // namespace torvic::boleto
