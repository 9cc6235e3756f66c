#pragma once

#include "platform/widgets/guarda.h"

class QLineEdit;
class QWidget;

/// Small things that the organizer's pages and panels have in common.
namespace torvic {

inline constexpr char PerguntaSeDescarta[] = ", deseja sair sem gravar o que foi digitado ?";

/// Hides `controle` unless the firm's switch is on, and returns it.
QWidget* ConformeChave(const QString& interruptor, QWidget* controle);

/// Puts a folder into the edit, whose click runs `abre`.
void AbreTabelaPeloIcone(QLineEdit* edit, const QString& dica, TAcao abre);

/// The reference tables, each under its right.
void EditaAssuntos(const QString& assunto = {});
void EditaPrioridades(QWidget* controle);
/// Anybody may see this one, which begins on the row of `tipo`.
void EditaTiposDeAtividade(const QString& tipo);
inline constexpr char DicaDosTipos[] = "Click aqui para Editar a Tabela de Atividade";

}  // namespace torvic
