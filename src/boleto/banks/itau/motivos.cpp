/*
 * Turns the reason and settlement codes of an Itaú return into Portuguese text. The occurrence
 * type picks a table and the reason number is then looked up in it, because the same number means
 * different things for different occurrences: 14 is a nosso número problem in a refused
 * registration but a bad practice of the issuer in a returned cheque. The tables are constant data
 * built at compile time. Settlement codes are letters and digits, so they have a table and a
 * lookup of their own.
 */
#include "boleto/banks/itau/itau.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo RegistroConfirmado[] = {
    {"1", "CEP SEM ATENDIMENTO DE PROTESTO NO MOMENTO"},
    {"3", "BOLETO NÃO LIQUIDADO NO DESCONTO DE DUPLICATAS E TRANSFERIDO PARA COBRANÇA SIMPLES"},
    {"1-3"},
};

// The closing row has codes but no text. It also repeats the codes worded above it, so 14 is found
// both in its own row and in the range 7-15. A new code with its own text belongs in both places,
// as in the other tables that end with such a row.
constexpr TMotivo RegistroRecusado[] = {
    {"3", "AG. COBRADORA -NÃO FOI POSSÍVEL ATRIBUIR A AGÊNCIA PELO CEP OU CEP INVÁLIDO"},
    {"14", "NOSSO NÚMERO -NOSSO NÚMERO JÁ REGISTRADO NO CADASTRO DO BANCO OU FORA DA FAIXA"},
    {"92", "DAC -DAC AGÊNCIA/CONTA/CARTEIRA/NOSSO NÚMERO INVÁLIDO"},
    {"3-5 7-15 18-19 21-22 26-27 29-31 35-37 42 52-57 60-70 78 80-87 90-99"},
};

constexpr TMotivo AlteracaoDadosRejeitados[] = {
    {"2", "AGÊNCIA COBRADORA INVÁLIDA OU COM O MESMO CONTEÚDO"},
    {"2 4-6 8-9 11-13 16 20-21 23 41-43 53-57 60-61 66-67 72-76 81 87"},
};

constexpr TMotivo BaixaRejeitada[] = {
    {"5", "SOLICITAÇÃO DE BAIXA PARA TÍTULO JÁ BAIXADO OU LIQUIDADO"},
    {"1 4-8 10-11"},
};

// Here each code of the closing row also has its own text, 27 in all, so none depends on the bare
// list.
constexpr TMotivo ChequeDevolvido[] = {
    {"11", "CHEQUE SEM FUNDOS - PRIMEIRA APRESENTAÇÃO - PASSÍVEL DE REAPRESENTAÇÃO: SIM"},
    {"12", "SEM FUNDOS NA 2ª APRESENTAÇÃO"},
    {"13", "CONTA ENCERRADA"},
    {"14", "PRÁTICA ESPÚRIA DO EMITENTE"},
    {"20", "FOLHA EM BRANCO ROUBADA, FURTADA OU EXTRAVIADA"},
    {"21", "PAGAMENTO SUSTADO PELO EMITENTE OU PORTADOR"},
    {"22", "ASSINATURA NÃO CONFERE OU ESTÁ INCOMPLETA"},
    {"23", "CHEQUE DE ÓRGÃO FEDERAL FORA DAS REGRAS"},
    {"24", "BLOQUEIO JUDICIAL OU DO BANCO CENTRAL"},
    {"25", "TALÃO CANCELADO PELO BANCO"},
    {"28", "SUSTADO POR ROUBO, FURTO OU EXTRAVIO"},
    {"29", "CORRENTISTA NÃO CONFIRMOU TER RECEBIDO O TALÃO"},
    {"30", "CHEQUE FURTADO OU ROUBADO (MALOTE)"},
    {"31", "CHEQUE MAL PREENCHIDO"},
    {"32", "CARIMBO DE COMPENSAÇÃO FALTA OU ESTÁ IRREGULAR"},
    {"33", "ENDOSSO NÃO CONFERE"},
    {"34", "CRUZADO PARA OUTRO BANCO, SEM ENDOSSO-MANDATO"},
    {"35", "CHEQUE FRAUDADO OU ADULTERADO"},
    {"36", "CHEQUE COM MAIS DE UM ENDOSSO"},
    {"40", "MOEDA INVÁLIDA"},
    {"41", "APRESENTADO A BANCO QUE NÃO É O DO CHEQUE"},
    {"42", "NÃO COMPENSÁVEL NESTA SESSÃO OU SISTEMA"},
    {"43", "MOTIVO DA DEVOLUÇÃO ANTERIOR NÃO FOI RESOLVIDO"},
    {"44", "CHEQUE PRESCRITO"},
    {"45", "ÓRGÃO QUE SÓ PODE PAGAR POR ORDEM BANCÁRIA DO TESOURO"},
    {"48", "ACIMA DE R$ 100 SEM NOME DO BENEFICIÁRIO"},
    {"49", "REAPRESENTADO, MAS JÁ NÃO PODIA SER"},
    {"11-14 20-25 28-36 40-45 48-49"},
};

constexpr TMotivo CobrancaContratual[] = {
    {"41", "AUTOMATICAMENTE REJEITADA"},
    {"16 40-42"},
};

// One row may serve several codes: 23 and 26 share a text. Codes are separated by spaces and
// ranges use a hyphen.
constexpr TMotivo InstrucaoRejeitada[] = {
    {"1", "INSTRUÇÃO/OCORRÊNCIA NÃO EXISTENTE"},
    {"23 26", "INSTRUÇÃO NÃO ACEITA POR TER SIDO EMITIDO ÚLTIMO AVISO AO SACADO"},
    {"1 3 6 9-11 14-15 19-38 40-43 45 47-51"},
};

// The two literals of the list are joined by the compiler into one string. The space before the
// first closing quote keeps 1503, 1719 and 1727 apart; without it the last two would merge into
// 17191727.
constexpr TMotivo AlegacaoDoSacado[] = {
    {"1313", "SOLICITA A PRORROGAÇÃO DO VENCIMENTO PARA"},
    {"1313 1321 1339 1347 1354 1362 1370 1388 1396 1404 1412 1420 1438 1446 1453 1461 1479 1487 1495 1503 1719 "
     "1727 1735 1750 1768 1776 1784 1792 1800 1818 1826 1834 1842"},
};

// This table has no closing list, so 1156 and 2261 are the only codes it knows.
constexpr TMotivo InstrucaoCancelada[] = {
    {"1156", "NÃO PROTESTAR"},
    {"2261", "DISPENSAR JUROS/COMISSÃO DE PERMANÊNCIA"},
};

constexpr TMotivo InstrucaoNegativacaoExpressaRejeitada[] = {
    {"6007", "INCLUSÃO BLOQUEADA FACE A DETERMINAÇÃO JUDICIAL"},
    {"6007 6015 6023 6031 6163 6171 6379"},
};

// The codes are spelled out because they are not consecutive: a range 3103-3988 would also admit
// 3104, which is not in the list. Each line but the last must end in a space, as the pieces form
// one string.
constexpr TMotivo InstrucaoProtestoRejeitadaSustadaOuPendente[] = {
    {"1610", "DOCUMENTAÇÃO SOLICITADA AO CEDENTE"},
    {"1610 3103 3111 3129 3137 3145 3152 3160 3178 3186 3194 3202 3210 3228 3236 3244 3251 3269 3277 3285 3293 "
     "3301 3319 3327 3335 3343 3350 3368 3376 3384 3392 3400 3418 3426 3434 3442 3459 3467 3475 3483 3491 3509 "
     "3517 3525 3533 3541 3558 3566 3574 3582 3590 3608 3616 3624 3632 3640 3657 3665 3673 3681 3699 3707 3715 "
     "3723 3731 3749 3756 3764 3772 3780 3798 3806 3814 3822 3830 3848 3855 3863 3871 3889 3897 3905 3913 3921 "
     "3939 3947 3954 3962 3970 3988"},
};

// The steps between codes are uneven, as in 6155 to 6478 or 6601 to 6618, so a new code cannot be
// worked out from its neighbour.
constexpr TMotivo NegativacaoExpressaInformacional[] = {
    {"6049", "INFORMAÇÃO DOS CORREIOS – MUDOU-SE"},
    {"6049 6056 6064 6072 6080 6098 6106 6114 6122 6130 6148 6155 6478 6486 6494 6502 6510 6528 6536 6544 6551 "
     "6569 6577 6585 6593 6601 6618 6627 6635 6643"},
};

// Keys are in capitals because DescricaoCodigoLiquidacao raises its input to capitals before the
// lookup. B0 and Q0 end in the digit zero, AO in the letter O.
constexpr TMotivo Liquidacoes[] = {
    {"AA", "CAIXA ELETRÔNICO BANCO ITAÚ"},
    {"AC", "PAGAMENTO EM CARTÓRIO AUTOMATIZADO"},
    {"AO", "ACERTO ONLINE"},
    {"BC", "BANCOS CORRESPONDENTES"},
    {"BF", "ITAÚ BANKFONE"},
    {"BL", "ITAÚ BANKLINE"},
    {"B0", "OUTROS BANCOS – RECEBIMENTO OFF-LINE"},
    {"B1", "OUTROS BANCOS – PELO CÓDIGO DE BARRAS"},
    {"B2", "OUTROS BANCOS – PELA LINHA DIGITÁVEL"},
    {"B3", "OUTROS BANCOS – PELO AUTO ATENDIMENTO"},
    {"B4", "OUTROS BANCOS – RECEBIMENTO EM CASA LOTÉRICA"},
    {"B5", "OUTROS BANCOS – CORRESPONDENTE"},
    {"B6", "OUTROS BANCOS – TELEFONE"},
    {"B7", "OUTROS BANCOS – ARQUIVO ELETRÔNICO"},
    {"CC", "AGÊNCIA ITAÚ – COM CHEQUE DE OUTRO BANCO ou (CHEQUE ITAÚ)"},
    {"CI", "CORRESPONDENTE ITAÚ"},
    {"CK", "SISPAG – SISTEMA DE CONTAS A PAGAR ITAÚ"},
    {"CP", "AGÊNCIA ITAÚ – POR DÉBITO EM CONTA CORRENTE, CHEQUE ITAÚ OU DINHEIRO"},
    {"DG", "AGÊNCIA ITAÚ – CAPTURADO EM OFF-LINE"},
    {"LC", "PAGAMENTO EM CARTÓRIO DE PROTESTO COM CHEQUE"},
    {"EA", "TERMINAL DE CAIXA"},
    {"Q0", "AGENDAMENTO – PAGAMENTO AGENDADO VIA BANKLINE OU OUTRO CANAL ELETRÔNICO E LIQUIDADO NA DATA INDICADA"},
    {"RA", "DIGITAÇÃO – REALIMENTAÇÃO AUTOMÁTICA"},
    {"ST", "PAGAMENTO VIA SELTEC"},
};
// clang-format on

}  // namespace

// The reason arrives as an int, so a code printed as 03 in the file is 3 here, which is why the
// table keys carry no leading zeros. For a refused registration, 92 leads to the row about the
// DAC.
std::string TBancoItau::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    switch (tipo) {
        case toRetornoRegistroConfirmado: return DescreveMotivo(RegistroConfirmado, motivo);
        // A rejected carnê entry shares the table of refused registrations.
        case toRetornoRegistroRecusado:
        case toRetornoEntradaRejeitadaCarne: return DescreveMotivo(RegistroRecusado, motivo);
        case toRetornoAlteracaoDadosRejeitados: return DescreveMotivo(AlteracaoDadosRejeitados, motivo);
        case toRetornoBaixaRejeitada: return DescreveMotivo(BaixaRejeitada, motivo);
        case toRetornoChequeDevolvido: return DescreveMotivo(ChequeDevolvido, motivo);
        case toRetornoCobrancaContratual: return DescreveMotivo(CobrancaContratual, motivo);
        case toRetornoInstrucaoRejeitada: return DescreveMotivo(InstrucaoRejeitada, motivo);
        case toRetornoAlegacaoDoSacado: return DescreveMotivo(AlegacaoDoSacado, motivo);
        case toRetornoInstrucaoCancelada: return DescreveMotivo(InstrucaoCancelada, motivo);
        case toRetornoInstrucaoNegativacaoExpressaRejeitada:
            return DescreveMotivo(InstrucaoNegativacaoExpressaRejeitada, motivo);
        case toRetornoInstrucaoProtestoRejeitadaSustadaOuPendente:
            return DescreveMotivo(InstrucaoProtestoRejeitadaSustadaOuPendente, motivo);
        case toRetornoNegativacaoExpressaInformacional: return DescreveMotivo(NegativacaoExpressaInformacional, motivo);
        // Occurrence types without an Itaú table go to the general fallback, which sees only the
        // number and not the type. A new table has no effect until its type gets a case above.
        default: return OutrosMotivos(motivo);
    }
}

std::string TBancoItau::DescricaoCodigoLiquidacao(std::string_view codigo) {
    // Trimming comes first, so a padded field still matches: " bl " becomes "BL" and gives ITAÚ
    // BANKLINE. The last argument makes an unknown code come back as empty text.
    return DescreveMotivo(Liquidacoes, Maiusculas(Aparado(codigo)), "");
}

}  // namespace torvic::boleto
