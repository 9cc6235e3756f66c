/*
 * Keeps one column value in a variant whose first alternative means null, and converts it whenever
 * it is read as another kind. A reader first takes the alternative that already fits; failing
 * that, most conversions go through `Texto` and parse the result, so the text form links otherwise
 * unrelated kinds. `Como` chooses among these readers to bring a value to a column's kind.
 * Equality and `AntesDe` bring numbers of different kinds together through `Real`. Reading never
 * changes the stored value.
 */
#include "platform/sql/valor.h"

#include <cmath>
#include <ostream>

#include "base/cp1252.h"
#include "base/digitos.h"
#include "platform/texto.h"

namespace torvic {

TValor::TValor() = default;
TValor::TValor(TMoeda valor) : conteudo_(valor) {}
TValor::TValor(QString texto) : conteudo_(std::move(texto)) {}
// The literal is read as UTF-8. A null pointer gives an empty text, not a null value.
TValor::TValor(const char* texto) : conteudo_(QString::fromUtf8(texto)) {}
TValor::TValor(QByteArray bytes) : conteudo_(std::move(bytes)) {}
TValor::TValor(THora hora) : conteudo_(hora) {}

// An empty date leaves the variant at its first alternative, which is what `Nulo` tests. An hour
// has no such test: whatever THora comes in is a value.
TValor::TValor(TData data) {
    if (!data.Vazia()) conteudo_ = data;
}

TValor::TValor(TDataHora momento) {
    if (!momento.Vazia()) conteudo_ = momento;
}

TValor::TValor(const TValor&) = default;
TValor::TValor(TValor&&) noexcept = default;
TValor& TValor::operator=(const TValor&) = default;
TValor& TValor::operator=(TValor&&) noexcept = default;
TValor::~TValor() = default;

// Only a text or a blob can be empty without being null; a zero is not empty.
bool TValor::Vazio() const {
    if (const auto* texto = std::get_if<QString>(&conteudo_)) return texto->isEmpty();
    if (const auto* bytes = std::get_if<QByteArray>(&conteudo_)) return bytes->isEmpty();
    return Nulo();
}

bool TValor::EhNumero() const {
    return std::holds_alternative<qint64>(conteudo_) || std::holds_alternative<double>(conteudo_) ||
           std::holds_alternative<TMoeda>(conteudo_);
}

QString TValor::Texto() const {
    // `std::visit` needs a call for every alternative of `TConteudo`, so a new kind needs its
    // overload here. The free functions are written `torvic::Texto` because the member of that
    // name hides them.
    struct {
        QString operator()(std::monostate) { return {}; }
        QString operator()(qint64 numero) { return QString::number(numero); }
        QString operator()(double numero) { return TextoReal(numero); }
        QString operator()(TMoeda valor) { return torvic::Texto(valor); }
        QString operator()(const QString& texto) { return texto; }
        QString operator()(const QByteArray& bytes) { return ParaQt(DeCp1252(bytes.toStdString())); }
        QString operator()(TData data) { return torvic::Texto(data); }
        QString operator()(THora hora) { return torvic::Texto(hora); }
        QString operator()(TDataHora momento) { return torvic::Texto(momento); }
    } comoTexto;
    return std::visit(comoTexto, conteudo_);
}

// Text is tried as a whole number before going through `Real`, because a double holds whole
// numbers exactly only up to 2^53: 9007199254740993 would come back as 9007199254740992.
qint64 TValor::Inteiro() const {
    if (const auto* numero = std::get_if<qint64>(&conteudo_)) return *numero;
    if (const auto* texto = std::get_if<QString>(&conteudo_)) {
        if (const auto numero = LeInteiro(texto->toStdString())) return *numero;
    }
    const double real = Real();
    // `llround` has no defined result beyond the range of qint64, about 9.22e18, so larger values
    // give 0, and so does NaN, which fails the comparison. Halves go away from zero: 2.5 gives 3
    // and -2.5 gives -3.
    return std::abs(real) < 9e18 ? std::llround(real) : 0;
}

double TValor::Real() const {
    if (const auto* numero = std::get_if<double>(&conteudo_)) return *numero;
    if (const auto* numero = std::get_if<qint64>(&conteudo_)) return static_cast<double>(*numero);
    if (const auto* valor = std::get_if<TMoeda>(&conteudo_)) return valor->Real();
    return ParaQt(DecimalDeBrasileiro(Texto().toStdString()).value_or("0")).toDouble();
}

TMoeda TValor::Moeda() const {
    if (const auto* valor = std::get_if<TMoeda>(&conteudo_)) return *valor;
    if (const auto* numero = std::get_if<double>(&conteudo_)) return TMoeda::DeReal(*numero);
    if (const auto* numero = std::get_if<qint64>(&conteudo_)) return *numero;
    return TMoeda::DeBrasileiro(Texto().toStdString()).value_or(0);
}

TData TValor::Data() const {
    return DataHora().Data;
}

THora TValor::Hora() const {
    if (const auto* hora = std::get_if<THora>(&conteudo_)) return *hora;
    if (const auto* texto = std::get_if<QString>(&conteudo_)) {
        // A bare hour is tried first; a text that is not one may still be a full date and time,
        // whose hour is taken below.
        if (const auto hora = THora::DeTexto(texto->toStdString())) return *hora;
    }
    return DataHora().Hora;
}

TDataHora TValor::DataHora() const {
    if (const auto* momento = std::get_if<TDataHora>(&conteudo_)) return *momento;
    if (const auto* data = std::get_if<TData>(&conteudo_)) return {*data, {}};
    const std::string texto = Texto().toStdString();
    // The slash picks the parser: "15/03/2024" is read as Brazilian and "2024-03-15" as ISO.
    return texto.find('/') != texto.npos ? TDataHora::DeBrasileiro(texto) : TDataHora::DeIso(texto);
}

QByteArray TValor::Bytes() const {
    if (const auto* bytes = std::get_if<QByteArray>(&conteudo_)) return *bytes;
    return QByteArray::fromStdString(ParaCp1252(Texto().toStdString()));
}

TValor TValor::Como(TTipoValor tipo) const {
    if (Nulo()) return {};
    // The texts must come before the `Vazio` test: there an empty text stays a text, while below
    // it becomes null.
    if (tipo == TTipoValor::Texto || tipo == TTipoValor::Memo) return Texto();
    if (Vazio()) return {};
    switch (tipo) {
        case TTipoValor::Blob: return Bytes();
        case TTipoValor::Inteiro: return Inteiro();
        // Any number passes unchanged, so a TMoeda is not turned into a double on its way to the
        // column.
        case TTipoValor::Real: return EhNumero() ? *this : TValor(Real());
        case TTipoValor::Data: return Data();
        case TTipoValor::Hora: return Hora();
        default: return DataHora();
    }
}

bool TValor::operator==(const TValor& outro) const {
    // Across kinds only numbers can be equal: 2 equals 2.0, but not the text "2".
    if (conteudo_.index() == outro.conteudo_.index()) return conteudo_ == outro.conteudo_;
    return EhNumero() && outro.EhNumero() && Real() == outro.Real();
}

bool TValor::AntesDe(const TValor& outro) const {
    // Null comes before everything except another null; two nulls must give false both ways, as
    // sorting requires.
    if (Nulo() || outro.Nulo()) return Nulo() && !outro.Nulo();
    if (EhNumero() && outro.EhNumero()) return Real() < outro.Real();
    // Texts are left out because the variant would compare them by character code. They go to the
    // last line, as do pairs of different kinds, such as a date and a text.
    if (conteudo_.index() == outro.conteudo_.index() && !std::holds_alternative<QString>(conteudo_)) {
        return conteudo_ < outro.conteudo_;
    }
    return ParaBusca(Texto()) < ParaBusca(outro.Texto());
}

std::ostream& operator<<(std::ostream& saida, const TValor& valor) {
    return saida << (valor.Nulo() ? "null" : valor.Texto().toStdString());
}

}  // namespace torvic
