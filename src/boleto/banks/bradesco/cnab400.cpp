#include "boleto/cnab/cnab400.h"

#include "boleto/banks/bradesco/bradesco.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro Detalhe = TRegistro(400, {
    Fixo(1, "1"),
    Zeros(2, 20),
    Numero(22, 3, CarteiraNumerica),
    Numero(25, 5, Agencia),
    Numero(30, 7, Conta),
    Digito(37, ContaDigito, '0'),
    Texto(38, 25, SeuNumero),
    Zeros(63, 3),
    Codigo(66, 1, CodigoMulta),
    Centavos(67, 4, MultaEmPercentual),
    Numero(71, 11, NossoNumeroRemessa).Obrigatorio(),
    Codigo(82, 1, DigitoNossoNumeroRemessa),
    Centavos(83, 10, ValorDescontoDiaAntecipacao),
    Codigo(93, 1, IndicadorEmissaoBanco),
    Brancos(94, 12),
    Fixo(106, "2"),
    Brancos(107, 2),
    Codigo(109, 2, CodigoRemessa),
    Texto(111, 10, NumeroDocumento),
    Data(121, ddmmaa, Vencimento),
    Centavos(127, 13, ValorDocumento),
    Zeros(140, 8),
    Texto(148, 2, CodigoEspecieDocumento),
    Fixo(150, "N"),
    Data(151, ddmmaa, DataDocumento),
    Codigo(157, 4, InstrucoesProtestoBaixa),
    Centavos(161, 13, ValorMoraJuros),
    Data(174, ddmmaa, DataDescontoDesde2000),
    Centavos(180, 13, ValorDesconto),
    Centavos(193, 13, ValorIOF),
    Centavos(206, 13, ValorAbatimento),
    Codigo(219, 2, CodigoInscricaoSacado),
    Numero(221, 14, DocumentoSacado),
    Texto(235, 40, NomeSacado),
    Texto(275, 40, EnderecoSacado),
    Texto(315, 12, [](const TTitulo& t) { return t.Sacado.Mensagem; }),
    Texto(327, 8, CEPSacado).SemCorte(),
    Texto(335, 60, Mensagem<1>),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();
// clang-format on

}  // namespace

void TBancoBradesco::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
    MontaMensagemCnab400(titulo, remessa);
}

}  // namespace torvic::boleto
