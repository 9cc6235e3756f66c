#pragma once

#include "config/global/dados/ajustes.h"
#include "platform/widgets/guarda.h"

class QWidget;

namespace torvic {

/// What the pages of one settings form share.
struct TContextoAjustes {
    TAjustes Dados;

    /// A control whose typed text must be accepted before saving or turning to another tab. `Confere` throws to refuse.
    struct TConferencia {
        QWidget* Controle;
        TAcao Confere;
    };
    std::vector<TConferencia> Conferencias;

    /// A panel with a dataset of its own, which is all that "Salvar" posts while the panel is on show.
    struct TCadastro {
        QWidget* Painel;
        TDataset* Dados;
    };
    std::optional<TCadastro> Cadastro;

    /// A panel that may hold something typed which only `DepoisDeSalvar` stores.
    struct TPendencia {
        QWidget* Painel;
        std::function<bool()> Ha;
    };
    std::vector<TPendencia> Pendencias;

    TEvento<> AoTrocarAba;
    TEvento<> DepoisDeSalvar;
};

/// Runs a guarded action each time that the control's page or tab is entered.
void AoMostrar(QWidget* controle, TAcao acao);

}  // namespace torvic
