/*
 * Checks how one company's data comes from another installation's backup into the head office's
 * database. A test typically fills both databases, switching with Entra, writes the archives with
 * Traz, and runs the capture through the window, through CapturarWinchester, whose messages robo
 * is told of beforehand, or through CapturaEmpresa, which returns a report. The result is then
 * read with SQL. The order matters: Traz backs up the installation entered last and leaves the
 * test at MATRIZ, so that whatever is written after it belongs to the head office.
 */
#include "maintenance/troca/captura.h"

#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/referencias.h"
#include "db/schema/declaracao.h"
#include "maintenance/falha_legivel.h"
#include "maintenance/troca/antena.h"
#include "maintenance/troca/cancelamento.h"
#include "maintenance/troca/instalacoes.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/procedimentos.h"

namespace torvic {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class Captura : public TTesteComInstalacoes {
protected:
    // A test starts at MATRIZ: what it writes before its first Entra is found there again after
    // Traz.
    Captura() {
        Sql("insert into empresa (descricao) values ('NORTE')");
        QDir().mkpath(pasta);
    }

    /// Backs tables of the installation last entered up into the head office's folder, with the lists of people, as in
    /// any backup, and goes there.
    void Traz(QStringList tabelas) {
        tabelas += Listas;
        tabelas.removeDuplicates();
        // ASSERT leaves only this method, so after a failed backup the test goes on where it was,
        // not at MATRIZ.
        ASSERT_THAT(FazBackup({.Tabelas = tabelas, .Destino = pasta}), IsEmpty());
        Entra("MATRIZ");
    }

    /// The archives that wait, but for these lists.
    QStringList Esperam() const {
        QStringList nomes = NomesEm(pasta);
        // chopped(4) takes the .zip off, so cliente.zip is compared as cliente. Traz adds both
        // lists to each backup, and their presence says nothing about the tables a test asked for.
        nomes.removeIf([](const QString& nome) { return Listas.contains(nome.chopped(4)); });
        return nomes;
    }

    static inline const QStringList Listas{"cliente", "fornec"};
    const QString pasta = PastaDaCaptura();
};

// Of the head office's titles only 7/X is replaced, its 1 by the branch's 13. 7/Y is another
// client's, and 8/X is already paid here, so its 3 stays and the open 14 does not come in. SUL's
// 100 stays out, and so does the 9 of 29 February, a day before the period.
TEST_F(Captura, OnlyTheChosenCompanysTitlesArriveAndOnlyTheirEarlierVersionsGo) {
    const TSql colunas = "(empresa,documento,cliente,datadocumento,valorreal,valorprevisto)";
    Sql(
        {"insert into recpag ? values ('NORTE','7','X','2024-03-02',null,1),('NORTE','7','Y','2024-03-02',null,2),"
         "('NORTE','8','X','2024-03-02',3,3)",
         colunas});
    Sql("update recpag set datapagamento='2024-03-05' where valorreal=3");
    Entra("NORTE");
    Sql(
        {"insert into recpag ? values ('NORTE','100','X','2024-03-02',0,11),('SUL','100','X','2024-03-02',0,12),"
         "('NORTE','7','X','2024-03-02',0,13),('NORTE','8','X','2024-03-02',0,14),('NORTE','9','X','2024-02-29',0,15)",
         colunas});
    Sql("update recpag set datahoraatualizado=now()");
    Traz({"recpag"});

    // The steps are handed over first and run when MostraAntena opens the window further down. The
    // messages, too, are announced before the key or click that raises them.
    robo.Janela<TAntena>([&](TAntena& form) {
        auto* lista = ControleDe<TListaMarcavel>(form);
        robo.Ok("caixa.zip não será possível capturar");
        // A space ticks the current row. The first item needs caixa.zip, which Traz did not bring,
        // so its tick is taken back with a message.
        for (const char* item : {"Movimento do Varade vo Zuzad", "Movimento Financeiro"}) {
            lista->setCurrentRow(lista->Itens().indexOf(item));
            Preenche(lista, " ");
        }
        EXPECT_THAT(lista->Marcados(), ElementsAre("Movimento Financeiro"));
        robo.Ok("Defina a Empresa a Capturar");
        Clica(form, "Siga");
        ControleDe<TCombo>(form)->DefineTexto("NORTE");
        SalvaPng(form, "captura");
        robo.Ok("Captura concluída com Sucesso");
        Clica(form, "Siga");
    });
    EXPECT_TRUE(TAntena::MostraAntena(TModoAntena::Local));
    EXPECT_THAT(Linhas("select documento,valorprevisto from recpag"),
                UnorderedElementsAre("7|2", "8|3", "100|11", "7|13"));
    // The test sets no dates, so 01/03/2024 to 15/03/2024 is the period that the window proposes.
    EXPECT_THAT(LinhasDoLog("Capturar HD"),
                ElementsAre(Tem("Captura da Empresa=NORTE Início=01/03/2024 Fim=15/03/2024 Arquivo [Financeiro]"),
                            Tem("Arquivo [Financeiro] ( Duração=")));
    // Adding the two lists checks both at once: recpag.zip has left the folder, and no work
    // database remains.
    EXPECT_THAT(Esperam() + BancosDeTrabalho(), IsEmpty());
}

TEST_F(Captura, EachKindTakesItsRowsByTheColumnsBothSidesHave) {
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','VELHO'),('SUL','FICA')");
    Sql("insert into venda (empresa,numero,tipo,emissao) values "
        "('NORTE','1','2','2024-03-05 10:00'),('SUL','2','1','2024-03-05 10:00')");
    Sql("insert into danfe (empresa,numero,notafiscal) values ('NORTE','1','velha'),('SUL','1','fica')");
    Sql("insert into estoque (empresa,codigo,unidade,saldo) values ('NORTE','p','UN',99)");
    Entra("NORTE");
    // The branch now lacks two columns that the head office has, so the copy has to go by the
    // columns common to both.
    Sql("alter table cliente drop column cgc, drop column id_cliente");
    // Only NOVO comes in: a row without a name is left out, and ALHEIO belongs to SUL. VELHO goes,
    // being NORTE's, and FICA stays.
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','NOVO'),('NORTE',null),('SUL','ALHEIO')");
    // Note 2 belongs to a sale that the head office does not get, and stays out with it. SUL also
    // has a note 1, so a comparison by number alone would replace the wrong one.
    Sql("insert into danfe (empresa,numero,notafiscal) values "
        "('NORTE','1','nova'),('NORTE','2','sem venda'),('SUL','1','alheia')");
    // The item Entradas takes types 2 and 4 and leaves type 1, so sales 1 and 3 come in and 2 does
    // not.
    Sql("insert into venda (empresa,numero,tipo,data) values "
        "('NORTE','1','2','2024-03-05'),('NORTE','2','1','2024-03-05'),('NORTE','3','4','2024-03-05')");
    // The items are dated 1 January, outside the period, and still arrive, because they follow
    // their sale of 5 March.
    Sql("insert into vendadet (empresa,numero,tipo,codigo,unidade,qtde,data) "
        "select empresa,numero,tipo,'p','UN',if(tipo='2',5,2),'2024-01-01' from venda");
    Sql("create table lg022024 like lg032024");
    // The period begins on 20 February, so it cuts through this month's table: the 10th stays out
    // and the 25th comes in.
    Sql("insert into lg022024 (empresa,data) values ('NORTE','2024-02-10 08:00'),('NORTE','2024-02-25 08:00')");
    Traz({"cliente", "danfe", "venda", "vendadet", "lg022024", "os", "osdet"});

    const TEscopo escopo{"NORTE", {2024, 2, 20}, {2024, 3, 15}};
    // No archive of prices was brought. That item gets a message of its own and does not keep the
    // others from coming in.
    robo.Ok("não tem a tabela [precos]").Ok("Captura concluída com Sucesso");
    CapturarWinchester(escopo, {"Cliente", "Danfe", "Log de Atividades", "Ordem de Serviço e Orçamento",
                                ItemDaCaptura::Entradas, ItemDaCaptura::Precos});
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("FICA", "NOVO"));
    EXPECT_THAT(Linhas("select notafiscal from danfe"), UnorderedElementsAre("fica", "nova"));
    EXPECT_THAT(Linhas("select day(data) from lg022024"), ElementsAre("25"));
    EXPECT_THAT(Linhas("select numero,qtde from venda join vendadet using (empresa,numero)"),
                UnorderedElementsAre("1|5", "3|2"));
    // The 99 is neither kept nor added to: the balance is worked out again from the entries, 5 of
    // sale 1 and 2 of sale 3.
    EXPECT_EQ(Valor("select saldo from estoque"), "7");
    EXPECT_THAT(Esperam(), IsEmpty());

    Entra("NORTE");
    Traz({"venda", "vendadet"});
    robo.Ok("Captura concluída com Sucesso");
    CapturarWinchester(escopo, {ItemDaCaptura::Movimento});
    // The whole movement also brings sale 2, whose type 1 takes goods out: 5 - 2 + 2 = 5. The
    // entries that were already here are replaced, not counted twice.
    EXPECT_EQ(Valor("select saldo from estoque"), "5");
}

/// The other installation archives what is older than the 10th. The first time, nobody copied its history.
TEST_F(Captura, WhatTheOtherInstallationArchivedIsNeitherLostNorLeftOut) {
    const QStringList arquivadas{"caixahst", "movihst", "dethst"};
    ASSERT_TRUE(std::ranges::all_of(arquivadas, [](const QString& tabela) { return TemNaRede(tabela); }));
    // Posts one cash entry, one sale and its item, all numbered after the day: 5 gives 1 March
    // plus 4 days, the 5th.
    const auto lanca = [](const char* caixa, const char* venda, const char* itens, int dia) {
        Sql({"insert into ? (empresa,documento,dataemissao) values ('NORTE',?,'2024-03-01'+interval ?-1 day)",
             Identificador(QString(caixa)), dia, dia});
        Sql({"insert into ? (empresa,numero,tipo,data) values ('NORTE',?,'1','2024-03-01'+interval ?-1 day)",
             Identificador(QString(venda)), dia, dia});
        Sql({"insert into ? (empresa,numero,tipo,codigo) values ('NORTE',?,'1','p')", Identificador(QString(itens)),
             dia});
    };
    const auto captura = [&](const QStringList& tabelas) {
        Entra("NORTE");
        Traz(tabelas);
        robo.Tolera("").Ok("Captura concluída com Sucesso");
        CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}},
                           {"Movimento do Varade vo Zuzad", ItemDaCaptura::Movimento});
        // Each day shows up twice, once for the cash and once for the item. A sale doubled by the
        // capture would repeat its number through the join.
        return Linhas("select documento from caixa union all select numero from vendadet join venda using (numero)");
    };
    lanca("caixa", "venda", "vendadet", 5);
    Entra("NORTE");
    for (const QString& tabela : arquivadas) GaranteTabela(tabela);
    for (const int dia : {5, 6}) lanca("caixahst", "movihst", "dethst", dia);
    lanca("caixa", "venda", "vendadet", 12);
    // The backup has no history tables, so the missing day 5 is not taken for deleted and stays.
    // Day 12 comes in, and day 6 is still unknown here.
    EXPECT_THAT(captura({"caixa", "venda", "vendadet"}), UnorderedElementsAre("5", "12", "5", "12"));
    // With the history day 6 arrives, and day 5 replaces the one of here instead of standing
    // beside it.
    EXPECT_THAT(captura(QStringList{"caixa", "venda", "vendadet"} + arquivadas),
                UnorderedElementsAre("5", "6", "12", "5", "6", "12"));
    EXPECT_THAT(Esperam(), IsEmpty());
}

/// The branch's package of the 12th came in before somebody captured its backup of the 10th.
TEST_F(Captura, CashPostedAfterTheBackupStays) {
    const auto lanca = [](const char* documento, const char* momento) {
        Sql({"insert into caixa (empresa,documento,dataemissao,datahoraemissao) values ('NORTE',?,date(?),?)",
             QString(documento), QString(momento), QString(momento)});
    };
    lanca("corrigido", "2024-03-05 10:00");
    lanca("tarde", "2024-03-10 16:00");
    lanca("depois", "2024-03-12 09:00");
    Sql("insert into caixa (empresa,documento,dataemissao) values ('NORTE','antigo','2024-03-06')");
    Entra("NORTE");
    lanca("novo", "2024-03-05 10:00");
    // The newest entry of the backup. "tarde" and "depois" were posted later than this, so their
    // absence from the archive does not mean that they were deleted.
    lanca("manha", "2024-03-10 09:00");
    Traz({"caixa"});
    robo.Ok("Captura concluída com Sucesso");
    CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}}, {"Movimento do Varade vo Zuzad"});
    // "corrigido" is older than the backup's newest entry and gives way to "novo". "antigo" goes
    // too: it has no time of posting, but its day, the 6th, lies before the 10th.
    EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("novo", "manha", "tarde", "depois"));
}

/// Beside the agreement that took the place of the first they would be owed twice.
TEST_F(Captura, WhatTheOtherInstallationSettledForGoodDoesNotStayOpenHere) {
    // One number serves as title, document and value. seq_1_to_9 is a MariaDB sequence table, so
    // de and ate are both included and must lie within 1 to 9.
    const auto lanca = [](const char* tabela, int de, int ate, const char* data = "2024-03-02") {
        Sql(
            {"insert into ? (id_titulo,empresa,documento,datadocumento,valorprevisto) select seq,'NORTE',seq,?,seq "
             "from seq_1_to_9 where seq between ? and ?",
             Identificador(tabela), QString(data), de, ate});
    };
    // Title 1 is older than the period, yet it has to go, because the branch settled it on 12
    // March, within the period.
    lanca("recpag", 1, 1, "2024-01-02");
    lanca("recpag", 2, 4);
    Entra("NORTE");
    lanca("hstcobra", 1, 1, "2024-01-02");
    Sql("update hstcobra set datapagamento='2024-03-12'");
    lanca("hstconta", 2, 2);
    Sql("update hstconta set datapagamento='2024-03-05',valorreal=2");
    // The branch has title 3 in none of its title tables; only this record tells that it is no
    // longer open.
    Sql("insert into fatotitulo (id_titulo,fato,data,numero) values (3,'X','2024-03-12','A')");
    lanca("recpag", 4, 5);
    Traz({"recpag", "hstcobra", "hstconta", "fatotitulo"});
    robo.Ok("Captura concluída com Sucesso");
    CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}}, {"Movimento Financeiro"});
    // 1 and 3 are gone, 2 came back as paid out of hstconta, 4 was replaced by the branch's open
    // one, and 5 is new.
    EXPECT_THAT(Linhas("select id_titulo,datapagamento from recpag order by 1"),
                ElementsAre("2|05/03/2024", "4|", "5|"));
    EXPECT_THAT(Esperam(), IsEmpty());
}

/// It would take the debt off the books of here, and leave the instalments behind.
TEST_F(Captura, AnAgreementOfEarlierDaysWaitsForThePeriodThatHasItsInstalments) {
    Sql("insert into recpag (id_titulo,empresa,documento,datadocumento) values (1,'NORTE','NF1','2024-01-02')");
    Entra("NORTE");
    Sql("insert into hstcobra (id_titulo,empresa,documento,datadocumento,datapagamento) values "
        "(1,'NORTE','NF1','2024-01-02','2024-02-20')");
    Sql("insert into recpag (id_titulo,empresa,documento,datadocumento) values "
        "(2,'NORTE','CO-01/01-00000001','2024-02-20'),(3,'NORTE','NF3','2024-03-02')");
    const auto captura = [&](TData inicio) {
        Entra("NORTE");
        Traz({"recpag", "hstcobra", "hstconta", "fatotitulo"});
        robo.Ok("Captura concluída com Sucesso");
        CapturarWinchester({"NORTE", inicio, {2024, 3, 15}}, {"Movimento Financeiro"});
        return Linhas("select documento from recpag order by id_titulo");
    };
    // From 1 March on, both the settlement and the instalment, of 20 February, lie outside the
    // period, so NF1 stays open here.
    EXPECT_THAT(captura({2024, 3, 1}), ElementsAre("NF1", "NF3"));
    // From 1 February on, both lie within it: NF1 goes and its instalment arrives in the same
    // capture, so the debt is on the books once.
    EXPECT_THAT(captura({2024, 2, 1}), ElementsAre("CO-01/01-00000001", "NF3"));
}

/// The other installation knows the clients by their former names, and corrected whose one title is.
TEST_F(Captura, TitlesArriveUnderTheNameThatTheirClientHasHere) {
    // Both ends begin alike, and EVA is in neither list of clients. The loop ends at NORTE, so the
    // inserts after it add to the branch alone.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,empresa) values (1,'ANA','NORTE'),(2,'BIA','NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
            "(1,'NORTE','2','ANA','1','2024-03-02'),(4,'NORTE','2','EVA','4','2024-03-02')");
    }
    // Title 5 is of type 1, whose name refers to a supplier, so it keeps ANA although the client
    // ANA has another name here.
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(2,'NORTE','2','ANA','2','2024-03-02'),(3,'NORTE','2','BIA','3','2024-03-02'),"
        "(5,'NORTE','1','ANA','5','2024-03-02')");
    // The 7 marks the branch's versions, so the result shows that titles 1 and 4 were replaced and
    // not merely kept.
    Sql("update recpag set valorprevisto=7,cliente=if(cliente='EVA','LIA',cliente),datahoraatualizado='2024-03-14'");
    Entra("MATRIZ");
    for (const QString nome : {"ANA", "BIA"}) {
        Sql({"update cliente set fantasia=? where fantasia=?", nome + " LIMA", nome});
        // The update reaches only the client's record. The titles name her by text, and
        // PropagaRenome carries the new name to them.
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(nome), {nome, nome + " LIMA"});
    }
    Entra("NORTE");
    Traz({"recpag"});
    // LIA is registered at neither end. The capture says so and brings the title under the name it
    // came with.
    robo.Ok("[LIA]").Ok("Captura concluída com Sucesso");
    CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}}, {"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select id_titulo,cliente,valorprevisto from recpag order by 1"),
                ElementsAre("1|ANA LIMA|7", "2|ANA LIMA|7", "3|BIA LIMA|7", "4|LIA|7", "5|ANA|7"));
}

/// Each end registered ANA, and nobody captures the clients. The head office calls her ANA LIMA later, and another one
/// ANA. At the branch she is also a client of the head office's company.
TEST_F(Captura, TitlesAloneStayWithTheirClientWhoseNameAnotherOneGets) {
    const auto cadastra = [](const char* nome) {
        Sql({"insert into cliente (fantasia,nome,empresa) values ('ANA',?,'NORTE')", QString(nome)});
    };
    cadastra("ANA LIMA");
    Entra("NORTE");
    cadastra("ANA LIMA");
    Sql("insert into cliente (fantasia,empresa,id_pessoa) values ('ANA','MATRIZ',-9)");
    for (int titulo = 1; titulo <= 2; ++titulo) {
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) values (?,'NORTE','2','ANA',"
             "'2024-03-02')",
             titulo});
        Traz({"recpag"});
        EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), {"Movimento Financeiro"}).Falhas, IsEmpty());
        EXPECT_THAT(Linhas("select distinct nome from recpag join cliente on cliente=fantasia"),
                    ElementsAre("ANA LIMA"));
        if (titulo == 2) break;
        const TLinha ana = TcDb->Rede.Consulta("select recno,id_cliente,empresa from cliente").Primeira();
        // Prepares the second pass: ANA becomes somebody else's name here, while the branch goes
        // on using it for ANA LIMA. A search by name alone would now give title 2 to ANA REIS.
        RenomeiaCliente({ana[0].Inteiro(), ana[1].Inteiro(), "ANA", ana[2]}, "ANA LIMA");
        cadastra("ANA REIS");
    }
}

// One pass for each end that renames. The rename dates from 10 March and the other record from the
// 1st, so the newer name has to win whichever side has it.
TEST_F(Captura, AClientWhoWasRenamedAtEitherEndIsStillOne) {
    for (const char* quem : {"NORTE", "MATRIZ"}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            // Both passes use the same databases, so the second must not find the rows of the
            // first.
            for (const QString tabela : {"cliente", "recpag", "renome"}) Sql({"delete from ?", Identificador(tabela)});
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                "(1,11,'ANA','NORTE','2024-03-01')");
            Sql("insert into recpag (empresa,tipo,cliente) values ('NORTE','2','ANA')");
        }
        Entra(quem);
        Sql("update cliente set fantasia='ANA LIMA',atualizado='2024-03-10'");
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ANA"), {"ANA", "ANA LIMA"});
        Entra("NORTE");
        Traz({"cliente"});
        robo.Ok("Captura concluída com Sucesso");
        CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}}, {"Cliente"});
        // Two rows, the client and the title. A third would mean that the two names were taken for
        // two clients.
        EXPECT_THAT(Linhas("select fantasia from cliente union all select cliente from recpag"),
                    ElementsAre("ANA LIMA", "ANA LIMA"))
            << "renamed at " << quem;
    }
}

// SUL's people have the same ids at both ends but different names, and a capture of NORTE must
// leave them alone. ANA, who is NORTE's, shows that the lists did come in.
TEST_F(Captura, PeopleOfOtherCompaniesKeepTheirNames) {
    const auto cadastra = [](const char* nome) {
        Sql({"insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values (1,11,?,'SUL',now())",
             QString(nome)});
        Sql({"insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (1,21,?,'SUL')", QString(nome)});
    };
    cadastra("BIA");
    Entra("NORTE");
    cadastra("BIA LIMA");
    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (2,12,'ANA','NORTE')");
    Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (2,22,'ANA','NORTE')");
    Traz({"cliente", "fornec"});
    robo.Ok("Captura concluída com Sucesso");
    CapturarWinchester({"NORTE", {2024, 3, 1}, {2024, 3, 15}}, {"Cliente", "Fornecedor"});
    EXPECT_THAT(Linhas("select fantasia from cliente order by 1"), ElementsAre("ANA", "BIA"));
    EXPECT_THAT(Linhas("select fantasia from fornec order by 1"), ElementsAre("ANA", "BIA"));
}

/// Each end has another JOSE, and another LIA. The head office's JOSE also buys from another branch, so that the one
/// who comes gets a new name, and the clerk gives one to the LIA, and the supplier LUZ, who came.
TEST_F(Captura, TitlesStayWithWhoeverGetsAnotherNameHereBesideANamesake) {
    const auto cadastra = [](const char* empresa, const char* documento) {
        for (const char* nome : {"JOSE", "LIA"}) {
            Sql({"insert into cliente (fantasia,nome,cpf,empresa,atualizado) values (?,?,?,?,'2024-03-01')",
                 QString(nome), QString(nome) + ' ' + empresa, QString(documento), QString(empresa)});
        }
        Sql({"insert into fornec (fantasia,empresa) values ('LUZ',?)", QString(empresa)});
    };
    cadastra("MATRIZ", "111.444.777-35");
    // This title keeps the name JOSE in use by the head office's client, so the one who arrives
    // has to take another.
    Sql("insert into recpag (empresa,tipo,cliente,documento) values ('SUL','2','JOSE','JOSE MATRIZ')");
    Entra("NORTE");
    cadastra("NORTE", "529.982.247-25");
    for (int vez = 0; vez < 2; ++vez) {
        Entra("NORTE");
        for (const char* nome : {"JOSE", "LIA"}) {
            // The document holds the full name of whom the title is for, to be compared later with
            // the client it is joined to. On an empty table coalesce makes the first number 0 + 1
            // = 1.
            Sql(
                {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) select "
                 "coalesce(max(id_titulo),0)+1,'NORTE','2',?,?,'2024-03-02' from recpag",
                 QString(nome), QString(nome) + " NORTE"});
        }
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) select max(id_titulo)+1,'NORTE','1',"
            "'LUZ','2024-03-02' from recpag");
        Traz({"cliente", "fornec", "recpag"});
        const QStringList cadastros{"Cliente", "Fornecedor"}, titulos{"Movimento Financeiro"};
        if (vez == 0) {
            // JOSE and LIA are other people here, so titles alone are refused until the list has
            // come in. The archives stay in the folder, and the next calls use them without a new
            // backup.
            EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), titulos).Falhas, ElementsAre(Tem("Capture antes Cliente")));
            EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), cadastros).Falhas, IsEmpty());
        }
        EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), vez == 0 ? titulos : cadastros + titulos).Falhas, IsEmpty());
        EXPECT_THAT(
            Linhas({"select distinct t.documento,cliente.nome from recpag t join cliente on ?", SeuCliente("t")}),
            UnorderedElementsAre("JOSE MATRIZ|JOSE MATRIZ", "JOSE NORTE|JOSE NORTE", "LIA NORTE|LIA NORTE"))
            << vez;
        // In the second pass the branch still says LUZ, and its titles must end up under the name
        // that she was given here meanwhile.
        EXPECT_THAT(Linhas("select distinct cliente from recpag where tipo='1'"),
                    ElementsAre(vez == 0 ? "LUZ" : "LUZ NORTE"));
        PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("LUZ"), {"LUZ", "LUZ NORTE"});
        Sql("update fornec set fantasia='LUZ NORTE' where empresa='NORTE'");
        // Traz left the test at the head office, where LIA is the name of two people; the full
        // name picks the one who came.
        const TLinha lia =
            TcDb->Rede.Consulta("select recno,id_cliente,empresa from cliente where nome='LIA NORTE'").Primeira();
        RenomeiaCliente({lia[0].Inteiro(), lia[1].Inteiro(), "LIA", lia[2]}, "LIA LIMA");
    }
}

/// The clerk tells the two apart by another name for the one of here, and copies nothing but the titles the next time.
TEST_F(Captura, TitlesStayWithWhoeverGotAnotherNameThoughHisNamesakeGotOneLater) {
    const auto cadastra = [](const char* empresa, const char* cpf) {
        Sql({"insert into cliente (fantasia,nome,cpf,empresa) values ('JOSE',?,?,?)", QString(empresa), QString(cpf),
             QString(empresa)});
    };
    cadastra("MATRIZ", "111.444.777-35");
    Sql("insert into recpag (empresa,tipo,cliente) values ('SUL','2','JOSE')");
    Entra("NORTE");
    cadastra("NORTE", "529.982.247-25");
    const auto captura = [&](int titulo, const QStringList& tabelas, const QStringList& itens) {
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) values (?,'NORTE','2','JOSE',"
             "'2024-03-02')",
             titulo});
        Traz(tabelas);
        EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), itens).Falhas, IsEmpty());
    };
    // SUL's title keeps JOSE in use here, so the JOSE who arrives becomes JOSE 2.
    captura(1, {"cliente", "recpag"}, {"Cliente", "Movimento Financeiro"});
    const TLinha jose =
        TcDb->Rede.Consulta("select recno,id_cliente,empresa from cliente where nome='MATRIZ'").Primeira();
    // From here on JOSE is free at the head office, which must not draw the branch's next title
    // away from JOSE 2.
    RenomeiaCliente({jose[0].Inteiro(), jose[1].Inteiro(), "JOSE", jose[2]}, "JOSE SILVA");
    captura(2, {"recpag"}, {"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select empresa,cliente from recpag order by id_titulo"),
                UnorderedElementsAre("SUL|JOSE SILVA", "NORTE|JOSE 2", "NORTE|JOSE 2"));
}

/// As when the other installation told two clients of one name apart since the last capture.
TEST_F(Captura, TitlesOfANewClientWaitForTheListWhereHisNameWasAnothersOfTheCompany) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (fantasia,nome,empresa) values ('BIA','BIA LIMA','NORTE')");
    }
    Traz({"cliente", "fornec"});
    EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), {"Cliente"}).Falhas, IsEmpty());
    Entra("NORTE");
    Sql("update cliente set fantasia='BIA LIMA'");
    // At the branch the name BIA passes to a new person, while at the head office it still belongs
    // to BIA LIMA.
    Sql("insert into cliente (fantasia,nome,empresa) values ('BIA','BIA REIS','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) values (1,'NORTE','2','BIA','2024-03-02')");
    Traz({"cliente", "fornec", "recpag"});
    // Without the list the title would go to BIA LIMA, so it is refused.
    EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), {"Movimento Financeiro"}).Falhas,
                ElementsAre(Tem("Capture antes Cliente")));
    // With the list in the same capture BIA LIMA gives up the short name, BIA REIS gets it, and
    // the title finds her.
    EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), {"Cliente", "Movimento Financeiro"}).Falhas, IsEmpty());
    EXPECT_THAT(Linhas("select nome from recpag join cliente on cliente=fantasia"), ElementsAre("BIA REIS"));
}

/// Nobody copied the list of suppliers, and the head office has a JOSE of its own.
TEST_F(Captura, WhateverNamesAClientWaitsForHim) {
    const auto cadastra = [](const char* empresa) {
        Sql({"insert into cliente (fantasia,nome,empresa) values ('JOSE',?,?)", QString(empresa), QString(empresa)});
    };
    cadastra("MATRIZ");
    Entra("NORTE");
    cadastra("NORTE");
    const QStringList tabelas{"recpag", "venda", "os", "caixa"};
    for (const QString& tabela : tabelas) {
        // The tables call their date column differently. Without a date within the period the row
        // would not be captured, and the test would prove nothing.
        Sql({"insert into ? (empresa,cliente,?) values ('NORTE','JOSE','2024-03-02')", Identificador(tabela),
             Identificador(QString(tabela == "recpag"  ? "datadocumento"
                                   : tabela == "caixa" ? "dataemissao"
                                                       : "data"))});
    }
    Sql("update recpag set tipo='2'");
    Traz(tabelas + QStringList{"cliente", "vendadet", "osdet"});
    const QStringList itens{"Movimento Financeiro", ItemDaCaptura::Movimento, "Ordem de Serviço e Orçamento",
                            "Movimento do Varade vo Zuzad"};
    EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), itens).Falhas,
                testing::AllOf(testing::SizeIs(4), testing::Each(Tem("Capture antes Cliente"))));
    // Cliente stands last in the choice and the others still find him, so the order in which items
    // are chosen does not matter.
    EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), itens + QStringList{"Cliente"}).Falhas, IsEmpty());
    for (const QString& tabela : tabelas) {
        // One row for each table: it belongs to the branch's JOSE and is not joined to his
        // namesake as well.
        EXPECT_THAT(Linhas({"select nome from ? join cliente on ?", Identificador(tabela), SeuCliente(tabela)}),
                    ElementsAre("NORTE"))
            << qPrintable(tabela);
    }
}

/// The head office also pays its own one for that company.
TEST_F(Captura, ABillWaitsForItsSupplierWhereAnotherHasHisName) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        const bool la = QString(onde) == "NORTE";
        // LUZ has the root 11.222.333 at both ends, with the branches 0001 and 0002, and counts as
        // one company. The two called JOSE have different roots and are two suppliers.
        Sql({"insert into fornec (fantasia,nome,cgc,empresa) values ('LUZ','LUZ',?,?),('JOSE',?,?,?)",
             QString(la ? "11.222.333/0002-62" : "11.222.333/0001-81"), QString(onde), QString(onde),
             QString(la ? "33.000.167/0001-01" : "60.746.948/0001-12"), QString(onde)});
    }
    const auto captura = [&](const char* quem, const QStringList& itens) {
        Entra("NORTE");
        // The titles pile up at the branch, so each backup repeats the earlier ones. The first
        // number is 10, since title 9 is there before the first call.
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) select "
             "coalesce(max(id_titulo),0)+1,'NORTE','1',?,'2024-03-02' from recpag",
             QString(quem)});
        Traz({"fornec", "recpag"});
        return CapturaEmpresa(Marco("NORTE"), itens + QStringList{"Movimento Financeiro"}).Falhas;
    };
    // Type 5 does not name a supplier, so this JOSE must not hold up the capture of LUZ's bill.
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) values (9,'NORTE','5','JOSE','2024-03-02')");
    EXPECT_THAT(captura("LUZ", {}), IsEmpty()) << "two branches of one company, and a seller";
    EXPECT_THAT(captura("JOSE", {}), ElementsAre(Tem("[JOSE] da outra instalação")));
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento) values (99,'NORTE','1','JOSE','MATRIZ')");
    EXPECT_THAT(captura("JOSE", {"Fornecedor"}), IsEmpty());
    // The branch's bills have no document, hence the row with nothing before the bar. Each bill
    // must find the JOSE of its own end.
    EXPECT_THAT(Linhas({"select distinct documento,nome from recpag t join fornec on fantasia=t.cliente and ? where "
                        "tipo='1' and nome<>'LUZ'",
                        FichasQueChama("fornec", "fantasia", "t.empresa")}),
                UnorderedElementsAre("MATRIZ|MATRIZ", "|NORTE"));
}

TEST_F(Captura, WhatNamesPeopleWaitsForTheListsOfItsOwnBackup) {
    const QString titulos = "Movimento Financeiro";
    // Checks both ways in: ConfereEscolha unticks the item in the list it is given, and
    // CapturaEmpresa, called without that check, refuses it with the same words.
    const auto falta = [&](const char* listas) {
        const auto dito = Tem("Copie também " + QString(listas) + ", do mesmo backup de recpag.zip");
        QStringList marcados{titulos};
        EXPECT_THAT(ConfereEscolha(marcados, {}), ElementsAre(dito));
        EXPECT_THAT(marcados, IsEmpty());
        EXPECT_THAT(CapturaEmpresa(Marco("NORTE"), {titulos}).Falhas, ElementsAre(dito));
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento) values (1,'NORTE','2','BIA','2024-03-02')");
    Traz({"recpag"});
    QFile::remove(pasta + "/fornec.zip");
    falta("fornec.zip");
    Entra("NORTE");
    // Writes both lists anew and leaves the old recpag.zip. All three archives are there, but the
    // lists are no longer of the same backup as the titles.
    Traz({});
    falta("cliente.zip e fornec.zip");
}

/// Both folders are older than the identities. One of the head office's clients has another name there by now, and one
/// was deleted there, whose name somebody else got.
TEST_F(Captura, AnotherCompanysClientsAreKnownByTheirNames) {
    for (const int onde : {0, 1}) {
        Entra(onde ? "NORTE" : "MATRIZ");
        // The numbers are -1, -3 and -5 at MATRIZ and -2, -4 and -6 at NORTE, so nobody has the
        // same id_pessoa at both ends. GIL also differs in full name and cpf: these are two
        // people.
        Sql(
            {"insert into cliente (id_pessoa,fantasia,nome,cpf,empresa) values (?,'ANA','ANA','','MATRIZ'),"
             "(?,'BIA','BIA','','MATRIZ'),(?,'GIL',?,?,'MATRIZ')",
             -1 - onde, -3 - onde, -5 - onde, QString(onde ? "GIL REIS" : "GIL LIMA"),
             QString(onde ? "111.444.777-35" : "529.982.247-25")});
    }
    const auto cobra = [&](int titulo, const char* quem) {
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,'NORTE','2',?,?,'2024-03-02')",
             titulo, QString(quem), QString(quem)});
        Traz({"cliente", "recpag"});
        return CapturaEmpresa(Marco("NORTE"), {"Movimento Financeiro"}).Falhas;
    };
    EXPECT_THAT(cobra(1, "ANA") + cobra(2, "BIA"), IsEmpty());
    Sql("update cliente set fantasia='BIA LIMA' where fantasia='BIA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("BIA"), {"BIA", "BIA LIMA"});
    // The branch still says BIA, and title 3 has to follow the rename made here to BIA LIMA.
    EXPECT_THAT(cobra(3, "BIA"), IsEmpty());
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(5,'NORTE','1','LUZ','LUZ','2024-03-02')");
    Sql("insert into fornec (fantasia,empresa) values ('LUZ','NORTE')");
    EXPECT_THAT(cobra(4, "GIL"), ElementsAre(Tem("dê outro nome aos daqui")));
    Sql("update cliente set fantasia='GIL LIMA' where fantasia='GIL'");
    // A client called LUZ is no supplier, so the title of type 1 must still be reported as naming
    // nobody registered here.
    Sql("insert into cliente (fantasia,empresa) values ('LUZ','MATRIZ')");
    // The refused archive still waits with titles 4 and 5, so it is captured without another
    // backup.
    const TRelato relato = CapturaEmpresa(Marco("NORTE"), {"Movimento Financeiro"});
    EXPECT_THAT(relato.Falhas, IsEmpty());
    ASSERT_THAT(relato.Avisos, testing::SizeIs(1));
    EXPECT_THAT(relato.Avisos[0].Texto, testing::AllOf(Tem("[GIL]"), Tem("[LUZ]"), Tem("não estão cadastrados aqui")));
    // The warning does not hold the titles back: GIL and LUZ arrive under the names they came
    // with.
    EXPECT_THAT(Linhas("select documento,cliente from recpag order by id_titulo"),
                ElementsAre("ANA|ANA", "BIA|BIA LIMA", "BIA|BIA LIMA", "GIL|GIL", "LUZ|LUZ"));
}

// Each archive meets another fate: the stock comes in, the clients hold nothing of NORTE, a
// document of 30 characters does not fit, the cash details are cut off, and danfe.zip is absent.
// One failure must not stop the rest.
TEST_F(Captura, ArchivesThatDidNotComeInAreNamedAndKept) {
    Entra("NORTE");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','1')");
    Sql("insert into cliente (empresa,fantasia) values ('SUL','ALHEIO')");
    Sql("alter table recpag modify documento varchar(40)");
    Sql("insert into recpag (empresa,documento,datadocumento) values ('NORTE',repeat('9',30),'2024-03-02')");
    Sql("insert into apurado (empresa,data) values ('NORTE','2024-03-02')");
    Traz({"estoque", "cliente", "recpag", "apurado", "apuradodet"});
    QFile::resize(pasta + "/apuradodet.zip", 100);
    // Written at the head office after the backup: a list with nothing of NORTE must not wipe the
    // clients already here.
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','FICA')");

    robo.Ok("Arquivo Clientes da empresa [NORTE] está vazio")
        .Ok("arquivo de [ApuradoDet]")
        .Ok("Não foi possível capturar");
    CapturarWinchester(Marco("NORTE"),
                       {ItemDaCaptura::Estoque, "Cliente", "Danfe", "Movimento Financeiro", "Apuração de Caixa"});
    for (const char* falha : {"[Danfe]: danfe.zip", "[Financeiro]: o campo [documento]", "[Apuração de Caixa]"})
        EXPECT_THAT(robo.Vistas().last(), Tem(falha));
    EXPECT_THAT(Linhas("select codigo from estoque union all select fantasia from cliente union all "
                       "select documento from recpag union all select empresa from apurado"),
                ElementsAre("1", "FICA"));
    // What failed waits to be tried again. apurado.zip is whole, but it comes in with its details
    // or not at all.
    EXPECT_THAT(Esperam(), ElementsAre("apurado.zip", "apuradodet.zip", "recpag.zip"));
}

TEST_F(Captura, ACancelNamesWhatDidNotComeIn) {
    Entra("NORTE");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','NOVO')");
    Sql("insert into recpag (empresa,documento,datadocumento) values ('NORTE','1','2024-03-02')");
    Traz({"cliente", "fornec", "recpag"});
    // Made after Traz, hence at the head office, where the titles are inserted. Its sleep is what
    // the thread of TCancelamento looks for before it posts Esc.
    Sql("create trigger demora before insert on recpag for each row set @x=sleep(60)");
    const TCancelamento cancelamento;
    const TRelato relato = CapturaEmpresa(Marco("NORTE"), {"Cliente", "Fornecedor", "Movimento Financeiro"});
    // What came in before Esc stays and is reported, while the interrupted titles leave no row.
    EXPECT_THAT(relato.Incorporados, ElementsAre("Clientes"));
    EXPECT_THAT(relato.Falhas, Contains("[Financeiro]: a operação foi cancelada"));
    EXPECT_THAT(Linhas("select fantasia from cliente union all select documento from recpag"), ElementsAre("NOVO"));
}

TEST_F(Captura, TheChoiceDropsWhatLacksAnArchiveOrExcludesAnother) {
    using namespace ItemDaCaptura;
    Traz({"venda", "vendadet"});
    // An x is no archive, but the choice looks only at which files are there. ESTOQUE.ZIP is found
    // in capitals too, and os.zip lacks its osdet.zip.
    for (const char* zip : {"ESTOQUE.ZIP", "precos.zip", "os.zip", "lg022024.zip"})
        GravaArquivo(pasta + '/' + zip, "x");
    // Beside the stock, the prices fall. The movement already includes the entries, so choosing
    // both drops both, and the prices, now without the stock, stay.
    const struct {
        QStringList Marcados;
        QStringList Ficam;
        const char* Motivo;
    } casos[] = {
        {{Estoque, Precos}, {Estoque}, "Não tem sentido"},
        {{Movimento, Entradas, Precos}, {Precos}, "escolha apenas (1)"},
        {{"Ordem de Serviço e Orçamento", "Log de Atividades"}, {"Log de Atividades"}, "/osdet.zip não será possível"},
    };
    // auto copies each case, so ConfereEscolha can untick items in marcados although casos is
    // const.
    for (auto [marcados, ficam, motivo] : casos) {
        EXPECT_THAT(ConfereEscolha(marcados, {2024, 2, 20}).join('|'), Tem(motivo));
        EXPECT_EQ(marcados, ficam);
    }
}

}  // namespace
}  // namespace torvic
