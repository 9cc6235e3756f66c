/*
 * Runs this same executable as a child process that carries out orders on a server folder, and can
 * kill and restart it at will. `Manda` writes an order to the child, starting it if needed, and
 * `Resposta` reads the answer; `Tenta` and `Faz` join the two. `Le`, `Dados` and `Backup` look at
 * the database and the files without the child, so they also work after `Mata`. The folder is held
 * by shared pointer, so several objects can work on one server.
 */
#include "app/falhas/firma.h"

#include <QCoreApplication>
#include <csignal>

#include "maintenance/backup/catalogo_backup.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Five minutes for each wait, not for the whole answer: output that arrives starts the count
// again.
constexpr int MilissegundosDePaciencia = 300'000;

}  // namespace

TMicro::TMicro() : TMicro(qEnvironmentVariable("TORVIC_FALHAS")) {}

TMicro::TMicro(const QString& onde) : TMicro(std::make_shared<TPastaDeServidor>(onde)) {}

TMicro::TMicro(std::shared_ptr<TPastaDeServidor> pasta) : pasta_(std::move(pasta)) {
    // Errors pass straight to this process's own error output, which leaves the child's standard
    // output for the answers.
    processo_.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    // What a killed process leaves behind goes with the folder.
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    ambiente.insert("TMPDIR", pasta_->Caminho());
    processo_.setProcessEnvironment(ambiente);
}

TMicro::~TMicro() {
    Mata();
}

// Returns without waiting for an answer, so orders can be sent to several children before any is
// read. Words are joined by tabs and ended by a newline, so none may contain either.
void TMicro::Manda(const QStringList& ordem) {
    if (processo_.state() == QProcess::NotRunning) {
        QStringList linha{QCoreApplication::applicationFilePath(), "--operador", pasta_->Caminho()};
        if (!Rede.isEmpty()) linha = QStringList{"ip", "netns", "exec", Rede} + linha;
        // `start` takes the list by reference, so the program's name is already off it when the
        // call begins, whichever argument is evaluated first.
        processo_.start(linha.takeFirst(), linha);
    }
    processo_.write(ordem.join('\t').toUtf8() + '\n');
    processo_.waitForBytesWritten();
}

TRespostaDoOperador TMicro::Resposta() {
    // A line may already be in the buffer from an earlier read, and waiting for new data first
    // could then block for nothing.
    while (processo_.canReadLine() || processo_.waitForReadyRead(MilissegundosDePaciencia)) {
        if (!processo_.canReadLine()) continue;
        const QStringList palavras = QString(processo_.readLine()).chopped(1).split('\t');
        if (palavras[0] == "=ok") return {TRespostaDoOperador::Ok, palavras.mid(1)};
        if (palavras[0] == "=erro") return {TRespostaDoOperador::Erro, palavras.mid(1)};
        ADD_FAILURE() << palavras.join(' ').toStdString();
    }
    if (processo_.state() != QProcess::NotRunning && !processo_.waitForFinished()) throw TErro("the program hangs");
    // The exit code is compared with the signal's number, so a child that ended normally with 0 is
    // recorded as a test failure, yet the caller still gets the empty answer.
    EXPECT_EQ(processo_.exitCode(), SIGKILL) << "the program ended by itself";
    return {};
}

TRespostaDoOperador TMicro::Tenta(const QStringList& ordem) {
    Manda(ordem);
    return Resposta();
}

QStringList TMicro::Faz(const QStringList& ordem) {
    const TRespostaDoOperador resposta = Tenta(ordem);
    if (resposta.Desfecho != TRespostaDoOperador::Ok)
        throw Erro(ordem.join(' ') + " failed: " + resposta.Palavras.value(0));
    return resposta.Palavras;
}

// Waiting lets the state become `NotRunning`, which is what makes the next `Manda` start a new
// child.
void TMicro::Mata() {
    processo_.kill();
    processo_.waitForFinished();
}

void TMicro::Reinicia() {
    Mata();
    Faz({"abre"});
    if (!SemLogin) Faz({"entra"});
}

void TMicro::Funda() {
    for (const char* ordem : {"abre", "funda", "repoe"}) Faz({ordem});
    Reinicia();
}

QStringList TMicro::Le(const TSql& consulta) const {
    return TConexao(pasta_->Servidor.Parametros("torvic")).Consulta(consulta).Textos();
}

// Each query has its own order or reads a counter row, so two results can be compared as lists.
// Prefixes tell the tables apart: a sale that was moved changes from `sale 12` to `archived sale
// 12`.
QStringList TMicro::Dados() const {
    if (Retrato) return Le(*Retrato);
    // The highest client id is only a mark that never falls, and issues nothing.
    const QStringList colunas = Le("show columns from contador where field<>'MaiorIdCliente'");
    return Le("select concat_ws('|',id_recpag,documento,tipo,tipolancamento,documentoauxiliar,numerodocumento,"
              "valorprevisto,valorreal,datapagamento>0) from recpag order by id_recpag") +
           Le("select concat_ws('|',documento,valor) from caixa order by recno") +
           Le("select concat('archived ',id_recpag) from hstconta order by 1") +
           Le("select concat('replaced ',documento) from hstcobra union all select concat('agreed ',documento) from "
              "bordero order by 1") +
           Le("select concat('sale ',numero) from venda union all select concat('item ',numero) from vendadet union "
              "all "
              "select concat('archived sale ',numero) from movihst union all "
              "select concat('archived item ',numero) from dethst order by 1") +
           Le("select concat_ws('|',nossonumero,numerolote) from conta where clienteconta='COBRANCA'") +
           Le({"select concat_ws('|',?) from contador", Identificadores(colunas)});
}

QMap<QString, QByteArray> TMicro::Backup() const {
    QMap<QString, QByteArray> conteudo;
    const QMap<QString, QString> zips = ArquivosZip(Caminho("backup"));
    for (const auto& [tabela, zip] : zips.asKeyValueRange()) conteudo[tabela] = LeArquivo(zip);
    return conteudo;
}

}  // namespace torvic
