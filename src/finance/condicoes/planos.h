#pragma once

#include "finance/condicoes/parcela.h"

/// The rows that each kind of payment makes of a total. No database and no window: a refusal is a TRecusa
/// that names the page's control.
namespace torvic {

struct TBaseDoPlano {
    QString Numero;
    TMoeda Total;
    TData Hoje;
    bool DocumentoUnico = false;
    /// What all rows share: party, account, result centre and chart-of-accounts item.
    TParcelaAPagar Modelo;
};

/// The down payment; there is none unless its value is above zero.
struct TEntradaDoPlano {
    TMoeda Valor;
    TData Data;
    QString Forma;
};

struct TTermosAPrazo {
    TEntradaDoPlano Entrada;
    QString Forma;
    TData DataContagem;
    /// A series, which goes before the list: that many instalments, every `Frequencia` days or every month.
    int Parcelas = 0;
    int Frequencia = 0;
    bool IncrementarMes = false;
    /// One instalment for each that is above zero, that many days after `DataContagem`.
    std::vector<int> Dias;
};

struct TTermosDoCartao {
    TEntradaDoPlano Entrada;
    /// A payment form.
    QString Cartao;
    QString NumeroCartao;
    TData DataContagem;
    std::vector<int> Dias;
};

/// The document of what is put on a client's running account.
inline const QString DocumentoContaCliente = "C.CLIENTE";

TParcelasAPagar PagamentoAVista(const TBaseDoPlano& base, const QString& forma, const QString& chequeBanco);
TParcelasAPagar PagamentoPreDatado(const TBaseDoPlano& base, const TTermosAPrazo& termos);
/// The card's rows are net of its fee.
TParcelasAPagar PagamentoCartaoPre(const TBaseDoPlano& base, const TTermosDoCartao& termos,
                                   const TFormasDePagamento& formas);
TParcelasAPagar PagamentoContaCliente(const TBaseDoPlano& base, const QString& forma, const QString& chequeBanco);

/// The expected value of an open row with simple interest until its due date, at `juros` per cent for as many days as
/// the month of that date has. The interest is in whole centavos, as the slip will ask for it.
TMoeda ValorComJuros(const TParcelaAPagar& parcela, TMoeda juros, TData hoje);

}  // namespace torvic
