/*
 * Shared helpers for the organizer's screens: they hide controls by configuration and open the
 * reference tables. The tables of subjects and priorities check the user's right before going to
 * Navegacao.
 */
#include "activities/organizador/pecas.h"

#include <QAction>
#include <QLineEdit>

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {

QWidget* ConformeChave(const QString& interruptor, QWidget* controle) {
    // It hides but does not show: a control that is already hidden stays so when the switch is on.
    if (!ConfigAtiva(interruptor)) controle->hide();
    return controle;
}

void AbreTabelaPeloIcone(QLineEdit* edit, const QString& dica, TAcao abre) {
    QAction* pasta = edit->addAction(Icone("pasta"), QLineEdit::LeadingPosition);
    pasta->setToolTip(dica);
    Conecta(pasta, &QAction::triggered, std::move(abre));
}

void EditaAssuntos(const QString& assunto) {
    Exige(TemDireito("ostrelaassuntover"),
          ", você não tem direito a ver a tabela de assuntos, fale com seu SUPERVISOR !!!");
    Navegacao.EditarTabela({.Metodo = "EditarAssunto", .Argumento = assunto});
}

void EditaTiposDeAtividade(const QString& tipo) {
    Navegacao.EditarTabela({.Metodo = "EditarIcAtividade", .Posicao = tipo});
}

void EditaPrioridades(QWidget* controle) {
    // The control is handed to the refusal. The table is modal, so a caller may reload its list as
    // soon as this returns.
    Exige(TemDireito("ostrelaprioridadever"), ", Você não tem Direito de Ver a Tabela de Prioridade !!!", controle);
    Navegacao.EditarTabela({.Metodo = "EditarPriori", .Modal = true});
}

}  // namespace torvic
