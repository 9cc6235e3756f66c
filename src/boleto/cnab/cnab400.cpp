// TLeiauteBanco: the CNAB 400 records and reader of a bank that has none of its own.

#include "boleto/cnab/cnab400.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro Mensagens = TRegistro(400, {
    Fixo(1, "2"),
    Texto(2, 80, Mensagem<2>).SemAcentos(),
    Texto(82, 80, Mensagem<3>).SemAcentos(),
    Texto(162, 80, Mensagem<4>).SemAcentos(),
    Texto(242, 80, Mensagem<5>).SemAcentos(),
    Zeros(322, 38),
    Brancos(360, 7),
    Numero(367, 3, CarteiraNumerica),
    Numero(370, 5, Agencia),
    Numero(375, 7, Conta),
    Digito(382, ContaDigito, '0'),
    Numero(383, 11, NossoNumeroRemessa).Obrigatorio(),
    Codigo(394, 1, DigitoNossoNumeroRemessa),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

constexpr TColuna Detalhe[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(166, 3, GuardaBancoCobrador),
    Le(169, 4, GuardaAgenciaCobradora),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
    Le(254, 13, &TTitulo::ValorPago),
    Le(296, ddmmaa, &TTitulo::DataCredito),
    Le(1, 400, GuardaMotivos400),
};
// clang-format on

/// The payee is in the first detail, and so only in a file that has one.
void LeCedente(TRetorno& retorno, const TLeiauteBanco& banco) {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    const std::string codigo = header.Texto(27, 20);
    const std::string agencia = detalhe.Texto(26, banco.TamanhoAgencia);
    const std::string conta = detalhe.Texto(30, banco.TamanhoConta);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta});
    TCedente& cedente = retorno.Motor.Cedente;
    if (!retorno.Motor.LeCedenteRetorno && codigo != ZerosAEsquerda(Aparado(cedente.CodigoCedente), 20)) {
        throw TErro("Código da Empresa do arquivo inválido");
    }
    if (!retorno.TemDetalhes()) return;

    const bool fisica = detalhe.Inteiro(2, 2) == 11;
    cedente.TipoInscricao = fisica ? pFisica : pJuridica;
    if (!retorno.Motor.LeCedenteRetorno) return;
    retorno.AssumeCedente({.Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "0",
                           .Conta = conta,
                           .ContaDigito = detalhe.Texto(30 + banco.TamanhoConta, 1),
                           .CodigoCedente = codigo});
    try {
        cedente.SetCNPJCPF(fisica ? detalhe.Texto(7, 11) : detalhe.Texto(4, 14));
    } catch (const TErro&) {
        // The titles matter more than this number: the payee keeps the one it had.
    }
}

}  // namespace

void cnab::GuardaMotivos400(TTitulo& titulo, std::string_view linha) {
    const auto ocorrencia = ComoInteiro(titulo.OcorrenciaOriginal.CodigoLido);
    if (ocorrencia == 19) return GuardaRespostaAoProtesto(titulo, Trecho(linha, 295, 1));
    if (!MotivoVazio(Trecho(linha, 319, 2))) return GuardaMotivos(titulo, Trecho(linha, 319, 10));

    // With these occurrences reason 00 has a meaning of its own.
    constexpr int comMotivoZero[] = {2, 6, 9, 10, 15, 17};
    if (std::ranges::count(comMotivoZero, ocorrencia) > 0) {
        GuardaMotivo(titulo, "00");
    } else {
        AcrescentaMotivo(titulo, "00", "Sem Motivo");
    }
    GuardaMotivos(titulo, Trecho(linha, 321, 8));
}

void TLeiauteBanco::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header400);
}
void TLeiauteBanco::MontaDetalheCnab400(TTitulo&, TRemessa&) const {}
void TLeiauteBanco::MontaTrailerCnab400(TRemessa& remessa) const {
    remessa.Escreve(Trailer400);
}

void TLeiauteBanco::MontaMensagemCnab400(const TTitulo& titulo, TRemessa& remessa) const {
    if (titulo.Textos->Mensagem.size() > 1) remessa.Escreve(Mensagens);
}

void TLeiauteBanco::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    motor.NumeroArquivo = header.Inteiro(109, 5);
    if (header.Inteiro(95, 6) > 0) motor.DataArquivo = header.Data(95, ddmmaa);
    if (header.Inteiro(380, 6) > 0) motor.DataCreditoLanc = header.Data(380, ddmmaa);
    LeCedente(retorno, *this);

    const TColuna numeros[] = {retorno.NossoNumeroDoRetorno(), Le(PosicaoCarteiraRetorno(), 3, GuardaCarteira),
                               retorno.DigitoDoRetorno()};
    retorno.LeDetalhes(
        "1", {Ocorrencia400, Valores400, Detalhe, numeros, ContaDoRegistro(26, TamanhoAgencia, 30, TamanhoConta)});
}

}  // namespace torvic::boleto
