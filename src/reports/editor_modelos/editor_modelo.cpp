/*
 * Runs the designer's window, where a template is changed as a tree of nodes and shown in the
 * canvas, the structure tree and the property panel. Tools, keys and panel edits go through Muda,
 * which works on a copy and puts the result on the undo history; Exibe then brings the views in
 * line with `estado_`. Selecting changes only the selection and leaves no step. To find errors,
 * preview or save, the tree is written out as text, and the first two read that text back through
 * the same reader that reports use.
 */
#include "reports/editor_modelos/editor_modelo.h"

#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "platform/imagem.h"
#include "platform/report/leiaute/conferencia.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/controles/escolha_imagem.h"
#include "platform/widgets/setas.h"
#include "reports/editor_modelos/edicao.h"
#include "reports/editor_modelos/prancheta.h"
#include "reports/editor_modelos/propriedades.h"
#include "reports/relatorio.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

/// A logo of this many pixels a side prints sharp and keeps the template small.
constexpr int MaiorLadoDaFigura = 1200;

QTreeWidget* Arvore() {
    auto* arvore = new QTreeWidget;
    arvore->setHeaderHidden(true);
    arvore->setIndentation(12);
    arvore->setMinimumSize(210, 60);
    return arvore;
}

/// The lines that are edited as properties of the page.
bool EhAjusteDaPagina(const TNoModelo& no) {
    return no.Tipo == "papel" || no.Tipo == "margens" || no.Tipo == "fonte";
}

void Povoa(QTreeWidgetItem* item, const TNoModelo& no, const TCaminhoNo& caminho) {
    item->setText(0, NomeDoNo(no));
    item->setData(0, Qt::UserRole, QVariant::fromValue(caminho));
    // The page's own settings are left out, but `i` still counts them, so that paths fit the real
    // tree. With paper, margins and font in front, the first band shown has the path [3].
    for (int i = 0; i < std::ssize(no.Filhos); ++i)
        if (!caminho.isEmpty() || !EhAjusteDaPagina(no.Filhos[i]))
            Povoa(new QTreeWidgetItem(item), no.Filhos[i], caminho + TCaminhoNo{i});
}

TCaminhoNo CaminhoDe(const QTreeWidgetItem* item) {
    return item->data(0, Qt::UserRole).value<TCaminhoNo>();
}

}  // namespace

// One step of the history, holding the whole state before and after, selection included. Undoing
// therefore also brings back what was selected.
class TEditorModelo::TPasso : public QUndoCommand {
public:
    // Must be built while `estado` still holds the old state, which is copied here as `antes_`.
    TPasso(TEstado& estado, TEstado depois, QString serie)
        : estado_(estado), antes_(estado), depois_(std::move(depois)), serie_(std::move(serie)) {}

    void undo() override { estado_ = antes_; }
    // QUndoStack calls this on push as well, and that is how a new change gets into the window's
    // state.
    void redo() override { estado_ = depois_; }
    // With -1 the stack does not try to merge, so changes without a series stay steps of their
    // own.
    int id() const override { return serie_.isEmpty() ? -1 : 0; }

    // Joins repeated changes of one series to one node into one step. `antes_` stays as it was:
    // three presses that move an element from 10 to 13 are undone together, back to 10. The
    // selection must match as well, or edits of the same field in two nodes would become one.
    bool mergeWith(const QUndoCommand* comando) override {
        const auto& outro = static_cast<const TPasso&>(*comando);
        if (outro.serie_ != serie_ || !std::ranges::equal(outro.depois_.Selecao, depois_.Selecao)) return false;
        depois_ = outro.depois_;
        return true;
    }

private:
    TEstado& estado_;
    TEstado antes_;
    TEstado depois_;
    QString serie_;
};

TEditorModelo::TEditorModelo(TPedidoFast pedido)
    : TForm("Desenho do modelo " + pedido.Modelo.toLower() + "[*]", "EditorModelo"),
      Prancheta(new TPrancheta),
      pedido_(std::move(pedido)),
      estrutura_(Arvore()),
      campos_(Arvore()),
      propriedades_(new TPainelPropriedades) {
    // Placed first, so that the form owns its controls should the template be refused.
    Monta({Divisao(Qt::Horizontal, {{Coluna({{"Estrutura", estrutura_}, {"Campos (duplo clique inclui)", campos_}}), 0},
                                    {Prancheta, 1},
                                    {propriedades_, 0}})});
    pedido_.Modelo = pedido_.Modelo.toLower();
    // Replaced for the previews, since the title that came with the request may be only the word
    // that opens the designer.
    pedido_.TituloPrincipal = "Título do relatório";
    // Needed before DadosEscolhidos, which reads the first entry of this tree, and so also before
    // MontaBarra.
    MontaCampos();
    const QString arquivo = ProcuraModelo(pedido_.Modelo);
    estado_.Raiz = arquivo.isEmpty() ? ModeloNovo(DadosEscolhidos()) : LeRascunho(LeArquivo(arquivo), pedido_.Modelo);
    // A template whose names already fail on opening, for instance because data are lacking, turns
    // the check of names off in Defeito. Otherwise it could not be saved after any change.
    try {
        ConfereNomes(MontaModelo(EscreveRascunho(estado_.Raiz), pedido_));
    } catch (const TErro&) {
        confereNomes_ = false;
    }

    MontaBarra();
    DefineTamanho(1280, 720);

    // Only selects. Rebuilding the structure from its own signal would delete the item that was
    // just chosen.
    Conecta(estrutura_, &QTreeWidget::itemSelectionChanged, [this] {
        if (estrutura_->currentItem()) Seleciona(CaminhoDe(estrutura_->currentItem()));
    });
    Conecta(campos_, &QTreeWidget::itemDoubleClicked, [this] { IncluiCampo(); });
    AoTeclar(campos_, Qt::Key_Return, [this] { IncluiCampo(); });
    AoTeclar(Prancheta, [this](const TTecla& tecla) { return Seta(tecla); });
    // Else Ctrl would be taken for one left down from the command before.
    for (const Qt::Key seta : {Qt::Key_Up, Qt::Key_Down}) Atalho(Qt::CTRL | seta, [] {});
    AoTeclar(Prancheta, Qt::Key_Return, [this] { propriedades_->FocaPrincipal(); });
    AoTeclar(Prancheta, Qt::Key_Delete, [this] { ExcluiSelecao(); });
    AoTeclar(estrutura_, Qt::Key_Delete, [this] { ExcluiSelecao(); });
    // Here the tree did not cause the change, so it is rebuilt to mark the new selection.
    Prancheta->AoEscolher += [this](const TCaminhoNo& caminho) {
        Seleciona(caminho);
        ExibeEstrutura();
    };
    Prancheta->AoColocar += [this](const TCaminhoNo& faixa, const QRectF& caixa) {
        Muda([&](TNoModelo& raiz) { return ColocaElemento(raiz, Selecao(), faixa, caixa); });
    };
    Prancheta->AoEsticar +=
        [this](double altura) { Muda([&](TNoModelo& raiz) { return DefineAltura(raiz, Selecao(), altura); }); };
    propriedades_->AoAlterar += [this](const QString& campo, const TNoModelo& no) {
        // While this is set, Seleciona leaves the panel alone; refilling it would disturb the
        // field being typed in. It returns to its former value even if the change throws.
        const QScopedValueRollback digitando(digitando_, true);
        const auto troca = [&](TNoModelo& raiz) {
            raiz.Em(Selecao()) = no;
            return Selecao();
        };
        // The field's name is the series, so typing on in one field becomes a single undo step.
        Muda(troca, campo);
    };
    // Needs the undo and redo buttons that MontaBarra has created.
    Exibe();
}

TEditorModelo::~TEditorModelo() {
    // The tree outlives the members that its signals read.
    estrutura_->blockSignals(true);
}

void TEditorModelo::MontaBarra() {
    const auto comMenu = [this](const QString& rotulo, const QString& icone) {
        auto* menu = new QMenu(this);
        QToolButton* botao = Barra()->Adiciona(rotulo, icone, {});
        botao->setMenu(menu);
        botao->setPopupMode(QToolButton::InstantPopup);
        // Holds `menu` by value, because the function is used after `comMenu` has returned.
        return [menu](const QString& item, const TAcao& acao) {
            Conecta(menu->addAction(item), &QAction::triggered, acao);
        };
    };
    Atalho(Qt::CTRL | Qt::Key_S, Barra()->Adiciona(
                                     "&Salvar", "gravar", [this] { Grava(); }, "Salvar (Ctrl+S)"));
    const auto anda = [this](int passos) {
        return [this, passos] {
            // Moving the index runs undo or redo of the steps between, which only exchanges
            // `estado_`; Exibe then shows it. The stack limits the index to its ends.
            historico_.setIndex(historico_.index() + passos);
            Exibe();
        };
    };
    desfazer_ = Barra()->Adiciona("Desfazer", "cancelar", anda(-1), "Desfazer (Ctrl+Z)");
    refazer_ = Barra()->Adiciona("Refazer", "edit-redo", anda(+1), "Refazer (Ctrl+Y)");
    AceitaCliquesSeguidos(desfazer_);
    AceitaCliquesSeguidos(refazer_);
    Atalho(Qt::CTRL | Qt::Key_Z, desfazer_);
    Atalho(Qt::CTRL | Qt::Key_Y, refazer_);
    Barra()->Separa();

    const auto faixa = comMenu("&Faixa", "tabela");
    for (const QString tipo :
         {"cabecalho", "titulo", "detalhe", "grupo", "abertura", "linha", "fecho", "sumario", "rodape"}) {
        faixa(NomeDoNo({tipo}), [this, tipo] {
            // Asked at the click, so the choice in the field tree at that moment counts. Only a
            // new detail uses it, and Frx01 stands in when the request brought no data.
            const QString dados = DadosEscolhidos().isEmpty() ? "Frx01" : DadosEscolhidos();
            Muda([&](TNoModelo& raiz) { return IncluiFaixa(raiz, Selecao(), tipo, dados); });
        });
    }
    const auto elemento = comMenu("&Elemento", "incluir");
    const std::pair<QString, QString> iniciais[] = {
        {"texto", "Texto"}, {"rico", "Texto"},         {"traco", {}}, {"caixa", {}}, {"imagem", "LogoTipo"},
        {"qr", "'Texto'"},  {"barras", "'0123456789'"}};
    for (const auto& inicial : iniciais)
        elemento(NomeDoNo({inicial.first}), [this, inicial] { Inclui(inicial.first, inicial.second); });
    Barra()->Adiciona(
        "F&igura", "foto", [this] { IncluiFigura(); }, "Inclui a figura de um arquivo");
    const auto reordena = [this](int sentido) {
        return [this, sentido] { Muda([&](TNoModelo& raiz) { return Reordena(raiz, Selecao(), sentido); }); };
    };
    Barra()->Adiciona("Subir", "paracima", reordena(-1), "A faixa sai antes; o elemento fica por baixo");
    Barra()->Adiciona("Descer", "parabaixo", reordena(+1), "A faixa sai depois; o elemento fica por cima");
    Barra()->Adiciona(
        "E&xcluir", "excluir", [this] { ExcluiSelecao(); }, "Excluir (Delete)");
    Barra()->Separa();

    AceitaCliquesSeguidos(Barra()->Adiciona("Ampliar", "zoommais", [this] { Prancheta->Amplia(1.25); }));
    AceitaCliquesSeguidos(Barra()->Adiciona("Reduzir", "zoommenos", [this] { Prancheta->Amplia(0.8); }));
    // Decided once, since the data come with the request and do not change while the window is
    // open.
    Barra()
        ->Adiciona(
            "&Preview", "preview", [this] { Visualiza(true); }, "Visualiza com os dados")
        ->setEnabled(!DadosEscolhidos().isEmpty());
    Barra()->Adiciona(
        "Sem &dados", "relatorio", [this] { Visualiza(false); }, "Visualiza com os nomes dos campos");
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída (Esc)");
}

void TEditorModelo::MontaCampos() {
    const auto adiciona = [this](const QString& titulo, const QString& fonte, const QStringList& nomes) {
        auto* grupo = new QTreeWidgetItem(campos_, {titulo});
        // The heading keeps the name of its source, which IncluiCampo puts before the field. For
        // the variables it is empty, and that is how they are told from data.
        grupo->setData(0, Qt::UserRole, fonte);
        for (const QString& nome : nomes) new QTreeWidgetItem(grupo, {nome});
    };
    // An empty template is enough to get the data and variables under the names that MontaModelo
    // gives them, such as Frx01.
    const TLayout ambiente = MontaModelo("modelo 1", pedido_);
    for (const auto& [nome, dados] : ambiente.Dados)
        if (dados) adiciona(nome, nome, dados->Colunas());
    // These three are not among the variables that MontaModelo sets, so they are listed by hand.
    QStringList variaveis{"Pagina", "PaginasTotal", "Linha"};
    for (const auto& variavel : ambiente.Variaveis) variaveis << variavel.first;
    adiciona("Variáveis", {}, variaveis);
    // There is at least one heading, as the variables are added even without data. DadosEscolhidos
    // relies on this too.
    campos_->topLevelItem(0)->setExpanded(true);
}

void TEditorModelo::Mostrou() {
    Prancheta->Enquadra();
    Foco(Prancheta);
    // A template may already be faulty when it is opened, so the place is selected and the reason
    // given at once.
    if (const auto defeito = Defeito()) {
        Seleciona(defeito->Onde);
        ExibeEstrutura();
        Adverte(defeito->Motivo);
    }
}

void TEditorModelo::Fechando() {
    // The history counts as saved at the step of the last save, so undoing back to that step
    // closes without a question.
    if (!historico_.isClean()) PerguntaSeGrava([this] { Grava(); });
}

// Returns whether the key was used. An element moves, or with Shift changes its size from the
// right and bottom edges. A band with Shift changes its height, and without it trades places with
// a neighbour.
bool TEditorModelo::Seta(const TTecla& tecla) {
    const QPointF passo = QPointF(DirecaoDaSeta(tecla)) * (tecla.Modificadores & Qt::ControlModifier ? 0.1 : 1);
    // Refers to the current state, which Muda leaves alone while the change runs on a copy, so the
    // old box and height can still be read inside it.
    const TNoModelo& no = estado_.Raiz.Em(Selecao());
    if (passo.isNull() || !(no.EhElemento() || no.EhFaixa())) return false;
    const bool dimensiona = tecla.Modificadores & Qt::ShiftModifier;
    const auto mudanca = [&](TNoModelo& raiz) {
        if (no.EhElemento()) {
            const QRectF caixa =
                dimensiona ? no.Caixa().adjusted(0, 0, passo.x(), passo.y()) : no.Caixa().translated(passo);
            return ColocaElemento(raiz, Selecao(), PaiDe(Selecao()), caixa);
        }
        if (dimensiona) return DefineAltura(raiz, Selecao(), no.Medida(0) + passo.y());
        // A sideways arrow on a band returns the selection with the tree unchanged, and Muda then
        // records nothing. Only the sign of the step matters here, so Ctrl makes no difference.
        return passo.y() == 0 ? Selecao() : Reordena(raiz, Selecao(), passo.y() > 0 ? 1 : -1);
    };
    // The key and the use of Shift form the series, so repeated presses of one arrow merge. Moving
    // a band changes its path, and each such move stays a separate step.
    Muda(mudanca, QString("tecla %1 %2").arg(tecla.Codigo).arg(dimensiona));
    return true;
}

// Runs `mudanca` on a copy of the tree, so one that throws leaves state and history as they were.
// The path it returns becomes the selection, but only if the tree really changed; otherwise no
// step is made and the old selection stays.
void TEditorModelo::Muda(const std::function<TCaminhoNo(TNoModelo&)>& mudanca, const QString& serie) {
    TEstado novo{estado_.Raiz, {}};
    novo.Selecao = mudanca(novo.Raiz);
    // The push itself installs the new state through redo, so `estado_` is not assigned here.
    if (novo.Raiz != estado_.Raiz) historico_.push(new TPasso(estado_, std::move(novo), serie));
    Exibe();
}

void TEditorModelo::Seleciona(const TCaminhoNo& caminho) {
    estado_.Selecao = caminho;
    Prancheta->Mostra(estado_.Raiz, caminho);
    if (!digitando_) propriedades_->Mostra(estado_.Raiz.Em(caminho));
}

void TEditorModelo::Exibe() {
    // Passed as a copy, so that the parameter cannot be the same object as `estado_.Selecao`,
    // which Seleciona assigns.
    Seleciona(TCaminhoNo(Selecao()));
    ExibeEstrutura();
    desfazer_->setEnabled(historico_.canUndo());
    refazer_->setEnabled(historico_.canRedo());
    setWindowModified(!historico_.isClean());
    // Reads the whole template again after each change, so a mistake shows in the status line as
    // soon as it is made.
    const auto defeito = Defeito();
    Status()->DefineEstado(defeito ? "Com erro" : historico_.isClean() ? "" : "Alteração");
    Status()->DefineTexto(defeito ? defeito->Motivo : "Setas movem 1 mm (com Ctrl, 0,1 mm); com Shift, dimensionam.");
}

void TEditorModelo::ExibeEstrutura() {
    // Clearing the tree and setting its current item would otherwise signal a selection and call
    // Seleciona in the middle of the rebuilding.
    const QSignalBlocker silencio(estrutura_);
    estrutura_->clear();
    Povoa(new QTreeWidgetItem(estrutura_), estado_.Raiz, {});
    estrutura_->expandAll();
    // The old items are gone, so the selected one is found again by the path that Povoa stored in
    // it.
    for (QTreeWidgetItemIterator item(estrutura_); *item; ++item)
        if (std::ranges::equal(CaminhoDe(*item), Selecao())) estrutura_->setCurrentItem(*item);
    estrutura_->scrollToItem(estrutura_->currentItem());
}

void TEditorModelo::Inclui(const QString& tipo, const QString& valor) {
    Muda([&](TNoModelo& raiz) { return IncluiElemento(raiz, Selecao(), tipo, valor); });
    // The arrows then act on the new element without a click on the canvas.
    Foco(Prancheta);
}

void TEditorModelo::IncluiCampo() {
    const QTreeWidgetItem* campo = campos_->currentItem();
    // A heading has no parent and names no single field, so it inserts nothing.
    if (!campo || !campo->parent()) return;
    const QString fonte = campo->parent()->data(0, Qt::UserRole).toString();
    // Column `nome` of Frx01 becomes [Frx01.nome], while a variable such as [Pagina] has no source
    // in front. The logo is the exception: it goes in as an image, without brackets.
    const QString nome = fonte.isEmpty() ? campo->text(0) : fonte + '.' + campo->text(0);
    nome == "LogoTipo" ? Inclui("imagem", nome) : Inclui("texto", '[' + nome + ']');
}

void TEditorModelo::IncluiFigura() {
    QImage figura = PedeImagem(this);
    if (figura.isNull()) return;
    // Only shrinks, and keeps the proportions: 2400 by 1200 becomes 1200 by 600.
    if (std::max(figura.width(), figura.height()) > MaiorLadoDaFigura)
        figura = figura.scaled(MaiorLadoDaFigura, MaiorLadoDaFigura, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    // The picture travels inside the template's text, so the template needs no second file.
    Inclui("figura", Codificada(figura, "PNG").toBase64());
}

void TEditorModelo::ExcluiSelecao() {
    Muda([this](TNoModelo& raiz) { return Exclui(raiz, Selecao()); });
}

// The source of the chosen field or heading. With nothing chosen, or a variable, it is the first
// heading's: a data set if there is any, otherwise the variables' empty name. An empty result thus
// means that the request has no data.
QString TEditorModelo::DadosEscolhidos() const {
    const QTreeWidgetItem* item = campos_->currentItem();
    const QString escolhidos = item ? (item->parent() ? item->parent() : item)->data(0, Qt::UserRole).toString() : "";
    return escolhidos.isEmpty() ? campos_->topLevelItem(0)->data(0, Qt::UserRole).toString() : escolhidos;
}

std::optional<TEditorModelo::TDefeito> TEditorModelo::Defeito() const {
    std::vector<TCaminhoNo> linhas;
    try {
        // While writing, `linhas` takes the path of the node behind each line of text, which leads
        // from the reader's line number back to the tree.
        const TLayout layout = MontaModelo(EscreveRascunho(estado_.Raiz, &linhas), pedido_);
        if (confereNomes_ && !DadosEscolhidos().isEmpty()) ConfereNomes(layout);
        return std::nullopt;
    } catch (const TErroModelo& erro) {
        TCaminhoNo onde = linhas.at(erro.Linha - 1);
        // Paper, margins and font have no item in the structure tree, so an error in them is shown
        // at the page.
        if (onde.size() == 1 && EhAjusteDaPagina(estado_.Raiz.Em(onde))) onde.clear();
        return TDefeito{erro.what(), onde};
    }
}

void TEditorModelo::ExigeSemDefeito() {
    const auto defeito = Defeito();
    if (!defeito) return;
    Seleciona(defeito->Onde);
    ExibeEstrutura();
    Recusa(defeito->Motivo);
}

void TEditorModelo::Visualiza(bool comDados) {
    ExigeSemDefeito();
    TLayout layout = MontaModelo(EscreveRascunho(estado_.Raiz), pedido_);
    // With data the names are checked here even when Defeito skips them, since the real data must
    // supply each one.
    comDados ? ConfereNomes(layout) : UsaDadosDeExemplo(layout);
    TDocumento documento = PreparaComProgresso(layout);
    // Data without rows may leave no page at all, and then the preview window is not opened.
    if (documento.Paginas.empty()) return AvisaSemRegistros();
    TPreImprimeFast(std::move(documento), {}).Executa();
}

void TEditorModelo::Grava() {
    ExigeSemDefeito();
    // Written to the program's folder, where ProcuraModelo looks before the built-in templates.
    // Saving a built-in one therefore creates the firm's own, which reports use from then on. The
    // name is already in lower case, as CarregaModelo expects.
    GravaArquivo(PreparaCaminho("fastreport/" + pedido_.Modelo), EscreveRascunho(estado_.Raiz));
    // Must precede Exibe, which takes the window's changed mark from the history.
    historico_.setClean();
    Exibe();
    // Comes after Exibe, which would replace this word with its own state.
    Status()->DefineEstado("Gravado");
}

}  // namespace torvic
