#pragma once

#include <QBoxLayout>
#include <QScrollArea>

/// What lets a window fit a small screen. Forms, floating panels and button bars already use both.
namespace torvic {

/// The most that a window's contents may measure: the free area of its screen, less a title bar.
QSize TamanhoMaximo(const QWidget* janela);

/// A row that goes on in further lines when it is too narrow for its items.
class TLeiauteFila : public QHBoxLayout {
public:
    using QHBoxLayout::QHBoxLayout;

    QSize minimumSize() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int largura) const override;
    int minimumHeightForWidth(int largura) const override { return heightForWidth(largura); }
    void setGeometry(const QRect& area) override;

private:
    /// The indexes of the items of each line.
    std::vector<std::vector<int>> Quebra(int largura) const;
    int Altura(const std::vector<int>& linha) const;
};

/// Holds a layout, unseen while there is room for it, and scrolls it when there is not.
class TRolagem : public QScrollArea {
public:
    explicit TRolagem(QLayout* conteudo);

    /// The least in which nothing scrolls, when that much width is offered.
    QSize SemRolar(int largura) const;

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    bool event(QEvent* evento) override;
    void keyPressEvent(QKeyEvent* evento) override;
};

/// The size nearest to `desejado` that shows all of `moldura`, whose layout holds `rolagem`, and is within `limite`.
QSize TamanhoQueCabe(const QWidget& moldura, const TRolagem& rolagem, QSize desejado, QSize limite);

/// Scrolls whatever holds the control until it is in sight.
void RolaAte(QWidget* controle);

}  // namespace torvic
