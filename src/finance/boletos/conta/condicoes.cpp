#include "finance/boletos/conta/condicoes.h"

#include "boleto/banks/itau/itau.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;

constexpr int DiasDoMesComercial = 30;

}  // namespace

TCondicoesDeCobranca::TCondicoesDeCobranca(const TContaBancaria& conta)
    : banco_(conta.Banco()),
      cnab_(conta.Cnab()),
      juros_(std::max(conta["jurosmora"].Moeda(), TMoeda())),
      multa_(std::max(conta["multa"].Moeda(), TMoeda())),
      diasSemJuros_(std::max(0, static_cast<int>(conta["qtdediasjuros"].Inteiro()))),
      diasParaProtesto_(static_cast<int>(conta.Numero("diasprotesto"))),
      diasParaBaixa_(static_cast<int>(conta["diaslimiteretorno"].Inteiro())),
      instrucao1_(conta.Texto("codinstrucao1").toStdString()),
      instrucao2_(conta.Texto("codinstrucao2").toStdString()) {
    if (cnab_ == boleto::c400) AjustaAoCnab400(conta);
    if (cnab_ && diasParaProtesto_ > 0) ExigeInstrucaoDeProtesto(conta);
    // These take the code of the write-off from the second instruction.
    if (cnab_ == boleto::c240 && (banco_ == cobBancoSafra || banco_ == cobSantander) && instrucao2_.empty()) {
        instrucao2_ = diasParaBaixa_ > 0 ? "1" : "2";
    }
}

void TCondicoesDeCobranca::AjustaAoCnab400(const TContaBancaria& conta) {
    // The other records have no date for the interest: the bank counts it from the due date.
    if (banco_ != cobCaixaEconomica && banco_ != cobItau) diasSemJuros_ = 0;
    if (banco_ == cobBradesco && diasParaBaixa_ > 0 && instrucao2_.empty()) instrucao2_ = "18";

    if (banco_ == cobBancoDoNordeste && multa_ != multa_.Truncada(0)) {
        conta.Recusa("multa", "deve ser um número inteiro neste banco");
    }
    if (banco_ == cobBanrisul && multa_ != multa_.Truncada(1)) {
        conta.Recusa("multa", "só pode ter uma casa decimal no CNAB 400 deste banco");
    }
    if (banco_ == cobItau &&
        boleto::EstaNaLista(conta.Texto("carteira").toStdString(), boleto::TBancoItau::CarteirasDiretas)) {
        const char* coluna = juros_ > 0              ? "jurosmora"
                             : multa_ > 0            ? "multa"
                             : diasParaProtesto_ > 0 ? "diasprotesto"
                                                     : nullptr;
        if (coluna) conta.Recusa(coluna, "não vai na remessa CNAB 400 desta carteira; apague-o, ou use o CNAB 240");
    }
    if (multa_ > 0) PedeMultaPorInstrucao(conta);

    if (diasParaProtesto_ == 0) return;
    if (banco_ == cobSicred && diasParaProtesto_ < 3) conta.Recusa("diasprotesto", "deve ser 3 ou mais neste banco");
    if (banco_ == cobBRB && juros_ > 0 && multa_ > 0) {
        conta.Recusa("diasprotesto", "não cabe na remessa deste banco junto com juros e multa; apague um dos três");
    }
    if (banco_ == cobBancoMercantil && instrucao1_.empty() && instrucao2_.empty()) {
        conta.Recusa("diasprotesto",
                     "não vai na remessa deste banco; apague-o, ou ponha em Cod. Instrução 1 o código de protesto");
    }
}

/// Where a typed first instruction goes out in place of the bank's protest code, it must be one.
void TCondicoesDeCobranca::ExigeInstrucaoDeProtesto(const TContaBancaria& conta) const {
    const auto exige = [&](boleto::TTipoCobranca banco, std::string_view codigos) {
        if (banco != banco_ || instrucao1_.empty() || boleto::EstaNaLista(instrucao1_, codigos)) return;
        conta.Recusa("codinstrucao1", "tiraria o protesto da remessa; apague-o, ou apague os Dias Protesto");
    };
    if (cnab_ == boleto::c240) {
        if (instrucao1_.size() != 1) return;
        exige(cobSantander, "1-8");
        return exige(cobBancoSafra, "0-7");
    }
    exige(cobBanrisul, "9");
    exige(cobBradesco, "0 5 6");
    exige(cobItau, "0 9 34 35 42 81 82");
    // Here some terms are an instruction of their own, and the shortest three have no other.
    const std::string dias = std::to_string(diasParaProtesto_);
    const bool redondo = boleto::EstaNaLista(dias, "10 15 20 25 30 35 40 45");
    exige(cobBancoDoBrasil, boleto::EstaNaLista(dias, "3-5") ? dias : redondo ? "6 " + dias : "6");
    if (banco_ == cobBancoDoBrasil && instrucao2_ == "88") {
        conta.Recusa("codinstrucao2", "pede negativação em vez de protesto; apague-o, ou apague os Dias Protesto");
    }
}

/// Three banks charge a fine only when an instruction asks for it.
void TCondicoesDeCobranca::PedeMultaPorInstrucao(const TContaBancaria& conta) {
    const auto pede = [&](const char* coluna, std::string& instrucao, const char* codigo, std::string_view aceitos) {
        if (instrucao.empty()) instrucao = codigo;
        if (boleto::EstaNaLista(instrucao, aceitos)) return;
        conta.Recusa(coluna, QString("deve ficar vazio ou ser %1, para que a multa vá na remessa").arg(codigo));
    };
    if (banco_ == cobHSBC) pede("codinstrucao1", instrucao1_, "24", "15 16 22 24 73 74");
    if (banco_ == cobBanrisul) pede("codinstrucao2", instrucao2_, "18", "18");
    // At Safra either instruction serves, but a protest takes the place of the second.
    if (banco_ == cobBancoSafra && (instrucao2_ != "16" || diasParaProtesto_ > 0)) {
        pede("codinstrucao1", instrucao1_, "16", "16");
    }
}

void TCondicoesDeCobranca::Aplica(boleto::TTitulo& titulo) const {
    AplicaJuros(titulo);
    AplicaMulta(titulo);
    titulo.TipoProtesto = diasParaProtesto_ > 0 ? boleto::tprProtestarCorridos : boleto::tprNaoProtestar;
    if (diasParaProtesto_ > 0) titulo.SetDataProtesto(titulo.Vencimento + diasParaProtesto_);
    if (diasParaBaixa_ > 0) titulo.DataBaixa = titulo.Vencimento + diasParaBaixa_;
    titulo.Textos->Instrucao1 = instrucao1_;
    titulo.Textos->Instrucao2 = instrucao2_;
    if (banco_ == cobBancoSafra && diasParaProtesto_ > 0) titulo.Textos->Instrucao3 = std::to_string(diasParaProtesto_);
}

/// All banks but Sicoob are told an amount per day.
void TCondicoesDeCobranca::AplicaJuros(boleto::TTitulo& titulo) const {
    const bool mensal = banco_ == cobBancoob;
    titulo.TipoMoraJuros = mensal ? boleto::tmjTaxaMensal : boleto::tmjValorDia;
    titulo.ValorMoraJuros = mensal ? juros_ : titulo.ValorDocumento.Proporcao(juros_, 100 * DiasDoMesComercial, 2);
    if (titulo.TemJuros()) titulo.DataMoraJuros = titulo.Vencimento + 1 + diasSemJuros_;
    if (banco_ == cobBanestes) titulo.SetCodigoMoraJuros(titulo.TemJuros() ? "1" : "3");
}

void TCondicoesDeCobranca::AplicaMulta(boleto::TTitulo& titulo) const {
    titulo.PercentualMulta = multa_;
    titulo.TipoMulta = boleto::tmuPercentual;
    // This record would cut at the centavo what the slip rounds.
    if (banco_ == cobBanrisul && cnab_ == boleto::c240) {
        titulo.PercentualMulta = titulo.MultaEmReais().Arredondada();
        titulo.MultaEmValor = true;
        titulo.TipoMulta = boleto::tmuValorFixo;
    }
    titulo.DataMulta = titulo.InicioDaMulta();
    // HSBC dates its fine by the interest, even where there is none.
    if (banco_ == cobHSBC && !titulo.TemJuros()) titulo.DataMoraJuros = titulo.DataMulta;
}

}  // namespace torvic
