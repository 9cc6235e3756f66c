#pragma once

#include "platform/widgets/guarda.h"

class QLineEdit;
class QWidget;

/// Small things that the organizer's pages and panels have in common.
namespace torvic {

/// Hides `controle` unless the firm's switch is on, and returns it.
QWidget* ConformeChave(const QString& interruptor, QWidget* controle);

/// Puts a folder into the edit, whose click runs `abre`.
void AbreTabelaPeloIcone(QLineEdit* edit, const QString& dica, TAcao abre);
/// The same for the kinds of activity, which anybody may see.
void AbreTiposPeloIcone(QLineEdit* edit);

/// The reference tables, each under its right.
void EditaAssuntos(const QString& assunto = {});
void EditaPrioridades(QWidget* controle);

}  // namespace torvic
