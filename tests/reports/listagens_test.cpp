#include "apoio.h"
#include "common/sessao/alcance.h"
#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "db/acesso/comandos.h"
#include "platform/dataset/dataset.h"
#include "platform/report/leiaute/paginacao.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

using Listagens = TTesteDeRelatorio;

const QString NomeLongo = "ASSOCIAÇÃO DOS PRODUTORES RURAIS E PEQUENOS COMERCIANTES DO VALE DO SÃO FRANCISCO";

TEST_F(Listagens, AFlatListingReadsADatasetWithoutMovingIt) {
    TDataset dados;
    dados.Abre(TcDb->Rede, TSql("select 1 recno, 'ANA' nome, 1234.5e0 valor, cast('2024-03-05 09:07:00' as datetime) "
                                "dia, 'pago\r\nem cheque' nota union select 2, 'BIA', null, null, null"));
    dados["valor"].Formato = "#,##0.000";
    dados.Calcula("dobro", TTipoValor::Real, [](const TRegistro& linha) { return linha["valor"].Moeda() * 2; });
    dados.Ultimo();
    const TGenerico01 listagem{.Titulos = {"Títulos [1]"},
                               .Dados = DadosDe(dados),
                               .Colunas = {{"Nome", "NOME"},
                                           {"Valor", "valor"},
                                           {"Dobro", "dobro", 80, "#,##0.00"},
                                           {"Dia", "dia", 100, "dd/mm/yy hh:mm"},
                                           {.Titulo = "Mais um", .Formula = "valor + 1"}},
                               .Somas = {{"Total:", "dobro"}},
                               .MbDetalhada = "nota",
                               .QrMemo1 = {"Conferido"}};
    EXPECT_THAT(Lido(Prepara(listagem.Layout())),
                AllOf(HasSubstr("Títulos [1]"), HasSubstr("Data: | 15/03/2024 10:20:30"), HasSubstr("Oper: | ANA"),
                      HasSubstr("ANA | 1.234,500 | 2.469,00 | 05/03/24 09:07 | 1235,5\npago"),
                      HasSubstr("BIA | 0,00 | 1\nTotal: | 2.469,00\nConferido")));
    EXPECT_EQ(dados.Recno(), 2);

    PreparaRelatorio(listagem.Layout(), {.Modo = TModoRelatorio::Imprimir, .Dataset = &dados});
    EXPECT_EQ(dados.Recno(), 1);
    PreparaRelatorio(listagem.Layout(), {.Modo = TModoRelatorio::Imprimir, .Dataset = &dados, .RecnoRetorno = 2});
    EXPECT_EQ(dados.Recno(), 2);
}

TEST_F(Listagens, LandscapeKeepsWideColumnsAndATotalStaysUnderEvenTheFirst) {
    const TDocumento documento = Prepara(TGenerico01{.Dados = DadosEmMemoria({"valor", "nome"}, {{7, "A"}, {8, "B"}}),
                                                     .Colunas = {{"Valor", "valor", 96, "0"}, {"Nome", "nome", 960}},
                                                     .Somas = {{"Total", "valor", "0"}},
                                                     .Paisagem = true}
                                             .Layout());
    EXPECT_EQ(documento.Papel, QSizeF(297, 210));
    EXPECT_THAT(Lido(documento), HasSubstr("15 | Total"));
    for (const TOperacao& op : documento.Paginas[0].Operacoes) {
        if (const auto* texto = std::get_if<TOpTexto>(&op); texto && texto->Valor.index() != 0) {
            EXPECT_NEAR(texto->Caixa.right(), 6 + 25.4, 1);
        }
    }
}

TEST_F(Listagens, ColumnsWiderThanThePageShrinkAndLoseNoDigit) {
    DefineInterruptor("ImprimeAmarelo");
    TGenerico01 listagem{.Titulos = {"Listagem Sintética de Contas a Receber com Histórico", NomeLongo, NomeLongo},
                         .Dados = DadosEmMemoria({"nome", "valor"}, {{NomeLongo, 123456789.12_rs}, {"B", 1}, {"C", 2}}),
                         .Colunas = {{"Cortado", "nome", 400},
                                     {.Titulo = "Inteiro", .Campo = "nome", .Largura = 400, .Cresce = true},
                                     {"Valor", "valor", 50, "#,##0.00"}},
                         .Somas = {{"Total:", "valor"}}};
    const TDocumento documento = Prepara(listagem.Layout());
    SalvaPng(documento, "listagem_longa");
    EXPECT_THAT(Lido(documento), HasSubstr("123.456.789,12"));
    int amarelas = 0;
    for (const TOperacao& op : documento.Paginas[0].Operacoes) {
        if (const auto* texto = std::get_if<TOpTexto>(&op)) {
            EXPECT_LE(texto->Caixa.right(), 204.01);
        }
        if (const auto* fundo = std::get_if<TOpRetangulo>(&op)) amarelas += fundo->Fundo == Cores::Foco.rgb();
    }
    EXPECT_EQ(amarelas, 1);
}

TEST_F(Listagens, EachGroupWithRowsHasItsSumsAndEndsItsPage) {
    const TGenerico02 listagem{
        .Titulos = {"Visitas"},
        .Grupos = DadosEmMemoria({"nome", "visitas"}, {{"CAIO", 0}, {"ANA", 2}, {"BIA", 1}}),
        .MasterLabel = "Vendedor",
        .MasterDb = "nome",
        .MasterComplementoLabel = "Visitas:",
        .MasterComplemento = "visitas",
        .ComplementoADireita = true,
        .Sub =
            [](TDados& grupo) {
                return DadosDe(AbrirArquivo({"select 'LOJA' nome, 10.25 valor union select 'BAR', 5 limit ?",
                                             grupo.Campo("visitas").Texto().toInt()}));
            },
        .Colunas = {{"Cliente", "nome", 300}, {"Valor", "valor", 100, "#,##0.00"}},
        .SomasParciais = {{"Parcial:", "valor"}},
        .Somas = {{"Geral:", "valor"}}};
    const TDocumento documento = Prepara(listagem.Layout());
    SalvaPng(documento, "listagem_grupos");
    EXPECT_THAT(Lido(documento, 1), HasSubstr("Vendedor CAIO | Visitas: 0\nVendedor ANA | Visitas: 2\nCliente | Valor\n"
                                              "LOJA | 10,25\nBAR | 5,00\nParcial: | 15,25\n"));
    EXPECT_THAT(Lido(documento, 2),
                HasSubstr("Vendedor BIA | Visitas: 1\nCliente | Valor\nLOJA | 10,25\nParcial: | 10,25"));
    EXPECT_THAT(Lido(documento), HasSubstr("Geral: | 25,50"));
}

TEST_F(Listagens, CardsPrintOnlyBoundPairs) {
    TImpGenerico03 cartoes{.Titulos = {"Listagem Analítica"},
                           .Dados = ListagemDeTitulos(2).Dados,
                           .Pares = {{"Cliente", {5, 2}, "cliente", {60, 2}, 200},
                                     {"Solto", {300, 2}, "", {360, 2}},
                                     {"Valor", {5, 20}, "valor", {60, 20}, 80, "#,##0.00"}},
                           .AlturaBanda = 40,
                           .Somas = {{"Total:", "valor"}}};
    Imprime(cartoes.Layout(), {.Visualizar = false});
    ASSERT_EQ(impressoras_.Impressos.size(), 1);
    SalvaPng(impressoras_.Impressos[0].Documento, "listagem_cartoes");
    EXPECT_THAT(Lido(impressoras_.Impressos[0].Documento),
                HasSubstr("Cliente | CLIENTE 2\nValor | 1.234,50\nTotal: | 2.469,00"));

    cartoes.Dados = LinhaUnica({{"cliente", NomeLongo}, {"valor", TMoeda(1)}});
    const TDocumento longo = Prepara(cartoes.Layout());
    SalvaPng(longo, "listagem_cartao_longo");
    EXPECT_THAT(Lido(longo), HasSubstr("FRANCISCO"));
    EXPECT_THAT(DefeitosDoDocumento(longo), testing::IsEmpty());
}

TEST_F(Listagens, WithoutRowsNothingIsPrintedAndTheUserIsTold) {
    TGenerico01 plana = ListagemDeTitulos(0);
    plana.QrMemo1 = {"Conferido"};
    const TGenerico02 agrupada{.Titulos = {"Visitas"}, .Grupos = plana.Dados, .Somas = plana.Somas};
    const TImpGenerico03 cartoes{.Titulos = {"Listagem Analítica"}, .Dados = plana.Dados, .Somas = plana.Somas};
    for (const TLayout& layout : {plana.Layout(), agrupada.Layout(), cartoes.Layout()}) {
        robo_.Ok("Não foi encontrado registro");
        PreparaRelatorio(layout, {.Modo = TModoRelatorio::Imprimir});
    }
    EXPECT_THAT(impressoras_.Impressos, testing::IsEmpty());
}

TEST_F(Listagens, LabelsStartAtTheSameHeightOnEverySheet) {
    const auto etiquetas = DadosEmMemoria({"ETIQUETA1", "ETIQUETA2", "ETIQUETA3"});
    for (int i = 0; i < 13; ++i) etiquetas->Adiciona({"ANA\r\nRUA A", "BIA", "OCULTA"});
    const TDocumento folhas = Prepara(TMalaDireta{.Etiqueta = etiquetas, .Larguras = {300, 300}}.Layout());
    ASSERT_EQ(folhas.TotalPaginas(), 2);
    const auto primeira = [&](int pagina) { return std::get<TOpTexto>(folhas.Paginas[pagina].Operacoes[0]).Caixa; };
    EXPECT_EQ(primeira(0), primeira(1));
    EXPECT_THAT(Lido(folhas), AllOf(HasSubstr("BIA"), Not(HasSubstr("OCULTA"))));
}

TEST_F(Listagens, TheServiceSheetComesTwiceOnOnePage) {
    const TDocumento nota = Prepara(TTcNotaServico{.EmpresaVenda = NomeLongo,
                                                   .QrNumero = "77",
                                                   .QrFantasia = NomeLongo,
                                                   .QrProblema = NomeLongo.repeated(9),
                                                   .QrValor = "R$ 1.234,50"}
                                        .Layout());
    SalvaPng(nota, "nota_servico");
    EXPECT_EQ(nota.TotalPaginas(), 1);
    EXPECT_EQ(TextoDoDocumento(nota).count("Total  a Pagar : R$ 1.234,50"), 2);
}

TEST_F(Listagens, TheHeadingIsTheFullNameElseTheLegalOneElseTheFirms) {
    const auto cabecalho = [](const QString& empresa) {
        const TDadosEmpresa dados = CarregaDadosEmpresa(empresa);
        return QStringList{dados.Nome, dados.Linha2, dados.Linha3, dados.Cnpj}.join('|').toStdString();
    };
    Variaveis.EmpresaNomeCompleto = "FIRMA";
    TcDb->Rede.Executa(
        "update empresa set EmpresaNomeCompleto=' ', RazaoSocial='RAZÃO', Endereco='RUA', "
        "Bairro='SÉ', Cidade='OLINDA', SiglaEstado='PE', Cep='1', Telefone='2', Cnpj='3', VendaMensagem='A', "
        "VendaDados='B'");
    EXPECT_EQ(cabecalho("MATRIZ"), "RAZÃO|RUA|SÉ Cep:1 Tel.:2|3");
    EXPECT_EQ(CarregaDadosEmpresa("MATRIZ").Remetente, "RUA, SÉ\nOLINDA - PE Cep:1 Tel.:2");
    TcDb->Rede.Executa("update empresa set EmpresaNomeCompleto='COMPLETO'");
    EXPECT_EQ(cabecalho("MATRIZ"), "COMPLETO|A|B|3");
    EXPECT_EQ(CarregaDadosEmpresa("MATRIZ").Remetente, "A\nB");
    TcDb->Rede.Executa("update empresa set VendaMensagem='', VendaDados=''");
    EXPECT_EQ(CarregaDadosEmpresa("MATRIZ").Remetente, "RUA, SÉ\nOLINDA - PE Cep:1 Tel.:2");
    EXPECT_EQ(CarregaDadosEmpresa("M%").Nome, "FIRMA");

    TcDb->Rede.Executa(
        "insert into empresa set descricao='FILIAL',logomarca='figura',razaosocial='FILIAL LTDA',endereco='RUA B',"
        "cidade='OLINDA'");
    const auto daFilial = TimbreDaEmpresa("FILIAL").ParaModelo();
    EXPECT_EQ(daFilial->Campo("empresanomecompleto").Texto(), "FILIAL LTDA");
    EXPECT_EQ(daFilial->Campo("vendamensagem").Texto() + '|' + daFilial->Campo("vendadados").Texto(), "RUA B|OLINDA");
    TcDb->Rede.Executa("update empresa set empresanomecompleto='FILIAL SUL' where descricao='FILIAL'");
    EXPECT_EQ(TimbreDaEmpresa("FILIAL").ParaModelo()->Campo("empresanomecompleto").Texto(), "FILIAL SUL");
    EXPECT_EQ(TimbreDaEmpresa("FILIAL").ParaModelo()->Campo("vendamensagem").Texto(), "RUA B");

    TcDb->Rede.Executa("update configgeral set empresa='FIRMA',enderecoempresa2='RUA'");
    RecarregaConfiguracoes();
    const auto timbre = TimbreDaEmpresa("").ParaModelo();
    EXPECT_EQ(timbre->Campo("vendamensagem").Texto(), "RUA");
    EXPECT_EQ(timbre->Campo("vendadados").Texto(), "") << "it still asks to be filled in";
}

TEST_F(Listagens, EachOfSeveralCompaniesSignsAsItselfWhicheverIsInUse) {
    const auto emitente = [](const QString& emUso, const QString& empresa) {
        UsaEmpresa(emUso);
        const TDadosEmpresa dados = TimbreDaEmpresa(empresa);
        return (dados.Nome + '|' + dados.Remetente + '|' + dados.Cidade).toStdString();
    };
    TcDb->Rede.Executa("update empresa set razaosocial='SETE LTDA',endereco='RUA A',cidade='ITABUNA'");
    TcDb->Rede.Executa("update configgeral set empresa='Casa Sete',enderecoempresa2='Rua A, 7',cidadeempresa='Ilhéus'");
    EXPECT_EQ(emitente("MATRIZ", "MATRIZ"), "Casa Sete|Rua A, 7|Ilhéus");

    TcDb->Rede.Executa(
        "insert into empresa set descricao='FILIAL',razaosocial='OITO LTDA',endereco='RUA B',cidade='OLINDA'");
    AtualizaAlcance();
    for (const QString emUso : {"MATRIZ", "FILIAL"}) {
        EXPECT_EQ(emitente(emUso, "MATRIZ"), "SETE LTDA|RUA A\nITABUNA|ITABUNA");
        EXPECT_EQ(emitente(emUso, "FILIAL"), "OITO LTDA|RUA B\nOLINDA|OLINDA");
    }
}

TEST_F(Listagens, TheOnlyCompanyHasTheAddressAndCnpjOfTheSettingsWhereItsRecordHasNone) {
    TcDb->Rede.Executa(
        "update empresa set razaosocial='SETE LTDA',cnpj='  .   .   /    -  ',cep='     -   ',telefone='(  )     -    "
        "'");
    TcDb->Rede.Executa("update configgeral set empresa='Casa Sete',enderecoempresa2='Rua A, 7',cnpjempresa='11'");
    const auto remetente = [] {
        RecarregaConfiguracoes();
        const TDadosEmpresa dados = CarregaDadosEmpresa("MATRIZ");
        return (dados.Nome + '|' + dados.Remetente + '|' + dados.Cnpj).toStdString();
    };
    EXPECT_EQ(remetente(), "SETE LTDA|Rua A, 7|11");
    TcDb->Rede.Executa("update empresa set empresanomecompleto='Sete'");
    EXPECT_EQ(remetente(), "Sete|Rua A, 7|11");
    TcDb->Rede.Executa("update empresa set endereco='RUA B',cnpj='22'");
    EXPECT_EQ(remetente(), "Sete|RUA B|22");
}

TEST_F(Listagens, WhatIsOfNoneOrOfAnUndescribedCompanyIsTheFirmsWhicheverIsInUse) {
    TcDb->Rede.Executa("update configgeral set empresa='Casa Sete',enderecoempresa2='Rua A, 7',cidadeempresa='Ilhéus'");
    TcDb->Rede.Executa(
        "insert into empresa set descricao='FILIAL',empresanomecompleto='FILIAL SUL',vendadados='RUA B',"
        "cidade='OLINDA'");
    AtualizaAlcance();
    for (const QString emUso : {"MATRIZ", "FILIAL"}) {
        UsaEmpresa(emUso);
        for (const QString empresa : {"", "MATRIZ"}) {
            const TDadosEmpresa dados = TimbreDaEmpresa(empresa);
            EXPECT_EQ((dados.Nome + '|' + dados.Remetente + '|' + dados.Cidade).toStdString(),
                      "Casa Sete|Rua A, 7|Ilhéus")
                << emUso.toStdString();
        }
    }
}

TEST_F(Listagens, WhatIsOfSeveralCompaniesBearsTheNamesOfAllUntilTheSettingsNameTheFirm) {
    TcDb->Rede.Executa("update empresa set razaosocial='SETE LTDA',endereco='RUA A'");
    TcDb->Rede.Executa("insert into empresa set descricao='FILIAL',razaosocial='OITO LTDA',endereco='RUA B'");
    TcDb->Rede.Executa("insert into empresa set descricao='FECHADA',razaosocial='NOVE LTDA',ativo='N'");
    AtualizaAlcance();
    const auto timbre = [] {
        const TDadosEmpresa dados = TimbreDasEmpresas({"MATRIZ", "FILIAL"});
        return (dados.Nome + '|' + dados.Remetente).toStdString();
    };
    UsaEmpresa("MATRIZ");
    EXPECT_EQ(timbre(), "SETE LTDA / OITO LTDA|RUA A");
    UsaEmpresa("FILIAL");
    EXPECT_EQ(timbre(), "SETE LTDA / OITO LTDA|RUA B");
    TcDb->Rede.Executa("update empresa set razaosocial='SETE LTDA'");
    UsaEmpresa("FILIAL");
    EXPECT_EQ(timbre(), "SETE LTDA|RUA B") << "branches of one firm";
    TcDb->Rede.Executa("update configgeral set empresa='GRUPO',enderecoempresa2='RUA C'");
    EXPECT_EQ(timbre(), "GRUPO|RUA C");
}

TEST_F(Listagens, ACompanyRegisteredOnlyByItsTradeNameBearsThatOne) {
    const auto emitente = [](const QString& empresa) {
        RecarregaConfiguracoes();
        const TDadosEmpresa dados = TimbreDaEmpresa(empresa);
        return (dados.Nome + '|' + dados.Remetente).toStdString();
    };
    TcDb->Rede.Executa("update empresa set fantasia='Casa Sete',endereco='RUA A',numero='7',complemento='SALA 305'");
    EXPECT_EQ(emitente("MATRIZ"), "Casa Sete|RUA A, 7, SALA 305") << "it asked to be configured";
    EXPECT_EQ(CarregaDadosEmpresa("MATRIZ").Remetente, "RUA A, 7, SALA 305");
    TcDb->Rede.Executa("update empresa set numero='',complemento=''");
    TcDb->Rede.Executa("update configgeral set empresa='',enderecoempresa1='',enderecoempresa2=''");
    EXPECT_EQ(emitente("MATRIZ"), "Casa Sete|RUA A") << "its papers bore no name";
    TcDb->Rede.Executa("update configgeral set empresa='Casa 7'");
    EXPECT_EQ(emitente("MATRIZ"), "Casa 7|RUA A") << "they bore no address";
    TcDb->Rede.Executa("update configgeral set empresa='Casa Sete',enderecoempresa2='Rua A, 7'");
    TcDb->Rede.Executa("insert into empresa set descricao='FILIAL',fantasia='Loja Sul',endereco='RUA B'");
    EXPECT_EQ(emitente("FILIAL"), "Loja Sul|RUA B");

    // One that has none of the two, until the settings name the firm.
    TcDb->Rede.Executa("update empresa set fantasia='' where descricao='MATRIZ'");
    EXPECT_EQ(emitente("MATRIZ"), "Casa Sete|Rua A, 7");
    TcDb->Rede.Executa("update configgeral set empresa=''");
    RecarregaConfiguracoes();
    UsaEmpresa("FILIAL");
    EXPECT_EQ(TimbreDaEmpresa("MATRIZ").Nome, "MATRIZ") << "its papers bore the name of the one in use";
}

}  // namespace
}  // namespace torvic
