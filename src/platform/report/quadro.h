#pragma once

#include "platform/report/documento.h"

namespace torvic {

/// What becomes of a text that is too long for its box.
enum class TAjuste : std::uint8_t {
    Cortar,  ///< one line, which ends in "…" when there is more. A number or a date shrinks instead, so that no digit
             ///< is lost
    Encolher,  ///< one line, in a smaller font
    Quebrar,   ///< wraps inside the box, in a smaller font when it must; what still does not fit is left out
    Crescer,   ///< wraps, and the box grows downwards
};

struct TEstilo {
    TFonte Fonte;
    TAlinhamento Alinhamento = TAlinhamento::Esquerda;
    TAjuste Ajuste = TAjuste::Cortar;
    bool Meio = false;     ///< centred between top and bottom
    bool Girado = false;   ///< read from the bottom of the box upwards
    float MenorFonte = 3;  ///< in points; a text that would shrink further is cut, but never a number or a date
};

/// A drawing in the making, in millimetres from its own top left corner: a band, or a whole page.
class TQuadro {
public:
    /// Answers the height that the lines take.
    double Texto(const QRectF& caixa, const QString& texto, const TEstilo& estilo = {}, TValorCelula valor = {});
    void Linha(QPointF de, QPointF ate, const TTraco& traco = {});
    void Retangulo(const QRectF& caixa, const TTraco& traco = {}, QRgb fundo = 0);
    /// Without `fundo` the line stays open.
    void Poligono(const QPolygonF& pontos, const TTraco& traco = {}, QRgb fundo = 0);
    void Preenche(const QRectF& caixa, QRgb cor);
    /// Centred and as large as fits, keeping its proportions unless `esticar`. A null picture draws nothing.
    void Imagem(const QRectF& caixa, const QImage& imagem, bool esticar = false);
    /// Interleaved 2 of 5 from the box's left edge, with narrow bars of 0.254 mm (less only when the box is too
    /// narrow) and wide ones three times that. Throws on anything but digits; an odd count gets a leading zero.
    void CodigoBarras(const QRectF& caixa, const QString& digitos);
    /// The largest centred square, including a quiet zone of one module. An empty text draws nothing;
    /// one too long for the code throws.
    void QrCode(const QRectF& caixa, const QString& conteudo);

    /// Takes over the drawing of `outro`, placed at `origem`.
    void Junta(TQuadro&& outro, QPointF origem = {});

    /// Keeps what lies above `altura` and answers the rest, moved to the top. Texts part between lines, so the cut
    /// may come a little higher: `altura` is left at where it was made. With `paginaInteira` the room is all
    /// that a page has, so a picture taller than it stays.
    TQuadro Divide(double& altura, bool paginaInteira);

    std::vector<TOperacao> Operacoes;
};

}  // namespace torvic
