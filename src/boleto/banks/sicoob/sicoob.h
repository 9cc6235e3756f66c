/*
 * Declares one bank's version of TLeiauteBanco: the printed fields and codes of a title, and the
 * writing and reading of its CNAB 400 and CNAB 240 files.
 */
#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 756. The barcode takes the payee's `Modalidade`, its `CodigoCedente` with the check digit, and the `Parcela`.
class TBancoSicoob : public TLeiauteBanco {
public:
    explicit TBancoSicoob(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;
    std::string CodigoMoraJuros(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    // The const method leaves the bank object as it is, while titulo and remessa come by plain
    // reference, so a call may change both.
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    // The reason comes as an int, so a reason code with letters has no way in here.
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;

private:
    void DefineCodigos();
};

}  // namespace torvic::boleto
