#pragma once

#include <map>

#include "finance/contas/visao.h"
#include "platform/widgets/botoes.h"

namespace torvic {

/// The buttons of the accounts form: what they say, where they stand and when they show.
class TBotoesContas {
public:
    /// The buttons of the list and of the edit go into `barra`.
    explicit TBotoesContas(TBarraBotoes* barra);

    /// For the form to place: the operations on titles, and the buttons of the footer.
    QWidget* const Operacoes;
    QWidget* const DoRodape;

    QAbstractButton* Botao(TComando comando) const { return botoes_.at(comando); }
    void Liga(TComando comando, TAcao acao);
    /// While only consulting the history, no button that writes is shown.
    void AplicaVisao(const TVisao& visao, bool consulta);
    void ImagemFiltro(bool ativo, const QString& descricao);

private:
    std::map<TComando, QAbstractButton*> botoes_;
    std::map<TComando, TAcao> acoes_;
};

}  // namespace torvic
