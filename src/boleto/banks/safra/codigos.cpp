#include "boleto/banks/safra/safra.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TCodigoRemessa Instrucoes[] = {
    {toRemessaBaixar, 2, 2, 2},
    {toRemessaConcederAbatimento, 4, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5, 5},
    {toRemessaAlterarVencimento, 6, 6, 6},
    {toRemessaAlterarExclusivoCliente, 7, 1, 7},
    {toRemessaAlterarNumeroControle, 8, 8, 8},
    {toRemessaProtestar, 9, 9, 9},
    {toRemessaNaoProtestar, 10, 98, 10},
    {toRemessaNaoCobrarJurosMora, 11, 1, 11},
    {toRemessaCobrarJurosMora, 16, 1, 16},
    {toRemessaAlterarValorTitulo, 31, 1, 31},
    {toRemessaAlterarControleParticipante, 1, 7},
    {toRemessaConcederDesconto, 1, 10},
    {toRemessaCancelarDesconto, 1, 11},
    {toRemessaCancelarInstrucaoProtesto, 1, 18},
    {toRemessaAlterarOutrosDados, 1, 31},
};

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

constexpr TMotivo Rejeicao[] = {
    {"1", "001-MOEDA INVÁLIDA"},
    {"2", "002-MOEDA INVÁLIDA PARA CARTEIRA"},
    {"4", "004-TIPO DE IOF. INVÁLIDO PARA CPBRANÇA DE SEGUROS"},
    {"8", "008-VALOR JUROS AO DIA MAIOR QUE 5% DO VALOR DO TÍTULO"},
    {"11", "011-NOSSO NÚMERO FORA DA FAIXA"},
    {"12", "012-CEP DE CIDADE INEXISTENTE"},
    {"13", "013 - CEP FORA DE FAIXA DA CIDADE"},
    {"28", "028 - NOSSO NÚMERO NÃO NUMÉRICO OU ZERADO"},
    {"29", "029 - NOSSO NÚMERO COM DÍGITO DE CONTROLE ERRADO"},
    {"50", "050 - ABATIMENTO COM VALOR PARA OPERAÇÃO \"01\" (Entrada de Título)"},
    {"57", "057 - CLIENTE BLOQUEADO (quando operação de desconto e cliente sem número; de borderô disponível)"},
    {"63", "063 - Carteira inválida para Cobrança Direta"},
    {"65", "065 - OPERAÇÃO / Título JÁ EXISTENTE"},
    {"74", "074 - TÍTULO FORA DE SEQÜÊNCIA"},
    {"80", "080 - TÍTULO JÁ Baixado"},
    {"88", "088 - TÍTULO RECUSADO COMO GARANTIA (Sacado / Novo / Exclusivo Alçada comitê)"},
    {"96", "096 - VALOR DO TÍTULO INVÁLIDO"},
    {"99", "099 - INCLUSÃO DE TERCEIRA MOEDA INVÁLIDA"},
    {"100", "115 - ESPÉCIE DOC INVÁLIDO PARA MODAL/RAMO DE ATIVIDADE (RESERVADO CTO)"},
    {"1-99"},
};
// clang-format on

}  // namespace

void TBancoSafra::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    codigosRetorno_ = {.Comuns = Comuns};
}

std::string TBancoSafra::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    if (tipo != toRetornoRegistroRecusado) return {};
    return DescreveMotivo(Rejeicao, motivo, OutrosMotivos(ZerosAEsquerda(motivo, 3)));
}

}  // namespace torvic::boleto
