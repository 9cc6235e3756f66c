/*
 * Writes stock movements to the database: a document's header and, apart from it, its items.
 * InsereMovimento numbers and inserts the header. InsereItemMovimento checks the stock and passes
 * the item to GravaItemMovimento, where Completa fills what the caller left open, Campos maps it
 * to columns, and the inserted row gets its taxes and may change the stock balance. Both writers
 * hold their steps in a transaction that ends with Confirma.
 */
#include "common/estoque/movimento.h"

#include "common/chaves/interruptores.h"
#include "common/estoque/produto.h"
#include "common/estoque/tributos.h"
#include "common/numeracao/numeracao.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr int TamanhoDoDefeito = 50;

// Builds "insert into table set a=1,b=2" from the pairs, so campos needs at least one. The new
// row's id must be read before another insert on the connection replaces it.
qint64 Insere(const QString& tabela, const std::vector<TCampoValor>& campos) {
    std::vector<TSql> atribuicoes;
    for (const auto& [campo, valor] : campos) atribuicoes.push_back({"?=?", Identificador(campo), valor});
    GravaSql({"insert into ? set ?", Identificador(tabela), TSql::Junta(atribuicoes, ",")});
    return TcDb->Rede.UltimoId();
}

std::optional<TMoeda> SePreenchido(const TValor& valor) {
    // Keeps an empty column apart from a stored 0: the 0 is a value and stops later defaults.
    return valor.Vazio() ? std::nullopt : std::optional(valor.Moeda());
}

QString EmpresaDoEstoque(const TItemMovimento& item) {
    return item.EmpresaBaixa.isEmpty() ? item.Empresa : item.EmpresaBaixa;
}

void CompletaDescricao(TItemMovimento& item, const TResultadoPesquisa& produto) {
    item.Descricao = produto["descricao"].Texto();
    item.Detalhada = produto["detalhada"].Bytes();
    item.CodigoFornecedor = produto["codigofornecedor"].Texto();
    item.Unidade = produto["unidade"].Texto();
    item.TipoProduto = produto["tipoproduto"].Texto();
}

void CompletaTributos(TItemMovimento& item, const TResultadoPesquisa& produto) {
    item.ClassificacaoFiscal = produto["classificacaofiscal"].Texto();
    item.SitTrib = produto["tributaria"].Texto();
    if (!produto["natureza"].Vazio()) item.Natureza = produto["natureza"].Texto();
    item.ReducaoBase = SePreenchido(produto["reducaobase"]);
    item.Icms = SePreenchido(produto["icms"]);
    // Rows without a company get the item's before ReducaoIcms looks for a rule.
    GravaSql({"update tributo set empresa=? where empresa is null or empresa=''", item.Empresa});
    if (const auto regra = ReducaoIcms(item.Empresa, item.SitTrib)) {
        // The product comes first and the rule fills the gaps: with a rule of 18, an empty icms
        // becomes 18 and a stored 0 stays 0.
        item.Icms = item.Icms.value_or(regra->Icms);
        item.ReducaoBase = item.ReducaoBase.value_or(regra->Reducao);
    }
}

void CompletaComissao(TItemMovimento& item, const TResultadoPesquisa& produto) {
    // A fixed amount per unit wins over percentages. With 1.50 a unit, 4 units and a total of 50,
    // the commission is 6.00, recorded as 12 per cent; a total of 0 gives 0 per cent instead of a
    // division by zero.
    if (const TMoeda porUnidade = produto["comissaovalorproduto"].Moeda(); porUnidade > 0) {
        item.VlComissao = porUnidade.Proporcao(item.Qtde, 1, 2);
        item.Comissao = item.Total == 0 ? 0 : (porUnidade * item.Qtde).Proporcao(100, item.Total, 2);
        return;
    }
    TMoeda percentual = produto["comissaoproduto"].Moeda();
    // The product's percentage goes before the seller's; when neither is above 0 the commission
    // stays unset and Campos writes 0.
    if (percentual <= 0) {
        percentual = Localiza({"vendedor", {{"empresa", item.Empresa}, {"nome", item.Vendedor}}, {"percentual"}})
                         .Valor()
                         .Moeda();
    }
    if (percentual <= 0) return;
    item.Comissao = percentual;
    item.VlComissao = item.Total.Percentual(percentual, 2);
}

void Completa(TItemMovimento& item) {
    const TResultadoPesquisa produto(Localiza({"estoque", {{"codigo", item.Codigo}, {"empresa", item.Empresa}}}));
    if (item.Data == TData()) item.Data = DataServidor();
    if (item.Natureza.isEmpty()) item.Natureza = produto["natureza"].Texto();
    if (item.Natureza.isEmpty()) item.Natureza = Configuracoes.CaixaCfopNfcecab;
    // A stock company equal to the item's own is stored as empty, which EmpresaDoEstoque reads as
    // the same company.
    if (MaiusculaSemAspas(item.EmpresaBaixa) == MaiusculaSemAspas(item.Empresa)) item.EmpresaBaixa.clear();
    // Without a product row the item keeps the caller's figures; date and natureza have already
    // been settled.
    if (!produto) return;

    if (item.Descricao.isEmpty()) CompletaDescricao(item, produto);
    // A price from PrecoPorHorario replaces the caller's, and the total is recomputed here because
    // the commission below is based on it.
    if (const TMoeda preco = PrecoPorHorario(item.Codigo, item.Empresa); preco > 0) {
        item.PrecoVenda = preco;
        item.Total = preco * item.Qtde;
        item.Totalizador = Texto(item.Total);
    }
    // A commission of 0 given by the caller counts as given; an unset one is worked out.
    const bool semComissao = !item.Vendedor.isEmpty() && !item.Comissao;
    if (!semComissao && !(item.SitTrib.isEmpty() && item.PrecoVenda > 0)) return;
    item.TipoProduto = produto["tipoproduto"].Texto();
    if (item.SitTrib.isEmpty()) CompletaTributos(item, produto);
    if (semComissao) CompletaComissao(item, produto);
}

std::vector<TCampoValor> Campos(const TItemMovimento& item) {
    // Unset rates are written as 0, but an unset qtderelacionada and a reducaoicmssubstituicao not
    // above 0 go in as empty values. SitTrib must be final by now, since modbcst is derived from
    // it.
    return {
        {"numero", item.Numero},
        {"empresa", item.Empresa},
        {"maquina", item.Maquina},
        {"data", item.Data},
        {"codigo", item.Codigo},
        {"tipo", item.Tipo},
        {"descricao", FiltraCaracteres(item.Descricao)},
        {"codigofornecedor", item.CodigoFornecedor},
        {"detalhada", item.Detalhada},
        {"classificacaofiscal", item.ClassificacaoFiscal},
        {"precovenda", item.PrecoVenda},
        {"total", item.Total},
        {"icms", item.Icms.value_or(0)},
        {"reducaobase", item.ReducaoBase.value_or(0)},
        {"reducaoicmssubstituicao", item.ReducaoIcmsSubstituicao > 0 ? item.ReducaoIcmsSubstituicao : TValor()},
        {"qtde", item.Qtde},
        {"desconto", item.Desconto},
        {"acrescimo", item.Acrescimo},
        {"vldesconto", item.VlDesconto},
        {"vlacrescimo", item.VlAcrescimo},
        {"sittrib", item.SitTrib},
        {"modbcst", ModalidadeDaBaseSt(item.Empresa, item.SitTrib)},
        {"unidade", item.Unidade},
        {"vendedor", item.Vendedor},
        {"totalizador", item.Totalizador},
        {"indicador_cancelado", item.IndicadorCancelado},
        {"qtd_cancelado", item.QtdCancelado},
        {"valor_cancelado", item.ValorCancelado},
        {"canc_acres_item", item.AcrescimoCancelado},
        {"iss", item.Iss},
        {"indic_arrend_truc", item.IndicadorArredondamento},
        {"indic_producao", item.IndicadorProducao},
        {"comissao", item.Comissao.value_or(0)},
        {"vlcomissao", item.VlComissao},
        {"converte", item.TipoProduto.left(1)},
        {"ipi", item.Ipi},
        {"vlipi", item.VlIpi},
        {"inicioservico", item.InicioServico},
        {"empresabaixa", item.EmpresaBaixa},
        {"natureza", item.Natureza},
        {"icmssubstituicao", item.IcmsSubstituicao},
        {"qtderelacionada", item.QtdeRelacionada ? *item.QtdeRelacionada : TValor()},
        {"mva", item.Mva},
    };
}

}  // namespace

QString InsereMovimento(const TMovimento& movimento) {
    TTransacao transacao(TcDb->Rede);
    // A number brought by the caller is kept; otherwise the next of the series is taken within the
    // same transaction.
    const QString numero = movimento.Numero.isEmpty()
                               ? ProximoNumero(movimento.Empresa, movimento.SerieNumeracao, movimento.Tabela)
                               : movimento.Numero;
    if (numero.isEmpty()) throw Erro("Não foi possível numerar o documento da série " + movimento.SerieNumeracao + ".");
    // The commission is cut, not rounded, to 2 places: 5 per cent of 10.99 is 0.5495 and is stored
    // as 0.54.
    Insere(movimento.Tabela,
           {
               {"numero", numero},
               {"data", DataServidor()},
               {"empresa", movimento.Empresa},
               {"maquina", movimento.Maquina},
               {"placa", movimento.Placa},
               {"cliente", movimento.Cliente},
               {"operador", movimento.Operador},
               {"tipo", movimento.Tipo},
               {"vendedor", movimento.Vendedor},
               {"descontototal", movimento.DescontoTotal},
               {"acrescimototal", movimento.AcrescimoTotal},
               {"total", movimento.Total},
               {"comissao", movimento.Comissao},
               {"vlcomissao", movimento.Total.Percentual(movimento.Comissao, 2, TArredondamento::Corte)},
               {"frete", movimento.Frete},
               {"serie", movimento.Serie},
               {"modelo", movimento.Modelo},
               {"observacao", ParaBlob(movimento.Observacao)},
               {"natureza", movimento.Natureza},
               {"abertura", movimento.Abertura},
               {"destinatario", movimento.Destinatario},
               {"defeitoreclamado", movimento.DefeitoReclamado.left(TamanhoDoDefeito)},
               {"nf", movimento.Nf},
           });
    GravaLog("Gerou Movimento", "Gerou " + movimento.Tabela + " [" + numero + "]");
    transacao.Confirma();
    return numero;
}

bool ChecaItemMovimento(const TItemMovimento& item) {
    const QString empresa = EmpresaDoEstoque(item);
    // The checks stop at the first that fails. The kit and the balance are looked up in the stock
    // company, the whole-quantity rule in the item's own; the setting "estoquenegativo" skips the
    // kit check alone.
    return (ConfigAtiva("estoquenegativo") || ChecaSaldoKit(empresa, item.Codigo)) &&
           (!EhDosTipos(item.Tipo, TiposSaida) || ChecaSaldoEstoque({empresa, item.Codigo}, item.Qtde)) &&
           ChecaQuantidadeInteira(item.Empresa, item.Codigo, item.Qtde);
}

// Works on a copy, so completing it leaves the caller's item unchanged. No stock check is made
// here.
qint64 GravaItemMovimento(TItemMovimento item) {
    TTransacao transacao(TcDb->Rede);
    Completa(item);
    const qint64 recno = Insere(item.Tabela, Campos(item));
    CalculaPisCofinsItem(item.Tabela, recno, true);
    if (item.AtualizaEstoque) {
        // Stock moves in related units when there are some: 12 a piece times 3 is 36, while 0 or
        // unset leaves 3.
        const TMoeda unidades = item.QtdeRelacionada.value_or(0) > 0 ? *item.QtdeRelacionada * item.Qtde : item.Qtde;
        AtualizaSaldoEstoque({EmpresaDoEstoque(item), item.Codigo}, unidades, item.Tipo);
    }
    transacao.Confirma();
    return recno;
}

qint64 InsereItemMovimento(const TItemMovimento& item) {
    // A result of 0 means that a check refused the item and no row was inserted.
    return ChecaItemMovimento(item) ? GravaItemMovimento(item) : 0;
}

}  // namespace torvic
