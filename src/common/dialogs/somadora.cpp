/*
 * Turns key presses into a running total and a printed tape. Tecla sorts the keys: digits edit the
 * display, operators go to Opera, "=" to Totaliza and "%" to Percentual. What a key does depends
 * on the remembered last key, last operator and indicator, so "5 * 3 =" keeps 5 at "*" and
 * multiplies at "=", giving 15.
 */
#include "common/dialogs/somadora.h"

#include "core/conversao/numeros.h"
#include "core/conversao/valores.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Without the binary noise of a sum, which would make 100,1 - 100 fall short of 0,10.
double Limpo(double valor) {
    return QString::number(valor, 'f', 7).toDouble();
}

}  // namespace

void TSomadora::Tecla(QChar simbolo) {
    if (simbolo == ',' || (simbolo >= '0' && simbolo <= '9')) {
        Digita(simbolo);
    } else if (simbolo == '%') {
        // Leaves without the common ending, since Percentual may set ultimaTecla_ itself.
        return Percentual();
    } else if (simbolo == '=') {
        if (ultimaTecla_ != '=') Totaliza();
        indicador_ = simbolo;
    } else if (QStringView(u"+-*/").contains(simbolo)) {
        ultimaOperacao_ = simbolo;
        // Pressing an operator twice counts once, and after "=" it just goes on from the total: "5
        // + 3 = + 2 =" is 10.
        if (ultimaTecla_ != simbolo && indicador_ != '=') Opera(simbolo);
        indicador_ = simbolo;
        novoNumero_ = true;
    } else {
        return;
    }
    ultimaTecla_ = simbolo;
}

void TSomadora::Digita(QChar simbolo) {
    constexpr int MaiorVisor = 16;
    const QString atual = std::exchange(novoNumero_, false) ? "0" : visor_;
    if (atual.size() >= MaiorVisor || (simbolo == ',' && atual.contains(','))) return;
    Edita(atual == "0" && simbolo != ',' ? QString(simbolo) : atual + simbolo);
}

void TSomadora::Edita(const QString& visor) {
    // Deleting the digit of "-5" leaves "-", which is shown as 0.
    visor_ = visor.isEmpty() || visor == "-" ? "0" : visor;
    ultimoValor_ = ValorDoVisor();
}

void TSomadora::Retrocede() {
    Edita(visor_.chopped(1));
}

void TSomadora::TrocaSinal() {
    if (visor_ != "0") Edita(visor_.startsWith('-') ? visor_.mid(1) : "-" + visor_);
}

void TSomadora::Opera(QChar operacao) {
    const double valor = ValorDoVisor();
    const bool primeiro = bobina_.isEmpty();
    if (operacao == '+') {
        total_ = Limpo(total_ + valor);
    } else if (operacao == '-') {
        // The first number starts the total, so "5 -" gives 5 and not -5.
        total_ = TruncaValor(primeiro ? valor : Limpo(total_ - valor)).Real();
    } else if (primeiro) {
        total_ = valor;
    } else if (operacao == '*') {
        total_ *= valor;
    } else {
        Divide(valor);
    }
    bobina_ << QString(" %1 %2").arg(primeiro ? QChar(' ') : operacao).arg(visor_);
    // Written directly and not through Edita, so ultimoValor_ still holds the typed number.
    visor_ = RealParaTexto(total_);
}

void TSomadora::Totaliza() {
    switch (indicador_.toLatin1()) {
        case '%': return;
        case '-': total_ = Limpo(total_ - ultimoValor_); break;
        case '*': total_ *= ultimoValor_; break;
        case '/': Divide(ultimoValor_); break;
        default: total_ = Limpo(total_ + TruncaValor(ValorDoVisor()).Real());
    }
    Imprime(indicador_.isNull() ? QChar(' ') : indicador_);
}

void TSomadora::Percentual() {
    const double base = total_;
    const bool aplica = ultimaTecla_ != '=' && QStringView(u"+-*").contains(ultimaOperacao_);
    // For "200 + 10 %" the share is 20 and the total 220; after "*" the share itself, 20, is the
    // result.
    total_ = base / 100 * ultimoValor_;
    indicador_ = '%';
    if (!aplica) return;
    if (ultimaOperacao_ != '*') total_ = Limpo(ultimaOperacao_ == '-' ? base - total_ : base + total_);
    Imprime('%');
    indicador_ = ultimaTecla_ = '=';
    ultimaOperacao_ = {};
}

void TSomadora::Imprime(QChar operacao) {
    // The tape takes the number on display before the next line puts the total in its place.
    bobina_ << QString(" %1 %2").arg(operacao).arg(Texto(TruncaValor(ValorDoVisor())));
    visor_ = FormataReal(MascaraMoeda, QString::number(total_, 'g', 10).toDouble());
    bobina_ << " = " + visor_ << "   ";
    novoNumero_ = true;
}

void TSomadora::Divide(double divisor) {
    if (divisor == 0) {
        // Clearing comes before the throw, so the next key finds a fresh machine.
        Limpa();
        throw TErro("Não é possível dividir por zero.");
    }
    total_ /= divisor;
}

double TSomadora::ValorDoVisor() const {
    return TextoParaReal(visor_.endsWith(',') ? visor_.chopped(1) : visor_);
}

}  // namespace torvic
