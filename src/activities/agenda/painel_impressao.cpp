#include "activities/agenda/painel_impressao.h"

#include "activities/agenda/listagem.h"
#include "activities/agenda/termos.h"
#include "core/mensagem.h"

namespace torvic {

TImpressaoDaAgenda::TImpressaoDaAgenda(TForm* form)
    : TPainelFlutuante(form, "Imprimir Agenda"),
      cbTipoListagem_(new TRadio("Listagem", {.Itens = {"Listagem Sintética de Clientes Agendados",
                                                        "Listagem Sintética de Clientes - com observação"}})) {
    cbVendedorImpressao_->setObjectName("CbVendedorImpressao");
    Monta({cbTipoListagem_, {TermosDaAgenda().Funcionario, cbVendedorImpressao_}, periodo_.Monta()});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaImprimirClick(); }, "Executar");
    Rodape()->AdicionaSaida("Saída");
}

void TImpressaoDaAgenda::BtImprimirClick(const TCombo& vendedores, TData segunda) {
    periodo_.Inicio->DefineData(segunda);
    periodo_.Fim->DefineDataHora({segunda + (DiasDaSemana - 1), {23, 59}});
    cbVendedorImpressao_->DefineItens(vendedores.Itens());
    if (!vendedores.Vazio()) cbVendedorImpressao_->DefineTexto(vendedores.Texto());
    Mostra(cbVendedorImpressao_);
}

void TImpressaoDaAgenda::SigaImprimirClick() {
    const TPeriodoDeVisitas periodo = periodo_.Periodo();
    Exige(!cbVendedorImpressao_->Vazio(), ", é necessário definir o nome do Vendedor !!!", cbVendedorImpressao_);
    Esconde();
    const auto tipo = static_cast<TListagemDeVisitas>(cbTipoListagem_->Indice());
    PreparaRelatorio(ListagemDeVisitas(tipo, cbVendedorImpressao_->Texto(), periodo), {});
}

}  // namespace torvic
