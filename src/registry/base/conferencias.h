#pragma once

#include "registry/base/regras.h"

/// Checks that the registries share. They refuse with `TRecusa`. Except for `ConfereEmpresa` they look only at a
/// field that was changed, so that an old mistake in one field does not keep the others from being corrected.
namespace torvic {

enum class TDocumentoFiscal { Cpf, Cnpj };

/// False for a blank and for the placeholder made of zeros.
bool TemDocumento(const TCampo& campo);

/// With its dots and dashes when it is valid; else as it was given.
QString DocumentoFormatado(TDocumentoFiscal tipo, const QString& texto);

/// Refuses wrong digits and stores the usual form.
void ConfereDocumento(TCampo& campo, TDocumentoFiscal tipo);
/// `ConfereDocumento` of `cpf` and of `cgc`.
void ConfereCpfECnpj(TDataset& ficha);
/// Refuses a CPF or CNPJ that another row has, with or without its punctuation. `chave` names that row.
void ConfereDocumentoUnico(TCampo& campo, const QString& chave, const QString& assunto);

void ConfereCep(TCampo& campo);
/// One address, or several with ";" between them. Stored in lower case.
void ConfereEmail(TCampo& campo);
/// Mobile numbers are stored as digits alone.
void ConfereCelular(TCampo& campo);
/// A two-digit year is of this century, which puts most births in the future.
void ConfereNascimento(const TCampo& campo, TData hoje);
void ConfereFaixa(const TCampo& campo, const QString& rotulo, TMoeda minimo, TMoeda maximo);
void ConfereDiasPagar(const TDataset& ficha);
void ConfereEmpresa(const TDataset& ficha);

/// Keeps `uf` ("BA") and `estado` ("BAHIA") in step, and `id_pais` with `pais`.
void CompletaEndereco(TDataset& ficha);

/// Gives a client or prospect the birthday of its birth date and, since slips and bank files name the payer by the
/// legal name, the trade name for want of one.
void CompletaPessoa(TDataset& ficha);

/// Refuses a new `vendedor` who is neither on the staff nor a reseller. `id_vendedor` holds only the staff's ids.
void ConfereVendedor(TDataset& ficha);

/// Whether this edit hands the client to a seller whose clients the user may not see.
bool PassaAOutroVendedor(const TDataset& ficha);

/// When `nome` was changed, refuses one that `tabela` lacks in `coluna` and copies that row's `colunaId` into `id`.
void ConfereVinculo(const TCampo& nome, TCampo& id, const QString& tabela, const QString& coluna,
                    const QString& colunaId);

}  // namespace torvic
