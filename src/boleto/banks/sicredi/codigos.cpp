#include "boleto/banks/sicredi/sicredi.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TCodigoRemessa Instrucoes[] = {
    {toRemessaBaixar, 2, 2, 2},
    {toRemessaConcederAbatimento, 4, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5, 5},
    {toRemessaAlterarVencimento, 6, 6, 6},
    {toRemessaProtestar, 9, 9, 9},
    {toRemessaCancelarInstrucaoProtestoBaixa, 18, 10, 18},
    {toRemessaCancelarInstrucaoProtesto, 19, 11, 19},
    {toRemessaOutrasOcorrencias, 31, 31, 31},
    {toRemessaNegativacaoSerasa, 45, 45},
    {toRemessaExcluirNegativacaoSerasa, 75, 75},
    {toRemessaExcluirNegativacaoSerasaEBaixar, 76, 76},
    {toRemessaConcederDesconto, 1, 7},
    {toRemessaCancelarDesconto, 1, 8},
    {toRemessaAlterarJurosEMora, 1, 12},
    {toRemessaDispensarJuros, 1, 13},
    {toRemessaAlterarValorDataDeDesconto, 1, 16},
    {toRemessaNaoConcederDesconto, 1, 17},
};

constexpr TCodigoRetorno Comuns[] = {
    {2, toRetornoRegistroConfirmado, "02-Entrada Confirmada"},
    {3, toRetornoRegistroRecusado, "03-Entrada Rejeitada"},
    {6, toRetornoLiquidado, "06-Liquidação"},
    {9, toRetornoBaixadoViaArquivo, "09-Baixa"},
    {9, toRetornoBaixado, "09-Baixa", SoDescreve},
    {12, toRetornoRecebimentoInstrucaoConcederAbatimento, "12-Confirmação do Recebimento Instrução de Abatimento"},
    {13, toRetornoRecebimentoInstrucaoCancelarAbatimento, "13-Confirmação do Recebimento Instrução de Cancelamento Abatimento"},
    {14, toRetornoRecebimentoInstrucaoAlterarVencimento, "14-Confirmação do Recebimento Instrução Alteração de Vencimento"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liquidação após Baixa ou Liquidação Título não Registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação do Recebimento Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação do Recebimento Instrução de Sustação/Cancelamento de Protesto"},
    {23, toRetornoEntradaEmCartorio, "23-Entrada de Título em Cartório"},
    {28, toRetornoDebitoTarifas, "28-Débito de Tarifas Custas"},
    {30, toRetornoAlteracaoDadosRejeitados, "30-Alteração Rejeitada"},
    {78, toRetornoConfirmacaoDeRecebimentoDePedidoDeNegativacao, "78-Confirmação de Recebimento de Pedido de Negativação"},
    {79, toRetornoConfirmacaoDeRecebimentoDePedidoDeExclusaoDeNegativacao, "79-Confirmação de Recebimento de Pedido Exclusão de Negativação"},
    {80, toRetornoConfirmacaoDeEntradaDeNegativacao, "80-Confirmação de Entrada de Negativação"},
    {81, toRetornoEntradaDeNegativacaoRejeitada, "81-Entrada de Negativação Rejeitada"},
    {82, toRetornoConfirmacaoDeExclusaoDeNegativacao, "82-Confirmação de Exclusão de Negativação"},
    {83, toRetornoExlusaoDeNegativacaoRejeitada, "83-Exclusão de Negativação Rejeitada"},
    {84, toRetornoExclusaoENegativacaoPorOutrosMotivos, "84-Exclusão de Negativação por Outros Motivos"},
    {85, toRetornoOcorrenciaInformacionalPorOutrosMotivos, "85-Ocorrência Informacional por Outros Motivos"},
};

constexpr TCodigoRetorno Cnab400[] = {
    {7, toRetornoIntencaoDePagamento, "07-Intenção de pagamento"},
    {10, toRetornoBaixadoInstAgencia, "10-Baixado Conforme Instruções da Cooperativa de Crédito"},
    {15, toRetornoLiquidadoEmCartorio, "15-Liquidação em Cartório"},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada Rejeitada Por Cep Irregular"},
    {27, toRetornoBaixaRejeitada, "27-Baixa Rejeitada"},
    {29, toRetornoRejeicaoSacado, "29-Rejeição do Pagador"},
    {32, toRetornoInstrucaoRejeitada, "32-Instrução Rejeitada"},
    {33, toRetornoAlteracaoDadosNovaEntrada, "33-Confirmação de Pedido de Alteração de Outros Dados"},
    {34, toRetornoRetiradoDeCartorio, "34-Retirado de Cartório e Manutenção em Carteira"},
    {35, toRetornoAceiteSacado, "35-Aceite do Pagador"},
};

constexpr TCodigoRetorno Cnab240[] = {
    {7, toRetornoRecebimentoInstrucaoConcederDesconto, "07-Confirmação do Recebimento da Instrução de desconto"},
    {8, toRetornoRecebimentoInstrucaoCancelarDesconto, "08-Confirmação do Recebimento do Cancelamento do desconto"},
    {10, toRetornoBaixadoInstAgencia},
    {24, toRetornoRetiradoDeCartorio, "24-Retirada de Cartório e Manutenção em Carteira"},
    {25, toRetornoBaixaPorProtesto, "25-Protestado e Baixado"},
    {26, toRetornoInstrucaoRejeitada, "26-Instrução Rejeitada"},
    {27, toRetornoAlteracaoUsoCedente, "27-Confirmação do Pedido de Alteração de Outros Dados"},
    {36, toRetornoBaixaRejeitada, "36-Baixa Rejeitada"},
    {51, toRetornoTituloDDAReconhecidoPagador, "51-Título Dda Reconhecido Pelo Pagador"},
    {52, toRetornoTituloDDANaoReconhecidoPagador, "52-Título Dda não Reconhecido Pelo Pagador"},
    {91, toRetornoIntencaoDePagamento, "07-Intenção de pagamento"},
};
// clang-format on

}  // namespace

void TBancoSicredi::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {Comuns, Cnab400, Cnab240};
}

}  // namespace torvic::boleto
