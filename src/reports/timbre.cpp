/*
 * Builds the one-row heading for report templates from the best source there is. TimbreDaEmpresa
 * looks at the company's own row first, then at the general configuration, and falls back on
 * TimbreDoCadastro with the logo it found. TimbreDoEmitente starts from that answer and may
 * replace the name and address in it.
 */
#include "reports/timbre.h"

#include "common/sessao/carga.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"
#include "reports/empresa.h"

namespace torvic {

namespace {

/// What the registry of companies says, where nobody wrote a heading.
std::shared_ptr<TDados> TimbreDoCadastro(const QString& empresa, const TDado& logomarca) {
    // The first line of Remetente becomes `vendamensagem` and the rest `vendadados`: "Rua
    // A\nCentro\nCidade" gives "Rua A" and "Centro\nCidade".
    const TDadosEmpresa dados = CarregaDadosEmpresa(empresa);
    return LinhaUnica({{"logomarca", logomarca},
                       {"empresanomecompleto", dados.Nome},
                       {"vendadados", dados.Remetente.section('\n', 1)},
                       {"vendamensagem", dados.Remetente.section('\n', 0, 0)},
                       {"empresa", dados.Nome}});
}

}  // namespace

std::shared_ptr<TDados> TimbreDaEmpresa(const QString& empresa) {
    const TResultado daEmpresa =
        LeSql({"select logomarca,empresanomecompleto,vendadados,vendamensagem from empresa where descricao=? limit 1",
               empresa});
    // The logo decides whether the company's row is used at all.
    if (!daEmpresa.Valor().Vazio()) {
        const auto tem = [linha = daEmpresa.Primeira()](const char* coluna) {
            return !linha[coluna].Texto().trimmed().isEmpty();
        };
        // A name plus one of the two texts makes a heading; blanks alone count as nothing.
        const bool escrito = tem("empresanomecompleto") && (tem("vendadados") || tem("vendamensagem"));
        return escrito ? DadosDe(daEmpresa) : TimbreDoCadastro(empresa, DadoDe(daEmpresa.Valor()));
    }

    // An address that equals the placeholder FirmaSemEndereco comes back as null, so it is not
    // printed.
    const TResultado daFirma =
        LeSql({"select logomarca,empresa empresanomecompleto,nullif(enderecoempresa2,?) vendamensagem,"
               "nullif(enderecoempresa1,?) vendadados,empresa from configgeral limit 1",
               FirmaSemEndereco, FirmaSemEndereco});
    // A firm still called FirmaSemNome was not set up, so only its logo is used.
    const bool configurada = daFirma.Primeira()["empresa"].Texto() != FirmaSemNome;
    return configurada ? DadosDe(daFirma) : TimbreDoCadastro(empresa, DadoDe(daFirma.Valor()));
}

std::shared_ptr<TDados> TimbreDoEmitente(const QString& empresa) {
    const auto timbre = TimbreDaEmpresa(empresa);
    // Only a heading that was written for the company lacks that column.
    const bool proprio = timbre->Coluna("empresa") < 0;
    return !proprio && Variaveis.Empresas.size() > 1 ? TimbreDoCadastro(empresa, timbre->Campo("logomarca")) : timbre;
}

}  // namespace torvic
