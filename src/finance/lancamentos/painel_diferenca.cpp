/*
 * Lets the user choose where a payment's difference is posted, and saves that posting along with
 * the title. The desk enters through the Diferenca hook set in the constructor, which resets the
 * fields and shows the panel. The fields themselves hold the answer, and Destino() reads them
 * afresh for the list conditions, the checks and the posting. Siga checks first, then builds the
 * posting, then saves both in one Grava call.
 */
#include "finance/lancamentos/painel_diferenca.h"

#include "common/dialogs/f3.h"
#include "common/tabelas/listas.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "finance/contas/dados/taxa_do_titulo.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// The open types make the upper row, each above its settled one.
const TOpcoesRadio& Tipos() {
    // Itens and Valores are parallel: three columns put code 1 above 3, 2 above 4 and 5 above 6.
    // Diferenca pairs them by index too, so a new type must go at the same place in both.
    static const TOpcoesRadio tipos{
        .Itens = {"A Pagar", "A Receber", "Comissão Pagar", "Pago", "Recebido", "Comissão Paga"},
        .Valores = {"1", "2", "5", "3", "4", "6"},
        .Colunas = 3,
    };
    return tipos;
}

}  // namespace

TPainelDiferenca::TPainelDiferenca(TMesaDeContas& mesa)
    : TPainelDeContas(mesa, " Indique onde lançar a diferença ", "Pndiferenca"),
      tipo_(new TRadio("Lançar em", Tipos())) {
    DefineFonte(DfDiferenca, true, 16);
    DefineCor(DfDiferenca, {}, Cores::Vinho);
    DfDiferenca->setAlignment(Qt::AlignCenter);
    painel_->setMinimumWidth(560);
    painel_->Monta({
        DfDiferenca,
        tipo_,
        Linha({{"Centro de Resultado", DfPrincipal}, {"Plano de Contas", DfSecundario}}),
        Linha({{"Tipo de Lançamento", DfTipoLancamento},
               {"Conta Corrente", DfContaCorrente},
               {"Vencimento", DfDataVencimento}}),
    });
    painel_->Rodape()->Adiciona("&Siga", "siga", [this] { SigaDiferencaClick(); });
    painel_->Rodape()->AdicionaSaida();
    NomeiaTopicos({{DfPrincipal, "DfPrincipal"},
                   {DfSecundario, "DfSecundario"},
                   {DfTipoLancamento, "DfTipoLancamento"},
                   {DfContaCorrente, "DfContaCorrente"},
                   {DfDataVencimento, "DfDataVencimento"}});

    tipo_->AoAlterar += [this] { MudouTipo(); };
    ListaAoEntrar(DfPrincipal, "ccustop", DfSecundario);
    ListaAoEntrar(DfSecundario, "ccustos", DfTipoLancamento);
    AoTeclar(DfDataVencimento, Qt::Key_Return, [this] { SigaDiferencaClick(); });
    mesa.Diferenca = [this](TMoeda valor) { Diferenca(valor); };
    // The exchange is evaluated first, so any key on the grid clears the flag, but the handler
    // answers true for Esc alone. After an arrow key, a later Esc is an ordinary one again.
    AoTeclar(&mesa.Grade(),
             [this](const TTecla& tecla) { return std::exchange(fechouSozinho_, false) && tecla == Qt::Key_Escape; });
}

void TPainelDiferenca::ListaAoEntrar(TEdit* edit, const QString& tabela, QWidget* proximo) {
    // The condition is built from what the panel shows when the lambda runs, not when it is set
    // up. The table name is captured by copy, as the reference would not outlive this call.
    ComboF3AoEntrar(edit, [this, tabela, proximo] {
        return TComboF3{.Tabela = tabela,
                        .Coluna = "descricao",
                        .Condicao = ServeParaADiferenca(tabela, Destino()),
                        .Proximo = proximo,
                        .Linhas = 9};
    });
}

void TPainelDiferenca::Diferenca(TMoeda valor) {
    DfDiferenca->setText(EmMoeda(valor));
    // An account with null in either column is left out as well, since the comparison is then not
    // true.
    PreencheCombo(DfContaCorrente,
                  {.Tabela = "conta", .Campo = "clienteconta", .Condicao = "tipo<>'I' and ativa<>'N'"});
    // Not that of the difference before this one.
    DfContaCorrente->DefineTexto(mesa_.TituloAtual().ClienteConta);
    DfTipoLancamento->DefineTexto(Lancamento::Normal);
    DfTipoLancamento->setEnabled(Concedido(mesa_.Visao().Direitos.TipoLancamento));
    for (TEdit* edit : std::initializer_list<TEdit*>{DfDataVencimento, DfPrincipal, DfSecundario}) edit->Limpa();

    // The first type offered is preselected below, so this list must hold at least one.
    const std::vector<TTipoTitulo> oferecidos = TiposDaDiferenca(mesa_.TipoAtual(), mesa_.TituloAtual());
    for (int i = 0; i < Tipos().Valores.size(); ++i) {
        tipo_->Item(i)->setEnabled(std::ranges::count(oferecidos, TipoDoCodigo(Tipos().Valores[i])) > 0);
    }
    tipo_->DefineTexto(CodigoDoTipo(oferecidos.front()));
    MudouTipo();
    Mostra(DfPrincipal);
}

void TPainelDiferenca::Abandona() {
    Fecha();
    Adverte(" o lançamento da diferença foi abortado, o evento não foi realizado, verifique !!!");
}

TTipoTitulo TPainelDiferenca::TipoEscolhido() const {
    return TipoDoCodigo(tipo_->Texto());
}

// Choosing Pago or Recebido also empties the hidden date and both cost fields, so that nothing
// typed for another type reaches Destino(). Going back to an open type finds them blank.
void TPainelDiferenca::MudouTipo() {
    const bool fechado = TipoEscolhido() == Pago || TipoEscolhido() == Recebido;
    DfDataVencimento->setVisible(!fechado);
    if (!fechado) return;
    for (TEdit* edit : std::initializer_list<TEdit*>{DfDataVencimento, DfPrincipal, DfSecundario}) edit->Limpa();
}

TDestinoDaDiferenca TPainelDiferenca::Destino() const {
    return {.Tipo = TipoEscolhido(),
            .CustoPrincipal = DfPrincipal->Texto(),
            .CustoSecundario = DfSecundario->Texto(),
            .Conta = DfContaCorrente->Texto(),
            .Vencimento = DfDataVencimento->Data(),
            .TipoLancamento = DfTipoLancamento->Texto()};
}

// Returns nothing, so a refusal can stop SigaDiferencaClick only by leaving through an exception.
// The due date is checked just for types that are not settled, and against the server's date, not
// the workstation's.
void TPainelDiferenca::ConfereDestino() const {
    RecusandoEm(painel_, [this] { ConfereClassificacao(mesa_.TipoAtual(), Destino()); });
    if (!EhQuitado(TipoEscolhido())) {
        ValidaData(DfDataVencimento->Texto(), "a data de Vencimento", DfDataVencimento);
        if (!ConfirmaVencimento(DfDataVencimento->Data(), DataServidor())) FocoEAborta(DfDataVencimento);
    }
    Exige(!DfContaCorrente->Vazio(), "Conta corrente não pode ficar em branco !!!", DfContaCorrente);
}

void TPainelDiferenca::SigaDiferencaClick() {
    ConfereDestino();
    const auto lancamento = LancamentoDaDiferenca(mesa_.TipoAtual(), mesa_.TituloAtual(), Destino());
    GravaComOTitulo(lancamento);
    Fecha();
    if (!lancamento.Aviso.isEmpty()) Mensagem({.Texto = lancamento.Aviso, .Cor = Cores::Verde});
}

void TPainelDiferenca::GravaComOTitulo(const TLancamentoDaDiferenca& lancamento) {
    TDataset& recPag = mesa_.RecPag();
    std::vector<std::pair<QString, TValor>> trocas;
    if (recPag["numeroprotocolo"].Vazio()) trocas.emplace_back("numeroprotocolo", "D");
    if (lancamento.DivideOTitulo) {
        trocas.emplace_back("tipolancamento", Lancamento::Distribuidor);
        trocas.emplace_back("tipo", CodigoDoTipo(TipoQuitado(mesa_.TituloAtual().Tipo)));
    }
    // The rules, which would keep these, do not run.
    if (const auto comTaxa = ValorComTaxaDigitado(recPag, mesa_.TituloAtual()); comTaxa && lancamento.DivideOTitulo)
        trocas.emplace_back("valorcomtaxa", *comTaxa);
    if (lancamento.DivideOTitulo && recPag.Incluindo()) {
        trocas.emplace_back("valororiginal", recPag["valorprevisto"].Valor());
        trocas.emplace_back("datacompetencia", recPag["datavencimento"].Valor());
    }
    // A difference counts in its title's account, wherever it was posted. What is given back may leave from another.
    const TTitulo titulo = mesa_.TituloAtual();
    const QString conta = DfContaCorrente->Texto();
    // Asked before anything is written to the dataset, so leaving at this point changes nothing in
    // the title.
    if (lancamento.DivideOTitulo && lancamento.Titulos.back().NovoVinculo.Como == TParentesco::Diferenca &&
        !Iguais(titulo.ClienteConta, conta) &&
        ConfirmaOuVolta(", este pagamento, de " + EmMoeda(titulo.ValorReal) + ", entra em [" + titulo.ClienteConta +
                        "], e a diferença entra junto. Deseja passar tudo a [" + conta + "] ?")) {
        trocas.emplace_back("clienteconta", conta);
    }
    // A second call puts the earlier values back.
    const auto troca = [&] {
        // Each pass swaps the field with the stored value, which is how the second undoes the
        // first. A field may therefore appear only once in the list: set from 0 to 1 and then to
        // 2, it would come back as 1.
        const auto semEventos = recPag.SuspendeEventos();
        for (auto& [campo, valor] : trocas) recPag[campo] = std::exchange(valor, recPag[campo].Valor());
    };
    troca();
    try {
        mesa_.Grava({.ComRegras = !lancamento.DivideOTitulo,
                     .Junto = [&](const TTitulo& pago) { LancaDiferenca(pago.Recno, lancamento); }});
    } catch (...) {
        // The title must not stay marked as dealt with; and if its edit is over, there is nothing left to post.
        if (recPag.EmEdicao()) {
            // The panel stays open with the title as it was before Siga, so the user can correct
            // the fields and try again.
            troca();
        } else {
            Fecha();
            fechouSozinho_ = true;
        }
        // Rethrown so that SigaDiferencaClick does not go on to show the notice of a posting that
        // failed.
        throw;
    }
}

}  // namespace torvic
