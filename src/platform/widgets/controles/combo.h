#pragma once

#include <QComboBox>
#include <QElapsedTimer>

#include "platform/widgets/controles/vinculo.h"

namespace torvic {

struct TOpcoesCombo {
    QStringList Itens;
    /// What stands for each item in the field and in `Texto`; by default the item itself.
    QStringList Valores;
    /// Also takes a text that is not in the list.
    bool Editavel = false;
    bool Maiusculas = false;
    /// A fixed width in characters; with 0 the combo takes its share of the row.
    int Largura = 0;
    QString Dica;
};

/// A drop-down list, which starts with nothing chosen. Items are matched without regard to case. A stored value that
/// the list lacks is shown all the same. Delete empties it if it has a blank item. After a choice from the open list,
/// letters no longer search it: they are the next field's, typed before the Enter that goes there. On the closed list a
/// letter chooses, but a word of which the list has only the first letter or two was meant for another field and
/// changes nothing, and an arrow opens the list.
class TCombo : public QComboBox, public TControleDeDados {
public:
    explicit TCombo(const TOpcoesCombo& opcoes = {});
    TCombo(TDataset& dados, const QString& campo, const TOpcoesCombo& opcoes = {});

    QString Texto() const override;
    /// Keeps what is shown, if it still can be.
    void DefineItens(const QStringList& itens, const QStringList& valores = {});
    QStringList Itens() const;
    /// Whether the choice being told is that of a typed letter: the rest of its word follows, and wants the focus here.
    bool Digitando() const { return digitando_; }

    void showPopup() override;

protected:
    void Exibe(const QString& texto) override;
    void Bloqueia(bool somenteLeitura) override;
    void keyPressEvent(QKeyEvent* evento) override;
    /// Whether Qt would walk through the closed list, choosing at each step.
    bool PercorreItens(const QKeyEvent& tecla) const;
    void focusOutEvent(QFocusEvent* evento) override;
    void wheelEvent(QWheelEvent* evento) override;
    void paintEvent(QPaintEvent* evento) override;

private:
    /// What is being typed on the closed list.
    struct TPalavra {
        QString Letras;
        /// What was chosen before it.
        QString Antes;
        QElapsedTimer DesdeALetra;
    };

    QString ValorDoItem(int indice) const;
    void ProcuraNome(QKeyEvent& letra);

    bool maiusculas_;
    bool digitando_ = false;
    bool teclando_ = false;
    bool escolheu_ = false;
    bool porSeta_ = false;
    QString foraDaLista_;
    TPalavra palavra_;
};

}  // namespace torvic
