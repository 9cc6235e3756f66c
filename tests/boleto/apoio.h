#pragma once

#include <gmock/gmock.h>

#include <initializer_list>
#include <utility>

#include "support/financeiro/retorno_bancario.h"

namespace torvic::boleto {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// The message of the `TErro` that `acao` throws; empty when it throws none.
template <typename TAcao>
std::string Recusa(TAcao acao) {
    try {
        acao();
    } catch (const TErro& erro) {
        return erro.what();
    }
    return {};
}

/// Expects each text, written in UTF-8, at its column of a record.
inline void Confere(std::string_view registro, std::initializer_list<std::pair<int, std::string>> campos) {
    for (const auto& [posicao, texto] : campos) {
        EXPECT_EQ(DeCp1252(Trecho(registro, posicao, Comprimento(texto))), texto)
            << "column " << posicao << " of " << DeCp1252(Primeiros(registro, 20));
    }
}

/// What kind each record is: its first character in CNAB 400; in CNAB 240 its segment letter, or else its type.
inline std::string TiposDe(const TLinhas& linhas) {
    std::string tipos;
    for (const std::string& linha : linhas) tipos += linha[linha.size() != 240 ? 0 : linha[7] == '3' ? 13 : 7];
    return tipos;
}

/// A return with `texto` written over a line, counted from 1.
inline std::string Alterado(std::string retorno, int linha, int posicao, std::string_view texto) {
    const std::size_t passo = retorno.find('\n') + 1;
    return retorno.replace((linha - 1) * passo + posicao - 1, texto.size(), texto);
}

/// Gives a title an amount and a date of its own for each charge, so that one in another's columns shows.
inline TTitulo& ComEncargos(TTitulo& titulo) {
    titulo.SeuNumero = "seu";
    titulo.ValorMoraJuros = 0.11_rs;
    titulo.DataMoraJuros = {2027, 1, 17};
    titulo.MultaEmValor = true;
    titulo.PercentualMulta = 3.75_rs;  // 2,5 % of 150,00
    titulo.TipoDesconto = tdValorFixoAteData;
    titulo.ValorDesconto = 3;
    titulo.DataDesconto = {2027, 1, 5};
    titulo.ValorIOF = 6;
    titulo.ValorAbatimento = 7;
    titulo.SetDataProtesto(titulo.Vencimento + 10);
    titulo.DataBaixa = titulo.Vencimento + 30;
    titulo.Textos->Mensagem = {"um", "dois", "tres"};
    return titulo;
}

/// Reads a return of title 1 that has these texts written over its detail, or segment T, and gives that title.
inline const TTitulo& LeDetalhe(TMotorDeTeste& motor, const char* ocorrencia,
                                std::initializer_list<std::pair<int, std::string>> campos = {}) {
    std::string bytes = MontaRetorno(ContaDeTeste(motor.Banco.TipoCobranca()), motor.LayoutRemessa,
                                     {{.NossoNumero = "1", .Ocorrencia = ocorrencia}});
    for (const auto& [posicao, texto] : campos)
        bytes = Alterado(bytes, motor.LayoutRemessa == c400 ? 2 : 3, posicao, texto);
    motor.LerRetorno(bytes);
    return motor.ListadeBoletos.at(0);
}

/// Why the test account refuses its own return once `texto` is written over a line of it.
inline std::string RecusaDoRetorno(TTipoCobranca banco, TLayoutRemessa layout, int linha, int posicao,
                                   std::string_view texto) {
    const std::string bytes = Alterado(MontaRetorno(ContaDeTeste(banco), layout, {{"1"}}), linha, posicao, texto);
    return Recusa([&] { TMotorDeTeste(banco).LerRetorno(bytes); });
}

inline std::string RecusaDaRemessa(const TMotorDeTeste& motor) {
    return Recusa([&] { motor.Remessa(); });
}

}  // namespace torvic::boleto
