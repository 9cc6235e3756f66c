/*
 * Posts a card fee as one to three titles, all copied from one template and inserted in a single
 * call. The template is the fee itself, already paid and reconciled; the full value and the
 * complement change only a few of its fields, so company, party, document and link agree on all of
 * them.
 */
#include "finance/titulos/taxa_cartao.h"

#include "common/chaves/interruptores.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"

namespace torvic {

void LancaTaxaCartao(const TTaxaCartao& taxa) {
    const TTitulo despesa{
        .Tipo = TTipoTitulo::Pago,
        .Empresa = taxa.Empresa,
        .Cliente = taxa.Cliente,
        .Documento = taxa.Documento,
        .DataDocumento = taxa.Hoje,
        .DataVencimento = taxa.Vencimento,
        .ValorPrevisto = taxa.ValorTaxa,
        .DataPagamento = taxa.Vencimento,
        .ValorReal = taxa.ValorTaxa,
        .Conciliado = true,
        .CustoPrincipal = Configuracoes.CartaoPrincipal,
        .CustoSecundario = Configuracoes.CartaoSecundario,
        .FormaPagamento = taxa.FormaPagamento,
        .ClienteConta = taxa.ClienteConta,
        .TipoLancamento = Lancamento::Distribuido,
        .Historico = "taxa de administração de cartao de crédito",
        .NovoVinculo = {TParentesco::Taxa, taxa.Titulo},
    };
    std::vector<TTitulo> titulos;
    // The payment's own title does not count as another one. A second fee on the same document
    // finds the rows of the first and adds no second full value.
    if (ConfigAtiva("vidaclientebaixacartaovalorcheio") &&
        !Existe("recpag", "documento", taxa.Documento, {"empresa=? and id_titulo<>?", taxa.Empresa, taxa.Titulo})) {
        // A reference into the vector, which the next insertion may invalidate, so it must not be
        // used after this block.
        TTitulo& total = titulos.emplace_back(despesa);
        total.Tipo = TTipoTitulo::Recebido;
        total.ValorPrevisto = total.ValorReal = taxa.ValorTotal;
        total.DataPagamento = taxa.Hoje;
        // Together with the `Taxa` link, this account is what makes `TRepetidos::Repete` leave the
        // row out.
        total.ClienteConta = ContaInexistente;
        total.TipoLancamento = Lancamento::Distribuidor;
        total.Historico = "Valor total da transação do Cartão";
    }
    titulos.push_back(despesa);
    if (!taxa.SoTaxa) {
        // Received for the same amount and on the same day as the fee: 3,00 paid and 3,00 received
        // cancel out.
        TTitulo& complemento = titulos.emplace_back(despesa);
        complemento.Tipo = TTipoTitulo::Recebido;
        complemento.Historico += " complemento do Valor líquido";
    }
    InsereTitulos(titulos);
}

void LancaTaxaRetida(const TTitulo& titulo, TMoeda bruto, TMoeda taxa, TData hoje) {
    // Without a fee or a result centre nothing is posted, and the caller is not told.
    if (taxa <= 0 || Configuracoes.CartaoPrincipal.trimmed().isEmpty()) return;
    LancaTaxaCartao({.Titulo = titulo.Identidade,
                     .Documento = titulo.Documento,
                     .Empresa = titulo.Empresa,
                     .Cliente = titulo.Cliente,
                     .FormaPagamento = titulo.FormaPagamento,
                     .Hoje = hoje,
                     .Vencimento = titulo.DataVencimento,
                     .ClienteConta = titulo.ClienteConta,
                     .ValorTaxa = taxa,
                     .ValorTotal = bruto,
                     .SoTaxa = true});
}

}  // namespace torvic
