#include <sys/socket.h>
#include <sys/un.h>

#include <QDir>
#include <QScrollBar>

#include "common/dialogs/f3_janela.h"
#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "finance/vinculos/documentos_avulsos.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/guarda.h"
#include "platform/widgets/painel.h"
#include "reports/textos.h"
#include "support/financeiro/contas.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;
using testing::Truly;

class Edicao : public TTesteDeContas {
protected:
    static void Digita(TCprContas& form, const QString& campo, const QString& texto) {
        PreencheCelula(&form.Grade(), campo, texto + "\n");
    }
    static TTitulo Paga(TTitulo titulo = {}) {
        if (titulo.Tipo == Nenhum) titulo.Tipo = Recebido;
        titulo.DataPagamento = HojeDoTeste;
        titulo.ValorReal = 100;
        return Lanca(titulo);
    }
};

TEST_F(Edicao, ANewTitleGetsItsDefaultsNumberIdAndLogRow) {
    DefineInterruptor("NumeracaoAutomatica");
    Sql("insert into hstconta (id_recpag) values (55)");
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    Sql("update configferrolimbado set ContaClienteDefaultR='CAIXA',HistoricoDefaultR='Mensalidade',"
        "CustoPrincipalDefaultR='RECEITAS'");
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    TCprContas& form = Abre();

    Tecla(form, Qt::Key_Insert);
    Tecla(form, Qt::Key_Return);
    Tecla(form, Qt::Key_F3);
    Digita(form, "datavencimento", "20032024");
    Digita(form, "valorprevisto", "100");
    Tecla(form, Qt::ALT | Qt::Key_S);

    EXPECT_EQ(
        Valor("select concat_ws('|',documento,cliente,tipo,conciliado,valororiginal,datacompetencia,id_recpag,"
              "clienteconta,custoprincipal,custosecundario,convert(historico using latin1),operador) from recpag"),
        QString("DC-00000001/a0|ACME|2|NÃO|100.0000|2024-03-20|56|CAIXA|RECEITAS||Mensalidade|ANA"));
    EXPECT_EQ(LinhasDoLog("Inclusão de Financeiro").size(), 1);
    EXPECT_EQ(form.windowTitle(), "Contas a Receber => 1 Eventos ( R$ 100,00 )");
    EXPECT_EQ(form.Status()->Estado(), "Gravado");
}

TEST_F(Edicao, AHistoryThatRepeatsTheCentreOrTheChartAccountFollowsItUntilItIsTyped) {
    for (const auto& [padrao, campo] : {std::pair{"PRINCIPAL", "custoprincipal"}, {"SECUNDARIO", "custosecundario"}}) {
        Sql({"update configferrolimbado set HistoricoDefaultR=?", padrao});
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        const TCampo& historico = form.RecPag()["historico"];
        for (const char* nome : {"VENDAS", "OFICINA"}) {
            form.RecPag()[campo] = nome;
            EXPECT_EQ(historico.Texto(), nome);
        }
        form.RecPag()["historico"] = "Conserto";
        form.RecPag()[campo] = "VENDAS";
        EXPECT_EQ(historico.Texto(), "Conserto");
    }
}

TEST_F(Edicao, AStoredHistoryFollowsTheCentreThatItRepeatsUnlessItMayOnlyBeAddedTo) {
    Sql("update configferrolimbado set HistoricoDefaultR='PRINCIPAL'");
    for (const bool soAcrescenta : {false, true}) {
        DefineInterruptor("financeirohistoricoincremental", soAcrescenta);
        for (const auto& [historico, depois] : {std::pair{"VENDAS", "ALUGUEL"}, {"Conserto", "Conserto"}, {"", ""}}) {
            Sql("delete from recpag where recno>0");
            Lanca({.CustoPrincipal = "VENDAS", .Historico = historico});
            TCprContas& form = Abre();
            form.RecPag().Edita();
            for (const char* centro : {"OFICINA", "ALUGUEL"}) form.RecPag()["custoprincipal"] = centro;
            EXPECT_EQ(form.RecPag()["historico"].Texto(), soAcrescenta ? historico : depois);
        }
    }
}

TEST_F(Edicao, ANewTitleIsProposedAnAccountOfItsCompanyThoughTheSettingsNameAnotherOnes) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values "
        "('COBRANCA','FILIAL','SUL'),('BB','MATRIZ','SETE')");
    // Its own of that name was closed.
    Sql("insert into conta (clienteconta,empresa,ativa) values ('COBRANCA','MATRIZ','N')");
    Sql("update configferrolimbado set ContaClienteDefaultR='COBRANCA'");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    const TCampo& conta = form.RecPag()["clienteconta"];
    EXPECT_EQ(conta.Texto(), "BB");
    form.RecPag()["empresa"] = "FILIAL";
    EXPECT_EQ(conta.Texto(), "COBRANCA") << "its client was found to be that one's";
    form.RecPag()["clienteconta"] = "CAIXA";
    form.RecPag()["empresa"] = "MATRIZ";
    EXPECT_EQ(conta.Texto(), "CAIXA");
}

TEST_F(Edicao, AnAccountWithoutACompanyIsThatOnesWhoseCnpjItsPayeeHas) {
    Sql("update empresa set cnpj=if(descricao='MATRIZ','11222333000181','12345678000195')");
    Sql("insert into conta (clienteconta,nomecedente,cpfcnpj) values ('BB','SETE','11.222.333/0001-81'),"
        "('ITAU','SUL','12.345.678/0001-95'),('DO GRUPO','SETE','')");
    for (const auto& [padrao, daMatriz, daFilial] :
         {std::tuple{"BB", "BB", "ITAU"}, {"ITAU", "BB", "ITAU"}, {"DO GRUPO", "DO GRUPO", "DO GRUPO"}}) {
        Sql({"update configferrolimbado set ContaClienteDefaultR=?", padrao});
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), daMatriz);
        form.RecPag()["empresa"] = "FILIAL";
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), daFilial);
    }
}

TEST_F(Edicao, NoTitleTakesTheAccountOfTheCompanyThatItLeavesAlongUnlessItWasPaidThere) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('BB','MATRIZ','SETE'),('ITAU','FILIAL','SUL'),"
        "('BB 2','MATRIZ','SETE'),('GAVETA','MATRIZ','')");
    Sql("update conta set clienteconta='BALCAO' where clienteconta='CAIXA' and empresa='FILIAL'");
    Sql("update configferrolimbado set ContaClienteDefaultR='BB'");
    const auto lanca = [](const char* documento, const char* conta, const char* numero = "", const char* forma = "") {
        return Lanca(
            {.Documento = documento, .FormaPagamento = forma, .ClienteConta = conta, .NumeroDocumento = numero});
    };
    lanca("proposed", "BB");
    lanca("chosen", "BB 2");
    lanca("cash", "GAVETA");
    lanca("of none", "CAIXA");
    lanca("by cheque", "BB", "850012", "CHEQUE");
    // A return finds the title of a slip from another program only by its account.
    lanca("slip from elsewhere", "BB", "77");
    for (const auto& [documento, forma] : {std::pair{"own cheque", "CHEQUE"}, {"supplier's slip", "BOLETO"}}) {
        Lanca({.Tipo = Pagar,
               .Documento = documento,
               .FormaPagamento = forma,
               .ClienteConta = "BB",
               .NumeroDocumento = "850013"});
    }
    const TTitulo emitido = lanca("slip from here", "BB", "101");
    Sql({"insert into fatotitulo (id_titulo,fato,numero) values (?,'E','101')", emitido.Identidade});
    Lanca({.Tipo = Recebido, .Documento = "paid", .DataPagamento = HojeDoTeste, .ValorReal = 1, .ClienteConta = "BB"});
    const std::tuple<TTipoTitulo, const char*, const char*> casos[] = {
        {Receber, "proposed", "ITAU"},       {Receber, "chosen", "ITAU"},    {Receber, "cash", "BALCAO"},
        {Receber, "of none", "CAIXA"},       {Receber, "by cheque", "ITAU"}, {Receber, "slip from elsewhere", "BB"},
        {Receber, "slip from here", "ITAU"}, {Recebido, "paid", "BB"},       {Pagar, "own cheque", "BB"},
        {Pagar, "supplier's slip", "ITAU"}};
    for (const auto& [tipo, documento, conta] : casos) {
        TCprContas& form = Abre(tipo);
        Escolhe(form, "documento", documento);
        const QString antes = form.RecPag()["clienteconta"].Texto();
        for (const char* vez : {"first", "after Esc"}) {
            form.RecPag().Edita();
            form.RecPag()["empresa"] = "FILIAL";
            EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), conta) << documento << ", " << vez;
            form.RecPag()["empresa"] = "MATRIZ";
            EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), antes) << documento << ", " << vez;
            form.RecPag().Cancela();
        }
    }
}

TEST_F(Edicao, ASalaryEnteredAsPaidStaysInTheAccountThatPaidItThoughItIsAnotherCompanys) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('BB','MATRIZ','SETE'),('ITAU','FILIAL','SUL')");
    Sql("insert into vendedor (nome,empresa) values ('LEO','FILIAL')");
    MostraFilial();
    TCprContas& form = Abre(Pago);
    Tecla(form, Qt::Key_Insert);
    for (const auto& [campo, texto] :
         {std::pair{"cliente", "LEO"}, {"clienteconta", "BB"}, {"valorprevisto", "900"}, {"valorreal", "900"}})
        form.RecPag()[campo].Digita(texto);
    robo.Sim("diferente do que a do Funcionário(a) [FILIAL]");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("empresa,clienteconta"), QStringList("FILIAL|BB"));
}

TEST_F(Edicao, ACompanyWhoseAccountIssuesNoSlipsPaysByItAndBillsByTheOneThatDoes) {
    Sql("insert into conta (clienteconta,empresa,nomebanco,nomecedente) values ('COBRANCA','FILIAL','ITAU','SUL'),"
        "('BB','MATRIZ','BB','')");
    Sql("update configferrolimbado set ContaClienteDefaultR='COBRANCA',ContaClienteDefaultP='COBRANCA'");
    for (const auto& [tipo, conta] : {std::pair{TTipoTitulo::Receber, "COBRANCA"}, {TTipoTitulo::Pagar, "BB"}}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), conta);
    }
}

TEST_F(Edicao, TheNextClientIsNotTypedOverTheTitleJustSaved) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ'),('GAMA','MATRIZ')");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    form.Foca("tipolancamento");
    Tecla(form, Qt::Key_Return);

    robo.Nao("[ACME] já foi gravado");
    torvic::Digita(form, "BETA\n");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    Tecla(form, Qt::Key_Insert);
    Digita(form, "cliente", "BETA");
    Digita(form, "valorprevisto", "50");
    Tecla(form, Qt::ALT | Qt::Key_S);
    // A slip that is noticed at once is corrected there.
    robo.Sim("[BETA] já foi gravado");
    Digita(form, "cliente", "GAMA");
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_THAT(ColunasDosTitulos("cliente,valorprevisto"), ElementsAre("ACME|100", "GAMA|50"));
}

TEST_F(Edicao, TheNextTitleOfTheSameClientIsNotTypedOverTheOneJustSaved) {
    TCprContas& form = Abre();
    const auto inclui = [&](const QString& documento) {
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "ACME";
        Digita(form, "documento", documento);
        Digita(form, "valorprevisto", "100");
        form.Foca("tipolancamento");
        Tecla(form, Qt::Key_Return);
    };
    inclui("T7");
    robo.Ok("já é de [ACME]. Para incluir outro, tecle Insert").Nao("[T7] já foi gravado. Deseja trocá-lo por [T8]");
    torvic::Digita(form, "ACME\nT8\n");
    inclui("T8");
    EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("T7", "T8"));

    DefineInterruptor("NumeracaoAutomatica");
    TCprContas& numerada = Abre();
    Tecla(numerada, Qt::Key_Insert);
    numerada.RecPag()["cliente"] = "ACME";
    Digita(numerada, "valorprevisto", "90");
    Tecla(numerada, Qt::ALT | Qt::Key_S);
    robo.Nao("[15/03/2024] já foi gravado. Deseja trocá-lo por [20/03/2024]");
    Digita(numerada, "datavencimento", "20032024");
}

TEST_F(Edicao, APaperTypedTwiceIsAskedAboutWhereNoNumberTells) {
    for (const bool numera : {false, true}) {
        Sql("delete from recpag");
        DefineInterruptor("NumeracaoAutomatica", numera);
        TCprContas& form = Abre();
        const auto digita = [&] {
            Tecla(form, Qt::Key_Insert);
            form.RecPag()["cliente"] = "ACME";
            Digita(form, "valorprevisto", "100");
            Clica(form, "Salvar");
        };
        digita();
        robo.Nao("[ACME] já tem um lançamento em aberto de R$ 100,00 com vencimento em 15/03/2024");
        digita();
        EXPECT_EQ(Valor("select count(*) from recpag"), "1");
        Digita(form, "nf", "12");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select count(*) from recpag"), "2");
    }
}

TEST_F(Edicao, ANameTypedToFindItsTitlesDoesNotTakeThoseOfTheClientOnShow) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    Lanca();
    TCprContas& form = Abre();
    robo.Nao("é de [ACME]. Deseja passá-lo a [beta]");
    torvic::Digita(form, "beta\n");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    robo.Ok("já é de [ACME]");
    torvic::Digita(form, "acme\n");
    robo.Sim("é de [ACME]. Deseja passá-lo a [BETA]");
    Digita(form, "cliente", "BETA");
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(Valor("select cliente from recpag"), "BETA");
}

TEST_F(Edicao, ANewTitleLeftUnsavedOvernightIsNotBornLate) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    FixaRelogio(HojeDoTeste + 1);
    robo.Ok("era de 15/03/2024 e passou a ser hoje");
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws('|',datadocumento,datavencimento,datacompetencia) from recpag"),
              "2024-03-16|2024-03-16|2024-03-16");

    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    robo.Janela("já tem um lançamento em aberto",
                [](QWidget& pergunta) {
                    FixaRelogio(HojeDoTeste + 3);
                    Clica(pergunta, "Sim");
                })
        .Ok("era de 16/03/2024 e passou a ser hoje");
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select max(datavencimento) from recpag"), "18/03/2024");
}

TEST_F(Edicao, OneEnteredAmongThePaidIsNotOwedUnasked) {
    for (const auto& [tipo, parte, vai] :
         {std::tuple{Pago, "FORNEC", "Contas a Pagar"}, {Recebido, "ACME", "Contas a Receber"}}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "OUTRO";
        form.RecPag()["clienteconta"] = "CAIXA";
        Digita(form, "valorprevisto", "100");
        robo.Nao("não Encontrado. Deseja Criar").Ok("não Cadastrado");
        Clica(form, "Salvar");
        form.RecPag()["cliente"] = parte;
        robo.Nao(QString("falta o Pagamento deste lançamento. Sem ele, vai para ") + vai);
        Clica(form, "Salvar");
        EXPECT_TRUE(form.Grade().NaColuna("datapagamento"));
        Digita(form, "datapagamento", "14032024");
        Clica(form, "Salvar");
    }
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal"), ElementsAre("3|100", "4|100"));
}

TEST_F(Edicao, OneEnteredAmongTheLostIsOwedUnlessItIsLostToo) {
    TCprContas& form = Abre(Perdido);
    for (const bool perdido : {false, true}) {
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "ACME";
        Digita(form, "valorprevisto", "100");
        perdido ? robo.Sim("já está perdido") : robo.Nao("já está perdido");
        Clica(form, "Salvar");
    }
    EXPECT_THAT(ColunasDosTitulos("tipo"), ElementsAre("2", "8"));
}

TEST_F(Edicao, ADayTypedInTheColumnOfValuesIsNoValueUnasked) {
    Lanca();
    TCprContas& form = Abre();
    // Also with something else to save, what was typed is gone, and the cursor still there.
    for (const char* dia : {"0504", "050424", "05042024"}) {
        robo.Nao("R$ " + Formatada(QString(dia).toInt()) + ", parece a data 05/04/2024");
        Digita(form, "valorprevisto", dia);
        EXPECT_EQ(TextosDaColuna(&form.Grade(), "valorprevisto"), QStringList{"100,00"});
        Digita(form, "documento", "7");
    }
    // No day, or none near today.
    for (const char* valor : {"2203,50", "1500", "1210", "22032025", "220"}) Digita(form, "valorprevisto", valor);
    robo.Sim("R$ 2.203,00, parece a data");
    Digita(form, "valorprevisto", "2203");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "2203");
}

TEST_F(Edicao, ANewTitleDoesNotTakeANameChangedAfterItsChecks) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    robo.Ok("nome da empresa não cadastrado");
    Clica(form, "Salvar");
    Sql("update empresa set descricao='MATRIZ' where descricao='SEDE'");
    {
        // As while one of the questions is open.
        const auto renomeia = form.RecPag().AntesDeGravar.Inscreve(
            [] { Sql("update cliente set fantasia='APEX' where fantasia='ACME'"); });
        robo.Ok("[ACME] não consta mais");
        Clica(form, "Salvar");
    }
    form.RecPag()["cliente"] = "APEX";
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(cliente) from recpag"), "APEX");
}

/// Else the clerk was asked to register the client again, and could not enter the payment.
TEST_F(Edicao, ATitleOnShowFollowsTheNamesThatAnotherWorkstationChanged) {
    Lanca({.Cliente = "ACME", .FormaPagamento = "VISA", .ClienteConta = "CAIXA"});
    TCprContas& form = AbreNoPrimeiro();
    Sql("update cliente set fantasia='APEX' where fantasia='ACME'");
    Sql("update conta set clienteconta='COFRE' where clienteconta='CAIXA'");
    Sql("update formapag set descricao='CIELO' where descricao='VISA'");
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    Sql("update cliente set empresa='SEDE'");
    Sql("update recpag set cliente='APEX',clienteconta='COFRE',formapagamento='CIELO',empresa='SEDE'");
    Sql("insert into renome (campo,antigo,novo,momento) values ('cliente','ACME','APEX',now()),"
        "('empresa','MATRIZ','SEDE',now())");
    form.RecPag().Edita();
    form.RecPag()["datapagamento"] = HojeDoTeste;
    form.RecPag()["valorreal"] = 100;
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws(' ',valorreal,cliente,clienteconta,formapagamento,empresa) from recpag"),
              "100.0000 APEX COFRE CIELO SEDE");
    EXPECT_EQ(form.TituloAtual().Cliente, "APEX");
}

TEST_F(Edicao, ATitleForSomebodyOfAHiddenCompanyKeepsItsOwn) {
    Sql("insert into empresa (descricao,ativo) values ('SUL','S')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ'),('ANA','SUL')");
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL')");
    // He also sells to that company, whose suppliers are kept from the user.
    Sql("insert into fornec (fantasia,empresa) values ('JOSE','FILIAL')");
    MontaEmpresasVisiveis();
    TCprContas& form = Abre(Pagar);
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["empresa"] = "SUL";
    form.Foca("cliente");
    robo.Janela("Relação de Funcionários", [](QWidget& janela) { torvic::Digita(janela, "JOSE\n"); });
    Tecla(form, Qt::Key_F4);
    Digita(form, "valorprevisto", "100");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "SUL JOSE");
}

TEST_F(Edicao, ATitleGoesToNoNamesakeWhoIsHiddenFromTheUser) {
    Sql("update cliente set vendedor='RUI LIMA' where empresa='MATRIZ'");
    DefineDireito("cliveroutrovendedor", false);
    MostraFilial();
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    robo.Ok("é de outra empresa ou de outro vendedor");
    Clica(form, "Salvar");
    form.RecPag()["empresa"] = "FILIAL";
    Clica(form, "Salvar");
    form.RecPag().Edita();
    form.RecPag()["empresa"] = "MATRIZ";
    robo.Ok("é de outra empresa ou de outro vendedor");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "FILIAL ACME");
    form.RecPag().Cancela();
}

TEST_F(Edicao, WhatIsTypedAfterChoosingTheClientIsTheDocumentWithOrWithoutAnEnterBetween) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    TCprContas& form = Abre();
    // The name may have been typed out before it was looked up.
    for (const auto& [nome, digitado] : {std::pair{"", "1001\n"}, {"", "\n1001\n"}, {"ACME", "1001\n"}}) {
        Tecla(form, Qt::Key_Insert);
        Tecla(form, Qt::Key_Return);
        torvic::Digita(form, nome);
        Tecla(form, Qt::Key_F3);
        torvic::Digita(form, digitado);
        EXPECT_EQ(form.TituloAtual().Cliente + ' ' + form.TituloAtual().Documento, "ACME 1001");
        EXPECT_TRUE(form.Grade().NaColuna("datadocumento"));
        form.RecPag().Cancela();
    }
}

TEST_F(Edicao, TheLetterThatOpenedTheListSettlesItsFirstTitleOnlyWithAYes) {
    Lanca({.Documento = "1"});
    Lanca({.Documento = "2"});
    TCprContas& form = Abre();
    robo.Nao("documento [1]");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "0");
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "2");
}

TEST_F(Edicao, TheSameLetterOrClickAgainSettlesTheTitleThatFollowsOnlyWithAYes) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    for (const Qt::Key letra : {Qt::Key_R, Qt::Key_C}) {
        Tecla(form, Qt::ALT | letra);
        robo.Nao("Confirma a baixa");
        Tecla(form, Qt::ALT | letra);
        Tecla(form, Qt::Key_Up);
    }
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "2");

    for (const char* documento : {"4", "5"}) Lanca({.Documento = documento});
    form.Recarrega();
    ClicaCelula(&form.Grade(), 0, "cliente");
    Clica(form, "Realizado");
    for (const char* botao : {"Realizado", "Conciliado"}) {
        robo.Nao("Confirma a baixa");
        Clica(form, botao);
    }
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "3");
}

TEST_F(Edicao, TheTitleAtHandStaysThereWhoeverSettledItUntilTheNextFilter) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    BaixaTitulo(form.TituloAtual(), HojeDoTeste, 70);
    form.Recarrega();
    // A commission, a clone or a receipt that follows is for it.
    EXPECT_EQ(form.TituloAtual().Documento, "2");
    robo.Ok("já foi pago: 70,00");
    Tecla(form, Qt::ALT | Qt::Key_R);
    Tecla(form, Qt::Key_Down);
    form.Recarrega();
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "documento"), (QStringList{"1", "3"}));

    BaixaTitulo(form.TituloAtual(), HojeDoTeste, 70);
    form.Recarrega();
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where documento='3'");
    robo.Ok("recarregue a lista");
    Tecla(form, Qt::ALT | Qt::Key_R);
    QCoreApplication::processEvents();
    EXPECT_FALSE(form.TituloAtual().Pago()) << "whoever entered it has taken it back";
}

TEST_F(Edicao, NothingIsPaidUnaskedIntoAnAccountThatWasClosed) {
    Lanca();
    Sql("update conta set ativa='N' where clienteconta='CAIXA'");
    TCprContas& form = AbreNoPrimeiro();
    robo.Nao("a conta [CAIXA] está inativa. O pagamento foi nela ?");
    Clica(form, "Realizado");
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "0");
    robo.Sim("está inativa");
    Clica(form, "Realizado");
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "1");
}

TEST_F(Edicao, ATitleThatTookThePlaceOfTheChosenOneIsSettledOnlyWithAYes) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    Sql("delete from recpag where documento='2'");
    form.Recarrega();
    robo.Nao("documento [3]");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "0");

    // One that the same click has saved is the one meant.
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["clienteconta"] = "CAIXA";
    Digita(form, "valorprevisto", "90");
    Clica(form, "Atualizar");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "1");
}

TEST_F(Edicao, NothingButTheUserChoosesTheTitleThatIsSettledUnasked) {
    Sql("insert into cliente (fantasia,empresa) values ('ACRE','MATRIZ')");
    MostraFilial();
    for (const char* cliente : {"ACME", "ACRE", "ACME", "ACRE"}) Lanca({.Cliente = cliente});
    Lanca({.Empresa = "FILIAL", .Cliente = "ACME"});
    for (int i = 0; i < 2; ++i) Lanca({.Cliente = "ACME", .DataVencimento = HojeDoTeste + 30});
    const auto filtra = [](TCprContas& form, const char* campo, const QString& texto) {
        Clica(form, "Filtro");
        Preenche(ControleDe(form, campo), texto);
        Clica(form, "Filtrar");
    };
    const std::pair<const char*, std::function<void(TCprContas&)>> gestos[] = {
        {"refresh", [](TCprContas& form) { form.Recarrega(); }},
        {"sort", [](TCprContas& form) { ClicaTitulo(&form.Grade(), "documento"); }},
        {"group", [](TCprContas& form) { Clica(form, "Agrupar"); }},
        {"save", [](TCprContas& form) { Clica(form, "Salvar"); }},
        {"no new title",
         [](TCprContas& form) {
             ClicaCelula(&form.Grade(), 0, "cliente");
             Tecla(form, Qt::Key_Insert);
             Clica(form, "Cancelar");
         }},
        {"delete",
         [](TCprContas& form) {
             ClicaCelula(&form.Grade(), 0, "cliente");
             Clica(form, "Excluir");
         }},
        {"type",
         [](TCprContas& form) {
             for (const char* tipo : {"4", "2"}) {
                 ControleDe<TCombo>(form, "CbTipoConta")->DefineTexto(tipo);
                 ControleDe<TCombo>(form, "CbTipoConta")->AoAlterar();
             }
         }},
        {"due date", [&](TCprContas& form) { filtra(form, "InicioPrevisto", Texto(HojeDoTeste)); }},
        {"due date of one client's",
         [&](TCprContas& form) { filtra(form, "InicioPrevisto", Texto(HojeDoTeste + 30)); }},
        {"part of a name", [&](TCprContas& form) { filtra(form, "ClienteFilter", "AC"); }},
        {"namesakes", [&](TCprContas& form) { filtra(form, "ClienteFilter", "ACME"); }},
    };
    for (const auto& [gesto, faz] : gestos) {
        SCOPED_TRACE(gesto);
        TCprContas& form = Abre();
        faz(form);
        robo.Nao("Confirma a baixa").Nao("Confirma a baixa");
        Clica(form, "Realizado");
        PreencheCelula(&form.Grade(), "datapagamento", "15032024\n");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "0");
        EXPECT_FALSE(form.RecPag().EmEdicao()) << "or whoever clicks on the right one is asked about this one again";
        Sql("update recpag set tipo='2',datapagamento=null,valorreal=0");
    }
}

TEST_F(Edicao, TheNextTitleIsTheOneMeantAlsoWhenThePaidOneLeavesTheList) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3", "4", "5", "6"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    const QString hoje = Texto(HojeDoTeste);
    form.Grade().SelecionaColuna("datapagamento");
    for (const char* seguinte : {"2", "3"}) {
        torvic::Digita(form, hoje);
        Tecla(form, Qt::Key_Down);
        EXPECT_EQ(form.TituloAtual().Documento, seguinte);
    }
    torvic::Digita(form, hoje);
    ClicaCelula(&form.Grade(), 1, "datapagamento");
    EXPECT_EQ(form.TituloAtual().Documento, "4");
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "1,2,3");

    // What is typed next is not for the neighbour of one that another workstation took off the list.
    Sql("delete from recpag where documento='5'");
    torvic::Digita(form, hoje);
    robo.Ok("O registro escolhido saiu da lista");
    ClicaCelula(&form.Grade(), 1, "datapagamento");
}

TEST_F(Edicao, ANewTitleIsStillAtHandForTheNextCommandThoughTheFilterIsForAnotherClient) {
    DefineInterruptor("financeirorefreshautomatico");
    Lanca({.Cliente = "JOSE"});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "ClienteFilter"), "JOSE");
    Clica(form, "Filtrar");
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["valorprevisto"] = 50;
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    EXPECT_EQ(form.TituloAtual().Cliente, "ACME");
    Clica(form, "Realizado");
    EXPECT_EQ(form.TituloAtual().Cliente, "JOSE") << "settled, it leaves the list";
}

TEST_F(Edicao, EachDoubleClickPaysItsTitleAlsoWhenTheOneBeforeLeavesTheListMeanwhile) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3", "4", "5"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    for (const int linha : {0, 2, 2}) DuploClique(&form.Grade(), linha, "datapagamento");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "1,3,4");
}

/// Typed anew where the cursor is, it would settle the next client's.
TEST_F(Edicao, ADateIsNotCorrectedInTheTitleThatTookThePlaceOfThePaidOne) {
    DefineInterruptor("financeirorefreshautomatico");
    robo.Tolera("saiu da faixa").Tolera("dar duplo click");
    for (int i = 0; i < 9; ++i) Lanca();
    const auto corrige = [this](const char* gesto, const std::function<void(TCprContas&)>& faz) {
        TCprContas& form = AbreNoPrimeiro();
        form.Grade().SelecionaColuna("datapagamento");
        if (gesto != QLatin1StringView("Excluir")) torvic::Digita(form, "14032024");
        faz(form);
        EXPECT_TRUE(form.Grade().NaColuna("cliente")) << gesto;
    };
    for (const char* botao : {"Salvar", "Conciliado", "Atualizar", "Clonar", "Recibo", "Excluir"})
        corrige(botao, [=](TCprContas& form) { Clica(form, botao); });
    // An arrow that finds no further row saves the one where it stands.
    corrige("up", [](TCprContas& form) { Tecla(form, Qt::Key_Up); });
    corrige("mark", [](TCprContas& form) { Tecla(form, Qt::CTRL | Qt::Key_Space); });
}

TEST_F(Edicao, WhatIsBeingTypedStaysWithItsTitleWhenTheListIsGrouped) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    for (const auto& [campo, texto] : {std::pair{"nf", "77"}, {"valorreal", "100"}, {"conciliado", "sim"}}) {
        ClicaCelula(&form.Grade(), 2, campo);
        torvic::Digita(form, texto);
        Clica(form, "Agrupar");
        EXPECT_FALSE(form.RecPag().EmEdicao()) << campo;
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select group_concat(documento) from recpag where nf<>'' or valorreal>0"), "3") << campo;
    }
}

TEST_F(Edicao, ATitleThatWasLeftForAnotherIsNoLongerTheChosenOneWhenTheListIsGrouped) {
    for (const int dias : {1, 3}) Lanca({.DataVencimento = HojeDoTeste + dias});
    TCprContas& form = Abre();
    ClicaCelula(&form.Grade(), 1, "datavencimento");
    Clica(form, "Agrupar");
    // What is typed next is meant for the same title.
    Digita(form, "datavencimento", "20032024");
    Clica(form, "Agrupar");
    EXPECT_TRUE(form.Grade().NaColuna("cliente"));
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

TEST_F(Edicao, TheFilterThatIsAppliedAgainAfterTheHistoryChoosesNoTitle) {
    for (const int dias : {1, 3}) Lanca({.DataVencimento = HojeDoTeste + dias});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "Cliente / Fornecedor"), "ACME");
    Clica(form, "Filtrar");
    ClicaCelula(&form.Grade(), 1, "cliente");
    Clica(form, "Histórico");
    Clica(form, "Ativo");
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

/// The next payment was entered in the client before, on whom the list still stood.
TEST_F(Edicao, AFilterWhoseWaitWasGivenUpLeavesNoTitleChosen) {
    Lanca();
    TCprContas& form = Abre();
    ClicaCelula(&form.Grade(), 0, "datapagamento");
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "Cliente / Fornecedor"), "OUTRO");
    TConexao outra(TcDb->Rede.Parametros);
    outra.Executa("lock tables recpag write");
    {
        const QScopedValueRollback desiste(
            TConexao::EnquantoEspera, +[] { return true; });
        Clica(form, "Filtrar");
    }
    outra.Desconecta();
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

/// Or Realizado would settle the one where a stray letter was typed.
TEST_F(Edicao, ANameThatWasTakenBackKeepsNobodyFromTheTitleThatWasChosen) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    const std::pair<TAcao, const char*> escolhas[] = {{[&] { ClicaCelula(&form.Grade(), 1, "cliente"); }, "2"},
                                                      {[&] { Tecla(form, Qt::Key_Down); }, "3"},
                                                      {[&] { Tecla(form, Qt::Key_Up); }, "2"}};
    for (const auto& [escolhe, documento] : escolhas) {
        torvic::Digita(form, "r");
        robo.Nao("Deseja passá-lo a [r]");
        escolhe();
        EXPECT_EQ(form.TituloAtual().Documento, documento);
    }
}

TEST_F(Edicao, ATitleIsOwedByTheNamesakeThatWasChosen) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME", "FILIAL"}; };
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        const TTitulo titulo = Lanca({.Tipo = tipo, .Cliente = "OUTRO"});
        TCprContas& form = Abre(tipo);
        for (const char* esperado : {"MATRIZ OUTRO", tipo == Receber ? "FILIAL ACME" : "FILIAL FORNEC"}) {
            form.Foca("cliente");
            if (tipo == Pagar) {
                robo.Janela("Relação de Fornecedores", [](QWidget& janela) {
                    auto& lista = dynamic_cast<TF3AjudaSql&>(janela);
                    torvic::Digita(janela, "FORNEC");
                    lista.Query.Localiza("f3empresa", "FILIAL");
                    Clica(janela, "Siga");
                });
            }
            torvic::Digita(form, "x");
            robo.Sim("Deseja passá-lo a");
            esperado[0] == 'M' ? robo.Nao("é outro") : robo.Sim("é outro");
            Tecla(form, Qt::Key_F3);
            EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, esperado);
        }
    }
    // Typed, the name means that of the title's company, whoever was registered first.
    Sql("insert into fornec (fantasia,empresa,cgc) values ('ZETA','FILIAL','3'),('ZETA','MATRIZ','4')");
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores", [](QWidget& janela) { torvic::Digita(janela, "ZETA\n"); });
    robo.Sim("Deseja passá-lo a");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, "MATRIZ ZETA");
}

TEST_F(Edicao, ATitleGoesToANamesakeWithItsNewCompanyOnlyWithAYes) {
    MostraFilial();
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        const QString nome = tipo == Receber ? "ACME" : "FORNEC";
        Lanca({.Tipo = tipo, .Cliente = nome});
        TCprContas& form = Abre(tipo);
        for (const char* esperado : {"MATRIZ", "FILIAL"}) {
            form.RecPag().Edita();
            form.RecPag()["empresa"] = "FILIAL";
            esperado[0] == 'M' ? robo.Nao("é outro") : robo.Sim("é outro");
            Clica(form, "Salvar");
            form.RecPag().Cancela();
            EXPECT_EQ(Valor({"select empresa from recpag where cliente=?", nome}), esperado);
        }
    }
    // Whoever chooses him from the list is asked no more than that.
    Sql("update recpag set empresa='MATRIZ'");
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores", [](QWidget& janela) {
        auto& lista = dynamic_cast<TF3AjudaSql&>(janela);
        torvic::Digita(janela, "FORNEC");
        lista.Query.Localiza("f3empresa", "FILIAL");
        Clica(janela, "Siga");
    });
    Tecla(form, Qt::Key_F3);
    robo.Sim("é outro");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select empresa from recpag where cliente='FORNEC'"), "FILIAL");
}

TEST_F(Edicao, ACompanyThatCameWithAClientIsAskedAboutWhenAnotherIsTyped) {
    MostraFilial();
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','FILIAL'),('BETA','MATRIZ')");
    Navegacao.EscolheEmpresa = [](const QString&) { return QString("MATRIZ"); };
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ZETA"}; };
    TCprContas& form = Abre();
    const TCampo& empresa = form.RecPag()["empresa"];
    for (const bool escolhe : {true, false}) {
        Tecla(form, Qt::Key_Insert);
        form.Foca("cliente");
        if (escolhe) {
            robo.Sim("[MATRIZ] está diferente da empresa do cliente escolhido [FILIAL]");
            Tecla(form, Qt::Key_F3);
            EXPECT_EQ(empresa.Texto(), "FILIAL");
            robo.Sim("[FILIAL] está diferente da empresa do cliente escolhido [MATRIZ]");
        }
        for (const char* cliente : {"", "BETA"}) Digita(form, "cliente", cliente);
        EXPECT_EQ(empresa.Texto(), "MATRIZ");
        Digita(form, "cliente", "ZETA");
        EXPECT_EQ(empresa.Texto(), "MATRIZ") << "nobody chose him";
        form.RecPag().Cancela();
    }
}

TEST_F(Edicao, ATitleIsNotOfferedToTheClosedCompanyOfItsClient) {
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','FILIAL')");
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ZETA"}; };
    Lanca();
    TCprContas& form = Abre();
    form.Foca("cliente");
    // Whoever only looked at what that client owes, and left with Enter, means another title.
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Cliente, "ACME");
    robo.Sim("é de [ACME]. Deseja passá-lo a [ZETA]");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, "MATRIZ ZETA");
}

TEST_F(Edicao, WhatFollowsTheClientsPageIsForTheTitleThatAReceiptSettledThere) {
    const TTitulo pago = Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2", .DataVencimento = HojeDoTeste + 1});
    Navegacao.VidaMostrar = [&](const QString&, const QString&, qint64) {
        EXPECT_TRUE(BaixaTitulo(pago, HojeDoTeste, 100));
        return TClienteEscolhido{};
    };
    TCprContas& form = Abre();
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Documento, "NF1") << "or the seller would get the commission of another sale";
}

TEST_F(Edicao, ATitleThatTookThePlaceOfTheChosenOneIsNamedBeforeItIsDeletedOrGivenUp) {
    Lanca({.Documento = "NF1", .DataVencimento = HojeDoTeste + -1});
    Lanca({.Documento = "NF2"});
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) {
        Sql("delete from recpag where documento='NF1'");  // as a colleague does
        return TClienteEscolhido{};
    };
    DefineInterruptor("confirmaexclusao", true);
    TCprContas& form = Abre();
    Escolhe(form, "documento", "NF1");
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    for (const char* comando : {"Excluir", "Perdido"}) {
        robo.Nao("o lançamento escolhido é o de [ACME], documento [NF2]");
        Clica(form, comando);
    }
    EXPECT_EQ(ColunasDosTitulos("documento,tipo"), QStringList{"NF2|2"});
}

TEST_F(Edicao, AFineThatIsCorrectedOnTheClientsPageShowsInTheListAtOnce) {
    Sql("update cliente set multa=10,juros=0 where fantasia='ACME'");
    Lanca({.DataVencimento = HojeDoTeste + -5});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ControleDe<TEdit>(form, "ClienteFilter")->DefineTexto("ACME");
    Clica(form, "Filtrar");
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "corrigido").at(0), "110,00");
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) {
        Sql("update cliente set multa=20 where fantasia='ACME'");
        return TClienteEscolhido{};
    };
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "corrigido").at(0), "120,00");
}

TEST_F(Edicao, TheClientsPageMakesNoPaperOfATitleThatIsBeingTyped) {
    Navegacao.VidaMostrar = [&](const QString&, const QString&, qint64 titulo) {
        Protege([&] { EmiteDocumento(TDocumentoDeTitulos::Recibo, {titulo}); });
        return TClienteEscolhido{};
    };
    Lanca();
    TCprContas& form = Abre();
    const auto procura = [&](const char* nome) {
        form.Foca("cliente");
        torvic::Digita(form, nome);
        Tecla(form, Qt::Key_F3);
    };
    // A name over the client's changes nothing, nor does his own.
    for (const char* nome : {"AC", "ACME"}) {
        robo.Janela<TReciboNovo>([](TReciboNovo&) {});
        procura(nome);
    }
    Digita(form, "valorprevisto", "80");
    for (const char* nome : {"", "AC"}) {
        robo.Ok("salve-o antes");
        procura(nome);
    }
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, 80) << "whoever only looked may still give it up";
}

TEST_F(Edicao, ABeginningTypedBeforeTheLookupIsOnlyWhatToLookFor) {
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','MATRIZ')");
    QString procurado, escolhido;
    Navegacao.VidaMostrar = [&](const QString& cliente, const QString&, qint64) {
        procurado = cliente;
        return TClienteEscolhido{escolhido};
    };
    Lanca();
    TCprContas& form = Abre();
    const auto procura = [&](const char* texto) {
        form.Foca("cliente");
        torvic::Digita(form, texto);
        Tecla(form, Qt::Key_F3);
        EXPECT_EQ(procurado.toUpper(), texto);
    };
    // Left without a choice, also by somebody who had typed a whole name to see what he owes.
    procura("ZETA");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    escolhido = "ZETA";
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    Digita(form, "documento", "NF9");
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    EXPECT_EQ(form.TituloAtual().Cliente + ' ' + form.TituloAtual().Documento, "ACME NF9");
    robo.Sim("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',cliente,documento) from recpag"), "ZETA NF9");
}

TEST_F(Edicao, ATitleIsNotOfferedToTheClosedCompanyOfSomebodyOfTheStaff) {
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL')");
    TCprContas& form = Abre(Pagar);
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "JOSE";
    form.RecPag()["valorprevisto"] = 100;
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "MATRIZ JOSE");
}

TEST_F(Edicao, NoTitleGoesToACompanyThatAnotherWorkstationClosedMeanwhile) {
    Lanca();
    TCprContas& form = Abre();
    Sql("update empresa set ativo='N' where descricao='MATRIZ'");
    form.RecPag().Edita();
    form.RecPag()["valorprevisto"] = 200;
    robo.Ok("nome da empresa não cadastrado");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
    form.RecPag().Cancela();
}

TEST_F(Edicao, AClientWhoIsNotRegisteredGivesWayToOneOfALikeNameOnlyWithAYes) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    Lanca({.Cliente = "ACM"});
    TCprContas& form = Abre();
    for (const bool passa : {false, true}) {
        // The title cannot be saved before.
        Digita(form, "valorprevisto", "80");
        form.Foca("cliente");
        passa ? robo.Sim("é de [ACM]") : robo.Nao("é de [ACM]");
        Tecla(form, Qt::Key_F3);
        EXPECT_EQ(form.TituloAtual().Cliente, passa ? "ACME" : "ACM");
    }
}

TEST_F(Edicao, ALookupTakesNobodyElseForATitlesHiddenSupplier) {
    Sql("insert into fornec (fantasia,empresa) values ('ZETA','FILIAL'),('ZETA LTDA','MATRIZ')");
    Lanca({.Tipo = Pagar, .Cliente = "ZETA"});
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores",
                [](QWidget& janela) {
                    torvic::Digita(janela, "\n");
                    Tecla(janela, Qt::Key_Escape);
                })
        .Ok("[ZETA] é de outra empresa");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Cliente, "ZETA");
}

TEST_F(Edicao, SlipsOfTheHandOnANewTitleCostNothing) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    Lanca();
    TCprContas& form = Abre();
    Tecla(form, Qt::CTRL | Qt::Key_N);
    DuploClique(&form.Grade(), 1, "cliente");
    robo.Ok("Data Invalida");
    Digita(form, "datavencimento", "31022027");
    torvic::Digita(form, "5/4/24\n1.500\n");
    robo.Nao("descarta o que").Responde("deseja gravar", "Voltar").Sim("deseja gravar");
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.close());
    EXPECT_TRUE(form.close());
    EXPECT_THAT(ColunasDosTitulos("cliente,datavencimento,valorprevisto"),
                ElementsAre("ACME|15/03/2024|100", "ACME|05/04/2024|1500"));
}

TEST_F(Edicao, AClientTypedInTheCompanysColumnIsRefusedThere) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    robo.Ok("[ACME] não é uma empresa do grupo");
    torvic::Digita(form, "acme\n");
    EXPECT_TRUE(form.Grade().NaColuna("empresa"));
    torvic::Digita(form, "matriz\n");
    EXPECT_TRUE(form.Grade().NaColuna("cliente"));
    EXPECT_EQ(form.RecPag()["empresa"].Texto(), "MATRIZ");
    form.RecPag().Cancela();
}

/// What is sent to the server still arrives, but no answer comes back on the connections now open.
void EnsurdeceConexoes() {
    for (const QString& descritor : QDir("/proc/self/fd").entryList(QDir::System | QDir::Files)) {
        sockaddr_un par{};
        socklen_t tamanho = sizeof par;
        getpeername(descritor.toInt(), reinterpret_cast<sockaddr*>(&par), &tamanho);
        if (TcDb->Rede.Parametros.Socket == par.sun_path) shutdown(descritor.toInt(), SHUT_RD);
    }
}

TEST_F(Edicao, ACommitWhoseAnswerIsLostEndsTheEditAndReloads) {
    TCprContas& form = Abre();
    Lanca({.Documento = "DE FORA"});
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["documento"] = "NOVO";

    robo.Ok("pode ter sido gravada");
    Protege([&] { form.Grava({.ComRegras = false, .Junto = [](const TTitulo&) { EnsurdeceConexoes(); }}); });
    EXPECT_FALSE(form.RecPag().EmEdicao());
    EXPECT_NE(form.Status()->Estado(), "Gravado");
    EXPECT_TRUE(form.RecPag().Localiza("documento", "DE FORA"));
    EXPECT_TRUE(EsperaAte([] { return Valor("select count(*) from recpag where documento='NOVO'") == "1"; }));
}

TEST_F(Edicao, EachCheckRefusesTheSaveAndKeepsTheEdit) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','D'),('SERVICO','R')");
    Sql("insert into ccustop (descricao,tipox) values ('LOJA','A'),('COMPRAS2','D')");
    Sql("insert into prisec (principal,secundario) values ('LOJA','LUZ')");
    DefineDireito("AeiIncluirCliente", false);
    DefineDireito("CprIncluirFPagamento", false);
    DefineInterruptor("ClienteObrigatorioR");
    DefineInterruptor("HistoricoObrigatorioR");
    Lanca({.Historico = "x"});
    TCprContas& form = AbreNoPrimeiro();

    const std::pair<std::vector<std::pair<QString, TValor>>, const char*> casos[] = {
        {{{"datadocumento", TData(1949, 1, 1)}}, "Ano [1949] da data de emissão incorreto"},
        {{{"tipolancamento", ""}}, "o tipo de Lançamento não pode ficar em Branco"},
        {{{"historico", ""}}, "Histórico em Branco"},
        {{{"clienteconta", "OUTRA"}}, "Conta Corrente não Cadastrada"},
        {{{"clienteconta", ""}, {"datapagamento", HojeDoTeste}}, "Conta Corrente de um evento concluído"},
        {{{"formapagamento", "ESCAMBO"}}, "Forma de Pagamento não Cadastrada"},
        {{{"custosecundario", "NADA"}}, "Plano de Contas não Cadastrado"},
        {{{"custosecundario", "LUZ"}}, "Plano de Contas ( LUZ ) esta cadastrado, porém para outro Contexto"},
        {{{"custosecundario", "SERVICO"}, {"custoprincipal", "LOJA"}}, "Centro de Resultado x Plano de Contas"},
        {{{"custoprincipal", "COMPRAS2"}}, "Centro de Resultado ( COMPRAS2 ) esta cadastrado"},
        {{{"datapagamento", HojeDoTeste}}, "Data Pagamento sem Valor Pago"},
        {{{"datavencimento", {}}}, "Data Vencimento em Branco"},
        {{{"valorprevisto", 0}}, "Valor Previsto Menor ou Igual a 0"},
        {{{"valorreal", 100}}, "Valor Pago sem Data Pagamento"},
        {{{"valorreal", -1}, {"datapagamento", HojeDoTeste}}, "Valores Negativos"},
        {{{"cliente", ""}}, "Nome do Cliente em Branco"},
        {{{"cliente", "AC%"}}, "Cliente [AC%] não Cadastrado"},
        {{{"empresa", "SUL"}}, "nome da empresa não cadastrado"},
        {{{"empresa", ""}}, "nome da empresa não cadastrado"},
    };
    for (const auto& [campos, recusa] : casos) {
        form.RecPag().Edita();
        if (campos[0].second == TValor("AC%")) robo.Sim("Deseja passá-lo a");
        for (const auto& [campo, valor] : campos) form.RecPag()[campo] = valor;
        robo.Ok(recusa);
        Clica(form, "Salvar");
        EXPECT_TRUE(form.RecPag().EmEdicao()) << recusa;
        if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
        form.RecPag().Cancela();
    }
    EXPECT_THAT(LinhasDoLog("Alteração Arquivo"), ElementsAre());
}

TEST_F(Edicao, QuestionsMoveTheDueDateLowerTheValueAndLogARepeatedNumber) {
    DefineInterruptor("mudadiautil");
    DefineInterruptor("recebermensagemexisteboleto");
    Sql("insert into formapag (empresa,descricao,administracao) values ('FILIAL','ELO',9),('MATRIZ','ELO',2.5)");
    Lanca({.NumeroDocumento = "101"});
    TCprContas& form = Abre();
    Clica(form, "Salvar");

    Clica(form, "Incluir");
    Digita(form, "datavencimento", "16032024");
    Digita(form, "valorprevisto", "200");
    form.RecPag()["formapagamento"] = "ELO";
    form.RecPag()["clienteconta"] = "CAIXA";
    form.RecPag()["numerodocumento"] = "101";
    robo.Sim("já existe no registro [1]").Sim("com 2,50% a menos, o lançamento fica em R$ 195,00").Sim("Sábado");
    Clica(form, "Salvar");

    EXPECT_EQ(Valor("select concat_ws(' ',valorprevisto,valororiginal,datavencimento,datacompetencia) from recpag "
                    "where recno=2"),
              "195.0000 200.0000 2024-03-18 2024-03-16");
    EXPECT_EQ(LinhasDoLog("Duplicação Autorizada").size(), 1);
}

TEST_F(Edicao, RulesThatShareOutMoreThanAWholeTitleAreToldOfAndStopNoSave) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',80),('LUZ','MATRIZ',40)");
    Lanca();
    TCprContas& form = Abre();
    robo.Ok("somam 120,00%");
    for (const auto& [campo, valor] : {std::pair{"custosecundario", "LUZ"}, {"documento", "B"}}) {
        form.RecPag().Edita();
        form.RecPag()[campo] = valor;
        Clica(form, "Salvar");
    }
    EXPECT_EQ(Valor("select concat_ws('|',documento,custosecundario,tipolancamento) from recpag"), "B|LUZ|NORMAL");
}

TEST_F(Edicao, AnInvoicedTitleKeepsItsKindWhileItsSharesCountInItsPlace) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',60),('LUZ','MATRIZ',40)");
    Lanca({.DocumentoAuxiliar = "OS-1"});
    TCprContas& form = Abre();
    form.RecPag().Edita();
    form.RecPag()["custosecundario"] = "LUZ";
    Clica(form, "Salvar");
    robo.Ok("existe raterio [OS-1] relacionado");
    form.RecPag().Edita();
    Protege([&] { form.RecPag()["tipolancamento"] = "DISTRIBUIDO"; });
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(tipolancamento order by recno) from recpag"),
              "DISTRIBUIDOR,DISTRIBUIDO,DISTRIBUIDO");
}

TEST_F(Edicao, AtTheTurnOfTheYearOnlyADueDateOfAFarOrForgottenYearIsAskedAbout) {
    FixaRelogio({2024, 12, 27});
    Lanca();
    TCprContas& form = Abre();
    const auto vence = [&](TData dia) {
        form.RecPag().Edita();
        form.RecPag()["datavencimento"] = dia;
        Clica(form, "Salvar");
    };
    vence({2025, 1, 10});
    robo.Nao("diferente do ano atual").Ok("Data Vencimento em Branco");
    vence({2205, 1, 10});
    // In both, the year was forgotten, or it is last year's.
    for (const TData dia : {TData(2024, 1, 10), TData(2024, 7, 15)}) {
        robo.Nao("o vencimento é " + Texto(dia)).Ok("Data Vencimento em Branco");
        vence(dia);
    }
    EXPECT_EQ(Valor("select concat(datavencimento) from recpag"), "2025-01-10");

    // It may well be so old, and what was not typed now is not asked about.
    robo.Sim("há 322 dias");
    vence({2024, 2, 9});
    vence({2024, 1, 10});  // the next of several old debts
    form.RecPag().Edita();
    form.RecPag()["historico"] = "Acordo";
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select historico from recpag where datavencimento='2024-01-10'"), "Acordo");
}

TEST_F(Edicao, NoToTheYearOfAPaymentLeavesItsDay) {
    const TData ha3Meses = HojeDoTeste.MaisMeses(-3);
    Lanca({.Tipo = Recebido, .DataPagamento = ha3Meses, .ValorReal = 100});
    TCprContas& form = Abre(Recebido);
    robo.Nao("Pagamento está diferente do ano atual").Sim("Pagamento está diferente do ano atual");
    Clica(form, "Conciliado");
    EXPECT_TRUE(form.Grade().NaColuna("datapagamento"));
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat(datapagamento,conciliado) from recpag"), "2023-12-15SIM");
}

/// An exchange keeps the version that was corrected last. The branch may have corrected the payment, and the head
/// office ticked it off and filed it later that day.
TEST_F(Edicao, WhoeverTicksOffAndFilesAPaymentCorrectsNothingForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    const qint64 recno = Paga().Recno;
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre(Recebido);
    const auto gravado = [&] { return Valor({"select datahoraatualizado from recpag where recno=?", recno}); };
    form.RecPag().Edita();
    form.RecPag()["custoprincipal"] = "RECEITAS";
    form.RecPag()["conciliado"] = "SIM";
    form.RecPag()["nf"] = "77";
    Clica(form, "Salvar");
    EXPECT_EQ(gravado(), "14/03/2024 18:00:01");
    robo.Sim("alterar um lançamento conciliado").Nao("Existe uma diferença");
    Digita(form, "valorreal", "120");
    Clica(form, "Salvar");
    EXPECT_TRUE(gravado().startsWith("15/03/2024"));
}

/// The branch may have corrected the account to which the client is to pay.
TEST_F(Edicao, WhoeverNotesSomethingOnAnOpenTitleCorrectsNothingForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Lanca();
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre();
    const auto gravado = [&] {
        Clica(form, "Salvar");
        return Valor("select datahoraatualizado from recpag");
    };
    form.RecPag().Edita();
    form.RecPag()["historico"] = "Promised for the 20th";
    form.RecPag()["loteconta"] = "7";
    EXPECT_EQ(gravado(), "14/03/2024 18:00:01");
    // Saved as it is, it must not take back what the branch has noted either.
    form.RecPag().Edita();
    EXPECT_EQ(gravado(), "14/03/2024 18:00:02");
}

/// The branch may have corrected the account that got the money.
TEST_F(Edicao, WhoeverFilesTheInterestOfAPaymentCorrectsNothingOfItForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    const TTitulo pago = Paga({.TipoLancamento = Lancamento::Distribuidor});
    Paga({.TipoLancamento = Lancamento::Distribuido, .NovoVinculo = {TParentesco::Diferenca, pago.Identidade}});
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre(Recebido);
    form.RecPag().Localiza("tipolancamento", Lancamento::Distribuido);
    form.RecPag().Edita();
    form.RecPag()["custoprincipal"] = "RECEITAS";
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(coalesce(custoprincipal,''),datahoraatualizado order by recno) from recpag"),
              "2024-03-14 18:00:01,RECEITAS2024-03-14 18:00:01");
}

TEST_F(Edicao, ATitleOfADayOfIssueToComeIsAskedAboutIfItIsDueBeforeThatOrTheYearMayBeLastYears) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["valorprevisto"] = 100;
    form.RecPag()["datadocumento"] = HojeDoTeste + 30;
    robo.Nao("o vencimento ficou em " + Texto(HojeDoTeste));
    Clica(form, "Salvar");
    EXPECT_TRUE(form.Grade().NaColuna("datadocumento"));
    form.RecPag()["datadocumento"] = HojeDoTeste + 98;
    form.RecPag()["datavencimento"] = HojeDoTeste + 128;
    robo.Nao("o vencimento ficou em " + Texto(HojeDoTeste + 128));
    Clica(form, "Salvar");
    for (const char* data : {"datadocumento", "datavencimento"}) form.RecPag()[data] = HojeDoTeste + 30;
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, SimInTheReconciledColumnSettlesAnOpenTitleAndTakesNoPaymentBackAgain) {
    const qint64 recno = Lanca().Recno;
    const auto guardado = [recno] {
        return Valor(
            {"select concat_ws(' ',tipo,valorreal,datapagamento,conciliado) from recpag where recno=?", recno});
    };
    TCprContas& form = AbreNoPrimeiro();
    const auto escolheSim = [&] {
        form.RecPag().Edita();
        form.RecPag()["conciliado"] = "SIM";
        Clica(form, "Salvar");
    };
    Sql("update recpag set clienteconta=''");
    Clica(form, "Atualizar");
    robo.Ok("Conta Corrente de um evento concluído");
    escolheSim();
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    EXPECT_EQ(form.TituloAtual().ValorReal, 0);
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    EXPECT_EQ(guardado(), "4 100.0000 2024-03-15 SIM");

    robo.Sim("alterar um lançamento conciliado").Nao("volta a ficar em aberto").Sim("volta a ficar em aberto");
    Digita(form, "valorreal", "0");
    Clica(form, "Salvar");
    EXPECT_EQ(guardado(), "4 100.0000 2024-03-15 SIM");
    Clica(form, "Salvar");
    EXPECT_EQ(guardado(), "2 0.0000 NÃO");
}

TEST_F(Edicao, EscNeitherDropsAPaymentUnaskedNorLeavesItInTheWrongTitle) {
    Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2"});
    Sql("update recpag set clienteconta='' where documento='NF1'");
    TCprContas& form = AbreNoPrimeiro();
    robo.Ok("Conta Corrente de um evento concluído");
    Clica(form, "Realizado");
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    form.RecPag()["clienteconta"] = "CAIXA";
    form.Foca();
    robo.Nao("descarta o que não foi gravado").Sim("documento [NF1], de 100,00");
    Tecla(form, Qt::Key_Escape);
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',valorreal,clienteconta) from recpag where documento='NF1'"),
              "100.0000 CAIXA");

    // Struck twice, it closes the question, too.
    Escolhe(form, "documento", "NF2");
    Digita(form, "datapagamento", "15/03/2024");
    robo.Nao("descarta o que não foi gravado").Nao("documento [NF2], de 100,00");
    Tecla(form, Qt::Key_Escape);
    ClicaCelula(&form.Grade(), 0, "cliente");
    EXPECT_EQ(Valor("select tipo from recpag where documento='NF2'"), "2");

    // Any other edit is given up by Esc alone.
    Digita(form, "documento", "NF9");
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, ADueDateMovedOffTheWeekendTakesTheRowsOfTheDifferenceAlong) {
    DefineInterruptor("mudadiautil");
    const TTitulo recebido = Paga({.DataVencimento = {2024, 3, 16}, .ValorPrevisto = 80});
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Recebido, .Conta = "CAIXA"}));
    Sql("update recpag set numeroprotocolo='D'");
    TCprContas& form = Abre(Recebido);
    ASSERT_TRUE(form.RecPag().Localiza("tipolancamento", "DISTRIBUIDOR"));
    robo.Sim("Sábado");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(distinct datavencimento) from recpag"), "2024-03-18");
    EXPECT_TRUE(form.windowTitle().contains("R$ 100,00")) << form.windowTitle().toStdString();
}

TEST_F(Edicao, ATitleThatAColleaguePutOffIsMovedToNoWorkingDayAfterItsFormerDueDate) {
    DefineInterruptor("mudadiautil");
    for (const TTipoTitulo tipo : {Receber, Recebido}) {
        Sql("delete from recpag where recno>0");
        const TTitulo titulo{.DataVencimento = {2024, 3, 16}};
        tipo == Receber ? Lanca(titulo) : Paga(titulo);
        TCprContas& form = Abre(tipo);
        Sql("update recpag set datavencimento='2024-05-20'");
        Preenche(ControleDe(form, "EHistorico"), "ligar antes");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select concat_ws(' ',datavencimento,historico) from recpag"), "2024-05-20 ligar antes");
    }
}

TEST_F(Edicao, MoneyOwedBackToAClientIsPaidToHim) {
    const TTitulo recebido = Paga({.ValorPrevisto = 90});
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Pagar, .Conta = "CAIXA"}));
    TCprContas& form = AbreNoPrimeiro(Pagar);
    Clica(form, "Realizado");
    Clica(form, "Conciliado");
    EXPECT_EQ(Valor("select concat(tipo,cliente,valorreal,conciliado) from recpag where recno=2"), "3ACME10.0000SIM");
    EXPECT_EQ(MontaRecibo(std::vector{Guardado(2)}, HojeDoTeste).Nome, "ACME");

    // Also in the parts that it was split into.
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Pagar, .Conta = "CAIXA"}));
    const TTitulo inteiro = Guardado(3);
    TTitulo metade = inteiro;
    metade.ValorPrevisto = 5;
    DistribuiValores({&inteiro, 1}, inteiro, {metade, metade});
    Clica(AbreNoPrimeiro(Pagar), "Realizado");
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag where recno>3"), "3,1");
    EXPECT_EQ(MontaRecibo(std::vector{Guardado(4)}, HojeDoTeste).Nome, "ACME");
}

TEST_F(Edicao, ACommissionIsOwedToNobodyWhoWasNotRegisteredAfterAll) {
    Lanca({.Tipo = ComissaoPagar, .Cliente = "JOSE"});
    bool cadastra = false;
    Navegacao.EditarFuncionario = [&](const TAberturaCadastro&) {
        if (cadastra) Sql("insert into vendedor (nome) values ('JOSE')");
        return QString();
    };
    TCprContas& form = Abre(ComissaoPagar);
    robo.Sim("Deseja Criar").Ok("Funcionário não Cadastrado");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.RecPag().EmEdicao());
    cadastra = true;
    robo.Sim("Deseja Criar");
    Clica(form, "Salvar");
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, FollowsThePartyThatIsRegisteredForItUnderAnotherName) {
    const auto cadastra = [](const char* tabela) {
        return [tabela](const TAberturaCadastro& abertura) {
            Sql({"insert into ? set fantasia='LOJA NOVA ME',empresa=?", Identificador(tabela), abertura.Empresa});
            return QString("LOJA NOVA ME");
        };
    };
    Navegacao.EditarCliente = cadastra("cliente");
    Navegacao.EditarFornecedor = cadastra("fornec");
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        Digita(form, "cliente", "nova loja");
        Digita(form, "valorprevisto", "90");
        robo.Sim("( nova loja ) não Encontrado. Deseja Criar");
        Clica(form, "Salvar");
        EXPECT_FALSE(form.RecPag().EmEdicao());
        EXPECT_EQ(Valor("select cliente from recpag order by recno desc limit 1"), "LOJA NOVA ME");
    }
}

TEST_F(Edicao, ATitleThatPassesToANewClientIsAskedAboutOnce) {
    Navegacao.EditarCliente = [](const TAberturaCadastro&) {
        Sql("insert into cliente set fantasia='LOJA NOVA ME',empresa='MATRIZ'");
        return QString("LOJA NOVA ME");
    };
    Lanca();
    TCprContas& form = Abre();
    robo.Sim("Deseja passá-lo a [nova loja]");
    Digita(form, "cliente", "nova loja");
    robo.Sim("( nova loja ) não Encontrado. Deseja Criar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select cliente from recpag"), "LOJA NOVA ME");
}

TEST_F(Edicao, ACommissionIsOwedToStaffOfItsCompany) {
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL'),('JOSUE','MATRIZ')");
    TCprContas& form = Abre(ComissaoPagar);
    Tecla(form, Qt::Key_Insert);
    form.Foca("cliente");
    robo.Janela("Relação de Funcionários", [](QWidget& janela) { torvic::Digita(janela, "JOS\n"); });
    Tecla(form, Qt::Key_F4);
    EXPECT_EQ(form.RecPag()["cliente"].Texto(), "JOSUE");
}

TEST_F(Edicao, EscTakesBackWhatWasLookedUpOrRefusedInACellWithWhatItBrought) {
    Sql("update conta set layoutcnab='400'");
    Lanca({.ValorPrevisto = 95});
    Lanca({.DataVencimento = HojeDoTeste + 1});
    TCprContas& form = AbreNoPrimeiro();
    const auto desiste = [&](const char* campo, const char* texto, QKeyCombination comando) {
        PreencheCelula(&form.Grade(), campo, texto);
        Tecla(form, comando);
        Tecla(form, Qt::Key_Escape);
        Tecla(form, Qt::Key_Down);
        Tecla(form, Qt::Key_Up);
    };
    robo.Responde("diferença de ( 5,00 )", "Voltar");
    desiste("valorreal", "100", Qt::ALT | Qt::Key_S);
    robo.Janela("Contas bancárias", [](QWidget&) {});
    desiste("loteconta", "CO", Qt::Key_F3);
    EXPECT_EQ(Valor("select count(*) from recpag where datapagamento>0 or valorreal>0 or loteconta<>''"), "0");
}

TEST_F(Edicao, ADifferenceIsAskedAboutOnceAndOnlyInCentavos) {
    const qint64 recno = Lanca({.ValorPrevisto = 95}).Recno;
    Lanca({.DataVencimento = HojeDoTeste + 1, .ValorPrevisto = 123.456_rs});
    TCprContas& form = AbreNoPrimeiro();
    Digita(form, "valorreal", "100");
    robo.Nao("diferença de ( 5,00 )");
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor({"select concat(tipo,numeroprotocolo,datapagamento) from recpag where recno=?", recno}),
              "4D2024-03-15");
    // The slip of a finger can be corrected, and then there is no difference left.
    Digita(form, "valorreal", "95");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor({"select concat(valorreal,numeroprotocolo) from recpag where recno=?", recno}), "95.0000");

    // A settled title stays on the list, but not in the selection that other commands take.
    Clica(form, "Atualizar");
    EXPECT_EQ(form.RecPag().Total(), 2);
    EXPECT_EQ(LeTitulos(form.Lista()).size(), 1u);

    ClicaCelula(&form.Grade(), 1, "cliente");
    Digita(form, "valorreal", "123,46");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "2");
}

TEST_F(Edicao, ADifferenceLeavesTheProtocolThatAColleagueTypedMeanwhile) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    Sql("update recpag set numeroprotocolo='123'");
    Digita(form, "valorreal", "40");
    robo.Nao("diferença de ( 60,00 )");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat(valorreal,' ',numeroprotocolo) from recpag"), "40.0000 123");
}

TEST_F(Edicao, ValuesStayWhileOtherTitlesRestOnThem) {
    const TTitulo pago = Paga({.ValorPrevisto = 110});
    Lanca({.ValorPrevisto = 10, .NovoVinculo = {TParentesco::Saldo, pago.Identidade}});
    TCprContas& recebidos = Abre(Recebido);
    const auto apagaPagamento = [&] {
        ClicaCelula(&recebidos.Grade(), 0, "datapagamento");
        Tecla(recebidos, Qt::Key_Delete);
        Tecla(recebidos, Qt::Key_Return);
    };
    robo.Ok("exclua antes o que ficou em aberto:\n[").Sim("descarta").Nao("Deseja excluir este registro");
    apagaPagamento();
    Clica(recebidos, "Excluir");
    // That was paid too, and stays.
    Sql("update recpag set tipo='4',datapagamento='2024-03-15',valorreal=10 where vinculo='S'");
    robo.Ok("Para desfazer a baixa, exclua-o").Sim("descarta").Nao("Deseja excluir este registro");
    apagaPagamento();
    Clica(recebidos, "Excluir");

    for (const auto& [tipo, botao] : {std::pair{Receber, "Perdido"}, {Pagar, "Não pagar"}}) {
        const TTitulo pai = Lanca({.Tipo = tipo, .TipoLancamento = "DISTRIBUIDOR", .DocumentoAuxiliar = "RT-1"});
        TCprContas& form = Abre({.Registro = pai.Recno, .TipoSelecionado = tipo});
        robo.Ok("necessário desfazer o rateio").Ok("necessário desfazer o rateio");
        Clica(form, botao);
        Digita(form, "valorprevisto", "300");
        EXPECT_TRUE(form.TituloAtual().MesmaSituacao(pai));
    }
}

TEST_F(Edicao, TheRestOfATitlePaidInPartIsNamedToWhoeverCorrectsTheClientOrTheCompanyOrDeletesIt) {
    MostraFilial();
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    const TTitulo pago = Paga({.Documento = "NF1", .ValorPrevisto = 110});
    Lanca({.Documento = "NF1-D", .ValorPrevisto = 10, .NovoVinculo = {TParentesco::Saldo, pago.Identidade}});
    TCprContas& form = Abre(Recebido);
    Escolhe(form, "documento", "NF1");
    robo.Sim("Deseja passá-lo a [BETA]").Ok("em nome de [ACME]:\n[NF1-D] de ACME, R$ 10,00, está em aberto.");
    Digita(form, "cliente", "BETA");
    Clica(form, "Salvar");
    robo.Ok("em nome de [MATRIZ]:\n[NF1-D]");
    Digita(form, "empresa", "FILIAL");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("cliente,empresa"), (QStringList{"BETA|FILIAL", "ACME|MATRIZ"}));

    robo.Nao("em aberto de [NF1], e deixa de ser devido, a menos que você desfaça");
    Clica(AbreNoPrimeiro(), "Excluir");
}

TEST_F(Edicao, TheRowsThatStandForATitleHaveNoDifferenceOfTheirOwn) {
    Paga({.NovoVinculo = {TParentesco::Diferenca, 1}});
    Paga({.ValorPrevisto = 110, .NovoVinculo = {TParentesco::Rateio, 1}});
    TCprContas& form = Abre(Recebido);
    robo.Ok("já foi lançado a difrença");
    Digita(form, "valorreal", "80");
    Clica(form, "Cancelar");
    form.RecPag().Ultimo();
    Clica(form, "Conciliado");
    EXPECT_TRUE(form.TituloAtual().Conciliado);
}

TEST_F(Edicao, ATitleJustSettledIsUnderTheRightsOfTheReceived) {
    for (const char* chave : {"CprExcluirRecebido", "CprMudaValorRecebido"}) DefineDireito(chave, false);
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    Clica(form, "Realizado");
    robo.Ok("Valor de um evento já Recebido").Sim("descarta").Ok("não pode Excluir esse lançamento");
    Digita(form, "valorreal", "1");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select valorreal from recpag"), "100");
}

TEST_F(Edicao, APayableJustPaidKeepsItsPaymentAndOneGivenUpLeavesTheList) {
    DefineDireito("CprAlterarPago", false);
    Lanca({.Tipo = Pagar});
    Lanca({.Tipo = Pagar});
    TCprContas& form = AbreNoPrimeiro(Pagar);
    Clica(form, "Realizado");
    robo.Ok("já foi baixado").Ok("Valor de um Evento já Pago").Sim("não serão pagas");
    Clica(form, "Não pagar");
    Digita(form, "valorreal", "0");
    form.RecPag().Proximo();
    Clica(form, "Não pagar");
    EXPECT_EQ(form.RecPag().Total(), 1);
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,7");
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "100");

    // A payment that was typed, but not saved yet, is one too.
    Lanca({.Tipo = Pagar});
    TCprContas& outra = AbreNoPrimeiro(Pagar);
    Digita(outra, "valorreal", "100");
    robo.Ok("já foi baixado");
    Clica(outra, "Não pagar");
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,7,3");
}

TEST_F(Edicao, EnterThroughTheFooterKeepsWhatItsListsDoNotOffer) {
    Sql("insert into conta (clienteconta,ativa) values ('COBRANCA','N'),('COBRANCA NOVA','S')");
    Sql("insert into formapag (descricao,ativo) values ('VALE','N')");
    Lanca({.FormaPagamento = "VALE", .ClienteConta = "COBRANCA"});
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EformaPagamento"));
    torvic::Digita(form, "\n\n");
    EXPECT_EQ(form.ControleAtivo(), ControleDe(form, "EHistorico"));
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, TheFootersListsOfferNothingOfAnotherCompany) {
    Sql("insert into conta (empresa,clienteconta,ativa) values ('FILIAL','COFRE A','S'),('MATRIZ','COFRE B','S')");
    Lanca();
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EContaCorrente"));
    torvic::Digita(form, "COFRE\n");
    EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), "COFRE B");
}

TEST_F(Edicao, AFootersCaptionOpensItsTableOnWhatTheTitleNames) {
    TAberturaTabela aberta;
    const QScopedValueRollback<decltype(Navegacao.AbrirTabelaPorNome)> editor(
        Navegacao.AbrirTabelaPorNome, [&](const TAberturaTabela& pedido) { aberta = pedido; });
    Lanca({.ClienteConta = "COBRANCA"});
    QTest::mouseClick(RotuloDe(ControleDe(Abre(), "EContaCorrente")), Qt::LeftButton);
    ASSERT_TRUE(EsperaAte([&] { return !aberta.Tabela.isEmpty(); }));
    EXPECT_EQ(aberta.Posicao + " of " + aberta.Empresa, "COBRANCA of MATRIZ");
}

TEST_F(Edicao, AWordMeantForTheListTakesNoTitleOutOfTheIncomeStatementUnasked) {
    const TTitulo titulo = Lanca();
    for (const bool confirma : {false, true}) {
        TCprContas& form = Abre();
        Foco(ControleDe(form, "ECheque"));
        torvic::Digita(form, "\ndistribuidor");
        confirma ? robo.Sim("deixa de contar") : robo.Nao("deixa de contar");
        Clica(form, "Atualizar");
        EXPECT_EQ(Guardado(titulo.Recno).TipoLancamento, confirma ? "DISTRIBUIDOR" : "NORMAL");
    }
}

TEST_F(Edicao, TheSecondLineOfANoteTakesNoSlipsNumberUnasked) {
    const TTitulo titulo = Lanca({.NumeroDocumento = "101"});
    TCprContas& form = Abre();
    for (const bool confirma : {false, true}) {
        Foco(ControleDe(form, "EHistorico"));
        torvic::Digita(form, "Vai pagar\ndia 10");
        confirma ? robo.Sim("[101] deste lançamento dá lugar a [dia 10]") : robo.Nao("dá lugar a [dia 10]");
        Clica(form, "Salvar");
        EXPECT_EQ(Guardado(titulo.Recno).NumeroDocumento, confirma ? "dia 10" : "101");
    }
}

TEST_F(Edicao, ATitleSettledElsewhereIsNotReopened) {
    const TTitulo titulo = Lanca();
    TCprContas& form = Abre();
    Preenche(ControleDe(form, "EHistorico"), "ligar amanhã");
    BaixaTitulo(titulo, HojeDoTeste, 100);

    robo.Ok("já foi pago em outra estação: 100,00 em 15/03/2024, por ANA");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat(tipo,' ',valorreal,historico) from recpag"), "4 100.0000");
    EXPECT_EQ(form.TituloAtual().Tipo, Recebido);
}

TEST_F(Edicao, TheDateOfAPaymentTypedOverTheSameOneIsNotTakenForAnotherPayment) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    Digita(form, "datapagamento", "15/03/2024");
    Digita(form, "datapagamento", "15/03/2024");  // not saved yet
    Clica(form, "Salvar");
    robo.Ok("já estava pago: 100,00 em 15/03/2024, por ANA");
    Digita(form, "datapagamento", "15/03/2024");
}

TEST_F(Edicao, AStaleListGetsRoundNeitherAReconciliationNorADifferenceDealtWith) {
    DefineDireito("CprExcluirConciliado", false);
    Paga({.ValorPrevisto = 95});
    TCprContas& form = Abre(Recebido);
    Sql("update recpag set numeroprotocolo='D'");
    robo.Ok("recarregue a lista");
    Clica(form, "Salvar");

    Sql("update recpag set conciliado='SIM'");
    robo.Ok("recarregue a lista");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

/// Told to repeat it, the user would delete the title that has the cursor by then.
TEST_F(Edicao, WhoeverDeletesATitleThatIsGoneIsToldSo) {
    const TTitulo repetido = Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2"});
    TCprContas& form = AbreNoPrimeiro();
    {
        const QScopedValueRollback<TEvento<>> semAviso(TitulosMudaram, {});
        ExcluiComDependentes(repetido);
    }
    robo.Ok("[NF1], registro " + QString::number(repetido.Recno) +
            ", mudou em outra estação: foi excluído. Nada foi gravado.");
    Clica(form, "Excluir");

    TCprContas& outra = AbreNoPrimeiro();
    Sql("update recpag set tipo='8'");
    robo.Ok("mudou em outra estação: foi enviado para fundos perdidos. Nada foi gravado.");
    Clica(outra, "Excluir");
}

/// Or the date typed anew would settle the next client's.
TEST_F(Edicao, WhoeverPaysATitleThatIsGoneIsLeftOnTheClient) {
    const TTitulo pago = Lanca();
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    {
        const QScopedValueRollback<TEvento<>> semAviso(TitulosMudaram, {});
        ExcluiComDependentes(pago);
    }
    Digita(form, "datapagamento", "15/03/2024");
    robo.Ok("foi excluído");
    Clica(form, "Salvar");
    EXPECT_TRUE(EsperaAte([&] { return form.RecPag().Total() == 1 && form.Grade().NaColuna("cliente"); }));
}

TEST_F(Edicao, AStaleListDeletesNoTitleWhoseDocumentWasCorrectedMeanwhile) {
    const TTitulo repetido = Lanca({.Documento = "NF10"});
    TCprContas& form = AbreNoPrimeiro();
    Sql({"update recpag set documento='NF11' where recno=?", repetido.Recno});
    robo.Ok("recarregue a lista");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select documento from recpag"), "NF11");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
}

/// Overdue in the list, it is given up unasked, or its client pays interest.
TEST_F(Edicao, NobodySettlesOrGivesUpATitleThatAColleaguePutOffMeanwhile) {
    for (const auto& [tipo, comando] : {std::pair(Receber, "Perdido"), {Pagar, "Não pagar"}, {Receber, "Realizado"}}) {
        Sql("delete from recpag where recno>0");
        Lanca({.Tipo = tipo, .DataVencimento = {2024, 1, 10}});
        TCprContas& form = AbreNoPrimeiro(tipo);
        Sql("update recpag set datavencimento='2024-05-20'");
        robo.Ok("recarregue a lista");
        Clica(form, comando);
        EXPECT_EQ(Guardado(Valor("select recno from recpag").toInt()).Tipo, tipo);
        EXPECT_TRUE(EsperaAte([&] { return !form.Status()->Texto().contains("com Atraso"); })) << comando;
    }
}

TEST_F(Edicao, ARefusedPaymentHidesNothingOfWhatAnotherWindowSettledMeanwhile) {
    for (const char* documento : {"1", "2"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    form.RecPag()["valorreal"].Digita("100");
    Sql("update recpag set tipo='4',datapagamento='2024-03-15',valorreal=100 where documento='2'");
    TitulosMudaram();
    Sql("update recpag set datavencimento='2024-05-20' where documento='1'");
    robo.Ok("recarregue a lista");
    Clica(form, "Salvar");
    EXPECT_TRUE(EsperaAte([&] { return !form.RecPag().Localiza("documento", "2") || form.TituloAtual().Pago(); }));
}

TEST_F(Edicao, AStaleListSettlesAndDeletesNothingOfSomebodyWhoGotTheTitleMeanwhile) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    const QString guardado = "2 BETA";
    for (const char* comando : {"Excluir", "Realizado", "Conciliado", "Perdido", "Salvar"}) {
        SCOPED_TRACE(comando);
        Sql("delete from recpag");
        Lanca();
        TCprContas& form = AbreNoPrimeiro();
        Sql("update recpag set cliente='BETA'");
        robo.Ok("recarregue a lista");
        Clica(form, comando);
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,cliente,valorreal) from recpag"), guardado);
        EXPECT_EQ(form.TituloAtual().Cliente, "BETA");
    }
}

TEST_F(Edicao, APaymentGoesIntoNoAccountThatAColleagueGaveTheTitleMeanwhile) {
    Sql("insert into conta (clienteconta,ativa) values ('COFRE','S')");
    MostraFilial();
    for (const auto& [antes, empresa, conta, comando] : {std::tuple("CAIXA", "MATRIZ", "COFRE", "Realizado"),
                                                         {"CAIXA", "FILIAL", "CAIXA", "Realizado"},
                                                         {"", "MATRIZ", "COFRE", "Realizado"},
                                                         {"CAIXA", "MATRIZ", "COFRE", "Salvar"}}) {
        Sql("delete from recpag where recno>0");
        Lanca();
        Sql({"update recpag set clienteconta=?", antes});
        TCprContas& form = AbreNoPrimeiro();
        Sql({"update recpag set empresa=?,clienteconta=?", empresa, conta});
        const QString dada = QString(" ") + empresa + ' ' + conta;
        const auto paga = [&, botao = comando] {
            if (botao == QString("Salvar")) form.RecPag()["conciliado"].Digita("SIM");
            Clica(form, botao);
        };
        robo.Ok("recarregue a lista");
        paga();
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,empresa,clienteconta) from recpag"), "2" + dada);
        paga();
        EXPECT_EQ(Valor("select concat_ws(' ',tipo,empresa,clienteconta) from recpag"), "4" + dada);
    }

    Sql("delete from recpag where recno>0");
    Lanca({.ClienteConta = "CAIXA"});
    TCprContas& form = Abre();
    Sql("update recpag set clienteconta='COFRE'");
    DuploClique(&form.Grade(), 0, "documento");
    robo.Ok("recarregue a lista");
    Clica(form, "Recibo");
    robo.Janela<TReciboNovo>([&](TReciboNovo&) { EXPECT_EQ(form.TituloAtual().ClienteConta, "COFRE"); });
    Clica(form, "Recibo");
}

TEST_F(Edicao, NoTitleGetsAnotherCompanysAccountOrNamesakeBecauseAColleagueChangedOneOfThemMeanwhile) {
    Sql("insert into conta (clienteconta,empresa,ativa) values ('BB','MATRIZ','S'),('COFRE',null,'S')");
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ'),('BETA','FILIAL')");
    MostraFilial();
    const std::pair<QString, QString> empresa{"empresa", "FILIAL"}, conta{"clienteconta", "BB"},
        cliente{"cliente", "BETA"}, soONome{"empresa", "SETE"};
    for (const auto& [minha, dele] : {std::pair(empresa, conta),
                                      {empresa, cliente},
                                      {conta, empresa},
                                      {cliente, empresa},
                                      {conta, soONome},
                                      {cliente, soONome}}) {
        SCOPED_TRACE(qPrintable(minha.first + ' ' + dele.second));
        Sql("delete from recpag where recno>0");
        Lanca({.ClienteConta = "COFRE"});
        TCprContas& form = AbreNoPrimeiro();
        if (dele == soONome) Sql("update empresa set descricao='SETE' where descricao='MATRIZ'");
        Sql({"update recpag set ?=?", Identificador(dele.first), dele.second});
        const QStringList guardado = ColunasDosTitulos("empresa,cliente,clienteconta");
        if (minha == cliente) robo.Sim("Deseja passá-lo");
        form.RecPag()[minha.first].Digita(minha.second);
        if (minha == empresa) robo.Sim("é outro");
        if (dele != soONome) robo.Ok("recarregue a lista");
        Clica(form, "Salvar");
        EXPECT_EQ(ColunasDosTitulos("empresa,cliente,clienteconta") == guardado, dele != soONome);
        Sql("update empresa set descricao='MATRIZ' where descricao='SETE'");
        MontaEmpresasVisiveis();
    }
}

TEST_F(Edicao, ATitleThatAColleagueTookOverLeavesTheListOnceItIsRefused) {
    DefineDireito("cprverusuariologado", false);
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    Lanca({.Documento = "NF1"}), Lanca({.Documento = "NF2"}), Lanca({.Documento = "NF3"});
    TCprContas& form = Abre();
    for (const auto& [documento, coluna, valor] :
         {std::tuple("NF1", "operador", "RUI"), {"NF3", "empresa", "FILIAL"}}) {
        ClicaCelula(&form.Grade(), TextosDaColuna(&form.Grade(), "documento").indexOf(documento), "documento");
        Sql({"update recpag set ?=? where documento=?", Identificador(coluna), valor, documento});
        robo.Ok("não tem direito a ver");
        Clica(form, "Realizado");
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "documento"), QStringList{"NF2"});
}

TEST_F(Edicao, ARefusedReconciliationLeavesNoEditToWhoMayNotEdit) {
    DefineDireito("CprAlterarRecebido", false);
    DefineDireito("AeiIncluirCliente", false);
    Paga({.Cliente = "SUMIU"});
    Paga({.ValorPrevisto = 95});
    TCprContas& form = Abre(Recebido);
    robo.Ok("não Cadastrado");
    Clica(form, "Conciliado");
    EXPECT_FALSE(form.RecPag().EmEdicao());

    form.RecPag().Ultimo();
    robo.Sim("diferença de ( 5,00 )").Ok("foi abortado");
    Clica(form, "Conciliado");
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    form.PainelAberto()->Fecha();
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, AMarkTakenBackBeforeItIsSavedLeavesTheTitlePaidOnlyIfItWas) {
    const auto marcaE = [&](const std::function<void(TCprContas&)>& desfaz) {
        Lanca();
        TCprContas& form = Abre();
        DuploClique(&form.Grade(), 0, "conciliado");
        desfaz(form);
        Clica(form, "Salvar");
        const QString ficou = ColunasDosTitulos("tipo,valorreal,datapagamento,conciliado").join(' ');
        Sql("delete from recpag where recno>0");
        return ficou;
    };
    const auto digita = [](const char* campo, const char* texto) {
        return [=](TCprContas& form) { PreencheCelula(&form.Grade(), campo, texto); };
    };
    const auto outroClique = [](TCprContas& form) { DuploClique(&form.Grade(), 0, "conciliado"); };
    const auto responde = [&](bool pago) {
        const QString pergunta = "o Pagamento deste lançamento com 15/03/2024. Ele já foi pago ?";
        pago ? robo.Sim(pergunta) : robo.Nao(pergunta);
    };
    for (const auto& [pago, ficou] : {std::pair{false, "2|||NÃO"}, {true, "4|100|15/03/2024|NÃO"}}) {
        responde(pago);
        EXPECT_EQ(marcaE(outroClique), ficou);
        responde(pago);
        EXPECT_EQ(marcaE(digita("conciliado", "NÃO\n")), ficou);
    }
    EXPECT_EQ(marcaE(digita("datapagamento", "\b\n")), "2|||NÃO");
    EXPECT_EQ(marcaE(digita("valorreal", "0\n")), "2|0||NÃO");
    // It was paid on another day, and is only not reconciled yet.
    EXPECT_EQ(marcaE([&](TCprContas& form) {
                  digita("datapagamento", "14032024\n")(form);
                  outroClique(form);
              }),
              "4|100|14/03/2024|NÃO");
}

TEST_F(Edicao, ACommandNeverFallsOnTheTitleAfterOneThatLeftTheList) {
    DefineInterruptor("financeirorefreshautomatico");
    for (int i = 0; i < 3; ++i) Lanca({.Tipo = Pagar});
    TCprContas& form = AbreNoPrimeiro(Pagar);
    DuploClique(&form.Grade(), 0, "datapagamento");
    robo.Ok("saiu da faixa").Ok("saiu da faixa");
    DuploClique(&form.Grade(), 0, "datapagamento");
    EXPECT_FALSE(form.RecPag().EmEdicao());

    ClicaCelula(&form.Grade(), 0, "cliente");
    Digita(form, "valorreal", "100");
    Clica(form, "Não pagar");
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,3,1");
}

TEST_F(Edicao, APanelThatLocksTheTitlesClosesTheFilter) {
    Lanca();
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    const TPainelFlutuante* filtro = form.PainelAberto();
    Clica(form.Botao(TComando::Clonar));
    EXPECT_FALSE(filtro->Aberto());
}

TEST_F(Edicao, ANumberTypedAnewBecomesNoAmountOfTheTitleAtHand) {
    Lanca();
    TCprContas& form = Abre();
    const std::pair<const char*, std::function<void()>> gestos[] = {
        {"Esc in the filter",
         [&] {
             Tecla(form, Qt::CTRL | Qt::Key_F);
             torvic::Digita(form, "15");
             Tecla(form, Qt::Key_Escape);
         }},
        {"Cancelar in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15");
             Clica(form, "Cancelar");
         }},
        {"Esc in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15\t");
             form.Grade().SelecionaColuna("valorprevisto");
             robo.Sim("descarta o que não foi gravado");
             Tecla(form, Qt::Key_Escape);
         }},
        {"sort in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15");
             robo.Sim("os dados alterados serão perdidos");
             ClicaTitulo(&form.Grade(), "documento");
         }},
    };
    for (const auto& [gesto, faz] : gestos) {
        SCOPED_TRACE(gesto);
        ClicaCelula(&form.Grade(), 0, "valorprevisto");
        faz();
        robo.Nao("Deseja passá-lo a [12]");
        torvic::Digita(form, "12\n");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
    }
}

TEST_F(Edicao, RightsGuardValuesFieldsAndReconciliation) {
    for (const char* chave : {"CprMudaValorRecebido", "CprConciliarRecebido", "cpraltdocreceber", "CprIncluirReceber"})
        DefineDireito(chave, false);
    const TTitulo pago = Paga();
    Lanca({.Documento = "NF1"});
    TCprContas& recebidos = Abre(Recebido);
    robo.Ok("Valor de um evento já Recebido").Ok("Valor de um evento já Recebido").Ok("não tem direito a conciliar");
    Digita(recebidos, "valorreal", "1");
    Digita(recebidos, "datapagamento", "\b");
    DuploClique(&recebidos.Grade(), 0, "conciliado");
    EXPECT_FALSE(recebidos.RecPag().EmEdicao());
    EXPECT_TRUE(Guardado(pago.Recno).MesmaSituacao(pago));

    TCprContas& abertos = Abre();
    robo.Ok("Campos em Cinza");
    PreencheCelula(&abertos.Grade(), "documento", "X");
    EXPECT_EQ(abertos.TituloAtual().Documento, "NF1");
    // Told nothing, whoever asks for a new title types it over the chosen one.
    robo.Ok("não pode incluir").Ok("não pode incluir");
    Tecla(abertos, Qt::Key_Insert);
    Tecla(abertos, Qt::CTRL | Qt::Key_N);

    // The rule refuses by itself, whatever the button allows.
    DefineDireito("CprExcluirReceber", false);
    robo.Ok("não pode Excluir esse lançamento");
    Protege([&] { abertos.RecPag().Exclui(); });
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
}

TEST_F(Edicao, AValueThatTheUserMayNotChangeStaysWhileTheTitleIsGivenUp) {
    DefineDireito("CprMudaValorReceber", false);
    Lanca({.Tipo = Perdido});
    TCprContas& perdidos = Abre(Perdido);
    robo.Ok("Valor a Receber");
    Digita(perdidos, "valorprevisto", "1");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
}

TEST_F(Edicao, ADocumentTiedToASaleStays) {
    Sql("insert into venda (numero,tipo) values ('VN-1','1')");
    Lanca({.Documento = "VN-1-F02"});
    TCprContas& form = Abre();
    robo.Ok("Vinculado a uma Movimentação de Estoque");
    Digita(form, "documento", "X");
    EXPECT_EQ(form.TituloAtual().Documento, "VN-1-F02");

    Sql("update venda set tipo='C'");
    Digita(form, "documento", "X");
    EXPECT_EQ(form.TituloAtual().Documento, "X");
}

TEST_F(Edicao, ADateTypedInTheReconciledColumnIsNotDroppedWithoutAWord) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    // Where Enter left the cursor after the amount of the last payment.
    form.Grade().SelecionaColuna("conciliado");
    torvic::Digita(form, "01032024");
    robo.Ok("não é SIM nem NÃO");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.Grade().NaColuna("conciliado"));
    Tecla(form, Qt::Key_Escape);
    torvic::Digita(form, "S\n");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.TituloAtual().Pago());
}

TEST_F(Edicao, ADateTypedOneColumnTooEarlyInANewTitleBecomesNoLotUnasked) {
    Sql("update conta set layoutcnab='400'");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.Grade().SelecionaColuna("loteconta");
    robo.Nao("[30032024], parece a data 30/03/2024");
    torvic::Digita(form, "30032024\n");
    EXPECT_TRUE(form.Grade().NaColuna("loteconta"));
    Tecla(form, Qt::Key_Escape);
    torvic::Digita(form, "123\n");
    EXPECT_EQ(form.RecPag()["loteconta"].Texto(), "123");
}

TEST_F(Edicao, AFunctionKeyStruckWithADigitCutsNothingOffTheValue) {
    Lanca();
    TCprContas& form = Abre();
    form.Grade().SelecionaColuna("valorprevisto");
    torvic::Digita(form, "12");
    for (const Qt::Key vizinha : {Qt::Key_F3, Qt::Key_F4, Qt::Key_F5, Qt::Key_F6}) Tecla(form, vizinha);
    torvic::Digita(form, "34,56\n");
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, 1234.56_rs);
}

TEST_F(Edicao, ADocumentThatIsNotToBeDoubledStaysInItsCellToBeCorrected) {
    Lanca({.Documento = "NF2"});
    Lanca({.Documento = "NF3"});
    TCprContas& form = Abre();
    form.RecPag().Localiza("documento", "NF2");
    Digita(form, "documento", "NF2");  // its own number is nobody else's
    robo.Nao("Número de Documento já existe");
    Digita(form, "documento", "NF3");
    EXPECT_EQ(ControleDe<QLineEdit>(form.Grade())->text(), "NF3");
    torvic::Digita(form, "NF4\n");
    EXPECT_EQ(form.TituloAtual().Documento, "NF4");
}

TEST_F(Edicao, APairIsChangedAndDeletedTogetherOrNotAtAll) {
    Paga({.DocumentoAuxiliar = "DOC-1"});
    Paga({.Tipo = Pago, .DocumentoAuxiliar = "DOC-1"});
    TCprContas& form = Abre(Recebido);
    robo.Ok("não é permitido alterar esse campo");
    Digita(form, "cliente", "X");
    Digita(form, "valorreal", "70");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select sum(valorprevisto+valorreal) from recpag"), "280");

    Sql("insert into hstconta (tipo,documentoauxiliar,datadocumento) select tipo,documentoauxiliar,datadocumento from "
        "recpag where tipo='3'");
    robo.Ok("está no histórico").Ok("está no histórico");
    Digita(form, "valorreal", "80");
    Tecla(form, Qt::Key_Escape);
    Clica(form, "Excluir");
    Sql("delete from hstconta");

    robo.Nao("documento associado");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
    robo.Sim("documento associado");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
    EXPECT_EQ(LinhasDoLog("Exclusão de Financeiro").size(), 1);
}

TEST_F(Edicao, DeletingATitleTellsOfItsSlipWhichCanStillBePaid) {
    DefineInterruptor("confirmaexclusao");
    Lanca({.FormaPagamento = "BOLETO", .NumeroDocumento = "105"});
    robo.Nao("(105). O cliente ainda pode pagar");
    Clica(Abre(), "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, HalfAPairIsNotWrittenOnceTheOtherHalfWasArchivedMeanwhile) {
    const TTitulo recebido = Paga({.DocumentoAuxiliar = "DOC-1"});
    TCprContas& form = Abre(Recebido);
    Digita(form, "valorreal", "70");
    Sql("insert into hstconta (tipo,documentoauxiliar,datadocumento) select '3','DOC-1',datadocumento from recpag");
    robo.Ok("está no histórico");
    Clica(form, "Salvar");
    EXPECT_THROW(ExcluiComDependentes(recebido), TErro);
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "100");
    form.RecPag().Cancela();
}

TEST_F(Edicao, HalfAPairIsNotWrittenByWhoeverMayNotSeeTheOtherHalf) {
    Paga({.DocumentoAuxiliar = "DOC-1"});
    Paga({.Tipo = Pago, .DocumentoAuxiliar = "DOC-1"});
    Sql("update recpag set operador=if(tipo='4','ANA','RUI')");
    DefineDireito("cprverusuariologado", false);
    TCprContas& form = Abre(Recebido);
    Digita(form, "valorreal", "70");
    robo.Ok("não tem direito a ver");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "200");
    form.RecPag().Cancela();
}

TEST_F(Edicao, DeletingAsksBeforeItDropsWhatWasTyped) {
    Lanca();
    TCprContas& form = Abre();
    Digita(form, "valorprevisto", "77");
    robo.Nao("descarta o que não foi gravado");
    Clica(form, "Excluir");
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, TMoeda(77));
    form.RecPag().Cancela();

    Clica(form, "Incluir");
    Digita(form, "documento", "NOVO");
    robo.Nao("descarta o que não foi gravado").Sim("descarta o que não foi gravado");
    Clica(form, "Excluir");
    EXPECT_EQ(form.TituloAtual().Documento, "NOVO");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, TheTitleThatIsAskedAboutIsInSightAfterTheWheelTookTheListElsewhere) {
    for (int i = 0; i < 45; ++i) Lanca();
    TCprContas& form = AbreNoPrimeiro();
    DefineInterruptor("confirmaexclusao");
    const auto topo = [&] { return form.Grade().visualRect(form.Grade().CelulaAtual()).top(); };
    form.Grade().scrollToBottom();
    EXPECT_LT(topo(), 0);
    robo.Nao("Deseja excluir este registro");
    Clica(form, "Excluir");
    EXPECT_GE(topo(), 0);

    form.Grade().scrollToBottom();
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
    EXPECT_FALSE(form.TituloAtual().Pago());

    // The last columns, of the same titles.
    form.resize(911, 512);
    form.Grade().SelecionaColuna("empresa");
    QScrollBar& colunas = *form.Grade().horizontalScrollBar();
    colunas.setValue(colunas.maximum());
    EXPECT_LT(form.Grade().visualRect(form.Grade().CelulaAtual()).right(), 0);
    robo.Nao("Deseja excluir este registro");
    Clica(form, "Excluir");
    EXPECT_EQ(colunas.value(), colunas.maximum());
    Clica(form, "Realizado");
    EXPECT_TRUE(form.TituloAtual().Pago());
}

TEST_F(Edicao, TheSourceOfASplitCannotBeDeleted) {
    Paga({.TipoLancamento = Lancamento::Distribuido, .DocumentoAuxiliar = "DT-1{M}"});
    Lanca({.TipoLancamento = Lancamento::Distribuidor, .DocumentoAuxiliar = "DT-1"});
    robo.Ok("existe um (DISTRIBUIDOR) associado");
    Clica(Abre(Recebido), "Excluir");
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
}

TEST_F(Edicao, MovesBetweenTypesAreLoggedOnlyWhenSaved) {
    const qint64 recno = Lanca({.Cliente = "SUMIU"}).Recno;
    DefineDireito("AeiIncluirCliente", false);
    robo.Sim("fundos perdido").Ok("não Cadastrado");
    Clica(AbreNoPrimeiro(), "Perdido");
    EXPECT_THAT(LinhasDoLog("Fundos Perdidos Envio"), ElementsAre());

    // Its slip may still be paid, or protested.
    Sql("update recpag set cliente='ACME',numerodocumento='101'");
    robo.Sim("fundos perdido ) ?\n\nTêm número de boleto:");
    Clica(AbreNoPrimeiro(), "Perdido");
    EXPECT_THAT(LinhasDoLog("Fundos Perdidos Envio"),
                ElementsAre(Truly([](const QString& linha) { return linha.endsWith("Cliente=ACME Valor=100,00"); })));
    robo.Sim("Receber/Recebida");
    Clica(AbreNoPrimeiro(Perdido), "Ativar");
    EXPECT_EQ(Guardado(recno).Tipo, Receber);

    const qint64 conta = Lanca({.Tipo = Pagar}).Recno;
    robo.Sim("não serão pagas").Sim("contas a pagar");
    Clica(AbreNoPrimeiro(Pagar), "Não pagar");
    EXPECT_EQ(Guardado(conta).Tipo, NaoPagar);
    Clica(AbreNoPrimeiro(NaoPagar), "Ativar Pagar");
    Tecla(AbreNoPrimeiro(Pagar), Qt::ALT | Qt::Key_C);
    EXPECT_EQ(Valor({"select concat(tipo,conciliado,valorreal) from recpag where recno=?", conta}), "3SIM100.0000");
}

TEST_F(Edicao, ClosingAfterASaveSortsTheTypesOutAndDropsTheMarks) {
    Lanca();
    Sql("insert into recpag (tipo) values ('K')");
    Abre().close();
    EXPECT_EQ(Valor("select max(tipo) from recpag"), "K");

    TCprContas& form = Abre();
    Clica(form, "Salvar");
    DuploClique(&form.Grade(), 0, "documento");
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(Valor("select group_concat(tipo,coalesce(anexado,'') order by recno) from recpag"), "2,1");
    EXPECT_TRUE(SemMarcas());
}

TEST_F(Edicao, AnIncrementalHistoryIsOnlyAddedTo) {
    DefineInterruptor("financeirohistoricoincremental");
    Lanca({.Historico = "primeiro"});
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EHistorico"));
    robo.Janela<TFrmComplementarMemo>([](TFrmComplementarMemo& janela) {
        Preenche(janela.MemoDestino, "segundo");
        Clica(janela, "Siga");
    });
    torvic::Digita(form, "x");
    EXPECT_THAT(form.TituloAtual().Historico.toStdString(), testing::ContainsRegex("segundo(.|\n)*primeiro"));
}

TEST_F(Edicao, DeletingATitleTellsNothingOfWhatAColleaguePostedFromIt) {
    const TTitulo titulo = Lanca();
    Lanca({.Tipo = ComissaoPagar, .Operador = "RUI", .NovoVinculo = {TParentesco::Comissao, titulo.Identidade}});
    DefineDireito("cprverusuariologado", false);
    TCprContas& form = Abre();
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select group_concat(operador) from recpag"), "RUI");
}

}  // namespace
}  // namespace torvic
