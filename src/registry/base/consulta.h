#pragma once

#include "platform/widgets/grade.h"

namespace torvic {

/// A read-only grid, which a click on a title sorts.
inline TGrade* GradeDeConsulta(TDataset& dados, const QString& nome, std::vector<TColunaGrade> colunas) {
    dados.SomenteLeitura = true;
    auto* grade = new TGrade(dados, std::move(colunas));
    grade->setObjectName(nome);
    grade->LinhaInteira = true;
    grade->OrdenaPeloTitulo();
    return grade;
}

}  // namespace torvic
