/*
 * Exercises what a session keeps about its user: the company in use, the companies in sight, the
 * settings, the user list and the login rows. SetConfiguracaoLocal and CarregaConfiguracoes choose
 * the company, MontaEmpresasVisiveis builds the visible ones, and AtualizaAlcance brings both up
 * to date after a change elsewhere. The results land in the globals Variaveis and Configuracoes
 * and in the table tempempresava0. Most tests change tables directly, as another workstation
 * would, and then look at that shared state.
 */
#include "common/sessao/sessao.h"

#include <gmock/gmock.h>

#include "common/servicos/internet.h"
#include "common/sessao/alcance.h"
#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "common/tabelas/referencias.h"
#include "common/tabelas/script.h"
#include "common/titulos/transacao.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/segredos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/form.h"
#include "support/esquema.h"
#include "support/gestos.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::ElementsAre;

class Sessao : public TTesteComEsquema {
protected:
    // Filial is the company of ANA, but empresa does not hold it until a test adds it. Her
    // discount limit of 15.5 matters to the test of the settings.
    Sessao() {
        GravaSql(
            "insert into vendedor (apelido,direitosenha,empresa,descontopercentual) values ('ANA','x','Filial',15.5)");
        Variaveis.UsuarioAtivo = "ANA";
    }

    static QStringList Lista(const TSql& sql) { return LeSql(sql).Textos(); }
};

TEST_F(Sessao, TheWorkstationsCompanyCountsOnlyWhileTheFirmHasItAndTheUserMaySeeIt) {
    // Filial is not registered yet, so the company on hand is used instead.
    SetConfiguracaoLocal();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa");
    GravaSql("update empresa set descricao='Filial'");
    SetConfiguracaoLocal();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial");
    GravaSql("insert into empresa (descricao) values ('Norte')");
    // Rows in visiemp limit the user to the companies they name, so Norte wins over her own
    // Filial.
    GravaSql("insert into visiemp (apelido,descricao) values ('ANA','Norte')");
    SetConfiguracaoLocal();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Norte");

    GravaSql("update empresa set empresanomecompleto=concat(descricao,' Ltda')");
    GravaSql("update visiemp set descricao='Filial'");
    AtualizaAlcance();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial") << "taken away since the login";
    EXPECT_EQ(Variaveis.EmpresaNomeCompleto, "Filial Ltda");
    // Without rows in visiemp she has no limits. The company chosen at the last
    // SetConfiguracaoLocal returns, not the one of her own record.
    GravaSql("delete from visiemp");
    AtualizaAlcance();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Norte") << "given back";
}

TEST_F(Sessao, ACommandOnTitlesKeepsTheCompanyThatItBeganIn) {
    GravaSql("insert into empresa (descricao) values ('Filial')");
    SetConfiguracaoLocal();
    MontaEmpresasVisiveis();
    // Set by hand, since the choice above would fall on Filial, her own company.
    Variaveis.EmpresaPadrao = "Empresa";
    const auto oferecidas = [] { return LeSql("select descricao from tempempresava0", TcDb->Tmp).Textos(); };
    int avisos = 0;
    const TInscricao inscricao = AlcanceMudou.Inscreve([&] { ++avisos; });

    GravaSql("insert into visiemp (apelido,descricao) values ('ANA','Filial')");
    {
        // Inside the transaction the new limits are already known, yet the company in use and the
        // offered list stay as they were, so that the titles of one command do not end up in two
        // companies.
        const TTransacaoDeTitulos desfeita;
        EXPECT_TRUE(EmpresaOculta("Empresa"));
        EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa");
        EXPECT_EQ(oferecidas().size(), 2);
    }
    TTransacaoDeTitulos transacao;
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa");
    EXPECT_EQ(avisos, 0);
    // Only the confirmation moves the company, rebuilds the list and tells the subscribers, once.
    transacao.Confirma();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial");
    EXPECT_THAT(oferecidas(), ElementsAre("Filial"));
    EXPECT_EQ(avisos, 1);
}

TEST_F(Sessao, ACompanyRenamedOnAnotherWorkstationIsFollowed) {
    GravaSql("insert into empresa (descricao) values ('Filial Sul'),('Norte')");
    GravaSql("update configgrla0 set matrizftp='Filial Sul'");
    SetConfiguracaoLocal();
    MontaEmpresasVisiveis();
    Variaveis.EmpresaPadrao = "Filial Sul";

    // Just the descricao of the row changes, and PropagaRenome is not called. The company in use
    // and the setting held in memory must follow even so.
    GravaSql("update empresa set descricao='Sul' where descricao='Filial Sul'");
    AtualizaAlcance();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Sul");
    EXPECT_EQ(Configuracoes.MatrizFtp, "Sul");
    // EmpresaVisivel holds names in capitals, while the table keeps them as typed.
    EXPECT_THAT(Variaveis.EmpresaVisivel, testing::UnorderedElementsAre("EMPRESA", "NORTE", "SUL"));
    EXPECT_THAT(LeSql("select descricao from tempempresava0", TcDb->Tmp).Textos(),
                testing::UnorderedElementsAre("Empresa", "Norte", "Sul"));

    // The income statement and the collection desk took it for the renamed one.
    GravaSql("insert into empresa (descricao) values ('Filial Sul')");
    AtualizaAlcance();
    EXPECT_EQ(NomeAtualDaEmpresa("Filial Sul"), "FILIAL SUL");
}

TEST_F(Sessao, ACompanyAddedOrClosedOnAnotherWorkstationIsFollowedBeforeTheNextLogin) {
    SetConfiguracaoLocal();
    MontaEmpresasVisiveis();
    GravaSql("insert into empresa (descricao,ativo) values ('Filial','S')");
    AtualizaAlcance();
    EXPECT_TRUE(FiltrarEmpresa("Filial"));
    EXPECT_THAT(LeSql("select descricao from tempempresava0", TcDb->Tmp).Textos(), ElementsAre("Empresa", "Filial"));

    // The move to Filial is temporary: the choice of the login is remembered and returns once
    // Empresa is active again.
    GravaSql("update empresa set ativo='N' where descricao='Empresa'");
    AtualizaAlcance();
    EXPECT_FALSE(FiltrarEmpresa("Empresa"));
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial") << "new clients would go to the closed one";
    GravaSql("update empresa set ativo='S' where descricao='Empresa'");
    AtualizaAlcance();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa") << "it was closed by mistake";
}

TEST_F(Sessao, AWorkstationsCompanyIsStillItsOwnAfterItWasRenamedOnAnother) {
    GravaSql("insert into empresa (descricao) values ('Leste')");
    GravaSql("update configgrla0 set empresalocal='Leste',matrizftp='Leste',filialftp='Longe'");
    // Two renames in a row, so a stored Leste must be followed through Oeste to Sul. Longe was
    // never renamed and stays as it is.
    for (const auto& [antigo, novo] : {std::pair("Leste", "Oeste"), std::pair("Oeste", "Sul")}) {
        GravaSql({"update empresa set descricao=? where descricao=?", novo, antigo});
        PropagaRenome(TcDb->Rede, {{"recpag", "empresa"}}, {antigo, novo});
    }
    CarregaConfiguracoes();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Sul");
    EXPECT_EQ(Configuracoes.MatrizFtp + '|' + Configuracoes.FilialFtp, "Sul|Longe");
    // Loading also writes the present name back to the workstation's own settings.
    EXPECT_THAT(Lista("select empresalocal from configgrla0"), ElementsAre("Sul"));

    // The name that every computer begins with, alone, says nothing of the firm that it joined later.
    GravaSql("update configgrla0 set empresalocal='Empresa'");
    GravaSql("update vendedor set empresa='Sul' where apelido='ANA'");
    GravaSql("update empresa set descricao='Loja' where descricao='Empresa'");
    PropagaRenome(TcDb->Rede, {{"recpag", "empresa"}}, {"Empresa", "Loja"});
    CarregaConfiguracoes();
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Sul");
}

TEST_F(Sessao, NobodyGoesOnWorkingInACompanyThatWasClosedOnAnotherWorkstation) {
    GravaSql("insert into empresa (descricao,ativo) values ('Agora','N'),('Leste','S')");
    GravaSql("update configgrla0 set empresalocal='Agora'");
    for (const QString doUsuario : {"Leste", "Agora"}) {
        GravaSql({"update vendedor set empresa=? where apelido='ANA'", doUsuario});
        CarregaConfiguracoes();
        // Agora is closed, so the user's company is tried next. When that is Agora too, the choice
        // falls on Empresa, which is open.
        EXPECT_EQ(Variaveis.EmpresaPadrao, doUsuario == "Leste" ? "Leste" : "Empresa");
    }
}

/// From then on her titles and clients went to the company of the workstation.
TEST_F(Sessao, WhoeverTiresOfWaitingForTheSettingsStaysInHerCompany) {
    GravaSql("insert into empresa (descricao) values ('Leste'),('Oeste')");
    GravaSql("update configgrla0 set empresalocal='Leste'");
    CarregaConfiguracoes();
    UsaEmpresa("Oeste");
    // The write lock of this second connection makes the reload wait, which brings up the window
    // that the test cancels.
    TConexao outra(TcDb->Rede.Parametros);
    outra.Executa("lock tables configgeral write");
    QObject clique;
    const auto cancela = [&] {
        // The windows are closed before the connection, so the user gives up while the lock still
        // holds. Disconnecting then releases it, as table locks end with their session.
        for (TForm* janela : FormsAbertos()) janela->windowHandle()->close();
        outra.Desconecta();
    };
    // Queued before the reload starts, the call runs only when the waiting window processes
    // events.
    QMetaObject::invokeMethod(&clique, cancela, Qt::QueuedConnection);
    Protege(RecarregaConfiguracoes);
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Oeste");
}

/// In a copy of the head office's folder, with its titles. The clerk corrects the head office's name next day.
TEST_F(Sessao, TheExchangeRemembersWhenACopyBecameABranch) {
    GravaSql("insert into empresa (descricao) values ('Norte')");
    const auto escolhe = [](const char* matriz, const char* filial) {
        GravaSql({"update configgrla0 set matrizftp=?,filialftp=?", QString(matriz), QString(filial)});
        RecarregaConfiguracoes();
        return LeSql("select concat(campo,antigo,date(momento)) from renome where campo='aberta'").Textos();
    };
    // At this point the two names have not been equal, so the change to Norte leaves no record.
    EXPECT_THAT(escolhe("Empresa", "Norte"), testing::IsEmpty()) << "it was no copy";
    // Equal names for head office and branch mark the folder as a copy. The next change of the
    // branch name is what gets recorded.
    escolhe("Empresa", "Empresa");
    GravaSql("insert into recpag (empresa,tipo) values ('Empresa','2')");
    // The head office's name is blanked and typed again on later days. The record must stay single
    // and keep its first date, 15 March, though the clock moves on a day each time.
    for (const char* matriz : {"Empresa", "", "Empresa"}) {
        EXPECT_THAT(escolhe(matriz, "Norte"), ElementsAre("abertaNorte2024-03-15"));
        FixaRelogio(HojeDoTeste + 1, {8, 0, 0});
    }
}

TEST_F(Sessao, SettingsAreLoadedWithTheirFallbacks) {
    // Each value is there to trigger a fallback: a blank price name takes the currency of the
    // country, the unknown method X is replaced by A in the table itself, and the user's discount
    // limit of 15.5 wins over the general 10.
    GravaSql(
        "update configgeral set pais='ANGOLA',nomeprecovenda='',descontomaximo=10,metodoaproximacao='X',"
        "empresa='Geral',enderecoempresa1='Rua Geral'");
    GravaSql("insert into empresa (descricao,empresanomecompleto,cidade) values ('Filial','Filial Ltda','SÃO PAULO')");
    GravaSql("update configferrolimbado set multaatraso=2.5,parcela3=30");
    // The blank local company leaves the choice to the user's own, Filial. The head office's name
    // is cut to eight characters, and the password is stored sealed and opened on loading.
    GravaSql({"update configgrla0 set empresalocal='',matrizftp='ABCDEFGHIJ',senhaftp=?", Selado("s3")});
    GravaSql("delete from formapag where descricao='TROCA'");
    CarregaConfiguracoes();
    // The second load must find everything repaired. If it added TROCA again, the list at the end
    // would hold two rows.
    CarregaConfiguracoes();

    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial");
    EXPECT_EQ(Variaveis.EmpresaNomeCompleto, "Filial Ltda");
    // Filial has no address, so the first line comes from the general settings, while the second
    // stays empty.
    EXPECT_EQ(Variaveis.EmpresaEndereco1, "Rua Geral");
    EXPECT_EQ(Variaveis.EmpresaEndereco2, "") << "it still asks to be filled in";
    EXPECT_EQ(Variaveis.EmpresaCidade, "SÃO PAULO");
    EXPECT_EQ(Configuracoes.NomePrecoVenda, "Kz Venda");
    EXPECT_EQ(Configuracoes.DescontoMaximo, 15.5);
    EXPECT_EQ(Configuracoes.MultaAtraso, 2.5);
    // The columns count from 1 and the array from 0, so parcela3 is at index 2.
    EXPECT_EQ(Configuracoes.Parcelas[2], 30);
    EXPECT_EQ(Configuracoes.MatrizFtp, "ABCDEFGH");
    EXPECT_EQ(Configuracoes.FtpTroca.Senha, "s3");
    EXPECT_THAT(Lista("select metodoaproximacao from configgeral"), ElementsAre("A"));
    EXPECT_THAT(Lista("select tipopagamento from formapag where descricao='TROCA'"), ElementsAre("OUTRAS"));
}

TEST_F(Sessao, UserListLeavesOutTheDismissedAndTheAbsent) {
    // Both ends of an absence count: COMECA starts and TERMINA ends on the day itself, and both
    // are left out. ÁLVARO came back the day before and João leaves the day after, so they stay. A
    // dismissal date of zero means none.
    GravaSql(
        "insert into vendedor (apelido,direitosenha,demissao,ostrelainiciodesativar,ostrelafimdesativar) values "
        "('SAIU','x','2024-01-01',null,null),('COMECA','x',null,'2024-03-15','2024-03-20'),"
        "('TERMINA','x',null,'2024-03-10','2024-03-15'),('ÁLVARO','x',0,'2024-03-10','2024-03-14'),"
        "('joao silva','x',null,'2024-03-16','2024-03-20')");
    EXPECT_THAT(MontaUsuarios(HojeDoTeste), ElementsAre("Álvaro", "Ana", "Joao Silva"));

    // The absence of the only supervisor, typed before that was refused.
    GravaSql(
        "update vendedor set tipousuario='SUPERVISOR',ostrelainiciodesativar='2024-01-01',"
        "ostrelafimdesativar='2099-12-31' where apelido='ANA'");
    EXPECT_THAT(MontaUsuarios(HojeDoTeste), ElementsAre("Álvaro", "Ana", "Joao Silva"));
    // With a second supervisor present, the absence of ANA takes effect, as somebody can still
    // administer the users.
    GravaSql("update vendedor set tipousuario='SUPERVISOR' where apelido='joao silva'");
    EXPECT_THAT(MontaUsuarios(HojeDoTeste), ElementsAre("Álvaro", "Joao Silva"));
}

TEST_F(Sessao, VisibleCompaniesAreTheUsersActiveOnes) {
    GravaSql("delete from empresa");
    // A null ativo counts as active. Only N keeps a company out of the group, but X already keeps
    // it out of the visible ones.
    GravaSql("insert into empresa (descricao,ativo) values ('Sul','S'),('Norte',null),('Fechada','N'),('Parada','X')");
    MontaEmpresasVisiveis();
    EXPECT_THAT(Variaveis.EmpresaGrupo, ElementsAre("NORTE", "PARADA", "SUL"));
    EXPECT_THAT(Variaveis.EmpresaVisivel, ElementsAre("NORTE", "SUL"));

    // The row of BIA must not affect ANA, and a tick on the closed Fechada does not make that
    // company selectable.
    GravaSql("insert into visiemp (apelido,descricao) values ('ANA','Sul'),('ANA','Fechada'),('BIA','Norte')");
    AtualizaAlcance();
    EXPECT_THAT(Variaveis.EmpresaVisivel, ElementsAre("SUL")) << "a company taken away goes before the next login";
    EXPECT_THAT(LeSql("select descricao from tempempresava0", TcDb->Tmp).Textos(), ElementsAre("Sul"));
    MontaEmpresasVisiveis();
    EXPECT_TRUE(FiltrarEmpresa("Sul"));
    EXPECT_FALSE(FiltrarEmpresa("Norte"));
    // B is seen because Fechada is ticked for her, although it is closed, and C because it belongs
    // to no company. D and E stay hidden, as neither Norte nor Leste is ticked.
    GravaSql("insert into cliente (fantasia,empresa) values ('A','Sul'),('B','Fechada'),('C',null),('D','Norte')");
    GravaSql("insert into cliente (fantasia,empresa) values ('E','Leste')");
    const auto clientes = [] {
        // Names of one letter single out the clients planted here from others in the table.
        return LeSql({"select fantasia from cliente where ? and length(fantasia)=1 order by 1", Visiveis("cliente")})
            .Textos();
    };
    EXPECT_THAT(clientes(), ElementsAre("A", "B", "C"))
        << "an exchange brought one of a company that is not registered here";
    EXPECT_THAT(LeSql("select descricao from tempempresava0", TcDb->Tmp).Textos(), ElementsAre("Sul"));

    // A branch that has registered only the companies ticked for her.
    GravaSql("delete from empresa where descricao in ('Norte','Parada')");
    // Every company still registered is ticked for her now. That must not be read as having no
    // limits, or D would appear.
    AtualizaAlcance();
    EXPECT_THAT(clientes(), ElementsAre("A", "B", "C"));
    // Another workstation renames one. A window that was opened meanwhile has found nothing under its new name.
    int avisos = 0;
    const TInscricao inscricao = AlcanceMudou.Inscreve([&] { ++avisos; });
    GravaSql("update empresa set descricao='Centro' where descricao='Sul'");
    GravaSql("update visiemp set descricao='Centro' where descricao='Sul'");
    GravaSql("update cliente set empresa='Centro' where empresa='Sul'");
    AtualizaAlcance();
    EXPECT_THAT(clientes(), ElementsAre("A", "B", "C"));
    EXPECT_EQ(avisos, 1);
    EXPECT_THAT(Variaveis.EmpresaVisivel, ElementsAre("CENTRO"));
    GravaSql("insert into empresa (descricao,ativo) values ('Norte','S')");

    // Another workstation renames her.
    Variaveis.IdUsuario = "7";
    // UsuarioAtivo still says ANA, a name without rows in visiemp, which would mean no limits. Her
    // id must lead to ANINHA and the limits kept under that name.
    GravaSql("update vendedor set id_vendedor=7,apelido='ANINHA' where apelido='ANA'");
    GravaSql("update visiemp set apelido='ANINHA' where apelido='ANA'");
    MontaEmpresasVisiveis();
    EXPECT_FALSE(FiltrarEmpresa("Norte"));

    // And deletes her, with her limits, while she is still in.
    GravaSql("delete from vendedor where id_vendedor=7");
    GravaSql("delete from visiemp where apelido='ANINHA'");
    // Neither the user nor any limit is left to be found, and an empty result would open every
    // company. The last known limits must go on hiding Norte.
    MontaEmpresasVisiveis();
    EXPECT_TRUE(EmpresaOculta("Norte"));
    EXPECT_FALSE(FiltrarEmpresa("Norte"));
}

TEST_F(Sessao, LoginClearsIdleAndBarredRowsAndLogOffKeepsOne) {
    // The holiday of FERIAS covers the day itself, so she is barred; that of ATIVO ended the day
    // before.
    GravaSql(
        "insert into vendedor (apelido,direitosenha,feriasinicio,feriasfim) values "
        "('FERIAS','x','2024-03-15','2024-03-15'),('OCIOSO','x',null,null),('ATIVO','x','2024-03-01','2024-03-14')");
    GravaSql("insert into vendedor (apelido,demissao) values ('SAIU','2024-03-01')");
    GravaSql("insert into usuario (usuario,sistema,bloqueio) values ('FERIAS','COBRANCA','S'),('SAIU','COBRANCA','')");
    // At 182 seconds without activity the row of OCIOSO is freed, while at 181 that of ATIVO stays
    // in use.
    GravaSql(
        "insert into usuario (usuario,sistema,dataatividade) values "
        "('OCIOSO','COBRANCA',now()-interval 182 second),('ATIVO','COBRANCA',now()-interval 181 second),"
        "('ANA','',null),('ANA',null,null)");
    AtivaSessaoUsuario();
    EXPECT_THAT(Lista("select usuario from usuario where bloqueio='S' and sistema=''"), ElementsAre("FERIAS"));
    GravaSql("delete from usuario where usuario='FERIAS'");
    const TSql linhas = "select concat(usuario,':',coalesce(sistema,'')) from usuario order by recno";
    // Freed rows stay with an empty sistema instead of being deleted, whereas the row of the
    // dismissed SAIU is gone. ANA takes over the first of her two free rows.
    EXPECT_THAT(Lista(linhas), ElementsAre("OCIOSO:", "ATIVO:COBRANCA", "ANA:COBRANCA", "ANA:"));

    RegistraLogoff();
    // Logging off leaves her one free row out of the two.
    EXPECT_THAT(Lista(linhas), ElementsAre("OCIOSO:", "ATIVO:COBRANCA", "ANA:"));
}

TEST_F(Sessao, AUserRegisteredWhileTheClockWasAheadIsFollowedToo) {
    // The registration date lies three hours ahead of the clock, and her session must still be
    // recognised by id.
    GravaSql("update vendedor set id_vendedor=5,inclusao=now()+interval 3 hour where apelido='ANA'");
    Variaveis.IdUsuario = "5";
    AtivaSessaoUsuario();
    EXPECT_TRUE(SegueUsuario());
    // Cleared first, so that a value found afterwards can only come from the renewal.
    GravaSql("update usuario set dataatividade=null");
    RenovaSessaoUsuario();
    EXPECT_EQ(Lista("select usuario from usuario where dataatividade>0"), QStringList{"ANA"});
}

TEST_F(Sessao, AScriptResumesAtTheFailedStatement) {
    TRobo robo;
    robo.Ok("via script").Janela("Devo continuar", [](QWidget& janela) {
        // The last insert needs column m, which is added while the question is still open. The
        // value 1 appears once in the result, so statements that were done are not run again.
        GravaSql("alter table passos add m int");
        Clica(janela, "Sim");
    });
    EXPECT_TRUE(ExecutarScript(TcDb->Rede,
                               {"create table passos (n int)", "create table passos (n int)",
                                "insert into passos (n) values (1)", "insert into passos (n,m) values (2,2)"},
                               "passos"));
    EXPECT_THAT(Lista("select n from passos"), ElementsAre("1", "2"));
}

TEST(Internet, IsTestedOnlyWithAnAddress) {
    EXPECT_TRUE(InternetAtiva(true));
    // Without this file there is no address to test, and the answer above was yes at once. Nothing
    // is expected to listen at the port given here, so each attempt fails: the first question is
    // answered with another try, the second with giving up.
    GravaArquivo(CaminhoPrograma("servicos.ini"), "[internet]\nendereco=127.0.0.1:1\n");
    TRobo robo;
    robo.Sim("continue tentando").Nao("continue tentando");
    EXPECT_FALSE(InternetAtiva(true));
    // Removed so that later tests run without an address again.
    QFile::remove(CaminhoPrograma("servicos.ini"));
}

TEST(Internet, EmailAddressesAreChecked) {
    EXPECT_TRUE(ValidaEmail("a@b.com;c@d.com", true));
    // A blank address passes unless the second argument demands one; with it, the empty text below
    // is refused.
    EXPECT_TRUE(ValidaEmail(" "));
    TRobo robo;
    // Five dialogs answer four addresses, so one of them draws two messages.
    robo.Ok("em branco").Ok("[ é ]").Ok("ponto e virgula").Ok("apostrofo").Ok("formato do email");
    for (const char* email : {"", "josé@b.com", "d'a@b.com", "ab.com"}) EXPECT_FALSE(ValidaEmail(email, true)) << email;
}

}  // namespace
}  // namespace torvic
