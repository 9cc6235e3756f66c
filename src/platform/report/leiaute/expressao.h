#pragma once

#include <QString>
#include <memory>
#include <vector>

#include "platform/report/dados.h"

namespace torvic {

/// One node of a parsed expression.
struct TNo {
    enum class TTipo { Constante, Nome, Operador, Se, Soma, Conta, Formato, Juncao };

    TTipo Tipo = TTipo::Constante;
    TDado Constante{};
    QString Fonte{};  ///< the data named before the point of "Frx01.valor", or as an argument of Soma and Conta
    QString Texto{};  ///< the name, the operator or the mask
    std::vector<TNo> Filhos{};
};

/// Gives an expression its fields, variables and totals.
class TAmbiente {
public:
    virtual ~TAmbiente() = default;
    virtual TDado Nome(const TNo& no) = 0;
    virtual TDado Total(const TNo& no) = 0;
};

TDado Avalia(const TNo& no, TAmbiente& ambiente);

/// The value as a term of a sum or a product. Throws `TErro` for a date.
TMoeda Parcela(const TDado& dado);

struct TOrdem;

/// A value that a report works out as it prints. Parsed when made: a malformed one throws `TErro` at once.
///
///   names        valor, Frx01.valor, TituloPrincipal, Pagina, PaginasTotal, Linha (any letter case)
///   constants    12.5, 'text'
///   arithmetic   + - * /, exact to four decimals; "+" joins when neither side is a number; x / 0 is 0;
///                a date is refused
///   conditions   = <> < <= > >=, e, ou, nao; an empty text and zero are false
///   functions    Se(condition, a, b), Soma(x), Soma(x, Frx02), Conta(), Conta(Frx02)
class TExpressao {
public:
    TExpressao() = default;

    static TExpressao Formula(const QString& formula);
    /// Text with formulas in brackets, each with an optional mask: "Total: [Soma(valor)|#,##0.00]". "[[" is a bracket.
    static TExpressao Texto(const QString& texto);
    /// Formulas between commas, each of which may be followed by "desc".
    static std::vector<TOrdem> Ordem(const QString& lista);
    /// Printed as it stands. Use it for any text that comes from the user.
    static TExpressao Constante(TDado dado);
    /// A field of any name.
    static TExpressao Campo(const QString& nome);

    /// The same value shown through a mask (see `Formatado`).
    TExpressao ComFormato(const QString& mascara) const;

    explicit operator bool() const { return raiz_ != nullptr; }
    const TNo& Raiz() const { return *raiz_; }

private:
    explicit TExpressao(TNo raiz) : raiz_(std::make_shared<const TNo>(std::move(raiz))) {}

    std::shared_ptr<const TNo> raiz_;
};

struct TOrdem {
    TExpressao Chave{};
    bool Decrescente = false;
};

}  // namespace torvic
