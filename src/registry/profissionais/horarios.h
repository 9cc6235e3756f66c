#pragma once

#include "platform/dataset/dataset.h"

/// A professional's week, and the appointment slots that are built from it. A refusal is a `TRecusa`.
namespace torvic {

struct TPeriodoDoDia {
    /// Stands between the day's prefix and "ini", "fim", "int" or "cad" in the names of its columns.
    QString Infixo;
    QString Nome;
};

inline const TPeriodoDoDia PeriodosDoDia[] = {{"man", "Manhã"}, {"tar", "Tarde"}, {"noi", "Noite"}};

/// The conditions that tell a slot with a patient from a free one.
inline constexpr char HorarioMarcado[] = "coalesce(paciente,'')<>''";
inline constexpr char HorarioLivre[] = "coalesce(paciente,'')=''";

/// Refuses changed working hours that lack an end, the interval or a chair, or that end before they start.
void ConfereSemana(const TDataset& ficha);

/// Replaces the free slots of that row of `dentista` in the period, all or nothing, and returns how many it made. A
/// booked slot stays, and takes up one chair of its time.
int GeraHorarios(qint64 recno, TData inicio, TData fim);

/// The professional's slots of one day.
TSelecao HorariosDoDia(const QString& nome, TData dia);

}  // namespace torvic
