#include "platform/system/impressao/impressoras.h"

#include <QPrinterInfo>
#include <QProcess>
#include <QStandardPaths>

namespace torvic {

QStringList ImpressorasInstaladas() {
    return QPrinterInfo::availablePrinterNames() << ImpressoraPdf;
}

QString ImpressoraDoSistema() {
    const QString padrao = QPrinterInfo::defaultPrinterName();
    return padrao.isEmpty() ? ImpressorasInstaladas().first() : padrao;
}

QSizeF PapelDaImpressora(const QString& nome) {
    const QPageSize papel = nome == ImpressoraPdf ? QPageSize() : QPrinterInfo::printerInfo(nome).defaultPageSize();
    return (papel.isValid() ? papel : QPageSize(QPageSize::A4)).size(QPageSize::Millimeter);
}

bool HaSpooler() {
    return !QStandardPaths::findExecutable("lp").isEmpty();
}

bool EnviaAoSpooler(const QString& impressora, const QString& titulo, const QStringList& opcoes,
                    const QByteArray& bytes) {
    constexpr int LimiteMs = 30'000;
    QStringList argumentos = QStringList{"-s", "-d", impressora} + opcoes;
    if (!titulo.isEmpty()) argumentos << "-t" << titulo;
    QProcess lp;
    lp.start("lp", argumentos);
    if (!lp.waitForStarted()) return false;
    lp.write(bytes);
    lp.closeWriteChannel();
    return lp.waitForFinished(LimiteMs) && lp.exitStatus() == QProcess::NormalExit && lp.exitCode() == 0;
}

}  // namespace torvic
