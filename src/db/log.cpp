#include "db/log.h"

#include <QScopedValueRollback>
#include <deque>

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/reacoes.h"
#include "db/criacao_tabela.h"
#include "db/periodicas.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

struct TLinhaDeLog {
    QString Operacao;
    QString Detalhe;
    QString Usuario;

    bool Silenciosa() const { return Operacao == "ERRO"; }

    TSql Insercao() const {
        const QString quem = Apara(Usuario).isEmpty() ? PrimeiraMaiuscula(Variaveis.UsuarioAtivo) : Usuario;
        const QString texto =
            ComoGravavel("[Versão:" + Variaveis.VersaoSistema + "] [Micro:" + Variaveis.IdentidadeMaquina + "]\r\n" +
                         TiraCaracteres(Detalhe));
        return {"insert into ? (sistema, data, usuario, operacao, detalhe, empresa) values (?, ?, ?, ?, ?, ?)",
                Identificador(NomeTabelaLog()),
                PrimeiraMaiuscula(Variaveis.NomeModulo).left(20),
                Variaveis.DataHoraHoje,
                Silenciosa() ? Operacao : quem,
                Silenciosa() ? Operacao : PrimeiraMaiuscula(ComoGravavel(Operacao)),
                ParaBlob(texto),
                Variaveis.EmpresaPadrao};
    }
};

void Insere(const TLinhaDeLog& linha) {
    LeRelogio(TcDb->Rede);
    if (linha.Detalhe.isEmpty()) return;
    try {
        TcDb->Rede.Executa(linha.Insercao());
    } catch (const TErroSql& erro) {
        // The month turned, or its table is of an older layout.
        const bool faltaAlgo = erro.Falha() == TFalhaSql::SemTabela || erro.Falha() == TFalhaSql::SemColuna;
        if (!faltaAlgo || TTransacao::AlgumaAberta()) throw;
        if (CriaTabelaLog()) TcDb->Rede.Executa(linha.Insercao());
    }
}

/// What goes wrong while a row is being written is never logged in its turn.
bool gravando = false;
std::deque<TLinhaDeLog> falhasPendentes;

void Grava(const TLinhaDeLog& linha) {
    if (gravando) return;
    const QScopedValueRollback guarda(gravando, true);
    try {
        if (GaranteConexao(TcDb->Rede, "ExecutaSql")) Insere(linha);
    } catch (const TErroSql& erro) {
        if (linha.Silenciosa() || TTransacao::AlgumaAberta() || EmVezPeriodica()) return;
        Mensagem({.Texto = "(ExecutaSql) " + erro.Retorno() +
                           "\nSó o registro no log falhou; o que foi gravado está mantido.",
                  .Tempo = 10});
    }
}

/// A transaction may be open on any connection; the row waits for each in turn.
void GravaDepoisDeConfirmar(const TLinhaDeLog& linha) {
    for (TConexao* conexao : {&TcDb->Rede, &TcDb->Local, &TcDb->Tmp, &TcDb->RedeTmp}) {
        if (!conexao->EmTransacao()) continue;
        return TTransacao::DepoisDeConfirmar(*conexao, [linha] { GravaDepoisDeConfirmar(linha); });
    }
    Grava(linha);
}

}  // namespace

void GravaLog(const QString& operacao, const QString& detalhe, const QString& usuario) {
    GravaDepoisDeConfirmar({Apara(operacao.left(30)), Apara(detalhe), usuario});
}

void RegistraFalhaSql(const TErroSql& erro, const TConexao& conexao) {
    if (gravando) return;
    const QString papel = &conexao == &TcDb->Rede ? "Rede" : &conexao == &TcDb->Tmp ? "Tmp" : "Temporary";
    falhasPendentes.push_back({"Executa Sql " + papel, Apara(erro.Comando() + '\n' + erro.Retorno()), {}});
    GravaFalhasPendentes();
}

void GravaFalhasPendentes() {
    if (falhasPendentes.empty() || gravando || TTransacao::AlgumaAberta() || !TcDb->Rede.Conectada()) return;
    const QScopedValueRollback guarda(gravando, true);
    for (; !falhasPendentes.empty(); falhasPendentes.pop_front()) {
        try {
            Insere(falhasPendentes.front());
        } catch (const TErroSql& erro) {
            if (erro.Falha() == TFalhaSql::Conexao) return;
        }
    }
}

QString NomeTabelaLog(TData mes) {
    if (mes.Vazia()) mes = Variaveis.DataHoje;
    return QString::asprintf("lg%02d%04d", mes.Mes(), mes.Ano());
}

bool CriaTabelaLog() {
    const TDefinicaoTabela tabela{.Nome = NomeTabelaLog(DataServidor()),
                                  .Colunas = {{"recno", "int"},
                                              {"sistema", "varchar", "20"},
                                              {"data", "datetime"},
                                              {"usuario", "varchar", "40"},
                                              {"operacao", "varchar", "30"},
                                              {"detalhe", "blob"},
                                              {"empresa", "varchar", "15"}}};
    return CriaArquivoSql(TcDb->Rede, tabela).Ok;
}

}  // namespace torvic
