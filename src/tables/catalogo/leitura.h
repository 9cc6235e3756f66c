#pragma once

#include "platform/palavras.h"
#include "tables/catalogo/entrada.h"
#include "tables/catalogo/ficha.h"

/// The grammar of the catalogue. Each reader takes one line and the lines indented under it.
namespace torvic {

using TBlocoFicha = TBlocoDeLinhas;

TEntradaTabela LeEntrada(TBlocoFicha bloco);

/// Adds one line of a `table` record, with its block, to `ficha`.
void LeItemDaFicha(TBlocoFicha bloco, TFichaTabela& ficha);

/// A `listing` block, after that word.
TListagemFicha LeListagem(TBlocoFicha bloco, const TFichaTabela& ficha);
/// An `on` block, after that word.
void LeRegras(TBlocoFicha bloco, std::vector<TPassoRegra>& passos);
/// The `if` clauses that end a line.
TCondicoesRegra LeCondicoes(TPalavras& linha);
/// "empresa,codigo=codigoproduto": each column of the other table, with the row's when that has another name.
std::vector<TParColunas> LePares(TPalavras& linha);
/// "table.column".
TColunaAlheia LeColunaAlheia(TPalavras& linha);
/// "centred" or "right", if it comes next.
Qt::Alignment LeAlinhamento(TPalavras& linha);
/// A column and, optionally, a caption.
TPaginaFicha LePagina(TPalavras& linha);

}  // namespace torvic
