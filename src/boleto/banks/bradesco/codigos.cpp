/*
 * Maps Bradesco's occurrence codes, for orders sent and for returns read, to the library's
 * enumerators and texts. The constructor calls DefineCodigos, which installs the tables. Returns
 * use one table for both layouts and one for each of them, and the three must be read together: a
 * code missing from the common table may still be known to a single layout.
 */
#include "boleto/banks/comum/codigos.h"
#include "boleto/banks/bradesco/bradesco.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9>({
    {toRemessaProtestoFinsFalimentares, 3, 1, 3},
    {toRemessaAlterarControleParticipante, 7, 1, 7},
    {toRemessaAlterarNumeroControle, 8, 1, 8},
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
});

// Codes that mean the same in CNAB 400 and CNAB 240. None of them, whether in the template list or
// in a row, is repeated in the two tables below. Keep it so when adding one, or a number would
// have two meanings within one layout.
constexpr auto Comuns = RetornosCom<2, 3, 9, 12, 13, 14, 17, 19, 20, 23, 28, 30, 35>({
    {6, toRetornoLiquidado, "06-Liquidação Normal"},
    {11, toRetornoTituloEmSer, "11-Em Ser - Arquivo de Títulos Pendentes"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrências do Pagador"},
    {73, toRetornoConfirmacaoRecebPedidoNegativacao, "73-Confirmação Recebimento Pedido de Negativação"},
});

// The numbers 15, 24, 25, 27, 33, 34 and 40 occur both here and in the CNAB 240 table, and so
// cannot be common. Code 40, for instance, is a reversed payment here and a changed title number
// there.
constexpr auto Cnab400 = RetornosCom<15, 18, 21, 27, 32, 34, 68, 69>({
    {10, toRetornoBaixadoInstAgencia, "10-Baixado Conforme Instruções da Agência"},
    {16, toRetornoTituloPagoEmCheque, "16-Titulo Pago em Cheque - Vinculado"},
    {22, toRetornoTituloPagamentoCancelado, "22-Titulo com Pagamento Cancelado"},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada Rejeitada por CEP Irregular"},
    {25, toRetornoProtestoImediatoFalencia, "25-Confirmação Recebimento Instrução de Protesto Falimentar"},
    {33, toRetornoRecebimentoInstrucaoAlterarDados, "33-Confirmação Pedido Alteração Outros Dados"},
    {40, toRetornoEstornoPagamento, "40-Estorno de Pagamento"},
    {55, toRetornoTituloSustadoJudicialmente, "55-Sustado Judicial"},
    {74, toRetornoConfirmacaoPedidoExclNegativacao, "74-Confirmação Pedido de Exclusão de Negatativação"},
});

// An enumerator may have another number than in CNAB 400: the protest for bankruptcy is 47 here
// and 25 there, and the order to alter other data is 27 here and 33 there. Going from an
// enumerator back to a code therefore needs the layout. Code 26 yields toRetornoComandoRecusado,
// whereas Banrisul's table gives toRetornoInstrucaoRejeitada for the same number, so code that
// serves several banks must expect both.
constexpr auto Cnab240 = RetornosCom<4, 5, 7, 8, 24, 25, 33>({
    {15, toRetornoBaixadoFrancoPagamento, "15-Franco de Pagamento"},
    {26, toRetornoComandoRecusado, "26-Instrução Rejeitada"},
    {27, toRetornoRecebimentoInstrucaoAlterarDados, "27-Confirmação do Pedido de Alteração de Outros Dados"},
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
});
// clang-format on

}  // namespace

void TBancoBradesco::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    // The tables go by position: common, CNAB 400, CNAB 240. With the last two exchanged, a
    // changed title number, code 40 of CNAB 240, would be reported as a reversed payment.
    codigosRetorno_ = {Comuns, Cnab400, Cnab240};
}

}  // namespace torvic::boleto
