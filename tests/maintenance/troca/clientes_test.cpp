/*
 * Exercises how client records, and the titles and orders that cite them, travel in packages
 * between a head office (MATRIZ) and its branches (NORTE, in one test also SUL). A test begins at
 * the head office, moves between the installations with Entra, writes rows by plain SQL under a
 * clock it sets, lets packages go up with Sobe or down with Desce, and reads the tables back.
 * Order matters: SQL acts on the installation entered last, Sobe ends at the head office, and
 * Desce and Noite end at the branch. A rename by hand takes the client's row, PropagaRenome for
 * the rows that cite him and, in most tests, AnotaNomeSemCliente for the name he leaves. Much
 * hangs on cliente.atualizado, the moment of a record. Dialogs are announced to robo beforehand,
 * with Ok or Tolera.
 */
#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/incorporacao.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

/// Two with one CNPJ are nobody's new name.
TEST_F(Troca, WhatAClientHasFollowsHisNewNameByHisCpfOrCnpj) {
    robo.Tolera("Ficou um só cliente");
    // Enters three clients: id with a CPF, and id + 1 and id + 2 under one CNPJ. Called with 20 at
    // the head office and 5 at the branch, it gives the first of them another number and another
    // name at each end, so his CPF is what they have in common.
    const auto cadastra = [](int id, const char* nome, const char* outro) {
        Sql(
            {"insert into cliente (id_cliente,fantasia,cpf,cgc,empresa) values (?,?,'111.444.777-35','','NORTE'),"
             "(?,?,'','11.222.333/0001-81','NORTE'),(?,'LOJA','','11.222.333/0001-81','NORTE')",
             id, QString(nome), id + 1, QString(outro), id + 2});
        Sql({"insert into recpag (empresa,tipo,cliente) values ('NORTE','2',?),('NORTE','2',?)", QString(nome),
             QString(outro)});
    };
    cadastra(20, "NOVA", "LOJA DOIS");
    Entra("NORTE");
    cadastra(5, "VELHA", "LOJA 2");
    // Created at the branch alone, and checked along with the titles, since a new name has to
    // reach this table too.
    Sql("create table contat (recno int primary key auto_increment, fantasia varchar(30))");
    Sql("insert into contat (fantasia) values ('VELHA'),('LOJA 2')");
    Desce({"Cliente"});
    // VELHA became NOVA in both tables because a single client has that CPF. LOJA 2 keeps its
    // name: LOJA has the same CNPJ, so the number does not tell which of the two is the head
    // office's LOJA DOIS.
    EXPECT_THAT(Linhas("select cliente from recpag union all select fantasia from contat"),
                UnorderedElementsAre("NOVA", "LOJA 2", "NOVA", "LOJA 2"));
    // The branch keeps its own number, 5 and not the head office's 20. Only the name is taken
    // over.
    EXPECT_EQ(Valor("select id_cliente from cliente where fantasia='NOVA'"), "5");

    // A bare update, without PropagaRenome: the branch's own titles still say NOVA when the
    // package is made.
    Sql("update cliente set fantasia='NOVISSIMA' where fantasia='NOVA'");
    EnviaDaFilial();
    Entra("MATRIZ");
    // Leaves the title of NOVA alone, so that a NOVA found after the package has come in would be
    // a title that did not follow its client.
    Sql("delete from recpag where cliente<>'NOVA'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select distinct cliente from recpag where cliente like 'NOV%'"), ElementsAre("NOVISSIMA"));
}

/// The other end had not heard of it, and wrote titles and orders since.
TEST_F(Troca, AClientKeepsTheNameThatHeGotLast) {
    robo.Tolera("Ficou um só cliente");
    // dia counts from 1 March: 5 gives the 6th, 7 the 8th and 9 the 10th.
    const auto renomeia = [](const char* antigo, const char* novo, int dia) {
        Sql({"update cliente set fantasia=?,atualizado='2024-03-01'+interval ? day where fantasia=?", QString(novo),
             dia, QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
    };
    // A title has a moment of its own, apart from its client's, so the later edit of a title can
    // come from one end and the later name from the other.
    const auto edita = [](int hora, const char* historico) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set historico=?,?", QString(historico), MomentoDaAlteracao});
    };
    // One line each for the client, his title and his order, in that sequence. A client or title
    // that got doubled would show as an extra line.
    const auto nomes = [] {
        return Linhas(
            "select fantasia from cliente where empresa='NORTE' union all select concat(cliente,'|',historico) from "
            "recpag union all select cliente from os");
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values "
            "(1,'JOAO','111.444.777-35','NORTE','2024-03-01'),(2,'ANA','390.533.447-05','MATRIZ','2024-03-01')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) values "
            "(1,1,'NORTE','2','JOAO','A','2024-03-02')");
    }
    // At first the branch alone has the order. The head office receives it after its own rename,
    // and must enter it under the new name.
    Sql("insert into os (empresa,numero,data,cliente) values ('NORTE','1','2024-03-02','JOAO')");
    edita(10, "x");
    // Written under the old name on 6 March, the very day that the head office's rename gets (1
    // March plus 5). Neither may undo the other: the new name and this number must both remain.
    Sql("update cliente set celular='99',atualizado='2024-03-06' where fantasia='JOAO'");
    EnviaDaFilial();
    Entra("MATRIZ");
    renomeia("JOAO", "JOAO SILVA", 5);
    // The same package comes in twice, and the second time must change nothing.
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(nomes(), ElementsAre("JOAO SILVA", "JOAO SILVA|x", "JOAO SILVA"));
        EXPECT_EQ(Valor("select celular from cliente where empresa='NORTE'"), "99");
    }
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    Entra("NORTE");
    // ANA is the head office's client, and the package names her ANA. The branch's name gives way
    // although it is dated 10 March against 1 March.
    renomeia("ANA", "ANA LIMA", 9);
    RecebeNoNorte();
    EXPECT_THAT(nomes(), ElementsAre("JOAO SILVA", "JOAO SILVA|x", "JOAO SILVA"));
    EXPECT_EQ(Valor("select fantasia from cliente where empresa='MATRIZ'"), "ANA")
        << "the head office would never hear of her new name";

    // Dated 8 March, this is later than the head office's rename of the 6th, so the JOAO SILVA
    // that the next package still brings must not replace it.
    renomeia("JOAO SILVA", "JOAO", 7);
    AnotaNomeSemCliente("JOAO SILVA");
    Entra("MATRIZ");
    // Later than the x of 10 o'clock. The title's text will come from the head office and its
    // client's name from the branch, which shows that the two are decided apart.
    edita(12, "y");
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(nomes(), ElementsAre("JOAO", "JOAO|y", "JOAO"));
    Sobe();
    EXPECT_THAT(nomes(), ElementsAre("JOAO", "JOAO|y", "JOAO"));
}

/// Only the later record stays, whosever client he is.
TEST_F(Troca, AClientWhomBothEndsCorrectedIsNamedOnce) {
    // BETO is left out of each correction, so that he shows whether a notice names somebody whom
    // nobody touched.
    const auto corrige = [this](const char* onde, int dia, int hora, const char* coluna, const char* valor) {
        Entra(onde);
        FixaRelogio({2024, 3, dia}, {hora, 0, 0});
        Sql({"update cliente set ?=?,atualizado=now() where fantasia<>'BETO'", Identificador(QString(coluna)),
             QString(valor)});
    };
    LancaNosDois();
    Sql("insert into cliente (id_cliente,fantasia,empresa,endereco) values (1,'ANA','NORTE','Rua "
        "A'),(2,'BETO','NORTE','Rua A'),"
        "(3,'CAIO','MATRIZ','Rua A')");
    // Two quiet nights first, so that both ends hold the same records before they are corrected
    // apart.
    for (const int dia : {11, 12}) Noite(dia);
    corrige("MATRIZ", 13, 10, "endereco", "Rua B");
    corrige("NORTE", 13, 11, "celular", "2");
    // The head office wrote at 10 and the branch at 11, so the branch's record stays whole, and
    // the notice tells what the one that gave way had: Rua B and no mobile number. ANA is of NORTE
    // and CAIO of MATRIZ, and both are listed.
    robo.Ok(
        "Confira o que a outra tinha:\n\n[ANA]: Endereço Rua B, Celular em branco.\n\n[CAIO]: Endereço Rua B, Celular "
        "em branco.");
    Noite(13);
    // The address was lost the night before, so it is typed again. This time one end alone
    // corrects, and no notice is announced to robo.
    corrige("MATRIZ", 14, 10, "endereco", "Rua B");
    Noite(14);
    // A limit that vanishes would stop nobody from buying on credit.
    corrige("MATRIZ", 15, 10, "limitecredito", "5000");
    corrige("NORTE", 15, 11, "bairro", "Barra");
    // Each column that differs is told, also Bairro, which was blank in the record that gives way.
    robo.Ok("[ANA]: Bairro em branco, Limite de Crédito 5.000,00.");
    Noite(15);
    // Both ends write the same value, at 10 and at 11. The moments differ but nothing is lost, so
    // no notice is announced.
    for (const char* onde : {"MATRIZ", "NORTE"}) corrige(onde, 16, *onde == 'M' ? 10 : 11, "fonecomercial", "3");
    Noite(16);
    EXPECT_THAT(Linhas("select endereco,celular from cliente where fantasia<>'BETO'"),
                ElementsAre("Rua B|2", "Rua B|2"));
}

/// An upgrade gives the records that have no moment its own, and people without an identity one of that installation.
TEST_F(Troca, ABranchThatIsUpgradedLaterTakesBackNoCorrectionOfTheHeadOffice) {
    LancaNosDois();
    // By its moment the branch's record is the later one, 14 against 10, and it has another
    // identity, -202 against -101. Neither proves a correction, so novo has to stand against
    // velho.
    for (const auto& [onde, hora, pessoa, endereco] :
         {std::tuple("MATRIZ", 10, -101, "novo"), {"NORTE", 14, -202, "velho"}}) {
        Entra(onde);
        FixaRelogio({2024, 3, 11}, {hora, 0, 0});
        Sql(
            {"insert into cliente (id_cliente,fantasia,empresa,endereco,atualizado,id_pessoa) values "
             "(1,'ANA','MATRIZ',?,now(),?)",
             QString(endereco), pessoa});
    }
    // The second day shows that what the branch took in on the 11th does not come back altered on
    // the 12th.
    for (const int dia : {11, 12}) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Sobe();
        EXPECT_EQ(Valor("select endereco from cliente where fantasia='ANA'"), "novo") << dia;
        Desce({"Cliente", "Movimento Financeiro"});
    }
}

/// Whosever client he is, and though the branch fetches the evening's package on the morning after.
TEST_F(Troca, AClientWhomBothEndsCorrectedIsNamedWhicheverOfThemHearsOfItFirst) {
    const auto corrige = [this](const char* onde, int dia, int hora, const char* coluna) {
        Entra(onde);
        FixaRelogio({2024, 3, dia}, {hora, 0, 0});
        Sql({"update cliente set ?='novo',atualizado=now()", Identificador(QString(coluna))});
    };
    // The dialogs seen add up over all the rounds, so this is a running total, and each round
    // compares it with the one before.
    const auto avisos = [this] {
        return std::ranges::count_if(robo.Vistas(), [](const QString& v) { return v.contains("nas duas instala"); });
    };
    robo.Tolera("corrigidas nas duas instalações");
    LancaNosDois();
    qsizetype antes = 0;
    // Four rounds: a client of either company, whom the branch corrects before the evening's
    // exchange or on the morning after it. In the first case the head office is the first to hold
    // both corrections, in the second the branch.
    for (const char* empresa : {"NORTE", "MATRIZ"}) {
        for (const bool deManha : {false, true}) {
            for (const char* onde : {"NORTE", "MATRIZ"}) {
                Entra(onde);
                Sql("delete from cliente");
                // Emptied along with the clients, so that a round starts with nothing left over
                // from the one before.
                Sql("delete from renome");
            }
            FixaRelogio({2024, 3, 10}, {9, 0, 0});
            Sql({"insert into cliente (id_cliente,fantasia,empresa,atualizado) values (1,'ANA',?,now())",
                 QString(empresa)});
            for (const int dia : {11, 12}) Noite(dia);
            if (!deManha) corrige("NORTE", 13, 10, "celular");
            corrige("MATRIZ", 13, 11, "endereco");
            FixaRelogio({2024, 3, 13}, {18, 0, 0});
            Sobe();
            EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
            // The package was made at 18 on the 13th and is fetched at 9 on the 14th. This
            // correction falls in between, so the head office could not have heard of it.
            if (deManha) corrige("NORTE", 14, 8, "celular");
            FixaRelogio({2024, 3, 14}, {9, 0, 0});
            RecebeNoNorte();
            Noite(14);
            // Exactly one: none would hide a lost correction, and two would tell of it twice.
            // std::exchange stores the new total in antes for the next round and returns the old
            // one. As avisos() does not read antes, it does not matter which operand is evaluated
            // first.
            EXPECT_EQ(avisos() - std::exchange(antes, avisos()), 1) << empresa << deManha;
        }
    }
}

/// The head office sends its titles each evening, and its clients once a week.
TEST_F(Troca, ABranchsRecordThatLacksACorrectionOfTheHeadOfficeIsNamed) {
    const auto corrige = [this](const char* onde, int dia, const char* coluna) {
        Entra(onde);
        FixaRelogio({2024, 3, dia}, {10, 0, 0});
        Sql({"update cliente set ?='novo',atualizado=now()", Identificador(QString(coluna))});
    };
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into cliente (id_cliente,fantasia,empresa,atualizado) values (1,'ANA','MATRIZ','2024-03-01')");
    for (const int dia : {4, 5}) Noite(dia);
    corrige("MATRIZ", 6, "endereco");
    // Only titles go down on these two evenings, so the branch does not get the address of the
    // 6th, and on the 8th corrects a record that lacks it.
    for (const int dia : {6, 7}) Noite(dia, {"Movimento Financeiro"});
    corrige("NORTE", 8, "celular");
    // The branch's record is two days later and stays. The address it never had would vanish
    // without a word, so the notice quotes it.
    robo.Ok("[ANA]: Endereço novo, Celular em branco.");
    Noite(8, {"Movimento Financeiro"});
}

/// On its first days.
TEST_F(Troca, ABranchWithNothingOfItsOwnSendsTheClientsOfOtherCompaniesThatItCorrected) {
    Configuracoes.MatrizFtp = "MATRIZ";
    // ANA is of MATRIZ and BETO of SUL, so NORTE has no client of its own here, and a package with
    // its own clients alone would take nobody up.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
            "(1,1,'ANA','MATRIZ',curdate()),(2,2,'BETO','SUL',curdate())");
    }
    Sql("update cliente set celular='novo',atualizado=now()");
    Sobe();
    EXPECT_THAT(Linhas("select celular from cliente"), ElementsAre("novo", "novo"));
}

/// Each end may call him otherwise, and the head office corrects him again on the next day.
TEST_F(Troca, ABranchsCorrectionOfTheHeadOfficesClientGoesUpWhateverItCallsHim) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into cliente (id_cliente,fantasia,empresa,atualizado) values (1,'ANA','MATRIZ','2024-03-01'),"
        "(2,'BIA','MATRIZ','2024-03-01')");
    for (const int dia : {11, 12}) Noite(dia);
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update cliente set fantasia=?,atualizado=now() where fantasia=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
        AnotaNomeSemCliente(antigo);
    };
    // One client gets a new name at the head office and the other at the branch, so neither has
    // the same name at both ends when the branch's package goes up.
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    Entra("MATRIZ");
    renomeia("ANA", "ANA LIMA");
    FixaRelogio({2024, 3, 13}, {10, 0, 0});
    Entra("NORTE");
    renomeia("BIA", "BIA REIS");
    // Written at 10 on both rows, while the head office wrote ANA LIMA at 9. For her, too, the
    // branch's record is the later one.
    Sql("update cliente set celular='novo',atualizado=now()");
    robo.Tolera("corrigidas nas duas instalações");
    Noite(13);
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 14}, {10, 0, 0});
    Sql("update cliente set endereco='novo',atualizado=now()");
    Noite(14);
    // The head office wrote last, on the 14th. Had the branch's mobile number not gone up on the
    // 13th, that later record would have come down with a blank in its place.
    EXPECT_THAT(Linhas("select endereco,celular from cliente"), ElementsAre("novo|novo", "novo|novo"));
}

/// The head office was upgraded first, from a program whose records had no date, and had corrected her that afternoon.
TEST_F(Troca, AnUpgradeMakesNoBranchsRecordTheLaterOne) {
    LancaNosDois();
    // Each end makes a record whose address is its own name, and then declares the table anew
    // after atualizado was dropped. The head office does so at 16 and the branch at 17, so the
    // moment of the upgrade alone would make the branch's record the later one.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql({"insert into cliente (fantasia,empresa,endereco) values ('ANA','MATRIZ',?)", QString(onde)});
        Sql("alter table cliente drop column atualizado");
        FixaRelogio({2024, 3, 10}, {onde[0] == 'M' ? 16 : 17, 0, 0});
        ASSERT_TRUE(DeclaraTabela("cliente"));
    }
    // Both ends are checked after each of two evenings, to catch an address that turns back only
    // at the second exchange.
    for (const int dia : {10, 11}) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Sobe();
        Desce({"Cliente", "Movimento Financeiro"});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_EQ(Valor("select endereco from cliente"), "MATRIZ") << onde << dia;
        }
    }
}

/// He got the first of them before the ends knew him by an identity, and the second before the first had come in.
TEST_F(Troca, AClientWhoIsRenamedTwiceGetsTheLastName) {
    // The clock is set first because now() dates the rename. The update needs no condition, as the
    // table holds this one client.
    const auto renomeia = [](int hora, const char* antigo, const char* novo) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update cliente set fantasia=?,atualizado=now()", QString(novo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
        AnotaNomeSemCliente(antigo);
    };
    LancaNosDois();
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,empresa,atualizado) values (1,'ANA','NORTE','2024-03-01')");
    }
    renomeia(9, "ANA", "ANA LIMA");
    // Made between the two renames, the package knows ANA LIMA but not ANA REIS, nor that ANA LIMA
    // has become a former name.
    EnviaDaMatriz({"Cliente"});
    renomeia(10, "ANA LIMA", "ANA REIS");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    RecebeNoNorte();
    // The branch goes through the middle name, which is all that this package can tell. The next
    // one has to lead on from ANA LIMA to ANA REIS.
    EXPECT_EQ(Valor("select fantasia from cliente"), "ANA LIMA");
    Desce({"Cliente"});
    EXPECT_EQ(Valor("select fantasia from cliente"), "ANA REIS");
    // The branch's own package must not bring either of the former names back.
    Sobe();
    EXPECT_EQ(Valor("select fantasia from cliente"), "ANA REIS");
}

/// He has no CPF at one end or at both. Each end renames one, and sends before it has heard of the other's.
TEST_F(Troca, AClientWithoutACpfStaysOneWhereverHeIsRenamed) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql(
            {"update cliente set fantasia=?,cpf=if(fantasia='BIA','390.533.447-05',cpf),atualizado='2024-03-06' where "
             "fantasia=?",
             QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
        AnotaNomeSemCliente(antigo);
    };
    // The document is the client's number, so a line such as ANA LIMA|1 shows that the title
    // stayed with its person, and not merely that the name exists.
    const auto nomes = [] {
        return Linhas("select fantasia from cliente union all select concat(cliente,'|',documento) from recpag");
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values (1,'ANA','','NORTE','2024-03-01'),"
            "(2,'BIA',null,'NORTE','2024-03-01'),(3,'CAIO','','NORTE','2024-03-01')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) select "
            "id_cliente,id_cliente,'NORTE','2',fantasia,id_cliente,'2024-03-02' from cliente");
    }
    renomeia("CAIO", "CAIO REIS");
    // Sent before the head office renames the other two, so this package still says ANA and BIA.
    // The head office has to know them again under names that it no longer uses.
    EnviaDaFilial();
    Entra("MATRIZ");
    renomeia("ANA", "ANA LIMA");
    renomeia("BIA", "BIA LUZ");
    // Three clients and three titles, for both ends alike. Anybody who was entered again under his
    // former name would be a line too many.
    const auto todos =
        UnorderedElementsAre("ANA LIMA", "BIA LUZ", "CAIO REIS", "ANA LIMA|1", "BIA LUZ|2", "CAIO REIS|3");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(nomes(), todos);
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(nomes(), todos);
}

/// Agreements name a client by both his names. This instalment was deleted by mistake, and is to be posted again.
TEST_F(Troca, ADeletedInstalmentFollowsItsClientsNewName) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,atualizado) values "
            "(1,1,'JOAO','JOAO LIMA ME','NORTE','2024-03-01')");
    }
    // This row names him by fantasia, a slash and nome. The branch alone has it, so the name has
    // to be changed here when the list of clients arrives.
    Sql("insert into bordero (id_titulo,empresa,cliente,documento) values (77,'NORTE','JOAO/JOAO LIMA ME','AC-1-1')");
    Entra("MATRIZ");
    Sql("update cliente set fantasia='JOAO LIMA',atualizado='2024-03-02'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOAO"), {"JOAO", "JOAO LIMA"});
    Desce({"Cliente"});
    // Only the part before the slash changes. Replacing JOAO wherever it stands would give JOAO
    // LIMA/JOAO LIMA LIMA ME, because the full name begins with the short one.
    EXPECT_EQ(Valor("select cliente from bordero"), "JOAO LIMA/JOAO LIMA ME");
}

/// A branch does not list another company's client, and until the head office's list comes no identity tells who he is.
TEST_F(Troca, AClientWhomNoListNamesKeepsHisTitlesWhereverHeIsRenamed) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update cliente set fantasia=?,atualizado=now() where fantasia=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
        AnotaNomeSemCliente(antigo);
    };
    const auto donos = [] { return Linhas("select cliente from recpag order by recno"); };
    // Both clients are of MATRIZ and have no identity at either end. NORTE comes first so that the
    // test goes on at the head office.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,cpf,empresa,atualizado) values "
            "(1,null,'ANA','390.533.447-05','MATRIZ','2024-03-01'),"
            "(2,null,'JOAO','111.444.777-35','MATRIZ','2024-03-01')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) values "
            "(1,1,'NORTE','2','ANA','A','2024-03-02'),(2,2,'NORTE','2','JOAO','B','2024-03-02'),"
            "(3,3,'MATRIZ','2','JOAO','C','2024-03-02')");
    }
    renomeia("ANA", "ANA LIMA");
    Entra("NORTE");
    renomeia("JOAO", "JOAO SILVA");
    Sobe();
    // In order of recno these are the titles A, B and C. The head office keeps its own names, ANA
    // LIMA and JOAO, whatever the branch's package calls them.
    EXPECT_THAT(donos(), ElementsAre("ANA LIMA", "JOAO", "JOAO"));
    // Titles come down without the list of clients. What the head office has under ANA LIMA and
    // JOAO must stay with the branch's ANA and JOAO SILVA, title C of MATRIZ included.
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(donos(), ElementsAre("ANA", "JOAO SILVA", "JOAO SILVA"));
}

/// People work on while a package comes in, kind by kind.
TEST_F(Troca, WhoeverIsCorrectedWhileAPackageComesInStaysSo) {
    // The head office's title is dated the 14th and the branch's the 2nd, so the package's version
    // wins. Its document, MATRIZ, proves at the end that it was taken in.
    for (const auto& [onde, dia] : {std::pair("NORTE", 2), {"MATRIZ", 14}}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (1,11,'ANA','NORTE'),"
            "(2,12,'JOAO','NORTE')");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(1,'NORTE','2','ANA',?,'2024-03-02',?)",
             QString(onde), TData{2024, 3, dia}});
    }
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    Entra("NORTE");
    // From here the package is received step by step, so that work can be slipped in between: it
    // is loaded, its people are recognised, and then one kind after the other is incorporated.
    TBancoDeCaptura captura;
    captura.Monta(ftp.Caminho("Matriz.zip"), {"cliente", "recpag"}, PrefixoDoPacote);
    TIncorporacao incorporacao(captura, Marco("NORTE"));
    // regras is a named variable because find returns a position inside it. The table must be
    // among the branch's rules, since the result is dereferenced without a check.
    const auto incorpora = [&](const QString& tabela) {
        const std::vector<TRegra> regras = RegrasNaFilial(Marco("NORTE"));
        EXPECT_TRUE(incorporacao.Incorpora(*std::ranges::find(regras, tabela, &TRegra::Tabela)));
    };
    const qint64 ana = LeSql("select recno from cliente where fantasia='ANA'").Valor().Inteiro();

    // Recognition comes while she is still ANA on both sides. The rename right after it must not
    // break the link.
    ASSERT_TRUE(incorporacao.Reconhece({}, true));
    RenomeiaCliente({ana, 1, "ANA", "NORTE"}, "ANA LIMA");
    Sql("update cliente set empresa='MATRIZ',atualizado=now() where fantasia='JOAO'");
    // The package still says ANA, and has JOAO at NORTE. Neither may replace what was typed since
    // the recognition.
    incorpora("cliente");
    EXPECT_THAT(Linhas("select fantasia,empresa from cliente"), UnorderedElementsAre("ANA LIMA|NORTE", "JOAO|MATRIZ"));
    // A second rename, between two kinds: a name remembered from when the clients came in would be
    // stale by the time the titles do.
    RenomeiaCliente({ana, 1, "ANA LIMA", "NORTE"}, "ANA REIS");
    incorpora("recpag");
    EXPECT_THAT(Linhas("select documento,cliente from recpag"), ElementsAre("MATRIZ|ANA REIS"));
}

/// Between two exchanges each end renamed people, and gave others their names.
TEST_F(Troca, TitlesStayWithTheirClientOrSupplierWhateverEachEndCallsHim) {
    robo.Tolera("dê a ela um nome que a distinga");
    robo.Tolera("corrigidas nas duas instalações");
    // Clients and suppliers have their own lists of references and their own way to note a name
    // that is given up, hence the choice by table. A moment is written for clients alone.
    const auto renomeia = [](const char* tabela, const char* antigo, const char* novo) {
        const bool cliente = QString(tabela) == "cliente";
        Sql({"update ? set fantasia=? where fantasia=?", Identificador(QString(tabela)), QString(novo),
             QString(antigo)});
        if (cliente) Sql({"update cliente set atualizado=now() where fantasia=?", QString(novo)});
        PropagaRenome(TcDb->Rede, cliente ? ReferenciasAoCliente(antigo) : ReferenciasAoFornecedor(antigo),
                      {antigo, novo});
        cliente ? AnotaNomeSemCliente(antigo) : AnotaExclusaoDoFornecedor(antigo);
    };
    int titulos = 0;
    // dono repeats the nome of the client who owes the title, 1, 2 or 3. Names change hands in
    // this test, so this number is what tells whether a title still has its own client. titulos
    // runs on across both ends, so no two titles get the same number.
    const auto cobra = [&](const char* tipo, const char* nome, const char* dono) {
        ++titulos;
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,numerodocumento,datadocumento,"
             "datahoraatualizado) values (?,?,'NORTE',?,?,?,?,'2024-03-02',now())",
             titulos, titulos, QString(tipo), QString(nome), titulos, QString(dono)});
    };
    const auto daMatriz = [&] { Desce({"Cliente", "Fornecedor", "Movimento Financeiro"}); };
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    Sql("insert into cliente (id_cliente,fantasia,empresa,nome) values (1,'ANA','NORTE','1'),(2,'BIA','NORTE','2')");
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (1,'ACME','MATRIZ')");
    daMatriz();

    FixaRelogio({2024, 3, 15}, {11, 0, 0});
    renomeia("cliente", "ANA", "ANNA");
    renomeia("fornec", "ACME", "ACME LTDA");
    cobra("2", "BIA", "2");
    Sql("insert into cliente (id_cliente,fantasia,empresa,nome) values (3,'CARLA','NORTE','3')");
    cobra("2", "CARLA", "3");
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 15}, {12, 0, 0});
    renomeia("cliente", "ANA", "ANA LIMA");
    // BIA takes the name that the branch gave to somebody else an hour before. The branch's title
    // for BIA must now end up under CARLA, and its title for CARLA must not.
    renomeia("cliente", "BIA", "CARLA");
    cobra("2", "ANA LIMA", "1");
    cobra("2", "CARLA", "2");
    cobra("1", "ACME", "");
    FixaRelogio({2024, 3, 15}, {13, 0, 0});
    Sobe();
    daMatriz();
    // Client 1 gets ANA LIMA, of 12 o'clock, and not ANNA, of 11. Client 2 is CARLA, so the
    // branch's own CARLA, client 3, gets a 2 behind her name.
    const QStringList clientes{"1|ANA LIMA", "2|CARLA", "3|CARLA 2"};
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_EQ(Linhas("select nome,fantasia from cliente order by nome"), clientes) << onde;
        EXPECT_THAT(Linhas("select numerodocumento,cliente from recpag where tipo='2' order by 1,2"),
                    ElementsAre("1|ANA LIMA", "2|CARLA", "2|CARLA", "3|CARLA 2"))
            << onde;
        // A supplier's name is not brought into line: each end keeps its own, and the title that
        // the head office posted for ACME stands under ACME LTDA at the branch.
        const char* fornecedor = onde[0] == 'N' ? "ACME LTDA" : "ACME";
        EXPECT_THAT(Linhas("select fantasia from fornec union all select cliente from recpag where tipo='1'"),
                    ElementsAre(fornecedor, fornecedor))
            << onde;
    }
}

/// The list that arrives was made before the other end heard of them.
TEST_F(Troca, NoListRemovesWhomTheOtherEndDoesNotKnowYet) {
    const auto cadastra = [](const char* nome, const char* empresa) {
        for (const TSql& tabela : {TSql("cliente"), TSql("fornec")})
            Sql({"insert into ? (fantasia,empresa) values (?,?)", tabela, QString(nome), QString(empresa)});
    };
    // The ending -F marks the suppliers, who bear the same names as the clients.
    const auto nomes = [] {
        return Linhas("select fantasia from cliente union all select concat(fantasia,'-F') from fornec");
    };
    Sql("insert into empresa (descricao) values ('NORTE')");
    cadastra("DE TODOS", "MATRIZ");
    // These notes, made before the package, tell that REMOVIDO was deleted. Being absent from the
    // list must not count as that. The client's note also has his identity, 1.
    AnotaNomeSemCliente("REMOVIDO", 1);
    AnotaExclusaoDoFornecedor("REMOVIDO");
    EnviaDaMatriz({"Cliente", "Fornecedor"});
    Entra("NORTE");
    // Registered after the package was made, so it lists none of these four. Only REMOVIDO may go,
    // whom the notes name and whose identity matches.
    cadastra("NOVO", "NORTE");
    cadastra("NOVO DE LA", "MATRIZ");
    cadastra("REMOVIDO", "MATRIZ");
    Sql("update cliente set id_pessoa=1 where fantasia='REMOVIDO'");
    cadastra("COBRADO LA", "MATRIZ");
    Sql("insert into recpag (empresa,tipo,cliente) values ('NORTE','2','COBRADO LA')");
    RecebeNoNorte();
    EXPECT_THAT(nomes(), UnorderedElementsAre("DE TODOS", "NOVO", "NOVO DE LA", "COBRADO LA", "DE TODOS-F", "NOVO-F",
                                              "NOVO DE LA-F", "COBRADO LA-F"));
    // The same package again, since the head office has not made today's yet.
    Sql("update cliente set celular='99' where fantasia='DE TODOS'");
    // The number was typed without a new moment, so the row does not look later than before. It
    // has to survive all the same.
    RecebeNoNorte();
    EXPECT_EQ(Valor("select celular from cliente where fantasia='DE TODOS'"), "99");

    // Both are noted as deleted, but the head office has an atendcli row for ATENDIDO AQUI, and so
    // only the other one goes.
    AnotaNomeSemCliente("REMOVIDO LA", 2);
    AnotaNomeSemCliente("ATENDIDO AQUI", 3);
    EnviaDaFilial();
    Entra("MATRIZ");
    cadastra("COBRADO AQUI", "NORTE");
    cadastra("REMOVIDO LA", "NORTE");
    cadastra("NOVO AQUI", "NORTE");
    cadastra("ATENDIDO AQUI", "NORTE");
    Sql("update cliente set id_cliente=recno");
    Sql("update cliente set id_pessoa=if(fantasia='REMOVIDO LA',2,3) where fantasia in ('REMOVIDO LA','ATENDIDO "
        "AQUI')");
    Sql("insert into recpag (empresa,tipo,cliente) values ('NORTE','2','COBRADO AQUI')");
    // Without this table the case of ATENDIDO AQUI could not be set up, so the test stops here if
    // it is lacking.
    ASSERT_TRUE(TemNaRede("atendcli"));
    Sql("insert into atendcli (empresa,numero,cliente) values ('NORTE','1','ATENDIDO AQUI')");
    RecebeNaMatriz({"NORTE"});
    // NOVO came in with the branch's list. COBRADO AQUI and NOVO AQUI stay although that list does
    // not have them.
    EXPECT_THAT(Linhas("select fantasia from cliente"),
                UnorderedElementsAre("DE TODOS", "COBRADO AQUI", "ATENDIDO AQUI", "NOVO AQUI", "NOVO"));
    Sql("update cliente set celular='99' where fantasia='NOVO'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Valor("select celular from cliente where fantasia='NOVO'"), "99");
}

/// The branch went back to a backup, or had not heard of what the head office corrected.
TEST_F(Troca, AClientsRecordStaysAsItWasWrittenLast) {
    robo.Tolera("Ficou um só cliente");
    // The days count from 1 March. ANA's record is later at the head office, the 9th against the
    // 3rd, and BIA's at the branch, the 10th against the 9th. celular holds the place of writing,
    // and so shows whose record won.
    const auto cadastra = [](const char* onde, int diaDaAna, int diaDaBia) {
        Sql(
            {"insert into cliente (id_cliente,fantasia,empresa,celular,atualizado) values "
             "(1,'ANA','NORTE',?,'2024-03-01'+interval ? day),(2,'BIA','NORTE',?,'2024-03-01'+interval ? day)",
             QString(onde), diaDaAna, QString(onde), diaDaBia});
    };
    cadastra("matriz", 8, 8);
    Entra("NORTE");
    cadastra("filial", 2, 9);
    // A new name without a new moment. Name and record are judged apart: the head office takes
    // over ANA LIMA and keeps its own later number.
    Sql("update cliente set fantasia='ANA LIMA',cpf='111.444.777-35' where fantasia='ANA'");
    const auto clientes = [] { return Linhas("select fantasia,celular from cliente"); };
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("update cliente set cpf='111.444.777-35' where fantasia='ANA'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(clientes(), UnorderedElementsAre("ANA LIMA|matriz", "BIA|filial"));
    // Now the head office's BIA is the older one, 2 March against the branch's 10th, and the way
    // down must leave the branch's record alone.
    Sql("update cliente set celular='velho',atualizado='2024-03-02' where fantasia='BIA'");
    Desce({"Cliente"});
    EXPECT_THAT(clientes(), UnorderedElementsAre("ANA LIMA|matriz", "BIA|filial"));
}

/// A city or the like that is renamed in its own table has no client's record written.
TEST_F(Troca, AClientsAddressFollowsACorrectedCityUnlessTheOtherEndCorrectedHim) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,empresa,cidade,atualizado) values "
            "(1,'ANA','NORTE','SAO PALO','2024-03-01 10:00'),(2,'RUI','NORTE','SAO PALO','2024-03-01 10:00')");
    }
    // Done at the head office, where the loop ends. It rewrites the city in the clients' rows and
    // leaves atualizado as it was, so ANA has one moment at both ends and two different cities.
    PropagaRenome(TcDb->Rede, EmTabelas("cidade", "cliente"), {"SAO PALO", "SAO PAULO"});
    const TSql fichas = "select fantasia,cidade,celular from cliente order by fantasia";
    Entra("NORTE");
    Sql("update cliente set celular='99',atualizado='2024-03-02 10:00' where fantasia='RUI'");
    Sobe();
    // With equal moments the head office's ANA stays, here and after the way down. RUI was
    // corrected at the branch a day later, so his record counts as a whole, misspelt city
    // included.
    EXPECT_THAT(Linhas(fichas), ElementsAre("ANA|SAO PAULO|", "RUI|SAO PALO|99"));
    Desce({"Cliente"});
    EXPECT_THAT(Linhas(fichas), ElementsAre("ANA|SAO PAULO|", "RUI|SAO PALO|99"));
}

/// The head office sent her first title without the list of clients, so the branch had to register her to be paid.
TEST_F(Troca, AClientWhomBothEndsRegisteredLacksNothingThatEitherKnows) {
    // depois makes the branch's record the later one, the 9th against the head office's 7th, or
    // else the earlier one, the 5th. What a single end knows must survive both ways.
    for (const bool depois : {true, false}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from cliente");
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (1,1,'ANA','NORTE')");
        }
        // Another number and another identity than the head office gives her below, 5 and 55
        // against 3 and 33, so neither of these shows that the two are one person.
        Sql(
            {"insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,celular,endereco,atualizado) values "
             "(5,55,'DORA','DORA','NORTE','99','RUA 1',?)",
             TDataHora{{2024, 3, depois ? 9 : 5}, {}}});
        Entra("MATRIZ");
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,cpf,nascimento,endereco,cep,atualizado) "
            "values (3,33,'DORA','DORA LIMA','NORTE','111.444.777-35','1980-02-03','RUA 2','45650','2024-03-07')");
        Sobe();
        Desce({"Cliente"});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            // The pattern would also find a DORA 2, so a single line means a single client. DORA
            // LIMA holds even against the later record, whose nome merely repeats the fantasia.
            EXPECT_THAT(Linhas("select nome,cpf,nascimento,celular from cliente where fantasia like 'DORA%'"),
                        ElementsAre("DORA LIMA|111.444.777-35|03/02/1980|99"))
                << onde << depois;
            // The address comes as one block from the later record. With the branch's it is RUA 1
            // and no CEP, since concat_ws leaves out a null; a 45650 behind RUA 1 would be the
            // mixture to avoid.
            EXPECT_EQ(Valor("select concat_ws('|',endereco,cep) from cliente where fantasia='DORA'"),
                      depois ? "RUA 1" : "RUA 2|45650")
                << "no address is half of one and half of the other";
        }
    }
}

/// Each end gave one of them to the head office, and the branch a new one too. None is lost, and none becomes two.
TEST_F(Troca, AClientWhoPassedToAnotherCompanyDoesSoAtBothEnds) {
    const auto cadastra = [] {
        Sql("insert into cliente (id_pessoa,fantasia,cpf,empresa) values (null,'ANA','111.444.777-35','NORTE'),"
            "(null,'BIA','390.533.447-05','NORTE'),(null,'CAIO','529.982.247-25','NORTE')");
        Sql("delete from empresa");
        Sql("insert into empresa (descricao) values ('MATRIZ'),('NORTE')");
    };
    // No later moment is written along with the new company. The change is noted by
    // AnotaEmpresaDosClientes, from the recno of the row.
    const auto passa = [](const char* nome) {
        Sql({"update cliente set empresa='MATRIZ' where fantasia=?", QString(nome)});
        AnotaEmpresaDosClientes(LeSql({"select recno from cliente where fantasia=?", QString(nome)}).Inteiros());
    };
    const auto clientes = [] { return Linhas("select fantasia,empresa from cliente"); };
    cadastra();
    passa("ANA");
    Entra("NORTE");
    cadastra();
    passa("BIA");
    QStringList esperados{"ANA|MATRIZ", "BIA|MATRIZ", "CAIO|NORTE"};
    // The first round carries the changes over. The other two must neither undo them nor make a
    // second client of anybody.
    for (int vez = 0; vez < 3; ++vez) {
        Entra("NORTE");
        // DORA is registered and given away before any package has named her, so the head office
        // first hears of her when she is already its own.
        if (vez == 1) {
            Sql("insert into cliente (fantasia,empresa,atualizado) values ('DORA','NORTE',now())");
            passa("DORA");
            esperados << "DORA|MATRIZ";
        }
        Sobe();
        EXPECT_THAT(clientes(), UnorderedElementsAreArray(esperados));
        Desce({"Cliente"});
        EXPECT_THAT(clientes(), UnorderedElementsAreArray(esperados));
    }
}

/// The head office gave one away whose record the branch corrected after that, and each registered somebody of one name
/// on the same day.
TEST_F(Troca, PackagesThatCrossLeaveEachClientWithOneNameOneCompanyAndTheLastCorrection) {
    robo.Tolera("corrigidas nas duas instalações");
    robo.Tolera("dê a ela um nome que a distinga");
    const auto cadastra = [](const char* nome, const char* cpf) {
        Sql({"insert into cliente (fantasia,cpf,empresa,atualizado) values (?,?,'NORTE',now())", QString(nome),
             QString(cpf)});
    };
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    cadastra("ANA", "111.444.777-35");
    Desce({"Cliente"});

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("MATRIZ");
    Sql("update cliente set empresa='MATRIZ',atualizado=now()");
    // The company changes at 10, and the branch, which still has ANA at NORTE, corrects her city
    // at 11. The branch's record is the later one, yet its old company must not win along with the
    // city.
    AnotaEmpresaDosClientes(LeSql({"select recno from cliente where fantasia=?", QString("ANA")}).Inteiros());
    cadastra("JOSE", "390.533.447-05");
    FixaRelogio({2024, 3, 15}, {11, 0, 0});
    Entra("NORTE");
    Sql("update cliente set cidade='ILHEUS',atualizado=now()");
    cadastra("JOSE", "529.982.247-25");
    // Both ends send before either receives, so the packages cross. The second round, an hour
    // later, carries over what each end made of the other's package.
    for (int vez = 0; vez < 2; ++vez) {
        FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
        EnviaDaMatriz({"Cliente"});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNoNorte();
        RecebeNaMatriz({"NORTE"});
    }
    const auto clientes = [] { return Linhas("select fantasia,empresa,cidade,cpf from cliente order by cpf"); };
    // Sorted by CPF, ANA comes first with 111, and the two called JOSE follow. Which of them
    // becomes JOSE 2 is left open, but both ends must agree on it.
    const QStringList daMatriz = clientes();
    EXPECT_EQ(daMatriz[0], "ANA|MATRIZ|ILHEUS|111.444.777-35");
    EXPECT_THAT(daMatriz, UnorderedElementsAre(testing::_, Tem("JOSE|NORTE"), Tem("JOSE 2|NORTE")));
    Entra("NORTE");
    EXPECT_EQ(clientes(), daMatriz);
}

/// The branch's list does not have him yet, and its new name for him leaves the former one to nobody.
TEST_F(Troca, AClientWhomTheBranchRenamesOnTheDayOnWhichHeBecomesItsOwnStaysAtTheHeadOffice) {
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Sql("insert into cliente (fantasia,empresa,atualizado) values ('ANA','MATRIZ',now()),('LIA','NORTE',now())");
    Desce({"Cliente"});

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Sql("update cliente set fantasia='ANA LIMA',atualizado=now() where fantasia='ANA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ANA"), {"ANA", "ANA LIMA"});
    // To the head office, which makes her the branch's own on this same day, a name given up could
    // look like a deleted client. She was only renamed.
    AnotaNomeSemCliente("ANA");
    Entra("MATRIZ");
    Sql("update cliente set empresa='NORTE',atualizado=now() where fantasia='ANA'");
    AnotaEmpresaDosClientes(LeSql("select recno from cliente where fantasia='ANA'").Inteiros());
    // The way up comes an hour before the way down, so on the 15th the branch sends before it
    // hears that she has become its own.
    const auto trocam = [&](TData dia) {
        FixaRelogio(dia, {12, 0, 0});
        Sobe();
        FixaRelogio(dia, {13, 0, 0});
        Desce({"Cliente"});
    };
    trocam({2024, 3, 15});
    trocam({2024, 3, 16});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select fantasia,empresa from cliente"), UnorderedElementsAre("ANA LIMA|NORTE", "LIA|NORTE"))
            << onde;
    }

    // The branch may still delete him.
    const qint64 pessoa = Valor("select id_pessoa from cliente where fantasia='ANA LIMA'").toLongLong();
    // The identity was read just before, since the row that holds it goes now. The note below
    // needs it to tell which person was deleted, and not merely which name was given up.
    Sql("delete from cliente where fantasia='ANA LIMA'");
    FixaRelogio({2024, 3, 17}, {10, 0, 0});
    AnotaNomeSemCliente("ANA LIMA", pessoa);
    trocam({2024, 3, 17});
    Entra("MATRIZ");
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("LIA"));
}

/// One has a title at the other branch, and that one corrected another after he was deleted.
TEST_F(Troca, AClientWhomOneBranchDeletesLeavesTheOtherOneToo) {
    // Receives the head office's package at SUL, announces the dialog of success beforehand, and
    // leaves the test there.
    const auto recebeNoSul = [&] {
        Entra("SUL");
        robo.Ok(SucessoNaFilial);
        FilialReceberMatriz(Marco("SUL"));
        return Linhas("select fantasia from cliente");
    };
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Sql("insert into cliente (fantasia,empresa,atualizado) values ('ANA','NORTE',now()),('BIA','NORTE',now()),"
        "('CAIO','NORTE',now()),('DIVA','NORTE',now()),('LIA','MATRIZ',now())");
    Desce({"Cliente"});
    EXPECT_EQ(recebeNoSul().size(), 5);

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("NORTE");
    for (const QString nome : {"ANA", "BIA", "CAIO"}) {
        // Has to come before the delete, because the identity is read from the row.
        AnotaNomeSemCliente(nome, LeSql({"select id_pessoa from cliente where fantasia=?", nome}).Valor());
        Sql({"delete from cliente where fantasia=?", nome});
    }
    EnviaDaFilial();
    FixaRelogio({2024, 3, 15}, {11, 0, 0});
    Entra("SUL");
    // At 11, an hour after the deletions, SUL gives BIA a title and corrects CAIO. Nothing of the
    // kind speaks for ANA.
    Sql("insert into recpag (empresa,tipo,documento,cliente) values ('SUL','2','A','BIA')");
    Sql("update cliente set cidade='ILHEUS',atualizado=now() where fantasia='CAIO'");
    FixaRelogio({2024, 3, 15}, {12, 0, 0});
    RecebeNaMatriz({"NORTE"});
    // The head office has heard of neither the title nor the correction at SUL, so all three leave
    // it.
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("DIVA", "LIA"));
    EnviaDaMatriz({"Cliente"});
    EXPECT_THAT(recebeNoSul(), UnorderedElementsAre("BIA", "CAIO", "DIVA", "LIA"));
}

/// Neither had any at the head office, where another branch's new client got the name of one, and a client from before
/// there were identities that of the other.
TEST_F(Troca, AClientWhomTheHeadOfficeDeletedComesBackWithTheTitlesOfABranch) {
    robo.Tolera("dê a ela um nome que a distinga");
    const auto cadastra = [](const char* nome, const char* cpf, const char* empresa) {
        Sql({"insert into cliente (fantasia,cpf,empresa,atualizado) values (?,?,?,now())", QString(nome), QString(cpf),
             QString(empresa)});
    };
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    cadastra("ANA", "111.444.777-35", "MATRIZ");
    cadastra("BIA", "317.204.560-97", "MATRIZ");
    cadastra("LIA", "390.533.447-05", "NORTE");
    cadastra("EVA", "295.379.955-93", "MATRIZ");
    cadastra("GIL", "168.995.350-09", "MATRIZ");
    Sql("update cliente set id_pessoa=-7 where fantasia='GIL'");
    Desce({"Cliente"});

    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    // Titles for ANA and EVA, and none for BIA, who therefore stays deleted at both ends.
    Sql("insert into recpag (empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "('NORTE','2','ANA','1','2024-03-15',now()),('NORTE','2','EVA','2','2024-03-15',now())");
    Entra("MATRIZ");
    for (const QString nome : {"ANA", "BIA", "EVA"}) {
        AnotaNomeSemCliente(nome, LeSql({"select id_pessoa from cliente where fantasia=?", nome}).Valor());
        Sql({"delete from cliente where fantasia=?", nome});
    }
    // The names are taken again at once, ANA by a client of SUL with another CPF and EVA by the
    // former GIL. The branch's titles say ANA and EVA, and must not pass to these two.
    cadastra("ANA", "529.982.247-25", "SUL");
    Sql("update cliente set fantasia='EVA',atualizado=now() where fantasia='GIL'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("GIL"), {"GIL", "EVA"});
    AnotaNomeSemCliente("GIL");
    FixaRelogio({2024, 3, 15}, {12, 0, 0});
    Sobe();
    Desce({"Cliente", "Movimento Financeiro"});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // Compared by CPF, since names no longer tell who is who. Six people were registered and
        // five remain; the one missing is BIA, 317.204.560-97.
        EXPECT_THAT(Linhas("select cpf from cliente"),
                    UnorderedElementsAre("111.444.777-35", "390.533.447-05", "529.982.247-25", "295.379.955-93",
                                         "168.995.350-09"))
            << onde;
        // The titles must lead to their first owners, 111 and 295, and not to 529 and 168, who
        // took over the names.
        EXPECT_THAT(Linhas({"select cliente.cpf from recpag t join cliente on ?", SeuCliente("t")}),
                    UnorderedElementsAre("111.444.777-35", "295.379.955-93"))
            << onde;
    }
}

/// The branch typed a telephone number an hour after the head office had changed each of these.
TEST_F(Troca, AClientWhoseRecordGivesWayIsNamedWhateverItHad) {
    struct TCaso {
        const char *Coluna, *Antes, *Depois;
    };
    // One client for each row, with a single column that the head office changes from Antes to
    // Depois. Some changes end in a blank or a zero, such as the limit that goes from 5000 to 0.
    // They are losses too, because the record that stays has the 5000 again.
    const TCaso casos[] = {{"bairro", "A", "B"},
                           {"ativo", "S", "N"},
                           {"tipocli", "BOM", "DEVEDOR"},
                           {"email1", "a@x", "b@x"},
                           {"diasjuros", "0", "10"},
                           {"diasbloqueio", "0", "5"},
                           {"vencimento", "5", "20"},
                           {"enderecocob", "Rua A", "Rua B"},
                           {"historico", "", "SO A VISTA"},
                           {"juros", "-1", "0"},
                           {"multa", "2", "0"},
                           {"email", "velho@x", ""},
                           {"limitecredito", "5000", "0"}};
    robo.Tolera("corrigidas nas duas instalações");
    LancaNosDois();
    Entra("MATRIZ");
    for (int id = 1; const TCaso& caso : casos) {
        // The names run from C1X to C13X. The closing X keeps the first client from being found
        // inside C10X to C13X.
        Sql({"insert into cliente (id_cliente,fantasia,empresa,?,atualizado) values (?,?,'NORTE',?,'2024-03-01')",
             Identificador(QString(caso.Coluna)), id, QString("C%1X").arg(id), QString(caso.Antes)});
        ++id;
    }
    for (const int dia : {4, 5}) Noite(dia);
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 6}, {10, 0, 0});
    for (int id = 1; const TCaso& caso : casos)
        Sql({"update cliente set ?=?,atualizado=now() where id_cliente=?", Identificador(QString(caso.Coluna)),
             QString(caso.Depois), id++});
    Entra("NORTE");
    FixaRelogio({2024, 3, 6}, {11, 0, 0});
    // Makes the branch's row of each client the later one, 11 against 10, though it still has the
    // values from before. So all the head office's changes give way.
    Sql("update cliente set celular='99',atualizado=now()");
    Noite(6);
    // The names may be spread over several dialogs, so the texts are joined before the search.
    const QString vistas = robo.Vistas().join('\n');
    for (int id = 1; const TCaso& caso : casos)
        EXPECT_TRUE(vistas.contains(QString("C%1X").arg(id++))) << caso.Coluna << " " << caso.Depois;
}

/// The head office sent the list of clients without titles. Then the branch alone corrected somebody.
TEST_F(Troca, AListOfClientsThatCameWithoutTitlesIsKnown) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into cliente (id_cliente,fantasia,empresa,celular,atualizado) values "
        "(1,'ANA','NORTE','1','2024-03-01')");
    for (const int dia : {4, 5}) Noite(dia);
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 6}, {10, 0, 0});
    Sql("update cliente set endereco='Rua B',atualizado=now()");
    Noite(6, {"Cliente"});
    // Noite ends at the branch, so this makes sure that the address arrived with the list alone.
    // Without it the last night would prove nothing.
    ASSERT_EQ(Valor("select endereco from cliente"), "Rua B");
    FixaRelogio({2024, 3, 7}, {10, 0, 0});
    Sql("update cliente set celular='2',atualizado=now()");
    // The branch wrote its number on a record that already had Rua B, so nothing gets lost, and no
    // notice is announced.
    Noite(7);
}

/// Both ends corrected a telephone number alike; one of them also has zeros where the other one has nothing.
TEST_F(Troca, OfAClientsNumbersNothingAndZeroAreOne) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into cliente (id_cliente,fantasia,empresa,celular,atualizado) values "
        "(1,'ANA','NORTE','1','2024-03-01')");
    for (const int dia : {4, 5}) Noite(dia);
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 6}, {10, 0, 0});
    // Puts zeros where the row had nothing. This record gives way to the branch's of 11 o'clock,
    // so each of its columns could turn up in the notice.
    Sql("update cliente set "
        "celular='2',limitecredito=0,multa=0,diasjuros=0,vencimento=20,historico='a\nb',atualizado=now()");
    Entra("NORTE");
    FixaRelogio({2024, 3, 6}, {11, 0, 0});
    Sql("update cliente set celular='3',vencimento=5,atualizado=now()");
    robo.Tolera("corrigidas nas duas");
    Noite(6);
    const QString vistas = robo.Vistas().join('|');
    // Limite and Multa would be a zero against nothing, which is no difference. 20,00 would be
    // vencimento, 20 here and 5 at the branch, written like an amount of money.
    EXPECT_FALSE(vistas.contains("Limite") || vistas.contains("Multa") || vistas.contains("20,00"))
        << vistas.toStdString();
}

/// A school has the father's CPF in each child's record. Each end registers one of them.
TEST_F(Troca, ASecondClientWithTheSameCpfIsNamed) {
    LancaNosDois();
    // Two full rounds first, so that neither end is at its first exchange when the children are
    // registered.
    for (int vez = 0; vez < 2; ++vez) {
        Sobe();
        Desce({"Cliente", "Movimento Financeiro"});
    }
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    // Numbers and names differ, for the clients as for their titles, so the CPF is what makes the
    // two meet.
    for (const auto& [onde, nome, id] : {std::tuple("MATRIZ", "ANA LIMA", 21), {"NORTE", "BETO LIMA", 22}}) {
        Entra(onde);
        Sql(
            {"insert into cliente (id_cliente,fantasia,nome,cpf,empresa,atualizado) values "
             "(?,?,?,'111.444.777-35','NORTE',now())",
             id, QString(nome), QString(nome)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','2',?,?,curdate(),now())",
             id, QString(nome), QString(nome)});
    }
    // The branch's name stays for the one client that is left, and the notice gives the other
    // name, so that whoever reads it can undo a wrong match.
    robo.Ok("Ficou um só cliente, [BETO LIMA]: se são dois, cadastre [ANA LIMA] de novo");
    Sobe();
}

/// Each end gives the next code to whom it registers. The accounts' filter finds a client by it.
TEST_F(Troca, ASecondClientWithTheSameCodeIsNamed) {
    // Both also get id_cliente 1, but the notice is to be about codigo, which people type.
    for (const auto& [onde, nome] : {std::pair("MATRIZ", "ANA"), {"NORTE", "BETO"}}) {
        Entra(onde);
        Sql({"insert into cliente (id_cliente,fantasia,empresa,codigo) values (1,?,'NORTE','0001')", QString(nome)});
    }
    // Shown at the head office, which is the "aqui" of the text: BETO arrives with the code and
    // ANA already has it.
    robo.Ok("[BETO] veio com o código 0001, que aqui é de [ANA]");
    Sobe();
}

/// One of the branch's computers still proposes the head office's company. That one finds a title without a client, and
/// registers him by his name.
TEST_F(Troca, WhatABranchTypedOfAClientOfTheHeadOfficesCompanyStaysForGood) {
    LancaNosDois();
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    Entra("NORTE");
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa,cpf,celular,atualizado) values "
        "(5,'JOAO','JOAO LIMA','MATRIZ','111.444.777-35','99',now())");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','2','JOAO','A',curdate(),now())");
    Noite(4);
    Entra("MATRIZ");
    EXPECT_THAT(Linhas("select nome,cpf,celular from cliente"), ElementsAre("JOAO LIMA|111.444.777-35|99"))
        << "the head office has his debt, and nothing to ask for it by";

    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    // Runs only if the check above has failed, which does not end the test. The head office would
    // then register him by name alone, with a moment a day later than the branch's fuller record.
    if (Valor("select count(*) from cliente") == "0")
        Sql("insert into cliente (id_cliente,fantasia,nome,empresa,atualizado) values "
            "(3,'JOAO','JOAO','MATRIZ',now())");
    for (const int dia : {5, 6}) {
        Noite(dia);
        EXPECT_THAT(Linhas("select nome,cpf,celular from cliente"), ElementsAre("JOAO LIMA|111.444.777-35|99"))
            << "at the branch, day " << dia;
    }
}

/// The branch registers her after it has sent its package, and forgets to send one on the next day.
TEST_F(Troca, AClientWhomBothEndsRegisteredLacksNothingThoughTheBranchForgetsToSend) {
    LancaNosDois();
    for (const int dia : {4, 5}) Noite(dia);
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    // The branch's last package leaves before DORA is registered, so the head office cannot know
    // her CPF or her number.
    Sobe();
    Entra("NORTE");
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa,cpf,celular,atualizado) values "
        "(5,'DORA','DORA LIMA','NORTE','111.444.777-35','99',now())");
    FixaRelogio({2024, 3, 6}, {10, 0, 0});
    Entra("MATRIZ");
    // An hour later and nearly empty: by its moment alone this record would replace the fuller
    // one.
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa,atualizado) values (3,'DORA','DORA','NORTE',now())");
    robo.Tolera("corrigidas nas duas");
    // Only the way down on both days, as the branch sends nothing. What was kept on the 6th must
    // not fall to the same bare record on the 7th.
    for (const int dia : {6, 7}) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Desce({"Cliente", "Movimento Financeiro"});
        EXPECT_THAT(Linhas("select nome,cpf,celular from cliente"), ElementsAre("DORA LIMA|111.444.777-35|99")) << dia;
    }
}

/// One end has had her for years, and the other registers her anew before the first exchange: a branch that was opened
/// empty, on its first day, or the head office, of a shop that had the program for itself.
TEST_F(Troca, AClientOfManyYearsLosesNothingToANewRecordAtTheFirstExchange) {
    for (const QString antiga : {"MATRIZ", "NORTE"}) {
        const QString nova = antiga == "NORTE" ? "MATRIZ" : "NORTE";
        // The second round swaps the parts of the two ends, so the clients, the titles and the
        // notes of the first are cleared at both.
        EsvaziaOsDois("cliente recpag fatotitulo renome");
        LancaNosDois();
        Entra(antiga);
        // From before there were identities.
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,cpf,endereco,limitecredito,atualizado) "
            "values (1,-77,'ANA','ANA LIMA','NORTE','111.444.777-35','RUA A',500,'2024-01-10')");
        Entra(nova);
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        // Dated 4 March against 10 January, with a nome that only repeats the fantasia. Taken
        // whole as the later record, it would wipe out the CPF, the address and the limit.
        Sql("insert into cliente (id_cliente,fantasia,nome,empresa,celular,atualizado) values "
            "(1,'ANA','ANA','NORTE','99',now())");
        Noite(4);
        for (const char* onde : {"NORTE", "MATRIZ"}) {
            Entra(onde);
            // A single evening has to give both ends the old record's data together with the new
            // one's mobile number, in one line and therefore one client.
            EXPECT_THAT(Linhas("select nome,cpf,endereco,limitecredito,celular from cliente"),
                        ElementsAre("ANA LIMA|111.444.777-35|RUA A|500|99"))
                << onde << ", of " << antiga.toStdString();
        }
    }
}

}  // namespace
}  // namespace torvic
