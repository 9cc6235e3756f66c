#include "finance/boletos/emissao.h"

#include "common/sessao/alcance.h"
#include "core/mensagem.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"

namespace torvic {

void BoletoEmitir(const TSelecao& lista) {
    BoletoEmitir(SemMarcas() ? LeTitulos(lista) : TitulosMarcados());
}

void BoletoEmitir(const std::vector<TTitulo>& titulos) {
    try {
        const TCursorEspera espera;
        GravaBoletos(NumeraBoletos(titulos));
    } catch (const TErroSql&) {
        throw;
    } catch (const TErro& recusa) {
        return Adverte(ParaQt(recusa.what()));
    }
    TBoletoBancario().Executa();
}

TComandoBoleto::TComandoBoleto(TMesaDeContas& mesa) : mesa_(mesa) {
    mesa.Liga(TComando::Boleto, [this] { BtBoletoClick(); });
}

void TComandoBoleto::BtBoletoClick() {
    ConfereMarcas(mesa_);
    if (SemMarcas()) ConfereListaInteira(mesa_);
    // The titles on show: one just saved stays in sight though the filter leaves it out.
    std::vector<qint64> listados;
    for (const TRegistro& linha : mesa_.RecPag()) listados.push_back(linha["recno"].Inteiro());
    TSelecao lista = mesa_.Lista();
    lista.Condicao = TSql{"recno in (?)", listados}.E(Visiveis("recpag"));
    lista.Limite = 0;
    BoletoEmitir(lista);
    mesa_.Foca();
}

}  // namespace torvic
