#pragma once

#include "platform/widgets/grade.h"
#include "support/gestos.h"

/// What a user does to a grid with the mouse, and what they see in it.
namespace torvic {

void ClicaCelula(TGrade* grade, int linha, const QString& campo);
void DuploClique(TGrade* grade, int linha, const QString& campo);
void ClicaTitulo(TGrade* grade, const QString& campo);

/// Selects the column in the current row and types into it; end with "\n" to hand the text to the field.
void PreencheCelula(TGrade* grade, const QString& campo, const QString& texto);

/// What the column shows, row by row.
QStringList TextosDaColuna(const TGrade* grade, const QString& campo);

}  // namespace torvic
