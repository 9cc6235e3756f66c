/*
 * Lays out this bank's CNAB 400 remittance lines and reads its return files back into titles. The
 * outgoing records are constants that restate only the columns in which they differ from the
 * shared 400 layouts, and the detail method picks one of two per title. Reading runs the other
 * way: the bank, and then normally the payee, are checked against the file before the Retorno
 * columns are handed to the shared detail reader. The helpers above that table turn raw codes into
 * the fields of a title.
 */
#include "boleto/banks/banestes/banestes.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto ContaComDigito{"conta", [](const TCedente& c) { return SoDigitos(c.Conta + c.ContaDigito); }};

/// The collecting agency and the kind of document, which both say who prints the slip.
constexpr TFonteTexto AgenciaEEspecie{"emissão do boleto", [](const TCedente& c) {
    // Each value fills the seven columns 143 to 149, so a new one must also be seven characters
    // long.
    return CodigoDe(c.ResponEmissao, {{tbCliEmite, "0050101"}, {tbBancoNaoReemite, "0050101"},
                                      {tbBancoEmite, "0000021"}, {tbBancoReemite, "0000021"}});
}};

constexpr TRegistro Header = HeaderSimples400.Variante({Numero(27, 11, ContaComDigito)});

// The number sits at 63 to 70 and its two check digits at 71 and 72, the same columns the return
// is read from. Column 161 is "0" for interest per day and "1" for every other type, while 162 to
// 173 carry ValorMoraJuros in both cases.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Numero(18, 11, ContaComDigito),
    Numero(63, 8, NossoNumero),
    Codigo(71, 2, DigitoNossoNumero),
    Codigo(73, 1, [](const TTitulo& t) { return t.TemMulta() ? "1" : "0"; }),
    Centavos(74, 9, MultaEmPercentual),
    Zeros(89, 4),
    Digito(93, PessoaAvalistaComDocumento, '9'),
    Numero(94, 14, DocumentoAvalista),
    Digito(108, CarteiraNumerica, '0'),
    Zeros(127, 3),
    Centavos(130, 10, ValorDocumento),
    Codigo(143, 7, AgenciaEEspecie),
    Codigo(161, 1, [](const TTitulo& t) { return t.TipoMoraJuros == tmjValorDia ? "0" : "1"; }),
    Centavos(162, 12, ValorMoraJuros),
    Texto(275, 40, RuaJuntoAoNumero),
    Texto(352, 40, Mensagem<1>),
    Zeros(392, 3),
}).EmMaiusculas();

// Builds on Detalhe, so a column changed there changes here too; only 157 to 160 differ.
constexpr TRegistro DetalheComProtesto = Detalhe.Variante({Fixo(157, "P6"), Numero(159, 2, DiasAteProtesto)});
// clang-format on

void GuardaEspecie(TTitulo& titulo, std::string_view codigo) {
    // Every kind has two codes, the second being the first plus 20: 2 and 22 are both NP.
    constexpr std::string_view especies =
        "1=DM 21=DM 2=NP 22=NP 3=NS 23=NS 4=CS 24=CS 5=RC 25=RC 10=LC 30=LC 11=DS 31=DS";
    // Two blanks are caught before the lookup and give "99". The keys have no leading zeros, so
    // "02" is cut to "2" and finds NP.
    titulo.EspecieDoc = codigo == "  " ? "99" : Traduz(SemZerosAEsquerda(Aparado(codigo)), especies, "DV");
}

/// All five codes are kept, and only those that are not "00" get a text.
void GuardaCincoMotivos(TTitulo& titulo, std::string_view codigos) {
    // The ten columns from 319 give five passes, with i at 0, 2, 4, 6 and 8.
    for (std::size_t i = 0; i < codigos.size(); i += 2) {
        if (MotivoVazio(codigos.substr(i, 2))) {
            titulo.Informe->MotivoRejeicaoComando.emplace_back("00");
        } else {
            GuardaMotivo(titulo, codigos.substr(i, 2));
        }
    }
}

// clang-format off
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 8, GuardaNossoNumero),
    Le(71, 2, ConfereDigitoNossoNumero),
    Le(83, 2, &TInformeDoBanco::CodigoLiquidacao),
    Le(108, 1, GuardaCarteira),
    Le(111, ddmmaa, &TTitulo::DataCredito),
    Le(111, ddmmaa, &TTitulo::DataBaixa),
    Le(156, 10, &TTitulo::ValorDocumento),
    Le(174, 2, GuardaEspecie),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(215, 13, &TTitulo::ValorIOF),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorPago),
    Le(254, 13, [](TTitulo& t, std::string_view) { t.ValorRecebido = t.ValorPago - t.ValorDespesaCobranca; }),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(280, 13, &TTitulo::ValorOutrosCreditos),
    Le(319, 10, GuardaCincoMotivos),
};
// clang-format on

}  // namespace

void TBancoBanestes::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

// Zero or negative days choose the plain record, which leaves 157 to 160 as Detalhe400 has them.
void TBancoBanestes::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(titulo.DiasAteProtesto() > 0 ? DetalheComProtesto : Detalhe);
}

void TBancoBanestes::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    // Inside this class Numero is the bank's own number, not the column builder of the same name
    // used in the tables above.
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    retorno.Motor.DataArquivo = header.Data(95, ddmmaa);
    // A file with no details still sets the file date, but its payee is neither checked nor taken
    // over.
    if (!retorno.TemDetalhes()) return;

    const bool fisica = detalhe.Inteiro(2, 2) == 1;
    const std::string documento = DocumentoDoDetalhe(detalhe, fisica), conta = header.Texto(27, 11);
    // With LeCedenteRetorno on, the payee comes from the file, so there is nothing to compare it
    // with.
    if (!retorno.Motor.LeCedenteRetorno) {
        if (!MesmoDocumento(documento, Cedente().CNPJCPF)) throw TErro("CNPJ\\CPF do arquivo inválido");
        if (!SoDigitos(Cedente().Conta).ends_with(conta)) throw TErro("Agencia\\Conta do arquivo inválido");
    }
    retorno.AssumeCedente({.TipoInscricao = fisica ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(47, 30),
                           .Conta = conta});
    // The order within Retorno matters: ValorRecebido is worked out from ValorPago and
    // ValorDespesaCobranca, so their columns stand before it. A payment of 100.00 with 2.50 of
    // charges gives 97.50.
    retorno.LeDetalhes("1", {Ocorrencia400, Retorno});
}

}  // namespace torvic::boleto
