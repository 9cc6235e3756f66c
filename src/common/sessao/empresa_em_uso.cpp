#include "common/sessao/empresa_em_uso.h"

#include "common/sessao/alcance.h"
#include "common/sessao/leitura.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// What the settings have in each line of the firm's address until somebody types it.
constexpr char FirmaSemEndereco[] = "Configure Endereço da sua Empresa";

TFirma FirmaEm(const TLinha& geral) {
    const auto digitado = [&](const char* coluna, const char* inicial) {
        const QString texto = Le(geral, coluna);
        return texto == inicial ? QString() : texto;
    };
    return {digitado("empresa", FirmaSemNome), digitado("enderecoempresa2", FirmaSemEndereco),
            digitado("enderecoempresa1", FirmaSemEndereco)};
}

/// Where receipts, letters and contracts are signed. The settings come with a city, which need not be the firm's.
QString CidadeDaFirma(const TLinha& geral, const TLinha& empresa) {
    const QString cidade = Le(geral, "cidadeempresa", "Salvador");
    return Iguais(cidade, "SALVADOR") ? Le(empresa, "cidade", cidade) : cidade;
}

}  // namespace

TFirma LeFirma() {
    return FirmaEm(LeSql("select empresa,enderecoempresa1,enderecoempresa2 from configgeral limit 1").Primeira());
}

QString RuaDaEmpresa(const TLinha& empresa) {
    return JuntaPreenchidos({empresa["endereco"].Texto(), empresa["numero"].Texto(), empresa["complemento"].Texto()},
                            ", ");
}

QString EmpresaEmUso(const QString& daEstacao) {
    const auto existe = [](const QString& empresa, const TSql& situacao) {
        return Existe("empresa", TSql{"descricao=?", empresa}.E(situacao));
    };
    // That setting may name a company of the days when the workstation stood alone.
    if (!daEstacao.isEmpty() && !EmpresaOculta(daEstacao) && existe(daEstacao, "coalesce(ativo,'')<>'N'"))
        return daEstacao;
    const QString doUsuario = Le(DoUsuario("empresa"), "empresa", daEstacao);
    if (!EmpresaOculta(doUsuario) && !existe(doUsuario, "ativo='N'")) return doUsuario;
    return LeSql({"select min(descricao) from empresa where ?",
                  TSql("coalesce(ativo,'')<>'N'").E(DeEmpresaVisivel("descricao"))})
        .Valor()
        .Texto();
}

void UsaEmpresa(const QString& empresa) {
    Variaveis.EmpresaPadrao = EmpresaEmUso(empresa);
    Variaveis.EmpresaCedida.clear();
    CarregaTimbre();
}

void CarregaTimbre() {
    const TLinha geral = PrimeiraLinha("configgeral");
    const TLinha empresa = LeSql({"select empresanomecompleto,vendadados,vendamensagem,cidade,"
                                  "coalesce(nullif(razaosocial,''),nullif(empresanomecompleto,''),fantasia) nome,"
                                  "endereco,numero,complemento,bairro,"
                                  "concat_ws(' - ',nullif(cidade,''),nullif(siglaestado,''),nullif(cep,'')) lugar "
                                  "from empresa where descricao=?",
                                  Variaveis.EmpresaPadrao})
                               .Primeira();
    // Where the settings leave the firm's name or address blank or as installed, and the company's record can do
    // better, that is printed: no receipt should go out with a placeholder, or without them.
    auto [nome, rua, lugar] = FirmaEm(geral);
    const bool semNome = nome.isEmpty() && !Le(empresa, "nome").isEmpty();
    if (semNome || (rua.isEmpty() && lugar.isEmpty())) {
        rua = JuntaPreenchidos({RuaDaEmpresa(empresa), empresa["bairro"].Texto()}, ", ");
        lugar = Le(empresa, "lugar");
    }
    Variaveis.EmpresaNomeCompleto =
        Le(empresa, "empresanomecompleto", semNome ? Le(empresa, "nome") : Le(geral, "empresa"));
    Variaveis.EmpresaEndereco1 = Le(empresa, "vendadados", lugar);
    Variaveis.EmpresaEndereco2 = Le(empresa, "vendamensagem", rua);
    Variaveis.EmpresaEstado = Le(geral, "estadoempresa");
    Variaveis.EmpresaCidade = CidadeDaFirma(geral, empresa);
    Configuracoes.CnpjEmpresa = Le(geral, "cnpjempresa");
}

}  // namespace torvic
