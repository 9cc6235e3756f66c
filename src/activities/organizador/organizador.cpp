/*
 * Runs the organizer window: a tree of the filtered activities beside the pages of the one chosen.
 * Filtra sets the view and builds lista_, MontaTree and ExibeLista draw it, and a choice in the
 * tree reaches TreeAtividadeChange, which opens the activity in ficha_. The window does not fill
 * its pages at that point but waits for the ficha's events: AoCarregar shows the activity,
 * AoAlterar redraws the list, AoMudarOcupacao sets the buttons. While ficha_ is Ocupada, the tree,
 * filter, view and refresh controls are locked and MontaTree leaves the activity open.
 */
#include "activities/organizador/organizador.h"

#include <QSplitter>

#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/pendencia.h"
#include "activities/organizador/acompanhamento.h"
#include "activities/organizador/anexos.h"
#include "activities/organizador/arvore.h"
#include "activities/organizador/pagamento.h"
#include "activities/organizador/paineis/filtro.h"
#include "activities/organizador/paineis/impressao.h"
#include "activities/organizador/paineis/inclusao.h"
#include "activities/organizador/pecas.h"
#include "common/chaves/direitos.h"
#include "common/sessao/sessao.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

// Compared with the current index of PgSub, so the order has to match that of the tabs added in
// MontaPaginas.
enum TPaginaInferior { Acompanhamento, Completo, Pagamento };

}  // namespace

TOstrelaOrganizerGestaoAtividade::TOstrelaOrganizerGestaoAtividade()
    : TForm("Registro de Atividades", "OstrelaOrganizerGestaoAtividade"),
      arvore_(new TArvoreDeAtividades),
      paginas_(new TPaginasDaAtividade(ficha_)),
      acompanhamento_(new TAcompanhamentoDaAtividade(ficha_, *paginas_)),
      anexos_(new TAnexosDaAtividade(ficha_)),
      pagamentos_(new TPagamentosDaAtividade(ficha_)),
      filtro_(new TFiltroDoOrganizador(this)),
      inclusao_(new TInclusaoDeAtividade(this)),
      impressao_(new TImpressaoDeAtividades(ficha_, lista_)) {
    ficha_.Arvore = arvore_;
    MontaBarra();
    QSplitter* tela = Divisao(Qt::Horizontal, {{MontaLista(), 1}, {MontaPaginas(), 2}});
    // QSplitter shares out the space by the relative weight of these numbers, so they act as 32%
    // and 68% whatever the window's width.
    tela->setSizes({3200, 6800});
    Monta({tela});
    DefineTamanho(1200, 700);
    setWindowState(Qt::WindowMaximized);

    // Connected once everything is built: a QTabWidget emits currentChanged as soon as its first
    // tab is added, and the handlers use buttons and pages that must exist by then.
    Conecta(arvore_, &QTreeWidget::currentItemChanged, [this] { TreeAtividadeChange(); });
    Conecta(paginas_, &QTabWidget::currentChanged, [this] { PreenchePaginas(); });
    Conecta(PgSub, &QTabWidget::currentChanged, [this] { PgChange(); });
    AoEntrar(arvore_, [this] { paginas_->MostraPaginaInicial(); });
    ficha_.AoCarregar += [this] { ExibeAtividade(); };
    ficha_.AoMudarOcupacao += [this] { AtualizaComandos(); };
    ficha_.AoAlterar += [this](qint64 recno) {
        // The list has to know the recno before it is drawn again, as ExibeLista works from
        // lista_.
        lista_.Mantem(recno);
        ExibeLista();
    };
    filtro_->AoFiltrar += [this] { Filtra(ficha_.Visao); };
    inclusao_->AoIncluir += [this](const QString& numero) { MostraNova(numero); };
    // No event has come yet, so this puts up the invitation and the first state of the buttons.
    ExibeAtividade();
}

// These outlive the members that their handlers use.
TOstrelaOrganizerGestaoAtividade::~TOstrelaOrganizerGestaoAtividade() {
    // Child widgets are deleted by the base class destructor, after ficha_ and lista_ are gone,
    // and can still signal a change of item or tab while being taken apart.
    for (QObject* emissor : std::initializer_list<QObject*>{arvore_, paginas_, PgSub}) emissor->blockSignals(true);
}

void TOstrelaOrganizerGestaoAtividade::MontaBarra() {
    TBarraBotoes* barra = Barra();
    incluir_ = barra->Adiciona(
        "Insert", "incluir", [this] { inclusao_->IncluirClick(); }, "Incluir Novo");
    salvar_ = barra->Adiciona("&Salvar", "gravar", [this] { BtSalvarClick(); });
    // Rele leaves the edited row alone during an edit, so it runs after Cancela and then brings in
    // what colleagues saved meanwhile.
    cancelar_ = barra->Adiciona("Cance&lar", "cancelar", [this] {
        ficha_.AtendCli.Cancela();
        ficha_.Rele();
    });
    barra->Separa();
    filtrar_ = barra->Adiciona("&Filtro", "filtro", [this] { filtro_->FiltroOffClick(); });
    visao_ = barra->Adiciona(
        "Concluído", "historico", [this] { BtAtivoClick(); }, "Atendimento a Clientes");
    barra->Adiciona(
        "&Preview", "preview", [this] { impressao_->Mostra(); }, "Preview de Impressão");
    barra->Separa();
    EstadoBotao(barra->Adiciona("Telefone", "contatos", Navegacao.AgendaDeTelefones, "Agenda de Telefones"),
                "agendaver");
    barra->Adiciona("Rapidez", "grafico", Navegacao.EstatisticaDeAtividades, "Velocidade de Atendimento da  Empresa");
    QToolButton* visita = barra->Adiciona(
        "Visita", "agenda", [] { Navegacao.AgendaExecutar(Variaveis.NomeCompletoUsuario); }, "Agenda de Visita");
    EstadoBotao(visita, "agendavisitaver");
    barra->ADireita();
    barra->Adiciona(
        "Esc", "saida", [this] { close(); }, "Saída");
    Atalho(Qt::Key_Insert, incluir_);
}

QWidget* TOstrelaOrganizerGestaoAtividade::MontaLista() {
    refresh_ = Botao(
        "&Refresh", "refresh", [this] { MontaTree(); }, "Rearumar Arquivo");
    excluir_ = Botao(
        "&Excluir", "excluir", [this] { ExcluirClick(); }, "Excluir Item");
    EstadoBotao(excluir_, "ostrelaexcluir");
    QPushButton* contratos = Botao("Contratos", "bordero", {});
    contratos->setEnabled(false);
    return Coluna({{arvore_, 1}, Linha({refresh_, excluir_, contratos, Mola()})});
}

QWidget* TOstrelaOrganizerGestaoAtividade::MontaPaginas() {
    AdicionaAba(paginas_, "Anexo brisa", anexos_);
    RicCompleto->setObjectName("RicCompleto");
    PgSub = Abas(
        {{"Acompanhamento", acompanhamento_}, {"Acompanhamento Completo", RicCompleto}, {"Pagamento", pagamentos_}});
    PgSub->setObjectName("PgSub");
    PgSub->setCornerWidget(TAcompanhamentoDaAtividade::LegendaDosIcones());
    detalhe_ = Divisao(Qt::Vertical, {paginas_, PgSub});
    convite_->setAlignment(Qt::AlignCenter);
    // Sets the first division of the two halves; with no activity open yet, it reads nothing.
    PgChange();
    // The detail and the invitation share the same place, and ExibeAtividade shows one or the
    // other.
    return Coluna({cabecalho_, {detalhe_, 1}, {convite_, 1}});
}

void TOstrelaOrganizerGestaoAtividade::MostraTela(const TAberturaOrganizador& abertura) {
    auto& janela = *AbreUnico<TOstrelaOrganizerGestaoAtividade>();
    // Refused before anything is touched, so an edit or panel in progress keeps its filter, page
    // and view.
    Exige(!janela.ficha_.Ocupada(), ", salve ou cancele primeiro a atividade que está aberta !!!");
    // New activities are included from the active view, so an inclusion under way is given up
    // before turning to the concluded ones.
    if (abertura.Concluidas) janela.inclusao_->Abandona();
    RecolheMensageiro();
    janela.PgSub->setCurrentIndex(Acompanhamento);
    janela.acompanhamento_->Ordena("lido");
    // Must come before Filtra, which reads its filter from this panel.
    janela.filtro_->Define(abertura);
    janela.Filtra(abertura.Concluidas ? AtividadesConcluidas : AtividadesAtivas);

    const TResultado& listadas = janela.arvore_->Atividades();
    // The activity opens by itself only if a number was asked for and the filter found exactly
    // one; otherwise the user chooses from the list.
    if (abertura.Numero.isEmpty() || listadas.Total() != 1) return;
    janela.arvore_->Seleciona(listadas[0]["numero"].Texto());
    janela.TreeAtividadeChange();
}

void TOstrelaOrganizerGestaoAtividade::MostraDoUsuario() {
    if (auto* aberta = FormAberto<TOstrelaOrganizerGestaoAtividade>()) {
        aberta->TrazParaFrente();
        // Colleagues may have handed on work since.
        if (!aberta->ficha_.Ocupada()) aberta->ExibeLista();
        return;
    }
    SegueUsuario();
    MostraTela({.Acompanhamento = Variaveis.UsuarioAtivo});
}

/// The print choice holds nothing typed, and does not keep the window open.
void TOstrelaOrganizerGestaoAtividade::TeclouEsc() {
    impressao_->Esconde();
    TForm::TeclouEsc();
}

void TOstrelaOrganizerGestaoAtividade::Fechando() {
    // What sits in panels can only be discarded or kept by staying, while an edited row is offered
    // for saving below. Aborta stops the closing.
    if ((inclusao_->Aberto() || ficha_.ComPainel()) && !Confirma(PerguntaSeDescarta)) Aborta();
    if (!ficha_.AtendCli.EmEdicao()) return;
    PerguntaSeGrava([this] { ficha_.Grava(); });
    // Drops an edit that was not saved, so that the window does not close with one still pending.
    ficha_.AtendCli.Cancela();
}

void TOstrelaOrganizerGestaoAtividade::Filtra(const TVisaoAtividades& visao) {
    const TFiltroDeAtividades filtro = filtro_->Filtro();
    filtro_->Esconde();
    // The ficha's view may change only with nothing open: its key and queries take their tables
    // from Visao and would look for the open activity in the wrong one.
    if (visao.Concluidas != ficha_.Visao.Concluidas) ficha_.Fecha();
    ficha_.Visao = visao;
    // A fresh list, without the activities kept on show outside the former filter; ExibeLista, by
    // contrast, carries them over.
    lista_ = {filtro, visao};
    acompanhamento_->Destacado = filtro.Acompanhamento;

    // The button names the view that a click leads to, not the present one.
    visao_->setText(visao.Concluidas ? "Atendimento" : "Concluído");
    visao_->setIcon(Icone(visao.Concluidas ? "ostrela" : "historico"));
    filtrar_->setIcon(Icone(lista_.ResumoFiltro.isEmpty() ? "filtro" : "filtroativo"));
    // Needed even if nothing was open, when Fecha raises no event: the Insert button depends on
    // the view.
    AtualizaComandos();
    MontaTree();
}

void TOstrelaOrganizerGestaoAtividade::MontaTree() {
    SegueUsuario();
    if (!ficha_.Ocupada()) ficha_.Fecha();
    // Runs before the list is read, so that the tree already reflects what it archives.
    ArquivaDeQuemSaiu();
    ExibeLista();
    Foco(arvore_);
}

/// Even where the filter leaves it out, or it would look as if nothing had been saved.
void TOstrelaOrganizerGestaoAtividade::MostraNova(const QString& numero) {
    lista_.Acrescenta(LeSql({"select recno from atendcli where numero=?", numero}).Valor().Inteiro());
    MontaTree();
    // With an edit or a panel in progress, the new activity appears in the tree but does not take
    // the place of the open one.
    if (ficha_.Ocupada()) return;
    arvore_->Seleciona(numero);
    TreeAtividadeChange();
}

void TOstrelaOrganizerGestaoAtividade::ExibeLista() {
    const TCursorEspera espera;
    // It is of a person, whatever they are called by now.
    if (filtro_->SegueApelidos()) {
        const TFiltroDeAtividades filtro = filtro_->Filtro();
        // The filter is built anew to follow changed names, while activities kept on show by a
        // save or an inclusion are carried over from the old list.
        lista_ = TListaDeAtividades(filtro, ficha_.Visao).ComAsMantidasDe(lista_);
        acompanhamento_->Destacado = filtro.Acompanhamento;
    }
    const int total = arvore_->MontaTree(lista_, DataHoraServidor());
    setWindowTitle(QString(" %1 Atividade(s) ").arg(total) + lista_.ResumoFiltro);
    // Marks the open activity again in the rebuilt tree.
    if (ficha_.Aberta()) arvore_->Seleciona(ficha_.Numero());
}

void TOstrelaOrganizerGestaoAtividade::TreeAtividadeChange() {
    const QString numero = arvore_->NumeroAtual();
    if (numero.isEmpty()) return ficha_.Fecha();
    // Turned back before opening, because AoCarregar fills the page on show: left on the
    // attachments, it would read those of the new activity for nothing.
    paginas_->MostraPaginaInicial();
    if (ficha_.Abre(numero)) return acompanhamento_->Ve();
    // The tree is still handling the choice, so it is rebuilt afterwards.
    Depois(this, [this, numero] {
        MontaTree();
        Adverte(", a atividade [" + numero + "] não está mais nesta lista !!!");
    });
}

void TOstrelaOrganizerGestaoAtividade::ExibeAtividade() {
    const bool aberta = ficha_.Aberta();
    // The focus moves while the detail is still visible; hiding the widget that holds it would let
    // Qt pass it on to some other control.
    if (!aberta && detalhe_->isAncestorOf(focusWidget())) Foco(arvore_);
    convite_->setVisible(!aberta);
    cabecalho_->setVisible(aberta);
    detalhe_->setVisible(aberta);
    if (aberta) {
        const TLinha& atividade = ficha_.Lida();
        cabecalho_->setText(
            JuntaPreenchidos({ficha_.Numero(), atividade["cliente"].Texto(), atividade["resumoproblema"].Texto()}));
    }
    AtualizaComandos();
    PreenchePaginas();
}

/// The pages that cost a query are filled only while on show. One whose reading is given up shows nothing of the
/// activity before.
void TOstrelaOrganizerGestaoAtividade::PreenchePaginas() {
    if (!ficha_.Aberta()) {
        RicCompleto->Limpa();
        return pagamentos_->Limpa();
    }
    // The upper and lower tabs each have a page on show, so these tests are independent and more
    // than one may apply.
    if (paginas_->currentIndex() == TPaginasDaAtividade::Anexos) anexos_->Carrega();
    if (PgSub->currentIndex() == Pagamento) pagamentos_->Debitos();
    if (PgSub->currentIndex() == Completo) RicCompleto->DefineTexto(AcompanhamentoCompleto(ficha_.Chave()));
}

void TOstrelaOrganizerGestaoAtividade::PgChange() {
    // The complete follow-up gets 70% of the height, other pages 35%: 700 gives sizes 3000 and
    // 7000, and 350 gives 6500 and 3500, which the splitter takes as proportions.
    const int porMil = PgSub->currentIndex() == Completo ? 700 : 350;
    detalhe_->setSizes({10 * (1000 - porMil), 10 * porMil});
    // Also what fills the page just turned to: Rele raises AoCarregar, which leads through
    // ExibeAtividade to PreenchePaginas.
    if (ficha_.Aberta()) ficha_.Rele();
}

void TOstrelaOrganizerGestaoAtividade::AtualizaComandos() {
    const bool livre = !ficha_.Ocupada();
    for (QWidget* controle : std::initializer_list<QWidget*>{arvore_, filtrar_, visao_, refresh_})
        controle->setEnabled(livre);
    // The right is asked again here, since enabling the button by occupation alone would undo what
    // EstadoBotao set for users without it.
    excluir_->setEnabled(livre && TemDireito("ostrelaexcluir"));
    incluir_->setEnabled(livre && !ficha_.Visao.Concluidas);
    // Available without an edit in progress, as Grava begins one itself.
    salvar_->setEnabled(ficha_.Aberta());
    cancelar_->setEnabled(ficha_.AtendCli.EmEdicao());
}

void TOstrelaOrganizerGestaoAtividade::BtSalvarClick() {
    ficha_.Grava();
    Foco(arvore_);
}

void TOstrelaOrganizerGestaoAtividade::BtAtivoClick() {
    inclusao_->Abandona();
    // Visao is still the view being left, so the value passed tells whether the concluded ones
    // come next. Filtra must therefore come last.
    filtro_->Exibe50(!ficha_.Visao.Concluidas);
    Filtra(ficha_.Visao.Concluidas ? AtividadesAtivas : AtividadesConcluidas);
}

void TOstrelaOrganizerGestaoAtividade::ExcluirClick() {
    Exige(ficha_.Aberta(), ", Você precisar focar primeiro a Atividade que quer Excluir !!!", arvore_);
    // Judged by the follow-ups as last read; an activity that has some is refused before any
    // question is put.
    Exige(ficha_.Andamento.Vazio(), RecusaPorAndamentos, ficha_.Grade);
    const QString titulos = TemTitulos(ficha_.Numero()) ? "\n\nOs pagamentos dele continuam no Financeiro." : QString();
    if (!Confirma(", Deseja Excluir [" + ficha_.Numero() + "] [" + ficha_.Lida()["cliente"].Texto() + "] ?" + titulos))
        return;
    ExcluiAtividade(ficha_.Chave());
    // The button is disabled while the ficha is Ocupada, so MontaTree closes the deleted activity
    // before listing the rest.
    MontaTree();
}

}  // namespace torvic
