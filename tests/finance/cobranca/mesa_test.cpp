/*
 * Exercises the collection desk against a database: the reading and filtering of overdue clients,
 * the contacts kept about them, the printed lists and the form that ties these together. Tests of
 * the rules go through LeDevedores and FiltraDevedores, condensed by Resumo into one line per
 * client; tests of the form open it, send it keys and clicks, and read its grids or the tables
 * back. The fixture fills in three debtors before each test, and many tests then change a row by
 * SQL behind an open form, as a colleague would. Dialogs are answered by a TRobo, whose answers
 * are queued before the key that brings them up. Dates count from HojeDoTeste, which is
 * 15/03/2024.
 */
#include <gmock/gmock.h>

#include <QScrollBar>
#include <QTest>

#include "common/clientes/clientes.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "db/relogio.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/acordo.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/contatos.h"
#include "finance/cobranca/form_contato.h"
#include "finance/cobranca/listagem.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "reports/relatorio.h"
#include "reports/visor/visores.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/gestos_grade.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The due date is counted back from the day of the test: 10 gives a title ten days overdue, and 0
// one that is due today and so not overdue yet. The result is the recno, by which a test can
// change just that title.
qint64 Vencido(const QString& cliente, const QString& documento, int dias, TMoeda valor,
               const QString& empresa = "MATRIZ") {
    return InsereTitulo({.Tipo = TTipoTitulo::Receber,
                         .Empresa = empresa,
                         .Cliente = cliente,
                         .Documento = documento,
                         .DataVencimento = HojeDoTeste - dias,
                         .ValorPrevisto = valor,
                         .FormaPagamento = "BOLETO"});
}

// Reads the tables directly, so that a test checks what was stored and not what the form shows of
// it.
QStringList Textos(const TSql& sql) {
    return TcDb->Rede.Consulta(sql).Textos();
}

/// JOÃO has rates of his own and five days of grace; HELENA pays the firm's; ZECA is not registered.
class MesaDeCobranca : public TTesteComUsuario {
protected:
    // The firm's rates are a fine of 2% and interest of 0.033% a day. FILIAL is inserted before
    // the visible companies are put together, since J2 belongs to it and would otherwise be left
    // out of the totals.
    MesaDeCobranca() {
        Configuracoes.MultaAtraso = 2;
        Configuracoes.JurosMora = 0.033;
        TcDb->Rede.Executa("insert into empresa (descricao,ativo) values ('FILIAL','S')");
        MontaEmpresasVisiveis();
        // The blank mask in cgc stands beside a filled-in cpf, and the two telephones are written
        // differently, one with punctuation and one in digits alone.
        TcDb->Rede.Executa(
            "insert into cliente (id_cliente,fantasia,nome,cpf,cgc,multa,juros,diasjuros,fonecobranca,celular,email) "
            "values (7,'JOÃO','JOÃO DA CONCEIÇÃO','529.982.247-25','  .   .   /',10,1,5,'(71) 982-1234',"
            "'71999887766','joao@exemplo.com.br')");
        // The delays are chosen around the rules: J2, with 4 days, falls within JOÃO's grace of
        // five, and J1, with 6, falls outside it.
        Vencido("HELENA", "H1", 10, 100);
        Vencido("JOÃO", "J2", 4, 50, "FILIAL");
        // Written without accent or capitals, and yet it must be added to J2 in a single row for
        // JOÃO: 50 + 200 = 250.
        j1_ = Vencido("joao", "J1", 6, 200);
        Vencido("ZECA", "Z1", 100, 30);
        // Both handlers note the request instead of opening a window, so that a test can compare
        // what was asked for, and in what order. A title is noted as "type|recno|".
        Navegacao.AbrirDocumentoVinculado = [this](const TAberturaDocumento& pedido) {
            aberturas_ << pedido.Tipo + "|" + pedido.Documento + "|";
        };
        // Noted as "Contas|how many types were asked for|code of the selected type".
        Navegacao.AbrirContas = [this](const TAberturaContas& pedido) {
            aberturas_ << QString("Contas|%1|").arg(pedido.Tipos.size()) + CodigoDoTipo(pedido.TipoSelecionado);
        };
    }
    // The forms go while the fixture still exists, because the handlers above hold a pointer to
    // it.
    ~MesaDeCobranca() override {
        for (TForm* form : FormsAbertos()) form->close();
        // Deletions put off with deleteLater are not carried out by close() itself. Sending them
        // here keeps a form of one test from living on into the next.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    // With the desk already open, a second call gives the same form, which is read again.
    static TCobranca& Abre() {
        AbreCobranca();
        return *FormAberto<TCobranca>();
    }

    /// "name|titles|value|corrected" for each client.
    static QStringList Resumo(const TFiltroDevedores& filtro = {}) {
        // Each TDivida refers to its client by pointer, so the list that was read is kept in a
        // local for as long as the debts are in use.
        const std::vector<TDevedor> devedores = LeDevedores(HojeDoTeste);
        QStringList linhas;
        for (const TDivida& divida : FiltraDevedores(devedores, filtro)) {
            linhas << QStringList{divida.Devedor->Ficha.Fantasia, QString::number(divida.Total.Titulos),
                                  Texto(divida.Total.Valor), Texto(divida.Total.Corrigido)}
                          .join('|');
        }
        return linhas;
    }

    // Books a return at 9:00, dias days from today; a negative number gives one that was missed.
    // The result identifies the contact for ConcluiContato.
    static qint64 Retorno(const TFichaDevedor& cliente, int dias, const QString& empresa = "MATRIZ") {
        return IncluiContato(cliente,
                             {.Empresa = empresa, .IdOcorrencia = 7, .Retornar = {HojeDoTeste + dias, {9, 0}}});
    }

    // HELENA: 100 + 2% + 10 × 0.033% = 102.33. JOÃO: J1 gets 10% and 6 × 1%, so 232, and J2 stays
    // at 50 within the grace, together 282. ZECA: 30 + 2% + 100 × 0.033% = 31.59.
    const QString helena_ = "HELENA|1|100|102,33", joao_ = "JOÃO|2|250|282", zeca_ = "ZECA|1|30|31,59";
    // Only the name and the id, which is enough to file a contact and to find it again.
    const TFichaDevedor fichaDeJoao_{.Fantasia = "JOÃO", .Id = 7};
    qint64 j1_;
    QStringList aberturas_;
};

TEST_F(MesaDeCobranca, WhoeverHasOnlyWhatsAppCanBeCalled) {
    // Clients come in order of name, so that at(1) is JOÃO, between HELENA and ZECA. The list is
    // read anew on each call, after the update before it.
    const auto telefones = [] { return LeDevedores(HojeDoTeste).at(1).Ficha.Telefones; };
    // While there is another telephone, the WhatsApp number is not listed.
    TcDb->Rede.Executa("update cliente set whatsapp='7199827777' where id_cliente=7");
    EXPECT_THAT(telefones(), ElementsAre("(71) 982-1234", "(71)99988-7766"));
    TcDb->Rede.Executa("update cliente set fonecobranca='',celular='' where id_cliente=7");
    EXPECT_THAT(telefones(), ElementsAre("(71)9982-7777"));
}

TEST_F(MesaDeCobranca, CountsEachOpenOverdueReceivableOnce) {
    // Each change is made to a title of its own, of 1000 and otherwise overdue. If one of them
    // still counted, HELENA would show two titles and 1100. The date 2024-03-15 is the limit: due
    // today is not overdue.
    for (const TSql& mudanca :
         std::vector<TSql>{"tipo='1'", "tipo='4'", "tipo='8'", "valorreal=1", "datapagamento='2024-03-01'",
                           "datavencimento='2024-03-15'", "datavencimento=null", "datavencimento='0000-00-00'",
                           "empresa='ALHEIA'", "tipolancamento='DISTRIBUIDO',documentoauxiliar='RTA-1'"}) {
        // A TSql takes the place of its ? as a piece of the statement, here the whole assignment,
        // while the recno goes in as a value.
        TcDb->Rede.Executa({"update recpag set ? where recno=?", mudanca, Vencido("HELENA", "X", 3, 1000)});
    }
    // The opposite cases, which must go on counting: another type with no tipolancamento, and
    // DISTRIBUIDOR, which differs from the excluded DISTRIBUIDO by one letter.
    TcDb->Rede.Executa("update recpag set tipo='B',tipolancamento=null where documento='H1'");
    TcDb->Rede.Executa("update recpag set tipolancamento='DISTRIBUIDOR',documentoauxiliar='RT-1' where documento='Z1'");
    // A second registration of the same name must neither double JOÃO's titles nor bring in its
    // fine of 50%.
    TcDb->Rede.Executa("insert into cliente (id_cliente,fantasia,multa) values (8,'JOÃO',50)");
    EXPECT_THAT(Resumo(), ElementsAre(helena_, joao_, zeca_));
}

TEST_F(MesaDeCobranca, AsksWhatTheClientDeskAsks) {
    Vencido("RITA", "R1", 10, 100);
    TcDb->Rede.Executa("insert into cliente (fantasia) values ('RITA')");
    // At 100 and ten days late, -1 means no charge, while an interest of 0 falls back on the
    // firm's: 100 + 5 + 0.33 = 105.33. A grace of 10 no longer covers the tenth day, but one of 11
    // does. The updates add up, so the fine of 5 still holds in the last two cases.
    const std::pair<TSql, QString> casos[] = {{"multa=-1,juros=-1", "100"},
                                              {"multa=5,juros=0", "105,33"},
                                              {"diasjuros=10", "105,33"},
                                              {"diasjuros=11", "100"}};
    for (const auto& [taxas, corrigido] : casos) {
        TcDb->Rede.Executa({"update cliente set ? where fantasia='RITA'", taxas});
        EXPECT_THAT(Resumo({.Texto = "RITA"}), ElementsAre("RITA|1|100|" + corrigido)) << taxas;
        // The client desk must arrive at the same sum by its own function, so a change to the
        // calculation has to hold for both.
        EXPECT_EQ(Texto(SaldoDevedorCliente("RITA", {}, HojeDoTeste).TotalJuros), corrigido) << taxas;
    }

    // Of a card that did not pay, the client owes the fee too, as an agreement has it.
    TcDb->Rede.Executa("update recpag set valorprevisto=97,valorcomtaxa=100 where cliente='RITA'");
    // The value is the 100 with the fee, not the 97. The grace of 11 days left by the last case
    // keeps charges out of it.
    EXPECT_THAT(Resumo({.Texto = "RITA"}), ElementsAre(QString("RITA|1|100|100")));

    // Each title is rounded, as in an agreement.
    TcDb->Rede.Executa("update cliente set multa=5,juros=0,diasjuros=0 where fantasia='RITA'");
    // 33.33 with 5.33% is 35.1065, rounded to 35.11, and twice that is 70.22. Rounding only the
    // sum would give 70.21.
    TcDb->Rede.Executa("update recpag set valorprevisto=33.33,valorcomtaxa=null where cliente='RITA'");
    Vencido("RITA", "R2", 10, 33.33_rs);
    EXPECT_THAT(Resumo({.Texto = "RITA"}), ElementsAre(QString("RITA|2|66,66|70,22")));
}

TEST_F(MesaDeCobranca, AsksEachBranchesClientOfOneNameForHisOwnTitles) {
    // The same name in FILIAL, with another CPF and no charges. From here on J1 belongs to client
    // 7 and J2 to client 8, whose 50 stays 50.
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente,fantasia,empresa,cpf,multa,juros,email) values "
        "(8,'JOÃO','FILIAL','111.444.777-35',-1,-1,'outro@exemplo.com.br')");
    const QString daMatriz = "JOÃO|1|200|232", daFilial = "JOÃO|1|50|50";
    EXPECT_THAT(Resumo({.Texto = "JOAO"}), ElementsAre(daMatriz, daFilial));
    EXPECT_THAT(Resumo({.Texto = "11144477735"}), ElementsAre(daFilial));
    EXPECT_EQ(Resumo({.Texto = "JOAO", .Empresa = "FILIAL"}).first(), daFilial);

    const std::vector<TDevedor> lidos = LeDevedores(HojeDoTeste), relidos = LeDevedores(HojeDoTeste);
    // ComoEstao finds the same debts in a later reading. With two clients of one name, matching by
    // name alone could give the second the data of the first, hence the checks on both e-mails.
    const std::vector<TDivida> dividas = ComoEstao(FiltraDevedores(lidos, {.Texto = "JOAO"}), relidos);
    ASSERT_EQ(dividas.size(), 2u);
    EXPECT_EQ(dividas[0].Devedor->Ficha.Email, "joao@exemplo.com.br");
    EXPECT_EQ(dividas[1].Devedor->Ficha.Email, "outro@exemplo.com.br");
    EXPECT_EQ(Texto(dividas[1].Total.Valor), "50");

    const TFichaDevedor joaoDaMatriz = dividas[0].Devedor->Ficha, joaoDaFilial = dividas[1].Devedor->Ficha;
    // A contact with one of the two must not make the other appear among the returns, nor show up
    // in his contacts.
    Retorno(joaoDaMatriz, 0);
    EXPECT_THAT(Resumo({.RetornoAte = HojeDoTeste}), ElementsAre(daMatriz));
    EXPECT_EQ(ContatosDoCliente(joaoDaMatriz).Total(), 1);
    EXPECT_TRUE(ContatosDoCliente(joaoDaFilial).Vazio());
    // Once both registrations have the same CPF or the same CNPJ, they share their contacts.
    for (const char* oMesmo : {"cpf='52998224725'", "cgc='11.444.777/0001-61'"}) {
        // Ends with each pass and is not committed, so that the shared number does not carry over
        // into the next case or the checks below.
        const TTransacao desfeita(TcDb->Rede);
        TcDb->Rede.Executa({"update cliente set ? where id_cliente in (7,8)", TSql::DeTextoConfiavel(oMesmo)});
        EXPECT_EQ(ContatosDoCliente(joaoDaFilial).Total(), 1) << "one person, or one firm of two partners: " << oMesmo;
    }
    // With J1 received he owes nothing, but the pending return keeps him in this list, with zeros.
    TcDb->Rede.Executa("update recpag set tipo='4' where documento='J1'");
    EXPECT_THAT(Resumo({.RetornoAte = HojeDoTeste}), ElementsAre(QString("JOÃO|0|0|0")));
    // Two agreements under the same client name, told apart by the company alone.
    TcDb->Rede.Executa(
        "insert into bordero (empresa,cliente,documento) values ('MATRIZ','JOÃO','CO-01/01-00000001'),"
        "('FILIAL','JOÃO','CO-01/01-00000002')");
    const auto acordos = [](const TFichaDevedor& cliente) {
        const TResultado parcelas = ParcelasDoCliente(cliente);
        return parcelas.Textos(parcelas.IndiceDe("documento"));
    };
    EXPECT_THAT(acordos(joaoDaMatriz), ElementsAre("CO-01/01-00000001"));
    EXPECT_THAT(acordos(joaoDaFilial), ElementsAre("CO-01/01-00000002"));
    TcDb->Rede.Executa("update recpag set tipo='4' where empresa='FILIAL'");
    EXPECT_EQ(CredoraDe(joaoDaFilial), "FILIAL") << "what the other one owes is not his to renegotiate";
}

TEST_F(MesaDeCobranca, HidesTheTitlesAndContactsOfOtherCompanies) {
    // Both the pending contact and the one in the history belong to FILIAL, which ANA cannot see
    // after the next lines.
    Retorno(fichaDeJoao_, 0, "FILIAL");
    TcDb->Rede.Executa("insert into ocorreuhst (id_cliente,cliente,empresa) values (7,'JOÃO','FILIAL')");
    // MATRIZ is granted twice on purpose: a repeated permission must not double titles or totals.
    // J2 drops out, and JOÃO is left with J1: 200, corrected to 232.
    TcDb->Rede.Executa("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ'),('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    EXPECT_THAT(Resumo(), ElementsAre(helena_, QString("JOÃO|1|200|232"), zeca_));
    EXPECT_TRUE(ContatosDoCliente(fichaDeJoao_).Vazio());
    EXPECT_THAT(Resumo({.RetornoAte = HojeDoTeste}), IsEmpty());
}

TEST_F(MesaDeCobranca, HidesAnotherSellersClientThoughACallIsPending) {
    TcDb->Rede.Executa("insert into cliente (fantasia,vendedor,cpf) values ('RITA','RUI LIMA','529.982.247-25')");
    Retorno({.Fantasia = "RITA"}, 0);
    // Without this right, a client registered to another seller shows only if something else gives
    // access: a contact made by the user herself, or a title of a company that she sees.
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_THAT(Resumo({.Texto = "RITA"}), ElementsAre("RITA|0|0|0")) << "she made the call herself";
    // Now the call is someone else's too, and nothing is left that would let her see RITA.
    TcDb->Rede.Executa("update ocorreu set operador='RUI'");
    EXPECT_THAT(Resumo({.Texto = "RITA"}), IsEmpty());
    {
        const TTransacao desfeita(TcDb->Rede);
        // This RITA has no seller, and the call points to her by id. The id decides, not the name
        // that both share.
        TcDb->Rede.Executa("insert into cliente (id_cliente,fantasia,empresa) values (20,'RITA','FILIAL')");
        TcDb->Rede.Executa("update ocorreu set id_cliente=20");
        EXPECT_THAT(Resumo({.Texto = "RITA"}), ElementsAre("RITA|0|0|0")) << "the call was to the branch's client";
    }

    Vencido("RITA", "R1", 1, 10);
    EXPECT_THAT(Resumo({.Texto = "RITA"}), testing::SizeIs(1)) << "the title is of a company that she sees";
    // RITA comes third, between JOÃO and ZECA. The CPF was registered above, yet it stays blank:
    // access through a title does not extend to the client's data.
    EXPECT_EQ(LeDevedores(HojeDoTeste).at(2).Ficha.CpfCnpj, "") << "not the registry";
}

TEST_F(MesaDeCobranca, FiltersAndOrders) {
    // Filed under an old name, so it can reach JOÃO by the id alone. These calls stand before the
    // using enum, whose Retorno hides the fixture's function from there on.
    Retorno({.Fantasia = "NOME ANTIGO", .Id = 7}, 0);
    Retorno(fichaDeJoao_, 5);
    Retorno({.Fantasia = "ZECA"}, 1);
    using enum TOrdemDevedores;
    // The text is sought without regard to accents, capitals, apostrophes or the order of words,
    // in names, CPF and title numbers, and % is an ordinary character. The minimum delay is
    // inclusive, so HELENA's 10 days pass. By return, today's comes first, then tomorrow's, and
    // those without one come last.
    const std::pair<TFiltroDevedores, QStringList> casos[] = {
        {{.Texto = " conceicao joao"}, {joao_}},
        {{.Texto = "d'a conceic'ao"}, {joao_}},
        {{.Texto = "52998224725"}, {joao_}},
        {{.Texto = "529.982"}, {joao_}},
        {{.Texto = "j2"}, {joao_}},
        // Enter would open J1.
        {{.Texto = "j2", .AtrasoMinimo = 5}, {}},
        {{.Texto = "%"}, {}},
        {{.Empresa = "Filial"}, {"JOÃO|1|50|50"}},
        // Another one with that name within his own would be taken for her.
        {{.Texto = "helena", .Empresa = "Filial"}, {"HELENA|0|0|0"}},
        {{.AtrasoMinimo = 10}, {helena_, zeca_}},
        {{.RetornoAte = HojeDoTeste}, {joao_}},
        {{.Ordem = MaiorValor}, {joao_, helena_, zeca_}},
        {{.Ordem = MaiorAtraso}, {zeca_, helena_, joao_}},
        {{.Ordem = TOrdemDevedores::Retorno}, {joao_, zeca_, helena_}},
    };
    for (const auto& [filtro, esperado] : casos)
        EXPECT_EQ(Resumo(filtro), esperado) << filtro.Descricao().toStdString();

    // As an imported list has it.
    TcDb->Rede.Executa("update cliente set cpf='52998224725' where id_cliente=7");
    // Punctuation is disregarded on both sides, in what is stored as in what is typed.
    EXPECT_THAT(Resumo({.Texto = "529.982.247-25"}), ElementsAre(joao_));
}

TEST_F(MesaDeCobranca, ASearchGoesToTheClientWhoseNameItIsOrBegins) {
    // Now JOÃO answers to "zeca" as well, through his full name, and would come first in
    // alphabetical order.
    TcDb->Rede.Executa("update cliente set nome='JOÃO E ZECA LTDA' where fantasia='JOÃO'");
    TCobranca& mesa = Abre();
    // The next name takes the place of one that nobody has.
    Digita(mesa, "ninguem\nzeca");
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("ZECA", "JOÃO"));
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "documento"), ElementsAre("Z1"));

    // With his oldest title, whichever was chosen before.
    Tecla(mesa, Qt::Key_F3);
    // Enter goes from the search to the titles, and Down leaves the second of them, J2, chosen.
    // Coming back to JOÃO by way of HELENA must not restore that choice.
    Digita(mesa, "joao\n");
    Tecla(mesa, Qt::Key_Down);
    Digita(mesa, "helena");
    Tecla(mesa, Qt::Key_F3);
    Digita(mesa, "joao");
    EXPECT_EQ(mesa.Devedor->TituloEscolhido()->Documento, "J1");

    // By value ZECA FILHO's 5000 would come before ZECA's 30, but the exact name goes ahead of the
    // order asked for.
    Vencido("ZECA FILHO", "F1", 10, 5000);
    EXPECT_EQ(Resumo({.Texto = "zeca", .Ordem = TOrdemDevedores::MaiorValor}).first(), zeca_);
}

TEST_F(MesaDeCobranca, ANameTypedAfterAFilterIsSought) {
    TCobranca& mesa = Abre();
    // Digits stay in the delay field, while letters go on to the search, with or without an Enter
    // between them. From the check box, too, the first letter must not be lost.
    for (const auto& [filtro, teclas] : {std::pair<QWidget*, QString>{mesa.AtrasoMinimo, "5zeca"},
                                         {mesa.AtrasoMinimo, "5\nzeca"},
                                         {mesa.RetornosDeHoje, "zeca"}}) {
        Foco(filtro);
        Digita(mesa, teclas);
        EXPECT_EQ(mesa.Busca->Texto(), "zeca");
        // Clears the search, so that the next case does not add to this one's text.
        Tecla(mesa, Qt::Key_Escape);
    }
    Foco(mesa.Empresa);
    mesa.Empresa->showPopup();
    // F picks FILIAL in the open list and Enter accepts it. With that company chosen, JOÃO is left
    // with J2.
    for (const Qt::Key tecla : {Qt::Key_F, Qt::Key_Return}) QTest::keyClick(mesa.Empresa->view(), tecla);
    Digita(mesa, "joao");
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "documento"), ElementsAre("J2"));
}

TEST_F(MesaDeCobranca, AClientWithNothingOverdueIsNotTakenForOneWhoseNameHasHis) {
    // LENA owes nothing, and her name is contained in HELENA.
    TcDb->Rede.Executa("insert into cliente (id_cliente,fantasia) values (8,'LENA')");
    TCobranca& mesa = Abre();
    TRobo robo;
    robo.Ok("não tem mais títulos vencidos");
    // The second Enter would open a title. It must say that LENA has none instead of opening H1.
    Digita(mesa, "lena\n\n");
    EXPECT_THAT(aberturas_, IsEmpty()) << "HELENA's";
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("LENA", "HELENA"));
}

TEST_F(MesaDeCobranca, ASearchByNumberOpensThatTitle) {
    // Gives Z1 a number that is also the beginning of JOÃO's CPF, so that the search has to prefer
    // the title.
    TcDb->Rede.Executa("update recpag set numerodocumento='529' where documento='Z1'");
    TCobranca& mesa = Abre();
    // The oldest title of J2's client is J1, and 529 is also in JOÃO's CPF.
    Protege([&] {
        // The choice of J2 must not depend on the contacts having been read.
        TConexao::Desistiu = true;
        Digita(mesa, "j2");
    });
    EXPECT_EQ(mesa.Devedor->Titulos["documento"].Texto(), "J2") << "nobody waited for his contacts";
    // The first Enter goes to the titles and the second opens the one that is chosen.
    for (const char* numero : {"j2", "529"}) {
        Tecla(mesa, Qt::Key_F3);
        Digita(mesa, QString(numero) + "\n\n");
    }
    // Ordered by document, J2 comes before Z1, the same order in which the loop opened them.
    const QStringList recnos = Textos("select recno from recpag where documento in ('J2','Z1') order by documento");
    EXPECT_THAT(aberturas_, ElementsAre("Financeiro|" + recnos[0] + "|", "Financeiro|" + recnos[1] + "|"));

    // Nor J1 in place of J2, which a colleague has received since, though that number is in JOÃO's CPF, too.
    TcDb->Rede.Executa("update recpag set numerodocumento='982' where documento='J2'");
    // The desk has to know J2 by its new number before it is received, or the search would not
    // lead to it at all.
    Tecla(mesa, Qt::Key_F5);
    TcDb->Rede.Executa("update recpag set tipo='4' where documento='J2'");
    Tecla(mesa, Qt::Key_F3);
    Digita(mesa, "982");
    // Lets what the search left pending run before the Enters, which must then find nothing to
    // open: the count stays at the two from above.
    QCoreApplication::processEvents();
    Digita(mesa, "\n\n");
    EXPECT_EQ(aberturas_.size(), 2);
}

TEST_F(MesaDeCobranca, AContactIsConcludedOnceAndWhollyOrNotAtAll) {
    const qint64 contato = IncluiContato(fichaDeJoao_, {.IdOcorrencia = 4, .Concluido = {HojeDoTeste - 1, {8, 30}}});
    // The trigger makes the removal from ocorreu fail, so that the copy in the history has to be
    // undone with it.
    TcDb->Rede.Executa("create trigger recusa before delete on ocorreu for each row signal sqlstate '45000'");
    EXPECT_THROW((void)ConcluiContato(contato), TErroSql);
    EXPECT_THAT(Textos("select recno from ocorreuhst"), IsEmpty());
    TcDb->Rede.Executa("drop trigger recusa");

    EXPECT_TRUE(ConcluiContato(contato));
    // The contact has left ocorreu, so a second attempt reports false instead of writing it to the
    // history again.
    EXPECT_FALSE(ConcluiContato(contato));
    // The time given on inclusion, yesterday at 8:30, is kept and not replaced by the time of
    // concluding.
    EXPECT_THAT(Textos("select datahoraconcluido from ocorreuhst"), ElementsAre("14/03/2024 08:30:00"));
}

TEST_F(MesaDeCobranca, ACallIsRecordedAndConcludedFromTheKeyboard) {
    TCobranca& mesa = Abre();
    Digita(mesa, "joao\n");
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "dias"), ElementsAre("6", "4"));
    // Chooses J2, from which the contact gets its document and its company, FILIAL.
    Tecla(mesa, Qt::Key_Down);

    TRobo robo;
    robo.Janela<TFormContato>([](TFormContato& form) {
            // Nothing is filled in yet, and saving is refused for want of an occurrence. Each
            // refusal leaves the form open with what was typed.
            Tecla(form, Qt::ALT | Qt::Key_G);
            Digita(form, "devedor pede\n");
            Digita(form, "Só após o salário\nLigar cedo");
            Preenche(form.Contato, "maria");
            // Yesterday at 10:00, refused as past.
            Preenche(form.Momento, "14032024100000");
            Tecla(form, Qt::ALT | Qt::Key_G);
            // The year 2072 is not refused but asked about. The answer no leaves the field to be
            // corrected.
            Preenche(form.Momento, "20032072143000");
            Tecla(form, Qt::ALT | Qt::Key_G);
            Preenche(form.Momento, "20032024143000");
            SalvaPng(form, "cobranca_contato");
            Digita(form, "\n\n");
        })
        .Ok("escolha uma ocorrência")
        .Ok("já passou")
        .Nao("O Ano da data do retorno");
    Tecla(mesa, Qt::Key_Insert);
    // concat_ws skips nulls: while the contact is pending, the text ends at the return, and once
    // it is concluded, the last date is added. The moments of contact and conclusion are cut to
    // the day, as the time of the run is not under test.
    const TSql colunas =
        "concat_ws('|',empresa,cliente,id_cliente,ocorrencia,id_ocorrencia,operador,id_vendedor,documento,contato,"
        "date(datahoracontato),datahoraretornar,date(datahoraconcluido))";
    const QString gravado = "FILIAL|JOÃO|7|DEVEDOR PEDE PRAZO|7|ANA|3|J2|MARIA|2024-03-15|2024-03-20 14:30:00";
    EXPECT_THAT(Textos({"select ? from ocorreu", colunas}), ElementsAre(gravado));
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "retorno"), ElementsAre("20/03 14:30"));

    // The first press concludes the contact. The second finds none pending, and says so.
    robo.Sim("conclui o contato").Ok("ainda não esteja no histórico");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    EXPECT_THAT(Textos("select recno from ocorreu"), IsEmpty());
    EXPECT_THAT(Textos({"select ? from ocorreuhst", colunas}), ElementsAre(QString(gravado + "|2024-03-15")));
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "retorno"), ElementsAre(""));
    // The note stays readable after its contact has moved to the history, line break included.
    EXPECT_EQ(mesa.Devedor->Observacao->Texto(), QString("Só após o salário\nLigar cedo"));
}

TEST_F(MesaDeCobranca, ACallIsKeptThoughItsCompanyWasRenamedWhileTheDeskWasOpen) {
    TCobranca mesa;
    mesa.EditarCobranca("JOÃO");
    // Both tables are renamed, while the open form still holds MATRIZ in what it read.
    for (const TSql& renome : {TSql("update empresa set descricao='CENTRO' where descricao='MATRIZ'"),
                               TSql("update recpag set empresa='CENTRO' where empresa='MATRIZ'")})
        TcDb->Rede.Executa(renome);
    // From here on CENTRO is a visible company and MATRIZ no longer exists. A contact filed under
    // the old name would be hidden.
    AtualizaAlcance();
    TRobo robo;
    robo.Janela("Registro de contato", [](QWidget& contato) {
        Digita(contato, "MARIA\ntítulo pago\n");
        Tecla(contato, Qt::ALT | Qt::Key_G);
    });
    Tecla(mesa, Qt::Key_Insert);
    EXPECT_THAT(Textos("select empresa from ocorreu"), ElementsAre("CENTRO"));
    EXPECT_EQ(ContatosDoCliente(fichaDeJoao_).Total(), 1) << "nobody would call him back";
    // The agreement must open as well, although the form was read under the old name.
    robo.Janela("Parcelamento", [](QWidget& acordo) { acordo.close(); });
    Clica(mesa, "Parcelamento");
}

/// The record keeps its client from being deleted, by the name that it bears.
TEST_F(MesaDeCobranca, ACallIsFiledUnderTheNameThatItsClientGotWhileTheDeskWasOpen) {
    TcDb->Rede.Executa("update cliente set fantasia='ANTÔNIO JOÃO' where id_cliente=7");
    // The record at hand still says JOÃO. The name that is stored has to come from the registry,
    // by the id.
    Retorno(fichaDeJoao_, 1);
    // Goes straight into the history, so that the query below finds one row in each table.
    RegistraConcluidos({{&fichaDeJoao_, "MATRIZ"}}, 7);
    EXPECT_THAT(Textos("select cliente from ocorreu union all select cliente from ocorreuhst"),
                ElementsAre("ANTÔNIO JOÃO", "ANTÔNIO JOÃO"));
}

TEST_F(MesaDeCobranca, TheReturnThatIsDueFirstIsTheOneToConclude) {
    // Two returns pending for the same client, today and in five days.
    for (const int dias : {0, 5}) Retorno(fichaDeJoao_, dias);
    TCobranca& mesa = Abre();
    Digita(mesa, "joao");
    // The agreements are on show, and the first press brings the contacts.
    Tecla(mesa, Qt::CTRL | Qt::Key_Tab);
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    // Created after the first Alt+C, which asks nothing; the confirmation belongs to the second.
    TRobo robo;
    robo.Sim("com [JOÃO], a retornar em 15/03/2024");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    // With today's return concluded, the column moves on to the next one.
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "retorno"), ElementsAre("20/03 09:00"));
    // The next call, and those after a refusal and a sum.
    robo.Ok("ainda não esteja no histórico").Janela("Calculadora", [](QWidget&) {});
    for (const auto& [digitado, cliente, comando] :
         {std::tuple{"zeca", "ZECA", Qt::Key_C}, {"helena", "HELENA", Qt::Key_L}, {"zeca", "ZECA", Qt::Key_U}}) {
        // ZECA has no contact, and Alt+C is refused; Alt+L brings up the calculator. After either,
        // a name that is typed starts a new search instead of adding to the old one.
        Digita(mesa, digitado);
        EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre(cliente));
        Tecla(mesa, Qt::ALT | comando);
    }
}

TEST_F(MesaDeCobranca, AClientWhoseReturnIsConcludedStaysAtHandForTheNextContact) {
    for (const TFichaDevedor& cliente : {TFichaDevedor{.Fantasia = "HELENA"}, fichaDeJoao_}) Retorno(cliente, 0);
    TCobranca& mesa = Abre();
    // Leaves just the clients with a return for today, HELENA and JOÃO.
    Tecla(mesa, Qt::ALT | Qt::Key_H);
    TRobo robo;
    // The second press must not end the next client's.
    robo.Sim("conclui o contato").Ok("ainda não esteja no histórico");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    // HELENA no longer meets the filter, yet she stays chosen until the user moves on.
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "documento"), ElementsAre("H1"));

    Tecla(mesa, Qt::Key_Down);
    // Once JOÃO is chosen, the rereading drops HELENA.
    Tecla(mesa, Qt::Key_F5);
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("JOÃO"));

    // Also back in the whole list, though he owes nothing more.
    TcDb->Rede.Executa("update recpag set tipo='4' where cliente='JOÃO'");
    robo.Sim("conclui o contato");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    Tecla(mesa, Qt::Key_F5);
    // Switches the filter off again. Without titles or returns JOÃO would be in no list, and he is
    // there because he is the one chosen.
    Tecla(mesa, Qt::ALT | Qt::Key_H);
    EXPECT_EQ(mesa.Clientes["cliente"].Texto(), "JOÃO");
}

TEST_F(MesaDeCobranca, AClientWhoPaysAllIsStillAtHandToNoteIt) {
    // Replaces the fixture's handler: opening the title now pays what JOÃO owes, and nothing is
    // noted. An entry in aberturas_ could then come only from AbrirContas.
    Navegacao.AbrirDocumentoVinculado = [](const TAberturaDocumento&) {
        TcDb->Rede.Executa("update recpag set tipo='4',datapagamento='2024-03-15' where cliente='JOÃO'");
    };
    TCobranca& mesa = Abre();
    // Found by the number of the title that is then paid.
    Digita(mesa, "j1\n\n");
    TRobo robo;
    // Realizado would settle the first title of the firm.
    robo.Ok("não tem mais títulos vencidos");
    Digita(mesa, "\n");
    EXPECT_THAT(aberturas_, IsEmpty());
    // Whoever came back with one Esc too many is still on the phone with him.
    Tecla(mesa, Qt::Key_Escape);
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("HELENA", "JOÃO", "ZECA"));
    robo.Janela<TFormContato>([](TFormContato& form) {
        Digita(form, "maria\ntitulo pago\n");
        Tecla(form, Qt::ALT | Qt::Key_G);
    });
    Tecla(mesa, Qt::Key_Insert);
    // With no title left, the document is empty, not null, hence the bar at the end, and the
    // company is MATRIZ.
    EXPECT_THAT(Textos("select concat_ws('|',cliente,empresa,ocorrencia,documento) from ocorreu"),
                ElementsAre("JOÃO|MATRIZ|TÍTULO PAGO|"));
}

TEST_F(MesaDeCobranca, AClientWhoseNameIsCorrectedStaysAtHand) {
    TCobranca& mesa = Abre();
    Tecla(mesa, Qt::Key_Down);
    // The registry and the titles both change, so that the id is the one thing left that links the
    // chosen client to the new name.
    TcDb->Rede.Executa("update cliente set fantasia='ANTÔNIO JOÃO' where id_cliente=7");
    TcDb->Rede.Executa("update recpag set cliente='ANTÔNIO JOÃO' where cliente='JOÃO'");
    Tecla(mesa, Qt::Key_F5);
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "documento"), ElementsAre("J1", "J2"));
}

TEST_F(MesaDeCobranca, TheContactOfAClientWhoHasPaidCanStillBeConcluded) {
    // Bears a name that no client has, so it can belong to JOÃO by the id alone.
    Retorno({.Fantasia = "NOME ANTIGO", .Id = 7}, 0);
    TcDb->Rede.Executa("update recpag set tipo='4' where documento like 'J%'");
    // Without a filter on returns, whoever owes nothing is left out, even with a contact pending.
    EXPECT_THAT(Resumo(), ElementsAre(helena_, zeca_));
    EXPECT_THAT(Resumo({.RetornoAte = HojeDoTeste}), ElementsAre(QString("JOÃO|0|0|0")));

    TCobranca& mesa = Abre();
    Digita(mesa, "joao");
    SalvaPng(mesa, "cobranca_sem_divida");
    TRobo robo;
    robo.Sim("conclui o contato");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    EXPECT_THAT(Textos("select id_cliente from ocorreuhst"), ElementsAre("7"));
    // The contact was all that kept him in reach, and once it is concluded the search no longer
    // finds him.
    EXPECT_THAT(Resumo({.Texto = "joao"}), IsEmpty());
}

TEST_F(MesaDeCobranca, OpensTheAccountsAndCatchesUpOnComingBack) {
    TCobranca& mesa = Abre();
    Tecla(mesa, Qt::Key_Down);
    // Opens J1, the oldest title of the chosen client, which becomes the first entry compared
    // below.
    Digita(mesa, "\n\n");
    TcDb->Rede.Executa("update recpag set tipo='4' where documento in ('H1','J1')");
    // Opens the accounts, and on coming back the desk is read again: H1 and J1 are gone, and what
    // remains is 50 + 31.59 = 81.59.
    Tecla(mesa, Qt::ALT | Qt::Key_P);
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "documento"), ElementsAre("J2"));
    EXPECT_TRUE(TextoDaJanela(mesa).contains("81,59"));

    Digita(mesa, "ninguem");
    EXPECT_TRUE(TextoDaJanela(mesa).contains("Nenhum cliente com este filtro"));
    TRobo robo;
    // Whoever is sought and not found must not get the firm's oldest title.
    robo.Ok("[Novo Contato] não está disponível agora").Ok("[Abrir Título] não está disponível agora");
    // With no client found, a contact and a title are refused, while Alt+R still opens the
    // accounts.
    Tecla(mesa, Qt::Key_Insert);
    Tecla(mesa, Qt::ALT | Qt::Key_T);
    Tecla(mesa, Qt::ALT | Qt::Key_R);
    EXPECT_THAT(aberturas_, ElementsAre(QString("Financeiro|%1|").arg(j1_), "Contas|0|1", "Contas|3|2"));

    Digita(mesa, "joao");
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("JOÃO")) << "the next call";
    // Back to the whole list, which now has JOÃO and ZECA, as HELENA has paid.
    Tecla(mesa, Qt::Key_Escape);
    EXPECT_EQ(mesa.Clientes.Total(), 2);
    TcDb->Rede.Executa("update empresa set descricao='SUL' where descricao='FILIAL'");
    AtualizaAlcance();
    Tecla(mesa, Qt::Key_F5);
    EXPECT_TRUE(ControleDe<TCombo>(mesa, "Empresa")->Itens().contains("SUL")) << "renamed on another workstation";
    // With no title left in the table, the message speaks of no debtors at all and no longer of
    // the filter.
    TcDb->Rede.Executa("delete from recpag");
    mesa.EditarCobranca({});
    EXPECT_TRUE(TextoDaJanela(mesa).contains("Nenhum cliente em débito"));
    SalvaPng(mesa, "cobranca_vazia");
}

TEST_F(MesaDeCobranca, AnOpenDeskCalledUpAgainLeavesOutWhatColleaguesReceived) {
    TCobranca& mesa = Abre();
    TcDb->Rede.Executa("update recpag set tipo='4',datapagamento='2024-03-15' where documento='Z1'");
    // The second opening must return the same form and read it again. The rereading may be queued,
    // hence the processEvents.
    EXPECT_EQ(&Abre(), &mesa);
    QCoreApplication::processEvents();
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("HELENA", "JOÃO"));
}

TEST_F(MesaDeCobranca, WhoeverIsChosenIsAskedOnlyForWhatNoColleagueHasSeenPaid) {
    TCobranca& mesa = Abre();
    // The titles of whoever is chosen are read again a little later, so the grid is waited for
    // instead of compared at once.
    const auto mostra = [&](const char* coluna, const QStringList& textos) {
        return EsperaAte([&] { return TextosDaColuna(mesa.Devedor->DbgTitulos, coluna) == textos; });
    };
    // The list was read with 30. Choosing ZECA must bring the present value, without F5.
    TcDb->Rede.Executa("update recpag set valorprevisto=31 where documento='Z1'");
    Digita(mesa, "zeca");
    EXPECT_TRUE(mostra("valor", {"31,00"}));
    Tecla(mesa, Qt::Key_Escape);

    TcDb->Rede.Executa("update recpag set tipo='4' where documento='J1'");
    // A new title replaces J1 with the same delay, so that a number that appears can be tested as
    // well as one that goes.
    Vencido("JOÃO", "J1-R", 6, 20);
    Tecla(mesa, Qt::Key_Up);
    EXPECT_TRUE(mostra("documento", {"J1-R", "J2"}));
    TcDb->Rede.Executa("update recpag set tipo='4'");
    Digita(mesa, "joao");
    EXPECT_TRUE(mostra("documento", {}));
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("JOÃO")) << "who is at hand";
}

TEST_F(MesaDeCobranca, TheNextClientFollowsOneWhoHasPaidInAnyOrder) {
    TCobranca& mesa = Abre();
    // Orders by days of delay: ZECA with 100, HELENA with 10, JOÃO with 6.
    mesa.DbgCobranca->AoClicarTitulo(mesa.Clientes["dias"]);
    const auto mostra = [&](const QStringList& titulos) {
        return EsperaAte([&] { return TextosDaColuna(mesa.Devedor->DbgTitulos, "documento") == titulos; });
    };
    TcDb->Rede.Executa("update recpag set tipo='4' where documento='H1'");
    Tecla(mesa, Qt::Key_Down);
    EXPECT_TRUE(mostra({}));
    // HELENA keeps her place with nothing left to pay. If she went to the end, as zero days would
    // have it, the next Down would not reach JOÃO.
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("ZECA", "HELENA", "JOÃO"));
    Tecla(mesa, Qt::Key_Down);
    EXPECT_TRUE(mostra({"J1", "J2"}));
}

TEST_F(MesaDeCobranca, AClickIsForTheClientTitleOrContactThatWasOnTheScreen) {
    Vencido("JOÃO", "J3", 2, 20);
    for (const int dias : {1, 2, 3}) Retorno(fichaDeJoao_, dias);
    TCobranca& mesa = Abre();
    Tecla(mesa, Qt::Key_Down);
    const auto clica = [](const TGrade* grade, int linha) {
        // Clicks by position on the screen, counting rows from 0 at the top of the grid.
        QTest::mouseClick(grade->viewport(), Qt::LeftButton, {}, {5, linha * grade->rowHeight(0) + 5});
    };
    // Painted here, so that it is settled what the user sees before each change. The clicks below
    // come before a new painting is asked for.
    for (const TGrade* grade : {mesa.DbgCobranca, mesa.Devedor->DbgTitulos, mesa.Devedor->DbgContatos})
        grade->viewport()->repaint();
    TRobo robo;
    robo.Sim("conclui o contato");
    Tecla(mesa, Qt::ALT | Qt::Key_C);
    // The contact due tomorrow has just been concluded. Row 1 showed the one in two days, which
    // must be chosen, though the one in three may have moved up to its place.
    clica(mesa.Devedor->DbgContatos, 1);
    EXPECT_EQ(mesa.Devedor->Contatos["retornar"].DataHora().Data, HojeDoTeste + 2);
    TcDb->Rede.Executa("update recpag set tipo='4' where documento in ('H1','J1')");
    Tecla(mesa, Qt::Key_F5);
    // J2 was in row 1 when last painted and is now the first, as J1 was received. Going by the
    // present position would choose J3.
    clica(mesa.Devedor->DbgTitulos, 1);
    EXPECT_EQ(mesa.Devedor->Titulos["documento"].Texto(), "J2");
    Tecla(mesa, Qt::Key_Down);
    // The same with the clients: HELENA is gone, but row 1 still showed JOÃO.
    clica(mesa.DbgCobranca, 1);
    EXPECT_EQ(mesa.Clientes["cliente"].Texto(), "JOÃO");
}

TEST_F(MesaDeCobranca, ADeskLeftOpenOvernightFollowsTheDay) {
    // Due today, so RITA is missing from the first list and comes in only when the day turns.
    Vencido("RITA", "R1", 0, 40);
    Retorno(fichaDeJoao_, 1);
    TCobranca& mesa = Abre();
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("HELENA", "JOÃO", "ZECA"));

    FixaRelogio(HojeDoTeste + 1);
    // Asks for the date after the clock was moved, which is how the open desk learns of the new
    // day. No key has been pressed yet.
    DataServidor();
    QCoreApplication::processEvents();
    Tecla(mesa, Qt::ALT | Qt::Key_H);
    // JOÃO's return was for tomorrow and is now today's, so he passes the filter, with each title
    // a day older.
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->DbgTitulos, "dias"), ElementsAre("7", "5"));
    Tecla(mesa, Qt::Key_Escape);
    EXPECT_THAT(TextosDaColuna(mesa.DbgCobranca, "cliente"), ElementsAre("HELENA", "JOÃO", "RITA", "ZECA"));
}

TEST_F(MesaDeCobranca, PrintsWhatTheFilterLeftWithItsTotals) {
    const std::vector<TDevedor> devedores = LeDevedores(HojeDoTeste);
    // Leaves J2 out, with its 4 days. The totals are then 100 + 200 + 30 = 330, and 102.33 + 232 +
    // 31.59 = 365.92 corrected.
    const TFiltroDevedores filtro{.AtrasoMinimo = 5};
    const std::vector<TDivida> dividas = FiltraDevedores(devedores, filtro);
    const TDocumento lista = PreparaComProgresso(ListagemDeDevedores(dividas, HojeDoTeste, filtro.Descricao()));
    // The statement begins with the firm's name and address, so these are set before it is
    // prepared.
    Variaveis.EmpresaNomeCompleto = "Torvic Ltda";
    Variaveis.EmpresaEndereco2 = "Rua A, 1";
    // The second debt is JOÃO's, and it has just J1, as the filter applies to the statement too.
    const TDocumento extrato = PreparaComProgresso(ExtratoDoDevedor(dividas[1], HojeDoTeste, {}));
    SalvaPng(lista, "cobranca_lista");
    SalvaPng(extrato, "cobranca_extrato");
    EXPECT_THAT(TextoDoDocumento(lista).toStdString(),
                testing::AllOf(testing::HasSubstr("Atraso de 5 dias ou mais"),
                               testing::HasSubstr("JOÃO | (71) 982-1234 | J1 | 09/03/2024 | 6 | 200,00 | 232,00"),
                               testing::HasSubstr("330,00 | 365,92")));
    EXPECT_THAT(TextoDoDocumento(extrato).toStdString(), testing::HasSubstr("Total | 200,00 | 232,00"));
    EXPECT_THAT(TextoDoDocumento(extrato).toStdString(), testing::StartsWith("Torvic Ltda\nRua A, 1"));
    EXPECT_THAT(DefeitosDoDocumento(lista) + DefeitosDoDocumento(extrato), IsEmpty());
}

TEST_F(MesaDeCobranca, TheListingTellsTwoCompaniesClientsOfOneNameApart) {
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente,fantasia,empresa) values (70,'XIS','MATRIZ'),(71,'XIS','FILIAL')");
    Vencido("XIS", "X1", 3, 10);
    Vencido("XIS", "X2", 3, 10, "FILIAL");
    const std::vector<TDevedor> devedores = LeDevedores(HojeDoTeste);
    const auto lista = Prepara(ListagemDeDevedores(FiltraDevedores(devedores, {}), HojeDoTeste, {}));
    // The company is added to the name only where two clients share it; HELENA is printed without
    // one.
    EXPECT_THAT(TextoDoDocumento(lista).toStdString(),
                testing::AllOf(testing::HasSubstr("XIS, de MATRIZ | X1"), testing::HasSubstr("XIS, de FILIAL | X2"),
                               testing::HasSubstr("HELENA | H1")));
}

TEST_F(MesaDeCobranca, NothingIsPrintedOfWhatWasPaidSinceTheDeskWasRead) {
    TCobranca& mesa = Abre();
    for (const char* botao : {"Extrato", "Imprimir"}) {
        // Opens J1 again for the second button, since the pass before left it received.
        TcDb->Rede.Executa("update recpag set tipo='2',datapagamento=null where documento='J1'");
        mesa.EditarCobranca("joao");
        // Paid after the desk was read, so printing what is on the screen would still show J1.
        TcDb->Rede.Executa("update recpag set tipo='4',datapagamento='2024-03-15' where documento='J1'");
        Clica(mesa, botao);
        auto* visor = FormAberto<TVisorRelatorio>();
        ASSERT_TRUE(visor);
        EXPECT_THAT(TextoDoDocumento(visor->Documento()).toStdString(),
                    testing::AllOf(testing::HasSubstr("J2"), testing::Not(testing::HasSubstr("J1"))))
            << botao;
        // Otherwise the next pass could find this viewer instead of its own.
        visor->close();
    }
}

TEST_F(MesaDeCobranca, FitsASmallScreenWithLongNamesAndLargeSums) {
    // Makes 300 titles for 60 clients, five each, as seq%60 also settles which of the four names
    // is used. The delays go from one day up to half a year, and the sums up to 300 × 300 × 7.31 =
    // 657,900.
    TcDb->Rede.Executa(
        "insert into recpag "
        "(tipo,empresa,cliente,documento,numerodocumento,formapagamento,datavencimento,valorprevisto) "
        "select '2','MATRIZ',concat(elt(1+seq%4,'MERCADINHO SÃO JOSÉ','FARMÁCIA BOA SAÚDE','OFICINA DO TONHO',"
        "'MATERIAIS DE CONSTRUÇÃO NOSSA SENHORA DA CONCEIÇÃO'),' "
        "',seq%60),concat('DC-',lpad(seq,6,0)),1000+seq,'BOLETO',"
        "'2024-03-14'-interval seq%60*3+seq%7 day,seq*seq*7.31 from seq_1_to_300");
    Vencido("JOÃO", "DC-000123-F01", 120, 1234567.89_rs);
    (void)ConcluiContato(Retorno(fichaDeJoao_, -3));
    // Besides the missed return that was concluded, a contact with document and person fills the
    // wider columns of the history.
    IncluiContato(
        fichaDeJoao_,
        {.Documento = "DC-000123-F01", .Contato = "DONA MARIA", .IdOcorrencia = 3, .Concluido = {HojeDoTeste, {8, 0}}});
    Retorno(fichaDeJoao_, 0);
    Retorno({.Fantasia = "HELENA"}, 0);
    TCobranca& mesa = Abre();
    mesa.Clientes.Localiza("cliente", "JOÃO");
    // A maximized window would not take on the sizes below.
    mesa.showNormal();
    for (const QSize tela : {QSize(1920, 1010), QSize(1366, 700)}) {
        mesa.resize(tela);
        SalvaPng(mesa, QString("cobranca_%1").arg(tela.width()));
        QCoreApplication::processEvents();
        // If the contents needed more room, the window would refuse to shrink this far.
        EXPECT_EQ(mesa.size(), tela);
        for (const TGrade* grade : {mesa.DbgCobranca, mesa.Devedor->DbgTitulos, mesa.Devedor->DbgContatos}) {
            EXPECT_FALSE(grade->horizontalScrollBar()->isVisible());
        }
    }

    // Here some columns must be scrolled to, but not what decides whom to call, and about what.
    mesa.resize(1024, 700);
    // The new layout has to be done before positions are measured.
    QCoreApplication::processEvents();
    EXPECT_FALSE(mesa.DbgCobranca->horizontalScrollBar()->isVisible());
    const TGrade* titulos = mesa.Devedor->DbgTitulos;
    const int corrigido = titulos->IndiceColuna("corrigido");
    // The right edge of the corrected value has to lie within the visible part, so it can be read
    // without scrolling.
    EXPECT_LE(titulos->columnViewportPosition(corrigido) + titulos->columnWidth(corrigido),
              titulos->viewport()->width());
}

}  // namespace
}  // namespace torvic
