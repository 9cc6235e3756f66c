/*
 * Leads F1 and right clicks on controls to `Navegacao.AbreAjuda`. A right click uses the control's
 * object name as the topic and reads it at that moment, so a name given later still counts.
 */
#include "core/janelas/ajuda.h"

#include <QMenu>

#include "core/navegacao.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

void AbreAjuda(const QString& topico, const QString& arquivo = {}) {
    Navegacao.AbreAjuda(topico, arquivo);
}

void AoBotaoDireito(QWidget* controle, TAcao acao) {
    // Without this policy Qt would not emit the signal connected below.
    controle->setContextMenuPolicy(Qt::CustomContextMenu);
    Conecta(controle, &QWidget::customContextMenuRequested, std::move(acao));
}

}  // namespace

void InstalaAjuda() {
    TForm::Ajuda = [](const QString& topico) { AbreAjuda(topico); };
}

void AjudaPopup(QWidget* controle, const QString& arquivo) {
    AoBotaoDireito(controle, [controle, arquivo] {
        auto* menu = new QMenu(controle);
        // `popup` returns at once, so the menu must outlive this handler; closing frees it, or
        // they would pile up until the control dies.
        menu->setAttribute(Qt::WA_DeleteOnClose);
        Conecta(menu->addAction(Icone("help"), "Ajuda específica em foco"), &QAction::triggered,
                [=] { AbreAjuda(controle->objectName(), arquivo); });
        Conecta(menu->addAction("Ajuda completa"), &QAction::triggered, [=] { AbreAjuda({}, arquivo); });
        menu->popup(QCursor::pos());
    });
}

void SocorroTorvic(QWidget* controle) {
    AoBotaoDireito(controle, [controle] { AbreAjuda(controle->objectName()); });
}

void NomeiaTopicos(std::initializer_list<std::pair<QWidget*, const char*>> controles) {
    for (const auto& [controle, nome] : controles) {
        controle->setObjectName(nome);
        SocorroTorvic(controle);
    }
}

}  // namespace torvic
