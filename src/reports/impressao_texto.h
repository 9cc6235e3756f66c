#pragma once

// Printing plain lines. Where a raw printer is wanted and there is none, the lines go to a file of the "txt" folder,
// and the user is told. For the other editions, which print receipts and the like.

#include <QStringList>

#include "platform/report/documento.h"

namespace torvic {

/// One step of line output: once with `Abrir`, once for each line, once with `Fechar`.
struct TPassoDos {
    /// To the file instead of the default raw printer.
    bool EmArquivo = false;
    /// Written by every step but the closing one.
    QString Linha{};
    /// A bare name in the program's "txt" folder; "PrintDos.txt" when empty.
    QString Arquivo{};
    bool Abrir = false;
    bool Fechar = false;
    /// Shows the file after this step.
    bool Mostrar = false;
};

/// Never throws: a failure is shown.
void ImprimeDos(const TPassoDos& passo);

/// All the lines as one job on the default raw printer.
void ImprimeLinhasDos(const QStringList& linhas);

/// Prints the lines as the kind of printer of the workstation's settings asks. On a receipt printer, a line that ends
/// in "#$14" is printed in 14 points.
void ImprimeTexto(const QString& tipoImpressora, int pontos, const QStringList& linhas);

}  // namespace torvic
