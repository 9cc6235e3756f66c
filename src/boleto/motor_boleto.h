#pragma once

#include <deque>
#include <iosfwd>
#include <string>
#include <string_view>
#include <vector>

#include "boleto/seletor_banco.h"

namespace torvic::boleto {

/// A title stays where it is until the list is cleared.
using TListadeBoletos = std::deque<TTitulo>;

/// What the engine knows of a print front end. The link between the two is kept in both, and ends with either.
class TSaidaBoleto {
public:
    TSaidaBoleto() = default;
    TSaidaBoleto(const TSaidaBoleto&) = delete;
    virtual ~TSaidaBoleto();

    virtual void ImprimeTitulos() = 0;

    TMotorBoleto* MotorBoleto() const { return motor_; }
    void SetMotorBoleto(TMotorBoleto* motor);

    TModeloBoleto LayOut = lPadrao;

private:
    TMotorBoleto* motor_ = nullptr;
};

/// The slip engine. Choose the bank and the layout, fill the payee, add titles; then print them or write a remittance.
/// Or read a return into the list of titles. Every refusal is a `TErro`.
///
///     TMotorBoleto motor(agora);
///     motor.Banco.SetTipoCobranca(cobBradesco);
///     motor.Cedente.SetAgencia("1234");
///     TTitulo& titulo = motor.AdicionaTitulo();
///     titulo.SetCarteira("9");
///     titulo.SetNossoNumero("2");
///     motor.GravaArquivoRemessa(1);
class TMotorBoleto {
public:
    /// The engine reads no clock: `agora` dates its files and titles.
    explicit TMotorBoleto(TDataHora agora) : Agora(agora) {}
    TMotorBoleto(const TMotorBoleto&) = delete;
    ~TMotorBoleto();

    TDataHora Agora;
    TSeletorBanco Banco{*this};
    TCedente Cedente{*this};
    TListadeBoletos ListadeBoletos;
    TLayoutRemessa LayoutRemessa = c400;  ///< reading a return sets it to the file's
    bool Homologacao = false;             ///< mark remittances as tests, where the bank has such a mark
    bool ImprimirMensagemPadrao = true;
    TConfiguracoes Configuracoes;
    std::vector<TRetEnvio> ListaRetornoWeb;

    std::string DirArqRemessa, NomeArqRemessa, PrefixArqRemessa;
    bool RemoveAcentosArqRemessa = false;

    std::string DirArqRetorno, NomeArqRetorno;
    /// Accept a return of any bank and payee, and take both from the file.
    bool LeCedenteRetorno = false;
    bool LerNossoNumeroCompleto = false;
    /// What may name the payee in a CNAB 240 return, the surest first. The lots of a file may be of several payees, and
    /// the first of these numbers that any lot's header has tells them apart.
    std::vector<std::string> NumerosDoCedente;
    /// The CPF or CNPJ in the header of that payee's lot; empty where the last return has none.
    std::string DocumentoDoLote;
    /// The last return numbers its lines: two that say the same are two entries, and not one that was copied twice.
    bool LinhasNumeradas = false;
    // From the header of the last return
    int NumeroArquivo = 0;
    TData DataArquivo, DataCreditoLanc;

    TTitulo& AdicionaTitulo();
    /// Throws when the payee lacks something that the bank needs.
    void VerificaCedente() const;

    TSaidaBoleto* ImpressaoBoleto() const { return impressao_; }
    void SetImpressaoBoleto(TSaidaBoleto* impressao);
    void ImprimeBoletos();
    /// Appends the instructions that follow from the title's protest, discounts, interest and fine.
    void AdicionaMensagensPadrao(const TTitulo& titulo, TLinhas& linhas) const;

    /// The bytes of the remittance. Neither the titles nor the payee change.
    std::string TextoRemessa(int numeroArquivo) const;
    /// Writes those bytes to `saida` and returns the path that the file should have.
    /// For programs that use the engine alone and send the file on themselves.
    std::string MontaRemessa(int numeroArquivo, std::ostream& saida) const;
    /// Writes the file, whole or not at all, and returns its path. Without `NomeArqRemessa` the bank's rule names it.
    /// For programs that use the engine alone: this one keeps the file and its lot in step, from `TextoRemessa`.
    std::string GravaArquivoRemessa(int numeroArquivo) const;

    /// Replaces the titles by those of a return: `entrada`, or else the file `NomeArqRetorno`, which is looked for in
    /// `DirArqRetorno` too. A failure leaves the list empty.
    /// For programs that use the engine alone: this one has read the file already, and calls `LerRetorno`.
    void LerArquivoRetorno(std::istream* entrada = nullptr);
    /// The same from the bytes of the file. `nome` is for messages.
    void LerRetorno(std::string_view bytes, std::string_view nome = {});

private:
    friend class TSaidaBoleto;
    TSaidaBoleto* impressao_ = nullptr;
};

}  // namespace torvic::boleto
