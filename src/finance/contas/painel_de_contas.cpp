/*
 * Ties a floating panel to the lock on the accounts form: showing it locks the titles, closing it
 * unlocks them and returns to the grid.
 */
#include "finance/contas/painel_de_contas.h"

#include "core/mensagem.h"
#include "db/acesso/se_puder.h"
#include "finance/titulos/marcacao.h"
#include "platform/widgets/grade.h"

namespace torvic {

TPainelDeContas::TPainelDeContas(TMesaDeContas& mesa, const QString& titulo, const QString& nome)
    : mesa_(mesa), painel_(new TPainelFlutuante(&mesa.Janela(), titulo)) {
    painel_->setObjectName(nome);
    painel_->Exclusivo = true;
    // Goes through the virtual `Abandona`, so a derived panel can do its own work when the user
    // gives up.
    painel_->AoFechar = [this] { Abandona(); };
}

void TPainelDeContas::Mostra(QWidget* foco) {
    mesa_.BloqueiaTitulos(true);
    painel_->Mostra(foco);
}

void TPainelDeContas::Fecha() {
    mesa_.BloqueiaTitulos(false);
    mesa_.Janela().SemEventosDeFoco([this] {
        painel_->Esconde();
        mesa_.Grade().SelecionaColuna(1);
        mesa_.Foca();
    });
}

void TPainelDeContas::Conclui(const QString& sucesso) {
    // What was done is stored, and the next opening takes away the marks that stay behind.
    SePuder(DesmarcaTitulos);
    // Closed before the message, so the titles are already unlocked when it appears.
    Fecha();
    Mensagem({.Texto = sucesso, .Titulo = "Sucesso", .Cor = Cores::Verde});
}

}  // namespace torvic
