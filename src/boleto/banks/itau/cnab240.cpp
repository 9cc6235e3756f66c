/*
 * Writes the CNAB 240 remittance of Itaú by replacing columns in the shared layouts. The file and
 * batch headers go out together, then segments P and Q for a title, with R after them for some
 * codes, and at the end the two trailers. The records take their values from the remittance, so a
 * change of column belongs in the tables and a change of order in the methods.
 */
#include "boleto/cnab/cnab240.h"

#include "boleto/banks/itau/itau.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Brancos(33, 20),
    Brancos(58, 1),
    Brancos(71, 1),
    Digito(72, ContaDigito, '0'),
    Brancos(192, 20),
    Zeros(226, 3),
});

// The blanks and the check digit sit one column further right than in the file header, 73 against
// 72.
constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Brancos(34, 20),
    Brancos(59, 1),
    Brancos(72, 1),
    Digito(73, ContaDigito, '0'),
});

// Carteira, number and check digit are packed without a gap: 38 to 40, 41 to 48 and 49. The flag
// at 224 and the days at 225 both come from DiasAteBaixa, so that they agree.
constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Zeros(18, 1),
    Numero(19, 4, Agencia),
    Brancos(23, 1),
    Zeros(24, 7),
    Numero(31, 5, Conta),
    Brancos(36, 1),
    Codigo(37, 1, ContaDigito),
    Texto(38, 3, Carteira).ADireita().SemCorte(),
    Numero(41, 8, NossoNumero),
    Codigo(49, 1, DigitoNossoNumero),
    Brancos(50, 8),
    Zeros(58, 5),
    Texto(63, 10, NumeroDocumento),
    Brancos(73, 5),
    Zeros(118, 1),
    Zeros(142, 1),
    Codigo(221, 1, CodigoTipoProtesto),
    Numero(222, 2, {"dias de protesto", [](const TTitulo& t) { return TBancoItau::DiasProtestoNegativacao(t); }}),
    Codigo(224, 1, [](const TTitulo& t) { return t.DiasAteBaixa() > 0 ? "1" : "0"; }),
    Numero(225, 2, DiasAteBaixa),
    Zeros(227, 13),
});

// Names stop at 30 characters, and the ten columns after them are blanked.
constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(18, 1, CodigoInscricaoSacado),
    Texto(34, 30, NomeSacado),
    Brancos(64, 10),
    Texto(170, 30, NomeAvalista),
    Brancos(200, 10),
});

/// Where other banks count titles, this one counts segments.
constexpr TRegistro TrailerLote = TrailerLote240.Variante({
    Numero(24, 6, [](const TRemessa& r) { return r.QtdRegistrosLote; }),
    Centavos(30, 17, ValorTotalLote),
});
// clang-format on

}  // namespace

void TBancoItau::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoItau::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    remessa.Escreve(SegmentoQ);
    // Other codes, such as 2 or 6, send P and Q alone.
    if (EstaNaLista(CodigoRemessa(remessa), "1 31 49")) remessa.Escreve(SegmentoR240);
}

void TBancoItau::MontaTrailerCnab240(TRemessa& remessa) const {
    // The batch has to be closed before the file.
    remessa.Escreve(TrailerLote);
    remessa.Escreve(TrailerArquivo240);
}

}  // namespace torvic::boleto
