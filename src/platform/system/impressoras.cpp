#include "platform/system/impressoras.h"

#include <QPrinterInfo>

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

}  // namespace torvic
