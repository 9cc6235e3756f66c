#pragma once

#include "common/tabelas/referencias.h"

namespace torvic {

/// Where a client's trade name stands, apart from the contacts: these keep the client from being deleted.
std::vector<TReferencia> ReferenciasAoCliente(const QString& nome);

/// The same for a supplier's.
std::vector<TReferencia> ReferenciasAoFornecedor(const QString& nome);

/// The same for a prospect's, in the rows that name clients and prospects alike.
std::vector<TReferencia> ReferenciasAoPotencial(const QString& nome);

/// The activities that name a supplier: they name clients and prospects alike, and stay with these.
std::vector<TReferencia> AtividadesDoFornecedor(const QString& nome);

/// Where the contacts bear it, which go with him.
std::vector<TReferencia> ReferenciasDosContatos();
/// The rows of `contat` of the client with that name and id. Those of which nobody can tell whose they are, as another
/// company's client has the name too, are of both.
TSql ContatosDoCliente(const TValor& fantasia, const TValor& id);

/// For a client whose name no other one has: the visits and activities under it, such as those from when he was a
/// prospect, are his from now on. Another company's client who is given the name later could be billed for them.
void AssumeVisitasEAtividades(const QString& fantasia, qint64 idCliente);

/// The settings that propose a client, and those that propose a supplier.
std::vector<TReferencia> PadroesComCliente();
std::vector<TReferencia> PadroesComFornecedor();

/// What `renome` has in its first column where a client passed to the company in `Novo`, or with none was deleted or
/// got another name.
inline const QString FichaDoCliente = "ficha";
/// The same where `Antigo` is the `id_pessoa` of whoever passed, which no namesake has and no new name changes.
inline const QString EmpresaDaPessoa = "empresapessoa";
/// Remembers for the exchange that these are of another company since now.
void AnotaEmpresaDosClientes(const std::vector<qint64>& recnos);
/// Remembers for it that nobody has that name any more, and who it was if he was deleted. That was after the last
/// correction of his record, whatever clock dated this.
void AnotaNomeSemCliente(const QString& fantasia, const TValor& excluido = {}, TDataHora atualizado = {});

/// The same for a supplier who was deleted, or has another name.
inline const QString FichaDoFornecedor = "fichafornec";
void AnotaExclusaoDoFornecedor(const QString& fantasia);
/// What it has there where a supplier was deleted: his `id_pessoa`, and in `novo` his `NumeroFiscal`.
inline const QString FornecedorExcluido = "fornecexcluido";
void AnotaFornecedorExcluido(const TLinha& ficha);

}  // namespace torvic
