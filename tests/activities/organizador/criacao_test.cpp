/*
 * Checks what is written when an activity is created by hand or generated by the program. A new
 * activity is one row in atendcli and one in andamat for each person involved, and its number
 * comes from the counter in contador. Generated ones also choose who is responsible, from
 * icatividade and the state of that person's record.
 */
#include "activities/dados/atividade.h"
#include "common/atividades/gera_atividade.h"
#include "equipe.h"

namespace torvic {
namespace {

using CriacaoDeAtividade = TTesteDeAtividades;

TEST_F(CriacaoDeAtividade, WritesTheActivityAndARowForEachPerson) {
    // Without a machine code the number ends in the year's two digits, here 24 for 2024. The
    // counter stands at 122, hence 123.
    Variaveis.CodigoMaquina.clear();
    TNovaAtividade nova = ParaBruno();
    nova.Cliente = "OLHO D'ÁGUA";
    // Blanks at both ends are to be dropped and the line break stored as a carriage return and
    // line feed.
    nova.Problema = " 10% de \"ação\"\nhoje; ";
    // BRUNO is responsible and also among the copies, but gets one row.
    nova.Copias = {"BRUNO", "CARLA"};
    nova.Prazo = {Variaveis.DataHoje + 2, {9, 30}};

    EXPECT_EQ(CriaAtividade(nova), QString("AT-00000123/%1").arg(Variaveis.DataHoje.Ano() % 100));
    EXPECT_EQ(Linhas("select cliente,problema,empresa,setor,privado,cobradoquilar from atendcli"),
              QStringList{"OLHO D'ÁGUA|10% de \"ação\"\r\nhoje;|Diretoria|Financeiro|F|1"});
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO ---", "CARLA ---"}));
    EXPECT_EQ(Linhas("select andamento,prazo is null from andamat order by recno"),
              (QStringList{"<- Criador -> \r\n|0", "<- Responsável Atenção -> \r\n|1", "<- Acompanhe -> \r\n|1"}));

    // With this switch on, the deadline is repeated in all three rows; without it only the
    // creator's row had one.
    DefineInterruptor("ostrelareplicarprazo");
    EXPECT_EQ(Valor({"select count(prazo) from andamat where numero=?", CriaAtividade(nova)}), "3");

    Sql({"update andamat set ?", Acrescimo("andamento", "Conclusão")});
    EXPECT_EQ(Valor("select andamento from andamat where atendente='BRUNO'"),
              "<- Responsável Atenção -> \r\n\r\nConclusão");
}

TEST_F(CriacaoDeAtividade, AFailureLeavesNoRowAndNoGapInTheNumbers) {
    // The refusal comes when the follow-ups are written. The activity and the number taken for it
    // must be undone too, for both ways of creating one.
    Sql("create trigger falha before insert on andamat for each row signal sqlstate '45000'");
    EXPECT_THROW(CriaAtividade(ParaBruno()), TErro);
    EXPECT_THROW(GeraAtividade({.Atividade = "Nova"}), TErro);
    EXPECT_EQ(Linhas("select quilar,(select count(*) from atendcli) from contador"), QStringList{"122|0"});
}

TEST_F(CriacaoDeAtividade, AGeneratedOneGoesToWhoMayReceiveIt) {
    Sql("update configquilar set ostrelaresponsavelpadrao='mariana'");
    // The names stand one to a line. The empty line is skipped, and the responsible person gets no
    // second row as a follower.
    Sql("insert into icatividade (nomeatividade,responsavel,acompanhamento) values "
        "('Visita','BRUNO','bruno\r\n\r\nCARLA')");
    const struct {
        TSql Ficha;
        const char* Atividade;
        QStringList Esperado;
    } casos[] = {
        {"ostrelainiciodesativar=curdate()+interval 1 day,ostrelafimdesativar=curdate()+interval 2 day",
         "Visita",
         {"R|BRUNO|Financeiro", "S|BRUNO|Financeiro", "A|CARLA|Financeiro"}},
        {"ostrelainiciodesativar=curdate()", "Visita", {"R|Mariana|Vendas", "S|Mariana|Vendas", "A|CARLA|Vendas"}},
        {"ostrelainiciodesativar=null,demissao=curdate()",
         "Visita",
         {"R|Mariana|Vendas", "S|Mariana|Vendas", "A|CARLA|Vendas"}},
        {"demissao=null,direitosenha=null", "Visita", {"R|Mariana|Vendas", "S|Mariana|Vendas", "A|CARLA|Vendas"}},
        {"direitosenha='x'", "Outra", {"R|MARIANA|Vendas", "S|MARIANA|Vendas"}},
    };
    // The updates add up from one case to the next. In the second, the absence starts today and
    // still ends on the date set by the first, which is why the third has to clear it before
    // testing the dismissal.
    for (const auto& caso : casos) {
        Sql({"update vendedor set ? where apelido='BRUNO'", caso.Ficha});
        EXPECT_EQ(Linhas({"select tipo,f.atendente,a.setor from andamat f join atendcli a using (numero) "
                          "where numero=? order by f.recno",
                          GeraAtividade({.Atividade = caso.Atividade})}),
                  caso.Esperado)
            << caso.Ficha;
    }
    // An activity name not yet registered goes to the default person and is registered with her.
    EXPECT_EQ(Valor("select responsavel from icatividade where nomeatividade='Outra'"), "MARIANA");
    EXPECT_EQ(Linhas("select distinct empresa,atendente from atendcli"), QStringList{"MATRIZ|ANA"});
}

}  // namespace
}  // namespace torvic
