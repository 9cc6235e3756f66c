/*
 * Turns a rule's refusal into a message, a move of the focus and an abort, and answers questions
 * about the current title.
 */
#include "finance/contas/dados/recusas.h"

#include "core/recusa.h"

namespace torvic {

void ComRecusas(TMesaDeContas& mesa, const TAcao& regra) {
    try {
        // Only TRecusa is caught; another exception goes on to the caller.
        regra();
    } catch (const TRecusa& recusa) {
        Mensagem({.Texto = recusa.what(), .Titulo = recusa.Titulo, .Cor = recusa.Cor});
        mesa.Foca(recusa.Onde);
        Aborta();
    }
}

const TVisao& VisaoDoPagamento(TMesaDeContas& mesa) {
    const TTipoTitulo tipo = mesa.TituloAtual().Tipo;
    return EhQuitado(tipo) ? VisaoDoTipo(tipo) : mesa.Visao();
}

void ExigeSemRateioManual(const TTitulo& titulo, const QString& acao) {
    // A title passes unless both conditions hold: EhDistribuidor and the group RT-.
    Exige(!titulo.EhDistribuidor() || !titulo.NoGrupo("RT-"),
          ", não é possível " + acao + " um lançamento com o rateio [" + titulo.DocumentoAuxiliar +
              "], será necessário desfazer o rateio !!!");
}

}  // namespace torvic
