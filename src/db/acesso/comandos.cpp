#include "db/acesso/comandos.h"

#include <errmsg.h>
#include <mysqld_error.h>

#include <QRegularExpression>
#include <optional>

#include "core/mensagem.h"
#include "db/acesso/reacoes.h"
#include "db/log.h"
#include "db/segredos.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

constexpr int EnviosPorComando = 3;

QString Verbo(const TSql& sql) {
    return QString::fromUtf8(sql.Bytes().substr(0, 40).c_str()).simplified().section(' ', 0, 0).toLower();
}

/// The statement never reached the server, or the server undid it.
bool SemEfeito(const TErroSql& erro) {
    return erro.Numero() == CR_SERVER_GONE_ERROR || erro.Falha() == TFalhaSql::Bloqueio;
}

struct TEnvio {
    bool Executou = false;
    /// Empty also when the user gave up connecting.
    std::optional<TErroSql> Erro = {};
};

TEnvio Envia(const TSql& sql, TConexao& conexao, const char* marca) {
    QStringList tentadas;
    for (int envios = 1; GaranteConexao(conexao, marca);) {
        try {
            conexao.Executa(sql);
            return {true};
        } catch (const TErroSql& erro) {
            RelancaEmTransacao();
            if (erro.Numero() == ER_BAD_TABLE_ERROR && Verbo(sql) == "drop") return {true};
            if (SemEfeito(erro) && envios++ < EnviosPorComando) continue;
            // A table is not created just to be reshaped or renamed.
            const bool querLinhas = !QStringList{"alter", "drop", "rename", "repair"}.contains(Verbo(sql));
            if (!querLinhas || !CriaTabelaAusente(erro, conexao, tentadas)) return {false, erro};
        }
    }
    return {};
}

QString Detalhe(const TErroSql& erro) {
    return erro.Comando() + '\n' + erro.Retorno();
}

/// True when the failure counts as success: there was nothing to change.
bool RelataFalha(const TSql& sql, const TErroSql& erro, const TConexao& conexao, bool mostra) {
    if (erro.Falha() == TFalhaSql::SemTabela && QStringList{"update", "delete", "alter", "drop"}.contains(Verbo(sql))) {
        GravaLog("Executa update", Detalhe(erro));
        return true;
    }
    GaranteConexao(TcDb->Rede, "ExecutaSql");
    RegistraFalhaSql(erro, conexao);
    if (mostra) Mensagem({.Texto = TextoDaFalha("(ExecutaSql) ", erro), .Tempo = 10});
    return false;
}

TConsulta Abre(const TSql& sql, TConexao& conexao, TSemSolucao semSolucao) {
    TConsulta consulta;
    AbreComReacoes(conexao, sql, semSolucao, [&] { consulta = {ComSegredosAbertos(conexao.Consulta(sql)), true}; });
    return consulta;
}

TResultado Le(const TSql& sql, TConexao& conexao) {
    return ComSegredosAbertos(CriandoTabelas(conexao, [&] { return conexao.Consulta(sql); }));
}

TResultado LeEmSilencio(const TSql& sql, TConexao& conexao) {
    for (int tentativa = 1; tentativa <= 2; ++tentativa) {
        try {
            return Le(sql, conexao);
        } catch (const TErroSql&) {
            RelancaEmTransacao();
            if (conexao.Conectada()) break;
        }
        Reconecta(conexao);
    }
    return {};
}

bool Repara(const QString& tabela, TConexao& conexao) {
    return EhIdentificador(tabela) && ExecutaSql({"repair table ?", Identificador(tabela)}, conexao, {.Mostra = false});
}

enum class TPedido { Leitura, Escrita };

/// Mends what it can. True when the statement is worth sending again, which a write is only if it had no effect.
bool Remedia(const TErroSql& erro, const TSql& sql, TPedido pedido, TConexao& conexao) {
    const bool leitura = pedido == TPedido::Leitura;
    switch (erro.Falha()) {
        case TFalhaSql::Conexao: return leitura || SemEfeito(erro);
        case TFalhaSql::Bloqueio: return true;
        case TFalhaSql::SemTabela: return TabelaAusente(erro, conexao) == NomeTabelaLog() && CriaTabelaLog();
        case TFalhaSql::Corrompida: {
            // These two come from opening the table; the others may come after some rows were written.
            const bool aoAbrir = erro.Numero() == 144 || erro.Numero() == 145;
            return Repara(TabelaDoSql(sql), conexao) && (leitura || aoAbrir);
        }
        default: return false;
    }
}

template <typename TFuncao>
auto Insiste(const TSql& sql, TPedido pedido, TConexao& conexao, const TFuncao& envia) {
    for (int envios = 1;; ++envios) {
        conexao.Retoma();
        try {
            return CriandoTabelas(conexao, envia);
        } catch (const TErroSql& erro) {
            // Its transaction logs it, once undone.
            if (conexao.EmTransacao()) throw;
            const bool podeRepetir = envios < EnviosPorComando && !TTransacao::AlgumaAberta();
            if (podeRepetir && Remedia(erro, sql, pedido, conexao)) continue;
            RegistraFalhaSql(erro, conexao);
            throw;
        }
    }
}

}  // namespace

TResultado LeSql(const TSql& sql, TConexao& conexao) {
    return ComSegredosAbertos(Insiste(sql, TPedido::Leitura, conexao, [&] { return conexao.Consulta(sql); }));
}

qint64 GravaSql(const TSql& sql, TConexao& conexao) {
    return Insiste(sql, TPedido::Escrita, conexao, [&] { return conexao.Executa(sql); });
}

bool ExecutaSql(const TSql& sql, TConexao& conexao, TOpcoesSql opcoes) {
    const TEnvio envio = Envia(sql, conexao, "ExecutaSql");
    const bool executou = envio.Erro ? RelataFalha(sql, *envio.Erro, conexao, opcoes.Mostra) : envio.Executou;
    if (opcoes.Rastro) GravaLog("Executa Sql rastro", sql.Texto());
    return executou;
}

bool ExecutaSqlTmp(const TSql& sql, TOpcoesSql opcoes) {
    return ExecutaSql(sql, TcDb->Tmp, opcoes);
}

bool ExecutaSqlLocal(const TSql& sql) {
    return Envia(sql, TcDb->Local, "ESL").Executou;
}

bool ExecutaSqlCaptura(const TSql& sql) {
    Reconecta(TcDb->ArqCaptura);
    try {
        TcDb->ArqCaptura.Executa(sql);
    } catch (const TErroSql& erro) {
        RelancaEmTransacao();
        if (Verbo(sql) == "drop") return true;
        GravaLog("Executa Sql Captura", Detalhe(erro));
        return false;
    }
    return true;
}

TConsulta AbrirArquivo(const TSql& sql, TConexao& conexao) {
    return Abre(sql, conexao, TSemSolucao::EncerraPrograma);
}

TConsulta TentaAbrirArquivo(const TSql& sql, TConexao& conexao) {
    return Abre(sql, conexao, TSemSolucao::Desiste);
}

TValor ValorSql(const TSql& sql, TConexao& conexao) {
    return LeEmSilencio(sql, conexao).Valor();
}

qint64 ContaSql(const TSql& sql, TConexao& conexao) {
    try {
        return Le(sql, conexao).Valor().Inteiro();
    } catch (const TErroSql& erro) {
        RelancaEmTransacao();
        Mensagem({.Texto = TextoDaFalha("(ContaSql) ", erro)});
        return 0;
    }
}

int ContaRegistros(const TSql& sql, TConexao& conexao) {
    return LeEmSilencio(sql, conexao).Total();
}

qint64 UltimoRecnoMySql(TConexao& conexao) {
    return conexao.UltimoId();
}

qint64 UltimoRegistro(const QString& tabela, const QString& campo, const TSql& condicao, TConexao& conexao) {
    const TSelecao maior{.Tabela = tabela, .Colunas = {"max(?)", Identificador(campo)}, .Condicao = condicao};
    return LeSql(maior.Sql(), conexao).Valor().Inteiro();
}

TMoeda SomaSql(const QString& tabela, const TSql& expressao, const TSql& condicao, TConexao& conexao) {
    // Added as decimals, so that the errors of many doubles do not pile up.
    const TSelecao soma{
        .Tabela = tabela, .Colunas = {"sum(cast((?) as decimal(30,8)))", expressao}, .Condicao = condicao};
    return LeSql(soma.Sql(), conexao).Valor().Moeda();
}

QString TabelaDoSql(const TSql& sql) {
    const QString texto = sql.Texto().toLower();
    for (const QString palavra : {"from", "into", "update"}) {
        const auto achado = QRegularExpression("\\b" + palavra + R"(\s+([\w$.`]+))").match(texto);
        if (achado.hasMatch()) return achado.captured(1).remove('`');
    }
    return {};
}

}  // namespace torvic
