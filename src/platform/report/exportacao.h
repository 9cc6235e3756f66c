#pragma once

// Prepared pages as files. Each file is written whole or not at all: a failure throws `TErro` and an earlier file of
// the same name stays.

#include <QStringList>

#include "platform/report/documento.h"

namespace torvic {

struct TExportacao {
    TIntervalo Paginas{};
    TAoProgredir Progresso{};
};

/// With real text and vector bars.
QByteArray PdfDe(const TDocumento& documento, const TExportacao& como = {});
void ExportaPdf(const TDocumento& documento, const QString& caminho, const TExportacao& como = {});

/// One picture per page, in the format of the name's extension. `nome` gives the path of a page, counted from 1.
/// Pictures that a longer document left under the following numbers are removed. Answers the paths written.
QStringList ExportaImagens(const TDocumento& documento, const std::function<QString(int pagina)>& nome,
                           double dpi = 150, const TExportacao& como = {});

/// Texts in their places. Pictures are saved beside the file, as its name with "-img", a number and ".jpg".
void ExportaHtml(const TDocumento& documento, const QString& caminho, const TExportacao& como = {});
/// One self-contained file with a picture of each page, for documents that must keep their exact look.
void ExportaHtmlDeImagens(const TDocumento& documento, const QString& caminho, const TExportacao& como = {});

/// The texts in columns of a fixed-pitch font, without accents and empty lines.
void ExportaTexto(const TDocumento& documento, const QString& caminho, const TExportacao& como = {});

/// An XLSX sheet with numbers as numbers and dates as dates. Page headers are kept once; page footers are left out.
void ExportaPlanilha(const TDocumento& documento, const QString& caminho, const TExportacao& como = {});

}  // namespace torvic
