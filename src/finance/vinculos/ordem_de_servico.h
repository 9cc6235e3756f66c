#pragma once

#include "finance/titulos/titulo.h"

/// The service order that backs a title's electronic service invoice (NFS-e).
namespace torvic {

/// The stock item that such orders carry.
struct TServicoDaNota {
    QString Codigo;
    QString Descricao;
    QByteArray Detalhada;
    TMoeda Iss;
    QString Unidade;
    QString Tributaria;
    QString ClassificacaoFiscal;
    QString TipoProduto;
    QString Natureza;
};

/// The one named in the settings; the company's own when several have its code. Refuses, with a message, when there is
/// none or it may not be sold.
TServicoDaNota ServicoDaNota(const QString& empresa);

/// The number of the title's order. Empty for none.
QString OrdemDoTitulo(const TTitulo& titulo);

/// Writes an order for the title's value, with its one item, and links the title to it, with its shares: all or
/// nothing. Returns the order's number.
QString GeraOrdemDeServico(const TTitulo& titulo, const TServicoDaNota& servico);

/// The company that issued the title's order. The title may have been corrected to another since, which may have an
/// order of that number too.
QString EmpresaDaOrdem(const TTitulo& titulo, const QString& numero);

/// The titles with a service order whose place the title took in an agreement or a split: "NF1 [OS-00000001]". Empty
/// for none.
QString OrdensDosSubstituidos(const TTitulo& titulo);

}  // namespace torvic
