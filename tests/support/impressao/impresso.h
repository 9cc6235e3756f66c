#pragma once

// Reads back what was printed, with tools that know nothing of this program.

#include <QImage>
#include <QStringList>

#include "platform/report/documento.h"

namespace torvic {

/// The text of a PDF as it lies on the page, with each run of blanks cut to one. Page 0 means all pages.
QString TextoDoPdf(const QString& caminho, int pagina = 0);
int PaginasDoPdf(const QString& caminho);
/// In whole millimetres.
QSize PapelDoPdf(const QString& caminho);
/// What a scanner reads from the barcodes and QR codes of a page rendered at 300 dpi, sorted.
QStringList CodigosDoPdf(const QString& caminho, int pagina = 1);
QStringList CodigosDaImagem(const QString& caminho);

/// The texts of prepared pages, as painted: a line for each row, with " | " between its texts. Page 0 means all.
QString TextoDoDocumento(const TDocumento& documento, int pagina = 0);

/// The upright texts that were cut, leave the paper, touch another text or are crossed by a line.
QStringList DefeitosDoDocumento(const TDocumento& documento);

/// Saves the first two pages as NOME_1.png and NOME_2.png in the folder named by TORVIC_TELAS, if it is set.
void SalvaPng(const TDocumento& documento, const QString& nome);

}  // namespace torvic
