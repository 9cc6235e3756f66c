/*
 * Turns agreed payment terms into stored titles. LancaCondicoes first reduces a running account to
 * a single debt, then makes the checks that may stop for a release: credit, total and payment
 * date. Grava follows with one transaction, in which the document is locked, the rows and names
 * are checked, and the titles go in with their withheld fees, facts and cash rows. The transaction
 * is confirmed as the last step, so a refusal on the way leaves nothing behind. Amounts change
 * along that path: a title starts with the row's planned value and may end with what its form of
 * payment leaves of it.
 */
#include "finance/condicoes/lancamento.h"

#include <QSet>

#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "common/dialogs/liberacao.h"
#include "common/sessao/alcance.h"
#include "common/sessao/carga.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/fatos.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/schema/formas.h"
#include "finance/condicoes/planos.h"
#include "finance/contas/retroativo.h"
#include "finance/titulos/taxa_cartao.h"
#include "finance/titulos/titulo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool CreditoLiberado(const TDocumentoAPagar& documento, const TParcelasAPagar& parcelas, TData hoje) {
    TMoeda aberto;
    for (const TParcelaAPagar& parcela : parcelas) aberto += parcela.Paga() ? 0 : parcela.ValorPrevisto;
    if (aberto <= 0) return true;
    const QString& cliente = documento.Pedido.ClienteFornecedor;
    const QString empresa = documento.EmpresaDosTitulos();
    const TSaldoDevedor saldo = SaldoDevedorCliente(cliente, empresa, hoje);
    if (saldo.LimiteCredito <= 0 || aberto < *saldo.CreditoDisponivel()) return true;

    // The message shows the available credit to users who may read the client's record. For others
    // the figure is left out, but the release is asked for all the same.
    const bool legivel =
        Existe("cliente", FichaChamada("cliente", "fantasia", cliente, empresa).E(Legiveis("cliente")));
    const QString disponivel = legivel ? " [" + Formatada(*saldo.CreditoDisponivel()) + "]" : QString();
    Mensagem({.Texto = ", a soma do(s) Pagamento(s) [" + Formatada(aberto) +
                       "] estoura o limite de crédito disponível" + disponivel +
                       " !!! será ncessário entrar com Senha de Liberação !!!",
              .Titulo = "Limite Estourado !!!",
              .Cor = Cores::Amarelo});
    return SolicitaLiberacao({.Titulo = "Libera Limite Estourado",
                              .Chave = "caixaliberalimite",
                              .TextoLog = "Liberação de Limite estourado para Cliente " + cliente +
                                          ", Valor Total das Compras :" + Formatada(aberto),
                              .PedirMotivo = true});
}

/// Asks once, for the earliest payment.
void LiberaData(const TDocumentoAPagar& documento, TTipoTitulo tipo, const TParcelasAPagar& parcelas, TData hoje) {
    // An empty date stands for "none yet", which lets the first paid row in whatever its day. Rows
    // paid on the 10th and on the 5th give the 5th. With no paid row it stays empty and is passed
    // on like that.
    TData primeira;
    for (const TParcelaAPagar& parcela : parcelas) {
        if (parcela.Paga() && (primeira.Vazia() || parcela.DataPagamento < primeira)) primeira = parcela.DataPagamento;
    }
    ExigeDataLiberada(tipo, primeira, hoje,
                      documento.Pedido.ClienteFornecedor + "  Documento=" + documento.Pedido.Numero +
                          " Pagamento:" + Texto(primeira));
}

// Refuses a sum that falls short, compared in cents: three rows of 33.33 make 9999 against the
// 10000 of a 100.00 total and are refused. A larger sum passes, since interest or a raised
// instalment may exceed the total; the form asks about that before it calls.
void ConfereTotal(TMoeda distribuido, TMoeda total) {
    ExigeNoCampo(distribuido.Centavos() >= total.Centavos(), "valorprevisto",
                 " O valor a ser distribuído para contas a pagar/receber é =" + Formatada(distribuido) +
                     " e está menor do que o valor total da nota que é = " + Formatada(total) + ". Verifique !!!");
}

void ConfereLinhas(const TDocumentoAPagar& documento, const TParcelasAPagar& parcelas) {
    // Spares the registry queries for a name that an earlier row already had. The result centre
    // and the account are tested above that skip because they belong to the row, not to the name.
    // A name goes in before its check, which does no harm, as a failure ends the whole posting.
    QSet<QString> conferidos;
    for (int i = 0; i < std::ssize(parcelas); ++i) {
        // A plan is not made without one, but a row may be added by hand before it is chosen.
        ExigeNoCampo(!parcelas[i].CustoPrincipal.trimmed().isEmpty(), "custoprincipal",
                     ", centro de resultado não pode ficar em branco. Tecle F3 para escolher.", i);
        ExigeNoCampo(!parcelas[i].Paga() || !parcelas[i].ClienteConta.isEmpty(), "clienteconta",
                     ", conta corrente deve ser preenchida para pagamentos a vista.", i);
        const QString& nome = parcelas[i].Cliente;
        if (conferidos.contains(nome)) continue;
        conferidos << nome;
        // The document's own party may have passed to another seller since.
        const bool doDocumento = Iguais(nome, documento.Pedido.ClienteFornecedor);
        // The document's own party needs only to exist in the table; any other name must also be
        // visible to the company of the titles.
        const auto consta = [&](const char* tabela) {
            return doDocumento ? Existe(tabela, "fantasia", nome)
                               : FichaVisivel(tabela, nome, documento.EmpresaDosTitulos());
        };
        if (documento.Recebe) {
            // One of the three tables is enough, and the search stops at the first that has the
            // name.
            ExigeNoCampo(consta("cliente") || consta("clipot") || consta("revenda"), "cliente",
                         ", O Cliente [" + nome +
                             "] não foi encontrado no cadastro de Clientes nem Cliente Potencial, operação abortada.",
                         i);
        } else if (documento.Tipo == "2") {
            // A payable document of another type reaches neither branch, so its names are not
            // looked up here.
            ExigeNoCampo(consta("fornec"), "cliente",
                         ", O Fornecedor [" + nome + "] não foi encontrado, operação abortada.", i);
        }
    }
}

// The running account is tested first, so its debt is a receivable even when the document itself
// is one to pay.
TTipoTitulo TipoEmAberto(const TDocumentoAPagar& documento, TCondicao condicao) {
    if (condicao == TCondicao::ContaCliente) return TTipoTitulo::Receber;
    if (!documento.Recebe) return TTipoTitulo::Pagar;
    // What a quotation plans is stored as type "0", which no list shows.
    return documento.Pedido.Numero.startsWith("OR") ? TTipoTitulo::Nenhum : TTipoTitulo::Receber;
}

// ValorOriginal and ValorPrevisto start equal. Grava may later lower ValorPrevisto to the net
// value, and ValorOriginal then still holds the row's amount, which is what LancaCaixa writes.
TTitulo TituloDe(const TDocumentoAPagar& documento, const TCondicoesDePagamento& condicoes, const TParcelaAPagar& p) {
    const TPedidoDePagamento& pedido = documento.Pedido;
    const TTipoTitulo tipo = TipoEmAberto(documento, condicoes.Condicao);
    return {.Tipo = p.Paga() ? TipoQuitado(tipo) : tipo,
            .Empresa = documento.EmpresaDosTitulos(),
            .Cliente = p.Cliente,
            .Documento = p.Documento,
            .DataDocumento = condicoes.Emissao,
            .DataVencimento = p.DataVencimento,
            .ValorPrevisto = p.ValorPrevisto,
            .DataPagamento = p.DataPagamento,
            .ValorReal = p.ValorReal,
            .Conciliado = p.Conciliado == "SIM",
            .CustoPrincipal = p.CustoPrincipal,
            .CustoSecundario = p.CustoSecundario,
            .FormaPagamento = p.FormaPagamento,
            .ClienteConta = p.ClienteConta,
            .NumeroDocumento = p.NumeroDocumento,
            .Nf = documento.Nf,
            .Historico = p.Historico,
            .ValorOriginal = p.ValorPrevisto,
            .Maquina = pedido.Maquina};
}

/// What the card keeps of a row. A down payment is still whole, though its card charges too.
TMoeda TaxaRetida(const TFormaDePagamento& forma, TMoeda bruto, TMoeda liquido) {
    if (forma.Administracao <= 0) return 0;
    // With 100.00 gross and 97.00 net the fee is the difference, 3.00. When both are 100.00
    // nothing was taken off yet, so the form itself is asked what it leaves of the gross.
    return bruto > liquido ? bruto - liquido : bruto - forma.Liquido(bruto);
}

/// Each row carries the whole discount of the document, and open titles get one too.
void LancaCaixa(const TDocumentoAPagar& documento, const std::vector<TTitulo>& titulos) {
    const TPedidoDePagamento& pedido = documento.Pedido;
    // The document has no titles, so any cash row of it is left from a posting whose titles were deleted, unless it
    // came from another installation. Older rows do not say so, but their titles may.
    for (const char* tabela : {"caixa", "caixahst"}) {
        // A row marked 'N' stays, one marked 'S' goes, and an unmarked one goes unless a fact 'O'
        // bears its document. The coalesce matters: a null compared with 'N' gives null, and the
        // unmarked rows would never be found. The inner like also keeps null numbers out of the
        // list, with which "not in" would match nothing.
        const TSql daqui{
            "? where numerodocumento='PRODUTO' and documento like ? and coalesce(daqui,'')<>'N' and (daqui='S' or "
            "documento not in (select numero from fatotitulo where numero like ? and fato='O'))",
            Identificador(tabela), ComecaCom(pedido.Numero), ComecaCom(pedido.Numero)};
        // Found first: no index serves this condition, and a delete by it would lock every row of the table.
        const std::vector<qint64> sobras = LeSql({"select recno from ?", daqui}).Inteiros();
        if (!sobras.empty()) GravaSql({"delete from ? where recno in (?)", Identificador(tabela), sobras});
    }
    std::vector<TSql> linhas;
    for (const TTitulo& titulo : titulos) {
        // The value is that of the row before any fee was taken off. The company is the one that
        // the order is posted under, or else its default, which need not be the company of the
        // titles.
        linhas.push_back({"(?,'PRODUTO',?,?,?,?,?,?,?,?,now(),?,'S')", Variaveis.CodigoMaquina, titulo.DataDocumento,
                          PrimeiroPreenchido({pedido.EmpresaLancamento, pedido.EmpresaPadrao}), titulo.FormaPagamento,
                          titulo.Cliente, titulo.Documento, titulo.ValorOriginal, Variaveis.UsuarioAtivo,
                          documento.DescontoTotal, pedido.Vendedor});
    }
    GravaSql(
        {"insert into caixa (numerocaixa,numerodocumento,dataemissao,empresa,formapagamento,cliente,documento,"
         "valor,operador,desconto,datahoraemissao,vendedor,daqui) values ?",
         linhas});
}

/// In the client's record, as the one that he used last.
void GuardaFormaDoCliente(const TTitulo& titulo) {
    if (titulo.Cliente.isEmpty() || titulo.FormaPagamento.isEmpty()) return;
    // It reaches the other installations, but takes back nothing that was corrected there.
    const TSql muda = TSql{"not formapagamento<=>?", titulo.FormaPagamento}.E(Visiveis("cliente"));
    // MySQL evaluates these assignments from left to right, so the timestamp must come first: once
    // the form is overwritten, the condition would be false and the change would not be marked.
    // The null-safe comparison makes a client with no form yet count as different. Of several
    // records with the same name, the order and the limit pick one.
    GravaSql(
        {"update cliente set atualizado=atualizado+interval if(?,1,0) second,formapagamento=if(?,?,formapagamento) "
         "where fantasia=? order by ? limit 1",
         muda, muda, titulo.FormaPagamento, titulo.Cliente, FichasParaAEmpresa(titulo.Empresa)});
}

void Grava(const TDocumentoAPagar& documento, const TCondicoesDePagamento& condicoes, TData hoje) {
    // A quotation has no open type, so this is false for it and it gets neither fees nor cash
    // rows, though its titles are written.
    const bool aReceber = TipoEmAberto(documento, condicoes.Condicao) == TTipoTitulo::Receber;
    const bool temTaxas = documento.Recebe && condicoes.Condicao != TCondicao::ContaCliente;
    const TFormasDePagamento formas =
        temTaxas ? LeFormasDePagamento(documento.EmpresaDosTitulos()) : TFormasDePagamento();

    TTransacaoDeTitulos transacao;
    documento.Trava(transacao);
    // Under the lock, so that the names that it finds registered stay so.
    if (condicoes.Condicao != TCondicao::ContaCliente) ConfereLinhas(documento, condicoes.Parcelas);
    // Built in the order of the rows, because the loop below pairs title and row by index. Both
    // name checks that follow still come before the first insert.
    std::vector<TTitulo> titulos;
    for (const TParcelaAPagar& parcela : condicoes.Parcelas) titulos.push_back(TituloDe(documento, condicoes, parcela));
    condicoes.NomesVistos.Exige(transacao, titulos);
    ExigeNomeCadastrado(transacao, &TTitulo::Empresa, documento.EmpresaDosTitulos());
    if (temTaxas) CarregaFinanceiro();
    // One per form of payment, kept through the whole loop, so that Proximo takes the instalments
    // of a form in their order and those of another form do not mix with them.
    QHash<QString, TLiquidos> liquidos;
    std::vector<TFatoDeTitulo> cobrancas;
    for (std::size_t i = 0; i < titulos.size(); ++i) {
        const TParcelaAPagar& parcela = condicoes.Parcelas[i];
        TTitulo& titulo = titulos[i];
        const QString nomeDaForma = ChaveDoNome(parcela.FormaPagamento);
        TFormaDePagamento forma = formas.value(nomeDaForma);
        // Whoever is sent a slip pays all of it to the firm, whatever its bank then charges.
        if (forma.Administracao > 0 && !DispensaBoleto(parcela.FormaPagamento, titulo.Empresa)) forma.Administracao = 0;
        // Taken from the row, which stays as it was, because the title's planned value may be
        // replaced just below.
        const TMoeda bruto = parcela.ValorBruto > 0 ? parcela.ValorBruto : parcela.ValorPrevisto;
        // Rows of the card page are not reduced here. For the others, if the form leaves 97.00 of
        // 100.00, a row planned and paid at 100.00 ends with 97.00 in both fields. The test for a
        // discount must come before ValorPrevisto is overwritten, and a full payment copies the
        // new value instead of computing its own, so that the two cannot differ by a cent.
        if (condicoes.Condicao != TCondicao::Cartao && forma.Administracao > 0) {
            const bool semDesconto = titulo.ValorReal == titulo.ValorPrevisto;
            titulo.ValorPrevisto = liquidos[nomeDaForma].Proximo(forma, titulo.ValorPrevisto);
            titulo.ValorReal = semDesconto ? titulo.ValorPrevisto : forma.Liquido(titulo.ValorReal);
        }
        if (bruto != titulo.ValorPrevisto) titulo.ValorComTaxa = bruto;
        // Goes before the fee and the fact, as both are tied to this title, the fact by its
        // identity.
        InsereTitulos({&titulo, 1});
        if (aReceber) LancaTaxaRetida(titulo, bruto, TaxaRetida(forma, bruto, titulo.ValorPrevisto), hoje);
        cobrancas.push_back({.Titulo = titulo.Identidade, .Fato = TFato::Cobranca, .Numero = documento.Pedido.Numero});
    }
    if (condicoes.Condicao != TCondicao::ContaCliente) AnotaFatos(transacao, cobrancas);
    if (aReceber) LancaCaixa(documento, titulos);

    // The form of the last row wins: a down payment in cash followed by instalments by card leaves
    // the card's. It relies on there being at least one title.
    if (documento.Recebe && ConfigAtiva("atualizarformapagcliente")) GuardaFormaDoCliente(titulos.back());
    GravaLog("Condições de Pagamento",
             QString("Documento=%1 Cli/For=%2 Parcelas=%3 Valor=%4")
                 .arg(documento.Pedido.Numero, documento.Pedido.ClienteFornecedor,
                      QString::number(condicoes.Parcelas.size()), Formatada(TotalPrevisto(condicoes.Parcelas))));
    transacao.Confirma();
}

}  // namespace

// The terms come by value, so what is done to the rows of a running account does not reach the
// caller's list. That is done before the checks, which must judge the row that will be stored.
void LancaCondicoes(const TDocumentoAPagar& documento, TCondicoesDePagamento condicoes, TData hoje) {
    TParcelasAPagar& parcelas = condicoes.Parcelas;
    const bool naConta = condicoes.Condicao == TCondicao::ContaCliente;
    if (naConta) {
        // One debt, whatever was done to its row.
        parcelas.resize(1);
        parcelas[0].Documento = DocumentoContaCliente;
        parcelas[0].Reabre();
    }
    if (documento.Recebe && !CreditoLiberado(documento, parcelas, hoje)) Aborta();
    if (condicoes.Condicao != TCondicao::Cartao) ConfereTotal(TotalPrevisto(parcelas), documento.Total);
    LiberaData(documento, TipoEmAberto(documento, condicoes.Condicao), parcelas, hoje);

    Grava(documento, condicoes, hoje);
}

// Sums whole titles: one counts at its planned value while its paid value is null or zero, and
// drops out once something was paid on it.
TMoeda SaldoDaContaCliente(const QString& cliente, const QString& empresa) {
    return SomaSql("recpag", "valorprevisto",
                   TitulosDoCliente(cliente, empresa)
                       .E({"tipo='2' and documento=? and coalesce(valorreal,0)=0", DocumentoContaCliente}));
}

}  // namespace torvic
