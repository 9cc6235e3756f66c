#pragma once

#include <QStringList>
#include <set>
#include <utility>
#include <vector>

namespace torvic {

/// What a backup or a restoration leaves for the user to know or to do, as paragraphs for the end of its message.

/// Whoever backs up at a workstation might take it for the firm's backup.
QString RessalvaDaEstacao();

/// The list of folders begins with the oldest day, and whoever takes it for the last goes back to it.
QString RessalvaDoAntigo(const QString& pasta, qsizetype tabelas);

/// Who may log in, with the password as it is stored, the kind of user, each right and each company in sight.
using TAcessos = std::set<std::pair<QString, QString>>;

/// What the restoration is about to replace, read when this is made.
class TAntesDaRestauracao {
public:
    TAntesDaRestauracao();

    /// What came back, or was lost, with these tables.
    QString Ressalvas(const QStringList& restauradas) const;

private:
    TAcessos acessos_;
    std::vector<qint64> contas_;
};

}  // namespace torvic
