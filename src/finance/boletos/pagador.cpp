/*
 * Turns the client rows for a batch of names into the payer data that a slip carries, together
 * with a list of what each record lacks. The constructor of `TPagadores` runs one query and files
 * each row under two keys, the name alone and company plus name. Lookups then go by those maps:
 * `Chamado` finds whoever is meant, `Procura` drops the hidden ones, and `De` throws where no
 * usable client is left. Hidden clients stay in the maps on purpose, so that a name can be told
 * apart as hidden rather than unknown.
 */
#include "finance/boletos/pagador.h"

#include "boleto/validation/formatos.h"
#include "boleto/validation/validador.h"
#include "common/sessao/alcance.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The registry takes a number of zeros for "none".
bool TemNumero(std::string_view texto) {
    // "000.000.000-00" has digits, but nothing remains once the leading zeros go, so it counts as
    // blank.
    return !SemZerosAEsquerda(SoDigitos(texto)).empty();
}

bool TemEnderecoDeCobranca(const TLinha& cliente) {
    return !cliente["enderecocob"].Texto().trimmed().isEmpty();
}

// The billing street alone decides which address is used. Once it is filled, the other parts come
// from the billing columns too, even blank ones, so that two addresses are never mixed. The house
// number is then left empty, since `numero` belongs to the ordinary address.
boleto::TSacado SacadoDe(const TLinha& cliente) {
    const auto campo = [&](const char* coluna) { return cliente[coluna].Texto().trimmed().toStdString(); };
    const bool deCobranca = TemEnderecoDeCobranca(cliente);
    const std::string documento = campo(TemNumero(campo("cgc")) ? "cgc" : "cpf");
    // Punctuation is not counted: "12.345.678/0001-95" gives 14 and is a company, "123.456.789-09"
    // gives 11 and is a person. Letters count as well, for a CNPJ may have them. A blank document
    // gives 0 and passes for a person.
    const bool juridica = std::ranges::count_if(documento, boleto::EhLetraOuDigito) > 11;
    return {.Pessoa = juridica ? boleto::pJuridica : boleto::pFisica,
            .NomeSacado = campo(campo("nome").empty() ? "fantasia" : "nome"),
            .CNPJCPF = TemNumero(documento) ? documento : "",
            .Logradouro = campo(deCobranca ? "enderecocob" : "endereco"),
            .Numero = deCobranca ? "" : campo("numero"),
            .Complemento = campo(deCobranca ? "complementocobranca" : "referencia"),
            .Bairro = campo(deCobranca ? "bairrocob" : "bairro"),
            .Cidade = campo(deCobranca ? "cidadecob" : "cidade"),
            .UF = campo(deCobranca ? "ufcob" : "uf"),
            .CEP = campo(deCobranca ? "cepcob" : "cep"),
            .Email = campo(campo("email1").empty() ? "email" : "email1"),
            .SacadoAvalista = {.Pessoa = boleto::pNenhum}};
}

QString Descreve(const boleto::TSacado& sacado, const QString& fantasia) {
    QString quem = ParaQt(sacado.NomeSacado);
    if (sacado.Pessoa == boleto::pFisica) {
        quem += "   CPF:" + ParaQt(sacado.CNPJCPF);
    } else {
        if (quem != fantasia) quem += " (" + fantasia.left(10) + ") ";
        quem += "  CNPJ:" + ParaQt(boleto::FormataCNPJ(sacado.CNPJCPF));
    }
    // `simplified()` folds line breaks and runs of spaces, which keeps the street on one line of
    // the three.
    const QString rua = ParaQt(boleto::Junta(sacado.Logradouro, " ", sacado.Numero, " ", sacado.Bairro)).simplified();
    return quem + "\r\n" + rua + "\r\n" + ParaQt(boleto::Junta(sacado.Cidade, " - ", sacado.UF, " - Cep:", sacado.CEP));
}

/// What the bank would refuse the entry for.
QStringList FaltasDe(const boleto::TSacado& sacado, bool deCobranca) {
    // Each entry is worded to follow "sem " in `CadastrosIncompletos`, and a field gives one entry
    // at most: either missing or malformed.
    const QString qual = deCobranca ? " de cobrança" : "";
    const bool fisica = sacado.Pessoa == boleto::pFisica;
    QStringList faltas;
    if (sacado.CNPJCPF.empty()) {
        faltas << "CPF ou CNPJ";
    } else if (!boleto::ErroValidacaoDocumento(fisica ? boleto::docCPF : boleto::docCNPJ, sacado.CNPJCPF).empty()) {
        faltas << (fisica ? "CPF válido" : "CNPJ válido");
    }
    // Needs no `qual`: a billing address is in use only when its street is filled, so an empty
    // street is the ordinary one.
    if (sacado.Logradouro.empty()) faltas << "endereço";
    if (sacado.Cidade.empty()) faltas << "cidade" + qual;
    if (sacado.UF.empty()) {
        // Checked in capitals, so "sp" passes; the field itself stays as typed.
        faltas << "UF" + qual;
    } else if (!boleto::ErroValidacaoDocumento(boleto::docUF, boleto::Maiusculas(sacado.UF)).empty()) {
        faltas << "UF" + qual + " válida";
    }
    if (!TemNumero(sacado.CEP)) {
        faltas << "CEP" + qual;
    } else if (SoDigitos(sacado.CEP).size() != 8) {
        // Leading zeros count here: "01000-000" has eight digits, while "1000-000" has seven and
        // is reported.
        faltas << "CEP" + qual + " de oito dígitos";
    }
    return faltas;
}

}  // namespace

QString AvisoDeAusente(const QString& fantasia) {
    if (FichaOculta("cliente", fantasia)) return AvisoDeOculta(fantasia);
    return ", Cliente [" + fantasia + "] não encontrado no arquivo de clientes !!!";
}

QString PagadorRemetido(const TFatoDeTitulo& remessa) {
    // The second word of the text, "123" in "ABC 123"; empty when there is no second word.
    return remessa.Documento.section(' ', 1, 1);
}

QString CpfOuCnpjFormatado(const QString& digitos) {
    return ParaQt(boleto::FormataCPFouCNPJ(digitos.toStdString()));
}

TPagadores::TPagadores(QStringList fantasias) {
    fantasias.removeDuplicates();
    // Of two clients with one name, the first is read last and stays.
    const TResultado clientes =
        LeSql({"select fantasia,empresa,nome,cgc,cpf,email,email1,endereco,numero,referencia,bairro,cidade,uf,cep,"
               "enderecocob,complementocobranca,bairrocob,cidadecob,ufcob,cepcob,? visivel from cliente where fantasia "
               "in (?) order by recno desc",
               TSql("true").E(Visiveis("cliente")), fantasias});
    for (const TLinha& cliente : clientes) {
        const QString fantasia = cliente["fantasia"].Texto().trimmed();
        const auto pagador = std::make_shared<TPagador>();
        pagador->Fantasia = fantasia;
        pagador->Oculto = cliente["visivel"].Inteiro() == 0;
        // A hidden client gets no more than name and flag, so no other data of theirs can reach a
        // caller.
        if (!pagador->Oculto) {
            pagador->Sacado = SacadoDe(cliente);
            pagador->Descricao = Descreve(pagador->Sacado, fantasia);
            pagador->Faltas = FaltasDe(pagador->Sacado, TemEnderecoDeCobranca(cliente));
        }
        // `insert` replaces what the key held, and the descending order of the query relies on
        // that. A hidden client can thus take the bare name from a visible one.
        porNome_.insert(ChaveDoNome(fantasia), pagador);
        daEmpresa_.insert({ChaveDoNome(cliente["empresa"].Texto()), ChaveDoNome(fantasia)}, pagador);
    }
}

// The pointer belongs to this object and is valid only as long as it lives.
const TPagador* TPagadores::Procura(const QString& fantasia, const QString& empresa) const {
    const TPagador* chamado = Chamado(fantasia, empresa);
    return chamado && !chamado->Oculto ? chamado : nullptr;
}

const TPagador* TPagadores::Chamado(const QString& fantasia, const QString& empresa) const {
    const auto daqui = daEmpresa_.constFind({ChaveDoNome(empresa), ChaveDoNome(fantasia)});
    // Without a match in the company, the name alone decides; that is also the way for callers who
    // give no company.
    return daqui != daEmpresa_.constEnd() ? daqui->get() : porNome_.value(ChaveDoNome(fantasia)).get();
}

const TPagador& TPagadores::De(const QString& fantasia, const QString& empresa) const {
    const TPagador* achado = Procura(fantasia, empresa);
    if (!achado) {
        throw Erro(Chamado(fantasia, empresa) ? AvisoDeOculta(fantasia) : AvisoDeAusente(fantasia));
    }
    const std::string& documento = achado->Sacado.CNPJCPF;
    // Only a document with letters is refused here. One of digits that fails validation passes,
    // and shows up in `Faltas` instead.
    if (boleto::TemLetras(documento) && !boleto::TemFormaDeCNPJ(boleto::SemPontuacao(documento))) {
        throw Erro(", o CPF / CNPJ do cliente [" + fantasia + "], " + ParaQt(achado->Sacado.CNPJCPF) +
                   ", tem letras e não é um CNPJ !!!");
    }
    return *achado;
}

QString CadastrosIncompletos(const std::vector<TPagador>& pagadores) {
    constexpr qsizetype NaTela = 10;
    QStringList clientes;
    for (const TPagador& pagador : pagadores)
        if (!pagador.Faltas.isEmpty()) clientes << pagador.Fantasia + ": sem " + pagador.Faltas.join(", sem ");
    // One client may come once per title. Duplicates go before the count, and the sort comes
    // before the cut: of 12 clients, the first ten by name are listed, then "e mais 2".
    clientes.removeDuplicates();
    clientes.sort();
    if (const qsizetype outros = clientes.size() - NaTela; outros > 0) {
        clientes.resize(NaTela);
        clientes << QString("e mais %1").arg(outros);
    }
    return clientes.join('\n');
}

}  // namespace torvic
