/*
 * Collects the numbers of the chosen titles and then, step by step, of all that hang together with
 * them. Each step starts from the titles that the step before found, and goes to what was posted
 * with them, to their origins and to the rest of their splits. The numbers carry no table, so a
 * family may be spread over several of them.
 */
#include "maintenance/troca/titulos/familias.h"

#include "db/acesso/comandos.h"

namespace torvic {

TFamilias::TFamilias(const std::vector<TParte>& partes, TConexao& conexao)
    : familias_("familias", "(id_titulo bigint primary key, passo int, key (passo)) engine=MyISAM", conexao) {
    // Returns how many titles were new. The primary key drops those already found, so titles that
    // lead back to each other do not keep the loop going.
    const auto junta = [&](int passo, const TSql& titulos) {
        return GravaSql({"insert ignore into familias (id_titulo,passo) select id_titulo,? from (?) achados where "
                         "id_titulo is not null",
                         passo, titulos},
                        conexao);
    };
    qint64 novos = 0;
    for (const auto& [tabela, condicao] : partes)
        novos += junta(0, {"select id_titulo from ? where ?", Identificador(tabela), condicao});

    const TSql vaoJunto = "t.vinculo in ('R','D','T','S','B')";
    // If title 10 is chosen, 11 posted with it comes in step 1 and the other part of a split of 11
    // in step 2; step 3 finds nothing and ends the loop.
    for (int passo = 1; novos > 0; ++passo) {
        novos = 0;
        for (const TParte& parte : partes) {
            const TSql tabela = Identificador(parte.Tabela);
            novos += junta(passo, {"select t.id_titulo from familias f straight_join ? t on t.id_origem=f.id_titulo "
                                   "where f.passo=? and ?",
                                   tabela, passo - 1, vaoJunto});
            const TSql daquele{"familias f straight_join ? t on t.id_titulo=f.id_titulo where f.passo=?", tabela,
                               passo - 1};
            novos += junta(passo, {"select t.id_origem id_titulo from ? and ?", daquele, vaoJunto});
            // From DT5{M}$ this makes DT5, DT5{M} and DT5{M}$, so any member of a split finds all
            // the others.
            const TSql divisoes{
                "select distinct convert(concat(substring_index(t.documentoauxiliar,'{',1),fim) using latin1) "
                "documentoauxiliar "
                "from ? and t.documentoauxiliar like 'DT%'",
                TSql{"(select '' fim union select '{M}' union select '{M}$') fins straight_join ?", daquele}};
            for (const TParte& outra : partes) {
                novos += junta(passo, {"select t.id_titulo from (?) d straight_join ? t using (documentoauxiliar)",
                                       divisoes, Identificador(outra.Tabela)});
            }
        }
    }
}

}  // namespace torvic
