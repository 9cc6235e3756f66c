// Columns that hold a list, one entry a line.

#include "common/tabelas/listas.h"
#include "config/global/catalogo/catalogo.h"
#include "config/global/dados/impressoes.h"
#include "config/global/ganchos/ganchos.h"
#include "core/checagens.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

// The items are replaced only when they differ from those on show. After that each one is set
// explicitly, marked or not, so no mark is left from the movement shown before. A name in
// `marcados` that is not in `itens` has no effect.
void MostraMarcados(TListaMarcavel* lista, const QStringList& itens, const QStringList& marcados) {
    if (lista->Itens() != itens) lista->DefineItens(itens);
    for (const QString& item : itens) lista->Marca(item, ExisteNaLista(marcados, item));
}

/// The prints, or the conversions, of the movement chosen in `movimentos`.
TListaMarcavel* ListaDoMovimento(TAjustes& dados, const QString& coluna, const QStringList& total,
                                 QListWidget* movimentos) {
    auto* lista = new TListaMarcavel;
    lista->setObjectName(coluna);
    TCampo* campo = &dados["configgeral"][coluna];
    const auto mostra = [=] {
        // There must be a current row in `movimentos` whenever this runs, as the item is used
        // without a test. `ImpressoesDoMovimento` selects row 0 before it creates the lists.
        const QString movimento = movimentos->currentItem()->text();
        MostraMarcados(lista, NomesDoMovimento(total, movimento),
                       NomesDoMovimento(EntradasAtivas(campo->Texto(), total), movimento));
    };
    AoMostrar(lista, mostra);
    Conecta(movimentos, &QListWidget::currentRowChanged, mostra);
    lista->AoAlterar += [=, &dados] {
        // The list is drawn again from the column on every way out, so if storing throws, the
        // marks return to what the column really holds.
        const auto mostraOGravado = qScopeGuard(mostra);
        // The column keeps the entries of all the movements together. The new text therefore
        // starts from its present entries, and not just from the marks on show, which belong to
        // one movement.
        const QStringList entradas = TrocaNomesDoMovimento(EntradasAtivas(campo->Texto(), total),
                                                           movimentos->currentItem()->text(), lista->Marcados());
        dados.DefineAgora(*campo, ColunaDeLinhas(entradas));
    };
    return lista;
}

}  // namespace

// The choices are a blank, the titles of the active stock templates and the names of the built-in
// prints, in that order. They are gathered each time the combo is shown, so a template added
// meanwhile appears. A title found in both sources stays once, at its first place. The control
// must be a `TCombo`, because the cast is not checked.
void regras::ImpressaoPadrao(const TAlvoDaRegra& alvo) {
    AoMostrar(alvo.Controle, [combo = static_cast<TCombo*>(alvo.Controle)] {
        QStringList itens = QStringList{""} +
                            ValoresDaColuna({"impressaotipo", "tituloformulario", "modulo='estoque' and ativo='S'"}) +
                            NomesDoMovimento(TotalImpressao());
        itens.removeDuplicates();
        combo->DefineItens(itens);
    });
}

QWidget* paineis::ImpressoesDoMovimento(TContextoAjustes& contexto, const QString&) {
    auto* movimentos = new QListWidget;
    movimentos->setObjectName("TipoMovimentacao");
    movimentos->addItems(CatalogoAjustes().Escolhas["movimentos"]);
    movimentos->setCurrentRow(0);
    TAjustes& dados = contexto.Dados;
    return Linha(
        {{"Movimentação", movimentos, 2},
         {"Impressões oferecidas", ListaDoMovimento(dados, "TipoImpressao", TotalImpressao(), movimentos), 3},
         {"Conversões oferecidas", ListaDoMovimento(dados, "TipoConversao", TotalConversao(), movimentos), 3}});
}

QWidget* paineis::ImpressoesDaOficina(TContextoAjustes& contexto, const QString&) {
    TDataset& oficina = contexto.Dados["configoficina"];
    TCampo* campo = &oficina["tipoimpressaooficina"];
    auto* ckImp = new TListaMarcavel;
    // This shows the raw text of the same column beside the marks, and is read-only so that the
    // list stays the one place on this panel to change it.
    auto* dbImp = new TMemo(oficina, campo->Nome(), {.SomenteLeitura = true});
    NomeiaTopicos({{ckImp, "CkImp"}, {dbImp, "DbImp"}});
    const auto mostra = [=] {
        const QStringList todas = CatalogoAjustes().Escolhas["impressoesdaoficina"];
        MostraMarcados(ckImp, todas, EntradasAtivas(campo->Texto(), todas));
    };
    AoMostrar(ckImp, mostra);
    // The marks are stored one a line. With none marked the joined text is empty, which the
    // caption beside it explains as all of them.
    ckImp->AoAlterar += [=, &contexto] {
        const auto mostraOGravado = qScopeGuard(mostra);
        contexto.Dados.DefineAgora(*campo, ckImp->Marcados().join("\r\n"));
    };
    return Linha({{"Impressões usadas", ckImp}, {"Como está gravado (em branco: todas)", dbImp}});
}

QWidget* paineis::AtividadesComIpiNaBase(TContextoAjustes& contexto, const QString&) {
    TCampo* campo = &contexto.Dados["configgeral"]["atividadenfeipibaseicms"];
    auto* atividades = new TCombo;
    auto* lista = new QListWidget;
    NomeiaTopicos({{atividades, "CbAtividades"}, {lista, "AtividadeListBox"}});
    const auto mostra = [=] {
        lista->clear();
        lista->addItems(LinhasDaColuna(campo->Texto()));
    };
    // Adding and deleting both pass through here, so the list on screen is always rebuilt from the
    // column after a change.
    const auto define = [=](const QStringList& linhas) {
        TAjustes::Define(*campo, ColunaDeLinhas(linhas));
        mostra();
    };
    AoMostrar(lista, [=] {
        PreencheCombo(atividades, {.Tabela = "atividad", .Campo = "atividade"});
        mostra();
    });
    // Picking an activity is what adds it; there is no button for it. With A and B in the column,
    // picking C stores A, B, C, while picking B changes nothing and shows the alert.
    atividades->AoAlterar += [=] {
        const QStringList linhas = LinhasDaColuna(campo->Texto());
        if (!ExisteNaLista(linhas, atividades->Texto())) return define(linhas + QStringList{atividades->Texto()});
        Mensagem({.Texto = ", já existe esta atividade na lista", .Titulo = "Alerta"});
    };
    QPushButton* excluir = Botao("Excluir Atividade", "excluir", [=] {
        // Rebuilding the list drops its selection, so pressing the button again does nothing until
        // another line is chosen.
        if (lista->selectedItems().isEmpty()) return;
        QStringList linhas = LinhasDaColuna(campo->Texto());
        linhas.removeOne(lista->currentItem()->text());
        define(linhas);
    });
    return Grupo("Atividades em que o IPI entra na base do ICMS",
                 {Linha({{"Acrescentar a atividade", atividades}, excluir, Mola()}), lista});
}

}  // namespace torvic
