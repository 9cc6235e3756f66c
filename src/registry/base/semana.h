#pragma once

#include <array>

#include "platform/dataset/dataset.h"

class QWidget;

/// The weekly hours of staff and professionals, and the days over which they are laid out.
namespace torvic {

struct TDiaDaSemana {
    /// What its columns begin with.
    QString Prefixo;
    QString Nome;
    /// Where its appointment slots are kept.
    QString Tabela;
};

/// From Monday to Sunday.
extern const std::array<TDiaDaSemana, 7> Semana;

const TDiaDaSemana& DiaDaSemana(TData data);

/// Refuses, on the fields `inicio` and `fim`, a missing date and a period that runs backwards or is over a year long.
void ConferePeriodo(TData inicio, TData fim);

/// Refuses a changed time that is not one of the day.
void ConfereHora(const TCampo& campo);

struct TColunaDaSemana {
    /// The column's name after the day's prefix.
    QString Sufixo;
    QString Titulo;
    std::function<QWidget*(const QString& campo)> Controle;
};

struct TTurnoDaSemana {
    QString Titulo;
    std::vector<TColunaDaSemana> Colunas;
};

/// A row of controls for each day, under the titles of the shifts and of their columns.
QWidget* QuadroDaSemana(TDataset& ficha, const std::vector<TTurnoDaSemana>& turnos);

}  // namespace torvic
