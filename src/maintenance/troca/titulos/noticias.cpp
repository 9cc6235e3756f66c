/*
 * Works out from which moments on each end may have news for the other, and remembers which
 * versions came in by an exchange. `AnotaRecebidos` stores the time of such a version and the
 * company in `fatotitulo`, once `versoes` says what enters. `VersaoVeioPor` builds the lookup that
 * later compares that time with the title's present one.
 */
#include "maintenance/troca/titulos/noticias.h"

#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
TNoticias NoticiasDesde(const TTitulosQueChegam& chegam) {
    TDataHora deLa = chegam.SabemosAte, daqui = chegam.SabemAte;
    if (std::max(deLa, daqui).Vazia() && !chegam.Aberta.Vazia()) {
        // The folder may have been copied days before somebody opened the branch in it.
        const TDataHora copiada =
            LeSql({"select max(o.datahoraatualizado) from versoes v straight_join ? o using (recno) "
                   "where v.versao=v.versaoaqui and o.datahoraatualizado<?",
                   chegam.Origem, chegam.Aberta})
                .Valor()
                .DataHora();
        deLa = copiada.Vazia() ? chegam.Aberta : copiada;
    }
    // One known moment serves both directions, so either both are set or both are empty.
    return {deLa.Vazia() ? daqui : deLa, daqui.Vazia() ? deLa : daqui};
}

void AnotaRecebidos(const TTransacaoDeTitulos&, const TTitulosQueChegam& chegam) {
    const TDataHora sabemAte = std::max(chegam.SabemAte, chegam.Aberta);
    if (sabemAte.Vazia()) return;
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select o.id_titulo,?,0,"
         "o.datahoraatualizado,? from versoes v straight_join ? o using (recno) where v.entra and "
         "v.raiz=v.id_titulo and v.letra in ('A','P','D') and o.datahoraatualizado>?+?",
         LetraDe(TFato::Recebido), chegam.Escopo.Empresa, chegam.Origem, sabemAte, SemCorrecao});
}

// A fact noted for 10:00:00 still covers a title last written at 10:00:10. One written at 10:00:11
// gives null, as corrected here.
TSql VersaoVeioPor(const QString& titulo, const TSql& fatos) {
    return {
        "(select f.documento from ? f where f.id_titulo=? and f.fato=? and ?<=cast(f.numero as datetime)+? limit 1)",
        fatos,
        Identificador(titulo + ".id_titulo"),
        LetraDe(TFato::Recebido),
        Identificador(titulo + ".datahoraatualizado"),
        SemCorrecao};
}

}  // namespace torvic
