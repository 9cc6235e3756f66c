/*
 * Finds out who can be given activities and refuses people who can't sign in. LeEquipe holds the
 * rules shared by the window's lists and the choice by sector, and its callers say how absence is
 * worked out and which staff to take. TemAcesso asks the table again at the moment of saving.
 */
#include "activities/dados/equipe.h"

#include "activities/dados/atividade.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// `ausente` becomes a column of the result and not a condition, so people on leave are returned
// too and the caller decides about them.
TResultado LeEquipe(const TSql& ausente, const TSql& condicao) {
    return LeSql(
        {"select apelido,setor,? ausente from vendedor where ? and apelido<>'' and apelido not like 'QUILAR%' "
         "and ? order by apelido",
         ausente, condicao, ComSenha()});
}

}  // namespace

void ExigeNaEquipe(const QStringList& apelidos) {
    for (const QString& apelido : apelidos) {
        ExigeNoCampo(TemAcesso(apelido), "responsavel",
                     ", [" + apelido + "] não entra mais no sistema, ou mudou de apelido. Abra a tela de novo !!!");
    }
}

bool TemAcesso(const QString& apelido) {
    return Existe("vendedor", "apelido", apelido, ComSenha());
}

TEquipeDeAtividades::TEquipeDeAtividades(TData hoje) {
    for (const TLinha& pessoa : LeEquipe(AusenteEm({"?", hoje}), "true")) {
        const QString setor = pessoa["setor"].Texto().trimmed();
        // The sector is taken before the test for leave, so one whose whole staff is away is still
        // listed. "Vendas" and "VENDAS" count as one, in the spelling met first.
        if (!setor.isEmpty() && !Setores.contains(setor, Qt::CaseInsensitive)) Setores << setor;
        if (!pessoa["ausente"].Inteiro()) Nomes << pessoa["apelido"].Texto();
    }
    Nomes.removeDuplicates();
    std::ranges::sort(Setores, {}, ParaBusca);
}

QStringList TEquipeDeAtividades::NomesComOUsuario() const {
    QStringList nomes = Nomes;
    // The constructor drops whoever is on leave, so the user may be missing; adding the name calls
    // for sorting again.
    if (std::ranges::none_of(nomes, EhOUsuario)) nomes << Variaveis.UsuarioAtivo;
    std::ranges::sort(nomes, {}, ParaBusca);
    return nomes;
}

QStringList TEquipeDeAtividades::DosSetores(const QStringList& setores) {
    return LeEquipe("false", {"setor in (?)", setores}).Textos();
}

}  // namespace torvic
