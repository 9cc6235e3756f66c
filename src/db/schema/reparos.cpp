/*
 * Repairs shared data with statements on the network database: it collects city and district names
 * into lists, completes CEST codes, and makes client and supplier ids unique before copying them
 * to the rows that refer to them by name. The id repair depends on its order, since copies made
 * before the renumbering would carry the old, shared ids. `NumeraLinhas` is the common numbering
 * step and leaves locking to its caller.
 */
#include "db/schema/reparos.h"

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "platform/sql/transacao.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// The condition limits both the cleaning and the collecting; the default takes every row.
struct TOrigemDeNomes {
    QString Tabela;
    QString Coluna;
    TSql Condicao = "true";
};

/// Cleans the names at each source and adds the new ones to the table `lista`, whose column has its name.
void CompletaLista(const QString& lista, const std::vector<TOrigemDeNomes>& origens) {
    constexpr int LarguraDaLista = 30;
    TConexao& rede = TcDb->Rede;
    const TSql destino = Identificador(lista);
    for (const TOrigemDeNomes& origem : origens) {
        if (!ColunaExiste(rede, origem.Tabela, origem.Coluna)) continue;
        const TSql tabela = Identificador(origem.Tabela);
        const TSql coluna = Identificador(origem.Coluna);
        // The inner call removes quotes, percent signs, semicolons, backslashes and backticks
        // anywhere; the outer one strips spaces and control characters from both ends. " D'Oeste;
        // " becomes "DOeste".
        const TSql limpo{"regexp_replace(regexp_replace(?, ?, ''), ?, '')", coluna, R"(['%;"\\`])",
                         R"(^[\x00- ]+|[\x00- ]+$)"};
        // Cleaning only removes characters, so a different length means a change. Comparing the
        // texts themselves could overlook trailing spaces. It must come before the insert, which
        // reads the cleaned names.
        rede.Executa({"update ? set ?=? where ? and char_length(?)<>char_length(?)", tabela, coluna, limpo,
                      origem.Condicao, coluna, limpo});
        // Names are cut to 30 characters before they are compared, so two that differ only after
        // that make one entry. Null and empty names fail the test `nome<>''`.
        rede.Executa(
            {"insert into ? (?) select nome from (select distinct left(?, ?) nome from ? where ?) nomes "
             "where nome<>'' and not exists (select 1 from ? where ?=nome)",
             destino, destino, coluna, LarguraDaLista, tabela, origem.Condicao, destino, destino});
    }
    rede.Executa({"update ? set atualizado=now() where atualizado is null", destino});
}

// A seven-character code found through the NCM replaces the item's own. Otherwise a code that the
// item has is cleared, as `PreencheCest` sends only malformed ones here, and an item without one
// stays as it is.
void CorrigeCestDoItem(const TLinha& item) {
    constexpr int DigitosDoCest = 7;
    const QString ncm = item["ncm"].Texto();
    const QString atual = item["cest"].Texto();
    const QString cest = TcDb->Rede.Valor({"select cest from tabcest where ncm like ? limit 1", Contem(ncm)}).Texto();
    const QString qual = "item: empresa=" + item["empresa"].Texto() + " Código=" + item["codigo"].Texto();
    const auto grava = [&](const TValor& novo, const QString& detalhe) {
        // The log entry follows the update inside one attempt, so an update that throws leaves no
        // entry.
        SePuder([&] {
            GravaSql({"update estoque set cest=?, atualizadodatahora=now() where recno=?", novo, item["recno"]});
            GravaLog("Atualizado CEST", detalhe);
        });
    };
    if (cest.size() == DigitosDoCest) {
        grava(cest, "Usuário confirmou a atualização do campo Cest relacionando a informação do NCM do " + qual +
                        " NCM=" + ncm + " e preencheu seguinte cest " + cest);
    } else if (!atual.isEmpty()) {
        grava({}, "Usuário foi informado que o código preenchido no campo Cest[" + atual + "] está fora do padrão no " +
                      qual);
    }
}

// Every row of a repeated id gets a new number, the first one included: with ids 4, 4 and 7 the
// highest is 7, so the two rows with 4 become 8 and 9.
void RenumeraRepetidos(const QString& tabela, const QString& coluna) {
    const TSql nome = Identificador(tabela);
    const TSql id = Identificador(coluna);
    const auto repetidos =
        TcDb->Rede.Consulta({"select ? from ? where ? is not null group by 1 having count(*)>1", id, nome, id});
    if (repetidos.Vazio()) return;
    // The registry gives out new ids under the same lock.
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(coluna);
    // The highest id is read after the lock is taken, so a number given out meanwhile under that
    // lock is not used again.
    NumeraLinhas(TcDb->Rede, tabela, coluna, {"? in (?)", id, repetidos.Inteiros()},
                 TcDb->Rede.Valor({"select max(?) from ?", id, nome}).Inteiro());
    transacao.Confirma();
}

}  // namespace

void AtualizaCidades() {
    CompletaLista("cidade", {{"cliente", "cidade"}});
}

void AtualizaBairros() {
    CompletaLista("bairro", {{"cep", "bairro", {"cidade=?", Variaveis.EmpresaCidade}},
                             {"cliente", "BairroComercial"},
                             {"cliente", "BairroCob"}});
}

void PreencheCest() {
    if (!GaranteTabela("estoque", "cest") || !GaranteTabela("tabcest")) return;
    // Padding comes first: "12345" becomes "0012345" and needs no lookup. What the query below
    // still finds are items with no code or one that is too long.
    GravaSql("update estoque set cest=lpad(cest,7,'0'), atualizadodatahora=now() where cest<>'' and length(cest)<7");
    GravaSql("update tabcest set cest=lpad(cest,7,'0') where cest<>'' and length(cest)<7");
    const TResultado itens = TcDb->Rede.Consulta(
        "select recno, empresa, codigo, ncm, cest from estoque where ncm<>'' and (cest is null or length(cest)<>7)");
    if (itens.Vazio()) return;
    TTrabalhoLongo trabalho("Cest pelo NCM", TTrabalhoLongo::Inteiro);
    for (int feitos = 0; const TLinha& item : itens) {
        CorrigeCestDoItem(item);
        trabalho.Avanca(++feitos, itens.Total());
    }
}

void CorrigeIdCliente() {
    if (!GaranteTabela("cliente") || !GaranteTabela("fornec")) return;
    TTrabalhoLongo trabalho("Verificando ID cliente", TTrabalhoLongo::Inteiro);
    // Ids must be unique before the statements below copy them into sales, orders and activities.
    RenumeraRepetidos("cliente", "id_cliente");
    trabalho.Etapa("Ajustando ID cliente em venda");
    // `locate` gives 0 for a `tipo` outside 2, 8 and 9, and those sales name a client. For '8' it
    // gives 2, which leaves the row to the supplier statement at the end. An empty `tipo` gives 1
    // and goes there too, while a null one meets neither condition.
    GravaSql(
        "update venda inner join cliente on venda.cliente=cliente.fantasia "
        "set venda.id_cliente=cliente.id_cliente where locate(venda.tipo,'289')=0");
    trabalho.Etapa("Ajustando ID cliente em O.S.");
    GravaSql("update os inner join cliente on os.cliente=cliente.fantasia set os.id_cliente=cliente.id_cliente");
    trabalho.Etapa("Ajustando ID cliente em atividades");
    IdentificaClientesDasAtividades();
    trabalho.Etapa("Ajustando ID cliente Potencial");
    GravaSql(
        "update os inner join clipot on os.cliente=clipot.fantasia set os.id_clipot=clipot.id_cliente "
        "where os.tipo='3'");
    trabalho.Etapa("Verificando ID fornecedor");
    RenumeraRepetidos("fornec", "id_fornecedor");
    trabalho.Etapa("Verificando ID compra");
    GravaSql(
        "update venda inner join fornec on venda.cliente=fornec.fantasia "
        "set venda.id_fornecedor=fornec.id_fornecedor where locate(venda.tipo,'289')>0");
}

void IdentificaClientesDasAtividades() {
    // A contact is of no company, so only a client who has the name alone is known. A visit is of its person's company,
    // and comes before the activities, as in the visits' own commands.
    const std::tuple<const char*, const char*, TSql> tabelas[] = {
        {"contat", "fantasia", "outro.empresa"},
        {"agenda", "fantasia", "(select min(empresa) from vendedor where nome=linha.vendedor)"},
        {"atendcli", "cliente", "linha.empresa"},
        {"concluid", "cliente", "linha.empresa"}};
    for (const auto& [tabela, coluna, empresa] : tabelas) {
        if (!ColunaExiste(TcDb->Rede, tabela, "id_cliente")) continue;
        const TSql nome = Identificador(QString("linha.") + coluna);
        // `sabido` is the client whose id and name both match the row; when it exists the row is
        // left alone. A candidate `dele` is refused if some namesake fits the row's company at
        // least as well: own company against another is 1<=0, so it wins, while 0<=0 or 1<=1
        // leaves the row undecided. For contacts the company compared is the namesake's own, so
        // its side is always 1 and any namesake blocks.
        GravaSql(
            {"update ? linha join cliente dele on dele.fantasia=? left join cliente sabido on "
             "sabido.id_cliente=linha.id_cliente and sabido.fantasia=? set linha.id_cliente=dele.id_cliente where "
             "sabido.recno is null and dele.id_cliente>0 and ?<>'' and not exists (select 1 from cliente outro where "
             "outro.fantasia=dele.fantasia and outro.recno<>dele.recno and (dele.empresa<=>?)<=(outro.empresa<=>?))",
             Identificador(tabela), nome, nome, nome, empresa, empresa});
    }
}

void NumeraLinhas(TConexao& conexao, const QString& tabela, const QString& coluna, const TSql& condicao,
                  qint64 ultimo) {
    // The counter is a variable of the database session, so both statements must run on the same
    // connection. With `ultimo` 7, the first row by `recno` gets 8.
    conexao.Executa({"set @numerada=?", ultimo});
    conexao.Executa({"update ? set ?=(@numerada:=@numerada+1) where ? order by recno", Identificador(tabela),
                     Identificador(coluna), condicao});
}

}  // namespace torvic
