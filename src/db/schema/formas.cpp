/*
 * Builds the SQL that judges a payment form, and keeps in `renome` the identities that follow a
 * form through its changes of name. A form is judged by the words in its name and by its record in
 * `formapag`, where the company decides which of several namesakes counts. The conditions are put
 * together from `TSql` pieces, so that one rule serves a table's columns in `PagoSemBoleto` and
 * single values in `DispensaBoleto`.
 */
#include "db/schema/formas.h"

#include "db/acesso/comandos.h"
#include "db/schema/por_empresa.h"
#include "db/schema/renomes.h"

namespace torvic {
namespace {

/// Its record says who pays, whatever the firm calls the form.
const TSql PagaAOperadora = "administracao>0 or tefredecartao<>'' or tipopagamento regexp '^(CR.DITO|D.BITO)$'";

/// Whether the title's own form has that in its record, and is no slip.
TSql PelaFicha(const TSql& condicao, const TSql& forma, const TSql& empresa) {
    // A form without a record gives 0 instead of null, so the callers can negate the result.
    return {
        "coalesce((select descricao not like '%BOLETO%' and (?) from formapag where descricao=? order by ? limit 1),0)",
        condicao, forma, FormasParaAEmpresa(empresa)};
}

/// Many firms call the form by the card alone.
TSql NomeDeCartao(const TSql& forma) {
    // A brand must begin a word: "ELO DEBITO" matches, "CIELO" does not. "MASTERCARD" does, as
    // letters may precede CARD. The word BOLETO rules out the brands, but not the first
    // alternative.
    return {
        "? regexp 'CART.O|^(?!.*BOLETO)(.*[^A-Z])?([A-Z]*CARD|VISA|MASTER|MAESTRO|ELO|AMEX|AMERICAN|HIPER|DINERS|"
        "REDESHOP|CABAL|ALELO|SODEXO|TICKET)([^A-Z]|$)'",
        forma};
}

TSql SemBoleto(const TSql& forma, const TSql& empresa) {
    return {"(? regexp '^(CHEQUE|DINHEIRO|PIX)' or ? or ?)", forma, NomeDeCartao(forma),
            PelaFicha({"usarboleto='N' or ?", PagaAOperadora}, forma, empresa)};
}

}  // namespace

TSql FormasParaAEmpresa(const TSql& empresa) {
    return LinhasParaAEmpresa("formapag", "coalesce(formapag.ativo,'')<>'N'", empresa);
}

TSql FormaEmUso(const TSql& nome) {
    return {
        "exists (select 1 from (select formapagamento from recpag union select formapagamento from hstconta union "
        "select formapagamento from cliente) t where t.formapagamento=?)",
        nome};
}

void IdentificaFormas(TConexao& conexao) {
    // Fifteen hexadecimal digits are 60 bits, which fit a signed 64-bit number. Namesakes of
    // several companies share one identity through the grouping. The coalesce matters, since a
    // single null in the list would make `not in` true for no form.
    GravaSql({"insert into renome (campo,antigo,novo,momento) select "
              "?,conv(left(md5(uuid()),15),16,10),descricao,now() from "
              "(select min(recno) primeira,descricao from formapag where descricao<>'' and descricao not in (select "
              "coalesce(novo,'') from renome where campo=?) group by descricao) f order by primeira",
              IdentidadeDaForma, IdentidadeDaForma},
             conexao);
}

// The deletion runs only when a single record bears either name, and that one bears the new name.
// With two such records the new name belonged to a living form, whose identities stay and are
// joined by those of the old name.
void RenomeiaIdentidades(const QString& antigo, const QString& novo, bool ficaOutra, TConexao& conexao) {
    // A branch that is opened in a copy of the folder knows it from the first day.
    if (antigo == novo) return IdentificaFormas(conexao);
    // What had the new name before, and was deleted, is another one. Whoever renames one has saved it by now.
    if (!ficaOutra)
        GravaSql({"delete from renome where campo=? and novo=? and (select count(*)=1 and sum(descricao=?)=0 from "
                  "formapag where descricao in (?)) and not ?",
                  IdentidadeDaForma, novo, antigo, QStringList{antigo, novo}, FormaEmUso({"?", novo})},
                 conexao);
    // These rows are moved or copied only after the deletion above, which would otherwise take
    // them too. A copy gets the present moment, a move keeps its own.
    const TSql delas{"campo=? and novo=?", IdentidadeDaForma, antigo};
    GravaSql(
        ficaOutra
            ? TSql{"insert into renome (campo,antigo,novo,momento) select campo,antigo,?,now() from renome where ?",
                   novo, delas}
            : TSql{"update renome set novo=? where ?", novo, delas},
        conexao);
}

QString NomeAtualDaForma(const QString& original) {
    // A form that still bears the original name comes first, then the latest of the names that
    // followed it.
    const TResultado atual =
        LeSql({"? select descricao from formapag left join nomes on novo=descricao where descricao=? or novo<>'' order "
               "by descricao=? desc,momento desc limit 1",
               ComNomesSeguintes("formapagamento", original), original, original});
    return atual.Vazio() ? original : atual.Valor().Texto();
}

bool EhDeCartao(const QString& forma, const QString& empresa) {
    const TSql nome{"?", forma};
    return LeSql({"select ? or ?", NomeDeCartao(nome), PelaFicha(PagaAOperadora, nome, {"?", empresa})})
        .Valor()
        .Inteiro();
}

// A null form would make the condition null, and its negation too, so that `LembraBoletos` would
// pass over titles without a form.
TSql PagoSemBoleto(const QString& tabela) {
    return SemBoleto({"coalesce(?,'')", Identificador(tabela + ".formapagamento")}, Identificador(tabela + ".empresa"));
}

// "TED" is caught by the pattern here, whereas `PagoSemBoleto` accepts it only if its record says
// so.
bool DispensaBoleto(const QString& forma, const QString& empresa) {
    return LeSql({"select ? or ? regexp '^(TRANSF|DEP[OÓ]SITO|TED|DOC|TROCA)'", SemBoleto({"?", forma}, {"?", empresa}),
                  forma})
        .Valor()
        .Inteiro();
}

}  // namespace torvic
