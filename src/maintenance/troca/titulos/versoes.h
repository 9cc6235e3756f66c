#pragma once

#include "common/titulos/carimbo.h"
#include "db/acesso/temporaria.h"

namespace torvic {

/// When a title was last paid or reopened.
inline const TSql MomentoDoPagamento =
    "if(left(situacao,1) in ('R','X'),substring(situacao,2),coalesce(nullif(substring(situacao,2),''),if(" +
    TituloPago + ",coalesce(datahoraatualizado,datapagamento+interval 0 second),'')))";
/// That of a version comes first in it.
inline constexpr int LarguraDoMomento = 19;

/// For a title that stays although the other end has this greater version of it: a `situacao` that is later still.
TSql SituacaoPosterior(const TSql& situacao, const TSql& versao);

/// What a merge of titles decides, in the work table `versoes`. It has a row for each title that arrives, and each step
/// goes by what the ones before it wrote there:
///
/// - `recno`, `id_titulo`: the row in the package, and the title;
/// - `raiz`: the title that it goes with, as a share does, or else itself;
/// - `saldode`: the title of which it is what remained to be paid, or to be given back;
/// - `letra`, and `letraaqui` in this installation: "P" paid, "A" open, "D" split, "R" renegotiated, "X" deleted. Null
///   for one that is new here;
/// - `versao`, `versaoaqui`: of these the greater one stays, unless a step says otherwise;
/// - `divisao`, `divisaoaqui`: the number of the split that it is a part of, or that settled it;
/// - `casa`: "r" or "h" when it is in `recpag` or `hstconta` here;
/// - `parte`: here it goes with another title;
/// - `nossa`: it is of this company, or belongs to what is;
/// - `unidade`: one end has the say over all that have the same number, because splits tie them together;
/// - `entra`: the version that arrives stays;
/// - `destino`, `id`: where that one goes, as in `casa`, or "c" for `hstcobra`, and its `id_recpag`.
class TVersoes {
public:
    TVersoes();

    /// The titles of here that go without another version in their place.
    std::vector<qint64> Caem;
    /// Adds those of a select, but for those that arrive, unless as a deletion that did not prevail.
    void TambemCaem(const TSql& titulos);

private:
    const TTabelaTemporaria tabela_;
};

}  // namespace torvic
