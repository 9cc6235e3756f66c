#pragma once

#include "platform/dataset/dataset.h"
#include "reports/relatorio.h"

/// A staff member's time sheet. Hours are counted in whole minutes, as they are shown.
namespace torvic {

struct THorasDoPonto {
    int Previstas = 0;
    int Trabalhadas = 0;
    int Saldo = 0;
    /// Shifts with a single end, which count nothing.
    int Incompletos = 0;
};

/// Of one row of `ponto`. A correction stands in for its punch, a day with a reason owes nothing, and a shift that has
/// not ended yet is not owed. Nor does a day before `cadastro` count, when the member could not punch yet, unless it
/// was corrected. Expected overtime is only noted, since it shows in the balance when worked. But on a day with a
/// reason, such as a holiday, it is what tells the work that is credited from that of a day cut short.
THorasDoPonto HorasDoDia(const TRegistro& dia, TDataHora agora, TData cadastro);

/// "8:25"
QString TextoDeMinutos(int minutos);
/// "+0:25", "-4:00", "0:00"
QString TextoDeSaldo(int minutos);

/// Whether the logged-in user sees every sheet, and corrects them.
bool AdministraPonto();

/// The days of one member and period. Besides the columns of `ponto` they have the texts `dia`, `previsto`, `batidas`,
/// `correcoes`, `extra`, `previstas`, `trabalhadas`, `saldo` and `aviso`. Posting a day stores its corrections,
/// overtime, reason and occurrence and nothing else; a refusal is a `TRecusa`.
class TFolha {
public:
    TFolha();

    /// Creates the days that are missing. One outside the employment is listed only when something was recorded on it.
    void Abre(const QString& apelido, TData inicio, TData fim, TDataHora agora);
    void GravaDia();

    /// "Previstas 24:00   ·   Trabalhadas 16:25   ·   Saldo +0:25"
    QString Totais() const;
    /// With the line that the member signs.
    TLayout Impressa() const;

    TDataset Dias;

private:
    THorasDoPonto HorasDe(const TRegistro& dia) const { return HorasDoDia(dia, agora_, cadastro_); }

    QString apelido_;
    TData inicio_, fim_;
    TDataHora agora_;
    /// The day on which the member was registered.
    TData cadastro_;
};

}  // namespace torvic
