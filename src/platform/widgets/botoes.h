#pragma once

#include <QPushButton>
#include <QToolButton>

#include "platform/widgets/guarda.h"

class QBoxLayout;

namespace torvic {

// In every caption "&" marks the letter that presses the button with Alt. Icons are names for `Icone`.
// The second click of a double click is ignored, so that a command is not given twice.

/// An ordinary button, which takes the focus.
QPushButton* Botao(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica = {});

/// A flat button with the icon above the caption. It leaves the focus where it is.
QToolButton* BotaoDeBarra(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica = {});

/// For a button that is meant to be clicked in quick succession: a digit, the next page.
void AceitaCliquesSeguidos(QAbstractButton* botao);

/// The row of commands at the top of a form. It wraps when the form is narrow.
class TBarraBotoes : public QWidget {
public:
    explicit TBarraBotoes(QWidget* pai = nullptr);

    QToolButton* Adiciona(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica = {});
    void Adiciona(QWidget* controle);
    void Separa();
    /// What is added from here on stands at the right end.
    void ADireita();
    /// A row of its own below the buttons.
    void Abaixo(QWidget* fileira);

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QBoxLayout* linha_;
    bool aDireita_ = false;
};

/// The buttons at the bottom right of a dialog or floating panel.
class TRodape : public QWidget {
public:
    explicit TRodape(QWidget* pai = nullptr);

    QPushButton* Adiciona(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica = {});
    void AdicionaAEsquerda(QWidget* controle);
    /// The button that closes the window or panel, and ends the row.
    QPushButton* AdicionaSaida(const QString& dica = "Saída (Esc)");

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QBoxLayout* linha_;
    int aEsquerda_ = 0;
};

}  // namespace torvic
