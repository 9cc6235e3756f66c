#pragma once

#include "finance/titulos/titulo.h"

/// What becomes of the difference when a title is paid at another value than the expected one.
namespace torvic {

/// The types in which the difference may be posted from the view `visao`. The first is the one proposed.
std::vector<TTipoTitulo> TiposDaDiferenca(TTipoTitulo visao, const TTitulo& titulo);

struct TDestinoDaDiferenca {
    TTipoTitulo Tipo = TTipoTitulo::Nenhum;
    QString CustoPrincipal;
    QString CustoSecundario;
    QString Conta;
    TData Vencimento;
    QString TipoLancamento = Lancamento::Normal;
};

/// The condition on `ccustop` for its result centre, or on `ccustos` for its chart account.
TSql ServeParaADiferenca(const QString& tabela, const TDestinoDaDiferenca& destino);
/// Refuses a centre or chart account that does not serve, or is missing and compulsory in the view `visao`, with
/// `TRecusa`.
void ConfereClassificacao(TTipoTitulo visao, const TDestinoDaDiferenca& destino);

struct TLancamentoDaDiferenca {
    std::vector<TTitulo> Titulos;
    /// The paid title becomes "DISTRIBUIDOR": the new ones stand for it in the income statement.
    bool DivideOTitulo = false;
    /// For the user, when the difference went to a list other than the one in view, or is not divided as its title is.
    QString Aviso;
};

TLancamentoDaDiferenca LancamentoDaDiferenca(TTipoTitulo visao, const TTitulo& titulo,
                                             const TDestinoDaDiferenca& destino);

/// Inserts the new titles, in the transaction that saved the paid one.
void LancaDiferenca(qint64 recnoDoPago, TLancamentoDaDiferenca lancamento);

/// For a title that is losing the rows of its apportionment. When its difference was posted beside them, a row
/// for the expected value takes their place, and the title must stay "DISTRIBUIDOR". False when there is no need.
bool RepoeParteOriginal(const TTitulo& titulo);

/// Whether its difference was posted, or it is one of the rows that stand for another title. Its values then stay as
/// they are.
bool ValoresPresos(const TTitulo& titulo);

}  // namespace torvic
