/*
 * Turns texts, shapes, images and codes into a list of operations in millimetres, and joins or
 * parts such lists for the page layout. Texto fits a text to its box before storing it, by
 * shrinking, cutting or breaking it with the measures of TMetrica. Junta moves a finished block to
 * its place on the page, while Divide splits one at a height with the help of Limites, Parte and
 * Move. The order of the operations is kept throughout, because they are painted in that order.
 */
#include "platform/report/quadro.h"

#include <algorithm>
#include <cmath>
#include <qrcodegen/qrcodegen.hpp>

#include "base/erro.h"
#include "platform/report/metrica.h"

namespace torvic {
namespace {

constexpr float MenorFonteDeValor = 3;
constexpr float MenorFonteDeMemo = 4.5F;
// In millimetres: forgives rounding when lines are counted against a height and when an operation
// ends right at a cut.
constexpr double Folga = 0.05;
constexpr double BarraEstreita = 0.254;

bool EhQuebra(QChar letra) {
    return letra == '\n' || letra == TOpTexto::QuebraSuave;
}

/// Line ends become '\n', or blanks for a text of one line; other control characters become blanks.
QString Limpo(QString texto, bool umaLinha) {
    if (std::ranges::none_of(std::as_const(texto), [](QChar c) { return c < ' ' || EhQuebra(c); })) return texto;
    // The pair goes first, or "\r\n" would end up as two line breaks.
    texto.replace("\r\n", "\n").replace('\t', "    ");
    for (QChar& letra : texto) {
        if (letra == '\r' || EhQuebra(letra))
            letra = umaLinha ? ' ' : '\n';
        else if (letra < ' ')
            letra = ' ';
    }
    while (texto.endsWith('\n')) texto.chop(1);
    return texto;
}

int ContaLinhas(const QString& texto) {
    return 1 + static_cast<int>(std::ranges::count_if(texto, EhQuebra));
}

/// The position of the break that ends line number `linhas`.
qsizetype FimDaLinha(const QString& texto, int linhas) {
    // With fewer breaks than asked for, the answer is the size of the text, which Parte takes to
    // mean that nothing is left below.
    for (qsizetype i = 0; i < texto.size(); ++i)
        if (EhQuebra(texto[i]) && --linhas == 0) return i;
    return texto.size();
}

int LinhasQueCabem(double altura, const TFonte& fonte) {
    return static_cast<int>(std::floor((altura + Folga) / TMetrica::De(fonte).AlturaLinha()));
}

// Changes only the font size and `Corte`. A text with a value shrinks whatever its style says, and
// is not cut even if it is still too wide at the smallest size; other texts may lose their end to
// an ellipsis.
void AjustaLinha(TOpTexto& op, double largura, const TEstilo& estilo) {
    const bool valor = op.Valor.index() != 0;
    if (TMetrica::De(op.Fonte).Cabem(op.Texto, largura) == op.Texto.size()) return;
    if (valor || estilo.Ajuste == TAjuste::Encolher) {
        // A text 60 mm wide at 10 pt in a room of 45 mm gets 7.5 pt. The size is rounded down to a
        // tenth of a point, the step in which TMetrica tells fonts apart; rounding up could pass
        // the width again.
        const double proporcao = largura / TMetrica::De(op.Fonte).Largura(op.Texto);
        op.Fonte.Pontos = std::max(valor ? MenorFonteDeValor : estilo.MenorFonte,
                                   static_cast<float>(std::floor(op.Fonte.Pontos * proporcao * 10) / 10));
    }
    const TMetrica& metrica = TMetrica::De(op.Fonte);
    if (valor || metrica.Cabem(op.Texto, largura) == op.Texto.size()) return;
    // Counts the characters kept, with room for the ellipsis set aside. A negative `Corte` means a
    // whole text, as Parte assumes.
    op.Corte = static_cast<int>(metrica.Cabem(op.Texto, largura - metrica.Largura(TOpTexto::Reticencias)));
}

/// Answers the number of lines.
int AjustaMemo(TOpTexto& op, QSizeF espaco) {
    // Each smaller size breaks the lines elsewhere, so every try starts from the text without soft
    // breaks.
    const QString inteiro = op.Texto;
    while (true) {
        op.Texto = TMetrica::De(op.Fonte).Quebra(inteiro, espaco.width());
        const int linhas = ContaLinhas(op.Texto);
        // One line is granted even to a box lower than that, so the cut below has a line to keep.
        const int cabem = std::max(1, LinhasQueCabem(espaco.height(), op.Fonte));
        if (linhas <= cabem) return linhas;
        if (op.Fonte.Pontos <= MenorFonteDeMemo) {
            // At the smallest size the text stays complete and `Corte` marks the end of the last
            // line that fits.
            op.Corte = static_cast<int>(FimDaLinha(op.Texto, cabem));
            return cabem;
        }
        op.Fonte.Pontos -= 0.25F;
    }
}

void Move(TOperacao& operacao, QPointF quanto) {
    // The operation's shape is told by the member it has: `Linha`, `Pontos` or, failing both,
    // `Caixa`. A new kind of operation needs one of the three, here and in Limites.
    std::visit(
        [&](auto& op) {
            if constexpr (requires { op.Linha; })
                op.Linha.translate(quanto);
            else if constexpr (requires { op.Pontos; })
                op.Pontos.translate(quanto);
            else
                op.Caixa.translate(quanto);
        },
        operacao);
}

QRectF Limites(const TOperacao& operacao) {
    return std::visit(
        [](const auto& op) {
            if constexpr (requires { op.Linha; })
                return QRectF(op.Linha.p1(), op.Linha.p2()).normalized();
            else if constexpr (requires { op.Pontos; })
                return op.Pontos.boundingRect();
            else
                return op.Caixa;
        },
        operacao);
}

/// Parts an operation that crosses `corte`: `acima` keeps the top, the answer is the bottom. Nothing when it cannot
/// be parted.
std::optional<TOperacao> Parte(TOperacao& acima, double corte) {
    // Both halves start as full copies, so font, colours and pen carry over; only geometry and
    // text are trimmed below.
    TOperacao abaixo = acima;
    if (auto* texto = std::get_if<TOpTexto>(&acima)) {
        const int linhas = LinhasQueCabem(corte - texto->Caixa.top(), texto->Fonte);
        const qsizetype fim = linhas > 0 ? FimDaLinha(texto->Texto, linhas) : texto->Texto.size();
        // Turned and already cut texts stay whole. So does one with no line above the cut, or with
        // none left below it.
        if (texto->Girado || texto->Corte >= 0 || fim == texto->Texto.size()) return std::nullopt;
        auto& resto = std::get<TOpTexto>(abaixo);
        // The upper box ends with its last whole line, which may lie above `corte`; Divide then
        // lowers its height to match. With lines of 4 mm from 0 and a cut at 10, two lines stay
        // and the rest starts at 8.
        texto->Caixa.setHeight(linhas * TMetrica::De(texto->Fonte).AlturaLinha());
        resto.Caixa.setTop(texto->Caixa.bottom());
        // The break itself goes too, or the lower part would begin with an empty line.
        resto.Texto.remove(0, fim + 1);
        texto->Texto.truncate(fim);
    } else if (auto* retangulo = std::get_if<TOpRetangulo>(&acima)) {
        retangulo->Caixa.setBottom(corte);
        std::get<TOpRetangulo>(abaixo).Caixa.setTop(corte);
    } else if (auto* linha = std::get_if<TOpLinha>(&acima)) {
        const QRectF limites = Limites(acima);
        // A vertical line from 10 to 50 cut at 30 becomes 10 to 30 and 30 to 50.
        linha->Linha = {limites.topLeft(), {limites.right(), corte}};
        std::get<TOpLinha>(abaixo).Linha = {{limites.left(), corte}, limites.bottomRight()};
    } else {
        return std::nullopt;
    }
    return abaixo;
}

qrcodegen::QrCode CodigoQr(const QString& conteudo) {
    try {
        return qrcodegen::QrCode::encodeText(conteudo.toUtf8().constData(), qrcodegen::QrCode::Ecc::LOW);
    } catch (const std::length_error&) {
        throw TErro("O texto é longo demais para um código QR");
    }
}

}  // namespace

// Answers the height the text takes, 0 when there is nothing to print. In the last of the three
// ways of fitting, the text breaks into as many lines as it needs, so the answer can be more than
// the height of `caixa`.
double TQuadro::Texto(const QRectF& caixa, const QString& texto, const TEstilo& estilo, TValorCelula valor) {
    const bool temValor = valor.index() != 0;
    const bool umaLinha = temValor || estilo.Ajuste == TAjuste::Cortar || estilo.Ajuste == TAjuste::Encolher;
    TOpTexto op{.Texto = Limpo(texto, umaLinha),
                .Valor = valor,
                .Fonte = estilo.Fonte,
                .Alinhamento = estilo.Alinhamento,
                .Girado = estilo.Girado};
    if (op.Texto.isEmpty()) return 0;
    // A turned text runs along the height of the box, so width and height change places for all
    // the fitting.
    const QSizeF espaco = estilo.Girado ? caixa.size().transposed() : caixa.size();
    int linhas = 1;
    if (umaLinha) {
        AjustaLinha(op, espaco.width(), estilo);
    } else if (estilo.Ajuste == TAjuste::Quebrar) {
        linhas = AjustaMemo(op, espaco);
    } else {
        op.Texto = TMetrica::De(op.Fonte).Quebra(op.Texto, espaco.width());
        linhas = ContaLinhas(op.Texto);
    }
    const double altura = linhas * TMetrica::De(op.Fonte).AlturaLinha();
    double recuo = 0;
    if (estilo.Meio)
        recuo = std::max(0.0, (espaco.height() - altura) / 2);
    else if (umaLinha && op.Fonte.Pontos != estilo.Fonte.Pontos)  // a shrunk line keeps its neighbours' baseline
        recuo = TMetrica::De(estilo.Fonte).Ascendente() - TMetrica::De(op.Fonte).Ascendente();
    // A turned text starts at the bottom left and reads upwards, so its indent goes to the right.
    // `op.Caixa` keeps the unturned width and height, which the painter rotates about that corner.
    const QPointF origem = estilo.Girado ? caixa.bottomLeft() + QPointF(recuo, 0) : caixa.topLeft() + QPointF(0, recuo);
    op.Caixa = {origem, QSizeF(espaco.width(), altura)};
    Operacoes.emplace_back(std::move(op));
    return altura;
}

void TQuadro::Linha(QPointF de, QPointF ate, const TTraco& traco) {
    Operacoes.emplace_back(TOpLinha{{de, ate}, traco});
}

void TQuadro::Retangulo(const QRectF& caixa, const TTraco& traco, QRgb fundo) {
    Operacoes.emplace_back(TOpRetangulo{caixa, traco, fundo});
}

void TQuadro::Poligono(const QPolygonF& pontos, const TTraco& traco, QRgb fundo) {
    Operacoes.emplace_back(TOpPoligono{pontos, traco, fundo});
}

void TQuadro::Preenche(const QRectF& caixa, QRgb cor) {
    Retangulo(caixa, SemTraco, cor);
}

void TQuadro::Imagem(const QRectF& caixa, const QImage& imagem, bool esticar) {
    if (imagem.isNull()) return;
    // An image of 200 x 100 in a box of 50 x 50 mm takes 50 x 25 mm, in the middle.
    QRectF lugar({}, esticar ? caixa.size() : QSizeF(imagem.size()).scaled(caixa.size(), Qt::KeepAspectRatio));
    lugar.moveCenter(caixa.center());
    Operacoes.emplace_back(TOpImagem{lugar, imagem});
}

// Interleaved 2 of 5: the first digit of each pair is drawn in the bars and the second in the gaps
// between them.
void TQuadro::CodigoBarras(const QRectF& caixa, const QString& digitos) {
    // The five elements of each digit, first one in the highest bit; a set bit is a wide element.
    constexpr int Padroes[] = {0b00110, 0b10001, 0b01001, 0b11000, 0b00101,
                               0b10100, 0b01100, 0b00011, 0b10010, 0b01010};
    if (digitos.isEmpty()) return;
    if (!std::ranges::all_of(digitos, [](QChar c) { return c >= '0' && c <= '9'; }))
        throw TErro("Código de barras inválido: " + digitos.toStdString());
    // Digits go in pairs, so an odd count gets a leading zero: "123" is coded as "0123".
    const QString pares = digitos.size() % 2 ? '0' + digitos : digitos;
    QByteArray modulos("\1\0\1\0", 4);
    for (qsizetype i = 0; i < pares.size(); i += 2) {
        for (int bit = 4; bit >= 0; --bit) {
            // A wide element takes three modules and a narrow one takes one. Each digit has two
            // wide elements, so a pair takes 18 modules.
            modulos.append(Padroes[pares[i].digitValue()] >> bit & 1 ? 3 : 1, '\1');
            modulos.append(Padroes[pares[i + 1].digitValue()] >> bit & 1 ? 3 : 1, '\0');
        }
    }
    modulos.append("\1\1\1\0\1", 5);
    const int colunas = static_cast<int>(modulos.size());
    // 44 digits make 4 + 22 * 18 + 5 = 405 modules, or 102.87 mm at full width. A narrower box
    // squeezes the bars; a wider one leaves blank space on the right.
    const QSizeF tamanho(std::min(caixa.width(), colunas * BarraEstreita), caixa.height());
    Operacoes.emplace_back(TOpModulos{{caixa.topLeft(), tamanho}, colunas, modulos});
}

void TQuadro::QrCode(const QRectF& caixa, const QString& conteudo) {
    if (conteudo.isEmpty()) return;
    const qrcodegen::QrCode codigo = CodigoQr(conteudo);
    // The two extra columns, like the two extra rows, are a light border: getModule answers false
    // outside the code.
    TOpModulos op{.Colunas = codigo.getSize() + 2};
    for (int y = -1; y <= codigo.getSize(); ++y)
        for (int x = -1; x <= codigo.getSize(); ++x) op.Escuros.append(codigo.getModule(x, y) ? '\1' : '\0');
    op.Caixa.setSize(QSizeF(1, 1).scaled(caixa.size(), Qt::KeepAspectRatio));
    op.Caixa.moveCenter(caixa.center());
    Operacoes.emplace_back(std::move(op));
}

void TQuadro::Junta(TQuadro&& outro, QPointF origem) {
    for (TOperacao& op : outro.Operacoes) {
        Move(op, origem);
        Operacoes.push_back(std::move(op));
    }
    outro.Operacoes.clear();
}

// `altura` comes in as the room available and goes out as the height really used, which is smaller
// when something had to move down whole. This block keeps the top and the answer is the rest,
// moved up to start at 0.
TQuadro TQuadro::Divide(double& altura, bool paginaInteira) {
    const double corte = altura;
    std::vector<TOperacao> acima;
    TQuadro abaixo;
    for (TOperacao& op : Operacoes) {
        const QRectF limites = Limites(op);
        if (limites.bottom() <= corte + Folga) {
            acima.push_back(std::move(op));
            continue;
        }
        // An image from 90 to 120 with a cut at 100 cannot be parted: it goes down whole and
        // `altura` drops to 90.
        std::optional<TOperacao> resto = limites.top() < corte ? Parte(op, corte) : std::nullopt;
        // Texts are left out here: one that cannot be parted brings `altura` to its own top, and
        // at 0 on an unused page PoePedaco throws.
        if (!resto && paginaInteira && limites.top() <= Folga && !std::holds_alternative<TOpTexto>(op)) {
            acima.push_back(std::move(op));  // taller than the room itself: moving it on would never end
            continue;
        }
        // Parte has already trimmed `op` to its upper half, while `resto` holds the lower one.
        if (resto) acima.push_back(op);
        abaixo.Operacoes.push_back(std::move(resto ? *resto : op));
        altura = std::min(altura, Limites(abaixo.Operacoes.back()).top());
    }
    Operacoes = std::move(acima);
    // Only after the loop, when `altura` has reached its lowest value; moving earlier would shift
    // the parts by different amounts.
    for (TOperacao& op : abaixo.Operacoes) Move(op, {0, -altura});
    return abaixo;
}

}  // namespace torvic
