/*
 * Builds the bands and elements shared by the generic listings. `Pagina` stacks the letterhead,
 * the title block and the filter text into the header, each only as wide as the margins allow.
 * `TColunas` fixes the columns' edges once, in its constructor; titles, rows and totals then read
 * those same edges, which keeps them aligned. Measures are in millimetres, with column widths
 * converted from pixels, and fonts are in points.
 */
#include "reports/listagens/pecas.h"

#include "common/chaves/interruptores.h"
#include "platform/report/metrica.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "reports/impressoras.h"

namespace torvic::listagem {
namespace {

/// Between a cell's text and its edges.
constexpr double RespiroX = 0.6;
// `AlturaDaLinha` adds this twice and `TColunas::Caixa` takes it off twice, so the inside of a
// cell is exactly one line of text high. Change them together.
constexpr double RespiroY = 0.35;
/// Points. A text that would shrink further is cut.
constexpr float MenorLegivel = 5;

double AlturaDaLinha(float pontos) {
    return TMetrica::De({.Pontos = pontos}).AlturaLinha() + 2 * RespiroY;
}

// An alignment set on the column wins. Otherwise the format decides: one with a '0', such as
// "0.00", goes right as a number, another such as "dd/mm/yy" is centred, and none goes left.
TAlinhamento AlinhamentoDe(const TColunaListagem& coluna) {
    if (coluna.Alinhamento) return *coluna.Alinhamento;
    if (coluna.Formato.isEmpty()) return TAlinhamento::Esquerda;
    return coluna.Formato.contains('0') ? TAlinhamento::Direita : TAlinhamento::Centro;
}

/// Page, date, operator and version, in a block whose left edge is `x`.
void Carimbo(TFaixa& faixa, double x, double largura) {
    // The page numbers are a text with fields, since they differ from page to page. The others are
    // constants, taken when the layout is built.
    const std::pair<const char*, TExpressao> linhas[] = {
        {"Página:", TExpressao::Texto("[Pagina]/[PaginasTotal]")},
        {"Data:", TExpressao::Constante(Texto(Variaveis.DataHoraHoje))},
        {"Oper:", TExpressao::Constante(Variaveis.UsuarioAtivo)},
        {"Versão:", TExpressao::Constante(TVariaveis::VersaoSistema)},
    };
    // The four rows start at 1, 4.4, 7.8 and 11.2 and the last ends at 14.2, inside the 16.5 of
    // the band that holds them.
    constexpr double LarguraRotulo = 10;
    double y = 1;
    for (const auto& [rotulo, valor] : linhas) {
        faixa.Elementos.push_back(Rotulo({x, y, LarguraRotulo, 3}, rotulo, {.Fonte = {.Pontos = 7}}));
        faixa.Elementos.push_back({.Caixa = {x + LarguraRotulo, y, largura - LarguraRotulo, 3},
                                   .Valor = valor,
                                   .Estilo = {.Fonte = {.Pontos = 7}, .Ajuste = TAjuste::Encolher}});
        y += 3.4;
    }
}

}  // namespace

// The text goes in as a constant, not as a text with bracketed fields like the page number.
TElemento Rotulo(const QRectF& caixa, const QString& texto, const TEstilo& estilo) {
    return {.Caixa = caixa, .Valor = TExpressao::Constante(texto), .Estilo = estilo};
}

// The box is spanned by the two end points, so a horizontal line has a box of no height.
TElemento Traco(QPointF de, QPointF ate, Qt::PenStyle estilo) {
    return {.Tipo = TElemento::TTipo::Linha,
            .Caixa = {de, ate},
            .Traco = {.Espessura = 0.15F, .Estilo = estilo, .Cor = Cores::Mesa.rgb()}};
}

QSizeF PapelConfigurado() {
    return ConfigAtiva("usarpapela4") ? PapelA4 : LeTamanhoPapel();
}

QRgb CorAlternada() {
    return ConfigLocal("ImprimeAmarelo") ? Cores::Foco.rgb() : 0;
}

TFaixa Credito(double largura) {
    return {
        .Altura = 4.5,
        .Elementos = {Traco({0, 1}, {largura, 1}), Rotulo({0, 1.6, largura, 2.6}, "Torvic " + TVariaveis::SistemaAtivo,
                                                          {.Fonte = {.Pontos = 6, .Cor = Cores::TextoSuave.rgb()},
                                                           .Alinhamento = TAlinhamento::Direita})}};
}

// The optional bands, letterhead above and filter below, are added only when they have text, so a
// page without them starts its rows higher.
TLayout Pagina(const TTitulosListagem& titulos, QSizeF papel) {
    // Paper and margins must be set before `LarguraUtil` is read, as the rest is placed by it.
    TLayout layout{.Nome = titulos.TituloPrincipal, .Papel = papel, .Margens = {6, 8, 6, 6}};
    const double largura = layout.LarguraUtil();
    // The logo and the stamp get 35 mm each, or a third of narrow paper. On paper 210 wide the
    // usable width is 198, which leaves the titles 126 and a gap of 2 before the stamp.
    const double lado = std::min(35.0, largura / 3);
    const auto titulo = [](const QRectF& caixa, const QString& texto, float pontos, bool negrito) {
        return Rotulo(caixa, texto,
                      {.Fonte = {.Pontos = pontos, .Negrito = negrito},
                       .Alinhamento = TAlinhamento::Centro,
                       .Ajuste = TAjuste::Quebrar,
                       .Meio = true});
    };

    if (!titulos.Timbre.isEmpty()) {
        // The first line is the large heading and the others share this one box. It may grow, so a
        // long address isn't cut.
        TElemento endereco = titulo({0, 6.5, largura, 3.5}, titulos.Timbre.sliced(1).join('\n'), 8, false);
        endereco.Estilo.Ajuste = TAjuste::Crescer;
        layout.Cabecalho.push_back({.Altura = 13,
                                    .Elementos = {titulo({0, 0, largura, 6}, titulos.Timbre.first(), 13, true),
                                                  endereco, Traco({0, 11.5}, {largura, 11.5})}});
    }

    TFaixa topo{.Altura = 16.5};
    topo.Elementos = {{.Tipo = TElemento::TTipo::Imagem,
                       .Caixa = {0, 0, lado - 2, 15},
                       .Valor = TExpressao::Constante(titulos.Imagem)},
                      titulo({lado, 0, largura - 2 * lado - 2, 8.5}, titulos.TituloPrincipal, 12, true),
                      titulo({lado, 8.5, largura - 2 * lado - 2, 7}, titulos.TituloSecundario, 9.5, true)};
    // Its left edge is one `lado` in from the right margin, which mirrors the picture's block.
    Carimbo(topo, largura - lado, lado);
    layout.Cabecalho.push_back(std::move(topo));

    if (!titulos.TituloTerciario.isEmpty()) {
        TElemento filtro = titulo({0, 0.9, largura, 3}, titulos.TituloTerciario, 7, false);
        filtro.Estilo.Ajuste = TAjuste::Crescer;
        layout.Cabecalho.push_back({.Altura = Px(18), .Elementos = {Traco({0, 0}, {largura, 0}), filtro}});
    }
    layout.Rodape = {Credito(largura)};
    return layout;
}

// The same field gives both the text and the visibility, so an empty one leaves no blank strip.
// The band may be split, because a long text can outgrow what is left of a page.
TFaixa FaixaDeTexto(const QString& campo, double largura, float pontos, TElemento::TTipo tipo) {
    const double altura = AlturaDaLinha(pontos);
    return {.Altura = altura,
            .Elementos = {{.Tipo = tipo,
                           .Caixa = {RespiroX, RespiroY, largura - 2 * RespiroX, altura - 2 * RespiroY},
                           .Valor = TExpressao::Campo(campo),
                           .Estilo = {.Fonte = {.Pontos = pontos}, .Ajuste = TAjuste::Crescer}}},
            .Visivel = TExpressao::Campo(campo),
            .FundoAlternado = CorAlternada(),
            .Divisivel = true};
}

// Places the columns from left to right and shrinks them together if they overrun `largura`.
// Columns that fit keep their widths, and the rest of the line stays blank.
TColunas::TColunas(const std::vector<TColunaListagem>& colunas, double largura, float pontos)
    : largura_(largura), pontos_(pontos) {
    double x = 0;
    for (const TColunaListagem& coluna : colunas) {
        // A column with neither field nor formula has nothing to show, and takes up no width.
        if (coluna.Campo.isEmpty() && coluna.Formula.isEmpty()) continue;
        colunas_.push_back({coluna, x, x + Px(coluna.Largura)});
        x = colunas_.back().Direita;
    }
    if (x <= largura) return;
    // Both edges get the same factor, so neighbours still touch. Columns adding up to 250 on a
    // width of 200 are scaled by 0.8: one from 50 to 100 then runs from 40 to 80.
    for (TColuna& coluna : colunas_) {
        coluna.Esquerda *= largura / x;
        coluna.Direita *= largura / x;
    }
}

QRectF TColunas::Caixa(const TColuna& coluna, double altura) const {
    return QRectF(coluna.Esquerda, 0, coluna.Direita - coluna.Esquerda, altura)
        .adjusted(RespiroX, RespiroY, -RespiroX, -RespiroY);
}

// `quantas` must be at least 1 when there are columns. More than there are gives the last one's
// edge: `Fim(5)` of three columns is the end of the third.
double TColunas::Fim(std::size_t quantas) const {
    return colunas_.empty() ? largura_ : colunas_[std::min(quantas, colunas_.size()) - 1].Direita;
}

// Starts at the second column, so lines stand between columns and not at the outer edges. They
// take the band's height as it is now, and are marked to stretch for bands that grow later.
void TColunas::Separa(TFaixa& faixa) const {
    for (std::size_t i = 1; i < colunas_.size(); ++i) {
        faixa.Elementos.push_back(Traco({colunas_[i].Esquerda, 0}, {colunas_[i].Esquerda, faixa.Altura}));
        faixa.Elementos.back().Estica = true;
    }
}

TFaixa TColunas::Titulos() const {
    TFaixa faixa{.Altura = AlturaDaLinha(pontos_) + 1, .Repete = true};
    // The background goes in first, before the titles and lines that lie over it.
    faixa.Elementos.push_back({.Caixa = {0, 0, largura_, faixa.Altura}, .Fundo = Cores::Barra.rgb()});
    for (const TColuna& coluna : colunas_) {
        faixa.Elementos.push_back(Rotulo(Caixa(coluna, faixa.Altura), coluna.Titulo,
                                         {.Fonte = {.Pontos = pontos_, .Negrito = true},
                                          .Alinhamento = AlinhamentoDe(coluna),
                                          .Ajuste = TAjuste::Encolher,
                                          .Meio = true}));
    }
    Separa(faixa);
    return faixa;
}

TFaixa TColunas::Linha() const {
    // `Corta` wins over `Cresce`. A column with neither shrinks its text, down to `MenorLegivel`.
    const auto ajuste = [](const TColuna& coluna) {
        if (coluna.Corta) return TAjuste::Cortar;
        return coluna.Cresce ? TAjuste::Crescer : TAjuste::Encolher;
    };
    // The largest font in use sets the height for the whole row. A column's `Pontos` of 0 means
    // the listing's own size, so it can't lower this.
    float maior = pontos_;
    for (const TColuna& coluna : colunas_) maior = std::max(maior, coluna.Pontos);
    TFaixa faixa{.Altura = AlturaDaLinha(maior), .FundoAlternado = CorAlternada()};
    for (const TColuna& coluna : colunas_) {
        const TExpressao valor =
            coluna.Formula.isEmpty() ? TExpressao::Campo(coluna.Campo) : TExpressao::Formula(coluna.Formula);
        faixa.Elementos.push_back({.Caixa = Caixa(coluna, faixa.Altura),
                                   .Valor = coluna.Formato.isEmpty() ? valor : valor.ComFormato(coluna.Formato),
                                   .Estilo = {.Fonte = {.Pontos = coluna.Pontos > 0 ? coluna.Pontos : pontos_},
                                              .Alinhamento = AlinhamentoDe(coluna),
                                              .Ajuste = ajuste(coluna),
                                              .MenorFonte = MenorLegivel}});
    }
    Separa(faixa);
    return faixa;
}

// Puts the sums into a single band, whose height grows by a line for each and serves as the y of
// the next. A sum ends at the right edge of its column, with its label before it.
TFaixas TColunas::Totais(const std::vector<TSomaListagem>& somas) const {
    if (somas.empty()) return {};
    constexpr double LarguraValor = 26;
    const double altura = AlturaDaLinha(pontos_);
    const TEstilo estilo{.Fonte = {.Pontos = pontos_, .Negrito = true},
                         .Alinhamento = TAlinhamento::Direita,
                         .Ajuste = TAjuste::Encolher};
    TFaixa faixa{.Altura = 1.2, .Elementos = {Traco({0, 0}, {largura_, 0})}};
    for (const TSomaListagem& soma : somas) {
        // Without a matching column the sum ends at the table's right edge. If several columns
        // match, the last one counts.
        double fim = largura_;
        for (const TColuna& coluna : colunas_)
            if (!soma.Campo.isEmpty() && (Iguais(coluna.Campo, soma.Campo) || Iguais(coluna.Formula, soma.Campo)))
                fim = coluna.Direita;
        fim -= RespiroX;
        // The value gets up to 26 mm, less if its column ends nearer the left edge. An entry with
        // no field is a label alone, and has the whole line up to `fim`.
        const double inicio = soma.Campo.isEmpty() ? fim : std::max(0.0, fim - LarguraValor);
        // Steps back one line, and the addition at the end of the loop makes up for it. It needs
        // an entry before it, whose line it shares.
        if (soma.NaLinhaAnterior) faixa.Altura -= altura;
        if (!soma.Campo.isEmpty()) {
            // Rows that meet `Exceto` count as 0. The field `valor` with the exception `cancelado`
            // gives "Soma(Se(cancelado, 0, valor), Linhas)".
            const QString parcela =
                soma.Exceto.isEmpty() ? soma.Campo : "Se(" + soma.Exceto + ", 0, " + soma.Campo + ")";
            faixa.Elementos.push_back(
                {.Caixa = {inicio, faixa.Altura, fim - inicio, altura},
                 .Valor = TExpressao::Formula("Soma(" + parcela + ", " + Linhas + ")").ComFormato(soma.Formato),
                 .Estilo = estilo});
        }
        TElemento rotulo = Rotulo({0, faixa.Altura, inicio - 1, altura}, soma.Rotulo, estilo);
        // Under one of the first columns the label has no room before the sum.
        if (inicio < largura_ - fim && inicio - 1 < TMetrica::De(estilo.Fonte).Largura(soma.Rotulo)) {
            // With a width of 198 and `fim` at 40, the value starts at 14 and leaves 13 for the
            // label. One 30 wide moves to 42, where it has 156, and is aligned left to stay near
            // its sum.
            rotulo.Caixa = {fim + 2, faixa.Altura, largura_ - fim - 2, altura};
            rotulo.Estilo.Alinhamento = TAlinhamento::Esquerda;
        }
        faixa.Elementos.push_back(std::move(rotulo));
        faixa.Altura += altura;
    }
    return {faixa};
}

}  // namespace torvic::listagem
