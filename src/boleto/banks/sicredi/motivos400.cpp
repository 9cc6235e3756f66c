/*
 * Turns the reason code of a CNAB 400 return into a text for the user, with one table of reasons
 * for a kind of occurrence. DescricaoMotivo400 searches Tabelas for the kind and then the chosen
 * table for the reason. The kind has to come first, because a code changes its meaning between
 * tables: 4 is a protest fee in DebitoTarifas and a forbidden occurrence code in RegistroRecusado.
 * Two kinds about the credit bureau are handled outside Tabelas, and a kind with no table still
 * gets a text that shows the code.
 */
#include "boleto/banks/sicredi/sicredi.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo AbatimentoCancelado[] = {
    {"0", "00-Ocorrência aceita, abatimento cancelado"},
};

// The one key is a bare 0, while the text shows 00. Another reason under this kind gets the text
// from OutrosMotivos.
constexpr TMotivo AbatimentoConcedido[] = {
    {"0", "00-Ocorrência aceita, abatimento concedido"},
};

// Serves occurrence 10. Besides plain acceptance it knows 14, for a title that left the portfolio
// through protest.
constexpr TMotivo BaixadoInstAgencia[] = {
    {"0", "00-Ocorrência aceita, baixado cfe. instruções na agência"},
    {"14", "14-Titulo protestado"},
};

// Serves occurrence 9 under toRetornoBaixadoViaArquivo. The other kind with that code,
// toRetornoBaixado, has no row in Tabelas.
constexpr TMotivo BaixadoViaArquivo[] = {
    {"0", "00-Ocorrência aceita, baixado automaticamente via arquivo"},
};

// Occurrence 24 already names the postal code as the cause, so 48 is its one reason.
// RegistroRecusado has the same code and text for a refusal under the general kind.
constexpr TMotivo EntradaRejeitaCEPIrregular[] = {
    {"48", "48-CEP irregular"},
};

// Reason 0 means settlement at the notary's office here and normal settlement in Liquidado, so the
// two kinds can't share a table.
constexpr TMotivo LiquidadoEmCartorio[] = {
    {"0", "00-Ocorrência aceita, liquidação em cartório"},
};

// The reason travels as text and not as a number, which is what allows letter codes such as M2 as
// keys.
constexpr TMotivo OcorrenciasDoSacado[] = {
    {"M2", "M2-Não reconhecimento da dívida pelo sacado"},
};

// The keys have one letter because the answer to a protest order is one character. For occurrence
// 19, cnab400.cpp takes it from column 295 and leaves out the two-character reasons.
constexpr TMotivo RecebimentoInstrucaoProtestar[] = {
    {"A", "A-Aceito"},
    {"D", "D-Desprezado"},
};

// Serves occurrence 20. It is separate from the table for the protest order, whose answers are A
// and D.
constexpr TMotivo RecebimentoInstrucaoSustarProtesto[] = {
    {"0", "00-Ocorrência aceita, sustação de protesto"},
};

// Explains an accepted entry only. The reasons for a refused one are in RegistroRecusado, which
// has no 0.
constexpr TMotivo RegistroConfirmado[] = {
    {"0", "00-Ocorrência aceita, entrada confirmada"},
};

// Belongs to a due date that was changed. The receipt of such an instruction, occurrence 14, is
// another kind with no row in Tabelas, so it does not reach this text.
constexpr TMotivo VencimentoAlterado[] = {
    {"0", "00-Ocorrência aceita, vencimento alterado"},
};

// Serves occurrence 84. N4 and N5 stand again in the next table with the same words, so a new
// wording has to be made in both.
constexpr TMotivo ExclusaoENegativacaoPorOutrosMotivos[] = {
    {"N1", "N1-Decurso de Prazo"},
    {"N2", "N2-Determinação Judicial"},
    {"N3", "N3-Solicitação de Empresa Conveniada"},
    {"N4", "N4-Devolução de Comunicado pelos Correios"},
    {"N5", "N5-Diversos"},
};

// Serves occurrence 85, with the last two reasons of the table above. N1, N2 and N3 are listed for
// an exclusion only and get the text from OutrosMotivos here.
constexpr TMotivo OcorrenciaInformacionalPorOutrosMotivos[] = {
    {"N4", "N4-Devolução de Comunicado pelos Correios"},
    {"N5", "N5-Diversos"},
};

// Tabelas does not list this table. DescricaoMotivo400 picks it itself for occurrences 81 and 83,
// a refused entry and a refused exclusion, and pairs it with a different fallback text.
constexpr TMotivo EntradaDeNegativacaoRejeitada[] = {
    {"S1", "S1 – Rejeitado pela empresa de negativação parceira."},
};

// Serves occurrence 30. No code occurs twice, so the order of the rows, letters before numbers,
// has no effect on which text is found.
constexpr TMotivo AlteracaoDadosRejeitados[] = {
    {"C5", "C5-Título rejeitado pela centralizadora"},
    {"C6", "C6-Título já liquidado"},
    {"C7", "C7-Título já baixado"},
    {"1", "01-Código do Banco inválido"},
    {"5", "05-Código da ocorrência não numérico"},
    {"8", "08-Nosso número inválido"},
    {"15", "15-Agência\\Carteira\\Conta\\nosso número inválidos"},
    {"28", "28-Não implementado"},
    {"29", "29-Valor do desconto maior/igual ao valor do título"},
    {"33", "33-Valor do abatimento inválido"},
    {"34", "34-Valor do abatimento maior/igual ao valor do título"},
    {"38", "38-Prazo para protesto inválido"},
    {"39", "39-Pedido de protesto não permitido para o título"},
    {"40", "40-Título com ordem de protesto emitido"},
    {"60", "60-Movimento para título não cadastrado"},
};

// Shares several codes with AlteracaoDadosRejeitados, among them C5, C6, C7 and 60, but A1, 0, 7
// and 10 are found only here. The doubled backslashes in the source print as single ones.
constexpr TMotivo BaixaRejeitada[] = {
    {"A1", "A1-Praça do sacado não cadastrada"},
    {"C6", "C6-Título já liquidado"},
    {"C5", "C5-Título rejeitado pela centralizadora"},
    {"C7", "C7-Título já baixado"},
    {"0", "00-Ocorrência aceita, baixa rejeitada"},
    {"7", "07-Agência\\Conta\\dígito inválidos"},
    {"8", "08-Nosso número inválido"},
    {"10", "10-Carteira inválida"},
    {"15", "15-Agência\\Carteira\\Conta\\nosso número inválidos"},
    {"40", "40-Título com ordem de protesto emitida"},
    {"60", "60-Movimento para título não cadastrado"},
};

// Serves occurrence 28. Numbers 3, 4 and 8 name fees here and errors in RegistroRecusado. The
// codes also differ from CNAB 240: upkeep of an overdue title is A9 here and 2 in the table of
// motivos240.cpp.
constexpr TMotivo DebitoTarifas[] = {
    {"A9", "A9-Tarifa de manutenção de título vencido"},
    {"B1", "B1-Tarifa de baixa da carteira"},
    {"B2", "B2-Não implementado"},
    {"B3", "B3-Tarifa de registro de entrada do título"},
    {"E1", "E1-Não implementado"},
    {"F5", "F5-Tarifa de entrada na rede SICREDI"},
    {"S4", "S4-Tarifa de inclusão negativação"},
    {"S5", "S5-Tarifa de exclusão negativação"},
    {"3", "03-Tarifa de sustação"},
    {"4", "04-Tarifa de protesto"},
    {"8", "08-Tarifa de custas de protesto"},
};

// Serves occurrence 23. The texts all say that the title was accepted in spite of something
// irregular, so they are remarks and not refusals. G4 is also a key in InstrucaoRejeitada, with
// its own wording.
constexpr TMotivo EntradaEmCartorio[] = {
    {"G2", "G2-Título aceito: sem a assinatura do sacado"},
    {"G3", "G3-Título aceito: rasurado ou rasgado"},
    {"G4", "G4-Título aceito: falta título(agência cedente deverá enviá-lo)"},
    {"G6", "G6-Título aceito: sem endosso ou cedente irregular"},
    {"G7", "G7-Título aceito: valor por extenso diferente do valor numérico"},
};

// The X codes form two groups. X1 to X5 are adjustments by the central office; X0 and X6 to XB are
// payments by cheque. From X6 on the hold grows by 24 hours a step, with XA and XB following X9:
// X8 is 72 hours, XA 120 and XB 144.
constexpr TMotivo Liquidado[] = {
    {"A8", "A8-Recebimento da liquidação fora da rede Sicredi - via compensação eletrônica"},
    {"C7", "C7-Título já baixado"},
    {"H5", "H5-Recebimento de liquidação fora da rede Sicredi - VLB Inferior - Via compensação"},
    {"H6", "H6-Recebimento de liquidação fora da rede Sicredi - VLB Superior - Via compensação"},
    {"H8", "H8-Recebimento de liquidação fora da rede Sicredi - Contingência Via Compe"},
    {"X1", "X1-Regularização centralizadora - Rede Sicredi"},
    {"X2", "X2-Regularização centralizadora - Compensação"},
    {"X3", "X3-Regularização centralizadora - Banco correspondente"},
    {"X4", "X4-Regularização centralizadora - VLB Inferior - via Compensação"},
    {"X5", "X5-Regularização centralizadora - VLB Superior - via Compensação"},
    {"X0", "X0-Pago com cheque"},
    {"X6", "X6-Pago com cheque - bloqueado 24 horas"},
    {"X7", "X7-Pago com cheque - bloqueado 48 horas"},
    {"X8", "X8-Pago com cheque - bloqueado 72 horas"},
    {"X9", "X9-Pago com cheque - bloqueado 96 horas"},
    {"XA", "XA-Pago com cheque - bloqueado 120 horas"},
    {"XB", "XB-Pago com cheque - bloqueado 144 horas"},
    {"C6", "C6-Título já Liquidado"},
    {"0", "00-Ocorrência aceita, liquidação normal"},
};

// Serves occurrence 17. Its seven codes are all in Liquidado too, but 0 is worded for a settlement
// after write-off. There are no X codes here, so a cheque reason gets the text from OutrosMotivos.
constexpr TMotivo LiquidadoAposBaixaOuNaoRegistro[] = {
    {"A8", "A8-Recebimento da liquidação fora da rede Sicredi - via compensação eletrônica"},
    {"C6", "C6-Título já liquidado"},
    {"H5", "H5-Recebimento de liquidação fora da rede Sicredi - VLB Inferior - via compensação"},
    {"H6", "H6-Recebimento de liquidação fora da rede Sicredi - VLB Superior - via compensação"},
    {"H8", "H8-Recebimento de liquidação fora da rede Sicredi - Contingência via compe"},
    {"C7", "C7-Título já baixado"},
    {"0", "00-Ocorrência aceita, liquidação após baixa"},
};

// Serves occurrence 32. The last row has no text: it repeats, as ranges and single codes, the
// codes that have a text above, so 38-41 stands for the rows 38, 39, 40 and 41. A code added or
// removed above has to be added or removed there as well, or the two no longer agree.
constexpr TMotivo InstrucaoRejeitada[] = {
    {"1", "01-Código do Banco inválido"},
    {"2", "02-Código do registro detalhe inválido"},
    {"3", "03-Código da ocorrência inválido"},
    {"4", "04-Código de ocorrência não permitida para a carteira"},
    {"41", "41-Pedido cancelamento/sustação sem instrução de protesto"},
    {"60", "60-Movimento para título não cadastrado"},
    {"A1", "A1-Praça do sacado não cadastrada"},
    {"A2", "A2-Tipo de cobrança do título divergente com a praça do sacado"},
    {"A3", "A3-Cooperativa/agência depositária divergente: atualiza o cadastro de praças da Coop./agência beneficiária"},
    {"A4", "A4-Cedente não cadastrado ou possui CNPJ/CPF inválido"},
    {"C5", "C5-Título rejeitado pela centralizadora"},
    {"G4", "G4-Título aceito: Falta título (cooperativa/ag. beneficiária deverá enviá-lo)"},
    {"L6", "L6-Tipo de comando de instrução inválida para beneficiário pessoa física."},
    {"5", "05-Código de ocorrência não é numérico"},
    {"7", "07-Agência, conta ou dígito inválido"},
    {"8", "08-Nosso número inválido"},
    {"10", "10-Carteira inválida"},
    {"15", "15-Agência, carteira, conta ou nosso número inválido"},
    {"16", "16-Vencimento inválido"},
    {"17", "17-Vencimento antes da emissão"},
    {"21", "21-Espécie do título inválida"},
    {"22", "22-Carteira não aceita essa espécie de título"},
    {"24", "24-Data de emissão inválida"},
    {"29", "29-Desconto igual ou maior que o título"},
    {"31", "31-Título já tem desconto concedido"},
    {"33", "33-Valor do abatimento inválido"},
    {"34", "34-Abatimento igual ou maior que o título"},
    {"36", "36-Título já tem abatimento concedido"},
    {"38", "38-Prazo de protesto inválido"},
    {"39", "39-Título não admite pedido de protesto"},
    {"40", "40-Título já tem ordem de protesto"},
    {"45", "45-Nome do pagador em falta ou inválido"},
    {"46", "46-CPF/CNPJ do pagador inválido"},
    {"47", "47-Falta o endereço do pagador"},
    {"A5", "A5-Pagador não cadastrado"},
    {"A6", "A6-Data da instrução ou ocorrência inválida"},
    {"B4", "B4-Tipo de moeda inválido"},
    {"B5", "B5-Tipo de desconto ou de juros inválido"},
    {"B6", "B6-Mensagem padrão não cadastrada"},
    {"B7", "B7-Seu número inválido"},
    {"B8", "B8-Percentual de multa inválido"},
    {"B9", "B9-Valor ou percentual de juros inválido"},
    {"C4", "C4-Centralizadora ainda não confirmou o título"},
    {"C6", "C6-Título já foi pago"},
    {"C7", "C7-Título já foi baixado"},
    {"C8", "C8-Mesma instrução já aguarda confirmação"},
    {"C9", "C9-Não há abatimento confirmado antes desta instrução"},
    {"D1", "D1-Título ainda não venceu"},
    {"D2", "D2-Espécie do documento não permite protesto"},
    {"F3", "F3-Título caucionado ou descontado não aceita a instrução"},
    {"F7", "F7-Falta o comprovante da prestação de serviço"},
    {"F8", "F8-Nome do beneficiário incompleto ou errado"},
    {"F9", "F9-CPF/CNPJ não é do nome informado"},
    {"G1", "G1-CPF/CNPJ não combina com a espécie do título"},
    {"G5", "G5-Praça de pagamento não combina com o endereço"},
    {"G8", "G8-Saldo maior que o valor do título"},
    {"G9", "G9-Tipo de endosso inválido"},
    {"H1", "H1-Nome do pagador incompleto ou errado"},
    {"I9", "I9-Confirmar se há dois emitentes e dar os dados de ambos"},
    {"J3", "J3-Rua ou número do endereço não existe"},
    {"J8", "J8-Título preenchido com erro"},
    {"K1", "K1-Título apresentado duas vezes"},
    {"K9", "K9-Título é de outra jurisdição"},
    {"L3", "L3-Apresentante não aceita publicar edital"},
    {"L4", "L4-Dados do sacador em branco ou inválidos"},
    {"1-5 7-8 10 15-17 21-22 24 29 31 33-34 36 38-41 45-47 60 A1 A2 A3 A4 A5 A6 B4 B5 B6 B7 B8 B9 C4 C5 C6 C7 "
     "C8 C9 D1 D2 F3 F7 F8 F9 G1 G4 G5 G8 G9 H1 I9 J3 J8 K1 K9 L3 L4 L6"},
};

// Ends like InstrucaoRejeitada with a row that repeats the codes above it: 44-50 stands for the
// seven rows from 44 to 50, wherever they are in the table. Codes found in both tables can have
// different words, as C5 does, so a text has to be changed in the table of its own occurrence.
constexpr TMotivo RegistroRecusado[] = {
    {"2", "02-Código do registro detalhe inválido"},
    {"4", "04-Código da ocorrência não permitida para a carteira"},
    {"9", "09-Nosso número duplicado"},
    {"44", "44-Agência cedente não prevista"},
    {"47", "47-Endereco do sacado não informado"},
    {"63", "63-Entrada para título já cadastrado"},
    {"A3", "A3-Agência depositária divergente: atualiza o cadastro de praças da agência cedente"},
    {"A4", "A4-Beneficiário não cadastrado ou possui CNPJ/CPF inválido (Título emitido contendo Sacado e Emitente iguais)"},
    {"C3", "C3-Campo alterado na instrução “31 – alteração de outros dados” inválido"},
    {"J4", "J4-Falta endossodo favorecido para o apresentante"},
    {"K2", "K2-Título ja protestado"},
    {"L7", "L7-Não permitido cadastro de boleto com negativação automática e protesto automático simultaneamente"},
    {"D9", "D9-Registro mensagem para título não cadastrado"},
    {"3", "03-Código de ocorrência inválido"},
    {"5", "05-Código de ocorrência não é numérico"},
    {"8", "08-Nosso número inválido"},
    {"10", "10-Carteira inválida"},
    {"16", "16-Vencimento inválido"},
    {"18", "18-Vencimento fora do prazo da operação"},
    {"20", "20-Valor do título inválido"},
    {"21", "21-Espécie do título inválida"},
    {"22", "22-Carteira não aceita essa espécie de título"},
    {"24", "24-Data de emissão inválida"},
    {"38", "38-Prazo de protesto inválido"},
    {"45", "45-Nome do pagador em falta ou inválido"},
    {"46", "46-CPF/CNPJ do pagador inválido"},
    {"48", "48-CEP irregular"},
    {"49", "49-CPF/CNPJ do sacador/avalista inválido"},
    {"50", "50-Falta o sacador/avalista"},
    {"A1", "A1-Praça do pagador não cadastrada"},
    {"A2", "A2-Tipo de cobrança não combina com a praça do pagador"},
    {"A6", "A6-Data da instrução ou ocorrência inválida"},
    {"B4", "B4-Tipo de moeda inválido"},
    {"B5", "B5-Tipo de desconto ou de juros inválido"},
    {"B6", "B6-Mensagem padrão não cadastrada"},
    {"B7", "B7-Seu número inválido"},
    {"B8", "B8-Percentual de multa inválido"},
    {"B9", "B9-Valor ou percentual de juros inválido"},
    {"C1", "C1-Data limite do desconto inválida"},
    {"C2", "C2-Indicação de aceite inválida"},
    {"C4", "C4-Centralizadora ainda não confirmou o título"},
    {"C5", "C5-Centralizadora recusou o título"},
    {"C6", "C6-Título já foi pago"},
    {"C7", "C7-Título já foi baixado"},
    {"C8", "C8-Mesma instrução já aguarda confirmação"},
    {"C9", "C9-Não há abatimento confirmado antes desta instrução"},
    {"D5", "D5-Quantidade de boletos pré-impressos pedida é inválida"},
    {"D7", "D7-Falta a cidade ou a UF do pagador"},
    {"F6", "F6-Nosso número ou parcela fora de sequência"},
    {"H7", "H7-Espécie exige beneficiário ou avalista pessoa jurídica"},
    {"H9", "H9-Dados do título não conferem com o arquivo"},
    {"I1", "I1-Pagador e sacador/avalista são a mesma pessoa"},
    {"I2", "I2-Protesto só um dia útil depois do vencimento"},
    {"I3", "I3-Data de vencimento rasurada"},
    {"I4", "I4-Vencimento por extenso difere do numérico"},
    {"I5", "I5-Título sem data de vencimento"},
    {"I6", "I6-Duplicata sem comprovante autenticado ou declaração"},
    {"I7", "I7-Comprovante ilegível"},
    {"I8", "I8-Nome pedido não é o do emitente nem o do pagador"},
    {"I9", "I9-Confirmar se há dois emitentes e dar os dados de ambos"},
    {"J1", "J1-Endereço do pagador igual ao do sacador ou portador"},
    {"J2", "J2-Endereço do apresentante em falta ou incompleto"},
    {"J3", "J3-Rua ou número do endereço não existe"},
    {"J5", "J5-Data de emissão rasurada"},
    {"J6", "J6-Falta assinatura no título"},
    {"J7", "J7-Nome do apresentante em falta, incompleto ou errado"},
    {"J8", "J8-Título preenchido com erro"},
    {"J9", "J9-Direito de regresso do título já venceu"},
    {"K1", "K1-Título apresentado duas vezes"},
    {"K3", "K3-Letra de câmbio vencida sem aceite do pagador"},
    {"K4", "K4-Falta a declaração de saldo assinada"},
    {"K5", "K5-Contrato de câmbio sem a conta gráfica"},
    {"K6", "K6-Falta o documento em papel"},
    {"K7", "K7-Pagador falecido"},
    {"K8", "K8-Pagador mostrou a quitação do título"},
    {"K9", "K9-Título é de outra jurisdição"},
    {"L1", "L1-Título emitido antes da concordata do pagador"},
    {"L2", "L2-Pagador está na lista de falências"},
    {"L3", "L3-Apresentante não aceita publicar edital"},
    {"L4", "L4-Dados do sacador em branco ou inválidos"},
    {"2-5 8-10 16 18 20-22 24 38 44-50 63 A1 A2 A3 A4 A6 B4 B5 B6 B7 B8 B9 C1 C2 C3 C4 C5 C6 C7 C8 C9 D5 D7 D9 "
     "F6 H7 H9 I1 I2 I3 I4 I5 I6 I7 I8 I9 J1 J2 J3 J4 J5 J6 J7 J8 J9 K1 K2 K3 K4 K5 K6 K7 K8 K9 L1 L2 L3 L4 L7"},
};

// Pairs a kind of occurrence with its reasons. A kind stands here once, so the order of the rows
// has no effect. The tables must be defined above this array, which is a compile-time constant. A
// new row also changes the fallback for its kind, from "Motivos não identificados" to the text of
// OutrosMotivos.
constexpr std::pair<TEspecieOcorrencia, TMotivos> Tabelas[] = {
    {toRetornoAbatimentoCancelado, AbatimentoCancelado},
    {toRetornoAbatimentoConcedido, AbatimentoConcedido},
    {toRetornoAlteracaoDadosRejeitados, AlteracaoDadosRejeitados},
    {toRetornoBaixaRejeitada, BaixaRejeitada},
    {toRetornoBaixadoInstAgencia, BaixadoInstAgencia},
    {toRetornoBaixadoViaArquivo, BaixadoViaArquivo},
    {toRetornoDebitoTarifas, DebitoTarifas},
    {toRetornoEntradaEmCartorio, EntradaEmCartorio},
    {toRetornoEntradaRejeitaCEPIrregular, EntradaRejeitaCEPIrregular},
    {toRetornoExclusaoENegativacaoPorOutrosMotivos, ExclusaoENegativacaoPorOutrosMotivos},
    {toRetornoInstrucaoRejeitada, InstrucaoRejeitada},
    {toRetornoLiquidado, Liquidado},
    {toRetornoLiquidadoAposBaixaOuNaoRegistro, LiquidadoAposBaixaOuNaoRegistro},
    {toRetornoLiquidadoEmCartorio, LiquidadoEmCartorio},
    {toRetornoOcorrenciaInformacionalPorOutrosMotivos, OcorrenciaInformacionalPorOutrosMotivos},
    {toRetornoOcorrenciasDoSacado, OcorrenciasDoSacado},
    {toRetornoRecebimentoInstrucaoProtestar, RecebimentoInstrucaoProtestar},
    {toRetornoRecebimentoInstrucaoSustarProtesto, RecebimentoInstrucaoSustarProtesto},
    {toRetornoRegistroConfirmado, RegistroConfirmado},
    {toRetornoRegistroRecusado, RegistroRecusado},
    {toRetornoVencimentoAlterado, VencimentoAlterado},
};
// clang-format on

}  // namespace

// Tries three cases in turn: a kind with a row in Tabelas, the two refusals about the credit
// bureau, and the kinds left over.
std::string TBancoSicredi::DescricaoMotivo400(TEspecieOcorrencia tipo, std::string_view motivo) {
    for (const auto& [ocorrencia, tabela] : Tabelas) {
        // Returns at the first row for the kind, whether or not the reason is in its table. An
        // unlisted reason therefore gets the text from OutrosMotivos and does not reach the
        // fallback at the end.
        if (ocorrencia == tipo) return DescreveMotivo(tabela, motivo, OutrosMotivos(motivo));
    }
    // A refused entry and a refused exclusion share one table, so S1 reads the same under
    // occurrences 81 and 83.
    const bool negativacao =
        tipo == toRetornoEntradaDeNegativacaoRejeitada || tipo == toRetornoExlusaoDeNegativacaoRejeitada;
    // A kind left over is looked up in an empty table, so only the fallback can answer: reason "5"
    // on occurrence 12 gives "05 - Motivos não identificados". Under the two credit-bureau kinds,
    // a reason other than S1 ends the same way.
    return DescreveMotivo(negativacao ? EntradaDeNegativacaoRejeitada : TMotivos(), motivo,
                          ZerosAEsquerda(motivo, 2) + " - Motivos não identificados");
}

}  // namespace torvic::boleto
