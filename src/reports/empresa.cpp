#include "reports/empresa.h"

#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TDadosEmpresa CarregaDadosEmpresa(const QString& empresa) {
    TDadosEmpresa dados{.Nome = Variaveis.EmpresaNomeCompleto,
                        .Linha2 = Variaveis.EmpresaEndereco2,
                        .Linha3 = Variaveis.EmpresaEndereco1,
                        .Cnpj = Configuracoes.CnpjEmpresa,
                        .Logo = Variaveis.LogoEmpresa};
    const TResultado consulta = LeSql(
        {"select cnpj,RazaoSocial,Endereco,Bairro,Numero,Telefone,Cep,InscricaoEstadual,Fantasia,EmpresaNomeCompleto,"
         "VendaMensagem,VendaDados,logomarca from empresa where descricao=? limit 1",
         empresa});
    if (consulta.Vazio()) return dados;

    const auto texto = [&](const char* campo) { return consulta.Primeira()[QString(campo)].Texto(); };
    dados.Cnpj = texto("cnpj");
    dados.RazaoSocial = texto("RazaoSocial");
    dados.Fantasia = texto("Fantasia");
    dados.Endereco = texto("Endereco");
    dados.Numero = texto("Numero");
    dados.Bairro = texto("Bairro");
    dados.Cep = texto("Cep");
    dados.Telefone = texto("Telefone");
    dados.InscricaoEstadual = texto("InscricaoEstadual");
    if (const QImage logo = QImage::fromData(consulta.Primeira()["logomarca"].Bytes()); !logo.isNull())
        dados.Logo = logo;

    if (!texto("EmpresaNomeCompleto").trimmed().isEmpty()) {
        dados.Nome = texto("EmpresaNomeCompleto");
        dados.Linha2 = texto("VendaMensagem");
        dados.Linha3 = texto("VendaDados");
    } else if (!dados.RazaoSocial.isEmpty()) {
        dados.Nome = dados.RazaoSocial;
        const auto com = [](const QString& rotulo, const QString& valor) {
            return valor.isEmpty() ? "" : rotulo + valor;
        };
        dados.Linha2 = JuntaPreenchidos({dados.Endereco, dados.Numero}, ", ");
        dados.Linha3 = JuntaPreenchidos({dados.Bairro, com("Cep:", dados.Cep), com("Tel.:", dados.Telefone)}, " ");
    }
    return dados;
}

}  // namespace torvic
