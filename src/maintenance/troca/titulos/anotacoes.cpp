#include "maintenance/troca/titulos/anotacoes.h"

#include "common/titulos/anotacoes.h"
#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A moment further ahead is from when a clock was wrong, and later than all that anybody could note.
const TSql Amanha = "cast(now()+interval 1 day as char)";

/// What counts as the moment of a column that was not noted. A service order still comes before none.
TSql SemNota(const QString& coluna, const TSql& versao) {
    return coluna == OrdemDaNota ? TSql{"if(?.documentoauxiliar like 'OS%','0','')", versao} : TSql("''");
}

/// When a column of the title `t` was noted here last, if the other end has not heard of it.
TSql NotadaAqui(const TTitulosQueChegam& chegam, const QString& coluna) {
    // An older installation tells neither what it noted nor what it had heard: its latest write has the say.
    const TSql sabiam =
        chegam.BoletosContados ? TSql{"?", ParaQt(chegam.SabemAte.Iso())} : TSql("coalesce(o.datahoraatualizado,'')");
    return {
        "coalesce((select max(f.numero) from fatotitulo f where f.id_titulo=t.id_titulo and f.fato=? and "
        "f.documento=? and f.numero>? and f.numero<?),?)",
        LetraDe(TFato::Anotacao),
        coluna,
        sabiam,
        Amanha,
        SemNota(coluna, "t")};
}

/// The same of the title `o` there.
TSql NotadaLa(const TTitulosQueChegam& chegam, const QString& coluna) {
    const QString nota = "," + coluna + "=";
    const TSql momento{"left(substring_index(concat(',',o.anotacoes),?,-1),19)", nota};
    return {"if(locate(?,concat(',',o.anotacoes))>0 and ?>? and ?<?,?,?)",
            nota,
            momento,
            ParaQt(chegam.SabemosAte.Iso()),
            momento,
            Amanha,
            momento,
            SemNota(coluna, "o")};
}

/// Whether that column says of both versions what it says of one.
TSql ValeParaAsDuas(const QString& coluna) {
    // These say something of a payment.
    if (QStringList{"conciliado", "numeroprotocolo"}.contains(coluna))
        return "o.datapagamento<=>t.datapagamento and o.valorreal<=>t.valorreal and "
               "coalesce(o.clienteconta,'')=coalesce(t.clienteconta,'')";
    // In the same column a group has its number.
    if (coluna == OrdemDaNota)
        return "concat_ws('|',ifnull(o.documentoauxiliar,''),ifnull(t.documentoauxiliar,'')) regexp "
               "'^(OS[^|]*)?[|](OS[^|]*)?$'";
    return "true";
}

/// Of the open and paid `titulos` of `tabela`, the version that stays takes `coluna` from the other one: that of here
/// if `daqui`, that of there if `deLa`. It becomes a later version, which goes back to the other end.
void Junta(const TTitulosQueChegam& chegam, const TSql& tabela, const std::vector<qint64>& titulos,
           const QString& coluna, const TSql& daqui, const TSql& deLa) {
    const TSql campo = Identificador(coluna);
    for (const auto& [fica, sai, quais] :
         {std::tuple(TSql("o"), TSql("t"), TSql("v.entra").E(daqui)), {"t", "o", TSql("not v.entra").E(deLa)}}) {
        const TSql ambos{
            "versoes v straight_join ? o using (recno) straight_join ? t on t.id_titulo=v.id_titulo and v.id_titulo in "
            "(?) and not o.?<=>t.? and ?",
            chegam.Origem,
            tabela,
            titulos,
            campo,
            campo,
            quais};
        // The rows of its interest or discount are of the same centre, and the income statement counts them.
        if (coluna.startsWith("custo")) {
            GravaSql(
                {"update ? straight_join ? p on p.id_origem=v.id_titulo and p.vinculo in ('D','T') and p.?<=>?.? set "
                 "p.?=?.?",
                 ambos, fica.Texto() == "o" ? chegam.Origem : tabela, campo, fica, campo, campo, sai, campo});
        }
        GravaSql({"update ? set ?.?=?.?,?.datahoraatualizado=?.datahoraatualizado+interval 1 second", ambos, fica,
                  campo, sai, campo, fica, fica});
    }
}

}  // namespace

TSql MomentosDasAnotacoes(const TSql& fatos) {
    return {
        "(select group_concat(concat(f.documento,'=',f.numero)) from ? f where f.id_titulo=t.id_titulo and f.fato=?)",
        fatos, LetraDe(TFato::Anotacao)};
}

void JuntaAnotacoes(const TTitulosQueChegam& chegam) {
    const QStringList colunas = chegam.AsQueTem(Anotacoes + QStringList{OrdemDaNota});
    TSql diferem;
    for (const QString& coluna : colunas) diferem.Ou({"not o.?<=>t.?", Identificador(coluna), Identificador(coluna)});
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
        const std::vector<qint64> titulos =
            LeSql({"select v.id_titulo from versoes v straight_join ? o using (recno) straight_join ? t on "
                   "t.id_titulo=v.id_titulo where v.raiz=v.id_titulo and v.letra in ('A','P') and v.letraaqui in "
                   "('A','P') and (?)",
                   chegam.Origem, tabela, diferem})
                .Inteiros();
        if (titulos.empty()) continue;
        for (const QString& coluna : colunas) {
            const TSql daqui = NotadaAqui(chegam, coluna), deLa = NotadaLa(chegam, coluna);
            const TSql mesmo = ValeParaAsDuas(coluna);
            Junta(chegam, tabela, titulos, coluna, TSql{"?>?", daqui, deLa}.E(mesmo),
                  TSql{"?>?", deLa, daqui}.E(mesmo));
        }
    }
}

}  // namespace torvic
