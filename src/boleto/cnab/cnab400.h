#pragma once

#include "boleto/cnab/fontes.h"
#include "boleto/cnab/registro.h"
#include "boleto/cnab/retorno.h"

/// The CNAB 400 records that banks share, or vary.
namespace torvic::boleto::cnab {

// clang-format off
inline constexpr TRegistro Header400 = TRegistro(400, {
    Fixo(1, "01REMESSA01"),
    Fixo(12, 15, "COBRANCA"),
    Numero(27, 20, CodigoCedente),
    Texto(47, 30, NomeCedente),
    Numero(77, 3, NumeroBanco),
    Texto(80, 15, NomeBanco),
    Data(95, ddmmaa, Hoje),
    Brancos(101, 7),
    Texto(108, 3, [](const TRemessa& r) { return r.Banco.IdentificacaoSistema; }).ADireita(),
    Numero(111, 7, NumeroArquivo),
    Brancos(118, 277),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

inline constexpr TRegistro Trailer400(400, {
    Fixo(1, "9"),
    Brancos(2, 393),
    Numero(395, 6, Sequencia),
});

/// The amounts of a return detail, in the columns that nearly all banks use.
inline constexpr TColuna Valores400[] = {
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(215, 13, &TTitulo::ValorIOF),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(280, 13, &TTitulo::ValorOutrosCreditos),
};

/// Its occurrence, document number and dates.
inline constexpr TColuna Ocorrencia400[] = {
    Le(109, 2, GuardaOcorrencia),
    Le(111, ddmmaa, &TTitulo::DataOcorrencia),
    Le(117, 10, &TTitulo::NumeroDocumento),
    Le(147, ddmmaa, &TTitulo::Vencimento),
};
// clang-format on

/// The reasons of a whole detail line: the answer at 295 to a protest instruction, else the five codes from 319.
void GuardaMotivos400(TTitulo& titulo, std::string_view linha);

}  // namespace torvic::boleto::cnab
