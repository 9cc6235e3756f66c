#pragma once

#include <span>
#include <string>
#include <string_view>

#include "base/erro.h"
#include "boleto/tipos.h"

/// What the program must know of a bank besides its slips and records: what it asks of an account, which terms its
/// remittances can carry, and what tells accounts apart in its returns. Each bank states in its folder's `regras.cpp`
/// only what differs from the defaults below. A setting of the account goes by its column; lists are for `EstaNaLista`.
namespace torvic::boleto {

class TCedente;
class TMotorBoleto;
class TTitulo;

/// A setting that this bank cannot work with.
struct TRecusaDaConta : TErro {
    TRecusaDaConta(const char* coluna, const std::string& motivo) : TErro(motivo), Coluna(coluna) {}

    const char* Coluna;
};

/// An account on its way into the engine, whose payee already holds the row's numbers.
struct TContaNoMotor {
    TMotorBoleto& Motor;
    TCedente& Cedente;
    std::string Carteira;             ///< in capitals
    std::string DigitoCodigoCedente;  ///< empty when the row has none
    int Caracteristica = 0;           ///< the typed number of the `TCaracTitulo`; 0 for none
    bool ComRemessa = false;          ///< or it only prints slips

    [[noreturn]] static void Recusa(const char* coluna, const std::string& motivo = "não foi preenchido") {
        throw TRecusaDaConta(coluna, motivo);
    }
};

/// The instruction without which a remittance has no fine.
struct TInstrucaoDeMulta {
    int Qual = 0;                   ///< the first or the second; 0 where the fine needs none
    const char* Codigo = "";        ///< what an empty one becomes
    std::string_view Aceitos = {};  ///< what may be typed
    bool ServeNaSegunda = false;    ///< the code will do there as well, unless a protest takes its place
};

/// First instructions that leave the protest in the remittance.
struct TInstrucaoDeProtesto {
    std::string_view Codigos;
    std::string_view Prazos = {};  ///< the days of protest that they go with; empty for the others
};

struct TRegrasDoLayout {
    // The remittance. A term that it would drop or change is refused in the account.

    int LarguraDoEndereco = 40;  ///< for the payer's street and number
    int CasasDaMulta = 4;        ///< decimals of the percentage
    TInstrucaoDeMulta MultaPorInstrucao = {};
    int MenorPrazoDeProtesto = 1;
    int MaiorPrazoDeProtesto = 99;
    bool ProtestoSoPorInstrucao = false;  ///< there is no place for the days
    bool SoDoisEncargos = false;          ///< there is no place for a protest beside both interest and fine
    /// Where a typed first instruction takes the place of the bank's protest code: those that it may be.
    std::span<const TInstrucaoDeProtesto> Protesto = {};
    bool SoInstrucaoDeUmDigito = false;       ///< a longer one does not take that place
    std::string_view NegativaNaSegunda = {};  ///< second instructions that ask for a credit-bureau entry instead
    /// What an empty second instruction becomes, with and without a term for the write-off.
    const char *InstrucaoDeBaixa = "", *InstrucaoSemBaixa = "";

    // The return

    bool ContaEhCodigo = false;     ///< what it calls the account is the payee's code
    bool CreditaSemTarifa = false;  ///< the amount received is what is left after the bank's fee
    bool InformaCarteira = false;   ///< each entry names its carteira as the account does
    /// It names nobody, but each number holds the modality, and check digits worked out over agency and account.
    bool NumeroProvaConta = false;
};

struct TRegrasDoBanco {
    // The account

    const char* Exige[2] = {};  ///< what may not be empty
    const char* ExigeNaRemessa = nullptr;
    const char* ExigeNoCnab240 = nullptr;
    bool AgenciaSemDigito = false;       ///< agencies are not known by a check digit
    bool DigitoNaConta = false;          ///< the check digit is part of the account's number
    bool DigitoNoCodigoCedente = false;  ///< and here, of the payee's code
    /// Does and refuses whatever else is this bank's own.
    void (*AjustaConta)(TContaNoMotor& conta) = nullptr;

    // Its titles

    bool JurosAoMes = false;                        ///< the bank is told a monthly rate, not an amount per day
    bool JurosComData400 = false;                   ///< as in CNAB 240; without a date, interest runs from the due date
    std::string_view CarteirasSemEncargos400 = {};  ///< in CNAB 400 these have no interest, fine or protest
    /// The last touch on a title that has all its terms.
    void (*AjustaTitulo)(TTitulo& titulo) = nullptr;
    /// Digits of a slip's number, at a bank whose numbers have the year in front and may begin anew each year.
    int DigitosPorAno = 0;
    bool ImprimeCip = false;         ///< the slip has a box for it
    bool ImprimeModalidade = false;  ///< as a number behind the carteira, on the slip with its receipt on top

    TRegrasDoLayout Cnab400 = {}, Cnab240 = {};
    const TRegrasDoLayout& Do(TLayoutRemessa layout) const { return layout == c400 ? Cnab400 : Cnab240; }

    // Its returns

    /// They may have a slip's number in the document's place, as the remittances do.
    bool NumeroPorDocumento = false;
    /// A number may come wrapped in its agency, an operation or check digits, or cut to its first eight digits.
    bool EmbrulhaNumeros = false;
    /// What in the account a return's convênio or payee's code may be. Neither, where the return repeats the account.
    bool InformaConvenio = true, InformaCodigo = true;
    bool ContaServeDeCodigo = false;  ///< or it may be the account
    /// The reader keeps the account's convênio where it is the file's, for leading zeros that the file cannot show.
    bool LeComConvenio = false;
    std::string_view CarteirasNoRetorno = {};  ///< for `Traduz`, from the account's
};

}  // namespace torvic::boleto
