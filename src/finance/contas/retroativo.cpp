/*
 * Judges a back-dated payment by its age, then by the view's right, and asks for a release last.
 */
#include "finance/contas/retroativo.h"

#include "common/dialogs/liberacao.h"
#include "core/mensagem.h"
#include "finance/contas/visao.h"

namespace torvic {

void ExigeDataLiberada(TTipoTitulo tipo, TData pagamento, TData hoje, const QString& oQue) {
    constexpr int DiasLivres = 5;
    // Five days back still pass, six do not; `Nenhum` has to leave here because `VisaoDoTipo`
    // throws for it.
    if (pagamento.Vazia() || hoje - pagamento <= DiasLivres || tipo == TTipoTitulo::Nenhum) return;
    const TVisao& visao = VisaoDoTipo(tipo);
    if (Liberado(visao.Direitos.Retroativo)) return;
    if (!SolicitaLiberacao({.Titulo = "Data Retroativa",
                            .Chave = visao.Direitos.Retroativo,
                            .TextoLog = visao.RotuloRetroativo + oQue})) {
        Aborta();
    }
}

}  // namespace torvic
