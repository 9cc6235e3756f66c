#include "platform/system/processo.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QUrl>

#include "platform/system/arquivos/pasta.h"

namespace torvic {

bool IniciaPrograma(const QString& programa, const QStringList& argumentos) {
    return QProcess::startDetached(programa, argumentos, PastaPrograma());
}

bool IniciaLinhaComando(const QString& linha) {
    if (QFileInfo(linha).isAbsolute() && QFileInfo(linha).isFile()) return IniciaPrograma(linha);
    const QStringList partes = QProcess::splitCommand(linha);
    return !partes.isEmpty() && IniciaPrograma(partes.first(), partes.mid(1));
}

bool TornaExecutavel(const QString& programa) {
    return QFile::setPermissions(programa, QFile::permissions(programa) | QFile::ExeUser);
}

bool AbreArquivoNoDesktop(const QString& caminho, const QString& topico) {
    QUrl url = QUrl::fromLocalFile(caminho);
    if (!topico.isEmpty()) url.setFragment(topico);
    return QFileInfo::exists(caminho) && QDesktopServices::openUrl(url);
}

bool AbreEnderecoWeb(const QString& endereco) {
    const QUrl url = QUrl::fromUserInput(endereco);
    return (url.scheme() == "http" || url.scheme() == "https") && QDesktopServices::openUrl(url);
}

}  // namespace torvic
