#pragma once

// Ready-made layouts that a window fills. Positions and widths are screen pixels; an A4 page is 748 wide between its
// margins, or 1077 in landscape.

#include "core/estado/variaveis.h"
#include "platform/texto.h"
#include "reports/relatorio.h"

namespace torvic {

struct TTitulosListagem {
    QString TituloPrincipal{};
    QString TituloSecundario{};
    /// Usually the description of the filter. Without it the header is lower.
    QString TituloTerciario{};
    QImage Imagem = Variaveis.LogoEmpresa;
    /// For a listing that leaves the firm: its name, then its address and the like, above the titles.
    QStringList Timbre{};
};

/// A column without field and formula is left out. Columns too wide for the page together shrink in proportion.
struct TColunaListagem {
    QString Titulo;
    QString Campo;
    int Largura = 80;
    /// "#,##0.00", "#,##0.000", "DD/MM/AA", "dd/mm/yyyy", "dd/mm/yy hh:mm", "hh:mm" or any other such mask.
    QString Formato{};
    /// By default right with a number mask, centred with a date or time mask, and else left.
    std::optional<TAlinhamento> Alinhamento{};
    /// A long text wraps and the row grows; otherwise it shrinks to fit, as far as it can be read.
    bool Cresce = false;
    /// A long text is left off at the column's end, as large as its neighbours.
    bool Corta = false;
    /// In place of `Campo`; see `TExpressao`.
    QString Formula{};
    /// The font size, when not the listing's.
    float Pontos = 0;
};

/// One line of totals. The sum stands under the column of the same field, or else at the right margin.
struct TSomaListagem {
    QString Rotulo;
    /// A field or a formula. Without it the line is only its label.
    QString Campo{};
    QString Formato = MascaraMoeda;
    /// Shares the line of the sum before it, under another column.
    bool NaLinhaAnterior = false;
    /// A formula: the rows for which it is true are not added.
    QString Exceto{};
};

/// A flat listing, for `PreparaRelatorio`. Without rows it has no page, like the next two.
struct TGenerico01 {
    TTitulosListagem Titulos{};
    std::shared_ptr<TDados> Dados{};
    std::vector<TColunaListagem> Colunas{};
    std::vector<TSomaListagem> Somas{};
    /// A field printed under each row, across the page; `MbRich` for one that holds formatted text.
    QString MbDetalhada{};
    QString MbRich{};
    /// A picture field, printed at the right of each row.
    QString DbImagem{};
    /// Notes at the end.
    QStringList QrMemo1{};
    float Pontos = 8;
    bool Paisagem = false;

    TLayout Layout() const;
};

/// A listing in groups, for `PreparaRelatorio`.
struct TGenerico02 {
    TTitulosListagem Titulos{};
    /// One row for each group.
    std::shared_ptr<TDados> Grupos{};
    QString MasterLabel = "Grupo:";
    /// The field of `Grupos` that names the group.
    QString MasterDb{};
    QString MasterComplementoLabel{};
    QString MasterComplemento{};
    bool ComplementoADireita = false;
    /// The rows of the group on which `grupos` stands, always with the same columns.
    std::function<std::shared_ptr<TDados>(TDados& grupos)> Sub{};
    std::vector<TColunaListagem> Colunas{};
    /// A field printed under each row, as wide as the first five columns.
    QString MbDetalhada{};
    /// After each group that has rows; a new page follows them.
    std::vector<TSomaListagem> SomasParciais{};
    std::vector<TSomaListagem> Somas{};
    float Pontos = 8;

    TLayout Layout() const;
};

/// A caption and a field, each at a place of its own. One without a field is left out.
struct TParListagem {
    QString Rotulo;
    QPoint PosicaoRotulo;
    QString Campo;
    QPoint PosicaoCampo;
    int Largura = 80;
    QString Formato{};
};

/// One card of captions and fields for each row, for `Imprime`.
struct TImpGenerico03 {
    TTitulosListagem Titulos{};
    std::shared_ptr<TDados> Dados{};
    std::vector<TParListagem> Pares{};
    int AlturaBanda = 93;
    std::vector<TSomaListagem> Somas{};

    TLayout Layout() const;
};

/// A sheet of address labels, for `Imprime`.
struct TMalaDireta {
    /// One row for each row of labels, with the columns ETIQUETA1 to ETIQUETA6, as the table `etiqueta` has them.
    std::shared_ptr<TDados> Etiqueta{};
    /// The width of each label of a row, from one to six of them.
    std::vector<int> Larguras = {250};
    int MargemEsquerda = 0;
    int EntreColunas = 0;
    int MargemSuperior = 13;
    int EtiquetaBanda = 76;
    int EntreLinhas = 5;
    int Rodape = 7;

    TLayout Layout() const;
};

/// The sheet of a service visit, twice on one page, for `PreparaRelatorio`.
struct TTcNotaServico {
    QImage Imagem = Variaveis.LogoEmpresa;
    QString EmpresaVenda{}, QrNumero{}, QrCriador{}, QrResponsavel{}, QrDataVisita{};
    QString QrFantasia{}, QrContato{}, QrTelefone{}, QrEndereco{};
    QString QrProblema{}, QrSolucao{}, QrValor{};

    TLayout Layout() const;
};

}  // namespace torvic
