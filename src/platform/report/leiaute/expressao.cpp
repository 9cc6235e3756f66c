/*
 * Parses formula text into a tree of TNo and evaluates that tree against a TAmbiente. TAnalisador
 * is a recursive descent parser that moves a single position through the text; Formula, Texto and
 * Ordem run it and keep the roots it returns. Avalia later walks a tree, asks the ambiente for
 * names and totals and hands two-sided operators to Opera. Syntax faults therefore appear when an
 * expression is made, while arithmetic on a date fails only when it is evaluated.
 */
#include "platform/report/leiaute/expressao.h"

#include "base/erro.h"

namespace torvic {
namespace {

using enum TNo::TTipo;

class TAnalisador {
public:
    // Keeps a reference to `texto`, which must outlive the parser.
    TAnalisador(const QString& texto, qsizetype inicio) : texto_(texto), pos_(inicio) {}

    TNo Inteira() {
        TNo no = Binario(0);
        Termina();
        return no;
    }

    /// Each formula, and whether it is marked as descending.
    std::vector<std::pair<TNo, bool>> Lista() {
        std::vector<std::pair<TNo, bool>> lista;
        // The braces evaluate from left to right, so the formula is read before its "desc". An
        // empty list fails, as at least one formula is required.
        do lista.push_back({Binario(0), Aceita(u"desc")});
        while (Aceita(u","));
        Termina();
        return lista;
    }

    /// A formula, its mask and the closing bracket. `fim` is left after them.
    TNo EntreColchetes(qsizetype& fim) {
        // Parsing stops at the first character that continues no formula, so a "]" inside a quoted
        // text does not close the bracket. The mask is taken raw instead, up to the nearest "]".
        TNo no = Binario(0);
        if (Aceita(u"|"))
            no = {.Tipo = Formato, .Texto = Ate(']'), .Filhos = {std::move(no)}};
        else
            Exige(u"]");
        fim = pos_;
        return no;
    }

private:
    void Termina() {
        PulaBrancos();
        if (pos_ < texto_.size()) Falha("sobrou texto");
    }

    // Reads one precedence level, from the loosest (0) to the tightest, and passes to Primario
    // below the last. Folding to the left makes "10 - 4 - 3" read as (10 - 4) - 3 = 3.
    TNo Binario(std::size_t nivel) {
        // Longer symbols precede their prefixes: with "<" tried first, "<=" would leave a stray
        // "=".
        static const std::vector<std::vector<QStringView>> Niveis = {
            {u"ou"}, {u"e"}, {u"<>", u"<=", u">=", u"=", u"<", u">"}, {u"+", u"-"}, {u"*", u"/"}};
        if (nivel == Niveis.size()) return Primario();
        TNo no = Binario(nivel + 1);
        while (true) {
            // Aceita moves past the symbol that matches, so this search also consumes the
            // operator.
            const auto op = std::ranges::find_if(Niveis[nivel], [&](QStringView simbolo) { return Aceita(simbolo); });
            if (op == Niveis[nivel].end()) return no;
            no = {.Tipo = Operador, .Texto = op->toString(), .Filhos = {std::move(no), Binario(nivel + 1)}};
        }
    }

    TNo Primario() {
        const TNo zero{.Constante = TMoeda()};
        // Binds tighter than "*" and becomes a subtraction from zero: "-2 * 3" is (0 - 2) * 3.
        if (Aceita(u"-")) return {.Tipo = Operador, .Texto = "-", .Filhos = {zero, Primario()}};
        // Negation is a Se that gives 0 when true and 1 when false. Its operand starts at the
        // comparison level, so "nao a = b e c" means (nao (a = b)) e c.
        if (Aceita(u"nao")) return {.Tipo = Se, .Filhos = {Binario(2), zero, {.Constante = 1}}};
        // There is no escape: the next quote ends the text. Blanks inside are kept.
        if (Aceita(u"'")) return {.Constante = Ate('\'')};
        if (Aceita(u"(")) {
            TNo no = Binario(0);
            Exige(u")");
            return no;
        }
        if (pos_ < texto_.size() && texto_[pos_].isDigit()) {
            const QString numero = Enquanto([](QChar c) { return c.isDigit() || c == '.'; }).replace('.', ',');
            return {.Constante = TDado(numero).Numero()};
        }
        const QString nome = Identificador();
        if (Aceita(u"(")) return Funcao(nome.toLower());
        if (Aceita(u".")) return {.Tipo = Nome, .Fonte = nome, .Texto = Identificador()};
        return {.Tipo = Nome, .Texto = nome};
    }

    // The opening bracket is already consumed; each path must consume the closing one.
    TNo Funcao(const QString& nome) {
        TNo no;
        if (nome == "se") {
            no = {.Tipo = Se, .Filhos = {Binario(0)}};
            for (int i = 0; i < 2; ++i) {
                Exige(u",");
                no.Filhos.push_back(Binario(0));
            }
        } else if (nome == "soma") {
            no = {.Tipo = Soma, .Filhos = {Binario(0)}};
            // Without a second argument, the total runs over the first source named in its
            // formula: Soma(Frx02.valor) takes Frx02. Fonte stays empty if none is named.
            no.Fonte = Aceita(u",") ? Identificador() : PrimeiraFonte(no);
        } else if (nome == "conta") {
            no.Tipo = Conta;
            if (Aceita(u")")) return no;
            no.Fonte = Identificador();
        } else {
            Falha("função desconhecida \"" + nome + '"');
        }
        Exige(u")");
        return no;
    }

    static QString PrimeiraFonte(const TNo& no) {
        QString fonte = no.Fonte;
        for (const TNo& filho : no.Filhos)
            if (fonte.isEmpty()) fonte = PrimeiraFonte(filho);
        return fonte;
    }

    static bool DeNome(QChar c) { return c.isLetterOrNumber() || c == '_'; }

    QString Identificador() {
        PulaBrancos();
        QString nome = Enquanto(DeNome);
        if (nome.isEmpty()) Falha("falta um valor");
        return nome;
    }

    QString Enquanto(bool (*serve)(QChar)) {
        const qsizetype inicio = pos_;
        while (pos_ < texto_.size() && serve(texto_[pos_])) ++pos_;
        return texto_.mid(inicio, pos_ - inicio);
    }

    // Returns what precedes `fecho` and leaves the position just after it.
    QString Ate(QChar fecho) {
        const qsizetype fim = texto_.indexOf(fecho, pos_);
        if (fim < 0) Falha(QString("falta ") + fecho);
        const qsizetype inicio = std::exchange(pos_, fim + 1);
        return texto_.mid(inicio, fim - inicio);
    }

    void PulaBrancos() {
        Enquanto([](QChar c) { return c.isSpace(); });
    }

    // On a mismatch only blanks have been skipped, so callers can try one symbol after another.
    bool Aceita(QStringView simbolo) {
        PulaBrancos();
        if (!QStringView(texto_).sliced(pos_).startsWith(simbolo, Qt::CaseInsensitive)) return false;
        const qsizetype fim = pos_ + simbolo.size();
        // A word must end where the symbol ends, otherwise "e" would match the start of "estoque".
        if (DeNome(simbolo.back()) && fim < texto_.size() && DeNome(texto_[fim])) return false;
        pos_ = fim;
        return true;
    }

    void Exige(QStringView simbolo) {
        if (!Aceita(simbolo)) Falha("falta " + simbolo.toString());
    }

    [[noreturn]] void Falha(const QString& motivo) const {
        throw TErro(QString("Expressão inválida, %1: %2").arg(motivo, texto_).toStdString());
    }

    const QString& texto_;
    qsizetype pos_;
};

// One number is enough to compare both sides as numbers, and failing that one date to compare both
// as dates. Only otherwise are texts compared, ignoring case and outer blanks.
int Compara(const TDado& a, const TDado& b) {
    const auto sinal = [](const auto& x, const auto& y) { return x < y ? -1 : y < x ? 1 : 0; };
    if (a.EhNumero() || b.EhNumero()) return sinal(a.Numero(), b.Numero());
    if (a.EhData() || b.EhData()) return sinal(a.Momento(), b.Momento());
    return QString::compare(a.Texto().trimmed(), b.Texto().trimmed(), Qt::CaseInsensitive);
}

TDado Opera(const QString& op, const TDado& a, const TDado& b) {
    // A date and a text are joined, but two dates go on to Parcela, which refuses them.
    const bool junta = !a.EhNumero() && !b.EhNumero() && !(a.EhData() && b.EhData());
    if (op == u"+") return junta ? TDado(a.Texto() + b.Texto()) : Parcela(a) + Parcela(b);
    if (op == u"-") return Parcela(a) - Parcela(b);
    if (op == u"*") return Parcela(a) * Parcela(b);
    if (op == u"/") return Parcela(b) == TMoeda() ? TMoeda() : Parcela(a) / Parcela(b);
    // Both operands were evaluated before the call, so the right side of "e" and "ou" runs even
    // when the left one decides.
    if (op == u"e") return a.Verdadeiro() && b.Verdadeiro() ? 1 : 0;
    if (op == u"ou") return a.Verdadeiro() || b.Verdadeiro() ? 1 : 0;
    const int ordem = Compara(a, b);
    // The result is true when the operator contains the sign of the actual order. For 2 <= 3 the
    // order is negative and "<=" contains "<", giving 1; for 3 <> 3 the sign is "=", which "<>"
    // lacks, giving 0.
    return op.contains(ordem < 0 ? '<' : ordem > 0 ? '>' : '=') ? 1 : 0;
}

}  // namespace

TMoeda Parcela(const TDado& dado) {
    if (dado.EhData()) throw TErro("Não é possível fazer contas com datas");
    return dado.Numero();
}

TDado Avalia(const TNo& no, TAmbiente& ambiente) {
    const auto filho = [&](int i) { return Avalia(no.Filhos[i], ambiente); };
    switch (no.Tipo) {
        case Constante: return no.Constante;
        case Nome: return ambiente.Nome(no);
        case Operador: return Opera(no.Texto, filho(0), filho(1));
        // Only the chosen branch is evaluated, so a fault in the other one does not surface.
        case Se: return filho(filho(0).Verdadeiro() ? 1 : 2);
        case Soma:
        case Conta: return ambiente.Total(no);
        case Formato: return filho(0).Formatado(no.Texto);
        case Juncao: break;
    }
    QString texto;
    for (const TNo& parte : no.Filhos) texto += Avalia(parte, ambiente).Texto();
    return texto;
}

TExpressao TExpressao::Formula(const QString& formula) {
    return TExpressao(TAnalisador(formula, 0).Inteira());
}

TExpressao TExpressao::Texto(const QString& texto) {
    // An empty text leaves this without children, which evaluates to an empty text.
    TNo juncao{.Tipo = Juncao};
    QString literal;
    const auto fechaLiteral = [&] {
        if (!literal.isEmpty()) juncao.Filhos.push_back({.Constante = std::exchange(literal, {})});
    };
    for (qsizetype i = 0; i < texto.size();) {
        if (texto[i] != '[') {
            literal += texto[i++];
        } else if (QStringView(texto).sliced(i).startsWith(u"[[")) {
            literal += '[';
            i += 2;
        } else {
            fechaLiteral();
            // EntreColchetes moves `i` past the closing bracket: in "A [x] b" it goes from 2 to 5,
            // and " b" becomes the next literal.
            juncao.Filhos.push_back(TAnalisador(texto, i + 1).EntreColchetes(i));
        }
    }
    fechaLiteral();
    // A lone formula stays a number or a date.
    return TExpressao(std::move(juncao.Filhos.size() == 1 ? juncao.Filhos.front() : juncao));
}

std::vector<TOrdem> TExpressao::Ordem(const QString& lista) {
    std::vector<TOrdem> ordem;
    for (auto& [no, decrescente] : TAnalisador(lista, 0).Lista())
        ordem.push_back({TExpressao(std::move(no)), decrescente});
    return ordem;
}

TExpressao TExpressao::Constante(TDado dado) {
    return TExpressao(TNo{.Constante = std::move(dado)});
}

// The name is not parsed, so it may hold blanks or points that a formula would split.
TExpressao TExpressao::Campo(const QString& nome) {
    return TExpressao(TNo{.Tipo = Nome, .Texto = nome});
}

TExpressao TExpressao::ComFormato(const QString& mascara) const {
    // With a mask the expression must not be empty, since Raiz dereferences its root.
    if (mascara.isEmpty()) return *this;
    return TExpressao(TNo{.Tipo = Formato, .Texto = mascara, .Filhos = {Raiz()}});
}

}  // namespace torvic
