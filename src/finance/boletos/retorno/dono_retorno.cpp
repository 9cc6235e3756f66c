/*
 * Decides whether a return file, and each entry in it, belongs to one bank account row, by
 * comparing numbers cut down to their significant digits. Constructing the object checks the file
 * as a whole and throws on a mismatch; the header checks are skipped when the file mixes accounts.
 * The entries are then judged one by one through the public methods, which report instead of
 * throwing. Nearly all comparisons go through Difere, where a number missing on either side proves
 * nothing. The object keeps references to the engine and the row, so both must outlive it.
 */
#include "finance/boletos/retorno/dono_retorno.h"

#include "finance/boletos/conta/cedente.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// "00123-4" becomes "1234", while blanks and all zeros both become empty, which Difere takes as
// not informed.
std::string Significativo(std::string_view numero) {
    return std::string(SemZerosAEsquerda(SoDigitos(numero)));
}

// A template because TNumero is private to TDonoDoRetorno: a function out here cannot name it, but
// the constructor can pass it in.
template <typename TNumero>
TNumero NumeroDe(const TNumeroComDigito& campo) {
    return {Significativo(campo.Numero.toStdString()), campo.Digito.toStdString()};
}

// `deQuem` ends the sentence "ele é ...", so it must begin with "de", "da" or "do".
[[noreturn]] void RecusaArquivo(const TContaBancaria& conta, const std::string& deQuem) {
    throw Erro("O arquivo de retorno não é da conta [" + conta.Nome() + "]: ele é " + ParaQt(deQuem) +
               ". Nada foi baixado.");
}

// The swap makes `a` the shorter one. "1234" is found in "9912345", but "123" is too short to
// count, as it could turn up by chance.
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
      regras_(conta.Regras()),
      layout_(regras_.Do(lido.LayoutRemessa)),
      agencia_(NumeroDe<TNumero>(conta.Agencia())),
      numero_(NumeroDe<TNumero>(conta.Conta())),
      codigo_(NumeroDe<TNumero>(conta.CodigoCedente())),
      convenio_(NumeroDe<TNumero>(TNumeroComDigito::De(conta.Texto("convenio")))),
      carteira_(conta.Texto("carteira").toUpper().toStdString()),
      meu_(lido.Agora) {
    ExigeMesmoBanco(lido, conta);
    // In a mixed file the header may rightly name another account, so it must not refuse the file.
    if (!EntreOutrasContas()) {
        ExigeMesmaFirma();
        ExigeMesmaConta();
        ExigeMesmoConvenio();
    }
    if (layout_.NumeroProvaConta) ExigeDigitosDaConta();
    try {
        PreencheDadosBanco(meu_, conta);
    } catch (const TErro&) {
        // A row that issues no slips still reads returns.
    }
}

// A side that shows no digit may have it at the end of its number.
bool TDonoDoRetorno::Difere(const TNumero& lido, const TNumero& meu) const {
    // Two equal numbers match even if their digits disagree. Otherwise a digit only helps to join:
    // "123456" without a digit matches "12345" with digit "6".
    if (lido.Numero.empty() || meu.Numero.empty() || lido.Numero == meu.Numero) return false;
    if (lido.Digito.empty() && lido.Numero == meu.Numero + meu.Digito) return false;
    if (meu.Digito.empty() && meu.Numero == lido.Numero + lido.Digito) return false;
    return !(regras_.EmbrulhaNumeros && UmContemOOutro(lido.Numero, meu.Numero));
}

bool TDonoDoRetorno::DeOutraConta(const std::string& agencia, const TNumero& conta) const {
    return Difere({Significativo(agencia)}, agencia_) || Difere({Significativo(conta.Numero), conta.Digito}, numero_);
}

bool TDonoDoRetorno::DeOutraConta(const boleto::TTitulo& titulo) const {
    return titulo.Informe->LoteAlheio ||
           DeOutraConta(titulo.Informe->AgenciaDoRegistro, {titulo.Informe->ContaDoRegistro});
}

// Where the layout puts the payee's code in the account field, that field is passed as blank here
// and ExigeMesmoConvenio compares it instead.
bool TDonoDoRetorno::ContaDifereNoArquivo() const {
    const boleto::TCedente& lido = lido_.Cedente;
    return DeOutraConta(lido.Agencia, {layout_.ContaEhCodigo ? "" : lido.Conta, lido.ContaDigito});
}

/// Some files hold several accounts, perhaps of several companies, and their header or its reader names only one of
/// them. The entries then tell whose they are.
bool TDonoDoRetorno::EntreOutrasContas() const {
    const auto& titulos = lido_.ListadeBoletos;
    const auto alheio = [](const boleto::TTitulo& t) { return t.Informe->LoteAlheio; };
    if (std::ranges::any_of(titulos, alheio) && !std::ranges::all_of(titulos, alheio) &&
        boleto::MesmoDocumento(lido_.DocumentoDoLote, conta_.Texto("cpfcnpj").toStdString())) {
        return true;
    }
    // The entry must state an account: a blank one never differs, and would make any file with a
    // foreign header pass as mixed.
    return ContaDifereNoArquivo() && std::ranges::any_of(titulos, [&](const boleto::TTitulo& t) {
               return !Significativo(t.Informe->ContaDoRegistro).empty() && !DeOutraConta(t);
           });
}

void TDonoDoRetorno::ExigeMesmaFirma() const {
    const std::string& firma = lido_.Cedente.CNPJCPF;
    const std::string minha = conta_.Texto("cpfcnpj").toStdString();
    const auto vazio = [](const std::string& d) { return SemZerosAEsquerda(boleto::SemPontuacao(d)).empty(); };
    if (vazio(firma) || vazio(minha) || boleto::MesmoDocumento(firma, minha)) return;
    RecusaArquivo(conta_, "de outro cedente, de CPF/CNPJ " + firma);
}

void TDonoDoRetorno::ExigeMesmaConta() const {
    const boleto::TCedente& lido = lido_.Cedente;
    if (ContaDifereNoArquivo()) RecusaArquivo(conta_, DaConta(lido.Agencia, layout_.ContaEhCodigo ? "" : lido.Conta));
}

void TDonoDoRetorno::ExigeMesmoConvenio() const {
    const boleto::TCedente& lido = lido_.Cedente;
    // Each layout calls the firm's code by another name, and either column may hold it.
    std::vector<TNumero> meus;
    if (regras_.InformaConvenio && !convenio_.Numero.empty()) meus.push_back(convenio_);
    if (regras_.InformaCodigo && !codigo_.Numero.empty()) meus.push_back(codigo_);
    if (meus.empty()) return;
    // Added only after the check for empty, so the account number is an alternative to a known
    // code and never the sole ground for refusing a file.
    if (regras_.ContaServeDeCodigo && !numero_.Numero.empty()) meus.push_back(numero_);

    const bool naConta = layout_.ContaEhCodigo && lido.CodigoCedente.empty();
    for (const std::string& campo : {naConta ? lido.Conta : lido.CodigoCedente, lido.Convenio}) {
        const TNumero codigo{Significativo(campo)};
        // One match is enough: with 1234 and 567 in the row, a field with 567 passes and one with
        // 89 is refused. A blank field passes too, since Difere never finds it different.
        if (std::ranges::all_of(meus, [&](const TNumero& meu) { return Difere(codigo, meu); })) {
            RecusaArquivo(conta_, "do convênio ou código de cedente " + codigo.Numero);
        }
    }
}

// Prints each number again with the row's agency and account and compares the result with what was
// read, so digits worked out over another account show up. Unlike in the constructor, an error
// from PreencheDadosBanco is not caught here and reaches the caller.
void TDonoDoRetorno::ExigeDigitosDaConta() const {
    boleto::TMotorBoleto motor(lido_.Agora);
    PreencheDadosBanco(motor, conta_);
    boleto::TTitulo& meu = motor.AdicionaTitulo();
    for (const boleto::TTitulo& titulo : lido_.ListadeBoletos) {
        if (titulo.NumeroEmitido().empty()) continue;
        // The modality comes from the file, so that a different one does not pass for another
        // account; OutraCarteira compares it for each entry.
        motor.Cedente.Modalidade = titulo.NossoNumero.substr(0, 1);
        meu.SetNossoNumero(titulo.NumeroEmitido());
        if (motor.Banco->CampoNossoNumeroImpresso(meu) == titulo.NossoNumero) continue;
        RecusaArquivo(conta_, "de outra agência ou conta, como mostram os dígitos do número " + titulo.NossoNumero);
    }
}

// The other layouts give a code for the kind of collection, which the bank may change after the entry.
std::string TDonoDoRetorno::OutraCarteira(const boleto::TTitulo& titulo) const {
    // Both stay empty when the layout tells no carteira, and Difere then finds no difference.
    TNumero lida, minha;
    if (layout_.NumeroProvaConta) {
        lida.Numero = Significativo(titulo.NossoNumero.substr(0, 1));
        minha.Numero = Significativo(conta_.Texto("modalidadecobrancacedente").toStdString());
    } else if (layout_.InformaCarteira) {
        lida.Numero = Significativo(titulo.Carteira);
        minha.Numero = Significativo(boleto::Traduz(carteira_, regras_.CarteirasNoRetorno, carteira_));
    }
    return Difere(lida, minha) ? lida.Numero : "";
}

// The try covers the whole body, so a row without the data for the calculation gives no answer
// rather than "wrong".
std::optional<bool> TDonoDoRetorno::DigitoConfere(const boleto::TTitulo& titulo) const try {
    if (!titulo.DigitoLido || titulo.NumeroEmitido().empty()) return {};
    return meu_.Banco->DigitoEsperado(titulo) == std::string(1, titulo.DigitoLido);
} catch (const TErro&) {
    return {};
}

// The first mismatch found is the one told, from the widest to the narrowest: lot, account,
// convênio, carteira. An empty result means only that nothing in the record speaks against the
// account.
QString TDonoDoRetorno::OutroDono(const boleto::TTitulo& titulo) const {
    if (titulo.Informe->LoteAlheio) return "de outra conta, com lote próprio no arquivo";
    if (DeOutraConta(titulo.Informe->AgenciaDoRegistro, {titulo.Informe->ContaDoRegistro})) {
        return ParaQt(DaConta(titulo.Informe->AgenciaDoRegistro, titulo.Informe->ContaDoRegistro));
    }
    const std::string convenio = Significativo(titulo.Informe->ConvenioDoRegistro), carteira = OutraCarteira(titulo);
    if (Difere({convenio}, convenio_)) return "do convênio " + ParaQt(convenio);
    return carteira.empty() ? QString() : "da carteira " + ParaQt(carteira);
}

}  // namespace torvic
