#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 748. `AgenciaDigito` is the two-digit number of the branch's post. The slip's number is made of the year of
/// `DataDocumento`, `CodigoGeracao`, the five digits of `NossoNumero` and a check digit.
class TBancoSicredi : public TLeiauteBanco {
public:
    explicit TBancoSicredi(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string TextoLocalPagamento() const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;
    int AnoDoNumero(const TTitulo& lido) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;
    std::string CodigoTipoDesconto(TTipoDesconto tipo) const override;
    std::string DescricaoComplementoInstrucao(TCampoAlterado campo) const override;
    std::string LetraComplementoInstrucao(TCampoAlterado campo) const override;

    std::string NomeArquivoRemessa() const override;
    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab400(TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    std::string DigitoEsperado(const TTitulo& lido) const override;
    std::string DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const override;

    static constexpr std::string_view Especies400 = "DMI=A DR=B NP=C NR=D NS=E RC=G LC=H ND=I DSI=J OS=K";

private:
    /// Of a number that was read: the year, the generation byte and the five digits.
    std::string_view NumeroLido(const TTitulo& lido) const;
    /// The nine digits; empty when the bank numbers the slip.
    std::string NossoNumeroComposto(const TTitulo& titulo) const;
    void DefineCodigos();
    static std::string DescricaoMotivo400(TEspecieOcorrencia tipo, std::string_view motivo);
    static std::string DescricaoMotivo240(TEspecieOcorrencia tipo, std::string_view motivo);
};

}  // namespace torvic::boleto
