#pragma once

#include <QString>

#include <functional>
#include <vector>

#include "platform/sql/sql.h"

class QWidget;

/// The two lookups. Conditions come without "where"; a null connection is the network database. Of clients and the
/// like, they offer those that the user may see.
namespace torvic {

class TCampo;
class TConexao;

struct TColunaF3 {
    QString Nome;
    /// Per cent of the lookup's width; 0 hides the column.
    int Largura = 100;
};

struct TAjudaF3 {
    QString Titulo;
    QString Tabela;
    /// Up to four, each with a search box above it.
    std::vector<TColunaF3> Colunas;
    /// The list's width in pixels.
    int Largura = 400;
    /// The column whose value is taken, shown or not. Empty means the first.
    QString Retorno;
    TSql Juncao;
    TSql Condicao;
    TSql Grupo;
    /// The order of the list before anything is typed; by default, the column being searched.
    TSql Ordem;
    /// Where the choice goes: the control when given, else the field, whose row is put in edit.
    TCampo* Campo = nullptr;
    QWidget* Controle = nullptr;
    /// Without either, what the caller's field has, which Enter then keeps.
    QString Texto;
    /// The table that "Editar" opens, and the right that this takes.
    QString TabelaEditor;
    QString DireitoEditor;
    bool DuploCliqueEscolhe = true;
    /// Gets the company of the row chosen, in a table that has one. Of several who bear one name, the one whom a row of
    /// the company that it holds before names comes first.
    QString* Empresa = nullptr;
    TConexao* Conexao = nullptr;
};

/// The lookup window. Waits, and returns the value chosen; empty when the user left without choosing.
///
///     AjudaF3({.Titulo = "Plano de Contas", .Tabela = "ccustos", .Colunas = {{"descricao", 80}, {"codigo", 20}},
///              .Condicao = "ativo<>'N'", .Campo = &titulos["custosecundario"]});
QString AjudaF3(const TAjudaF3& pedido);

struct TComboF3 {
    QString Tabela;
    QString Coluna;
    TSql Condicao;
    TSql Grupo;
    /// The order of the list before anything is typed; by default, `Coluna`.
    TSql Ordem;
    /// A whole select (a union, say) that is listed in place of `Tabela`.
    TSql Consulta;
    bool Distinto = false;
    /// When given, a target field takes this column's value rather than the one shown.
    QString SegundaColuna;
    /// The list drops under this control, as wide as it. It takes the choice unless there is a `Campo`; a bound
    /// control passes the choice on to its field.
    QWidget* Controle = nullptr;
    TCampo* Campo = nullptr;
    /// Off, a typed text that is not in the list goes into the control as it is, and what begins one name is completed.
    bool SomenteDaLista = true;
    /// Takes the focus after Enter. After Esc or a click elsewhere it stays where it was, and Tab moves it as usual.
    QWidget* Proximo = nullptr;
    /// The height, in rows.
    int Linhas = 10;
    TConexao* Conexao = nullptr;
};

/// Drops the list and abandons the current event; the list then works on its own.
[[noreturn]] void ComboF3(const TComboF3& pedido);

/// Drops the list whenever `controle`, which becomes the request's `Controle`, is entered or gets F3. A read-only
/// control drops nothing. Use the second form when the condition depends on the moment.
void ComboF3AoEntrar(QWidget* controle, TComboF3 pedido);
void ComboF3AoEntrar(QWidget* controle, std::function<TComboF3()> pedido);

}  // namespace torvic
