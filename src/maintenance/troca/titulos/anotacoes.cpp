#include "maintenance/troca/titulos/anotacoes.h"

#include "common/titulos/anotacoes.h"
#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Where both ends have the title, as `o` there and `t` here, the version that stays takes `coluna` from the other one:
/// that of here if `daqui`, that of there if `deLa`. Only `titulos` are looked at. It becomes a later version, which
/// goes back to the other end.
void Junta(const TTitulosQueChegam& chegam, const std::vector<qint64>& titulos, const QString& coluna,
           const TSql& daqui, const TSql& deLa) {
    if (titulos.empty()) return;
    const TSql campo = Identificador(coluna);
    for (const char* tabela : {"recpag", "hstconta"}) {
        for (const auto& [fica, sai, quais] :
             {std::tuple(TSql("o"), TSql("t"), TSql("v.entra").E(daqui)), {"t", "o", TSql("not v.entra").E(deLa)}}) {
            const TSql ambos{
                "versoes v straight_join ? o using (recno) straight_join ? t on t.id_titulo=v.id_titulo and "
                "v.id_titulo in (?) and v.raiz=v.id_titulo and v.letra in ('A','P') and v.letraaqui in ('A','P') and "
                "not o.?<=>t.? and ?",
                chegam.Origem,
                Identificador(tabela),
                titulos,
                campo,
                campo,
                quais};
            // The rows of its interest or discount are of the same centre, and the income statement counts them.
            if (coluna.startsWith("custo")) {
                GravaSql(
                    {"update ? straight_join ? p on p.id_origem=v.id_titulo and p.vinculo in ('D','T') and p.?<=>?.? "
                     "set p.?=?.?",
                     ambos, fica.Texto() == "o" ? chegam.Origem : Identificador(tabela), campo, fica, campo, campo, sai,
                     campo});
            }
            GravaSql({"update ? set ?.?=?.?,?.datahoraatualizado=?.datahoraatualizado+interval 1 second", ambos, fica,
                      campo, sai, campo, fica, fica});
        }
    }
}

}  // namespace

TSql MomentosDasAnotacoes(const TSql& fatos) {
    return {
        "(select group_concat(concat(f.documento,'=',f.numero)) from ? f where f.id_titulo=t.id_titulo and f.fato=?)",
        fatos, LetraDe(TFato::Anotacao)};
}

void JuntaAnotacoes(const TTitulosQueChegam& chegam) {
    const auto desde = [](TDataHora momento) { return ParaQt(momento.Iso()); };
    const std::vector<qint64> anotados =
        LeSql({"select id_titulo from ? where anotacoes>'' union select id_titulo from fatotitulo where fato=? and "
               "numero>?",
               chegam.Origem, LetraDe(TFato::Anotacao), desde(chegam.SabemAte)})
            .Inteiros();
    for (const QString& coluna : chegam.AsQueTem(Anotacoes)) {
        const TSql daqui{
            "coalesce((select max(f.numero) from fatotitulo f where f.id_titulo=t.id_titulo and f.fato=? and "
            "f.documento=? and f.numero>?),'')",
            LetraDe(TFato::Anotacao), coluna, desde(chegam.SabemAte)};
        const TSql momento{"left(substring_index(concat(',',o.anotacoes),?,-1),19)", "," + coluna + "="};
        const TSql deLa{"if(locate(?,concat(',',o.anotacoes))>0 and ?>?,?,'')", "," + coluna + "=", momento,
                        desde(chegam.SabemosAte), momento};
        // These say something of a payment.
        const TSql mesmo = QStringList{"conciliado", "numeroprotocolo"}.contains(coluna)
                               ? TSql(
                                     "o.datapagamento<=>t.datapagamento and o.valorreal<=>t.valorreal and "
                                     "coalesce(o.clienteconta,'')=coalesce(t.clienteconta,'')")
                               : TSql("true");
        Junta(chegam, anotados, coluna, TSql{"?>?", daqui, deLa}.E(mesmo), TSql{"?>?", deLa, daqui}.E(mesmo));
    }
}

void JuntaOrdens(const TTitulosQueChegam& chegam) {
    const auto falta = [](const TSql& fica, const TSql& sai) {
        return TSql{"coalesce(?.documentoauxiliar,'')='' and ?.documentoauxiliar like 'OS%'", fica, sai};
    };
    const TSql semDaqui = falta("o", "t"), semDeLa = falta("t", "o");
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
        const std::vector<qint64> titulos =
            LeSql({"select id_titulo from ? o straight_join ? t using (id_titulo) where ? union select id_titulo from "
                   "? t straight_join ? o using (id_titulo) where ?",
                   chegam.Origem, tabela, semDeLa, tabela, chegam.Origem, semDaqui})
                .Inteiros();
        Junta(chegam, titulos, "documentoauxiliar", semDaqui, semDeLa);
    }
}

}  // namespace torvic
