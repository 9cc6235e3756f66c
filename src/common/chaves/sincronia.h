#pragma once

#include <QString>

/// Brings the switch and rights tables in line with the definitions that this build carries: missing keys are added,
/// labels are rewritten, rows of keys that are gone are deleted, and every row keeps its status.
///
/// Rows are due for a sync when one is undated or older than the definitions, or when a defined key has no row. A sync
/// is a handful of statements under a server lock, so workstations may run it at the same time.
namespace torvic {

/// Syncs `cfblob` when it is due. An empty table is first seeded, with the choices that an earlier version left in
/// `configgeral.configuracao` if there are any.
void AtualizaCfBlob();

/// The same for this workstation's switches, seeded from its `configuracaolocal`.
void AtualizaCfGrlBlob();

/// The checks of the login and of the integrity check: declare the tables involved when they are missing, then sync.
void VerificaCfBlob();
void VerificaCfGrlBlob();

/// Whether the user's rights rows are due for `AtualizaDireitosUsuario`.
bool DireitosDesatualizados(int idVendedor);

/// Syncs one user's rights. A right that is new to the user is denied unless its line says "#T", or the user is a
/// supervisor who administers rights.
void AtualizaDireitosUsuario(int idVendedor);

/// Gives the user every right that has no row yet, all granted or all denied. Existing rows are not touched.
void AtivaPrimeiroAcesso(const QString& apelido, bool concedidos);

/// Turns the rights text that earlier versions kept in `vendedor.direitos` into rows. Existing rows are not touched.
void TransfereDireitoAntigo(int idVendedor);

}  // namespace torvic
