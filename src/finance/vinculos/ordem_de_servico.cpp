#include "finance/vinculos/ordem_de_servico.h"

#include "common/estoque/movimento.h"
#include "common/titulos/carimbo.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acompanhamento.h"

namespace torvic {
namespace {

const QString TipoOrdemDeServico = "0";

}  // namespace

TServicoDaNota ServicoDaNota(const QString& empresa) {
    const QString recusa = ", não é possível gerar Nota Fiscal Eletrônica de serviço pois não foi ";
    const QString codigo =
        PesquisaCampo({.Tabela = "configferrolimbado", .Campos = {"CprNfeServicoCodigoServico"}})[0].Texto();
    Exige(!codigo.isEmpty(), recusa +
                                 "configurado qual o código do serviço que deve ser lançado, entre em configuração "
                                 "global opção Nota fiscal eletrônica de serviço e defina o código e a descrição "
                                 "padrão que deve constar no RPS.");
    const TResultadoPesquisa item(
        Localiza({.Tabela = "estoque", .Chaves = {{"codigo", codigo}}, .Ordem = {"empresa<=>? desc,recno", empresa}}));
    Exige(bool(item), recusa + "encontrado o serviço configurado [" + codigo + "] no cadastro de estoque !!!");
    if (!ChecaItemMovimento(
            {.Empresa = item["empresa"].Texto(), .Codigo = codigo, .Tipo = TipoOrdemDeServico, .Qtde = 1}))
        Aborta();
    return {.Codigo = codigo,
            .Descricao = item["descricao"].Texto(),
            .Detalhada = item["detalhada"].Bytes(),
            .Iss = item["iss"].Moeda(),
            .Unidade = item["unidade"].Texto(),
            .Tributaria = item["tributaria"].Texto(),
            .ClassificacaoFiscal = item["classificacaofiscal"].Texto(),
            .TipoProduto = item["tipoproduto"].Texto(),
            .Natureza = item["natureza"].Texto()};
}

QString EmpresaDaOrdem(const TTitulo& titulo, const QString& numero) {
    // Of company, client and document, two still tell it from another.
    const TResultado ordem =
        LeSql({"select empresa,(empresa<=>?)+(cliente<=>?)+(placa<>'' and locate(placa,?)=1) iguais from os where "
               "numero=? having iguais>=2 order by iguais desc,recno limit 1",
               titulo.Empresa, titulo.Cliente, titulo.Documento, numero});
    return ordem.Vazio() ? titulo.Empresa : ordem.Valor(0, 0).Texto();
}

QString OrdensDosSubstituidos(const TTitulo& titulo) {
    // An agreement may have replaced the instalments of others, and what remained of titles paid in part.
    std::vector<qint64> vistos{titulo.Identidade}, pagosEmParte;
    QStringList documentos;
    const auto inclui = [&](qint64 identidade) {
        if (std::ranges::count(vistos, identidade) == 0) vistos.push_back(identidade);
    };
    if (titulo.Vinculo.Como == TParentesco::Saldo) inclui(titulo.Vinculo.Origem);
    for (std::size_t i = 0; i < vistos.size(); ++i) {
        for (const TLinha& antigo : SubstituidosPelaParcela(vistos[i])) {
            documentos << antigo["documento"].Texto();
            inclui(antigo["id_titulo"].Inteiro());
            if (ParentescoDe(antigo["vinculo"].Texto()) != TParentesco::Saldo) continue;
            pagosEmParte.push_back(antigo["id_origem"].Inteiro());
            inclui(pagosEmParte.back());
        }
    }
    if (documentos.isEmpty()) return {};
    // The archive of agreements keeps no link to the order, which bears the title's document. One made after the
    // payment is for what was paid.
    TSql deles{"placa<>'' and placa in (?)", documentos};
    for (const char* tabela : {"recpag", "hstconta"}) {
        deles.Ou(
            {"exists (select 1 from ? t where t.id_titulo in (?) and t.documentoauxiliar=os.numero and "
             "os.total>t.valorreal)",
             Identificador(tabela), pagosEmParte});
    }
    return LeSql({"select concat(placa,' [',numero,']') from os where ? order by recno",
                  TSql{"empresa=? and cliente=?", titulo.Empresa, titulo.Cliente}.E(deles)})
        .Textos()
        .join(", ");
}

QString GeraOrdemDeServico(const TTitulo& titulo, const TServicoDaNota& servico) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(titulo);
    const TMoeda valor = travado.ValorEfetivo();
    const QString numero = InsereMovimento({.Tabela = "os",
                                            .Empresa = travado.Empresa,
                                            .Maquina = Variaveis.CodigoMaquina,
                                            .Placa = travado.Documento,
                                            .Cliente = travado.Cliente,
                                            .Operador = Variaveis.UsuarioAtivo,
                                            .Tipo = TipoOrdemDeServico,
                                            .SerieNumeracao = "OS",
                                            .Vendedor = Variaveis.UsuarioAtivo,
                                            .Total = valor});
    GravaItemMovimento({.Tabela = "osdet",
                        .Empresa = travado.Empresa,
                        .Numero = numero,
                        .Maquina = Variaveis.CodigoMaquina,
                        .Codigo = servico.Codigo,
                        .Tipo = TipoOrdemDeServico,
                        .Descricao = servico.Descricao,
                        .Detalhada = servico.Detalhada,
                        .ClassificacaoFiscal = servico.ClassificacaoFiscal,
                        .PrecoVenda = valor,
                        .Total = valor,
                        .Qtde = 1,
                        .SitTrib = servico.Tributaria,
                        .Unidade = servico.Unidade,
                        .Iss = servico.Iss,
                        .TipoProduto = servico.TipoProduto,
                        .Natureza = servico.Natureza});
    AlteraTitulo(travado, {"documentoauxiliar=?", numero});
    GravaSql({"update recpag set documentoauxiliar=?,? where id_origem=? and vinculo='R'", numero, MomentoDaAlteracao,
              travado.Identidade});
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
