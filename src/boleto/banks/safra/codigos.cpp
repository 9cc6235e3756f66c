#include "boleto/banks/safra/safra.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 8, 9>({
    {toRemessaAlterarExclusivoCliente, 7, 1, 7},
    {toRemessaNaoProtestar, 10, 98, 10},
    {toRemessaNaoCobrarJurosMora, 11, 1, 11},
    {toRemessaCobrarJurosMora, 16, 1, 16},
    {toRemessaAlterarValorTitulo, 31, 1, 31},
    {toRemessaAlterarControleParticipante, 1, 7},
    {toRemessaConcederDesconto, 1, 10},
    {toRemessaCancelarDesconto, 1, 11},
    {toRemessaCancelarInstrucaoProtesto, 1, 18},
    {toRemessaAlterarOutrosDados, 1, 31},
});

constexpr TCodigoRetorno Comuns[] = {
    {2, toRetornoRegistroConfirmado, "02-ENTRADA CONFIRMADA"},
    {3, toRetornoRegistroRecusado, "03-ENTRADA REJEITADA"},
    {4, toRetornoTransferenciaCarteiraEntrada, "04-TRANSFERÊNCIA DE CARTEIRA (ENTRADA)"},
    {5, toRetornoTransferenciaCarteiraBaixa, "05-TRANSFERÊNCIA DE CARTEIRA (BAIXA)"},
    {6, toRetornoLiquidado, "06-LIQUIDAÇÃO NORMAL"},
    {7, toRetornoLiquidadoParcialmente, "07-LIQUIDAÇÃO PARCIAL"},
    {9, toRetornoBaixaAutomatica, "09-BAIXADO AUTOMATICAMENTE"},
    {10, toRetornoBaixadoInstAgencia, "10-BAIXADO CONFORME INSTRUÇÕES"},
    {11, toRetornoTituloEmSer, "11-TÍTULOS EM SER (PARA ARQUIVO MENSAL)"},
    {12, toRetornoAbatimentoConcedido, "12-ABATIMENTO CONCEDIDO"},
    {13, toRetornoAbatimentoCancelado, "13-ABATIMENTO CANCELADO"},
    {14, toRetornoVencimentoAlterado, "14-VENCIMENTO ALTERADO"},
    {15, toRetornoLiquidadoEmCartorio, "15-LIQUIDAÇÃO EM CARTÓRIO"},
    {16, toRetornoBaixadoFrancoPagamento, "16-BAIXADO POR ENTREGA FRANCO DE PAGAMENTO"},
    {17, toRetornoEntradaBorderoManual, "17-ENTRADA POR BORDERO MANUAL"},
    {18, toRetornoAlteracaoUsoCedente, "18-ALTERACAO DE USO DO CEDENTE"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-CONFIRMAÇÃO DE INSTRUÇÃO DE PROTESTO"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-CONFIRMAÇÃO DE SUSTAR PROTESTO"},
    {21, toRetornoTransferenciaCedente, "21-TRANSFERÊNCIA DE CEDENTE"},
    {23, toRetornoEncaminhadoACartorio, "23-TÍTULO ENVIADO A CARTÓRIO"},
    {40, toRetornoBaixaPorProtesto, "40-BAIXA DE TÍTULO PROTESTADO"},
    {41, toRetornoLiquidadoAposBaixaOuNaoRegistro, "41-LIQUIDAÇÃO DE TÍTULO BAIXADO"},
    {42, toRetornoRetiradoDeCartorio, "42-TÍTULO RETIRADO DO CARTÓRIO"},
    {43, toRetornoDespesaCartorio, "43-DESPESA DE CARTÓRIO"},
    {44, toRetornoDebitoDiretoAutorizado, "44-ACEITE DO TÍTULO DDA PELO SACADO"},
    {45, toRetornoDebitoDiretoNaoAutorizado, "45-NÃO ACEITE DO TÍTULO DDA PELO SACADO"},
    {51, toRetornoRecebimentoInstrucaoAlterarValorTitulo, "51-VALOR DO TÍTULO ALTERADO"},
    {52, toRetornoAlteracaoDataEmissao, "52-ACERTO DE DATA DE EMISSAO"},
    {53, toRetornoAlteracaoEspecie, "53-ACERTO DE COD ESPECIE DOCTO"},
    {54, toRetornoAlteracaoSeuNumero, "54-ALTERACAO DE SEU NUMERO"},
    {60, toRetornoEqualizacaoVendor, "60-EQUALIZACAO VENDOR"},
    {77, toRetornoRecebimentoInstrucaoAlterarJuros, "77-ALT. INSTR. COBR. - JUROS"},
};
// clang-format on

}  // namespace

void TBancoSafra::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {.Comuns = Comuns};
}

}  // namespace torvic::boleto
