#include "boleto/banks/comum/codigos.h"
#include "boleto/banks/bradesco/bradesco.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TCodigoRemessa Instrucoes[] = {
    {toRemessaBaixar, 2, 2, 2},
    {toRemessaProtestoFinsFalimentares, 3, 1, 3},
    {toRemessaConcederAbatimento, 4, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5, 5},
    {toRemessaAlterarVencimento, 6, 6, 6},
    {toRemessaAlterarControleParticipante, 7, 1, 7},
    {toRemessaAlterarNumeroControle, 8, 1, 8},
    {toRemessaProtestar, 9, 9, 9},
    {toRemessaCancelarInstrucaoProtestoBaixa, 18, 10, 18},
    {toRemessaCancelarInstrucaoProtesto, 19, 11, 19},
    {toRemessaTransfCessaoCreditoIDProd10, 1, 1, 22},
    {toRemessaTransferenciaCarteira, 23, 1, 23},
    {toRemessaDevTransferenciaCarteira, 24, 1, 24},
    {toRemessaOutrasOcorrencias, 31, 1, 31},
    {toRemessaAcertarRateioCredito, 1, 1, 68},
    {toRemessaCancelarRateioCredito, 1, 1, 69},
    {toRemessaAlterarValorTitulo, 20, 1},
    {toRemessaConcederDesconto, 1, 7},
    {toRemessaCancelarDesconto, 1, 8},
    {toRemessaDispensarJuros, 1, 13},
    {toRemessaAlterarNomeEnderecoSacado, 1, 31},
    {toRemessaDispensarCobrancaDeMulta, 1, 15},
    {toRemessaNegativacaoSemProtesto, 1, 45},
    {toRemessaBaixaTituloNegativadoSemProtesto, 1, 46},
};

constexpr TCodigoRetorno Comuns[] = {
    {2, toRetornoRegistroConfirmado, "02-Entrada Confirmada"},
    {3, toRetornoRegistroRecusado, "03-Entrada Rejeitada"},
    {6, toRetornoLiquidado, "06-Liquidação Normal"},
    {9, toRetornoBaixadoViaArquivo, "09-Baixado Automaticamente via Arquivo"},
    {11, toRetornoTituloEmSer, "11-Em Ser - Arquivo de Títulos Pendentes"},
    {12, toRetornoAbatimentoConcedido, "12-Abatimento Concedido"},
    {13, toRetornoAbatimentoCancelado, "13-Abatimento Cancelado"},
    {14, toRetornoVencimentoAlterado, "14-Vencimento Alterado"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liquidação após baixa ou Título não registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação Recebimento Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação Recebimento Instrução Sustação de Protesto"},
    {23, toRetornoEncaminhadoACartorio, "23-Entrada do Título em Cartório"},
    {28, toRetornoDebitoTarifas, "28-Débito de tarifas/custas"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrências do Pagador"},
    {30, toRetornoAlteracaoOutrosDadosRejeitada, "30-Alteração de Outros Dados Rejeitados"},
    {35, toRetornoDesagendamentoDebitoAutomatico, "35-Desagendamento do débito automático"},
    {73, toRetornoConfirmacaoRecebPedidoNegativacao, "73-Confirmação Recebimento Pedido de Negativação"},
};

constexpr TCodigoRetorno Cnab400[] = {
    {10, toRetornoBaixadoInstAgencia, "10-Baixado Conforme Instruções da Agência"},
    {15, toRetornoLiquidadoEmCartorio, "15-Liquidação em Cartório"},
    {16, toRetornoTituloPagoEmCheque, "16-Titulo Pago em Cheque - Vinculado"},
    {18, toRetornoAcertoDepositaria, "18-Acerto de Depositária"},
    {21, toRetornoAcertoControleParticipante, "21-Acerto do Controle do Participante"},
    {22, toRetornoTituloPagamentoCancelado, "22-Titulo com Pagamento Cancelado"},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada Rejeitada por CEP Irregular"},
    {25, toRetornoProtestoImediatoFalencia, "25-Confirmação Recebimento Instrução de Protesto Falimentar"},
    {27, toRetornoBaixaRejeitada, "27-Baixa Rejeitada"},
    {32, toRetornoComandoRecusado, "32-Instrução Rejeitada"},
    {33, toRetornoRecebimentoInstrucaoAlterarDados, "33-Confirmação Pedido Alteração Outros Dados"},
    {34, toRetornoRetiradoDeCartorio, "34-Retirado de Cartório e Manutenção Carteira"},
    {40, toRetornoEstornoPagamento, "40-Estorno de Pagamento"},
    {55, toRetornoTituloSustadoJudicialmente, "55-Sustado Judicial"},
    {68, toRetornoAcertoDadosRateioCredito, "68-Acerto dos Dados do Rateio de Crédito"},
    {69, toRetornoCancelamentoDadosRateio, "69-Cancelamento dos Dados do Rateio"},
    {74, toRetornoConfirmacaoPedidoExclNegativacao, "74-Confirmação Pedido de Exclusão de Negatativação"},
};

constexpr TCodigoRetorno Cnab240[] = {
    {4, toRetornoTransferenciaCarteiraEntrada, "04-Transferência de Carteira/Entrada"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-Transferência de Carteira/Baixa"},
    {7, toRetornoRecebimentoInstrucaoConcederDesconto, "07-Confirmação do Recebimento da Instrução de Desconto"},
    {8, toRetornoRecebimentoInstrucaoCancelarDesconto, "08-Confirmação do Recebimento do Cancelamento do Desconto"},
    {15, toRetornoBaixadoFrancoPagamento, "15-Franco de Pagamento"},
    {24, toRetornoRetiradoDeCartorio, "24-Retirada de Cartório e Manutenção em Carteira"},
    {25, toRetornoBaixaPorProtesto, "25-Protestado e Baixado"},
    {26, toRetornoComandoRecusado, "26-Instrução Rejeitada"},
    {27, toRetornoRecebimentoInstrucaoAlterarDados, "27-Confirmação do Pedido de Alteração de Outros Dados"},
    {33, toRetornoAcertoDadosRateioCredito, "33-Confirmação da Alteração dos Dados do Rateio de Crédito"},
    {34, toRetornoCancelamentoDadosRateio, "34-Confirmação do Cancelamento dos Dados do Rateio de Crédito"},
    {36, toRetornoConfirmacaoEmailSMS, "36-Confirmação de Envio de E-mail/SMS"},
    {37, toRetornoEmailSMSRejeitado, "37-Envio de E-mail/SMS Rejeitado"},
    {38, toRetornoAlterarPrazoLimiteRecebimento, "38-Confirmação de Alteração do Prazo Limite de Recebimento"},
    {39, toRetornoDispensarPrazoLimiteRecebimento, "39-Confirmação de Dispensa de Prazo Limite de Recebimento"},
    {40, toRetornoAlteracaoSeuNumero, "40-Confirmação da Alteração do Número do Título Dado pelo Beneficiario"},
    {41, toRetornoAcertoControleParticipante, "41-Confirmação da Alteração do Número Controle do Participante"},
    {42, toRetornoRecebimentoInstrucaoAlterarNomeSacado, "42-Confirmação da Alteração dos Dados do Pagador"},
    {43, toRetornoAlterarSacadorAvalista, "43-Confirmação da Alteração dos Dados do Sacador/Avalista"},
    {44, toRetornoChequeDevolvido, "44-Título Pago com Cheque Devolvido"},
    {45, toRetornoChequeCompensado, "45-Título Pago com Cheque Compensado"},
    {46, toRetornoRecebimentoInstrucaoSustarProtesto, "46-Instrução para Cancelar Protesto Confirmada"},
    {47, toRetornoProtestoImediatoFalencia, "47-Instrução para Protesto para Fins Falimentares Confirmada"},
    {48, toRemessaTransferenciaCarteira, "48-Confirmação de Instrução de Transferência de Carteira/Modalidade de Cobrança"},
    {49, toRetornoTipoCobrancaAlterado, "49-Alteração de Contrato de Cobrança"},
    {50, toRetornoChequePendenteCompensacao, "50-Título Pago com Cheque Pendente de Liquidação"},
    {51, toRetornoTituloDDAReconhecidoPagador, "51-Título DDA Reconhecido pelo Pagador"},
    {52, toRetornoTituloDDANaoReconhecidoPagador, "52-Título DDA não Reconhecido pelo Pagador"},
    {53, toRetornoTituloDDARecusadoCIP, "53-Título DDA recusado pela CIP"},
    {54, toRetornoBaixaTituloNegativadoSemProtesto, "54-Confirmação da Instrução de Baixa de Título Negativado sem Protesto"},
};
// clang-format on

}  // namespace

void TBancoBradesco::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {Comuns, Cnab400, Cnab240};
}

std::string TBancoBradesco::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    constexpr TMotivo soDesteBanco[] = {{"76"}};
    const std::string comum = DescricaoMotivoComum(tipo, motivo);
    return tipo == toRetornoRegistroConfirmado ? DescreveMotivo(soDesteBanco, motivo, comum) : comum;
}

}  // namespace torvic::boleto
