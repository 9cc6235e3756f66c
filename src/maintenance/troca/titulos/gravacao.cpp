/*
 * Puts the versions that were chosen to come in into the tables where they belong, and takes out
 * what they replace. The table `versoes` says which titles enter and where they go, and `saem`
 * collects the titles whose old rows must leave. Facts are renewed and deletions noted first, then
 * the rows are exchanged, and only after that are custody, accounts, instalments and split totals
 * brought up to date from the new rows. The order in GravaTitulos matters, as each step reads what
 * the ones before it left.
 */
#include "maintenance/troca/titulos/gravacao.h"

#include "common/titulos/anotacoes.h"
#include "common/titulos/bordero.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/schema/reparos.h"
#include "maintenance/troca/titulos/grupos.h"
#include "maintenance/troca/titulos/noticias.h"

namespace torvic {
namespace {

// The letters of `destino` are those that Substitui looks for: r for recpag, h for hstconta, c for
// hstcobra. A deleted title gets null and so is written nowhere, while its old rows still leave.
// Titles are settled before their shares, which copy `entra` and `destino` from them.
void EscolheDestinos(const TTransacaoDeTitulos& transacao) {
    GravaSql(
        "update versoes set destino=case letra when 'R' then 'c' when 'X' then null else 'h' end where "
        "raiz=id_titulo and (letra in ('R','X') or casa='h' and letra in ('P','D'))");
    // Money that is still to be given back stays behind when its title is archived.
    GravaSql(
        "update versoes v join versoes t on t.id_titulo=v.raiz set v.entra=t.entra,v.destino=if(t.destino='h' and "
        "v.letra='A','r',t.destino) where v.raiz<>v.id_titulo");
    // Only rows that enter and have no `id` yet get a new one, so this has to wait until the
    // shares have their `entra`.
    NumeraLinhas(TcDb->Rede, "versoes", "id", "id is null and entra", ProximoIdTitulo(transacao) - 1);
}

/// What is remembered of the titles that get another version.
void RenovaFatos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam) {
    // The old facts go before AnotaRecebidos writes new ones, which this would otherwise delete
    // again. An arriving deletion leaves no row, so its date and situation are kept in a fact X.
    GravaSql({"delete from fatotitulo where fato in ('X',?) and id_titulo in (select id_titulo from saem)",
              LetraDe(TFato::Recebido)});
    AnotaRecebidos(transacao, chegam);
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,data,numero) select "
         "t.id_titulo,'X',date(datahoraatualizado),concat('A',substring(situacao,2)) from versoes v straight_join "
         "? t using (recno) where v.entra and v.letra='X'",
         chegam.Origem});
}

/// Adds them to `saem`, and whatever goes with any title there.
void SaemTambem(const std::vector<qint64>& titulos, bool semIdentidades) {
    std::vector<TSql> linhas;
    for (const qint64 titulo : titulos) linhas.push_back({"(?)", titulo});
    if (!linhas.empty()) GravaSql({"insert ignore into saem values ?", linhas});
    // A title may have come without its shares.
    const TSql comOsSeus =
        semIdentidades ? TSql("exists (select 1 from versoes p where p.raiz=s.id_titulo and p.id_titulo<>p.raiz)")
                       : TSql("true");
    // Two rounds reach what hangs on a title and what hangs on that in turn. A row with `saldode`
    // that does not enter stays, even if its title leaves.
    for (int nivel = 0; nivel < 2; ++nivel) {
        for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
            GravaSql(
                {"insert ignore into saem select t.id_titulo from saem s straight_join ? t on "
                 "t.id_origem=s.id_titulo where ? and t.id_titulo not in (select id_titulo from versoes where "
                 "saldode is not null and not entra) and ?",
                 tabela, VaoJunto, comOsSeus});
        }
    }
}

// Exchanges the rows table by table: those in `saem` go out and those with the matching `destino`
// come in.
void Substitui(const TTitulosQueChegam& chegam, const std::function<void(qint64, qint64)>& andamento) {
    const TGrupos grupos(chegam.Tabela, "recno in (select recno from versoes where entra)");
    // Lists that are open at a workstation, and the activities about a title, know it by its `recno`.
    TTraslado vivos{.Origem = chegam.Tabela, .Identidade = "id_titulo", .Andamento = andamento};
    // The `id` of `versoes` takes the place of the `recno` that the row had at the other end.
    vivos.Trocas["id_recpag"] = {"(select id from versoes where versoes.recno=?.recno)", chegam.Origem};
    vivos.Trocas["documentoauxiliar"] = grupos.Referencia();
    // A mark belongs to whoever was working at the other installation.
    if (!chegam.AsQueTem({"anexado"}).isEmpty()) vivos.Trocas["anexado"] = "if(anexado='Z','',anexado)";
    TTraslado renegociados{.Origem = chegam.Tabela, .Trocas = {{"situacao", "concat('A',substring(situacao,2))"}}};
    for (auto& [tabela, destino, traslado] :
         {std::tuple("recpag", "r", &vivos), {"hstconta", "h", &vivos}, {"hstcobra", "c", &renegociados}}) {
        const TSql antigos = "id_titulo in (select id_titulo from saem)";
        traslado->Destino = tabela;
        const TSql destes{"entra and destino=?", QString(destino)};
        traslado->Condicao = {"recno in (select recno from versoes where ?)", destes};
        // A table to which nothing goes may still hold old rows, as when a title moves from recpag
        // to the history. Without the second test it would be in both.
        if (Existe("versoes", destes) || Existe(tabela, antigos)) SubstituiRegistros(*traslado, antigos);
    }
}

// A fact with the same day and value is not written again, so a title that arrives repeatedly
// keeps one for each payment.
void AnotaCustodias(const TTitulosQueChegam& chegam) {
    if (chegam.AsQueTem({"custodia"}).isEmpty()) return;
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) select "
         "id_titulo,'C',0,'',datapagamento,valorreal from ? t where custodia='S' and recno in (select recno "
         "from versoes where entra) and not exists (select 1 from fatotitulo f where f.id_titulo=t.id_titulo "
         "and f.fato='C' and f.data=t.datapagamento and f.valor=t.valorreal)",
         chegam.Origem});
}

/// Both ends know of the same move from now on.
void AnotaContas(const TTitulosQueChegam& chegam) {
    if (!chegam.ContasContadas) return;
    // The former note goes even if the arriving title has no `contadesde`, and then none takes its
    // place.
    GravaSql(
        {"delete f from versoes v straight_join fatotitulo f using (id_titulo) where v.entra and f.fato=? and "
         "f.documento=?",
         LetraDe(TFato::Anotacao), ColunaDaConta});
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,documento) select id_titulo,?,0,contadesde,"
         "date(contadesde),? from ? where contadesde>'' and recno in (select recno from versoes where entra)",
         LetraDe(TFato::Anotacao), ColunaDaConta, chegam.Origem});
}

/// What a split settled adds up to its parts, whichever of them came, went or changed.
void SomaDivisoes(const TTransacaoDeTitulos& transacao) {
    // Both sources are needed: `divisaoaqui` knows the splits that a title belonged to here, even
    // if it has just been deleted, and recpag those that it belongs to now. A title with DT7{M}
    // leads to DT7, whose parts are then followed.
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

}  // namespace

// Expects `entra` to be decided for the titles, and the former rows to be still in their tables.
void GravaTitulos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, const TVersoes& versoes,
                  const std::function<void(qint64, qint64)>& andamento) {
    // This also settles `entra` for the shares, which `saem` is filled from right after.
    EscolheDestinos(transacao);
    const TTabelaTemporaria saem(
        "saem", "(id_titulo bigint primary key) engine=MyISAM select id_titulo from versoes where entra");
    // An older installation may send a title without its shares: those of here then follow it.
    std::optional<TAcompanhamento> familia;
    if (chegam.SemIdentidades) {
        // Begun while the old rows are here and concluded after the new ones are in, so that it
        // spans the change.
        familia.emplace(transacao,
                        LeSql("select id_titulo from versoes v where entra and raiz=id_titulo and not exists "
                              "(select 1 from versoes p where p.raiz=v.id_titulo and p.id_titulo<>v.raiz)")
                            .Inteiros());
    }
    // At this point `saem` has only the titles that come in. After SaemTambem it would also take
    // the facts of those that merely fall.
    RenovaFatos(transacao, chegam);
    AnotaExclusao(transacao, versoes.Caem);
    SaemTambem(versoes.Caem, chegam.SemIdentidades);
    Substitui(chegam, andamento);
    AnotaCustodias(chegam);
    AnotaContas(chegam);
    // From here on the new rows are read, so none of this may move before Substitui.
    AcompanhaParcelas(transacao, "select id_titulo from versoes where entra");
    if (familia) familia->Conclui();
    SomaDivisoes(transacao);
}

}  // namespace torvic
