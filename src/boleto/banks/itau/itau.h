/*
 * Declares the Itaú layout as a set of overrides that the base class calls for barcodes,
 * remittances and returns. Text and code helpers are const or static, so they leave the layout
 * unchanged, while the record writers put their output into the TRemessa they receive. Layout()
 * selects between CNAB 240 and CNAB 400 wherever one method serves both.
 */
#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 341. Its CNAB 240 returns go through the interbank reader.
class TBancoItau : public TLeiauteBanco {
public:
    explicit TBancoItau(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    // The empty body switches this check off for Itaú: a call through the base class accepts
    // whatever agency digit is there.
    void VerificaDigitoAgencia() const override {}

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;
    std::string CodigoInscricaoSacado(const TTitulo& titulo) const override;
    /// One instruction code, or none.
    std::string InstrucoesProtestoBaixa(const TTitulo& titulo) const override;
    /// The days until protest or credit-bureau registration, whichever `TipoProtesto` asks for; 0 for neither.
    static int DiasProtestoNegativacao(const TTitulo& titulo);

    /// Their CNAB 400 record has no interest, fine or protest.
    static constexpr std::string_view CarteirasDiretas = "102 103 107 172 173 196";

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaMensagemCnab400(const TTitulo& titulo, TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    // In CNAB 240 the three positions are adjacent: carteira at 38 for 3 columns, number at 41 for
    // 8, digit at 49. In CNAB 400 the digit position is 0, which is no column, since columns count
    // from 1.
    int PosicaoNossoNumeroRetorno() const override { return Layout() == c240 ? 41 : 63; }
    int PosicaoDigitoRetorno() const override { return Layout() == c240 ? 49 : 0; }
    int PosicaoCarteiraRetorno() const override { return Layout() == c240 ? 38 : 83; }

    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;
    static std::string DescricaoCodigoLiquidacao(std::string_view codigo);
    static std::string EspecieDoCodigo(int codigo);

private:
    // Called by the constructor, after the widths and versions are set.
    void DefineCodigos();
    std::string AgenciaEConta() const;
};

}  // namespace torvic::boleto
