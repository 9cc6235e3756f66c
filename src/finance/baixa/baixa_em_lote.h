#pragma once

#include "finance/titulos/titulo.h"

namespace torvic {

/// Which open titles a multiple write-off takes. An empty text does not narrow them down.
struct TSelecaoDeBaixa {
    TTipoTitulo Tipo = TTipoTitulo::Receber;
    /// The due dates, both included.
    TData Inicio;
    TData Fim;
    /// Only companies that the user may see are ever taken.
    QString Empresa;
    QString FormaPagamento;
    QString Documento;
    QString Cliente;
    /// Of the client.
    QString Atividade;
};

/// What they are completed with. What is left empty, or off, keeps each title's own.
struct TComplementoDeBaixa {
    /// With none, each title is paid on its due date.
    TData Pagamento;
    bool Conciliado = false;
    QString ClienteConta;
    /// The titles of a split or an apportionment keep their own.
    QString TipoLancamento;
    QString FormaPagamento;
};

/// Settles the titles at their expected values, all or none, logs it and returns how many they were.
qint64 BaixaTitulos(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento);

}  // namespace torvic
