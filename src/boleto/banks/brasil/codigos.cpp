/*
 * Ties the program's kinds of instruction and occurrence to the numbers the bank uses for them, in
 * three fixed tables that DefineCodigos hands to the bank object. Instrucoes serves the files
 * sent, while Cnab400 and Cnab240 serve the returns, one for each layout. The kind a row gives to
 * a return code matters beyond its text, since DescricaoMotivoRejeicao picks the table of reasons
 * by it. In Instrucoes a number alone does not identify a row: two kinds of protest cancellation
 * both carry 10.
 */
#include "boleto/banks/brasil/brasil.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9>({
    {toRemessaAlterarControleParticipante, 7, 1, 7},
    {toRemessaAlterarNumeroControle, 8, 1, 8},
    {toRemessaCancelarInstrucaoProtestoBaixa, 10, 1, 10},
    {toRemessaDispensarJuros, 11, 31, 11},
    {toRemessaAlterarNomeEnderecoSacado, 12, 12, 12},
    {toRemessaOutrasOcorrencias, 31, 1, 31},
    {toRemessaCancelarDesconto, 32, 8, 32},
    {toRemessaAlterarModalidade, 40, 1, 40},
    {toRemessaCancelarInstrucaoProtesto, 10, 10},
    {toRemessaDispensarCobrancaDeMulta, 36, 1},
    {toRemessaDispensarPrazoLimiteDeRecebimento, 38, 1},
    {toRemessaAlterarPrazoLimiteDeRecebimento, 39, 1},
    {toRemessaConcederDesconto, 1, 7},
});

// Codes 12, 13 and 15 have no row here because they are named as template arguments. The kind
// chosen for a code leads to its reasons in Motivo400: 3 becomes toRetornoComandoRecusado and
// reaches Recusa400, 5 to 8 reach Liquidacao400, and 72 reaches TipoDeCobranca. Code 97 has two
// rows: the first gives the kind without a text, and the second, marked SoDescreve, brings the
// text. Codes 24 and 97 share toRetornoProtestoSustado, so a kind cannot always be turned back
// into one code.
constexpr auto Cnab400 = RetornosCom<12, 13, 15>({
    {2, toRetornoRegistroConfirmado, "02-Confirmação de Entrada de Título"},
    {3, toRetornoComandoRecusado, "03-Comando recusado"},
    {5, toRetornoLiquidadoSemRegistro, "05-Liquidado sem registro"},
    {6, toRetornoLiquidado, "06-Liquidação Normal"},
    {7, toRetornoLiquidadoPorConta, "07-Liquidação por Conta"},
    {8, toRetornoLiquidadoSaldoRestante, "08-Liquidação por Saldo"},
    {9, toRetornoBaixaAutomatica, "09-Baixa de Título"},
    {10, toRetornoBaixaSolicitada, "10-Baixa Solicitada"},
    {11, toRetornoTituloEmSer, "11-Titulos em Ser"},
    {14, toRetornoVencimentoAlterado, "14-Alteração de Vencimento do Titulo"},
    {16, toRetornoConfirmacaoAlteracaoJurosMora, "16-Confirmação de alteração de juros de mora"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação de recebimento de instruções para protesto"},
    {20, toRetornoDebitoEmConta, "20-Débito em Conta"},
    {21, toRetornoNomeSacadoAlterado, "21-Alteração do Nome do Sacado"},
    {22, toRetornoEnderecoSacadoAlterado, "22-Alteração do Endereço do Sacado"},
    {23, toRetornoEntradaEmCartorio, "23-Indicação de encaminhamento a cartório"},
    {24, toRetornoProtestoSustado, "24-Sustar Protesto"},
    {25, toRetornoJurosDispensados, "25-Dispensar Juros"},
    {28, toRetornoManutencaoTituloVencido, "28-Manutenção de titulo vencido"},
    {31, toRetornoDescontoConcedido, "31-Conceder desconto"},
    {32, toRetornoDescontoCancelado, "32-Não conceder desconto"},
    {33, toRetornoDescontoRetificado, "33-Retificar desconto"},
    {34, toRetornoAlterarDataDesconto, "34-Alterar data para desconto"},
    {35, toRetornoRecebimentoInstrucaoAlterarJuros, "35-Cobrar multa"},
    {36, toRetornoRecebimentoInstrucaoDispensarJuros, "36-Dispensar multa"},
    {37, toRetornoDispensarIndexador, "37-Dispensar indexador"},
    {38, toRetornoDispensarPrazoLimiteRecebimento, "38-Dispensar prazo limite para recebimento"},
    {39, toRetornoAlterarPrazoLimiteRecebimento, "39-Alterar prazo limite para recebimento"},
    {44, toRetornoChequeDevolvido, "44-Título pago com cheque devolvido"},
    {46, toRetornoChequePendenteCompensacao, "46-Título pago com cheque, aguardando compensação"},
    {72, toRetornoTipoCobrancaAlterado, "72-Alteração de tipo de cobrança"},
    {85, toRetornoInclusaoDeNegativacao, "85 – Inclusão de Negativação"},
    {86, toRetornoExclusaoDeNegativacao, "86 – Exclusão de Negativação"},
    {96, toRetornoDespesasProtesto, "96-Despesas de Protesto"},
    {97, toRetornoProtestoSustado},
    {97, toRetornoDespesasSustacaoProtesto, "97-Despesas de Sustação de Protesto", SoDescreve},
    {98, toRetornoDebitoCustasAntecipadas, "98-Débito de Custas Antecipadas"},
});

// A plain array, so 12, 13 and 15 are spelled out here. The same number can mean something else in
// the other layout: 5 is a payment without registration in Cnab400 but a transfer of carteira
// here, where that payment is 17. For the reasons, 2 leads to Entrada, 3 to Recusa240, 6 and 17 to
// Liquidacao240 and 28 to Tarifas, while 9 tries Baixa before Liquidacao240.
constexpr TCodigoRetorno Cnab240[] = {
    {2, toRetornoRegistroConfirmado, "02 – Entrada confirmada"},
    {3, toRetornoRegistroRecusado, "03 – Entrada Rejeitada"},
    {4, toRetornoTransferenciaCarteiraEntrada, "04 – Transferência de Carteira/Entrada"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05 – Transferência de Carteira/Baixa"},
    {6, toRetornoLiquidado, "06 – Liquidação"},
    {9, toRetornoBaixaAutomatica, "09 – Baixa"},
    {11, toRetornoTituloEmSer, "11 – Títulos em Carteira (em ser)"},
    {12, toRetornoAbatimentoConcedido, "12 – Confirmação Recebimento Instrução de Abatimento"},
    {13, toRetornoAbatimentoCancelado, "13 – Confirmação Recebimento Instrução de Cancelamento Abatimento"},
    {14, toRetornoVencimentoAlterado, "14 – Confirmação Recebimento Instrução Alteração de Vencimento"},
    {15, toRetornoBaixadoFrancoPagamento, "15 – Franco de Pagamento"},
    {17, toRetornoLiquidadoSemRegistro, "17 – Liquidação Após Baixa ou Liquidação Título Não Registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19 – Confirmação Recebimento Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20 – Confirmação Recebimento Instrução de Sustação/Cancelamento de Protesto"},
    {23, toRetornoEntradaEmCartorio, "23 – Remessa a Cartório"},
    {24, toRetornoRetiradoDeCartorio, "24 – Retirada de Cartório e Manutenção em Carteira"},
    {25, toRetornoBaixaPorProtesto, "25 – Protestado e Baixado"},
    {26, toRetornoInstrucaoRejeitada, "26 – Instrução Rejeitada"},
    {27, toRetornoAlteracaoUsoCedente, "27 – Confirmação do Pedido de Alteração de Outros Dados"},
    {28, toRetornoDebitoTarifas, "28 – Débito de Tarifas/Custas"},
    {29, toRetornoOcorrenciasDoSacado, "29 – Ocorrências do Sacado"},
    {30, toRetornoAlteracaoDadosRejeitados, "30 – Alteração de Dados Rejeitada"},
    {44, toRetornoChequeDevolvido, "44 – Título pago com cheque devolvido"},
    {50, toRetornoChequePendenteCompensacao, "50 – Título pago com cheque pendente de compensação"},
    {85, toRetornoInclusaoDeNegativacao, "85 – Inclusão de Negativação"},
    {86, toRetornoExclusaoDeNegativacao, "86 – Exclusão de Negativação"},
};
// clang-format on

}  // namespace

void TBancoBrasil::DefineCodigos() {
    // The row with 39 gives the code MontaDetalheCnab400 compares with to write a deadline change
    // instead of an ordinary detail, so the number has to change in both places.
    codigosRemessa_ = Instrucoes;
    // Both layouts are set whichever is in use. The tables are constexpr at namespace scope, so
    // they last as long as the program.
    codigosRetorno_ = {.Cnab400 = Cnab400, .Cnab240 = Cnab240};
}

}  // namespace torvic::boleto
