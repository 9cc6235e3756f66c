#pragma once

#include <QString>

/// Copies the settings tables into `Configuracoes` and `Variaveis`.
namespace torvic {

/// A price's name with that country's currency: "Kz Venda" for "R$ Venda" in Angola. A currency that the program does
/// not know leaves " Venda".
QString NomeNaMoeda(QString nome, const QString& pais);

/// Loads the switches and all settings at login. Never inside a transaction, because missing tables are created.
void CarregaConfiguracoes();

/// Loads them again after any was edited. The company in use stays so, unless the workstation's own was changed.
void RecarregaConfiguracoes();

/// When this computer's daily backup is due, also while nobody is logged in: a server may stand at its login for weeks.
void CarregaBackupProgramado();

/// This workstation's settings, and with them the company in use: the workstation's, else the user's.
void SetConfiguracaoLocal();

/// The firm's settings. Its name and address are those of the company in use, where that has its own.
void SetConfiguracaoGlobal();

/// Of these, the ones that payments are posted with. They name accounts and centres, which another workstation may have
/// renamed since the login: a payment reads them again. The clock does each minute, for what late titles owe.
void CarregaFinanceiro();

}  // namespace torvic
