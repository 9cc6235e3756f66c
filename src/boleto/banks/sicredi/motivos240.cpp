/*
 * Turns the reason code of a CNAB 240 return into a text for the user. The same number means
 * different things under different occurrences, so DescricaoMotivo240 first picks the table by the
 * kind of occurrence and then looks the reason up there. A reason that the table lacks gets a
 * general text built from the code itself. The keys drop the leading zero that the texts show.
 */
#include "boleto/banks/sicredi/sicredi.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Rejeicao[] = {
    {"1", "01 - Código do banco inválido"},
    {"2", "02 - Código do registro detalhe inválido"},
    {"3", "03 - Código do segmento inválido"},
    {"7", "07 - Agência/Conta/DV inválido"},
    {"8", "08 - Nosso número inválido"},
    {"9", "09 - Nosso número duplicado"},
    {"19", "19 - Título a cargo de bancos correspondentes com vencimento inferior a XX dias"},
    {"36", "36 - Concessão de abatimento - já existe abatimento aAnterior"},
    {"48", "48 - CEP inválido"},
    {"90", "90 - e-mail devolvido - caixa postal cheia "},
    {"97", "97 - Rejeição da alteração do prazo limite de recebimento (a data deve ser informada no campo 28.3.p)"},
    {"99", "99 - Rejeição da alteração do número do título dado pelo cedente"},
    {"A1", "A1 - Rejeição da alteração do número controle do participante"},
    {"A2", "A2 - Rejeição da alteração dos dados do sacado"},
    {"A3", "A3 - Rejeição da alteração dos dados do sacador/avalista"},
    {"A4", "A4 - Sacado DDA"},
    {"A5", "A5 - Registro Rejeitado – Título já Liquidado"},
    {"A6", "A6 -  Código do Convenente Inválido ou Encerrado"},
    {"A7", "A7 -  Título já se encontra na situação Pretendida"},
    {"A8", "A8 -  Valor do Abatimento inválido para cancelamento"},
    {"4-6 10-18 20-35 37-47 49-64 79 80 84-89 91-96 98", DaListaComum},
    {"1-64 79-80 84-99"},
};

// Used for the two kinds of settlement, and also as the second choice for a write-off whose reason
// is not in Baixa.
constexpr TMotivo Liquidacao[] = {
    {"1", "01 - Por saldo"},
    {"2", "02 - Por conta"},
    {"3", "03 - Liquidação no guichê de caixa em dinheiro"},
    {"4", "04 - Compensação eletrônica"},
    {"5", "05 - Compensação convencional"},
    {"6", "06 - Por meio eletrônico"},
    {"7", "07 - Após feriado local"},
    {"8", "08 - Em cartório"},
    {"30", "30 - Liquidação no guichê de caixa em cheque"},
    {"31", "31 - Liquidação em banco correspondente"},
};

// Its codes 9 to 15 do not overlap with those of Liquidacao, which matters because a write-off is
// looked up in both.
constexpr TMotivo Baixa[] = {
    {"9", "09 - Comandada banco"},
    {"10", "10 - Comandada cliente arquivo"},
    {"11", "11 - Comandada cliente on-line"},
    {"12", "12 - Decurso prazo - cliente"},
    {"13", "13 - Decurso prazo - banco"},
    {"14", "14 - Protestado"},
    {"15", "15 - Título excluído"},
};

// The numbers have gaps, such as 7 and 14 to 16; a reason in a gap gets the general text.
constexpr TMotivo Tarifas[] = {
    {"1", "01 - Tarifa de extrato de posição"},
    {"2", "02 - Tarifa de manutenção de título vencido"},
    {"3", "03 - Tarifa de sustação"},
    {"4", "04 - Tarifa de protesto"},
    {"5", "05 - Tarifa de outras instruções"},
    {"6", "06 - Tarifa de outras ocorrências"},
    {"8", "08 - Custas de protesto"},
    {"9", "09 - Custas de sustação de protesto"},
    {"10", "10 - Custas de cartório distribuidor"},
    {"11", "11 - Custas de edital"},
    {"12", "12 - Tarifa sobre devolução de título vencido"},
    {"13", "13 - Tarifa sobre registro cobrada na baixa/liquidação"},
    {"17", "17 - Tarifa sobre prorrogação de vencimento"},
    {"18", "18 - Tarifa sobre alteração de abatimento/desconto"},
    {"19", "19 - Tarifa sobre arquivo mensal (Em ser)"},
    {"20", "20 - Tarifa sobre emissão de bloqueto pré-emitido pelo banco"},
    {"S4", "S4 - Tarifa de Inclusão Negativação"},
    {"S5", "S5 - Tarifa de Exclusão Negativação"},
};
// clang-format on

}  // namespace

std::string TBancoSicredi::DescricaoMotivo240(TEspecieOcorrencia tipo, std::string_view motivo) {
    // A one-digit reason is padded, so "7" gives "07 - Outros motivos".
    const std::string outros = ZerosAEsquerda(motivo, 2) + " - Outros motivos";
    switch (tipo) {
        case toRetornoAlteracaoDadosRejeitados:
        case toRetornoInstrucaoRejeitada:
        case toRetornoRegistroConfirmado:
        // The general text is offered for numeric reasons only. An unlisted "65" gives "65 -
        // Outros motivos", but an unlisted letter code such as "B1" gets an empty text.
        case toRetornoRegistroRecusado: return DescreveMotivo(Rejeicao, motivo, TodoDigitos(motivo) ? outros : "");
        // The inner lookup serves as the fallback of the outer one: "9" is found in Baixa, "3" in
        // Liquidacao, and "77" in neither, so it ends with the general text.
        case toRetornoBaixado: return DescreveMotivo(Baixa, motivo, DescreveMotivo(Liquidacao, motivo, outros));
        case toRetornoLiquidado:
        case toRetornoLiquidadoAposBaixaOuNaoRegistro: return DescreveMotivo(Liquidacao, motivo, outros);
        case toRetornoDebitoTarifas: return DescreveMotivo(Tarifas, motivo, outros);
        default: return outros;
    }
}

}  // namespace torvic::boleto
