/*
 * Builds and takes apart the nine-digit slip number of bank 748, and derives the texts, codes and
 * file name that the bank's layouts need. On issue, `NossoNumeroComposto` joins `NumeroSemDigito`
 * to its check digit, and both the bar code and the printed number start from that result. On
 * reading, `NumeroLido` brings a number back to the same eight digits, from which the expected
 * digit, the year and the short number are taken. The check digit also covers the payee's data, so
 * fill that in first.
 */
#include "boleto/banks/sicredi/sicredi.h"

#include <filesystem>

#include "boleto/cnab/datas.h"
#include "boleto/motor_boleto.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

/// The agency, its post and the payee's code.
std::string Beneficiario(const TCedente& cedente) {
    // Eleven digits, shared by the check digit and the bar code: branch 0100, post 68 and code
    // 12345 give 01006812345.
    return Junta(DigitosDeLargura(cedente.Agencia, 4, "agência"), NumeroDeLargura(cedente.AgenciaDigito, 2, "posto"),
                 DigitosDeLargura(cedente.CodigoCedente, 5, "código do cedente"));
}

// Eight digits: a slip dated 2024 with generation code 2 and number 123 gives 24200123. The year
// comes from the document date, so moving that date into another year changes the number.
std::string NumeroSemDigito(const TTitulo& titulo) {
    if (titulo.Textos->CodigoGeracao.size() != 1 || !TodoDigitos(titulo.Textos->CodigoGeracao)) {
        throw TErro("Campo código de geração (" + titulo.Textos->CodigoGeracao + ") deve ter 1 dígito");
    }
    return Junta(Ultimos(FormataData(titulo.DataDocumento, ddmmaa), 2), titulo.Textos->CodigoGeracao,
                 ZerosAEsquerda(titulo.NumeroEmitido(), 5));
}

}  // namespace

TBancoSicredi::TBancoSicredi(const TMotorBoleto& motor) : TLeiauteBanco(motor, 748, 10, "Sicredi") {
    TamanhoMaximoNossoNum = 5;
    // `TCedente::SetConta` takes its width from here.
    TamanhoConta = 5;
    TamanhoCarteira = 1;
    CodigosMoraPermitidos = "AB012";
    LayoutVersaoArquivo = 81;
    LayoutVersaoLote = 40;
    DefineCodigos();
}

// Empty only when the bank issues the slip and no number is set yet, so callers have to test for
// it.
std::string TBancoSicredi::NossoNumeroComposto(const TTitulo& titulo) const {
    if (Cedente().ResponEmissao == tbBancoEmite && titulo.NumeroEmitido().empty()) return {};
    if (titulo.NossoNumero.empty()) throw TErro("Campo nosso número não informado");
    return NumeroSemDigito(titulo) + CalculoDigitoNossoNumero(titulo);
}

std::string TBancoSicredi::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    const std::string numero = NossoNumeroComposto(titulo);
    if (numero.empty()) throw TErro("Campo nosso número não informado");
    const std::string_view modalidade = Primeiros(Aparado(Cedente().Modalidade), 1);
    // Adds up to 25 digits with the last one: portfolio (1 when blank), a fixed 1, nine of the
    // number, eleven of the payee, a fixed 10, and a check digit over those 24.
    const std::string campo = Junta(modalidade.empty() ? "1" : modalidade, "1", numero, Beneficiario(Cedente()), "10");
    return campo + DigitoModulo11(campo);
}

std::string TBancoSicredi::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    const std::string numero = NossoNumeroComposto(titulo);
    // 242001237 becomes 24/200123-7.
    return numero.empty() ? numero : Junta(Primeiros(numero, 2), "/", Trecho(numero, 3, 6), "-", Ultimos(numero, 1));
}

std::string TBancoSicredi::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, ".", NumeroDeLargura(Cedente().AgenciaDigito, 2, "posto"), ".",
                 NumeroDeLargura(Cedente().CodigoCedente, 5, "código do cedente"));
}

std::string TBancoSicredi::TextoLocalPagamento() const {
    return "Pagável preferencialmente nas cooperativas de crédito do " + Nome;
}

std::string TBancoSicredi::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(Beneficiario(Cedente()) + NumeroSemDigito(titulo));
}

std::string_view TBancoSicredi::NumeroLido(const TTitulo& lido) const {
    // CNAB 240 may leave the digit out of the number, which then has a zero in front.
    const bool semDigito = lido.MotorBoleto->LayoutRemessa == c240 && !lido.MotorBoleto->LerNossoNumeroCompleto;
    // Both ways end at the same eight digits: 024200123 loses its leading zero, and 242001237 its
    // check digit.
    return semDigito ? Ultimos(lido.NossoNumero, 8) : Primeiros(lido.NossoNumero, 8);
}

// Works on the number as read, not on one rebuilt from the slip's date and generation code, which
// may differ from the file's.
std::string TBancoSicredi::DigitoEsperado(const TTitulo& lido) const {
    return DigitoModulo11(Beneficiario(Cedente()) + std::string(NumeroLido(lido)));
}

// With our generation code 2, 242001237 gives 00123; with another code it gives all eight digits,
// which keeps it apart from our own 00123. The view may point into `NossoNumero`, so don't keep it
// past a change to the slip.
std::string_view TBancoSicredi::NumeroEmitido(const TTitulo& titulo) const {
    if (titulo.NossoNumero.size() != 9) return titulo.NossoNumero;
    // Slips that are made on the bank's own site have another generation byte, and the same five digits as ours.
    const std::string_view numero = NumeroLido(titulo);
    return Trecho(numero, 3, 1) == titulo.Textos->CodigoGeracao ? Ultimos(numero, 5) : numero;
}

int TBancoSicredi::AnoDoNumero(const TTitulo& lido) const {
    const auto ano = static_cast<int>(ComoInteiro(Primeiros(NumeroLido(lido), 2)));
    return ano > 0 ? 2000 + ano : 0;
}

// The tables know DMI and DSI, not DM and DS, so `CompletaEspecie` has to run first. In CNAB 400
// the fallback A is also the code of DMI.
std::string TBancoSicredi::CodigoEspecieDocumento(const TTitulo& titulo) const {
    if (Layout() == c400) return Traduz(titulo.EspecieDoc, Especies400, "A");
    return Traduz(titulo.EspecieDoc, "DMI=03 DSI=05 DR=06 LC=07 NP=12 NPR=13 NS=16 RC=17 ND=19 BP=32", "99");
}

std::string TBancoSicredi::CodigoTipoDesconto(TTipoDesconto tipo) const {
    if (Layout() == c240) return TLeiauteBanco::CodigoTipoDesconto(tipo);
    return EhPercentual(tipo) ? "B" : "A";
}

std::string TBancoSicredi::DescricaoComplementoInstrucao(TCampoAlterado campo) const {
    return CodigoDe(campo, {{caDesconto, "Desconto"},
                            {caJurosDia, "Juros por dia"},
                            {caDescontoDiaAntecipacao, "Desconto por dia de antecipação "},
                            {caDataLimiteDesconto, "Data limite para concessão de desconto"},
                            {caCancelarProtestoAutomatico, "Cancelamento de protesto automático "},
                            {caCarteiraCobranca, "Carteira de cobrança"},
                            {caCancelarNegativacaoAutomatica, "Cancelamento de negativação automática"}});
}

// Keep the same fields here as in `DescricaoComplementoInstrucao`, which describes these letters.
std::string TBancoSicredi::LetraComplementoInstrucao(TCampoAlterado campo) const {
    return CodigoDe(campo, {{caDesconto, "A"},
                            {caJurosDia, "B"},
                            {caDescontoDiaAntecipacao, "C"},
                            {caDataLimiteDesconto, "D"},
                            {caCancelarProtestoAutomatico, "E"},
                            {caCarteiraCobranca, "F"},
                            {caCancelarNegativacaoAutomatica, "G"}});
}

// For code 12345 on 5 March the names run 12345305.crm, .rm2 to .rm9, then .rm0 for the tenth.
// October to December use O, N and D. Nothing is reserved: until the file is written, another call
// gives the same name. A name set in `NomeArqRemessa` is used even if the file exists.
std::string TBancoSicredi::NomeArquivoRemessa() const {
    if (!motor_.NomeArqRemessa.empty()) return motor_.DirArqRemessa + "/" + motor_.NomeArqRemessa;
    const TData hoje = motor_.Agora.Data;
    const std::string raiz = Junta(motor_.DirArqRemessa, "/", Primeiros(SoDigitos(Cedente().CodigoCedente), 5),
                                   Trecho("123456789OND", hoje.Mes(), 1), ZerosAEsquerda(hoje.Dia(), 2));
    for (int contador = 1; contador <= 10; ++contador) {
        std::string caminho = raiz + (contador == 1 ? ".crm" : ".rm" + std::to_string(contador % 10));
        if (std::error_code erro; !std::filesystem::exists(caminho, erro)) return caminho;
    }
    throw TErro("Número máximo de 10 arquivos de remessa alcançado");
}

std::string TBancoSicredi::DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const {
    motivo = Aparado(motivo).empty() ? "00" : Aparado(motivo);
    return Layout() == c400 ? DescricaoMotivo400(tipo, motivo) : DescricaoMotivo240(tipo, motivo);
}

}  // namespace torvic::boleto
