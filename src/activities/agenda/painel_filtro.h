/*
 * Collects the conditions that narrow down the visits of the agenda. What is typed stays in the
 * controls, apart from the set last applied, which is held in a TFiltroDeVisitas.
 */
#pragma once

#include "activities/agenda/periodo.h"

namespace torvic {

class TFiltroDaAgenda : public TPainelFlutuante {
public:
    explicit TFiltroDaAgenda(TForm* form);

    void FiltroOffClick() { Mostra(cliente_); }
    /// As last applied, whatever was typed since.
    const TFiltroDeVisitas& Filtro() const { return filtro_; }

    TEvento<> AoFiltrar;

private:
    void Aplica(const TFiltroDeVisitas& filtro);
    void SigaFiltroClick();
    void LimparCamposClick();

    TEdit* const vendedor_ = new TEdit({.Maiusculas = true});
    TEdit* const atividade_ = new TEdit({.Maiusculas = true});
    TEdit* const cliente_ = new TEdit({.Maiusculas = true});
    TEdit* const bairro_ = new TEdit({.Maiusculas = true});
    TEdit* const cidade_ = new TEdit({.Maiusculas = true});
    // The empty first item stands for no condition on the state.
    TCombo* const situacao_ = new TCombo({.Itens = {"", "MARCADO", "CONFIRMADO", "CONCLUÍDO"}});
    TCheck* const semVendedor_;
    // Visits can be booked for days to come, but their end lies in the past.
    const TEditsDePeriodo agendado_{TDias::Quaisquer}, visitado_{TDias::Passados};
    TFiltroDeVisitas filtro_;
};

}  // namespace torvic
