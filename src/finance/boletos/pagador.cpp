#include "finance/boletos/pagador.h"

#include "boleto/validation/formatos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

boleto::TSacado SacadoDe(const TLinha& cliente) {
    const auto campo = [&](const char* coluna) { return cliente[coluna].Texto().trimmed().toStdString(); };
    const bool deCobranca = !campo("enderecocob").empty();
    const std::string documento = campo(SoDigitos(campo("cgc")).empty() ? "cpf" : "cgc");
    const bool juridica = std::ranges::count_if(documento, boleto::EhLetraOuDigito) > 11;
    return {.Pessoa = juridica ? boleto::pJuridica : boleto::pFisica,
            .NomeSacado = campo(campo("nome").empty() ? "fantasia" : "nome"),
            .CNPJCPF = SoDigitos(documento).empty() ? "" : documento,
            .Logradouro = campo(deCobranca ? "enderecocob" : "endereco"),
            .Numero = deCobranca ? "" : campo("numero"),
            .Complemento = campo(deCobranca ? "complementocobranca" : "referencia"),
            .Bairro = campo(deCobranca ? "bairrocob" : "bairro"),
            .Cidade = campo(deCobranca ? "cidadecob" : "cidade"),
            .UF = campo(deCobranca ? "ufcob" : "uf"),
            .CEP = campo(deCobranca ? "cepcob" : "cep"),
            .Email = campo("email"),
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
    const QString rua = ParaQt(boleto::Junta(sacado.Logradouro, " ", sacado.Numero, " ", sacado.Bairro)).simplified();
    return quem + "\r\n" + rua + "\r\n" + ParaQt(boleto::Junta(sacado.Cidade, " - ", sacado.UF, " - Cep:", sacado.CEP));
}

}  // namespace

TPagadores::TPagadores(QStringList fantasias) {
    fantasias.removeDuplicates();
    // Of two clients with one name, the first is read last and stays.
    const TResultado clientes = LeSql(
        {"select fantasia,nome,cgc,cpf,email,endereco,numero,referencia,bairro,cidade,uf,cep,enderecocob,"
         "complementocobranca,bairrocob,cidadecob,ufcob,cepcob from cliente where fantasia in (?) order by recno desc",
         fantasias});
    for (const TLinha& cliente : clientes) {
        const QString fantasia = cliente["fantasia"].Texto().trimmed();
        const boleto::TSacado sacado = SacadoDe(cliente);
        porNome_.insert(ChaveDoNome(fantasia), {sacado, Descreve(sacado, fantasia)});
    }
}

const TPagador& TPagadores::De(const QString& fantasia) const {
    const auto achado = porNome_.constFind(ChaveDoNome(fantasia));
    if (achado == porNome_.cend()) {
        throw Erro(ComUsuario(", Cliente [" + fantasia + "] não encontrado no arquivo de clientes !!!"));
    }
    return *achado;
}

}  // namespace torvic
