#pragma once

#include <QString>
#include <optional>

#include "base/data.h"
#include "base/moeda.h"

/// Writing sales, service orders and their kin: a head, then its items. A write that fails throws. Call them in one
/// transaction, after the checks, to get the whole document or none of it. The billing windows post only the service
/// order behind an NFS-e; the fields that it leaves empty are for the editions that sell.
namespace torvic {

struct TMovimento {
    /// "os", "venda"
    QString Tabela;
    QString Empresa;
    QString Maquina;
    QString Placa;
    QString Cliente;
    QString Operador;
    /// The movement type, one letter.
    QString Tipo;
    /// Gives the number when `Numero` is empty: "OS", "VN".
    QString SerieNumeracao;
    QString Vendedor;
    TMoeda DescontoTotal;
    TMoeda AcrescimoTotal;
    TMoeda Total;
    /// Per cent.
    TMoeda Comissao;
    TMoeda Frete;
    QString Serie;
    QString Modelo;
    QString Observacao;
    QString Natureza;
    QString Nf;
    QString Numero;
    TDataHora Abertura;
    QString Destinatario;
    QString DefeitoReclamado;
};

/// Writes the head, dated today, and returns its number.
QString InsereMovimento(const TMovimento& movimento);

/// What is left empty is taken from the product, its tax rule, the seller and the settings.
struct TItemMovimento {
    /// "osdet", "vendadet"
    QString Tabela;
    bool AtualizaEstoque = false;
    QString Empresa;
    QString Numero;
    QString Maquina;
    QString Codigo;
    QString Tipo;
    QString Descricao;
    QString CodigoFornecedor;
    QByteArray Detalhada;
    QString ClassificacaoFiscal;
    TMoeda PrecoVenda;
    TMoeda Total;
    std::optional<TMoeda> Icms;
    std::optional<TMoeda> ReducaoBase;
    TMoeda Qtde;
    TMoeda Desconto;
    TMoeda Acrescimo;
    TMoeda VlDesconto;
    TMoeda VlAcrescimo;
    QString SitTrib;
    QString Unidade;
    QString Vendedor;
    QString Totalizador;
    QString IndicadorCancelado;
    TMoeda QtdCancelado;
    TMoeda ValorCancelado;
    TMoeda AcrescimoCancelado;
    TMoeda Iss;
    QString IndicadorArredondamento;
    QString IndicadorProducao;
    std::optional<TMoeda> Comissao;
    TMoeda VlComissao;
    QString TipoProduto;
    QString Natureza;
    TMoeda Ipi;
    TMoeda VlIpi;
    TData Data;
    TDataHora InicioServico;
    /// The company whose stock is moved, when it is another.
    QString EmpresaBaixa;
    /// Rates of seven decimals, which are only stored.
    double IcmsSubstituicao = 0;
    double Mva = 0;
    /// Stock units in each unit sold.
    std::optional<TMoeda> QtdeRelacionada;
    TMoeda ReducaoIcmsSubstituicao;
};

/// Whether the kit, the balance and the unit allow the item. It talks to the user: call it outside transactions.
bool ChecaItemMovimento(const TItemMovimento& item);

/// Writes a checked item with its taxes, moves the stock if asked to, and returns the new `recno`.
qint64 GravaItemMovimento(TItemMovimento item);

/// Both, for an item added to a document that exists. 0 when a check refused it. For the other editions.
qint64 InsereItemMovimento(const TItemMovimento& item);

}  // namespace torvic
