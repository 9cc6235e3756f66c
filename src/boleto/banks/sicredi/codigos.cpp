/*
 * Sets up the tables that translate between the library's kinds of instruction and occurrence and
 * the bank's numeric codes. DefineCodigos hands over one table for shipments and three for
 * returns: the codes that both file formats share, those of CNAB 400 and those of CNAB 240. The
 * codes matter outside these tables too: the record layouts compare the shipment code with 31, 75
 * and 76, so a change here has to be followed there.
 */
#include "boleto/banks/sicredi/sicredi.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9, 31>({
    {toRemessaCancelarInstrucaoProtestoBaixa, 18, 10, 18},
    {toRemessaCancelarInstrucaoProtesto, 19, 11, 19},
    {toRemessaNegativacaoSerasa, 45, 45},
    {toRemessaExcluirNegativacaoSerasa, 75, 75},
    {toRemessaExcluirNegativacaoSerasaEBaixar, 76, 76},
    {toRemessaConcederDesconto, 1, 7},
    {toRemessaCancelarDesconto, 1, 8},
    {toRemessaAlterarJurosEMora, 1, 12},
    {toRemessaDispensarJuros, 1, 13},
    {toRemessaAlterarValorDataDeDesconto, 1, 16},
    {toRemessaNaoConcederDesconto, 1, 17},
});

// Code 9 has two rows. The one for toRetornoBaixado carries SoDescreve, which sets it apart from
// the row for toRetornoBaixadoViaArquivo. A code belongs in this list only if both formats give it
// the same meaning.
constexpr auto Comuns = RetornosCom<2, 3, 6>({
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
});

// These codes can't move to Comuns: 7 is an intention to pay here and the receipt of a discount
// instruction in CNAB 240. Code 10 means the same kind in both lists, but only this row has a
// text.
constexpr auto Cnab400 = RetornosCom<15, 27>({
    {7, toRetornoIntencaoDePagamento, "07-Intenção de pagamento"},
    {10, toRetornoBaixadoInstAgencia, "10-Baixado Conforme Instruções da Cooperativa de Crédito"},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada Rejeitada Por Cep Irregular"},
    {29, toRetornoRejeicaoSacado, "29-Rejeição do Pagador"},
    {32, toRetornoInstrucaoRejeitada, "32-Instrução Rejeitada"},
    {33, toRetornoAlteracaoDadosNovaEntrada, "33-Confirmação de Pedido de Alteração de Outros Dados"},
    {34, toRetornoRetiradoDeCartorio, "34-Retirado de Cartório e Manutenção em Carteira"},
    {35, toRetornoAceiteSacado, "35-Aceite do Pagador"},
});

// An intention to pay, code 7 in CNAB 400, comes as 91 here, while 7 and 8 report on discounts.
// Code 27 has its own row here and is among the template numbers in Cnab400.
constexpr auto Cnab240 = RetornosCom<24, 25, 26>({
    {7, toRetornoRecebimentoInstrucaoConcederDesconto, "07-Confirmação do Recebimento da Instrução de desconto"},
    {8, toRetornoRecebimentoInstrucaoCancelarDesconto, "08-Confirmação do Recebimento do Cancelamento do desconto"},
    {10, toRetornoBaixadoInstAgencia},
    {27, toRetornoAlteracaoUsoCedente, "27-Confirmação do Pedido de Alteração de Outros Dados"},
    {36, toRetornoBaixaRejeitada, "36-Baixa Rejeitada"},
    {51, toRetornoTituloDDAReconhecidoPagador, "51-Título Dda Reconhecido Pelo Pagador"},
    {52, toRetornoTituloDDANaoReconhecidoPagador, "52-Título Dda não Reconhecido Pelo Pagador"},
    {91, toRetornoIntencaoDePagamento, "07-Intenção de pagamento"},
});
// clang-format on

}  // namespace

// The order of the three return tables matters: with the last two exchanged, a code 7 would be
// read with the other format's meaning.
void TBancoSicredi::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {Comuns, Cnab400, Cnab240};
}

}  // namespace torvic::boleto
