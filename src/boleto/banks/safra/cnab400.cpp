#include "boleto/banks/safra/safra.h"

#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
/// The field has three digits, so the count starts again at 1 after 999.
constexpr TFonteTexto NumeroRemessa{"número do arquivo",
                                    [](const TRemessa& r) { return (r.NumeroArquivo - 1) % 999 + 1; }};

constexpr TRegistro Header = HeaderSimples400.Variante({
    Numero(27, 5, Agencia),
    Numero(32, 8, Conta),
    Digito(40, ContaDigito, '0'),
    Numero(392, 3, NumeroRemessa),
});

constexpr TRegistro Detalhe = Detalhe400.Variante({
    Numero(18, 5, Agencia),
    Numero(23, 8, Conta),
    Digito(31, ContaDigito, '0'),
    Numero(63, 9, NossoNumero),
    Zeros(102, 3),
    Numero(106, 2, {"instrução 3", [](const TTitulo& t) { return ComoInteiro(t.Textos->Instrucao3); }}),
    Codigo(108, 1, Carteira),
    Texto(148, 2, CodigoEspecieDocumento).ADireita(),
    Numero(159, 2, {"instrução 2", [](const TTitulo& t) { return ComoInteiro(t.Textos->Instrucao3) > 0 ? "10" : t.Textos->Instrucao2; }}),
    Data(174, ddmmaa, DataDesconto),
    Codigo(219, 2, [](const TTitulo& t) { return CodigoDe(t.Sacado->Pessoa, {{pFisica, "01"}, {pJuridica, "02"}}, "03"); }),
    Texto(315, 10, BairroSacado),
    Brancos(325, 2),
    Texto(352, 30, NomeAvalista),
    Numero(389, 3, NumeroBanco),
    Numero(392, 3, NumeroRemessa),
});

/// With instruction 16 the fine takes the place of the abatement.
constexpr TRegistro DetalheComMulta = Detalhe.Variante({
    Data(206, ddmmaa, DataMultaFormatada),
    Centavos(212, 4, MultaEmPercentual),
    Zeros(216, 3),
});

constexpr TRegistro Trailer = Trailer400.Variante({
    Numero(369, 8, QtdTitulosLote),
    Centavos(377, 15, ValorTotalLote),
    Numero(392, 3, NumeroRemessa),
});

constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 9, GuardaNossoNumero),
    Le(105, 3, [](TTitulo& t, std::string_view motivo) { if (t.OcorrenciaOriginal.CodigoLido == "03") GuardaMotivo(t, motivo); }),
    Le(108, 1, GuardaCarteira),
    Le(174, 2, &TTitulo::EspecieDoc),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
    Le(296, ddmmaa, &TTitulo::DataCredito),
};
// clang-format on

void LeCedente(TRetorno& retorno) {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    const std::string codigo = header.Texto(27, 14), agencia = detalhe.Texto(18, 5), conta = detalhe.Texto(23, 8);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta});
    TCedente& cedente = retorno.Motor.Cedente;
    if (!retorno.Motor.LeCedenteRetorno && codigo != ZerosAEsquerda(Aparado(cedente.CodigoCedente), 14)) {
        throw TErro("Código da Empresa do arquivo inválido");
    }
    if (!retorno.TemDetalhes()) return;

    cedente.TipoInscricao = detalhe.Inteiro(2, 2) == 1 ? pFisica : pJuridica;
    if (!retorno.Motor.LeCedenteRetorno) return;
    retorno.AssumeCedente({.Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = detalhe.Texto(22, 1),
                           .Conta = conta,
                           .ContaDigito = detalhe.Texto(31, 1),
                           .CodigoCedente = codigo});
    try {
        cedente.SetCNPJCPF(detalhe.Texto(4, 14));
    } catch (const TErro&) {
        // The payee keeps the document that it had.
    }
}

}  // namespace

void TBancoSafra::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoSafra::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    const bool pedeMulta = titulo.Textos->Instrucao1.starts_with("16") || titulo.Textos->Instrucao2.starts_with("16");
    remessa.Escreve(pedeMulta && titulo.TemMulta() && CodigoRemessa(remessa) == "01" ? DetalheComMulta : Detalhe);
}

void TBancoSafra::MontaTrailerCnab400(TRemessa& remessa) const {
    remessa.Escreve(Trailer);
}

void TBancoSafra::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    retorno.Motor.DataArquivo = header.Data(95, ddmmaa);
    retorno.Motor.NumeroArquivo = header.Inteiro(392, 3);
    LeCedente(retorno);
    retorno.LeDetalhes("1", {Ocorrencia400, Valores400, Retorno, ContaDoRegistro(18, 5, 23, 8)});
}

}  // namespace torvic::boleto
