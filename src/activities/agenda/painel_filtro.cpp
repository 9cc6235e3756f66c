/*
 * Lets the user put together a filter for the agenda in a floating panel. Siga and Cancelar Filtro
 * both go through Aplica, which stores the filter and tells the agenda by AoFiltrar to read it.
 * What is typed has no effect until then.
 */
#include "activities/agenda/painel_filtro.h"

#include "activities/agenda/termos.h"

namespace torvic {

TFiltroDaAgenda::TFiltroDaAgenda(TForm* form)
    : TPainelFlutuante(form, " Filtrar Agenda"), semVendedor_(new TCheck(TermosDaAgenda().SemVendedor)) {
    Monta({Linha({{"Nome Cliente", cliente_, 2}, {"Ramo de Atividade", atividade_, 1}}),
           Linha({{TermosDaAgenda().ColunaVendedor, vendedor_}, semVendedor_}),
           Linha({{"Bairro", bairro_}, {"Cidade", cidade_}, {"Situação", situacao_}}),
           Linha({Grupo("Agendado", {agendado_.Monta()}), Grupo("Visitado", {visitado_.Monta()})})});
    AoTeclar(situacao_, Qt::Key_Return, [this] { Foco(cliente_); });
    Rodape()->AdicionaAEsquerda(Botao("&Limpar Campos", "limpar", [this] { LimparCamposClick(); }));
    Rodape()->Adiciona("&Siga", "siga", [this] { SigaFiltroClick(); });
    // Applies an empty filter but leaves the fields filled, so Siga can bring the same one back.
    Rodape()->Adiciona("&Cancelar Filtro", "cancelar", [this] { Aplica({}); });
    Rodape()->AdicionaSaida();
}

void TFiltroDaAgenda::Aplica(const TFiltroDeVisitas& filtro) {
    // Stored and hidden before the event, because the agenda reads the filter while handling it
    // and gives the grid the focus only when no panel is open.
    filtro_ = filtro;
    Esconde();
    AoFiltrar();
}

void TFiltroDaAgenda::SigaFiltroClick() {
    Aplica({.Vendedor = vendedor_->Texto(),
            .Atividade = atividade_->Texto(),
            .Cliente = cliente_->Texto(),
            .Bairro = bairro_->Texto(),
            .Cidade = cidade_->Texto(),
            .Situacao = situacao_->Texto(),
            .SemVendedor = semVendedor_->Marcado(),
            .Agendado = agendado_.Periodo(),
            .Visitado = visitado_.Periodo()});
}

void TFiltroDaAgenda::LimparCamposClick() {
    // The search goes down into the groups as well, so the periods are cleared too. The filter in
    // use stays as it is.
    for (QWidget* filho : findChildren<QWidget*>()) {
        if (auto* campo = dynamic_cast<TControleDeDados*>(filho)) campo->Limpa();
    }
}

}  // namespace torvic
