/*
 * Supplies the code tables of Itaú, which link the program's occurrences to the numbers used in
 * the files. One table serves remittances, and each of its rows gives an occurrence its numbers.
 * Return codes are split into a table common to both layouts and one each for CNAB 400 and CNAB
 * 240, and each row ties a number to an occurrence and a description. DefineCodigos places all of
 * them in the members that the bank class works from. The tables are constants of the program and
 * hold no state, so every object of the class can share them.
 */
#include "boleto/banks/itau/itau.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6>({
    {toRemessaAlterarUsoEmpresa, 7, 1, 7},
    {toRemessaAlterarSeuNumero, 8, 1, 8},
    {toRemessaProtestar, 9, 1, 9},
    {toRemessaCancelarInstrucaoProtesto, 1, 10, 10},
    {toRemessaProtestoFinsFalimentares, 11, 1, 11},
    {toRemessaCancelarInstrucaoProtestoBaixa, 1, 1, 18},
    {toRemessaExcluirSacadorAvalista, 1, 1, 30},
    {toRemessaOutrasAlteracoes, 31, 1, 31},
    {toRemessaBaixaPorPagtoDiretoCedente, 34, 1, 34},
    {toRemessaCancelarInstrucao, 35, 1, 35},
    {toRemessaAlterarVencimentoSustarProtesto, 1, 1, 37},
    {toRemessaCedenteDiscordaSacado, 38, 1, 38},
    {toRemessaCedenteSolicitaDispensaJuros, 47, 1, 47},
    {toRemessaSustarProtesto, 18, 18},
    {toRemessaNaoProtestar, 10, 1},
    {toRemessaAlterarVencSustarProtesto, 37, 1},
});

// The codes 2, 3, 11, 12, 13 and 14 are named in the angle brackets and have no row below, so look
// there as well before adding a number. Each description starts with its own code in two digits,
// as 4 does with "04-", and a new row should keep to that. The rows are not fully sorted, since 76
// stands before 74 and 75, so nothing may search them as if they were. Some numbers, such as 22
// and 31, have no row in any of the return tables.
constexpr auto Comuns = RetornosCom<2, 3, 11, 12, 13, 14>({
    {4, toRetornoAlteracaoDadosNovaEntrada, "04-Alteração de Dados - Nova Entrada ou Alteração/Exclusão de Dados Acatada"},
    {5, toRetornoAlteracaoDadosBaixa, "05-Alteração de Dados - Baixa"},
    {6, toRetornoLiquidado, "06-Liquidação Normal"},
    {8, toRetornoLiquidadoEmCartorio, "08-Liquidação em Cartório"},
    {9, toRetornoBaixaSimples, "09-Baixa Simples"},
    {10, toRetornoBaixaPorTerSidoLiquidado, "10-Baixa por ter sido Liquidado"},
    {15, toRetornoBaixaRejeitada, "15-Baixas Rejeitadas"},
    {16, toRetornoInstrucaoRejeitada, "16-Instruções Rejeitadas"},
    {17, toRetornoAlteracaoDadosRejeitados, "17-Alteração/Exclusão de Dados Rejeitados"},
    {18, toRetornoCobrancaContratual, "18-Cobrança Contratual - Instruções/Alterações Rejeitadas/Pendentes"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirma Recebimento de Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirma Recebimento de Instrução de Sustação de Protesto/Tarifa"},
    {21, toRetornoRecebimentoInstrucaoNaoProtestar, "21-Confirma Recebimento de Instrução de não Protestar"},
    {23, toRetornoEncaminhadoACartorio, "23-Título Enviado A Cartório/Tarifa"},
    {24, toRetornoInstrucaoProtestoRejeitadaSustadaOuPendente, "24-Instrução de Protesto Rejeitada / Sustada / Pendente"},
    {25, toRetornoAlegacaoDoSacado, "25-Alegações do Pagador"},
    {26, toRetornoTarifaAvisoCobranca, "26-Tarifa de Aviso de Cobrança"},
    {27, toRetornoTarifaExtratoPosicao, "27-Tarifa de Extrato Posição"},
    {28, toRetornoTarifaDeRelacaoDasLiquidacoes, "28-Tarifa de Relação das Liquidações"},
    {29, toRetornoTarifaDeManutencaoDeTitulosVencidos, "29-Tarifa de Manutenção de Títulos Vencidos"},
    {30, toRetornoDebitoTarifas, "30-Débito Mensal de Tarifas"},
    {32, toRetornoBaixaPorProtesto, "32-Baixa por ter sido Protestado"},
    {33, toRetornoCustasProtesto, "33-Custas de Protesto"},
    {34, toRetornoCustasSustacao, "34-Custas de Sustação"},
    {35, toRetornoCustasCartorioDistribuidor, "35-Custas de Cartório Distribuidor"},
    {36, toRetornoCustasEdital, "36-Custas de Edital"},
    {37, toRetornoTarifaEmissaoBoletoEnvioDuplicata, "37-Tarifa de Emissão de Boleto/Tarifa de Envio de Duplicata"},
    {38, toRetornoTarifaInstrucao, "38-Tarifa de Instrução"},
    {39, toRetornoTarifaOcorrencias, "39-Tarifa de Ocorrências"},
    {40, toRetornoTarifaMensalEmissaoBoletoEnvioDuplicata, "40-Tarifa Mensal de Emissão de Boleto/Tarifa Mensal de Envio De Duplicata"},
    {41, toRetornoDebitoMensalTarifasExtradoPosicao, "41-Débito Mensal de Tarifas - Extrato de Posição"},
    {42, toRetornoDebitoMensalTarifasOutrasInstrucoes, "42-Débito Mensal de Tarifas - Outras Instruções"},
    {43, toRetornoDebitoMensalTarifasManutencaoTitulosVencidos, "43-Débito Mensal de Tarifas - Manutenção de Títulos Vencidos"},
    {44, toRetornoDebitoMensalTarifasOutrasOcorrencias, "44-Débito Mensal de Tarifas - Outras Ocorrências"},
    {45, toRetornoDebitoMensalTarifasProtestos, "45-Débito Mensal de Tarifas - Protesto"},
    {46, toRetornoDebitoMensalTarifasSustacaoProtestos, "46-Débito Mensal de Tarifas - Sustação de Protesto"},
    {47, toRetornoBaixaTransferenciaParaDesconto, "47-Baixa com Transferência para Desconto"},
    {48, toRetornoCustasSustacaoJudicial, "48-Custas de Sustação Judicial"},
    {51, toRetornoTarifaMensalRefEntradasBancosCorrespCarteira, "51-Tarifa Mensal Referente a Entradas Bancos Correspondentes na Carteira"},
    {52, toRetornoTarifaMensalBaixasCarteira, "52-Tarifa Mensal Baixas na Carteira"},
    {53, toRetornoTarifaMensalBaixasBancosCorrespCarteira, "53-Tarifa Mensal Baixas em Bancos Correspondentes na Carteira"},
    {54, toRetornoTarifaMensalLiquidacoesCarteira, "54-Tarifa Mensal de Liquidações na Carteira"},
    {55, toRetornoTarifaMensalLiquidacoesBancosCorrespCarteira, "55-Tarifa Mensal de Liquidações em Bancos Correspondentes na Carteira"},
    {56, toRetornoCustasIrregularidade, "56-Custas de Irregularidade"},
    {57, toRetornoInstrucaoCancelada, "57-Instrução Cancelada"},
    {60, toRetornoEntradaRejeitadaCarne, "60-Entrada Rejeitada Carnê"},
    {61, toRetornoTarifaEmissaoAvisoMovimentacaoTitulos, "61-Tarifa Emissão Aviso de Movimentação de Títulos"},
    {62, toRetornoDebitoMensalTarifaAvisoMovimentacaoTitulos, "62-Débito Mensal de Tarifa - Aviso de Movimentação de Títulos"},
    {63, toRetornoTituloSustadoJudicialmente, "63-Título Sustado Judicialmente"},
    {65, toRetornoChequePendenteCompensacao, "65-Pagamento com Cheque – Aguardando Compensação"},
    {69, toRetornoChequeDevolvido, "69-Cheque Devolvido"},
    {76, toRetornoChequeCompensado, "76-Cheque Compensado"},
    {74, toRetornoInstrucaoNegativacaoExpressaRejeitada, "74-Instrução de Negativação Expressa Rejeitada"},
    {75, toRetornoConfRecebimentoInstEntradaNegativacaoExpressa, "75-Confirmação de Recebimento de Instrução de Entrada em Negativação Expressa"},
    {77, toRetornoConfRecebimentoInstExclusaoEntradaNegativacaoExpressa, "77-Confirmação de Recebimento de Instrução de Exclusão de Entrada em Negativação Expressa"},
    {78, toRetornoConfRecebimentoInstCancelamentoNegativacaoExpressa, "78-Confirmação de Recebimento de Instrução de Cancelamento de Negativação Expressa"},
    {79, toRetornoNegativacaoExpressaInformacional, "79-Negativação Expressa Informacional"},
    {80, toRetornoConfEntradaNegativacaoExpressaTarifa, "80-Confirmação de Entrada em Negativação Expressa – Tarifa"},
    {82, toRetornoConfCancelamentoNegativacaoExpressaTarifa, "82-Confirmação do Cancelamento de Negativação Expressa – Tarifa"},
    {83, toRetornoConfExclusaoEntradaNegativacaoExpressaPorLiquidacaoTarifa, "83-Confirmação de Exclusão de Entrada em Negativação Expressa Por Liquidação – Tarifa"},
    {85, toRetornoTarifaPorBoletoAte03EnvioCobrancaAtivaEletronica, "85-Tarifa Por Boleto (Até 03 Envios) Cobrança Ativa Eletrônica"},
    {86, toRetornoTarifaEmailCobrancaAtivaEletronica, "86-Tarifa Email Cobrança Ativa Eletrônica"},
    {87, toRetornoTarifaSMSCobrancaAtivaEletronica, "87-Tarifa SMS Cobrança Ativa Eletrônica"},
    {88, toRetornoTarifaMensalPorBoletoAte03EnvioCobrancaAtivaEletronica, "88-Tarifa Mensal Por Boleto (Até 03 Envios) Cobrança Ativa Eletrônica"},
    {89, toRetornoTarifaMensalEmailCobrancaAtivaEletronica, "89-Tarifa Mensal Email Cobrança Ativa Eletrônica"},
    {90, toRetornoTarifaMensalSMSCobrancaAtivaEletronica, "90-Tarifa Mensal SMS Cobrança Ativa Eletrônica"},
    {91, toRetornoTarifaMensalExclusaoEntradaNegativacaoExpressa, "91-Tarifa Mensal de Exclusão de Entrada de Negativação Expressa"},
    {92, toRetornoTarifaMensalCancelamentoNegativacaoExpressa, "92-Tarifa Mensal de Cancelamento de Negativação Expressa"},
    {93, toRetornoTarifaMensalExclusaoNegativacaoExpressaPorLiquidacao, "93-Tarifa Mensal de Exclusão de Negativação Expressa Por Liquidação"},
});

// These numbers fill gaps in Comuns and hold for CNAB 400 alone. Code 7, for example, gives
// toRetornoLiquidadoParcialmente here, but has no row in Comuns or Cnab240. Moving a row to Comuns
// would make its number known in both layouts. Codes 64, 71 and 73 each have an occurrence of
// their own, so code that looks for a plain confirmed entry has to name them too if it means to
// include them.
constexpr TCodigoRetorno Cnab400[] = {
    {7, toRetornoLiquidadoParcialmente, "07-Liquidação Parcial – Cobrança Inteligente"},
    {59, toRetornoBaixaCreditoCCAtravesSispag, "59-Baixa Por Crédito em C/C Através do Sispag"},
    {64, toRetornoEntradaConfirmadaRateioCredito, "64-Entrada Confirmada com Rateio de Crédito"},
    {71, toRetornoEntradaRegistradaAguardandoAvaliacao, "71-Entrada Registrada Aguardando Avaliação"},
    {72, toRetornoBaixaCreditoCCAtravesSispagSemTituloCorresp, "72-Baixa Por Crédito em C/C Através do Sispag Sem Título Correspondente"},
    {73, toRetornoConfirmacaoEntradaCobrancaSimples, "73-Confirmação de Entrada na Cobrança Simples – Entrada não Aceita na Cobrança Contratual"},
};

// Code 94 is the one number with a row for CNAB 240 alone. It stays out of Comuns so that a CNAB
// 400 file does not take on its meaning.
constexpr TCodigoRetorno Cnab240[] = {
    {94, toRetornoConfirmaRecebimentoInstrucaoNaoNegativar, "94-Confirma Recebimento de Instrução de não Negativar"},
};
// clang-format on

}  // namespace

// The occurrence given to a return code matters beyond its description. In CNAB 400,
// GuardaMotivosDaLinha looks for the occurrences of codes 24, 25 and 57 and reads one reason of
// four digits for them, so giving one of these rows another occurrence would also change the
// columns its reasons come from.
void TBancoItau::DefineCodigos() {
    // The numbers in this table also matter to the layout: MontaSegmentosCnab240 compares the
    // remittance code with 1, 31 and 49 to decide on segment R, so a changed number can add or
    // drop a segment.
    codigosRemessa_ = Instrucoes;
    // The tables for CNAB 400 and CNAB 240 have rows of the same type, and naming the members
    // keeps them from being swapped unnoticed. The 59 in Repetem is also the number of a row in
    // Cnab400, so look at both when that code changes.
    codigosRetorno_ = {.Comuns = Comuns, .Cnab400 = Cnab400, .Cnab240 = Cnab240, .Repetem = "59"};
}

}  // namespace torvic::boleto
