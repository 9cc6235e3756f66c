#include "boleto/banks/banestes/banestes.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// The batch trailer counts and adds up the titles by these groups of carteiras.
enum class TGrupo { Carteira01, Carteira13, Outras };

TGrupo GrupoDe(const TTitulo& titulo) {
    if (titulo.Carteira == "01") return TGrupo::Carteira01;
    return titulo.Carteira == "13" || ComoInteiro(titulo.Carteira) == 3 ? TGrupo::Carteira13 : TGrupo::Outras;
}

/// The count in six digits and the total in seventeen.
template <TGrupo Grupo>
struct TTotalDoGrupo {
    std::string operator()(const TRemessa& remessa) const {
        int quantos = 0;
        TMoeda total;
        for (const TTitulo& titulo : remessa.Motor.ListadeBoletos) {
            if (GrupoDe(titulo) != Grupo) continue;
            ++quantos;
            total += titulo.ValorDocumento;
        }
        return NumeroDeLargura(quantos, 6, QtdTitulosLote.Nome) +
               NumeroDeLargura(total.Centavos(), 17, ValorTotalLote.Nome);
    }
};

TData DataSeHaDesconto(TTipoDesconto tipo, TData data) {
    return tipo == tdNaoInformado || tipo == tdCancelamentoDesconto ? TData() : data;
}

// clang-format off
constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Brancos(33, 20),
    Fixo(53, 6, "00000"),
    Zeros(71, 2),
    Fixo(103, 30, "BANESTES"),
    Zeros(167, 5),
    Fixo(172, 69, "REMESSA"),
});

constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Brancos(34, 20),
    Fixo(54, 6, "00000"),
    Fixo(72, 2, "0"),
});

constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Fixo(18, 6, "00000"),
    Zeros(36, 1),
    Numero(38, 8, NossoNumero),
    Codigo(46, 2, DigitoNossoNumero),
    Brancos(48, 10),
    Texto(58, 1, [](const TTitulo& t) { return Traduz(SemZerosAEsquerda(t.Carteira), "1=1 11=1 13=3", t.Carteira); }),
    Brancos(60, 1),
    Codigo(61, 1, [](const TCedente& c) { return CodigoDe(c.ResponEmissao, {{tbCliEmite, "2"}, {tbBancoEmite, "1"}}, "4"); }),
    Codigo(62, 1, CodigoDistribuicao),
    Codigo(107, 2, [](const TTitulo& t) { return Traduz(t.EspecieDoc, Especies240, "99"); }),
    Texto(118, 1, [](const TTitulo& t) { return t.Textos->CodigoMoraJuros; }),
    Data(119, ddmmaaaa, [](const TTitulo& t) { return t.Textos->CodigoMoraJuros == "3" ? TData() : t.DataMoraJuros; }),
    Codigo(142, 1, CodigoTipoDesconto),
    Data(143, ddmmaaaa, [](const TTitulo& t) { return DataSeHaDesconto(t.TipoDesconto, t.DataDesconto); }),
    Codigo(221, 1, [](const TTitulo& t) {
        return CodigoDe(t.TipoProtesto, {{tprProtestarCorridos, "1"}, {tprProtestarUteis, "2"}, {tprNaoProtestar, "3"}}, "0");
    }),
    Numero(222, 2, DiasDeProtesto),
});

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Texto(74, 40, RuaSacado),
    Codigo(154, 1, PessoaAvalistaOuZero),
    Zeros(219, 4),
});

constexpr TRegistro SegmentoR = SegmentoRComMensagens.Variante({
    Codigo(18, 1, CodigoTipoDesconto2),
    Data(19, ddmmaaaa, [](const TTitulo& t) { return DataSeHaDesconto(t.TipoDesconto2, t.DataDesconto2); }),
    Centavos(27, 15, ValorDesconto2),
    Codigo(66, 1, [](const TTitulo& t) { return t.MultaEmValor ? "1" : "2"; }),
    Zeros(229, 2),
});

constexpr TRegistro SegmentoS = Segmento("S", {
    Fixo(18, "3"),
    Texto(19, 40, Mensagem<1>),
    Texto(59, 40, Mensagem<2>),
    Texto(99, 40, Mensagem<3>),
    Texto(139, 40, Mensagem<4>),
    Texto(179, 40, Mensagem<5>),
    Brancos(219, 22),
});

constexpr TRegistro TrailerLote = TrailerLote240.Variante({
    Codigo(24, 23, TTotalDoGrupo<TGrupo::Outras>{}),
    Codigo(76, 23, TTotalDoGrupo<TGrupo::Carteira13>{}),
    Codigo(102, 23, TTotalDoGrupo<TGrupo::Carteira01>{}),
    Zeros(125, 3),
});

constexpr TRegistro TrailerArquivo = TrailerArquivo240.Variante({Zeros(18, 12)});

template <TData TTitulo::*Campo>
void GuardaDataOuADoArquivo(TTitulo& titulo, std::string_view bytes) {
    const TData data = LeData(bytes, ddmmaaaa);
    titulo.*Campo = data.Vazia() ? titulo.MotorBoleto->DataArquivo : data;
}

constexpr TColuna SegmentoT[] = {
    Le(38, 8, GuardaNossoNumero),
    Le(46, 2, ConfereDigitoNossoNumero),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(74, 8, GuardaDataOuADoArquivo<&TTitulo::Vencimento>),
    Le(133, 56, GuardaSacado240),
    Le(214, 8, GuardaMotivosPreenchidos),
    Le(222, 2, [](TTitulo& t, std::string_view codigo) {
        t.EspecieDoc = TraduzDeVolta(ZerosAEsquerda(ComoInteiro(codigo), 2), Especies240, codigo == "32" ? "BDP" : "");
    }),
};

/// This bank gives no date of credit.
constexpr TColuna Datas[] = {
    Le(138, 8, GuardaDataOuADoArquivo<&TTitulo::DataOcorrencia>),
    Le(146, 8, [](TTitulo& t, std::string_view) { t.DataCredito = {}; }),
};
// clang-format on

void LeCedente(TRetorno& retorno) {
    const TLinha header = retorno.Header();
    const std::string documento = header.Texto(19, 14), conta = header.Texto(59, 12);
    if (retorno.Motor.LeCedenteRetorno) {
        return retorno.AssumeCedente({.TipoInscricao = header.Cru(18, 1) == "1" ? pFisica : pJuridica,
                                      .CNPJCPF = documento,
                                      .Nome = header.Texto(73, 30),
                                      .Conta = conta});
    }
    if (!MesmoDocumento(documento, retorno.Motor.Cedente.CNPJCPF)) throw TErro("CNPJ\\CPF do arquivo inválido.");
    if (!MesmoNumero(conta, retorno.Motor.Cedente.Conta)) throw TErro("Conta do arquivo inválida.");
}

}  // namespace

void TBancoBanestes::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoBanestes::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    for (const TRegistro* segmento : {&SegmentoP, &SegmentoQ, &SegmentoR, &SegmentoS}) remessa.Escreve(*segmento);
}

void TBancoBanestes::MontaTrailerCnab240(TRemessa& remessa) const {
    remessa.Escreve(TrailerLote);
    remessa.Escreve(TrailerArquivo);
}

void TBancoBanestes::LerRetornoCnab240(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), lote = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    if (header.Inteiro(1, 3) != Numero) throw TErro(motor.NomeArqRetorno + " não é um arquivo do " + Nome);
    if (lote.Cru(8, 1) == "1" && lote.Cru(9, 1) != "T")
        throw TErro(motor.NomeArqRetorno + " não é um arquivo de retorno.");
    LeCedente(retorno);
    motor.DataArquivo = header.Data(144, ddmmaaaa);
    if (motor.DataArquivo.Vazia()) motor.DataArquivo = motor.Agora.Data;
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', SegmentoT}, {'U', SegmentoU240}, {'U', Datas}});
}

}  // namespace torvic::boleto
