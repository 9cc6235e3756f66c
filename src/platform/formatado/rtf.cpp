/*
 * Reads RTF in one pass and writes it into a document through a cursor. A regular expression cuts
 * the text into symbols; control words change the current state, and text goes where that state
 * sends it: the document, the font or colour table, a picture, or nowhere. An opening brace saves
 * the state and a closing one restores it, so a change of style ends with its group. Fonts and
 * colours are looked up while the text is read, so their tables must come before the words that
 * use them.
 */
#include "platform/formatado/rtf.h"

#include <QRegularExpression>
#include <QTextCursor>

#include "base/cp1252.h"
#include "platform/formatado/figura.h"

namespace torvic {
namespace {

// 1440 twips to the inch, at 96 pixels to the inch.
constexpr double TwipsPorPixel = 15;

class TLeitorRtf {
public:
    explicit TLeitorRtf(QTextDocument& documento) : cursor_(&documento) {}

    // Bare line breaks, NUL characters and a lone backslash at the end match no alternative, so
    // they are passed over.
    void Le(const QString& rtf) {
        // A control word with its number, a byte in hexadecimal, an escaped symbol, a brace, or plain text.
        static const QRegularExpression Simbolo(
            R"(\\([a-zA-Z]+)(-?\d+)? ?|\\'([0-9a-fA-F]{2})|\\([\s\S])|([{}])|([^\\{}\r\n\x00]+))");
        cursor_.beginEditBlock();
        for (const QRegularExpressionMatch& simbolo : Simbolo.globalMatch(rtf)) {
            // A word without a number counts as 1, so "\b" turns bold on and "\b0" turns it off.
            if (simbolo.hasCaptured(1))
                Palavra(simbolo.captured(1), simbolo.hasCaptured(2) ? simbolo.captured(2).toInt() : 1);
            else if (simbolo.hasCaptured(3))
                Texto(QChar(CaractereCp1252(static_cast<char>(simbolo.captured(3).toInt(nullptr, 16)))));
            else if (simbolo.hasCaptured(4))
                Escapado(simbolo.captured(4).front());
            else if (simbolo.hasCaptured(6))
                Texto(simbolo.captured(6));
            else if (simbolo.captured(5) == "{")
                pilha_.push_back(estado_);
            else
                FechaGrupo();
        }
        cursor_.endEditBlock();
    }

private:
    /// Where the text of a group goes.
    enum class TDestino { Texto, Fontes, Cores, Figura, Nenhum };

    struct TEstado {
        TDestino Destino = TDestino::Texto;
        QTextCharFormat Letra;
        QTextBlockFormat Paragrafo;
        /// The characters after "\u" that stand in for it in readers that do not know it.
        int Substitutos = 1;
    };

    // Once a group goes nowhere, no word inside it brings it back; only its closing brace does. In
    // "{\*\generator X;}" the star sets `opcional_`, "generator" then sends the group nowhere and
    // "X;" is dropped, while "\*\shppict" leaves the way open to the picture inside it.
    void Palavra(const QString& palavra, int numero) {
        static const QHash<QString, TDestino> Destinos = {
            {"fonttbl", TDestino::Fontes},    {"colortbl", TDestino::Cores}, {"pict", TDestino::Figura},
            {"stylesheet", TDestino::Nenhum}, {"info", TDestino::Nenhum},    {"nonshppict", TDestino::Nenhum},
            {"header", TDestino::Nenhum},     {"footer", TDestino::Nenhum}};
        // A starred group is one that a reader may pass over.
        if (std::exchange(opcional_, false) && palavra != "shppict") estado_.Destino = TDestino::Nenhum;
        if (estado_.Destino != TDestino::Nenhum) estado_.Destino = Destinos.value(palavra, estado_.Destino);
        switch (estado_.Destino) {
            case TDestino::Texto: return DoTexto(palavra, numero);
            case TDestino::Nenhum: return;
            default: valores_[palavra] = numero;
        }
    }

    void DoTexto(const QString& palavra, int numero) {
        static const QHash<QString, QChar> Letras = {
            {"tab", u'\t'},     {"cell", u'\t'},  {"line", QChar::LineSeparator},
            {"emdash", u'—'},   {"endash", u'–'}, {"bullet", u'•'},
            {"lquote", u'‘'},   {"rquote", u'’'}, {"ldblquote", u'“'},
            {"rdblquote", u'”'}};
        // "a\par\par b" gives three blocks: the second "\par" opens the empty one and "b" opens
        // its own. A "\par" at the very end opens none.
        if (palavra == "par" || palavra == "row" || palavra == "page") {
            AbreParagrafo();
            paragrafoFechado_ = true;
        } else if (palavra == "u") {
            aPular_ = 0;
            Texto(QChar(static_cast<char16_t>(numero)));
            aPular_ = estado_.Substitutos;
        } else if (palavra == "uc") {
            estado_.Substitutos = std::max(0, numero);
        } else if (Letras.contains(palavra)) {
            Texto(Letras[palavra]);
        } else {
            DaLetra(palavra, numero);
            DoParagrafo(palavra, numero);
        }
    }

    void DaLetra(const QString& palavra, int numero) {
        QTextCharFormat& letra = estado_.Letra;
        if (palavra == "plain") letra = {};
        if (palavra == "b") letra.setFontWeight(numero != 0 ? QFont::Bold : QFont::Normal);
        if (palavra == "i") letra.setFontItalic(numero != 0);
        if (palavra == "ul" || palavra == "ulnone") letra.setFontUnderline(palavra == "ul" && numero != 0);
        // In half points: 24 is 12 points, and the limits are 1 and 200 points.
        if (palavra == "fs") letra.setFontPointSize(std::clamp(numero, 2, 400) / 2.0);
        if (palavra == "deff") fontePadrao_ = numero;
        if (palavra == "f" && fontes_.contains(numero)) letra.setFontFamilies({Familia(numero)});
        // An automatic or unknown colour leaves the foreground cleared.
        if (palavra == "cf") letra.clearForeground();
        if (palavra == "cf" && cores_.value(numero).isValid()) letra.setForeground(cores_[numero]);
    }

    void DoParagrafo(const QString& palavra, int numero) {
        static const QHash<QString, Qt::Alignment> Alinhamentos = {
            {"ql", Qt::AlignLeft}, {"qc", Qt::AlignHCenter}, {"qr", Qt::AlignRight}, {"qj", Qt::AlignJustify}};
        QTextBlockFormat& paragrafo = estado_.Paragrafo;
        if (palavra == "pard") paragrafo = {};
        if (Alinhamentos.contains(palavra)) paragrafo.setAlignment(Alinhamentos[palavra]);
        if (palavra == "li") paragrafo.setLeftMargin(numero / TwipsPorPixel);
        if (palavra == "ri") paragrafo.setRightMargin(numero / TwipsPorPixel);
        if (palavra == "fi") paragrafo.setTextIndent(numero / TwipsPorPixel);
    }

    void Escapado(QChar simbolo) {
        switch (simbolo.unicode()) {
            case '*': opcional_ = true; return;
            case '-': return;
            case '~': return Texto(QChar(QChar::Nbsp));
            case '_': return Texto("-");
            case '\r':
            case '\n': return Palavra("par", 1);
            default: Texto(simbolo);
        }
    }

    // The characters to skip may span several pieces of text. Text outside any group is dropped.
    void Texto(QString texto) {
        const qsizetype pulados = std::min(aPular_, texto.size());
        aPular_ -= pulados;
        if (texto.remove(0, pulados).isEmpty() || pilha_.empty()) return;
        switch (estado_.Destino) {
            case TDestino::Texto: return Escreve(texto);
            case TDestino::Fontes: fontes_[valores_.value("f")] += texto; return;
            case TDestino::Cores: return FechaCores(texto.count(';'));
            case TDestino::Figura: figura_ += texto.toLatin1(); return;
            case TDestino::Nenhum: return;
        }
    }

    void Escreve(const QString& texto) {
        QTextCharFormat letra = estado_.Letra;
        // Set on a copy, so that the state still has no font of its own.
        if (!letra.hasProperty(QTextFormat::FontFamilies) && fontes_.contains(fontePadrao_))
            letra.setFontFamilies({Familia(fontePadrao_)});
        AbreParagrafo();
        cursor_.insertText(texto, letra);
    }

    /// A paragraph begins only when something goes in it, so the mark that ends the last one adds no empty line.
    void AbreParagrafo() {
        if (std::exchange(paragrafoFechado_, false)) cursor_.insertBlock(estado_.Paragrafo, estado_.Letra);
        if (cursor_.blockFormat() != estado_.Paragrafo) cursor_.setBlockFormat(estado_.Paragrafo);
    }

    /// An entry without components is the automatic colour.
    void FechaCores(qsizetype quantas) {
        // In "{\colortbl;\red255\green0\blue0;}" the first ";" adds the automatic colour as entry
        // 0 and the second adds red as entry 1. `take` removes the components, so the next entry
        // starts without them.
        for (; quantas > 0; --quantas) {
            const bool propria = valores_.contains("red");
            const QRgb cor = qRgb(valores_.take("red"), valores_.take("green"), valores_.take("blue"));
            cores_.append(propria ? QColor(cor) : QColor());
        }
    }

    // A closing brace without a partner is ignored. A picture is placed only when its outermost
    // group closes, since a group nested in it returns to `Figura`. The state is restored first,
    // so the picture takes the paragraph format of the text around it.
    void FechaGrupo() {
        if (pilha_.empty()) return;
        const bool eraFigura = estado_.Destino == TDestino::Figura;
        estado_ = pilha_.back();
        pilha_.pop_back();
        aPular_ = 0;
        if (eraFigura && estado_.Destino == TDestino::Texto) PoeFigura();
    }

    void PoeFigura() {
        // The words and the digits are both emptied even when the picture cannot be read, so
        // nothing of it reaches the next one.
        const QHash<QString, int> dados = std::exchange(valores_, {});
        const char* formato = dados.contains("pngblip") ? "png" : dados.contains("jpegblip") ? "jpeg" : "dib";
        const QImage imagem = QImage::fromData(QByteArray::fromHex(std::exchange(figura_, {})), formato);
        if (imagem.isNull()) return;
        // 3000 twips at a scale of 50 give 200 * 50 / 100 = 100 pixels. Without a goal the size is
        // 0, for which `FiguraEmbutida` takes the picture's own.
        const auto medida = [&](const char* twips, const char* escala) {
            return dados.value(twips) / TwipsPorPixel * dados.value(escala, 100) / 100;
        };
        AbreParagrafo();
        cursor_.insertImage(FiguraEmbutida(imagem, {medida("picwgoal", "picscalex"), medida("pichgoal", "picscaley")}));
    }

    QString Familia(int numero) const { return fontes_[numero].section(';', 0, 0).trimmed(); }

    QTextCursor cursor_;
    TEstado estado_;
    std::vector<TEstado> pilha_;
    /// The control words of the font, colour or picture being read.
    QHash<QString, int> valores_;
    QHash<int, QString> fontes_;
    QList<QColor> cores_;
    QByteArray figura_;
    int fontePadrao_ = -1;
    qsizetype aPular_ = 0;
    bool opcional_ = false;
    // A paragraph has ended, but the block after it is not inserted yet.
    bool paragrafoFechado_ = false;
};

}  // namespace

void LeRtf(const QString& rtf, QTextDocument& documento) {
    TLeitorRtf(documento).Le(rtf);
}

}  // namespace torvic
