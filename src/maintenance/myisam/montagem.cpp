#include "maintenance/myisam/montagem.h"

#include <QFileInfo>
#include <QHash>
#include <filesystem>

#include "platform/system/arquivo.h"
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

void Confere(TBancoProvisorio& provisorio, const QString& tabela, const TSql& rigor,
             const std::function<void()>& enquanto = {}) {
    // This reads only the definition. The check must be the first to open the table: any other statement would make
    // the server repair one that is marked as crashed.
    const TValor tipo = provisorio.Conexao().Valor(
        {"select concat(table_type, ' ', engine) from information_schema.tables where table_schema=? and table_name=?",
         provisorio.Nome(), tabela});
    if (tipo.Texto() != "BASE TABLE MyISAM") throw Erro(tabela + " não é uma tabela MyISAM");
    const QString defeito = provisorio.Defeito(provisorio.Tabela(tabela), rigor, enquanto);
    if (!defeito.isEmpty()) throw Erro("a tabela " + tabela + " está danificada (" + defeito + ')');
}

/// The same files under a second name, where the file system can; else a copy.
void Espelha(const TBancoProvisorio& origem, const TBancoProvisorio& destino, const QString& tabela) {
    for (const QString& extensao : ExtensoesMyIsam) {
        const QString de = origem.Pasta() + '/' + tabela + extensao;
        const QString para = destino.Pasta() + '/' + tabela + extensao;
        std::error_code erro;
        std::filesystem::create_hard_link(QFile::encodeName(de).toStdString(), QFile::encodeName(para).toStdString(),
                                          erro);
        if (erro) CopiaArquivo(de, para);
    }
}

}  // namespace

void MontaTabelas(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas) {
    Extrai(provisorio.Pasta(), zips, tabelas);
    for (const QString& tabela : tabelas) Confere(provisorio, tabela, "extended");
}

void MontaEConverte(TBancoProvisorio& provisorio, TBancoProvisorio& auxiliar, const QStringList& zips,
                    const QString& tabela, const QString& motor) {
    Extrai(provisorio.Pasta(), zips, {tabela});
    const auto converte = [&] {
        provisorio.Executa(
            {"alter table ? engine=?, row_format=default", provisorio.Tabela(tabela), Identificador(motor)});
    };
    // Most tables are checked sooner than a second one is made and dropped.
    constexpr qint64 TabelaPequena = 1 << 20;
    if (QFileInfo(provisorio.Pasta() + '/' + tabela + ".MYD").size() < TabelaPequena) {
        Confere(provisorio, tabela, "extended");
        return converte();
    }
    // This one reads every row and every index page, so the conversion meets nothing unreadable. What the extended
    // check adds, at many times the cost, is to look each row up in each index.
    Confere(provisorio, tabela, "medium");
    Espelha(provisorio, auxiliar, tabela);
    Confere(auxiliar, tabela, "extended", converte);
    auxiliar.Executa({"drop table ?", auxiliar.Tabela(tabela)});
}

}  // namespace torvic
