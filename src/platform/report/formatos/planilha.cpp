/*
 * Rebuilds a spreadsheet from positioned texts. `TColunasDaFolha` first derives the columns from
 * the body texts of the whole document, then `TPlanilha` writes the header of the first requested
 * page and the body of each one, row after row. A page with a polygon in its body goes in as a
 * picture instead. Column widths are gathered along the way and applied on closing, and the
 * finished file is then copied from a temporary folder to its destination.
 */
#include <xlsxwriter.h>

#include <QTemporaryDir>
#include <map>
#include <set>

#include "base/erro.h"
#include "platform/imagem.h"
#include "platform/report/formatos/comum.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

constexpr int MaiorCelula = 32767;
// Tolerance in millimetres, used both to merge left edges and to match the right edges of figures.
constexpr double MesmaColuna = 2;
constexpr double MmPorCaractere = 1.35;

std::span<const TOperacao> Cabecalho(const TPagina& pagina) {
    return std::span(pagina.Operacoes).first(pagina.InicioCorpo);
}

// With 10 operations, an `InicioCorpo` of 3 and a `TamanhoRodape` of 2, the body is the 5
// operations from index 3. The two counts together must not exceed the number of operations.
std::span<const TOperacao> Corpo(const TPagina& pagina) {
    return std::span(pagina.Operacoes)
        .subspan(pagina.InicioCorpo, pagina.Operacoes.size() - pagina.InicioCorpo - pagina.TamanhoRodape);
}

/// A chart, whose texts say little without what is drawn between them.
bool EhDesenho(const TPagina& pagina) {
    return std::ranges::any_of(Corpo(pagina), [](const auto& op) { return std::holds_alternative<TOpPoligono>(op); });
}

/// The left edges of the body's texts, which become the sheet's columns. A figure that ends where an earlier one does
/// goes in that one's column, so a total stays under its values however wide its box.
class TColunasDaFolha {
public:
    TColunasDaFolha(const TDocumento& documento, const TPagina& primeira) {
        std::set<double> todas;
        for (const TPagina& pagina : documento.Paginas) {
            for (const TOperacao& op : Corpo(pagina)) {
                const auto* texto = std::get_if<TOpTexto>(&op);
                if (!texto) continue;
                // The first figure at a right edge defines the column, so the order of reading
                // matters. After a value from 80 to 100, a total from 60 to 101 finds the edge at
                // 100 and counts as starting at 80.
                if (std::holds_alternative<double>(texto->Valor) && !InicioDoNumero(*texto))
                    numeros_[texto->Caixa.right()] = texto->Caixa.left();
                todas.insert(Inicio(*texto));
            }
        }
        // The header ends with the columns' titles, and a column that is all blank has nothing else.
        const auto cabecalho = EmFileiras(TextosDe(Cabecalho(primeira)));
        // A last header row with a single text is not taken for column titles and adds no edge.
        if (!cabecalho.empty() && cabecalho.back().size() > 1) {
            for (const TOpTexto& titulo : cabecalho.back()) todas.insert(titulo.Caixa.left());
        }
        // The set runs in ascending order and each edge is compared with the last one kept, not
        // with its neighbour: 10, 11.5 and 12.5 give the columns 10 and 12.5.
        for (const double borda : todas)
            if (Bordas.empty() || borda - Bordas.back() > MesmaColuna) Bordas.push_back(borda);
    }

    /// -1 for a text to the left of them all.
    int De(const TOpTexto& op) const {
        // Picks the last edge at or before the text's start, with a hair of slack for rounding.
        // With edges 10, 30 and 50, a start of 31.5 gives column 1 and a start of 5 gives -1.
        return static_cast<int>(std::ranges::upper_bound(Bordas, Inicio(op) + 0.01) - Bordas.begin()) - 1;
    }

    std::vector<double> Bordas;

private:
    double Inicio(const TOpTexto& op) const { return InicioDoNumero(op).value_or(op.Caixa.left()); }

    std::optional<double> InicioDoNumero(const TOpTexto& op) const {
        if (!std::holds_alternative<double>(op.Valor)) return std::nullopt;
        // The search begins at the lowest right edge within tolerance; the next line rejects a
        // match that lies too far to the right.
        const auto achado = numeros_.lower_bound(op.Caixa.right() - MesmaColuna);
        if (achado == numeros_.end() || achado->first > op.Caixa.right() + MesmaColuna) return std::nullopt;
        return achado->second;
    }

    /// The left edge of each column of figures, by its right one.
    std::map<double, double> numeros_;
};

/// The spreadsheet's way to show a value as the report does.
QString Mascara(const TOpTexto& op) {
    // Seven characters are a month and year, as in "03/2024"; other lengths get the full date.
    if (std::holds_alternative<TData>(op.Valor)) return op.Texto.size() == 7 ? "mm/yyyy" : "dd/mm/yyyy";
    if (!std::holds_alternative<double>(op.Valor)) return {};
    const qsizetype virgula = op.Texto.indexOf(',');
    // The digits after the comma set the decimals: "1.234,50" gives "#,##0.00", and "12" gives
    // "0".
    return virgula < 0 ? "0" : "#,##0." + QString(op.Texto.size() - virgula - 1, '0');
}

class TPlanilha {
public:
    TPlanilha(const QString& caminho, const TDocumento& documento, const TPagina& primeira)
        : colunas_(documento, primeira) {
        // In constant memory mode the library flushes a row once a later one begins, so rows must
        // be written in order. That is why `linha_` only moves forward.
        lxw_workbook_options opcoes{.constant_memory = LXW_TRUE};
        livro_ = workbook_new_opt(QFile::encodeName(caminho), &opcoes);
        folha_ = livro_ ? workbook_add_worksheet(livro_, "Relatório") : nullptr;
        if (!folha_) Confere(LXW_ERROR_CREATING_TMPFILE);
        const std::vector<double>& bordas = colunas_.Bordas;
        // A column reaches to the next edge. The last has none, so it takes 40 mm or what is left
        // of the paper: an edge at 180 on a 210 mm sheet gives 30 mm, about 22 characters.
        for (lxw_col_t i = 0; i < bordas.size(); ++i) {
            const double fim =
                i + 1U < bordas.size() ? bordas[i + 1] : std::min(documento.Papel.width(), bordas[i] + 40);
            larguras_[i] = (fim - bordas[i]) / MmPorCaractere;
        }
    }
    TPlanilha(const TPlanilha&) = delete;
    ~TPlanilha() {
        // Reached with an open book when an exception skipped `Fecha`; closing is how the library
        // frees the workbook.
        if (livro_) workbook_close(livro_);
    }

    void Escreve(std::span<const TOperacao> operacoes) {
        for (const auto& fileira : EmFileiras(TextosDe(operacoes))) {
            int coluna = -1;
            for (const TOpTexto& op : fileira) {
                // Two texts of a row cannot share a cell, so a second one for column 2 moves to 3.
                // It also brings a text left of all edges, at -1, into column 0.
                coluna = std::max(coluna + 1, colunas_.De(op));
                Escreve(static_cast<lxw_col_t>(coluna), op);
            }
            ++linha_;
        }
    }

    void Escreve(const QImage& pagina) {
        constexpr double AlturaDaLinha = 5.3;
        const QByteArray png = Codificada(pagina, "png");
        Confere(worksheet_insert_image_buffer(folha_, linha_, 0, reinterpret_cast<const unsigned char*>(png.data()),
                                              static_cast<size_t>(png.size())));
        // The picture floats over the cells, so the rows it covers are skipped. A page 297 mm high
        // skips 56 whole rows plus one.
        linha_ += static_cast<lxw_row_t>(pagina.height() * 1000.0 / pagina.dotsPerMeterY() / AlturaDaLinha) + 1;
    }

    void Fecha() {
        // Widths wait until here because a figure or date in a late row may still widen its
        // column.
        for (const auto& [coluna, largura] : larguras_) worksheet_set_column(folha_, coluna, coluna, largura, nullptr);
        // The pointer is cleared before closing, so the destructor does not close the book again
        // if this throws.
        Confere(workbook_close(std::exchange(livro_, nullptr)));
    }

private:
    void Escreve(lxw_col_t coluna, const TOpTexto& op) {
        lxw_format* formato = Formato(op);
        // A sheet shows "####" for a figure or a date that does not fit, where paper has smaller letters.
        if (!std::holds_alternative<std::monostate>(op.Valor))
            larguras_[coluna] = std::max(larguras_[coluna], op.Texto.size() + 1.0);
        if (const auto* numero = std::get_if<double>(&op.Valor))
            return Confere(worksheet_write_number(folha_, linha_, coluna, *numero, formato));
        if (const auto* data = std::get_if<TData>(&op.Valor))  // both count days from 30/12/1899
            return Confere(worksheet_write_number(folha_, linha_, coluna, data->Serial(), formato));
        // The full text is used, even beyond `Corte`. Wrapped lines are joined again, while the
        // text's own breaks stay in the cell.
        const QString texto = op.Texto.left(MaiorCelula).remove(TOpTexto::QuebraSuave);
        Confere(worksheet_write_string(folha_, linha_, coluna, texto.toUtf8(), formato));
    }

    lxw_format* Formato(const TOpTexto& op) {
        const QString mascara = Mascara(op);
        // One format is made for each pair of mask and boldness and reused by later cells; the
        // workbook owns it.
        lxw_format*& formato = formatos_[{mascara, op.Fonte.Negrito}];
        if (formato) return formato;
        formato = workbook_add_format(livro_);
        if (op.Fonte.Negrito) format_set_bold(formato);
        if (!mascara.isEmpty()) format_set_num_format(formato, mascara.toUtf8());
        return formato;
    }

    static void Confere(lxw_error erro) {
        if (erro != LXW_NO_ERROR) throw TErro(std::string("Não foi possível gerar a planilha: ") + lxw_strerror(erro));
    }

    TColunasDaFolha colunas_;
    lxw_workbook* livro_;
    lxw_worksheet* folha_;
    lxw_row_t linha_ = 0;
    std::map<lxw_col_t, double> larguras_;
    std::map<std::pair<QString, bool>, lxw_format*> formatos_;
};

}  // namespace

void ExportaPlanilha(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    // Declared before `planilha` so that it is destroyed after it, when the workbook inside the
    // folder is already closed.
    const QTemporaryDir pasta;
    if (!pasta.isValid()) throw TErro("Não foi possível criar a pasta temporária da planilha");
    const QString provisorio = pasta.filePath("planilha.xlsx");
    // The header comes from the first requested page, which need not be the document's first. `Em`
    // throws before the index is used if no page is left.
    const TPagina& primeira = documento.Paginas[como.Paginas.Em(documento).De - 1];
    TPlanilha planilha(provisorio, documento, primeira);
    planilha.Escreve(Cabecalho(primeira));
    ParaCadaPagina(documento, como, [&](int numero) {
        constexpr double Dpi = 192;
        const TPagina& pagina = documento.Paginas[numero - 1];
        if (EhDesenho(pagina))
            planilha.Escreve(ImagemDaPagina(documento, numero, Dpi));
        else
            planilha.Escreve(Corpo(pagina));
    });
    planilha.Fecha();
    CopiaArquivo(provisorio, caminho);
}

}  // namespace torvic
