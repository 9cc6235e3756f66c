#pragma once

#include <QList>

#include "platform/system/impressao/raw_printer.h"

namespace torvic {

/// A spooler with one printer, "Matricial", that keeps the raw jobs it is given.
struct TFilaDeTeste : TFilaImpressao {
    QString Padrao() override { return "Matricial"; }
    bool Aceita(const QString& impressora) override { return impressora == "Matricial"; }
    bool Envia(const QString&, const QString&, const QByteArray& bytes) override {
        if (!Recusa) Trabalhos.append(bytes);
        return !Recusa;
    }

    bool Recusa = false;
    QList<QByteArray> Trabalhos;
};

}  // namespace torvic
