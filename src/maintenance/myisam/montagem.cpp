#include "maintenance/myisam/montagem.h"

#include <QFile>
#include <QHash>

#include "platform/system/zip.h"
#include "platform/texto.h"

namespace torvic {
namespace {

void Extrai(const QString& pasta, const QStringList& zips, const QStringList& tabelas) {
    QStringList esperados;
    QHash<QString, QString> nomeNoDisco;
    for (const QString& tabela : tabelas) {
        for (const QString& extensao : ExtensoesMyIsam) {
            esperados << tabela + extensao;
            nomeNoDisco[esperados.last().toLower()] = esperados.last();
        }
    }
    QStringList extraidos;
    for (const QString& zip : zips) {
        QStringList deste =
            ExtraiZip(zip, pasta, [&](const QString& nome) { return nomeNoDisco.value(nome.toLower()); });
        if (deste.removeDuplicates() > 0) throw Erro("há mais de uma cópia da mesma tabela");
        extraidos += deste;
    }
    for (const QString& esperado : esperados) {
        if (!extraidos.contains(esperado)) throw Erro("falta o arquivo " + esperado);
    }
}

void Confere(TBancoProvisorio& provisorio, const QString& tabela) {
    // This reads only the definition. The check must be the first to open the table: any other statement would make
    // the server repair one that is marked as crashed.
    const TValor tipo = provisorio.Conexao().Valor(
        {"select concat(table_type, ' ', engine) from information_schema.tables where table_schema=? and table_name=?",
         provisorio.Nome(), tabela});
    if (tipo.Texto() != "BASE TABLE MyISAM") throw Erro(tabela + " não é uma tabela MyISAM");
    const QString defeito = provisorio.Defeito(provisorio.Tabela(tabela), "extended");
    if (!defeito.isEmpty()) throw Erro("a tabela " + tabela + " está danificada (" + defeito + ')');
}

}  // namespace

void MontaTabelas(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas) {
    Extrai(provisorio.Pasta(), zips, tabelas);
    for (const QString& tabela : tabelas) Confere(provisorio, tabela);
}

}  // namespace torvic
