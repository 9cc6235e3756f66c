// How the collection desk is laid out, and what its keys do.

#include <QApplication>
#include <QKeyEvent>
#include <functional>

#include "common/chaves/direitos.h"
#include "common/dialogs/calculadora.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "finance/acordos/acordo.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/contatos.h"
#include "finance/cobranca/pecas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// In the order of `TOrdemDevedores`: the names of the orders, and the column that each one follows.
const QStringList NomesDasOrdens{"Nome", "Maior valor", "Maior atraso", "Retorno"};
// `Filtro()` casts the index of the combo straight to the enum, and a click on a column title goes
// the other way: "dias" is found at 2 and picks "Maior atraso". An order added to one list has to
// be added to the other and to the enum, at the same place.
const QStringList ColunasDasOrdens{"cliente", "corrigido", "dias", "retorno"};

// `Lista` brings this up only when no client that was read has an overdue title. A filter that
// nobody passes leads to the other card.
constexpr char PrimeirosPassos[] =
    "<p align=center>Aqui aparecem os clientes com títulos a receber vencidos. Para começar:</p>"
    "<table cellspacing=8>"
    "<tr><td><b>1.</b></td><td>No menu principal, em <b>Tabelas</b>, cadastre a sua empresa e os clientes.</td></tr>"
    "<tr><td><b>2.</b></td><td>Abra <b>Contas a Receber</b> (Alt + R) e clique em <u>Conta Depósito</u> para cadastrar"
    " a conta do banco.</td></tr>"
    "<tr><td><b>3.</b></td><td>Lance os títulos com essa conta e a forma de pagamento BOLETO.</td></tr>"
    "<tr><td><b>4.</b></td><td>Lá mesmo, emita os boletos e a remessa, e dê baixa pelo retorno do banco.</td></tr>"
    "</table>";

}  // namespace

// The order of the calls matters: `MontaClientes` creates the grid that `MontaPaginas` places,
// that the order handler of `MontaFiltro` highlights and that `LigaTeclas` binds keys to. No
// titles are read here; `EditarCobranca` does that once the window is on the screen.
TCobranca::TCobranca()
    : TForm("Cobrança - Relação de clientes em débito", "Cobranca"),
      Empresa(new TCombo({.Itens = QStringList{"Todas"} + Variaveis.EmpresaVisivel, .Largura = 13})),
      Ordem(new TCombo({.Itens = NomesDasOrdens, .Largura = 12})) {
    MontaBarra();
    MontaClientes();
    MontaPaginas();
    Monta({MontaFiltro(), {paginas_, 1}});
    LigaTeclas();
    Status()->DefineTexto(
        "F3 busca   ·   ↑ ↓ escolhem o cliente   ·   Enter vai aos títulos e abre o escolhido   ·   "
        "Tab muda de lista   ·   Insert novo contato   ·   F5 atualiza   ·   Esc limpa o filtro ou sai");
    DefineTamanho(1300, 700);
}

void TCobranca::MontaBarra() {
    // `acao` is a method of the desk or a lambda that takes the desk by reference.
    const auto botao = [this](const QString& rotulo, const QString& icone, auto acao, const QString& dica) {
        return Barra()->Adiciona(
            rotulo, icone,
            [this, acao] {
                // The next name typed is that of the next call, also when the command was refused or given up.
                const auto novaBusca = qScopeGuard([this] { Busca->selectAll(); });
                std::invoke(acao, *this);
            },
            dica);
    };
    auto* novo = botao("&Novo Contato", "telefone", &TCobranca::NovoContato,
                       "Registrar uma ligação ou visita a este cliente (Insert)");
    auto* concluir = botao("&Concluir", "siga", &TCobranca::ConcluirContato,
                           "Concluir o contato escolhido e passá-lo ao histórico (Alt + C)");
    auto* carta =
        botao("Cart&a", "email", &TCobranca::CartaClick, "Carta de cobrança para o cliente ou para a lista (Alt + A)");
    auto* parcelamento = botao("Parcela&mento", "bordero", &TCobranca::ParcelamentoClick,
                               "Trocar títulos em aberto por um plano de parcelas (Alt + M)");
    Barra()->Separa();
    auto* abrir = botao("Abrir &Título", "vinculo", &TCobranca::AbreTitulo,
                        "Abrir o título escolhido, para dar baixa ou emitir o boleto (Alt + T)");
    botao("Contas a &Receber", "contasreceber", &TCobranca::AbreRecebiveis,
          "Todos os títulos a receber: lançamentos, boletos, remessa e retorno (Alt + R)")
        ->setEnabled(TemDireito("CprVerReceber") || TemDireito("CprVerRecebido"));
    botao("Contas a &Pagar", "contaspagar", &TCobranca::AbrePagaveis,
          "Contas a pagar e os demais tipos de título (Alt + P)")
        ->setEnabled(TemDireito("CprVerPagar"));
    Barra()->Separa();
    // `Lista` enables these while the list has rows and disables them when it is empty. The
    // buttons of the accounts and the refresh stay out, since they need no client.
    botoesDaLista_ = {
        botao("&Imprimir", "imprimir", &TCobranca::ImprimirClick, "Os títulos de todos os clientes da lista (Alt + I)"),
        botao("&Extrato", "preview", &TCobranca::ExtratoClick, "Os títulos do cliente escolhido (Alt + E)"), carta};
    const std::pair<QAbstractButton*, bool> comDireito[] = {{novo, PodeRegistrarContatos()},
                                                            {concluir, PodeRegistrarContatos()},
                                                            {parcelamento, PodeParcelar()},
                                                            {abrir, TemDireito("CprVerReceber")}};
    // A button without permission is disabled here and kept out of `botoesDaLista_`. Inside it,
    // the next `Lista` that finds clients would enable it again.
    for (const auto& [botao, permitido] : comDireito) {
        permitido ? botoesDaLista_.push_back(botao) : PermiteBotao(botao, false);
    }
    Barra()->Separa();
    Atalho(Qt::Key_F5, botao("At&ualizar", "refresh", &TCobranca::Atualiza, "Ler os títulos de novo (F5)"));
    Atalho(Qt::Key_Insert, novo);
    botao(
        "Ca&lculadora", "calculadora", [](TCobranca&) { AbreCalculadora(); }, "Calculadora (Alt + L)");
    Barra()->ADireita();
    // Added without `botao`, so nothing is selected in the search after the window was told to
    // close.
    Barra()->Adiciona(
        "&Saída", "saida", [this] { close(); }, "Fechar a cobrança (Alt + S)");
}

QWidget* TCobranca::MontaFiltro() {
    Busca->setPlaceholderText("Nome, CPF, CNPJ ou nº do título");
    Busca->addAction(Icone("busca"), QLineEdit::LeadingPosition);
    Busca->setMinimumWidth(200);
    AtrasoMinimo->setMaxLength(5);
    AtrasoMinimo->setPlaceholderText("dias");
    RetornosDeHoje->setToolTip("Só os clientes com retorno marcado para hoje, ou atrasado (Alt + H)");
    // An empty description means that the last filter was just taken off, and then the client at
    // hand stays in the list in any case. While some filter remains, he stays only if he passes
    // it, and otherwise the first row is chosen.
    for (TControleDeDados* controle : std::initializer_list<TControleDeDados*>{Empresa, AtrasoMinimo, RetornosDeHoje}) {
        controle->AoAlterar +=
            [this] { Lista(Filtro().Descricao().isEmpty() ? TMotivo::FiltroLimpo : TMotivo::OutroFiltro); };
    }
    Busca->AoAlterar += [this] { Procura(); };
    // The order by name is the plain one and highlights no column. Any change of order goes to the
    // first client, since `OutraBusca` forgets the one at hand: whoever picks the largest debt
    // wants to see it.
    Ordem->AoAlterar += [this] {
        DbgCobranca->DestacaColuna(Ordem->currentIndex() > 0 ? ColunasDasOrdens[Ordem->currentIndex()] : QString());
        Lista(TMotivo::OutraBusca);
    };
    Ordem->setCurrentIndex(0);
    Empresa->setCurrentIndex(0);
    if (Variaveis.EmpresaVisivel.size() < 2) Empresa->hide();

    // On a small screen the totals go to the next line together.
    QWidget* totais = Linha({{Indicador("Clientes", totalClientes_, Cores::Texto), 0},
                             {Indicador("Títulos", totalTitulos_, Cores::Texto), 0},
                             {Indicador("Total vencido", totalValor_, Cores::Solida), 0},
                             {Indicador("Total corrigido", totalCorrigido_, Cores::Urgencia), 0}});
    return Fila({{"Cliente [F3]", Busca, 1},
                 {"Empresa", Empresa, 0},
                 {"Atraso mínimo", AtrasoMinimo, 0},
                 {"Ordem", Ordem, 0},
                 RetornosDeHoje,
                 {totais, 0}});
}

void TCobranca::MontaClientes() {
    // The value is looked up in `dividas_` by row number when the grid asks for it. The number of
    // rows must therefore follow that vector: `Lista` replaces it and then opens `Clientes` with
    // its new size.
    const auto campo = [this](const QString& nome, TTipoValor tipo, auto valor) {
        Clientes.Calcula(nome, tipo,
                         [this, valor](const TRegistro& linha) { return TValor(valor(dividas_.at(linha.Linha()))); });
    };
    campo("recno", TTipoValor::Inteiro, [](const TDivida& d) { return d.Devedor->Ficha.Id; });
    campo("cliente", TTipoValor::Texto, [](const TDivida& d) { return d.Devedor->Ficha.Fantasia; });
    campo("titulos", TTipoValor::Inteiro, [](const TDivida& d) { return d.Total.Titulos; });
    campo("dias", TTipoValor::Inteiro, [](const TDivida& d) { return d.Total.MaiorAtraso; });
    campo("corrigido", TTipoValor::Real, [](const TDivida& d) { return d.Total.Corrigido; });
    campo("retorno", TTipoValor::DataHora, [](const TDivida& d) { return d.Devedor->Retorno; });
    // Walking through the list fills the panel at the right, and also checks whether the titles of
    // the client reached have changed since they were read.
    Clientes.DepoisDeMover += [this] { MostraEscolhida(); };

    DbgCobranca = GradeDeLeitura(Clientes, {{"cliente", "Cliente", 15},
                                            {"titulos", "Títulos"},
                                            {"dias", "Dias"},
                                            {"corrigido", "Corrigido", 0, MascaraMoeda},
                                            {"retorno", "Retornar", 0, "dd/mm hh:nn"}});
    DbgCobranca->setMinimumWidth(396);  // shows the hour of the return
    DbgCobranca->LinhaInteira = true;
    // Changes only what is painted. The name in the record stays blank, so `NovoContato` still
    // refuses a debt without a client.
    DbgCobranca->AoPintar = [](const TRegistro& linha, const TCampo& coluna, TCelula& celula) {
        if (coluna.Nome() == "cliente" && celula.Texto.trimmed().isEmpty()) celula.Texto = "(sem cliente)";
        if (coluna.Nome() == "dias") PintaAtraso(celula, linha[coluna].Inteiro());
        if (coluna.Nome() == "retorno") PintaRetorno(celula, linha[coluna].DataHora());
    };
    // "titulos" is in no order, so a click on it does nothing. "retorno" is at 3 and picks
    // "Retorno". The handler is then called by hand, so a second click on the same title lists
    // again from the first client and does not reverse the order.
    DbgCobranca->AoClicarTitulo = [this](TCampo& coluna) {
        if (!ColunasDasOrdens.contains(coluna.Nome())) return;
        Ordem->setCurrentIndex(static_cast<int>(ColunasDasOrdens.indexOf(coluna.Nome())));
        Ordem->AoAlterar();
    };
}

void TCobranca::MontaPaginas() {
    QPushButton* receber = Botao("Abrir Contas a Receber", "contasreceber", [this] { AbreRecebiveis(); });
    paginaLista_ = Divisao(Qt::Horizontal, {{DbgCobranca, 38}, {Devedor, 62}});
    paginaSemDebitos_ = CartaoDeListaVazia("baixa", "Nenhum cliente em débito", PrimeirosPassos, receber);
    paginaSemResultado_ =
        CartaoDeListaVazia("busca", "Nenhum cliente com este filtro", "Só entram na lista os títulos já vencidos.",
                           Botao("Limpar o filtro (Esc)", "limpar", [this] { TeclouEsc(); }));
    // `Lista` picks the page by its pointer, not by its index, so the order here only decides
    // which one is current before the first reading.
    for (QWidget* pagina : {paginaLista_, paginaSemDebitos_, paginaSemResultado_}) paginas_->addWidget(pagina);
}

void TCobranca::LigaTeclas() {
    const auto aBusca = [this] {
        Foco(Busca);
        Busca->selectAll();
    };
    Atalho(Qt::Key_F3, aBusca);
    // What is typed after a filter is the next client's name.
    for (TCombo* lista : {Empresa, Ordem}) lista->AoEscolher += aBusca;
    AoTeclar(AtrasoMinimo, Qt::Key_Return, aBusca);
    // With Enter in the search this makes two steps: the first goes to the titles, the second
    // opens one. As `Procura` has already put the cursor on the title whose number was typed,
    // typing a number and pressing Enter twice opens that title. With an empty list the focus
    // stays and the text is selected, to be typed over.
    const auto aosTitulos = [this] { Escolhida() ? Foco(Devedor->DbgTitulos) : Busca->selectAll(); };
    AoTeclar(Busca, Qt::Key_Return, aosTitulos);
    AoTeclar(DbgCobranca, Qt::Key_Return, aosTitulos);
    AoDuploClique(DbgCobranca, aosTitulos);
    AoTeclar(Devedor->DbgTitulos, Qt::Key_Return, [this] { AbreTitulo(); });
    AoDuploClique(Devedor->DbgTitulos, [this] { AbreTitulo(); });
    // An agreement changes which titles are open, so the debts and totals at hand no longer hold
    // and all is read again.
    Devedor->Acordos->AoMudarTitulos += [this] {
        Atualiza();
        Busca->selectAll();
    };
    // Swaps 0 and 1, which holds only while the panel has two pages.
    Atalho(Qt::CTRL | Qt::Key_Tab, [this] { Devedor->Paginas->setCurrentIndex(1 - Devedor->Paginas->currentIndex()); });
}

// Returns true when the key was passed on to another control, and false to leave it to the one
// that has the focus.
bool TCobranca::Teclou(const TTecla& tecla) {
    const auto repassa = [&](QWidget* destino) {
        // `sendEvent` delivers at once and does not take the event over, so it may live on the
        // stack. `postEvent` would need one from the heap.
        QKeyEvent evento(QEvent::KeyPress, tecla.Codigo, tecla.Modificadores, tecla.Texto);
        QApplication::sendEvent(destino, &evento);
        return true;
    };
    // The list is walked without leaving the search, and typing where nothing is to be typed starts a new one.
    if (tecla.Controle == Busca) {
        const bool anda =
            tecla == Qt::Key_Up || tecla == Qt::Key_Down || tecla == Qt::Key_PageUp || tecla == Qt::Key_PageDown;
        // Without clients the arrows are not passed on, and the other keys go on being typed in
        // the search.
        return anda && Escolhida() && repassa(DbgCobranca);
    }
    // Ctrl and Alt are left out so that shortcuts such as Alt + C still reach their buttons.
    const bool escreve = !tecla.Texto.isEmpty() && tecla.Texto[0].isLetterOrNumber() &&
                         !(tecla.Modificadores & (Qt::ControlModifier | Qt::AltModifier));
    // A letter typed in a combo is left to it, to pick an item there.
    if (!escreve || dynamic_cast<TCombo*>(tecla.Controle)) return false;
    // A digit belongs to the minimum delay, but a letter typed there starts a search.
    if (tecla.Controle == AtrasoMinimo && tecla.Texto[0].isDigit()) return false;
    Foco(Busca);
    // Selected before the key is passed on, so that it replaces the old text: with "Silva" in the
    // search, an "m" typed in the grid leaves just "m".
    Busca->selectAll();
    return repassa(Busca);
}

}  // namespace torvic
