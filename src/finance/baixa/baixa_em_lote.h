#pragma once

#include <optional>

#include "finance/titulos/titulo.h"

namespace torvic {

/// Which open titles a multiple write-off takes. An empty text does not narrow them down.
struct TSelecaoDeBaixa {
    TTipoTitulo Tipo = TTipoTitulo::Receber;
    /// The due dates, both included.
    TData Inicio;
    TData Fim;
    /// Only titles that the user may see are ever taken.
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

/// How many titles that is, their expected values, the first day on which one is paid, the last due date, and how many
/// are paid into no account, into one that was closed, or moved to that of another company.
struct TSomaDaBaixa {
    qint64 Titulos = 0;
    TMoeda Valor;
    TData Desde;
    TData Ate;
    qint64 SemConta = 0;
    qint64 ContaFechada = 0;
    qint64 DeOutraEmpresa = 0;

    bool operator==(const TSomaDaBaixa&) const = default;
};

/// A title whose value is without a card's fee is expected at what the client pays in the form that completes it.
TSomaDaBaixa SomaDaBaixa(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento);

/// Whose they are, when several people bear the name that narrows them down: "ACME, de FILIAL", "ACME, de MATRIZ".
QStringList HomonimosDaBaixa(const TSelecaoDeBaixa& selecao);

/// Those among them whose slips went to the bank at some time.
std::vector<TTitulo> RemetidosDaBaixa(const TSelecaoDeBaixa& selecao);

/// Settles the titles at their expected values, all or none, logs it and returns how many they were. Throws when they
/// no longer come to what the user agreed to.
qint64 BaixaTitulos(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento,
                    const std::optional<TSomaDaBaixa>& combinada = {});

}  // namespace torvic
