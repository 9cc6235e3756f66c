/*
 * Checks printed boletos from the outside: it lays out titles in each layout, then reads back
 * text, page counts and scanned codes from PDFs, images or the in-memory document and compares
 * them with what the bank computes for the same title. The fixture links an output to a Bradesco
 * engine with a full payee address; two tests build their own engines for other banks. Later tests
 * cover file names, settings restored after a job, failures, and the preview and printer dialogs,
 * driven by a robot against test printers.
 */
#include <gmock/gmock.h>

#include <QBuffer>

#include "boleto/print/impressao_relatorio.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "reports/visor/visores.h"
#include "support/financeiro/contas_bancarias.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"
#include "support/robo.h"

namespace torvic::boleto {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::ThrowsMessage;

// The layout loops run over this list, so a new layout is covered by them only once it is added
// here.
constexpr TModeloBoleto Modelos[] = {lPadrao,         lCarne,       lFatura,      lPadraoEntrega, lReciboTopo,
                                     lPadraoEntrega2, lFaturaDetal, lTermica80mm, lPadraoPIX,     lPrestaServicos};

class Impressao : public testing::Test {
protected:
    Impressao() {
        impressao_.SetMotorBoleto(&motor_);
        TCedente& cedente = motor_.Cedente;
        cedente.FantasiaCedente = "Torvic";
        cedente.Logradouro = "Av. Sete de Setembro";
        cedente.NumeroRes = "100";
        cedente.Complemento = "2";
        cedente.Bairro = "Vitória";
        cedente.Cidade = "Salvador";
        cedente.UF = "BA";
        cedente.CEP = "40080-001";
        cedente.Telefone = "(71)3333-4444";
    }

    // The document numbers NF 12/1, NF 12/2 and so on reappear in the name of a single-title PDF.
    void Emite(int quantos) {
        for (int i = 1; i <= quantos; ++i)
            motor_.Emite(std::to_string(i)).NumeroDocumento = "NF 12/" + std::to_string(i);
    }

    // Successive calls write to the same path unless the name is changed, so read one result
    // before asking for the next.
    QString Pdf(TModeloBoleto modelo) {
        impressao_.LayOut = modelo;
        impressao_.GravaPDF();
        return impressao_.NomeArquivo();
    }

    // Reads the laid-out pages directly, without writing a file.
    std::string Lido(TModeloBoleto modelo) {
        impressao_.LayOut = modelo;
        return TextoDoDocumento(impressao_.MontaPaginas()).toStdString();
    }

    // The expected value comes from the bank and not from the print code, so a scan that matches
    // it proves the printed bars.
    QString Barras(int indice) const { return ParaQt(motor_.Banco->MontaCodigoBarras(motor_.ListadeBoletos[indice])); }

    TMotorDeTeste motor_{cobBradesco};
    // Declared after motor_, so it is destroyed first, while the engine it is linked to still
    // exists.
    TImpressaoBoletoRelatorio impressao_;
};

TEST_F(Impressao, EachTitleHasItsSheetWithItsOwnBarcodeAndLine) {
    Emite(3);
    const QString pdf = Pdf(lPadrao);
    EXPECT_EQ(pdf, CaminhoPrograma("boleto.pdf"));
    // Stops the test if pages are missing, because the loop below reads each of them.
    ASSERT_EQ(PaginasDoPdf(pdf), 3);
    EXPECT_EQ(PapelDoPdf(pdf), QSize(210, 297));
    for (int i = 0; i < 3; ++i) {
        // Titles count from 0 and PDF pages from 1. Exactly one code per page is expected, so a
        // neighbour's barcode would fail too.
        EXPECT_THAT(CodigosDoPdf(pdf, i + 1), ElementsAre(Barras(i)));
        EXPECT_THAT(TextoDoPdf(pdf, i + 1).toStdString(),
                    AllOf(HasSubstr(TLeiauteBanco::MontaLinhaDigitavel(Barras(i).toStdString())), HasSubstr("237-2"),
                          HasSubstr("150,00"), HasSubstr("15/01/2027")));
    }
}

TEST_F(Impressao, APaymentBookHasThreeLeavesToASheet) {
    Emite(12);
    for (int i = 0; i < 12; ++i) {
        // The total goes in before the number, since SetParcela can refuse a title that has none.
        motor_.ListadeBoletos[i].SetTotalParcelas(12);
        motor_.ListadeBoletos[i].SetParcela(i + 1);
    }
    const QString pdf = Pdf(lCarne);
    // Twelve leaves at three to a sheet make 4 pages; the last holds titles 9, 10 and 11, in
    // whatever order the scanner finds them.
    EXPECT_EQ(PaginasDoPdf(pdf), 4);
    EXPECT_THAT(TextoDoPdf(pdf, 1).toStdString(), HasSubstr("001 / 012"));
    EXPECT_THAT(CodigosDoPdf(pdf, 4), testing::UnorderedElementsAre(Barras(9), Barras(10), Barras(11)));
}

TEST_F(Impressao, EveryLayoutScansAndKeepsLongTextsWholeAndApart) {
    const std::string longo = "ASSOCIAÇÃO DOS PRODUTORES RURAIS E COMERCIANTES DO SÃO FRANCISCO";
    QImage logo(300, 80, QImage::Format_RGB32);
    logo.fill(Qt::lightGray);
    // The file is named after the bank's number, 237, which is how the bank's logo is found. The
    // title below uses it as the company logo too.
    logo.save(PreparaCaminho("logos/237.bmp"));
    impressao_.SoftwareHouse = "Torvic Cobrança";
    motor_.Cedente.Nome = motor_.Cedente.FantasiaCedente = longo;
    motor_.Cedente.Logradouro = "AVENIDA PRESIDENTE JUSCELINO KUBITSCHEK DE OLIVEIRA";
    motor_.Banco->OrientacoesBanco = {"SAC: 0800 000 0000 (reclamações, sugestões e elogios)",
                                      "Ouvidoria: 0800 000 0001, de segunda a sexta-feira"};
    // From here on the fields get long contents, an 11-digit number and an eight-figure amount
    // among them, so that a box too small for its text shows up.
    TTitulo& titulo = motor_.Emite("12345678901", 12345678.9_rs);
    titulo.NumeroDocumento = "NF 1234567/2026";
    titulo.Sacado->NomeSacado = longo;
    titulo.Sacado->Logradouro = motor_.Cedente.Logradouro;
    titulo.Sacado->Complemento = "BLOCO B APTO 1204";
    titulo.Sacado->SacadoAvalista = {pJuridica, longo, "11222333000181", "RUA DO AVALISTA", "5", "", "SÉ",
                                     "SANTOS",  "SP",  "11010-000"};
    titulo.Textos->Mensagem = {"Referente ao contrato 1234 de prestação de serviços de manutenção",
                               "Não receber após 30 dias"};
    titulo.ValorMoraJuros = 1;
    titulo.PercentualMulta = 2;
    titulo.Textos->Detalhamento = {"Mensalidade      1.000,00", "Taxa de adesão     234,50"};
    titulo.Textos->Competencia = "12/2026";
    titulo.Textos->ArquivoLogoEmpresa = CaminhoPrograma("logos/237.bmp").toStdString();
    titulo.Verso = true;
    // The blanks around the content are deliberate: the printed code must hold the trimmed text,
    // as the expected list below does.
    titulo.Textos->QrCode.Conteudo = " 00020126360014BR.GOV.BCB.PIX0114+5571999990000 ";

    for (const TModeloBoleto modelo : Modelos) {
        SCOPED_TRACE(static_cast<int>(modelo));
        QStringList codigos = {Barras(0)};
        // Only this layout prints the QR code, and it is expected ahead of the barcode.
        if (modelo == lPadraoPIX) codigos.prepend(ParaQt(titulo.Textos->QrCode.Conteudo).trimmed());
        EXPECT_EQ(CodigosDoPdf(Pdf(modelo)), codigos);
        const TDocumento documento = impressao_.MontaPaginas();
        // The detailed invoice takes a second page here, with Verso and Detalhamento filled in;
        // with neither, LayoutsPrintTheirOwnValues expects a single page. The other layouts stay
        // at one page even with Verso set.
        EXPECT_EQ(documento.TotalPaginas(), modelo == lFaturaDetal ? 2 : 1);
        EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());
        SalvaPng(documento, QString("boleto_%1").arg(static_cast<int>(modelo)));
    }
    // The logo lies in the program's own folder, where later tests would find it.
    QFile::remove(CaminhoPrograma("logos/237.bmp"));
}

TEST_F(Impressao, TypedLinesGiveWayToTheTermsAndTheBarsKeepTheirSizeAndClearance) {
    TTitulo& titulo = motor_.Emite("1");
    // Interest, fine and protest date each produce a standard instruction line, and these compete
    // with the typed messages for the same space.
    titulo.NumeroDocumento = "DC-1";
    titulo.ValorMoraJuros = 1;
    titulo.PercentualMulta = 2;
    titulo.SetDataProtesto(titulo.Vencimento + 5);
    for (const TModeloBoleto modelo : Modelos) {
        SCOPED_TRACE(static_cast<int>(modelo));
        impressao_.LayOut = modelo;
        QStringList incompletos;
        titulo.Textos->Mensagem = {"Linha 1.", "Linha 2."};
        // The two-line message is laid out first with the same list; after both calls the list
        // must hold DC-1 exactly once.
        impressao_.MontaPaginas(&incompletos);
        // Thirty lines are more than the layouts can hold. Typed lines are given up, but at least
        // the first four and all three terms must remain, and the title is reported as incomplete.
        for (int i = 3; i <= 30; ++i) titulo.Textos->Mensagem.push_back("Linha " + std::to_string(i) + ".");
        const TDocumento documento = impressao_.MontaPaginas(&incompletos);
        EXPECT_THAT(incompletos, ElementsAre("DC-1"));
        EXPECT_THAT(TextoDoDocumento(documento).toStdString(),
                    AllOf(HasSubstr("Linha 4."), HasSubstr("Protestar"), HasSubstr("juros de"), HasSubstr("multa de")));
        EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());

        const auto& operacoes = documento.Paginas[0].Operacoes;
        const auto ehBarras = [](const auto& op) { return std::holds_alternative<TOpModulos>(op); };
        // Boxes are in millimetres. This title has no QR content, so the first module operation is
        // taken to be the barcode.
        const QRectF barras = std::get<TOpModulos>(*std::ranges::find_if(operacoes, ehBarras)).Caixa;
        EXPECT_NEAR(barras.height(), 13, 0.01);
        constexpr double PontosPorMm = 4;
        // The resolution is given in dots per inch: 4 dots per millimetre times 25.4 is 101.6.
        const QImage folha = ImagemDaPagina(documento, 1, PontosPorMm * MmPorPolegada);
        // Two strips 4.9 mm wide, one on each side of the bars. The left one runs from 5.3 to 0.4
        // mm before them, the right one from 0.4 to 5.3 mm after. The 0.4 mm next to the bars is
        // left out, so a blurred edge does not count as ink.
        for (const double x : {barras.left() - 5.3, barras.right() + 0.4}) {
            const QImage lado =
                folha.copy(QRectF(QPointF(x, barras.top()) * PontosPorMm, QSizeF(4.9, 13) * PontosPorMm).toRect());
            // Copying the strip first gives the white image the same size and format, so the
            // comparison can fail only on a pixel that is not white.
            QImage branco = lado;
            branco.fill(Qt::white);
            EXPECT_EQ(lado, branco);
        }
    }
}

TEST(ImpressaoDoCanhoto, OnlyAddressesAreCutAndTheBanksNameStandsForAMissingLogo) {
    const std::string longo = "ASSOCIAÇÃO DOS PRODUTORES RURAIS E COMERCIANTES DO SÃO FRANCISCO";
    const std::string rua = "AVENIDA PRESIDENTE JUSCELINO KUBITSCHEK DE OLIVEIRA, CONDOMÍNIO EMPRESARIAL TORRE NORTE";
    TMotorDeTeste motor(cobCaixaEconomica);
    motor.Cedente.Nome = longo;
    motor.Cedente.Logradouro = rua;
    motor.Cedente.Cidade = "VITÓRIA DA CONQUISTA";
    // Three titles fill a whole payment book sheet, so the stubs get no spare height.
    for (const char* numero : {"1", "2", "3"}) {
        TSacado& sacado = *motor.Emite(numero).Sacado;
        sacado.NomeSacado = longo;
        sacado.SacadoAvalista = {pJuridica, longo, "11444777000161", rua, "5", "", "SÉ", "SANTOS", "SP", "11010-000"};
    }
    TImpressaoBoletoRelatorio impressao;
    impressao.SetMotorBoleto(&motor);
    for (const TModeloBoleto modelo : {lCarne, lTermica80mm}) {
        impressao.LayOut = modelo;
        const TDocumento documento = impressao.MontaPaginas();
        SalvaPng(documento, QString("canhoto_%1").arg(static_cast<int>(modelo)));
        EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());
        QString canhoto, ficha;
        for (const auto& op : documento.Paginas[0].Operacoes) {
            // Text starting within 40 mm of the left edge is counted as the stub, the rest as the
            // slip. Soft break marks are removed, because a name wrapped over two lines would
            // otherwise not be found as one string.
            const auto* texto = std::get_if<TOpTexto>(&op);
            if (!texto) continue;
            (texto->Caixa.left() < 40 ? canhoto : ficha) += QString(texto->Texto).remove(TOpTexto::QuebraSuave) + ' ';
            // Long text may be shrunk to fit, but not below 4.4 points, and nothing may run past
            // 290 mm on the sheet.
            EXPECT_GE(texto->Fonte.Pontos, 4.4) << texto->Texto.toStdString();
            EXPECT_LT(texto->Caixa.bottom(), 290);
        }
        // Bank name, document and the Ouvidoria line have to be there whole, even with a name and
        // a street this long around them.
        EXPECT_THAT(canhoto.toStdString(), AllOf(HasSubstr(motor.Banco->Nome), HasSubstr("11.222.333/0001-81"),
                                                 HasSubstr("Ouvidoria e telefones de atendimento: www.caixa.gov.br")));
        EXPECT_THAT(ficha.toStdString(), AllOf(HasSubstr(motor.Banco->Nome), HasSubstr("11.444.777/0001-61")));
    }
}

TEST_F(Impressao, LayoutsPrintTheirOwnValues) {
    // A zero amount tells the layouts apart: lPadraoEntrega and lFaturaDetal print 0,00, while
    // lFatura must leave it out.
    TTitulo& titulo = motor_.Emite("1", 0);
    // With this date empty and the document date on 1 December, the 26/12/2026 expected from
    // lReciboTopo can come from neither field.
    titulo.DataProcessamento = {};
    titulo.DataDocumento = {2026, 12, 1};
    titulo.ValorDesconto = 15.5_rs;
    titulo.Sacado->SacadoAvalista = {pFisica, "RUI", "11144477735", "RUA B"};
    const std::pair<TModeloBoleto, const char*> casos[] = {
        {lPadrao, "Av. Sete de Setembro,100 2 Vitória, Salvador/BA 40080-001 Fone: (71)3333-4444"},
        {lPadrao, "Torvic Comércio Ltda - CNPJ: 11.222.333/0001-81"},
        {lPadrao, "Rua das Flores 10 ap 2 - Centro, São Paulo / SP - 01310-100"},
        {lPadraoEntrega, "| 0,00"},
        {lPadraoEntrega2, "José da Conceição - CPF: 111.444.777-35"},
        {lReciboTopo, "26/12/2026"},
        {lFaturaDetal, "Av. Sete de Setembro 100 2\n"},
        {lFaturaDetal, "R$ 0,00"},
        {lTermica80mm, "RUI - CPF:  111.444.777-35 RUA B"},
        {lPrestaServicos, "15,50"},
    };
    for (const auto& [modelo, texto] : casos) EXPECT_THAT(Lido(modelo), HasSubstr(texto));
    EXPECT_THAT(Lido(lFatura), AllOf(Not(HasSubstr("0,00")), Not(HasSubstr("Entrega")), HasSubstr("CIP")));
    // An empty phone or CEP must take its label away with it. The title has no QR content either,
    // so the PIX layout drops its heading and prints the barcode alone.
    motor_.Cedente.Telefone = motor_.Cedente.CEP = "";
    EXPECT_THAT(Lido(lPadraoPIX), AllOf(Not(HasSubstr("com PIX")), Not(HasSubstr("Fone:")), Not(HasSubstr("CEP:"))));
    EXPECT_THAT(CodigosDoPdf(Pdf(lPadraoPIX)), ElementsAre(Barras(0)));
    EXPECT_EQ(PaginasDoPdf(Pdf(lFaturaDetal)), 1);
}

TEST(ImpressaoDosBancos, EachBankPrintsItsCodeAndOnlyBradescoTheCipBox) {
    for (const TContaDeTeste& conta : ContasDeTeste) {
        TMotorDeTeste motor(conta);
        motor.Emite();
        TImpressaoBoletoRelatorio impressao;
        impressao.SetMotorBoleto(&motor);
        for (const TModeloBoleto modelo : Modelos) {
            SCOPED_TRACE(motor.Banco->Nome + ", layout " + std::to_string(static_cast<int>(modelo)));
            impressao.LayOut = modelo;
            const TDocumento documento = impressao.MontaPaginas();
            const QString texto = TextoDoDocumento(documento);
            // The digit serves as an index into the string, so a check digit of 10 prints as X;
            // Bradesco gives 237-2.
            const QString codigo =
                QString::asprintf("%03d-%c", motor.Banco->Numero, "0123456789X"[motor.Banco->Digito]);
            EXPECT_TRUE(texto.contains(codigo));
            // An equality and not an implication: the box must be there for Bradesco in eight
            // layouts, and absent for the other banks and in the two layouts named.
            EXPECT_EQ(texto.contains("| CIP |"),
                      conta.Banco == cobBradesco && modelo != lTermica80mm && modelo != lPrestaServicos);
            EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());
            if (conta.Banco == cobBancoDoBrasil && modelo == lReciboTopo) {
                EXPECT_TRUE(texto.contains("17/19"));
            }
        }
    }
}

TEST_F(Impressao, FilesAreNamedAndTheSettingsComeBack) {
    Emite(3);
    impressao_.PrinterName = "Laser";
    // The leading blank must be trimmed. The dot in the folder name checks that the suffix and the
    // extension are worked out on the file name alone.
    impressao_.SetNomeArquivo(' ' + PreparaCaminho("saida.1/boletos.pdf"));
    // Index 1 is the second title, NF 12/2, and its digits give the suffix 122. The configured
    // name has to be back afterwards.
    impressao_.GravaPDFDoTitulo(1);
    const QString individual = CaminhoPrograma("saida.1/boletos_122.pdf");
    EXPECT_EQ(PaginasDoPdf(individual), 1);
    EXPECT_THAT(CodigosDoPdf(individual), ElementsAre(Barras(1)));
    EXPECT_EQ(impressao_.NomeArquivo(), CaminhoPrograma("saida.1/boletos.pdf"));

    impressao_.LayOut = lReciboTopo;
    impressao_.GravaHTML();
    impressao_.GravaJPG();
    // Three titles at two to a sheet give two images, numbered from 001, and the second holds the
    // third title alone. GravaJPG writes them with the bmp extension.
    EXPECT_THAT(QDir(CaminhoPrograma("saida.1")).entryList(QDir::Files),
                testing::UnorderedElementsAre("boletos.html", "boletos001.bmp", "boletos002.bmp", "boletos_122.pdf"));
    EXPECT_THAT(CodigosDaImagem(CaminhoPrograma("saida.1/boletos002.bmp")), ElementsAre(Barras(2)));

    QBuffer stream;
    stream.open(QIODevice::WriteOnly);
    impressao_.GravaPDFDoTituloEmStream(2, &stream);
    EXPECT_TRUE(stream.data().startsWith("%PDF"));
    // Each export changes these settings for its own run only. An index of -1 means that no single
    // title is selected.
    EXPECT_TRUE(impressao_.Filtro == fiNenhum && impressao_.MostrarPreview && impressao_.MostrarSetup &&
                impressao_.PrinterName == "Laser" && impressao_.IndiceTituloUnico() == -1);

    // Trailing blanks and both kinds of slash are stripped, so the path gets exactly one separator
    // before the bank number.
    impressao_.SetDirLogo("/logos\\/ ");
    EXPECT_EQ(impressao_.ArquivoLogo(), "/logos/237.bmp");
}

TEST_F(Impressao, EveryFailureIsRaised) {
    const auto recusa = [](const char* mensagem) { return ThrowsMessage<TErro>(HasSubstr(mensagem)); };
    QBuffer fechado;
    EXPECT_THAT([] { TImpressaoBoletoRelatorio().GravaPDF(); }, recusa("não está associado a MotorBoleto"));
    // The list is still empty here, so the null stream is reported ahead of it.
    EXPECT_THAT([&] { impressao_.ImprimeTitulosEmStream(nullptr); }, recusa("Stream não pode ser nulo"));
    EXPECT_THAT([&] { impressao_.GravaHTML(); }, recusa("Lista de Boletos está vazia"));
    Emite(1);
    EXPECT_THAT([&] { impressao_.ImprimeTitulosEmStream(&fechado); }, recusa("apenas para o Filtro PDF"));
    // Indexes start at 0, so with one title 1 is already out of range.
    EXPECT_THAT([&] { impressao_.GravaPDFDoTitulo(1); }, recusa("índice 1"));
    // The extension is added to the name, and the message quotes the full name, whose folder does
    // not exist.
    impressao_.SetNomeArquivo("falta/boleto");
    EXPECT_THAT([&] { impressao_.GravaPDF(); }, recusa("falta/boleto.pdf"));

    impressao_.SetNomeArquivo("antigo.pdf");
    GravaArquivo(impressao_.NomeArquivo(), "antes");
    // The first title is sound and the second fails while the pages are being made. The existing
    // file must keep its content, so it may not be opened for writing before the whole document is
    // ready.
    motor_.Emite().ValorDocumento = 123456789012_rs;
    EXPECT_THROW(impressao_.GravaPDF(), TErro) << "the amount does not fit a barcode";
    EXPECT_EQ(LeArquivo(impressao_.NomeArquivo()), "antes");
    // The settings have to come back after an exception too, not just after a normal end.
    EXPECT_TRUE(impressao_.Filtro == fiNenhum && impressao_.IndiceTituloUnico() == -1);
}

TEST_F(Impressao, PreviewDialogAndDirectPrintAllUseThePrinterAndCopiesAsked) {
    TImpressorasDeTeste impressoras;
    TRobo robo;
    Emite(2);
    impressao_.PrinterName = " Jato de Tinta";
    impressao_.SetNumCopias(2);
    impressao_.TituloPreview = "Boletos de março";
    // The answer is registered before ImprimeBoletos is called, so it is waiting when the preview
    // opens.
    robo.Janela("Boletos de março", [](QWidget& visor) {
        Clica(visor, "Imprima");
        SalvaPng(visor, "visor_boleto");
        Tecla(visor, Qt::Key_Return);
    });
    motor_.ImprimeBoletos();
    impressao_.MostrarPreview = false;
    // Two answers for two calls: the first dialog is cancelled and prints nothing, the second one
    // prints.
    robo.Responde("Impressão", "Cancela ( Esc )").Responde("Impressão", "Imprimir ( Enter )");
    impressao_.ImprimeTitulos();
    impressao_.ImprimeTitulos();
    impressao_.MostrarSetup = false;
    impressao_.ImprimeTitulos();

    // One job from the preview, none from the cancelled dialog, one from the confirmed dialog and
    // one sent directly.
    EXPECT_EQ(impressoras.Impressos.size(), 3);
    for (const auto& impresso : impressoras.Impressos) {
        // The printer name keeps its leading blank, unlike the file name, since it must match the
        // installed printer exactly.
        EXPECT_EQ(std::tuple(impresso.Impressora, impresso.Nome, impresso.Copias, impresso.Documento.TotalPaginas()),
                  std::tuple(QString(" Jato de Tinta"), QString("boleto BRADESCO"), 2, 2));
    }
}

}  // namespace
}  // namespace torvic::boleto
