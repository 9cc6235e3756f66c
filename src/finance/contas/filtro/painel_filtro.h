#pragma once

#include "core/navegacao.h"
#include "finance/contas/filtro/filtro.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// The filter of the accounts form.
class TPainelFiltro : public TPainelFlutuante {
public:
    struct TAcoes {
        TAcao Filtrar;
        TAcao Cancelar;
        TAcao Preview;
        TAcao Imprimir;
    };

    /// What `abertura` asks for (a record, a result centre, a period) is filled in and outlasts `LimpaCampos`.
    TPainelFiltro(TForm* form, const TAberturaContas& abertura, const TAcoes& acoes);

    void Abre();
    /// A wrong date or amount, or a code that no client has, is refused: message, focus, abort.
    TFiltroContas Le();
    /// Those chosen among the ones that the user sees now, under their present names.
    QStringList Empresas();
    /// Whether the user has come to see others since `Empresas` was called, or no longer sees one.
    bool MudaramEmpresas() const;
    /// Leaves the issue dates, the check boxes and the check lists other than the companies.
    void LimpaCampos();
    void MostraAtividade(bool mostra);
    void MostraImpressao(bool mostra);

    TListaMarcavel* const CbTipoEspecial;
    TCheck* const CkFirst50;

private:
    using TMembro = QString TFiltroContas::*;

    QWidget* Controle(TMembro membro) const;
    TItem Item(TMembro membro) const;
    void CriaEntradas();
    void Desenha();
    void PreencheListas();
    void Fixa(const TAberturaContas& abertura);
    /// Puts the client who has the typed code, if any, in the place of his name.
    void TrazCliente();

    TListaMarcavel* const CbEmpresa;
    TListaMarcavel* const CbFormaPag;
    TListaMarcavel* const CbContaBancaria;
    TCheck* const CkChequeBranco;
    TCheck* const CkRazao;
    TCheck* const CkSentido;
    TEdit* const FtCodigoCliente;
    std::vector<std::pair<const TEntradaDoFiltro*, QWidget*>> entradas_;
    QWidget* BtPreview;
    QWidget* BtImprime;
    bool fixo_ = false;
    bool deUmCentro_ = false;
    QString centroFixo_;
    QStringList fechadas_;
};

}  // namespace torvic
