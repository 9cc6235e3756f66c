/*
 * Turns the list of titles into report pages and sends them to the screen, the printer, a file or
 * a stream. Both entry points run the base class's checks and then `GerarRelatorio`, which has
 * `MontaPaginas` lay out the whole document before `Filtro` picks the destination. Without a
 * filter `Apresenta` takes over. The bands of the report share one set of values, which is filled
 * again for each title.
 */
#include "boleto/print/impressao_relatorio.h"

#include <QIODevice>

#include "boleto/print/leiautes/layouts.h"
#include "core/conversao/numeros.h"
#include "platform/report/exportacao.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/impressoras.h"
#include "reports/visor/escolha_impressao.h"
#include "reports/visor/visores.h"

namespace torvic::boleto {

void TImpressaoBoletoRelatorio::ImprimeTitulos() {
    TImpressaoBoleto::ImprimeTitulos();
    GerarRelatorio(nullptr);
}

void TImpressaoBoletoRelatorio::ImprimeTitulosEmStream(QIODevice* stream) {
    TImpressaoBoleto::ImprimeTitulosEmStream(stream);
    // The base class sets this filter for its own stream methods, so the refusal concerns direct
    // calls made under another filter.
    if (Filtro != fiPDF) throw TErro("Impressão por Stream apenas para o Filtro PDF.");
    GerarRelatorio(stream);
}

TDocumento TImpressaoBoletoRelatorio::MontaPaginas(QStringList* incompletos) const {
    const int unico = IndiceTituloUnico();
    const auto titulos = DadosEmMemoria({});
    // The rows are empty and only make the report repeat its bands once per title, or once in all
    // for a single title. The contents come from `valores`.
    for (std::size_t i = 0; i < (unico >= 0 ? 1 : Motor().ListadeBoletos.size()); ++i) titulos->Adiciona({});

    // The bands below refer to this object and to `modelo`, both local, so they must not run after
    // this method has returned.
    TValoresBoleto valores(Motor(), SoftwareHouse);
    CarregarLogo(valores.LogoBanco, Motor().Banco->Numero);
    const TModeloImpresso modelo = ModeloImpresso(LayOut);

    // A band that never prints comes first, and takes the title's values for the others.
    TFaixas faixas = {{.AntesDeImprimir = [&] {
        // With a single title the data has one row, whose position says nothing about the title's
        // place in the list, so the index chosen by the caller is used.
        const int indice = unico >= 0 ? unico : titulos->Atual();
        valores.Preenche(Titulo(indice));
        // `Parcelas` may be shorter than the list; titles past its end keep what `Preenche` gave
        // them.
        if (indice < std::ssize(Parcelas)) valores.DefineParcela(Parcelas[indice].Numero, Parcelas[indice].Total);
        return false;
    }}};
    for (const TFaixaBoleto& faixa : modelo.Faixas) {
        faixas.push_back({.Altura = faixa.Altura,
                          .AntesDeImprimir = [&] { return !faixa.SoNoVerso || valores.Titulo->Verso; },
                          .Desenho = [&](TQuadro& quadro) { faixa.Desenha(quadro, valores); },
                          .NoPe = faixa.NoPe});
    }
    // Comes after the bands that draw, so it reads the flag as they left it for this title. It
    // never prints either.
    faixas.push_back({.AntesDeImprimir = [&] {
        if (incompletos && valores.MensagemIncompleta) incompletos->append(valores.NumeroDocumento);
        return false;
    }});
    std::optional<TTrabalhoLongo> trabalho;
    if (MostrarProgresso) trabalho.emplace("Preparando os boletos");
    return Prepara({.Nome = TituloRelatorio(),
                    .Papel = modelo.Papel,
                    .Margens = modelo.Margens,
                    .Detalhes = {{.Dados = "Titulos", .Linha = faixas}},
                    .Dados = {{"Titulos", titulos}}},
                   trabalho ? TAoProgredir(trabalho->Andamento()) : nullptr);
}

void TImpressaoBoletoRelatorio::GerarRelatorio(QIODevice* stream) {
    TDocumento documento = MontaPaginas();
    if (Filtro == fiNenhum) return Apresenta(std::move(documento));

    // The progress of the layout ended with `MontaPaginas`, so the two are not shown together.
    std::optional<TTrabalhoLongo> trabalho;
    if (MostrarProgresso) trabalho.emplace("Gravando os boletos");
    const TExportacao como{.Progresso = trabalho ? TAoProgredir(trabalho->Andamento()) : nullptr};
    if (Filtro == fiHTML) {
        ExportaHtmlDeImagens(documento, NomeArquivo(), como);
    } else if (Filtro == fiJPG) {
        constexpr double DpiLegivelPorScanner = 200;
        // Each page adds its own number and extension to the name, so the one set before has to
        // go: "slips.jpg" becomes "slips001.bmp" for page 1.
        TrocaExtensao({});
        ExportaImagens(
            documento, [&](int pagina) { return NomeArquivo() + ZerosEsquerda(pagina, 3) + ".bmp"; },
            DpiLegivelPorScanner, como);
    } else if (!stream) {
        // Only the PDF filter is left at this point, with the stream deciding between a file and
        // memory.
        ExportaPdf(documento, NomeArquivo(), como);
    } else if (const QByteArray pdf = PdfDe(documento, como); stream->write(pdf) != pdf.size()) {
        // A partial write counts as a failure too, since a PDF that was cut is of no use.
        throw Erro("Não foi possível gravar o PDF: " + stream->errorString());
    }
}

void TImpressaoBoletoRelatorio::Apresenta(TDocumento documento) const {
    const TTrabalhoImpressao trabalho{
        .Impressora = PrinterName, .Nome = "boleto " + ParaQt(Motor().Banco->Nome), .Copias = NumCopias()};
    // The preview wins over the dialog: `MostrarSetup` matters only when `MostrarPreview` is off,
    // and with both off the pages go straight to the printer.
    if (MostrarPreview) {
        TPreImprimeNovo visor(std::move(documento), {}, true);
        visor.Trabalho = trabalho;
        if (!TituloPreview.isEmpty()) visor.setWindowTitle(TituloPreview);
        visor.Executa();
    } else if (MostrarSetup) {
        ImprimeComDialogo(documento, trabalho);
    } else {
        ImprimePaginas(documento, trabalho);
    }
}

}  // namespace torvic::boleto
