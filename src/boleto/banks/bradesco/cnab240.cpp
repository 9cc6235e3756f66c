/*
 * Writes the segments P, Q and R of a title in CNAB 240, each as a variant of the interbank record
 * that lists the columns Bradesco fills in its own way.
 */
#include "boleto/cnab/cnab240.h"

#include "boleto/banks/bradesco/bradesco.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Numero(38, 3, Carteira),
    Zeros(41, 5),
    Numero(46, 11, NossoNumero),
    Codigo(57, 1, DigitoNossoNumero),
    Fixo(60, "1"),
    Texto(196, 25, SeuNumeroOuDocumento),
});

// The postal code is split over two fields: 12345678 goes out as 12345 and 678.
constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Numero(129, 5, [](const TRemessa& r) { return CEPSacado(r).substr(0, 5); }),
    Texto(134, 3, [](const TRemessa& r) { return std::string(Ultimos(CEPSacado(r), 3)); }),
    Zeros(154, 16),
    Brancos(170, 40),
});

// The fine goes as a rate, so its code and its value must keep describing a percentage together.
constexpr TRegistro SegmentoR = SegmentoR240.Variante({
    Codigo(66, 1, CodigoMulta),
    Centavos(75, 15, MultaEmPercentual),
    Fixo(231, "3"),
});
// clang-format on

}  // namespace

void TBancoBradesco::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    remessa.Escreve(SegmentoQ);
    remessa.Escreve(SegmentoR);
}

}  // namespace torvic::boleto
