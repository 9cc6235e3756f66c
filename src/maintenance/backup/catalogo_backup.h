#pragma once

#include <QMap>
#include <QStringList>
#include <vector>

/// Which tables are backed up, and what the user knows them as. The list is resources/tabelas.txt.
namespace torvic {

struct TItemBackup {
    /// In lower case.
    QString Tabela;
    /// "Fin - Contas a receber e a pagar"
    QString Descricao;
};

/// Those of `nomes` (in lower case) that the catalogue has, once each and in the order of their descriptions. A
/// workstation of a network gets only the tables that are its own.
std::vector<TItemBackup> ItensDoCatalogo(const QStringList& nomes);

/// The catalogue's tables that have rows in this computer's database.
std::vector<TItemBackup> ItensParaBackup();

/// Those and the empty ones, or restoring the backup would leave them the rows that came later. For the same reason
/// the tables that wait for their first use are declared now, which takes seconds the first time.
QStringList TabelasDoBackupCompleto();

/// How many those would be, with nothing declared.
qsizetype TotalDoBackupCompleto();

/// What a complete backup of the firm's data has besides these tables, as when its folder was copied in part. Nothing
/// where most are missing: these few were chosen.
std::vector<TItemBackup> FaltamParaCompleto(const QStringList& noBackup);

/// Where, inside its folder, the archives of a finished backup wait to be moved over the earlier ones.
inline constexpr char PastaDosProntos[] = "/.backup-pronto";

/// The archives of a folder: for each name, in lower case and without ".zip", the file's path. Those that a killed
/// backup left in `PastaDosProntos` count as moved, so that all are of one moment.
QMap<QString, QString> ArquivosZip(const QString& pasta);

QStringList TabelasDe(const std::vector<TItemBackup>& itens);

/// `tabelas`, and those with which they exchange rows, as when a title is archived. Of two such tables from different
/// moments both may have a row, or neither.
QStringList ComAsQueTrocamLinhas(const QStringList& tabelas);

}  // namespace torvic
