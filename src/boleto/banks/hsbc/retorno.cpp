/*
 * Reads the returns of bank 399 in both layouts. Each reader first refuses a file of another bank,
 * then deals with the account holder, and last hands its column tables to the shared reading of
 * the records, where the Guarda functions fill the title. In CNAB 400 the header tells a CNR file
 * from the other kind, and this decides which columns hold the number and where the credit date
 * comes from.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/cnab/cnab240.h"
#include "boleto/cnab/cnab400.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// Not zero-filled: the length tells a registered number from an unregistered one.
void GuardaDigitos(TTitulo& titulo, std::string_view numero) {
    // The length is neither checked nor padded here, so a short number is kept as it came.
    titulo.NossoNumero = SoDigitos(numero);
}

// clang-format off
constexpr TColuna Detalhe[] = {
    Le(108, 1, GuardaCarteira),
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(1, 400, GuardaMotivos400),
};

constexpr TColuna DetalheCSB[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(127, 11, GuardaDigitos),
};

// A CNR line has thirteen columns for the number and a credit date of its own, where the other
// kind relies on the date in the header.
constexpr TColuna DetalheCNR[] = {
    Le(63, 13, GuardaNossoNumeroDe<13>),
    Le(83, ddmmaa, &TTitulo::DataCredito),
    Le(117, 6, &TTitulo::SeuNumero),
};

// Columns 59 and 214 are each read twice, for two different fields. At 97 a bank of 000 becomes
// 399, while 341 stays as it is, and so does text that is no number, which counts as -1.
constexpr TColuna SegmentoT[] = {
    Le(38, 13, GuardaDigitos),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(59, 15, GuardaAparado<&TTitulo::SeuNumero>),
    Le(97, 3, [](TTitulo& t, std::string_view banco) { GuardaBancoCobrador(t, ComoInteiro(banco, -1) == 0 ? "399" : banco); }),
    Le(100, 5, GuardaAgenciaCobradora),
    Le(214, 10, &TInformeDoBanco::CodigoLiquidacao),
    Le(214, 10, GuardaMotivosPreenchidos),
};
// clang-format on

void ExigeIgual(bool igual, std::string_view campo, std::string_view informado, std::string_view esperado) {
    if (!igual) throw TErro(Junta(campo, " do arquivo inválido\r\rInformado = ", informado, "\rEsperado = ", esperado));
}

void ConfereCedente(TLinha header, std::string_view documento, const TCedente& cedente) {
    // An empty document means that the detail had neither type 11 nor type 14, and it is not held
    // against the holder.
    if (!documento.empty() && !MesmoNumero(documento, cedente.CNPJCPF)) throw TErro("CNPJ\\CPF do arquivo inválido");
    const std::string codigo = SoDigitos(cedente.CodigoCedente), agencia = SoDigitos(cedente.Agencia);
    // Both sides become numbers, so zero filling makes no difference, and the -1 of an unreadable
    // field matches no code.
    ExigeIgual(ComoInteiro(header.Cru(109, 11), -1) == ComoInteiro(codigo), "Cedente", codigo, header.Texto(109, 11));
    ExigeIgual(header.Texto(28, 4) == agencia, "Agencia", agencia, header.Texto(28, 4));
    // The five columns at 38 stop short of the check digits at 43, so cedente.Conta has to come
    // without them.
    const std::int64_t conta = ComoInteiro(cedente.Conta), contaLida = ComoInteiro(header.Cru(38, 5), -1);
    ExigeIgual(contaLida == conta, "Conta", std::to_string(conta), std::to_string(contaLida));
}

}  // namespace

void TBancoHSBC::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    const bool cnr = header.Texto(12, 15) == "COBRANCA CNR";
    motor.DataArquivo = header.Data(95, ddmmaa);
    motor.NumeroArquivo = header.Inteiro(389, 5);
    // In a CNR file DataCreditoLanc keeps the value it had before.
    if (!cnr) motor.DataCreditoLanc = header.Data(120, ddmmaa);

    const int inscricao = detalhe.Inteiro(2, 2);
    const std::string documento =
        inscricao == 11 || inscricao == 14 ? DocumentoDoDetalhe(detalhe, inscricao == 11) : "";
    if (!motor.LeCedenteRetorno) ConfereCedente(header, documento, motor.Cedente);
    // A file without details ends here, with its date and number already stored but no holder
    // adopted.
    if (!retorno.TemDetalhes()) return;
    retorno.AssumeCedente({.TipoInscricao = inscricao == 11 ? pFisica : pJuridica,
                           .CNPJCPF = cnr ? std::nullopt : std::optional(documento),
                           .Nome = header.Texto(47, 30),
                           .Agencia = header.Texto(28, 4),
                           .AgenciaDigito = "",
                           .Conta = header.Texto(38, 5),
                           .ContaDigito = header.Texto(43, 2)});
    retorno.LeDetalhes("1", {Ocorrencia400, Detalhe, cnr ? TColunas(DetalheCNR) : TColunas(DetalheCSB)});
}

void TBancoHSBC::LerRetornoCnab240(TRetorno& retorno) const {
    retorno.ExigeDoBanco(retorno.Header().Inteiro(1, 3) == Numero);
    const TCedenteDoRetorno lido = LeDoisHeaders240(retorno);
    retorno.VerificaCedenteRetorno({.Agencia = *lido.Agencia,
                                    .Conta = *lido.CodigoCedente,
                                    .ContaEhCodigoCedente = true,
                                    .CNPJCPF = *lido.CNPJCPF});
    // The holder is replaced on two conditions: the caller asked for it with LeCedenteRetorno, and
    // the file has details.
    if (retorno.Motor.LeCedenteRetorno && retorno.TemDetalhes()) retorno.AssumeCedente(lido);
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', SegmentoT}, {'U', SegmentoU240}});
}

}  // namespace torvic::boleto
