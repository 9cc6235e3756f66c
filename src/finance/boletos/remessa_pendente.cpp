#include "finance/boletos/remessa_pendente.h"

#include <QDir>
#include <QUuid>

#include "common/titulos/transacao.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/log.h"
#include "platform/sql/pulso.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// "cb150301.rem" waits as "cb150301.rem.<key>.pendente".
const QString Sufixo = ".pendente";

QString ChaveDe(const QString& pendente) {
    return pendente.section('.', -2, -2);
}

bool Confirmada(const QString& pendente) {
    return Existe("remessapendente", "chave", ChaveDe(pendente));
}

QString DaONome(const QString& pendente) {
    const QString arquivo = pendente.section('.', 0, -3);
    {
        const TPulso pulso(TcDb->Rede);
        // Another instance in this folder may have done it since the commit.
        if (!QFile::rename(pendente, arquivo) && QFile::exists(pendente)) {
            throw Erro("A remessa já tem o seu lote, mas não foi possível dar o nome " + arquivo + " ao arquivo " +
                       pendente + ". A próxima remessa tentará de novo.");
        }
        ForcaGravacao(arquivo);
    }
    // A key that stays behind does no harm.
    SePuder([&] { GravaSql({"delete from remessapendente where chave=?", ChaveDe(pendente)}); });
    return arquivo;
}

}  // namespace

QString PastaDeRemessas() {
    return CaminhoPrograma("banco/remessa");
}

void SeparaRemessasAntigas(TData hoje) {
    constexpr int Dias = 300;
    const TPulso pulso(TcDb->Rede);
    const QDir pasta(PastaDeRemessas());
    for (const QFileInfo& arquivo : pasta.entryInfoList(QDir::Files)) {
        const QDate gravada = arquivo.lastModified().date();
        if (hoje - TData(gravada.year(), gravada.month(), gravada.day()) < Dias) continue;
        const QString ano = QString::number(gravada.year());
        pasta.mkpath(ano);
        QFile::rename(arquivo.filePath(), pasta.filePath(ano + '/' + arquivo.fileName()));
    }
}

TRemessaPendente::TRemessaPendente() {
    // Creates the table if it is missing, which cannot be done inside the transaction.
    std::ignore = Confirmada({});
    // What was finished stays in the log, whatever becomes of the new remittance.
    for (Comeca(); ResolveSobras(); Comeca()) transacao_->Confirma();
}

bool TRemessaPendente::ResolveSobras() {
    const qsizetype antes = recuperadas_.size();
    for (const QFileInfo& sobra : QDir(PastaDeRemessas()).entryInfoList({"*" + Sufixo + "*"}, QDir::Files)) {
        if (sobra.fileName().endsWith(Sufixo) && Confirmada(sobra.filePath())) {
            recuperadas_ << DaONome(sobra.filePath());
            GravaLog("Remessa Bancária", "Concluída após interrupção: Arquivo=" + recuperadas_.last());
        } else {
            QFile::remove(sobra.filePath());
        }
    }
    return recuperadas_.size() > antes;
}

// The server frees the lock of a lost connection only after that connection's commit has ended, one way or the other.
void TRemessaPendente::Comeca() {
    transacao_.emplace(TcDb->Rede).TravaAteOFim(TravaDosTitulos);
}

void TRemessaPendente::Confirma(const QString& arquivo, const QByteArray& conteudo) {
    const QString pendente = arquivo + '.' + QUuid::createUuid().toString(QUuid::Id128) + Sufixo;
    if (!QDir().mkpath(PastaDeRemessas())) throw Erro("Diretório inválido:\r\n" + PastaDeRemessas());
    GravaSql({"insert into remessapendente (chave) values (?)", ChaveDe(pendente)});
    try {
        {
            const TPulso pulso(TcDb->Rede);
            GravaArquivo(pendente, conteudo);
            // A power cut must not leave a lot number spent on a file that is not there.
            ForcaGravacao(pendente);
        }
        transacao_->Confirma();
    } catch (const TGravacaoIncerta& incerta) {
        bool confirmada = false;
        try {
            Comeca();
            confirmada = Confirmada(pendente);
            transacao_.reset();
        } catch (const TErro&) {
            throw incerta;
        } catch (const TAborto&) {
            throw incerta;
        }
        // Another instance in this folder may have finished it meanwhile, and dropped its key.
        if (!confirmada && !(QFile::exists(arquivo) && LeArquivo(arquivo) == conteudo)) {
            QFile::remove(pendente);
            throw TErro("A conexão com o servidor caiu e a remessa não foi gravada. Repita a operação.");
        }
    } catch (const TErro&) {
        QFile::remove(pendente);
        throw;
    }
    DaONome(pendente);
}

}  // namespace torvic
