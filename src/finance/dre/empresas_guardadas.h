#pragma once

#include <QStringList>

namespace torvic {

/// The companies that the logged-in user keeps for each side of the statement. None stands for all.
struct TEmpresasGuardadas {
    QStringList Despesa;
    QStringList Receita;
};

TEmpresasGuardadas LeEmpresasDoDre();
void GravaEmpresasDoDre(const TEmpresasGuardadas& empresas);

}  // namespace torvic
