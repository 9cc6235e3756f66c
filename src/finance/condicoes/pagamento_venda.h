#pragma once

#include "core/janelas/alteracoes.h"
#include "finance/condicoes/grade_de_parcelas.h"
#include "finance/condicoes/paginas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

struct TPagamentoDeAtividade;

/// The payment terms of one document: F7 turns its total into rows, which may be edited, and F8 posts them as titles.
/// Only a discount is written before that.
class TPagamentoVenda : public TForm {
public:
    /// Shows the form and waits, for a user who holds its right. Returns whether they posted the titles.
    static bool PagamentoMostrar(const TPedidoDePagamento& pedido);

protected:
    void Mostrou() override { TSFormaChange(); }
    void Fechando() override;
    bool Teclou(const TTecla& tecla) override;

private:
    explicit TPagamentoVenda(const TPedidoDePagamento& pedido);

    void MontaTela();
    void MontaPaginas();
    void MontaPainelDeDesconto();
    void LigaListas();
    void LigaGrade();

    TPaginaDePagamento* Pagina() const { return paginas_[TSForma->currentIndex()]; }
    /// What the rows have in common.
    TParcelaAPagar Modelo() const;
    void MostraValores();
    /// Applies what was typed into either discount edit. True when the total changed.
    bool ConcluiDesconto();
    void TSFormaChange();
    void EsvaziaLista();
    void SigaPagamentoClick();
    void IncluirClick();
    void GravarPagarClick();
    void PagamentoDescontoSigaClick();
    /// Whoever raised or added an instalment may have forgotten to lower the others.
    void ConfirmaExcesso();
    /// Whoever changed the terms after F7 may take the rows for those of the new ones.
    void ConfirmaTermos();
    void EnviarParaContasClick();

    bool lancou_ = false;
    TData hoje_;
    TDocumentoAPagar os_;
    const TPadroesDoPagador padroes_{os_};
    const TFormasDePagamento formas_ = LeFormasDePagamento(os_.EmpresaDosTitulos());
    std::vector<TPaginaDePagamento*> paginas_;
    /// What F7 makes the rows of, and how it was then.
    QWidget* termos_ = nullptr;
    TRetrato distribuidos_;

    TEditNumero* const ValorTotal = ValorExibido();
    TEditData* const DataEmissao = new TEditData;
    TEditNumero* const DbDesconto = new TEditNumero;
    TEditNumero* const DescontoPercentual = new TEditNumero;
    QTabWidget* const TSForma = Abas();
    TEdit* const CbPrincipal = new TEdit({.Tamanho = 30, .Maiusculas = true});
    TEdit* const CbSecundario = new TEdit({.Tamanho = 30, .Maiusculas = true});
    TEdit* const CbConta = new TEdit({.Tamanho = 20, .Maiusculas = true});
    QPushButton* const SigaPagamento = Botao("F7 Distribuir", "distribuir", [this] { SigaPagamentoClick(); });
    TGradeDeParcelas* const DbgPagar = new TGradeDeParcelas(os_, formas_, [this] { return Modelo(); });
    TMemo* const Historico = new TMemo(DbgPagar->PagarTmp, "historico", {.Linhas = 2});
    TEditNumero* const Total = ValorExibido();
    TPainelFlutuante* PnPagamentoDesconto = nullptr;
    TEditNumero* const EdPagamentoDesconto = new TEditNumero;
};

/// An activity is paid in instalments, into the firm's account for sales and with no down payment. Returns whether the
/// titles were posted.
bool LancaPagamentoDeAtividade(const TPagamentoDeAtividade& atividade);

}  // namespace torvic
