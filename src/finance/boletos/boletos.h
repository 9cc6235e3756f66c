#pragma once

#include <QStringList>
#include <span>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/sql/sql.h"

/// The workstation's slip work table: what `TBoletoBancario` issues.
namespace torvic {

class TDataset;

struct TBoleto {
    QString Conta;
    /// Its row.
    qint64 IdConta = 0;
    /// The title's.
    QString Empresa;
    QString Cliente;
    QString Documento;
    /// The nosso número.
    QString Numero;
    QString Nf;
    TData Emissao;
    TData Vencimento;
    TMoeda Valor;
    /// The payer's name, document and address.
    QString Complemento;
    /// Lines for this slip alone.
    QString Instrucao;
};

/// The table's rows by document, on the `Tmp` connection.
TSelecao SelecaoDeBoletos();
/// Replaces what the table holds.
void GravaBoletos(std::span<const TBoleto> boletos);
/// From a dataset open on the table, which another instance of the program may have filled anew since. Throws TErro
/// unless there is a slip and all are of one account.
std::vector<TBoleto> LeBoletos(const TDataset& dados);

/// Throws TErro unless there is an item and all are of one account.
void ExigeUmaSoConta(const QStringList& contas);

/// Numbering a title and sending it to the bank take the right to change receivables; a second copy of a slip does not.
bool PodeRegistrarBoletos();
/// Throws TErro without that right.
void ExigeDireitoDeRegistrar();

/// One text member of every item.
template <typename TItens, typename T>
QStringList TextosDe(const TItens& itens, QString T::*membro) {
    QStringList textos;
    for (const T& item : itens) textos << item.*membro;
    return textos;
}

}  // namespace torvic
