/*
 * Runs the settings window: a navigation list beside a stack of tab groups, both laid out from
 * CatalogoAjustes(). Entering a row runs TreeChange, which rereads the tables involved, makes the
 * row's tabs the first time and turns to them. What was typed is checked shortly after a tab
 * change and again on saving. Grava keeps a fixed order: the pending record, those checks, the
 * handover of typed text, ConfereAjustes, GravaAjustes and last contexto_.DepoisDeSalvar. Window
 * and pages share contexto_, which holds the data, the checks and the pending panels.
 */
#include "config/global/configuracao_global.h"

#include <QApplication>
#include <QListWidget>
#include <QStackedWidget>

#include "config/global/dados/gravacao.h"
#include "config/global/paginas/arvore_chaves.h"
#include "config/global/paginas/montador.h"
#include "core/arquivos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/janelas/alteracoes.h"
#include "core/janelas/mensageiro.h"
#include "core/recusa.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icone_de_lista.h"
#include "platform/widgets/controles/edit.h"

namespace torvic {
namespace {

bool TemPeca(const std::vector<TPecaAjuste>& pecas, const QString& nome) {
    return std::ranges::any_of(
        pecas, [&](const TPecaAjuste& peca) { return peca.Nome == nome || TemPeca(peca.Filhas, nome); });
}

/// A page is only made when it is first opened.
QString PaginaDoControle(const QString& nome) {
    const auto& paginas = CatalogoAjustes().Paginas;
    return std::find_if(paginas.begin(), paginas.end(), [&](const auto& pagina) { return TemPeca(pagina.Pecas, nome); })
        .key();
}

}  // namespace

// The order counts: MontaBarra sets BtDel, which TreeChange uses, and the row signal is connected
// before setCurrentRow(0), so that this call already builds the first node. nos_ has a null entry
// for each node from the start.
TConfiguracaoGlobal::TConfiguracaoGlobal()
    : TForm(" Configuração Global (" + Variaveis.VersaoSistema + ")", "ConfiguracaoGlobal"),
      tree_(new QListWidget),
      PgConfig(new QStackedWidget),
      LbBusca(Nota("Digite conteúdo localizar + Enter")),
      EdBusca(new TEdit({.Largura = 28})),
      nos_(CatalogoAjustes().Nos.size()) {
    ConfiguracaoAlterada = false;
    RecolheMensageiro();

    tree_->setObjectName("tree");
    tree_->setFixedWidth(270);
    tree_->setIconSize({18, 18});
    tree_->setSpacing(1);
    tree_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    for (const TNoAjuste& no : CatalogoAjustes().Nos) new QListWidgetItem(IconeDeLista(no.Icone), no.Titulo, tree_);
    MontaBarra();
    Monta({{Linha({{tree_, 0}, {PgConfig, 1}}), 1}});
    NomeiaTopicos({{PgConfig, "PgConfig"}, {EdBusca, "EdBusca"}});
    DefineTamanho(1240, 700);

    AoTeclar(EdBusca, Qt::Key_Return, [this] { Busca(); });
    contexto_.AoTrocarAba += [this] { TrocouDeAba(); };
    Conecta(tree_, &QListWidget::currentRowChanged, [this](int linha) { TreeChange(linha); });
    tree_->setCurrentRow(0);
    tree_->setFocus();
}

void TConfiguracaoGlobal::MontaBarra() {
    TBarraBotoes* barra = Barra();
    barra->Adiciona(
        "&Salvar", "gravar", [this] { GravarConfigClick(); }, "Salvar configuração (Alt + S)");
    BtDel = barra->Adiciona(
        "Delete", "limpar", [this] { DelClick(); }, "Apagar a logomarca das listagens");
    barra->Adiciona(
        "&Busca", "busca", [this] { BtLocalizarClick(); }, "Localizar Configuração");
    LbBusca->setContentsMargins(Margem, 0, Espaco, 0);
    barra->Adiciona(LbBusca);
    barra->Adiciona(EdBusca);
    barra->ADireita();
    barra->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída ( esc )");
}

QTabWidget* TConfiguracaoGlobal::MontaNo(int linha) {
    // The unique_ptr owns the tabs until the stack has taken them, so they are freed when a page
    // fails to build.
    std::unique_ptr<QTabWidget> abas(Abas());
    for (const QString& nome : CatalogoAjustes().Nos[linha].Paginas) {
        const TPaginaAjuste& pagina = *CatalogoAjustes().Paginas.constFind(nome);
        QWidget* area = MontaPagina(pagina, contexto_);
        area->setObjectName(nome);
        abas->addTab(area, pagina.Titulo);
    }
    // Adding the first tab already emits currentChanged, so the connection waits until the tabs
    // are in.
    Conecta(abas.get(), &QTabWidget::currentChanged, [this] { TrocouDeAba(); });
    PgConfig->addWidget(abas.get());
    return abas.release();
}

void TConfiguracaoGlobal::TreeChange(int linha) {
    if (linha < 0) return;
    QSet<QString> tabelas;
    for (const QString& nome : CatalogoAjustes().Nos[linha].Paginas)
        tabelas += CatalogoAjustes().Paginas.constFind(nome)->Tabelas;
    // With the server away the page still opens, on what was read before.
    Protege([&] {
        // Typed text must reach the datasets first: Rele skips a table with changes, and can only
        // see those that were handed over.
        contexto_.Dados.Descarrega();
        for (const QString& tabela : tabelas) contexto_.Dados.Rele(tabela);
    });

    // If building throws, the entry stays null and the next visit tries again.
    if (!nos_[linha]) nos_[linha] = MontaNo(linha);
    nos_[linha]->setCurrentIndex(0);
    for (QTabWidget* abas : nos_[linha]->findChildren<QTabWidget*>()) abas->setCurrentIndex(0);
    PgConfig->setCurrentWidget(nos_[linha]);
    BtDel->setEnabled(NaLogomarca());
    // setCurrentIndex emits nothing when the first tab is already current, so the tree is seen to
    // here as well.
    PreparaArvore();
}

QWidget* TConfiguracaoGlobal::Revela(const QString& pagina) {
    const auto& nos = CatalogoAjustes().Nos;
    const auto no = std::ranges::find_if(nos, [&](const TNoAjuste& n) { return n.Paginas.contains(pagina); });
    if (no == nos.end()) throw Erro("Página de configuração desconhecida: " + pagina);
    // Turning to another row runs TreeChange, which fills that row's entry in nos_. On the row
    // that is already current nothing runs, and the entry is there from before. A null entry means
    // that the node was not built.
    tree_->setCurrentRow(static_cast<int>(no - nos.begin()));
    QTabWidget* abas = nos_[tree_->currentRow()];
    if (!abas) Aborta();
    abas->setCurrentIndex(static_cast<int>(no->Paginas.indexOf(pagina)));
    return abas->currentWidget();
}

QWidget* TConfiguracaoGlobal::Revela(const QString& pagina, const QString& controle) {
    QWidget* area = Revela(pagina);
    // findChild sees just the widgets that exist, so the tabs must be made before the search.
    MontaTodasAsAbas(area);
    auto* achado = area->findChild<QWidget*>(controle);
    if (!achado) throw Erro("Campo de configuração desconhecido: " + controle);
    MostraControle(achado);
    return achado;
}

void TConfiguracaoGlobal::MostraControle(QWidget* controle) {
    if (!controle) return;
    // The row comes first, because TreeChange puts the node's tabs back to the first one and would
    // undo what Foco shows. Nodes that were not entered yet are null and skipped.
    SemEventosDeFoco([&] {
        const auto no = std::ranges::find_if(nos_, [&](QWidget* abas) { return abas && abas->isAncestorOf(controle); });
        if (no != nos_.end()) tree_->setCurrentRow(static_cast<int>(no - nos_.begin()));
        Foco(controle);
    });
}

/// A tab takes no focus, so the field that it hides is never left in the usual way.
void TConfiguracaoGlobal::TrocouDeAba() {
    PreparaArvore();
    // The flag joins several tab changes into one check: three changes before the deferred call
    // runs give one ConfereDigitado. It is cleared when that call ends, even by an exception, so a
    // tab that the check itself turns to show a bad field queues no second one.
    if (!std::exchange(conferenciaMarcada_, true)) {
        Depois(this, [this] {
            const auto desmarca = qScopeGuard([this] { conferenciaMarcada_ = false; });
            if (isVisible() && !QApplication::activePopupWidget()) ConfereDigitado();
        });
    }
}

void TConfiguracaoGlobal::ConfereDigitado() {
    // The loop runs over a copy, so the list may change during a check. The first check that fails
    // shows its control and stops the rest, and the exception then keeps Grava from writing the
    // settings.
    for (const auto& [controle, confere] : std::vector(contexto_.Conferencias)) {
        try {
            confere();
        } catch (...) {
            MostraControle(controle);
            throw;
        }
    }
}

// isVisibleTo asks about visibility within the node, so a tree on a hidden tab is passed over and
// the answer holds even before the window is shown.
TArvoreChaves* TConfiguracaoGlobal::ArvoreAtual() const {
    const QWidget* no = PgConfig->currentWidget();
    for (QTreeWidget* arvore : no ? no->findChildren<QTreeWidget*>() : QList<QTreeWidget*>()) {
        if (arvore->isVisibleTo(no)) return dynamic_cast<TArvoreChaves*>(arvore);
    }
    return nullptr;
}

void TConfiguracaoGlobal::PreparaArvore() {
    TArvoreChaves* arvore = ArvoreAtual();
    LbBusca->setVisible(arvore);
    EdBusca->setVisible(arvore);
    if (arvore && !arvore->Montada()) arvore->MontaTreeGlobal(EdBusca->Texto());
}

void TConfiguracaoGlobal::BtLocalizarClick() {
    Exige(ArvoreAtual(), ", a função de localizar só deve ser usada nas telas com caixa de marcar  !!!");
    Mensagem({.Texto = ", digite o texto ou parte do texto que deseja encontrar no campo focado em amarelo "
                       "e tecle (Enter) !!!",
              .Cor = Cores::Amarelo,
              .ControleFoco = EdBusca});
}

void TConfiguracaoGlobal::Busca() {
    TArvoreChaves* arvore = ArvoreAtual();
    if (!arvore) return;
    const QString texto = EdBusca->Texto();
    const int marcadas = arvore->MontaTreeGlobal(texto);
    // An empty text only takes the marks away.
    if (EdBusca->Vazio()) return Foco(arvore);
    Exige(marcadas > 0, ", não foi encontrado nenhum texto com [" + texto + "] !!!", EdBusca);
    Mensagem({.Texto = ", foram encontrados [" + QString::number(marcadas) + "] eventos com [" + texto +
                       "] e todos foram marcados de vermelho !!!",
              .Cor = Cores::Verde,
              .ControleFoco = arvore});
}

// An exception ends the save at its step. The record panel's dataset is stored by itself, ahead of
// the others, so it stays stored when a later step refuses.
void TConfiguracaoGlobal::Grava() {
    if (NoCadastro()) {
        MostraControle(contexto_.Cadastro->Painel);
        contexto_.Cadastro->Dados->Grava();
    }
    ConfereDigitado();
    contexto_.Dados.Descarrega();
    try {
        ConfereAjustes(contexto_.Dados);
    } catch (const TRecusa& recusa) {
        // The refusal names a control, such as DbVendedor. Its page may not have been made yet, so
        // the catalogue tells which one it is, and Revela makes and shows it.
        Recusa(recusa.what(), Revela(PaginaDoControle(recusa.Onde), recusa.Onde));
    }
    const TCursorEspera espera;
    GravaAjustes(contexto_.Dados);
    // The settings are stored by now. A failure after this leads to the panel that still has
    // something pending, and MostraControle ignores a null.
    auto seRecusado = qScopeGuard([this] { MostraControle(Pendente()); });
    contexto_.DepoisDeSalvar();
    seRecusado.dismiss();
}

bool TConfiguracaoGlobal::NoCadastro() const {
    return contexto_.Cadastro && TemAlteracoes(*contexto_.Cadastro->Dados);
}

QWidget* TConfiguracaoGlobal::Pendente() const {
    const auto& pendencias = contexto_.Pendencias;
    const auto achada = std::ranges::find_if(pendencias, [](const auto& pendencia) { return pendencia.Ha(); });
    return achada == pendencias.end() ? nullptr : achada->Painel;
}

void TConfiguracaoGlobal::GravarConfigClick() {
    // With the record panel in view, the button stores that record alone and leaves the other
    // settings waiting. The flag is set here because TAjustes::Grava, which otherwise sets it, is
    // not run.
    if (const auto& cadastro = contexto_.Cadastro; cadastro && cadastro->Painel->isVisible()) {
        ConfiguracaoAlterada = true;
        cadastro->Dados->Grava();
        return Foco(cadastro->Painel);
    }
    Grava();
    Mensagem({.Texto = "Alterações Gravadas !!!", .Cor = Cores::Amarelo});
    SemEventosDeFoco([this] { Foco(tree_); });
}

// Needs a current row. TreeChange has turned away -1 before it calls this.
bool TConfiguracaoGlobal::NaLogomarca() const {
    return CatalogoAjustes().Nos[tree_->currentRow()].Paginas.contains("PgLogomarca");
}

void TConfiguracaoGlobal::DelClick() {
    if (!Confirma(", apaga a logomarca das listagens ?")) return;
    // This is stored at once, without waiting for Salvar. The column goes first, so the files stay
    // if writing it fails.
    contexto_.Dados.DefineAgora(contexto_.Dados["configgeral"]["logomarca"], {});
    ApagaArquivo(CaminhoPrograma("bmp/logotipo.bmp"));
    ApagaArquivo(CaminhoPrograma("bmp/logotipo.jpg"));
}

void TConfiguracaoGlobal::Fechando() {
    if (NoCadastro() || Pendente() || contexto_.Dados.HaAlteracoes()) PerguntaSeGrava([this] { Grava(); });
}

}  // namespace torvic
