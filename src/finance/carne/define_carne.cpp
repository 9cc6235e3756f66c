/*
 * Lets the user place the fields of the payment book by mouse, arrow keys or typed numbers, on a
 * drawing of the page at the layout's own pixel scale. Edits change `config_`, while `gravada_`
 * holds what was last read or stored, and a difference between them is what the window asks about
 * on closing. Mouse and arrows go through MovePara, which holds the field to the page; typed
 * numbers enter through LeCampos unchecked, so Confere has to run before the layout is stored or
 * printed.
 */
#include "finance/carne/define_carne.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "platform/widgets/setas.h"

namespace torvic {

// Draws straight from the form's `config_` and keeps no layout of its own, so code that changes a
// place must also call update.
class TDefineCarne::TPagina : public QWidget {
public:
    explicit TPagina(TDefineCarne& form) : form_(form) { setFocusPolicy(Qt::StrongFocus); }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter pintor(this);
        pintor.fillRect(rect(), Cores::Branco);
        // The chosen field is skipped here and painted last, so that no overlapping field hides
        // it.
        for (int campo = 0; campo < TConfigCarne::Campos; ++campo)
            if (campo != form_.Campo->currentIndex()) Pinta(pintor, campo, Cores::LinhaPar);
        Pinta(pintor, form_.Campo->currentIndex(), Cores::Foco);
    }

    // Keeps the distance from the field's corner to the pointer, so that the field does not jump
    // when the drag starts. A field at 100,50 pressed at 110,55 is held at 10,5, and moving the
    // mouse to 210,75 puts its corner at 200,70. A press on the bare page lets go of the field.
    void mousePressEvent(QMouseEvent* evento) override {
        const auto& lugares = form_.config_.Lugares;
        const auto sob = [&](const TLugarNoCarne& lugar) { return lugar.Caixa().contains(evento->pos()); };
        // Where fields overlap, the chosen one lies on top.
        const auto outro = std::ranges::find_if(lugares, sob);
        if (!sob(form_.Escolhido()) && outro != lugares.end()) form_.Escolhe(static_cast<int>(outro - lugares.begin()));
        pega_.reset();
        if (sob(form_.Escolhido())) pega_ = evento->pos() - form_.Escolhido().Caixa().topLeft();
    }

    // Mouse tracking is off, so Qt sends moves only while a button is down, and the hold needs no
    // reset on release.
    void mouseMoveEvent(QMouseEvent* evento) override {
        if (pega_) form_.MovePara(evento->pos() - *pega_);
    }

private:
    void Pinta(QPainter& pintor, int campo, const QColor& fundo) const {
        const QRect caixa = form_.config_.Lugares[campo].Caixa();
        pintor.setPen(Cores::TextoSuave);
        pintor.setBrush(fundo);
        // An outline reaches one pixel beyond the size given to drawRect. Taking that pixel off
        // keeps it inside the box that the mouse tests.
        pintor.drawRect(caixa.adjusted(0, 0, -1, -1));
        pintor.setPen(Cores::Texto);
        pintor.drawText(caixa.adjusted(3, 0, 0, 0), Qt::AlignVCenter, TConfigCarne::NomeDoCampo(campo));
    }

    TDefineCarne& form_;
    /// Where the mouse holds the field that it drags.
    std::optional<QPoint> pega_;
};

void AbreDefinicaoCarne() {
    AbreUnico<TDefineCarne>();
}

// The members are set up in the order of their declaration: `gravada_` is loaded before `config_`
// copies it. The page comes before both, so its constructor may keep the reference to the form but
// not read the layout.
TDefineCarne::TDefineCarne()
    : TForm("Definição do Formato do Carnê Pré-Impresso", "DefineCarne"),
      Pagina(new TPagina(*this)),
      gravada_(TConfigCarne::Le()),
      config_(gravada_) {
    QStringList nomes;
    for (int campo = 0; campo < TConfigCarne::Campos; ++campo) nomes << TConfigCarne::NomeDoCampo(campo);
    Campo->DefineItens(nomes);
    auto* rolagem = new QScrollArea;
    rolagem->setWidget(Pagina);
    rolagem->setAlignment(Qt::AlignHCenter);
    DefineCor(rolagem->viewport(), Cores::Mesa);
    rolagem->setFocusPolicy(Qt::NoFocus);
    Monta({Linha({{"Papel: largura (mm)", PapelLargura},
                  {"Altura (mm)", PapelAlt},
                  Mola(),
                  {"Campo", Campo},
                  {"Esquerda", Esquerda},
                  {"Topo", Topo},
                  {"Largura", Largura}}),
           {rolagem, 1},
           Nota("Arraste o campo ou use as setas (com Shift, de 10 em 10). As posições são em pontos: 96 valem 25,4 "
                "mm.")});
    Rodape()->AdicionaAEsquerda(Botao(
        "&Testar", "imprimir", [this] { TestarClick(); }, "Uma página de teste, como está na tela"));
    Atalho(Qt::CTRL | Qt::Key_S, Rodape()->Adiciona("&Gravar", "gravar", [this] { GravarClick(); }));
    Rodape()->AdicionaSaida();
    Status();
    DefineTamanho(880, 600);

    PapelLargura->DefineValor(config_.PapelLargura);
    PapelAlt->DefineValor(config_.PapelAlt);
    Escolhe(0);
    Pagina->resize(config_.PapelValido() ? config_.PapelEmPixels() : QSize());
    // Connected after the first filling, so that LeCampos cannot read half-filled edits over the
    // loaded layout or announce an alteration.
    Campo->AoAlterar += [this] { Escolhe(Campo->currentIndex()); };
    for (TEditNumero* medida : {PapelLargura, PapelAlt, Esquerda, Topo, Largura}) {
        medida->setMaxLength(7);
        medida->AoAlterar += [this] { LeCampos(); };
    }
    AoTeclar(Pagina, [this](const TTecla& tecla) {
        const QPoint passo = DirecaoDaSeta(tecla) * (tecla.Modificadores & Qt::ShiftModifier ? 10 : 1);
        if (!passo.isNull()) MovePara(Escolhido().Caixa().topLeft() + passo);
        return !passo.isNull();
    });
}

// The values are compared, so a field that was moved and put back raises no question.
void TDefineCarne::Fechando() {
    if (config_ != gravada_) PerguntaSeGrava([this] { GravarClick(); });
}

// The combo is set first because Escolhido() reads its index, and the edits must show the new
// field.
void TDefineCarne::Escolhe(int campo) {
    Campo->setCurrentIndex(campo);
    Esquerda->DefineValor(Escolhido().Left);
    Topo->DefineValor(Escolhido().Top);
    Largura->DefineValor(Escolhido().Width);
    Pagina->update();
}

void TDefineCarne::MovePara(QPoint canto) {
    TLugarNoCarne& lugar = Escolhido();
    // The outer max wins when the field is wider than the page: with a page of 300 and a width of
    // 400, min gives at most -100 and Left becomes 0.
    lugar.Left = std::max(0, std::min(canto.x(), Pagina->width() - lugar.Width));
    lugar.Top = std::max(0, std::min(canto.y(), Pagina->height() - TLugarNoCarne::Altura));
    Escolhe(Campo->currentIndex());
    Status()->DefineEstado("Alteração");
}

// Dots are dropped as thousands separators, so "1.200" reads as 1200.
void TDefineCarne::LeCampos() {
    // A number half typed counts as 0, which is refused if it stays.
    const auto inteiro = [](const TEditNumero* edit) { return edit->Texto().remove('.').toInt(); };
    config_.PapelLargura = inteiro(PapelLargura);
    config_.PapelAlt = TMoeda::DeBrasileiro(PapelAlt->Texto().trimmed().toStdString()).value_or(0);
    Escolhido() = {inteiro(Esquerda), inteiro(Topo), inteiro(Largura)};
    // While the typed paper is invalid, the page keeps its last size on the screen.
    if (config_.PapelValido()) Pagina->resize(config_.PapelEmPixels());
    Pagina->update();
    Status()->DefineEstado("Alteração");
}

void TDefineCarne::Confere() {
    // Points at the width when the height is in range, otherwise at the height, even if both are
    // wrong. The 2000 here and in the message has to agree with MaiorPapel.
    Exige(config_.PapelValido(), ", as medidas do papel devem ser maiores que zero, até 2000 mm !!!",
          config_.PapelAlt > 0 && config_.PapelAlt <= 2000 ? PapelLargura : PapelAlt);
    const int campo = config_.CampoForaDaPagina();
    if (campo < 0) return;
    Escolhe(campo);
    Recusa(", o campo [" + TConfigCarne::NomeDoCampo(campo) + "] está fora da página ou sem largura !!!", Esquerda);
}

void TDefineCarne::GravarClick() {
    Exige(TemDireito("utilitarioconfigurar"), ", você não tem direito a alterar a configuração !!!");
    Confere();
    config_.Grava();
    // Only after Grava has returned: if it throws, the layout still counts as unsaved when the
    // window closes.
    gravada_ = config_;
    Status()->DefineEstado("Gravado");
}

// Prints `config_` as it stands, stored or not. The four slips of 250 fall due one to four months
// from today, and each shows a total of 1000.
void TDefineCarne::TestarClick() {
    Confere();
    TEstoqueMovimentoCarne teste{config_, {}};
    for (int i = 1; i <= TConfigCarne::Folhas; ++i) {
        teste.Folhas.push_back({"Nome de cliente teste", "Endereço de cliente teste", Variaveis.DataHoje,
                                Variaveis.DataHoje.MaisMeses(i), QString("TESTE-%1").arg(i), 250});
    }
    teste.Imprime();
}

}  // namespace torvic
