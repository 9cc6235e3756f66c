#include "finance/boletos/retorno/dono_retorno.h"

#include "finance/boletos/conta/cedente.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;
using boleto::c400;

std::string Significativo(std::string_view numero) {
    return std::string(SemZerosAEsquerda(SoDigitos(numero)));
}

template <typename TNumero>
TNumero NumeroDe(const TNumeroComDigito& campo) {
    return {Significativo(campo.Numero.toStdString()), campo.Digito.toStdString()};
}

[[noreturn]] void RecusaArquivo(const TContaBancaria& conta, const std::string& deQuem) {
    throw Erro("O arquivo de retorno não é da conta [" + conta.Nome() + "]: ele é " + ParaQt(deQuem) +
               ". Nada foi baixado.");
}

/// These wrap a number in its agency, an operation or two check digits, or give only its first eight digits.
bool EmbrulhaNumeros(boleto::TTipoCobranca banco) {
    constexpr boleto::TTipoCobranca Bancos[] = {cobBanrisul, cobSantander, cobHSBC, cobBancoSafra, cobBancoMercantil};
    return std::ranges::count(Bancos, banco) > 0;
}

bool UmContemOOutro(const std::string& a, const std::string& b) {
    constexpr std::size_t MenorTrecho = 4;
    return a.size() > b.size() ? UmContemOOutro(b, a) : a.size() >= MenorTrecho && b.find(a) != b.npos;
}

std::string DaConta(const std::string& agencia, const std::string& conta) {
    const std::string numero = Significativo(conta), daAgencia = Significativo(agencia);
    if (numero.empty()) return "da agência " + daAgencia;
    return "da conta " + numero + (daAgencia.empty() ? "" : ", agência " + daAgencia);
}

}  // namespace

void ExigeMesmoBanco(const boleto::TMotorBoleto& lido, const TContaBancaria& conta) {
    if (lido.Banco.TipoCobranca() != conta.Banco()) RecusaArquivo(conta, "de outro banco, " + lido.Banco->Nome);
}

TDonoDoRetorno::TDonoDoRetorno(const boleto::TMotorBoleto& lido, const TContaBancaria& conta)
    : lido_(lido),
      conta_(conta),
      banco_(conta.Banco()),
      agencia_(NumeroDe<TNumero>(conta.Agencia())),
      numero_(NumeroDe<TNumero>(conta.Conta())),
      codigo_(NumeroDe<TNumero>(conta.CodigoCedente())),
      convenio_(NumeroDe<TNumero>(TNumeroComDigito::De(conta.Texto("convenio")))),
      carteira_(conta.Texto("carteira").toUpper().toStdString()) {
    ExigeMesmoBanco(lido, conta);
    const std::string firma = Significativo(lido.Cedente.CNPJCPF),
                      minha = Significativo(conta.Texto("cpfcnpj").toStdString());
    if (!firma.empty() && !minha.empty() && firma != minha) {
        RecusaArquivo(conta, "de outro cedente, de CPF/CNPJ " + lido.Cedente.CNPJCPF);
    }
    ExigeMesmaConta();
    ExigeMesmoConvenio();
    if (banco_ == cobBRB && lido.LayoutRemessa == c400) ExigeDigitosDoBrb();
}

// A side that shows no digit may have it at the end of its number.
bool TDonoDoRetorno::Difere(const TNumero& lido, const TNumero& meu) const {
    if (lido.Numero.empty() || meu.Numero.empty() || lido.Numero == meu.Numero) return false;
    if (lido.Digito.empty() && lido.Numero == meu.Numero + meu.Digito) return false;
    if (meu.Digito.empty() && meu.Numero == lido.Numero + lido.Digito) return false;
    return !(EmbrulhaNumeros(banco_) && UmContemOOutro(lido.Numero, meu.Numero));
}

bool TDonoDoRetorno::DeOutraConta(const std::string& agencia, const TNumero& conta) const {
    return Difere({Significativo(agencia)}, agencia_) || Difere({Significativo(conta.Numero), conta.Digito}, numero_);
}

void TDonoDoRetorno::ExigeMesmaConta() const {
    const boleto::TCedente& lido = lido_.Cedente;
    // What these files call the account is the payee's code.
    const bool ehCodigo = banco_ == cobCaixaEconomica || (banco_ == cobBanrisul && lido_.LayoutRemessa == c400);
    const std::string conta = ehCodigo ? "" : lido.Conta;
    if (!DeOutraConta(lido.Agencia, {conta, lido.ContaDigito})) return;
    // Some files hold several accounts, and their reader names only the first.
    const bool temAMinha = std::ranges::any_of(lido_.ListadeBoletos, [&](const boleto::TTitulo& t) {
        return !Significativo(t.Informe->ContaDoRegistro).empty() &&
               !DeOutraConta(t.Informe->AgenciaDoRegistro, {t.Informe->ContaDoRegistro});
    });
    if (!temAMinha) RecusaArquivo(conta_, DaConta(lido.Agencia, conta));
}

void TDonoDoRetorno::ExigeMesmoConvenio() const {
    const boleto::TCedente& lido = lido_.Cedente;
    // These have no code of their own in a return: the reader repeats the account.
    if (banco_ == cobBancoob || banco_ == cobHSBC) return;
    // Elsewhere each layout calls the firm's code by another name, and either column may hold it.
    std::vector<TNumero> meus{convenio_};
    if (banco_ != cobBancoDoBrasil) meus.push_back(codigo_);
    std::erase_if(meus, [](const TNumero& meu) { return meu.Numero.empty(); });
    if (meus.empty()) return;
    if (banco_ == cobBancoSafra && !numero_.Numero.empty()) meus.push_back(numero_);

    const bool naConta = banco_ == cobBanrisul && lido_.LayoutRemessa == c400;
    for (const std::string& campo : {naConta ? lido.Conta : lido.CodigoCedente, lido.Convenio}) {
        const TNumero codigo{Significativo(campo)};
        if (std::ranges::all_of(meus, [&](const TNumero& meu) { return Difere(codigo, meu); })) {
            RecusaArquivo(conta_, "do convênio ou código de cedente " + codigo.Numero);
        }
    }
}

// The file names nobody, but the check digits that end each number are worked out over agency and account.
void TDonoDoRetorno::ExigeDigitosDoBrb() const {
    boleto::TMotorBoleto motor(lido_.Agora);
    PreencheDadosBanco(motor, conta_);
    boleto::TTitulo& meu = motor.AdicionaTitulo();
    for (const boleto::TTitulo& titulo : lido_.ListadeBoletos) {
        if (titulo.NumeroEmitido().empty()) continue;
        motor.Cedente.Modalidade = titulo.NossoNumero.substr(0, 1);
        meu.SetNossoNumero(titulo.NumeroEmitido());
        if (motor.Banco->CampoNossoNumeroImpresso(meu) == titulo.NossoNumero) continue;
        RecusaArquivo(conta_, "de outra agência ou conta, como mostram os dígitos do número " + titulo.NossoNumero);
    }
}

// The other layouts give a code for the kind of collection, which the bank may change after the entry.
std::string TDonoDoRetorno::OutraCarteira(const boleto::TTitulo& titulo) const {
    const bool cnab400 = lido_.LayoutRemessa == c400;
    std::string lida = titulo.Carteira, minha = carteira_;
    if (banco_ == cobBRB && cnab400) {
        lida = titulo.NossoNumero.substr(0, 1);
        minha = conta_.Texto("modalidadecobrancacedente").toStdString();
    } else if (banco_ == cobCaixaEconomica) {
        minha = boleto::Traduz(minha, "RG=14 1=14 01=14 SR=24 2=24 02=24", minha);
    } else if (banco_ != cobBradesco && banco_ != cobItau && !(banco_ == cobBancoDoBrasil && cnab400)) {
        return {};
    }
    return Difere({Significativo(lida)}, {Significativo(minha)}) ? Significativo(lida) : "";
}

QString TDonoDoRetorno::OutroDono(const boleto::TTitulo& titulo) const {
    if (DeOutraConta(titulo.Informe->AgenciaDoRegistro, {titulo.Informe->ContaDoRegistro})) {
        return ParaQt(DaConta(titulo.Informe->AgenciaDoRegistro, titulo.Informe->ContaDoRegistro));
    }
    const std::string convenio = Significativo(titulo.Informe->ConvenioDoRegistro), carteira = OutraCarteira(titulo);
    if (Difere({convenio}, convenio_)) return "do convênio " + ParaQt(convenio);
    return carteira.empty() ? QString() : "da carteira " + ParaQt(carteira);
}

}  // namespace torvic
