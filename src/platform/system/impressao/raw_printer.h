#pragma once

#include <QByteArray>
#include <QString>
#include <memory>

namespace torvic {

/// Where raw print jobs go.
class TFilaImpressao {
public:
    virtual ~TFilaImpressao() = default;
    /// Empty when there is none.
    virtual QString Padrao() = 0;
    virtual bool Aceita(const QString& impressora) = 0;
    virtual bool Envia(const QString& impressora, const QString& titulo, const QByteArray& bytes) = 0;
};

/// The system's spooler, through its `lp` command.
std::shared_ptr<TFilaImpressao> FilaDoSistema();

/// Sends plain text with the printer's own control codes to a dot-matrix, thermal or receipt printer. The bytes are
/// held until `CloseDocument` and go as one job. Nothing here throws: a failure answers false.
class TRAWPrinter {
public:
    /// Empty: the next `OpenDocument` takes the default printer.
    QString PrinterName;
    QString DocumentTitle;
    std::shared_ptr<TFilaImpressao> Fila = FilaDoSistema();

    /// Takes the default printer's name. False when there is none.
    bool DefaultPrinterName();
    /// True when a document is open, also one opened before.
    bool OpenDocument();
    /// Sends the job. When that fails the document stays open, to be closed again or aborted.
    bool CloseDocument();
    bool AbortDocument();
    bool Aberto() const { return aberto_; }

    /// The bytes accepted: none unless a document is open.
    qsizetype WriteBuffer(QByteArrayView bytes);
    /// As Windows-1252.
    bool Write(const QString& texto);
    /// Ends the line with line feed and then carriage return, in that order.
    bool WriteLine(const QString& texto);

private:
    bool aberto_ = false;
    QByteArray bytes_;
};

}  // namespace torvic
