#pragma once

#include <QStringList>

/// What single tables need beyond the catalogue's rules.
namespace torvic {

class TDataset;
class TRegistro;

/// Calls the routine that a `hook` line names, on the current row. Throws `TErro` for an unknown one.
void ExecutaGanchoDeTabela(const QString& nome, TDataset& linha);

/// The bare file name that ends a link. Throws `TErro` when there is none.
QString NomeDoDownload(const QString& link);

/// Adds the envelopes of the range that do not exist yet, and returns the numbers of those that did.
QStringList GeraNumerosDeEnvelope(qint64 inicial, qint64 final);

/// Keeps the owner of that row of `usuario` from logging in, or lets them again. Nobody blocks themselves.
void DefineBloqueio(const TRegistro& usuario, bool bloqueado);

/// A product that is made of raw materials.
struct TKit {
    QString Empresa;
    QString Produto;
};

/// Gives `destino` the items of `origem` in place of its own, and returns how many. All or nothing: a failure throws.
qint64 ClonaKit(const TKit& origem, const TKit& destino);

}  // namespace torvic
