#include "common/servicos/servicos.h"

#include <QFile>

#include "platform/system/arquivo.h"
#include "platform/system/pasta.h"

namespace torvic {

QString Servico(const QString& chave) {
    const QString caminho = CaminhoPrograma(ArquivoServicos);
    if (!QFile::exists(caminho)) {
        GravaArquivo(caminho, LeArquivo(":/common/servicos/servicos.ini"), TAcessoArquivo::SoDoUsuario);
    }
    return LeIni(caminho, chave);
}

}  // namespace torvic
