/*
 * Damages rows, settings files and scripts on purpose and checks that declaring a table or
 * starting the system mends them. Most repairs go through one list of cases, in which a table is
 * spoilt, declared and queried. Others have tests of their own because they need files, a second
 * run or a direct call, as with PreencheCest and CorrigeIdCliente. The cases share one database
 * within a test, so their order matters.
 */
#include "db/schema/reparos.h"

#include <QFile>

#include "apoio.h"
#include "db/schema/maquina.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

class Reparos : public TTesteComEsquema {};

TEST_F(Reparos, TheStartMendsTheWorkstationsSettings) {
    // The server tells where its files are, and the test cuts them there directly, so it must run
    // on the server's machine with the right to write in that folder.
    const QString arquivos = TcDb->Local.Valor("select concat(@@datadir, database(), '/configgrlb1')").Texto();
    TcDb->Local.Executa("update configgrla0 set numerocaixa='b1'");
    DefineMaquina();
    // MyISAM keeps the rows in .MYD and the index in .MYI. An emptied index can be rebuilt from
    // the rows, so MINHA survives; with the row file cut to 40 bytes or to nothing, a new row
    // takes its place.
    const std::tuple<const char*, qint64, bool> casos[] = {{".MYI", 0, true}, {".MYD", 40, false}, {".MYD", 0, false}};
    for (const auto& [extensao, bytes, mantida] : casos) {
        SCOPED_TRACE(extensao);
        TcDb->Local.Executa("update configgrlb1 set empresalocal='MINHA'");
        // This makes the server close the table, so that it opens the shortened file next time
        // instead of working on from what it holds.
        TcDb->Local.Executa("flush tables configgrlb1");
        ASSERT_TRUE(QFile::resize(arquivos + extensao, bytes));
        IniciaEsquema();
        const TResultado linhas = TcDb->Local.Consulta("select numerocaixa, empresalocal='MINHA' from configgrlb1");
        // Whatever was lost, the table must end with a single row that bears the code b1.
        ASSERT_EQ(linhas.Total(), 1);
        EXPECT_EQ(linhas.Valor().Texto(), "b1");
        EXPECT_EQ(linhas.Valor(0, 1).Inteiro(), mantida);
    }
}

TEST_F(Reparos, DeclaringATableMendsItsOldRows) {
    // New values of id_recpag are unique across recpag and hstconta. With 40 in one and 55 in the
    // other, the two empty ones become 56 and 57. In the next case, recno 7 is free and becomes
    // the id, while 40 and 55 are taken, so those rows get 58 and 59; the row without tipo is
    // removed. Phones lose their punctuation but keep a leading plus, and participant codes of -3
    // and 0 are cleared. Cities are cleaned and entered once whatever their case, and % leaves
    // nothing to enter.
    const struct {
        const char* Tabela;
        const char* Antes;
        const char* Consulta;
        const char* Depois;
    } casos[] = {
        {"hstconta",
         "insert into recpag (tipo, id_recpag) values ('2', 40);\n"
         "insert into hstconta (id_recpag) values (null), (55), (null)",
         "select id_recpag from hstconta order by recno", "56 55 57"},
        {"recpag",
         "insert into recpag (recno, tipo, id_recpag) values (7, '2', 0), (8, null, 1), (40, '2', null), (55, '2', 0)",
         "select id_recpag from recpag order by recno", "40 7 58 59"},
        {"recpag", "update recpag set valororiginal=null, valorprevisto=100, datavencimento='2024-03-10'",
         "select distinct valororiginal, datacompetencia from recpag", "100|10/03/2024"},
        {"cliente",
         "insert into cliente (celular, celularcob, codigoparticipante) values "
         R"(('(71) 9999-0000', '71\\88', 'ABC1'), ('+5571', '7.1/2', '-3'), (null, '', '0'), (null, '', '12'))",
         "select celular, celularcob, codigoparticipante, ativo from cliente where id_cliente>1",
         "7199990000|7188|ABC1|S +5571|712|-|S -||-|S -||12|S"},
        {"cidade", "insert into cliente (cidade) values (' ILHÉUS;'), ('ilhéus'), ('; D''AVILA'), ('%')",
         "select cidade from cidade where atualizado is not null order by 1", "DAVILA ILHÉUS SALVADOR"},
        {"cidade", "do 0", "select cidade from cliente where cidade<>''", "SALVADOR ILHÉUS ilhéus DAVILA"},
        {"bairro",
         "insert into cep (cidade, bairro) values ('SALVADOR', 'BARRA'), ('RECIFE', 'PINA');\n"
         "update cliente set bairrocomercial='Barra', bairrocob='PITUBA\"'",
         "select bairro from bairro order by recno", "BARRA PITUBA"},
        {"empresa",
         "delete from cfblob;\ninsert into cfblob (nome, status) values ('calcularicmsretido', 'T');\n"
         "insert into empresa (descricao) values ('Filial')",
         "select id_empresa, calcularicmsretido, empresasimplesnacional from empresa", "1|F|F 2|T|F"},
        {"configgeral", "update configgeral set titulovendedor='', ajustecodigoposicao='3'",
         "select titulovendedor, ajustecodigoposicao from configgeral", "Responsável / Vendedor|3"},
        {"ocorreu", "insert into ocorreu (ocorrencia) values ('JUDICIAL'), ('OUTRA')",
         "select id_ocorrencia from ocorreu", "15 -"},
        // The last of them is one of two, nobody knows which.
        {"atendcli",
         "insert into cliente (id_cliente, fantasia, empresa) values (5, 'SOL', 'NORTE'), (6, 'LUA', 'NORTE'), "
         "(7, 'LUA', 'SUL');\n"
         "insert into vendedor (nome, empresa) values ('RUI LIMA', 'SUL');\n"
         "insert into agenda (fantasia, vendedor) values ('SOL', 'RUI LIMA'), ('LUA', 'RUI LIMA'), ('LUA', '');\n"
         "insert into concluid (cliente, empresa, id_cliente) values ('SOL', 'SUL', null), ('LUA', 'SUL', 5), "
         "('LUA', 'SUL', 6), ('MAR', '', null), ('LUA', 'Vendas', 0)",
         "select fantasia, id_cliente from agenda union all select cliente, id_cliente from concluid",
         "SOL|5 LUA|7 LUA|- SOL|5 LUA|7 LUA|6 MAR|- LUA|0"},
        {"icatividade", "delete from icatividade where nomeatividade='Descartar Reserva'",
         "select visivel, programada from icatividade where nomeatividade='Descartar Reserva'", "S|S"},
        {"estado",
         "alter table estado drop picmsinterpart, modify icmssubstituicao double(8,7);\n"
         "update estado set picmsinter=0",
         "select picmsinter, column_type from estado, information_schema.columns where codigo='SP' "
         "and table_schema=database() and table_name='estado' and column_name='icmssubstituicao'",
         "7|double(16,7)"},
        {"sysmsg",
         "update sysmsg set descricaodetalhadaerro=convert('Código' using utf8mb4) where recno=1;\n"
         "delete from sysmsg where recno>2",
         "select convert(left(descricaodetalhadaerro,6) using latin1),convert(left(descricaodetalhadasolucao,2) using "
         "latin1) from sysmsg",
         "Código|Vá A impr|Vá"},
        {"estado", "update estado set picmsinter=4", "select distinct picmsinter from estado", "4"},
        // Two companies may have the same number, and a tank of the same name.
        {"venda",
         "insert into caixa (empresa, documento, datahoraemissao) values ('MATRIZ', 'VN-00000001/a0', '2024-03-01'), "
         "('FILIAL', 'VN-00000001/a0', '2024-03-02');\n"
         "insert into venda (empresa, numero) values ('FILIAL', 'VN-00000001/a0'), ('MATRIZ', 'VN-00000001/a0')",
         "select date(emissao) from venda order by recno", "02/03/2024 01/03/2024"},
        {"movihst", "insert into movihst (empresa, numero) select empresa, numero from venda order by recno",
         "select date(emissao) from movihst order by recno", "02/03/2024 01/03/2024"},
        {"movdet",
         "insert into tanque (empresa, nome, codigo) values ('MATRIZ', 'T1', 'GAS'), ('FILIAL', 'T1', 'ALC');\n"
         "insert into movdet (empresa, tanque) values ('FILIAL', 'T1'), ('MATRIZ', 'T1')",
         "select codigo from movdet order by recno", "ALC GAS"},
        {"funcao", "update vendedor set tipo='GERENTE'", "select id_funcao from funcao where descricao='GERENTE'", "7"},
    };
    // For agenda and concluid the name decides first: SOL exists once and gets 5 even under
    // another company. LUA exists twice, so the company, or that of the seller RUI LIMA, leads to
    // 7. An id whose client has the right name stays, as 6 does, while 5 belongs to SOL and is
    // replaced. Sales and tanks are matched by company as well as number or name, which is why
    // FILIAL gets its own date and ALC. GERENTE becomes 7 after the six seeded functions.
    for (const auto& caso : casos) {
        // Each case starts from what the earlier ones left. The second for cidade does nothing but
        // read the clients cleaned by the first, and movihst copies its rows from venda, so moving
        // a case can change its result.
        Roda(caso.Antes);
        EXPECT_TRUE(DeclaraTabela(caso.Tabela)) << qPrintable(LinhasDoLog().join('\n'));
        EXPECT_EQ(Linhas(caso.Consulta), caso.Depois) << caso.Antes;
    }
}

TEST_F(Reparos, WhatWasSaidToAClientStaysHisWhereAnotherCompanysHasHisName) {
    // The two namesakes differ in company, and 6 is the older one.
    Roda("insert into cliente (id_cliente, fantasia, empresa) values (6, 'LUA', 'NORTE'), (7, 'LUA', 'SUL')");
    // The four rows stand for a right id, a missing one, one that no client has, and one whose
    // client is unknown by name too. The truncate restarts recno, so that the result keeps this
    // order on each call.
    const auto declara = [](const QString& tabela) {
        Roda(QString("truncate %1;\ninsert into %1 (cliente, empresa, id_cliente) values "
                     "('LUA', 'SUL', 6), ('LUA', 'SUL', null), ('LUA', '', 99), ('MAR', '', 99)")
                 .arg(tabela));
        EXPECT_TRUE(DeclaraTabela(tabela));
        return Linhas("select id_cliente from " + tabela + " order by recno");
    };
    for (const char* tabela : {"ocorreu", "ocorreuhst"}) EXPECT_EQ(declara(tabela), "6 7 6 99") << tabela;
    // Older versions noted the id of the oldest.
    Roda("drop table fatotitulo");
    // The first row shows the difference: without fatotitulo the database counts as an older one,
    // so the noted 6 may be just the first namesake and the company decides for 7. Before, the
    // same 6 was kept.
    for (const char* tabela : {"ocorreu", "ocorreuhst"}) EXPECT_EQ(declara(tabela), "7 7 6 99") << tabela;
}

TEST_F(Reparos, ASeedScriptRunsWholeOrNotAtAll) {
    const QString script = PreparaCaminho("natureza.txt");
    // Both kinds of quotes hold a semicolon, and the first a doubled quote too, so splitting at
    // each semicolon would break the statement.
    const QString insere = "insert into natureza (descricao) values ('a;''b'), (\"é;\");";
    GravaLinhas(script, {insere, "nonsense;"});
    // The declaration succeeds even though the script fails, and the good insert before the bad
    // line is undone with it.
    EXPECT_TRUE(DeclaraTabela("natureza"));
    EXPECT_EQ(Linhas("select descricao from natureza"), "");
    GravaLinhas(script, {insere, ""});
    EXPECT_TRUE(DeclaraTabela("natureza"));
    EXPECT_EQ(Linhas("select descricao from natureza order by recno"), "a;'b é;");
    // A script left behind would fill natureza at later declarations.
    QFile::remove(script);
}

TEST_F(Reparos, CestCodesArePaddedFilledOrCleared) {
    // The column is widened so that the codes of nine characters fit as they stand. One row of
    // tabcest serves two ncm values, 1111 and 2222.
    Roda(
        "alter table estoque modify cest varchar(9);\ndelete from estoque;\n"
        "insert into tabcest (ncm, cest) values ('1111 2222', '123456');\n"
        "insert into estoque (ncm, cest) values ('2222', '12345'), ('2222', '123456789'), ('3333', '123456789'), "
        "('1111', null), ('3333', '')");
    PreencheCest();
    // 12345 is padded to seven digits. Nine digits are too many, so 2222 gets the table's code,
    // padded as well, and 3333, which the table lacks, is cleared to null. A missing code is
    // filled for 1111, while the empty text of the last row is left alone.
    EXPECT_EQ(Linhas("select cest from estoque order by recno"), "0012345 0123456 - 0123456 ");
    EXPECT_EQ(LinhasDoLog("Atualizado CEST").size(), 3);
}

TEST_F(Reparos, ClientsThatShareAnIdAreRenumbered) {
    Roda(
        "insert into cliente (fantasia, id_cliente) values ('A', 5), ('B', 9), ('C', 5);\n"
        "insert into fornec (fantasia, id_fornecedor) values ('C', 1);\n"
        "insert into venda (cliente, tipo) values ('C', '1'), ('C', '2')");
    CorrigeIdCliente();
    // A and C share 5 and both get new numbers after the highest, 9. B and the client that was
    // there before keep theirs.
    EXPECT_EQ(Linhas("select id_cliente from cliente order by recno"), "1 10 9 11");
    // The name C is both a client and a supplier. The sale of tipo 1 takes the new client number
    // 11, the one of tipo 2 the supplier's 3.
    EXPECT_EQ(Linhas("select id_cliente, id_fornecedor from venda order by recno"), "11|- -|3");
}

}  // namespace
}  // namespace torvic
