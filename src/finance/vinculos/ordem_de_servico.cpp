/*
 * Finds, creates and traces the service orders behind titles. A title is tied to its order either
 * by the number in DocumentoAuxiliar or by a fact in fatotitulo: OrdemDoTitulo reads both ties and
 * GeraOrdemDeServico writes one of them. ServicoDaNota has to run first, as it supplies the item
 * that the new order carries. EmpresaDaOrdem and OrdensDosSubstituidos search by the company,
 * client and document kept on the order itself, which still serve when the title has changed or
 * gone.
 */
#include "finance/vinculos/ordem_de_servico.h"

#include "common/estoque/movimento.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/fatos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acompanhamento.h"

namespace torvic {
namespace {

// Shared by the check in ServicoDaNota and by the order and item written later, so that what was
// checked is what gets written.
const QString TipoOrdemDeServico = "0";

/// The facts that name a title's order. A split or an apportionment notes the link that it replaces.
const TSql DaOrdem{"f.fato in (?,?) and f.numero like 'OS%'", LetraDe(TFato::Distribuicao),
                   LetraDe(TFato::OrdemDeServico)};

}  // namespace

TServicoDaNota ServicoDaNota(const QString& empresa) {
    const QString recusa = ", não é possível gerar Nota Fiscal Eletrônica de serviço pois não foi ";
    const QString codigo =
        PesquisaCampo({.Tabela = "configferrolimbado", .Campos = {"CprNfeServicoCodigoServico"}})[0].Texto();
    Exige(!codigo.isEmpty(), recusa +
                                 "configurado qual o código do serviço que deve ser lançado, entre em configuração "
                                 "global opção Nota fiscal eletrônica de serviço e defina o código e a descrição "
                                 "padrão que deve constar no RPS.");
    // The comparison gives 1 for the title's company and 0 for others, so descending order puts
    // its own item first. With the code in companies A and B, a title of B gets B's item, and a
    // title of C gets the one with the lowest recno.
    const TResultadoPesquisa item(
        Localiza({.Tabela = "estoque", .Chaves = {{"codigo", codigo}}, .Ordem = {"empresa<=>? desc,recno", empresa}}));
    Exige(bool(item), recusa + "encontrado o serviço configurado [" + codigo + "] no cadastro de estoque !!!");
    // Checked for the company of the item found, which may not be the title's, and for one unit,
    // the quantity that GeraOrdemDeServico writes.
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
    for (const char* tabela : {"os", "oshst"}) {
        // Each match adds 1, and the document matches when it begins with the order's placa:
        // "NF10/1" matches "NF10". An empty placa is ruled out because locate would find it at
        // position 1 of any text. A title moved to another company still scores 2 by client and
        // document, so the order's own company is returned.
        const TResultado ordem =
            LeSql({"select empresa,(empresa<=>?)+(cliente<=>?)+(placa<>'' and locate(placa,?)=1) iguais from ? where "
                   "numero=? having iguais>=2 order by iguais desc,recno limit 1",
                   titulo.Empresa, titulo.Cliente, titulo.Documento, Identificador(tabela), numero});
        if (!ordem.Vazio()) return ordem.Valor(0, 0).Texto();
    }
    // No order in either table matched on two points, so the title's company is the best answer
    // left.
    return titulo.Empresa;
}

QString OrdemDoTitulo(const TTitulo& titulo) {
    if (titulo.NoGrupo("OS")) return titulo.DocumentoAuxiliar;
    // With several facts the latest one, by recno, wins.
    return LeSql({"select numero from fatotitulo f where id_titulo=? and ? order by recno desc limit 1",
                  titulo.Identidade, DaOrdem})
        .Valor()
        .Texto();
}

QString OrdensDosSubstituidos(const TTitulo& titulo) {
    // An agreement may have replaced the instalments of others, and what remained of titles paid in part.
    std::vector<qint64> vistos{titulo.Identidade}, antigos, divididos;
    QStringList documentos;
    // The list serves both as the queue of titles to look into and as the record of those seen.
    // Leaving out repeats is what makes the loop below end when titles lead back to each other.
    const auto inclui = [&](qint64 identidade) {
        if (std::ranges::count(vistos, identidade) == 0) vistos.push_back(identidade);
    };
    // What remained of a title stands for it, so the search also starts from the title that it
    // came from.
    if (titulo.Vinculo.Como == TParentesco::Saldo) inclui(titulo.Vinculo.Origem);
    // A split lies whole in one of the two tables.
    const auto divididosEm = [](const char* tabela, qint64 parte) {
        // Goes from a part to the title that was divided: a part with DT5 finds the row with
        // DT5{M} or DT5{M}$. The last condition keeps a divided title from being taken for a part.
        return TSql{
            "select t.id_titulo from ? p join ? t on t.documentoauxiliar in (concat(p.documentoauxiliar,'{M}'),"
            "concat(p.documentoauxiliar,'{M}$')) where p.id_titulo=? and p.documentoauxiliar like 'DT%' and "
            "p.documentoauxiliar not like '%{%'",
            Identificador(tabela), Identificador(tabela), parte};
    };
    // Goes by index because inclui appends to the list during the loop, which would invalidate
    // iterators. Titles added on the way are visited in their turn.
    for (std::size_t i = 0; i < vistos.size(); ++i) {
        // What was split may be an instalment itself.
        for (const qint64 dividido :
             LeSql({"? union ?", divididosEm("recpag", vistos[i]), divididosEm("hstconta", vistos[i])}).Inteiros()) {
            divididos.push_back(dividido);
            inclui(dividido);
        }
        for (const TLinha& antigo : SubstituidosPelaParcela(vistos[i])) {
            // The document is kept as well as the id, for orders that can be found just by the
            // text in placa.
            documentos << antigo["documento"].Texto();
            antigos.push_back(antigo["id_titulo"].Inteiro());
            inclui(antigos.back());
            if (ParentescoDe(antigo["vinculo"].Texto()) == TParentesco::Saldo) inclui(antigo["id_origem"].Inteiro());
            std::ranges::for_each(DivididosAntes(antigos.back()), inclui);
        }
    }
    const TSql daOrdem{"join fatotitulo f on f.id_titulo=t.id_titulo and ?", DaOrdem};
    const auto ordensEm = [&](const char* tabela, const std::vector<qint64>& titulos) {
        return TSql{"select concat(t.documento,' [',f.numero,']') ordem from ? t ? where t.id_titulo in (?)",
                    Identificador(tabela), daOrdem, titulos};
    };
    // The title may have been deleted and entered anew.
    const TSql semTitulo{
        "select concat(placa,' [',numero,']') from os where empresa=? and cliente=? and placa=? and placa<>'' and not "
        "exists (select 1 from recpag t where t.documentoauxiliar=os.numero) and not exists (select 1 from hstconta t "
        "where t.documentoauxiliar=os.numero) and not exists (select 1 from fatotitulo f where f.numero=os.numero and "
        "?)",
        titulo.Empresa, titulo.Cliente, titulo.Documento, DaOrdem};
    // The same order may turn up by its fact and by its document, and the plain union keeps one
    // copy of each text. The last part adds orders with the title's own company, client and
    // document that no title claims, be it through DocumentoAuxiliar in either table or through a
    // fact.
    return LeSql({"? union ? union ? "
                  // Of agreements made before that was noted, the order still bears the title's document.
                  "union select concat(placa,' [',numero,']') from os where empresa=? and cliente=? and placa in (?) "
                  "and placa<>'' union ? order by ordem",
                  ordensEm("hstcobra", antigos), ordensEm("recpag", divididos), ordensEm("hstconta", divididos),
                  titulo.Empresa, titulo.Cliente, documentos, semTitulo})
        .Textos()
        .join(", ");
}

QString GeraOrdemDeServico(const TTitulo& titulo, const TServicoDaNota& servico) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(titulo);
    // Looked up again under the lock, because the caller searched before asking the user and
    // another station may have made an order meanwhile. Without this the title could end up with
    // two.
    if (!OrdemDoTitulo(travado).isEmpty()) throw TTituloMudou(titulo);
    // Read from the locked title and used for the order's total and for the item's price and
    // total. With a quantity of 1 they agree: 1 x 150.00 is 150.00 in all three.
    const TMoeda valor = travado.ValorEfetivo();
    // Placa receives the title's document, which EmpresaDaOrdem and OrdensDosSubstituidos later
    // match on. The OS series matters too, as DaOrdem accepts just numbers that begin with OS.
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
    // In such a group DocumentoAuxiliar already holds the group's mark, and writing the number
    // over it would cut the title off from the others. The fact carries the number instead, and
    // OrdemDoTitulo finds it through DaOrdem.
    if (travado.EmGrupoManual()) {
        AnotaFatos(transacao, {{{.Titulo = travado.Identidade, .Fato = TFato::OrdemDeServico, .Numero = numero}}});
    } else {
        // The first condition reaches the title's own row and the second its shares, so
        // OrdemDoTitulo gives the same number for all of them.
        for (const TSql& quais : {TSql{"recno=?", travado.Recno}, {"id_origem=? and vinculo='R'", travado.Identidade}})
            GravaSql({"update recpag set documentoauxiliar=?,? where ?", numero, MomentoDoBoleto(), quais});
    }
    LembraAnotacoes(transacao, travado.Identidade, {OrdemDaNota});
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
