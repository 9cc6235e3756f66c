#pragma once

#include <QString>

#include "platform/sql/sql.h"

class QAbstractButton;

namespace torvic {

/// Whether the logged-in user holds the right `chave` (any letter case). Answers from memory. With `avisarRecusa` a
/// missing right also shows the refusal message; the event is never abandoned here.
/// Every key needs a line in `chaves/resources/direitos.txt`: a right without one is denied to everybody.
bool TemDireito(const QString& chave, bool avisarRecusa = false);

/// The condition on `vendedor` for everybody who holds that right.
TSql ComDireito(const QString& chave);

/// Loads the rights of the user who is logging in, replacing those of the previous one.
void CarregaDireitos(int idVendedor);

/// Forgets the loaded rights (logoff).
void LimpaDireitos();

/// Enables `botao` when the user holds the right `chave`, or by the fixed keys "true" and "false"; see `PermiteBotao`.
/// An empty key changes nothing.
void EstadoBotao(QAbstractButton* botao, const QString& chave);

/// Enables and shows the button, or disables it with a padlock over its icon and " [você não tem direito]" after its
/// hint. Repeated calls give the same state.
void PermiteBotao(QAbstractButton* botao, bool permitido);

}  // namespace torvic
