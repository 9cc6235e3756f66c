/*
 * Draws a report template to scale in a graphics scene and turns mouse gestures into events.
 * Mostra rebuilds the scene from the node tree, with a piece for each band or element that keeps
 * its box in page millimetres. A press picks a piece or grabs the handle, a move changes just the
 * dragged box painted over the page, and the release reports that box. The template is not changed
 * here, so an edit appears when Mostra runs again. Mostra deletes the old pieces, so a piece
 * pointer must not be used after an event whose handler may call it.
 */
#include "reports/editor_modelos/prancheta.h"

#include "platform/report/leiaute/modelo.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/report/pintura.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/guarda.h"
#include "reports/editor_modelos/edicao.h"

namespace torvic {
namespace {

constexpr double Dpi = 96;
// About 3.78 scene units to the millimetre, so a paper 210 mm wide takes about 794.
constexpr double PorMm = Dpi / MmPorPolegada;
/// Left of the paper, for the bands' names.
constexpr double Orelha = 26;
/// A band without height must still be seen and hit.
constexpr double AlturaMinima = 3;
constexpr double PassoDaGrade = 0.5;

QRectF NaCena(const QRectF& mm) {
    return {mm.topLeft() * PorMm, mm.size() * PorMm};
}

// Width 0 makes a cosmetic pen, one pixel wide at any zoom.
QPen Fio(const QColor& cor, Qt::PenStyle estilo = Qt::SolidLine) {
    return {cor, 0, estilo};
}

/// The element as the engine prints it, at the origin, with formulas in place of their values. Empty when the engine
/// needs data to draw it, or refuses it.
TPagina Retrato(TNoModelo elemento, std::vector<TNoModelo> ajustes) {
    // Must come first, so that the next line escapes the brackets of both types.
    if (elemento.Tipo == "rico") elemento.Tipo = "texto";
    // A doubled bracket is printed as it stands: "[Nome]" goes in as "[[Nome]" and shows as the
    // formula.
    if (elemento.Tipo == "texto") elemento.DefineValor(4, elemento.Valor(4).replace("[", "[["), true);
    // The inner quotes make it a constant, 44 digits long, so that no data are needed.
    if (elemento.Tipo == "barras") elemento.DefineValor(4, "'" + QString("0123456789").repeated(4) + "0123'", true);
    if (elemento.Tipo == "qr") elemento.DefineValor(4, "'QR'", true);
    // Wraps inside the box as drawn instead of growing. It must be tested before the next line
    // takes the mark away.
    if (elemento.TemMarca("cresce")) elemento.DefineMarca("quebra", true);
    elemento.DefineMarca("cresce", false);
    // Without its condition the element is drawn whatever the data.
    elemento.DefineOpcao("se", {});
    elemento.DefineCaixa({{}, elemento.Caixa().size()});
    // One large sheet without margins, so that the element lands at the origin and is not cut.
    // These lines follow the caller's fonts, which must precede the band to be inherited.
    ajustes.push_back({"papel", {{.Valor = "2000"}, {.Valor = "2000"}}});
    ajustes.push_back({"margens", QList<TPalavraModelo>(4, {.Valor = "0"})});
    ajustes.push_back({"titulo", {{.Valor = "1000"}}, {}, {std::move(elemento)}});
    try {
        // The draft is written out and read back by the engine's own reader, so the engine's rules
        // decide what is accepted.
        return Prepara(LeModelo(EscreveRascunho({"modelo", {{.Valor = "1"}}, {}, std::move(ajustes)}), {}))
            .Paginas.at(0);
    } catch (const std::exception&) {
        // An empty page makes the piece show its name instead.
        return {};
    }
}

/// The font lines that come before the band, whose texts inherit from the last.
std::vector<TNoModelo> AjustesAntesDe(const TNoModelo& raiz, const TCaminhoNo& faixa) {
    std::vector<TNoModelo> ajustes;
    // The path's first index is the band's outermost ancestor under the root. For path {3, 1} the
    // first three children are searched.
    for (const TNoModelo& no : std::span(raiz.Filhos).first(faixa.first()))
        if (no.Tipo == "fonte") ajustes.push_back(no);
    return ajustes;
}

}  // namespace

/// A band or an element.
class TPrancheta::TPeca : public QGraphicsRectItem {
public:
    TPeca(TCaminhoNo caminho, const TNoModelo& no, const QRectF& caixa)
        : Caminho(std::move(caminho)), Faixa(no.EhFaixa()), Caixa(caixa), nome_(NomeDoNo(no)) {
        // The rectangle is what is seen and hit, while Caixa keeps the true measures. A band of
        // height 0 at 20 mm gets a rectangle from 20 to 23 mm, stretched left to hold its name.
        QRectF lugar = caixa.normalized();
        if (Faixa) lugar.setHeight(std::max(lugar.height(), AlturaMinima));
        if (Faixa) lugar.setLeft(-Orelha);
        setRect(NaCena(lugar));
        // paint sets its own pens, so this one only widens boundingRect, by half a millimetre on
        // each side of an element. Without it a line of no height could hardly be picked.
        setPen(QPen(Qt::black, Faixa ? 0 : PorMm));
    }

    void paint(QPainter* pintor, const QStyleOptionGraphicsItem*, QWidget*) override {
        QFont fonte = QApplication::font();
        fonte.setPixelSize(11);
        pintor->setFont(fonte);
        if (Faixa) {
            const QRectF orelha(rect().topLeft(), QSizeF((Orelha - 1) * PorMm, rect().height()));
            pintor->fillRect(orelha, Caminho.size() > 1 ? Cores::LinhaPar : Cores::SomenteLeitura);
            pintor->setPen(Cores::Texto);
            // Each level of nesting shifts the name by 4 units.
            pintor->drawText(orelha.adjusted(4 * static_cast<double>(Caminho.size()), 0, 0, 0), nome_);
            pintor->setPen(Fio(Cores::TextoSuave, Qt::DashLine));
            return pintor->drawLine(rect().bottomLeft(), rect().bottomRight());
        }
        pintor->setPen(Fio(Cores::Borda));
        pintor->drawRect(rect());
        pintor->setPen(Cores::TextoSuave);
        if (Desenho.Operacoes.empty()) pintor->drawText(rect(), Qt::AlignCenter | Qt::TextWordWrap, nome_);
        // The drawing was laid out at the origin, so it is moved to the element's place on the
        // page.
        pintor->translate(Caixa.topLeft() * PorMm);
        PintaPagina(*pintor, Desenho, Dpi);
    }

    const TCaminhoNo Caminho;
    const bool Faixa;
    /// In millimetres of the page.
    const QRectF Caixa;
    TPagina Desenho;

private:
    QString nome_;
};

TPrancheta::TPrancheta() : cena_(new QGraphicsScene(this)) {
    setScene(cena_);
    setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    setBackgroundBrush(Cores::Borda);
    setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    // The outline and the handle belong to no item, so the whole viewport is repainted.
    setViewportUpdateMode(FullViewportUpdate);
    // Lets the cursor change over the handle with no button held.
    setMouseTracking(true);
}

void TPrancheta::Mostra(const TNoModelo& raiz, const TCaminhoNo& selecao) {
    // clear() deletes the pieces, so escolhida_ dangles until it is looked up again below.
    cena_->clear();
    pecas_.clear();
    const QMarginsF margens = MargensDe(raiz);
    const QSizeF papel = PapelDe(raiz);
    const double largura = papel.shrunkBy(margens).width();

    double topo = margens.top();
    for (const TCaminhoNo& caminho : FaixasEmOrdem(raiz)) {
        const TNoModelo& faixa = raiz.Em(caminho);
        const QPointF origem(margens.left(), topo);
        pecas_.push_back(new TPeca(caminho, faixa, {origem, QSizeF(largura, faixa.Medida(0))}));
        const auto ajustes = AjustesAntesDe(raiz, caminho);
        for (int i = 0; i < std::ssize(faixa.Filhos); ++i) {
            const TNoModelo& elemento = faixa.Filhos[i];
            pecas_.push_back(new TPeca(caminho + TCaminhoNo{i}, elemento, elemento.Caixa().translated(origem)));
            pecas_.back()->Desenho = Retrato(elemento, ajustes);
            pecas_.back()->setZValue(1);
        }
        // Uses the same minimum as the piece, so that bands do not overlap. From a margin of 10
        // mm, bands of 10, 0 and 20 mm start at 10, 20 and 23.
        topo += std::max(faixa.Medida(0), AlturaMinima);
    }

    // The sheet grows when the bands need more than the paper's height.
    const QRectF folha(0, 0, papel.width(), std::max(papel.height(), topo + margens.bottom()));
    // Added before the bands, which share its Z value, so that it lies under them.
    cena_->addRect(NaCena(folha), Fio(Cores::TextoSuave), Qt::white);
    cena_->addRect(NaCena(folha.marginsRemoved(margens)), Fio(Cores::Borda, Qt::DotLine));
    for (TPeca* peca : pecas_) cena_->addItem(peca);
    cena_->setSceneRect(NaCena(folha.adjusted(-Orelha - 2, -3, 3, 3)));
    escolhida_ = Peca(selecao);
    arrastada_.reset();
    gesto_ = TGesto::Nenhum;
}

void TPrancheta::Amplia(double fator) {
    const double escala = std::clamp(transform().m11() * fator, 0.25, 6.0);
    setTransform(QTransform::fromScale(escala, escala));
}

void TPrancheta::Enquadra() {
    // Dividing by the present scale cancels the one Amplia multiplies by, so the result does not
    // depend on the zoom before.
    Amplia((viewport()->width() - 20) / sceneRect().width() / transform().m11());
    verticalScrollBar()->triggerAction(QScrollBar::SliderToMinimum);
}

QRect TPrancheta::LugarDe(const TCaminhoNo& caminho) const {
    const TPeca* peca = Peca(caminho);
    return peca ? mapFromScene(NaCena(peca->Caixa)).boundingRect() : QRect();
}

TPrancheta::TPeca* TPrancheta::Peca(const TCaminhoNo& caminho) const {
    const auto peca = std::ranges::find(pecas_, caminho, &TPeca::Caminho);
    return peca == pecas_.end() ? nullptr : *peca;
}

TPrancheta::TPeca* TPrancheta::PecaEm(QPoint ponto) const {
    // The smallest, so that a text can be picked inside its box.
    const auto area = [](const TPeca* peca) {
        // False sorts before true, so an element wins over a band whatever their areas.
        return std::pair(peca->Faixa, peca->Caixa.width() * peca->Caixa.height());
    };
    TPeca* achada = nullptr;
    for (TPeca* peca : pecas_)
        if (peca->boundingRect().contains(mapToScene(ponto)) && (!achada || area(peca) < area(achada))) achada = peca;
    return achada;
}

QRectF TPrancheta::Alca() const {
    if (!escolhida_) return {};
    const QRectF caixa = NaCena(arrastada_.value_or(escolhida_->Caixa));
    // Keeps the handle 9 pixels on screen: at scale 2 it is 4.5 scene units.
    const double lado = 9 / transform().m11();
    QRectF alca(0, 0, escolhida_->Faixa ? 5 * lado : lado, lado);
    alca.moveCenter({escolhida_->Faixa ? caixa.center().x() : caixa.right(), caixa.bottom()});
    return alca;
}

void TPrancheta::mousePressEvent(QMouseEvent* evento) {
    if (evento->button() != Qt::LeftButton) return;
    inicio_ = evento->pos();
    // Tested before the pieces, because the handle reaches outside the selection and may lie over
    // a neighbour.
    if (Alca().contains(mapToScene(inicio_))) {
        gesto_ = TGesto::Dimensionar;
        return;
    }
    const TPeca* peca = PecaEm(inicio_);
    // A copy, since a handler of AoEscolher may call Mostra and delete the piece.
    const TCaminhoNo caminho = peca ? peca->Caminho : TCaminhoNo();
    // The gesture is set after the event because Mostra clears it. Bands can be sized but not
    // moved.
    if (Protege([&] { AoEscolher(caminho); }) && escolhida_ && !escolhida_->Faixa) gesto_ = TGesto::Mover;
}

void TPrancheta::mouseMoveEvent(QMouseEvent* evento) {
    if (gesto_ == TGesto::Nenhum) {
        if (!Alca().contains(mapToScene(evento->pos()))) return viewport()->unsetCursor();
        return viewport()->setCursor(escolhida_->Faixa ? Qt::SizeVerCursor : Qt::SizeFDiagCursor);
    }
    // A click with a trembling hand moves nothing.
    if (!arrastada_ && (evento->pos() - inicio_).manhattanLength() < 4) return;
    const QPointF mm = (mapToScene(evento->pos()) - mapToScene(inicio_)) / PorMm;
    // Measured from the press, so rounding does not add up. A drag of 1.3 mm is 2.6 steps, rounds
    // to 3 and moves 1.5 mm.
    const QPointF passo = QPointF((mm / PassoDaGrade).toPoint()) * PassoDaGrade;
    arrastada_ = gesto_ == TGesto::Mover
                     ? escolhida_->Caixa.translated(passo)
                     : escolhida_->Caixa.adjusted(0, 0, escolhida_->Faixa ? 0 : passo.x(), passo.y());
    viewport()->update();
}

void TPrancheta::mouseReleaseEvent(QMouseEvent*) {
    // Must run before the two resets, as Solta reads both the box and the gesture.
    if (arrastada_) Protege([this] { Solta(); });
    arrastada_.reset();
    gesto_ = TGesto::Nenhum;
    viewport()->update();
}

void TPrancheta::Solta() {
    if (escolhida_->Faixa) return AoEsticar(arrastada_->height());
    // The element's own band, kept when it is sized or dropped outside every band.
    const TPeca* faixa = Peca(PaiDe(escolhida_->Caminho));
    if (gesto_ == TGesto::Mover) {
        // The point that decides the band is the middle of the element, but at most 2 mm below its
        // top. With its top at 50 mm, a height of 20 gives 52 and a height of 2 gives 51.
        const double y = (arrastada_->top() + std::min(arrastada_->height() / 2, 2.0)) * PorMm;
        for (const TPeca* peca : pecas_)
            if (peca->Faixa && y >= peca->rect().top() && y < peca->rect().bottom()) faixa = peca;
    }
    // The box becomes relative to the band: (25, 62) on the page, in a band at (10, 50), is sent
    // as (15, 12). Both arguments are new values, so they outlive a call to Mostra by the handler.
    AoColocar(TCaminhoNo(faixa->Caminho), arrastada_->translated(-faixa->Caixa.topLeft()));
}

void TPrancheta::drawForeground(QPainter* pintor, const QRectF&) {
    if (!escolhida_) return;
    QPen contorno(Cores::Solida, 2);
    contorno.setCosmetic(true);
    pintor->setPen(contorno);
    // During a drag only this outline moves; the piece stays where it was.
    pintor->drawRect(NaCena(arrastada_.value_or(escolhida_->Caixa)));
    pintor->fillRect(Alca(), Cores::Solida);
}

}  // namespace torvic
