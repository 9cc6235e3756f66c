/*
 * Sets up the work table of a title merge, collects the titles that fall, and builds the
 * `situacao` that lets a local title outrank a greater version from the other end.
 */
#include "maintenance/troca/titulos/versoes.h"

#include "db/acesso/comandos.h"

namespace torvic {

// Keeps the letter and moves the moment one second past that of `versao`: "P" against "2024-03-05
// 10:20:30" gives "P2024-03-05 10:20:31". An empty or null `situacao` counts as "A", and a version
// without a moment gives 2000-01-01 00:00:01.
TSql SituacaoPosterior(const TSql& situacao, const TSql& versao) {
    return {
        "concat(if(?>'',left(?,1),'A'),coalesce(cast(nullif(trim(convert(left(?,?) using latin1)),'') as datetime),"
        "'2000-01-01 00:00:00')+interval 1 second)",
        situacao, situacao, versao, LarguraDoMomento};
}

TVersoes::TVersoes()
    : tabela_("versoes",
              "(recno bigint primary key, id_titulo bigint, raiz bigint, saldode bigint, letra char(1), versao "
              "varbinary(60), divisao varchar(20), nossa bool not null, casa char(1), letraaqui char(1), versaoaqui "
              "varbinary(60), divisaoaqui varchar(20), parte bool not null default false, id bigint, entra bool not "
              "null default false, destino char(1) default 'r', unidade bigint, key (id_titulo), key (raiz), key "
              "(saldode), key (divisao), key (divisaoaqui), key (unidade)) engine=MyISAM row_format=fixed") {}

// A title whose row in `versoes` is a deletion with `entra` false can still be added.
void TVersoes::TambemCaem(const TSql& titulos) {
    const auto novos = LeSql({"select id_titulo from (?) t where id_titulo not in (select id_titulo from versoes "
                              "where entra or letra<>'X')",
                              titulos})
                           .Inteiros();
    Caem.insert(Caem.end(), novos.begin(), novos.end());
}

}  // namespace torvic
