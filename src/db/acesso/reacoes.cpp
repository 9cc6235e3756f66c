#include "db/acesso/reacoes.h"

#include <errmsg.h>
#include <mysqld_error.h>

#include <QRegularExpression>
#include <QScopeGuard>

#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/encerramento.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr int EnviosPorComando = 3;

/// The statement never reached the server, or the server undid it.
bool SemEfeito(const TErroSql& erro) {
    return erro.Numero() == CR_SERVER_GONE_ERROR || erro.Falha() == TFalhaSql::Bloqueio;
}

bool Repara(const QString& tabela, TConexao& conexao) {
    if (!EhIdentificador(tabela)) return false;
    try {
        conexao.Executa({"repair table ?", Identificador(tabela)});
        return true;
    } catch (const TErroSql&) {
        return false;  // the damage itself is what gets reported
    }
}

/// Mends what it can. True when the statement is worth sending again, which a write is only if it had no effect.
bool Remedia(const TErroSql& erro, const TSql& sql, TPedidoSql pedido, TConexao& conexao) {
    const bool leitura = pedido == TPedidoSql::Leitura;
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

/// Creates the table whose absence caused `erro`, when the program knows how and has not tried it before for this
/// statement. True when the statement is worth sending again.
bool CriaTabelaAusente(const TErroSql& erro, TConexao& conexao, QStringList& tentadas) {
    // A declaration sends statements of its own, which must not ask for the same table again.
    static QStringList emCriacao;
    const QString tabela = TabelaAusente(erro, conexao);
    if (tabela.isEmpty() || tentadas.contains(tabela) || emCriacao.contains(tabela) || TTransacao::AlgumaAberta()) {
        return false;
    }
    tentadas << tabela;
    emCriacao << tabela;
    const auto fim = qScopeGuard([] { emCriacao.removeLast(); });
    return Navegacao.DeclaraTabelaAusente(tabela, conexao);
}

/// Says what hinders the opening. True when it is worth another try.
bool InsisteEmAbrir(const TErroSql& erro, const TSql& sql) {
    const QString arquivo = TabelaDoSql(sql);
    const QString detalhe = sql.Texto() + '\n' + erro.Retorno();
    const auto mostra = [](int numero, const QString& texto) {
        Mensagem({.Texto = texto, .Titulo = QString("Muito importante (%1) !!!").arg(numero)});
    };
    switch (erro.Falha()) {
        case TFalhaSql::Conexao:
            return Pergunta({.Texto = ", não foi possível abrir o arquivo (" + arquivo + ") com o retorno:\n" +
                                      erro.Retorno() + "\nAtenção !!! Devo continuar tentando ?",
                             .Titulo = "Muito importante (2) !!!",
                             .Tempo = 5});
        case TFalhaSql::Corrompida: RelataArquivoCorrompido(arquivo, detalhe);
        case TFalhaSql::SemTabela:
        case TFalhaSql::SemColuna:
            GravaLog("Arquivo ausente" + arquivo, detalhe);
            mostra(6, " o arquivo [" + arquivo +
                          "] está ausente, tentei criar mas não tive sucesso provavelmente será necessário recriar "
                          "esse arquivo, não será possível continuar o sistema será encerrado !!!\n" +
                          detalhe);
            EncerraPrograma();
        default: break;
    }
    if (erro.Numero() == ER_ILLEGAL_PARAMETER_DATA_TYPES2_FOR_OPERATION ||
        erro.Numero() == ER_ILLEGAL_PARAMETER_DATA_TYPE_FOR_OPERATION) {
        mostra(4, " o arquivo [" + arquivo +
                      "] está com estrututa incorreta verifique a mensagem original abaixo e veja com o suporte "
                      "técnico como corrigir esse problema !!!\n" +
                      detalhe);
    }
    return false;
}

}  // namespace

void Insiste(const TSql& sql, TPedidoSql pedido, TConexao& conexao, const std::function<void()>& envia) {
    for (int envios = 1;; ++envios) {
        conexao.Retoma();
        try {
            return CriandoTabelas(conexao, envia);
        } catch (const TErroSql& erro) {
            const bool podeRepetir = envios < EnviosPorComando && !TTransacao::AlgumaAberta();
            if (!podeRepetir || !Remedia(erro, sql, pedido, conexao)) throw;
        }
    }
}

void RegistrandoFalha(TConexao& conexao, const std::function<void()>& pedido) {
    try {
        pedido();
    } catch (const TErroSql& erro) {
        // A transaction logs it itself, once undone.
        if (!conexao.EmTransacao()) RegistraFalhaSql(erro, conexao);
        throw;
    }
}

QString TabelaAusente(const TErroSql& erro, const TConexao& conexao) {
    if (erro.Numero() != ER_NO_SUCH_TABLE) return {};
    static const QRegularExpression nome(R"('([^'.]+)\.([^']+)')");
    const QRegularExpressionMatch achado = nome.match(erro.Retorno());
    return Iguais(achado.captured(1), conexao.Parametros.Banco) ? achado.captured(2).toLower() : QString();
}

void CriandoTabelas(TConexao& conexao, const std::function<void()>& envio) {
    for (QStringList tentadas;;) {
        try {
            return envio();
        } catch (const TErroSql& erro) {
            if (!CriaTabelaAusente(erro, conexao, tentadas)) throw;
        }
    }
}

bool AbreOuRelata(const TSql& sql, TConexao& conexao, const std::function<void()>& abre) {
    while (GaranteConexao(conexao, "Abrir arquivo ma 1", sql)) {
        try {
            abre();
            return true;
        } catch (const TErroSql& erro) {
            RelancaEmTransacao();
            if (!InsisteEmAbrir(erro, sql)) return false;
        }
    }
    return false;
}

void RelataArquivoCorrompido(const QString& tabela, const QString& detalhe) {
    GravaLog("Arquivo crashed", "Arquivo [" + tabela + "] danificado com a sintaxe " + detalhe);
    Mensagem({.Texto = " o arquivo [" + tabela +
                       "] está corrompido, tentei reparar mas não tive sucesso provavelmente será necessário restaurar "
                       "backup desse arquivo não será possível continuar o sistema será encerrado, comunique ao "
                       "suporte técnico da Torvic !!!\n" +
                       detalhe,
              .Titulo = "Muito importante (5) !!!"});
    EncerraPrograma();
}

void RelancaEmTransacao() {
    if (TTransacao::AlgumaAberta()) throw;
}

}  // namespace torvic
