#pragma once

#include <QString>

#include "base/moeda.h"

/// One product of `estoque`: whether it may go into a document, at what price, and its running balance.
namespace torvic {

struct TChaveProduto {
    QString Empresa;
    QString Codigo;
    /// When it is not 0, it alone finds the product.
    qint64 Recno = 0;
    /// The column that holds `Codigo`.
    QString Campo = "codigo";
};

enum class TOperacaoSaldo { Incluir, Excluir, Somar, Subtrair };

/// Moves the balance as an item of that movement type does when it is included or deleted, or in the direction given.
/// Neutral types and services move nothing.
void AtualizaSaldoEstoque(const TChaveProduto& produto, TMoeda qtde, const QString& tipo,
                          TOperacaoSaldo operacao = TOperacaoSaldo::Incluir);

/// Whether `tipo` is among `tipos` (`TiposSaida` and its kin). An empty one is in none.
bool EhDosTipos(const QString& tipo, QLatin1StringView tipos);

// The checks give true when the item may go, and else tell the user why not. Call them outside transactions.

/// The product exists, is active and, unless the switch `estoquenegativo` is on, has the balance. When it has not, the
/// user is offered a recount.
bool ChecaSaldoEstoque(const TChaveProduto& produto, TMoeda qtde);
/// Each raw material suffices for one kit, however many are sold.
bool ChecaSaldoKit(const QString& empresa, const QString& codigo);
/// The quantity is whole, if the product's unit is among `Configuracoes.UnidadeInteira`.
bool ChecaQuantidadeInteira(const QString& empresa, const QString& codigo, TMoeda qtde);

/// The price for this weekday and minute, by the server's clock as last read; 0 when there is none.
TMoeda PrecoPorHorario(const QString& codigo, const QString& empresa);

}  // namespace torvic
