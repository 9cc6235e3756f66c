/*
 * Turns the descriptions of the settings catalogue into widgets bound to the datasets of the
 * context. `MontaPagina` hands its pieces to `MontaPecas`, which splits them into runs of tabs,
 * rows of fields and single pieces, and comes back to itself for groups and tabs. Tabs are built
 * when first opened, so the fields inside them join `Conferencias` only then. The widgets keep
 * references to the pieces and to the context, and both must outlive them.
 */
#include "config/global/paginas/montador.h"

#include <QApplication>
#include <QGridLayout>
#include <QScrollArea>

#include <span>

#include "common/tabelas/listas.h"
#include "common/tabelas/rotulo_tabela.h"
#include "config/global/ganchos/ganchos.h"
#include "config/global/paginas/arvore_chaves.h"
#include "core/conversao/textos.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/system/impressao/impressoras.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

using TPecas = std::span<const TPecaAjuste>;
using TTipo = TPecaAjuste::TTipo;

QWidget* MontaPecas(TPecas pecas, TContextoAjustes& contexto);

/// The page of a tab, empty until it is needed.
class TAbaAdiada : public QWidget {
public:
    TAbaAdiada(TPecas pecas, TContextoAjustes& contexto) : pecas_(pecas), contexto_(contexto) {}

    void Monta() {
        // The layout serves as the sign that the tab is built. Without this test each visit would
        // build the fields and register their checks again.
        if (layout()) return;
        QWidget* conteudo = MontaPecas(pecas_, contexto_);
        Encaixa(this, conteudo);
        layout()->setContentsMargins(Margem, Margem, Margem, Margem);
        // Qt does not show at once a child added to a page that is already visible, and the fields
        // should be there before the focus is passed on below.
        conteudo->show();
        // Ctrl+Tab brought it here while there was no field to take it.
        if (hasFocus()) Foco(VizinhoNoFoco(this, nullptr, true));
    }

private:
    TPecas pecas_;
    TContextoAjustes& contexto_;
};

// Every tab gets its page here, but only the current one is filled. On a change of tab the page is
// built before `AoTrocarAba` is raised, so listeners find its fields in place.
QWidget* MontaAbas(TPecas pecas, TContextoAjustes& contexto) {
    QTabWidget* abas = Abas();
    for (const TPecaAjuste& peca : pecas) abas->addTab(new TAbaAdiada(peca.Filhas, contexto), peca.Rotulo);
    const auto montaAtual = [abas] { static_cast<TAbaAdiada*>(abas->currentWidget())->Monta(); };
    montaAtual();
    Conecta(abas, &QTabWidget::currentChanged, [montaAtual, &contexto] {
        montaAtual();
        contexto.AoTrocarAba();
    });
    return abas;
}

/// The first item is blank, so that Delete empties the column.
TCombo* MontaCombo(const TPecaAjuste& peca, TDataset& dados) {
    const QStringList fixos = QStringList{""} + peca.Itens;
    // The blank goes in front of both lists to keep them in step. Items A and B with values 1 and
    // 2 become blank with blank, A with 1 and B with 2; without the second blank, A would pair
    // with 2.
    const QStringList valores = peca.Valores.isEmpty() ? QStringList() : QStringList{""} + peca.Valores;
    auto* combo = new TCombo(dados, peca.Coluna, {.Itens = fixos, .Valores = valores, .Editavel = peca.Editavel});
    if (!peca.Lista && !peca.Impressoras) return combo;
    // Table rows and printers may change while the form is open, so the items are gathered again
    // on each showing. When a piece has both a list and printers, the list is used.
    AoMostrar(combo, [combo, fixos, &peca] {
        const auto& lista = peca.Lista;
        QStringList itens = fixos + (lista ? ValoresDaColuna({lista->Tabela, lista->Coluna, lista->Condicao})
                                           : ImpressorasInstaladas());
        itens.removeDuplicates();
        combo->DefineItens(itens);
    });
    return combo;
}

QWidget* MontaControle(const TPecaAjuste& peca, TDataset& dados) {
    // The caption and the money format are put on the column before the control is created. A
    // column that is not found is passed over here, and the control is made all the same.
    if (TCampo* campo = dados.AchaCampo(peca.Coluna)) {
        campo->Rotulo = peca.Rotulo.trimmed();
        if (peca.Dinheiro) campo->Formato = MascaraMoeda;
    }
    switch (peca.Tipo) {
        case TTipo::Combo: return MontaCombo(peca, dados);
        case TTipo::Memo: return new TMemo(dados, peca.Coluna, {.Linhas = peca.Linhas});
        case TTipo::Imagem: return new TImagem(dados, peca.Coluna);
        case TTipo::Radio: {
            auto* radio = new TRadio(peca.Rotulo, {.Itens = peca.Itens, .Valores = peca.Valores, .Colunas = 3});
            radio->Liga(dados, peca.Coluna);
            return radio;
        }
        default: return new TEdit(dados, peca.Coluna, {.SomenteLeitura = peca.SomenteLeitura});
    }
}

/// Empties the column when it names what its table lacks.
void SaidaDbEdit(QWidget* edit, TCampo& campo, const TFonteAjuste& fonte) {
    // A blank column is accepted. The column is emptied before the refusal is raised, so the value
    // that does not exist is gone by the time the user is back in the control.
    const QString valor = Apara(campo.Texto());
    if (valor.isEmpty() || Existe(fonte.Tabela, fonte.Coluna, valor, fonte.Condicao)) return;
    TAjustes::Define(campo, "");
    Recusa(", Conteúdo Inexistente [" + valor + "] !!!", edit);
}

void LigaConsultas(const TPecaAjuste& peca, QWidget* edit, TCampo& campo) {
    if (peca.Confere) AoSair(edit, [edit, &campo, &peca] { SaidaDbEdit(edit, campo, *peca.Confere); });
    if (peca.Sugere) ComboF3AoEntrar(edit, {.Tabela = peca.Sugere->Tabela, .Coluna = peca.Sugere->Coluna});
    if (!peca.Consulta) return;
    const auto capturaClick = [edit, &peca] {
        // The request in the catalogue is constant and knows no control, so a copy is completed
        // for this one. F3 and a click on the caption run the same lambda.
        TAjudaF3 pedido = *peca.Consulta;
        pedido.Controle = edit;
        AjudaF3(pedido);
    };
    AoF3(edit, capturaClick);
    QLabel* gatilho = LigaRotulo(edit, capturaClick);
    gatilho->setObjectName(peca.Gatilho);
    gatilho->setToolTip(peca.DicaDoGatilho);
}

// Both ends are allowed: with a maximum of 100, the values 0 and 100 pass, while -1 and 100.5 are
// refused.
void Limita(TCampo& campo, int maximo) {
    campo.AoValidar += [maximo](TCampo& digitado) {
        if (digitado.Real() < 0 || digitado.Real() > maximo)
            throw Erro("[" + digitado.Titulo() + "] deve ficar entre 0 e " + Formatada(maximo, 0) + ".");
    };
}

QWidget* MontaCampo(const TPecaAjuste& peca, TContextoAjustes& contexto) {
    TDataset& dados = contexto.Dados[peca.Tabela];
    QWidget* controle = MontaControle(peca, dados);
    // A radio group carries its own caption, and so is not wrapped in another one.
    QWidget* rotulado = peca.Tipo == TTipo::Radio ? controle : TItem(peca.Rotulo, controle).Controle;
    QuebraRotulo(controle);
    controle->setObjectName(peca.Nome);
    controle->setToolTip(peca.Dica);
    SocorroTorvic(controle);

    // Whatever `MontaControle` returns must be a `TControleDeDados`, because the result is used
    // without a test. A new kind of control has to keep to this.
    auto* ligado = dynamic_cast<TControleDeDados*>(controle);
    TCampo* campo = ligado->Campo();
    // Its table could not be opened, or is older than this program.
    if (!campo) return rotulado;
    LigaConsultas(peca, controle, *campo);
    if (peca.Maximo) Limita(*campo, *peca.Maximo);
    if (!peca.Gancho.isEmpty()) AplicaRegra(peca.Gancho, {contexto, controle, campo});
    // What is typed goes to the column first, so that the test sees it. The table is then asked
    // only about a value that has changed and is not one of the fixed items, which need not exist
    // there. `Confere` is used before `Lista` when a piece has both.
    contexto.Conferencias.push_back({controle, [=, &peca] {
                                         ligado->Descarrega();
                                         // What a list offered may have been renamed or deleted since.
                                         const auto& fonte = peca.Confere ? peca.Confere : peca.Lista;
                                         if (fonte && campo->Alterado() && !peca.Itens.contains(campo->Texto()))
                                             SaidaDbEdit(controle, *campo, *fonte);
                                     }});
    if (peca.Tipo != TTipo::Imagem) return rotulado;
    return Coluna({{rotulado, 1}, Linha({BotaoDaImagem(static_cast<TImagem*>(controle), peca.Limite)})});
}

/// Its fields are checked as the others are, so that one that is refused is also turned to.
QWidget* MontaPainelConferido(const TPecaAjuste& peca, TContextoAjustes& contexto) {
    QWidget* painel = MontaPainel(peca.Gancho, contexto, peca.Argumento);
    // The panel must already have its fields at this point, since those added later would not be
    // registered. Controls without a column are skipped.
    for (QWidget* controle : painel->findChildren<QWidget*>()) {
        if (auto* ligado = dynamic_cast<TControleDeDados*>(controle); ligado && ligado->Campo())
            contexto.Conferencias.push_back({controle, [ligado] { ligado->Descarrega(); }});
    }
    return painel;
}

QWidget* MontaPeca(const TPecaAjuste& peca, TContextoAjustes& contexto) {
    switch (peca.Tipo) {
        case TTipo::Grupo: return Grupo(peca.Rotulo, {MontaPecas(peca.Filhas, contexto)});
        case TTipo::Painel: return MontaPainelConferido(peca, contexto);
        case TTipo::Botao: {
            // The button is created without an action; the rule named by `Gancho` receives it with
            // no column and has to supply one.
            QPushButton* botao = Botao(peca.Rotulo, peca.Icone, {});
            AplicaRegra(peca.Gancho, {contexto, botao, nullptr});
            return botao;
        }
        case TTipo::Nota: {
            QLabel* nota = Letreiro(peca.Rotulo, Cores::TextoSuave);
            nota->setObjectName(peca.Nome);
            nota->setWordWrap(true);
            return nota;
        }
        case TTipo::Arvore: {
            auto* arvore = new TArvoreChaves(peca.Arvore);
            arvore->setObjectName(peca.Nome);
            const QString alcance = peca.Arvore.Local ? "Opções deste micro" : "Opções de toda a rede";
            return TItem(alcance + ": duplo clique ou espaço liga e desliga, e vale na hora", arvore).Controle;
        }
        default: return MontaCampo(peca, contexto);
    }
}

/// Fills rows of four places, left to right.
QWidget* MontaGrade(TPecas pecas, TContextoAjustes& contexto) {
    constexpr int Lugares = TPecaAjuste::LinhaInteira;
    QWidget* caixa = Colunas(Lugares, {});
    auto* grade = static_cast<QGridLayout*>(caixa->layout());
    grade->setHorizontalSpacing(Margem);
    int lugar = 0;
    for (const TPecaAjuste& peca : pecas) {
        // `lugar` counts places across all the rows. With 3 taken and a piece 2 wide, 3 + 2 passes
        // 4, so `lugar` jumps to 4, which is row 1, column 0. A piece 4 wide at place 0 fits
        // exactly and stays in row 0.
        if (lugar % Lugares + peca.Largura > Lugares) lugar += Lugares - lugar % Lugares;
        QWidget* controle = MontaPeca(peca, contexto);
        // Columns stay equally wide, whatever their captions measure.
        controle->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        grade->addWidget(controle, lugar / Lugares, lugar % Lugares, 1, peca.Largura, Qt::AlignBottom);
        lugar += peca.Largura;
    }
    return caixa;
}

QWidget* MontaPecas(TPecas pecas, TContextoAjustes& contexto) {
    TItens itens;
    // Cuts off the longest run at the front that meets the criterion. When the first piece does
    // not meet it, the run is empty and `pecas` stays as it was, so the next criterion can be
    // tried.
    const auto tiraEnquanto = [&](auto criterio) {
        const TPecas seguidas(pecas.begin(), std::ranges::find_if_not(pecas, criterio));
        pecas = pecas.subspan(seguidas.size());
        return seguidas;
    };
    // Each turn takes at least one piece, as the last branch removes one whatever its kind, so the
    // loop ends. Neighbouring tabs share one tab control, and neighbouring fields with a width
    // share one grid.
    while (!pecas.empty()) {
        if (const TPecas abas = tiraEnquanto([](const auto& p) { return p.Tipo == TTipo::Aba; }); !abas.empty()) {
            // Under a tree, tabs of a few fields leave it the spare height.
            itens.emplace_back(MontaAbas(abas, contexto), itens.empty() ? 1 : 0);
        } else if (const TPecas campos = tiraEnquanto([](const auto& p) { return p.Largura > 0; }); !campos.empty()) {
            itens.emplace_back(MontaGrade(campos, contexto));
        } else {
            itens.emplace_back(MontaPeca(pecas.front(), contexto));
            pecas = pecas.subspan(1);
        }
    }
    return Coluna(itens);
}

}  // namespace

QWidget* MontaPagina(const TPaginaAjuste& pagina, TContextoAjustes& contexto) {
    QWidget* conteudo = MontaPecas(pagina.Pecas, contexto);
    conteudo->layout()->setContentsMargins(Margem, Margem, Margem, Margem);
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    area->setWidget(conteudo);
    conteudo->setAutoFillBackground(false);
    area->viewport()->setAutoFillBackground(false);
    // Moving with Tab can reach a field outside the visible part, so the area scrolls to it.
    // Having `area` as the context ends the connection when the area is destroyed.
    QObject::connect(qApp, &QApplication::focusChanged, area, [area](QWidget*, QWidget* novo) {
        if (novo && area->isAncestorOf(novo)) area->ensureWidgetVisible(novo);
    });
    return area;
}

void MontaTodasAsAbas(QWidget* area) {
    // The tab is built before its children are listed, so tabs nested inside a page that was empty
    // until now are reached as well.
    if (auto* aba = dynamic_cast<TAbaAdiada*>(area)) aba->Monta();
    for (QWidget* filho : area->findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) MontaTodasAsAbas(filho);
}

}  // namespace torvic
