/*
 * Sends statements through `Insiste`, which may run them more than once, and then settles what a
 * lasting failure means to the caller. `LeSql` and `GravaSql` log it and let the `TErroSql`
 * through. The `ExecutaSql` group goes through `Envia`, which turns it into false, and the readers
 * that must always have an answer turn it into an empty result or 0.
 */
#include "db/acesso/comandos.h"

#include <errmsg.h>
#include <mysqld_error.h>

#include "core/mensagem.h"
#include "db/acesso/reacoes.h"
#include "db/log.h"
#include "db/segredos.h"

namespace torvic {
namespace {

QString Detalhe(const TErroSql& erro) {
    return erro.Comando() + '\n' + erro.Retorno();
}

QString TextoDaFalha(const QString& prefixo, const TErroSql& erro) {
    return prefixo + erro.Retorno() + '\n' + erro.Explicacao();
}

template <typename TFalha>
bool Envia(const TSql& sql, TConexao& conexao, const TFalha& aoFalhar) {
    const auto envia = [&] {
        Insiste(sql, TPedidoSql::Escrita, conexao, [&] { conexao.Executa(sql); });
        return true;
    };
    return Responde(envia, [&](const TErroSql& erro) {
        if (erro.Numero() == ER_BAD_TABLE_ERROR) return true;  // a drop with nothing to drop
        // A connection error answers false without calling `aoFalhar`, so the callers' handlers
        // neither log nor show it.
        return erro.Numero() != CR_CONNECTION_ERROR && aoFalhar(erro);
    });
}

// A failure looks just like a query without rows, though `LeSql` has already had it logged.
TResultado LeEmSilencio(const TSql& sql, TConexao& conexao) {
    return Responde([&] { return LeSql(sql, conexao); }, [](const TErroSql&) { return TResultado(); });
}

}  // namespace

TResultado LeSql(const TSql& sql, TConexao& conexao) {
    TResultado linhas;
    // The rows are assigned, not appended, so a repeated attempt cannot double them.
    RegistrandoFalha(conexao,
                     [&] { Insiste(sql, TPedidoSql::Leitura, conexao, [&] { linhas = conexao.Consulta(sql); }); });
    return ComSegredosAbertos(linhas);
}

qint64 GravaSql(const TSql& sql, TConexao& conexao) {
    qint64 linhas = 0;
    RegistrandoFalha(conexao,
                     [&] { Insiste(sql, TPedidoSql::Escrita, conexao, [&] { linhas = conexao.Executa(sql); }); });
    return linhas;
}

TConsulta AbrirArquivo(const TSql& sql, TConexao& conexao) {
    TConsulta consulta;
    // `Aberta` becomes true only once `LeSql` has returned; if it throws, `consulta` keeps its
    // closed default.
    AbreOuRelata(sql, conexao, [&] { consulta = {LeSql(sql, conexao), true}; });
    return consulta;
}

bool ExecutaSql(const TSql& sql, TConexao& conexao, TOpcoesSql opcoes) {
    const bool executou = Envia(sql, conexao, [&](const TErroSql& erro) {
        // Blanks and line breaks before the verb are dropped: "\n  UPDATE  conta set" gives
        // "update". Over 40 leading blanks would leave it empty, and the failure would count as an
        // ordinary one.
        const QString verbo = sql.Texto().left(40).simplified().section(' ', 0, 0).toLower();
        // A missing table has no rows to change, so these count as done; an insert would lose data
        // and still fails.
        if (erro.Falha() == TFalhaSql::SemTabela && QStringList{"update", "delete", "alter"}.contains(verbo)) {
            GravaLog("Executa update", Detalhe(erro));
            return true;
        }
        RegistraFalhaSql(erro, conexao);
        if (opcoes.Mostra) Mensagem({.Texto = TextoDaFalha("(ExecutaSql) ", erro), .Tempo = 10});
        return false;
    });
    if (opcoes.Rastro) GravaLog("Executa Sql rastro", sql.Texto());
    return executou;
}

bool ExecutaSqlTmp(const TSql& sql, TOpcoesSql opcoes) {
    return ExecutaSql(sql, TcDb->Tmp, opcoes);
}

bool ExecutaSqlLocal(const TSql& sql) {
    return Envia(sql, TcDb->Local, [](const TErroSql&) { return false; });
}

bool ExecutaSqlCaptura(const TSql& sql) {
    return Envia(sql, TcDb->ArqCaptura, [](const TErroSql& erro) {
        GravaLog("Executa Sql Captura", Detalhe(erro));
        return false;
    });
}

TValor ValorSql(const TSql& sql, TConexao& conexao) {
    return LeEmSilencio(sql, conexao).Valor();
}

qint64 ContaSql(const TSql& sql, TConexao& conexao) {
    return Responde([&] { return LeSql(sql, conexao).Valor().Inteiro(); },
                    [](const TErroSql& erro) {
                        Mensagem({.Texto = TextoDaFalha("(ContaSql) ", erro)});
                        return 0;
                    });
}

int ContaRegistros(const TSql& sql, TConexao& conexao) {
    return LeEmSilencio(sql, conexao).Total();
}

qint64 UltimoRecnoMySql(TConexao& conexao) {
    return conexao.UltimoId();
}

qint64 UltimoRegistro(const QString& tabela, const QString& campo, const TSql& condicao, TConexao& conexao) {
    // Without grouping, max returns one row even when nothing matches, and its null reads as 0.
    const TSelecao maior{.Tabela = tabela, .Colunas = {"max(?)", Identificador(campo)}, .Condicao = condicao};
    return LeSql(maior.Sql(), conexao).Valor().Inteiro();
}

TMoeda SomaSql(const QString& tabela, const TSql& expressao, const TSql& condicao, TConexao& conexao) {
    // Added as decimals, so that the errors of many doubles do not pile up.
    const TSelecao soma{
        .Tabela = tabela, .Colunas = {"sum(cast((?) as decimal(30,8)))", expressao}, .Condicao = condicao};
    return LeSql(soma.Sql(), conexao).Valor().Moeda();
}

}  // namespace torvic
