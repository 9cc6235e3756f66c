/*
 * Writes the CNAB 400 remittance of Itaú and reads its return. A title goes out in one of two
 * ways, chosen by its carteira: as a direct record with optional messages, or as the usual detail
 * followed by optional records for the fine and for the e-mail and guarantor. Reading checks the
 * bank and the account holder from the header and first detail, adopts the holder if there are
 * details, and then runs the column tables over the records of type 1.
 */
#include "boleto/cnab/cnab400.h"

#include "base/cp1252.h"
#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"
#include "boleto/banks/itau/itau.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TRegistro Header = Header400.Variante({
    Numero(27, 4, Agencia),
    Zeros(31, 2),
    Numero(33, 5, Conta),
    Digito(38, ContaDigito, '0'),
    Brancos(39, 8),
    Brancos(101, 294),
});

// The agency at 18 and the account at 24 are the columns that the return reader gives to
// ContaDoRegistro.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Numero(18, 4, Agencia),
    Zeros(22, 2),
    Numero(24, 5, Conta),
    Digito(29, ContaDigito, ' '),
    Zeros(34, 4),
    Numero(63, 8, NossoNumero),
    Zeros(71, 13),
    Texto(84, 3, Carteira).ADireita().SemCorte(),
    Fixo(108, "I"),
    Data(174, ddmmaa, DataDescontoFormatada),
    Numero(219, 2, CodigoInscricaoSacado),
    Texto(235, 30, NomeSacado),
    Brancos(265, 10),
    Texto(275, 40, EnderecoSacado),
    Numero(327, 8, CEPSacado),
    Texto(352, 30, NomeAvalista),
    Data(386, ddmmaa, DataMoraJurosFormatada),
    Numero(392, 2, {"dias de protesto", [](const TTitulo& t) { return TBancoItau::DiasProtestoNegativacao(t); }}),
}).EmMaiusculas();

// This record is built from nothing, not from a shared layout, so its fields must cover all 400
// columns: the blanks run from 24 to 394 and the sequence takes the last six.
constexpr TRegistro Multa(400, {
    Fixo(1, "2"),
    Codigo(2, 1, UnidadeDaMulta),
    Data(3, ddmmaaaa, DataMultaFormatada),
    Centavos(11, 13, MultaComoInformada),
    Brancos(24, 371),
    Numero(395, 6, Sequencia),
});

// One record serves both the e-mail and the guarantor, and it is written when either is present,
// so the other half may have nothing to show.
constexpr TRegistro EmailEAvalista = TRegistro(400, {
    Fixo(1, "5"),
    Texto(2, 120, EmailSacado),
    Numero(122, 2, CodigoInscricaoAvalista),
    Numero(124, 14, DocumentoAvalista),
    Texto(138, 40, EnderecoAvalista),
    Texto(178, 12, BairroAvalista),
    Numero(190, 8, CEPAvalista),
    Texto(198, 15, CidadeAvalista),
    Texto(213, 2, UFAvalista),
    Brancos(215, 180),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

// This record has no columns for a discount, a fine or a protest, so those values do not reach the
// bank for a direct title. Its fields follow one another without a gap, and changing one width
// means moving all that come after it.
constexpr TRegistro DetalheDireto = TRegistro(400, {
    Fixo(1, "61"),
    Numero(3, 4, Agencia),
    Zeros(7, 2),
    Numero(9, 5, Conta),
    Digito(14, ContaDigito, ' '),
    Numero(15, 3, Carteira),
    Numero(18, 8, NossoNumero),
    Codigo(26, 1, DigitoNossoNumero),
    Fixo(27, "0R$  "),
    Centavos(32, 13, ValorDocumento),
    Texto(45, 10, SeuNumero),
    Data(55, ddmmaa, Vencimento),
    Codigo(61, 2, CodigoEspecieDocumento),
    Codigo(63, 1, CodigoAceiteAN),
    Data(64, ddmmaa, DataDocumento),
    Numero(70, 2, CodigoInscricaoSacado),
    Numero(72, 15, DocumentoSacado),
    Texto(87, 30, NomeSacado),
    Brancos(117, 9),
    Texto(126, 40, EnderecoSacado),
    Texto(166, 12, BairroSacado),
    Numero(178, 8, CEPSacado),
    Texto(186, 15, CidadeSacado),
    Texto(201, 2, UFSacado),
    Texto(203, 30, NomeAvalista),
    Brancos(233, 4),
    Texto(237, 55, [](const TTitulo& t) { return t.Textos->LocalPagamento; }).SemAcentos(),
    Brancos(292, 55),
    Fixo(347, "01"),
    ZerosADireita(349, 15, DocumentoAvalista),
    Brancos(364, 31),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

// Five messages of 69 characters run from 3 to 347, since 3 + 5 * 69 = 348 is where the blanks
// begin. A sixth message has no column.
constexpr TRegistro Mensagens = TRegistro(400, {
    Fixo(1, "62"),
    Texto(3, 69, Mensagem<1>),
    Texto(72, 69, Mensagem<2>),
    Texto(141, 69, Mensagem<3>),
    Texto(210, 69, Mensagem<4>),
    Texto(279, 69, Mensagem<5>),
    Brancos(348, 47),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();
// clang-format on

void GuardaEspecie(TTitulo& titulo, std::string_view codigo) {
    titulo.EspecieDoc = TBancoItau::EspecieDoCodigo(static_cast<int>(ComoInteiro(codigo)));
}

// Informe is used without a test, so the title must already have one when this column is read.
void GuardaLiquidacao(TTitulo& titulo, std::string_view codigo) {
    titulo.Informe->CodigoLiquidacao = DeCp1252(codigo);
    titulo.Informe->DescricaoLiquidacao = TBancoItau::DescricaoCodigoLiquidacao(codigo);
}

/// Three occurrences have one reason of four digits; the others up to four of two.
void GuardaMotivosDaLinha(TTitulo& titulo, std::string_view linha) {
    // The occurrence decides which columns are read, so it must be set before this runs. That is
    // why Ocorrencia400 stands ahead of Retorno in the list given to LeDetalhes.
    const TEspecieOcorrencia tipo = titulo.OcorrenciaOriginal.Tipo;
    const bool longo = tipo == toRetornoAlegacaoDoSacado || tipo == toRetornoInstrucaoCancelada ||
                       tipo == toRetornoInstrucaoProtestoRejeitadaSustadaOuPendente;
    // The eight columns from 378 to 385 hold the four short reasons, while the single long one is
    // at 302 to 305.
    if (!longo) return GuardaMotivos(titulo, Trecho(linha, 378, 8));
    if (!MotivoVazio(Trecho(linha, 302, 4))) GuardaMotivo(titulo, Trecho(linha, 302, 4));
}

// clang-format off
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(83, 3, GuardaCarteira),
    Le(63, 8, GuardaNossoNumero),
    Le(111, ddmmaa, &TTitulo::DataBaixa),
    Le(166, 3, GuardaBancoCobrador),
    Le(169, 4, GuardaAgenciaCobradora),
    Le(174, 2, GuardaEspecie),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(296, ddmmaa, &TTitulo::DataCredito),
    Le(325, 30, GuardaNomeSacado),
    Le(393, 2, GuardaLiquidacao),
    Le(1, 400, GuardaMotivosDaLinha),
};
// clang-format on

}  // namespace

void TBancoItau::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoItau::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    // A direct title leaves the method here, so neither the protest instruction is filled in nor
    // the fine and e-mail records are written.
    if (EstaNaLista(Aparado(titulo.Carteira), CarteirasDiretas)) {
        remessa.Escreve(DetalheDireto);
        return MontaMensagemCnab400(titulo, remessa);
    }
    // Blank, 0 and 00 all count as no instruction and are replaced, while one that was given is
    // kept. The result is stored in the title itself, and this has to happen before Detalhe is
    // written.
    if (SemZerosAEsquerda(Aparado(titulo.Textos->Instrucao1)).empty())
        titulo.Textos->Instrucao1 = InstrucoesProtestoBaixa(titulo);
    remessa.Escreve(Detalhe);
    // The extra records follow the detail they belong to, and each takes a sequence number of its
    // own.
    if (titulo.TemMulta()) remessa.Escreve(Multa);
    if (!titulo.Sacado->Email.empty() || !titulo.Sacado->SacadoAvalista.CNPJCPF.empty())
        remessa.Escreve(EmailEAvalista);
}

void TBancoItau::MontaMensagemCnab400(const TTitulo& titulo, TRemessa& remessa) const {
    if (!titulo.Textos->Mensagem.empty()) remessa.Escreve(Mensagens);
}

void TBancoItau::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    retorno.Motor.DataArquivo = header.Data(95, ddmmaa);
    retorno.Motor.NumeroArquivo = header.Inteiro(109, 5);
    retorno.Motor.DataCreditoLanc = header.Data(114, ddmmaa);

    // Type 1 is a person, and any other value is treated as a company.
    const bool fisica = detalhe.Inteiro(2, 2) == 1;
    const std::string documento = DocumentoDoDetalhe(detalhe, fisica);
    const std::string agencia = header.Texto(27, 4), conta = header.Texto(33, 5);
    // The check comes before the test for details, so a file without titles is still compared with
    // the holder.
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta, .CNPJCPF = documento});
    if (!retorno.TemDetalhes()) return;
    retorno.AssumeCedente({.TipoInscricao = fisica ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "0",
                           .Conta = conta,
                           .ContaDigito = header.Texto(38, 1)});
    // The first table sets the occurrence that GuardaMotivosDaLinha, in the third, depends on.
    retorno.LeDetalhes("1", {Ocorrencia400, Valores400, Retorno, ContaDoRegistro(18, 4, 24, 5)});
}

}  // namespace torvic::boleto
