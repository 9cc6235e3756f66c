#pragma once

#include <QString>

/// Switches: the yes/no settings of the firm (`cfblob`) and of this workstation (`cfgrlblob` + workstation code).
/// Names are compared in any letter case, and each needs a line in `chaves/resources/config_rede.txt` or
/// `config_local.txt`.
namespace torvic {

/// Whether the firm's switch `nome` is on. Those of `chaves/resources/lidos_na_entrada.txt` answer from what
/// `MontaMemoConfigDireito` loaded. Any other costs a query, which may throw: test it before a loop, and never to
/// paint.
bool ConfigAtiva(const QString& nome);

/// Whether the column `nome` of the company's row holds "T" (one query). Without a company, the firm's switch.
bool ConfigAtiva(const QString& nome, const QString& empresa);

/// Whether this workstation's switch `nome` is on. Answers from what `MontaMemoConfigDireito` loaded.
bool ConfigLocal(const QString& nome);

/// Loads both switch lists: at login, and again after the settings were edited.
void MontaMemoConfigDireito();

/// Store one switch of the firm, or of this workstation. The running program sees the change at once.
void GravaConfigAtiva(const QString& nome, bool ligada);
void GravaConfigLocal(const QString& nome, bool ligada);

}  // namespace torvic
