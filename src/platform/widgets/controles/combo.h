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
/// the list lacks is shown all the same.
///
/// **Closed**, it opens at an arrow. Where it takes no text of its own, a typed word chooses the item that it begins,
/// and Delete the blank one, if there is. A word of which the list has only the first letter or two was meant for
/// another field and changes nothing.
///
/// **Open**, it marks the item that is typed. Tab, a click beside it and a command of the window take the item that the
/// keyboard has reached, and do there what they always do. So does Enter with the marked one: what is typed after it is
/// the next field's, be it a password. Letters that follow a choice by the mouse are, too, and search the list no
/// longer.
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

    /// A name was chosen in the open list, and the focus is still here. After a click, too, the password is typed next:
    /// it would show in the name's place.
    TEvento<> AoEscolher;

    void showPopup() override;

protected:
    void Exibe(const QString& texto) override;
    void Bloqueia(bool somenteLeitura) override;
    void keyPressEvent(QKeyEvent* evento) override;
    void inputMethodEvent(QInputMethodEvent* evento) override;
    /// Whether Qt would walk through the closed list, choosing at each step.
    bool PercorreItens(const QKeyEvent& tecla) const;
    void focusInEvent(QFocusEvent* evento) override;
    void wheelEvent(QWheelEvent* evento) override;
    void paintEvent(QPaintEvent* evento) override;

private:
    class TListaAberta;

    /// What is being typed on a list that takes no text of its own, open or closed.
    struct TPalavra {
        QString Letras;
        /// What was chosen before it.
        QString Antes;
        QElapsedTimer DesdeALetra;

        bool Continua() const;
    };

    QString ValorDoItem(int indice) const;
    /// The item that the word begins, with this letter; -1 if there is none.
    int Procura(const QString& letra, int atual);
    void EscolheDigitado(const QString& letra);

    bool maiusculas_;
    /// From the open list: the letters that follow are the next field's.
    bool escolheu_ = false;
    bool digitando_ = false;
    QString foraDaLista_;
    TPalavra palavra_;
};

}  // namespace torvic
