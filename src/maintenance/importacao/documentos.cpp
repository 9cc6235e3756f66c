/*
 * Sorts CPF and CNPJ numbers by their length, whatever column they came in, and compares them with
 * three answers: same, different, or undecided when a number is missing or wrong.
 */
#include "maintenance/importacao/documentos.h"

#include "core/conversao/documentos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Many type ISENTO or 111.111.111-11 for "none".
bool SemNumero(const QString& numero) {
    // Expects the number without its mask, for dots would spoil the count. The digit test keeps
    // `front` from an empty text.
    return !TemDigitos(numero) || numero.count(numero.front()) == numero.size();
}

/// Any other is mistyped, or was read from the wrong place of the line.
bool Valido(const QString& numero) {
    if (SemNumero(numero)) return false;
    return numero.size() == 14 ? ValidaCnpj(numero) : Digitos(numero).size() == 11 && ValidaCpf(numero);
}

/// Nothing where one is missing or wrong.
std::optional<bool> MesmoNumero(const QString& um, const QString& outro) {
    // Equal texts are the same number even if mistyped on both sides.
    if (um == outro && !um.isEmpty()) return true;
    return Valido(um) && Valido(outro) ? std::optional(false) : std::nullopt;
}

}  // namespace

QString ComZeros(const QString& texto) {
    const QString numero = texto.trimmed();
    const bool cpf = numero.size() <= 11;
    if (numero.size() < 8 || numero != Digitos(numero)) return texto;
    // "1234567890" has 10 digits, so it is padded to 11 and becomes "01234567890", a valid CPF. If
    // the check digits fail, the text goes back untouched.
    const QString inteiro = numero.rightJustified(cpf ? 11 : 14, '0');
    return (cpf ? ValidaCpf(inteiro) : ValidaCnpj(inteiro)) ? inteiro : texto;
}

TDocumentos::TDocumentos(const QString& cgc, const QString& cpf) {
    for (const QString& texto : {cgc, cpf}) {
        const QString numero = SemPontuacao(texto);
        if (SemNumero(numero)) continue;
        QString& qual = numero.size() == 14 ? cnpj_ : cpf_;
        // A valid number is kept, but a wrong one gives way to a later one of its kind.
        if (!Valido(qual)) qual = numero;
        if (certo_) continue;
        texto_ = texto;
        certo_ = Valido(numero);
    }
}

QString TDocumentos::Texto() const {
    return (SemPontuacao(texto_).size() == 14 ? "CNPJ " : "CPF ") + texto_;
}

std::optional<bool> TDocumentos::Mesmos(const TDocumentos& outros) const {
    const auto firma = MesmoNumero(cnpj_, outros.cnpj_);
    // Tests for an answer, not for a yes: two valid CNPJs that differ settle it, even if the CPFs
    // are equal.
    return firma ? firma : MesmoNumero(cpf_, outros.cpf_);
}

bool TDocumentos::Prevalecem(const QString& numero) const {
    // An empty number is not valid, so a right one here prevails over it.
    return certo_ && ((!numero.isEmpty() && (numero == cnpj_ || numero == cpf_)) || !Valido(numero));
}

}  // namespace torvic
