/*
 * Writes a title's CNAB 400 detail for Bradesco, as a variant of the shared record, and then its
 * messages. Columns 22 to 37 identify the account: carteira, agency, account and digit, 3 + 5 + 7
 * + 1. Columns 71 to 82 hold the number with its check digit.
 */
#include "boleto/cnab/cnab400.h"

#include "boleto/banks/bradesco/bradesco.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Zeros(2, 20),
    Numero(22, 3, CarteiraNumerica),
    Numero(25, 5, Agencia),
    Numero(30, 7, Conta),
    Digito(37, ContaDigito, '0'),
    Zeros(63, 3),
    Codigo(66, 1, CodigoMulta),
    Centavos(67, 4, MultaEmPercentual),
    Numero(71, 11, NossoNumeroRemessa).Obrigatorio(),
    Codigo(82, 1, DigitoNossoNumeroRemessa),
    Centavos(83, 10, ValorDescontoDiaAntecipacao),
    Codigo(93, 1, IndicadorEmissaoBanco),
    Fixo(106, "2"),
    Zeros(140, 8),
    Fixo(150, "N"),
    Codigo(157, 4, InstrucoesProtestoBaixa),
    Texto(275, 40, EnderecoSacado),
    Texto(315, 12, [](const TTitulo& t) { return t.Sacado->Mensagem; }),
    Texto(335, 60, Mensagem<1>),
}).EmMaiusculas();
// clang-format on

}  // namespace

void TBancoBradesco::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
    // Comes after the detail, so that what it adds to the file stands behind the title it belongs
    // to.
    MontaMensagemCnab400(titulo, remessa);
}

}  // namespace torvic::boleto
