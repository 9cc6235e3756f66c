#pragma once

#include <QWidget>

#include "finance/condicoes/documento.h"
#include "finance/condicoes/planos.h"

namespace torvic {

class TEditNumero;

/// What the party's record proposes. A supplier has only the days.
struct TPadroesDoPagador {
    explicit TPadroesDoPagador(const TDocumentoAPagar& documento);

    std::vector<int> DiasPagar;
    QString Forma;
    QString Historico;
    QString MelhorDia;
    TMoeda LimiteCredito;
    /// Whether the user may know what the client owes and may owe.
    bool MostraCredito;
};

/// One page of the payment-terms form: the few fields of a kind of payment.
class TPaginaDePagamento : public QWidget {
public:
    /// The rows for what was typed.
    virtual TParcelasAPagar Gera(const TBaseDoPlano& base) const = 0;
    /// The monthly interest that they are to bear.
    virtual TMoeda Juros() const { return 0; }
    /// By which an instalment that is added by hand is to be paid too, if the page proposes one.
    virtual QString Forma() const { return {}; }
    /// It became the active page.
    virtual void Entrou() {}

    /// Its read-only copy of the document's total, if it has one.
    TEditNumero* CopiaDoTotal = nullptr;
};

struct TContextoDasPaginas {
    const TDocumentoAPagar& Documento;
    const TPadroesDoPagador& Padroes;
    const TFormasDePagamento& Formas;
    /// Takes the focus after a page's last list.
    QWidget* Seguinte;
};

struct TPaginaComTitulo {
    QString Titulo;
    TPaginaDePagamento* Pagina;
};

/// One for each `TCondicao`, in its order.
std::vector<TPaginaComTitulo> CriaPaginasDePagamento(const TContextoDasPaginas& contexto);

/// An amount that is only shown, and is left out of the tab order.
TEditNumero* ValorExibido();

}  // namespace torvic
