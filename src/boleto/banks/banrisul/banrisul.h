#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 041. A `LayoutVersaoArquivo` above 102 and a `LayoutVersaoLote` above 59 choose the newer CNAB 240 records.
class TBancoBanrisul : public TLeiauteBanco {
public:
    explicit TBancoBanrisul(const TMotorBoleto& motor);

    /// For a return: the eight digits of a number and the two of its NC.
    static void ConfereNC(TTitulo& titulo, std::string_view numero);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;
    void VerificaDigitoAgencia() const override {}

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab400(TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    std::string DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
