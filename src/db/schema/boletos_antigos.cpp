#include "db/schema/boletos_antigos.h"

#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

/// The rows of a table that bear a number of an account with slips, with that account as `c`. None has an identity
/// while the step that gives them has failed: the table then stays empty, and its next declaration remembers them.
TSql ComNumero(const char* tabela, const TSql& condicao) {
    return {
        "select id_titulo,c.recno id_conta,trim(leading '0' from trim(numerodocumento)) numero,datadocumento,"
        "valorprevisto from ? join (select min(recno) recno,clienteconta,max(cast(nossonumero as unsigned)) ultimo "
        "from conta where nossonumero>0 group by clienteconta) c using (clienteconta) where numerodocumento<>'' and "
        "id_titulo is not null and ?",
        Identificador(tabela), condicao};
}

}  // namespace

void LembraBoletos() {
    const TSql doRetorno = "vinculo<=>'B'";
    const auto emitido = [](const char* tabela) {
        return TSql{
            "numerodocumento not regexp '[^0-9 ]' and cast(numerodocumento as unsigned) between 1 and c.ultimo and "
            "not ?",
            PagoSemBoleto(tabela)};
    };
    // The shares of a title copy its number. A split's source is a title, and has "{M}" in its link.
    const TSql titulo =
        "tipo in ('2','4','8','B','D','P') and (coalesce(tipolancamento,'')<>'DISTRIBUIDO' or documentoauxiliar like "
        "'%{M}%') and not " +
        doRetorno;

    TTransacao transacao(TcDb->Rede);
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) select sql_big_result "
         "min(id_titulo),'E',id_conta,numero,"
         "min(datadocumento),min(valorprevisto) from (? union all ? union all ?) numerados group by id_conta,numero "
         "having count(*)=1",
         ComNumero("recpag", emitido("recpag").E(titulo)), ComNumero("hstconta", emitido("hstconta").E(titulo)),
         ComNumero("hstcobra", emitido("hstcobra"))});
    for (const char* tabela : {"recpag", "hstconta"}) {
        GravaSql(
            {"insert into fatotitulo (id_titulo,fato,id_conta,numero,valor) select id_titulo,'L',id_conta,numero,"
             "valorprevisto from (?) lancados",
             ComNumero(tabela, doRetorno)});
    }
    transacao.Confirma();
}

}  // namespace torvic
