#include "finance/cobranca/cobranca.h"

#include <QDeadlineTimer>
#include <QWindow>
#include <algorithm>
#include <thread>

#include "common/sessao/alcance.h"
#include "common/titulos/tipo.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/relogio.h"
#include "finance/acordos/form_acordo.h"
#include "finance/cartas/form_carta.h"
#include "finance/cobranca/contatos.h"
#include "finance/cobranca/form_contato.h"
#include "finance/cobranca/listagem.h"
#include "finance/cobranca/pecas.h"
#include "platform/texto.h"
#include "reports/relatorio.h"

namespace torvic {

using namespace std::chrono_literals;

void AbreCobranca() {
    RecolheMensageiro();
    if (auto* aberta = FormAberto<TCobranca>()) return aberta->Retoma();
    auto mesa = std::make_unique<TCobranca>();
    mesa->EditarCobranca({});
    mesa.release()->Mostra();
}

void TCobranca::EditarCobranca(const QString& filtro) {
    Clientes.Fecha();
    LimpaFiltro();
    Busca->DefineTexto(filtro);
    showMaximized();
    Foco(Busca);
    // Many thousands of overdue titles take a while to read, and the window is not to wait for them.
    for (const QDeadlineTimer limite(100ms); !windowHandle()->isExposed() && !limite.hasExpired();) {
        std::this_thread::sleep_for(1ms);
        AtualizaTela();
    }
    AtualizaTela();
    Atualiza();
}

void TCobranca::Retoma() {
    AtivaForm(this, Qt::WindowMaximized);
    emDia_.Mudou();
}

TFiltroDevedores TCobranca::Filtro() const {
    return {.Texto = Busca->Texto(),
            .Empresa = Empresa->currentIndex() > 0 ? Empresa->Texto() : QString(),
            .AtrasoMinimo = AtrasoMinimo->Texto().remove('.').toInt(),
            .RetornoAte = RetornosDeHoje->Marcado() ? hoje_ : TData(),
            .Ordem = static_cast<TOrdemDevedores>(Ordem->currentIndex())};
}

void TCobranca::LimpaFiltro() {
    Busca->Limpa();
    Empresa->setCurrentIndex(0);
    AtrasoMinimo->Limpa();
    RetornosDeHoje->Marca(false);
}

const TDivida* TCobranca::Escolhida() const {
    return Clientes.Vazio() ? nullptr : &dividas_.at(Clientes.Posicao());
}

TFichaDevedor TCobranca::FichaEscolhida() const {
    return Escolhida() ? Escolhida()->Devedor->Ficha : TFichaDevedor();
}

void TCobranca::Le(TMotivo motivo) {
    const TCursorEspera espera;
    hoje_ = DataServidor();
    // One may have been renamed on another workstation, or be kept from the user by now.
    const QString escolhida = NomeAtualDaEmpresa(Empresa->Texto());
    Empresa->DefineItens(QStringList{"Todas"} + Variaveis.EmpresaVisivel);
    Empresa->setCurrentIndex(std::max(0, Empresa->findText(escolhida, Qt::MatchFixedString)));
    // The rows on the screen point into the old list until they are replaced.
    const auto anteriores = std::exchange(devedores_, LeDevedores(hoje_, FichaEscolhida(), Busca->Texto().trimmed()));
    emDia_.Leu();
    Lista(motivo);
}

void TCobranca::Lista(TMotivo motivo) {
    std::optional<TFichaDevedor> cliente;
    if (Escolhida() && motivo != TMotivo::OutraBusca) cliente = FichaEscolhida();
    TFiltroDevedores filtro = Filtro();
    if (motivo != TMotivo::OutroFiltro) filtro.EmAtendimento = cliente;
    const auto anteriores = std::exchange(dividas_, FiltraDevedores(devedores_, filtro));
    auto mesmo = std::ranges::find_if(
        dividas_, [&](const TDivida& d) { return cliente && d.Devedor->Ficha.MesmaPessoa(*cliente); });
    int linha = 0;
    if (motivo == TMotivo::OutrosDados) {
        linha = Clientes.Posicao();
        if (mesmo != dividas_.end()) mesmo = PoeAntesDe(dividas_, mesmo, std::span(anteriores).subspan(linha + 1));
    }
    if (mesmo != dividas_.end()) linha = static_cast<int>(mesmo - dividas_.begin());
    AbreComLinhas(Clientes, static_cast<int>(dividas_.size()), linha);
    MostraTotais();
    for (QAbstractButton* botao : botoesDaLista_) botao->setEnabled(!dividas_.empty());

    const bool ninguemDeve = std::ranges::all_of(devedores_, [](const TDevedor& d) { return d.Titulos.empty(); });
    QWidget* pagina = !dividas_.empty() ? paginaLista_ : ninguemDeve ? paginaSemDebitos_ : paginaSemResultado_;
    if (pagina != paginas_->currentWidget() && paginas_->isAncestorOf(focusWidget())) Foco(Busca);
    const auto mostraPagina = qScopeGuard([&] { paginas_->setCurrentWidget(pagina); });
    MostraEscolhida();
}

void TCobranca::MostraEscolhida() {
    Devedor->Mostra(Escolhida());
    if (Escolhida() && MudouDesdeALeitura(*Escolhida(), hoje_)) emDia_.Mudou();
}

void TCobranca::Procura() {
    const QString numero = Busca->Texto().trimmed();
    if (numero.isEmpty()) return Lista(TMotivo::FiltroLimpo);
    // Whatever wait is given up, or Enter would open another title of that client.
    const auto vaiAoTitulo = qScopeGuard([&] {
        if (!Escolhida()) return;
        const auto& titulos = Escolhida()->Titulos;
        const auto procurado =
            std::ranges::find_if(titulos, [&](const TTituloVencido* titulo) { return titulo->TemNumero(numero); });
        // Otherwise the oldest, and not one that was chosen when he was last at hand.
        Devedor->Titulos.VaiPara(procurado == titulos.end() ? 0 : static_cast<int>(procurado - titulos.begin()));
    });
    Lista(TMotivo::OutraBusca);
    // The title that it found may have been paid since, or the client have none overdue, and Enter would open another.
    if (emDia_.Velho() || FaltaOProcurado(dividas_, numero)) Le(TMotivo::OutraBusca);
}

void TCobranca::MostraTotais() {
    const TTotalVencido total = TotalDasDividas(dividas_);
    const auto mostra = [](QLabel* indicador, const QString& texto) {
        indicador->setText(texto);
        // It never shrinks, or the filters beside it would move at every key.
        indicador->setMinimumWidth(std::max(indicador->minimumWidth(), indicador->sizeHint().width()));
    };
    mostra(totalClientes_, Formatada(dividas_.size(), 0));
    mostra(totalTitulos_, Formatada(total.Titulos, 0));
    mostra(totalValor_, Formatada(total.Valor));
    mostra(totalCorrigido_, Formatada(total.Corrigido));
}

void TCobranca::TeclouEsc() {
    if (Filtro().Descricao().isEmpty()) return TForm::TeclouEsc();
    LimpaFiltro();
    Lista(TMotivo::FiltroLimpo);
    Foco(Busca);
}

void TCobranca::AbreTitulo() {
    ExigeTitulos();
    Navegacao.AbrirDocumentoVinculado(
        {.Tipo = "Financeiro", .Documento = QString::number(Devedor->TituloEscolhido()->Recno), .FormChamador = this});
    Atualiza();
}

void TCobranca::AbreRecebiveis() {
    using enum TTipoTitulo;
    Navegacao.AbrirContas({.Tipos = {Receber, Recebido, Perdido}, .TipoSelecionado = Receber, .FormChamador = this});
    Atualiza();
}

void TCobranca::AbrePagaveis() {
    Navegacao.AbrirContas({.TipoSelecionado = TTipoTitulo::Pagar, .FormChamador = this});
    Atualiza();
}

void TCobranca::ExigeTitulos() const {
    Exige(!Escolhida()->Titulos.empty(), ", este cliente não tem mais títulos vencidos nesta lista !!!");
}

void TCobranca::NovoContato() {
    Exige(!FichaEscolhida().Fantasia.trimmed().isEmpty(), ", informe antes o cliente deste título !!!");
    if (TFormContato(*Escolhida(), Devedor->Titulos.Posicao()).Executa()) ContatosMudaram();
}

void TCobranca::ConcluirContato() {
    // From the agreements, the first press just shows the contacts.
    if (Devedor->Paginas->currentIndex() != 0) return Devedor->Paginas->setCurrentIndex(0);
    const qint64 contato = Devedor->ContatoEscolhido();
    Exige(contato != 0, ", escolha um contato que ainda não esteja no histórico !!!");
    const TData retorno = Devedor->Contatos["retornar"].DataHora().Data;
    if (!Confirma(", conclui o contato \"" + Devedor->Contatos["ocorrencia"].Texto() + "\" com [" +
                  FichaEscolhida().Fantasia + "]" +
                  (retorno.Vazia() ? QString() : ", a retornar em " + Texto(retorno)) + " ?"))
        return;
    if (!ConcluiContato(contato)) Adverte(", este contato já foi concluído por outro usuário !!!");
    ContatosMudaram();
}

void TCobranca::ContatosMudaram() {
    LeRetornos(devedores_);
    Lista(TMotivo::OutrosDados);
}

void TCobranca::ParcelamentoClick() {
    ReleOEscolhido();
    const TDevedor& devedor = *Escolhida()->Devedor;
    const TTituloVencido* titulo = Devedor->TituloEscolhido();
    TFormAcordo(devedor.Ficha, titulo ? titulo->Empresa : CredoraDe(devedor.Ficha)).Executa();
    Atualiza();
}

// What goes to a client must not ask for what was paid since the list was read.
void TCobranca::ReleOEscolhido() {
    const TFichaDevedor cliente = FichaEscolhida();
    Atualiza();
    Exige(Escolhida() && FichaEscolhida().MesmaPessoa(cliente),
          ", este cliente não tem mais títulos vencidos nesta lista !!!");
}

void TCobranca::CartaClick() {
    ReleOEscolhido();
    // Whoever gives up there may have registered letters before.
    TFormCarta(dividas_, *Escolhida()).Executa();
    ContatosMudaram();
}

void TCobranca::ImprimirClick() {
    // Whoever goes round with it asks for what it says.
    Atualiza();
    if (dividas_.empty()) return AvisaSemRegistros();
    PreparaRelatorio(ListagemDeDevedores(dividas_, hoje_, Filtro().Descricao()), {.NomeArquivo = "cobranca"});
}

void TCobranca::ExtratoClick() {
    ReleOEscolhido();
    ExigeTitulos();
    const TFichaDevedor& cliente = Escolhida()->Devedor->Ficha;
    // The search and the returns pick clients, and take no title out of a statement.
    TFiltroDevedores filtro = Filtro();
    filtro.Texto.clear();
    filtro.RetornoAte = {};
    PreparaRelatorio(ExtratoDoDevedor(*Escolhida(), hoje_, filtro.Descricao()),
                     {.NomeArquivo = "extrato", .EmailPendente = cliente.Email, .AssociadoPendente = cliente.Fantasia});
}

}  // namespace torvic
