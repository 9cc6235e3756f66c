/*
 * Draws one band into a TQuadro in two passes. The first evaluates visibility and writes the
 * growing texts to frames of their own, which shows how far each exceeds its box. Descida turns
 * those excesses into shifts, and the second pass draws the elements at their final places and
 * merges the texts already written. Both passes evaluate values through the shared contexto_,
 * whose LinhaDoModelo is set to the band or element at hand before its expressions are evaluated.
 */
#include "platform/report/leiaute/faixa.h"

#include <QVarLengthArray>
#include <algorithm>

#include "platform/report/texto_formatado.h"

namespace torvic {
namespace {

using enum TElemento::TTipo;

// Decides in which pass a text is written, so both passes must use this same test.
bool Cresce(const TElemento& elemento) {
    return elemento.Tipo == TextoRico || (elemento.Tipo == Texto && elemento.Estilo.Ajuste == TAjuste::Crescer);
}

/// A text that came out taller than its box.
struct TCrescido {
    const TElemento* Elemento;
    double Excesso;
};
using TCrescidos = QVarLengthArray<TCrescido, 8>;

/// How far the texts that end above `topo` push it down.
double Descida(const TCrescidos& crescidos, double topo) {
    // Stacked excesses add up and side by side ones do not. With texts at 0-5 growing by 3 and at
    // 5-10 growing by 2, an element at 10 moves down 3 + 2 = 5. Requiring a top strictly above
    // `topo` makes each recursive call start higher, so it ends even for a box without height.
    double descida = 0;
    for (const auto& [elemento, excesso] : crescidos)
        if (elemento->Caixa.bottom() <= topo + 0.01 && elemento->Caixa.top() < topo)
            descida = std::max(descida, Descida(crescidos, elemento->Caixa.top()) + excesso);
    return descida;
}

}  // namespace

std::optional<TFaixaDesenhada> TDesenhista::Desenha(const TFaixas& faixas, const TFaixa& faixa) {
    contexto_.Imprimindo = &faixas;
    contexto_.LinhaDoModelo = faixa.LinhaDoModelo;
    // The callback runs only once the band's own condition holds.
    if (!contexto_.Vale(faixa.Visivel) || (faixa.AntesDeImprimir && !faixa.AntesDeImprimir())) return std::nullopt;

    // Growing texts are measured first, since everything else depends on their height.
    struct TVisivel {
        const TElemento* Elemento;
        TQuadro Texto;
        double Excesso;
    };
    std::vector<TVisivel> visiveis;
    visiveis.reserve(faixa.Elementos.size());
    TCrescidos crescidos;
    for (const TElemento& elemento : faixa.Elementos) {
        contexto_.LinhaDoModelo = elemento.LinhaDoModelo;
        if (!contexto_.Vale(elemento.Visivel)) continue;
        TVisivel& visivel = visiveis.emplace_back(TVisivel{&elemento, {}, 0});
        if (!Cresce(elemento)) continue;
        // Written at its original place, as its shift depends on texts not yet measured. A text
        // shorter than its box counts as no excess.
        visivel.Excesso = std::max(0.0, Escreve(visivel.Texto, elemento, elemento.Caixa) - elemento.Caixa.height());
        if (visivel.Excesso > 0) crescidos.append({&elemento, visivel.Excesso});
    }
    // A limit below every box takes all the grown texts into account.
    const double crescimento = Descida(crescidos, std::numeric_limits<double>::max());

    TFaixaDesenhada desenho{.Quadro = {}, .Altura = faixa.Altura + crescimento};
    TQuadro& quadro = desenho.Quadro;
    quadro.Operacoes.reserve(visiveis.size() + 1);
    if (qAlpha(faixa.FundoAlternado) != 0 && contexto_.Linha % 2 == 0)
        quadro.Preenche({0, 0, largura_, desenho.Altura}, faixa.FundoAlternado);
    if (faixa.Desenho) faixa.Desenho(quadro);
    for (auto& [elemento, texto, excesso] : visiveis) {
        const double descida = Descida(crescidos, elemento->Caixa.top());
        QRectF caixa = elemento->Caixa.translated(0, descida);
        // A stretched element keeps its distance to the band's bottom: if the band grows by 5 and
        // the element moves down 3, it gains 2 in height.
        caixa.setHeight(caixa.height() +
                        (elemento->Estica && elemento->Tipo != Imagem ? crescimento - descida : excesso));
        Desenha(quadro, *elemento, caixa);
        // Merged after the element's frame and background, which would otherwise cover the text.
        quadro.Junta(std::move(texto), {0, descida});
    }
    return desenho;
}

void TDesenhista::Desenha(TQuadro& quadro, const TElemento& elemento, const QRectF& caixa) {
    contexto_.LinhaDoModelo = elemento.LinhaDoModelo;
    if (elemento.Moldura || elemento.Tipo == Caixa)
        quadro.Retangulo(caixa, elemento.Traco, elemento.Fundo);
    else if (qAlpha(elemento.Fundo) != 0)
        quadro.Preenche(caixa, elemento.Fundo);
    switch (elemento.Tipo) {
        case Texto:
        case TextoRico:
            // Growing texts were written while being measured; here they get only their frame and
            // background.
            if (!Cresce(elemento)) Escreve(quadro, elemento, caixa);
            break;
        case Linha: quadro.Linha(caixa.topLeft(), caixa.bottomRight(), elemento.Traco); break;
        case Caixa: break;
        case Imagem: quadro.Imagem(caixa, Figura(contexto_.Valor(elemento.Valor)), elemento.Estica); break;
        case Barras: quadro.CodigoBarras(caixa, contexto_.Valor(elemento.Valor).Texto().trimmed()); break;
        case Qr: quadro.QrCode(caixa, contexto_.Valor(elemento.Valor).Texto().trimmed()); break;
    }
}

double TDesenhista::Escreve(TQuadro& quadro, const TElemento& elemento, QRectF caixa) {
    constexpr double Respiro = 0.8;
    // A frame insets the text by 0.8 at each side and 0.4 above and below. The vertical 0.8 is
    // added to the result, so that a text 5 high needs a box of 5.8.
    if (elemento.Moldura) caixa.adjust(Respiro, Respiro / 2, -Respiro, -Respiro / 2);
    const TDado dado = contexto_.Valor(elemento.Valor);
    const double altura = elemento.Tipo == TextoRico
                              ? EscreveFormatado(quadro, caixa, dado.Texto(), elemento.Estilo)
                              : quadro.Texto(caixa, dado.Texto(), elemento.Estilo, dado.Celula());
    return altura + (elemento.Moldura ? Respiro : 0);
}

QImage TDesenhista::Figura(const TDado& dado) {
    if (const auto* imagem = std::get_if<QImage>(&dado.Valor())) return *imagem;
    const auto* bytes = std::get_if<QByteArray>(&dado.Valor());
    const QByteArray chave = bytes ? *bytes : dado.Texto().toUtf8();
    if (chave.isEmpty()) return {};
    // Failed loads are kept too, as null images, so a missing file is not tried again by this
    // object.
    if (!imagens_.contains(chave)) imagens_.insert(chave, bytes ? QImage::fromData(*bytes) : QImage(dado.Texto()));
    return imagens_.value(chave);
}

}  // namespace torvic
