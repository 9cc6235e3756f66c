/*
 * Supplies remittance and return codes that banks can share, and builds a bank's own table from
 * them at compile time. A bank gives its own rows and lists the common codes it wants; the
 * builders copy its rows first and then look up each listed code in the common table. A code that
 * the bank words differently is left off the list and given as an own row. The reasons behind the
 * return codes are described by a function declared here, and a small inline helper checks
 * document kinds for banks that take only a few.
 */
#pragma once

#include <algorithm>
#include <array>

#include "boleto/codigos.h"
#include "boleto/titulo.h"

/// Code tables that several banks have in common.
namespace torvic::boleto {

// clang-format off
/// Instructions that have one code in both layouts.
inline constexpr TCodigoRemessa InstrucoesInterbancarias[] = {
    {toRemessaBaixar, 2, 2, 2},
    {toRemessaConcederAbatimento, 4, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5, 5},
    {toRemessaAlterarVencimento, 6, 6, 6},
    {toRemessaAlterarNumeroControle, 8, 8, 8},
    {toRemessaProtestar, 9, 9, 9},
    {toRemessaCancelarInstrucaoProtestoBaixa, 10, 10, 10},
    {toRemessaOutrasOcorrencias, 31, 31, 31},
};

/// Return codes as most of the banks that have them word them.
inline constexpr TCodigoRetorno RetornosInterbancarios[] = {
    {2, toRetornoRegistroConfirmado, "02-Entrada Confirmada"},
    {3, toRetornoRegistroRecusado, "03-Entrada Rejeitada"},
    {4, toRetornoTransferenciaCarteiraEntrada, "04-Transferência de Carteira/Entrada"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-Transferência de Carteira/Baixa"},
    {6, toRetornoLiquidado, "06-Liquidação"},
    {7, toRetornoRecebimentoInstrucaoConcederDesconto, "07-Confirmação do Recebimento da Instrução de Desconto"},
    {8, toRetornoRecebimentoInstrucaoCancelarDesconto, "08-Confirmação do Recebimento do Cancelamento do Desconto"},
    {9, toRetornoBaixadoViaArquivo, "09-Baixado Automaticamente via Arquivo"},
    {11, toRetornoTituloEmSer, "11-Em Ser"},
    {12, toRetornoAbatimentoConcedido, "12-Abatimento Concedido"},
    {13, toRetornoAbatimentoCancelado, "13-Abatimento Cancelado"},
    {14, toRetornoVencimentoAlterado, "14-Vencimento Alterado"},
    {15, toRetornoLiquidadoEmCartorio, "15-Liquidação em Cartório"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liquidação após baixa ou Título não registrado"},
    {18, toRetornoAcertoDepositaria, "18-Acerto de Depositária"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação Recebimento Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação Recebimento Instrução Sustação de Protesto"},
    {21, toRetornoAcertoControleParticipante, "21-Acerto do Controle do Participante"},
    {23, toRetornoEncaminhadoACartorio, "23-Entrada do Título em Cartório"},
    {24, toRetornoRetiradoDeCartorio, "24-Retirada de Cartório e Manutenção em Carteira"},
    {25, toRetornoBaixaPorProtesto, "25-Protestado e Baixado"},
    {26, toRetornoInstrucaoRejeitada, "26-Instrução Rejeitada"},
    {27, toRetornoBaixaRejeitada, "27-Baixa Rejeitada"},
    {28, toRetornoDebitoTarifas, "28-Débito de tarifas/custas"},
    {30, toRetornoAlteracaoOutrosDadosRejeitada, "30-Alteração de Outros Dados Rejeitados"},
    {32, toRetornoComandoRecusado, "32-Instrução Rejeitada"},
    {33, toRetornoAcertoDadosRateioCredito, "33-Confirmação da Alteração dos Dados do Rateio de Crédito"},
    {34, toRetornoRetiradoDeCartorio, "34-Retirado de Cartório e Manutenção Carteira"},
    {35, toRetornoDesagendamentoDebitoAutomatico, "35-Desagendamento do débito automático"},
    {51, toRetornoTituloDDAReconhecidoPagador, "51-Título DDA Reconhecido pelo Sacado"},
    {52, toRetornoTituloDDANaoReconhecidoPagador, "52-Título DDA Não Reconhecido pelo Sacado"},
    {53, toRetornoTituloDDARecusadoCIP, "53-Título DDA Recusado pela CIP"},
    {68, toRetornoAcertoDadosRateioCredito, "68-Acerto dos Dados do Rateio de Crédito"},
    {69, toRetornoCancelamentoDadosRateio, "69-Cancelamento dos Dados do Rateio"},
};

// clang-format on

template <typename TLinha, std::size_t Quantas>
consteval TLinha LinhaDoCodigo(const TLinha (&tabela)[Quantas], int codigo, int TLinha::*coluna) {
    // The search goes by whichever integer column the caller points at, which lets one function
    // serve both the remittance and the return tables.
    for (const TLinha& linha : tabela) {
        // The first match wins, so a second row with the same code in a common table would never
        // be picked.
        if (linha.*coluna == codigo) return linha;
    }
    // Being `consteval`, the function can only run during compilation, so reaching this throw
    // stops the build. A mistyped code in a bank's list is caught there and not at run time.
    throw TErro("no such code in the common table");
}

/// A bank's table: its own rows, then those of these codes as `InstrucoesInterbancarias` has them.
template <int... Codigos, std::size_t Proprias>
consteval auto InstrucoesCom(const TCodigoRemessa (&proprias)[Proprias]) {
    // The size is exact, with one place for each own row and one for each listed code:
    // `InstrucoesComuns` has 2 own rows and 7 codes, which makes 9.
    std::array<TCodigoRemessa, Proprias + sizeof...(Codigos)> tabela{};
    // `out` is the place just past the last copied row, where the fold below goes on writing. The
    // comma operator runs from left to right, so the common rows keep the order of the list.
    auto vaga = std::ranges::copy(proprias, tabela.begin()).out;
    ((*vaga++ = LinhaDoCodigo(InstrucoesInterbancarias, Codigos, &TCodigoRemessa::Lido)), ...);
    // Nothing is merged: a code that is both an own row and on the list would stand twice, with
    // the bank's row first. `InstrucoesComuns` leaves 10 off its list because its own rows give
    // that instruction the number 18.
    return tabela;
}

/// The same with `RetornosInterbancarios`.
template <int... Codigos, std::size_t Proprias>
consteval auto RetornosCom(const TCodigoRetorno (&proprias)[Proprias]) {
    // For `RetornosComuns` this is 10 own rows and 18 listed codes, 28 in all. Codes 6, 11, 24 and
    // 33 exist in the common table too, but they are missing from the list because the own rows
    // replace them.
    std::array<TCodigoRetorno, Proprias + sizeof...(Codigos)> tabela{};
    // Own rows are copied as they are, even when two share a code. `RetornosComuns` relies on this
    // for 16, where one row carries the state of the money and the other the description.
    auto vaga = std::ranges::copy(proprias, tabela.begin()).out;
    ((*vaga++ = LinhaDoCodigo(RetornosInterbancarios, Codigos, &TCodigoRetorno::Codigo)), ...);
    // The array is returned by value and becomes a constant of the program, so no lookup in the
    // common table is left for run time.
    return tabela;
}

// clang-format off
/// Of HSBC, Nordeste and Mercantil.
inline constexpr auto InstrucoesComuns = InstrucoesCom<2, 4, 5, 6, 8, 9, 31>({
    {toRemessaCancelarInstrucaoProtestoBaixa, 18, 18, 18},
    {toRemessaCancelarInstrucaoProtesto, 19, 19, 19},
});

/// Of HSBC and Nordeste, which add a few of their own.
inline constexpr auto RetornosComuns = RetornosCom<2, 9, 12, 13, 14, 15, 17, 18, 19, 20, 21, 23, 27, 28, 30, 32, 34, 35>({
    {6, toRetornoLiquidado, "06-Liquidação normal"},
    {10, toRetornoBaixadoInstAgencia, "10-Baixado conforme instruções da Agência"},
    {11, toRetornoTituloEmSer, "11-Em Ser - Arquivo de Títulos pendentes"},
    {.Codigo = 16, .Tipo = toRetornoLiquidado, .Dinheiro = TDinheiro::Pendente},
    {16, toRetornoTituloPagoEmCheque, "16-Titulo Pago em Cheque - Vinculado", SoDescreve},
    {22, toRetornoRecebimentoInstrucaoAlterarDados, "22-Titulo com Pagamento Cancelado", false, TDinheiro::Estornado},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada rejeitada por CEP Irregular"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrências do Sacado"},
    {33, toRetornoRecebimentoInstrucaoAlterarDados},
    {99, toRetornoRegistroRecusado},
});
// clang-format on

/// Where these banks follow the list of reasons that most banks share.
enum class TListaDeMotivos { Nenhuma, Cnab400, Cnab240 };

/// The reasons of Bradesco, HSBC and Nordeste.
std::string DescricaoMotivoComum(TEspecieOcorrencia tipo, int motivo, TListaDeMotivos lista);

/// The few kinds of document that Santander and Safra take in CNAB 240, by abbreviation or by code. Another throws.
inline std::string EspecieRestrita240(const TTitulo& titulo) {
    // Each code appears once, which keeps the reverse lookup below unambiguous.
    constexpr std::string_view especies = "DM=02 DS=04 NP=12 NR=13 RC=17 AP=20 CH=97 ND=98";
    // The title's own text is the fallback, so "DM" becomes "02" while a title that already holds
    // "02" keeps it.
    std::string codigo = Traduz(Aparado(titulo.EspecieDoc), especies, titulo.EspecieDoc);
    // Looking the result up in reverse is what refuses an unlisted kind: "XX" passes through the
    // translation unchanged, belongs to no abbreviation, and throws.
    if (TraduzDeVolta(codigo, especies).empty()) throw TErro("Espécie de documento informada incorretamente!");
    return codigo;
}

}  // namespace torvic::boleto
