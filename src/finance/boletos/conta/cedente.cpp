/*
 * Carries one bank account's settings into the slip engine and stops at the first wrong one, with
 * an error that names its column. PreencheDadosBanco keeps a fixed order: bank and layout first,
 * then the required columns, the payee and the account numbers, the bank's own adjustments, and
 * the check digits last. The adjustments work on a TContaNoMotor, which carries the carteira along
 * with the payee, and the carteira that they leave is the one returned.
 */
#include "finance/boletos/conta/cedente.h"

#include "platform/texto.h"

namespace torvic {
namespace {

using enum boleto::TCaracTitulo;

// Read twice: as an index into the table of PreencheConta, and as the plain number that the bank's
// adjustment receives.
constexpr char Caracteristica[] = "modalidadecobrancaoutros";

/// Runs one of the engine's setters or checks, and blames the column for its refusal.
void Confere(const TContaBancaria& conta, const char* coluna, const std::function<void()>& passo) {
    try {
        passo();
    } catch (const TErro& erro) {
        // simplified() folds line breaks and repeated spaces in the engine's text, so that it
        // reads as one sentence inside the parentheses.
        conta.Recusa(coluna, "está incorreto (" + ParaQt(erro.what()).simplified() + ")");
    }
}

void EscolheBanco(boleto::TMotorBoleto& motor, const TContaBancaria& conta) {
    // The bank comes first because the layout check below goes through the bank object that this
    // call selects.
    motor.Banco.SetTipoCobranca(conta.Banco());
    // An account without a CNAB layout still prints slips, and the engine is given c400 in its
    // place.
    motor.LayoutRemessa = conta.Cnab().value_or(boleto::c400);
    if (!motor.Banco->EscreveLayout(motor.LayoutRemessa)) conta.Recusa("layoutcnab", "deve ser 400 neste banco");
    motor.RemoveAcentosArqRemessa = true;
    motor.Banco.CIP = conta.Texto("cip").toStdString();
    motor.Banco.SetLocalPagamento(conta.Texto("localpagamento").toStdString());
}

void IdentificaCedente(boleto::TCedente& cedente, const TContaBancaria& conta) {
    cedente.Nome = conta.Texto("nomecedente").toStdString();
    const std::string documento = conta.Texto("cpfcnpj").toStdString();
    // The number knows better than the column, which is born with a default.
    const std::size_t digitos = boleto::SemPontuacao(documento).size();
    // Eleven digits make a person and fourteen a company, whatever tipoinscricao says; only
    // another length falls back on the column. Eleven digits with "J" in the column still give
    // pFisica.
    const bool fisica = digitos == 11 || (digitos != 14 && Iguais(conta.Texto("tipoinscricao"), "F"));
    cedente.TipoInscricao = fisica ? boleto::pFisica : boleto::pJuridica;
    Confere(conta, "cpfcnpj", [&] { cedente.SetCNPJCPF(documento); });
    // A column with text but no usable number gets past ExigeTodos, so emptiness is tested again
    // on what the engine kept.
    if (cedente.CNPJCPF.empty()) conta.Recusa("cpfcnpj");
}

/// The part before the digit, which must be a number when it is there at all.
std::string SoNumero(const TContaBancaria& conta, const char* coluna, const TNumeroComDigito& campo) {
    std::string numero = campo.Numero.toStdString();
    // The test looks at the column's own text, so an empty column passes and yields an empty
    // number. That matters for codigocedente, which is not among the four columns demanded of
    // every account.
    if (!conta.Texto(coluna).isEmpty() && !TodoDigitos(numero)) {
        conta.Recusa(coluna, "deve ter só dígitos, com o verificador depois de um traço");
    }
    return numero;
}

void PreencheConta(boleto::TCedente& cedente, const TContaBancaria& conta) {
    const std::string agencia = SoNumero(conta, "agencia", conta.Agencia());
    const std::string numero = SoNumero(conta, "numeroconta", conta.Conta());
    Confere(conta, "agencia", [&] { cedente.SetAgencia(agencia); });
    Confere(conta, "numeroconta", [&] { cedente.SetConta(numero); });
    // The digits are stored as typed; they are verified at the end of PreencheDadosBanco, once the
    // bank's rules have placed them.
    cedente.AgenciaDigito = conta.Agencia().Digito.toStdString();
    cedente.ContaDigito = conta.Conta().Digito.toStdString();
    cedente.CodigoCedente = SoNumero(conta, "codigocedente", conta.CodigoCedente());
    cedente.Convenio = conta.Texto("convenio").remove('.').toStdString();
    cedente.Modalidade = conta.Texto("modalidadecobrancacedente").toStdString();
    cedente.Operacao = conta.Texto("operacaodeposito").toStdString();
    cedente.TipoCarteira = boleto::tctRegistrada;

    // Indexed by the column's code: 0 and 1 both give tcSimples, 2 gives tcVinculada, and so on up
    // to 7, tcDiretaEspecial. With eight entries, 8 is the first code refused, and a new entry
    // also changes the range that the message states.
    constexpr boleto::TCaracTitulo PorCodigo[] = {tcSimples,    tcSimples, tcVinculada,           tcCaucionada,
                                                  tcDescontada, tcVendor,  tcCaucionadaRapComReg, tcDiretaEspecial};
    const qint64 codigo = conta.Numero(Caracteristica);
    if (codigo >= std::ssize(PorCodigo)) conta.Recusa(Caracteristica, "deve ficar vazio ou ir de 1 a 7");
    cedente.CaracTitulo = PorCodigo[codigo];
}

void AjustaAoBanco(boleto::TContaNoMotor& ajuste, const TContaBancaria& conta) {
    const boleto::TRegrasDoBanco& regras = conta.Regras();
    boleto::TCedente& cedente = ajuste.Cedente;
    // A digit that was typed is kept, and only an empty one becomes "0".
    if (regras.AgenciaSemDigito && cedente.AgenciaDigito.empty()) cedente.AgenciaDigito = "0";
    if (regras.DigitoNaConta) {
        // std::exchange takes the digit and clears it in one step, so it is not left in both
        // places: account 12345 with digit 6 is set as 123456 with an empty digit.
        Confere(conta, "numeroconta",
                [&] { cedente.SetConta(cedente.Conta + std::exchange(cedente.ContaDigito, {})); });
    }
    if (regras.DigitoNoCodigoCedente) cedente.CodigoCedente += ajuste.DigitoCodigoCedente;
    if (!regras.AjustaConta) return;
    try {
        // Runs after the general rules above, so the bank's function sees the numbers in their
        // adjusted form. Its refusal brings its own column, which is why it does not go through
        // Confere.
        regras.AjustaConta(ajuste);
    } catch (const boleto::TRecusaDaConta& recusa) {
        conta.Recusa(recusa.Coluna, ParaQt(recusa.what()));
    }
}

}  // namespace

std::string PreencheDadosBanco(boleto::TMotorBoleto& motor, const TContaBancaria& conta) {
    EscolheBanco(motor, conta);
    const boleto::TRegrasDoBanco& regras = conta.Regras();
    // A null stands for a column that this account does not need: those of the remittance count
    // only with a CNAB layout, and those of CNAB 240 only with that one.
    conta.ExigeTodos({"nomecedente", "cpfcnpj", "agencia", "numeroconta", regras.Exige[0], regras.Exige[1],
                      conta.Cnab() ? regras.ExigeNaRemessa : nullptr,
                      conta.Cnab() == boleto::c240 ? regras.ExigeNoCnab240 : nullptr});
    IdentificaCedente(motor.Cedente, conta);
    PreencheConta(motor.Cedente, conta);
    boleto::TContaNoMotor ajuste{.Motor = motor,
                                 .Cedente = motor.Cedente,
                                 .Carteira = conta.Texto("carteira").toUpper().toStdString(),
                                 .DigitoCodigoCedente = conta.CodigoCedente().Digito.toStdString(),
                                 .Caracteristica = static_cast<int>(conta.Numero(Caracteristica)),
                                 .ComRemessa = conta.Cnab().has_value()};
    AjustaAoBanco(ajuste, conta);
    // The digits are verified only now, since the adjustment may have given the agency a "0" or
    // moved the account's digit into its number.
    Confere(conta, "agencia", [&] { motor.Banco->VerificaDigitoAgencia(); });
    Confere(conta, "numeroconta", [&] { motor.Banco->VerificaDigitoConta(); });
    // Tested on the value that the bank's rules leave, and so not among the columns demanded
    // above.
    if (ajuste.Carteira.empty()) conta.Recusa("carteira");
    return ajuste.Carteira;
}

}  // namespace torvic
