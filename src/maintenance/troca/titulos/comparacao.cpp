#include "maintenance/troca/titulos/comparacao.h"

#include "common/titulos/familia.h"
#include "db/acesso/pesquisa.h"
#include "maintenance/troca/titulos/familias.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TSql Letra =
    "case when left(situacao,1) in ('R','X') then left(situacao,1) when documentoauxiliar like 'DT%{%' then 'D' when "
    "datapagamento>0 then 'P' else 'A' end";

const TSql Divisao = "if(documentoauxiliar like 'DT%',substring_index(documentoauxiliar,'{',1),null)";

/// The columns that tell two versions written in the same second apart. Each end may have its own name for an account.
const QStringList Conteudo{"tipo",           "empresa",         "cliente",         "documento", "datadocumento",
                           "datavencimento", "valorprevisto",   "datapagamento",   "valorreal", "formapagamento",
                           "custoprincipal", "custosecundario", "numerodocumento", "historico"};

constexpr int LarguraDoResumo = 8;

/// By which two versions are compared, as bytes.
TSql Versao(const TTitulosQueChegam& chegam) {
    std::vector<TSql> conteudo;
    for (const QString& coluna : chegam.AsQueTem(Conteudo)) conteudo.push_back({"ifnull(?,'')", Identificador(coluna)});
    return {
        "cast(concat_ws('',convert(rpad(?,?,' ') using latin1),case ? when 'P' then 3 when 'D' then 1 when 'A' "
        "then 0 else 2 end,if(left(situacao,1) in ('R','X'),'',convert(rpad(coalesce(datahoraatualizado,''),?,' ') "
        "using latin1)),if(left(situacao,1) in ('R','X') or documentoauxiliar like "
        "'DT%{%','',convert(left(md5(concat_ws('|',?)),?) using latin1))) as binary)",
        MomentoDoPagamento,
        LarguraDoMomento,
        Letra,
        LarguraDoMomento,
        conteudo,
        LarguraDoResumo};
}

void IncluiAsDeLa(const TTitulosQueChegam& chegam, const TSql& versao) {
    const TFamilias familias({{chegam.Tabela, chegam.Regra.Entram}});
    GravaSql(
        {"insert into versoes (recno,id_titulo,raiz,saldode,letra,versao,divisao,nossa) select "
         "recno,id_titulo,if(? and id_origem in (select id_titulo from "
         "?),id_origem,id_titulo),if(vinculo='S',id_origem,null),?,?,?,coalesce(?,0) or coalesce(situacao,'') like "
         "'X%' from ? where ?",
         VaoJunto, chegam.Origem, Letra, versao, Divisao, chegam.Escopo.DaEmpresa(), chegam.Origem, TFamilias::Tem});
    // Whoever restored the titles of an older backup alone has those twice that were archived since.
    GravaSql(
        "delete v from versoes v straight_join versoes o using (id_titulo) where o.versao>v.versao or "
        "o.versao=v.versao and o.recno>v.recno");
    // A share of a discount names the discount.
    for (int nivel = 0; nivel < 2; ++nivel) {
        GravaSql(
            "update versoes v straight_join versoes t on t.id_titulo=v.raiz set v.raiz=t.raiz where "
            "v.raiz<>v.id_titulo and v.raiz<>t.raiz");
    }
}

void IncluiAsDaqui(const TSql& versao) {
    // Money to give back that got another party is a title of its own from then on, at whichever end.
    for (const char* tabela : {"recpag", "hstconta"}) {
        GravaSql(
            {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
             "v.casa=?,v.letraaqui=?,v.versaoaqui=?,v.divisaoaqui=?,v.id=t.id_recpag,v.parte=coalesce(?,0) and "
             "v.saldode is null,v.raiz=if(t.vinculo='S',v.id_titulo,v.raiz)",
             Identificador(tabela), QString(tabela).left(1), Letra, versao, Divisao, VaoJunto});
    }
}

/// What was written once may differ all the same: each end has its own names for people and forms. The branch knows
/// best whom and what its titles mean.
void PrefereAsDaFilial(const TTitulosQueChegam& chegam) {
    if (chegam.Regra.DeCaptura()) return;
    const TSql chegaADaFilial = chegam.Regra.ExcluiSoOsSeus ? TSql("nossa") : TSql("not nossa");
    const TSql momentos{"left(versao,length(versao)-?)=left(versaoaqui,length(versaoaqui)-?)", LarguraDoResumo,
                        LarguraDoResumo};
    GravaSql(
        {"update versoes set versaoaqui=if(?,left(versaoaqui,length(versaoaqui)-?),versao) where letra in ('A','P') "
         "and letraaqui=letra and versao<>versaoaqui and ?",
         chegaADaFilial, LarguraDoResumo, momentos});
}

/// Those that were renegotiated or deleted here.
void IncluiAsEncerradas() {
    const auto inclui = [](const TSql& tabela, const char* letra, const TSql& situacao) {
        GravaSql(
            {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
             "v.letraaqui=?,v.versaoaqui=concat(rpad(coalesce(substring(?,2),''),?,' '),2) where v.casa is null",
             tabela, QString(letra), situacao, LarguraDoMomento});
    };
    inclui("hstcobra", "R", "t.situacao");
    inclui("(select id_titulo,max(numero) numero from fatotitulo where fato='X' group by id_titulo)", "X", "t.numero");
}

/// They return to the other end, which deleted them.
void Devolve(const std::vector<qint64>& titulos) {
    for (const char* tabela : {"recpag", "hstconta"}) {
        GravaSql(
            {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set t.situacao=?,"
             "t.datahoraatualizado=greatest(now(),coalesce(t.datahoraatualizado+interval 1 second,now())) where "
             "v.versao>v.versaoaqui and v.id_titulo in (?)",
             Identificador(tabela), SituacaoPosterior("t.situacao", "v.versao"), titulos});
    }
}

/// Whoever deleted titles by mistake, and restored the titles alone, has them again. The other end may have heard of
/// that deletion, and repeats it: they return there too. What that end deleted itself stays so: only a deletion of here
/// tells the title's company.
void MantemOsRestaurados(const TSql& origem) {
    const std::vector<qint64> restaurados =
        LeSql({"select distinct v.id_titulo from versoes v straight_join ? o using (recno) straight_join fatotitulo "
               "f on f.id_titulo=v.id_titulo and f.fato='X' and f.data=date(o.datahoraatualizado) and f.documento "
               "is not null where v.letra='X' and v.casa is not null",
               origem})
            .Inteiros();
    if (restaurados.empty()) return;
    Devolve(restaurados);
    GravaSql({"delete from versoes where id_titulo in (?)", restaurados});
}

/// A branch that was opened in a copy of another installation's folder may have deleted there what was not its own.
/// Some of it may have been given to the branch since, and returns there. But the parts of a split go that the branch
/// undid: it sends the title that they took the place of.
QStringList DeixaOsDeOutrasEmpresas(const TTitulosQueChegam& chegam) {
    if (!chegam.Regra.ExcluiSoOsSeus) return {};
    const TSql deDesfeita =
        "v.letraaqui<>'D' and v.divisaoaqui in (select divisaoaqui from versoes where letraaqui='D' and letra not in "
        "('D','X'))";
    std::vector<qint64> ficam, voltam;
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
        const TResultado alheios =
            LeSql({"select v.id_titulo,t.empresa=? from versoes v straight_join ? o using (recno) straight_join ? "
                   "t on t.id_titulo=v.id_titulo where v.letra='X' and (?) is not true and o.documento>'' and "
                   "o.documento<>? and t.empresa>'' and (t.empresa=? or not exists (select 1 from recpag r where "
                   "r.id_origem=t.id_titulo and r.empresa=?) and "
                   "substring_index(coalesce(t.documentoauxiliar,''),'{',1) not in (select "
                   "substring_index(documentoauxiliar,'{',1) from recpag where documentoauxiliar like 'DT%' and "
                   "empresa=?))",
                   chegam.Escopo.Empresa, chegam.Origem, tabela, deDesfeita, chegam.Escopo.Empresa,
                   chegam.Escopo.Empresa, chegam.Escopo.Empresa, chegam.Escopo.Empresa});
        for (const TLinha& alheio : alheios) {
            ficam.push_back(alheio[0].Inteiro());
            if (alheio[1].Inteiro()) voltam.push_back(alheio[0].Inteiro());
        }
    }
    if (!voltam.empty()) Devolve(voltam);
    if (ficam.empty()) return {};
    GravaSql({"delete from versoes where id_titulo in (?)", ficam});
    // They are in each package of the next weeks.
    const TSql novos{"select id_titulo from ? where id_titulo in (?) and datahoraatualizado>=coalesce(?,0)",
                     chegam.Origem, ficam, chegam.SabemosAte.Data};
    QStringList documentos;
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        documentos += LeSql({"select if(documento>'',documento,cliente) from ? where id_titulo in (?) order by recno",
                             tabela, novos})
                          .Textos();
    if (documentos.isEmpty()) return {};
    return {"A filial [" + chegam.Escopo.Empresa + "] excluiu títulos de outras empresas: " +
            OsPrimeiros(documentos, 10) + ". Eles continuam aqui: se for o caso, exclua-os também."};
}

/// A title that is known here comes in although its company changed, and so do the parts of its split, the instalments
/// of the agreement that took its place, what remained of it, and the bank's fee, interest and commissions, which have
/// that company too. That money would be lost without them. One of another company brings the share that this company
/// has in it.
void IncluiOsDaMesmaDivida(const TSql& origem) {
    if (!Existe("versoes", "not nossa")) return;
    GravaSql(
        {"update versoes set nossa=true where (letraaqui<>'X' or versao>versaoaqui) and (divisao is not null or "
         "letra='R' or id_titulo in (select t.raiz from versoes s join versoes t on t.id_titulo=s.saldode) or "
         "id_titulo in (select id_origem from ? where vinculo in ('B','C')))",
         origem});
    const TSql ligados[] = {
        "(select distinct divisao from versoes where nossa and divisao is not null) l straight_join versoes v "
        "using (divisao)",
        "(select id_titulo from versoes where nossa and id_titulo in (select saldode from versoes where saldode is "
        "not null)) l straight_join versoes v on v.saldode=l.id_titulo",
        "(select distinct raiz from versoes where nossa and raiz<>id_titulo) l straight_join versoes v on "
        "v.id_titulo=l.raiz",
        "(select id_titulo from versoes where nossa) l straight_join versoes v on v.raiz=l.id_titulo",
        {"(select p.recno from ? p join versoes t on t.id_titulo=p.id_origem where t.nossa and p.vinculo in "
         "('B','C')) l straight_join versoes v using (recno)",
         origem},
        {"(select distinct r.empresa,r.cliente,? numero from versoes a join ? r using (recno) where a.nossa and "
         "a.letra='R') l straight_join ? p on p.cliente=l.cliente and p.empresa=l.empresa and p.documento like "
         "'CO-%' and ?=l.numero straight_join versoes v on v.recno=p.recno",
         NumeroDoAcordo, origem, origem, NumeroDaParcela}};
    for (qint64 novos = 1; novos > 0;) {
        novos = 0;
        for (const TSql& deles : ligados) novos += GravaSql({"update ? set v.nossa=true where not v.nossa", deles});
    }
}

}  // namespace

QStringList ComparaVersoes(const TTitulosQueChegam& chegam) {
    const TSql versao = Versao(chegam);
    IncluiAsDeLa(chegam, versao);
    IncluiAsDaqui(versao);
    PrefereAsDaFilial(chegam);
    const QStringList avisos = DeixaOsDeOutrasEmpresas(chegam);
    MantemOsRestaurados(chegam.Origem);
    IncluiAsEncerradas();
    IncluiOsDaMesmaDivida(chegam.Origem);
    // What one end renegotiated while the other deleted it is still paid by instalments.
    GravaSql(
        "update versoes set entra=if(versaoaqui is null,nossa,not parte and (versao>versaoaqui or versao=versaoaqui "
        "and letra='R' and letraaqui='X')) where raiz=id_titulo");
    return avisos;
}

}  // namespace torvic
