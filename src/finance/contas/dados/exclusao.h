#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// Refuses, with `TRecusa`, a title that cannot be deleted by itself.
void ExigeExcluivel(const TTitulo& titulo);
/// What was posted from the title and stays when it is deleted, or its payment is taken back: "[NF1-D] de ACME,
/// R$ 40,00, está em aberto".
QString OQueFica(const TTitulo& titulo, std::initializer_list<TParentesco> parentes = {
                                            TParentesco::Saldo, TParentesco::Comissao, TParentesco::Banco});
/// What is lost with its deletion, as the titles that an agreement or a split replaced by this one do not come back.
/// Empty for a title that nothing else rests on.
QString OQueNaoVolta(const TTitulo& titulo);

/// The refusals, questions and release that come before the current title is deleted. Aborts when it may not be.
void RecPagBeforeDelete(TMesaDeContas& mesa);

/// Deletes the title with the other of its pair and the rows of its apportionment or difference, all or none, and
/// returns how many rows went. Throws TTituloMudou when it is no longer as seen.
qint64 ExcluiComDependentes(const TTitulo& titulo);

/// The condition of the other title of a "DOC" pair.
TSql OutroDoPar(const TTitulo& titulo);
bool OutroDoParConciliado(const TTitulo& titulo);

/// Refuses while the other title of its pair is archived, where neither a new value nor a deletion would reach it.
void ExigeParInteiro(const TTitulo& titulo);
/// The same as it is written, by throwing: it may have been archived since.
void ExigeParInteiro(const TTransacaoDeTitulos& transacao, const TTitulo& titulo);

}  // namespace torvic
