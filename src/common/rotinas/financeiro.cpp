/*
 * Posts the titles of card payments and works out amounts with the dollar rate and the
 * administration fee. `LancaTaxaCartao` decides which titles a payment needs and has `Lanca` write
 * each one, with an id from `ProximoIdTitulo`, inside a single transaction. The dollar and fee
 * functions only read, and fall back to a fixed result or the given amount when there is nothing
 * to apply.
 */
#include "common/rotinas/financeiro.h"

#include "common/interruptores.h"
#include "common/rotinas/codigos.h"
#include "core/configuracoes.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "core/variaveis.h"
#include "db/pesquisa.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// What differs between the titles of one card payment.
struct TTituloDoCartao {
    QString Tipo;
    QString Historico;
    // Today for the full value, the due date for the fee and its complement.
    TData Pagamento;
    QString TipoLancamento;
    QString ClienteConta;
    // Goes to both `valorprevisto` and `valorreal`, so the title counts as paid without a
    // difference.
    TMoeda Valor;
};

// The statement grows in pieces: each ends with a comma except the last, so a new column belongs
// before the final piece.
void Lanca(TTransacao& transacao, const TTaxaCartao& taxa, const TTituloDoCartao& titulo) {
    TSql insercao{
        "insert into recpag set id_recpag=?,documento=?,empresa=?,cliente=?,formapagamento=?,datavencimento=?,",
        ProximoIdTitulo(transacao),
        taxa.Documento,
        taxa.Empresa,
        taxa.Cliente,
        taxa.FormaPagamento,
        taxa.Vencimento};
    insercao += {"tipo=?,historico=?,datapagamento=?,tipolancamento=?,clienteconta=?,valorprevisto=?,valorreal=?,",
                 titulo.Tipo,
                 titulo.Historico,
                 titulo.Pagamento,
                 titulo.TipoLancamento,
                 titulo.ClienteConta,
                 titulo.Valor,
                 titulo.Valor};
    insercao += {"custoprincipal=?,custosecundario=?,numerodocumento='',conciliado='SIM',",
                 Configuracoes.CartaoPrincipal, Configuracoes.CartaoSecundario};
    insercao += {"datadocumento=?,operador=?,datahoraatualizado=?", Variaveis.DataHoje, Variaveis.UsuarioAtivo,
                 Variaveis.DataHoraHoje};
    TcDb->Rede.Executa(insercao);
}

}  // namespace

qint64 ProximoIdTitulo(TTransacao& transacao) {
    const qint64 proximo = ProximoId(transacao, "recpag", "id_recpag");
    // If `recpag` would give 501 but the archive in `hstconta` reaches 730, the id is 731;
    // otherwise an archived title could share its id with a new one.
    return std::max(proximo, UltimoRegistro("hstconta", "id_recpag") + 1);
}

void LancaTaxaCartao(const TTaxaCartao& taxa) {
    TTransacao transacao(TcDb->Rede);
    // This search has to come before the fee is posted, since the fee's own title has the same
    // document and company and would be found.
    if (ConfigAtiva("vidaclientebaixacartaovalorcheio") &&
        Localiza({"recpag", {{"documento", taxa.Documento}, {"empresa", taxa.Empresa}}, {"recno"}}).Vazio()) {
        Lanca(transacao, taxa,
              {"4", "Valor total da transação do Cartão", Variaveis.DataHoje, "NORMAL", "XXX-XXX-XXX-XXX",
               taxa.ValorTotal});
    }
    TTituloDoCartao titulo{
        "3",           "taxa de administração de cartao de crédito", taxa.Vencimento, "DISTRIBUIDO", taxa.ClienteConta,
        taxa.ValorTaxa};
    Lanca(transacao, taxa, titulo);
    // The complement repeats the fee's amount under type "4". For a payment of 100 with a fee of
    // 3, the titles are 100 if the switch asks for it, 3 as type "3" and 3 as type "4".
    if (!taxa.SoTaxa) {
        titulo.Tipo = "4";
        titulo.Historico += " complemento do Valor líquido";
        Lanca(transacao, taxa, titulo);
    }
    transacao.Confirma();
}

TMoeda CotacaoDolar(TData data, bool avisar) {
    if (ConfigAtiva("converterdolar")) return 1;
    const TConsulta cotacao = AbrirArquivo({"select valor from dolar where data=?", data});
    // A rate of zero or less counts as none, and the warning below tells a missing day from a day
    // without a value.
    if (cotacao.Valor().Moeda() > 0) return cotacao.Valor().Moeda();
    if (avisar) {
        const QString falta =
            cotacao.Vazio() ? " data [" + Texto(data) + "] não encontrada" : QString(" data sem valor do dolar");
        Adverte(falta + " na tabela de dolar, assumido valor 1 para o dolar do dia !!!");
    }
    return 1;
}

// Unlike `CotacaoDolar`, it accepts the rate of an earlier day and ignores the switch. At a rate
// of 5.50, 550 becomes 100. If the latest row has no positive rate the result is 0, without
// looking further back.
TMoeda ConverteDolar(TData data, TMoeda valor) {
    const TMoeda cotacao =
        AbrirArquivo({"select valor from dolar where data<=? order by data desc limit 1", data}).Valor().Moeda();
    return cotacao > 0 ? valor / cotacao : 0;
}

TMoeda ValorComTaxaAdministracao(const QString& formaPagamento, qint64 recno, TMoeda valor, const QString& tabela) {
    const TMoeda taxa = Localiza({"formapag", {{"descricao", formaPagamento}}, {"administracao"}}).Valor().Moeda();
    if (taxa <= 0) return valor;
    const auto titulo = PesquisaCampo({tabela, {{"recno", recno}}, {"valororiginal", "valorprevisto", "valorreal"}});
    const TMoeda original = titulo["valororiginal"].Moeda();
    const TMoeda pago = titulo["valorreal"].Moeda();
    // An unpaid title counts as having no difference. With 100 original and 97 expected, 97 paid
    // gives 100, while 90 paid has the fee applied to `valor`.
    const bool semDiferenca = pago <= 0 || pago == titulo["valorprevisto"].Moeda();
    return original > 0 && semDiferenca ? original : ValorComTaxa(valor, taxa);
}

}  // namespace torvic
