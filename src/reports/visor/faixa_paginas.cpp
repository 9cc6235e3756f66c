/*
 * Offers a range of pages and checks it when asked for. Inicia has to be given the page count,
 * because Intervalo checks the first page against it. Intervalo reads only the two boxes, not the
 * buttons.
 */
#include "reports/visor/faixa_paginas.h"

#include <QRadioButton>

#include "core/conversao/numeros.h"
#include "core/mensagem.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

TFaixaPaginas::TFaixaPaginas(const QString& titulo)
    : Todas(new QRadioButton),
      FaixaPagina(new QRadioButton("Página")),
      PaginaInicio(new TEdit({.Largura = 5, .Tamanho = 6})),
      PaginaFim(new TEdit({.Largura = 5, .Tamanho = 6})) {
    PaginaInicio->setObjectName("PaginaInicio");
    PaginaFim->setObjectName("PaginaFim");
    Encaixa(this, Grupo(titulo, {Linha({Todas, Mola(), FaixaPagina, PaginaInicio, Legenda("a"), PaginaFim})}));
    // The two boxes always hold the range; the buttons describe it.
    for (TEdit* caixa : {PaginaInicio, PaginaFim})
        Conecta(caixa, &QLineEdit::textEdited, [this] { FaixaPagina->setChecked(true); });
    // `clicked` comes from the user and not from setChecked, so the setChecked in Inicia does not
    // call it again.
    Conecta(Todas, &QAbstractButton::clicked, [this] { Inicia(paginas_); });
}

void TFaixaPaginas::Inicia(int paginas) {
    paginas_ = paginas;
    Todas->setText(paginas < 2 ? "Só tem uma Página" : QString("Todas as %1 páginas").arg(paginas));
    PaginaInicio->DefineTexto("1");
    // A report of zero pages still gets the range 1 to 1, never 1 to 0.
    PaginaFim->DefineTexto(QString::number(std::max(1, paginas)));
    Todas->setChecked(true);
    for (QWidget* controle : std::initializer_list<QWidget*>{FaixaPagina, PaginaInicio, PaginaFim})
        controle->setEnabled(paginas > 1);
}

TIntervalo TFaixaPaginas::Intervalo(const QString& tituloDaRecusa) const {
    const auto pagina = [](TEdit* caixa) {
        // Text that is no number becomes 0 and is refused along with 0 and negative numbers.
        const qint64 numero = InteiroDoTexto(caixa->Texto().trimmed()).value_or(0);
        Exige(numero > 0, ", [" + caixa->Texto() + "] não é um número de página válido !!!", caixa);
        return static_cast<int>(numero);
    };
    // Braces evaluate from left to right, so when both boxes are wrong the message is about the
    // first.
    const TIntervalo intervalo{pagina(PaginaInicio), pagina(PaginaFim)};
    if (intervalo.Ate < intervalo.De) {
        Mensagem({.Texto = ", a página final da faixa não pode ser menor que a Inicial., por favor "
                           "Verifique !!!",
                  .Titulo = tituloDaRecusa,
                  .ControleFoco = PaginaInicio});
    }
    // Only the start is compared with the total. Of 10 pages, 11 to 12 is refused while 8 to 99
    // passes.
    Exige(intervalo.De <= paginas_, QString(", o relatório só tem %1 páginas !!!").arg(paginas_), PaginaInicio);
    return intervalo;
}

}  // namespace torvic
