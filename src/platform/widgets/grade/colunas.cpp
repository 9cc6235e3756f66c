// The grid's tie to its dataset, and its columns.

#include <QHeaderView>

#include <numeric>

#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

// Keeps a table view in step with the dataset it observes. A change of structure or rows rebuilds
// the column list from the chosen or visible fields, measures a natural width for each column and
// then fits those widths to the viewport; a change of value just repaints. The natural widths run
// parallel to the column list, so both are rebuilt or cleared together. The fitting step also runs
// on its own when the viewport resizes or when proportions, pick lists or a too narrow column
// change, and a flag tells its own resizing from the user's.
constexpr int Folga = 14;

bool EhTexto(const TCampo& campo) {
    return campo.Tipo() == TTipoValor::Texto || campo.Tipo() == TTipoValor::Memo;
}

/// In characters; 0 fits the texts.
int LarguraPedida(const TCampo& campo, const TColunaGrade* escolhida) {
    return escolhida && escolhida->Largura > 0 ? escolhida->Largura : campo.Largura;
}

}  // namespace

TGrade::TGrade() : corTitulos_(Cores::Solida) {
    InstalaPintura();
    // Qt's own selection and editors stay off: the current cell is the dataset's position plus
    // `coluna_`, and an open cell is the control in `editor_`.
    setSelectionMode(NoSelection);
    setEditTriggers(NoEditTriggers);
    setHorizontalScrollMode(ScrollPerPixel);
    setAutoScroll(false);
    setAttribute(Qt::WA_InputMethodEnabled);  // accented letters are composed
    AoSair(this, [this] { ConfirmaCelula(); });
    // Ctrl+Z is consumed if a cell is open and `Desfaz` returns true; otherwise the key goes on.
    AoTeclar(this, [this](const TTecla& tecla) { return tecla == (Qt::CTRL | Qt::Key_Z) && editor_ && Desfaz(); });

    Conecta(horizontalHeader(), &QHeaderView::sectionClicked, [this](int coluna) {
        if (!AoClicarTitulo || coluna >= std::ssize(colunas_)) return;
        // What is typed in the open cell is confirmed first, since the handler may reorder the
        // rows.
        ConfirmaCelula();
        AoClicarTitulo(*colunas_[coluna]);
    });
    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this](int coluna, int, int largura) {
        // Outside `AjustaLarguras` a new width counts as the user's, and is kept by field name so
        // that it survives a rebuild of the columns.
        if (!ajustando_ && coluna < std::ssize(colunas_)) largurasDoUsuario_[colunas_[coluna]->Nome()] = largura;
        if (editor_) editor_->setGeometry(AreaDaCelula());
    });
}

TGrade::TGrade(TDataset& dados, std::vector<TColunaGrade> colunas) : TGrade() {
    Liga(dados, std::move(colunas));
}

// `dados_` is already null if the dataset died first; otherwise it must stop notifying a grid that
// is going away.
TGrade::~TGrade() {
    if (dados_) dados_->Esquece(this);
}

void TGrade::Liga(TDataset& dados, std::vector<TColunaGrade> colunas) {
    Desliga();
    dados_ = &dados;
    escolhidas_ = std::move(colunas);
    dados.Observa(this);
    // Called by hand, because a dataset that is already open need not announce itself again.
    DadosMudaram(TMudanca::Estrutura, nullptr);
}

// Closes the cell while the dataset is still bound, then drops what is kept by field name.
// Proportions go by position and stay for the next dataset.
void TGrade::Desliga() {
    if (!dados_) return;
    FechaCelula();
    dados_->Esquece(this);
    listas_.clear();
    largurasDoUsuario_.clear();
    destaque_.clear();
    DadosDestruidos();
}

// Serves both the dataset's death and `Desliga`, so it must not call the dataset. The field
// pointers, their widths and the selected index go together, or `CampoAtual` would index an empty
// list.
void TGrade::DadosDestruidos() {
    // Hiding an open cell moves the focus, which must wait: the window itself may be half destroyed.
    if (QWidget* editor = std::exchange(editor_, nullptr)) Depois(editor, [editor] { editor->hide(); });
    dados_ = nullptr;
    colunas_.clear();
    naturais_.clear();
    coluna_ = -1;
    RecontaLinhas();
}

void TGrade::DadosMudaram(TMudanca mudanca, TCampo*) {
    if (!dados_->EmEdicao()) FechaCelula();
    if (mudanca == TMudanca::Estrutura || mudanca == TMudanca::Linhas) {
        Protege([this] { AtualizaColunas(); });
        // Whoever opens a dataset often sets up its fields right afterwards.
        if (mudanca == TMudanca::Estrutura) Depois(this, [this] { AtualizaColunas(); });
    }
    // A mere change of value does not scroll the view.
    if (mudanca != TMudanca::Valor) MostraAtual();
    viewport()->update();
}

void TGrade::AtualizaColunas() {
    // The selection follows the field, not the index: if column 0 gets hidden while column 2 is
    // selected, the same field is then selected as column 1.
    const TCampo* atual = CampoAtual();
    colunas_.clear();
    if (dados_ && dados_->Aberto()) {
        if (escolhidas_.empty()) colunas_ = dados_->Campos();
        for (const TColunaGrade& escolhida : escolhidas_) {
            colunas_.push_back(dados_->AchaCampo(escolhida.Campo));
            if (colunas_.back() && !escolhida.Formato.isEmpty()) colunas_.back()->Formato = escolhida.Formato;
        }
        // Drops the hidden fields, and the nulls left by chosen names that the dataset lacks.
        std::erase_if(colunas_, [](const TCampo* campo) { return !campo || !campo->Visivel; });
    }
    coluna_ = atual ? IndiceColuna(atual->Nome()) : -1;
    // The selected field is gone, so an editor over it must close; the selection falls back to the
    // first column, or to -1 with none.
    if (coluna_ < 0) {
        FechaCelula();
        coluna_ = colunas_.empty() ? -1 : 0;
    }
    naturais_.clear();
    for (const TCampo* campo : colunas_) naturais_.push_back(LarguraNaturalDe(*campo));
    RecontaLinhas();
    AjustaLarguras();
    horizontalHeader()->viewport()->update();
}

const TColunaGrade* TGrade::Escolhida(const TCampo& campo) const {
    const auto achada = std::ranges::find_if(escolhidas_, [&](auto& c) { return Iguais(c.Campo, campo.Nome()); });
    return achada == escolhidas_.end() ? nullptr : &*achada;
}

QString TGrade::TituloDe(const TCampo& campo) const {
    const TColunaGrade* escolhida = Escolhida(campo);
    return escolhida && !escolhida->Titulo.isEmpty() ? escolhida->Titulo : campo.Titulo();
}

// Measures in pixels. A requested width is final for a text, but just a lower bound for other
// types, whose sampled values may widen it. The title always fits, and `Folga` is added last.
int TGrade::LarguraNaturalDe(const TCampo& campo) const {
    const int pedida = LarguraPedida(campo, Escolhida(campo));
    const QFontMetrics letras = fontMetrics();
    const int digito = letras.horizontalAdvance('0');
    int largura = pedida * digito;
    if (pedida == 0 || !EhTexto(campo)) {
        // Reads at most the first 60 rows and 60 characters of each, so that a long dataset stays
        // quick to open; `Alarga` makes up for wider values further down.
        constexpr int Amostra = 60;
        for (int i = 0; i < std::min(dados_->Total(), Amostra) && campo.Tipo() != TTipoValor::Blob; ++i) {
            largura = std::max(largura, letras.horizontalAdvance(campo.TextoExibido(i).left(60)));
        }
        // The least width in digits. A text of size 5 gets 5, one of size 40 or of no stated size
        // gets 12, an integer 4 and other types 10.
        const qint64 minimo = EhTexto(campo) ? std::min<qint64>(campo.Tamanho() > 0 ? campo.Tamanho() : 12, 12)
                              : campo.Tipo() == TTipoValor::Inteiro ? 4
                                                                    : 10;
        if (pedida == 0) largura = std::clamp(largura, static_cast<int>(minimo) * digito, 45 * digito);
    }
    if (!Lista(campo.Nome()).isEmpty()) largura += LarguraDaSeta;
    return std::max(largura, horizontalHeader()->fontMetrics().horizontalAdvance(TituloDe(campo))) + Folga;
}

int TGrade::LarguraNatural() const {
    return std::reduce(naturais_.begin(), naturais_.end()) + style()->pixelMetric(QStyle::PM_ScrollBarExtent) + 4;
}

void TGrade::DefineProporcoes(std::vector<int> porCento) {
    proporcoes_ = std::move(porCento);
    AjustaLarguras();
}

// With digits 8 pixels wide, a text with no requested width counts as whole up to 21 * 8 + 14 =
// 182 pixels.
bool TGrade::Inteira(const TCampo& campo, int largura) const {
    constexpr int Codigo = 21;
    return !EhTexto(campo) || (LarguraPedida(campo, Escolhida(campo)) == 0 &&
                               largura <= Codigo * fontMetrics().horizontalAdvance('0') + Folga);
}

void TGrade::AjustaLarguras() {
    // Setting widths can resize the viewport, which calls back here through `viewportEvent`.
    if (ajustando_) return;
    const QScopedValueRollback ajustando(ajustando_, true);
    const int disponivel = viewport()->width();
    std::vector<int> larguras = naturais_, pesos(larguras.size());
    const auto elastica = [](const TCampo* c) { return EhTexto(*c) && (c->Tamanho() == 0 || c->Tamanho() > 5); };
    const bool temElastica = std::ranges::any_of(colunas_, elastica);
    for (std::size_t i = 0; i < larguras.size(); ++i) {
        const TCampo& campo = *colunas_[i];
        if (i < proporcoes_.size()) {
            // A text may be cut short, but never a date or an amount.
            larguras[i] = std::max(disponivel * proporcoes_[i] / 100, EhTexto(campo) ? 24 : larguras[i]);
        }
        // Weights say who shares the spare room: texts longer than 5 or of no stated size, or all
        // columns if there is no such text.
        pesos[i] = elastica(&campo) || !temElastica ? larguras[i] : 0;
        // The user's width wins over the natural one and the proportion, and takes no part in the
        // sharing.
        if (largurasDoUsuario_.contains(campo.Nome())) {
            larguras[i] = largurasDoUsuario_[campo.Nome()];
            pesos[i] = 0;
        }
    }
    // Texts share the spare room, and give up a little of theirs when that saves the scroll bar.
    int sobra = disponivel - std::reduce(larguras.begin(), larguras.end());
    // The most that may be given up, taken before whole columns lose their weight: an eighth of
    // the weights, or a quarter with proportions.
    const int cedem = std::reduce(pesos.begin(), pesos.end()) / (proporcoes_.empty() ? 8 : 4);
    if (sobra < 0 && proporcoes_.empty()) {
        for (std::size_t i = 0; i < pesos.size(); ++i)
            if (Inteira(*colunas_[i], larguras[i])) pesos[i] = 0;
    }
    int pesoTotal = std::reduce(pesos.begin(), pesos.end());
    // Too much is missing, so the columns keep their widths and the grid scrolls. With widths 100,
    // 300 and 200, the last two being long texts, `cedem` is 62: a viewport of 550 lacks 50 and is
    // fitted, one of 500 lacks 100 and is not.
    if (sobra < -std::min(cedem, pesoTotal / 4)) sobra = 0;
    for (std::size_t i = 0; i < larguras.size(); ++i) {
        // Dividing what is left by the weight that is left gives the rounding remainder to the
        // last weighted column. Lacking 50 with weights 0, 300 and 200, the parts are 0, -30 and
        // -20.
        const int parte = pesos[i] > 0 ? sobra * pesos[i] / pesoTotal : 0;
        sobra -= parte;
        pesoTotal -= pesos[i];
        setColumnWidth(static_cast<int>(i), larguras[i] + parte);
    }
}

// Grows a column, never shrinks it, until the next rebuild measures it afresh. The fitting is put
// off, as the need shows up during painting.
void TGrade::Alarga(int coluna, int largura) {
    if (largura <= naturais_[coluna] || !Inteira(*colunas_[coluna], largura)) return;
    naturais_[coluna] = largura;
    Depois(this, [this] { AjustaLarguras(); });
}

int TGrade::IndiceColuna(const QString& campo) const {
    const auto achada = std::ranges::find_if(colunas_, [&](const TCampo* c) { return Iguais(c->Nome(), campo); });
    return achada == colunas_.end() ? -1 : static_cast<int>(achada - colunas_.begin());
}

QModelIndex TGrade::CelulaAtual() const {
    return dados_ ? model()->index(dados_->Posicao(), coluna_) : QModelIndex();
}

// A row with `recno` 17 in column 2 gives {17, 2}; one without a `recno` at position 4 gives {4,
// 2}.
std::pair<qint64, int> TGrade::ChaveDaCelula() const {
    const qint64 recno = dados_ ? dados_->Recno() : 0;
    return {recno != 0 || !dados_ ? recno : dados_->Posicao(), coluna_};
}

TCampo* TGrade::CampoAtual() const {
    return coluna_ >= 0 ? colunas_[coluna_] : nullptr;
}

void TGrade::DefineLista(const QString& campo, const QStringList& itens) {
    listas_[campo.toLower()] = itens;
    // The list's arrow takes room, so the column is measured again. For a field not on show the
    // list just waits for the next rebuild.
    if (const int coluna = IndiceColuna(campo); coluna >= 0) naturais_[coluna] = LarguraNaturalDe(*colunas_[coluna]);
    AjustaLarguras();
}

void TGrade::DestacaColuna(const QString& campo) {
    destaque_ = campo;
    horizontalHeader()->viewport()->update();
}

void TGrade::DefineCorTitulos(const QColor& fundo) {
    corTitulos_ = fundo;
    horizontalHeader()->viewport()->update();
}

void TGrade::OrdenaPeloTitulo() {
    AoClicarTitulo = [this, decrescente = false](TCampo& campo) mutable {
        // Must read `destaque_` before it is updated below. Clicks on A, A, A, B sort ascending,
        // descending, ascending, then B ascending. A title highlighted beforehand counts as
        // already ascending, so its first click reverses it.
        decrescente = Iguais(destaque_, campo.Nome()) && !decrescente;
        dados_->Ordena(campo.Nome(), decrescente);
        DestacaColuna(campo.Nome());
    };
}

void TGrade::showEvent(QShowEvent* evento) {
    QTableView::showEvent(evento);
    Protege([this] { AtualizaColunas(); });
    MostraAtual();
}

bool TGrade::viewportEvent(QEvent* evento) {
    const bool tratado = QTableView::viewportEvent(evento);
    // Runs after the base class has handled the resize, so the fitting sees the new width.
    if (evento->type() == QEvent::Resize) AjustaLarguras();
    return tratado;
}

}  // namespace torvic
