#pragma once

#include "boleto/cnab/fontes.h"
#include "boleto/cnab/registro.h"
#include "boleto/cnab/retorno.h"

/// The CNAB 240 records in their interbank form. A bank writes them as they are, or a `Variante` of them.
namespace torvic::boleto::cnab {

/// The payee's own, else the second character of a two-character account digit.
inline constexpr TFonteTexto DigitoAgenciaContaFormatado{[](const TCedente& c) {
    const std::string_view proprio = Aparado(c.DigitoVerificadorAgenciaConta);
    return proprio.empty() && c.ContaDigito.size() > 1 ? Ultimos(c.ContaDigito, 1) : proprio;
}};

inline bool Protesta(const TTitulo& titulo) {
    return !titulo.DataProtesto.Vazia() && titulo.DiasDeProtesto > 0;
}

// clang-format off
inline constexpr TRegistro HeaderArquivo240(240, {
    Numero(1, 3, NumeroBanco),
    Fixo(4, "00000"),
    Brancos(9, 9),
    Codigo(18, 1, CodigoInscricaoCedente),
    Numero(19, 14, DocumentoCedente),
    Numero(33, 20, Convenio),
    Numero(53, 5, Agencia),
    Digito(58, AgenciaDigito, '0'),
    Numero(59, 12, Conta),
    Digito(71, ContaDigito, '0'),
    Digito(72, DigitoAgenciaContaFormatado, ' '),
    Texto(73, 30, NomeCedente),
    Texto(103, 30, NomeBanco),
    Brancos(133, 10),
    Fixo(143, "1"),
    Data(144, ddmmaaaa, Hoje),
    Numero(152, 6, Hora),
    Numero(158, 6, NumeroArquivo),
    Numero(164, 3, LayoutVersaoArquivo),
    Numero(167, 5, {"densidade", [](const TRemessa& r) { return r.Banco.DensidadeGravacao; }}),
    Brancos(172, 20),
    Fixo(192, 20, "REMESSA-PRODUCAO"),
    Brancos(212, 29),
});

inline constexpr TRegistro HeaderLote240(240, {
    Numero(1, 3, NumeroBanco),
    Fixo(4, "00011R01"),
    Brancos(12, 2),
    Numero(14, 3, LayoutVersaoLote),
    Brancos(17, 1),
    Codigo(18, 1, CodigoInscricaoCedente),
    Numero(19, 15, DocumentoCedente),
    Numero(34, 20, Convenio),
    Numero(54, 5, Agencia),
    Digito(59, AgenciaDigito, '0'),
    Numero(60, 12, Conta),
    Digito(72, ContaDigito, '0'),
    Digito(73, DigitoAgenciaContaFormatado, ' '),
    Texto(74, 30, NomeCedente),
    Brancos(104, 80),
    Numero(184, 8, NumeroArquivo),
    Data(192, ddmmaaaa, Hoje),
    Zeros(200, 8),
    Brancos(208, 33),
});

/// A detail segment: the seventeen columns that all begin with, then `campos`.
constexpr TRegistro Segmento(std::string_view letra, std::initializer_list<TCampo> campos) {
    return TRegistro(17, {
        Numero(1, 3, NumeroBanco),
        Fixo(4, "00013"),
        Numero(9, 5, SequenciaNoLote),
        Fixo(14, letra),
        Brancos(15, 1),
        Codigo(16, 2, CodigoRemessa),
    }).Seguido(240, campos);
}

/// The title.
inline constexpr TRegistro SegmentoP240 = Segmento("P", {
    Numero(18, 5, Agencia),
    Digito(23, AgenciaDigito, '0'),
    Numero(24, 12, Conta),
    Digito(36, ContaDigito, '0'),
    Brancos(37, 1),
    Texto(38, 20, NossoNumero).SemCorte(),
    Codigo(58, 1, CodigoCaracTitulo),
    Fixo(59, "1"),
    Codigo(60, 1, CodigoEmissaoCedente),
    Codigo(61, 1, CodigoEmissaoBoleto),
    Codigo(62, 1, CodigoEmissaoBoleto),
    Texto(63, 15, NumeroDocumento),
    Data(78, ddmmaaaa, Vencimento),
    Centavos(86, 15, ValorDocumento),
    Zeros(101, 6),
    Texto(107, 2, CodigoEspecieDocumento),
    Codigo(109, 1, CodigoAceiteAN),
    Data(110, ddmmaaaa, DataDocumento),
    Codigo(118, 1, CodigoMoraJuros),
    Data(119, ddmmaaaa, DataMoraJurosFormatada),
    Centavos(127, 15, ValorMoraJuros),
    Codigo(142, 1, CodigoDesconto),
    Data(143, ddmmaaaa, DataDescontoFormatada),
    Centavos(151, 15, ValorDesconto),
    Centavos(166, 15, ValorIOF),
    Centavos(181, 15, ValorAbatimento),
    Texto(196, 25, SeuNumero),
    Codigo(221, 1, [](const TRemessa& r) { return Protesta(r.Titulo) ? r.Banco.CodigoDiasProtesto(r.Titulo) : "3"; }),
    Numero(222, 2, {"dias de protesto", [](const TTitulo& t) { return Protesta(t) ? t.DiasDeProtesto : 0; }}),
    Codigo(224, 1, [](const TTitulo& t) { return t.DiasAteBaixa() > 0 ? "1" : "2"; }),
    Numero(225, 3, DiasAteBaixa),
    Fixo(228, "09"),
    Zeros(230, 10),
    Brancos(240, 1),
});

/// Payer and guarantor.
inline constexpr TRegistro SegmentoQ240 = Segmento("Q", {
    Codigo(18, 1, [](const TTitulo& t) { return t.Sacado->Pessoa == pJuridica ? "2" : "1"; }),
    Numero(19, 15, DocumentoSacado),
    Texto(34, 40, NomeSacado),
    Texto(74, 40, EnderecoSacado),
    Texto(114, 15, BairroSacado),
    Numero(129, 8, CEPSacado),
    Texto(137, 15, CidadeSacado),
    Texto(152, 2, UFSacado),
    Codigo(154, 1, CodigoInscricaoAvalista),
    Numero(155, 15, DocumentoAvalista),
    Texto(170, 40, NomeAvalista),
    Zeros(210, 3),
    Brancos(213, 28),
});

/// Further discounts, left out here, and the fine.
inline constexpr TRegistro SegmentoR240 = Segmento("R", {
    Zeros(18, 48),
    Codigo(66, 1, UnidadeDaMulta),
    Data(67, ddmmaaaa, DataMultaFormatada),
    Centavos(75, 15, MultaComoInformada),
    Brancos(90, 110),
    Zeros(200, 16),
    Brancos(216, 1),
    Zeros(217, 12),
    Brancos(229, 2),
    Zeros(231, 1),
    Brancos(232, 9),
});

/// Without the count and the total of the titles, at 24 and 30, which only some banks want.
inline constexpr TRegistro TrailerLote240(240, {
    Numero(1, 3, NumeroBanco),
    Fixo(4, "00015"),
    Brancos(9, 9),
    Numero(18, 6, RegistrosDoLote),
    Zeros(24, 92),
    Brancos(116, 125),
});

inline constexpr TRegistro TrailerArquivo240(240, {
    Numero(1, 3, NumeroBanco),
    Fixo(4, "99999"),
    Brancos(9, 9),
    Fixo(18, "000001"),
    Numero(24, 6, Sequencia),
    Zeros(30, 6),
    Brancos(36, 205),
});

/// What every bank reads from the same columns of segment T.
inline constexpr TColuna SegmentoT240[] = {
    Le(16, 2, GuardaOcorrencia),
    Le(74, ddmmaaaa, &TTitulo::Vencimento),
    Le(82, 15, &TTitulo::ValorDocumento),
    Le(106, 25, &TTitulo::SeuNumero),
    Le(199, 15, &TTitulo::ValorDespesaCobranca),
};

/// Segment U, with `ValorPago` gross and `ValorRecebido` net.
inline constexpr TColuna SegmentoU240[] = {
    Le(18, 15, &TTitulo::ValorMoraJuros),
    Le(33, 15, &TTitulo::ValorDesconto),
    Le(48, 15, &TTitulo::ValorAbatimento),
    Le(63, 15, &TTitulo::ValorIOF),
    Le(78, 15, &TTitulo::ValorPago),
    Le(93, 15, &TTitulo::ValorRecebido),
    Le(108, 15, &TTitulo::ValorOutrasDespesas),
    Le(123, 15, &TTitulo::ValorOutrosCreditos),
    Le(138, ddmmaaaa, &TTitulo::DataOcorrencia),
    Le(146, ddmmaaaa, &TTitulo::DataCredito),
};
// clang-format on

/// Checks the bank and the payee's document in the file header, takes the file's date and number from it and, when
/// the engine asks for that, the payee.
void LeHeader240(TRetorno& retorno, std::string_view convenio);

}  // namespace torvic::boleto::cnab
