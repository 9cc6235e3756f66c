/*
 * Holds a `flock` lock on a descriptor kept as long as the object lives; closing it releases the
 * lock.
 */
#include "platform/system/arquivos/trava_arquivo.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <QFile>

#include "platform/texto.h"

namespace torvic {

TTravaDeArquivo::TTravaDeArquivo(const QString& caminho, TModo modo)
    : descritor_(open(QFile::encodeName(caminho).constData(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    if (descritor_ < 0) throw Erro("Não foi possível gravar " + caminho + '.');
    if (modo == TModo::Solta) return;
    while (flock(descritor_, modo == TModo::Exclusiva ? LOCK_EX : LOCK_SH) != 0 && errno == EINTR) continue;
}

TTravaDeArquivo::~TTravaDeArquivo() {
    close(descritor_);
}

bool TTravaDeArquivo::SoMinha() const {
    // Asks without waiting: `LOCK_NB` makes the call fail at once if another holder is in the way.
    return flock(descritor_, LOCK_EX | LOCK_NB) == 0;
}

}  // namespace torvic
