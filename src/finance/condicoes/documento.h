#pragma once

#include <QString>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"

/// The document whose total is turned into titles: an activity, an order, a sale or a purchase.
namespace torvic {

class TTransacaoDeTitulos;

/// In the order of the form's pages, whose keys are F2 to F5.
enum class TCondicao { AVista, APrazo, Cartao, ContaCliente };

struct TPedidoDePagamento {
    /// The document is the row of this table with that `numero`. It has `cliente`, `empresa`, `nf`, `total` and
    /// `descontototal` and, unless it is an activity, `tipo` and `data`.
    QString Tabela;
    QString Numero;
    QString ClienteFornecedor;
    /// Of the cash rows; the titles take the document's company.
    QString EmpresaPadrao;
    /// When given, it goes before both.
    QString EmpresaLancamento;
    QString Vendedor;
    QString Maquina;
    TData Emissao;
    /// Granted before, and counted by the maximum discount.
    TMoeda DescontoAnterior;
    /// The rows of a day list, and a card's, bear the document's bare number.
    bool DocumentoUnico = false;
    /// Receivables, whatever the document's type.
    bool Recebimento = false;

    // What the form starts with.
    QString CentroResultado;
    QString PlanoContas;
    QString ContaCorrente;
    QString FormaPadrao;
    /// Empty offers them all.
    std::vector<TCondicao> Paginas;
    bool ContaFixa = false;
    bool SemEntrada = false;
};

struct TDocumentoAPagar {
    /// Reads the row, and throws when it is gone.
    TDocumentoAPagar(TPedidoDePagamento pedido, TData hoje);

    /// With an account of the titles' company where it asked for another one's.
    TPedidoDePagamento Pedido;
    QString Cliente;
    /// An activity's, if it is known there.
    qint64 IdCliente = 0;
    QString Empresa;
    QString Nf;
    QString Tipo;
    /// From which due dates are counted, unless the user gives another.
    TData DataInicial;
    /// Net of the discount.
    TMoeda Total;
    TMoeda DescontoTotal;
    /// Receivables of a client; otherwise payables to a supplier.
    bool Recebe = true;

    QString EmpresaDosTitulos() const;
    TMoeda TotalBruto() const { return Total + DescontoTotal; }
    TMoeda PercentualDoDesconto() const;

    /// Locks the row. Throws when its party or values are no longer these, when it has titles by now, or when the user
    /// may no longer see it.
    void Trava(TTransacaoDeTitulos& transacao) const;

    /// Writes the discount and the new total into the row, once a supervisor has released what exceeds the maximum.
    /// False when nothing changed: the discount is the same, negative or not released.
    bool ConcedeDesconto(TMoeda desconto);
};

}  // namespace torvic
