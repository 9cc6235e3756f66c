/*
 * Keeps a file under a shared lock during a login, so that a file left without any lock reveals a
 * run that was cut short. The lock lives in `meu`, one for the process.
 */
#include "core/estado/marcador.h"

#include <QFileInfo>
#include <optional>

#include "core/estado/variaveis.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/trava_arquivo.h"

namespace torvic {
namespace {

std::optional<TTravaDeArquivo> meu;

}  // namespace

QString MarcadorDoModulo() {
    return CaminhoPrograma(Variaveis.NomeModulo + ".txt");
}

bool MarcadorAbandonado() {
    // Our own lock must go first, or it would count as somebody's. Calling this therefore gives up
    // the hold.
    meu.reset();
    const QString marcador = MarcadorDoModulo();
    // A file that does not exist is not writable, so it never counts as abandoned.
    return QFileInfo(marcador).isWritable() && TTravaDeArquivo(marcador, TTravaDeArquivo::TModo::Solta).SoMinha();
}

void PoeMarcador() {
    meu.emplace(MarcadorDoModulo(), TTravaDeArquivo::TModo::Partilhada);
    // It is a power cut that it is there to tell of.
    ForcaGravacao(MarcadorDoModulo());
}

void TiraMarcador() {
    // The question has already released our lock, so the file is no longer held when it is
    // removed.
    if (MarcadorAbandonado()) QFile::remove(MarcadorDoModulo());
}

}  // namespace torvic
