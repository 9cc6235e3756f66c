#include "boleto/banks/santander/santander.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto FinalDaConta{[](const TCedente& c) { return Ultimos(c.Conta, 1); }};

constexpr TFonteTexto CodigoCarteiraCnab400{[](const TRemessa& r) {
    const std::string_view carteira = SemZerosAEsquerda(r.Titulo.Carteira);
    const std::string codigo = Traduz(carteira, "101=5 201=6 102=4", carteira);
    return codigo == "5" && r.Cedente.ResponEmissao == tbBancoEmite ? "1" : codigo;
}};
constexpr TFonteTexto AgenciaCobradora{"agência", [](const TRemessa& r) {
    return CodigoCarteiraCnab400(r) == "5" ? Agencia(r) + AgenciaDigito(r) : "";
}};

constexpr TRegistro Header = HeaderSimples400.Variante({
    Numero(27, 20, CodigoTransmissao),
    Fixo(80, 15, "SANTANDER"),
    Zeros(101, 16),
    Zeros(392, 3),
});

constexpr TRegistro Detalhe = Detalhe400.Variante({
    ZerosADireita(18, 20, CodigoTransmissao),
    Numero(63, 7, NossoNumero),
    Codigo(70, 1, DigitoNossoNumero),
    Data(71, ddmmaa, [](const TTitulo& t) { return t.DataAbatimento.Ano() < 2000 ? TData() : t.DataAbatimento; }),
    Codigo(78, 1, [](const TTitulo& t) { return t.TemMulta() ? "4" : "0"; }),
    Centavos(79, 4, MultaEmPercentual),
    Zeros(83, 15),
    Data(102, ddmmaa, DataMultaFormatada),
    Digito(108, CodigoCarteiraCnab400, '0'),
    Numero(143, 5, AgenciaCobradora),
    Texto(148, 2, CodigoEspecieDocumento).ADireita(),
    Fixo(150, "N"),
    Texto(352, 30, NomeAvalista),
    Fixo(383, "I"),
    Texto(384, 1, FinalDaConta),
    Digito(385, ContaDigito, ' '),
    Numero(392, 2, DiasAteProtesto),
}).EmMaiusculas();

constexpr TRegistro LinhaDeMensagem = TRegistro(400, {
    Fixo(1, 17, "2"),
    Numero(18, 20, CodigoTransmissao),
    Brancos(38, 10),
    Fixo(48, "01"),
    Texto(50, 50, [](const TRemessa& r) { return LinhaDe(r.Titulo.Textos->Mensagem, r.Vez); }),
    Brancos(100, 283),
    Fixo(383, "I"),
    Texto(384, 1, FinalDaConta),
    Digito(385, ContaDigito, ' '),
    Brancos(386, 9),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

constexpr TRegistro Trailer = Trailer400.Variante({
    Numero(2, 6, Sequencia),
    Centavos(8, 13, ValorTotalLote),
    Zeros(21, 374),
});
// clang-format on

/// Interest stands in two places.
void SomaJuros(TTitulo& titulo, std::string_view valor) {
    titulo.ValorMoraJuros += TMoeda::DeCentavos(ComoInteiro(DigitosLegiveis(valor, "Valor")));
}

/// A count, then three codes.
void GuardaRejeicoes(TTitulo& titulo, std::string_view bytes) {
    if (ComoInteiro(Primeiros(bytes, 2)) <= 0) return;
    for (const int posicao : {3, 6, 9}) {
        const std::string_view codigo = Trecho(bytes, posicao, 3);
        if (!Aparado(codigo).empty()) GuardaMotivo(titulo, codigo);
    }
}

// clang-format off
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 7, GuardaNossoNumero),
    Le(70, 1, GuardaDigitoLido),
    Le(108, 1, GuardaCarteira),
    Le(135, 11, GuardaRejeicoes),
    Le(174, 2, [](TTitulo& t, std::string_view codigo) {
        t.EspecieDoc = TraduzDeVolta(ZerosAEsquerda(ComoInteiro(codigo), 2), TBancoSantander::Especies400);
    }),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
    Le(202, 13, SomaJuros),
    Le(294, 1, [](TTitulo& t, std::string_view aceite) { t.Aceite = aceite == "N" ? acNaoAceito : acAceito; }),
    Le(296, ddmmaa, &TTitulo::DataCredito),
    Le(302, 36, GuardaNomeSacado),
};
// clang-format on

}  // namespace

void TBancoSantander::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoSantander::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    if (titulo.DiasAteProtesto() > 0 && Aparado(titulo.Textos->Instrucao1) != "06" &&
        Aparado(titulo.Textos->Instrucao2) != "06") {
        (Aparado(titulo.Textos->Instrucao1).empty() ? titulo.Textos->Instrucao1 : titulo.Textos->Instrucao2) = "06";
    }
    remessa.Escreve(Detalhe);
    for (int linha = 0; linha < std::ssize(titulo.Textos->Mensagem); ++linha) remessa.Escreve(LinhaDeMensagem, linha);
}

void TBancoSantander::MontaTrailerCnab400(TRemessa& remessa) const {
    remessa.Escreve(Trailer);
}

void TBancoSantander::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero || header.Inteiro(77, 3) == 353);
    motor.DataArquivo = motor.DataCreditoLanc = header.Data(95, ddmmaa);
    motor.NumeroArquivo = header.Inteiro(392, 3);
    if (!retorno.TemDetalhes()) return;

    const bool fisica = detalhe.Inteiro(2, 2) == 1;
    const std::string documento = DocumentoDoDetalhe(detalhe, fisica), agencia = detalhe.Texto(18, 4);
    const std::string conta = ZerosAEsquerda(SoDigitos(Junta(detalhe.Cru(22, 8), detalhe.Cru(384, 1))), TamanhoConta);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta, .CNPJCPF = documento});
    retorno.AssumeCedente({.TipoInscricao = fisica ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "0",
                           .Conta = conta,
                           .ContaDigito = detalhe.Texto(385, 1),
                           .CodigoCedente = header.Texto(109, 9)});
    retorno.LeDetalhes("1", {Ocorrencia400, Valores400, Retorno, ContaDoRegistro(18, 4, 22, 8)});
}

}  // namespace torvic::boleto
