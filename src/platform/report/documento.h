#pragma once

// Prepared pages: what a report becomes once it is laid out, and what every preview, print and export starts from.
// All lengths are millimetres from the top left corner of the paper.

#include <QColor>
#include <QImage>
#include <QPolygonF>
#include <QRectF>
#include <QString>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <variant>
#include <vector>

#include "base/data.h"

namespace torvic {

inline constexpr double MmPorPolegada = 25.4;
inline constexpr QSizeF PapelA4{210, 297};

/// Millimetres of a length given in screen pixels (1/96 inch).
constexpr double Px(double pixels) {
    return pixels * MmPorPolegada / 96;
}

/// Points of a font height given in screen pixels.
constexpr float PontosDePx(float pixels) {
    return pixels * 0.75F;
}

/// The name of a font family, kept as a number since a long report holds a million fonts.
class TFamilia {
public:
    /// The program's own.
    TFamilia() = default;
    explicit TFamilia(const QString& nome);

    /// Empty for the program's own.
    QString Nome() const;
    int Numero() const { return numero_; }
    bool operator==(const TFamilia&) const = default;

private:
    int numero_ = 0;
};

struct TFonte {
    float Pontos = 8;
    bool Negrito = false;
    bool Italico = false;
    bool Sublinhado = false;
    bool Fixa = false;  ///< fixed pitch
    QRgb Cor = 0xff000000;
    TFamilia Familia{};

    bool operator==(const TFonte&) const = default;
};

enum class TAlinhamento : std::uint8_t { Esquerda, Centro, Direita };

/// What a text stands for, so that a spreadsheet gets numbers as numbers and dates as dates.
using TValorCelula = std::variant<std::monostate, double, TData>;

/// Lines that already fit their box. '\n' is a break of the text's own, `QuebraSuave` one made by wrapping.
struct TOpTexto {
    static constexpr QChar QuebraSuave{QChar::LineSeparator};
    static constexpr QChar Reticencias{u'…'};

    QRectF Caixa;  ///< as high as the lines; for a turned text, before it is turned
    QString Texto;
    TValorCelula Valor;
    TFonte Fonte;
    int Corte = -1;  ///< when not negative, only this many characters fit; "…" stands for the rest of a line
    TAlinhamento Alinhamento = TAlinhamento::Esquerda;
    bool Girado = false;  ///< turned a quarter anticlockwise about the box's top left corner

    /// The lines as they are painted.
    QStringList Linhas() const;
};

struct TTraco {
    float Espessura = 0.2F;
    Qt::PenStyle Estilo = Qt::SolidLine;
    QRgb Cor = 0xff000000;

    bool operator==(const TTraco&) const = default;
};

inline constexpr TTraco SemTraco{.Estilo = Qt::NoPen};

struct TOpLinha {
    QLineF Linha;
    TTraco Traco;
};

struct TOpRetangulo {
    QRectF Caixa;
    TTraco Traco;
    QRgb Fundo = 0;  ///< transparent by default
};

/// A filled shape, or without `Fundo` an open line.
struct TOpPoligono {
    QPolygonF Pontos;
    TTraco Traco;
    QRgb Fundo = 0;
};

struct TOpImagem {
    QRectF Caixa;
    QImage Imagem;
};

/// A barcode or a QR code: a grid of equal modules that fills the box, painted as vectors.
struct TOpModulos {
    QRectF Caixa;
    int Colunas = 0;
    QByteArray Escuros;  ///< row after row, one byte a module

    /// The dark runs of each row.
    QList<QRectF> Barras() const;
};

using TOperacao = std::variant<TOpTexto, TOpLinha, TOpRetangulo, TOpPoligono, TOpImagem, TOpModulos>;

struct TPagina {
    std::vector<TOperacao> Operacoes;
    /// The operations before `InicioCorpo` and the last `TamanhoRodape` are the page's header and footer.
    std::size_t InicioCorpo = 0;
    std::size_t TamanhoRodape = 0;
};

/// Refers to neither the layout nor the data, so it outlives both.
struct TDocumento {
    QString Titulo;
    QSizeF Papel = PapelA4;
    std::vector<TPagina> Paginas;

    int TotalPaginas() const { return static_cast<int>(Paginas.size()); }
};

/// Pages counted from 1, both ends included. The default is every page.
struct TIntervalo {
    int De = 1;
    int Ate = std::numeric_limits<int>::max();

    /// Cut to the pages that `documento` has. Throws when none is left.
    TIntervalo Em(const TDocumento& documento) const;
};

/// Told of long work as it advances. It may throw to give the work up.
using TAoProgredir = std::function<void(int feito, int total)>;

}  // namespace torvic
