/*
 * Exercises the rules for activities and their follow-ups against a test database: forwarding,
 * commenting, capture, conclusion, archiving, deletion, alerts, list filters and the choice of
 * staff. The fixture creates one activity for BRUNO, followed up by ANA, BRUNO and CARLA; a test
 * then switches the acting user with PassaPara, calls a rule and reads the tables back with SQL.
 * Situacoes() shows the marks of the follow-ups: l for lido, c for ciente, f for fim, a dash for
 * one not set. Active work lies in atendcli and andamat, archived work in concluid and andamhs.
 */
#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/equipe.h"
#include "activities/dados/filtro.h"
#include "activities/dados/pagamento.h"
#include "core/recusa.h"
#include "equipe.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

const TDataHora Agora{HojeDoTeste, {10, 20, 30}};
// Spells the moment of Agora the way the texts of the follow-ups stamp it, so the two constants
// have to change together.
const QString Quando = " - 15/03/2024 10:20:30)\r\n";

class RegrasDeAtividade : public TTesteDeAtividades {
protected:
    RegrasDeAtividade() { CriaAtividade(ParaBruno()); }

    // Searches by atendente alone, across activities, so the result is definite only while one
    // activity has a follow-up for that person.
    static QString TextoDe(const QString& apelido) {
        return Valor({"select andamento from andamat where atendente=?", apelido});
    }

    // Matches a thrown TErro by a part of its message, so that a call refused for some other
    // reason does not pass.
    static auto Recusada(const char* trecho) { return ThrowsMessage<TErro>(HasSubstr(trecho)); }

    // Members are initialized before the constructor body runs, so numero_ must have its value
    // before CriaAtividade is called.
    const TChaveAtividade chave_{numero_};
    // The recno of the rows in andamat: the first activity gives 1 to ANA, 2 to BRUNO and 3 to
    // CARLA. They hold only while creation inserts in that order into an empty table.
    static constexpr qint64 DeBruno = 2, DeCarla = 3;
};

TEST_F(RegrasDeAtividade, ForwardingHandsOverAndReopensRatherThanRepeats) {
    PassaPara("CARLA");
    // CARLA has a follow-up of her own, but that gives no right to forward: she is neither the
    // creator nor the responsible.
    EXPECT_THAT([&] { EncaminhaAtividade(chave_, {"MARIANA", {}, "x"}); }, Recusada("só o Criador ou o Responsável"));

    Sql("update andamat set lido=now(),ciente=now(),fim=now() where atendente='CARLA'");
    PassaPara("BRUNO");
    // CARLA is named twice, as the new responsible and among the followers. She must still end up
    // with one row: her ended one is reopened and the new text goes behind the old.
    EncaminhaAtividade(chave_, {"CARLA", {"CARLA", "MARIANA"}, "É com você; d'accord", Agora.MaisSegundos(3600)});

    // Handing over ends BRUNO's own follow-up for him, while both receivers start with nothing
    // read.
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO lcf", "CARLA ---", "MARIANA ---"}));
    EXPECT_EQ(Linhas("select responsavel,setor from atendcli"), QStringList{"CARLA|Financeiro"});
    EXPECT_EQ(TextoDe("CARLA"),
              "<- Acompanhe -> \r\n\r\n --------------------------------------------\r\n"
              "<- Origem -> BRUNO" +
                  Quando + "<- Responsável Atenção -> \r\nÉ com você; d'accord");
    EXPECT_EQ(TextoDe("MARIANA"), "<- Origem -> BRUNO" + Quando + "<- Novo Andamento -> \r\nÉ com você; d'accord");
    EXPECT_TRUE(TextoDe("BRUNO").endsWith(" <- Comentário -> BRUNO" + Quando + "É com você; d'accord"));
    // count(prazo) skips nulls, so 2 out of four rows means that the deadline did not spread to
    // those who only had the activity before.
    EXPECT_EQ(Valor("select count(prazo) from andamat"), "2");

    Sql("update atendcli set fim=now(),solucao='Feito'");
    PassaPara("ANA");
    // The activity has ended, so forwarding it no longer changes responsavel. An amount still to
    // be billed is the exception, tested further down.
    EncaminhaAtividade(chave_, {"MARIANA", {}, "tarde"});
    EXPECT_EQ(Valor("select responsavel from atendcli"), "CARLA");
}

TEST_F(RegrasDeAtividade, CommentsAndComplementsAreAppendedOnceAndShowAsNew) {
    Sql("update andamat set lido=now(),ciente=now(),fim=now()");
    PassaPara("BRUNO");
    ComentaAndamento(chave_, DeBruno, "meu");
    // BRUNO is both the author and the owner of the row, a case in which the text could easily be
    // appended twice.
    EXPECT_EQ(TextoDe("BRUNO").count("meu"), 1);
    PassaPara("MARIANA");
    // MARIANA has no follow-up when she comments on CARLA's. She gets one that holds her own
    // comment, already read and acknowledged but not ended: lc-.
    ComentaAndamento(chave_, DeCarla, "seu");
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO ---", "CARLA ---", "MARIANA lc-"}));
    EXPECT_EQ(TextoDe("MARIANA"), "<- Comentário -> \r\nseu");

    EXPECT_THAT([&] { ComplementaAtividade(chave_, "não"); }, Recusada("Só quem pode alterar a descrição"));
    PassaPara("ANA");
    ComplementaAtividade(chave_, "ação", {{2024, 4, 1}, {9, 0}});
    // The deadline goes to everybody but ANA, who wrote the complement.
    EXPECT_EQ(Valor("select group_concat(atendente order by 1) from andamat where prazo='2024-04-01 09:00'"),
              "BRUNO,CARLA,MARIANA");
    EXPECT_EQ(Valor("select problema from atendcli"),
              "Ligar para o cliente\r\n\r\n <- Complemento -> ANA" + Quando + "ação");
    // The complement takes lido and ciente back from all four, but ANA's fim stays: her lcf
    // becomes --f.
    EXPECT_EQ(Situacoes(), (QStringList{"ANA --f", "BRUNO ---", "CARLA ---", "MARIANA ---"}));
}

TEST_F(RegrasDeAtividade, ANewDeadlineIsThatOfTheFollowUpsThatHadTheFormerOne) {
    Sql("update atendcli set prazoconclusao='2024-03-20 10:00'");
    // ANA and BRUNO share the deadline of the activity and CARLA has an earlier one. Moving the
    // activity from the 20th to the 28th must take only the first two along, hence 28, 28, 18.
    Sql("update andamat set prazo=if(atendente='CARLA','2024-03-18 10:00','2024-03-20 10:00')");
    GravaAtividade(chave_, {{"prazoconclusao", TDataHora{{2024, 3, 28}, {18, 0}}}});
    EXPECT_EQ(Linhas("select day(prazo) from andamat order by atendente"), (QStringList{"28", "28", "18"}));
}

TEST_F(RegrasDeAtividade, TheWholeTextHoldsWhatEachWroteAndNothingOfAnotherActivity) {
    Sql("update andamat set andamento=concat('de ',atendente)");
    // Two rows that must not leak into the active text: one of another number in the same table,
    // one of the same number in the archive.
    Sql("insert into andamat (numero,andamento) values ('AT-00000124/a0','alheio')");
    Sql({"insert into andamhs (numero,andamento) values (?,'antigo')", numero_});
    EXPECT_EQ(AcompanhamentoCompleto(chave_), "de ANA\nde BRUNO\nde CARLA");
    // The second part of the key picks the tables, so the same number now reads from andamhs.
    EXPECT_EQ(AcompanhamentoCompleto({numero_, AtividadesConcluidas}), "antigo");
}

TEST_F(RegrasDeAtividade, TakingOverTellsTheFormerResponsible) {
    // With both marks set beforehand, the later --- proves that the capture makes BRUNO's row new
    // again.
    Sql("update andamat set lido=now(),ciente=now() where atendente='BRUNO'");
    PassaPara("MARIANA");
    CapturaAtividade(chave_);
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO ---", "CARLA ---", "MARIANA l--"}));
    EXPECT_TRUE(TextoDe("BRUNO").endsWith("\r\n<- Capturado por MARIANA ->"));
    EXPECT_EQ(Linhas("select responsavel,setor from atendcli"), QStringList{"MARIANA|Vendas"});
    EXPECT_THAT([&] { CapturaAtividade(chave_); }, Recusada("você já é Responsavel"));

    Sql("update atendcli set privado='T',total=100");
    PassaPara("CARLA");
    // Without her follow-up CARLA has no part left in an activity that has just become private.
    ExcluiAndamento(chave_, DeCarla);
    EXPECT_THAT([&] { CapturaAtividade(chave_); }, Recusada("é privada, e você não participa mais dela"));
    // Stands in for the billing window: if LancaPagamento got past the check for private
    // activities, with total=100 to bill, the test would fail here.
    Navegacao.LancaPagamentoDeAtividade = [](const TPagamentoDeAtividade&) {
        ADD_FAILURE() << "It was billed.";
        return false;
    };
    EXPECT_THAT([&] { LancaPagamento(chave_); }, Recusada("é privada, e você não participa mais dela"));
}

TEST_F(RegrasDeAtividade, ItMovesWholeOnceReturnedAndEndedByAll) {
    // A second activity that has to stay where it is; its AT-00000124/a0 is the one number left in
    // the active tables at the end.
    CriaAtividade(ParaBruno());
    Sql({"update atendcli set total=100,prazoconclusao='2024-03-20 18:00',problema='a''b' where numero=?", numero_});
    // These rows occupy the first recnos of concluid, so the archived activity gets another recno
    // than the 1 it had in atendcli. The join at the end finds 'meu' beside it only if
    // id_atendimento is rewritten during the move.
    Sql("insert into concluid (numero) values ('AT-00000001/23'),('AT-00000002/23')");
    Sql("insert into atendclianexo (id_atendimento,arquivotipo) values (1,'meu'),(2,'alheio')");
    const auto conclui = [&] { ConcluiAtividade(chave_, "Pago; à vista", Agora, Agora); };

    PassaPara("CARLA");
    EXPECT_THAT(conclui, Recusada("agora é [BRUNO]"));
    PassaPara("BRUNO");
    EXPECT_THAT(conclui, Recusada("é necessário lançar o Pagamento"));
    // A refused conclusion leaves BRUNO's follow-up as it was.
    EXPECT_EQ(Situacoes()[1], "BRUNO ---");

    // The document carries a suffix after the number and belongs to another client, yet it counts
    // as the payment of this activity.
    Sql({"insert into recpag (documento,cliente) values (?,'OUTRO')", QString(numero_ + "-1")});
    conclui();
    // CARLA's follow-up is still open, so the concluded activity is not archived yet.
    EXPECT_EQ(Valor("select count(*) from atendcli"), "2");

    PassaPara("CARLA");
    EXPECT_THAT([&] { EncerraAndamento(chave_, DeCarla); }, Recusada("depois de dar Ciente"));
    MarcaVisto(AtividadesAtivas, DeCarla);
    DefineAlerta(chave_, DeCarla, Agora);
    // Makes the copying of the attachments fail in the middle of the move. Everything has to be
    // undone with it: the rows are still in andamat and CARLA's is lc-, not lcf.
    Sql("create trigger falha before insert on concluidanexo for each row signal sqlstate '45000'");
    EXPECT_THROW(EncerraAndamento(chave_, DeCarla), TErro);
    EXPECT_EQ(Situacoes().mid(0, 3), (QStringList{"ANA lcf", "BRUNO lcf", "CARLA lc-"}));
    Sql("drop trigger falha");

    EncerraAndamento(chave_, DeCarla);
    EXPECT_EQ(Situacoes("andamhs"), (QStringList{"ANA lcf", "BRUNO lcf", "CARLA lcf"}));
    // union drops duplicates, so a single line means that neither table holds the archived number
    // any more.
    EXPECT_EQ(Linhas("select numero from atendcli union select numero from andamat"), QStringList{"AT-00000124/a0"});
    EXPECT_EQ(Linhas("select problema,solucao,prazoconclusao,arquivotipo from concluid c join concluidanexo on "
                     "id_atendimento=c.recno"),
              QStringList{"a'b|Pago; à vista|20/03/2024|meu"});
    EXPECT_THAT([&] { ComentaAndamento(chave_, DeCarla, "x"); }, Recusada("foi arquivada ou excluída"));

    const TChaveAtividade arquivada{numero_, AtividadesConcluidas};
    // An archived activity still accepts followers, here without naming a responsible; the new row
    // goes to andamhs, not to andamat.
    EncaminhaAtividade(arquivada, {{}, {"MARIANA"}, "veja"});
    EXPECT_EQ(Situacoes("andamhs").last(), "MARIANA ---");
    DefineDireito("ostrelaalterarconcluido", false);
    TRobo robo;
    robo.Ok("CARLA Atendimentos Concluídos não podem ser alterados");
    EXPECT_THROW(GravaAtividade(arquivada, {{"contato", "x"}}), TAborto);
}

TEST_F(RegrasDeAtividade, WhateverIsStillToDoWaitsForTheResponsible) {
    // In SQL null>0 is null and prints as nothing, so "1|" is concluded without a return to the
    // client, "1|1" has both dates and "|" has neither.
    const auto estado = [] { return Linhas("select fim>0,retornocliente>0 from atendcli").join(""); };
    PassaPara("BRUNO");
    ConcluiAtividade(chave_, "Feito", Agora, {});
    Sql("update atendcli set total=0,descontototal=30");
    GravaAtividade(chave_, {{"total", 500}});
    EXPECT_EQ(Valor("select descontototal from atendcli"), "0") << "to take it back would bill 530";
    EXPECT_EQ(estado() + Situacoes()[1], "1|BRUNO lc-") << "a value typed after the conclusion has to be billed";
    EXPECT_THAT([&] { GravaAtividade(chave_, {{"retornocliente", Agora}}); }, Recusada("lançar o Pagamento"));
    Sql({"insert into recpag (documento) values (?)", numero_});
    ConcluiAtividade(chave_, "Feito", Agora, Agora);
    EXPECT_EQ(estado() + Situacoes()[1], "1|1BRUNO lcf");

    PassaPara("ANA");
    ReabreAtividade(numero_);
    EXPECT_EQ(estado() + Situacoes()[1], "|BRUNO ---");
    // Marks everything as read first, so that the --- below can only come from the forwarding.
    Sql("update andamat set lido=now(),ciente=now()");
    EncaminhaAtividade(chave_, {"BRUNO", {}, "urgente, ligue hoje"});
    EXPECT_EQ(Situacoes()[1], "BRUNO ---") << "news for the same responsible";
    EXPECT_THAT([&] { ComentaAndamento(chave_, DeBruno, " \n"); }, Recusada("escreva o texto"));
    // A dismissal dated today already counts.
    Sql("update vendedor set demissao=curdate() where apelido='BRUNO'");
    EXPECT_THAT([&] { ComentaAndamento(chave_, DeBruno, "ligue hoje"); }, Recusada("não leria o comentário"));
    Sql("update vendedor set demissao=null");
    Sql("update vendedor set direitosenha=null where apelido='CARLA'");
    // CARLA has just lost her direitosenha and BRUNA is one letter away from BRUNO; both get the
    // same refusal.
    for (const QString somem : {"BRUNA", "CARLA"})
        EXPECT_THAT([&] { EncaminhaAtividade(chave_, {somem, {}, "x"}); }, Recusada("não entra mais no sistema"));
    Sql("update vendedor set direitosenha='x' where apelido='CARLA'");

    PassaPara("BRUNO");
    ConcluiAtividade(chave_, "Feito", Agora, Agora);
    PassaPara("ANA");
    // CARLA's was the last open follow-up. Deleting it has to archive the activity just as ending
    // it would, or it would wait for nobody.
    ExcluiAndamento(chave_, DeCarla);
    EXPECT_EQ(Valor("select count(*) from concluid"), "1") << "nobody's part was left";
}

TEST_F(RegrasDeAtividade, AConcludedOneThatHasToBeBilledIsHandedOnWhole) {
    PassaPara("BRUNO");
    ConcluiAtividade(chave_, "Feito", Agora, {});
    GravaAtividade(chave_, {{"total", 500}});
    // Although fim is set, responsavel moves to MARIANA, because the 500 typed after the
    // conclusion still have to be billed by somebody.
    EncaminhaAtividade(chave_, {"MARIANA", {}, "cobre você"});
    EXPECT_EQ(Linhas("select responsavel,setor from atendcli"), QStringList{"MARIANA|Vendas"});
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO lcf", "CARLA ---", "MARIANA ---"}));
}

TEST_F(RegrasDeAtividade, ACommentThatComesWhileTheSolutionIsWrittenIsReadFirst) {
    PassaPara("BRUNO");
    MarcaVisto(AtividadesAtivas, DeBruno);
    // The text as BRUNO saw it. He hands it in with the conclusion, which lets the rule find what
    // was added since.
    const QString lido = TextoDe("BRUNO");
    PassaPara("ANA");
    ComentaAndamento(chave_, DeBruno, "Espere !");
    PassaPara("BRUNO");
    const auto conclui = [&] { ConcluiAtividade(chave_, "Feito", Agora, Agora, {{DeBruno, lido}}); };
    // The message quotes only the part that came after lido, with its \r\n turned into \n.
    EXPECT_THAT(conclui, Recusada("enquanto você escrevia:\n\n<- Comentário -> ANA - 15/03/2024 10:20:30)\nEspere !"));
    EXPECT_EQ(Situacoes()[1], "BRUNO ---");
    // The lambda passes the same old lido again; what lets the conclusion through now is that the
    // row was marked as seen after the comment.
    MarcaVisto(AtividadesAtivas, DeBruno);
    conclui();
    EXPECT_EQ(Situacoes()[1], "BRUNO lcf");
}

TEST_F(RegrasDeAtividade, OneThatWaitedOnlyForWhoCannotLogInIsArchived) {
    // Makes two people the activity waits for, CARLA and MARIANA. It may be archived only when
    // neither can log in: one is dismissed, the other loses her direitosenha.
    Sql({"insert into andamat (numero,atendente) values (?,'MARIANA')", numero_});
    PassaPara("BRUNO");
    ConcluiAtividade(chave_, "Feito", Agora, Agora);
    ArquivaDeQuemSaiu();
    EXPECT_EQ(Valor("select count(*) from concluid"), "0") << "CARLA has yet to see it";
    Sql("update vendedor set demissao='2024-03-15' where apelido='CARLA'");
    ArquivaDeQuemSaiu();
    EXPECT_EQ(Valor("select count(*) from concluid"), "0") << "and so has MARIANA";
    Sql("update vendedor set direitosenha=null where apelido='MARIANA'");
    ArquivaDeQuemSaiu();
    EXPECT_EQ(Valor("select count(*) from concluid"), "1");
}

TEST_F(RegrasDeAtividade, OnlyOneWithoutFollowUpsIsDeletedAndASaveGivesItOne) {
    EXPECT_THAT([&] { ExcluiAtividade(chave_); }, Recusada("enquanto houver andamento"));
    Sql("delete from andamat");
    // A save without any change still creates the missing rows: ANA's read and ended, BRUNO's new.
    GravaAtividade(chave_, {});
    EXPECT_EQ(Situacoes(), (QStringList{"ANA l-f", "BRUNO ---"}));

    DefineDireito("ostrelaexcluir", false);
    // Deleting rows does not reset the auto-increment counter, so after 1 to 3 the new ones are 4
    // for ANA and 5 for BRUNO.
    EXPECT_THAT([&] { ExcluiAndamento(chave_, 4); }, Recusada("não tem direito"));
    DefineDireito("ostrelaexcluir", true);
    // The row of the responsible can only go last, so the same call succeeds once 4 is gone.
    EXPECT_THAT([&] { ExcluiAndamento(chave_, 5); }, Recusada("exclua antes os outros"));
    ExcluiAndamento(chave_, 4);
    ExcluiAndamento(chave_, 5);
    ExcluiAtividade(chave_);
    EXPECT_EQ(Valor("select count(*) from atendcli"), "0");
}

TEST(AlertaDeAtividade, LiesBetweenNowAndADeadlineStillAhead) {
    // Subtracts 30 seconds to land on a full minute: em(0) is 10:20:00 and em(-1) is 10:19:00. The
    // first lies before Agora and is accepted all the same, as the current minute still counts.
    const auto em = [](int minutos) { return Agora.MaisSegundos(60 * minutos - 30); };
    // The deadline of the follow-up goes before that of the activity: em(60) passes against em(60)
    // though the activity ends at em(10). Once it is past, as em(-5), it limits nothing and the
    // activity's is not consulted either, so em(61) passes against em(60).
    const struct {
        TDataHora Alerta, DoAndamento, DaAtividade;
        const char* Recusa;
    } casos[] = {
        {{}, {}, {}, "em branco"},
        {em(0), {}, {}, ""},
        {em(-1), {}, {}, "menor que a data hora atual"},
        {em(60), em(60), em(10), ""},
        {em(61), em(60), {}, "prazo do andamento"},
        {em(61), {}, em(60), "prazo para solução"},
        {em(61), em(-5), em(60), ""},
    };
    for (const auto& caso : casos) {
        const auto confere = [&] { ConfereAlerta(caso.Alerta, caso.DoAndamento, caso.DaAtividade, Agora); };
        if (*caso.Recusa) {
            EXPECT_THAT(confere, ThrowsMessage<TRecusa>(HasSubstr(caso.Recusa))) << caso.Alerta;
        } else {
            EXPECT_NO_THROW(confere()) << caso.Alerta;
        }
    }
}

TEST_F(RegrasDeAtividade, TheFilterSelectsWhatTheUserMaySee) {
    Sql("delete from atendcli");
    // The dates mix null and 0, which both have to count as not set. The openings at 00:00:00 and
    // 23:59:59 of the 10th test that a range takes in its whole last day, and 100% beside 1000
    // tests that the percent sign is no wildcard.
    Sql("insert into atendcli (numero,cliente,atendente,responsavel,privado,inicio,fim,prazoconclusao,retornocliente) "
        "values ('1','D''OR where','ANA','BRUNO','F','2024-03-10 00:00:00',null,'2024-03-11',null),"
        "('2','100%','ANA','BRUNO','T','2024-03-10 23:59:59',0,0,null),"
        "('3','1000','CARLA','CARLA',null,'2024-03-11',now(),null,now())");
    // CARLA has two rows in activity 2, which must still be listed once.
    Sql("insert into andamat (numero,atendente,lido,fim,alerta) values ('1','BRUNO',now(),now(),'2024-03-20'),"
        "('1','CARLA',0,null,null),('2','CARLA',null,null,null),('2','CARLA',null,null,null),('3','BRUNO',now(),0,"
        "null)");
    using enum TSituacaoAndamento;
    const TData dez{2024, 3, 10};
    // Numeros joins the numbers found, in the order of the list: 321 is all three, with the latest
    // first.
    const struct {
        const char* Usuario;
        TFiltroDeAtividades Filtro;
        const char* Numeros;
        const char* Resumo;
    } casos[] = {
        {"", {}, "321", ""},
        {"BRUNO", {}, "321", ""},
        {"CARLA", {.Acompanhamento = "CARLA"}, "21", "[Responsável  = CARLA]"},
        {"", {.Acompanhamento = "CARLA", .Situacao = NaoVisto}, "21", "[Acompanhamento não visto = CARLA]"},
        // By these, private ones too, a supervisor finds the work of somebody who leaves.
        {"", {.Responsavel = "BRUNO"}, "21", "[Responsável = BRUNO]"},
        {"", {.Acompanhamento = "CARLA", .Situacao = NaoConcluido}, "21", "[Acompanhamento não concluído = CARLA]"},
        {"", {.Cliente = "D'OR where"}, "1", "[Cliente = D'OR where]"},
        {"", {.Cliente = "100%"}, "2", "[Cliente = 100%]"},
        {"", {.InicioAbertura = dez, .FimAbertura = dez}, "21", "[Abertura >= 10/03/2024][Abertura <= 10/03/2024]"},
        {"", {.Avisos = "x", .Atraso = true}, "1", "[Avisos >= x][Atrasado]"},
        {"", {.NaoConcluido = true}, "21", "[Não Concluído]"},
        {"", {.Situacao = PendenteConclusao}, "3", "[Pendente Concluir]"},
        {"", {.Situacao = NaoConcluido}, "321", ""},
        {"",
         {.Acompanhamento = "BRUNO", .Situacao = Concluido, .FimAlerta = Agora},
         "",
         "[Acompanhamento concluído = BRUNO][Alerta<=15/03/2024 10:20]"},
    };
    for (const auto& caso : casos) {
        PassaPara(caso.Usuario);
        if (!*caso.Usuario) Variaveis.TipoUsuarioAtivo = "SUPERVISOR";
        const TListaDeAtividades lista(caso.Filtro, AtividadesAtivas);
        EXPECT_EQ(Linhas(lista.Selecao("numero").Sql()).join(""), caso.Numeros) << caso.Usuario << caso.Resumo;
        EXPECT_EQ(lista.ResumoFiltro, caso.Resumo);
    }

    PassaPara("CARLA");
    TListaDeAtividades lista({.Cliente = "1000"}, AtividadesAtivas);
    // Kept rows stay in the list although the filter for client 1000 matches only number 3. The
    // rule for private ones still applies to them, as the next step shows.
    for (const qint64 recno : TcDb->Rede.Consulta("select recno from atendcli").Inteiros()) lista.Mantem(recno);
    EXPECT_EQ(Linhas(lista.Selecao("numero").Sql()).join(""), "321");
    Sql("update andamat set fim=now()");
    EXPECT_EQ(Linhas(lista.Selecao("numero").Sql()).join(""), "31") << "a private one, once her part has ended";

    // Built once and queried three times: the selection must take today's date at each query, not
    // when the list is made. The deadline of the 16th is late only after the clock moves to the
    // 17th.
    const TListaDeAtividades atrasadas({.Atraso = true}, AtividadesAtivas);
    Sql("update atendcli set prazoconclusao='2024-03-16' where numero='3'");
    EXPECT_EQ(Linhas(atrasadas.Selecao("numero").Sql()).join(""), "1");
    FixaRelogio(HojeDoTeste + 2);
    EXPECT_EQ(Linhas(atrasadas.Selecao("numero").Sql()).join(""), "31") << "in a window left open since then";
}

TEST_F(RegrasDeAtividade, TheStaffIsWhoCanWorkToday) {
    // The limits are inclusive: FOI, dismissed today, and FORA, away only today, are out, while
    // VOLTOU, away until the 14th, is back. The rows with curdate() test this only while the
    // server's date equals HojeDoTeste.
    Sql("insert into vendedor (apelido,direitosenha,demissao,ostrelainiciodesativar,ostrelafimdesativar) values "
        "('QUILAR1','x',null,null,null),('SEM',null,null,null,null),('FOI','x',curdate(),null,null),"
        "('FORA','x',null,curdate(),curdate()),('VOLTOU','x',null,'2024-03-01','2024-03-14'),"
        // As older versions stored it: she cannot log in.
        "('SEMPRE','x',null,null,curdate())");
    Sql("update vendedor set feriasinicio=curdate(),feriasfim=curdate() where apelido in ('ANA','MARIANA')");
    const TEquipeDeAtividades equipe(HojeDoTeste);
    EXPECT_EQ(equipe.Nomes, (QStringList{"BRUNO", "CARLA", "VOLTOU"}));
    // ANA is on holiday and so missing from Nomes, but the logged-in user is added here in
    // alphabetical order.
    EXPECT_EQ(equipe.NomesComOUsuario(), (QStringList{"ANA", "BRUNO", "CARLA", "VOLTOU"}));
    EXPECT_EQ(equipe.Setores, (QStringList{"Diretoria", "Financeiro", "Vendas"}));
}

}  // namespace
}  // namespace torvic
