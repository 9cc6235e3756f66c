#pragma once

#include <QString>

namespace torvic {

/// How a row belongs to the title that it names. The values are the letters stored in `recpag.vinculo`, and many
/// statements write them out.
enum class TParentesco : char {
    Nenhum = 0,
    /// A share of an apportionment: it stands for the title.
    Rateio = 'R',
    /// A settled part of its difference, or a discount: it stands for the title.
    Diferenca = 'D',
    /// A card's fee, or an excess paid back: money of its own, which goes with the title. On `ContaInexistente`, the
    /// full value of a card payment, which no total counts.
    Taxa = 'T',
    /// A fee or interest from a bank's return.
    Banco = 'B',
    /// What remains to be paid, or to be given back, or was given back to another party: a title of its own.
    Saldo = 'S',
    /// A commission: a title of its own.
    Comissao = 'C',
    /// The clone of a payable that belonged to another title, such as money to give back: a title of its own.
    Copia = 'K',
};

/// Null for none.
inline QString LetraDe(TParentesco como) {
    return como == TParentesco::Nenhum ? QString() : QString(QLatin1Char(static_cast<char>(como)));
}

inline TParentesco ParentescoDe(const QString& letra) {
    return letra.isEmpty() ? TParentesco::Nenhum : static_cast<TParentesco>(letra[0].toLatin1());
}

/// The account of a title whose money is carried by other rows. Such a title cannot be saved by hand.
inline const QString ContaInexistente = "XXX-XXX-XXX-XXX";

/// The `operador` of the shares that the program makes by a rule.
inline const QString OperadorAutomatico = "Quilar";

struct TVinculo {
    TParentesco Como = TParentesco::Nenhum;
    /// The `id_titulo` of that title.
    qint64 Origem = 0;

    bool operator==(const TVinculo&) const = default;
};

}  // namespace torvic
