#include "activities/dados/equipe.h"

#include "activities/dados/atividade.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TResultado LeEquipe(const TSql& condicao) {
    return LeSql(
        {"select apelido,feriasinicio,feriasfim,setor from vendedor where ? and apelido<>'' and "
         "apelido not like 'QUILAR%' and ? and direitosenha is not null order by apelido",
         condicao, SemData("demissao")});
}

}  // namespace

void ExigeNaEquipe(const QStringList& apelidos) {
    for (const QString& apelido : apelidos) {
        ExigeNoCampo(Existe("vendedor", "apelido", apelido, SemData("demissao")), "responsavel",
                     ", [" + apelido + "] não está mais na equipe, ou mudou de apelido. Abra a tela de novo !!!");
    }
}

TEquipeDeAtividades::TEquipeDeAtividades(TData hoje) {
    for (const TLinha& pessoa : LeEquipe("true")) {
        const QString setor = pessoa["setor"].Texto().trimmed();
        if (!setor.isEmpty() && !Setores.contains(setor, Qt::CaseInsensitive)) Setores << setor;
        const bool ausente = pessoa["feriasinicio"].Data() <= hoje && hoje <= pessoa["feriasfim"].Data();
        if (!ausente) Nomes << pessoa["apelido"].Texto();
    }
    Nomes.removeDuplicates();
    std::ranges::sort(Setores, {}, ParaBusca);
}

QStringList TEquipeDeAtividades::NomesComOUsuario() const {
    QStringList nomes = Nomes;
    if (std::ranges::none_of(nomes, EhOUsuario)) nomes << Variaveis.UsuarioAtivo;
    std::ranges::sort(nomes, {}, ParaBusca);
    return nomes;
}

QStringList TEquipeDeAtividades::DosSetores(const QStringList& setores) {
    return LeEquipe({"setor in (?)", setores}).Textos();
}

}  // namespace torvic
