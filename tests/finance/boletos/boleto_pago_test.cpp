/*
 * Checks that payments, reversals and protests in a bank's return file reach the right titles,
 * once, however the titles and accounts were changed after their slips went out. A test enters and
 * numbers a title, alters rows by SQL or by the program's own operations, builds the bytes of a
 * return, reads them, and compares the report and the rows left in recpag. The tables recpag,
 * fatotitulo and conta are the state that the steps share: what an earlier reading noted there
 * decides what a later one does. The numbering must come before the payment, since it puts the
 * number on the title. Tests that loop over cases clear those tables or go on with the next
 * number, so that no case meets the slip of the one before.
 */
#include <numeric>

#include "common/titulos/familia.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;
using TPagamento = boleto::TPagamentoDeTeste;

/// Slips that were given their number, and what their titles went through before the bank tells of a payment.
class BoletoPago : public TTesteDeCobranca {
protected:
    // Only a null document is replaced by DOC1; an empty one stays as it was given, for the tests
    // of titles without a document. The title is read back after the numbering, because the number
    // is written to the stored row and not to the caller's copy. The first slip of the COBRANCA
    // account gets 101.
    static TTitulo Emite(TTitulo titulo = {}) {
        if (titulo.Documento.isNull()) titulo.Documento = "DOC1";
        const qint64 recno = LancaBoleto(titulo).Recno;
        NumeraBoletos({Guardado(recno)});
        return Guardado(recno);
    }
    // A plain part of slip 101, without interest or fee. It is credited on the day of payment, so
    // the choice between the two dates does not matter to the tests that use it.
    static TPagamento Parte(TMoeda valor, TData dia) {
        return {.NossoNumero = "101", .Valor = valor, .Pagamento = dia, .Credito = dia};
    }
    // The file is built for the standard Bradesco account whatever `conta` says; `conta` names the
    // row of the account through which it is read. That lets a test read the same file through
    // COBRANCA and through OUTRA.
    static TPedidoDeRetorno Pedido(const std::vector<TPagamento>& pagamentos, const QString& conta = "COBRANCA") {
        return PedidoCompleto(MontaRetorno(boleto::ContaDeTeste(cobBradesco), boleto::c400, pagamentos), conta);
    }
    // Joins the lines of the report, so that an expected piece of text may run over several of
    // them.
    static QString Le(const std::vector<TPagamento>& pagamentos, const QString& conta = "COBRANCA") {
        return LerRetornoBaixa(Pedido(pagamentos, conta)).join('\n');
    }
    /// Another number at the bank, for `CriaOutraConta`, and the returns of that account.
    static constexpr char NumeroNovo[] = "'54321-0'";
    // Must agree with NumeroNovo: the file carries 54321 and 0, the row of the account has
    // '54321-0'. If just one of them is changed, the return no longer belongs to the account that
    // reads it.
    static boleto::TContaDeTeste ContaNova() {
        boleto::TContaDeTeste nova = boleto::ContaDeTeste(cobBradesco);
        nova.Conta = "54321";
        nova.ContaDigito = "0";
        return nova;
    }
    static QString LeDaNova(const std::vector<TPagamento>& pagamentos, const QString& conta = "OUTRA") {
        return LerRetornoBaixa(PedidoCompleto(MontaRetorno(ContaNova(), boleto::c400, pagamentos), conta)).join('\n');
    }
    // A payment of 100 with no date, so it takes the default one of TPagamento. The same call made
    // twice is thus the same payment read again.
    static TPagamento Cem(const char* numero, const char* documento) {
        return {.NossoNumero = numero, .Valor = 100, .NumeroDocumento = documento};
    }
    /// "received|paid"
    static QString Totais() {
        // The sums give one row even for an empty table, and coalesce turns the null of such a sum
        // into 0. The second figure holds the bank's fees, which are rows of type 3. A payment of
        // 100 with 5 of interest and a fee of 2 reads "105|2".
        return ColunasDosTitulos("coalesce(sum(if(tipo='4',valorreal,0)),0),coalesce(sum(if(tipo='3',valorreal,0)),0)")
            .join("");
    }
    // Interest is a row of type 4 too, so this gives the titles alone just where the payments
    // bring no interest, as those of `Cem` do.
    static QStringList Recebidos() { return ColunasDosTitulos("documento", "tipo='4'"); }
    // Deletes through the program's own routine rather than by SQL, so that what it notes of the
    // deleted title is there for later readings. The transaction has to be confirmed before the
    // next return is read.
    static void Exclui(const TTitulo& titulo) {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {titulo.Identidade});
        transacao.Confirma();
    }
    // Reopens the row behind the program's back. The rows of interest and fee stay, and so does
    // what fatotitulo knows of the payment; the next reading has to cope with both.
    static void Reabre(const TTitulo& titulo) {
        Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,conciliado='NÃO' where recno=?",
             titulo.Recno});
    }
    // Copies the COBRANCA row, its last number included, so the moment of the call matters: before
    // the first slip the copy goes on from 100, after two slips from 102. Tests that want both
    // accounts to give out the same numbers set nossonumero back afterwards. The parameter is
    // spliced in as SQL, hence the quotes inside the strings that are passed.
    static void CriaOutraConta(const TSql& numeroDaConta) {
        Sql(
            {"insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
             "nomecedente,cpfcnpj,tipoinscricao,nossonumero) select ativa,'OUTRA',empresa,nomebanco,agencia,?,carteira,"
             "codigocedente,nomecedente,cpfcnpj,tipoinscricao,nossonumero from conta where clienteconta='COBRANCA'",
             numeroDaConta});
    }

    // The usual payment: 100 for the title and 5 of interest go to separate rows of type 4, and
    // the fee of 2 to a row of type 3. Read once, it makes Totais() "105|2"; a second posting of
    // fee or interest would show there at once.
    const TPagamento pago_{.NossoNumero = "101", .Valor = 100, .Juros = 5, .Tarifa = 2};
};

// The title was meant for a card, with 3 of 100 kept by the card company. A slip has no such
// deduction, so its payment of 100 is right although the title expects 97.
TEST_F(BoletoPago, WhoPaysBySlipAfterAllPaysAlsoWhatHisCardWouldHaveKept) {
    const TTitulo titulo = Emite();
    Sql("update recpag set formapagamento='VISA',valorprevisto=97,valorcomtaxa=100");
    EXPECT_THAT([&] { NumeraBoletos({Guardado(titulo.Recno)}); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("foi abatida a taxa de VISA")))
        << "he would pay less by a second copy";
    EXPECT_FALSE(Le({Cem("101", "DOC1")}).contains("diferente do previsto"));
    // The settlement lifts the expected value from 97 to 100 and empties valorcomtaxa, so no
    // difference of 3 remains on the title.
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa"), QStringList("100|100|"));
}

// Goes through the ways in which one payment can be read again: with its title reopened, its
// interest reopened, its title deleted, and its title entered anew. After each settlement the sum
// has to be 105 and 2.
TEST_F(BoletoPago, ReadingAReturnAgainAfterTheTitleWasReopenedOrEnteredAnewPostsNoFeeOrInterestTwice) {
    const TTitulo titulo = Emite();
    Le({pago_});
    EXPECT_EQ(Totais(), "105|2");
    // Just the title is open now. The rows for the interest of 5 and the fee of 2 are still there,
    // and a reading that did not find them would make it 110 and 4.
    Reabre(titulo);
    Le({pago_});
    EXPECT_EQ(Totais(), "105|2");

    // Its interest was reopened too, and the fields for the interest stay blank this time.
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where tipo='4'");
    // The request is kept in a variable because its fields for the interest have to be emptied
    // before the reading. The interest row exists already and is settled again, so nothing has to
    // be created from those fields.
    TPedidoDeRetorno semJuros = Pedido({pago_});
    semJuros.Juros = {};
    LerRetornoBaixa(semJuros);
    EXPECT_EQ(Totais(), "105|2");

    Exclui(titulo);
    // Somebody typed its number on another title.
    const TTitulo alheio = LancaBoleto({.ValorPrevisto = 700, .NumeroDocumento = "101"});
    // A title of 700 bears 101, but that number is known as the slip of the deleted DOC1, so the
    // money is reported and not booked. The 105,00 in the report is the 100 of the slip plus 5 of
    // interest.
    EXPECT_TRECHO(Le({pago_}),
                  " Não localizado boleto número 101\n Valor recebido :105,00\n Situação: o título foi excluído\n "
                  "Documento no banco :DOC1");
    Exclui(alheio);
    // Also in another row of the bank's account, whichever of them reads the return.
    CriaOutraConta("'12345-6'");
    const TTitulo daIrma = LancaBoleto({.ValorPrevisto = 700, .ClienteConta = "OUTRA", .NumeroDocumento = "101"});
    for (const char* conta : {"COBRANCA", "OUTRA"})
        EXPECT_TRECHO(Le({pago_}, conta), "Situação: o título foi excluído");
    // With the strangers gone, a title with the slip's own document is entered. Number and
    // document together make it the deleted title's successor, and it receives the payment with
    // its fee and interest.
    Exclui(daIrma);
    LancaBoleto({.Documento = "DOC1", .NumeroDocumento = "101"});
    Le({pago_});
    EXPECT_EQ(Totais(), "105|2");
    EXPECT_TRECHO(Le({pago_}), "encontra-se baixado");
}

// A number typed on a title is not enough when the number is known as a deleted title's slip: the
// document has to be that title's too.
TEST_F(BoletoPago, TheNumberOfADeletedTitlesSlipSettlesOnlyThatTitleEnteredAnew) {
    Exclui(Emite({.Documento = "NF1"}));
    const TTitulo alheio = LancaBoleto({.Cliente = "OUTRO", .Documento = "NF2", .NumeroDocumento = "101"});
    EXPECT_TRECHO(Le({pago_}), "Situação: o título foi excluído");
    EXPECT_FALSE(Guardado(alheio.Recno).Pago());
    // Numbering is refused as well, since printing a slip 101 for NF2 would put a second one into
    // the world beside that of NF1.
    EXPECT_THROW(NumeraBoletos({alheio}), TErro);

    // With NF1 as its document, the row counts as the deleted title entered again. The client is
    // still OUTRO, so it is the document that decides here.
    Sql({"update recpag set documento='NF1' where recno=?", alheio.Recno});
    Le({pago_});
    EXPECT_TRUE(Guardado(alheio.Recno).Pago());
}

// Fee and interest must be recognized from the rows themselves, or from the archive, when
// fatotitulo holds no note that this payment posted them.
TEST_F(BoletoPago, FeeAndInterestThatAnOlderWorkstationPostedAreNotPostedAgain) {
    const TTitulo titulo = Emite();
    TPagamento pago = pago_;
    // Changes the captured payment and returns a copy of it, so the interest of 5 and the fee of 2
    // stay while the date moves.
    const auto em = [&](TData dia) {
        pago.Pagamento = pago.Credito = dia;
        return pago;
    };
    Le({em({2024, 3, 11})});
    // Wipes what the reading noted, which leaves the rows as a program without such notes would
    // have posted them.
    Sql("delete from fatotitulo");
    // As an exchange with a branch notes of every row that has a slip's number.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,'T',1,numerodocumento from recpag");
    Reabre(titulo);
    Le({em({2024, 3, 11})});
    EXPECT_EQ(Totais(), "105|2");

    // Also if the fee was archived. Another payment has its own.
    const TSql colunas =
        "id_titulo,id_origem,vinculo,tipo,empresa,clienteconta,numerodocumento,datadocumento,valorprevisto,valorreal";
    // Moves the fee to hstconta, copying just the listed columns. These have to be enough for the
    // fee to be found there again.
    Sql({"insert into hstconta (?) select ? from recpag where tipo='3'", colunas, colunas});
    Sql("delete from recpag where tipo='3'");
    // The payment of the 11th finds its fee in the archive, so recpag keeps 105 and 0. That of the
    // 18th is another payment with another fee: the title's 100 and twice 5 of interest make 110,
    // and the new fee is 2.
    for (const auto& [dia, totais] : {std::pair(TData{2024, 3, 11}, "105|0"), {TData{2024, 3, 18}, "110|2"}}) {
        Sql("delete from fatotitulo");
        Reabre(titulo);
        Le({em(dia)});
        EXPECT_EQ(Totais(), totais);
    }
}

// Two accounts give out 101. The return's bank account must choose between the slips, not the
// account or number that the titles show at the moment.
TEST_F(BoletoPago, TheSlipSettlesItsTitleWhateverNumberOrAccountOthersHaveNow) {
    CriaOutraConta(NumeroNovo);
    // The second account was copied before any slip went out, so both count on from 100 and both
    // first slips are 101.
    const TTitulo deA = Emite({.Documento = "A"}), deB = Emite({.Documento = "B", .ClienteConta = "OUTRA"});
    ASSERT_EQ(deB.NumeroDocumento, "101");
    // Puts A into the account of B and takes its number away. A look for 101 among the titles of
    // OUTRA now finds B alone, while A's slip is known just from what was noted at its issue.
    Sql("update recpag set clienteconta='OUTRA',numerodocumento='' where documento='A'");
    // A cheque of the same number and value.
    LancaBoleto({.Documento = "CHEQUE", .FormaPagamento = "CHEQUE", .NumeroDocumento = "101"});
    LeDaNova({pago_});
    const TSql colunas = "documento,tipo,clienteconta";
    // Interest and fee get documents that begin with DC. They are left out so that the lists show
    // the titles alone.
    const TSql titulos = "documento not like 'DC%'";
    EXPECT_EQ(ColunasDosTitulos(colunas, titulos), (QStringList{"A|2|OUTRA", "B|4|OUTRA", "CHEQUE|2|COBRANCA"}));
    // The account that it was moved to gives it a number of its own, even if its title still shows the old one.
    Sql("update recpag set numerodocumento='101' where documento='A'");
    // The 101 that A shows was issued by the other account, so it does not count as a slip of this
    // one. As B has 101 here, A gets 102.
    NumeraBoletos({Guardado(deA.Recno)});
    EXPECT_EQ(Guardado(deA.Recno).NumeroDocumento, "102");
    // The money came into the account that issued the slip, where 102 may be anybody's.
    EXPECT_TRECHO(Le({pago_}), "pago o 101, falta a baixa do 102 da conta OUTRA");
    // The settlement brings A back from OUTRA to COBRANCA, where the money is, and the report
    // names the 102 that is still out.
    EXPECT_EQ(ColunasDosTitulos(colunas, titulos), (QStringList{"A|4|COBRANCA", "B|4|OUTRA", "CHEQUE|2|COBRANCA"}));
}

// The name of an account is unique just within a company here. The company of the title picks the
// row for numbering, and the account number in the file picks it for a return.
TEST_F(BoletoPago, EachCompanysAccountOfOneNameNumbersItsOwnSlipsAndReadsItsOwnReturns) {
    CriaOutraConta(NumeroNovo);
    // Starts the branch at 200, so that its first slip is 201 and cannot be mistaken for the 101
    // of the head office.
    Sql("update conta set clienteconta='COBRANCA',empresa='FILIAL',nossonumero=200 where clienteconta='OUTRA'");
    const TTitulo daFilial = Emite({.Empresa = "FILIAL", .Documento = "F"}), daMatriz = Emite({.Documento = "M"});
    EXPECT_EQ(daFilial.NumeroDocumento + ' ' + daMatriz.NumeroDocumento, "201 101");
    EXPECT_EQ(Valor("select group_concat(nossonumero order by recno) from conta where clienteconta='COBRANCA'"),
              "101,201");
    // One run serves one account: two titles whose accounts share a name but not a number are
    // refused together.
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({daFilial, daMatriz}); }), "uma por vez");
    EXPECT_TRECHO(TextoDoDocumento(PaginasDosBoletos(NumeraBoletos({daFilial}))), "54321");

    // Set back to 100, the branch issues a 101 as well. From here on neither the name of the
    // account nor the number of the slip tells the two apart.
    Sql("update conta set nossonumero=100 where empresa='FILIAL'");
    ASSERT_EQ(Emite({.Empresa = "FILIAL", .Documento = "F2"}).NumeroDocumento, "101");
    LeDaNova({pago_}, "COBRANCA");
    const TSql titulos = "documento not like 'DC%'";
    // F has 201 and M has 101 at the other bank account, so the branch's return settles F2 alone.
    // M waits for the return of its own account.
    EXPECT_EQ(ColunasDosTitulos("documento,tipo", titulos), (QStringList{"F|2", "M|2", "F2|4"}));
    EXPECT_TRECHO(Le({pago_}), "Títulos baixados: 1");
    EXPECT_EQ(ColunasDosTitulos("documento,tipo", titulos), (QStringList{"F|2", "M|4", "F2|4"}));
}

// FILIAL first bills through the COBRANCA of the head office, having none of its own. Once it has
// one, new slips go through that, while a slip that is out stays with the account that issued it.
TEST_F(BoletoPago, ACompanyThatEntersItsOwnAccountOfThatNameBillsThroughItAndKeepsTheSlipsThatAreOut) {
    const TTitulo emitido = Emite({.Empresa = "FILIAL", .Documento = "DOC1"});
    CriaOutraConta(NumeroNovo);
    // It has issued no slip yet.
    Sql("update conta set clienteconta='COBRANCA',empresa='FILIAL',nossonumero=null where clienteconta='OUTRA'");
    const TTitulo novo = Emite({.Empresa = "FILIAL", .Documento = "F2"});
    // An account whose last number is null begins at 1. The copied count is of no use to it, since
    // 54321-0 is another account at the bank.
    EXPECT_EQ(novo.NumeroDocumento, "1");
    EXPECT_TRECHO(TextoDoDocumento(PaginasDosBoletos(NumeraBoletos({novo}))), "54321");

    // A second copy is of the same slip, which the client may have already.
    const std::vector<TBoleto> segundaVia = NumeraBoletos({emitido});
    // The copy keeps 101 and the old account 12345 on the page. A copy through the new account
    // would be a second slip for the same debt.
    EXPECT_EQ(segundaVia[0].Numero, "101");
    EXPECT_TRECHO(TextoDoDocumento(PaginasDosBoletos(segundaVia)), "12345");
    EXPECT_TRECHO(RecusaDe([&] { NumeraBoletos({emitido, novo}); }), "uma por vez");

    const TSql titulos = "documento='DOC1'";
    // The parts of 40 and 60 make the title's 100. The same part with occurrence 22 takes 60 away
    // again and leaves 40, all through the account that issued the slip.
    TPagamento parte = Parte(60, {2024, 3, 12});
    Le({Parte(40, {2024, 3, 11})});
    Le({parte});
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", titulos), QStringList{"4|100"});
    parte.Ocorrencia = "22";
    Le({parte});
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", titulos), QStringList{"4|40"});

    // Another row of one bank account goes on from its last number.
    Sql("update conta set numeroconta='12345-6',nossonumero='' where empresa='FILIAL'");
    EXPECT_EQ(Emite({.Empresa = "FILIAL", .Documento = "F3"}).NumeroDocumento, "102");
}

// Two rows with one account number are one account at the bank. They count together, read each
// other's returns, and are locked together.
TEST_F(BoletoPago, TheRowsOfOneBankAccountShareItsReturns) {
    CriaOutraConta("'12345-6'");
    Emite({.Documento = "A"});
    Emite({.Documento = "B", .ClienteConta = "OUTRA"});
    const std::vector<TPagamento> ambos{{.NossoNumero = "101", .Valor = 100}, {.NossoNumero = "102", .Valor = 100}};
    EXPECT_TRECHO(Le(ambos), "Títulos baixados: 2, total 200,00");
    // One return settles 101 and 102 whichever row reads it, and each title stays in the row in
    // which it was entered.
    EXPECT_EQ(ColunasDosTitulos("documento,clienteconta"), (QStringList{"A|COBRANCA", "B|OUTRA"}));
    EXPECT_TRECHO(Le(ambos, "OUTRA"), "Títulos baixados: 0");

    // Numbers that both gave out before they knew of each other.
    for (const QString conta : {"COBRANCA", "OUTRA"}) LancaBoleto({.ClienteConta = conta, .NumeroDocumento = "7"});
    // Two titles bear 7 in rows of the same bank account. The row that reads the return is
    // preferred, so the title of OUTRA is settled.
    Le({{.NossoNumero = "7", .Valor = 100}}, "OUTRA");
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta", "numerodocumento='7'"), (QStringList{"2|COBRANCA", "4|OUTRA"}));
    // Notes for the title that is still open that its own account issued the 7. The condition on
    // type 2 keeps the paid title of OUTRA out.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,'E',c.recno,'7' from recpag join "
        "conta c using (clienteconta) where recpag.tipo='2'");
    // A payment of another value is not the open one's.
    Le({{.NossoNumero = "7", .Valor = 60, .Pagamento = {2027, 1, 14}}}, "OUTRA");
    // The value of 100 fits the open title, which is settled. The 60 before it fitted no open one
    // and was added to the paid title, whence 160.
    Le({{.NossoNumero = "7", .Valor = 100, .Pagamento = {2027, 1, 15}}}, "OUTRA");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "numerodocumento='7'"), (QStringList{"4|100", "4|160"}));

    // A second connection is needed, because a transaction is not stopped by its own locks. The
    // lock taken by way of COBRANCA has to cover the row of OUTRA too, or two workstations could
    // give out one number. With nowait the query fails at once instead of holding up the test.
    TConexao outraEstacao(TcDb->Rede.Parametros);
    TTransacaoDeTitulos transacao;
    TContaBancaria::Trava(transacao, TContaBancaria::Le("COBRANCA"));
    EXPECT_THROW(outraEstacao.Consulta("select recno from conta where clienteconta='OUTRA' for update nowait"),
                 TErroSql);
}

// The row that issued 101 is deleted, but another row has the same number at the bank. The slip
// belongs to the bank account and is found through that row.
TEST_F(BoletoPago, ASlipOutlivesTheRowOfItsAccount) {
    Emite();
    CriaOutraConta("'12345-6'");
    Sql("update recpag set clienteconta='OUTRA'");
    Sql("delete from conta where clienteconta='COBRANCA'");
    Le({pago_}, "OUTRA");
    EXPECT_EQ(Totais(), "105|2");
}

// A change of carteira or of the cedente code in the account does not cut it off from slips issued
// before. The file still has the old carteira 9, and then the document must confirm the title.
TEST_F(BoletoPago, ASlipOutlivesAnotherCarteiraOrCodeOfItsAccount) {
    const auto pago = [](const char* numero, const char* documento) {
        return std::vector<TPagamento>{
            {.NossoNumero = numero, .Valor = 100, .Tarifa = 2, .NumeroDocumento = documento}};
    };
    Emite({.Documento = "A"});
    Emite({.Documento = "B"});
    Sql("update conta set carteira='26'");
    // The slip 101 was issued for A. With B as its document it may be any slip of the other
    // carteira, so it is left alone; the next line settles it with the right document.
    EXPECT_TRECHO(Le(pago("101", "B")), "Ignorado o boleto número 101, que é da carteira 9");
    EXPECT_TRECHO(Le(pago("101", "A")), "Títulos baixados: 1, total 100,00");

    // The bank still sends the old code's returns, and the firm enters the account once more to read them.
    CriaOutraConta("'12345-6'");
    // COBRANCA gets another code while OUTRA keeps the copied one, 4567, and goes back to carteira
    // 9. So the file is refused through COBRANCA and accepted through OUTRA.
    Sql("update conta set codigocedente='9999' where clienteconta='COBRANCA'");
    Sql("update conta set carteira='9' where clienteconta='OUTRA'");
    EXPECT_TRECHO(RecusaDe([&] { Le(pago("102", "B")); }), "código de cedente 4567");
    EXPECT_TRECHO(Le(pago("102", "B"), "OUTRA"), "Títulos baixados: 1, total 100,00");
    // Two slips of 100 with a fee of 2 each make 200 and 4. The titles and their fees are then all
    // in COBRANCA, though the second return was read through OUTRA.
    EXPECT_EQ(Totais(), "200|4");
    EXPECT_EQ(ColunasDosTitulos("distinct clienteconta"), QStringList{"COBRANCA"}) << "a fee parted from its title";
}

// Here the bank account itself is another one, so a number proves little: the slip of the former
// account is accepted just with its own document and for an account of the same firm.
TEST_F(BoletoPago, ASlipOutlivesAnotherAgencyAndNumberOfItsAccount) {
    Emite({.Documento = "A"});
    Emite({.Documento = "B"});
    // The bank moved the account, and the firm entered it as a new one.
    CriaOutraConta(NumeroNovo);
    TPagamento pago = pago_;
    // The slip 101 was issued for A. Neither B nor a missing document can confirm that, so the
    // payment is reported as not found.
    for (const char* documento : {"B", ""}) {
        pago.NumeroDocumento = documento;
        EXPECT_TRECHO(LeDaNova({pago}), "Não localizado boleto número 101");
    }
    pago.NumeroDocumento = "A";
    // Another firm numbers its documents alike.
    Sql("update conta set cpfcnpj='11444777000161' where clienteconta='COBRANCA'");
    EXPECT_TRECHO(LeDaNova({pago}), "Não localizado boleto número 101");
    Sql("update conta set cpfcnpj='11222333000181' where clienteconta='COBRANCA'");
    EXPECT_TRECHO(LeDaNova({pago}), "Títulos baixados: 1, total 105,00");
    EXPECT_TRECHO(LeDaNova({pago}), "encontra-se baixado");
    EXPECT_EQ(Totais(), "105|2");
    // The title that was paid moves to the account that received the money. B, still open, stays
    // where it was.
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta", "documento in ('A','B')"), (QStringList{"4|OUTRA", "2|COBRANCA"}));
    pago.Ocorrencia = "22";
    // A reversal through the new account finds the payment too. It takes back the 100 and the
    // interest of 5, and the fee of 2 stays.
    pago.Pagamento = pago_.Pagamento + 1;
    EXPECT_TRECHO(LeDaNova({pago}), "A baixa foi desfeita");
    EXPECT_EQ(Totais(), "0|2");
}

// These banks give the number back in the document's place.
TEST_F(BoletoPago, ASlipOfSicrediOrBrbFollowsItsTitleToTheAccountThatTheBankMovedItTo) {
    Sql("insert into banco (codigo,descricao) values ('748','SICREDI'),('070','BRB')");
    // Gives the set clause that makes a row of conta agree with the account for which the file is
    // built. It is a piece of SQL with its own values, to be placed into the update of either row.
    const auto numeros = [](const boleto::TContaDeTeste& c) {
        return TSql{"agencia=?,numeroconta=?,carteira=?,codigocedente=?,modalidadecobrancacedente=?,nossonumero='100'",
                    ParaQt(c.Agencia + '-' + c.AgenciaDigito),
                    ParaQt(c.Conta + '-' + c.ContaDigito),
                    ParaQt(c.Carteira),
                    ParaQt(c.CodigoCedente),
                    ParaQt(c.Modalidade)};
    };
    for (const auto& [banco, nome] : {std::pair{cobSicred, "SICREDI"}, {cobBRB, "BRB"}}) {
        // A table's name cannot be passed as a value, hence Identificador. Without this clean
        // start the second bank would meet the titles and slips of the first.
        for (const char* limpa : {"recpag", "fatotitulo"}) Sql({"delete from ?", Identificador(limpa)});
        Sql("delete from conta where clienteconta='OUTRA'");
        boleto::TContaDeTeste conta = boleto::ContaDeTeste(banco);
        Sql({"update conta set nomebanco=?,layoutcnab='400',? where clienteconta='COBRANCA'", QString(nome),
             numeros(conta)});
        Emite({.Documento = "MUDOU"});
        Emite({.Documento = "FICOU"});
        CriaOutraConta("'4321-0'");
        conta.Conta = "4321";
        conta.ContaDigito = "0";
        Sql({"update conta set ? where clienteconta='OUTRA'", numeros(conta)});
        // MUDOU has slip 101 and is moved to the new account, FICOU has 102 and is not.
        Sql("update recpag set clienteconta='OUTRA' where documento='MUDOU'");
        std::vector<TPagamento> pagos;
        for (const char* numero : {"101", "102"})
            pagos.push_back({.NossoNumero = numero, .Valor = 100, .NumeroDocumento = numero, .Emissao = HojeDoTeste});
        // Read twice to see that nothing is added. The document in the file merely repeats the
        // number and cannot confirm a title, so 101 is settled because MUDOU is already in the new
        // account, and the 102 of FICOU is left open.
        for (int vez = 0; vez < 2; ++vez)
            LerRetornoBaixa(PedidoCompleto(MontaRetorno(conta, boleto::c400, pagos), "OUTRA"));
        EXPECT_EQ(ColunasDosTitulos("documento,valorreal", "tipo='4'"), QStringList{"MUDOU|100"}) << nome;
    }
}

// The row that issued the slip now stands for another bank. The slip has to be found through the
// row that has the old bank's data, although that row never issued it.
TEST_F(BoletoPago, ASlipOutlivesTheBankOfItsAccount) {
    Emite({.Documento = "A"});
    // The firm typed its new bank over the old one, which it enters anew for the slips that are still out.
    CriaOutraConta("'12345-6'");
    Sql("insert into banco (codigo,descricao) values (341,'OUTRO BANCO')");
    Sql("update conta set nomebanco='OUTRO BANCO',numeroconta='72192-0' where clienteconta='COBRANCA'");
    for (int i = 0; i < 2; ++i) Le({Cem("101", "A")}, "OUTRA");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal,clienteconta"), QStringList{"4|100|OUTRA"});
}

// The old account issued 101, 102 and 103 for A, B and C, and the new one the same numbers for X,
// Y and Z. The document in the return says which of the two slips was paid.
TEST_F(BoletoPago, AnAccountThatGivesNumbersOutAnewLeavesTheSlipsOfTheOneBeforeItToTheirTitles) {
    const TTitulo antigo = Emite({.Documento = "A"}), renegociado = Emite({.Documento = "B"});
    Emite({.Documento = "C"});
    CriaOutraConta(NumeroNovo);
    Sql("update conta set nossonumero='100' where clienteconta='OUTRA'");
    for (const char* documento : {"X", "Y", "Z"}) Emite({.Documento = documento, .ClienteConta = "OUTRA"});
    // Leaves the title as a renegotiation does: a line in hstcobra that names it, and no row in
    // recpag.
    Sql(
        {"insert into hstcobra (id_titulo,documento,historico,clienteconta) select id_titulo,documento,'Parcelamento "
         "N.7',clienteconta from recpag where recno=?",
         renegociado.Recno});
    Sql({"delete from recpag where recno=?", renegociado.Recno});
    // The 102 with document B is the old slip. Y has 102 in the account that is read, but its
    // money must not go there, so the report says what became of B.
    EXPECT_TRECHO(LeDaNova({Cem("102", "B")}), "foi renegociado: Parcelamento N.7");
    EXPECT_EQ(Recebidos(), QStringList());
    EXPECT_TRECHO(LeDaNova({Cem("101", "A")}), "Títulos baixados: 1, total 100,00");
    EXPECT_EQ(Recebidos(), QStringList{"A"});
    // Read again after its document was corrected.
    Sql({"update recpag set documento='A1' where recno=?", antigo.Recno});
    // The title is A1 now and the bank still says A. The slip is known as paid, and the payment
    // must not fall to X, which has 101 and is open.
    EXPECT_TRECHO(LeDaNova({Cem("101", "A")}), "encontra-se baixado");
    EXPECT_EQ(Recebidos(), QStringList{"A1"});
    EXPECT_TRECHO(LeDaNova({Cem("101", "X")}), "Títulos baixados: 1, total 100,00");
    EXPECT_EQ(Recebidos(), (QStringList{"A1", "X"}));
    // What was still open went over to the new account, and the old one was deleted.
    Sql("update recpag set clienteconta='OUTRA'");
    Sql("delete from conta where clienteconta='COBRANCA'");
    // C and Z are both in OUTRA now, both with 103, and the old account's row is gone. The
    // document C still leads to its own title, also at the second reading.
    for (int i = 0; i < 2; ++i) {
        LeDaNova({Cem("103", "C")});
        EXPECT_EQ(Recebidos(), (QStringList{"A1", "C", "X"}));
    }
}

// What counts is the document at the time of issue, which is kept apart from the title.
// Corrections and deletions since then must not turn an old slip into the new account's slip of
// the same number.
TEST_F(BoletoPago, ASlipOfTheAccountBeforeIsKnownByTheDocumentThatItWasIssuedFor) {
    const TTitulo excluido = Emite({.Documento = "A"}), corrigido = Emite({.Documento = "B"});
    CriaOutraConta(NumeroNovo);
    Sql("update conta set nossonumero='100' where clienteconta='OUTRA'");
    for (const char* documento : {"X", "Y"}) Emite({.Documento = documento, .ClienteConta = "OUTRA"});
    Exclui(excluido);
    // Renames what is left to B1, X1 and Y1. No title has the document that the bank will name any
    // more.
    Sql("update recpag set documento=concat(documento,'1')");
    EXPECT_TRECHO(LeDaNova({Cem("101", "A")}),
                  "Não localizado boleto número 101\n Valor recebido :100,00\n Situação: o título foi");
    EXPECT_EQ(Recebidos(), QStringList());
    // Deleted by an older version, which did not keep the documents of slips.
    Sql("update fatotitulo set documento=null where documento='A'");
    // The deleted slip has lost its document, but the slip of X was issued for X and not for A. So
    // the payment is still not given to X1.
    EXPECT_TRECHO(LeDaNova({Cem("101", "A")}), "Situação: o título foi excluído");
    EXPECT_EQ(Recebidos(), QStringList());
    // B leads to the old 102 and so to B1, and X to the new 101 and so to X1. Looking at the
    // present documents would find neither.
    LeDaNova({Cem("102", "B")});
    EXPECT_EQ(Recebidos(), QStringList{"B1"});
    LeDaNova({Cem("101", "X")});
    EXPECT_EQ(Recebidos(), (QStringList{"B1", "X1"}));
}

// The same number is not enough when both the document and the value differ. One of the two has to
// agree with the slip as it was issued.
TEST_F(BoletoPago, AnotherSlipThatTheBankHasUnderTheNumberSettlesNobodysTitle) {
    Emite({.Documento = "A"});
    // The account's last number was set back, and the client of a slip from before pays.
    EXPECT_TRECHO(Le({{.NossoNumero = "101", .Valor = 40, .NumeroDocumento = "X"}}),
                  "do documento [X], de 40,00: aqui esse número é do documento [A], de 100,00");
    EXPECT_EQ(Totais(), "0|0");
    // The title was corrected since, and the bank has the slip as it went out.
    Sql("update recpag set documento='B',valorprevisto=120");
    // The title now expects 120, but its slip went out for 100. The payment of 100 agrees with
    // that and is accepted although the document does not.
    Le({{.NossoNumero = "101", .Valor = 100, .NumeroDocumento = "X"}});
    EXPECT_EQ(Totais(), "100|0");

    // Many clients owe the same. Only where the bank gives documents back does another one mean anything.
    for (const char* documento : {"C", "D"}) Emite({.Documento = documento});
    const TPagamento duvidoso{.NossoNumero = "102", .Valor = 100, .NumeroDocumento = "X"};
    const QString aviso = "102: [X] no banco, [C] aqui, de ACME";
    EXPECT_FALSE(Le({duvidoso}).contains(aviso));
    // Opens C again and leaves D open. In the next return D comes back with its right document,
    // which shows that this bank returns documents, so the X given for C is worth a warning. Read
    // alone before, the same line raised none.
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where documento='C'");
    EXPECT_TRECHO(Le({duvidoso, {.NossoNumero = "103", .Valor = 100, .NumeroDocumento = "D"}}), aviso.toStdString());
}

/// A branch gave the client another one, and the exchange brought its number.
TEST_F(BoletoPago, ASlipOfAnotherInstallationThatIsStillOutIsPointedOutWhenTheFormerOneIsPaid) {
    // The title has slip 101 from here. The numbers put into numerodocumento afterwards were not
    // issued here, so what fatotitulo says of them decides whether they count as slips.
    const TTitulo titulo = Emite();
    Sql("update recpag set numerodocumento='1105'");
    EXPECT_FALSE(Le({pago_}).contains("falta a baixa")) << "anything may have been typed there";
    // Notes both the number 1105 and the words typed in its place. A warning is expected for the
    // first alone, since a text such as the second is no slip that a client could pay.
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'T',2,'1105'),(?,'T',3,'ligar dia 10')",
         titulo.Identidade, titulo.Identidade});
    Reabre(titulo);
    Sql("update recpag set numerodocumento='ligar dia 10'");
    EXPECT_FALSE(Le({pago_}).contains("falta a baixa")) << "an exchange notes that too";
    Reabre(titulo);
    Sql("update recpag set numerodocumento='1105'");
    EXPECT_TRECHO(Le({pago_}), "[DOC1] de ACME: pago o 101, falta a baixa do 1105");
}

/// A branch issued it. The title was corrected here and got a slip of this installation.
TEST_F(BoletoPago, TheFormerSlipOfAnotherInstallationSettlesItsTitle) {
    // The slip from here is 101, and the payment is for 1105. Until fatotitulo links that number
    // to the title, the payment finds nobody, even with the right document.
    const TTitulo titulo = Emite();
    const auto pago = [](const char* documento) {
        return TPagamento{.NossoNumero = "1105", .Valor = 90, .NumeroDocumento = documento};
    };
    EXPECT_TRECHO(Le({pago("DOC1")}), "Não localizado boleto número 1105");
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'T',1,'1105'),(?,'G',1,'1105')",
         titulo.Identidade, titulo.Identidade});
    // The number is linked now, but the document has to agree too, and DOC2 does not.
    EXPECT_TRECHO(Le({pago("DOC2")}), "Não localizado boleto número 1105");
    EXPECT_TRECHO(Le({pago("DOC1")}), "[DOC1] de ACME: pago o 1105, falta a baixa do 101");
    // The title takes the 90 that the bank received, not its expected 100, and the second reading
    // adds nothing.
    EXPECT_EQ(Totais(), "90|0");
    EXPECT_TRECHO(Le({pago("DOC1")}), "encontra-se baixado");
    EXPECT_EQ(Totais(), "90|0");

    // The branch issued the new one too.
    const TTitulo daFilial = LancaBoleto({.Documento = "DOC3", .NumeroDocumento = "1107"});
    // Two numbers are noted for the title and it shows the second. The payment of the first
    // settles it, and the 1107 is pointed out as still to be written off.
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'T',1,'1106'),(?,'T',2,'1107')",
         daFilial.Identidade, daFilial.Identidade});
    EXPECT_TRECHO(Le({{.NossoNumero = "1106", .Valor = 100, .NumeroDocumento = "DOC3"}}),
                  "[DOC3] de ACME: pago o 1106, falta a baixa do 1107");

    // The firm has changed banks since, and the titles are to be paid into the new account.
    const TTitulo mudado = LancaBoleto({.Documento = "DOC4", .ClienteConta = "CAIXA"});
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'T',1,'1108')", mudado.Identidade});
    TPagamento pagoNoAntigo{.NossoNumero = "1108", .Valor = 70, .NumeroDocumento = "DOC4"};
    EXPECT_TRECHO(Le({pagoNoAntigo}), "Não localizado boleto número 1108") << "another title of that number";
    pagoNoAntigo.Valor = 100;
    Sql("update recpag set numerodocumento='1108' where documento='DOC4'");
    EXPECT_TRECHO(Le({pagoNoAntigo}), "Não localizado boleto número 1108") << "the new account has numbers of its own";
    Sql("update recpag set numerodocumento='' where documento='DOC4'");
    // With the value of 100 and no number on the title, the payment is accepted, and the title
    // goes over to COBRANCA.
    Le({pagoNoAntigo});
    EXPECT_EQ(ColunasDosTitulos("valorreal,clienteconta", "documento='DOC4'"), QStringList{"100|COBRANCA"});
}

/// Branches issued both, one of them by another bank's account, from which its title came here since.
TEST_F(BoletoPago, OfTwoSlipsOfOneNumberFromElsewhereTheBanksDocumentTellsWhichWasPaid) {
    // Number and value fit both titles, so the document B is what tells them apart.
    const TPagamento pago{.NossoNumero = "7", .Valor = 100, .NumeroDocumento = "B"};
    for (const char* documento : {"A", "B"}) LancaBoleto({.Documento = documento, .NumeroDocumento = "7"});
    Le({pago});
    EXPECT_EQ(ColunasDosTitulos("documento,tipo"), (QStringList{"A|2", "B|4"}));

    Sql({"delete from fatotitulo"});
    // Makes A look like the title of this payment: settled with 100 on the very day of the
    // payment. A reading that compared just number, value and date would take the slip for booked
    // and leave B open.
    Sql(
        {"update recpag set tipo=if(documento='A','4','2'),valorreal=if(documento='A',100,null),conciliado="
         "if(documento='A','SIM','NÃO'),datapagamento=if(documento='A',?,null)",
         pago.Pagamento});
    Le({pago});
    EXPECT_EQ(ColunasDosTitulos("documento,tipo"), (QStringList{"A|4", "B|4"})) << "A was paid by transfer that day";
}

// The remittance told the bank who the payer was. When the title has another client by the time of
// the payment, the report gives the document number of the one to whom the slip was made out.
TEST_F(BoletoPago, ASlipThatWentOutToTheWrongClientIsPointedOutWhenItIsPaid) {
    const TTitulo titulo = Emite();
    GravaRemessa(NumeraBoletos({titulo}), "");
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    // Without its number the title gets a new slip, now for BETA, while the 101 in the name of
    // ACME can still be paid.
    Sql("update recpag set cliente='BETA',numerodocumento=''");
    NumeraBoletos({Guardado(titulo.Recno)});
    const QString relatorio = Le({pago_});
    EXPECT_TRECHO(relatorio, "[DOC1] de BETA: pago o 101, em nome de 11.444.777/0001-61");
    // Who owes it has not paid, and still needs the new one.
    EXPECT_FALSE(relatorio.contains("falta a baixa"));

    // It was his own number, mistyped.
    Reabre(titulo);
    // With the number gone from ACME, it no longer points to another client. The payment is then
    // an ordinary one, and the 102 is reported as the slip that is left over.
    Sql("update cliente set cgc='' where fantasia='ACME'");
    EXPECT_TRECHO(Le({pago_}), "pago o 101, falta a baixa do 102");
}

// A return that tells of a protest books nothing. It is compared with what the title is now, and
// the clerk is warned when the client no longer owes that slip.
TEST_F(BoletoPago, AProtestOfWhatNobodyOwesAnyMoreIsPointedOut) {
    const TTitulo titulo = Emite();
    TPagamento protesto = Parte(100, {2024, 3, 13});
    protesto.Ocorrencia = "23";
    // The warning is expected exactly when a reason is given, and then the report must hold that
    // reason too.
    const auto aponta = [&](const char* porque) {
        const QString relatorio = Le({protesto});
        EXPECT_EQ(relatorio.contains("protestando clientes por boletos que eles não devem mais"), *porque != 0);
        EXPECT_TRECHO(relatorio, porque);
    };
    aponta("");
    // Settles the title by SQL on a day of choice. The protest is dated 13/03/2024: a payment of
    // that day makes it wrong, one of the 14th came after it.
    const auto paga = [&](const char* dia) {
        Sql({"update recpag set tipo='4',datapagamento=?,valorreal=100 where recno=?", dia, titulo.Recno});
    };
    paga("2024-03-13");
    aponta(" Boleto 101 de ACME: o título [DOC1] foi quitado em 13/03/2024 na conta COBRANCA");
    // To the notary.
    paga("2024-03-14");
    aponta("");
    Reabre(titulo);
    Sql("update recpag set numerodocumento=''");
    NumeraBoletos({Guardado(titulo.Recno)});
    // The title is open but has slip 102 now, so a protest of 101 asks for a debt by a slip that
    // was replaced.
    aponta(" Boleto 101 de ACME: o título [DOC1] está em aberto e tem agora o boleto 102");
    Exclui(titulo);
    aponta(" Boleto 101: o título foi excluído");

    // The bank took a part of this one, and protests for the rest.
    protesto.NossoNumero = Emite().NumeroDocumento.toStdString();
    TPagamento parte = Parte(40, {2024, 3, 11});
    parte.NossoNumero = protesto.NossoNumero;
    Le({parte});
    aponta("");
    // A bank has only credited this one ahead.
    const TTitulo antecipado = Emite();
    // The title is settled on the 1st, before the protest, but by an advance and not by the
    // client. He still owes it, so no warning is expected.
    CustodiaTitulos({&antecipado, 1}, {.Data = {2024, 3, 1}, .Taxa = 3, .Conta = "CAIXA", .Forma = "DINHEIRO"});
    protesto.NossoNumero = antecipado.NumeroDocumento.toStdString();
    aponta("");
}

// After the move the title has two slips numbered 101, one at each account. News that the old one
// was written off must not be taken for news of the new one.
TEST_F(BoletoPago, ASlipThatTheBankWroteOffIsNotTakenForAnotherAccountsOfThatNumber) {
    CriaOutraConta(NumeroNovo);
    const TTitulo titulo = Emite();
    Sql({"update recpag set clienteconta='OUTRA',numerodocumento='' where recno=?", titulo.Recno});
    EXPECT_EQ(NumeraBoletos({Guardado(titulo.Recno)}).at(0).Numero, "101");
    for (const char* ocorrencia : {"03", "09"}) {
        EXPECT_THAT(Le({{.NossoNumero = "101", .Valor = 100, .Ocorrencia = ocorrencia}}).toStdString(),
                    Not(testing::HasSubstr("ATENÇÃO")));
    }
    // The notice on what may still be paid goes on naming 101, since the slip of OUTRA is not
    // touched by the returns of COBRANCA.
    EXPECT_TRECHO(AvisoDeBoletos(std::vector{Guardado(titulo.Recno)}), "DOC1 (101). O cliente ainda pode pagar");
}

// Documents are compared in the form in which they come back from the bank, not as they were
// typed.
TEST_F(BoletoPago, ADocumentIsKnownAsTheBankHasItWithoutItsAccents) {
    // The bank's form has ten characters. In the first pair the cedilla goes and the ordinal sign
    // becomes a blank, which leaves two blanks before the 1. In the second just the end is kept:
    // of "Mensalidade de março" the last ten characters are "e de março", in capitals and without
    // the cedilla.
    const std::pair<const char*, const char*> documentos[] = {{"MARÇO Nº 1", "MARCO N  1"},
                                                              {"Mensalidade de março", "E DE MARCO"}};
    for (const auto& [nosso, doBanco] : documentos) {
        Sql("delete from recpag");
        Sql("delete from fatotitulo");
        Sql("delete from conta where clienteconta='OUTRA'");
        Sql("update conta set nossonumero='100'");
        for (int i = 0; i < 2; ++i) Emite({.Documento = nosso});
        // The clerk lowered the value on the bank's site.
        Le({{.NossoNumero = "101", .Valor = 90, .NumeroDocumento = doBanco}});
        // The value of 90 does not agree with the slip's 100, so the document alone has to confirm
        // the title. It can do so just when both forms are made alike.
        EXPECT_EQ(Totais(), "90|0") << nosso;

        // The bank moved the account, and the new one gives the same numbers out.
        CriaOutraConta(NumeroNovo);
        // Set to 101 so that ABRIL gets 102, the number of the second title of the old account.
        // The document must then lead to the old title and leave ABRIL open.
        Sql("update conta set nossonumero='101' where clienteconta='OUTRA'");
        Emite({.Documento = "ABRIL", .ClienteConta = "OUTRA"});
        LeDaNova({Cem("102", doBanco)});
        EXPECT_EQ(ColunasDosTitulos("documento", "tipo='2'"), QStringList{"ABRIL"});
    }
}

// With no document on the slip, the bank puts the number in its place. The value is what is left
// to tell an old slip from a new one of the same number.
TEST_F(BoletoPago, ASlipWithoutADocumentOutlivesItsAccountToo) {
    const auto pago = [](const char* numero, TMoeda valor) {
        return TPagamento{.NossoNumero = numero, .Valor = valor, .NumeroDocumento = numero};
    };
    for (int i = 0; i < 2; ++i) Emite({.Documento = ""});
    Sql("update conta set carteira='26'");
    EXPECT_TRECHO(Le({pago("101", 100)}), "Títulos baixados: 1, total 100,00");

    // The bank moved the account, and the new one gives the same numbers out.
    CriaOutraConta(NumeroNovo);
    Sql("update conta set nossonumero='100' where clienteconta='OUTRA'");
    for (int i = 0; i < 2; ++i) Emite({.Documento = "", .ValorPrevisto = 250, .ClienteConta = "OUTRA"});
    boleto::TContaDeTeste nova = ContaNova();
    nova.Carteira = "26";
    // The old 102 is for 100 and the new one for 250, so each payment goes to the slip of its
    // value. The last one is the first read again and adds nothing.
    for (const TMoeda valor : {100, 250, 100})
        LerRetornoBaixa(PedidoCompleto(MontaRetorno(nova, boleto::c400, {pago("102", valor)}), "OUTRA"));
    EXPECT_EQ(ColunasDosTitulos("clienteconta,numerodocumento,valorreal"),
              (QStringList{"COBRANCA|101|100", "OUTRA|102|100", "OUTRA|101|", "OUTRA|102|250"}));
}

// Its number was typed, from the program that the firm had before, or came from a branch.
TEST_F(BoletoPago, ATitleThatOnlyBearsItsNumberKeepsItsPaymentFromAnotherAccountsSlipOfThatDocumentAndValue) {
    CriaOutraConta(NumeroNovo);
    for (const auto& [documento, numero, noBanco] : {std::tuple{"03/2024", "101", "03/2024"}, {"", "102", "102"}}) {
        ASSERT_EQ(Emite({.Documento = documento}).NumeroDocumento, numero);
        // The stranger's title was not numbered here, but it bears the number in the account that
        // the return is of. It has the same document and value as the slip of COBRANCA, and its
        // claim comes first.
        LancaBoleto({.Cliente = "OUTRO", .Documento = documento, .ClienteConta = "OUTRA", .NumeroDocumento = numero});
        LeDaNova({Cem(numero, noBanco)});
        EXPECT_EQ(ColunasDosTitulos("cliente,tipo", {"numerodocumento=?", numero}), (QStringList{"ACME|2", "OUTRO|4"}));
    }

    // This bank gives the number back in the document's place.
    Sql("insert into banco (codigo,descricao) values ('748','SICREDI')");
    // The row gets the data of the standard Sicredi account, so that the file built for that
    // account can be read through it. The document then comes back as 103, which says nothing of
    // NF 7.
    Sql("update conta set nomebanco='SICREDI',agencia='0100-68',numeroconta='12345-6',carteira='1',"
        "codigocedente='12345' where clienteconta='OUTRA'");
    ASSERT_EQ(Emite({.Documento = ""}).NumeroDocumento, "103");
    LancaBoleto({.Cliente = "OUTRO", .Documento = "NF 7", .ClienteConta = "OUTRA", .NumeroDocumento = "103"});
    const TPagamento pago{.NossoNumero = "103", .Valor = 100, .NumeroDocumento = "103", .Emissao = HojeDoTeste};
    LerRetornoBaixa(PedidoCompleto(MontaRetorno(boleto::ContaDeTeste(cobSicred), boleto::c400, {pago}), "OUTRA"));
    EXPECT_EQ(ColunasDosTitulos("cliente,tipo", "numerodocumento='103'"), (QStringList{"ACME|2", "OUTRO|4"}));
}

TEST_F(BoletoPago, ATitleThatWasCorrectedBeforeItsRemittanceIsKnownByWhatTheBankHas) {
    const TTitulo titulo = Emite({.Documento = "A"});
    // Numbers the title again after each correction. It keeps 101, and what is known of the slip
    // follows to 120 and B, so that the later change to C, without a numbering, is the one thing
    // the bank has not heard of.
    for (const TSql& correcao : {TSql("valorprevisto=120"), TSql("documento='B'")}) {
        Sql({"update recpag set ?", correcao});
        NumeraBoletos({Guardado(titulo.Recno)});
    }
    EXPECT_TRECHO(AvisoDeBoletos(std::vector{Guardado(titulo.Recno)}), "B (101)");
    Sql("update recpag set documento='C'");
    // The bank moved the account, and the new one gives the same numbers out.
    CriaOutraConta(NumeroNovo);
    Sql("update conta set nossonumero='100' where clienteconta='OUTRA'");
    Emite({.Documento = "X", .ClienteConta = "OUTRA"});
    // The new account has a 101 too, for X. Value and document are those of the last numbering of
    // the old slip, so the title that is now C is settled with 120.
    LeDaNova({{.NossoNumero = "101", .Valor = 120, .NumeroDocumento = "B"}});
    EXPECT_EQ(ColunasDosTitulos("tipo,documento,valorreal"), (QStringList{"4|C|120", "2|X|"}));
}

TEST_F(BoletoPago, TheReportSaysWhatBecameOfATitleThatCannotBeSettled) {
    // Each case is a way for a title to stop being payable, with the words that the report must
    // then use. The slip is read after the command, as a payment and then as a reversal.
    const struct {
        std::function<void(const TTitulo&)> Comando;
        const char* Situacao;
    } casos[] = {
        {[](const TTitulo& t) {
             DistribuiValores({&t, 1}, t, {{.Empresa = t.Empresa, .Cliente = t.Cliente, .ValorPrevisto = 100}});
         },
         "foi distribuído em [DT-"},
        {[](const TTitulo& t) {
             CustodiaTitulos({&t, 1}, {.Data = HojeDoTeste, .Taxa = 3, .Conta = "CAIXA", .Forma = "DINHEIRO"});
         },
         "foi quitado em 15/03/2024 na conta CAIXA"},
        {[](const TTitulo& t) {
             Sql(
                 {"insert into hstcobra (id_titulo,documento,historico,clienteconta,numerodocumento) select "
                  "id_titulo,documento,'Parcelamento N.7',clienteconta,numerodocumento from recpag where recno=?",
                  t.Recno});
             Sql({"delete from recpag where recno=?", t.Recno});
             // An instalment paid by a cheque of that number.
             LancaBoleto({.NumeroDocumento = t.NumeroDocumento});
         },
         "foi renegociado: Parcelamento N.7"},
    };
    for (const auto& caso : casos) {
        const TTitulo titulo = Emite({.Documento = "A"});
        caso.Comando(titulo);
        // Taken after the command, which may itself settle something. Neither the payment nor its
        // reversal may change these sums.
        const QString antes = Totais();
        TPagamento pago{.NossoNumero = titulo.NumeroDocumento.toStdString(), .Valor = 100};
        EXPECT_TRECHO(Le({pago}), caso.Situacao);
        // The clerk has booked it by hand by now.
        pago.Ocorrencia = "22";
        for (const char* trecho : {"PAGAMENTO DEVOLVIDO PELO BANCO", "Valor devolvido :100,00", caso.Situacao})
            EXPECT_TRECHO(Le({pago}), trecho);
        EXPECT_EQ(Totais(), antes);
    }

    const TTitulo origem = Emite({.Documento = "B"});
    DistribuiValores({&origem, 1}, origem, {{.Empresa = "MATRIZ", .Cliente = "ACME", .ValorPrevisto = 100}});
    const qint64 parte = PartesDaDistribuicao(Guardado(origem.Recno)).front().Recno;
    // A part of a distribution has to be given an account with a bank, the slip as its form of
    // payment and a due date before it can be numbered.
    Sql({"update recpag set clienteconta='COBRANCA',formapagamento='BOLETO',datavencimento='2024-04-15' where recno=?",
         parte});
    NumeraBoletos({Guardado(parte)});
    const std::string numero = Guardado(parte).NumeroDocumento.toStdString();
    // The client got another slip, and pays both on one day.
    Sql({"update recpag set numerodocumento='' where recno=?", parte});
    NumeraBoletos({Guardado(parte)});
    const std::string outro = Guardado(parte).NumeroDocumento.toStdString();
    // Both slips belong to the one part and are paid in one file. The first settles it and the
    // other is reported with the day of that settlement, not booked on top.
    EXPECT_TRECHO(Le({{.NossoNumero = numero, .Valor = 100}, {.NossoNumero = outro, .Valor = 100}}),
                  "foi quitado em 14/01/2027 na conta COBRANCA");
    Reabre(Guardado(parte));
    // Undoing the distribution removes its parts, so the slip of such a part is reported like that
    // of a deleted title.
    DesfazDistribuicao(Guardado(origem.Recno));
    EXPECT_TRECHO(Le({{.NossoNumero = numero, .Valor = 100}}), "o título foi excluído");
}

// Parts of one slip add up on its title until the value is reached. Each part is recognized when
// it is read again, and money beyond the value is pointed out.
TEST_F(BoletoPago, APaymentInPartsIsBookedWholeAndOnlyOnce) {
    const TTitulo titulo = Emite();
    const TPagamento primeira = Parte(40, {2024, 3, 11}), segunda = Parte(60, {2024, 3, 12});
    EXPECT_TRECHO(Le({primeira}), "Diferenças dos que foram pagos a menor: 1, total 60,00");
    const QString relatorio = Le({segunda});
    EXPECT_TRECHO(relatorio, "Outro pagamento do mesmo boleto: ACME, recebido 60,00");
    EXPECT_FALSE(relatorio.contains("ATENÇÃO"));
    for (const TPagamento& parte : {primeira, segunda}) EXPECT_TRECHO(Le({parte}), "baixados: 0");
    EXPECT_EQ(Totais(), "100|0");
    // The 40 and the 60 have filled the 100. Another 60 on a new day is no part that was missing
    // and no repeated reading, so the clerk has to hear of it.
    EXPECT_TRECHO(Le({Parte(60, {2024, 3, 13})}), "[DOC1] de ACME: boleto 101, mais 60,00 em 13/03/2024");

    Reabre(titulo);
    // In one file the second part makes up what the first lacks, so nothing may be reported as
    // paid short.
    EXPECT_FALSE(Le({primeira, segunda}).contains("pagos a menor"));
    EXPECT_EQ(Totais(), "100|0");

    // What is still owed was posted as a title of its own.
    Reabre(titulo);
    Le({primeira});
    TTitulo resto = LancaBoleto({.ValorPrevisto = 60, .NovoVinculo = {TParentesco::Saldo, titulo.Identidade}});
    // The title was closed with its 40, and the missing 60 is owed by a title of its own. The
    // second part goes there, and reading it again leaves both as they are.
    for (int i = 0; i < 2; ++i) Le({segunda});
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal"), (QStringList{"4|40", "4|60"}));
    EXPECT_TRECHO(Le({Parte(60, {2024, 3, 14})}), "[DOC1] de ACME: boleto 101, mais 60,00 em 14/03/2024");
    Sql("delete from recpag where vinculo='B'");
    Reabre(resto);
    Le({segunda});
    EXPECT_EQ(Totais(), "100|0");

    // It was given up before it came. Booked beside it, it would be asked for again by whoever brings that back.
    Reabre(resto);
    // Type 8 marks what was given up. The 60 is reported and not booked, and the total stays at
    // the 40 of the first part.
    Sql({"update recpag set tipo='8' where recno=?", resto.Recno});
    EXPECT_TRECHO(Le({Parte(60, {2024, 4, 11})}), "foi enviado para fundos perdidos");
    EXPECT_EQ(Totais(), "40|0");

    // Its parts are owed in its place.
    Reabre(resto);
    resto = Guardado(resto.Recno);
    TTitulo metade = resto;
    metade.ValorPrevisto = 30;
    // The remaining 60 is split into two titles of 30. The slip cannot choose between them, so the
    // report says where the debt went.
    DistribuiValores({&resto, 1}, resto, {metade, metade});
    EXPECT_TRECHO(Le({Parte(60, {2024, 3, 13})}), "foi distribuído em [DT-");
}

// With a discount of 10 the slip of 100 brings 90. The 10 is no missing part, so a second payment
// of 90 is extra money: it is booked, which makes 180, and pointed out.
TEST_F(BoletoPago, ASlipThatWasPaidAtADiscountIsPointedOutWhenItIsPaidOnceMore) {
    const TTitulo titulo = Emite();
    const auto comDesconto = [](int dia) {
        return TPagamento{.NossoNumero = "101", .Valor = 100, .Desconto = 10, .Pagamento = {2024, 3, dia}};
    };
    Le({comDesconto(11)});
    EXPECT_TRECHO(Le({comDesconto(12)}), "[DOC1] de ACME: boleto 101, mais 90,00 em 12/03/2024");
    EXPECT_EQ(Totais(), "180|0");

    // The clerk asks for what the discount has left.
    Reabre(titulo);
    Le({comDesconto(13)});
    LancaBoleto({.Documento = "DOC1-D", .ValorPrevisto = 10, .NovoVinculo = {TParentesco::Saldo, titulo.Identidade}});
    // The second 90 does not fit the 10 that the clerk asks for. It is still booked and reported,
    // this time on the title of the remainder.
    EXPECT_TRECHO(Le({comDesconto(14)}), "[DOC1-D] de ACME: boleto 101, mais 90,00 em 14/03/2024");
    EXPECT_EQ(Totais(), "180|0");
}

TEST_F(BoletoPago, ATitleEnteredAnewGetsEachPartOfItsSlipsPaymentOnceMore) {
    // The slip's value stays at 100 and the discount is what is missing from it, so 60 and 40
    // stand for parts of 40 and 60. Together they fill the title.
    const auto leOsDois = [] {
        for (const auto& [falta, dia] : {std::pair<TMoeda, int>{60, 11}, {40, 12}})
            Le({{.NossoNumero = "101", .Valor = 100, .Desconto = falta, .Pagamento = {2024, 3, dia}}});
    };
    const TTitulo titulo = Emite();
    leOsDois();
    Exclui(titulo);
    LancaBoleto({.Documento = "DOC1", .NumeroDocumento = "101"});
    // The first round has to book both parts on the new title, although they were booked on the
    // deleted one before. The second must find them there and leave the sum at 100.
    for (int i = 0; i < 2; ++i) {
        leOsDois();
        EXPECT_EQ(Totais(), "100|0");
    }
}

// A settlement by hand on the same day passes for the slip's payment when the value agrees. With
// another value the clerk has to decide.
TEST_F(BoletoPago, APaymentEnteredByHandWithAnotherValueDoesNotPassForTheSlips) {
    const TTitulo titulo = Emite();
    Sql({"update recpag set tipo='4',datapagamento=?,valorreal=40 where recno=?", HojeDoTeste, titulo.Recno});
    EXPECT_FALSE(Le({Parte(40, HojeDoTeste)}).contains("ATENÇÃO"));
    EXPECT_TRECHO(Le({Parte(100, HojeDoTeste)}), "ele está baixado com 40,00. Se foi por este pagamento, corrija");
    LancaBoleto({.Documento = "DOC1-D", .ValorPrevisto = 60, .NovoVinculo = {TParentesco::Saldo, titulo.Identidade}});
    // Now the missing 60 has a title of its own. The report names it, because correcting the 40
    // alone would leave that title open for money that came in.
    EXPECT_TRECHO(Le({Parte(100, HojeDoTeste)}),
                  "falta lançar este. O que faltava pagar: [DOC1-D] de ACME, R$ 60,00, está em aberto");
}

// What the bank said of the slip outlasts the reopening of the title. Whoever prints the slip
// again is told that the bank wrote it off, and on which day.
TEST_F(BoletoPago, ASlipThatWasPaidIsNoLongerPayableThoughItsPaymentWasTakenBackByHand) {
    const TTitulo titulo = Emite();
    GravaRemessa(NumeraBoletos({titulo}), "");
    Le({pago_});
    Reabre(titulo);
    EXPECT_EQ(BaixadosPeloBanco(NumeraBoletos({Guardado(titulo.Recno)})), QStringList{"[DOC1] (101), em 14/01/2027"});
    EXPECT_EQ(AvisoDePagoAMao({&titulo, 1}), "");
}

TEST_F(BoletoPago, WhatWasStillOwedOfASlipMayBePaidInPartsToo) {
    TTitulo devido = Emite();
    // Each round leaves a remainder that hangs on the one before: 40 of 100 leaves 60, and 20 of
    // 60 leaves 40. The last payment must follow that chain to its open end, and it closes it
    // exactly.
    for (const auto& [valor, resto] : {std::pair<TMoeda, TMoeda>{40, 60}, {20, 40}}) {
        Le({Parte(valor, {2024, 3, 11})});
        devido = LancaBoleto({.ValorPrevisto = resto, .NovoVinculo = {TParentesco::Saldo, devido.Identidade}});
    }
    for (int i = 0; i < 2; ++i) Le({Parte(40, {2024, 3, 13})});
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal"), (QStringList{"4|40", "4|20", "4|40"}));
}

// Equal lines of one day look like one payment read twice. The numbers of the lines in the file
// are what shows that there were two.
TEST_F(BoletoPago, TwoEqualPaymentsOfADayAreBothBookedWhereTheFileNumbersItsLines) {
    const TTitulo titulo = Emite();
    const auto le = [](const std::vector<TPagamento>& pagamentos) {
        const std::string bytes = MontaRetorno(boleto::ContaDeTeste(cobBradesco), boleto::c400, pagamentos);
        LerRetornoBaixa(PedidoCompleto(boleto::ComNumeracao(bytes)));
    };
    for (int i = 0; i < 2; ++i) {
        // The file with one of the two payments, read after the file with both, must add nothing.
        // Two payments of 105 with a fee of 2 each make 210 and 4.
        for (const auto& pagamentos : {std::vector{pago_, pago_}, {pago_}}) le(pagamentos);
        EXPECT_EQ(Totais(), "210|4");
        Reabre(titulo);
    }
    le({pago_, pago_});
    TPagamento devolvido = pago_;
    devolvido.Ocorrencia = "22";
    devolvido.Pagamento = pago_.Pagamento + 1;
    // The reversal takes one of the two payments back and leaves 105, with both fees. Reading
    // payments and reversal together afterwards must not take the second one back too.
    for (const auto& pagamentos : {std::vector{devolvido}, {pago_, pago_, devolvido}}) {
        le(pagamentos);
        EXPECT_EQ(Totais(), "105|4");
    }
}

TEST_F(BoletoPago, InWhateverOrderPaymentsAndReversalsAreReadTheTitleKeepsTheMoneyThatStayed) {
    const auto estorno = [](TMoeda valor, TData dia) {
        TPagamento devolvido = Parte(valor, dia);
        devolvido.Ocorrencia = "22";
        return devolvido;
    };
    TPagamento comJuros = Parte(100, {2024, 3, 11});
    comJuros.Juros = 5;
    comJuros.Tarifa = 2;
    // As the bank has it: with the slip's value beside the amount.
    const auto de100 = [](TPagamento parte) {
        // Keeps the money that came in and shows it as the bank does: a part of 40 becomes a value
        // of 100 with a discount of 60. The exchange hands out the old value while it puts in the
        // 100.
        parte.Desconto = 100 - std::exchange(parte.Valor, 100);
        return parte;
    };
    // The payments and reversals of a slip, and what has to be left of them in whatever order they
    // are read. A null date means that the date is not checked.
    const struct {
        std::vector<TPagamento> Lidos;
        const char *Totais, *Datas;
    } casos[] = {
        {{Parte(40, {2024, 3, 11}), Parte(60, {2024, 3, 12}), estorno(60, {2024, 3, 13})}, "40|0", "11/03/2024"},
        {{de100(Parte(40, {2024, 3, 11})), de100(Parte(60, {2024, 3, 12})), de100(estorno(40, {2024, 3, 13}))},
         "60|0",
         "12/03/2024"},
        // The bank keeps its fee.
        {{comJuros, estorno(105, {2024, 3, 13}), Parte(100, {2024, 3, 14})}, "100|2", "14/03/2024"},
        // Presented twice, it bounced twice.
        {{Parte(100, {2024, 3, 11}), estorno(100, {2024, 3, 13}), Parte(100, {2024, 3, 14}),
          estorno(100, {2024, 3, 18})},
         "0|0",
         nullptr},
        // Paid with a discount or interest, and taken back with the slip's value.
        {{de100(Parte(90, {2024, 3, 11})), estorno(100, {2024, 3, 13})}, "0|0", nullptr},
        {{comJuros, estorno(100, {2024, 3, 13})}, "0|2", nullptr},
        // Paid anew on the day on which the cheque bounced.
        {{Parte(100, {2024, 3, 11}), estorno(100, {2024, 3, 13}), Parte(100, {2024, 3, 13})}, "100|0", nullptr},
    };
    for (const auto& caso : casos) {
        std::vector<std::size_t> ordem(caso.Lidos.size());
        // The indexes must start in ascending order, since next_permutation stops at the last one:
        // three events then give 6 orders and four give 24.
        std::iota(ordem.begin(), ordem.end(), 0);
        do {
            SCOPED_TRACE(testing::PrintToString(ordem) + caso.Totais);
            Sql("delete from recpag");
            Sql("delete from fatotitulo");
            Sql("update conta set nossonumero='100'");
            Emite();
            // Reads the whole order a second time. By then everything is known, so the sums must
            // be the same after both rounds.
            for (int vez = 0; vez < 2; ++vez) {
                for (const std::size_t i : ordem) EXPECT_FALSE(Le({caso.Lidos[i]}).contains("reaberto à mão"));
                EXPECT_EQ(Totais(), caso.Totais);
            }
            if (caso.Datas) EXPECT_EQ(ColunasDosTitulos("datapagamento", "tipo='4'"), QStringList{caso.Datas});
        } while (std::ranges::next_permutation(ordem).found);
    }

    // Whether it was this payment or a cheque before it, only the statement can tell.
    Sql("delete from fatotitulo where fato<>'E'");
    Reabre(Guardado(Valor("select recno from recpag").toLongLong()));
    Le({estorno(100, {2024, 3, 18})});
    EXPECT_TRECHO(Le({Parte(100, {2024, 3, 18})}), "devolveu nesse mesmo dia um pagamento do boleto número 101");
}

// A reversal may take back just the payment that it belongs to. When the title's date and account
// no longer fit the cheque, the settlement stays and the clerk is asked to check.
TEST_F(BoletoPago, ACashPaymentMadeInPlaceOfTheChequeThatBouncedOutlivesTheReversal) {
    TPagamento estorno = Parte(100, {2024, 3, 13});
    estorno.Ocorrencia = "22";
    estorno.Juros = 5;
    // The first was paid at the counter before the bank told of the cheque, the second into the
    // same account a day after the reversal.
    const std::pair<const char*, TData> pagos[] = {{"CAIXA", {2024, 3, 12}}, {"COBRANCA", {2024, 3, 14}}};
    for (const auto& [conta, dia] : pagos) {
        Sql("delete from fatotitulo");
        const TTitulo titulo = Emite();
        TPagamento cheque = Parte(100, {2024, 3, 11});
        cheque.Juros = 5;
        // Each round issues the account's next number, so cheque and reversal must take it from
        // the title and not keep 101.
        cheque.NossoNumero = estorno.NossoNumero = titulo.NumeroDocumento.toStdString();
        Le({cheque});
        Sql({"update recpag set datapagamento=?,clienteconta=? where recno=?", dia, QString(conta), titulo.Recno});
        EXPECT_TRECHO(Le({estorno}), "parece ter outro pagamento. Confira: ele foi quitado em");
        EXPECT_FALSE(Le({estorno}).contains("reaberto à mão"));
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, 100);
        // The title keeps its new payment, but the interest of 5 came with the cheque and has to
        // go with it.
        EXPECT_EQ(ColunasDosTitulos("valorreal", "documento like 'DC%'"), QStringList()) << "interest";
    }
}

// The clerk reopened the title before the bank told of the reversal, and a new payment came. The
// late reversal is meant for the old payment, even when both are in one file and of one day.
TEST_F(BoletoPago, AReversalThatTheClerkWasAheadOfLeavesThePaymentMadeSince) {
    const TTitulo titulo = Emite();
    TPagamento estorno = pago_, novo = pago_;
    estorno.Ocorrencia = "22";
    // Some banks give a reversal the slip's amount, or none.
    const std::pair<TMoeda, TMoeda> valores[] = {{100, 5}, {100, 0}, {0, 0}};
    for (const auto& [valor, juros] : valores) {
        SCOPED_TRACE((valor + juros).Centavos());
        estorno.Valor = valor;
        estorno.Juros = juros;
        estorno.Pagamento = novo.Pagamento = pago_.Pagamento + 2;
        Le({pago_});
        Reabre(titulo);
        EXPECT_TRECHO(Le({novo, estorno}), "parece ter outro pagamento. Confira: ele foi quitado em 16/01/2027");
        // The title has the new payment of 105, the interest of the old one is gone, and both fees
        // stay. The same sums must remain when the files are read again.
        EXPECT_EQ(Totais(), "105|4");
        for (const auto& lidos : {std::vector{pago_}, {novo, estorno}}) Le(lidos);
        EXPECT_EQ(Totais(), "105|4");
        // The new one may bounce too.
        estorno.Pagamento = novo.Pagamento + 1;
        EXPECT_TRECHO(Le({estorno}), "A baixa foi desfeita");
        EXPECT_EQ(Totais(), "0|4");
        // Clears fees and notes for the next round, so that it starts with the slip still known
        // and no payment of it.
        Sql("delete from recpag where tipo='3'");
        Sql("delete from fatotitulo where fato<>'E'");
    }
}

// Only 90 came in, so a reversal of 95 cannot be of that payment. Nothing is taken back, and the
// warning must come at the second reading too.
TEST_F(BoletoPago, AReversalOfMoreThanTheSlipWasPaidIsPointedOutHoweverOftenItIsRead) {
    const TTitulo titulo = Emite();
    Le({Parte(90, {2024, 3, 11})});
    TPagamento estorno = Parte(95, {2024, 3, 13});
    estorno.Ocorrencia = "22";
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_TRECHO(Le({estorno}), "ATENÇÃO: o banco devolveu um pagamento do boleto que nenhum retorno lido trouxe");
    EXPECT_EQ(Guardado(titulo.Recno).ValorReal, 90);
}

// The title may carry the date of the credit while the reversal is compared by the day of payment.
// The cheque is paid on the 11th and credited on the 13th; its reversal of the 12th lies between
// the two and must still find it.
TEST_F(BoletoPago, AReversalFindsItsPaymentWhicheverDateTheTitleWasPaidWith) {
    const TTitulo titulo = Emite();
    TPagamento cheque = Parte(100, {2024, 3, 11}), estorno = Parte(100, {2024, 3, 12});
    cheque.Credito = {2024, 3, 13};
    estorno.Ocorrencia = "22";
    // The form does not remember that choice, so the next reading may have another.
    for (const bool noCredito : {false, true}) {
        TPedidoDeRetorno pedido = Pedido({cheque});
        pedido.DataDeCredito = true;
        LerRetornoBaixa(pedido);
        EXPECT_EQ(Guardado(titulo.Recno).DataPagamento, cheque.Credito);
        pedido = Pedido({estorno});
        // The reversal is read with either choice of date, while the payment was booked by its
        // credit in both rounds.
        pedido.DataDeCredito = noCredito;
        EXPECT_TRECHO(LerRetornoBaixa(pedido).join('\n'), "A baixa foi desfeita");
        EXPECT_FALSE(Guardado(titulo.Recno).Pago());
        Sql("delete from fatotitulo where fato<>'E'");
    }

    // What was missing was given up before it came, so it has a row of its own.
    Le({Parte(40, {2024, 3, 11})});
    LancaBoleto({.Tipo = TTipoTitulo::Perdido, .NovoVinculo = {TParentesco::Diferenca, titulo.Identidade}});
    Le({Parte(60, {2024, 3, 12})});
    estorno = Parte(60, {2024, 3, 13});
    estorno.Ocorrencia = "22";
    // The 60 is in a row of its own and not part of the title's 40, so the reading cannot simply
    // reopen the title and leaves the matter to the clerk.
    EXPECT_TRECHO(Le({estorno}), "o título CONTINUA BAIXADO e precisa ser reaberto à mão");
}

// One title, two slips. A reversal names the slip, so it may take back just what that slip
// brought, whichever of the two settled the title.
TEST_F(BoletoPago, APaymentTakenBackFromOneSlipLeavesWhatTheTitlesOtherSlipPaid) {
    const auto pagamento = [](const char* numero, TData dia, const char* codigo = "") {
        return TPagamento{.NossoNumero = numero, .Valor = 100, .Pagamento = dia, .Credito = dia, .Ocorrencia = codigo};
    };
    const TTitulo titulo = Emite();
    // Its due date was changed, so it got another slip.
    Sql("update recpag set numerodocumento=''");
    NumeraBoletos({Guardado(titulo.Recno)});
    const TPagamento antigo = pagamento("101", {2024, 3, 11}), novo = pagamento("102", {2024, 3, 12});
    // In the first round 101 settles the title, 102 finds it paid, and 102 is taken back. In the
    // second the title is reopened in between, so 102 settles it and 101 is taken back. Both ways
    // the 100 must stay.
    for (const bool reaberto : {false, true}) {
        Le({antigo});
        if (reaberto) Reabre(titulo);
        Le({novo});
        // The client asked for the second payment back; or the first was a cheque, and the clerk knew before the bank.
        const QString relatorio = Le({pagamento(reaberto ? "101" : "102", {2024, 3, 13}, "22")});
        EXPECT_TRECHO(relatorio, "parece ter outro pagamento. Confira: ele foi quitado em");
        EXPECT_EQ(Totais(), "100|0");
        Reabre(titulo);
        Sql("delete from fatotitulo where fato<>'E'");
    }

    // It is the first payment that goes, after the second was left aside.
    EXPECT_TRECHO(Le({antigo}), "pago o 101, falta a baixa do 102");
    // The title is settled by 101, so this payment books nothing. Once 101 is taken back, the
    // report has to ask for this return again, and that reading settles the title with 102.
    EXPECT_TRECHO(Le({novo}), "Títulos baixados: 0");
    EXPECT_TRECHO(Le({pagamento("101", {2024, 3, 13}, "22")}),
                  "tem também o boleto número 102. Se o cliente já o pagou, leia de novo o retorno");
    EXPECT_FALSE(Le({novo}).contains("falta a baixa"));
    EXPECT_EQ(Totais(), "100|0");
}

// The shares of 60 and 40 follow the money: of a payment of 50 they get 30 and 20. They also move
// with the title to the account that received it.
TEST_F(BoletoPago, TheSharesOfATitleFollowWhatItsSlipWasPaidWith) {
    RateiaTitulo(Emite(), {{.ValorPrevisto = 60}, {.ValorPrevisto = 40}});
    // The client was to pay at the counter.
    Sql("update recpag set clienteconta='CAIXA'");
    Le({Parte(50, {2024, 3, 11})});
    EXPECT_EQ(ColunasDosTitulos("valorreal,clienteconta"), (QStringList{"50|COBRANCA", "30|COBRANCA", "20|COBRANCA"}));
}

TEST_F(BoletoPago, InterestThatWasDividedGoesWholeWithThePaymentThatWasTakenBackOrNotAtAll) {
    TPagamento estorno = pago_;
    estorno.Ocorrencia = "22";
    estorno.Pagamento = pago_.Pagamento + 1;
    // Looks the interest up at each call, because every new payment posts it as another row.
    const auto juros = [] {
        return Guardado(Valor("select recno from recpag where tipo='4' and documento like 'DC%'").toLongLong());
    };
    Emite();
    Le({pago_});
    // Shares are no obstacle: they go with the interest, and what remains is the fee of 2.
    RateiaTitulo(juros(), {{.ValorPrevisto = 2}, {.ValorPrevisto = 3}});
    EXPECT_TRECHO(Le({estorno}), "A baixa foi desfeita");
    EXPECT_EQ(Totais(), "0|2");

    // Two things that hold the interest fast: a distribution into two halves of 2,50, and a
    // commission that hangs on it. The reversal must then leave the title and its interest as they
    // are, not take back just one of them.
    const std::function<void()> presos[] = {
        [&] {
            TTitulo parte = juros();
            parte.ValorPrevisto = parte.ValorReal = 2.5_rs;
            DistribuiValores(std::vector{juros()}, parte, {parte, parte});
        },
        [&] {
            LancaBoleto(
                {.Tipo = TTipoTitulo::ComissaoPaga, .NovoVinculo = {TParentesco::Comissao, juros().Identidade}});
        }};
    for (const auto& prende : presos) {
        Sql("delete from recpag");
        Sql("delete from fatotitulo");
        Sql("update conta set nossonumero='100'");
        Emite();
        Le({pago_});
        prende();
        const QString antes = Totais();
        EXPECT_TRECHO(Le({estorno}), "o título CONTINUA BAIXADO e precisa ser reaberto à mão");
        EXPECT_EQ(Totais(), antes);
    }
}

TEST_F(BoletoPago, InterestThatTheBankTookBackIsNotForgottenWithATitleThatIsReopenedByHand) {
    const TTitulo titulo = Emite();
    TPagamento pago = pago_, estorno = pago_;
    estorno.Ocorrencia = "22";
    // Dates each payment a day after the last reversal and its own reversal a day after that, so
    // that a second call brings a new pair and no repetition. What happens to the title in between
    // is up to the caller.
    const auto leEDevolve = [&](const std::function<void()>& noMeio) {
        pago.Pagamento = estorno.Pagamento + 1;
        estorno.Pagamento = pago.Pagamento + 1;
        Le({pago});
        noMeio();
        return Le({estorno});
    };
    EXPECT_TRECHO(leEDevolve([&] { Reabre(titulo); }), "O título já está em aberto");
    // The title was open already, but its interest of 5 was still booked as received. The reversal
    // removes that too and leaves the fee.
    EXPECT_EQ(Totais(), "0|2");

    const QString relatorio = leEDevolve([&] {
        Sql({"update recpag set documentoauxiliar='OS-1' where recno=?", titulo.Recno});
    });
    EXPECT_TRECHO(relatorio, "precisa ser reaberto à mão");
    // The document of the interest is made by the reading, so it is looked up for the expected
    // text. The clerk needs it, because reopening the title by hand would not remove that row.
    const QString juros = Valor("select documento from recpag where tipo='4' and valorreal=5");
    EXPECT_TRECHO(relatorio,
                  "Exclua também os juros lançados com esse pagamento, no documento [" + juros.toStdString() + "]");
}

TEST_F(BoletoPago, WhoeverTakesAPaymentBackOrDeletesItIsToldOfTheInterestThatStaysAndNotOfTheFee) {
    Emite();
    Le({pago_});
    const QString juros = Valor("select documento from recpag where tipo='4' and valorreal=5");
    TCprContas& form = Abre(TTipoTitulo::Recebido);
    // The answers are set up before the clicks that bring the questions. The texts are of the
    // interest of 5, which the form leaves in place when the payment is taken back or the title
    // deleted.
    robo.Sim("alterar um lançamento conciliado");
    Escolhe(form, "documento", "DOC1");
    form.RecPag()["datapagamento"].Digita("");
    robo.Nao("não é desfeito:\n[" + juros + "] de ACME, R$ 5,00, foi quitado em 15/03/2024 na conta COBRANCA.");
    Clica(form, "Salvar");
    // Drops the emptied date, so that the deletion starts from the record as it is stored.
    form.RecPag().Cancela();
    robo.Nao("não desfaz o que foi lançado a partir deste registro:\n[" + juros + "] de ACME");
    Clica(form, "Excluir");
}

TEST_F(BoletoPago, EachPartOfAPaymentHasItsOwnFeeInterestAndRow) {
    const TTitulo titulo = Emite();
    TPagamento primeira = Parte(40, {2024, 3, 11}), segunda = Parte(60, {2024, 3, 11});
    // Goes through pointers, so that the interest and the fee are put on the payments themselves
    // and are there when both are read again below.
    for (TPagamento* parte : {&primeira, &segunda}) {
        parte->Juros = 1;
        parte->Tarifa = 2;
        Le({*parte});
    }
    // The parts are of one day, yet each has its own interest and fee: 40, 60 and twice 1 make
    // 102, and twice 2 makes 4.
    EXPECT_EQ(Totais(), "102|4");
    Reabre(titulo);
    Le({primeira, segunda});
    EXPECT_EQ(Totais(), "102|4");

    // The rest was given up before it came, and then the title's payment was taken back.
    Sql("delete from recpag where documento like 'DC%'");
    Reabre(titulo);
    primeira = Parte(40, {2024, 3, 12});
    segunda = Parte(60, {2024, 3, 13});
    Le({primeira});
    LancaBoleto({.Tipo = TTipoTitulo::Perdido, .NovoVinculo = {TParentesco::Diferenca, titulo.Identidade}});
    // The same line twice in a file without numbered lines counts as one payment. Because the rest
    // was given up, it gets a row with its own date instead of being added to the title's 40.
    Le({segunda, segunda});
    EXPECT_EQ(Totais(), "100|0");
    EXPECT_EQ(ColunasDosTitulos("datapagamento", "tipo='4'"), QStringList({"12/03/2024", "13/03/2024"}));
    Sql("delete from recpag where tipo='8'");
    Reabre(titulo);
    // The title is open, but this part still has its own row and is not put on the title as well.
    // The 60 stays alone until the first part brings the 40 back.
    Le({segunda});
    EXPECT_EQ(Totais(), "60|0");
    Le({primeira});
    EXPECT_EQ(Totais(), "100|0");

    // What was paid at the counter instead is not the slip's.
    Sql({"update recpag set valorreal=100,clienteconta='CAIXA' where recno=?", titulo.Recno});
    EXPECT_TRECHO(Le({Parte(5, {2024, 3, 14})}), "foi quitado em 12/03/2024 na conta CAIXA");
    Sql({"update recpag set clienteconta='COBRANCA' where recno=?", titulo.Recno});
    EXPECT_TRECHO(Le({Parte(5, {2024, 3, 14})}), "encontra-se baixado");
}

TEST_F(BoletoPago, AChequeIsNoMoneyBeforeItClearsAndOneThatBouncedTakesItsPaymentBack) {
    const TTitulo titulo = Emite();
    const auto em = [&](const char* codigo, TData dia) {
        TPagamento pagamento = pago_;
        pagamento.Ocorrencia = codigo;
        pagamento.Pagamento = pagamento.Credito = dia;
        return pagamento;
    };
    // The life of a cheque: presented on the 8th, cleared on the 11th, returned on the 13th, and
    // paid anew on the 14th. The occurrences 16, 06 and 22 tell these apart, and only 06 settles
    // the title.
    const TPagamento pendente = em("16", {2024, 3, 8}), liquidado = em("06", {2024, 3, 11}),
                     devolvido = em("22", {2024, 3, 13}), pagoDeNovo = em("06", {2024, 3, 14});
    EXPECT_TRECHO(Le({pendente}), "ainda não foi compensado");
    EXPECT_TRECHO(Le({em("22", {2024, 3, 10})}), "OCORRÊNCIA SEM PAGAMENTO");
    EXPECT_EQ(Totais(), "0|0");

    EXPECT_TRECHO(Le({liquidado, devolvido}), "A baixa foi desfeita, e o título voltou a ficar em aberto");
    // The bank keeps its fee.
    EXPECT_EQ(Totais(), "0|2");
    EXPECT_TRECHO(Le({liquidado}), "o banco devolveu esse pagamento depois");
    Le({pagoDeNovo});
    EXPECT_EQ(Totais(), "105|4");
    // Reads the whole story again from the start. The cheque that was returned must not settle the
    // title a second time, nor its reversal undo the payment of the 14th.
    for (const TPagamento& lido : {pendente, liquidado, devolvido, pagoDeNovo}) Le({lido});
    EXPECT_EQ(Totais(), "105|4");

    // A commission hangs on that payment.
    LancaBoleto({.Tipo = TTipoTitulo::ComissaoPaga, .NovoVinculo = {TParentesco::Comissao, titulo.Identidade}});
    const TPagamento outraVez = em("22", {2024, 3, 15});
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRECHO(Le({outraVez}),
                      "o título CONTINUA BAIXADO e precisa ser reaberto à mão. Ele foi quitado em 14/03/2024");
        EXPECT_EQ(Totais(), "105|4");
    }
    // Even with the title open, the payment of the 14th stays out, since its reversal of the 15th
    // was noted although it could not be carried out.
    Reabre(titulo);
    EXPECT_TRECHO(Le({pagoDeNovo}), "o banco devolveu esse pagamento depois");

    // The returns are read in the wrong order. Some banks give a reversal no amount.
    TPagamento estorno = em("22", {2024, 3, 20});
    for (const TMoeda valor : {estorno.Valor, TMoeda()}) {
        Sql("delete from fatotitulo where fato<>'E'");
        Reabre(titulo);
        estorno.Valor = valor;
        if (valor == 0) estorno.Juros = 0;
        // The reversal of the 20th is read before its payment. It has to be remembered by its
        // date: a payment of the 21st is a new one and settles the title, one of the 18th is the
        // one that was taken back.
        Le({estorno});
        EXPECT_TRECHO(Le({em("06", {2024, 3, 21})}), "Títulos baixados: 1");
        EXPECT_TRECHO(Le({em("06", {2024, 3, 18})}), "o banco devolveu esse pagamento depois");
    }
    // Its fee left the account of the return, wherever the title is by now.
    Sql("delete from fatotitulo where fato<>'E'");
    Sql("delete from recpag where tipo='3'");
    Reabre(titulo);
    Sql({"update recpag set clienteconta='COFRE' where recno=?", titulo.Recno});
    // The payment of the 18th is refused because of this reversal, but its fee was charged all the
    // same. It is posted to COBRANCA, the account of the return, and not to COFRE.
    Le({estorno});
    Le({em("06", {2024, 3, 18})});
    EXPECT_EQ(ColunasDosTitulos("clienteconta,valorreal", "tipo='3'"), QStringList{"COBRANCA|2"});
}

}  // namespace
}  // namespace torvic
