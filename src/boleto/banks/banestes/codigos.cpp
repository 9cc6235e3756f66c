/*
 * Holds the two tables that translate between the library's instruction and occurrence kinds and
 * this bank's numbers, and installs them in the bank object. Instrucoes gives each outgoing kind a
 * pair of numbers, which often differ: granting a discount is 12 in one and 7 in the other. Comuns
 * turns a returned number into a kind and a text. That kind later decides which list of reasons
 * DescricaoMotivoRejeicao searches, so a wrong kind here also gives wrong reason texts.
 */
#include "boleto/banks/banestes/banestes.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TCodigoRemessa Instrucoes[] = {
    {toRemessaBaixar, 2, 2},
    {toRemessaConcederAbatimento, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5},
    {toRemessaAlterarVencimento, 6, 6},
    {toRemessaConcederDesconto, 12, 7},
    {toRemessaCancelarDesconto, 13, 8},
    {toRemessaProtestar, 9, 9},
    {toRemessaCancelarInstrucaoProtestoBaixa, 20, 10},
    {toRemessaCancelarInstrucaoProtesto, 18, 11},
    {toRemessaNaoCobrarJurosMora, 11, 13},
    {toRemessaAlterarJurosEMora, 17, 12},
    {toRemessaAlterarValorPercentualMulta, 15, 14},
    {toRemessaDispensarCobrancaDeMulta, 16, 15},
    {toRemessaAlterarValorDataDeDesconto, 14, 16},
    {toRemessaAlterarValorDeAbatimento, 19, 18},
    {toRemessaAlterarDadosPagador, 23, 23},
    {toRemessaAlterarDadosSacadorAvalista, 24, 24},
    {toRemessaAlterarSeuNumero, 8, 1},
    {toRemessaAlterarUsoEmpresa, 7, 1},
    {toRemessaNaoProtestar, 10, 1},
    {toRemessaAlterarOutrosDados, 1, 31},
    {toRemessaAlterarNumeroDoTituloDoBeneficiario, 1, 21},
    {toRemessaRecusaAlegacaoDoPagador, 1, 30},
    {toRemessaAlterarDadosRateioDeCredito, 1, 33},
    {toRemessaPedidoDeCancelamentoDadosDoRateioDeCredito, 1, 34},
    {toRemessaPedidoDeDesagendamentoDoDebitoAutomatico, 1, 35},
};

// The numbers in the angle brackets are requested from the shared definitions, and the rows below
// add those this bank words or maps itself. No number is in both places, and a new one should go
// in only one of them. Each text repeats its number as a prefix, so the two must be changed
// together. Through its kind, 28 leads to the Tarifas reasons, 9 and 17 to Liquidacao and 30 to
// Rejeicao.
constexpr auto Comuns = RetornosCom<2, 3, 6, 7, 8, 25, 26, 33, 51, 52, 53>({
    {4, toRetornoTransferenciaCarteiraEntrada, "04-Transferência de Carteira - Entrada"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-Transferencia Carteira - Baixa"},
    {9, toRetornoBaixado, "09-Baixa"},
    {11, toRetornoTituloEmSer, "11-Título em Carteira(Em Ser)"},
    {12, toRetornoAbatimentoConcedido, "12-Confirmação do Recebimento de Instruções de Abatimento"},
    {13, toRetornoAbatimentoCancelado, "13-Confirmação do Recebimento de Instrução de Cancelamento de Abatimento"},
    {14, toRetornoVencimentoAlterado, "14-Confirmação do Recebimento de Instrução de Alteração de Vencimento"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liquidação após Baixa ou Liquidação de Título não Registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação de Recebimento de Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação de Recebimento de Instrução de Sustação/Cancelamento de Protesto"},
    {21, toRetornoSegundaViaInstrumentoProtesto, "21-Solicitação de Segunda Via de Instrumento de Protesto"},
    {22, toRetornoSegundaViaInstrumentoProtestoCartorio, "22-Segunda Via de Instrumento de Protesto Emitida pelo Cartório"},
    {23, toRetornoEncaminhadoACartorio, "23-Remessa a Cartório"},
    {24, toRetornoInstrucaoProtestoRejeitadaSustadaOuPendente, "24-Retirada de Cartório e Manutenção em Carteira"},
    {27, toRetornoDadosAlterados, "27-Confirmação do Pedido de Alteração Outros Dados"},
    {28, toRetornoDebitoTarifas, "28-Débito de Tarifas/Custas"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrência do Sacado"},
    {30, toRetornoAlteracaoDadosRejeitados, "30-Alteração de Outros Dados Rejeitada"},
    {34, toRetornoCancelamentoDadosRateio, "34-Confirmação do Cancelamento dos Dados do Rateio de Crédito"},
    {35, toRetornoDesagendamentoDebitoAutomatico, "35-Confirmação do Cancelamento do Débito Automático Agendado"},
    {40, toRetornoAlteracaoSeuNumero, "40-Confirmação da Alteração do Número do Título Dado pelo Cedente"},
    {42, toRetornoRecebimentoInstrucaoAlterarDados, "42-Confirmação da Alteração dos Dados do Sacado"},
    {43, toRetornoAlterarSacadorAvalista, "43-Confirmação da Alteração dos Dados do Sacador Avalista"},
    {98, toRetornoProtestado, "98-Instrução de Protesto Processada"},
    {99, toRetornoRemessaRejeitada, "99-Remessa Rejeitada"},
});
// clang-format on

}  // namespace

void TBancoBanestes::DefineCodigos() {
    // The numbers in Instrucoes can't be turned back into one kind: the last six rows all have 1
    // as their first number, and three other rows have 1 as their second. The table is only good
    // for going from kind to number.
    codigosRemessa_ = Instrucoes;
    // Only Comuns is named, so the other members of the structure get their default values, and
    // whatever codigosRetorno_ held before is replaced.
    codigosRetorno_ = {.Comuns = Comuns};
}

}  // namespace torvic::boleto
