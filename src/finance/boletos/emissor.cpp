/*
 * Sets up the slip engine `Motor` for one account and fills it with titles. The constructor takes
 * bank data, guarantor and payment terms from the account, then sends a sample title through the
 * same Monta that real ones take, so that a bad setting shows before any real title is added.
 * DefineEmpresa puts the company's address and contact data into the engine. Adiciona checks a
 * slip, has Monta build its title in `Motor`, and names account, document and client in a refusal.
 */
#include "finance/boletos/emissor.h"

#include "core/conversao/documentos.h"
#include "db/acesso/comandos.h"
#include "finance/boletos/conta/cedente.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TLinha LeEmpresa(const TSql& condicao, const TSql& ordem = "recno") {
    return LeSql({"select recno,cnpj,fantasia,telefone,endereco,numero,complemento,bairro,cidade,siglaestado,cep from "
                  "empresa where ? order by ? limit 1",
                  condicao, ordem})
        .Primeira();
}

std::string Campo(const TLinha& linha, const char* coluna) {
    return linha[coluna].Texto().trimmed().toStdString();
}

// The house number has its own parameter because the guarantor calls that field Numero and the
// payee NumeroRes.
template <typename TDono>
void CopiaEndereco(const TLinha& empresa, TDono& dono, std::string& numero) {
    dono.Logradouro = Campo(empresa, "endereco");
    numero = Campo(empresa, "numero");
    dono.Complemento = Campo(empresa, "complemento");
    dono.Bairro = Campo(empresa, "bairro");
    dono.Cidade = Campo(empresa, "cidade");
    dono.UF = Campo(empresa, "siglaestado");
    dono.CEP = Campo(empresa, "cep");
}

/// The account holds the guarantor's name. Document and address are those of the company that it names, directly or
/// through one of that company's accounts.
boleto::TSacadoAvalista AvalistaDa(const TContaBancaria& conta) {
    boleto::TSacadoAvalista avalista{.Pessoa = boleto::pNenhum,
                                     .NomeAvalista = conta.Texto("sacadoravalista").toStdString()};
    // Without a name there is no guarantor, and empresaavalista may then be empty.
    if (avalista.NomeAvalista.empty()) return avalista;
    const QString nome = conta.Exigido("empresaavalista");
    const TLinha empresa =
        LeEmpresa({"descricao=? or descricao in (select empresa from conta where clienteconta=?)", nome, nome});
    avalista.CNPJCPF = Campo(empresa, "cnpj");
    if (SoDigitos(avalista.CNPJCPF).empty()) {
        conta.Recusa("empresaavalista", "deve trazer uma empresa cadastrada com CNPJ, ou uma conta dela");
    }
    // A CPF has 11 digits and a CNPJ 14 places: "111.444.777-35" leaves 11 and makes a person,
    // anything longer a company.
    avalista.Pessoa = boleto::SemPontuacao(avalista.CNPJCPF).size() > 11 ? boleto::pJuridica : boleto::pFisica;
    CopiaEndereco(empresa, avalista, avalista.Numero);
    return avalista;
}

/// The bank puts the document's year in front of the number by itself.
std::string SemOAno(const std::string& numero, const boleto::TRegrasDoBanco& regras, int ano) {
    constexpr std::size_t DoAno = 2;
    const std::size_t digitos = regras.DigitosPorAno;
    // If DigitosPorAno is 7, only a number of 9 places carries the year. For a document of 2025,
    // "250001234" gives "0001234", "240001234" is refused and "1234" stays as it is.
    if (digitos == 0 || numero.size() != DoAno + digitos) return numero;
    const std::string doNumero = numero.substr(0, DoAno);
    if (doNumero != ZerosAEsquerda(ano % 100, DoAno)) {
        throw TErro("o número " + numero + " é de 20" + doNumero +
                    "; ponha na Emissão uma data desse ano, ou apague-o para que receba outro");
    }
    return std::string(boleto::Ultimos(numero, digitos));
}

}  // namespace

// Motor must be initialized before carteira_, since PreencheDadosBanco works on it. Ensaia uses
// the other members and so runs last; if it throws, no object comes into being.
TEmissor::TEmissor(const TContaBancaria& conta, TDataHora agora)
    : Motor(agora),
      conta_(conta),
      carteira_(PreencheDadosBanco(Motor, conta)),
      avalista_(AvalistaDa(conta)),
      condicoes_(conta) {
    Ensaia();
}

void TEmissor::DefineEmpresa(const QString& nome) {
    // Companies may share an account, and the address goes with the name and CNPJ, which are those of the account.
    const TSql daConta{"regexp_replace(coalesce(cnpj,''),'[^0-9a-z]','')=?", SemPontuacao(conta_.Texto("cpfcnpj"))};
    // Companies with the account's CNPJ come first, and among them the one called `nome`. A
    // company that matches by name alone is taken only when no other has that CNPJ.
    const TLinha empresa =
        LeEmpresa({"descricao=? or ?", nome, daConta}, {"? desc,descricao=? desc,recno", daConta, nome});
    CopiaEndereco(empresa, Motor.Cedente, Motor.Cedente.NumeroRes);
    Motor.Cedente.FantasiaCedente = Campo(empresa, "fantasia");
    Motor.Cedente.Telefone = Campo(empresa, "telefone");
}

/// Where a bank has no number for a kind of document, the kind goes out as it was typed.
void TEmissor::ExigeEspecieComNumero(std::string_view remessa) const {
    const bool cnab400 = Motor.LayoutRemessa == boleto::c400;
    // Cuts off the header lines, one in a 400 file and two in a 240 file, so that the text starts
    // at the first title's record.
    for (int headers = cnab400 ? 1 : 2; headers > 0; --headers) remessa.remove_prefix(remessa.find('\n') + 1);
    const std::string especie = conta_.Texto("especie").toUpper().toStdString();
    // The record itself is the test: if "DM" was typed and its two columns still read "DM", the
    // bank has no number for that kind. Any other content means that it was translated.
    if (TodoDigitos(especie) || boleto::Trecho(remessa, cnab400 ? 148 : 107, 2) != especie) return;
    conta_.Recusa("especie", "traz " + ParaQt(especie) +
                                 ", que iria ao banco em letras, e ele recusaria os títulos; digite o número que o "
                                 "manual do banco dá a essa espécie");
}

// Whatever the engine refuses in a faultless title is the account's fault.
void TEmissor::Ensaia() {
    const bool comRemessa = conta_.Cnab().has_value();
    std::string remessa;
    try {
        const TData hoje = Motor.Agora.Data;
        // Calls Monta and not Adiciona, whose message would name a document and a client that the
        // user never entered. The number "1" is too short to carry a year, so SemOAno lets it
        // through.
        Monta({.Documento = "1", .Numero = "1", .Emissao = hoje, .Vencimento = hoje, .Valor = 1},
              {.NomeSacado = "Pagador", .CNPJCPF = "11144477735", .UF = "SP", .CEP = "01001000"});
        if (comRemessa) remessa = Motor.TextoRemessa(1);
    } catch (const TErro& erro) {
        const QString motivo = ParaQt(erro.what()).remove("Título 1: ").simplified();
        throw Erro("Conta [" + conta_.Nome() + "]: " + motivo);
    }
    // Stands outside the try because its refusal already names the account.
    if (comRemessa) ExigeEspecieComNumero(remessa);
    // The sample must leave the list, or it would go out with the real titles.
    Motor.ListadeBoletos.clear();
}

// The try covers the whole body, so what Monta and the engine refuse gets the same heading as the
// checks here.
boleto::TTitulo& TEmissor::Adiciona(const TBoleto& boleto, const boleto::TSacado& sacado) try {
    if (boleto.Vencimento.Vazia()) throw TErro("falta a data de vencimento");
    if (boleto.Valor.Centavos() <= 0) throw TErro("o valor deve ser maior que zero");
    if (!TodoDigitos(Aparado(boleto.Numero.toStdString()))) {
        throw Erro("o número [" + boleto.Numero + "] não serve de nosso número; apague-o para que receba outro");
    }
    return Monta(boleto, sacado);
} catch (const TErro& erro) {
    const QString motivo = ParaQt(erro.what()).remove("Título " + boleto.Documento + ": ");
    throw Erro("Conta [" + conta_.Nome() + "], documento [" + boleto.Documento + "] de " + boleto.Cliente + ": " +
               motivo);
}

boleto::TTitulo& TEmissor::Monta(const TBoleto& boleto, const boleto::TSacado& sacado) {
    const std::string numero(SemZerosAEsquerda(Aparado(boleto.Numero.toStdString())));
    boleto::TTitulo& titulo = Motor.AdicionaTitulo();
    titulo.NumeroDocumento = boleto.Documento.isEmpty() ? numero : boleto.Documento.toStdString();
    titulo.SeuNumero = numero;
    titulo.SetCarteira(carteira_);
    titulo.SetValorDocumento(boleto.Valor.Arredondada());
    titulo.SetVencimento(boleto.Vencimento);
    // Set before the number, because SemOAno compares the number's year with this date. Without an
    // issue date the due date gives the year.
    titulo.DataDocumento = boleto.Emissao.Vazia() ? boleto.Vencimento : boleto.Emissao;
    titulo.SetNossoNumero(SemOAno(numero, conta_.Regras(), titulo.DataDocumento.Ano()));
    // One bank has the instalment in its barcode, so it cannot follow from what is issued together.
    titulo.SetTotalParcelas(1);
    titulo.SetParcela(1);
    titulo.Sacado = sacado;
    // Comes after the payer is assigned, since that assignment replaces the guarantor inside it.
    titulo.Sacado->SacadoAvalista = avalista_;
    if (const QString especie = conta_.Texto("especie"); !especie.isEmpty()) {
        titulo.EspecieDoc = especie.toUpper().toStdString();
    }
    const QString aceite = conta_.Texto("aceite");
    // Anything but S or A, an empty column included, counts as not accepted.
    titulo.Aceite = Iguais(aceite, "S") || Iguais(aceite, "A") ? boleto::acAceito : boleto::acNaoAceito;
    // The order matters: Aplica needs the value and due date set above, the bank's own adjustment,
    // if it has one, works on the result, and the barcode is made last from the finished title.
    condicoes_.Aplica(titulo);
    if (const auto ajusta = conta_.Regras().AjustaTitulo) ajusta(titulo);
    Motor.Banco->MontaCodigoBarras(titulo);
    return titulo;
}

}  // namespace torvic
