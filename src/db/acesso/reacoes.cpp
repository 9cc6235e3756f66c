#include "db/acesso/reacoes.h"

#include <mysqld_error.h>

#include <QRegularExpression>
#include <QScopeGuard>

#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/encerramento.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr int TentativasDeAbrir = 9;

void Mostra(int numero, const QString& texto) {
    Mensagem({.Texto = ComUsuario(texto), .Titulo = QString("Muito importante (%1) !!!").arg(numero)});
}

/// A query whose opening failed, and what is done about it.
class TFalhaAoAbrir {
public:
    TFalhaAoAbrir(TConexao& conexao, const TSql& sql, const TErroSql& erro, TSemSolucao semSolucao, bool ultima)
        : conexao_(conexao), sql_(sql), erro_(erro), semSolucao_(semSolucao), ultima_(ultima) {
        if (tabela_.isEmpty()) tabela_ = TabelaDoSql(sql);
    }

    /// True when the query is worth another try.
    bool Reage() const {
        switch (erro_.Falha()) {
            case TFalhaSql::Conexao: return ConexaoPerdida();
            case TFalhaSql::Corrompida: return Corrompida();
            case TFalhaSql::SemTabela:
            case TFalhaSql::SemColuna: return Ausente();
            case TFalhaSql::Bloqueio: return !ultima_;
            default: return Outra();
        }
    }

private:
    QString Detalhe() const { return sql_.Texto() + "\n" + erro_.Retorno(); }

    bool ConexaoPerdida() const {
        if (ultima_) {
            Mostra(7, QString(" mensagem necessário informar ao suporte da Torvic \n") + erro_.Retorno());
            return false;
        }
        while (!GaranteConexao(conexao_, "Abrir arquivo ma 2", sql_)) {
            const bool sim =
                Pergunta({.Texto = ComUsuario(", não foi possível abrir o arquivo (" + tabela_ + ") com o retorno:\n" +
                                              erro_.Retorno() + "\nAtenção !!! Devo continuar tentando ?"),
                          .Titulo = "Muito importante (2) !!!",
                          .Tempo = 5});
            if (!sim) return false;
        }
        return true;
    }

    bool Corrompida() const {
        if (!ultima_ && EhIdentificador(tabela_)) {
            // The next try tells whether it worked.
            std::ignore = ExecutaSql({"repair table ?", Identificador(tabela_)}, conexao_, {.Mostra = false});
            return true;
        }
        RelataArquivoCorrompido(tabela_, Detalhe(), semSolucao_);
        return false;
    }

    bool Ausente() const {
        if (!ultima_ && tabela_ == NomeTabelaLog() && CriaTabelaLog()) return true;
        if (semSolucao_ == TSemSolucao::Desiste) return false;
        GravaLog("Arquivo ausente" + tabela_, Detalhe());
        Mostra(6, " o arquivo [" + tabela_ +
                      "] está ausente, tentei criar mas não tive sucesso provavelmente será necessário recriar esse "
                      "arquivo, não será possível continuar o sistema será encerrado !!!\n" +
                      Detalhe());
        EncerraPrograma();
    }

    bool Outra() const {
        const bool tipoIncompativel = erro_.Numero() == ER_ILLEGAL_PARAMETER_DATA_TYPES2_FOR_OPERATION ||
                                      erro_.Numero() == ER_ILLEGAL_PARAMETER_DATA_TYPE_FOR_OPERATION;
        if (tipoIncompativel) {
            Mostra(4, " o arquivo [" + tabela_ +
                          "] está com estrututa incorreta verifique a mensagem original abaixo e veja com o suporte "
                          "técnico como corrigir esse problema !!!\n" +
                          Detalhe());
        } else {
            qWarning("%s", qUtf8Printable(Detalhe()));
        }
        return false;
    }

    TConexao& conexao_;
    const TSql& sql_;
    const TErroSql& erro_;
    TSemSolucao semSolucao_;
    bool ultima_;
    QString tabela_ = TabelaAusente(erro_, conexao_);
};

}  // namespace

bool GaranteConexao(TConexao& conexao, const char* marca, const TSql& sintaxe) {
    return RetomaConexao(conexao, marca, sintaxe) || RetomaConexao(conexao, marca, sintaxe);
}

QString TabelaAusente(const TErroSql& erro, const TConexao& conexao) {
    if (erro.Numero() != ER_NO_SUCH_TABLE) return {};
    static const QRegularExpression nome(R"('([^'.]+)\.([^']+)')");
    const QRegularExpressionMatch achado = nome.match(erro.Retorno());
    return Iguais(achado.captured(1), conexao.Parametros.Banco) ? achado.captured(2).toLower() : QString();
}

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
    return Navegacao.DeclaraTabelaAusente && Navegacao.DeclaraTabelaAusente(tabela, conexao);
}

bool AbreComReacoes(TConexao& conexao, const TSql& sql, TSemSolucao semSolucao, const std::function<void()>& abre) {
    if (!GaranteConexao(conexao, "Abrir arquivo ma 1", sql)) return false;
    for (int tentativa = 1;; ++tentativa) {
        try {
            CriandoTabelas(conexao, abre);
            return true;
        } catch (const TErroSql& erro) {
            RelancaEmTransacao();
            if (!TFalhaAoAbrir(conexao, sql, erro, semSolucao, tentativa == TentativasDeAbrir).Reage()) return false;
        }
    }
}

void RelataArquivoCorrompido(const QString& tabela, const QString& detalhe, TSemSolucao semSolucao) {
    GravaLog("Arquivo crashed", "Arquivo [" + tabela + "] danificado com a sintaxe " + detalhe);
    if (semSolucao == TSemSolucao::Desiste) return;
    Mostra(5, " o arquivo [" + tabela +
                  "] está corrompido, tentei reparar mas não tive sucesso provavelmente será necessário restaurar "
                  "backup desse arquivo não será possível continuar o sistema será encerrado, comunique ao suporte "
                  "técnico da Torvic !!!\n" +
                  detalhe);
    EncerraPrograma();
}

QString TextoDaFalha(const QString& prefixo, const TErroSql& erro) {
    return prefixo + erro.Retorno() + '\n' + erro.Explicacao();
}

void RelancaEmTransacao() {
    if (TTransacao::AlgumaAberta()) throw;
}

}  // namespace torvic
