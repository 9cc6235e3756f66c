/*
 * Plays a user at the employee registration form, with keys, clicks and typed fields, and then
 * reads the database to see what was stored. A test puts its rows in place, opens the form or a
 * bare dataset under the same rules, and tells robo which questions will come and how to answer
 * them before it presses the button that raises them. That order matters, because a dialog is
 * answered from what was announced beforehand. Several tests change the same rows by SQL while the
 * form is open, as another workstation would. ANA is the user at work and starts as the one
 * supervisor; BETO is the ordinary user.
 */
#include <QTabBar>
#include <QTest>
#include <QTreeWidget>

#include "apoio.h"
#include "common/chaves/direitos.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/datasets.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/system/segredo.h"
#include "platform/widgets/controles/imagem.h"
#include "registry/pessoal/acesso.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/pessoal/regras_vendedor.h"

namespace torvic {
namespace {

constexpr int IdDeBeto = 9;

// Adds BETO to what the base class sets up: an ordinary user with a password on record and no
// rights, so a right that turns up on him was put there by the test. The tests count on his id
// being 9, and on the next user registered getting 10.
class Vendedor : public TTesteComUsuario {
protected:
    Vendedor() {
        Sql("insert into vendedor (id_vendedor,nome,apelido,empresa,tipousuario,direitosenha) values "
            "(9,'BETO REIS','BETO','MATRIZ','USUARIO','x')");
    }
    // Gives the granted rights as one string, sorted by name and parted by semicolons, so a
    // comparison covers the whole set and an extra right fails as surely as a missing one. Rows
    // with another status are left out; with nothing granted the string is empty.
    static QString Concedidos(int id) {
        return Linhas({"select nome from vensenblob where id_vendedor=? and status='T' order by nome", id});
    }
    // Compares the password with the stored column and looks at nothing else, so an absence or a
    // dismissal does not show here. Passwords typed in small letters are passed in capitals.
    static bool EntraCom(const QString& apelido, const QString& senha) {
        return ConfereSenha(senha, Linhas({"select direitosenha from vendedor where apelido=?", apelido}));
    }
    TRobo robo;
};

/// The rights ticked next would have been granted to whoever was on show before.
TEST_F(Vendedor, WhereTheWaitForTheChosenOneWasGivenUpNobodyElsesRightsAreOnShow) {
    TAberto<TCadastroVendedor> form;
    TDataset& lista = *ControleDe<TGrade>(form, "Lista")->Dataset();
    // The lock has to belong to a second connection, since the one that holds a write lock can go
    // on reading the table itself. What the form reads for the next row then has to wait.
    TConexao outra(TcDb->Rede.Parametros);
    outra.Executa("lock tables setor write");
    Protege([&] {
        // The hook answers true at its first call, which gives up the wait. The plus sign turns
        // the lambda into a plain function pointer, so that the template deduces one type from
        // both arguments. Declared inside the block, it puts the old hook back before the second
        // move, which has to read normally.
        const QScopedValueRollback desiste(
            TConexao::EnquantoEspera, +[] { return true; });
        lista.VaiPara(1);
    });
    // The server drops the table locks of a connection that ends. This must come before the return
    // to row 0, or that reading would wait as well.
    outra.Desconecta();
    auto* paginas = ControleDe<QTabWidget>(form);
    EXPECT_FALSE(paginas->isVisible());
    lista.VaiPara(0);
    EXPECT_TRUE(paginas->isVisible());
}

/// The record was begun all the same, without a company, the day or the kind of user.
TEST_F(Vendedor, WhoeverGivesUpTheWaitForANewRecordHasNone) {
    TAberto<TCadastroVendedor> form;
    Protege([&] {
        TConexao::Desistiu = true;
        Clica(form, "Incluir");
    });
    EXPECT_TRUE(BotaoDe(form, "Incluir")->isEnabled());
}

/// Whoever saw that BETO may not delete payments would have left him that right.
TEST_F(Vendedor, APageOfRightsThatWasNotReadShowsNobodyElses) {
    TAberto<TCadastroVendedor> form;
    auto* paginas = ControleDe<QTabWidget>(form);
    paginas->setCurrentIndex(paginas->count() - 1);
    const auto* arvore = ControleDe<QTreeWidget>(form);
    // Shows that the tree was filled once. Without this, a tree that never holds anything would
    // pass the last check.
    EXPECT_GT(arvore->topLevelItemCount(), 0);
    paginas->setCurrentIndex(0);
    ControleDe<TGrade>(form, "Lista")->Dataset()->VaiPara(1);
    Protege([&] {
        TConexao::Desistiu = true;
        paginas->setCurrentIndex(paginas->count() - 1);
    });
    EXPECT_EQ(arvore->topLevelItemCount(), 0);
}

TEST_F(Vendedor, ASecondUserGetsAPasswordAndCompaniesButInheritsNoRights) {
    CriaFilial();
    // Id 10 is the one that the new user will get, and this right was left behind under it. Saving
    // has to clear it, or CARLA would start with verlog.
    Sql("insert into vensenblob (id_vendedor,nome,status) values (10,'verlog','T')");
    TAberto<TCadastroVendedor> form;
    Clica(form, "Incluir");
    // Four of these values are wrong on purpose: the nickname is BETO's, the year 98 is read as
    // 2098, the formula ends in an operator, and the repeated password differs.
    PreencheCampos(form, {{"nome", "carla dias"},
                          {"apelido", "beto"},
                          {"admissao", "1/8/98"},
                          {"setor", "Fin"},
                          {"senhanova", "segredo"},
                          {"senharepetida", "outra"},
                          {"algoritimo", "a+"},
                          {"emailsenha", "Correio1"}});
    Foco(ControleDe(form, "visiveis"));
    ControleDe<TListaMarcavel>(form, "visiveis")->setCurrentRow(0);
    Tecla(form, Qt::Key_Space);
    // Each save stops at one fault, and the pairs stand in the order in which the form reports
    // them. The correction goes into the record that is still being edited, so the fifth save goes
    // through. Changing the order of the checks in the rules fails here.
    for (const auto& [mensagem, correcao] :
         std::vector<std::pair<QString, TDigitados>>{{"[BETO] já cadastrado", {{"apelido", "carla"}}},
                                                     {"a admissão [01/08/2098]", {{"admissao", "1/8/1998"}}},
                                                     {"fórmula de liberação", {{"algoritimo", "a+b*c"}}},
                                                     {"diferente do valor repetido", {{"senharepetida", "segredo"}}}}) {
        robo.Ok(mensagem);
        Clica(form, "Gravar");
        PreencheCampos(form, correcao);
    }
    Clica(form, "Gravar");

    EXPECT_TRUE(EntraCom("CARLA", "SEGREDO"));
    EXPECT_EQ(Linhas("select id_vendedor,tipousuario,id_setor from vendedor where apelido='CARLA'"), "10|USUARIO|1");
    EXPECT_TRUE(SegredoSelado(Linhas("select emailsenha from vendedor where apelido='CARLA'")));
    EXPECT_EQ(Linhas("select apelido,descricao from visiemp"), "CARLA|FILIAL");
    EXPECT_EQ(Concedidos(10), "");
    EXPECT_EQ(TextoDoControle(ControleDe(form, "senhanova")), "");
    SalvaPng(form, "vendedor_acesso");
    Tecla(form, Qt::Key_Return);
    SalvaPng(form, "vendedor_dados");
}

TEST_F(Vendedor, APasswordTypedAsTheEditBeginsMakesNobodyASupervisor) {
    TAberto<TCadastroVendedor> form("BETO REIS");
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    Clica(form, "Alterar");
    // The line break leads from the password to its repetition. Were the keyboard in tipousuario
    // instead, the first letter would be enough to do harm: an s there stands for supervisor, as
    // the loop below shows.
    Digita(form, "senha1\nsenha1");
    Clica(form, "Gravar");
    EXPECT_TRUE(EntraCom("BETO", "SENHA1"));
    EXPECT_EQ(Linhas("select tipousuario from vendedor where apelido='BETO'"), "USUARIO");

    // Typed one field too far.
    for (const bool quer : {false, true}) {
        PreencheCampos(form, {{"tipousuario", "s"}});
        quer ? robo.Sim("[BETO] passa a ser supervisor") : robo.Nao("[BETO] passa a ser supervisor");
        Clica(form, "Gravar");
        EXPECT_EQ(Linhas("select tipousuario from vendedor where apelido='BETO'"), quer ? "SUPERVISOR" : "USUARIO");
    }
}

TEST_F(Vendedor, APageThatIsTurnedToTakesThePasswordOrTheRightsNameThatIsTypedNext) {
    TAberto<TCadastroVendedor> form;
    const auto clica = [&](int pagina) {
        auto* abas = ControleDe<QTabBar>(form);
        QTest::mouseClick(abas, Qt::LeftButton, {}, abas->tabRect(pagina).center());
        QCoreApplication::processEvents();
    };
    Digita(form, "beto");
    clica(1);
    Digita(form, "senha1\nsenha1");
    Clica(form, "Gravar");
    EXPECT_TRUE(EntraCom("BETO", "SENHA1"));
    clica(4);
    Digita(form, "desconto");
    EXPECT_EQ(TextoDoControle(ControleDe(form, "buscadireito")), "desconto");
    EXPECT_EQ(TextoDoControle(ControleDe(form, "Busca")), "BETO");

    clica(0);
    Tecla(form, Qt::CTRL | Qt::Key_F);
    // The same by keyboard: from page 0 this turns to page 1, and the text typed next has to land
    // in the password again, not in the search that had the keyboard.
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    QCoreApplication::processEvents();
    Digita(form, "senha2\nsenha2");
    Clica(form, "Gravar");
    EXPECT_TRUE(EntraCom("BETO", "SENHA2"));
}

TEST_F(Vendedor, WhoeverIsKeptOutByAnAbsenceIsNotSaidToGetIn) {
    const TValor nada;
    // The test's day is 15 March 2024. An absence that ends on the 15th still counts, so its last
    // day belongs to it. A missing start is taken as already begun, a start on the 16th has not
    // come yet, and without an end there is no absence at all.
    for (const auto& [inicio, fim, diz] :
         std::vector<std::tuple<TValor, TValor, QString>>{{"2024-03-01", "2024-03-15", "Ausente até 15/03/2024"},
                                                          {nada, "2024-03-20", "Ausente até 20/03/2024"},
                                                          {"2024-03-16", "2024-03-20", "Tem senha e entra"},
                                                          {"2024-03-01", nada, "Tem senha e entra"}}) {
        Sql({"update vendedor set ostrelainiciodesativar=?,ostrelafimdesativar=? where apelido='BETO'", inicio, fim});
        TAberto<TCadastroVendedor> form("BETO REIS");
        Tecla(form, Qt::CTRL | Qt::Key_Tab);
        EXPECT_TRUE(TextoDaJanela(form).contains(diz)) << diz.toStdString();
        EXPECT_EQ(MontaUsuarios(HojeDoTeste).contains("Beto"), diz.startsWith("Tem"));
    }
}

TEST_F(Vendedor, AnOblongPhotoGetsTheSquareMiniatureThatTheMessengerShows) {
    TAberto<TCadastroVendedor> form("BETO REIS");
    // Taller than wide on purpose. Shrunk in proportion it would be 24 by 32, since 300 * 32 / 400
    // = 24, and the check on the size would fail.
    QImage foto(300, 400, QImage::Format_RGB32);
    foto.fill(Qt::darkCyan);
    ControleDe<TImagem>(form)->DefineImagem(foto);
    Clica(form, "Gravar");
    const auto miniatura = TcDb->Rede.Consulta("select foto32x32 from vendedor where apelido='BETO'").Valor().Bytes();
    EXPECT_EQ(QImage::fromData(miniatura).size(), QSize(32, 32));
}

TEST_F(Vendedor, ATickGivesBackNoCompanyThatWasTakenAwayMeanwhile) {
    CriaFilial();
    Sql("insert into empresa (id_empresa,descricao,ativo) values (3,'SUL','S')");
    Sql("insert into visiemp (apelido,descricao) values ('BETO','MATRIZ'),('BETO','FILIAL')");
    TAberto<TCadastroVendedor> form("BETO REIS");
    // Removed after the form has read its ticks: the form still holds FILIAL and MATRIZ, the table
    // just MATRIZ. Writing the form's list as it stands would bring FILIAL back, so the save has
    // to be refused.
    Sql("delete from visiemp where descricao='FILIAL'");
    auto* visiveis = ControleDe<TListaMarcavel>(form, "visiveis");
    Foco(visiveis);
    visiveis->setCurrentRow(2);
    Tecla(form, Qt::Key_Space);
    robo.Ok("as empresas visíveis deste funcionário mudaram em outra estação");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select descricao from visiemp where apelido='BETO'"), "MATRIZ");
    Clica(form, "Cancelar");
    EXPECT_EQ(visiveis->Marcados(), QStringList{"MATRIZ"});
    Foco(visiveis);
    visiveis->setCurrentRow(2);
    Tecla(form, Qt::Key_Space);
    // visiemp holds a company by its description, so a tick on SUL would point at nothing once it
    // is called NORTE. The save is refused and the edit stays open; when the name is back, the
    // same edit is saved without a new tick.
    Sql("update empresa set descricao='NORTE' where descricao='SUL'");
    robo.Ok("a empresa [SUL] foi alterada em outra estação");
    Clica(form, "Gravar");
    Sql("update empresa set descricao='SUL' where descricao='NORTE'");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select descricao from visiemp where apelido='BETO' order by 1"), "MATRIZ;SUL");
}

// No row in visiemp means no limit, so taking away the last tick widens what BETO sees instead of
// closing it. That is why the save asks, and a no keeps FILIAL stored.
TEST_F(Vendedor, UntickingTheOnlyCompanyShowsAllOfThemOnlyWhenThatIsMeant) {
    CriaFilial();
    Sql("insert into visiemp (apelido,descricao) values ('BETO','FILIAL')");
    TAberto<TCadastroVendedor> form("BETO REIS");
    auto* visiveis = ControleDe<TListaMarcavel>(form, "visiveis");
    Foco(visiveis);
    visiveis->setCurrentRow(0);
    Tecla(form, Qt::Key_Space);
    robo.Nao("[BETO] passa a ver todas").Sim("[BETO] passa a ver todas");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select descricao from visiemp"), "FILIAL");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select descricao from visiemp"), "");
}

TEST_F(Vendedor, ANewUserSeesAllCompaniesUnaskedOnlyWhereEverybodyDoes) {
    CriaFilial();
    TAberto<TCadastroVendedor> form("BETO REIS");
    for (const char* apelido : {"CIDA", "DORA"}) {
        Clica(form, "Incluir");
        for (const auto& [campo, texto] :
             {std::pair{"nome", apelido}, {"apelido", apelido}, {"senhanova", "123"}, {"senharepetida", "123"}})
            Preenche(ControleDe(form, campo), texto);
        if (QString(apelido) == "DORA") robo.Nao("[DORA] passa a ver todas");
        Clica(form, "Gravar");
        // From here on BETO is limited, and a new user without ticks would see more than he does.
        // So DORA is asked about, while CIDA, saved when visiemp was still empty, was not.
        Sql("insert into visiemp (apelido,descricao) values ('BETO','FILIAL')");
    }
    EXPECT_EQ(Linhas("select apelido from vendedor where apelido in ('CIDA','DORA')"), "CIDA");
    Clica(form, "Cancelar");
}

TEST_F(Vendedor, CompaniesAreLimitedUnderTheNicknameThatTheUserHasNow) {
    CriaFilial();
    TAberto<TCadastroVendedor> form("BETO REIS");
    // Changes the nickname behind the open form, which still has the old one. visiemp is keyed by
    // nickname, so a row stored for BETO would limit nobody.
    Sql("update vendedor set apelido='BETINHO' where id_vendedor=9");
    auto* visiveis = ControleDe<TListaMarcavel>(form, "visiveis");
    Foco(visiveis);
    visiveis->setCurrentRow(0);
    Tecla(form, Qt::Key_Space);
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select apelido,descricao from visiemp"), "BETINHO|FILIAL");
}

TEST_F(Vendedor, CompaniesTickedWhileAColleagueChangesTheNicknameLimitWhoHasTheNewOne) {
    using TDigita = std::function<void(TDataset&)>;
    // Edits row 9 without a form: adds the access fields, reads the row and puts the rules on it.
    // The second function hangs on AntesDeGravar, so it runs inside Grava, when the row has been
    // read but not yet written.
    const auto altera = [](const TDigita& digita, const std::function<void()>& enquantoEspera) {
        TDataset ficha;
        AcrescentaCamposDeAcesso(ficha);
        LeSql(ficha, TSelecao{.Tabela = "vendedor", .Condicao = "id_vendedor=9"});
        AplicaRegras(ficha, RegrasDeVendedor());
        ficha.AntesDeGravar += enquantoEspera;
        ficha.Edita();
        digita(ficha);
        ficha.Grava();
    };
    // A whole edit with a dataset of its own. Used as the hook of the outer edit it finishes
    // first, so the outer one goes on with BETO in hand while the table already says BETINHO.
    const auto apelida = [&] { altera([](TDataset& beto) { beto["apelido"].Digita("BETINHO"); }, [] {}); };
    altera([](TDataset& beto) { beto["visiveislidas"] = "", beto["visiveis"] = "MATRIZ"; }, apelida);
    EXPECT_EQ(Linhas("select apelido,descricao from visiemp"), "BETINHO|MATRIZ");
}

TEST_F(Vendedor, RightsAreTurnedOneByOneAllAtOnceOrCopied) {
    TAberto<TCadastroVendedor> form("ANA SOUZA");
    auto* arvore = ControleDe<QTreeWidget>(form);
    Foco(arvore);
    Preenche(ControleDe(form, "Busca"), "beto");
    robo.Sim("nega todos");
    Clica(form, "Negar todos");
    Preenche(ControleDe(form, "buscadireito"), "fornecedor cadastro");
    Foco(arvore);
    arvore->setCurrentItem(arvore->findItems("Tabelas Gerais", Qt::MatchExactly).at(0));
    robo.Sim("concede os 5 direitos");
    Tecla(form, Qt::Key_Space);
    // Three rows below the group is a single right, just granted with the other four, and the
    // blank takes it back without a question. aeialterarfornec is the one missing from the list
    // below.
    for (int i = 0; i < 3; ++i) Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::Key_Space);
    EXPECT_EQ(Concedidos(IdDeBeto), "aeiexcluirfornec;aeiimprimirfornec;aeiincluirfornec;fornecedorver");
    SalvaPng(form, "vendedor_direitos");

    // Takes from ANA a right that BETO has, so the copy has to remove something as well as add.
    // Equal sets afterwards show that it replaces his rights and does not merge them.
    DefineDireito("fornecedorver", false);
    Preenche(ControleDe(form, "modelo"), "ANA");
    robo.Sim("pelos de [ANA]").Ok("clonagem de direito concluída");
    Clica(form, "Copiar");
    EXPECT_EQ(Concedidos(IdDeBeto), Concedidos(IdDeAna));
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    robo.Sim("pelos de [ANA]").Ok("[ANA] vê MATRIZ, e [BETO] vê todas as empresas");
    Clica(form, "Copiar");

    Preenche(ControleDe(form, "buscadireito"), "");
    robo.Sim("concede todos");
    Clica(form, "Conceder todos");
    // Lists, for everybody, what is not granted or lacks its id_cfblob. The one row left is the
    // right denied to ANA above, whose id is 3, so BETO got all of his and hers stayed as they
    // were.
    EXPECT_EQ(Linhas("select id_vendedor,nome from vensenblob where status<>'T' or id_cfblob is null"),
              "3|fornecedorver");
}

TEST_F(Vendedor, WithASearchAllRightsAreThoseThatItShows) {
    TAberto<TCadastroVendedor> form("BETO REIS");
    Foco(ControleDe<QTreeWidget>(form));
    robo.Sim("nega todos");
    Clica(form, "Negar todos");
    Preenche(ControleDe(form, "buscadireito"), "fornecedor cadastro");
    robo.Sim("concede os 5 direitos da busca a [BETO]");
    Clica(form, "Conceder todos");
    EXPECT_EQ(Concedidos(IdDeBeto),
              "aeialterarfornec;aeiexcluirfornec;aeiimprimirfornec;aeiincluirfornec;fornecedorver");

    Preenche(ControleDe(form, "buscadireito"), "fornecedor cadastro excluir");
    Clica(form, "Negar todos");
    EXPECT_EQ(Concedidos(IdDeBeto), "aeialterarfornec;aeiimprimirfornec;aeiincluirfornec;fornecedorver");
    Preenche(ControleDe(form, "buscadireito"), "nada disso");
    robo.Ok("nenhum direito");
    Clica(form, "Conceder todos");
}

TEST_F(Vendedor, TheFirmCannotLockItselfOut) {
    TAberto<TCadastroVendedor> form("ANA SOUZA");
    // Four ways for the only supervisor to stop getting in: dismissed, made an ordinary user, left
    // without a password, or absent. The absence starts in April, after the test's day, so one
    // still to come counts too.
    const std::function<void()> tentativas[] = {
        [&] {
            PreencheCampos(form, {{"demissao", "01032024"}});
        },
        [&] {
            PreencheCampos(form, {{"tipousuario", "U"}});
        },
        [&] { Clica(form, "Tirar a senha"); },
        [&] {
            PreencheCampos(form, {{"ostrelainiciodesativar", "01042024"}, {"ostrelafimdesativar", "31122099"}});
        },
    };
    for (const auto& tenta : tentativas) {
        tenta();
        robo.Ok("último supervisor");
        Clica(form, "Gravar");
        Clica(form, "Cancelar");
    }
    robo.Sim("exclusão").Ok("último supervisor");
    Clica(form, "Excluir");
    EXPECT_THROW(AlteraTodosOsDireitos(IdDeAna, false), TErro);

    // Two who take turns are never both away.
    Sql("insert into vendedor (id_vendedor,nome,apelido,tipousuario,direitosenha,ostrelainiciodesativar,"
        "ostrelafimdesativar) values (11,'DORA','DORA','SUPERVISOR','x','2024-05-01','2024-05-31')");
    AlteraTodosOsDireitos(11, true);
    // DORA is away from 1 to 31 May. An absence of ANA's up to 1 May would leave that one day with
    // neither of them and is refused; one up to 30 April leaves no such day and is saved.
    PreencheCampos(form, {{"ostrelainiciodesativar", "01042024"}, {"ostrelafimdesativar", "01052024"}});
    robo.Ok("último supervisor");
    Clica(form, "Gravar");
    PreencheCampos(form, {{"ostrelafimdesativar", "30042024"}});
    Clica(form, "Gravar");
    Sql("delete from vendedor where apelido='DORA'");
    Sql("update vendedor set ostrelafimdesativar=null where apelido='ANA'");
    form.Posiciona({"ANA SOUZA"});
    Foco(ControleDe(form, "tipousuario"));

    // Another supervisor is not enough while nobody else may change rights.
    Sql("update vendedor set tipousuario='SUPERVISOR' where apelido='BETO'");
    robo.Ok("Ninguém mais poderia alterar direitos");
    Clica(form, "Tirar a senha");
    Clica(form, "Gravar");
    EXPECT_TRUE(EntraCom("ANA", SenhaDeAna));

    // With this right BETO can stand in for her. The edit refused above is still open, so a second
    // click on Gravar is enough to save it.
    AlteraDireitos(IdDeBeto, {"utilitariodireitos"}, true);
    Clica(form, "Gravar");
    EXPECT_FALSE(EntraCom("ANA", SenhaDeAna));
}

TEST_F(Vendedor, WithoutTheRightOnlyOnesOwnPasswordChanges) {
    DefineDireito("utilitariodireitos", false);
    EXPECT_THROW(AlteraTodosOsDireitos(IdDeAna, true), TErro);
    EXPECT_THROW(CopiaDireitos(IdDeAna, IdDeBeto), TErro);

    TDataset beto;
    AcrescentaCamposDeAcesso(beto);
    AplicaRegras(beto, RegrasDeVendedor());
    beto.Abre(TcDb->Rede, {.Tabela = "vendedor", .Condicao = "apelido='BETO'"});
    for (const char* campo : {"direitosenha", "emailsenha", "tipousuario", "algoritimo", "descontopercentual",
                              "visiveis", "apelido", "emailassinatura", "demissao", "senharede"}) {
        beto.Edita();
        // The date and the address get a value of their own kind, so that it is the missing right
        // that refuses them and not a 5 that does not fit the field.
        beto[campo] = campo == QString("demissao")          ? TValor(Variaveis.DataHoje)
                      : campo == QString("emailassinatura") ? TValor("a@exemplo.com")
                                                            : TValor("5");
        EXPECT_THROW(beto.Grava(), TRecusa) << campo;
        beto.Cancela();
    }
    EXPECT_THROW(beto.Exclui(), TErro);

    // An absence keeps its owner from logging in.
    for (const QString apelido : {"BETO", "ANA"}) {
        beto.Abre(TcDb->Rede, {.Tabela = "vendedor", .Condicao = {"apelido=?", apelido}});
        beto.Edita();
        for (const char* campo : {"ostrelainiciodesativar", "ostrelafimdesativar"}) beto[campo] = TData(2024, 3, 20);
        // The same dates are accepted on BETO's row, although the user lacks the right, and
        // refused on that of ANA, who is both the user at work and the only supervisor.
        if (apelido == "BETO") {
            beto.Grava();
        } else {
            EXPECT_THROW(beto.Grava(), TRecusa);
            beto.Cancela();
        }
    }

    TAberto<TCadastroVendedor> form("BETO REIS");
    EXPECT_EQ(ControleDe<QTabWidget>(form)->count(), 4);
    EXPECT_TRUE(ControleDe<TEdit>(form, "senhanova")->SomenteLeitura());
    form.Posiciona({"ANA SOUZA"});
    PreencheCampos(form, {{"senhanova", "NOVA"}, {"senharepetida", "NOVA"}});
    robo.Ok("sua senha não confere");
    Clica(form, "Gravar");
    Digita(form, SenhaDeAna);
    Clica(form, "Gravar");
    EXPECT_TRUE(EntraCom("ANA", "NOVA"));
}

TEST_F(Vendedor, ResponsibilitiesAreStoredWithTheRow) {
    Sql("delete from icatividade");
    Sql("insert into icatividade (recno,nomeatividade) values (71,'Fechar o caixa'),(72,'Abrir a loja')");
    Sql({"insert into vendedoratividade (id_vendedor,id_atividade) values (?,71),(?,71)", IdDeAna, IdDeBeto});
    TAberto<TCadastroVendedor> form("BETO REIS");
    auto* lista = ControleDe<TListaMarcavel>(form, "responsabilidades");
    const auto alterna = [&](int linha) {
        Foco(lista);
        lista->setCurrentRow(linha);
        Digita(form, " ");
    };
    // The list goes by name, so row 0 is Abrir a loja and row 1 is Fechar o caixa. Cancelar drops
    // this tick and brings back the stored one.
    alterna(0);
    Clica(form, "Cancelar");
    EXPECT_EQ(lista->Marcados(), QStringList{"Fechar o caixa"});
    alterna(0);
    alterna(1);
    SalvaPng(form, "vendedor_responsabilidades");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select id_vendedor,id_atividade from vendedoratividade order by recno"), "3|71;9|72");
}

TEST_F(Vendedor, RenamesCascadeAndADeleteTakesTheRightsAlong) {
    Sql("update cliente set vendedor='ANA SOUZA'");
    Sql("insert into recpag (tipo,cliente,operador) values ('5','ANA SOUZA','ANA')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ'),('BETO','MATRIZ')");
    Sql("insert into atendcli (atendente,responsavel) values ('ANA','ANA')");
    Sql("insert into andamhs (atendente) values ('ANA')");
    // The followers stand one to a line. A line changes when the whole of it is the nickname, in
    // capitals or not: ana becomes ANINHA, while MARIANA, which merely contains those letters,
    // stays.
    Sql("insert into icatividade (acompanhamento) values ('MARIANA\r\nana')");
    AlteraTodosOsDireitos(IdDeBeto, true);
    TAberto<TCadastroVendedor> form("ANA SOUZA");
    PreencheCampos(form, {{"nome", "ANA MELO"}, {"apelido", "ANINHA"}, {"algoritimo", "A*B+E"}});
    robo.Sim("passa a se chamar");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select vendedor from cliente union all select cliente from recpag"), "ANA MELO;ANA MELO");
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANINHA");
    EXPECT_EQ(Linhas("select operador from recpag"), "ANINHA");
    EXPECT_EQ(
        Linhas("select a.atendente,a.responsavel,f.atendente,acompanhamento from atendcli a,andamhs f,icatividade "
               "where acompanhamento<>''"),
        "ANINHA|ANINHA|ANINHA|MARIANA\r\nANINHA");
    const QString log = Linhas({"select * from ?", Identificador(NomeTabelaLog(DataServidor()))});
    EXPECT_TRUE(log.contains("(ANINHA)"));
    EXPECT_FALSE(log.contains("A*B+E"));

    Sql("update vendedor set id_pessoa=7 where apelido='BETO'");
    form.Posiciona({"BETO REIS"});
    Sql("update setor set id_substituto=(select recno from vendedor where apelido='BETO')");
    robo.Sim("exclusão").Ok("usado em [setor]");
    Clica(form, "Excluir");
    Sql("update setor set id_substituto=null");
    robo.Sim("exclusão de [BETO REIS]");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select apelido from visiemp"), "ANINHA");
    EXPECT_EQ(Concedidos(IdDeBeto), "");
    EXPECT_EQ(Linhas("select antigo,novo from renome where campo='vendedorexcluido'"), "7|BETO")
        << "the head office's list may still have him";
}

TEST_F(Vendedor, WagesFollowTheNameThoughAClientBearsItToo) {
    Sql("update cliente set fantasia='BETO REIS'");
    // The second is the client's, and so is the third, money to give back.
    Sql("insert into recpag (tipo,cliente,id_titulo,id_origem,vinculo) values ('1','BETO REIS',1,null,null),"
        "('2','BETO REIS',2,null,null),('1','BETO REIS',3,2,'S'),('5','BETO REIS',4,2,'C')");
    TAberto<TCadastroVendedor> form("BETO REIS");
    robo.Sim("exclusão").Ok("Impossível excluir");
    Clica(form, "Excluir");
    PreencheCampos(form, {{"nome", "BETO LIMA"}});
    robo.Sim("passa a se chamar");
    Clica(form, "Gravar");
    // The first and the fourth are renamed. The third and the fourth both go back to title 2, so
    // the origin alone does not decide whose they are; they differ in tipo and vinculo.
    EXPECT_EQ(Linhas("select cliente from recpag order by recno"), "BETO LIMA;BETO REIS;BETO REIS;BETO LIMA");
}

TEST_F(Vendedor, WhoeverHasWorkOpenIsNotDeletedAndLeavesNothingBehind) {
    Sql("insert into atendcli (numero,responsavel) values ('1','BETO'),('2','ANA'),('3','ANA')");
    // Of these three, number 1 is already counted as his own activity and number 3 has ended, so
    // number 2 is the single other one in the message.
    Sql("insert into andamat (numero,atendente,fim) values ('1','BETO',null),('2','BETO',null),('3','BETO',now())");
    Sql("insert into icatividade (nomeatividade,responsavel,acompanhamento) values ('Rotina','BETO','ANA\r\nBETO')");
    Sql("insert into usuario (usuario,sistema) values ('BETO','COBRANCA')");
    Sql("insert into conversa (usuarioorigem,usuariodestino,assunto) values ('ANA','BETO','oi')");
    TAberto<TCadastroVendedor> form("BETO REIS");
    robo.Sim("exclusão").Ok("Atividades de [BETO] ainda não arquivadas: 1. Outros acompanhamentos abertos: 1.");
    Clica(form, "Excluir");
    EXPECT_TRUE(robo.Vistas().last().contains("clique em Filtro e em Limpar, e ponha [BETO] em Responsável"))
        << "where private ones show too, and those in which the user has no part";
    Foco(ControleDe(form, "tipousuario"));
    Clica(form, "Tirar a senha");
    robo.Ok("Senha retirada. Atividades de [BETO] ainda não arquivadas: 1.");
    Clica(form, "Gravar");
    Sql("update vendedor set direitosenha='x' where apelido='BETO'");
    form.Posiciona({"BETO REIS"});
    PreencheCampos(form, {{"demissao", "15042999"}});
    robo.Nao("a demissão é só em 15/04/2999, mas [BETO] deixa de entrar no sistema desde já");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select demissao from vendedor where apelido='BETO'"), "");
    PreencheCampos(form, {{"demissao", "15032024"}});
    robo.Ok("Demissão gravada. Atividades de [BETO] ainda não arquivadas: 1.");
    Clica(form, "Gravar");
    Sql("update atendcli set responsavel='ANA'");
    Sql("insert into agenda (vendedor,datainicio,datafim) values ('BETO REIS','2024-03-20',null),"
        "('BETO REIS','2024-03-20',now()),('BETO REIS','2024-03-01',null)");
    // Of the three visits one has ended and one was on 1 March, before this dismissal. The open
    // one on the 20th is left, so the message counts 1.
    PreencheCampos(form, {{"demissao", "14032024"}});
    robo.Ok("Demissão gravada. Visitas marcadas para [BETO REIS]: 1, a primeira em 20/03/2024.");
    Clica(form, "Gravar");
    // Holidays up to the 19th miss the visit on the 20th by a day, so no message is announced. One
    // day more takes it in.
    PreencheCampos(form, {{"demissao", ""}, {"feriasinicio", "18032024"}, {"feriasfim", "19032024"}});
    Clica(form, "Gravar");
    PreencheCampos(form, {{"feriasfim", "20032024"}});
    robo.Ok("Ausência gravada. Visitas marcadas para [BETO REIS]: 1, a primeira em 20/03/2024.");
    Clica(form, "Gravar");
    Sql("delete from agenda");
    Sql("delete from atendcli where numero<3");
    robo.Sim("exclusão");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select responsavel,acompanhamento from icatividade where nomeatividade='Rotina'"), "|ANA");
    EXPECT_EQ(Linhas("select usuario from usuario union select usuariodestino from conversa"), "");
    EXPECT_EQ(Linhas("select usuariodestino,assunto from conversahst"), "BETO|oi");
    EXPECT_EQ(Linhas("select numero from andamat where coalesce(lido,0)=0 or coalesce(fim,0)=0"), "")
        << "they would open private activities to the next BETO";

    // A private activity still bears the old nickname, so a new BETO would be taken for the former
    // one. The no stops the save and leaves the record open, ready for the next try with another
    // trace.
    Sql("insert into concluid (numero,atendente,responsavel,privado) values ('4','BETO','ANA','T')");
    Clica(form, "Incluir");
    PreencheCampos(form, {{"nome", "ROBERTO SA"}, {"apelido", "beto"}});
    robo.Nao("vê as atividades privadas e os títulos daquela pessoa");
    Clica(form, "Gravar");
    Sql("delete from concluid");
    Sql("insert into hstconta (operador) values ('BETO')");
    robo.Nao("vê as atividades privadas e os títulos daquela pessoa");
    Clica(form, "Gravar");
    PreencheCampos(form, {{"apelido", "roberto"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select apelido from vendedor where apelido in ('BETO','ROBERTO')"), "ROBERTO");
}

}  // namespace
}  // namespace torvic
