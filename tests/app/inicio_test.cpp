#include <gmock/gmock.h>

#include <QProcess>
#include <QTemporaryDir>

#include "app/inicio/programa.h"
#include "app/inicio/versao.h"
#include "app/programa_de_teste.h"
#include "app/tempo.h"
#include "base/erro.h"
#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/traslado.h"
#include "db/schema/declaracao.h"
#include "platform/sql/servidor_privado.h"
#include "support/consultas.h"
#include "support/gestos.h"
#include "support/servidor.h"

namespace torvic {
namespace {

TEST(Partida, OurOwnOptionsDoNotCountAsParameters) {
    const TOpcoesInicio opcoes = LeOpcoes({"--pasta", "/a b", "--rede", "BUSCA"});
    EXPECT_EQ(opcoes.Pasta, "/a b");
    EXPECT_TRUE(opcoes.ConfigurarRede);
    EXPECT_EQ(opcoes.Parametros, QStringList{"BUSCA"});
    EXPECT_THROW(LeOpcoes({"--pasta"}), TErro);
}

TEST(Partida, ChoosesThePassByVersionsAndRole) {
    using enum TRotinaIndexa;
    const QString atual = Variaveis.VersaoSistema;
    const std::pair<TEstadoInicial, std::optional<TRotinaIndexa>> casos[] = {
        {{}, Rede},
        {{.Estacao = true}, Rede},
        {{atual, atual}, std::nullopt},
        {{"99.0.0-1", "99.0.0-1"}, std::nullopt},
        {{.VersaoLocal = atual, .VersaoRede = atual, .Forcada = true, .Marcador = true}, Rede},
        {{.VersaoLocal = "0.9.10-999", .VersaoRede = atual, .Marcador = true}, Rede},
        {{.VersaoLocal = atual, .VersaoRede = "x"}, Rede},
        {{.VersaoLocal = "0.9.0-1", .VersaoRede = "0.9.0-1", .Estacao = true}, Local},
        {{.VersaoRede = atual, .Marcador = true}, Estrutura},
        {{.VersaoRede = atual, .Marcador = true, .LocalMudou = true}, Rede},
        {{.VersaoLocal = atual, .VersaoRede = atual, .RedeMudou = true}, Rede},
        {{.VersaoLocal = atual, .VersaoRede = atual, .Estacao = true, .RedeMudou = true}, std::nullopt},
        {{.VersaoLocal = atual, .VersaoRede = atual, .Estacao = true, .LocalMudou = true}, Local},
        {{.VersaoLocal = "99.0.0-1", .VersaoRede = "99.0.0-1", .LocalMudou = true, .RedeMudou = true}, std::nullopt},
    };
    for (int i = 0; const auto& [estado, passagem] : casos) EXPECT_EQ(PassagemDoInicio(estado), passagem) << i++;
}

class Atualizacao : public TTesteDoPrograma {};

TEST_F(Atualizacao, AFolderMadeBetweenTwoVersionsGetsItsMissingColumnsOnce) {
    // One for each place, and one of a table that no pass lists.
    const std::tuple<TConexao&, QString, QString> colunas[] = {{TcDb->Rede, "hstcobra", "historico"},
                                                               {TcDb->Rede, "manual", "click"},
                                                               {TcDb->Local, "impcarne", "end1"},
                                                               {TcDb->Tmp, "tabletpizza", "obs"}};
    const auto retira = [&] {
        for (const auto& [conexao, tabela, coluna] : colunas)
            conexao.Executa({"alter table ? drop ?", Identificador(tabela), Identificador(coluna)});
    };
    const auto presentes = [&] {
        return std::ranges::count_if(colunas, [](const auto& c) { return std::apply(ColunaExiste, c); });
    };
    TRobo robo;
    robo.Ok("primeiro acesso").Ok("primeiro acesso").Ok("primeiro acesso");
    DeclaraTabela("manual");
    retira();
    GravaSql("update configversao set estruturacobranca='0123456789abcdef'");
    Abre();
    EXPECT_EQ(presentes(), std::ssize(colunas));
    retira();
    Abre();
    EXPECT_EQ(presentes(), 0);

    GravaSql({"update configversao set estruturasanteriores=?,estruturacobranca='fedcba9876543210'",
              EstruturaDeclarada() + " 0123456789abcdef"});
    Abre();
    EXPECT_EQ(presentes(), 0) << "what newer declarations made is left alone";
    Abre({"BUSCA"});
    EXPECT_EQ(presentes(), std::ssize(colunas));
    EXPECT_EQ(LeSql("select estruturacobranca from configversao").Valor(), "") << "the newer program does it again";
}

TEST_F(Atualizacao, AnOlderHandsDatabaseOpensWithItsPeopleAndTheSameMoney) {
    GravaSql(
        "insert into recpag (tipo,tipolancamento,documento,valorprevisto,valorreal) values "
        "('2','NORMAL','A',0.1,0),('2','','B',0.2,0),('4',null,'C',1234567.89,1234567.88)");
    GravaSql("insert into hstconta (tipo,documento,valorreal) values ('4','D',10.01)");
    GravaSql(
        "insert into vendedor (apelido,nome,tipousuario,id_vendedor,algoritimo) values "
        "('ANA','ANA','SUPERVISOR',9,'')");
    GravaSql("insert into vensenblob (id_vendedor,nome,status) values (9,'utilitariodireitos','T')");
    for (const char* mudanca :
         {"recpag drop id_titulo, drop id_origem, drop vinculo, drop valororiginal, engine=MyISAM",
          "hstconta drop id_titulo, engine=MyISAM", "cliente engine=MyISAM",
          "vendedor modify direitosenha varchar(20), modify algoritimo varchar(40), engine=MyISAM"})
        TcDb->Rede.Executa(TSql::DeTextoConfiavel("alter table " + QString(mudanca)));
    TcDb->Rede.Executa("update vendedor set direitosenha='YU(-))',algoritimo='A*B' where apelido='ANA'");
    GravaSql("update configversao set versaocobranca='0.9.0-1'");
    const auto totais = [] {
        return TextosDasLinhas(LeSql(
            "select tipo,count(*),sum(cast(valorprevisto as decimal(20,4))),sum(cast(valorreal as decimal(20,4))) from "
            "recpag group by tipo union all select 'h',count(*),0,sum(cast(valorreal as decimal(20,4))) from "
            "hstconta"));
    };
    const QStringList antes = totais();

    Abre();
    Entra("ANA", "123");
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
    EXPECT_TRUE(TemDireito("CobrancaVer")) << "a supervisor gets the rights that are new to her";
    EXPECT_EQ(totais(), antes);
    EXPECT_EQ(LeSql("select count(*) from recpag where tipolancamento='NORMAL'").Valor(), 3);
    for (const char* tabela : {"recpag", "hstconta", "cliente", "vendedor"})
        EXPECT_TRUE(SabeDesfazer(tabela)) << tabela;
    const TSql formula = "select algoritimo from vendedor where apelido='ANA'";
    EXPECT_TRUE(TcDb->Rede.Valor(formula).Texto().startsWith("$selo"));
    EXPECT_EQ(LeSql(formula).Valor(), "A*B");
}

TEST_F(Atualizacao, AWorkstationAheadOfItsServerSaysThatTheServerComesFirst) {
    Variaveis.TipoEstacao = TTipoEstacao::Estacao;
    AvisaServidorAntigo();
    GravaSql(
        {"update configversao set estruturacobranca='fedcba9876543210',estruturasanteriores=?", EstruturaDeclarada()});
    AvisaServidorAntigo();  // the server is ahead
    TRobo robo;
    for (const TSql& atras : {TSql("estruturasanteriores=null"), TSql("versaocobranca='1.1.0-1'")}) {
        GravaSql({"update configversao set ?", atras});
        robo.Ok("Atualize primeiro o programa do servidor");
        AvisaServidorAntigo();
    }
}

TEST_F(Atualizacao, AWorkstationsUnansweredMessageAboutATableKeepsNobodyElseFromStarting) {
    Variaveis.TipoEstacao = TTipoEstacao::Estacao;
    TcDb->Local.Parametros = BancoDeTeste("estacao");
    TcDb->Tmp.Parametros = BancoDeTeste("estacaotmp");
    TcDb->Local.Executa("create view impcarne as select 1 recno");  // which no declaration can alter
    const auto respondeComAVezLivre = [](QWidget& mensagem) {
        TConexao outra(TcDb->Rede.Parametros);
        EXPECT_EQ(outra.Valor({"select is_free_lock(?)", outra.Parametros.Banco + ".estrutura"}), 1);
        Clica(mensagem, "OK");
    };
    TRobo robo;
    robo.Janela("arquivo impcarne", respondeComAVezLivre);
    robo.Janela("Não foi possível estruturar as tabelas: impcarne", respondeComAVezLivre);
    robo.Ok("primeiro acesso");
    Abre();

    TcDb->Rede.Executa("create view manual as select 1 recno");
    robo.Janela("arquivo manual", respondeComAVezLivre);
    EXPECT_FALSE(GaranteTabela("manual", "click"));
    TcDb->Rede.Executa("drop view manual");
}

TEST(Relogio, BackupIsDueOnceADayFromItsTime) {
    const TDataHora agora{{2024, 3, 15}, {18, 0}};
    EXPECT_TRUE(BackupDevido("18:00", "14/03/2024 18:00:10", agora));
    EXPECT_TRUE(BackupDevido("09:00", "", agora));
    EXPECT_FALSE(BackupDevido("09:00", "15/03/2024 09:00:10", agora));
    for (const char* horario : {"18:01", "00:30", "", "  :  "})
        EXPECT_FALSE(BackupDevido(horario, "", agora)) << horario;
}

TEST(Executavel, AnswersItsCommandLineWithoutADisplay) {
    const std::tuple<QString, int, QString> casos[] = {
        {"--help", 0, "--pasta DIR"}, {"--version", 0, Variaveis.VersaoSistema}, {"--psata", 2, "--psata não existe"}};
    for (const auto& [opcao, codigo, trecho] : casos) {
        QProcess programa;
        programa.setEnvironment({"DISPLAY=/nonexistent:0"});
        programa.start(QCoreApplication::applicationDirPath() + "/torvic", {opcao});
        ASSERT_TRUE(programa.waitForFinished(120000));
        EXPECT_EQ(programa.exitCode(), codigo);
        EXPECT_THAT((codigo ? programa.readAllStandardError() : programa.readAllStandardOutput()).toStdString(),
                    testing::HasSubstr(trecho.toStdString()));
    }
}

TEST(Executavel, SaysInOneLineThatThereIsNoDisplay) {
    QProcess programa;
    programa.setEnvironment({"DISPLAY=/nonexistent:0"});
    programa.start(QCoreApplication::applicationDirPath() + "/torvic", QStringList());
    ASSERT_TRUE(programa.waitForFinished(120000));
    const QByteArray saida = programa.readAllStandardError();
    EXPECT_TRUE(saida.startsWith("No display") && saida.count('\n') == 1) << saida.toStdString();
    EXPECT_EQ(programa.exitCode(), 1);
}

TEST(Executavel, ADoubleClickAtTheFirstStartGivesEachTableItsRowsOnceAndTheLastCopyStopsTheServer) {
    const QTemporaryDir pasta;
    TServidorPrivado servidor(pasta.path());
    const auto limpeza = qScopeGuard([&] { servidor.Para(); });
    std::array<QProcess, 2> copias;
    for (QProcess& copia : copias)
        copia.start(QCoreApplication::applicationDirPath() + "/torvic", {"--pasta", pasta.path()});
    // Each reads the firm's logo for the login.
    TConexao banco(servidor.Parametros("torvic"));
    const auto noLogin = [&] {
        try {
            return banco.Valor("select count(*) from information_schema.processlist where db='torvic'").Inteiro() >=
                       2 &&
                   QFile::exists(pasta.filePath("logoboleto.bmp")) &&
                   banco.Valor("select is_free_lock('torvic.estrutura')").Inteiro() == 1;
        } catch (const TErroSql&) {
            return false;
        }
    };
    ASSERT_TRUE(EsperaAte(noLogin, 240000));
    EXPECT_TRUE(QFile::exists(pasta.filePath("bri/vezuvad5.txt")));
    for (const char* tabela : {"configgeral", "contador", "empresa", "configgrla0", "maq", "senhamestra"})
        EXPECT_EQ(banco.Valor({"select count(*) from ?", Identificador(tabela)}), 1) << tabela;
    EXPECT_EQ(banco.Valor("select count(*)-count(distinct descricao) from formapag"), 0);
    EXPECT_EQ(banco.Valor("select count(*)-count(distinct nome) from cfblob"), 0);
    banco.Desconecta();

    for (QProcess& copia : copias) {
        copia.terminate();
        ASSERT_TRUE(copia.waitForFinished(120000));
        EXPECT_EQ(copia.exitStatus(), QProcess::NormalExit);
        EXPECT_EQ(copia.exitCode(), 0) << copia.readAllStandardError().toStdString();
    }
    EXPECT_FALSE(servidor.Responde());
}

}  // namespace
}  // namespace torvic
