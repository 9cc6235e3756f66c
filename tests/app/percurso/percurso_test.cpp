// A newcomer's whole road, from the first login to a restore, by keys and clicks alone. It is the road of docs/guia.md.

#include "app/firma_de_teste.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/recibo/recibo_novo.h"
#include "platform/texto.h"
#include "registry/clientes/cadastro_cliente.h"
#include "reports/visor/visores.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::ElementsAre;

// The order matters: row n is entered nth, receives bank number n and fills page n of the slips.
// ConfereBoletosComARemessa and the expected titles of the test both count on this, so a new row
// belongs at the end.
const struct TParcela {
    const char* Documento;
    TData Vencimento;
    TMoeda Valor;
} Parcelas[] = {
    {"1041/1", {2024, 4, 15}, 1250.1_rs}, {"1041/2", {2024, 5, 15}, 980.55_rs}, {"1041/3", {2024, 6, 17}, 77}};

// The steps run in a fixed order, because each one works on what the one before left in the
// program: the client is found while a title is entered, the titles are marked for slips, and the
// slips are read back from the PDF. The robot holds the answers to windows that block, so an
// answer is queued before the click that raises its window.
class Percurso : public TTesteDaFirma {
protected:
    void CadastraCliente() {
        Aciona("Tabelas", "Cliente");
        TForm& form = *FormAberto<TCadastroCliente>();
        Clica(form, "Incluir");
        // Each line break is an Enter that moves to the next field, so an empty line passes over a
        // field and leaves it as it was.
        Digita(form, "Padaria Bom Dia\nPadaria Bom Dia Ltda\n\n45723174000110\n");
        Preenche(ControleDe(form, "endereco"), "Avenida Brasil\n1200\n\n\nGuanabara\nCampinas\nSP\n13073001\n");
        Clica(form, "Gravar");
        Clica(form, "Saída");
    }

    void Lanca(TCprContas& contas, const TParcela& parcela) {
        Tecla(contas, Qt::Key_Insert);
        Digita(contas, "\n");
        // Queued ahead of F3, since the search opens inside that key press. The letters "pad" are
        // enough to find Padaria Bom Dia.
        robo.Janela("Vida do Cliente", [](QWidget& busca) { Digita(busca, "pad\n"); });
        Tecla(contas, Qt::Key_F3);
        Digita(contas, QString("\n%1\n\n\n%2\n%3\n")
                           .arg(parcela.Documento, FormataData("ddmmyyyy", parcela.Vencimento), Texto(parcela.Valor)));
        // Enter crosses the rest of the row; each field below it then drops its list.
        Digita(contas, "\n\n\n\n\n\nven\nven\nbol\nita\nPedido 1041\n\n\n");
    }

    void EmiteERemete(TCprContas& contas) {
        robo.Janela<TBoletoBancario>([&](TBoletoBancario& form) {
            Clica(form, "Salvar em PDF");
            // These answers belong to the next click, on Siga: first the file dialog, then the
            // message that the PDF was written.
            robo.Arquivo(boletos).Ok("gravados em PDF");
            Clica(form, "Siga");
            Clica(form.CkLote);
            robo.Nao("remessa do lote 1");
            Clica(form, "Siga");
        });
        Clica(contas, "Boleto");
    }

    /// What a scanner reads from each slip must be what the bank was told, and what was typed.
    void ConfereBoletosComARemessa() const {
        const QFileInfoList remessas = QDir(CaminhoPrograma("banco/remessa")).entryInfoList(QDir::Files);
        ASSERT_EQ(remessas.size(), 1);
        QStringList detalhes = LeLinhas(remessas.first().filePath());
        // In the remittance file only the lines that begin with 1 describe a slip. The header and
        // the trailer drop out, which leaves one line for each instalment.
        detalhes.removeIf([](const QString& linha) { return !linha.startsWith('1'); });
        ASSERT_EQ(detalhes.size(), std::ssize(Parcelas));
        ASSERT_EQ(PaginasDoPdf(boletos), std::ssize(Parcelas));
        // The counter serves twice: it picks the line from zero and, once raised, is the page
        // number from one and also the expected bank number.
        for (int pagina = 0; const TParcela& parcela : Parcelas) {
            const QString detalhe = detalhes[pagina++];
            // Columns count from one, as bank layouts do, so campo(121, 6) reads the characters at
            // 120 to 125.
            const auto campo = [&](int coluna, int largura) { return detalhe.mid(coluna - 1, largura); };
            const QString barras = CodigosDoPdf(boletos, pagina).value(0);
            ASSERT_EQ(barras.size(), 44);
            EXPECT_EQ(barras.left(4), "3419");
            // The four digits are the days since 7 October 1997: 15 April 2024 is 9687. They reach
            // 9999 on 21 February 2025, so the due dates above have to stay before that for this
            // sum to hold.
            EXPECT_EQ(TData(1997, 10, 7) + barras.mid(5, 4).toInt(), parcela.Vencimento);
            EXPECT_EQ(campo(121, 6), FormataData("ddmmyy", parcela.Vencimento));
            // Both places hold cents padded with zeros, ten digits here and thirteen in the
            // remittance: 1250,10 is 0000125010 in the bar code.
            EXPECT_EQ(barras.mid(9, 10).toLongLong(), parcela.Valor.Centavos());
            EXPECT_EQ(campo(127, 13).toLongLong(), parcela.Valor.Centavos());
            // Portfolio 109 and an eight-digit number: page 1 gives 10900000001. The fixed zeros
            // leave room for one digit, hence for nine slips.
            EXPECT_EQ(barras.mid(19, 11), "1090000000" + QString::number(pagina));
            EXPECT_EQ(barras.mid(19, 11), campo(84, 3) + campo(63, 8));
            // Branch and account. The bar code's character 30, just before them, is a check digit
            // and is not compared.
            EXPECT_EQ(barras.mid(31, 9), campo(18, 4) + campo(24, 5));
            EXPECT_EQ(campo(221, 14), "45723174000110");
        }
    }

    QString ReciboEmPdf(TCprContas& contas) {
        // Rows count from zero, so this marks 1041/2, the title whose 980,55 the receipt has to
        // name.
        DuploClique(&contas.Grade(), 1, "cliente");
        robo.Janela<TReciboNovo>([](TReciboNovo& form) { Clica(form, "Preview"); })
            .Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
                Clica(visor, "PDF");
                Digita(visor, "recibo");
                Clica(visor, "Gravar");
            });
        Clica(contas, "Recibo");
        // Line breaks and runs of blanks become single blanks, so that a phrase is found even
        // where the page wraps it.
        return TextoDoPdf(CaminhoPrograma("pdf/recibo.pdf")).simplified();
    }

    static QStringList Titulos() { return ColunasDosTitulos("documento,numerodocumento,tipo,valorreal"); }

    const QString boletos = PreparaCaminho("pdf/boletos.pdf");
};

TEST_F(Percurso, FromTheFirstLoginToMoneyReceivedAndBackFromABackup) {
    AbreComoAna();
    CadastraEmpresa();
    CadastraConta();
    CadastraCliente();
    EmContasAReceber([&](TCprContas& contas) {
        for (const TParcela& parcela : Parcelas) Lanca(contas, parcela);
        EmiteERemete(contas);
        ConfereBoletosComARemessa();
        // The bank knows the title only by its number, 2, and the program has to find document
        // 1041/2 from it.
        EXPECT_THAT(LeRetorno(contas, {.NossoNumero = "2", .Valor = Parcelas[1].Valor, .Pagamento = HojeDoTeste}),
                    testing::HasSubstr("Documento: 1041/2"));
        const std::string recibo = ReciboEmPdf(contas).toStdString();
        for (const char* trecho : {"AURORA PAPÉIS LTDA", "Recebemos de PADARIA BOM DIA a importância de R$ 980,55",
                                   "CAMPINAS, 15 de Março de 2024", "RUA BARÃO DE JAGUARA, 950"}) {
            EXPECT_THAT(recibo, testing::HasSubstr(trecho));
        }
    });
    // Taken before the backup and compared again after the restore, so nothing may change the
    // titles between here and FazBackup.
    const QStringList guardados = Titulos();
    ASSERT_THAT(guardados, ElementsAre("1041/1|1|2|", "1041/2|2|4|980,55", "1041/3|3|2|"));

    FazBackup();
    EmContasAReceber([&](TCprContas& contas) {
        robo.Sim("Deseja excluir");
        Clica(contas, "Excluir");
        Lanca(contas, {"1077", {2024, 7, 1}, 300});
        // The handler presses nothing in the slip window, yet the title must come out of it with
        // number 4, as the next check shows.
        robo.Janela<TBoletoBancario>([](TBoletoBancario&) {});
        Clica(contas, "Boleto");
    });
    ASSERT_EQ(Titulos().last(), "1077|4|2|");

    Restaura();
    robo.Ok("desligado de maneira incorreta");  // as it was, here
    Abre();
    Entra("ANA", "123");
    EmContasAReceber([](TCprContas& contas) {
        EXPECT_THAT(TextosDaColuna(&contas.Grade(), "documento"), ElementsAre("1041/1", "1041/3"));
    });
    // The title deleted after the backup is back, 1077 is gone, and the amount received on 1041/2
    // is kept.
    EXPECT_EQ(Titulos(), guardados);
    // The client of the slip that came after the backup may still pay it.
    EXPECT_THAT(AbrirArquivo("select nossonumero from conta where carteira='109'").Textos(), ElementsAre("4"));
}

}  // namespace
}  // namespace torvic
