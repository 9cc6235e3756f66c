/*
 * Maps the occurrence codes of Banrisul's files to the library's own enumerators and, for returns,
 * to the text shown to the user. The tables are built at compile time, and DefineCodigos places
 * them in the two fields that hold the bank's codes. Return codes are split into those common to
 * both layouts and those of CNAB 400 or CNAB 240, because one number may mean different things: 15
 * is a payment at the registry office in CNAB 400 and an immediate protest for bankruptcy in CNAB
 * 240.
 */
#include "boleto/banks/banrisul/banrisul.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Instrucoes = InstrucoesCom<2, 4, 5, 6, 9>({
    {toRemessaSustarProtesto, 10, 1, 10},
    {toRemessaAlterarNumeroDiasProtesto, 16, 1, 16},
    {toRemessaCancelarInstrucaoProtestoBaixa, 1, 18},
    {toRemessaCancelarInstrucaoProtesto, 1, 19},
    {toRemessaOutrasOcorrencias, 1, 31},
});

// A refused entry has code 3 in both layouts, so it stands here once and in neither of the tables
// below. A code may move here only if both layouts give it the same enumerator and the same text.
constexpr TCodigoRetorno Comuns[] = {
    {3, toRetornoRegistroRecusado, "03–Entrada Rejeitada"},
};

// The numbers 14, 68 and 69 are given in the template list alone, while a row brings its own
// enumerator and text. Keep a number in one of the two places. Row 999 cannot match a code as read
// from the file, since an occurrence there has two digits.
constexpr auto Cnab400 = RetornosCom<14, 68, 69>({
    {2, toRetornoRegistroConfirmado, "02–Confirmação de entrada"},
    {4, toRetornoBaixaLiquidadoEdital, "04-Baixa de Título Liquidado por Edital"},
    {6, toRetornoLiquidado, "06-Liquidação Normal"},
    {7, toRetornoLiquidadoParcialmente, "07-Liquidação Parcial"},
    {8, toRetornoLiquidadoSaldoRestante, "08-Baixa por Pagamento, Liquidação pelo Saldo"},
    {10, toRetornoBaixadoInstAgencia, "10-Baixado Conforme Instruções"},
    {12, toRetornoAbatimentoConcedido, "12-Concessão de Abatimento"},
    {13, toRetornoAbatimentoCancelado, "13-Cancelamento de Abatimento"},
    {15, toRetornoLiquidadoEmCartorio, "15-Pagamento em Cartório"},
    {16, toRetornoDadosAlterados, "16-Alteração de Dados"},
    {18, toRetornoAlteracaoInstrucao, "18-Alteração de Instruções"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação de Instrução Protesto"},
    {20, toRetornoInstrucaoCancelada, "20-Confirmação de Instrução para Sustar Protesto"},
    {21, toRetornoAguardandoAutorizacaoProtestoEdital, "21-Aguardando Autorização para Protesto por Edital"},
    {22, toRetornoProtestoSustado, "22-Protesto Sustado por Alteração de Vencimento e Prazo de Cartório"},
    {23, toRetornoEntradaEmCartorio, "23-Confirmação da Entrada em Cartório"},
    {25, toRetornoBaixadoPorDevolucao, "25-Devolução, Liquidado Anteriormente"},
    {26, toRetornoDevolvidoPeloCartorio, "26-Devolvido pelo Cartório - Erro de Informação"},
    {30, toRetornoCobrancaCreditar, "30-Cobrança a Creditar"},
    {31, toRetornoTransitoPagoCartorio, "31-Título em Trânsito pago em Cartório"},
    {32, toRetornoReembolsoTransferenciaDescontoVendor, "32-Reembolso e Transferência Desconto e Vendor ou Carteira em Garantia"},
    {33, toRetornoReembolsoDevolucaoDescontoVendor, "33-Reembolso e Devolução Desconto e Vendor"},
    {34, toRetornoReembolsoNaoEfetuado, "34-Reembolso não Efetuado por Falta de Saldo"},
    {40, toRetornoBaixaPorProtesto, "40-Baixa de Títulos Protestados"},
    {41, toRetornoDespesasProtesto, "41-Despesas de Aponte"},
    {42, toRetornoRecebimentoInstrucaoAlterarDados, "42-Alteração de Título"},
    {43, toRetornoRelacaoDeTitulos, "43-Relação de Títulos"},
    {44, toRetornoDebitoMensalTarifasManutencaoTitulosVencidos, "44-Manutenção Mensal"},
    {45, toRetornoSustacaoEnvioCartorio, "45-Sustação de Cartório e Envio de Título a Cartório"},
    {46, toRetornoDebitoTarifas, "46-Fornecimento de Formulário Pré-Impresso"},
    {47, toRetornoPagadorDDA, "47-Confirmação de Entrada-Pagador DDA"},
    {999, toRetornoEmTransito, "Outras ocorrências"},
});

// Several numbers change meaning against the CNAB 400 table: 4 is a change of carteira here and a
// settlement by public notice there, and 25 is a protest with write-off here and a returned title
// there. A row must therefore never be copied from one to the other by its number. Code 7 gives no
// text of its own.
constexpr TCodigoRetorno Cnab240[] = {
    {2, toRetornoRegistroConfirmado, "02–Entrada Confirmada"},
    {4, toRetornoTransferenciaCarteira, "04–Reembolso e Transf. ou Transf. de Carteira"},
    {5, toRetornoReembolsoDevolucaoDescontoVendor, "05–Reembolso e Devolucao Desconto e Vendor"},
    {6, toRetornoLiquidado, "06–Liquidação"},
    {7, toRetornoLiquidadoParcialmente},
    {9, toRetornoBaixado, "09–Baixa"},
    {11, toRetornoTituloEmSer, "11–Títulos em Carteira (em ser)"},
    {12, toRetornoAbatimentoConcedido, "12–Confirmação Recebimento Instrução de Abatimento"},
    {13, toRetornoAbatimentoCancelado, "13–Confirmação Recebimento Instrução de Cancelamento Abatimento"},
    {14, toRetornoVencimentoAlterado, "14–Confirmação Recebimento Instrução Alteração de Vencimento"},
    {15, toRetornoProtestoImediatoFalencia, "15–Confirmação de Protesto Imediato por Falencia"},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17–Liquidação Após Baixa ou Liquidação Título Não Registrado"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19–Confirmação Recebimento Instrução de Protesto"},
    {20, toRetornoInstrucaoCancelada, "20–Confirmação Recebimento Instrução de Sustação/Cancelamento de Protesto"},
    {23, toRetornoEntradaEmCartorio, "23–Remessa a Cartório"},
    {24, toRetornoReservado, "24–Reservado"},
    {25, toRetornoBaixaPorProtesto, "25–Protestado e Baixado"},
    {26, toRetornoInstrucaoRejeitada, "26–Instrução Rejeitada"},
    {27, toRetornoDadosAlterados, "27–Confirmação do Pedido de Alteração de Outros Dados"},
    {28, toRetornoDebitoTarifas, "28–Débito de Tarifas/Custo"},
    {30, toRetornoAlteracaoDadosRejeitados, "30–Alteração de Dados Rejeitada"},
    {999, toRetornoEmTransito, "AB – Cobrança a Creditar (em trânsito)*"},
};
// clang-format on

}  // namespace

// Replaces whatever the two fields held before. The tables have static storage, so they outlive
// any bank object that refers to them.
void TBancoBanrisul::DefineCodigos() {
    codigosRemessa_ = Instrucoes;
    // Designated initialisers must follow the order in which the members are declared. Naming them
    // also keeps the two layout tables from being exchanged unnoticed.
    codigosRetorno_ = {.Comuns = Comuns, .Cnab400 = Cnab400, .Cnab240 = Cnab240, .Repetem = "04"};
}

}  // namespace torvic::boleto
