/*
 * Measures text in millimetres and breaks it into lines of a given width. TMetrica::De hands out
 * one shared object per font, whose constructor fills a table of character widths; Largura reads
 * that table, Cabem adds up widths, and Quebra asks Cabem where each line must end.
 */
#include "platform/report/metrica.h"

#include <QCoreApplication>
#include <unordered_map>

namespace torvic {
namespace {

constexpr double Entrelinha = 1.15;
constexpr double Ascendencia = 0.91;
// In millimetres: a text exactly as wide as its room must not break because of rounding in the
// sum.
constexpr double Folga = 0.01;

int Unidades(const TFonte& fonte) {
    return std::max(1, qRound(fonte.Pontos * 10));
}

std::unordered_map<qint64, TMetrica>& Conhecidas() {
    static std::unordered_map<qint64, TMetrica> metricas;
    // Fonts must go before the application does.
    if (metricas.empty()) qAddPostRoutine([] { metricas.clear(); });
    return metricas;
}

}  // namespace

TMetrica::TMetrica(const TFonte& fonte)
    : fonte_(fonte.Fixa ? "Liberation Mono" : "Liberation Sans"),
      alturaLinha_(Unidades(fonte) * Entrelinha / UnidadesPorMm),
      ascendente_(Unidades(fonte) * Ascendencia / UnidadesPorMm) {
    if (fonte.Familia != TFamilia()) fonte_.setFamilies({fonte.Familia.Nome()});
    fonte_.setStyleHint(fonte.Fixa ? QFont::Monospace : QFont::SansSerif, QFont::PreferNoShaping);
    fonte_.setPixelSize(Unidades(fonte));
    fonte_.setBold(fonte.Negrito);
    fonte_.setItalic(fonte.Italico);
    fonte_.setUnderline(fonte.Sublinhado);
    // Without hinting and kerning a text is as wide as the sum of its characters, at any scale.
    fonte_.setHintingPreference(QFont::PreferNoHinting);
    fonte_.setKerning(false);
    const QFontMetricsF medidas(fonte_);
    // Entries below the blank stay 0, so a '\n' adds no width.
    for (char16_t c = ' '; c < larguras_.size(); ++c)
        larguras_[c] = static_cast<float>(medidas.horizontalAdvance(QChar(c)) / UnidadesPorMm);
}

const TMetrica& TMetrica::De(const TFonte& fonte) {
    // Four style bits, then the size in tenths of a point, then the family from bit 32: bold 10 pt
    // gives 100 << 4 | 8 = 1608 in the low half. The colour is left out, as it changes no measure.
    const qint64 chave = qint64{fonte.Familia.Numero()} << 32 | Unidades(fonte) << 4 | fonte.Negrito << 3 |
                         fonte.Italico << 2 | fonte.Sublinhado << 1 | fonte.Fixa;
    auto& metricas = Conhecidas();
    if (const auto achada = metricas.find(chave); achada != metricas.end()) return achada->second;
    // The map's elements keep their address as it grows, so references handed out earlier stay
    // valid until the clean-up.
    return metricas.emplace(chave, TMetrica(fonte)).first->second;
}

double TMetrica::Largura(QChar letra) const {
    if (letra.unicode() < larguras_.size()) return larguras_[letra.unicode()];
    return QFontMetricsF(fonte_).horizontalAdvance(letra) / UnidadesPorMm;
}

double TMetrica::Largura(QStringView texto) const {
    double largura = 0;
    for (const QChar letra : texto) largura += Largura(letra);
    return largura;
}

qsizetype TMetrica::Cabem(QStringView texto, double largura) const {
    double usada = 0;
    for (qsizetype i = 0; i < texto.size(); ++i) {
        usada += Largura(texto[i]);
        if (usada > largura + Folga) return i;
    }
    return texto.size();
}

QString TMetrica::Quebra(const QString& texto, double largura) const {
    if (Cabem(texto, largura) == texto.size()) return texto;
    QString saida;
    for (QStringView resto : QStringView(texto).split('\n')) {
        while (true) {
            // At least one character per line, or a width below one character would loop for ever.
            qsizetype fim = std::max<qsizetype>(Cabem(resto, largura), 1);
            // With room for five characters, "um dois" would break inside "dois"; the cut goes
            // back to the blank at 2 and then past it, giving "um " and "dois".
            if (fim < resto.size() && resto[fim] != ' ') {
                const qsizetype branco = resto.left(fim).lastIndexOf(' ');
                if (branco > 0) fim = branco;
            }
            while (fim < resto.size() && resto[fim] == ' ') ++fim;
            if (fim >= resto.size()) break;
            saida.append(resto.left(fim)).append(TOpTexto::QuebraSuave);
            resto = resto.sliced(fim);
        }
        saida.append(resto).append('\n');
    }
    saida.chop(1);
    return saida;
}

}  // namespace torvic
