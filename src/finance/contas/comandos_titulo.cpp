/*
 * Carries out what the user orders for the title under the cursor: enter, save, delete, settle,
 * reconcile, mark, or move it to another type. The constructor ties the handlers to buttons,
 * double click and Ctrl + Space, and they work on the dataset shared with TArqPr. A typical
 * handler checks the title, asks, opens the edit, fills fields and saves through the form. A save
 * may stop with an exception while a panel holds the title; Bloqueado then tells that the edit
 * must be left open.
 */
#include "finance/contas/comandos_titulo.h"

#include "common/chaves/interruptores.h"
#include "common/dialogs/calculadora.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/log.h"
#include "db/relogio.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/dados/recusas.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A title just settled is still on the list of open ones, but can no longer be given up. What is being typed may
/// settle it too, so it is saved first.
void ExigeEmAberto(TMesaDeContas& mesa) {
    mesa.GravaEFicaNoTitulo();
    // Checked on the title as it stands after the save, so that a payment typed a moment ago
    // counts.
    Exige(!EhQuitado(mesa.TituloAtual().Tipo), ", este lançamento já foi baixado, retire antes o pagamento !!!");
    TravaComoMostrado(mesa.TituloAtual());
}

}  // namespace

TComandosTitulo::TComandosTitulo(TMesaDeContas& mesa, TArqPr& arqPr)
    : mesa_(mesa), arqPr_(arqPr), dados_(arqPr.RecPag) {
    using C = TComandosTitulo;
    // These need a title under the cursor, so they share the guard against an empty list and the
    // flush of the open cell. Incluir and Cancelar are bound apart: one must work on an empty
    // list, the other has no use for what is still being typed.
    const std::pair<TComando, void (C::*)()> sobreOTitulo[] = {
        {TComando::Gravar, &C::GravarClick},        {TComando::Excluir, &C::ExcluirClick},
        {TComando::Perdido, &C::PerdidoClick},      {TComando::AtivarPerdido, &C::AtivarPerdidoClick},
        {TComando::NaoPagar, &C::BtNaoPagarClick},  {TComando::AtivarNaoPagar, &C::BtAtivarNaoPagarClick},
        {TComando::Conciliado, &C::ConciliarClick}, {TComando::Realizado, &C::BtRealizarClick},
    };
    for (const auto& [comando, acao] : sobreOTitulo) {
        // Command and method are captured by value, as the table is gone when the constructor
        // returns.
        mesa.Liga(comando, [this, comando, acao] {
            if (dados_.Vazio()) return;
            // A date that was refused is still in its cell, and the refusal may have advised to delete the title.
            if (comando != TComando::Excluir) dados_.Descarrega();
            (this->*acao)();
        });
    }
    // Runs for whatever takes the mark off, be it typing or the second double click in DuploClick.
    dados_["conciliado"].AoMudar += [this](TCampo& marca) {
        if (marca.Texto() != "SIM") ConfirmaPagamentoDaMarca();
    };
    // Saved or cancelled, the edit is over, and a payment filled in by its mark must not be asked
    // about in the next one.
    dados_.AoMudarEstado += [this] {
        if (!dados_.EmEdicao()) pagoPelaMarca_.reset();
    };
    mesa.Liga(TComando::Incluir, [this] { IncluirClick(); });
    mesa.Liga(TComando::Cancelar, [this] { CancelarClick(); });
    mesa.Liga(TComando::Calculadora, [] { AbreCalculadora(false); });
    mesa.Liga(TComando::Alterar, [this] {
        dados_.Edita();
        mesa_.Foca("empresa");
    });
    AoDuploClique(&mesa.Grade(), [this] { DuploClick(); });
    // Marks from whatever column the cursor is in, whereas a double click first looks at the
    // column.
    AoTeclar(&mesa.Grade(), Qt::CTRL | Qt::Key_Space, [this] {
        if (dados_.Vazio() || dados_.SomenteLeitura) return;
        mesa_.GravaEFicaNoTitulo();
        AlternaMarca();
    });
}

void TComandosTitulo::IncluirClick() {
    arqPr_.Inclui();
    mesa_.Foca("empresa");
}

void TComandosTitulo::GravarClick() {
    dados_.Edita();
    mesa_.Grava();
}

void TComandosTitulo::CancelarClick() {
    // Read before Cancela, which ends the insertion.
    const bool nova = dados_.Incluindo();
    dados_.Cancela();
    // Whoever only meant to take back an amount types it anew, and the cursor is on another title by then.
    if (nova) mesa_.Foca("cliente");
}

void TComandosTitulo::ExcluirClick() {
    if (!ConfirmaDescarte(dados_)) return;
    // A title still being entered was never stored, so cancelling it is all there is to delete.
    const bool nova = dados_.Incluindo();
    // What is being typed must not decide what may be deleted.
    CancelarClick();
    if (nova) return;
    // Taken after the cancel, so the checks and warnings below rest on the stored values.
    const TTitulo titulo = mesa_.TituloAtual();
    ComRecusas(mesa_, [&] { ExigeExcluivel(titulo); });
    const QString resto = OQueFica(titulo), boletos = AvisoDeBoletos({&titulo, 1});
    QString pergunta = "Deseja excluir este registro ?";
    // A payment cannot be taken back by itself from any other, and a slip's interest would then be owed.
    if (EhQuitado(titulo.Tipo) && !titulo.DiferencaTratada && !titulo.EmGrupoManual() && !titulo.Representa() &&
        titulo.Vinculo.Como != TParentesco::Banco)
        pergunta += "\n\nA conta some junto com a baixa. Para desfazer só a baixa, apague o Pagamento e salve.";
    if (!boletos.isEmpty()) pergunta += "\n\n" + boletos;
    QStringList avisos{OQueNaoVolta(titulo)};
    if (!resto.isEmpty()) {
        avisos << "a exclusão não desfaz o que foi lançado a partir deste registro:\n" + resto +
                      ".\nSe for lançar o mesmo título de novo, exclua também o que está em aberto, e não cobre outra "
                      "vez o que já foi pago ou renegociado.";
    }
    // OQueNaoVolta may have put in an empty text. Left there, it would force the question below
    // and reach ConfirmaOTitulo, which needs a first letter to capitalise.
    avisos.removeAll("");
    // A warning forces the question even with the option off. With the option off and no warning,
    // the title is deleted at once; the notes within the question itself do not force it.
    const bool confirma = !avisos.isEmpty() || ConfigAtiva("confirmaexclusao");
    if (confirma && !ConfirmaOTitulo(avisos << pergunta)) return;
    dados_.Exclui();
    mesa_.Foca("cliente");
}

// The texts become paragraphs, and those after the first must not be empty. When the title is
// named, the caller's own first text moves to second place: "deseja enviar" becomes "Deseja
// enviar".
bool TComandosTitulo::ConfirmaOTitulo(QStringList textos) const {
    // Somebody who has marked others may mean those.
    if (mesa_.NinguemEscolheu() || !TitulosMarcados().empty()) textos.prepend(QualEscolhido(mesa_.TituloAtual()) + ".");
    // The first goes on from the user's name.
    for (QString& texto : textos | std::views::drop(1)) texto[0] = texto[0].toUpper();
    return Confirma(", " + textos.join("\n\n"));
}

void TComandosTitulo::Move(const TMovimento& movimento) {
    // Set before the save, so that the log entry is written when the title is. The movement is
    // copied because a save that waits for a panel may finish after this method has returned.
    arqPr_.AoGravarEstaEdicao = [movimento](const TTitulo& titulo) {
        GravaLog(movimento.Operacao, movimento.Parte + titulo.Cliente + " Valor=" + Formatada(titulo.ValorPrevisto));
    };
    dados_["tipo"] = CodigoDoTipo(movimento.Destino);
    try {
        mesa_.Grava({.ComRegras = movimento.ComRegras});
    } catch (...) {
        // With the difference panel open, the save is only waiting for it.
        if (!arqPr_.Bloqueado) dados_.Cancela();
        throw;
    }
}

void TComandosTitulo::PerdidoClick() {
    ExigeEmAberto(mesa_);
    ExigeSemRateioManual(mesa_.TituloAtual(), "enviar para fundos perdidos");
    // A title due today passes without the question; one due tomorrow gets it. Today is the
    // server's date, not the workstation's.
    if (dados_["datavencimento"].Data() > DataServidor() &&
        !Confirma(", não tem sentido enviar para fundos perdidos um recebimento ainda não vencido, verifique com seu "
                  "supervisor antes de efetuar. Gostaria de enviar mesmo assim ?",
                  "Atenção")) {
        return;
    }
    const TTitulo titulo = mesa_.TituloAtual();
    // Commissions are listed because the move leaves them alone, and the user may have to deal
    // with them.
    const QString boletos = AvisoDeBoletos({&titulo, 1}), comissoes = OQueFica(titulo, {TParentesco::Comissao});
    if (!ConfirmaOTitulo(
            {"deseja enviar este evento para contas não recebidas ( fundos perdido ) ?" +
             (boletos.isEmpty() ? "" : "\n\n" + boletos) +
             (comissoes.isEmpty() ? "" : "\n\nA comissão lançada sobre ele fica como está:\n" + comissoes + ".")})) {
        return;
    }
    // Opened after the last question, so that a No leaves no edit behind. Move expects the edit to
    // be open.
    dados_.Edita();
    Move({TTipoTitulo::Perdido, "Fundos Perdidos Envio", "Cliente="});
}

void TComandosTitulo::AtivarPerdidoClick() {
    if (!ConfirmaOTitulo({"deseja enviar este evento para contas a Receber/Recebida ?"})) return;
    dados_.Edita();
    // The amount paid decides where it returns to: with 150.00 it goes to Recebido, with zero to
    // Receber.
    Move({dados_["valorreal"].Moeda() > 0 ? TTipoTitulo::Recebido : TTipoTitulo::Receber, "Fundos Perdidos Ativado",
          "Cliente="});
}

void TComandosTitulo::BtNaoPagarClick() {
    ExigeEmAberto(mesa_);
    ExigeSemRateioManual(mesa_.TituloAtual(), "deixar de pagar");
    if (!ConfirmaOTitulo({"deseja enviar este evento para contas que não serão pagas ?"})) return;
    dados_.Edita();
    // The false is ComRegras, which the other moves leave at true.
    Move({TTipoTitulo::NaoPagar, "Contas não pagar", "Fornecedor=", false});
}

void TComandosTitulo::BtAtivarNaoPagarClick() {
    if (!ConfirmaOTitulo({"deseja enviar este evento para contas a pagar ?"})) return;
    // Here it is the edit that opens without the rules, while the save in Move keeps them.
    arqPr_.EditaSemRegras();
    Move({TTipoTitulo::Pagar, "Contas não pagas ativada", "Fornecedor="});
}

void TComandosTitulo::PreenchePagamento() {
    if (dados_["valorreal"].Moeda() == 0) dados_["valorreal"] = dados_["valorprevisto"];
    if (dados_["datapagamento"].Nulo()) dados_["datapagamento"] = DataServidor();
}

void TComandosTitulo::ConfirmaPagamentoDaMarca() {
    const TTitulo titulo = mesa_.TituloAtual();
    // The exchange forgets the payment, so the question comes once. Nothing remembered also
    // compares as different, and so does a payment corrected since, say from 100.00 to 90.00; both
    // are left as they are.
    if (std::exchange(pagoPelaMarca_, {}) != std::pair{titulo.DataPagamento, titulo.ValorReal}) return;
    if (Confirma(", a marca preencheu o Pagamento deste lançamento com " + Texto(titulo.DataPagamento) +
                 ". Ele já foi pago ?\n\nNão: ele fica em aberto."))
        return;
    for (const char* campo : {"datapagamento", "valorreal"}) dados_[campo].Limpa();
}

void TComandosTitulo::ConciliarClick() {
    // A title that already has a payment date is just being reconciled, so there is no settlement
    // to confirm.
    if (mesa_.TituloAtual().DataPagamento.Vazia()) mesa_.ConfirmaBaixa();
    arqPr_.EditaSemRegras();
    try {
        PreenchePagamento();
        dados_["conciliado"] = "SIM";
        mesa_.Grava();
    } catch (...) {
        // Unless a panel is waiting for this save, the edit opened above must not stay behind with
        // the mark and payment filled in.
        if (!arqPr_.Bloqueado) arqPr_.CancelaEdicaoIndevida();
        throw;
    }
    mesa_.Foca();
}

void TComandosTitulo::BtRealizarClick() {
    if (mesa_.TituloAtual().DataPagamento.Vazia()) mesa_.ConfirmaBaixa();
    const TTitulo titulo = mesa_.TituloAtual();
    // During an edit the payment on show may be the one being typed, so it is not refused. A
    // stored payment of zero also passes, and gets the expected amount below.
    if (!dados_.EmEdicao() && titulo.Pago() && titulo.ValorReal != 0) {
        // A colleague's payment would pass for the one that is being entered. He may have taken it back since.
        TravaTitulo(titulo);
        Recusa(", este lançamento já foi pago: " + DescricaoDoPagamento(titulo) + " !!!", &mesa_.Grade());
    }
    dados_.Edita();
    PreenchePagamento();
    mesa_.Grava();
}

void TComandosTitulo::DuploClick() {
    if (dados_.Vazio() || dados_.SomenteLeitura) return;
    // On a new title a double click searches the column as F3 does. Where the column has no
    // search, it goes on as below.
    if (dados_.Incluindo() && mesa_.PesquisaNaColuna(Qt::Key_F3)) return;
    // A second double click on the mark takes back the first, which was not posted yet.
    const bool noConciliado = mesa_.Grade().NaColuna("conciliado");
    if (!noConciliado) mesa_.GravaEFicaNoTitulo();
    // Read after the save above, which may have changed the title.
    const TTitulo titulo = mesa_.TituloAtual();
    if (noConciliado) {
        dados_.Edita();
        // Writing NÃO fires the handler set in the constructor, which may ask whether the payment
        // that the mark filled in stands.
        dados_["conciliado"] = titulo.Conciliado ? "NÃO" : "SIM";
        if (titulo.Conciliado || !titulo.DataPagamento.Vazia()) return;
        PreenchePagamento();
        // Read again, as the copy above dates from before the payment was filled in.
        const TTitulo pago = mesa_.TituloAtual();
        pagoPelaMarca_ = {pago.DataPagamento, pago.ValorReal};
    } else if (mesa_.Grade().NaColuna("datapagamento") && titulo.DataPagamento.Vazia()) {
        // The payment is filled in but not saved, so it can still be corrected or cancelled.
        dados_.Edita();
        PreenchePagamento();
    } else {
        AlternaMarca();
    }
}

// Removing a mark asks nothing. Setting one on a distributed title to be paid needs a Yes, and a
// No leaves it unmarked.
void TComandosTitulo::AlternaMarca() {
    const TTitulo titulo = mesa_.TituloAtual();
    const TTipoTitulo atual = mesa_.TipoAtual();
    Exige(atual != TTipoTitulo::NaoPagar,
          "não precisa marcar o registro a ser transferido para contas a pagar basta estar em cima dele e clikar em "
          "(Ativar Pagar) !!!",
          &mesa_.Grade());
    if (atual == TTipoTitulo::Perdido) return;
    if (TituloMarcado(titulo.Recno)) {
        DesmarcaTitulo(titulo.Recno);
    } else if (atual != TTipoTitulo::Pagar || !titulo.EhDistribuido() ||
               Confirma(", Este Evento é do Tipo (DISTRIBUIDO) tem certeza de que quer gerar Cheque / Baixa ?")) {
        // The list may be showing as open a title that another workstation has settled.
        MarcaTitulo(TravaTitulo(titulo).Recno);
    }
    mesa_.MostraMarcas();
}

}  // namespace torvic
