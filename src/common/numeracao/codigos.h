#pragma once

#include <QString>

/// Free ids, codes and names. A code is only a suggestion: nothing reserves it until its row is stored.
namespace torvic {

class TTransacao;

/// The highest id of a column of the network database plus one. `transacao` holds a lock named after the column until
/// it ends, so two workstations never get the same id: insert the row in it, before asking for another id.
qint64 ProximoId(TTransacao& transacao, const QString& tabela, const QString& coluna);

enum class TTipoCodigo { Estoque, Cliente, Pet };

/// The highest code plus one: ten digits, or for a pet no leading zeros. Products count within `empresa`; with a
/// `limite` ("999") their code has that many digits, and is all zeros when the range is used up.
QString NovoCodigo(TTipoCodigo tipo, const QString& empresa = {}, const QString& limite = {});

/// The next `codigoparticipante`, which clients and suppliers share.
qint64 ProximoParticipante();

/// A name for a work table, "tmp" + the user's id + "g" + seven digits, that is free in the network database.
/// Never inside a transaction. For the other editions; the work tables here are `TTabelaTemporaria` and the
/// catalogue's.
QString TabelaTemporaria();

/// Abandons the event, after a message, when this workstation has no code.
void ExigeNumeroCaixa();

}  // namespace torvic
