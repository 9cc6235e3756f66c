/*
 * Works out the income statement for a period and two sets of companies, shows it in a grid, and
 * leads from there to a chart, a print and the titles behind a cell. `dre_` holds the statement,
 * and `celulas_` is the copy that the grid displays. Calcula replaces `dre_`, sorts it, has
 * MontaGrid build the copy anew and stores the result in `ultimos`, where the next window finds
 * it. Grid and statement are tied by row number alone, so a change to the lines of `dre_` needs
 * MontaGrid after it.
 */
#include "finance/dre/form_dre.h"

#include <QMenu>

#include "base/mes.h"
#include "common/dialogs/calculadora.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/dre/empresas_guardadas.h"
#include "finance/dre/saidas.h"
#include "platform/maiusculas.h"
#include "platform/texto.h"
#include "platform/widgets/controles/marca_todos.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/relatorio.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

/// The last statement of each user since the program started.
QHash<QString, TDemonstrativo> ultimos;

/// It does not outlive a change of what the user may see.
QString ChaveDoUltimo() {
    // The text of the visibility condition on `recpag` is part of the key. When it changes, the
    // lookup misses the statement stored under the former text and the window opens empty.
    return Variaveis.IdUsuario + ' ' + Visiveis("recpag").Texto();
}

// Sorts a copy, so the order of the session's own list stays as it was.
QStringList Empresas() {
    QStringList empresas = Variaveis.EmpresaVisivel;
    empresas.sort();
    return empresas;
}

/// With none kept, all are ticked.
void PreencheEmpresas(TListaMarcavel* lista, const QStringList& guardadas) {
    lista->DefineItens(Empresas(), guardadas.isEmpty());
    for (const QString& empresa : guardadas) lista->Marca(empresa);
}

/// Closed companies are not offered, but with all the others ticked their months stay in the firm's year.
QStringList Contadas(const TListaMarcavel* lista) {
    QStringList empresas = lista->Marcados();
    // A partial choice is taken literally: closed companies join only when the whole list is
    // ticked.
    if (!lista->TodosMarcados()) return empresas;
    for (const QString& fechada : LeSql("select descricao from empresa where ativo='N'").Textos()) {
        // The query does not look at who asks, so companies hidden from this user are dropped
        // here. The comparison ignores case, or a name stored in another case would enter twice.
        if (!EmpresaOculta(fechada) && !empresas.contains(fechada, Qt::CaseInsensitive))
            empresas << EmMaiusculas(fechada);
    }
    return empresas;
}

/// A statement may be older than the rename of a company.
TPedidoDre ComNomesAtuais(TPedidoDre pedido) {
    AtualizaAlcance();
    // The request came in by value, so the names change in this copy and the statement it was
    // taken from keeps its own.
    for (QStringList* empresas : {&pedido.EmpresasReceita, &pedido.EmpresasDespesa})
        std::ranges::transform(*empresas, empresas->begin(), NomeAtualDaEmpresa);
    return pedido;
}

// Gives the date of a valid field. Otherwise ValidaData gets the text and the label for its
// message, and FocoEAborta must leave by other means than a return, since no value follows it.
TData LeData(TEditData* edit, const QString& rotulo) {
    if (edit->Valida()) return edit->Data();
    ValidaData(edit->Texto(), rotulo, edit);
    FocoEAborta(edit);
}

}  // namespace

TGraficoDre::TGraficoDre(TDadosGrafico dados)
    : TForm("DRE - Demonstrativo do resultado do exercício", "GraficoDre"), Grafico1(new TGrafico(std::move(dados))) {
    setWindowFlag(Qt::WindowStaysOnTopHint);
    Monta({{Grafico1, 1}});
    DefineTamanho(820, 520);
    Rodape()->Adiciona(
        "&Total", "calculadora", [] { AbreCalculadora(false); }, "Calculadora");
    Rodape()->Adiciona(
        "&Preview", "preview", [this] { PreviewClick(); }, "Imprimir ou gravar o gráfico");
    Rodape()->AdicionaSaida();
}

void TGraficoDre::PreviewClick() {
    constexpr double Borda = 10;
    TDocumento documento{.Titulo = "Gráfico do DRE", .Papel = PapelA4.transposed()};
    TQuadro folha;
    // The border comes off on both sides, so width and height each lose 20, and the chart is then
    // set 10 in from the left and from the top.
    folha.Junta(DesenhaGrafico(Grafico1->Dados(), documento.Papel - QSizeF(2 * Borda, 2 * Borda)), {Borda, Borda});
    documento.Paginas.push_back({.Operacoes = std::move(folha.Operacoes)});
    close();  // it stays on top, and would cover the pages
    (new TPreImprimeNovo(std::move(documento)))->Mostra();
}

void TFormDre::Abre() {
    RecolheMensageiro();
    AtivaForm(AbreUnico<TFormDre>(), Qt::WindowMaximized);
}

TFormDre::TFormDre() : TForm(TituloDoDre, "FormDre"), dre_(ultimos.value(ChaveDoUltimo())) {
    DataServidor();
    // The proposed period runs from the first of this month to the end of the year: on 15/05/2024
    // it is 01/05/2024 to 31/12/2024.
    DataInicio->DefineData(InicioDoMes(Variaveis.DataHoje));
    DataFim->DefineData({Variaveis.DataHoje.Ano(), 12, 31});
    DataInicio->ComecaPeriodoAte(DataFim);
    MontaBarra();
    descricao_->setContentsMargins(Margem, Espaco, Margem, Espaco);
    DefineCor(descricao_, Cores::Solida, Cores::Branco);
    Monta({descricao_, SortGrid});
    MontaFiltro();
    DefineTamanho(1100, 620);

    auto* menu = new QMenu(this);
    menu->addAction(Icone("contasreceber"), "Acessar financeiro",
                    [this] { Protege([this] { AcessarFinanceiroClick(); }); });
    menu->addAction(Icone("grafico"), "Gráfico", [this] { Protege([this] { GraficoClick(); }); });
    SortGrid->setObjectName("SortGrid");
    SortGrid->SomenteLeitura = true;
    // One menu serves all the cells. The form is its parent and destroys it, so the handler may
    // hold a bare pointer.
    SortGrid->AoClicarCelula = [menu](TCampo&) { menu->popup(QCursor::pos()); };
    SortGrid->AoClicarTitulo = [this](TCampo& campo) { Ordena(SortGrid->IndiceColuna(campo.Nome())); };
    SortGrid->AoPintar = [this](const TRegistro& linha, const TCampo& campo, TCelula& celula) {
        // The painted row is looked up in `dre_` by its number. Lines that are not a result centre
        // are sums, and get the bold type and the background.
        const bool soma = !dre_.Linhas[linha.Linha()].EhCentro();
        celula.Negrito = soma || campo.Nome() == "total";
        if (soma) celula.Fundo = Cores::SomenteLeitura;
        if (campo.EhNumero() && linha[campo].Moeda() < 0) celula.Cor = Cores::Urgencia;
    };
    AoTeclar(SortGrid, Qt::Key_Return, [this] { AcessarFinanceiroClick(); });
    AoTeclar(DataFim, Qt::Key_Return, [this] { BtSigaClick(); });
    MontaGrid();
    Foco(DataInicio);
}

void TFormDre::MontaBarra() {
    QWidget* periodo = Linha({{"&Início", DataInicio}, {"&Fim", DataFim}});
    periodo->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Barra()->Adiciona(periodo);
    Barra()->Adiciona("&Executar", "siga", [this] { BtSigaClick(); });
    Barra()->Adiciona(
        "E&mpresas", "config",
        [this] {
            // The lists are brought up to date before they are seen, so that the user does not
            // tick an outdated name.
            SegueEmpresas();
            PnFiltro->Mostra(CbEmpresaDespesa);
        },
        "Definir Parâmetros do DRE");
    Barra()->Separa();
    Barra()->Adiciona(
        "Fi&nanceiro", "contasreceber", [this] { AcessarFinanceiroClick(); }, "Acessar financeiro (Enter)");
    Barra()->Adiciona(
        "&Gráfico", "grafico", [this] { GraficoClick(); }, "Gráfico da linha");
    Barra()->Adiciona(
        "&Preview", "preview", [this] { BtPreviewClick(); }, "Previsualizar impressão");
    Atalho(Qt::ALT | Qt::Key_T, Barra()->Adiciona(
                                    "Cálculo", "calculadora", [] { AbreCalculadora(); }, "Calculadora ( Alt + T )"));
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída ( Esc )");
}

void TFormDre::MontaFiltro() {
    // The stored choice is read once, when the window is built. Ticks changed later count at the
    // next Executar, but reach the database only through Salvar.
    const TEmpresasGuardadas guardadas = LeEmpresasDoDre();
    PreencheEmpresas(CbEmpresaDespesa, guardadas.Despesa);
    PreencheEmpresas(CbEmpresaReceita, guardadas.Receita);
    PnFiltro = new TPainelFlutuante(this, "Definir empresas");
    PnFiltro->Monta({Linha(
        {ComMarcaTodos("Empresa despesa", CbEmpresaDespesa), ComMarcaTodos("Empresa receita", CbEmpresaReceita)})});
    PnFiltro->Rodape()->Adiciona(
        "&Salvar", "gravar", [this] { BtSalvarFiltroClick(); }, "Guardar esta escolha");
    PnFiltro->Rodape()->AdicionaSaida();
}

/// One may have been added or renamed since the window opened.
void TFormDre::SegueEmpresas() {
    for (TListaMarcavel* lista : {CbEmpresaDespesa, CbEmpresaReceita})
        lista->TrocaItens(Empresas(), NomeAtualDaEmpresa);
}

void TFormDre::MontaGrid() {
    // The grid must let go of the old dataset first, because the next line destroys it.
    SortGrid->Desliga();
    celulas_ = std::make_unique<TDataset>();
    std::vector<TColunaGrade> colunas{{"centro", "Centro Resultado", 30}};
    // The month's text serves as both field name and title. The loop below that fills the cells
    // must build it in the same way to find the field.
    for (const TData mes : dre_.Meses) colunas.push_back({MesAno(mes), MesAno(mes), 12, MascaraMoeda});
    colunas.push_back({"total", "  Total ", 13, MascaraMoeda});
    // The mask decides the type: a column without one is text, the others are numbers.
    for (const TColunaGrade& coluna : colunas)
        celulas_->Acrescenta(coluna.Campo, coluna.Formato.isEmpty() ? TTipoValor::Texto : TTipoValor::Real);

    TDataset& celulas = *celulas_;
    celulas.AbreEmMemoria();
    for (const TLinhaDre& linha : dre_.Linhas) {
        celulas.Inclui();
        celulas["centro"] = linha.Rotulo;
        for (std::size_t i = 0; i < dre_.Meses.size(); ++i) {
            // A month without a value leaves its field unset, which keeps it distinct from a month
            // that adds up to zero.
            if (linha.Valores[i]) celulas[MesAno(dre_.Meses[i])] = *linha.Valores[i];
        }
        celulas["total"] = linha.Total();
        celulas.Grava();
    }
    celulas.Primeiro();
    SortGrid->Liga(celulas, colunas);
    // A statement not yet worked out has an empty start date, and that is the sign for showing the
    // hint instead of the description.
    descricao_->setText(dre_.Pedido.Inicio.Vazia() ? "Escolha o período e clique em Executar"
                                                   : DescricaoDoDre(dre_.Pedido));
}

void TFormDre::Ordena(int coluna) {
    // The exchange stores the new column and gives back the old one. A first click on a column
    // thus sorts upwards, a second click on it downwards, a third upwards again.
    decrescente_ = std::exchange(ordem_, coluna) == coluna && !decrescente_;
    OrdenaLinhas();
    // The grid is still handling the click on a field of the rows that go.
    Depois(this, [=, this] {
        MontaGrid();
        SortGrid->DestacaColuna(SortGrid->Colunas().at(coluna)->Nome());
    });
}

void TFormDre::OrdenaLinhas() {
    if (ordem_ < 0) return;
    const auto chave = [&](const TLinhaDre& linha) -> TValor {
        if (ordem_ == 0) return linha.Centro;
        // Column 0 is the centre, the months follow from 1, and the total is last. With three
        // months, columns 1 to 3 read values 0 to 2 and column 4 takes the total. A month without
        // a value sorts as zero.
        return ordem_ > std::ssize(dre_.Meses) ? linha.Total() : linha.Valores[ordem_ - 1].value_or(0);
    };
    // Receipts and expenses stay above their own subtotals.
    for (const auto genero : {TLinhaDre::TGenero::Receita, TLinhaDre::TGenero::Despesa}) {
        // The range is the first line of the kind plus their count, so lines of one kind must
        // stand together. With none of a kind it is empty and nothing moves.
        const auto inicio = std::ranges::find(dre_.Linhas, genero, &TLinhaDre::Genero);
        std::stable_sort(inicio, inicio + std::ranges::count(dre_.Linhas, genero, &TLinhaDre::Genero),
                         [&](const TLinhaDre& a, const TLinhaDre& b) {
                             // Downwards swaps the two sides instead of negating the result: equal
                             // keys then still compare as false both ways, as the sort requires,
                             // and keep their former order.
                             return decrescente_ ? chave(b).AntesDe(chave(a)) : chave(a).AntesDe(chave(b));
                         });
    }
}

const TLinhaDre& TFormDre::LinhaAtual() const {
    // This refers into `dre_`, so it is void once Calcula assigns a new statement.
    return dre_.Linhas.at(celulas_->Posicao());
}

void TFormDre::Calcula(const TPedidoDre& pedido) {
    DataServidor();
    const TTrabalhoLongo trabalho("Calculando o DRE");
    // A copy, because the next line overwrites the months that it is compared with.
    const std::vector<TData> meses = dre_.Meses;
    dre_ = CalculaDre(pedido, Variaveis.DataHoje);
    // The column that it was sorted by may be another month's now.
    if (dre_.Meses != meses) ordem_ = -1;
    OrdenaLinhas();
    MontaGrid();
    // It is stored after the sort, so a window opened later shows the rows in this order although
    // its own `ordem_` starts at -1. A sort by a click on a title is stored at the next
    // calculation.
    ultimos[ChaveDoUltimo()] = dre_;
}

/// Titles may have been settled or corrected since, perhaps from here.
void TFormDre::Recalcula() {
    // Repeats the request of the statement on screen, not the dates and ticks now in the form, and
    // keeps the sort if the months are the same. Without a statement it does nothing.
    if (!dre_.Meses.empty()) Calcula(ComNomesAtuais(dre_.Pedido));
}

void TFormDre::BtSigaClick() {
    SegueEmpresas();
    // The braces are evaluated from left to right, so a bad start date is reported before a bad
    // end date. Receipts come before expenses here, and since both lists have one type, a swap
    // would compile unnoticed.
    const TPedidoDre pedido{LeData(DataInicio, "a data início"), LeData(DataFim, "a data fim"),
                            Contadas(CbEmpresaReceita), Contadas(CbEmpresaDespesa)};
    // A statement asked for anew comes in its own order, even over the same months.
    ordem_ = -1;
    Calcula(pedido);
    PnFiltro->Esconde();
    Foco(SortGrid);
}

void TFormDre::BtSalvarFiltroClick() {
    // One that opens later is then counted too.
    const auto escolhidas = [](const TListaMarcavel* lista) {
        return lista->TodosMarcados() ? QStringList() : lista->Marcados();
    };
    GravaEmpresasDoDre({.Despesa = escolhidas(CbEmpresaDespesa), .Receita = escolhidas(CbEmpresaReceita)});
    Mensagem({.Texto = ", dados armazenados !!!", .Cor = Cores::Verde});
    PnFiltro->Esconde();
}

void TFormDre::BtPreviewClick() {
    // Recalculated first, so that the print does not carry older figures than the titles have now.
    Recalcula();
    if (dre_.Meses.empty()) return AvisaSemRegistros();
    ImprimeFast(ImpressaoDoDre(dre_, SortGrid));
}

void TFormDre::AcessarFinanceiroClick() {
    const int coluna = SortGrid->ColunaAtual();
    const QString recusa = ", você não pode ver o financeiro de uma célula ";
    Exige(coluna > 0, recusa + "título !!!", SortGrid);
    // The total column comes after the months: with three of them, columns 1 to 3 pass and 4 is
    // refused. Rows that add up centres are refused too, as they have no single centre to list.
    Exige(LinhaAtual().EhCentro() && coluna <= std::ssize(dre_.Meses), recusa + "totalizadora !!!", SortGrid);
    // It may ask, and the statement may go meanwhile.
    TDemonstrativo dre = dre_;
    const TLinhaDre linha = LinhaAtual();
    dre.Pedido = ComNomesAtuais(dre.Pedido);
    // Grid column 1 is the first month, hence the minus one.
    TAberturaDocumento titulos = TitulosDaCelula(dre, linha, dre.Meses.at(coluna - 1));
    titulos.FormChamador = this;
    Navegacao.AbrirDocumentoVinculado(titulos);
    AtivaForm(this, Qt::WindowMaximized);
    // Recalcula links the grid to a new dataset, so the row and the column are noted before it and
    // set again after it.
    const int posicao = celulas_->Posicao();
    Recalcula();
    celulas_->VaiPara(posicao);
    SortGrid->SelecionaColuna(coluna);
}

void TFormDre::GraficoClick() {
    // With no statement there is no current line either, so this test must come before LinhaAtual.
    if (dre_.Meses.empty()) return AvisaSemRegistros();
    (new TGraficoDre(GerarGraficoDre(dre_, LinhaAtual())))->Mostra();
}

}  // namespace torvic
