/*
 * Prints lists of text lines in one of four ways. ImprimeTexto picks the way from the printer
 * type: sheets, a receipt, a prepared file, or the raw printer. The first three fill a
 * TFolhaDeTexto, which hands its pages to ImprimePaginas, while the raw way sends line after line
 * to the shared Impressoras.PrintDos. ImprimeDos instead gathers lines over several calls in a
 * static list and prints or saves them on the closing call.
 */
#include "reports/impressao_texto.h"

#include <QFileInfo>

#include "core/mensagem.h"
#include "platform/report/metrica.h"
#include "platform/report/quadro.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "reports/impressoras.h"
#include "reports/textos.h"

namespace torvic {
namespace {

// Used when the raw printer cannot be opened, and by ImprimeDos when a step names no file.
const QString ArquivoPadrao = "PrintDos.txt";

QString GravaNaPastaTxt(const QString& nome, const QStringList& linhas) {
    // The name is checked before a path is built from it, so a refused name writes nothing.
    if (!NomeSimples(nome)) throw Erro("Nome de arquivo inválido: " + nome);
    const QString caminho = PreparaCaminho("txt/" + nome);
    GravaLinhas(caminho, linhas);
    return caminho;
}

/// On the raw printer as it is named now.
void ImprimeCru(const QStringList& linhas) {
    TRAWPrinter& impressora = Impressoras.PrintDos;
    // Not being able to open the printer is no error here: the text goes to the default file
    // instead. The file is written while the message is being put together, so it exists by the
    // time the user reads about it.
    if (!impressora.OpenDocument())
        return Informa("Não há impressora de texto disponível. O texto foi gravado em " +
                       GravaNaPastaTxt(ArquivoPadrao, linhas));
    for (const QString& linha : linhas) impressora.WriteLine(linha);
    // Only a successful close counts as printed. Otherwise the document is aborted before the
    // exception leaves, so the shared printer object does not keep it open.
    if (impressora.CloseDocument()) return;
    impressora.AbortDocument();
    throw Erro("A impressora [" + impressora.PrinterName + "] não aceitou a impressão");
}

/// Lines of fixed-pitch text, one under the other, on pages of the current printer.
class TFolhaDeTexto {
public:
    TFolhaDeTexto(QPointF margem, double altura) : margem_(margem), y_(margem.y()) {
        documento_.Papel = {LeTamanhoPapel().width(), altura};
    }

    void Escreve(const QString& texto, const TFonte& fonte, double passo) {
        // The box reaches from the left margin to the right edge of the paper; there is no right
        // margin.
        pagina_.Texto({margem_.x(), y_, documento_.Papel.width() - margem_.x(), passo}, texto, {.Fonte = fonte});
        y_ += passo;
        // The lowest point reached on any page. NovaPagina does not reset it, because Imprime
        // sizes the paper by it.
        fim_ = std::max(fim_, y_);
    }

    double Y() const { return y_; }
    void Risca() { pagina_.Linha({0, y_}, {documento_.Papel.width(), y_}); }

    void NovaPagina() {
        // The exchange moves the drawing out and leaves pagina_ empty, so the next page starts
        // blank.
        documento_.Paginas.push_back({std::exchange(pagina_.Operacoes, {})});
        y_ = margem_.y();
    }

    /// The paper grows to hold the longest page, as a roll does.
    void Imprime() {
        // Closes the page in progress. Nothing is added when a page has just been closed, but an
        // empty list of lines still gives one blank page.
        if (y_ > margem_.y() || documento_.Paginas.empty()) NovaPagina();
        // With a height of 200 and text down to 310, the paper becomes 311 high; shorter text
        // leaves it at 200.
        documento_.Papel.setHeight(std::max(documento_.Papel.height(), fim_ + 1));
        ImprimePaginas(documento_);
    }

private:
    TDocumento documento_;
    TQuadro pagina_;
    QPointF margem_;
    double y_;
    double fim_ = 0;
};

/// Receipt printers have 8 dots to the millimetre.
constexpr double Ponto = 0.125;

TFonte FonteDeCupom(int pontos) {
    return {.Pontos = static_cast<float>(pontos), .Negrito = true, .Fixa = true};
}

void ImprimeEmFolhas(const QStringList& linhas) {
    constexpr double Borda = 6;
    const TFonte fonte{.Pontos = 12, .Fixa = true};
    const double passo = TMetrica::De(fonte).AlturaLinha() + 0.2;
    const double altura = LeTamanhoPapel().height();
    TFolhaDeTexto folha({Borda, Borda}, altura);
    for (const QString& linha : linhas) {
        // Tested before writing, so that no line crosses the lower border: on paper 297 high, a
        // line that would end below 291 starts a new page.
        if (folha.Y() + passo > altura - Borda) folha.NovaPagina();
        folha.Escreve(linha, fonte, passo);
    }
    folha.Imprime();
}

void ImprimeCupom(const QStringList& linhas, int pontos, bool comPaginas) {
    TFolhaDeTexto folha({10 * Ponto, 0}, LeTamanhoPapel().height());
    for (const QString& linha : linhas) {
        // A line may carry its own font size after "#$": "TOTAL#$12" prints "TOTAL" at 12 points.
        // When the two characters after the mark are no positive number, the general size is used.
        if (const qsizetype marca = linha.indexOf("#$"); marca < 0) {
            folha.Escreve(linha, FonteDeCupom(pontos), 30 * Ponto);
        } else {
            const int tamanho = linha.mid(marca + 2, 2).toInt();
            const TFonte fonte = FonteDeCupom(tamanho > 0 ? tamanho : pontos);
            const QString texto = linha.left(marca);
            // Marked lines take steps of 45 dots instead of 30. Their first 20 characters go on
            // one line and up to 22 more on a second.
            folha.Escreve(texto.left(20), fonte, 45 * Ponto);
            if (texto.size() > 20) folha.Escreve(texto.mid(20, 22), fonte, 45 * Ponto);
        }
        // 2400 dots are 300 mm. Plain lines advance 3.75 mm, so 80 of them reach exactly 300 and
        // the page ends after the 81st, with a rule under it.
        if (comPaginas && folha.Y() > 2400 * Ponto) {
            folha.Risca();
            folha.NovaPagina();
        }
    }
    folha.Imprime();
}

/// This printer takes a file that the caller prepared, after an empty page.
void ImprimeNaProcomp() {
    const QString arquivo = CaminhoPrograma("txt/relg.txt");
    if (!QFileInfo::exists(arquivo)) throw Erro("O arquivo " + arquivo + " não foi encontrado");
    TFolhaDeTexto folha({}, LeTamanhoPapel().height());
    folha.NovaPagina();
    folha.Escreve("  ", FonteDeCupom(5), 15 * Ponto);
    for (const QString& linha : LeLinhas(arquivo)) folha.Escreve("   " + linha, FonteDeCupom(5), 15 * Ponto);
    folha.Escreve("  ", FonteDeCupom(5), 15 * Ponto);
    folha.Imprime();
}

}  // namespace

void ImprimeLinhasDos(const QStringList& linhas) {
    // Set on each call, since the printer object is shared. ImprimeTexto goes to ImprimeCru
    // without this step and so keeps whatever name is there.
    Impressoras.PrintDos.PrinterName = Impressoras.ImpressoraPadrao;
    ImprimeCru(linhas);
}

void ImprimeDos(const TPassoDos& passo) {
    // Lives across calls, so a job is a series of steps: one that opens drops leftovers, the
    // others add their line, and the closing one uses up the list without adding its own.
    static QStringList linhas;
    Protege([&] {
        const QString arquivo = passo.Arquivo.isEmpty() ? ArquivoPadrao : passo.Arquivo;
        const bool mostrar = passo.Mostrar && passo.EmArquivo;
        if (passo.Abrir) linhas.clear();
        if (!passo.Fechar) {
            linhas.append(passo.Linha);
            if (mostrar) MostraMemo({.Memo = linhas.join('\n')});
        } else if (!passo.EmArquivo) {
            // The list is emptied before printing starts, so a failed job leaves no lines for the
            // next.
            ImprimeLinhasDos(std::exchange(linhas, {}));
        } else {
            GravaNaPastaTxt(arquivo, std::exchange(linhas, {}));
            if (mostrar) MostraMemo({.Arquivo = arquivo});
        }
    });
}

void ImprimeTexto(const QString& tipoImpressora, int pontos, const QStringList& linhas) {
    // The type is searched for inside this list, not the reverse, so part of a name such as
    // "TM-T81" matches. An empty type would match too, hence the test for it below.
    static const QString Termicas =
        "TÉRMICA FAST,EPSON TM-T20,EPSON TM-T81,TÉRMICA COM ENDEREÇO,BEMATECH - MP4200TH,BEMATECH - MP4000TH,"
        "BEMATECH - MP2100TH,BEMATECH - MP2500TH,BEMATECH - MP20MI";
    if (Iguais(tipoImpressora, "Laser ou Deskjet"))
        ImprimeEmFolhas(linhas);
    else if (tipoImpressora.contains("cartaocredito") || Iguais(tipoImpressora, "Elgin"))
        ImprimeCupom(linhas, pontos, true);
    else if (Iguais(tipoImpressora, "Procomp"))
        ImprimeNaProcomp();
    else if (!tipoImpressora.isEmpty() && Termicas.contains(tipoImpressora.toUpper()))
        ImprimeCupom(linhas, pontos, false);
    else
        ImprimeCru(linhas);
}

}  // namespace torvic
