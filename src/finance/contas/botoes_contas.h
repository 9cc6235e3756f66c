#pragma once

#include <map>

#include "finance/contas/visao.h"
#include "platform/widgets/botoes.h"

namespace torvic {

/// The buttons of the accounts form: what they say, where they stand and when they show.
class TBotoesContas {
public:
    /// All but the footer's go into `barra`, the operations on titles in a row of their own.
    explicit TBotoesContas(TBarraBotoes* barra);

    /// For the form to place.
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
