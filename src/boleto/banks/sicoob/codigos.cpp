/*
 * Holds Sicoob's instruction codes for remittances and its occurrence codes for returns, and gives
 * them to the base class members when the constructor calls DefineCodigos. One return table is
 * enough, with no separate rows per CNAB layout. Numbers and occurrences are not paired one to
 * one: a number may have two rows, and several numbers may lead to the same occurrence.
 */
#include "boleto/banks/sicoob/sicoob.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9, 10, 31>({
    {toRemessaAlterarNumeroControle, 8, 1, 8},
    {toRemessaDispensarJuros, 11, 13, 11},
    {toRemessaAlterarDadosPagador, 12, 23, 12},
    {toRemessaBaixaPorPagtoDiretoCedente, 34, 1, 34},
    {toRemessaConcederDesconto, 1, 7},
    {toRemessaCancelarDesconto, 1, 8},
    {toRemessaCancelarInstrucaoProtesto, 1, 11},
    {toRemessaAlterarOutrosDados, 31, 31},
    {toRemessaAlterarJurosEMora, 1, 12},
    {toRemessaAlterarValorPercentualMulta, 1, 14},
    {toRemessaDispensarCobrancaDeMulta, 1, 15},
    {toRemessaAlterarPrazoLimiteDeRecebimento, 1, 19},
    {toRemessaDispensarPrazoLimiteDeRecebimento, 1, 20},
});

// Numbers 7, 20, 21 and 98 stand twice: a plain row without text, then one marked SoDescreve. Keep
// at most one unmarked row per number, or the number would no longer point to a single occurrence.
// In the other direction 3 and 99 both mean a refused entry, and 40, 42 and 43 share one
// occurrence. Row 5 is the only one marked as money received; its false fills the SoDescreve
// position so that the next field can be given.
constexpr TCodigoRetorno Comuns[] = {
    {2, toRetornoRegistroConfirmado, "02-CONFIRMAÇÃO ENTRADA TÍTULO"},
    {3, toRetornoRegistroRecusado, "03-COMANDO RECUSADO"},
    {4, toRetornoTransferenciaCarteiraEntrada, "04-TRANSFERENCIA DE CARTEIRA - ENTRADA"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-LIQUIDAÇÃO SEM REGISTRO", false, TDinheiro::Recebido},
    {6, toRetornoLiquidado, "06-LIQUIDAÇÃO NORMAL"},
    {7, toRetornoRecebimentoInstrucaoConcederDesconto},
    {7, toRetornoBaixaTransferenciaParaDesconto, "", SoDescreve},
    {8, toRetornoRecebimentoInstrucaoCancelarDesconto},
    {9, toRetornoBaixaSimples, "09-BAIXA DE TÍTULO"},
    {10, toRetornoBaixaSolicitada, "10-BAIXA SOLICITADA"},
    {11, toRetornoTituloEmSer, "11-TÍTULOS EM SER"},
    {12, toRetornoAbatimentoConcedido, "12-ABATIMENTO CONCEDIDO"},
    {13, toRetornoAbatimentoCancelado, "13-ABATIMENTO CANCELADO"},
    {14, toRetornoVencimentoAlterado, "14-ALTERAÇÃO DE VENCIMENTO"},
    {15, toRetornoLiquidadoEmCartorio, "15-LIQUIDAÇÃO EM CARTÓRIO"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-CONFIRMAÇÃO INSTRUÇÃO PROTESTO"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto},
    {20, toRetornoDebitoEmConta, "20-DÉBITO EM CONTA", SoDescreve},
    {21, toRetornoRecebimentoInstrucaoProtestar},
    {21, toRetornoNomeSacadoAlterado, "21-ALTERAÇÃO DE NOME DO SACADO", SoDescreve},
    {22, toRetornoEnderecoSacadoAlterado, "22-ALTERAÇÃO DE ENDEREÇO SACADO", SoDescreve},
    {23, toRetornoEncaminhadoACartorio, "23-ENCAMINHADO A PROTESTO"},
    {24, toRetornoInstrucaoProtestoRejeitadaSustadaOuPendente, "24-SUSTAR PROTESTO"},
    {25, toRetornoBaixaPorProtesto, "25-BAIXADO E PROTESTADO"},
    {26, toRetornoInstrucaoRejeitada, "26-INSTRUÇÃO REJEITADA"},
    {27, toRetornoDadosAlterados, "27-CONFIRMAÇÃO ALTERAÇÃO DADOS"},
    {28, toRetornoDebitoTarifas, "28-DÉBITO DE TARIFAS/CUSTAS"},
    {30, toRetornoAlteracaoDadosRejeitados, "30-ALTERAÇÃO DADOS REJEITADA"},
    {40, toRetornoRecebimentoInstrucaoAlterarTipoCobranca},
    {42, toRetornoRecebimentoInstrucaoAlterarTipoCobranca},
    {43, toRetornoRecebimentoInstrucaoAlterarTipoCobranca},
    {48, toRetornoConfInstrucaoTransferenciaCarteiraModalidadeCobranca, "48-CONFIRMAÇÃO INSTR. TRANSFERENCIA DE CARTEIRA"},
    {51, toRetornoTarifaMensalRefEntradasBancosCorrespCarteira},
    {52, toRetornoTarifaMensalBaixasCarteira},
    {53, toRetornoTarifaMensalBaixasBancosCorrespCarteira},
    {96, toRetornoDespesasProtesto, "96-DESPESAS DE PROTESTO", SoDescreve},
    {97, toRetornoDespesasSustacaoProtesto, "97-DESPESAS DE SUSTAÇÃO DE PROTESTO", SoDescreve},
    {98, toRetornoProtestado},
    {98, toRetornoDebitoCustasAntecipadas, "98-DESPESAS DE CUSTAS ANTECIPADAS", SoDescreve},
    {99, toRetornoRegistroRecusado},
};
// clang-format on

}  // namespace

// Naming .Comuns leaves the remaining members of codigosRetorno_ at their defaults, so the
// layout-specific tables get nothing from here. The instruction table names 2, 4, 5, 6, 9, 10 and
// 31 as template arguments and spells out the others in rows; 31 is in both, its row being for
// toRemessaAlterarOutrosDados.
void TBancoSicoob::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {.Comuns = Comuns};
}

}  // namespace torvic::boleto
