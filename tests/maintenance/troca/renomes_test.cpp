/*
 * Renames companies, centres, clients and accounts at one end of the exchange between a head
 * office and its branch, passes packages between them, and checks that the titles in recpag stay
 * the same under the name that the reading end uses. Entra chooses the installation whose database
 * the next statements touch, and FixaRelogio sets the hour with which they stamp a title. A rename
 * is an update of the registry together with PropagaRenome over the tables that repeat the name.
 * The order of the calls matters, since a package holds the names of the moment when it was sent.
 */
#include "common/tabelas/referencias.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// Each end goes by the name that it has for the branch, and for the head office.
TEST_F(Troca, ACompanyIsTheSameUnderTheNameThatEachEndGaveIt) {
    // The registry row changes first, then the titles, clients and sales that repeat its name.
    // Without the second step those tables would keep the old name while empresa already has the
    // new one.
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update empresa set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("empresa", "recpag cliente venda"), {antigo, novo});
    };
    const auto edita = [](int hora, const char* historico) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set historico=?,?", QString(historico), MomentoDaAlteracao});
    };
    const auto titulos = [] { return Linhas("select empresa,historico from recpag where documento='A'"); };
    Sql("insert into empresa (descricao) values ('MATRIZ'),('NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (2,'MATRIZ','2','B','2024-03-02')");
    // As the company that each installation begins with.
    renomeia("Empresa", "MATRIZ");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    EnviaDaMatriz({"Cliente"});
    Entra("NORTE");
    renomeia("Empresa", "NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    EnviaDaFilial();
    Entra("MATRIZ");
    // These renames fall between sending and receiving. The package still says NORTE, and the head
    // office, which meanwhile says NORTE 1, has to file the title and the client under its own
    // name.
    renomeia("NORTE", "NORTE 1");
    renomeia("MATRIZ", "SEDE");
    RecebeNaMatriz({"NORTE 1"});
    EXPECT_THAT(titulos() + Linhas("select empresa from cliente"), ElementsAre("NORTE 1|", "NORTE 1"));

    edita(12, "x");
    MatrizEnviarFilial(Marco("SEDE"), {"Movimento Financeiro", "Cliente"});
    RecebeNoNorte();
    EXPECT_THAT(titulos() + Linhas("select empresa from cliente"), ElementsAre("NORTE|x", "NORTE"));
    EXPECT_EQ(Valor("select count(*) from recpag"), "1") << "the head office's own titles stay there";

    renomeia("NORTE", "N2");
    edita(13, "z");
    FilialEnviarMatriz(Marco("N2"));
    RecebeNaMatriz({"NORTE 1"});
    EXPECT_THAT(titulos(), ElementsAre("NORTE 1|z"));

    // Each still knows until when it has the other's data.
    renomeia("NORTE 1", "NORTE 3");
    EXPECT_EQ(RecebidoAte(HojeDoTeste), HojeDoTeste);
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE 3"), HojeDoTeste);
    MatrizEnviarFilial(Marco("SEDE"), {"Movimento Financeiro"});
    Entra("NORTE");
    // The package is read at the branch, which looks itself up as N2 although the sender has come
    // to call it NORTE 3.
    EXPECT_EQ(DadosDaFilialAte("N2", MudancasDoPacote(ftp.Caminho("Sede.zip")).value()).Data, HojeDoTeste);
}

/// The exchange names its packages by the first letters of that name.
TEST_F(Troca, AHeadOfficeWithALongNewNameStillReachesItsBranches) {
    // Sets the name of the head office together with the code derived from it, since the packages
    // go by that code. It serves both for a true rename and to let the branch go on with a former
    // name.
    const auto chama = [](const QString& matriz) {
        Configuracoes.EmpresaMatriz = matriz;
        Configuracoes.MatrizFtp = CodigoNaTroca(matriz);
    };
    const auto passaASeChamar = [&](const char* antigo, const char* novo) {
        Entra("MATRIZ");
        Sql({"update empresa set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("empresa", "recpag cliente"), {antigo, novo});
        chama(novo);
        Configuracoes.FilialFtp = Configuracoes.MatrizFtp;
    };
    // PADARIA SUL begins like the PADARIA CENTRAL that the head office will be called, so the
    // first letters alone cannot tell the two apart.
    Sql("insert into empresa (descricao) values ('NORTE'),('PADARIA SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    EnviaDaMatriz({"Movimento Financeiro"});
    int hora = 8;
    for (const auto& [antigo, novo] : {std::pair("MATRIZ", "PADARIA CENTRAL"), {"PADARIA CENTRAL", "SEDE"}}) {
        FixaRelogio(HojeDoTeste, {++hora, 0, 0});
        passaASeChamar(antigo, novo);
        Sql({"update recpag set historico=?,?", QString(novo), MomentoDaAlteracao});
        MatrizEnviarFilial(Marco(Configuracoes.FilialFtp.trimmed()), {"Movimento Financeiro"});
        robo.Ok("é o desta instalação").Ok("falha nas filiais");
        MatrizReceberFilial(Marco("MATRIZ"), {novo});
        // Back to the former name before the branch receives: it has not heard of the rename and
        // must still find the package of its head office.
        chama("MATRIZ");
        RecebeNoNorte();
        EXPECT_EQ(Valor("select historico from recpag"), novo);
    }
    // This one calls it as it was called in between.
    chama("PADARIA CENTRAL");
    Sql("update recpag set historico='',datahoraatualizado=null");
    RecebeNoNorte();
    EXPECT_EQ(Valor("select historico from recpag"), "SEDE");
}

/// The head office begins the year with new centres. The branch goes on with its own, is paid for a title and files
/// another one. The income statement of last year would change.
TEST_F(Troca, ATitleKeepsItsCentreWhereItsFormerNameIsThatOfANewOne) {
    const std::vector<TReferencia> titulos = EmTabelas("custoprincipal", "recpag");
    Sql("insert into ccustop (descricao) values ('VENDAS')");
    // Of two titles that differ in their centres alone, either may stay.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,custoprincipal,datahoraatualizado) select "
        "seq,seq,'NORTE','2','2024-03-02',if(seq=9,'OUTRO','VENDAS'),now() from seq_1_to_9");
    Desce({"Movimento Financeiro"});
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    // The old name is freed first: the eight titles and the registry row become VENDAS 2023. Then
    // VENDAS is created as another centre, and AnotaNomeNovo records that this name is now a new
    // one.
    PropagaRenome(TcDb->Rede, titulos, {"VENDAS", "VENDAS 2023"});
    Sql("update ccustop set descricao='VENDAS 2023' where descricao='VENDAS'");
    Sql("insert into ccustop (descricao) values ('VENDAS')");
    AnotaNomeNovo(TcDb->Rede, titulos, "VENDAS");
    Entra("NORTE");
    Sql({"update recpag set tipo='4',datapagamento=curdate(),valorreal=9,? where id_titulo=1", MomentoDaAlteracao});
    {
        TTransacaoDeTitulos transacao;
        // Title 9 gets its VENDAS by a write at the branch, noted for that column in the same
        // transaction. Title 1 was merely paid, so its VENDAS is still the old centre and must
        // arrive as VENDAS 2023.
        Sql({"update recpag set custoprincipal='VENDAS',? where id_titulo=9", MomentoDoBoleto()});
        LembraAnotacoes(transacao, 9, {"custoprincipal"});
        transacao.Confirma();
    }
    Sobe();
    EXPECT_THAT(Linhas("select custoprincipal,count(*),sum(tipo='4') from recpag group by 1"),
                UnorderedElementsAre("VENDAS 2023|8|1", "VENDAS|1|0"));
}

TEST_F(Troca, ATitleKeepsItsCentreWhereTwoChangeTheirNames) {
    Sql("insert into ccustop (descricao) values ('LOJA'),('OFICINA')");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,custoprincipal,datahoraatualizado) select "
        "seq,seq,'NORTE','2','2024-03-02',if(seq=9,'OFICINA','LOJA'),now() from seq_1_to_9");
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    // Two names change places by way of a third. Without TROCA the eight titles of LOJA and the
    // one of OFICINA would fall together under one name. The head office ends with 8 in OFICINA
    // and 1 in LOJA, while the branch goes on with 8 in LOJA and 1 in OFICINA.
    for (const auto& [minuto, antigo, novo] :
         {std::tuple(1, "LOJA", "TROCA"), {2, "OFICINA", "LOJA"}, {3, "TROCA", "OFICINA"}}) {
        FixaRelogio(HojeDoTeste + 1, {9, minuto, 0});
        Sql({"update ccustop set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("custoprincipal", "recpag"), {antigo, novo});
    }
    const TSql centros = "select custoprincipal,count(*) from recpag group by 1";
    Sobe();
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("OFICINA|8", "LOJA|1"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("LOJA|8", "OFICINA|1"));
}

/// The new name that a package brings is no later write of the titles than the correction that it brings too.
TEST_F(Troca, ANewNameDoesNotRevertWhatWasCorrectedWithIt) {
    robo.Tolera("Ficou um só cliente");
    const auto cadastra = [](const char* nome, int hora, const char* vencimento) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"insert into cliente (fantasia,cpf,empresa) values (?,'111.444.777-35','NORTE')", QString(nome)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento,datavencimento,datahoraatualizado) "
             "values (1,'NORTE','2',?,'2024-03-02',?,now())",
             QString(nome), QString(vencimento)});
    };
    cadastra("NOVA", 10, "2024-05-31");
    Entra("NORTE");
    cadastra("VELHA", 9, "2024-04-30");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    // At 11 the branch learns that VELHA and NOVA are one client, and its title gets the other
    // name. Were that stamped as a write of 11, its due date of 30 April, typed at 9, would beat
    // the 31 May that the head office typed at 10.
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select cliente,datavencimento from recpag"), ElementsAre("NOVA|31/05/2024"));
}

/// Nobody wrote the titles when an account or a client got another name, and the other end did write the first.
TEST_F(Troca, ANewNameDoesNotRevertWhatTheOtherEndCorrected) {
    const auto lanca = [](int valor, int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,clienteconta,datadocumento,valorprevisto,"
             "datahoraatualizado) values (1,'NORTE','2','JOAO','ITAU','2024-01-02',?,now()),"
             "(2,'NORTE','2','JOAO','ITAU','2024-01-02',50,'2024-01-02')",
             valor});
    };
    lanca(100, 9);
    Sql("update conta set clienteconta='ITAU PJ' where clienteconta='ITAU'");
    Sql("insert into cliente (fantasia,empresa) values ('JOAO SILVA','NORTE')");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag hstconta"), {"ITAU", "ITAU PJ"});
    PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag hstconta"), {"JOAO", "JOAO SILVA"});
    Entra("NORTE");
    lanca(90, 10);
    // The branch wrote 90 at 10, after the 100 of 9 and before the renames of 11. The head office
    // must take the 90 and yet keep the client's new name.
    Sobe();
    const auto titulos = [] { return Linhas("select cliente,valorprevisto from recpag order by id_titulo"); };
    EXPECT_THAT(titulos(), ElementsAre("JOAO SILVA|90", "JOAO SILVA|50"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(titulos(), ElementsAre(Tem("|90"), "JOAO SILVA|50"));
}

}  // namespace
}  // namespace torvic
