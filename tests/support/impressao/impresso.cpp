/*
 * Reads printed output back for checking, by two routes. Files go through command-line tools run
 * by Saida, whose output is parsed into text, sizes or codes; documents still in memory are walked
 * operation by operation. The layout check reduces each upright text to one ink rectangle per line
 * with Tinta, turns the other operations on the page into rectangles with Obstaculos, and reports
 * intersections. A tool's failure is recorded without stopping the test, so callers go on with
 * whatever output there was.
 */
#include "support/impressao/impresso.h"

#include <gtest/gtest.h>

#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "platform/report/formatos/comum.h"
#include "platform/report/metrica.h"
#include "platform/report/pintura.h"

namespace torvic {
namespace {

QString Saida(const QString& programa, const QStringList& argumentos, int codigoTolerado = 0) {
    QProcess processo;
    processo.start(programa, argumentos);
    const bool terminou = processo.waitForFinished(120'000);
    // With the default of 0 the tolerated code adds nothing to plain success; a caller passes
    // another when a tool uses a nonzero exit for a harmless result.
    if (!terminou || (processo.exitCode() != 0 && processo.exitCode() != codigoTolerado))
        ADD_FAILURE() << programa.toStdString() << " failed: " << processo.readAllStandardError().toStdString();
    return QString::fromUtf8(processo.readAllStandardOutput());
}

QStringList SoAPagina(int pagina) {
    // No range at all leaves the tool to its own default; page 3 gives -f 3 -l 3.
    if (pagina == 0) return {};
    return {"-f", QString::number(pagina), "-l", QString::number(pagina)};
}

/// Where the ink of each line lies, from the top of its capitals to its baseline.
QList<QRectF> Tinta(const TOpTexto& op) {
    const TMetrica& metrica = TMetrica::De(op.Fonte);
    QList<QRectF> linhas;
    double y = op.Caixa.top();
    for (const QStringView linha : op.Linhas()) {
        const double largura = metrica.Largura(linha);
        const double recuo = (op.Caixa.width() - largura) * static_cast<int>(op.Alinhamento) / 2;
        // The top fifth of the ascent is left out: with y at 50 and an ascent of 10, the ink runs
        // from 52 to the baseline at 60.
        linhas.append({op.Caixa.left() + recuo, y + metrica.Ascendente() * 0.2, largura, metrica.Ascendente() * 0.8});
        y += metrica.AlturaLinha();
    }
    return linhas;
}

/// What no text may touch.
QList<QRectF> Obstaculos(const TOperacao& operacao) {
    // QRectF never intersects a rectangle without width or height, so a straight stroke gets a
    // hundredth of thickness. A slanting one counts as its whole bounding box.
    const auto traco = [](QPointF de, QPointF ate) { return QRectF(de, ate).adjusted(0, 0, 0.01, 0.01); };
    if (const auto* op = std::get_if<TOpTexto>(&operacao)) return op->Girado ? QList<QRectF>() : Tinta(*op);
    if (const auto* op = std::get_if<TOpLinha>(&operacao)) return {traco(op->Linha.p1(), op->Linha.p2())};
    if (const auto* op = std::get_if<TOpImagem>(&operacao)) return {op->Caixa};
    if (const auto* op = std::get_if<TOpPoligono>(&operacao)) return {op->Pontos.boundingRect()};
    if (const auto* op = std::get_if<TOpModulos>(&operacao)) return {op->Caixa};
    // Only the four edges count, so a text inside a frame is no defect.
    const QRectF c = std::get<TOpRetangulo>(operacao).Caixa;
    return {traco(c.topLeft(), c.topRight()), traco(c.topLeft(), c.bottomLeft()), traco(c.topRight(), c.bottomRight()),
            traco(c.bottomLeft(), c.bottomRight())};
}

}  // namespace

QString TextoDoPdf(const QString& caminho, int pagina) {
    return Saida("pdftotext", SoAPagina(pagina) << "-layout" << caminho << "-").replace(QRegularExpression(" +"), " ");
}

int PaginasDoPdf(const QString& caminho) {
    return QRegularExpression(R"(\nPages: +(\d+))").match(Saida("pdfinfo", {caminho})).captured(1).toInt();
}

QSize PapelDoPdf(const QString& caminho) {
    const auto pontos = QRegularExpression(R"(Page size: +([\d.]+) x ([\d.]+))").match(Saida("pdfinfo", {caminho}));
    // PDF points are 1/72 inch: 595 x 842 comes to about 209.9 x 297.04 mm, rounded to 210 x 297.
    return (QSizeF(pontos.captured(1).toDouble(), pontos.captured(2).toDouble()) * MmPorPolegada / 72).toSize();
}

QStringList CodigosDaImagem(const QString& caminho) {
    constexpr int NadaEncontrado = 4;
    const QStringList argumentos = {"-q", "--raw", "--nodbus", "-Sdisable", "-Si25.enable", "-Sqrcode.enable", caminho};
    QStringList codigos = Saida("zbarimg", argumentos, NadaEncontrado).split('\n', Qt::SkipEmptyParts);
    codigos.sort();
    return codigos;
}

QStringList CodigosDoPdf(const QString& caminho, int pagina) {
    const QTemporaryDir pasta;
    Saida("pdftoppm", SoAPagina(pagina) << "-r"
                                        << "300"
                                        << "-gray"
                                        << "-singlefile" << caminho << pasta.filePath("pagina"));
    return CodigosDaImagem(pasta.filePath("pagina.pgm"));
}

QString TextoDoDocumento(const TDocumento& documento, int pagina) {
    QString texto;
    const TExportacao quais = pagina == 0 ? TExportacao{} : TExportacao{.Paginas = {pagina, pagina}};
    ParaCadaPagina(documento, quais, [&](int numero) {
        for (const auto& fileira : EmFileiras(TextosDe(documento.Paginas[numero - 1].Operacoes))) {
            QStringList textos;
            for (const TOpTexto& op : fileira) {
                QStringList linhas;
                for (const QStringView linha : op.Linhas()) linhas.append(linha.toString());
                textos.append(linhas.join(' '));
            }
            texto += textos.join(" | ") + '\n';
        }
    });
    return texto;
}

QStringList DefeitosDoDocumento(const TDocumento& documento) {
    QStringList defeitos;
    for (const TPagina& pagina : documento.Paginas) {
        for (const TOperacao& operacao : pagina.Operacoes) {
            const auto* texto = std::get_if<TOpTexto>(&operacao);
            if (!texto || texto->Girado) continue;
            if (texto->Corte >= 0) defeitos.append("cut: " + texto->Texto);
            for (const QRectF& linha : Tinta(*texto)) {
                // A blank line has no width and is let through wherever it lies.
                if (!linha.isEmpty() && !QRectF({}, documento.Papel).contains(linha))
                    defeitos.append("off the paper: " + texto->Texto);
                const auto toca = [&](const QRectF& obstaculo) { return obstaculo.intersects(linha); };
                // Operations are told apart by address, so two equal texts on the same spot still
                // touch. Both of two overlapping upright texts are reported, once for each line
                // and each operation it meets. Sharing just an edge does not count.
                for (const TOperacao& outra : pagina.Operacoes)
                    if (&outra != &operacao && std::ranges::any_of(Obstaculos(outra), toca))
                        defeitos.append("touched: " + texto->Texto);
            }
        }
    }
    return defeitos;
}

void SalvaPng(const TDocumento& documento, const QString& nome) {
    const QString pasta = qEnvironmentVariable("TORVIC_TELAS");
    if (pasta.isEmpty()) return;
    QDir().mkpath(pasta);
    for (int pagina = 1; pagina <= std::min(2, documento.TotalPaginas()); ++pagina)
        EXPECT_TRUE(ImagemDaPagina(documento, pagina, 130).save(QString("%1/%2_%3.png").arg(pasta, nome).arg(pagina)));
}

}  // namespace torvic
