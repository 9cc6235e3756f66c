#pragma once

#include "maintenance/troca/regras.h"

/// The exchanges from end to end, with their transfers, questions and messages.
namespace torvic {

/// Deletes what earlier exchanges left in the folders of packages.
void LimpaPastasDaTroca();

/// Refuses unless the account and both exchange codes are set, and the codes can name a file.
void ExigeConfiguracaoDaTroca();

/// The companies that the user may see, but for the head office; with no other, the first.
QStringList FiliaisVisiveis();

// The company of `escopo` is this installation's exchange code.
void MatrizEnviarFilial(const TEscopo& escopo, const QStringList& itens);
void FilialReceberMatriz(const TEscopo& escopo);
void FilialEnviarMatriz(const TEscopo& escopo);
/// True when something came in.
bool MatrizReceberFilial(const TEscopo& escopo, const QStringList& filiais);

/// The company of `escopo` is the one to capture.
void CapturarWinchester(const TEscopo& escopo, const QStringList& itens);

}  // namespace torvic
