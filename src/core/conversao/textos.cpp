/*
 * Cleans, filters and recases typed texts, leaving the caller's string untouched. Both casing
 * functions share one path that maps each character and then trims and strips, and the
 * capitalising of names builds on them. The filters for letters and digits first replace accents,
 * so that an accented letter survives as its plain one. Changing a table or the order of steps
 * changes the texts produced, and with them any key already stored.
 */
#include "core/conversao/textos.h"

#include "base/digitos.h"

namespace torvic {
namespace {

bool LetraOuDigitoAscii(QChar c) {
    // Qt counts accented letters as letters too, so the limit of 128 is what keeps this to plain
    // ones.
    return c.unicode() < 128 && c.isLetterOrNumber();
}

QChar Maiuscula(QChar c) {
    const char16_t codigo = c.unicode();
    // In Latin-1 a capital lies 32 below its small letter. The range ends at ö because ÷ comes
    // next; û, ü and ý are left small.
    const bool muda =
        (codigo >= u'a' && codigo <= u'z') || (codigo >= u'à' && codigo <= u'ö') || c == u'ù' || c == u'ú';
    return muda ? QChar(codigo - 32) : c;
}

QChar Minuscula(QChar c) {
    // Accented capitals outside this list, such as Ü and Ñ, keep their case.
    return c.unicode() < 128 || QStringView(u"ÁÂÃÀÉÊÈÍÌÓÔÕÒÚÛÙÇ").contains(c) ? c.toLower() : c;
}

QString MudaCaixa(QString texto, QChar (*muda)(QChar)) {
    // Apostrophes go before the trim, so that blanks next to one at either end are trimmed as
    // well.
    for (QChar& c : texto.remove('\'')) c = muda(c);
    return TiraCaracteres(Apara(texto));
}

}  // namespace

QString Apara(const QString& texto) {
    qsizetype inicio = 0;
    qsizetype fim = texto.size();
    while (inicio < fim && texto[inicio] <= ' ') ++inicio;
    while (fim > inicio && texto[fim - 1] <= ' ') --fim;
    return texto.mid(inicio, fim - inicio);
}

QString PrimeiroPreenchido(std::initializer_list<QString> textos) {
    for (const QString& texto : textos) {
        if (!Apara(texto).isEmpty()) return texto;
    }
    return {};
}

QString TiraCaracteres(const QString& texto) {
    return QString(texto).removeIf(
        [](QChar c) { return c == '\'' || c == '%' || c == ';' || c == '"' || c == '\\' || c == '`'; });
}

QString MaiusculaSemAspas(const QString& texto) {
    return MudaCaixa(texto, Maiuscula);
}

QString MinusculaSemAspas(const QString& texto) {
    return MudaCaixa(texto, Minuscula);
}

QString PrimeiraMaiuscula(const QString& texto) {
    constexpr qsizetype MaximoAposMaiuscula = 300;
    QString nome = MinusculaSemAspas(texto);
    nome = MaiusculaSemAspas(nome.left(1)) + nome.mid(1);
    // A blank among the next four characters marks a short word, which stays small: in "jose da
    // silva", "da s" holds one and "silv" does not. The last word is capitalised however short,
    // since nothing follows it.
    for (qsizetype i = 0; i + 1 < nome.size(); ++i) {
        if (nome[i] != ' ' || QStringView(nome).mid(i + 1, 4).contains(' ')) continue;
        nome[i + 1] = Maiuscula(nome[i + 1]);
        // The first capital set here limits the text to 300 characters after it; later ones lie
        // further on and cut nothing more.
        nome.truncate(i + 2 + MaximoAposMaiuscula);
    }
    return nome;
}

QString TiraAcentos(const QString& texto) {
    // Both tables are read by the same index, so they must keep equal length and order.
    constexpr QStringView De = u"áãâàÁÃÂÀéêÉÊíìÍÎóõôòÓÕÔÒúùüÚÙÜçÇ`~";
    constexpr QStringView Para = u"aaaaAAAAeeEEiiIIooooOOOOuuuUUUcC  ";
    QString limpo;
    for (QChar c : texto) {
        if (const qsizetype i = De.indexOf(c); i >= 0) c = Para[i];
        // Tested after the replacement, so a leading ` or ~, now a blank, is dropped too.
        if (c != '\'' && (c != ' ' || !limpo.isEmpty())) limpo += c;
    }
    return limpo;
}

QString FiltraCaracteres(const QString& texto) {
    QString limpo = TiraAcentos(texto);
    for (QChar& c : limpo) {
        // A blank takes the place of what is refused, so "a/b" becomes "a b"; SoLetrasNumeros
        // would give "ab".
        if (!LetraOuDigitoAscii(c) && !QStringView(u"@.-_").contains(c)) c = ' ';
    }
    return Apara(limpo);
}

QString SoLetrasNumeros(const QString& texto) {
    return Apara(TiraAcentos(texto).removeIf([](QChar c) { return c != ' ' && !LetraOuDigitoAscii(c); }));
}

QString SoNumeros(const QString& texto, int largura) {
    const QString maiuscula = MaiusculaSemAspas(texto);
    // An empty text is contained in every string, so it has to be ruled out first.
    const bool isento = !maiuscula.isEmpty() && QStringView(u"ISENTO").contains(maiuscula);
    return QString(texto).removeIf([&](QChar c) { return !isento && !EhDigito(c.toLatin1()); }).leftJustified(largura);
}

QString TiraNumeros(const QString& texto) {
    return Apara(QString(texto).removeIf([](QChar c) { return EhDigito(c.toLatin1()) || c == '/' || c == '\\'; }));
}

QString RemoveTexto(const QString& texto, const QString& trecho) {
    // Repeated because a removal can join a new match: taking "ab" from "aabb" leaves "ab". An
    // empty `trecho` is always found and would loop for ever.
    QString resto = texto;
    while (!trecho.isEmpty() && resto.contains(trecho)) resto.remove(trecho);
    return Apara(resto);
}

QString TrocaCaractere(QChar caractere, const QString& novo, const QString& texto) {
    return Apara(QString(texto).replace(caractere, novo));
}

QString SubstituiPrimeiro(const QString& antigo, const QString& novo, const QString& texto) {
    // indexOf finds an empty text at 0, which would put `novo` in front; -1 leaves the text
    // unchanged.
    const qsizetype posicao = antigo.isEmpty() ? -1 : texto.indexOf(antigo);
    return posicao < 0 ? texto : texto.left(posicao) + novo + texto.mid(posicao + antigo.size(), 1000);
}

QString TrocaAspas(const QString& texto) {
    return QString(texto).replace('\'', '"');
}

int UltimaPosicao(const QString& texto, QChar caractere) {
    // lastIndexOf gives -1 for no match, which becomes 0.
    return static_cast<int>(texto.lastIndexOf(caractere)) + 1;
}

}  // namespace torvic
