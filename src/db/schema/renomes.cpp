/*
 * Records renames as links in `renome` and builds the recursive query that follows them from an
 * old name onwards.
 */
#include "db/schema/renomes.h"

#include "db/acesso/comandos.h"

namespace torvic {

// With A renamed to B and later B to C, asking for A yields B and C. A link counts only if it is
// no older than the one before, and `union` drops repeated rows, so names that go in a circle
// still end. A null `campo` is read as 'cliente'.
TSql ComNomesSeguintes(const QString& coluna, const QString& antigo, TDataHora desde) {
    return {
        "with recursive deles as (select * from renome where coalesce(campo,'cliente')=?),nomes as (select "
        "novo,momento "
        "from deles where antigo=? and momento>=coalesce(?,0) union select r.novo,r.momento from nomes n join deles r "
        "on r.antigo=n.novo and r.momento>=n.momento)",
        coluna, antigo, desde};
}

// If `antigo` was itself given at 10:00:05 and the server's clock says 10:00:00, the link is
// stored at 10:00:06, so `ComNomesSeguintes` still follows it.
void AnotaRenome(const QString& campo, const TValor& antigo, const TValor& novo, TDataHora momento, TConexao& conexao) {
    // Later than the name that gives way, whatever the clock of the installation that gave that.
    if (momento.Vazia())
        momento = LeSql({"select greatest(now(),coalesce(max(momento)+interval 1 second,now())) from renome where "
                         "campo=? and novo=?",
                         campo, antigo.Texto()},
                        conexao)
                      .Valor()
                      .DataHora();
    GravaSql({"insert into renome (campo,antigo,novo,momento) values (?,?,?,?)", campo, antigo, novo, momento},
             conexao);
}

}  // namespace torvic
