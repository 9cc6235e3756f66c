#include "activities/estatistica/velocidade.h"
#include "activities/organizador/equipe.h"
#include "core/navegacao.h"
#include "platform/widgets/controles/grafico.h"
#include "support/gestos_grade.h"
#include "support/robo.h"

namespace torvic {
namespace {

class EstatisticaDeAtividades : public TTesteDeAtividades {
protected:
    EstatisticaDeAtividades() {
        Sql("insert into icatividade (nomeatividade,pontuacao) values ('Cobrar',7),('Visitar',14)");
        Sql("insert into concluid (numero,empresa,atendente,responsavel,resumoproblema,inicio,retornocliente,privado) "
            "values ('C1','MATRIZ','ANA','BRUNO','COBRAR','2024-03-01 08:00','2024-03-01 09:00','F'),"
            "('C2','MATRIZ','ANA','Bruno','Cobrar','2024-03-02 08:00','2024-03-02 11:00','T'),"
            "('C3','MATRIZ','ANA','CARLA','Visitar','2023-12-31 23:00','2024-03-01 01:00','F'),"
            "('C4','MATRIZ','ANA','MARIANA','Sem pontos','2024-03-03 08:00','2024-03-03 08:02','F'),"
            "('C5','0','ANA','MARIANA','Sem pontos','2024-03-03 08:00','2024-03-04','F'),"
            "('C6','MATRIZ','QUILAR1','QUILAR1','Cobrar','2024-03-05','2024-03-06','F')");
        Sql("insert into atendcli (numero,empresa,atendente,responsavel,resumoproblema,inicio,retornocliente,total) "
            "values ('A1','FILIAL','BRUNO','BRUNO','Cobrar','2024-03-14 10:20:30',null,0),"
            "('A2','FILIAL','ANA','BRUNO','Cobrar','2023-12-31 23:00','2024-01-01 01:00',0),"
            "('A3','FILIAL','ANA','CARLA','Informativo','2024-03-10',null,0),"
            "('A4','FILIAL','ANA','CARLA','Cobrar','2024-04-01',null,5000)");
        Sql("insert into andamat (atendente,lido,ciente) values ('BRUNO',null,null),('BRUNO',now(),null),"
            "('CARLA','',now())");
        Ativa(janela_);
        janela_.showNormal();
        janela_.resize(1280, 700);
    }

    /// "Pendente = 4: BRUNO 2, CARLA 2"
    QString Grafico(const QString& nome) {
        const TDadosGrafico& dados = ControleDe<TGrafico>(janela_, nome)->Dados();
        QStringList partes;
        for (const QString& rotulo : dados.Rotulos)
            partes << rotulo.toUpper() + " " + QString::number(dados.Series[0].Valores[partes.size()]);
        return dados.Titulo + ": " + partes.join(", ");
    }

    TGrade* Grade(const QString& nome) { return ControleDe<TGrade>(janela_, nome); }

    TRobo robo_;
    TTcVelocidade janela_;
};

TEST_F(EstatisticaDeAtividades, EachMeasureCountsItsOwnRows) {
    PassaPara("CARLA");
    Clica(janela_, "Siga");
    const QString mes = " de 01/03/2024 até 15/03/2024";
    const std::pair<const char*, QString> graficos[] = {
        {"Não Ciente", "Não Ciente = 2: BRUNO 2"},
        {"Não Visto", "Não Visto = 2: BRUNO 1, CARLA 1"},
        {"Pendentes", "Pendente = 4: BRUNO 2, CARLA 2"},
        {"Conclusão", "Concluído" + mes + " = 5: BRUNO 2, MARIANA 2, CARLA 1"},
        {"Criação", "Criação" + mes + " = 6: ANA 5, BRUNO 1"},
        {"Atividades", "Atividades" + mes + " = 6: COBRAR 3, SEM PONTOS 2, INFORMATIVO 1"},
        {"Quilar", "Quilar" + mes + " = 1: COBRAR 1"},
        {"TempoMedio", "Tempo Médio" + mes + " Média Geral = 07h 30m 00s: FILIAL 2, MATRIZ 2"},
        {"Ranking", "Ranking Melhor Técnico" + mes + " Média Geral = 1,50: BRUNO 2, CARLA 1"},
    };
    for (const auto& [nome, esperado] : graficos) EXPECT_EQ(Grafico(nome), esperado);
    auto* paginas = ControleDe<QTabWidget>(janela_);
    for (int pagina = 0; pagina < paginas->count(); ++pagina) {
        paginas->setCurrentIndex(pagina);
        SalvaPng(janela_, QString("estatistica_%1").arg(pagina));
    }
    EXPECT_EQ(TextosDaColuna(Grade("DbgEmpresa"), "tempo"), (QStringList{"13h 00m 00s", "02h 00m 00s"}));
    EXPECT_EQ(TextosDaColuna(Grade("DbgEmpresa"), "aberto"), (QStringList{"1", "0"}));
    EXPECT_EQ(TextosDaColuna(Grade("DbgRanking"), "criacao"), (QStringList{"1", "0"}));
    EXPECT_EQ(Grade("DbgRanking")->Celula(1, "apelido").Fundo, Cores::Marcada);

    // One day counts as one, and nothing stays of the run before.
    Sql("delete from atendcli");
    Preenche(ControleDe(janela_, "Data Hora Fim"), "010320240200");
    Clica(janela_, "Siga");
    EXPECT_EQ(TextosDaColuna(Grade("DbgRanking"), "mediageral"), QStringList{"14,00"});
    EXPECT_EQ(Grafico("TempoMedio"), "Tempo Médio de 01/03/2024 até 01/03/2024 Média Geral = 00s: ");
    EXPECT_EQ(TextosDaColuna(Grade("DbgAtendimento"), "numero"), QStringList());

    Preenche(ControleDe(janela_, "Data Hora Fim"), "310220240200");
    robo_.Ok("Data Hora Fim está Incorreta");
    Clica(janela_, "Siga");
}

TEST_F(EstatisticaDeAtividades, TheDrillDownHidesPrivateActivitiesAndOpensTheRightView) {
    Clica(janela_, "Siga");
    EXPECT_EQ(TextosDaColuna(Grade("DbgAtendimento"), "numero"), (QStringList{"A1", "C2", "A2", "C1"}));
    PassaPara("CARLA");
    Clica(janela_, "Siga");
    Sql("insert into concluid (numero) values ('A2')");  // archived by a colleague meanwhile
    QStringList abertas;
    Navegacao.AbreOrganizador = [&](const TAberturaOrganizador& abertura) {
        abertas << abertura.Numero + (abertura.Concluidas ? " concluded" : "");
    };
    for (int linha = 0; linha < Grade("DbgAtendimento")->Dataset()->Total(); ++linha)
        DuploClique(Grade("DbgAtendimento"), linha, "numero");
    EXPECT_EQ(abertas, (QStringList{"A1", "A2 concluded", "C1 concluded"}));
}

}  // namespace
}  // namespace torvic
