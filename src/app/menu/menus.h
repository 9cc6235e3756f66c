#pragma once

#include <QString>
#include <vector>

#include "platform/widgets/guarda.h"

/// Every menu of the main window and its shortcut bar, as data.
namespace torvic {

struct TItemMenu {
    QString Rotulo;
    QString Dica;
    /// A name for `Icone`. The pictures "btn/frentedecaixa/<name>1" and "2" of the program folder win over it.
    QString Icone;
    /// The right that it takes; none when empty.
    QString Direito;
    /// Empty for a window that this program does not have, and the button is then grey.
    TAcao Acao;
    /// Says what this computer lacks for it, if anything; the button is then grey, with that as its hint.
    std::function<QString()> Falta = {};
};

struct TMenu {
    QString Titulo;
    QString Icone;
    std::vector<TItemMenu> Itens;
    /// Also shows the five buttons that each workstation sets up for itself.
    bool ComAtalhosDaMaquina = false;
};

/// In the order of the module list.
std::vector<TMenu> Menus();

std::vector<TItemMenu> BarraDeAtalhos();

/// The settings form, at that field of a page of its catalogue if they are given.
void AbreConfiguracao(const QString& pagina = {}, const QString& campo = {});

/// The programs named in this workstation's settings. A button without one opens the place where it is named.
std::vector<TItemMenu> AtalhosDaMaquina();

}  // namespace torvic
