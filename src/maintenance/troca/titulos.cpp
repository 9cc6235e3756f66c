/*
 * Merges the titles that arrive from another installation into those here, one by one, and returns
 * notices about payments the user should check. `Funde` first gives one identity to titles that
 * the two sides know by different ones, then sets what arrives beside what is here in the
 * temporary table `versoes`. The later steps hand their decisions on through it: `entra` says
 * whether a row comes in, `destino` where it goes, while `caem_` collects titles of here that fall
 * with nothing in their place. Splits and remainders correct what plain comparison decided, and
 * `Grava` then replaces the rows accordingly.
 */
#include "maintenance/troca/titulos.h"

#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/traslado.h"
#include "db/schema/identidades.h"
#include "db/schema/reparos.h"
#include "maintenance/troca/familias.h"
#include "maintenance/troca/grupos.h"
#include "maintenance/troca/pares.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What became of a title: "P" paid, "A" open, "D" split, "R" renegotiated, "X" deleted.
const TSql Letra =
    "case when left(situacao,1) in ('R','X') then left(situacao,1) when documentoauxiliar like 'DT%{%' then 'D' when "
    "datapagamento>0 then 'P' else 'A' end";

/// When it was last paid or reopened.
const TSql Momento =
    "if(left(situacao,1) in ('R','X'),substring(situacao,2),coalesce(nullif(substring(situacao,2),''),if(" +
    TituloPago + ",coalesce(datahoraatualizado,datapagamento+interval 0 second),'')))";

// Without a '{' substring_index returns the whole text, so the parts of a split and the titles
// that it settled share one value: 'DT12' and 'DT12{7' both give 'DT12'. `Letra` tells them apart,
// as it asks for the '{'.
const TSql Divisao = "if(documentoauxiliar like 'DT%',substring_index(documentoauxiliar,'{',1),null)";

/// The rows that go with the title that they name.
const TSql VaoJunto = "vinculo in ('R','D','T')";

// The length of 'yyyy-mm-dd hh:mm:ss'. `Ordem` pads to it, and `DecideDivisaoDeLa` and
// `DecideSaldos` cut pieces out of a version by it, so these must change together.
constexpr int LarguraDoMomento = 19;

/// The columns that tell two versions written in the same second apart.
const QStringList Conteudo{"tipo",           "empresa",        "cliente",         "documento",       "datadocumento",
                           "datavencimento", "valorprevisto",  "datapagamento",   "valorreal",       "clienteconta",
                           "formapagamento", "custoprincipal", "custosecundario", "numerodocumento", "historico"};

// Meant for a single call of `Funde`: `caem_` and `avisos_` are not emptied, so a second call
// would start from what the first one left.
class TFusaoDeTitulos {
public:
    // `semIdentidades_` has to be settled here, before `PreparaOrigem` adds the column id_titulo
    // to the source and has it filled. One row without an identity is enough for the whole source
    // to count as having none.
    TFusaoDeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                    const std::function<void(qint64, qint64)>& andamento)
        : captura_(captura),
          regra_(regra),
          escopo_(escopo),
          andamento_(andamento),
          origem_(captura.Tabela(regra.Tabela)),
          semIdentidades_(!captura.TemColuna(regra.Tabela, "id_titulo") ||
                          captura.TemLinha(regra.Tabela, "id_titulo is null")) {}

    QStringList Funde() {
        for (const char* tabela : {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero"}) TemNaRede(tabela);
        // Stays ahead of the transaction, because in MariaDB an "alter table" commits whatever
        // transaction is open.
        PreparaOrigem();
        TTransacaoDeTitulos transacao;
        // Comes before any comparison, as `Letra` and `Momento` both go by the column situacao.
        for (const QString& tabela : {QString("recpag"), QString("hstconta"), origem_})
            AcertaSituacoes(transacao, tabela);
        ReconhecePelosTextos();
        // Built after the identities were brought together, since families hang on id_titulo and
        // id_origem. The object is not used by name again, but `Compara` picks its rows through
        // `TFamilias::Tem`.
        const TFamilias familias({{origem_, regra_.Entram}});
        // One line for each source row under consideration. `raiz` is the title that a share
        // belongs to, or the row itself; `saldode` is the title of which it is the remainder. The
        // columns ending in `aqui` describe the version of this installation and stay null when it
        // knows none. `casa` is 'r' for recpag and 'h' for hstconta, and `destino` adds 'c' for
        // hstcobra. A version takes up to 19+1+19+8=47 bytes of its 60.
        const TTabelaTemporaria versoes(
            "versoes",
            "(recno bigint primary key, id_titulo bigint, raiz bigint, saldode bigint, letra char(1), versao "
            "varbinary(60), divisao varchar(20), nossa bool not null, casa char(1), letraaqui char(1), versaoaqui "
            "varbinary(60), "
            "divisaoaqui varchar(20), parte bool not null default false, id bigint, entra bool not null default false, "
            "destino char(1) default 'r', key (id_titulo), key (raiz), key (saldode), key (divisao)) engine=MyISAM "
            "row_format=fixed");
        Compara();
        // Splits go before remainders: a split may turn the `entra` of a title round, and
        // `DecideSaldos` lets the remainder follow that title.
        DecideDivisoes();
        DecideSaldos();
        // Has to read recpag before `Grava` replaces the rows whose payment the notice quotes.
        AvisaDosRenegociados();
        // Titles can fall although none comes in, so both are asked. The transaction is confirmed
        // in either case, because identities and times of writing may have changed already.
        if (Existe("versoes", "entra") || !caem_.empty()) Grava(transacao);
        transacao.Confirma();
        return avisos_;
    }

private:
    /// Packages of older installations lack what the rules go by.
    void PreparaOrigem() {
        // The clause "if not exists" on each column and index lets one statement serve a source
        // that has some of them, all or none.
        GravaSql(
            {"alter table ? add column if not exists id_titulo bigint, add column if not exists id_origem bigint, add "
             "column if not exists vinculo varchar(1), add column if not exists situacao varchar(20), add column if "
             "not exists documentoauxiliar varchar(20), add column if not exists tipolancamento varchar(15), add "
             "column if not exists datahoraatualizado datetime, add index if not exists id_titulo (id_titulo), add "
             "index if not exists id_origem (id_origem), add index if not exists documentoauxiliar (documentoauxiliar)",
             Identificador(origem_)});
        if (semIdentidades_) VinculaTitulosDe(origem_);
    }

    /// Titles from before there were identities have one of their own at each end. They are the same by what `Chave`
    /// says, and from now on by one identity.
    void ReconhecePelosTextos() {
        // `chega` and `aqui` are the pair as found; `de` is the identity given up and `para` the
        // one that both keep. With chega=-5 and aqui=12 the source is renamed, from -5 to 12. With
        // chega=7 and aqui=-9 the rows here are, from -9 to 7. The update below sets `para` first
        // because the expression for `de` reads its new value.
        const TTabelaTemporaria identidades(
            "identidades", "(chega bigint primary key, aqui bigint, de bigint, para bigint, key (aqui)) engine=MyISAM");
        // The coalesce is needed because a null vinculo would make "not in" null, and ordinary
        // titles would drop out of the search.
        const TSql solta = "coalesce(vinculo,'') not in ('R','D','T')";
        const QStringList vivos{"recpag", "hstconta"};
        // A title matched by one call is left out of the next, so the order of the calls is an
        // order of preference: first the full `Chave` among living titles, then the shorter key
        // that also reaches hstcobra.
        Reconhece(solta, solta, vivos, regra_.Chave);
        // An agreement leaves a text of its own in the history of the titles that it replaces.
        Reconhece(solta, solta, vivos + QStringList{"hstcobra"},
                  {"documento", "cliente", "datadocumento", "datavencimento"});
        // Shares that came without their title.
        if (semIdentidades_) Reconhece("tipolancamento='DISTRIBUIDO'", VaoJunto, vivos, regra_.Chave);

        // An identity for life stays. Of two others the one that arrives does, so that the sender finds its title here
        // under that name from now on, whatever it corrects; but one made for this package is nobody's.
        GravaSql({"update identidades set para=if(chega<0 and (aqui>0 or ?),aqui,chega),de=if(para=chega,aqui,chega)",
                  semIdentidades_ ? TSql("true") : TSql("false")});
        // The column id_origem is renamed along with id_titulo, or shares and remainders would go
        // on naming a title that no longer exists under that identity.
        const std::pair<QString, QStringList> colunas[] = {{origem_, {"id_titulo", "id_origem"}},
                                                           {"recpag", {"id_titulo", "id_origem"}},
                                                           {"hstconta", {"id_titulo", "id_origem"}},
                                                           {"hstcobra", {"id_titulo", "id_origem"}},
                                                           {"fatotitulo", {"id_titulo"}},
                                                           {"bordero", {"id_titulo"}}};
        if (!Existe("identidades", "true")) return;
        for (const auto& [tabela, daTabela] : colunas) {
            for (const QString& coluna : daTabela) {
                // The same statement serves both sides. `Reconhece` pairs only identities that the
                // other side does not have as an id_titulo in the tables it searched, so `de` does
                // not catch a different title there.
                GravaSql({"update identidades i straight_join ? t on t.?=i.de set t.?=i.para", Identificador(tabela),
                          Identificador(coluna), Identificador(coluna)});
            }
        }
    }

    // Pairs arriving titles that match neither by identity nor by an earlier call with titles here
    // in the same position. `quais` limits those that arrive and `daqui` those of here. A negative
    // identity is a provisional one, so at least one of the two must be negative.
    void Reconhece(const TSql& quais, const TSql& daqui, const QStringList& tabelas, const QStringList& chave) {
        const TSql origem = Identificador(origem_);
        // Two that both have an identity for life are two titles.
        for (const auto& [chega, daqui1] : {std::pair(TSql("id_titulo<0"), TSql()), {"id_titulo>0", "id_titulo<0"}}) {
            TSql novos = TSql(chega).E(quais).E(regra_.Entram).E(escopo_.DaEmpresa());
            novos.E("id_titulo not in (select chega from identidades)");
            for (const TSql& tabela : {TSql("recpag"), TSql("hstconta"), TSql("hstcobra")})
                novos.E({"not exists (select 1 from ? daqui where daqui.id_titulo=?.id_titulo)", tabela, origem});
            // With nobody left on one side there is nothing to pair, and the costlier `TPares` is
            // spared; the check on the candidates below serves the same end.
            if (!Existe(origem_, novos)) continue;
            std::vector<TCandidatos> candidatos;
            for (const QString& tabela : tabelas) {
                // A title here whose identity also occurs in the source already has its
                // counterpart, and must not be given to another.
                const TSql semGemeo{
                    "id_titulo not in (select aqui from identidades) and not exists (select 1 from ? la where "
                    "la.id_titulo=?.id_titulo)",
                    origem, Identificador(tabela)};
                candidatos.push_back({tabela, escopo_.DaEmpresa().E(daqui).E(daqui1).E(semGemeo)});
            }
            if (std::ranges::none_of(candidatos, [](const TCandidatos& c) { return Existe(c.Tabela, c.Condicao); }))
                continue;
            const TPares pares(
                {origem_, novos, candidatos, chave, DaOrigem({"datavencimento", "valorprevisto"}), "id_titulo"});
            // `chega` is the primary key, so "insert ignore" keeps the first pair found for a
            // title that arrives.
            GravaSql(
                {"insert ignore into identidades (chega,aqui) select o.id_titulo,p.id from (?) p join ? o using "
                 "(recno)",
                 TPares::Gemeos, origem});
        }
    }

    /// By which versions are compared, as bytes.
    TSql Ordem() const {
        // Columns that the source lacks are left out of the hash on both sides. Were they hashed
        // for the rows here alone, equal titles would look different at each exchange.
        std::vector<TSql> conteudo;
        for (const QString& coluna : DaOrigem(Conteudo)) conteudo.push_back({"ifnull(?,'')", Identificador(coluna)});
        // Compared from the left: moment (19 bytes), rank (1), time of writing (19), hash (8). A
        // title paid on 5 March at 10:00 starts with '2024-03-05 10:00:002'; one still open that
        // has no moment starts with 19 blanks and '0', and so loses even if it was written on 9
        // March. Renegotiated and deleted titles end after the rank, and split ones have no hash.
        // The hash says nothing about age: it only makes both ends choose the same winner.
        return {
            "cast(concat_ws('',convert(rpad(?,?,' ') using latin1),case ? when 'P' then 2 when 'A' then 0 else 1 "
            "end,if(left(situacao,1) in ('R','X'),'',convert(rpad(coalesce(datahoraatualizado,''),?,' ') using "
            "latin1)),if(left(situacao,1) in ('R','X') or documentoauxiliar like "
            "'DT%{%','',convert(left(md5(concat_ws('|',?)),8) using latin1))) as binary)",
            Momento,
            LarguraDoMomento,
            Letra,
            LarguraDoMomento,
            conteudo};
    }

    void Compara() {
        const TSql origem = Identificador(origem_);
        // A row counts as a share only if the title it names is in the source too; otherwise it
        // stands as its own root and is judged by itself. Deletions are taken as `nossa` whatever
        // their company, because the title may be here under this one.
        GravaSql(
            {"insert into versoes (recno,id_titulo,raiz,saldode,letra,versao,divisao,nossa) select "
             "recno,id_titulo,if(? "
             "and id_origem in (select id_titulo from "
             "?),id_origem,id_titulo),if(vinculo='S',id_origem,null),?,?,?,coalesce(?,0) "
             "or coalesce(situacao,'') like 'X%' from ? where ?",
             VaoJunto, origem, Letra, Ordem(), Divisao, escopo_.DaEmpresa(), origem, TFamilias::Tem});
        // A share of a discount names the discount.
        for (int nivel = 0; nivel < 2; ++nivel) {
            // Two rounds cover the two levels: a share names its discount, which names the title,
            // and both end with the title as `raiz`.
            GravaSql(
                "update versoes v straight_join versoes t on t.id_titulo=v.raiz set v.raiz=t.raiz where "
                "v.raiz<>v.id_titulo and v.raiz<>t.raiz");
        }

        // A title found in both tables is left with what hstconta says, which is read last.
        // `Letra`, `Ordem` and `Divisao` name their columns without a table, so `versoes` must not
        // get a column with one of those names, or the join becomes ambiguous.
        for (const char* tabela : {"recpag", "hstconta"}) {
            GravaSql(
                {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
                 "v.casa=?,v.letraaqui=?,v.versaoaqui=?,v.divisaoaqui=?,v.id=t.id_recpag,v.parte=coalesce(?,0)",
                 Identificador(tabela), QString(tabela).left(1), Letra, Ordem(), Divisao, VaoJunto});
        }
        // For titles that are in neither living table. The stored text is one letter and the
        // moment, so the result is the moment and '1', exactly what `Ordem` gives for 'R' and 'X'.
        // A deletion that arrives a second time is therefore equal, not later, and does not come
        // in again.
        const auto encerrados = [](const TSql& tabela, const char* letra, const TSql& situacao) {
            GravaSql(
                {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
                 "v.letraaqui=?,v.versaoaqui=concat(rpad(coalesce(substring(?,2),''),?,' '),1) where v.casa is null",
                 tabela, QString(letra), situacao, LarguraDoMomento});
        };
        encerrados("hstcobra", "R", "t.situacao");
        encerrados("(select id_titulo,max(numero) numero from fatotitulo where fato='X' group by id_titulo)", "X",
                   "t.numero");
        IncluiOsDaMesmaDivida();
        // A title unknown here comes in if it is `nossa`, a known one only if it is strictly
        // later. One that is a share here does not come in by itself. Shares are skipped, as
        // `Grava` gives them the decision of their root.
        GravaSql(
            "update versoes set entra=if(versaoaqui is null,nossa,versao>versaoaqui and not parte) where "
            "raiz=id_titulo");
    }

    /// A title that is known here comes in although its company changed, and so do the parts of its split and what
    /// remained of it, which have that company too. The debt would be lost without them. One of another company brings
    /// the share that this company has in it.
    void IncluiOsDaMesmaDivida() {
        // Where the title is not known here `letraaqui` is null and the condition fails, so this
        // reaches known titles only. One deleted here needs a later version to count.
        GravaSql(
            "update versoes set nossa=true where (letraaqui<>'X' or versao>versaoaqui) and (divisao is not null or "
            "id_titulo in "
            "(select saldode from versoes where saldode is not null))");
        const TSql ligados[] = {
            "(select distinct divisao from versoes where nossa and divisao is not null) l straight_join versoes v "
            "using "
            "(divisao)",
            "(select id_titulo from versoes where nossa and id_titulo in (select saldode from versoes where saldode is "
            "not null)) l straight_join versoes v on v.saldode=l.id_titulo",
            "(select distinct raiz from versoes where nossa and raiz<>id_titulo) l straight_join versoes v on "
            "v.id_titulo=l.raiz"};
        // Each link can open the way to another, such as from a part to its split and on to a
        // remainder, so the rounds go on until one changes nothing. They come to an end because
        // `nossa` only goes from false to true.
        for (qint64 novos = 1; novos > 0;) {
            novos = 0;
            for (const TSql& deles : ligados) novos += GravaSql({"update ? set v.nossa=true where not v.nossa", deles});
        }
    }

    // A title that is here, living or archived, and that a split has settled on at least one side.
    struct TConflito {
        qint64 Identidade = 0;
        /// The split that settled it there, and the one here.
        QString La, Aqui;
        /// The version that arrives is the later one.
        bool Vence = false;
        bool PagoLa = false, PagoAqui = false;
    };

    /// A split goes whole or not at all, though each of its titles was written at a time of its own. It stands unless
    /// one of those that it settled was paid, or given back, since; and it stands all the same when a part has been
    /// paid.
    void DecideDivisoes() {
        // Conflicts are grouped by split, since a split is decided as a whole. A title split on
        // both sides goes under the sender's number and is decided there once. It is no conflict
        // at all when both sides have it split and some part carries the same two numbers, for
        // then it is one and the same split.
        std::map<QString, std::vector<TConflito>> deLa, daqui;
        for (const TLinha& linha : LeSql(
                 "select "
                 "id_titulo,if(letra='D',divisao,''),if(letraaqui='D',divisaoaqui,''),versao>versaoaqui,letra='P',"
                 "letraaqui='P' from versoes v where casa is not null and raiz=id_titulo and 'D' in (letra,letraaqui) "
                 "and letra not in ('R','X') and not (letra=letraaqui and exists (select 1 from versoes p where "
                 "p.divisao=v.divisao and p.divisaoaqui=v.divisaoaqui and p.letra<>'D')) order by recno")) {
            const TConflito c{linha[0].Inteiro(),      linha[1].Texto(),        linha[2].Texto(),
                              linha[3].Inteiro() != 0, linha[4].Inteiro() != 0, linha[5].Inteiro() != 0};
            (c.La.isEmpty() ? daqui[c.Aqui] : deLa[c.La]).push_back(c);
        }
        for (const auto& [numero, conflitos] : deLa) DecideDivisaoDeLa(numero, conflitos);
        for (const auto& [numero, conflitos] : daqui) DecideDivisaoDaqui(numero, conflitos);
    }

    void DecideDivisaoDeLa(const QString& numero, const std::vector<TConflito>& conflitos) {
        // Adds up the parts paid later than what is known here and takes off what the settled
        // titles marked with a final '$' had been paid. With 100.00 on such a title and parts of
        // 60.00 and 40.00 paid the sum is 0, so nothing new was paid; another 50.00 makes it true.
        // Half a cent is the margin for rounding.
        const bool paga =
            LeSql({"select sum(if(v.letra='D',-if(o.documentoauxiliar like '%$',o.valorreal,0),if(v.letra='P' and "
                   "v.versao>coalesce(v.versaoaqui,''),o.valorreal,0)))>0.005 from versoes v join ? o using (recno) "
                   "where v.divisao=? and v.raiz=v.id_titulo",
                   Identificador(origem_), numero})
                .Valor()
                .Inteiro() != 0;
        QStringList outras;
        for (const TConflito& c : conflitos) outras << c.Aqui;
        outras.removeAll("");
        outras.removeDuplicates();
        const bool pagaAqui = std::ranges::any_of(outras, [&](const QString& outra) { return PagaAqui(outra); });
        const bool todas = std::ranges::all_of(conflitos, &TConflito::Vence);
        const std::vector<qint64> origens = Identidades(conflitos);
        // Against no other split, the sender's stands if it was paid or if its version of each
        // title is the later one. Against a split of here the paid one wins, and if both or
        // neither were paid, the sender's needs to be later throughout.
        if (outras.isEmpty() ? paga || todas : paga != pagaAqui ? paga : todas) {
            // Besides the settled titles, the parts that are unknown or deleted here have to be
            // let in. Parts that are alive here keep the result of their own comparison.
            GravaSql(
                {"update versoes set entra=true where id_titulo in (?) or (divisao=? and letra<>'D' and raiz=id_titulo "
                 "and coalesce(letraaqui,'X')='X')",
                 origens, numero});
            for (const QString& outra : outras) Desmancha(outra);
            AvisaDosPagos(conflitos, &TConflito::PagoAqui, false);
        } else {
            GravaSql({"update versoes set entra=false where divisao=?", numero});
            // The other side needs them all to take its split back.
            GravaSql(
                {"update versoes v straight_join recpag t on t.id_titulo=v.id_titulo set t.datahoraatualizado=now() "
                 "where v.id_titulo in (?) and t.datahoraatualizado<=substring(v.versao,?,?)",
                 origens, LarguraDoMomento + 2, LarguraDoMomento});
        }
    }

    void DecideDivisaoDaqui(const QString& numero, const std::vector<TConflito>& conflitos) {
        // Counts what the split settled here. If it settled three titles and only two arrive in
        // conflict, giving it up would leave the third without its parts, so the split stays.
        const qint64 origens =
            LeSql({"select count(*) from recpag where documentoauxiliar like ?", ComecaCom(numero + '{')})
                .Valor()
                .Inteiro();
        if (!PagaAqui(numero) && origens == std::ssize(conflitos) &&
            std::ranges::any_of(conflitos, &TConflito::Vence)) {
            GravaSql({"update versoes set entra=true where id_titulo in (?)", Identidades(conflitos)});
            Desmancha(numero);
        } else {
            // The sender's deletions of the parts are held back as well, or the split that stays
            // would lose them.
            GravaSql({"update versoes set entra=false where id_titulo in (?) or (letra='X' and divisaoaqui=?)",
                      Identidades(conflitos), numero});
            AvisaDosPagos(conflitos, &TConflito::PagoLa, true);
        }
    }

    static std::vector<qint64> Identidades(const std::vector<TConflito>& conflitos) {
        std::vector<qint64> identidades;
        for (const TConflito& c : conflitos) identidades.push_back(c.Identidade);
        return identidades;
    }

    /// Whether more of the split was paid than the titles that it settled had been, as far as the other side does not
    /// know better.
    static bool PagaAqui(const QString& numero) {
        // A paid part counts unless a later version of it arrives, because that version may have
        // taken the payment back. The left join keeps the parts that do not arrive at all.
        return LeSql({"select sum(if(t.documentoauxiliar like '%{%',-if(t.documentoauxiliar like "
                      "'%$',t.valorreal,0),if(t.datapagamento>0 and (v.recno is null or "
                      "v.versaoaqui>=v.versao),t.valorreal,0)))>0.005 from recpag t left join versoes v on "
                      "v.id_titulo=t.id_titulo where t.documentoauxiliar=? or t.documentoauxiliar like ?",
                      numero, ComecaCom(numero + '{')})
                   .Valor()
                   .Inteiro() != 0;
    }

    /// Its parts go, now that what it settled stands again.
    void Desmancha(const QString& numero) {
        // The exact number finds the parts alone: the settled titles have a '{' after it.
        JuntaAosQueCaem({"select id_titulo from recpag where documentoauxiliar=?", numero});
    }

    /// What remained of a title when it was paid in part goes with that payment.
    void DecideSaldos() {
        // Two versions with the same moment come from the same payment and share its remainder;
        // only a different moment means a different payment. For a title unknown here the
        // comparison is null, and its remainder is left as it was.
        const TSql outroMomento{"left(t.versao,?)<>left(t.versaoaqui,?)", LarguraDoMomento, LarguraDoMomento};
        GravaSql(
            {"update versoes s join versoes t on t.id_titulo=s.saldode set s.entra=false where s.versaoaqui is null "
             "and "
             "s.letra='A' and not t.entra and ?",
             outroMomento});
        if (semIdentidades_) return;
        // Say 60 of 100 was paid here and the sender's later version has 70: the open 40 of here
        // falls and the 30 comes in. A remainder that has been paid stays.
        JuntaAosQueCaem(
            {"select s.id_titulo from versoes t straight_join recpag s on s.id_origem=t.id_titulo where t.entra and ? "
             "and s.vinculo='S' and coalesce(s.datapagamento,0)=0",
             outroMomento});
    }

    void JuntaAosQueCaem(const TSql& titulos) {
        // A title that arrives alive is not listed, even if its version does not come in, and
        // neither is one whose deletion comes in, since `Grava` deals with that.
        const auto novos = LeSql({"select id_titulo from (?) t where id_titulo not in (select id_titulo from versoes "
                                  "where entra or letra<>'X')",
                                  titulos})
                               .Inteiros();
        caem_.insert(caem_.end(), novos.begin(), novos.end());
    }

    /// For each title "pago em ... com ...", from that table.
    void Avisa(const QString& tabela, const std::vector<qint64>& identidades, const QString& fim) {
        if (identidades.empty()) return;
        for (const TLinha& t : LeSql({"select documento,cliente,datapagamento,valorreal from ? where id_titulo in (?)",
                                      Identificador(tabela), identidades})) {
            avisos_ << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi pago em " + Texto(t[2].Data()) +
                           " com " + Formatada(t[3].Moeda()) + ", e " + fim;
        }
    }

    // The list is taken by value because those without the payment are struck from it. `la` picks
    // the side whose payment is quoted.
    void AvisaDosPagos(std::vector<TConflito> conflitos, bool TConflito::*pago, bool la) {
        std::erase_if(conflitos, std::not_fn(std::mem_fn(pago)));
        Avisa(la ? origem_ : "recpag", Identidades(conflitos),
              "na outra instalação foi distribuído, e pago em partes. Ficaram as partes: confira se o pagamento é o "
              "mesmo.");
    }

    void AvisaDosRenegociados() {
        const auto pagos = [](const TSql& quais) {
            return LeSql({"select id_titulo from versoes where raiz=id_titulo and ?", quais}).Inteiros();
        };
        const QString fim = "na outra instalação foi renegociado. Ficaram o pagamento e o parcelamento: confira.";
        Avisa(origem_, pagos("entra and letra='P' and letraaqui='R'"), fim);
        Avisa("recpag", pagos("not entra and letra='R' and letraaqui='P'"), fim);
    }

    void Grava(const TTransacaoDeTitulos& transacao) {
        // Paid and split titles that are archived here stay in the archive, while one that was
        // reopened goes back to recpag. A deleted title gets no destination, so its rows go and
        // none are written.
        GravaSql(
            "update versoes set destino=case letra when 'R' then 'c' when 'X' then null else 'h' end where "
            "raiz=id_titulo "
            "and (letra in ('R','X') or casa='h' and letra in ('P','D'))");
        // From here on `entra` and `destino` hold for shares too. The numbering, `saem` and the
        // copying below rely on this.
        GravaSql(
            "update versoes v join versoes t on t.id_titulo=v.raiz set v.entra=t.entra,v.destino=t.destino where "
            "v.raiz<>v.id_titulo");
        // Rows known here kept their id_recpag in `Compara`; only newcomers need a number of this
        // installation.
        NumeraLinhas(TcDb->Rede, "versoes", "id", "id is null and entra", ProximoIdTitulo(transacao) - 1);

        const TTabelaTemporaria saem(
            "saem", "(id_titulo bigint primary key) engine=MyISAM select id_titulo from versoes where entra");
        // An older installation may send a title without its shares: those of here then follow it.
        std::optional<TAcompanhamento> familia;
        if (semIdentidades_) {
            familia.emplace(transacao,
                            LeSql("select id_titulo from versoes v where entra and raiz=id_titulo and not exists "
                                  "(select 1 from versoes p where p.raiz=v.id_titulo and p.id_titulo<>v.raiz)")
                                .Inteiros());
        }
        // A title that comes in alive loses its record of deletion, and one that comes in deleted
        // gets a fresh one below. The letter 'A' before the moment takes the one place that
        // `Compara` skips when it reads the record back.
        GravaSql("delete from fatotitulo where fato='X' and id_titulo in (select id_titulo from saem)");
        GravaSql(
            {"insert into fatotitulo (id_titulo,fato,data,numero) select "
             "id_titulo,'X',date(datahoraatualizado),concat('A',substring(situacao,2)) from ? where recno in (select "
             "recno from versoes where entra and letra='X')",
             Identificador(origem_)});
        AnotaExclusao(transacao, caem_);
        for (const qint64 titulo : caem_) GravaSql({"insert ignore into saem values (?)", titulo});
        // Shares of here go with their title, in two rounds for the two levels. With a source that
        // had no identities they go only if it brought shares to take their place; otherwise
        // `familia` looks after them.
        for (int nivel = 0; nivel < 2; ++nivel) {
            for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
                GravaSql(
                    {"insert ignore into saem select t.id_titulo from saem s straight_join ? t on "
                     "t.id_origem=s.id_titulo where ? and ?",
                     tabela, VaoJunto,
                     semIdentidades_
                         ? TSql("exists (select 1 from versoes p where p.raiz=s.id_titulo and p.id_titulo<>p.raiz)")
                         : TSql("true")});
            }
        }

        const TGrupos grupos(origem_, "recno in (select recno from versoes where entra)");
        TTraslado vivos{.Origem = origem_, .Andamento = andamento_};
        // The id_recpag of the sender means nothing here, so each row takes the number noted in
        // `versoes`.
        vivos.Trocas["id_recpag"] = {"(select id from versoes where versoes.recno=?.recno)", Identificador(origem_)};
        vivos.Trocas["documentoauxiliar"] = grupos.Referencia();
        // A mark belongs to whoever was working at the other installation.
        if (captura_.TemColuna(regra_.Tabela, "anexado")) vivos.Trocas["anexado"] = "if(anexado='Z','',anexado)";
        // In hstcobra the first letter of situacao gives way to 'A' and the moment is kept from
        // the second place on, where `Compara` looks for it.
        TTraslado renegociados{.Origem = origem_, .Trocas = {{"situacao", "concat('A',substring(situacao,2))"}}};
        for (auto& [tabela, casa, traslado] :
             {std::tuple("recpag", "r", &vivos), {"hstconta", "h", &vivos}, {"hstcobra", "c", &renegociados}}) {
            // The old rows are looked for in each of the three tables, not just in the
            // destination. An open title that arrives renegotiated is written to hstcobra, and its
            // row in recpag has to go although nothing is written there.
            const TSql antigos = "id_titulo in (select id_titulo from saem)";
            traslado->Destino = tabela;
            traslado->Condicao = {"recno in (select recno from versoes where entra and destino=?)", QString(casa)};
            if (Existe(origem_, traslado->Condicao) || Existe(tabela, antigos)) SubstituiRegistros(*traslado, antigos);
        }
        // Comes after the copying, because the shares have to follow the title as it now stands.
        if (familia) familia->Conclui();
        // What a split settled adds up to its parts, whichever of them came, went or changed.
        const QStringList numeros =
            LeSql(
                "select divisaoaqui from versoes where entra and divisaoaqui is not null union select "
                "substring_index(documentoauxiliar,'{',1) from recpag where documentoauxiliar like 'DT%' and id_titulo "
                "in "
                "(select id_titulo from versoes where entra)")
                .Textos();
        // The numbers come from two places: `divisaoaqui` still knows the split that a title has
        // left, and recpag has the number as written, after `grupos` has had its say on
        // documentoauxiliar. The search by exact number then gives the parts.
        const TAcompanhamento divisoes(
            transacao, LeSql({"select id_titulo from recpag where documentoauxiliar in (?)", numeros}).Inteiros());
        divisoes.Conclui();
    }

    /// Those of the columns that the source has.
    QStringList DaOrigem(QStringList colunas) const {
        colunas.removeIf([&](const QString& coluna) { return !captura_.TemColuna(regra_.Tabela, coluna); });
        return colunas;
    }

    // These four are references, so what is passed to the constructor must outlive the object.
    // `FundeTitulos` sees to that by using it within one expression.
    const TBancoDeCaptura& captura_;
    const TRegra& regra_;
    const TEscopo& escopo_;
    const std::function<void(qint64, qint64)>& andamento_;
    const QString origem_;
    /// The titles come from an installation that gave them none.
    const bool semIdentidades_;
    /// The titles of this installation that go without another version.
    std::vector<qint64> caem_;
    QStringList avisos_;
};

}  // namespace

// The caller gets the notices, in the order in which they arose; the list is empty when there is
// nothing to check.
QStringList FundeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                         const std::function<void(qint64, qint64)>& andamento) {
    return TFusaoDeTitulos(captura, regra, escopo, andamento).Funde();
}

}  // namespace torvic
