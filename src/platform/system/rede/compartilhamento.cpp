#include "platform/system/rede/compartilhamento.h"

#include <QCoreApplication>
#include <QProcess>
#include <QRegularExpression>
#include <QUrl>

namespace torvic {
namespace {

/// The folder that was connected last.
QString conectada;

/// What disconnects it. Never deleted, which would end it: it may outlive the program.
QProcess& Desconexao() {
    static auto* const gio = new QProcess;
    return *gio;
}

/// One that is still at work would take along the same folder, connected anew.
void EsperaDesconexao() {
    constexpr int MilissegundosNoMaximo = 5000;
    Desconexao().waitForFinished(MilissegundosNoMaximo);
}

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
    EsperaDesconexao();
    gio->start("gio", {"mount", conectada});
    if (!gio->waitForStarted()) return;
    gio->write(senha.toUtf8() + '\n');
    gio->closeWriteChannel();
}

void DesmontaCompartilhamento() {
    if (conectada.isEmpty()) return;
    EsperaDesconexao();
    QProcess& gio = Desconexao();
    gio.setStandardInputFile(QProcess::nullDevice());
    gio.setProcessChannelMode(QProcess::ForwardedChannels);
    gio.start("gio", {"mount", "--unmount", std::exchange(conectada, {})});
    // Before that it holds the files that this program has locked.
    gio.waitForStarted();
}

}  // namespace torvic
