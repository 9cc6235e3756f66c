/*
 * Gives a panel of work rows its run and exit buttons and the sequence behind them: confirm,
 * execute, conclude with the message. A derived panel first adds its own buttons, then calls
 * `Monta`, which creates `executar_`, and calls `MostraLinhas` at each opening.
 */
#include "finance/distribuicao/painel_de_linhas.h"

#include <QBoxLayout>

#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/relogio.h"

namespace torvic {

TPainelDeLinhas::TPainelDeLinhas(TMesaDeContas& mesa, const QString& titulo, const QString& nome, QString abandono)
    : TPainelDeContas(mesa, titulo, nome), abandono_(std::move(abandono)) {
    grade_->setMinimumHeight(220);
}

void TPainelDeLinhas::Monta(const TItens& campos) {
    // The question comes before the wait cursor, and the inner block ends before `Conclui`, so the
    // user never answers or reads under it. If `Executa` throws, `Conclui` is not reached and the
    // rows stay.
    const auto executa = [this] {
        if (!ConfirmaExecucao()) return;
        QString sucesso;
        {
            const TCursorEspera espera;
            DataHoraServidor();  // also reconnects, which a transaction may not do
            sucesso = Executa();
        }
        Conclui(sucesso);
    };
    barra_->ADireita();
    executar_ = barra_->Adiciona("&Distribuir", "siga", executa, "Siga Distribuir (Alt +D)");
    barra_->Adiciona(
        "Saída", "saida", [this] { Abandona(); }, "Saída ( Esc )");
    NomeiaTopicos({{grade_, "DbgDistribuir"}, {executar_, "BtExecutaDistribuicao"}});
    barra_->setAutoFillBackground(true);
    static_cast<QBoxLayout*>(painel_->layout())->insertWidget(1, barra_);

    TItens itens{grade_};
    itens.insert(itens.end(), campos.begin(), campos.end());
    painel_->Monta(itens);
    painel_->setMinimumWidth(1000);
}

void TPainelDeLinhas::MostraLinhas(int coluna) {
    grade_->Liga(linhas_);
    grade_->DefineCorTitulos(mesa_.Visao().Cor);
    grade_->SelecionaColuna(coluna);
    // Off at each opening; the derived panel enables it when its rows are fit to run.
    executar_->setEnabled(false);
    Mostra(grade_);
}

void TPainelDeLinhas::Abandona() {
    if (Confirma(abandono_)) Fecha();
}

void TPainelDeLinhas::Fecha() {
    TPainelDeContas::Fecha();
    linhas_.Fecha();
}

QLabel* TPainelDeLinhas::Total(const QString& nome) {
    QLabel* total = Letreiro("0,00", Cores::Solida, 13, true);
    total->setObjectName(nome);
    total->setMinimumWidth(130);
    return total;
}

}  // namespace torvic
