#pragma once

#include <span>
#include <string>
#include <string_view>

#include "boleto/cedente.h"
#include "boleto/codigos.h"
#include "boleto/titulo.h"

namespace torvic::boleto {

class TRemessa;
class TRetorno;

struct TNossoNumeroRemessa {
    std::string Numero, Digito;
};

/// Everything that differs from bank to bank, with the interbank defaults. Each bank in banks/ derives from it; the
/// class itself stands for "no bank chosen". It keeps no state between calls: what a file counts lives in `TRemessa`.
class TLeiauteBanco {
public:
    explicit TLeiauteBanco(const TMotorBoleto& motor, int numero = 0, int digito = 0,
                           std::string nome = "Não definido");
    TLeiauteBanco(const TLeiauteBanco&) = delete;
    virtual ~TLeiauteBanco() = default;

    const int Numero;
    const int Digito;  ///< 10 is printed as "X"
    const std::string Nome;

    int TamanhoAgencia = 4;
    int TamanhoConta = 10;
    int TamanhoCarteira = 0;
    int TamanhoMaximoNossoNum = 10;
    int TamanhoNumeroDocumento = 15;  ///< in a CNAB 240 return
    int NumeroCorrespondente = 0;     ///< another bank whose number a return may carry
    int LayoutVersaoArquivo = 0;
    int LayoutVersaoLote = 0;
    int CasasDecimaisMoraJuros = 2;
    std::string CodigosMoraPermitidos = "12";
    std::string IdentificacaoSistema;
    std::string DensidadeGravacao;
    TLinhas OrientacoesBanco;  ///< notes printed on every slip

    /// Whether remittances are written, and returns read, in that layout.
    bool EscreveLayout(TLayoutRemessa layout) const { return Numero != 0 && (layout == c400 || escreveCnab240_); }
    bool LeLayout(TLayoutRemessa layout) const { return Numero != 0 && (layout == c400 || leCnab240_); }

    // The slip

    /// Always 44 digits, or it throws.
    std::string MontaCodigoBarras(const TTitulo& titulo) const;
    static std::string MontaLinhaDigitavel(std::string_view codigoBarras);
    static std::string CalculoFatorVencimento(TData vencimento);
    /// Over the other 43 digits.
    static std::string CalculoDigitoCodigoBarras(std::string_view codigo);
    /// The bank's 25 digits of the barcode.
    virtual std::string CampoLivreCodigoBarras(const TTitulo& titulo) const;
    virtual std::string TextoLocalPagamento() const;
    virtual std::string CampoNossoNumeroImpresso(const TTitulo& titulo) const;
    virtual std::string CampoAgenciaCodigoCedente(const TTitulo& titulo) const;
    virtual std::string CampoCarteiraImpresso(const TTitulo& titulo) const;

    // The bank's number of a title

    virtual int CalculoTamanhoNossoNumero(std::string_view carteira, std::string_view nossoNumero) const;
    virtual std::string CalculoDigitoNossoNumero(const TTitulo& titulo) const;
    virtual TNossoNumeroRemessa NossoNumeroRemessa(const TTitulo& titulo) const;
    /// What `DigitoLido` should be for this payee.
    virtual std::string DigitoEsperado(const TTitulo& lido) const;
    /// The part of `NossoNumero` that the payee issued. Callers use `TTitulo::NumeroEmitido`.
    virtual std::string_view NumeroEmitido(const TTitulo& titulo) const;
    /// The year of the document, where a number that was read begins with it, or else 0.
    virtual int AnoDoNumero(const TTitulo&) const { return 0; }

    // Values as the records code them

    virtual std::string CodigoEspecieDocumento(const TTitulo& titulo) const;
    virtual std::string CodigoInscricaoSacado(const TTitulo& titulo) const;
    virtual std::string CodigoInscricaoAvalista(const TTitulo& titulo) const;
    virtual std::string IndicadorEmissaoBanco(const TTitulo& titulo) const;
    /// The two instruction fields of a CNAB 400 detail.
    virtual std::string InstrucoesProtestoBaixa(const TTitulo& titulo) const;
    virtual std::string CodigoCaracTitulo(const TTitulo& titulo) const;
    virtual std::string CodigoTipoProtesto(const TTitulo& titulo) const;
    virtual std::string CodigoDiasProtesto(const TTitulo& titulo) const;
    virtual std::string CodigoAceiteAN(const TTitulo& titulo) const;
    /// The letter printed on the slip.
    virtual std::string CodigoAceiteSN(const TTitulo& titulo) const;
    virtual std::string CodigoMoraJuros(const TTitulo& titulo) const;
    virtual std::string CodigoDesconto(const TTitulo& titulo) const;
    virtual std::string CodigoMulta(const TTitulo& titulo) const;
    virtual std::string CodigoTipoDesconto(TTipoDesconto tipo) const;
    virtual std::string CodigoInscricaoCedente() const;
    virtual std::string CodigoEmissaoBoleto() const;
    virtual std::string CodigoEmissaoCedente() const;
    /// For programs that show in words what an instruction changes, of which the remittance has only the letter.
    virtual std::string DescricaoComplementoInstrucao(TCampoAlterado campo) const;
    virtual std::string LetraComplementoInstrucao(TCampoAlterado campo) const;

    // Occurrences, by the tables of the engine's current `LayoutRemessa`

    std::string CodigoRemessaDaOcorrencia(TEspecieOcorrencia tipo) const;
    /// For programs that read a remittance back.
    TEspecieOcorrencia OcorrenciaDoCodigoRemessa(int codigo) const;
    TEspecieOcorrencia OcorrenciaDoCodigoRetorno(int codigo) const;
    std::string CodigoRetornoDaOcorrencia(TEspecieOcorrencia tipo) const;
    std::string DescricaoOcorrencia(TEspecieOcorrencia tipo) const;
    /// The text of an occurrence that came with `codigo`. It never passes an unknown code off as "02".
    virtual std::string DescricaoOcorrenciaLida(TEspecieOcorrencia tipo, std::string_view codigo) const;
    virtual bool EhPagamento(TEspecieOcorrencia tipo) const;
    /// What an occurrence of that kind, which came with `codigo`, says of the payer's money.
    TDinheiro Dinheiro(TEspecieOcorrencia tipo, std::string_view codigo) const;
    /// Whether that is a payment of its own. A code that only may bring money, such as one that the bank's table lacks,
    /// is none.
    bool EhPagamento(TEspecieOcorrencia tipo, std::string_view codigo) const;
    /// Whether an occurrence of that kind, which came with `codigo`, refuses the title's registration.
    static bool RecusaRegistro(TEspecieOcorrencia tipo, std::string_view codigo);
    /// Whether a payment of that code may be one which the same file tells by another code too.
    bool PodeRepetirOutra(std::string_view codigo) const;
    virtual std::string DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const;
    /// For a code as it stands in the file. By default a number goes to `DescricaoMotivoRejeicao`, and anything else is
    /// "XX - Outros Motivos".
    virtual std::string DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const;

    // Checks of the payee; each throws when its field is empty

    virtual void VerificaNomeCedente() const;
    virtual void VerificaConta() const;
    virtual void VerificaDigitoConta() const;
    virtual void VerificaAgencia() const;
    virtual void VerificaDigitoAgencia() const;

    // Files. `titulo` is a copy that belongs to the remittance: a writer may complete it before writing its records.

    /// The first free name of the day, in `DirArqRemessa`.
    virtual std::string NomeArquivoRemessa() const;
    virtual void MontaHeaderCnab400(TRemessa& remessa) const;
    virtual void MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const;
    virtual void MontaTrailerCnab400(TRemessa& remessa) const;
    virtual void MontaHeaderCnab240(TRemessa& remessa) const;
    virtual void MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const;
    virtual void MontaTrailerCnab240(TRemessa& remessa) const;
    virtual void LerRetornoCnab400(TRetorno& retorno) const;
    virtual void LerRetornoCnab240(TRetorno& retorno) const;
    /// The message record of a title, when it has one.
    virtual void MontaMensagemCnab400(const TTitulo& titulo, TRemessa& remessa) const;
    /// Where the generic readers find these fields.
    virtual int PosicaoNossoNumeroRetorno() const;
    virtual int TamanhoNossoNumeroRetorno() const;
    virtual int PosicaoDigitoRetorno() const;  ///< 0 for none
    virtual int PosicaoCarteiraRetorno() const;

protected:
    const TCedente& Cedente() const;
    TLayoutRemessa Layout() const;
    /// One character; "0" when the account has none.
    std::string DigitoContaFormatado() const;
    /// The title's carteira for a barcode: exactly that many digits, or it throws.
    static const std::string& CarteiraDeLargura(const TTitulo& titulo, std::size_t largura);

    const TMotorBoleto& motor_;
    std::span<const TCodigoRemessa> codigosRemessa_;
    TCodigosRetorno codigosRetorno_{.TipoPadrao = toRemessaRegistrar, .CodigoPadrao = ""};
    bool escreveCnab240_ = true;
    bool leCnab240_ = true;

private:
    template <typename TCondicao>
    const TCodigoRetorno* ProcuraRetorno(TCondicao condicao) const;
    /// What the bank's table says of the money where the kind does not; else none.
    std::optional<TDinheiro> DinheiroDoCodigo(std::string_view codigo) const;
};

}  // namespace torvic::boleto
