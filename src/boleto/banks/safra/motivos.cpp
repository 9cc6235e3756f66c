#include "boleto/banks/safra/safra.h"

namespace torvic::boleto {
namespace {

// clang-format off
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

std::string TBancoSafra::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    if (tipo != toRetornoRegistroRecusado) return {};
    return DescreveMotivo(Rejeicao, motivo, OutrosMotivos(ZerosAEsquerda(motivo, 3)));
}

}  // namespace torvic::boleto
