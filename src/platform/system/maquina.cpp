#include "platform/system/maquina.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <QCryptographicHash>
#include <QFile>
#include <QRegularExpression>
#include <QSysInfo>

#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

/// Eight hexadecimal digits. A hash, because the system's own machine id is not meant to be shown.
QString SerieDaInstalacao() {
    QFile id("/etc/machine-id");
    QByteArray origem = id.open(QIODevice::ReadOnly) ? id.readAll().trimmed() : QByteArray();
    if (origem.isEmpty()) origem = NomeDoMicro().toUtf8();
    origem += PastaPrograma().toUtf8();
    return QCryptographicHash::hash(origem, QCryptographicHash::Sha256).first(4).toHex().toUpper();
}

/// The processor's revision (model and stepping) plus its type.
int NumeroDoProcessador() {
    QFile arquivo("/proc/cpuinfo");
    const QString texto = arquivo.open(QIODevice::ReadOnly) ? arquivo.read(1024) : QByteArray();
    const auto valor = [&](const QString& chave) {
        return QRegularExpression('\n' + chave + R"(\s*: (\d+))").match(texto).captured(1).toInt();
    };
    return valor("model") * 256 + valor("stepping") + valor("cpu family");
}

}  // namespace

QString NomeDoMicro() {
    return QSysInfo::machineHostName();
}

QString IpDoMicro() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return {};
    char texto[INET_ADDRSTRLEN] = {};
    for (const ifaddrs* i = interfaces; i && !*texto; i = i->ifa_next) {
        if (!i->ifa_addr || i->ifa_addr->sa_family != AF_INET || (i->ifa_flags & IFF_LOOPBACK)) continue;
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(i->ifa_addr)->sin_addr, texto, sizeof texto);
    }
    freeifaddrs(interfaces);
    return texto;
}

QString IdentidadeDoMicro() {
    const QString base = SerieDaInstalacao() + QString::number(NumeroDoProcessador());
    QString identidade = base;
    for (QChar c : base) identidade += QString::number(c.unicode());
    return identidade;
}

}  // namespace torvic
