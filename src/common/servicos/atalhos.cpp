/*
 * Keeps the commands of the shortcuts in a text file, where the position of a line tells which
 * shortcut it belongs to. `IniciaAtalhos` creates the file from the old settings in the local
 * database if it does not exist.
 */
#include "common/servicos/atalhos.h"

#include <QFile>

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

QString Arquivo() {
    return CaminhoPrograma("atalhos.ini");
}

}  // namespace

QStringList ProgramasDosAtalhos() {
    QStringList comandos = LeLinhas(Arquivo());
    // Pads a short file with empty commands and cuts extra lines, so callers can index every
    // shortcut.
    comandos.resize(TotalDeAtalhos);
    return comandos;
}

void GravaProgramasDosAtalhos(const QStringList& comandos) {
    GravaLinhas(Arquivo(), comandos, TAcessoArquivo::SoDoUsuario);
}

void IniciaAtalhos() {
    if (QFile::exists(Arquivo())) return;
    const TLinha antigos = LeSql({"select execbotao1,execbotao2,execbotao3,execbotao4,execbotao5 from ? limit 1",
                                  Identificador(Variaveis.NomeConfigGrl())},
                                 TcDb->Local)
                               .Primeira();
    QStringList comandos;
    // Only the first line is kept, as a line break would shift the commands after it.
    // `TotalDeAtalhos` must not exceed the five columns read.
    for (int i = 0; i < TotalDeAtalhos; ++i) comandos << antigos[i].Texto().section(QChar(10), 0, 0).trimmed();
    GravaProgramasDosAtalhos(comandos);
}

}  // namespace torvic
