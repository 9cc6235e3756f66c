/*
 * Turns rows, columns and boxes into rectangles, lines and texts on a TQuadro. A TGradeBoleto
 * holds the height reached so far: Reserva moves it down, and Topo and Fileira go through Reserva,
 * while Caixas, Pilha and Caixa draw in an area they are given and leave it alone. Row and column
 * drawing ends in Caixa, which puts down frame, caption and value in that order. CaixaInteira
 * depends on that order to find out whether the value was cut and to take the box back. The free
 * functions at the end draw marks outside the grid.
 */
#include "boleto/print/leiautes/grade.h"

#include "platform/report/metrica.h"

namespace torvic::boleto {
namespace {

constexpr float PontosDoRotulo = PontosDePx(8);
// What a caption takes from the top of its box; Caixa starts the value under it.
constexpr double AlturaDoRotulo = 2.7;
constexpr double Recuo = 1.1;
constexpr TTraco Grosso{.Espessura = 0.45F};

}  // namespace

TGradeBoleto::TGradeBoleto(TQuadro& quadro, QPointF origem, double largura, bool rotulosFortes)
    : quadro_(quadro), x_(origem.x()), y_(origem.y()), largura_(largura), rotulosFortes_(rotulosFortes) {}

// The height moves first and the area just passed is returned: at 10, a request for 5 gives 10 to
// 15 and leaves the grid at 15.
QRectF TGradeBoleto::Reserva(double altura) {
    y_ += altura;
    return {x_, y_ - altura, largura_, altura};
}

// From here on `y_` is the foot of the band, and the logo, the code and the text are placed
// upwards from it, so that they share a base whatever their heights.
void TGradeBoleto::Topo(const TValoresBoleto& valores, const TTopo& topo, const QString& texto) {
    const QRectF area = Reserva(topo.Altura);
    // At least 1 less than the band, half of it under the logo: a band of 8.8 gives 7.8, and one
    // of 12 stops at 10.1.
    const double alturaLogo = std::min(10.1, topo.Altura - 1);
    MarcaDoBanco(quadro_, {x_ + Recuo, y_ - 0.5 - alturaLogo, topo.LarguraLogo, alturaLogo}, valores);

    const double alturaCodigo = TMetrica::De({.Pontos = topo.PontosCodigo}).AlturaLinha();
    // The number of points also serves as the cell's width, so the space between the two thick
    // lines grows with the type.
    const QRectF codigo(x_ + Recuo + topo.LarguraLogo + 0.4, y_ - alturaCodigo, topo.PontosCodigo, alturaCodigo);
    quadro_.Texto(codigo.adjusted(0.5, 0, -0.5, 0), valores.CodigoBanco, Forte(topo.PontosCodigo, Centro));
    quadro_.Linha(codigo.topLeft(), codigo.bottomLeft(), Grosso);
    quadro_.Linha(codigo.topRight(), codigo.bottomRight(), Grosso);

    const double alturaTexto = TMetrica::De(topo.Estilo.Fonte).AlturaLinha();
    quadro_.Texto({QPointF(codigo.right() + 1, y_ - 0.6 - alturaTexto), area.bottomRight()}, texto, topo.Estilo);
    quadro_.Linha(area.bottomLeft(), area.bottomRight(), Grosso);
}

QRectF TGradeBoleto::Fileira(double altura, const std::vector<TCaixa>& caixas) {
    const QRectF area = Reserva(altura);
    Caixas(area, caixas);
    return area;
}

// `Largura` is a share of the total, so a row fills its area whatever the numbers add up to: 1 and
// 2 in a width of 36 give 12 and 24. An empty list draws nothing and divides nothing.
void TGradeBoleto::Caixas(const QRectF& area, const std::vector<TCaixa>& caixas) {
    double total = 0;
    for (const TCaixa& caixa : caixas) total += caixa.Largura;
    double x = area.left();
    for (const TCaixa& caixa : caixas) {
        const double largura = caixa.Largura * area.width() / total;
        Caixa({x, area.top(), largura, area.height()}, caixa);
        x += largura;
    }
}

// Equal heights from the top down; the boxes' `Largura` is ignored.
void TGradeBoleto::Pilha(const QRectF& area, const std::vector<TCaixa>& caixas) {
    QRectF lugar = area;
    lugar.setHeight(area.height() / static_cast<double>(caixas.size()));
    for (const TCaixa& caixa : caixas) {
        Caixa(lugar, caixa);
        lugar.translate(0, lugar.height());
    }
}

void TGradeBoleto::Rotulo(const QRectF& area, const QString& texto, TAlinhamento alinhamento) {
    quadro_.Texto(area.adjusted(0.8, 0.3, -0.5, 0), texto,
                  rotulosFortes_ ? Forte(PontosDoRotulo, alinhamento) : Letra(PontosDoRotulo, alinhamento));
}

// The value has to be drawn last, as CaixaInteira looks for it at the end of the operations.
void TGradeBoleto::Caixa(const QRectF& area, const TCaixa& caixa) {
    quadro_.Retangulo(area);
    Rotulo(area, caixa.Rotulo);
    TEstilo estilo = caixa.Estilo;
    // A value is centred in a box of one line, and starts at the top of a taller one.
    estilo.Meio = area.height() < 10;
    // The layout's own indent applies to values set against the right edge; others keep the same
    // indent on both sides.
    const double direita = estilo.Alinhamento == Direita ? RecuoDireito : Recuo;
    // The caption is read here, so it may be empty but not null. An empty one lets the value start
    // at 0.5; otherwise it starts at 2.7, or at 3.3 in a box 10 or more high.
    const double topo = *caixa.Rotulo ? AlturaDoRotulo + (estilo.Meio ? 0 : 0.6) : 0.5;
    quadro_.Texto(area.adjusted(Recuo, topo, -direita, -0.1), caixa.Valor, estilo);
}

// The only way to know whether a text fits is to draw it. A `Corte` of zero or more means that it
// was cut, and the box is then removed so that the next attempt is not drawn over it. On success
// the box stays, and the caller must not draw it again.
bool TGradeBoleto::CaixaInteira(const QRectF& area, const TCaixa& caixa) {
    const std::size_t antes = quadro_.Operacoes.size();
    Caixa(area, caixa);
    const auto* valor = std::get_if<TOpTexto>(&quadro_.Operacoes.back());
    if (!valor || valor->Corte < 0) return true;
    quadro_.Operacoes.resize(antes);
    return false;
}

// Without a logo the bank's name is written in its place, in 12 when the area is wider than 30 and
// in 10 otherwise: the payment book's stub, 36 wide, gets 12 and its slip, with 26.7, gets 10.
void MarcaDoBanco(TQuadro& quadro, const QRectF& area, const TValoresBoleto& valores) {
    if (!valores.LogoBanco.isNull()) return quadro.Imagem(area, valores.LogoBanco);
    TEstilo estilo = Memo(Forte(area.width() > 30 ? 12 : 10, Centro));
    estilo.Meio = true;
    quadro.Texto(area.adjusted(0.5, 0, -0.5, 0), valores.NomeBanco, estilo);
}

// adjusted() moves edges, so the left part's right edge goes back by what the other part takes:
// 151 of 201.5 moves it by -50.5.
std::pair<QRectF, QRectF> Parte(const QRectF& area, double esquerda) {
    return {area.adjusted(0, 0, esquerda - area.width(), 0), area.adjusted(esquerda, 0, 0, 0)};
}

void Corte(TQuadro& quadro, QPointF de, QPointF ate) {
    quadro.Linha(de, ate, {.Estilo = Qt::DashLine});
}

// The text stands outside the area, in the 2.4 to the left of it. The area's width is not used,
// and callers pass 0.
void Lateral(TQuadro& quadro, const TValoresBoleto& valores, const QRectF& area) {
    constexpr double Largura = 2.4;
    quadro.Texto({area.left() - Largura, area.top(), Largura, area.height()}, valores.SoftwareHouse,
                 {.Fonte = {.Pontos = 5.5}, .Ajuste = TAjuste::Encolher, .Girado = true});
}

void MotivosDeNaoEntrega(TQuadro& quadro, const QRectF& area, const char* titulo, int colunas) {
    static const QStringList Motivos = {"[   ] Mudou-se",     "[   ] Ausente",       "[   ] Não existe nº. indicado",
                                        "[   ] Recusado",     "[   ] Não procurado", "[   ] Endereço insuficiente",
                                        "[   ] Desconhecido", "[   ] Falecido",      "[   ] Outros (anotar no verso)"};
    quadro.Retangulo(area);
    quadro.Texto(area.adjusted(1, 0.7, -1, 0), titulo, Forte(7, Centro));
    const QRectF lista = area.adjusted(1.5, 4.6, -0.5, -0.4);
    // Rounded up, so that a last row that is not full still counts: nine reasons in two columns
    // need 5 rows. `colunas` must be at least 1.
    const int linhas = (static_cast<int>(Motivos.size()) + colunas - 1) / colunas;
    // Of three columns, the last holds the long reasons.
    const double passo = lista.width() / (colunas == 3 ? 3.5 : colunas);
    // Filled row by row: with three columns, item 5 goes to row 1, column 2. `i / colunas` is an
    // integer division and has to come before the multiplication by the height.
    for (int i = 0; i < Motivos.size(); ++i) {
        const int coluna = i % colunas;
        const QPointF canto(lista.left() + coluna * passo, lista.top() + i / colunas * lista.height() / linhas);
        // The last column runs to the edge of the list: of three it gets 1.5 steps out of 3.5, the
        // others one step less a gap of 0.5.
        const double largura = coluna == colunas - 1 ? lista.right() - canto.x() : passo - 0.5;
        quadro.Texto({canto, QSizeF(largura, 3)}, Motivos[i], Letra(6.5));
    }
}

}  // namespace torvic::boleto
