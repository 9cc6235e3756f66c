#pragma once

#include "finance/contas/painel_de_contas.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// A panel whose grid of work rows becomes titles, or changes to them, at the press of one button.
class TPainelDeLinhas : public TPainelDeContas {
protected:
    /// `abandono` is the question asked before the rows are thrown away.
    TPainelDeLinhas(TMesaDeContas& mesa, const QString& titulo, const QString& nome, QString abandono);

    /// Lays out the buttons added so far, the run and exit buttons, the grid and `campos` under it.
    void Monta(const TItens& campos);
    void MostraLinhas(int coluna);
    void Fecha() override;
    /// Asked at the press of the run button.
    virtual bool ConfirmaExecucao() { return true; }
    /// Does the work and returns the message of its success.
    virtual QString Executa() = 0;

    /// A figure to stand under a caption.
    static QLabel* Total(const QString& nome);

    TDataset linhas_;
    TBarraBotoes* const barra_ = new TBarraBotoes;
    TGrade* const grade_ = new TGrade;
    QAbstractButton* executar_ = nullptr;

private:
    void Abandona() override;

    const QString abandono_;
};

}  // namespace torvic
