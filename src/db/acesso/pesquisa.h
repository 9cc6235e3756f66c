#pragma once

#include <QStringList>
#include <vector>

#include "db/acesso/comandos.h"

/// Looking rows up by key. They fail as `LeSql` does: "not found" never stands for a failure.
namespace torvic {

struct TCampoValor {
    QString Campo;
    TValor Valor;
};

struct TPesquisa {
    QString Tabela;
    std::vector<TCampoValor> Chaves = {};
    /// Empty means all of them.
    QStringList Campos = {};
    TSql Condicao = {};
    TSql Ordem = {};
    /// `Rede` when null.
    TConexao* Conexao = nullptr;

    /// The select in which every key equals its value.
    TSelecao Selecao() const;
};

/// The row that a lookup found. When it is false, every value is null.
class TResultadoPesquisa {
public:
    explicit TResultadoPesquisa(TResultado consulta = {}) : consulta_(std::move(consulta)) {}

    explicit operator bool() const { return !consulta_.Vazio(); }
    /// By name, or by position from 0. Texts are trimmed.
    TValor operator[](const QString& campo) const;
    TValor operator[](int posicao) const;

private:
    TResultado consulta_;
};

/// The first row that matches. A text with "%" is a "like" pattern, so use `Localiza` where a name must match exactly.
/// Among several keys an empty value also matches null, and when all are empty nothing is found.
///
///     if (const auto conta = PesquisaCampo({"conta", {{"clienteconta", nome}}, {"banco", "agencia"}})) ...
[[nodiscard]] TResultadoPesquisa PesquisaCampo(const TPesquisa& pesquisa);

/// One column of that row as trimmed text; empty when there is no such row.
[[nodiscard]] QString PesquisaCampo(const QString& tabela, const QString& chave, const TValor& valor,
                                    const QString& campo, const TSql& condicao = {}, TConexao& conexao = TcDb->Rede);

/// Every row whose keys equal their values.
[[nodiscard]] TResultado Localiza(const TPesquisa& pesquisa);

/// Whether the table of the network database has a row that meets the condition. It fails as `LeSql` does, so a
/// guard never takes a failure for "no row".
[[nodiscard]] bool Existe(const QString& tabela, const TSql& condicao);
/// The same for a row with exactly that value.
[[nodiscard]] bool Existe(const QString& tabela, const QString& coluna, const QString& valor,
                          const TSql& condicao = {});

}  // namespace torvic
