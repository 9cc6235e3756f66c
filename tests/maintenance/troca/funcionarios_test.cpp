/*
 * Plays both ends of a package exchange, the head office (MATRIZ) and a branch (NORTE), and checks
 * that records, names, pay, access and clock hours stay with the person they belong to. Statements
 * act on the end that was entered last: Entra picks one, Desce carries the named lists down and
 * leaves the test at the branch, Sobe carries the branch's data up and leaves it at the head
 * office, and Noite runs the exchange of a given day and ends at the branch. A rename takes two
 * steps, one in the registry and one through PropagaRenome in the columns that name the person.
 * Notices expected during an exchange are given to robo beforehand, with Ok for those that must
 * come and Tolera for those that may. The fixtures further down only prepare a common starting
 * state, and their constructors end at the branch.
 */
#include "common/chaves/sincronia.h"
#include "common/pessoal/pessoal.h"
#include "common/pessoal/referencias.h"
#include "common/sessao/filial.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// Her clients and sales name her, and so do her commissions. The branch had written some of these since.
TEST_F(Troca, ASellerKeepsHerClientsUnderTheNameThatTheHeadOfficeGaveHer) {
    // Both ends get the same rows, so the exchange finds a counterpart for each. The order
    // matters, since the loop ends at the head office and the rename below runs there without
    // another Entra.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'ROSA','ROSA','NORTE')");
        Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values "
            "(1,'ACME','NORTE','ROSA','2024-01-01'),(2,'BETA','NORTE','ROSA','2024-01-01')");
        // A title of tipo '5' is a commission. Its cliente column holds the seller's name and not
        // a client's, so a rename has to reach this column too.
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
            "values (1,1,'NORTE','5','ROSA','1','2024-03-02',now())");
    }
    Sql("update vendedor set nome='ROSA LIMA'");
    // This rewrites the referring columns at the current end alone. Her apelido stays ROSA, and
    // the branch still has the nome ROSA everywhere until a list with her record gets there.
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA"), {"ROSA", "ROSA LIMA"});
    Entra("NORTE");
    // Written at the branch after the head office's rename, this sale goes up under her former
    // name and has to be translated on arrival.
    Sql("insert into venda (empresa,numero,tipo,data,vendedor) values ('NORTE','1','1','2024-03-05','ROSA')");
    GaranteTabela("configferrolimbado");
    Sql("delete from configferrolimbado");
    Sql("insert into configferrolimbado (vendavendedor) values ('ROSA')");
    // BETA's change of 15 March is newer than the head office's copy of 1 January, so the branch's
    // version goes up. It must bring the address without bringing back the name ROSA.
    Sql("update cliente set endereco='Rua A',atualizado='2024-03-15' where fantasia='BETA'");
    // The second placeholder takes a whole assignment and not a value. It stamps the title as
    // changed, so that it counts as newer than the other end's copy.
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    // A union without "all" drops duplicates, so a single row proves that clients, sales and
    // titles agree. One leftover in any of the three tables would show as a second row.
    const TSql nomes{
        "select distinct vendedor from cliente union select vendedor from venda union select cliente from recpag"};
    Sobe();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA LIMA")) << "at the head office";
    // Without "Vendedor" the branch's registry still calls her ROSA, so an incoming client must be
    // translated back to that name. Otherwise it would name a seller whom the branch does not
    // have.
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select distinct vendedor from cliente"), ElementsAre("ROSA")) << "her record did not come";
    Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA LIMA")) << "at the branch";
    EXPECT_EQ(Valor("select vendavendedor from configferrolimbado"), "ROSA LIMA") << "whom its settings propose";

    // Both ends start from ROSA LIMA and choose different names. The head office's ROSA DIAS is
    // expected to win at both. The loop ends at the branch, which is where the titles are then
    // touched and sent from.
    for (const auto& [onde, novo] : {std::pair("MATRIZ", "ROSA DIAS"), {"NORTE", "ROSA REIS"}}) {
        Entra(onde);
        Sql({"update vendedor set nome=?", QString(novo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA LIMA"), {"ROSA LIMA", novo});
    }
    Sql({"update recpag set historico='y',?", MomentoDaAlteracao});
    Sobe();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA DIAS")) << "at the head office, after both renamed her";
    Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA DIAS")) << "at the branch, after both renamed her";

    // The former name changes hands before the branch hears of it: seller 1 becomes ROSA LUZ, and
    // seller 2 takes ROSA DIAS along with the client GAMA. A blanket replacement at the branch
    // would hand GAMA to ROSA LUZ, and no replacement would leave ACME and BETA with the newcomer.
    Entra("MATRIZ");
    Sql("update vendedor set nome='ROSA LUZ'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA DIAS"), {"ROSA DIAS", "ROSA LUZ"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'DIAS','ROSA DIAS','NORTE')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor) values (3,'GAMA','NORTE','ROSA DIAS')");
    Desce({"Cliente", "Vendedor"});
    // Sales do not come with these two lists, so the branch's sale 1 must be renamed by the
    // seller's record itself. It comes first in the result because a digit sorts before the
    // letters.
    EXPECT_THAT(Linhas("select fantasia,vendedor from cliente union all select numero,vendedor from venda order by 1"),
                ElementsAre("1|ROSA LUZ", "ACME|ROSA LUZ", "BETA|ROSA LUZ", "GAMA|ROSA DIAS"))
        << "another one has her former name";
}

/// The registry of each end has one Maria, and the head office gives the branch's another name when it registers her.
/// The list of the staff seldom goes. The branch had the new ANA's commissions as the former one's, and on the next day
/// the head office had, too.
TEST_F(Troca, ANewSellerGetsHerOwnCommissionsUnderAFormerOnesName) {
    // A test starts at the head office, so this ANA is registered there alone and first gets to
    // the branch with the Desce below.
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'A1','ANA','NORTE')");
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,senha) values (9,'CHEFE','CHEFE','NORTE','x')");
    }
    Desce({"Vendedor"});
    // Moving the clock puts the rename and the second ANA after the exchange that gave the branch
    // the first one. Without the new day nothing would tell what came before from what came after.
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update vendedor set nome='ANA LIMA' where nome='ANA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ANA"), {"ANA", "ANA LIMA"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'A2','ANA','NORTE')");
    // The sequence table seq_1_to_9 yields nine titles in one statement. They belong to the new
    // ANA, while at the branch the name ANA still means the seller who is now ANA LIMA.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
        "select "
        "seq,seq,'NORTE','5','ANA',seq,'2024-03-02',now() from seq_1_to_9");
    const TSql nomes = "select distinct cliente from recpag";
    // The staff list is left out on purpose. The branch cannot yet tell the two apart by its
    // registry, so the commissions have to arrive under a name of their own, ANA 2, and the notice
    // says so.
    EnviaDaMatriz({"Movimento Financeiro"});
    robo.Ok("veio como [ANA 2]");
    RecebeNoNorte();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ANA 2"));
    // ANA 2 exists at the branch alone. On the way up it must become ANA again, neither staying as
    // it is nor turning into ANA LIMA.
    Sobe();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ANA"));
    // With the list, the branch's registry learns of both sellers, so the stopgap name is no
    // longer needed and ANA can mean the new one there too.
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas(nomes), ElementsAre("ANA"));
    // A superset is enough here, because CHEFE is in the registry as well.
    EXPECT_THAT(Linhas("select apelido,nome from vendedor"), testing::IsSupersetOf({"A1|ANA LIMA", "A2|ANA"}));
}

// Each end has a MARIA of its own company. The head office later registers the branch's one as
// MARIA NORTE, since MARIA is taken there, and from then on the five titles of the branch must
// follow that name while title M stays with the first MARIA.
TEST_F(Troca, ASellersCommissionsAreHersBesideANamesakeOfAnotherCompany) {
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'MARIA','MARIA','MATRIZ')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(9,'MATRIZ','5','MARIA','M','2024-03-02',now())");
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'MARI','MARIA','NORTE')");
    // The name is read from the registry by the nickname MARI, so a title gets whatever she is
    // called at the branch at that moment. The document repeats the id, which lets the result show
    // which titles went where.
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','5',(select nome from vendedor where apelido='MARI'),?,'2024-03-02',now())",
             id, QString::number(id)});
    };
    for (int id = 1; id < 6; ++id) lanca(id);
    Sobe();
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'MARI','MARIA NORTE','NORTE')");
    // The documents are gathered by name, so "1,2,3,4,5|MARIA NORTE" says in one row that all five
    // titles share one owner. A split would show as two rows for them.
    const TSql comissoes =
        "select group_concat(documento order by id_titulo),cliente from recpag group by cliente order by 2";
    // The second round guards against names that drift: what came down as MARIA NORTE goes up
    // again and must not fall back to MARIA. Title M, of the company MATRIZ, appears at the head
    // office and not at the branch.
    for (int vez = 0; vez < 2; ++vez) {
        Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
        EXPECT_THAT(Linhas(comissoes), ElementsAre("1,2,3,4,5|MARIA NORTE")) << vez;
        Sobe();
        EXPECT_THAT(Linhas(comissoes), ElementsAre("M|MARIA", "1,2,3,4,5|MARIA NORTE")) << vez;
    }
}

/// Nobody else there administers its users.
TEST_F(Troca, AUserKeepsHerAccessWhereverHerNicknameWasChanged) {
    // A nickname is referred to by the operador of a title, not by the columns that hold a
    // seller's full name. Hence the narrower list of references, given as the column first and
    // then the table.
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update vendedor set apelido=? where apelido=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("operador", "recpag"), {antigo, novo});
    };
    // The password is the name of the end, so a later comparison shows whose password a user has.
    // In an empty table the ids would start after the code of the end's first letter, 79 for NORTE
    // and 78 for MATRIZ, which keeps equal ids from standing for equal people.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        for (const char* apelido : {"ROSA", "IVO", "EVA"}) {
            Sql(
                {"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) select "
                 "coalesce(max(id_vendedor),?)+1,?,concat(?,' REIS'),'NORTE',? from vendedor",
                 int{onde[0]}, QString(apelido), QString(apelido), QString(onde)});
        }
    }
    // The three users cover the three cases. ROSA is renamed at the head office alone, IVO at the
    // branch alone, and EVA at both, to EVAR and to EVINHA.
    renomeia("ROSA", "ROSE");
    renomeia("EVA", "EVAR");
    Entra("NORTE");
    renomeia("IVO", "IVAN");
    renomeia("EVA", "EVINHA");
    Sql("insert into vensenblob (id_vendedor,nome,status) select id_vendedor,'utilitariodireitos','T' from vendedor");
    // What the branch has before the exchange is itself the expectation. Ids are included because
    // rights hang on id_vendedor: a user entered again under another id would lose them and drop
    // out of the join.
    const QStringList antes = Linhas(
        "select id_vendedor,apelido,direitosenha from vendedor join vensenblob using "
        "(id_vendedor) order by 1");
    for (int vez = 0; vez < 2; ++vez) {
        Desce({"Vendedor"});
        EXPECT_EQ(Linhas("select id_vendedor,apelido,direitosenha from vendedor join vensenblob using (id_vendedor) "
                         "order by 1"),
                  antes);
    }

    // Whoever sees only her own titles goes on seeing those that the head office corrected.
    Entra("MATRIZ");
    // These operators are written as the head office calls them. At the branch ROSE has to arrive
    // as ROSA and IVO as IVAN, or the filter by one's own titles would miss them.
    Sql(
        {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,cliente,operador,datahoraatualizado) "
         "values (1,'NORTE','2','A','2024-03-02','ANA','ROSE',?),(2,'NORTE','2','B','2024-03-02','ANA','IVO',?)",
         DataHoraServidor(), DataHoraServidor()});
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select operador from recpag order by id_titulo"), ElementsAre("ROSA", "IVAN"));
}

/// The head office hired another Bia, who got the nickname of the first one.
TEST_F(Troca, AUserIsNotTakenForWhoeverGotHerNickname) {
    // The order is by full name, not by id or nickname, so in the expectations 9 (BIA LIMA) comes
    // before 7 (BIA SOUZA, later BIA REIS).
    const TSql usuarios = "select id_vendedor,apelido,nome,direitosenha from vendedor order by nome";
    const auto chama = [](const QString& nome, const QString& antigo, const QString& novo) {
        // Earlier nickname changes are moved an hour back before a new one is made. Otherwise
        // several changes in the same test could bear the same moment, and their order could not
        // be told.
        Sql("update renome set momento=momento-interval 1 hour where campo='operador'");
        // The user is picked by full name, because at some points of the test the nickname in
        // question has just passed from one person to another.
        Sql({"update vendedor set apelido=? where nome=?", novo, nome});
        PropagaApelido(antigo, novo);
    };
    const auto recebe = [this] { Desce({"Vendedor"}); };
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql(
            {"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values (7,'BIA','BIA "
             "SOUZA','NORTE',?)",
             QString(onde)});
    }
    // User 7 gives up BIA before user 9 takes it. From here on the nickname BIA means different
    // people at the two ends until the list arrives.
    chama("BIA SOUZA", "BIA", "BIAS");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
        "(9,'BIA','BIA LIMA','NORTE','dela')");
    Entra("NORTE");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (7,'utilitariodireitos','T')");
    // This table refers to a user by nickname and not by id, so it has to follow user 7 to BIAS.
    // Left as it is, it would pass to the new BIA.
    Sql("insert into visiemp (apelido,descricao) values ('BIA','NORTE')");
    robo.Tolera("Quem entrava aqui como [BIA] agora entra como [BIAS]");
    // The second run meets a branch where BIA already is the other person. A change from BIA to
    // BIAS that was applied again would now hit user 9.
    for (int vez = 0; vez < 2; ++vez) {
        recebe();
        EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIA|BIA LIMA|dela", "7|BIAS|BIA SOUZA|NORTE"));
        EXPECT_THAT(Linhas("select apelido from visiemp"), ElementsAre("BIAS"));
    }

    Entra("MATRIZ");
    // Now the full name changes hands as well: 7 becomes BIA REIS, and 11 arrives as BIA SOUZA.
    // User 7 must keep the password NORTE, and 11 must come with her own.
    Sql("update vendedor set nome='BIA REIS' where nome='BIA SOUZA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("BIA SOUZA"), {"BIA SOUZA", "BIA REIS"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
        "(11,'BS','BIA SOUZA','NORTE','nova')");
    recebe();
    EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIA|BIA LIMA|dela", "7|BIAS|BIA REIS|NORTE", "11|BS|BIA SOUZA|nova"))
        << "nor for whoever got her full name";

    // The order frees BIAS before BIA LIMA takes it. The branch receives both changes in one list,
    // so applying them one by one without regard to the person would carry user 9 on to BEA.
    chama("BIA REIS", "BIAS", "BEA");
    chama("BIA LIMA", "BIA", "BIAS");
    recebe();
    EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIAS|BIA LIMA|dela", "7|BEA|BIA REIS|NORTE", "11|BS|BIA SOUZA|nova"))
        << "the branch changed them";
}

/// CHEFE and IVO changed nicknames there, ROSA left, and another Rosa came.
TEST_F(Troca, NobodyGetsTheAccessOfSomebodyElseWithHerNickname) {
    robo.Tolera("saiu com a lista da Matriz");
    robo.Tolera("[CHEFE] foi cadastrada de novo na Matriz");
    // Everybody registered through this helper has the password "de la". Any other value seen at
    // the branch therefore proves that the branch's own password was kept.
    const auto cadastra = [](int id, const char* apelido, const char* nome) {
        Sql({"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values (?,?,?,'NORTE','de la')", id,
             QString(apelido), QString(nome)});
    };
    // The left join keeps users without rights in the result, with an empty last field. A right
    // gained or lost shows up there, and so does a changed id.
    const auto usuarios = [] {
        return Linhas(
            "select v.id_vendedor,apelido,v.nome,direitosenha,status from vendedor v left join vensenblob using "
            "(id_vendedor) order by 1");
    };
    Sql("delete from vendedor");
    cadastra(1, "CHEFE", "JOAO REIS");
    cadastra(2, "IVO", "IVO LIMA");
    cadastra(3, "ROSA", "ROSA LUZ");
    Desce({"Vendedor"});
    // Each password becomes the nickname that its owner has at this moment. Whoever later shows
    // another user's nickname as password has got that user's access.
    Sql("update vendedor set direitosenha=apelido");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T'),"
        "(3,'utilitariodireitos','T')");

    Entra("MATRIZ");
    // One statement swaps the two nicknames, so there is no moment at which both have the same
    // one. The new ROSA, with id 4, takes the nickname of the deleted user 3.
    Sql("update vendedor set apelido=if(id_vendedor=1,'IVO','CHEFE') where id_vendedor<3");
    Sql("delete from vendedor where id_vendedor=3");
    cadastra(4, "ROSA", "ROSA DIAS");
    Desce({"Vendedor"});
    // The branch goes on calling 1 CHEFE and 2 IVO, in spite of the swap at the head office. The
    // new ROSA has the password of her own record and no status, although the former ROSA had the
    // right.
    const QStringList certos{"1|CHEFE|JOAO REIS|CHEFE|T", "2|IVO|IVO LIMA|IVO|", "4|ROSA|ROSA DIAS|de la|"};
    EXPECT_EQ(usuarios(), certos);

    // What each did there is hers here too, and back there.
    Entra("MATRIZ");
    // One title for each user, with the full name as document and the head office's nickname as
    // operator. JOAO REIS is IVO there, so his title must read CHEFE at the branch, and the
    // document shows whether it does.
    Sql(
        {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,cliente,operador,datahoraatualizado) "
         "select id_vendedor,'NORTE','2',nome,'2024-03-02','ANA',apelido,? from vendedor",
         DataHoraServidor()});
    const TSql operadores = "select documento,operador from recpag order by id_titulo";
    const QStringList deLa = Linhas(operadores);
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas(operadores), ElementsAre("JOAO REIS|CHEFE", "IVO LIMA|IVO", "ROSA DIAS|ROSA"));
    // All the titles are marked as changed, so that they go back up. There the translation must be
    // undone exactly, which the snapshot deLa checks.
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Sobe();
    EXPECT_EQ(Linhas(operadores), deLa);

    // An older program there knows no identities, and the next one still does.
    for (const bool antiga : {true, false}) {
        // The package without identities comes first and the complete one after it. So the first
        // must neither mix up the swapped nicknames nor spoil the identities by which the next one
        // is matched.
        EnviaDaMatriz({"Vendedor"});
        if (antiga) TiraAsIdentidades("Matriz.zip");
        RecebeNoNorte();
        EXPECT_EQ(usuarios(), certos) << antiga;
    }

    // As after a backup from before the first list was restored there.
    Entra("MATRIZ");
    Sql("update vendedor set id_pessoa=null");
    Desce({"Vendedor"});
    EXPECT_EQ(usuarios(), certos);

    // Nobody else at the branch could give rights.
    Entra("MATRIZ");
    // The new CHEFE has the same nickname and full name as the deleted one, but is another
    // registration. He would get no rights, and user 1 was the last one who could give them, so
    // the list is refused whole and the branch stays as it was.
    Sql("delete from vendedor where id_vendedor=1");
    cadastra(5, "CHEFE", "JOAO REIS");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte("e uma senha, a outro usuário");
    EXPECT_EQ(usuarios(), certos);
    // With a second administrator at the branch, the same list can come in. NOVO keeps id 7,
    // password and right when the head office's record of him arrives. CHEFE comes as a new user,
    // with id 8 and no rights.
    Sql("insert into vendedor (id_vendedor,apelido,nome,direitosenha) values (7,'NOVO','NOVO','daqui')");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (7,'utilitariodireitos','T')");
    Entra("MATRIZ");
    cadastra(6, "NOVO", "NOVO DIAS");
    Desce({"Vendedor"});
    EXPECT_THAT(usuarios(), ElementsAre("2|IVO|IVO LIMA|IVO|", "4|ROSA|ROSA DIAS|de la|", "7|NOVO|NOVO DIAS|daqui|T",
                                        "8|CHEFE|JOAO REIS|de la|"));
}

/// Only ANA of the head office, who has to stay in its company there, can log in at a branch that is a copy of its
/// folder.
TEST_F(Troca, ACopyOfTheFolderNeedsAnAdministratorOfItsOwn) {
    // The same statement runs at both ends, which makes the branch a copy. It gives no ids and no
    // passwords, so the branch then adds them for ANA alone, with the id taken from recno.
    const TSql equipe =
        "insert into vendedor (apelido,nome,empresa) values ('ANA','ANA','MATRIZ'),('BIA','BIA','NORTE')";
    Sql("delete from vendedor");
    Sql(equipe);
    EnviaDaMatriz({"Vendedor"});
    Entra("NORTE");
    Sql(equipe);
    Sql("update vendedor set id_vendedor=recno,direitosenha='x' where apelido='ANA'");
    Sql("insert into vensenblob (id_vendedor,nome,status) select id_vendedor,'utilitariodireitos','T' from vendedor "
        "where apelido='ANA'");
    // ANA belongs to the company MATRIZ, so the list for NORTE brings BIA and not her. Taking it
    // would leave nobody at the branch with both a password and the right, hence the refusal.
    RecebeNoNorte("e uma senha, a outro usuário, que esteja com o mesmo apelido na Matriz");
}

// The first package lacks CHEFE, the only active administrator, and must be refused whole. The
// second has him and is taken, but user type, password, rights and dismissal are checked against
// what the branch itself decided.
TEST_F(Troca, NoPackageGivesAccessThatSomebodyHereDidNotGive) {
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,tipousuario,direitosenha) values (1,'CHEFE','SUPERVISOR','daqui')");
    Sql("insert into vendedor (id_vendedor,apelido,direitosenha,demissao) values (2,'SAIU','daqui','2024-02-01')");
    // The rights of id 9 belong to no user of the branch. The head office's CAIXA has that id, so
    // they must not become hers when she arrives.
    Sql("insert into vensenblob (id_vendedor,nome,status) values "
        "(1,'utilitariodireitos','T'),(2,'utilitariodireitos','T'),(9,'utilitariodireitos','T')");
    // Both users get these values. The head office leaves most of them blank, which later tells
    // "blank there" from "changed there".
    Sql("update vendedor set setor='LOJA',emailusuario='eu@norte',registrapontoeletronico='S',"
        "segentradaturnoum='08:00',inclusao='2024-01-05',pix='eu@pix',percentual=5");
    Entra("MATRIZ");
    // SAIU has id 8 here and id 2 at the branch, so ids cannot be what matches them. CHEFE is
    // missing, and SAIU, who left in February, does not count as an administrator.
    Sql("insert into vendedor (id_vendedor,empresa,apelido,tipousuario,direitosenha) values "
        "(9,'NORTE','CAIXA',null,'x'),(8,'NORTE','SAIU','USUARIO','alheia')");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte("na empresa NORTE um destes: CHEFE");
    // A refusal leaves no half of a list behind: CAIXA, who could have come in by herself, is not
    // there either.
    EXPECT_THAT(Linhas("select apelido from vendedor"), ElementsAre("CHEFE", "SAIU"));

    Entra("MATRIZ");
    // CHEFE comes as a common user, dismissed and with a foreign password. INTRUSO comes as a
    // supervisor, with the right written in the older column of his record.
    Sql("insert into vendedor (empresa,apelido,tipousuario,direitosenha,demissao,direitos) values "
        "('NORTE','CHEFE','USUARIO','alheia','2024-03-01',null),"
        "('NORTE','INTRUSO','SUPERVISOR','y',null,'[T]{utilitariodireitos}')");
    // The head office fills these fields for SAIU alone, so CHEFE shows what a blank does and SAIU
    // what a value does. For SAIU, 3% replaces 5% and 09:00 replaces 08:00.
    Sql("update vendedor set setor='VENDAS',segentradaturnoum='09:00',percentual=3 where apelido='SAIU'");
    Sql("update vendedor set inclusao=now()");
    EnviaDaMatriz({"Vendedor"});
    robo.OkComTodos({"usuários comuns: INTRUSO", "A comissão de [SAIU]", "[SAIU]: Setor LOJA",
                     "[CHEFE] tem demissão na Matriz, mas altera direitos aqui"});
    RecebeNoNorte();
    // CHEFE stays a supervisor with his own password and no dismissal. SAIU keeps his password and
    // the dismissal that the branch typed. INTRUSO gets in with his password, but is reduced to a
    // common user.
    EXPECT_THAT(
        Linhas("select apelido,tipousuario,direitosenha,demissao from vendedor"),
        UnorderedElementsAre("CAIXA||x|", "CHEFE|SUPERVISOR|daqui|", "SAIU||daqui|01/02/2024", "INTRUSO|USUARIO|y|"));
    EXPECT_THAT(Linhas("select apelido from vendedor join vensenblob using (id_vendedor) order by 1"),
                ElementsAre("CHEFE", "SAIU"));
    EXPECT_THAT(Linhas("select setor,emailusuario,registrapontoeletronico,segentradaturnoum,pix,percentual from "
                       "vendedor where apelido in ('CHEFE','SAIU') order by 1"),
                ElementsAre("LOJA|eu@norte|S|08:00:00|eu@pix|5", "VENDAS|eu@norte|S|09:00:00|eu@pix|3"))
        << "what the head office left blank is the branch's";
    EXPECT_EQ(Valor("select date(inclusao) from vendedor where apelido='CHEFE'"), "05/01/2024")
        << "or the session would take the user for somebody else";
    // At the first login, rights are taken over from where older versions kept them.
    TransfereDireitoAntigo(Valor("select id_vendedor from vendedor where apelido='INTRUSO'").toInt());
    // The transfer has just run for INTRUSO, so the right in his older column would show here if
    // it had come with the package.
    EXPECT_THAT(Linhas("select distinct apelido from vendedor join vensenblob using (id_vendedor) where status='T' "
                       "order by 1"),
                ElementsAre("CHEFE", "SAIU"));
}

/// As the head office and the branch have it, and what then stays at the branch.
TEST_F(Troca, AColleaguesTimeAwayMayBeFollowedByAnotherOrGrowLongerButNotEndEarlier) {
    // Periods are start|end, with 15 March 2024 as today. The first lies wholly after the branch's
    // and replaces it, and the second only lengthens it. The third would end on 20 March instead
    // of 1 April. The fourth starts on 25 March and would let P4 in from the 15th to the 24th. The
    // fifth is blank. So the last three keep the branch's period, and P6 is the administrator.
    const std::array<QString, 3> periodos[] = {
        {"2024-03-10|2024-03-20", "2024-01-05|2024-01-20", "2024-03-10|2024-03-20"},
        {"2024-03-01|2024-04-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-20"},
        {"2024-03-01|2024-03-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"2024-03-25|2024-04-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"|", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"2024-03-01|2024-04-01", "|", "|"}};
    // The argument is the column of the table above, 0 for the head office and 1 for the branch. A
    // bare "|" splits into two empty strings, which nullif stores as no period at all.
    const auto cadastra = [&](int onde) {
        int id = 0;
        for (const auto& periodo : periodos) {
            ++id;
            Sql(
                {"insert into vendedor (id_vendedor,empresa,apelido,direitosenha,ostrelainiciodesativar,"
                 "ostrelafimdesativar) values (?,'NORTE',?,'x',nullif(?,''),nullif(?,''))",
                 id, "P" + QString::number(id), periodo[onde].section('|', 0, 0), periodo[onde].section('|', 1, 1)});
        }
    };
    cadastra(0);
    Entra("NORTE");
    cadastra(1);
    // Whoever administers the users cannot be kept out by a package.
    Sql("insert into vensenblob (id_vendedor,nome,status) values (6,'utilitariodireitos','T')");
    Desce({"Vendedor"});
    QStringList ficam;
    for (const auto& periodo : periodos) ficam << periodo[2];
    // The dates are joined in the same start|end form as the table, and the nicknames P1 to P6
    // sort in its order, so the two lists can be compared row by row.
    EXPECT_EQ(Linhas("select concat_ws('|',coalesce(ostrelainiciodesativar,''),coalesce(ostrelafimdesativar,'')) from "
                     "vendedor order by apelido"),
              ficam);
}

/// Or her sheet would count an absence by the new hours, and the days that it already shows by the former ones.
TEST_F(Troca, HoursThatTheHeadOfficeChangesCountFromThatDayOn) {
    // The column names are put together from the day and passed as identifiers, so one loop sets
    // all seven days. Every day starts at 08:00, and only the time of leaving varies.
    const auto cadastra = [](const char* saida) {
        for (const QString dia : {"seg", "ter", "qua", "qui", "sex", "sab", "dom"})
            Sql({"update vendedor set ?='08:00',?=?", Identificador(dia + "entradaturnoum"),
                 Identificador(dia + "saidaturnoum"), QString(saida)});
    };
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,id_pessoa,empresa,apelido,nome,direitosenha,registrapontoeletronico,"
            "inclusao) values (5,77,'NORTE','ROSA','ROSA LIMA','x','S','2024-01-05')");
        cadastra("16:00");
    }
    Entra("NORTE");
    GaranteTabela("ponto");
    // These two calls build the sheet of 10 and 11 March and of 15 to 17 March under the former
    // hours. That leaves the 12th to the 14th unbuilt, and three days from today on built too
    // early.
    MontaArquivoPonto("ROSA", HojeDoTeste + -5, HojeDoTeste + -4);
    MontaArquivoPonto("ROSA", HojeDoTeste, HojeDoTeste + 2);
    Entra("MATRIZ");
    cadastra("14:00");
    robo.Ok("mudou o horário do ponto de ROSA");
    Desce({"Vendedor"});
    // The days missing up to the 14th are built after the change, yet must show 16:00, and those
    // already built from the 15th on must turn to 14:00. A sheet that used the current hours for
    // any missing day would fail on the 12th.
    MontaArquivoPonto("ROSA", HojeDoTeste + -5, HojeDoTeste + 3);
    EXPECT_THAT(Linhas("select saidaprevistaturnoum,min(data),max(data) from ponto where usuario='ROSA' group by 1"),
                UnorderedElementsAre("16:00:00|05/01/2024|14/03/2024", "14:00:00|15/03/2024|18/03/2024"));
}

/// The head office has none of the branch's activities and visits, and its registry could not tell. Nor does it keep
/// out who gives rights there.
TEST_F(Troca, ABranchHearsWhatWaitsForWhoeverLeavesByTheListAndWhoStays) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        for (const char* tabela : {"agenda", "atendcli"}) GaranteTabela(tabela);
        Sql("insert into vendedor (id_vendedor,id_pessoa,empresa,apelido,nome) values (1,71,'NORTE','ROSA','ROSA "
            "LIMA'),"
            "(2,72,'NORTE','IVO','IVO DIAS'),(3,73,'NORTE','LIA','LIA REIS'),(4,74,'MATRIZ','BIA','BIA LUZ'),"
            "(5,75,'NORTE','EVA','EVA SENA')");
    }
    // Still at the head office, three of the five change: ROSA and EVA are dismissed and IVO is
    // gone from the registry. LIA and BIA stay as they are, so the activities AT-2 and AT-3 call
    // for no notice.
    Sql("update vendedor set demissao=curdate() where apelido in ('ROSA','EVA')");
    Sql("delete from vendedor where apelido='IVO'");
    Entra("NORTE");
    Sql("insert into atendcli (numero,responsavel) values ('AT-1','ROSA'),('AT-2','LIA'),('AT-3','BIA')");
    // A visit names the seller by full name, while an activity names the person in charge by
    // nickname. The notices have to count each by the right one.
    Sql("insert into agenda (vendedor,datainicio) values ('IVO DIAS',curdate()+interval 3 day)");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (5,'utilitariodireitos','T')");
    EnviaDaMatriz({"Vendedor"});
    robo.Ok("[EVA] tem demissão na Matriz, mas altera direitos aqui, e por isso continua a entrar.");
    // Today is 15 March, so a visit three days ahead gives the 18/03/2024 of the notice. EVA,
    // though dismissed as well, has the right at the branch and is told to stay.
    robo.Ok("[IVO] saiu, pela lista da Matriz. Visitas marcadas para [IVO DIAS]: 1, a primeira em 18/03/2024.");
    robo.Ok("[ROSA] saiu, pela lista da Matriz. Atividades de [ROSA] ainda não arquivadas: 1.");
    RecebeNoNorte();
}

/// The branch hired the first one, and registered him itself. The list of the staff seldom goes.
TEST_F(Troca, ANewColleagueGetsNeitherTheCommissionsNorTheAccessOfWhoeverHasHisNickname) {
    robo.Tolera("[JOAO] saiu com a lista da Matriz, que não a tem");
    // The order ends at the branch, so the right, and later the first JOAO, are entered there.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from vendedor");
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
            "(1,'CHEFE','CHEFE','NORTE','x')");
    }
    Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T')");
    LancaNosDois();
    Desce({"Vendedor", "Movimento Financeiro"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,cpf,empresa,direitosenha) values "
        "(2,'JOAO','JOAO SILVA','111.444.777-35','NORTE','dele')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(7,'NORTE','5','JOAO SILVA','C','2024-03-02',now())");
    Sobe();
    // Ten days pass between the two people. JOAO PEREIRA has the nickname of JOAO SILVA but
    // another CPF, so the nickname alone must not make them one.
    FixaRelogio(HojeDoTeste + 10, {9, 0, 0});
    Sql("insert into vendedor (id_vendedor,apelido,nome,cpf,empresa) values "
        "(3,'JOAO','JOAO PEREIRA','529.982.247-25','NORTE')");
    Desce({"Vendedor"});
    // The check holds whether JOAO SILVA's row is kept or goes with the list. What may not happen
    // is that his password ends up on the other one's row.
    EXPECT_THAT(Linhas("select nome from vendedor where direitosenha='dele'"),
                testing::Not(testing::Contains("JOAO PEREIRA")));
    const TSql comissao = "select cliente from recpag where tipo='5'";
    EXPECT_THAT(Linhas(comissao), ElementsAre("JOAO SILVA")) << "at the branch";
    Sobe();
    EXPECT_THAT(Linhas(comissao), ElementsAre("JOAO SILVA")) << "at the head office";
}

/// Its own ROSA had become ROSA LIMA, since the branch was to have another one.
TEST_F(Troca, TheHeadOfficesSellerGetsNoCommissionOfTheBranchsNewOneWithHerFormerName) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from vendedor");
    }
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'ROSA','ROSA','MATRIZ')");
    LancaNosDois();
    // One exchange in each direction comes before the names change, so both ends already know each
    // other when the rename is made on the following day.
    Desce({"Movimento Financeiro"});
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql("update vendedor set nome='ROSA LIMA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA"), {"ROSA", "ROSA LIMA"});
    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (2,'ROSA','ROSA','NORTE',now())");
    // AnotaNomeNovo gets a single name, not a pair: it notes that ROSA starts anew here with
    // another person. Coming a day after the head office's rename, it keeps ROSA from being read
    // as the former name of ROSA LIMA.
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("ROSA"), "ROSA");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(7,'NORTE','5','ROSA','C','2024-03-02',now())");
    Sobe();
    EXPECT_THAT(Linhas("select cliente from recpag where tipo='5'"), ElementsAre("ROSA"));
}

/// Older data has a CPF without its dots, and zeros stand for none.
TEST_F(Troca, AColleagueStaysOneWhoseCpfEachEndWroteOtherwise) {
    robo.Tolera("Ficou uma pessoa só").Ok("\n\n[JO]: CPF 529.982.247-25.");
    // MARIA has the same CPF with and without dots, under two full names. JO has zeros at the head
    // office and a real number at the branch, which must count as unknown and not as different.
    // The fourth person has another nickname and name at each end, and only the CPF in common.
    for (const auto& [onde, nome, cpf, outro] :
         {std::tuple("MATRIZ", "MARIA DA SILVA", "111.444.777-35", "000.000.000-00"),
          {"NORTE", "MARIA SILVA", "11144477735", "529.982.247-25"}}) {
        Entra(onde);
        Sql("delete from vendedor");
        Sql(
            {"insert into vendedor (id_vendedor,apelido,nome,cpf,empresa,direitosenha) values "
             "(1,'CHEFE','CHEFE',null,'NORTE',?),(2,'MARIA',?,?,'NORTE',?),(3,'JO',?,?,'NORTE',?),"
             "(4,?,?,'390.533.447-05','NORTE',?)",
             QString(onde), QString(nome), QString(cpf), QString(onde), "JO " + QString(nome), QString(outro),
             QString(onde), "BIA " + QString(onde), "BIA " + QString(nome), QString(onde)});
    }
    Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T'),(2,'x','T'),(3,'x','T')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(7,'NORTE','5','MARIA SILVA','C','2024-03-02',now())");
    LancaNosDois();
    Desce({"Vendedor", "Movimento Financeiro"});
    // The passwords are the names of the ends, so a single NORTE means that all four people were
    // recognised and kept the branch's. The three rights that are still there confirm it for the
    // first three.
    EXPECT_THAT(Linhas("select distinct direitosenha from vendedor"), ElementsAre("NORTE"));
    EXPECT_EQ(Valor("select count(*) from vensenblob"), "3");
    EXPECT_EQ(Valor("select cliente from recpag where tipo='5'"), "MARIA DA SILVA");
}

/// She has no identity at the branch yet, and the head office has dismissed her.
TEST_F(Troca, WhomTheHeadOfficeDismissedIsNotToBeRegisteredThere) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from vendedor");
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
            "(1,'CHEFE','CHEFE','NORTE','x'),(2,'BIA','BIA REIS','NORTE','x')");
    }
    Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T')");
    LancaNosDois();
    Entra("MATRIZ");
    Sql("update vendedor set demissao='2024-03-01' where id_vendedor=2");
    // A notice that names her is fine as such. What it must not say is checked below: that the
    // head office does not have her, since there she is registered, with a dismissal.
    robo.Tolera("[BIA]");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_FALSE(robo.Vistas().join(' ').contains("saiu com a lista da Matriz, que não a tem"))
        << robo.Vistas().join('|').toStdString();
}

/// A branch registers a seller under the name that one of the head office had until the day before.
class XarasNaTroca : public Troca {
protected:
    // The steps must keep this order: both ends exchange data while ROSA is the head office's
    // seller, she becomes ROSA LIMA a day later, and on the next day the branch registers its own
    // ROSA. A test starts at the branch on that last day.
    XarasNaTroca() {
        for (const char* onde : {"NORTE", "MATRIZ"}) {
            Entra(onde);
            Sql("delete from vendedor");
        }
        Cadastra("MATRIZ");
        LancaNosDois();
        Desce({"Movimento Financeiro"});
        Sobe();
        FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
        Sql("update vendedor set nome='ROSA LIMA'");
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA"), {"ROSA", "ROSA LIMA"});
        FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
        Entra("NORTE");
        Cadastra("NORTE");
    }

    // Both sellers get the same id, nickname and name, at whichever end was entered. Company and
    // time of registration are what is left to tell them apart.
    static void Cadastra(const char* empresa) {
        Sql({"insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (2,'ROSA','ROSA',?,now())",
             QString(empresa)});
        AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("ROSA"), "ROSA");
    }
    // Writes a client, a sale and a commission that name the same seller, at the current end. The
    // name is given as the current end knows her, since it is stored as it stands.
    static void Lanca(const char* vendedor) {
        const QString nome = vendedor;
        Sql({"insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values (1,'ACME','NORTE',?,now())",
             nome});
        Sql({"insert into venda (empresa,numero,tipo,data,vendedor) values ('NORTE','1','1','2024-03-05',?)", nome});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(7,'NORTE','5',?,'C','2024-03-02',now())",
             nome});
    }
};

// The head office has ROSA noted as the former name of ROSA LIMA. That rename is older than the
// branch's new seller, so it must not be applied to what she sold.
TEST_F(XarasNaTroca, TheNewOnesClientsAndSalesAreHersAtTheHeadOfficeToo) {
    Lanca("ROSA");
    Sobe();
    EXPECT_THAT(Linhas("select vendedor from cliente union all select vendedor from venda union all select cliente "
                       "from recpag where tipo='5'"),
                ElementsAre("ROSA", "ROSA", "ROSA"));
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select vendedor from cliente"), "ROSA") << "at the branch";
}

// This is the reverse way: a branch that has not had the staff list might read ROSA LIMA as its
// own ROSA. Since ROSA has meant somebody else there for a day, the full name has to come through
// untouched.
TEST_F(XarasNaTroca, TheNewOneGetsNeitherTheClientsNorTheCommissionsOfTheFormer) {
    Entra("MATRIZ");
    Lanca("ROSA LIMA");
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select vendedor from cliente union all select cliente from recpag where tipo='5'"),
                ElementsAre("ROSA LIMA", "ROSA LIMA"));
}

/// Both ends have the one who administers the branch's users.
class EquipeNaTroca : public Troca {
protected:
    // The registry is emptied after LancaNosDois, so CHEFE is the only one in it at both ends. The
    // loop ends at the branch, the one place where his right is entered, and a list that has him
    // is not refused for want of an administrator.
    EquipeNaTroca() {
        LancaNosDois();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from vendedor");
            Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
                "(1,'CHEFE','CHEFE','NORTE','x')");
        }
        Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T')");
    }
};

/// Titles are sought by their client's referrer and activity, and a sector may tell which company bills an activity.
/// One end completes their names, and the other one corrects the client.
TEST_F(EquipeNaTroca, EachEndKeepsItsOwnNamesOfReferrersActivitiesAndSectors) {
    // The table and its column, and who names it in which one.
    const std::array<QString, 4> nomes[] = {{"indica", "indicacao", "cliente", "indicacao"},
                                            {"atividad", "atividade", "cliente", "atividade"},
                                            {"setor", "descricao", "vendedor", "setor"}};
    // Both ends start with one row, LUZ, in each of the three tables, and with that name on the
    // client and on the seller. Any difference seen later comes from the two renames.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
            "(1,1,'ANA','NORTE','2024-03-01')");
        for (const auto& [tabela, nome, ficha, coluna] : nomes) {
            GaranteTabela(tabela);
            Sql({"delete from ?", Identificador(tabela)});
            Sql({"insert into ? (?) values ('LUZ')", Identificador(tabela), Identificador(nome)});
            Sql({"update ? set ?='LUZ'", Identificador(ficha), Identificador(coluna)});
        }
    }
    // The head office makes its change on the 4th and the branch on the 5th. The second one still
    // starts from LUZ, which holds only if the first exchange left the branch's names alone.
    int dia = 4;
    for (const auto& [quem, outro, novo] :
         {std::tuple("MATRIZ", "NORTE", "LUZ DIAS"), {"NORTE", "MATRIZ", "LUZ REIS"}}) {
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        Entra(quem);
        for (const auto& [tabela, nome, ficha, coluna] : nomes) {
            PropagaRenome(TcDb->Rede, EmTabelas(coluna, ficha), {"LUZ", novo});
            Sql({"update ? set ?=?", Identificador(tabela), Identificador(nome), QString(novo)});
        }
        Entra(outro);
        // The other end touches the client at the same time, so its newer record travels and
        // carries its own names for referrer and activity. The phone gets the number of the day,
        // which makes it a real change.
        Sql({"update cliente set celular=?,atualizado=now()", dia});
        Noite(dia++, {"Cliente", "Vendedor", "Movimento Financeiro"});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            // The record is compared with the table of the same end instead of a fixed name. It is
            // the agreement between the two that counts, as a name without its row in the table
            // could not be found there.
            for (const auto& [tabela, nome, ficha, coluna] : nomes)
                EXPECT_EQ(Valor({"select ? from ?", Identificador(coluna), Identificador(ficha)}),
                          Valor({"select ? from ?", Identificador(nome), Identificador(tabela)}))
                    << tabela.toStdString() << " at " << onde << ", after " << quem << " renamed it";
        }
    }
}

/// The head office has not heard of them, so it cannot have dismissed them. The owner, who works at both, was
/// registered in its company.
TEST_F(EquipeNaTroca, ABranchHearsThatAListTakesAwayWhomItRegisteredItself) {
    // A first list goes before the two are registered, so they are newer than anything the head
    // office has sent. The Sobe does not register them there, hence both notices.
    Desce({"Vendedor", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha,inclusao) values "
        "(2,'BIA','BIA REIS','NORTE','dela',now()),(3,'PEDRO','PEDRO LIMA','MATRIZ','dele',now())");
    Sobe();
    robo.Ok("[BIA] saiu com a lista da Matriz, que não a tem");
    robo.Ok("[PEDRO] saiu com a lista da Matriz, que não a tem");
    Desce({"Vendedor", "Movimento Financeiro"});
}

/// The head office deleted her by mistake. Registered anew she is somebody else, who gets nobody's access.
TEST_F(EquipeNaTroca, ABranchHearsWhoLostHerAccessByBeingRegisteredAnew) {
    // The same statement is run on two days. Nickname, full name, company and even the id 2 are
    // equal, so only the time and the identity of the registration show that she is a new one.
    const TSql elisa =
        "insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values "
        "(2,'ELISA','ELISA LIMA','NORTE',now())";
    Entra("MATRIZ");
    Sql(elisa);
    Desce({"Vendedor", "Movimento Financeiro"});
    Sql("update vendedor set direitosenha='dela' where apelido='ELISA'");
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql("delete from vendedor where apelido='ELISA'");
    Sql(elisa);
    robo.Ok("[ELISA] foi cadastrada de novo na Matriz, e por isso ficou sem acesso aqui");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select nome,direitosenha from vendedor where apelido='ELISA'"), ElementsAre("ELISA LIMA|"));
}

/// The head office registered the new one, and gave her a client. The list of the staff went a day later.
TEST_F(EquipeNaTroca, ANewSellerKeepsTheClientsThatTheHeadOfficeGaveHerUnderAFormerOnesName) {
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'A1','ANA','NORTE')");
    // The branch first learns of ANA as seller 2. The rename and the second ANA come a day later,
    // and the next package brings ACME without the staff list that would explain them.
    Desce({"Vendedor", "Movimento Financeiro"});
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql("update vendedor set nome='ANA LIMA' where nome='ANA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ANA"), {"ANA", "ANA LIMA"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (3,'A2','ANA','NORTE')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values (1,'ACME','NORTE','ANA',now())");
    robo.Ok("veio como [ANA 2]");
    Desce({"Cliente", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    // The branch has the client under ANA 2 by now. The name must go back to what was typed at the
    // head office, and not to ANA LIMA, who was ANA when the branch last had the list.
    Sobe();
    EXPECT_EQ(Valor("select vendedor from cliente"), "ANA") << "at the head office, where somebody typed it";
    Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select vendedor from cliente"), "ANA") << "at the branch";
}

/// The branch registered the new one, under the name that a colleague had until the head office completed it. The list
/// takes him away until he is registered there too, as the notice says.
TEST_F(EquipeNaTroca, AListThatTakesANewSellerAwayGivesNobodyElseHisClientsAndCommissions) {
    // The first row is the client's seller and the second the owner of the commission. Reading
    // both shows at once if the two come to name different people.
    const TSql vendedores{"select vendedor from cliente union all select cliente from recpag where tipo='5'"};
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'C1','CARLOS','NORTE')");
    Desce({"Vendedor", "Movimento Financeiro"});
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql("update vendedor set nome='CARLOS LIMA' where nome='CARLOS'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("CARLOS"), {"CARLOS", "CARLOS LIMA"});
    // This list tells the branch that CARLOS is now CARLOS LIMA, so the name is free there when
    // the new seller C2 takes it on the following day.
    Desce({"Vendedor", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (9,'C2','CARLOS','NORTE',now())");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("CARLOS"), "CARLOS");
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values "
        "(1,'ACME','NORTE','CARLOS',now())");
    Sql(
        {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
         "(7,'NORTE','5','CARLOS','C',curdate(),now())"});
    Sobe();
    EXPECT_THAT(Linhas(vendedores), ElementsAre("CARLOS", "CARLOS")) << "at the head office";
    // The list removes C2 from the branch's registry, and CARLOS then names nobody in it. The
    // client and the commission must keep the name all the same, rather than pass to CARLOS LIMA,
    // whose former name it is.
    robo.Ok("[C2] saiu com a lista da Matriz, que não a tem");
    Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas(vendedores), ElementsAre("CARLOS", "CARLOS")) << "at the branch";
    FixaRelogio(HojeDoTeste + 3, {9, 0, 0});
    Entra("MATRIZ");
    // The head office registers him with id 3, while the branch had him as 9. Nickname, name and
    // company are what the two records share.
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (3,'C2','CARLOS','NORTE',now())");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("CARLOS"), "CARLOS");
    Sobe();
    EXPECT_THAT(Linhas(vendedores), ElementsAre("CARLOS", "CARLOS")) << "at the head office, the next evening";
    Desce({"Cliente", "Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas(vendedores), ElementsAre("CARLOS", "CARLOS")) << "at the branch, the next evening";
}

/// The head office registered her with a password, and still has it. Her rights had stayed at the branch.
TEST_F(EquipeNaTroca, NoListGivesBackThePasswordThatABranchTookAway) {
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values (2,'BIA','BIA REIS','NORTE','y')");
    Desce({"Vendedor", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    // The clock has moved on a day, so the password is taken away after the list that brought it.
    // The next list still has "y", and an empty password at the branch must not be taken for one
    // that was never set.
    Sql("update vendedor set direitosenha=null where apelido='BIA'");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select direitosenha from vendedor where apelido='BIA'"), "");
}

/// The head office's first branch. Its folder was copied with the owner, who works at both, and the branch's manager.
class CopiaNaTroca : public Troca {
protected:
    // The rows agree down to recno and time of registration, as in a copied folder. Both women
    // have the right at the branch, so LIA can still administer it when a list leaves ANA out.
    CopiaNaTroca() {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from vendedor");
            Sql("insert into vendedor (recno,id_vendedor,apelido,nome,empresa,direitosenha,inclusao,percentual,pix) "
                "values (1,1,'ANA','ANA REIS','MATRIZ','x','2024-03-01 08:00',null,null),"
                "(2,2,'LIA','LIA DIAS','NORTE','x','2024-03-01 08:05',5,'lia@x')");
            Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
                "(9,'MATRIZ','2','D',curdate(),now())");
        }
        Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T'),"
            "(2,'utilitariodireitos','T')");
        LancaNosDois();
    }
};

/// The manager registered her before she chose the branch in the settings, and asked the head office to do so too.
TEST_F(CopiaNaTroca, WhomABranchRegisteredBeforeItWasConfiguredKeepsHerAccessAndRecord) {
    Entra("NORTE");
    Sql("insert into vendedor (recno,id_vendedor,apelido,nome,empresa,direitosenha,pix,inclusao) values "
        "(3,3,'BIA','BIA LIMA','NORTE','dela','bia@x','2024-03-02 09:00')");
    // The opening of the branch is noted after BIA was registered. Like the copied records she is
    // older than the opening, yet she was never in the copy.
    AnotaAbertura("NORTE");
    Entra("MATRIZ");
    // The head office's record has the same recno, id and names, but was typed two hours after the
    // branch's. That gap must not make her a new person, or she would lose her password and her
    // pix.
    Sql("insert into vendedor (recno,id_vendedor,apelido,nome,empresa,inclusao) values "
        "(3,3,'BIA','BIA LIMA','NORTE','2024-03-02 11:00')");
    robo.Tolera("[ANA]");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select direitosenha,pix from vendedor where apelido='BIA'"), ElementsAre("dela|bia@x"));
}

// ANA belongs to the company MATRIZ, so the list for NORTE does not have her. It can be taken
// because LIA has the right too, but the owner's way in is gone and the branch has to be told.
TEST_F(CopiaNaTroca, ABranchHearsThatTheOwnerCannotEnterAnyMore) {
    Entra("NORTE");
    AnotaAbertura("NORTE");
    robo.Ok("[ANA] saiu com a lista da Matriz");
    Desce({"Vendedor", "Movimento Financeiro"});
}

/// The branch hired her, and the head office registers her under her full name. Before the list of staff goes, it
/// corrects the phone of one of her clients, and one of her commissions.
TEST_F(Troca, ANewSellerKeepsWhatTheHeadOfficeCorrectsBeforeItsFirstListWithHer) {
    Sql("delete from vendedor");
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa,inclusao) values "
        "(1,null,'LIA','LIA COSTA','NORTE','2024-03-04 09:00')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values "
        "(1,'ADA','NORTE','LIA COSTA','2024-03-04 10:00'),(2,'BETO','NORTE','LIA COSTA','2024-03-04 10:00')");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datahoraatualizado) values (1,1,'NORTE','5','LIA COSTA','C1','2024-03-04',50,'2024-03-04 10:00'),"
        "(2,2,'NORTE','5','LIA COSTA','C2','2024-03-04',50,'2024-03-04 10:00')");
    // The first night brings both clients and both commissions to the head office under LIA COSTA,
    // a name that its registry does not have yet.
    Noite(4);
    FixaRelogio({2024, 3, 5}, {10, 0, 0});
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'LIA','LIA COSTA PINTO','NORTE')");
    // The head office registers her as LIA COSTA PINTO, but corrects ADA and C1 while they still
    // bear the shorter name. Its versions are newer, and must not come back to the branch as the
    // records of a stranger.
    Sql("update cliente set celular='71966661111',atualizado='2024-03-05 10:00' where fantasia='ADA'");
    Sql({"update recpag set valorprevisto=60,? where documento='C1'", MomentoDaAlteracao});
    for (const int dia : {5, 6}) Noite(dia, {"Cliente", "Vendedor", "Movimento Financeiro"});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select distinct vendedor from cliente"), ElementsAre("LIA COSTA PINTO")) << onde;
    }
    // The titles are read at the end entered last, the branch. C1 has the corrected 60 and C2 the
    // former 50, so the correction came along with the new name.
    EXPECT_THAT(Linhas("select cliente,valorprevisto from recpag order by documento"),
                ElementsAre("LIA COSTA PINTO|60", "LIA COSTA PINTO|50"));
}

/// JOAO sells at the head office, and has never logged in anywhere.
TEST_F(CopiaNaTroca, ABranchIsNotToldToRegisterTheHeadOfficesSellersWhoHaveNoPassword) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // JOAO is in the copied registry of both ends, without a password and in the head office's
        // company. The list leaves him out like ANA, but nothing is lost by it, so a notice about
        // [ANA] is the only one tolerated.
        Sql("insert into vendedor (recno,id_vendedor,apelido,nome,empresa,inclusao) values "
            "(3,3,'JOAO','JOAO SA','MATRIZ','2024-03-01 08:10')");
    }
    AnotaAbertura("NORTE");
    robo.Tolera("[ANA]");
    Desce({"Vendedor", "Movimento Financeiro"});
}

/// He sells for both, so the branch registered him in the head office's company. He never logs in.
TEST_F(EquipeNaTroca, ABranchHearsThatAListTakesAwayASellerWithoutAPasswordWhomItRegisteredItself) {
    Desce({"Vendedor", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    // Unlike a seller who came with a copied folder, PEDRO is registered a day after the first
    // list. The head office has never had him, so here the notice is due even without a password.
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values "
        "(2,'PEDRO','PEDRO LIMA','MATRIZ',now())");
    Sobe();
    robo.Ok("[PEDRO] saiu com a lista da Matriz, que não a tem");
    Desce({"Vendedor", "Movimento Financeiro"});
}

/// The branch hires a second ANA. The registry refuses two, so both ends call the first one ANA LIMA on that day, and
/// the head office registers the new one on the next.
TEST_F(EquipeNaTroca, AFormerSellerGetsNoClientOfTheNewOneWhoHasHerName) {
    const auto chamaAnaLima = [] {
        Sql("update vendedor set nome='ANA LIMA' where nome='ANA'");
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ANA"), {"ANA", "ANA LIMA"});
    };
    const auto cadastraANova = [] {
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (3,'ANAC','ANA','NORTE',now())");
        AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("ANA"), "ANA");
    };
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'ANA','ANA','NORTE')");
    Noite(4, {"Cliente", "Vendedor", "Movimento Financeiro"});
    // On 5 March the branch renames the first ANA at 9:00 and registers the second at 9:10, and
    // the head office renames the first at 11:00. That last change is newer than ACME's seller,
    // yet must not turn her into ANA LIMA.
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    chamaAnaLima();
    FixaRelogio({2024, 3, 5}, {9, 10, 0});
    cadastraANova();
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values (1,'ACME','NORTE','ANA',now())");
    FixaRelogio({2024, 3, 5}, {11, 0, 0});
    Entra("MATRIZ");
    chamaAnaLima();
    Noite(5);
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    Entra("MATRIZ");
    cadastraANova();
    // The list goes on two nights, with the new ANA registered at both ends by then. The second
    // night shows that the result stays and was not a passing state.
    for (const int dia : {6, 7}) Noite(dia, {"Cliente", "Vendedor", "Movimento Financeiro"});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_EQ(Valor("select vendedor from cliente"), "ANA") << onde;
    }
}

/// She married. The branch's clerk changed her name, the list of the staff took that back, and so the head office
/// changed it, too. The list goes again a week later.
TEST_F(EquipeNaTroca, ASalaryIsStillHersAfterBothEndsGaveHerTheSameNewName) {
    // The same rename is made at the two ends on different days, first at the branch and a day
    // later at the head office. In between, the list takes back the branch's.
    const auto casa = [] {
        Sql("update vendedor set nome='ROSA LIMA' where nome='ROSA DIAS'");
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA DIAS"), {"ROSA DIAS", "ROSA LIMA"});
    };
    const QStringList lista{"Cliente", "Vendedor", "Movimento Financeiro"}, semLista{"Cliente", "Movimento Financeiro"};
    const TSql deQuem = "select documento,cliente from recpag where cliente<>'' order by documento";
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'ROSA','ROSA DIAS','NORTE')");
    // A salary has tipo '1' and a commission tipo '5'. Both have her name in cliente, and they are
    // checked apart because the two kinds must follow her alike.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
        "values (8,8,'NORTE','1','ROSA DIAS','SALARIO','2024-03-02',now()),"
        "(9,9,'NORTE','5','ROSA DIAS','COMISSAO','2024-03-02',now())");
    Noite(4, lista);
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    casa();
    Noite(5, lista);
    EXPECT_THAT(Linhas(deQuem), ElementsAre("COMISSAO|ROSA DIAS", "SALARIO|ROSA DIAS")) << "the name of the list";
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    Entra("MATRIZ");
    casa();
    EXPECT_THAT(Linhas(deQuem), ElementsAre("COMISSAO|ROSA LIMA", "SALARIO|ROSA LIMA")) << "before the exchange";
    // The list goes on the 13th alone. The nights before it rely on the noted renames, among them
    // the branch's one that was undone, and the 14th shows whether the list upset anything.
    for (const int dia : {6, 7, 8, 13, 14}) {
        Noite(dia, dia == 13 ? lista : semLista);
        // Read before the Entra, while the test is still at the branch. It serves the failure
        // message, where the names of both ends stand side by side.
        const QStringList naFilial = Linhas(deQuem);
        Entra("MATRIZ");
        EXPECT_THAT(Linhas(deQuem), ElementsAre("COMISSAO|ROSA LIMA", "SALARIO|ROSA LIMA"))
            << "at the head office on day " << dia << "; the branch has " << naFilial.join(", ").toStdString();
    }
}

/// A client refers others, and a seller buys. One end completes their names as such.
TEST_F(EquipeNaTroca, WhoeverIsPaidIsNotTakenForTheClientOfThatName) {
    int dia = 4;
    for (const QString quem : {"MATRIZ", "NORTE"}) {
        // Each turn starts from scratch, with the noted renames deleted too, or the first turn's
        // would act in the second. The fixed recno 99 makes the replace overwrite the seller's row
        // instead of adding another.
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            GaranteTabela("indica");
            for (const char* tabela : {"cliente", "recpag", "renome", "indica"})
                Sql({"delete from ?", Identificador(QString(tabela))});
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                "(1,1,'DORA','NORTE','2024-03-01'),(2,2,'ROSA','NORTE','2024-03-01')");
            Sql("insert into indica (indicacao) values ('DORA')");
            Sql("replace into vendedor (recno,id_vendedor,apelido,nome,empresa) values (99,2,'RO','ROSA','NORTE')");
        }
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        Entra(quem);
        // DORA is renamed only as a referrer and ROSA only as a seller. The clients of the same
        // names keep theirs, so a translation that went by the name alone would change their
        // titles as well.
        PropagaRenome(TcDb->Rede, TitulosDoIndicador("DORA"), {"DORA", "DORA REIS"});
        Sql("update indica set indicacao='DORA REIS'");
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA"), {"ROSA", "ROSA DIAS"});
        Sql("update vendedor set nome='ROSA DIAS' where apelido='RO'");
        for (const auto& [id, onde] : {std::pair(10, "MATRIZ"), {20, "NORTE"}}) {
            Entra(onde);
            // Each end posts four titles, 11 to 14 at the head office and 21 to 24 at the branch:
            // 1 for the referrer, 2 for the seller, 3 for the client DORA. The fourth has the tipo
            // of the paid ones, but is linked to the third through id_origem, for instance 14 to
            // 13, and so belongs to the client.
            Sql(
                {"insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,cliente,documento,datadocumento,"
                 "datahoraatualizado) select ?+n,if(n=4,?+3,null),if(n=4,'T',null),'NORTE',if(n=3,'2','1'),quem,?+n,"
                 "curdate(),now() from (select 1 n,indicacao quem from indica union all select 2,nome from vendedor "
                 "where apelido='RO' union all select 3,'DORA' union all select 4,'DORA') t",
                 id, id, id});
        }
        for (int noite = 0; noite < 2; ++noite) Noite(dia++);
        for (const QString onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            const QString dora = onde == quem ? "DORA REIS" : "DORA", rosa = onde == quem ? "ROSA DIAS" : "ROSA";
            // The remainder by ten joins the titles of both ends, 11 with 21 and so on, hence the
            // count of two. The names of 1 and 2 depend on whether this end made the change, while
            // 3 and 4 stay DORA at both.
            EXPECT_THAT(Linhas("select documento%10,group_concat(distinct cliente),count(*) from recpag group by 1"),
                        ElementsAre("1|" + dora + "|2", "2|" + rosa + "|2", "3|DORA|2", "4|DORA|2"))
                << qPrintable(onde) << ", after a change at " << qPrintable(quem);
        }
    }
}

/// The branch hired her, and the head office registers her under her full name. On the morning after its first list
/// with her it pays the salary and the commissions that the branch had posted.
TEST_F(EquipeNaTroca, WhatTheHeadOfficePaysANewSellerOnTheDayAfterItsFirstListWithHerIsHers) {
    const QStringList lista{"Cliente", "Vendedor", "Movimento Financeiro"}, semLista{"Cliente", "Movimento Financeiro"};
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha,inclusao) values "
        "(2,'BIA','BIA REIS','NORTE','dela',now())");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("BIA REIS"), "BIA REIS");
    // Of two titles that differ in their names alone, either may stay.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datahoraatualizado) select 10+seq,10+seq,'NORTE',if(seq>8,'5','1'),'BIA REIS',seq,curdate(),90,now() from "
        "seq_1_to_16");
    // Without the staff list, sixteen titles go up under BIA REIS: 1 to 8 are salaries and 9 to 16
    // commissions. The head office registers her under the longer name on the next day.
    Noite(4, semLista);
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values "
        "(2,'BIA','BIA REIS LIMA','NORTE',now())");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("BIA REIS LIMA"), "BIA REIS LIMA");
    Noite(5, lista);
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    Entra("MATRIZ");
    // Paying turns '5' into '6' and '1' into '3'. The filter still finds the short name on the
    // morning of the 6th, so the paid titles go down under it, to a branch that has her as BIA
    // REIS LIMA since the list.
    Sql({"update recpag set tipo=if(tipo='5','6','3'),datapagamento=curdate(),valorreal=90,? where cliente='BIA REIS'",
         MomentoDaAlteracao});
    for (const int dia : {6, 7, 8, 12, 13}) Noite(dia, dia == 12 ? lista : semLista);
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        // Eight of each kind under the full name at both ends means that no title was doubled,
        // lost or left unpaid. Grouping by type and name would show any stray one as a row of its
        // own.
        EXPECT_THAT(Linhas("select tipo,cliente,count(*) from recpag where cliente<>'' group by 1,2"),
                    UnorderedElementsAre("3|BIA REIS LIMA|8", "6|BIA REIS LIMA|8"))
            << onde;
    }
}

/// The head office shortens her name, and a week later the branch hires another ANA. The list of the staff goes once a
/// month.
TEST_F(EquipeNaTroca, EachSellersPayStaysHersWhereABranchHiresOneOfTheNewNameOfAnother) {
    const TSql deQuem = "select tipo,cliente,count(*) from recpag where cliente<>'' group by 1,2";
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values "
        "(2,'A1','ANA LIMA','NORTE','2024-03-04 09:00')");
    Noite(4, {"Cliente", "Vendedor", "Movimento Financeiro"});
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update vendedor set nome='ANA' where nome='ANA LIMA'");
    // The head office's new name, ANA, does not get to the branch before the next list. When the
    // branch then hires an ANA, the same name means seller 2 at one end and seller 3 at the other.
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ANA LIMA"), {"ANA LIMA", "ANA"});
    Noite(5);
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,inclusao) values (3,'A2','ANA','NORTE',now())");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoVendedor("ANA"), "ANA");
    // Of two titles that differ in their names alone, either may stay.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
        "select 10+seq,10+seq,'NORTE',if(seq%2,'5','1'),if(seq>16,'ANA','ANA LIMA'),seq,curdate(),now() from "
        "seq_1_to_32");
    // The branch may be told that a name came changed, and then the exact division below is not
    // demanded. Without such a notice, 32 titles split by parity and by half must give eight for
    // each name and type.
    robo.Tolera("[ANA");
    for (const int dia : {12, 13}) Noite(dia);
    if (!robo.Vistas().join(' ').contains("[ANA"))
        EXPECT_THAT(Linhas(deQuem), UnorderedElementsAre("1|ANA|8", "1|ANA LIMA|8", "5|ANA|8", "5|ANA LIMA|8"));
}

/// The branch's manager agreed on 8% with her seller. The head office's list still has 5%.
TEST_F(EquipeNaTroca, ABranchHearsThatAListTakesBackTheCommissionThatItTyped) {
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,percentual) values (2,'JOAO','JOAO SILVA','NORTE',5)");
    Desce({"Vendedor", "Movimento Financeiro"});
    Sql("update vendedor set percentual=8 where apelido='JOAO'");
    robo.Ok("A comissão de [JOAO] aqui era 8, e na lista da Matriz é 5");
    // The first list sets the branch back to 5, so on the second one the two ends agree and there
    // is nothing more to tell. The one notice given to robo has to do for both.
    for (int vez = 0; vez < 2; ++vez) Desce({"Vendedor", "Movimento Financeiro"});
}

/// The head office had registered her with a password. She left the branch, whose manager deleted her.
TEST_F(EquipeNaTroca, NoListLetsAColleagueInAgainWhomTheBranchDeleted) {
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
        "(2,'LIA','LIA COSTA','NORTE','dela')");
    Desce({"Vendedor", "Movimento Financeiro"});
    const TSql lia = "select direitosenha from vendedor where apelido='LIA'";
    EXPECT_EQ(Valor(lia), "dela");
    // This has to come before the delete, since it takes the whole row of the person who leaves.
    // The next list still has her with a password and finds in that note that the branch let her
    // go.
    AnotaFuncionarioExcluido(LeSql("select * from vendedor where apelido='LIA'").Primeira());
    Sql("delete from vendedor where apelido='LIA'");
    robo.Ok("sem senha: LIA");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor(lia), "");
    // The password that the branch gives her afterwards is a decision newer than the deletion, so
    // the next list must not clear it again.
    Sql("update vendedor set direitosenha='nova' where apelido='LIA'");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor(lia), "nova");
}

/// As above, but the branch knows her by no identity, as before the first list since an upgrade. Or it is the head
/// office that knows none.
TEST_F(EquipeNaTroca, NoListLetsAColleagueInAgainWhomTheBranchDeletedBeforeBothKnewHerIdentity) {
    // EVA is deleted before any list has given the branch an identity for her. RUI gets one from a
    // list first, and then comes in a package from which the identities were removed. Nickname and
    // name are what is left to match them by.
    for (const QString quem : {"EVA", "RUI"}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql(
                {"insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa,direitosenha) values "
                 "(?,null,?,?,'NORTE','dela')",
                 quem == "EVA" ? 4 : 5, quem, quem + " COSTA"});
        }
        if (quem == "RUI") Desce({"Vendedor", "Movimento Financeiro"});
        AnotaFuncionarioExcluido(LeSql({"select * from vendedor where apelido=?", quem}).Primeira());
        Sql({"delete from vendedor where apelido=?", quem});
        // Earlier or further notices about the same person are tolerated. The one that must come
        // is the one that says whom the list brings without a password.
        robo.Tolera("[" + quem + "]");
        EnviaDaMatriz({"Vendedor", "Movimento Financeiro"});
        if (quem == "RUI") TiraAsIdentidades("Matriz.zip");
        robo.Ok("sem senha: " + quem);
        RecebeNoNorte();
        EXPECT_EQ(Valor({"select direitosenha from vendedor where apelido=?", quem}), "") << quem.toStdString();
    }
}

/// The head office had dismissed him. A week later the branch took him back, and its manager took the dismissal off.
TEST_F(EquipeNaTroca, ABranchHearsThatAListDismissesSomebodyWhomItTookBack) {
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'BETO','BETO LIMA','NORTE')");
    const QStringList lista{"Cliente", "Vendedor", "Movimento Financeiro"};
    Noite(4, lista);
    Sql("update vendedor set direitosenha='dele' where apelido='BETO'");
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update vendedor set demissao=curdate() where apelido='BETO'");
    const char* aviso = "[BETO] tem demissão na Matriz, e não entra mais aqui";
    robo.Tolera(aviso);
    Noite(5, lista);
    const TSql demissao = "select demissao from vendedor where apelido='BETO'";
    EXPECT_EQ(Valor(demissao), "05/03/2024");
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    // The branch's change is a week newer than the head office's dismissal, but the head office
    // still has that dismissal and its list brings it back. The branch cannot prevent this, so it
    // has to hear of it each time.
    Sql("update vendedor set demissao=null,admissao=curdate() where apelido='BETO'");
    Noite(12, lista);
    // One notice on the 5th and one on the 12th. A notice that came only for a dismissal seen for
    // the first time would make it one.
    EXPECT_EQ(robo.Vistas().filter(aviso).size(), 2);
}

/// Her manager agreed on half days with her, and she began a week later than the head office typed. By either her time
/// sheet owes other hours.
TEST_F(EquipeNaTroca, ABranchHearsThatAListTakesBackTheHoursAndTheAdmissionThatItTyped) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into vendedor "
            "(id_vendedor,id_pessoa,apelido,nome,empresa,registrapontoeletronico,segentradaturnoum,"
            "segsaidaturnoum,admissao) values (2,77,'ROSA','ROSA LIMA','NORTE','S','08:00','16:00','2024-03-04')");
    }
    // The branch differs in two fields, leaving at 12:00 instead of 16:00 and admission on the
    // 11th instead of the 4th. Each has a notice of its own, and on the second list both ends
    // agree again.
    Sql("update vendedor set segsaidaturnoum='12:00',admissao='2024-03-11' where apelido='ROSA'");
    robo.Ok("[ROSA]: Admissão 11/03/2024");
    robo.Ok("mudou o horário do ponto de ROSA");
    for (int vez = 0; vez < 2; ++vez) Desce({"Vendedor", "Movimento Financeiro"});
}

/// The head office typed her hours when she was hired. Her manager has her use the time clock.
TEST_F(EquipeNaTroca, NoListTakesSomebodyOffTheTimeClockThatTheHeadOfficeLeavesToTheBranch) {
    // Both records have the hours, but neither says whether she uses the time clock. The branch's
    // 'S' therefore meets a blank, which is not a refusal, and has to stay.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa,segentradaturnoum,segsaidaturnoum) "
            "values (2,77,'ROSA','ROSA LIMA','NORTE','08:00','16:00')");
    }
    Sql("update vendedor set registrapontoeletronico='S' where apelido='ROSA'");
    Desce({"Vendedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select registrapontoeletronico from vendedor where apelido='ROSA'"), "S");
}

/// The head office, which typed her hours, changes them afterwards.
TEST_F(EquipeNaTroca, NewHoursOfWhoTheBranchPutOnTheTimeClockCountFromThatDayOn) {
    // Only the Thursday column is changed, so the sheet has hours on one day of the week, and a
    // single day before the change and one after it are enough.
    const auto sai = [](const char* hora) {
        Sql({"update vendedor set quisaidaturnoum=? where apelido='ROSA'", QString(hora)});
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa,inclusao,quientradaturnoum) values "
            "(2,77,'ROSA','ROSA LIMA','NORTE','2024-03-11','08:00')");
        sai("16:00");
    }
    Sql("update vendedor set registrapontoeletronico='S' where apelido='ROSA'");
    GaranteTabela("ponto");
    // The head office does not know that she uses the clock, since the 'S' was entered at the
    // branch alone. The change from 16:00 to 14:00 must be recognised as one of clock hours all
    // the same.
    Entra("MATRIZ");
    sai("14:00");
    robo.Ok("mudou o horário do ponto de ROSA");
    for (int vez = 0; vez < 2; ++vez) Desce({"Vendedor", "Movimento Financeiro"});
    MontaArquivoPonto("ROSA", HojeDoTeste + -1, HojeDoTeste + 7);
    // The sheet runs from 14 to 22 March, and the filter drops the days without hours. That leaves
    // two Thursdays: the 14th, the day before the list, with 16:00, and the 21st with 14:00.
    EXPECT_THAT(Linhas("select data,saidaprevistaturnoum from ponto where saidaprevistaturnoum>0 order by data"),
                ElementsAre("14/03/2024|16:00:00", "21/03/2024|14:00:00"));
}

}  // namespace
}  // namespace torvic
