/*
 * Gives a `TDataset` the same reactions to failure that plain statements have. The two basic
 * `LeSql` overloads hand the dataset's own opening to `Abre`, which retries and logs it, and
 * `AbrirArquivo` and `Localiza` build on them. In the other direction, `ValoresDe` collects field
 * values for the functions that update or insert a row.
 */
#include "db/acesso/datasets.h"

#include "db/acesso/reacoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TValoresRegistro ValoresDe(const std::vector<TCampo*>& campos) {
    TValoresRegistro valores;
    for (const TCampo* campo : campos) {
        if (!campo->EhCalculado()) valores.push_back({campo->Nome(), campo->Valor()});
    }
    return valores;
}

TConexao& ConexaoDe(const TDataset& dados) {
    return dados.Conexao() ? *dados.Conexao() : TcDb->Rede;
}

void Abre(TDataset& dados, const TSql& sql, TConexao& conexao, const std::function<void()>& abre) {
    try {
        RegistrandoFalha(conexao, [&] { Insiste(sql, TPedidoSql::Leitura, conexao, abre); });
    } catch (...) {
        // Closed, so that no rows of an earlier query pass for the answer to this one.
        dados.Fecha();
        throw;
    }
}

}  // namespace

void LeSql(TDataset& dados, const TSelecao& selecao, TConexao& conexao) {
    Abre(dados, selecao.Sql(), conexao, [&] { dados.Abre(conexao, selecao); });
}

void LeSql(TDataset& dados, const TSql& sql, TConexao& conexao) {
    Abre(dados, sql, conexao, [&] { dados.Abre(conexao, sql); });
}

void LeEmMemoria(TDataset& dados, const TSql& sql, TConexao& conexao) {
    // Closing comes first because `LeSql` may throw, which must not leave the old rows in place.
    dados.Fecha();
    dados.AbreEmMemoria(LeSql(sql, conexao));
}

bool AbrirArquivo(TDataset& dados, const TSql& sql, TConexao& conexao) {
    return AbreOuRelata(sql, conexao, [&] { LeSql(dados, sql, conexao); });
}

bool ExecutaSql(const TSql& sql, TDataset& dados, const TCampoValor& posicao) {
    // After a failure the dataset is not reloaded and keeps its rows and position.
    if (!ExecutaSql(sql, ConexaoDe(dados))) return false;
    dados.Recarrega();
    dados.Localiza(posicao.Campo, posicao.Valor);
    return true;
}

bool Localiza(TDataset& dados, const TPesquisa& pesquisa) {
    LeSql(dados, pesquisa.Selecao(), pesquisa.Conexao ? *pesquisa.Conexao : TcDb->Rede);
    return !dados.Vazio();
}

bool AtualizaRegistro(const TDataset& dados, const QString& tabela, qint64 recno) {
    const bool emEdicao = dados.Estado() == TEstadoDataset::Editando;
    if (emEdicao && Iguais(tabela, dados.Tabela())) dados.ExigeSemConflito();
    // While editing, only the altered fields are written, so another user's change to a different
    // field survives: with just `fone` altered, `nome` is not sent. In any other state every field
    // that is not calculated goes out.
    return AtualizaRegistro(ValoresDe(emEdicao ? dados.Alterados() : dados.Campos()), tabela, recno, ConexaoDe(dados));
}

qint64 InsereRegistro(const TDataset& dados, const QString& tabela, TConexao& conexao) {
    return InsereRegistro(ValoresDe(dados.Campos()), tabela, conexao);
}

TSql ListaCampos(const TDataset& dados, bool comRecno, const QString& tabela) {
    QStringList nomes;
    for (const TCampo* campo : dados.Campos()) {
        // Fields `recno`, `nome` and a calculated one, with `comRecno` false and `tabela` "cli",
        // leave just cli.nome.
        if (campo->EhCalculado() || (!comRecno && Iguais(campo->Nome(), "recno"))) continue;
        nomes << (tabela.isEmpty() ? campo->Nome() : tabela + '.' + campo->Nome());
    }
    return Identificadores(nomes);
}

}  // namespace torvic
