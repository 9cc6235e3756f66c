#include "common/chaves/sincronia.h"
#include "common/clientes/referencias.h"
#include "common/numeracao/codigos.h"
#include "common/pessoal/referencias.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "db/segredos.h"
#include "maintenance/troca/antena.h"
#include "maintenance/troca/cancelamento.h"
#include "maintenance/troca/incorporacao.h"
#include "maintenance/troca/instalacoes.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/procedimentos.h"
#include "platform/sql/transacao.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

constexpr char SemVendas[] = "Não existe Movimento no Arquivo de Vendas";
constexpr char SucessoNaFilial[] = "Sucesso na Recepção dos Arquivos Vindo da Matriz";
constexpr char SucessoNaMatriz[] = "Captura Internet concluída com Sucesso";

class Troca : public TTesteComInstalacoes {
protected:
    Troca() {
        Configuracoes.FtpTroca = ftp.Conta();
        robo.Tolera("danfe da empresa [");
        robo.Tolera("] enviado com Sucesso");
        robo.Tolera("já tinha sido recebido");
    }

    void EnviaDaMatriz(const QStringList& itens) {
        Entra("MATRIZ");
        MatrizEnviarFilial(Marco("MATRIZ"), itens);
    }

    void RecebeNoNorte(const QString& mensagem = SucessoNaFilial) {
        Entra("NORTE");
        robo.Ok(mensagem);
        FilialReceberMatriz(Marco("NORTE"));
        EXPECT_TRUE(robo.Terminou());
    }

    /// The next package comes in as one that was made anew.
    static void EsqueceOPacote() { Sql("update empresa set pacoterecebido=null"); }

    /// From the branch that was last entered.
    void EnviaDaFilial() { FilialEnviarMatriz(Marco(Configuracoes.FilialFtp)); }

    bool RecebeNaMatriz(const QStringList& filiais, const QString& mensagem = SucessoNaMatriz) {
        Entra("MATRIZ");
        robo.Ok(mensagem);
        return MatrizReceberFilial(Marco("MATRIZ"), filiais);
    }

    /// No package of either end is empty.
    void LancaNosDois() {
        for (const auto& [id, onde] : {std::pair(1, "NORTE"), std::pair(2, "MATRIZ")}) {
            Entra(onde);
            Sql(
                {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
                 "(?,'NORTE','2',?,curdate(),now())",
                 id, QString(onde)});
        }
    }

    /// Works on a table of a package, if that has it.
    static void NaTabela(TArquivos& arquivos, const QString& nome,
                         const std::function<void(TBancoProvisorio&, const TSql&)>& acao) {
        if (!arquivos.contains(nome + ".frm")) return;
        TBancoProvisorio provisorio(TcDb->Rede.Parametros);
        const auto arquivo = [&](const QString& extensao) { return provisorio.Pasta() + '/' + nome + extensao; };
        for (const QString& extensao : ExtensoesMyIsam)
            GravaArquivo(arquivo(extensao), arquivos[nome + extensao.toLower()]);
        const TSql tabela = provisorio.Tabela(nome);
        acao(provisorio, tabela);
        provisorio.Executa({"flush tables ?", tabela});
        for (const QString& extensao : ExtensoesMyIsam)
            arquivos[nome + extensao.toLower()] = LeArquivo(arquivo(extensao));
    }

    /// The package becomes what an installation would send that knows no identities.
    void TiraAsIdentidades(const QString& pacote) {
        ReescreveZip(ftp.Caminho(pacote), [](TArquivos& arquivos) {
            for (const QString nome : {"ftprecpag", "ftpcliente", "ftpfornec", "ftpvendedor"}) {
                NaTabela(arquivos, nome, [&](TBancoProvisorio& provisorio, const TSql& tabela) {
                    if (nome == "ftprecpag") {
                        provisorio.Executa({"delete from ? where tipo='0'", tabela});
                        provisorio.Executa(
                            {"alter table ? drop id_titulo, drop id_origem, drop vinculo, drop situacao, drop "
                             "custodia, drop atividade, drop defora, drop versaoboleto, drop boletos, drop anotacoes",
                             tabela});
                    }
                    provisorio.Executa({"alter table ? drop id_pessoa", tabela});
                });
            }
        });
    }

    static QStringList Recebidos() { return QDir(CaminhoPrograma("internet/recebido")).entryList({"*.zip"}); }

    TServidorFtp ftp;
};

TEST_F(Troca, TheDefaultChoiceLeavesABranchOnlyItsOwnStock) {
    Sql("insert into estoque (empresa,codigo) values ('MATRIZ','1'),('Norte','2'),('SUL','3')");
    GravaArquivo(PreparaCaminho("internet/enviar/resto.zip"), "x");
    robo.Janela<TAntena>([](TAntena& form) {
        EXPECT_THAT(NomesEm(CaminhoPrograma("internet/enviar")), IsEmpty());
        SalvaPng(form, "troca");
        Clica(form, "Receber dados das Filiais");
        Tecla(form, Qt::Key_Escape);
        Clica(form, "Enviar Arquivos para Filial");
        SalvaPng(form, "troca_periodo");
        Digita(form, "\n\n");
        SalvaPng(form, "troca_escolha");
        Digita(form, "\n");
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_FALSE(TAntena::MostraAntena(TModoAntena::Matriz));
    EXPECT_THAT(ListaZip(ftp.Caminho("Matriz.zip")),
                UnorderedElementsAre("ftpestoque.frm", "ftpestoque.myd", "ftpestoque.myi"));
    EXPECT_THAT(LinhasDoLog("Matriz Enviar"),
                ElementsAre(Tem("Enviando Início=15/03/2024 Fim=15/03/2024 Arquivos FTP [Estoque]")));
    EXPECT_THAT(BancosProvisorios(), IsEmpty());

    // As a system that ignores case may write them.
    ReescreveZip(ftp.Caminho("Matriz.zip"), [](TArquivos& a) { a["FtpEstoque.MYD"] = a.take("ftpestoque.myd"); });
    QFile::rename(ftp.Caminho("Matriz.zip"), ftp.Caminho("MATRIZ.zip"));
    Entra("NORTE");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','8'),('SUL','9')");
    Sql("insert into cliente (fantasia) values ('FICA')");
    robo.Janela<TAntena>([](TAntena& form) {
            Clica(form, "2 - Receber dados da Matriz");
            Clica(form, "(Enter) Siga");
        })
        .Ok(SucessoNaFilial);
    EXPECT_FALSE(TAntena::MostraAntena(TModoAntena::Filial));
    EXPECT_THAT(Linhas("select codigo from estoque union all select fantasia from cliente"), ElementsAre("2", "FICA"));
    EXPECT_THAT(LinhasDoLog("Filial Receber"), ElementsAre(Tem("Arquivos=[Estoque]")));
    EXPECT_THAT(BancosDeTrabalho(), IsEmpty());
}

TEST_F(Troca, ABranchTakesTheHeadOfficesRegistriesButNobodyTakesAnothersId) {
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa) values "
        "(1,'ACME','novo','NORTE'),(2,'BETA','','SUL'),(50,'GAMA','','SUL')");
    Sql("insert into vendedor (id_vendedor,apelido,empresa) values (7,'INTRUSO','NORTE'),(9,'GERENTE','NORTE')");
    Sql({"update vendedor set algoritimo=? where apelido='GERENTE'", Selado("A+B")});
    Sql("insert into estoque (empresa,codigo) values ('SUL','3')");
    Sql("insert into recpag (id_recpag,empresa,documento,cliente,historico,datavencimento,valorprevisto,anexado) "
        "values "
        "(1,'NORTE','A','D''OR',null,'2024-03-10',11,'Z'),(2,'NORTE','B','X','h','2024-03-10',12,''),"
        "(3,'NORTE','FORA','X',null,'2024-04-10',13,''),(4,'SUL','A','X',null,'2024-03-10',14,'')");
    Sql("insert into venda (empresa,numero,tipo,data) values ('NORTE','1','2','2024-03-05'),"
        "('NORTE','2','1','2024-03-05'),('NORTE','3','4','2024-02-05'),('SUL','1','2','2024-03-05')");
    Sql("insert into vendadet (empresa,numero,codigo) select empresa,numero,numero from venda,seq_1_to_2");
    Entra("NORTE");
    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa) values "
        "(2,null,'acme','velho','NORTE'),(3,3,'NOVO','','SUL')");
    Sql("insert into vendedor (id_vendedor,apelido,empresa) values (6,'SAIU','NORTE'),(7,'GERENTE','NORTE')");
    Sql({"update vendedor set algoritimo=? where apelido='GERENTE'", Selado("C*D")});
    Sql("insert into vensenblob (id_vendedor,status) values (6,'T'),(7,'T')");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','8')");
    Sql("insert into fornec (fantasia) values ('FICA')");
    Sql("insert into recpag (id_recpag,empresa,documento,cliente,historico,datapagamento,valorprevisto) values "
        "(20,'NORTE','A','D''OR',null,'2024-03-02',1),(21,'NORTE','B','X','outro',null,2)");
    Sql("insert into venda (empresa,numero,tipo) values ('NORTE','1','2')");
    Sql("insert into vendadet (empresa,numero,codigo) values ('NORTE','1','velho')");
    Sql("alter table cliente drop column cgc, add column sodaqui int");
    const TSql registros{
        "select recno from vendedor where apelido='GERENTE' union all select recno from cliente where fantasia='ACME'"};
    const QStringList antes = Linhas(registros);

    robo.Ok("não tem a tabela [precos]");
    Entra("MATRIZ");
    AnotaNomeSemCliente("NOVO", 3);
    AnotaNomeSemCliente("REMOVIDO", 4);
    EnviaDaMatriz(ItensDaMatriz());
    for (int vez = 0; vez < 2; ++vez) {
        Entra("NORTE");
        EsqueceOPacote();
        robo.Ok("Arquivo Estoque da empresa [NORTE] está vazio");
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select id_cliente,fantasia,nome from cliente"),
                    UnorderedElementsAre("2|ACME|novo", "51|BETA|", "50|GAMA|"));
        EXPECT_THAT(Linhas("select id_vendedor,apelido from vendedor"), UnorderedElementsAre("7|GERENTE", "8|INTRUSO"));
        EXPECT_THAT(Linhas("select id_vendedor from vensenblob"), ElementsAre("7"));
        EXPECT_EQ(Linhas(registros), antes) << "as their sector knows them, or a workstation that has them open";
        EXPECT_EQ(LeSql("select algoritimo from vendedor where apelido='GERENTE'").Valor(), "C*D")
            << "the head office's is sealed with a key of its own";
        EXPECT_THAT(Linhas("select codigo from estoque union all select fantasia from fornec"),
                    ElementsAre("8", "FICA"));
        EXPECT_THAT(Linhas("select id_recpag,documento,valorprevisto,datapagamento,anexado from recpag order by 1"),
                    ElementsAre("20|A|1|02/03/2024|", "21|B|2||", "22|B|12||"));
        EXPECT_THAT(Linhas("select numero,data from venda union all select numero,codigo from vendadet"),
                    ElementsAre("1|2024-03-05", "1|1", "1|1"));
    }

    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (70,4,'REMOVIDO','SUL')");
    EsqueceOPacote();
    robo.Ok("Arquivo Estoque da empresa [NORTE] está vazio");
    RecebeNoNorte();
    EXPECT_EQ(Valor("select max(id_cliente) from cliente"), "51");
    TTransacao transacao(TcDb->Rede);
    EXPECT_EQ(ProximoId(transacao, "cliente", "id_cliente"), 71);
}

/// Two with one CNPJ are nobody's new name.
TEST_F(Troca, WhatAClientHasFollowsHisNewNameByHisCpfOrCnpj) {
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
    Sql("create table contat (recno int primary key auto_increment, fantasia varchar(30))");
    Sql("insert into contat (fantasia) values ('VELHA'),('LOJA 2')");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select cliente from recpag union all select fantasia from contat"),
                UnorderedElementsAre("NOVA", "LOJA 2", "NOVA", "LOJA 2"));
    EXPECT_EQ(Valor("select id_cliente from cliente where fantasia='NOVA'"), "5");

    Sql("update cliente set fantasia='NOVISSIMA' where fantasia='NOVA'");
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("delete from recpag where cliente<>'NOVA'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select distinct cliente from recpag where cliente like 'NOV%'"), ElementsAre("NOVISSIMA"));
}

/// The other end had not heard of it, and wrote titles and orders since.
TEST_F(Troca, AClientKeepsTheNameThatHeGotLast) {
    const auto renomeia = [](const char* antigo, const char* novo, int dia) {
        Sql({"update cliente set fantasia=?,atualizado='2024-03-01'+interval ? day where fantasia=?", QString(novo),
             dia, QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
    };
    const auto edita = [](int hora, const char* historico) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set historico=?,?", QString(historico), MomentoDaAlteracao});
    };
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
    Sql("insert into os (empresa,numero,data,cliente) values ('NORTE','1','2024-03-02','JOAO')");
    edita(10, "x");
    Sql("update cliente set celular='99',atualizado='2024-03-06' where fantasia='JOAO'");
    EnviaDaFilial();
    Entra("MATRIZ");
    renomeia("JOAO", "JOAO SILVA", 5);
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(nomes(), ElementsAre("JOAO SILVA", "JOAO SILVA|x", "JOAO SILVA"));
        EXPECT_EQ(Valor("select celular from cliente where empresa='NORTE'"), "99");
    }
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    Entra("NORTE");
    renomeia("ANA", "ANA LIMA", 9);
    RecebeNoNorte();
    EXPECT_THAT(nomes(), ElementsAre("JOAO SILVA", "JOAO SILVA|x", "JOAO SILVA"));
    EXPECT_EQ(Valor("select fantasia from cliente where empresa='MATRIZ'"), "ANA")
        << "the head office would never hear of her new name";

    renomeia("JOAO SILVA", "JOAO", 7);
    AnotaNomeSemCliente("JOAO SILVA");
    Entra("MATRIZ");
    edita(12, "y");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(nomes(), ElementsAre("JOAO", "JOAO|y", "JOAO"));
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(nomes(), ElementsAre("JOAO", "JOAO|y", "JOAO"));
}

/// He got the first of them before the ends knew him by an identity, and the second before the first had come in.
TEST_F(Troca, AClientWhoIsRenamedTwiceGetsTheLastName) {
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
    EnviaDaMatriz({"Cliente"});
    renomeia(10, "ANA LIMA", "ANA REIS");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    RecebeNoNorte();
    EXPECT_EQ(Valor("select fantasia from cliente"), "ANA LIMA");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    EXPECT_EQ(Valor("select fantasia from cliente"), "ANA REIS");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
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
    EnviaDaFilial();
    Entra("MATRIZ");
    renomeia("ANA", "ANA LIMA");
    renomeia("BIA", "BIA LUZ");
    const auto todos =
        UnorderedElementsAre("ANA LIMA", "BIA LUZ", "CAIO REIS", "ANA LIMA|1", "BIA LUZ|2", "CAIO REIS|3");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(nomes(), todos);
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(nomes(), todos);
}

/// A branch does not list another company's client, and until the head office's list comes no identity tells who he is.
TEST_F(Troca, AClientWhomNoListNamesKeepsHisTitlesWhereverHeIsRenamed) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update cliente set fantasia=?,atualizado=now() where fantasia=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(antigo), {antigo, novo});
        AnotaNomeSemCliente(antigo);
    };
    const auto donos = [] { return Linhas("select cliente from recpag order by recno"); };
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
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(donos(), ElementsAre("ANA LIMA", "JOAO", "JOAO"));
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(donos(), ElementsAre("ANA", "JOAO SILVA", "JOAO SILVA"));
}

/// People work on while a package comes in, kind by kind.
TEST_F(Troca, WhoeverIsCorrectedWhileAPackageComesInStaysSo) {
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
    TBancoDeCaptura captura;
    captura.Monta(ftp.Caminho("Matriz.zip"), {"cliente", "recpag"}, PrefixoDoPacote);
    TIncorporacao incorporacao(captura, Marco("NORTE"));
    const auto incorpora = [&](const QString& tabela) {
        const std::vector<TRegra> regras = RegrasNaFilial(Marco("NORTE"));
        EXPECT_TRUE(incorporacao.Incorpora(*std::ranges::find(regras, tabela, &TRegra::Tabela)));
    };
    const qint64 ana = LeSql("select recno from cliente where fantasia='ANA'").Valor().Inteiro();

    ASSERT_TRUE(incorporacao.Reconhece({}, true));
    RenomeiaCliente({ana, 1, "ANA", "NORTE"}, "ANA LIMA");
    Sql("update cliente set empresa='MATRIZ',atualizado=now() where fantasia='JOAO'");
    incorpora("cliente");
    EXPECT_THAT(Linhas("select fantasia,empresa from cliente"), UnorderedElementsAre("ANA LIMA|NORTE", "JOAO|MATRIZ"));
    RenomeiaCliente({ana, 1, "ANA LIMA", "NORTE"}, "ANA REIS");
    incorpora("recpag");
    EXPECT_THAT(Linhas("select documento,cliente from recpag"), ElementsAre("MATRIZ|ANA REIS"));
}

/// The head office had a client of the name of one of the branch's, and gave its own another one, as it is told to.
/// What it bills to him for the branch was asked of the branch's.
TEST_F(Troca, ANamesakeOfABranchsClientKeepsTheTitlesOfHisNewName) {
    const auto cadastra = [](const char* cpf, const char* empresa) {
        Sql({"insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values (1,'ANA',?,?,'2024-03-01')",
             QString(cpf), QString(empresa)});
    };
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
    PropagaRenome(
        TcDb->Rede, ReferenciasAoCliente("ANA"),
        {.Antigo = "ANA", .Novo = "ANA LIMA", .Empresas = EmpresasDoHomonimo("cliente", "fantasia", "ANA", "MATRIZ")});
    Sql("update cliente set fantasia='ANA LIMA',atualizado=now() where empresa='MATRIZ'");
    for (int titulo = 2; titulo < 6; ++titulo) lanca(titulo, "ANA LIMA");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    const auto donos = [] { return Linhas("select cliente from recpag order by id_titulo"); };
    EXPECT_THAT(donos(), ElementsAre("ANA", "ANA LIMA", "ANA LIMA", "ANA LIMA", "ANA LIMA"));
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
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
    const auto donos = [] { return Linhas("select documento,cliente from recpag order by id_titulo"); };
    for (const int identidade : {7, -7}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const char* tabela : {"cliente", "recpag", "renome"}) Sql({"delete from ?", Identificador(tabela)});
            Sql(
                {"insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                 "(1,?,'JOAO','MATRIZ','2024-03-01')",
                 identidade});
            cobra(1, "VELHO");
        }
        Sql("update cliente set fantasia='JOAO SILVA',atualizado=now()");
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOAO"), {"JOAO", "JOAO SILVA"});
        AnotaNomeSemCliente("JOAO");
        Sql("insert into cliente (id_cliente,fantasia,empresa,atualizado) values (2,'JOAO','NORTE',now())");
        cobra(2, "NOVO");
        Entra("MATRIZ");
        cobra(3, "DEPOIS");
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(donos(), ElementsAre("VELHO|JOAO SILVA", "NOVO|JOAO", "DEPOIS|JOAO SILVA")) << identidade;
        EnviaDaFilial();
        robo.Ok("A que veio agora entrou como [JOAO 2]");
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(donos(), ElementsAre("VELHO|JOAO", "NOVO|JOAO 2", "DEPOIS|JOAO")) << identidade;
        EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
        RecebeNoNorte();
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
    const auto cobra = [](int titulo, const char* cpf) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2','JOSE',?,'2024-03-02',now())",
             titulo, titulo, QString(cpf)});
    };
    robo.Tolera("dê a ela um nome que a distinga");
    for (const bool novo : {true, false}) {
        for (const bool primeiroDaMatriz : {true, false}) {
            for (const char* onde : {"NORTE", "MATRIZ"}) {
                Entra(onde);
                for (const char* tabela : {"cliente", "recpag", "renome"})
                    Sql({"delete from ?", Identificador(tabela)});
            }
            FixaRelogio({2024, 3, 14}, {9, 0, 0});
            cadastra("ELI", "111.444.777-35", "NORTE");
            EnviaDaMatriz({"Cliente"});
            RecebeNoNorte();

            FixaRelogio({2024, 3, 15}, {9, 0, 0});
            if (novo) {
                cadastra("JOSE", "390.533.447-05", "NORTE");
            } else {
                Sql("update cliente set fantasia='JOSE',atualizado=now()");
                PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ELI"), {"ELI", "JOSE"});
                AnotaNomeSemCliente("ELI");
            }
            cobra(1, novo ? "390.533.447-05" : "111.444.777-35");
            Entra("MATRIZ");
            cadastra("JOSE", "529.982.247-25", "MATRIZ");
            cobra(2, "529.982.247-25");
            for (int vez = 0; vez < 3; ++vez) {
                FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
                if ((vez % 2 == 0) == primeiroDaMatriz) {
                    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
                    RecebeNoNorte();
                } else {
                    Entra("NORTE");
                    EnviaDaFilial();
                    RecebeNaMatriz({"NORTE"});
                }
            }
            for (const char* onde : {"MATRIZ", "NORTE"}) {
                Entra(onde);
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
    for (const bool jaSabia : {false, true}) {
        for (const char* onde : {"NORTE", "MATRIZ"}) {
            Entra(onde);
            for (const char* tabela : {"cliente", "recpag", "renome"}) Sql({"delete from ?", Identificador(tabela)});
        }
        FixaRelogio({2024, 3, 15}, {9, 0, 0});
        Sql("insert into cliente (fantasia,cpf,empresa,atualizado) values "
            "('BIA','111.444.777-35','MATRIZ','2024-03-01'),"
            "('LIA','390.533.447-05','SUL','2024-03-01'),('EVA','529.982.247-25','NORTE','2024-03-01')");
        EnviaDaMatriz({"Cliente"});
        RecebeNoNorte();
        Sql("insert into recpag (empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "('NORTE','2','BIA','BIA','2024-03-15',now()),('NORTE','2','LIA','LIA','2024-03-15',now())");
        EnviaDaFilial();
        if (jaSabia) RecebeNaMatriz({"NORTE"});
        Entra("MATRIZ");
        FixaRelogio({2024, 3, 15}, {10, 0, 0});
        for (const char* nome : {"BIA", "LIA"}) {
            PropagaRenome(TcDb->Rede, ReferenciasAoCliente(nome), {nome, "PIA"});
            Sql({"update cliente set fantasia='PIA',atualizado=now() where fantasia=?", QString(nome)});
            AnotaNomeSemCliente(nome);
        }
        if (jaSabia) {
            FixaRelogio({2024, 3, 15}, {11, 0, 0});
            Entra("NORTE");
            EnviaDaFilial();
        }
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
        RecebeNoNorte();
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
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    FixaRelogio({2024, 3, 15}, {14, 0, 0});
    cobra(3, "JOSE", "JOSE SILVA");
    cobra(4, "BIA", "BIA SILVA");
    Entra("NORTE");
    for (const QString nome : {"JOSE", "BIA"}) {
        Sql({"update cliente set fantasia=concat(fantasia,' SILVA'),atualizado=now() where fantasia=?", nome});
        PropagaRenome(TcDb->Rede, ReferenciasAoCliente(nome), {nome, nome + " SILVA"});
        AnotaNomeSemCliente(nome);
    }
    cadastra(3, "JOSE", "390.533.447-05");
    cadastra(4, "BIA", "");
    cobra(5, "JOSE", "JOSE");
    cobra(6, "BIA", "BIA");
    const auto confere = [] {
        EXPECT_THAT(Linhas("select concat(documento,'|',cliente) from recpag where documento<>cliente"), IsEmpty())
            << "titles and their owners";
        EXPECT_THAT(Linhas("select fantasia,cpf from cliente"),
                    UnorderedElementsAre("JOSE|390.533.447-05", "JOSE SILVA|111.444.777-35", "BIA|", "BIA SILVA|"));
    };
    FixaRelogio({2024, 3, 15}, {15, 0, 0});
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    confere();
    FixaRelogio({2024, 3, 15}, {16, 0, 0});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    confere();
}

/// As the notice of an exchange asks, the head office gives each of two branches' namesakes a name of his own.
TEST_F(Troca, ANamesakeWhoGetsANameOfHisOwnTakesHisTitlesAlong) {
    robo.Tolera("Ficaram os dois");
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa) values (1,'JOSE','111.444.777-35','SUL'),"
            "(2,'JOSE','390.533.447-05','NORTE'),(3,'BIA','','SUL'),(4,'BIA','','NORTE')");
    }
    Sql("insert into recpag (empresa,tipo,cliente) values ('NORTE','2','JOSE'),('SUL','2','JOSE'),('NORTE','2','BIA')");
    Entra("MATRIZ");
    Sql("update cliente set fantasia=concat(fantasia,' DO NORTE') where empresa='NORTE'");
    for (const QString nome : {"JOSE", "BIA"}) {
        PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag"),
                      {.Antigo = nome, .Novo = nome + " DO NORTE", .Empresas = [](const TSql& empresa) {
                           return TSql{"?='NORTE'", empresa};
                       }});
    }
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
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
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    Sql("update cliente set fantasia='JOSE LIMA',atualizado=now() where empresa='NORTE'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOSE"), {"JOSE", "JOSE LIMA"});
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("insert into recpag (empresa,tipo,cliente) values "
        "('MATRIZ','2','JOSE'),('NORTE','2','JOSE'),('SUL','2','JOSE')");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select empresa,cliente from recpag"),
                UnorderedElementsAre("MATRIZ|JOSE LIMA", "NORTE|JOSE LIMA", "SUL|JOSE"));
}

/// That branch had not heard of it when it sent its list.
TEST_F(Troca, ANamesakeKeepsTheNameOfHisOwnAgainstAnOlderList) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,cpf,empresa,atualizado) values "
            "(1,'JOSE','111.444.777-35','SUL','2024-03-01'),(2,'JOSE','390.533.447-05','NORTE','2024-03-01'),"
            "(3,'BIA','','SUL','2024-03-01'),(4,'BIA','','NORTE','2024-03-01')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento) select "
            "id_cliente,id_cliente,empresa,'2',fantasia,id_cliente,'2024-03-02' from cliente");
    }
    Sql("insert into os (empresa,numero,data,cliente) values ('NORTE','5','2024-03-02','JOSE')");
    Sql({"update recpag set historico='x',? where empresa='NORTE'", MomentoDaAlteracao});
    EnviaDaFilial();
    Entra("MATRIZ");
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
    for (const char* empresa : {"SUL", "NORTE"}) renomeia("BIA", empresa);
    const auto confere = [](const char* quando) {
        EXPECT_THAT(Linhas("select fantasia,empresa from cliente"),
                    UnorderedElementsAre("JOSE|SUL", "JOSE DO NORTE|NORTE", "BIA DO SUL|SUL", "BIA DO NORTE|NORTE"))
            << quando;
        EXPECT_THAT(
            Linhas("select documento,cliente from recpag union select numero,cliente from os"),
            UnorderedElementsAre("1|JOSE", "2|JOSE DO NORTE", "3|BIA DO SUL", "4|BIA DO NORTE", "5|JOSE DO NORTE"))
            << quando;
    };
    RecebeNaMatriz({"NORTE"});
    confere("at the head office");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    confere("at the branch");
}

/// The branch had corrected one of his titles.
TEST_F(Troca, ASupplierIsOneUnderTheNameThatTheHeadOfficeGaveHim) {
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
    PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag"), {"BETA", "BETA LTDA"});
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,id_pessoa,fantasia,empresa) values (8,null,'BETA','NORTE')");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Cliente", "Fornecedor", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select id_fornecedor,fantasia from fornec"),
                UnorderedElementsAre("7|ACME LTDA", "8|BETA", "9|BETA LTDA"))
        << "the branch has a BETA of its own";
    EXPECT_THAT(Linhas("select distinct cliente from recpag"), ElementsAre("ACME LTDA"));
}

/// Whoever pays a branch's bill at the head office has to register its supplier there.
TEST_F(Troca, ABranchsOwnSupplierKeepsWhatTheHeadOfficeLeavesBlank) {
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,clientedesde) values "
        "(1,'ACME','ACME','NORTE','','2024-03-02'),(2,'BETA','BETA "
        "SA','NORTE','novo',null),(3,'LUZ','','MATRIZ','',null)");
    EnviaDaMatriz({"Fornecedor"});
    Entra("NORTE");
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa,pix,cgc,diaspagar1) values "
        "(4,'ACME','ACME LTDA','NORTE','a@x','11.222.333/0001-81',28),(5,'BETA','','NORTE','velho','',null),"
        "(6,'LUZ','','MATRIZ','l@x','',null)");
    for (int vez = 0; vez < 2; ++vez) {
        EsqueceOPacote();
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select id_fornecedor,nome,pix,cgc,diaspagar1 from fornec order by 1"),
                    ElementsAre("4|ACME LTDA|a@x|11.222.333/0001-81|28", "5|BETA SA|novo||", "6||||"));
    }

    Entra("MATRIZ");
    Sql("update fornec set pix='' where fantasia='BETA'");
    AnotaApagados(LeSql("select id_pessoa from fornec where fantasia='BETA'").Valor(), {"pix"});
    EnviaDaMatriz({"Fornecedor"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select pix from fornec order by id_fornecedor"), ElementsAre("a@x", "", ""))
        << "a value that the head office deleted is no blank";

    // The branch learns the new key, and the head office goes on without one.
    Sql("update fornec set pix='b@x' where fantasia='BETA'");
    EsqueceOPacote();
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select pix from fornec order by id_fornecedor"), ElementsAre("a@x", "b@x", ""))
        << "a deletion comes in once";
}

/// The head office pays the branch's bills, too. LUZ is one company, with a branch in each town. It has both of BIA,
/// and would not hear of a new name for the branch's one.
TEST_F(Troca, ABranchHearsThatItsSupplierHasTheNameOfAnotherOneAtTheHeadOffice) {
    Sql("insert into fornec (fantasia,empresa,cgc,pix) values ('JOSE','MATRIZ','','a@x'),"
        "('LUZ','MATRIZ','11.222.333/0001-81','a@x'),('BIA','MATRIZ','33.000.167/0001-01',''),"
        "('BIA','NORTE','11.444.777/0001-61','')");
    EnviaDaMatriz({"Fornecedor"});
    Entra("NORTE");
    Sql("insert into fornec (fantasia,empresa,cgc,pix) values ('JOSE','NORTE','','b@x'),"
        "('LUZ','NORTE','11.222.333/0002-62','c@x')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','1','JOSE','A','2024-03-02',now())");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    robo.Ok("[JOSE] é o nome de um fornecedor de [NORTE] e de outro de [MATRIZ]");
    RecebeNoNorte();

    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("JOSE"), {"JOSE", "JOSE NORTE"});
    Sql("update fornec set fantasia='JOSE NORTE' where empresa='NORTE' and fantasia='JOSE'");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Valor("select cliente from recpag"), "JOSE NORTE");
}

/// The head office hears of the branch's own one by his bills alone, and also pays its own for that company. It has
/// another branch's one, too.
TEST_F(Troca, EachOfTwoSuppliersOfOneNameKeepsHisBills) {
    const auto lanca = [this](int titulo, const char* empresa, const char* cnpj) {
        Entra(empresa);
        Sql({"insert into fornec (fantasia,nome,empresa,cgc) values ('JOSE',?,?,?)", QString(empresa), QString(empresa),
             QString(cnpj)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','1','JOSE',?,'2024-03-02',now())",
             titulo, QString(empresa)});
    };
    const auto contas = [] {
        return Linhas(
            {"select documento,nome from recpag t left join fornec on fantasia=cliente and ? order by id_titulo",
             FichasQueChama("fornec", "fantasia", "t.empresa")});
    };
    lanca(1, "MATRIZ", "11.222.333/0001-81");
    Sql("insert into fornec (fantasia,empresa,cgc) values ('JOSE','SUL','11.444.777/0001-61')");
    lanca(2, "NORTE", "33.000.167/0001-01");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Fornecedor", "Movimento Financeiro"});
    robo.Ok("[JOSE] é o nome de outra pessoa na outra instalação");
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|MATRIZ", "NORTE|NORTE"));
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|MATRIZ", "NORTE|")) << "nobody there pays one for the other";
}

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

/// The head office gives two of its suppliers names that the branch's own ones have. LUZ is the same one.
TEST_F(Troca, ASuppliersNewNameLeavesHimHisBillsWhereTheBranchHasAnotherOneOfThatName) {
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values ('A','ANTONIO','MATRIZ','11.222.333/0001-81'),"
        "('B','LUZ','MATRIZ','11.444.777/0001-61')");
    EnviaDaMatriz({"Fornecedor"});
    RecebeNoNorte();
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values ('JOSE','JOSE','NORTE','33.000.167/0001-01'),"
        "('LUZ','LUZ','NORTE','11.444.777/0001-61')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','1','A','ANTONIO','2024-03-02'),(2,'NORTE','1','JOSE','JOSE','2024-03-02'),"
        "(3,'NORTE','1','B','LUZ','2024-03-02')");
    Entra("MATRIZ");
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
    PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor("LUZ"), {"LUZ", "COELBA"});
    AnotaExclusaoDoFornecedor("LUZ");
    EnviaDaMatriz({"Fornecedor"});
    RecebeNoNorte();
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (2,'LUZ','NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','1','LUZ','A','2024-03-02')");
    for (int vez = 0; vez < 2; ++vez) {
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EXPECT_EQ(Valor("select cliente from recpag"), "LUZ");
        EnviaDaMatriz({"Fornecedor", "Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select cliente from recpag union all select fantasia from fornec order by 1"),
                    ElementsAre("COELBA", "LUZ", "LUZ"));
    }
}

/// Between two exchanges each end renamed people, and gave others their names.
TEST_F(Troca, TitlesStayWithTheirClientOrSupplierWhateverEachEndCallsHim) {
    robo.Tolera("dê a ela um nome que a distinga");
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
    const auto cobra = [&](const char* tipo, const char* nome, const char* dono) {
        ++titulos;
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,numerodocumento,datadocumento,"
             "datahoraatualizado) values (?,?,'NORTE',?,?,?,?,'2024-03-02',now())",
             titulos, titulos, QString(tipo), QString(nome), titulos, QString(dono)});
    };
    const auto daMatriz = [&] {
        EnviaDaMatriz({"Cliente", "Fornecedor", "Movimento Financeiro"});
        RecebeNoNorte();
    };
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
    renomeia("cliente", "BIA", "CARLA");
    cobra("2", "ANA LIMA", "1");
    cobra("2", "CARLA", "2");
    cobra("1", "ACME", "");
    FixaRelogio({2024, 3, 15}, {13, 0, 0});
    Entra("NORTE");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    daMatriz();
    const QStringList clientes{"1|ANA LIMA", "2|CARLA", "3|CARLA 2"};
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_EQ(Linhas("select nome,fantasia from cliente order by nome"), clientes) << onde;
        EXPECT_THAT(Linhas("select numerodocumento,cliente from recpag where tipo='2' order by 1,2"),
                    ElementsAre("1|ANA LIMA", "2|CARLA", "2|CARLA", "3|CARLA 2"))
            << onde;
        const char* fornecedor = onde[0] == 'N' ? "ACME LTDA" : "ACME";
        EXPECT_THAT(Linhas("select fantasia from fornec union all select cliente from recpag where tipo='1'"),
                    ElementsAre(fornecedor, fornecedor))
            << onde;
    }
}

/// Her clients and sales name her, and so do her commissions. The branch had written some of these since.
TEST_F(Troca, ASellerKeepsHerClientsUnderTheNameThatTheHeadOfficeGaveHer) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'ROSA','ROSA','NORTE')");
        Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor,atualizado) values "
            "(1,'ACME','NORTE','ROSA','2024-01-01'),(2,'BETA','NORTE','ROSA','2024-01-01')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) "
            "values (1,1,'NORTE','5','ROSA','1','2024-03-02',now())");
    }
    Sql("update vendedor set nome='ROSA LIMA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA"), {"ROSA", "ROSA LIMA"});
    Entra("NORTE");
    Sql("insert into venda (empresa,numero,tipo,data,vendedor) values ('NORTE','1','1','2024-03-05','ROSA')");
    Sql("update cliente set endereco='Rua A',atualizado='2024-03-15' where fantasia='BETA'");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    const TSql nomes{
        "select distinct vendedor from cliente union select vendedor from venda union select cliente from recpag"};
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA LIMA")) << "at the head office";
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select distinct vendedor from cliente"), ElementsAre("ROSA")) << "her record did not come";
    EnviaDaMatriz({"Cliente", "Vendedor", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA LIMA")) << "at the branch";

    for (const auto& [onde, novo] : {std::pair("MATRIZ", "ROSA DIAS"), {"NORTE", "ROSA REIS"}}) {
        Entra(onde);
        Sql({"update vendedor set nome=?", QString(novo)});
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA LIMA"), {"ROSA LIMA", novo});
    }
    Sql({"update recpag set historico='y',?", MomentoDaAlteracao});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA DIAS")) << "at the head office, after both renamed her";
    EnviaDaMatriz({"Cliente", "Vendedor", "Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(nomes), ElementsAre("ROSA DIAS")) << "at the branch, after both renamed her";

    Entra("MATRIZ");
    Sql("update vendedor set nome='ROSA LUZ'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("ROSA DIAS"), {"ROSA DIAS", "ROSA LUZ"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'DIAS','ROSA DIAS','NORTE')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,vendedor) values (3,'GAMA','NORTE','ROSA DIAS')");
    EnviaDaMatriz({"Cliente", "Vendedor"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia,vendedor from cliente union all select numero,vendedor from venda order by 1"),
                ElementsAre("1|ROSA LUZ", "ACME|ROSA LUZ", "BETA|ROSA LUZ", "GAMA|ROSA DIAS"))
        << "another one has her former name";
}

/// The registry of each end has one Maria, and the head office gives the branch's another name when it registers her.
TEST_F(Troca, ASellersCommissionsAreHersBesideANamesakeOfAnotherCompany) {
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'MARIA','MARIA','MATRIZ')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "(9,'MATRIZ','5','MARIA','M','2024-03-02',now())");
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (1,'MARI','MARIA','NORTE')");
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','5',(select nome from vendedor where apelido='MARI'),?,'2024-03-02',now())",
             id, QString::number(id)});
    };
    for (int id = 1; id < 6; ++id) lanca(id);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa) values (2,'MARI','MARIA NORTE','NORTE')");
    const TSql comissoes =
        "select group_concat(documento order by id_titulo),cliente from recpag group by cliente order by 2";
    for (int vez = 0; vez < 2; ++vez) {
        EnviaDaMatriz({"Cliente", "Vendedor", "Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(Linhas(comissoes), ElementsAre("1,2,3,4,5|MARIA NORTE")) << vez;
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas(comissoes), ElementsAre("M|MARIA", "1,2,3,4,5|MARIA NORTE")) << vez;
    }
}

/// Nobody else there administers its users.
TEST_F(Troca, AUserKeepsHerAccessWhereverHerNicknameWasChanged) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update vendedor set apelido=? where apelido=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("operador", "recpag"), {antigo, novo});
    };
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        for (const char* apelido : {"ROSA", "IVO", "EVA"}) {
            Sql(
                {"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) select "
                 "coalesce(max(id_vendedor),?)+1,?,concat(?,' REIS'),'NORTE',? from vendedor",
                 int{onde[0]}, QString(apelido), QString(apelido), QString(onde)});
        }
    }
    renomeia("ROSA", "ROSE");
    renomeia("EVA", "EVAR");
    Entra("NORTE");
    renomeia("IVO", "IVAN");
    renomeia("EVA", "EVINHA");
    Sql("insert into vensenblob (id_vendedor,nome,status) select id_vendedor,'utilitariodireitos','T' from vendedor");
    const QStringList antes = Linhas(
        "select id_vendedor,apelido,direitosenha from vendedor join vensenblob using "
        "(id_vendedor) order by 1");
    for (int vez = 0; vez < 2; ++vez) {
        EnviaDaMatriz({"Vendedor"});
        RecebeNoNorte();
        EXPECT_EQ(Linhas("select id_vendedor,apelido,direitosenha from vendedor join vensenblob using (id_vendedor) "
                         "order by 1"),
                  antes);
    }

    // Whoever sees only her own titles goes on seeing those that the head office corrected.
    Entra("MATRIZ");
    Sql(
        {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,cliente,operador,datahoraatualizado) "
         "values (1,'NORTE','2','A','2024-03-02','ANA','ROSE',?),(2,'NORTE','2','B','2024-03-02','ANA','IVO',?)",
         DataHoraServidor(), DataHoraServidor()});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select operador from recpag order by id_titulo"), ElementsAre("ROSA", "IVAN"));
}

/// The head office hired another Bia, who got the nickname of the first one.
TEST_F(Troca, AUserIsNotTakenForWhoeverGotHerNickname) {
    const TSql usuarios = "select id_vendedor,apelido,nome,direitosenha from vendedor order by nome";
    const auto chama = [](const QString& nome, const QString& antigo, const QString& novo) {
        Sql("update renome set momento=momento-interval 1 hour where campo='operador'");
        Sql({"update vendedor set apelido=? where nome=?", novo, nome});
        PropagaApelido(antigo, novo);
    };
    const auto recebe = [this] {
        EnviaDaMatriz({"Vendedor"});
        RecebeNoNorte();
    };
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql(
            {"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values (7,'BIA','BIA "
             "SOUZA','NORTE',?)",
             QString(onde)});
    }
    chama("BIA SOUZA", "BIA", "BIAS");
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
        "(9,'BIA','BIA LIMA','NORTE','dela')");
    Entra("NORTE");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (7,'utilitariodireitos','T')");
    Sql("insert into visiemp (apelido,descricao) values ('BIA','NORTE')");
    robo.Tolera("Quem entrava aqui como [BIA] agora entra como [BIAS]");
    for (int vez = 0; vez < 2; ++vez) {
        recebe();
        EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIA|BIA LIMA|dela", "7|BIAS|BIA SOUZA|NORTE"));
        EXPECT_THAT(Linhas("select apelido from visiemp"), ElementsAre("BIAS"));
    }

    Entra("MATRIZ");
    Sql("update vendedor set nome='BIA REIS' where nome='BIA SOUZA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoVendedor("BIA SOUZA"), {"BIA SOUZA", "BIA REIS"});
    Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values "
        "(11,'BS','BIA SOUZA','NORTE','nova')");
    recebe();
    EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIA|BIA LIMA|dela", "7|BIAS|BIA REIS|NORTE", "11|BS|BIA SOUZA|nova"))
        << "nor for whoever got her full name";

    chama("BIA REIS", "BIAS", "BEA");
    chama("BIA LIMA", "BIA", "BIAS");
    recebe();
    EXPECT_THAT(Linhas(usuarios), ElementsAre("9|BIAS|BIA LIMA|dela", "7|BEA|BIA REIS|NORTE", "11|BS|BIA SOUZA|nova"))
        << "the branch changed them";
}

/// CHEFE and IVO changed nicknames there, ROSA left, and another Rosa came.
TEST_F(Troca, NobodyGetsTheAccessOfSomebodyElseWithHerNickname) {
    const auto cadastra = [](int id, const char* apelido, const char* nome) {
        Sql({"insert into vendedor (id_vendedor,apelido,nome,empresa,direitosenha) values (?,?,?,'NORTE','de la')", id,
             QString(apelido), QString(nome)});
    };
    const auto usuarios = [] {
        return Linhas(
            "select v.id_vendedor,apelido,v.nome,direitosenha,status from vendedor v left join vensenblob using "
            "(id_vendedor) order by 1");
    };
    Sql("delete from vendedor");
    cadastra(1, "CHEFE", "JOAO REIS");
    cadastra(2, "IVO", "IVO LIMA");
    cadastra(3, "ROSA", "ROSA LUZ");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte();
    Sql("update vendedor set direitosenha=apelido");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (1,'utilitariodireitos','T'),"
        "(3,'utilitariodireitos','T')");

    Entra("MATRIZ");
    Sql("update vendedor set apelido=if(id_vendedor=1,'IVO','CHEFE') where id_vendedor<3");
    Sql("delete from vendedor where id_vendedor=3");
    cadastra(4, "ROSA", "ROSA DIAS");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte();
    const QStringList certos{"1|CHEFE|JOAO REIS|CHEFE|T", "2|IVO|IVO LIMA|IVO|", "4|ROSA|ROSA DIAS|de la|"};
    EXPECT_EQ(usuarios(), certos);

    // What each did there is hers here too, and back there.
    Entra("MATRIZ");
    Sql(
        {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,cliente,operador,datahoraatualizado) "
         "select id_vendedor,'NORTE','2',nome,'2024-03-02','ANA',apelido,? from vendedor",
         DataHoraServidor()});
    const TSql operadores = "select documento,operador from recpag order by id_titulo";
    const QStringList deLa = Linhas(operadores);
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(operadores), ElementsAre("JOAO REIS|CHEFE", "IVO LIMA|IVO", "ROSA DIAS|ROSA"));
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Linhas(operadores), deLa);

    // An older program there knows no identities, and the next one still does.
    for (const bool antiga : {true, false}) {
        EnviaDaMatriz({"Vendedor"});
        if (antiga) TiraAsIdentidades("Matriz.zip");
        RecebeNoNorte();
        EXPECT_EQ(usuarios(), certos) << antiga;
    }

    // As after a backup from before the first list was restored there.
    Entra("MATRIZ");
    Sql("update vendedor set id_pessoa=null");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte();
    EXPECT_EQ(usuarios(), certos);

    // Nobody else at the branch could give rights.
    Entra("MATRIZ");
    Sql("delete from vendedor where id_vendedor=1");
    cadastra(5, "CHEFE", "JOAO REIS");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte("Dê esse direito aqui, e uma senha, a outro usuário");
    EXPECT_EQ(usuarios(), certos);
    Sql("insert into vendedor (id_vendedor,apelido,nome,direitosenha) values (7,'NOVO','NOVO','daqui')");
    Sql("insert into vensenblob (id_vendedor,nome,status) values (7,'utilitariodireitos','T')");
    Entra("MATRIZ");
    cadastra(6, "NOVO", "NOVO DIAS");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte();
    EXPECT_THAT(usuarios(), ElementsAre("2|IVO|IVO LIMA|IVO|", "4|ROSA|ROSA DIAS|de la|", "7|NOVO|NOVO DIAS|daqui|T",
                                        "8|CHEFE|JOAO REIS|de la|"));
}

/// The branch had not heard that another one has a client and a supplier of those names. ANA buys from both.
TEST_F(Troca, AListBringsANamesakeBesideTheBranchsOwnClient) {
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
    EXPECT_THAT(
        Linhas("select id_cliente,fantasia,empresa from cliente union all select * from (select "
               "id_fornecedor,fantasia,empresa from fornec) f"),
        UnorderedElementsAre("1|JOSE|NORTE", "2|ANA|NORTE", "3|JOSE|SUL", "4|ANA|SUL", "1|LUZ 2|NORTE", "2|LUZ|SUL"));

    // She keeps a new name that only the other one's client has in the list.
    EnviaDaFilial();
    robo.Ok("[JOSE] é o nome de um cliente");
    RecebeNaMatriz({"NORTE"});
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

/// The list that arrives was made before the other end heard of them.
TEST_F(Troca, NoListRemovesWhomTheOtherEndDoesNotKnowYet) {
    const auto cadastra = [](const char* nome, const char* empresa) {
        for (const TSql& tabela : {TSql("cliente"), TSql("fornec")})
            Sql({"insert into ? (fantasia,empresa) values (?,?)", tabela, QString(nome), QString(empresa)});
    };
    const auto nomes = [] {
        return Linhas("select fantasia from cliente union all select concat(fantasia,'-F') from fornec");
    };
    Sql("insert into empresa (descricao) values ('NORTE')");
    cadastra("DE TODOS", "MATRIZ");
    AnotaNomeSemCliente("REMOVIDO", 1);
    AnotaExclusaoDoFornecedor("REMOVIDO");
    EnviaDaMatriz({"Cliente", "Fornecedor"});
    Entra("NORTE");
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
    RecebeNoNorte();
    EXPECT_EQ(Valor("select celular from cliente where fantasia='DE TODOS'"), "99");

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
    ASSERT_TRUE(TemNaRede("atendcli"));
    Sql("insert into atendcli (empresa,numero,cliente) values ('NORTE','1','ATENDIDO AQUI')");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select fantasia from cliente"),
                UnorderedElementsAre("DE TODOS", "COBRADO AQUI", "ATENDIDO AQUI", "NOVO AQUI", "NOVO"));
    Sql("update cliente set celular='99' where fantasia='NOVO'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Valor("select celular from cliente where fantasia='NOVO'"), "99");
}

/// The branch went back to a backup, or had not heard of what the head office corrected.
TEST_F(Troca, AClientsRecordStaysAsItWasWrittenLast) {
    const auto cadastra = [](const char* onde, int diaDaAna, int diaDaBia) {
        Sql(
            {"insert into cliente (id_cliente,fantasia,empresa,celular,atualizado) values "
             "(1,'ANA','NORTE',?,'2024-03-01'+interval ? day),(2,'BIA','NORTE',?,'2024-03-01'+interval ? day)",
             QString(onde), diaDaAna, QString(onde), diaDaBia});
    };
    cadastra("matriz", 8, 8);
    Entra("NORTE");
    cadastra("filial", 2, 9);
    Sql("update cliente set fantasia='ANA LIMA',cpf='111.444.777-35' where fantasia='ANA'");
    const auto clientes = [] { return Linhas("select fantasia,celular from cliente"); };
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("update cliente set cpf='111.444.777-35' where fantasia='ANA'");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(clientes(), UnorderedElementsAre("ANA LIMA|matriz", "BIA|filial"));
    Sql("update cliente set celular='velho',atualizado='2024-03-02' where fantasia='BIA'");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    EXPECT_THAT(clientes(), UnorderedElementsAre("ANA LIMA|matriz", "BIA|filial"));
}

/// A city or the like that is renamed in its own table has no client's record written.
TEST_F(Troca, AClientsAddressFollowsACorrectedCityUnlessTheOtherEndCorrectedHim) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into cliente (id_cliente,fantasia,empresa,cidade,atualizado) values "
            "(1,'ANA','NORTE','SAO PALO','2024-03-01 10:00'),(2,'RUI','NORTE','SAO PALO','2024-03-01 10:00')");
    }
    PropagaRenome(TcDb->Rede, EmTabelas("cidade", "cliente"), {"SAO PALO", "SAO PAULO"});
    const TSql fichas = "select fantasia,cidade,celular from cliente order by fantasia";
    Entra("NORTE");
    Sql("update cliente set celular='99',atualizado='2024-03-02 10:00' where fantasia='RUI'");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas(fichas), ElementsAre("ANA|SAO PAULO|", "RUI|SAO PALO|99"));
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(fichas), ElementsAre("ANA|SAO PAULO|", "RUI|SAO PALO|99"));
}

/// The head office sent her first title without the list of clients, so the branch had to register her to be paid.
TEST_F(Troca, AClientWhomBothEndsRegisteredLacksNothingThatEitherKnows) {
    for (const bool depois : {true, false}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from cliente");
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (1,1,'ANA','NORTE')");
        }
        Sql(
            {"insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,celular,endereco,atualizado) values "
             "(5,55,'DORA','DORA','NORTE','99','RUA 1',?)",
             TDataHora{{2024, 3, depois ? 9 : 5}, {}}});
        Entra("MATRIZ");
        Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,cpf,nascimento,endereco,cep,atualizado) "
            "values (3,33,'DORA','DORA LIMA','NORTE','111.444.777-35','1980-02-03','RUA 2','45650','2024-03-07')");
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Cliente"});
        RecebeNoNorte();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas("select nome,cpf,nascimento,celular from cliente where fantasia like 'DORA%'"),
                        ElementsAre("DORA LIMA|111.444.777-35|03/02/1980|99"))
                << onde << depois;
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
    for (int vez = 0; vez < 3; ++vez) {
        Entra("NORTE");
        if (vez == 1) {
            Sql("insert into cliente (fantasia,empresa,atualizado) values ('DORA','NORTE',now())");
            passa("DORA");
            esperados << "DORA|MATRIZ";
        }
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(clientes(), UnorderedElementsAreArray(esperados));
        EnviaDaMatriz({"Cliente"});
        RecebeNoNorte();
        EXPECT_THAT(clientes(), UnorderedElementsAreArray(esperados));
    }
}

/// The head office gave one away whose record the branch corrected after that, and each registered somebody of one name
/// on the same day.
TEST_F(Troca, PackagesThatCrossLeaveEachClientWithOneNameOneCompanyAndTheLastCorrection) {
    robo.Tolera("dê a ela um nome que a distinga");
    const auto cadastra = [](const char* nome, const char* cpf) {
        Sql({"insert into cliente (fantasia,cpf,empresa,atualizado) values (?,?,'NORTE',now())", QString(nome),
             QString(cpf)});
    };
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    cadastra("ANA", "111.444.777-35");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("MATRIZ");
    Sql("update cliente set empresa='MATRIZ',atualizado=now()");
    AnotaEmpresaDosClientes(LeSql({"select recno from cliente where fantasia=?", QString("ANA")}).Inteiros());
    cadastra("JOSE", "390.533.447-05");
    FixaRelogio({2024, 3, 15}, {11, 0, 0});
    Entra("NORTE");
    Sql("update cliente set cidade='ILHEUS',atualizado=now()");
    cadastra("JOSE", "529.982.247-25");
    for (int vez = 0; vez < 2; ++vez) {
        FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
        EnviaDaMatriz({"Cliente"});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNoNorte();
        RecebeNaMatriz({"NORTE"});
    }
    const auto clientes = [] { return Linhas("select fantasia,empresa,cidade,cpf from cliente order by cpf"); };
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
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Sql("update cliente set fantasia='ANA LIMA',atualizado=now() where fantasia='ANA'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("ANA"), {"ANA", "ANA LIMA"});
    AnotaNomeSemCliente("ANA");
    Entra("MATRIZ");
    Sql("update cliente set empresa='NORTE',atualizado=now() where fantasia='ANA'");
    AnotaEmpresaDosClientes(LeSql("select recno from cliente where fantasia='ANA'").Inteiros());
    const auto trocam = [&](TData dia) {
        FixaRelogio(dia, {12, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        FixaRelogio(dia, {13, 0, 0});
        EnviaDaMatriz({"Cliente"});
        RecebeNoNorte();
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
    Sql("delete from cliente where fantasia='ANA LIMA'");
    FixaRelogio({2024, 3, 17}, {10, 0, 0});
    AnotaNomeSemCliente("ANA LIMA", pessoa);
    trocam({2024, 3, 17});
    Entra("MATRIZ");
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("LIA"));
}

/// One has a title at the other branch, and that one corrected another after he was deleted.
TEST_F(Troca, AClientWhomOneBranchDeletesLeavesTheOtherOneToo) {
    const auto recebeNoSul = [&] {
        Entra("SUL");
        robo.Ok(SucessoNaFilial);
        FilialReceberMatriz(Marco("SUL"));
        return Linhas("select fantasia from cliente");
    };
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Sql("insert into cliente (fantasia,empresa,atualizado) values ('ANA','NORTE',now()),('BIA','NORTE',now()),"
        "('CAIO','NORTE',now()),('DIVA','NORTE',now()),('LIA','MATRIZ',now())");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    EXPECT_EQ(recebeNoSul().size(), 5);

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("NORTE");
    for (const QString nome : {"ANA", "BIA", "CAIO"}) {
        AnotaNomeSemCliente(nome, LeSql({"select id_pessoa from cliente where fantasia=?", nome}).Valor());
        Sql({"delete from cliente where fantasia=?", nome});
    }
    EnviaDaFilial();
    FixaRelogio({2024, 3, 15}, {11, 0, 0});
    Entra("SUL");
    Sql("insert into recpag (empresa,tipo,documento,cliente) values ('SUL','2','A','BIA')");
    Sql("update cliente set cidade='ILHEUS',atualizado=now() where fantasia='CAIO'");
    FixaRelogio({2024, 3, 15}, {12, 0, 0});
    RecebeNaMatriz({"NORTE"});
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
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();

    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    Sql("insert into recpag (empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
        "('NORTE','2','ANA','1','2024-03-15',now()),('NORTE','2','EVA','2','2024-03-15',now())");
    Entra("MATRIZ");
    for (const QString nome : {"ANA", "BIA", "EVA"}) {
        AnotaNomeSemCliente(nome, LeSql({"select id_pessoa from cliente where fantasia=?", nome}).Valor());
        Sql({"delete from cliente where fantasia=?", nome});
    }
    cadastra("ANA", "529.982.247-25", "SUL");
    Sql("update cliente set fantasia='EVA',atualizado=now() where fantasia='GIL'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("GIL"), {"GIL", "EVA"});
    AnotaNomeSemCliente("GIL");
    FixaRelogio({2024, 3, 15}, {12, 0, 0});
    Entra("NORTE");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select cpf from cliente"),
                    UnorderedElementsAre("111.444.777-35", "390.533.447-05", "529.982.247-25", "295.379.955-93",
                                         "168.995.350-09"))
            << onde;
        EXPECT_THAT(Linhas({"select cliente.cpf from recpag t join cliente on ?", SeuCliente("t")}),
                    UnorderedElementsAre("111.444.777-35", "295.379.955-93"))
            << onde;
    }
}

/// Each end registered a new client, and the branch deleted its own record when it heard of the other one.
TEST_F(Troca, AClientStaysWhoseNamesakeTheOtherEndDeleted) {
    const auto cadastra = [](const char* nome) {
        Sql({"insert into cliente (fantasia,empresa,atualizado) values (?,'NORTE',now())", QString(nome)});
    };
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    cadastra("ANA");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    FixaRelogio({2024, 3, 15}, {9, 0, 0});
    Entra("MATRIZ");
    cadastra("JOSE");
    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Entra("NORTE");
    cadastra("JOSE");
    AnotaNomeSemCliente("JOSE", LeSql("select id_pessoa from cliente where fantasia='JOSE'").Valor());
    Sql("delete from cliente where fantasia='JOSE'");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("ANA", "JOSE"));
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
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
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();

    FixaRelogio({2024, 3, 15}, {10, 0, 0});
    Sql("update cliente set fantasia='JOSE SILVA' where fantasia='JOSE'");
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente("JOSE"), {"JOSE", "JOSE SILVA"});
    AnotaNomeSemCliente("JOSE");
    passa("JOSE SILVA", "NORTE", "MATRIZ");
    passa("BIA", "NORTE", "MATRIZ");
    cadastra("LIA", "NORTE", "168.995.350-09");
    cadastra("EVA", "NORTE", "317.204.560-97");
    Sql("update cliente set id_pessoa=1 where fantasia='EVA'");
    Entra("MATRIZ");
    passa("LIA", "MATRIZ", "NORTE");
    cadastra("EVA", "MATRIZ", "468.019.235-60");
    Sql("update cliente set id_pessoa=2 where fantasia='EVA'");
    passa("EVA", "MATRIZ", "NORTE");
    for (int vez = 0; vez < 2; ++vez) {
        FixaRelogio({2024, 3, 15}, {12 + vez, 0, 0});
        EnviaDaMatriz({"Cliente"});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNoNorte();
        RecebeNaMatriz({"NORTE"});
    }
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(
            Linhas("select fantasia,empresa,cpf from cliente"),
            UnorderedElementsAre("JOSE SILVA|MATRIZ|111.444.777-35", "BIA|MATRIZ|390.533.447-05",
                                 "BIA|SUL|529.982.247-25", "LIA|NORTE|295.379.955-93", "LIA 2|NORTE|168.995.350-09",
                                 "EVA|NORTE|468.019.235-60", "EVA 2|NORTE|317.204.560-97"))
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
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    cadastra(2, "JOSE", "390.533.447-05");
    Entra("MATRIZ");
    cobra(1, "ANA");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(titulos(), ElementsAre("1|ANA"));
    Entra("MATRIZ");
    cadastra(3, "JOSE", "529.982.247-25");
    cobra(2, "JOSE");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte("um cliente com o nome de outro daqui ([JOSE])");
    EXPECT_THAT(titulos(), ElementsAre("1|ANA"));
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    robo.Ok("entrou como [JOSE 2]");
    RecebeNoNorte();
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|ANA", "2|JOSE 2"));

    // The branch registers somebody of its own under the name of one whom both ends know.
    Entra("MATRIZ");
    Sql("insert into cliente (id_pessoa,fantasia,empresa,atualizado) values (4,'LIA','MATRIZ',now())");
    EnviaDaMatriz({"Cliente"});
    RecebeNoNorte();
    cadastra(5, "LIA", "168.995.350-09");
    Entra("MATRIZ");
    cobra(3, "LIA");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte("um cliente com o nome de outro daqui ([LIA])");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    robo.Tolera("LIA");
    RecebeNoNorte();
    EXPECT_THAT(Linhas({"select id_pessoa from recpag t join cliente on ? where documento='3'", SeuCliente("t")}),
                ElementsAre("4"));
}

/// As of a firm that also buys here. The head office has not registered the supplier.
TEST_F(Troca, ABillDoesNotFollowTheClientOfItsSuppliersName) {
    for (const QString quem : {"MATRIZ", "NORTE"}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const QString tabela : {"cliente", "fornec", "recpag", "renome"})
                Sql({"delete from ?", Identificador(tabela)});
            Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa,atualizado) values "
                "(1,1,'JOSE','NORTE','2024-03-01')");
        }
        Sql("insert into fornec (fantasia,empresa) values ('JOSE','NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','1','JOSE','A PAGAR','2024-03-02',now()),(2,'NORTE','2','JOSE','A "
            "RECEBER','2024-03-02',now())");
        Sql("insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,cliente,documento,datadocumento,"
            "datahoraatualizado) values (3,2,'T','NORTE','1','JOSE','DEVOLVER','2024-03-02',now())");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        Entra(quem);
        RenomeiaCliente({Valor("select recno from cliente").toLongLong(), 1, "JOSE", QString("NORTE")}, "JOSE LIMA");
        for (int vez = 0; vez < 2; ++vez) {
            const auto confere = [&] {
                EXPECT_THAT(Linhas("select documento,cliente from recpag order by 1"),
                            ElementsAre("A PAGAR|JOSE", "A RECEBER|JOSE LIMA", "DEVOLVER|JOSE LIMA"))
                    << qPrintable(quem);
            };
            EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
            RecebeNoNorte();
            confere();
            Sql("update recpag set valorprevisto=valorprevisto+1,datahoraatualizado=now()");
            EnviaDaFilial();
            RecebeNaMatriz({"NORTE"});
            confere();
        }
    }
}

TEST_F(Troca, AProspectWithTheFormerNameOfAClientOwesHisOwnDebts) {
    const auto cobra = [](int titulo, const char* nome) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
             "(?,'NORTE','2',?,?,'2024-03-02',now())",
             titulo, QString(nome), titulo});
    };
    const auto daMatriz = [&] {
        EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
        RecebeNoNorte();
    };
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
    Sql("insert into clipot (fantasia) values ('ANA')");
    cobra(2, "ANA");
    daMatriz();
    EXPECT_THAT(Linhas("select id_titulo,cliente from recpag order by 1"), ElementsAre("1|ANA LIMA", "2|ANA"));
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Sql("update recpag set valorprevisto=120,datahoraatualizado=now() where id_titulo=2");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select id_titulo,cliente,coalesce(valorprevisto,0) from recpag order by 1"),
                ElementsAre("1|ANA LIMA|0", "2|ANA|120"));
}

/// A client's name is his who has it today at either end, since the lists tell. An account's is not: the branch has not
/// heard of the new BB.
TEST_F(Troca, TitlesArriveUnderThePresentNamesOfWhatWasRenamedHere) {
    const auto renomeia = [](const TSql& cadastro, const char* chave, const char* coluna, const char* antigo,
                             const char* novo) {
        Sql({"update ? set ?=? where ?=?", cadastro, Identificador(chave), QString(novo), Identificador(chave),
             QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas(coluna, "recpag hstconta"), {antigo, novo});
    };
    const auto incluiBB = [] {
        Sql("insert into conta (clienteconta) values ('BB')");
        AnotaNomeNovo(TcDb->Rede, EmTabelas("clienteconta", "recpag"), "BB");
    };
    Sql("delete from conta");
    Sql("insert into conta (clienteconta) values ('ITAU'),('BB')");
    Sql("insert into cliente (fantasia,empresa) values ('JOAO','MATRIZ'),('ANA','MATRIZ')");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta,cliente) values "
        "(1,'NORTE','2','A','2024-03-02','ITAU','JOAO'),(2,'NORTE','2','B','2024-03-02','BB','ANA'),"
        "(3,'NORTE','2','C','2024-03-02','SO DAQUI','AVULSO')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    renomeia("conta", "clienteconta", "clienteconta", "ITAU", "ITAU PJ");
    renomeia("conta", "clienteconta", "clienteconta", "Itau PJ", "ITAU 1");
    renomeia("conta", "clienteconta", "clienteconta", "BB", "BB 1");
    incluiBB();
    renomeia("cliente", "fantasia", "cliente", "JOAO", "JOAO SILVA");
    renomeia("cliente", "fantasia", "cliente", "ANA", "ANA SILVA");
    Entra("NORTE");
    Sql("insert into cliente (fantasia,empresa) values ('ANA','NORTE')");
    FixaRelogio(HojeDoTeste, {23, 0, 0});
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select clienteconta,cliente from recpag order by id_titulo"),
                    ElementsAre("ITAU 1|JOAO SILVA", "BB 1|ANA", "SO DAQUI|AVULSO"));
    }

    // What was renamed there arrives as it is called here, too.
    Entra("NORTE");
    Sql("insert into conta (clienteconta) values ('ITAU'),('BB')");
    Entra("MATRIZ");
    FixaRelogio(HojeDoTeste, {23, 30, 0});
    Sql({"update recpag set historico='y',?", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    const auto contas = [] { return Linhas("select clienteconta,historico from recpag order by id_titulo"); };
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB|y", "SO DAQUI|y"));

    Entra("MATRIZ");
    Sql({"update recpag set clienteconta='BB',? where id_titulo=3", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte("a conta [BB] daqui é a que a outra instalação hoje chama de [BB 1]");
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB|y", "SO DAQUI|y"));
    renomeia("conta", "clienteconta", "clienteconta", "BB", "BB 1");
    incluiBB();
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB 1|y", "BB|y"));
}

/// Each installation begins with an account called "CAIXA", which many people rename to that of their bank.
TEST_F(Troca, AnAccountThatWasRenamedBeforeTheFirstExchangeIsNoneOfTheOtherEnds) {
    const auto renomeia = [](const char* novo) {
        Sql({"update conta set clienteconta=?", QString(novo)});
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {"CAIXA", novo});
    };
    const auto lanca = [](int id, const char* empresa, const char* conta) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
             "(?,?,'2',?,'2024-03-02',?)",
             id, QString(empresa), id, QString(conta)});
    };
    const auto contas = [] { return Linhas("select clienteconta from recpag order by id_titulo"); };
    FixaRelogio(HojeDoTeste, {8, 0, 0});
    Sql("delete from conta");
    for (const char* onde : {"MATRIZ", "NORTE", "SUL"}) {
        Entra(onde);
        Sql("insert into conta (clienteconta) values ('CAIXA')");
    }
    renomeia("SICOOB");
    lanca(2, "SUL", "SICOOB");
    Entra("MATRIZ");
    renomeia("ITAU");
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    lanca(1, "NORTE", "CAIXA");
    EnviaDaFilial();
    Entra("SUL");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE", "SUL"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "SICOOB"));
    lanca(3, "NORTE", "ITAU");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "ITAU"));
}

/// A branch that was opened in a copy of the head office's folder calls its till otherwise before the first exchange.
/// Its bank account is still the head office's, whatever that one calls it since, and so is what the copy had as paid.
TEST_F(Troca, ABranchOpenedInACopyHasATillOfItsOwn) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update conta set clienteconta=? where clienteconta=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {antigo, novo});
    };
    // The cash of the days before the program was there is posted later.
    const auto lanca = [](int id, const char* conta) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,situacao,clienteconta) "
             "values (?,'NORTE','2',?,'2024-03-02','2024-03-04',?,?)",
             id, id, PagoAgora, QString(conta)});
    };
    const auto contas = [] {
        return Linhas("select clienteconta from recpag where empresa='NORTE' order by id_titulo");
    };
    FixaRelogio({2024, 3, 8}, {8, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('CAIXA'),('ITAU')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,situacao,clienteconta) "
            "values (8,'MATRIZ','2','8','2024-03-01',null,null,''),"
            "(1,'NORTE','2','0','2024-03-01','2024-03-02','P2024-03-02 18:00:00','CAIXA')");
    }
    AnotaAbertura("NORTE");
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    renomeia("CAIXA", "CAIXA NORTE");
    lanca(2, "CAIXA NORTE");
    lanca(3, "ITAU");
    Entra("MATRIZ");
    renomeia("ITAU", "ITAU PJ");
    for (const int hora : {18, 19}) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        Sql({"update recpag set historico=?,?", hora, MomentoDaAlteracao});
        // The first one need not have the days from the opening on.
        FilialEnviarMatriz({"NORTE", {2024, 3, 12}, HojeDoTeste});
        robo.Tolera("Só entrou o movimento");
        RecebeNaMatriz({"NORTE"});
        if (hora == 18) lanca(4, "CAIXA");
        EXPECT_THAT(contas(), ElementsAre("CAIXA", "CAIXA NORTE", "ITAU PJ", "CAIXA")) << hora;
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(contas(), ElementsAre("CAIXA NORTE", "CAIXA NORTE", "ITAU", "CAIXA")) << hora;
    }
    FixaRelogio(HojeDoTeste, {20, 0, 0});
    renomeia("ITAU", "ITAU 1");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "CAIXA NORTE", "ITAU PJ", "CAIXA"));
}

/// What the copy had is the same at both ends, under the name of each.
TEST_F(Troca, TheTillOfABranchOpenedInACopyTakesNothingOfTheHeadOffices) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('CAIXA')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,clienteconta) select "
            "seq,'MATRIZ','2',seq,'2024-03-01',if(seq%2,curdate(),null),'CAIXA' from seq_1_to_10");
    }
    AnotaAbertura("NORTE");
    Sql("update conta set clienteconta='CAIXA NORTE'");
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {"CAIXA", "CAIXA NORTE"});
    const auto contas = [] { return Linhas("select distinct clienteconta from recpag"); };
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA"));
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("CAIXA NORTE"));
}

/// The head office has one for each company, and tells them apart by new names.
TEST_F(Troca, ABranchsTitlesStayInItsOwnAccountWhenItsNamesakeIsRenamed) {
    Sql("delete from conta");
    Sql("insert into conta (clienteconta,empresa) values ('ITAU','MATRIZ'),('ITAU','NORTE')");
    const auto renomeia = [](const QString& empresa) {
        const QString novo = "ITAU " + empresa;
        Sql({"update conta set clienteconta=? where empresa=?", novo, empresa});
        const auto dela = [=](const TSql& coluna) { return TSql{"?=?", coluna, empresa}; };
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"),
                      {.Antigo = "ITAU", .Novo = novo, .Empresas = dela});
    };
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','ITAU',now())",
             id, id});
        // The head office has a share in it.
        Sql(
            {"insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,documento,datadocumento,clienteconta,"
             "datahoraatualizado) values (?,?,'R','MATRIZ','4','RT','2024-03-02','ITAU',now())",
             id + 10, id});
    };
    const auto contas = [] { return Linhas("select clienteconta from recpag order by id_titulo"); };
    Entra("NORTE");
    Sql("insert into conta (clienteconta) values ('ITAU')");
    int id = 0;
    for (const auto& [renomeada, dela] : {std::pair("MATRIZ", "ITAU"), {"NORTE", "ITAU NORTE"}}) {
        Entra("MATRIZ");
        renomeia(renomeada);
        Entra("NORTE");
        lanca(++id);
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(contas(), Each(QString(dela)));
        FixaRelogio(HojeDoTeste, {22 + id, 0, 0});
        Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(contas(), Each(QString("ITAU")));
    }
}

/// The head office had accounts of one name for each company. A branch that was opened in a copy gives its own others,
/// the till before the first exchange.
TEST_F(Troca, EachCompanysMoneyStaysInItsOwnAccountWhenABranchRenamesOne) {
    const auto renomeia = [](const QString& conta) {
        const QString nova = conta + " NORTE";
        Sql({"update conta set clienteconta=? where clienteconta=? and empresa='NORTE'", nova, conta});
        const auto dela = [](const TSql& coluna) { return TSql{"?='NORTE'", coluna}; };
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"),
                      {.Antigo = conta, .Novo = nova, .Empresas = dela});
    };
    const auto contas = [] { return Linhas("select empresa,clienteconta from recpag order by id_titulo"); };
    const auto paga = [](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set datapagamento=?,situacao=concat('P',now()),?", HojeDoTeste, MomentoDaAlteracao});
    };
    FixaRelogio(HojeDoTeste, {8, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values "
            "('ITAU','MATRIZ'),('ITAU','NORTE'),('CAIXA','MATRIZ'),('CAIXA','NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
            "(1,'MATRIZ','2','1','2024-03-01','ITAU'),(2,'NORTE','2','2','2024-03-01','ITAU'),"
            "(3,'MATRIZ','2','3','2024-03-01','CAIXA'),(4,'NORTE','2','4','2024-03-01','CAIXA')");
    }
    AnotaAbertura("NORTE");
    FixaRelogio(HojeDoTeste, {8, 30, 0});
    renomeia("CAIXA");
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {10, 0, 0});
    renomeia("ITAU");
    Entra("MATRIZ");
    paga(11);
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|ITAU", "NORTE|ITAU NORTE", "MATRIZ|CAIXA", "NORTE|CAIXA NORTE"));
    paga(12);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|ITAU", "NORTE|ITAU", "MATRIZ|CAIXA", "NORTE|CAIXA"));
}

/// Each end goes by the name that it has for the branch, and for the head office.
TEST_F(Troca, ACompanyIsTheSameUnderTheNameThatEachEndGaveIt) {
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
    EXPECT_EQ(DadosDaFilialAte("N2", MudancasDoPacote(ftp.Caminho("Sede.zip")).value()).Data, HojeDoTeste);
}

/// The exchange names its packages by the first letters of that name.
TEST_F(Troca, AHeadOfficeWithALongNewNameStillReachesItsBranches) {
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

/// Each installation has its own accounts, and its titles and clients their forms.
TEST_F(Troca, AListOfFormsOfPaymentLeavesABranchThoseOfItsTitlesAndItsAccounts) {
    const auto conta = [](const char* nome) { Sql({"replace into conta (clienteconta) values (?)", QString(nome)}); };
    conta("ITAU");
    conta("CAIXA");
    Sql("insert into formapag (descricao,administracao,clienteconta) values ('BOLETO',0,'ITAU'),('VISA',4,'CAIXA')");
    // Whoever corrects a branch's title has to register its form.
    Sql("insert into formapag (descricao,ativo,administracao,tarifa,dias) values ('PIX NORTE','S',0,0,0),"
        "('ELO','S',0,0,0)");
    EnviaDaMatriz({"Forma de Pagamento"});
    Entra("NORTE");
    conta("SICOOB");
    conta("CAIXA");
    Sql("insert into formapag (descricao,administracao,clienteconta) values ('BOLETO',0,'SICOOB'),('VISA',3,'SICOOB'),"
        "('PIX NORTE',1,'SICOOB'),('ELO',3,'SICOOB'),('CARNE',2,'SICOOB'),('HIPER',5,'SICOOB'),"
        "('SEM USO',0,null)");
    Sql("insert into recpag (tipo,formapagamento) values ('2','PIX NORTE'),('2',null)");
    Sql("insert into hstconta (tipo,formapagamento) values ('4','CARNE')");
    Sql("insert into cliente (fantasia,formapagamento) values ('NOVO','HIPER')");
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select descricao,administracao,clienteconta from formapag"),
                    UnorderedElementsAre("BOLETO|0|SICOOB", "VISA|4|CAIXA", "PIX NORTE|1|SICOOB", "ELO|3|SICOOB",
                                         "CARNE|2|SICOOB", "HIPER|5|SICOOB"));
    }

    Entra("MATRIZ");
    Sql("insert into renome (campo,antigo,novo,momento) values ('apagado','ELO','taxa',now())");
    EnviaDaMatriz({"Forma de Pagamento"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select administracao from formapag where descricao in ('ELO','PIX NORTE') order by descricao"),
                ElementsAre("0", "1"))
        << "somebody took the fee off";
    Sql("update formapag set administracao=2 where descricao='ELO'");
    EsqueceOPacote();
    RecebeNoNorte();
    EXPECT_EQ(Valor("select administracao from formapag where descricao='ELO'"), "2") << "the branch has one since";
}

TEST_F(Troca, AFormOfPaymentIsOneUnderTheNameThatTheHeadOfficeGaveIt) {
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','CARTAO',now())",
             id, id});
    };
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update formapag set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("formapagamento", "recpag cliente"), {antigo, novo});
    };
    const TSql formas = "select descricao,administracao from formapag";
    const TSql emUso = "select formapagamento from recpag union all select formapagamento from cliente";
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao) values ('CARTAO',3)");
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
        lanca(1);
    }
    Entra("NORTE");
    // Whoever is saving a client has just found the old name registered.
    Sql("create trigger salvando before update on cliente for each row if new.formapagamento<>old.formapagamento and "
        "is_used_lock(concat(database(),'.agenda')) is null then signal sqlstate '45000'; end if");
    Entra("MATRIZ");
    renomeia("CARTAO", "VISA");
    Sql("update formapag set administracao=4");
    EnviaDaMatriz({"Forma de Pagamento"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(formas), ElementsAre("VISA|4"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA", "VISA"));

    // The branch registers another one under the former name, and the head office takes the fee off the first.
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',1)");
    Sql("insert into renome (campo,antigo,novo,momento) values ('formapagamento','CARTAO','CARTAO',now()+interval 1 "
        "minute)");
    lanca(2);
    Entra("MATRIZ");
    Sql("update formapag set administracao=0");
    Sql("insert into renome (campo,antigo,novo,momento) values ('apagado','VISA','taxa',now())");
    renomeia("VISA", "VISA LOJA");
    EnviaDaMatriz({"Forma de Pagamento"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas(formas), UnorderedElementsAre("VISA LOJA|0", "CARTAO|1"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA LOJA", "CARTAO", "VISA LOJA"));
}

/// The list of forms does not go each day.
TEST_F(Troca, AClientHasHisFormOfPaymentUnderTheNameOfEachEnd) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao) values ('CARTAO')");
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
    }
    const TSql formas = "select formapagamento from cliente union all select descricao from formapag";
    Sql("update formapag set descricao='VISA'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO", "VISA"});
    Entra("NORTE");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas(formas), ElementsAre("VISA", "VISA"));
    for (const auto& [itens, nome] :
         {std::pair(QStringList{"Cliente"}, "CARTAO"), {QStringList{"Cliente", "Forma de Pagamento"}, "VISA"}}) {
        EnviaDaMatriz(itens);
        RecebeNoNorte();
        EXPECT_THAT(Linhas(formas), ElementsAre(nome, nome));
    }
}

/// The new name that a package brings is no later write of the titles than the correction that it brings too.
TEST_F(Troca, ANewNameDoesNotRevertWhatWasCorrectedWithIt) {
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
    EnviaDaMatriz({"Cliente", "Movimento Financeiro"});
    RecebeNoNorte();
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
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    const auto titulos = [] { return Linhas("select cliente,valorprevisto from recpag order by id_titulo"); };
    EXPECT_THAT(titulos(), ElementsAre("JOAO SILVA|90", "JOAO SILVA|50"));
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(titulos(), ElementsAre(Tem("|90"), "JOAO SILVA|50"));
}

TEST_F(Troca, TitlesWithoutACommonIdentityArePairedByTheirTextsAndNoneComesTwice) {
    const TSql colunas =
        "(id_recpag,empresa,documento,cliente,datadocumento,datavencimento,datapagamento,valorprevisto)";
    Sql(
        {"insert into recpag ? values (3,'NORTE','A;1','x','2024-03-02',null,null,1),"
         "(2,'NORTE','B','X','2024-03-02',null,'2024-03-09',2),(1,'SUL','A;1','X','2024-03-02',null,null,3),"
         "(4,'NORTE','P','X','2024-03-02','2024-05-01','2024-03-09',4)",
         colunas});
    Sql(
        {"insert into hstconta ? values (9,'NORTE','H','X','2024-03-02',null,'2024-03-03',9),"
         "(8,'SUL','G','X','2024-03-02',null,'2024-03-03',8)",
         colunas});
    Entra("NORTE");
    // P is three instalments under one key, the second of them paid at the head office; G is two that are just alike.
    Sql(
        {"insert into recpag ? values (1,'NORTE','A;1','X','2024-03-02',null,null,101),"
         "(2,'NORTE','B','X','2024-03-02',null,null,102),(3,'NORTE','C','X',null,null,'2024-03-04',103),"
         "(4,'NORTE','P','X','2024-03-02','2024-04-01',null,104),(5,'NORTE','P','X','2024-03-02','2024-05-01',null,105)"
         ","
         "(6,'NORTE','P','X','2024-03-02','2024-06-01',null,106),(7,'NORTE','H','X','2024-03-02',null,null,107),"
         "(8,'NORTE','G','X','2024-03-02',null,null,108),(9,'NORTE','G','X','2024-03-02',null,null,108),"
         "(10,'NORTE','FORA','X','2024-02-02',null,null,110),(11,'SUL','S','X','2024-03-02',null,null,111)",
         colunas});
    Sql("update recpag set datahoraatualizado='2024-03-02 10:00' where documento='A;1'");
    EnviaDaFilial();

    for (const char* motor : {"InnoDB", "InnoDB", "MyISAM"}) {
        Entra("MATRIZ");
        Sql({"alter table recpag engine=?", Identificador(motor)});
        EXPECT_TRUE(RecebeNaMatriz({"NORTE"}));
        EXPECT_THAT(Linhas("select id_recpag,documento,valorprevisto from recpag order by 1"),
                    ElementsAre("1|A;1|3", "2|B|2", "3|A;1|101", "4|P|4", "10|C|103", "11|P|104", "12|P|106",
                                "13|G|108", "14|G|108"));
    }
    // One exchange is enough for a correction to find the title at the other end.
    Sql("update recpag set documento='C9',datahoraatualizado=now() where documento='C'");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento from recpag where documento like 'C%'"), ElementsAre("C9"));
    Entra("MATRIZ");
    EXPECT_THAT(Recebidos(), IsEmpty());
}

TEST_F(Troca, ATitleReplacedByAnAgreementComesBackOnlyIfItWasPaid) {
    const auto lanca = [](const char* tabela, int quantos) {
        Sql(
            {"insert into ? (empresa,documento,cliente,datadocumento,datavencimento,valorprevisto) "
             "select 'NORTE','P','X','2024-03-02','2024-03-10'+interval seq day,seq from seq_1_to_3 where seq<=?",
             Identificador(tabela), quantos});
    };
    lanca("recpag", 3);
    Sql("update recpag set datapagamento='2024-03-12' where valorprevisto=2");
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    ASSERT_TRUE(TemNaRede("hstcobra"));
    lanca("hstcobra", 2);
    robo.Ok("na outra instalação foi renegociado");
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select valorprevisto from recpag order by 1"), ElementsAre("2", "3"));
    }
}

/// Whoever archives, and then restores the titles of an older backup alone, has some of them twice.
TEST_F(Troca, ATitleThatIsHereTwiceKeepsNoOtherFromTravelling) {
    const auto lanca = [](const char* tabela, int titulo, const char* pagamento) {
        Sql(
            {"insert into ? (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,datahoraatualizado) values "
             "(?,'NORTE',if(?='','2','4'),?,'2024-03-02',nullif(?,''),'2024-03-10')",
             Identificador(QString(tabela)), titulo, QString(pagamento), titulo, QString(pagamento)});
    };
    const auto titulos = [] {
        return Linhas("select documento,datapagamento from recpag union select documento,datapagamento from hstconta");
    };
    Entra("NORTE");
    lanca("recpag", 1, "");
    lanca("hstconta", 1, "2024-03-09");
    lanca("recpag", 2, "");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|09/03/2024", "2|"));
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|09/03/2024", "2|"));
}

TEST_F(Troca, GroupsOfTwoInstallationsNeverShareAReference) {
    const auto lanca = [](const QString& empresa) {
        Sql(
            {"insert into recpag (id_recpag,empresa,documento,datadocumento,datavencimento,documentoauxiliar) "
             "select seq,?,seq,'2024-03-02','2024-03-02',"
             "elt(seq,'DOC-00001/a0','DOC-00001/a0','DT-00000001/a0{$}','DT-00000001/a0','OS-1') from seq_1_to_5",
             empresa});
    };
    const auto referencias = [](const QString& empresa) {
        return Linhas({"select documentoauxiliar from recpag where empresa=? order by documento", empresa});
    };
    lanca("MATRIZ");
    const QStringList originais = referencias("MATRIZ");
    Entra("NORTE");
    lanca("NORTE");
    EnviaDaFilial();

    RecebeNaMatriz({"NORTE"});
    const QStringList novas = referencias("NORTE");
    ASSERT_EQ(novas.size(), 5);
    EXPECT_THAT(novas, ElementsAre(Tem("DOC-"), novas[0], novas[3] + "{$}", Tem("DT-"), "OS-1"));
    EXPECT_FALSE(originais.contains(novas[0]) || originais.contains(novas[3]));
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(referencias("NORTE"), novas);
    EXPECT_EQ(referencias("MATRIZ"), originais);

    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_EQ(referencias("NORTE"), originais);
}

TEST_F(Troca, DaysNotSentAndArchivedRowsStayAsTheyAre) {
    Sql("insert into caixa (empresa,documento,dataemissao) values ('NORTE','fica','2024-03-04'),"
        "('NORTE','sai','2024-03-10')");
    ASSERT_TRUE(TemNaRede("caixahst") && TemNaRede("movihst") && TemNaRede("danfehst"));
    Sql("insert into caixahst (empresa,dataemissao) values ('NORTE','2024-03-11'),('SUL','2024-03-12')");
    Sql("insert into movihst (empresa,numero) values ('NORTE','1'),('SUL','2')");
    Sql("insert into danfehst (empresa,numero) values ('NORTE','1'),('SUL','2')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,documento,dataemissao) values ('NORTE','fica','2024-03-04'),"
        "('NORTE','arquivado','2024-03-11'),('NORTE','novo','2024-03-12')");
    Sql("insert into venda (empresa,numero,data) values ('NORTE','1','2024-03-12'),('NORTE','2','2024-03-12')");
    Sql("insert into vendadet (empresa,numero) select empresa,numero from venda");
    Sql("insert into danfe (empresa,numero,datahora) select empresa,numero,data from venda");
    FilialEnviarMatriz({"NORTE", {2024, 3, 10}, {2024, 3, 15}});

    robo.Ok("enviado com Início=10/03/2024 Fim=15/03/2024").Ok("[Caixa]").Ok("[Danfe]").Ok("[Vendas]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("fica", "novo"));
    EXPECT_THAT(Linhas("select numero from venda union all select numero from vendadet union all select numero from "
                       "danfe"),
                ElementsAre("2", "2", "2"));
    for (const TSql& tabela : {TSql("caixahst"), TSql("movihst"), TSql("danfehst")}) Sql({"delete from ?", tabela});
}

/// It sends nothing itself, so the head office does not know that it did not fetch the package of the 5th.
TEST_F(Troca, ABranchHearsOfPurchasesThatItDidNotGet) {
    for (const int dia : {4, 5, 6}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}},
                           {"Movimento de Estoque", "Movimento Financeiro"});
        if (dia == 5) continue;
        if (dia == 6) robo.Ok("Faltam as compras que a Matriz lançou entre 04/03/2024 e 06/03/2024");
        RecebeNoNorte();
    }
}

/// Some evenings nobody at the head office ticks them.
TEST_F(Troca, ABranchHearsOfPurchasesThatDidNotComeWithTheTitles) {
    Sql("insert into recpag (empresa,tipo,datahoraatualizado) values ('NORTE','2','2024-03-04')");
    for (const int dia : {4, 5, 6, 7, 8, 9}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        QStringList itens{"Movimento Financeiro"};
        if (dia != 5 && dia != 6) itens << "Movimento de Estoque";
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia == 8 ? 4 : dia - 1}, {2024, 3, dia}}, itens);
        if (dia == 7) robo.Ok("Faltam as compras que a Matriz lançou entre 04/03/2024 e 06/03/2024");
        RecebeNoNorte();
    }
    EXPECT_THAT(Linhas("select numero from venda"), UnorderedElementsAre("4", "5", "6", "7", "8", "9"));
}

/// It was opened in a copy of the head office's folder, and its titles stay there.
TEST_F(Troca, ABranchThatGetsOnlyPurchasesIsNotToldThatTheyLack) {
    FixaRelogio({2024, 3, 4}, {8, 0, 0});
    Entra("NORTE");
    Sql("insert into recpag (empresa,tipo) values ('MATRIZ','2')");
    AnotaAbertura("NORTE");
    for (const int dia : {4, 5, 6, 8}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia - 1}, {2024, 3, dia}}, {"Movimento de Estoque"});
        if (dia == 8) robo.Ok("Faltam as compras que a Matriz lançou entre 06/03/2024 e 07/03/2024");
        RecebeNoNorte();
    }
}

/// Titles on all days and purchases on Fridays, by a branch that answers, and purchases alone by one that sends
/// nothing.
TEST_F(Troca, PurchasesReachBackToTheLastPackageThatHadSome) {
    robo.Tolera(SucessoNaMatriz);
    Sql("insert into empresa (descricao) values ('NORTE')");
    for (const bool comTitulos : {true, false}) {
        SCOPED_TRACE(comTitulos ? "with titles" : "purchases alone");
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const TSql& tabela : {TSql("renome"), TSql("venda"), TSql("recpag")}) Sql({"delete from ?", tabela});
        }
        FixaRelogio({2024, 3, 4}, {8, 0, 0});
        LancaNosDois();
        Sql("insert into venda (empresa,numero,tipo,data) values ('NORTE','0','2',curdate())");
        Entra("NORTE");
        AnotaAbertura("NORTE");
        for (const int dia : {4, 5, 8, 11, 12, 15}) {
            FixaRelogio({2024, 3, dia}, {17, 0, 0});
            if (comTitulos) {
                Entra("NORTE");
                FilialEnviarMatriz({"NORTE", {2024, 3, dia}, {2024, 3, dia}});
                Entra("MATRIZ");
                MatrizReceberFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}}, {"NORTE"});
            }
            Entra("MATRIZ");
            robo.Janela<TAntena>([&](TAntena& form) {
                Clica(form, "Enviar Arquivos para Filial");
                Clica(form, "(Enter) Siga");
                for (auto* lista : form.findChildren<TListaMarcavel*>()) {
                    lista->MarcaTodos(false);
                    lista->Marca("Movimento Financeiro", comTitulos);
                    lista->Marca("Movimento de Estoque", !comTitulos || dia == 8 || dia == 15);
                }
                Clica(form, "(Enter) Siga");
            });
            TAntena::MostraAntena(TModoAntena::Matriz);
            // Entered after the day's package.
            Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
            RecebeNoNorte();
        }
        EXPECT_THAT(Linhas("select numero from venda order by data,numero"),
                    ElementsAre("0", "4", "5", "8", "11", "12"));
    }
}

/// Its day is long sent, and the head office posted a row of its own on it.
TEST_F(Troca, CashPostedLateComesWithoutDoublingItsDay) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da matriz','2024-02-05','S')");
    const auto posta = [this](const char* documento, int dia, TData emissao) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        Entra("NORTE");
        Sql({"insert into caixa (empresa,documento,dataemissao,datahoraemissao,daqui) values ('NORTE',?,?,now(),'S')",
             QString(documento), emissao});
    };
    const auto trocam = [&](int dia) {
        FilialEnviarMatriz({"NORTE", {2024, 3, dia}, {2024, 3, dia}});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}}, {"NORTE"});
    };
    posta("1", 4, {2024, 2, 5});
    posta("2", 4, {2024, 3, 4});
    trocam(4);
    posta("3", 11, {2024, 2, 5});
    trocam(11);
    EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("da matriz", "1", "2", "3"));
}

/// A new computer at the branch, or one that went back to a backup, has only the late row of a day. The other row was
/// billed anew there.
TEST_F(Troca, CashPostedLateCostsNothingOfADayThatTheBranchNoLongerHas) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into caixa (empresa,documento,dataemissao,datahoraemissao) values "
        "('NORTE','1','2024-02-05','2024-02-05 10:00'),('NORTE','2-F01','2024-02-05','2024-02-05 11:00')");
    Entra("NORTE");
    FixaRelogio({2024, 3, 4}, {12, 0, 0});
    Sql("insert into caixa (empresa,documento,dataemissao,datahoraemissao) values "
        "('NORTE','2','2024-02-05',now()),('NORTE','3','2024-02-05',now())");
    FilialEnviarMatriz({"NORTE", {2024, 3, 4}, {2024, 3, 4}});
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("1", "2", "3"));
    }
}

/// The branch deletes the titles of an activity days after they were sent, and bills it again. Every installation has
/// activities of these numbers, and so had a computer that was replaced at the branch.
TEST_F(Troca, AnActivityThatIsBilledAnewHasItsCashOnce) {
    robo.Tolera("Só entrou o movimento dos dias");
    const auto cobra = [](const char* empresa, int dia) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
             "(?,?,'2','AT-1/a0-F01',curdate(),now())",
             dia, QString(empresa)});
        Sql(
            {"insert into caixa (empresa,numerodocumento,documento,dataemissao,datahoraemissao,daqui) values "
             "(?,'PRODUTO','AT-1/a0-F01',curdate(),now(),'S')",
             QString(empresa)});
    };
    const auto trocam = [&](const char* filial, int dia) {
        Entra(filial);
        cobra(filial, dia);
        FilialEnviarMatriz({filial, {2024, 3, dia}, {2024, 3, dia}});
        RecebeNaMatriz({filial});
        return Linhas("select empresa,day(dataemissao),daqui from caixa");
    };
    cobra("NORTE", 1);
    trocam("SUL", 2);
    trocam("NORTE", 4);
    TemNaRede("caixahst");
    MoveRegistros({.Origem = "caixa", .Destino = "caixahst", .Condicao = "dataemissao='2024-03-04'"});
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag").Inteiros());
        transacao.Confirma();
    }
    Sql("delete from caixa");
    EXPECT_THAT(trocam("NORTE", 11), UnorderedElementsAre("NORTE|1|S", "SUL|2|N", "NORTE|11|N"));
    EXPECT_THAT(Linhas("select dataemissao from caixahst"), IsEmpty());
    Entra("NORTE");
    for (const char* tabela : {"recpag", "caixa"}) Sql({"delete from ?", Identificador(QString(tabela))});
    EXPECT_THAT(trocam("NORTE", 14), UnorderedElementsAre("NORTE|1|S", "SUL|2|N", "NORTE|11|N", "NORTE|14|N"));
}

/// The branch archives a day of which the head office has only what was sent at noon.
TEST_F(Troca, WhatABranchArchivesStillReachesTheHeadOffice) {
    const auto vende = [](int numero) {
        Sql({"insert into caixa (empresa,documento,dataemissao) values ('NORTE',?,'2024-03-12')", numero});
        Sql({"insert into danfe (empresa,numero,datahora) values ('NORTE',?,'2024-03-12 10:00')", numero});
        for (const TSql& documento : {TSql("venda"), TSql("os")}) {
            Sql({"insert into ? (empresa,numero,data) values ('NORTE',?,'2024-03-12')", documento, numero});
            Sql({"insert into ?det (empresa,numero,data) values ('NORTE',?,'2024-03-12')", documento, numero});
        }
    };
    Entra("NORTE");
    vende(1);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    vende(2);
    for (const auto& [ativa, historico] : {std::pair("caixa", "caixahst"),
                                           {"danfe", "danfehst"},
                                           {"venda", "movihst"},
                                           {"vendadet", "dethst"},
                                           {"os", "oshst"},
                                           {"osdet", "osdethst"}}) {
        ASSERT_TRUE(TemNaRede(historico));
        MoveRegistros({.Origem = ativa, .Destino = historico, .Condicao = "true"});
    }
    vende(3);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    for (const char* lidos : {"documento from caixa", "numero from danfe", "numero from venda", "numero from vendadet",
                              "numero from os", "numero from osdet"}) {
        EXPECT_THAT(Linhas(TSql::DeTextoConfiavel(QString("select ") + lidos)), UnorderedElementsAre("1", "2", "3"))
            << lidos;
    }
}

/// Whoever exchanges on the first of a month sends the last hours of the one before.
TEST_F(Troca, TheLogComesWholeAcrossTheTurnOfAMonth) {
    const TEscopo periodo{"NORTE", {2024, 2, 29}, {2024, 3, 1}};
    Entra("NORTE");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    Sql({"create table lg022024 like ?", Identificador(NomeTabelaLog())});
    for (const auto& [tabela, data] : {std::pair("lg022024", "2024-02-29 18:00"), {"lg032024", "2024-03-01 08:00"}}) {
        Sql({"insert into ? (empresa,data,operacao,detalhe) values ('NORTE',?,'Teste','x')", Identificador(tabela),
             QString(data)});
    }
    FilialEnviarMatriz(periodo);
    Entra("MATRIZ");
    for (int vez = 0; vez < 2; ++vez) {
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(periodo, {"NORTE"});
        EXPECT_THAT(Linhas("select data from lg022024 union all select data from lg032024 where operacao='Teste'"),
                    ElementsAre("29/02/2024 18:00:00", "01/03/2024 08:00:00"));
    }
}

TEST_F(Troca, NoPackageGivesAccessThatSomebodyHereDidNotGive) {
    Entra("NORTE");
    Sql("insert into vendedor (id_vendedor,apelido,tipousuario,direitosenha) values (1,'CHEFE','SUPERVISOR','daqui')");
    Sql("insert into vendedor (id_vendedor,apelido,direitosenha,demissao) values (2,'SAIU','daqui','2024-02-01')");
    Sql("insert into vensenblob (id_vendedor,nome,status) values "
        "(1,'utilitariodireitos','T'),(2,'utilitariodireitos','T'),(9,'utilitariodireitos','T')");
    Sql("update vendedor set setor='LOJA',emailusuario='eu@norte',registrapontoeletronico='S',"
        "segentradaturnoum='08:00',inclusao='2024-01-05',pix='eu@pix',percentual=5");
    Entra("MATRIZ");
    Sql("insert into vendedor (id_vendedor,empresa,apelido,tipousuario,direitosenha) values "
        "(9,'NORTE','CAIXA',null,'x'),(8,'NORTE','SAIU','USUARIO','alheia')");
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte("na empresa NORTE um destes: CHEFE");
    EXPECT_THAT(Linhas("select apelido from vendedor"), ElementsAre("CHEFE", "SAIU"));

    Entra("MATRIZ");
    Sql("insert into vendedor (empresa,apelido,tipousuario,direitosenha,demissao,direitos) values "
        "('NORTE','CHEFE','USUARIO','alheia','2024-03-01',null),"
        "('NORTE','INTRUSO','SUPERVISOR','y',null,'[T]{utilitariodireitos}')");
    Sql("update vendedor set setor='VENDAS',segentradaturnoum='09:00',percentual=3 where apelido='SAIU'");
    Sql("update vendedor set inclusao=now()");
    EnviaDaMatriz({"Vendedor"});
    robo.Ok("usuários comuns: INTRUSO");
    RecebeNoNorte();
    EXPECT_THAT(
        Linhas("select apelido,tipousuario,direitosenha,demissao from vendedor"),
        UnorderedElementsAre("CAIXA||x|", "CHEFE|SUPERVISOR|daqui|", "SAIU||daqui|01/02/2024", "INTRUSO|USUARIO|y|"));
    EXPECT_THAT(Linhas("select apelido from vendedor join vensenblob using (id_vendedor) order by 1"),
                ElementsAre("CHEFE", "SAIU"));
    EXPECT_THAT(Linhas("select setor,emailusuario,registrapontoeletronico,segentradaturnoum,pix,percentual from "
                       "vendedor where apelido in ('CHEFE','SAIU') order by 1"),
                ElementsAre("LOJA|eu@norte|S|08:00:00|eu@pix|5", "VENDAS|eu@norte||09:00:00|eu@pix|3"))
        << "what the head office left blank is the branch's";
    EXPECT_EQ(Valor("select date(inclusao) from vendedor where apelido='CHEFE'"), "05/01/2024")
        << "or the session would take the user for somebody else";
    // At the first login, rights are taken over from where older versions kept them.
    TransfereDireitoAntigo(Valor("select id_vendedor from vendedor where apelido='INTRUSO'").toInt());
    EXPECT_THAT(Linhas("select distinct apelido from vendedor join vensenblob using (id_vendedor) where status='T' "
                       "order by 1"),
                ElementsAre("CHEFE", "SAIU"));
}

/// As the head office and the branch have it, and what then stays at the branch.
TEST_F(Troca, AColleaguesTimeAwayMayBeFollowedByAnotherOrGrowLongerButNotEndEarlier) {
    const std::array<QString, 3> periodos[] = {
        {"2024-03-10|2024-03-20", "2024-01-05|2024-01-20", "2024-03-10|2024-03-20"},
        {"2024-03-01|2024-04-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-20"},
        {"2024-03-01|2024-03-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"2024-03-25|2024-04-20", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"|", "2024-03-01|2024-04-01", "2024-03-01|2024-04-01"},
        {"2024-03-01|2024-04-01", "|", "|"}};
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
    EnviaDaMatriz({"Vendedor"});
    RecebeNoNorte();
    QStringList ficam;
    for (const auto& periodo : periodos) ficam << periodo[2];
    EXPECT_EQ(Linhas("select concat_ws('|',coalesce(ostrelainiciodesativar,''),coalesce(ostrelafimdesativar,'')) from "
                     "vendedor order by apelido"),
              ficam);
}

/// Both ends know every title here. One end writes it, and the other adds a note.
TEST_F(Troca, BothEndsKeepTheVersionThatWasPaidReopenedOrWrittenLast) {
    const struct {
        TSql Edicao;
        const char* Esperado;
        /// It was paid when the ends last agreed.
        bool Pago = false;
        /// The note is the later write.
        bool NotaDepois = false;
    } casos[] = {
        {"documento='NF9'", "NF9|ACME|02/03/2024|01/04/2024|100||"},
        {"cliente='ACME SA',datadocumento='2024-03-05'", "NF|ACME SA|05/03/2024|01/04/2024|100||"},
        {"datavencimento='2024-04-30',valorprevisto=90", "NF|ACME|02/03/2024|30/04/2024|90||"},
        {"tipo='4',datapagamento='2024-03-12',valorreal=95", "NF|ACME|02/03/2024|01/04/2024|100|12/03/2024|95", false,
         true},
        {"tipo='2',datapagamento=null,valorreal=null", "NF|ACME|02/03/2024|01/04/2024|100||", true, true},
    };
    const auto grava = [](int titulo, int hora, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto titulos = [](const char* tabela) {
        return Linhas(
            {"select documento,cliente,datadocumento,datavencimento,valorprevisto,datapagamento,valorreal "
             "from ? order by id_titulo",
             Identificador(tabela)});
    };
    const auto trocam = [&](const QStringList& esperados) {
        for (int vez = 0; vez < 2; ++vez) {
            Entra("NORTE");
            EnviaDaFilial();
            RecebeNaMatriz({"NORTE"});
            EXPECT_EQ(titulos("recpag") + titulos("hstconta"), esperados);
            EnviaDaMatriz({"Movimento Financeiro"});
            RecebeNoNorte();
            EXPECT_EQ(titulos("recpag"), esperados);
        }
    };
    robo.Tolera("corrigido nas duas instalações");
    // The odd titles are written at the branch, the even ones at the head office.
    QStringList antes, depois;
    Entra("NORTE");
    int titulo = 0;
    for (const auto& caso : casos) {
        for (int vez = 0; vez < 2; ++vez) {
            Sql(
                {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,"
                 "valorprevisto) values (?,?,'NORTE','2','NF','ACME','2024-03-02','2024-04-01',100)",
                 ++titulo, titulo});
            if (caso.Pago) grava(titulo, 7, "tipo='4',datapagamento='2024-03-10',valorreal=100");
            antes << (caso.Pago ? "NF|ACME|02/03/2024|01/04/2024|100|10/03/2024|100"
                                : "NF|ACME|02/03/2024|01/04/2024|100||");
            depois << caso.Esperado;
        }
    }
    trocam(antes);
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        titulo = 0;
        for (const auto& caso : casos) {
            for (const char* quem : {"NORTE", "MATRIZ"}) {
                const bool nota = QLatin1StringView(quem) != QLatin1StringView(onde);
                grava(++titulo, nota ? (caso.NotaDepois ? 13 : 11) : 12, nota ? "historico='nota'" : caso.Edicao);
            }
        }
    }
    FixaRelogio(HojeDoTeste, {14, 0, 0});
    trocam(depois);

    // What is settled for good at one end is no longer open at the other, wherever it lies.
    Entra("MATRIZ");
    Sql({"update recpag set tipo='4',datapagamento='2024-03-14',valorreal=1,?", MomentoDaAlteracao});
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo<>1"});
    depois = titulos("recpag") + titulos("hstconta");
    trocam(depois);
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag").Inteiros());
        transacao.Confirma();
    }
    trocam({});
}

/// Or whoever has it on screen at a workstation could do nothing with it, and would be led to the next client's.
TEST_F(Troca, ATitleThatTheOtherEndChangedKeepsItsRow) {
    const auto lanca = [] {
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','2','NF1','ACME','2024-03-02','2024-03-02'),(2,'NORTE','2','NF2','BETA','2024-03-02','2024-03-"
            "02')");
    };
    lanca();
    Entra("NORTE");
    lanca();
    Sql({"update recpag set historico='nota',? where id_titulo=1", MomentoDaAlteracao});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select recno,documento,historico from recpag order by recno"),
                ElementsAre("1|NF1|nota", "2|NF2|"));
}

/// An older branch knows its titles by `id_recpag` alone.
TEST_F(Troca, ATitleOfAnOlderBranchStaysOneWhateverBothEndsChange) {
    const auto edita = [](int hora, const char* documento, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where documento=?", edicao, MomentoDaAlteracao, QString(documento)});
    };
    const auto envia = [&] {
        EnviaDaFilial();
        TiraAsIdentidades("Norte.zip");
    };
    const auto titulos = [] {
        return Linhas("select documento,cliente,historico,datapagamento from recpag order by documento,historico");
    };
    const TSql paga = "tipo='4',datapagamento='2024-03-12',valorreal=100",
               reabre = "tipo='2',datapagamento=null,valorreal=null", nota = "historico='x'";
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {7, 0, 0});
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "select seq,'NORTE','2',char(64+seq),concat('CLIENTE ',seq),'2024-03-02','2024-04-01',100 from seq_1_to_7");
    for (const char* pago : {"C", "D"}) edita(8, pago, paga);
    envia();
    RecebeNaMatriz({"NORTE"});

    edita(9, "A", "documento='A9',cliente='OUTRO'");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag where documento in ('B','G')").Inteiros());
        transacao.Confirma();
    }
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "values (70,'NORTE','2','G','CLIENTE 7','2024-03-02','2024-04-01',100)");
    edita(10, "C", reabre);
    edita(9, "D", nota);
    edita(9, "E", "documento='E9'");
    edita(9, "F", "documento='F9'");
    Entra("NORTE");
    edita(11, "A", paga);
    edita(11, "B", nota);
    edita(11, "C", nota);
    edita(11, "G", paga);
    edita(12, "D", reabre);
    // It took the correction for another title.
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "values (8,'NORTE','2','E9','CLIENTE 5','2024-03-02','2024-04-01',100)");
    // Deleted and typed again.
    Sql("update recpag set id_recpag=9,documento='F1' where documento='F'");
    envia();
    FixaRelogio(HojeDoTeste, {13, 0, 0});
    const QStringList esperados{"A|CLIENTE 1||12/03/2024", "C|CLIENTE 3||",  "D|CLIENTE 4||",          "E9|CLIENTE 5||",
                                "F1|CLIENTE 6||",          "F9|CLIENTE 6||", "G|CLIENTE 7||12/03/2024"};
    RecebeNaMatriz({"NORTE"}, "[F1] de [CLIENTE 6] entrou como novo");
    EXPECT_EQ(titulos(), esperados);
    RecebeNaMatriz({"NORTE"}, "está em dobro na outra instalação");
    EXPECT_EQ(titulos(), esperados);
}

/// It had come from here, and the branch added a note since.
TEST_F(Troca, APaymentUndoneHereDoesNotComeBackFromAnOlderBranch) {
    const auto grava = [](int hora, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,?", edicao, MomentoDaAlteracao});
    };
    const auto recebe = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        TiraAsIdentidades("Norte.zip");
        RecebeNaMatriz({"NORTE"});
    };
    const TSql paga = "tipo='4',datapagamento='2024-03-12',valorreal=100";
    Entra("NORTE");
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(1,'NORTE','2','A','ACME','2024-03-02',100)");
    recebe();
    grava(8, paga);
    EnviaDaMatriz({"Movimento Financeiro"});
    grava(9, "tipo='2',datapagamento=null,valorreal=null");
    Entra("NORTE");
    grava(8, paga);
    grava(10, "historico='nota'");
    recebe();
    EXPECT_THAT(Linhas("select tipo,datapagamento from recpag"), ElementsAre("2|"));
}

/// The clerks leave the period at the day that the window proposes, and go on working after the package was sent.
TEST_F(Troca, WhatWasWrittenAfterADaysPackageGoesWithTheNextDays) {
    const auto trocam = [&](int dia) {
        const auto nesseDia = [&](const char* empresa) { return TEscopo{empresa, {2024, 3, dia}, {2024, 3, dia}}; };
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        FilialEnviarMatriz(nesseDia("NORTE"));
        Entra("MATRIZ");
        MatrizReceberFilial(nesseDia("MATRIZ"), {"NORTE"});
        Entra("NORTE");
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) "
        "select seq,seq,'NORTE','2',seq,'ACME','2024-03-13',100 from seq_1_to_3");
    // The server's clock was wrong that day.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datapagamento,"
        "datahoraatualizado,situacao) values (4,4,'NORTE','4','4','ACME','2024-01-02','2024-03-13',"
        "'2034-03-13 10:00:00','P2034-03-13 10:00:00')");
    robo.Ok(SucessoNaMatriz);
    trocam(13);
    Sql({"update recpag set tipo='2',datapagamento=null,? where id_titulo=4", MomentoDaAlteracao});
    Sql({"update recpag set tipo='4',datapagamento='2024-03-13',valorreal=100,? where id_titulo=1",
         MomentoDaAlteracao});
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {2});
        transacao.Confirma();
    }
    MoveRegistros({.Origem = "recpag",
                   .Destino = "hstcobra",
                   .Condicao = "id_titulo=3",
                   .Trocas = {{"datapagamento", "curdate()"}, {"situacao", "concat('A',now())"}}});
    robo.Ok(SucessoNaMatriz);
    trocam(14);
    Entra("MATRIZ");
    EXPECT_THAT(Linhas("select id_titulo,datapagamento from recpag"), UnorderedElementsAre("1|13/03/2024", "4|"));
}

/// After a holiday of the branch, and once more after it went back to a backup.
TEST_F(Troca, ThePeriodReachesBackToTheLastExchange) {
    const auto abre = [&](TModoAntena modo, const char* inicio) {
        const bool matriz = modo == TModoAntena::Matriz;
        robo.Janela<TAntena>([=](TAntena& form) {
            Clica(form, matriz ? "Receber dados das Filiais" : "1 - Enviar Movimento para Matriz");
            EXPECT_EQ(ControleDe<TEditData>(form, "Início")->Texto(), inicio);
            Digita(form, matriz ? "\n\n\n" : "\n\n");
        });
        if (matriz) robo.Ok(SucessoNaMatriz);
        TAntena::MostraAntena(modo);
    };
    const auto lanca = [](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2',?,'ACME','2023-12-01',now())",
             titulo, titulo, titulo});
    };
    const auto titulos = [] { return Linhas("select documento from recpag order by 1"); };
    const auto enviaMatriz = [&] {
        Entra("MATRIZ");
        MatrizEnviarFilial({"MATRIZ", {2024, 1, 10}, {2024, 3, 14}}, {"Movimento Financeiro"});
        RecebeNoNorte();
    };
    Sql("insert into empresa (descricao) values ('NORTE')");
    MontaEmpresasVisiveis();
    FixaRelogio({2024, 1, 10}, {17, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        CriaTabelaLog();
    }
    lanca(1);
    abre(TModoAntena::Filial, "10/01/2024");
    Entra("MATRIZ");
    abre(TModoAntena::Matriz, "10/01/2024");
    enviaMatriz();

    FixaRelogio({2024, 1, 11}, {9, 0, 0});
    lanca(2);
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    const QStringList lembrados = Linhas("select recno from renome");
    abre(TModoAntena::Filial, "10/01/2024");
    Entra("MATRIZ");
    abre(TModoAntena::Matriz, "10/01/2024");
    EXPECT_THAT(titulos(), ElementsAre("1", "2"));

    Entra("NORTE");
    Sql({"delete from renome where recno not in (?)", lembrados});
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    lanca(3);
    EnviaDaFilial();
    robo.Nao("não continua o último que veio dela");
    RecebeNaMatriz({"NORTE"}, "falha nas filiais [ NORTE ]");
    EXPECT_THAT(titulos(), ElementsAre("1", "2"));
    enviaMatriz();
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 14})) << "the branch no longer has what it sent on the 13th";
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(titulos(), ElementsAre("1", "2", "3"));
}

/// The head office would lose the cash of the days that the branch no longer has.
TEST_F(Troca, ABranchRestoredToBeforeItsFirstPackageBeginsWhereThatEnded) {
    robo.Tolera("Só entrou o movimento dos dias");
    Entra("NORTE");
    Sql("insert into caixa (empresa,dataemissao) values ('NORTE','2024-03-02')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    FilialEnviarMatriz({"NORTE", {2024, 3, 1}, {2024, 3, 13}});
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    Sql("delete from renome");
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Entra("MATRIZ");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 14}));
}

/// The branch sent the first days of the month, and the head office sends it clients only. Then it takes fewer days
/// than the branch sent.
TEST_F(Troca, NoDayIsLeftOutThatWasNotSentOrNotAskedFor) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','NORTE')");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    FilialEnviarMatriz({"NORTE", {2024, 3, 1}, {2024, 3, 10}});
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE"), (TData{2024, 3, 10}));
    EnviaDaMatriz({"Cliente"});
    Entra("NORTE");
    EnviaDaFilial();
    RecebeNoNorte();
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 10})) << "the last package is still on the server";
    Entra("MATRIZ");
    robo.Ok(SucessoNaMatriz);
    MatrizReceberFilial({"MATRIZ", {2024, 3, 10}, {2024, 3, 12}}, {"NORTE"});
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE"), (TData{2024, 3, 10}));
    EXPECT_TRUE(robo.Terminou());
}

/// The head office fetches only the third package, and asks for the day that its window proposes.
TEST_F(Troca, TheFirstPackageThatComesInHasAllDaysSinceTheBranchOpened) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','NORTE')");
    for (const int dia : {4, 5, 6}) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        EnviaDaMatriz({"Cliente"});
        RecebeNoNorte();
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        EXPECT_EQ(EnviadoAte(DataServidor()), (TData{2024, 3, 4}));
        FilialEnviarMatriz({"NORTE", EnviadoAte(DataServidor()), DataServidor()});
    }
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 7}, {9, 0, 0});
    robo.Ok(SucessoNaMatriz);
    MatrizReceberFilial({"MATRIZ", {2024, 3, 7}, {2024, 3, 7}}, {"NORTE"});
    EXPECT_THAT(Linhas("select dataemissao from caixa"),
                UnorderedElementsAre("04/03/2024", "05/03/2024", "06/03/2024"));
    EXPECT_EQ(RecebidoAte({2024, 3, 7}, "NORTE"), (TData{2024, 3, 6}));
}

/// Nobody exchanged while it worked for days: in a copy of the head office's folder, where somebody had worked for the
/// branch long before, in one that an older program made a branch, or where that program exchanged until the 4th.
TEST_F(Troca, TheFirstPackageOfABranchBeginsWithItsFirstDay) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL'),('LESTE')");
    for (const char* filial : {"SUL", "LESTE"}) {
        Entra(filial);
        Sql({"insert into caixa (empresa,dataemissao) values (?,'2023-05-02')", QString(filial)});
    }
    GravaLog("Filial Receber", "x");
    Sql({"update ? set data='2024-03-04 18:00'", Identificador(NomeTabelaLog())});
    Entra("SUL");
    Sql("insert into recpag (empresa,tipo,datahoraatualizado) values ('MATRIZ','2','2023-05-02')");
    FixaRelogio({2024, 3, 4}, {8, 0, 0});
    AnotaAbertura("SUL");
    for (const char* filial : {"NORTE", "SUL", "LESTE"}) {
        Entra(filial);
        for (const int dia : {4, 5, 6}) {
            FixaRelogio({2024, 3, dia}, {17, 0, 0});
            Sql({"insert into caixa (empresa,dataemissao) values (?,curdate())", QString(filial)});
        }
        robo.Janela<TAntena>([](TAntena& form) {
            Clica(form, "1 - Enviar Movimento para Matriz");
            EXPECT_EQ(ControleDe<TEditData>(form, "Início")->Texto(), "04/03/2024");
            Digita(form, "\n\n");
        });
        TAntena::MostraAntena(TModoAntena::Filial);
        RecebeNaMatriz({filial});
        EXPECT_EQ(Valor({"select count(*) from caixa where empresa=?", QString(filial)}), "3") << filial;
    }
}

/// The third branch was opened in a copy of a folder that had exchanged with the first one until the evening before.
TEST_F(Troca, ABranchOpenedInACopyGoesByItsOwnExchange) {
    const QString matriz = TcDb->Rede.Parametros.Banco;
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    LancaNosDois();
    const auto trocam = [this](const QString& filial, int dia) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra(filial);
        EnviaDaFilial();
        RecebeNaMatriz({filial});
        EnviaDaMatriz({"Movimento Financeiro"});
        Entra(filial);
        robo.Ok(SucessoNaFilial);
        FilialReceberMatriz(Marco(filial));
    };
    trocam("NORTE", 4);
    trocam("NORTE", 5);
    Entra("SUL");
    for (const TSql& tabela : {TSql("renome"), TSql("recpag")})
        Sql({"insert into ? select * from ?", tabela, TSql{"?.?", Identificador(matriz), tabela}});
    FixaRelogio({2024, 3, 6}, {8, 0, 0});
    AnotaAbertura("SUL");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(9,'SUL','2','9',curdate(),now())");
    EXPECT_LE(EnviadoAte({2024, 3, 8}), (TData{2024, 3, 6}));
    trocam("SUL", 8);
    EXPECT_EQ(EnviadoAte({2024, 3, 12}), (TData{2024, 3, 8}));
}

/// The head office never sends anything, and fetches no package for days. One of them did not reach the server.
TEST_F(Troca, WhoeverGetsNoAnswerSendsAgainWhatMayNotHaveBeenFetched) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    for (int dia = 4; dia <= 8; ++dia) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("NORTE");
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        if (dia == 6) {
            Configuracoes.FtpTroca.Senha = "outra";
            robo.Ok("recusou o login").Ok("Não foi possível enviar");
        }
        const TData hoje = DataServidor(), ultima = EnviadoAte(hoje);
        FilialEnviarMatriz({"NORTE", ultima.Vazia() ? hoje : ultima, hoje});
        Configuracoes.FtpTroca = ftp.Conta();
        if (dia > 4 && dia < 8) continue;
        Entra("MATRIZ");
        const TData recebido = RecebidoAte(hoje);
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", recebido.Vazia() ? hoje : recebido, hoje}, {"NORTE"});
    }
    EXPECT_EQ(Valor("select count(distinct dataemissao) from caixa"), "5");
    Entra("NORTE");
    EXPECT_EQ(EnviadoAte({2024, 12, 1}), (TData{2024, 3, 4})) << "after a long pause";
}

/// The clerk chose the period of the first package, which was still on the server when the next one took its place.
/// Later one followed a pause of two months.
TEST_F(Troca, AllDaysOfAPackageThatWasNotFetchedAreSentAgain) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,dataemissao) values ('NORTE','2024-01-15'),('NORTE','2024-05-06')");
    const auto envia = [](TData inicio, TData dia) {
        FixaRelogio(dia, {17, 0, 0});
        FilialEnviarMatriz({"NORTE", inicio, dia});
    };
    envia({2024, 1, 1}, {2024, 3, 4});
    envia(EnviadoAte({2024, 3, 5}), {2024, 3, 5});
    Entra("MATRIZ");
    robo.Ok(SucessoNaMatriz);
    MatrizReceberFilial({"MATRIZ", {2024, 3, 5}, {2024, 3, 5}}, {"NORTE"});
    EXPECT_THAT(Linhas("select dataemissao from caixa"), ElementsAre("15/01/2024"));

    Entra("NORTE");
    envia({2024, 3, 5}, {2024, 5, 6});
    EXPECT_EQ(EnviadoAte({2024, 5, 7}), (TData{2024, 3, 5}));
}

/// NORTE fetches each package and answers. SUL sent one, and has fetched none yet.
TEST_F(Troca, ABranchThatDoesNotAnswerGetsWhatWasSentToItMeanwhile) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    LancaNosDois();
    const auto trocam = [&](int dia, const QStringList& filiais) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        for (const QString& filial : filiais) {
            Entra("NORTE");
            FilialEnviarMatriz({filial, {2024, 3, dia}, {2024, 3, dia}});
        }
        Entra("MATRIZ");
        RecebeNaMatriz(filiais);
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        Entra("MATRIZ");
    };
    trocam(4, {"NORTE", "SUL"});
    for (const int dia : {5, 6, 7}) trocam(dia, {"NORTE"});
    EXPECT_EQ(EnviadoAte({2024, 3, 8}), (TData{2024, 3, 1})) << "where the first package began";
}

/// What an end proposes to send after a package that nobody fetched.
TEST_F(Troca, ALongerOrOlderPeriodCostsNoDayOfAPackageThatWasNotFetched) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE')");
    LancaNosDois();
    const auto envia = [&](TData inicio, TData fim, TData dia) {
        Entra("NORTE");
        FixaRelogio(dia, {17, 0, 0});
        FilialEnviarMatriz({"NORTE", inicio, fim});
    };
    const auto responde = [&] {
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    responde();
    envia({2024, 1, 1}, {2024, 3, 4}, {2024, 3, 4});
    EXPECT_EQ(EnviadoAte({2024, 3, 5}), (TData{2024, 1, 1})) << "the first one, whose period the clerk chose";

    RecebeNaMatriz({"NORTE"});
    responde();
    EXPECT_EQ(EnviadoAte({2024, 3, 5}), (TData{2024, 3, 4}));
    envia({2024, 3, 4}, {2024, 3, 8}, {2024, 3, 8});
    envia({2024, 1, 1}, {2024, 1, 31}, {2024, 3, 9});
    RecebeNaMatriz({"NORTE"});
    responde();
    EXPECT_EQ(EnviadoAte({2024, 3, 10}), (TData{2024, 3, 4})) << "January took the place of this week's";
}

/// A shop at the beach is closed from autumn to spring, while SUL exchanges. When it opens again, its packages are
/// fetched the next morning. The head office was paid one of its titles in June.
TEST_F(Troca, ABranchThatWasClosedForLongMissesNothing) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','2','N','2024-03-01','2024-03-01'),(2,'SUL','2','S','2024-03-01','2034-03-01'),(3,'NORTE','2','C','"
        "2024-03-01','2034-03-01')");
    const auto propoe = [](TData ultima) { return ultima.Vazia() ? DataServidor() : std::min(ultima, DataServidor()); };
    const auto trocam = [&](const QStringList& filiais, TData dia, const QStringList& respostas) {
        FixaRelogio(dia, {17, 0, 0});
        for (const QString& filial : filiais) {
            Entra(filial);
            Sql({"insert into caixa (empresa,dataemissao) values (?,curdate())", filial});
            FilialEnviarMatriz({filial, propoe(EnviadoAte(dia)), dia});
        }
        FixaRelogio(dia + 1, {9, 0, 0});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", propoe(RecebidoAte(dia + 1)), dia + 1}, filiais);
        MatrizEnviarFilial({"MATRIZ", propoe(EnviadoAte(dia + 1)), dia + 1}, {"Movimento Financeiro"});
        for (qsizetype i = 0; i < filiais.size(); ++i) {
            Entra(filiais[i]);
            robo.Ok(respostas[i]);
            FilialReceberMatriz({filiais[i], dia + 1, dia + 1});
        }
        Entra("MATRIZ");
    };
    const QString sucesso = SucessoNaFilial;
    trocam({"NORTE", "SUL"}, {2024, 3, 4}, {sucesso, sucesso});
    Sql("update recpag set tipo='4',datapagamento='2024-06-10',valorreal=10,datahoraatualizado='2024-06-10' where "
        "documento='N'");
    for (const TData dia : {TData{2024, 11, 29}, TData{2024, 11, 30}}) trocam({"SUL"}, dia, {sucesso});
    for (const int dia : {2, 3}) {
        trocam({"NORTE", "SUL"}, {2024, 12, dia}, {"Faltam os que a Matriz alterou entre 05/03/2024 e", sucesso});
    }
    EXPECT_THAT(Linhas("select dataemissao from caixa where empresa='NORTE'"),
                ElementsAre("04/03/2024", "02/12/2024", "03/12/2024"));
    EXPECT_EQ(RecebidoAte({2024, 12, 4}, "NORTE"), (TData{2024, 12, 3}));

    MatrizEnviarFilial({"MATRIZ", {2024, 3, 5}, {2024, 12, 4}}, {"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_EQ(Valor("select datapagamento from recpag where documento='N'"), "10/06/2024");
}

/// The branch's computer was three weeks ahead when it sent a package, and was set right in the evening.
TEST_F(Troca, AClockThatWasAheadLeavesNoDayOut) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE')");
    const auto trocam = [&](TData dia) {
        FixaRelogio(dia, {17, 0, 0});
        CriaTabelaLog();
        Entra("NORTE");
        CriaTabelaLog();
        Sql("insert into recpag (empresa,tipo,documento,datadocumento,datahoraatualizado) values "
            "('NORTE','2','A',curdate(),now())");
        FilialEnviarMatriz({"NORTE", {2024, 3, 1}, dia});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", {2024, 3, 1}, dia}, {"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    const auto propostos = [&] {
        Entra("NORTE");
        const TData enviado = EnviadoAte(DataServidor());
        Entra("MATRIZ");
        return std::vector{enviado, RecebidoAte(DataServidor()), RecebidoAte(DataServidor(), "NORTE")};
    };
    trocam({2024, 4, 4});
    FixaRelogio({2024, 3, 18}, {17, 0, 0});
    EXPECT_THAT(propostos(), testing::Each(TData{2024, 2, 18}));
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(9,'MATRIZ','2','TROCADO',curdate(),now())");
    robo.Ok("lançou 1 título(s) para outras empresas");
    trocam({2024, 3, 18});
    FixaRelogio({2024, 4, 10}, {17, 0, 0});
    EXPECT_THAT(propostos(), testing::Each(TData{2024, 3, 18}));
}

/// The head office knows of the first sale only, and entered a purchase.
TEST_F(Troca, TheBalancesOfTheHeadOfficeLackNoSaleOfTheBranch) {
    Sql("insert into estoque (empresa,codigo,unidade,tipoproduto,saldo) values ('NORTE','P','UN','PRODUTO',0)");
    const auto lanca = [](const char* numero, const char* tipo, int qtde) {
        Sql({"insert into venda (empresa,numero,tipo,data,emissao) values ('NORTE',?,?,curdate(),now())",
             QString(numero), QString(tipo)});
        Sql(
            {"insert into vendadet (empresa,numero,tipo,data,codigo,unidade,qtde) values "
             "('NORTE',?,?,curdate(),'P','UN',?)",
             QString(numero), QString(tipo), qtde});
    };
    const auto saldo = [] { return Valor("select saldo from estoque where codigo='P'"); };
    // The branch was opened in a copy of the head office's folder, which had exchanged with others.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into renome (campo,antigo,momento) values ('feito','','2024-03-12')");
    }
    lanca("CP1", "2", 100);
    Sql("update estoque set saldo=100");
    const auto chegaALista = [&](int dia) {
        FixaRelogio({2024, 3, dia}, {8, 0, 0});
        EnviaDaMatriz({"Estoque", "Fornecedor"});
        RecebeNoNorte();
    };
    chegaALista(13);
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    lanca("VN1", "1", 3);
    chegaALista(14);
    EXPECT_EQ(saldo(), "97") << "the head office has had no package of the branch yet";
    FixaRelogio({2024, 3, 14}, {10, 0, 0});
    EnviaDaFilial();
    FixaRelogio({2024, 3, 14}, {11, 0, 0});
    lanca("VN2", "1", 5);
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(saldo(), "97");
    EnviaDaMatriz({"Estoque", "Movimento de Estoque"});
    Entra("NORTE");
    ASSERT_TRUE(TemNaRede("movihst") && TemNaRede("dethst"));
    for (const auto& [ativa, historico] : {std::pair("venda", "movihst"), {"vendadet", "dethst"}})
        MoveRegistros({.Origem = ativa, .Destino = historico, .Condicao = "numero='VN2'"});
    RecebeNoNorte();
    EXPECT_EQ(saldo(), "92") << "the last sale was archived since";
    EXPECT_EQ(Valor("select count(*) from venda"), "2");
}

/// The head office issued one for a title of the branch, whose own first order has the same number.
TEST_F(Troca, EachEndKeepsTheServiceOrderThatItIssued) {
    const auto emite = [](int titulo, const char* documento, int valor) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,documentoauxiliar) values "
             "(?,?,'NORTE','2',?,'2024-03-02','OS-00000001/a0')",
             titulo, titulo, QString(documento)});
        Sql({"insert into os (empresa,numero,data,placa) values ('NORTE','OS-00000001/a0','2024-03-02',?)",
             QString(documento)});
        Sql(
            {"insert into osdet (empresa,numero,data,codigo,total) values "
             "('NORTE','OS-00000001/a0','2024-03-02','S',?)",
             valor});
    };
    emite(1, "NF1", 10);
    // Another company's order has that number, too.
    Sql("insert into osdet (empresa,numero,total) values ('SEDE','OS-00000001/a0',30)");
    Entra("NORTE");
    emite(2, "NF2", 20);
    EnviaDaFilial();
    for (int vez = 0; vez < 3; ++vez) {
        if (vez == 0) robo.Ok("A ordem de serviço [OS-00000001/a0] que esta instalação fez para o título [NF1]");
        if (vez == 2) {
            // The branch had got the other title before that, and corrects it.
            Entra("NORTE");
            Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,documentoauxiliar,"
                "datahoraatualizado) values (1,1,'NORTE','2','NF1','2024-03-02','OS-00000001/a0',now()+interval 1 "
                "hour)");
            EnviaDaFilial();
        }
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select t.documento,o.placa,d.total from recpag t join os o on "
                           "o.numero=t.documentoauxiliar join osdet d on d.numero=o.numero and "
                           "d.empresa=o.empresa"),
                    UnorderedElementsAre("NF1|NF1|10", "NF2|NF2|20"));
        EXPECT_EQ(Valor("select total from osdet where empresa='SEDE' and numero='OS-00000001/a0'"), "30");
    }
}

/// Two titles, 1 and 2, that one end split into 3 and 4, or the other into 5 and 6. In every second round the ends have
/// changed their roles.
TEST_F(Troca, ASplitComesWholeOrNotAtAll) {
    using TAcao = std::function<void(int caso)>;
    const auto divide = [](int caso, int parte) {
        const QString numero = QString("DT-%1").arg(caso + parte);
        Sql(
            {"update recpag set tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-12',valorreal=100,"
             "documentoauxiliar=?,? where id_titulo in (?,?)",
             numero + "{M}", MomentoDaAlteracao, caso + 1, caso + 2});
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto,"
             "documentoauxiliar,datahoraatualizado) select seq,seq,'NORTE','2','DISTRIBUIDOR','2024-03-12',100,?,now() "
             "from seq_1_to_999 where seq in (?,?)",
             numero, caso + parte, caso + parte + 1});
    };
    const auto paga = [](int titulo) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-13',valorreal=valorprevisto,? where id_titulo=?",
             MomentoDaAlteracao, titulo});
    };
    const auto exclui = [](std::vector<qint64> titulos) {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, titulos);
        transacao.Confirma();
    };
    const TAcao divideEm3 = [&](int caso) { divide(caso, 3); }, nada = [](int) {};
    const struct {
        const char* Nome;
        /// What both ends know, and then what each does.
        TAcao Antes, Um, Outro;
        /// Each title with its type.
        const char* Ficam;
    } casos[] = {
        {"split there, corrected here", nada, divideEm3,
         [](int caso) {
             Sql({"update recpag set historico='x',? where id_titulo=?", MomentoDaAlteracao, caso + 1});
         },
         "1:4 2:4 3:2 4:2"},
        {"all parts deleted there, one after the other", divideEm3,
         [&](int caso) { exclui({caso + 3}), exclui({caso + 4}); },
         [](int caso) {
             Sql({"update recpag set historico='x',? where id_titulo=?", MomentoDaAlteracao, caso + 4});
         },
         ""},
        {"each deleted another part", divideEm3, [&](int caso) { exclui({caso + 3}); },
         [&](int caso) { exclui({caso + 4}); }, ""},
        {"all deleted there, a part paid here", divideEm3,
         [&](int caso) {
             exclui({caso + 3, caso + 4});
         },
         [&](int caso) { paga(caso + 4); }, "1:4 2:4 3:2 4:4"},
        {"a title deleted there, of which something remains", nada,
         [&](int caso) {
             paga(caso + 1);
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,id_origem,vinculo) values "
                  "(?,?,'NORTE','1','2024-03-12',?,'S')",
                  caso + 7, caso + 7, caso + 1});
             exclui({caso + 1});
         },
         divideEm3, "2:2 7:1"},
        {"a title paid there", nada, divideEm3, [&](int caso) { paga(caso + 1); }, "1:4 2:2"},
        {"a title paid there, a part here", nada, [&](int caso) { divide(caso, 3), paga(caso + 3); },
         [&](int caso) { paga(caso + 1); }, "1:4 2:4 3:4 4:2"},
        {"archived there, a part given back here", [&](int caso) { divide(caso, 3), paga(caso + 3), paga(caso + 4); },
         [](int caso) {
             MoveRegistros(
                 {.Origem = "recpag", .Destino = "hstconta", .Condicao = {"id_titulo between ? and ?+9", caso, caso}});
         },
         [](int caso) {
             Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,? where id_titulo=?",
                  MomentoDaAlteracao, caso + 3});
         },
         "1:4 2:4 3:2 4:4"},
        {"a part deleted and the rest archived there, the part paid here", divideEm3,
         [&](int caso) {
             paga(caso + 3), exclui({caso + 4});
             MoveRegistros(
                 {.Origem = "recpag", .Destino = "hstconta", .Condicao = {"id_titulo between ? and ?+9", caso, caso}});
         },
         [&](int caso) { paga(caso + 4); }, "1:4 2:4 3:4 4:4"},
        {"an excess given back in part",
         [&](int caso) {
             paga(caso + 1);
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,valorprevisto,id_origem,vinculo) "
                  "values (?,?,'NORTE','1','2024-03-12',9,?,'T')",
                  caso + 7, caso + 7, caso + 1});
         },
         [&](int caso) {
             paga(caso + 7);
             Sql({"update recpag set tipo='3',valorreal=5 where id_titulo=?", caso + 7});
             Sql({"update recpag set ? where id_titulo=?", MomentoDaAlteracao, caso + 1});
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,valorprevisto,id_origem,vinculo) "
                  "values (?,?,'NORTE','1','2024-03-12',4,?,'S')",
                  caso + 8, caso + 8, caso + 7});
         },
         nada, "1:4 2:2 7:3 8:1"},
        {"split at both ends, a part paid at one", nada, [&](int caso) { divide(caso, 3), paga(caso + 3); },
         [&](int caso) { divide(caso, 5); }, "1:4 2:4 3:4 4:2"},
        {"split at both ends, a title paid before at one", nada,
         [&](int caso) {
             paga(caso + 1), divide(caso, 3), paga(caso + 3);
             Sql({"update recpag set documentoauxiliar=concat(documentoauxiliar,'$') where id_titulo=?", caso + 1});
         },
         [&](int caso) {
             Sql({"update recpag set situacao=concat('A',now()+interval 1 minute) where id_titulo=?", caso + 2});
             divide(caso, 5);
             Sql({"insert into fatotitulo (id_titulo,fato,valor) values (?,'D',0),(?,'D',0)", caso + 1, caso + 2});
         },
         "1:4 2:4 3:4 4:2"},
    };
    const auto todos = [&](const auto& faz) {
        int numero = 0;
        for (const auto& caso : casos) {
            for (const bool troca : {false, true}) faz(caso, numero += 10, troca);
        }
    };
    Entra("NORTE");
    todos([](const auto& caso, int numero, bool) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto) select "
             "?+seq,?+seq,'NORTE','2','NORMAL','2024-03-02',100 from seq_1_to_2",
             numero, numero});
        caso.Antes(numero);
    });
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    for (const bool filial : {true, false}) {
        Entra(filial ? "NORTE" : "MATRIZ");
        todos([&](const auto& caso, int numero, bool troca) { (filial == troca ? caso.Um : caso.Outro)(numero); });
    }
    for (const char* aviso : {"foi distribuído, e pago em partes", "na outra instalação foi excluído"})
        robo.Tolera(aviso);
    // The first packages cross.
    for (int vez = 0; vez < 2; ++vez) {
        EnviaDaMatriz({"Movimento Financeiro"});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        RecebeNoNorte();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            todos([&](const auto& caso, int numero, bool troca) {
                EXPECT_EQ(Linhas({"select concat(id_titulo-?,':',tipo) from recpag where id_titulo between ? and ?+9 "
                                  "order by id_titulo",
                                  numero, numero, numero})
                              .join(' '),
                          caso.Ficam)
                    << caso.Nome << ", at " << onde << (troca ? ", the other way round" : "") << ", round " << vez;
            });
        }
    }

    // Once its payment was taken back, a split outlives the old package with a title that was written after it.
    const int pago = 900;
    Entra("NORTE");
    Sql(
        {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto) select "
         "?+seq,?+seq,'NORTE','2','NORMAL','2024-03-02',100 from seq_1_to_2",
         pago, pago});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Sql({"update recpag set situacao=concat('A',now()+interval 1 minute) where id_titulo=?", pago + 2});
    EnviaDaMatriz({"Movimento Financeiro"});
    const QByteArray antigo = LeArquivo(ftp.Caminho("Matriz.zip"));
    Entra("NORTE");
    divide(pago, 3), paga(pago + 3);
    for (const char* terceiro : {"4", "2"}) {
        GravaArquivo(ftp.Caminho("Matriz.zip"), antigo);
        EsqueceOPacote();
        RecebeNoNorte();
        EXPECT_EQ(Linhas({"select tipo from recpag where id_titulo between ? and ?+9 order by id_titulo", pago, pago}),
                  QStringList({"4", "4", terceiro, "2"}));
        Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,? where id_titulo=?", MomentoDaAlteracao,
             pago + 3});
    }
}

/// The head office had moved the titles to itself when the branch split one and was paid a part of the other.
TEST_F(Troca, ADebtOfTwoCompaniesComesWhole) {
    const TSql colunas =
        "insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto,datapagamento,"
        "valorreal,documentoauxiliar,tipolancamento,id_origem,vinculo,situacao) values ";
    Sql(
        {"? (1,1,'MATRIZ','2','A','2024-03-02',100,null,null,null,'NORMAL',null,null,'A'),"
         "(2,2,'MATRIZ','2','B','2024-03-02',100,null,null,null,'NORMAL',null,null,'A'),"
         "(11,11,'MATRIZ','2','E','2024-03-02',100,null,null,null,'NORMAL',null,null,'A')",
         colunas});
    Entra("NORTE");
    Sql(
        {"? (1,1,'MATRIZ','4','A','2024-03-02',100,'2024-03-10',0,'DT-1{M}','DISTRIBUIDOR',null,null,'A'),"
         "(2,2,'MATRIZ','4','B','2024-03-02',100,'2024-03-10',30,null,'NORMAL',null,null,'P2024-03-10 10:00:00'),"
         "(3,3,'MATRIZ','2','A/1','2024-03-10',60,null,null,'DT-1','DISTRIBUIDO',null,null,'A'),"
         "(4,4,'MATRIZ','2','A/2','2024-03-10',40,null,null,'DT-1','DISTRIBUIDO',null,null,'A'),"
         "(5,5,'MATRIZ','2','B-D','2024-03-10',70,null,null,null,'NORMAL',2,'S','A'),"
         "(6,6,'NORTE','2','C','2024-03-10',1,null,null,null,'NORMAL',null,null,'A'),"
         "(7,7,'MATRIZ','2','D','2024-03-10',1,null,null,null,'NORMAL',null,null,'A'),"
         "(11,11,'MATRIZ','4','E','2024-03-02',100,'2024-03-10',110,null,'NORMAL',null,null,'P2024-03-10 10:00:00'),"
         "(12,12,'MATRIZ','3','E-D','2024-03-10',10,'2024-03-10',4,null,'NORMAL',11,'T','P2024-03-10 10:00:00'),"
         "(13,13,'MATRIZ','1','E-D-D','2024-03-10',6,null,null,null,'NORMAL',12,'S','A')",
         colunas});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento,tipo from recpag order by id_titulo"),
                ElementsAre("A|4", "B|4", "A/1|2", "A/2|2", "B-D|2", "C|2", "E|4", "E-D|3", "E-D-D|1"));

    // Of an expense that the head office shared out, the branch gets its share.
    Sql(
        {"? (8,8,'MATRIZ','1','LUZ','2024-03-10',100,null,null,'RT-1','DISTRIBUIDOR',null,null,'A'),"
         "(9,9,'NORTE','1','LUZ/1','2024-03-10',70,null,null,'RT-1','DISTRIBUIDO',8,'R','A'),"
         "(10,10,'MATRIZ','1','LUZ/2','2024-03-10',30,null,null,'RT-1','DISTRIBUIDO',8,'R','A')",
         colunas});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento,valorprevisto from recpag where documento like 'LUZ%' order by id_titulo"),
                ElementsAre("LUZ|100", "LUZ/1|70", "LUZ/2|30"));
}

/// Of the second two titles, the head office wrote the money to give back after the branch did.
TEST_F(Troca, MoneyToGiveBackToAnotherPartyIsSoAtBothEnds) {
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto titulos = [] {
        return Linhas("select cliente,vinculo,historico from recpag where id_origem>0 order by id_titulo");
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        FixaRelogio(HojeDoTeste, {8, 0, 0});
        Sql("insert into recpag (id_titulo,id_recpag,id_origem,vinculo,empresa,tipo,documento,cliente,datadocumento,"
            "datahoraatualizado) select seq,seq,if(seq%2,null,seq-1),if(seq%2,null,'T'),'NORTE',if(seq%2,'2','1'),seq,"
            "'CAIO','2024-03-02',now() from seq_1_to_4");
    }
    for (const int titulo : {2, 4}) edita(9, titulo, "cliente='GAMA',vinculo='S'");
    edita(11, 3, "historico='x'");
    EnviaDaFilial();
    Entra("MATRIZ");
    edita(10, 4, "historico='y'");
    edita(10, 1, "historico='x'");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(titulos(), ElementsAre("GAMA|S|", "CAIO|T|y"));
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(titulos(), ElementsAre("GAMA|S|", "CAIO|T|y"));

    // It is still owed when its title lies in the history.
    Entra("NORTE");
    edita(12, 3, "tipo='4',datapagamento='2024-03-10',valorreal=1");
    EnviaDaFilial();
    Entra("MATRIZ");
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo>2"});
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select id_titulo from hstconta"), ElementsAre("3"));
    EXPECT_THAT(Linhas("select id_titulo from recpag"), UnorderedElementsAre("1", "2", "4"));
}

TEST_F(Troca, TwoCommissionsOnOneTitleAreNamed) {
    const auto comissiona = [](const char* tabela, int titulo, int comissao) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,'NORTE','2','ACME',?,'2024-03-02')",
             titulo, titulo});
        Sql(
            {"insert into ? (id_titulo,empresa,tipo,cliente,documento,datadocumento,id_origem,vinculo) values "
             "(?,'NORTE','5','JOSE',?,'2024-03-02',?,'C')",
             Identificador(QString(tabela)), comissao, titulo, titulo});
    };
    comissiona("recpag", 1, 3);
    comissiona("hstconta", 2, 4);
    Entra("NORTE");
    comissiona("recpag", 1, 5);
    comissiona("recpag", 2, 6);
    EnviaDaFilial();
    robo.Ok("[JOSE] tem duas comissões sobre [1]");
    robo.Ok("[JOSE] tem duas comissões sobre [2]");
    RecebeNaMatriz({"NORTE"});
    RecebeNaMatriz({"NORTE"});
}

/// The client would owe the rest twice.
TEST_F(Troca, ARestThatEachEndPostedIsNamed) {
    const auto lanca = [](int resto) {
        Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datapagamento,valorprevisto,"
            "valorreal,situacao) values (1,'NORTE','4','ACME','A','2024-03-02','2024-03-10',100,60,'P2024-03-10 "
            "10:00:00')");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,valorprevisto,id_origem,"
             "vinculo) values (?,'NORTE','2','ACME','A-D','2024-03-12',40,1,'S')",
             resto});
    };
    lanca(2);
    Entra("NORTE");
    lanca(3);
    // The client pays it there.
    Sql("update recpag set tipo='4',datapagamento='2024-03-14',valorreal=40 where id_titulo=3");
    EnviaDaFilial();
    robo.Ok("O que faltava pagar de [ACME] foi lançado em cada instalação, como [A-D]");
    for (int vez = 0; vez < 2; ++vez) RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    // One of them was deleted, and the other one split.
    Sql("delete from recpag where id_titulo>1");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero) select seq,'X','2024-03-15',concat('A',now()) from "
        "seq_2_to_3");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,id_origem,vinculo) select "
        "seq,'NORTE','2','ACME',seq,'2024-03-15',1,'S' from seq_4_to_5");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select id_titulo from recpag order by 1"), ElementsAre("1", "4", "5"));
}

/// Neither had heard of the other's payment, or of the one that the other undid.
TEST_F(Troca, APaymentThatGivesWayToAnotherIsNamed) {
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto paga = [&](int hora, int titulo, int valor) {
        edita(hora, titulo, {"tipo='4',datapagamento='2024-03-15',valorreal=?", valor});
    };
    const auto estorna = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='2',datapagamento=null,valorreal=null");
    };
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_TRUE(robo.Terminou());
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_5");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(8,8,'NORTE','1','8','LUZ','2024-03-02',100)");
    paga(7, 5, 90);
    trocam(8);

    paga(9, 1, 60);
    paga(10, 2, 40);
    paga(9, 3, 100);
    paga(9, 4, 100);
    // Each end paid the supplier, by another account.
    const auto pagaPor = [&](int hora, const char* conta) {
        edita(hora, 8, {"tipo='3',datapagamento='2024-03-15',valorreal=100,clienteconta=?", QString(conta)});
    };
    pagaPor(9, "CAIXA");
    // A correction of what both knew.
    estorna(9, 5), paga(10, 5, 95);
    Entra("MATRIZ");
    pagaPor(10, "BANCO");
    paga(10, 1, 50);
    paga(9, 2, 30);
    // Of what remained of it, only what was paid as well stays.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,id_origem,"
        "vinculo) select seq,seq,'NORTE','2',seq,'ACME','2024-03-02',35,2,'S' from seq_6_to_7");
    paga(9, 6, 35);
    paga(10, 3, 100);
    paga(10, 4, 100), estorna(11, 4);
    for (const char* cedeu :
         {"[2] de [ACME] foi pago em 15/03/2024 com 30,00", "[1] de [ACME] foi pago em 15/03/2024 com 60,00",
          "[4] de [ACME] foi pago em 15/03/2024 com 100,00",
          "[8] de [LUZ] foi pago em 15/03/2024 com 100,00 na conta CAIXA"})
        robo.Ok(cedeu);
    trocam(12);
    EXPECT_THAT(Linhas("select id_titulo,valorreal from recpag order by 1"),
                ElementsAre("1|50", "2|40", "3|100", "4|", "5|95", "6|35", "8|100"));
    trocam(13);
}

/// The branch went on working after it had sent its package, and so did the head office before it sent its own.
TEST_F(Troca, APaymentOfBetweenTheTwoPackagesOfAnEveningIsNamedIfItGivesWay) {
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto paga = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='4',datapagamento='2024-03-15',valorreal=100");
    };
    const auto estorna = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='2',datapagamento=null,valorreal=null");
    };
    const auto trocam = [&](int hora, const std::function<void()>& entreOsDois) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        entreOsDois();
        FixaRelogio(HojeDoTeste, {hora + 2, 0, 0});
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_4");
    trocam(5, [] {});
    trocam(8, [&] {
        paga(9, 1);
        paga(9, 3);
        Entra("MATRIZ");
        paga(9, 2);
        paga(9, 4);
    });
    // Somebody settled a wrong title, and undid that. The others are of whoever had paid them.
    Entra("MATRIZ");
    paga(12, 1), estorna(13, 1);
    estorna(13, 2);
    Entra("NORTE");
    estorna(13, 3);
    robo.Ok("[1] de [ACME] foi pago em 15/03/2024 com 100,00");
    trocam(15, [] {});
    EXPECT_THAT(Linhas("select id_titulo,valorreal from recpag order by 1"), ElementsAre("1|", "2|", "3|", "4|100"));
}

/// The branch deleted a title and posted it anew, and the head office was paid for the former one. The client would owe
/// it again, or the supplier be paid twice.
TEST_F(Troca, APaymentOfATitleThatTheOtherEndDeletedIsNamed) {
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,"
             "datahoraatualizado) values (?,?,'NORTE','2','NF1','ACME','2024-03-02',100,now())",
             id, id});
    };
    const auto trocam = [&](bool avisam) {
        const auto espera = [&] {
            if (avisam)
                robo.Ok("[NF1] de [ACME] foi pago em 15/03/2024 com 100,00, e na outra instalação foi excluído");
        };
        Entra("NORTE");
        EnviaDaFilial();
        espera();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        espera();
        RecebeNoNorte();
    };
    Entra("NORTE");
    lanca(1);
    trocam(false);
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=100,?", MomentoDaAlteracao});
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1});
        transacao.Confirma();
    }
    lanca(2);
    for (const bool avisam : {true, false}) trocam(avisam);
    EXPECT_THAT(Linhas("select id_titulo,datapagamento from recpag order by 1"), ElementsAre("1|15/03/2024", "2|"));
}

/// The head office pays the branch's bills and reads its returns. The branch had entered some of them wrongly.
TEST_F(Troca, APaymentOfWhatTheOtherEndCorrectedIsNamed) {
    const auto edita = [](const TSql& edicao, const char* quais) {
        Sql({"update recpag set ?,? where find_in_set(id_titulo,?)", edicao, MomentoDaAlteracao, QString(quais)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,'NORTE','1',seq,'LUZ','2024-03-02',100 from seq_1_to_5");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    edita("valorprevisto=150", "1,2");
    edita("historico='x'", "3,4");
    Entra("MATRIZ");
    edita("tipo='3',datapagamento='2024-03-15',valorreal=100", "1,3,5");
    // What was due, and with a card's fee.
    edita("tipo='3',datapagamento='2024-03-15',valorreal=150", "2");
    edita("tipo='3',datapagamento='2024-03-15',valorprevisto=97,valorreal=97,valorcomtaxa=100", "4");
    Entra("NORTE");
    EnviaDaFilial();
    robo.Ok(
        "[1] de [LUZ] foi pago numa instalação e corrigido na outra, antes de uma saber da outra. A versão que "
        "não ficou tinha o valor de 150,00");
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    // This time the head office sends first.
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    edita("tipo='1',datapagamento=null,valorreal=null", "5");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    FixaRelogio(HojeDoTeste, {19, 0, 0});
    edita("valorprevisto=80", "5");
    Entra("MATRIZ");
    edita("tipo='3',datapagamento='2024-03-15',valorreal=100", "5");
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    robo.Ok(
        "[5] de [LUZ] foi pago numa instalação e corrigido na outra, antes de uma saber da outra. A versão que "
        "não ficou tinha o valor de 80,00");
    RecebeNoNorte();
}

/// An excess that is still to be given back stays in the accounts when the payments of a month are archived.
TEST_F(Troca, WhatIsDoneWithAnExcessAtOneEndIsSoAtTheOther) {
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,documento,datapagamento,valorreal) select "
        "seq,null,null,'NORTE','4',seq,'2024-03-02',120 from seq_1_to_3 union all select "
        "seq+10,seq,'T','NORTE','1',concat(seq,'-D'),null,null from seq_1_to_3");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo in (1,2)"});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    TTransacaoDeTitulos transacao;
    const TAcompanhamento familia(transacao, {11});
    Sql({"update recpag set tipo='3',datapagamento=curdate(),valorreal=20,? where id_titulo=11", MomentoDaAlteracao});
    familia.Conclui();
    ExcluiFamilia(transacao, {12, 13});
    transacao.Confirma();
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento,valorreal from recpag where vinculo='T' union all select documento,valorreal "
                       "from hstconta where vinculo='T'"),
                ElementsAre("1-D|20"));
}

/// The head office takes the branch's packages each evening, and sends its own now and then.
TEST_F(Troca, WhatOneEndCorrectsAgainTakesNothingBackOfTheOther) {
    const auto valor = [](int hora, int quanto, const char* quais) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set valorprevisto=?,? where find_in_set(id_titulo,?)", quanto, MomentoDaAlteracao,
             QString(quais)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,'NORTE','1',seq,'LUZ','2024-03-02',100 from seq_1_to_2");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    valor(17, 150, "1,2");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    valor(18, 170, "2");
    Entra("NORTE");
    valor(19, 160, "1,2");
    EnviaDaFilial();
    robo.Ok(
        "[2] de [LUZ] foi corrigido nas duas instalações, antes de uma saber da outra. A versão que não ficou "
        "tinha o valor de 170,00");
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    valor(20, 180, "1,2");
    RecebeNoNorte();
}

/// It began with a copy of the head office's folder, and cleared out what was not its own. One of its titles has passed
/// to the head office since, and one of that one's to the branch. It still works for that company, too.
TEST_F(Troca, ANewBranchDeletesNoTitlesOfOthers) {
    const auto lanca = [](const char* empresaDoQuarto, const char* empresaDoSetimo) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datapagamento) "
             "values "
             "(1,1,'MATRIZ','2','A','ACME','2024-03-02',null),(2,2,'NORTE','4','B','ACME','2024-03-02','2024-03-05'),"
             "(3,3,'SUL','2','C','ACME','2024-03-02',null),(4,4,?,'2','D','ACME','2024-03-02',null),"
             "(7,7,?,'2','G','ACME','2024-03-02',null)",
             QString(empresaDoQuarto), QString(empresaDoSetimo)});
    };
    lanca("MATRIZ", "SUL");
    Entra("SUL");
    lanca("SUL", "MATRIZ");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1, 2, 3, 4, 7});
        transacao.Confirma();
    }
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) "
        "values (5,5,'SUL','2','E','ACME','2024-03-02',now()),(6,6,'MATRIZ','2','F','ACME','2024-03-02',now())");
    EnviaDaFilial();
    robo.Ok("excluiu 3 título(s) de outras empresas").Ok("não entraram aqui: F.");
    RecebeNaMatriz({"SUL"});
    EXPECT_THAT(Linhas("select documento from recpag order by 1"), ElementsAre("A", "B", "E", "G"));
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("SUL");
    robo.Ok("[B] de [ACME] foi pago").Ok("[G] de [ACME] voltou").Ok(SucessoNaFilial);
    FilialReceberMatriz(Marco("SUL"));
    EXPECT_THAT(Linhas("select documento from recpag where empresa='SUL' order by 1"), ElementsAre("E", "G"));
}

/// People at a branch may agree with a client on what he owes another company too.
TEST_F(Troca, AnAgreementTakesThePlaceOfTheDebtWhoseverItIs) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
        "(1,1,'MATRIZ','2','ACME','NF1','2024-01-02',100)");
    Entra("NORTE");
    Sql("insert into hstcobra (id_titulo,empresa,cliente,documento,datadocumento,datapagamento,historico) values "
        "(1,'MATRIZ','ACME','NF1','2024-01-02','2024-03-15','Parcelamento N.-00000001 Data:15/03/2024')");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datahoraatualizado) values (2,2,'MATRIZ','2','ACME','CO-01/02-00000001','2024-03-15',50,now()),"
        "(3,3,'MATRIZ','2','ACME','CO-02/02-00000001','2024-03-15',50,now()),"
        "(4,4,'NORTE','2','BIA','B','2024-03-15',50,now())");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from recpag order by id_titulo"),
                ElementsAre("CO-01/02-00000001", "CO-02/02-00000001", "B"));
}

/// The sheet that the client signs is printed where the agreement was made.
TEST_F(Troca, TheInstalmentsOfAnAgreementFollowWhatABranchDoesToThem) {
    const auto lanca = [](int id, int parcela) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
             "valorprevisto,datahoraatualizado) values (?,?,'NORTE','2','ACME',?,'2024-03-02','2024-04-02',50,now())",
             id, id, QString("CO-0%1/02-00000001").arg(parcela)});
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        for (const int id : {1, 2}) lanca(id, id);
    }
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1});
        transacao.Confirma();
    }
    lanca(3, 1);
    Sql({"update recpag set cliente='BIA',? where id_titulo=2", MomentoDaAlteracao});
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("insert into cliente (fantasia,nome,empresa) values ('ACME','','NORTE'),('BIA','BIA LIMA','NORTE')");
    Sql("insert into bordero (id_titulo,empresa,cliente,documento,datavencimento,valorparcela,ocorrencia) values "
        "(1,'NORTE','ACME','CO-01/02-00000001','2024-04-02',50,'Pendente'),"
        "(2,'NORTE','ACME','CO-02/02-00000001','2024-04-02',50,'Pendente')");
    RecebeNaMatriz({"NORTE"});
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia,id_titulo,cliente from bordero"),
                ElementsAre("Pendente|3|ACME", "Pendente|2|BIA/BIA LIMA"))
        << "entered anew, and given to another client";
}

/// An account that both ends have sends each the returns of all its slips.
TEST_F(Troca, WhatWasPostedWithAPaymentComesWithItWhoseverItIs) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
        "(1,1,'MATRIZ','2','ACME','NF1','2024-01-02',100)");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datapagamento,valorreal,situacao,id_origem,vinculo,datahoraatualizado) values "
        "(1,1,'MATRIZ','4','ACME','NF1','2024-01-02',100,'2024-03-15',100,'P2024-03-15 10:00:00',null,null,now()),"
        "(2,2,'MATRIZ','4','ACME','JUROS','2024-03-15',5,'2024-03-15',5,'P2024-03-15 10:00:00',1,'B',now()),"
        "(3,3,'MATRIZ','3','BANCO','TARIFA','2024-03-15',2,'2024-03-15',2,'P2024-03-15 10:00:00',1,'B',now()),"
        "(4,4,'MATRIZ','5','BIA','COMISSAO','2024-03-15',2,null,null,null,1,'C',now()),"
        "(5,5,'NORTE','2','BIA','B','2024-03-15',50,null,null,null,null,null,now())");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from recpag order by id_titulo"),
                ElementsAre("NF1", "JUROS", "TARIFA", "COMISSAO", "B"));
}

/// Each end made its own before it heard of the other's. Which of them the client keeps, nobody else can tell.
TEST_F(Troca, TwoAgreementsOnOneDebtAreNamed) {
    const auto parcela = [](int parcela) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
             "(?,'NORTE','2','ACME','CO-01/01-00000001','2024-03-15',100)",
             parcela});
        Sql("insert into hstcobra (id_titulo,empresa,cliente,documento,datadocumento,datapagamento,historico) values "
            "(1,'NORTE','ACME','NF1','2024-01-02','2024-03-15','Parcelamento N.-00000001 Data:15/03/2024')");
    };
    parcela(11);
    Entra("NORTE");
    parcela(21);
    EnviaDaFilial();
    robo.Ok("[NF1] de [ACME] foi parcelado nas duas instalações");
    RecebeNaMatriz({"NORTE"});
    Sql("delete from recpag where id_titulo=21");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero) values (21,'X','2024-03-15','A')");
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    robo.Ok("[NF1] de [ACME] foi parcelado nas duas instalações");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select id_titulo from recpag"), ElementsAre("11"));
}

/// What each end posted from the bank's return: the titles' payments, and the fees and the interest beside them.
TEST_F(Troca, AReturnReadAtBothEndsCostsOneFeeAndBringsOneInterest) {
    const auto paga = [](int titulo, const char* hora, int tarifa, int valor = 100) {
        const auto lanca = [&](int id, const char* tipo, TValor origem, int pago) {
            Sql(
                {"insert into recpag (id_titulo,tipo,id_origem,vinculo,empresa,datadocumento,datapagamento,valorreal,"
                 "situacao) values (?,?,?,if(id_origem is null,null,'B'),'NORTE','2024-03-15','2024-03-15',?,?)",
                 id, QString(tipo), origem, pago, QString("P2024-03-15 ") + hora});
        };
        lanca(titulo, "4", {}, valor);
        if (tarifa == 0) return;
        lanca(tarifa, "3", titulo, 2);
        lanca(tarifa + 1, "4", titulo, 5);
    };
    // The second was settled by hand with all that the client paid, but the bank kept its fee. So was the fifth, only
    // with its value.
    paga(1, "11:00:00", 11);
    paga(2, "11:00:00", 0, 105);
    paga(3, "11:00:00", 31);
    paga(4, "11:00:00", 43);
    paga(5, "11:00:00", 0);
    paga(6, "10:00:00", 61);
    paga(7, "10:00:00", 71);
    // One end has archived these.
    const auto arquiva = [](int titulo) {
        MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = {"? in (id_titulo,id_origem)", titulo}});
    };
    paga(8, "11:00:00", 81);
    paga(9, "11:00:00", 91);
    arquiva(8);
    Entra("NORTE");
    paga(1, "10:00:00", 13);
    paga(2, "10:00:00", 23);
    paga(3, "10:00:00", 0);
    // Both know these: the title was paid again.
    paga(4, "10:00:00", 43);
    paga(5, "10:00:00", 53);
    paga(6, "11:00:00", 0, 105);
    paga(7, "11:00:00", 0);
    paga(8, "10:00:00", 83);
    paga(9, "10:00:00", 93);
    arquiva(9);
    // One end took these payments back.
    robo.Tolera("Ficou o que foi feito por último");
    const auto estorna = [](int titulo) {
        Sql(
            {"update recpag set tipo='2',datapagamento=null,valorreal=0,situacao='A2024-03-15 12:00:00' where "
             "id_titulo=?",
             titulo});
    };
    paga(20, "11:00:00", 201);
    estorna(20);
    paga(21, "11:00:00", 211);
    Entra("MATRIZ");
    paga(20, "10:00:00", 203);
    paga(21, "10:00:00", 213);
    estorna(21);
    Entra("NORTE");
    const auto linhas = [] {
        return Linhas(
            "select id_titulo from recpag where vinculo='B' union all select id_titulo from hstconta where "
            "vinculo='B' order by 1");
    };
    const auto ficam = ElementsAre("11", "12", "23", "31", "32", "43", "44", "53", "54", "61", "71", "72", "81", "82",
                                   "91", "92", "201", "202", "213", "214");
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(linhas(), ficam);
    }
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(linhas(), ficam);
}

/// Or the client would get a second slip for the same debt, or lose the discount that he was given.
TEST_F(Troca, ACorrectionAtOneEndAndASlipIssuedAtTheOtherBothStay) {
    const auto lanca = [](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,valorprevisto) values "
             "(?,'NORTE','2',?,'2024-03-02',100)",
             titulo, titulo});
    };
    const auto emite = [](int titulo, TData dia, const char* lote) {
        // Only the computer on which the exchange runs has it in its settings.
        const QScopedValueRollback<QString> emOutraEstacao(Configuracoes.MatrizFtp, QString());
        Sql({"update recpag set numerodocumento=?,loteconta=?,? where id_titulo=?", 100 + titulo, QString(lote),
             MomentoDoBoleto(), titulo});
        const TFatoDeTitulo boleto{.Titulo = titulo, .Conta = 1, .Numero = QString::number(100 + titulo), .Data = dia};
        TTransacaoDeTitulos transacao;
        AnotaFatos(transacao, {&boleto, 1});
        transacao.Confirma();
    };
    const auto corrige = [](const TSql& quais, const TSql& edicao) {
        Sql({"update recpag set valorprevisto=90,?,? where id_titulo in (?)", edicao, MomentoDaAlteracao, quais});
    };
    const auto trocam = [&](const QStringList& esperados) {
        const TSql titulos = "select numerodocumento,loteconta,valorprevisto from recpag order by id_titulo";
        for (int vez = 0; vez < 2; ++vez) {
            Entra("NORTE");
            EnviaDaFilial();
            RecebeNaMatriz({"NORTE"});
            EXPECT_EQ(Linhas(titulos), esperados);
            EnviaDaMatriz({"Movimento Financeiro"});
            RecebeNoNorte();
            EXPECT_EQ(Linhas(titulos), esperados);
        }
    };
    Entra("NORTE");
    for (const int titulo : {1, 2}) lanca(titulo);
    Entra("MATRIZ");
    for (const int titulo : {3, 4, 5, 6, 7}) lanca(titulo);
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    emite(3, HojeDoTeste - 1, "");
    emite(4, HojeDoTeste - 1, "");
    trocam({"||100", "||100", "103||100", "104||100", "||100", "||100", "||100"});
    // After that day's exchange.
    Entra("NORTE");
    emite(6, HojeDoTeste - 1, "");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    corrige("1,3", "historico='x'");
    emite(7, HojeDoTeste, "");
    FixaRelogio(HojeDoTeste, {12, 0, 0});
    Entra("MATRIZ");
    emite(1, HojeDoTeste, "7");
    emite(2, HojeDoTeste, "7");
    Sql({"update recpag set loteconta='7',? where id_titulo=3", MomentoDoBoleto()});
    corrige("6,7", "historico='x'");
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    corrige("2,5", "historico='x'");
    // As the guide says to do when a slip no longer holds.
    corrige("4", "numerodocumento=''");
    for (const int titulo : {1, 2, 6, 7}) robo.Ok(QString("O título [%1] de [] teve").arg(titulo));
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "||90", "106||90", "107||90"});
    Entra("MATRIZ");
    corrige("7", "numerodocumento=''");
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "||90", "106||90", "||90"});
    // Some firms exchange less than once a month.
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set valorprevisto=80,? where id_titulo=5", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste + 40, {9, 0, 0});
    Entra("NORTE");
    emite(5, HojeDoTeste + 40, "");
    robo.Ok("O título [5] de [] teve");
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "105||80", "106||90", "||90"});
    // Each end issues one slip anew, and the other corrects the title before it hears of that.
    const auto emiteOutro = [&](int titulo, TData dia, int numero) {
        corrige({"?", titulo}, "numerodocumento=''");
        Sql({"update recpag set numerodocumento=?,loteconta='',? where id_titulo=?", numero, MomentoDoBoleto(),
             titulo});
        const TFatoDeTitulo boleto{.Titulo = titulo, .Conta = 1, .Numero = QString::number(numero), .Data = dia};
        TTransacaoDeTitulos transacao;
        AnotaFatos(transacao, {&boleto, 1});
        transacao.Confirma();
    };
    FixaRelogio(HojeDoTeste + 41, {9, 0, 0});
    Entra("NORTE");
    emiteOutro(1, HojeDoTeste + 41, 201);
    Entra("MATRIZ");
    emiteOutro(2, HojeDoTeste + 41, 202);
    FixaRelogio(HojeDoTeste + 41, {10, 0, 0});
    corrige("1", "historico='y'");
    Entra("NORTE");
    corrige("2", "historico='y'");
    trocam({"201||90", "202||90", "103|7|90", "||90", "105||80", "106||90", "||90"});
    // Each end issues one for the same title, or deletes one while the other corrects its title.
    FixaRelogio(HojeDoTeste + 42, {9, 0, 0});
    Entra("MATRIZ");
    emiteOutro(4, HojeDoTeste + 42, 304);
    corrige("1", "numerodocumento=''");
    Entra("NORTE");
    emiteOutro(4, HojeDoTeste + 42, 404);
    corrige("6", "numerodocumento=''");
    FixaRelogio(HojeDoTeste + 42, {10, 0, 0});
    corrige("1", "historico='z'");
    Entra("MATRIZ");
    corrige("6", "historico='z'");
    robo.Ok("O título [4] de [] teve um boleto emitido em cada instalação. Ficou o 404: peça ao banco a baixa do 304.");
    trocam({"||90", "202||90", "103|7|90", "404||90", "105||80", "||90", "||90"});
    // It was deleted by mistake.
    corrige("1", "numerodocumento='201'");
    trocam({"201||90", "202||90", "103|7|90", "404||90", "105||80", "||90", "||90"});
    // An older branch does not count them.
    FixaRelogio(HojeDoTeste + 43, {9, 0, 0});
    Entra("MATRIZ");
    emiteOutro(4, HojeDoTeste + 43, 504);
    FixaRelogio(HojeDoTeste + 43, {10, 0, 0});
    Entra("NORTE");
    corrige("3,4", "historico='z'");
    corrige("3", "numerodocumento='',loteconta=''");
    emiteOutro(1, HojeDoTeste + 43, 501);
    FixaRelogio(HojeDoTeste + 43, {11, 0, 0});
    Entra("MATRIZ");
    corrige("1", "historico='z'");
    Entra("NORTE");
    EnviaDaFilial();
    TiraAsIdentidades("Norte.zip");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Linhas("select numerodocumento from recpag where id_titulo in (1,3,4) order by id_titulo"),
              QStringList({"501", "", "504"}));
}

/// The branch moved the title to another bank and issued its slip there, and then the head office corrected the title:
/// it is of the former bank again, which does not know the slip.
TEST_F(Troca, ASlipIsNamedWhoseTitleIsOfAnotherAccountByNow) {
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
        "(1,'NORTE','2','A','2024-03-02','ITAU')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    Sql({"update recpag set clienteconta='SICOOB',?", MomentoDaAlteracao});
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Entra("NORTE");
    EnviaDaFilial();
    robo.Ok("a conta corrigido aqui, e o boleto 101 já tinha saído sem isso");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Linhas("select clienteconta,numerodocumento from recpag"), QStringList("ITAU|101"));
}

/// Each end typed the number of a cheque, or that of a supplier's slip, or a note, while the other one put its title
/// off or was paid.
TEST_F(Troca, NobodyIsAskedToWriteOffAChequeOrANoteAsASlip) {
    const auto trocam = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,numerodocumento) values "
        "(1,'NORTE','2','A','2024-03-02','CHEQUE',''),(2,'NORTE','1','B','2024-03-02','BOLETO',''),"
        "(3,'NORTE','2','C','2024-03-02','CHEQUE','83'),(4,'NORTE','2','D','2024-03-02','BOLETO',''),"
        "(5,'NORTE','2','E','2024-03-02','BOLETO','')");
    trocam();
    const auto edita = [](const TSql& edicao, const TSql& quais) {
        Sql({"update recpag set ?,? where id_titulo in (?)", edicao, MomentoDaAlteracao, quais});
    };
    edita("numerodocumento=concat('85',id_titulo)", "1,2,3");
    edita("numerodocumento='ligar dia 10'", "4,5");
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    edita("datavencimento='2024-04-02'", "1,2,4");
    edita("numerodocumento='84'", "3");
    edita("tipo='4',datapagamento='2024-03-15',valorreal=1", "5");
    trocam();
    EXPECT_THAT(Linhas("select numerodocumento,datavencimento from recpag order by id_titulo"),
                ElementsAre("851|02/04/2024", "852|02/04/2024", "853|", "ligar dia 10|02/04/2024", "ligar dia 10|"));
}

/// The head office sent its slip on the evening before, and the branch had not fetched it when it issued its own.
TEST_F(Troca, OfTwoSlipsTheOneThatGivesWayIsNamedAlsoAfterItsPackage) {
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','A','2024-03-02',''),(2,'NORTE','2','B','2024-03-02','200')");
    const auto emite = [](const char* numero) {
        Sql({"update recpag set numerodocumento=?,? where id_titulo=1", QString(numero), MomentoDoBoleto()});
    };
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    // They had exchanged on that same day, and then on the day before.
    for (const auto& [dia, daMatriz, daFilial] : {std::tuple(0, "201", "301"), {2, "202", "302"}}) {
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        Entra("MATRIZ");
        emite(daMatriz);
        EnviaDaMatriz({"Movimento Financeiro"});
        FixaRelogio(HojeDoTeste + dia + 1, {9, 0, 0});
        Entra("NORTE");
        emite(daFilial);
        EnviaDaFilial();
        robo.Ok(QString("O título [A] de [] teve um boleto emitido em cada instalação. Ficou o %1: peça ao banco a "
                        "baixa do %2.")
                    .arg(daFilial, daMatriz));
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    }
    EXPECT_THAT(Linhas("select distinct numero from fatotitulo where id_titulo=1 and numero>'' order by 1"),
                ElementsAre("201", "202", "301", "302"));
}

/// The client has that one, and whoever deletes the other was told so by telephone. Without its number he would get a
/// third.
TEST_F(Troca, WhoDeletesASlipLeavesTheOneThatTheOtherEndIssuedMeanwhile) {
    const auto numera = [this](const char* onde, int titulo, const char* numero) {
        Entra(onde);
        Sql({"update recpag set numerodocumento=?,? where id_titulo=?", QString(numero), MomentoDoBoleto(), titulo});
    };
    const auto trocam = [&](const QStringList& esperados) {
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_EQ(Linhas("select numerodocumento from recpag order by id_titulo"), esperados) << onde;
        }
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','2024-03-02',''),(2,'NORTE','2','2024-03-02','')");
    trocam({"", ""});
    // Nobody fetches these packages.
    numera("MATRIZ", 1, "201");
    EnviaDaMatriz({"Movimento Financeiro"});
    numera("NORTE", 2, "202");
    EnviaDaFilial();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    numera("NORTE", 1, "101");
    numera("MATRIZ", 2, "102");
    numera("MATRIZ", 1, "");
    numera("NORTE", 2, "");
    trocam({"101", "102"});
    numera("MATRIZ", 1, "");
    numera("NORTE", 2, "");
    trocam({"", ""});
}

/// Its client owes nothing any more, and the bank would charge him, or protest him.
TEST_F(Troca, ASlipIsNamedWhoseTitleTheOtherEndClosedMeanwhile) {
    const auto trocam = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    const auto emite = [](const char* titulos) {
        Sql({"update recpag set numerodocumento=100+id_titulo,? where find_in_set(id_titulo,?)", MomentoDoBoleto(),
             QString(titulos)});
    };
    const auto pagaEExclui = [](int pago, int excluido) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=90,? where id_titulo=?",
             MomentoDaAlteracao, pago});
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {excluido});
        transacao.Confirma();
    };
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) select seq,'NORTE','2',seq,'2024-03-02' "
        "from seq_1_to_8");
    emite("5,6");
    trocam();
    // The branch does not fetch the second package of that day.
    Entra("MATRIZ");
    emite("7,8");
    EnviaDaMatriz({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Entra("NORTE");
    emite("1,2");
    pagaEExclui(3, 4);
    pagaEExclui(7, 8);
    // Whoever is paid for a title sees the slip that it has.
    pagaEExclui(5, 6);
    Entra("MATRIZ");
    emite("3,4");
    pagaEExclui(1, 2);
    for (const char* aviso : {"[3] de [] foi recebido numa instalação enquanto a outra emitia o boleto 103",
                              "[4] de [] foi excluído numa instalação enquanto a outra emitia o boleto 104",
                              "[7] de [] foi recebido numa instalação enquanto a outra emitia o boleto 107",
                              "[8] de [] foi excluído numa instalação enquanto a outra emitia o boleto 108",
                              "[1] de [] foi recebido numa instalação enquanto a outra emitia o boleto 101",
                              "[2] de [] foi excluído numa instalação enquanto a outra emitia o boleto 102"})
        robo.Ok(aviso);
    for (int vez = 0; vez < 2; ++vez) trocam();
}

/// The branch split the title before it heard of the slip, and thought better of it: or the client would get a second
/// one.
TEST_F(Troca, ATitleWhoseSplitIsUndoneHasTheSlipThatWentOutMeanwhile) {
    const auto trocam = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    trocam();
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Sql(
        {"update recpag set tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-15',valorreal=100,"
         "documentoauxiliar='DT-1{M}',?",
         MomentoDaAlteracao});
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,documentoauxiliar,"
        "datahoraatualizado) values (2,2,'NORTE','2','DISTRIBUIDOR','2024-03-15','DT-1',now())");
    Entra("MATRIZ");
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    robo.Ok("[A] de [] foi distribuído numa instalação enquanto a outra emitia o boleto 101");
    trocam();
    FixaRelogio(HojeDoTeste, {15, 0, 0});
    Sql(
        {"update recpag set tipo='2',tipolancamento='NORMAL',datapagamento=null,valorreal=null,documentoauxiliar='',"
         "situacao=concat('A',now()),? "
         "where id_titulo=1",
         MomentoDaAlteracao});
    TTransacaoDeTitulos transacao;
    ExcluiFamilia(transacao, {2});
    transacao.Confirma();
    trocam();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_EQ(Linhas("select tipo,numerodocumento from recpag"), QStringList("2|101")) << onde;
    }
}

/// The head office issued the slip, was paid and archived the title. The branch had posted the same payment.
TEST_F(Troca, AnArchivedTitleKeepsItsSlip) {
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    const auto paga = [](TValor valor) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=?,?", valor, MomentoDaAlteracao});
    };
    Entra("MATRIZ");
    Sql("update recpag set numerodocumento='101'");
    paga(90);
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "true"});
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    paga(90);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Valor("select numerodocumento from hstconta"), "101");
}

/// From June on the branch issues slips, each month that of an instalment which both ends have had since March, and
/// once it deletes a number of that time. The head office sends it the titles once, and after that only its products.
TEST_F(Troca, ASlipTravelsHoweverLongAgoTheOtherEndSentItsTitles) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','1')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado,valorprevisto,"
        "numerodocumento) select seq,'NORTE','2',seq,'2024-03-01','2024-03-01',100,if(seq=7,'99','') from seq_1_to_7");
    const auto hoje = [](TData ultima) {
        return TEscopo{Configuracoes.FilialFtp, ultima.Vazia() ? DataServidor() : std::min(ultima, DataServidor()),
                       DataServidor()};
    };
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    MatrizEnviarFilial({"MATRIZ", {2024, 3, 1}, {2024, 3, 4}}, {"Movimento Financeiro"});
    RecebeNoNorte();
    for (int mes = 4; mes < 10; ++mes) {
        FixaRelogio({2024, mes, 10}, {10, 0, 0});
        Entra("NORTE");
        const QString numero = mes < 6 ? "" : QString::number(100 + mes);
        if (!numero.isEmpty())
            Sql({"update recpag set numerodocumento=?,? where id_titulo=?", numero, MomentoDoBoleto(), mes - 3});
        if (mes == 8) Sql({"update recpag set numerodocumento='',? where id_titulo=7", MomentoDoBoleto()});
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        FixaRelogio({2024, mes, 10}, {18, 0, 0});
        FilialEnviarMatriz(hoje(EnviadoAte(DataServidor())));
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(hoje(RecebidoAte(DataServidor())), {"NORTE"});
        MatrizEnviarFilial(hoje(EnviadoAte(DataServidor(), {"Estoque"})), {"Estoque"});
        RecebeNoNorte();
        Entra("MATRIZ");
        EXPECT_EQ(Valor({"select numerodocumento from recpag where id_titulo=?", mes - 3}), numero);
    }
    EXPECT_EQ(Valor("select numerodocumento from recpag where id_titulo=7"), "");
}

/// Version 1.1.0-12 goes by these: it would drop the number of a slip that it is not told of. And the client may pay
/// the former one of two that a branch issued on one day, by the return that the head office reads.
TEST_F(Troca, APackageNamesTheSlipsOfWhichItsSenderHasHeard) {
    const auto nomeados = [&](const QString& pacote) {
        QStringList linhas;
        ReescreveZip(ftp.Caminho(pacote), [&](TArquivos& arquivos) {
            NaTabela(arquivos, "ftprecpag", [&](TBancoProvisorio& provisorio, const TSql& tabela) {
                linhas = TextosDasLinhas(
                    provisorio.Conexao().Consulta({"select id_titulo,boletos from ? order by id_titulo", tabela}));
            });
        });
        return linhas;
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','2024-03-02','102'),(2,'NORTE','2','2024-03-02',null)");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values (1,'E',1,'101'),(1,'E',1,'102')");
    EnviaDaFilial();
    EXPECT_THAT(nomeados("Norte.zip"), ElementsAre("1|102,101", "2|"));
    for (int vez = 0; vez < 2; ++vez) {
        EsqueceOPacote();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select id_titulo,fato,numero from fatotitulo where id_titulo>0 order by recno"),
                    ElementsAre("1|T|102", "1|T|101"));
    }
    EnviaDaMatriz({"Movimento Financeiro"});
    EXPECT_THAT(nomeados("Matriz.zip"), ElementsAre("1|101,102", "2|"));
}

/// A branch remitted the slip, and the head office reads the returns. Whoever prints a second copy is asked first if
/// the bank charges otherwise, or not at all.
TEST_F(Troca, BothEndsKnowHowTheBankHasASlip) {
    const auto noBanco = [] {
        return Linhas(
            "select fato,data,valor,f.documento,c.recno from fatotitulo f join conta c on c.recno=id_conta "
            "where fato in ('G','K') order by f.recno");
    };
    for (const auto& [conta, onde] : {std::pair(7, "MATRIZ"), std::pair(3, "NORTE")}) {
        Entra(onde);
        Sql({"insert into conta (recno,clienteconta,empresa) values (?,'BANCO','SUL'),(?,'BANCO',''),(?,'OUTRA','')",
             conta - 1, conta, conta + 1});
    }
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento,clienteconta) values "
        "(1,'NORTE','2','A','2024-03-02','101','BANCO')");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor,documento) values "
        "(1,'G',3,'101','2024-04-03',99.9,'237 11444777000161 x')");
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) RecebeNaMatriz({"NORTE"});
    const QString remetido = "G|03/04/2024|99,9|237 11444777000161 x|";
    EXPECT_THAT(noBanco(), ElementsAre(remetido + "7"));
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,data) values (1,'K',7,'101','2024-05-10')");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(noBanco(), ElementsAre(remetido + "3", "K|10/05/2024|||3"));

    // Older versions did not tell of remittances, and the bank wrote the slip off since, after its due date or before.
    // Then it was remitted again.
    const QString baixado = "K|10/05/2024|||7", deNovo = "G|10/07/2024|99,9|237 11444777000161 x|7";
    for (const char* vencimento : {"2024-04-03", "2024-06-10"}) {
        Sql("delete from fatotitulo where fato='K'");
        Sql({"update fatotitulo set data=? where fato='G'", QString(vencimento)});
        Entra("MATRIZ");
        Sql("delete from fatotitulo where fato='G'");
        Entra("NORTE");
        for (int vez = 0; vez < 2; ++vez) {
            EnviaDaFilial();
            RecebeNaMatriz({"NORTE"});
            EXPECT_EQ(noBanco().last(), baixado) << vencimento;
            Entra("NORTE");
        }
    }
    Sql("update fatotitulo set data='2024-07-10' where fato='G'");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(noBanco().last(), deNovo);
}

/// The head office sends its titles once a month, and the branch its own each evening. It issues a slip on the morning
/// on which it fetches them.
TEST_F(Troca, ASlipTravelsAlsoWhenTheTitleCameInBeforeItWent) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado,valorprevisto) values "
        "(1,'NORTE','2','A','2024-03-01','2024-03-01',100)");
    const auto desde = [](TData ultima) {
        return TEscopo{Configuracoes.FilialFtp, ultima.Vazia() ? DataServidor() : ultima, DataServidor()};
    };
    const auto enviaDaMatriz = [&] {
        Entra("MATRIZ");
        MatrizEnviarFilial(desde(EnviadoAte(DataServidor())), {"Movimento Financeiro"});
    };
    const auto enviaDaFilial = [&] {
        Entra("NORTE");
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        FilialEnviarMatriz(desde(EnviadoAte(DataServidor())));
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(desde(RecebidoAte(DataServidor())), {"NORTE"});
    };
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    enviaDaMatriz();
    RecebeNoNorte();
    for (const TData dia : {TData{2024, 3, 4}, TData{2024, 4, 10}}) {
        FixaRelogio(dia, {18, 0, 0});
        enviaDaFilial();
    }
    FixaRelogio({2024, 4, 11}, {8, 0, 0});
    enviaDaMatriz();
    FixaRelogio({2024, 4, 11}, {10, 0, 0});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='105',?", MomentoDoBoleto()});
    RecebeNoNorte();
    FixaRelogio({2024, 4, 11}, {18, 0, 0});
    enviaDaFilial();
    EXPECT_EQ(Valor("select numerodocumento from recpag"), "105");
}

/// The client still owes the bank all of a title that it credited ahead of the due date.
TEST_F(Troca, WhatIsInCustodyIsSoAtBothEnds) {
    const auto credita = [](TData dia, TMoeda valor) {
        const TFatoDeTitulo credito{.Titulo = 1, .Fato = TFato::Custodia, .Data = dia, .Valor = valor};
        TTransacaoDeTitulos transacao;
        AnotaFatos(transacao, {&credito, 1});
        transacao.Confirma();
    };
    credita({2024, 3, 4}, 90);  // which was undone since
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,datapagamento,valorprevisto,valorreal) values "
        "(1,'NORTE','4','2024-03-02','2024-03-10',100,95),(2,'NORTE','4','2024-03-02','2024-03-10',100,95)");
    credita({2024, 3, 10}, 95);
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_TRUE(EmCustodia(1, {2024, 3, 10}, 95));
        EXPECT_EQ(Valor("select count(*) from fatotitulo where fato='C'"), "2");
    }
}

/// Each installation numbers its activities from 1. Cancelling one of here must not delete what another one has earned.
TEST_F(Troca, ATitleBillsNoActivityOfTheInstallationThatItCameTo) {
    const QString numero = "AT-00000001/a0";
    const auto cobram = [&] {
        return Linhas({"select id_titulo from recpag where ? order by 1", DoDocumento(numero)});
    };
    const auto lanca = [&](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,'NORTE','2',?,?,'2024-03-02')",
             titulo, titulo, numero + "-1"});
    };
    lanca(1);
    Entra("NORTE");
    lanca(2);
    for (int vez = 0; vez < 2; ++vez) {
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(cobram(), ElementsAre("1"));
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
        EXPECT_THAT(cobram(), ElementsAre("2"));
        Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    }
}

/// Or the branch could bill its activity a second time, after a restored backup without the titles.
TEST_F(Troca, WhatABranchLostBillsItsOwnActivityWhenItComesBack) {
    const auto cobram = [](const QString& numero) {
        return Linhas({"select id_titulo from recpag where ? order by 1", DoDocumento(numero)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','2','ANA','AT-00000001/a0-F01','2024-03-02'),(2,'NORTE','2','ANA','NF 12','2024-03-02'),"
        "(3,'NORTE','2','ANA','AT-00000003/a0-F01','2024-03-02')");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values "
        "(1,'B',0,'AT-00000001/a0'),(2,'B',0,'AT-00000002/a0'),(3,'B',0,'AT-00000003/a0')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(cobram("AT-0000000"), IsEmpty());
    Sql({"update recpag set documento='NF 11',? where id_titulo=1", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    Sql("delete from recpag");
    Sql("delete from fatotitulo");
    // Each activity is as in the backup, but for one that got its number after that.
    TemNaRede("atendcli");
    Sql("insert into atendcli (numero,inicio) values ('AT-00000001/a0','2024-03-02 09:00:00'),"
        "('AT-00000002/a0','2024-03-01 09:00:00'),('AT-00000003/a0','2024-03-04 09:00:00')");
    RecebeNoNorte();
    EXPECT_THAT(cobram("AT-00000001/a0"), ElementsAre("1"));
    EXPECT_THAT(cobram("AT-00000002/a0"), ElementsAre("2"));
    EXPECT_THAT(cobram("AT-00000003/a0"), IsEmpty());
}

/// The backup may have been restored to have them back.
TEST_F(Troca, WhatWasDeletedAfterARestoredBackupIsNamedWhenItGoesAgain) {
    Entra("NORTE");
    const TSql titulo =
        "insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','2','ANA','NF 1','2024-03-02')";
    Sql(titulo);
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(2,'NORTE','2','EVA','NF 2','2024-03-02')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    const QString backup = Valor("select max(recno) from renome");
    Sql("delete from recpag where id_titulo=1");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero,documento) values (1,'X',curdate(),'A','NORTE')");
    FixaRelogio({2024, 3, 15}, {18, 0, 0});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    for (const bool restaurou : {true, false}) {
        Entra("NORTE");
        Sql("delete from fatotitulo");
        Sql(titulo);
        if (restaurou) {
            Sql({"delete from renome where recno>?", backup});
            robo.Ok("excluídos depois do backup restaurado: NF 1 de ANA. Se");
        }
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select documento from recpag"), ElementsAre("NF 2"));
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
    }
}

/// Whoever deleted them by mistake had them back for a day, and then both ends lost them.
TEST_F(Troca, TitlesThatARestoreOfTheTitlesAloneBroughtBackAreNotDeletedAtTheOtherEnd) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values "
            "(1,'NORTE','2','ABERTO','2024-01-02')");
        Sql("insert into hstconta (id_titulo,empresa,tipo,documento,datadocumento) values "
            "(2,'NORTE','4','ARQUIVADO','2024-01-02')");
    }
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (3,'NORTE','2','NOVO',curdate())");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero,documento) values (1,'X',curdate(),'A','NORTE'),"
        "(2,'X',curdate(),'A','NORTE')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from recpag union all select documento from hstconta"),
                UnorderedElementsAre("ABERTO", "NOVO", "ARQUIVADO"));
}

/// The evening's exchange had taken the deletion to the head office, which sent it back after the restore.
TEST_F(Troca, TitlesThatARestoreOfTheTitlesAloneBroughtBackReturnToTheOtherEndToo) {
    const auto lanca = [] {
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,valorreal,situacao) "
            "values (1,'NORTE','2','ABERTO','2024-03-02',null,null,null),"
            "(2,'NORTE','4','PAGO','2024-03-02','2024-03-03',9,'P2024-03-03 10:00:00')");
    };
    const auto exclui = [](const std::vector<qint64>& titulos) {
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, titulos);
        GravaSql({"delete from recpag where id_titulo in (?)", titulos});
        transacao.Confirma();
    };
    Entra("NORTE");
    lanca();
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values "
        "(3,'NORTE','2','FICOU','2024-03-02')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    FixaRelogio({2024, 3, 11}, {10, 0, 0});
    exclui({1, 2});
    FixaRelogio({2024, 3, 11}, {18, 0, 0});
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from recpag"), ElementsAre("FICOU"));
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    lanca();
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("ABERTO", "PAGO", "FICOU"));
    for (const char* documento : {"[ABERTO]", "[PAGO]"}) robo.Ok(documento);
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("ABERTO", "PAGO", "FICOU"));
    // One that is deleted on purpose later goes.
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    exclui({1});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("PAGO", "FICOU"));
}

/// At either end. Its clients would owe again what had been deleted there, and get a second slip.
TEST_F(Troca, ARestoreOfTheTitlesAloneTakesNothingBackThatTheOtherEndDid) {
    robo.Tolera(SucessoNaMatriz);
    robo.Tolera(SucessoNaFilial);
    const auto troca = [&](int dia) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        Entra("MATRIZ");
        MatrizReceberFilial(Marco("MATRIZ"), {"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        Entra("NORTE");
        FilialReceberMatriz(Marco("NORTE"));
    };
    const QTemporaryDir pasta;
    for (const auto& [dia, restaura, outra] : {std::tuple(5, "MATRIZ", "NORTE"), {10, "NORTE", "MATRIZ"}}) {
        SCOPED_TRACE(restaura);
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento) values "
             "(?,'NORTE','2','EXCLUIDO','2024-03-02',''),(?,'NORTE','2','EMITIDO','2024-03-02',''),"
             "(?,'NORTE','2','REEMITIDO','2024-03-02','98')",
             dia, dia + 1, dia + 2});
        troca(dia);
        Entra(restaura);
        EXPECT_THAT(FazBackup({.Tabelas = {"recpag"}, .Destino = pasta.path()}), IsEmpty());
        Entra(outra);
        FixaRelogio({2024, 3, dia + 1}, {10, 0, 0});
        for (const auto& [documento, numero] : {std::pair("EMITIDO", "105"), {"REEMITIDO", "106"}})
            Sql({"update recpag set numerodocumento=?,? where documento=?", numero, MomentoDoBoleto(), documento});
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, std::vector<qint64>{dia});
        GravaSql({"delete from recpag where id_titulo=?", dia});
        transacao.Confirma();
        troca(dia + 1);
        Entra(restaura);
        EXPECT_THAT(RestauraTabelas({{"recpag", {pasta.filePath("recpag.zip")}}}, [](auto&&...) {}), IsEmpty());
        robo.Ok("tinham sido excluídos depois do backup restaurado: EXCLUIDO.");
        troca(dia + 2);
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas({"select documento,numerodocumento from recpag where id_titulo>=?", dia}),
                        UnorderedElementsAre("EMITIDO|105", "REEMITIDO|106"));
        }
    }
}

TEST_F(Troca, WhatBelongsToTheHeadOfficeStaysWhenABranchSendsItsOwn) {
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da "
        "matriz','2024-03-04','S'),('NORTE','antigo','2024-03-04',null)");
    const TSql copiado =
        "insert into caixa (empresa,documento,dataemissao,datahoraemissao,daqui) values "
        "('NORTE','copiado','2024-03-04','2024-03-04 09:00:00','S')";
    Sql(copiado);
    // An activity that knows its client by name only.
    Sql("insert into atendcli (cliente,empresa) values ('JOSE','SUL')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da filial','2024-03-04','S')");
    // It was opened in a copy of the head office's folder.
    Sql(copiado);
    const auto cadastra = [](const char* empresa, const char* cpf) {
        Sql({"insert into cliente (empresa,fantasia,nome,cpf) values (?,'JOSE','JOSE DA SILVA',?)", QString(empresa),
             QString(cpf)});
    };
    cadastra("NORTE", "111.444.777-35");
    EnviaDaFilial();
    Entra("SUL");
    cadastra("SUL", "529.982.247-25");
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        if (vez > 0) robo.Ok("[JOSE] é o nome de um cliente de [Norte] e de outro de [SUL]");
        robo.Ok("[JOSE] é o nome de um cliente de [Sul] e de outro de [NORTE]");
        RecebeNaMatriz({"NORTE", "SUL"});
        EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("da matriz", "da filial", "copiado"));
        EXPECT_THAT(Linhas("select empresa,cpf from cliente"),
                    UnorderedElementsAre("NORTE|111.444.777-35", "SUL|529.982.247-25"));
        EXPECT_EQ(Valor("select c.empresa from atendcli join cliente c using (id_cliente)"), "NORTE")
            << "the only one when the other arrived";
    }
    // A branch that has both takes neither for the other.
    EnviaDaMatriz({"Cliente"});
    for (int vez = 0; vez < 2; ++vez) {
        Entra("NORTE");
        EsqueceOPacote();
        robo.Ok("[JOSE] é o nome de um cliente de [NORTE] e de outro de [SUL]");
        RecebeNoNorte();
    }
    Entra("MATRIZ");
    Sql("update cliente set cpf='529.982.247-25' where empresa='NORTE'");
    robo.Ok("[JOSE] tinha aqui o CPF ou CNPJ 52998224725, e veio com 11144477735").Ok("[JOSE] é o nome de um cliente");
    Entra("NORTE");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
}

TEST_F(Troca, NoInstallationReceivesItsOwnPackage) {
    Sql("insert into cliente (empresa,fantasia) values ('MATRIZ','ANTIGO')");
    EnviaDaMatriz({"Cliente"});
    Sql("insert into cliente (empresa,fantasia) values ('MATRIZ','NOVO')");
    robo.Ok("é o desta instalação");
    EXPECT_FALSE(RecebeNaMatriz({"MATRIZ"}, "falha nas filiais [ MATRIZ ]"));
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("ANTIGO", "NOVO"));
}

TEST_F(Troca, EachBranchReplacesOnlyItsOwnMovementOfThePeriod) {
    const auto lanca = [](const QString& empresa, const QString& marca) {
        const TSql dias = "(select '2024-03-15' dia union select '2024-02-29') dias";
        const auto insere = [&](const TSql& destino, const TSql& valores) {
            Sql({"insert into ? select ?,?,? from ?", destino, empresa, marca, valores, dias});
        };
        insere("caixa (empresa,documento,dataemissao)", "dia");
        insere("danfe (empresa,numero,datahora)", "concat(dia,' 23:00')");
        insere("apurado (empresa,observacao,data,operador)", "dia,'ANA'");
        insere("apuradodet (empresa,formapagamento,data,operador)", "dia,'ANA'");
        for (const TSql& documento : {TSql("venda"), TSql("os")}) {
            insere({"? (empresa,cliente,data,numero,tipo)", documento}, "dia,dia,'2'");
            insere({"?det (empresa,codigo,data,numero,tipo,qtde,unidade)", documento}, "'2023-01-01',dia,'2',5,'UN'");
        }
        Sql({"insert into cliente (id_cliente,empresa,fantasia) values (1,?,?)", empresa, marca});
    };
    lanca("NORTE", "velho");
    Sql("update cliente set id_pessoa=1");
    Sql("insert into estoque (empresa,codigo,unidade,tipoproduto,saldo) values "
        "('NORTE','n','UN','PRODUTO',99),('NORTE','velho','UN','PRODUTO',99),('SUL','s','UN','SERVIÇO',0)");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL'),('DEPOSITO')");
    MontaEmpresasVisiveis();
    for (const QString filial : {"NORTE", "SUL"}) {
        Entra(filial);
        lanca(filial, filial.left(1).toLower());
        lanca("ALHEIA", "SIGILO");
        Sql({"insert into cliente (empresa) values (?)", filial});
        GravaLog("Teste", filial);
        AnotaNomeSemCliente("velho", 1);
        EnviaDaFilial();
    }
    // At the head office somebody works for that company too.
    Entra("MATRIZ");
    Variaveis.EmpresaPadrao = "NORTE";
    GravaLog("Teste", "DAQUI");
    ReescreveZip(ftp.Caminho("Sul.zip"), [](TArquivos& arquivos) {
        EXPECT_EQ(arquivos.size(), 34);
        for (const QString& nome : arquivos.keys()) EXPECT_FALSE(arquivos[nome].contains("SIGILO")) << qPrintable(nome);
    });

    Entra("MATRIZ");
    for (int vez = 0; vez < 2; ++vez) {
        robo.Janela<TAntena>([](TAntena& form) {
                Clica(form, "Receber dados das Filiais");
                Digita(form, "01032024\n\n\n");
            })
            .Ok("Não há arquivo de [ DEPOSITO ]")
            .Ok(SucessoNaMatriz);
        EXPECT_TRUE(TAntena::MostraAntena(TModoAntena::Matriz));
        for (const char* lidos :
             {"documento from caixa", "numero from danfe", "observacao from apurado", "formapagamento from apuradodet",
              "cliente from venda", "codigo from vendadet", "cliente from os", "codigo from osdet"}) {
            EXPECT_THAT(Linhas(TSql::DeTextoConfiavel(QString("select empresa,") + lidos)),
                        UnorderedElementsAre("NORTE|velho", "NORTE|n", "SUL|s"))
                << lidos;
        }
        EXPECT_THAT(Linhas("select fantasia,id_cliente from cliente"), UnorderedElementsAre("n|2", "s|3"));
        EXPECT_THAT(LinhasDoLog("Teste"), UnorderedElementsAre(Tem("DAQUI"), Tem("NORTE"), Tem("SUL")));
    }
    EXPECT_THAT(Linhas("select codigo from estoque where saldo=99"), IsEmpty());
    EXPECT_THAT(LinhasDoLog("Capturar Internet"),
                Contains(Tem("Captura da Empresa=Sul Início=01/03/2024 Fim=15/03/2024 Arquivo [Venda] ( Duração=")));
    EXPECT_THAT(Linhas("select 1 from empresaftp") + BancosDeTrabalho(), IsEmpty());
}

TEST_F(Troca, ABadPackageChangesNothingAndIsNamed) {
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA MATRIZ')");
    Sql("insert into vendedor (empresa,apelido) values ('SUL','SO DO SUL')");
    const auto guarda = [&](const QString& nome) { return LeArquivo(ftp.Caminho(nome)); };
    EnviaDaMatriz({"Vendedor"});
    const QByteArray soVendedor = guarda("Matriz.zip");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro", "Estoque"});
    const QByteArray daMatriz = guarda("Matriz.zip");
    for (const char* filial : {"SUL", "NORTE"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'DA FILIAL')", filial});
        Sql({"insert into vendedor (empresa,apelido) values (?,'GERENTE')", filial});
        EnviaDaFilial();
    }
    const QByteArray doNorte = guarda("Norte.zip");

    using TEstrago = std::function<void(const QString& zip)>;
    const auto nasEntradas = [](std::function<void(TArquivos&)> muda) -> TEstrago {
        return [muda](const QString& zip) { ReescreveZip(zip, muda); };
    };
    const auto troca = [](const QByteArray& naFilial, const QByteArray& naMatriz) -> TEstrago {
        return [=](const QString& zip) { GravaArquivo(zip, zip.endsWith("Matriz.zip") ? naFilial : naMatriz); };
    };
    const std::pair<const char*, TEstrago> casos[] = {
        {"missing", [](const QString& zip) { QFile::remove(zip); }},
        {"cut", [](const QString& zip) { QFile::resize(zip, QFileInfo(zip).size() / 2); }},
        {"a file short", nasEntradas([](TArquivos& a) { a.remove("ftprecpag.myi"); })},
        {"damaged", nasEntradas([](TArquivos& a) { a["ftpcliente.myd"].chop(9); })},
        {"no table", nasEntradas([](TArquivos& a) {
             a = {{"leia.txt", "x"}};
         })},
        {"another table under the name", nasEntradas([](TArquivos& a) {
             for (const QString parte : {".frm", ".myd", ".myi"}) a["ftprecpag" + parte] = a["ftpcliente" + parte];
         })},
        {"of the other direction", troca(doNorte, daMatriz)},
        {"of another company", troca(soVendedor, guarda("Sul.zip"))},
    };
    for (const auto& [nome, estraga] : casos) {
        SCOPED_TRACE(nome);
        GravaArquivo(ftp.Caminho("Matriz.zip"), daMatriz);
        GravaArquivo(ftp.Caminho("Norte.zip"), doNorte);
        for (const char* zip : {"Matriz.zip", "Norte.zip"}) estraga(ftp.Caminho(zip));

        Entra("NORTE");
        QStringList antes = Retrato();
        RecebeNoNorte("Operação mal Sucedida, tente outra vez.\nArquivo [Matriz.zip]");
        EXPECT_EQ(Retrato(), antes);

        Entra("MATRIZ");
        antes = Retrato();
        robo.Ok("Arquivo da Filial [ NORTE ]");
        EXPECT_FALSE(RecebeNaMatriz({"NORTE"}, "falha nas filiais [ NORTE ]"));
        EXPECT_EQ(Retrato(), antes);
    }
}

TEST_F(Troca, ATableThatOnlyANewerProgramKnowsCostsNoneOfTheOthers) {
    const auto comTabelaNova = [&](const QString& pacote) {
        ReescreveZip(ftp.Caminho(pacote), [](TArquivos& a) {
            for (const QString parte : {".frm", ".myd", ".myi"}) a["ftprota" + parte] = a["ftpcliente" + parte];
        });
        robo.Ok("não tem a tabela [rota]");
    };
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA MATRIZ')");
    EnviaDaMatriz({"Cliente"});
    comTabelaNova("Matriz.zip");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia from cliente"), ElementsAre("DA MATRIZ"));

    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA FILIAL')");
    EnviaDaFilial();
    comTabelaNova("Norte.zip");
    EXPECT_TRUE(RecebeNaMatriz({"NORTE"}));
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("DA MATRIZ", "DA FILIAL"));
}

TEST_F(Troca, AFailureCostsOnlyItsKindAndKeepsThePackage) {
    for (const char* filial : {"LESTE", "NORTE", "SUL"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'NOVO')", filial});
        Sql({"insert into venda (empresa,numero,cliente,data) values (?,'1','novo','2024-03-05')", filial});
        Sql({"insert into vendadet (empresa,numero,codigo) values (?,'1','novo')", filial});
        EnviaDaFilial();
    }
    ReescreveZip(ftp.Caminho("Leste.zip"), [](TArquivos& a) { a["ftpvendadet.myd"].chop(9); });
    Entra("MATRIZ");
    Sql("insert into venda (empresa,numero,cliente) values ('NORTE','1','velho')");
    Sql("insert into vendadet (empresa,numero,codigo) values ('NORTE','1','velho')");
    Sql("create trigger falha before delete on vendadet for each row signal sqlstate '45000'");

    robo.Ok("[ ../X ] não encontrado").Ok("[ LESTE ] corrompido").Ok("[ NORTE ] não foi todo incorporado:\n[Vendas]");
    EXPECT_TRUE(RecebeNaMatriz({"SUL", "NORTE", "LESTE", "../X"}, "falha nas filiais [ ../X, LESTE, NORTE ]"));
    EXPECT_THAT(Linhas("select empresa from cliente"), UnorderedElementsAre("NORTE", "SUL"));
    EXPECT_THAT(Linhas("select empresa,cliente,codigo from venda join vendadet using (empresa,numero)"),
                UnorderedElementsAre("NORTE|velho|velho", "SUL|novo|novo"));
    EXPECT_THAT(Recebidos(), ElementsAre("Leste.zip", "Norte.zip"));
}

TEST_F(Troca, ACancelKeepsWhatCameInAndNamesTheRest) {
    for (const char* filial : {"LESTE", "NORTE", "SUL"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'NOVO')", filial});
        Sql({"insert into recpag (empresa,documento,datadocumento) values (?,'1','2024-03-02')", filial});
        EnviaDaFilial();
    }
    Entra("MATRIZ");
    Sql("create trigger demora before insert on cliente for each row set @x=if(new.empresa='NORTE',sleep(60),0)");
    const TCancelamento cancelamento;
    robo.Ok("[ NORTE ] não foi todo incorporado:\n[Clientes]: a operação foi cancelada");
    EXPECT_TRUE(RecebeNaMatriz({"LESTE", "NORTE", "SUL"}, "falha nas filiais [ NORTE, SUL ]"));
    EXPECT_THAT(Linhas("select empresa from cliente union all select empresa from recpag"),
                UnorderedElementsAre("LESTE", "NORTE", "LESTE"));
}

TEST_F(Troca, NothingIsSentOnBadSettingsDatesOrTables) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    robo.Janela<TAntena>([&](TAntena& form) {
        Configuracoes.FtpTroca.Senha.clear();
        robo.Ok("Falta de Configuração");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FtpTroca = ftp.Conta();
        Configuracoes.FilialFtp = "../a";
        robo.Ok("[../a] não serve como nome de arquivo");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "FILIAL N";
        robo.Ok("[FILIAL N], não é uma das empresas cadastradas");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "MATRIZ";
        Configuracoes.EmpresaFilial = "MATRIZ 2";
        robo.Ok("começam com as mesmas 8 letras");
        Clica(form, "Enviar Arquivos para Filial");
        Configuracoes.EmpresaFilial.clear();
        // The first button has the focus at a branch too.
        robo.Ok("use os botões de [Na matriz]");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "NORTE";
        for (const char* daMatriz : {"Enviar Arquivos para Filial", "Receber dados das Filiais"}) {
            robo.Ok("use os botões de [Na filial]");
            Clica(form, daMatriz);
        }
        Clica(form, "Enviar Movimento para Matriz");
        for (const auto& [inicio, recusa] : {std::pair{"31022024", "a data de Início"}, {"16032024", "anterior"}}) {
            Preenche(ControleDe(form, "Início"), inicio);
            robo.Ok(recusa);
            Clica(form, "(Enter) Siga");
        }
        Preenche(ControleDe(form, "Início"), "01032024");
        robo.Nao(SemVendas);
        Clica(form, "(Enter) Siga");
        EXPECT_FALSE(form.isVisible());
    });
    TAntena::MostraAntena(TModoAntena::Matriz);

    robo.Ok("esta instalação é a Matriz");
    FilialReceberMatriz(Marco("MATRIZ"));
    Entra("NORTE");
    Sql("drop table grupo");
    Sql("create view grupo as select 1 recno");
    EXPECT_THROW(MatrizEnviarFilial(Marco("NORTE"), {"Cliente", "Grupo de Estoque"}), TErro);
    EXPECT_THAT(NomesEm(ftp.Caminho({})), IsEmpty());
}

/// Else a remark, or the number of an invoice, would go with the version that gives way.
TEST_F(Troca, WhatOneEndNotesOnATitleStaysWhateverTheOtherDoesToIt) {
    const auto trocam = [&](int quando, bool matrizAntes = false) {
        FixaRelogio(HojeDoTeste + quando, {18, 0, 0});
        const auto desce = [&] {
            EnviaDaMatriz({"Movimento Financeiro"});
            RecebeNoNorte();
        };
        if (matrizAntes) desce();
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        if (!matrizAntes) desce();
    };
    int dia = 0;
    const auto anota = [&](const char* onde, int hora, const QString& coluna, const char* texto) {
        Entra(onde);
        FixaRelogio(HojeDoTeste + dia, {hora, 0, 0});
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set ?=?,? where id_titulo<=6 or ?", Identificador(coluna), QString(texto),
             MomentoDoBoleto(), int{coluna == "custoprincipal"}});
        for (int titulo = 1; titulo <= 6; ++titulo) LembraAnotacoes(transacao, titulo, {coluna});
        transacao.Confirma();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datavencimento,valorprevisto,"
        "historico) select seq,seq,'NORTE','2',seq,'2024-03-02','2024-04-02',100,'x' from seq_1_to_6");
    // What was posted with a title is of its centre.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,id_origem,vinculo) select "
        "6+seq,6+seq,'NORTE','4','J','2024-03-02',seq,'D' from seq_1_to_6");
    trocam(-1);
    for (const bool matrizAntes : {false, true}) {
        dia = matrizAntes ? 1 : 0;
        anota("NORTE", 10, "nf", matrizAntes ? "79" : "78");
        anota("MATRIZ", 11, "nf", matrizAntes ? "78" : "77");
        anota("NORTE", 12, "historico", "");
        anota("MATRIZ", 12, "custoprincipal", matrizAntes ? "B" : "A");
        const TSql edicoes[] = {
            {"datavencimento=?", HojeDoTeste + 40 + dia},
            {"numerodocumento=?", 101 + dia},
            {"tipo='4',datapagamento=?,valorreal=100", HojeDoTeste + dia},
        };
        for (int i = 0; i < 6; ++i) {
            Entra(i % 2 ? "NORTE" : "MATRIZ");
            FixaRelogio(HojeDoTeste + dia, {i < 3 ? 9 : 14, 0, 0});
            Sql({"update recpag set ?,? where id_titulo=?", edicoes[i % 3],
                 i % 3 == 1 ? MomentoDoBoleto() : MomentoDaAlteracao, i + 1});
        }
        trocam(dia, matrizAntes);
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas("select distinct nf,historico from recpag where id_titulo<=6"),
                        ElementsAre(matrizAntes ? "78|" : "77|"));
            EXPECT_THAT(Linhas("select distinct custoprincipal from recpag"), ElementsAre(matrizAntes ? "B" : "A"));
            EXPECT_EQ(Linhas("select count(distinct datavencimento),count(numerodocumento),count(datapagamento) from "
                             "recpag where id_titulo<=6"),
                      QStringList{"2|2|2"});
        }
    }
}

/// Or the service would be invoiced again, or the client lose the discount that he was given.
TEST_F(Troca, ACorrectionAtOneEndAndAServiceOrderIssuedAtTheOtherBothStay) {
    const auto trocam = [&](int dia) {
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    const auto fatura = [](int titulo) {
        Sql({"update recpag set documentoauxiliar=concat('OS-',id_titulo),? where id_titulo=?", MomentoDoBoleto(),
             titulo});
    };
    const auto desconta = [](int titulo) {
        Sql({"update recpag set valorprevisto=90,? where id_titulo=?", MomentoDaAlteracao, titulo});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'2024-03-02',100 from seq_1_to_4");
    trocam(-1);
    for (const auto& [hora, naMatriz, naFilial] : {std::tuple(10, 1, 2), {15, 3, 4}}) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("MATRIZ");
        fatura(naMatriz), desconta(naFilial);
        Entra("NORTE");
        fatura(naFilial), desconta(naMatriz);
    }
    for (int dia = 0; dia < 2; ++dia) trocam(dia);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select documentoauxiliar,valorprevisto from recpag order by id_titulo"),
                    ElementsAre("OS-1|90", "OS-2|90", "OS-3|90", "OS-4|90"));
    }
}

/// It counts as written before the last package that came in from any branch, and one of them is closed for the winter.
TEST_F(Troca, WhatIsNotedOnATitleOfLongAgoTravelsToo) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into renome (campo,antigo,novo,momento) values ('chegou','SUL','','2023-12-01 18:00')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datahoraatualizado) select "
            "seq,seq,'NORTE','2',seq,'2023-10-02','2023-10-02' from seq_1_to_2");
        const int titulo = QString(onde) == "NORTE" ? 1 : 2;
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set nf='77',documentoauxiliar='OS-1',? where id_titulo=?", MomentoDoBoleto(), titulo});
        LembraAnotacoes(transacao, titulo, {"nf", OrdemDaNota});
        transacao.Confirma();
    }
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select nf,documentoauxiliar from recpag"), ElementsAre("77|OS-1", "77|OS-1"));
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select nf,documentoauxiliar from recpag"), ElementsAre("77|OS-1", "77|OS-1"));
}

TEST_F(Troca, AnOlderBranchMayNoteAnewWhatWasNotedHere) {
    const auto recebe = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        TiraAsIdentidades("Norte.zip");
        RecebeNaMatriz({"NORTE"});
    };
    const auto anota = [](int hora, const char* nf, bool lembra) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set nf=?,?", QString(nf), lembra ? MomentoDoBoleto() : MomentoDaAlteracao});
        if (lembra) LembraAnotacoes(transacao, LeSql("select id_titulo from recpag").Valor().Inteiro(), {"nf"});
        transacao.Confirma();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(1,'NORTE','2','A','ACME','2024-03-02',100)");
    recebe();
    anota(8, "77", true);
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    anota(10, "78", false);
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    recebe();
    EXPECT_THAT(Linhas("select nf from recpag"), ElementsAre("78"));
}

/// The branch's clock is an hour ahead, as in another time zone.
TEST_F(Troca, ACorrectionSoonAfterAnExchangeStaysThoughTheOtherEndRemitsASlip) {
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora + 1, 5, 0});
        Entra("NORTE");
        EnviaDaFilial();
        FixaRelogio(HojeDoTeste, {hora, 6, 0});
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        FixaRelogio(HojeDoTeste, {hora + 1, 7, 0});
        RecebeNoNorte();
    };
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    Sql(
        {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datavencimento,valorprevisto,"
         "datahoraatualizado) values (1,1,'NORTE','2','A','2024-03-02','2024-04-02',100,now())"});
    trocam(10);
    FixaRelogio(HojeDoTeste, {10, 30, 0});
    Entra("MATRIZ");
    Sql({"update recpag set documento='B',?", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste, {11, 40, 0});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    Sql({"update recpag set loteconta='7',?", MomentoDoBoleto()});
    trocam(17);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select documento,numerodocumento from recpag"), ElementsAre("B|101"));
    }
}

/// Or nobody at the other end could ever correct them.
TEST_F(Troca, WhatWasNotedWhileAClockWasAheadGivesWayToALaterNote) {
    const auto anota = [](const TDataHora& quando, const char* nf) {
        FixaRelogio(quando.Data, quando.Hora);
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set nf=?,?", QString(nf), MomentoDoBoleto()});
        LembraAnotacoes(transacao, 1, {"nf"});
        transacao.Confirma();
    };
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        RecebeNoNorte();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento) values "
        "(1,1,'NORTE','2','A','2024-03-02')");
    trocam(8);
    Entra("MATRIZ");
    anota({HojeDoTeste + 365, {9, 0}}, "77");
    trocam(10);
    anota({HojeDoTeste, {11, 0}}, "78");
    trocam(12);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select nf from recpag"), ElementsAre("78"));
    }
}

}  // namespace
}  // namespace torvic
