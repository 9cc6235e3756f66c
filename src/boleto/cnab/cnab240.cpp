// TLeiauteBanco: the CNAB 240 records and reader of a bank that has none of its own.

#include "boleto/cnab/cnab240.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// The order of `tipos` is the mapping: code 3 gives `tcCaucionada`. Outside 1 to 5 the title keeps
// the kind it had.
void GuardaCaracTitulo(TTitulo& titulo, std::string_view codigo) {
    constexpr TCaracTitulo tipos[] = {tcSimples, tcVinculada, tcCaucionada, tcDescontada, tcVendor};
    if (const auto numero = ComoInteiro(codigo); numero >= 1 && numero <= 5) titulo.CaracTitulo = tipos[numero - 1];
}

/// The amount received is the gross one.
constexpr TColuna RecebidoBruto[] = {Le(78, 15, &TTitulo::ValorRecebido)};

}  // namespace

// The bank is checked before anything is stored, and the payee's document before the payee is
// replaced. The caller supplies `convenio`, so its column can vary while the rest is shared.
void cnab::LeHeader240(TRetorno& retorno, std::string_view convenio) {
    const TLinha header = retorno.Header();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(1, 3) == motor.Banco->Numero);
    motor.DataArquivo = header.Data(144, ddmmaaaa);
    motor.NumeroArquivo = header.Inteiro(158, 6);
    const std::string documento = SemPontuacao(header.Cru(19, 14));
    retorno.VerificaCedenteRetorno({.CNPJCPF = documento});
    // The file's date and number are kept even when the payee is not to be read.
    if (!motor.LeCedenteRetorno) return;
    retorno.AssumeCedente({.TipoInscricao = header.Inteiro(18, 1) == 1 ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(73, 30),
                           .Agencia = header.Texto(53, 5),
                           .AgenciaDigito = header.Texto(58, 1),
                           .Conta = header.Texto(59, 12),
                           .ContaDigito = header.Texto(71, 1),
                           .Convenio = std::string(convenio)});
}

// The batch sits inside the file, so its header comes second here and its trailer first in
// `MontaTrailerCnab240`.
void TLeiauteBanco::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo240);
    remessa.Escreve(HeaderLote240);
}

// Without an override, no title records are written.
void TLeiauteBanco::MontaSegmentosCnab240(TTitulo&, TRemessa&) const {}

void TLeiauteBanco::MontaTrailerCnab240(TRemessa& remessa) const {
    remessa.Escreve(TrailerLote240);
    remessa.Escreve(TrailerArquivo240);
}

void TLeiauteBanco::LerRetornoCnab240(TRetorno& retorno) const {
    LeHeader240(retorno, retorno.Header().Texto(33, 20));
    // Built on each call because these positions and widths depend on the bank; the constant lists
    // passed beside it do not.
    const TColuna segmentoT[] = {
        Le(PosicaoCarteiraRetorno(), TamanhoCarteira, GuardaCarteira),
        retorno.NossoNumeroDoRetorno(),
        retorno.DigitoDoRetorno(),
        Le(58, 1, GuardaCaracTitulo),
        Le(59, TamanhoNumeroDocumento, &TTitulo::NumeroDocumento),
        Le(214, 10, GuardaMotivos),
    };
    retorno.LeSegmentos(
        {{'T', SegmentoT240}, {'T', ContaDoSegmentoT}, {'T', segmentoT}, {'U', SegmentoU240}, {'U', RecebidoBruto}});
}

}  // namespace torvic::boleto
