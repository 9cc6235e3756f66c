/*
 * Works out what painters and exporters need from the compact values of prepared pages: a family's
 * name from its number, the painted lines of a text, the dark bars of a grid, and a range cut to
 * real pages. Family names sit in one list shared by the whole program, while the other results
 * are computed afresh from their own object at each call.
 */
#include "platform/report/documento.h"

#include <algorithm>

#include "base/erro.h"

namespace torvic {
namespace {

// Entry 0 is the empty name, which matches the default `numero_` of 0. Names are appended and not
// removed here, so a number handed out keeps its meaning.
QStringList& Familias() {
    static QStringList familias{QString()};
    return familias;
}

}  // namespace

TFamilia::TFamilia(const QString& nome) {
    if (!Familias().contains(nome)) Familias().append(nome);
    numero_ = static_cast<int>(Familias().indexOf(nome));
}

QString TFamilia::Nome() const {
    return Familias().at(numero_);
}

QStringList TOpTexto::Linhas() const {
    const QStringView texto = Corte < 0 ? QStringView(Texto) : QStringView(Texto).left(Corte);
    const auto quebra = [](QChar letra) { return letra == '\n' || letra == QuebraSuave; };
    QStringList linhas;
    qsizetype inicio = 0;
    for (qsizetype i = 0; i <= texto.size(); ++i) {
        if (i < texto.size() && !quebra(texto[i])) continue;
        QStringView linha = texto.sliced(inicio, i - inicio);
        while (linha.endsWith(' ')) linha.chop(1);
        linhas.append(linha.toString());
        inicio = i + 1;
    }
    // With "ab cd" and a `Corte` of 3, the kept "ab " is trimmed and becomes "ab…". If the cut
    // falls just on a break, the line was complete and gets no mark.
    if (texto.size() < Texto.size() && !quebra(Texto[Corte])) linhas.last() += Reticencias;
    return linhas;
}

QList<QRectF> TOpModulos::Barras() const {
    QList<QRectF> barras;
    if (Colunas <= 0) return barras;
    const int linhas = static_cast<int>(Escuros.size()) / Colunas;
    const double largura = Caixa.width() / Colunas;
    const double altura = Caixa.height() / linhas;
    for (int y = 0; y < linhas; ++y) {
        const char* linha = Escuros.constData() + static_cast<qsizetype>(y) * Colunas;
        for (int x = 0; x < Colunas; ++x) {
            if (!linha[x]) continue;
            const int inicio = x;
            while (x < Colunas && linha[x]) ++x;
            barras.append({Caixa.x() + inicio * largura, Caixa.y() + y * altura, (x - inicio) * largura, altura});
        }
    }
    return barras;
}

TIntervalo TIntervalo::Em(const TDocumento& documento) const {
    const TIntervalo paginas{std::max(De, 1), std::min(Ate, documento.TotalPaginas())};
    if (paginas.De > paginas.Ate) throw TErro("O relatório não tem páginas na faixa pedida");
    return paginas;
}

}  // namespace torvic
