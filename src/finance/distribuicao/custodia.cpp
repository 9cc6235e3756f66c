/*
 * Hands titles to a bank: marks them received for a value computed by rate and days, and notes a
 * fact that can hold the account and form they had before. `CustodiaTitulos` does this for a batch
 * within one transaction. `ComoAntesDaCustodia` reads the fact to give those names back, and
 * `AcompanhaCustodia` moves or deletes it when the payment is edited. They look it up by title,
 * payment date and paid value, so these have to agree between title and fact.
 */
#include "finance/distribuicao/custodia.h"

#include <unordered_map>

#include "common/chaves/direitos.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/schema/formas.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The `recno` of the account and of the form of payment that each title names, null for a name that is not registered.
/// By the title's own.
std::unordered_map<qint64, TLinha> ContasEFormas(const std::vector<TTitulo>& titulos) {
    std::unordered_map<qint64, TLinha> cadastros;
    // The subqueries yield null for an unknown name where an inner join would drop the title.
    // `<=>` also matches two null companies, and its result sorted downwards puts the company's
    // own account before a namesake elsewhere.
    for (const TLinha& linha : LeSql(
             {"select recno,(select recno from conta where clienteconta=recpag.clienteconta order by "
              "conta.empresa<=>recpag.empresa desc,? limit 1) conta,"
              "(select recno from formapag where descricao=recpag.formapagamento order by ? limit 1) forma from recpag "
              "where recno in (?)",
              ContasParaAEmpresa("recpag.empresa"), FormasParaAEmpresa("recpag.empresa"), RecnosDe(titulos)}))
        cadastros.emplace(linha["recno"].Inteiro(), linha);
    return cadastros;
}

/// With the account and the form that the title had before it was first handed to a bank.
TFatoDeTitulo FatoDe(const TTitulo& titulo, const TLinha& cadastro, const TCustodia& custodia) {
    // A title already in custody keeps the account and form of its earlier fact. Taking the
    // current ones would record the bank's as the original.
    const std::optional<TFatoDeTitulo> anterior =
        titulo.Pago() ? CustodiaDe(titulo.Identidade, titulo.DataPagamento, titulo.ValorReal) : std::nullopt;
    TFatoDeTitulo fato = anterior.value_or(TFatoDeTitulo{.Titulo = titulo.Identidade, .Fato = TFato::Custodia});
    fato.Data = custodia.Data;
    fato.Valor = custodia.ValorDe(titulo);
    if (anterior) return fato;
    const TValor conta = cadastro["conta"], forma = cadastro["forma"];
    // A name that is not registered could not be found again.
    if ((conta.Nulo() && !titulo.ClienteConta.isEmpty()) || (forma.Nulo() && !titulo.FormaPagamento.isEmpty()))
        return fato;
    // Zero stands for a title that named none. An empty `Documento`, left by the return above,
    // tells `ComoAntesDaCustodia` that the former names are unknown.
    fato.Conta = conta.Inteiro();
    fato.Numero = titulo.FormaPagamento;
    fato.Documento = QString::number(forma.Inteiro());
    return fato;
}

}  // namespace

TMoeda TCustodia::ValorDe(const TTitulo& titulo) const {
    constexpr int DiasDoMes = 30;
    const int dias = titulo.DataVencimento.Vazia() ? 0 : Data - titulo.DataVencimento;
    // Simple interest over a month of 30 days. At 3%, 1000.00 handed over 15 days after the due
    // date gains 1000 * 45 / 3000 = 15 and gives 1015.00; 10 days before it, the negative days
    // take 10 off and give 990.00.
    return titulo.ValorPrevisto + titulo.ValorPrevisto.Proporcao(Taxa * dias, 100 * DiasDoMes);
}

void ExigeCustodiavel(const TTitulo& titulo, bool substituiPagamento) {
    // In another account, the full value of a card payment would count beside its title.
    ExigeNoCampo(!titulo.EhDistribuido() && titulo.ClienteConta != ContaInexistente, {},
                 " não é possível fazer Custódia de lançamentos do tipo Distribuído !!!");
    ExigeNoCampo(!titulo.Conciliado, {}, " não é possível fazer Custódia de lançamentos Conciliados !!!");
    const QString inicio = " não é possível fazer Custódia do documento [" + titulo.Documento + "], ";
    ExigeNoCampo(!titulo.EhPar(), {}, inicio + "que tem outro associado a ele !!!");
    // An unpaid title is done here; the rest concerns a payment that custody would overwrite.
    if (!titulo.Pago()) return;
    ExigeNoCampo(substituiPagamento, {}, inicio + "que já tem pagamento !!!");
    ExigeNoCampo(TemDireito("CprAlterarRecebido") && TemDireito("CprMudaValorRecebido"), {},
                 " Você não tem Direito a Alterar o Valor de um evento já Recebido, operação Abortada !!!");
    ExigeNoCampo(!ValoresPresos(titulo), {}, inicio + "cuja diferença já foi lançada !!!");
}

void ExigeCustodiavel(const TTitulo& titulo, const TCustodia& custodia) {
    // A hand-over well before the due date can eat up the value: 100.00 at 10% and 300 days early
    // comes to 0 and is refused.
    ExigeNoCampo(custodia.ValorDe(titulo).Centavos() > 0, "TaxaCustodia",
                 ", com essa data e essa taxa nada resta a receber do documento [" + titulo.Documento + "] !!!");
    ExigeCustodiavel(titulo, custodia.SubstituiPagamentos);
}

void CustodiaTitulos(std::span<const TTitulo> titulos, const TCustodia& custodia, const std::function<void()>& avanca) {
    TTransacaoDeTitulos transacao;
    const std::vector<TTitulo> travados = TravaTitulos(titulos);
    ExigeNomeCadastrado(transacao, &TTitulo::ClienteConta, custodia.Conta);
    ExigeNomeCadastrado(transacao, &TTitulo::FormaPagamento, custodia.Forma);
    const TAcompanhamento familia(transacao, IdentidadesDe(travados));
    // Has to be read before the loop: the query takes the names from `recpag`, where
    // `AlteraTitulo` writes the bank's.
    const auto cadastros = ContasEFormas(travados);
    std::vector<TFatoDeTitulo> fatos;
    for (std::size_t i = 0; i < travados.size(); ++i) {
        const TTitulo& titulo = travados[i];
        const TMoeda valor = custodia.ValorDe(titulo);
        // The caller's copy may be old. If the expected value or the due date changed meanwhile so
        // that the amount differs, the batch stops rather than record an amount other than the
        // caller's.
        if (valor != custodia.ValorDe(titulos[i])) throw TTituloMudou(titulo);
        ExigeCustodiavel(titulo, custodia);
        fatos.push_back(FatoDe(titulo, cadastros.at(titulo.Recno), custodia));
        AlteraTitulo(titulo,
                     {"tipo=?,datapagamento=?,valorreal=?,clienteconta=?,formapagamento=?",
                      CodigoDoTipo(TTipoTitulo::Recebido), custodia.Data, valor, custodia.Conta, custodia.Forma});
        if (!Iguais(titulo.ClienteConta, custodia.Conta))
            LembraAnotacoes(transacao, titulo.Identidade, {ColunaDaConta});
        // `titulo` still has the values from before the update, so the log keeps the account that
        // was replaced.
        if (titulo.Pago()) {
            GravaLog("Custódia de Recebido", ResumoDoTitulo(titulo) + "\r\nConta=" + titulo.ClienteConta +
                                                 "\r\nNovo Valor Real=" + Formatada(valor));
        }
        // Runs with the transaction open and the titles locked, so it should be brief.
        if (avanca) avanca();
    }
    // First, since a card's fee follows a new form of payment only outside custody.
    AnotaFatos(transacao, fatos);
    familia.Conclui();
    transacao.Confirma();
}

TTitulo ComoAntesDaCustodia(TTitulo titulo) {
    if (!titulo.Pago()) return titulo;
    const std::optional<TFatoDeTitulo> custodia = CustodiaDe(titulo.Identidade, titulo.DataPagamento, titulo.ValorReal);
    if (!custodia || custodia->Documento.isEmpty()) return titulo;
    // One that is no longer registered leaves the title the bank's.
    const auto devolve = [](QString& nome, bool tinha, const TSql& registrado) {
        const TResultado achado = LeSql(registrado);
        if (!tinha || !achado.Vazio()) nome = tinha ? achado.Valor().Texto() : QString();
    };
    const qint64 forma = custodia->Documento.toLongLong();
    devolve(titulo.ClienteConta, custodia->Conta != 0,
            {"select clienteconta from conta where recno=?", custodia->Conta});
    // The `recno` wins, so a renamed form comes back under its new name; the description finds one
    // that was registered anew.
    devolve(titulo.FormaPagamento, forma != 0,
            {"select descricao from formapag where recno=? or descricao=? order by recno=? desc limit 1", forma,
             custodia->Numero, forma});
    return titulo;
}

void AcompanhaCustodia(const TTransacaoDeTitulos& transacao, const TTitulo& travado, TDataset& titulos,
                       bool creditoDoBanco) {
    const TData data = titulos["datapagamento"].Data();
    const TMoeda valor = titulos["valorreal"].Moeda();
    if (!travado.Pago() || (data == travado.DataPagamento && valor == travado.ValorReal)) return;
    std::optional<TFatoDeTitulo> custodia = CustodiaDe(travado.Identidade, travado.DataPagamento, travado.ValorReal);
    if (!custodia) return;
    // The bank may credit the whole, and take its interest apart.
    if (creditoDoBanco || valor == travado.ValorReal || IguaisEmCentavos(valor, travado.ValorPrevisto)) {
        // The fact follows the payment, or `CustodiaDe` would no longer find it by the new date
        // and value.
        custodia->Data = data;
        custodia->Valor = valor;
        return AnotaFatos(transacao, {&*custodia, 1});
    }
    if (!data.Vazia()) return;
    // Read before the delete below, which removes the fact it depends on. A name changed in this
    // same edit is kept.
    const TTitulo antes = ComoAntesDaCustodia(travado);
    if (!titulos["clienteconta"].Alterado()) titulos["clienteconta"] = antes.ClienteConta;
    if (!titulos["formapagamento"].Alterado()) titulos["formapagamento"] = antes.FormaPagamento;
    // It would take the same amount, paid by the client on the same day, for the bank's.
    GravaSql({"delete from fatotitulo where id_titulo=? and fato=?", travado.Identidade, LetraDe(TFato::Custodia)});
}

}  // namespace torvic
