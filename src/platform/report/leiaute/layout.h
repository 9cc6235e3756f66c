#pragma once

// The description of a banded report. `Prepara` (paginacao.h) turns it, with its data, into pages. Lengths are
// millimetres.

#include <QMarginsF>
#include <map>

#include "base/erro.h"
#include "platform/report/dados.h"
#include "platform/report/leiaute/expressao.h"
#include "platform/report/quadro.h"

namespace torvic {

struct TElemento {
    enum class TTipo {
        Texto,
        TextoRico,  ///< an HTML or RTF text with its formatting; it always grows
        Linha,      ///< from the box's top left corner to its bottom right one
        Caixa,
        Imagem,  ///< the value is a picture, the bytes of one, or the path of its file; a missing one prints nothing
        Barras,
        Qr,
    };

    TTipo Tipo = TTipo::Texto;
    /// From the band's top left corner. When a text grows, whatever lies below it moves down.
    QRectF Caixa{};
    TExpressao Valor{};
    TEstilo Estilo{};
    TTraco Traco{};
    QRgb Fundo = 0;
    bool Moldura = false;
    /// A line, box or frame: it grows with the band. A picture: it fills its box, losing its proportions.
    bool Estica = false;
    /// Printed only when this is true or absent.
    TExpressao Visivel{};
    /// Where a template describes it; 0 in a layout built in code.
    int LinhaDoModelo = 0;
};

/// A band. One that does not fit moves to the next page; one taller than a page, or `Divisivel`, is split.
struct TFaixa {
    double Altura = 0;
    std::vector<TElemento> Elementos{};
    TExpressao Visivel{};
    /// Runs before each print of the band, with the data on the row to print. False leaves the band out.
    std::function<bool()> AntesDeImprimir{};
    /// Draws in code, beneath the elements.
    std::function<void(TQuadro&)> Desenho{};
    /// The background of every second row of the detail; transparent for none.
    QRgb FundoAlternado = 0;
    bool Divisivel = false;
    bool NovaPaginaAntes = false;
    /// Whatever prints next starts a page.
    bool NovaPaginaDepois = false;
    /// At the foot of the page, above its footer.
    bool NoPe = false;
    /// An opening band that prints again on each further page of its detail or group.
    bool Repete = false;
    int LinhaDoModelo = 0;
};

using TFaixas = std::vector<TFaixa>;

/// A run of consecutive rows with the same key. Totals in `Fecho` cover that run.
struct TGrupo {
    TExpressao Chave{};
    TFaixas Abertura{};
    TFaixas Fecho{};
    int LinhaDoModelo = 0;
};

/// The bands that print over the rows of one data source. Without rows, none of them prints.
struct TDetalhe {
    /// The key of its rows in `TLayout::Dados`.
    QString Dados{};
    /// Runs before the rows are counted: a sub-detail selects here the rows of its master's current row.
    std::function<void()> AoIniciar{};
    /// Only the rows for which this is true or absent.
    TExpressao Onde{};
    /// Rows that tie, and all of them when this is empty, keep the order of the data.
    std::vector<TOrdem> Ordem{};
    TFaixas Abertura{};
    /// Outermost first.
    std::vector<TGrupo> Grupos{};
    /// For each row: the detail band, its child bands, then each sub-detail.
    TFaixas Linha{};
    std::vector<TDetalhe> SubDetalhes{};
    /// Totals here cover this run of the detail.
    TFaixas Fecho{};
    int LinhaDoModelo = 0;
};

struct TSemCaixa {
    bool operator()(const QString& a, const QString& b) const { return a.compare(b, Qt::CaseInsensitive) < 0; }
};

struct TLayout {
    QString Nome{};
    /// As it lies when read: a landscape page is wider than high.
    QSizeF Papel = PapelA4;
    QMarginsF Margens{10, 10, 10, 10};

    TFaixas Cabecalho{};  ///< at the top of every page
    TFaixas Titulo{};     ///< once, under the first page's header
    std::vector<TDetalhe> Detalhes{};
    TFaixas Sumario{};  ///< once, at the end; totals cover the whole report
    TFaixas Rodape{};   ///< at the foot of every page; totals cover the report so far

    std::map<QString, std::shared_ptr<TDados>, TSemCaixa> Dados{};
    /// A name without a source is first a field of the rows being printed, then a variable, then a field of any data.
    /// `Pagina`, `PaginasTotal` and `Linha` (the row's number, from 1) are always there.
    std::map<QString, TDado, TSemCaixa> Variaveis{};
    /// The name of the template that it was read from, if any.
    QString Modelo{};

    double LarguraUtil() const { return Papel.width() - Margens.left() - Margens.right(); }
};

/// A fault of a template. Its text names the file and the line.
class TErroModelo : public TErro {
public:
    TErroModelo(const TLayout& layout, int linha, const QString& motivo)
        : TErro(QString("Modelo %1, linha %2: %3").arg(layout.Modelo, QString::number(linha), motivo).toStdString()),
          Linha(linha) {}

    int Linha;
};

}  // namespace torvic
