/*
 * Supplies the Nordeste reason texts from two sources. Ordinary reasons go to the shared lists,
 * while the flag columns of a CNAB 400 return use the table here, keyed by the reason number that
 * GuardaMotivosOuCredito derives from the column.
 */
#include "boleto/banks/nordeste/nordeste.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr TMotivo MotivosPorColuna[] = {
    {"1", "01-Falta valor do IOC."},
    {"2", "02-Não permite desconto/ abatimento."},
    {"3", "03-Código do serviço inválido"},
    {"4", "04-Novo vencimento igual/ menor que o da entrada."},
    {"5", "05-Novo vencimento igual ao do Título."},
    {"17", "17-Falta Valor do Título."},
    {"18", "18-Vencimento Inválido."},
    {"19", "19-Data Vencimento Anterior a Emissão."},
    {"20", "20-Falta Vencimento Desconto."},
    {"21", "21-Data Desconto Inválida."},
    {"22", "22-Data Desconto Posterior ao Vencimento."},
    {"41", "41-Dígito Nosso Número com Erro."},
    {"72", "72-CEP não pertence ao Estado."},
    {"76", "76-Nosso número/ dígito com erro."},
    {"77", "77-Dias vencidos superior ao prazo de devolução."},
    {"1-77"},
};
// clang-format on

}  // namespace

std::string TBancoNordeste::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    // Only CNAB 240 has a shared list to consult; for CNAB 400 none is chosen.
    return DescricaoMotivoComum(tipo, motivo, Layout() == c240 ? TListaDeMotivos::Cnab240 : TListaDeMotivos::Nenhuma);
}

// Takes the reason number, 1 to 77, not the record column: column 296 arrives as 17 and gives
// "17-Falta Valor do Título."
std::string TBancoNordeste::DescricaoMotivoDaColuna(int coluna) {
    return DescreveMotivo(MotivosPorColuna, coluna);
}

}  // namespace torvic::boleto
