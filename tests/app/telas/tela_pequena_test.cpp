// Every window on the smallest screen: 1366 x 768 at 150 %. What a menu entry or the table catalogue opens is covered
// as it is; any other window takes a row of `Janelas`.

#include <QAbstractScrollArea>
#include <QComboBox>
#include <QDirIterator>
#include <QLabel>
#include <QLineEdit>
#include <QScrollBar>

#include "activities/dados/criacao.h"
#include "activities/mensageiro/alerta.h"
#include "activities/mensageiro/dialogo.h"
#include "activities/mensageiro/painel_usuarios.h"
#include "activities/rapida/megafone.h"
#include "activities/responsabilidades/responsabilidades.h"
#include "app/menu/menus.h"
#include "app/programa_de_teste.h"
#include "common/dialogs/calendario.h"
#include "common/dialogs/f3.h"
#include "common/dialogs/liberacao.h"
#include "common/dialogs/teclado.h"
#include "common/sessao/listas.h"
#include "config/configuracao_mysql.h"
#include "config/global/catalogo/catalogo.h"
#include "config/global/configuracao_global.h"
#include "config/global/paginas/montador.h"
#include "config/visualizador.h"
#include "core/avisos.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "finance/acordos/form_acordo.h"
#include "finance/cobranca/cobranca.h"
#include "finance/contas/cpr_contas.h"
#include "finance/dre/form_dre.h"
#include "finance/vinculos/estoque_saida.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "maintenance/log/cadastro_log.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/painel.h"
#include "registry/cnpj/consulta_cnpj.h"
#include "registry/pessoal/form_senha_mestra.h"
#include "registry/ponto/folha_ponto.h"
#include "registry/profissionais/tabela_dentista.h"
#include "registry/prospectos/pedidos.h"
#include "registry/telefones/parceiro.h"
#include "reports/contrato.h"
#include "reports/impressoras.h"
#include "reports/modelos.h"
#include "reports/textos.h"
#include "reports/visor/escolha_impressao.h"
#include "reports/visor/visores.h"
#include "support/ambiente.h"
#include "support/gestos_grade.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dialogos/estoque_cadastro.h"
#include "tables/impressao/preview_word.h"

namespace torvic {
namespace {

// The assignment is what counts: it sets the screen size while the file's globals are initialised,
// before a test opens a window. 1366 / 1.5 is 910.7, rounded up to 911, and 768 / 1.5 is 512.
[[maybe_unused]] const QSize Tela = TelaDeTeste = {911, 512};

/// A row of the table. `Abre` shows one window, modal or not.
struct TJanela {
    // Names the trace and the picture files, so two rows with one name would write to the same
    // picture.
    QString Nome;
    TAcao Abre;
};

/// Presses a button of the accounts form, with an overdue title marked.
TAcao DasContas(const QString& botao) {
    // The label is copied into the action, because the table is built long before the action runs.
    // The form lives on the action's own stack, so the window that the button raises has to be
    // finished before the action returns. Row 0 is the title that the TelaPequena constructor
    // inserts.
    return [botao] {
        TCprContas contas({.TipoSelecionado = TTipoTitulo::Receber});
        Ativa(contas);
        DuploClique(&contas.Grade(), 0, "cliente");
        Clica(contas, botao);
    };
}

// One blank page is enough for a viewer to open with something to show.
TDocumento UmaPagina() {
    TDocumento documento;
    documento.Paginas.emplace_back();
    return documento;
}

// clang-format off
const TJanela Janelas[] = {
    {"mensagem longa", [] { Adverte(QString("Uma linha de muitas.\n").repeated(60)); }},
    {"aviso", [] { Aviso({.Texto = "Pronto", .Tipo = TTipoAviso::Ok}); }},
    {"busca", [] { AjudaF3({.Tabela = "banco", .Colunas = {{"descricao"}}, .Largura = 900}); }},
    {"calendário", [] { QLineEdit edit; AbreCalendario(&edit); }},
    {"teclado", [] { QLineEdit edit; Teclado({.Controle = &edit, .Forcar = true}); }},
    {"liberação", [] { SolicitaLiberacao({.Titulo = "Desconto", .PedirMotivo = true, .Nota = "Nota"}); }},
    {"texto", [] { VisualizarTexto({.Texto = "Texto"}); }},
    {"memo", [] { MostraMemo({.Memo = "Texto"}); }},
    {"impressora", EscolheImpressoraForm},
    {"diálogo de impressão", [] { ImprimeComDialogo(UmaPagina(), {}); }},
    {"imagem", [] { const QString png = PreparaCaminho("foto.png"); Icone("saida").pixmap(64).save(png); VisualizaImagem(png); }},
    {"servidor parado", [] { TConfiguracaoMySql::AtivacaoMySql("Motivo"); }},
    {"visor de listagens", [] { TPreImprimeNovo(UmaPagina(), {}, true).Executa(); }},
    {"visor de modelos", [] { TPreImprimeFast(UmaPagina(), {}).Executa(); }},
    {"visor simples", [] { TPreImprime(UmaPagina()).Executa(); }},
    {"visor de textos", [] { TPreviewGenWord("Texto").Executa(); }},
    {"item de estoque", [] { TEstoqueCadastro(1).Executa(); }},
    {"contagem de estoque", [] { TFrmContagemEstoque(false).Executa(); }},
    {"folha de ponto", [] { TFolhaPonto("ANA").Executa(); }},
    {"dentistas", [] { Navegacao.EditarDentista(); }},
    {"gerar horários", [] { Navegacao.EditarDentista(); TForm& form = *FormAberto<TTabelaDentista>(); Clica(form, "Gerar horários"); form.close(); }},
    {"vida do cliente", [] { Navegacao.VidaMostrar("ACME", {}, 0); }},
    {"vida do cliente potencial", [] { Navegacao.EscolheClientePotencial({}); }},
    {"prospectar", [] { PedeProspeccao("LUA"); }},
    {"parceiro", [] { TParceiro(0).Executa(); }},
    {"consulta de CNPJ", [] { TDataset ficha; TDadosCnpj usados; TConsultaCnpj(ficha, usados).Executa(); }},
    {"contato", [] { AbreCobranca(); TForm& mesa = *FormAberto<TCobranca>(); Clica(mesa, "Novo Contato"); mesa.close(); }},
    {"carta", [] { AbreCobranca(); TForm& mesa = *FormAberto<TCobranca>(); Clica(mesa, "Carta"); mesa.close(); }},
    {"parcelamento", [] { TFormAcordo({"ACME"}, "Empresa").Executa(); }},
    {"condições de pagamento", [] { GravaSql("insert into atendcli (numero,total) values ('AT-1',100)"); Navegacao.LancaPagamentoDeAtividade({"atendcli", "AT-1", {}, "ACME"}); }},
    {"carnê", [] { Navegacao.AbreDefinicaoCarne(); }},
    {"editor de modelos", [] { ImprimeFast({.Modelo = "parcelamento.fr3", .TituloPrincipal = "DESIGNREPORT"}); }},
    {"estatística de atividades", [] { Navegacao.EstatisticaDeAtividades(); }},
    {"gráfico da DRE", [] { TGraficoDre({.Rotulos = {"Março"}}).Executa(); }},
    {"responsabilidades", [] { TFrmTcAtividade().Executa(); }},
    {"resumo pessoal", [] { TOstrelaOrganizerGestaoResumoPessoal().Executa(); }},
    {"atividade rápida", [] { TTorvicMegafone().Executa(); }},
    {"atividade", [] { Navegacao.AbreOrganizador({.Numero = CriaAtividade({.Cliente = "ACME", .Responsavel = "ANA"})}); }},
    {"conversa", [] { TRumbelDialogo::Abre("RUI"); }},
    {"alerta de recado", [] { TRumbelDisplay().Executa(); }},
    {"mensageiro", [] { TRumbellUsuario().Executa(); }},
    {"e-mail", [] { Navegacao.CriarEmail({.Mensagem = "Olá"}); }},
    {"etiqueta", [] { Navegacao.ConfigurarEtiqueta(); }},
    {"log", [] { TRobo robo; robo.Ok("Defina no Filtro"); TCadastroLog::EditarLog(); }},
    {"contrato", [] { TTorvicContrato::AtivarContrato(1); }},
    {"senha mestra", EditarSenhaMestra},
    {"complemento", [] { TFrmComplementarMemo::Ativar("cliente", "historico", 1); }},
    {"ordem de serviço", [] { GravaSql("insert into os (empresa,numero) values ('A','1')"); TEstoqueSaida("1", "A").Executa(); }},
    {"movimento", [] { GravaSql("insert into venda (recno) values (1)"); Navegacao.AbrirDocumentoVinculado({"Movimento", "1"}); }},
    {"contas", [] { AbreContas({.TipoSelecionado = TTipoTitulo::Receber}); }},
    {"boleto", DasContas("Boleto")},
    {"baixa", DasContas("Baixa")},
    {"recibo", DasContas("Recibo")},
    {"comissão", DasContas("Comissão")},
    {"escolha de empresa", [] { GravaSql("insert into empresa (descricao) values ('Filial')"); MontaEmpresasVisiveis(); Navegacao.EscolheEmpresa({}); }},
};
// clang-format on

bool EhControle(const QWidget* w) {
    // Counts what a user clicks or types into. Scrolling widgets count only if they can take the
    // focus, as a list or a memo does; a mere container with no focus is not a control.
    return qobject_cast<const QAbstractButton*>(w) || qobject_cast<const QLineEdit*>(w) ||
           qobject_cast<const QComboBox*>(w) ||
           (qobject_cast<const QAbstractScrollArea*>(w) && w->focusPolicy() != Qt::NoFocus);
}

/// Nothing scrolls sideways, no field's caption is cut and, scrolled down to, each control shows enough of itself to be
/// read and clicked.
void ConfereControles(QWidget& area) {
    // Laying out one level can post new requests for the levels around it, so several rounds are
    // delivered before anything is measured. Sizes read earlier could be those from before the
    // resize.
    for (int i = 0; i < 4; ++i) QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    auto rolagens = area.findChildren<QScrollArea*>();
    // The search for children leaves out the area itself, which may be the one that scrolls.
    if (auto* propria = qobject_cast<QScrollArea*>(&area)) rolagens << propria;
    for (const auto* rolagem : rolagens) {
        // A maximum of 0 means that the contents fit the width.
        if (rolagem->isVisible()) EXPECT_EQ(rolagem->horizontalScrollBar()->maximum(), 0) << "scrolls sideways";
    }
    for (const auto* rotulo : area.findChildren<QLabel*>()) {
        // A label with a buddy is the caption of a field; other labels are not measured.
        if (!rotulo->buddy() || !rotulo->isVisible()) continue;
        // A caption that wraps has no fixed width to respect, so only its height is asked for. The
        // label passes if growing it to the text's size changes nothing: 80 x 16 with a text of 95
        // x 16 would become 95 x 16 and fail.
        const QSize texto(rotulo->wordWrap() ? 0 : rotulo->sizeHint().width(), rotulo->heightForWidth(rotulo->width()));
        EXPECT_EQ(rotulo->size().expandedTo(texto), rotulo->size()) << rotulo->text().toStdString() << " is cut";
    }
    for (QWidget* controle : area.findChildren<QWidget*>()) {
        // Children that are windows of their own are left out, as their place in this window means
        // nothing.
        if (!EhControle(controle) || !controle->isVisible() || controle->window() != area.window()) continue;
        // The inner part of a compound control, such as the edit line of a combo box, is judged
        // through its parent.
        if (EhControle(controle->parentWidget())) continue;
        // Has to come before the measuring, or whatever lies below the fold would count as hidden.
        RolaAte(controle);
        // Starts as the control's full rectangle in the window's coordinates and is then cut by
        // the rectangle of each ancestor. What remains is the part that no container clips.
        QRect visto(controle->mapTo(area.window(), QPoint()), controle->size());
        for (const QWidget* pai = controle; (pai = pai->parentWidget());) {
            visto &= QRect(pai->mapTo(area.window(), QPoint()), pai->size());
        }
        // At most 30 x 16 has to be seen and never less than 10 x 10. A button of 120 x 24 needs
        // 30 x 16 in view, one of 20 x 20 needs 20 x 16, and one of 8 x 8 fails even when seen
        // whole.
        const QSize minimo = controle->size().boundedTo({30, 16}).expandedTo({10, 10});
        EXPECT_TRUE(visto.width() >= minimo.width() && visto.height() >= minimo.height())
            << controle->metaObject()->className() << " "
            << (controle->objectName() + controle->accessibleName() + controle->property("text").toString())
                   .toStdString();
    }
}

// Controls on a tab that is not current are invisible and would be skipped, so each tab is brought
// up and checked in turn.
void ConfereAbas(QWidget& area) {
    ConfereControles(area);
    for (auto* abas : area.findChildren<QTabWidget*>()) {
        // Counting down leaves the first tab current at the end.
        for (int i = abas->count() - 1; i >= 0; --i) {
            abas->setCurrentIndex(i);
            ConfereControles(*abas);
        }
    }
}

void Confere(QWidget& janela, const QString& nome) {
    SCOPED_TRACE(nome.toStdString());
    // The picture is taken before the checks, which scroll the window and change its tabs.
    SalvaPng(janela, "pequena " + nome);
    // A window manager takes a title bar out of the screen.
    if (janela.isMaximized()) janela.resize(TamanhoMaximo(&janela));
    EXPECT_LE(janela.width(), TamanhoMaximo(&janela).width());
    EXPECT_LE(janela.height(), TamanhoMaximo(&janela).height());
    ConfereAbas(janela);
    // Floating panels are direct children of the window. Those still hidden escape the check
    // above, so each one is shown, measured and hidden again before the next.
    for (QWidget* filho : janela.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
        auto* painel = dynamic_cast<TPainelFlutuante*>(filho);
        if (!painel) continue;
        FormDe(painel)->SemEventosDeFoco([&] { painel->Mostra(); });
        // The panel's title becomes part of a file name, where a slash would be read as a folder.
        SalvaPng(janela, "pequena " + nome + " - " + painel->Titulo()->text().remove('/'));
        ConfereControles(*painel);
        painel->Esconde();
    }
}

// Supplies the few records that the windows need and the visit that opens a window, measures it
// and notes its class. The notes build up in vistas_ through all the visits of one test, and
// EveryWindowFits reads them at the end to find a window that nobody opened.
class TelaPequena : public TTesteDoPrograma {
protected:
    TelaPequena() {
        // The login comes first because the windows are opened as a logged-in user.
        AbreComoAna();
        GravaSql("insert into cliente (fantasia,nome,empresa,cpf) values ('ACME','ACME','Empresa','529.982.247-25')");
        // The bank's name is copied from the bank table instead of being typed, so the two agree.
        // Without a bank of code 341 the statement would insert nothing, and the title below would
        // name an account that does not exist.
        GravaSql(
            "insert into conta (clienteconta,nomebanco,agencia,numeroconta,carteira,nomecedente,cpfcnpj) select "
            "'BANCO',"
            "descricao,'0057','12345-7','109','Firma','11222333000181' from banco where codigo=341 limit 1");
        // The title refers by name to the client ACME and the account BANCO inserted above. It is
        // the row that DasContas marks, and its date of 1 February 2024 makes it overdue on the
        // test's day.
        GravaSql(
            "insert into recpag "
            "(empresa,cliente,documento,tipo,datadocumento,datavencimento,valorprevisto,formapagamento,"
            "clienteconta,tipolancamento) values "
            "('Empresa','ACME','1','2','2024-01-02','2024-02-01',10,'BOLETO','BANCO','NORMAL')");
    }

    // The handler is set before the window opens, because a modal one returns only after the robot
    // is done with it. A window that returns at once is picked up afterwards, from the forms that
    // are new.
    void Visita(const TJanela& janela) {
        SCOPED_TRACE(janela.Nome.toStdString());
        TRobo robo;
        robo.Janela({}, [&](QWidget& aberta) {
            Confere(aberta, janela.Nome);
            // The reference gives the window's real class, not QWidget, since typeid looks at the
            // object itself.
            vistas_ += typeid(aberta).name();
        });
        // The menu and other forms already open must not be taken for the window of this row.
        const std::vector<TForm*> antes = FormsAbertos();
        janela.Abre();
        // One that did not wait is made to, so that the robot gets it as well.
        for (TForm* form : FormsAbertos()) {
            // Skipped once the robot has had its window, as running a form again with no answer
            // left would wait for one.
            if (std::ranges::count(antes, form) == 0 && !robo.Terminou()) form->Executa();
        }
        // Forms that asked to be deleted later are destroyed now, so that they do not linger into
        // the next visit.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    void VisitaOMenu();
    void VisitaAsTabelas();

    /// The names of their classes, run together.
    QString vistas_;
};

// The entries are gathered while each menu is shown and measured, and visited only afterwards, so
// no entry's window disturbs the round of the menus.
void TelaPequena::VisitaOMenu() {
    std::vector<TItemMenu> itens = BarraDeAtalhos();
    itens.pop_back();  // it logs off
    for (const TMenu& menu : Menus()) {
        Escolhe(menu.Titulo);
        Confere(Menu(), "menu " + menu.Titulo);
        itens.insert(itens.end(), menu.Itens.begin(), menu.Itens.end());
    }
    for (const TItemMenu& item : itens) {
        // An entry without an action, or one that reports something lacking, is passed over.
        // EveryEntryOfTheMenuAndTheBarOpensItsWindow is the test that insists on an action.
        if (item.Acao && (!item.Falta || item.Falta().isEmpty())) Visita({item.Rotulo, item.Acao});
    }
    // Logging off comes last, since the visits need a user. It brings back the login page, which
    // is then measured too.
    TrocaUsuario();
    Confere(Menu(), "acesso");
}

// Goes through the table catalogue and opens each entry that has a form, under its method's name.
// The action refers to the loop's entry, which holds because Visita runs it before the loop moves
// on.
void TelaPequena::VisitaAsTabelas() {
    for (const TEntradaTabela& entrada : CatalogoTabelas().Entradas()) {
        if (!entrada.Ficha.isEmpty())
            Visita({entrada.Metodo,
                    [&] { Navegacao.EditarTabela({.Metodo = entrada.Metodo, .Argumento = entrada.Variante}); }});
    }
}

// Works on one settings form for all the pages, at the largest size the screen allows. The page
// names come from the catalogue, so a page added there is measured without a change here.
TEST_F(TelaPequena, EveryPageOfTheSettingsFits) {
    TConfiguracaoGlobal form;
    Ativa(form);
    form.resize(TamanhoMaximo(&form));
    QStringList paginas;
    for (const TNoAjuste& no : CatalogoAjustes().Nos) paginas << no.Paginas;
    for (const QString& nome : paginas) {
        SCOPED_TRACE(nome.toStdString());
        QWidget* pagina = form.Revela(nome);
        // The tabs are built before the picture and the checks, which could not judge the controls
        // of a tab still empty.
        MontaTodasAsAbas(pagina);
        SalvaPng(form, "ajuste " + nome);
        ConfereAbas(*pagina);
    }
}

TEST_F(TelaPequena, TheAccountsFormKeepsRoomForItsTitles) {
    TCprContas contas({.TipoSelecionado = TTipoTitulo::Receber});
    Ativa(contas);
    contas.resize(TamanhoMaximo(&contas));
    const TGrade& grade = contas.Grade();
    // At least four rows must fit, and the wait gives the layout time to settle. The title
    // inserted by the fixture matters here: with no row the row height would be 0, and the
    // condition would hold at any size.
    EXPECT_TRUE(EsperaAte([&] { return grade.viewport()->height() >= 4 * grade.rowHeight(0); }));
}

// Opens everything first and then compares the classes seen with those declared in the sources, so
// a new window without a row makes the test fail. The menu has to be the last round, because it
// ends with the user logged off.
TEST_F(TelaPequena, EveryWindowFits) {
    VisitaAsTabelas();
    for (const TJanela& janela : Janelas) Visita(janela);
    VisitaOMenu();

    // Bases, the menu itself, small notices of progress, a drop-down list, and two that need an outside service.
    const QStringList dispensadas{"TCadastro",   "TVisorRelatorio",     "TCaixaDeAviso",    "TMenuPrincipal",
                                  "TMarketing",  "TJanelaDoTrabalho",   "TTorvicProgresso", "TTransferir",
                                  "TF3ComboSql", "TFrmTelefonesTorvic", "TFrmMestre"};
    // Finds classes that begin a line and derive directly from one of the three bases. One that
    // derives from another window is not matched and needs no row.
    const QRegularExpression classe(R"(\nclass (\w+)(?: final)? : public (?:TForm|TCadastro|TVisorRelatorio)\b)");
    // Source files are read as well as headers, since a window may be declared where it is used.
    for (QDirIterator fontes(TORVIC_FONTES, {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
         fontes.hasNext();) {
        for (const auto& achado : classe.globalMatch(LeArquivo(fontes.next()))) {
            // The length keeps one name from passing for the start of another: TFormAcordo is
            // noted as 11TFormAcordo, which does not contain 5TForm.
            const QString nome = achado.captured(1);
            // A mangled name is preceded by its length.
            EXPECT_TRUE(vistas_.contains(QString::number(nome.size()) + nome) || dispensadas.contains(nome))
                << qPrintable(nome) << " needs a row";
        }
    }
}

}  // namespace
}  // namespace torvic
