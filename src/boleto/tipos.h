#pragma once

#include <cstdint>

/// The enumerations of the slip engine. Their values carry a prefix and may be written without the type's name.
namespace torvic::boleto {

enum class TTipoCobranca : std::uint8_t {
    cobNenhum,
    cobBancoDoBrasil,
    cobSantander,
    cobCaixaEconomica,
    cobBradesco,
    cobItau,
    cobBancoMercantil,
    cobSicred,
    cobBancoob,
    cobBanrisul,
    cobBanestes,
    cobHSBC,
    cobBancoDoNordeste,
    cobBRB,
    cobBancoSafra
};
using enum TTipoCobranca;

enum class TLayoutRemessa : std::uint8_t { c400, c240 };
using enum TLayoutRemessa;

/// How a slip is laid out on paper.
enum class TModeloBoleto : std::uint8_t {
    lPadrao,
    lCarne,
    lFatura,
    lPadraoEntrega,
    lReciboTopo,
    lPadraoEntrega2,
    lFaturaDetal,
    lTermica80mm,
    lPadraoPIX,
    lPrestaServicos
};
using enum TModeloBoleto;

enum class TPessoa : std::uint8_t { pFisica, pJuridica, pOutras, pNenhum };
using enum TPessoa;
/// Only `pFisica` or `pJuridica`.
using TPessoaCedente = TPessoa;

enum class TTipoCarteira : std::uint8_t { tctSimples, tctRegistrada, tctEletronica };
using enum TTipoCarteira;

/// Who prints the slips.
enum class TResponEmissao : std::uint8_t {
    tbCliEmite,
    tbBancoEmite,
    tbBancoReemite,
    tbBancoNaoReemite,
    tbBancoPreEmite
};
using enum TResponEmissao;

enum class TIdentDistribuicao : std::uint8_t { tbBancoDistribui, tbClienteDistribui };
using enum TIdentDistribuicao;

enum class TCaracTitulo : std::uint8_t {
    tcSimples,
    tcVinculada,
    tcCaucionada,
    tcDescontada,
    tcVendor,
    tcDireta,
    tcSimplesRapComReg,
    tcCaucionadaRapComReg,
    tcDiretaEspecial
};
using enum TCaracTitulo;

/// The ordinal is the code that CNAB 240 gives the kind.
enum class TTipoDesconto : std::uint8_t {
    tdNaoInformado,
    tdValorFixoAteData,
    tdPercentualAteData,
    tdValorAntecipacaoDiaCorrido,
    tdValorAntecipacaoDiaUtil,
    tdPercentualAntecipacaoDiaCorrido,
    tdPercentualAntecipacaoDiaUtil,
    tdCancelamentoDesconto
};
using enum TTipoDesconto;

constexpr bool EhPercentual(TTipoDesconto tipo) {
    return tipo == tdPercentualAteData || tipo == tdPercentualAntecipacaoDiaCorrido ||
           tipo == tdPercentualAntecipacaoDiaUtil;
}

enum class TTipoProtesto : std::uint8_t {
    tprNaoInformado,
    tprProtestarCorridos,
    tprProtestarUteis,
    tprNaoProtestar,
    tprNegativar,
    tprNaoNegativar
};
using enum TTipoProtesto;

enum class TTipoMoraJuros : std::uint8_t { tmjValorDia, tmjTaxaMensal, tmjIsento, tmjValorMensal, tmjTaxaDiaria };
using enum TTipoMoraJuros;

enum class TTipoMulta : std::uint8_t { tmuValorFixo, tmuPercentual };
using enum TTipoMulta;

/// Calendar days or business days (Monday to Friday, with no holidays).
enum class TTipoDias : std::uint8_t { dcCorridos, dcUteis };
using enum TTipoDias;

enum class TTipoImpressao : std::uint8_t { impCarne, impNormal };
using enum TTipoImpressao;

enum class TAceite : std::uint8_t { acAceito, acNaoAceito };
using enum TAceite;

/// What an instruction of kind `toRemessaOutrasOcorrencias` changes.
enum class TCampoAlterado : std::uint8_t {
    caDesconto,
    caJurosDia,
    caDescontoDiaAntecipacao,
    caDataLimiteDesconto,
    caCancelarProtestoAutomatico,
    caCarteiraCobranca,
    caCancelarNegativacaoAutomatica
};
using enum TCampoAlterado;

}  // namespace torvic::boleto
