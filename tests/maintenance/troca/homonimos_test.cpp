/*
 * Exercises the exchange of clients and titles between a head office and its branch when two
 * people come to bear one name. A row of recpag holds its client's name as text in cliente, so a
 * rename or a namesake can hand one person's debts to another. The tests seed rows with plain SQL
 * at the end chosen with Entra, rename or pass clients on, run the exchange, and then read who
 * owns each title. A rename by hand takes several steps: the row of cliente changes, PropagaRenome
 * carries the new name to the tables that refer to it, and AnotaNomeSemCliente usually follows.
 * Answers for robo are set before the call that raises the message, and the clock is fixed where
 * the order of changes matters.
 */
#include "common/tabelas/homonimos.h"
#include "common/clientes/referencias.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

/// The head office had a client of the name of one of the branch's, and gave its own another one, as it is told to.
/// What it bills to him for the branch was asked of the branch's.
TEST_F(Troca, ANamesakeOfABranchsClientKeepsTheTitlesOfHisNewName) {
    // Both rows get id_cliente 1, the name ANA and the same stamp, so only the cpf and the company
    // tell the two people apart.
    const auto cadastra = [](const char* cpf, const char* empresa) {
        Sql({"insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values (1,'ANA',?,?,'2024-03-01')",
             QString(cpf), QString(empresa)});
    };
    // The company is fixed to NORTE, whichever end enters the title. The number serves as
    // id_titulo, id_recpag and documento, so lanca(1, "ANA") makes title 1 with document 1.
    const auto lanca = [](int titulo, const char* cliente) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,?,'NORTE','2',?,?,'2024-03-02')",
             titulo, titulo, QString(cliente), titulo});
    };
    cadastra("390.533.447-05", "MATRIZ");
    Entra("NORTE");
    cadastra("111.444.777-35", "NORTE");
    lanca(1, "ANA");
    EnviaDaFilial();
    robo.Ok("Ficaram os dois: dê outro nome a um deles");
    RecebeNaMatriz({"NORTE"});
    // Both clients are still called ANA here, so the rename is limited to the companies of the
    // head office's one. Without that limit title 1, which belongs to the branch's client, would
    // become ANA LIMA too. The limit is asked for with the old name, before the row of cliente
    // changes.
    PropagaRenome(
        TcDb->Rede, ReferenciasAoCliente("ANA"),
        {.Antigo = "ANA", .Novo = "ANA LIMA", .Empresas = EmpresasDoHomonimo("cliente", "fantasia", "ANA", "MATRIZ")});
    Sql("update cliente set fantasia='ANA LIMA',atualizado=now() where empresa='MATRIZ'");
    // Titles 2 to 5 are entered at the head office for NORTE, under the new name. The branch has
    // its own ANA and no ANA LIMA of its own making, which is why four of them must arrive
    // unchanged beside title 1.
    for (int titulo = 2; titulo < 6; ++titulo) lanca(titulo, "ANA LIMA");
    Desce({"Movimento Financeiro"});
    // ElementsAre compares by position, so the order by id_titulo is needed: the first name is
    // that of title 1.
    const auto donos = [] { return Linhas("select cliente from recpag order by id_titulo"); };
    EXPECT_THAT(donos(), ElementsAre("ANA", "ANA LIMA", "ANA LIMA", "ANA LIMA", "ANA LIMA"));
    // The way back up must not fold the two names into one either, hence the same five owners
    // again.
    Sobe();
    EXPECT_THAT(donos(), ElementsAre("ANA", "ANA LIMA", "ANA LIMA", "ANA LIMA", "ANA LIMA"));
}

/// To the branch all clients of the folder that it was opened in are the head office's, whom its list leaves out. Those
/// from before there were identities have negative ones.
TEST_F(Troca, ANewClientDoesNotGetTheDebtsOfAnotherCompanysWhoHadHisName) {
    const auto cobra = [](int titulo, const char* documento) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2','JOAO',?,'2024-03-02',now())",
             titulo, titulo, QString(documento)});
    };
    // The document says for whom the title was meant: VELHO for the first client, NOVO for the one
    // registered later under his name, and DEPOIS for the first one again, billed by the head
    // office after the rename.
    const auto donos = [] { return Linhas("select documento,cliente from recpag order by id_titulo"); };
    for (const int identidade : {7, -7}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            // The second identity runs over the same ids and title numbers, so rows of the first
            // pass would turn up in donos(). Clearing renome also keeps the first pass's renames
            // out of the second.
            for (const char* tabela : {"cliente", "recpag", "renome"}) Sql({"delete from ?", Identificador(tabela)});
            Sql(
                {"insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                 "(1,?,'JOAO','MATRIZ','2024-03-01')",
                 identidade});
            cobra(1, "VELHO");
        }
        // The loop ended at NORTE, so this happens at the branch, where he is the only client yet
        // and no condition is needed. The whole rename has to be over before the second JOAO is
        // inserted, or he and his title would be renamed as well.
        Sql("update cliente set fantasia='JOAO SILVA',atualizado=now()");
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOAO"), {"JOAO", "JOAO SILVA"});
        AnotaNomeSemCliente("JOAO");
        Sql("insert into cliente (id_cliente,fantasia,empresa,atualizado) values (2,'JOAO','NORTE',now())");
        cobra(2, "NOVO");
        Entra("MATRIZ");
        // The head office has not heard of the rename and still writes JOAO, meaning the first
        // client. The branch has another JOAO by now and must turn this title into JOAO SILVA,
        // while its own title 2 stays as it is.
        cobra(3, "DEPOIS");
        // Only titles go down, so the branch has to settle whose they are without a fresh list of
        // clients.
        Desce({"Movimento Financeiro"});
        EXPECT_THAT(donos(), ElementsAre("VELHO|JOAO SILVA", "NOVO|JOAO", "DEPOIS|JOAO SILVA")) << identidade;
        EnviaDaFilial();
        robo.Ok("A que veio agora entrou como [JOAO 2]");
        RecebeNaMatriz({"NORTE"});
        // The head office goes on calling its own client JOAO, whatever the branch calls him. So
        // one debtor has a different name at either end, and what must agree is who he is, not the
        // text.
        EXPECT_THAT(donos(), ElementsAre("VELHO|JOAO", "NOVO|JOAO 2", "DEPOIS|JOAO")) << identidade;
        Desce({"Cliente", "Movimento Financeiro"});
        // The list of clients does not undo the branch's JOAO SILVA, but it does bring back the
        // name JOAO 2 that the head office gave to the newcomer.
        EXPECT_THAT(donos(), ElementsAre("VELHO|JOAO SILVA", "NOVO|JOAO 2", "DEPOIS|JOAO SILVA")) << identidade;
    }
}

/// The head office bills one of its own for the branch, which had just registered somebody of his name, or given it to
/// a client: the branch's titles under it would all be that one's.
TEST_F(Troca, ANamesakeDoesNotGetTheDebtsOfWhomAnotherCompanyBills) {
    const auto cadastra = [](const char* nome, const char* cpf, const char* empresa) {
        Sql({"insert into cliente (fantasia,cpf,empresa,atualizado) values (?,?,?,now())", QString(nome), QString(cpf),
             QString(empresa)});
    };
    // The document holds the debtor's cpf, since the name JOSE is the same for both and may be
    // changed by the exchange. The checks then compare it with the cpf of the client that the
    // title leads to.
    const auto cobra = [](int titulo, const char* cpf) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2','JOSE',?,'2024-03-02',now())",
             titulo, titulo, QString(cpf)});
    };
    robo.Tolera("dê a ela um nome que a distinga");
    // With novo the branch registers a JOSE of its own; otherwise its client ELI, whom both ends
    // know already, takes that name.
    for (const bool novo : {true, false}) {
        for (const bool primeiroDaMatriz : {true, false}) {
            EsvaziaOsDois("cliente recpag renome");
            // ELI is registered and sent down the day before, so both ends know her before the
            // changes of the 15th.
            FixaRelogio({2024, 3, 14}, {9, 0, 0});
            cadastra("ELI", "111.444.777-35", "NORTE");
            Desce({"Cliente"});

            FixaRelogio({2024, 3, 15}, {9, 0, 0});
            if (novo) {
                cadastra("JOSE", "390.533.447-05", "NORTE");
            } else {
                Sql("update cliente set fantasia='JOSE',atualizado=now()");
                PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ELI"), {"ELI", "JOSE"});
                AnotaNomeSemCliente("ELI");
            }
            // The debtor of title 1 is the new JOSE in one case and the former ELI in the other,
            // and the cpf follows that choice.
            cobra(1, novo ? "390.533.447-05" : "111.444.777-35");
            Entra("MATRIZ");
            cadastra("JOSE", "529.982.247-25", "MATRIZ");
            cobra(2, "529.982.247-25");
            for (int vez = 0; vez < 3; ++vez) {
                FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
                // The two directions alternate. With primeiroDaMatriz the three turns are down,
                // up, down; without it they are up, down, up. The third turn repeats the first one
                // after both ends have heard of each other, and the clock moves on an hour each
                // time.
                if ((vez % 2 == 0) == primeiroDaMatriz) {
                    Desce({"Cliente", "Movimento Financeiro"});
                } else {
                    Sobe();
                }
            }
            for (const char* onde : {"MATRIZ", "NORTE"}) {
                Entra(onde);
                // Names are left out because the test asks only that each title lead to its own
                // debtor. A title without a client would drop out of the join, and one that
                // matched both would come twice, so either mistake fails the comparison.
                EXPECT_THAT(
                    Linhas({"select t.documento,cliente.cpf from recpag t join cliente on ?", SeuCliente("t")}),
                    UnorderedElementsAre(novo ? "390.533.447-05|390.533.447-05" : "111.444.777-35|111.444.777-35",
                                         "529.982.247-25|529.982.247-25"))
                    << onde << ' ' << novo << primeiroDaMatriz;
            }
        }
    }
}

/// Two companies came to have a client of one name, and the branch had billed both. The head office had heard of that,
/// or not yet.
TEST_F(Troca, ABranchsTitlesStayWithTheirClientWhoGotTheNameOfAnotherOne) {
    robo.Tolera("dê a ela um nome que a distinga");
    // The two cases differ in whether the branch's titles reach the head office before the two
    // clients get one name, or only afterwards.
    for (const bool jaSabia : {false, true}) {
        EsvaziaOsDois("cliente recpag renome");
        FixaRelogio({2024, 3, 15}, {9, 0, 0});
        // Neither BIA nor LIA belongs to NORTE, though NORTE bills both, so the company of a title
        // cannot tell which of the two is meant once they share a name.
        Sql("insert into cliente (fantasia,cpf,empresa,atualizado) values "
            "('BIA','111.444.777-35','MATRIZ','2024-03-01'),"
            "('LIA','390.533.447-05','SUL','2024-03-01'),('EVA','529.982.247-25','NORTE','2024-03-01')");
        Desce({"Cliente"});
        // The document keeps the name that the client had when billed, so the owner can be
        // recognised after both are called PIA.
        Sql("insert into recpag (empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "('NORTE','2','BIA','BIA','2024-03-15',now()),('NORTE','2','LIA','LIA','2024-03-15',now())");
        EnviaDaFilial();
        // When this is skipped, the titles sent above are read only after the rename and still say
        // BIA and LIA, names that no client at the head office has by then.
        if (jaSabia) RecebeNaMatriz({"NORTE"});
        Entra("MATRIZ");
        FixaRelogio({2024, 3, 15}, {10, 0, 0});
        // Both end up as PIA, one of MATRIZ and one of SUL. Each name is propagated and noted
        // separately, so that a title under BIA and one under LIA can still be followed to
        // different people.
        for (const char* nome : {"BIA", "LIA"}) {
            PropagaRenome(TcDb->Rede, ReferenciasAoCliente(nome), {nome, "PIA"});
            Sql({"update cliente set fantasia='PIA',atualizado=now() where fantasia=?", QString(nome)});
            AnotaNomeSemCliente(nome);
        }
        // The branch sends once more, an hour after the rename of which it has not heard. Its
        // titles come up with the old names although the head office already holds them under the
        // new one.
        if (jaSabia) {
            FixaRelogio({2024, 3, 15}, {11, 0, 0});
            Entra("NORTE");
            EnviaDaFilial();
        }
        RecebeNaMatriz({"NORTE"});
        Desce({"Cliente", "Movimento Financeiro"});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas({"select t.documento,cliente.cpf from recpag t join cliente on ?", SeuCliente("t")}),
                        UnorderedElementsAre("BIA|111.444.777-35", "LIA|390.533.447-05"))
                << onde << ' ' << jaSabia;
        }
    }
}

/// The branch renamed two clients to register others under their names. The head office had not heard of it, and billed
/// both.
TEST_F(Troca, AClientWhoMadeRoomForAnotherOfHisNameKeepsHisTitles) {
    const auto cadastra = [](int id, const char* nome, const char* cpf) {
        Sql(
            {"insert into cliente (id_cliente,id_pessoa,fantasia,cpf,empresa,atualizado) values "
             "(?,null,?,?,'NORTE',now())",
             id, QString(nome), QString(cpf)});
    };
    // The last argument is the name that the owner must have in the end. It goes into the
    // document, so title 1 is entered under JOSE with JOSE SILVA as its document.
    const auto cobra = [](int titulo, const char* nome, const char* dono) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2',?,?,'2024-03-02',now())",
             titulo, titulo, QString(nome), QString(dono)});
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        cadastra(1, "JOSE", "111.444.777-35");
        cadastra(2, "BIA", "");
        cobra(1, "JOSE", "JOSE SILVA");
        cobra(2, "BIA", "BIA SILVA");
    }
    Sobe();
    FixaRelogio({2024, 3, 15}, {14, 0, 0});
    // Titles 3 and 4 are entered at the head office after the exchange, under the names that the
    // branch is about to give to other people.
    cobra(3, "JOSE", "JOSE SILVA");
    cobra(4, "BIA", "BIA SILVA");
    Entra("NORTE");
    // The two old clients must have left their names before the new ones are registered under
    // them. Were the order reversed, the update by name would catch the newcomers as well.
    for (const QString nome : {"JOSE", "BIA"}) {
        Sql({"update cliente set fantasia=concat(fantasia,' SILVA'),atualizado=now() where fantasia=?", nome});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(nome), {nome, nome + " SILVA"});
        AnotaNomeSemCliente(nome);
    }
    cadastra(3, "JOSE", "390.533.447-05");
    cadastra(4, "BIA", "");
    // Titles 5 and 6 belong to the new clients and must keep the short names, while 1 to 4 move to
    // the long ones.
    cobra(5, "JOSE", "JOSE");
    cobra(6, "BIA", "BIA");
    // The first query returns just the titles whose client is not the one named in the document,
    // so a failure prints the wrong pairs. The second makes sure that the four clients stayed
    // four, with the cpf at the right one.
    const auto confere = [] {
        EXPECT_THAT(Linhas("select concat(documento,'|',cliente) from recpag where documento<>cliente"), IsEmpty())
            << "titles and their owners";
        EXPECT_THAT(Linhas("select fantasia,cpf from cliente"),
                    UnorderedElementsAre("JOSE|390.533.447-05", "JOSE SILVA|111.444.777-35", "BIA|", "BIA SILVA|"));
    };
    FixaRelogio({2024, 3, 15}, {15, 0, 0});
    Desce({"Cliente", "Movimento Financeiro"});
    confere();
    FixaRelogio({2024, 3, 15}, {16, 0, 0});
    Sobe();
    confere();
}

/// As the notice of an exchange asks, the head office gives each of two branches' namesakes a name of his own.
TEST_F(Troca, ANamesakeWhoGetsANameOfHisOwnTakesHisTitlesAlong) {
    robo.Tolera("Ficou um só cliente");
    robo.Tolera("Ficaram os dois");
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa) values (1,'JOSE','111.444.777-35','SUL'),"
            "(2,'JOSE','390.533.447-05','NORTE'),(3,'BIA','','SUL'),(4,'BIA','','NORTE')");
    }
    // The loop ended at NORTE, so only the branch has titles. The renames below run at the head
    // office, which has none, and therefore the new names in the branch's titles can come only
    // from the list of clients.
    Sql("insert into recpag (empresa,tipo,cliente) values ('NORTE','2','JOSE'),('SUL','2','JOSE'),('NORTE','2','BIA')");
    Entra("MATRIZ");
    Sql("update cliente set fantasia=concat(fantasia,' DO NORTE') where empresa='NORTE'");
    for (const QString nome : {"JOSE", "BIA"}) {
        // Empresas is given the company column as a piece of SQL and answers with a condition on
        // it. Here that spares SUL's title, which has to stay with SUL's JOSE.
        PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag"),
                      {.Antigo = nome, .Novo = nome + " DO NORTE", .Empresas = [](const TSql& empresa) {
                           return TSql{"?='NORTE'", empresa};
                       }});
    }
    Desce({"Cliente"});
    EXPECT_THAT(Linhas("select id_cliente,fantasia,empresa from cliente order by 1"),
                ElementsAre("1|JOSE|SUL", "2|JOSE DO NORTE|NORTE", "3|BIA|SUL", "4|BIA DO NORTE|NORTE"));
    EXPECT_THAT(Linhas("select cliente,empresa from recpag"),
                UnorderedElementsAre("JOSE DO NORTE|NORTE", "JOSE|SUL", "BIA DO NORTE|NORTE"));
}

/// The branch gives its own one, as the notice asks, which the head office also bills for itself.
TEST_F(Troca, ANamesakesTitlesFollowHisNewNameWhicheverCompanyBillsHim) {
    robo.Tolera("Ficaram os dois");
    Sql("insert into cliente (fantasia,empresa,cpf,atualizado) values ('JOSE','NORTE','111.444.777-35','2024-03-01'),"
        "('JOSE','SUL','390.533.447-05','2024-03-01')");
    Desce({"Cliente"});
    Sql("update cliente set fantasia='JOSE LIMA',atualizado=now() where empresa='NORTE'");
    // The branch has no titles yet, so this rename finds none to change. What matters is that the
    // list it sends next tells the head office of it.
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOSE"), {"JOSE", "JOSE LIMA"});
    EnviaDaFilial();
    Entra("MATRIZ");
    // These are entered after the branch has sent its list and before it is received, so all three
    // say JOSE when the new name arrives.
    Sql("insert into recpag (empresa,tipo,cliente) values "
        "('MATRIZ','2','JOSE'),('NORTE','2','JOSE'),('SUL','2','JOSE')");
    RecebeNaMatriz({"NORTE"});
    // SUL has a JOSE of its own and its title stays with him. MATRIZ has none, and its title
    // follows the client of NORTE, the company that sends the list.
    EXPECT_THAT(Linhas("select empresa,cliente from recpag"),
                UnorderedElementsAre("MATRIZ|JOSE LIMA", "NORTE|JOSE LIMA", "SUL|JOSE"));
}

/// That branch had not heard of it when it sent its list.
TEST_F(Troca, ANamesakeKeepsTheNameOfHisOwnAgainstAnOlderList) {
    robo.Tolera("Ficou um só cliente");
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values "
            "(1,'JOSE','111.444.777-35','SUL','2024-03-01'),(2,'JOSE','390.533.447-05','NORTE','2024-03-01'),"
            "(3,'BIA','','SUL','2024-03-01'),(4,'BIA','','NORTE','2024-03-01')");
        // The titles are made from the clients, so title n belongs to client n and its document is
        // that number: 1 and 3 are SUL's, 2 and 4 are NORTE's.
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) select "
            "id_cliente,id_cliente,empresa,'2',fantasia,id_cliente,'2024-03-02' from cliente");
    }
    // This goes in at the branch alone, where the loop ended. It is the fifth document, to show
    // that os follows the new name as recpag does.
    Sql("insert into os (empresa,numero,data,cliente) values ('NORTE','5','2024-03-02','JOSE')");
    // Titles 2 and 4 change right before the branch sends, still under JOSE and BIA, the names
    // that the head office is about to replace.
    Sql({"update recpag set historico='x',? where empresa='NORTE'", MomentoDaAlteracao});
    EnviaDaFilial();
    Entra("MATRIZ");
    // The stamp of the rename is later than the 2024-03-01 of the seeded clients, which makes the
    // branch's list the older one. The company has to limit both the update and the propagation,
    // since each old name has two bearers.
    const auto renomeia = [](const QString& antigo, const QString& empresa) {
        const QString novo = antigo + " DO " + empresa;
        Sql({"update cliente set fantasia=?,atualizado='2024-03-06' where empresa=? and fantasia=?", novo, empresa,
             antigo});
        PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag os"),
                      {.Antigo = antigo, .Novo = novo, .Empresas = [&](const TSql& coluna) {
                           return TSql{"?=?", coluna, empresa};
                       }});
        AnotaNomeSemCliente(antigo);
    };
    renomeia("JOSE", "NORTE");
    // Here both bearers give up the name, so nobody is called BIA afterwards, whereas JOSE still
    // has SUL's client.
    for (const char* empresa : {"SUL", "NORTE"}) renomeia("BIA", empresa);
    const auto confere = [](const char* quando) {
        EXPECT_THAT(Linhas("select fantasia,empresa from cliente"),
                    UnorderedElementsAre("JOSE|SUL", "JOSE DO NORTE|NORTE", "BIA DO SUL|SUL", "BIA DO NORTE|NORTE"))
            << quando;
        // The numbers 1 to 5 do not overlap between recpag and os, so the union loses no row and
        // one list shows every owner.
        EXPECT_THAT(
            Linhas("select documento,cliente from recpag union select numero,cliente from os"),
            UnorderedElementsAre("1|JOSE", "2|JOSE DO NORTE", "3|BIA DO SUL", "4|BIA DO NORTE", "5|JOSE DO NORTE"))
            << quando;
    };
    // The list was sent before the renames and is read after them. Its JOSE and BIA must neither
    // bring back the old names nor move titles 2, 4 and 5.
    RecebeNaMatriz({"NORTE"});
    confere("at the head office");
    Desce({"Cliente", "Movimento Financeiro"});
    confere("at the branch");
}

/// The branch had not heard that another one has a client and a supplier of those names. ANA buys from both.
TEST_F(Troca, AListBringsANamesakeBesideTheBranchsOwnClient) {
    // One call makes a client JOSE, a supplier LUZ and a client ANA with the next id. ANA has the
    // same cgc in both companies, while the number of JOSE and LUZ differs, so only those two are
    // different people at either end.
    const auto cadastra = [](int id, const char* empresa, const char* cnpj) {
        Sql({"insert into cliente (id_cliente,fantasia,empresa,cgc) values (?,'JOSE',?,?),(?,'ANA',?,'1')", id,
             QString(empresa), QString(cnpj), id + 1, QString(empresa)});
        Sql({"insert into fornec (id_fornecedor,fantasia,empresa,cgc) values (?,'LUZ',?,?)", id, QString(empresa),
             QString(cnpj)});
    };
    cadastra(1, "SUL", "11.222.333/0001-81");
    EnviaDaMatriz({"Cliente", "Fornecedor"});
    Entra("NORTE");
    cadastra(1, "NORTE", "11.444.777/0001-61");
    robo.Ok("[LUZ] é o nome de outra pessoa na outra instalação");
    robo.Ok("[JOSE] é o nome de um cliente de [NORTE] e de outro de [SUL]");
    RecebeNoNorte();
    // The ids clash, as both ends counted from 1, and the arrivals get the next ones: JOSE 3, ANA
    // 4 and LUZ 2. Clients may share a name when their companies differ, so both stay JOSE. Among
    // suppliers the branch's own one gives way and becomes LUZ 2.
    EXPECT_THAT(
        Linhas("select id_cliente,fantasia,empresa from cliente union all select * from (select "
               "id_fornecedor,fantasia,empresa from fornec) f"),
        UnorderedElementsAre("1|JOSE|NORTE", "2|ANA|NORTE", "3|JOSE|SUL", "4|ANA|SUL", "1|LUZ 2|NORTE", "2|LUZ|SUL"));

    // She keeps a new name that only the other one's client has in the list.
    EnviaDaFilial();
    robo.Ok("[JOSE] é o nome de um cliente");
    RecebeNaMatriz({"NORTE"});
    // SUL's ANA becomes BIA in the list, which still has NORTE's as ANA. The branch then gives its
    // own ANA the name BIA before reading it. The name alone would point to SUL's record, and the
    // branch's must not go back to ANA because of it.
    Sql("update cliente set fantasia='BIA' where fantasia='ANA' and empresa='SUL'");
    EnviaDaMatriz({"Cliente"});
    Entra("NORTE");
    Sql("update cliente set fantasia='BIA' where fantasia='ANA' and empresa='NORTE'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ANA"), {"ANA", "BIA"});
    AnotaNomeSemCliente("ANA");
    robo.Ok("[JOSE] é o nome de um cliente");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia from cliente where empresa='NORTE'"), UnorderedElementsAre("JOSE", "BIA"));
}

/// Each end registered a new client, and the branch deleted its own record when it heard of the other one.
TEST_F(Troca, AClientStaysWhoseNamesakeTheOtherEndDeleted) {
    const auto cadastra = [](const char* nome) {
        Sql({"insert into cliente (fantasia,empresa,atualizado) values (?,'NORTE',now())", QString(nome)});
    };
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    // ANA is known to both ends a day earlier and takes no part in what follows. She shows that
    // the deletion touches nobody else.
    cadastra("ANA");
    Desce({"Cliente"});
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    Entra("MATRIZ");
    cadastra("JOSE");
    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("NORTE");
    cadastra("JOSE");
    // The identity is read while the record still exists; after the delete the query would find
    // nobody. It tells the deleted JOSE from the one whom the head office registered under the
    // same name.
    AnotaNomeSemCliente("JOSE", LeSql("select id_pessoa from cliente where fantasia='JOSE'").Valor());
    Sql("delete from cliente where fantasia='JOSE'");
    Sobe();
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("ANA", "JOSE"));
    Desce({"Cliente"});
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("ANA", "JOSE"));
}

/// The branch gave two to the head office, one of them under a new name and the other with a namesake in a third
/// company. The head office gave it two of whose names the branch had just registered somebody; it had never heard of
/// one of them.
TEST_F(Troca, WhoeverPassesToAnotherCompanyIsNotTakenForANamesake) {
    robo.Tolera("[BIA] é o nome de um cliente de [");
    robo.Tolera("dê a ela um nome que a distinga");
    const auto cadastra = [](const char* nome, const char* empresa, const char* cpf) {
        Sql({"insert into cliente (fantasia,empresa,cpf,atualizado) values (?,?,?,now())", QString(nome),
             QString(empresa), QString(cpf)});
    };
    // The record is looked up first and changed by its recno, because it no longer matches the old
    // company after the update. AnotaEmpresaDosClientes is then told which one passed.
    const auto passa = [](const char* nome, const char* de, const char* para) {
        const qint64 recno =
            Valor({"select recno from cliente where fantasia=? and empresa=?", QString(nome), QString(de)})
                .toLongLong();
        Sql({"update cliente set empresa=?,atualizado=now() where recno=?", QString(para), recno});
        AnotaEmpresaDosClientes({recno});
    };
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    cadastra("JOSE", "NORTE", "111.444.777-35");
    cadastra("BIA", "NORTE", "390.533.447-05");
    cadastra("BIA", "SUL", "529.982.247-25");
    cadastra("LIA", "MATRIZ", "295.379.955-93");
    Desce({"Cliente"});

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Sql("update cliente set fantasia='JOSE SILVA' where fantasia='JOSE'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOSE"), {"JOSE", "JOSE SILVA"});
    AnotaNomeSemCliente("JOSE");
    passa("JOSE SILVA", "NORTE", "MATRIZ");
    passa("BIA", "NORTE", "MATRIZ");
    // The branch's LIA, EVA and KAI each meet a different person of that name in the same company:
    // the head office passes its LIA and EVA to NORTE, and it registers a KAI in SUL, where the
    // branch has passed its own.
    cadastra("LIA", "NORTE", "168.995.350-09");
    cadastra("EVA", "NORTE", "317.204.560-97");
    // The identities are set by hand, 1 here and 2 at the head office, so the two EVAs are
    // different people whatever numbers the inserts gave them.
    Sql("update cliente set id_pessoa=1 where fantasia='EVA'");
    cadastra("KAI", "NORTE", "100.118.785-76");
    passa("KAI", "NORTE", "SUL");
    Entra("MATRIZ");
    passa("LIA", "MATRIZ", "NORTE");
    cadastra("EVA", "MATRIZ", "468.019.235-60");
    Sql("update cliente set id_pessoa=2 where fantasia='EVA'");
    passa("EVA", "MATRIZ", "NORTE");
    cadastra("KAI", "SUL", "100.039.595-20");
    Sql("update cliente set id_pessoa=-9 where fantasia='KAI'");  // from before the offices shared identities
    // Both ends send before either receives, so the lists cross and neither takes account of the
    // other. The second round has to leave the result as it stands, without a further namesake or
    // another number after a name.
    for (int vez = 0; vez < 2; ++vez) {
        FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
        EnviaDaMatriz({"Cliente"});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNoNorte();
        RecebeNaMatriz({"NORTE"});
        // The company's own list could not tell them apart.
        EXPECT_THAT(Linhas("select fantasia,empresa from cliente group by fantasia,empresa having count(*)>1"),
                    IsEmpty());
    }
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // The cpf shows who kept the plain name. In all three clashes it is the head office's
        // person, and the one whom the branch registered gets the 2. JOSE SILVA and BIA just
        // change company, and SUL's BIA remains beside the other one.
        EXPECT_THAT(Linhas("select fantasia,empresa,cpf from cliente"),
                    UnorderedElementsAre(
                        "JOSE SILVA|MATRIZ|111.444.777-35", "BIA|MATRIZ|390.533.447-05", "BIA|SUL|529.982.247-25",
                        "LIA|NORTE|295.379.955-93", "LIA 2|NORTE|168.995.350-09", "EVA|NORTE|468.019.235-60",
                        "EVA 2|NORTE|317.204.560-97", "KAI|SUL|100.039.595-20", "KAI 2|SUL|100.118.785-76"))
            << onde;
    }
}

/// Each end registered somebody of that name, and only the lists tell whether it is the same one.
TEST_F(Troca, TitlesOfANewNamesakeWaitForTheListOfClients) {
    const auto cadastra = [](int pessoa, const char* nome, const char* cpf) {
        Sql({"insert into cliente (id_pessoa,fantasia,empresa,cpf,atualizado) values (?,?,'NORTE',?,now())", pessoa,
             QString(nome), QString(cpf)});
    };
    const auto cobra = [](int titulo, const char* nome) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2',?,?,'2024-03-02',now())",
             titulo, titulo, QString(nome), titulo});
    };
    const auto titulos = [] { return Linhas("select documento,cliente from recpag"); };
    cadastra(1, "ANA", "111.444.777-35");
    Desce({"Cliente"});
    cadastra(2, "JOSE", "390.533.447-05");
    Entra("MATRIZ");
    // ANA is the same person at both ends, so her title can come in without a list of clients.
    cobra(1, "ANA");
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(titulos(), ElementsAre("1|ANA"));
    Entra("MATRIZ");
    cadastra(3, "JOSE", "529.982.247-25");
    cobra(2, "JOSE");
    EnviaDaMatriz({"Movimento Financeiro"});
    // JOSE is person 2 at the branch and 3 at the head office. The titles alone do not say so, and
    // title 2 stays out rather than going to the branch's JOSE.
    RecebeNoNorte("um cliente com o nome de outro daqui ([JOSE])");
    EXPECT_THAT(titulos(), ElementsAre("1|ANA"));
    // With the list of clients alongside, person 3 gets the name JOSE 2 and the title that was
    // held back follows him under it.
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    robo.Ok("entrou como [JOSE 2]");
    RecebeNoNorte();
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|ANA", "2|JOSE 2"));

    // The branch registers somebody of its own under the name of one whom both ends know.
    Entra("MATRIZ");
    Sql("insert into cliente (id_pessoa,fantasia,empresa,atualizado) values (4,'LIA','MATRIZ',now())");
    Desce({"Cliente"});
    // This LIA belongs to NORTE, like the title entered next, while the one whom the head office
    // bills belongs to MATRIZ. Matching by name and company would choose the wrong one.
    cadastra(5, "LIA", "168.995.350-09");
    Entra("MATRIZ");
    cobra(3, "LIA");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte("um cliente com o nome de outro daqui ([LIA])");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    robo.Tolera("LIA");
    RecebeNoNorte();
    // The identity is compared instead of the name: title 3 must lead to person 4, whatever either
    // LIA is called by then.
    EXPECT_THAT(Linhas({"select id_pessoa from recpag t join cliente on ? where documento='3'", SeuCliente("t")}),
                ElementsAre("4"));
}

/// As of a firm that also buys here. The head office has not registered the supplier.
TEST_F(Troca, ABillDoesNotFollowTheClientOfItsSuppliersName) {
    // The rename is done once at each end, and the outcome must be the same.
    for (const QString quem : {"MATRIZ", "NORTE"}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const QString tabela : {"cliente", "fornec", "recpag", "renome"})
                Sql({"delete from ?", Identificador(tabela)});
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                "(1,1,'JOSE','NORTE','2024-03-01')");
        }
        Sql("insert into fornec (fantasia,empresa) values ('JOSE','NORTE')");
        // Titles 1 and 2 have the same name and company and differ in tipo. The first, of tipo 1,
        // is the supplier's and keeps JOSE; the second, of tipo 2, is the client's and follows
        // him.
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','JOSE','A PAGAR','2024-03-02',now()),(2,'NORTE','2','JOSE','A "
            "RECEBER','2024-03-02',now())");
        // Title 3 has tipo 1 as well, but it comes from title 2 through id_origem with vinculo T.
        // It follows the client, so tipo alone does not decide whose name a title holds.
        Sql("insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,cliente,documento,datadocumento,"
            "datahoraatualizado) values (3,2,'T','NORTE','1','JOSE','DEVOLVER','2024-03-02',now())");
        Sobe();
        Entra(quem);
        // The recno is read at the end where the rename happens, so that it is the one of that
        // end's own record.
        RenomeiaCliente({Valor("select recno from cliente").toLongLong(), 1, "JOSE", QString("NORTE")}, "JOSE LIMA");
        for (int vez = 0; vez < 2; ++vez) {
            const auto confere = [&] {
                EXPECT_THAT(Linhas("select documento,cliente from recpag order by 1"),
                            ElementsAre("A PAGAR|JOSE", "A RECEBER|JOSE LIMA", "DEVOLVER|JOSE LIMA"))
                    << qPrintable(quem);
            };
            Desce({"Cliente", "Movimento Financeiro"});
            confere();
            // The titles are stamped afresh at the branch, so that it sends them up as changed and
            // the second turn brings them down again. Neither way may pull A PAGAR over to JOSE
            // LIMA.
            Sql("update recpag set valorprevisto=valorprevisto+1,datahoraatualizado=now()");
            Sobe();
            confere();
        }
    }
}

// ANA becomes ANA LIMA, and afterwards her former name goes into clipot for somebody else. A title
// billed to ANA from then on is that person's, although both ends have learnt that ANA was
// renamed. Title 1 must follow the rename and title 2 must not, in either direction.
TEST_F(Troca, AProspectWithTheFormerNameOfAClientOwesHisOwnDebts) {
    const auto cobra = [](int titulo, const char* nome) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','2',?,?,'2024-03-02',now())",
             titulo, QString(nome), titulo});
    };
    // Titles and clients go down together, so the branch hears of the rename along with the
    // titles.
    const auto daMatriz = [&] { Desce({"Cliente", "Movimento Financeiro"}); };
    FixaRelogio({2024, 3, 11}, {9, 0, 0});
    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values (1,11,'ANA','NORTE',now())");
    cobra(1, "ANA");
    daMatriz();
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    Sql("update cliente set fantasia='ANA LIMA',atualizado=now()");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ANA"), {"ANA", "ANA LIMA"});
    daMatriz();

    Entra("MATRIZ");
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    // The name is entered in clipot at the head office a day after the rename and before title 2,
    // so there is a bearer of the name when the title goes down.
    Sql("insert into clipot (fantasia) values ('ANA')");
    cobra(2, "ANA");
    daMatriz();
    EXPECT_THAT(Linhas("select id_titulo,cliente from recpag order by 1"), ElementsAre("1|ANA LIMA", "2|ANA"));
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    // The branch changes title 2 so that it has something to send up under the old name.
    Sql("update recpag set valorprevisto=120,datahoraatualizado=now() where id_titulo=2");
    Sobe();
    // The 120 proves that the branch's change did arrive, and so that the name ANA survived the
    // way up. The coalesce shows title 1, which was given no value, as 0.
    EXPECT_THAT(Linhas("select id_titulo,cliente,coalesce(valorprevisto,0) from recpag order by 1"),
                ElementsAre("1|ANA LIMA|0", "2|ANA|120"));
}

}  // namespace
}  // namespace torvic
