#pragma once

#include "finance/cobranca/ficha.h"
#include "platform/sql/resultado.h"

/// The records of calls and visits: current ones in `ocorreu`, concluded ones in `ocorreuhst`. Only those of the
/// user's companies, or of none, are read. Failures throw.
namespace torvic {

struct TContatoCobranca {
    QString Empresa;
    /// Of the title concerned; may be empty.
    QString Documento;
    /// Who was spoken to.
    QString Contato;
    /// The `recno` in `taboco`.
    qint64 IdOcorrencia = 0;
    QString Observacao;
    /// One or the other.
    TDataHora Retornar;
    TDataHora Concluido;
};

/// The `recno` of that text in `taboco`; 0 when it is not there.
qint64 IdDaOcorrencia(const QString& ocorrencia);

/// Records a contact made now by the logged-in user, and returns its `recno`.
qint64 IncluiContato(const TFichaDevedor& cliente, const TContatoCobranca& contato);

struct TContatado {
    const TFichaDevedor* Cliente;
    QString Empresa;
};

/// Writes straight into the history, for each client, a contact that the logged-in user made and concluded now.
void RegistraConcluidos(const std::vector<TContatado>& clientes, qint64 idOcorrencia, const QString& observacao = {});

/// Moves the record to the history, concluded now unless it says when. False when it is no longer a current one.
[[nodiscard]] bool ConcluiContato(qint64 recno);

/// The current records, beginning with the return that is due first, and then the history, newest first. Columns:
/// `registro` (the `recno`), `arquivado`, `datahoracontato`, `ocorrencia`, `contato`, `documento`, `operador`,
/// `observacao`, `retornar`, `concluido`.
TResultado ContatosDoCliente(const TFichaDevedor& cliente);

/// The present names of the parties that have a current record, each with the company that tells which client of that
/// name it is.
TResultado ClientesComContato();

/// The returns agreed and not concluded, latest first. Columns: `id_cliente`, which is 0 for whoever is not registered,
/// `cliente`, `retornar`.
TResultado RetornosPendentes();

/// Without this right, adding or concluding a contact throws `TErro`.
bool PodeRegistrarContatos();

}  // namespace torvic
