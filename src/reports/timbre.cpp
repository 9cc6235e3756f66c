#include "reports/timbre.h"

#include "common/sessao/carga.h"
#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"
#include "reports/empresa.h"

namespace torvic {

std::shared_ptr<TDados> TimbreDaEmpresa(const QString& empresa) {
    const TResultado daEmpresa =
        LeSql({"select logomarca,empresanomecompleto,vendadados,vendamensagem from empresa where descricao=? limit 1",
               empresa});
    if (!daEmpresa.Valor().Vazio()) return DadosDe(daEmpresa);

    const TResultado daFirma =
        LeSql({"select logomarca,empresa empresanomecompleto,nullif(enderecoempresa2,?) vendamensagem,"
               "nullif(enderecoempresa1,?) vendadados,empresa from configgeral limit 1",
               FirmaSemEndereco, FirmaSemEndereco});
    if (daFirma.Primeira()["empresa"].Texto() != FirmaSemNome) return DadosDe(daFirma);

    // The firm never filled its settings in.
    const TDadosEmpresa dados = CarregaDadosEmpresa(empresa);
    return LinhaUnica({{"logomarca", DadoDe(daFirma.Valor())},
                       {"empresanomecompleto", dados.Nome},
                       {"vendadados", dados.Linha3},
                       {"vendamensagem", dados.Linha2},
                       {"empresa", dados.Nome}});
}

}  // namespace torvic
