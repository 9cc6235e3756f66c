#pragma once

#include <QDate>
#include <QStringList>

#include <functional>
#include <vector>

#include "platform/sql/sql.h"
#include "platform/texto.h"

/// The commands that write several rows, beside those on batches of titles. All start from one state.
namespace torvic {

/// The key of the row that a command works on, in whichever table.
inline constexpr qint64 RegistroDoExpediente = 900;
/// Last week's Monday: the commands run by the computer's own clock, and refuse a day of years ago.
inline const TData DiaDoExpediente = DeQt(QDate::currentDate().addDays(-6 - QDate::currentDate().dayOfWeek()));

struct TComandoDoExpediente {
    QString Nome;
    /// Throws when it is refused.
    std::function<void()> Executa;
    /// The step, as in `TQueda`, before which the rest of its work has been sent.
    QString UltimoPasso;
    /// Commands with a letter in common work on the same rows.
    QString Assuntos;
    /// Off for one of so many steps that even the long form kills it at the last alone.
    bool PassoAPasso = true;
    /// What it needs beyond the common state, too dear to be made for every command. Runs on the server.
    std::function<void()> Prepara{};
};

/// These can run on the server's computer alone.
const std::vector<TComandoDoExpediente>& ComandosDaTroca();
const std::vector<TComandoDoExpediente>& ComandosDosCadastros();
const std::vector<TComandoDoExpediente>& ComandosDoExpediente();
const std::vector<TComandoDoExpediente>& ComandosDoFinanceiro();
std::vector<TComandoDoExpediente> TodosOsComandos();

/// The state that all start from.
void RepoeExpediente();
/// The part of it that is titles.
void RepoeFinanceiro();
/// The part of it that is registries and reference tables.
void RepoeCadastros();

/// One text for each row that those commands write, less what depends on the moment.
TSql RetratoDoExpediente();

}  // namespace torvic
