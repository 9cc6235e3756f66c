/*
 * Checks the rules behind the agenda without a window: building a week, booking, altering,
 * confirming and cancelling visits, and listing them for print. A test usually books through
 * Marca(), changes a copy of the visit it gets back, hands both versions to AlteraVisita and
 * compares the rows of agenda, atendcli, andamat and recpag. The version read first stands for
 * what a workstation still shows, so using it again after another save plays two people working at
 * once. numero_ is the number that the first booking's activity receives, and the clock stands at
 * 15/03/2024 10:20:30 until a test moves it.
 */
#include <gmock/gmock.h>

#include "activities/agenda/listagem.h"
#include "activities/agenda/visita.h"
#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/organizador/equipe.h"
#include "core/estado/configuracoes.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/texto.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

class RegrasDaAgenda : public TTesteDeAtividades {
protected:
    // The client's name holds an apostrophe and an accent, so it is passed as a parameter. MERCADO
    // is there for visits that change their client.
    RegrasDaAgenda() { Sql({"insert into cliente (fantasia) values (?),('MERCADO')", NaPadaria().Cliente}); }

    // A fresh visit that is not stored yet. Its start, Monday 18/03/2024 09:00, lies after the
    // test clock, so it counts as planned; name and note both carry an apostrophe.
    static TVisita NaPadaria() {
        return {.Cliente = "PADARIA D'ÁGUA",
                .Vendedor = "BRUNO LIMA",
                .Inicio = {{2024, 3, 18}, {9, 0}},
                .Valor = 150,
                .Observacao = "Levar o catálogo\nd'água"};
    }

    // Reads the visit back because booking fills in more than it was given, such as Recno,
    // Documento, Atendimento and Marcou. The Recno of the visit passed in matters: with one, it is
    // booked as a repetition of a stored visit; with 0, as a new one.
    static TVisita Marca(const TVisita& visita = NaPadaria()) {
        IncluiVisita(visita);
        return LeVisita(Valor("select max(recno) from agenda").toLongLong());
    }

    /// The control that the refusal names.
    static QString Recusado(const std::function<void()>& comando) {
        // Empty means that the command went through. Only TRecusa is caught, so an unrelated
        // exception fails the test instead of passing for a refusal.
        try {
            comando();
        } catch (const TRecusa& recusa) {
            return recusa.Onde;
        }
        return {};
    }

    /// Each row as "BRUNO LIMA 09:00:00 0:SOL 2:MAR".
    static QStringList Semana(TPedidoDeSemana pedido) {
        // Every request is set to the week of 11/05/2026, so the cases need not name it.
        pedido.Segunda = {2026, 5, 11};
        QStringList linhas;
        for (const TLinhaDaSemana& linha : MontaSemana(pedido)) {
            linhas << linha.Vendedor + (linha.Inicio.Vazia() ? "" : " " + Texto(linha.Inicio.Hora));
            for (int dia = 0; dia < DiasDaSemana; ++dia) {
                // Only days with a stored visit are printed, numbered from 0 for Monday to 6 for
                // Sunday: 13/05/2026 comes out as 2. A person without visits leaves just the name.
                if (linha.Dias[dia].Recno) linhas.last() += QString(" %1:%2").arg(dia).arg(linha.Dias[dia].Cliente);
            }
        }
        return linhas;
    }
};

TEST_F(RegrasDaAgenda, AWeekHasARowForEachPersonAndTime) {
    // Monday to Saturday lead back to Monday the 11th, but Sunday the 17th leads on to the 18th.
    // This concerns only the week offered for a day: a week itself still runs through its Sunday,
    // as TARDE shows below.
    for (const auto& [dia, segunda] : {std::pair{11, 11}, {13, 11}, {16, 11}, {17, 18}})
        EXPECT_EQ(SegundaDaSemana({2026, 5, dia}), TData(2026, 5, segunda));

    // Leaves three people in the agenda, so that the expected rows are complete. DEMITIDO has left
    // the company and must not get a row.
    Sql("update vendedor set exibiragendavisita='N' where apelido not in ('BRUNO','CARLA','MARIANA')");
    Sql("insert into vendedor (nome,demissao) values ('DEMITIDO','2020-01-01')");
    Sql("insert into cliente (fantasia,bairro) values ('SOL','Centro')");
    Sql("insert into clipot (fantasia,bairro,cidade) values ('MAR','Centro','Ilhéus')");
    // The edges of the week: 00:00 on Monday and 23:59:59 on Sunday belong to it, while 23:59:59
    // on the day before and 00:00 on the next Monday do not. SOL comes from cliente and MAR from
    // clipot, so a filter on the district has to look in both.
    Sql("insert into agenda (vendedor,fantasia,datainicio,datafim) values "
        "('BRUNO LIMA','SOL','2026-05-11 09:00',null),('BRUNO LIMA','MAR','2026-05-13 09:00','2026-05-13 10:00'),"
        "('BRUNO LIMA','CEDO','2026-05-11 00:00',null),('BRUNO LIMA','ANTES','2026-05-10 23:59:59',null),"
        "('BRUNO LIMA','DEPOIS','2026-05-18 00:00',null),(null,'TARDE','2026-05-17 23:59:59',null),"
        "('CARLA DIAS','UMA','2026-06-01 09:00',null),('CARLA DIAS','OUTRA','2026-06-01 09:00',null)");
    // Two visits of one person at the same time get a row each.
    EXPECT_EQ(MontaSemana({.Segunda = {2026, 6, 1}, .Vendedor = "CARLA DIAS"}).size(), 2u) << "one hides the other";
    const QString solto = " 23:59:59 6:TARDE", cedo = "BRUNO LIMA 00:00:00 0:CEDO", nove = "BRUNO LIMA 09:00:00";
    const auto filtro = [](const TFiltroDeVisitas& campos) { return TPedidoDeSemana{.Filtro = campos.Condicao()}; };
    // Without a filter, people with no visits have a row too; with one, only rows holding a
    // matching visit remain. Conditions add up: SOL fits "S" but has no city and MAR fits the city
    // but not "S", so the fifth case is empty. The last one includes its limit, as MAR ended
    // exactly at 10:00.
    const std::pair<TPedidoDeSemana, QStringList> casos[] = {
        {{}, {solto, cedo, nove + " 0:SOL 2:MAR", "CARLA DIAS", "MARIANA REIS"}},
        {{.Setor = "Vendas"}, {solto, cedo, nove + " 0:SOL 2:MAR", "MARIANA REIS"}},
        {{.Vendedor = "CARLA DIAS"}, {"CARLA DIAS"}},
        {filtro({.Bairro = "CEN"}), {nove + " 0:SOL 2:MAR"}},
        {filtro({.Cliente = "S", .Cidade = "ILHÉUS"}), {}},
        {filtro({.Situacao = "CONCLUÍDO"}), {nove + " 2:MAR"}},
        {filtro({.SemVendedor = true}), {solto}},
        {filtro({.Visitado = {.Fim = {{2026, 5, 13}, {10, 0}}}}), {nove + " 2:MAR"}},
    };
    for (const auto& [pedido, linhas] : casos) EXPECT_EQ(Semana(pedido), linhas) << pedido.Filtro;

    // In a medical clinic the agenda offers only staff of the type 'Medico', here MARIANA REIS,
    // and the sector Vendas.
    Configuracoes.TipoClinica = "Médica";
    Sql("update vendedor set tipo='Medico' where apelido='MARIANA'");
    EXPECT_EQ(FuncionariosDaAgenda() + SetoresDaAgenda(), (QStringList{"MARIANA REIS", "Vendas"}));
}

TEST_F(RegrasDaAgenda, AVisitTakesItsActivityFromBookingToConclusion) {
    const TVisita lida = Marca();
    EXPECT_EQ(lida.Documento, numero_);
    // When and by whom it was booked: the test clock and the user logged on.
    EXPECT_EQ(lida.Marcou, "15/03 10:20 ANA");
    EXPECT_EQ(lida.Observacao, "Levar o catálogo\r\nd'água");
    const auto atividade = [] {
        return Linhas("select responsavel,resumoproblema,total,prazoconclusao,fim,solucao from atendcli");
    };
    // The activity goes to the person's login name and is due when the visit starts. Its end and
    // solution are still blank.
    EXPECT_EQ(atividade(), QStringList{"BRUNO|Agendamento de Visita|150|18/03/2024 09:00:00||"});

    // Marks the activity's entries as read and finished, so that the check after the confirmation
    // shows them open again.
    Sql("update andamat set lido=now(),fim=now()");
    ConfirmaVisita(lida);
    EXPECT_EQ(Situacoes(), (QStringList{"BRUNO ---", "BRUNO ---"}));

    // Meanwhile somebody else changes the value.
    TVisita feita = lida;
    feita.Valor = 200;
    AlteraVisita(lida, feita);
    // With a receivable the value counts as billed, so concluding the visit may end its activity
    // too. Without this row the activity would stay open.
    Sql({"insert into recpag set documento=?", numero_ + "-F01"});
    // Starts again from the outdated version, so Valor is 150 in both arguments. Only what differs
    // between them is written, which is why the activity still has 200 at the end.
    feita = lida;
    feita.Inicio.Hora = {11, 0};
    // The cursor is in the end, where the day to which it is put off may be typed.
    feita.Fim = {{2024, 3, 18}, {12, 0}};
    feita.Conclusao = "Adiada";
    // The end on the 18th is three days ahead of the clock and is refused. Once the clock has
    // reached it, the next refusal is for the missing conclusion.
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, feita); }), "DbDataConclusao");
    FixaRelogio({2024, 3, 18}, {12, 0});
    feita.Fim = DataHoraServidor();
    feita.Conclusao.clear();
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, feita); }), "EdConclusao");
    // Neither refusal may have moved the start to 11:00.
    EXPECT_EQ(LeVisita(lida.Recno).Inicio, lida.Inicio);
    feita.Conclusao = "Vendido à vista";
    AlteraVisita(lida, feita);
    EXPECT_EQ(atividade(),
              QStringList{"BRUNO|Agendamento de Visita|200|18/03/2024 11:00:00|18/03/2024 12:00:00|Vendido à vista"});
    EXPECT_EQ(Linhas("select distinct prazo from andamat"), QStringList{"18/03/2024 11:00:00"});
    // Confirming, altering and concluding each add a line to the end of the entry, in the order in
    // which they happened.
    EXPECT_TRUE(Valor("select andamento from andamat")
                    .endsWith("\r\n<- Confirmada Visita por ANA ->\r\n<- Alteração feita por ANA ->"
                              "\r\n<- Visita Concluída por ANA ->"));

    TVisita passada = NaPadaria();
    // Start and end on a day gone by: the visit is recorded afterwards, so nobody booked it and
    // Marcou stays empty.
    passada.Inicio = passada.Fim = {{2024, 3, 14}, {9, 0}};
    EXPECT_EQ(Marca(passada).Marcou, "");
    TVisita daRevenda = NaPadaria();
    daRevenda.Vendedor = "REVENDA SUL";
    daRevenda.Documento = "VN-1";
    Sql("insert into revenda (fantasia,empresa) values ('REVENDA SUL','SUL')");
    EXPECT_EQ(Marca(daRevenda).Documento, "VN-1");
    // Skips the first activity. That one row remains shows that the visit recorded afterwards made
    // none. A reseller has no login, so ANA, who booked it, is responsible; the company comes from
    // revenda, and the foreign number goes into objeto.
    EXPECT_EQ(Linhas("select responsavel,empresa,objeto from atendcli order by recno limit 1,9"),
              QStringList{"ANA|SUL|VN-1"});
}

TEST_F(RegrasDaAgenda, AMistypedDocumentReachesNoPrivateActivityOfOthers) {
    Sql("insert into atendcli set numero='AT-00000077/a0',privado='T',atendente='BRUNO',responsavel='CARLA',total=500");
    Sql("insert into andamat set numero='AT-00000077/a0',atendente='CARLA',andamento='PAUTA',inicio=now()");
    // The user must be an ordinary one who takes no part in the private activity of BRUNO and
    // CARLA.
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    const TVisita lida = Marca();
    TVisita errada = lida;
    errada.Documento = "AT-00000077/a0";
    errada.Valor = 200;
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, errada); }), "DbDocumento");
    // Tries the same number in a new visit. Recno 0 and another hour keep it from counting as a
    // repetition or a duplicate.
    errada.Recno = 0;
    errada.Inicio.Hora = {15, 0};
    EXPECT_EQ(Recusado([&] { IncluiVisita(errada); }), "DbDocumento");

    // Puts the number into the visit behind the rules' back, as if it had been there all along.
    // The visit must still be concludable, but total and progress text of the private activity
    // stay as they were.
    Sql("update agenda set vendagerada='AT-00000077/a0'");
    const TVisita deOutros = LeVisita(lida.Recno);
    TVisita feita = deOutros;
    feita.Fim = DataHoraServidor();
    feita.Conclusao = "Vendido";
    EXPECT_TRUE(AlteraVisita(deOutros, feita));
    EXPECT_EQ(Linhas("select total,andamento from atendcli join andamat using (numero) where privado='T'"),
              QStringList{"500|PAUTA"});

    // The visit's own activity may have become private too, and be archived by now.
    Sql({"insert into concluid set numero=?,privado='T',atendente='BRUNO',responsavel='CARLA',total=500", numero_});
    Sql({"delete from atendcli where numero=?", numero_});
    TVisita corrigida = feita;
    corrigida.Valor = 300;
    AlteraVisita(feita, corrigida);
    EXPECT_EQ(Valor("select total from concluid"), "500");
}

TEST_F(RegrasDaAgenda, AVisitKeepsTheOrganizersWorkAndDoesNotConcludeWhatIsUnbilled) {
    const TVisita lida = Marca();
    // What somebody added in the organizer: a supplement to the problem, a draft solution and a
    // total lowered from 150 to 135.
    Sql("update atendcli set problema=concat(problema,' + complemento'),solucao='Rascunho',total=135");
    TVisita nova = lida;
    nova.Observacao = "Levar amostras";
    AlteraVisita(lida, nova);
    const auto atividade = [] { return Linhas("select problema,solucao,total,fim from atendcli")[0]; };
    // Only the visit's own text inside problema is exchanged, so the supplement stays. The total
    // stays too, because the visit's value was not changed.
    EXPECT_EQ(atividade(), "Levar amostras + complemento|Rascunho|135|");

    nova.Fim = DataHoraServidor();
    nova.Conclusao = "Vendido";
    // False says that the activity stays open: no receivable exists, so its value has still to be
    // billed. The visit itself does get its end, and the conclusion is added below the draft.
    EXPECT_FALSE(AlteraVisita(lida, nova));
    EXPECT_EQ(LeVisita(lida.Recno).Fim, nova.Fim);
    EXPECT_EQ(atividade(), "Levar amostras + complemento|Rascunho\r\nVendido|135|");
}

TEST_F(RegrasDaAgenda, WhatIsLeftToBillOfAVisitByWhoHasNoLoginWaitsForWhoeverConcludedIt) {
    // Without a password BRUNO cannot log on, so an activity left with him would be seen by
    // nobody. It goes to ANA, and the last entry stays unfinished as her reminder to bill it.
    Sql("update vendedor set direitosenha=null where apelido='BRUNO'");
    const TVisita lida = Marca();
    TVisita feita = lida;
    feita.Fim = DataHoraServidor();
    feita.Conclusao = "Vendido";
    EXPECT_FALSE(AlteraVisita(lida, feita));
    EXPECT_EQ(Linhas("select responsavel,solucao from atendcli"), QStringList{"ANA|Vendido"});
    EXPECT_EQ(Situacoes().last(), "ANA lc-");
}

TEST_F(RegrasDaAgenda, AVisitMovedToSomebodyElseTakesItsActivityAlong) {
    Sql("update vendedor set empresa=if(apelido='CARLA','FILIAL','MATRIZ')");
    const TVisita lida = Marca();
    TVisita nova = lida;
    nova.Cliente = "MERCADO";
    nova.Vendedor = "CARLA DIAS";
    AlteraVisita(lida, nova);
    EXPECT_EQ(Linhas("select cliente,responsavel,empresa from atendcli"), QStringList{"MERCADO|CARLA|FILIAL"});
    // The booking made two entries for BRUNO. The move closes both and opens a third one for
    // CARLA.
    EXPECT_EQ(Situacoes(), (QStringList{"BRUNO lcf", "BRUNO lcf", "CARLA ---"}));

    // The company follows the person only while it is still the previous person's own. SUL is
    // neither CARLA's FILIAL nor BRUNO's MATRIZ, so it was typed by hand and survives the way
    // back.
    Sql("update atendcli set empresa='SUL'");
    AlteraVisita(LeVisita(lida.Recno), lida);
    EXPECT_EQ(Linhas("select responsavel,empresa from atendcli"), QStringList{"BRUNO|SUL"}) << "typed in the organizer";
}

TEST_F(RegrasDaAgenda, AVisitIsToTheNamesakeOfItsPersonsCompany) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    // BRUNO belongs to FILIAL, the others to MATRIZ, and the client's name exists in both
    // companies. A new visit takes the namesake of the person's company, number 90 for BRUNO.
    Sql("update vendedor set empresa=if(apelido='BRUNO','FILIAL','MATRIZ')");
    Sql("update cliente set id_cliente=20+recno,empresa='MATRIZ',endereco='Rua A'");
    Sql({"insert into cliente (id_cliente,fantasia,empresa,endereco) values (90,?,'FILIAL','Rua B')",
         NaPadaria().Cliente});
    const QString daMatriz = Valor({"select min(id_cliente) from cliente where fantasia=?", NaPadaria().Cliente});
    // Lists the ids of the agenda first and those of the activities after them, each in one
    // string.
    const auto deQuem = [] {
        return Linhas("select id_cliente from agenda union all select id_cliente from atendcli").join(' ');
    };
    const TVisita lida = Marca();
    EXPECT_EQ(deQuem(), "90 90");
    const TDocumento enderecos = Prepara(ListagemDeVisitas(TListagemDeVisitas::ComEndereco, "BRUNO LIMA", {}));
    EXPECT_TRUE(TextoDoDocumento(enderecos).contains("Rua B"));
    Sql("update cliente set cidade=if(id_cliente=90,'Ilhéus','Itabuna')");
    const auto visitasEm = [](const char* cidade) {
        return Valor({"select count(*) from agenda where ?", TFiltroDeVisitas{.Cidade = cidade}.Condicao()});
    };
    // One visit in Ilhéus, none in Itabuna: the id decides which namesake is meant. With id 0 the
    // name alone is left, which fits both cities, so the visit is found in each.
    EXPECT_EQ(visitasEm("ILHÉUS") + visitasEm("ITABUNA"), "10");
    Sql("update agenda set id_cliente=0");
    EXPECT_EQ(visitasEm("ILHÉUS") + visitasEm("ITABUNA"), "11") << "nobody can tell whom";
    Sql("update agenda set id_cliente=90");

    // Somebody else who goes there, or goes again, goes to the same one.
    TVisita nova = lida;
    // CARLA belongs to MATRIZ, yet the visit keeps client 90, since only the person changes and
    // not whom they visit.
    nova.Vendedor = "CARLA DIAS";
    AlteraVisita(lida, nova);
    EXPECT_EQ(deQuem(), "90 90");
    nova.Inicio.Hora = {15, 0};
    IncluiVisita(nova);
    EXPECT_EQ(deQuem(), "90 90 90 90");

    // A cancelled visit's activity is taken up by no visit to the other one.
    CancelaVisita(LeVisita(Valor("select max(recno) from agenda").toLongLong()));
    // Without Recno and IdCliente the client is sought anew, now by CARLA's company, and is the
    // one of MATRIZ. The activity left by the cancelled visit belongs to 90, so a third one is
    // made: two visits and three activities give the five ids.
    nova.Recno = nova.IdCliente = 0;
    nova.Inicio.Hora = {17, 0};
    IncluiVisita(nova);
    EXPECT_EQ(deQuem(), "90 " + daMatriz + " 90 90 " + daMatriz);

    const TVisita mudada = LeVisita(lida.Recno);
    nova = mudada;
    nova.Cliente = "MERCADO";
    AlteraVisita(mudada, nova);
    const QString doMercado = Valor("select id_cliente from cliente where fantasia='MERCADO'");
    // Only the first visit and its own activity go to MERCADO. The activity left by the cancelled
    // visit stays with client 90.
    EXPECT_EQ(deQuem(), doMercado + " " + daMatriz + " " + doMercado + " 90 " + daMatriz);
}

TEST_F(RegrasDaAgenda, TheActivityOfAVisitForAnOrderFollowsItToo) {
    TVisita visita = NaPadaria();
    // The document is an order here, so the visit's activity cannot be found by it; alterations
    // must reach it through the visit's own link. The value of 0 leaves nothing to bill.
    visita.Documento = "PD-00000012/a0";
    visita.Valor = 0;
    const TVisita lida = Marca(visita);
    TVisita nova = lida;
    nova.Cliente = "MERCADO";
    nova.Vendedor = "CARLA DIAS";
    AlteraVisita(lida, nova);
    EXPECT_EQ(Linhas("select cliente,responsavel from atendcli"), QStringList{"MERCADO|CARLA"});
    ConfirmaVisita(LeVisita(lida.Recno));
    // The confirmation is added to all three entries, the two of the booking and the one that the
    // move to CARLA opened.
    EXPECT_EQ(Valor("select count(*) from andamat where andamento like '%Confirmada Visita%'"), "3");
    TVisita feita = nova;
    feita.Fim = DataHoraServidor();
    feita.Conclusao = "Entregue";
    // True without a receivable, because a visit without a value need not wait for billing.
    EXPECT_TRUE(AlteraVisita(nova, feita));
    EXPECT_EQ(Valor("select count(*) from atendcli where fim is not null and solucao='Entregue'"), "1");
}

TEST_F(RegrasDaAgenda, AVisitCorrectedAfterItsActivityWasArchivedIsBilledToItsOwnClient) {
    const TVisita lida = Marca();
    // Archives the activity by hand, moving the row from atendcli to concluid. The change of
    // client has to reach it there.
    Sql("insert into concluid (numero,cliente,total) select numero,cliente,total from atendcli");
    Sql("delete from atendcli");
    TVisita nova = lida;
    nova.Cliente = "MERCADO";
    AlteraVisita(lida, nova);
    EXPECT_EQ(Linhas("select cliente,total from concluid"), QStringList{"MERCADO|150"});
}

TEST_F(RegrasDaAgenda, AVisitBookedAgainAfterItsCancellationTakesUpTheActivityThatWasLeft) {
    TVisita visita = NaPadaria();
    // The cancellation deletes the visit but leaves its activity, which the next booking for the
    // same client can take up.
    CancelaVisita(Marca(visita));
    // Its payment had a discount, and was deleted with the visit.
    Sql("update atendcli set total=136.67,descontototal=13.33");
    Sql("update andamat set lido=now(),fim=now()");
    visita.Inicio = {{2024, 3, 20}, {15, 30}};
    visita.Observacao = "Levar a nota";
    const TVisita denovo = Marca(visita);
    EXPECT_EQ(denovo.Documento, numero_);
    EXPECT_EQ(denovo.Atendimento, numero_);
    EXPECT_EQ(Linhas("select total,descontototal,problema like '%Levar a nota',prazoconclusao from atendcli"),
              QStringList{"150|0|1|20/03/2024 15:30:00"});
    // Both entries are open again, although they were marked finished above.
    EXPECT_EQ(Situacoes(), (QStringList{"BRUNO ---", "BRUNO ---"}));
    visita.Inicio.Data = {2024, 3, 21};
    // The activity that was left belongs to denovo by now, so a further visit needs one of its
    // own.
    EXPECT_NE(Marca(visita).Documento, numero_) << "that is another visit's";

    // Two receivables, of which the cancellation takes one. The other still bills part of the
    // activity, so it is not taken up again.
    Sql({"insert into recpag (documento,tipo) values (?,'2'),(?,'2')", numero_ + "-F01", numero_ + "-F02"});
    CancelaVisita(denovo);
    visita.Inicio.Data = {2024, 3, 22};
    const TVisita outra = Marca(visita);
    EXPECT_NE(outra.Documento, numero_) << "half of it would not be billed";

    CancelaVisita(outra);
    // Made, and still to be paid.
    Sql("update atendcli set solucao='Feito'");
    EXPECT_NE(Marca(visita).Documento, outra.Documento) << "what is done is not done again";

    visita.Inicio.Data = {2024, 3, 25};
    TVisita repetida = Marca(visita);
    CancelaVisita(repetida);  // by a colleague, while the next one is booked from it
    repetida.Valor = 200;
    // The copy still carries the number of the cancelled visit. Booking it must give it the number
    // of its own activity.
    repetida = Marca(repetida);
    EXPECT_EQ(repetida.Documento, repetida.Atendimento) << "the cancelled one's would be billed in its stead";

    TVisita vendida = repetida;
    vendida.Documento = "VD-00000001/a0";  // noted by a colleague, meanwhile as well
    AlteraVisita(repetida, vendida);
    // The outdated copy knows nothing of the sale noted meanwhile, and it still holds the number
    // of the first visit's activity. The new booking must not share it.
    repetida.Inicio.Data = {2024, 3, 26};
    repetida = Marca(repetida);
    EXPECT_EQ(repetida.Documento, repetida.Atendimento) << "it would conclude the one of the visit that was sold";
}

TEST_F(RegrasDaAgenda, AVisitBookedAgainIsBilledOnceWhoeverHoldsTheActivityThatWasLeft) {
    // Whoever is given activities in place of people who are switched off for the moment.
    Sql("update configquilar set ostrelaresponsavelpadrao='CARLA'");
    Sql("update vendedor set empresa=if(apelido='MARIANA','FILIAL','MATRIZ')");
    // A task that somebody was given by hand is no visit's.
    Sql(
        {"insert into atendcli (numero,resumoproblema,cliente,responsavel,total) values "
         "('AT-00000007/a0','Agendamento de Visita',?,'CARLA',150)",
         NaPadaria().Cliente});
    // Books and cancels in one go, so each call leaves an activity for the next one to find. The
    // absence covers all of March 2024 and so the test clock; empty dates end it. A single row in
    // the result means that the activity was reused.
    const auto marcaDeNovo = [](const QString& vendedor, bool brunoForaDoOstrela) {
        Sql({"update vendedor set ostrelainiciodesativar=?,ostrelafimdesativar=? where apelido='BRUNO'",
             brunoForaDoOstrela ? TData(2024, 3, 1) : TData(), brunoForaDoOstrela ? TData(2024, 3, 31) : TData()});
        TVisita visita = NaPadaria();
        visita.Vendedor = vendedor;
        CancelaVisita(Marca(visita));
        return Linhas("select numero,upper(responsavel),empresa from atendcli order by recno limit 1,9");
    };
    EXPECT_EQ(marcaDeNovo("BRUNO LIMA", true), QStringList{numero_ + "|CARLA|MATRIZ"});
    EXPECT_EQ(marcaDeNovo("BRUNO LIMA", true), QStringList{numero_ + "|CARLA|MATRIZ"}) << "still away";
    // The same activity changes hands with each booking: to CARLA while BRUNO is away, back to
    // BRUNO, then to MARIANA together with her company. Its number never changes.
    EXPECT_EQ(marcaDeNovo("BRUNO LIMA", false), QStringList{numero_ + "|BRUNO|MATRIZ"}) << "back";
    EXPECT_EQ(marcaDeNovo("MARIANA REIS", false), QStringList{numero_ + "|MARIANA|FILIAL"}) << "somebody else goes";
    EXPECT_EQ(Situacoes().last(), "MARIANA ---");

    // Passing it on by hand, with a text of its own, makes it separate work. The next visit leaves
    // it alone and gets a new number.
    EncaminhaAtividade({numero_}, {.Responsavel = "CARLA", .Texto = "Venda por telefone"});
    EXPECT_EQ(marcaDeNovo("BRUNO LIMA", false), (QStringList{numero_ + "|CARLA|FILIAL", "AT-00000124/a0|BRUNO|MATRIZ"}))
        << "that is work of its own by now";
}

TEST_F(RegrasDaAgenda, EachVisitsValueFindsWhoBillsIt) {
    // Without an hour, one client's two visits of a day have the same deadline.
    TVisita semHora = NaPadaria();
    // Both visits then have the same client and deadline, so neither can tell the activities
    // apart. The second must get its own 300 and not be taken for the first.
    semHora.Inicio.Hora = {};
    Marca(semHora);
    semHora.Vendedor = "CARLA DIAS";
    semHora.Valor = 300;
    const TVisita lida = Marca(semHora);
    EXPECT_EQ(Linhas("select responsavel,total from atendcli order by recno"), (QStringList{"BRUNO|150", "CARLA|300"}));

    // The second visit as concluded with a new value of 500. It is built anew on each call, so the
    // checks below differ only in what the database holds.
    const auto nova = [&] {
        TVisita feita = lida;
        feita.Valor = 500;
        feita.Fim = DataHoraServidor();
        feita.Conclusao = "Vendido";
        return feita;
    };
    EXPECT_FALSE(NinguemCobra(nova()));
    // Archived with a discount: 270 and 30 make up the 300 of the visit. After the change to 500,
    // the sum of total and discount must be 500 as well.
    Sql({"insert into concluid (numero,total,descontototal) values (?,270,30)", lida.Documento});
    Sql({"delete from atendcli where numero=?", lida.Documento});
    AlteraVisita(lida, nova());
    EXPECT_EQ(Valor("select total+descontototal from concluid"), "500");
    EXPECT_FALSE(NinguemCobra(nova()));
    Sql("delete from concluid");
    // Now neither an activity nor a receivable is left for this visit. Either of them would be
    // enough to answer false, as the receivable shows next.
    EXPECT_TRUE(NinguemCobra(nova()));
    Sql({"insert into recpag (documento,tipo) values (?,'2')", lida.Documento + "-F01"});
    EXPECT_FALSE(NinguemCobra(nova()));
    Sql("delete from recpag");

    // Entered as made already, it gives its value to no activity.
    Sql("update atendcli set total=0");
    TVisita jaFeita = nova();
    jaFeita.Recno = 0;
    jaFeita.Atendimento.clear();
    // Typed in as made, with the number of the first visit's activity. That activity counts as
    // billing the value only if it has a total of its own: not with 0, but with 500.
    jaFeita.Documento = numero_;
    EXPECT_TRUE(NinguemCobra(jaFeita));
    Sql("update atendcli set total=500");
    EXPECT_FALSE(NinguemCobra(jaFeita));
}

TEST_F(RegrasDaAgenda, AVisitMadeMeanwhileIsNeitherAlteredNorCancelled) {
    const TVisita lida = Marca();
    // Lets the conclusion end the activity, and is what a cancellation would delete.
    Sql({"insert into recpag (documento,tipo) values (?,'2')", numero_ + "-F01"});
    TVisita feita = lida;
    feita.Fim = DataHoraServidor();
    feita.Conclusao = "Vendido";
    AlteraVisita(lida, feita);
    feita.Conclusao = "Ausente";
    // lida is outdated by now, as it shows the visit still open. Altering or cancelling from it
    // would undo a conclusion that this workstation has not seen.
    EXPECT_THROW(AlteraVisita(lida, feita), TErro);
    EXPECT_THROW(CancelaVisita(lida), TErro);
    EXPECT_EQ(LeVisita(lida.Recno).Conclusao, "Vendido");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1") << "the client owes it";
}

TEST_F(RegrasDaAgenda, AVisitPutOffMeanwhileIsNeitherConcludedNorCancelledUnseen) {
    const TVisita lida = Marca();
    TVisita adiada = lida, feita = lida;
    adiada.Inicio.Data = {2024, 3, 25};
    AlteraVisita(lida, adiada);
    EXPECT_THROW(CancelaVisita(lida), TErro);
    feita.Fim = DataHoraServidor();
    feita.Conclusao = "Vendido, voltar dia 25";
    // The conflict comes although the start was not touched here: the visit concluded would be the
    // one on the 18th, but the stored one is on the 25th.
    EXPECT_THROW(AlteraVisita(lida, feita), TConflitoDeVisita);
    EXPECT_EQ(Linhas("select datainicio,datafim from agenda"), QStringList{"25/03/2024 09:00:00|"});

    // Each differs from the stored visit in one point, person or client, and either is enough to
    // stop the cancellation.
    TVisita deOutro = adiada, aOutro = adiada;
    deOutro.Vendedor = "CARLA DIAS";
    aOutro.Cliente = "MERCADO";
    for (const TVisita& antiga : {deOutro, aOutro}) EXPECT_THROW(CancelaVisita(antiga), TErro);
    EXPECT_THROW(ConfirmaVisita(lida), TErro) << "that is not when the client said";
    // The third argument is the stored version that the user has been shown. With it the save goes
    // through and the visit gets the start on the screen, the 18th again.
    AlteraVisita(lida, feita, adiada);
    EXPECT_EQ(Valor("select datainicio from agenda"), "18/03/2024 09:00:00");
}

/// Or it would be billed to him.
TEST_F(RegrasDaAgenda, WhatIsTypedForOneClientIsNotStoredUnseenForAnother) {
    Sql("update cliente set id_cliente=recno");
    const TVisita lida = Marca();
    TVisita doMercado = lida, cara = lida;
    // Only the value differs from lida, but meanwhile the visit has gone to MERCADO. The 900 were
    // meant for the bakery, so the save must stop.
    cara.Valor = 900;
    doMercado.Cliente = "MERCADO";
    AlteraVisita(lida, doMercado);
    EXPECT_THROW(AlteraVisita(lida, cara), TConflitoDeVisita);
    EXPECT_EQ(Linhas("select fantasia,valor from agenda"), QStringList{"MERCADO|150"});

    const TVisita conhecida = LeVisita(lida.Recno);
    // Renames the client in the visit but leaves its id. It is the same client, so no conflict
    // arises; the new name stays, because the client was not changed on the screen.
    Sql("update agenda set fantasia='MERCADO NOVO'");
    AlteraVisita(lida, cara, conhecida);
    EXPECT_EQ(Linhas("select fantasia,valor from agenda"), QStringList{"MERCADO NOVO|900"});
    EXPECT_NO_THROW(ConfirmaVisita(conhecida)) << "it is still his";
}

TEST_F(RegrasDaAgenda, NoChangeOfAnotherWorkstationIsLostUnseen) {
    const TVisita lida = Marca();
    // Two workstations start from the same version. Both change the observation, which makes the
    // conflict; the person is changed only by the first and the contact only by the second.
    TVisita primeira = lida, segunda = lida;
    primeira.Observacao += "\nChamar o Zé";
    primeira.Vendedor = "CARLA DIAS";
    AlteraVisita(lida, primeira);
    segunda.Observacao += "\nDar desconto";
    segunda.Contato = "RITA";
    TVisita conhecida = lida;
    try {
        AlteraVisita(lida, segunda);
        ADD_FAILURE() << "the other's text is lost";
    } catch (const TConflitoDeVisita& conflito) {
        // The message must quote the other's text, so that the user can take it over. The
        // exception also carries the stored version, which the repeated save has to pass on.
        EXPECT_THAT(conflito.what(), testing::HasSubstr("Chamar o Zé"));
        conhecida = conflito.Guardada;
    }
    EXPECT_EQ(LeVisita(lida.Recno).Contato, "");
    // Fields changed on one side only are merged: CARLA stays and RITA is added. In the
    // observation, changed on both, the text of this save wins.
    AlteraVisita(lida, segunda, conhecida);
    EXPECT_EQ(Linhas("select vendedor,contato,observacao like '%desconto' from agenda"),
              QStringList{"CARLA DIAS|RITA|1"});

    // CARLA has another visit at the new time, which the window still takes for BRUNO's.
    TVisita outra = NaPadaria();
    outra.Vendedor = "CARLA DIAS";
    outra.Inicio.Hora = {10, 0};
    Marca(outra);
    segunda = lida;
    segunda.Inicio.Hora = {10, 0};
    // The search for a duplicate has to use the person stored now, CARLA, who is busy at 10:00.
    // BRUNO, whom the outdated version names, would be free.
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, segunda); }), "DbDocumento");
}

TEST_F(RegrasDaAgenda, ARefusalOrAFailureWritesNothing) {
    const TVisita lida = Marca();
    Sql("update icatividade set ativo='S'");
    Sql("update vendedor set demissao=now() where apelido='MARIANA'");
    // Each case spoils one thing in a visit that is otherwise valid, and names the control to
    // which the refusal must point.
    const std::pair<std::function<void(TVisita&)>, const char*> casos[] = {
        {[](TVisita& v) {
             // The stored visit starts at 09:00:00. Half a minute later is still the same time, as
             // duplicates are compared to the minute.
             v.Inicio.Hora = {9, 0, 30};
         },
         "DbDocumento"},
        {[](TVisita& v) { v.Vendedor = " "; }, "EdVendedor"},
        {[](TVisita& v) { v.Vendedor = "BRUNO REIS"; }, "EdVendedor"},
        {[](TVisita& v) { v.Vendedor = "MARIANA REIS"; }, "EdVendedor"},
        {[](TVisita& v) { v.Cliente = ""; }, "EdCliente"},
        {[](TVisita& v) { v.Cliente = "RENOMEADO"; }, "EdCliente"},
        {[](TVisita& v) { v.Inicio = {}; }, "DbHoraInicio"},
        {[](TVisita& v) {
             // Too far ahead, whereas 31/12/2026 is accepted further down.
             v.Inicio.Data = {2027, 1, 1};
         },
         "DbHoraInicio"},
        {[](TVisita& v) {
             v.Inicio.Data = {915, 1, 5};
         },
         "DbHoraInicio"},
        // "05/01 14", typed for an hour.
        {[](TVisita& v) {
             v.Inicio = {{2014, 1, 5}, {}};
         },
         "DbHoraInicio"},
        {[](TVisita& v) { v.Observacao = "\n"; }, "EdObservacao"},
        {[](TVisita& v) {
             // Start and end are both before the clock's 10:20, so only the missing conclusion is
             // left to refuse.
             v.Inicio = v.Fim = {HojeDoTeste, {9, 0}};
         },
         "EdConclusao"},
        // When it is to end.
        {[](TVisita& v) { v.Fim = v.Inicio.MaisSegundos(3600); }, "DbDataConclusao"},
        // "Incluir Novo" in place of "Gravar", for somebody who concludes a visit and books the next.
        {[](TVisita& v) {
             v.Fim = {HojeDoTeste, {10, 0}};
             v.Conclusao = "Vendido";
         },
         "DbHoraInicio"},
    };
    TVisita outra = NaPadaria();
    outra.Inicio.Hora = {10, 0};
    for (const auto& [estraga, campo] : casos) {
        TVisita visita = outra;
        estraga(visita);
        EXPECT_EQ(Recusado([&] { IncluiVisita(visita); }), campo);
    }
    // Makes the insert into agenda fail inside the database, to show that a booking broken off
    // halfway takes its activity back too.
    Sql("create trigger falha before insert on agenda for each row signal sqlstate '45000'");
    EXPECT_THROW(IncluiVisita(outra), TErro);
    Sql("drop trigger falha");
    // Two counts side by side: one visit and one activity, both from the booking at the start.
    EXPECT_EQ(Valor("select concat((select count(*) from agenda),count(*)) from atendcli"), "11");

    outra.Inicio.Data = {2026, 12, 31};
    const TVisita segunda = Marca(outra);
    // Gives the second visit the first one's start and person. A visit saved without any change
    // must not be taken for its own duplicate, as the next line checks.
    EXPECT_EQ(Recusado([&] { AlteraVisita(segunda, lida); }), "DbDocumento");
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, lida); }), "");
    // The day on which to come back.
    TVisita volta = lida;
    volta.Inicio.Data = {2024, 3, 25};
    volta.Fim = DataHoraServidor();
    volta.Conclusao = "Vendido";
    // The 25th was typed over the 18th in the save that also concludes the visit, so the visit
    // would start after its end on the 15th.
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, volta); }), "DbHoraInicio");
    // A start that a new booking would be refused for. As it is not being changed, the old visit
    // can still be saved.
    Sql("update agenda set datainicio='2014-01-05' order by recno limit 1");
    const TVisita antiga = LeVisita(lida.Recno);
    EXPECT_EQ(Recusado([&] { AlteraVisita(antiga, antiga); }), "") << "it is still to be concluded";
    outra.Cliente = "RENOMEADO";
    EXPECT_EQ(Recusado([&] { AlteraVisita(segunda, outra); }), "EdCliente");
    DefineDireito("agendavisitaalterar", false);
    EXPECT_EQ(Recusado([&] { AlteraVisita(lida, lida); }), "DbHoraInicio");
    EXPECT_EQ(Recusado([&] { ConfirmaVisita(lida); }), "DbHoraInicio");
    DefineDireito("agendavisitaincluir", false);
    // The rights to alter and to book are separate: without the first, altering and confirming are
    // refused, and without the second, booking is.
    EXPECT_EQ(Recusado([&] { IncluiVisita(outra); }), "DataInicial");
}

TEST_F(RegrasDaAgenda, AHiddenClientIsVisitedAgainButNotAnew) {
    TVisita visita = Marca();
    // The client now belongs to MARIANA, and the user loses the right to see the clients of
    // others.
    Sql("update cliente set vendedor='MARIANA REIS'");
    DefineDireito("cliveroutrovendedor", false);
    TVisita aOutro = visita;
    aOutro.Cliente = "GRANJA";
    Sql("insert into cliente (fantasia,vendedor) values ('GRANJA','MARIANA REIS')");
    EXPECT_EQ(Recusado([&] { AlteraVisita(visita, aOutro); }), "EdCliente");
    // The Recno is still set, so this repeats a visit to a client already visited and is allowed.
    // With Recno 0 the same data count as a new visit and the hidden client is refused.
    visita.Inicio.Hora = {15, 0};
    IncluiVisita(visita);
    visita.Inicio.Hora = {16, 0};
    visita.Recno = 0;
    EXPECT_EQ(Recusado([&] { IncluiVisita(visita); }), "EdCliente");
}

TEST_F(RegrasDaAgenda, ACancellationTakesOneOpenReceivableOfItsOwnActivity) {
    const TVisita comTitulo = Marca();
    // Four titles: one of another activity, then -1 with type 4, and -2 and -3 with type 2. Only
    // an open one, of type 2, may be deleted, and only one of them: -2 goes, the other three stay.
    Sql({"insert into recpag (documento,tipo) values ('AT-00000009/a0-1','2'),(?,'4'),(?,'2'),(?,'2')", numero_ + "-1",
         numero_ + "-2", numero_ + "-3"});
    // Incomplete or foreign numbers typed as the document. "AT-0000000" is how the real numbers
    // begin, so a search by the beginning would delete titles of other visits.
    for (const char* documento : {"AT", "AT-0000000", "VN-1"}) {
        TVisita visita = NaPadaria();
        visita.Inicio.Hora = {10, 0};
        visita.Documento = documento;
        EXPECT_FALSE(CancelaVisita(Marca(visita))) << documento;
    }
    TVisita repetida = comTitulo;
    repetida.Inicio.Hora = {11, 0};
    // As a copy the visit gets a number of its own; as a new one it keeps the number it was given
    // and shares it with the first visit. In neither case may its cancellation take the first
    // visit's receivable.
    for (const bool copia : {true, false}) {
        if (!copia) repetida.Recno = 0;
        const TVisita outra = Marca(repetida);
        EXPECT_EQ(outra.Documento == numero_, !copia);
        EXPECT_FALSE(CancelaVisita(outra)) << "the receivable is the first visit's";
    }
    EXPECT_TRUE(CancelaVisita(comTitulo));
    EXPECT_THROW(CancelaVisita(comTitulo), TErro);
    EXPECT_EQ(Linhas("select documento from recpag order by recno"),
              (QStringList{"AT-00000009/a0-1", numero_ + "-1", numero_ + "-3"}));
    EXPECT_EQ(Valor("select count(*) from agenda"), "0");
    // Only one of the cancellations so far deleted a receivable, so the log of March 2024 has this
    // text once.
    EXPECT_EQ(Valor("select count(*) from lg032024 where detalhe like '%inclusive Financeiro associado.'"), "1");

    const TVisita paga = Marca();
    // F01 has type 4. F01-C is of type 2 but was cloned from it, so it must not be taken for the
    // visit's own title.
    Sql({"insert into recpag (documento,tipo) values (?,'4'),(?,'2')", paga.Documento + "-F01",
         paga.Documento + "-F01-C"});
    EXPECT_FALSE(CancelaVisita(paga)) << "the clone bills another month";

    const TVisita feita = Marca();
    Sql({"insert into recpag (documento,tipo) values (?,'2')", feita.Documento});
    // Concluded after it was booked. It can be cancelled, but what it earned stays.
    Sql("update agenda set datafim=now()");
    EXPECT_FALSE(CancelaVisita(LeVisita(feita.Recno)));
    EXPECT_EQ(Valor({"select count(*) from recpag where documento=?", feita.Documento}), "1") << "the visit was made";
}

TEST_F(RegrasDaAgenda, AVisitBookedForAnotherActivityBillsAndCancelsOnlyItsOwn) {
    const QString obra = "AT-00000077/a0";
    // Work that exists already for the same client, with a receivable under exactly its number.
    Sql({"insert into atendcli (numero,total,cliente) values (?,1000,?)", obra, NaPadaria().Cliente});
    Sql({"insert into recpag (documento,tipo) values (?,'2')", obra});
    TVisita visita = NaPadaria();
    visita.Documento = obra;
    const TVisita lida = Marca(visita);
    TVisita nova = lida;
    nova.Valor = 200;
    nova.Cliente = "MERCADO";
    AlteraVisita(lida, nova);
    // The visit has an activity of its own beside the named one. The new value and client go
    // there, and the 1000 of the other work stay.
    EXPECT_EQ(Linhas("select numero,total,cliente from atendcli order by recno"),
              (QStringList{obra + "|1000|PADARIA D'ÁGUA", numero_ + "|200|MERCADO"}));
    EXPECT_FALSE(CancelaVisita(LeVisita(lida.Recno)));
    EXPECT_EQ(Valor("select count(*) from recpag"), "1") << "the client owes it for other work";
}

TEST_F(RegrasDaAgenda, ACancellationLeavesWhatAConcludedActivityHasEarned) {
    for (const bool arquivada : {false, true}) {
        const TVisita visita = Marca();
        // Uses the visit's own number, not numero_, since each round books a visit with another
        // activity.
        Sql({"insert into recpag (documento,tipo) values (?,'2')", visita.Documento + "-F01"});
        Sql({"update andamat set lido=now(),ciente=now(),fim=now() where numero=?", visita.Documento});
        GravaAtividade({visita.Documento}, {{"solucao", "Vendido"}, {"fim", DataHoraServidor()}});
        // The client's return is what moves the concluded activity from atendcli to concluid, as
        // the next line checks. The receivable has to survive in both places.
        if (arquivada) GravaAtividade({visita.Documento}, {{"retornocliente", DataHoraServidor()}});
        EXPECT_EQ(Valor({"select count(*) from concluid where numero=?", visita.Documento}), arquivada ? "1" : "0");
        EXPECT_FALSE(CancelaVisita(LeVisita(visita.Recno)));
        EXPECT_EQ(Valor({"select count(*) from recpag where documento like ?", ComecaCom(visita.Documento)}), "1");
    }
}

TEST_F(RegrasDaAgenda, ACancellationTakesTheSharesAndTheSplitOfItsReceivable) {
    // Removes titles and activities and sets the counter back, so that the booking receives
    // numero_ again and the rows given can refer to it. The rows come as an SQL fragment with its
    // own parameters.
    const auto marcaCom = [&](const TSql& titulos) {
        for (const char* tabela : {"recpag", "atendcli"}) Sql({"delete from ?", Identificador(tabela)});
        Sql("update contador set quilar=122");
        const TVisita visita = Marca();
        Sql({"insert into recpag (documento,tipo,id_titulo,id_origem,vinculo,documentoauxiliar) values ?", titulos});
        return visita;
    };
    // The second title is a share of the first, tied to it by id_origem. It would be left without
    // an origin, so it goes along although its type is 4.
    EXPECT_TRUE(CancelaVisita(marcaCom({"(?,'2',1,null,null,'RT-1'),('RT-1','4',2,1,'R','RT-1')", numero_})));
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");

    // The visit's title was split: it is closed with type 4, and DT-1 stands in its place as the
    // open one.
    const TSql distribuido{"(?,'4',1,null,null,'DT-1{M}'),('DT-1','2',2,null,null,'DT-1')", numero_};
    // A title of another sale is part of the same split. Deleting DT-1 would take away what that
    // sale is owed, so the cancellation fails and all three rows stay.
    const TVisita comOutro = marcaCom(distribuido + ",('VN-1','4',3,null,null,'DT-1{M}')");
    EXPECT_THROW(CancelaVisita(comOutro), TErro);
    EXPECT_EQ(Valor("select count(*) from recpag"), "3");
    // One part was paid already.
    Sql("update recpag set documento='DT-1',documentoauxiliar='DT-1' where documento='VN-1'");
    EXPECT_THROW(CancelaVisita(comOutro), TErro);
    // With neither another sale nor a paid part in the split, the title and what replaced it can
    // go together.
    Sql("delete from recpag where id_titulo=3");
    EXPECT_TRUE(CancelaVisita(comOutro));
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
}

TEST_F(RegrasDaAgenda, TheListingsHoldTheOpenVisitsOfOnePerson) {
    // SOL is in both tables with different addresses. The client's row must win, so "Rua A" is
    // expected and "Antiga" is not.
    Sql("insert into cliente (fantasia,endereco,numero,referencia,bairro,fonecomercial) values ('SOL','Rua "
        "A','12','Sala 3','Centro','3333')");
    Sql("insert into clipot (fantasia,endereco,bairro,celular) values ('SOL','Antiga','Velho',''),"
        "('MAR','Rua B','Barra','71988887777')");
    // The limit used below is 15/03/2024 23:59. MAR at 23:59:30 is still in, since the whole last
    // minute counts, and FORA at midnight is out. FEITA is concluded and ALHEIA belongs to CARLA.
    Sql("insert into agenda (vendedor,fantasia,datainicio,datafim,vendagerada,observacao) values "
        "('BRUNO LIMA','MAR','2024-03-15 23:59:30',null,'',''),('BRUNO LIMA','FORA','2024-03-16',null,'',''),"
        "('BRUNO LIMA','SOL','2024-03-01 08:00',null,'AT-00000123/24','Cobrar'),"
        "('BRUNO LIMA','FEITA','2024-03-02','2024-03-02','',''),('CARLA DIAS','ALHEIA','2024-03-02',null,'','')");
    // Rows come by date, not in the order of insertion. Blank fields leave no gap in the text: MAR
    // has no document and no observation, so only date, client and person remain.
    const std::pair<TListagemDeVisitas, const char*> casos[] = {
        {TListagemDeVisitas::ComEndereco,
         "01/03/24 08:00 | Rua A, 12, Sala 3 | Centro | SOL | 3333\n15/03/24 23:59 | Rua B | Barra | MAR | "
         "71988887777"},
        {TListagemDeVisitas::ComObservacao,
         "01/03/24 08:00 | AT-00000123/24 | SOL | BRUNO | Cobrar\n15/03/24 23:59 | MAR | BRUNO"},
    };
    for (const auto& [tipo, linhas] : casos) {
        const TDocumento documento = Prepara(ListagemDeVisitas(tipo, "BRUNO LIMA", {.Fim = {HojeDoTeste, {23, 59}}}));
        SalvaPng(documento, QString("visitas_%1").arg(int(tipo)));
        const std::string texto = TextoDoDocumento(documento).toStdString();
        EXPECT_THAT(texto, testing::HasSubstr(linhas));
        // One expression looks for all three visits that have to stay out.
        EXPECT_THAT(texto, testing::Not(testing::ContainsRegex("FORA|FEITA|ALHEIA")));
        EXPECT_EQ(DefeitosDoDocumento(documento), QStringList());
    }
    // Numbers that are only a blank mask give way to the WhatsApp number, for clients as well as
    // for prospects.
    Sql("update cliente set fonecomercial='(  )     -    ',whatsapp='71955554444'");
    Sql("update clipot set celular='(  )     -    ',whatsapp='71966665555'");
    EXPECT_THAT(
        TextoDoDocumento(Prepara(ListagemDeVisitas(TListagemDeVisitas::ComEndereco, "BRUNO LIMA", {}))).toStdString(),
        testing::AllOf(testing::HasSubstr("SOL | 71955554444"), testing::HasSubstr("MAR | 71966665555")));
}

}  // namespace
}  // namespace torvic
