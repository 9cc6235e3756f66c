/*
 * Lets the user choose a kind of listing, a person and a period, and prepares the report of visits
 * from them.
 */
#include "activities/agenda/painel_impressao.h"

#include "activities/agenda/listagem.h"
#include "activities/agenda/termos.h"
#include "core/mensagem.h"

namespace torvic {

TImpressaoDaAgenda::TImpressaoDaAgenda(TForm* form)
    : TPainelFlutuante(form, "Imprimir Agenda"),
      CbTipoListagem(new TRadio("Listagem", {.Itens = {"Listagem Sintética de Clientes Agendados",
                                                       "Listagem Sintética de Clientes - com observação"}})) {
    CbVendedorImpressao->setObjectName("CbVendedorImpressao");
    Monta({CbTipoListagem, {TermosDaAgenda().Funcionario, CbVendedorImpressao}, periodo_.Monta()});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaImprimirClick(); }, "Executar");
    Rodape()->AdicionaSaida("Saída");
}

void TImpressaoDaAgenda::BtImprimirClick(const TCombo& vendedores, TData segunda) {
    periodo_.Inicio->DefineData(segunda);
    // The last day on show, up to 23:59. TPeriodoDeVisitas::Condicao takes an end as a whole
    // minute, so a visit at 23:59:30 still falls within it.
    periodo_.Fim->DefineDataHora({segunda + (DiasDaSemana - 1), {23, 59}});
    CbVendedorImpressao->DefineItens(vendedores.Itens());
    if (!vendedores.Vazio()) CbVendedorImpressao->DefineTexto(vendedores.Texto());
    Mostra(CbVendedorImpressao);
}

void TImpressaoDaAgenda::SigaImprimirClick() {
    // Read and checked before Esconde, so that a refused date or a missing person leaves the panel
    // open for correction.
    const TPeriodoDeVisitas periodo = periodo_.Periodo();
    Exige(!CbVendedorImpressao->Vazio(), ", é necessário definir o nome do Vendedor !!!", CbVendedorImpressao);
    Esconde();
    // The index is cast as it is, so the radio items must keep the order of TListagemDeVisitas.
    const auto tipo = static_cast<TListagemDeVisitas>(CbTipoListagem->Indice());
    PreparaRelatorio(ListagemDeVisitas(tipo, CbVendedorImpressao->Texto(), periodo), {});
}

}  // namespace torvic
