/*
 * Lays the texts of each page on a character grid. Texts are split into lines with boxes of their
 * own, grouped into rows by `EmFileiras`, and each row is padded into one string. The rows of all
 * requested pages are gathered first and written together at the end.
 */
#include "platform/report/formatos/comum.h"
#include "platform/report/metrica.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

/// Narrow enough for the small type of a listing to keep its columns.
constexpr double MmPorColuna = 1.25;

struct TTrecho {
    QRectF Caixa;
    QString Texto;
    TAlinhamento Alinhamento;
};

QString SemAcentos(QStringView texto) {
    // Decomposition separates each letter from its accent, and the marks are then dropped: "ção"
    // becomes "cao".
    return texto.toString().normalized(QString::NormalizationForm_D).removeIf([](QChar c) { return c.isMark(); });
}

std::vector<TTrecho> Trechos(const TPagina& pagina) {
    std::vector<TTrecho> trechos;
    for (const TOpTexto& op : TextosDe(pagina.Operacoes)) {
        QRectF caixa = op.Caixa;
        for (const QStringView linha : op.Linhas()) {
            // An empty line yields no piece but still moves the box down, so the lines after it
            // keep their height on the page.
            if (!linha.isEmpty()) trechos.push_back({caixa, SemAcentos(linha), op.Alinhamento});
            caixa.translate(0, TMetrica::De(op.Fonte).AlturaLinha());
        }
    }
    return trechos;
}

QString Linha(const std::vector<TTrecho>& fileira, double margem) {
    QString linha;
    for (const TTrecho& trecho : fileira) {
        const qsizetype inicio = qRound((trecho.Caixa.left() - margem) / MmPorColuna);
        // With a margin of 10, a box from 35 to 60 covers columns 20 to 40. A right-aligned
        // "12,50" leaves 15 spare and starts at column 35.
        const qsizetype sobra = qRound((trecho.Caixa.right() - margem) / MmPorColuna) - inicio - trecho.Texto.size();
        const qsizetype recuo = trecho.Alinhamento == TAlinhamento::Direita  ? sobra
                                : trecho.Alinhamento == TAlinhamento::Centro ? sobra / 2
                                                                             : 0;
        // At least one space separates neighbours; a text whose place is already taken is pushed
        // right, not cut.
        linha = linha.leftJustified(std::max(inicio + recuo, linha.isEmpty() ? 0 : linha.size() + 1)) + trecho.Texto;
    }
    return linha;
}

}  // namespace

void ExportaTexto(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    QStringList linhas;
    std::optional<double> margem;
    ParaCadaPagina(documento, como, [&](int pagina) {
        const std::vector<TTrecho> trechos = Trechos(documento.Paginas[pagina - 1]);
        if (trechos.empty()) return;
        // The margin is taken from the first page that has text and kept for the rest, so columns
        // line up across pages.
        if (!margem)
            margem = std::ranges::min(trechos, {}, [](const TTrecho& t) { return t.Caixa.left(); }).Caixa.left();
        for (const auto& fileira : EmFileiras(trechos)) linhas.append(Linha(fileira, *margem));
    });
    GravaLinhas(caminho, linhas);
}

}  // namespace torvic
