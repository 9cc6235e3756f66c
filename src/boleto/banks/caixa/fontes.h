#pragma once

#include "boleto/banks/caixa/caixa.h"
#include "boleto/cnab/campo.h"
#include "boleto/cnab/retorno.h"

/// What Caixa's two layouts have in common.
namespace torvic::boleto::caixa {

inline constexpr cnab::TFonteTexto CodigoBeneficiario{
    [](const TRemessa& r) { return TBancoCaixa::CodigoBeneficiarioFormatado(r.Motor); }};
inline constexpr cnab::TFonteTexto CodigoModalidade{[](const TTitulo& t) { return TBancoCaixa::CodigoModalidade(t); }};

/// A rejection's one reason, kept without its leading zero.
inline void GuardaRejeicao(TTitulo& titulo, std::string_view motivo) {
    if (!cnab::MotivoVazio(motivo)) cnab::GuardaMotivo(titulo, SemZerosAEsquerda(Aparado(motivo)));
}

}  // namespace torvic::boleto::caixa
