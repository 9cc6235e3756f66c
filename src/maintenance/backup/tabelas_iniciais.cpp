#include "maintenance/backup/tabelas_iniciais.h"

#include <QDir>
#include <QTemporaryDir>

#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "maintenance/backup/restauracao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

void Instala(const QString& tabela) {
    QList<TEntradaZip> arquivos;
    for (const QString& extensao : ExtensoesMyIsam) {
        // In any letter case.
        const QFileInfoList achados = QDir(PastaPrograma()).entryInfoList({tabela + extensao}, QDir::Files);
        if (achados.isEmpty()) return;
        arquivos.push_back({achados.first().absoluteFilePath()});
    }
    if (ListaTabelas(TcDb->Local).contains(tabela)) return;

    const TTrabalhoLongo trabalho("Copiando " + tabela, TTrabalhoLongo::Inteiro);
    // As an archive, the files get the checks that all tables from outside get.
    const QTemporaryDir pasta;
    if (!pasta.isValid()) throw Erro("Não foi possível copiar a tabela " + tabela + ": " + pasta.errorString());
    const QString zip = pasta.filePath(tabela + ".zip");
    AdicionaAoZip(zip, arquivos, {.Nivel = 1});
    const std::vector<TFalhaDeTabela> recusadas =
        RestauraTabelas({{tabela, {zip}}}, [](const QString&, double) { TTrabalhoLongo::Respira(); });
    if (!recusadas.empty()) throw Erro("Não foi possível copiar a tabela " + tabela + ": " + recusadas[0].Motivo);
    for (const TEntradaZip& entrada : arquivos) QFile::remove(entrada.Arquivo);
}

}  // namespace

void InstalaTabelasIniciais() {
    for (const char* tabela : {"cidade", "pais", "biblia", "dicas"}) Protege([tabela] { Instala(tabela); });
}

}  // namespace torvic
