/*
 * Turns the numeric reason of a return occurrence into its text. The same small numbers are reused
 * with unrelated meanings, so there are four tables, and the kind of occurrence chooses the one
 * that is searched. In the rejection table, ranges marked DaListaComum stand in for texts of the
 * bank's own, and they leave gaps at 48, 60 and 68, which have their own rows.
 */
#include "boleto/banks/banestes/banestes.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Rejeicao[] = {
    {"1", "CODIGO DO BANCO INVALIDO"},
    {"2", "CODIGO DO REGISTRO DETALHE INVALIDO"},
    {"3", "CODIGO DE SEGMENTO INVALIDO"},
    {"4", "CODIGO DE MOVIMENTO NÃO PERMITIDO PARA CARTEIRA"},
    {"5", "CODIGO DE MOVIMENTO INVALIDO"},
    {"6", "TIPO/NUMERO DE INCRIÇÃO DO CEDENTE INVALIDO"},
    {"7", "AGENCIA/CONTA/DV INVALIDO"},
    {"8", "NOSSO NUMERO INVALIDO"},
    {"9", "NOSSO NUMERO DUPLICADO"},
    {"10", "CARTEIRA INVALIDA"},
    {"48", "CEP INVALIDO"},
    {"60", "MOVIMENTO PARA TITULO NAO CADASTRADO"},
    {"68", "DEBITO AUTOMATICO AGENDADO"},
    {"86", "SEU NÚMERO INVÁLIDO"},
    {"92", "SACADO ELETRÔNICO - DDA"},
    {"98", "ERRO NA FORMAÇÃO DO CARNÊ"},
    {"11-47 49-59 61-67 69-85", DaListaComum},
    {"1-86"},
};

// Says how or why a title was settled or written off, so it serves both events: 4 is a way of
// paying, while 12 and 13 are deadlines that ran out.
constexpr TMotivo Liquidacao[] = {
    {"1", "POR SALDO"},
    {"2", "POR CONTA"},
    {"3", "NO PROPRIO BANCO"},
    {"4", "COMPENSAÇÃO ELETRONICA"},
    {"5", "COMPENSAÇÃO CONVENCIONAL"},
    {"6", "POR MEIO ELETRÔNICO"},
    {"7", "DEPOIS DE FERIADO LOCAL"},
    {"8", "EM CARTÓRIO"},
    {"9", "COMANDADA BANCO"},
    {"10", "COMANDADA CLIENTE ARQUIVO"},
    {"11", "COMANDADA CLIENTE ONLINE"},
    {"12", "DECURSO PRAZO CLIENTE"},
    {"13", "DECURSO PRAZO BANCO"},
    {"14", "PROTESTADO"},
    {"15", "TITULO EXCLUIDO"},
};

// Explains a charge made to the payee. Rows 8 to 11 are costs of protest and registry, the others
// are tariffs.
constexpr TMotivo Tarifas[] = {
    {"1", "TARIFAS DE EXTRATO DE POSIÇÃO"},
    {"2", "TAFIFA DE MANUTENÇÃO DE TITULO VENCIDA"},
    {"3", "TARIFA DE SUSTAÇÃO"},
    {"4", "TARIFA DE PROTESTO"},
    {"5", "TARIFA DE OUTRAS INSTRUÇOES"},
    {"6", "TARIFA DE OUTRAS OCORRENCIAS"},
    {"7", "TARIFA DE ENVIO DE DUPLICATA AO SACADO"},
    {"8", "CUSTAS DE PROTESTO"},
    {"9", "CUSTAS DE SUSTAÇÃO DE PROTESTO"},
    {"10", "CUSTAS DE CARTÓRIO DISTRIBUIDOR"},
    {"11", "CUSTAS DE EDITAL"},
    {"12", "TARIFA SOBRE DEVOLUCAO E TITULO VENCIDO"},
    {"13", "TARIFA SOBRE REGISTRO COBRADO NA BAIXA"},
    {"14", "TARIFA SOBRE REAPRESENTAÇÃO AUTOMATICA"},
    {"15", "TARIFA SOBRE RATEIO DE CRÉDITO"},
    {"16", "TARIFA SOBRE INFORMAÇÃO VIA FAX"},
    {"17", "TARIFA SOBRE PRORROGAÇÃO DE VENCIMENTO"},
    {"18", "TARIFA SOBRE ALTERAÇÃO DE ABATIMENTO/DESCONTO"},
    {"19", "TARIFA SOBRE ARQUIVO MENSAL"},
    {"20", "TARIFA EMISSÃO BOLETO EMITIDO PELO BANCO"},
};

// These reasons mostly concern the remittance file, its batches and the order of its records, not
// one title's data. The numbers run from 1 to 19 and then jump to 99 for other reasons.
constexpr TMotivo Arquivo[] = {
    {"1", "REMESSA EM DUPLICIDADE"},
    {"2", "ERRO NA SEQUÊNCIA DO REGISTRO"},
    {"3", "CÓDIGO DO BANCO INVÁLIDO"},
    {"4", "CEDENTE NÃO CADASTRADO"},
    {"5", "REGISTRO NÃO É HEADER"},
    {"6", "ARQUIVO NAO É REMESSA"},
    {"7", "SERVIÇO NÃO É COBRANCA"},
    {"8", "CONTA CORRENTE DIFERENTE DO REGISTRO HEADER"},
    {"9", "CÓDIGO DE OCORRÊNCIA INVÁLIDO"},
    {"10", "ERRO NA SEQUÊNCIA DO LOTE"},
    {"11", "NÚMERO DO LOTE DO REGISTRO DETALHES DIFERE DO REGISTRO DE HEADER"},
    {"12", "FALTA REGISTRO DE TRAILLER DO ARQUIVO"},
    {"13", "NÚMERO DO LOTE DO REGISTRO TRAILLER DIFERE DO REGISTRO DE HEADER"},
    {"14", "ERRO NA QUANTIDADE DE REGISTRO DO LOTE"},
    {"15", "NÚMERO DO LOTE DO REGISTRO TRAILLER INVÁLIDO"},
    {"16", "ERRO NA QUANTIDADE DE LOTES DO ARQUIVO"},
    {"17", "CÓDIGO DO SEGMENTO FORA DE ORDEM"},
    {"18", "CÓDIGO DO REGISTRO FORA DE ORDEM"},
    {"19", "CÓDIGO DO REGISTRO INVÁLIDO"},
    {"99", "OUTROS MOTIVOS"},
};
// clang-format on

}  // namespace

// The reason means nothing without the kind. Reason 3 is an invalid segment for a refused entry,
// payment at the bank itself for a settled title, a tariff for stopping a protest for a charge,
// and an invalid bank code for the other occurrences.
std::string TBancoBanestes::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    switch (tipo) {
        case toRetornoRegistroConfirmado:
        case toRetornoRegistroRecusado:
        case toRetornoInstrucaoRejeitada:
        // A confirmed entry shares the rejection table with the refusals, so a reason that comes
        // with a confirmation gets its text from there as well.
        case toRetornoAlteracaoDadosRejeitados: return DescreveMotivo(Rejeicao, motivo);
        case toRetornoLiquidado:
        case toRetornoBaixado:
        case toRetornoLiquidadoAposBaixaOuNaoRegistro: return DescreveMotivo(Liquidacao, motivo);
        case toRetornoDebitoTarifas:
        case toRetornoTarifaOcorrencias: return DescreveMotivo(Tarifas, motivo);
        case toRetornoOutrasOcorrencias: return DescreveMotivo(Arquivo, motivo, "");
        // Any other kind gives an empty text, whatever the reason number. A kind newly mapped in
        // the return codes needs a case here before its reasons get a text.
        default: return {};
    }
}

}  // namespace torvic::boleto
