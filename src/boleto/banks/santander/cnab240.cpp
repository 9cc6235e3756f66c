#include "boleto/banks/santander/santander.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto DigitoNumericoDaConta{"dígito da conta", [](const TCedente& c) { return SoDigitos(c.ContaDigito); }};

constexpr TFonteTexto CodigoProtesto{[](const TRemessa& r) {
    const std::string instrucao(Aparado(r.Titulo.Textos->Instrucao1));
    if (!Protesta(r.Titulo)) return std::string("0");
    return instrucao.size() == 1 && EstaNaLista(instrucao, "0-3 9") ? instrucao : r.Banco.CodigoDiasProtesto(r.Titulo);
}};
constexpr TFonteTexto CodigoBaixa{[](const TTitulo& t) {
    const std::string_view instrucao = Aparado(t.Textos->Instrucao2);
    if (instrucao == "1" || instrucao == "2" || instrucao == "3") return instrucao;
    if (!instrucao.empty()) throw TErro("Código de Baixa/Devolução informado incorretamente!");
    return std::string_view("2");
}};

constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Codigo(17, 1, CodigoInscricaoCedente),
    Numero(18, 15, DocumentoCedente),
    Texto(33, 15, CodigoTransmissao).ADireita().SemCorte(),
    Brancos(48, 25),
    Brancos(152, 6),
    Brancos(167, 74),
});

constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Brancos(34, 20),
    Texto(54, 15, CodigoTransmissao).ADireita().SemCorte(),
    Brancos(69, 5),
    Brancos(200, 8),
});

constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Numero(18, 4, Agencia),
    Codigo(22, 1, AgenciaDigito),
    Numero(23, 9, Conta),
    Codigo(32, 1, DigitoNumericoDaConta),
    Numero(33, 9, Conta),
    Codigo(42, 1, DigitoNumericoDaConta),
    Brancos(43, 2),
    Numero(45, 12, NossoNumero),
    Codigo(57, 1, DigitoNossoNumero),
    Codigo(59, 1, FormaDeCadastramento),
    Brancos(61, 2),
    Brancos(106, 1),
    Data(119, ddmmaaaa, [](const TRemessa& r) { return CodigoMoraJuros(r) == "3" ? TData() : r.Titulo.DataMoraJuros; }),
    Numero(127, 15, JurosConformeCodigo),
    Codigo(221, 1, CodigoProtesto),
    Codigo(224, 1, CodigoBaixa),
    Zeros(225, 1),
    Numero(226, 2, DistanciaDaBaixa),
    Zeros(228, 2),
    Brancos(230, 10),
});

constexpr TRegistro SegmentoQ = SegmentoQAparado.Variante({
    Codigo(18, 1, PessoaSacado),
    Zeros(210, 12),
});

constexpr TRegistro SegmentoR = SegmentoRComMensagens.Variante({Brancos(200, 41)});

constexpr TRegistro TrailerLote = TrailerLote240.Variante({Brancos(24, 92)});
constexpr TRegistro TrailerArquivo = TrailerArquivo240.Variante({Brancos(30, 6)});
// clang-format on

/// Segment T uses only some of the bank's codes, and has the answers of electronic payers at 51 to 53.
void GuardaMovimento(TTitulo& titulo, std::string_view codigo) {
    GuardaOcorrencia(titulo, codigo);
    if (EstaNaLista(codigo, "2-6 9 11-14 17 19-20 23-30 32")) return;
    titulo.OcorrenciaOriginal.Tipo = codigo == "51"   ? toRetornoTituloDDAReconhecidoPagador
                                     : codigo == "52" ? toRetornoTituloDDANaoReconhecidoPagador
                                     : codigo == "53" ? toRetornoTituloDDARecusadoCIP
                                                      : toRemessaRegistrar;
}

void GuardaSacado(TTitulo& titulo, std::string_view bytes) {
    GuardaSacado240(titulo, bytes);
    if (titulo.Sacado->Pessoa == pFisica) return;
    titulo.Sacado->Pessoa = pJuridica;
    titulo.Sacado->CNPJCPF = TLinha{bytes}.Texto(2, 15);
}

// clang-format off
constexpr TColuna SegmentoT[] = {
    Le(16, 2, GuardaMovimento),
    Le(41, 13, GuardaNossoNumeroDe<13>),
    Le(41, 13, [](TTitulo&, std::string_view n) { ExigeDigito(Ultimos(n, 1), DigitoModulo11(Primeiros(n, 12)), n); }),
    Le(54, 1, GuardaCarteira),
    Le(55, 15, &TTitulo::NumeroDocumento),
    Le(70, ddmmaaaa, &TTitulo::Vencimento),
    Le(78, 15, &TTitulo::ValorDocumento),
    Le(101, 25, &TTitulo::SeuNumero),
    Le(128, 56, GuardaSacado),
    Le(194, 15, &TTitulo::ValorDespesaCobranca),
    Le(209, 10, [](TTitulo& t, std::string_view motivos) {
        if (EstaNaLista(t.OcorrenciaOriginal.CodigoLido, "3 6 9 17 26 30")) GuardaMotivos(t, motivos);
    }),
};
// clang-format on

}  // namespace

void TBancoSantander::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoSantander::MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    if (CodigoRemessa(remessa) != "01") return;
    remessa.Escreve(SegmentoQ);
    if (titulo.TemMulta()) remessa.Escreve(SegmentoR);
    remessa.Escreve(SegmentoS240);
}

void TBancoSantander::MontaTrailerCnab240(TRemessa& remessa) const {
    remessa.Escreve(TrailerLote);
    remessa.Escreve(TrailerArquivo);
}

void TBancoSantander::LerRetornoCnab240(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    TMotorBoleto& motor = retorno.Motor;
    if (header.Inteiro(1, 3) != Numero) {
        throw TErro(motor.NomeArqRetorno + "não é um arquivo de retorno do banco\r\n" + Nome);
    }
    const bool fisica = header.Inteiro(17, 1) == 1;
    const std::string documento = fisica ? header.Texto(22, 11) : header.Texto(19, 14), agencia = header.Texto(33, 4);
    const std::string conta = ZerosAEsquerda(SoDigitos(header.Cru(38, 9)), TamanhoConta);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta, .CNPJCPF = documento});
    retorno.AssumeCedente({.TipoInscricao = fisica ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(73, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = header.Texto(37, 1),
                           .Conta = conta,
                           .ContaDigito = header.Texto(47, 1),
                           .CodigoCedente = header.Texto(53, 9)});
    motor.DataArquivo = header.Data(144, ddmmaaaa);
    motor.NumeroArquivo = header.Inteiro(158, 6);
    retorno.LeSegmentos({{'T', SegmentoT}, {'U', SegmentoU240}});
}

}  // namespace torvic::boleto
