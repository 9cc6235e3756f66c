/*
 * Turns a name into an icon. Icone prefers a picture from the program's folder, then goes through
 * the catalogue to a resource or the icon theme, and tints the result if the entry names a colour.
 * Tinting is done by an icon engine that recolours the drawing whenever a pixmap is asked for, so
 * it follows the size and mode.
 */
#include "platform/widgets/aparencia/icones.h"

#include <QFile>
#include <QHash>
#include <QIconEngine>
#include <QPainter>

#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

class TIconeTingido : public QIconEngine {
public:
    TIconeTingido(QIcon base, const QColor& cor) : base_(std::move(base)), cor_(cor) {}

    QIconEngine* clone() const override { return new TIconeTingido(base_, cor_); }

    QPixmap pixmap(const QSize& tamanho, QIcon::Mode modo, QIcon::State) override {
        QPixmap figura = Desenho(tamanho);
        if (figura.isNull()) return figura;
        // The size asked for is already in device pixels, while an enlarged drawing comes with its
        // own ratio.
        figura.setDevicePixelRatio(1.0);
        QPainter pintor(&figura);
        // Keeps the drawing's transparency and replaces its colours.
        pintor.setCompositionMode(QPainter::CompositionMode_SourceIn);
        // A selected row is dark, and would hide the tint.
        const QColor ativa = modo == QIcon::Selected ? Cores::Branco : cor_;
        pintor.fillRect(figura.rect(), modo == QIcon::Disabled ? Cores::Contorno : ativa);
        return figura;
    }

    void paint(QPainter* pintor, const QRect& area, QIcon::Mode modo, QIcon::State estado) override {
        pintor->drawPixmap(area, pixmap(area.size() * pintor->device()->devicePixelRatioF(), modo, estado));
    }

private:
    /// The theme draws its larger pictures in colours, and a tint would make solid blocks of them. So a large icon, as
    /// of a screen at 125 %, is a small drawing enlarged, which also keeps one weight of line.
    QPixmap Desenho(const QSize& tamanho) {
        constexpr int Maior = 22;
        const int lado = std::max(tamanho.width(), tamanho.height());
        if (lado <= Maior) return base_.pixmap(tamanho, 1);
        // A side of 32 is 16 drawn twice, with no rescaling. A side of 33 takes 22, rounds up to 2
        // times, and shrinks the 44 to 33.
        const int desenhado = lado % 32 == 0 ? 16 : Maior;
        const int vezes = (lado + desenhado - 1) / desenhado;
        const QPixmap figura = base_.pixmap({desenhado, desenhado}, vezes);
        return lado == desenhado * vezes ? figura
                                         : figura.scaled(tamanho, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    }

    QIcon base_;
    QColor cor_;
};

/// Our name -> the Breeze name and, optionally, a colour.
const QHash<QString, QStringList>& Catalogo() {
    static const auto catalogo = [] {
        QHash<QString, QStringList> lido;
        QFile arquivo(":/platform/widgets/icones.txt");
        arquivo.open(QIODevice::ReadOnly);
        for (const QString& linha : QString::fromUtf8(arquivo.readAll()).split('\n')) {
            // A line "abre document-open azul" gives the key "abre" with the other two words as
            // its value. A repeated key keeps its last line. Icone searches in lower case, so keys
            // must be written that way. If the file can't be opened the catalogue stays empty.
            const QStringList palavras = linha.split(' ', Qt::SkipEmptyParts);
            if (palavras.size() >= 2 && !linha.startsWith('#')) lido.insert(palavras[0], palavras.mid(1));
        }
        return lido;
    }();
    return catalogo;
}

QIcon DaPastaDoPrograma(const QString& nome) {
    if (!NomeSimples(nome)) return {};
    const QString base = CaminhoPrograma("bmp/" + nome);
    for (const char* extensao : {".png", ".bmp", ".jpg"}) {
        if (!QFile::exists(base + extensao)) continue;
        // A picture that fails to load gives way to the next extension.
        if (const QPixmap figura(base + extensao); !figura.isNull()) return figura;
    }
    return {};
}

}  // namespace

QIcon Icone(const QString& nome) {
    if (nome.isEmpty()) return {};
    // Sets the theme's name and search paths, which fromTheme needs below.
    AplicaEstilo();
    if (const QIcon proprio = DaPastaDoPrograma(nome); !proprio.isNull()) return proprio;

    static const QHash<QString, QColor> tintas{
        {"azul", Cores::Solida}, {"verde", Cores::Verde}, {"vermelho", Cores::Vermelho}, {"laranja", Cores::Laranja}};
    // A name that is not in the catalogue is tried as a theme name itself, and "view-form" stands
    // in when the theme lacks it.
    const QStringList entrada = Catalogo().value(nome.toLower(), {nome});
    const QIcon icone =
        entrada[0].startsWith(':') ? QIcon(entrada[0]) : QIcon::fromTheme(entrada[0], QIcon::fromTheme("view-form"));
    // An unknown colour word gives the tint of ordinary text.
    return entrada.size() > 1 ? Tingido(icone, tintas.value(entrada[1], Cores::Texto)) : icone;
}

QIcon Tingido(const QIcon& icone, const QColor& cor) {
    // The QIcon owns the engine and deletes it.
    return QIcon(new TIconeTingido(icone, cor));
}

}  // namespace torvic
