#include "boleto/banks/brb/brb.h"

#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// Two instructions, each a code and its days. Interest has the first place and the fine the second; the last day for
/// payment and then the protest take what is left, or are not sent.
std::string Instrucoes(const TTitulo& titulo) {
    std::string campos = Junta(titulo.TemJuros() ? "0100" : "0000", titulo.TemMulta() ? "0300" : "0000");
    const auto acrescenta = [&](const char* codigo, int dias, std::string_view nome) {
        const std::size_t vaga = campos.starts_with("00") ? 0 : 4;
        if (campos.compare(vaga, 2, "00") == 0) campos.replace(vaga, 4, codigo + NumeroDeLargura(dias, 2, nome));
    };
    if (!titulo.DataLimitePagamento.Vazia()) {
        const int dias = DistanciaDoVencimento(titulo, titulo.DataLimitePagamento);
        acrescenta(dias > 0 ? "94" : "13", dias, "dias para pagamento");
    }
    if (const int dias = titulo.DiasAteProtesto()) {
        acrescenta("09", titulo.TipoDiasProtesto == dcUteis ? titulo.DiasDeProtesto : dias, "dias de protesto");
    }
    return campos;
}

// clang-format off
/// In any modality but 1 and 2 the bank numbers the slip.
constexpr TFonteTexto NumeroImpresso{"nosso número", [](const TRemessa& r) {
    const std::int64_t modalidade = ComoInteiro(r.Cedente.Modalidade, 1);
    return modalidade == 1 || modalidade == 2 ? r.Banco.CampoNossoNumeroImpresso(r.Titulo) : "";
}};

constexpr TRegistro Header = TRegistro(39, {
    Fixo(1, "DCB001075"),
    Numero(10, 3, Agencia),
    Numero(13, 6, Conta),
    Digito(19, ContaDigito, '0'),
    Data(20, aaaammdd, Hoje),
    Numero(28, 6, Hora),
    Numero(34, 6, {"quantidade de títulos", [](const TRemessa& r) { return r.Motor.ListadeBoletos.size() + 1; }}),
}).EmMaiusculas();

constexpr TRegistro Detalhe = TRegistro(400, {
    Fixo(1, "01"),
    Numero(3, 3, Agencia),
    Numero(6, 6, Conta),
    Digito(12, ContaDigito, '0'),
    Texto(13, 14, DocumentoSacado).SemCorte(),
    Texto(27, 35, NomeSacado),
    Texto(62, 35, [](const TTitulo& t) { return Junta(t.Sacado->Logradouro, ", ", t.Sacado->Numero, " ", t.Sacado->Complemento); }),
    Texto(97, 15, CidadeSacado),
    Texto(112, 2, UFSacado),
    ZerosADireita(114, 8, CEPSacado),
    Codigo(122, 1, PessoaSacado),
    Texto(123, 13, SeuNumero),
    Texto(136, 1, Modalidade),
    Data(137, ddmmaaaa, DataDocumento),
    Codigo(145, 2, CodigoEspecieDocumento),
    Fixo(147, "0002070"),
    Numero(154, 4, [](const TCedente& c) { return Aparado(c.Convenio).empty() ? "0050" : Primeiros(c.Convenio, 4); }),
    Brancos(158, 30),
    Data(188, ddmmaaaa, Vencimento),
    Centavos(196, 14, ValorDocumento),
    Numero(210, 12, NumeroImpresso),
    Codigo(222, 2, [](const TTitulo& t) { return t.TemJuros() ? "50" : "00"; }),
    Centavos(224, 14, ValorMoraJuros),
    Centavos(238, 14, ValorAbatimento),
    Codigo(252, 2, [](const TTitulo& t) { return t.TemDesconto() ? "53" : "00"; }),
    Data(254, ddmmaaaa, DataDescontoFormatada),
    Centavos(262, 14, ValorDesconto),
    Codigo(276, 8, [](const TTitulo& t) { return Instrucoes(t); }),
    Centavos(284, 5, MultaEmPercentual),
    Texto(289, 40, NomeCedente),
    Brancos(329, 72),
}).EmMaiusculas(TCaixa::MaiusculasAcentuadas);

constexpr TColuna Retorno[] = {
    Le(71, 12, GuardaNossoNumero),
    Le(93, 13, &TTitulo::SeuNumero),
    Le(109, 2, GuardaOcorrencia),
    Le(111, ddmmaaaa, &TTitulo::DataOcorrencia),
    Le(129, 12, &TTitulo::NumeroDocumento),
    Le(149, ddmmaaaa, &TTitulo::Vencimento),
    Le(157, 13, &TTitulo::ValorDocumento),
    Le(180, 13, &TTitulo::ValorDespesaCobranca),
    Le(206, 13, &TTitulo::ValorMoraJuros),
    Le(219, 13, &TTitulo::ValorIOF),
    Le(232, 13, &TTitulo::ValorAbatimento),
    Le(245, 13, &TTitulo::ValorDesconto),
    Le(258, 13, &TTitulo::ValorRecebido),
    Le(284, 13, &TTitulo::ValorOutrosCreditos),
    Le(300, ddmmaaaa, &TTitulo::DataBaixa),
};
// clang-format on

}  // namespace

void TBancoBRB::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}
void TBancoBRB::MontaDetalheCnab400(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
}

void TBancoBRB::LerRetornoCnab400(TRetorno& retorno) const {
    retorno.Motor.DataArquivo = retorno.Header().Data(95, ddmmaaaa);
    retorno.LeDetalhes("1", {Retorno});
}

}  // namespace torvic::boleto
