/*
 * Exercises the issue of document numbers, ids and codes against a test database.
 * EspiaProximoNumero shows the next number of a series and ProximoNumero takes it, advancing a
 * counter kept in contador or, with numeracaomultiempresa on, in the row of the company in
 * empresa. Before a number is issued it is compared with those already stored in several tables,
 * and taken ones are passed over. ProximoId and NovoCodigo work from the highest stored value
 * instead. The counter row stays locked until the surrounding transaction ends, so two stations
 * cannot draw the same number.
 */
#include "common/numeracao/numeracao.h"

#include "common/numeracao/codigos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/sql/transacao.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using Numeracao = TTesteComUsuario;

// Contador is the value stored before the call, so Numero is one above it. Series of fixed width
// wrap to 1, as VN does after 99'999'999 and DOC after 99'999. NFE grows instead, from 999'999 to
// seven digits, and PV passes the 32-bit range. An empty counter counts as zero. VN stands twice
// because the table also selects prefix and column.
TEST_F(Numeracao, EachSeriesHasItsCounterFormAndRestart) {
    const struct {
        const char *Serie, *Tabela, *Coluna;
        TValor Contador;
        const char* Numero;
    } casos[] = {
        {"DC", "recpag", "numdocumento", {}, "DC-00000001/a0"},
        {"VN", "venda", "venda", 99'999'999, "VN-00000001/a0"},
        {"RTA", "recpag", "rateioautomatico", 99'998, "RTA-99999/a0"},
        {"DOC", "recpag", "doc", 99'999, "DOC-00001/a0"},
        {"PV", "venda", "prevenda", 4'999'999'999, "PV5000000000"},
        {"CO", "recpag", "cobranca", 56, "-00000057"},
        {"NFE", "venda", "numnotafiscaleletronica", 999'999, "1000000"},
        {"CTE", "venda", "numcte", 1, "00000002"},
        {"AT", "Concluid", "quilar", 4, "AT-00000005/a0"},
        {"OR", "Producao", "producaoorcamento", 6, "OR-00000007/a0"},
        {"VN", "pesquisa", "pesquisa", 8, "PESQ-00000009/a0"},
        {"", "pomcontrato", "contratopomero", 11, "12"},
    };
    for (const auto& caso : casos) {
        TcDb->Rede.Executa({"update contador set ?=?", Identificador(caso.Coluna), caso.Contador});
        // The peek must equal the number then issued, and a second peek must differ, which proves
        // that only ProximoNumero consumes.
        EXPECT_EQ(EspiaProximoNumero("MATRIZ", caso.Serie, caso.Tabela), caso.Numero);
        EXPECT_EQ(ProximoNumero("MATRIZ", caso.Serie, caso.Tabela), caso.Numero);
        EXPECT_NE(EspiaProximoNumero("MATRIZ", caso.Serie, caso.Tabela), caso.Numero);
    }
    EXPECT_EQ(ProximoNumero("MATRIZ", "XX", "venda"), "");

    // Without a machine code the suffix becomes the two-digit year, which is also stored in
    // anoatual. The DC row above left the counter at 1, hence 2 here.
    Variaveis.CodigoMaquina.clear();
    EXPECT_EQ(ProximoNumero("", "DC", "recpag"), "DC-00000002/24");
    EXPECT_EQ(TcDb->Rede.Valor("select anoatual from contador"), "24");
}

// Two series sharing a column would show here, as the second would get 002. The second pass yields
// 001 again because the counters per company are separate from the shared ones.
TEST_F(Numeracao, EverySeriesFindsItsColumnInBothModes) {
    const QStringList series =
        QString(
            "VN VC CV DV RS RC PP PD PF DF CP CC CD EI SI GE GS PE FR TR EX OP US BE LO TE SP PR OL "
            "OS OR OC AT DC RTA PV DAV CO NFE NFCE NFES NFP NFS RPS MDFE CTE")
            .split(' ');
    for (const bool porEmpresa : {false, true}) {
        DefineInterruptor("numeracaomultiempresa", porEmpresa);
        for (const QString& serie : series)
            EXPECT_TRUE(ProximoNumero("MATRIZ", serie, "venda").contains("001")) << serie.toStdString();
        for (const char* serie : {"RT", "DT", "DOC"})
            EXPECT_TRUE(ProximoNumero("MATRIZ", serie, "recpag").contains("001")) << serie;
    }
}

// The counter goes from 41 past 42, which MATRIZ has used, to 43. That OUTRA bears 43 does not
// matter. The peek still shows 42, since it does not look for used numbers.
TEST_F(Numeracao, AUsedNumberIsSkippedAndConsumed) {
    TcDb->Rede.Executa("update contador set venda=41");
    TcDb->Rede.Executa(
        "insert into venda (empresa,numero) values ('MATRIZ','VN-00000042/a0'),('OUTRA','VN-00000043/a0')");
    TcDb->Rede.Executa("insert into atendcli (numero) values ('AT-00000001/a0')");
    EXPECT_EQ(EspiaProximoNumero("MATRIZ", "VN", "venda"), "VN-00000042/a0");
    EXPECT_EQ(ProximoNumero("MATRIZ", "VN", "venda"), "VN-00000043/a0");
    EXPECT_EQ(TcDb->Rede.Valor("select venda from contador"), 43);
    // AT numbers are sought in atendcli, in the documents of recpag, where an instalment suffix
    // such as -01 still counts, and in agenda. With 1, 2 and 3 taken there, 4 is next.
    TcDb->Rede.Executa("insert into recpag (documento,tipo) values ('AT-00000002/a0-01','2')");
    TcDb->Rede.Executa("insert into agenda (vendagerada) values ('AT-00000003/a0')");
    EXPECT_EQ(ProximoNumero("MATRIZ", "AT", "concluid"), "AT-00000004/a0");
    // A split that came from a branch and was archived here.
    TcDb->Rede.Executa("insert into recpag (documentoauxiliar) values ('DT-00000001/a0')");
    TcDb->Rede.Executa("insert into hstconta (documentoauxiliar) values ('DT-00000002/a0')");
    EXPECT_EQ(ProximoNumero("", "DT", "recpag"), "DT-00000003/a0");
}

TEST_F(Numeracao, CompaniesCountApartAndNoCompanyUsesTheSharedCounter) {
    DefineInterruptor("numeracaomultiempresa");
    TcDb->Rede.Executa("insert into empresa (descricao) values ('FILIAL')");
    TcDb->Rede.Executa("update contador set numdocumento=70");
    EXPECT_EQ(ProximoNumero("MATRIZ", "DC", "recpag"), "DC-00000001/a0");
    EXPECT_EQ(ProximoNumero("FILIAL", "DC", "recpag"), "DC-00000001/a0");
    EXPECT_EQ(ProximoNumero("", "DC", "recpag"), "DC-00000071/a0");
    // One draw for each company makes 2, so the draw without a company touched neither row.
    EXPECT_EQ(TcDb->Rede.Valor("select sum(numeronumdocumento) from empresa"), 2);
    // What MATRIZ issued leaves no gap in the documents of FILIAL.
    TcDb->Rede.Executa("insert into danfemdfe (empresa,nf) values ('MATRIZ','000001')");
    TcDb->Rede.Executa("insert into danfecte (empresa,nf) values ('MATRIZ','000001')");
    // The stored note has eight digits while NFE prints six, so the search for used numbers must
    // not depend on the padding.
    TcDb->Rede.Executa("insert into danfe (empresa,notafiscal,tiponfcnfe) values ('MATRIZ','00000001','NFE')");
    TcDb->Rede.Executa("insert into os (empresa,numero) values ('MATRIZ','OS-00000001')");
    TcDb->Rede.Executa("insert into hstcobra (id_titulo,empresa) values (9,'MATRIZ')");
    // The row names only title 9, whose company is found through hstcobra.
    TcDb->Rede.Executa("insert into fatotitulo (id_titulo,fato,numero) values (9,'F','OS-00000001/a0')");
    for (const auto& [serie, numero] :
         {std::pair{"MDFE", "000001"}, {"CTE", "000001"}, {"NFE", "000001"}, {"OS", "OS-00000001/a0"}}) {
        EXPECT_EQ(ProximoNumero("FILIAL", serie, "venda"), numero);
        EXPECT_NE(ProximoNumero("MATRIZ", serie, "venda"), numero);
    }

    // Those that came from a branch, and those of titles whose orders stayed at the other end.
    TcDb->Rede.Executa("insert into os (empresa,numero) values ('FILIAL','OS-00000002/a0')");
    TcDb->Rede.Executa("insert into oshst (empresa,numero) values ('FILIAL','OS-00000003/a0')");
    TcDb->Rede.Executa("insert into recpag (empresa,documentoauxiliar) values ('FILIAL','OS-00000004/a0')");
    TcDb->Rede.Executa("insert into hstconta (empresa,documentoauxiliar) values ('FILIAL','OS-00000005/a0')");
    TcDb->Rede.Executa("insert into hstcobra (id_titulo,empresa) values (10,'FILIAL')");
    // FILIAL has drawn 1 itself, and 2 to 6 are taken one table at a time. Number 7 belongs to
    // title 11, which has no row in hstcobra, and is passed over all the same, so 8 comes next.
    TcDb->Rede.Executa(
        "insert into fatotitulo (id_titulo,fato,numero) values (10,'F','OS-00000006/a0'),(11,'D','OS-00000007/a0')");
    EXPECT_EQ(ProximoNumero("FILIAL", "OS", "os"), "OS-00000008/a0");

    TRobo robo;
    robo.Ok("a empresa [EXTINTA] não foi encontrada");
    EXPECT_EQ(ProximoNumero("EXTINTA", "DC", "recpag"), "");
    // Inside a transaction the unknown company raises TErro instead of showing a dialog, so the
    // caller's work is undone as a whole.
    const TTransacao transacao(TcDb->Rede);
    EXPECT_THROW(ProximoNumero("EXTINTA", "DC", "recpag"), TErro);
}

TEST_F(Numeracao, ACounterStaysLockedUntilItsTransactionEndsAndARollbackGivesTheNumberBack) {
    TConexao outraEstacao(TcDb->Rede.Parametros);
    {
        // This transaction is never confirmed, so its end gives the number back and the draw after
        // the block repeats 1.
        TTransacao transacao(TcDb->Rede);
        EXPECT_EQ(ProximoNumero("", "CO", "recpag"), "-00000001");
        // With nowait the second connection fails at once instead of waiting for the row.
        EXPECT_THROW(outraEstacao.Consulta("select cobranca from contador for update nowait"), TErroSql);
        EXPECT_EQ(ProximoId(transacao, "vendedor", "id_vendedor"), IdDeAna + 1);
        EXPECT_THROW(TTrava(outraEstacao, "id_vendedor", 0), TErroSql);
    }
    EXPECT_EQ(ProximoNumero("", "CO", "recpag"), "-00000001");
}

// The rows pile up from case to case, so each id is one above the highest in cliente, ocorreu and
// ocorreuhst together: 5, 8 and 12 give 6, 9 and 13. The column of the same name in clipot is
// counted on its own.
TEST_F(Numeracao, ANewClientNeverTakesAnIdThatContactsStillBear) {
    const std::pair<TSql, qint64> casos[] = {{"insert into cliente (id_cliente) values (5)", 6},
                                             {"insert into ocorreu (id_cliente) values (8)", 9},
                                             {"insert into ocorreuhst (id_cliente) values (12)", 13}};
    for (const auto& [insercao, id] : casos) {
        GravaSql(insercao);
        TTransacao transacao(TcDb->Rede);
        EXPECT_EQ(ProximoId(transacao, "cliente", "id_cliente"), id);
        EXPECT_EQ(ProximoId(transacao, "clipot", "id_cliente"), 1);
    }
}

// Compared as text, 999 would beat 1200. As numbers 1200 wins and gives 1201, while the 5000 of
// OUTRA is left out.
TEST_F(Numeracao, CodesFollowTheHighestAsANumber) {
    TcDb->Rede.Executa(
        "insert into estoque (empresa,codigo) values "
        "('MATRIZ','9'),('MATRIZ','999'),('MATRIZ','1200'),('OUTRA','5000'),('OUTRA','010')");
    EXPECT_EQ(NovoCodigo(TTipoCodigo::Estoque, "MATRIZ"), "0000001201");
    // The third argument caps the search and sets the width: 9 is the highest code up to 500, so
    // 10 follows in three digits. With 999 the sum is 1000, of which the last three digits remain.
    EXPECT_EQ(NovoCodigo(TTipoCodigo::Estoque, "MATRIZ", "500"), "010");
    EXPECT_EQ(NovoCodigo(TTipoCodigo::Estoque, "MATRIZ", "999"), "000");
    EXPECT_EQ(NovoCodigo(TTipoCodigo::Pet), "1");

    TcDb->Rede.Executa("update cliente set codigo='41',codigoparticipante='9'");
    TcDb->Rede.Executa("update fornec set codigoparticipante='10'");
    EXPECT_EQ(NovoCodigo(TTipoCodigo::Cliente), "0000000042");
    // Clients and suppliers share this sequence, and 10 beats 9 only when compared as numbers.
    EXPECT_EQ(ProximoParticipante(), 11);
}

}  // namespace
}  // namespace torvic
