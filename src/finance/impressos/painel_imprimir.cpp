/*
 * Runs the panel from which the accounts form prints. A print command fills the list with the
 * entries that suit the current view and shows the panel; choosing one closes it, brings the
 * titles up to date and hands them to a routine, a listing of the program or a template of the
 * firm. The rows of CbTipoListagem and the elements of entradas_ correspond by position, so both
 * are rebuilt together. The titles are gathered anew after the list was read again, because
 * positions in RecPag hold only until then.
 */
#include "finance/impressos/painel_imprimir.h"

#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/impressos/arquivo_texto.h"
#include "finance/impressos/fatura.h"
#include "finance/impressos/pedidos.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/repetidos.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/grade.h"
#include "reports/empresa.h"
#include "reports/impressoras.h"
#include "reports/relatorio.h"

namespace torvic {
namespace {

/// The file of the firm's template that bears that title, if there is one. An inactive row only names a template of the
/// program's that the firm has changed.
std::optional<QString> ModeloDaFirma(const QString& titulo) {
    // The comparison yields 1 or 0, so a template of Financeiro comes before one of another module
    // with the same title, and among equals the lowest recno wins.
    const TResultado modelo =
        LeSql({"select nomeformulario from impressaotipo where tituloformulario=? and ativo='S' "
               "order by modulo='Financeiro' desc,recno limit 1",
               titulo});
    return modelo.Vazio() ? std::nullopt : std::optional(modelo.Valor().Texto());
}

// Leaves the description empty and both flags false, so it serves where only the positions matter.
// Titles outside the filter stay out, as the selection is not asked for.
TTitulosAListar TodaALista(TMesaDeContas& mesa) {
    return {.RecPag = mesa.RecPag(), .Tipo = mesa.TipoAtual(), .ForaDoFiltro = mesa.ForaDoFiltro()};
}

// Asks the database for one row more than the titles that count. With 200 of them the limit
// becomes 201: if 201 rows come back the list is cut, if 200 come back it is complete. Only the
// number of rows matters, hence the constant column and no order. A limit of 0 means none, so
// nothing can be cut.
bool ListaCortada(TMesaDeContas& mesa) {
    TSelecao maisUm = mesa.Lista();
    if (maisUm.Limite == 0) return false;
    maisUm.Colunas = "1";
    maisUm.Ordem = {};
    maisUm.Limite = int(TodaALista(mesa).Posicoes().size()) + 1;
    return LeSql(maisUm.Sql()).Total() == maisUm.Limite;
}

// A data set of a single row, which a template reads under the name Lista.
std::pair<QString, std::shared_ptr<TDados>> DescricaoDaLista(TMesaDeContas& mesa, const TTitulosAListar& titulos) {
    return {"Lista", LinhaUnica({{"contas", mesa.Visao().TituloListagem}, {"filtro", titulos.TituloTerciario()}})};
}

// The callers test nothing after this and rely on Aborta to end the whole action.
void ExigeTitulos(const TTitulosAListar& titulos) {
    if (!titulos.Posicoes().empty()) return;
    AvisaSemRegistros();
    Aborta();
}

}  // namespace

TPainelImprimir::TPainelImprimir(TMesaDeContas& mesa) : TPainelDeContas(mesa, "Imprimir", "PnImprimir") {
    CbTipoListagem->setObjectName("CbTipoListagem");
    CbTipoListagem->setMinimumHeight(250);
    painel_->Monta({CbTipoListagem, Linha({CkApenasSelecionado, Mola(), CkFr3})});
    const auto imprimir = [this] { ImprimirClick(); };
    painel_->Rodape()->Adiciona("&Config", "setup", EscolheImpressoraForm, "Definir qual impressora deve imprimir");
    painel_->Rodape()->Adiciona("&Siga", "siga", imprimir, "Executar ( Alt + S )");
    painel_->Rodape()->AdicionaSaida();
    AoTeclar(CbTipoListagem, Qt::Key_Return, imprimir);
    AoDuploClique(CbTipoListagem, imprimir);
    // Clearing the list reports row -1, for which Escolhida() would throw.
    QObject::connect(CbTipoListagem, &QListWidget::currentRowChanged, painel_, [this](int linha) {
        if (linha >= 0) Protege([this] { CbTipoListagemClick(); });
    });

    mesa_.Liga(TComando::Imprimir, [this] { EscolheImpressao(TModoRelatorio::Visualizar); });
    mesa_.ImprimeDireto = [this] { EscolheImpressao(TModoRelatorio::Imprimir); };
    mesa_.RecPag().DepoisDeAbrir += [this] {
        // Stores the new type and compares the old one with it. Reading the same view again keeps
        // the last choice and the mark; another view drops both, and the next opening starts at
        // the first entry.
        if (std::exchange(tipo_, mesa_.TipoAtual()) == mesa_.TipoAtual()) return;
        CbTipoListagem->clear();
        CkApenasSelecionado->Marca(false);
    };
}

// The entries of the program come first, in the order of the table, then those that exist only as
// templates of the firm.
std::vector<TPainelImprimir::TEntrada> TPainelImprimir::EntradasDe(TTipoTitulo tipo) {
    using enum TTipoTitulo;
    using T = TPainelImprimir;
    const bool receber = tipo == Receber;
    const std::pair<bool, TEntrada> proprias[] = {
        {tipo != NaoPagar, {"Gerar Arquivo TXT", &T::GeraArquivo}},
        {receber, {.Texto = "Fatura", .Rotina = &T::Fatura, .Seleciona = false}},
        {receber, {"Fatura Completa", &T::FaturaCompleta}},
        {true, {.Texto = "Listagem Analítica", .Listagem = TListagem::Analitica}},
        {receber || tipo == Pago || tipo == Recebido,
         {.Texto = "Listagem de Boletos Emitidos", .Listagem = TListagem::BoletosEmitidos}},
        {true, {.Texto = "Listagem Sintética", .Listagem = TListagem::Sintetica}},
        {true, {.Texto = "Listagem Sintética sem quebrar texto", .Listagem = TListagem::SinteticaSemQuebrar}},
        {true, {.Texto = "Listagem Sintética com Histórico", .Listagem = TListagem::ComHistorico}},
        {receber, {.Texto = "Romaneio de Cobrança", .Listagem = TListagem::Romaneio}},
        {tipo != NaoPagar, {"Listagem Fr3", &T::ListagemFr3}},
        {true, {.Texto = "Total por " + RotuloDaParte(tipo).toLower(), .Rotina = &T::TotalPor, .Seleciona = false}},
    };
    std::vector<TEntrada> entradas;
    for (const auto& [oferecida, entrada] : proprias) {
        if (oferecida) entradas.push_back(entrada);
    }
    for (const QString& titulo : LeSql("select tituloformulario from impressaotipo where modulo='Financeiro' and "
                                       "ativo='S' order by tituloformulario")
                                     .Textos()) {
        // A template that bears the title of an entry already there adds no second line. One
        // called "Fatura" gets a line of its own under Pago, where the program does not offer that
        // entry.
        if (std::ranges::count(entradas, titulo, &TEntrada::Texto) == 0) entradas.push_back({titulo});
    }
    return entradas;
}

void TPainelImprimir::EscolheImpressao(TModoRelatorio modo) {
    if (!mesa_.Visao().Oferece(TComando::Imprimir)) return;
    modo_ = modo;
    mesa_.RecPag().ConcluiEdicao();

    // Read before clear(), which resets the current row to -1.
    const int anterior = CbTipoListagem->currentRow();
    CbTipoListagem->clear();
    // Has to precede setCurrentRow, whose signal looks up the chosen entry in entradas_.
    entradas_ = EntradasDe(mesa_.TipoAtual());
    for (const TEntrada& entrada : entradas_) CbTipoListagem->addItem(entrada.Texto);
    // With no earlier choice -1 becomes 0; row 11 becomes 10 if only 11 entries are left. The
    // upper bound cannot fall below 0, since some entries are offered for every type.
    CbTipoListagem->setCurrentRow(std::clamp(anterior, 0, CbTipoListagem->count() - 1));
    Mostra(CbTipoListagem);
}

// Throws when no row is current. The reference holds only until entradas_ is filled again.
const TPainelImprimir::TEntrada& TPainelImprimir::Escolhida() const {
    return entradas_.at(CbTipoListagem->currentRow());
}

void TPainelImprimir::CbTipoListagemClick() {
    // A template of the firm is fed from the selection of the form and not from the marked titles,
    // so the check is not offered for it. Hiding it also makes Titulos() ignore a mark left from
    // another entry.
    CkApenasSelecionado->setVisible(Escolhida().Seleciona && !ModeloDaFirma(Escolhida().Texto));
    CkFr3->setEnabled(Escolhida().Listagem.has_value());
}

// Runs a query at each call, through ListaCortada. The check's own hidden flag is tested and not
// isVisible(), which would also be false once the panel around it is no longer shown.
TTitulosAListar TPainelImprimir::Titulos() const {
    return {mesa_.RecPag(),          mesa_.TipoAtual(),
            mesa_.DescricaoFiltro(), CkApenasSelecionado->Marcado() && !CkApenasSelecionado->isHidden(),
            ListaCortada(mesa_),     mesa_.ForaDoFiltro()};
}

void TPainelImprimir::ImprimirClick() {
    // A copy, so that the steps below do not depend on entradas_.
    const TEntrada entrada = Escolhida();
    const bool apenasSelecionados = Titulos().ApenasSelecionados;
    // Must be taken before the list is read again, which may leave out the current title.
    escolhido_ = mesa_.TituloAtual();
    Fecha();
    DataServidor();
    // A colleague may have settled some since, and nobody is to be asked for what he paid. The full invoice tells by
    // itself of a mark that was lost so.
    if (entrada.Rotina != &TPainelImprimir::FaturaCompleta) mesa_.AtualizaParaImprimir();
    // A marked title may be beyond the first ones.
    if (apenasSelecionados && mesa_.NaoListados() > 0) mesa_.ListaTodos();
    // A routine of the entry's own goes first. Otherwise the "Fast report" mark sends a listing to
    // its template, except the Romaneio, which keeps the program's layout. An entry known only as
    // a template of the firm has neither routine nor listing and passes on to the last step.
    if (entrada.Rotina) {
        (this->*entrada.Rotina)();
    } else if (entrada.Listagem && CkFr3->Marcado() && entrada.Listagem != TListagem::Romaneio) {
        Executa(MontarCprFast(*entrada.Listagem, Titulos()));
    } else if (entrada.Listagem == TListagem::Analitica) {
        Imprime(MontaImpressao(TListagem::Analitica, Titulos()), {.AssociadoPendente = Titulos().Cliente()});
    } else if (entrada.Listagem) {
        return PreparaRelatorio(
            MontaImpressao(*entrada.Listagem, Titulos()),
            {.Modo = modo_, .ControleRetornoRelatorio = &mesa_.Grade(), .AssociadoPendente = Titulos().Cliente()});
    }
    if (const auto modelo = ModeloDaFirma(entrada.Texto)) {
        // Unlike the program's listings, it does not say when the list is cut.
        if (mesa_.NaoListados() > 0) mesa_.ListaTodos();
        Executa({.Modelo = *modelo,
                 .TituloPrincipal = entrada.Texto,
                 .Dados = DadosDoFinanceiro(mesa_.Lista(), mesa_.TipoAtual(), escolhido_),
                 .DadosNomeados = {DescricaoDaLista(mesa_, Titulos())},
                 .Saida = SaidaDaLista(mesa_.Lista(), mesa_.TipoAtual())});
    }
}

void TPainelImprimir::Executa(TPedidoFast pedido) {
    // Replaces what the caller put in these two fields, so that the grid gets the focus back
    // whichever printout was asked for.
    pedido.ControleFoco = pedido.Saida.ControleRetornoRelatorio = &mesa_.Grade();
    ImprimeFast(pedido);
}

// The whole list has to be read before Titulos() is called, or the file would hold only the first
// titles. An empty list stops before a file is written.
void TPainelImprimir::GeraArquivo() {
    mesa_.ListaTodos();
    ExigeTitulos(Titulos());
    const QString arquivo = GeraArquivoTexto(Titulos());
    Mensagem({.Texto = "Arquivo (" + arquivo + ") Gerado na pasta (" + CaminhoPrograma("txt") + ")",
              .Titulo = "Sucesso",
              .Cor = Cores::Verde});
}

void TPainelImprimir::Fatura() {
    mesa_.ListaTodos();
    std::vector<TTitulo> titulos;
    // Goes through the whole list whatever is marked, which is why the entry does not offer the
    // selection.
    for (const int posicao : TodaALista(mesa_).Posicoes())
        titulos.push_back(TTitulo::De(mesa_.RecPag().Registro(posicao)));
    ImprimeFatura(SemRepetidos(std::move(titulos)));
}

void TPainelImprimir::FaturaCompleta() {
    // ImprimirClick does not refresh the list for this entry, so the marks are checked here before
    // the marked titles are used.
    ConfereMarcas(mesa_);
    Executa(GerarFaturaCompleta(TitulosMarcados(), &mesa_.Grade()));
}

void TPainelImprimir::ListagemFr3() {
    const TTitulosAListar titulos = Titulos();
    ExigeTitulos(titulos);
    TSelecao lista = mesa_.Lista();
    // A share counts as repeated only beside its title, which a cut list may lack, and a marked title may have left the
    // filter since.
    if (titulos.ApenasSelecionados || titulos.Cortada) {
        std::vector<qint64> recnos;
        for (const int posicao : titulos.Posicoes())
            recnos.push_back(titulos.RecPag.Registro(posicao)["recno"].Inteiro());
        // Takes the place of the filter: for titles 501 and 740 the condition becomes recno in
        // (501,740). The list of numbers is not empty, since ExigeTitulos has passed. Only the
        // copy of the selection changes, not the one of the form.
        lista.Condicao = {"recno in (?)", recnos};
    }
    lista.Limite = 0;  // a title settled or put off since stays on show, and may be beyond the first ones
    const TDadosEmpresa empresa = TimbreDaEmpresa(titulos.Empresa());
    Executa({.Modelo = "financeiro.fr3",
             .TituloPrincipal = empresa.Nome,
             .TituloSecundario = empresa.Linha2,
             .TituloTerciario = empresa.Linha3,
             .Logo = empresa.Logo,
             .Nome = QString("Relação de lançamentos de ") + mesa_.Visao().TituloListagem,
             .Dados = DadosDoFinanceiro(lista, mesa_.TipoAtual(), escolhido_),
             .DadosNomeados = {DescricaoDaLista(mesa_, titulos)},
             .Saida = {.AssociadoPendente = titulos.Cliente()}});
}

// Works from the selection and its description, not from marked rows.
void TPainelImprimir::TotalPor() {
    Executa(TotalPorParte(mesa_.Lista(), mesa_.TipoAtual(), mesa_.DescricaoFiltro()));
}

}  // namespace torvic
