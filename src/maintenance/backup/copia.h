#pragma once

#include <vector>

#include "maintenance/backup/reparo.h"

/// The backup of this computer's database: one zip archive per table, with its three MyISAM files.
namespace torvic {

struct TPedidoBackup {
    QStringList Tabelas;
    QString Destino;
    /// Whether MyISAM tables are checked first, and repaired if damaged.
    bool Reparar = true;
    TAndamentoTabela Reparando = [](const QString&, double) {};
    TAndamentoTabela Copiando = [](const QString&, double) {};
    /// Told of each repair, which stands even if the backup then fails.
    std::function<void(const TReparo&)> Reparou = [](const TReparo&) {};
};

/// The archives, all of one moment, replace those of the folder only when every one of them is written and tested.
/// Returns the tables that failed, which keep the archive that they had there, if any.
/// A failure that is not one table's, such as a full disk, throws `TErro` and leaves the folder as it was.
std::vector<TFalhaDeTabela> FazBackup(const TPedidoBackup& pedido);

/// Records the moment of this workstation's last complete backup.
void CarimbaBackup(TDataHora momento);

/// The name of the lock that lets one backup or restore run at a time.
inline constexpr char TravaDoBackup[] = "backup";

}  // namespace torvic
