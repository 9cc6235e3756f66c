/*
 * Exercises the form that makes this computer a single station, a server or a workstation, and the
 * database start that depends on it. The tests store a location or an account, open the form
 * directly or through LigaBanco, answer the queued messages and then look at what was saved. They
 * share the program folder and the local server, so the fixture stops the server and removes
 * torvic.ini after a test, while torsql.ini is removed by the tests that store an account.
 */
#include "config/configuracao_mysql.h"

#include <gmock/gmock.h>

#include <QFile>

#include "db/encerramento.h"
#include "db/instalacao/conta.h"
#include "db/instalacao/servidor_local.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/trava_arquivo.h"
#include "platform/widgets/controles.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;

constexpr char Endereco[] = "Qual o Endereço IP do Servidor ?";

class ConfiguracaoMySql : public testing::Test {
protected:
    // The order matters: the database is released before its server stops, and torvic.ini goes
    // last so that the next test finds no location.
    ~ConfiguracaoMySql() override {
        LiberaBanco();
        ServidorLocal().Para();
        QFile::remove(CaminhoPrograma("torvic.ini"));
    }

    TRobo robo;
};

TEST_F(ConfiguracaoMySql, AWorkstationThatCannotReachItsServerChangesNothing) {
    GravaLocalizacao({TTipoEstacao::Estacao, "127.0.0.1:1"});
    TConfiguracaoMySql form;
    Ativa(form);
    SalvaPng(form, "localizacao_estacao");
    TEdit* endereco = ControleDe<TEdit>(form, Endereco);
    EXPECT_EQ(endereco->Texto(), "127.0.0.1:1");

    {
        // This shared hold on uso.lock plays a second running copy. The inner scope drops it,
        // because the later clicks on Salvar have to get past this check.
        const TTravaDeArquivo outraCopia(PreparaCaminho("mysql/uso.lock"), TTravaDeArquivo::TModo::Partilhada);
        robo.Ok("aberto também em outra janela");
        Clica(form, "Salvar");
    }

    endereco->Limpa();
    robo.Ok("É Necessário colocar o Endereço IP");
    Clica(form, "Salvar");

    // The new port differs from the stored one, so the final check can tell a refused save from
    // one that wrote the address.
    Preenche(endereco, "127.0.0.1:2");
    TEdit* senha = ControleDe<TEdit>(form, "Senha MySql");
    Preenche(senha, "segredo");
    robo.Ok("digite também o login");
    Clica(form, "Salvar");

    // Digita gets the form and not a control, so the text reaches the login field only if the
    // message has moved the focus there. The password below relies on the same.
    Digita(form, "firma");
    senha->Limpa();
    robo.Ok("senha nao pode ficar em Branco");
    Clica(form, "Salvar");

    Digita(form, "segredo");
    // No ends the save at the question. Yes lets it go on to the connection, which fails with
    // (02M); by then nothing may have been written, neither the address nor torsql.ini.
    robo.Nao("quer colocar senha");
    Clica(form, "Salvar");
    robo.Sim("quer colocar senha").Ok("(02M)");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.isVisible());
    EXPECT_EQ(LerIP().Endereco, "127.0.0.1:1");
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("torsql.ini")));
}

TEST_F(ConfiguracaoMySql, AServerAsksBeforeItLeavesTheNetwork) {
    GravaLocalizacao({TTipoEstacao::Servidor, {}});
    GravaSenha({"firma", "segredo"});
    TConfiguracaoMySql form;
    Ativa(form);
    // Leaving the network cuts off the other stations, so a server has to confirm it. No keeps
    // both the form and the stored type.
    Preenche(ControleDe(form, "Você está Instalando o Sistema em Rede ?"), "Não");
    robo.Nao("estações da rede deixarão de acessar");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.isVisible());
    EXPECT_EQ(LerIP().Tipo, TTipoEstacao::Servidor);
    QFile::remove(CaminhoPrograma("torsql.ini"));
}

TEST_F(ConfiguracaoMySql, AComputerThatBecomesAWorkstationSaysThatItsOwnDataStayBehind) {
    const TContaBanco conta{"firma", "segredo"};
    const QString porta = PortaLivre();
    // A second server on a free port plays the one on the network, while ServidorLocal holds this
    // computer's own data. Both get the same account, so the stored password works on either.
    TPastaDeServidor outro;
    outro.Servidor.Instala();
    outro.Servidor.Configura(porta.toInt());
    outro.Servidor.Inicia();
    TConexao root(outro.Servidor.Parametros());
    root.Executa("create database torvic");
    ConcedeConta(root, {.Conta = conta});

    PreparaServidorLocal({.Conta = conta});
    GravaSenha(conta);
    TConexao local(ServidorLocal().Parametros("torvic"));
    const auto entraNaRede = [&] {
        // The location is reset on each run; otherwise the second run would start as a workstation
        // and there would be no change to warn about.
        GravaLocalizacao({});
        TConfiguracaoMySql form;
        Ativa(form);
        for (const QString& resposta : {QString("Sim"), QString("Não"), "127.0.0.1:" + porta}) {
            Digita(form, resposta);
            Tecla(form, Qt::Key_Return);
        }
        Clica(form, "Salvar");
        EXPECT_FALSE(form.isVisible());
        EXPECT_EQ(LerIP().Tipo, TTipoEstacao::Estacao);
    };
    // Three runs find the limit of the warning. Without these tables, and then with an empty
    // recpag and one cliente row, the change is silent; the second cliente row brings the message.
    entraNaRede();
    local.Executa("create table recpag (recno int)");
    local.Executa("create table cliente (recno int) select 1 recno");
    entraNaRede();
    local.Executa("insert into cliente values (2)");
    robo.Ok("não vão para o servidor");
    entraNaRede();
    QFile::remove(CaminhoPrograma("torsql.ini"));
}

TEST_F(ConfiguracaoMySql, TheStartOptionAsksFirstAndThenGoesOn) {
    robo.Janela<TConfiguracaoMySql>([](TConfiguracaoMySql& form) {
        EXPECT_FALSE(ControleDe(form, "Este micro será o Servidor ?")->isVisible());
        SalvaPng(form, "localizacao_unico");
        // Esc does not close the form here: the answers that follow are still typed into it.
        Tecla(form, Qt::Key_Escape);
        for (const char* resposta : {"Sim", "Não", "10.0.0.1"}) {
            Digita(form, resposta);
            Tecla(form, Qt::Key_Return);
        }
        EXPECT_EQ(ControleDe<TEdit>(form, Endereco)->Texto(), "10.0.0.1");
        auto* servidor = ControleDe<TCombo>(form, "Este micro será o Servidor ?");
        servidor->showPopup();
        // Up moves from "Não" to "Sim", which hides the address already typed. The file must then
        // hold "SERVIDOR IP" alone, without 10.0.0.1.
        for (const auto tecla : {Qt::Key_Up, Qt::Key_Return}) QTest::keyClick(servidor->view(), tecla);
        SalvaPng(form, "localizacao_servidor");
        EXPECT_FALSE(ControleDe(form, Endereco)->isVisible());
        Clica(form, "Salvar");
    });
    // This question comes after the form, once the start goes on. Answering No lets LigaBanco
    // return normally and leaves the saved file as it is.
    robo.Nao("não criou o arquivo (torvic.ini)");
    LigaBanco(true);
    EXPECT_THAT(LeLinhas(CaminhoPrograma("torvic.ini")), ElementsAre("SERVIDOR IP"));
}

TEST_F(ConfiguracaoMySql, AServerThatDoesNotStartIsExplainedAndTheStartAbandoned) {
    // The part after the colon is not a number, so no server can be started on it. Leaving the
    // explanation through Saída has to surface as TAborto, which stops the caller as well.
    GravaLinhas(CaminhoPrograma("torvic.ini"), {"SERVIDOR IP:porta"});
    GravaSenha({"firma", "segredo"});
    robo.Janela("A porta do endereço", [](QWidget& aviso) {
        SalvaPng(aviso, "ativacao_servidor");
        Clica(aviso, "Saída");
    });
    EXPECT_THROW(LigaBanco(false), TAborto);
    QFile::remove(CaminhoPrograma("torsql.ini"));
}

}  // namespace
}  // namespace torvic
