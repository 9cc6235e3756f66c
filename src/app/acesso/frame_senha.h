#pragma once

#include <QWidget>

#include "platform/widgets/guarda.h"

class QLabel;
class QStackedWidget;

namespace torvic {

class TPainelEmail;
class TPainelEntrada;
class TPainelSenhaNova;

/// The card that the main window shows while nobody is logged in.
class TFrameSenhaEntrada : public QWidget {
public:
    TFrameSenhaEntrada(TAcao aoAcessar, TAcao aoSair);

    /// Shows the login, after the welcome when nobody has a password yet.
    void EditarSenha();

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QWidget* Lateral();
    void Mostra(QWidget* painel, const QString& titulo);
    void MostraEntrada(const QString& prefixo);

    QLabel* titulo_;
    QLabel* subtitulo_;
    QStackedWidget* paineis_;
    TPainelEntrada* PnEntradaSenha;
    TPainelSenhaNova* PnSenhaNova;
    TPainelEmail* PnConfig;
    bool primeiraSenha_ = false;
};

}  // namespace torvic
