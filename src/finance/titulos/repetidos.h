#pragma once

// The shares of a split or apportioned title are the same money as the title. Where a list holds both, the shares are
// repeated: they enter no total, and nobody is billed for them.

#include <QSet>

#include "finance/titulos/titulo.h"
#include "platform/sql/sql.h"

namespace torvic {

/// True for the repeated ones among the titles of `tabela` that meet `condicao`.
TSql CondicaoDeRepetido(const QString& tabela, const TSql& condicao);

/// The same for titles in memory: show it all of them, then ask.
class TRepetidos {
public:
    void Ve(const QString& tipoLancamento, const QString& documentoAuxiliar);
    bool Repete(const QString& tipoLancamento, const QString& documentoAuxiliar) const;

private:
    QSet<QString> grupos_;
};

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos);

}  // namespace torvic
