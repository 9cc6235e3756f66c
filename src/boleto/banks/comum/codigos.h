#pragma once

#include "boleto/codigos.h"
#include "boleto/titulo.h"

/// Code tables that several banks have in common.
namespace torvic::boleto {

// clang-format off
/// Of HSBC, Nordeste and Mercantil.
inline constexpr TCodigoRemessa InstrucoesComuns[] = {
    {toRemessaBaixar, 2, 2, 2},
    {toRemessaConcederAbatimento, 4, 4, 4},
    {toRemessaCancelarAbatimento, 5, 5, 5},
    {toRemessaAlterarVencimento, 6, 6, 6},
    {toRemessaAlterarNumeroControle, 8, 8, 8},
    {toRemessaProtestar, 9, 9, 9},
    {toRemessaCancelarInstrucaoProtestoBaixa, 18, 18, 18},
    {toRemessaCancelarInstrucaoProtesto, 19, 19, 19},
    {toRemessaOutrasOcorrencias, 31, 31, 31},
};

/// Of HSBC and Nordeste, which add a few of their own.
inline constexpr TCodigoRetorno RetornosComuns[] = {
    {2, toRetornoRegistroConfirmado, "02-Entrada Confirmada"},
    {6, toRetornoLiquidado, "06-Liquidação normal"},
    {9, toRetornoBaixadoViaArquivo, "09-Baixado Automaticamente via Arquivo"},
    {10, toRetornoBaixadoInstAgencia, "10-Baixado conforme instruções da Agência"},
    {11, toRetornoTituloEmSer, "11-Em Ser - Arquivo de Títulos pendentes"},
    {12, toRetornoAbatimentoConcedido, "12-Abatimento Concedido"},
    {13, toRetornoAbatimentoCancelado, "13-Abatimento Cancelado"},
    {14, toRetornoVencimentoAlterado, "14-Vencimento Alterado"},
    {15, toRetornoLiquidadoEmCartorio, "15-Liquidação em Cartório"},
    {16, toRetornoLiquidado},
    {16, toRetornoTituloPagoEmCheque, "16-Titulo Pago em Cheque - Vinculado", SoDescreve},
    {17, toRetornoLiquidadoAposBaixaOuNaoRegistro, "17-Liquidação após baixa ou Título não registrado"},
    {18, toRetornoAcertoDepositaria, "18-Acerto de Depositária"},
    {19, toRetornoRecebimentoInstrucaoProtestar, "19-Confirmação Recebimento Instrução de Protesto"},
    {20, toRetornoRecebimentoInstrucaoSustarProtesto, "20-Confirmação Recebimento Instrução Sustação de Protesto"},
    {21, toRetornoAcertoControleParticipante, "21-Acerto do Controle do Participante"},
    {22, toRetornoRecebimentoInstrucaoAlterarDados, "22-Titulo com Pagamento Cancelado"},
    {23, toRetornoEncaminhadoACartorio, "23-Entrada do Título em Cartório"},
    {24, toRetornoEntradaRejeitaCEPIrregular, "24-Entrada rejeitada por CEP Irregular"},
    {27, toRetornoBaixaRejeitada, "27-Baixa Rejeitada"},
    {28, toRetornoDebitoTarifas, "28-Débito de tarifas/custas"},
    {29, toRetornoOcorrenciasDoSacado, "29-Ocorrências do Sacado"},
    {30, toRetornoAlteracaoOutrosDadosRejeitada, "30-Alteração de Outros Dados Rejeitados"},
    {32, toRetornoComandoRecusado, "32-Instrução Rejeitada"},
    {33, toRetornoRecebimentoInstrucaoAlterarDados},
    {34, toRetornoRetiradoDeCartorio, "34-Retirado de Cartório e Manutenção Carteira"},
    {35, toRetornoDesagendamentoDebitoAutomatico, "35-Desagendamento do débito automático"},
    {99, toRetornoRegistroRecusado},
};
// clang-format on

/// The reasons of Bradesco, HSBC and Nordeste.
std::string DescricaoMotivoComum(TEspecieOcorrencia tipo, int motivo);

/// The few kinds of document that Santander and Safra take in CNAB 240, by abbreviation or by code. Another throws.
inline std::string EspecieRestrita240(const TTitulo& titulo) {
    constexpr std::string_view especies = "DM=02 DS=04 NP=12 NR=13 RC=17 AP=20 CH=97 ND=98";
    std::string codigo = Traduz(Aparado(titulo.EspecieDoc), especies, titulo.EspecieDoc);
    if (TraduzDeVolta(codigo, especies).empty()) throw TErro("Espécie de documento informada incorretamente!");
    return codigo;
}

}  // namespace torvic::boleto
