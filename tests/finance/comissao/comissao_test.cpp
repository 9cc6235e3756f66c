/*
 * Tests the posting of a seller's commission on a title, either by calling the posting functions
 * directly or by driving the commission window with scripted answers to its dialogs. Fixture
 * helpers build the history that a title can have: split, renegotiated, partly paid, deleted,
 * archived. Most tests post one commission, reach the same money by another route and expect a
 * refusal there, with a nearby case that must still be accepted. Calls have lasting effects within
 * a test, since an accepted commission is what a later line is refused for, so the order of the
 * expectations matters.
 */
#include "common/titulos/familia.h"
#include "core/recusa.h"
#include "db/acesso/traslado.h"
#include "finance/acordos/acordo.h"
#include "finance/comissao/lancar_comissao.h"
#include "finance/condicoes/parcela.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/diferenca.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

// Titles come from Lanca, which unless told otherwise gives client ACME, company MATRIZ and a
// value of 100, so a tenth is 10. The static helpers write to the test database: calling one twice
// on the same title is not the same as calling it once.
class Comissao : public TTesteDeContas {
protected:
    Comissao() {
        Sql("insert into vendedor (nome) values ('JOSE'),('MARIA')");
        // These names come back in the rows that the first test expects, as custoprincipal and
        // custosecundario, and CAIXA is the account that the rename test later changes. Changing
        // them here changes those expectations too.
        Sql("update configferrolimbado set comissaoprincipal='VENDAS',comissaosecundario='COMISSOES',"
            "comissaoforma='DINHEIRO',comissaoconta='CAIXA'");
    }

    /// "cliente: já existe comissão"; empty when it is posted.
    static QString Recusa(const TTitulo& comissao) {
        // A TRecusa becomes text, so tests can compare it. Exceptions of unrelated types go
        // through and fail the test, which is why the test of renamed sellers and accounts calls
        // LancaComissao directly. An empty result also means that the commission is now in the
        // database.
        try {
            LancaComissao(comissao, 100, HojeDoTeste);
        } catch (const TRecusa& recusa) {
            return recusa.Onde + ":" + recusa.what();
        }
        return {};
    }
    /// A tenth.
    static QString Comissiona(const TTitulo& titulo, const QString& vendedor = "JOSE") {
        // NovaComissao fills in the rest, including the link to the title. The seller goes into
        // Cliente, so duplicates are reported against that name. A title of 1000 gives a
        // commission of 100.
        TTitulo comissao = NovaComissao(titulo, HojeDoTeste);
        comissao.Cliente = vendedor;
        comissao.ValorPrevisto = titulo.ValorPrevisto / 10;
        return Recusa(comissao);
    }
    /// The first of two instalments that take its place.
    static TTitulo ParcelaDe(const TTitulo& titulo) {
        // TitulosNegociaveis brings whatever ACME has open at MATRIZ, and the erase below leaves
        // just the given title, matched by Recno. A title of another client or company would leave
        // the agreement with nothing to take. The agreement is really posted, so the title counts
        // as renegotiated afterwards.
        TAcordo acordo{.Cliente = {.Fantasia = "ACME"},
                       .Empresa = "MATRIZ",
                       .Titulos = TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste),
                       .Negociado = titulo.ValorPrevisto,
                       .Plano = GeraPlano({titulo.ValorPrevisto, 0, {}, 2, HojeDoTeste})};
        std::erase_if(acordo.Titulos, [&](const auto& t) { return t.Titulo.Recno != titulo.Recno; });
        return LancaAcordo(acordo, HojeDoTeste).Titulos[0];
    }
    /// In halves.
    static std::vector<TTitulo> Divide(const std::vector<TTitulo>& titulos) {
        // Both parts copy the first title, client and document included, and share the sum of the
        // titles: one title of 100 gives two parts of 50, two titles of 100 give two parts of 100.
        // The parts are then read back by the mark that DistribuiValores returns, so the caller
        // gets stored rows with identities of their own.
        TTitulo metade = titulos[0];
        metade.ValorPrevisto = ValorADistribuir(titulos) / 2;
        return PartesDaDistribuicao(
            {.DocumentoAuxiliar = DistribuiValores(titulos, titulos[0], {metade, metade}) + "{M}"});
    }
};

TEST_F(Comissao, IsPostedPaidOrToPayForOneSellerAfterAnother) {
    MostraFilial();
    Lanca({.Empresa = "FILIAL", .Documento = "NF1", .ValorPrevisto = 1234.56_rs});
    // The script is registered before the click that opens the window. Its answers are used in
    // order: Sim keeps the window open for another seller, the two Ok close refusals, and Nao ends
    // the series and closes the window.
    robo.Janela<TFrmCprLancarComissao>([](TFrmCprLancarComissao& form) {
            form.CbVendedor->DefineTexto("JOSE");
            Preenche(form.Percentual, "10\n");
            // The field shows two decimals, but the row keeps 1234.56 * 10% = 123.456, as the
            // expected rows below confirm.
            EXPECT_EQ(form.DbValorPrevisto->Texto(), "123,46");
            SalvaPng(form, "comissao");
            Clica(form, "Siga");

            Foco(form.CbVendedor);
            // Leaving the field is enough to be told that JOSE already has a commission, and the
            // field is emptied, so the name cannot be carried on to Siga.
            Digita(form, "J\t");
            EXPECT_TRUE(form.CbVendedor->Vazio());

            form.CbVendedor->DefineTexto("MARIA");
            // 100.01% of 1234.56 is about 1234.68, just above the base, and is refused. The next
            // attempt clears the payment date and uses 2.5%, or 30.864, which gives a row of type
            // 5 with no payment, where JOSE's paid one has type 6.
            Preenche(form.Percentual, "100.01");
            Tecla(form, Qt::ALT | Qt::Key_S);
            Preenche(form.DtPagamento, "\b");
            Preenche(form.Percentual, "2.5");
            Tecla(form, Qt::ALT | Qt::Key_S);
            EXPECT_FALSE(form.isVisible());
        })
        .Sim("Comissão efetivada")
        .Ok("já existe comissão para JOSE no registro [2]")
        .Ok("a comissão não pode ser maior que o valor base")
        .Nao("Comissão efetivada");
    Clica(Abre(), "Comissão");

    EXPECT_EQ(ColunasDosTitulos("id_recpag,tipo,cliente,documento,empresa,valorprevisto,datapagamento,valorreal,"
                                "conciliado,custoprincipal,custosecundario,tipolancamento",
                                "recno>1"),
              (QStringList{"2|6|JOSE|NF1|FILIAL|123,456|15/03/2024|123,456|NÃO|VENDAS|COMISSOES|NORMAL",
                           "3|5|MARIA|NF1|FILIAL|30,864|||NÃO|VENDAS|COMISSOES|NORMAL"}));
}

TEST_F(Comissao, OneThatFallsDueLaterIsNotPaidTodayUnasked) {
    robo.Janela<TFrmCprLancarComissao>([&](TFrmCprLancarComissao& form) {
        form.CbVendedor->DefineTexto("JOSE");
        Preenche(form.Percentual, "10\n");
        Preenche(form.DtVencimento, "05042024\n");
        form.DBlConta->Limpa();
        // Asked once, when nothing is refused any more.
        robo.Ok("conta de saque em branco")
            .Nao("vence em 05/04/2024 e está com o pagamento de hoje")
            .Nao("Comissão efetivada");
        // The blank account is refused first, so the question about the date has to wait for the
        // second click. Answering Nao there posts nothing and puts the focus on the payment date.
        // With that date cleared, the third click posts the commission as type 5, without
        // valorreal.
        Clica(form, "Siga");
        form.DBlConta->DefineTexto("CAIXA");
        Clica(form, "Siga");
        EXPECT_EQ(form.ControleAtivo(), form.DtPagamento);
        form.DtPagamento->Limpa();
        Clica(form, "Siga");
    });
    TFrmCprLancarComissao(Lanca({.Documento = "NF1"})).Executa();
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "cliente='JOSE'"), QStringList{"5|"});
}

TEST_F(Comissao, IsPaidByTheCompanyOfItsTitleThoughTheSettingsNameAnotherOnesAccount) {
    // The configured account BB belongs to MATRIZ, so a title of FILIAL has to find one among its
    // own. SEM BOLETO, which has a bank name, wins over GAVETA, which has neither bank nor
    // nomecedente, and DO SUL, with a nomecedente, then wins over both. A title of MATRIZ keeps BB
    // until its accounts are made inactive, and then gets an empty name.
    Sql("insert into conta (clienteconta,empresa,nomebanco,nomecedente) values ('GAVETA','FILIAL','',''),"
        "('SEM BOLETO','FILIAL','BANCO DO BRASIL',''),('BB','MATRIZ','','SETE')");
    Sql("update configferrolimbado set comissaoconta='BB'");
    EXPECT_EQ(NovaComissao(Lanca({.Empresa = "FILIAL"}), HojeDoTeste).ClienteConta, "SEM BOLETO");
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('DO SUL','FILIAL','SUL')");
    EXPECT_EQ(NovaComissao(Lanca({.Empresa = "FILIAL"}), HojeDoTeste).ClienteConta, "DO SUL");
    EXPECT_EQ(NovaComissao(Lanca(), HojeDoTeste).ClienteConta, "BB");
    Sql("update conta set ativa='N' where empresa='MATRIZ'");
    EXPECT_EQ(NovaComissao(Lanca(), HojeDoTeste).ClienteConta, "") << "nothing is paid out of a closed one";
}

TEST_F(Comissao, NeedsADocument) {
    Lanca();
    robo.Ok("É necessário ter o Documento Preenchido");
    Clica(Abre(), "Comissão");
}

TEST_F(Comissao, IsRefusedWithTheFieldAtFault) {
    TTitulo boa = NovaComissao(Lanca({.Documento = "NF1"}), HojeDoTeste);
    boa.Cliente = "JOSE";
    // The extra fraction disappears in cents: 100.004 counts as 100.00 and is accepted on a title
    // of 100, while 0.004 in the cases below counts as zero and is refused.
    boa.ValorPrevisto = 100.004_rs;
    // Each case spoils one thing in a fresh copy. The exception is the one that blanks both
    // account and seller, which shows that the account is reported first. Payment is refused both
    // for tomorrow and for yesterday.
    const std::pair<void (*)(TTitulo&), const char*> casos[] = {
        {[](TTitulo& c) { c.Conciliado = true, c.DataPagamento = {}; }, "datapagamento: evento Conciliado sem Data"},
        {[](TTitulo& c) { c.DataPagamento = HojeDoTeste + 1; }, "datapagamento: data de Pagamento >"},
        {[](TTitulo& c) { c.ClienteConta = c.Cliente = ""; }, "clienteconta: conta de saque"},
        {[](TTitulo& c) { c.ValorPrevisto = 0.004_rs; }, "valorprevisto: valor da comissão deve ser maior"},
        {[](TTitulo& c) { c.TipoLancamento = Lancamento::Distribuidor; }, "tipolancamento: tipo de lancamento errado"},
        {[](TTitulo& c) { c.DataVencimento = HojeDoTeste - 1; }, "datavencimento: Data Vencimento Menor"},
        {[](TTitulo& c) { c.DataPagamento = HojeDoTeste - 1; }, "datapagamento: Data Pagamento Menor"},
    };
    for (const auto& [estraga, esperado] : casos) {
        TTitulo comissao = boa;
        estraga(comissao);
        EXPECT_TRUE(Recusa(comissao).startsWith(esperado)) << esperado;
    }
    // The good commission is posted after the bad ones, or they could be refused as duplicates
    // instead. The two types found then, the title's 2 and the commission's 6, show that no
    // refused attempt left a row behind.
    EXPECT_EQ(Recusa(boa), "");
    EXPECT_TRUE(Recusa(boa).startsWith("cliente:"));
    EXPECT_EQ(ColunasDosTitulos("tipo"), (QStringList{"2", "6"}));

    // This archived row has no link to a title, so it can be matched by its document and seller
    // alone.
    Sql("insert into hstconta (tipo,cliente,documento) values ('6','MARIA','NF1')");
    boa.Cliente = "MARIA";
    EXPECT_TRUE(Recusa(boa).contains("do histórico"));
}

TEST_F(Comissao, IsPostedOnceWhateverBecomesOfTheDocument) {
    const TTitulo titulo = Lanca({.Documento = "NF1"});
    TTitulo comissao = NovaComissao(titulo, HojeDoTeste);
    comissao.Cliente = "JOSE";
    comissao.ValorPrevisto = 10;
    LancaComissao(comissao, 100, HojeDoTeste);
    // The posted commission still carries NF1, so the refusal after this renaming must come from
    // the link to the title and not from the number.
    Sql("update recpag set documento='NF2' where tipo='2'");
    comissao.Documento = "NF2";
    EXPECT_TRUE(Recusa(comissao).contains("já existe comissão para JOSE"));
    comissao.NovoVinculo.Origem = Lanca({.Documento = "NF1"}).Identidade;
    EXPECT_EQ(Recusa(comissao), "") << "another title, though of the same document";

    TTransacaoDeTitulos transacao;
    // The second commission, posted with document NF2, outlives its deleted title. A new title has
    // a new identity, so here the document number is what gives the duplicate away. That number
    // counts within one company, and the same one at FILIAL is accepted.
    ExcluiFamilia(transacao, {comissao.NovoVinculo.Origem});
    transacao.Confirma();
    comissao.NovoVinculo.Origem = Lanca({.Documento = "NF2"}).Identidade;
    EXPECT_TRUE(Recusa(comissao).contains("já existe comissão para JOSE")) << "the same title, entered anew";
    MostraFilial();
    comissao.Empresa = "FILIAL";
    EXPECT_EQ(Recusa(comissao), "") << "a branch's, of the same number";
}

TEST_F(Comissao, IsPostedOnceOnTheMoneyOfASplit) {
    const TTitulo comissionado = Lanca({.Documento = "NF1"}), outro = Lanca({.Documento = "NF2"});
    EXPECT_EQ(Comissiona(comissionado), "");
    const TTitulo parte = Divide({comissionado})[0];
    EXPECT_TRUE(Comissiona(parte).contains("já existe comissão para JOSE"));
    // Moves the commission rows to the history table, so the next refusal has to be found there.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "vinculo='C'"});
    EXPECT_TRUE(Comissiona(parte).contains("já existe comissão para JOSE")) << "paid long ago, and archived";
    // TemOutraComissao answers for the seller it is given: false for MARIA while just JOSE has
    // one, then true for both, whether asked from the part or from the original title.
    EXPECT_FALSE(TemOutraComissao("MARIA", parte.Identidade));
    EXPECT_EQ(Comissiona(parte, "MARIA"), "");
    EXPECT_TRUE(TemOutraComissao("JOSE", parte.Identidade));
    EXPECT_TRUE(TemOutraComissao("MARIA", comissionado.Identidade));

    EXPECT_EQ(Comissiona(Divide({outro})[0]), "");
    EXPECT_TRUE(Comissiona(outro).contains("já existe comissão para JOSE"));
    // The split of a single title can be undone, and the commission posted on its part still
    // counts against the title. With two titles behind the part, as in NF3 and NF4 below, undoing
    // is refused.
    DesfazDistribuicao(Guardado(outro.Recno));
    EXPECT_TRUE(Comissiona(outro).contains("já existe comissão para JOSE"));

    const TTitulo um = Lanca({.Documento = "NF3"}), dois = Lanca({.Documento = "NF4"});
    EXPECT_EQ(Comissiona(Divide({um, dois})[0]), "");
    EXPECT_THAT([&] { ExigeDesfazivel(Guardado(um.Recno)); },
                testing::ThrowsMessage<TRecusa>(testing::HasSubstr("há comissão lançada")));

    const TTitulo cinco = Lanca({.Documento = "NF5"}), seis = Lanca({.Documento = "NF6"}),
                  dela = Lanca({.Cliente = "BETA", .Documento = "NF7"});
    EXPECT_EQ(Comissiona(cinco), "");
    // The 300 of three titles becomes 200 for ACME and 100 for BETA. JOSE was commissioned on NF5
    // alone, so the first part is refused as covered in part, while BETA's part is not touched by
    // ACME's commission.
    TTitulo soma = cinco;
    soma.ValorPrevisto = 200;
    const std::vector<TTitulo> partes = PartesDaDistribuicao(
        {.DocumentoAuxiliar = DistribuiValores(std::vector{cinco, seis, dela}, cinco, {soma, dela}) + "{M}"});
    EXPECT_TRUE(Comissiona(partes[0]).contains("já existe comissão para JOSE em parte dos lançamentos"));
    EXPECT_EQ(Comissiona(partes[1]), "") << "another client's";
}

TEST_F(Comissao, IsPostedOnceOnATitleAndItsShares) {
    const TTitulo titulo = Lanca({.Documento = "NF1"});
    const TTitulo parte = Lanca({.Documento = "RT-1", .NovoVinculo = {TParentesco::Rateio, titulo.Identidade}});
    EXPECT_EQ(Comissiona(parte), "");
    EXPECT_TRUE(Comissiona(titulo).contains("já existe comissão para JOSE"));
    const TTitulo taxa = Lanca({.Documento = "NF2", .NovoVinculo = {TParentesco::Taxa, titulo.Identidade}});
    EXPECT_TRUE(Comissiona(taxa).contains("já existe comissão para JOSE")) << "what makes up for its card's fee";
}

TEST_F(Comissao, IsPostedOnceOnWhatRemainsToBePaidAndOnItsAgreement) {
    // Pays part of a title, reads it again because the payment changed its row, posts the
    // difference and returns the new title, found by its origin and vinculo 'S'. By default 60 of
    // 100 is paid and 40 remains; paying 120 leaves a difference of 20 above the value, which may
    // earn a commission of its own.
    const auto restante = [](const TTitulo& titulo, TMoeda valor = 60) {
        BaixaTitulo(titulo, HojeDoTeste, valor);
        const TTitulo pago = Guardado(titulo.Recno);
        LancaDiferenca(pago.Recno, LancamentoDaDiferenca(TTipoTitulo::Receber, pago,
                                                         {.Tipo = TTipoTitulo::Receber, .Vencimento = HojeDoTeste}));
        return LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = {"id_origem=? and vinculo='S'", titulo.Identidade}})
            .at(0);
    };
    const TTitulo comissionado = Lanca({.Documento = "NF1"}), outro = Lanca({.Documento = "NF2"});
    EXPECT_EQ(Comissiona(comissionado), "");
    const TTitulo resto = restante(comissionado), mais = Lanca({.Documento = "NF3"});
    EXPECT_EQ(Comissiona(mais), "");
    EXPECT_EQ(Comissiona(restante(mais, 120)), "") << "money that the title had not asked for";
    EXPECT_TRUE(Comissiona(resto).contains("já existe comissão para JOSE"));
    EXPECT_EQ(Comissiona(restante(outro)), "");
    EXPECT_TRUE(Comissiona(outro).contains("já existe comissão para JOSE"));

    const TTitulo renegociado = Lanca({.Documento = "1/3"});
    EXPECT_EQ(Comissiona(renegociado), "");
    EXPECT_TRUE(Comissiona(ParcelaDe(renegociado)).contains("já existe comissão para JOSE"));
    EXPECT_EQ(Comissiona(Lanca({.Cliente = "BETA", .Documento = "1/3"})), "") << "another title of the same document";

    const TTitulo parcela = ParcelaDe(resto);
    EXPECT_TRUE(Comissiona(parcela).contains("já existe comissão para JOSE"));
    const TTitulo pagoEmParte = Lanca({.Documento = "NF5"});
    EXPECT_EQ(Comissiona(ParcelaDe(restante(pagoEmParte))), "");
    EXPECT_TRUE(Comissiona(pagoEmParte).contains("já existe comissão para JOSE sobre parte deste valor"));
    // Without these rows, the way from an instalment back to its agreement's titles must be found
    // by other means, and both directions must still be refused.
    Sql("delete from bordero");
    EXPECT_TRUE(Comissiona(pagoEmParte).contains("já existe comissão para JOSE sobre parte deste valor"));
    EXPECT_TRUE(Comissiona(parcela).contains("já existe comissão para JOSE")) << "made at another installation";

    const TTitulo livre = Lanca({.Documento = "NF6"});
    // Gives FILIAL an agreement with the same number and ties it to a title that already has a
    // commission. If the company were ignored, livre would be refused because of it.
    Sql({"insert into bordero (id_titulo,empresa,documento) values (?,'FILIAL',?)", comissionado.Identidade,
         ParcelaDe(restante(livre)).Documento});
    EXPECT_EQ(Comissiona(livre), "") << "another company's agreement of the same number";

    const TTitulo passado = Lanca({.Documento = "NF8"}), parcelaPassada = ParcelaDe(restante(passado));
    EXPECT_EQ(Comissiona(parcelaPassada), "");
    // Section counts from zero, so this takes what follows the second dash of the document, and
    // the pattern reaches the instalments whose documents end alike. Their client becomes BETA in
    // both tables, while the original title stays with ACME.
    Sql(
        {"update recpag join bordero using (id_titulo) set recpag.cliente='BETA',bordero.cliente='BETA' where "
         "recpag.documento like ?",
         '%' + parcelaPassada.Documento.section('-', 2)});
    EXPECT_TRUE(Comissiona(passado).contains("já existe comissão para JOSE sobre parte deste valor"))
        << "its instalments were given to another client";

    const TTitulo dela = Lanca({.Documento = "NF7"}), daFilial = ParcelaDe(restante(dela));
    EXPECT_EQ(Comissiona(daFilial), "");
    // There is no condition: each bordero row now names a title of BETA, so the row for this
    // agreement's number points to the wrong client and must not hide the commission on the
    // instalment.
    Sql({"update bordero set id_titulo=?,cliente='BETA/Beta Ltda'", Lanca({.Cliente = "BETA"}).Identidade});
    EXPECT_TRUE(Comissiona(dela).contains("já existe comissão para JOSE sobre parte deste valor"))
        << "made at a branch, while another client's of here got the same number";
}

TEST_F(Comissao, OnAClientsFourthAgreementReadsEachTitleOnce) {
    Lanca({.Documento = "NF1", .ValorPrevisto = 600});
    TTitulo parcela;
    // Each round renegotiates the six instalments of the one before. Going back from the fourth
    // agreement, following a title again each time it is reached would mean 6 * 6 * 6 = 216 visits
    // to the first agreement's instalments, though there are six of them.
    for (int vez = 0; vez < 4; ++vez) {
        const auto titulos = TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste);
        parcela = LancaAcordo({.Cliente = {.Fantasia = "ACME"},
                               .Empresa = "MATRIZ",
                               .Titulos = titulos,
                               .Negociado = 600,
                               .Plano = GeraPlano({600, 0, {}, 6, HojeDoTeste})},
                              HojeDoTeste)
                      .Titulos[0];
    }
    const auto consultas = [] {
        // MySQL counts the SELECT statements of the current session here, so the difference
        // between two readings is what the commission between them cost on this connection.
        return TcDb->Rede.Consulta("show session status like 'Com_select'").Valor(0, 1).Inteiro();
    };
    const qint64 antes = consultas();
    EXPECT_EQ(Comissiona(parcela), "");
    EXPECT_LT(consultas() - antes, 600);
}

TEST_F(Comissao, IsPostedOnceOnASplitWhosePartsAnAgreementTook) {
    const TTitulo um = Lanca({.Documento = "NF1"}), comissionado = Lanca({.Documento = "NF2"});
    EXPECT_EQ(Comissiona(comissionado), "");
    const std::vector<TTitulo> partes = Divide({um, comissionado});
    for (const TTitulo& parte : partes)
        EXPECT_TRUE(Comissiona(ParcelaDe(parte)).contains("já existe comissão para JOSE em parte dos lançamentos"));

    // The route is longer here: agreement, split of its first instalment, then a second agreement
    // on each part.
    const TTitulo renegociado = Lanca({.Documento = "NF5"});
    EXPECT_EQ(Comissiona(renegociado), "");
    for (const TTitulo& parte : Divide({ParcelaDe(renegociado)}))
        EXPECT_TRUE(Comissiona(ParcelaDe(parte)).contains("já existe comissão para JOSE")) << "of a second agreement";

    const TTitulo tres = Lanca({.Documento = "NF3"}), quatro = Lanca({.Documento = "NF4"});
    EXPECT_EQ(Comissiona(ParcelaDe(Divide({tres, quatro})[0])), "");
    EXPECT_TRUE(Comissiona(quatro).contains("já existe comissão para JOSE sobre parte deste valor"));

    // The split was of what remained of a title, which goes with the last of its parts.
    for (const bool antes : {true, false}) {
        // When antes is true, the commission on the paid title must block the last instalment.
        // When it is false, the instalment is accepted, and that very commission is what the last
        // line is refused for. In both rounds 40 of 100 is paid, and the remaining 60 is split
        // into halves of 30 that each go into an agreement.
        const TTitulo pago = Lanca({.Documento = antes ? "NF6" : "NF7"});
        if (antes) EXPECT_EQ(Comissiona(pago), "");
        BaixaTitulo(pago, HojeDoTeste, 40);
        TTitulo parcela;
        for (const TTitulo& parte :
             Divide({Lanca({.ValorPrevisto = 60, .NovoVinculo = {TParentesco::Saldo, pago.Identidade}})}))
            parcela = ParcelaDe(parte);
        EXPECT_EQ(Comissiona(parcela).contains("já existe comissão para JOSE"), antes);
        EXPECT_TRUE(Comissiona(pago).contains("já existe comissão para JOSE"));
    }
}

TEST_F(Comissao, IsPostedOnceOnAnActivityThatIsBilledAgain) {
    // Bills the activity AT-1 under a given instalment number and records the link in fatotitulo,
    // which is what ties the separate titles together.
    const auto cobra = [](int parcela) {
        const TTitulo titulo = Lanca({.Documento = DocumentoDaPrestacao("AT-1", parcela)});
        Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'B',0,'AT-1')", titulo.Identidade});
        return titulo;
    };
    // Both must exist before the deletion. The third title is billed after it and inherits the
    // deleted one's commission; the second was already there and does not.
    const TTitulo comissionado = cobra(1), outro = cobra(2);
    EXPECT_EQ(Comissiona(comissionado), "");
    TTransacaoDeTitulos transacao;
    ExcluiFamilia(transacao, {comissionado.Identidade});
    transacao.Confirma();
    EXPECT_TRUE(Comissiona(cobra(3)).contains("já existe comissão para JOSE"));
    EXPECT_EQ(Comissiona(outro), "") << "it was billed beside the deleted one, not in its place";
}

TEST_F(Comissao, IsNoShareOfATitleWhoseValueOrCompanyWasCorrectedMeanwhile) {
    Lanca({.Documento = "NF1", .ValorPrevisto = 1000});
    for (const TSql& correcao : {TSql("valorprevisto=100"), TSql("empresa='FILIAL'")}) {
        robo.Janela<TFrmCprLancarComissao>([&](TFrmCprLancarComissao& form) {
                form.CbVendedor->DefineTexto("JOSE");
                Preenche(form.Percentual, "10\n");
                // The correction arrives after the percentage was worked out. In the first round
                // 10% of 1000 gave 100, which would be the whole of a title now worth 100. The
                // check that just type 2 exists shows that nothing was posted.
                Sql({"update recpag set ? where recno>0", correcao});
                Clica(form, "Siga");
                form.reject();
            })
            .Ok("foi alterado ou excluído em outra estação")
            .Sim();
        Clica(Abre(), "Comissão");
        EXPECT_EQ(ColunasDosTitulos("tipo"), QStringList{"2"});
    }
}

/// Told that a colleague has settled it, the clerk posts the commission after all.
TEST_F(Comissao, OnATitleSettledMeanwhileIsNotPostedForTheNextClientsSale) {
    const TTitulo pago = Lanca({.Documento = "NF1"});
    // Due a day later, so that NF1 is the first in the list and NF2 is the one the selection could
    // slip to once NF1 is settled.
    Lanca({.Documento = "NF2", .DataVencimento = HojeDoTeste + 1});
    TCprContas& contas = AbreNoPrimeiro();
    robo.Janela<TFrmCprLancarComissao>([&](TFrmCprLancarComissao& form) {
            form.CbVendedor->DefineTexto("JOSE");
            Preenche(form.Percentual, "10\n");
            BaixaTitulo(pago, HojeDoTeste, 100);
            Clica(form, "Siga");
            form.reject();
        })
        .Ok("já foi pago em outra estação")
        .Sim();
    Clica(contas, "Comissão");
    // Lets pending events run first, since a delayed refresh could still move the selection.
    QCoreApplication::processEvents();
    EXPECT_EQ(contas.TituloAtual().Documento, "NF1");
}

/// Or nothing would name it when the value of that title is corrected.
TEST_F(Comissao, KnowsATitleThatAnotherModuleHasJustWritten) {
    Lanca({.Documento = "NF1"});
    Sql("update recpag set id_titulo=null where recno>0");
    robo.Janela<TFrmCprLancarComissao>([](TFrmCprLancarComissao& form) {
            form.CbVendedor->DefineTexto("JOSE");
            Preenche(form.Percentual, "10");
            Clica(form, "Siga");
        })
        .Nao("Comissão efetivada");
    Clica(Abre(), "Comissão");
    // In SQL a comparison with null matches nothing, so finding JOSE here also proves that the
    // title was given an identity before the commission was linked to it.
    EXPECT_EQ(ColunasDosTitulos("cliente", "id_origem=(select id_titulo from recpag where tipo='2')"),
              QStringList("JOSE"));
}

TEST_F(Comissao, LeftOpenOvernightItsWindowProposesTheNewDay) {
    Lanca({.Documento = "NF1"});
    robo.Janela<TFrmCprLancarComissao>([](TFrmCprLancarComissao& form) {
            form.CbVendedor->DefineTexto("JOSE");
            Preenche(form.Percentual, "10\n");
            // The day changes after the form is filled in. The first click posts nothing, warns
            // that the dates were of 15/03/2024 and moves them to the 16th; the second click posts
            // with the new dates.
            FixaRelogio(HojeDoTeste + 1);
            Clica(form, "Siga");
            EXPECT_EQ(form.DtVencimento->Texto(), "16/03/2024");
            Clica(form, "Siga");
        })
        .Ok("eram de 15/03/2024")
        .Nao("Comissão efetivada");
    Clica(Abre(), "Comissão");
    EXPECT_EQ(ColunasDosTitulos("datadocumento,datapagamento", "tipo=6"), QStringList{"16/03/2024|16/03/2024"});
}

TEST_F(Comissao, IsNamedWhenThePaymentThatItIsForIsTakenBack) {
    const TTitulo titulo =
        Lanca({.Tipo = TTipoTitulo::Recebido, .Documento = "NF1", .DataPagamento = HojeDoTeste, .ValorReal = 100});
    EXPECT_EQ(Comissiona(titulo), "");
    TCprContas& form = Abre(TTipoTitulo::Recebido);
    form.RecPag()["datapagamento"].Digita("");
    // Nao gives up the saving, and the pending edit is then cancelled so that it does not stay
    // open in the form.
    robo.Nao("não é desfeito:\n[NF1] de JOSE, R$ 10,00, foi quitado em 15/03/2024");
    Clica(form, "Salvar");
    form.RecPag().Cancela();
}

TEST_F(Comissao, IsNamedWhenItsTitleTurnsOutToBeWorthLessOrIsGivenUp) {
    EXPECT_EQ(Comissiona(Lanca({.Documento = "NF1", .ValorPrevisto = 1000})), "");
    TCprContas& form = Abre();
    form.RecPag()["valorprevisto"].Digita("100");
    robo.Nao("de R$ 1.000,00 a R$ 100,00, e a comissão lançada sobre ele fica como está:\n[NF1] de JOSE, R$ 100,00");
    Clica(form, "Salvar");
    // The edited value has to be dropped before the next step, so that Perdido acts on the title
    // as stored, still worth 1000.
    form.RecPag().Cancela();
    robo.Nao("A comissão lançada sobre ele fica como está:\n[NF1] de JOSE");
    Clica(form, "Perdido");
}

TEST_F(Comissao, IsNotPostedUnderANameChangedMeanwhile) {
    TTitulo comissao = NovaComissao(Lanca({.Documento = "NF1"}), HojeDoTeste);
    comissao.Cliente = "JOSE";
    comissao.ValorPrevisto = 10;
    Sql("update vendedor set nome='JOSE LIMA' where nome='JOSE'");
    // The commission was prepared with names that were valid then. Each step renames one thing and
    // corrects the previous one, so the first failure is due to the seller and the second to the
    // account. The final call must not throw, which shows that nothing else was wrong.
    EXPECT_THROW(LancaComissao(comissao, 100, HojeDoTeste), TErro);

    comissao.Cliente = "JOSE LIMA";
    // One statement renames the account and the setting that names it, so the two stay in
    // agreement and the prepared commission alone holds the old name.
    Sql("update conta,configferrolimbado set clienteconta='COFRE',comissaoconta='COFRE' where clienteconta='CAIXA'");
    EXPECT_THROW(LancaComissao(comissao, 100, HojeDoTeste), TErro);

    comissao.ClienteConta = "COFRE";
    LancaComissao(comissao, 100, HojeDoTeste);
}

}  // namespace
}  // namespace torvic
