#pragma once

#include "common/titulos/mudanca.h"
#include "platform/sql/transacao.h"

namespace torvic {

/// The named lock of whoever is writing titles, anywhere in the firm. It is taken before any other lock.
inline constexpr char TravaDosTitulos[] = "titulos";

/// Announces a change of titles that is made on the connection outside a `TTransacaoDeTitulos`, once it is committed.
void AnunciaTitulos(TConexao& conexao);

/// The transaction of every command that writes titles. Such commands take turns, across the firm: they come upon
/// titles, account and counters each in an order of its own, and side by side they would deadlock. Its commit is
/// announced by `TitulosMudaram`.
class TTransacaoDeTitulos : public TTransacao {
public:
    TTransacaoDeTitulos();

private:
    explicit TTransacaoDeTitulos(bool interna);
};

/// The `id_recpag` for a new title: above all others, the archived ones too, and reserved until the transaction ends.
qint64 ProximoIdTitulo(const TTransacaoDeTitulos& transacao);

}  // namespace torvic
