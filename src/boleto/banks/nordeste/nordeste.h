#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 004. CNAB 240 is only read, by the interbank reader.
class TBancoNordeste : public TLeiauteBanco {
public:
    explicit TBancoNordeste(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CampoCarteiraImpresso(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;
    /// A CNAB 400 return flags each reason in a column of its own, counted from 1.
    static std::string DescricaoMotivoDaColuna(int coluna);

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
