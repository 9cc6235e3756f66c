/*
 * These tests open reports in the preview windows, drive them with keys and clicks, and check what
 * was printed, saved, mailed or shown. Reports come either from a generated listing of titles or
 * from small templates written into the fastreport folder. Results are read back from the files,
 * the text of the PDFs or the jobs in impressoras_.Impressos. Messages and file dialogs are
 * answered through robo_, whose answers are queued before the action that needs them. Printer
 * choices live in the shared Impressoras object, so the steps within a test depend on their order.
 */
#include "reports/visor/visores.h"

#include <QAbstractItemView>
#include <QTest>

#include "apoio.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"
#include "reports/modelos.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

class Visores : public TTesteDeRelatorio {
protected:
    // The preview is still open when PreparaRelatorio returns, so the test can look it up and
    // drive it directly. 150 lines fill three pages, a figure several tests rely on.
    static TPreImprimeNovo& Abre(int linhas, const TSaidaRelatorio& saida = {}) {
        PreparaRelatorio(ListagemDeTitulos(linhas).Layout(), saida);
        return *FormAberto<TPreImprimeNovo>();
    }

    // Adds the header line that a template must begin with. Tests that need a file to be refused
    // write it with GravaArquivo instead.
    static void GravaModelo(const QString& nome, const QByteArray& corpo) {
        GravaArquivo(PreparaCaminho("fastreport/" + nome), "modelo 1\n" + corpo);
    }

    // Each row ends its page through pagina_depois, so three rows give three pages, and page 2
    // reads "RECIBO CLIENTE 2 ANA 2/3". The request spells the file name in another case than the
    // one on disk, which the loader has to accept.
    static TPedidoFast Pedido(TSaidaRelatorio saida = {}) {
        GravaModelo("recibo.fr3", R"(detalhe Frx01
  linha 10 pagina_depois
    texto 0 0 190 5 "[TituloPrincipal] [cliente] [Operador] [Pagina]/[PaginasTotal]")");
        return {
            .Modelo = "Recibo.FR3", .TituloPrincipal = "RECIBO", .Dados = {ListagemDeTitulos(3).Dados}, .Saida = saida};
    }

    // QDir lists names in sorted order by default, which lets the callers compare with an ordered
    // list.
    static QStringList Arquivos(const QString& pasta) { return QDir(CaminhoPrograma(pasta)).entryList(QDir::Files); }
};

TEST_F(Visores, AListingIsPagedZoomedAndSavedAsPdf) {
    TForm chamador("Contas");
    // The return control is the second edit, so focus found there at the end was put there and is
    // not just the form's first field.
    auto* retorno = new TEdit;
    chamador.Monta({new TEdit, retorno});
    Ativa(chamador);
    TPreImprimeNovo& visor = Abre(150, {.ControleRetornoRelatorio = retorno});
    SalvaPng(visor, "visor_novo");
    EXPECT_EQ(visor.LblPreviewPage->text(), "Pág. 1/3");
    EXPECT_EQ(visor.SpZoom->text(), "105 %");
    Tecla(visor, Qt::Key_PageDown);
    Digita(visor, "+");
    // The two labels are joined: page "2/3" followed by "115 %", one step of 10 above the opening
    // 105.
    EXPECT_EQ(visor.LblPreviewPage->text() + visor.SpZoom->text(), "Pág. 2/3115 %");
    // Twelve steps down from 115 would give -5, so the zoom stops at its floor of 10.
    Digita(visor, "------------");
    EXPECT_EQ(visor.SpZoom->text(), "10 %");
    Clica(visor, "Várias");
    SalvaPng(visor, "visor_varias");

    // The ".12" must not be taken for an extension: the file still gets .pdf added.
    robo_.Arquivo(PreparaCaminho("pdf/lista 26.12"));
    Clica(visor, "PDF");
    const QString pdf = CaminhoPrograma("pdf/lista 26.12.pdf");
    EXPECT_TRUE(std::ranges::any_of(FormsAbertos(), [&](TForm* form) { return TextoDaJanela(*form).contains(pdf); }));
    const QString texto = TextoDoPdf(pdf);
    EXPECT_EQ(PaginasDoPdf(pdf), 3);
    EXPECT_EQ(texto.count("Cliente Vencimento Valor"), 3);
    EXPECT_EQ(texto.count("05/03/24 1.234,50"), 150);
    // 150 rows of 1.234,50 make 185.175,00. The total appears once, while the column heading above
    // is repeated on each of the three pages.
    EXPECT_EQ(texto.count("Total Previsto: 185.175,00"), 1);

    Tecla(visor, Qt::Key_Escape);
    // Closing the preview and handing focus back may finish after the key press, so the test waits
    // for both together.
    EXPECT_TRUE(EsperaAte([&] { return !FormAberto<TPreImprimeNovo>() && chamador.focusWidget() == retorno; }));
}

TEST_F(Visores, PrintsTheRangeOnThePickedPrinterAndRefusesABackwardOne) {
    TPreImprimeNovo& visor = Abre(150);
    Clica(visor, "Imprima");
    EXPECT_NE(BotaoDe(visor, "Todas as 3 páginas"), nullptr);
    SalvaPng(visor, "visor_imprimir");
    // A range from 3 to 2 must be refused with the message and leave no job behind.
    Preenche(ControleDe(visor, "PaginaInicio"), "3");
    Preenche(ControleDe(visor, "PaginaFim"), "2");
    robo_.Ok("ANA, a página final da faixa não pode ser menor que a Inicial., por favor Verifique !!!");
    Tecla(visor, Qt::Key_Return);
    EXPECT_TRUE(impressoras_.Impressos.empty());

    // The end page still holds 2 from the refused attempt, so the range becomes 2 to 2.
    Preenche(ControleDe(visor, "PaginaInicio"), "2");
    auto* impressora = ControleDe<TCombo>(visor, "NomeImpressora");
    // The first pass moves down one printer and accepts it with Return. The second presses Shift,
    // which moves nothing, and accepts the same item again. In both, Return belongs to the open
    // list and must not start printing.
    for (const auto tecla : {Qt::Key_Down, Qt::Key_Shift}) {
        Foco(impressora);
        impressora->showPopup();
        QTest::keyClick(impressora->view(), tecla);
        QTest::keyClick(impressora->view(), Qt::Key_Return);
    }
    EXPECT_TRUE(impressoras_.Impressos.empty());
    Tecla(visor, Qt::Key_Return);
    ASSERT_EQ(impressoras_.Impressos.size(), 1);
    const TTrabalhoImpressao& trabalho = impressoras_.Impressos[0];
    // The job keeps the installed name with its leading space, whereas ImpressoraAtual gives it
    // trimmed and in capitals.
    EXPECT_EQ(std::tuple(trabalho.Impressora, trabalho.Paginas.De, trabalho.Paginas.Ate),
              std::tuple(QString(" Jato de Tinta"), 2, 2));
    EXPECT_EQ(ImpressoraAtual(), "JATO DE TINTA");
    EXPECT_EQ(Impressoras.ImpressoraPadrao, "");
}

TEST_F(Visores, WithNoPrinterOnePageIsPrintedToAPdf) {
    // With only the PDF printer installed, confirming the print panel asks for a file name and
    // writes the page there.
    Impressoras.Instaladas = [] { return QStringList{ImpressoraPdf}; };
    Impressoras.ImpressoraPadrao = ImpressoraPdf;
    Imprime(ListagemDeTitulos(1).Layout());
    TPreImprime& visor = *FormAberto<TPreImprime>();
    Tecla(visor, Qt::ALT | Qt::Key_P);
    SalvaPng(visor, "visor_simples");
    EXPECT_NE(BotaoDe(visor, "Só tem uma Página"), nullptr);
    EXPECT_FALSE(ControleDe(visor, "PaginaFim")->isEnabled());
    robo_.Arquivo(PreparaCaminho("pdf/uma.pdf"));
    Tecla(visor, Qt::Key_Return);
    EXPECT_EQ(PaginasDoPdf(CaminhoPrograma("pdf/uma.pdf")), 1);
}

TEST_F(Visores, TheSavePanelCompletesNamesAndStaysOpenAfterAFailure) {
    TPreImprimeNovo& visor = Abre(150);
    Clica(visor, "Txt");
    // Two messages are expected in this order: one for the blank name, then one for a folder that
    // does not exist. The second shows "falta/a.txt", so the extension was added before the write
    // was tried.
    robo_.Ok("ANA, Define o Nome do Arquivos que será Gravado !!!").Ok("falta/a.txt");
    Digita(visor, " \n");
    Preenche(ControleDe(visor, "FileName"), "falta/a\n");
    ASSERT_NE(visor.PainelAberto(), nullptr);
    Preenche(ControleDe(visor, "FileName"), "lista-1\n");
    EXPECT_EQ(visor.PainelAberto(), nullptr);
    EXPECT_EQ(LeLinhas(CaminhoPrograma("txt/lista-1.txt")).filter("05/03/24").size(), 150);

    Clica(visor, "Excel");
    Digita(visor, "lista\n");
    EXPECT_THAT(Arquivos("xls"), ElementsAre("lista.xlsx"));

    // The existing file must survive the first answer, No, and be replaced after the second, Yes.
    GravaArquivo(CaminhoPrograma("xls/lista.xlsx"), "de ontem");
    Clica(visor, "Excel");
    robo_.Nao("[lista.xlsx] já existe").Sim("[lista.xlsx] já existe");
    Digita(visor, "lista\n");
    EXPECT_EQ(LeArquivo(CaminhoPrograma("xls/lista.xlsx")), "de ontem");
    // Return alone is enough, because the panel stayed open with the name still typed in.
    Digita(visor, "\n");
    // An xlsx file is a zip archive, and those begin with the letters PK.
    EXPECT_TRUE(LeArquivo(CaminhoPrograma("xls/lista.xlsx")).startsWith("PK"));

    Clica(visor, "HTML");
    SalvaPng(visor, "visor_gravar");
    Digita(visor, "lista.html");
    Preenche(ControleDe(visor, "PaginaFim"), "1\n");
    // The "<" after "CLIENTE 1" keeps it from matching CLIENTE 10 or CLIENTE 100. The last client
    // is absent because the range ends at page 1.
    EXPECT_THAT(LeArquivo(CaminhoPrograma("htm/lista.html")).toStdString(),
                AllOf(HasSubstr("CLIENTE 1<"), Not(HasSubstr("CLIENTE 150"))));
}

TEST_F(Visores, TheComposerOpensOnlyOnFilesThatWereWritten) {
    std::vector<TEmailRelatorio> abertos;
    QString mensagem;
    // Puts the shared callback back when the test ends. Without it, the lambda would outlive the
    // local variables it captures by reference.
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) {
        abertos.push_back(email);
        // The message file is read while the composer is being opened, so the check does not
        // depend on the file remaining afterwards.
        mensagem = LeArquivo(email.Mensagem);
    };
    TPreImprimeNovo& visor = Abre(1, {.EmailPendente = "a@b.com"});
    // A folder holding the output's name makes the PDF impossible to write. The first click must
    // then show a message and not open the composer; once the folder is gone, the second click
    // opens it, hence exactly one entry.
    QDir(PastaPrograma()).mkdir("pdfrel.pdf");
    robo_.Ok("pdfrel.pdf");
    Clica(visor, "E-mail");
    QDir(PastaPrograma()).rmdir("pdfrel.pdf");
    Clica(visor, "E-mail");
    ASSERT_EQ(abertos.size(), 1);
    EXPECT_THAT(abertos[0].Imagens, ElementsAre(CaminhoPrograma("p001pdfrel.jpg")));
    EXPECT_THAT(mensagem.toStdString(), HasSubstr("cid:IMAGE1"));
    EXPECT_EQ(abertos[0].Destinatario, "a@b.com");
}

TEST_F(Visores, ATemplateIsPreviewedWithItsVariablesAndATypedZoom) {
    robo_.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        SalvaPng(visor, "visor_modelo");
        EXPECT_EQ(Lido(visor.Documento(), 2), "RECIBO CLIENTE 2 ANA 2/3\n");
        // The box shows a factor with a decimal comma, while Zoom() returns a percentage: typing
        // 1,5 gives 150. Text that is not a number gives 100.
        QStringList zooms;
        for (const char* teclas : {"-", "+"}) {
            Digita(visor, teclas);
            zooms << visor.SpZoom->text();
        }
        for (const char* digitado : {"1,5\n", "abc\n"}) {
            Preenche(visor.SpZoom, digitado);
            zooms << QString::number(visor.Paginas->Zoom());
        }
        EXPECT_THAT(zooms, ElementsAre("0,25", "1,25", "150", "100"));
        Clica(visor, "PDF");
        // The extension is added even though the typed name already ends in it, so the file looked
        // for below is relatorio.pdf.pdf.
        Digita(visor, "relatorio.pdf\n");
    });
    EXPECT_TRUE(ImprimeFast(Pedido()));
    EXPECT_EQ(PaginasDoPdf(CaminhoPrograma("pdf/relatorio.pdf.pdf")), 3);
}

TEST_F(Visores, ReportsPrintTheirCopiesAndExportUnderTheirNames) {
    EscolheImpressora("jato de tinta");
    EXPECT_TRUE(ImprimeFast(Pedido({.Modo = TModoRelatorio::Imprimir, .Copias = 3})));
    PreparaRelatorio(ListagemDeTitulos(1).Layout(), {.Modo = TModoRelatorio::Imprimir, .Copias = 0});
    // Three copies of the template become three separate jobs. The listing adds one more, and its
    // request for 0 copies is raised to 1.
    ASSERT_EQ(impressoras_.Impressos.size(), 4);
    EXPECT_EQ(Lido(impressoras_.Impressos[2].Documento, 1), "RECIBO CLIENTE 1 ANA 1/3\n");
    EXPECT_EQ(impressoras_.Impressos[2].Impressora, " Jato de Tinta");
    EXPECT_EQ(impressoras_.Impressos[3].Copias, 1);

    EXPECT_TRUE(ImprimeFast(Pedido({.Modo = TModoRelatorio::Tablet})));
    PreparaRelatorio(ListagemDeTitulos(1).Layout(), {.Modo = TModoRelatorio::Email, .NomeArquivo = "Lista"});
    // The tablet output has one image for each of the three pages plus the PDF. The e-mail output
    // turns the given name "Lista" into lower case.
    EXPECT_THAT(Arquivos("tablet"), ElementsAre("relimg.1.jpg", "relimg.2.jpg", "relimg.3.jpg", "relimg.pdf"));
    EXPECT_THAT(Arquivos("brisa/email"), ElementsAre("lista.pdf", "p001lista.jpg"));
}

TEST_F(Visores, NoTemplatePrintsAStoredPassword) {
    GravaSql("update configgeral set conta='contas',senha='segredo'");
    // The two fields stand side by side, so a leaked password would show as "contassegredo". The
    // expected text has only the account, since senha prints as nothing.
    GravaModelo("senha.fr3", "titulo 5\n  texto 0 0 90 5 \"[conta][senha]\"");
    const TPedidoFast pedido{.Modelo = "senha.fr3", .Dados = {DadosDe(LeSql("select * from configgeral"))}};
    EXPECT_EQ(Lido(Prepara(CarregaModelo(pedido))), "contas\n");
}

TEST_F(Visores, ALocalTemplateWinsAndABadOneGivesAMessage) {
    GravaModelo("notaservico.fr3", "titulo 5\n  texto 0 0 90 5 \"Minha [Numero]\"");
    // The service note has a layout of its own, but a file of this name in the fastreport folder
    // takes its place.
    EXPECT_EQ(Lido(Prepara(TTcNotaServico{.QrNumero = "7"}.Layout())), "Minha 7\n");
    QFile::remove(CaminhoPrograma("fastreport/notaservico.fr3"));

    GravaArquivo(CaminhoPrograma("fastreport/outro.fr3"), "<?xml version=\"1.0\"?>");
    GravaModelo("campo.fr3", "titulo 5\n  texto 0 0 90 5 \"[nada]\"");
    // The cases are a missing file, a file without the template header, a field that no data
    // supplies, and a path leading out of the template folder. Each must show its message and
    // return false instead of throwing.
    const std::pair<const char*, const char*> casos[] = {{"falta.fr3", "falta.fr3 não foi encontrado"},
                                                         {"outro.fr3", "não é um modelo de relatório"},
                                                         {"campo.fr3", "\"nada\" não encontrado"},
                                                         {"../torvic.ini", "inválido"}};
    for (const auto& [modelo, mensagem] : casos) {
        robo_.Ok(mensagem);
        EXPECT_FALSE(ImprimeFast({.Modelo = modelo})) << modelo;
    }
    // A refused file is left where it was.
    EXPECT_TRUE(QFile::exists(CaminhoPrograma("fastreport/outro.fr3")));
}

TEST_F(Visores, ATemplateRenewedOnTheFirmsServerArrives) {
    const TServidorFtp ftp;
    const TContaFtp conta = ftp.Conta();
    GravaArquivo(CaminhoPrograma("servicos.ini"), QString("[downloads]\nendereco=%1\nusuario=%2\nsenha=\"%3\"\n")
                                                      .arg(conta.Endereco, conta.Usuario, conta.Senha)
                                                      .toUtf8());
    struct TCaso {
        const char* Nome;
        const char* NoServidor;
        int IdadeNoServidor;
        const char* Impresso;
    };
    // The local copy is always 2 days old. A server copy aged 1 day is newer and replaces it, and
    // one aged 3 days does not. A newer file that is not a template, or no file at all, also
    // leaves the local one in use.
    const TCaso casos[] = {{"renovado.fr3", "modelo 1\ntitulo 5\n  texto 0 0 90 5 \"Novo\"", 1, "Novo\n"},
                           {"antigo.fr3", "modelo 1\ntitulo 5\n  texto 0 0 90 5 \"Novo\"", 3, "Local\n"},
                           {"alheio.fr3", "<?xml version=\"1.0\"?>", 1, "Local\n"},
                           {"ausente.fr3", nullptr, 1, "Local\n"}};
    // Must run after the file is written, since writing sets the time anew. QFile changes the time
    // only on an open file, and ASSERT_TRUE needs a lambda that returns void.
    const auto envelhece = [](const QString& caminho, int dias) {
        QFile arquivo(caminho);
        ASSERT_TRUE(arquivo.open(QIODevice::ReadWrite));
        arquivo.setFileTime(QDateTime::currentDateTime().addDays(-dias), QFileDevice::FileModificationTime);
    };
    for (const auto& [nome, noServidor, idade, impresso] : casos) {
        GravaModelo(nome, "titulo 5\n  texto 0 0 90 5 \"Local\"");
        envelhece(CaminhoPrograma(QString("fastreport/") + nome), 2);
        if (noServidor) {
            const QString remoto = ftp.Caminho(QString("public/base501/fastreport/") + nome);
            GravaArquivo(remoto, noServidor);
            envelhece(remoto, idade);
        }
        EXPECT_EQ(Lido(Prepara(CarregaModelo({.Modelo = nome}))), impresso) << nome;
    }
    // The replaced local template is kept beside the new one with .anterior added to its name.
    EXPECT_TRUE(LeArquivo(CaminhoPrograma("fastreport/renovado.fr3.anterior")).contains("Local"));
}

TEST_F(Visores, PrintersAreFoundByNameAndChosenInTheDialog) {
    EXPECT_TRUE(VerificaImpressora(" laser ", true));
    EXPECT_FALSE(VerificaImpressora("", true));
    // With a third argument the failure shows no message, so none is queued here. The same lookup
    // without it, below, does warn the user.
    EXPECT_FALSE(VerificaImpressora("Sumida", true, "Tablet"));
    robo_.Ok("ANA, a impressora [Sumida] não foi encontrada");
    EXPECT_FALSE(VerificaImpressora("Sumida", true));
    EXPECT_EQ(LinhasDoLog("Tablet").size() + LinhasDoLog("Impressora").size(), 2);

    robo_.Janela<TFrmEscolherImpressora>([](TFrmEscolherImpressora& form) {
        SalvaPng(form, "escolher_impressora");
        EXPECT_EQ(form.NomeImpressora->currentText(), "LASER");
        // Typing "j" selects the printer whose name starts with that letter, and Return confirms
        // it.
        Digita(form, "j\n");
    });
    EscolheImpressoraForm();
    EscolheImpressora(" laser ");
    // The two names are joined: the current printer in capitals, then the name for line printing,
    // trimmed but in lower case.
    EXPECT_EQ(ImpressoraAtual() + Impressoras.PrintDos.PrinterName, "LASERlaser");
    EscolheImpressora("Sumida");
    EXPECT_EQ(ImpressoraAtual(), "JATO DE TINTA") << "the default that the dialog set";
}

}  // namespace
}  // namespace torvic
