#include "finance/boletos/emissao.h"

#include <future>

#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "finance/baixa/baixa_multipla.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/boletos_avulsos.h"
#include "finance/boletos/emissor.h"
#include "finance/boletos/pagador.h"
#include "finance/lancamentos/clones.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "platform/widgets/painel.h"
#include "reports/visor/visores.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

class Emissao : public TTesteDeCobranca {
protected:
    static std::vector<TBoleto> Emite() { return NumeraBoletos(LeTitulos(DoTeste())); }
    static QString Numeros() { return ColunasDosTitulos("numerodocumento").join(','); }
    static QString Contadores() {
        return Valor("select concat(nossonumero,'/',numerolote) from conta where clienteconta='COBRANCA'");
    }
    static void AlteraConta(const TSql& atribuicoes) {
        Sql({"update conta set ? where clienteconta='COBRANCA'", atribuicoes});
    }
    /// Such as after the firm went to another branch of its bank. The closed one is the company's, the new one
    /// nobody's.
    static void TrocaAContaPorOutraDeMesmoNome() {
        Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
            "nomecedente,cpfcnpj,tipoinscricao,nossonumero) select 'S',clienteconta,null,nomebanco,agencia,'77777-7',"
            "carteira,codigocedente,nomecedente,cpfcnpj,tipoinscricao,500 from conta where clienteconta='COBRANCA'");
        AlteraConta("ativa=if(nossonumero<500,'N',ativa)");
    }
    static QStringList Remessas() { return QDir(PastaDeRemessas()).entryList(QDir::Files); }
    /// A colleague holds something that it needs, and goes on as soon as `espera` counts somebody who waits for it.
    static QString RecusaDaRemessa(const std::vector<TBoleto>& boletos, TConexao& colega, const TSql& espera,
                                   const std::function<void()>& continua) {
        std::atomic_bool remeteu = false;
        const auto trabalho = std::async(std::launch::async, [&] {
            // The server renews that count only for whoever lets 0.1 s pass.
            while (!remeteu && colega.Valor(espera).Inteiro() == 0) QThread::msleep(200);
            continua();
        });
        const QString recusa = RecusaDe([&] { GravaRemessa(boletos); });
        remeteu = true;
        return recusa;
    }
    static void Imprime() {
        GravaBoletos(Emite());
        TBoletoBancario form;
        Clica(form, "Siga");
    }
    void ImprimeSemPergunta() {
        robo.Janela<TPreImprimeNovo>([](TPreImprimeNovo&) {});
        Imprime();
    }
};

TEST_F(Emissao, WithoutTheRightToChangeOnlyASecondCopyComesOut) {
    LancaBoleto();
    Emite();
    DefineDireito("CprAlterarReceber", false);
    const std::vector<TBoleto> segundaVia = Emite();
    EXPECT_TRECHO(RecusaDe([&] { GravaRemessa(segundaVia); }), "direito de alterar");
    Sql("update recpag set datadocumento=null");
    EXPECT_TRECHO(RecusaDe(Emite), "direito de alterar") << "the slip would date the title";
    Sql("delete from recpag");
    LancaBoleto();
    EXPECT_TRECHO(RecusaDe(Emite), "direito de alterar");
    EXPECT_EQ(Contadores(), "101/7");
}

TEST_F(Emissao, AListThatShowsOnlyItsFirstTitlesAsksAboutTheOthers) {
    for (int i = 0; i < 52; ++i) LancaBoleto();
    DefineInterruptor("financeirorecarrega50", true);
    TCprContas& contas = Abre();
    robo.Sim("deixa 2 de fora").Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_TRECHO(TextoDaJanela(form), "Boletos: 52 ");
    });
    Clica(contas.Botao(TComando::Boleto));
    EXPECT_EQ(contas.RecPag().Total(), 52);
}

TEST_F(Emissao, WithNoMarkATitleJustSavedGoesTooThoughTheFilterLeavesItOut) {
    // An account is ticked or chosen.
    for (const bool marcada : {true, false}) {
        Sql("delete from recpag where recno>0");
        for (const char* documento : {"DC-1", "DC-2", "DC-3"}) LancaBoleto({.Documento = documento});
        TCprContas& contas = Abre();
        Clica(contas, "Filtro");
        ControleDe<TEdit>(contas, "DocumentoFilter")->DefineTexto("DC");
        marcada ? ControleDe<TListaMarcavel>(contas, "Conta bancária")->Marca("COBRANCA")
                : ControleDe<TCombo>(contas, "EdConta")->DefineTexto("COBRANCA");
        Clica(contas, "Filtrar");
        contas.RecPag()["documento"].Digita("NF2");
        Tecla(contas, Qt::Key_Down);
        // He will pay at the counter.
        contas.RecPag()["clienteconta"].Digita("CAIXA");
        robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { EXPECT_TRECHO(TextoDaJanela(form), "Boletos: 2 "); });
        Clica(contas.Botao(TComando::Boleto));
        // Another one is entered, and its account forgotten.
        Clica(contas.Botao(TComando::Incluir));
        for (const auto& [campo, texto] : {std::pair{"cliente", "ACME"}, {"documento", "DC-4"}, {"valorprevisto", "5"}})
            contas.RecPag()[campo].Digita(texto);
        robo.Ok("o título [DC-4] de [ACME] está sem conta");
        Clica(contas.Botao(TComando::Boleto));
    }
}

TEST_F(Emissao, MarkedTitlesGoToPdfAndRemittanceWithTheSameFigures) {
    const TTitulo a = LancaBoleto({.Documento = "DC-1", .ValorPrevisto = 1234.56_rs, .Nf = "4455"});
    LancaBoleto({.Documento = "DC-2"});
    const TTitulo c = LancaBoleto({.Documento = "DC-3", .DataVencimento = {2024, 5, 20}});
    AlteraConta("jurosmora=3,multa=2,diasprotesto='5'");
    TCprContas& contas = Abre();
    MarcaTitulo(a.Recno);
    MarcaTitulo(c.Recno);
    contas.RecPag().Localiza("recno", c.Recno);

    const QString pdf = PreparaCaminho("pdf/boletos.pdf");
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_TRECHO(TextoDaJanela(form), "Boletos: 2     Total: 1.334,56");
        EXPECT_TRECHO(TextoDaJanela(form), "ACME COMÉRCIO LTDA (ACME)   CNPJ:11.444.777/0001-61");
        Preenche(ControleDe(form, "Instruções para todos os boletos"), "Não receber em cheque");
        Clica(form, "Salvar em PDF");
        SalvaPng(form, "boleto_bancario");
        Clica(form, "Siga");
        Clica(form.CkLote);
        Clica(form, "Siga");
        EXPECT_FALSE(form.CkLote->Marcado());
        EXPECT_TRECHO(TextoDaJanela(form), "próximo lote 9");
    });
    robo.Arquivo(pdf).Ok("gravados em PDF").Nao("remessa do lote 8 gravada.\n\nTítulos: 2, total ");
    Clica(contas.Botao(TComando::Boleto));

    EXPECT_EQ(Numeros(), "101,,102");
    EXPECT_EQ(Contadores(), "102/8");
    EXPECT_EQ(contas.TituloAtual().NumeroDocumento, "102");
    ASSERT_EQ(Remessas(), QStringList{"cb150301.rem"});
    QStringList detalhes = LeLinhas(PastaDeRemessas() + "/cb150301.rem");
    EXPECT_EQ(detalhes.first().mid(110, 7), "0000008");
    detalhes.removeIf([](const QString& linha) { return !linha.startsWith('1'); });
    ASSERT_EQ(detalhes.size(), 2);
    for (int i = 0; i < 2; ++i) {
        const QString barras = CodigosDoPdf(pdf, i + 1).value(0), &linha = detalhes[i];
        const TData vencimento = TData(1997, 10, 7) + barras.mid(5, 4).toInt();
        EXPECT_EQ(barras.mid(25, 11).toInt(), 101 + i);
        EXPECT_EQ(barras.mid(25, 11), linha.mid(70, 11));
        EXPECT_EQ(barras.mid(9, 10), linha.mid(129, 10));
        EXPECT_EQ(FormataData("ddmmyy", vencimento), linha.mid(120, 6));
    }
    // Fine, protest, value, interest a day (3 % a month of 1.234,56) and a payer without accents.
    const QString& linha = detalhes.first();
    EXPECT_EQ(
        (QStringList{linha.mid(65, 5), linha.mid(156, 4), linha.mid(126, 13), linha.mid(160, 13), linha.mid(218, 34)}),
        (QStringList{"20200", "0605", "0000000123456", "0000000000123", "0211444777000161ACME COMERCIO LTDA"}));
    for (const char* trecho : {"Av. Sete,70", "Não receber em cheque", "Nota fiscal 4455", "R$ 1,23 por dia"}) {
        EXPECT_TRECHO(TextoDoPdf(pdf, 1), trecho);
    }
}

TEST_F(Emissao, WithNoMarkTheListIsPreviewedAndPrinted) {
    const TImpressorasDeTeste impressoras;
    LancaBoleto({.Documento = "DC-1"});
    LancaBoleto({.Documento = "DC-2"});
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        Clica(form, "Siga");
        Clica(form, "Imprimir");
        Clica(form, "Siga");
    });
    robo.Janela<TPreImprimeNovo>([](TPreImprimeNovo& visor) { SalvaPng(visor, "boleto_visor"); });
    robo.Responde("Impressão", "Imprimir ( Enter )");
    Clica(Abre().Botao(TComando::Boleto));
    ASSERT_EQ(impressoras.Impressos.size(), 1);
    EXPECT_EQ(impressoras.Impressos[0].Documento.TotalPaginas(), 2);
    EXPECT_EQ(Contadores(), "102/7");

    LancaBoleto({.ClienteConta = "CAIXA"});
    robo.Ok(
        "ANA existem contas diferentes para geração de boleto !!!\n\n"
        "Há títulos da conta [COBRANCA] e da conta [CAIXA].");
    Clica(Abre().Botao(TComando::Boleto));
}

TEST_F(Emissao, LeavesAreNumberedAndCarryTheBanksNoteAndTheUserIsToldOfLinesThatDoNotFit) {
    AlteraConta("layoutboleto='lCarne'");
    Sql("update banco set instrucao='NAO RECEBER APOS 30 DIAS'");
    LancaBoleto({.Documento = "A", .DataVencimento = {2024, 6, 20}});
    LancaBoleto({.Documento = "B", .DataVencimento = {2024, 5, 20}});
    LancaBoleto({.Documento = "CO-04/12-00000001"});
    const std::vector<TBoleto> boletos = Emite();
    const QString texto = TextoDoDocumento(PaginasDosBoletos(boletos));
    for (const char* trecho :
         {"002 / 002 | 20/06/2024", "001 / 002 | 20/05/2024", "004 / 012", "NAO RECEBER APOS 30 DIAS"})
        EXPECT_TRECHO(texto, trecho);

    GravaBoletos(boletos);
    TBoletoBancario form;
    ControleDe<TMemo>(form, "Instruções para todos os boletos")->DefineTexto(QString("linha\n").repeated(15));
    robo.Nao("não cabem no boleto [A] e em mais 2");
    Clica(form, "Siga");
}

TEST_F(Emissao, ASlipPaidToAnotherCompanyThanItsTitlesBearsTheAddressOfThePayeeThatItNames) {
    Sql("update empresa set endereco='Rua Beta',cnpj='11.444.777/0001-61' where descricao='FILIAL'");
    const TTitulo titulo = LancaBoleto({.Empresa = "FILIAL"});
    const auto impresso = [&] { return TextoDoDocumento(PaginasDosBoletos(NumeraBoletos({titulo}))); };
    EXPECT_TRECHO(impresso(), "Rua Beta") << "nobody is registered under the account's CNPJ";
    Sql("update empresa set cnpj='11222333000181' where descricao='MATRIZ'");
    EXPECT_TRECHO(impresso(), "Av. Sete");
    EXPECT_FALSE(impresso().contains("Rua Beta"));
}

TEST_F(Emissao, NumbersInUseAreSkippedAndOnlyOpenReceivablesGetOne) {
    Sql("insert into hstconta (tipo,clienteconta,numerodocumento) values ('4','COBRANCA','102'),('4','OUTRA','104')");
    LancaBoleto(
        {.Tipo = TTipoTitulo::Recebido, .DataPagamento = HojeDoTeste, .ValorReal = 100, .NumeroDocumento = "101"});
    LancaBoleto({.Tipo = TTipoTitulo::Pagar, .NumeroDocumento = "105"});
    LancaBoleto({.Tipo = TTipoTitulo::Perdido});
    LancaBoleto({.TipoLancamento = Lancamento::Distribuido});
    LancaBoleto({.NumeroDocumento = "000103"});
    LancaBoleto();
    EXPECT_EQ(Emite().size(), 3);
    EXPECT_EQ(Numeros(), "101,105,,104,103,105");
    EXPECT_EQ(Contadores(), "105/7");
}

TEST_F(Emissao, ATitleNumberedElsewhereMeanwhileKeepsThatNumber) {
    const std::vector<TTitulo> vistos{LancaBoleto(), LancaBoleto()};
    NumeraBoletos({vistos[1]});
    EXPECT_EQ(TextosDe(NumeraBoletos(vistos), &TBoleto::Numero), (QStringList{"102", "101"}));

    BaixaTitulo(vistos[0], HojeDoTeste, 100);
    EXPECT_THROW(NumeraBoletos(vistos), TTituloMudou);
}

TEST_F(Emissao, ASlipsNumberIsNeverGivenAgainInItsBankAccount) {
    Sql("insert into conta "
        "(ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,nomecedente,"
        "cpfcnpj,tipoinscricao,nossonumero) select ativa,'CARNES',empresa,nomebanco,'1234-5','012345-6',carteira,"
        "codigocedente,nomecedente,cpfcnpj,tipoinscricao,nossonumero from conta where clienteconta='COBRANCA'");
    const TTitulo titulo = LancaBoleto({.Documento = "A"});
    Emite();
    // Not after the title lost it, nor by the firm's other row for that account of the bank.
    Sql("update recpag set numerodocumento='',clienteconta='CAIXA'");
    const TTitulo doCarne = LancaBoleto({.ClienteConta = "CARNES"});
    EXPECT_EQ(NumeraBoletos({doCarne}).at(0).Numero, "102");
    EXPECT_EQ(NumeraBoletos({LancaBoleto()}).at(0).Numero, "103");

    const TTitulo digitado = LancaBoleto({.NumeroDocumento = "101"});
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({digitado}); }), "101 já é do documento [A] de ACME");
    Sql({"delete from recpag where recno=?", titulo.Recno});
    Sql({"update recpag set valorprevisto=250 where recno=?", digitado.Recno});
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({Guardado(digitado.Recno)}); }),
                  "já foi de um título excluído [A], de 100,00");
    DefineDireito("cprverusuariologado", false);
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({Guardado(digitado.Recno)}); }), "já foi de um título excluído, e esse")
        << "it may have been a colleague's";
    // Entered anew, it has the slip's document and value.
    Sql({"update recpag set documento='A',valorprevisto=100 where recno=?", digitado.Recno});
    NumeraBoletos({Guardado(digitado.Recno)});
    NumeraBoletos({Guardado(digitado.Recno)});
    EXPECT_EQ(Valor("select group_concat(numero order by recno) from fatotitulo"), "101,102,103,101");
}

TEST_F(Emissao, ATitleThatGetsAnotherSlipLeavesTheLotOfTheFormerOneSoThatTheNewOneIsRemitted) {
    for (const char* documento : {"CORRIGIDO", "OUTRO", "DA MATRIZ"}) LancaBoleto({.Documento = documento});
    Emite();
    // Another installation issued this one.
    Sql("update fatotitulo set fato='T',id_conta=1 where numero='103'");
    // Some fill the lot in before they number.
    LancaBoleto({.Documento = "NOVO"});
    Sql("update recpag set loteconta='8',numerodocumento=if(documento='OUTRO',numerodocumento,'')");
    Emite();
    EXPECT_EQ(ColunasDosTitulos("documento,numerodocumento,coalesce(loteconta,'')"),
              (QStringList{"CORRIGIDO|104|", "OUTRO|102|8", "DA MATRIZ|105|", "NOVO|106|8"}));
}

TEST_F(Emissao, WhoeverIssuesAnotherSlipForATitleIsToldThatTheFormerOneIsStillOut) {
    const TTitulo a = LancaBoleto({.Documento = "A"}), b = LancaBoleto({.Documento = "B"});
    Emite();
    const auto clica = [&] {
        robo.Janela<TBoletoBancario>([](TBoletoBancario&) {});
        Clica(Abre().Botao(TComando::Boleto));
    };
    clica();
    Sql("update recpag set numerodocumento='' where documento='B'");
    robo.Ok("já tinham outro boleto: B (102). Se ele foi ao banco, peça a baixa dele");
    clica();
    // So is who prints it from an activity. The firm has changed banks, and the new one has a 101 too.
    Sql("update recpag set numerodocumento='' where documento='A'");
    Sql("update fatotitulo join conta on clienteconta='CAIXA' set id_conta=conta.recno where numero='101'");
    robo.Ok("já tinham outro boleto: A (101 da conta CAIXA)").Janela<TBoletoBancario>([](TBoletoBancario&) {});
    ImprimeBoletosAvulsos("recpag", {a.Recno, b.Recno});
}

TEST_F(Emissao, ANewBankTakesNoSlipOfADeletedAccountAtAnotherOneForItsOwn) {
    for (const char* documento : {"A", "B"}) LancaBoleto({.Documento = documento});
    GravaRemessa({Emite().at(0)});
    Sql("update conta set recno=900 where clienteconta='COBRANCA'");
    // Entered anew, it goes on with the slips that are out.
    EXPECT_EQ(Emite().at(0).Numero, "101");
    Sql("update conta set recno=901,nomebanco='ITAU',carteira='109',agencia='0057',numeroconta='12345-8' where "
        "clienteconta='COBRANCA'");
    Sql("delete from fatotitulo where id_conta=900");
    robo.Ok("já tinham outro boleto: A (101). Se ele foi ao banco, peça a baixa dele");
    EXPECT_EQ(TextosDe(NumeraEAvisa(LeTitulos(DoTeste())), &TBoleto::Numero), (QStringList{"103", "102"}));
}

TEST_F(Emissao, ACopyThatDiffersFromWhatTheBankHasIsNotHandedOutUnasked) {
    LancaBoleto({.Documento = "A"});
    ImprimeSemPergunta();
    // The bank does not have it yet.
    Sql("update recpag set valorprevisto=80");
    ImprimeSemPergunta();
    GravaRemessa(Emite());
    ImprimeSemPergunta();
    for (const TSql& mudanca :
         {TSql("update recpag set valorprevisto=70"),
          TSql("update recpag set valorprevisto=80,datavencimento='2024-05-15'"),
          // The bank does not know the slip under another carteira.
          TSql("update recpag join conta using (clienteconta) set datavencimento='2024-04-15',carteira='26'"),
          // It was billed to the wrong client.
          TSql("update conta join cliente on fantasia='ACME' set carteira='9',cgc='11222333000181'"),
          // Somebody types the firm's new bank over the old one.
          TSql("update recpag join conta using (clienteconta) set nomebanco='ITAU',"
               "carteira='109',agencia='0057',numeroconta='12345-8'")}) {
        Sql(mudanca);
        robo.Nao(
            "já foi remetido com outros dados: [A] (101), ao banco 237, de 80,00 para 15/04/2024, "
            "em nome de 11.444.777/0001-61");
        Imprime();
    }
    // The bank had refused the first.
    GravaRemessa(Emite());
    ImprimeSemPergunta();
    // It has changed the due date too, as the clerk asked it to.
    Sql("update recpag set datavencimento='2024-05-20'");
    LerRetornoBaixa(PedidoCompleto(
        boleto::MontaRetorno(boleto::ContaDeTeste(boleto::cobItau), boleto::c400,
                             {{.NossoNumero = "101", .Valor = 80, .Vencimento = {2024, 5, 20}, .Ocorrencia = "14"}})));
    ImprimeSemPergunta();
    // What it had before is not what it charges now.
    Sql("update recpag set datavencimento='2024-04-15'");
    robo.Nao("ao banco 341, de 80,00 para 20/05/2024, em nome de 11.222.333/0001-81");
    Imprime();
    // A paid one is printed along with its activity's others, and the bank has nothing to change.
    Sql("update recpag set datavencimento='2024-06-20'");
    const std::vector<TBoleto> boletos = Emite();
    EXPECT_EQ(RemetidosDeOutroModo(boletos).size(), 1);
    Sql("update recpag set tipo='4',datapagamento='2024-06-20',valorreal=80");
    EXPECT_EQ(RemetidosDeOutroModo(boletos), QStringList());
}

TEST_F(Emissao, WhoeverPutsOffATitleIsToldWhatItsSlipSaysAtTheBank) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    LancaBoleto({.Documento = "A"});
    const auto muda = [&](const char* campo, const char* texto) {
        TCprContas& contas = Abre();
        contas.RecPag()[campo].Digita(texto);
        Clica(contas, "Salvar");
    };
    muda("datavencimento", "20/04/2024");
    Emite();
    muda("datavencimento", "15/04/2024");
    GravaRemessa(Emite());
    muda("documento", "B");
    const QString noBanco = " com o valor de R$ 100,00 e o vencimento em 15/04/2024. Se o banco já o registrou",
                  daAcme = " em nome de 11.444.777/0001-61," + noBanco;
    robo.Ok("boleto 101 deste título foi remetido" + noBanco);
    muda("datavencimento", "25/04/2024");
    muda("datavencimento", "15/04/2024");
    robo.Ok(noBanco);
    muda("valorprevisto", "90");
    muda("valorprevisto", "100");
    robo.Sim("Deseja passá-lo a [BETA]").Ok(daAcme);
    muda("cliente", "BETA");
    for (const char* valor : {"110", "100"}) {
        robo.Ok(daAcme);
        muda("valorprevisto", valor);
    }
    robo.Sim("Deseja passá-lo a [ACME]");
    muda("cliente", "ACME");
    // It is to have another slip.
    muda("numerodocumento", "");
    muda("datavencimento", "25/04/2024");
}

/// The bank would go on charging him, and protest him at last.
TEST_F(Emissao, WhoeverHasATitlePaidByCardOrChequesIsToldThatTheBankStillHasItsSlip) {
    Sql("insert into formapag (ativo,usarboleto,descricao) values ('S','S','BOLETO PIX'),('S','S','TRANSFERENCIA')");
    for (const char* documento : {"A", "B", "C", "D", "E", "F", "H"}) LancaBoleto({.Documento = documento});
    GravaRemessa(Emite());
    Sql("update fatotitulo set fato='K' where numero='104' and fato='G'");
    LancaBoleto({.Documento = "G"});
    Emite();
    TCprContas& contas = Abre();
    const auto muda = [&](const char* documento, std::initializer_list<std::pair<const char*, const char*>> campos) {
        Escolhe(contas, "documento", documento);
        for (const auto& [campo, texto] : campos) contas.RecPag()[campo].Digita(texto);
        Clica(contas, "Salvar");
    };
    const std::pair cheque{"formapagamento", "CHEQUE"};
    robo.Sim("Deseja abater")
        .Ok("foi ao banco o boleto 101. Se o cliente agora paga de outro modo, peça ao banco a baixa");
    muda("A", {{"formapagamento", "VISA"}});
    robo.Ok("foi ao banco o boleto 102");
    muda("B", {cheque, {"numerodocumento", "850123"}});
    robo.Ok("foi ao banco o boleto 103");
    muda("C", {cheque, {"numerodocumento", "850124"}, {"datavencimento", "15/05/2024"}});
    robo.Ok("foi ao banco o boleto 107");
    muda("H", {{"formapagamento", "TRANSFERENCIA"}});
    robo.Ok("foi ao banco o boleto 107");
    muda("H", {cheque});
    // The bank has written it off, or never had it.
    muda("D", {cheque});
    muda("G", {cheque});
    muda("E", {{"formapagamento", "BOLETO PIX"}, {"numerodocumento", "0105"}});
    // What he brought is entered at once.
    Sql("insert into fatotitulo (fato) values ('P')");
    robo.Ok("foi ao banco o boleto 106. Se não é por ele que o cliente pagou");
    muda("F", {cheque, {"valorreal", "100"}, {"datapagamento", "15/03/2024"}});
    // He pays by slip after all, but without what the card would have kept.
    robo.Nao("Deseja corrigi-lo").Ok("boleto 101 deste título foi remetido com o valor de R$ 100,00");
    muda("A", {{"formapagamento", "BOLETO"}});
}

TEST_F(Emissao, ASlipAtTheBankIsToldOfWhateverStandsInItsPlaceAndWhenItsTitleIsOwedAgain) {
    const TImpressorasDeTeste impressoras;
    for (const char* documento : {"A", "B", "C"}) LancaBoleto({.Documento = documento});
    GravaRemessa(Emite());
    TCprContas& contas = Abre();
    const auto muda = [&](std::initializer_list<std::pair<const char*, const char*>> campos) {
        for (const auto& [campo, texto] : campos) contas.RecPag()[campo].Digita(texto);
        Clica(contas, "Salvar");
    };
    // A cheque's number, under a form of payment that is still the slip's.
    Escolhe(contas, "documento", "A");
    robo.Ok("foi ao banco o boleto 101. Se o cliente agora paga de outro modo");
    muda({{"numerodocumento", "850123"}});
    robo.Ok("boleto 101 deste título foi remetido com o valor de R$ 100,00 e o vencimento em 15/04/2024");
    muda({{"datavencimento", "25/04/2024"}});
    // The cheque bounced, and the client gets more time.
    Escolhe(contas, "documento", "B");
    Clica(contas, "Realizado");
    Escolhe(contas, "documento", "B");
    robo.Sim("o pagamento de 15/03/2024 é desfeito").Ok("boleto 102 deste título foi remetido");
    muda({{"datapagamento", ""}, {"valorreal", "0"}, {"datavencimento", "25/04/2024"}});
    // It is for a later day, and settles nothing yet.
    Escolhe(contas, "documento", "C");
    MarcaTitulo(contas.TituloAtual().Recno);
    robo.Janela<TReciboNovo>([](TReciboNovo& recibo) {
        recibo.CkBaixaAutomatica->Marca(false);
        recibo.RcCheque->DefineTexto("850124");
        Clica(recibo, "Imprimir");
    });
    robo.Ok("foi ao banco o boleto 103");
    Clica(contas, "Recibo");
}

TEST_F(Emissao, WhatTheBankHasIsToldAlsoWhereTheListIsOlderThanTheSlip) {
    LancaBoleto({.Documento = "A"});
    GravaRemessa(Emite());
    Sql("update recpag set numerodocumento=''");
    TCprContas& contas = Abre();
    // A colleague issued it.
    Sql("update recpag set numerodocumento='101'");
    contas.RecPag()["valorprevisto"].Digita("90");
    robo.Ok("boleto 101 deste título foi remetido");
    Clica(contas, "Salvar");
    EXPECT_EQ(Valor("select concat_ws(' ',numerodocumento,valorprevisto) from recpag"), "101 90.0000");
}

TEST_F(Emissao, WhoeverTakesAPaymentAtTheCounterIsToldThatTheBankStillHasTheSlip) {
    const TImpressorasDeTeste impressoras;
    AlteraConta("tipo='C',ativa='S'");
    for (const char* documento : {"A", "B", "C", "D", "E", "F", "G", "H", "I"}) LancaBoleto({.Documento = documento});
    GravaRemessa(Emite());
    Sql("update fatotitulo set fato='K' where numero='104' and fato='G'");
    // A branch issued it, and its package said how the bank has it.
    Sql("delete from fatotitulo where numero='107' and fato='E'");
    TCprContas& contas = Abre();
    const auto escolhe = [&](const char* documento) { Escolhe(contas, "documento", documento); };
    // A firm that reads no returns enters them all like this.
    escolhe("F");
    Clica(contas, "Realizado");
    Sql("insert into fatotitulo (fato) values ('P')");
    escolhe("A");
    robo.Ok("foi ao banco o boleto 101. Se não é por ele que o cliente pagou, peça a baixa");
    Clica(contas, "Realizado");
    // Checked against the bank's statement, and written off by the bank.
    escolhe("C");
    Clica(contas, "Conciliado");
    escolhe("D");
    Clica(contas, "Realizado");
    escolhe("B");
    MarcaTitulo(contas.TituloAtual().Recno);
    robo.Janela<TReciboNovo>([](TReciboNovo& recibo) {
        recibo.CkBaixaAutomatica->Marca(true);
        Clica(recibo, "Imprimir");
    });
    robo.Ok("foi ao banco o boleto 102");
    Clica(contas, "Recibo");
    escolhe("G");
    robo.Ok("foi ao banco o boleto 107");
    Clica(contas, "Realizado");
    // A late client pays interest too.
    escolhe("E");
    contas.RecPag()["valorreal"].Digita("110");
    robo.Sim("Deseja lançar esta diferença");
    Clica(contas, "Salvar");
    robo.Ok("foi ao banco o boleto 105");
    Clica(*contas.PainelAberto(), "Siga");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal").at(4), "4|110");
    // Several at once.
    robo.Janela<TBaixaMultipla>([](TBaixaMultipla& form) {
            for (TEditData* data : {form.InicioMultiVencimento, form.FimMultiVencimento})
                data->DefineData({2024, 4, 15});
            Clica(form, "Siga");
        })
        .Sim("confirma a Baixa de 2 lançamentos")
        .Ok("Foram Baixados ( 2 )")
        .Ok("foi ao banco o boleto 108, 109. Se não é");
    Clica(contas, "Baixa");
}

TEST_F(Emissao, ASlipThatTheBankHasWrittenOffIsPointedOutAndNotHandedOutUnasked) {
    const TTitulo a = LancaBoleto({.Documento = "A"});
    GravaRemessa(Emite());
    const boleto::TPagamentoDeTeste pago{.NossoNumero = "101", .Valor = 100, .NumeroDocumento = "A"};
    boleto::TPagamentoDeTeste baixa = pago;
    baixa.Ocorrencia = "09";
    const auto aponta = [&](const std::vector<boleto::TPagamentoDeTeste>& entradas) {
        const std::string retorno =
            boleto::MontaRetorno(boleto::ContaDeTeste(boleto::cobBradesco), boleto::c400, entradas);
        return LerRetornoBaixa(PedidoCompleto(retorno)).join('\n').contains("emita outro\n [A] de ACME, boleto 101");
    };
    EXPECT_FALSE(aponta({baixa, pago}));
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null");
    EXPECT_TRUE(aponta({baixa}));

    // Nor is it asked what it charges for that one.
    Sql("update recpag set datavencimento='2027-02-15'");
    robo.Nao("o banco já deu baixa do boleto [A] (101), em 14/01/2027");
    Imprime();
    // The bank has it again, or there is another.
    GravaRemessa(Emite());
    ImprimeSemPergunta();
    EXPECT_TRUE(aponta({baixa}));
    ImprimeSemPergunta();
    // Nobody needs to have it written off once more.
    baixa.Pagamento = pago.Pagamento + 1;
    EXPECT_TRUE(aponta({baixa}));
    EXPECT_EQ(AvisoDeBoletos(std::vector{Guardado(a.Recno)}), "");
    // Nor to have another, once it was paid at the counter.
    const std::vector<TBoleto> boletos = Emite();
    EXPECT_EQ(BaixadosPeloBanco(boletos).size(), 1);
    Sql("update recpag set tipo='4',datapagamento='2027-01-10',valorreal=100");
    EXPECT_EQ(BaixadosPeloBanco(boletos), QStringList());
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null");
    Sql({"update recpag set numerodocumento='' where recno=?", a.Recno});
    EXPECT_EQ(NumeraEAvisa({Guardado(a.Recno)}).at(0).Numero, "102");
    EXPECT_FALSE(aponta({baixa}));
}

TEST_F(Emissao, ASlipThatTheBankRefusedIsNotHandedOutUnaskedUntilItIsRemittedAnew) {
    LancaBoleto({.Documento = "A"});
    GravaRemessa(Emite());
    const auto recusa = [](const char* motivo, TData dia = {2027, 1, 14}) {
        std::string retorno = boleto::MontaRetorno(
            boleto::ContaDeTeste(boleto::cobBradesco), boleto::c400,
            {{.NossoNumero = "101", .Valor = 100, .NumeroDocumento = "A", .Pagamento = dia, .Ocorrencia = "03"}});
        LerRetornoBaixa(PedidoCompleto(retorno.replace(402 + 318, 2, motivo)));
    };
    // Whoever sent the file twice hears of the second one.
    recusa("63");
    ImprimeSemPergunta();
    recusa("48");
    robo.Nao("o banco recusou o boleto [A] (101), em 14/01/2027");
    Imprime();
    // Nothing is charged by it, so that a new due date needs no change there, and the next remittance no question.
    TCprContas& contas = Abre();
    contas.RecPag()["datavencimento"].Digita("20/04/2024");
    Clica(contas, "Salvar");
    EXPECT_EQ(RemetidosDeOutroModo(Emite()), QStringList());
    GravaRemessa(Emite());
    ImprimeSemPergunta();
    recusa("48");
    ImprimeSemPergunta();
    // Of two remittances, one may have gone through.
    GravaRemessa(Emite());
    recusa("48", {2027, 1, 15});
    ImprimeSemPergunta();
}

TEST_F(Emissao, ASlipThatFellDueBeforeTheBankCouldRegisterItIsNotHandedOutUnasked) {
    const auto siga = [&](bool remessa, bool pergunta) {
        GravaBoletos(Emite());
        TBoletoBancario form;
        form.CkLote->Marca(remessa);
        if (pergunta)
            robo.Nao("o vencimento do título [A] de ACME é anterior à emissão");
        else if (remessa)
            robo.Nao("remessa do lote");
        else
            robo.Janela<TPreImprimeNovo>([](TPreImprimeNovo& visor) { visor.close(); });
        Clica(form, "Siga");
    };
    const std::pair<TData, TData> datas[] = {{HojeDoTeste, {2023, 4, 10}},       // a year mistyped in January
                                             {{2024, 2, 1}, HojeDoTeste + -1}};  // the first slip of a late client
    for (const auto& [documento, vencimento] : datas) {
        LancaBoleto({.Documento = "A", .DataDocumento = documento, .DataVencimento = vencimento});
        for (const bool remessa : {false, true}) siga(remessa, true);
        Sql("delete from recpag");
    }

    // A second copy of one that went to the bank in time.
    LancaBoleto({.Documento = "A", .DataVencimento = HojeDoTeste});
    siga(true, false);
    FixaRelogio(HojeDoTeste + 1);
    siga(false, false);
    // Of one that another program or a branch had issued.
    Sql("delete from recpag");
    LancaBoleto(
        {.Documento = "A", .DataDocumento = HojeDoTeste + 1, .DataVencimento = HojeDoTeste, .NumeroDocumento = "55"});
    siga(false, false);
}

TEST_F(Emissao, AnAccountOutOfUseIssuesOnlySecondCopies) {
    const TTitulo antigo = LancaBoleto();
    NumeraBoletos({antigo});
    Sql("update conta set ativa='N' where clienteconta='COBRANCA'");
    EXPECT_EQ(NumeraBoletos({antigo})[0].Numero, "101");
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({antigo, LancaBoleto()}); }), "[COBRANCA] está inativa");
    ClonaTitulo(LeTitulos({antigo.Recno}).front(), {.Quantidade = 1, .IncrementaDocumento = true});
    EXPECT_EQ(Numeros().section(',', -1), "") << "a clone with a number would pass for one whose slip is out";
}

/// Such as a clone of last month's, after the company went to another bank.
TEST_F(Emissao, ATitleInItsCompanysClosedAccountGetsNoSlipOfAnotherCompanysOfThatName) {
    Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
        "nomecedente,cpfcnpj,tipoinscricao,nossonumero) select 'N',clienteconta,'FILIAL',nomebanco,agencia,numeroconta,"
        "carteira,codigocedente,nomecedente,cpfcnpj,tipoinscricao,nossonumero from conta where "
        "clienteconta='COBRANCA'");
    const TTitulo titulo = LancaBoleto({.Empresa = "FILIAL"});
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({titulo}); }), "está inativa");
    Sql("update conta set ativa='S',nossonumero=null,nomecedente=null where empresa='FILIAL'");
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({titulo}); }), "COBRANCA") << "it has no payee";
}

TEST_F(Emissao, ASecondCopyStaysWithTheClosedAccountWhenANewOneGetsItsName) {
    const TTitulo titulo = LancaBoleto();
    const QString numero = NumeraBoletos({titulo})[0].Numero;
    TrocaAContaPorOutraDeMesmoNome();
    EXPECT_EQ(NumeraBoletos({titulo})[0].Numero, numero) << "the client would have two slips for one debt";
}

/// The branch may issue that number at the new bank, too, for another client.
TEST_F(Emissao, ATitleThatWentToAnotherBankDoesNotKeepTheNumberOfABranchsSlip) {
    const TTitulo titulo = LancaBoleto({.NumeroDocumento = "55"});
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) values (?,'G',0,'55','341|11444777000161')",
         titulo.Identidade});
    EXPECT_EQ(NumeraBoletos({titulo})[0].Numero, "101");
}

TEST_F(Emissao, ARefusalTellsNothingOfATitleThatTheUserMayNotSee) {
    const TTitulo proprio = LancaBoleto({.Documento = "A", .NumeroDocumento = "55"});
    DefineDireito("cprverusuariologado", false);
    for (const TTipoTitulo tipo : {TTipoTitulo::Receber, TTipoTitulo::Recebido}) {
        Sql("delete from recpag where documento='ALHEIO'");
        LancaBoleto({.Tipo = tipo, .Documento = "ALHEIO", .NumeroDocumento = "55", .Operador = "RUI"});
        const QString recusa = RecusaDe([&] { NumeraBoletos({proprio}); });
        EXPECT_TRECHO(recusa, "55");
        EXPECT_FALSE(recusa.contains("ALHEIO")) << qPrintable(recusa);
    }
}

TEST_F(Emissao, ARefusalUsesNoNumber) {
    EXPECT_TRECHO(RecusaDe(Emite), " não foram encontrados registros para gerar boleto !!!");
    LancaBoleto({.Documento = "A"});
    LancaBoleto({.Documento = "B"});
    LancaBoleto({.Documento = "C"});
    Sql("insert into hstconta (tipo,clienteconta,numerodocumento,documento) values ('4','COBRANCA','56','VELHO')");
    Sql("insert into hstcobra (clienteconta,numerodocumento,documento) values "
        "('OUTRA','57','ALHEIO'),('COBRANCA','57','NEGOCIADO')");
    Sql("insert into formapag (descricao,ativo,usarboleto,administracao) values ('VISA','S','S',3)");
    const auto conta = [](const TSql& o) { return TSql{"update conta set ? where clienteconta='COBRANCA'", o}; };
    const auto titulo = [](const TSql& o) { return TSql{"update recpag set ? where documento>'A'", o}; };
    const std::pair<TSql, const char*> casos[] = {
        {titulo("formapagamento='BOL'"),
         " forma de pagamento BOL não autorizada para geração de boleto !!!\n\nÉ a do título [B] de [ACME]."},
        {titulo("formapagamento=''"), ", o título [B] de [ACME] está sem Forma de Pagamento"},
        {"update formapag set usarboleto='N'", "forma de pagamento BOLETO não autorizada"},
        {"update formapag set ativo='N'", "forma de pagamento BOLETO não autorizada"},
        {titulo("formapagamento='VISA',valorcomtaxa=valorprevisto+3"), "título [B] foi abatida a taxa de VISA"},
        {titulo("clienteconta=''"), "o título [B] de [ACME] está sem conta"},
        {titulo("cliente='NINGUEM'"), "Cliente [NINGUEM] não encontrado"},
        {titulo("valorprevisto=0"), "documento [B] de ACME: o valor deve ser maior que zero"},
        {titulo("datavencimento=null"), "documento [B] de ACME: falta a data de vencimento"},
        {titulo("numerodocumento='CH 12'"), "o número [CH 12] não serve"},
        {titulo("numerodocumento='55'"), "[B] e [C] têm o mesmo número de boleto, 55"},
        {titulo("numerodocumento='55',tipo=if(documento='B','8','2')"), "55 já é do documento [B] de ACME"},
        {titulo("numerodocumento=if(documento='B','56','')"), "56 já é do documento [VELHO]"},
        {titulo("numerodocumento=if(documento='B','57','')"), "57 já é do documento [NEGOCIADO]"},
        {"update cliente set cgc='12ABC34501DEX5'", "[ACME], 12ABC34501DEX5, tem letras"},
        {"update recpag set clienteconta='SUMIU'", "Conta [SUMIU] não encontrada"},
        {conta("nomebanco=''"), "Conta [COBRANCA]: o campo \"Nome do Banco\" não foi preenchido"},
        {conta("nomebanco='SICOOB'"), "não está na tabela de bancos. Cadastre o banco com o seu código"},
        {conta("nomebanco='RURAL'"), "de código [453], para o qual não há boleto. Cadastre"},
        {conta("nomecedente=' '"), "\"Nome Cedente\" não foi preenchido"},
        {conta("cpfcnpj='11.222.333/0001-80'"), "\"CPF / CNPJ\" está incorreto"},
        {conta("agencia='1234'"), "\"Agência\" está incorreto (Dígito da agência não informado)"},
        {conta("agencia='1234/5'"), "\"Agência\" deve ter só dígitos"},
        {conta("numeroconta='12345678-9'"), "\"Número da Conta\" está incorreto"},
        {conta("carteira=''"), "\"Carteira\" não foi preenchido"},
        {conta("carteira='109'"), "Conta [COBRANCA]: Campo carteira (109)"},
        {conta("codigocedente=''"), "\"Cód Cedente\" não foi preenchido"},
        {conta("nossonumero='10-1'"), "\"Nosso Número\" deve ter só dígitos"},
        {conta("nossonumero='99999999997'"), "documento [C] de ACME: Tamanho Máximo do Nosso Número é: 11"},
        {conta("sacadoravalista='Fulano'"), "\"Conta Empresa Avalista\" não foi preenchido"},
        {conta("especie='nf'"), "\"Especie\" traz NF, que iria ao banco em letras"},
        {conta("nomebanco='BANCO DO BRASIL'"),
         "os campos \"Convênio\", \"Variação / Modalidade\" não foram preenchidos"},
        {conta("nomebanco='BANCO DO BRASIL',convenio='1234567',modalidadecobrancacedente='19',carteira='11'"),
         "com o CNAB 240 ela funciona"},
        {conta("nomebanco='SANTANDER',carteira='101'"), "digite nele o código de transmissão"},
        {conta("nomebanco='BAMERINDUS',layoutcnab='240'"), "\"CNAB\" deve ser 400 neste banco"},
    };
    for (const auto& [estrago, recusa] : casos) {
        const TTransacao desfeita(TcDb->Rede);
        TcDb->Rede.Executa(estrago);
        const QString antes = Numeros() + Contadores();
        EXPECT_TRECHO(RecusaDe(Emite), recusa);
        EXPECT_EQ(Numeros() + Contadores(), antes) << recusa;
    }
}

TEST_F(Emissao, TheLotAdvancesOnlyWithAFileAndNoFileIsOverwritten) {
    LancaBoleto({.Documento = "DC-1"});
    const std::vector<TBoleto> boletos = Emite();
    const auto remete = [&] { GravaRemessa(boletos); };

    GravaArquivo(PreparaCaminho("banco/remessa"), "in the folder's place");
    EXPECT_TRECHO(RecusaDe(remete), "Diretório inválido");
    QFile::remove(PastaDeRemessas());
    Sql("update cliente set cep='013101000'");
    Sql("insert into cliente (fantasia,nome,cpf) values ('BETA','Beta Ltda','111.444.777-35')");
    std::vector<TBoleto> deDois = boletos;
    deDois.push_back(boletos.front());
    deDois.back().Numero = "102";
    deDois.back().Cliente = "BETA";
    EXPECT_TRECHO(RecusaDe([&] { GravaRemessa(deDois); }),
                  "ACME: sem CEP de oito dígitos\nBETA: sem endereço, sem cidade, sem UF, sem CEP");
    Sql("update cliente set cep='01310100',cgc='00.000.000/0000-00',enderecocob='Caixa Postal 9',cidadecob='Itu',"
        "ufcob='SP'");
    EXPECT_TRECHO(RecusaDe(remete), "ACME: sem CPF ou CNPJ, sem CEP de cobrança");
    Sql("update cliente set cpf='111.444.777-35',enderecocob=''");
    AlteraConta("layoutcnab=' '");
    EXPECT_TRECHO(RecusaDe(remete), "\"CNAB\" não foi preenchido");
    EXPECT_EQ(PaginasDosBoletos(boletos).TotalPaginas(), 1);
    EXPECT_EQ(Contadores(), "101/7");
    EXPECT_EQ(Remessas(), QStringList{});

    AlteraConta("layoutcnab='400'");
    const TRemessaGravada primeira = GravaRemessa(boletos);
    const QByteArray bytes = LeArquivo(primeira.Arquivo);
    EXPECT_TRUE(bytes.contains("0100011144477735ACME"));
    EXPECT_EQ(GravaRemessa(boletos).Lote, 9);
    EXPECT_EQ(Remessas(), (QStringList{"cb150301.rem", "cb150302.rem"}));
    EXPECT_EQ(LeArquivo(primeira.Arquivo), bytes);
}

TEST_F(Emissao, TheRowsOfOneBankAccountNeverSendTwoRemittancesOfOneNumber) {
    Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
        "nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,numerolote) select ativa,'CARNES',empresa,nomebanco,"
        "agencia,numeroconta,carteira,codigocedente,nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,"
        "numerolote from conta where clienteconta='COBRANCA'");
    const std::vector<TBoleto> boletos = NumeraBoletos({LancaBoleto()});
    const std::vector<TBoleto> carnes = NumeraBoletos({LancaBoleto({.ClienteConta = "CARNES"})});
    EXPECT_EQ(GravaRemessa(boletos).Lote, 8);
    EXPECT_EQ(GravaRemessa(carnes).Lote, 9);
    EXPECT_EQ(GravaRemessa(boletos).Lote, 10);
    // The bank counts those of another payee's code apart.
    Sql("update conta set codigocedente='9999' where clienteconta='CARNES'");
    EXPECT_EQ(GravaRemessa(carnes).Lote, 10);
    // It may be the same one, typed in the other field.
    EXPECT_EQ(GravaRemessa(boletos).Lote, 11);
    Sql("update conta set codigocedente='',convenio='4567' where clienteconta='CARNES'");
    EXPECT_EQ(GravaRemessa(carnes).Lote, 12);
}

TEST_F(Emissao, SigaSendsTheRowsOnShowAndTellsOfAnInterruptedRemittanceThatHadItsLot) {
    LancaBoleto({.Documento = "NA-TELA"});
    for (const QString nome : {"cb150301.rem.sim.pendente", "cb150302.rem.nao.pendente"}) {
        GravaArquivo(PreparaCaminho("banco/remessa/" + nome), nome.toLatin1());
    }
    GravaSql("insert into remessapendente (chave) values ('sim')");
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
            GravaBoletos(NumeraBoletos({LancaBoleto({.Documento = "DE-OUTRO"})}));
            Clica(form.CkLote);
            Clica(form, "Siga");
        })
        .Nao("concluída também uma remessa anterior");
    BoletoEmitir(DoTeste());
    ASSERT_EQ(Remessas(), (QStringList{"cb150301.rem", "cb150302.rem"}));
    EXPECT_EQ(LeArquivo(PastaDeRemessas() + "/cb150301.rem"), "cb150301.rem.sim.pendente");
    EXPECT_TRUE(LeArquivo(PastaDeRemessas() + "/cb150302.rem").contains("NA-TELA"));
}

TEST_F(Emissao, ARemittanceWhoseNameIsTakenIsToldAndKept) {
    const std::vector<TBoleto> boletos = NumeraBoletos({LancaBoleto()});
    for (const QString nome : {"cb150301.rem", "cb150301.rem.sim.pendente"})
        GravaArquivo(PreparaCaminho("banco/remessa/" + nome), nome.toLatin1());
    GravaSql("insert into remessapendente (chave) values ('sim')");
    EXPECT_TRECHO(RecusaDe([&] { GravaRemessa(boletos); }), "não foi possível dar o nome");
    EXPECT_EQ(Valor("select count(*) from remessapendente"), "1");
}

TEST_F(Emissao, ATitleThatChangedWhileTheFormWasOpenIsNeitherPrintedNorRemitted) {
    const TSql mudancas[] = {"tipo='4'",
                             "datapagamento='2024-03-15'",
                             "valorprevisto=100.01",
                             "datavencimento='2024-05-01'",
                             "cliente='OUTRO'",
                             "empresa='FILIAL'"};
    for (const TSql& mudanca : mudancas) {
        const TTitulo titulo = LancaBoleto();
        robo.Janela<TBoletoBancario>([&](TBoletoBancario& form) {
                Sql({"update recpag set ? where recno=?", mudanca, titulo.Recno});
                Clica(form, "Siga");
                Clica(form.CkLote);
                Clica(form, "Siga");
            })
            .Ok("foi baixado, alterado ou excluído")
            .Ok("foi baixado, alterado ou excluído");
        BoletoEmitir({LancaBoleto(), titulo});
    }
    EXPECT_EQ(Contadores(), "112/7");

    // So it may while a question about the slip waits for the client's address.
    Sql("update cliente set cep=''");
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { Clica(form, "Siga"); })
        .Janela("Emitir assim mesmo",
                [](QWidget& pergunta) {
                    Sql("update recpag set tipo='4'");
                    Clica(pergunta, "Sim");
                })
        .Ok("foi baixado, alterado ou excluído");
    BoletoEmitir({LancaBoleto()});
}

TEST_F(Emissao, ATitleThatChangedWhileItsFormerSlipWasToldOfGetsNoSlipAsItWas) {
    LancaBoleto();
    Emite();
    const auto emite = [&](const TSql& mudanca) {
        Sql("update recpag set numerodocumento=''");
        robo.Janela("já tinham outro boleto", [=](QWidget& aviso) {
            Sql({"update recpag set ?", mudanca});
            Clica(aviso, "OK");
        });
    };
    emite("datavencimento='2024-05-01'");
    robo.Janela<TBoletoBancario>(
        [](TBoletoBancario& form) { EXPECT_EQ(form.ArqBoleto["datavencimento"].Data(), TData(2024, 5, 1)); });
    BoletoEmitir(DoTeste());
    emite("tipo='4',datapagamento='2024-03-15',valorreal=valorprevisto");
    robo.Ok("já foi pago em outra estação");
    BoletoEmitir(DoTeste());
}

TEST_F(Emissao, NoTitleIsRemittedThatWasPaidWhileTheRemittanceWaitedForItsAccount) {
    const std::vector<TBoleto> boletos = NumeraBoletos({LancaBoleto()});
    TConexao colega(TcDb->Rede.Parametros);
    colega.Executa("begin");
    colega.Consulta("select recno from conta for update");
    const TSql espera = "select count(*) from information_schema.innodb_trx where trx_state='LOCK WAIT'";
    EXPECT_TRECHO(RecusaDaRemessa(boletos, colega, espera,
                                  [&] {
                                      colega.Executa("update recpag set tipo='4' where recno>0");
                                      colega.Executa("commit");
                                  }),
                  "foi baixado, alterado ou excluído");
    EXPECT_TRUE(Remessas().isEmpty());
}

TEST_F(Emissao, NoTitleIsRemittedWhosePaymentAColleagueIsStoring) {
    const std::vector<TBoleto> boletos = NumeraBoletos({LancaBoleto()});
    TConexao colega(TcDb->Rede.Parametros);
    const QString trava = (colega.Parametros.Banco + '.' + TravaDosTitulos).toLower();
    colega.Executa("begin");
    colega.Consulta({"select get_lock(?,0)", trava});
    colega.Executa("update recpag set tipo='4' where recno>0");
    const TSql espera = "select count(*) from information_schema.processlist where state='User lock'";
    EXPECT_TRECHO(RecusaDaRemessa(boletos, colega, espera,
                                  [&] {
                                      colega.Executa("commit");
                                      colega.Consulta({"select release_lock(?)", trava});
                                  }),
                  "foi baixado, alterado ou excluído");
}

TEST_F(Emissao, ASlipThatTheBankWouldRefuseIsNotPrintedUnasked) {
    LancaBoleto();
    const std::pair<TSql, const char*> faltas[] = {
        {"cep='0131'", "ACME: sem CEP de oito dígitos"},
        {"cidade='',uf=''", "ACME: sem cidade, sem UF"},
        {"uf='XX'", "ACME: sem UF válida"},
        {"cgc='11.111.111/1111-11'", "ACME: sem CNPJ válido"},
        {"cgc='',cpf='111.111.111-11'", "ACME: sem CPF válido"},
    };
    for (const auto& [estrago, falta] : faltas) {
        const TTransacao desfeita(TcDb->Rede);
        Sql({"update cliente set ? where fantasia='ACME'", estrago});
        robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { Clica(form, "Siga"); }).Nao(falta);
        BoletoEmitir(DoTeste());
    }
}

TEST_F(Emissao, OfTwoClientsWithOneNameTheSlipGoesToThatOfItsCompany) {
    Sql("update cliente set email=concat(empresa,'@acme.com')");
    LancaBoleto({.Empresa = "FILIAL"});
    QString destino;
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { destino = email.Destinatario; };
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { Clica(form, "Siga"); })
        .Sim("ACME: sem cidade")
        .Janela<TPreImprimeNovo>([](TPreImprimeNovo& visor) { Clica(visor, "E-mail"); });
    BoletoEmitir(DoTeste());
    EXPECT_EQ(destino, "FILIAL@acme.com");

    // Each would get the other's too, and might pay that one.
    destino.clear();
    LancaBoleto();
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { Clica(form, "Siga"); })
        .Sim("ACME: sem cidade")
        .Janela<TPreImprimeNovo>([](TPreImprimeNovo& visor) { Clica(visor, "E-mail"); })
        .Nao("há aqui documentos de clientes diferentes");
    BoletoEmitir(DoTeste());
    EXPECT_EQ(destino, "");
}

TEST_F(Emissao, ASlipOfAClientWhoIsHiddenGoesToNoNamesakeOfAnotherCompany) {
    LancaBoleto();
    Sql("update cliente set vendedor='RUI LIMA' where empresa='MATRIZ'");
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_TRECHO(RecusaDe(Emite), "não tem direito a ver o cadastro");
}

TEST_F(Emissao, ACnpjWithLettersAndTheBillingAddressOfMailReachTheBank) {
    LancaBoleto();
    Sql("update cliente set cgc='12.ABC.345/01DE-35',email='geral@acme.com',email1='contas@acme.com' "
        "where fantasia='ACME'");
    EXPECT_TRUE(LeArquivo(GravaRemessa(Emite()).Arquivo).contains("0212ABC34501DE35ACME"));
    EXPECT_EQ(TPagadores({"ACME"}).De("ACME").Sacado.Email, "contas@acme.com");
}

TEST_F(Emissao, TheFilesOfEarlierYearsLeaveTheirNamesToTodays) {
    LancaBoleto();
    const QString nome = GravaRemessa(Emite()).Arquivo;
    QFile antiga(nome);
    ASSERT_TRUE(antiga.open(QFile::Append));
    antiga.setFileTime(QDateTime({2023, 3, 15}, {10, 0}), QFile::FileModificationTime);
    antiga.close();
    EXPECT_EQ(GravaRemessa(Emite()).Arquivo, nome);
    EXPECT_TRUE(QFile::exists(QFileInfo(nome).path() + "/2023/" + QFileInfo(nome).fileName()));
    EXPECT_NE(GravaRemessa(Emite()).Arquivo, nome);
}

TEST_F(Emissao, ALongStreetLeavesTheNumberOfTheHouseInTheRemittance) {
    LancaBoleto();
    Sql("update cliente set endereco='Rua Comendador Antônio Gonçalves de Albuquerque',numero='1234'");
    const auto naRemessa = [] { return LeLinhas(GravaRemessa(Emite()).Arquivo).at(1).mid(274, 40); };
    EXPECT_EQ(naRemessa(), "RUA COMENDADOR ANTONIO GONCALVES D 1234 ");
    Sql("update cliente set enderecocob=concat(endereco,', ',numero),cidadecob=cidade,ufcob=uf,cepcob=cep");
    EXPECT_EQ(naRemessa(), "RUA COMENDADOR ANTONIO GONCALVES D 1234 ") << "as the client's record copies it";
}

TEST_F(Emissao, LongDocumentsStayApartInTheRemittance) {
    for (const char* documento : {"AT-00000123/26-F02", "CO-02/04-00000007", "DC-00000105/a0", "NF 000123", "Março/24"})
        LancaBoleto({.Documento = documento});
    QStringList documentos;
    for (const QString& linha : LeLinhas(GravaRemessa(Emite()).Arquivo))
        if (linha.startsWith('1')) documentos << linha.mid(110, 10).trimmed();
    EXPECT_EQ(documentos, (QStringList{"123/26-F02", "CO-2/4-7", "DC-105/A0", "NF 000123", "MARCO/24"}));
}

TEST_F(Emissao, AChequeOrCardThatHasASlipsNumberStandsInNobodysWay) {
    const TTitulo boleto = LancaBoleto({.Documento = "A"});
    Emite();
    const TTitulo cartao = LancaBoleto({.Documento = "B", .FormaPagamento = "VISA", .NumeroDocumento = "101"});
    EXPECT_EQ(AvisoDeBoletos(std::vector{Guardado(boleto.Recno), cartao}).section(". ", 0, 0),
              "Têm número de boleto: A (101)");
    const TTitulo cheque = LancaBoleto({.Documento = "CH", .FormaPagamento = "CHEQUE", .NumeroDocumento = "101"});
    EXPECT_EQ(NumeraBoletos({Guardado(boleto.Recno)}).at(0).Numero, "101");
    EXPECT_TRECHO(RecusaDe(Emite), "[A] e [CH] têm o mesmo número de boleto, 101");
    BaixaTitulo(cheque, HojeDoTeste, 100);
    EXPECT_EQ(NumeraBoletos({Guardado(boleto.Recno)}).at(0).Numero, "101");

    // Neither do a client's cheques use the account's numbers.
    ClonaTitulo(LancaBoleto({.FormaPagamento = "CHEQUE", .NumeroDocumento = "100"}),
                {.Quantidade = 2, .IncrementaDocumento = true});
    EXPECT_EQ(Numeros(), "101,101,101,100,101,102");
    EXPECT_EQ(Contadores(), "101/7");
}

TEST_F(Emissao, WhoeverGaveAChequeForATitleGetsNoSlipForItUnasked) {
    const TTitulo cheque = LancaBoleto({.Documento = "NF2", .FormaPagamento = "CHEQUE", .NumeroDocumento = "850012"});
    // Of two cheques for one title, the second one's form was left as proposed.
    const TTitulo parte = LancaBoleto({.Documento = "DT-1", .NumeroDocumento = "850013", .DocumentoAuxiliar = "DT-1"});
    // Typed from another program's slip, which is still with the client.
    const TTitulo antigo = LancaBoleto({.Documento = "NF1", .NumeroDocumento = "77"});
    robo.Nao("cheque ou cartão em NF2 (850012), DT-1 (850013). ");
    EXPECT_THROW(BoletoEmitir({cheque, parte, antigo}), TAborto);
    EXPECT_EQ(Valor("select count(*) from fatotitulo where fato='E'"), "0");
    // A part whose slip a branch remitted.
    const TTitulo filial = LancaBoleto({.Documento = "DT-2", .NumeroDocumento = "78", .DocumentoAuxiliar = "DT-2"});
    Sql({"insert into fatotitulo (id_titulo,fato,numero) values (?,'G','78')", filial.Identidade});
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { EXPECT_EQ(form.ArqBoleto.Total(), 2); });
    BoletoEmitir({antigo, filial});

    // He gave the cheque after he had got a slip, and its form was left.
    Sql({"update recpag set numerodocumento='850014' where recno=?", antigo.Recno});
    robo.Nao("cheque ou cartão em NF1 (850014). ");
    EXPECT_THROW(BoletoEmitir({Guardado(antigo.Recno)}), TAborto);
}

TEST_F(Emissao, ClonesTakeNoNumberThatIsInUse) {
    const TTitulo primeiro = LancaBoleto({.Documento = "A", .NumeroDocumento = "101"});
    LancaBoleto({.Documento = "B", .NumeroDocumento = "103"});
    EXPECT_TRECHO(RecusaDe([&] { ClonaTitulo(primeiro, {.Quantidade = 2, .IncrementaDocumento = true}); }),
                  "103 já é do documento [B]");
    ClonaTitulo(primeiro, {.Quantidade = 1, .IncrementaDocumento = true});
    EXPECT_EQ(Numeros(), "101,103,102");

    // The branch that issued this one gives the next number itself.
    const TTitulo daFilial = LancaBoleto({.Documento = "C", .NumeroDocumento = "2101"});
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'T',1,'2101')", daFilial.Identidade});
    EXPECT_TRECHO(RecusaDe([&] { ClonaTitulo(daFilial, {.Quantidade = 1, .IncrementaDocumento = true}); }),
                  "2102 é da filial");
}

TEST_F(Emissao, EachSlipHasItsCompanysAddressTheBillingAddressAndTheGuarantor) {
    Sql("update empresa set cnpj='11444777000161',endereco='Rua da Filial',cidade='Recife' where descricao='FILIAL'");
    Sql("insert into cliente (fantasia,nome,cpf,endereco,enderecocob,cidadecob,ufcob,cepcob) values "
        "('JOSÉ','José da Conceição','111.444.777-35','Rua de Casa','Caixa Postal 9','Ilhéus','BA','45650-000')");
    AlteraConta("sacadoravalista='Avais SA',empresaavalista='FILIAL',layoutboleto='lPadraoEntrega'");
    LancaBoleto({.Empresa = "FILIAL", .Cliente = "jose", .Documento = "DC-1"});
    LancaBoleto({.Documento = "DC-2"});
    GravaBoletos(Emite());
    const TDocumento paginas = PaginasDosBoletos(BoletosGravados());
    SalvaPng(paginas, "boletos_da_conta");
    for (const char* trecho : {"Rua da Filial", "Caixa Postal 9", "111.444.777-35", "Comprovante de Entrega"}) {
        EXPECT_TRECHO(TextoDoDocumento(paginas, 1), trecho);
    }
    EXPECT_FALSE(TextoDoDocumento(paginas, 1).contains("Av. Sete"));
    for (const char* trecho : {"Av. Sete,70", "Rua das Flores 10", "Avais SA - CNPJ"}) {
        EXPECT_TRECHO(TextoDoDocumento(paginas, 2), trecho);
    }
}

TEST_F(Emissao, ASlipPrintsNoTermThatItsRemittanceCannotCarry) {
    LancaBoleto({.ValorPrevisto = 100.25_rs});
    const std::vector<TBoleto> boletos = Emite();
    const struct {
        const char* Banco;
        TSql Conta;
        const char* Impresso;
        /// Or the refusal.
        const char* Remetido;
    } casos[] = {
        {"237", "qtdediasjuros=5,diaslimiteretorno=30", "pagamento a partir de 16/04/2024.", "18300000000000010"},
        {"237", "qtdediasjuros=5,layoutcnab='240'", "pagamento a partir de 21/04/2024.", "121042024"},
        {"041", "multa=2,layoutcnab='240'", "multa de R$2,01", "116042024000000000000201"},
        {"422", "multa=2,diasprotesto='5',codinstrucao2='16'", "multa de R$2,01", "16100000000000010"},
        {"422", "codigocedente='12345',layoutcnab='240',diaslimiteretorno=30", "juros", "3001030"},
        {"422", "codigocedente='12345',layoutcnab='240'", "juros", "3002000"},
        {"399", "carteira='CSB',jurosmora=0,multa=2,codinstrucao1='16'", "multa de R$2,01", "1604240200"},
        {"399", "carteira='CSB',multa=2,codinstrucao1='20'", nullptr, "\"Cod. Instrução 1\" deve ficar vazio"},
        {"004", "multa=2.5", nullptr, "\"% Multa\" deve ser um número inteiro"},
        {"070", "agencia='12',modalidadecobrancacedente='1',multa=2,diasprotesto='5'", nullptr, "não cabe na remessa"},
        {"389", "diasprotesto='5'", nullptr, "\"Dias Protesto\" não vai na remessa"},
        {"748", "diasprotesto='2'", nullptr, "deve ser 3 ou mais"},
        {"004", "diasprotesto='99'", nullptr, "deve ser 98 ou menos"},
        {"341", "carteira='173'", nullptr, "\"% Juros Mora\" não vai na remessa"},
        {"237", "diasprotesto='5',codinstrucao1='08'", nullptr, "tiraria o protesto"},
        {"237", "diasprotesto='7',codinstrucao1='05'", "Protestar em 7 dias", "0507000000000001"},
        {"001", "carteira='17',modalidadecobrancacedente='19',diasprotesto='4',codinstrucao1='06'", nullptr,
         "tiraria o protesto"},
        {"001", "carteira='11',modalidadecobrancacedente='19',convenio='1234567',layoutcnab='240'", "11/19",
         "12345670000000101   1"},
        {"001", "carteira='17',modalidadecobrancacedente='19',diasprotesto='5'", "Protestar em 5 dias",
         "05000000000000010"},
        {"001", "carteira='17',modalidadecobrancacedente='19',diasprotesto='5',codinstrucao1='05'",
         "Protestar em 5 dias", "05000000000000010"},
        {"001", "carteira='17',modalidadecobrancacedente='19',layoutcnab='240',diasprotesto='5'", "Protestar em 5 dias",
         "1050   09"},
        {"021", "agencia='123',layoutcnab='240'", "juros", "116042024000000000000010"},
        {"033", "carteira='101',codigocedente='1234567',convenio='123400001234567',layoutcnab='240'", "juros",
         " 000200000 "},
        {"104", "carteira='RG',codigocedente='123456',qtdediasjuros=5", "pagamento a partir de 21/04/2024.",
         "    2104240"},
        {"756", "codigocedente='123456-0',modalidadecobrancacedente='1'", "juros", "0000030000000000"},
        {"004", "carteira='2'", "41 | R$", "501101 "},
        {"004", "carteira='51'", "51 | R$", "I01101 "},
        {"004", "carteira='6'", nullptr, "\"Cód carteira/caract Título\" não foi preenchido"},
    };
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Remetido);
        const TTransacao desfeita(TcDb->Rede);
        Sql({"update banco set codigo=? where descricao='BRADESCO'", QString(caso.Banco)});
        AlteraConta("jurosmora=3,carteira='1',convenio='12345'");
        AlteraConta(caso.Conta);
        if (!caso.Impresso) {
            EXPECT_TRECHO(RecusaDe([&] { PaginasDosBoletos(boletos); }), caso.Remetido);
            continue;
        }
        EXPECT_TRECHO(TextoDoDocumento(PaginasDosBoletos(boletos), 1), caso.Impresso);
        TEmissor emissor(TContaBancaria::Le("COBRANCA"), {HojeDoTeste, {}});
        emissor.Adiciona(boletos[0], {.NomeSacado = "ACME", .CNPJCPF = "11144477735", .CEP = "01310100"});
        EXPECT_THAT(emissor.Motor.TextoRemessa(1), testing::HasSubstr(caso.Remetido));
    }
}

// Sicredi has the document's year in the barcode.
TEST_F(Emissao, ATitleIssuedAgainInAnotherYearHasTheSameBarcode) {
    Sql("insert into banco (codigo,descricao) values ('748','SICREDI')");
    AlteraConta("nomebanco='SICREDI',agencia='0100-68',carteira='1',modalidadecobrancacedente='01'");
    LancaBoleto();
    Sql("update recpag set datadocumento=null");
    const auto barras = [] {
        const TBoleto boleto = Emite().at(0);
        TEmissor emissor(TContaBancaria::Le("COBRANCA"), {HojeDoTeste, {}});
        return emissor.Motor.Banco->MontaCodigoBarras(emissor.Adiciona(boleto, {}));
    };
    const std::string primeira = barras();
    FixaRelogio({2025, 1, 2});
    EXPECT_EQ(barras(), primeira);
    EXPECT_EQ(primeira.substr(19, 10), "1124200101");
}

TEST_F(Emissao, SicrediRegistersADuplicataAsOne) {
    Sql("insert into banco (codigo,descricao) values ('748','SICREDI')");
    LancaBoleto();
    for (const auto& [especie, codigo] : {std::pair{"", "03"}, {"DS", "05"}, {"RC", "17"}}) {
        AlteraConta({"nomebanco='SICREDI',agencia='0100-68',carteira='1',layoutcnab='240',especie=?", especie});
        EXPECT_EQ(LeLinhas(GravaRemessa(Emite()).Arquivo).at(2).mid(106, 2), codigo);
    }
}

TEST_F(Emissao, BradescoIsToldOfAReceiptByItsNumber) {
    LancaBoleto();
    for (const auto& [cnab, linha, coluna, codigo] : {std::tuple{"400", 1, 147, "05"}, {"240", 2, 106, "17"}}) {
        AlteraConta({"layoutcnab=?,especie='RC'", cnab});
        EXPECT_EQ(LeLinhas(GravaRemessa(Emite()).Arquivo).at(linha).mid(coluna, 2), codigo);
    }
}

TEST_F(Emissao, LooseSlipsAreNumberedWhenOpenAndOnlyPrinted) {
    Sql("update cliente set fantasia='PADARIA CENTRAL',nome='PADARIA CENTRAL LTDA',cgc='12345678000195' "
        "where fantasia='ACME'");
    const std::vector recnos{LancaBoleto().Recno, LancaBoleto().Recno, LancaBoleto().Recno};
    Sql({"update recpag set cliente='PADARIA CENTRAL' where recno<>?", recnos[2]});
    Sql({"update recpag set tipo='4',datapagamento=curdate(),numerodocumento='7' where recno=?", recnos[1]});
    robo.Ok("Cliente [ACME] não encontrado").Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_FALSE(form.CkLote->isVisible());
        EXPECT_EQ(form.ArqBoleto.Total(), 2);
        EXPECT_EQ(form.ArqBoleto["complemento"].Texto(),
                  "PADARIA CENTRAL LTDA (PADARIA CE)   CNPJ:12.345.678/0001-95\r\nRua das Flores 10 Centro\r\n"
                  "São Paulo - SP - Cep:01310-100");
    });
    ImprimeBoletosAvulsos("recpag", recnos);
    EXPECT_EQ(Numeros(), "101,7,");

    const TTitulo comNumeroAlheio = LancaBoleto({.Cliente = "PADARIA CENTRAL", .NumeroDocumento = "101"});
    EXPECT_TRECHO(RecusaDe([&] { ImprimeBoletosAvulsos("recpag", {comNumeroAlheio.Recno}); }),
                  "têm o mesmo número de boleto, 101");

    // The firm changed banks after the first slip went out.
    const TTitulo antigo = LancaBoleto({.Cliente = "PADARIA CENTRAL", .ClienteConta = "CAIXA", .NumeroDocumento = "9"}),
                  novo = LancaBoleto({.Cliente = "PADARIA CENTRAL"});
    Sql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero) select ?,'E',recno,'9' from conta where "
         "clienteconta='CAIXA'",
         antigo.Identidade});
    EXPECT_TRECHO(RecusaDe([&] { ImprimeBoletosAvulsos("recpag", {antigo.Recno, novo.Recno}); }), "contas diferentes");
    EXPECT_EQ(Valor({"select numerodocumento from recpag where recno=?", novo.Recno}), "");
}

TEST_F(Emissao, WhatWasPaidOtherwiseOrAtAnotherBankKeepsNoSlipFromTheOtherTitles) {
    const auto pago = [](const QString& forma, const QString& numero) {
        return LancaBoleto({.Tipo = TTipoTitulo::Recebido,
                            .DataPagamento = HojeDoTeste,
                            .ValorReal = 30,
                            .FormaPagamento = forma,
                            .ClienteConta = "CAIXA",
                            .NumeroDocumento = numero})
            .Recno;
    };
    std::vector<qint64> recnos{pago("DINHEIRO", {}), pago("CHEQUE", "123")};
    EXPECT_TRECHO(RecusaDe([&] { ImprimeBoletosAvulsos("recpag", recnos); }), "não foram encontrados registros");
    recnos.push_back(LancaBoleto({.FormaPagamento = "VISA", .ClienteConta = "CAIXA"}).Recno);
    recnos.push_back(LancaBoleto({.Documento = "RESTANTE"}).Recno);
    // The firm has changed banks since.
    recnos.push_back(pago("BOLETO", "55"));
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_EQ(form.ArqBoleto.Total(), 1);
        EXPECT_EQ(form.ArqBoleto["documento"].Texto(), "RESTANTE");
    });
    ImprimeBoletosAvulsos("recpag", recnos);
    EXPECT_EQ(Numeros(), ",123,,101,55");

    Sql("update recpag set tipo='4',datapagamento=curdate(),valorreal=valorprevisto where documento='RESTANTE'");
    TrocaAContaPorOutraDeMesmoNome();
    recnos.push_back(LancaBoleto({.Documento = "ULTIMO"}).Recno);
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_EQ(form.ArqBoleto.Total(), 1);
        EXPECT_EQ(form.ArqBoleto["documento"].Texto(), "ULTIMO");
    });
    ImprimeBoletosAvulsos("recpag", recnos);
}

TEST_F(Emissao, AnActivitysSlipsLeaveOutTheOneThatItsClientIsToPayByCardMeanwhile) {
    const std::vector recnos{LancaBoleto({.Documento = "A"}).Recno, LancaBoleto({.Documento = "B"}).Recno};
    Emite();
    Sql("update recpag set formapagamento='VISA',valorprevisto=97,valorcomtaxa=100 where documento='B'");
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EXPECT_EQ(form.ArqBoleto.Total(), 1);
        EXPECT_EQ(form.ArqBoleto["documento"].Texto(), "A");
    });
    ImprimeBoletosAvulsos("recpag", recnos);
    EXPECT_TRECHO(RecusaDe([&] { ImprimeBoletosAvulsos("recpag", {recnos[1]}); }), "foi abatida a taxa de VISA");
}

}  // namespace
}  // namespace torvic
