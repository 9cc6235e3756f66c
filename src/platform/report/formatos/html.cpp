/*
 * Writes a document as HTML in two ways that share one page frame: positioned elements for each
 * operation, or one embedded picture per page. `GravaPaginas` writes the head, asks a callback for
 * the content of each page, and concludes the file last. For positioned pages the callback visits
 * each operation with a single `TMarcacao`, whose table of saved pictures therefore spans the
 * whole document.
 */
#include <QDir>
#include <QFileInfo>
#include <QUrl>

#include "platform/imagem.h"
#include "platform/report/formatos/comum.h"
#include "platform/report/metrica.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

// `QString::number` ignores the user's locale, so the decimal mark is the point that CSS and SVG
// require.
QString N(double numero) {
    return QString::number(numero, 'f', 2);
}

QString Lugar(const QRectF& caixa) {
    return QString("left:%1mm;top:%2mm;width:%3mm;height:%4mm")
        .arg(N(caixa.x()), N(caixa.y()), N(caixa.width()), N(caixa.height()));
}

QString Familias(const TFonte& fonte) {
    const QString proprias =
        fonte.Fixa ? "'Liberation Mono','Courier New',monospace" : "'Liberation Sans',Arial,sans-serif";
    // The name goes between quotes inside a style attribute, so characters that could end either
    // one are dropped. If nothing remains, the generic list serves alone.
    const QString nome =
        fonte.Familia.Nome().removeIf([](QChar c) { return !c.isLetterOrNumber() && c != ' ' && c != '-'; });
    return nome.isEmpty() ? proprias : "'" + nome + "'," + proprias;
}

/// Writes the file around the pages that `pagina` renders.
void GravaPaginas(const TDocumento& documento, const QString& caminho, const TExportacao& como,
                  const std::function<QString(int)>& pagina) {
    // `Conclui` is reached only after the last page, so an exception from a page or from the
    // progress callback leaves the file unconcluded.
    TGravacao arquivo(caminho);
    arquivo.Escreve(
        QString("<!DOCTYPE html>\n<html lang=\"pt-BR\"><head><meta charset=\"utf-8\"><title>%1</title>\n"
                "<style>@page{size:%2mm %3mm;margin:0}body{margin:0}"
                "section{position:relative;width:%2mm;height:%3mm;margin:auto;overflow:hidden;break-after:page}"
                "section>*{position:absolute;white-space:pre;box-sizing:border-box}</style></head><body>\n")
            .arg(documento.Titulo.toHtmlEscaped(), N(documento.Papel.width()), N(documento.Papel.height()))
            .toUtf8());
    ParaCadaPagina(documento, como,
                   [&](int numero) { arquivo.Escreve(("<section>\n" + pagina(numero) + "</section>\n").toUtf8()); });
    arquivo.Escreve("</body></html>\n");
    arquivo.Conclui();
}

// Visitor that turns one operation into one positioned element. The picture overload changes
// `imagens_`, so the same object must serve all pages for a repeated picture to be found again.
class TMarcacao {
public:
    explicit TMarcacao(const QString& caminho) : arquivo_(caminho) {}

    QString operator()(const TOpTexto& op) const {
        // Indexed by `TAlinhamento`, so the order must follow that enumeration.
        static const char* const Alinhamentos[] = {"left", "center", "right"};
        QStringList linhas;
        // Lines are escaped one by one and later joined with '\n', which the page's
        // `white-space:pre` shows as a break. Using `Linhas` keeps the breaks and cuts of the
        // painted page.
        for (const QStringView linha : op.Linhas()) linhas.append(linha.toString().toHtmlEscaped());
        const TFonte& fonte = op.Fonte;
        // The line height comes from the report's own metrics, so lines advance as on paper even
        // if the browser picks another font.
        QString estilo = QString("%1;font:%2%3%4pt/%5mm %6;color:%7;text-align:%8")
                             .arg(Lugar(op.Caixa), fonte.Italico ? "italic " : "", fonte.Negrito ? "bold " : "",
                                  N(fonte.Pontos), N(TMetrica::De(fonte).AlturaLinha()), Familias(fonte),
                                  QColor(fonte.Cor).name(), Alinhamentos[static_cast<int>(op.Alinhamento)]);
        if (fonte.Sublinhado) estilo += ";text-decoration:underline";
        if (op.Girado) estilo += ";transform-origin:0 0;transform:rotate(-90deg)";
        return Bloco(estilo, linhas.join('\n'));
    }

    QString operator()(const TOpLinha& op) const {
        // `QLineF::angle` grows anticlockwise and CSS rotation clockwise, hence the minus sign. A
        // line going straight down has an angle of 270, and rotate(-270deg) points the horizontal
        // border down again.
        const QString giro = ";transform-origin:0 0;transform:rotate(" + N(-op.Linha.angle()) + "deg)";
        return Bloco(Lugar({op.Linha.p1(), QSizeF(op.Linha.length(), 0)}) + ";border-top:" + Borda(op.Traco) + giro);
    }

    QString operator()(const TOpRetangulo& op) const {
        const QString fundo = qAlpha(op.Fundo) != 0 ? ";background:" + QColor(op.Fundo).name() : QString();
        return Bloco(Lugar(op.Caixa) + ";border:" + Borda(op.Traco) + fundo);
    }

    QString operator()(const TOpPoligono& op) const {
        QStringList pontos;
        for (const QPointF ponto : op.Pontos) pontos << N(ponto.x()) + ',' + N(ponto.y());
        const bool cheio = qAlpha(op.Fundo) != 0;
        QString estilo = cheio ? "fill:" + QColor(op.Fundo).name() : "fill:none";
        if (op.Traco.Estilo != Qt::NoPen) {
            estilo += ";stroke:" + QColor(op.Traco.Cor).name() + ";stroke-width:" + N(op.Traco.Espessura);
            // The dash grows with the pen: a thickness of 0.2 gives dashes and gaps of 0.80 mm.
            if (op.Traco.Estilo != Qt::SolidLine) estilo += ";stroke-dasharray:" + N(4 * op.Traco.Espessura);
        }
        // One unit is a millimetre, counted from the corner of the page.
        return QString(
                   "<svg style=\"left:0;top:0;width:1mm;height:1mm;overflow:visible\" viewBox=\"0 0 1 1\">"
                   "<%1 style=\"%2\" points=\"%3\"/></svg>\n")
            .arg(cheio ? "polygon" : "polyline", estilo, pontos.join(' '));
    }

    QString operator()(const TOpImagem& op) {
        // Copies of a `QImage` that share their pixels have the same cache key, so a logo repeated
        // on many pages is saved once.
        QString& nome = imagens_[op.Imagem.cacheKey()];
        if (nome.isEmpty()) {
            // The lookup above has already inserted the empty entry, so counting starts at 1: for
            // "nota.html" the first picture is "nota-img1.jpg".
            nome = arquivo_.completeBaseName() + "-img" + QString::number(imagens_.size()) + ".jpg";
            GravaArquivo(arquivo_.dir().filePath(nome), Codificada(op.Imagem, "jpg", 100));
        }
        // The name is percent-encoded just for the link; the file on disk keeps the plain name.
        return "<img alt=\"\" style=\"" + Lugar(op.Caixa) + "\" src=\"" + QUrl::toPercentEncoding(nome) + "\">\n";
    }

    // The operation is taken by copy so that its box can be replaced by one unit per module.
    // `Barras` then yields whole numbers, which the `viewBox` stretches over the real box. A row
    // of dark, dark, light becomes "M0 0h2v1h-2z".
    QString operator()(TOpModulos op) const {
        const QString lugar = Lugar(op.Caixa);
        const qsizetype linhas = op.Escuros.size() / op.Colunas;
        op.Caixa = QRectF(0, 0, op.Colunas, static_cast<double>(linhas));
        QString barras;
        for (const QRectF& barra : op.Barras())
            barras += QString("M%1 %2h%3v1h-%3z").arg(barra.x()).arg(barra.y()).arg(barra.width());
        return QString("<svg style=\"%1\" viewBox=\"0 0 %2 %3\" preserveAspectRatio=\"none\"><path d=\"%4\"/></svg>\n")
            .arg(lugar, QString::number(op.Colunas), QString::number(linhas), barras);
    }

private:
    static QString Bloco(const QString& estilo, const QString& conteudo = {}) {
        return "<div style=\"" + estilo + "\">" + conteudo + "</div>\n";
    }

    static QString Borda(const TTraco& traco) {
        if (traco.Estilo == Qt::NoPen) return "none";
        // Dash patterns other than plain dots are all drawn as dashed, since CSS borders have no
        // dash-dot style.
        const char* estilo = traco.Estilo == Qt::SolidLine ? "solid"
                             : traco.Estilo == Qt::DotLine ? "dotted"
                                                           : "dashed";
        return N(traco.Espessura) + "mm " + estilo + ' ' + QColor(traco.Cor).name();
    }

    QFileInfo arquivo_;
    QHash<qint64, QString> imagens_;
};

}  // namespace

void ExportaHtml(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    TMarcacao marcacao(caminho);
    GravaPaginas(documento, caminho, como, [&](int pagina) {
        QString html;
        for (const TOperacao& op : documento.Paginas[pagina - 1].Operacoes) html += std::visit(marcacao, op);
        return html;
    });
}

void ExportaHtmlDeImagens(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    // At 200 dpi a barcode's narrow bar is exactly two dots.
    constexpr double Dpi = 200;
    // The pictures are embedded as base64 PNG, which keeps the file self-contained and the edges
    // of bars free of compression blur.
    GravaPaginas(documento, caminho, como, [&](int pagina) {
        return QString("<img alt=\"Página %1\" style=\"width:100%\" src=\"data:image/png;base64,").arg(pagina) +
               Codificada(ImagemDaPagina(documento, pagina, Dpi), "png").toBase64() + "\">\n";
    });
}

}  // namespace torvic
