/*
 * Rounds amounts and spells them in words. Rounding from a double works on decimal digits held in
 * an integer, because binary products drift: 0.29 * 100 falls just short of 29 and would be cut to
 * 28. Spelling splits the amount into groups of three digits, words each group alike and joins
 * those that are not empty.
 */
#include "core/conversao/valores.h"

#include <QStringList>

#include <cmath>

#include "core/estado/variaveis.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// `valor` in units of its `casas`-th decimal, taken from its 15 significant digits.
qint64 EmUnidades(double valor, int casas, TArredondamento modo) {
    // Written as a negation so that NaN fails it too. The second test keeps the scaled result
    // within 64 bits.
    if (!(std::abs(valor) < 9e14) || std::abs(valor) * std::pow(10, casas) > 9e18) return 0;
    const QString texto = QString::number(std::abs(valor), 'e', 14);
    // The text is like "2.34500000000000e+00": sixteen characters hold the 15 digits and the
    // point, and the exponent starts at 17.
    qint64 unidades = texto.left(16).remove('.').toLongLong();
    // How many of the 15 digits lie beyond the wanted decimal; below 0, zeros must be added
    // instead.
    int sobra = 14 - texto.mid(17).toInt() - casas;
    for (; sobra < 0; ++sobra) unidades *= 10;
    // The 5 is added only at the last digit dropped, so nothing is rounded twice. For 2.345 at two
    // decimals, eleven steps leave 2345, and (2345 + 5) / 10 is 235; 2.3449 comes to 2344 and
    // gives 234.
    for (; sobra > 0; --sobra) unidades = (unidades + (sobra == 1 && modo != TArredondamento::Corte ? 5 : 0)) / 10;
    return valor < 0 ? -unidades : unidades;
}

void Junta(QString& frase, const char* ligacao, const QString& palavras) {
    // An empty part adds no link either, so callers can pass every part unchecked.
    if (!palavras.isEmpty()) frase += frase.isEmpty() ? palavras : ligacao + palavras;
}

}  // namespace

TMoeda TruncaValor(double valor) {
    return TMoeda::DeCentavos(EmUnidades(valor, 2, TArredondamento::Corte));
}

TMoeda ArredondaValor(double valor) {
    return TMoeda::DeCentavos(EmUnidades(valor, 2, TArredondamento::Comercial));
}

TMoeda ArredondaCasas(double valor, int casas) {
    // Also keeps the index into `Peso` within its three entries.
    if (casas < 2 || casas > 4) return {};
    valor += std::pow(10, -casas - 2);
    // Pushes a half upwards whatever the sign. With two decimals, -2.345 becomes -2.3449, whose
    // third decimal rounds to 5; adding 0.001 gives -2.3439, which rounds to -2.34.
    if (qAbs(EmUnidades(valor, casas + 1, TArredondamento::Comercial)) % 10 == 5) valor += std::pow(10, -casas - 1);
    // Brings each precision to ten-thousandths: 235 hundredths are 23500.
    constexpr qint64 Peso[] = {100, 10, 1};
    return TMoeda::DeUnidades(EmUnidades(valor, casas, TArredondamento::Comercial) * Peso[casas - 2]);
}

TMoeda ValorComTaxa(TMoeda valor, TMoeda taxa) {
    // The bounds keep the divisor above zero. With a fee of 3, 97 becomes 97 * 100 / 97 = 100.
    return taxa > 0 && taxa < 100 ? valor.Proporcao(100, 100 - taxa) : valor;
}

QString CentenaPorExtenso(int numero) {
    constexpr const char* Centenas[] = {"",           "CENTO",      "DUZENTOS",   "TREZENTOS",  "QUATROCENTOS",
                                        "QUINHENTOS", "SEISCENTOS", "SETECENTOS", "OITOCENTOS", "NOVECENTOS"};
    constexpr const char* Dezenas[] = {"",          "",         "VINTE",   "TRINTA",  "QUARENTA",
                                       "CINQUENTA", "SESSENTA", "SETENTA", "OITENTA", "NOVENTA"};
    constexpr const char* Unidades[] = {"",         "UM",     "DOIS",      "TRES",      "QUATRO",  "CINCO",   "SEIS",
                                        "SETE",     "OITO",   "NOVE",      "DEZ",       "ONZE",    "DOZE",    "TREZE",
                                        "QUATORZE", "QUINZE", "DEZESSEIS", "DEZESSETE", "DEZOITO", "DEZENOVE"};
    if (numero < 1 || numero > 999) return {};
    if (numero == 100) return "CEM";
    const int resto = numero % 100;
    QString palavras = Centenas[numero / 100];
    // Tens 0 and 1 are empty, as numbers below 20 have words of their own: 115 is "CENTO E
    // QUINZE".
    Junta(palavras, " E ", Dezenas[resto / 10]);
    Junta(palavras, " E ", Unidades[resto < 20 ? resto : resto % 10]);
    return palavras;
}

QString EmMoeda(TMoeda valor) {
    return Variaveis.MoedaSimbolo + ' ' + Formatada(valor);
}

QString ValorPorExtenso(TMoeda valor) {
    const qint64 emCentavos = valor.Absoluto().Centavos();
    const qint64 inteiro = emCentavos / 100 % 1'000'000'000'000;
    const qint64 centavos = emCentavos % 100;
    const auto grupo = [](qint64 numero, const char* singular, const char* plural) {
        // Takes the lowest three digits, so each caller divides its group down to that place
        // first.
        const int parte = static_cast<int>(numero % 1000);
        return parte == 0 ? QString() : CentenaPorExtenso(parte) + (parte == 1 ? singular : plural);
    };

    QString frase = grupo(inteiro / 1'000'000'000, " BILHAO", " BILHOES");
    Junta(frase, ", ", grupo(inteiro / 1'000'000, " MILHAO", " MILHOES"));
    Junta(frase, ", ", grupo(inteiro / 1000, " MIL", " MIL"));
    // " E " links the last group only when no centavos follow to take it: "UM MIL E UM REAIS", but
    // "UM MIL, UM REAIS E CINCO CENTAVOS".
    Junta(frase, centavos == 0 ? " E " : ", ", grupo(inteiro, "", ""));
    if (inteiro > 0) {
        // Whole millions take " DE ", as in "DOIS MILHOES DE REAIS".
        frase += (inteiro % 1'000'000 == 0 ? " DE " : " ") +
                 (inteiro == 1 ? Variaveis.MoedaNome : Variaveis.MoedaNomePlural);
    }
    Junta(frase, " E ", grupo(centavos, " CENTAVO", " CENTAVOS"));
    return frase.isEmpty() ? "ZERO" : frase;
}

}  // namespace torvic
