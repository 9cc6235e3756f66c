#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 001. The length of the payee's convênio and the carteira decide the shape of a title's number.
class TBancoBrasil : public TLeiauteBanco {
public:
    explicit TBancoBrasil(const TMotorBoleto& motor);

    /// The title's number as the bank knows it: 11 or 17 digits, in most cases beginning with the convênio.
    static std::string FormataNossoNumero(const TTitulo& titulo);
    /// Whether that number has 17 digits, and so goes without a check digit.
    static bool NumeroLongo(const TTitulo& titulo);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CampoCarteiraImpresso(const TTitulo& titulo) const override;
    int CalculoTamanhoNossoNumero(std::string_view carteira, std::string_view nossoNumero) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;
    std::string DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const override;

    /// Eleven digits and their check digit, in a return.
    static void ConfereNumeroCurto(TTitulo& titulo, std::string_view numeroComDigito);

    static std::string_view ConvenioDe(const TTitulo& titulo);
    /// The days after the due date in which a payment is still accepted, in three digits; blanks for no limit.
    static std::string PrazoDePagamento(const TTitulo& titulo);

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
