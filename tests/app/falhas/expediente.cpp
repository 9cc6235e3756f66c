#include "app/falhas/expediente.h"

#include "activities/agenda/visita.h"
#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/criacao.h"
#include "activities/mensageiro/conversas.h"
#include "common/clientes/clientes.h"
#include "common/tabelas/leiaute_txt.h"
#include "config/global/dados/gravacao.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/cartas/carta.h"
#include "maintenance/importacao/importacao.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/profissionais/horarios.h"
#include "registry/prospectos/regras_prospecto.h"
#include "support/robo.h"
#include "tables/dados/precos.h"
#include "tables/dados/rotinas.h"

namespace torvic {
namespace {

/// ANA's, with a visit and a receivable.
const TChaveAtividade Atividade{"AT-00000050/a0"};
/// The key of the visit, the follow-up, the prospect and the professional.
constexpr qint64 Registro = 900;
const TData Dia{2024, 3, 11};

void Cria() {
    CriaAtividade({.Cliente = "LUA", .Problema = "Ligar", .Responsavel = "RUI", .Copias = {"EVA"}});
}

void Encaminha() {
    EncaminhaAtividade(Atividade, {.Responsavel = "RUI", .Destinatarios = {"EVA"}, .Texto = "Veja"});
}

void Conclui() {
    ConcluiAtividade(Atividade, Registro, "Feito", DataHoraServidor(), DataHoraServidor());
}

void Agenda() {
    IncluiVisita({.Cliente = "LUA", .Vendedor = "ANA SOUZA", .Inicio = {Dia + 1, {9, 0}}, .Observacao = "Vender"});
}

/// To the time that `Agenda` takes.
void Remarca() {
    const TVisita lida = LeVisita(Registro);
    TVisita visita = lida;
    visita.Inicio.Data = Dia + 1;
    AlteraVisita(lida, visita);
}

void Converte() {
    TRobo robo;
    robo.Tolera("já cadastrado").Tolera("em outra estação");
    TDataset prospecto;
    prospecto.Abre(TcDb->Rede, {.Tabela = "clipot"});
    if (prospecto.Vazio() || !ConverteClientePotencial(prospecto.Atual())) throw TErro("not converted");
}

void Importa() {
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"LUA", "SOL"});
    ImportaTxt(Importacoes()[1]);
}

void Configura() {
    TAjustes ajustes;
    TAjustes::Define(ajustes["configferrolimbado"]["multaatraso"], 2);
    TAjustes::Define(ajustes["configquilar"]["cobencargos"], 10);
    GravaAjustes(ajustes);
}

void Cartas() {
    const TTituloVencido titulo{.Empresa = "MATRIZ"};
    const TDevedor lua{.Ficha = {"LUA"}}, sol{.Ficha = {"SOL"}};
    const TDivida daLua{&lua, {&titulo}}, doSol{&sol, {&titulo}};
    RegistraCartas({.Destinatarios = {&daLua, &doSol}}, 0);
}

}  // namespace

const std::vector<TComandoDoExpediente>& ComandosDoExpediente() {
    // The subjects: the activity, the numbers of activities, the visits and the clients.
    static const std::vector<TComandoDoExpediente> comandos = {
        {"cria", Cria, "^commit", "n"},
        {"encaminha", Encaminha, "^commit", "a"},
        {"conclui", Conclui, "^delete from `andamat`", "a"},
        {"agenda", Agenda, "^insert into agenda", "nv"},
        {"remarca", Remarca, "^update andamat", "av"},
        {"cancela", [] { CancelaVisita(Registro); }, "^delete from agenda", "av"},
        {"prospecta",
         [] {
             Prospecta(Registro, {"Prospectar", "Ligar"});
         },
         "^insert into andamat", "nc"},
        {"converte", Converte, "^delete from clipot ", "c"},
        {"importa", Importa, "^delete from `cliente`", "c"},
        {"horarios", [] { GeraHorarios(Registro, Dia, Dia + 6); }, "^insert into `sexta`"},
        {"reajusta", [] { ReajustaPrecos(1, 10); }, "^commit"},
        {"clona",
         [] {
             ClonaKit({"MATRIZ", "A"}, {"MATRIZ", "B"});
         },
         "^insert into kitprima"},
        {"configura", Configura, "^update .?configquilar"},
        {"cartas", Cartas, "^insert into ocorreuhst"},
        {"envia",
         [] {
             EnviaRecado("Olá", {"RUI", "EVA"});
         },
         "^insert into conversa.*EVA"},
        {"arquiva",
         [] {
             ArquivaRecados({1, 2});
         },
         "^delete from `conversa`"},
    };
    return comandos;
}

void RepoeExpediente() {
    TTransacao transacao(TcDb->Rede);
    for (const char* tabela :
         {"andamat", "concluid", "andamhs", "agenda", "clipot", "clipotcontato", "contat", "dentista", "segunda",
          "sexta", "estoquepreco", "kitprima", "ocorreuhst", "conversa", "conversahst"})
        GravaSql({"delete from ?", Identificador(tabela)});
    const QString& numero = Atividade.Numero;
    for (const TSql& sql : std::initializer_list<TSql>{
             "update contador set quilar=50",
             "delete from atendcli where cliente<>'ACME'",
             "delete from cliente where fantasia in ('LUA','SOL')",
             {"delete from recpag where documento=?", numero},
             {"insert into atendcli set numero=?,cliente='SOL',atendente='ANA',responsavel='ANA'", numero},
             {"insert into andamat set recno=?,numero=?,atendente='ANA'", Registro, numero},
             {"insert into recpag set id_recpag=?,documento=?,tipo='2'", Registro, numero},
             {"insert into agenda set recno=?,fantasia='SOL',vendedor='ANA SOUZA',datainicio=?,vendagerada=?", Registro,
              TDataHora{Dia, {9, 0}}, numero},
             {"insert into clipot set recno=?,fantasia='LUA',empresa='MATRIZ'", Registro},
             "insert into clipotcontato (fantasia,contato) values ('LUA','RUI'),('LUA','EVA')",
             {"insert into dentista set recno=?,nome='RUI',segmanini='08:00',segmanfim='09:00',segmanint=30,"
              "segmancad=1,sexmanini='08:00',sexmanfim='09:00',sexmanint=30,sexmancad=1",
              Registro},
             "insert into estoquepreco (tabelacodigo,codigo,preco) values (1,'A',10),(1,'B',20)",
             "insert into kitprima (empresa,codigoproduto,codigo) values "
             "('MATRIZ','A','X'),('MATRIZ','A','Y'),('MATRIZ','B','Z')",
             "update configferrolimbado,configquilar set multaatraso=0,cobencargos=0",
             "insert into conversa (recno,usuarioorigem,usuariodestino) values (1,'RUI','ANA'),(2,'EVA','ANA')"})
        GravaSql(sql);
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 10}}});
    transacao.Confirma();
}

TSql RetratoDoExpediente() {
    const std::pair<QString, TSql> tabelas[] = {{"atendcli", "numero,cliente,responsavel,fim>0,prazoconclusao"},
                                                {"concluid", "numero,responsavel,prazoconclusao"},
                                                {"andamat", "numero,atendente,fim>0"},
                                                {"andamhs", "numero,atendente,fim>0"},
                                                {"agenda", "fantasia,datainicio,vendagerada"},
                                                {"clipot", "fantasia,contato>0"},
                                                {"clipotcontato", "contato"},
                                                {"cliente", "id_cliente,fantasia"},
                                                {"contat", "contato"},
                                                {"segunda", "data"},
                                                {"sexta", "data"},
                                                {"estoquepreco", "codigo,preco"},
                                                {"kitprima", "codigoproduto,codigo"},
                                                {"configferrolimbado", "multaatraso"},
                                                {"configquilar", "cobencargos"},
                                                {"ocorreuhst", "cliente"},
                                                {"recpag", "documento"},
                                                {"contador", "quilar"},
                                                {"conversa", "usuarioorigem,usuariodestino"},
                                                {"conversahst", "usuarioorigem"}};
    std::vector<TSql> partes;
    for (const auto& [tabela, colunas] : tabelas)
        partes.push_back({"select concat_ws('|',?,?) from ?", tabela, colunas, Identificador(tabela)});
    return {"? order by 1", TSql::Junta(partes, " union all ")};
}

}  // namespace torvic
