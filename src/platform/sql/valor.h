#pragma once

#include <QByteArray>
#include <QString>
#include <concepts>
#include <iosfwd>
#include <variant>

#include "base/data.h"
#include "base/moeda.h"

namespace torvic {

/// The kinds of column.
enum class TTipoValor { Texto, Memo, Blob, Inteiro, Real, Data, Hora, DataHora };

/// One value of a column, or null. Reading it as another kind converts it; null, and what does not convert, read as
/// the empty text, zero or no date. Text is Brazilian in both directions.
class TValor {
public:
    using TConteudo =
        std::variant<std::monostate, qint64, double, TMoeda, QString, QByteArray, TData, THora, TDataHora>;

    TValor();
    template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>) TValor(T numero)
        : conteudo_(static_cast<qint64>(numero)) {}
    template <std::floating_point T>
    TValor(T numero) : conteudo_(static_cast<double>(numero)) {}
    TValor(TMoeda valor);
    TValor(QString texto);
    TValor(const char* texto);
    TValor(QByteArray bytes);
    /// No date is null.
    TValor(TData data);
    TValor(THora hora);
    TValor(TDataHora momento);

    TValor(const TValor& outro);
    TValor(TValor&& outro) noexcept;
    TValor& operator=(const TValor& outro);
    TValor& operator=(TValor&& outro) noexcept;
    ~TValor();

    bool Nulo() const { return conteudo_.index() == 0; }
    /// Null, or a text or blob of no length.
    bool Vazio() const;
    bool EhNumero() const;

    /// "1234,5", "15/03/2024"
    QString Texto() const;
    /// Rounded to the nearest.
    qint64 Inteiro() const;
    double Real() const;
    TMoeda Moeda() const;
    TData Data() const;
    THora Hora() const;
    TDataHora DataHora() const;
    /// A text gives its Windows-1252 bytes.
    QByteArray Bytes() const;

    /// As a column of that kind holds it. Null stays null, and an empty text is null in all kinds but the texts.
    TValor Como(TTipoValor tipo) const;
    const TConteudo& Conteudo() const { return conteudo_; }

    /// Numbers compare by value whatever their kind; texts compare exactly. Null equals only null.
    bool operator==(const TValor& outro) const;
    /// The order of a sorted column: null first, texts without regard to case and accents.
    bool AntesDe(const TValor& outro) const;

private:
    TConteudo conteudo_;
};

std::ostream& operator<<(std::ostream& saida, const TValor& valor);

}  // namespace torvic
