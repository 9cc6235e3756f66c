#pragma once

#include "maintenance/arquivamento/plano.h"
#include "platform/widgets/form.h"

namespace torvic {

class TCheck;
class TCombo;
class TEditData;
class TListaMarcavel;

/// The window that sends a period to the history, or brings it back.
class TArquivamento : public TForm {
public:
    explicit TArquivamento(TSentido sentido);

private:
    void SigaHistoricoClick();
    /// What the page on show asks for, in order. Refuses when nothing is ticked.
    std::vector<TPedidoDeArquivo> Pedidos() const;
    void Atende(const TPedidoDeArquivo& pedido);

    const TSentido sentido_;
    TListaMarcavel* CkContas;
    TListaMarcavel* CkMovimento;
    TListaMarcavel* CkCaixa;
    TListaMarcavel* CkDental;
    TListaMarcavel* CkDanfe;
    TCheck* CkEstoqueTodos;
    QTabWidget* PageArquivar;
    TCombo* CbEmpresaHst;
    TEditData* HistoricoInicio;
    TEditData* HistoricoFim;
};

}  // namespace torvic
