#include "apoio.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/dialogs/f3_janela.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/titulos/familia.h"
#include "db/acesso/datasets.h"
#include "db/schema/reparos.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/regras_cliente.h"

namespace torvic {
namespace {

class Cliente : public TTesteComUsuario {
protected:
    Cliente() {
        Sql("delete from cliente");
        Sql("insert into cliente (id_cliente,fantasia,nome,empresa,cpf,cgc,email,codigo) values "
            "(7,'PADARIA SOL','SOL LTDA','MATRIZ','','11.222.333/0001-81','sol@exemplo.com','0000000041'),"
            "(2,'JOSE','JOSE LIMA','MATRIZ','52998224725','','','')");
    }
    TRobo robo;
};

TEST_F(Cliente, ANewOneIsStoredReadyForBilling) {
    DefineInterruptor("sugiracodigocliente");
    TAberto<TCadastroCliente> form;
    Tecla(form, Qt::CTRL | Qt::Key_N);
    EXPECT_EQ(form.Status()->Estado(), "Inclusão");
    Digita(form, " mercado d'ávila\n\n11144477735\n");
    PreencheCampos(form, {{"endereco", "rua chile"},
                          {"numero", "12"},
                          {"cidade", "salvador"},
                          {"uf", "BA"},
                          {"cep", "40020000"},
                          {"celular", "(71) 99876-5432"},
                          {"email", "Compras@Davila.com"},
                          {"vendedor", "ANA"},
                          {"multa", "-1"},
                          {"juros", "0,033"},
                          {"diaspagar1", "30"}});
    Clica(form, "Copiar do principal");
    Tecla(form, Qt::CTRL | Qt::Key_S);

    EXPECT_EQ(form.Status()->Estado(), "Gravado");
    EXPECT_EQ(Linhas("select fantasia,nome,codigo,cpf,empresa,ativo,id_vendedor,clientedesde,codigoparticipante from "
                     "cliente where id_cliente=8"),
              "MERCADO DÁVILA|MERCADO DÁVILA|0000000042|111.444.777-35|MATRIZ|S|3|15/03/2024|1");
    EXPECT_EQ(Linhas("select uf,estado,cep,celular,email,multa,juros,diaspagar1,enderecocob,ufcob,cepcob from cliente "
                     "where id_cliente=8"),
              "BA|BAHIA|40020-000|71998765432|compras@davila.com|-1|0,033|30|RUA CHILE, 12|BA|40020-000");
    EXPECT_EQ(Listados(form), QStringList({"JOSE", "MERCADO DÁVILA", "PADARIA SOL"}));

    auto* paginas = ControleDe<QTabWidget>(form);
    for (int i = 0; i < paginas->count(); ++i) {
        paginas->setCurrentIndex(i);
        SalvaPng(form, "cliente" + QString::number(i));
    }
}

TEST_F(Cliente, AFullNameThatWasTheTradeNameIsOfferedItsCorrectionToo) {
    const TSql guardado = "select fantasia,nome from cliente where id_cliente=8";
    TAberto<TCadastroCliente> form;
    Clica(form, "Incluir");
    const auto chama = [&](const char* nome) {
        PreencheCampos(form, {{"fantasia", nome}});
        Clica(form, "Gravar");
        return Linhas(guardado);
    };
    EXPECT_EQ(chama("ANA SLIVA"), "ANA SLIVA|ANA SLIVA");
    robo.Sim("passa a se chamar [ANA SILVA]").Sim("o nome completo ainda é [ANA SLIVA]");
    EXPECT_EQ(chama("ANA SILVA"), "ANA SILVA|ANA SILVA");
    robo.Sim("passa a se chamar [ANA DA LOJA]").Nao("ainda é [ANA SILVA]");
    EXPECT_EQ(chama("ANA DA LOJA"), "ANA DA LOJA|ANA SILVA");
    robo.Sim("passa a se chamar [ANA DO SUL]");
    EXPECT_EQ(chama("ANA DO SUL"), "ANA DO SUL|ANA SILVA");
}

TEST_F(Cliente, TheBillingAddressIsCopiedFromTheMainOneAsAColleagueHasCorrectedIt) {
    Sql("update cliente set endereco='RUA VELHA',numero='1',cidade='SALVADOR',uf='BA',cep='40020-000' where "
        "id_cliente=2");
    TAberto<TCadastroCliente> form("JOSE");
    Sql("update cliente set endereco='RUA NOVA',numero='2' where id_cliente=2");
    ControleDe<QTabWidget>(form)->setCurrentIndex(1);
    Clica(form, "Copiar do principal");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select endereco,enderecocob from cliente where id_cliente=2"), "RUA NOVA|RUA NOVA, 2");
}

TEST_F(Cliente, ABillingAddressCopiedFromTheMainOneIsOfferedTheNewOneToo) {
    const TSql guardado = "select endereco,enderecocob,cepcob from cliente where id_cliente=2";
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form,
                   {{"endereco", "RUA A"}, {"numero", "1"}, {"cidade", "SALVADOR"}, {"uf", "BA"}, {"cep", "40020000"}});
    ControleDe<QTabWidget>(form)->setCurrentIndex(1);
    Clica(form, "Copiar do principal");
    const auto muda = [&](const TDigitados& campos) {
        PreencheCampos(form, campos);
        Clica(form, "Gravar");
        return Linhas(guardado);
    };
    robo.Sim("o endereço de cobrança");
    EXPECT_EQ(muda({{"endereco", "RUA B"}}), "RUA B|RUA B, 1|40020-000") << "before it was saved";
    robo.Sim("o endereço de cobrança");
    EXPECT_EQ(muda({{"endereco", "RUA C"}, {"cep", "40030000"}}), "RUA C|RUA C, 1|40030-000");
    // This one does not fit with its number, and the next save asks again.
    robo.Sim("o endereço de cobrança").Ok("no máximo 60 caracteres");
    muda({{"endereco", QString(59, 'X')}});
    robo.Nao("o endereço de cobrança");
    EXPECT_EQ(muda({{"endereco", "RUA D"}}), "RUA D|RUA C, 1|40030-000");
    EXPECT_EQ(muda({{"endereco", "RUA E"}}), "RUA E|RUA C, 1|40030-000") << "another's by now";
}

TEST_F(Cliente, ABillingAddressThatAColleagueHasJustGivenHimIsNotOfferedTheNewMainOne) {
    Sql("update cliente set endereco='RUA A',numero='1',cidade='SALVADOR',uf='BA',cep='40020-000',"
        "enderecocob='RUA A, 1',cidadecob=cidade,ufcob=uf,cepcob=cep where id_cliente=2");
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"endereco", "RUA B"}});
    Sql("update cliente set enderecocob='RUA DO CONTADOR, 9' where id_cliente=2");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select endereco,enderecocob from cliente where id_cliente=2"), "RUA B|RUA DO CONTADOR, 9");
}

TEST_F(Cliente, BadInputIsRefusedOnItsFieldAndStaysTyped) {
    const struct {
        QString Campo, Texto, Mensagem;
    } casos[] = {
        {"fantasia", " ", "não pode ficar em branco"},
        {"fantasia", "JOSÉ", "já cadastrado em cliente"},
        {"cpf", "111.444.777-36", "CPF [111.444.777-36] inválido"},
        {"cpf", "111.111.111-11", "CPF [111.111.111-11] inválido"},
        {"cpf", "529.982.247-25", "já cadastrado em cliente [JOSE]"},
        {"cgc", "111.444.777-35", "CNPJ [111.444.777-35] inválido"},
        {"cgc", "11.222.333/0001-81", "já cadastrado em cliente [PADARIA SOL]"},
        {"codigo", "0000000041", "já cadastrado em cliente [PADARIA SOL]"},
        {"email", "sol@exemplo.com", "já cadastrado em cliente [PADARIA SOL]"},
        {"email1", "sem.arroba.com", "inválido"},
        {"cepcob", "4002", "8 dígitos"},
        {"celular", "73 99999-0001 / 98888-0002", "só cabe um número"},
        {"nascimento", "15/03/2075", "depois de hoje"},
        {"vencimento", "32", "entre 0 e 31"},
        {"juros", "33", "entre 0 e 10"},
        {"formapagamento", "PERMUTA", "não pode ser usado pra venda"},
    };
    Sql("insert into formapag (descricao,ativo,usarvenda) values ('PERMUTA','S','N')");
    TAberto<TCadastroCliente> form;
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Texto.toStdString());
        Clica(form, "Incluir");
        PreencheCampos(form, {{"fantasia", "NOVO"}, {caso.Campo, caso.Texto}, {"apelido", "X"}});
        robo.Ok(caso.Mensagem);
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), caso.Campo);
        EXPECT_EQ(TextoDoControle(form.ControleAtivo()), caso.Texto);
        Clica(form, "Cancelar");
    }
    EXPECT_EQ(Linhas("select count(*) from cliente"), "2");
}

/// The bank account's interest is by the month, this one by the day.
TEST_F(Cliente, ARateThatIsMoreOftenASlipOfTheHandIsAskedAbout) {
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"multa", "20"}, {"juros", "1"}});
    robo.Sim("acréscimo de 20%").Nao("1% ao dia são 30% ao mês");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "juros");
    PreencheCampos(form, {{"multa", "2"}, {"juros", "0,033"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select multa,juros from cliente where fantasia='JOSE'"), "2|0,033");
}

TEST_F(Cliente, EachFieldChangedMeanwhileElsewhereIsNamedByItsCaptionAndOverwrittenOnlyKnowingly) {
    TAberto<TCadastroCliente> form("PADARIA SOL");
    PreencheCampos(form, {{"endereco", "RUA A"}, {"referencia", "SALA 1"}});
    Sql("update cliente set endereco='RUA B',numero='9',referencia='FUNDOS'");
    robo.Ok("[Endereço] foi alterado em outra estação para [RUA B], e também [Complemento] para [FUNDOS]");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Linhas("select endereco from cliente where id_cliente=7"), "RUA B");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Linhas("select endereco,numero from cliente where id_cliente=7"), "RUA A|9");
}

TEST_F(Cliente, OneRenamedElsewhereSinceItWasReadKeepsItsAgreementsUnderTheNewName) {
    Sql("insert into bordero (cliente) values ('JOSE/JOSE LIMA')");
    TAberto<TCadastroCliente> form("JOSE");
    TDataset outra;
    LeSql(outra, TSelecao{.Tabela = "cliente", .Condicao = "id_cliente=2"});
    AplicaRegras(outra, RegrasDeCliente());
    outra.Edita();
    outra["fantasia"] = "ZE";
    outra.Grava();
    PreencheCampos(form, {{"nome", "JOSE LIMA NETO"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select cliente from bordero"), "ZE/JOSE LIMA NETO");
}

TEST_F(Cliente, OneRenamedWhileAColleagueCorrectsTheLegalNameKeepsItsAgreementsUnderBoth) {
    Sql("insert into bordero (cliente) values ('JOSE/JOSE LIMA')");
    const auto corrige = [](const char* campo, const char* nome, const std::function<void()>& enquantoEspera) {
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = "id_cliente=2"});
        AplicaRegras(ficha, RegrasDeCliente());
        ficha.AntesDeGravar += enquantoEspera;
        ficha[campo].Digita(nome);
        ficha.Grava();
    };
    corrige("fantasia", "ZE", [&] { corrige("nome", "JOSE LIMA NETO", [] {}); });
    EXPECT_EQ(Linhas("select cliente from bordero"), "ZE/JOSE LIMA NETO");
}

/// An exchange keeps the record that was corrected last, and would take back what a branch had corrected.
TEST_F(Cliente, WhoeverSavesOneUnchangedCorrectsNothing) {
    // As a text file brought him: the registry fills in the name of the state.
    Sql("update cliente set atualizado='2024-03-01',uf='BA',estado=null where id_cliente=2");
    TAberto<TCadastroCliente> form("JOSE");
    const TSql corrigido = "select date(atualizado) from cliente where id_cliente=2";
    Clica(form, "Alterar");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas(corrigido), "01/03/2024");
    PreencheCampos(form, {{"endereco", "RUA B"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas(corrigido), "15/03/2024");
}

/// The record came from an installation whose clock is ahead, as in another time zone, and so did his name.
TEST_F(Cliente, WhoeverCorrectsOneDoesSoAfterWhatCameFromElsewhere) {
    CriaFilial();
    Sql("update cliente set atualizado=now()+interval 1 hour where id_cliente=2");
    Sql("insert into renome (campo,antigo,novo,momento) values ('cliente','JO','JOSE',now()+interval 1 hour)");
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"fantasia", "JOSE LIMA"}, {"empresa", "FILIAL"}});
    robo.Sim("passa a se chamar");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select time(atualizado) from cliente where id_cliente=2"), "11:20:31");
    EXPECT_EQ(Linhas("select time(momento) from renome where novo='JOSE LIMA'"), "11:20:31");
    EXPECT_EQ(Linhas("select distinct time(momento) from renome where novo='FILIAL'"), "11:20:31");
}

/// An exchange goes by this: its lists tell neither. He came from an installation whose clock is ahead.
TEST_F(Cliente, TheCompanyThatOnePassedToAndADeletionAreRemembered) {
    CriaFilial();
    Sql("update cliente set atualizado=now()+interval 1 hour where fantasia='JOSE'");
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"empresa", "FILIAL"}});
    Clica(form, "Gravar");
    TDataset ficha;
    LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = "fantasia='JOSE'"});
    AplicaRegras(ficha, RegrasDeCliente());
    ficha.Exclui();
    EXPECT_EQ(Linhas("select group_concat(antigo,'>',novo order by momento,recno) from renome where campo='ficha'"),
              "JOSE>FILIAL,JOSE>");
}

TEST_F(Cliente, ARecordThatCannotBeReadIsNotStoodInForByThePreviousOne) {
    TAberto<TCadastroCliente> form;
    TConexao outra(TcDb->Rede.Parametros);
    outra.Executa("lock table cliente write");
    Sql("set lock_wait_timeout=0");
    robo.Ok("Outra estação está usando os mesmos dados");
    Tecla(form, Qt::Key_Down);
    EXPECT_TRUE(TextoDaJanela(form).contains("Não foi possível ler"));
    EXPECT_FALSE(ControleDe(form, "fantasia")->isVisible() || BotaoDe(form, "Excluir")->isEnabled());

    outra.Executa("unlock tables");
    Tecla(form, Qt::Key_Up);
    EXPECT_TRUE(ControleDe(form, "fantasia")->isVisible() && BotaoDe(form, "Excluir")->isEnabled());
}

TEST_F(Cliente, SwitchesRequireFieldsAndAllowDuplicates) {
    for (const char* nome : {"clientecnpjobriga", "clienterazaosocialobriga", "clienteinscricaoestadualobriga",
                             "clienteestadoobriga", "clientepermitecnpjigual"}) {
        DefineInterruptor(nome);
    }
    TAberto<TCadastroCliente> form;
    Foco(ControleDe(form, "fantasia"));
    Tecla(form, Qt::KeypadModifier | Qt::Key_Insert);
    Digita(form, "SOL DA BARRA");
    for (const auto& [campo, texto] :
         TDigitados{{"cgc", "11222333000181"}, {"nome", "SOL LTDA"}, {"uf", "SE"}, {"inscricaoestadual", "ISENTO"}}) {
        robo.Ok("não pode ficar em Branco");
        Clica(form, "Gravar");
        ASSERT_EQ(Focado(form), campo);
        Digita(form, texto);
    }
    DefineInterruptor("clientealertaemail");
    robo.Sim("sem e-mail");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select count(*) from cliente where cgc='11.222.333/0001-81'"), "2");
}

TEST_F(Cliente, ARenameTakesTheTitlesOfItsCompanyAlongWhenAnotherCompanysClientKeepsTheName) {
    CriaFilial();
    Sql("insert into recpag (empresa,cliente,tipo) select empresa,'JOSE','2' from cliente where fantasia='JOSE'");
    Sql("insert into recpag (empresa,cliente,tipo) values ('FILIAL','JOSE','2')");
    TAberto<TCadastroCliente> form("JOSE");
    Sql("insert into cliente (empresa,fantasia,nome) values ('FILIAL','JOSE','JOSE SOUZA')");
    PreencheCampos(form, {{"fantasia", "ZE"}});
    robo.Sim("[JOSE] passa a se chamar [ZE]");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select group_concat(cliente order by recno) from recpag"), "ZE,JOSE");
}

TEST_F(Cliente, OfTwoWithOneNameOnlyTheOneWhoOwesStays) {
    CriaFilial();
    Sql("insert into cliente (id_cliente,empresa,fantasia,nome) values (9,'FILIAL','JOSE','JOSE SOUZA')");
    const std::tuple<const char*, int, bool> casos[] = {
        {"FILIAL", 9, false}, {"MATRIZ", 9, true}, {"MATRIZ", 2, false}, {"OUTRA", 2, false}, {"FILIAL", 2, true}};
    for (const auto& [empresa, quem, sai] : casos) {
        Sql({"delete from recpag"});
        Sql({"insert into recpag (empresa,cliente,tipo) values (?,'JOSE','2')", empresa});
        Sql("create or replace table guardados select * from cliente");
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = {"id_cliente=?", quem}});
        AplicaRegras(ficha, RegrasDeCliente());
        if (sai)
            ficha.Exclui();
        else
            EXPECT_THROW(ficha.Exclui(), TErro) << empresa << quem;
        EXPECT_EQ(Linhas({"select count(*) from cliente where id_cliente=?", quem}), sai ? "0" : "1") << empresa;
        Sql("replace into cliente select * from guardados");
    }
    Sql("drop table guardados");
}

TEST_F(Cliente, NobodyPassesToACompanyThatHasANamesake) {
    CriaFilial();
    Sql("insert into cliente (id_cliente,empresa,fantasia,nome) values (9,'FILIAL','JOSE','JOSE SOUZA')");
    TDataset ficha;
    LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = "id_cliente=9"});
    AplicaRegras(ficha, RegrasDeCliente());
    ficha.Edita();
    ficha["empresa"] = "MATRIZ";
    EXPECT_THROW(ficha.Grava(), TErro);
    ficha["fantasia"] = "ZE";
    ficha.Grava();
    EXPECT_EQ(Linhas("select group_concat(fantasia order by 1) from cliente where id_cliente in (2,9)"), "JOSE,ZE");
}

TEST_F(Cliente, NobodyLeavesTheirDebtsToANamesakeNorTakesHisByPassingToAThirdCompany) {
    CriaFilial();
    Sql("insert into empresa (id_empresa,descricao,ativo) values (3,'SUL','S')");
    MontaEmpresasVisiveis();
    Sql("insert into cliente (id_cliente,empresa,fantasia,nome) values (9,'FILIAL','JOSE','JOSE SOUZA')");
    const auto passa = [](int quem, const char* empresa) {
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = {"id_cliente=?", quem}});
        AplicaRegras(ficha, RegrasDeCliente());
        ficha.Edita();
        ficha["empresa"] = empresa;
        ficha.Grava();
    };
    for (const char* deve : {"FILIAL", "SUL"}) {
        Sql({"insert into recpag (empresa,cliente,tipo) values (?,'JOSE','2')", deve});
        EXPECT_THROW(passa(9, "SUL"), TErro) << deve;
        Sql("delete from recpag");
    }
    // The rows of a company that has nobody of that name mean the oldest, wherever he is.
    Sql("insert into recpag (empresa,cliente,tipo) values ('MATRIZ','JOSE','2'),('SUL','JOSE','2')");
    passa(2, "SUL");
    Sql("delete from recpag where empresa='MATRIZ'");
    passa(9, "MATRIZ");
    EXPECT_EQ(Linhas("select id_cliente,empresa from cliente where fantasia='JOSE'"), "2|SUL;9|MATRIZ");
}

TEST_F(Cliente, ActivitiesVisitsAndSettingsGoWithTheirOwnOfTwoNamesakes) {
    CriaFilial();
    Sql("insert into cliente (id_cliente,empresa,fantasia,nome) values (9,'FILIAL','JOSE','JOSE SOUZA')");
    // The first two know their client. An older workstation wrote the others, which go by the company, or to the
    // oldest.
    Sql("insert into atendcli (cliente,empresa,id_cliente) values "
        "('JOSE','Vendas',9),('JOSE','FILIAL',2),('JOSE','FILIAL',null),('JOSE','Vendas',0)");
    Sql("insert into agenda (fantasia,id_cliente) values ('JOSE',9),('JOSE',2),('JOSE',null)");
    Sql("update configferrolimbado set clientedefaultr='JOSE'");
    const auto naFicha = [](int quem, const std::function<void(TDataset&)>& acao) {
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = {"id_cliente=?", quem}});
        AplicaRegras(ficha, RegrasDeCliente());
        acao(ficha);
    };
    const auto exclui = [&](int quem) { naFicha(quem, [](TDataset& ficha) { ficha.Exclui(); }); };
    const auto renomeia = [&](int quem, const char* nome) {
        naFicha(quem, [&](TDataset& ficha) {
            ficha.Edita();
            ficha["fantasia"] = nome;
            ficha.Grava();
        });
    };
    const auto deQuem = [](const char* tabela, const char* nome) {
        return Linhas(
            {"select ?,coalesce(id_cliente,'') from ? order by recno", Identificador(nome), Identificador(tabela)});
    };
    EXPECT_THROW(exclui(2), TErro);
    EXPECT_THROW(exclui(9), TErro);
    renomeia(2, "ZE");
    EXPECT_EQ(deQuem("atendcli", "cliente"), "JOSE|9;ZE|2;JOSE|;ZE|2");
    EXPECT_EQ(deQuem("agenda", "fantasia"), "JOSE|9;ZE|2;JOSE|");
    EXPECT_EQ(Linhas("select clientedefaultr from configferrolimbado"), "ZE");
    // Nobody else has the name by now.
    renomeia(9, "JOCA");
    EXPECT_EQ(deQuem("atendcli", "cliente"), "JOCA|9;ZE|2;JOCA|9;ZE|2");

    Sql("update cliente set fantasia='ZE' where id_cliente=9");
    Sql("delete from agenda where id_cliente=9");
    Sql("delete from atendcli where id_cliente=9");
    exclui(9);
    EXPECT_EQ(Linhas("select id_cliente from cliente where fantasia='ZE'"), "2");
}

TEST_F(Cliente, WhoWasAProspectIsBilledForHisActivityThoughABranchsClientHasHisName) {
    CriaFilial();
    Sql("insert into clipot (fantasia,empresa) values ('LUA','MATRIZ')");
    Sql("insert into atendcli (cliente,empresa,total) values ('LUA','FILIAL',500)");
    TAberto<TCadastroCliente> form;
    Clica(form, "Incluir");
    PreencheCampos(form, {{"fantasia", "LUA"}});
    Clica(form, "Gravar");
    Sql("insert into cliente (id_cliente,empresa,fantasia) values (9,'FILIAL','LUA')");
    EXPECT_EQ(EmpresaDaAtividade(LeSql("select * from atendcli").Primeira()), "MATRIZ");
}

TEST_F(Cliente, ARenameReachesItsRowsButNotASupplierOfTheSameName) {
    Sql("insert into fornec (fantasia) values ('JOSE')");
    // From the fourth on: money to give back to the client, paid in part, a commission likewise, and such money split.
    // The last two are left of a receivable and of a payable that were deleted.
    Sql("insert into recpag (tipo,cliente,id_titulo,id_origem,vinculo) values ('2','JOSE',1,null,null),"
        "('1','JOSE',2,null,null),('2','PADARIA SOL',3,null,null),('3','JOSE',4,1,'S'),('1','JOSE',5,4,'S'),"
        "('6','JOSE',6,1,'C'),('5','JOSE',7,6,'S')");
    Sql("insert into recpag (tipo,cliente,id_titulo,id_origem,vinculo,documentoauxiliar) values "
        "('3','JOSE',8,1,'S','DT-1{M}'),('1','JOSE',9,null,null,'DT-1'),('4','JOSE',10,null,null,null),"
        "('3','JOSE',11,null,null,null),('1','JOSE',12,10,'S',null),('1','JOSE',13,11,'S',null)");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {10, 11});
        transacao.Confirma();
    }
    Sql("insert into hstconta (tipo,cliente) values ('4','JOSE')");
    Sql("insert into ocorreu (cliente) values ('JOSE')");
    Sql("insert into ocorreuhst (cliente) values ('JOSE')");
    Sql("insert into contat (fantasia,contato) values ('JOSE','MARIA')");
    Sql("insert into hstcobra (cliente) values ('JOSE')");
    Sql("insert into bordero (cliente) values ('JOSE/JOSE LIMA')");
    Sql("update configferrolimbado set clientedefaultr='JOSE',clientedefaultp='JOSE'");
    const TSql nomes =
        "select (select group_concat(cliente order by recno) from recpag),(select cliente from hstconta),"
        "(select cliente from ocorreu),(select cliente from ocorreuhst),(select fantasia from contat),"
        "(select fantasia from cliente where id_cliente=2)";
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"fantasia", "ZE"}});
    robo.Nao("[JOSE] passa a se chamar [ZE]");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "fantasia");

    Sql("create trigger falha before update on contat for each row signal sqlstate '45000'");
    robo.Sim("passa a se chamar").Ok("Nada foi gravado").Sim("passa a se chamar");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas(nomes), "JOSE,JOSE,PADARIA SOL,JOSE,JOSE,JOSE,JOSE,JOSE,JOSE,JOSE,JOSE|JOSE|JOSE|JOSE|JOSE|JOSE");

    Sql("drop trigger falha");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas(nomes), "ZE,JOSE,PADARIA SOL,ZE,ZE,JOSE,JOSE,ZE,ZE,ZE,JOSE|ZE|ZE|ZE|ZE|ZE");
    EXPECT_EQ(Linhas("select cliente from bordero"), "ZE/JOSE LIMA");
    EXPECT_EQ(Linhas("select cliente from hstcobra"), "ZE");
    EXPECT_EQ(Linhas("select clientedefaultr,clientedefaultp from configferrolimbado"), "ZE|JOSE");
}

TEST_F(Cliente, ANameUnderWhichAProspectHasTitlesOrWorkIsNotTakenByARename) {
    Sql("insert into clipot (fantasia) values ('LUA')");
    Sql("insert into recpag (cliente,tipo) values ('LUA','2')");
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"fantasia", "lua"}});
    const auto recusado = [&] {
        robo.Sim("passa a se chamar [LUA]").Ok("[LUA] é um cliente potencial com títulos, visitas ou atividades");
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), "fantasia");
        EXPECT_EQ(Linhas("select fantasia from cliente where id_cliente=2"), "JOSE");
    };
    recusado();
    Sql("delete from recpag");
    Sql("insert into atendcli (cliente) values ('LUA')");
    recusado();
    Sql("delete from atendcli");
    robo.Sim("passa a se chamar");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select fantasia from cliente where id_cliente=2"), "LUA");
}

TEST_F(Cliente, ANewOneTypedOverTheOneOnShowDoesNotTakeItsPlaceUnasked) {
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"fantasia", "MERCADO LUA"}, {"cpf", "111.444.777-35"}});
    robo.Nao("[JOSE] passa a se chamar [MERCADO LUA]. Confirma ?\n\nPara cadastrar outro, responda Não");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Linhas("select fantasia,cpf from cliente where id_cliente=2"), "JOSE|52998224725");
    robo.Sim("descarta");
    Tecla(form, Qt::Key_Escape);
}

TEST_F(Cliente, ItsAgreementsFollowItsLegalNameAndKeepItFromBeingDeleted) {
    Sql("insert into bordero (cliente) values ('JOSE/JOSE LIMA')");
    TAberto<TCadastroCliente> form;
    PreencheCampos(form, {{"nome", "JOSE LIMA NETO"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select cliente from bordero"), "JOSE/JOSE LIMA NETO");
    robo.Sim("exclusão de [JOSE]").Ok("Impossível excluir");
    Clica(form, "Excluir");
}

TEST_F(Cliente, ItsAgreementsFollowItsNameThoughAnotherCompanyHasThatClientToo) {
    Sql("update cliente set empresa='MATRIZ' where fantasia='JOSE'");
    Sql("insert into cliente (fantasia,nome,empresa) values ('JOSE','JOSE LIMA','FILIAL')");
    Sql("insert into bordero (cliente,empresa) values ('JOSE/JOSE LIMA','MATRIZ'),('JOSE/JOSE LIMA','FILIAL')");
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"nome", "JOSE LIMA NETO"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select group_concat(distinct nome order by nome) from cliente join bordero using (empresa) where "
                     "bordero.cliente=concat(fantasia,'/',nome)"),
              "JOSE LIMA,JOSE LIMA NETO");
}

TEST_F(Cliente, ItsAgreementsWithACompanyThatHasNotRegisteredItFollowTheOldestRecord) {
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa) values (9,'JOSE','JOSE LIMA','FILIAL')");
    Sql("insert into bordero (cliente,empresa) values ('JOSE/JOSE LIMA','SUL')");
    for (const int id : {2, 9}) {
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = {"id_cliente=?", id}});
        AplicaRegras(ficha, RegrasDeCliente());
        ficha.Edita();
        ficha["nome"] = QString("JOSE %1").arg(id);
        ficha.Grava();
    }
    EXPECT_EQ(Linhas("select cliente from bordero"), "JOSE/JOSE 2");
}

TEST_F(Cliente, OneEnterGoesOnFromWhatWasChosenOnAListThatF3Opened) {
    Sql("insert into cidade (cidade) values ('CAMPINAS')");
    TAberto<TCadastroCliente> form("JOSE");
    auto* cidade = ControleDe<TCombo>(form, "cidade");
    Foco(cidade);
    Tecla(form, Qt::Key_F3);
    QTest::keyClicks(cidade->view(), "camp");
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    Digita(form, "sp\n13010000");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select cidade,uf,cep from cliente where id_cliente=2"), "CAMPINAS|SP|13010-000");
}

TEST_F(Cliente, ACityWhoseNameBeginsAnotherIsKeptAsTyped) {
    Sql("insert into cidade (cidade) values ('SANTOS DUMONT')");
    TAberto<TCadastroCliente> form("JOSE");
    Clica(form, "Alterar");
    for (const auto& [digitado, cidade] : TDigitados{{"sant", "SANTOS DUMONT"}, {"santos", "SANTOS"}}) {
        auto* campo = ControleDe<TCombo>(form, "cidade");
        Foco(campo);
        Digita(form, digitado + '\n');
        EXPECT_EQ(campo->Texto(), cidade);
        campo->showPopup();
        QTest::keyClicks(campo->view(), digitado);
        QTest::keyClick(campo->view(), Qt::Key_Return);
        EXPECT_EQ(campo->Texto(), cidade);
    }
}

TEST_F(Cliente, WhatWasChosenFollowsTheNameThatAnotherWorkstationGivesIt) {
    Sql("insert into formapag (ativo,usarvenda,descricao) values ('S','S','PIX')");
    Sql("insert into tipocli (tipo) values ('OURO')");
    Sql("insert into cidade (cidade) values ('ILHEUS')");
    TAberto<TCadastroCliente> form("JOSE");
    Clica(form, "Alterar");
    PreencheCampos(form, {{"formapagamento", "PIX"}, {"tipocli", "OURO"}, {"cidade", "ILHEUS"}, {"bairro", "CENTRO"}});
    Sql("update formapag set descricao='PIX LOJA' where descricao='PIX'");
    Sql("update cidade set cidade='ILHÉUS DA BAHIA' where cidade='ILHEUS'");
    Sql("update tipocli set tipo='PRATA' where tipo='OURO'");
    Clica(form, "Gravar");
    const TSql gravado = "select formapagamento,tipocli,cidade,bairro from cliente where fantasia='JOSE'";
    EXPECT_EQ(Linhas(gravado), "PIX LOJA|PRATA|ILHÉUS DA BAHIA|CENTRO");

    Clica(form, "Alterar");
    PreencheCampos(form, {{"uf", "AC"}, {"bairro", "SUL"}});
    Sql("delete from estado where codigo='AC'");
    robo.Ok("[AC] foi excluído da tabela");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "uf");
    Clica(form, "Cancelar");
}

TEST_F(Cliente, ABillingStreetNeedsTheRestOfItsAddress) {
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"enderecocob", "CAIXA POSTAL 9"}});
    for (const auto& [campo, texto] : TDigitados{{"cidadecob", "SALVADOR"}, {"ufcob", "BA"}, {"cepcob", "40020000"}}) {
        robo.Ok("o endereço de cobrança precisa");
        Clica(form, "Gravar");
        ASSERT_EQ(Focado(form), campo);
        Digita(form, texto);
    }
    Clica(form, "Gravar");
}

TEST_F(Cliente, OneInUseIsNotDeleted) {
    Sql("insert into hstconta (tipo,cliente) values ('4','JOSE')");
    Sql("insert into contat (fantasia,contato) values ('PADARIA SOL','MARIA')");
    TAberto<TCadastroCliente> form;
    robo.Sim("exclusão de [JOSE]").Ok("Impossível excluir").Sim("exclusão de [PADARIA SOL]");
    Clica(form, "Excluir");
    Tecla(form, Qt::Key_Down);
    Clica(form, "Excluir");
    EXPECT_EQ(Listados(form), QStringList{"JOSE"});
    EXPECT_EQ(Linhas("select count(*) from contat"), "0");
}

TEST_F(Cliente, TheQuestionBeforeADeletionHasTheNameThatAColleagueGaveHimMeanwhile) {
    TAberto<TCadastroCliente> form("JOSE");
    Sql("update cliente set fantasia='PADARIA LUA' where fantasia='JOSE'");
    robo.Nao("exclusão de [PADARIA LUA]");
    Clica(form, "Excluir");
}

TEST_F(Cliente, AnAnswerInFullSeeksNobodyElse) {
    Sql("insert into cliente (fantasia) values ('IMOVEIS LTDA'),('NOVA 1'),('NOVA 2')");
    const auto aperta = [](QWidget& janela, const QString& letra, quint64 momento) {
        QKeyEvent tecla(QEvent::KeyPress, letra.toUpper()[0].unicode(), Qt::NoModifier, letra);
        tecla.setTimestamp(momento);
        QCoreApplication::sendEvent(janela.focusWidget(), &tecla);
    };
    TAberto<TCadastroCliente> form;
    Digita(form, "nova");
    for (const auto& [resposta, ficam] : {std::pair(QString("não"), 2), {"sim", 1}}) {
        robo.Janela("exclusão de [NOVA 1]", [&](QWidget& pergunta) {
            EXPECT_TRUE(EsperaAte([&] {
                aperta(pergunta, resposta.left(1), 1000);
                return !pergunta.isVisible();
            }));
        });
        Clica(form, "Excluir");
        for (const int i : {1, 2}) aperta(form, resposta.mid(i, 1), 1000 + 100 * i);
        EXPECT_EQ(Listados(form).size(), ficam) << resposta.toStdString();
    }
    aperta(form, "i", 5000);
    EXPECT_EQ(Listados(form).first(), "IMOVEIS LTDA");
}

TEST_F(Cliente, NothingTypedIsLostWithoutAQuestionNorAnotherWorkstationsChange) {
    TAberto<TCadastroCliente> form("JOSE");
    PreencheCampos(form, {{"apelido", "ZECA\n"}});
    Sql("update cliente set limitecredito=500");
    // What is typed next, to search or for a new one, is not meant for the field.
    for (const auto tecla : {Qt::CTRL | Qt::Key_F, Qt::CTRL | Qt::Key_N, Qt::ALT | Qt::Key_I}) {
        robo.Ok("grave ou cancele");
        Tecla(form, tecla);
    }
    robo.Nao("descarta").Sim("deseja gravar");
    Tecla(form, Qt::Key_Escape);
    Clica(form, "Saída");
    EXPECT_FALSE(form.isVisible());
    EXPECT_EQ(Linhas("select apelido,limitecredito from cliente where id_cliente=2"), "ZECA|500");
}

TEST_F(Cliente, EnterWalksOnToTheNextPageAndContactsAreKept) {
    TAberto<TCadastroCliente> form("JOSE");
    Foco(ControleDe(form, "apelido"));
    Tecla(form, Qt::Key_Return);
    EXPECT_EQ(Focado(form), "formapagamento");
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    Tecla(form, Qt::ALT | Qt::Key_N);
    Digita(form, "Maria\nGerente");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Linhas("select fantasia,contato,cargo from contat"), "JOSE|Maria|Gerente");

    // One after another, without a new row for the second.
    Tecla(form, Qt::Key_Home);
    robo.Nao("[Maria] já foi gravado. Deseja trocá-lo por [Pedro]");
    Digita(form, "Pedro\n");
    EXPECT_EQ(Linhas("select fantasia,contato,cargo from contat"), "JOSE|Maria|Gerente");

    // Nor over one who was there before.
    form.close();
    TAberto<TCadastroCliente> depois("JOSE");
    Foco(ControleDe(depois, "contatos"));
    robo.Nao("o contato [Maria] passa a se chamar [Pedro]");
    Digita(depois, "Pedro\n");
    EXPECT_EQ(Linhas("select fantasia,contato,cargo from contat"), "JOSE|Maria|Gerente");
}

TEST_F(Cliente, AContactTypedBeforeTheClientIsSavedDoesNotReplaceHisName) {
    TAberto<TCadastroCliente> form;
    Tecla(form, Qt::CTRL | Qt::Key_N);
    Digita(form, "LUA\n");
    for (int i = 0; i < 3; ++i) Tecla(form, Qt::CTRL | Qt::Key_Tab);
    robo.Ok("grave ou cancele antes").Ok("grave ou cancele antes");
    Digita(form, "j\n");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Linhas("select fantasia from cliente order by recno desc limit 1"), "LUA");

    Clica(form, "Alterar");
    robo.Ok("grave ou cancele antes");
    Digita(form, "j");
}

TEST_F(Cliente, AClickOnTheNextOneBeforeThisOneIsSavedIsNotPassedOverInSilence) {
    TAberto<TCadastroCliente> form;
    Tecla(form, Qt::CTRL | Qt::Key_N);
    robo.Ok("grave ou cancele antes");
    const auto* lista = ControleDe<TListaBusca>(form);
    QTest::mouseClick(form.windowHandle(), Qt::LeftButton, {}, lista->mapTo(&form, lista->rect().center()));
}

TEST_F(Cliente, SeveralCanBeTypedInARowWithTheSameKeys) {
    TAberto<TCadastroCliente> form;
    for (const char* nome : {"ANA", "BIA"}) {
        Tecla(form, Qt::CTRL | Qt::Key_N);
        Digita(form, nome);
        Tecla(form, Qt::CTRL | Qt::Key_Tab);
        Digita(form, "\n500\n10");
        Tecla(form, Qt::CTRL | Qt::Key_S);
    }
    EXPECT_EQ(Linhas("select fantasia,limitecredito,vencimento from cliente where fantasia in ('ANA','BIA')"),
              "ANA|500|10;BIA|500|10");
}

TEST_F(Cliente, SeveralCanBeCorrectedInARowWithTheSameKeys) {
    TAberto<TCadastroCliente> form;
    for (const auto& [nome, limite] : {std::pair{"JOSE", "500"}, {"PADARIA", "500"}, {"PADARIA", "600"}}) {
        Tecla(form, Qt::CTRL | Qt::Key_F);
        Digita(form, nome + QString("\n"));
        Tecla(form, Qt::CTRL | Qt::Key_Tab);
        Digita(form, "\n" + QString(limite) + "\n10");
        Tecla(form, Qt::CTRL | Qt::Key_S);
    }
    EXPECT_EQ(Linhas("select fantasia,limitecredito,vencimento from cliente order by 1"),
              "JOSE|500|10;PADARIA SOL|600|10");
}

TEST_F(Cliente, WhatIsTypedOnAPageThatWasTurnedToReplacesTheFormerText) {
    Sql("update cliente set limitecredito=500,identidade='123' where fantasia='JOSE'");
    TAberto<TCadastroCliente> form("JOSE");
    Foco(ControleDe(form, "limitecredito"));
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    Digita(form, "45");
    Tecla(form, Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab);
    Digita(form, "600");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select limitecredito,identidade from cliente where fantasia='JOSE'"), "600|45");
}

TEST_F(Cliente, ContactsAreNotThoseOfAnotherCompanysClientOfThatName) {
    CriaFilial();
    Sql("insert into contat (fantasia,contato) values ('JOSE','ANTES')");
    IdentificaClientesDasAtividades();
    Sql("insert into cliente (id_cliente,empresa,fantasia,nome) values (9,'FILIAL','JOSE','JOSE SOUZA')");
    Sql("insert into contat (fantasia,contato) values ('JOSE','DE QUAL')");
    IdentificaClientesDasAtividades();
    Sql("insert into visiemp (apelido,descricao) values ('ANA','FILIAL')");
    MontaEmpresasVisiveis();
    EXPECT_EQ(Linhas({"select contato from contat where ?", Visiveis("contat")}), "DE QUAL");
    {
        TAberto<TCadastroCliente> form("JOSE");
        auto* paginas = ControleDe<QTabWidget>(form);
        paginas->setCurrentIndex(3);
        Clica(form, "Novo contato");
        Digita(form, "Maria\n");
        Tecla(form, Qt::CTRL | Qt::Key_F);
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form, "contatos"), "contato"), QStringList({"DE QUAL", "Maria"}));
        paginas->setCurrentIndex(0);
        PreencheCampos(form, {{"fantasia", "ZE"}});
        robo.Sim("passa a se chamar");
        Clica(form, "Gravar");
    }
    EXPECT_EQ(Linhas("select fantasia,contato,id_cliente from contat order by recno"),
              "JOSE|ANTES|2;JOSE|DE QUAL|;ZE|Maria|9");
}

TEST_F(Cliente, ALongListLeavesTheRecordItsRoomOnASmallScreen) {
    TAberto<TCadastroCliente> form;
    auto* lista = ControleDe<TListaBusca>(form);
    const int largura = lista->minimumSizeHint().width();
    Sql("insert into cliente (fantasia) select concat('SOL ',seq) from seq_1_to_200");
    lista->Atualiza();
    QCoreApplication::processEvents();
    EXPECT_EQ(lista->minimumSizeHint().width(), largura);
}

TEST_F(Cliente, OpenedOnAnUnknownNameItAddsItAndCloses) {
    CriaFilial();
    robo.Janela("Inclusão de Clientes", [](QWidget& form) {
        Clica(form, "Gravar");
        EXPECT_FALSE(form.isVisible());
    });
    TCadastroCliente::EditarCliente({"Bar do Porto", "FILIAL"});
    EXPECT_EQ(Linhas("select fantasia,empresa from cliente where id_cliente=8"), "BAR DO PORTO|FILIAL");
}

TEST_F(Cliente, RightsLimitWhatIsSeenAndDone) {
    for (const char* chave : {"aeiincluircliente", "aeialterarcliente", "aeiexcluircliente", "cliveroutrovendedor"}) {
        DefineDireito(chave, false);
    }
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("insert into empresa (descricao,ativo) values ('FECHADA','N')");
    CriaFilial();
    Sql("insert into cliente (fantasia,empresa,vendedor) values ('DE ANA','MATRIZ','ANA SOUZA'),"
        "('DE BETO','MATRIZ','BETO'),('DA FILIAL','FILIAL',''),('DA FECHADA','FECHADA','')");
    TAberto<TCadastroCliente> form;
    EXPECT_EQ(Listados(form), QStringList({"DE ANA", "JOSE", "PADARIA SOL"}));
    for (const char* botao : {"Incluir", "Alterar", "Excluir"})
        EXPECT_FALSE(BotaoDe(form, botao)->isEnabled()) << botao;
    PreencheCampos(form, {{"fantasia", "OUTRO"}});
    EXPECT_EQ(TextoDoControle(ControleDe(form, "fantasia")), "DE ANA");
    robo.Ok("não tem direito de incluir").Ok("não tem direito de incluir");
    Tecla(form, Qt::CTRL | Qt::Key_N);
    Tecla(form, Qt::Key_Insert);

    robo.Ok("não tem direito de ver").Ok("não tem direito de incluir");
    EXPECT_THROW(TCadastroCliente::EditarCliente({"DE BETO"}), TAborto);
    EXPECT_THROW(TCadastroCliente::EditarCliente({"NOVO"}), TAborto);
}

TEST_F(Cliente, ASellerCanBeTypedAsSoonAsTheyAreRegisteredInAnotherWindowOrAtAnotherWorkstation) {
    Sql("insert into vendedor (id_vendedor,nome,apelido) values (9,'BRUNO LIMA','BRUNO')");
    for (const bool outraJanela : {true, false}) {
        Sql("delete from vendedor where id_vendedor=10");
        Sql("update cliente set vendedor='' where id_cliente=7");
        TAberto<TCadastroCliente> form("PADARIA SOL");
        Foco(form.findChild<QWidget*>("vendedor"));
        if (outraJanela) {
            TForm vendedores("Vendedores", "Vendedores");
            Ativa(vendedores);
        }
        Sql("insert into vendedor (id_vendedor,nome,apelido) values (10,'BRUNA REIS','BRUNA')");
        Ativa(form);
        Digita(form, "bruna");
        Clica(form, "Gravar");
        EXPECT_EQ(Valor("select vendedor from cliente where id_cliente=7"), "BRUNA REIS") << outraJanela;
    }
}

TEST_F(Cliente, GoesToASellerWhoseClientsTheUserDoesNotSeeOnlyWhenThatIsConfirmed) {
    DefineDireito("cliveroutrovendedor", false);
    Sql("insert into vendedor (id_vendedor,nome,apelido) values (9,'BETO LIMA','BETO')");
    TAberto<TCadastroCliente> form("PADARIA SOL");
    PreencheCampos(form, {{"vendedor", "BETO LIMA"}});
    robo.Nao("[PADARIA SOL] passa a [BETO LIMA], e você deixa de vê-lo");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "vendedor");
    EXPECT_EQ(Valor("select coalesce(vendedor,'') from cliente where id_cliente=7"), "");
    robo.Sim("deixa de vê-lo");
    Clica(form, "Gravar");
    EXPECT_EQ(Valor("select vendedor from cliente where id_cliente=7"), "BETO LIMA");
}

TEST_F(Cliente, OneThatLeftTheUsersCompaniesMeanwhileIsNeitherShownNorTouched) {
    CriaFilial();
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    TAberto<TCadastroCliente> form("PADARIA SOL");
    PreencheCampos(form, {{"apelido", "X"}});
    const TSql sai = "update cliente set empresa='FILIAL' where fantasia='PADARIA SOL'";
    Sql(sai);
    robo.Ok("não tem direito a ver");
    Clica(form, "Gravar");
    Clica(form, "Cancelar");
    QCoreApplication::processEvents();
    EXPECT_EQ(Listados(form), QStringList{"JOSE"});

    Sql("update cliente set empresa='MATRIZ'");
    TAberto<TCadastroCliente> deNovo("PADARIA SOL");
    Sql(sai);
    robo.Sim("exclusão de [PADARIA SOL]").Ok("não tem direito a ver");
    Clica(deNovo, "Excluir");
    QCoreApplication::processEvents();
    EXPECT_EQ(Listados(deNovo), QStringList{"JOSE"});
    EXPECT_EQ(Linhas("select fantasia,coalesce(apelido,'') from cliente where id_cliente=7"), "PADARIA SOL|");

    Sql("update cliente set empresa='MATRIZ'");
    TAberto<TCadastroCliente> outro;
    Sql("update cliente set empresa='FILIAL'");
    Tecla(outro, Qt::Key_Down);
    EXPECT_EQ(TextoDoControle(ControleDe(outro, "nome")), "");
}

TEST_F(Cliente, ThoseOfACompanyTakenFromTheUserLeaveTheScreenWhenNoQuestionIsOpen) {
    CriaFilial();
    Sql("update cliente set empresa='FILIAL' where fantasia='JOSE'");
    TAberto<TCadastroCliente> form;
    robo.Janela("exclusão de [JOSE]", [](QWidget& pergunta) {
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        AtualizaAlcance();
        QCoreApplication::processEvents();
        Clica(pergunta, "Sim");
    });
    robo.Ok("não tem direito a ver");
    Clica(form, "Excluir");
    EXPECT_EQ(Listados(form), QStringList{"PADARIA SOL"});
    EXPECT_EQ(TextoDoControle(ControleDe(form, "nome")), "SOL LTDA");
    EXPECT_EQ(Linhas("select fantasia from cliente order by 1"), "JOSE;PADARIA SOL");

    // An edit keeps its own record until it ends, and those of other windows keep none.
    TDataset dados;
    dados.Acrescenta("texto");
    dados.AbreEmMemoria();
    TForm outra("Outra");
    outra.Monta({new TEdit(dados, "texto")});
    Ativa(outra);
    dados.Inclui();
    const auto segue = [] {
        AtualizaAlcance();
        QCoreApplication::processEvents();
    };
    for (const bool editado : {false, true}) {
        Sql("delete from visiemp");
        segue();
        EXPECT_EQ(Listados(form), QStringList({"JOSE", "PADARIA SOL"}));
        Ativa(form);
        Tecla(form, Qt::Key_Up);
        if (editado) Clica(form, "Alterar");
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        segue();
        EXPECT_EQ(TextoDoControle(ControleDe(form, "nome")), editado ? "JOSE LIMA" : "SOL LTDA");
        if (editado) Clica(form, "Cancelar");
        EXPECT_EQ(Listados(form), QStringList{"PADARIA SOL"});
    }
}

TEST_F(Cliente, ALookupKeepsItsRowWhenACompanyIsTakenFromTheUser) {
    CriaFilial();
    Sql("update cliente set empresa='FILIAL' where fantasia='JOSE'");
    Sql("insert into cliente (fantasia,empresa) values ('SUL','MATRIZ')");
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) {
        Foco(janela.DbgF3);
        janela.Query.VaiPara(2);
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        AtualizaAlcance();
        QCoreApplication::processEvents();
        EXPECT_EQ(janela.Query.Total(), 2);
        Tecla(janela, Qt::Key_Return);
    });
    EXPECT_EQ(AjudaF3({.Titulo = "Clientes", .Tabela = "cliente", .Colunas = {{"fantasia"}}}), "SUL");
}

}  // namespace
}  // namespace torvic
