/*
 * Finds the text for a reason code that came with an occurrence in a Banrisul return. The kind of
 * occurrence chooses the table, since the same code has a meaning in several: 9 is a duplicated
 * number in a rejection, an order of the bank in a write-off and a protest cost among the charges.
 * Codes are kept as text because some have letters, such as AA and A4. An occurrence without a
 * table gets the general text.
 */
#include "boleto/banks/banrisul/banrisul.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Rejeicao[] = {
    {"1", "01-Código do Banco inválido"},
    {"2", "02-Agencia/Conta/Numero de controle - Invalido cobranca partilhada"},
    {"4", "04-Código do movimento nao permitido para a carteira"},
    {"5", "05-Código do movimento inválido"},
    {"8", "08-Nosso Número inválido"},
    {"9", "09-Nosso Número duplicado"},
    {"15", "15-Características da cobrança incompatíveis - Analisar motivos(*)"},
    {"37", "37-Código para protesto inválido - rejeita o título se o campo for diferente de branco,0,1 ou 3"},
    {"42", "42-Código para baixa/devolução ou instrução inválido - verifica se o código é branco,0,1 ou 2"},
    {"43", "43-Prazo para baixa/devolução inválido - se o código é 1 verifica se o campo prazo é numérico"},
    {"10 16-18 20 21 23-30 32-34 38-41 44-50 52-54 57-60 62 63 79 80 86", DaListaComum},
    {"1-2 4-5 8-10 15-18 20-21 23-30 32-34 37-50 52-54 57-60 62-63 79-81 83-84 86"},
};

// AA is a write-off by payment here but the charge for a pre-printed form in the next table, so
// the code says nothing without its occurrence.
constexpr TMotivo Baixa[] = {
    {"9", "Comandado Banco"},
    {"10", "Comandado cliente Arquivo"},
    {"11", "Comandado cliente On-Line"},
    {"12", "Decurso prazo - cliente"},
    {"AA", "Baixa por pagamento"},
};

constexpr TMotivo Tarifas[] = {
    {"1", "Tarifa de extrato de posição"},
    {"2", "Tarifa de manutenção de título vencido"},
    {"3", "Tarifa de sustação e envio para cartório"},
    {"4", "Tarifa de protesto"},
    {"5", "Tarifa de outras instruções"},
    {"6", "Tarifa de outras ocorrências(Registro/Liquidação)"},
    {"7", "Tarifa de envio de duplicata ao sacado"},
    {"8", "Custas de protesto"},
    {"9", "Custas de Sustação de Protesto"},
    {"10", "Custas do cartório distribuidor"},
    {"11", "Reservado"},
    {"AA", "Tarifa de formulário Pré-Impresso"},
};

// Serves a normal settlement and one that comes after a write-off or for an unregistered title. A
// partial settlement is not routed here.
constexpr TMotivo Liquidacao[] = {
    {"1", "Por saldo - Reservado"},
    {"2", "Por conta (parcial)"},
    {"3", "No próprio banco"},
    {"4", "Compensação Eletrônica"},
    {"5", "Compensação Convencional"},
    {"6", "Por meio Eletrônico"},
    {"7", "Reservado"},
    {"8", "Em Cartório"},
};

// Reasons for a title that is still open, mostly about its way through protest. Codes 79 and 80
// also occur among the rejections, with a meaning of their own.
constexpr TMotivo EmSer[] = {
    {"70", "Título não selecionado por erro no CNPJ/CPF ou endereço"},
    {"76", "Banco aguarda cópia autenticada do documento"},
    {"77", "Título selecionado falta seu número"},
    {"78", "Título rejeitado pelo cartório por estar irregular"},
    {"79", "Título não selecionado - praça não atendida"},
    {"80", "Cartório aguarda autorização para protestar por edital"},
    {"90", "Protesto sustado por solicitação do cedente"},
    {"91", "Protesto sustado por alteração no vencimento"},
    {"92", "Aponte cobrado de título sustado"},
    {"93", "Protesto sustado por alteração no prazo do protesto"},
    {"95", "Entidade Pública"},
    {"97", "Título em cartório"},
};

constexpr TMotivo Confirmacao[] = {
    {"A4", "Sacado DDA"},
};
// clang-format on

}  // namespace

std::string TBancoBanrisul::DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const {
    motivo = Aparado(motivo);
    // Each branch below needs this text, either beside its table or as the whole answer, so it is
    // built once before the choice. It takes a number, hence the conversion of a code that may be
    // text.
    const std::string outros = OutrosMotivos(static_cast<int>(ComoInteiro(motivo)));
    switch (tipo) {
        // Three occurrences share the rejection reasons: code 3 of both layouts, and codes 26 and
        // 30 of CNAB 240.
        case toRetornoAlteracaoDadosRejeitados:
        case toRetornoInstrucaoRejeitada:
        case toRetornoRegistroRecusado: return DescreveMotivo(Rejeicao, motivo, outros);
        case toRetornoBaixado: return DescreveMotivo(Baixa, motivo, outros);
        case toRetornoDebitoTarifas: return DescreveMotivo(Tarifas, motivo, outros);
        case toRetornoLiquidado:
        case toRetornoLiquidadoAposBaixaOuNaoRegistro: return DescreveMotivo(Liquidacao, motivo, outros);
        case toRetornoTituloEmSer: return DescreveMotivo(EmSer, motivo, outros);
        case toRetornoRegistroConfirmado: return DescreveMotivo(Confirmacao, motivo, outros);
        default: return outros;
    }
}

}  // namespace torvic::boleto
