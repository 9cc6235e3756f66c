#pragma once

// The pieces from which every slip section is drawn. Lengths are millimetres and fonts points.

#include "boleto/print/leiautes/valores.h"
#include "platform/report/quadro.h"

namespace torvic::boleto {

// A value that is too long for its place gets a smaller font rather than lose its end.

constexpr TEstilo Letra(float pontos, TAlinhamento alinhamento = TAlinhamento::Esquerda) {
    return {.Fonte = {.Pontos = pontos}, .Alinhamento = alinhamento, .Ajuste = TAjuste::Encolher};
}

constexpr TEstilo Forte(float pontos, TAlinhamento alinhamento = TAlinhamento::Esquerda) {
    return {.Fonte = {.Pontos = pontos, .Negrito = true}, .Alinhamento = alinhamento, .Ajuste = TAjuste::Encolher};
}

constexpr TEstilo Memo(TEstilo estilo, bool fixa = false) {
    estilo.Ajuste = TAjuste::Quebrar;
    estilo.Fonte.Fixa = fixa;
    return estilo;
}

inline constexpr TAlinhamento Centro = TAlinhamento::Centro;
inline constexpr TAlinhamento Direita = TAlinhamento::Direita;

/// One box: a caption with a value under it.
struct TCaixa {
    double Largura;
    const char* Rotulo;
    QString Valor{};
    TEstilo Estilo = Letra(9, Centro);
};

/// The bank's logo and code, and a heading or the digitable line.
struct TTopo {
    double Altura = 13.5;
    double LarguraLogo = 47.4;
    float PontosCodigo = PontosDePx(30);
    TEstilo Estilo = Letra(PontosDePx(16), Direita);
};

/// Draws rows of boxes from the top down.
class TGradeBoleto {
public:
    TGradeBoleto(TQuadro& quadro, QPointF origem, double largura, bool rotulosFortes = false);

    void Topo(const TValoresBoleto& valores, const TTopo& topo, const QString& texto);
    /// The boxes share the row in proportion to their widths. Answers the row's area.
    QRectF Fileira(double altura, const std::vector<TCaixa>& caixas);
    /// The same inside `area`, without moving down.
    void Caixas(const QRectF& area, const std::vector<TCaixa>& caixas);
    /// Boxes of equal height, one under the other, inside `area`.
    void Pilha(const QRectF& area, const std::vector<TCaixa>& caixas);
    void Caixa(const QRectF& area, const TCaixa& caixa);
    /// The same, unless the end of the value would be left out: then it draws nothing and answers false.
    bool CaixaInteira(const QRectF& area, const TCaixa& caixa);
    void Rotulo(const QRectF& area, const QString& texto, TAlinhamento alinhamento = TAlinhamento::Esquerda);

    /// Takes the next `altura` of the width, and draws nothing.
    QRectF Reserva(double altura);
    double Y() const { return y_; }

    /// Between a right-aligned value and the edge of its box.
    double RecuoDireito = 1.2;

private:
    TQuadro& quadro_;
    double x_;
    double y_;
    double largura_;
    bool rotulosFortes_;
};

/// `area` cut in two at that distance from its left edge.
std::pair<QRectF, QRectF> Parte(const QRectF& area, double esquerda);

/// The bank's logo, or its name when there is none.
void MarcaDoBanco(TQuadro& quadro, const QRectF& area, const TValoresBoleto& valores);

/// The dashed line along which the paper is cut.
void Corte(TQuadro& quadro, QPointF de, QPointF ate);

/// The software house's name, read upwards along the left of `area`.
void Lateral(TQuadro& quadro, const TValoresBoleto& valores, const QRectF& area);

/// The reasons that a courier ticks, in a frame with its heading.
void MotivosDeNaoEntrega(TQuadro& quadro, const QRectF& area, const char* titulo, int colunas);

}  // namespace torvic::boleto
