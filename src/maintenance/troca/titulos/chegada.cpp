/*
 * Prepares the package's table of titles for the comparison: it first notes what the sender's
 * installation could tell, then adds the missing columns, and last links the titles if even one
 * row has no identity. The object keeps references to its three arguments, so these must outlive
 * it.
 */
#include "maintenance/troca/titulos/chegada.h"

#include "db/acesso/comandos.h"
#include "db/schema/identidades.h"
#include "maintenance/troca/marcos.h"

namespace torvic {
// Members are set in the order of their declaration: Origem needs Tabela before it. The test for
// null identities names id_titulo, so it may run only once the column is known to exist.
TTitulosQueChegam::TTitulosQueChegam(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo)
    : Captura(captura),
      Regra(regra),
      Escopo(escopo),
      Tabela(captura.Tabela("recpag")),
      Origem(Identificador(Tabela)),
      SemIdentidades(!captura.TemColuna("recpag", "id_titulo") || captura.TemLinha("recpag", "id_titulo is null")),
      BoletosContados(captura.TemColuna("recpag", "versaoboleto")),
      ContasContadas(captura.TemColuna("recpag", "contadesde")),
      SabemosAte(TitulosDaFilialAte(escopo.Empresa, MudancasDaqui())),
      SabemAte(TitulosDaFilialAte(escopo.Empresa, captura.MudancasDeLa())),
      Aberta(captura.Mudancas ? AbertaSemTroca(escopo.Empresa, *captura.Mudancas) : TDataHora()) {
    // This must follow the flags above, or an added versaoboleto would pass for one that the
    // sender counts. Columns that came with the package keep their values.
    GravaSql(
        {"alter table ? add column if not exists id_titulo bigint, add column if not exists id_origem bigint, add "
         "column if not exists vinculo varchar(1), add column if not exists situacao varchar(20), add column if "
         "not exists documentoauxiliar varchar(20), add column if not exists tipolancamento varchar(15), add "
         "column if not exists datahoraatualizado datetime, add column if not exists atividade varchar(30), add "
         "column if not exists defora varchar(1), add column if not exists versaoboleto int, add column if not "
         "exists boletos varchar(250), add column if not exists nobanco varchar(120), add column if not exists "
         "veiopor varchar(50), add column if not exists anotacoes varchar(300), add column if not exists comcontadaqui "
         "bool, add index if not exists id_titulo "
         "(id_titulo), add index if not exists id_origem "
         "(id_origem), add index if not exists documentoauxiliar (documentoauxiliar)",
         Origem});
    if (SemIdentidades) VinculaTitulosDe(Tabela);
}

}  // namespace torvic
