#pragma once

#include "boleto/cnab/campo.h"

/// The values that most banks' records take. What only one bank writes is declared beside its tables.
namespace torvic::boleto::cnab {

// The file

inline constexpr TFonteTexto NumeroBanco{[](const TRemessa& r) { return r.Banco.Numero; }};
inline constexpr TFonteTexto NomeBanco{[](const TRemessa& r) { return r.Banco.Nome; }};
inline constexpr TFonteTexto LayoutVersaoArquivo{"versão do arquivo",
                                                 [](const TRemessa& r) { return r.Banco.LayoutVersaoArquivo; }};
inline constexpr TFonteTexto LayoutVersaoLote{"versão do lote",
                                              [](const TRemessa& r) { return r.Banco.LayoutVersaoLote; }};
inline constexpr TFonteTexto NumeroArquivo{"número do arquivo", [](const TRemessa& r) { return r.NumeroArquivo; }};
inline constexpr TFonteData Hoje{[](const TRemessa& r) { return r.Motor.Agora.Data; }};
/// "hhmmss"
inline constexpr TFonteTexto Hora{[](const TRemessa& r) { return SoDigitos(r.Motor.Agora.Hora.Texto()); }};
/// The number of this record in the file; in the last record, their count.
inline constexpr TFonteTexto Sequencia{"número do registro", [](const TRemessa& r) { return r.QtdRegistros + 1; }};
inline constexpr TFonteTexto SequenciaNoLote{"número do registro no lote",
                                             [](const TRemessa& r) { return r.QtdRegistrosLote + 1; }};
/// With the batch's header and trailer.
inline constexpr TFonteTexto RegistrosDoLote{"quantidade de registros",
                                             [](const TRemessa& r) { return r.QtdRegistrosLote + 2; }};
inline constexpr TFonteTexto QtdTitulosLote{"quantidade de títulos",
                                            [](const TRemessa& r) { return r.QtdTitulosLote; }};
inline constexpr TFonteValor ValorTotalLote{"valor total", [](const TRemessa& r) { return r.ValorTotalLote; }};

// The payee. Documents go without punctuation; agency and account are digits only.

inline constexpr TFonteTexto NomeCedente{[](const TCedente& c) { return c.Nome; }};
inline constexpr TFonteTexto DocumentoCedente{"CNPJ/CPF do cedente",
                                              [](const TCedente& c) { return SemPontuacao(c.CNPJCPF); }};
inline constexpr TFonteTexto Agencia{"agência", [](const TCedente& c) { return SoDigitos(c.Agencia); }};
inline constexpr TFonteTexto AgenciaDigito{"dígito da agência",
                                           [](const TCedente& c) { return Aparado(c.AgenciaDigito); }};
inline constexpr TFonteTexto Conta{"conta", [](const TCedente& c) { return SoDigitos(c.Conta); }};
inline constexpr TFonteTexto ContaDigito{"dígito da conta", [](const TCedente& c) { return Aparado(c.ContaDigito); }};
inline constexpr TFonteTexto DigitoAgenciaConta{[](const TCedente& c) { return c.DigitoVerificadorAgenciaConta; }};
inline constexpr TFonteTexto CodigoCedente{"código do cedente", [](const TCedente& c) { return c.CodigoCedente; }};
inline constexpr TFonteTexto Convenio{"convênio", [](const TCedente& c) { return c.Convenio; }};
inline constexpr TFonteTexto Modalidade{"modalidade", [](const TCedente& c) { return c.Modalidade; }};
inline constexpr TFonteTexto CodigoInscricaoCedente{[](const TRemessa& r) { return r.Banco.CodigoInscricaoCedente(); }};
inline constexpr TFonteTexto CodigoEmissaoBoleto{"emissão do boleto",
                                                 [](const TRemessa& r) { return r.Banco.CodigoEmissaoBoleto(); }};
inline constexpr TFonteTexto CodigoEmissaoCedente{[](const TRemessa& r) { return r.Banco.CodigoEmissaoCedente(); }};

// The title

inline constexpr TFonteTexto NossoNumero{"nosso número", [](const TTitulo& t) { return t.NossoNumero; }};
inline constexpr TFonteTexto DigitoNossoNumero{
    [](const TRemessa& r) { return r.Banco.CalculoDigitoNossoNumero(r.Titulo); }};
/// Zeros where the bank numbers the title.
inline constexpr TFonteTexto NossoNumeroRemessa{
    "nosso número", [](const TRemessa& r) { return r.Banco.NossoNumeroRemessa(r.Titulo).Numero; }};
inline constexpr TFonteTexto DigitoNossoNumeroRemessa{
    [](const TRemessa& r) { return r.Banco.NossoNumeroRemessa(r.Titulo).Digito; }};
inline constexpr TFonteTexto Carteira{"carteira", [](const TTitulo& t) { return t.Carteira; }};
/// 0 for one that is not a number.
inline constexpr TFonteTexto CarteiraNumerica{"carteira", [](const TTitulo& t) { return ComoInteiro(t.Carteira); }};
inline constexpr TFonteTexto SeuNumero{[](const TTitulo& t) { return t.SeuNumero; }};
inline constexpr TFonteTexto NumeroDocumento{[](const TTitulo& t) { return t.NumeroDocumento; }};
inline constexpr TFonteTexto SeuNumeroOuDocumento{
    [](const TTitulo& t) { return t.SeuNumero.empty() ? t.NumeroDocumento : t.SeuNumero; }};
inline constexpr TFonteTexto Instrucao1{"instrução 1", [](const TTitulo& t) { return t.Textos->Instrucao1; }};
inline constexpr TFonteTexto Instrucao2{"instrução 2", [](const TTitulo& t) { return t.Textos->Instrucao2; }};
inline constexpr TFonteTexto Instrucao3{"instrução 3", [](const TTitulo& t) { return t.Textos->Instrucao3; }};
/// Calendar days after the due date; 0 without such a date.
inline constexpr TFonteTexto DiasAteProtesto{"dias de protesto", [](const TTitulo& t) { return t.DiasAteProtesto(); }};
inline constexpr TFonteTexto DiasAteBaixa{"dias para baixa", [](const TTitulo& t) { return t.DiasAteBaixa(); }};

template <std::size_t Linha>
struct TLinhaDaMensagem {
    std::string_view operator()(const TTitulo& titulo) const { return LinhaDe(titulo.Textos->Mensagem, Linha - 1); }
};
/// `Mensagem<1>` is the first line.
template <std::size_t Linha>
inline constexpr TFonteTexto Mensagem{TLinhaDaMensagem<Linha>{}};

inline constexpr TFonteValor ValorDocumento{"valor do documento", [](const TTitulo& t) { return t.ValorDocumento; }};
inline constexpr TFonteValor ValorMoraJuros{"juros", [](const TTitulo& t) { return t.ValorMoraJuros; }};
/// For `Numero`: with the bank's `CasasDecimaisMoraJuros` implied decimals.
inline constexpr TFonteTexto ValorMoraJurosFormatado{
    "juros",
    [](const TRemessa& r) { return ComCasasImplicitas(r.Titulo.ValorMoraJuros, r.Banco.CasasDecimaisMoraJuros); }};
inline constexpr TFonteValor ValorDesconto{"desconto", [](const TTitulo& t) { return t.ValorDesconto; }};
inline constexpr TFonteValor ValorDesconto2{"segundo desconto", [](const TTitulo& t) { return t.ValorDesconto2; }};
inline constexpr TFonteValor ValorDesconto3{"terceiro desconto", [](const TTitulo& t) { return t.ValorDesconto3; }};
inline constexpr TFonteValor ValorDescontoDiaAntecipacao{
    "desconto por dia", [](const TTitulo& t) { return t.ValorDescontoDiaAntecipacao; }};
inline constexpr TFonteValor ValorAbatimento{"abatimento", [](const TTitulo& t) { return t.ValorAbatimento; }};
inline constexpr TFonteValor ValorIOF{"IOF", [](const TTitulo& t) { return t.ValorIOF; }};
inline constexpr TFonteValor MultaEmPercentual{"multa", [](const TTitulo& t) { return t.MultaEmPercentual(); }};
inline constexpr TFonteValor MultaEmReais{"multa", [](const TTitulo& t) { return t.MultaEmReais(); }};
/// The fine in the unit that it was given in. Only beside `UnidadeDaMulta`: "1" reais, "2" per cent, "0" no fine.
inline constexpr TFonteValor MultaComoInformada{"multa", [](const TTitulo& t) { return t.PercentualMulta; }};
inline constexpr TFonteTexto UnidadeDaMulta{[](const TTitulo& t) {
    return !t.TemMulta() ? "0" : t.MultaEmValor ? "1" : "2";
}};

inline constexpr TFonteData Vencimento{[](const TTitulo& t) { return t.Vencimento; }};
inline constexpr TFonteData DataDocumento{[](const TTitulo& t) { return t.DataDocumento; }};
inline constexpr TFonteData DataDescontoDesde2000{
    [](const TTitulo& t) { return t.DataDesconto.Ano() < 2000 ? TData() : t.DataDesconto; }};
// No date while there is no interest, discount or fine.
inline constexpr TFonteData DataMoraJurosFormatada{
    [](const TTitulo& t) { return t.TemJuros() ? t.DataMoraJuros : TData(); }};
inline constexpr TFonteData DataDescontoFormatada{
    [](const TTitulo& t) { return t.TemDesconto() ? t.DataDesconto : TData(); }};
inline constexpr TFonteData DataMultaFormatada{[](const TTitulo& t) { return t.InicioDaMulta(); }};
/// "ddmmaa", with "777777" for a discount per day of early payment, which has no date.
inline constexpr TFonteTexto DataDescontoOu777777{[](const TTitulo& t) {
    if (!t.TemDesconto()) return std::string("000000");
    return t.DataDesconto > TData(2000, 1, 1) ? FormataData(t.DataDesconto, ddmmaa) : "777777";
}};

// The title, as the bank's layout codes it

template <std::string (TLeiauteBanco::*Operacao)(const TTitulo&) const>
struct TDoLeiaute {
    std::string operator()(const TRemessa& remessa) const { return (remessa.Banco.*Operacao)(remessa.Titulo); }
};
inline constexpr TFonteTexto CodigoRemessa{
    [](const TRemessa& r) { return r.Banco.CodigoRemessaDaOcorrencia(r.Titulo.OcorrenciaOriginal.Tipo); }};
inline constexpr TFonteTexto CodigoEspecieDocumento{"espécie", TDoLeiaute<&TLeiauteBanco::CodigoEspecieDocumento>{}};
inline constexpr TFonteTexto CodigoInscricaoSacado{"tipo de pessoa do sacado",
                                                   TDoLeiaute<&TLeiauteBanco::CodigoInscricaoSacado>{}};
inline constexpr TFonteTexto CodigoInscricaoAvalista{"tipo de pessoa do avalista",
                                                     TDoLeiaute<&TLeiauteBanco::CodigoInscricaoAvalista>{}};
inline constexpr TFonteTexto IndicadorEmissaoBanco{TDoLeiaute<&TLeiauteBanco::IndicadorEmissaoBanco>{}};
inline constexpr TFonteTexto InstrucoesProtestoBaixa{"instruções",
                                                     TDoLeiaute<&TLeiauteBanco::InstrucoesProtestoBaixa>{}};
inline constexpr TFonteTexto CodigoCaracTitulo{"tipo de cobrança", TDoLeiaute<&TLeiauteBanco::CodigoCaracTitulo>{}};
inline constexpr TFonteTexto CodigoTipoProtesto{"tipo de protesto", TDoLeiaute<&TLeiauteBanco::CodigoTipoProtesto>{}};
inline constexpr TFonteTexto CodigoAceiteAN{TDoLeiaute<&TLeiauteBanco::CodigoAceiteAN>{}};
inline constexpr TFonteTexto CodigoMoraJuros{"código de juros", TDoLeiaute<&TLeiauteBanco::CodigoMoraJuros>{}};
/// The title's own code, else "1" (per day) with interest and "3" without, whatever its `TipoMoraJuros`.
inline constexpr TFonteTexto CodigoMoraJurosOuPorDia{[](const TTitulo& t) {
    return !t.Textos->CodigoMoraJuros.empty() ? t.Textos->CodigoMoraJuros : t.TemJuros() ? "1" : "3";
}};
inline constexpr TFonteTexto CodigoDesconto{"tipo de desconto", TDoLeiaute<&TLeiauteBanco::CodigoDesconto>{}};
inline constexpr TFonteTexto CodigoMulta{TDoLeiaute<&TLeiauteBanco::CodigoMulta>{}};

// Payer and guarantor. Documents go without punctuation, and postal codes are digits only; an address is street, number
// and complement.

inline constexpr TFonteTexto NomeSacado{[](const TTitulo& t) { return t.Sacado->NomeSacado; }};
inline constexpr TFonteTexto DocumentoSacado{
    "CNPJ/CPF do sacado", [](const TTitulo& t) { return NumeroDoDocumento(t.Sacado->CNPJCPF, "CNPJ/CPF do sacado"); }};
inline constexpr TFonteTexto EnderecoSacado{
    [](const TTitulo& t) { return Junta(t.Sacado->Logradouro, " ", t.Sacado->Numero, " ", t.Sacado->Complemento); }};
inline constexpr TFonteTexto BairroSacado{[](const TTitulo& t) { return t.Sacado->Bairro; }};
inline constexpr TFonteTexto CEPSacado{"CEP do sacado",
                                       [](const TTitulo& t) { return DigitosDoCEP(t.Sacado->CEP, "CEP do sacado"); }};
inline constexpr TFonteTexto CidadeSacado{[](const TTitulo& t) { return t.Sacado->Cidade; }};
inline constexpr TFonteTexto UFSacado{[](const TTitulo& t) { return t.Sacado->UF; }};
inline constexpr TFonteTexto EmailSacado{[](const TTitulo& t) { return t.Sacado->Email; }};

inline constexpr TFonteTexto NomeAvalista{[](const TTitulo& t) { return t.Sacado->NomeAvalista(); }};
inline constexpr TFonteTexto DocumentoAvalista{
    "CNPJ/CPF do avalista",
    [](const TTitulo& t) { return NumeroDoDocumento(t.Sacado->SacadoAvalista.CNPJCPF, "CNPJ/CPF do avalista"); }};
inline constexpr TFonteTexto EnderecoAvalista{[](const TTitulo& t) {
    const TSacadoAvalista& avalista = t.Sacado->SacadoAvalista;
    return Junta(avalista.Logradouro, " ", avalista.Numero, " ", avalista.Complemento);
}};
inline constexpr TFonteTexto BairroAvalista{[](const TTitulo& t) { return t.Sacado->SacadoAvalista.Bairro; }};
inline constexpr TFonteTexto CEPAvalista{
    "CEP do avalista", [](const TTitulo& t) { return DigitosDoCEP(t.Sacado->SacadoAvalista.CEP, "CEP do avalista"); }};
inline constexpr TFonteTexto CidadeAvalista{[](const TTitulo& t) { return t.Sacado->SacadoAvalista.Cidade; }};
inline constexpr TFonteTexto UFAvalista{[](const TTitulo& t) { return t.Sacado->SacadoAvalista.UF; }};

}  // namespace torvic::boleto::cnab
