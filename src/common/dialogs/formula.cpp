/*
 * Reads an arithmetic formula straight from its text and computes it on the way, without building
 * a tree. Evaluate makes a TAvaliador for one text, and Avalia descends from sums to products,
 * powers, signed factors and at last numbers, functions or brackets, which start again at sums.
 * Those methods share one position, moved on by Avanca, and one error code, raised by Falha.
 * ReplaceVars and FormulaDeLiberacao change the text beforehand, so what they put in is parsed
 * like typed characters.
 */
#include "common/dialogs/formula.h"

#include <cmath>
#include <numbers>

#include "core/conversao/numeros.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TErroFormula;

constexpr double Teto = 1e37;
constexpr double MaiorExpoente = 85;

bool EmConjunto(QChar c, const char* conjunto) {
    return !c.isNull() && QLatin1String(conjunto).contains(c);
}

/// Recursive descent. A syntax error ends the reading; an arithmetic one yields 0 and lets it go on, and of all that
/// happened the highest code is reported.
class TAvaliador {
public:
    explicit TAvaliador(QString formula) : texto_(std::move(formula.remove(' '))) {
        for (QChar& c : texto_) c = c.unicode() < 128 ? c.toUpper() : c;
    }

    TValorFormula Avalia() {
        double valor = 0;
        try {
            Avanca(0);
            valor = Expressao();
            // Expressao stops at the first character it cannot use; anything left over, as the ")"
            // of "2)", is a syntax error.
            if (!Atual().isNull()) throw Sintaxe;
        } catch (TErroFormula erro) {
            Falha(erro);
        }
        if (!std::isfinite(valor)) Falha(Estouro);
        return {erro_ == Nenhum ? valor : 0, erro_};
    }

private:
    QChar Atual(qsizetype adiante = 0) const {
        return posicao_ + adiante < texto_.size() ? texto_[posicao_ + adiante] : QChar();
    }

    void Avanca(qsizetype passos = 1) {
        posicao_ += passos;
        if (posicao_ < texto_.size() && !IniciaFator() && !EmConjunto(Atual(), "!)]}+-*/^")) throw Caractere;
    }

    bool Consome(const char* conjunto) {
        if (!EmConjunto(Atual(), conjunto)) return false;
        Avanca();
        return true;
    }

    bool NoNumero() const { return EmConjunto(Atual(), "0123456789."); }
    bool NaLetra() const { return Atual() >= 'A' && Atual() <= 'Z'; }
    bool IniciaFator() const { return NoNumero() || NaLetra() || EmConjunto(Atual(), "([{"); }

    double Falha(TErroFormula erro) {
        // The order of TErroFormula is a ranking: in "1/0+QQ" the unknown name ends the reading,
        // yet DivisaoPorZero stands above Funcao and is what gets reported.
        erro_ = std::max(erro_, erro);
        return 0;
    }

    double Soma(double a, double b) { return (b > 0 ? a > Teto - b : a < -Teto - b) ? Falha(Estouro) : a + b; }

    double Produto(double a, double b) {
        // With |a| up to 1 the product cannot exceed |b|, so the test is skipped, which also keeps
        // a zero out of the division.
        return std::abs(a) > 1 && std::abs(b) > Teto / std::abs(a) ? Falha(Estouro) : a * b;
    }

    double Quociente(double a, double b) {
        if (b == 0) return Falha(DivisaoPorZero);
        return std::abs(a) > 1 && std::abs(1 / b) > Teto / std::abs(a) ? Falha(Estouro) : a / b;
    }

    double Elevado(double a, double b) {
        // Zero is refused as a base even for positive exponents; a negative base needs a whole
        // exponent, as in (-2)^3 = -8.
        if (a == 0 || (a < 0 && b != std::trunc(b))) return Falha(Dominio);
        // The size is judged on the logarithm before pow runs: e^85 is about 8.2e36, just under
        // Teto.
        return Produto(std::log(std::abs(a)), b) > MaiorExpoente ? Falha(Estouro) : std::pow(a, b);
    }

    double FatorialDe(double n) {
        if (n < 0 || n != std::trunc(n)) return Falha(Fatorial);
        if (n >= 33) return Falha(Estouro);
        double produto = 1;
        for (int i = 2; i <= n; ++i) produto *= i;
        return produto;
    }

    double Expressao() {
        const bool negativo = Atual() == '-';
        Consome("+-");
        // This sign applies to the whole first term, so "-2^2" is -4; the one taken by
        // FatorComSinal binds tighter, and "3*-2^2" is 12.
        double valor = negativo ? -Termo() : Termo();
        for (QChar sinal = Atual(); Consome("+-"); sinal = Atual())
            valor = Soma(valor, sinal == '-' ? -Termo() : Termo());
        return valor;
    }

    double Termo() {
        double valor = Potencia();
        // A character that starts a factor means multiplication and is left for Potencia to read.
        // It ranks with * and /, from left to right: "1/2PI" is 0.5 times pi.
        for (QChar sinal = Atual(); IniciaFator() || Consome("*/"); sinal = Atual()) {
            const double outro = Potencia();
            valor = sinal == '/' ? Quociente(valor, outro) : Produto(valor, outro);
        }
        return valor;
    }

    double Potencia() {
        // Powers group from the left: "2^3^2" is 8^2 = 64.
        double valor = FatorComSinal();
        while (Consome("^")) valor = Elevado(valor, FatorComSinal());
        return valor;
    }

    double FatorComSinal() {
        const double sinal = Consome("-") ? -1 : 1;
        const double valor = Fator();
        // The factorial comes before the sign and the power: "2^3!" is 2^6 = 64. One "!" is taken;
        // a second is left over and ends as an error.
        return sinal * (Consome("!") ? FatorialDe(valor) : valor);
    }

    double Fator() {
        constexpr int MaiorProfundidade = 200;
        // Functions and brackets both nest through here, so the count bounds the recursion before
        // it can exhaust the stack. The rollback undoes the step on a throw as well.
        const QScopedValueRollback nivel(profundidade_, profundidade_ + 1);
        if (!IniciaFator() || profundidade_ > MaiorProfundidade) throw Sintaxe;
        if (NoNumero()) return LeNumero();
        if (NaLetra()) return LeFuncao();
        Avanca();
        const double valor = Expressao();
        if (!Consome(")]}")) throw FaltaFechar;
        return valor;
    }

    double LeNumero() {
        const qsizetype inicio = posicao_;
        const auto digitos = [this] {
            while (Consome("0123456789")) continue;
        };
        digitos();
        if (Consome(".")) digitos();
        // The look at the letter after E keeps "2EXP(1)" as 2 times EXP(1), while "2E3" is 2000.
        if (Atual(1) != 'X' && Consome("E")) {
            Consome("+-");
            digitos();
        }
        bool lido = false;
        const double valor = texto_.mid(inicio, posicao_ - inicio).toDouble(&lido);
        if (!lido) throw Numero;
        return valor;
    }

    double LeFuncao() {
        // A name comes before any that it begins with.
        for (const char* nome :
             {"PI",   "ABS",  "SQRT", "SQR", "LNG", "LOG", "EXP", "FACT", "SINH", "COSH", "TANH", "SECH",
              "CSCH", "COTH", "SIN",  "COS", "TAN", "SEC", "CSC", "COT",  "ASIN", "ACOS", "ATAN"}) {
            const QLatin1String funcao(nome);
            if (!QStringView(texto_).mid(posicao_).startsWith(funcao)) continue;
            Avanca(funcao.size());
            // The argument is a single unsigned factor: "SIN2^2" squares the sine of 2, and
            // "SIN-1" is a syntax error where "SIN(-1)" is not.
            return std::string_view(nome) == "PI" ? std::numbers::pi : Aplica(nome, Fator());
        }
        throw Funcao;
    }

    double Aplica(std::string_view nome, double x) {
        if (nome == "ABS") return std::abs(x);
        if (nome == "SQRT") return x < 0 ? Falha(Dominio) : std::sqrt(x);
        if (nome == "SQR") return x >= 1e19 ? Falha(Estouro) : x * x;
        if (nome == "LNG") return x < 0 ? Falha(Dominio) : x == 0 ? Falha(Estouro) : std::log(x);
        if (nome == "LOG") return Aplica("LNG", x) / std::numbers::ln10;
        if (nome == "EXP") return x >= MaiorExpoente ? Falha(Estouro) : x <= -MaiorExpoente ? 0 : std::exp(x);
        if (nome == "FACT") return FatorialDe(x);
        if (nome == "ASIN") return std::abs(x) > 1 ? Falha(Dominio) : std::asin(x);
        if (nome == "ACOS") return std::abs(x) > 1 ? Falha(Dominio) : std::acos(x);
        if (nome == "ATAN") return std::atan(x);
        if (!nome.ends_with('H')) return Razao(nome, std::sin(x), std::cos(x));
        // Razao with zeros divides by zero for all but SINH and COSH, so those two report Estouro
        // and the other four DivisaoPorZero.
        if (std::abs(x) > MaiorExpoente) return Falha(Estouro) + Razao(nome, 0, 0);
        return Razao(nome, std::sinh(x), std::cosh(x));
    }

    /// The six ratios, circular or hyperbolic.
    double Razao(std::string_view nome, double seno, double cosseno) {
        if (nome.starts_with("SIN")) return seno;
        if (nome.starts_with("COS")) return cosseno;
        if (nome.starts_with("TAN")) return Quociente(seno, cosseno);
        if (nome.starts_with("SEC")) return Quociente(1, cosseno);
        return Quociente(nome.starts_with("CSC") ? 1 : cosseno, seno);
    }

    QString texto_;
    qsizetype posicao_ = 0;
    int profundidade_ = 0;
    TErroFormula erro_ = Nenhum;
};

}  // namespace

QString TValorFormula::ValueText(const QString& mascara) const {
    // Adding 0.0 turns a negative zero, as "-0" gives, into a plain one.
    return mascara.isEmpty() ? RealParaTexto(Value + 0.0) : FormataReal(mascara, Value);
}

TValorFormula Evaluate(const QString& formula) {
    return TAvaliador(formula).Avalia();
}

QString ReplaceVars(const QString& formula, const std::vector<std::pair<QString, QString>>& variaveis) {
    QString texto = formula;
    for (const auto& [nome, valor] : variaveis) {
        if (nome.isEmpty()) break;
        // The value goes in bare: "2*[X]" with X as "1+1" becomes "2*1+1", which is 3. Later pairs
        // also see the text inserted by earlier ones.
        texto.replace("[" + nome + "]", valor, Qt::CaseInsensitive);
    }
    return texto;
}

TValorFormula FormulaDeLiberacao(const QString& formula, const QString& numero) {
    QString texto = formula;
    // Capitals alone are replaced, so "cos(A)" keeps its c. With 27341, "A+B*C" becomes "2+7*3",
    // which is 23.
    for (int i = 0; i < 5; ++i) texto.replace(QChar('A' + i), numero.mid(i, 1));
    return Evaluate(texto);
}

}  // namespace torvic
