/*
 * Describes the reasons of return occurrences for banks that share one set of words. The caller
 * says whether its bank follows the widely shared list and in which layout; that list is tried
 * first, and an empty answer sends the search on to the tables here, one for each kind of
 * occurrence. An occurrence without a table ends in the general fallback. The tables are
 * constants, and several close with a row that has codes but no text.
 */
#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo AlteracaoOutrosDadosRejeitada[] = {
    {"1", "01-Código do Banco inválido"},
    {"48", "48-Cep Inválido"},
    {"91", "91-E-mail sacado não recebido"},
    {"1 4-5 8 15-18 24 26-34 38-40 42 46 48 53-54 57-58 60 79-80 85 88 91"},
};

// There is no closing row of bare codes here, so these five are the only reasons the table knows.
constexpr TMotivo BaixadoInstAgencia[] = {
    {"0", "00-Baixado conforme instrucoes na agencia"},
    {"14", "14-Titulo protestado"},
    {"15", "15-Titulo excluido"},
    {"16", "16-Titulo baixado pelo banco por decurso de prazo"},
    {"20", "20-Titulo baixado e transferido para desconto"},
};

// Zero is a real reason in this table and in several others, not a sign that the field was empty.
constexpr TMotivo BaixadoViaArquivo[] = {
    {"0", "00-Ocorrencia aceita"},
    {"10", "10=Baixa comandada pelo cliente"},
};

constexpr TMotivo BaixaRejeitada[] = {
    {"7", "07-Agencia\\Conta\\Digito invalidos"},
    {"42", "42-Codigo para baixa/devolucao via Telebradesco invalido"},
    {"77", "70-Transferencia para desconto nao permitido para a carteira"},
    {"4 7-8 10 15 40 42 60 77 85"},
};

// The closing row repeats 1, 2 and 94, which have words above it. Rows with text stand first
// throughout these tables, and a new one should too.
constexpr TMotivo ComandoRecusado[] = {
    {"1", "01-Código do Banco inválido"},
    {"2", "02-Código do registro detalhe inválido"},
    {"94", "94-Título Penhorado – Instrução Não Liberada pela Agência"},
    {"1-2 4-5 7-8 10 15-18 20-22 24 28-31 33-34 36 38-42 45-48 50 53 60 85-86 94"},
};

// Codes 13 to 20 fall in the closing range 12-107 without words. In CNAB 240 they never get this
// far, because `Tarifas240` describes them first.
constexpr TMotivo DebitoTarifas[] = {
    {"2", "02-Tarifa de permanência título cadastrado"},
    {"4", "04-Tarifa de protesto"},
    {"8", "08-Custas de protesto"},
    {"12", "12-Tarifa de registro"},
    {"110", "110-Tarifa reg/pagto Bradesco Expresso"},
    {"3", "03-Tarifa de sustação"},
    {"5", "05-Tarifa de outras instruções"},
    {"6", "06-Tarifa de outras ocorrências"},
    {"2-6 8 12-107 110"},
};

constexpr TMotivo DesagendamentoDebitoAutomatico[] = {
    {"81", "81-Tentativas esgotadas, baixado"},
    {"82", "82-Tentativas esgotadas, pendente"},
    {"83", "83-Cancelado pelo Sacado e Mantido Pendente, conforme negociação"},
    {"84", "84-Cancelado pelo sacado e baixado, conforme negociação"},
};

constexpr TMotivo EntradaRejeitaCEPIrregular[] = {
    {"48", "48-CEP invalido"},
};

constexpr TMotivo Liquidado[] = {
    {"0", "00-Titulo pago com dinheiro"},
    {"15", "15-Titulo pago com cheque"},
    {"42", "42-Rateio nao efetuado"},
};

// Serves two occurrences: payment at a notary's office, and payment after a write-off or without
// registration. It has no row for 42, which only the ordinary payment has.
constexpr TMotivo LiquidadoEmCartorio[] = {
    {"0", "00-Pago com dinheiro"},
    {"15", "15-Pago com cheque"},
};

constexpr TMotivo OcorrenciasDoSacado[] = {
    {"78", "78-Sacado alega que faturamento e indevido"},
    {"116", "116-Sacado aceita/reconhece o faturamento"},
};

constexpr TMotivo RegistroConfirmado[] = {
    {"0", "00-Ocorrencia aceita"},
    {"48", "48-CEP invalido"},
    {"67", "67-Débito automático agendado"},
    {"0-1 4 15 17 21 24 38-39 43 45-48 50 53-54 67-73 75 86 89-90"},
};

// Here 7, 9, 48 and 63 are worded without their number in front, while 2 has it.
constexpr TMotivo RegistroRecusado[] = {
    {"2", "02-Codigo do registro detalhe invalido"},
    {"7", "Agencia\\Conta\\Digito invalido"},
    {"9", "Nosso numero duplicado"},
    {"63", "Entrada para titulo ja cadastrado"},
    {"48", "CEP invalido"},
    {"2-5 7-10 13 16 18 20-22 24 28 38 44-48 50 63 65-66 68-75"},
};

/// The codes that mean what they do in the list that most banks share: in both layouts, and in CNAB 240 alone.
constexpr struct {
    // This list is searched before the tables above, so a code placed in it hides the words they
    // have for it. No code with its own text there is listed here for the same occurrence: a
    // refused entry has its own words for 2, 7, 9, 48 and 63, and those are left out of its row.
    TEspecieOcorrencia Tipo;
    std::string_view Ambos, So240;
} DaLista[] = {
    {toRetornoRegistroConfirmado,
     "1 4 15 17 21 24 38 39 43 45-47 50 53 54 86",
     "68-73 75 89 90"},
    {toRetornoRegistroRecusado,
     "4 8 10 13 16 18 20-22 24 28 38 45-47 50",
     "3 5 44 65 66 68-75"},
    {toRetornoComandoRecusado,
     "4 7 8 10 15-18 20-22 24 28-31 33 34 36 38-42 45-48 50 53 60 85 86",
     "5"},
    {toRetornoBaixaRejeitada,
     "4 8 10 40 60 85",
     ""},
    {toRetornoAlteracaoOutrosDadosRejeitada,
     "4 8 15-18 24 26-34 38-40 42 46 53 54 57 58 60 79 80 85",
     "5 88"},
};

// Adds to `DebitoTarifas` and repeats none of the codes that have text there.
constexpr TMotivo Tarifas240[] = {
    {"13", "13-Tarifa de registro, cobrada na baixa ou liquidação"},
    {"14", "14-Tarifa de reapresentação automática"},
    {"15", "15-Tarifa de rateio de crédito"},
    {"16", "16-Tarifa de informação por fax"},
    {"17", "17-Tarifa por prorrogar o vencimento"},
    {"18", "18-Tarifa por alterar abatimento ou desconto"},
    {"19", "19-Tarifa do arquivo mensal de títulos em ser"},
    {"20", "20-Tarifa de boleto pré-emitido pelo banco"},
};
// clang-format on

std::string DescricaoNaLista(TEspecieOcorrencia tipo, int motivo, bool cnab240) {
    // Tariffs have no row in `DaLista`, so they are answered before the loop. The empty third
    // argument lets an unlisted tariff come back empty and go on to `DebitoTarifas`.
    if (cnab240 && tipo == toRetornoDebitoTarifas) return DescreveMotivo(Tarifas240, motivo, "");
    for (const auto& linha : DaLista) {
        // A two-row table is made on the spot, and outside CNAB 240 its second row is left without
        // codes. Reason 3 of a refused entry is thus found in CNAB 240 only.
        const TMotivo codigos[] = {{linha.Ambos, DaListaComum}, {cnab240 ? linha.So240 : "", DaListaComum}};
        // Each occurrence has one row in the list, so the first that fits settles the answer, even
        // an empty one.
        if (linha.Tipo == tipo) return DescreveMotivo(codigos, motivo, "");
    }
    // An occurrence missing from the list gives the same empty text as an unknown reason, and the
    // caller treats both alike.
    return {};
}

}  // namespace

std::string DescricaoMotivoComum(TEspecieOcorrencia tipo, int motivo, TListaDeMotivos lista) {
    // A bank that follows no list goes straight to the tables below.
    if (lista != TListaDeMotivos::Nenhuma) {
        const std::string texto = DescricaoNaLista(tipo, motivo, lista == TListaDeMotivos::Cnab240);
        // Empty means only that the shared list has nothing to say. Reason 63 of a refused entry
        // is not in it and gets its words from `RegistroRecusado`.
        if (!texto.empty()) return texto;
    }
    switch (tipo) {
        case toRetornoAlteracaoOutrosDadosRejeitada: return DescreveMotivo(AlteracaoOutrosDadosRejeitada, motivo);
        case toRetornoBaixadoInstAgencia: return DescreveMotivo(BaixadoInstAgencia, motivo);
        case toRetornoBaixadoViaArquivo: return DescreveMotivo(BaixadoViaArquivo, motivo);
        case toRetornoBaixaRejeitada: return DescreveMotivo(BaixaRejeitada, motivo);
        case toRetornoComandoRecusado: return DescreveMotivo(ComandoRecusado, motivo);
        case toRetornoDebitoTarifas: return DescreveMotivo(DebitoTarifas, motivo);
        case toRetornoDesagendamentoDebitoAutomatico: return DescreveMotivo(DesagendamentoDebitoAutomatico, motivo);
        case toRetornoEntradaRejeitaCEPIrregular: return DescreveMotivo(EntradaRejeitaCEPIrregular, motivo);
        case toRetornoLiquidado: return DescreveMotivo(Liquidado, motivo);
        // Shares the notary table, so 0 and 15 read as paid in cash and by cheque here as well.
        case toRetornoLiquidadoAposBaixaOuNaoRegistro: return DescreveMotivo(LiquidadoEmCartorio, motivo);
        case toRetornoLiquidadoEmCartorio: return DescreveMotivo(LiquidadoEmCartorio, motivo);
        case toRetornoOcorrenciasDoSacado: return DescreveMotivo(OcorrenciasDoSacado, motivo);
        case toRetornoRegistroConfirmado: return DescreveMotivo(RegistroConfirmado, motivo);
        case toRetornoRegistroRecusado: return DescreveMotivo(RegistroRecusado, motivo);
        // Kinds without a table still get an answer that depends on the number alone.
        default: return OutrosMotivos(motivo);
    }
}

}  // namespace torvic::boleto
