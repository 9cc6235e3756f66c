#pragma once

#include <QWidget>

#include "platform/report/impressao.h"

namespace torvic {

class TCombo;
class TEditNumero;
class TFaixaPaginas;

/// Printer, pages and copies: the contents of a viewer's print panel and of the print dialog.
class TEscolhaImpressao : public QWidget {
public:
    TEscolhaImpressao(const QString& titulo, bool comCopias);

    /// Offers all the pages and what `trabalho` says, by default on the current printer.
    void Inicia(int paginas, const TTrabalhoImpressao& trabalho = {});
    /// What was chosen; its printer becomes the current one. Refuses a wrong range.
    TTrabalhoImpressao Confirma(const QString& tituloDaRecusa = "Atenção") const;

    TCombo* NomeImpressora;

private:
    TFaixaPaginas* faixa_;
    TEditNumero* copias_;
    QString nome_;
};

/// Asks for printer, pages and copies, then prints. False when the user gave up.
bool ImprimeComDialogo(const TDocumento& documento, const TTrabalhoImpressao& trabalho);

}  // namespace torvic
