#include "platform/system/rede/compartilhamento.h"

#include <QCoreApplication>
#include <QProcess>
#include <QRegularExpression>
#include <QUrl>

namespace torvic {
namespace {

/// The folder that was connected last.
QString conectada;

}  // namespace

void MontaCompartilhamento(const QString& endereco, const QString& login, const QString& senha) {
    static const QRegularExpression forma(R"(^(?:[A-Za-z]:\s*|smb:)?/*(\w[\w.-]*)(?:/([^/]*).*)?$)");
    const QRegularExpressionMatch partes = forma.match(endereco.trimmed().remove('"').replace('\\', '/'));
    if (!partes.hasMatch()) return;

    // Given both a domain and a user, gio asks for the password alone.
    const QString dominio = login.contains('\\') ? login.section('\\', 0, 0) : "WORKGROUP";
    const QByteArray url = "smb://" + QUrl::toPercentEncoding(dominio) + ';' +
                           QUrl::toPercentEncoding(login.section('\\', -1)) + '@' + partes.captured(1).toUtf8() + '/' +
                           QUrl::toPercentEncoding(partes.captured(2));

    auto* gio = new QProcess(QCoreApplication::instance());
    QObject::connect(gio, &QProcess::stateChanged, gio, [gio](QProcess::ProcessState estado) {
        if (estado == QProcess::NotRunning) gio->deleteLater();
    });
    conectada = QString::fromLatin1(url);
    gio->start("gio", {"mount", conectada});
    if (!gio->waitForStarted()) return;
    gio->write(senha.toUtf8() + '\n');
    gio->closeWriteChannel();
}

void DesmontaCompartilhamento() {
    if (conectada.isEmpty()) return;
    QProcess gio;
    gio.setProgram("gio");
    gio.setArguments({"mount", "--unmount", std::exchange(conectada, {})});
    gio.setStandardInputFile(QProcess::nullDevice());
    // It may outlive the program.
    gio.startDetached();
}

}  // namespace torvic
