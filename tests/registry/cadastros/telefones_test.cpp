/*
 * Tests the telephone list, whose pages search several tables by the digits of a number, and the
 * form that maintains the amigos table from its last page. Rows are written by SQL and the window
 * is driven by keys and buttons, with the results read from the grids, the printed document and
 * the database. What a page shows depends on the user's visible companies and on the right to see
 * other sellers' records, so those limits are set before the window opens.
 */
#include "apoio.h"
#include "common/sessao/listas.h"
#include "registry/telefones/agenda.h"
#include "registry/telefones/parceiro.h"
#include "reports/visor/visores.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using Telefones = TTesteComUsuario;

TEST_F(Telefones, EachPageFindsByDigitsWithinTheUsersLimits) {
    CriaFilial();
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    DefineDireito("cliveroutrovendedor", false);
    const QString fone = "(71) 3333-1234";
    // One row to be found and three to be left out, each for a single reason: LONGE is in another
    // company, ALHEIO has another seller, and MUDO has the digits 1243 instead of 1234.
    for (const char* tabela : {"cliente", "clipot"}) {
        Sql(
            {"insert into ? (fantasia,empresa,vendedor,fonecomercial,email) values ('SOL','MATRIZ','ANA "
             "SOUZA',?,'sol@x.com'),"
             "('LONGE','FILIAL','ANA SOUZA',?,''),('ALHEIO','MATRIZ','BRUNO',?,''),('MUDO','MATRIZ','ANA "
             "SOUZA','3333-1243','')",
             Identificador(tabela), fone, fone, fone});
    }
    // Moves the prospect's number to whatsapp, so that column has to be searched as well.
    Sql({"update clipot set fonecomercial='',whatsapp=? where fantasia='SOL'", fone});
    // Contacts are limited through the client they belong to: RUI is shown because of SOL, and EVA
    // is hidden because of ALHEIO.
    Sql({"insert into contat (fantasia,contato,telefone) values ('SOL','RUI',?),('ALHEIO','EVA',?)", fone, fone});
    Sql({"insert into fornec (fantasia,empresa,foneresidencial) values ('MOINHO','MATRIZ',?),('LONGE','FILIAL',?)",
         fone, fone});
    Sql({"update vendedor set fonecelular=? where apelido='ANA'", fone});
    Sql({"insert into indica (indicacao,celular) values ('LIA',?)", fone});
    Sql({"insert into amigos (nome,fax) values ('TOM',?)", fone});

    TAgenda agenda;
    // Typed without area code or hyphen, it must still match (71) 3333-1234.
    Preenche(ControleDe(agenda, "Busca"), "33331234");
    EXPECT_EQ(Listados(agenda, "email"), QStringList{"sol@x.com"});
    SalvaPng(agenda, "telefones");
    // One name per page in page order, read from the first column because its field differs
    // between pages. SOL appears once as client and once as prospect. Excluir is enabled only on
    // the last page, and the seventh key press wraps round to the first.
    for (const char* nome : {"SOL", "RUI", "SOL", "MOINHO", "ANA SOUZA", "LIA", "TOM"}) {
        EXPECT_EQ(Listados(agenda, ControleDe<TGrade>(agenda, "Lista")->Colunas()[0]->Nome()), QStringList{nome});
        EXPECT_EQ(BotaoDe(agenda, "Excluir")->isEnabled(), nome == QString("TOM"));
        Tecla(agenda, Qt::CTRL | Qt::Key_Tab);
    }

    Clica(agenda, "Imprimir");
    // The test takes ownership of the open viewer, so it is destroyed even when an expectation
    // fails.
    const std::unique_ptr<TPreImprimeNovo> visor(FormAberto<TPreImprimeNovo>());
    ASSERT_TRUE(visor);
    const std::string impresso = TextoDoDocumento(visor->Documento()).toStdString();
    EXPECT_THAT(impresso, testing::HasSubstr("SOL | (71) 3333-1234 | sol@x.com"));
    EXPECT_THAT(impresso, testing::Not(testing::ContainsRegex("ALHEIO|LONGE|MUDO")));

    // It may stay open all day.
    Sql("update visiemp set descricao='FILIAL'");
    // The open window must follow the new limits by itself once events are processed. LONGE
    // replaces SOL because only FILIAL is now visible, and the search text still applies.
    AtualizaAlcance();
    QCoreApplication::processEvents();
    EXPECT_EQ(Listados(agenda), QStringList{"LONGE"});
}

TEST_F(Telefones, PartnersAreAddedChangedAndDeleted) {
    TRobo robo;
    TAgenda agenda;
    Ativa(agenda);
    // Going back from the first page wraps round to the last, the one where rows can be added and
    // deleted.
    Tecla(agenda, Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab);
    robo.Janela<TParceiro>([](TParceiro& form) {
        PreencheCampos(form, {{"email", "sem arroba"}, {"nome", "tom"}});
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), "email");
        PreencheCampos(form, {{"email", "tom@exemplo.com"}});
        Clica(form, "Gravar");
    });
    robo.Ok("inválido");
    Tecla(agenda, Qt::Key_Insert);

    robo.Janela<TParceiro>([](TParceiro& form) {
        PreencheCampos(form, {{"fonecomercial", "3333-1234"}});
        SalvaPng(form, "parceiro");
        form.close();
    });
    // Closing with a changed field asks whether to save, and yes must store it just as Gravar
    // would.
    robo.Sim("deseja gravar");
    Tecla(agenda, Qt::Key_Return);
    EXPECT_EQ(Linhas("select nome,email,fonecomercial from amigos"), "TOM|tom@exemplo.com|3333-1234");

    // Whoever means a new one presses Enter as well.
    robo.Janela<TParceiro>([](TParceiro& form) {
        PreencheCampos(form, {{"nome", "leo"}, {"fonecomercial", "3333-5678"}});
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), "nome");
        form.close();
    });
    // Two separate refusals: the first keeps the form open with the focus on nome, the second
    // discards the changes on closing. TOM and the old number must both survive.
    robo.Nao("[TOM] passa a se chamar [LEO]").Nao("deseja gravar");
    Tecla(agenda, Qt::Key_Return);
    EXPECT_EQ(Linhas("select nome,fonecomercial from amigos"), "TOM|3333-1234");

    auto* busca = ControleDe<TEdit>(agenda, "Busca");
    Digita(agenda, "tom");
    robo.Sim("exclusão de [TOM]");
    Clica(agenda, "Excluir");
    EXPECT_EQ(Linhas("select nome from amigos"), "");

    // The next name takes the place of the last one.
    Digita(agenda, "leo");
    EXPECT_EQ(busca->Texto(), "LEO");
    // Changing page also ends the search text, so rui replaces leo instead of being added to it.
    Tecla(agenda, Qt::CTRL | Qt::Key_Tab);
    Digita(agenda, "rui");
    EXPECT_EQ(busca->Texto(), "RUI");
}

}  // namespace
}  // namespace torvic
