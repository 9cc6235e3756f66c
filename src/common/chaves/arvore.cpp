/*
 * Shows a table of switches or rights as a tree and lets the space bar act on its rows.
 * `MontaArvoreConfig` reads the rows in the order of their levels, and `Grupo` relies on that
 * order to reuse the group made last. The leaves hold key and state in memory only, and the
 * caller's `alterna` decides what a key press does.
 */
#include "common/chaves/arvore.h"

#include <QDeadlineTimer>

#include <memory>

#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

// Rows come ordered by their levels, so a group that exists already is among the last children.
QTreeWidgetItem* Grupo(QTreeWidgetItem* pai, const QString& texto) {
    // Leaves are passed over, as they may follow a group under the same parent. Only the last
    // group is compared: rows in another order would open a second group of the same name.
    for (int i = pai->childCount() - 1; i >= 0; --i) {
        QTreeWidgetItem* filho = pai->child(i);
        if (dynamic_cast<TFolhaConfig*>(filho)) continue;
        if (Iguais(filho->text(0), texto)) return filho;
        break;
    }
    return new QTreeWidgetItem(pai, {texto});
}

/// Keeps its colour on the chosen row, where other icons turn white: this tree's bar is light.
QIcon Marca(bool ligada) {
    const QPixmap figura = Icone(ligada ? "sim" : "nao").pixmap(16);
    QIcon marca(figura);
    marca.addPixmap(figura, QIcon::Selected);
    return marca;
}

}  // namespace

TFolhaConfig::TFolhaConfig(QTreeWidgetItem* grupo, const QString& texto, QString nome, bool ligada, bool encontrada)
    : QTreeWidgetItem(grupo, {texto}), nome_(std::move(nome)), ligada_(ligada), encontrada_(encontrada) {
    Pinta();
}

void TFolhaConfig::Liga(bool ligada) {
    ligada_ = ligada;
    encontrada_ = false;
    Pinta();
}

void TFolhaConfig::Pinta() {
    setIcon(0, Marca(ligada_));
    // An empty variant hands the text colour back to the palette, which clears an earlier red.
    setData(0, Qt::ForegroundRole, encontrada_ ? QVariant(QBrush(Cores::Vermelho)) : QVariant());
}

int MontaArvoreConfig(QTreeWidget* arvore, TConexao& conexao, const QString& tabela, const TSql& condicao,
                      const TOpcoesArvore& opcoes) {
    const QString filtro = MinusculaSemAspas(opcoes.Filtro);
    // The width comes from the whole table, not from the rows of `condicao`. With a last id of 128
    // it is 3, and row 7 reads "[007]".
    const int largura = static_cast<int>(QString::number(UltimoRegistro(tabela, "id_cfblob", {}, conexao)).size());
    const TSelecao selecao{
        .Tabela = tabela, .Condicao = condicao, .Ordem = "principal,secundario,terciario,quaternario"};

    // A light bar, on which the green and red marks still tell.
    QPalette paleta = arvore->palette();
    paleta.setColor(QPalette::Highlight, Cores::LinhaPar);
    paleta.setColor(QPalette::HighlightedText, Cores::Texto);
    arvore->setPalette(paleta);

    // Deletes the old items, so a pointer to a leaf must not be kept across a rebuild.
    arvore->clear();
    int encontradas = 0;
    for (const TLinha& linha : LeSql(selecao.Sql(), conexao)) {
        QTreeWidgetItem* grupo =
            Grupo(Grupo(arvore->invisibleRootItem(), linha["principal"].Texto()), linha["secundario"].Texto());
        QString rotulo = linha["terciario"].Texto();
        // `exchange` hands the third level to `Grupo` and leaves the fourth as the label. Levels
        // A, B, C and an empty fourth give leaf C under A and B; with D as the fourth, C becomes a
        // group and D its leaf.
        if (!linha["quaternario"].Vazio()) grupo = Grupo(grupo, std::exchange(rotulo, linha["quaternario"].Texto()));

        // The empty filter is tested apart because every string contains the empty one, which
        // would mark all leaves. Only the label is searched, neither the number nor the groups.
        const bool encontrada = !filtro.isEmpty() && rotulo.toLower().contains(filtro);
        encontradas += encontrada;
        new TFolhaConfig(grupo, "[" + ZerosEsquerda(linha["id_cfblob"].Inteiro(), largura) + "] " + rotulo,
                         linha["nome"].Texto(), linha["status"].Texto() == "T", encontrada);
    }
    if (opcoes.Expandir && arvore->topLevelItemCount() > 0) {
        arvore->expandAll();
        arvore->setCurrentItem(arvore->topLevelItem(0));
    }
    return encontradas;
}

void AoTeclarEspaco(QTreeWidget* arvore, std::function<void(QTreeWidgetItem*)> alterna) {
    // A new `QDeadlineTimer` has already expired, so a first space acts at once. After a typed
    // letter, a space within 1000 ms does not. `alterna` receives null when the tree has no
    // current row.
    AoTeclar(arvore, [arvore, alterna = std::move(alterna),
                      procurando = std::make_shared<QDeadlineTimer>()](const TTecla& tecla) {
        const bool espaco = tecla == Qt::Key_Space;
        if (espaco && procurando->hasExpired()) {
            alterna(arvore->currentItem());
        } else if (tecla.Escreve()) {
            procurando->setRemainingTime(1000);
        }
        return espaco;
    });
}

}  // namespace torvic
