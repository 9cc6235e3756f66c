#include "finance/contas/dados/recusas.h"

#include "core/mensagem.h"

namespace torvic {

const TVisao& VisaoDoPagamento(TMesaDeContas& mesa) {
    const TTipoTitulo tipo = mesa.TituloAtual().Tipo;
    return EhQuitado(tipo) ? VisaoDoTipo(tipo) : mesa.Visao();
}

void ExigeSemRateioManual(const TTitulo& titulo, const QString& acao) {
    Exige(!titulo.EhDistribuidor() || !titulo.NoGrupo("RT-"),
          ", não é possível " + acao + " um lançamento com o rateio [" + titulo.DocumentoAuxiliar +
              "], será necessário desfazer o rateio !!!");
}

}  // namespace torvic
