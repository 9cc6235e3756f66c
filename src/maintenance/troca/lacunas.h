#pragma once

#include <map>

#include "db/acesso/traslado.h"
#include "maintenance/troca/banco_captura.h"

namespace torvic {

/// What one end leaves blank in a record that both have, and the other one filled in. Records are completed before
/// those that arrive replace the ones of here.
class TLacunas {
public:
    TLacunas(const TBancoDeCaptura& captura, const TTraslado& novos) : captura_(captura), novos_(novos) {}

    /// The head office registers a branch's staff, and its own suppliers to pay them, often with no more than a name.
    /// `id` and `nome` are the columns that tell them apart.
    void CompletaOsDaFilial(const QString& id, const QString& nome) const;

    /// Whoever receives a title without the list of clients has to register its client, often with no more than his
    /// name. When the two records meet, the one that stays lacks nothing that the other one has.
    void CompletaRegistradosNosDois() const;

    /// The head office also registers a branch's own form of payment, by its name alone, to correct a title that has
    /// it. The table then stores zeros.
    void CompletaFormasDaFilial() const;

private:
    /// Whose values the other end deleted, by column, as far as this end has not heard of it yet: what is here when the
    /// next list comes was filled in since. `quem` is the column that tells whose row arrives.
    std::map<QString, QStringList> ApagadosAgora(const QString& quem) const;

    /// For an update that joins `la`, which arrive, and `aqui`: the columns that `um` leaves blank get what `outro`
    /// has, unless the value is among `apagados`, by the column `quem`. Those with a rule of their own follow that one.
    std::vector<TSql> Completadas(const TSql& um, const TSql& outro, const QStringList& menos,
                                  const std::map<QString, QStringList>& apagados = {},
                                  const QString& quem = "id_pessoa") const;

    const TBancoDeCaptura& captura_;
    const TTraslado& novos_;
};

}  // namespace torvic
