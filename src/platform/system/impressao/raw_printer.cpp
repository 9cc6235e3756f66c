#include "platform/system/impressao/raw_printer.h"

#include <QPrinterInfo>

#include "base/cp1252.h"
#include "platform/system/impressao/impressoras.h"

namespace torvic {
namespace {

class TFilaLp : public TFilaImpressao {
    QString Padrao() override { return QPrinterInfo::defaultPrinterName(); }

    bool Aceita(const QString& impressora) override {
        return HaSpooler() && !QPrinterInfo::printerInfo(impressora).isNull();
    }

    bool Envia(const QString& impressora, const QString& titulo, const QByteArray& bytes) override {
        return EnviaAoSpooler(impressora, titulo, {"-o", "raw"}, bytes);
    }
};

}  // namespace

std::shared_ptr<TFilaImpressao> FilaDoSistema() {
    return std::make_shared<TFilaLp>();
}

bool TRAWPrinter::DefaultPrinterName() {
    PrinterName = Fila->Padrao().trimmed();
    return !PrinterName.isEmpty();
}

bool TRAWPrinter::OpenDocument() {
    if (!aberto_) aberto_ = (!PrinterName.isEmpty() || DefaultPrinterName()) && Fila->Aceita(PrinterName);
    return aberto_;
}

bool TRAWPrinter::CloseDocument() {
    if (!bytes_.isEmpty() && !Fila->Envia(PrinterName, DocumentTitle, bytes_)) return false;
    return AbortDocument();
}

bool TRAWPrinter::AbortDocument() {
    aberto_ = false;
    bytes_.clear();
    return true;
}

qsizetype TRAWPrinter::WriteBuffer(QByteArrayView bytes) {
    if (!aberto_) return 0;
    bytes_.append(bytes);
    return bytes.size();
}

bool TRAWPrinter::Write(const QString& texto) {
    const std::string bytes = ParaCp1252(texto.toStdString());
    return WriteBuffer(bytes) == std::ssize(bytes);
}

bool TRAWPrinter::WriteLine(const QString& texto) {
    return Write(texto + "\n\r");
}

}  // namespace torvic
