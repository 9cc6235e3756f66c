#include "boleto/banks/safra/safra.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto TipoDeCobranca{"tipo de cobrança", [](const TCedente& c) {
    return CodigoDe(c.CaracTitulo, {{tcSimples, "1"}, {tcVinculada, "5"}, {tcCaucionada, "3"}, {tcDescontada, "4"}});
}};
constexpr TFonteTexto CodigoProtesto{[](const TRemessa& r) {
    const std::string& instrucao = r.Titulo.Textos->Instrucao1;
    if (!Protesta(r.Titulo)) return std::string("3");
    return instrucao.size() == 1 && EstaNaLista(instrucao, "1 2 4 5 8 9") ? instrucao : r.Banco.CodigoDiasProtesto(r.Titulo);
}};

constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Numero(33, 20, CodigoCedente),
    Digito(58, AgenciaDigito, ' '),
    Digito(71, ContaDigito, ' '),
    Brancos(72, 1),
    Fixo(103, 30, "BANCO SAFRA S/A"),
    Fixo(167, "01600"),
    Brancos(192, 20),
}).EmMaiusculas();

constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Numero(34, 20, CodigoCedente),
    Digito(59, AgenciaDigito, ' '),
    Digito(72, ContaDigito, ' '),
    Brancos(73, 1),
    Data(200, ddmmaaaa, [](const TRemessa& r) { return r.Motor.DataCreditoLanc; }),
}).EmMaiusculas();

constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Digito(23, AgenciaDigito, ' '),
    Digito(36, ContaDigito, ' '),
    Texto(58, 1, Carteira),
    Codigo(59, 1, FormaDeCadastramento),
    Codigo(61, 1, TipoDeCobranca),
    Fixo(62, "2"),
    Texto(63, 15, [](const TTitulo& t) { return t.NumeroDocumento.empty() ? t.NossoNumero : t.NumeroDocumento; }),
    Numero(101, 5, Agencia),
    Brancos(106, 1),
    Numero(127, 15, JurosConformeCodigo),
    Codigo(142, 1, {"tipo de desconto", [](const TTitulo& t) {
        return CodigoDe(t.TipoDesconto, {{tdNaoInformado, "0"}, {tdValorFixoAteData, "1"}, {tdPercentualAteData, "2"}});
    }}),
    Codigo(221, 1, CodigoProtesto),
    Texto(224, 1, [](const TTitulo& t) { return Aparado(t.Textos->Instrucao2); }),
    Numero(225, 3, DistanciaDaBaixa),
});

constexpr TRegistro SegmentoQ = SegmentoQAparado.Variante({
    Codigo(18, 1, {"tipo de pessoa do sacado", [](const TRemessa& r) { return r.Titulo.Sacado->Pessoa == pNenhum ? "" : PessoaSacado(r); }}),
    Codigo(154, 1, PessoaAvalistaComDocumento),
    Numero(210, 3, NumeroBanco),
    Texto(213, 20, NossoNumero),
});

constexpr TRegistro SegmentoR = SegmentoRComMensagens.Variante({Brancos(200, 41)});

/// The titles are all of the payee's kind of collection, whose count and total start at that column.
constexpr TRegistro TrailerComTotalEm(int posicao) {
    return TrailerLote240.Variante({Numero(posicao, 6, QtdTitulosLote), Centavos(posicao + 6, 17, ValorTotalLote)});
}
constexpr std::pair<TCaracTitulo, TRegistro> TrailersDeLote[] = {
    {tcSimples, TrailerComTotalEm(24)},
    {tcVinculada, TrailerComTotalEm(47)},
    {tcCaucionada, TrailerComTotalEm(70)},
    {tcDescontada, TrailerComTotalEm(93)},
};

constexpr TColuna SegmentoT[] = {
    Le(38, 9, GuardaNossoNumero),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(214, 10, GuardaMotivosPreenchidos),
};
// clang-format on

}  // namespace

void TBancoSafra::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoSafra::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    if (CodigoRemessa(remessa) != "01") return;
    remessa.Escreve(SegmentoQ);
    remessa.Escreve(SegmentoR);
}

void TBancoSafra::MontaTrailerCnab240(TRemessa& remessa) const {
    for (const auto& [tipo, trailer] : TrailersDeLote) {
        if (tipo == Cedente().CaracTitulo) remessa.Escreve(trailer);
    }
    remessa.Escreve(TrailerArquivo240);
}

void TBancoSafra::LerRetornoCnab240(TRetorno& retorno) const {
    LeHeader240(retorno, SemZerosAEsquerda(retorno.Header().Texto(33, 9)));
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', ContaDoSegmentoT}, {'T', SegmentoT}, {'U', SegmentoU240}});
}

}  // namespace torvic::boleto
