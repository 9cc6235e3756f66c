#include "finance/vinculos/ordem_de_servico.h"

#include "common/numeracao/numeracao.h"
#include "core/configuracoes.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "core/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"

namespace torvic {
namespace {

/// What the header and the item have in common.
TSql DaOrdem(const QString& numero, const TTitulo& titulo) {
    return {"numero=?,empresa=?,maquina=?,data=curdate(),tipo='0',total=?,comissao=0,vlcomissao=0", numero,
            titulo.Empresa, Variaveis.CodigoMaquina, titulo.ValorEfetivo()};
}

void InsereMovimento(const QString& numero, const TTitulo& titulo) {
    GravaSql({"insert into os set ?,placa=?,cliente=?,operador=?,vendedor=?,descontototal=0,acrescimototal=0,frete=0",
              DaOrdem(numero, titulo), titulo.Documento, titulo.Cliente, Variaveis.UsuarioAtivo,
              Variaveis.UsuarioAtivo});
    GravaLog("Gerou Movimento", "Gerou os [" + numero + "]");
}

void InsereItemMovimento(const QString& numero, const TTitulo& titulo, const TServicoDaNota& servico) {
    GravaSql(
        {"insert into osdet set ?,codigo=?,descricao=?,detalhada=?,classificacaofiscal=?,unidade=?,iss=?,sittrib=?,"
         "converte=?,natureza=?,precovenda=?,qtde=1,desconto=0,acrescimo=0,vldesconto=0,vlacrescimo=0",
         DaOrdem(numero, titulo), servico.Codigo, FiltraCaracteres(servico.Descricao), servico.Detalhada,
         servico.ClassificacaoFiscal, servico.Unidade, servico.Iss, servico.Tributaria, servico.TipoProduto.left(1),
         servico.Natureza, titulo.ValorEfetivo()});
}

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
    Exige(item["ativo"].Texto() != "N",
          ", ítem [" + empresa + " " + codigo + "] Inativo. Verifique no cadastro de estoque !!!");
    return {.Codigo = codigo,
            .Descricao = item["descricao"].Texto(),
            .Detalhada = item["detalhada"].Bytes(),
            .Iss = item["iss"].Moeda(),
            .Unidade = item["unidade"].Texto(),
            .Tributaria = item["tributaria"].Texto(),
            .ClassificacaoFiscal = item["classificacaofiscal"].Texto(),
            .TipoProduto = item["tipoproduto"].Texto(),
            .Natureza = item["natureza"].Vazio() ? Configuracoes.CaixaCfopNfcecab : item["natureza"].Texto()};
}

QString GeraOrdemDeServico(const TTitulo& titulo, const TServicoDaNota& servico) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(titulo);
    const QString numero = ProximoNumero(travado.Empresa, "OS", "os");
    InsereMovimento(numero, travado);
    InsereItemMovimento(numero, travado, servico);
    AlteraTitulo(travado, {"documentoauxiliar=?", numero});
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
