/*
 * Settles what happens to the titles that hang on a payment when the two ends have different
 * versions of it. Both functions need `entra` decided for the paid titles in `versoes`. They clear
 * it for dependents that arrive with the losing version, and hand those of here to `TambemCaem`
 * when the arriving version wins.
 */
#include "maintenance/troca/titulos/pagamentos.h"

#include "common/titulos/tipo.h"
#include "db/acesso/pesquisa.h"

namespace torvic {

void DecideSaldos(const TTitulosQueChegam& chegam, TVersoes& versoes) {
    // Only the leading part of a version, its moment, is compared. Equal moments are no conflict
    // between two payments.
    const TSql outroMomento{"left(t.versao,?)<>left(t.versaoaqui,?)", LarguraDoMomento, LarguraDoMomento};
    GravaSql(
        {"update versoes s join versoes t on t.id_titulo=s.saldode join versoes r on r.id_titulo=t.raiz set "
         "s.entra=false where s.versaoaqui is null and s.letra='A' and not r.entra and (? or t.unidade is not null "
         "and t.versaoaqui is null)",
         outroMomento});
    if (chegam.SemIdentidades) return;
    // Only open remainders of here fall; one with a payment date stays.
    versoes.TambemCaem(
        {"select s.id_titulo from versoes t join versoes r on r.id_titulo=t.raiz straight_join recpag s on "
         "s.id_origem=t.id_titulo where r.entra and ? and s.vinculo='S' and coalesce(s.datapagamento,0)=0",
         outroMomento});
}

void DecideEncargosDoBanco(const TTitulosQueChegam& chegam, TVersoes& versoes) {
    const TSql pagos{"letra in ('P','A') and letraaqui in ('P','A') and left(versao,?)<>left(versaoaqui,?)",
                     LarguraDoMomento, LarguraDoMomento};
    if (chegam.SemIdentidades || !Existe("versoes", pagos)) return;
    const TSql origem = chegam.Origem;
    const QStringList juros = CodigosDaFamilia(TFamiliaTitulo::Receber);
    const auto pagoEm = [](const char* tabela) {
        return TSql{"(select max(valorreal) from ? t where t.id_titulo=v.id_titulo)", Identificador(tabela)};
    };
    // The sign measures from the side that stays: 105.00 entering against 100.00 here gives 5, and
    // so does 105.00 here against 100.00 that does not enter. Up to half a cent does not count,
    // nor does a pair where one is paid and the other open.
    const TSql titulos{
        "select v.id_titulo,letra=letraaqui and if(entra,1,-1)*(o.valorreal-coalesce(?,?))>0.005 comjuros from "
        "versoes v straight_join ? o using (recno) where ?",
        pagoEm("recpag"), pagoEm("hstconta"), origem, pagos};
    // A charge has a counterpart only on its own side: receivables match receivables, and the rest
    // match the rest.
    const TSql mesmos{"(c.tipo in (?))=(d.tipo in (?))", juros, juros};
    const auto temAqui = [&](const char* tabela) {
        return TSql{
            "exists (select 1 from ? d where d.id_origem=t.id_titulo and d.vinculo='B' and ? and d.id_titulo not "
            "in (select id_titulo from versoes))",
            Identificador(tabela), mesmos};
    };
    // The version of here stays, so arriving charges that are new here are held back.
    GravaSql(
        {"update (? and not entra) t straight_join ? c on c.id_origem=t.id_titulo and c.vinculo='B' straight_join "
         "versoes b on b.recno=c.recno set b.entra=false where b.versaoaqui is null and (comjuros and c.tipo in "
         "(?) or ? or ?)",
         titulos, origem, juros, temAqui("recpag"), temAqui("hstconta")});
    // The mirror case: the arriving version stays, and charges of here give way, in the open
    // titles as in the history.
    for (const char* tabela : {"recpag", "hstconta"}) {
        versoes.TambemCaem(
            {"select d.id_titulo from (? and entra) t straight_join ? d on d.id_origem=t.id_titulo and "
             "d.vinculo='B' where comjuros and d.tipo in (?) or exists (select 1 from ? c join versoes b on "
             "b.recno=c.recno where c.id_origem=t.id_titulo and c.vinculo='B' and ? and b.versaoaqui is null)",
             titulos, Identificador(tabela), juros, origem, mesmos});
    }
}

}  // namespace torvic
