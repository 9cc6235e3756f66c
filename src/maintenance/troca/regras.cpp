/*
 * Builds the lists that steer an exchange: which rows of which table go into a package, and which
 * rows of a package come in and by what key. Each condition is SQL made from one `TEscopo`, a
 * company with a period, and joined with `Ou` and `E`. The lists for sending and those for
 * receiving must fit each other, as a row that one side sends comes in only if the rule for its
 * table on the other side lets it. The order counts too: packages are merged in the order of the
 * rules, lists of names before the movement that uses them at the branch.
 */
#include "maintenance/troca/regras.h"

#include <QRegularExpression>

#include "base/mes.h"
#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/nomes.h"
#include "platform/texto.h"

namespace torvic {

// Both ends belong to the period, and the company is not tested, so callers add it where it
// matters. A row without a date does not match, which is why some callers add `is null`. With the
// start after the end nothing matches.
TSql TEscopo::NoPeriodo(const QString& data) const {
    return {"? between ? and ?", Identificador(data), Inicio, Fim};
}

// For columns that hold a time as well as a day: `between` with a bare last day would stop at its
// midnight and lose the rest of it. A period of 1 to 3 March runs here from 00:00:01 on the 1st to
// 23:59:59 on the 3rd. Unlike `NoPeriodo`, this asks for the company too.
TSql TEscopo::DaJanela(const QString& momento) const {
    return DaEmpresa().E(
        {"? between ? and ?", Identificador(momento), TDataHora{Inicio, {0, 0, 1}}, TDataHora{Fim, {23, 59, 59}}});
}

// Has no end and starts where `ComAtrasados` puts it, so a title written after the period still
// matches. It does not test the company either.
TSql TEscopo::Escritos() const {
    return {"datahoraatualizado>=?", TDataHora{ComAtrasados().Inicio, {}}};
}

// Clients noted in `renome` since that same start. One kind of note keeps the client's number as
// text in `antigo`, hence the cast; the other keeps the name in `antigo` and the company in
// `novo`, and counts only with a company filled in. The four values must stay in the order of the
// question marks.
TSql TEscopo::Passaram() const {
    const TDataHora desde{ComAtrasados().Inicio, {}};
    return {
        "id_pessoa in (select cast(antigo as signed) from renome where campo=? and momento>=?) or (fantasia,empresa) "
        "in "
        "(select antigo,novo from renome where campo=? and novo>'' and momento>=?)",
        EmpresaDaPessoa, desde, FichaDoCliente, desde};
}

QString TEscopo::Periodo() const {
    return "Início=" + Texto(Inicio) + " Fim=" + Texto(Fim);
}

// Gives an empty name for a table that is not listed. The names follow no single pattern (`os`
// gives `oshst`, but `venda` gives `movihst`), so a new history needs its own entry here.
QString HistoricoDe(const QString& tabela) {
    static const QMap<QString, QString> historicos{{"venda", "movihst"},  {"vendadet", "dethst"},
                                                   {"os", "oshst"},       {"osdet", "osdethst"},
                                                   {"caixa", "caixahst"}, {"danfe", "danfehst"}};
    return historicos.value(tabela);
}

bool EhTabelaDeLog(const QString& tabela) {
    // The anchors demand the whole name: `lg202403` passes, `xlg202403` and `lg2024031` do not.
    // `RegrasNaMatriz` makes a rule of each name in a package that passes, so a looser pattern
    // would let other tables in as logs.
    static const QRegularExpression nome(R"(\Alg\d{6}\z)");
    return tabela.contains(nome);
}

namespace {

/// The titles that got a slip or a note since the titles `Escritos`: either counts as a write from long before.
TSql ComBoletoOuNota(const TEscopo& e) {
    // Here the date of the fact counts, not those of the title: one issued and paid years ago goes
    // again if a note was added to it yesterday.
    return {"id_titulo in (select id_titulo from fatotitulo where fato in (?,?) and data>=?)",
            LetraDe(TFato::BoletoNaTroca), LetraDe(TFato::Anotacao), e.ComAtrasados().Inicio};
}

/// The suppliers whom the head office knows by a branch's bills alone, and who have one of another company there.
TSql TambemDeOutra() {
    // Complements the test of suppliers in `EnviosDaMatriz`. A supplier without `nome` who stands
    // under company A, and has a bill to pay of company B, is found here; with bills of A alone he
    // is not.
    return {
        "id_pessoa in (select fornec.id_pessoa from fornec join recpag on recpag.cliente=fornec.fantasia and ? where "
        "fornec.nome is null and recpag.tipo in (?) and recpag.empresa<>fornec.empresa)",
        FichasQueChama("fornec", "fantasia", "recpag.empresa"), CodigosDaFamilia(TFamiliaTitulo::Pagar)};
}

}  // namespace

// clang-format off
QStringList ItensDaMatriz() {
    // These names must equal the `Item` texts in `EnviosDaMatriz` to the letter. One that differs
    // raises no error: it merely selects nothing.
    return {"Cliente", "Estoque", "Forma de Pagamento", "Grupo de Estoque", "Movimento de Estoque",
            "Sub-Grupo de Estoque", "Vendedor", "Movimento Financeiro", "Fornecedor", "Alteração de Preço"};
}

// The order of sending is that of the list below, whatever the order of `itens`.
std::vector<TEnvio> EnviosDaMatriz(const TEscopo& e, const QStringList& itens) {
    const QString apagando = "Apagando os Registros fora do Período Específicado";
    // Titles go for every company, as the branch takes them all. They go by due date too, which
    // the branch does not use when it sends: one issued in January, due in March and paid in May
    // goes with a period of March. Sales without a date are asked for apart, since `between`
    // passes over them. For suppliers, `coalesce` keeps one without a company from turning the
    // `not in` into null, which would leave him out.
    std::vector<TEnvio> envios{
        {"Movimento Financeiro", "[RecPag]", "recpag",
         e.NoPeriodo("datadocumento").Ou(e.NoPeriodo("datavencimento")).Ou(e.NoPeriodo("datapagamento")).Ou(e.Escritos())
             .Ou(ComBoletoOuNota(e)),
         apagando},
        {"Cliente", "[Cliente]", "cliente"},
        // Of whom only a branch's bills tell, it knows more itself. The others need him for a bill of theirs alone.
        {"Fornecedor", "[Fornecedor]", "fornec",
         {"(nome is not null or coalesce(empresa,'') not in (select antigo from renome where campo=?) or ?)", Chegou,
          TambemDeOutra()}},
        {"Estoque", "[Estoque]", "estoque"},
        {"Forma de Pagamento", "[Forma de Pagamento]", "formapag"},
        {"Vendedor", "[Vendedor]", "vendedor"},
        {"Alteração de Preço", "[Preços]", "precos"},
        {"Grupo de Estoque", "[Grupo de Estoque]", "grupo"},
        {"Sub-Grupo de Estoque", "[Sub Grupo de Estoque]", "subgrupo"},
        {"Movimento de Estoque", "[Moviemento de Estoque]", "venda", e.NoPeriodo("data").Ou("data is null"), apagando,
         "vendadet", "Preparando Produtos Vendidos para Enviar para Filial"},
    };
    // An empty choice leaves an empty list.
    std::erase_if(envios, [&](const TEnvio& envio) { return !itens.contains(envio.Item); });
    return envios;
}

// There is no choice of items here: the branch sends the whole set, with as many logs as the
// period has months.
std::vector<TEnvio> EnviosDaFilial(const TEscopo& e) {
    // The days to which cash posted in the period belongs. With a period of 10 to 12 March, a row
    // of 3 March that was posted on the 11th puts 3 March in this list, and then all cash of that
    // day goes along.
    TSql postadoDepois{"select dataemissao from caixa where ?", e.DaJanela("datahoraemissao")};
    // The history is asked for first, as a query that names a missing table fails. The space
    // before `union` parts it from the text it is appended to.
    if (TemNaRede("caixahst"))
        postadoDepois += {" union select dataemissao from caixahst where ?", e.DaJanela("datahoraemissao")};
    // Clients go for four reasons: they are of this company, they were renamed or moved, a
    // recently written title names them, or their own record was changed. Without the third, a
    // title could arrive whose client the head office no longer has. The log at the end must stay
    // last, because the loop below compares with it and inserts before it.
    std::vector<TEnvio> envios{
        {.Tabela = "venda", .Vao = e.DoPeriodo("data"), .Aviso = "1/7 - Preparando Vendas para Enviar para Matriz",
         .Itens = "vendadet", .AvisoDosItens = "Preparando Produtos Vendidos para Enviar para Matriz"},
        {.Tabela = "recpag",
         .Vao = e.NoPeriodo("datadocumento").Ou(e.NoPeriodo("datapagamento")).Ou("datadocumento is null").Ou(e.Escritos())
             .Ou(ComBoletoOuNota(e)),
         .Aviso = "2/7 - Preparando Contas a Receber para Enviar para Matriz"},
        // The head office may have deleted whom the branch bills, and the branch may have corrected anybody.
        {.Tabela = "cliente",
         .Vao = e.DaEmpresa().Ou(e.Passaram()).Ou({"fantasia in (select cliente from recpag where ?)", e.Escritos()})
             .Ou({"atualizado>=?", TDataHora{e.ComAtrasados().Inicio, {}}}),
         .Aviso = "3/7 - Preparando Cliente para Enviar para Matriz"},
        {.Tabela = "apurado", .Vao = e.DoPeriodo("data"),
         .Aviso = "4/7 - Preparando Apuração de Caixa para Enviar para Matriz"},
        {.Tabela = "danfe", .Vao = e.DaJanela("datahora"), .Aviso = "Preparando Danfe para Enviar para Matriz"},
        {.Tabela = "apuradodet", .Vao = e.DoPeriodo("data"),
         .Aviso = "5/7 - Preparando Detalhe da Apuração de Caixa para Enviar para Matriz"},
        // Whoever receives it replaces whole days, so what was posted late takes its day along.
        {.Tabela = "caixa", .Vao = e.DoPeriodo("dataemissao").Ou(
             e.DaEmpresa().E({"dataemissao in (?)", postadoDepois})),
         .Aviso = "6/7 - Preparando Movimento do Caixa para Enviar para Matriz"},
        {.Tabela = "os", .Vao = e.DoPeriodo("data"),
         .Aviso = "7/7 - Preparando Ordem de Serviço para Enviar para Matriz",
         .Itens = "osdet", .AvisoDosItens = "Preparando Serviços para Enviar para Matriz"},
        {.Tabela = NomeTabelaLog()},
    };
    // Starts on the first of the month so that the last month is not missed. From 20 January to 5
    // March it visits 1 January, 1 February and 1 March; stepping from the 20th it would reach 20
    // March, past the end, and skip the log of March.
    for (TData mes = InicioDoMes(e.Inicio); mes <= e.Fim; mes = mes.MaisMeses(1)) {
        // Inserting before the last entry keeps the months in order and leaves the same log at the
        // back for the next comparison, so that one is not sent twice.
        if (const QString log = NomeTabelaLog(mes); log != envios.back().Tabela) envios.insert(envios.end() - 1, {.Tabela = log});
    }
    return envios;
}

// `ExisteNaTroca` calls this, and `RegrasNaMatriz`, with an empty scope just to learn the tables,
// so building the rules must not depend on a valid company or period.
std::vector<TRegra> RegrasNaFilial(const TEscopo& e) {
    using enum TSaem;
    // Titles come in whatever their company, while sellers, stock and purchases are limited to the
    // branch's own. Of `venda` only the three types named here enter; any other that the package
    // holds is passed over. The key of a title has `historico` where the head office has
    // `datadocumento`.
    return {
        // All that follows names its sellers and forms of payment as these lists do.
        {.Tabela = "vendedor", .Entram = e.DaEmpresa(), .Saem = Todos,
         .Textos = {"Vendedor", "Adicionando vendedor", "Arquivo Vendedor da empresa ["}},
        {.Tabela = "formapag", .Saem = Todos, .Textos = {"Forma de Pagamento", "Adicionando formapag"}},
        {.Tabela = "estoque", .Entram = e.DaEmpresa(), .Saem = Todos,
         .Textos = {"Estoque", "Adicionando estoque", "Arquivo Estoque da empresa ["}},
        {.Tabela = "cliente", .Saem = Todos, .Textos = {"Cliente", "Adicionando cliente"}},
        {.Tabela = "grupo", .Saem = Todos, .Textos = {"Grupo de Estoque", "Adicionando grupo"}},
        {.Tabela = "precos", .Saem = Todos, .Textos = {"Preços", "Adicionando precos"}},
        {.Tabela = "subgrupo", .Saem = Todos, .Textos = {"SubGrupo de Estoque", "Adicionando subgrupo"}},
        {.Tabela = "fornec", .Saem = Todos, .Textos = {"Fornecedor", "Adicionando fornec"}},
        {.Tabela = "recpag", .Entram = "true", .Saem = TituloATitulo,
         .Chave = {"documento", "cliente", "historico"}, .Textos = {"Financeiro", "Adicionando recpag"}},
        {.Tabela = "venda", .Itens = "vendadet", .Entram = e.DaEmpresa().E("tipo in ('2','4','5')"), .Saem = OsDaChave,
         .Chave = ChaveDoDocumento, .Textos = {"Compra, Entrada Interna, Saída Interna", "Adicionando venda"}},
    };
}

namespace {

// Shared by the head office and the capture, so a change here alters how both match titles.
const QStringList ChaveDoTitulo{"documento", "cliente", "datadocumento"};
// One day may have several counts, told apart by operator and `numerocaixa`; a shorter key would
// take them for one.
const QStringList ChaveDaApuracao{"empresa", "data", "operador", "numerocaixa"};

}  // namespace

// `e` is the period asked for and `enviado` the part of it that the package covers. Cash replaces
// whole days, so it must keep to `enviado`: asked for 1 to 31 March with a package of 10 to 20
// March, only those eleven days may be replaced, or the others would be emptied with nothing to
// fill them. The caller looks up `caixa` and `cliente` by table and uses them without a test, so
// both rules must stay.
std::vector<TRegra> RegrasNaMatriz(const TEscopo& e, const TEscopo& enviado, const QStringList& trazidas) {
    using enum TSaem;
    // Unpaid titles with a slip, and those with notes, come in whatever their dates, to match what
    // the branch sends through `ComBoletoOuNota`. The `coalesce` counts a missing payment date and
    // a zero one alike as unpaid.
    std::vector<TRegra> regras{
        {.Tabela = "caixa", .Entram = enviado.DoPeriodo("dataemissao"), .Propria = "daqui",
         .Textos = {"Caixa", "Incorporando Movimento de Caixa"}},
        {.Tabela = "recpag", .Entram = e.NoPeriodo("datadocumento").Ou(e.NoPeriodo("datapagamento")).Ou(e.Escritos())
             .Ou("versaoboleto>0 and coalesce(datapagamento,0)=0").Ou("anotacoes>''"),
         .Saem = TituloATitulo, .Chave = ChaveDoTitulo, .ExcluiSoOsSeus = true,
         .Textos = {"Financeiro", "Incorporando Financeiro"}},
        {.Tabela = "cliente", .Descarte = "fantasia is null", .Entram = e.DaEmpresa(),
         .Textos = {.Rotulo = "Clientes", .Aviso = "Incorporando Clientes", .RotuloVazio = "Cliente"}},
        {.Tabela = "fornec", .Entram = e.DaEmpresa(), .Textos = {"Fornecedor", "Incorporando Fornecedores"}},
        {.Tabela = "danfe", .Entram = enviado.DaJanela("datahora"),
         .Textos = {.Rotulo = "Danfe", .Aviso = "Incorporando Danfe",
                    .Vazio = "Arquivo Movimento de danfe da empresa [", .RotuloFinal = "danfe", .RotuloVazio = "danfe",
                    .OperacaoInicial = "Capturar HD"}},
        {.Tabela = "venda", .Itens = "vendadet", .Entram = e.DoPeriodo("data"), .Saem = OsDaChave,
         .Chave = ChaveDoDocumento, .Recontagem = TRecontagem::DosProdutos,
         .Textos = {.Rotulo = "Vendas", .Aviso = "Incorporando Vendas", .RotuloFinal = "Venda", .Calado = true}},
        {.Tabela = "os", .Itens = "osdet", .Entram = e.DoPeriodo("data"), .Saem = OsDaChave,
         .Chave = ChaveDoDocumento, .Recontagem = TRecontagem::DosProdutos,
         .Textos = {.Rotulo = "Ordem de Serviço", .Aviso = "Incorporando Ordem de Serviço", .Calado = true}},
        {.Tabela = "apurado", .Itens = "apuradodet", .Entram = e.DoPeriodo("data"), .Saem = OsDaChave,
         .Chave = ChaveDaApuracao, .Textos = {"Apuração de Caixa", "Incorporando Apuração de Caixa"}},
    };
    // This log has a rule even when the package lacks it; those found in the package join it, each
    // once.
    QStringList logs{NomeTabelaLog()};
    for (const QString& tabela : trazidas) {
        if (EhTabelaDeLog(tabela) && !logs.contains(tabela)) logs << tabela;
    }
    for (const QString& log : logs) {
        // Each goes in right behind `caixa`, so they end up reversed: logs A, B and C give
        // `caixa`, C, B, A, `recpag`. This relies on `caixa` being the first rule.
        regras.insert(regras.begin() + 1, {.Tabela = log, .Entram = e.DaJanela("data"), .Teste = e.DaEmpresa(),
                                           .Textos = {log, "Incorporando Log [" + log + "]"}});
    }
    return regras;
}

// Nothing is filtered here: `Item` tells which choice a rule belongs to. `venda` appears twice,
// once for two types of entry and once for all sales, so a rule of this list cannot be found by
// its table alone.
std::vector<TRegra> RegrasDaCaptura(const TEscopo& e) {
    using enum TSaem;
    // One log table is named, that of the month in which the period begins.
    const QString log = NomeTabelaLog(e.Inicio);
    // The sales are this installation's own.
    const TSql deUmaVenda{"numero in (select numero from venda where ?)", e.DaJanela("emissao")};
    // Invoices are chosen by the sale that bears their number, not by a date of their own. The
    // titles are not limited to the company, unlike nearly all the rest.
    return {
        {.Item = ItemDaCaptura::Estoque, .Tabela = "estoque", .Entram = e.DaEmpresa(),
         .Textos = {"Estoque", "Incorporando Estoque", "Arquivo Estoque da empresa ["}},
        {.Item = ItemDaCaptura::Precos, .Tabela = "precos", .Entram = e.DaEmpresa(), .Saem = Nenhum,
         .Textos = {"Alteração de Preços", "Incorporando Alteração de Preços",
                    "Arquivo Alteração Preços da empresa ["}},
        {.Item = "Cliente", .Tabela = "cliente", .Descarte = "fantasia is null", .Entram = e.DaEmpresa(),
         .Textos = {.Rotulo = "Clientes", .Aviso = "Incorporando Clientes", .Vazio = "Arquivo Clientes da empresa [",
                    .RotuloVazio = "Cliente"}},
        {.Item = "Danfe", .Tabela = "danfe", .Entram = e.DaEmpresa().E(deUmaVenda), .Saem = OsDaChave,
         .Chave = ChaveDoDocumento,
         .Textos = {.Rotulo = "Danfe", .Aviso = "Incorporando Dafe", .Vazio = "Arquivo Movimento de danfe da empresa [",
                    .RotuloFinal = "danfe", .RotuloVazio = "danfe", .OperacaoInicial = "Capturar HD Danfe início",
                    .OperacaoFinal = "Capturar HD Danfe fim"}},
        {.Item = "Fornecedor", .Tabela = "fornec", .Entram = e.DaEmpresa(),
         .Textos = {"Fornecedor", "Incorporando Fornecedores", "Arquivo Fornecedor da empresa ["}},
        // All that follows names its clients and suppliers as these lists do.
        {.Item = "Movimento do Varade vo Zuzad", .Tabela = "caixa", .Entram = e.DoPeriodo("dataemissao"),
         .Propria = "daqui", .Textos = {"Caixa", "Incorporando Movimento de Caixa", "Arquivo Movimento de Caixa da empresa ["}},
        {.Item = "Movimento Financeiro", .Tabela = "recpag", .Entram = e.NoPeriodo("datadocumento").Ou("tipo='0'"),
         .Saem = TituloATitulo, .Chave = ChaveDoTitulo,
         .Textos = {"Financeiro", "Incorporando Financeiro", "Arquivo Financeiro da empresa ["}},
        {.Item = "Log de Atividades", .Tabela = log, .Entram = e.DaJanela("data"), .Teste = e.DaEmpresa(),
         .Textos = {log, "Incorporando Log [" + log + "]", "Arquivo " + log + " da empresa ["}},
        {.Item = "Ordem de Serviço e Orçamento", .Tabela = "os", .Itens = "osdet", .Entram = e.DoPeriodo("data"),
         .Saem = OsDaChave, .Chave = ChaveDoDocumento, .Recontagem = TRecontagem::DosProdutos,
         .Textos = {.Rotulo = "Ordem de Serviço", .Aviso = "Incorporando Ordem de Serviço", .Calado = true,
                    .Arquivos = {"Ordem de Serviço", "Ordem de Serviço"}}},
        {.Item = "Apuração de Caixa", .Tabela = "apurado", .Itens = "apuradodet", .Entram = e.DoPeriodo("data"),
         .Saem = OsDaChave, .Chave = ChaveDaApuracao,
         .Textos = {.Rotulo = "Apuração de Caixa", .Aviso = "Incorporando Apuração de Caixa",
                    .Vazio = "Arquivo Apuração de Caixa da empresa [", .Arquivos = {"[Apurado]", "[ApuradoDet]"}}},
        {.Item = ItemDaCaptura::Entradas, .Tabela = "venda", .Itens = "vendadet",
         .Entram = e.DoPeriodo("data").E("tipo in ('2','4')"), .Saem = OsDaChave, .Chave = ChaveDoDocumento,
         .Recontagem = TRecontagem::DosProdutos,
         .Textos = {.Rotulo = "Entrada Interna e Compra", .Aviso = "Incorporando Entrada Interna e Compra",
                    .Calado = true, .Arquivos = {"Vendas", "Vendas"}}},
        {.Item = ItemDaCaptura::Movimento, .Tabela = "venda", .Itens = "vendadet", .Entram = e.DoPeriodo("data"),
         .Saem = OsDaChave, .Chave = ChaveDoDocumento, .Recontagem = TRecontagem::Geral,
         .Textos = {.Rotulo = "Vendas", .Aviso = "Incorporando Vendas", .RotuloFinal = "Venda", .Calado = true,
                    .Arquivos = {"Vendas", "Vendas"}}},
    };
}
// clang-format on

}  // namespace torvic
