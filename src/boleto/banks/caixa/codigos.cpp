#include "boleto/banks/caixa/caixa.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9, 10>({
    {toRemessaConcederDesconto, 7, 7, 7},
    {toRemessaCancelarDesconto, 8, 8, 8},
    {toRemessaCancelarInstrucaoProtesto, 11, 11, 11},
    {toRemessaAlterarJurosEMora, 12, 12, 12},
    {toRemessaDispensarJuros, 13, 13, 13},
    {toRemessaAlterarValorPercentualMulta, 14, 14, 14},
    {toRemessaDispensarCobrancaDeMulta, 15, 15, 15},
    {toRemessaAlterarValorDataDeDesconto, 16, 16, 16},
    {toRemessaNaoConcederDesconto, 17, 17, 17},
    {toRemessaAlterarValorDeAbatimento, 18, 18, 18},
    {toRemessaAlterarNomeEnderecoSacado, 31, 31, 31},
    {toRemessaAlterarDadosRateioDeCredito, 33, 33, 33},
    {toRemessaPedidoDeCancelamentoDadosDoRateioDeCredito, 34, 34, 34},
    {toRemessaAlterarDadosPagador, 37, 37, 37},
    {toRemessaAlterarValorTitulo, 47, 47, 47},
    {toRemessaAlterarValorMinimo, 1, 1, 48},
});

constexpr TCodigoRetorno Cnab400[] = {
    {1, toRetornoRegistroConfirmado, "01-Entrada Confirmada"},
    {2, toRetornoBaixaManualConfirmada, "02-Baixa Manual Confirmada"},
    {3, toRetornoAbatimentoConcedido, "03-Abatimento Concedido"},
    {4, toRetornoAbatimentoCancelado, "04-Abatimento Cancelado"},
    {5, toRetornoVencimentoAlterado, "05-Vencimento Alterado"},
    {6, toRetornoAlteracaoUsoCedente, "06-Uso da Empresa Alterado"},
    {7, toRetornoPrazoProtestoAlterado, "07-Prazo de Protesto Alterado"},
    {8, toRetornoPrazoDevolucaoAlterado, "08-Prazo de Devolução Alterado"},
    {9, toRetornoDadosAlterados, "09-Alteração Confirmada"},
    {10, toRetornoAlteracaoReemissaoBloquetoConfirmada, "10-Alteração com Reemissão de Bloqueto Confirmada"},
    {11, toRetornoAlteracaoOpcaoProtestoParaDevolucaoConfirmada, "11-Alteração da Opção de Protesto para Devolução Confirmada"},
    {12, toRetornoAlteracaoOpcaoDevolucaoParaProtestoConfirmada, "12-Alteração da Opção de Devolução para Protesto Confirmada"},
    {20, toRetornoTituloEmSer, "20-Em Ser"},
    {21, toRetornoLiquidado, "21-Liquidação"},
    {22, toRetornoLiquidadoEmCartorio, "22-Liquidação em Cartório"},
    {23, toRetornoBaixadoPorDevolucao, "23-Baixa por Devolução"},
    {25, toRetornoBaixaPorProtesto, "25-Baixa por Protesto"},
    {26, toRetornoEncaminhadoACartorio, "26-Título Enviado para Cartório"},
    {27, toRetornoProtestoSustado, "27-Sustação de Protesto"},
    {28, toRetornoEstornoProtesto, "28-Estorno de Protesto"},
    {29, toRetornoProtestoOuSustacaoEstornado, "29-Estorno de Sustação de Protesto"},
    {30, toRetornoRecebimentoInstrucaoAlterarDados, "30-Alteração de Título"},
    {31, toRetornoTarifaDeManutencaoDeTitulosVencidos, "31-Tarifa sobre Título Vencido"},
    {32, toRetornoOutrasTarifasAlteracao, "32-Outras Tarifas de Alteração"},
    {33, toRetornoEstornoBaixaLiquidacao, "33-Estorno de Baixa / Liquidação"},
    {34, toRetornoDebitoTarifas, "34-Tarifas Diversas"},
    {99, toRetornoRegistroRecusado, "99-Rejeição do Título"},
};

constexpr auto Cnab240 = RetornosCom<2, 3, 4, 5, 6, 7, 8, 19, 26, 51, 52, 53>({
    {1, toRetornoSolicitacaoImpressaoTituloConfirmada, "01-Solicitação de Impressão de Títulos Confirmada"},
    {9, toRetornoBaixado, "09-Baixa"},
    {12, toRetornoRecebimentoInstrucaoConcederAbatimento, "12-Confirmação Recebimento Instrução de Abatimento"},
    {13, toRetornoRecebimentoInstrucaoCancelarAbatimento, "13-Confirmação Recebimento Instrução de Cancelamento Abatimento"},
    {14, toRetornoRecebimentoInstrucaoAlterarVencimento, "14-Confirmação Recebimento Instrução Alteração de Vencimento"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação Recebimento Instrução de Sustação/Cancelamento de Protesto"},
    {23, toRetornoEncaminhadoACartorio, "23-Remessa a Cartório"},
    {24, toRetornoRetiradoDeCartorio, "24-Retirada de Cartório"},
    {25, toRetornoBaixaPorProtesto, "25-Protestado e Baixado (Baixa por ter sido protestado)"},
    {27, toRetornoAlteracaoUsoCedente, "27-Confirmação do Pedido de Alteração de Outros Dados"},
    {28, toRetornoDebitoTarifas, "28-Débito de Tarifas/Custas"},
    {30, toRetornoAlteracaoOutrosDadosRejeitada, "30-Alteração de Dados Rejeitada"},
    {35, toRetornoConfirmacaoInclusaoBancoSacado, "35-Confirmação de Inclusão Banco de Sacado"},
    {36, toRetornoConfirmacaoAlteracaoBancoSacado, "36-Confirmação de Alteração Banco de Sacado"},
    {37, toRetornoConfirmacaoExclusaoBancoSacado, "37-Confirmação de Exclusão Banco de Sacado"},
    {38, toRetornoEmissaoBloquetoBancoSacado, "38-Emissão de Bloquetos de Banco de Sacado"},
    {39, toRetornoManutencaoSacadoRejeitada, "39-Manutenção de Sacado Rejeitada"},
    {40, toRetornoEntradaTituloBancoSacadoRejeitada, "40-Entrada de Título via Banco de Sacado Rejeitada"},
    {41, toRetornoManutencaoBancoSacadoRejeitada, "41-Manutenção de Banco de Sacado Rejeitada"},
    {44, toRetornoBaixaOuLiquidacaoEstornada, "44-Estorno de Baixa / Liquidação"},
    {45, toRetornoRecebimentoInstrucaoAlterarDados, "45-Alteração de Dados"},
    {46, toRetornoLiquidadoOnLine, "46-Liquidação On-line"},
    {47, toRetornoEstornoLiquidacaoOnLine, "47-Estorno de Liquidação On-line"},
    {61, toRetornoConfirmacaoAlteracaoValorNominal, "61-Confirmação de Alteração do Valor Nominal do Título"},
    {62, toRetornoConfirmacaoAlteracaoValorPercentualMinimoMaximo, "62-Confirmação de Alteração do Valor/Percentual Mínimo/Máximo"},
});
// clang-format on

}  // namespace

void TBancoCaixa::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {.Cnab400 = Cnab400,
                       .Cnab240 = Cnab240,
                       .TipoPadrao = toTipoOcorrenciaNenhum,
                       .CodigoPadrao = "",
                       .Repetem = "46"};
}

}  // namespace torvic::boleto
