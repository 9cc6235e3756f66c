#include "finance/boletos/conta/cedente.h"

#include "platform/texto.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;
using enum boleto::TCaracTitulo;
using boleto::c240;
using boleto::c400;

constexpr char Modalidade[] = "modalidadecobrancacedente";

/// An account on its way into the engine.
struct TAjuste {
    const TContaBancaria& Conta;
    boleto::TMotorBoleto& Motor;
    boleto::TCedente& Cedente = Motor.Cedente;
    std::string Carteira = Conta.Texto("carteira").toUpper().toStdString();

    void Exige(std::initializer_list<const char*> colunas) const {
        for (const char* coluna : colunas) Conta.Exigido(coluna);
    }
    void JuntaDigitoAoCodigo() { Cedente.CodigoCedente += Conta.CodigoCedente().Digito.toStdString(); }
    /// For banks whose agencies are not known by a check digit.
    void DispensaDigitoDaAgencia() {
        if (Cedente.AgenciaDigito.empty()) Cedente.AgenciaDigito = "0";
    }
    /// Runs one of the engine's setters or checks, and blames the column for its refusal.
    void Confere(const char* coluna, const std::function<void()>& passo) const {
        try {
            passo();
        } catch (const TErro& erro) {
            Conta.Recusa(coluna, "está incorreto (" + ParaQt(erro.what()).simplified() + ")");
        }
    }
};

void BancoDoBrasil(TAjuste& a) {
    a.Exige({"convenio"});
    if (a.Conta.Cnab()) a.Exige({Modalidade});
    if (a.Conta.Cnab() != c240 && boleto::EstaNaLista(a.Carteira, "11 31 51")) {
        a.Conta.Recusa("carteira",
                       "traz uma carteira em que, no CNAB 400, o banco numera os títulos, e o retorno não os acharia; "
                       "com o CNAB 240 ela funciona");
    }
}

void Banestes(TAjuste& a) {
    // Barcode and files take the digit as part of the account's number.
    a.Confere("numeroconta", [&] { a.Cedente.SetConta(a.Cedente.Conta + std::exchange(a.Cedente.ContaDigito, {})); });
}

void Banrisul(TAjuste& a) {
    a.Exige({"codigocedente"});
    if (a.Conta.Cnab() == c240) a.Exige({"convenio"});
    a.Cedente.CodigoCedente = ZerosAEsquerda(a.Cedente.CodigoCedente, 7);
    if (a.Cedente.CodigoCedente.size() == 7) a.JuntaDigitoAoCodigo();
}

void Bradesco(TAjuste& a) {
    // One number, the firm's code at the bank, which each layout calls by another name.
    if (a.Cedente.CodigoCedente.empty()) a.Cedente.CodigoCedente = a.Cedente.Convenio;
    if (a.Cedente.Convenio.empty()) a.Cedente.Convenio = a.Cedente.CodigoCedente;
    if (a.Conta.Cnab() && a.Cedente.Convenio.empty()) a.Conta.Recusa("codigocedente");
}

void Brb(TAjuste& a) {
    a.DispensaDigitoDaAgencia();
    if (!boleto::EstaNaLista(a.Cedente.Modalidade, "1 2")) a.Conta.Recusa(Modalidade, "deve ser 1 ou 2");
    a.Cedente.Modalidade = std::string(SemZerosAEsquerda(a.Cedente.Modalidade));
    if (a.Carteira.empty()) a.Carteira = a.Cedente.Modalidade;
}

void Caixa(TAjuste& a) {
    a.Exige({"codigocedente"});
    if (boleto::EstaNaLista(a.Carteira, "1 14")) a.Carteira = "RG";
    if (SemZerosAEsquerda(a.Cedente.CodigoCedente).size() < 7) return;
    const bool cnab240 = a.Motor.LayoutRemessa == c240;
    a.Motor.Banco->LayoutVersaoArquivo = cnab240 ? 107 : 7;
    if (cnab240) a.Motor.Banco->LayoutVersaoLote = 67;
}

void Hsbc(TAjuste& a) {
    a.DispensaDigitoDaAgencia();
    a.Exige({"carteira"});
    a.Exige({a.Carteira == "CSB" || boleto::ComoInteiro(a.Carteira) == 1 ? "convenio" : "codigocedente"});
    // The slip prints the code, which for a registered account is the account itself.
    if (a.Cedente.CodigoCedente.empty()) a.Cedente.CodigoCedente = a.Cedente.Conta + a.Cedente.ContaDigito;
}

void Mercantil(TAjuste& a) {
    a.Exige({"codigocedente"});
    a.JuntaDigitoAoCodigo();
}

/// The barcode has the carteira's operation and the remittance the characteristic, and both must say the same.
void Nordeste(TAjuste& a) {
    a.DispensaDigitoDaAgencia();
    if (a.Conta.Numero("modalidadecobrancaoutros") != 0) return;
    if (boleto::EstaNaLista(a.Carteira, "2 5 41")) a.Cedente.CaracTitulo = tcVinculada;
    if (boleto::EstaNaLista(a.Carteira, "I 51")) a.Cedente.CaracTitulo = tcDiretaEspecial;
    if (a.Conta.Cnab() && boleto::EstaNaLista(a.Carteira, "6 31")) {
        a.Conta.Recusa("modalidadecobrancaoutros", "não foi preenchido (nesta carteira, pergunte-o ao banco)");
    }
}

void Safra(TAjuste& a) {
    a.DispensaDigitoDaAgencia();
    if (a.Conta.Cnab() == c240) a.Exige({"codigocedente"});
}

void Santander(TAjuste& a) {
    a.Exige({"codigocedente", "carteira"});
    // The account has no column for the transmission code, and this bank has no other use for the agreement's.
    a.Cedente.CodigoTransmissao = a.Cedente.Convenio;
    if (a.Conta.Cnab() && a.Cedente.Convenio.empty()) {
        a.Conta.Recusa("convenio", "não foi preenchido (no Santander, digite nele o código de transmissão)");
    }
    const std::string carteira(SemZerosAEsquerda(a.Carteira));
    const std::string modalidade = boleto::Traduz(carteira, "4=102 5=101 6=201 101=101 102=102 201=201");
    if (a.Cedente.Modalidade.empty()) a.Cedente.Modalidade = modalidade;
    if (a.Cedente.Modalidade.empty()) a.Conta.Recusa(Modalidade);

    const qint64 caracteristica = a.Conta.Numero("modalidadecobrancaoutros");
    if (caracteristica == 5 || (caracteristica == 0 && modalidade == "101")) a.Cedente.CaracTitulo = tcSimplesRapComReg;
    if (caracteristica == 0 && modalidade == "201") a.Cedente.CaracTitulo = tcCaucionadaRapComReg;
}

void Sicoob(TAjuste& a) {
    a.Exige({"codigocedente", Modalidade});
    a.JuntaDigitoAoCodigo();
}

void Sicredi(TAjuste& a) {
    a.Exige({"codigocedente"});
    if (a.Cedente.AgenciaDigito.empty()) a.Conta.Recusa("agencia", "deve trazer o posto depois do traço, como 0100-68");
    // The barcode takes its first character, and the remittance its value.
    a.Cedente.Modalidade = std::string(SemZerosAEsquerda(a.Cedente.Modalidade));
}

void AjustaAoBanco(TAjuste& a) {
    switch (a.Conta.Banco()) {
        case cobBancoDoBrasil: return BancoDoBrasil(a);
        case cobBancoDoNordeste: return Nordeste(a);
        case cobBancoMercantil: return Mercantil(a);
        case cobBancoob: return Sicoob(a);
        case cobBancoSafra: return Safra(a);
        case cobBanestes: return Banestes(a);
        case cobBanrisul: return Banrisul(a);
        case cobBradesco: return Bradesco(a);
        case cobBRB: return Brb(a);
        case cobCaixaEconomica: return Caixa(a);
        case cobHSBC: return Hsbc(a);
        case cobSantander: return Santander(a);
        case cobSicred: return Sicredi(a);
        default: break;
    }
}

void EscolheBanco(TAjuste& a) {
    boleto::TMotorBoleto& motor = a.Motor;
    motor.Banco.SetTipoCobranca(a.Conta.Banco());
    motor.LayoutRemessa = a.Conta.Cnab().value_or(c400);
    if (!motor.Banco->EscreveLayout(motor.LayoutRemessa)) a.Conta.Recusa("layoutcnab", "deve ser 400 neste banco");
    motor.RemoveAcentosArqRemessa = true;
    motor.Banco.CIP = a.Conta.Texto("cip").toStdString();
    motor.Banco.SetLocalPagamento(a.Conta.Texto("localpagamento").toStdString());
}

void IdentificaCedente(TAjuste& a) {
    a.Cedente.Nome = a.Conta.Exigido("nomecedente").toStdString();
    const std::string documento = a.Conta.Exigido("cpfcnpj").toStdString();
    // The number knows better than the column, which is born with a default.
    const std::size_t digitos = SoDigitos(documento).size();
    const bool fisica = digitos == 11 || (digitos != 14 && Iguais(a.Conta.Texto("tipoinscricao"), "F"));
    a.Cedente.TipoInscricao = fisica ? boleto::pFisica : boleto::pJuridica;
    a.Confere("cpfcnpj", [&] { a.Cedente.SetCNPJCPF(documento); });
    if (a.Cedente.CNPJCPF.empty()) a.Conta.Recusa("cpfcnpj");
}

/// The part before the digit, which must be a number when it is there at all.
std::string SoNumero(const TAjuste& a, const char* coluna, const TNumeroComDigito& campo) {
    std::string numero = campo.Numero.toStdString();
    if (!a.Conta.Texto(coluna).isEmpty() && !TodoDigitos(numero)) {
        a.Conta.Recusa(coluna, "deve ter só dígitos, com o verificador depois de um traço");
    }
    return numero;
}

void PreencheConta(TAjuste& a) {
    const TContaBancaria& conta = a.Conta;
    boleto::TCedente& cedente = a.Cedente;
    a.Exige({"agencia", "numeroconta"});
    const std::string agencia = SoNumero(a, "agencia", conta.Agencia());
    const std::string numero = SoNumero(a, "numeroconta", conta.Conta());
    a.Confere("agencia", [&] { cedente.SetAgencia(agencia); });
    a.Confere("numeroconta", [&] { cedente.SetConta(numero); });
    cedente.AgenciaDigito = conta.Agencia().Digito.toStdString();
    cedente.ContaDigito = conta.Conta().Digito.toStdString();
    cedente.CodigoCedente = SoNumero(a, "codigocedente", conta.CodigoCedente());
    cedente.Convenio = conta.Texto("convenio").remove('.').toStdString();
    cedente.Modalidade = conta.Texto(Modalidade).toStdString();
    cedente.Operacao = conta.Texto("operacaodeposito").toStdString();
    cedente.TipoCarteira = boleto::tctRegistrada;

    constexpr boleto::TCaracTitulo PorCodigo[] = {tcSimples,    tcSimples, tcVinculada,           tcCaucionada,
                                                  tcDescontada, tcVendor,  tcCaucionadaRapComReg, tcDiretaEspecial};
    const qint64 codigo = conta.Numero("modalidadecobrancaoutros");
    if (codigo >= std::ssize(PorCodigo)) conta.Recusa("modalidadecobrancaoutros", "deve ficar vazio ou ir de 1 a 7");
    cedente.CaracTitulo = PorCodigo[codigo];
}

}  // namespace

std::string PreencheDadosBanco(boleto::TMotorBoleto& motor, const TContaBancaria& conta) {
    TAjuste ajuste{conta, motor};
    EscolheBanco(ajuste);
    IdentificaCedente(ajuste);
    PreencheConta(ajuste);
    AjustaAoBanco(ajuste);
    ajuste.Confere("agencia", [&] { motor.Banco->VerificaDigitoAgencia(); });
    ajuste.Confere("numeroconta", [&] { motor.Banco->VerificaDigitoConta(); });
    if (ajuste.Carteira.empty()) conta.Recusa("carteira");
    return ajuste.Carteira;
}

}  // namespace torvic
