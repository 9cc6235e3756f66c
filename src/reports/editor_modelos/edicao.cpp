/*
 * Changes the tree of a template for the designer: adds, places, resizes, reorders and removes
 * bands and elements. A node is known by its path, the child indexes from the root down, and the
 * empty path is the page itself. An insertion or removal can shift the indexes of siblings, so
 * each change returns the path that is valid afterwards and callers must go on with that one.
 * Placement rules meet in ColocaElemento, which new and moved elements both pass through.
 */
#include "reports/editor_modelos/edicao.h"

#include "platform/report/leiaute/layout.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr double AlturaInicial = 6;

// Returns the path of the new last child: under [1] with two children already there, it is [1, 2].
TCaminhoNo Acrescenta(TNoModelo& raiz, const TCaminhoNo& pai, TNoModelo filho) {
    auto& filhos = raiz.Em(pai).Filhos;
    filhos.push_back(std::move(filho));
    return pai + TCaminhoNo{static_cast<int>(filhos.size()) - 1};
}

TNoModelo FaixaVazia(const QString& tipo) {
    return {tipo, {{.Valor = MedidaDoModelo(AlturaInicial)}}};
}

/// `caminho` itself or the nearest node above it that passes.
std::optional<TCaminhoNo> Acima(const TNoModelo& raiz, TCaminhoNo caminho, bool (*serve)(const TNoModelo&)) {
    // The loop ends before the empty path, so the page itself never passes and an empty selection
    // gives nothing.
    for (; !caminho.isEmpty(); caminho.removeLast())
        if (serve(raiz.Em(caminho))) return caminho;
    return std::nullopt;
}

// Collects by type first and by position second, so the list of types sets the printing order and
// siblings count only within their type. A detail is entered recursively. Its groups are visited
// twice, before the rows for their openings and after them for their closings: groups A and B give
// opening A, opening B, rows, closing B, closing A.
void Junta(const TNoModelo& raiz, const TCaminhoNo& pai, const QStringList& tipos, std::vector<TCaminhoNo>& faixas) {
    const auto& filhos = raiz.Em(pai).Filhos;
    for (const QString& tipo : tipos) {
        for (int n = 0; n < std::ssize(filhos); ++n) {
            // Groups close in the opposite order to that in which they opened.
            const int i = tipo == "/grupo" ? static_cast<int>(filhos.size()) - 1 - n : n;
            const TCaminhoNo caminho = pai + TCaminhoNo{i};
            // The slash only marks the second visit to the groups; the nodes themselves are of
            // type "grupo".
            if (filhos[i].Tipo != QString(tipo).remove('/')) continue;
            if (tipo == "detalhe")
                Junta(raiz, caminho, {"abertura", "grupo", "linha", "detalhe", "/grupo", "fecho"}, faixas);
            else if (filhos[i].EhGrupo())
                Junta(raiz, caminho, {tipo == "grupo" ? "abertura" : "fecho"}, faixas);
            else
                faixas.push_back(caminho);
        }
    }
}

// A page 210 wide with margins of 10 on both sides leaves 190.
double LarguraUtil(const TNoModelo& raiz) {
    return PapelDe(raiz).shrunkBy(MargensDe(raiz)).width();
}

double FundoDosElementos(const TNoModelo& faixa) {
    double fundo = 0;
    // Normalized because a line may have a negative height: one from 8 with height -3 reaches down
    // to 8, while its plain bottom would be 5.
    for (const TNoModelo& elemento : faixa.Filhos) fundo = std::max(fundo, elemento.Caixa().normalized().bottom());
    return fundo;
}

QSizeF TamanhoInicial(const QString& tipo) {
    static const QHash<QString, QSizeF> Tamanhos{{"traco", {40, 0}},   {"caixa", {40, 15}},   {"imagem", {30, 15}},
                                                 {"figura", {30, 15}}, {"barras", {103, 13}}, {"qr", {20, 20}},
                                                 {"rico", {120, 15}}};
    return Tamanhos.value(tipo, {40, 5});
}

}  // namespace

TNoModelo ModeloNovo(const QString& dados) {
    // The draft goes through the ordinary reader. With Frx01 the gap holds "detalhe Frx01" and a
    // row of height 6; without data it holds a title band of 20.
    return LeRascunho(QString("modelo 1\npapel 210 297\nmargens 10 10 10 10\nfonte 9\n"
                              "cabecalho 12\n  texto 0 0 190 8 \"[TituloPrincipal]\" tamanho=13 negrito centro\n%1\n"
                              "rodape 5\n  texto 150 0 40 4 \"[Pagina]/[PaginasTotal]\" direita\n")
                          .arg(dados.isEmpty() ? "titulo 20" : "detalhe " + dados + "\n  linha 6")
                          .toUtf8(),
                      {});
}

QSizeF PapelDe(const TNoModelo& raiz) {
    const TNoModelo* papel = raiz.Filho("papel");
    // A template without this line takes the paper of a default TLayout, and MargensDe does
    // likewise for the margins.
    return papel ? QSizeF(papel->Medida(0), papel->Medida(1)) : TLayout().Papel;
}

QMarginsF MargensDe(const TNoModelo& raiz) {
    const TNoModelo* m = raiz.Filho("margens");
    return m ? QMarginsF(m->Medida(0), m->Medida(1), m->Medida(2), m->Medida(3)) : TLayout().Margens;
}

QString NomeDoNo(const TNoModelo& no) {
    static const QHash<QString, QString> Nomes{
        {"modelo", "Página"},   {"cabecalho", "Cabeçalho"},     {"titulo", "Título"},
        {"sumario", "Sumário"}, {"rodape", "Rodapé"},           {"rico", "Texto formatado"},
        {"traco", "Traço"},     {"barras", "Código de barras"}, {"qr", "Código QR"}};
    // Types that are not in the table show their own name with a capital, as in "Detalhe".
    const QString nome = Nomes.value(no.Tipo, no.Tipo.left(1).toUpper() + no.Tipo.mid(1));
    if (no.EhFaixa() || no.Tipo == "modelo" || no.Tipo == "figura") return nome;
    // Words 0 to 3 of an element are its box, so its value is word 4; other nodes have theirs in
    // word 0. The text is cut to 40 characters, with line breaks turned into spaces, to fit one
    // label.
    const TPalavraModelo valor = no.Palavras.value(no.EhElemento() ? 4 : 0);
    return no.EhElemento() && !valor.Citada ? nome : (nome + ' ' + valor.Valor.simplified().left(40)).trimmed();
}

std::vector<TCaminhoNo> FaixasEmOrdem(const TNoModelo& raiz) {
    std::vector<TCaminhoNo> faixas;
    Junta(raiz, {}, {"cabecalho", "titulo", "detalhe", "sumario", "rodape"}, faixas);
    return faixas;
}

TCaminhoNo IncluiFaixa(TNoModelo& raiz, const TCaminhoNo& selecao, const QString& tipo, const QString& dados) {
    const auto detalhe = Acima(raiz, selecao, [](const TNoModelo& no) { return no.EhDetalhe(); });
    if (tipo == "detalhe") {
        // Only a selected detail itself takes a sub-detail.
        const TCaminhoNo pai = detalhe == selecao ? selecao : TCaminhoNo();
        // A new detail brings an empty row, so an element can be put in it at once.
        return Acrescenta(raiz, pai, {tipo, {{.Valor = dados}}, {}, {FaixaVazia("linha")}});
    }
    // Page bands hang from the root, whatever is selected.
    if (!QStringList{"abertura", "linha", "fecho", "grupo"}.contains(tipo))
        return Acrescenta(raiz, {}, FaixaVazia(tipo));

    if (!detalhe) throw Erro("Selecione antes o detalhe que vai receber a faixa.");
    if (tipo == "grupo") {
        // Appended after the existing groups, so it opens after them and closes before them.
        return Acrescenta(raiz, *detalhe,
                          {tipo, {{.Valor = "1", .Citada = true}}, {}, {FaixaVazia("abertura"), FaixaVazia("fecho")}});
    }
    // Always found, since the detail found above passes this test too. An opening or closing goes
    // to the nearest group or detail, but a row goes to the detail, because Junta looks for only
    // those two in a group.
    const auto dono = Acima(raiz, selecao, [](const TNoModelo& no) { return no.EhDetalhe() || no.EhGrupo(); });
    return Acrescenta(raiz, tipo == "linha" ? *detalhe : *dono, FaixaVazia(tipo));
}

TCaminhoNo IncluiElemento(TNoModelo& raiz, const TCaminhoNo& selecao, const QString& tipo, const QString& valor) {
    auto faixa = Acima(raiz, selecao, [](const TNoModelo& no) { return no.EhFaixa(); });
    if (!faixa) {
        const auto faixas = FaixasEmOrdem(raiz);
        if (faixas.empty()) throw Erro("Inclua antes uma faixa.");
        const auto linha = std::ranges::find_if(faixas, [&](const auto& f) { return raiz.Em(f).Tipo == "linha"; });
        faixa = linha == faixas.end() ? faixas.front() : *linha;
    }

    // Starts at the top left and moves 2 to the right of whatever reaches furthest: after elements
    // that end at 40 and 95 it begins at 97.
    QRectF caixa({}, TamanhoInicial(tipo));
    for (const TNoModelo& outro : raiz.Em(*faixa).Filhos)
        caixa.moveLeft(std::max(caixa.left(), outro.Caixa().right() + 2));
    // With 190 usable, a box 40 wide that would start at 152 ends at 192, so it goes to the left
    // edge below the lowest element.
    if (caixa.right() > LarguraUtil(raiz)) caixa.moveTopLeft({0, FundoDosElementos(raiz.Em(*faixa))});

    TNoModelo elemento{tipo};
    elemento.DefineCaixa(caixa);
    if (tipo != "traco" && tipo != "caixa") elemento.DefineValor(4, valor, true);
    // The element already hangs in this band, so the call moves no node; it limits the box and
    // lets the band grow.
    return ColocaElemento(raiz, Acrescenta(raiz, *faixa, std::move(elemento)), *faixa, caixa);
}

TCaminhoNo ColocaElemento(TNoModelo& raiz, const TCaminhoNo& elemento, const TCaminhoNo& faixa, QRectF caixa) {
    // At least 1, because std::clamp has no defined result when its upper limit lies below the
    // lower one, as margins wider than the paper would cause.
    const double largura = std::max(LarguraUtil(raiz), 1.0);
    // A line may slant upwards; anything else keeps a size that can be seen and grabbed.
    const bool traco = raiz.Em(elemento).Tipo == "traco";
    caixa.setWidth(std::clamp(caixa.width(), traco ? 0.0 : 1.0, largura));
    caixa.moveTop(std::max(caixa.y(), 0.0));
    // Needs the top already limited. A line that starts at 5 with height -8 gets -5, so its other
    // end stops at the band's top edge.
    caixa.setHeight(std::max(caixa.height(), traco ? -caixa.y() : 1.0));
    // Needs the final width: 40 out of 190 allows a left edge of at most 150.
    caixa.moveLeft(std::clamp(caixa.x(), 0.0, largura - caixa.width()));
    raiz.Em(elemento).DefineCaixa(caixa);

    TCaminhoNo novo = elemento;
    if (PaiDe(elemento) != faixa) {
        // Copied before the original is removed, while `elemento` still leads to it. The removal
        // shifts only later siblings in the old band, so the new path stays valid.
        novo = Acrescenta(raiz, faixa, raiz.Em(elemento));
        Exclui(raiz, elemento);
    }
    TNoModelo& dona = raiz.Em(faixa);
    // Only ever raises the height; moving an element up does not shrink the band.
    dona.DefineMedida(0, std::max(dona.Medida(0), caixa.normalized().bottom()));
    return novo;
}

TCaminhoNo DefineAltura(TNoModelo& raiz, const TCaminhoNo& faixa, double altura) {
    TNoModelo& no = raiz.Em(faixa);
    no.DefineMedida(0, std::max(altura, FundoDosElementos(no)));
    return faixa;
}

TCaminhoNo Reordena(TNoModelo& raiz, const TCaminhoNo& caminho, int sentido) {
    if (caminho.isEmpty()) return caminho;
    auto& irmaos = raiz.Em(PaiDe(caminho)).Filhos;
    const int atual = caminho.last();
    for (int i = atual + sentido; i >= 0 && i < std::ssize(irmaos); i += sentido) {
        // Bands print by type, so changing places with another type would have no effect. From
        // row, closing, row, moving the first down skips the closing and swaps the two rows.
        // Elements accept any neighbour, as their order decides which lies on top. With no partner
        // left, the path returns unchanged.
        if (!irmaos[i].EhElemento() && irmaos[i].Tipo != irmaos[atual].Tipo) continue;
        std::swap(irmaos[i], irmaos[atual]);
        return PaiDe(caminho) + TCaminhoNo{i};
    }
    return caminho;
}

TCaminhoNo Exclui(TNoModelo& raiz, const TCaminhoNo& caminho) {
    if (caminho.isEmpty()) throw Erro("Selecione a faixa ou o elemento a excluir.");
    auto& irmaos = raiz.Em(PaiDe(caminho)).Filhos;
    // Takes everything beneath the node with it, and the later siblings move down one index.
    irmaos.erase(irmaos.begin() + caminho.last());
    return PaiDe(caminho);
}

}  // namespace torvic
