/*
 * Builds a CNAB remittance as one string of fixed-width records. `Monta` creates the shared state
 * and passes it to the bank's header, detail and trailer routines, and `Escreve` appends a record
 * to it. Each field reads its value from that same object, so the current title, counts and totals
 * must be set before a record is written. A value is turned into bytes, fitted to its width,
 * stripped of accents where asked and put in its case, in that order.
 */
#include "boleto/cnab/remessa.h"

#include <algorithm>
#include <span>

#include "base/cp1252.h"
#include "boleto/cnab/registro.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// The plain letters of the bytes 0xC0 to 0xFF.
constexpr std::string_view LetrasSimples = "AAAAAA CEEEEIIII NOOOOO  UUUUY  aaaaaa ceeeeiiii nooooo  uuuuy y";
// The table is indexed by the byte minus 0xC0, so it needs 64 entries: 0xC7 (Ç) reads entry 7, a
// "C".
static_assert(LetrasSimples.size() == 64);

// Replaces byte for byte, so no column moves. Bytes 0x80 to 0xBF become blanks.
void TiraAcentos(std::span<char> bytes) {
    for (char& c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte >= 0x80) c = byte >= 0xC0 ? LetrasSimples[byte - 0xC0] : ' ';
    }
}

void MudaCaixa(std::span<char> bytes, TCaixa caixa) {
    if (caixa == TCaixa::ComoEsta) return;
    const bool acentuadas = caixa == TCaixa::MaiusculasAcentuadas;
    for (char& c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        // Accented small letters lie 0x20 above their capitals, as 0xE3 above 0xC3. 0xF7 is the
        // division sign and 0xFF would turn into ß, so both stay as they are.
        const bool minuscula =
            (byte >= 'a' && byte <= 'z') || (acentuadas && byte >= 0xE0 && byte < 0xFF && byte != 0xF7);
        c = static_cast<char>(minuscula ? byte - 0x20 : byte);
    }
}

/// One byte per character, and blanks for control characters, so that no value can shift or break its record.
void ParaBytes(std::string& texto) {
    if (std::ranges::all_of(texto, [](char c) { return c >= ' ' && c <= '~'; })) return;
    texto = ParaCp1252(texto, ' ');
    std::ranges::replace_if(
        texto, [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
}

std::string ValorDe(const TCampo& campo, const TRemessa& remessa) {
    if (campo.LeTexto) return campo.LeTexto(remessa);
    if (campo.LeValor) return ComCasasImplicitas(campo.LeValor(remessa), campo.Casas);
    if (!campo.LeData) return std::string(campo.Literal);
    const TData data = campo.LeData(remessa);
    // An empty date becomes an empty text, which is refused where the field requires a value.
    return data.Vazia() ? std::string() : FormataData(data, campo.Mascara);
}

std::string NomeDe(const TCampo& campo) {
    return campo.Nome.empty() ? "da posição " + ZerosAEsquerda(campo.Posicao, 3) : std::string(campo.Nome);
}

/// `valor` at most as wide as the field, or a refusal.
std::string_view Ajustado(const TCampo& campo, std::string_view valor) {
    const auto largura = static_cast<std::size_t>(campo.Largura);
    if ((campo.ExigeValor || campo.Ajuste == TAjuste::Exato) && valor.empty()) {
        throw TErro("Campo " + NomeDe(campo) + " não informado ou sem código neste banco");
    }
    if (campo.Ajuste == TAjuste::Corta) return Primeiros(valor, largura);
    if (campo.Ajuste == TAjuste::Exato) {
        if (valor.size() == largura) return valor;
        throw TErro(Junta("Campo ", NomeDe(campo), " (", DeCp1252(valor), ") deve ter ", std::to_string(largura),
                          largura == 1 ? " posição" : " posições"));
    }
    valor = Aparado(valor);
    if (!Cabe(valor, largura)) RecusaNumero(DeCp1252(valor), largura, NomeDe(campo));
    return Ultimos(valor, largura);
}

void EscreveCampo(const TCampo& campo, const TRemessa& remessa, std::span<char> destino) {
    // The fill goes in first and stays wherever the value does not reach: "123" aligned right in
    // six columns starts at offset 3.
    std::ranges::fill(destino, campo.Enchimento);
    if (campo.Constante && campo.Literal.empty()) return;
    std::string bytes = ValorDe(campo, remessa);
    ParaBytes(bytes);
    const std::string_view valor = Ajustado(campo, bytes);
    valor.copy(destino.data() + (campo.AlinhaADireita ? destino.size() - valor.size() : 0), valor.size());
    // Accents go before the case change: ç becomes c and then C, while `Maiusculas` alone would
    // pass over ç.
    if (campo.TiraAcentos) TiraAcentos(destino);
    MudaCaixa(destino, campo.Caixa);
}

}  // namespace

// The list must hold at least one title, because `front()` of an empty one is undefined.
TRemessa::TRemessa(const TMotorBoleto& motor, int numeroArquivo)
    : Motor(motor),
      Banco(*motor.Banco),
      Cedente(motor.Cedente),
      NumeroArquivo(numeroArquivo),
      Titulo(motor.ListadeBoletos.front()) {}

std::string TRemessa::Monta(const TMotorBoleto& motor, int numeroArquivo) {
    TRemessa remessa(motor, numeroArquivo);
    const TLeiauteBanco& banco = remessa.Banco;
    const bool cnab400 = motor.LayoutRemessa == c400;
    // Room for two long records or three segments a title, so that a large file is not copied as it grows.
    remessa.bytes_.reserve((motor.ListadeBoletos.size() + 2) * 804);
    cnab400 ? banco.MontaHeaderCnab400(remessa) : banco.MontaHeaderCnab240(remessa);
    remessa.emTitulo_ = true;
    for (const TTitulo& titulo : motor.ListadeBoletos) remessa.EscreveTitulo(titulo);
    remessa.emTitulo_ = false;
    cnab400 ? banco.MontaTrailerCnab400(remessa) : banco.MontaTrailerCnab240(remessa);
    if (motor.RemoveAcentosArqRemessa) TiraAcentos(remessa.bytes_);
    return std::move(remessa.bytes_);
}

void TRemessa::EscreveTitulo(const TTitulo& titulo) try {
    if (titulo.Vencimento.Vazia()) throw TErro("Campo vencimento não informado");
    if (titulo.DataDocumento.Vazia()) throw TErro("Campo data do documento não informado");
    Titulo = titulo;
    // Count and total are raised before the records are written, so these include their own title:
    // those of the first title read 1.
    ++QtdTitulosLote;
    ValorTotalLote += titulo.ValorDocumento;
    Motor.LayoutRemessa == c400 ? Banco.MontaDetalheCnab400(Titulo, *this) : Banco.MontaSegmentosCnab240(Titulo, *this);
} catch (const TErro& erro) {
    throw TErro(titulo.Rotulo() + ": " + erro.what());
}

void TRemessa::Escreve(const TRegistro& registro, int vez) {
    Vez = vez;
    const std::size_t inicio = bytes_.size();
    bytes_.append(registro.Largura(), ' ').append("\r\n");
    // Taken only after the append, which may move the buffer.
    const std::span<char> linha(bytes_.data() + inicio, registro.Largura());
    for (const TCampo& campo : registro.Campos()) {
        EscreveCampo(campo, *this, linha.subspan(campo.Posicao - 1, campo.Largura));
    }
    MudaCaixa(linha, registro.Caixa());
    // Raised after the fields are written, so a field sees the records before its own: 0 in the
    // first.
    ++QtdRegistros;
    QtdRegistrosLote += emTitulo_;
}

}  // namespace torvic::boleto
