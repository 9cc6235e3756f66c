/*
 * Supplies what is particular to Santander in boletos and files: field sizes, the barcode's free
 * field, the printed fields and the codes for species, characteristic and interest. The
 * constructor sets the sizes and versions on the inherited members and loads the code tables. The
 * other methods read the title and the payee and return text, leaving both unchanged.
 */
#include "boleto/banks/santander/santander.h"

#include <algorithm>

#include "boleto/banks/comum/codigos.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoSantander::TBancoSantander(const TMotorBoleto& motor) : TLeiauteBanco(motor, 33, 7, "BANCO SANTANDER") {
    TamanhoMaximoNossoNum = 12;
    TamanhoConta = 11;
    TamanhoCarteira = 3;
    LayoutVersaoArquivo = 40;
    LayoutVersaoLote = 30;
    DensidadeGravacao = "0";
    DefineCodigos();
}

std::string TBancoSantander::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    // The parts fill the 25 positions of a barcode's free field: 1 + 7 + 12 + 1 + 1 + 3. A changed
    // width has to be made up elsewhere.
    return Junta("9", NumeroDeLargura(Cedente().CodigoCedente, 7, "código do cedente"),
                 NumeroDeLargura(titulo.NossoNumero, 12, "nosso número"), CalculoDigitoNossoNumero(titulo), "0",
                 NumeroDeLargura(Cedente().Modalidade, 3, "modalidade"));
}

std::string TBancoSantander::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(ZerosAEsquerda(titulo.NossoNumero, 12), " ", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoSantander::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "-", Cedente().AgenciaDigito, "/", Cedente().CodigoCedente);
}

std::string TBancoSantander::CampoCarteiraImpresso(const TTitulo& titulo) const {
    // Carteira "5" prints as "101"; one outside the list, such as "101" itself, prints as it was
    // given.
    return Traduz(SemZerosAEsquerda(titulo.Carteira), "4=102 5=101 6=201", titulo.Carteira);
}

std::string TBancoSantander::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(titulo.NossoNumero);
}

std::string_view TBancoSantander::NumeroEmitido(const TTitulo& titulo) const {
    // A CNAB 240 return has the check digit as a thirteenth.
    return Primeiros(titulo.NossoNumero, 12);
}

std::string TBancoSantander::CodigoEspecieDocumento(const TTitulo& titulo) const {
    if (Layout() == c240) return EspecieRestrita240(titulo);
    // CNAB 400 turns "DM" into "01" and passes an unlisted species through unchanged, so a code
    // typed directly also works.
    return Traduz(Aparado(titulo.EspecieDoc), Especies400, titulo.EspecieDoc);
}

std::string TBancoSantander::CodigoCaracTitulo(const TTitulo& titulo) const {
    // Three characteristics share "5", among them the tcSimplesRapComReg that AjustaConta sets for
    // modality 101. Those not listed give "1".
    return CodigoDe(titulo.CaracTitulo,
                    {{tcCaucionada, "3"},
                     {tcDescontada, "4"},
                     {tcVinculada, "5"},
                     {tcDireta, "5"},
                     {tcSimplesRapComReg, "5"},
                     {tcCaucionadaRapComReg, "6"}},
                    "1");
}

std::string TBancoSantander::CodigoMoraJuros(const TTitulo& titulo) const {
    // Interest counts only if something is left after truncation to the configured decimals, held
    // between 0 and 4. With two decimals, 0.004 becomes zero and the code is "3", so the code
    // agrees with an amount that would be written as zero.
    const bool cobra = titulo.ValorMoraJuros.Truncada(std::clamp(CasasDecimaisMoraJuros, 0, 4)) > 0;
    return cobra ? TLeiauteBanco::CodigoMoraJuros(titulo) : "3";
}

}  // namespace torvic::boleto
