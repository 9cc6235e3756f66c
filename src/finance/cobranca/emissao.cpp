/*
 * Numbers and records the slips of the marked titles, or of the whole list when there are no
 * marks, and then opens the slip window.
 */
#include "finance/cobranca/emissao.h"

#include "core/mensagem.h"
#include "finance/cobranca/boleto_bancario.h"
#include "finance/cobranca/nosso_numero.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"

namespace torvic {

void BoletoEmitir(const TSelecao& lista) {
    try {
        const TCursorEspera espera;
        GravaBoletos(NumeraBoletos(SemMarcas() ? LeTitulos(lista) : TitulosMarcados()));
    } catch (const TErroSql&) {
        // Caught ahead of TErro, so that a database failure goes on to the caller.
        throw;
    } catch (const TErro& recusa) {
        return Adverte(ParaQt(recusa.what()));
    }
    TBoletoBancario().Executa();
}

TComandoBoleto::TComandoBoleto(TMesaDeContas& mesa) {
    mesa.Liga(TComando::Boleto, [&mesa] {
        mesa.Grava();
        BoletoEmitir(mesa.Lista());
        mesa.Recarrega();
        mesa.Foca();
    });
}

}  // namespace torvic
