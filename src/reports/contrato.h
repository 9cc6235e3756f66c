#pragma once

// The four contract models of the settings, printed for a client.

#include "platform/widgets/form.h"
#include "reports/modelos.h"

class QListWidget;

namespace torvic {

class TEdit;

struct TContrato {
    /// 1 to 4. The last one is the contract of a sale.
    int Modelo = 1;
    /// A row with the model's columns of `configferrolimbado`.
    std::shared_ptr<TDados> Clausulas;
    /// The trade name.
    QString Cliente;
    /// Another company may have a client of that name.
    QString EmpresaDoCliente{};
    /// The sale's company and number. Without a number there are no items and no titles.
    QString EmpresaDaVenda{};
    QString Venda{};
};

/// The model's template, with its titles and data.
TPedidoFast PedidoDeContrato(const TContrato& contrato, TData hoje);

/// Its company and number, blank for a client who bought nothing. Of several clients of that name, the one is meant
/// whom a row of `empresa` names.
TLinha UltimaVendaDoCliente(const QString& cliente, const QString& empresa);

class TTorvicContrato : public TForm {
public:
    /// Runs the dialog for the client with that `recno`, if the user may print clients.
    static void AtivarContrato(qint64 recno);

    QListWidget* const CbTipoListagem;
    TEdit* const DocumentoNumero;

private:
    explicit TTorvicContrato(qint64 recno);

    void LeCliente();
    int Modelo() const;
    void CbTipoListagemClick();
    void BtSigaClick();
    void EscolheVenda(TContrato& contrato);

    const qint64 recno_;
    QString fantasia_;
    QString empresa_;
};

}  // namespace torvic
