#pragma once

#include <QString>

namespace torvic {

/// Where the rows of bank fees, or of interest, are posted. Nothing is posted unless both are given.
struct TDestinoDeLancamento {
    QString PlanoDeContas;      ///< `recpag.custosecundario`
    QString CentroDeResultado;  ///< `recpag.custoprincipal`

    bool Completo() const { return !PlanoDeContas.isEmpty() && !CentroDeResultado.isEmpty(); }
};

struct TPedidoDeRetorno {
    /// The whole path of the bank's return file.
    QString Arquivo;
    /// `conta.clienteconta`
    QString Conta;
    /// The report also tells each title's occurrence and reasons, and ends with totals by occurrence.
    bool Interpretar = false;
    /// Titles are paid on the credit date, where the bank gives one, and not on the date of the occurrence.
    bool DataDeCredito = false;
    TDestinoDeLancamento Tarifa;
    TDestinoDeLancamento Juros;
};

}  // namespace torvic
