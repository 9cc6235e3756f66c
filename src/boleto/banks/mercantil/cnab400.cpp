/*
 * Describes the Mercantil CNAB 400 header and detail as tables of fields, each a variant of a
 * shared record, and writes them to the remittance. A field gives its start column, its width and
 * the source of its value; the two methods only hand the tables over.
 */
#include "boleto/banks/mercantil/mercantil.h"

#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro Header = HeaderSimples400.Variante({
    Texto(27, 4, Agencia).SemCorte(),
    Numero(31, 15, DocumentoCedente),
    Fixo(382, "01600"),
    Numero(390, 5, NumeroArquivo),
});

// The fine is dated one day after the due date, so a title due on the 10th carries the 11th.
// NumeroSemDigito fills columns 63 to 76 with its 14 digits and the check digit follows at 77.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Codigo(2, 3, [](const TTitulo& t) { return t.TemMulta() ? "092" : "000"; }),
    Centavos(5, 13, MultaEmPercentual),
    Data(18, ddmmaa, [](const TTitulo& t) { return t.Vencimento + 1; }),
    Numero(29, 9, CodigoCedente),
    Numero(38, 25, [](const TTitulo& t) { return Aparado(t.SeuNumero); }).Cortado(),
    Codigo(63, 14, [](const TTitulo& t) { return TBancoMercantil::NumeroSemDigito(t); }),
    Codigo(77, 1, DigitoNossoNumero),
    Numero(83, 15, DocumentoCedente),
    Centavos(98, 10, ValorDocumento),
    Fixo(108, "1"),
    Fixo(148, "01"),
    Codigo(150, 1, CodigoAceiteSN),
    ZerosADireita(157, 2, Instrucao1),
    ZerosADireita(159, 2, Instrucao2),
    Data(174, ddmmaa, DataDesconto),
    Zeros(193, 26),
    Texto(275, 40, RuaJuntoAoNumero),
    ZerosADireita(327, 8, CEPSacado),
    Texto(352, 30, NomeAvalista),
    Fixo(394, "1"),
}).EmMaiusculas();
// clang-format on

}  // namespace

void TBancoMercantil::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}
void TBancoMercantil::MontaDetalheCnab400(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
}

}  // namespace torvic::boleto
