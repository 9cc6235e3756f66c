/*
 * Replaces a client's open receivables with a new instalment plan that cannot be undone.
 * `CredoraDe`, `TitulosNegociaveis` and `ClassificacaoProposta` supply what is put to the clerk,
 * and `ConfereProposta` checks the terms. `LancaAcordo` then checks the finished `TAcordo` again,
 * locks the old titles, takes a number, inserts the new titles, writes their `bordero` rows and
 * moves the old ones from `recpag` to `hstcobra`. That order matters: the `bordero` rows need the
 * identities of titles already inserted. The agreement's number ties both sides together, in the
 * new documents and in the old titles' `historico`.
 */
#include "finance/acordos/acordo.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "common/clientes/taxas.h"
#include "common/numeracao/numeracao.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/bordero.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "db/schema/formas.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/cobranca/contatos.h"
#include "finance/condicoes/parcela.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/titulos/nomes.h"
#include "platform/quantos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// What `bordero`'s amounts can hold.
constexpr TMoeda MaiorAcordo = 9'999'999'999LL;

/// A debt that "2072" puts off for a lifetime would leave the collection desk, and nothing undoes an agreement.
constexpr int MaiorEsperaEmMeses = 24;

/// A name that a receivable is filed under, and the table that must have it.
struct TNomeExigido {
    // Goes to `ExigeNoCampo` with the message, so that a refusal names the field it is about.
    const char* Campo;
    QString Valor;
    QString Rotulo;
    // Concerns a blank value alone: one that is filled in is looked up whether or not it is
    // mandatory.
    bool Obrigatorio;
    const char* Tabela;
    const char* Coluna;
    // What else the row must meet to count, such as a form of payment still in use.
    TSql Condicao{};
};

/// A slip is still to be paid.
bool EntradaPagaHoje(const TAcordo& acordo, TData hoje) {
    return acordo.ComEntrada && acordo.Plano.front().Vencimento == hoje &&
           !ParaBusca(acordo.FormaDaEntrada).contains("boleto");
}

// Runs the same two tests over a list of names, then checks that the last two belong together. It
// reads the front of the plan through `EntradaPagaHoje`, so `ConfereAcordo` calls it last, once
// the plan is known to add up.
void ConfereClassificacao(const TAcordo& acordo, TData hoje) {
    // Bound by position, in the order in which `ClassificacaoProposta` fills them: form, account,
    // centre, plan. All are text, so reordering the fields would swap them without a compile
    // error.
    const auto& [forma, conta, centro, plano] = acordo.Classificacao;
    const bool exigeForma = ConfigAtiva("FormaObrigatorioR");
    const TSql deReceita = "tipox in ('R','A')";
    // The old titles may still be in one that was closed, which issues no slips, and nothing undoes an agreement.
    const TSql formaAberta = "coalesce(ativo,'')<>'N'", contaAberta = "coalesce(ativa,'')<>'N'";
    // Without a down payment its form is passed as blank and not mandatory, which lets it through.
    // The account becomes mandatory, whatever the settings say, when the down payment is received
    // today, as that money has to land somewhere.
    const TNomeExigido nomes[] = {
        {"formaentrada", acordo.ComEntrada ? acordo.FormaDaEntrada : QString(), "Forma de Pagamento da entrada",
         acordo.ComEntrada && exigeForma, "formapag", "descricao", formaAberta},
        {"formapagamento", forma, "Forma de Pagamento", exigeForma, "formapag", "descricao", formaAberta},
        {"clienteconta", conta, "Conta Corrente", EntradaPagaHoje(acordo, hoje) || ConfigAtiva("ContaObrigatorioR"),
         "conta", "clienteconta", contaAberta},
        {"custoprincipal", centro, "Centro de Resultado", ConfigAtiva("PrincipalObrigaR"), "ccustop", "descricao",
         deReceita},
        {"custosecundario", plano, "Plano de Contas", ConfigAtiva("SecundarioObrigaR"), "ccustos", "descricao",
         deReceita}};
    for (const TNomeExigido& nome : nomes) {
        // A blank optional name passes both tests; a blank mandatory one stops here, and a name
        // that is filled in but unknown stops at the next.
        ExigeNoCampo(!nome.Valor.isEmpty() || !nome.Obrigatorio, nome.Campo, ", " + nome.Rotulo + " em Branco !!!");
        ExigeNoCampo(nome.Valor.isEmpty() || Existe(nome.Tabela, nome.Coluna, nome.Valor, nome.Condicao), nome.Campo,
                     ", " + nome.Rotulo + " [" + nome.Valor +
                         "] não consta no cadastro para contas a receber, ou está fora de uso !!!");
    }
    // Both names may be registered and still not go together. A blank plan has nothing to match.
    ExigeNoCampo(plano.isEmpty() || Existe("ccustos", "descricao", plano, PlanosDoCentro(centro)), "custosecundario",
                 ", Centro de Resultado x Plano de Contas não Cadastrado !!!");
}

// Shared by the proposal and the final check. An agreement may add charges but not forgive
// principal. The test against zero matters when the principal itself is zero: 0 against 0 would
// pass the first comparison.
void ConfereNegociado(TMoeda negociado, TMoeda principal) {
    ExigeNoCampo(negociado >= principal && negociado > 0, "negociado",
                 ", o valor negociado não pode ser menor que o principal, " + Formatada(principal) + " !!!");
    ExigeNoCampo(negociado <= MaiorAcordo, "negociado", ", o valor negociado é grande demais !!!");
}

std::vector<TTitulo> TravaOsAntigos(const TAcordo& acordo) {
    std::vector<TTitulo> vistos;
    for (const TTituloNegociavel& titulo : acordo.Titulos) vistos.push_back(titulo.Titulo);
    // The party, the delay and the slips that the clerk was shown are part of what she agreed to.
    return TravaComoVistos(vistos);
}

/// The counter can be set back in the settings, and other installations count on their own, but two agreements must
/// never share their documents.
QString NovoNumero(const QString& empresa) {
    // Every plan has a first instalment, so looking for `CO-01/` is enough; the two underscores
    // stand for whatever count follows. The space after the number in `historico` keeps 12 from
    // matching the history of 123.
    for (;;) {
        // The loop ends only because each call gives another number, so one already in use is
        // skipped.
        const QString numero = ProximoNumero(empresa, "CO", "recpag");
        if (!Existe("bordero", {"empresa=? and documento like ?", empresa, "CO-01/__" + numero}) &&
            !Existe("hstcobra",
                    {"empresa=? and historico like ?", empresa, ComecaCom(HistoricoDoAcordo(numero) + ' ')}))
            return numero;
    }
}

// Takes the rows as locked, not as the clerk's screen had them. What hangs on each title is dealt
// with first, while the row is still in `recpag`.
void ArquivaOsAntigos(const TTransacaoDeTitulos& transacao, const std::vector<TTitulo>& antigos, const QString& numero,
                      TData hoje) {
    std::vector<qint64> recnos;
    std::vector<TFatoDeTitulo> faturados;
    for (const TTitulo& titulo : antigos) {
        recnos.push_back(titulo.Recno);
        ApagaDependentes(titulo.Identidade);
        // The order's number is kept as a fact under the title's identity.
        if (titulo.NoGrupo("OS"))
            faturados.push_back(
                {.Titulo = titulo.Identidade, .Fato = TFato::OrdemDeServico, .Numero = titulo.DocumentoAuxiliar});
    }
    AnotaFatos(transacao, faturados);
    // Closes each title at what was owed, dated today. `TitulosSubstituidos` and
    // `ParcelasNoLugarDe` search and cut `historico` at " Data:", so changing this text would cut
    // the link between old titles and their instalments.
    MoveRegistros({.Origem = "recpag",
                   .Destino = "hstcobra",
                   .Condicao = {"recno in (?)", recnos},
                   .Trocas = {{"datapagamento", {"?", hoje}},
                              {"valorprevisto", ValorDevido},
                              {"valorreal", ValorDevido},
                              {"historico", {"?", HistoricoDoAcordo(numero) + " Data:" + Texto(hoje)}}}});
}

/// The settings may have what is paid by some form go to an account of its own, as cash to the drawer.
QString ContaDaForma(const TTitulo& titulo) {
    // The title's own account stands when its form has none linked to it.
    return PrimeiroPreenchido(
        {ContaVinculada(titulo.FormaPagamento, LeFormasDePagamento(titulo.Empresa)), titulo.ClienteConta});
}

/// One for which the client gave a cheque is not paid by slip, as the others may be: its receipt is void should the
/// cheque bounce, and no bank's return takes its number for a slip's.
QString FormaDaParcela(const TAcordo& acordo, qsizetype linha) {
    const bool entrada = linha == 0 && acordo.ComEntrada;
    const QString& escolhida = entrada ? acordo.FormaDaEntrada : acordo.Classificacao.FormaPagamento;
    // The choice stands in three cases: no cheque was given, the form is already one of cheque, or
    // it is a down payment whose form was picked on purpose.
    if (acordo.Plano[linha].Cheque.isEmpty() || ParaBusca(escolhida).contains("cheque") ||
        (entrada && !escolhida.isEmpty()))
        return escolhida;
    // The form is looked up under its present name, since a firm may have renamed it.
    const QString cheque = NomeAtualDaForma("CHEQUE");
    // It must be in use, have no positive `administracao`, and belong to this company or to none.
    // Otherwise the instalment keeps the form that was chosen.
    const bool serve = Existe("formapag", "descricao", cheque,
                              {"coalesce(ativo,'')<>'N' and coalesce(administracao,0)<=0 and coalesce(empresa,'') in "
                               "(?,'')",
                               acordo.Empresa});
    return serve ? cheque : escolhida;
}

/// An instalment by card is posted as a sale's: in the card's account, and without what its operator keeps.
void PoeNoCartao(TTitulo& parcela) {
    // Changes the title in place, and leaves one that is not by card as it was.
    if (!EhDeCartao(parcela.FormaPagamento, parcela.Empresa)) return;
    parcela.ClienteConta = ContaDaForma(parcela);
    const TMoeda taxa = TaxaRetidaDe(parcela.ValorPrevisto, parcela.FormaPagamento, parcela.Empresa);
    if (taxa <= 0) return;
    // The gross is saved before the fee comes off. An instalment of 100.00 with a fee of 3.00 ends
    // with `ValorComTaxa` 100.00 and `ValorPrevisto` 97.00; with no fee, `ValorComTaxa` is left
    // unset.
    parcela.ValorComTaxa = parcela.ValorPrevisto;
    parcela.ValorPrevisto -= taxa;
}

// Makes one title for each line of the plan, in the same order, which `InsereBordero` relies on to
// pair them by index. Their identities are not set yet.
std::vector<TTitulo> NovosTitulos(const TAcordo& acordo, const QString& numero, TData hoje) {
    std::vector<TTitulo> titulos;
    const qsizetype linhas = std::ssize(acordo.Plano);
    for (qsizetype i = 0; i < linhas; ++i) {
        const TParcelaDoAcordo& parcela = acordo.Plano[i];
        titulos.push_back({.Tipo = TTipoTitulo::Receber,
                           .Empresa = acordo.Empresa,
                           .Cliente = acordo.Cliente.Fantasia,
                           .Documento = DocumentoDaParcela(numero, i, linhas),
                           .DataDocumento = hoje,
                           .DataVencimento = parcela.Vencimento,
                           .ValorPrevisto = parcela.Valor,
                           .CustoPrincipal = acordo.Classificacao.CustoPrincipal,
                           .CustoSecundario = acordo.Classificacao.CustoSecundario,
                           .FormaPagamento = FormaDaParcela(acordo, i),
                           .ClienteConta = acordo.Classificacao.ClienteConta,
                           .NumeroDocumento = parcela.Cheque,
                           .Historico = JuntaPreenchidos(
                               {HistoricoDoAcordo(numero), "Parcela", PosicaoNoPlano(i, linhas), parcela.Banco}, " ")});
    }
    // Must come before the down payment is settled below, which copies `ValorPrevisto` into
    // `ValorReal`: a card payment of 100.00 with a fee of 3.00 is then received as 97.00, not
    // 100.00.
    for (TTitulo& titulo : titulos) PoeNoCartao(titulo);
    // Only the first title can be born as received; the others stay open even if they fall due
    // today.
    if (EntradaPagaHoje(acordo, hoje)) {
        TTitulo& entrada = titulos.front();
        entrada.Tipo = TTipoTitulo::Recebido;
        entrada.DataPagamento = hoje;
        entrada.ClienteConta = ContaDaForma(entrada);
        entrada.ValorReal = entrada.ValorPrevisto;
    }
    return titulos;
}

// Needs titles that `InsereTitulos` has already stored, since each row and each fact carries the
// title's identity.
void InsereBordero(const TTransacaoDeTitulos& transacao, const TAcordo& acordo, const std::vector<TTitulo>& titulos) {
    // A copy, because `DescontaEncargos` works out the value without charges in the plan itself
    // and the agreement must stay as it was confirmed.
    TPlanoDoAcordo plano = acordo.Plano;
    DescontaEncargos(plano, acordo.Principal(), acordo.Negociado);
    // The user may not see the client's record.
    const QString nome = LeSql({"select nome from cliente where fantasia=? order by ? limit 1", acordo.Cliente.Fantasia,
                                FichasParaAEmpresa(acordo.Empresa)})
                             .Valor()
                             .Texto();
    // `ParcelasDoCliente` builds the same text to find these rows again, so both must go through
    // `ClienteDoBordero`.
    const QString cliente = ClienteDoBordero(acordo.Cliente.Fantasia, nome);
    std::vector<TSql> linhas;
    std::vector<TFatoDeTitulo> parcelas;
    for (qsizetype i = 0; i < std::ssize(titulos); ++i) {
        const TTitulo& titulo = titulos[i];
        parcelas.push_back({.Titulo = titulo.Identidade, .Fato = TFato::Parcela, .Numero = titulo.Documento});
        // The values follow the column list of the insert below. Principal and negotiated value
        // are those of the whole agreement, repeated on each row, so they must not be summed over
        // the rows; `ValorSemEncargos` and `ValorDevido` are the instalment's own.
        linhas.push_back({"(?,?,?,?,?,?,?,?,?,?,?,?,?)", titulo.Identidade, titulo.Empresa, cliente, titulo.Documento,
                          titulo.DataDocumento, titulo.DataVencimento, acordo.Principal(), acordo.Negociado,
                          plano[i].ValorSemEncargos, PosicaoNoPlano(i, std::ssize(titulos)), titulo.ValorDevido(),
                          titulo.DataPagamento, titulo.Pago() ? Bordero::Liquidado : Bordero::Pendente});
    }
    GravaSql(
        {"insert into bordero "
         "(id_titulo,empresa,cliente,documento,dataemissao,datavencimento,valorprincipal,valornegociado,"
         "valorsemencargos,plano,valorparcela,datapagamento,ocorrencia) values ?",
         linhas});
    // `SubstituidosPelaParcela` falls back on this number when a title has no `bordero` row to
    // read its document from.
    AnotaFatos(transacao, parcelas);
}

// A label is written only with a value after it, so a title without account or cheque leaves no
// dangling "Conta:" or "Número:".
QString LinhaDoLog(const TTitulo& titulo) {
    const auto seHouver = [](const QString& rotulo, const QString& valor) {
        return valor.isEmpty() ? valor : rotulo + valor;
    };
    return JuntaPreenchidos({titulo.Documento, Texto(titulo.DataVencimento), Formatada(titulo.ValorPrevisto),
                             seHouver("Conta:", titulo.ClienteConta), seHouver("Número:", titulo.NumeroDocumento)},
                            " ");
}

// The old titles leave `recpag` and the agreement cannot be undone, so the log lists both sides in
// full.
void Registra(const TAcordo& acordo, const std::vector<TTitulo>& antigos, const TAcordoLancado& lancado) {
    QStringList linhas{HistoricoDoAcordo(lancado.Numero) + " Cliente:" + acordo.Cliente.Fantasia, "Substituídos:"};
    for (const TTitulo& titulo : antigos) linhas << LinhaDoLog(titulo);
    linhas << "Novos:";
    for (const TTitulo& titulo : lancado.Titulos) linhas << LinhaDoLog(titulo);
    GravaLog("Parcelamento", linhas.join("\r\n"));
}

}  // namespace

// Adds values that `TitulosNegociaveis` rounded title by title, so the sum is in whole cents and
// matches the list on screen.
TMoeda TAcordo::Principal() const {
    TMoeda total;
    for (const TTituloNegociavel& titulo : Titulos) total += titulo.Valor;
    return total;
}

// The same sum with interest and fine; a title that is not late enters at its plain value.
TMoeda TAcordo::Corrigido() const {
    TMoeda total;
    for (const TTituloNegociavel& titulo : Titulos) total += titulo.Corrigido;
    return total;
}

// Picks one company, as an agreement is made with a single creditor. Among visible debts under
// collection, the default company's come first, then those of the client's own, then the earliest
// due. With no such debt, it is the client's company if `FiltrarEmpresa` accepts it, and the
// default one if not.
QString CredoraDe(const TFichaDevedor& cliente) {
    const QString sua = LeSql({"select empresa from cliente where id_cliente=?", cliente.Id}).Valor().Texto();
    const TResultado credora =
        LeSql({"select empresa from recpag where ? order by empresa=? desc,empresa=? desc,datavencimento limit 1",
               TitulosDoCliente(cliente.Fantasia, sua).E(EmCobranca()).E(DeEmpresaAtiva()).E(Visiveis("recpag")),
               Variaveis.EmpresaPadrao, sua});
    // Another company's client of that name may owe in the one in use.
    return PrimeiroPreenchido(
        {credora.Valor().Texto(), FiltrarEmpresa(sua) ? sua : QString(), Variaveis.EmpresaPadrao});
}

std::vector<TTituloNegociavel> TitulosNegociaveis(const QString& cliente, const QString& empresa, TData hoje) {
    const TResultado ficha =
        LeSql({"select multa,juros,diasjuros from cliente where fantasia=? and fantasia<>'' order by ?", cliente,
               FichasParaAEmpresa(empresa)});
    // The fine and interest rates come from the client's record, so without one no debt can be
    // corrected. A blank name finds none and is refused too.
    Exige(!ficha.Vazio(), ", [" + cliente + "] não está no cadastro de clientes !!!");
    const TTaxasDoCliente taxas = TTaxasDoCliente::De(ficha.Primeira());

    std::vector<TTituloNegociavel> titulos;
    for (const TTitulo& titulo :
         LeTitulos({.Tabela = "recpag",
         .Condicao = TSql{"cliente=? and empresa=?", cliente, empresa}.E(EmCobranca()).E(Visiveis("recpag")),
         .Ordem = "datavencimento,recno"})) {
        const TMoeda valor = titulo.ValorDevido();
        // Days late, not below zero: due on the 10th and seen on the 15th gives 5, due on the 20th
        // gives 0. A title with no due date is never late.
        const int dias = titulo.DataVencimento.Vazia() ? 0 : std::max(0, hoje - titulo.DataVencimento);
        const TMoeda corrigido = dias > 0 ? taxas.Corrigido(valor, dias) : valor;
        // Rounded here, once for each title, so that later sums do not gather fractions of a cent.
        titulos.push_back({titulo, dias, valor.Arredondada(), corrigido.Arredondada()});
    }
    return titulos;
}

// Proposes the slip settings' names first and the old title's own where those are blank. The
// account also passes through `ContaProposta`, which is given the title's company.
TClassificacao ClassificacaoProposta(const TTitulo& titulo) {
    const TLinha padrao =
        LeSql(
            "select boletoformapagamento,boletocontacorrente,boletocentroresultado,boletoplanoconta from "
            "configferrolimbado")
            .Primeira();
    // Trimmed, so that a setting holding only spaces does not hide the title's value.
    const auto ou = [&](int coluna, const QString& doTitulo) {
        return PrimeiroPreenchido({padrao[coluna].Texto().trimmed(), doTitulo});
    };
    return {ou(0, titulo.FormaPagamento),
            PrimeiroPreenchido({ContaProposta(TFamiliaTitulo::Receber, padrao[1].Texto().trimmed(), titulo.Empresa,
                                              titulo.ClienteConta),
                                titulo.ClienteConta}),
            ou(2, titulo.CustoPrincipal), ou(3, titulo.CustoSecundario)};
}

// Both rights are needed because an agreement creates receivables and takes others away.
// `LancaAcordo` asks again.
bool PodeParcelar() {
    return TemDireito("CprIncluirReceber") && TemDireito("CprExcluirReceber");
}

// Checks the terms from which a plan is drawn up; the plan's own lines are left to
// `ConfereAcordo`.
void ConfereProposta(const TPropostaDeAcordo& proposta, TMoeda principal, TData hoje) {
    ConfereNegociado(proposta.Negociado, principal);
    const TData limite = hoje.MaisMeses(MaiorEsperaEmMeses);
    const auto proxima = [&](TData data) { return data >= hoje && data <= limite; };
    ExigeNoCampo(proposta.Entrada >= 0 && proposta.Entrada < proposta.Negociado, "entrada",
                 ", a entrada deve ser menor que o valor negociado, e não pode ser negativa !!!");
    // A down payment of zero means there is none, and its date is then ignored.
    ExigeNoCampo(proposta.Entrada == 0 || proxima(proposta.DataEntrada), "dataentrada",
                 ", a data da entrada deve ser válida, de hoje a " + Texto(limite) + " !!!");
    // The down payment takes a line of the plan, so with one the clerk may ask for one instalment
    // less.
    const int maximo = MaximoDeParcelas - (proposta.Entrada > 0);
    ExigeNoCampo(proposta.Parcelas >= 1 && proposta.Parcelas <= maximo, "parcelas",
                 QString(", o número de parcelas deve ficar entre 1 e %1 !!!").arg(maximo));
    ExigeNoCampo(proxima(proposta.PrimeiroVencimento), "vencimento",
                 ", o primeiro vencimento deve ser uma data válida, de hoje a " + Texto(limite) + " !!!");
}

// Checks the plan line by line, as it will be posted, without looking at the proposal. The first
// failure stops it.
void ConfereAcordo(const TAcordo& acordo, TData hoje) {
    ExigeNoCampo(!acordo.Titulos.empty(), "titulos", ", marque os títulos que entram no parcelamento !!!");
    for (const TTituloNegociavel& titulo : acordo.Titulos) {
        ExigeNoCampo(titulo.PodeEntrar(), "titulos",
                     ", o título [" + titulo.Titulo.Documento + "] faz parte do grupo [" +
                         titulo.Titulo.DocumentoAuxiliar +
                         "] e não pode entrar em um parcelamento: desfaça antes o rateio !!!");
    }
    ConfereNegociado(acordo.Negociado, acordo.Principal());
    // Searches for an agreement's documents use `CO-__/__`, two characters for the position and
    // two for the count, so a limit above 99 would put instalments out of their reach.
    ExigeNoCampo(std::ssize(acordo.Plano) <= MaximoDeParcelas, "plano", ", o plano tem parcelas demais !!!");
    // The limit moves along with the plan, starting from today. If today is 10/01/2025, the first
    // instalment may fall due up to 10/01/2027, and, if it does, the second up to 10/01/2029.
    TData anterior = hoje;
    for (qsizetype i = 0; i < std::ssize(acordo.Plano); ++i) {
        const auto& parcela = acordo.Plano[i];
        const QString qual = " da parcela " + PosicaoNoPlano(i, std::ssize(acordo.Plano));
        ExigeNoCampo(parcela.Valor > 0 && parcela.Valor == parcela.Valor.Arredondada(), "plano",
                     ", o valor" + qual + " deve ser maior que zero, em centavos inteiros !!!");
        ExigeNoCampo(parcela.Vencimento >= hoje, "plano", ", o vencimento" + qual + " deve ser de hoje em diante !!!");
        const TData limite = anterior.MaisMeses(MaiorEsperaEmMeses);
        ExigeNoCampo(parcela.Vencimento <= limite, "plano",
                     ", o vencimento" + qual + " deve ser até " + Texto(limite) + " !!!");
        // The latest date so far, not the last one: dates need not be in order, and an early line
        // must not pull the limit back for those after it.
        anterior = std::max(anterior, parcela.Vencimento);
    }
    // Has to match to the cent. An empty plan fails here too, since the negotiated value is above
    // zero.
    const TMoeda total = TotalDoPlano(acordo.Plano);
    ExigeNoCampo(
        total == acordo.Negociado, "plano",
        ", as parcelas somam " + Formatada(total) + " e o valor negociado é " + Formatada(acordo.Negociado) + " !!!");
    ConfereClassificacao(acordo, hoje);
}

// Only composes the question and changes nothing.
QString PerguntaDoAcordo(const TAcordo& acordo, TData hoje) {
    std::vector<TTitulo> antigos;
    for (const TTituloNegociavel& antigo : acordo.Titulos) antigos.push_back(antigo.Titulo);
    QString pergunta = ", confirma o parcelamento de " + Quantos(std::ssize(acordo.Titulos), "título", "títulos") +
                       " em " + Quantos(std::ssize(acordo.Plano), "parcela", "parcelas") + ", no total de " +
                       EmMoeda(acordo.Negociado) +
                       " ?\nOs títulos antigos saem do contas a receber, e isso não pode ser desfeito.";
    // The same test that `NovosTitulos` applies, so with the same `hoje` the clerk is told of a
    // receipt exactly when one will be posted.
    if (EntradaPagaHoje(acordo, hoje))
        pergunta += "\n\nA entrada, de " + EmMoeda(acordo.Plano.front().Valor) + ", fica recebida hoje.";
    const QString boletos = AvisoDeBoletos(antigos);
    return boletos.isEmpty() ? pergunta : pergunta + "\n\n" + boletos;
}

// `hoje` is passed in and used throughout, so checks, documents and payment dates agree even if
// midnight passes meanwhile.
TAcordoLancado LancaAcordo(const TAcordo& acordo, TData hoje) {
    if (!PodeParcelar()) throw Erro(", você não tem direito a fazer parcelamentos !!!");
    // Zero or less means there is no such occurrence to record, and the agreement goes ahead
    // without the contact entry.
    const qint64 ocorrencia = IdDaOcorrencia("TÍTULO RENEGOCIADO");
    // No table can be created once the transaction is open.
    for (const char* tabela : {"bordero", "hstcobra", "ocorreuhst"}) GaranteTabela(tabela);

    TTransacaoDeTitulos transacao;
    // Under the lock, so that the names that it finds registered stay so.
    ConfereAcordo(acordo, hoje);
    // From here on the locked rows are used for the old titles, not the copies in `acordo`.
    std::vector<TTitulo> antigos = TravaOsAntigos(acordo);
    // The title that comes back replaces the one in the list, so that archive and log work with it
    // as it is after leaving the distribution.
    for (TTitulo& titulo : antigos)
        if (titulo.NoGrupo("DT")) titulo = TiraDaDistribuicao(transacao, titulo);
    // Taken only after the checks and the lock, so a refusal there uses up no number.
    TAcordoLancado lancado{NovoNumero(acordo.Empresa), {}};
    lancado.Titulos = NovosTitulos(acordo, lancado.Numero, hoje);
    // The new ones first, so that they never take the ids of those that leave.
    InsereTitulos(lancado.Titulos);
    InsereBordero(transacao, acordo, lancado.Titulos);
    ArquivaOsAntigos(transacao, antigos, lancado.Numero, hoje);
    if (ocorrencia > 0)
        RegistraConcluidos({{&acordo.Cliente, acordo.Empresa}}, ocorrencia, HistoricoDoAcordo(lancado.Numero));
    Registra(acordo, antigos, lancado);
    // Any exception above leaves before this line, so nothing is confirmed unless every step went
    // through.
    transacao.Confirma();
    return lancado;
}

// Gives the `recno`s of the new instalments that may go out as slips. Of three, with the first
// received today and the second covered by a cheque, only the third is returned.
std::vector<qint64> ParcelasComBoleto(const TAcordoLancado& lancado) {
    // A firm that calls none of them a slip may want slips all the same.
    std::vector<qint64> semBoleto = SemNumeroDeBoleto(IdentidadesDe(lancado.Titulos));
    // When every instalment is in the list it tells nothing apart, so it is emptied and excludes
    // none. The tests for payment and cheque still apply.
    if (semBoleto.size() == lancado.Titulos.size()) semBoleto.clear();
    std::vector<qint64> recnos;
    for (const TTitulo& titulo : lancado.Titulos) {
        if (!titulo.Pago() && titulo.NumeroDocumento.isEmpty() && std::ranges::count(semBoleto, titulo.Identidade) == 0)
            recnos.push_back(titulo.Recno);
    }
    return recnos;
}

}  // namespace torvic
