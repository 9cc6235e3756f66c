/*
 * Turns the reason number of a return record into this bank's Portuguese text, through tables that
 * pair codes with words. The public method first picks the layout, and one of two helpers then
 * picks the table by the kind of occurrence, since one number means different things under
 * different occurrences. A table row may hold a single code, a range or a list of both, and some
 * rows take the wording of the shared list or have no text of their own. The tables are
 * compile-time constants, so calls may come in any order.
 */
#include "boleto/banks/caixa/caixa.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Rejeicao240[] = {
    {"1", "01-Código do Banco Inválido"},
    {"2", "02-Código do Registro Inválido"},
    {"3", "03-Código do Segmento Inválido"},
    {"4", "04-Código do Movimento não Permitido p/ Carteira"},
    {"5", "05-Código do Movimento Inválido"},
    {"6", "06-Tipo Número Inscrição Cedente Inválido"},
    {"7", "07-Agencia/Conta/DV Inválidos"},
    {"8", "08-Nosso Número Inválido"},
    {"9", "09-Nosso Número Duplicado"},
    {"10", "10-Carteira Inválida"},
    {"11", "11-Data de Geração Inválida"},
    {"12", "12-Tipo de Documento Inválido"},
    {"48", "48-CEP Inválido"},
    {"60", "60-Movimento para Título Não Cadastrado. Erro genérico para as situações:\r\n"
           "\"Cedente não cadastrado\" ou\r\n\"Agência Cedente não cadastrada ou desativada\""},
    {"81", "81-Literal REMESSA-TESTE - Válido só p/ fase testes"},
    {"82", "82-Literal REMESSA-TESTE - Obrigatório p/ fase testes"},
    {"99", "99-Código de DDD inválido"},
    {"13-47 49-59 61-63", DaListaComum},
    {"64", "64-Entrada não serve para cobrança caucionada"},
    {"65", "65-CEP do pagador não encontrado"},
    {"66", "66-Agência cobradora não encontrada"},
    {"67", "67-Agência do beneficiário não encontrada"},
    {"68", "68-Movimento não serve para este título"},
    {"69", "69-Alteração de dados inválida"},
    {"70", "70-Apelido do cliente não cadastrado"},
    {"71", "71-Erro na montagem do arquivo"},
    {"72", "72-Lote de serviço inválido"},
    {"73", "73-Código do beneficiário inválido"},
    {"74", "74-Beneficiário fora da cobrança eletrônica"},
    {"75", "75-Nome da empresa inválido"},
    {"76", "76-Nome do banco inválido"},
    {"77", "77-Código de remessa inválido"},
    {"78", "78-Data ou hora de geração do arquivo inválida"},
    {"79", "79-Número sequencial do arquivo inválido"},
    {"80", "80-Versão do leiaute do arquivo inválida"},
    {"83", "83-Tipo de inscrição da empresa inválido"},
    {"84", "84-Tipo de operação inválido"},
    {"85", "85-Tipo de serviço inválido"},
    {"86", "86-Forma de lançamento inválida"},
    {"87", "87-Número da remessa inválido"},
    {"88", "88-Número da remessa não passa do anterior"},
    {"89", "89-Lote de serviço não confere"},
    {"90", "90-Número sequencial do registro inválido"},
    {"91", "91-Segmentos do título fora de ordem"},
    {"92", "92-Código de movimento muda entre os segmentos"},
    {"93", "93-Quantidade de registros do lote inválida"},
    {"94", "94-Quantidade de registros do lote não confere"},
    {"95", "95-Quantidade de lotes do arquivo inválida"},
    {"96", "96-Quantidade de lotes do arquivo não confere"},
    {"97", "97-Quantidade de registros do arquivo inválida"},
    {"98", "98-Quantidade de registros do arquivo não confere"},
    {"1-99"},
};

// Two lookups read this table, and the one for the payment channel cuts off the first three
// characters of what it gets. Each text therefore has to begin with two digits and a hyphen: a row
// worded "Em Cartório" would come out there as "Cartório".
constexpr TMotivo Canais240[] = {
    {"2", "02-Casa Lotérica"},
    {"3", "03-Agências CAIXA"},
    {"4", "04-Compensação Eletrônica"},
    {"5", "05-Compensação Convencional"},
    {"6", "06-Internet Banking"},
    {"7", "07-Correspondente Bancário"},
    {"8", "08-Em Cartório"},
    {"9", "09-Comandada Banco"},
    {"10", "10-Comandada Cliente via Arquivo"},
    {"11", "11-Comandada Cliente On-line"},
    {"12", "12-Decurso Prazo - Cliente"},
    {"13", "13-Decurso Prazo - Banco"},
    {"14", "14-Protestado"},
};

// Codes run from 1 to 21 and then jump to 31, 42 and 45. Unlike the rejection tables, this one has
// no closing range, so a code such as 25 matches no row.
constexpr TMotivo Tarifas240[] = {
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
    {"12", "12-Redisponibilização de Arquivo Retorno Eletrônico"},
    {"13", "13-Tarifa Sobre Registro Cobrada na Baixa/Liquidação"},
    {"14", "14-Tarifa Sobre Reapresentação Automática"},
    {"15", "15-Banco de Sacados"},
    {"16", "16-Tarifa Sobre Informações Via Fax"},
    {"17", "17-Entrega Aviso Disp Bloqueto via e-amail ao sacado (s/ emissão Bloqueto)"},
    {"18", "18-Emissão de Bloqueto Pré-impresso CAIXA matricial"},
    {"19", "19-Emissão de Bloqueto Pré-impresso CAIXA A4"},
    {"20", "20-Emissão de Bloqueto Padrão CAIXA"},
    {"21", "21-Emissão de Bloqueto/Carnê"},
    {"31", "31-Emissão de Aviso de Vencido"},
    {"42", "42-Alteração cadastral de dados do título - sem emissão de aviso"},
    {"45", "45-Emissão de 2ª via de Bloqueto Cobrança Registrada"},
};

// Not interchangeable with the CNAB 240 channels: code 5 and codes 12 to 14 have no row here, and
// codes 2 and 7 are worded differently.
constexpr TMotivo Canais400[] = {
    {"2", "02-Unidade Lotérica"},
    {"3", "03-Agências CAIXA"},
    {"4", "04-Compensação Eletrônica"},
    {"6", "06-Internet Banking"},
    {"7", "07-Correspondente CAIXAqui"},
    {"8", "08-Em Cartório"},
    {"9", "09-Comandada Banco"},
    {"10", "10-Comandada Cliente via Arquivo"},
    {"11", "11-Comandada Cliente On-line"},
};

// These texts carry no number in front, unlike those of CNAB 240. The closing range 1-71 overlaps
// the rows above it and is the only one to cover 26 to 52, 55 and 60 to 70, so a code that gains
// words of its own needs a row before it.
constexpr TMotivo Rejeicao400[] = {
    {"1", "Remessa sem registro tipo 0"},
    {"2", "Identificação inválida da Empresa na CAIXA"},
    {"3", "Número Inválido da Remessa"},
    {"4", "Beneficiário não pertence a Cobrança Eletrônica"},
    {"5", "Código da Remessa Inválido"},
    {"24", "Nosso Número inválido para Cobrança Registrada emissão Beneficiário (14)"},
    {"25", "Dígito do Nosso Número não confere"},
    {"53", "“USO DA EMPRESA” obrigatório"},
    {"54", "Remessa sem registro tipo 9"},
    {"56-59", "Identificacao inválida da empresa na CAIXA"},
    {"71", "Reenvio de SMS diferente de SMS ou SMS e postagem inválido"},
    {"6", "Literal de remessa inválida"},
    {"7", "Código de serviço inválido"},
    {"8", "Literal de serviço inválida"},
    {"9", "Código do banco inválido"},
    {"10", "Nome do banco inválido"},
    {"11", "Data de gravação inválida"},
    {"12", "Remessa com esse número já foi processada"},
    {"13", "Tipo de registro inválido"},
    {"14", "Tipo de ocorrência inválido"},
    {"15", "Literal da fase de testes inválida"},
    {"16", "Empresa do registro 0 difere da do registro 1"},
    {"17", "Identificação CAIXA do nosso número inválida"},
    {"18", "Carteira inválida"},
    {"19", "Número sequencial do registro inválido"},
    {"20", "Tipo de inscrição do beneficiário inválido"},
    {"21", "CPF/CNPJ do beneficiário inválido"},
    {"22", "Literal REM.TST inválida"},
    {"23", "Taxa de comissão de permanência inválida"},
    {"1-71"},
};

// Here the reason number names an instruction and not a fault, so 2 reads as a request to write
// the title off.
constexpr TMotivo InstrucaoTarifada400[] = {
    {"1", "01-Entrada de Título"},
    {"2", "02-Pedido de Baixa"},
    {"3", "03-Concessão de Abatimento"},
    {"4", "04-Cancelamento de Abatimento"},
    {"5", "05-Alteração de Vencimento"},
    {"6", "06-Alteração do uso da Empresa"},
    {"7", "07-Alteração do Prazo de Protesto"},
    {"8", "08-Alteração do Prazo de Devolução"},
    {"9", "09-Alteração de outros dados"},
    {"10", "10-Alt de dados c/ emissão / emissão de bloqueto"},
    {"11", "11-Alteração da opção de Protesto para Devolução"},
    {"12", "12-Alteração da opção de Devolução para Protesto"},
};
// clang-format on

std::string Motivo240(TEspecieOcorrencia tipo, int motivo) {
    // The occurrence has to be known before the number means anything: reason 8 is an invalid bank
    // number for a refused entry, a notary's office for a payment, and protest costs for a tariff.
    switch (tipo) {
        case toRetornoRegistroConfirmado:
        case toRetornoRegistroRecusado:
        case toRetornoInstrucaoRejeitada:
        // Codes 13 to 47, 49 to 59 and 61 to 63 take the words of the shared list. Codes 48 and 60
        // are cut out of those ranges because the table words them itself.
        case toRetornoAlteracaoOutrosDadosRejeitada: return DescreveMotivo(Rejeicao240, motivo);
        case toRetornoLiquidado:
        // For a payment or a write-off the reason tells through which channel it came, so the
        // rejection table would give a wrong meaning.
        case toRetornoBaixado: return DescreveMotivo(Canais240, motivo);
        case toRetornoDebitoTarifas: return DescreveMotivo(Tarifas240, motivo);
        // An occurrence without a table gives an empty string, whatever the number.
        default: return {};
    }
}

std::string Motivo400(TEspecieOcorrencia tipo, int motivo) {
    // A confirmed entry, a rejected instruction or a rejected change of data has a table in CNAB
    // 240 but falls to the default here.
    switch (tipo) {
        case toRetornoLiquidado:
        case toRetornoBaixado: return DescreveMotivo(Canais400, motivo);
        // Reason 57 finds its text in the row 56-59, while 30 is met only by the closing range,
        // which has no words.
        case toRetornoRegistroRecusado: return DescreveMotivo(Rejeicao400, motivo, "");
        case toRetornoTarifaDeManutencaoDeTitulosVencidos: return DescreveMotivo(InstrucaoTarifada400, motivo, "");
        default: return {};
    }
}

}  // namespace

// Any layout other than `c240` is read with the CNAB 400 tables. The choice changes the answer:
// for a paid title, reason 12 is a lapse of time in CNAB 240 and has no row in CNAB 400.
std::string TBancoCaixa::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    return Layout() == c240 ? Motivo240(tipo, motivo) : Motivo400(tipo, motivo);
}

// Takes the channel's name from the CNAB 240 table whatever the layout in use, and gives it
// without its number: 6 becomes "Internet Banking".
std::string TBancoCaixa::DescricaoCanalLiquidacao(int canal) {
    // `substr(3)` throws on a string of fewer than three characters. The "00-" handed to the
    // lookup is exactly that long, so cutting it leaves an empty string; a shorter value there
    // would not survive the cut.
    return DescreveMotivo(Canais240, canal, "00-").substr(3);
}

}  // namespace torvic::boleto
