/*
 * Turns the reason number that comes with a Santander occurrence into text.
 * DescricaoMotivoRejeicao picks the table first by layout and then, for CNAB 240, by the kind of
 * occurrence, since one number has different meanings in each table. Keys in the tables may be a
 * single number or a list of numbers and ranges.
 */
#include "boleto/banks/santander/santander.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo Liquidacao240[] = {
    {"1", "01-Por saldo"},
    {"2", "02-Por conta"},
    {"3", "03-No próprio banco"},
    {"4", "04-Compensação eletrônica"},
    {"5", "05-Compensação convencional"},
    {"6", "06-Arquivo magnético"},
    {"7", "07-Após feriado local"},
    {"8", "08-Em cartório"},
    {"9", "09-Pagamento Parcial"},
};

// The rows above the last cover exactly the numbers the last one lists: 1-65, 72, 90 and 92. None
// is in two rows: 16, 20 and 48, which have their own text, are left out of the DaListaComum
// ranges.
constexpr TMotivo Rejeicao240[] = {
    {"1", "Codigo do banco invalido"},
    {"2", "Codigo do registro detalhe invalido"},
    {"3", "Codigo do segmento invalido"},
    {"4", "Codigo do movimento nao permitido para carteira"},
    {"5", "Codigo de movimento invalido"},
    {"8", "Nosso numero invalido"},
    {"9", "Nosso numero duplicado"},
    {"10", "Carteira invalida"},
    {"16", "Data de vencimento invalida"},
    {"20", "Valor do titulo invalido"},
    {"21", "Especie do titulo invalida"},
    {"48", "CEP invalido"},
    {"63", "Entrada para titulo ja cadastrado"},
    {"72", "Entrada de título Sem Registro"},
    {"90", "Identificador/Quantidade de Parcelas de carnê invalido"},
    {"92", "Data de Desconto Inválida"},
    {"6 7 11-15 17-19 22-47 49-62 64 65", DaListaComum},
    {"1-65 72 90 92"},
};

// The last row lists far more numbers than have a text here: 9 is in it without a row of its own,
// while 23 and 227 are in neither.
constexpr TMotivo Rejeicao400[] = {
    {"1", "001-NOSSO NUMERO NAO NUMERICO"},
    {"2", "002-VALOR DO ABATIMENTO NAO NUMERICO"},
    {"3", "003-DATA VENCIMENTO NAO NUMERICA"},
    {"4", "004-CONTA COBRANCA NAO NUMERICA"},
    {"5", "005-CODIGO DA CARTEIRA NAO NUMERICO"},
    {"6", "006-CODIGO DA CARTEIRA INVALIDO"},
    {"7", "007-ESPECIE DO DOCUMENTO INVALIDA"},
    {"8", "008-UNIDADE DE VALOR NAO NUMERICA"},
    {"218", "218-BCO COMPENSACAO NAO NUMERICO (D3Q)"},
    {"246", "246-COD.BCO COMPENSACAO NAO NUMERICO (D3S)"},
    {"258", "258-VL.MORA NAO NUMERICO P.COD=4(D3P)"},
    {"1-22 24-30 39 41-49 51-82 84-87 89-124 126-136 138 140-142 144-152 154-158 160-170 199-202 218-226 "
     "228-229 246-254 258-261"},
};
// clang-format on

}  // namespace

std::string TBancoSantander::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    // CNAB 400 has a single table, so the occurrence is not looked at. The fallback pads the
    // number to three digits, 23 becoming 023, in line with texts such as "001-".
    if (Layout() == c400) return DescreveMotivo(Rejeicao400, motivo, OutrosMotivos(ZerosAEsquerda(motivo, 3)));
    // In CNAB 240 the occurrence decides the meaning: reason 3 is an invalid segment code for a
    // refusal and "03-No próprio banco" for a settlement.
    switch (tipo) {
        case toRetornoComandoRecusado:
        case toRetornoRegistroRecusado: return DescreveMotivo(Rejeicao240, motivo, "");
        case toRetornoLiquidado:
        case toRetornoLiquidadoEmCartorio:
        case toRetornoLiquidadoPorConta:
        case toRetornoLiquidadoSaldoRestante:
        case toRetornoLiquidadoSemRegistro: return DescreveMotivo(Liquidacao240, motivo, "");
        default: return OutrosMotivos(motivo);
    }
}

}  // namespace torvic::boleto
