#pragma once

#include <QWidget>

#include "platform/report/documento.h"

class QRadioButton;

namespace torvic {

class TEdit;

/// The choice of all pages or a range of them.
class TFaixaPaginas : public QWidget {
public:
    explicit TFaixaPaginas(const QString& titulo);

    /// Back to all of that many pages.
    void Inicia(int paginas);
    /// Refuses, with a message of that title, what is no range.
    TIntervalo Intervalo(const QString& tituloDaRecusa = "Atenção") const;

    QRadioButton* Todas;
    QRadioButton* FaixaPagina;
    TEdit* PaginaInicio;
    TEdit* PaginaFim;

private:
    int paginas_ = 1;
};

}  // namespace torvic
