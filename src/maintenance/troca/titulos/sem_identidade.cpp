/*
 * Recognises titles from a package without lasting identities by what earlier exchanges left in
 * `fatotitulo`. A fact 'N' ties the sender's row number to a title of here, with a summary of its
 * texts and its last known payment; a fact 'S' holds a payment that was sent from here.
 * `Reconhece`, `ReconheceExcluidos` and `TiraRepetidos` fill and prune the table `identidades`,
 * which the caller creates first. `DataPagamentos` relies on the identities having been replaced
 * by then, and `Anota` renews the facts for the next package.
 */
#include "maintenance/troca/titulos/sem_identidade.h"

#include "common/titulos/familia.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/temporaria.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// If one of these columns is lacking in the package, the methods that depend on `temColunas_` do
// nothing, since no comparison would hold.
const QStringList Necessarias{"id_recpag",      "documento",     "cliente",       "datadocumento",
                              "datavencimento", "valorprevisto", "datapagamento", "valorreal"};

/// What a row `o` said, in the column where other facts have an account.
const TSql Resumo =
    "conv(left(md5(concat_ws('|',ifnull(o.documento,''),ifnull(o.datadocumento,''),ifnull(o.valorprevisto,''))),7),16,"
    "10)";

// `<=>` takes two nulls as equal, so a field that is empty at both ends does not make the texts
// differ.
const TSql MesmosTextos =
    "t.documento<=>o.documento and t.cliente<=>o.cliente and t.datadocumento<=>o.datadocumento and "
    "t.datavencimento<=>o.datavencimento and t.valorprevisto<=>o.valorprevisto";

/// An id may have passed to another title since, after the last one was deleted.
const TSql Parecido =
    "(t.documento=o.documento or (t.cliente=o.cliente and (t.datadocumento=o.datadocumento or "
    "t.valorprevisto=o.valorprevisto)))";

// Null and zero both mean unpaid here, so an open title matches another open one.
TSql MesmoPagamento(const TSql& data, const TSql& valor) {
    return {"coalesce(?,0)=coalesce(o.datapagamento,0) and coalesce(?,0)=coalesce(o.valorreal,0)", data, valor};
}

}  // namespace

// `numero_` is the key of a fact 'N': company F2 and `id_recpag` 15 give `F2 15`.
TTitulosSemIdentidade::TTitulosSemIdentidade(const TTransacaoDeTitulos&, const TTitulosQueChegam& chegam)
    : chegam_(chegam),
      numero_({"convert(concat(?,' ',o.id_recpag) using latin1)", chegam.Escopo.Empresa}),
      temColunas_(chegam.AsQueTem(Necessarias).size() == Necessarias.size()) {}

// A remembered title has to exist still, and either resemble the arriving row or have been noted
// with the same summary. The second covers a title that was corrected here while the sender's row
// stayed as it was. In `hstcobra` only the summary counts.
void TTitulosSemIdentidade::Reconhece() const {
    const auto aqui = [](const char* tabela, const TSql& condicao) {
        return TSql{"exists (select 1 from ? t where t.id_titulo=f.id_titulo and ?)", Identificador(tabela), condicao};
    };
    const TSql oMesmo = Parecido + " or f.id_conta=" + Resumo;
    Reconhece(TSql()
                  .Ou(aqui("recpag", "(" + oMesmo + ")"))
                  .Ou(aqui("hstconta", "(" + oMesmo + ")"))
                  .Ou(aqui("hstcobra", "f.id_conta=" + Resumo)));
}

// Here the title need not exist any more, so the summary alone has to agree. It has just seven
// hexadecimal digits, at most 268435455, but is compared only under the same company and row
// number. It comes after the other ways of pairing, whose results stand.
void TTitulosSemIdentidade::ReconheceExcluidos() const {
    Reconhece("f.id_conta=" + Resumo);
}

void TTitulosSemIdentidade::Reconhece(const TSql& lembrados) const {
    // The space after the company keeps the facts of F2 apart from those of F20.
    if (!temColunas_ ||
        !Existe("fatotitulo", TSql("fato='N'").E({"numero like ?", ComecaCom(chegam_.Escopo.Empresa + ' ')})))
        return;
    // `chega` is the primary key, so `insert ignore` leaves an arriving title with the first pair
    // it got. Only provisional, negative identities are looked up, and not those that a title here
    // already bears.
    GravaSql(
        {"insert ignore into identidades (chega,aqui) select o.id_titulo,f.id_titulo from ? o straight_join fatotitulo "
         "f on f.numero=? and f.fato='N' where o.id_titulo<0 and f.id_titulo<>o.id_titulo and o.id_titulo not in "
         "(select id_titulo from recpag union all select id_titulo from hstconta) and ? and ?",
         chegam_.Origem, numero_, chegam_.Escopo.DaEmpresa(), lembrados});
}

QStringList TTitulosSemIdentidade::TiraRepetidos() const {
    if (!chegam_.SemIdentidades || !temColunas_) return {};
    // Titles of here whose paired row now says something else. Another arriving row may have
    // exactly their texts, and is then the same title entered twice there.
    const TTabelaTemporaria corrigidos(
        "corrigidos",
        {"(key (documento)) engine=MyISAM select t.id_titulo,t.documento,t.cliente,t.datadocumento,t.datavencimento,"
         "t.valorprevisto from identidades i straight_join ? o on o.id_titulo=i.chega straight_join recpag t on "
         "t.id_titulo=i.aqui where not (?)",
         chegam_.Origem, MesmosTextos});
    GravaSql(
        {"insert ignore into identidades (chega,aqui) select o.id_titulo,t.id_titulo from ? o straight_join corrigidos "
         "t on ? where o.id_titulo<0 and ? and o.id_titulo not in (select chega from identidades)",
         chegam_.Origem, MesmosTextos, chegam_.Escopo.DaEmpresa()});

    // Of several rows for one title a paid one stays first, then the one written last, then the
    // highest `recno`. With one paid and two open rows, both open ones are surplus.
    const auto sobram =
        LeSql({"select chega from (select i.chega,row_number() over (partition by i.aqui order by o.datapagamento>0 "
               "desc,o.datahoraatualizado desc,o.recno desc) ordem from identidades i straight_join ? o on "
               "o.id_titulo=i.chega) c where ordem>1",
               chegam_.Origem})
            .Inteiros();
    if (sobram.empty()) return {};
    QStringList textos;
    // The texts are read while the surplus rows still have the identities listed in `sobram`; the
    // next statement replaces these.
    for (const TLinha& t : LeSql({"select documento,cliente from ? where id_titulo in (?)", chegam_.Origem, sobram}))
        textos << "[" + t[0].Texto() + "] de [" + t[1].Texto() +
                      "] está em dobro na outra instalação: exclua lá um deles.";
    // The surplus rows take the identity of here before they are noted, so that their numbers lead
    // to this title next time. The row that stays still has its own identity, and so does not get
    // into `repetidos`.
    GravaSql(
        {"update identidades i straight_join ? o on o.id_titulo=i.chega set o.id_titulo=i.aqui where i.chega in (?)",
         chegam_.Origem, sobram});
    const TTabelaTemporaria repetidos(
        "repetidos", {"(key (recno)) engine=MyISAM select o.recno from identidades i straight_join ? o on "
                      "o.id_titulo=i.aqui where i.chega in (?)",
                      chegam_.Origem, sobram});
    // Has to come before the deletion, since it reads the rows themselves.
    Anota("o.recno in (select recno from repetidos)");
    GravaSql({"delete from ? where recno in (select recno from repetidos)", chegam_.Origem});
    GravaSql({"delete from identidades where chega in (?)", sobram});
    return textos;
}

// Such a package does not tell when a payment was made or undone, so `situacao` is derived from
// what was remembered.
void TTitulosSemIdentidade::DataPagamentos() const {
    if (!chegam_.SemIdentidades || !temColunas_) return;
    const auto comEle = [](const TSql& tabela) {
        return TSql{"select t.situacao from ? t where t.id_titulo=o.id_titulo and ?", tabela,
                    MesmoPagamento("t.datapagamento", "t.valorreal")};
    };
    const TSql pago = "coalesce(o.datapagamento,0)>0";
    // A payment that differs from the remembered one is a change and gets the time of the row's
    // last write. Otherwise the row takes the `situacao` of the same payment here, or a moment
    // long past if it is paid and that payment is gone.
    GravaSql(
        {"update ? o straight_join fatotitulo f on f.numero=? and f.fato='N' and f.id_titulo=o.id_titulo set "
         "o.situacao=case when not (?) then concat(if(?,'P','A'),coalesce(o.datahoraatualizado,now())) when exists (?) "
         "then (? limit 1) when exists (?) then (? limit 1) when ? then 'P2000-01-01 00:00:00' end where "
         "coalesce(o.documentoauxiliar,'') not like 'DT%'",
         chegam_.Origem, numero_, MesmoPagamento("f.data", "f.valor"), pago, comEle("recpag"), comEle("recpag"),
         comEle("hstconta"), comEle("hstconta"), pago});
    // A payment once sent from here, and no longer present, is only coming back. This runs second
    // because the first statement may have dated it as a change.
    GravaSql(
        {"update ? o straight_join fatotitulo f on f.id_titulo=o.id_titulo and f.fato='S' and ? set "
         "o.situacao='P2000-01-01 00:00:00' where ? and not exists (?) and not exists (?)",
         chegam_.Origem, MesmoPagamento("f.data", "f.valor"), pago, comEle("recpag"), comEle("hstconta")});
}

// Facts 'S' matter only once some package has left facts 'N'. A title sent as open loses its sent
// payments; a paid one adds its payment unless that is noted already, so one title may have
// several.
void TTitulosSemIdentidade::AnotaEnviados(const TTransacaoDeTitulos&, const TSql& titulos) {
    if (!Existe("fatotitulo", "fato='N'")) return;
    GravaSql(
        {"delete f from ? o straight_join fatotitulo f on f.id_titulo=o.id_titulo and f.fato='S' where "
         "coalesce(o.datapagamento,0)=0",
         titulos});
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) select id_titulo,'S',0,'',datapagamento,"
         "valorreal from ? o where o.datapagamento>0 and o.tipo<>'0' and not exists (select 1 from fatotitulo f where "
         "f.id_titulo=o.id_titulo and f.fato='S' and ?)",
         titulos, MesmoPagamento("f.data", "f.valor")});
}

// Changes nothing and only gives messages, at most ten, on titles that entered as new though one
// of here with the same value, which did not arrive, resembles them. It needs `versoes` to be
// decided.
QStringList TTitulosSemIdentidade::Duvidosos() const {
    if (!chegam_.SemIdentidades || !temColunas_) return {};
    const TSql novos =
        "versoes.entra and versoes.versaoaqui is null and versoes.raiz=versoes.id_titulo and versoes.letra in "
        "('A','P')";
    if (!Existe("versoes", novos)) return {};
    const TTabelaTemporaria corrigidos(
        "corrigidos",
        {"(key (valorprevisto)) engine=MyISAM select documento,cliente,datavencimento,valorprevisto from recpag where "
         "? and ? and ? and id_titulo not in (select id_titulo from versoes)",
         chegam_.Escopo.DaEmpresa(), chegam_.Escopo.Escritos(), TituloProprio});
    QStringList textos;
    for (const TLinha& t :
         LeSql({"select o.documento,o.cliente,min(t.documento),min(t.cliente) from versoes straight_join ? o using "
                "(recno) straight_join corrigidos t on t.valorprevisto=o.valorprevisto where ? and "
                "(t.documento=o.documento or (t.cliente=o.cliente and t.datavencimento=o.datavencimento)) group by "
                "o.recno limit 10",
                chegam_.Origem, novos})) {
        textos << "[" + t[0].Texto() + "] de [" + t[1].Texto() + "] entrou como novo. Se é o que aqui está como [" +
                      t[2].Texto() + "] de [" + t[3].Texto() + "], exclua um dos dois.";
    }
    return textos;
}

// Rows that neither enter nor have a version here are left out, as their identity would lead to no
// title.
void TTitulosSemIdentidade::Anota() const {
    if (chegam_.SemIdentidades && temColunas_)
        Anota("o.recno in (select recno from versoes where entra or letraaqui is not null)");
}

// Grouping by `id_recpag` leaves one row for each number, as the primary key demands. The summary
// goes into `id_conta`, and the payment into `data` and `valor`, where the next exchange compares
// them.
void TTitulosSemIdentidade::Anota(const TSql& quais) const {
    const TTabelaTemporaria vistos(
        "vistos",
        {"(numero varchar(30) primary key) engine=MyISAM select ? numero,o.id_titulo,? id_conta,o.datapagamento "
         "data,o.valorreal valor from ? o where o.id_recpag>0 and ? and ? group by o.id_recpag",
         numero_, Resumo, chegam_.Origem, chegam_.Escopo.DaEmpresa(), quais});
    // The former fact goes first, or one number could lead to two titles.
    GravaSql("delete f from vistos v straight_join fatotitulo f on f.numero=v.numero and f.fato='N'");
    GravaSql(
        "insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) select id_titulo,'N',id_conta,numero,data,"
        "valor from vistos");
}

}  // namespace torvic
