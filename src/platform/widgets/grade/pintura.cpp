// How the grid looks. Cells are read from the dataset as they are painted; nothing is kept per cell.

#include <QAbstractItemDelegate>
#include <QHeaderView>
#include <QPainter>

#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

// An alignment chosen for the cell wins over the one that follows from the field, by which numbers
// go to the right.
Qt::Alignment AlinhamentoDe(const TCampo& campo, const TCelula& celula) {
    if (celula.Alinhamento) return Qt::AlignVCenter | celula.Alinhamento;
    return Qt::AlignVCenter | (campo.EhNumero() ? Qt::AlignRight : Qt::AlignLeft);
}

}  // namespace

// Holds just the two counts that the view has been told of, and asks the grid for each text. The
// counts change in `Redimensiona` alone, so they may lag behind the dataset for a while. `Celula`
// answers a row that is already gone with an empty cell.
class TGrade::TModelo : public QAbstractTableModel {
public:
    explicit TModelo(TGrade* grade) : QAbstractTableModel(grade), grade_(*grade) {}

    int rowCount(const QModelIndex& = {}) const override { return linhas_; }
    int columnCount(const QModelIndex& = {}) const override { return colunas_; }

    QVariant data(const QModelIndex& indice, int papel) const override {
        if (papel != Qt::DisplayRole && papel != Qt::AccessibleTextRole) return {};
        return grade_.Celula(indice.row(), indice.column()).Texto;
    }

    QVariant headerData(int coluna, Qt::Orientation orientacao, int papel) const override {
        if (papel != Qt::DisplayRole || orientacao != Qt::Horizontal || coluna >= std::ssize(grade_.colunas_))
            return {};
        return grade_.TituloDe(*grade_.colunas_[coluna]);
    }

    /// Grows or shrinks at the end rather than being reset, so that the view stays where it was scrolled to.
    void Redimensiona(int linhas, int colunas) {
        // From 10 rows to 13 it inserts 10 to 12, and back again it removes 10 to 12. Qt requires
        // the begin call before the count changes and the end call after it. Other columns change
        // what each cell shows, so there a reset is due, which takes the new number of rows along.
        if (colunas != colunas_) {
            beginResetModel();
            linhas_ = linhas;
            colunas_ = colunas;
            endResetModel();
        } else if (linhas > linhas_) {
            beginInsertRows({}, linhas_, linhas - 1);
            linhas_ = linhas;
            endInsertRows();
        } else if (linhas < linhas_) {
            beginRemoveRows({}, linhas, linhas_ - 1);
            linhas_ = linhas;
            endRemoveRows();
        }
    }

private:
    TGrade& grade_;
    int linhas_ = 0;
    int colunas_ = 0;
};

class TGrade::TPintor : public QAbstractItemDelegate {
public:
    explicit TPintor(TGrade* grade) : QAbstractItemDelegate(grade), grade_(*grade) {}

    // The margin covers the 5 pixels that `paint` leaves free on either side of the text. A
    // picture in the cell is not counted.
    QSize sizeHint(const QStyleOptionViewItem& opcao, const QModelIndex& indice) const override {
        return {opcao.fontMetrics.horizontalAdvance(indice.data().toString()) + 14, opcao.fontMetrics.height()};
    }

    void paint(QPainter* pintor, const QStyleOptionViewItem& opcao, const QModelIndex& indice) const override {
        if (indice.column() >= std::ssize(grade_.colunas_)) return;
        const TCelula celula = grade_.Celula(indice.row(), indice.column());
        const bool naLinha = indice.row() == grade_.dados_->Posicao() && !grade_.SemLinhaMarcada;
        const QColor base = naLinha ? Cores::Realce : indice.row() % 2 ? Cores::LinhaPar : Cores::Branco;
        pintor->fillRect(opcao.rect, celula.Fundo.isValid() ? celula.Fundo : base);
        // `drawRect` with a thin pen reaches one pixel beyond the rectangle it is given, hence the
        // smaller one, which keeps the frame inside the cell.
        if (naLinha && indice.column() == grade_.coluna_ && !grade_.LinhaInteira && grade_.ComTeclado()) {
            pintor->setPen(Cores::Solida);
            pintor->drawRect(opcao.rect.adjusted(0, 0, -1, -1));
        }

        QRect area = opcao.rect.adjusted(5, 0, -5, 0);
        // The text ends where the arrow begins, so the two never overlap.
        if (naLinha && indice.column() == grade_.coluna_ && TemLista()) area.setRight(PintaSeta(pintor, opcao.rect));
        if (!celula.Figura.isNull()) {
            // A row 24 high gets a picture of 20 by 20, two pixels from the top, and the text
            // starts to the right of it.
            const QRect quadro(area.left(), area.top() + 2, area.height() - 4, area.height() - 4);
            // Beside white text the cell is dark, and the picture turns white too.
            const bool escura = celula.Cor == Cores::Branco;
            celula.Figura.paint(pintor, quadro, Qt::AlignCenter, escura ? QIcon::Selected : QIcon::Normal);
            area.setLeft(quadro.right() + 5);
        }
        QFont fonte = opcao.font;
        if (celula.Negrito) fonte.setBold(true);
        pintor->setFont(fonte);
        pintor->setPen(celula.Cor.isValid() ? celula.Cor : grade_.isEnabled() ? Cores::Texto : Cores::TextoSuave);
        // Just the first 400 characters are measured and drawn, so that a very long text does not
        // slow down each repaint.
        const QString texto = pintor->fontMetrics().elidedText(celula.Texto.left(400), Qt::ElideRight, area.width());
        // The text was cut, so the column is asked to grow to what the text needs plus all that
        // lies beside it. With a column of 100, a cell of 99 and so an area of 89, a text 150 wide
        // asks for 11 + 150 = 161.
        if (texto != celula.Texto)
            // The column also holds the line beside the cell.
            grade_.Alarga(indice.column(), grade_.columnWidth(indice.column()) - area.width() +
                                               pintor->fontMetrics().horizontalAdvance(celula.Texto.left(400)));
        pintor->drawText(area, AlinhamentoDe(*grade_.colunas_[indice.column()], celula) | Qt::TextSingleLine, texto);
    }

private:
    // The order matters: `CelulaEditavel` is false without a current field, and so guards the use
    // of `CampoAtual` after it.
    bool TemLista() const { return grade_.CelulaEditavel() && !grade_.Lista(grade_.CampoAtual()->Nome()).isEmpty(); }

    /// Returns where it begins.
    int PintaSeta(QPainter* pintor, const QRect& celula) const {
        QStyleOption seta;
        seta.initFrom(&grade_);
        // `mousePressEvent` takes a press in a strip of this same width for one on the arrow, so
        // both must keep to `LarguraDaSeta`.
        seta.rect = QRect(celula.right() - LarguraDaSeta, celula.top(), LarguraDaSeta, celula.height());
        grade_.style()->drawPrimitive(QStyle::PE_IndicatorArrowDown, &seta, pintor);
        return celula.right() - LarguraDaSeta;
    }

    TGrade& grade_;
};

// Draws the titles in colours that tell whether the grid has the keyboard, and highlights the
// column named in `destaque_`.
class TGrade::TTitulos : public QHeaderView {
public:
    explicit TTitulos(TGrade* grade) : QHeaderView(Qt::Horizontal, grade), grade_(*grade) {
        setSectionsClickable(true);
        setMinimumSectionSize(16);
        DefineFonte(this, true, 9);
        // The colours depend on the focus, and a change of focus alone would not repaint the
        // titles.
        connect(qApp, &QApplication::focusChanged, viewport(), qOverload<>(&QWidget::update));
    }

    QSize sizeHint() const override { return {0, fontMetrics().height() + 12}; }

protected:
    void paintEvent(QPaintEvent* evento) override {
        QHeaderView::paintEvent(evento);
        // Until its first search a grid has no titles, and then no strip for them.
        const QColor fundo = count() > 0 ? Fundo() : Cores::Branco;
        // Fills what is left to the right of the last title. Titles 300 wide in all, scrolled by
        // 50, leave the strip from 250 on.
        QPainter(viewport()).fillRect(QRect(length() - offset(), 0, width(), height()), fundo);
    }

    void paintSection(QPainter* pintor, const QRect& area, int coluna) const override {
        if (coluna >= std::ssize(grade_.colunas_)) return;
        const TCampo& campo = *grade_.colunas_[coluna];
        // An only column needs no telling from others.
        const bool destacado = Iguais(campo.Nome(), grade_.destaque_) && count() - hiddenSectionCount() > 1;
        const QColor fundo = !destacado ? Fundo() : grade_.ComTeclado() ? Cores::Verde : Cores::VerdeClaro;
        pintor->fillRect(area, fundo);
        pintor->fillRect(area.right(), area.top() + 4, 1, area.height() - 8, Cores::Contorno);
        pintor->setFont(font());
        pintor->setPen(Cores::LetraSobre(fundo));
        pintor->drawText(area, Qt::AlignCenter,
                         fontMetrics().elidedText(grade_.TituloDe(campo), Qt::ElideRight, area.width() - 4));
    }

private:
    QColor Fundo() const { return grade_.ComTeclado() ? grade_.corTitulos_ : Cores::Cabecalho; }

    TGrade& grade_;
};

// Asks the window for its focus widget, not the application, so the answer stays the same while
// another window is active. An editor open in a cell is inside the grid and counts too.
bool TGrade::ComTeclado() const {
    const QWidget* focado = window()->focusWidget();
    return focado && (focado == this || isAncestorOf(focado));
}

void TGrade::InstalaPintura() {
    AplicaEstilo();
    setHorizontalHeader(new TTitulos(this));
    setModel(new TModelo(this));
    setItemDelegate(new TPintor(this));
    verticalHeader()->hide();
    // Rows of one height let `CelulaClicada` use the default size as the height of whichever row
    // was pressed.
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    verticalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 8);
}

// Brings the model in step with the dataset and the columns; without a dataset there are no rows.
// `ajustando_` gets its earlier value back on the way out, even after an exception. The geometry
// is updated at once, not at the next layout of the view.
void TGrade::RecontaLinhas() {
    const QScopedValueRollback ajustando(ajustando_, true);
    static_cast<TModelo*>(model())->Redimensiona(dados_ ? dados_->Total() : 0, static_cast<int>(colunas_.size()));
    updateGeometries();
}

// Puts a cell together in order of precedence: the text of the field, then what `AoPintar` makes
// of it, then the read-only background if none was set, and last the colours of the current row,
// which replace the others. A position out of range gives an empty cell.
TCelula TGrade::Celula(int linha, int coluna) const {
    if (coluna < 0 || coluna >= std::ssize(colunas_) || linha < 0 || linha >= dados_->Total()) return {};
    const TCampo& campo = *colunas_[coluna];
    TCelula celula;
    try {
        const TRegistro registro = dados_->Registro(linha);
        // A blob without a display handler shows just whether it holds something.
        const bool blob = campo.Tipo() == TTipoValor::Blob && !campo.AoExibir;
        celula.Texto = !blob ? campo.TextoExibido(linha) : registro[campo].Vazio() ? "" : "(...)";
        if (AoPintar) AoPintar(registro, campo, celula);
    } catch (const std::exception& erro) {
        // No window may open while another is being painted.
        celula = {.Texto = QString::fromUtf8(erro.what()), .Cor = Cores::Vermelho};
    } catch (const TAborto&) {
    }
    if (campo.SomenteLeitura && Editavel() && !celula.Fundo.isValid()) celula.Fundo = Cores::SomenteLeitura;
    if (linha != dados_->Posicao() || SemLinhaMarcada) return celula;
    if (LinhaInteira) {
        celula.Fundo = Cores::Escolha;
        // This white is also what makes `TPintor` choose the picture for dark cells.
        celula.Cor = Cores::Branco;
    } else if (coluna == coluna_ && window()->focusWidget() == this) {
        celula.Fundo = Cores::Foco;
        celula.Cor = Cores::Preto;
    }
    return celula;
}

// Gives 0 where there is no such row or the dataset has no "recno" field, so 0 identifies no
// record.
qint64 TGrade::RecnoDa(int linha) const {
    const TCampo* recno = dados_ && linha >= 0 && linha < dados_->Total() ? dados_->AchaCampo("recno") : nullptr;
    return recno ? dados_->Registro(linha)[*recno].Inteiro() : 0;
}

// Keeps the keys of the rows as they stand on the screen, for `CelulaClicada` to compare with when
// the list has changed since. With rows of 24 in a viewport 100 high, not scrolled, it takes rows
// 0 to 4, the last of them partly visible. In an empty grid `rowAt` gives -1 and nothing is
// remembered.
void TGrade::LembraLinhas() {
    std::vector<qint64> linhas;
    for (int linha = rowAt(0); linha >= 0 && linha < model()->rowCount(); ++linha) {
        if (rowViewportPosition(linha) >= viewport()->height()) break;
        linhas.push_back(RecnoDa(linha));
    }
    naTela_.Lembra(verticalHeader()->offset(), std::move(linhas));
}

void TGrade::paintEvent(QPaintEvent* evento) {
    LembraLinhas();
    QTableView::paintEvent(evento);
    QPainter pintor(viewport());
    if (!dados_ || !dados_->Aberto()) return;
    if (dados_->Vazio()) {
        pintor.setPen(palette().color(QPalette::PlaceholderText));
        pintor.drawText(viewport()->rect(), Qt::AlignCenter, "Nenhum registro");
    } else if (!LinhaInteira) {
        // An outline, since the row may have a colour of its own.
        const int topo = rowViewportPosition(dados_->Posicao());
        const int largura = horizontalHeader()->length() - horizontalHeader()->offset();
        // One line goes just above the row and one on its last pixel: a row 24 high at 48 gets
        // them at 47 and 71. The first row, at 0, has no room above and gets 0 and 23. A row at
        // -10, cut off by the top edge, gets -1, which is out of sight, and 13.
        for (const int y : {std::max(topo - 1, topo < 0 ? -1 : 0), topo + rowHeight(dados_->Posicao()) - 1}) {
            pintor.fillRect(0, y, largura, 1, Cores::Solida);
        }
    }
}

}  // namespace torvic
