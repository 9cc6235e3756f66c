#pragma once

#include "common/tabelas/referencias.h"

namespace torvic {

/// Where a client's trade name stands, apart from the contacts: these keep the client from being deleted.
std::vector<TReferencia> ReferenciasAoCliente(const QString& nome);

/// The same for a supplier's.
std::vector<TReferencia> ReferenciasAoFornecedor(const QString& nome);

/// The same for a prospect's, in the rows that name clients and prospects alike.
std::vector<TReferencia> ReferenciasAoPotencial(const QString& nome);

/// Where the contacts bear it, which go with him.
std::vector<TReferencia> ReferenciasDosContatos();
/// The rows of `contat` of the client with that name and id. Those of which nobody can tell whose they are, as another
/// company's client has the name too, are of both.
TSql ContatosDoCliente(const TValor& fantasia, const TValor& id);

/// The settings that propose a client.
std::vector<TReferencia> PadroesComCliente();

/// What `renome` has in its first column where a client passed to the company in `Novo`, or with none was deleted or
/// got another name.
inline const QString FichaDoCliente = "ficha";
/// Remembers it for the exchange, whose lists tell neither.
void AnotaEmpresaDoCliente(const QString& fantasia, const QString& empresa);

/// The same for a supplier who was deleted, or has another name.
inline const QString FichaDoFornecedor = "fichafornec";
void AnotaExclusaoDoFornecedor(const QString& fantasia);

}  // namespace torvic
