#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// Whether the firm's professionals are doctors rather than dentists.
bool ClinicaMedica();

/// On `vendedor`: switched off that day, when they neither log in nor take activities; without a first day, ever since.
/// `dia` may be a column.
TSql DesativadoEm(const TSql& dia);
/// The same, or on holiday.
TSql AusenteEm(const TSql& dia);

struct TVendedorAtivo {
    qint64 Id;
    QString Nome;
};

/// The active resellers, then the active staff. `filtro` is a condition on columns that `revenda` and `vendedor` share.
std::vector<TVendedorAtivo> VendedoresAtivos(const TSql& filtro = {});

/// Refills this workstation's `ventp` with them. For the other editions.
void MontaTabelaVendedores(const TSql& filtro = {});

/// The condition on the rows of `ponto` that have no expected times.
inline const TSql SemHorarioPrevisto =
    "coalesce(entradaprevistaturnoum,saidaprevistaturnoum,entradaprevistaturnodois,saidaprevistaturnodois) is null";

/// Makes sure that `ponto` has the staff member's row for each day of the period, or for the first day alone when it is
/// after the last. Those who punch the clock get the expected times of the weekday in rows that have none.
void MontaArquivoPonto(const QString& apelido, TData dataInicial, TData dataFinal, bool comAviso = false);

}  // namespace torvic
