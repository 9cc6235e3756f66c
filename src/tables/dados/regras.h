#pragma once

#include "core/recusa.h"
#include "tables/catalogo/ficha.h"
#include "tables/dados/contexto.h"

/// The interpreter of a table's rules.
namespace torvic {

/// Tells the user; the rule that called it then abandons the event, unless it only warns.
using TAvisaRecusa = std::function<void(const TRecusa&, const TFormaRecusa&)>;

/// What the test found for "{?}", which may be empty; nothing when it does not hold.
std::optional<QString> TestaRegra(const TTesteRegra& teste, const TContextoTabela& contexto);
bool ValemCondicoes(const TCondicoesRegra& condicoes, const TContextoTabela& contexto);

/// Runs the step on the context's row, if its conditions hold.
void ExecutaPasso(const TPassoRegra& passo, const TContextoTabela& contexto, const TAvisaRecusa& avisa);

/// What the field is to hold for a typed text. `opcoes` is its pick list. A refused text abandons the event.
TValor TrataDigitacao(TDigitacao digitacao, TCampo& campo, const QString& texto, const QStringList& opcoes,
                      const TAvisaRecusa& avisa);

}  // namespace torvic
