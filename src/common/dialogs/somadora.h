#pragma once

#include <QStringList>

namespace torvic {

/// The calculator's arithmetic. It is an adding machine: an operator applies to the number just typed, and the first
/// number starts the total.
class TSomadora {
public:
    /// A digit, "," or one of + - * / = %; anything else is ignored. Division by zero clears and throws TErro.
    void Tecla(QChar simbolo);
    void Retrocede();
    void TrocaSinal();
    void Limpa() { *this = {}; }

    const QString& Visor() const { return visor_; }
    /// The last operator key.
    QString Indicador() const { return indicador_.isNull() ? QString() : QString(indicador_); }
    const QStringList& Bobina() const { return bobina_; }

private:
    void Digita(QChar simbolo);
    void Edita(const QString& visor);
    void Opera(QChar operacao);
    void Totaliza();
    void Percentual();
    void Imprime(QChar operacao);
    void Divide(double divisor);
    double ValorDoVisor() const;

    QString visor_ = "0";
    QStringList bobina_;
    double total_ = 0;
    double ultimoValor_ = 0;
    QChar indicador_, ultimaTecla_, ultimaOperacao_;
    bool novoNumero_ = false;
};

}  // namespace torvic
