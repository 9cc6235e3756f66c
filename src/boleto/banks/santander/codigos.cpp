/*
 * Ties Santander's numeric file codes to the instructions sent to the bank and the occurrences
 * read from it, with their descriptions. DefineCodigos, which the constructor runs, hands the
 * tables to the inherited members codigosRemessa_ and codigosRetorno_. Return codes are split into
 * a shared table and one for each CNAB layout, because some numbers change meaning with the
 * layout. DescricaoOcorrenciaLida then adjusts the leading number of a description where the two
 * layouts number the same occurrence differently.
 */
#include "boleto/banks/santander/santander.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 8, 9>({
    {toRemessaAlterarControleParticipante, 7, 7, 7},
    {toRemessaConcederDesconto, 1, 10, 10},
    {toRemessaCancelarDesconto, 1, 11, 11},
    {toRemessaCancelarInstrucaoProtesto, 18, 18, 18},
    {toRemessaAlterarOutrosDados, 1, 31, 31},
    {toRemessaNaoProtestar, 98, 98, 98},
});

// A row gives the number, the occurrence and its text. Numbers 6, 11, 12 and 13 are named as
// template arguments and have no row here, so a number belongs in one place or the other.
constexpr auto Comuns = RetornosCom<6, 11, 12, 13>({
    {1, toRetornoTituloNaoExiste, "01-Título Não Existe"},
    {2, toRetornoRegistroConfirmado, "02-Entrada Tít.Confirmada"},
    {3, toRetornoRegistroRecusado, "03-Entrada Tít.Rejeitada"},
    {4, toRetornoTransferenciaCarteiraEntrada, "04-Transf. de Carteira/Entrada"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-Transf. de Carteira/Baixa"},
    {7, toRetornoLiquidadoPorConta, "07-Liquidação por Conta"},
    {8, toRetornoLiquidadoSaldoRestante, "08-Liquidação por Saldo"},
    {9, toRetornoBaixaAutomatica, "09-Baixa Automática"},
    {10, toRetornoBaixadoInstAgencia, "10-Tít.Baix.Conf.Instrução"},
    {14, toRetornoVencimentoAlterado, "14-Prorrogação de Vencimento"},
    {15, toRetornoProtestado, "15-Confirmação de Protesto"},
    {16, toRetornoTituloJaBaixado, "16-Tít.Já Baixado/Liquidado"},
    {21, toRetornoEncaminhadoACartorio, "21-Tít. Enviado a Cartório"},
    {23, toRetornoEntradaEmCartorio, "23-Remessa a Cartório"},
    {27, toRetornoAlteracaoUsoCedente, "27-Confirmação alt.de outros dados"},
    {28, toRetornoDebitoTarifas, "28-Débito de tarifas e custas"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrência do sacado"},
    {30, toRetornoAlteracaoDadosRejeitados, "30-Alteração de dados rejeitada"},
    {32, toRetornoIOFInvalido, "32-Código IOF Inválido"},
    {38, toRetornoRecebimentoInstrucaoNaoProtestar, "38-Recebimento da Instrução Não Protestar"},
});

// 19 and 25 give the same occurrence, as do 20 and 26; the text stands on the later row of each
// pair.
constexpr TCodigoRetorno Cnab400[] = {
    {17, toRetornoLiquidadoEmCartorio, "17-Liquidado em Cartório"},
    {19, toRetornoRecebimentoInstrucaoProtestar},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto},
    {22, toRetornoRetiradoDeCartorio, "22-Tít. Retirado de Cartório"},
    {24, toRetornoCustasCartorio, "24-Custas de Cartório"},
    {25, toRetornoRecebimentoInstrucaoProtestar, "25-Protestar Título"},
    {26, toRetornoRecebimentoInstrucaoSustarProtesto, "26-Sustar Protesto"},
    {51, toRetornoTituloDDAReconhecidoPagador, "51-Título DDA Reconhecido Pelo Sacado"},
    {52, toRetornoTituloDDANaoReconhecidoPagador, "52-Título DDA Não Reconhecido Pelo Sacado"},
    {53, toRetornoTituloDDARecusadoCIP, "53-Título DDA Recusado Pela CIP"},
};

// 17 and 24 mean something else here than in Cnab400, so neither can move to Comuns. The answers
// of electronic payers are 35 to 37 here and 51 to 53 there.
constexpr auto Cnab240 = RetornosCom<25, 26>({
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liq. Após Baixa/Liq.Tít. não Registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Recebimento da Instrução Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Recebimento da Instrução Não Protestar"},
    {22, toRetornoRetiradoDeCartorio},
    {24, toRetornoRetiradoDeCartorio, "24-Retirada de Cartório/Manutenção em Carteira"},
    {35, toRetornoTituloDDAReconhecidoPagador, "35-Título DDA Reconhecido Pelo Sacado"},
    {36, toRetornoTituloDDANaoReconhecidoPagador, "36-Título DDA Não Reconhecido Pelo Sacado"},
    {37, toRetornoTituloDDARecusadoCIP, "37-Título DDA Recusado Pela CIP"},
});
// clang-format on

}  // namespace

// The return tables are matched by position: shared, CNAB 400, CNAB 240. Swapping the last two
// would read 17 as the other layout's occurrence.
void TBancoSantander::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {Comuns, Cnab400, Cnab240};
}

std::string TBancoSantander::DescricaoOcorrenciaLida(TEspecieOcorrencia tipo, std::string_view codigo) const {
    // The bank has two sets of codes for the answers of electronic payers.
    const bool dda = tipo == toRetornoTituloDDAReconhecidoPagador || tipo == toRetornoTituloDDANaoReconhecidoPagador ||
                     tipo == toRetornoTituloDDARecusadoCIP;
    // The text's first two characters give way to the code actually read: with "35", a text
    // starting "51-Título DDA" comes out as "35-Título DDA". This relies on those descriptions
    // beginning with a two-digit number.
    return dda ? DescricaoOcorrencia(tipo).replace(0, 2, codigo) : TLeiauteBanco::DescricaoOcorrenciaLida(tipo, codigo);
}

}  // namespace torvic::boleto
