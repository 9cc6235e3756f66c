#pragma once

#include "common/dialogs/f3.h"
#include "common/sessao/alcance_em_dia.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The window behind `AjudaF3`. It only finds the value; the caller writes it.
class TF3AjudaSql : public TForm {
public:
    explicit TF3AjudaSql(TAjudaF3 pedido);

    /// False when the table could not be read.
    bool Aberta() const { return Query.Aberto(); }
    const TValor& Escolha() const { return escolha_; }
    /// Empty for a text that was typed.
    QString EmpresaDaEscolha() const { return BtAceitar->isChecked() ? QString() : Query["f3empresa"].Texto(); }
    /// The field that will take the value, or null.
    TCampo* CampoAlvo() const;

    TDataset Query;
    TGrade* const DbgF3 = new TGrade;

protected:
    void Mostrou() override;
    bool Teclou(const TTecla& tecla) override;

private:
    void MontaTelaSql();
    TEdit* CriaCaixa(int coluna);
    void VaiAoAtual();
    QString ValorAtual() const;
    QString TextoInicial() const;
    /// Whether the focus is still in the first box, on the name that the field has.
    bool CaixaIntacta() const;
    TSelecao Selecao(int coluna) const;
    TSelecao Visivel(TSelecao selecao) const;
    void Lista(int coluna);
    void Procura(int coluna);
    void Abre(const TSelecao& selecao, int coluna);
    void Segue();
    void TeclouEnter(int coluna);
    /// The name that the window opened on may be whole, though the list lacks it: one that the field has, or that is
    /// kept from the user. Then nobody else whose name begins with it is meant.
    void RecusaParecido();
    [[noreturn]] void RecusaAusente(int coluna);
    void Escolhe();
    void Aceita();
    void Edita();
    /// The newest row of the table that may be chosen, of those that `condicao` selects.
    TLinha Ultimo(const TSql& condicao = {}) const;
    /// After the table was edited.
    void Rele();
    /// The row that Enter would take stays the current one.
    void SegueAlcance();

    const TAjudaF3 pedido_;
    /// One for each column; null for a hidden one.
    std::vector<TEdit*> caixas_;
    QLabel* const contagem_ = Nota();
    QPushButton* BtAceitar = nullptr;
    QPushButton* BtEditar = nullptr;
    TSelecao aberta_;
    int colunaAberta_ = 0;
    qint64 ultimo_ = 0;
    TValor escolha_;
    TAlcanceEmDia alcance_{*this, [this] { SegueAlcance(); }};
};

}  // namespace torvic
