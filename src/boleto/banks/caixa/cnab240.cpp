#include "boleto/cnab/cnab240.h"

#include "base/cp1252.h"
#include "boleto/banks/caixa/fontes.h"
#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;
using namespace caixa;

constexpr TFonteTexto EmissaoEDistribuicao{
    "emissão do boleto", [](const TCedente& c) {
        return CodigoDe(c.ResponEmissao,
                        {{tbCliEmite, "20"}, {tbBancoEmite, "11"}, {tbBancoReemite, "41"}, {tbBancoNaoReemite, "50"}});
    }};

// clang-format off
constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Zeros(33, 20),
    ZerosADireita(59, 7, CodigoBeneficiario),
    Zeros(66, 7),
    Fixo(103, 30, "CAIXA ECONOMICA FEDERAL"),
    Zeros(167, 5),
    Texto(192, 20, [](const TRemessa& r) { return r.Motor.Homologacao ? "REMESSA-TESTE" : "REMESSA-PRODUCAO"; }),
});

constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Zeros(12, 2),
    ZerosADireita(34, 7, CodigoBeneficiario),
    Zeros(41, 13),
    Numero(60, 6, [](const TRemessa& r) { return TBancoCaixa::CodigoDe7Digitos(r.Motor) ? "" : CodigoBeneficiario(r); }),
    Zeros(66, 8),
});

constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    ZerosADireita(24, 7, CodigoBeneficiario),
    Zeros(31, 10),
    Codigo(41, 2, CodigoModalidade),
    Numero(43, 15, NossoNumero),
    Fixo(58, "112"),
    Codigo(61, 2, EmissaoEDistribuicao),
    Texto(63, 11, NumeroDocumento),
    Brancos(74, 4),
    Codigo(118, 1, CodigoMoraJurosOuPorDia),
    Texto(196, 25, SeuNumeroOuDocumento),
    Codigo(221, 1, [](const TTitulo& t) { return Protesta(t) ? "1" : "3"; }),
    Codigo(224, 1, [](const TTitulo& t) { return t.DiasAteProtesto() > 0 && t.DiasAteBaixa() == 0 ? "2" : "1"; }),
});

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(154, 1, [](const TTitulo& t) {
        return !t.TemAvalista() ? "0" : t.Sacado->SacadoAvalista.Pessoa == pJuridica ? "2" : "1";
    }),
    Texto(210, 3, [](const TRemessa& r) { return r.Banco.LayoutVersaoArquivo == 50 ? "" : "000"; }),
});

constexpr TRegistro SegmentoR = SegmentoR240.Variante({
    Texto(180, 50, EmailSacado),
    Brancos(230, 11),
});

constexpr TRegistro MensagemCurta = Segmento("S", {
    Fixo(18, "200"),
    Texto(21, 140, [](const TTitulo& t) { return t.Textos->Mensagem.size() == 1 ? t.Textos->Mensagem[0] : t.Textos->Mensagem[0] + " / " + t.Textos->Mensagem[1]; }),
    Zeros(161, 2),
    Brancos(163, 78),
});

constexpr TRegistro MensagemLonga = SegmentoS240.Variante({Fixo(18, "3")});

constexpr TRegistro TrailerLote = TrailerLoteComTotal.Variante({Brancos(93, 23)});

constexpr TRegistro TrailerArquivo = TrailerArquivo240.Variante({Brancos(30, 6)});
// clang-format on

void GuardaPessoa(TTitulo& titulo, std::string_view codigo) {
    constexpr TPessoa pessoas[] = {pOutras, pFisica, pJuridica};
    if (const auto numero = ComoInteiro(codigo); numero <= 2) titulo.Sacado->Pessoa = pessoas[numero];
}

/// Columns 214 to 217 say how a title was settled, or why it was rejected.
void GuardaCanalOuRejeicao(TTitulo& titulo, std::string_view campo) {
    const std::string& ocorrencia = titulo.OcorrenciaOriginal.CodigoLido;
    const std::string_view codigo = Primeiros(campo, 2);
    if (EstaNaLista(ocorrencia, "2 3 26 30")) GuardaRejeicao(titulo, codigo);
    if (!EstaNaLista(ocorrencia, "6 9 17")) return;
    titulo.Informe->CodigoLiquidacao = DeCp1252(codigo);
    titulo.Informe->DescricaoLiquidacao = TBancoCaixa::DescricaoCanalLiquidacao(static_cast<int>(ComoInteiro(codigo)));
    titulo.Liquidacao.FormaPagto = Traduz(std::to_string(ComoInteiro(Trecho(campo, 3, 2))), "1=Dinheiro 2=Cheque");
}

// clang-format off
constexpr TColuna SegmentoT[] = {
    Le(40, 2, GuardaCarteira),
    Le(42, 15, GuardaNossoNumero),
    Le(59, 11, &TTitulo::NumeroDocumento),
    Le(97, 3, [](TTitulo& t, std::string_view banco) { GuardaBancoCobrador(t, LeInteiro(banco) == 0 ? "104" : banco); }),
    Le(100, 5, GuardaAgenciaCobradora),
    Le(106, 25, GuardaAparado<&TTitulo::SeuNumero>),
    Le(133, 1, GuardaPessoa),
    Le(134, 15, [](TTitulo& t, std::string_view documento) { t.Sacado->CNPJCPF = DeCp1252(documento); }),
    Le(149, 40, GuardaNomeSacado),
    Le(214, 4, GuardaCanalOuRejeicao),
};
// clang-format on

void LeCedente(TRetorno& retorno) {
    const TLinha header = retorno.Header(), lote = retorno.PrimeiroDetalhe();
    // Two file versions have a code of seven digits, and the others one of six.
    const int largura = EstaNaLista(header.Texto(164, 3), "47 107") ? 6 : 5;
    const std::string agencia = header.Texto(53, 5), conta = header.Texto(59, largura),
                      digito = header.Texto(59 + largura, 1);
    const bool fisica = header.Inteiro(18, 1) == 1;
    const std::string documento = fisica ? lote.Texto(23, 11) : lote.Texto(20, 14);
    retorno.VerificaCedenteRetorno(
        {.Agencia = agencia, .Conta = conta + digito, .ContaEhCodigoCedente = true, .CNPJCPF = documento});
    if (!retorno.TemDetalhes()) return;
    retorno.AssumeCedente({.TipoInscricao = fisica ? pFisica : pJuridica});
    if (!retorno.Motor.LeCedenteRetorno) return;
    retorno.AssumeCedente({.TipoInscricao = lote.Inteiro(18, 1) == 1 ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(73, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "0",
                           .Conta = conta,
                           .ContaDigito = digito,
                           .CodigoCedente = conta + digito});
}

}  // namespace

void TBancoCaixa::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoCaixa::MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    remessa.Escreve(SegmentoQ);
    remessa.Escreve(SegmentoR);
    if (!titulo.Textos->Mensagem.empty())
        remessa.Escreve(titulo.Textos->Mensagem.size() <= 2 ? MensagemCurta : MensagemLonga);
}

void TBancoCaixa::MontaTrailerCnab240(TRemessa& remessa) const {
    remessa.Escreve(TrailerLote);
    remessa.Escreve(TrailerArquivo);
}

void TBancoCaixa::LerRetornoCnab240(TRetorno& retorno) const {
    const TLinha lote = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(retorno.Header().Inteiro(1, 3) == Numero);
    motor.NumeroArquivo = retorno.Header().Inteiro(158, 6);
    if (lote.Inteiro(192, 8) != 0) motor.DataArquivo = lote.Data(192, ddmmaaaa);
    if (lote.Inteiro(200, 8) != 0) motor.DataCreditoLanc = lote.Data(200, ddmmaaaa);
    LeCedente(retorno);
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', SegmentoT}, {'U', SegmentoU240}, {'W', SegmentoW240}});
}

}  // namespace torvic::boleto
