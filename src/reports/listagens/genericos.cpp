/*
 * Turns the settings of three generic listings into layouts: a plain table, a table for each
 * group, and a card for each record. Each method starts from `Pagina`, which gives the paper and
 * header, then adds detail bands and a summary. `TColunas` places titles, rows and totals alike,
 * so a sum stands under its column. Rows are bound by the key `Linhas`, which must be the same in
 * the detail, in the layout's data and in the sums' formulas. With no data the methods return an
 * empty layout at once.
 */
#include "reports/impressoras.h"
#include "reports/listagens/pecas.h"

namespace torvic {
namespace {

using namespace listagem;

/// The rows of the current group, whichever they are.
class TLinhasDoGrupo : public TDados {
public:
    int Linhas() override { return Atuais ? Atuais->Linhas() : 0; }
    // Needs a current group. Until one is set, `Linhas` gives 0, so there is no row to go to.
    void Posiciona(int linha) override { Atuais->Posiciona(linha); }
    int Coluna(const QString& nome) override { return Atuais ? Atuais->Coluna(nome) : -1; }
    TDado Valor(int coluna) override { return Atuais ? Atuais->Valor(coluna) : TDado(); }

    // Replaced as each group starts, by the `AoIniciar` of `TGenerico02`.
    std::shared_ptr<TDados> Atuais;
};

TFaixa Divisoria(double largura, Qt::PenStyle estilo = Qt::DotLine) {
    return {.Altura = 0.2, .Elementos = {Traco({0, 0.1}, {largura, 0.1}, estilo)}};
}

// The opening of a group: a rule, then the group's label and field in one text, with an optional
// second pair at its right.
TFaixa AberturaDoGrupo(const TGenerico02& listagem, double largura) {
    const TFonte fonte{.Pontos = listagem.Pontos + 1, .Negrito = true};
    // `rotulo` is a copy because `replace` changes it in place. Its brackets are doubled so that
    // they print as text, while the single ones around `nome` mark a field: the label "Setor [A]"
    // with the field "nome" gives "Setor [[A] [nome]".
    const auto campo = [&](const QRectF& caixa, QString rotulo, const QString& nome, TAlinhamento alinhamento) {
        return TElemento{.Caixa = caixa,
                         .Valor = TExpressao::Texto(rotulo.replace("[", "[[") + " [" + nome + "]"),
                         .Estilo = {.Fonte = fonte, .Alinhamento = alinhamento, .Ajuste = TAjuste::Crescer}};
    };
    const bool complemento = !listagem.MasterComplemento.isEmpty();
    // With a complement the main text gets 60 per cent. For a width of 200, `fim` is 120: the main
    // box is 118 wide, and the complement takes the 80 from 120 on.
    const double fim = complemento ? largura * 0.6 : largura;
    TFaixa faixa{.Altura = 6.4,
                 .Elementos = {Traco({0, 1}, {largura, 1}), campo({0, 1.8, fim - 2, 4}, listagem.MasterLabel,
                                                                  listagem.MasterDb, TAlinhamento::Esquerda)}};
    if (complemento) {
        faixa.Elementos.push_back(campo({fim, 1.8, largura - fim, 4}, listagem.MasterComplementoLabel,
                                        listagem.MasterComplemento,
                                        listagem.ComplementoADireita ? TAlinhamento::Direita : TAlinhamento::Esquerda));
    }
    return faixa;
}

}  // namespace

TLayout TGenerico01::Layout() const {
    if (Dados->Linhas() == 0) return {};
    constexpr QSizeF Figura(22, 16);
    TLayout layout = Pagina(Titulos, Paisagem ? PapelConfigurado().transposed() : PapelConfigurado());
    const double largura = layout.LarguraUtil();
    // The picture's 22 mm are taken off before the columns are placed, so they shrink rather than
    // run beneath it.
    const TColunas colunas(Colunas, DbImagem.isEmpty() ? largura : largura - Figura.width(), Pontos);
    layout.Cabecalho.push_back(colunas.Titulos());

    TFaixas linha = {colunas.Linha()};
    if (!DbImagem.isEmpty()) {
        // Half a millimetre stays free above and below the picture.
        linha[0].Altura = Figura.height() + 1;
        linha[0].Elementos.push_back({.Tipo = TElemento::TTipo::Imagem,
                                      .Caixa = {QPointF(largura - Figura.width(), 0.5), Figura},
                                      .Valor = TExpressao::Campo(DbImagem)});
    }
    // Rich text wins when both fields are set.
    if (!MbRich.isEmpty())
        linha.push_back(FaixaDeTexto(MbRich, largura, Pontos, TElemento::TTipo::TextoRico));
    else if (!MbDetalhada.isEmpty())
        linha.push_back(FaixaDeTexto(MbDetalhada, largura, Pontos));
    // Only rows with a text band below them get a divider; plain rows already read as a table.
    if (linha.size() > 1) linha.push_back(Divisoria(largura));
    layout.Detalhes = {{.Dados = Linhas, .Linha = linha}};
    layout.Dados[Linhas] = Dados;

    layout.Sumario = colunas.Totais(Somas);
    if (!QrMemo1.isEmpty()) {
        layout.Sumario.push_back({.Altura = 6,
                                  .Elementos = {Rotulo({0, 2, largura, 3}, QrMemo1.join('\n'),
                                                       {.Fonte = {.Pontos = Pontos}, .Ajuste = TAjuste::Crescer})},
                                  .Divisivel = true});
    }
    return layout;
}

TLayout TGenerico02::Layout() const {
    if (Grupos->Linhas() == 0) return {};
    TLayout layout = Pagina(Titulos, PapelConfigurado());
    const TColunas colunas(Colunas, layout.LarguraUtil(), Pontos);
    // One object, held both by the layout's data and by the callback, so that what the callback
    // sets is what the bands read.
    const auto linhas = std::make_shared<TLinhasDoGrupo>();
    layout.Dados = {{"Grupos", Grupos}, {Linhas, linhas}};

    // The callback runs after this method has returned, so it captures copies and not `this`.
    TDetalhe sub{.Dados = Linhas,
                 .AoIniciar = [linhas, grupos = Grupos, sub = Sub] { linhas->Atuais = sub(*grupos); },
                 .Abertura = {colunas.Titulos()},
                 .Linha = {colunas.Linha()},
                 .Fecho = colunas.Totais(SomasParciais)};
    // The text ends where the fifth column does, or the last one if there are fewer.
    if (!MbDetalhada.isEmpty()) sub.Linha.push_back(FaixaDeTexto(MbDetalhada, colunas.Fim(5), Pontos));
    // The page break hangs on the subtotal band, so groups without subtotals follow one another on
    // the same page.
    if (!sub.Fecho.empty()) sub.Fecho.back().NovaPaginaDepois = true;
    layout.Detalhes = {
        {.Dados = "Grupos", .Linha = {AberturaDoGrupo(*this, layout.LarguraUtil())}, .SubDetalhes = {sub}}};
    layout.Sumario = colunas.Totais(Somas);
    return layout;
}

// Scales the pixel positions of label and field pairs to the page. The paper is the printer's own;
// the A4 setting isn't consulted here.
TLayout TImpGenerico03::Layout() const {
    if (Dados->Linhas() == 0) return {};
    TLayout layout = Pagina(Titulos, LeTamanhoPapel());
    const double largura = layout.LarguraUtil();
    layout.Cabecalho.push_back(Divisoria(largura));

    // The rightmost edge of the pairs, but at least the page width, so the scale can shrink and
    // never enlarge. With `fim` 250 on a width of 200, an x of 100 becomes 80. Heights are not
    // scaled.
    double fim = largura;
    for (const TParListagem& par : Pares) fim = std::max(fim, Px(par.PosicaoCampo.x() + par.Largura));
    const auto lugar = [&](QPoint canto, int pixels) {
        return QRectF(Px(canto.x()) * largura / fim, Px(canto.y()), Px(pixels) * largura / fim, 3.2);
    };
    TFaixa cartao{.Altura = Px(AlturaBanda)};
    for (const TParListagem& par : Pares) {
        if (par.Campo.isEmpty()) continue;
        const int ateOCampo = par.PosicaoCampo.x() - par.PosicaoRotulo.x();
        // A label on its field's line gets the space up to the field, less 2 pixels: from x 10 to
        // a field at 70 that is 58. Otherwise it may be as wide as the field.
        const bool aoLado = par.PosicaoCampo.y() == par.PosicaoRotulo.y() && ateOCampo > 0;
        cartao.Elementos.push_back(Rotulo(lugar(par.PosicaoRotulo, aoLado ? ateOCampo - 2 : par.Largura), par.Rotulo,
                                          {.Fonte = {.Pontos = 7, .Negrito = true}, .Ajuste = TAjuste::Encolher}));
        const TExpressao valor = TExpressao::Campo(par.Campo);
        cartao.Elementos.push_back({.Caixa = lugar(par.PosicaoCampo, par.Largura),
                                    .Valor = par.Formato.isEmpty() ? valor : valor.ComFormato(par.Formato),
                                    .Estilo = {.Fonte = {.Pontos = 7}, .Ajuste = TAjuste::Crescer}});
    }
    cartao.Elementos.push_back(Traco({0, Px(AlturaBanda - 1)}, {largura, Px(AlturaBanda - 1)}, Qt::DashDotLine));
    layout.Detalhes = {{.Dados = Linhas, .Linha = {cartao}}};
    layout.Dados[Linhas] = Dados;
    // With no columns to stand under, the sums are set against the right edge.
    layout.Sumario = TColunas({}, largura, 8).Totais(Somas);
    return layout;
}

}  // namespace torvic
