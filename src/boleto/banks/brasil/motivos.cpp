/*
 * Turns the reason number that comes with an occurrence into text. The same number means different
 * things under different occurrences, so the kind of occurrence picks the table first and the
 * number is looked up second. DescricaoMotivoRejeicao settles the negativação kinds itself and
 * sends the rest to Motivo240 or Motivo400, according to the layout. DescricaoMotivoAlfanumerico
 * turns reasons A1 to A9 into numbers and goes through the same path. The tables are fixed data
 * and nothing here keeps state.
 */
#include "boleto/banks/brasil/brasil.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Liquidacao240[] = {
    {"1", "01-Por saldo"},
    {"2", "02-Parcial"},
    {"3", "03-No proprio banco"},
    {"4", "04-Compensacao eletronica"},
    {"5", "05-Compensacao convencional"},
    {"6", "06-Por meio eletronico"},
    {"7", "07-Apos feriado local"},
    {"8", "08-Em cartorio"},
    {"9", "09-Comandada banco"},
    {"10", "10-Comandada cliente arquivo"},
    {"11", "11-Comandada cliente on-line"},
    {"12", "12-Decurso prazo - cliente"},
    {"13", "13-Decurso prazo - banco"},
    {"30", "30-Liquidação no Guichê de Caixa em cheque"},
    {"99", "99-Liquidado por agendamento"},
};

// Not interchangeable with Liquidacao240: payment by balance is 3 here and 1 there, and payment at
// a notary's office is 9 here and 8 there.
constexpr TMotivo Liquidacao400[] = {
    {"1", "01-Liquidação normal"},
    {"2", "02-Liquidação parcial"},
    {"3", "03-Liquidação por saldo"},
    {"4", "04-Liquidação com cheque a compensar"},
    {"5", "05-Liquidação de título sem registro (carteira 7 tipo 4)"},
    {"7", "07-Liquidação na apresentação"},
    {"9", "09-Liquidação em cartório"},
};

constexpr TMotivo ExclusaoDeNegativacao[] = {
    {"1", "01-Exclusão cancelada"},
    {"2", "02-Negativação excluída no agente negativador"},
    {"3", "03-Negativação excluída - devolução pelos correios"},
    {"4", "04-Negativação excluída - data de ocorrência decursada"},
    {"5", "05-Negativação excluída - determinação judicial"},
    {"6", "06-Negativação excluída - contestação do interessado"},
    {"7", "07-Negativação excluída - carta não retornou do correio"},
    {"8", "08-Exclusão negativação recusada - registro inexistente"},
    {"15", "09-Exclusão negativação recusada - motivos diversos"},
};

// Has to be kept apart from ExclusaoDeNegativacao, as the numbers clash: 1 is an acceptance here
// and a cancelled exclusion there.
constexpr TMotivo InclusaoDeNegativacao[] = {
    {"1", "01-Negativação aceita no BB"},
    {"2", "02-Negativação aceita no agente negativador"},
    {"3", "03-Inclusão cancelada"},
    {"4", "04-Negativação recusada - pagador menor de idade"},
    {"5", "05-Negativação recusada - espécie do boleto não permitida"},
    {"6", "06-Negativação recusada - beneficiário não é PJ"},
    {"7", "07-Negativação recusada - moeda do boleto não é Real"},
    {"8", "08-Negativação recusada - endereço do pagador inválido"},
    {"9", "09-Negativação recusada pelo agente negativado"},
    {"10", "10-Negativação recusada - situação do boleto não permite NGTV"},
    {"11", "11-Negativação recusada - cadastro do benef. desatualizado"},
    {"12", "12-Negativação recusada - boleto inexistente"},
    {"13", "13-Negativação recusada - pagador não identificado"},
    {"14", "14-Recusa de tarifação de negativação"},
    {"15", "15-Negativação recusada - motivos diversos"},
};

// Read only by Motivo240, under toRetornoDebitoTarifas; Motivo400 has no case for it.
constexpr TMotivo Tarifas[] = {
    {"1", "01-Tarifa de Extrato de Posição"},
    {"2", "02-Tarifa de Manutenção de Título Vencido"},
    {"3", "03-Tarifa de Sustação"},
    {"4", "04-Tarifa de Protesto"},
    {"5", "05-Tarifa de Outras Instruções"},
    {"6", "06-Tarifa de Outras Ocorrências"},
    {"7", "07-Tarifa de Envio de Duplicata ao Sacado"},
    {"8", "08-Custas de Protesto"},
    {"9", "09-Custas de Sustação de Protesto"},
    {"10", "10-Custas de Cartório Distribuidor"},
    {"11", "11-Custas de Edital"},
    {"12", "12-Tarifa Sobre Devolução de Título Vencido"},
    {"13", "13-Tarifa Sobre Registro Cobrada na Baixa/Liquidação"},
    {"14", "14-Tarifa Sobre Reapresentação Automática"},
    {"15", "15-Tarifa Sobre Rateio de Crédito"},
    {"16", "16-Tarifa Sobre Informações Via Fax"},
    {"17", "17-Tarifa Sobre Prorrogação de Vencimento"},
    {"18", "18-Tarifa Sobre Alteração de Abatimento/Desconto"},
    {"19", "19-Tarifa Sobre Arquivo mensal (Em Ser)"},
    {"20", "20-Tarifa Sobre Emissão de Bloqueto Pré-Emitido pelo Banco"},
};

// Zero is a reason of its own, a write-off the client asked for, and not a sign that no reason
// came. The same holds in Entrada and TipoDeCobranca.
constexpr TMotivo Baixa[] = {
    {"0", "00-Solicitada pelo cliente"},
    {"14", "14-Protestado"},
    {"15", "15-Título Excluído"},
    {"18", "18-Por alteração de carteira"},
    {"19", "19-Débito automático"},
    {"31", "31-Liquidado anteriormente"},
    {"32", "32-Habilitado em processo"},
    {"33", "33-Incobrável por nosso intermédio"},
    {"34", "34-Transferido para créditos em liquidação"},
    {"46", "46-Por alteração da variação"},
    {"47", "47-Por alteração da variação"},
    {"51", "51-Acerto"},
    {"90", "90-Baixa automática"},
};

constexpr TMotivo Entrada[] = {
    {"0", "00-Por meio magnético"},
    {"11", "11-Por via convencional"},
    {"16", "16-Por alteração do código do cedente"},
    {"17", "17-Por alteração da variação"},
    {"18", "18-Por alteração de carteira"},
};

// Rows 101 to 109 stand for the bank's A1 to A9. The added hundred keeps them clear of the plain
// numbers: A4 is 104, "Pagador DDA", while 4 is a movement not allowed for the carteira. The
// single rows for 1 to 5 come before a range that takes them in again, so keep that order when
// adding rows.
constexpr TMotivo Recusa240[] = {
    {"1", "01-Codigo do banco invalido"},
    {"2", "02-Codigo do registro detalhe invalido"},
    {"3", "03-Codigo do segmento invalido"},
    {"4", "04-Codigo do movimento nao permitido para carteira"},
    {"5", "05-Codigo de movimento invalido"},
    {"88", "88-Arquivo em duplicidade"},
    {"99", "99-Contrato inexistente"},
    {"101", "Rejeição da alteração do número controle do participante"},
    {"102", "Rejeição da alteração dos dados do Pagador"},
    {"103", "Rejeição da alteração dos dados do Sacador/avalista"},
    {"104", "Pagador DDA"},
    {"105", "Registro Rejeitado – Título já Liquidado"},
    {"106", "Código do Convenente Inválido ou Encerrado"},
    {"107", "Título já se encontra na situação Pretendida"},
    {"108", "Valor do Abatimento inválido para cancelamento"},
    {"109", "Não autoriza pagamento parcial"},
    {"6-67", DaListaComum},
    {"1-67"},
};

// One key can hold several ranges: the last row covers 1 to 77 and 80 to 84, which leaves out 78,
// 79 and 85 to 98.
constexpr TMotivo Recusa400[] = {
    {"1", "01-Identificação inválida"},
    {"2", "02-Variação da carteira inválida"},
    {"3", "03-Valor dos juros por um dia inválido"},
    {"4", "04-Valor do desconto inválido"},
    {"5", "05-Espécie de título inválida para carteira"},
    {"66", "66-Número do documento do sacado (CNPJ/CPF) inválido"},
    {"67", "66-Título/carne rejeitado"},
    {"73", "73–Numero do controle do participante inválido"},
    {"99", "99-Outros motivos"},
    {"1-77 80-84"},
};

// Unrelated to the field of the same name in cnab400.cpp; the unnamed namespaces keep the two
// apart.
constexpr TMotivo TipoDeCobranca[] = {
    {"0", "00-Transferência de título de cobrança simples para descontada ou vice-versa"},
    {"52", "52-Reembolso de título vendor ou descontado"},
};
// clang-format on

std::string Motivo240(TEspecieOcorrencia tipo, int motivo) {
    switch (tipo) {
        // The third argument is the text to use when the table has none, so this looks in two
        // tables: 14 gives "14-Protestado" from Baixa, and 10 falls through to "10-Comandada
        // cliente arquivo". The two share no number now; a row added to Baixa with a number from
        // Liquidacao240 would hide the text there.
        case toRetornoBaixaAutomatica: return DescreveMotivo(Baixa, motivo, DescreveMotivo(Liquidacao240, motivo, ""));
        case toRetornoLiquidado:
        case toRetornoLiquidadoSemRegistro: return DescreveMotivo(Liquidacao240, motivo, "");
        case toRetornoDebitoTarifas: return DescreveMotivo(Tarifas, motivo, "");
        case toRetornoRegistroRecusado: return DescreveMotivo(Recusa240, motivo, "");
        case toRetornoBaixaSolicitada:
        case toRetornoDebitoEmConta: return DescreveMotivo(Baixa, motivo);
        case toRetornoRegistroConfirmado: return DescreveMotivo(Entrada, motivo);
        default: return OutrosMotivos(motivo);
    }
}

std::string Motivo400(TEspecieOcorrencia tipo, int motivo) {
    switch (tipo) {
        // Return code 3 arrives here as toRetornoComandoRecusado, but as toRetornoRegistroRecusado
        // in the 240 layout, which is why the two functions test different kinds for a refusal.
        case toRetornoComandoRecusado: return DescreveMotivo(Recusa400, motivo, "");
        case toRetornoLiquidado:
        case toRetornoLiquidadoEmCartorio:
        case toRetornoLiquidadoPorConta:
        case toRetornoLiquidadoSaldoRestante:
        case toRetornoLiquidadoSemRegistro: return DescreveMotivo(Liquidacao400, motivo, "");
        case toRetornoTipoCobrancaAlterado:
        case toRetornoTituloPagoEmCheque: return DescreveMotivo(TipoDeCobranca, motivo, "");
        default: return OutrosMotivos(motivo);
    }
}

}  // namespace

std::string TBancoBrasil::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    // These kinds come before the question of layout because codes 85 and 86 map to them in both
    // return tables. Code 85 with reason 4 gives the refusal for a payer under age in either
    // layout.
    switch (tipo) {
        case toRetornoConfirmacaoPedidoExclNegativacao:
        case toRetornoExclusaoDeNegativacao: return DescreveMotivo(ExclusaoDeNegativacao, motivo, "");
        case toRetornoConfirmacaoRecebPedidoNegativacao:
        case toRetornoInclusaoDeNegativacao: return DescreveMotivo(InclusaoDeNegativacao, motivo, "");
        default: return Layout() == c240 ? Motivo240(tipo, motivo) : Motivo400(tipo, motivo);
    }
}

std::string TBancoBrasil::DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const {
    // The tables hold "A1" to "A9" as 101 to 109.
    if (Layout() == c240 && motivo.size() == 2 && motivo >= "A1" && motivo <= "A9") {
        // For A4 this is 100 + '4' - '0' = 104. The test above has already fixed the length at two
        // and the second character between 1 and 9, so the result stays within 101 to 109.
        return DescricaoMotivoRejeicao(tipo, 100 + motivo[1] - '0');
    }
    // Takes whatever is left: A0, letters in the second place, other lengths, and every reason in
    // a layout other than c240.
    return TLeiauteBanco::DescricaoMotivoAlfanumerico(tipo, motivo);
}

}  // namespace torvic::boleto
