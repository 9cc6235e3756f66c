/*
 * Declares Santander's version of the bank layout: the base class works through these overrides to
 * print a boleto, write a remittance and read a return. Writing is split into header, title and
 * trailer for each of the two CNAB layouts, and reading has one method per layout. The methods are
 * const, so what they read or build goes into the title, remittance or return passed to them.
 */
#pragma once

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Bank 033. The barcode takes the payee's `CodigoCedente` and `Modalidade`; the files, its `CodigoTransmissao`.
class TBancoSantander : public TLeiauteBanco {
public:
    explicit TBancoSantander(const TMotorBoleto& motor);

    std::string CampoLivreCodigoBarras(const TTitulo& titulo) const override;
    std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const override;
    std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const override;
    std::string CampoCarteiraImpresso(const TTitulo& titulo) const override;
    std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const override;
    // Gives a view into the title's NossoNumero, not a copy, so the title must outlive the result
    // and keep that field unchanged.
    std::string_view NumeroEmitido(const TTitulo& titulo) const override;

    std::string CodigoEspecieDocumento(const TTitulo& titulo) const override;
    std::string CodigoCaracTitulo(const TTitulo& titulo) const override;
    std::string CodigoMoraJuros(const TTitulo& titulo) const override;

    void MontaHeaderCnab400(TRemessa& remessa) const override;
    void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab400(TRemessa& remessa) const override;
    void LerRetornoCnab400(TRetorno& retorno) const override;
    void MontaHeaderCnab240(TRemessa& remessa) const override;
    void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const override;
    void MontaTrailerCnab240(TRemessa& remessa) const override;
    void LerRetornoCnab240(TRetorno& retorno) const override;
    std::string DescricaoOcorrenciaLida(TEspecieOcorrencia tipo, std::string_view codigo) const override;
    std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const override;

    // Pairs of species and code, separated by spaces, in the form Traduz searches.
    // CodigoEspecieDocumento uses them for CNAB 400; CNAB 240 takes another path.
    static constexpr std::string_view Especies400 = "DM=01 NP=02 NS=03 RC=05 DS=06 LC=07 BDP=08 BCC=19";

private:
    // Called from the constructor, so the code tables are in place before another method can need
    // them.
    void DefineCodigos();
};

}  // namespace torvic::boleto
