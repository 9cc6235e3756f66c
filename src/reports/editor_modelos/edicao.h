#pragma once

// The changes of structure that the designer makes. Each gives the path of what should be selected afterwards, and
// throws `TErro` with the reason when it cannot be done.

#include <QMarginsF>

#include "reports/editor_modelos/rascunho.h"

namespace torvic {

/// A title and page numbers and, with `dados`, a row for each of theirs.
TNoModelo ModeloNovo(const QString& dados);

QSizeF PapelDe(const TNoModelo& raiz);
QMarginsF MargensDe(const TNoModelo& raiz);

/// "Cabeçalho", "Detalhe Frx01", "Texto [valor]".
QString NomeDoNo(const TNoModelo& no);

/// Every band, in the order in which they print.
std::vector<TCaminhoNo> FaixasEmOrdem(const TNoModelo& raiz);

/// Adds a band, a "detalhe" over `dados` or a "grupo" where it fits nearest to `selecao`.
TCaminhoNo IncluiFaixa(TNoModelo& raiz, const TCaminhoNo& selecao, const QString& tipo, const QString& dados);

/// Adds an element to the band of `selecao`, or else to the first row band, clear of its other elements if there is
/// room. The band grows to hold it.
TCaminhoNo IncluiElemento(TNoModelo& raiz, const TCaminhoNo& selecao, const QString& tipo, const QString& valor);

/// Puts the element at `caixa` of that band, kept inside the margins. The band grows to hold it.
TCaminhoNo ColocaElemento(TNoModelo& raiz, const TCaminhoNo& elemento, const TCaminhoNo& faixa, QRectF caixa);

/// Sets a band's height, never less than its elements take.
TCaminhoNo DefineAltura(TNoModelo& raiz, const TCaminhoNo& faixa, double altura);

/// Swaps a node with the one before (-1) or after it (+1) among those whose order counts.
TCaminhoNo Reordena(TNoModelo& raiz, const TCaminhoNo& caminho, int sentido);

TCaminhoNo Exclui(TNoModelo& raiz, const TCaminhoNo& caminho);

}  // namespace torvic
