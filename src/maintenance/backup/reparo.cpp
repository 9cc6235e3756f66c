/*
 * Repairs one damaged MyISAM table in place, after copying its files to a new folder. One check
 * decides both whether to start and whether the result is accepted. The row count from before
 * comes from the copied index file, the later one from the server, and both go into the logged
 * text.
 */
#include "maintenance/backup/reparo.h"

#include <QDir>
#include <QtEndian>

#include "core/estado/variaveis.h"
#include "db/log.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The server refuses to count the rows of a crashed table, but the header of its index file still says.
qint64 LinhasNoCabecalho(const QString& myi) {
    constexpr int Posicao = 28;
    qint64 linhas = 0;
    QFile arquivo(myi);
    if (arquivo.open(QIODevice::ReadOnly) && arquivo.seek(Posicao))
        arquivo.read(reinterpret_cast<char*>(&linhas), sizeof linhas);
    // The header stores the high byte first, so bytes ending in 01 02 give 258. If the file can't
    // be opened, the count stays 0.
    return qFromBigEndian(linhas);
}

/// Never one that exists, which would hold the files from before an earlier repair.
QString NovaPastaDeDanificada(const QString& tabela) {
    const QString base = CaminhoPrograma("backup/danificadas/" + tabela + FormataData("-yyyymmdd", Variaveis.DataHoje));
    QString pasta = base;
    // Tries base, then base-2, then base-3, until a name is free.
    for (int vez = 2; QFileInfo::exists(pasta); ++vez) pasta = base + '-' + QString::number(vez);
    QDir().mkpath(pasta);
    return pasta;
}

}  // namespace

QString TReparo::Texto() const {
    return QString(
               "A tabela %1 estava danificada e foi reparada: tinha %2 registros e ficou com %3. "
               "Os arquivos anteriores estão em %4.")
        .arg(Tabela, QString::number(LinhasAntes), QString::number(LinhasDepois), Pasta);
}

std::optional<TReparo> ReparaSeDanificada(TBancoProvisorio& provisorio, const QString& tabela) {
    const TSql nome = Identificador(tabela);
    const auto confere = [&] { return DefeitoEm(provisorio.Executa({"check table ?", nome})); };
    if (confere().isEmpty()) return {};

    TReparo reparo{.Tabela = tabela, .Pasta = NovaPastaDeDanificada(tabela)};
    // Makes the server write out and close the table, since the copies could otherwise lack
    // changes still in its memory.
    provisorio.Executa({"flush tables ?", nome});
    for (const QString& extensao : ExtensoesMyIsam) {
        const QString arquivo = '/' + tabela + extensao;
        CopiaArquivo(provisorio.PastaReal() + arquivo, reparo.Pasta + arquivo);
    }
    reparo.LinhasAntes = LinhasNoCabecalho(reparo.Pasta + '/' + tabela + ".MYI");

    provisorio.Executa({"repair table ?", nome});
    // On this throw the copied files stay in their folder, but nothing is logged.
    if (const QString defeito = confere(); !defeito.isEmpty())
        throw Erro("a tabela está danificada e não pôde ser reparada (" + defeito + ')');
    reparo.LinhasDepois = provisorio.Conexao().Valor({"select count(*) from ?", nome}).Inteiro();
    GravaLog("Reparar Arquivo", reparo.Texto());
    return reparo;
}

}  // namespace torvic
