#pragma once

#include <QString>
#include <QTreeWidget>

#include <functional>

namespace torvic {

class TConexao;
class TSql;

/// A leaf of a switch or rights tree; its picture shows whether it is on. Tell it from a group with `dynamic_cast`.
class TFolhaConfig : public QTreeWidgetItem {
public:
    TFolhaConfig(QTreeWidgetItem* grupo, const QString& texto, QString nome, bool ligada, bool encontrada);

    const QString& Nome() const { return nome_; }  ///< The key of the switch or right.
    bool Ligada() const { return ligada_; }
    bool Encontrada() const { return encontrada_; }  ///< Matches the search text; shown in red.

    /// Changes what the leaf shows and drops its search mark. Storing the change is up to the caller.
    void Liga(bool ligada);

private:
    void Pinta();

    QString nome_;
    bool ligada_;
    bool encontrada_;
};

struct TOpcoesArvore {
    QString Filtro = {};    ///< Leaves whose text holds it, in any letter case, are marked and counted.
    bool Expandir = false;  ///< Opens every group and selects the first.
};

/// Fills `arvore` with the rows of a switch or rights table that meet `condicao`, grouped and ordered by their four
/// levels. Leaves read "[007] text", with the row's `id_cfblob`. Returns how many leaves match the filter.
int MontaArvoreConfig(QTreeWidget* arvore, TConexao& conexao, const QString& tabela, const TSql& condicao,
                      const TOpcoesArvore& opcoes = {});

/// Space is a double click on the current row, but not among typed words: they look for a row, and nothing tells that
/// they change one.
void AoTeclarEspaco(QTreeWidget* arvore, std::function<void(QTreeWidgetItem*)> alterna);

}  // namespace torvic
