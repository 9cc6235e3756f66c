#include "base/moeda.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <ostream>

#include "base/digitos.h"

namespace torvic {
namespace {

constexpr int Casas = 4;

/// How many ten-thousandths make one step of the last decimal kept.
std::int64_t Passo(int casas) {
    constexpr std::int64_t passos[] = {10000, 1000, 100, 10, 1};
    return passos[std::clamp(casas, 0, Casas)];
}

__int128_t Divide(__int128_t dividendo, __int128_t divisor, TArredondamento modo) {
    const bool negativo = (dividendo < 0) != (divisor < 0);
    if (dividendo < 0) dividendo = -dividendo;
    if (divisor < 0) divisor = -divisor;
    __int128_t quociente = dividendo / divisor;
    const __int128_t dobroDoResto = dividendo % divisor * 2;
    const bool metadeSobe = modo == TArredondamento::Comercial || quociente % 2 == 1;
    if (modo != TArredondamento::Corte && (dobroDoResto > divisor || (dobroDoResto == divisor && metadeSobe))) {
        ++quociente;
    }
    return negativo ? -quociente : quociente;
}

}  // namespace

void TMoeda::Estouro() {
    throw TErro("Valor grande demais para ser calculado.");
}

TMoeda TMoeda::DeLargo(__int128_t unidades) {
    constexpr auto maximo = std::numeric_limits<std::int64_t>::max();
    if (unidades > maximo || unidades < -maximo) Estouro();
    return DeUnidades(static_cast<std::int64_t>(unidades));
}

std::optional<TMoeda> TMoeda::DeDecimal(std::string_view texto) {
    texto = Aparado(texto);
    const bool negativo = texto.starts_with('-');
    if (negativo || texto.starts_with('+')) texto.remove_prefix(1);

    std::int64_t expoente = 0;
    if (const auto e = texto.find_first_of("eE"); e != texto.npos) {
        const auto lido = LeInteiro(texto.substr(e + 1));
        if (!lido || *lido < -400 || *lido > 400) return {};
        expoente = *lido;
        texto = texto.substr(0, e);
    }
    const auto ponto = std::min(texto.find('.'), texto.size());
    std::string digitos(texto.substr(0, ponto));
    if (ponto < texto.size()) digitos += texto.substr(ponto + 1);
    if (!TodoDigitos(digitos)) return {};

    const std::int64_t mantidos = static_cast<std::int64_t>(ponto) + expoente + Casas;
    const auto digito = [&](std::int64_t i) { return i >= 0 && i < std::ssize(digitos) ? digitos[i] - '0' : 0; };
    __int128_t unidades = 0;
    for (std::int64_t i = 0; i < mantidos; ++i) {
        unidades = unidades * 10 + digito(i);
        if (unidades >= std::numeric_limits<std::int64_t>::max()) return {};
    }
    if (digito(mantidos) >= 5) ++unidades;
    return DeLargo(negativo ? -unidades : unidades);
}

std::optional<TMoeda> TMoeda::DeBrasileiro(std::string_view texto) {
    const auto decimal = DecimalDeBrasileiro(texto);
    return decimal ? DeDecimal(*decimal) : std::nullopt;
}

TMoeda TMoeda::DeReal(double valor) {
    char texto[32];
    const auto moeda = DeDecimal({texto, std::to_chars(texto, texto + sizeof texto, valor).ptr});
    if (!moeda) Estouro();
    return *moeda;
}

std::int64_t TMoeda::Centavos(TArredondamento modo) const {
    return unidades_ % 100 == 0 ? unidades_ / 100 : static_cast<std::int64_t>(Divide(unidades_, 100, modo));
}

TMoeda TMoeda::Arredondada(int casas, TArredondamento modo) const {
    return DeLargo(Divide(unidades_, Passo(casas), modo) * Passo(casas));
}

TMoeda TMoeda::Proporcao(TMoeda parte, TMoeda todo, int casas, TArredondamento modo) const {
    if (todo.unidades_ == 0) throw TErro("Divisão por zero.");
    const __int128_t passo = Passo(casas);
    return DeLargo(Divide(__int128_t{unidades_} * parte.unidades_, todo.unidades_ * passo, modo) * passo);
}

std::string TMoeda::Decimal() const {
    std::string texto = Brasileiro();
    std::ranges::replace(texto, ',', '.');
    return texto;
}

std::string TMoeda::Brasileiro() const {
    std::string texto = Formatada(Casas, false);
    texto.erase(texto.find_last_not_of('0') + 1);
    if (texto.ends_with(',')) texto.pop_back();
    return texto;
}

std::string TMoeda::Formatada(int casas, bool comMilhar) const {
    const TMoeda valor = Arredondada(casas);
    const std::int64_t unidades = valor.Absoluto().unidades_;
    std::string texto = std::to_string(unidades / Escala);
    if (comMilhar) texto = ComMilhar(texto);
    if (casas > 0) {
        std::string fracao = ZerosAEsquerda(unidades % Escala, Casas);
        fracao.resize(casas, '0');
        texto += ',' + fracao;
    }
    return valor < 0 ? '-' + texto : texto;
}

std::ostream& operator<<(std::ostream& saida, TMoeda valor) {
    return saida << valor.Decimal();
}

}  // namespace torvic
