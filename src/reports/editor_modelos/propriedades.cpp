/*
 * Builds an editing field for each row of a fixed table of properties and shows the ones that fit
 * the selected node's type. A row tells which control edits the property and where its value lives
 * in the node. Mostra copies the node and fills the fields through Le. A change in a field passes
 * through Alterou, which has Grava write it into that copy, and AoAlterar then sends the copy out.
 * The node given to Mostra is not touched, so whoever listens must apply the change.
 */
#include "reports/editor_modelos/propriedades.h"

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/controles/memo.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"
#include "reports/editor_modelos/edicao.h"

namespace torvic {

// One row of the table. Le and Grava both look at Ajuste first, then at Posicao, and only then let
// Forma decide how Palavra is read, so the two must stay in step. A row with Ajuste also needs a
// Posicao, since its value is reached by position.
struct TPropriedade {
    enum class TForma { Numero, Linha, Memo, Cor, Marca, Escolha };

    const char* Rotulo;
    /// The types of line that have it.
    QString De;
    TForma Forma;
    /// The option's name or the mark; for a choice, its marks, the first being none. Empty for a value in `Posicao`.
    QString Palavra{};
    // At -1 the value is an option or a mark, named in Palavra.
    int Posicao = -1;
    /// The captions of a choice.
    QString Itens{};
    /// For the page: the line that holds the value.
    QString Ajuste{};
};

namespace {

using enum TPropriedade::TForma;

// The rows' order is the order on the panel, and FocaPrincipal takes the first visible one. The
// main property of a type must therefore come before its others, as "Texto" comes before "Esquerda
// (mm)".
const std::vector<TPropriedade>& Propriedades() {
    // Mostra splits these lists at spaces and compares whole words, so joined lists need a space
    // between them.
    static const QString textos = "texto rico", elementos = textos + " traco caixa imagem figura barras qr",
                         faixas = "cabecalho titulo abertura linha fecho sumario rodape",
                         corridas = "titulo abertura linha fecho sumario";
    // Static because the panel's fields keep references to the rows.
    static const std::vector<TPropriedade> propriedades{
        {"Largura do papel (mm)", "modelo", Numero, {}, 0, {}, "papel"},
        {"Altura do papel (mm)", "modelo", Numero, {}, 1, {}, "papel"},
        {"Margem esquerda", "modelo", Numero, {}, 0, {}, "margens"},
        {"Margem superior", "modelo", Numero, {}, 1, {}, "margens"},
        {"Margem direita", "modelo", Numero, {}, 2, {}, "margens"},
        {"Margem inferior", "modelo", Numero, {}, 3, {}, "margens"},
        {"Letra padrão (pontos)", "modelo", Numero, {}, 0, {}, "fonte"},

        {"Dados", "detalhe", Linha, {}, 0},
        {"Só as linhas onde", "detalhe", Linha, "onde"},
        {"Ordem", "detalhe", Linha, "ordem"},
        {"Agrupar por", "grupo", Linha, {}, 0},

        {"Altura da faixa (mm)", faixas, Numero, {}, 0},
        {"Fundo das linhas pares", "linha", Cor, "zebra"},
        {"Repete em cada página", "abertura", Marca, "repete"},
        {"Pode partir entre páginas", corridas, Marca, "divisivel"},
        {"No pé da página", corridas, Marca, "no_pe"},
        {"Nova página antes", corridas, Marca, "pagina_antes"},
        {"Nova página depois", corridas, Marca, "pagina_depois"},

        {"Texto", textos, Memo, {}, 4},
        {"Campo ou fórmula", "imagem barras qr", Linha, {}, 4},
        {"Esquerda (mm)", elementos, Numero, {}, 0},
        {"Topo (mm)", elementos, Numero, {}, 1},
        {"Largura (mm)", elementos, Numero, {}, 2},
        {"Altura (mm)", elementos, Numero, {}, 3},
        {"Fonte", textos, Linha, "familia"},
        {"Tamanho da letra (0 = padrão)", textos, Numero, "tamanho"},
        {"Alinhamento", textos, Escolha, ",centro,direita", -1, "À esquerda,Centrado,À direita"},
        {"Se não couber", textos, Escolha, ",encolhe,quebra,cresce", -1, "Corta,Encolhe,Quebra a linha,Cresce"},
        {"Negrito", textos, Marca, "negrito"},
        {"Itálico", textos, Marca, "italico"},
        {"Sublinhado", textos, Marca, "sublinhado"},
        {"Largura fixa", textos, Marca, "fixa"},
        {"No meio da altura", textos, Marca, "meio"},
        {"Girado", textos, Marca, "girado"},
        {"Cor", elementos, Cor, "cor"},
        {"Fundo", textos + " caixa imagem figura", Cor, "fundo"},
        {"Moldura", textos + " imagem figura barras qr", Marca, "moldura"},
        {"Estica", textos + " traco caixa imagem figura", Marca, "estica"},
        {"Traço", elementos, Escolha, ",tracejado,pontilhado", -1, "Contínuo,Tracejado,Pontilhado"},
        {"Espessura (0 = padrão)", elementos, Numero, "espessura"},

        {"Imprime só se", elementos + ' ' + faixas, Linha, "se"},
    };
    return propriedades;
}

/// The page's line of that type; where the template has none, one with the engine's defaults.
TNoModelo AjusteDe(const TNoModelo& raiz, const QString& tipo) {
    // Must hold a line for each Ajuste in the table, because the result of Filho is dereferenced.
    static const TNoModelo Padrao = ModeloNovo({});
    return *(raiz.Filho(tipo) ? raiz : Padrao).Filho(tipo);
}

QString Le(const TPropriedade& propriedade, const TNoModelo& no) {
    if (!propriedade.Ajuste.isEmpty()) return AjusteDe(no, propriedade.Ajuste).Valor(propriedade.Posicao);
    if (propriedade.Posicao >= 0) return no.Valor(propriedade.Posicao);
    // "S" and "N" are the texts a mark's field works with; Grava takes anything but "S" as
    // unmarked.
    if (propriedade.Forma == Marca) return no.TemMarca(propriedade.Palavra) ? "S" : "N";
    if (propriedade.Forma != Escolha) return no.Opcao(propriedade.Palavra);
    // The first mark found wins. With none the result is empty, which is the first value of the
    // choice.
    for (const QString& marca : propriedade.Palavra.split(',', Qt::SkipEmptyParts))
        if (no.TemMarca(marca)) return marca;
    return {};
}

void Grava(const TPropriedade& propriedade, TNoModelo& no, const QString& valor) {
    if (!propriedade.Ajuste.isEmpty()) {
        // A missing line is added whole, so that setting one margin leaves the other three at
        // their defaults. It goes to the front because a font line only affects the bands after
        // it.
        if (!no.Filho(propriedade.Ajuste)) no.Filhos.insert(no.Filhos.begin(), AjusteDe(no, propriedade.Ajuste));
        // Looked up again because the insertion may have moved the children. The cast is legal, as
        // the node itself is not const.
        const_cast<TNoModelo*>(no.Filho(propriedade.Ajuste))->DefineValor(propriedade.Posicao, valor);
    } else if (propriedade.Posicao >= 0) {
        no.DefineValor(propriedade.Posicao, valor, propriedade.Forma != Numero);
    } else if (propriedade.Forma == Marca) {
        no.DefineMarca(propriedade.Palavra, valor == "S");
    } else if (propriedade.Forma == Escolha) {
        // Sets the chosen mark and clears the others, so that two of one choice do not remain
        // together. An empty value clears them all.
        for (const QString& marca : propriedade.Palavra.split(',', Qt::SkipEmptyParts))
            no.DefineMarca(marca, marca == valor);
    } else {
        // For these numbers 0 stands for the default, so it is written as an empty option.
        no.DefineOpcao(propriedade.Palavra, propriedade.Forma == Numero && valor == "0" ? QString() : valor);
    }
}

QWidget* ControlePara(const TPropriedade& propriedade) {
    switch (propriedade.Forma) {
        case Numero: return new TEditNumero({.Largura = 0});
        case Memo: return new TMemo({.Linhas = 3});
        // The check box carries its own caption, so the constructor gives it no label.
        case Marca: return new TCheck(propriedade.Rotulo);
        case Escolha:
            // Captions and values pair up by position. ",centro,direita" splits into an empty
            // value, "centro" and "direita", matching "À esquerda", "Centrado" and "À direita".
            return new TCombo({.Itens = propriedade.Itens.split(','), .Valores = propriedade.Palavra.split(',')});
        case Cor: return new TEdit({.Dica = "#rrggbb; F3 escolhe"});
        case Linha: break;
    }
    return new TEdit;
}

}  // namespace

TPainelPropriedades::TPainelPropriedades() {
    TItens itens;
    // The handlers below capture references to the elements, so the vector must not reallocate,
    // here or later.
    campos_.reserve(Propriedades().size());
    for (const TPropriedade& propriedade : Propriedades()) {
        QWidget* controle = ControlePara(propriedade);
        // The same control is kept twice, as a widget and as a holder of data. Whatever
        // ControlePara returns must also be a TControleDeDados, since Dado is used without a test.
        const TCampoDoPainel& campo =
            campos_.emplace_back(propriedade, controle, dynamic_cast<TControleDeDados*>(controle));
        campo.Dado->AoAlterar += [this, &campo] { Alterou(campo); };
        if (propriedade.Forma == Cor) {
            AoF3(controle, [this, &campo] {
                const QColor cor = QColorDialog::getColor(QColor(campo.Dado->Texto()), this, "Cor");
                // The colour is invalid when the dialog is cancelled, and the field then stays as
                // it was.
                if (!cor.isValid()) return;
                campo.Dado->DefineTexto(cor.name());
                Alterou(campo);
            });
        }
        itens.push_back(propriedade.Forma == Marca ? TItem(controle) : TItem(propriedade.Rotulo, controle, 0));
    }
    itens.push_back(Mola());
    setWidget(Coluna(itens));
    setWidgetResizable(true);
    setFrameShape(NoFrame);
    // The focus goes to the fields, not to the scroll area around them.
    setFocusPolicy(Qt::NoFocus);
    setMinimumWidth(200);
}

void TPainelPropriedades::Mostra(const TNoModelo& no) {
    no_ = no;
    for (const auto& [propriedade, controle, dado] : campos_) {
        const bool tem = propriedade.De.split(' ').contains(no.Tipo);
        controle->setVisible(tem);
        // A hidden field keeps its old text, which does not reach the node because Alterou writes
        // just the field that changed.
        if (!tem) continue;
        const QString valor = Le(propriedade, no);
        dado->DefineTexto(propriedade.Forma == Numero ? MedidaDoModelo(valor.toDouble()).replace('.', ',') : valor);
    }
}

void TPainelPropriedades::FocaPrincipal() {
    // isHidden tells what Mostra set on the control itself. isVisible would also be false while
    // the window is not yet shown.
    const auto campo = std::ranges::find_if(campos_, [](const auto& c) { return !c.Controle->isHidden(); });
    if (campo != campos_.end()) Foco(campo->Controle);
}

void TPainelPropriedades::Alterou(const TCampoDoPainel& campo) {
    QString valor = campo.Dado->Texto();
    // A number half typed, such as a lone sign, counts as 0.
    if (campo.Propriedade.Forma == Numero) valor = MedidaDoModelo(valor.remove('.').replace(',', '.').toDouble());
    // The copy keeps earlier changes, so edits to several fields add up even without a call to
    // Mostra between them.
    Grava(campo.Propriedade, no_, valor);
    AoAlterar(campo.Propriedade.Rotulo, no_);
}

}  // namespace torvic
