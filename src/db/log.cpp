/*
 * Builds insert statements for the activity log and runs them on `TcDb->Rede`, in the table of the
 * clock's month. Ordinary entries pass through `GravaDepoisDeConfirmar`, which holds them back
 * while one of the four connections is in a transaction, then `Grava` and `Insere`. Failed
 * statements take another path: `RegistraFalhaSql` queues them and `GravaFalhasPendentes` writes
 * the queue once no transaction is open and the connection is up. Both paths set `gravando`, so
 * that a failure during a log write does not start another one.
 */
#include "db/log.h"

#include <QScopedValueRollback>
#include <deque>

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/criacao_tabela.h"
#include "db/periodicas.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/sql/disco_cheio.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

struct TLinhasDeLog {
    QString Operacao;
    /// One for each row.
    QStringList Detalhes;
    QString Usuario;

    bool Silenciosa() const { return Operacao == "ERRO"; }

    // Module, time and company are read when the statement is built, so a row that waited for a
    // commit bears the time of its writing. There must be at least one detail, or nothing would
    // follow `values`; `Insere` sees to that.
    TSql Insercao() const {
        const QString quem = Apara(Usuario).isEmpty() ? PrimeiraMaiuscula(Variaveis.UsuarioAtivo) : Usuario;
        const QString origem =
            "[Versão:" + Variaveis.VersaoSistema + "] [Micro:" + Variaveis.IdentidadeMaquina + "]\r\n";
        std::vector<TSql> linhas;
        for (const QString& detalhe : Detalhes) {
            linhas.push_back({"(?,?,?,?,?,?)", PrimeiraMaiuscula(Variaveis.NomeModulo).left(20), Variaveis.DataHoraHoje,
                              Silenciosa() ? Operacao : quem,
                              Silenciosa() ? Operacao : PrimeiraMaiuscula(ComoGravavel(Operacao)),
                              ParaBlob(ComoGravavel(origem + TiraCaracteres(detalhe))), Variaveis.EmpresaPadrao});
        }
        return {"insert into ? (sistema,data,usuario,operacao,detalhe,empresa) values ?",
                Identificador(NomeTabelaLog()), linhas};
    }
};

void Insere(const TLinhasDeLog& linhas) {
    // Comes before `Insercao`, which takes both the table's name and the row's date from the clock
    // set here.
    LeRelogio(TcDb->Rede);
    if (linhas.Detalhes.isEmpty()) return;
    try {
        TcDb->Rede.Executa(linhas.Insercao());
    } catch (const TErroSql& erro) {
        // The month turned, or its table is of an older layout.
        const bool faltaAlgo = erro.Falha() == TFalhaSql::SemTabela || erro.Falha() == TFalhaSql::SemColuna;
        // MySQL commits an open transaction implicitly when a table is created or altered, so the
        // repair is not tried inside one.
        if (!faltaAlgo || TTransacao::AlgumaAberta()) throw;
        // Builds the statement a second time, because `CriaTabelaLog` has read the clock again and
        // the month in the table's name may differ.
        if (CriaTabelaLog()) TcDb->Rede.Executa(linhas.Insercao());
    }
}

/// What goes wrong while a row is being written is never logged in its turn.
bool gravando = false;
// Held in memory only, oldest first.
std::deque<TLinhasDeLog> falhasPendentes;

void Grava(const TLinhasDeLog& linhas) {
    if (gravando) return;
    const QScopedValueRollback guarda(gravando, true);
    try {
        // When this gives false the row is dropped, not queued.
        if (GaranteConexao(TcDb->Rede, "ExecutaSql")) Insere(linhas);
    } catch (const TErroSql& erro) {
        // The row is lost in these cases too, and the caller is not told.
        if (linhas.Silenciosa() || TTransacao::AlgumaAberta() || EmVezPeriodica()) return;
        Mensagem({.Texto = "(ExecutaSql) " + erro.Retorno() +
                           "\nSó o registro no log falhou; o que foi gravado está mantido.",
                  .Tempo = 10});
    }
}

/// A transaction may be open on any connection; the row waits for each in turn.
void GravaDepoisDeConfirmar(const TLinhasDeLog& linhas) {
    for (TConexao* conexao : {&TcDb->Rede, &TcDb->Local, &TcDb->Tmp, &TcDb->RedeTmp}) {
        if (!conexao->EmTransacao()) continue;
        // The callback keeps its own copy of the rows and starts the search over: after a commit
        // on `Rede` it may still find `Tmp` in a transaction and wait again.
        return TTransacao::DepoisDeConfirmar(*conexao, [linhas] { GravaDepoisDeConfirmar(linhas); });
    }
    Grava(linhas);
}

}  // namespace

void GravaLog(const QString& operacao, const QString& detalhe, const QString& usuario) {
    // The clock is read also when there is nothing to write.
    const QString texto = Apara(detalhe);
    // The cut at 30 is the width of the `operacao` column.
    GravaDepoisDeConfirmar({Apara(operacao.left(30)), texto.isEmpty() ? QStringList() : QStringList{texto}, usuario});
}

void GravaLog(const QString& operacao, const QStringList& detalhes) {
    // One detail may take 64 KB, and twice that in the statement, which has to fit into the server's packet.
    constexpr qsizetype PorComando = 16;
    // 40 details make three statements, of 16, 16 and 8 rows. At up to 128 KB a row, a full one
    // stays near 2 MB.
    for (qsizetype i = 0; i < detalhes.size(); i += PorComando) {
        QStringList lote = detalhes.mid(i, PorComando);
        // A detail that is blank still gets its row here, unlike in the overload for a single
        // text.
        for (QString& detalhe : lote) detalhe = Apara(detalhe);
        GravaDepoisDeConfirmar({Apara(operacao.left(30)), lote, {}});
    }
}

void RegistraFalhaSql(const TErroSql& erro, const TConexao& conexao) {
    if (gravando) return;
    // `Local` and `RedeTmp` are not told apart: both become "Temporary".
    const QString papel = &conexao == &TcDb->Rede ? "Rede" : &conexao == &TcDb->Tmp ? "Tmp" : "Temporary";
    falhasPendentes.push_back({"Executa Sql " + papel, QStringList{Apara(erro.Comando() + '\n' + erro.Retorno())}, {}});
    GravaFalhasPendentes();
}

void RegistraFalhaDeEstrutura(const QString& tabela, const TErro& erro) {
    const auto* erroSql = dynamic_cast<const TErroSql*>(&erro);
    // The log would find the disk full too, and ask for an answer at each table.
    if (erroSql && DiscoCheio(*erroSql)) return RegistraFalhaSql(*erroSql, TcDb->Rede);
    GravaLog("Erro Estrutura", tabela + ": " + erro.what() + (erroSql ? " Sintaxe = " + erroSql->Comando() : ""));
}

void GravaFalhasPendentes() {
    if (falhasPendentes.empty() || gravando || TTransacao::AlgumaAberta() || !TcDb->Rede.Conectada()) return;
    const QScopedValueRollback guarda(gravando, true);
    // The row leaves the queue only in the loop's step. A lost connection returns before that, so
    // the row is tried again at the next call; after another SQL failure it is discarded, or it
    // would block those behind it.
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

// The widths of `sistema` and `operacao` match the cuts at 20 in `Insercao` and 30 in `GravaLog`;
// change them together.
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
