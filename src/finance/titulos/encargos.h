#pragma once

#include <QHash>
#include <QStringList>

#include "base/data.h"
#include "base/moeda.h"

namespace torvic {

struct TEncargos {
    /// Per cent of the expected value: the fine once, the interest for each day.
    TMoeda Multa;
    TMoeda Juros;
    int DiasDeCarencia = 0;

    static TEncargos DaFirma();
};

struct TAtraso {
    /// Negative while the due date lies ahead.
    int Dias = 0;
    TMoeda Corrigido;
};

/// The value with the fine and `dias` of simple interest, not rounded to centavos.
TMoeda ValorCorrigido(TMoeda valor, int dias, const TEncargos& encargos);

/// By the firm's rates, under which a title due today already bears the fine.
TAtraso AtrasoPelaFirma(TMoeda valor, TData vencimento, TData hoje, const TEncargos& firma);
/// Nothing is owed within the client's days of grace. After them the client's rates apply, or the firm's when the
/// client has none.
TAtraso AtrasoPeloCliente(TMoeda valor, TData vencimento, TData hoje, const TEncargos& cliente, const TEncargos& firma);

/// The rates of clients, read many at a time and kept.
class TEncargosDosClientes {
public:
    bool Tem(const QString& fantasia) const;
    void Carrega(const QStringList& fantasias);
    /// Those of the client whom a title of `empresa` names. Zero rates for a name that is no client's, or was not
    /// loaded. Aborts after a loading that failed or was given up, or the firm's would pass for the client's.
    TEncargos De(const QString& fantasia, const QString& empresa) const;
    void Esquece() { *this = {}; }

private:
    struct TFicha {
        QString Empresa;
        TEncargos Encargos;
    };
    /// The oldest client of each name comes first.
    QHash<QString, std::vector<TFicha>> porNome_;
    bool falhou_ = false;
};

}  // namespace torvic
