/*
 * Holds the controls of the form as members created along with it, so they exist before the
 * constructor's body arranges them in pages. The kind given at construction stays fixed and
 * decides labels, lists, rights and which titles are settled.
 */
#pragma once

#include "finance/baixa/baixa_em_lote.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Settles many open titles at once: those that the user describes, or those that a bank's return file reports as paid.
class TBaixaMultipla : public TForm {
public:
    /// `tipo` is an open one: to pay, to receive or a commission to pay.
    explicit TBaixaMultipla(TTipoTitulo tipo);

    TEditData* const InicioMultiVencimento = new TEditData;
    TEditData* const FimMultiVencimento = new TEditData;
    TEdit* const MultiDocumento = new TEdit({.Tamanho = 20});
    // Typed in capitals. Left blank, it takes the titles of everybody.
    TEdit* const DbMultiCliente = new TEdit({.Tamanho = 60, .Maiusculas = true});
    // The form that the titles already have, while MultiForma is the one they are given.
    TCombo* const MultiFormaPagamento = new TCombo;
    TCombo* const MultiAtividade = new TCombo;
    TCombo* const MultiEmpresa = new TCombo;
    TEditData* const MultiPagamento = new TEditData;
    TCombo* const MultiConta = new TCombo;
    TCombo* const MultiForma = new TCombo;
    TCheck* const CkBaixaConciliada = new TCheck("Conciliado");
    // The blank item comes first and leaves each title's kind alone.
    TCombo* const MultiTipo = new TCombo({.Itens = QStringList{""} + Lancamento::Todos});

    TEdit* const EdArquivoBanco = new TEdit({.Dica = "Localizar Arquivo de Retorno do Banco"});
    TCombo* const CbBancoConta = new TCombo;
    TEdit* const EdTarifaCentro = new TEdit({.Tamanho = 40});
    TEdit* const EdTarifaPlano = new TEdit({.Tamanho = 40});
    TEdit* const EdJurosCentro = new TEdit({.Tamanho = 40});
    TEdit* const EdJurosPlano = new TEdit({.Tamanho = 40});
    TCheck* const CkDataCredito = new TCheck("Usar a data de crédito para a baixa");
    TCheck* const CkInterpretarArquivo = new TCheck("Interpretar remessa ao realizar a baixa");
    // Worded in the negative: ticked, the fee gets no entry.
    TCheck* const CkTarifa = new TCheck("Não gerar novo lançamento com valor da tarifa");

    // Filled only by the automatic settling, and emptied at the start of each one.
    TMemo* const MeBaixaMultipla = new TMemo({.SomenteLeitura = true, .Monoespacado = true});
    QTabWidget* const Paginas = Abas();

protected:
    void Mostrou() override { Foco(InicioMultiVencimento); }
    void TeclouEsc() override;

private:
    QWidget* PaginaMultipla();
    QWidget* PaginaAutomatica();
    void PreencheListas();

    void SigaMultiBaixaClick();
    void SigaBaixaAutomaticaClick();
    void ImLocalRetornoBancoClick();

    // Constant because the pages are built for one kind, and the selection must be of that same
    // kind.
    const TTipoTitulo tipoBaixa_;
};

}  // namespace torvic
