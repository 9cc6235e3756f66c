#pragma once

#include <array>

#include "platform/sql/sql.h"

/// Who is in the visit agenda, and the table of one week.
namespace torvic {

inline constexpr int DiasDaSemana = 7;

/// The rows of `vendedor` that may be booked: employed, and not hidden from the agenda.
TSql CondicaoDeAgendavel();
/// Their full names and the sectors of the staff, sorted. A medical clinic lists its doctors only.
QStringList FuncionariosDaAgenda();
QStringList SetoresDaAgenda();

/// The Monday of that day's week. A Sunday looks ahead, to the next day.
TData SegundaDaSemana(TData dia);

/// To the minute, both included. Either end may be missing.
struct TPeriodoDeVisitas {
    TDataHora Inicio, Fim;

    /// Empty when both are missing.
    TSql Condicao(const QString& coluna) const;
};

/// Texts match the beginning. `Atividade`, `Bairro` and `Cidade` are those of the client or prospect.
struct TFiltroDeVisitas {
    QString Vendedor, Atividade, Cliente, Bairro, Cidade;
    /// "MARCADO", "CONFIRMADO" or "CONCLUÍDO".
    QString Situacao;
    bool SemVendedor = false;
    TPeriodoDeVisitas Agendado, Visitado;

    /// On `agenda`; empty when nothing is filtered.
    TSql Condicao() const;
};

struct TVisitaDaSemana {
    /// 0 in a free slot.
    qint64 Recno = 0;
    QString Cliente;
    bool Confirmada = false;
    bool Concluida = false;
};

/// One person at one time of day.
struct TLinhaDaSemana {
    QString Vendedor;
    /// The start of the row's first visit; no date for somebody with a free week.
    TDataHora Inicio;
    /// From Monday on.
    std::array<TVisitaDaSemana, DiasDaSemana> Dias;
};

struct TPedidoDeSemana {
    TData Segunda;
    /// Everybody when empty.
    QString Vendedor;
    /// Limits only who gets an empty row.
    QString Setor;
    /// From `TFiltroDeVisitas`. A filtered week has no empty rows.
    TSql Filtro;
};

/// By person, then by `Inicio`.
std::vector<TLinhaDaSemana> MontaSemana(const TPedidoDeSemana& pedido);

}  // namespace torvic
