#pragma once

#include <QStringList>

#include "common/titulos/transacao.h"

/// What somebody only notes on a title. An exchange keeps it whatever else the other end did to the title meanwhile, so
/// it corrects nothing.
namespace torvic {

/// The columns of a mark, a remark, its centre, the numbers of its invoice and its document.
inline const QStringList Anotacoes{"conciliado", "historico",       "custoprincipal", "custosecundario",
                                   "nf",         "numeroprotocolo", "docftp"};

/// That of the service order, where the title is in no group.
inline const QString OrdemDaNota = "documentoauxiliar";

/// No note, but remembered like one: each end has its own names for the accounts, and does not tell by them whether the
/// other one moved the title.
inline const QString ColunaDaConta = "clienteconta";

/// Remembers for the next exchange that those of the title were written now.
void LembraAnotacoes(const TTransacaoDeTitulos& transacao, qint64 titulo, const QStringList& colunas);

}  // namespace torvic
