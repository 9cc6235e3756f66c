/*
 * Turns the reason number of a Sicoob occurrence into text. There are three tables, for refusals,
 * for settlements and write-offs, and for fees, and DescricaoMotivoRejeicao chooses by occurrence
 * alone, the same way in both layouts. The choice matters because the numbers overlap: reason 1 is
 * an invalid bank code, a settlement by balance or a statement fee. In the refusal table the last
 * row is a bare list of numbers, and includes some, such as 101-109, that no row above describes.
 */
#include "boleto/banks/sicoob/sicoob.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Rejeicao[] = {
    {"0", "Outros Motivos"},
    {"1", "Código do Banco Inválido"},
    {"2", "Código do Registro Detalhe Inválido"},
    {"3", "Código do Segmento Inválido"},
    {"4", "Código de Movimento Não Permitido para Carteira"},
    {"5", "Código de Movimento Inválido"},
    {"6", "Tipo/Número de Inscrição do Beneficiário Inválidos"},
    {"7", "Agência/Conta/DV Inválido"},
    {"8", "Nosso Número Inválido"},
    {"9", "Nosso Número Duplicado"},
    {"10", "Carteira Inválida"},
    {"37", "ódigo para Protesto Inválido"},
    {"48", "CEP Inválido"},
    {"204", "Valor Máximo/Percentual Inválido"},
    {"205", "Valor Mínimo/Percentual Inválido"},
    {"11-36 38-47 49-89 91-99", DaListaComum},
    {"0-89 91-99 101-109 201-205"},
};

// Serves settlements and write-offs together: 9 to 15 tell who or what ended the title, such as an
// expired term or a protest, while 1 to 8 and 30 to 37 tell how it was paid. Numbers 16 to 29 have
// no row.
constexpr TMotivo Liquidacao[] = {
    {"1", "Por Saldo"},
    {"2", "Por Conta"},
    {"3", "Liquidação no Guichê de Caixa em Dinheiro"},
    {"4", "Compensação Eletrônica"},
    {"5", "Compensação Convencional"},
    {"6", "Por Meio Eletrônico"},
    {"7", "Após Feriado Local"},
    {"8", "Em Cartório"},
    {"9", "Comandada Banco"},
    {"10", "Comandada Cliente Arquivo"},
    {"11", "Comandada Cliente On-line"},
    {"12", "Decurso Prazo - Cliente"},
    {"13", "Decurso Prazo - Banco"},
    {"14", "Protestado"},
    {"15", "Título Excluído"},
    {"30", "Liquidação no Guichê de Caixa em Cheque"},
    {"31", "Liquidação em banco correspondente"},
    {"32", "Liquidação Terminal de Auto-Atendimento"},
    {"33", "Liquidação na Internet (Home banking)"},
    {"34", "Liquidado Office Banking"},
    {"35", "Liquidado Correspondente em Dinheiro"},
    {"36", "Liquidado Correspondente em Cheque"},
    {"37", "Liquidado por meio de Central de Atendimento (Telefone)"},
};

// Runs from 1 to 20 without a gap and is reached through a single occurrence,
// toRetornoDebitoTarifas.
constexpr TMotivo Tarifas[] = {
    {"1", "Tarifa de Extrato de Posição"},
    {"2", "Tarifa de Manutenção de Título Vencido"},
    {"3", "Tarifa de Sustação"},
    {"4", "Tarifa de Protesto"},
    {"5", "Tarifa de Outras Instruções"},
    {"6", "Tarifa de Outras Ocorrências"},
    {"7", "Tarifa de Envio de Duplicata ao Pagador"},
    {"8", "Custas de Protesto"},
    {"9", "Custas de Sustação de Protesto"},
    {"10", "Custas de Cartório Distribuidor"},
    {"11", "Custas de Edital"},
    {"12", "Tarifa Sobre Devolução de Título Vencido"},
    {"13", "Tarifa Sobre Registro Cobrada na Baixa/Liquidação"},
    {"14", "Tarifa Sobre Reapresentação Automática"},
    {"15", "Tarifa Sobre Rateio de Crédito"},
    {"16", "Tarifa Sobre Informações Via Fax"},
    {"17", "Tarifa Sobre Prorrogação de Vencimento"},
    {"18", "Tarifa Sobre Alteração de Abatimento/Desconto"},
    {"19", "Tarifa Sobre Arquivo mensal (Em Ser)"},
    {"20", "Tarifa Sobre Emissão de Boleto de Pagamento Pré-Emitido pelo Banco"},
};
// clang-format on

}  // namespace

std::string TBancoSicoob::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    switch (tipo) {
        case toRetornoAlteracaoDadosRejeitados:
        case toRetornoInstrucaoRejeitada:
        case toRetornoRegistroConfirmado:
        // A confirmed entry is looked up among the refusal reasons too, so its numbers share their
        // meaning with those of a refused one.
        case toRetornoRegistroRecusado: return DescreveMotivo(Rejeicao, motivo);
        case toRetornoBaixaPorProtesto:
        case toRetornoBaixaSimples:
        case toRetornoLiquidado:
        case toRetornoLiquidadoAposBaixaOuNaoRegistro:
        // Write-offs go with settlements because their reasons are in the same table: 14,
        // "Protestado", suits toRetornoBaixaPorProtesto.
        case toRetornoTransferenciaCarteira: return DescreveMotivo(Liquidacao, motivo);
        case toRetornoDebitoTarifas: return DescreveMotivo(Tarifas, motivo);
        // Occurrences outside these groups give an empty text, so a caller must be ready to show
        // no reason.
        default: return {};
    }
}

}  // namespace torvic::boleto
