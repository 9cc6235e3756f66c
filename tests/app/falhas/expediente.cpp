/*
 * Sets up one fixed state, runs write commands on activities, visits, clients and prices against
 * it, and turns the resulting rows into text that can be compared. `RepoeExpediente` puts the rows
 * back, small wrappers call the commands with arguments that fit those rows, and
 * `ComandosDoExpediente` lists them with the statement that marks the end of the work.
 * `RetratoDoExpediente` builds the query for the comparison. Keys, names and days such as 900, LUA
 * and `Dia` have to agree between the state, the wrappers and the patterns in the list.
 */
#include "app/falhas/expediente.h"

#include "activities/agenda/visita.h"
#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/criacao.h"
#include "activities/mensageiro/conversas.h"
#include "common/clientes/clientes.h"
#include "common/estoque/saldos.h"
#include "common/pessoal/pessoal.h"
#include "common/tabelas/leiaute_txt.h"
#include "config/global/dados/gravacao.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/cartas/carta.h"
#include "maintenance/importacao/importacao.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/profissionais/horarios.h"
#include "registry/prospectos/regras_prospecto.h"
#include "tables/dados/precos.h"
#include "tables/dados/rotinas.h"

namespace torvic {
namespace {

/// ANA's, with a visit and a receivable.
const TChaveAtividade Atividade{"AT-00000050/a0"};
/// RUI's, with attachments and no follow-up.
const TChaveAtividade Alheia{"AT-00000049/a0"};
// One number is a key in several tables at once: 900 is the client MAR, ANA's follow-up, the
// visit, the prospect LUA and a title. As a title it stays clear of 901 to 907, which
// `RepoeFinanceiro` adds to `recpag`.
constexpr qint64 Registro = RegistroDoExpediente;
// On a Wednesday, day 3, this is 9 days back, the Monday of the week before. `Dia + 4` is that
// week's Friday, so the range up to `Dia + 6` given to `GeraHorarios` reaches the table `sexta`.
const TData Dia = DiaDoExpediente;

void Cria() {
    CriaAtividade({.Cliente = "LUA", .Problema = "Ligar", .Responsavel = "RUI", .Copias = {"EVA"}});
}

void Encaminha() {
    EncaminhaAtividade(Atividade, {.Responsavel = "RUI", .Destinatarios = {"EVA", "LIA"}, .Texto = "Veja"});
}

void Conclui() {
    ConcluiAtividade(Atividade, "Feito", DataHoraServidor(), DataHoraServidor());
}

void Agenda() {
    IncluiVisita({.Cliente = "LUA", .Vendedor = "ANA SOUZA", .Inicio = {Dia + 1, {9, 0}}, .Observacao = "Vender"});
}

/// As a window shows it that was opened before either command.
TVisita VisitaAberta() {
    // Reads the row as it is now, then puts the day back to `Dia`: if `Remarca` has already moved
    // the visit to `Dia + 1`, the caller holds a copy that no longer matches the row.
    TVisita visita = LeVisita(Registro);
    visita.Inicio.Data = Dia;
    return visita;
}

/// To the time that `Agenda` takes.
void Remarca() {
    const TVisita lida = VisitaAberta();
    TVisita visita = lida;
    visita.Inicio.Data = Dia + 1;
    AlteraVisita(lida, visita);
}

void Converte() {
    TDataset prospecto;
    prospecto.Abre(TcDb->Rede, {.Tabela = "clipot", .Condicao = "fantasia='LUA'"});
    // A refusal has to surface as an exception, so an absent row and a false result both throw.
    // The empty test comes first, so `Atual()` is called only when there is a row.
    if (prospecto.Vazio() || !ConverteClientePotencial(prospecto.Atual())) throw TErro("not converted");
}

// The lines rely on the layout that `RepoeExpediente` saves for `cliente`, whose one field is
// `fantasia`. `[1]` picks by position, so reordering `Importacoes()` would change what runs here.
void Importa() {
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"LUA", "SOL"});
    ImportaTxt(Importacoes()[1]);
}

// The state has 0 in both columns and the snapshot reads both, so a save cut between the two
// tables would show, for example as 2 in `multaatraso` with 0 still in `cobencargos`.
void Configura() {
    TAjustes ajustes;
    TAjustes::Define(ajustes["configferrolimbado"]["multaatraso"], 2);
    TAjustes::Define(ajustes["configquilar"]["cobencargos"], 10);
    GravaAjustes(ajustes);
}

// The debts hold pointers to the debtors and to the title they share, so these locals have to
// outlive the call.
void Cartas() {
    const TTituloVencido titulo{.Empresa = "MATRIZ"};
    const TDevedor lua{.Ficha = {"LUA"}}, sol{.Ficha = {"SOL"}};
    const TDivida daLua{&lua, {&titulo}}, doSol{&sol, {&titulo}};
    RegistraCartas({.Destinatarios = {&daLua, &doSol}}, 0);
}

}  // namespace

// The third field is a pattern for the statement that counts as the last step, so it has to be
// narrow enough to miss earlier ones. `converte` ends in a space to tell `clipot` from
// `clipotcontato`, and `folha` ends in the date of `Dia + 3`, the last day it asks for.
const std::vector<TComandoDoExpediente>& ComandosDoExpediente() {
    // The subjects: ANA's activity (a) and RUI's (b), the numbers of activities (n), the visits (v), the clients (c),
    // and those of the other tables.
    static const std::vector<TComandoDoExpediente> comandos = {
        {"cria", Cria, "^commit", "np"},
        {"encaminha", Encaminha, "^commit", "ao"},
        {"conclui", Conclui, "^delete from `andamat`", "a"},
        {"agenda", Agenda, "^insert into agenda", "nvp"},
        {"remarca", Remarca, "^update `andamat`", "av"},
        {"cancela", [] { CancelaVisita(VisitaAberta()); }, "^delete from agenda", "av"},
        {"prospecta",
         [] {
             Prospecta(Registro, {"Prospectar", "Ligar"});
         },
         "^insert into andamat", "ncp"},
        {"converte", Converte, "^delete from clipot ", "cp"},
        {"importa", Importa, "^delete from `cliente`", "c"},
        {"horarios", [] { GeraHorarios(Registro, Dia, Dia + 6); }, "^insert into `sexta`", "e"},
        {"reajusta", [] { ReajustaPrecos(1, 10); }, "^commit", "g"},
        {"clona",
         [] {
             ClonaKit({"MATRIZ", "A"}, {"MATRIZ", "B"});
         },
         "^insert into kitprima"},
        {"configura", Configura, "^update .?configquilar"},
        {"cartas", Cartas, "^insert into ocorreuhst"},
        {"envia",
         [] {
             // EVA comes last because the pattern waits for the insert that mentions her; change
             // the order and the pattern has to follow.
             EnviaRecado("Olá", {"LIA", "EVA"});
         },
         "^insert into conversa.*EVA", "o"},
        {"arquiva",
         [] {
             ArquivaRecados({1, 2});
         },
         "^delete from `conversa`"},
        {"complementa", [] { ComplementaAtividade(Atividade, "Mais"); }, "^update `andamat`", "a"},
        {"confirma", [] { ConfirmaVisita(VisitaAberta()); }, "^update `andamat`", "v"},
        {"comenta", [] { ComentaAndamento(Atividade, Registro + 1, "Veja"); }, "^commit", "a"},
        {"captura", [] { CapturaAtividade(Alheia); }, "^insert into `andamat`", "bp"},
        {"grava atividade",
         [] {
             GravaAtividade(Alheia, {{"responsavel", "EVA"}});
         },
         "^insert into `andamat`", "b"},
        {"exclui atividade", [] { ExcluiAtividade(Alheia); }, "^delete from `atendcli`", "b"},
        {"folha", [] { MontaArquivoPonto("LIA", Dia, Dia + 3); },
         "^insert into ponto.*" + QString::fromStdString((Dia + 3).Iso()), "l"},
        {"envelopes", [] { GeraNumerosDeEnvelope(1, 3); }, "^commit"},
        {"reconta", [] { ContagemSaldo(); }, "^commit", "s", false},
    };
    return comandos;
}

// Returns a copy, so callers may filter or reorder it without touching the static lists. It
// includes `ComandosDaTroca`, with the limit on where those can run.
std::vector<TComandoDoExpediente> TodosOsComandos() {
    std::vector<TComandoDoExpediente> todos;
    for (const auto tabela : {ComandosDaTroca, ComandosDoExpediente, ComandosDoFinanceiro, ComandosDosCadastros})
        std::ranges::copy(tabela(), std::back_inserter(todos));
    return todos;
}

void RepoeExpediente() {
    // Has to precede the transaction, because creating a table commits implicitly in MySQL and
    // MariaDB. `RepoeFinanceiro` later copies `vistos` to `recpag` with `select *`, which needs
    // the same columns in both.
    GravaSql("create table if not exists vistos like recpag");
    // `RepoeFinanceiro` has to run before the list of inserts below: it deletes the titles that
    // are not ACME's, which would include title 900, inserted there without a client.
    TTransacao transacao(TcDb->Rede);
    RepoeFinanceiro();
    for (const char* tabela : {"andamat", "atendclianexo", "concluid", "andamhs", "agenda", "clipot", "clipotcontato",
                               "contat", "dentista", "segunda", "sexta", "estoquepreco", "kitprima", "ocorreuhst",
                               "conversa", "conversahst", "ponto", "envelope", "estoque"})
        GravaSql({"delete from ?", Identificador(tabela)});
    const QString& numero = Atividade.Numero;
    // Deletes come before inserts, so repeated runs do not pile up rows. The counter is set to 50,
    // the number in `Atividade` and the highest inserted here. The visit and title 900 carry that
    // number too, which ties them to the activity.
    for (const TSql& sql : std::initializer_list<TSql>{
             "replace into contador (recno,quilar) values (1,50)",
             "delete from atendcli where cliente<>'ACME'",
             "delete from cliente where fantasia<>'ACME'",
             {"insert into cliente (recno,id_cliente,empresa,fantasia) values "
              "(?,8,'MATRIZ','MAR'),(?,7,'MATRIZ','RIO')",
              Registro, Registro + 1},
             "insert into contat (fantasia,contato) values ('MAR','IVO'),('RIO','LEO')",
             "insert into estoque set empresa='MATRIZ',codigo='A',saldo=5,reservado=2",
             {"insert into atendcli set numero=?,cliente='MAR',atendente='ANA',responsavel='ANA'", numero},
             {"insert into andamat set recno=?,numero=?,atendente='ANA'", Registro, numero},
             {"insert into andamat set recno=?,numero=?,atendente='IVO',fim=?", Registro + 1, numero, Dia},
             {"insert into atendcli set recno=?,numero=?,cliente='LUA',atendente='RUI',responsavel='RUI'", Registro,
              Alheia.Numero},
             {"insert into atendclianexo (id_atendimento) values (?),(?)", Registro, Registro},
             {"insert into recpag set id_recpag=?,documento=?,tipo='2'", Registro, numero},
             {"insert into agenda set recno=?,fantasia='MAR',id_cliente=8,vendedor='ANA SOUZA',"
              "datainicio=?,vendagerada=?",
              Registro, TDataHora{Dia, {9, 0}}, numero},
             {"insert into clipot set recno=?,fantasia='LUA',empresa='MATRIZ'", Registro},
             "insert into clipotcontato (fantasia,contato) values ('LUA','RUI'),('LUA','EVA')",
             {"insert into dentista set "
              "recno=?,nome='RUI',empresa='MATRIZ',segmanini='08:00',segmanfim='09:00',segmanint=30,"
              "segmancad=1,sexmanini='08:00',sexmanfim='09:00',sexmanint=30,sexmancad=1",
              Registro},
             "insert into estoquepreco (tabelacodigo,codigo,preco) values (1,'A',10),(1,'B',20)",
             "insert into kitprima (empresa,codigoproduto,codigo) values "
             "('MATRIZ','A','X'),('MATRIZ','A','Y'),('MATRIZ','B','Z')",
             "update configferrolimbado,configquilar set "
             "multaatraso=0,cobencargos=0,comissaoprincipal='A',comissaosecundario='A'",
             "insert into conversa (recno,usuarioorigem,usuariodestino) values (1,'RUI','ANA'),(2,'EVA','ANA')"})
        GravaSql(sql);
    // Comes before the update of `vendedor` below, which also names RUI, EVA and LIA: this method
    // itself adds only IVO, and updating an absent row does nothing without an error.
    RepoeCadastros();
    // Only people with a login can be written to.
    GravaSql("insert into vendedor (apelido,nome,empresa) values ('IVO','IVO','MATRIZ')");
    GravaSql("update vendedor set direitosenha='x' where apelido in ('RUI','EVA','IVO','LIA')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 10}}});
    transacao.Confirma();
}

// Only builds the query. `concat_ws` skips nulls, so a prospect whose `contato` is null reads
// `clipot|LUA`, and one with it set `clipot|LUA|1`.
TSql RetratoDoExpediente() {
    const std::pair<QString, TSql> tabelas[] = {
        {"atendcli", "numero,cliente,responsavel,fim>0,prazoconclusao,length(problema)"},
        {"concluid", "numero,cliente,responsavel,prazoconclusao"},
        {"andamat", "numero,atendente,fim>0,length(andamento)"},
        {"andamhs", "numero,atendente,fim>0"},
        {"agenda", "fantasia,datainicio,vendagerada,quemconfirmou"},
        {"clipot", "fantasia,contato>0"},
        {"clipotcontato", "fantasia,contato"},
        {"cliente", "id_cliente,fantasia,vendedor"},
        {"contat", "fantasia,contato"},
        {"segunda", "data,dentista"},
        {"sexta", "data,dentista"},
        {"estoquepreco", "codigo,preco"},
        {"kitprima", "codigoproduto,codigo"},
        {"configferrolimbado", "multaatraso"},
        {"configquilar", "cobencargos"},
        {"ocorreuhst", "cliente"},
        {"recpag",
         "id_recpag,documento,tipo,cliente,clienteconta,operador,formapagamento,valorreal,tipolancamento,"
         "documentoauxiliar"},
        {"hstconta", "id_recpag,cliente,clienteconta,operador"},
        {"ocorreu", "cliente"},
        {"conta", "clienteconta"},
        {"os", "numero,cliente"},
        {"osdet", "numero"},
        {"vendedor", "id_vendedor,apelido,nome"},
        {"visiemp", "apelido,descricao"},
        {"vendedoratividade", "id_vendedor,id_atividade"},
        {"fornec", "fantasia"},
        {"forneccontato", "registro"},
        {"dentista", "nome"},
        {"formapag", "descricao"},
        {"atendclianexo", "id_atendimento"},
        {"venda", "numero,cliente"},
        {"vendadet", "numero"},
        {"movihst", "numero,cliente"},
        {"dethst", "numero"},
        {"ponto", "usuario,data"},
        {"envelope", "numero"},
        {"estoque", "saldo,reservado,fornecedor"},
        {"contador", "quilar"},
        {"conversa", "usuarioorigem,usuariodestino"},
        {"conversahst", "usuarioorigem"}};
    std::vector<TSql> partes{"select concat_ws('|','rights',count(*),sum(status='T')) from vensenblob"};
    for (const auto& [tabela, colunas] : tabelas)
        partes.push_back({"select concat_ws('|',?,?) from ?", tabela, colunas, Identificador(tabela)});
    // `union all` keeps equal rows: the two attachments of activity 900 give `atendclianexo|900`
    // twice, so losing one would show. Sorting by the text makes the result independent of storage
    // order.
    return {"? order by 1", TSql::Junta(partes, " union all ")};
}

}  // namespace torvic
