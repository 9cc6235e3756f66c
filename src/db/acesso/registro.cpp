/*
 * Writes named values into one row, guided by the columns that a select on the table returns.
 * `Atribuicoes` pairs each value with its column and converts it to that column's type;
 * `TAtribuicao` then decides whether it differs, how it goes into the statement and how it reads
 * in the log. An update compares with the stored row first, while an insert needs only the
 * columns.
 */
#include "db/acesso/registro.h"

#include "core/conversao/textos.h"
#include "db/log.h"
#include "db/segredos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A value on its way to a column of the table.
struct TAtribuicao {
    // Points into the `TResultado` given to `Atribuicoes`, which must outlive this.
    const TColunaDoResultado* Coluna;
    TValor Valor;

    bool Blob() const { return Coluna->Tipo == TTipoValor::Blob; }
    bool Oculta() const { return Coluna->Tipo == TTipoValor::Texto && ColunaOculta(Coluna->Tabela, Coluna->Nome); }

    // Null and empty text both read as "", so changing one into the other does not count as a
    // difference.
    bool Difere(const TValor& guardado) const {
        return Blob() ? Valor.Bytes() != guardado.Bytes() : Valor.Texto() != guardado.Texto();
    }

    // The secret and hidden cases come before the null test, so a null there is still written as a
    // sealed or hidden empty text. Elsewhere a null becomes 0 for a number, null for a date or
    // time and '' for the rest.
    TSql Sql() const {
        if (ColunaSecreta(*Coluna)) return {"?", Selado(Valor.Texto())};
        if (Oculta()) return {"?", TSegredo{Valor.Texto()}};
        if (!Valor.Nulo()) return {"?", Valor};
        switch (Coluna->Tipo) {
            case TTipoValor::Inteiro:
            case TTipoValor::Real: return "0";
            case TTipoValor::Data:
            case TTipoValor::Hora:
            case TTipoValor::DataHora: return "null";
            default: return "''";
        }
    }

    // Gives, for example, "Campo [nome] (Ana) ==>  (Eva)". A hidden column shows the placeholder
    // on both sides, and a blob shows empty parentheses.
    QString Mudanca(const TValor& guardado) const {
        const auto noLog = [this](const TValor& valor) {
            return Oculta() ? QString(SegredoOculto) : Blob() ? QString() : valor.Texto();
        };
        return "Campo [" + Coluna->Nome + "] (" + noLog(guardado) + ") ==>  (" + noLog(Valor) + ")";
    }
};

/// In the table's order. They point into `tabela`.
std::vector<TAtribuicao> Atribuicoes(const TValoresRegistro& valores, const TResultado& tabela) {
    std::vector<TAtribuicao> atribuicoes;
    for (const TColunaDoResultado& coluna : tabela.Colunas()) {
        // When two values name the same column, the first one counts.
        const auto dado = std::ranges::find_if(valores, [&](const auto& v) { return Iguais(v.Campo, coluna.Nome); });
        if (dado == valores.end() || Iguais(coluna.Nome, "recno")) continue;
        atribuicoes.push_back({&coluna, dado->Valor.Como(coluna.Tipo)});
    }
    return atribuicoes;
}

}  // namespace

bool AtualizaRegistro(const TValoresRegistro& valores, const QString& tabela, qint64 recno, TConexao& conexao) {
    const TResultado guardado = LeSql({"select * from ? where recno=?", Identificador(tabela), recno}, conexao);
    if (guardado.Vazio()) return false;

    std::vector<TSql> itens;
    QStringList mudancas;
    for (const TAtribuicao& atribuicao : Atribuicoes(valores, guardado)) {
        const TValor anterior = guardado.Primeira()[atribuicao.Coluna->Nome];
        if (!atribuicao.Difere(anterior)) continue;
        itens.push_back({"?=?", Identificador(atribuicao.Coluna->Nome), atribuicao.Sql()});
        mudancas << atribuicao.Mudanca(anterior);
    }
    // Nothing differs, so the row is already as asked: true, with no update and no log entry.
    if (itens.empty()) return true;

    GravaSql({"update ? set ? where recno=?", Identificador(tabela), itens, recno}, conexao);
    // Logged only after `GravaSql` returns, so an update that throws leaves no entry for a change
    // that was not made.
    mudancas << "Alteração " + PrimeiraMaiuscula(tabela) + " (Registro=" + QString::number(recno) + ")";
    GravaLog("Alteração Arquivo", mudancas.join("\r\n"));
    return true;
}

qint64 InsereRegistro(const TValoresRegistro& valores, const QString& tabela, TConexao& conexao) {
    // "limit 0" brings the columns without reading a row.
    const TResultado modelo = LeSql({"select * from ? limit 0", Identificador(tabela)}, conexao);
    QStringList colunas;
    std::vector<TSql> itens;
    for (const TAtribuicao& atribuicao : Atribuicoes(valores, modelo)) {
        colunas << atribuicao.Coluna->Nome;
        itens.push_back(atribuicao.Sql());
    }
    if (itens.empty()) return 0;
    GravaSql({"insert into ? (?) values (?)", Identificador(tabela), Identificadores(colunas), itens}, conexao);
    // Must follow the insert on the same connection, before another insert there replaces the
    // number.
    return conexao.UltimoId();
}

}  // namespace torvic
