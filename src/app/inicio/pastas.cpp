/*
 * Creates under the program folder each folder named in a resource list, unless "mdfe" and "cte"
 * are both there already.
 */
#include "app/inicio/pastas.h"

#include <QDir>

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {

void CriarSubPasta() {
    if (QFile::exists(CaminhoPrograma("mdfe")) && QFile::exists(CaminhoPrograma("cte"))) return;
    // Line breaks become single blanks first, so one split serves any layout of the list.
    for (const QString& pasta : QString(LeArquivo(":/app/inicio/pastas.txt")).simplified().split(' ')) {
        QDir().mkpath(CaminhoPrograma(pasta));
    }
}

}  // namespace torvic
