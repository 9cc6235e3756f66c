/*
 * Turns a bank 399 CNAB 240 return into titles: the bank number in the file header is tested
 * first, the account holder from the two headers is checked next, and then the T and U segments
 * fill the titles.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/cnab/cnab240.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TColuna SegmentoT[] = {
    Le(38, 13, TBancoHSBC::GuardaNumero),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(59, 15, GuardaAparado<&TTitulo::SeuNumero>),
    Le(97, 3, [](TTitulo& t, std::string_view banco) { GuardaBancoCobrador(t, ComoInteiro(banco, -1) == 0 ? "399" : banco); }),
    Le(100, 5, GuardaAgenciaCobradora),
    Le(214, 10, &TInformeDoBanco::CodigoLiquidacao),
    Le(214, 10, GuardaMotivosPreenchidos),
};
// clang-format on

}  // namespace

void TBancoHSBC::LerRetornoCnab240(TRetorno& retorno) const {
    retorno.ExigeDoBanco(retorno.Header().Inteiro(1, 3) == Numero);
    const TCedenteDoRetorno lido = LeDoisHeaders240(retorno);
    // What is compared as the account is the holder's code, and the flag tells the check so.
    retorno.VerificaCedenteRetorno({.Agencia = *lido.Agencia,
                                    .Conta = *lido.CodigoCedente,
                                    .ContaEhCodigoCedente = true,
                                    .CNPJCPF = *lido.CNPJCPF});
    if (retorno.Motor.LeCedenteRetorno && retorno.TemDetalhes()) retorno.AssumeCedente(lido);
    // Segment T goes through two tables, the shared columns and the ones above for this bank.
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', SegmentoT}, {'U', SegmentoU240}});
}

}  // namespace torvic::boleto
