/*
 * Turns the reason codes that come with an occurrence into text for the user. Each bank passes its
 * own table of rows, and the lookup walks it in order until a row lists the code. That row may
 * carry its own words, send the lookup on to the interbank list kept here, or have no words, which
 * gives a pointer to the bank's manual. The integer overloads only convert the number to text and
 * call the string ones, so the matching rules stand in one place. Nothing is stored between calls,
 * and the results are new strings that don't depend on the table's lifetime.
 */
#include "boleto/codigos.h"

#include "boleto/texto.h"

namespace torvic::boleto {
namespace {

// clang-format off
/// Why an entry, an instruction or a change was refused, in the banks that use the interbank codes.
constexpr TMotivo ListaComum[] = {
    {"1", "Código do banco inválido"},
    {"3", "Código do segmento inválido"},
    {"4", "Ocorrência não aceita nesta carteira"},
    {"5", "Código de movimento inválido"},
    {"6", "CPF/CNPJ do beneficiário inválido"},
    {"7", "Agência, conta ou dígito inválido"},
    {"8", "Nosso número inválido"},
    {"9", "Nosso número repetido"},
    {"10", "Carteira inválida"},
    {"11", "Forma de cadastro do título não aceita"},
    {"12", "Tipo de documento não aceito"},
    {"13", "Indicação de quem emite o boleto inválida"},
    {"14", "Código de quem distribui o boleto inválido"},
    {"15", "Características da cobrança não combinam"},
    {"16", "Vencimento inválido"},
    {"17", "Vencimento antes da emissão"},
    {"18", "Vencimento fora do prazo aceito"},
    {"19", "Vence cedo demais para o banco correspondente"},
    {"20", "Valor do título inválido"},
    {"21", "Espécie do título inválida"},
    {"22", "Espécie não aceita nesta carteira"},
    {"23", "Indicação de aceite inválida"},
    {"24", "Data de emissão inválida"},
    {"25", "Emissão depois da data de entrada"},
    {"26", "Código de juros inválido"},
    {"27", "Valor ou taxa de juros inválido"},
    {"28", "Código de desconto inválido"},
    {"29", "Desconto igual ou maior que o título"},
    {"30", "Desconto a conceder não confere"},
    {"31", "Título já tem desconto"},
    {"32", "Valor do IOF inválido"},
    {"33", "Valor do abatimento inválido"},
    {"34", "Abatimento igual ou maior que o título"},
    {"35", "Abatimento a conceder não confere"},
    {"36", "Título já tem abatimento"},
    {"37", "Código de protesto inválido"},
    {"38", "Prazo de protesto inválido"},
    {"39", "Título não admite protesto"},
    {"40", "Título já tem ordem de protesto"},
    {"41", "Sustação pedida, mas não há ordem de protesto"},
    {"42", "Código de baixa/devolução inválido"},
    {"43", "Prazo de baixa/devolução inválido"},
    {"44", "Código da moeda inválido"},
    {"45", "Nome do pagador ausente ou inválido"},
    {"46", "CPF/CNPJ do pagador inválido"},
    {"47", "Falta o endereço do pagador"},
    {"48", "CEP inválido"},
    {"49", "CEP sem praça de cobrança"},
    {"50", "CEP atendido por banco correspondente"},
    {"51", "CEP não é da UF informada"},
    {"52", "UF inválida"},
    {"53", "CPF/CNPJ do sacador/avalista inválido"},
    {"54", "Falta o sacador/avalista"},
    {"55", "Falta o nosso número no banco correspondente"},
    {"56", "Falta o código do banco correspondente"},
    {"57", "Código de multa inválido"},
    {"58", "Data da multa inválida"},
    {"59", "Valor ou percentual da multa inválido"},
    {"60", "Título não cadastrado no banco"},
    {"61", "Nova agência cobradora ou seu dígito inválido"},
    {"62", "Tipo de impressão inválido"},
    {"63", "Título já estava cadastrado"},
    {"64", "Número da linha a imprimir inválido"},
    {"65", "Banco para débito inválido"},
    {"66", "Agência ou conta para débito inválida"},
    {"67", "Dados de débito não combinam com a emissão do boleto"},
    {"68", "Débito automático agendado"},
    {"69", "Débito não agendado: erro na remessa"},
    {"70", "Débito não agendado: pagador sem autorização no cadastro"},
    {"71", "Débito não agendado: pagador não autorizou o beneficiário"},
    {"72", "Débito não agendado: beneficiário sem esse serviço"},
    {"73", "Débito não agendado: moeda não é o real"},
    {"74", "Débito não agendado: vencimento inválido"},
    {"75", "Título não registrado, a pedido; débito não agendado"},
    {"76", "Débito não agendado: CPF/CNPJ do debitado inválido"},
    {"77", "Carteira não permite passar o título a desconto"},
    {"78", "Data do débito automático não passa do vencimento"},
    {"79", "Data dos juros de mora inválida"},
    {"80", "Data do desconto inválida"},
    {"81", "Tentativas de débito esgotadas; título baixado"},
    {"82", "Tentativas de débito esgotadas; título pendente"},
    {"83", "Limite excedido"},
    {"84", "Número da autorização não existe"},
    {"85", "Título com pagamento vinculado"},
    {"86", "Seu número inválido"},
    {"87", "E-mail enviado ao pagador"},
    {"88", "E-mail lido pelo pagador"},
    {"89", "E-mail/SMS devolvido: endereço ou celular errado"},
    {"90", "E-mail devolvido: caixa postal cheia"},
    {"91", "Falta o e-mail do pagador"},
    {"92", "Pagador usa boleto eletrônico; e-mail não enviado"},
    {"93", "Tipo de emissão do boleto não permite e-mail"},
    {"94", "Carteira não permite envio de e-mail"},
    {"95", "Contrato não permite envio de e-mail"},
    {"96", "Número do contrato inválido"},
    {"97", "Recusada a mudança do prazo limite de recebimento"},
    {"98", "Recusada a dispensa do prazo limite de recebimento"},
    {"99", "Recusada a mudança do seu número"},
};
// clang-format on

}  // namespace

std::string OutrosMotivos(std::string_view codigo) {
    // The code is padded to two places for display, so 7 and "07" both read "07 - Outros Motivos",
    // while a code such as "A1" keeps its letters.
    return ZerosAEsquerda(codigo, 2) + " - Outros Motivos";
}

std::string OutrosMotivos(int codigo) {
    return OutrosMotivos(std::to_string(codigo));
}

// Rows are tried in table order and the first match ends the search, so a specific row must stand
// before a broader one that also covers its code. A catch-all row placed first would hide the
// wording of those after it.
std::string DescreveMotivo(TMotivos tabela, std::string_view codigo, std::string_view padrao) {
    for (const TMotivo& motivo : tabela) {
        if (!EstaNaLista(codigo, motivo.Codigos)) continue;
        // The marker row lends the interbank wording and puts the code in front: code 8 gives
        // "08-Nosso número inválido". The nested call ends after one level because no row of
        // `ListaComum` has the marker as its text. Its list has no code 2, so a bank row that
        // sends 2 there gives "02-Recusado". A marker row therefore never yields the caller's
        // `padrao`.
        if (motivo.Texto == DaListaComum) {
            return Junta(ZerosAEsquerda(codigo, 2), "-", DescreveMotivo(ListaComum, codigo, "Recusado"));
        }
        if (!motivo.Texto.empty()) return std::string(motivo.Texto);
        // The code is known to the bank's table but has no wording there. The text must not be
        // empty, since the overload without `padrao` takes an empty result to mean that no row
        // matched.
        return "Motivo " + ZerosAEsquerda(codigo, 2) + " (consulte o manual do banco)";
    }
    // Reached only when no row lists the code. A row that matches returns inside the loop, even
    // when it has no text.
    return std::string(padrao);
}

std::string DescreveMotivo(TMotivos tabela, int codigo, std::string_view padrao) {
    // `std::to_string` gives no leading zeros, so 7 is looked up as "7", the way the rows of
    // `ListaComum` are written. Padding happens later, only in the text shown.
    return DescreveMotivo(tabela, std::to_string(codigo), padrao);
}

std::string DescreveMotivo(TMotivos tabela, int codigo) {
    // An empty `padrao` serves as the sign for "no row", which works because a matching row always
    // gives some text. Code 7 without a row then becomes "07 - Outros Motivos", while a row
    // without words still gives its "consulte o manual" text.
    const std::string texto = DescreveMotivo(tabela, codigo, {});
    return texto.empty() ? OutrosMotivos(codigo) : texto;
}

}  // namespace torvic::boleto
