#pragma once

#include "activities/agenda/semana.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/grade.h"

namespace torvic {

inline constexpr QColor CorDeConfirmada = Cores::Azul;
inline constexpr QColor CorDeConcluida = Cores::VerdeClaro;

/// A week of the agenda: people and times down, Monday to Sunday across.
class TGradeDaSemana : public TGrade {
public:
    TGradeDaSemana();

    /// The week of `dia`, whose column is selected. Keeps the order that the user chose and the current row if it is
    /// still there, and for the same day as before also the column.
    void Exibe(TData dia, std::vector<TLinhaDaSemana> linhas);

    TData Dia() const { return dia_; }
    /// No date before the first week is shown.
    TData Segunda() const { return segunda_; }
    /// The selected column's day, counted from Monday; -1 outside the day columns.
    int DiaAtual() const;
    /// Null when there is no row.
    const TLinhaDaSemana* LinhaAtual() const;
    int TotalDeVisitas() const;

private:
    void MontaPrincipal();
    void DbgAgendaDrawColumnCell(const TRegistro& linha, const TCampo& campo, TCelula& celula) const;

    TData dia_, segunda_;
    std::vector<TLinhaDaSemana> linhas_;
    TDataset agendaTmp_;
    QString ordem_ = "vendedor";
};

}  // namespace torvic
