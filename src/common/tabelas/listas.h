#pragma once

#include <QString>

#include "platform/sql/sql.h"

class QComboBox;

/// Lists filled from one column of a table. Each value comes once, case apart, and never twice into the same list.
namespace torvic {

class TConexao;
class TListaMarcavel;

struct TOrigemLista {
    QString Tabela;
    QString Campo;
    TSql Condicao;
    bool Decrescente = false;
    /// "JOSÉ DA SILVA" is listed as "José da Silva".
    bool PrimeiraMaiuscula = false;
    /// A combo starts with an empty item.
    bool LinhaEmBranco = false;
    /// Off, the values follow those already in the list.
    bool Limpar = true;
    /// The network database when null.
    TConexao* Conexao = nullptr;
};

/// In the column's order.
QStringList ValoresDaColuna(const TOrigemLista& origem);

/// What the combo shows is kept, if it still can be.
void PreencheCombo(QComboBox* combo, const TOrigemLista& origem);
void PreencheChecklist(TListaMarcavel* lista, const TOrigemLista& origem, bool marcado = false);

}  // namespace torvic
