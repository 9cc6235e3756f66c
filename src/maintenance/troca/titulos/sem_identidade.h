#pragma once

#include "common/titulos/transacao.h"
#include "maintenance/troca/titulos/chegada.h"

namespace torvic {

/// The titles of an installation that knows no identities. It keeps its `id_recpag` for a title whatever becomes of its
/// texts, so what came once is remembered under that id, in `fatotitulo`. A merge calls these in their order. From
/// `TiraRepetidos` on they do nothing for a package that has identities.
class TTitulosSemIdentidade {
public:
    TTitulosSemIdentidade(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam);

    /// Adds those that came before to `identidades`, as far as they are still here.
    void Reconhece() const;
    /// And those that are not, once each title here has found its own: one that was deleted may have been entered anew.
    void ReconheceExcluidos() const;
    /// Such an installation takes a title that was corrected here for another one, and then has both. Drops the lesser
    /// of those that `identidades` gives one title, and gives a text for each.
    QStringList TiraRepetidos() const;
    /// A payment that was there the last time is no news, whatever else was written since; one that is gone was undone.
    void DataPagamentos() const;
    /// A text for each title that `versoes` takes for a new one, and that may be one which was corrected here.
    QStringList Duvidosos() const;
    /// Remembers what `versoes` has.
    void Anota() const;
    /// Remembers the payments in `titulos`, the table of a package that such an installation may receive: one that is
    /// undone here since is no news when it comes back.
    static void AnotaEnviados(const TTransacaoDeTitulos& transacao, const TSql& titulos);

private:
    void Reconhece(const TSql& lembrados) const;
    void Anota(const TSql& quais) const;

    const TTitulosQueChegam& chegam_;
    /// Under which a row `o` of the source is remembered.
    const TSql numero_;
    bool temColunas_;
};

}  // namespace torvic
