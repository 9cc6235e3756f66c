#include "maintenance/troca/titulos/titulos.h"

#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/schema/declaracao.h"
#include "db/schema/reparos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pares.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos/boletos.h"
#include "maintenance/troca/titulos/familias.h"
#include "maintenance/troca/titulos/grupos.h"
#include "maintenance/troca/titulos/nomes.h"
#include "maintenance/troca/titulos/sem_identidade.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What became of a title: "P" paid, "A" open, "D" split, "R" renegotiated, "X" deleted.
const TSql Letra =
    "case when left(situacao,1) in ('R','X') then left(situacao,1) when documentoauxiliar like 'DT%{%' then 'D' when "
    "datapagamento>0 then 'P' else 'A' end";

const TSql Divisao = "if(documentoauxiliar like 'DT%',substring_index(documentoauxiliar,'{',1),null)";

/// Of the row `r` of a title that an agreement replaced, and of the row `p` of an instalment: "CO-01/03" comes before
/// it in the document.
const TSql NumeroDoAcordo = "substring_index(substring_index(r.historico,' Data:',1),'N.',-1)";
const TSql NumeroDaParcela = "substring(p.documento,9)";

constexpr int LarguraDoMomento = 19;

/// Each slip, remittance or new name makes the last write of a title a second later.
const TSql SemCorrecao = "interval 10 second";

/// For a title that stays although the other end has this greater version of it: a `situacao` that is later still.
TSql SituacaoPosterior(const TSql& situacao, const TSql& versao) {
    return {
        "concat(if(?>'',left(?,1),'A'),coalesce(cast(nullif(trim(convert(left(?,?) using latin1)),'') as datetime),"
        "'2000-01-01 00:00:00')+interval 1 second)",
        situacao, situacao, versao, LarguraDoMomento};
}

const QString FimDoRenegociado = "na outra instalação foi renegociado. Ficaram ele e o parcelamento: confira.";

/// The columns that tell two versions written in the same second apart. Each end may have its own name for an account.
const QStringList Conteudo{"tipo",           "empresa",         "cliente",         "documento", "datadocumento",
                           "datavencimento", "valorprevisto",   "datapagamento",   "valorreal", "formapagamento",
                           "custoprincipal", "custosecundario", "numerodocumento", "historico"};

class TFusaoDeTitulos {
public:
    TFusaoDeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                    const std::function<void(qint64, qint64)>& andamento)
        : chegam_(captura, regra, escopo), andamento_(andamento) {}

    TTitulosFundidos Funde() {
        TrazNomesDosTitulos(chegam_);
        TTransacaoDeTitulos transacao;
        SegueNomesDaqui(chegam_.Captura);
        for (const QString& tabela : {QString("recpag"), QString("hstconta"), chegam_.Tabela})
            AcertaSituacoes(transacao, tabela);
        AnotaBoletosDeAntes(transacao);
        const TTitulosSemIdentidade antigos(transacao, chegam_.Captura, chegam_.Escopo);
        QStringList duvidas = Reconhece(antigos);
        const TFamilias familias({{chegam_.Tabela, chegam_.Regra.Entram}});
        const TTabelaTemporaria versoes(
            "versoes",
            "(recno bigint primary key, id_titulo bigint, raiz bigint, saldode bigint, letra char(1), versao "
            "varbinary(60), divisao varchar(20), nossa bool not null, casa char(1), letraaqui char(1), versaoaqui "
            "varbinary(60), divisaoaqui varchar(20), parte bool not null default false, id bigint, entra bool not null "
            "default false, destino char(1) default 'r', unidade bigint, key (id_titulo), key (raiz), key (saldode), "
            "key (divisao), key (divisaoaqui), key (unidade)) engine=MyISAM row_format=fixed");
        Compara();
        DecideDivisoes(transacao);
        DecideSaldos();
        DecideEncargosDoBanco();
        if (chegam_.AsQueTem({"numerodocumento", "loteconta", "formapagamento"}).size() == 3)
            avisos_ += JuntaBoletos(transacao, {chegam_.Tabela, chegam_.BoletosContados, chegam_.SabemAte});
        AvisaDosRenegociados();
        AvisaDosExcluidosLa();
        AvisaDosCorrigidos();
        AvisaDosDoisPagamentos();
        AvisaDosExcluidosDeNovo();
        if (chegam_.SemIdentidades) duvidas += antigos.Duvidosos();
        if (Existe("versoes", "entra") || !caem_.empty()) Grava(transacao);
        if (chegam_.SemIdentidades) antigos.Anota();
        AvisaDasComissoes();
        AvisaDosRestos();
        transacao.Confirma();
        return {avisos_, duvidas};
    }

private:
    /// Titles from before there were identities have one of their own at each end. They are the same by what `Chave`
    /// says, and from now on by one identity. Gives what somebody has to look into.
    QStringList Reconhece(const TTitulosSemIdentidade& antigos) {
        const TTabelaTemporaria identidades(
            "identidades", "(chega bigint primary key, aqui bigint, de bigint, para bigint, key (aqui)) engine=MyISAM");
        const QStringList vivos{"recpag", "hstconta"};
        antigos.Reconhece();
        Reconhece(TituloProprio, TituloProprio, vivos, chegam_.Regra.Chave);
        // An agreement leaves a text of its own in the history of the titles that it replaces.
        Reconhece(TituloProprio, TituloProprio, vivos + QStringList{"hstcobra"},
                  {"documento", "cliente", "datadocumento", "datavencimento"});
        // Shares that came without their title.
        if (chegam_.SemIdentidades) Reconhece("tipolancamento='DISTRIBUIDO'", VaoJunto, vivos, chegam_.Regra.Chave);
        antigos.ReconheceExcluidos();

        const QStringList repetidos = chegam_.SemIdentidades ? antigos.TiraRepetidos() : QStringList();

        // An identity for life stays. Of two others the one that arrives does, so that the sender finds its title here
        // under that name from now on, whatever it corrects; but one made for this package is nobody's.
        GravaSql({"update identidades set para=if(chega<0 and (aqui>0 or ?),aqui,chega),de=if(para=chega,aqui,chega)",
                  chegam_.SemIdentidades ? TSql("true") : TSql("false")});
        const std::pair<QString, QStringList> colunas[] = {{chegam_.Tabela, {"id_titulo", "id_origem"}},
                                                           {"recpag", {"id_titulo", "id_origem"}},
                                                           {"hstconta", {"id_titulo", "id_origem"}},
                                                           {"hstcobra", {"id_titulo", "id_origem"}},
                                                           {"fatotitulo", {"id_titulo"}},
                                                           {"bordero", {"id_titulo"}}};
        if (!Existe("identidades", "true")) return repetidos;
        for (const auto& [tabela, daTabela] : colunas) {
            for (const QString& coluna : daTabela) {
                GravaSql({"update identidades i straight_join ? t on t.?=i.de set t.?=i.para", Identificador(tabela),
                          Identificador(coluna), Identificador(coluna)});
            }
        }
        if (chegam_.SemIdentidades) antigos.DataPagamentos();
        return repetidos;
    }

    void Reconhece(const TSql& quais, const TSql& daqui, const QStringList& tabelas, const QStringList& chave) {
        const TSql origem = chegam_.Origem;
        // Two that both have an identity for life are two titles.
        for (const auto& [chega, daqui1] : {std::pair(TSql("id_titulo<0"), TSql()), {"id_titulo>0", "id_titulo<0"}}) {
            TSql novos = TSql(chega).E(quais).E(chegam_.Regra.Entram).E(chegam_.Escopo.DaEmpresa());
            novos.E("id_titulo not in (select chega from identidades)");
            for (const TSql& tabela : {TSql("recpag"), TSql("hstconta"), TSql("hstcobra")})
                novos.E({"not exists (select 1 from ? daqui where daqui.id_titulo=?.id_titulo)", tabela, origem});
            if (!Existe(chegam_.Tabela, novos)) continue;
            std::vector<TCandidatos> candidatos;
            for (const QString& tabela : tabelas) {
                const TSql semGemeo{
                    "id_titulo not in (select aqui from identidades) and not exists (select 1 from ? la where "
                    "la.id_titulo=?.id_titulo)",
                    origem, Identificador(tabela)};
                candidatos.push_back({tabela, chegam_.Escopo.DaEmpresa().E(daqui).E(daqui1).E(semGemeo)});
            }
            if (std::ranges::none_of(candidatos, [](const TCandidatos& c) { return Existe(c.Tabela, c.Condicao); }))
                continue;
            const TPares pares({.Origem = chegam_.Tabela,
                                .Entram = novos,
                                .Daqui = candidatos,
                                .Chave = chave,
                                .Desempates = chegam_.AsQueTem({"datavencimento", "valorprevisto"}),
                                .Id = "id_titulo",
                                .IdVindo = "id_titulo"});
            GravaSql({"insert ignore into identidades (chega,aqui) select vindo,id from (?) p", TPares::Gemeos});
        }
    }

    /// By which versions are compared, as bytes.
    TSql Ordem() const {
        std::vector<TSql> conteudo;
        for (const QString& coluna : chegam_.AsQueTem(Conteudo))
            conteudo.push_back({"ifnull(?,'')", Identificador(coluna)});
        return {
            "cast(concat_ws('',convert(rpad(?,?,' ') using latin1),case ? when 'P' then 3 when 'D' then 1 when 'A' "
            "then 0 else 2 end,if(left(situacao,1) in ('R','X'),'',convert(rpad(coalesce(datahoraatualizado,''),?,' ') "
            "using latin1)),if(left(situacao,1) in ('R','X') or documentoauxiliar like "
            "'DT%{%','',convert(left(md5(concat_ws('|',?)),8) using latin1))) as binary)",
            MomentoDoPagamento,
            LarguraDoMomento,
            Letra,
            LarguraDoMomento,
            conteudo};
    }

    void Compara() {
        const TSql origem = chegam_.Origem;
        GravaSql(
            {"insert into versoes (recno,id_titulo,raiz,saldode,letra,versao,divisao,nossa) select "
             "recno,id_titulo,if(? and id_origem in (select id_titulo from "
             "?),id_origem,id_titulo),if(vinculo='S',id_origem,null),?,?,?,coalesce(?,0) or coalesce(situacao,'') like "
             "'X%' from ? where ?",
             VaoJunto, origem, Letra, Ordem(), Divisao, chegam_.Escopo.DaEmpresa(), origem, TFamilias::Tem});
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

        // Money to give back that got another party is a title of its own from then on, at whichever end.
        for (const char* tabela : {"recpag", "hstconta"}) {
            GravaSql(
                {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
                 "v.casa=?,v.letraaqui=?,v.versaoaqui=?,v.divisaoaqui=?,v.id=t.id_recpag,v.parte=coalesce(?,0) and "
                 "v.saldode is null,v.raiz=if(t.vinculo='S',v.id_titulo,v.raiz)",
                 Identificador(tabela), QString(tabela).left(1), Letra, Ordem(), Divisao, VaoJunto});
        }
        if (chegam_.Regra.ExcluiSoOsSeus) DeixaOsDeOutrasEmpresas();
        MantemOsRestaurados(origem);
        const auto encerrados = [](const TSql& tabela, const char* letra, const TSql& situacao) {
            GravaSql(
                {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set "
                 "v.letraaqui=?,v.versaoaqui=concat(rpad(coalesce(substring(?,2),''),?,' '),2) where v.casa is null",
                 tabela, QString(letra), situacao, LarguraDoMomento});
        };
        encerrados("hstcobra", "R", "t.situacao");
        encerrados("(select id_titulo,max(numero) numero from fatotitulo where fato='X' group by id_titulo)", "X",
                   "t.numero");
        IncluiOsDaMesmaDivida();
        if (chegam_.Regra.ExcluiSoOsSeus) AvisaDosQueNaoEntram();
        GravaSql(
            "update versoes set entra=if(versaoaqui is null,nossa,versao>versaoaqui and not parte) where "
            "raiz=id_titulo");
    }

    /// Whoever deleted titles by mistake, and restored the titles alone, has them again. The other end may have heard
    /// of that deletion, and repeats it: they return there too. What that end deleted itself stays so: only a deletion
    /// of here tells the title's company.
    static void MantemOsRestaurados(const TSql& origem) {
        const std::vector<qint64> restaurados =
            LeSql(
                {"select distinct v.id_titulo from versoes v straight_join ? o using (recno) straight_join fatotitulo "
                 "f on f.id_titulo=v.id_titulo and f.fato='X' and f.data=date(o.datahoraatualizado) and f.documento "
                 "is not null where v.letra='X' and v.casa is not null",
                 origem})
                .Inteiros();
        if (restaurados.empty()) return;
        Devolve(restaurados);
        GravaSql({"delete from versoes where id_titulo in (?)", restaurados});
    }

    /// They return to the other end, which deleted them.
    static void Devolve(const std::vector<qint64>& titulos) {
        for (const char* tabela : {"recpag", "hstconta"}) {
            GravaSql(
                {"update versoes v straight_join ? t on t.id_titulo=v.id_titulo set t.situacao=?,"
                 "t.datahoraatualizado=greatest(now(),coalesce(t.datahoraatualizado+interval 1 second,now())) where "
                 "v.versao>v.versaoaqui and v.id_titulo in (?)",
                 Identificador(tabela), SituacaoPosterior("t.situacao", "v.versao"), titulos});
        }
    }

    /// A branch that was opened in a copy of another installation's folder may have deleted there what was not its own.
    /// Some of it may have been given to the branch since, and returns there.
    void DeixaOsDeOutrasEmpresas() {
        std::vector<qint64> ficam, voltam;
        for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
            const TResultado alheios =
                LeSql({"select v.id_titulo,t.empresa=? from versoes v straight_join ? o using (recno) straight_join ? "
                       "t on t.id_titulo=v.id_titulo where v.letra='X' and o.documento>'' and o.documento<>? and "
                       "t.empresa>'' and (t.empresa=? or not exists (select 1 from recpag r where "
                       "r.id_origem=t.id_titulo and r.empresa=?) and "
                       "substring_index(coalesce(t.documentoauxiliar,''),'{',1) not in (select "
                       "substring_index(documentoauxiliar,'{',1) from recpag where documentoauxiliar like 'DT%' and "
                       "empresa=?))",
                       chegam_.Escopo.Empresa, chegam_.Origem, tabela, chegam_.Escopo.Empresa, chegam_.Escopo.Empresa,
                       chegam_.Escopo.Empresa, chegam_.Escopo.Empresa});
            for (const TLinha& alheio : alheios) {
                ficam.push_back(alheio[0].Inteiro());
                if (alheio[1].Inteiro()) voltam.push_back(alheio[0].Inteiro());
            }
        }
        if (!voltam.empty()) Devolve(voltam);
        if (ficam.empty()) return;
        GravaSql({"delete from versoes where id_titulo in (?)", ficam});
        // They are in each package of the next weeks.
        const qint64 novos =
            LeSql({"select count(*) from ? where id_titulo in (?) and datahoraatualizado>=coalesce(?,0)",
                   chegam_.Origem, ficam, chegam_.SabemosAte.Data})
                .Valor()
                .Inteiro();
        if (novos > 0) {
            avisos_ << "A filial [" + chegam_.Escopo.Empresa + "] excluiu " + QString::number(novos) +
                           " título(s) de outras empresas. Eles continuam aqui: se for o caso, exclua-os também.";
        }
    }

    /// People at a branch may work for another company without noticing: one that was opened in a copy of the head
    /// office's folder does so until somebody chooses its own.
    void AvisaDosQueNaoEntram() {
        const QStringList novos =
            LeSql(
                {"select o.documento from versoes v join ? o using (recno) where not v.nossa and v.versaoaqui is null "
                 "and v.raiz=v.id_titulo and v.id_titulo>0 and v.letra in ('A','P') and "
                 "o.datahoraatualizado>=coalesce(?,0) order by v.recno",
                 chegam_.Origem, chegam_.SabemosAte.Data})
                .Textos();
        if (novos.isEmpty()) return;
        avisos_ << "A filial [" + chegam_.Escopo.Empresa + "] lançou " + QString::number(novos.size()) +
                       " título(s) para outras empresas, e eles não entraram aqui: " + novos.mid(0, 10).join(", ") +
                       (novos.size() > 10 ? "..." : "") +
                       ". Se são da filial, troque lá a empresa deles e envie de novo.";
    }

    /// A title that is known here comes in although its company changed, and so do the parts of its split, the
    /// instalments of the agreement that took its place, what remained of it, and the bank's fee, interest and
    /// commissions, which have that company too. That money would be lost without them. One of another company brings
    /// the share that this company has in it.
    void IncluiOsDaMesmaDivida() {
        if (!Existe("versoes", "not nossa")) return;
        const TSql origem = chegam_.Origem;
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

    /// A split comes whole or not at all, at both ends. The titles that splits tie together, there and here, are one
    /// unit, and one side has the say over all of it: what it settled, and the parts. Both sides choose alike.
    void DecideDivisoes(const TTransacaoDeTitulos& transacao) {
        // What only one side split, or each in its own way. A split is the same when both know a part of it, even if
        // each has deleted another one.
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
        if (conflitos > 0) DecideUnidades(transacao);
        DecideEsvaziadas();
        DesarquivaDivisoes();
    }

    /// The side whose split took money that the other does not know of. Else a split gives way when one of the titles
    /// that it settled was paid, given back, deleted or renegotiated since; and of two splits the later one stands.
    void DecideUnidades(const TTransacaoDeTitulos& transacao) {
        const TTabelaTemporaria divididos("divididos",
                                          "(id_titulo bigint primary key, unidade bigint, origem bool, pago "
                                          "double(14,4), key (unidade)) engine=MyISAM");
        for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
            GravaSql(
                {"insert ignore into divididos select id_titulo,unidade,fim<>'',if(fim='{M}' or "
                 "coalesce(datapagamento,0)=0,0,valorreal) from (select distinct "
                 "unidade,fim,convert(concat(divisaoaqui,fim) using latin1) documentoauxiliar from versoes,(select '' "
                 "fim union select '{M}' union select '{M}$') fins where unidade is not null and divisaoaqui is not "
                 "null) d straight_join ? using (documentoauxiliar)",
                 tabela});
        }
        // More than the titles that it settled had been paid with, as far as the other side knows of that payment.
        const TSql origem = chegam_.Origem;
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
        const TTabelaTemporaria unidades(
            "unidades", {"(unidade bigint primary key) engine=MyISAM select unidade,pagala,pagaaqui,case when "
                         "pagala<>pagaaqui then pagala when la and aqui then maior when la then not velha else nova "
                         "end vence from (select u.*,l.unidade is not null pagala,a.unidade is not null pagaaqui from "
                         "(select unidade,max(letra='D') la,max(letraaqui='D') aqui,max(versao)>max(versaoaqui) "
                         "maior,max(versao>versaoaqui) nova,max(versao<versaoaqui) velha from versoes where unidade is "
                         "not null and letraaqui is not null and 'D' in (letra,letraaqui) group by unidade) u left "
                         "join (?) l using (unidade) left join (?) a on a.unidade=u.unidade) lados",
                         pagasLa, pagasAqui});
        GravaSql("update versoes v join unidades u using (unidade) set v.entra=u.vence where v.raiz=v.id_titulo");
        AvisaDosPagos();
        FicaComoAPosterior();

        JuntaAosQueCaem("select id_titulo from divididos join unidades using (unidade) where vence and not origem");
        // The other side may not know all that was split here.
        const auto soltos = LeSql(
                                "select id_titulo from divididos join unidades using (unidade) where vence and origem "
                                "and id_titulo not in (select id_titulo from versoes)")
                                .Inteiros();
        if (soltos.empty()) return;
        TrazDoHistorico(soltos);
        DevolveOrigens(transacao, soltos);
    }

    /// Where one side has the say though the other's version of a title was the greater one, it is so no longer: a late
    /// package changes nothing, nor does another installation's.
    void FicaComoAPosterior() {
        const auto carimba = [](const TSql& tabela, const char* coluna, const TSql& quais, const char* outra) {
            const TSql situacao = Identificador("t." + QString(coluna));
            GravaSql(
                {"update versoes v join unidades u using (unidade) straight_join ? t on ? set ?=? where "
                 "v.raiz=v.id_titulo",
                 tabela, quais, situacao, SituacaoPosterior(situacao, Identificador("v." + QString(outra)))});
        };
        carimba(chegam_.Origem, "situacao", "u.vence and v.versao<v.versaoaqui and t.recno=v.recno", "versaoaqui");
        const TSql daqui = "not u.vence and v.versao>v.versaoaqui and t.id_titulo=v.id_titulo";
        for (const char* tabela : {"recpag", "hstconta", "hstcobra"})
            carimba(Identificador(QString(tabela)), "situacao", daqui, "versao");
        carimba("fatotitulo", "numero", daqui + " and t.fato='X'", "versao");
    }

    static void TrazDoHistorico(const std::vector<qint64>& titulos) {
        const TSql comOsSeus{"id_titulo in (?) or id_origem in (?) and ?", titulos, titulos, VaoJunto};
        if (Existe("hstconta", comOsSeus))
            MoveRegistros({.Origem = "hstconta", .Destino = "recpag", .Condicao = comOsSeus});
    }

    /// An archived split of which a part was written since does not stay in the history, nor does any of it. The part
    /// may have been deleted here before that.
    void DesarquivaDivisoes() {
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

    /// By what the titles of those splits are found.
    static QStringList ComAsOrigens(const QStringList& numeros) {
        QStringList referencias = numeros;
        for (const QString& numero : numeros) referencias << numero + "{M}" << numero + "{M}$";
        return referencias;
    }

    /// What a split settled goes with its last part, even when each side deleted another one.
    void DecideEsvaziadas() {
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
        caem_.insert(caem_.end(), caem.begin(), caem.end());
    }

    /// Of two payments of one debt only one stays.
    void AvisaDosPagos() {
        const auto avisa = [&](const QString& tabela, const TSql& quais) {
            Avisa(tabela, LeSql(quais).Inteiros(),
                  "na outra instalação foi distribuído, e pago em partes. Ficaram as partes: confira se o pagamento é "
                  "o mesmo.");
        };
        const TSql daqui =
            "select id_titulo from versoes v join unidades using (unidade) where vence and letraaqui='P' and "
            "divisaoaqui is null and versaoaqui>versao union select id_titulo from divididos join unidades using "
            "(unidade) where vence and pagaaqui and not origem and pago>0";
        for (const char* tabela : {"recpag", "hstconta"}) avisa(tabela, daqui);
        avisa(chegam_.Tabela,
              "select id_titulo from versoes v join unidades using (unidade) where not vence and letra='P' and "
              "if(divisao is null,versao>versaoaqui,pagala)");
        // The parts that were paid stay beside what took the place of the whole.
        Avisa("recpag",
              LeSql("select id_titulo from divididos join unidades using (unidade) where not vence and not origem and "
                    "pago>0 and unidade in (select unidade from versoes where letra='R' and letraaqui='D' and "
                    "versao>versaoaqui)")
                  .Inteiros(),
              FimDoRenegociado);
    }

    /// What remained of a title when it was paid in part goes with that payment. The title may itself come
    /// with another, such as an excess to be given back.
    void DecideSaldos() {
        const TSql outroMomento{"left(t.versao,?)<>left(t.versaoaqui,?)", LarguraDoMomento, LarguraDoMomento};
        GravaSql(
            {"update versoes s join versoes t on t.id_titulo=s.saldode join versoes r on r.id_titulo=t.raiz set "
             "s.entra=false where s.versaoaqui is null and s.letra='A' and not r.entra and (? or t.unidade is not null "
             "and t.versaoaqui is null)",
             outroMomento});
        if (chegam_.SemIdentidades) return;
        JuntaAosQueCaem(
            {"select s.id_titulo from versoes t join versoes r on r.id_titulo=t.raiz straight_join recpag s on "
             "s.id_origem=t.id_titulo where r.entra and ? and s.vinculo='S' and coalesce(s.datapagamento,0)=0",
             outroMomento});
    }

    /// Both ends may have read the return that paid a title, and then only one payment stays, or none if one end took
    /// it back. What the other one brought goes with it if the same was posted beside the one that stays, or if that is
    /// the larger one, and has the interest.
    void DecideEncargosDoBanco() {
        const TSql pagos{"letra in ('P','A') and letraaqui in ('P','A') and left(versao,?)<>left(versaoaqui,?)",
                         LarguraDoMomento, LarguraDoMomento};
        if (chegam_.SemIdentidades || !Existe("versoes", pagos)) return;
        const TSql origem = chegam_.Origem;
        const QStringList juros = CodigosDaFamilia(TFamiliaTitulo::Receber);
        const auto pagoEm = [](const char* tabela) {
            return TSql{"(select max(valorreal) from ? t where t.id_titulo=v.id_titulo)", Identificador(tabela)};
        };
        const TSql titulos{
            "select v.id_titulo,letra=letraaqui and if(entra,1,-1)*(o.valorreal-coalesce(?,?))>0.005 comjuros from "
            "versoes v straight_join ? o using (recno) where ?",
            pagoEm("recpag"), pagoEm("hstconta"), origem, pagos};
        const TSql mesmos{"(c.tipo in (?))=(d.tipo in (?))", juros, juros};
        const auto temAqui = [&](const char* tabela) {
            return TSql{
                "exists (select 1 from ? d where d.id_origem=t.id_titulo and d.vinculo='B' and ? and d.id_titulo not "
                "in (select id_titulo from versoes))",
                Identificador(tabela), mesmos};
        };
        GravaSql(
            {"update (? and not entra) t straight_join ? c on c.id_origem=t.id_titulo and c.vinculo='B' straight_join "
             "versoes b on b.recno=c.recno set b.entra=false where b.versaoaqui is null and (comjuros and c.tipo in "
             "(?) or ? or ?)",
             titulos, origem, juros, temAqui("recpag"), temAqui("hstconta")});
        for (const char* tabela : {"recpag", "hstconta"}) {
            JuntaAosQueCaem(
                {"select d.id_titulo from (? and entra) t straight_join ? d on d.id_origem=t.id_titulo and "
                 "d.vinculo='B' where comjuros and d.tipo in (?) or exists (select 1 from ? c join versoes b on "
                 "b.recno=c.recno where c.id_origem=t.id_titulo and c.vinculo='B' and ? and b.versaoaqui is null)",
                 titulos, Identificador(tabela), juros, origem, mesmos});
        }
    }

    void JuntaAosQueCaem(const TSql& titulos) {
        const auto novos = LeSql({"select id_titulo from (?) t where id_titulo not in (select id_titulo from versoes "
                                  "where entra or letra<>'X')",
                                  titulos})
                               .Inteiros();
        caem_.insert(caem_.end(), novos.begin(), novos.end());
    }

    /// For each title "pago em ... com ...", or in which state else it stays, from that table.
    void Avisa(const QString& tabela, const std::vector<qint64>& identidades, const QString& fim) {
        if (identidades.empty()) return;
        const TSql daConta = chegam_.AsQueTem({"clienteconta"}).isEmpty() ? TSql("''") : TSql("clienteconta");
        for (const TLinha& t :
             LeSql({"select documento,cliente,datapagamento,valorreal,? from ? where id_titulo in (?)", daConta,
                    Identificador(tabela), identidades})) {
            const QString conta = t[4].Texto();
            const QString pagamento = "foi pago em " + Texto(t[2].Data()) + " com " + Formatada(t[3].Moeda()) +
                                      (conta.isEmpty() ? "" : " na conta " + conta);
            avisos_ << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] " +
                           (t[2].Data().Vazia() ? "voltou a ficar em aberto" : pagamento) + ", e " + fim;
        }
    }

    void AvisaDosRenegociados() {
        const auto pagos = [](const TSql& quais) {
            return LeSql({"select id_titulo from versoes where raiz=id_titulo and ?", quais}).Inteiros();
        };
        Avisa(chegam_.Tabela,
              pagos("entra and (letra in ('A','P') and letraaqui='R' or letra='P' and unidade in (select unidade from "
                    "versoes where letra='D' and letraaqui='R'))"),
              FimDoRenegociado);
        Avisa("recpag", pagos("not entra and letra='R' and letraaqui in ('A','P')"), FimDoRenegociado);
        for (const TLinha& t :
             LeSql({"select distinct r.documento,r.cliente,v.letraaqui='X' from versoes v straight_join ? r using "
                    "(recno) where v.letra='R' and v.letraaqui in ('R','X') and (r.cliente,?) in (select p.cliente,? "
                    "from versoes n straight_join ? p using (recno) where n.entra and n.versaoaqui is null and n.letra "
                    "in ('A','P') and p.documento like 'CO-%')",
                    chegam_.Origem, NumeroDoAcordo, NumeroDaParcela, chegam_.Origem})) {
            avisos_ << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi " +
                           (t[2].Inteiro() != 0
                                ? "excluído aqui, e parcelado na outra instalação. Ficou o parcelamento: se o título "
                                  "foi lançado de novo, exclua o novo."
                                : "parcelado nas duas instalações. Ficaram os dois parcelamentos: combine com a outra "
                                  "qual vale, e exclua as parcelas do outro.");
        }
    }

    /// Whoever deleted a title that stays may have posted it anew.
    void AvisaDosExcluidosLa() {
        const auto avisa = [&](const QString& tabela, const TSql& quais) {
            Avisa(tabela,
                  LeSql({"select id_titulo from versoes where raiz=id_titulo and unidade is null and ?", quais})
                      .Inteiros(),
                  "na outra instalação foi excluído. Ele ficou: se foi lançado de novo, exclua o novo.");
        };
        avisa(chegam_.Tabela, "entra and letra in ('A','P') and letraaqui='X'");
        // A card's fee or an excess that was deleted alone is not in what comes in with its title.
        for (const char* tabela : {"recpag", "hstconta"}) {
            avisa(tabela, {"not entra and letra='X' and letraaqui in ('A','P') and not exists (select 1 from ? p join "
                           "versoes t on t.id_titulo=p.id_origem where versoes.parte and p.id_titulo=versoes.id_titulo "
                           "and t.entra)",
                           Identificador(QString(tabela))});
        }
    }

    /// Both ends may have written of a title before one heard of the other. What the version that gives way had
    /// corrected shows nowhere any more, and nobody would know that more was owed, or by somebody else. One that came
    /// from the end whose version stays is only what that one had before.
    void AvisaDosCorrigidos() {
        if (!chegam_.Captura.Mudancas) return;
        const auto avisa = [&](const QString& daqui, const TSql& quais, const TSql& la, const TSql& aqui,
                               const TSql& veioPor, TDataHora sabido) {
            if (sabido.Vazia()) return;
            // What a card keeps may have been taken off at one end only. Titles that an agreement replaced have no such
            // column.
            const TSql comTaxa = daqui == "hstcobra" ? TSql("0") : TSql("coalesce(fica.valorcomtaxa,0)");
            for (const TLinha& t : LeSql(
                     {"select if(v.entra,v.letra,v.letraaqui),fica.documento,fica.cliente,if(cede.valorprevisto not in "
                      "(coalesce(cede.valororiginal,0),fica.valorprevisto) and coalesce(nullif(cede.valorcomtaxa,0),"
                      "cede.valorprevisto) not in (fica.valorprevisto,coalesce(fica.valorreal,0),?),cede.valorprevisto,"
                      "null),if(coalesce(cede.cliente,'')<>coalesce(fica.cliente,''),cede.cliente,null),"
                      "if(cede.datavencimento<>coalesce(cede.datacompetencia,0) and not "
                      "cede.datavencimento<=>fica.datavencimento,cede.datavencimento,null) from versoes v "
                      "straight_join ? ? using (recno) straight_join ? ? on ?.id_titulo=v.id_titulo where "
                      "v.raiz=v.id_titulo and v.versao<>v.versaoaqui and ? and cede.datahoraatualizado>?+? and not "
                      "?<=>?",
                      comTaxa, chegam_.Origem, la, Identificador(daqui), aqui, aqui, quais, sabido, SemCorrecao,
                      veioPor, chegam_.Escopo.Empresa})) {
                const QString feito = t[0].Texto();
                QStringList tinha;
                if (!t[3].Nulo()) tinha << "o valor de " + Formatada(t[3].Moeda());
                if (!t[4].Nulo()) tinha << "o nome [" + t[4].Texto() + "]";
                if (!t[5].Nulo() && feito == "A") tinha << "o vencimento em " + Texto(t[5].Data());
                if (tinha.isEmpty()) continue;
                avisos_ << "O título [" + t[1].Texto() + "] de [" + t[2].Texto() + "] foi " +
                               (feito == "P"   ? "pago numa instalação e corrigido na outra"
                                : feito == "R" ? "renegociado numa instalação e corrigido na outra"
                                : feito == "D" ? "distribuído numa instalação e corrigido na outra"
                                               : "corrigido nas duas instalações") +
                               ", antes de uma saber da outra. A versão que não ficou tinha " + tinha.join(", ") +
                               ": confira.";
            }
        };
        avisa("recpag", "v.entra and v.letra<>'X' and v.letraaqui='A'", "fica", "cede",
              VersaoVeioPor("cede", "fatotitulo"), chegam_.SabemAte);
        for (const char* tabela : {"recpag", "hstconta", "hstcobra"})
            avisa(tabela, "not v.entra and v.letra='A' and v.letraaqui<>'X'", "cede", "fica", "cede.veiopor",
                  chegam_.SabemosAte);
    }

    /// Since they last heard of each other, both ends may have been paid, or one paid and the other undone a payment of
    /// its own. Only the later of these stays, so a payment that gives way is named, unless both posted the same one.
    void AvisaDosDoisPagamentos() {
        if (!chegam_.Captura.Mudancas) return;
        const TDataHora sabido = std::max(chegam_.SabemAte, chegam_.SabemosAte);
        if (sabido.Vazia()) return;
        // A moment further ahead is from when a clock was wrong, and tells nothing.
        const auto avisa = [&](const QString& tabela, const QString& daqui, const TSql& cede) {
            Avisa(
                tabela,
                LeSql({"select v.id_titulo from versoes v straight_join ? o using (recno) straight_join ? t on "
                       "t.id_titulo=v.id_titulo where v.raiz=v.id_titulo and v.unidade is null and ? and "
                       "least(left(v.versao,?),left(v.versaoaqui,?))>? and greatest(v.versao,v.versaoaqui)<cast(now()+"
                       "interval 1 day as char) and not (o.datapagamento<=>t.datapagamento and "
                       "o.valorreal<=>t.valorreal and coalesce(o.clienteconta,'')=coalesce(t.clienteconta,''))",
                       chegam_.Origem, Identificador(daqui), cede, LarguraDoMomento, LarguraDoMomento,
                       ParaQt(sabido.Iso())})
                    .Inteiros(),
                "também recebido ou estornado na outra instalação, antes de uma saber da outra. Ficou o que foi feito "
                "por último: se esse valor também foi pago, lance-o de novo.");
        };
        for (const char* tabela : {"recpag", "hstconta"}) {
            avisa(tabela, tabela, "v.entra and v.letraaqui='P' and v.letra in ('A','P')");
            avisa(chegam_.Tabela, tabela, "not v.entra and v.letra='P' and v.letraaqui in ('A','P')");
        }
    }

    /// Somebody may have restored the backup to have them back. If it was the titles alone, the same deletion is still
    /// remembered here.
    void AvisaDosExcluidosDeNovo() {
        TSql deNovo{
            "exists (select 1 from ? o join fatotitulo f using (id_titulo) where o.recno=v.recno and f.fato='X' and "
            "f.data=date(o.datahoraatualizado))",
            chegam_.Origem};
        if (chegam_.Captura.Mudancas && VoltouAUmBackup(chegam_.Escopo.Empresa, *chegam_.Captura.Mudancas))
            deNovo = "true";
        QStringList excluidos;
        for (const char* tabela : {"recpag", "hstconta"}) {
            excluidos +=
                LeSql({"select concat_ws(' de ',t.documento,t.cliente) from versoes v straight_join ? t using "
                       "(id_titulo) where v.entra and v.letra='X' and v.raiz=v.id_titulo and ? order by t.recno",
                       Identificador(QString(tabela)), deNovo})
                    .Textos();
        }
        if (excluidos.isEmpty()) return;
        avisos_ << "Saíram daqui " + QString::number(excluidos.size()) +
                       " título(s) que tinham sido excluídos depois do backup restaurado: " +
                       excluidos.mid(0, 10).join(", ") + (excluidos.size() > 10 ? "..." : "") +
                       ". Se o backup era para recuperá-los, lance-os de novo.";
    }

    /// Each end may have given a seller his commission on a title before it heard of the other's. By his name the
    /// server would read all that he ever had, for each of them.
    void AvisaDasComissoes() {
        const auto outra = [](const TSql& tabela) {
            return TSql{
                "exists (select 1 from ? t force index (id_origem) where t.id_origem=c.id_origem and t.vinculo='C' and "
                "t.cliente=c.cliente and t.id_titulo<>c.id_titulo)",
                tabela};
        };
        for (const TLinha& c : LeSql({"select distinct c.cliente,c.documento from ? c straight_join versoes v using "
                                      "(recno) where v.entra and v.versaoaqui is null and c.vinculo='C' and (? or ?)",
                                      chegam_.Origem, outra("recpag"), outra("hstconta")})) {
            avisos_ << "[" + c[0].Texto() + "] tem duas comissões sobre [" + c[1].Texto() +
                           "], uma de cada instalação: confira, e exclua uma delas.";
        }
    }

    /// Each end may have posted what remained to be paid of a title, before it heard of the other's.
    void AvisaDosRestos() {
        const QStringList receber = CodigosDaFamilia(TFamiliaTitulo::Receber);
        for (const TLinha& resto : LeSql(
                 {"select distinct s.cliente,s.documento from ? o straight_join versoes v using (recno) straight_join "
                  "recpag s on s.id_origem=o.id_origem and s.vinculo='S' where v.entra and v.versaoaqui is null and "
                  "o.vinculo='S' and o.tipo in (?) and s.tipo in (?) and s.id_titulo not in (select id_titulo from "
                  "versoes)",
                  chegam_.Origem, receber, receber})) {
            avisos_ << "O que faltava pagar de [" + resto[0].Texto() + "] foi lançado em cada instalação, como [" +
                           resto[1].Texto() + "]: confira, e exclua um dos dois.";
        }
    }

    void Grava(const TTransacaoDeTitulos& transacao) {
        GravaSql(
            "update versoes set destino=case letra when 'R' then 'c' when 'X' then null else 'h' end where "
            "raiz=id_titulo and (letra in ('R','X') or casa='h' and letra in ('P','D'))");
        // Money that is still to be given back stays behind when its title is archived.
        GravaSql(
            "update versoes v join versoes t on t.id_titulo=v.raiz set v.entra=t.entra,v.destino=if(t.destino='h' and "
            "v.letra='A','r',t.destino) where v.raiz<>v.id_titulo");
        NumeraLinhas(TcDb->Rede, "versoes", "id", "id is null and entra", ProximoIdTitulo(transacao) - 1);

        const TTabelaTemporaria saem(
            "saem", "(id_titulo bigint primary key) engine=MyISAM select id_titulo from versoes where entra");
        // An older installation may send a title without its shares: those of here then follow it.
        std::optional<TAcompanhamento> familia;
        if (chegam_.SemIdentidades) {
            familia.emplace(transacao,
                            LeSql("select id_titulo from versoes v where entra and raiz=id_titulo and not exists "
                                  "(select 1 from versoes p where p.raiz=v.id_titulo and p.id_titulo<>v.raiz)")
                                .Inteiros());
        }
        GravaSql({"delete from fatotitulo where fato in ('X',?) and id_titulo in (select id_titulo from saem)",
                  LetraDe(TFato::Recebido)});
        if (const TDataHora sabido = chegam_.SabemAte; !sabido.Vazia()) {
            GravaSql(
                {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select o.id_titulo,?,0,"
                 "o.datahoraatualizado,? from versoes v straight_join ? o using (recno) where v.entra and "
                 "v.raiz=v.id_titulo and v.letra='A' and o.datahoraatualizado>?+?",
                 LetraDe(TFato::Recebido), chegam_.Escopo.Empresa, chegam_.Origem, sabido, SemCorrecao});
        }
        // What a title had before it was split here says nothing of the split that comes in its place.
        GravaSql(
            "delete f from versoes v straight_join fatotitulo f on f.id_titulo=v.id_titulo and f.fato='D' where "
            "v.entra "
            "and v.letra='D' and v.unidade is not null");
        GravaSql(
            {"insert into fatotitulo (id_titulo,fato,data,numero) select "
             "t.id_titulo,'X',date(datahoraatualizado),concat('A',substring(situacao,2)) from versoes v straight_join "
             "? t using (recno) where v.entra and v.letra='X'",
             chegam_.Origem});
        AnotaExclusao(transacao, caem_);
        std::vector<TSql> linhas;
        for (const qint64 titulo : caem_) linhas.push_back({"(?)", titulo});
        if (!linhas.empty()) GravaSql({"insert ignore into saem values ?", linhas});
        for (int nivel = 0; nivel < 2; ++nivel) {
            for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
                GravaSql(
                    {"insert ignore into saem select t.id_titulo from saem s straight_join ? t on "
                     "t.id_origem=s.id_titulo where ? and t.id_titulo not in (select id_titulo from versoes where "
                     "saldode is not null and not entra) and ?",
                     tabela, VaoJunto,
                     chegam_.SemIdentidades
                         ? TSql("exists (select 1 from versoes p where p.raiz=s.id_titulo and p.id_titulo<>p.raiz)")
                         : TSql("true")});
            }
        }

        const TGrupos grupos(chegam_.Tabela, "recno in (select recno from versoes where entra)");
        // Lists that are open at a workstation, and the activities about a title, know it by its `recno`.
        TTraslado vivos{.Origem = chegam_.Tabela, .Identidade = "id_titulo", .Andamento = andamento_};
        vivos.Trocas["id_recpag"] = {"(select id from versoes where versoes.recno=?.recno)", chegam_.Origem};
        vivos.Trocas["documentoauxiliar"] = grupos.Referencia();
        // A mark belongs to whoever was working at the other installation.
        if (!chegam_.AsQueTem({"anexado"}).isEmpty()) vivos.Trocas["anexado"] = "if(anexado='Z','',anexado)";
        TTraslado renegociados{.Origem = chegam_.Tabela, .Trocas = {{"situacao", "concat('A',substring(situacao,2))"}}};
        for (auto& [tabela, casa, traslado] :
             {std::tuple("recpag", "r", &vivos), {"hstconta", "h", &vivos}, {"hstcobra", "c", &renegociados}}) {
            const TSql antigos = "id_titulo in (select id_titulo from saem)";
            traslado->Destino = tabela;
            const TSql destes{"entra and destino=?", QString(casa)};
            traslado->Condicao = {"recno in (select recno from versoes where ?)", destes};
            if (Existe("versoes", destes) || Existe(tabela, antigos)) SubstituiRegistros(*traslado, antigos);
        }
        if (!chegam_.AsQueTem({"custodia"}).isEmpty()) {
            GravaSql(
                {"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) select "
                 "id_titulo,'C',0,'',datapagamento,valorreal from ? t where custodia='S' and recno in (select recno "
                 "from versoes where entra) and not exists (select 1 from fatotitulo f where f.id_titulo=t.id_titulo "
                 "and f.fato='C' and f.data=t.datapagamento and f.valor=t.valorreal)",
                 chegam_.Origem});
        }
        AnotaAtividades();
        RetomaParcelas(transacao, "select id_titulo from versoes where entra");
        if (familia) familia->Conclui();
        // What a split settled adds up to its parts, whichever of them came, went or changed.
        const QStringList numeros =
            LeSql(
                "select divisaoaqui from versoes where entra and divisaoaqui is not null union select "
                "substring_index(documentoauxiliar,'{',1) from recpag where documentoauxiliar like 'DT%' and id_titulo "
                "in (select id_titulo from versoes where entra)")
                .Textos();
        const TAcompanhamento divisoes(
            transacao, LeSql({"select id_titulo from recpag where documentoauxiliar in (?)", numeros}).Inteiros());
        divisoes.Conclui();
    }

    /// Activities do not travel, and have the numbers of others here. But what the other end got from here may come
    /// back after a restored backup, and then bills one of here, unless another one has got its number since.
    void AnotaAtividades() const {
        const TSql origem = chegam_.Origem;
        const TSql numero = "substring_index(t.atividade,'-F',1)";
        TSql daqui = TSql("t.defora='S'").E(chegam_.Escopo.DaEmpresa());
        for (const TSql& tabela : {TSql("atendcli"), TSql("concluid")}) {
            daqui.E(
                {"not exists (select 1 from ? a where a.numero=? and date(a.inicio)>t.datadocumento)", tabela, numero});
        }
        const TSql novos = "recno in (select recno from versoes where entra and versaoaqui is null)";
        GravaSql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,?,0,? from ? t where ?",
                  LetraDe(TFato::Cobranca), numero, origem, TSql(novos).E("coalesce(vinculo,'')=''").E(daqui)});
        GravaSql(
            {"insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,?,0,if(documento like "
             "'AT-%',left(documento,30),atividade) from ? t where ?",
             LetraDe(TFato::DeFora), origem,
             TSql(novos).E("(documento like 'AT-%' or atividade>'')").E({"not coalesce(?,false)", daqui})});
    }

    const TTitulosQueChegam chegam_;
    const std::function<void(qint64, qint64)>& andamento_;
    /// The titles of this installation that go without another version.
    std::vector<qint64> caem_;
    QStringList avisos_;
};

}  // namespace

TSql VersaoVeioPor(const QString& titulo, const TSql& fatos) {
    return {
        "(select f.documento from ? f where f.id_titulo=? and f.fato=? and ?<=cast(f.numero as datetime)+? limit 1)",
        fatos,
        Identificador(titulo + ".id_titulo"),
        LetraDe(TFato::Recebido),
        Identificador(titulo + ".datahoraatualizado"),
        SemCorrecao};
}

TTitulosFundidos FundeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                              const std::function<void(qint64, qint64)>& andamento) {
    for (const char* tabela : {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero", "atendcli", "concluid"})
        TemNaRede(tabela);
    return TFusaoDeTitulos(captura, regra, escopo, andamento).Funde();
}

}  // namespace torvic
