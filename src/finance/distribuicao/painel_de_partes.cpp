/*
 * Lets the user type the parts of a total row by row, and enables the run button only when the
 * rows add up to it. `Comando` undoes the procedure or calls `Inicia`, whose derived version hands
 * a model title and the total to `Abre`. From there the events of `linhas_` drive the work: a new
 * row receives `Proposta`, saving passes through `ConfereLinha`, and each save, deletion or cancel
 * recalculates. The sum in `distribuido_` decides the next proposal, whether another row is added
 * and whether the run button is on.
 */
#include "finance/distribuicao/painel_de_partes.h"

#include <QLayout>

#include "common/chaves/interruptores.h"
#include "common/dialogs/f3.h"
#include "common/tabelas/listas.h"
#include "core/janelas/ajuda.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/contas/dados/recusas.h"
#include "finance/contas/pesquisas.h"
#include "finance/distribuicao/partes.h"
#include "finance/titulos/datas.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {

TPainelDePartes::TPainelDePartes(TMesaDeContas& mesa, const TProcedimento& procedimento)
    : TPainelDeLinhas(mesa, procedimento.Titulo, procedimento.Nome, procedimento.Abandono),
      procedimento_(procedimento) {
    // The fields must exist before `LigaLinhas`, which looks some of them up by name.
    DefineCamposDasPartes(linhas_, procedimento.ComPagamento);
    MontaTela();
    LigaLinhas();
    LigaTeclas();
    LigaListas();

    const auto atualizaDica = [this] {
        mesa_.Botao(procedimento_.Comando)
            ->setToolTip(OfereceDesfazer() ? procedimento_.DicaDeDesfazer : procedimento_.Dica);
    };
    // The same button does or undoes, so its hint is renewed both when another title becomes
    // current and when the current one is saved.
    mesa.RecPag().DepoisDeMover += atualizaDica;
    mesa.RecPag().DepoisDeGravar += atualizaDica;
    mesa.Liga(procedimento.Comando, [this] { Comando(); });
}

void TPainelDePartes::MontaTela() {
    barra_->Adiciona(
        "Incluir", "incluir", [this] { IncluiLinha(); }, "Novo Evento (Ins)");
    barra_->Adiciona(
        "&Excluir", "excluir", [this] { ExcluiLinha(); }, "Excluir Evento (Alt + E)");
    barra_->Adiciona(
        "&Salvar", "gravar", [this] { linhas_.Grava(); }, "Salvar evento (Alt + S)");
    barra_->Adiciona(
        "Cance&lar", "cancelar", [this] { linhas_.Cancela(); }, "Desfazer última alteração (Alt + L)");
    Monta({
        Linha({{"Centro de Resultado", principal_}, {"Plano de Contas", secundario_}, {"Conta Corrente", conta_}}),
        Linha({{"Histórico", historico_}, {"Chq / Crt / Bol / Banco / Agência", NCheque}}),
        Linha({Mola(), {"Distribuir", LbDistribuir}, {"Distribuído", LbDistribuido}, {"Restante", LbRestante}}),
    });
    NomeiaTopicos({{principal_, "DistribuirPrincipal"},
                   {secundario_, "DistribuirSecundario"},
                   {conta_, "DistribuirConta"},
                   {historico_, "HistoricoDistribuir"},
                   {NCheque, "NCheque"}});
    conta_->setVisible(procedimento_.ComPagamento);
    NCheque->setVisible(procedimento_.ComPagamento);
    status_->setSizeGripEnabled(false);
    status_->setBackgroundRole(QPalette::Window);
    status_->setAutoFillBackground(true);
    painel_->layout()->addWidget(status_);
}

void TPainelDePartes::LigaLinhas() {
    linhas_.DepoisDeIncluir += [this] {
        PropoeParte(linhas_, Proposta());
        status_->DefineEstado("Inclusão");
    };
    // A new company brings a new choice of account for a part not yet paid, helped by the account
    // of a source of that company, if there is one.
    linhas_["empresa"].AoMudar += [this](TCampo& empresa) {
        // What was paid is in the account that took it.
        if (!procedimento_.ComPagamento || !linhas_["datapagamento"].Vazio()) return;
        TCampo& conta = linhas_["clienteconta"];
        conta = ContaNaEmpresa(FamiliaDoTipo(mesa_.TipoAtual()), conta.Texto(), empresa.Texto(),
                               ContaDaOrigem(empresa.Texto()));
    };
    linhas_.AntesDeGravar += [this] { ConfereLinha(); };
    linhas_.DepoisDeGravar += [this] {
        CalculaRestanteDistribuir();
        status_->DefineEstado("Gravado");
        // The row is already saved at this point, so the refusal only sends the user back to the
        // value. With a total of 100,00, rows of 60,00 and 50,00 stay in the grid, and the run
        // button stays off because 110,00 is not the total.
        if (distribuido_ <= total_) return;
        grade_->SelecionaColuna("valorprevisto");
        Recusa("Valor distribuído maior que o a distribuir !!!", grade_);
    };
    linhas_.DepoisDeExcluir += [this] { CalculaRestanteDistribuir(); };
    linhas_.DepoisDeCancelar += [this] {
        CalculaRestanteDistribuir();
        status_->DefineEstado({});
    };
    // A row in edition is not yet in the sum. Saving, cancelling or deleting recalculates, and
    // that may turn the button on again.
    linhas_.AoMudarEstado += [this] {
        if (linhas_.EmEdicao()) executar_->setEnabled(false);
    };
}

void TPainelDePartes::LigaTeclas() {
    for (QWidget* controle :
         std::initializer_list<QWidget*>{grade_, principal_, secundario_, conta_, historico_, NCheque}) {
        // Insert starts a new row from the grid and from the fields under it; false lets the other
        // keys go on to the control.
        AoTeclar(controle, [this](const TTecla& tecla) {
            status_->EstadoTeclado();
            if (tecla != Qt::Key_Insert) return false;
            IncluiLinha();
            return true;
        });
    }
    for (const Qt::Key tecla : {Qt::Key_F3, Qt::Key_F4, Qt::Key_F5}) {
        AoTeclar(grade_, tecla, [this, tecla] { Pesquisa(tecla); });
    }
    grade_->AoConcluirLinha = [this] { Foco(principal_); };
    // Enter walks from the grid to the centre and on to the history. There the row ends, unless
    // the panel has payment fields, where it ends on leaving `NCheque`.
    AoTeclar(historico_, Qt::Key_Return, [this] { procedimento_.ComPagamento ? Foco(NCheque) : ConcluiLinha(); });
    // A refused row sends the focus to what is wrong; it must not be kept here.
    AoSair(NCheque, [this] {
        // While `ConfereLinha` runs, its own messages and changes of focus may leave this field;
        // the flag keeps that from saving the row a second time.
        if (!conferindo_) Protege([this] { ConcluiLinha(); });
    });
}

void TPainelDePartes::Pesquisa(Qt::Key tecla) {
    const int coluna = grade_->ColunaAtual();
    // The party column answers to F3, F4 and F5, the company and payment form only to F3.
    // Elsewhere the function returns without moving; after a search it goes on to the next column.
    if (grade_->NaColuna("cliente")) {
        linhas_.Descarrega();
        PesquisaParteDistribuida(linhas_["cliente"], mesa_.Visao().Partes(), tecla);
    } else if (tecla == Qt::Key_F3 && grade_->NaColuna("empresa")) {
        PesquisaEmpresa(linhas_["empresa"]);
    } else if (tecla == Qt::Key_F3 && grade_->NaColuna("formapagamento")) {
        linhas_.Descarrega();
        AjudaF3({.Titulo = "Formas de Pagamento",
                 .Tabela = "formapag",
                 .Colunas = {{"Descricao"}},
                 .Largura = 250,
                 .Campo = grade_->CampoAtual()});
    } else {
        return;
    }
    grade_->SelecionaColuna(coluna + 1);
    Foco(grade_);
}

void TPainelDePartes::LigaListas() {
    static constexpr int Linhas = 5;
    // The null test is needed because in SQL a null compared with 'N' is not true, and such rows
    // would drop out of the list.
    const TSql ativo = "ativo<>'N' or ativo is null";
    ComboF3AoEntrar(
        principal_,
        TComboF3{
            .Tabela = "ccustop", .Coluna = "descricao", .Condicao = ativo, .Proximo = secundario_, .Linhas = Linhas});
    // Built at each entry, not once, since the plans offered depend on the centre of the row at
    // that moment.
    ComboF3AoEntrar(secundario_, [this, ativo] {
        // Also without a centre, as in the accounts: sent back to choose one, Enter would never reach the account.
        return TComboF3{.Tabela = "ccustos",
                        .Coluna = "descricao",
                        .Condicao = TSql(ativo).E(PlanosDoCentro(linhas_["custoprincipal"].Texto())),
                        .Proximo = procedimento_.ComPagamento ? static_cast<QWidget*>(conta_) : historico_,
                        .Linhas = Linhas};
    });
}

bool TPainelDePartes::OfereceDesfazer() const {
    return procedimento_.TemDireitoDeDesfazer() && procedimento_.Desfazivel(mesa_.TituloAtual());
}

void TPainelDePartes::Comando() {
    // A user without the right to undo falls through to `Inicia` even on a title already
    // processed, and the checks there decide.
    if (!OfereceDesfazer()) return Inicia();
    if (Confirma(procedimento_.PerguntaDeDesfazer)) {
        mesa_.GravaEFicaNoTitulo();
        // Called for its reconnection, which cannot happen once the undo has opened its
        // transaction.
        DataHoraServidor();
        ComRecusas(mesa_, [this] { procedimento_.Desfaz(mesa_.TituloAtual()); });
    }
    mesa_.Foca();
}

// Model and total are set first because `Inclui` fires the event that asks for `Proposta`. The
// recalculation over the empty rows also has to precede it: it clears the sum of an earlier
// opening, so that the first row proposes the whole total.
void TPainelDePartes::Abre(const TTitulo& modelo, TMoeda total) {
    modelo_ = modelo;
    total_ = total;
    if (procedimento_.ComPagamento) {
        PreencheCombo(conta_, {.Tabela = "conta", .Campo = "clienteconta", .Condicao = "ativa<>'N'"});
    }
    linhas_["cliente"].Rotulo = mesa_.Visao().RotuloParte();
    linhas_.AbreEmMemoria();
    CalculaRestanteDistribuir();
    linhas_.Inclui();
    status_->EstadoTeclado();
    MostraLinhas(1);
}

std::vector<TTitulo> TPainelDePartes::Partes() const {
    std::vector<TTitulo> partes;
    for (const TRegistro& linha : linhas_) partes.push_back(ParteDe(linha));
    return partes;
}

// The model with what is left as its value: of 100,00 with 60,00 already distributed, 40,00 is
// proposed.
TTitulo TPainelDePartes::Proposta() const {
    TTitulo proposta = modelo_;
    proposta.ValorPrevisto = total_ - distribuido_;
    return proposta;
}

// The first source of that company wins; with none the result is empty.
QString TPainelDePartes::ContaDaOrigem(const QString& empresa) const {
    for (const TTitulo& origem : Origens()) {
        if (Iguais(origem.Empresa, empresa)) return origem.ClienteConta;
    }
    return {};
}

void TPainelDePartes::IncluiLinha() {
    // The row in hand is concluded first, so that `distribuido_` includes it when the next line
    // compares. Under the total a new row opens; at the total none does; above it the cursor goes
    // to the value to be corrected.
    linhas_.ConcluiEdicao();
    if (distribuido_ < total_) linhas_.Inclui();
    distribuido_ > total_ ? grade_->SelecionaColuna("valorprevisto") : grade_->SelecionaColuna(1);
    Foco(grade_);
}

void TPainelDePartes::ExcluiLinha() {
    if (linhas_.Vazio()) return;
    // A row never saved is dropped without a question; a saved one asks only if the setting is on.
    if (linhas_.Incluindo() || !ConfigAtiva("confirmaexclusao") || Confirma(", deseja excluir este registro ?")) {
        linhas_.Exclui();
    }
}

void TPainelDePartes::ConcluiLinha() {
    // A refused row aborts here, so no new row is opened over one that is still wrong.
    linhas_.Grava();
    IncluiLinha();
}

void TPainelDePartes::ConfereLinha() {
    // Restored on leaving by any path, including the aborts below; otherwise `NCheque` would stop
    // finishing rows after the first refusal.
    const QScopedValueRollback conferindo(conferindo_, true);
    try {
        ConfereParte(linhas_, mesa_.TipoAtual(), Origens());
    } catch (const TRecusa& recusa) {
        QWidget* controle = Aponta(painel_, recusa);
        Adverte(recusa.what());
        // Going back to a field is not finishing the row, even from its last one.
        mesa_.Janela().SemEventosDeFoco([controle] { Foco(controle); });
        Aborta();
    }
    // Pairs each date column with its member in the title and its own question, so that one loop
    // treats both.
    const std::tuple<const char*, TData TTitulo::*, bool (*)(TData, TData)> datas[] = {
        {"datavencimento", &TTitulo::DataVencimento, ConfirmaVencimento},
        {"datapagamento", &TTitulo::DataPagamento, ConfirmaPagamento}};
    const TTitulo parte = ParteDe(linhas_.Atual());
    for (const auto& [campo, data, confirma] : datas) {
        const bool daOrigem = std::ranges::count(Origens(), parte.*data, data) > 0;
        // Asks only about a date that was changed and that no source has, so saving an untouched
        // row again does not repeat the question. A no puts the cursor on that column and aborts
        // the save.
        if (daOrigem || !linhas_[campo].Alterado() || confirma(parte.*data, DataServidor())) continue;
        grade_->SelecionaColuna(campo);
        mesa_.Janela().SemEventosDeFoco([this] { Foco(grade_); });
        Aborta();
    }
}

void TPainelDePartes::CalculaRestanteDistribuir() {
    TMoeda soma;
    for (const TRegistro& linha : linhas_) soma += linha["valorprevisto"].Moeda();
    // Rounded because it is compared for equality: 33,33 + 33,33 + 33,34 must give exactly 100,00.
    // `total_` is used as received, so it has to arrive rounded already.
    distribuido_ = soma.Arredondada();
    LbDistribuir->setText(Formatada(total_));
    LbDistribuido->setText(Formatada(distribuido_));
    LbRestante->setText(Formatada(total_ - distribuido_));
    DefineCor(LbRestante, {}, distribuido_ == total_ ? Cores::Verde : Cores::Vinho);
    // The second test matters for a total of zero, which an empty grid would otherwise match.
    executar_->setEnabled(distribuido_ == total_ && !linhas_.Vazio());
}

}  // namespace torvic
