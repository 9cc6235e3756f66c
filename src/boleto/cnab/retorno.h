#pragma once

#include <array>
#include <initializer_list>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "boleto/cnab/datas.h"
#include "boleto/motor_boleto.h"

namespace torvic::boleto {

namespace cnab {

/// A line of a return, as bytes. Columns count from 1; those past its end are empty.
struct TLinha {
    std::string_view Bytes;

    std::string_view Cru(int posicao, int largura) const { return Trecho(Bytes, posicao, largura); }
    /// Trimmed, in UTF-8.
    std::string Texto(int posicao, int largura) const;
    /// 0 when it is not a number. For up to nine columns.
    int Inteiro(int posicao, int largura) const { return static_cast<int>(ComoInteiro(Cru(posicao, largura))); }
    TData Data(int posicao, TMascara mascara) const { return LeData(Cru(posicao, LarguraDe(mascara)), mascara); }
};

/// One row of a reader's table: some columns of a line and where in the title they go. Rows are read in order.
struct TColuna {
    int Posicao = 0;
    int Largura = 0;
    std::string TTitulo::*Texto = nullptr;
    TMoeda TTitulo::*Valor = nullptr;
    TData TTitulo::*Data = nullptr;
    TMascara Mascara = ddmmaa;
    void (*Guarda)(TTitulo&, std::string_view bytes) = nullptr;
    std::string TInformeDoBanco::*Informe = nullptr;
};
using TColunas = std::span<const TColuna>;

/// A text, blanks included.
constexpr TColuna Le(int posicao, int largura, std::string TTitulo::*texto) {
    return {posicao, largura, texto};
}
constexpr TColuna Le(int posicao, int largura, std::string TInformeDoBanco::*texto) {
    return {.Posicao = posicao, .Largura = largura, .Informe = texto};
}
/// Centavos; 0 when blank. Anything but all digits or all blanks throws.
constexpr TColuna Le(int posicao, int largura, TMoeda TTitulo::*valor) {
    return {.Posicao = posicao, .Largura = largura, .Valor = valor};
}
/// No date when blank or not on the calendar. Anything but all digits or all blanks throws.
constexpr TColuna Le(int posicao, TMascara mascara, TData TTitulo::*data) {
    return {.Posicao = posicao, .Largura = LarguraDe(mascara), .Data = data, .Mascara = mascara};
}
/// Anything else. A rule that needs several columns takes the whole line: `Le(1, 400, Regra)`.
constexpr TColuna Le(int posicao, int largura, void (*guarda)(TTitulo&, std::string_view bytes)) {
    return {.Posicao = posicao, .Largura = largura, .Guarda = guarda};
}

void LeColunas(TColunas colunas, TLinha linha, TTitulo& titulo);

// The usual rules. None refuses a number for its length: the bank's word is final.

/// Without leading blanks. Anything else but digits throws: the number would be another title's.
std::string_view DigitosLegiveis(std::string_view numero, std::string_view campo);
/// No date when blank or not on the calendar. A date that is only partly there throws, or another would stand in for
/// it.
TData DataLegivel(std::string_view data, TMascara mascara);
/// As it came. A character that no code has throws.
std::string_view CodigoLegivel(std::string_view codigo, std::string_view campo);
/// The kind, and the code as it was read.
void GuardaOcorrencia(TTitulo& titulo, std::string_view codigo);
/// A number is zero-filled to the bank's width.
void GuardaCarteira(TTitulo& titulo, std::string_view carteira);
/// The digits, zero-filled to the bank's length, which may depend on the carteira.
void GuardaNossoNumero(TTitulo& titulo, std::string_view numero);
/// The check digits beside the number, which show a changed one. Blanks and zeros prove nothing, in either.
void ExigeDigito(std::string_view lido, std::string_view certo, std::string_view numero);
/// That, for a bank that works them out over the number alone. The number must have been read.
void ConfereDigitoNossoNumero(TTitulo& titulo, std::string_view digito);
/// For a digit that the payee's account or carteira goes into: only the caller can tell what it should be.
void GuardaDigitoLido(TTitulo& titulo, std::string_view digito);
/// -1 when it is not a number.
void GuardaBancoCobrador(TTitulo& titulo, std::string_view banco);
void GuardaAgenciaCobradora(TTitulo& titulo, std::string_view agencia);
void GuardaNomeSacado(TTitulo& titulo, std::string_view nome);

void AcrescentaMotivo(TTitulo& titulo, std::string_view codigo, std::string descricao);
/// Blanks or zeros.
bool MotivoVazio(std::string_view codigo);
/// One reason with the bank's text for it. The occurrence must have been read.
void GuardaMotivo(TTitulo& titulo, std::string_view codigo);
/// The same for each two-character code that is not empty.
void GuardaMotivos(TTitulo& titulo, std::string_view codigos);
/// "A" accepted, anything else discarded.
void GuardaRespostaAoProtesto(TTitulo& titulo, std::string_view letra);

/// The columns in which a detail names its own agency and account.
constexpr std::array<TColuna, 2> ContaDoRegistro(int agencia, int larguraDaAgencia, int conta, int larguraDaConta) {
    return {Le(agencia, larguraDaAgencia, &TInformeDoBanco::AgenciaDoRegistro),
            Le(conta, larguraDaConta, &TInformeDoBanco::ContaDoRegistro)};
}
inline constexpr auto ContaDoSegmentoT = ContaDoRegistro(18, 5, 24, 12);

struct TLeituraDeSegmento {
    char Letra;
    TColunas Colunas;
};

/// What a file says about its payee, to be compared. What is empty is not.
struct TContaDoRetorno {
    std::string_view Agencia, Conta;
    bool ContaEhCodigoCedente = false;  ///< else the payee's account must end in `Conta`
    std::string_view CNPJCPF;
};

/// The same, to be taken over. What is not given stays as it is.
struct TCedenteDoRetorno {
    std::optional<TPessoa> TipoInscricao;
    std::optional<std::string> CNPJCPF, Nome, Agencia, AgenciaDigito, Conta, ContaDigito, CodigoCedente, Convenio;
};

}  // namespace cnab

/// One return being read. It has a header and a trailer, whatever else it holds.
class TRetorno {
public:
    TRetorno(TMotorBoleto& motor, std::vector<std::string_view> linhas);

    TMotorBoleto& Motor;

    cnab::TLinha Header() const { return {linhas_.front()}; }
    bool TemDetalhes() const { return linhas_.size() > 2; }
    /// The second line, which in CNAB 240 is the batch header; empty when that is the trailer. Of lots of several
    /// payees it is the header of the engine's.
    cnab::TLinha PrimeiroDetalhe() const { return {TemDetalhes() ? linhas_[primeiroDetalhe_] : std::string_view()}; }

    /// Throws "... não é um arquivo de retorno do ..." unless `condicao` holds.
    void ExigeDoBanco(bool condicao) const;
    /// Throws when the file is another payee's, unless the engine has `LeCedenteRetorno`.
    void VerificaCedenteRetorno(const cnab::TContaDoRetorno& conta) const;
    /// An invalid document throws.
    void AssumeCedente(const cnab::TCedenteDoRetorno& lido);
    /// The row for the number at the layout's `PosicaoNossoNumeroRetorno`.
    cnab::TColuna NossoNumeroDoRetorno() const;
    /// The same for its check digit.
    cnab::TColuna DigitoDoRetorno() const;

    /// CNAB 400: one title for each line whose first character is in `tipos`, filled from the tables in order.
    void LeDetalhes(std::string_view tipos, std::initializer_list<cnab::TColunas> tabelas);
    /// CNAB 240: segment T starts a title, and each segment fills the current one from the tables of its letter.
    void LeSegmentos(std::initializer_list<cnab::TLeituraDeSegmento> tabelas);

private:
    void LeLinha(std::size_t indice, cnab::TColunas colunas);
    void ExigeValorPago(std::size_t indice) const;
    void ConfereTotalDoLote(std::size_t indice, std::size_t primeiroTitulo) const;
    void CompartilhaInforme();
    bool LoteDoCedente(std::string_view header) const;

    std::vector<std::string_view> linhas_;
    std::size_t primeiroDetalhe_ = 1;
    std::string_view numeroDoCedente_;  ///< empty when the lots do not name the payee
    std::set<TCompartilhado<TInformeDoBanco>> informes_;
};

}  // namespace torvic::boleto
