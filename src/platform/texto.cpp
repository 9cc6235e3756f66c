/*
 * Turns dates, amounts and reals into Brazilian text, and prepares texts for searching and
 * listing. Numbers with a mask first become a plain decimal text with a point, which
 * FormataDecimal rounds and lays out digit by digit, without going back to floating point.
 * FormataData goes through its mask separately, one run of equal letters at a time.
 */
#include "platform/texto.h"

#include <QLocale>
#include <array>
#include <charconv>
#include <cmath>

#include "base/cp1252.h"
#include "base/digitos.h"

namespace torvic {
namespace {

/// "-1234.5", with no exponent and at most 15 significant digits.
std::string DecimalDoReal(double valor) {
    // Infinities and NaN read as zero, and a negative zero loses its sign.
    if (!std::isfinite(valor) || valor == 0) return "0";
    char texto[400];
    // Rounding to 15 digits and reading the result back removes binary residue: 0.1 + 0.2 becomes
    // 0.3 and not 0.30000000000000004. The second pass writes it without an exponent, and the
    // buffer has room for the 309 digits of the largest double.
    char* fim = std::to_chars(texto, texto + sizeof texto, valor, std::chars_format::general, 15).ptr;
    std::from_chars(texto, fim, valor);
    return {texto, std::to_chars(texto, texto + sizeof texto, valor, std::chars_format::fixed).ptr};
}

/// The digits of an unsigned decimal text, rounded at `casas` decimals and without the point.
std::string DigitosArredondados(std::string_view decimal, std::size_t casas) {
    const auto ponto = std::min(decimal.find('.'), decimal.size());
    // The extra zero in front receives a final carry. "9.996" at two decimals becomes "09996",
    // keeps "0999", and the 6 beyond it raises that to "1000", which is 10.00.
    std::string digitos = '0' + SoDigitos(decimal);
    const std::size_t mantidos = 1 + ponto + casas;
    const bool sobe = digitos.size() > mantidos && digitos[mantidos] >= '5';
    // Also pads when decimals are lacking: "5" at two decimals gives "0500".
    digitos.resize(mantidos, '0');
    // A 9 that goes up becomes 0 and passes the carry to the left; the zero in front stops it at
    // the latest.
    for (std::size_t i = mantidos; sobe && ++digitos[--i] > '9';) digitos[i] = '0';
    return digitos;
}

QString FormataDecimal(const QString& mascara, std::string_view decimal) {
    bool negativo = decimal.starts_with('-');
    if (negativo) decimal.remove_prefix(1);

    const QStringList secoes = mascara.split(';');
    QString secao = secoes[0];
    // A negative section shows the sign in its own way, so the minus is dropped: -5 by
    // "0.00;(0.00)" gives "(5,00)".
    if (negativo && !secoes.value(1).isEmpty()) {
        secao = secoes[1];
        negativo = false;
    } else if (decimal == "0" && secoes.size() > 2) {
        // Chosen for the exact text "0", before rounding; 0.001 keeps the first section even where
        // it shows as zero.
        secao = secoes[2];
    }
    secao.remove('"').remove('\'');
    const auto marcador = [](QChar c) { return c == '0' || c == '#' || c == ',' || c == '.'; };
    // The number goes where the first run of markers stands; the text on either side is copied, as
    // the " %" of "0.0## %".
    const auto inicio = std::find_if(secao.cbegin(), secao.cend(), marcador) - secao.cbegin();
    const auto fim = std::find_if_not(secao.cbegin() + inicio, secao.cend(), marcador) - secao.cbegin();
    if (inicio == fim) return secao;

    const QString numero = secao.mid(inicio, fim - inicio);
    const QString antes = numero.section('.', 0, 0).remove(',');
    const QString depois = numero.section('.', 1).remove(',');
    const std::string digitos = DigitosArredondados(decimal, depois.size());
    const std::string_view todos = digitos;

    // Counted from the first "0" to the end of the whole part: "#,##0" requires one digit and
    // "000" three.
    const qsizetype obrigatorios = antes.contains('0') ? antes.size() - antes.indexOf('0') : 0;
    std::string texto = ZerosAEsquerda(SemZerosAEsquerda(todos.substr(0, todos.size() - depois.size())), obrigatorios);
    if (numero.contains(',')) texto = ComMilhar(texto);
    // Zeros at the end are kept up to the last "0" of the mask: 1.5 by "0.0##" has the decimals
    // "500" and shows "1,5".
    std::string_view fracao = todos.substr(todos.size() - depois.size());
    while (std::ssize(fracao) > depois.lastIndexOf('0') + 1 && fracao.ends_with('0')) fracao.remove_suffix(1);
    if (!fracao.empty()) texto.append(",").append(fracao);

    // No minus for what rounds to zero: -0.001 by "0.00" gives "0,00".
    const bool comSinal = negativo && !SemZerosAEsquerda(todos).empty();
    return (comSinal ? "-" : "") + secao.left(inicio) + ParaQt(texto) + secao.mid(fim);
}

}  // namespace

QDate ParaQt(TData data) {
    return data.Vazia() ? QDate() : QDate(data.Ano(), data.Mes(), data.Dia());
}

TData DeQt(QDate data) {
    return {data.year(), data.month(), data.day()};
}

QString ParaBusca(const QString& texto) {
    const auto normaliza = [](const QString& original) {
        // Decomposing splits an accented letter into the letter and its mark, and the marks are
        // then removed: "São" becomes "sao".
        QString simples = original.normalized(QString::NormalizationForm_D).toLower();
        simples.removeIf([](QChar c) { return c.isMark(); });
        return simples;
    };
    // Whole lists are compared, and looking a letter up costs a tenth of normalizing it.
    static const auto latinas = [&] {
        std::array<QChar, 0x100> letras;
        // None of these 256 characters is itself a mark, so a first character remains in each
        // result.
        for (std::size_t i = 0; i < letras.size(); ++i) letras[i] = normaliza(QChar(char16_t(i)))[0];
        return letras;
    }();
    // A single character beyond the table sends the whole text the slow way.
    if (std::ranges::any_of(texto, [](QChar c) { return c.unicode() >= latinas.size(); })) return normaliza(texto);
    QString simples = texto;
    for (QChar& letra : simples) letra = latinas[letra.unicode()];
    return simples;
}

QString Digitos(const QString& texto) {
    return ParaQt(SoDigitos(texto.toStdString()));
}

bool TemDigitos(const QString& texto) {
    return std::ranges::any_of(texto, [](QChar c) { return c.isDigit(); });
}

QString JuntaPreenchidos(QStringList textos, const QString& separador) {
    // Removed before joining, so no separator is left next to a gap.
    textos.removeIf([](const QString& texto) { return texto.trimmed().isEmpty(); });
    return textos.join(separador);
}

QString OsPrimeiros(const QStringList& itens, qsizetype quantos) {
    const QString citados = itens.mid(0, quantos).join(", ");
    // Three items with `quantos` at 1 give "A e mais 2".
    return itens.size() > quantos ? citados + QString(" e mais %1").arg(itens.size() - quantos) : citados;
}

QStringList EmPaginas(const QString& inicio, const QStringList& linhas) {
    constexpr qsizetype PorPagina = 50;
    QStringList paginas;
    // 120 lines make three texts, of 50, 50 and 20; no lines make none.
    for (qsizetype i = 0; i < linhas.size(); i += PorPagina)
        paginas << inicio + "\n\n" + linhas.mid(i, PorPagina).join("\n\n");
    return paginas;
}

qsizetype ForaDoCp1252(const QString& texto) {
    for (qsizetype i = 0; i < texto.size(); ++i) {
        if (!ByteCp1252(texto[i].unicode())) return i;
    }
    return -1;
}

QString Texto(TData data) {
    return ParaQt(data.Brasileiro());
}

QString Texto(THora hora) {
    return ParaQt(hora.Texto());
}

QString Texto(TDataHora momento) {
    return ParaQt(momento.Brasileiro());
}

QString Texto(TMoeda valor) {
    return ParaQt(valor.Brasileiro());
}

QString TextoReal(double valor) {
    return ParaQt(DecimalDoReal(valor)).replace('.', ',');
}

QString Formatada(TMoeda valor, int casas) {
    return ParaQt(valor.Formatada(casas));
}

QString FormataNumero(const QString& mascara, TMoeda valor) {
    return mascara.isEmpty() ? Texto(valor) : FormataDecimal(mascara, valor.Decimal());
}

QString FormataReal(const QString& mascara, double valor) {
    return mascara.isEmpty() ? TextoReal(valor) : FormataDecimal(mascara, DecimalDoReal(valor));
}

QString FormataData(const QString& mascara, TDataHora momento) {
    static const QLocale brasil(QLocale::Portuguese, QLocale::Brazil);
    const auto [data, hora] = momento;
    QString texto;
    bool depoisDaHora = false;
    // Each step advances by the length of the run just handled, which the branch for quoted text
    // replaces with its own.
    for (qsizetype i = 0, vezes = 1; i < mascara.size(); i += vezes) {
        const QChar letra = mascara[i].toLower();
        for (vezes = 1; i + vezes < mascara.size() && mascara[i + vezes].toLower() == letra;) ++vezes;
        const auto numero = [&](int n) { return ParaQt(ZerosAEsquerda(n, vezes > 1 ? 2 : 1)); };
        const auto nome = [&](const QString& inteiro) { return vezes == 3 ? inteiro.left(3) : inteiro; };

        if (letra == 'd') {
            // Maps a week that counts from Sunday as 1 to Qt's, which counts from Monday: 1
            // becomes 7 and 2 becomes 1.
            texto += vezes > 2 ? nome(brasil.dayName((data.DiaDaSemana() + 5) % 7 + 1)) : numero(data.Dia());
        } else if (letra == 'n' || (letra == 'm' && depoisDaHora)) {
            texto += numero(hora.Minuto());
        } else if (letra == 'm') {
            texto += vezes > 2 ? nome(brasil.monthName(data.Mes())) : numero(data.Mes());
        } else if (letra == 'y') {
            texto += ParaQt(vezes > 2 ? ZerosAEsquerda(data.Ano(), 4) : ZerosAEsquerda(data.Ano() % 100, 2));
        } else if (letra == 'h') {
            texto += numero(hora.Hora());
        } else if (letra == 's') {
            texto += numero(hora.Segundo());
        } else if (letra == '"' || letra == '\'') {
            // Copied up to the matching quote, and the 2 skips both quotes. Without a closing one,
            // the rest of the mask is literal.
            const QString literal = mascara.mid(i + 1).section(letra, 0, 0);
            texto += literal;
            vezes = literal.size() + 2;
        } else {
            texto += mascara.mid(i, vezes);
        }
        // Separators leave the flag alone and the next letter resets it: in "hh:mm dd/mm" the
        // first "mm" is minutes and the second the month.
        if (letra.isLetter()) depoisDaHora = letra == 'h';
    }
    return texto;
}

}  // namespace torvic
