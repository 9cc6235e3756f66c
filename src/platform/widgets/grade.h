#pragma once

#include <QTableView>

#include "platform/dataset/dataset.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/linhas_na_tela.h"

namespace torvic {

class TCombo;
class TEdit;

/// How one cell is painted. An invalid colour is the grid's own.
struct TCelula {
    QString Texto;
    QColor Fundo;
    QColor Cor;
    bool Negrito = false;
    /// Drawn before the text.
    QIcon Figura;
    /// Horizontal. With none, numbers stand at the right and the rest at the left.
    Qt::Alignment Alinhamento;
};

struct TColunaGrade {
    QString Campo;
    /// Empty and 0 leave the field's own title and width (in characters).
    QString Titulo;
    int Largura = 0;
    /// A mask of FormataNumero or FormataData, which becomes the field's.
    QString Formato;
};

/// The rows of a dataset, edited in place. Its current row is the dataset's, and leaving a row posts it.
///
/// Typing, F2 or a double click (unless that has a handler) opens the cell. Enter goes to the next column. Esc takes
/// back the cell, then the row, and then goes to the form. Tab leaves a read-only grid, and an editable one from its
/// last column. Use `AoTeclar`, `AoF3`, `AoEntrar` and `AoDuploClique` on it as on any control; they also see the keys
/// of an open cell. The dataset may be closed when bound, and either may die first.
class TGrade : public QTableView, public detalhe::TComCelulaApertada, private TObservador {
public:
    TGrade();
    /// With no `colunas` it shows the visible fields in their order.
    explicit TGrade(TDataset& dados, std::vector<TColunaGrade> colunas = {});
    ~TGrade() override;

    /// Also forgets the pick lists and the highlighted title.
    void Liga(TDataset& dados, std::vector<TColunaGrade> colunas = {});
    void Desliga();
    TDataset* Dataset() const { return dados_; }

    /// Call after changing the title, width or visibility of fields of an open dataset.
    void AtualizaColunas();
    const std::vector<TCampo*>& Colunas() const { return colunas_; }
    /// -1 when the field is not shown.
    int IndiceColuna(const QString& campo) const;
    /// Widths in per cent of the grid, by position. Without them columns fit their contents and share the spare room.
    void DefineProporcoes(std::vector<int> porCento);
    /// The width at which every column fits.
    int LarguraNatural() const;

    /// Brings the current cell back into view.
    void MostraAtual();
    /// Brings its row back into view, and leaves the columns where they are.
    void MostraLinhaAtual();
    int ColunaAtual() const { return coluna_; }
    QModelIndex CelulaAtual() const;
    /// Saving the row before may have moved it from under the pointer.
    bool NaCelulaApertada() const override { return apertada_ == ChaveDaCelula(); }
    /// The selected column's field; null when there is no column.
    TCampo* CampoAtual() const;
    /// Whether the selected column is that field's.
    bool NaColuna(const QString& campo) const { return coluna_ >= 0 && IndiceColuna(campo) == coluna_; }
    /// A column that is not shown changes nothing.
    void SelecionaColuna(int indice);
    void SelecionaColuna(const QString& campo) { SelecionaColuna(IndiceColuna(campo)); }
    /// Leaves a cell that a lookup has filled, or what is typed next would replace the choice. An Enter that comes next
    /// was to leave it too, and goes no further.
    void DeixaEscolhida();

    /// The values that a column's cells offer; others may still be typed. They outlast a reopening.
    void DefineLista(const QString& campo, const QStringList& itens);
    QStringList Lista(const QString& campo) const { return listas_.value(campo.toLower()); }

    /// Marks a title in green, as the order of the list. An empty name marks none.
    void DestacaColuna(const QString& campo);
    /// The titles' colour while the keyboard is in the grid.
    void DefineCorTitulos(const QColor& fundo);

    /// What a cell shows, `AoPintar` included.
    TCelula Celula(int linha, int coluna) const;
    TCelula Celula(int linha, const QString& campo) const { return Celula(linha, IndiceColuna(campo)); }

    bool SomenteLeitura = false;
    /// Marks the whole current row rather than one cell, as a list to choose from does.
    bool LinhaInteira = false;
    /// With `LinhaInteira`: nothing was chosen yet, so no row is marked.
    bool SemLinhaMarcada = false;
    /// Insert, and Down on the last row, start a new row.
    bool IncluiPeloTeclado = false;

    /// Changes a cell's look. It runs at every repaint, so it must be quick and read only `linha`. Afterwards the grid
    /// greys the cells of read-only fields that were given no background, and paints the focused cell.
    std::function<void(const TRegistro& linha, const TCampo& campo, TCelula& celula)> AoPintar;
    /// With none, a click on a title does nothing; `OrdenaPeloTitulo` is the usual one.
    std::function<void(TCampo&)> AoClicarTitulo;
    /// After the cell became the selected one.
    std::function<void(TCampo&)> AoClicarCelula;
    /// After the user went to a row, by key or mouse.
    TAcao AoEscolherLinha;
    /// Enter on the last column of an editable grid, in place of posting the row and going to the first column.
    TAcao AoConcluirLinha;
    TEvento<> AoMudarColuna;

    /// Makes a click on a title sort the rows held by that column, and a second one reverse them.
    void OrdenaPeloTitulo();

    QSize sizeHint() const override { return {320, 160}; }

protected:
    void keyPressEvent(QKeyEvent* evento) override;
    void inputMethodEvent(QInputMethodEvent* evento) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery consulta) const override;
    bool focusNextPrevChild(bool proximo) override;
    void focusInEvent(QFocusEvent* evento) override;
    void focusOutEvent(QFocusEvent* evento) override;
    void mousePressEvent(QMouseEvent* evento) override;
    void mouseDoubleClickEvent(QMouseEvent* evento) override;
    void mouseMoveEvent(QMouseEvent*) override {}
    void mouseReleaseEvent(QMouseEvent*) override {}
    void showEvent(QShowEvent* evento) override;
    void paintEvent(QPaintEvent* evento) override;
    bool viewportEvent(QEvent* evento) override;
    void scrollContentsBy(int dx, int dy) override;

private:
    class TModelo;
    class TPintor;
    class TTitulos;

    static constexpr int LarguraDaSeta = 18;

    void DadosMudaram(TMudanca mudanca, TCampo* campo) override;
    void DadosDestruidos() override;

    void InstalaPintura();
    void RecontaLinhas();
    /// In a cell, open or not.
    bool ComTeclado() const;
    QString TituloDe(const TCampo& campo) const;
    int LarguraNaturalDe(const TCampo& campo) const;
    const TColunaGrade* Escolhida(const TCampo& campo) const;
    void AjustaLarguras();
    /// Whether the column never cuts what it holds. Names may be cut, but no amounts, and no short texts that it was to
    /// fit: documents often differ in their last digits only.
    bool Inteira(const TCampo& campo, int largura) const;
    /// For what did not fit when it was painted, typed just now or far down the list.
    void Alarga(int coluna, int largura);

    bool Editavel() const;
    bool TrataTecla(const QKeyEvent& evento);
    bool Edita(const QKeyEvent& evento);
    bool Navega(const QKeyEvent& evento);
    /// 0 when it has none.
    qint64 RecnoDa(int linha) const;
    void LembraLinhas();
    QModelIndex CelulaClicada(const QMouseEvent& clique) const;
    void VaiAoRegistro(int linha);
    void VaiParaLinha(int linha);
    void Desce();
    void Avanca();
    bool Desfaz();
    bool AbreCelula();
    void AbreLista();
    void DigitaNaCelula(const QString& texto);
    bool CelulaEditavel() const;
    /// Of the current one, wherever it is listed: its row's `recno`, or the place of a row that has none, and column.
    std::pair<qint64, int> ChaveDaCelula() const;
    QRect AreaDaCelula() const;
    void ConfirmaCelula();
    void DeixaCelula();
    void FechaCelula();
    void DevolveALinha();

    TDataset* dados_ = nullptr;
    std::vector<TColunaGrade> escolhidas_;
    std::vector<TCampo*> colunas_;
    std::vector<int> naturais_;
    std::vector<int> proporcoes_;
    /// By field name in lower case.
    QHash<QString, QStringList> listas_;
    QHash<QString, int> largurasDoUsuario_;
    QString destaque_;
    QColor corTitulos_;
    int coluna_ = -1;
    /// By the last press.
    std::optional<std::pair<qint64, int>> apertada_;
    TLinhasNaTela naTela_;
    /// No key came since `DeixaEscolhida`.
    bool deixouEscolhida_ = false;
    bool ajustando_ = false;
    /// The two editors are ordinary bound controls; `editor_` is the one that lies over the open cell, if any.
    TEdit* edit_ = nullptr;
    TCombo* combo_ = nullptr;
    QWidget* editor_ = nullptr;
    /// The row's changes before the open cell.
    std::vector<std::pair<TCampo*, TValor>> aoAbrir_;
};

}  // namespace torvic
