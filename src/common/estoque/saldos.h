#pragma once

#include <QStringList>

#include <functional>

#include "base/data.h"

/// Stock balances, summed by the server from the stored documents. Each routine is one transaction, or joins the
/// caller's, and throws when it fails. A movement table that is missing counts as empty.
namespace torvic {

/// Told what is about to be counted.
using TEtapaDaContagem = std::function<void(const QString& texto)>;

/// The most steps that `ContagemSaldo` and `ContagemHistorico` tell.
inline constexpr int EtapasDoSaldo = 7;
inline constexpr int EtapasDoHistorico = 5;

struct TContagemSaldo {
    /// `estoque`, or a work copy with its `codigo`, `empresa`, `unidade`, `tipoproduto` and three balances.
    QString Tabela = "estoque";
    /// The last day counted.
    TData Data{9999, 12, 30};
    /// Only these products, only this company's stock; empty means all.
    QStringList Codigos;
    QString Empresa;
    /// Only documents with an invoice or a fiscal receipt, and raw material.
    bool Fiscal = false;
    TEtapaDaContagem Etapa;
};

/// Sets each balance to the archived one plus the active movements, and recomputes batches and reservations.
void ContagemSaldo(const TContagemSaldo& contagem = {});

/// Adds to a company's balances what its own sales and service orders moved after that moment. What a head office
/// enters for it (purchases and internal movements) counts for nothing.
void SomaVendasDesde(const QString& empresa, TDataHora momento);

/// Rebuilds `saldohst`, the balance that the history tables contribute. It reaches `estoque` at the next
/// `ContagemSaldo`.
void ContagemHistorico(const TEtapaDaContagem& etapa = {});

}  // namespace torvic
