#pragma once

#include <string>
#include <string_view>

/// The usual masks of Brazilian documents. None of these routines fails or checks a digit.
namespace torvic::boleto {

std::string FormataCPF(std::string_view texto);
std::string FormataCNPJ(std::string_view texto);
/// A CPF up to 11 digits, a CNPJ above that; empty without digits. A text that holds letters and is not a CNPJ is
/// returned as it is, since its digits alone would be somebody else's number.
std::string FormataCPFouCNPJ(std::string_view texto);
std::string FormataCAEPF(std::string_view texto);
std::string FormataNumCheque(std::string_view texto);
std::string FormataPIS(std::string_view texto);
/// "01310-100". A code of up to five digits is a prefix and ends in "-000".
std::string FormataCEP(std::string_view texto);
/// For the other editions, which keep it as a number.
std::string FormataCEPNumero(int cep);
std::string FormataSuframa(std::string_view texto);
std::string FormataPlaca(std::string_view texto);
/// "(11)98765-4321". `dddPadrao` is put before a number that has no area code.
std::string FormataTelefone(std::string_view texto, std::string_view dddPadrao = {});
std::string FormataInscricaoEstadual(std::string_view texto, std::string_view uf);
std::string MascaraInscricaoEstadual(std::string_view texto, std::string_view uf);

/// Fills each "*" of the mask from the right; "0" when the text runs out. What is left over of the text is dropped.
std::string AplicaMascara(std::string_view texto, std::string_view mascara);

}  // namespace torvic::boleto
