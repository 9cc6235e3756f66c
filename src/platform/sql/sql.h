#pragma once

#include <QStringList>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/sql/valor.h"

namespace torvic {

/// A value that reaches the server as it is, and shows as *** in logs and messages.
struct TSegredo {
    QString Valor;
};

/// The position of the first "?" outside quotes, or the length of the text.
constexpr std::size_t ProximoMarcador(std::string_view modelo) {
    char aspa = 0;
    for (std::size_t i = 0; i < modelo.size(); ++i) {
        const char c = modelo[i];
        if (aspa && c == '\\') {
            ++i;
        } else if (aspa) {
            if (c == aspa) aspa = 0;
        } else if (c == '\'' || c == '"' || c == '`') {
            aspa = c;
        } else if (c == '?') {
            return i;
        }
    }
    return modelo.size();
}

/// A literal of the source code with exactly `Valores` markers, counted by the compiler.
template <std::size_t Valores>
struct TModeloSql {
    consteval TModeloSql(const char* literal) : Texto(literal) {
        std::size_t marcadores = 0;
        for (std::string_view resto = Texto; ProximoMarcador(resto) < resto.size(); ++marcadores) {
            resto.remove_prefix(ProximoMarcador(resto) + 1);
        }
        if (marcadores != Valores) throw "the statement needs one value for each ?";
    }
    std::string_view Texto;
};

/// A statement or a piece of one: the only thing that a connection runs. Outside text gets in only as an escaped value
/// or a checked identifier.
///
///     TSql filtro{"tipo=? and empresa in (?)", "2", empresas};
///     if (cliente) filtro.E({"cliente=?", *cliente});
///     conexao.Consulta({"select * from ? where ?", Identificador(tabela), filtro});
///
/// A "?" takes what TValor takes, a TSegredo, another TSql, an optional (null when empty), or a vector or QStringList
/// (separated by commas; an empty one is null, which "in" never matches).
class TSql {
public:
    TSql() = default;
    template <std::size_t N>
    TSql(const char (&literal)[N]) : texto_(literal) {}
    template <std::size_t N>
    TSql(char (&)[N]) = delete;

    template <typename... T>
    requires(sizeof...(T) > 0) TSql(std::type_identity_t<TModeloSql<sizeof...(T)>> modelo, const T&... valores) {
        std::string_view resto = modelo.Texto;
        ((CopiaAteMarcador(resto), Poe(valores)), ...);
        texto_ += resto;
    }

    /// Takes text as SQL, unchecked. Only for compiled-in catalogues, stored report queries and the SQL console.
    /// Each "?" of the text takes the next of `valores`, when there are any.
    static TSql DeTextoConfiavel(const QString& texto, const std::vector<TSql>& valores = {});
    /// The pieces that are not empty, with the separator between them.
    static TSql Junta(const std::vector<TSql>& pedacos, const TSql& separador);

    TSql& operator+=(const TSql& outro);
    friend TSql operator+(TSql a, const TSql& b) { return a += b; }
    /// Makes "(this) and (condicao)". An empty side is left out.
    TSql& E(const TSql& condicao);
    /// Makes "((this) or (condicao))". An empty side is left out.
    TSql& Ou(const TSql& condicao);

    bool Vazio() const { return texto_.empty(); }
    /// What the server gets, in UTF-8.
    const std::string& Bytes() const { return texto_; }
    /// For logs and messages: secrets show as ***.
    QString Texto() const;
    /// `mensagem` without the secrets of this statement, which a server may quote in an error.
    QString SemSegredos(QString mensagem) const;
    bool operator==(const TSql& outro) const { return texto_ == outro.texto_; }

private:
    struct TTrecho {
        std::size_t Inicio;
        std::size_t Tamanho;
    };

    void CopiaAteMarcador(std::string_view& resto);
    void PoeValor(const TValor& valor);
    void PoeSegredo(const TSegredo& segredo);

    template <typename T>
    void Poe(const T& valor) {
        if constexpr (std::is_same_v<T, TSql>) {
            *this += valor;
        } else if constexpr (std::is_same_v<T, TSegredo>) {
            PoeSegredo(valor);
        } else if constexpr (std::is_convertible_v<const T&, TValor>) {
            PoeValor(valor);
        } else if constexpr (requires { valor.has_value(); }) {
            valor ? Poe(*valor) : PoeValor({});
        } else {
            static_assert(!std::is_convertible_v<T, std::string_view>, "pass text as QString");
            const char* separador = "";
            for (const auto& item : valor) {
                texto_ += std::exchange(separador, ",");
                Poe(item);
            }
            if (!*separador) PoeValor({});
        }
    }

    std::string texto_;
    std::vector<TTrecho> segredos_;
};

/// Letters, digits, "_" and "$", at most 64 of them; parts may be joined by ".".
bool EhIdentificador(const QString& nome);
/// The quoted name of a database, table or column ("recpag.cliente" too). Throws TErro for anything else.
TSql Identificador(const QString& nome);
/// The quoted names, separated by commas.
TSql Identificadores(const QStringList& nomes);

/// Patterns for "like" in which the characters of `texto`, "%" and "_" included, stand for themselves.
QString ComecaCom(const QString& texto);
QString Contem(const QString& texto);

/// A select, held in its parts so that condition and order can change without cutting SQL text.
struct TSelecao {
    QString Tabela;
    /// Empty means every column of `Tabela`.
    TSql Colunas;
    /// What follows the table: "left join cliente on ...".
    TSql Juncao;
    TSql Condicao;
    TSql Grupo;
    TSql Ordem;
    /// 0 means no limit.
    qint64 Limite = 0;

    TSql Sql() const;
};

/// Gives one row when the table has any that meets the condition.
inline TSql SelecaoDeExistencia(const QString& tabela, const TSql& condicao) {
    return TSelecao{.Tabela = tabela, .Colunas = "1", .Condicao = condicao, .Limite = 1}.Sql();
}

std::ostream& operator<<(std::ostream& saida, const TSql& sql);

/// The first table that the statement names after "from", "into" or "update", in lower case. A text in it may
/// mislead this.
QString TabelaDoSql(const TSql& sql);

}  // namespace torvic
