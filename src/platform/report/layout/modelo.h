#pragma once

// Report templates: layouts kept as UTF-8 text, so that they can be changed without building the program.
//
//   modelo 1                                  # always the first line
//   papel 210 297                             # width and height; "papel 297 210" is landscape
//   margens 10 10 10 10                       # left, top, right, bottom
//   fonte 9                                   # points, for the texts that follow
//   cabecalho 20                              # a band and its height; also titulo, sumario, rodape
//     imagem 0 0 30 15 "Frx03.logomarca"      # left, top, width, height, formula
//     texto 32 0 120 6 "[TituloPrincipal]" tamanho=12 negrito centro
//   detalhe Frx01 onde="valor > 0"
//     abertura 5 repete                       # before the first row
//     grupo "cliente"                         # with an abertura and a fecho of its own
//       fecho 6
//         texto 150 1 40 4 "[Soma(valor)|#,##0.00]" direita
//     linha 4.5 zebra=#f2f2f2                 # for each row; further ones are its child bands
//       texto 0 0 150 4 "[historico]" cresce
//     detalhe Frx02 onde="Frx02.id = Frx01.id"
//     fecho 6                                 # after the last row
//
// Indentation gives the nesting and lengths are millimetres. Inside quotes, \n is a line break and \" a quote.
// Formulas are described in expressao.h.
//
//   elements   texto, rico (a text with formulas in brackets); imagem, barras, qr (a formula); traco, caixa (no value)
//   any        se="formula" (printed only when true)
//   bands      repete, divisivel, no_pe, pagina_antes, pagina_depois, zebra=#rrggbb
//   texts      tamanho=N, negrito, italico, sublinhado, fixa, centro, direita, meio, girado, encolhe, quebra, cresce
//   elements   cor=#rrggbb, fundo=#rrggbb, moldura, estica, espessura=N, tracejado, pontilhado

#include "platform/report/layout/layout.h"

namespace torvic {

/// The layout of a template, still without data and variables. Throws `TErro` with `nome` and the line at fault.
TLayout LeModelo(const QByteArray& conteudo, const QString& nome);

}  // namespace torvic
