#pragma once

// The shares of a title that was split, apportioned or divided by its difference are the same money as the title. Where
// a list holds both, the shares are repeated: they enter no total, and nobody is billed for them.

#include <QSet>

#include "finance/titulos/titulo.h"
#include "platform/sql/sql.h"

namespace torvic {

/// How much of a title's document stays in that of its difference.
inline constexpr int TamanhoSemSufixo = 18;
/// The rows of a difference bear no link: this document, the party and the due date tie them to their title.
QString DocumentoDaDiferenca(const TTitulo& titulo);
/// One of the rows into which a title was divided by its difference.
bool EhParteDeDiferenca(const TTitulo& titulo);

/// True for the repeated ones among the titles of `tabela` that meet `condicao`.
TSql CondicaoDeRepetido(const QString& tabela, const TSql& condicao);

/// The same for titles in memory: show it all of them, then ask. "NORMAL" titles may be left out.
class TRepetidos {
public:
    void Ve(const TTitulo& titulo);
    bool Repete(const TTitulo& titulo) const;

private:
    QSet<QString> grupos_;
    QSet<QString> diferencas_;
};

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos);

}  // namespace torvic
