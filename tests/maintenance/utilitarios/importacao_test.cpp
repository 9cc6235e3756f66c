/*
 * Imports fixed-width text into the client, product and supplier tables and checks the rows left
 * behind. A test first writes a layout, whose entries give field, first column (from 1) and width,
 * then the text, then calls ImportaTxt and reads the table back, mostly in order of recno.
 * ImportaTxt looks up the layout and the text by the name of the import, so both must be in place
 * before the call. A refused list throws TErro with the number of the offending line, and the
 * tests then check that nothing was written. Two tests go through the import window instead, with
 * a robot that answers its message boxes.
 */
#include "maintenance/importacao/importacao.h"

#include <gmock/gmock.h>

#include "common/sessao/listas.h"
#include "common/tabelas/leiaute_txt.h"
#include "core/estado/variaveis.h"
#include "maintenance/importacao/importar_txt.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::ElementsAre;

// Importacoes() is addressed by position here: 0 is the products, 1 the clients and 2 the
// suppliers, so a change of that order breaks these tests.
class Importacao : public TTesteComUsuario {
protected:
    // Only clients and products are emptied. A test that counts on the suppliers must clear fornec
    // itself or look its rows up by name.
    Importacao() {
        Sql("delete from cliente");
        Sql("delete from estoque");
    }

    // A row becomes one text with its fields joined by '|'. Null is written as "null", which keeps
    // it apart from an empty string: "RUA B||" has two empty fields, not two nulls.
    static QStringList Linhas(const TSql& sql) { return TextosDasLinhas(TcDb->Rede.Consulta(sql), "null"); }

    const TImportacao& clientes_ = Importacoes()[1];
};

TEST_F(Importacao, AddsOrOverwritesByKeyEveryLineThatIsNotDiscarded) {
    // The client here already has id 7 and no company, so that the test can tell what an update
    // leaves alone (tipocli, cidade, the empty company) from what a new record is given.
    Sql("insert into cliente (id_cliente,fantasia,tipocli,cidade) values (7,'JOÃO','RUIM','ILHEUS')");
    // The first member lists the marks of lines to discard, which drops "--- fim da pagina" and
    // "TOTAL 3". The fields take columns 1-6, 7-14 and 15-24.
    GravaLeiauteTxt("cliente", {"TOTAL, ---", {{"fantasia", 1, 6}, {"limitecredito", 7, 8}, {"nascimento", 15, 10}}});
    // The bytes are Latin-1 (\xC3 is Ã), line ends are mixed and the last line has none.
    // "0.234,50" is read as 234,5 with the point for thousands, while "1.50" is 1,5 with the point
    // for decimals. The second BIA is identical to the first, so it is accepted and adds no
    // record.
    GravaArquivo(PreparaCaminho("txt/cliente.txt"),
                 "JO\xC3O  0.234,5015/03/1980\r\n"
                 " ANA      1.50  /  /\n"
                 "\r\n"
                 "--- fim da pagina\r\n"
                 "D'OR                    \r\n"
                 "BIA          2\r\n"
                 "BIA          2\r\n"
                 "TOTAL 3");
    Variaveis.EmpresaPadrao = "MATRIZ";
    EXPECT_EQ(ImportaTxt(clientes_), 7);
    EXPECT_THAT(
        Linhas("select id_cliente,fantasia,limitecredito,nascimento,tipocli,cidade from cliente order by recno"),
        ElementsAre("7|JOÃO|234,5|15/03/1980|RUIM|ILHEUS", "8|ANA|1,5|null|BOM|null", "9|DOR|0|null|BOM|null",
                    "10|BIA|2|null|BOM|null"));
    // Only added clients get a participant code and the default company. The one who was updated
    // keeps his nulls.
    EXPECT_THAT(Linhas("select codigoparticipante,empresa from cliente order by recno"),
                ElementsAre("null|null", "1|MATRIZ", "2|MATRIZ", "3|MATRIZ"));
}

// A name is looked up first as written, which finds D'OR, and D'AVILA, unknown here, is filed as
// DAVILA.
TEST_F(Importacao, ANameIsFiledWithoutItsApostropheUnlessItHasItHereAlready) {
    Sql("insert into cliente (fantasia) values ('D''OR')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 7}, {"cidade", 8, 6}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"D'OR   ILHEUS", "D'AVILAOLINDA"});
    // The second pass shows that D'AVILA in the text finds the DAVILA of the first pass, instead
    // of adding him again each time.
    for (int vez = 0; vez < 2; ++vez) {
        ImportaTxt(clientes_);
        EXPECT_THAT(Linhas("select fantasia,cidade from cliente order by recno"),
                    ElementsAre("D'OR|ILHEUS", "DAVILA|OLINDA"));
    }
}

// A blank fantasia is filled from nome before the client is looked up, so the second run finds
// JOSÉ LIMA and ANA and still leaves three records.
TEST_F(Importacao, WhoHasNoTradeNameGoesByTheLegalOneAndNobodyIsLeftOutSilently) {
    Variaveis.EmpresaPadrao = "MATRIZ";
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"nome", 5, 9}, {"cidade", 14, 6}}});
    const QStringList linhas{"SOL SOL LTDA ILHEUS", "    JOSÉ LIMAOLINDA", "", "    ANA      RECIFE"};
    GravaArquivo(PreparaCaminho("txt/cliente.txt"), linhas.join('\n').toUtf8());
    for (int vez = 0; vez < 2; ++vez) EXPECT_EQ(ImportaTxt(clientes_), 3);
    EXPECT_THAT(Linhas("select fantasia,nome,cidade from cliente order by recno"),
                ElementsAre("SOL|SOL LTDA|ILHEUS", "JOSÉ LIMA|JOSÉ LIMA|OLINDA", "ANA|ANA|RECIFE"));

    GravaArquivo(
        PreparaCaminho("txt/cliente.txt"),
        (linhas + QStringList{"             MACEIO", "    ANA      BELEM", "LUA LUA ✓    BELEM"}).join('\n').toUtf8());
    EXPECT_THAT([&] { ImportaTxt(clientes_); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr(
                    "na linha 5 o campo (fantasia) está em branco,\nna linha 6 [ANA] já está na linha 4, com outros "
                    "dados,\nna linha 7 o caractere [✓] não pode ser gravado !!!")));
    EXPECT_EQ(Valor("select count(*) from cliente"), "3");
}

TEST_F(Importacao, ReadsNumbersAndDatesAsFilesWriteThemAndRefusesWhatItCannotRead) {
    // The columns are 1 for the name, 2-11 for the date, 12-23 for the amount and 24-26 for the
    // days, so "R$" and padding fall inside the amount.
    GravaLeiauteTxt(
        "cliente",
        {.Campos = {{"fantasia", 1, 1}, {"nascimento", 2, 10}, {"limitecredito", 12, 12}, {"diasjuros", 24, 3}}});
    // Dates come with slashes, points, dashes or bare digits, year first or last. Of the two-digit
    // years, 80 becomes 1980 and 30 becomes 2030. A lone "-" as the amount is zero, and an empty
    // date is null.
    const QStringList linhas{"A15/03/1980   R$ 500,00 30",
                             "B19800315  R$ 1.500,50 005",
                             "C15031980       1500.50",
                             "D1980-03-15R$     -      0",
                             "E  /  /           0,00",
                             "F15/03/80",
                             "G15.03.30"};
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), linhas);
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select nascimento,limitecredito,diasjuros from cliente order by recno"),
                ElementsAre("15/03/1980|500|30", "15/03/1980|1500,5|5", "15/03/1980|1500,5|null", "15/03/1980|0|0",
                            "null|0|null", "15/03/1980|0|null", "15/03/2030|0|null"));

    // The seven good lines go along again and would be plain updates. "1,500.00" is refused rather
    // than guessed at, since its comma comes before the point, and 31/02 is no date.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"),
                linhas + QStringList{"H31/02/1980", "I              1,500.00", "J              500,00  2x"});
    EXPECT_THAT(
        [&] { ImportaTxt(clientes_); },
        testing::ThrowsMessage<TErro>(testing::HasSubstr(
            "na linha 8 não se entende [31/02/1980] no campo (nascimento),\nna linha 9 não se entende [1,500.00] "
            "no campo (limitecredito),\nna linha 10 não se entende [2x] no campo (diasjuros) !!!")));
    EXPECT_EQ(Valor("select count(*) from cliente"), "7");
}

TEST_F(Importacao, AFailureLeavesTheTableAsItWas) {
    QStringList linhas;
    // The number is padded to four places, so that "C1   BA" has its state in column 6 just as
    // "C699 BA" does.
    for (int i = 1; i < 700; ++i) linhas << QString("C%1").arg(i, -4) + "BA";
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), linhas << "RUIM BAHIA    1000");
    const std::pair<std::vector<TCampoTxt>, const char*> casos[] = {
        {{{"fantasia", 1, 5}, {"uf", 6, 9}}, "na linha 700 o campo (uf) aceita só 2"},
        {{{"fantasia", 1, 5}, {"multa", 15, 4}}, "na linha 700 o valor 1000 não cabe no campo (multa)"},
        {{{"nome", 1, 5}}, "tem que ter o campo (fantasia)"},
        {{{"fantasia", 1, 5}, {"inventado", 6, 2}}, "não pode ser importado: (inventado)"},
        {{{"fantasia", 1, 5}, {"id_cliente", 6, 2}}, "não pode ser importado: (id_cliente)"}};
    for (const auto& [campos, motivo] : casos) {
        GravaLeiauteTxt("cliente", {.Campos = campos});
        EXPECT_THAT([&] { ImportaTxt(clientes_); }, testing::ThrowsMessage<TErro>(testing::HasSubstr(motivo)));
        EXPECT_EQ(Valor("select count(*) from cliente"), "0");
    }
}

TEST_F(Importacao, OverwritesNoClientThatTheUserMayNotSee) {
    Sql("insert into cliente (fantasia,vendedor,cidade) values ('SOL','RUI LIMA','ILHEUS')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"cidade", 5, 8}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA SALVADOR", "SOL SALVADOR"});
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_THAT([&] { ImportaTxt(clientes_); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("na linha 2 [SOL] é de outra empresa")));
    EXPECT_THAT(Linhas("select fantasia,cidade from cliente"), ElementsAre("SOL|ILHEUS"));
}

TEST_F(Importacao, AddsNoClientThatTheUserWouldNotSee) {
    Sql("insert into empresa (descricao) values ('FILIAL')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // The visible companies are worked out from the rows inserted just above, so this comes after
    // them.
    MontaEmpresasVisiveis();
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"empresa", 5, 8}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA MATRIZ", "SOL FILIAL"});
    EXPECT_THAT([&] { ImportaTxt(clientes_); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("na linha 2 [SOL] ficaria em outra empresa")));
    EXPECT_EQ(Valor("select count(*) from cliente"), "0");

    // Of two clients with one name, only the one in MATRIZ is visible. The line updates that one,
    // and the hidden one in FILIAL neither stops the import nor changes.
    Sql("insert into cliente (fantasia,empresa,cidade) values ('SOL','FILIAL','ILHEUS'),('SOL','MATRIZ','')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"empresa", 5, 7}, {"cidade", 12, 8}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"SOL MATRIZ SALVADOR"});
    EXPECT_EQ(ImportaTxt(clientes_), 1) << "a hidden namesake is nobody's business";
    EXPECT_THAT(Linhas("select empresa,cidade from cliente"), ElementsAre("FILIAL|ILHEUS", "MATRIZ|SALVADOR"));
}

TEST_F(Importacao, TwoRecordsNeverBecomeOne) {
    const TImportacao& estoque = Importacoes()[0];
    GravaLeiauteTxt("estoque", {.Campos = {{"codigo", 1, 13}, {"descricao", 14, 4}}});
    const auto importa = [&](const QStringList& linhas) {
        GravaLinhas(PreparaCaminho("txt/estoque.txt"), linhas);
        ImportaTxt(estoque);
    };
    // A code of 13 digits is refused instead of being cut, which could make two products the same.
    // Two lines with code 12 and different descriptions are refused at the second.
    const std::pair<QStringList, const char*> casos[] = {
        {{"7891000100103LEITE"}, "na linha 1 o campo (codigo)"},
        {{"12           PÃO", "12           LEITE"}, "na linha 2 [12"}};
    for (const auto& caso : casos) {
        const auto acao = [&] { importa(caso.first); };
        EXPECT_THAT(acao, testing::ThrowsMessage<TErro>(testing::HasSubstr(caso.second)));
    }
    EXPECT_EQ(Valor("select count(*) from estoque"), "0");
}

// The key of a product is company and code together, and the code is filled with zeros to four
// digits before the search: "  12" means 0012.
TEST_F(Importacao, EachCompanyKeepsItsProductOfOneCode) {
    Sql("insert into estoque (empresa,codigo,descricao) values "
        "('MATRIZ','0012','PÃO'),('FILIAL','0012','PAO'),(null,'0013','SAL')");
    GravaLeiauteTxt("estoque", {.Campos = {{"empresa", 1, 6}, {"codigo", 7, 4}, {"descricao", 11, 5}}});
    // The first list changes only the 0012 of FILIAL. In the second, "MATRIZ  13" takes over the
    // 0013 that had no company, so "FILIAL  13" finds none of its own and is added as a new
    // record.
    for (const QStringList& linhas :
         {QStringList{"FILIAL  12LEITE"}, {"FILIAL  12LEITE", "OUTRA   12BOLO", "MATRIZ  13SAL", "FILIAL  13SAL"}}) {
        GravaLinhas(PreparaCaminho("txt/estoque.txt"), linhas);
        ImportaTxt(Importacoes()[0]);
    }
    EXPECT_THAT(
        Linhas("select empresa,codigo,descricao from estoque order by recno"),
        ElementsAre("MATRIZ|0012|PÃO", "FILIAL|0012|LEITE", "MATRIZ|0013|SAL", "OUTRA|0012|BOLO", "FILIAL|0013|SAL"));
}

TEST_F(Importacao, ALineUpdatesTheClientOfItsOwnCompany) {
    Sql("insert into cliente (fantasia,empresa) values ('SOL','MATRIZ'),('SOL','FILIAL'),('LUA','MATRIZ')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"empresa", 5, 7}, {"cidade", 12, 6}}});
    // SOL exists in both companies and only the one in FILIAL is updated. LUA exists only in
    // MATRIZ, so her record moves to FILIAL instead of being doubled.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"SOL FILIAL OLINDA", "LUA FILIAL ILHEUS"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select fantasia,empresa,cidade from cliente order by recno"),
                ElementsAre("SOL|MATRIZ|null", "SOL|FILIAL|OLINDA", "LUA|FILIAL|ILHEUS"));
    // By these an exchange knows the later record, and the client's company.
    EXPECT_THAT(Linhas("select atualizado>0 from cliente order by recno"), ElementsAre("null", "1", "1"));
    // The move is also noted in renome, with the client's name as antigo and her new company as
    // novo.
    EXPECT_THAT(Linhas("select antigo,novo from renome where campo='ficha'"), ElementsAre("LUA|FILIAL"));

    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"cidade", 5, 6}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"SOL RECIFE"});
    // The layout has no company now, so the default one decides which SOL is meant.
    Variaveis.EmpresaPadrao = "FILIAL";
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select cidade from cliente order by recno"), ElementsAre("null", "RECIFE", "ILHEUS"));
}

/// Else the next exchange with a branch would take back what was corrected there that day.
TEST_F(Importacao, ALineThatSaysNothingNewLeavesTheClientAsWrittenBefore) {
    // seq_1_to_3 is a virtual table of MariaDB that yields 1, 2 and 3, which makes three equal
    // clients C1 to C3 with an old atualizado.
    Sql("insert into cliente (fantasia,endereco,numero,limitecredito,nascimento,atualizado) select "
        "concat('C',seq),'RUA A','1',1500.5,'1980-03-15','2024-03-01' from seq_1_to_3");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 2},
                                           {"endereco", 3, 5},
                                           {"numero", 8, 1},
                                           {"limitecredito", 9, 6},
                                           {"nascimento", 15, 10}}});
    // C1 repeats what is on file, with the amount as "1500,5" and the date in another form than
    // the table's, and C2 leaves all but name and street blank: neither counts as a change. C3
    // differs only in "Rua" for "RUA", and that does count.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"C1RUA A11500,515/03/1980", "C2RUA A", "C3Rua A11500,515/03/1980"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select fantasia,atualizado>'2024-03-02' from cliente order by recno"),
                ElementsAre("C1|0", "C2|0", "C3|1"));
}

TEST_F(Importacao, TheAgreementsOfAClientFollowHisLegalName) {
    Sql("insert into cliente (fantasia,nome,empresa) values ('SOL','SOL LTDA','MATRIZ'),('SOL','SOL LTDA','FILIAL')");
    Sql("insert into recpag (id_titulo,tipo,empresa,cliente) values (5,'2','MATRIZ','SOL'),(6,'2','FILIAL','SOL')");
    // One that a later agreement replaced.
    Sql("insert into hstcobra (id_titulo,empresa,cliente) values (4,'MATRIZ','SOL')");
    // An agreement holds its client as "fantasia/nome", so a new legal name has to be carried into
    // that text. The title tells whose agreement it is: 5 and 6 are in recpag, while 4 is found
    // only in hstcobra. The one of FILIAL must stay, because its client is another SOL.
    Sql("insert into bordero (id_titulo,empresa,cliente) values (4,'MATRIZ','SOL/SOL LTDA'),"
        "(5,'MATRIZ','SOL/SOL LTDA'),(6,'FILIAL','SOL/SOL LTDA')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"nome", 5, 12}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"SOL SOL COMERCIO"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select cliente from bordero"),
                ElementsAre("SOL/SOL COMERCIO", "SOL/SOL COMERCIO", "SOL/SOL LTDA"));
}

/// Other systems send their list every month, under the names that they know.
TEST_F(Importacao, AClientWhoWasRenamedHereIsKnownByHisDocumentAndANewOneHasALimitOfCredit) {
    Sql("update configferrolimbado set limiteinicialcliente=500");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 5}, {"cpf", 6, 14}, {"cidade", 20, 6}}});
    // A number made of one repeated digit, such as 111.111.111-11, is no real CPF and identifies
    // nobody.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"),
                {"ANA  529.982.247-25ILHEUS", "BIA  111.111.111-11OLINDA", "CAIO 390.533.447-05RECIFE"});
    ImportaTxt(clientes_);
    Sql("update cliente set fantasia=concat(fantasia,' LIMA'),limitecredito=800 where fantasia in ('ANA','BIA')");
    // ANA is found as ANA LIMA by her CPF, written here without punctuation. BIA's number says
    // nothing, so she is added beside BIA LIMA. DAVI bears the CPF of CAIO, but CAIO is in the
    // same list under his own name, so DAVI is a new client.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA  52998224725   MACEIO", "BIA  111.111.111-11BELEM",
                                                    "DAVI 390.533.447-05NATAL", "CAIO 390.533.447-05RECIFE"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select fantasia,cidade,limitecredito from cliente order by recno"),
                ElementsAre("ANA LIMA|MACEIO|800", "BIA LIMA|OLINDA|800", "CAIO|RECIFE|500", "BIA|BELEM|500",
                            "DAVI|NATAL|500"));

    // A blank limit gives the new EVA the initial 500 and leaves CAIO's as it was, while the 300
    // of FABIO replaces the initial one. A blank ativo becomes S for the new FABIO.
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 5}, {"limitecredito", 6, 5}, {"ativo", 11, 1}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"EVA       N", "FABIO  300", "CAIO"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select fantasia,limitecredito,ativo from cliente where fantasia in ('EVA','FABIO','CAIO') "
                       "order by fantasia"),
                ElementsAre("CAIO|500|S", "EVA|500|N", "FABIO|300|S"))
        << "what is left blank says nothing";
}

TEST_F(Importacao, ASupplierWhoWasRenamedHereIsNotRegisteredTwice) {
    // The fixture does not empty this table, and the expectations below list all of it.
    Sql("delete from fornec");
    GravaLeiauteTxt("fornecedor", {.Campos = {{"fantasia", 1, 5}, {"cgc", 6, 18}}});
    GravaLinhas(PreparaCaminho("txt/fornecedor.txt"), {"ACME 11.222.333/0001-81"});
    ImportaTxt(Importacoes()[2]);
    Sql("update fornec set fantasia='ACME LTDA'");
    // Two lines share one CNPJ, so the number cannot tell which of them is the renamed supplier,
    // and both are added.
    GravaLinhas(PreparaCaminho("txt/fornecedor.txt"), {"ACME 11222333000181", "BETA 11222333000181"});
    ImportaTxt(Importacoes()[2]);
    EXPECT_THAT(Linhas("select fantasia from fornec order by recno"), ElementsAre("ACME LTDA", "ACME", "BETA"))
        << "two of one number may be branches";
    Sql("delete from fornec where fantasia<>'ACME LTDA'");
    // Alone in the list, the same number is enough to find ACME LTDA, and nothing is added.
    GravaLinhas(PreparaCaminho("txt/fornecedor.txt"), {"ACME 11222333000181"});
    ImportaTxt(Importacoes()[2]);
    EXPECT_THAT(Linhas("select fantasia from fornec order by recno"), ElementsAre("ACME LTDA"));
    // The window test further down expects to be told that fornecedor.txt is missing, so it must
    // not be left in the folder.
    QFile::remove(PreparaCaminho("txt/fornecedor.txt"));
}

// A valid document weighs more than the name. The name decides only when the client on file has no
// number, as with ANA, who then receives hers.
TEST_F(Importacao, AFormerNameThatIsSomebodyElsesByNowStillMeansItsOwner) {
    Sql("insert into cliente (fantasia,cpf) values ('JOSE CENTRO','529.982.247-25'),('JOSE','111.444.777-35'),"
        "('ANA',''),('BIA','012.345.678-90'),('CAIO','390.533.447-05')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 6}, {"cpf", 7, 11}, {"endereco", 18, 5}}});
    // The first line is JOSE CENTRO under his former name, and the second is the JOSE of today.
    // The last two lines have BIA and CAIO crossed: each address must go to the owner of the
    // number.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"),
                {"JOSE  52998224725RUA 1", "JOSE 211144477735RUA 2", "ANA   16899535009RUA 3", "BIA   39053344705RUA 4",
                 "CAIO  01234567890RUA 5"});
    ImportaTxt(Importacoes()[1]);
    // Punctuation is stripped before comparing, since numbers typed here have it and those from
    // the text do not.
    EXPECT_THAT(Linhas("select concat_ws(' ',fantasia,replace(replace(cpf,'.',''),'-',''),endereco) from cliente "
                       "order by recno"),
                ElementsAre("JOSE CENTRO 52998224725 RUA 1", "JOSE 11144477735 RUA 2", "ANA 16899535009 RUA 3",
                            "BIA 01234567890 RUA 5", "CAIO 39053344705 RUA 4"));
}

TEST_F(Importacao, NobodyGetsTheDocumentAndAddressOfANamesake) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 6}, {"cpf", 7, 14}, {"endereco", 21, 5}}});
    // Aqui holds the clients on file as "fantasia|cpf", the same form that Linhas gives back, so
    // it also serves as the expected table after a refusal. A null Recusa means that the list must
    // go through.
    const struct {
        QStringList Aqui, Linhas;
        const char* Recusa;
    } casos[] = {{{"RUI|529.982.247-25", "JOSE|"},
                  {"JOSE  52998224725   RUA 1", "RUI                 RUA 2"},
                  "na linha 2 [RUI] não é o do cadastro, que tem o CPF 529.982.247-25"},
                 {{"RUI|529.982.247-25"}, {"RUI   11144477735   RUA 2"}, "na linha 1 [RUI]"},
                 {{"RUI|98224725RUA", "ANA|ISENTO", "BIA|168.995.350-09", "CAIO|390.533.447-05",
                   "LIA|390.533.447-05"},  // a daughter who pays by her father's
                  {"RUI   52998224725   RUA 1", "ANA   11144477735   RUA 2", "BIA                 RUA 3",
                   "CAIO  39053344705   RUA 4", "LIA                 RUA 5"},
                  nullptr}};
    for (const auto& caso : casos) {
        Sql("delete from cliente");
        for (const QString& ficha : caso.Aqui)
            Sql({"insert into cliente (fantasia,cpf) values (?,?)", ficha.section('|', 0, 0), ficha.section('|', 1)});
        GravaLinhas(PreparaCaminho("txt/cliente.txt"), caso.Linhas);
        const auto importa = [&] { ImportaTxt(clientes_); };
        if (caso.Recusa) {
            EXPECT_THAT(importa, testing::ThrowsMessage<TErro>(testing::HasSubstr(caso.Recusa)));
            EXPECT_EQ(Linhas("select fantasia,cpf from cliente order by recno"), caso.Aqui);
        } else {
            importa();
            EXPECT_THAT(Linhas("select fantasia,endereco from cliente order by recno"),
                        ElementsAre("RUI|RUA 1", "ANA|RUA 2", "BIA|RUA 3", "CAIO|RUA 4", "LIA|RUA 5"));
        }
    }
}

// When a line has both numbers, the CNPJ decides. MAR has the CPF of SOL but another CNPJ, so it
// is a new client, and LUA keeps its record and only changes its CPF.
TEST_F(Importacao, AFirmIsKnownByItsCnpjWhateverItsOwnersCpf) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"cgc", 5, 14}, {"cpf", 19, 11}}});
    const QStringList daqui{"SOL|11222333000181|52998224725", "LUA|11444777000161|11144477735"};
    // The single mark takes the whole list, so the three parts of the text fill the three columns.
    for (const QString& ficha : daqui) Sql({"insert into cliente (fantasia,cgc,cpf) values (?)", ficha.split('|')});
    // The owner of the first closed it and has another, and the second has a new owner.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"MAR 2233344400018152998224725", "LUA 1144477700016116899535009"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select fantasia,cgc,cpf from cliente order by recno"),
                ElementsAre(daqui[0], "LUA|11444777000161|16899535009", "MAR|22333444000181|52998224725"));
}

// A CPF that arrives in the CNPJ column is recognized and compared with the cpf on file. The cgc
// stays null, and the number keeps the punctuation with which it was typed here.
TEST_F(Importacao, AListWithOneColumnForCpfAndCnpjTellsWhoIsMeantAllTheSame) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 5}, {"cgc", 6, 14}, {"endereco", 20, 5}}});
    Sql("insert into cliente (fantasia,cpf) values ('ANA LIMA','529.982.247-25'),('RUI','111.444.777-35')");
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA  52998224725   RUA 1", "RUI  11144477735   RUA 2"});
    ImportaTxt(clientes_);
    const QStringList certos{"ANA LIMA|529.982.247-25|null|RUA 1", "RUI|111.444.777-35|null|RUA 2"};
    EXPECT_EQ(Linhas("select fantasia,cpf,cgc,endereco from cliente order by recno"), certos);
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"RUI  16899535009   RUA 3"});
    EXPECT_THAT([&] { ImportaTxt(clientes_); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("[RUI] não é o do cadastro, que tem o CPF 111")));
    EXPECT_EQ(Linhas("select fantasia,cpf,cgc,endereco from cliente order by recno"), certos);
}

TEST_F(Importacao, TwoPeopleOfOneNameAreImportedOnceOneHasAnotherHere) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"cpf", 5, 11}, {"endereco", 16, 5}}});
    const QStringList linhas{"EVA 52998224725RUA 1", "EVA 11144477735RUA 2"};
    // Both orders are tried, because the result must not depend on which EVA comes first.
    for (const QStringList& lista : {linhas, {linhas[1], linhas[0]}}) {
        Sql("delete from cliente");
        GravaLinhas(PreparaCaminho("txt/cliente.txt"), lista);
        EXPECT_THAT([&] { ImportaTxt(clientes_); },
                    testing::ThrowsMessage<TErro>(testing::HasSubstr("na linha 2 [EVA] já está na linha 1")));
        // Now one of the numbers has an owner under another name. That line goes to her and the
        // other is the only EVA left, so the list is no longer refused.
        Sql("insert into cliente (fantasia,cpf) values ('EVA CENTRO','529.982.247-25')");
        // The second round finds both by their numbers and adds nobody.
        for (int mes = 0; mes < 2; ++mes) {
            ImportaTxt(clientes_);
            EXPECT_THAT(Linhas("select fantasia,cpf,endereco from cliente order by recno"),
                        ElementsAre("EVA CENTRO|529.982.247-25|RUA 1", "EVA|11144477735|RUA 2"));
        }
        // Or the other one was typed here, without his number.
        Sql("update cliente set cpf='' where fantasia='EVA'");
        // The EVA without a number is still found by name, since the other line already belongs to
        // EVA CENTRO, and she gets her number back.
        ImportaTxt(clientes_);
        EXPECT_THAT(Linhas("select fantasia,cpf,endereco from cliente order by recno"),
                    ElementsAre("EVA CENTRO|529.982.247-25|RUA 1", "EVA|11144477735|RUA 2"));
        // Or each is a client of another company.
        Sql("update cliente set fantasia='EVA',endereco='',empresa=if(endereco='RUA 1','FILIAL','MATRIZ')");
        ImportaTxt(clientes_);
        EXPECT_THAT(Linhas("select fantasia,endereco from cliente order by recno"),
                    ElementsAre("EVA|RUA 1", "EVA|RUA 2"));
    }
}

// The check digits tell which document it is. Ten digits become the CPF 01234567890 and thirteen
// the CNPJ 01234567000195, each with one zero in front. 1234567891 fits neither, so it stays in
// cgc as it was written.
TEST_F(Importacao, ADocumentGetsBackTheZerosThatASpreadsheetDropped) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 1}, {"cgc", 2, 14}}});
    // The second is a CPF that would be a CNPJ too with zeros in front.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"A1234567890", "B23499999803", "C1234567000195", "D1234567891"});
    ImportaTxt(clientes_);
    // In SQL, concat yields null if one part is null, hence the coalesce for cpf. The cgc needs
    // none, being an empty string once its number has gone to cpf.
    EXPECT_THAT(Linhas("select concat('CNPJ ',cgc,' CPF ',coalesce(cpf,'')) from cliente order by recno"),
                ElementsAre("CNPJ  CPF 01234567890", "CNPJ  CPF 23499999803", "CNPJ 01234567000195 CPF ",
                            "CNPJ 1234567891 CPF "));
}

// Dots, dashes and slashes without digits count as blank, and so do a phone, postcode or date made
// of zeros. A multa of 0 is a value and replaces the 2. BIA moves to RUA 2 without a postcode, so
// the old one, which belonged to RUA 1, is cleared.
TEST_F(Importacao, WhatALineLeavesBlankStaysAsItWasTypedHere) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4},
                                           {"cpf", 5, 14},
                                           {"celular", 19, 5},
                                           {"endereco", 24, 5},
                                           {"cep", 29, 5},
                                           {"nascimento", 34, 10},
                                           {"multa", 44, 1}}});
    Sql("insert into cliente (fantasia,cpf,celular,endereco,cep,nascimento,multa) values "
        "('ANA','529.982.247-25','91234','RUA 1','45650','1980-03-15',2),('BIA','','','RUA 1','45650',null,2),"
        "('CAIO','111.444.777-35','91234','RUA 1','45650',null,2),('DAVI','168.995.350-09','','','',null,2)");
    // Some write zeros or 111.111.111-11 for none, and have a CPF that was mistyped.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"),
                {"ANA    .   .   -       RUA 1       /  /    ", "BIA                    RUA 2               0",
                 "CAIO11111111111   00000RUA 10000000/00/0000", "DAVI16899535008"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select cpf,celular,endereco,cep,nascimento,multa from cliente order by recno"),
                ElementsAre("529.982.247-25|91234|RUA 1|45650|15/03/1980|2", "||RUA 2||null|0",
                            "111.444.777-35|91234|RUA 1|45650|null|2", "168.995.350-09||||null|2"));
}

TEST_F(Importacao, TheInterestOfAMonthIsTakenForThatOfADayOnlyIfConfirmed) {
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"multa", 5, 3}, {"juros", 8, 5}}});
    // 1% a day makes 30% a month, so BIA's interest needs confirmation, as does the 20% fine of
    // CAIO. The 0,033 a day of ANA is about 1% a month and is not mentioned.
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA 2  0,033", "BIA 2  1,00", "CAIO20 0,033"});
    TRobo robo;
    // The same question comes twice. The first answer is no and must leave the table empty, and
    // only the yes to the second lets the import run.
    robo.Janela<TImportarTxt>([](TImportarTxt& form) {
            ControleDe<TListaMarcavel>(form)->Marca("Cliente");
            Clica(form, "(Enter) Siga");
            EXPECT_EQ(Valor("select count(*) from cliente"), "0");
            Clica(form, "(Enter) Siga");
        })
        .Nao(
            "2 clientes têm multa ou juros altos em [Cliente.txt]: \nna linha 2 os juros são de 1% ao dia, ou 30% ao "
            "mês,\nna linha 3 a multa é de 20%.")
        .Sim("Importa com essas taxas ?");
    TImportarTxt::MostraCapturarTxt();
    EXPECT_THAT(Linhas("select multa,juros from cliente order by recno"), ElementsAre("2|0,033", "2|1", "20|0,033"));

    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"DOR 2  30"});
    // 30% a day is not put to the user as an unusual rate: the import itself refuses it.
    EXPECT_EQ(TaxasIncomuns(clientes_), "");
    EXPECT_THAT([&] { ImportaTxt(clientes_); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("na linha 1 os juros são de 30% ao dia !!!")));
}

// The billing address counts as the main one if it reads as street, comma and number, here "RUA A,
// 1", with the same postcode. It is then cleared, with its postcode, when the main one changes.
// BIA's differs and stays, and CAIO's line changes nothing.
TEST_F(Importacao, ABillingAddressThatWasTheMainOneDoesNotStayBehind) {
    Sql("insert into cliente (fantasia,endereco,numero,cep,enderecocob,cepcob) values "
        "('ANA','RUA A','1','40020-000','RUA A, 1','40020-000'),('BIA','RUA A','1','40020-000','RUA C, 5','40020-000'),"
        "('CAIO','RUA A','1','40020-000','RUA A, 1','40020-000')");
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 4}, {"endereco", 5, 5}}});
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), {"ANA RUA B", "BIA RUA B", "CAIORUA A"});
    ImportaTxt(clientes_);
    EXPECT_THAT(Linhas("select endereco,enderecocob,cepcob from cliente order by recno"),
                ElementsAre("RUA B||", "RUA B|RUA C, 5|40020-000", "RUA A|RUA A, 1|40020-000"));
}

// The first run stops at the clients, which have no layout, and the second at the suppliers, whose
// text is missing. The products come before both, and running them again adds nothing.
TEST_F(Importacao, TheWindowRunsThemInOrderUntilOneCannotStart) {
    GravaLeiauteTxt("estoque", {.Campos = {{"codigo", 1, 4}, {"codigofornecedor", 5, 3}}});
    GravaLinhas(PreparaCaminho("txt/estoque.txt"), {"  12  7", "  13   "});
    GravaLeiauteTxt("fornecedor", {.Campos = {{"fantasia", 1, 4}}});
    TRobo robo;
    robo.Janela<TImportarTxt>([](TImportarTxt& form) {
            auto* lista = ControleDe<TListaMarcavel>(form);
            lista->MarcaTodos();
            Tecla(form, Qt::Key_Return);
            lista->Marca("Cliente", false);
            Clica(form, "(Enter) Siga");
            // The name is in capitals, unlike in the message, and the file is found all the same.
            GravaLinhas(CaminhoPrograma("txt") + "/FORNECEDOR.TXT", {"ACME"});
            Clica(form, "(Enter) Siga");
            EXPECT_TRUE(TextoDaJanela(form).contains("Qtde Importado = 1"));
            SalvaPng(form, "importar");
        })
        .Ok("campos para importação de cliente, defina")
        .Ok("arquivo [fornecedor.txt] na pasta");
    TImportarTxt::MostraCapturarTxt();
    // The code is filled up to 0012 and the supplier's to 007, but a blank one stays empty. Type,
    // unit and ativo are not in the layout, so they show what a new product starts with.
    EXPECT_THAT(Linhas("select codigo,codigofornecedor,tipoproduto,unidade,ativo from estoque order by recno"),
                ElementsAre("0012|007|Produto|UND|S", "0013||Produto|UND|S"));
    EXPECT_EQ(Valor("select tipocli from fornec where fantasia='ACME'"), "BOM");
}

}  // namespace
}  // namespace torvic
