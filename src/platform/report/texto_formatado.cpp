/*
 * Turns formatted text into drawing operations on a TQuadro. Qt's document layout breaks the lines
 * at the resolution of a one-pixel image, and dividing by UnidadesPorMm turns its positions into
 * millimetres. A TEscritor serves one call: the constructor sets font, alignment and resolution,
 * Escreve loads and lays out the text, and each paragraph then yields its list marker, runs and
 * pictures. They share the paragraph's corner, canto_, and the lowest edge so far, fim_, which
 * gives the height.
 */
#include "platform/report/texto_formatado.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextList>

#include "platform/formatado/documento.h"
#include "platform/report/metrica.h"

namespace torvic {
namespace {

// Qt answers a point size of -1 for a font sized in pixels, and the base size then stands in. Fixa
// is taken from base whatever the text says.
TFonte FonteDe(const QTextCharFormat& formato, const TFonte& base) {
    const QFont fonte = formato.font();
    const QStringList familias = formato.fontFamilies().toStringList();
    return {.Pontos = fonte.pointSizeF() > 0 ? static_cast<float>(fonte.pointSizeF()) : base.Pontos,
            .Negrito = fonte.bold(),
            .Italico = fonte.italic(),
            .Sublinhado = fonte.underline(),
            .Fixa = base.Fixa,
            .Cor = formato.hasProperty(QTextFormat::ForegroundBrush) ? formato.foreground().color().rgb() : base.Cor,
            .Familia = familias.isEmpty() ? base.Familia : TFamilia(familias.first())};
}

/// Qt breaks the lines, in painting units; each run of one format in one line then becomes an operation.
class TEscritor {
public:
    TEscritor(TQuadro& quadro, const QRectF& caixa, const TEstilo& estilo)
        : quadro_(quadro), caixa_(caixa), base_(estilo.Fonte) {
        constexpr Qt::Alignment Alinhamentos[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
        papel_.setDotsPerMeterX(qRound(UnidadesPorMm * 1000));
        papel_.setDotsPerMeterY(qRound(UnidadesPorMm * 1000));
        QFont fonte = TMetrica::De(base_).Fonte();
        fonte.setPointSizeF(base_.Pontos);
        QTextOption opcoes(Alinhamentos[static_cast<int>(estilo.Alinhamento)]);
        opcoes.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        opcoes.setUseDesignMetrics(true);
        documento_.setUndoRedoEnabled(false);
        documento_.setDefaultFont(fonte);
        documento_.setDefaultTextOption(opcoes);
        documento_.setDocumentMargin(0);
    }

    double Escreve(const QString& texto) {
        documento_.Le(texto);
        if (documento_.Vazio()) return 0;
        documento_.setTextWidth(caixa_.width() * UnidadesPorMm);
        QAbstractTextDocumentLayout& leiaute = *documento_.documentLayout();
        leiaute.setPaintDevice(&papel_);
        // The text was loaded before the layout knew papel_, so all of it is marked for measuring
        // again at that resolution.
        documento_.markContentsDirty(0, documento_.characterCount());
        for (QTextBlock bloco = documento_.begin(); bloco.isValid(); bloco = bloco.next()) {
            canto_ = caixa_.topLeft() + leiaute.blockBoundingRect(bloco).topLeft() / UnidadesPorMm;
            Paragrafo(bloco);
        }
        // Blank runs do not move fim_, so blank paragraphs at the end add no height unless they
        // carry a list marker.
        return fim_ - caixa_.top();
    }

private:
    // Walks fragments and lines side by side; numero lives on from one fragment to the next
    // because a line may hold several. Fragments [0,2) and [2,7) over lines [0,4) and [4,7) give
    // the runs [0,2), [2,4) and [4,7).
    void Paragrafo(const QTextBlock& bloco) {
        const QTextLayout& linhas = *bloco.layout();
        if (linhas.lineCount() == 0) return;
        if (bloco.textList()) Marcador(bloco);
        const QString texto = bloco.text();
        const bool justificado = bloco.blockFormat().alignment().testFlag(Qt::AlignJustify);
        int numero = 0;
        for (auto it = bloco.begin(); !it.atEnd(); ++it) {
            const QTextCharFormat formato = it.fragment().charFormat();
            const TFonte fonte = FonteDe(formato, base_);
            int de = it.fragment().position() - bloco.position();
            const int fimDoTrecho = de + it.fragment().length();
            while (de < fimDoTrecho && numero < linhas.lineCount()) {
                const QTextLine linha = linhas.lineAt(numero);
                const int fimDaLinha = linha.textStart() + linha.textLength();
                // A tab ends a run, and so does each blank of a justified line.
                const auto separa = [&](QChar c) {
                    return formato.isImageFormat() || (c.isSpace() && (justificado || c != ' '));
                };
                // The separator goes into the run as its last character. A justified "um dois"
                // gives "um " and "dois", each placed at the x that Qt chose.
                int ate = de;
                while (ate < std::min(fimDoTrecho, fimDaLinha) && !separa(texto[ate++])) continue;
                if (ate > de && formato.isImageFormat())
                    Figura(linha, de, formato.toImageFormat());
                else
                    Trecho(linha, X(linha, de), texto.sliced(de, ate - de), fonte);
                de = ate;
                if (de >= fimDaLinha) ++numero;
            }
        }
    }

    // The marker hangs to the left of the first line, which Paragrafo has checked to exist. Its
    // width is measured with the closing blank, which Trecho drops, so that blank becomes the gap.
    void Marcador(const QTextBlock& bloco) {
        const QString numero = bloco.textList()->itemText(bloco);
        const QString marca = (numero.size() > 1 ? numero : "•") + ' ';
        const TFonte fonte =
            FonteDe(bloco.begin().atEnd() ? bloco.charFormat() : bloco.begin().fragment().charFormat(), base_);
        const QTextLine linha = bloco.layout()->lineAt(0);
        Trecho(linha, X(linha, 0) - TMetrica::De(fonte).Largura(marca), marca, fonte);
    }

    double X(const QTextLine& linha, int posicao) const {
        return canto_.x() + linha.cursorToX(posicao) / UnidadesPorMm;
    }
    double Base(const QTextLine& linha) const { return canto_.y() + (linha.y() + linha.ascent()) / UnidadesPorMm; }

    // Blanks at both ends are not drawn, but leading ones still push the text right: "  ab "
    // becomes "ab", two blanks further on. The box starts one ascent above the baseline, so runs
    // of different sizes stand level.
    void Trecho(const QTextLine& linha, double x, QString texto, const TFonte& fonte) {
        while (!texto.isEmpty() && texto.back().isSpace()) texto.chop(1);
        const qsizetype brancos = texto.size() - QStringView(texto).trimmed().size();
        if (texto.isEmpty()) return;
        const TMetrica& metrica = TMetrica::De(fonte);
        x += metrica.Largura(QStringView(texto).first(brancos));
        texto.remove(0, brancos);
        // All the runs of a line end at its foot, so that a page break never parts them.
        const double pe = Base(linha) + linha.descent() / UnidadesPorMm;
        const QRectF lugar(QPointF(x, Base(linha) - metrica.Ascendente()), QPointF(x + metrica.Largura(texto), pe));
        quadro_.Operacoes.emplace_back(TOpTexto{.Caixa = lugar, .Texto = std::move(texto), .Fonte = fonte});
        fim_ = std::max(fim_, pe);
    }

    // The width is what Qt reserved for the character, up to the box's right edge. A declared size
    // of 200 x 100 in a room of 30 x 20 mm gives 30 x 15 mm. Stretching is asked for because
    // declared proportions may differ from the picture's own.
    void Figura(const QTextLine& linha, int posicao, const QTextImageFormat& formato) {
        const QImage imagem = documento_.Imagem(formato);
        const double x = X(linha, posicao);
        const double largura = std::min(X(linha, posicao + 1), caixa_.right()) - x;
        const QSizeF proporcao = formato.width() > 0 && formato.height() > 0 ? QSizeF(formato.width(), formato.height())
                                                                             : QSizeF(imagem.size());
        if (largura <= 0 || proporcao.isEmpty()) return;
        const QSizeF tamanho = proporcao.scaled(largura, linha.height() / UnidadesPorMm, Qt::KeepAspectRatio);
        const double topo = std::max(canto_.y() + linha.y() / UnidadesPorMm, Base(linha) - tamanho.height());
        quadro_.Imagem({QPointF(x, topo), tamanho}, imagem, true);
        fim_ = std::max(fim_, topo + tamanho.height());
    }

    TQuadro& quadro_;
    const QRectF caixa_;
    const TFonte base_;
    /// Only its resolution counts.
    QImage papel_{1, 1, QImage::Format_RGB32};
    // Declared after papel_ so that it is destroyed first, as its layout points to papel_.
    TTextoFormatado documento_;
    /// The corner of the paragraph being written.
    QPointF canto_;
    // Needs caixa_ declared earlier. Starting at its top makes a text that draws nothing answer 0.
    double fim_ = caixa_.top();
};

}  // namespace

// Of estilo only Fonte and Alinhamento are read, and the height of caixa sets no limit.
double EscreveFormatado(TQuadro& quadro, const QRectF& caixa, const QString& texto, const TEstilo& estilo) {
    return TEscritor(quadro, caixa, estilo).Escreve(texto);
}

}  // namespace torvic
