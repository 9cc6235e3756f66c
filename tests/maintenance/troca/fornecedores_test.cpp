/*
 * Runs the exchange of packages between a head office and its branches and checks what becomes of
 * suppliers and of their bills. A bill in recpag holds its supplier's name, not an id, so the
 * cases turn on names that are changed, deleted, reused or held by two people at once. A test
 * writes rows with raw SQL at one end or both, renames or deletes somebody, exchanges packages,
 * and compares rows or the messages that robo was told to expect. Entra chooses the end that the
 * next SQL works on, and Sobe and Desce leave the test at the receiving end, so the order of calls
 * decides which database a statement changes.
 */
#include "common/clientes/referencias.h"
#include "common/pessoal/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "db/schema/identidades.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::UnorderedElementsAre;

// Takes the three steps of a renaming at the end where the test stands: the record, whatever
// refers to it, and a note that the former name has gone. The update goes by the name alone, so
// two namesakes of different companies would both be renamed; a test that renames one of two has
// to take the steps itself and limit them by company.
void RenomeiaFornecedor(const char* antigo, const char* novo) {
    Sql({"update fornec set fantasia=? where fantasia=?", QString(novo), QString(antigo)});
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor(antigo), {antigo, novo});
    AnotaExclusaoDoFornecedor(antigo);
}

// The records are read before the delete, because the note on each deleted supplier is written
// from his full row, which is gone afterwards. The condition is pasted into both statements and
// has to pick the same rows in both; without an argument it is "true" and empties the table.
void ExcluiFornecedores(const TSql& quais = "true") {
    const TResultado fichas = LeSql({"select * from fornec where ?", quais});
    Sql({"delete from fornec where ?", quais});
    for (const TLinha& ficha : fichas) AnotaFornecedorExcluido(ficha);
}

/// The branch had corrected one of his titles.
TEST_F(Troca, ASupplierIsOneUnderTheNameThatTheHeadOfficeGaveHim) {
    // The head office comes second, so the renaming below takes place there. The same supplier has
    // id 7 at the branch and 3 at the head office, and neither end has an id_pessoa for him, so
    // his id_fornecedor cannot be what joins the two records.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql({"insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (?,null,'ACME','MATRIZ')",
             onde[0] == 'N' ? 7 : 3});
        for (int titulo = 1; titulo <= 5; ++titulo) {
            Sql(
                {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,"
                 "datahoraatualizado) values (?,?,'NORTE','1','ACME',?,'2024-03-02',now())",
                 titulo, titulo, titulo});
        }
    }
    Sql("update fornec set fantasia='ACME LTDA'");
    PropagaRenome(TcDb->Rede, TitulosDe("ACME", "fornec", TFamiliaTitulo::Pagar), {"ACME", "ACME LTDA"});
    AnotaExclusaoDoFornecedor("ACME");
    Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (4,null,'BETA LTDA','MATRIZ')");
    // The head office renames BETA in the bills although it has no record of that name, only a
    // BETA LTDA. The branch registers its own BETA afterwards, and this older renaming must not be
    // applied to him.
    PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag"), {"BETA", "BETA LTDA"});
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (8,null,'BETA','NORTE')");
    // The branch touches its bills while they still say ACME, which makes them the later version
    // of bills that the head office has already renamed. MomentoDaAlteracao stands where an
    // assignment of the set list would, so it needs the comma before it.
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Sobe();
    Desce({"Cliente", "Fornecedor", "Movimento Financeiro"});
    // Record 7 keeps its id and takes the new name, and 8 stays BETA. The head office's BETA LTDA
    // has id 4 there but comes in as 9, so a record that is new to the branch gets an id of the
    // branch's own numbering.
    EXPECT_THAT(Linhas("select id_fornecedor,fantasia from fornec"),
                UnorderedElementsAre("7|ACME LTDA", "8|BETA", "9|BETA LTDA"))
        << "the branch has a BETA of its own";
    EXPECT_THAT(Linhas("select distinct cliente from recpag"), ElementsAre("ACME LTDA"));
}

/// Whoever pays a branch's bill at the head office has to register its supplier there.
TEST_F(Troca, ABranchsOwnSupplierKeepsWhatTheHeadOfficeLeavesBlank) {
    // The three records cover a full name that merely repeats the short one (ACME), a key that
    // differs from the branch's (BETA) and fields left blank (LUZ). The branch's rows below are
    // the counterparts, with what its own clerk typed.
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,clientedesde) values "
        "(1,'ACME','ACME','NORTE','','2024-03-02'),(2,'BETA','BETA "
        "SA','NORTE','novo',null),(3,'LUZ','','MATRIZ','',null)");
    EnviaDaMatriz({"Fornecedor"});
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,cgc,diaspagar1) values "
        "(4,'ACME','ACME LTDA','NORTE','a@x','11.222.333/0001-81',28),(5,'BETA','','NORTE','velho','',null),"
        "(6,'LUZ','','MATRIZ','l@x','',null)");
    robo.Ok("A chave Pix de [BETA] aqui era velho, e na lista da Matriz é novo");
    // The same package is taken in twice, which EsqueceOPacote makes possible, and the second time
    // must change nothing. ACME keeps its longer full name, since the list's one is just the short
    // name again; BETA gets the full name that it lacked and the list's key instead of velho; LUZ
    // keeps l@x against a blank.
    for (int vez = 0; vez < 2; ++vez) {
        EsqueceOPacote();
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select id_fornecedor,nome,pix,cgc,diaspagar1 from fornec order by 1"),
                    ElementsAre("4|ACME LTDA|a@x|11.222.333/0001-81|28", "5|BETA SA|novo||", "6||l@x||"));
    }

    Entra("MATRIZ");
    Sql("update fornec set pix='' where fantasia='BETA'");
    // An empty pix alone would count as a blank, which leaves the branch's key as it is, as the
    // first half of the test shows. This note says that the key was deleted on purpose, and with
    // it the blank does replace novo at the branch.
    AnotaApagados(LeSql("select id_pessoa from fornec where fantasia='BETA'").Valor(), {"pix"});
    robo.Ok("A chave Pix de [BETA] aqui era novo, e na lista da Matriz está em branco");
    Desce({"Fornecedor"});
    EXPECT_THAT(Linhas("select pix from fornec order by id_fornecedor"), ElementsAre("a@x", "", "l@x"))
        << "a value that the head office deleted is no blank";

    // The branch learns the new key, and the head office goes on without one.
    Sql("update fornec set pix='b@x' where fantasia='BETA'");
    // The package that carried the deletion is received once more, after the branch has typed b@x.
    // Had the deletion been applied again, the new key would be gone.
    EsqueceOPacote();
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select pix from fornec order by id_fornecedor"), ElementsAre("a@x", "b@x", "l@x"))
        << "a deletion comes in once";
}

/// Her supplier told the branch's clerk his new key and number, and the head office's list still has the former ones.
TEST_F(Troca, ABranchHearsThatAListTakesBackWhatItCorrectedOfASupplier) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // Both ends start from equal records with the same id_pessoa, so whatever differs later is
        // the branch's own change. SOL stays equal at both ends and appears in no expected
        // message.
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa,pix,fonecomercial,diaspagar1) values "
            "(1,1,'LUZ','NORTE','antiga','3333',28),(2,2,'SOL','NORTE','','',28)");
    }
    // The loop ended at NORTE, so these are the branch's corrections. The list will put back
    // antiga, 3333 and 28.
    Sql("update fornec set pix='nova',fonecomercial='4444',diaspagar1=14 where fantasia='LUZ'");
    robo.Ok("A chave Pix de [LUZ] aqui era nova, e na lista da Matriz é antiga");
    // The key gets a sentence of its own with both values, while the other fields are gathered in
    // one line for each supplier. That line quotes what the branch loses, 4444 and 14, not the
    // 3333 and 28 that replace them, since the clerk would have to type the lost values again.
    robo.Ok("\n\n[LUZ]: Telefone Comercial 4444, Dias a Pagar (1) 14");
    Desce({"Fornecedor", "Movimento Financeiro"});
}

/// The head office registered whom the branch had registered for itself, to pay them. Its own staff is in no list here.
TEST_F(Troca, ABranchHearsOfTheKeysOfThoseWhomEachEndRegistered) {
    LancaNosDois();
    // SOL has id_pessoa 11 at one end and 22 at the other, because each end registered him for
    // itself. The key of each record is the name of the end that holds it, so every pair of
    // records differs in its key.
    for (const auto& [onde, id] : {std::pair("MATRIZ", 11), {"NORTE", 22}}) {
        Entra(onde);
        Sql("delete from vendedor");
        Sql({"insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa,pix) values (1,?,'SOL','NORTE',?)", id,
             QString(onde)});
        // BIA has an identity at the head office and none at the branch. ANA has the same identity
        // at both ends and two different keys as well, but she belongs to MATRIZ, and no message
        // about her is expected.
        Sql(
            {"insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa,pix) values "
             "(1,?,'BIA','BIA','NORTE',?),(2,2,'ANA','ANA','MATRIZ',?)",
             onde[0] == 'M' ? TSql("5") : TSql("null"), QString(onde), QString(onde)});
    }
    robo.Ok("A chave Pix de [BIA] aqui era NORTE, e na lista da Matriz é MATRIZ");
    robo.Ok("A chave Pix de [SOL] aqui era NORTE, e na lista da Matriz é MATRIZ");
    Desce({"Fornecedor", "Vendedor", "Movimento Financeiro"});
}

/// The head office pays the branch's bills, too. LUZ is one company, with a branch in each town. It has both of BIA,
/// and would not hear of a new name for the branch's one.
TEST_F(Troca, ABranchHearsThatItsSupplierHasTheNameOfAnotherOneAtTheHeadOffice) {
    // Three kinds of namesakes meet the branch's records. JOSE has no CNPJ at either end and two
    // different keys, so nothing shows that he is one person. LUZ has two CNPJs with the same
    // first eight digits, 11.222.333, which makes them two establishments of one company. BIA
    // stands twice at the head office already, once for each company.
    Sql("insert into fornec (fantasia,empresa,cgc,pix) values ('JOSE','MATRIZ','','a@x'),"
        "('LUZ','MATRIZ','11.222.333/0001-81','a@x'),('BIA','MATRIZ','33.000.167/0001-01',''),"
        "('BIA','NORTE','11.444.777/0001-61','')");
    EnviaDaMatriz({"Fornecedor"});
    Entra("NORTE");
    Sql("insert into fornec (fantasia,empresa,cgc,pix) values ('JOSE','NORTE','','b@x'),"
        "('LUZ','NORTE','11.222.333/0002-62','c@x')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','1','JOSE','A','2024-03-02',now())");
    Sobe();
    // Only JOSE is to be reported. LUZ differs in its key too, but its CNPJs show one company, and
    // of BIA the head office already has a separate record for NORTE.
    robo.Ok("[JOSE] é o nome de um fornecedor de [NORTE] e de outro de [MATRIZ]");
    RecebeNoNorte();

    // The branch settles it by renaming its own JOSE. The update is limited to its company because
    // the head office's JOSE may stand in the same table by now, and the bill must reach the head
    // office under the new name.
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("JOSE"), {"JOSE", "JOSE NORTE"});
    Sql("update fornec set fantasia='JOSE NORTE' where empresa='NORTE' and fantasia='JOSE'");
    Sobe();
    EXPECT_EQ(Valor("select cliente from recpag"), "JOSE NORTE");
}

/// The head office hears of the branch's own one by his bills alone, and also pays its own for that company. It has
/// another branch's one, too.
TEST_F(Troca, EachOfTwoSuppliersOfOneNameKeepsHisBills) {
    // Gives one end a JOSE and a bill from him. The full name and the bill's document are both the
    // name of that end, while the bill's company is NORTE in either case, so a later row shows
    // whether a bill still leads to its own supplier.
    const auto lanca = [this](int titulo, const char* empresa, const char* cnpj) {
        Entra(empresa);
        Sql({"insert into fornec (fantasia,nome,empresa,cgc) values ('JOSE',?,?,?)", QString(empresa), QString(empresa),
             QString(cnpj)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','1','JOSE',?,'2024-03-02',now())",
             titulo, QString(empresa)});
    };
    // Pairs each bill with the record that its name means for the bill's company. The left join
    // keeps a bill without a matching record, whose second field is then empty, so "NORTE|" means
    // that the bill leads to nobody's full name.
    const auto contas = [] {
        return Linhas(
            {"select documento,nome from recpag t left join fornec on fantasia=cliente and ? order by id_titulo",
             FichasQueChama("fornec", "fantasia", "t.empresa")});
    };
    lanca(1, "MATRIZ", "11.222.333/0001-81");
    Sql("insert into fornec (fantasia,empresa,cgc) values ('JOSE','SUL','11.444.777/0001-61')");
    lanca(2, "NORTE", "33.000.167/0001-01");
    Sobe();
    EnviaDaMatriz({"Fornecedor", "Movimento Financeiro"});
    robo.Ok("[JOSE] é o nome de outra pessoa na outra instalação");
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|MATRIZ", "NORTE|NORTE"));
    Sobe();
    // The head office has no full name for the branch's JOSE, whom it knows from his bill. An
    // empty field is right here, whereas MATRIZ would mean that its own JOSE is paid for the other
    // one.
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|MATRIZ", "NORTE|")) << "nobody there pays one for the other";
}

// Both records say that they belong to NORTE, so the company cannot tell them apart, but their
// CNPJs differ and they are two people. The record from the head office keeps the name, and the
// branch's own one becomes JOSE 2, the name with the first free number.
TEST_F(Troca, OfTwoSuppliersOfOneCompanyTheBranchsOwnOneGetsAnotherName) {
    Sql("insert into fornec (fantasia,nome,empresa,cgc,id_pessoa) values "
        "('JOSE','MATRIZ','NORTE','11.222.333/0001-81',9000000000000000000)");
    EnviaDaMatriz({"Fornecedor"});
    Entra("NORTE");
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values ('JOSE','NORTE','NORTE','33.000.167/0001-01')");
    robo.Ok("[JOSE] é o nome de outra pessoa na outra instalação");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia,nome from fornec"), UnorderedElementsAre("JOSE|MATRIZ", "JOSE 2|NORTE"))
        << "the head office would pay its own one for him";
}

/// The head office took the new name of the branch's own one for a former one of its JOSE, and paid that one. The
/// branch may have heard of him before.
TEST_F(Troca, SuppliersFromBeforeThereWereIdentitiesKeepTheirBillsToo) {
    // The first field is the company under which the head office has its JOSE, and the second says
    // whether the branch already has that record. The three rounds use the same databases, so the
    // tables are emptied at both ends at the start of each.
    for (const auto& [empresa, conhecido] : {std::pair("MATRIZ", false), {"NORTE", false}, {"MATRIZ", true}}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const char* tabela : {"recpag", "fatotitulo", "renome", "fornec"})
                Sql({"delete from ?", Identificador(tabela)});
            if (onde == QString("MATRIZ") || conhecido)
                Sql(
                    {"insert into fornec (id_pessoa,fantasia,nome,empresa,cgc) values "
                     "(-5,'JOSE','JOSE',?,'11.222.333/0001-81')",
                     QString(empresa)});
        }
        // The loop ended at the branch, which gets its own JOSE with another identity and another
        // CNPJ. In the third round it now has two records of that name, one for each company.
        Sql("insert into fornec (id_pessoa,fantasia,empresa,cgc) values (-6,'JOSE','NORTE','33.000.167/0001-01')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','JOSE','A','2024-03-02',now())");
        Sobe();
        EnviaDaMatriz({"Fornecedor"});
        // If the branch did not know the head office's JOSE, its own one is renamed on arrival and
        // the message tells so. If it has had both, nothing is renamed for it: the message asks
        // for another name, and the test then gives it by hand, as the clerk would.
        robo.Ok(conhecido ? "Dê outro nome ao de [NORTE]" : "A que havia aqui passou a [JOSE 2]");
        RecebeNoNorte();
        if (conhecido) {
            PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("JOSE"), {"JOSE", "JOSE 2"});
            Sql("update fornec set fantasia='JOSE 2' where empresa='NORTE'");
        }
        Sobe();
        EXPECT_EQ(Valor("select cliente from recpag"), "JOSE 2") << empresa << conhecido;
    }
}

/// The branch has another landlord since, and calls the new one as it did the former one. The head office pays the
/// rent.
TEST_F(Troca, ABranchsNewSupplierIsNotTakenForWhoeverItCalledSoBefore) {
    // Traced: ANA arrives at the branch as ALUGUEL, the branch renames her ANTIGO and registers
    // BIA as its new ALUGUEL. The next list still says ALUGUEL and means ANA. She has to stay
    // ANTIGO, and BIA, who now has the name of somebody else at the head office, becomes ALUGUEL
    // 2.
    Sql("insert into fornec (fantasia,nome,empresa) values ('ALUGUEL','ANA','MATRIZ')");
    Desce({"Fornecedor"});
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("ALUGUEL"), {"ALUGUEL", "ANTIGO"});
    Sql("update fornec set fantasia='ANTIGO'");
    Sql("insert into fornec (fantasia,nome,empresa) values ('ALUGUEL','BIA','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','1','ALUGUEL','A','2024-03-02',now())");
    EnviaDaMatriz({"Fornecedor"});
    robo.Ok("A que havia aqui passou a [ALUGUEL 2]");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia,nome from fornec"), UnorderedElementsAre("ANTIGO|ANA", "ALUGUEL 2|BIA"));
    Sobe();
    EXPECT_EQ(Valor("select cliente from recpag"), "ALUGUEL 2") << "nobody there pays ANA";
}

/// The evening begins with the branch's package, which has no suppliers, and the head office may send titles alone.
TEST_F(Troca, ABillTellsThatItsSupplierHasTheFormerNameOfAnotherOne) {
    // The value of onde is the end that renames ANA and registers BIA under her former name. The
    // other end is told nothing, so ALUGUEL still means ANA there when BIA's bill arrives.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra("MATRIZ");
        Sql("insert into fornec (fantasia,nome,empresa) values ('ALUGUEL','ANA','MATRIZ')");
        Desce({"Fornecedor"});
        Entra(onde);
        PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("ALUGUEL"), {"ALUGUEL", "ANTIGO"});
        Sql("update fornec set fantasia='ANTIGO'");
        Sql({"insert into fornec (id_fornecedor,fantasia,nome,empresa) values (9,'ALUGUEL','BIA',?)", QString(onde)});
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','ALUGUEL','A','2024-03-02',now())");
        // Picked by whether the end that is read is the other one: where BIA was registered the
        // bill says ALUGUEL (index 0), and at the other end ALUGUEL 2 (index 1). Both names have
        // to hold after each of two evenings, so a bill that travels back must not carry the other
        // end's name along.
        const QStringList contas{"ALUGUEL", "ALUGUEL 2"};
        for (int vez = 0; vez < 2; ++vez) {
            // The message belongs to the first evening, on which the bill's supplier gets his name
            // at the other end. On the second evening he is known there, and no new message is
            // announced.
            if (vez == 0) robo.Ok("Ele foi cadastrado como [ALUGUEL 2]");
            if (onde == QString("NORTE")) Sobe();
            Desce({"Movimento Financeiro"});
            Sobe();
            for (const char* ali : {"NORTE", "MATRIZ"}) {
                Entra(ali);
                EXPECT_EQ(Valor("select cliente from recpag"), contas[ali != QString(onde)]) << onde << ali;
            }
        }
        // Up to here only titles have travelled. Now the list of suppliers comes as well, and the
        // bill must lead to BIA's record at the branch, whichever end registered her.
        Desce({"Fornecedor"});
        EXPECT_EQ(Valor("select nome from recpag join fornec on fantasia=cliente"), "BIA") << onde;
        for (const char* ali : {"NORTE", "MATRIZ"}) {
            Entra(ali);
            for (const char* tabela : {"recpag", "fatotitulo", "renome", "fornec"})
                Sql({"delete from ?", Identificador(tabela)});
        }
    }
}

/// The branch had billed both meanwhile. ENEL is the same one, registered anew.
TEST_F(Troca, ADeletedSuppliersBillsAreNotThoseOfWhoeverGotHisName) {
    // JOSE is from before there were identities.
    Sql("insert into fornec (id_pessoa,fantasia,empresa,cgc) values (-5,'JOSE','MATRIZ','11.222.333/0001-81'),"
        "(null,'ENEL','MATRIZ','11.444.777/0001-61')");
    Desce({"Fornecedor"});
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','1','JOSE','1','2024-03-02',now()),(2,'NORTE','1','ENEL','2','2024-03-02',now())");
    // The head office deletes both and registers both names anew. JOSE comes back with another
    // CNPJ and is somebody else, while the second supplier has the same CNPJ and is the same one.
    // ExcluiFornecedores notes whom the former records meant.
    Entra("MATRIZ");
    ExcluiFornecedores();
    Sql("insert into fornec (fantasia,empresa,cgc) values ('JOSE','MATRIZ','33.000.167/0001-01'),"
        "('ENEL','MATRIZ','11.444.777/0001-61')");
    Entra("NORTE");
    EnviaDaFilial();
    robo.Ok("Ele foi cadastrado como [JOSE 2]");
    RecebeNaMatriz({"NORTE"});
    // The bill of the deleted JOSE must not fall to the new one, so he comes back as JOSE 2. The
    // other bill keeps its name, because the equal CNPJ makes its new record the same supplier.
    EXPECT_THAT(Linhas("select cliente from recpag order by id_titulo"), ElementsAre("JOSE 2", "ENEL"));
}

/// The head office gives two of its suppliers names that the branch's own ones have. LUZ is the same one.
TEST_F(Troca, ASuppliersNewNameLeavesHimHisBillsWhereTheBranchHasAnotherOneOfThatName) {
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values ('A','ANTONIO','MATRIZ','11.222.333/0001-81'),"
        "('B','LUZ','MATRIZ','11.444.777/0001-61')");
    Desce({"Fornecedor"});
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values ('JOSE','JOSE','NORTE','33.000.167/0001-01'),"
        "('LUZ','LUZ','NORTE','11.444.777/0001-61')");
    // Each document is the full name of the supplier whose bill it is. In the rows that are
    // compared at the end, the first and the last field must therefore agree, whatever short name
    // stands between them.
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','1','A','ANTONIO','2024-03-02'),(2,'NORTE','1','JOSE','JOSE','2024-03-02'),"
        "(3,'NORTE','1','B','LUZ','2024-03-02')");
    Entra("MATRIZ");
    // A takes the name of somebody else at the branch, and B that of the same company, which the
    // branch registered under the same CNPJ. So the branch's JOSE has to give way as JOSE 2, while
    // B and the branch's LUZ end as one.
    for (const auto& [antigo, novo] : {std::pair("A", "JOSE"), {"B", "LUZ"}}) {
        PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor(antigo), {antigo, novo});
        Sql({"update fornec set fantasia=? where fantasia=?", QString(novo), QString(antigo)});
    }
    EnviaDaMatriz({"Fornecedor"});
    robo.Ok("[JOSE] é o nome de outra pessoa na outra instalação");
    RecebeNoNorte();
    EXPECT_THAT(Linhas({"select documento,cliente,nome from recpag t join fornec on fantasia=cliente and ? order by 1",
                        FichasQueChama("fornec", "fantasia", "t.empresa")}),
                ElementsAre("ANTONIO|JOSE|ANTONIO", "JOSE|JOSE 2|JOSE", "LUZ|LUZ|LUZ"));
}

/// One end may once have called somebody else so.
TEST_F(Troca, ABranchsOwnSupplierIsNotTakenForWhoeverHadHisNameAtTheHeadOffice) {
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (1,'COELBA','MATRIZ')");
    // The head office has no supplier LUZ; it merely notes that bills of LUZ now belong to the
    // other name and that LUZ has gone. Applied to the branch's own LUZ, who is registered later,
    // that note would give his bill to a stranger.
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("LUZ"), {"LUZ", "COELBA"});
    AnotaExclusaoDoFornecedor("LUZ");
    Desce({"Fornecedor"});
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (2,'LUZ','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','1','LUZ','A','2024-03-02')");
    for (int vez = 0; vez < 2; ++vez) {
        Sobe();
        EXPECT_EQ(Valor("select cliente from recpag"), "LUZ");
        Desce({"Fornecedor", "Movimento Financeiro"});
        // The union lists the bill's supplier together with the registered ones. LUZ stands twice,
        // once for the bill and once for the record, and a bill that had followed the old note
        // would show the other name twice instead.
        EXPECT_THAT(Linhas("select cliente from recpag union all select fantasia from fornec order by 1"),
                    ElementsAre("COELBA", "LUZ", "LUZ"));
    }
}

/// Titles name both, so the new names of both stand in one log. The head office also buys from that client.
TEST_F(Troca, ABranchsOwnSupplierDoesNotFollowAClientOfHisName) {
    Sql("insert into cliente (fantasia,empresa) values ('JOSE','MATRIZ')");
    Desce({"Cliente"});
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'JOSE','PADEIRO','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','1','JOSE','A','2024-03-02',now())");
    // The head office renames the client JOSE, not the supplier, and then has a supplier under the
    // client's new name too. A bill that followed the client's renaming would thus find a real
    // record and be paid to the painter instead of the baker.
    Entra("MATRIZ");
    Sql("update cliente set fantasia='JOSE LIMA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOSE"), {"JOSE", "JOSE LIMA"});
    AnotaNomeSemCliente("JOSE");
    Sql("insert into fornec (fantasia,nome,empresa) values ('JOSE LIMA','PINTOR','NORTE')");
    Sobe();
    EXPECT_EQ(Valor("select cliente from recpag"), "JOSE");
    Desce({"Cliente", "Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia,nome from fornec"), UnorderedElementsAre("JOSE|PADEIRO", "JOSE LIMA|PINTOR"));
    EXPECT_EQ(Valor("select cliente from recpag"), "JOSE");
}

/// As of a Pix key.
TEST_F(Troca, ABranchHearsThatAListTakesBackTheBankAccountToWhichItPaysSomebody) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa,dadosbancarios) values "
            "(1,1,'LUZ','NORTE','Itau 1234 5')");
    }
    Sql("update fornec set dadosbancarios='Sicoob 9876 1'");
    robo.Ok("[LUZ]");
    Desce({"Fornecedor", "Movimento Financeiro"});
}

/// The registry proposes the company of whoever registers somebody. The head office puts that right afterwards.
TEST_F(Troca, ABranchsOwnSupplierKeepsHisRecordWhenTheHeadOfficeCorrectsHisCompany) {
    LancaNosDois();
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,empresa,pix,dadosbancarios) values "
        "(1,'LUZ','NORTE','l@x','Itau 1234 5')");
    // Nothing names the supplier yet, so the head office hears nothing of him and registers him
    // itself, under its own company. The next day it changes the company to NORTE, and the branch
    // must still have one record for NORTE, with the key and the account that exist nowhere but in
    // its own database.
    Sobe();
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (1,'LUZ','MATRIZ')");
    const QStringList itens{"Fornecedor", "Movimento Financeiro"};
    Desce(itens);
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update fornec set empresa='NORTE'");
    Desce(itens);
    EXPECT_THAT(Linhas("select pix,dadosbancarios from fornec where empresa='NORTE'"), ElementsAre("l@x|Itau 1234 5"));
}

/// The list seldom goes. Its supplier had changed banks, and told each end on another day.
TEST_F(Troca, ABranchHearsThatAListTakesAwayAKeyThatItTypedAfterTheFormerOneWasDeleted) {
    LancaNosDois();
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa,pix) values (1,1,'LUZ','NORTE','velho')");
    }
    // The loop ended at the head office, which deletes the key and notes the deletion. That
    // evening only titles go down, so the branch hears nothing of it and types novo on the next
    // day.
    Sql("update fornec set pix=''");
    AnotaApagados(LeSql("select id_pessoa from fornec").Valor(), {"pix"});
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql("update fornec set pix='novo'");
    robo.Tolera("[LUZ]");
    Desce({"Fornecedor", "Movimento Financeiro"});
    // Either outcome will do: the key that was typed after the deletion stays, or a message names
    // the supplier. What fails is a key that vanishes without a word.
    EXPECT_TRUE(Valor("select pix from fornec") == "novo" || robo.Vistas().join(' ').contains("[LUZ]"));
}

/// Neither has a CPF. The branch's clerk has had both on her list for weeks, and pays by the key that it shows.
TEST_F(Troca, ASuppliersNewNameDoesNotGiveHisBillsToTheBranchsOwnOneOfThatName) {
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'JOSE CARLOS','PEDREIRO','MATRIZ')");
    LancaNosDois();
    Desce({"Fornecedor", "Movimento Financeiro"});
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix) values "
        "(2,'JOSE','JARDINEIRO','NORTE','jardim@x')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','1','JOSE "
        "CARLOS','PEDREIRO','2024-03-02',now()),(12,'NORTE','1','JOSE','JARDINEIRO','2024-03-02',now())");
    Sobe();
    FixaRelogio(HojeDoTeste + 7, {9, 0, 0});
    // After a week in which both were known at the branch, the head office gives its bricklayer
    // the very name of the branch's gardener. Neither has a CPF or a CNPJ, so the program has no
    // number to tell them apart.
    RenomeiaFornecedor("JOSE CARLOS", "JOSE");
    robo.Tolera("[JOSE");
    Desce({"Fornecedor", "Movimento Financeiro"});
    // Each document is the trade of the supplier whose bill it is, so it must equal the full name
    // in its row, and the gardener's bill must keep the key jardim@x. Bills that got mixed up pass
    // only if a message has named JOSE.
    const QStringList contas = Linhas(
        {"select documento,nome,pix from recpag t join fornec on fantasia=cliente and ? where tipo='1' order by 1",
         FichasQueChama("fornec", "fantasia", "t.empresa")});
    EXPECT_TRUE(contas == (QStringList{"JARDINEIRO|JARDINEIRO|jardim@x", "PEDREIRO|PEDREIRO|"}) ||
                robo.Vistas().join(' ').contains("[JOSE"))
        << contas.join('\n').toStdString() << robo.Vistas().join('\n').toStdString();
}

/// Long before, the head office had registered the branch's "ALUGUEL", and corrected that to the landlord's name before
/// the branch heard of him. It has moved since.
TEST_F(Troca, ABranchsNewSupplierIsNotWhoeverWasOnceCalledSoAtTheHeadOffice) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,cpf) values (1,'ALUGUEL','ANA "
        "REIS','NORTE','111.444.777-35')");
    // The renaming takes place on the first day, before the branch has had any list, so its clerk
    // never saw ALUGUEL used for this landlady. The two exchanges that follow bring her to the
    // branch under her own name.
    FixaRelogio(HojeDoTeste, {13, 0, 0});
    RenomeiaFornecedor("ALUGUEL", "ANA REIS");
    for (int vez = 0; vez < 2; ++vez) {
        Sobe();
        Desce({"Fornecedor", "Movimento Financeiro"});
    }
    // A month later the branch uses ALUGUEL for somebody with another CPF. The head office's old
    // renaming still leads from ALUGUEL to the former landlady, and the new bill must not follow
    // it, neither on its way up nor when it comes back.
    FixaRelogio(HojeDoTeste + 30, {9, 0, 0});
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,cpf,pix) values "
        "(9,'ALUGUEL','BIA','NORTE','529.982.247-25','bia@x')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','1','ALUGUEL','F','2024-03-10',now())");
    robo.Tolera("ALUGUEL");
    FixaRelogio(HojeDoTeste + 30, {18, 0, 0});
    Sobe();
    EXPECT_EQ(Valor("select cliente from recpag where id_titulo=11"), "ALUGUEL")
        << robo.Vistas().join('|').toStdString();
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select cliente from recpag where id_titulo=11"), "ALUGUEL") << "at the branch";
}

/// No branch sends its list of suppliers. The registry refuses the head office a second one of that name, whose bills
/// would be his.
TEST_F(Troca, TheHeadOfficeKnowsABranchsSupplierFromHisFirstBillOn) {
    LancaNosDois();
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix) values (4,'JOSE','JOSE LIMA','NORTE','j@x')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','1','JOSE','F',curdate(),now()),(12,'NORTE','1','JOSE','G',curdate(),now())");
    Sobe();
    // The head office was sent bills and no list, and still has a record afterwards, active and
    // under the branch's company. Two bills of one supplier make one record.
    EXPECT_THAT(Linhas("select fantasia,empresa,ativo from fornec"), ElementsAre("JOSE|NORTE|S"));
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    RenomeiaFornecedor("JOSE", "JOSE LIMA");
    Sql("update fornec set nome=fantasia");
    Desce({"Fornecedor", "Movimento Financeiro"});
    // The head office renames the record that it made from the bills, and the branch's own record
    // follows: it is still number 4 and still has the key j@x, which the head office never had.
    EXPECT_THAT(Linhas("select id_fornecedor,fantasia,nome,pix from fornec"), ElementsAre("4|JOSE LIMA|JOSE LIMA|j@x"));
    EXPECT_THAT(Linhas("select distinct cliente from recpag where tipo='1'"), ElementsAre("JOSE LIMA"));
}

/// The head office heard of SUL's plumber by his bill, and enters one of his for NORTE.
TEST_F(Troca, ABranchGetsTheSupplierOfAnotherOneWithHisBill) {
    LancaNosDois();
    Sobe();
    Entra("SUL");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'RUI','RUI','SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(21,'SUL','1','RUI','S',curdate(),now())");
    EnviaDaFilial();
    RecebeNaMatriz({"SUL"});
    // RecebeNaMatriz leaves the test at the head office, which now enters a bill of NORTE for
    // SUL's supplier. The branch has to receive his record under SUL, because its bill would
    // otherwise name somebody whom it cannot find.
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(22,'NORTE','1','RUI','N',curdate(),now())");
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia,empresa from fornec"), ElementsAre("RUI|SUL"));
}

/// She had misspelt him, and gave his bill to the right one on the next day.
TEST_F(Troca, ASupplierWhomHisBranchDeletedDoesNotComeBack) {
    LancaNosDois();
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (4,'GRAFCA','NORTE'),(5,'GRAFICA','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','1','GRAFCA','F',curdate(),now())");
    Sobe();
    Desce({"Fornecedor", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    // The last Desce left the test at the branch. The bill gets its right supplier before the
    // misspelt one is deleted. The head office has had a record of the misspelt name since the
    // first evening, and its list of the second evening must not bring it back.
    Sql({"update recpag set cliente='GRAFICA',? where cliente='GRAFCA'", MomentoDaAlteracao});
    ExcluiFornecedores("fantasia='GRAFCA'");
    FixaRelogio(HojeDoTeste + 1, {18, 0, 0});
    Sobe();
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia from fornec order by 1"), ElementsAre("GRAFICA"));
}

/// He supplies all companies, so the head office gives him to its own one, or had him there and sent the branch his
/// bill without the list. The branch fills in his record.
TEST_F(Troca, WhatABranchTypedOfASupplierOfTheHeadOfficesOwnCompanyStaysForGood) {
    for (const char* primeiro : {"NORTE", "MATRIZ"}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio(HojeDoTeste, {9, 0, 0});
        LancaNosDois();
        Entra(primeiro);
        Sql({"insert into fornec (id_fornecedor,fantasia,empresa) values (4,'LUZ',?)", QString(primeiro)});
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(11,'NORTE','1','LUZ','F',curdate(),now())");
        // Two ways to the same state, a supplier of the head office's company whose details the
        // branch alone has. In the first the branch registers him, his bill makes him known above,
        // and the head office moves him to MATRIZ. In the second he is the head office's own, and
        // his bill goes down without the list. Both leave the test at the branch.
        if (primeiro == QString("NORTE")) {
            Sobe();
            Sql("update fornec set empresa='MATRIZ',nome=fantasia");
            Entra("NORTE");
        } else {
            Desce({"Movimento Financeiro"});
        }
        Sql("update fornec set nome='LUZ SA',cgc='11.222.333/0001-81',fonecomercial='3333-4444',diaspagar1=28");
        // The list comes on three evenings running with blanks in these fields. One exchange would
        // not show a loss that begins with the second list, after the first one has joined the two
        // records.
        for (int noite = 1; noite <= 3; ++noite) {
            FixaRelogio(HojeDoTeste + noite, {18, 0, 0});
            Sobe();
            Desce({"Fornecedor", "Movimento Financeiro"});
            EXPECT_THAT(Linhas("select nome,cgc,fonecomercial,diaspagar1 from fornec"),
                        ElementsAre("LUZ SA|11.222.333/0001-81|3333-4444|28"))
                << primeiro << noite;
        }
    }
}

/// Each branch calls its landlord so. The head office completes the record of the one whom it has, and corrects his
/// name.
TEST_F(Troca, TwoBranchesSuppliersOfOneNameAreTwoAtTheHeadOffice) {
    LancaNosDois();
    int titulo = 10;
    for (const char* filial : {"SUL", "NORTE"}) {
        Entra(filial);
        Sql({"insert into fornec (id_fornecedor,fantasia,nome,empresa) values (4,'ALUGUEL',?,?)", QString(filial),
             QString(filial)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,?,'1','ALUGUEL',?,curdate(),now())",
             ++titulo, QString(filial), QString(filial)});
        EnviaDaFilial();
        RecebeNaMatriz({filial});
    }
    // Only SUL's landlord gets a key. The bill of NORTE must therefore show an empty one, since
    // sul@x there would mean that both bills lead to the same record.
    Sql("update fornec set pix='sul@x' where empresa='SUL'");
    EXPECT_THAT(Linhas({"select documento,pix from recpag t left join fornec on fantasia=cliente and ? where tipo='1' "
                        "order by id_titulo",
                        FichasQueChama("fornec", "fantasia", "t.empresa")}),
                ElementsAre("SUL|sul@x", "NORTE|"))
        << "the one would be paid for the other";
    // The steps of a renaming, taken one by one because just one of two namesakes gets the new
    // name. Empresas limits the renaming to the companies whose ALUGUEL is SUL's, so bill 11
    // becomes JOAO's and bill 12 keeps its name. Without that limit the branch would get its own
    // landlord's bill under JOAO.
    PropagaRenome(
        TcDb->Rede, ReferenciasAoFornecedor("ALUGUEL"),
        {.Antigo = "ALUGUEL", .Novo = "JOAO", .Empresas = EmpresasDoHomonimo("fornec", "fantasia", "ALUGUEL", "SUL")});
    Sql("update fornec set fantasia='JOAO' where empresa='SUL'");
    AnotaExclusaoDoFornecedor("ALUGUEL");
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_EQ(Valor("select cliente from recpag where id_titulo=12"), "ALUGUEL") << "the branch would pay SUL's one";
}

/// The head office has another landlord, its own one or the branch's, deleted the former one, and has not been told the
/// new one's key yet.
TEST_F(Troca, ANewSupplierDoesNotGetTheKeyOfADeletedOneOfHisName) {
    int dia = 4;
    for (const QString empresa : {"MATRIZ", "NORTE"}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        // The day goes on from round to round, 4 and 5 for the first company and 6 and 7 for the
        // second, so the clock does not run backwards between them.
        FixaRelogio({2024, 3, dia++}, {9, 0, 0});
        LancaNosDois();
        Entra("MATRIZ");
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
             "(1,'ALUGUEL','ANA REIS',?,'ana@x',now())",
             empresa});
        Desce({"Fornecedor", "Movimento Financeiro"});
        EXPECT_THAT(Linhas("select nome,pix from fornec"), ElementsAre("ANA REIS|ana@x"));
        FixaRelogio({2024, 3, dia++}, {9, 0, 0});
        Entra("MATRIZ");
        // The new landlord gets the name, the company and even the id_fornecedor of the deleted
        // one, so none of these tells them apart. The branch must take ana@x away, although the
        // new record's key is merely empty and a blank otherwise leaves the branch's value alone.
        ExcluiFornecedores();
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,inclusao) values "
             "(1,'ALUGUEL','BIA LIMA',?,now())",
             empresa});
        robo.Tolera("A chave Pix de [ALUGUEL]");
        Desce({"Fornecedor", "Movimento Financeiro"});
        EXPECT_THAT(Linhas("select nome,pix from fornec"), ElementsAre("BIA LIMA|"))
            << "the branch would pay ANA, also for " << empresa.toStdString();
    }
}

/// The head office writes its new landlord into the former one's record. Only the branch has typed how that one is
/// paid.
TEST_F(Troca, ABranchHearsThatASuppliersRecordIsNowSomebodyElses) {
    LancaNosDois();
    for (const char* conta : {"pix", "dadosbancarios"}) {
        EsvaziaOsDois("fornec");
        FixaRelogio(HojeDoTeste, {9, 0, 0});
        Entra("MATRIZ");
        Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'ALUGUEL','ANA REIS','MATRIZ')");
        Desce({"Fornecedor", "Movimento Financeiro"});
        // Typed at the branch, where Desce left the test, and unknown to the head office. On the
        // next day the head office changes the full name and adds a CPF in the same record, so the
        // identity stays while the person changes.
        Sql({"update fornec set ?='da Ana'", Identificador(QString(conta))});
        FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
        Entra("MATRIZ");
        Sql("update fornec set nome='BIA LIMA',cpf='111.444.777-35'");
        // The message quotes the full name that the branch had until then, which tells the clerk
        // whose key or account still stands in the record.
        robo.Ok("[ALUGUEL]: Razão Social ANA REIS.");
        Desce({"Fornecedor", "Movimento Financeiro"});
    }
}

/// Most suppliers have one name in both fields. The branch's settings propose this one, and an activity names him.
TEST_F(Troca, ABranchGetsTheCorrectedNameOfTheHeadOfficesSupplier) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'JOAO SILVA','JOAO SILVA','MATRIZ')");
    Desce({"Fornecedor", "Movimento Financeiro"});
    // Two places at the branch that hold a supplier's name outside the bills, a proposed default
    // and an activity. Both have to follow the renaming, and the query at the end reads them in
    // one row, since each table holds exactly one.
    for (const auto& [tabela, coluna] : {std::pair("configferrolimbado", "clientedefaultp"), {"atendcli", "cliente"}}) {
        GaranteTabela(tabela);
        Sql({"delete from ?", Identificador(tabela)});
        Sql({"insert into ? (?) values ('JOAO SILVA')", Identificador(tabela), Identificador(coluna)});
    }
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    RenomeiaFornecedor("JOAO SILVA", "JOAO SILVEIRA");
    Sql("update fornec set nome='JOAO SILVEIRA'");
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia,nome from fornec"), ElementsAre("JOAO SILVEIRA|JOAO SILVEIRA"));
    EXPECT_THAT(Linhas("select clientedefaultp,cliente from configferrolimbado,atendcli"),
                ElementsAre("JOAO SILVEIRA|JOAO SILVEIRA"));
}

/// Both had him before there were identities. The branch called him, and typed what it learned.
TEST_F(Troca, TheFirstListAfterTheUpgradeLeavesWhatABranchTypedOfASupplierOfTheHeadOffice) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa,inclusao) values "
            "(1,null,'LUZ','LUZ','MATRIZ','2020-03-01 08:00')");
        // Each end gives its old record an identity by itself, without having heard from the
        // other. The first list has to recognise the supplier all the same and leave the CNPJ and
        // the 28 days that the branch types below, as the head office has neither.
        IdentificaPessoas(TcDb->Rede, "fornec");
    }
    Sql("update fornec set cgc='11.222.333/0001-81',diaspagar1=28 where fantasia='LUZ'");
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia,cgc,diaspagar1 from fornec"), ElementsAre("LUZ|11.222.333/0001-81|28"));
}

/// The branch was upgraded first, and the head office's packages name nobody by an identity yet.
TEST_F(Troca, ABranchKeepsWhatItTypedOfASupplierWhileTheHeadOfficeHasAnOlderProgram) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'LUZ','LUZ','MATRIZ')");
    for (int dia = 0; dia < 2; ++dia) {
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        EnviaDaMatriz({"Fornecedor", "Movimento Financeiro"});
        // The identities are taken out of the package after it was written and before the branch
        // reads it, which makes it look like one of a program that knows none. The CNPJ is typed
        // after the first day's package, so the second one is the test: it names the same
        // supplier, without an identity and without a CNPJ.
        TiraAsIdentidades("Matriz.zip");
        RecebeNoNorte();
        if (dia == 0) Sql("update fornec set cgc='11.222.333/0001-81'");
    }
    EXPECT_THAT(Linhas("select fantasia,cgc from fornec"), ElementsAre("LUZ|11.222.333/0001-81"));
}

/// The branch has had its landlord since before there were identities, and pays him in cash. The head office registers
/// its own one, or that of a new branch, who has a key. Nobody types a CPF.
TEST_F(Troca, ABranchsLandlordStaysWhenTheHeadOfficeRegistersAnotherOne) {
    for (const QString empresa : {"MATRIZ", "SUL"}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        LancaNosDois();
        Entra("NORTE");
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa,inclusao) values "
            "(1,null,'ALUGUEL','JOSE LIMA','NORTE','2020-03-01 08:00')");
        IdentificaPessoas(TcDb->Rede, "fornec");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(11,'NORTE','1','ALUGUEL','N',curdate(),now())");
        // The first evening takes the bill up without a list coming down. The head office then
        // registers another ALUGUEL, who has a key, and with the next list two landlords of that
        // name meet at the branch.
        Noite(4, {"Movimento Financeiro"});
        FixaRelogio({2024, 3, 5}, {9, 0, 0});
        Entra("MATRIZ");
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
             "(1,'ALUGUEL','ANA REIS',?,'ana@x',now())",
             empresa});
        robo.Tolera("[ALUGUEL]");
        Noite(5, {"Fornecedor", "Movimento Financeiro"});
        // The join picks the record that the branch itself would pay by. The landlord's own record
        // has no key, so an empty field is right and ana@x is wrong, even if a message was shown.
        EXPECT_THAT(Linhas({"select nome,pix from recpag t join fornec on fantasia=cliente and ? where id_titulo=11",
                            FichasQueChama("fornec", "fantasia", "t.empresa")}),
                    ElementsAre("JOSE LIMA|"))
            << "the branch would pay ANA, also for " << empresa.toStdString();
    }
}

/// Both had him before there were identities, and the head office has corrected both fields since.
TEST_F(Troca, TheFirstListAfterTheUpgradeBringsASuppliersCorrectedFullName) {
    LancaNosDois();
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa,inclusao) values "
            "(1,null,'JOAO SILVA','JOAO SILVA','MATRIZ','2020-03-01 08:00')");
        IdentificaPessoas(TcDb->Rede, "fornec");
    }
    RenomeiaFornecedor("JOAO SILVA", "JOAO SILVEIRA");
    Sql("update fornec set nome='JOAO SILVEIRA'");
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select fantasia,nome from fornec"), ElementsAre("JOAO SILVEIRA|JOAO SILVEIRA"));
}

/// Each end calls its landlord so. To the head office they are one, and it gives him another name.
TEST_F(Troca, ABranchHearsThatItsLandlordsRentBelongsToTheHeadOfficesOne) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix) values (7,'ALUGUEL','ANA "
        "REIS','MATRIZ','ana@x')");
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (8,'ALUGUEL','JOSE LIMA','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(11,'NORTE','1','ALUGUEL','N',curdate(),now())");
    Noite(4, {"Fornecedor", "Movimento Financeiro"});
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    // Both landlords are ALUGUEL and the bill of the branch's one has been at the head office
    // since the night before. Renaming there takes that bill along, so it comes back down under
    // the name of somebody who is not the branch's landlord.
    RenomeiaFornecedor("ALUGUEL", "ANA REIS");
    Sobe();
    // The message names the bill by its document, N, then the supplier whom it had at the branch
    // and the one whom it gets. It is what the test asks for; no query follows.
    robo.Ok("outro fornecedor: [N] era de [ALUGUEL], e agora é de [ANA REIS]");
    Desce({"Fornecedor", "Movimento Financeiro"});
    Noite(6, {"Fornecedor", "Movimento Financeiro"});
}

/// The list of suppliers goes once a month. The head office corrects the name and the key of one whom both have, and
/// the branch, which was told so, registers him anew. Or the head office calls somebody by what he does, and the branch
/// has another one for that.
TEST_F(Troca, ABranchsBillsStayWithTheSupplierWhomItRegisteredUnderANewNameOfTheHeadOffices) {
    for (const auto& [antigo, novo, chave] :
         {std::tuple("DISTRIBUIDORA", "SOL ATACADO", "sol@x"), {"RUI COSTA", "MOTOBOY", "rui@x"}}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        LancaNosDois();
        Entra("MATRIZ");
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
             "(1,?,?,'MATRIZ','antiga@x',now())",
             QString(antigo), QString(antigo)});
        Noite(4, {"Cliente", "Fornecedor", "Movimento Financeiro"});
        FixaRelogio({2024, 3, 5}, {9, 0, 0});
        Entra("MATRIZ");
        RenomeiaFornecedor(antigo, novo);
        Sql({"update fornec set pix=?", QString(chave)});
        FixaRelogio({2024, 3, 5}, {11, 0, 0});
        Entra("NORTE");
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
             "(2,?,?,'NORTE','certa@x',now())",
             QString(novo), QString(novo)});
        // Tells that the name was taken into use at this moment, two hours after the head office's
        // renaming to the same name. Bills that the branch enters from now on mean its new record,
        // which has the key certa@x.
        AnotaNomeNovo(TcDb->Rede, ReferenciasAoFornecedor(novo), novo);
        // Of two titles that differ in their names alone, either may stay.
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "select 10+seq,10+seq,'NORTE','1',?,seq,curdate(),now() from seq_1_to_8",
             QString(novo)});
        robo.Tolera("[" + QString(novo) + "]");
        for (const int dia : {5, 6}) Noite(dia);
        const QStringList chaves =
            Linhas({"select pix,count(*) from recpag t join fornec on fantasia=cliente and ? where tipo='1' group by 1",
                    FichasQueChama("fornec", "fantasia", "t.empresa")});
        // Eight bills are entered, and all have to lead to certa@x, so a choice that goes the
        // right way for just some of them does not pass. The other outcome allowed is a message
        // that names the supplier.
        EXPECT_TRUE(chaves == QStringList{"certa@x|8"} || robo.Vistas().join(' ').contains("[" + QString(novo) + "]"))
            << "the branch would pay " << novo << " by " << chaves.join(", ").toStdString();
    }
}

/// Both ends buy their light there, and each has registered the company, maybe long before there were identities. The
/// list of suppliers goes once a month. The head office completes the name, and pays the branch's bills, of which it
/// posted some itself. The branch goes on working on them, too.
TEST_F(Troca, ABranchsBillsStayWithTheSupplierOfBothWhomTheHeadOfficeRenamed) {
    for (const bool antigos : {false, true}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        LancaNosDois();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql(
                {"insert into fornec (id_fornecedor,fantasia,nome,empresa,cgc,pix,inclusao) values "
                 "(1,'LIGHT','LIGHT',?,'11.222.333/0001-81','light@x',now())",
                 QString(onde)});
            if (antigos) Sql("update fornec set id_pessoa=null");
        }
        // Enters eight bills at the end where the test stands, numbered from primeiro+1: 11 to 18
        // at the branch before the renaming, and 21 to 28 at the head office after it, under the
        // new name. Together they are the 16 that the query below counts.
        const auto lanca = [](int primeiro, const char* fornecedor) {
            Sql(
                {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,"
                 "datahoraatualizado) select ?+seq,?+seq,'NORTE','1',?,?+seq,curdate(),now() from seq_1_to_8",
                 primeiro, primeiro, QString(fornecedor), primeiro});
        };
        lanca(10, "LIGHT");
        Noite(4, {"Fornecedor", "Movimento Financeiro"});
        FixaRelogio({2024, 3, 5}, {9, 0, 0});
        Entra("MATRIZ");
        RenomeiaFornecedor("LIGHT", "LIGHT SA");
        lanca(20, "LIGHT SA");
        for (const int dia : {5, 6, 7, 8}) {
            Entra("NORTE");
            // On each day the branch works on bill 11 again and on one that it had not touched, 15
            // on the 5th up to 18 on the 8th. Its copies still carry the former name and are the
            // later ones, so every evening brings the old name up again and has to leave the new
            // one in place.
            Sql({"update recpag set datavencimento=?,? where id_titulo in (11,?)", TData(2024, 4, dia),
                 MomentoDaAlteracao, dia + 10});
            Noite(dia, {"Movimento Financeiro"});
            Entra("MATRIZ");
            EXPECT_THAT(Linhas({"select fantasia,coalesce(pix,''),count(*) from recpag t join fornec on "
                                "fantasia=cliente and ? where tipo='1' group by 1,2",
                                FichasQueChama("fornec", "fantasia", "t.empresa")}),
                        ElementsAre("LIGHT SA|light@x|16"))
                << (antigos ? "old ones, " : "new ones, ") << dia;
            // Somebody puts it right.
            FixaRelogio({2024, 3, dia + 1}, {9, 0, 0});
            // The expectation above does not stop the test when it fails, so the bills are put
            // under the new name before the next day. Each day is thereby judged by itself and
            // does not repeat the failure of the day before.
            Sql({"update recpag set cliente='LIGHT SA',? where tipo='1' and cliente<>'LIGHT SA'", MomentoDaAlteracao});
        }
    }
}

/// The head office calls whoever does it so, and somebody else does it now. It pays him in cash.
TEST_F(Troca, ASupplierWhoGetsAnothersNameAtTheHeadOfficeGetsNothingThatTheBranchTypedOfThatOne) {
    LancaNosDois();
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
        "(1,'MOTOBOY','MOTOBOY','NORTE','rui@x','2024-03-02 08:00')");
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,inclusao) values "
        "(1,'MOTOBOY','MOTOBOY','NORTE','2024-03-02 09:00'),(2,'JOSE LIMA','JOSE LIMA','NORTE','2024-03-02 09:05')");
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    // The former bearer has to give the name up before the next one takes it. In the other order
    // there would be two records called MOTOBOY, and the second renaming, which goes by the name
    // alone, would turn both into the former one's new name.
    RenomeiaFornecedor("MOTOBOY", "RUI COSTA");
    FixaRelogio({2024, 3, 5}, {9, 10, 0});
    RenomeiaFornecedor("JOSE LIMA", "MOTOBOY");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
        "values (11,11,'NORTE','1','MOTOBOY','J',curdate(),now())");
    robo.Tolera("[MOTOBOY");
    Noite(5, {"Fornecedor", "Movimento Financeiro"});
    const QStringList chave =
        Linhas({"select coalesce(pix,'') from recpag t join fornec on fantasia=cliente and ? where documento='J'",
                FichasQueChama("fornec", "fantasia", "t.empresa")});
    // The branch still has rui@x under MOTOBOY, the key of the former one, and the new bill means
    // his successor. Either the bill leads to an empty key, or a message names MOTOBOY.
    EXPECT_TRUE(chave == QStringList{""} || robo.Vistas().join(' ').contains("[MOTOBOY"))
        << "the branch would pay JOSE LIMA by " << chave.join(", ").toStdString();
}

/// A branch that was opened in a copy of the folder has the head office's own bills, which it does not pay.
TEST_F(Troca, ABranchHearsNothingOfTheHeadOfficesOwnBills) {
    LancaNosDois();
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa,pix) values "
            "(1,101,'ANA','ANA','MATRIZ','ana@x'),(2,102,'BIA','BIA','MATRIZ','bia@x')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(11,'MATRIZ','1','ANA','M',curdate(),now())");
    }
    // The loop ended at the head office, which gives its own bill to another supplier. The branch
    // has a copy of that bill, but the bill's company is MATRIZ, so the change comes down without
    // any message being announced to robo.
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Sql({"update recpag set cliente='BIA',? where documento='M'", MomentoDaAlteracao});
    Desce({"Movimento Financeiro"});
}

/// In the morning the branch registers who really delivered, and pays him. Later that day the head office, which has
/// not heard of it, corrects the due date.
TEST_F(Troca, ABillThatTheBranchPaidToANewSupplierIsHisThoughTheHeadOfficeWroteItLater) {
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,inclusao) values (1,'ACME','ACME','MATRIZ',now())");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
        "valorprevisto,datahoraatualizado) values (11,11,'NORTE','1','ACME','N',curdate(),'2024-03-10',100,now())");
    Noite(4, {"Fornecedor", "Movimento Financeiro"});
    FixaRelogio({2024, 3, 5}, {10, 0, 0});
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,inclusao) values (2,'BETA','BETA','NORTE',now())");
    // The head office does not know BETA yet, and its own change at eleven is made to a copy that
    // still says ACME. It is the later one of the two, but it concerns the due date alone, while
    // the branch's change at ten moved the bill to BETA and paid it.
    AnotaNomeNovo(TcDb->Rede, ReferenciasAoFornecedor("BETA"), "BETA");
    Sql({"update recpag set cliente='BETA',datapagamento=curdate(),valorreal=100,? where documento='N'",
         MomentoDaAlteracao});
    FixaRelogio({2024, 3, 5}, {11, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set datavencimento='2024-03-12',? where documento='N'", MomentoDaAlteracao});
    robo.Ok("no nome de [ACME]");
    Noite(5, {"Movimento Financeiro"});
    // Both ends must agree in the end, and on the earlier change: BETA as the supplier and the 100
    // paid. If the later copy won as a whole, the payment would be lost or stand under ACME's
    // name.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select cliente,valorreal from recpag where documento='N'"), ElementsAre("BETA|100"))
            << onde;
    }
}

/// One end registers who really delivered, and gives him the bills, or pays him. Later that day the other one, which
/// has not heard of it, works on them as well.
TEST_F(Troca, BothEndsAgreeOnABillsSupplierOrHearOfTheOneWhoGivesWay) {
    const TSql troca = "cliente='BETA'", paga = "datapagamento=curdate(),valorreal=100";
    // For each bill, the changes made at the end that registers BETA, and then the one that the
    // other end makes an hour later. In order: a new supplier against a note; a new supplier
    // against a payment; both at once against a payment; and a payment that was undone against a
    // new due date.
    const std::pair<std::vector<TSql>, TSql> casos[] = {
        {{troca}, "historico='x'"},
        {{troca}, paga},
        {{{"?,?", troca, paga}}, paga},
        {{{"?,?", troca, paga}, "datapagamento=null,valorreal=0"}, "datavencimento='2024-03-30'"}};
    // The index of a case is also the document of its bill, so the change for case 2 goes to the
    // bill with document 2. The same number stands in brackets in the messages.
    const auto grava = [](qsizetype caso, const TSql& mudanca) {
        Sql({"update recpag set ?,? where documento=?", mudanca, MomentoDaAlteracao, caso});
    };
    int dia = 4;
    // With false the branch registers BETA and the head office works on the bills later; with true
    // it is the other way round. The rest of the round is the same, apart from one exchange.
    for (const bool desce : {false, true}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        LancaNosDois();
        Entra("MATRIZ");
        Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (1,'ACME','ACME','MATRIZ')");
        Entra("NORTE");
        // The sequence makes the bills 10 to 13 with the documents 0 to 3, one for each entry of
        // casos. A further case needs a longer sequence here, or its updates would find no bill.
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
            "valorprevisto,datahoraatualizado) select 10+seq,10+seq,'NORTE','1','ACME',seq,curdate(),'2024-03-20',100,"
            "now() from seq_0_to_3");
        Noite(dia++, {"Fornecedor", "Movimento Financeiro"});
        FixaRelogio({2024, 3, dia}, {10, 0, 0});
        Entra(desce ? "MATRIZ" : "NORTE");
        Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values (2,'BETA','BETA','NORTE')");
        AnotaNomeNovo(TcDb->Rede, ReferenciasAoFornecedor("BETA"), "BETA");
        for (qsizetype caso = 0; caso < std::ssize(casos); ++caso)
            for (const TSql& mudanca : casos[caso].first) grava(caso, mudanca);
        FixaRelogio({2024, 3, dia}, {11, 0, 0});
        Entra(desce ? "NORTE" : "MATRIZ");
        for (qsizetype caso = 0; caso < std::ssize(casos); ++caso) grava(caso, casos[caso].second);
        // The messages of earlier rounds stay in the list, so the count taken here lets the search
        // below look at this round's ones alone.
        const qsizetype vistas = robo.Vistas().size();
        robo.Tolera("[0]");
        FixaRelogio({2024, 3, dia++}, {18, 0, 0});
        // If BETA was registered at the head office, a package goes down first, so that the branch
        // hears of him before it sends its own changes. Two full exchanges follow, after which
        // neither end may still hold a version that the other one lacks.
        if (desce) Desce({"Movimento Financeiro"});
        for (int vez = 0; vez < 2; ++vez) {
            Sobe();
            Desce({"Movimento Financeiro"});
        }
        const QString avisos = robo.Vistas().mid(vistas).join('\n');
        const TSql deQuem = "select cliente from recpag order by documento";
        Entra("NORTE");
        const QStringList naFilial = Linhas(deQuem);
        Entra("MATRIZ");
        // Which supplier wins is left open, as long as both ends name the same one for every bill.
        // The clerk has to hear of BETA in any case, which the next check sees to.
        EXPECT_EQ(Linhas(deQuem), naFilial);
        for (qsizetype caso = 0; caso < std::ssize(casos); ++caso)
            EXPECT_TRUE(avisos.contains(QRegularExpression(QString("\\[%1\\][^\n]*\\[BETA\\]").arg(caso))))
                << "nobody hears that bill " << caso << " was BETA's: " << avisos.toStdString();
    }
}

/// An agency lets the shops of both, and has an account for each landlord. The head office pays by the branch's record,
/// which it has completed.
TEST_F(Troca, ABranchsBillsKeepTheirSupplierThoughAnotherOneHasHisCnpj) {
    const auto cadastra = [](const char* nome, const char* empresa, const char* pix) {
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,cgc,pix,inclusao) values "
             "(1,?,?,?,'11.222.333/0001-81',?,now())",
             QString(nome), QString(nome), QString(empresa), QString(pix)});
    };
    const QStringList lista{"Fornecedor", "Movimento Financeiro"};
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaNosDois();
    Entra("MATRIZ");
    cadastra("ALUGUEL CENTRO", "MATRIZ", "centro@x");
    Entra("NORTE");
    cadastra("ALUGUEL NORTE", "NORTE", "norte@x");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
        "values (11,11,'NORTE','1','ALUGUEL NORTE','A',curdate(),now())");
    Noite(4, lista);
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    // The head office knows the branch's supplier from the bill of the night before and completes
    // his record. From now on its two records have the same CNPJ, and just the name tells which
    // account a bill is to be paid to.
    Sql("update fornec set nome=fantasia,pix='norte@x',cgc='11.222.333/0001-81' where fantasia='ALUGUEL NORTE'");
    Noite(5, lista);
    Sobe();
    EXPECT_THAT(Linhas("select cliente,pix from recpag join fornec on fantasia=cliente where documento='A'"),
                ElementsAre("ALUGUEL NORTE|norte@x"));
}

/// As `ABranchsBillsStayWithTheSupplierOfBothWhomTheHeadOfficeRenamed`, but nobody typed the CNPJ, or the branch had
/// typed his name wrongly at first, or the head office's name has more than the eight letters that name its packages.
TEST_F(Troca, ABranchsBillsStayWithTheRenamedSupplierOfBothWhateverElseTheyKnow) {
    // The company of the head office, the CNPJ and the name that the branch used at first. The
    // first case has no CNPJ to match by, the second has the branch's own renaming from the
    // misspelt name in its history, and the third has a company name of 13 characters.
    for (const auto& [matriz, cnpj, antes] : {std::tuple(QString("MATRIZ"), QString(), "LIGHT"),
                                              {"MATRIZ", "", "LIGTH"},
                                              {"MATRIZ CENTRO", "11.222.333/0001-81", "LIGHT"}}) {
        Configuracoes.EmpresaMatriz = Configuracoes.EmpresaFilial = matriz;
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        LancaNosDois();
        for (const QString& onde : {QString("MATRIZ"), QString("NORTE")}) {
            Entra(onde);
            Sql(
                {"insert into fornec (id_fornecedor,fantasia,nome,empresa,cgc,pix,inclusao) values "
                 "(1,?,'LIGHT',?,?,'light@x',now())",
                 QString(onde == "MATRIZ" ? "LIGHT" : antes), onde == "MATRIZ" ? matriz : onde, cnpj});
        }
        // The loop ended at the branch, so the misspelling is put right there, before any bill is
        // entered. The branch's history then has a renaming that ends in the very name from which
        // the head office's renaming starts.
        if (QString(antes) != "LIGHT") RenomeiaFornecedor(antes, "LIGHT");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
            "values (11,11,'NORTE','1','LIGHT','A',curdate(),now())");
        Noite(4, {"Fornecedor", "Movimento Financeiro"});
        FixaRelogio({2024, 3, 5}, {9, 0, 0});
        Entra("MATRIZ");
        RenomeiaFornecedor("LIGHT", "LIGHT SA");
        for (const int dia : {5, 6}) Noite(dia, {"Movimento Financeiro"});
        Entra("MATRIZ");
        EXPECT_THAT(Linhas("select cliente,pix from recpag join fornec on fantasia=cliente where documento='A'"),
                    ElementsAre("LIGHT SA|light@x"))
            << matriz.toStdString() << ", once " << antes;
    }
    Configuracoes.EmpresaMatriz = Configuracoes.EmpresaFilial = "";
}

/// A branch that had the program for itself. What it had is nowhere else.
TEST_F(Troca, ABranchHearsWhatItsFirstListChangesInEachRecord) {
    LancaNosDois();
    for (const QString onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // Twelve suppliers, F11 to F22, whose phone number at each end is the name of that end, so
        // every record changes with the first list. The message has to get as far as F22, the last
        // one, and may not stop after a handful of names.
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,empresa,fonecomercial) select seq,concat('F',seq),'NORTE',? "
             "from seq_11_to_22",
             onde});
    }
    robo.Ok("[F22]");
    Desce({"Fornecedor", "Movimento Financeiro"});
}

/// Each of two companies has its JOSE, and one of them is deleted.
TEST_F(Troca, ASupplierWhomTheHeadOfficeDeletedLeavesABranchThoughAnotherCompanyHasHisNamesake) {
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
        "(1,'JOSE','JOSE LIMA','MATRIZ','lima@x',now()),(2,'JOSE','JOSE REIS','SUL','reis@x',now())");
    Noite(4, {"Fornecedor", "Movimento Financeiro"});
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    // The condition spares the namesake of SUL. The branch has received both, and must lose
    // exactly the one that was deleted, though the name itself is still in use at the head office.
    ExcluiFornecedores("empresa='MATRIZ'");
    Noite(5, {"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select nome,pix from fornec"), ElementsAre("JOSE REIS|reis@x"));
    // Stands in for a bill of NORTE that names JOSE, without entering one. Neither of the two
    // companies' records is NORTE's, and with the other one gone the name leads to the one that
    // SUL has left.
    const TSql chave{"select pix from (select 'JOSE' cliente,'NORTE' empresa) t join fornec on fantasia=cliente and ?",
                     FichasQueChama("fornec", "fantasia", "t.empresa")};
    EXPECT_THAT(Linhas(chave), ElementsAre("reis@x")) << "by which the branch pays his bills";
}

/// Each has a landlord of its own. The head office took the branch's one for its own, learns better, and registers him.
TEST_F(Troca, ABranchsBillsAreOfTheSupplierWhomTheHeadOfficeRegisteredForItSince) {
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaNosDois();
    const auto cadastra = [](int id, const char* empresa, const char* pix) {
        Sql(
            {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values (?,'ALUGUEL','ALUGUEL',?,?,"
             "now())",
             id, QString(empresa), QString(pix)});
    };
    // Goes to the branch by itself and stays there, so each call that follows has to be read as
    // made at the branch until the next Entra or exchange.
    const auto lanca = [&](int id) {
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','1','ALUGUEL',?,curdate(),now())",
             id, id, id});
    };
    Entra("MATRIZ");
    cadastra(1, "MATRIZ", "centro@x");
    Entra("NORTE");
    cadastra(1, "NORTE", "norte@x");
    lanca(11);
    Noite(4, {"Movimento Financeiro"});
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    // The branch's bill 11 had fallen to the head office's own ALUGUEL and goes along when he is
    // renamed. The head office then registers the branch's landlord and gives him the bill back,
    // which tells whom the name means in NORTE's bills from now on.
    RenomeiaFornecedor("ALUGUEL", "ALUGUEL CENTRO");
    cadastra(2, "NORTE", "norte@x");
    Sql({"update recpag set cliente='ALUGUEL',? where id_titulo=11", MomentoDaAlteracao});
    robo.Ok("[ALUGUEL] que vêm da outra instalação eram aqui de [ALUGUEL CENTRO]");
    Noite(5, {"Movimento Financeiro"});
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    lanca(12);
    Noite(6, {"Movimento Financeiro"});
    FixaRelogio({2024, 3, 7}, {9, 0, 0});
    Entra("MATRIZ");
    // The name changes hands once more: NORTE's landlord gets a longer name, and a new supplier of
    // MATRIZ takes ALUGUEL. The branch has heard of neither, so its bill 13 still says ALUGUEL and
    // has to reach norte@x, not deposito@x.
    RenomeiaFornecedor("ALUGUEL", "ALUGUEL NORTE");
    cadastra(3, "MATRIZ", "deposito@x");
    lanca(13);
    Sobe();
    EXPECT_THAT(Linhas({"select documento,pix from recpag t join fornec on fantasia=cliente and ? where tipo='1' order "
                        "by 1",
                        FichasQueChama("fornec", "fantasia", "t.empresa")}),
                ElementsAre("11|norte@x", "12|norte@x", "13|norte@x"));
}

/// One end renames the plumber of both, and hires a painter of his name. It hears that the plumber's bills are the
/// painter's now, and tells them apart.
TEST_F(Troca, ASuppliersBillsAreNotOfWhomTheOtherEndTellsFromHim) {
    const auto cadastra = [](int id, const char* empresa, const char* pix) {
        Sql({"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values (?,'RUI','RUI',?,?,now())",
             id, QString(empresa), QString(pix)});
    };
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','1','RUI',?,curdate(),now())",
             id, id, id});
    };
    int dia = 4;
    for (const auto& [aqui, la] : {std::pair("MATRIZ", "NORTE"), {"NORTE", "MATRIZ"}}) {
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        // Brings the bills from the other end to the one that renames: up if that is the head
        // office, down if it is the branch. It leaves the test at the end that received them,
        // where the next renaming takes place.
        const auto chega = [&] { aqui[0] == 'M' ? Sobe() : Desce({"Movimento Financeiro"}); };
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        LancaNosDois();
        Entra(aqui);
        cadastra(1, aqui, "encanador@x");
        Entra(la);
        cadastra(1, la, "encanador@x");
        lanca(11);
        Noite(dia++, {"Movimento Financeiro"});
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        Entra(aqui);
        RenomeiaFornecedor("RUI", "RUI ENCANADOR");
        cadastra(2, aqui, "pintor@x");
        Entra(la);
        lanca(12);
        FixaRelogio({2024, 3, dia++}, {18, 0, 0});
        // The plumber was known to both as RUI. His next bill arrives where RUI now means the
        // painter, and the message says that bills under this name used to belong to the renamed
        // plumber.
        robo.Ok("[RUI] que vêm da outra instalação eram aqui de [RUI ENCANADOR]");
        chega();
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        RenomeiaFornecedor("RUI", "RUI PINTOR");
        Entra(la);
        lanca(13);
        FixaRelogio({2024, 3, dia++}, {18, 0, 0});
        chega();
        // After the painter was renamed as well, nobody here is called RUI. Bill 13 must not
        // follow either renaming, so it leads to a record RUI without a key, and nobody is paid by
        // it until somebody fills it in.
        EXPECT_THAT(Linhas("select cliente,coalesce(pix,'') from recpag join fornec on fantasia=cliente where "
                           "documento='13'"),
                    ElementsAre("RUI|"))
            << "somebody has to say who he is at " << aqui;
    }
}

/// Its next bill from him would name a centre that the branch does not have.
TEST_F(Troca, AListLeavesABranchsSuppliersTheCentresAsTheBranchCallsThem) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        for (const char* centros : {"ccustop", "ccustos"}) {
            GaranteTabela(centros);
            Sql({"delete from ?", Identificador(centros)});
            Sql({"insert into ? (descricao) values ('LOJA')", Identificador(centros)});
        }
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa,ccustop,ccustos) values "
            "(1,1,'LUZ','NORTE','LOJA','LOJA')");
    }
    // The branch renames the centre in ccustop and in the two columns that refer to it. The table
    // ccustos has a centre of the same description, which stays as it is, so the list's LOJA has
    // to be translated in the one column and left alone in the other.
    Sql("update ccustop set descricao='LOJA SUL'");
    PropagaRenome(TcDb->Rede, EmTabelas("custoprincipal", "recpag") + EmTabelas("ccustop", "fornec"),
                  {"LOJA", "LOJA SUL"});
    Desce({"Fornecedor", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select ccustop,ccustos from fornec"), ElementsAre("LOJA SUL|LOJA"));
}

/// Either end gives him his own name, and registers another one under the former name. The list of suppliers stays at
/// home.
TEST_F(Troca, ASupplierOfBothGetsNoBillOfWhoeverGotHisFormerNameUntold) {
    robo.Tolera("");
    // One round of the test: the end that renames the plumber and enters the new bill, the company
    // under which the new supplier is registered there, and the sentence that a failure prints.
    struct TCaso {
        const char* Onde;
        const char* Dona;
        const char* OQueHouve;
    };
    for (const auto& [onde, dona, oQueHouve] :
         {TCaso{"MATRIZ", "MATRIZ", "the head office entered the bill of its own new one"},
          {"MATRIZ", "NORTE", "the head office entered the bill of the branch's new one"},
          {"NORTE", "NORTE", "the branch entered the bill of its new one"}}) {
        // Messages pile up over the rounds, so the check at the end looks only at those after this
        // position. A warning from an earlier round could otherwise cover a silent mistake in a
        // later one.
        const qsizetype vistas = robo.Vistas().size();
        EsvaziaOsDois("recpag fatotitulo renome fornec");
        const auto lanca = [](int id) {
            Sql(
                {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,"
                 "datahoraatualizado) values (?,?,'NORTE','1','RUI',?,curdate(),now())",
                 id, id, id});
        };
        const auto cadastra = [](int id, const QString& empresa, const QString& pix) {
            Sql(
                {"insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,inclusao) values "
                 "(?,'RUI','RUI',?,?,now())",
                 id, empresa, pix});
        };
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
        LancaNosDois();
        for (const char* cadaUma : {"MATRIZ", "NORTE"}) {
            Entra(cadaUma);
            cadastra(1, "NORTE", "encanador@x");
        }
        lanca(11);
        Noite(4);
        FixaRelogio({2024, 3, 5}, {9, 0, 0});
        Entra(onde);
        RenomeiaFornecedor("RUI", "RUI ENCANADOR");
        cadastra(2, dona, "pintor@x");
        // Bill 12 is entered at the end that has both suppliers and means the new one, the
        // painter. The other end knows RUI just as the plumber, with the key encanador@x, and no
        // list of suppliers corrects that.
        lanca(12);
        Noite(5);
        FixaRelogio({2024, 3, 6}, {18, 0, 0});
        Sobe();
        const QString chave =
            Valor({"select pix from recpag t join fornec on fantasia=cliente and ? where documento='12'",
                   FichasQueChama("fornec", "fantasia", "t.empresa")});
        // Read at the head office. Any key but the plumber's will do, an empty one too; if it is
        // the plumber's, a message of this round must have said that RUI is now somebody else.
        EXPECT_TRUE(chave != "encanador@x" ||
                    robo.Vistas().mid(vistas).join(' ').contains("[RUI] é agora outro fornecedor"))
            << oQueHouve;
    }
}

/// The registry had filled his full name in with the short one, which nobody at the branch typed.
TEST_F(Troca, ABranchHearsNothingOfTheFullNameOfASupplierWhomTheHeadOfficeRenamed) {
    LancaNosDois();
    robo.Tolera("Pix");
    for (const bool primeira : {true, false}) {
        EsvaziaOsDois("fornec renome");
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa,pix) values "
                "(1,1,'VIVO','VIVO','MATRIZ','a')");
        }
        // One round makes the list after the renaming the first that the branch gets, and the
        // other lets it have one before, so that it can compare the two. The changed key gives the
        // list something to report in both rounds, which is tolerated.
        if (!primeira) Desce({"Fornecedor", "Movimento Financeiro"});
        Sql("update fornec set pix='b'");
        Entra("MATRIZ");
        // Changes the short name and leaves the full one, so at the head office the two differ
        // from now on. The full name is the same at both ends, and the branch loses nothing of its
        // own by this.
        RenomeiaFornecedor("VIVO", "VIVO LTDA");
        Desce({"Fornecedor", "Movimento Financeiro"});
    }
}

// A message is due when the list overwrites something that the branch itself changed, and not for
// every value that the list changes. The five rounds build on one another: each starts from what
// the one before left at both ends.
TEST_F(Troca, ABranchHearsOfTheListsCorrectionsOnlyWhereItLosesItsOwn) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,fonecomercial,historico,dadosbancarios) values "
        "(1,'LUZ','LUZ','MATRIZ','3333','','Banco 1')");
    Desce({"Fornecedor", "Movimento Financeiro"});
    int dia = 0;
    // What the branch changes, what the head office changes, and the message due, if any. A phone
    // that only the head office changed comes in silently, and so does one beside a key that the
    // branch typed. A note changed at both ends is reported with the branch's text. A field that
    // the branch emptied and the list fills again is reported as having been blank, the bank
    // account in a sentence of its own.
    for (const auto& [aqui, naMatriz, aviso] :
         {std::tuple<TSql, TSql, const char*>{"recno=recno", "fonecomercial='4444'", ""},
          {"pix='luz@x'", "fonecomercial='5555'", ""},
          {"historico='liga as 2'", "historico='liga as 3'", "[LUZ]: Observações liga as 2"},
          {"fonecomercial=''", "contato='BIA'", "[LUZ]: Telefone Comercial em branco"},
          {"dadosbancarios=''", "recno=recno", "A conta para depósito de [LUZ] aqui estava em branco"}}) {
        // Runs at the branch, where the previous Desce left the test. Setting recno to itself
        // changes nothing and merely gives the statement something to say in rounds where one end
        // does nothing.
        Sql({"update fornec set ?", aqui});
        FixaRelogio(HojeDoTeste + ++dia, {9, 0, 0});
        Entra("MATRIZ");
        Sql({"update fornec set ?", naMatriz});
        if (*aviso) robo.Ok(aviso);
        Desce({"Fornecedor", "Movimento Financeiro"});
    }
}

/// A bricklayer and a seller are both called JOSE. The head office completes the seller's name, and then the other
/// one's.
TEST_F(Troca, ASuppliersBillsAreHisThoughASellerHasHisName) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("delete from vendedor");
        // The seller's short name is JO and his full name is JOSE, which is also the short name of
        // the supplier. The bill says JOSE, so renaming the full name of the one must not touch
        // what belongs to the other.
        Sql("insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa) values (2,2,'JO','JOSE','NORTE')");
        Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa) values (1,6,'JOSE','JOSE PEDREIRO',"
            "'NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','JOSE','OBRA','2024-03-04','2024-03-04')");
    }
    // Lets the branch work on the bill, exchanges packages and returns the supplier whom the head
    // office has for it. The change makes the branch's copy the later one, so the name has to be
    // settled anew on arrival. It leaves the test at the head office, which the next renaming
    // relies on.
    const auto corrigeNoNorte = [&](int dia) {
        Entra("NORTE");
        FixaRelogio({2024, 3, dia}, {10, 0, 0});
        Sql({"update recpag set historico=?,?", dia, MomentoDaAlteracao});
        Noite(dia);
        Entra("MATRIZ");
        return Valor("select cliente from recpag");
    };
    Noite(4);
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("JOSE"), {"JOSE", "JOSE LIMA"});
    Sql("update vendedor set nome='JOSE LIMA'");
    EXPECT_EQ(corrigeNoNorte(5), "JOSE");
    FixaRelogio({2024, 3, 6}, {9, 0, 0});
    // The same former name as in the seller's renaming of the day before, with another new one.
    // Now the supplier himself is renamed, so the bill must follow this renaming, though the
    // branch's copy still says JOSE.
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("JOSE"), {"JOSE", "JOSE OBRAS"});
    Sql("update fornec set fantasia='JOSE OBRAS'");
    EXPECT_EQ(corrigeNoNorte(6), "JOSE OBRAS");
}

/// The branch alone also has a supplier of the seller's name, and corrects her salary.
TEST_F(Troca, ASalaryStaysTheSellersThoughTheBranchHasASupplierOfHerName) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("delete from vendedor");
        Sql("insert into vendedor (id_vendedor,id_pessoa,apelido,nome,empresa) values (2,2,'JO','JO','NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','JO','SALARIO','2024-03-04','2024-03-04')");
    }
    Entra("NORTE");
    // The branch alone has a supplier with the seller's short name. Its copy of the salary goes up
    // with a note, and the head office, which has no such supplier, must not take the name for
    // his.
    Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,nome,empresa) values (1,6,'JO','JO OBRAS','NORTE')");
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Noite(4);
    Entra("MATRIZ");
    EXPECT_EQ(Valor("select historico from recpag"), "x");
    // The note must arrive, so the salary is not held back, but no supplier record may come of it.
    // For a supplier's bill the head office does make one by itself, and here that would turn the
    // seller into somebody else.
    EXPECT_EQ(Valor("select count(*) from fornec"), "0") << "she would be paid as somebody else";
}

}  // namespace
}  // namespace torvic
