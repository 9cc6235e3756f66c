#pragma once

#include <QStatusBar>

class QLabel;

namespace torvic {

/// Record state, Caps Lock, Num Lock and a free text.
class TBarraStatus : public QStatusBar {
public:
    explicit TBarraStatus(QWidget* pai = nullptr);

    /// "Inclusão", "Alteração", "Gravado" or nothing.
    void DefineEstado(const QString& estado);
    QString Estado() const;
    void DefineTexto(const QString& texto);
    QString Texto() const;

    /// Shows the lock keys, or nothing where the system does not tell. Forms call it at every key.
    void EstadoTeclado();

private:
    QLabel* estado_;
    QLabel* texto_;
    QLabel* maiusculas_;
    QLabel* numerico_;
};

}  // namespace torvic
