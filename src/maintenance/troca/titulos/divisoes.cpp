#include "maintenance/troca/titulos/divisoes.h"

#include "common/titulos/familia.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"

namespace torvic {
namespace {

/// By what the titles of those splits are found.
QStringList ComAsOrigens(const QStringList& numeros) {
    QStringList referencias = numeros;
    for (const QString& numero : numeros) referencias << numero + "{M}" << numero + "{M}$";
    return referencias;
}

void TrazDoHistorico(const std::vector<qint64>& titulos) {
    const TSql comOsSeus{"id_titulo in (?) or id_origem in (?) and ?", titulos, titulos, VaoJunto};
    if (Existe("hstconta", comOsSeus))
        MoveRegistros({.Origem = "hstconta", .Destino = "recpag", .Condicao = comOsSeus});
}

/// Where one side has the say though the other's version of a title was the greater one, it is so no longer: a late
/// package changes nothing, nor does another installation's.
void FicaComoAPosterior(const TSql& origem) {
    const auto carimba = [](const TSql& tabela, const char* coluna, const TSql& quais, const char* outra) {
        const TSql situacao = Identificador("t." + QString(coluna));
        GravaSql(
            {"update versoes v join unidades u using (unidade) straight_join ? t on ? set ?=? where "
             "v.raiz=v.id_titulo",
             tabela, quais, situacao, SituacaoPosterior(situacao, Identificador("v." + QString(outra)))});
    };
    carimba(origem, "situacao", "u.vence and v.versao<v.versaoaqui and t.recno=v.recno", "versaoaqui");
    const TSql daqui = "not u.vence and v.versao>v.versaoaqui and t.id_titulo=v.id_titulo";
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"})
        carimba(Identificador(QString(tabela)), "situacao", daqui, "versao");
    carimba("fatotitulo", "numero", daqui + " and t.fato='X'", "versao");
}

/// The titles that splits tie together, there and here, are one unit where the two ends do not agree on a split. False
/// when they agree on all.
bool FormaUnidades() {
    // What only one end split, or each in its own way. A split is the same when both know a part of it, even if each
    // has deleted another one.
    const qint64 conflitos = GravaSql(
        "update versoes v set unidade=recno where raiz=id_titulo and letraaqui is not null and 'D' in "
        "(letra,letraaqui) and not (letra=letraaqui and exists (select 1 from versoes p where p.divisao=v.divisao "
        "and p.letra<>'D' and (p.divisaoaqui=v.divisaoaqui or p.letraaqui='X' and v.versao=v.versaoaqui)))");
    for (qint64 novos = conflitos; novos > 0;) {
        novos = 0;
        for (const TSql& lado : {TSql("divisao"), TSql("divisaoaqui")}) {
            novos +=
                GravaSql({"update (select ? numero,min(unidade) unidade from versoes where unidade is not null "
                          "group by ?) u straight_join versoes v on v.?=u.numero set v.unidade=u.unidade where "
                          "v.raiz=v.id_titulo and not v.unidade<=>u.unidade",
                          lado, lado, lado});
        }
    }
    return conflitos > 0;
}

/// The titles of the splits of here that are at stake: the parts, and as `origem` what they took the place of.
void ReuneDivididos() {
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
        GravaSql(
            {"insert ignore into divididos select id_titulo,unidade,fim<>'',if(fim='{M}' or "
             "coalesce(datapagamento,0)=0,0,valorreal) from (select distinct "
             "unidade,fim,convert(concat(divisaoaqui,fim) using latin1) documentoauxiliar from versoes,(select '' "
             "fim union select '{M}' union select '{M}$') fins where unidade is not null and divisaoaqui is not "
             "null) d straight_join ? using (documentoauxiliar)",
             tabela});
    }
}

/// A select of each `unidade`, with `vence` if the other end has the say over it. That is the end whose split took
/// money that the other one does not know of. Else a split gives way when one of the titles that it settled was paid,
/// given back, deleted or renegotiated since; and of two splits the later one stands.
TSql QuemDecide(const TSql& origem) {
    // More than the titles that it settled had been paid with, as far as the other end knows of that payment.
    const TSql pagasLa{
        "select v.unidade from versoes v join ? o using (recno) left join divididos d on d.id_titulo=v.id_titulo "
        "where v.unidade is not null and v.divisao is not null group by v.unidade having sum(case when v.letra='P' "
        "then o.valorreal when o.documentoauxiliar like '%$' and (coalesce(v.letraaqui,'P')='P' or d.pago>0) then "
        "-o.valorreal else 0 end)>0.005 and max(v.letra='P' and v.versao>coalesce(v.versaoaqui,''))",
        origem};
    const TSql pagasAqui{
        "select d.unidade from divididos d left join versoes v using (id_titulo) left join ? o on o.recno=v.recno "
        "group by d.unidade having sum(case when not d.origem then d.pago when coalesce(v.letra,'P')='P' or "
        "o.documentoauxiliar like '%$' then -d.pago else 0 end)>0.005 and max(d.pago>0 and not d.origem and "
        "coalesce(v.versaoaqui>v.versao,true))",
        origem};
    return {
        "select unidade,case when pagala<>pagaaqui then pagala when la and aqui then maior when la "
        "then not velha else nova end vence from (select u.*,l.unidade is not null pagala,a.unidade is not null "
        "pagaaqui from (select unidade,max(letra='D') la,max(letraaqui='D') aqui,max(versao)>max(versaoaqui) "
        "maior,max(versao>versaoaqui) nova,max(versao<versaoaqui) velha from versoes where unidade is not null and "
        "letraaqui is not null and 'D' in (letra,letraaqui) group by unidade) u left join (?) l using (unidade) left "
        "join (?) a on a.unidade=u.unidade) lados",
        pagasLa, pagasAqui};
}

void DecideUnidades(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, TVersoes& versoes) {
    const TTabelaTemporaria divididos("divididos",
                                      "(id_titulo bigint primary key, unidade bigint, origem bool, pago "
                                      "double(14,4), key (unidade)) engine=MyISAM");
    ReuneDivididos();
    const TTabelaTemporaria unidades("unidades",
                                     {"(unidade bigint primary key) engine=MyISAM ?", QuemDecide(chegam.Origem)});
    GravaSql("update versoes v join unidades u using (unidade) set v.entra=u.vence where v.raiz=v.id_titulo");
    FicaComoAPosterior(chegam.Origem);

    versoes.TambemCaem("select id_titulo from divididos join unidades using (unidade) where vence and not origem");
    // The other end may not know all that was split here.
    const auto soltos = LeSql(
                            "select id_titulo from divididos join unidades using (unidade) where vence and origem "
                            "and id_titulo not in (select id_titulo from versoes)")
                            .Inteiros();
    if (!soltos.empty()) {
        TrazDoHistorico(soltos);
        DevolveOrigens(transacao, soltos);
    }
}

/// What a split settled goes with its last part, even when each side deleted another one.
void DecideEsvaziadas(TVersoes& versoes) {
    const auto ficou = [](const TSql& tabela) {
        return TSql{
            "exists (select 1 from ? t where t.documentoauxiliar=v.divisaoaqui and t.id_titulo not in (select "
            "id_titulo from versoes where entra and letra in ('R','X')))",
            tabela};
    };
    const QStringList numeros =
        LeSql({"select distinct divisaoaqui from versoes v where entra and letra='X' and letraaqui<>'D' and "
               "divisaoaqui is not null and unidade is null and not ? and not ? and not exists (select 1 from "
               "versoes o join versoes p using (divisao) where o.divisaoaqui=v.divisaoaqui and o.letra='D' and "
               "p.entra and p.letra<>'D')",
               ficou("recpag"), ficou("hstconta")})
            .Textos();
    if (numeros.isEmpty()) return;
    const QStringList referencias = ComAsOrigens(numeros);
    const auto caem = LeSql({"select id_titulo from (select id_titulo from recpag where documentoauxiliar in (?) "
                             "union all select id_titulo from hstconta where documentoauxiliar in (?)) o where "
                             "id_titulo not in (select id_titulo from versoes where entra and letra='X')",
                             referencias, referencias})
                          .Inteiros();
    GravaSql({"update versoes set entra=false where id_titulo in (?)", caem});
    versoes.Caem.insert(versoes.Caem.end(), caem.begin(), caem.end());
}

/// An archived split of which a part was written since does not stay in the history, nor does any of it. The part may
/// have been deleted here before that. Nor does an archived title that the other end has split.
void DesarquivaDivisoes() {
    GravaSql("update versoes set casa='r' where entra and letra='D' and casa='h' and divisaoaqui is null");
    const QStringList numeros =
        LeSql(
            "select divisaoaqui from versoes where entra and casa='h' and letra<>'D' and divisaoaqui is not null "
            "union select o.divisaoaqui from versoes p straight_join versoes o using (divisao) where p.entra and "
            "p.casa is null and p.letra in ('A','P') and o.casa='h' and o.divisaoaqui is not null")
            .Textos();
    if (numeros.isEmpty()) return;
    TrazDoHistorico(
        LeSql({"select id_titulo from hstconta where documentoauxiliar in (?)", ComAsOrigens(numeros)}).Inteiros());
    GravaSql({"update versoes set casa='r' where divisaoaqui in (?)", numeros});
}

}  // namespace

void DecideDivisoes(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, TVersoes& versoes) {
    if (FormaUnidades()) DecideUnidades(transacao, chegam, versoes);
    DecideEsvaziadas(versoes);
    DesarquivaDivisoes();
}

}  // namespace torvic
