#pragma once

#include "maintenance/log/consulta_log.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Reads, filters and prints the activity log.
class TCadastroLog : public TForm {
public:
    /// Shows the window, or brings it forward.
    static void EditarLog();

    TCadastroLog();

protected:
    void Mostrou() override;

private:
    void MontaFiltro();
    void SigaFiltroLogClick();
    void CancelarFiltroClick();
    void Lista(const TFiltroLog& filtro, const TOrdemLog& ordem);
    void MostraDetalhe();
    void ImprimirClick();

    /// What the list shows; there is no filter until the first one has run.
    std::optional<TFiltroLog> filtro_;
    TOrdemLog ordem_;
    TDataset Log;

    TGrade* DbgLog = nullptr;
    TMemo* Detalhe = new TMemo({.Linhas = 7, .SomenteLeitura = true});
    QAbstractButton* Imprimir = nullptr;
    QAbstractButton* Filtrar = nullptr;

    TPainelFlutuante* PnFiltro = nullptr;
    TCombo* LogFiltroOperacao = new TCombo({.Itens = OperacoesDoLog(), .Editavel = true});
    TEdit* LogFiltroUsuario = new TEdit({.Maiusculas = true});
    TEdit* LogFiltroEmpresa = new TEdit({.Maiusculas = true});
    TEdit* LogFiltroTexto = new TEdit;
    TCombo* LogFiltroSistema =
        new TCombo({.Itens = {"Cobranca", "Ferro Limbado", "Varade vo Zuzad"}, .Editavel = true});
    TEditData* LogFiltroInicio = new TEditData(TFormatoData::DataHora);
    TEditData* LogFiltroFim = new TEditData(TFormatoData::DataHora);
};

}  // namespace torvic
