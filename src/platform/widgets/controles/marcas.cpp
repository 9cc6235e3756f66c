/*
 * Check boxes, radio groups and lists of ticked items. The first two are bound to a field: Exibe
 * turns its text into a state, and a user's click reports back through Alterou. The list is
 * unbound; the program sets its ticks silently, while a click or the space bar goes through
 * Alterna, which raises AoAlterar.
 */
#include "platform/widgets/controles/marcas.h"

#include <QApplication>
#include <QButtonGroup>
#include <QDeadlineTimer>
#include <QGridLayout>
#include <QKeyEvent>
#include <QRadioButton>

#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"

namespace torvic {

TCheck::TCheck(const QString& rotulo, bool marcado) : QCheckBox(rotulo), TControleDeDados(this) {
    setChecked(marcado);
}

TCheck::TCheck(const QString& rotulo, TDataset& dados, const QString& campo, const QString& sim, const QString& nao)
    : QCheckBox(rotulo), TControleDeDados(this), sim_(sim), nao_(nao) {
    Liga(dados, campo);
}

void TCheck::Exibe(const QString& texto) {
    setChecked(Iguais(texto.trimmed(), sim_));
}

// Qt calls this for a click or the space bar but not for setChecked, so showing a row does not
// count as a change. Leaving before the base call keeps the tick of a read-only box.
void TCheck::nextCheckState() {
    if (SomenteLeitura()) return;
    QCheckBox::nextCheckState();
    Alterou(true);
}

TRadio::TRadio(const QString& titulo, const TOpcoesRadio& opcoes)
    : QGroupBox(titulo),
      TControleDeDados(this),
      grupo_(new QButtonGroup(this)),
      valores_(opcoes.Valores.isEmpty() ? opcoes.Itens : opcoes.Valores) {
    auto* grade = new QGridLayout(this);
    grade->setContentsMargins(Espaco + 2, Espaco, Espaco + 2, Espaco);
    grade->setAlignment(Qt::AlignTop);
    for (int i = 0; i < opcoes.Itens.size(); ++i) {
        auto* botao = new QRadioButton(opcoes.Itens[i]);
        botao->setChecked(i == 0);
        grupo_->addButton(botao, i);
        // Fills row by row: with 3 columns, index 4 lands in row 1, column 1. Colunas must be at
        // least 1.
        grade->addWidget(botao, i / opcoes.Colunas, i % opcoes.Colunas);
    }
    connect(grupo_, &QButtonGroup::idClicked, this, [this] {
        // A click on the choice that the field already holds changes nothing and is not reported.
        if (!Campo() || !Iguais(Campo()->Texto(), Texto())) Alterou(true);
    });
}

int TRadio::Indice() const {
    return grupo_->checkedId();
}

QAbstractButton* TRadio::Item(int indice) const {
    return grupo_->button(indice);
}

void TRadio::Exibe(const QString& texto) {
    grupo_->setExclusive(false);  // or none could be left unchosen
    // The position in valores_ is also the button's id, so there may not be more values than
    // items. A text that matches none leaves the group without a choice, and Indice then gives -1.
    for (int i = 0; i < valores_.size(); ++i) Item(i)->setChecked(Iguais(valores_[i], texto.trimmed()));
    grupo_->setExclusive(true);
}

void TRadio::Bloqueia(bool somenteLeitura) {
    if (property("readOnly").toBool() == somenteLeitura) return;
    setProperty("readOnly", somenteLeitura);
    // The buttons are disabled one by one, and the group box itself stays enabled.
    for (QAbstractButton* botao : grupo_->buttons()) botao->setEnabled(!somenteLeitura);
}

TListaMarcavel::TListaMarcavel(const QStringList& itens, bool marcados) {
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSelectionMode(NoSelection);
    setMinimumHeight(40);
    DefineItens(itens, marcados);
}

void TListaMarcavel::Adiciona(const QString& texto, bool marcado) {
    auto* item = new QListWidgetItem(texto);
    // Without ItemIsUserCheckable Qt does not switch the tick itself; otherwise a click on the box
    // would be undone by Alterna.
    item->setFlags(Qt::ItemIsEnabled);
    item->setCheckState(marcado ? Qt::Checked : Qt::Unchecked);
    addItem(item);
}

void TListaMarcavel::DefineItens(const QStringList& itens, bool marcados) {
    clear();
    for (const QString& texto : itens) Adiciona(texto, marcados);
}

void TListaMarcavel::TrocaItens(const QStringList& itens, QString (*nomeAtual)(const QString&)) {
    if (Itens() == itens) return;
    // Taken before DefineItens clears the list.
    const QStringList marcados = Marcados();
    // If everything was ticked, new items come ticked too. With only A ticked in A and B, a change
    // to A, B and C leaves just A ticked. Old names pass through nomeAtual, so a renamed item
    // keeps its tick.
    DefineItens(itens, TodosMarcados());
    for (const QString& texto : marcados) Marca(nomeAtual(texto));
}

QStringList TListaMarcavel::Itens() const {
    QStringList itens;
    for (int i = 0; i < count(); ++i) itens << item(i)->text();
    return itens;
}

void TListaMarcavel::Marca(const QString& texto, bool marcado) {
    // The match is on the whole text but ignores case, and items with equal names are ticked
    // together.
    for (QListWidgetItem* item : findItems(texto, Qt::MatchFixedString)) {
        item->setCheckState(marcado ? Qt::Checked : Qt::Unchecked);
    }
}

void TListaMarcavel::MarcaTodos(bool marcado) {
    for (int i = 0; i < count(); ++i) item(i)->setCheckState(marcado ? Qt::Checked : Qt::Unchecked);
}

QStringList TListaMarcavel::Marcados() const {
    QStringList marcados;
    for (int i = 0; i < count(); ++i) {
        if (item(i)->checkState() == Qt::Checked) marcados << item(i)->text();
    }
    return marcados;
}

void TListaMarcavel::Alterna(QListWidgetItem* item) {
    // A click below the last item, or a space in a list with no current item, arrives here as
    // null.
    if (!item || !(item->flags() & Qt::ItemIsEnabled)) return;
    item->setCheckState(item->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    Protege([this] { AoAlterar(); });
}

void TListaMarcavel::mousePressEvent(QMouseEvent* evento) {
    QListWidget::mousePressEvent(evento);
    // The whole row answers the click, not just the box.
    if (evento->button() == Qt::LeftButton) Alterna(itemAt(evento->pos()));
}

void TListaMarcavel::keyPressEvent(QKeyEvent* evento) {
    // The blank of "LOJA SUL", while that name is looked for, does not mark LOJA CENTRO.
    static QDeadlineTimer procurando;
    const bool espaco = evento->key() == Qt::Key_Space;
    // After a pause the space ticks the current item. Within the interval it belongs to the name
    // being typed and goes to the search below.
    if (espaco && procurando.hasExpired()) return Alterna(currentItem());
    if (TeclaDe(*evento).Escreve()) procurando.setRemainingTime(QApplication::keyboardInputInterval());
    espaco ? keyboardSearch(evento->text()) : QListWidget::keyPressEvent(evento);
}

}  // namespace torvic
