#pragma once

#include <QLabel>

#include "finance/acordos/painel_acordos.h"
#include "finance/cobranca/devedores.h"
#include "platform/widgets/controles/memo.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// One client of the collection desk: how to reach them, their overdue titles, contact records and agreements.
class TPainelDevedor : public QWidget {
public:
    TPainelDevedor();

    /// `divida` must last until the next call; null shows nobody. The chosen title stays so if it is still there.
    void Mostra(const TDivida* divida);

    /// Null when nobody is shown.
    const TTituloVencido* TituloEscolhido() const;
    /// The `recno` of the chosen contact record; 0 when there is none, or it is in the history.
    qint64 ContatoEscolhido() const;

    TDataset Titulos;
    TDataset Contatos;
    TGrade* DbgTitulos;
    TGrade* DbgContatos;
    TMemo* const Observacao = new TMemo({.Linhas = 3, .SomenteLeitura = true});
    TPainelAcordos* const Acordos = new TPainelAcordos;
    /// The contacts, and the agreements.
    QTabWidget* Paginas;

private:
    void MontaTitulos();
    void MontaContatos();
    void MostraFicha(const TFichaDevedor& ficha);
    void MostraObservacao();
    void AmpliaObservacao();

    const TDivida* divida_ = nullptr;
    qint64 recnoEscolhido_ = 0;
    QLabel* nome_;
    QLabel* identidade_;
    QLabel* telefones_;
    QLabel* total_;
    QLabel* autor_;
};

}  // namespace torvic
