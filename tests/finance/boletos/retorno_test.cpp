/*
 * Feeds bank return files to LerRetornoBaixa and checks what they do to the titles in recpag. A
 * test builds the bytes with MontaRetorno, often changes a few at a known offset, has them put in
 * a file by PedidoCompleto or ArquivoDeRetorno, and reads them with Baixa. The report, or the text
 * of the refusal, and the rows of recpag are then compared with what is expected. The tables
 * conta, banco, recpag and fatotitulo carry state from one reading to the next, so UsaConta must
 * precede a file of another bank, and loops reopen the titles between cases.
 */
#include <fcntl.h>
#include <sys/stat.h>

#include <QThread>
#include <future>

#include "common/sessao/listas.h"
#include "db/log.h"
#include "finance/lancamentos/clones.h"
#include "support/financeiro/cobranca.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;
using boleto::c240;
using boleto::c400;
using boleto::ContaDeTeste;
using boleto::MontaRetorno;
using TPagamento = boleto::TPagamentoDeTeste;

// Gives the tests one open title, a short way to read a file and a compact picture of the result.
// The helpers are static and work on the shared test database, so what one reading leaves there is
// seen by the next one in the same test.
class RetornoBancario : public TTesteDeCobranca {
protected:
    // The title DC-1 with slip number 101 is the first row of recpag. Its expected value is 100,
    // and most tests pay, miss or protect just this one.
    RetornoBancario() { LancaBoleto({.Documento = "DC-1", .NumeroDocumento = "101"}); }

    // Builds the file for the cobBradesco account in CNAB 400. A record there is 400 characters
    // and a line break, so record n starts at byte n * 402 and the first payment at 402, which the
    // tests use to alter single fields.
    static std::string Retorno(const std::vector<TPagamento>& pagamentos) {
        return MontaRetorno(ContaDeTeste(cobBradesco), c400, pagamentos);
    }
    // The report comes as a list of lines and is joined here, so that an expected text can span
    // several lines. A refused file throws instead, and those calls go through RecusaDe or
    // EXPECT_THROW.
    static QString Baixa(const TPedidoDeRetorno& pedido) { return LerRetornoBaixa(pedido).join('\n'); }
    // One "tipo|valorreal" group per row, parted by blanks. An open title shows as "2|", since it
    // has no value yet, and "4|100 3|1,5 4|2" is a title settled with 100, a fee of 1,50 and
    // interest of 2.
    static QString Situacao() { return ColunasDosTitulos("tipo,valorreal").join(' '); }
    // Drops the rows that a reading posted, which bear other documents, and opens DC-1 again. The
    // rows of fatotitulo stay, so a test that needs those gone must delete them itself.
    static void Reabre() {
        Sql("delete from recpag where documento<>'DC-1'");
        Sql("update recpag set tipo='2',valorreal=null,datapagamento=null");
    }
    // Turns the registered account into the one that the file is made for. The row of banco keeps
    // the description BRADESCO and only takes another code, so other accounts that point to that
    // row change bank along with it. Agency and account are stored with their digit after a
    // hyphen.
    static void UsaConta(const boleto::TContaDeTeste& c, const char* nome = "COBRANCA") {
        const int banco = boleto::TMotorDeTeste(c).Banco->Numero;
        Sql({"update banco set codigo=? where descricao='BRADESCO'", banco});
        Sql(
            {"update conta set "
             "agencia=?,numeroconta=?,carteira=?,codigocedente=?,convenio=?,modalidadecobrancacedente=?,cpfcnpj=? "
             "where clienteconta=?",
             ParaQt(c.Agencia + '-' + c.AgenciaDigito), ParaQt(c.Conta + '-' + c.ContaDigito), ParaQt(c.Carteira),
             ParaQt(c.CodigoCedente), ParaQt(c.Convenio), ParaQt(c.Modalidade), ParaQt(c.CNPJCPF), nome});
    }

    // The payer gave 100 plus 2 of interest, so the reports speak of 102,00 received. The fee of
    // 1,50 is the bank's and does not lower that sum.
    const TPagamento pago_{.NossoNumero = "101", .Valor = 100, .Juros = 2, .Tarifa = 1.5_rs};
};

TEST_F(RetornoBancario, APaymentSettlesItsTitleAndPostsFeeAndInterestOnce) {
    // The same request, and so the same file, serves every reading in this test. That is what
    // makes the later ones repetitions of a payment already booked.
    const TPedidoDeRetorno pedido = PedidoCompleto(Retorno({pago_}));
    {
        // A reading that stopped half way leaves nothing behind for the next.
        const TInsercaoRecusada semJuros(2);
        EXPECT_THROW(Baixa(pedido), TErro);
    }
    // This succeeds only if the failed reading above was undone as a whole. Had it left the title
    // settled, the report would say that it was already paid. The 102,00 is called different from
    // the expected value because that was 100.
    EXPECT_EQ(Baixa(pedido),
              QString(" Localizado Boleto número:101\n    Documento: DC-1\n"
                      "    Valor recebido diferente do previsto: 102,00\n    Baixado: ACME, recebido 102,00\n\n"
                      "------------------------------------------\nTítulos baixados: 1, total 102,00"));
    const TSql colunas =
        "tipo,documento,conciliado,valorprevisto,valorreal,datapagamento,custosecundario,custoprincipal,"
        "formapagamento,concat_ws(' ',empresa,cliente,clienteconta,numerodocumento),historico";
    // The title gets 100 and the payment date from the file, while the interest of 2 has a row of
    // its own. Fee and interest are dated 15/03/2024, the test's day, and are marked as reconciled
    // and paid in cash. They also carry the slip number 101, which matters for the repeated
    // readings below.
    const QStringList gravados{
        "4|DC-1|SIM|100|100|14/01/2027|||BOLETO|MATRIZ ACME COBRANCA 101|",
        "3|DC-00000001/a0|SIM|1,5|1,5|15/03/2024|TARIFAS|BANCOS|DINHEIRO|MATRIZ ACME COBRANCA 101|"
        "Tarifa Bancária lançada por Baixa Automática",
        "4|DC-00000002/a0|SIM|2|2|15/03/2024|JUROS|RECEITAS|DINHEIRO|MATRIZ ACME COBRANCA 101|"
        "Juros pago por cliente lançada por Baixa Automática"};
    EXPECT_EQ(ColunasDosTitulos(colunas), gravados);
    EXPECT_TRECHO(
        Valor({"select detalhe from ? where operacao='Baixa Banco Automática'", Identificador(NomeTabelaLog())}),
        "Arquivo:cb.ret\r\n Localizado Boleto número:101");

    // Not even when another title has come to hold the number.
    const TTitulo copia = LancaBoleto({.NumeroDocumento = "101"});
    // Two titles now hold 101, one settled and one open. The payment must still be traced to DC-1
    // and counted among those that settled nothing, since falling through to the open copy would
    // book the same money twice.
    const QString repetido = Baixa(pedido);
    EXPECT_TRECHO(repetido,
                  " Título encontra-se baixado número:101\n Documento :DC-1\n Cliente :ACME\n Valor recebido :102,00");
    EXPECT_TRECHO(repetido, "baixados: 0, total 0,00\nPagamentos que não baixaram título: 1, total 102,00");
    Sql({"delete from recpag where recno=?", copia.Recno});
    EXPECT_EQ(ColunasDosTitulos(colunas), gravados);

    // Nor when the title is gone and its interest was reopened.
    Sql("delete from recpag where documento='DC-1'");
    // The interest row has the slip number 101 too, and once reopened it is the only open
    // receivable with it. The old payment must not take it for the slip's title.
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where tipo='4'");
    EXPECT_TRECHO(Baixa(pedido), "baixados: 0");
}

TEST_F(RetornoBancario, ACloneOfPostedInterestIsOwedAndHasASlipOfItsOwn) {
    Baixa(PedidoCompleto(Retorno({pago_})));
    // The condition picks the interest row alone: the fee has tipo 3, and DC-1 is not among the
    // rows wanted here. The clone is open, which is why the next query by tipo 2 finds exactly one
    // title.
    for (const TTitulo& lancado : LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='B' and tipo='4'"}))
        ClonaTitulo(lancado, {.Quantidade = 1});
    const std::vector<TBoleto> boletos = NumeraBoletos(LeTitulos(DoTeste("tipo='2'")));
    ASSERT_EQ(boletos.size(), 1);
    EXPECT_NO_THROW(ExigeInalterados(boletos));
    // Pays the clone by the number it has just been given. If it had kept the number 101 of its
    // original, this payment would have been taken for the one already booked.
    Baixa(PedidoCompleto(Retorno({{.NossoNumero = boletos[0].Numero.toStdString(), .Valor = 2}})));
    // In order: the title, its fee, its interest and the paid clone of that interest.
    EXPECT_EQ(Situacao(), "4|100 3|1,5 4|2 4|2");
}

TEST_F(RetornoBancario, FeesAndInterestArePaidInCashByWhateverNameTheFirmGaveIt) {
    Sql("update formapag set descricao='ESPÉCIE' where descricao='DINHEIRO'");
    // The name has to be followed through two renamings, from DINHEIRO to DIN and from there to
    // ESPÉCIE. The third row is the latest and also starts from DINHEIRO, but it is about the
    // field cliente, so following it would wrongly yield BOLETO.
    Sql("insert into renome (campo,antigo,novo,momento) values ('formapagamento','DINHEIRO','DIN','2024-01-02'),"
        "('formapagamento','DIN','ESPÉCIE','2024-01-03'),('cliente','DINHEIRO','BOLETO','2024-01-04')");
    Baixa(PedidoCompleto(Retorno({pago_})));
    EXPECT_EQ(ColunasDosTitulos("formapagamento"), QStringList({"BOLETO", "ESPÉCIE", "ESPÉCIE"}));
}

TEST_F(RetornoBancario, FeesAndInterestGoToNoCentreOrAccountThatIsNotRegistered) {
    const TPedidoDeRetorno pedido = PedidoCompleto(Retorno({pago_}));
    // BANCOS is the main centre of the fee and JUROS the secondary one of the interest. They are
    // broken one at a time, the first being put back before the second is removed, so that each
    // refusal can name its own cause.
    Sql("update ccustop set descricao='BANCO' where descricao='BANCOS'");
    EXPECT_TRECHO(RecusaDe([&] { Baixa(pedido); }), "[BANCOS] não consta no cadastro");
    Sql("update ccustop set descricao='BANCOS' where descricao='BANCO'");
    Sql("delete from ccustos where descricao='JUROS'");
    EXPECT_TRECHO(RecusaDe([&] { Baixa(pedido); }), "[JUROS] não consta no cadastro");
    // Both readings were refused because of a side entry, yet the title itself must be open as
    // well: title, fee and interest are booked together or not at all.
    EXPECT_EQ(Situacao(), "2|");
}

TEST_F(RetornoBancario, NoTitleGoesToTheFormerNameOfAnAccountThatIsRenamedMeanwhile) {
    const TPedidoDeRetorno pedido = PedidoCompleto(Retorno({pago_}));
    // The bytes must be kept before the file is removed, because a named pipe takes its place and
    // the other thread has to feed them through it.
    const QByteArray bytes = LeArquivo(pedido.Arquivo);
    // The reader has read the account by the time that it opens the file, and waits there.
    ASSERT_TRUE(QFile::remove(pedido.Arquivo));
    // Opening a pipe for reading blocks until somebody opens it for writing. This holds the reader
    // at a known point, after it has looked the account up and before it sees any record, without
    // a hook in the code under test.
    ASSERT_EQ(mkfifo(pedido.Arquivo.toLocal8Bit(), 0600), 0);
    // Plays the other workstation. It refers to pedido and bytes by reference, which is sound
    // because the future is declared after them and its destructor waits for the thread.
    const auto colega = std::async(std::launch::async, [&] {
        // With O_NONBLOCK the open fails as long as no reader has the pipe open, so its success is
        // the sign that the reader has arrived. The loop below tries up to 1000 more times at 10
        // ms, about ten seconds, and then gives up instead of hanging.
        const auto abre = [&] { return open(pedido.Arquivo.toLocal8Bit(), O_WRONLY | O_NONBLOCK); };
        int aberto = abre();
        for (int vez = 0; aberto < 0 && vez < 1000; ++vez, aberto = abre()) QThread::msleep(10);
        QFile arquivo;
        // The handle is closed along with the QFile when the lambda ends. The reader needs that to
        // see the end of the file.
        if (!arquivo.open(aberto, QIODevice::WriteOnly, QFile::AutoCloseHandle)) return;
        TConexao outraEstacao(TcDb->Rede.Parametros);
        // The change goes through a second connection and is made before a single byte is written.
        // The reader therefore still holds the name COBRANCA when the payments reach it, while the
        // tables already say BRADESCO.
        for (const char* tabela : {"conta", "recpag"})
            outraEstacao.Executa(
                {"update ? set clienteconta='BRADESCO' where empresa='MATRIZ'", Identificador(tabela)});
        arquivo.write(bytes);
    });
    EXPECT_TRECHO(RecusaDe([&] { Baixa(pedido); }), "[COBRANCA] não consta no cadastro");
    // The title keeps the new name and stays open. Writing back the name read earlier would have
    // moved it to an account that no longer exists.
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta"), QStringList{"2|BRADESCO"});
}

TEST_F(RetornoBancario, ThePaidValueIsWhatThePayerPaidLessInterestPostedApart) {
    // The title gets value plus interest less discount, less whatever interest is posted as a row
    // of its own. For 100 with interest 5 and discount 4 the payer gave 101, so 5 goes to interest
    // and 96 to the title. In the last case 100 + 2 - 100 leaves only 2, which goes to the title,
    // and no interest is posted.
    const struct {
        TPagamento Pagamento;
        bool Lanca;
        const char* Situacao;
    } casos[] = {
        {pago_, false, "4|102"},
        {{.NossoNumero = "101", .Valor = 100, .Desconto = 5, .Tarifa = 1}, true, "4|95 3|1"},
        {{.NossoNumero = "101", .Valor = 50, .Juros = 2}, true, "4|50 4|2"},
        {{.NossoNumero = "101", .Valor = 100, .Juros = 5, .Desconto = 4}, true, "4|96 4|5"},
        {{.NossoNumero = "101", .Valor = 120, .Juros = 2}, true, "4|120 4|2"},
        // What was paid in part may be less than the interest, and a title is not settled with nothing.
        {{.NossoNumero = "101", .Valor = 100, .Juros = 2, .Desconto = 100}, true, "4|2"},
    };
    for (const auto& caso : casos) {
        // The payment stands twice in one file, so a repetition has to be noticed within a single
        // reading too and not only from one file to the next.
        TPedidoDeRetorno pedido = PedidoCompleto(Retorno({caso.Pagamento, caso.Pagamento}));
        // One blank field in each of the two groups is enough to stop the posting of fee and
        // interest. The title then takes the whole 102.
        if (!caso.Lanca) pedido.Tarifa.PlanoDeContas = pedido.Juros.CentroDeResultado = "";
        EXPECT_TRECHO(Baixa(pedido), "Título encontra-se baixado");
        EXPECT_EQ(Situacao(), caso.Situacao);
        Reabre();
    }
}

TEST_F(RetornoBancario, AShortPaymentStandsOutInTheReport) {
    // The comparison is made with all that the payer gave: 10 + 1 is 11, and 100 - 11 leaves the
    // 89,00 of the total, although only 10 is booked to the title itself.
    EXPECT_TRECHO(
        Baixa(PedidoCompleto(Retorno({{.NossoNumero = "101", .Valor = 10, .Juros = 1}}))),
        "recebido 11,00\n    PAGO A MENOR: o previsto era 100,00\n\n------------------------------------------\n"
        "Títulos baixados: 1, total 11,00\nDiferenças dos que foram pagos a menor: 1, total 89,00");
    // Reopens only the title, by its expected value, and leaves the row of interest settled. The
    // next payment gives 100 - 20 = 80, and the report must name the discount as the cause.
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where valorprevisto=100");
    EXPECT_TRECHO(Baixa(PedidoCompleto(Retorno({{.NossoNumero = "101", .Valor = 100, .Desconto = 20}}))),
                  "PAGO A MENOR: o previsto era 100,00. O banco deu desconto de 20,00");
}

TEST_F(RetornoBancario, AFeeTakenFromTheCreditIsNotTakenFromThePayment) {
    UsaConta(ContaDeTeste(cobItau));
    std::string cnab400 = MontaRetorno(ContaDeTeste(cobItau), c400, {pago_});
    // Writes a credit of 100,50 in cents, which is the 102 paid less the fee of 1,50. The title
    // must still show 102, since the payer is not short of what the bank kept for itself.
    cnab400.replace(402 + 253, 13, "0000000010050");
    Baixa({.Arquivo = ArquivoDeRetorno(cnab400), .Conta = "COBRANCA"});
    EXPECT_EQ(Situacao(), "4|102");

    Reabre();
    UsaConta(ContaDeTeste(cobBancoDoBrasil));
    std::string cnab240 = MontaRetorno(ContaDeTeste(cobBancoDoBrasil), c240, {pago_});
    // The same in CNAB 240, whose lines take 242 bytes with their break. The fourth line starts at
    // 3 * 242, and the field there has 15 digits and now says 99,00. Neither of these two requests
    // asks for fee or interest rows, so the interest stays in the title's 102.
    cnab240.replace(3 * 242 + 92, 15, "000000000009900");
    Baixa({.Arquivo = ArquivoDeRetorno(cnab240), .Conta = "COBRANCA"});
    EXPECT_EQ(Situacao(), "4|102");
}

TEST_F(RetornoBancario, WhatAPayerPaidInPartIsKnownFromHowTheBankTakesItsFee) {
    // Makes a file of two payments of 100 with a fee of 2 and overwrites the credited amount of
    // each. The second one, number 999, belongs to no title and only serves to show how the bank
    // takes its fee.
    const auto retorno = [](boleto::TTipoCobranca banco, std::initializer_list<const char*> creditos) {
        std::string bytes = MontaRetorno(
            ContaDeTeste(banco), c400,
            {{.NossoNumero = "101", .Valor = 100, .Tarifa = 2}, {.NossoNumero = "999", .Valor = 100, .Tarifa = 2}});
        std::size_t linha = 402;
        // std::exchange yields the start of the present record and moves on to the next, so the
        // first amount lands at 402 + 253 and the second at 804 + 253.
        for (const char* credito : creditos) bytes.replace(std::exchange(linha, linha + 402) + 253, 13, credito);
        // With a single amount given, the second payment is cut out, which leaves the reader
        // without another payment to compare with.
        return creditos.size() == 1 ? bytes.erase(2 * 402, 402) : bytes;
    };
    // A credit of 38 is a payment of 40 where the fee is taken from the credit, and a credit of 40
    // is one where it is not. The second entry decides: 98 for a payment of 100 shows the fee
    // taken out, 100 shows it left in. For cobBancoDoBrasil a lone 98 is read as 100 less the fee,
    // but beside a full 100 it is a payer who gave only 98.
    const struct {
        boleto::TTipoCobranca Banco;
        std::initializer_list<const char*> Creditos;
        const char* Situacao;
    } casos[] = {
        {cobItau, {"0000000003800"}, "4|40 3|2"},
        {cobItau, {"0000000004000", "0000000010000"}, "4|40 3|2"},
        {cobBancoDoBrasil, {"0000000004000"}, "4|40 3|2"},
        {cobBancoDoBrasil, {"0000000003800", "0000000009800"}, "4|40 3|2"},
        // The payer kept the fee back, as the other payment shows.
        {cobBancoDoBrasil, {"0000000009800", "0000000010000"}, "4|98 3|2"},
        {cobBancoDoBrasil, {"0000000009800"}, "4|100 3|2"},
    };
    for (const auto& [banco, creditos, situacao] : casos) {
        UsaConta(ContaDeTeste(banco));
        Baixa(PedidoCompleto(retorno(banco, creditos)));
        EXPECT_EQ(Situacao(), situacao) << *creditos.begin();
        // The bank tells of it again, in a file that shows another way of taking the fee.
        for (const char* inteiro : {"0000000009800", "0000000010000"})
            Baixa(PedidoCompleto(retorno(banco, {*creditos.begin(), inteiro})));
        // The first payment came again beside one of each kind, so its amount could be worked out
        // differently now. It must be known as the same payment all the same, and neither be added
        // nor change the value booked.
        EXPECT_EQ(Situacao(), situacao) << *creditos.begin();
        Sql("delete from fatotitulo");
        Reabre();
    }
}

TEST_F(RetornoBancario, PartsAndASecondPaymentAreBookedOnceAtEveryBank) {
    // A part is written as the full 100 with a discount for the rest, so parte(40) has a discount
    // of 60. The issue date is in the test's year, which matters for a bank whose numbers begin
    // anew each year.
    const auto parte = [](TMoeda valor, TData dia) {
        return TPagamento{.NossoNumero = "101",
                          .Valor = 100,
                          .Desconto = 100 - valor,
                          .Pagamento = dia,
                          .Credito = dia,
                          .Emissao = HojeDoTeste};
    };
    // One file per day. The second holds two equal payments of the same day, which are two
    // payments and not one told twice.
    const std::vector<TPagamento> dias[] = {{parte(40, {2024, 3, 11})},
                                            {parte(60, {2024, 3, 12}), parte(60, {2024, 3, 12})}};
    for (const boleto::TContaDeTeste& conta : boleto::ContasDeTeste) {
        UsaConta(conta);
        for (const auto layout : {c400, c240}) {
            for (int leitura = 0; leitura < 2; ++leitura) {
                // Both files are read, and then both again. The second round must recognise the
                // part of the first day although a later file has been booked since.
                for (const auto& dia : dias)
                    Baixa(PedidoCompleto(boleto::ComNumeracao(MontaRetorno(conta, layout, dia))));
                // 40 + 60 + 60, all in one row: further payments add to the value of the title and
                // make no rows of their own. The same sum after the second round shows that
                // nothing was booked twice.
                EXPECT_EQ(Situacao(), "4|160")
                    << boleto::TMotorDeTeste(conta).Banco->Nome << (layout == c400 ? " 400" : " 240");
            }
            Sql("delete from fatotitulo");
            Reabre();
        }
    }
}

TEST_F(RetornoBancario, OfTwoEqualPaymentsUnderTwoCodesOneIsBookedOnlyWhereTheBankMayTellOfItTwice) {
    // Two payments of 50 that differ only in their code. Where 4|100 is expected the codes stand
    // for separate payments and both count. Where 4|50 is expected the second may be the same
    // money reported again, so only one counts.
    const struct {
        boleto::TTipoCobranca Banco;
        boleto::TLayoutRemessa Layout;
        const char *Primeiro, *Segundo, *Recebido;
    } casos[] = {
        {cobBancoDoBrasil, c400, "07", "08", "4|100"}, {cobBradesco, c400, "06", "17", "4|100"},
        {cobBancoSafra, c240, "06", "41", "4|100"},    {cobBancoob, c400, "06", "05", "4|100"},
        {cobCaixaEconomica, c240, "46", "06", "4|50"}, {cobBanrisul, c400, "06", "04", "4|50"},
        {cobItau, c400, "06", "59", "4|50"},           {cobBRB, c400, "06", "09", "4|50"},
    };
    for (const auto& caso : casos) {
        const boleto::TContaDeTeste& conta = ContaDeTeste(caso.Banco);
        UsaConta(conta);
        std::vector<TPagamento> pagamentos(2, {.NossoNumero = "101", .Valor = 50, .Emissao = HojeDoTeste});
        pagamentos[0].Ocorrencia = caso.Primeiro;
        pagamentos[1].Ocorrencia = caso.Segundo;
        // The file is read a second time because a pair of equal payments is the hard case for
        // recognising a repetition: the result must stay at 100 or 50 respectively.
        for (int leitura = 0; leitura < 2; ++leitura) {
            Baixa(PedidoCompleto(boleto::ComNumeracao(MontaRetorno(conta, caso.Layout, pagamentos))));
            EXPECT_EQ(Situacao(), caso.Recebido) << boleto::TMotorDeTeste(conta).Banco->Nome;
        }
        Sql("delete from fatotitulo");
        Reabre();
    }
}

TEST_F(RetornoBancario, OnlyAPaymentSettles) {
    // An entry without an amount but with a fee of 1, so a wrongly accepted one would show up as a
    // fee row as well.
    const auto semValor = [](const char* codigo) {
        return TPagamento{.NossoNumero = "101", .Valor = 0, .Tarifa = 1, .Ocorrencia = codigo};
    };
    EXPECT_TRECHO(Baixa(PedidoCompleto(Retorno({semValor("03")}))),
                  " VALOR RECEBIDO ZERADO\n Título no arquivo de retorno número : 101\n Documento no sistema :DC-1\n"
                  " Valor previsto no sistema :100,00\n Cliente :ACME\n"
                  " OBS: para qualquer dúvida, verifique a situação com o seu banco!\n [03-Entrada Rejeitada]\n"
                  " Código Ocorrência banco: 03\n Descrição motivo: ");
    // Even the code of an ordinary payment settles nothing while its amount is zero, as long as
    // the switch set below is off.
    EXPECT_TRECHO(Baixa(PedidoCompleto(Retorno({semValor("06")}))), " VALOR RECEBIDO ZERADO");

    // From here on a payment without an amount is booked with the title's expected value. The
    // setting stays on to the end of the test, so the later checks show which codes it must not
    // apply to.
    DefineInterruptor("baixausarvalorprevisto");
    // None of these codes is a payment, and one of the entries does have an amount. The last
    // belongs to no title but is still counted, which makes 03 appear twice in the totals per
    // code, as does 02.
    TPedidoDeRetorno pedido = PedidoCompleto(Retorno({semValor("03"),
                                                      semValor("10"),
                                                      semValor("02"),
                                                      {.NossoNumero = "101", .Ocorrencia = "02"},
                                                      {.NossoNumero = "7", .Valor = 0, .Ocorrencia = "03"}}));
    pedido.Interpretar = true;
    const QString relatorio = Baixa(pedido);
    EXPECT_EQ(Situacao(), "2|");
    for (const char* trecho :
         {" Título não encontrado no contas a receber / recebido", " [03-Entrada Rejeitada]",
          " Código Ocorrência banco: 10\n Descrição motivo: ", "Totais por ocorrências:\n\n02 = 2\n03 = 2\n10 = 1"}) {
        EXPECT_TRECHO(relatorio, trecho);
    }

    EXPECT_TRECHO(Baixa(PedidoCompleto(Retorno({semValor("06")}))), "Utilizado o valor previsto [100,00]");
    // The value comes from the title and the fee of 1 from the file, so the fee is posted even
    // though the amount had to be filled in.
    EXPECT_EQ(Situacao(), "4|100 3|1");

    // Sicoob's code of a payment without registration is also that of a title which moves to another carteira.
    const boleto::TContaDeTeste& sicoob = ContaDeTeste(cobBancoob);
    UsaConta(sicoob);
    Reabre();
    for (const auto layout : {c400, c240}) {
        EXPECT_TRECHO(Baixa(PedidoCompleto(MontaRetorno(sicoob, layout, {semValor("05")}))), " VALOR RECEBIDO ZERADO");
        EXPECT_EQ(Situacao(), "2|");
    }
}

TEST_F(RetornoBancario, TheTitleIsTheAccountsOpenOneOfThatNumber) {
    // Sets up rivals for the number 101: DC-1 is already settled, the next title belongs to the
    // account CAIXA, and only the distributed one added further down is open under the account
    // being read.
    Sql("update recpag set tipo='4',valorreal=1,datapagamento='2024-01-02'");
    LancaBoleto({.ClienteConta = "CAIXA", .NumeroDocumento = "101"});
    // A title already received that came about by distribution, with its group both as document
    // and as auxiliary document. The groups RTA-1 and DT-1{M} are treated differently: number 7 is
    // reported as not found and number 8 as already settled.
    const auto distribuido = [](const char* numero, const char* grupo) {
        LancaBoleto({.Tipo = TTipoTitulo::Recebido,
                     .Documento = grupo,
                     .DataPagamento = HojeDoTeste,
                     .ValorReal = 100,
                     .NumeroDocumento = numero,
                     .TipoLancamento = Lancamento::Distribuido,
                     .DocumentoAuxiliar = grupo});
    };
    distribuido("7", "RTA-1");
    distribuido("8", "DT-1{M}");
    LancaBoleto({.NumeroDocumento = "101", .TipoLancamento = Lancamento::Distribuido});
    LancaBoleto({.NumeroDocumento = "99999999999"});
    LancaBoleto();
    // The number 0 must not be matched with the title that was entered without any number, which
    // is the last row and stays open. The second payment has no credit date, to see what takes its
    // place.
    TPedidoDeRetorno pedido = PedidoCompleto(Retorno({{.NossoNumero = "101"},
                                                      {.NossoNumero = "99999999999", .Credito = {}},
                                                      {.NossoNumero = "0"},
                                                      {.NossoNumero = "7"},
                                                      {.NossoNumero = "8"}}));
    // Asks for titles to be dated by the credit instead of the payment. The fifth row therefore
    // gets 18/01/2027, while the sixth, whose credit date is blank, falls back to the payment date
    // 14/01/2027.
    pedido.DataDeCredito = true;
    EXPECT_TRECHO(Baixa(pedido),
                  " Não localizado boleto número 7\n Valor recebido :150,00\n Documento no banco :DOC1\n\n"
                  " Título encontra-se baixado número:8");
    EXPECT_EQ(
        ColunasDosTitulos("tipo,datapagamento"),
        (QStringList{"4|02/01/2024", "2|", "4|15/03/2024", "4|15/03/2024", "4|18/01/2027", "4|14/01/2027", "2|"}));
}

/// A branch issued it by the account of the head office, which knows it only by its title.
TEST_F(RetornoBancario, ASlipFromElsewhereIsPaidThoughItsCompanyHasAnotherAccountOfThatName) {
    // The branch gets an inactive account with the same name as the one being read. A title of
    // FILIAL under COBRANCA may thus belong to either, and its number alone proves nothing.
    Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,numeroconta,nomecedente) values "
        "('N','COBRANCA','FILIAL','BRADESCO','77777-7','Filial')");
    LancaBoleto({.Empresa = "FILIAL", .Documento = "DC-2", .NumeroDocumento = "102"});
    // Pays number 102 under the given document and value and returns the state of DC-2 alone. The
    // calls that follow build on one another, so the title must still be open when the last one
    // comes.
    const auto paga = [](const char* documento, TMoeda valor) {
        Baixa(PedidoCompleto(Retorno({{.NossoNumero = "102", .Valor = valor, .NumeroDocumento = documento}})));
        return ColunasDosTitulos("tipo", "documento='DC-2'").join(' ');
    };
    EXPECT_EQ(paga("DC-3", 100), "2") << "the other account may have given that number, too";
    // The document is right but 90 is not the expected 100. For a title of another company number,
    // document and value must all agree before it is settled.
    EXPECT_EQ(paga("DC-2", 90), "2");
    EXPECT_EQ(paga("DC-2", 100), "4");
}

TEST_F(RetornoBancario, AChequeThatHasASlipsNumberIsNotSettledInItsPlace) {
    // The cheque comes first in the table, holds the number 101 and is open, so a search that
    // stopped at the first open match would settle it.
    Sql("update recpag set formapagamento='CHEQUE',valorprevisto=70");
    const TTitulo boleto = LancaBoleto({.NumeroDocumento = "101"});
    // Without the accounts for fee and interest the reading posts neither, and the title takes the
    // full 102.
    const TPedidoDeRetorno pedido{.Arquivo = ArquivoDeRetorno(Retorno({pago_})), .Conta = "COBRANCA"};
    Baixa(pedido);
    EXPECT_EQ(Situacao(), "2| 4|102");

    // Somebody undid the reconciliation and altered the date by hand. The payment must still be
    // recognised as booked, since otherwise the cheque would be the only open title left with its
    // number.
    Sql({"update recpag set conciliado='NÃO',datapagamento='2024-01-02' where recno=?", boleto.Recno});
    EXPECT_TRECHO(Baixa(pedido), "encontra-se baixado");
    EXPECT_EQ(Situacao(), "2| 4|102");
}

// There a number begins anew each year, and the bank numbers the slips that are made on its own site.
TEST_F(RetornoBancario, ASicrediSlipFromElsewhereSettlesNoTitleThatHasItsLastDigits) {
    UsaConta(ContaDeTeste(cobSicred));
    for (const auto layout : {c400, c240}) {
        // The slip number is set here to 101 whatever the caller passes, so the cases differ only
        // in issue date, generation and document.
        const auto baixa = [&](TPagamento pagamento) {
            pagamento.NossoNumero = "101";
            return Baixa(PedidoCompleto(MontaRetorno(ContaDeTeste(cobSicred), layout, {pagamento})));
        };
        // The full number is the year 24, the generation 1 and the sequence 00101. Only the last
        // digits agree with the title's 101, so it is a slip that the bank made and not ours.
        EXPECT_TRECHO(baixa({.Emissao = HojeDoTeste, .Geracao = "1"}), " Não localizado boleto número 24100101");
        EXPECT_TRECHO(baixa({.Emissao = {2023, 12, 1}}), " Ignorado o boleto número 101, de 2023");
        EXPECT_EQ(Situacao(), "2|");
        // The document's date was corrected after the slip went out.
        baixa({.NumeroDocumento = "101", .SeuNumero = "101", .Emissao = {2023, 12, 1}});
        // The issue year 2023 still differs from the title's, but the file names 101 as the
        // document as well. That second agreement is enough to settle it.
        EXPECT_EQ(Situacao(), "4|150");
        Reabre();
        baixa({.Emissao = HojeDoTeste});
        EXPECT_EQ(Situacao(), "4|150");
        Reabre();
    }
}

TEST_F(RetornoBancario, SicrediNumbersBeginAnewEachYearOnceTheyAreUsedUpAndEachPaymentFindsItsOwn) {
    UsaConta(ContaDeTeste(cobSicred));
    // Enters a title with the given document date and returns the number it is assigned. The due
    // date is the same throughout, so differences in the numbers come from the document date and
    // the counter in conta.
    const auto emite = [](TData emissao) {
        const TTitulo titulo = LancaBoleto({.DataDocumento = emissao, .DataVencimento = {2025, 4, 15}});
        return NumeraBoletos({titulo}).at(0).Numero;
    };
    Sql("delete from recpag");
    Sql("update conta set nossonumero='0'");
    FixaRelogio({2023, 5, 2});
    // The first numbers are plain and run on across the years: 1 is issued in 2023 and 2 in 2024.
    // The year is not written in them and has to be known in another way.
    EXPECT_EQ(emite({2023, 5, 2}), "1");
    FixaRelogio(HojeDoTeste);
    EXPECT_EQ(emite({2024, 3, 1}), "2");
    Sql("update conta set nossonumero='99998'");
    EXPECT_EQ(emite({2024, 3, 1}), "99999");
    // After 99999 the five digits are used up, so the year goes in front and the sequence starts
    // again: 24 and 00001. The plain number 1 is no obstacle, as it was issued in 2023.
    EXPECT_EQ(emite({2024, 3, 1}), "2400001");
    // 2400002 is skipped. To the bank it would be the same number as the plain 2 that was issued
    // in 2024 above, and a payment could not tell the two slips apart.
    EXPECT_EQ(emite({2024, 3, 1}), "2400003");
    FixaRelogio({2025, 1, 2});
    EXPECT_EQ(emite({2025, 1, 2}), "2500001");
    // The document's year picks the sequence and not the clock, which is in 2025 by now. Both
    // years go on side by side, from 2400003 to 2400004 and from 2500001 to 2500002.
    EXPECT_EQ(emite({2024, 12, 30}), "2400004");
    EXPECT_EQ(emite({2025, 1, 2}), "2500002");
    // Another installation bills through the account too, and each has its range of the year.
    Sql("update conta set nossonumero='2650000'");
    EXPECT_EQ(emite({2026, 12, 30}), "2650001");
    Sql("update conta set nossonumero='2750000'");
    EXPECT_EQ(emite({2027, 1, 2}), "2750001");
    // The counter now stands in 2027, so 2026 has to go on from the numbers already issued for it,
    // and within the range that began at 50000.
    EXPECT_EQ(emite({2026, 12, 30}), "2650002");
    // Somebody began anew by hand, or another row of the account has yet to use its own up.
    Sql("update conta set nossonumero='50000'");
    // A plain counter below 99999 does not bring the plain numbers back once numbers with a year
    // exist.
    EXPECT_EQ(emite({2026, 12, 30}), "2650003");
    Sql("update conta set nossonumero='2699998'");
    // The last number of the year is 99999. The next title of 2026 is refused, because counting on
    // would give 2700000 and run into the numbers of 2027.
    EXPECT_EQ(emite({2026, 12, 30}), "2699999");
    EXPECT_TRECHO(RecusaDe([&] { emite({2026, 12, 30}); }), "acabaram os números de boleto de 2026");

    // The number of a supplier's slip is none of the account's.
    Sql("insert into recpag (tipo,empresa,clienteconta,formapagamento,numerodocumento,valorprevisto) select "
        "'1',empresa,clienteconta,formapagamento,'2300001',70 from recpag limit 1");
    // The file says the number 1 three times and only the issue year differs, which leads to the
    // titles 1, 2400001 and 2500001. Each file is read twice, the second time to find the title
    // already settled.
    for (const auto& [ano, numero] : {std::pair{2023, "1"}, {2024, "2400001"}, {2025, "2500001"}}) {
        const std::string bytes = MontaRetorno(ContaDeTeste(cobSicred), ano == 2024 ? c240 : c400,
                                               {{.NossoNumero = "1", .Valor = 100, .Emissao = {ano, 5, 2}}});
        for (const char* relatorio : {"Títulos baixados: 1", "encontra-se baixado"})
            EXPECT_TRECHO(Baixa(PedidoCompleto(bytes)), relatorio);
        EXPECT_EQ(Valor({"select tipo from recpag where numerodocumento=?", numero}), "4");
    }
    // Exactly the three slips were received, so the payable and the other slips of the same years
    // were left alone.
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "3");

    // Moves the document to 2025 after it got a number of 2024. Numbering it again is refused,
    // since the year in the number and that of the document would contradict each other.
    Sql("update recpag set datadocumento='2025-01-02' where numerodocumento='2400003'");
    const std::vector<TTitulo> mudado =
        LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "numerodocumento='2400003'"});
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos(mudado); }), "o número 2400003 é de 2024");
}

TEST_F(RetornoBancario, ASicrediNumberWithItsYearIsKnownWithoutItsSlipAndWithADigitOfAnotherAgency) {
    UsaConta(ContaDeTeste(cobSicred));
    // A branch's title comes with its number, and without what its installation remembers of the slip.
    Sql("update recpag set numerodocumento='2450101'");
    // The offsets point to the check digit, in the first payment record of CNAB 400 and in the
    // third line of CNAB 240. The file's number 50101 with an issue date in 2024 stands for the
    // title's 2450101.
    for (const auto& [layout, digito] : {std::pair{c400, 402 + 55}, {c240, 2 * 242 + 45}}) {
        std::string bytes = MontaRetorno(ContaDeTeste(cobSicred), layout,
                                         {{.NossoNumero = "50101",
                                           .Valor = 100,
                                           .NumeroDocumento = "2450101",
                                           .SeuNumero = "2450101",
                                           .Emissao = HojeDoTeste}});
        EXPECT_TRECHO(Baixa(PedidoCompleto(bytes)), "Títulos baixados: 1");
        Reabre();
        // Replaces the digit by another one, whichever it was. The number with its year is
        // repeated in the document's place, and that agreement has to outweigh the digit that does
        // not fit.
        bytes[digito] = bytes[digito] == '1' ? '2' : '1';
        EXPECT_TRECHO(Baixa(PedidoCompleto(bytes)), "Títulos baixados: 1");
        Sql("delete from fatotitulo");
        Reabre();
    }
}

TEST_F(RetornoBancario, ADocumentThatIsANumberTellsASlipOfTheAccountBeforeOnlyWhereTheBankHasDocuments) {
    // The title is numbered at once, so the counter of the account passed in moves on by one.
    const auto emite = [](const char* documento, const char* conta) {
        NumeraBoletos({LancaBoleto({.Documento = documento, .ClienteConta = conta})});
    };
    // The payment says both number 101 and document 101. Where the file holds real documents this
    // points to the first title, issued by the former account. For cobSicred that field may only
    // repeat the number, so the present account's own slip 101, document 350, is the one paid.
    for (const auto& [banco, pago] : {std::pair{cobBradesco, "101"}, {cobSicred, "350"}}) {
        boleto::TContaDeTeste conta = ContaDeTeste(banco);
        UsaConta(conta);
        Sql("delete from recpag");
        Sql("delete from fatotitulo");
        Sql("delete from conta where clienteconta='OUTRA'");
        Sql("update conta set nossonumero='100'");
        emite("101", "COBRANCA");
        // The bank moved the account, and the new one gives the same numbers out.
        Sql("insert into conta (ativa,clienteconta,nomebanco,nomecedente,tipoinscricao,nossonumero) select "
            "ativa,'OUTRA',"
            "nomebanco,nomecedente,tipoinscricao,'100' from conta where clienteconta='COBRANCA'");
        // Account and assignor's code change while the bank stays the same. The new account starts
        // from the counter 100 as well, so both titles end up with the number 101.
        conta.Conta = conta.CodigoCedente = "54321";
        UsaConta(conta, "OUTRA");
        emite("350", "OUTRA");
        const TPagamento pagamento{
            .NossoNumero = "101", .Valor = 100, .NumeroDocumento = "101", .Emissao = HojeDoTeste};
        Baixa(PedidoCompleto(MontaRetorno(conta, c400, {pagamento}), "OUTRA"));
        EXPECT_EQ(ColunasDosTitulos("documento", "tipo='4'"), QStringList{pago});
    }
}

TEST_F(RetornoBancario, ACardOrCashSaleThatHasASlipsNumberIsNotSettledByIt) {
    // VISA, DINHEIRO and CARTÃO LOJA are turned away as they stand, whereas TROCA is marked here
    // as a form that uses no slip.
    Sql("update formapag set usarboleto='N' where descricao='TROCA'");
    for (const char* forma : {"VISA", "DINHEIRO", "CARTÃO LOJA", "TROCA"}) {
        Sql({"update recpag set formapagamento=?", ParaQt(forma)});
        EXPECT_TRECHO(Baixa(PedidoCompleto(Retorno({pago_}))), " Não localizado boleto número 101");
    }
    // The firm issued slips in that form before.
    Baixa(PedidoCompleto(Retorno({{.NossoNumero = "101", .Valor = 100, .NumeroDocumento = "DC-1"}})));
    // The form is still TROCA, the last of the loop, but this time the file names the document
    // DC-1. Number and document together identify the slip in spite of the form.
    EXPECT_EQ(Situacao(), "4|100");
}

TEST_F(RetornoBancario, AFileThatIsNotWholeOrNotThisAccountsChangesNothing) {
    const std::string bom = Retorno({pago_, pago_});
    boleto::TContaDeTeste outraFirma = ContaDeTeste(cobBradesco), outraConta = outraFirma;
    outraFirma.CNPJCPF = "11.444.777/0001-61";
    outraConta.Conta = "54321";
    const std::string bom240 = MontaRetorno(ContaDeTeste(cobBradesco), c240, {pago_});
    const std::pair<std::string, const char*> casos[] = {
        {bom.substr(0, 2 * 402 + 100), "incompleto"},
        {"", "vazio"},
        {"%PDF-1.4\n", "Não é um arquivo"},
        {MontaRetorno(ContaDeTeste(cobItau), c400, {pago_}), "de outro banco, BANCO ITAU SA"},
        {MontaRetorno(outraFirma, c400, {pago_}), "de outro cedente, de CPF/CNPJ 11.444.777/0001-61"},
        {MontaRetorno(outraFirma, c240, {pago_}), "de outro cedente"},
        {MontaRetorno(outraConta, c400, {pago_}), "da conta 54321, agência 1234"},
        {std::string(bom).erase(402 + 200, 1), "Linha 2 do retorno: tem 399 posições"},
        {std::string(bom).insert(2 * 402 + 200, "0"), "Linha 3 do retorno: tem 401 posições"},
        {std::string(bom).replace(402 + 253, 13, "00000000100  "), "Linha 2 do retorno: Valor ilegível na posição 254"},
        {std::string(bom240).insert(3 * 242 + 70, "0"), "Linha 4 do retorno: tem 241 posições"},
        {std::string(bom240).erase(3 * 242 + 70, 1), "Linha 4 do retorno: tem 239 posições"},
    };
    for (const auto& caso : casos) EXPECT_TRECHO(RecusaDe([&] { Baixa(PedidoCompleto(caso.first)); }), caso.second);
    EXPECT_THROW(Baixa({.Arquivo = CaminhoPrograma("nenhum.ret"), .Conta = "COBRANCA"}), TErro);
    {
        // The refusal comes while the rows are being posted, after the file itself was found to be
        // good. Even then nothing may remain, which the last check of the test confirms.
        const TInsercaoRecusada semJuros(2);
        EXPECT_THROW(Baixa(PedidoCompleto(bom)), TErro);
    }
    // Removing both details leaves a header and a trailer. The file is well formed, so this is
    // told in the report and is no refusal.
    EXPECT_TRECHO(Baixa(PedidoCompleto(std::string(bom).erase(402, 2 * 402))), "não traz nenhum título");
    // Gives the title to another operator. The right to see such titles is taken away first and
    // then the right to see receivables at all, and the refusal has to give the reason that fits.
    Sql("update recpag set operador='RUI'");
    DefineDireito("cprverusuariologado", false);
    EXPECT_TRECHO(RecusaDe([&] { Baixa(PedidoCompleto(bom)); }), "de outro usuário");
    DefineDireito("CprVerReceber", false);
    EXPECT_TRECHO(RecusaDe([&] { Baixa(PedidoCompleto(bom)); }), "direito de ver");
    EXPECT_EQ(Situacao(), "2|");
}

TEST_F(RetornoBancario, AFileThatWasSavedInUtf8IsReadAsTheBankWroteIt) {
    std::string bytes = Retorno({pago_});
    // Puts an accented capital into the header and the first payment, as one byte in Latin-1. In
    // UTF-8 it takes two, so each of these records becomes a byte longer than 400 and the fields
    // behind the name shift unless the text is decoded first.
    for (const std::size_t inicio : {std::size_t{0}, bytes.find('\n') + 1}) bytes.replace(inicio + 46, 4, "JOS\xC9");
    const QByteArray utf8 = QString::fromLatin1(bytes).toUtf8();
    // The second variant starts with the byte order mark, which must not count as part of the
    // header.
    for (const QByteArray& texto : {utf8, "\xEF\xBB\xBF" + utf8}) {
        EXPECT_TRECHO(Baixa(PedidoCompleto(texto.toStdString())), "baixados: 1, total 102,00");
        EXPECT_EQ(Situacao(), "4|100 3|1,5 4|2");
        Reabre();
    }

    // A bank that leaves out the blanks at the end of a record makes room for the accent.
    boleto::TContaDeTeste semAcento = ContaDeTeste(cobBradesco);
    semAcento.Nome = "TORVIC";
    bytes = MontaRetorno(semAcento, c240, {pago_});
    const std::size_t segmentoT = 2 * 242;
    bytes.replace(segmentoT + 148, 4, "JOS\xC9");
    // Cuts the 27 characters before the line break, so the record has 213 characters, or 214 bytes
    // in UTF-8. Both are below 240, so the length of the line does not give the encoding away.
    bytes.erase(segmentoT + 213, 27);
    Sql("delete from fatotitulo");
    Baixa(PedidoCompleto(QString::fromLatin1(bytes).toUtf8().toStdString()));
    EXPECT_EQ(Situacao(), "4|100 3|1,5 4|2");
}

TEST_F(RetornoBancario, OneWithTheSlipOfAHiddenTitleIsRefusedThoughAnAgreementReplacedIt) {
    // Keeps the slip only in the history of a renegotiation, under the company FILIAL. The title
    // itself is deleted next, so the number can be found nowhere else.
    Sql("insert into hstcobra (id_titulo,empresa,documento,historico,clienteconta,numerodocumento) select "
        "id_titulo,'FILIAL',documento,'Parcelamento N.7',clienteconta,numerodocumento from recpag");
    Sql("delete from recpag");
    const TPedidoDeRetorno pedido = PedidoCompleto(Retorno({pago_}));
    EXPECT_TRECHO(Baixa(pedido), "o título [DC-1] foi renegociado");
    // ANA may now see only MATRIZ. The document that the report named a moment ago belongs to
    // FILIAL, so the reading is refused instead of revealing or passing over it.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    EXPECT_TRECHO(RecusaDe([&] { Baixa(pedido); }), "de outra empresa");
    // Adds a record that ties the number to the account and to the title that is gone. The search
    // has a second way to the slip now, and it must end in the same refusal.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select h.id_titulo,'E',c.recno,numerodocumento from "
        "hstcobra h join conta c using (clienteconta)");
    EXPECT_TRECHO(RecusaDe([&] { Baixa(pedido); }), "de outra empresa");
}

TEST_F(RetornoBancario, TheSameNumberUnderAnotherAccountConvenioOrCarteiraIsAnotherTitle) {
    using TConta = boleto::TContaDeTeste;
    // Campo points to the one member of the account that is changed in the case, so the file
    // differs from our own in nothing else. A null Junto means that a single foreign entry is not
    // tried.
    const struct {
        boleto::TTipoCobranca Banco;
        boleto::TLayoutRemessa Layout;
        std::string TConta::*Campo;
        const char* Outro;
        /// Of that owner's file, and of that owner's entry in this account's file.
        const char *Sozinho, *Junto;
    } casos[] = {
        {cobBancoDoBrasil, c400, &TConta::Convenio, "7654321", "código de cedente 7654321", "é do convênio 7654321"},
        {cobBancoDoBrasil, c240, &TConta::Convenio, "7654321", "código de cedente 7654321", "é do convênio 7654321"},
        {cobBradesco, c400, &TConta::Carteira, "26", "é da carteira 26", "é da carteira 26"},
        {cobBradesco, c400, &TConta::Agencia, "4321", "não é da conta", "é da conta 12345, agência 4321"},
        {cobBradesco, c400, &TConta::Conta, "1234567", "não é da conta", nullptr},
        {cobBradesco, c400, &TConta::CodigoCedente, "45678", "código de cedente 45678", nullptr},
        {cobBRB, c400, &TConta::Conta, "9999", "dígitos do número 100010107093", "dígitos do número"},
    };
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Outro);
        TConta outra = ContaDeTeste(caso.Banco);
        UsaConta(outra);
        // Our own file pays only number 7, which no title has. If a title is settled, it was by
        // the foreign entry for 101.
        const std::string meu = MontaRetorno(outra, caso.Layout, {{.NossoNumero = "7"}});
        outra.*caso.Campo = caso.Outro;
        const std::string alheio = MontaRetorno(outra, caso.Layout, {pago_});
        // Joins the refusal and the report. Some of these files are refused and others are read
        // and remarked upon, and the cases need not say which.
        const auto dito = [](const std::string& bytes) {
            QString relatorio;
            return RecusaDe([&] { relatorio = Baixa(PedidoCompleto(bytes)); }) + relatorio;
        };
        EXPECT_TRECHO(dito(alheio), caso.Sozinho);
        // Serves as offset and as length alike. In CNAB 400 the payment is one record of 402 bytes
        // after a header of 402, and in CNAB 240 it is two lines of 242 after two header lines.
        const std::size_t parte = caso.Layout == c400 ? 402 : 2 * 242;
        if (caso.Junto) EXPECT_TRECHO(dito(std::string(meu).insert(parte, alheio, parte, parte)), caso.Junto);
        EXPECT_EQ(Situacao(), "2|");
    }

    // Caixa's returns have another word for the carteira.
    const TConta registrada = ContaDeTeste(cobCaixaEconomica);
    TConta semRegistro = registrada;
    semRegistro.Carteira = "SR";
    UsaConta(semRegistro);
    EXPECT_TRECHO(Baixa(PedidoCompleto(MontaRetorno(registrada, c400, {pago_}))), "é da carteira 14");
    EXPECT_EQ(Situacao(), "2|");

    TConta comZero = ContaDeTeste(cobBancoDoBrasil);
    // A leading zero may be lost on one of the two sides when convenio numbers are compared, and
    // the account must still be recognised as the file's own.
    comZero.Convenio = "0123456";
    UsaConta(comZero);
    Baixa({.Arquivo = ArquivoDeRetorno(MontaRetorno(comZero, c240, {pago_})), .Conta = "COBRANCA"});
    EXPECT_EQ(Situacao(), "4|102");
}

TEST_F(RetornoBancario, OfAFileWithLotsOfSeveralAccountsOnlyThisAccountsSettles) {
    // With one payment a lot is four lines: its header, the two segments and its trailer. It
    // stands behind the one line of the file's header, so a whole lot can be cut out at Linha with
    // the length Lote.
    constexpr std::size_t Linha = 242, Lote = 4 * Linha;
    for (const auto& [banco, layout, codigo, completa] : boleto::FormatosDeRetorno) {
        if (layout != c240) continue;
        const boleto::TContaDeTeste& minha = ContaDeTeste(banco);
        boleto::TContaDeTeste outra = minha;
        outra.CNPJCPF = "11.444.777/0001-61";
        // Keeps the length of each number and only changes its digits, so the fields of the
        // foreign lot are filled just as ours are.
        for (std::string* numero : {&outra.Conta, &outra.CodigoCedente, &outra.Convenio})
            numero->assign(numero->size(), '7');
        UsaConta(minha);
        // The other lot comes after this account's, and then before it.
        for (const bool depois : {true, false}) {
            SCOPED_TRACE(boleto::TMotorDeTeste(minha).Banco->Nome);
            const std::string meu =
                MontaRetorno(minha, c240, {{.NossoNumero = depois ? "7" : "101", .Emissao = HojeDoTeste}});
            const std::string alheio = MontaRetorno(outra, c240, {{.NossoNumero = depois ? "101" : "7"}});
            // Inserts the foreign lot behind our own, at 242 + 968, or directly behind the file's
            // header, at 242. In the first round it is the foreign lot that holds 101 and nothing
            // may be settled. The title is thus still open for the second, where 101 is in ours.
            const std::size_t lugar = Linha + (depois ? Lote : 0);
            EXPECT_TRECHO(Baixa(PedidoCompleto(std::string(meu).insert(lugar, alheio, Linha, Lote))),
                          "que é de outra conta, com lote próprio no arquivo");
            EXPECT_EQ(Situacao(), depois ? "2|" : "4|150");
        }
        Reabre();
        Sql("delete from fatotitulo");
    }
}

TEST_F(RetornoBancario, EachAccountInAFileOfSeveralGetsItsOwnMoneyWhenTheFileIsReadForIt) {
    // Adds a second account of the same company at the same bank. Its title DC-2 has the number
    // 102, so both accounts are paid from one file below.
    Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,nossonumero) values "
        "('S','FILIAL','MATRIZ','BRADESCO','102')");
    LancaBoleto({.Documento = "DC-2", .ClienteConta = "FILIAL", .NumeroDocumento = "102"});
    for (const auto& [banco, layout, codigo, completa] : boleto::FormatosDeRetorno) {
        // Of the lines of CNAB 400, these name their account.
        if (layout == c400 && banco != cobBradesco) continue;
        const boleto::TContaDeTeste& matriz = ContaDeTeste(banco);
        boleto::TContaDeTeste filial = matriz;
        for (std::string* numero : {&filial.Conta, &filial.CodigoCedente, &filial.Convenio})
            numero->assign(numero->size(), '7');
        // The other account has the same holder at first and then one with another CNPJ. The file
        // has to be divided by account in both cases.
        for (const char* cnpj : {matriz.CNPJCPF.c_str(), "11.222.333/0002-62"}) {
            SCOPED_TRACE(boleto::TMotorDeTeste(matriz).Banco->Nome + ' ' + cnpj);
            filial.CNPJCPF = cnpj;
            UsaConta(matriz);
            UsaConta(filial, "FILIAL");
            Sql("update recpag set tipo='2',valorreal=null,datapagamento=null");
            Sql("delete from fatotitulo");
            // Ties each title's number to the row of its account again, in place of the entries
            // just deleted. The recno is used and not the name, which two accounts can share, as
            // the end of this test shows.
            Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,valor,documento) select id_titulo,'E',c.recno,"
                "numerodocumento,valorprevisto,documento from recpag join conta c using (clienteconta)");
            const auto retorno = [&](const boleto::TContaDeTeste& conta, const char* numero, const char* documento) {
                return MontaRetorno(
                    conta, layout,
                    {{.NossoNumero = numero, .Valor = 100, .NumeroDocumento = documento, .Emissao = HojeDoTeste}});
            };
            // What is copied from the other file is one record in CNAB 400 and a lot of four lines
            // in CNAB 240. It goes in directly after our own, before the trailer of the file.
            const std::size_t linha = layout == c400 ? 402 : 242, lote = layout == c400 ? linha : 4 * linha;
            const std::string bytes =
                retorno(matriz, "101", "DC-1").insert(linha + lote, retorno(filial, "102", "DC-2"), linha, lote);
            // The first reading books 100 for COBRANCA and says that the file holds money of
            // another account. The second is for FILIAL and must book its own 100, not be turned
            // away because the file was read before.
            for (const char* conta : {"COBRANCA", "FILIAL"}) {
                const QString relatorio = Baixa(PedidoCompleto(bytes, conta));
                EXPECT_TRECHO(relatorio, "leia este mesmo arquivo com ela");
                EXPECT_TRECHO(relatorio, "Títulos baixados: 1, total 100,00");
            }
            EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta"), (QStringList{"4|COBRANCA", "4|FILIAL"}));
        }
    }

    // Nobody can choose between two of one name.
    Sql("update conta set clienteconta='COBRANCA',empresa='FILIAL',cpfcnpj='11222333000181' where "
        "clienteconta='FILIAL'");
    // Both titles are opened again under the name COBRANCA, one in each company. Choosing the
    // account by name is no longer possible, so a single reading settles the two, 100 + 100.
    Sql("update recpag set tipo='2',valorreal=null,datapagamento=null,clienteconta='COBRANCA',"
        "empresa=if(documento='DC-2','FILIAL',empresa)");
    EXPECT_TRECHO(Baixa({.Arquivo = CaminhoPrograma("banco/cb.ret"), .Conta = "COBRANCA"}),
                  "Títulos baixados: 2, total 200,00");
}

TEST_F(RetornoBancario, AChangedDigitOfTheNumberNeverSettlesAnotherTitle) {
    // The formats that have no check digit beside the number. Without the copy of the number
    // nothing in such a file betrays a changed digit, so that combination is not tried below.
    const std::pair<boleto::TTipoCobranca, boleto::TLayoutRemessa> semDigito[] = {{cobBancoDoBrasil, c400},
                                                                                  {cobBancoDoBrasil, c240},
                                                                                  {cobCaixaEconomica, c400},
                                                                                  {cobCaixaEconomica, c240},
                                                                                  {cobBancoSafra, c400},
                                                                                  {cobBancoSafra, c240},
                                                                                  {cobItau, c400},
                                                                                  {cobBancoMercantil, c400},
                                                                                  {cobBancoMercantil, c240},
                                                                                  {cobBancoDoNordeste, c240},
                                                                                  {cobBRB, c240}};
    LancaBoleto({.Documento = "DC-2", .NumeroDocumento = "102"});
    for (const auto& [banco, layout, codigo, completa] : boleto::FormatosDeRetorno) {
        const boleto::TContaDeTeste& conta = ContaDeTeste(banco);
        SCOPED_TRACE(boleto::TMotorDeTeste(conta).Banco->Nome + (layout == c400 ? " 400" : " 240"));
        UsaConta(conta);
        // A remittance carries the number twice, and the bank hands both back. Some have no check digit beside it.
        const bool temDigito = std::ranges::find(semDigito, std::pair(banco, layout)) == std::end(semDigito);
        // This return of ours has the account in the copy's place.
        const bool temCopia = banco != cobBancoMercantil || layout != c400;
        for (const char* copia : {"101", ""}) {
            // The copy in SeuNumero stays at 101, or is blank, while the number varies. The
            // document is DC-1 either way, so files for 101 and 102 differ in the number and in
            // what is derived from it.
            const auto retorno = [&](const char* numero) {
                return MontaRetorno(conta, layout,
                                    {{.NossoNumero = numero, .NumeroDocumento = "DC-1", .SeuNumero = copia}});
            };
            Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,'E',c.recno,numerodocumento "
                "from recpag join conta c using (clienteconta)");
            const std::string bom = retorno("101"), outro = retorno("102");
            // Changes the first place where the two files differ, which turns 101 into 102, the
            // number of DC-2. The check digit and the copy still belong to 101, and one of them
            // has to give the change away.
            std::string mudado = bom;
            *std::ranges::mismatch(mudado, outro).in1 = '2';
            // The file may be refused or merely reported on. RecusaDe lets both pass, because all
            // that counts is that the two titles are still open afterwards.
            if (*copia ? temCopia : temDigito) RecusaDe([&] { Baixa(PedidoCompleto(mudado)); });
            EXPECT_EQ(Situacao(), "2| 2|");
            // The good file must still settle DC-1, which shows that the altered one left nothing
            // behind that blocks it.
            Baixa({.Arquivo = ArquivoDeRetorno(bom), .Conta = "COBRANCA"});
            EXPECT_EQ(Situacao(), "4|150 2|");
            Sql("update recpag set tipo='2',valorreal=null,datapagamento=null");
            Sql("delete from fatotitulo");
        }
    }
}

TEST_F(RetornoBancario, ANumberWhoseDigitIsOfAnotherAgencySettlesTheTitleOfThatDocument) {
    // The first two files name the title's own document, the second in a short form without AT and
    // the leading zeros, and that makes up for the wrong digit. In the third the title is DC-2 and
    // the file says DC-1, so the report asks to check with the bank.
    const struct {
        const char *Documento, *NoArquivo, *Relatorio;
    } casos[] = {{"DC-1", "DC-1", "Títulos baixados: 1"},
                 {"AT-00000123/26-F02", "123/26-F02", "Títulos baixados: 1"},
                 {"DC-2", "DC-1", "Confira com o banco o documento [DC-1]"}};
    for (const auto& caso : casos) {
        Sql({"update recpag set documento=?,tipo='2',valorreal=null,datapagamento=null", caso.Documento});
        std::string bytes = Retorno({{.NossoNumero = "101", .NumeroDocumento = caso.NoArquivo}});
        // The check digit of the slip number, in the first payment record. It is replaced by a
        // different one, as if it had been worked out for another agency.
        char& digito = bytes[402 + 81];
        digito = digito == '1' ? '2' : '1';
        EXPECT_TRECHO(Baixa({.Arquivo = ArquivoDeRetorno(bytes), .Conta = "COBRANCA"}), caso.Relatorio);
        Sql("delete from fatotitulo");
    }

    // Another program remitted this slip, whose number was typed here, and its "seu número" is something else.
    const boleto::TContaDeTeste& semDigito = ContaDeTeste(cobBancoSafra);
    UsaConta(semDigito);
    EXPECT_TRECHO(Baixa(PedidoCompleto(MontaRetorno(semDigito, c400, {{.NossoNumero = "101", .SeuNumero = "102"}}))),
                  "Títulos baixados: 1");
}

// Some returns have the document where others repeat the number.
TEST_F(RetornoBancario, ASlipIsKnownByTheDocumentThatItWasIssuedForThoughThatLooksLikeItsNumberMisread) {
    Sql("delete from recpag");
    for (const auto& [banco, layout] : {std::pair{cobBanrisul, c240}, {cobHSBC, c240}}) {
        UsaConta(ContaDeTeste(banco));
        const std::string numero = NumeraBoletos({LancaBoleto({.Documento = "109"})}).at(0).Numero.toStdString();
        // The document is changed after the slip was issued for 109. The file still says 109,
        // which must be taken for the document of the slip and not for a number that contradicts
        // nosso número.
        Sql("update recpag set documento='NF 109'");
        const TPagamento pagamento{.NossoNumero = numero, .Valor = 100, .NumeroDocumento = "109"};
        EXPECT_TRECHO(Baixa(PedidoCompleto(MontaRetorno(ContaDeTeste(banco), layout, {pagamento}))),
                      "Títulos baixados: 1");
    }
}

TEST_F(RetornoBancario, ARejectionACancellationOrAnIntentionSettlesNothingWhateverItsAmount) {
    // The entries have no amount of their own here, so MontaRetorno writes the usual one, which is
    // not zero. The code alone must keep the title open, and the report must say that the
    // occurrence was no payment.
    const std::tuple<boleto::TTipoCobranca, boleto::TLayoutRemessa, const char*> casos[] = {
        {cobBancoDoBrasil, c400, "03"}, {cobBradesco, c400, "22"}, {cobBradesco, c400, "32"},
        {cobSicred, c400, "07"},        {cobSicred, c240, "91"},   {cobHSBC, c400, "22"},
        {cobBancoMercantil, c400, "03"}};
    for (const auto& [banco, layout, codigo] : casos) {
        UsaConta(ContaDeTeste(banco));
        const std::string bytes = MontaRetorno(ContaDeTeste(banco), layout,
                                               {{.NossoNumero = "101", .Ocorrencia = codigo, .Emissao = HojeDoTeste}});
        EXPECT_TRECHO(Baixa(PedidoCompleto(bytes)), " OCORRÊNCIA SEM PAGAMENTO");
        EXPECT_EQ(Situacao(), "2|") << codigo;
    }
}

TEST_F(RetornoBancario, ASlipThatTheBankDidNotRegisterStandsOutAtTheEndOfTheReport) {
    const auto recusa = [](const char* numero) {
        // Occurrence 03 rejects the slip, and the two characters written at 402 + 318 are the
        // reason, which the report puts into words as an invalid CEP. The entry for number 7 has
        // no title and must not appear in the list of slips to send again.
        std::string bytes = Retorno({{.NossoNumero = numero, .Valor = 100, .Ocorrencia = "03"}, {.NossoNumero = "7"}});
        return Baixa(PedidoCompleto(bytes.replace(402 + 318, 2, "48")));
    };
    EXPECT_TRECHO(recusa("101"),
                  "faça outra remessa deles\n [DC-1] de ACME, boleto 101: CEP invalido\n"
                  "------------------------------------------\nTítulos baixados: 0");
    // The account was deleted and entered anew since.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,valor,documento) select id_titulo,'E',999,'101',100,"
        "documento from recpag");
    // The entry refers to account 999, which is not registered. The rejected slip must still be
    // recognised as that of DC-1.
    EXPECT_TRECHO(recusa("101"), "o banco recusou");
    // It was paid otherwise, or has a new slip.
    for (const TSql& mudanca : {TSql("update recpag set numerodocumento='102'"),
                                TSql("update recpag set numerodocumento='101',tipo='4',datapagamento='2024-03-01'")}) {
        // First the title has another number, then it has 101 again but is already paid. In
        // neither case is there anything to send again, so the closing list must leave it out.
        Sql(mudanca);
        EXPECT_FALSE(recusa("101").contains("o banco recusou"));
    }
}

TEST_F(RetornoBancario, ALongReportIsLoggedWhole) {
    // The 2000 payments without a title come first and the one that settles DC-1 last, so its
    // lines stand near the end of a very long report.
    std::vector<TPagamento> pagamentos(2000, {.NossoNumero = "7"});
    pagamentos.push_back(pago_);
    Baixa(PedidoCompleto(Retorno(pagamentos)));
    // One row of the log must contain the text from the end of the report. A report cut short on
    // its way to the table would give 0 here.
    EXPECT_EQ(Valor({"select count(*) from ? where detalhe like '%Documento: DC-1%'", Identificador(NomeTabelaLog())}),
              "1");
}

}  // namespace
}  // namespace torvic
