#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"
#include "boleto/compartilhado.h"
#include "boleto/especie_ocorrencia.h"
#include "boleto/servico_web.h"
#include "boleto/texto.h"
#include "boleto/tipos.h"

namespace torvic::boleto {

class TMotorBoleto;

/// The guarantor. There is none while the name is empty.
struct TSacadoAvalista {
    TPessoa Pessoa = pFisica;
    std::string NomeAvalista, CNPJCPF, Logradouro, Numero, Complemento, Bairro, Cidade, UF, CEP;
};

/// The payer.
struct TSacado {
    TPessoa Pessoa = pFisica;
    std::string NomeSacado, CNPJCPF, Logradouro, Numero, Complemento, Bairro, Cidade, UF, CEP, Email;
    std::string Mensagem;  ///< a short one, for the layouts that have room for it
    TSacadoAvalista SacadoAvalista;

    const std::string& NomeAvalista() const { return SacadoAvalista.NomeAvalista; }
};

/// The instruction that a remittance carries for a title, or what a return reported about it.
class TOcorrencia {
public:
    explicit TOcorrencia(const TMotorBoleto& motor) : motor_(&motor) {}

    TEspecieOcorrencia Tipo = toRemessaRegistrar;
    TCampoAlterado CampoAlterado = caDesconto;
    std::string CodigoLido;  ///< the two characters in the return file; empty for a title that was not read

    /// The code that was read, else the bank's return code of `Tipo`.
    std::string CodigoBanco() const;
    /// "06-Liquidação Normal". A code that the bank's table does not describe gives "NN-Outras ocorrências".
    std::string Descricao() const;
    /// Whether the bank reports that the payer paid, in whole or in part.
    bool EhPagamento() const;
    /// Whether that payment may be one which the same file tells by another code too.
    bool PodeRepetirOutra() const;
    TDinheiro Dinheiro() const;
    /// Whether the bank refused to register the title, whose slip then cannot be paid.
    bool RecusaRegistro() const;

private:
    const TMotorBoleto* motor_;
};

/// Where and how a title was paid.
struct TTituloLiquidacao {
    int Banco = 0;
    std::string Agencia, Origem, FormaPagto;
};

struct TPixBoleto {
    std::string Conteudo;  ///< of the QR code; none is printed when empty
};

struct TDadosNFe {
    std::string Numero, Chave;
    TMoeda Valor;
    TData Emissao;
};
using TListadeNFes = std::vector<TDadosNFe>;

/// The texts that only go out, on the slip or in the remittance.
struct TTextosDoTitulo {
    std::string CodigoMoraJuros;  ///< write it through the title's setter
    std::string CodigoGeracao = "2";
    std::string Instrucao1, Instrucao2, Instrucao3;
    TLinhas Mensagem, Informativo;
    TListadeNFes ListaDadosNFe;

    std::string LocalPagamento, UsoBanco, EspecieMoeda, Competencia, ArquivoLogoEmpresa;
    TLinhas Detalhamento;
    TPixBoleto QrCode;
};

/// What a return says in the same words of many titles, which then share it.
struct TInformeDoBanco {
    /// Whose title it is, as far as its own record says. Neither agency nor account has its check digit.
    std::string AgenciaDoRegistro, ContaDoRegistro, ConvenioDoRegistro;
    /// Its lot is of another payee than the engine's `NumerosDoCedente`.
    bool LoteAlheio = false;
    std::string CodigoLiquidacao, DescricaoLiquidacao;
    TLinhas MotivoRejeicaoComando, DescricaoMotivoRejeicaoComando;  ///< codes and their texts, side by side

    auto operator<=>(const TInformeDoBanco&) const = default;
};

/// One receivable: one slip, one remittance entry, or one entry of a return. `TMotorBoleto::AdicionaTitulo` makes it.
/// Most of the time of reading a large return goes into the memory of its titles, so a new text belongs in `Textos` or
/// `Informe` unless every record has its own.
class TTitulo {
public:
    explicit TTitulo(const TMotorBoleto& motor);

    // A setter that refuses its value throws TErro and changes nothing.

    /// A number is zero-filled to the bank's width, and refused when it does not fit. Other text is kept as given.
    void SetCarteira(std::string_view carteira);
    /// Keeps the digits, zero-filled to the bank's length. That may depend on the carteira, so set it first.
    void SetNossoNumero(std::string_view numero);
    /// One of the characters of the bank's `CodigosMoraPermitidos`.
    void SetCodigoMoraJuros(std::string_view codigo);
    /// Also completes protest and credit-bureau registration: the date from the days, or the days from the date.
    void SetVencimento(TData data);
    void SetDataProtesto(TData data);
    /// In a payment book the number may not exceed the total, so set the total first.
    void SetParcela(int parcela);
    void SetTotalParcelas(int total);
    /// Rounds to centavos, halves to even.
    void SetValorDocumento(TMoeda valor);

    // Write these through their setters.
    std::string Carteira, NossoNumero;
    TData Vencimento, DataProtesto;
    int Parcela = 0, TotalParcelas = 0;
    TMoeda ValorDocumento;

    const TMotorBoleto* MotorBoleto;
    TOcorrencia OcorrenciaOriginal;
    TCompartilhado<TSacado> Sacado;
    TCompartilhado<TTextosDoTitulo> Textos;
    std::string NumeroDocumento, SeuNumero;
    std::string EspecieDoc = "DM";
    TAceite Aceite = acNaoAceito;
    TData DataDocumento;
    TDataHora DataProcessamento;
    TCaracTitulo CaracTitulo;
    bool BancoEmiteBoleto;
    /// The check digit that a return has beside the number; 0 without one. See `TLeiauteBanco::DigitoEsperado`.
    char DigitoLido = 0;

    // Interest, fine, discounts and deadlines
    TMoeda ValorMoraJuros;  ///< an amount or a rate, by `TipoMoraJuros`
    TTipoMoraJuros TipoMoraJuros = tmjValorDia;
    TData DataMoraJuros;
    TMoeda PercentualMulta;  ///< an amount when `MultaEmValor`
    bool MultaEmValor = false;
    TTipoMulta TipoMulta = tmuValorFixo;
    TData DataMulta;
    TMoeda ValorDesconto, ValorDesconto2, ValorDesconto3, ValorDescontoDiaAntecipacao, ValorAbatimento;
    TTipoDesconto TipoDesconto = tdNaoInformado, TipoDesconto2 = tdNaoInformado;
    TData DataDesconto, DataDesconto2, DataDesconto3, DataAbatimento;
    TTipoProtesto TipoProtesto = tprNaoInformado;
    TTipoDias TipoDiasProtesto = dcCorridos, TipoDiasNegativacao = dcCorridos;
    int DiasDeProtesto = 0, DiasDeNegativacao = 0;
    TData DataNegativacao, DataBaixa, DataLimitePagamento;

    // For the printed slip
    TTipoImpressao TipoImpressao = impNormal;
    bool Verso = false;

    // Read from a return
    TData DataOcorrencia, DataCredito;
    TMoeda ValorRecebido, ValorPago, ValorDespesaCobranca, ValorIOF, ValorOutrasDespesas, ValorOutrosCreditos;
    TTituloLiquidacao Liquidacao;
    TCompartilhado<TInformeDoBanco> Informe;
    TRetEnvio RetornoWeb;

    /// The number that was given to `SetNossoNumero` when the slip was issued, without leading zeros. A return often
    /// wraps it in a year, an agreement number or check digits; settle titles by this, not by `NossoNumero`.
    std::string NumeroEmitido() const;
    /// "Título DOC1", for messages.
    std::string Rotulo() const;

    bool TemJuros() const { return ValorMoraJuros > 0; }
    bool TemMulta() const { return PercentualMulta > 0; }
    bool TemAvalista() const { return !Sacado->NomeAvalista().empty(); }
    bool TemDesconto() const { return ValorDesconto > 0; }
    /// The fine in either unit, whichever it was given in.
    TMoeda MultaEmPercentual() const;
    TMoeda MultaEmReais() const;
    /// `DataMulta`, else the day after the due date; no date without a fine.
    TData InicioDaMulta() const;
    /// Calendar days from the due date to `data`; 0 when that is not set or not later.
    int DiasAte(TData data) const { return data > Vencimento ? data - Vencimento : 0; }
    int DiasAteProtesto() const { return DiasAte(DataProtesto); }
    int DiasAteBaixa() const { return DiasAte(DataBaixa); }

private:
    void AtualizaProtesto();
    void AtualizaNegativacao();
};

}  // namespace torvic::boleto
