#pragma once

#include <QSizeF>
#include <QStringList>

namespace torvic {

/// The entry of the printer list that saves a PDF, so that printing never needs a printer.
inline const QString ImpressoraPdf = "Salvar em PDF";

/// The system's printers in its own order, then `ImpressoraPdf`. Never empty.
QStringList ImpressorasInstaladas();

/// The system's default printer; without one, the first of the list.
QString ImpressoraDoSistema();

/// The printer's default paper, upright, in millimetres. A4 for the PDF entry and for an unknown printer.
QSizeF PapelDaImpressora(const QString& nome);

/// Whether the spooler's `lp` command is installed. Nothing is printed without it.
bool HaSpooler();

/// Queues one job through `lp`, with its further `opcoes`. False when the spooler did not take it.
bool EnviaAoSpooler(const QString& impressora, const QString& titulo, const QStringList& opcoes,
                    const QByteArray& bytes);

}  // namespace torvic
