/*
 * Builds one condition and one list of assignments over recpag, and counts, names and settles
 * titles through them. Every query here takes its rows by Condicao, so what the user is asked
 * about and what is written are chosen alike. ValorAPagar goes into the sum as well as into the
 * update, so the two agree on the money before anything is changed. The caller asks for
 * SomaDaBaixa first and may hand the result back to BaixaTitulos, which locks the rows, sums again
 * and throws on any difference.
 */
#include "finance/baixa/baixa_em_lote.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/schema/formas.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// "column=value" for each value that is filled.
std::vector<TSql> Igualdades(std::initializer_list<std::pair<TSql, QString>> pares) {
    // An empty value yields no pair, so the same list serves as conditions, joined by "and", and
    // as assignments, joined by commas.
    std::vector<TSql> igualdades;
    for (const auto& [coluna, valor] : pares) {
        if (!valor.isEmpty()) igualdades.push_back({"?=?", coluna, valor});
    }
    return igualdades;
}

TSql Condicao(const TSelecaoDeBaixa& selecao) {
    std::vector<TSql> condicoes = Igualdades({{"recpag.tipo", CodigoDoTipo(selecao.Tipo)},
                                              {"recpag.empresa", selecao.Empresa},
                                              {"recpag.formapagamento", selecao.FormaPagamento},
                                              {"recpag.documento", selecao.Documento},
                                              {"recpag.cliente", selecao.Cliente}});
    // Both ends belong to the period, and a title with a null due date falls in none.
    condicoes.push_back({"recpag.datavencimento between ? and ?", selecao.Inicio, selecao.Fim});
    condicoes.push_back(DeEmpresaAtiva("recpag.empresa").E(Visiveis("recpag")));
    condicoes.push_back(SemPagamento);
    if (!selecao.Atividade.isEmpty()) {
        // An exists rather than a join: several matching clients would repeat the title in a join,
        // and with it the count and the sum.
        condicoes.push_back(
            {"exists (select 1 from cliente where ? and atividade=?)", SeuCliente("recpag"), selecao.Atividade});
    }
    return TSql::Junta(condicoes, " and ");
}

/// Whether the title's value lacks the fee of a card by which the client does not pay after all. In a group by hand,
/// the values are bound.
TSql PagoDeOutroModo(const QString& forma) {
    if (forma.isEmpty()) return "false";
    // The comparison is null-safe, so a title with no form counts as one of another form. A plain
    // "=" would give null there, and the fee would go unnoticed. The coalesce does the same for a
    // null documentoauxiliar.
    return {"(valorcomtaxa>0 and not formapagamento<=>? and coalesce(documentoauxiliar,'') not regexp '^(DOC|DT|RT-)')",
            forma};
}

TSql TaxaDaForma(const QString& forma) {
    // A form that is not registered, a null fee and a negative one all come to 0. Of several rows
    // with the same name, the order by decides which one counts for the title's company.
    return {"coalesce((select greatest(administracao,0) from formapag where descricao=? order by ? limit 1),0)", forma,
            FormasParaAEmpresa("recpag.empresa")};
}

TSql ValorAPagar(const QString& forma) {
    // With valorcomtaxa 200.00 and a fee of 3, the title is expected at 200.00*97/100 = 194.00.
    // With no fee it is the whole 200.00.
    return {"if(?,round(valorcomtaxa*(100-?)/100,2),valorprevisto)", PagoDeOutroModo(forma), TaxaDaForma(forma)};
}

TSql Atribuicoes(TTipoTitulo tipo, const TComplementoDeBaixa& complemento) {
    const QString& forma = complemento.FormaPagamento;
    std::vector<TSql> atribuicoes;
    // Before the form, since the server assigns from left to right.
    if (!forma.isEmpty()) {
        // The expected value reads valorcomtaxa, so it goes before the assignment that may clear
        // it. That one clears it only where the new form has no fee.
        atribuicoes = {{"valorprevisto=?", ValorAPagar(forma)},
                       {"valorcomtaxa=if(? and ?=0,null,valorcomtaxa)", PagoDeOutroModo(forma), TaxaDaForma(forma)}};
    }
    // What is empty is not assigned at all: an unticked Conciliado leaves the title's mark as it
    // was instead of removing it.
    std::ranges::move(Igualdades({{"tipo", CodigoDoTipo(TipoQuitado(tipo))},
                                  {"conciliado", complemento.Conciliado ? "SIM" : ""},
                                  {"clienteconta", complemento.ClienteConta},
                                  {"formapagamento", forma}}),
                      std::back_inserter(atribuicoes));
    if (!complemento.TipoLancamento.isEmpty()) {
        // In a group, the kind is what keeps the money from being counted twice. An automatic apportionment may hang
        // on any link.
        atribuicoes.push_back(
            {"tipolancamento=if(left(documentoauxiliar,2) in ('RT','DT') or vinculo='T' or "
             "(documentoauxiliar<>'' and tipolancamento=?),tipolancamento,?)",
             Lancamento::Distribuidor, complemento.TipoLancamento});
    }
    // The real value copies the expected one, so this must stay after the assignment that may have
    // changed it.
    atribuicoes.push_back({"datapagamento=coalesce(?,datavencimento),valorreal=valorprevisto", complemento.Pagamento});
    atribuicoes.push_back(CarimboDoTitulo());
    return TSql::Junta(atribuicoes, ",");
}

}  // namespace

TSomaDaBaixa SomaDaBaixa(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento) {
    // For titles due on 05/03 and 20/03, the first day paid is 05/03 with no payment date, and
    // 10/03 when that is the date given.
    const TSql pagamento{"coalesce(cast(? as date),datavencimento)", complemento.Pagamento};
    const QString& conta = complemento.ClienteConta;
    // The comparisons are 0 or 1, so their sums are counts. The first two of them are 0 once an
    // account is chosen, since it replaces the titles' own.
    const TLinha soma =
        LeSql({"select count(*),sum(?),min(?),max(datavencimento),sum(?='' and coalesce(clienteconta,'')=''),"
               "sum(?='' and ?),sum(?) from recpag where ?",
               ValorAPagar(complemento.FormaPagamento), pagamento, conta, conta,
               ContaFechada("recpag.clienteconta", "recpag.empresa"), VaiAContaDeOutra(conta), Condicao(selecao)})
            .Primeira();
    return {soma[0].Inteiro(), soma[1].Moeda(),   soma[2].Data(),   soma[3].Data(),
            soma[4].Inteiro(), soma[5].Inteiro(), soma[6].Inteiro()};
}

QStringList HomonimosDaBaixa(const TSelecaoDeBaixa& selecao) {
    if (selecao.Cliente.isEmpty()) return {};
    std::vector<TTitulo> nomes;
    for (const TLinha& nome :
         LeSql({"select distinct cliente,empresa from recpag where ? order by 1,2", Condicao(selecao)}))
        nomes.push_back({.Tipo = selecao.Tipo, .Empresa = nome[1].Texto(), .Cliente = nome[0].Texto()});
    const TPartesDosTitulos deQuem(nomes);
    if (deQuem.SaoUmaSo()) return {};
    QStringList partes;
    for (const TTitulo& nome : nomes) partes << deQuem.Nome(nome);
    // Two pairs of client and company may end up with the same text.
    partes.removeDuplicates();
    return partes;
}

std::vector<TTitulo> RemetidosDaBaixa(const TSelecaoDeBaixa& selecao) {
    // To be asked before the settling: afterwards the titles have another kind and a payment date,
    // and the condition no longer finds them.
    const TSql remetido{"id_titulo in (select id_titulo from fatotitulo where fato=?)", LetraDe(TFato::Remessa)};
    return LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = Condicao(selecao).E(remetido), .Ordem = "recno"});
}

qint64 BaixaTitulos(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento,
                    const std::optional<TSomaDaBaixa>& combinada) {
    TTransacaoDeTitulos transacao;
    const TSql atribuicoes = Atribuicoes(selecao.Tipo, complemento), condicao = Condicao(selecao);
    ExigeNomeCadastrado(transacao, &TTitulo::ClienteConta, complemento.ClienteConta);
    ExigeNomeCadastrado(transacao, &TTitulo::FormaPagamento, complemento.FormaPagamento);
    // The rows stay locked until the transaction ends, so the sum compared below is that of the
    // rows then written.
    const TResultado escolhidos = LeSql({"select id_titulo,recno from recpag where ? for update", condicao});
    const TAcompanhamento familia(transacao, escolhidos.Inteiros());
    if (combinada && SomaDaBaixa(selecao, complemento) != *combinada)
        throw Erro(
            "Os títulos escolhidos mudaram enquanto a pergunta estava aberta. Nada foi baixado: tente outra vez.");
    // Under a condition that reads the table again, as that of whoever sees only their own titles does, the server
    // assigns each column from the old values of the others.
    const qint64 baixados = GravaSql({"update recpag set ? where recno in (?)", atribuicoes, escolhidos.Inteiros(1)});
    familia.Conclui();
    // The log gets the condition rather than the row numbers, which tells later what the user had
    // asked for.
    const TSql baixa{"update recpag set ? where ?", atribuicoes, condicao};
    GravaLog("Baixa Multipla", baixa.Texto() + " ( Qtde=" + QString::number(baixados) + " )");
    transacao.Confirma();
    return baixados;
}

}  // namespace torvic
