#pragma once

#include "common/sessao/alcance_em_dia.h"
#include "finance/dre/demonstrativo.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/controles/grafico.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {

class TGraficoDre : public TForm {
public:
    explicit TGraficoDre(TDadosGrafico dados);

    TGrafico* const Grafico1;

private:
    void PreviewClick();
};

/// The income statement. It opens on the last one that the user had worked out.
class TFormDre : public TForm {
public:
    /// Shows the one form, maximised, without waiting.
    static void Abre();

    TFormDre();

    TGrade* const SortGrid = new TGrade;

private:
    void MontaBarra();
    void MontaFiltro();
    void SegueEmpresas();
    void MontaGrid();
    void Ordena(int coluna);
    void OrdenaLinhas();
    const TLinhaDre& LinhaAtual() const;

    void Calcula(const TPedidoDre& pedido);
    void Recalcula();
    void BtSigaClick();
    void BtSalvarFiltroClick();
    void BtPreviewClick();
    void AcessarFinanceiroClick();
    void GraficoClick();

    TEditData* const DataInicio = new TEditData;
    TEditData* const DataFim = new TEditData;
    /// A firm's companies may be more than fit the window.
    QLabel* const descricao_ = LegendaElastica(true);
    TPainelFlutuante* PnFiltro = nullptr;
    TListaMarcavel* const CbEmpresaDespesa = new TListaMarcavel;
    TListaMarcavel* const CbEmpresaReceita = new TListaMarcavel;

    TDemonstrativo dre_;
    /// A row for each of the statement's, in the same order.
    std::unique_ptr<TDataset> celulas_;
    /// The column that the rows are sorted by; -1 for none.
    int ordem_ = -1;
    bool decrescente_ = false;
    /// It may count a company that the user sees no more.
    TAlcanceEmDia alcance_{*this, [this] {
                               dre_ = {};
                               MontaGrid();
                               SegueEmpresas();
                           }};
};

}  // namespace torvic
