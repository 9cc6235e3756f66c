#pragma once

#include <QString>

#include <optional>

namespace torvic {

/// Spreadsheets take a CPF or CNPJ for a number, and drop the zeros in front. Any other text stays as it is.
QString ComZeros(const QString& texto);

/// The CNPJ and the CPF of a client or supplier, whichever column each is in: lists that have one column for both bring
/// either into one field.
class TDocumentos {
public:
    TDocumentos() = default;
    TDocumentos(const QString& cgc, const QString& cpf);

    /// Without its mask; empty where there is none.
    const QString& Cnpj() const { return cnpj_; }
    const QString& Cpf() const { return cpf_; }
    /// "CPF 111.444.777-35", as it was typed.
    QString Texto() const;
    /// Whether both are one person's; nothing where they don't tell. A firm is known by its CNPJ, whatever its owner's
    /// CPF.
    std::optional<bool> Mesmos(const TDocumentos& outros) const;
    /// Whether a right one is here, and that number is it or is wrong.
    bool Prevalecem(const QString& numero) const;

private:
    QString cnpj_, cpf_;
    QString texto_;
    /// That text is right, as the first is that can be.
    bool certo_ = false;
};

}  // namespace torvic
