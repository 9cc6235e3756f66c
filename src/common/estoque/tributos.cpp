/*
 * Computes the tax columns of an item row that is already stored and the totals of its head, using
 * rule rows looked up by code. CalculaPisCofinsItem drives the work: it writes the tax type, runs
 * CalculaPartilhaIcms, then the contributions and the retentions. The item is read once at the
 * start and the steps work from that copy, whereas the head's totals are summed by SQL from the
 * stored items, so the items must be updated first. Helpers return assignments as TSql fragments,
 * which Altera turns into an update of one row.
 */
#include "common/estoque/tributos.h"

#include "common/tabelas/homonimos.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

struct TFamilia {
    const char* Cabecas;
    const char* Itens;
    /// Fuel sales have no columns for the sharing, nor for retentions.
    bool Completa = true;
};

// FamiliaDe compares with a lowered name, so the names here must be in lower case.
constexpr TFamilia Familias[] = {{"venda", "vendadet"}, {"os", "osdet"}, {"moviment", "movdet", false}};

// Trims and lowers the name, so " VendaDet" finds the first entry. Null tells the callers to do
// nothing.
const TFamilia* FamiliaDe(const QString& tabela) {
    const QString nome = tabela.trimmed().toLower();
    for (const TFamilia& familia : Familias)
        if (nome == familia.Cabecas || nome == familia.Itens) return &familia;
    return nullptr;
}

/// Where one way of charging a contribution stands: two columns of the rule, and five of the item.
struct TIncidencia {
    const char* ValorDaRegra;
    const char* AliquotaDaRegra;
    const char* TipoDeCalculo;
    const char* PorUnidade;
    const char* Base;
    const char* Aliquota;
    const char* Valor;
};

struct TContribuicao {
    /// In the item, and in the product for its sales.
    const char* Cst;
    // Read from the product when the item's `tipo` is "2"; the code found still goes into the
    // item's `Cst` column.
    const char* CstDeCompra;
    TIncidencia Propria;
    TIncidencia Substituicao;
};

// The inner lists are positional and follow the fields of TIncidencia: two swapped names would
// compile and write to the wrong column.
constexpr TContribuicao Contribuicoes[] = {
    {"piscst",
     "piscstcompra",
     {"valorpis", "aliquotapis", "tipodecalculopis", "pisvaliqprod", "pisvbc", "pisppis", "pisvpis"},
     {"valorpisst", "aliquotapisst", "tipodecalculopisst", "pisstvaliqprod", "pisstvbc", "pisstppis", "pisstvpis"}},
    {"cofcst",
     "cofcstcompra",
     {"valorcofins", "aliquotacofins", "tipodecalculocofins", "cofvaliqprod", "cofvbc", "cofpcofins", "cofvcofins"},
     {"valorcofinsst", "aliquotacofinsst", "tipodecalculocofinsst", "cofstvaliqprod", "cofstvbc", "cofstpcofins",
      "cofstvcofins"}},
};

TResultadoPesquisa Procura(const QString& tabela, std::vector<TCampoValor> chaves) {
    return TResultadoPesquisa(Localiza({.Tabela = tabela, .Chaves = std::move(chaves), .Ordem = "recno"}));
}

// `empresa<=>?` gives 1 or 0 even when `empresa` is null, so descending order puts the company's
// own rule first. With rules of A and B for one code, company B gets its own, and company C the
// one with the lowest recno.
TResultadoPesquisa Regra(const QString& tabela, const QString& empresa, const QString& codigo,
                         const TSql& condicao = {}) {
    if (codigo.isEmpty()) return TResultadoPesquisa();
    return TResultadoPesquisa(Localiza({.Tabela = tabela,
                                        .Chaves = {{"codigo", codigo}},
                                        .Condicao = condicao,
                                        .Ordem = {"empresa<=>? desc,recno", empresa}}));
}

TResultadoPesquisa LocalizaTribPisCofins(const QString& empresa, const QString& cst) {
    return Regra("tribpiscofins", empresa, cst);
}

// Uses the recno of the row as read; `linha` is not reloaded and keeps the values from before the
// update.
void Altera(const QString& tabela, const TResultadoPesquisa& linha, const TSql& atribuicoes) {
    GravaSql({"update ? set ? where recno=?", Identificador(tabela), atribuicoes, linha["recno"]});
}

/// The assignments for one incidence; none when the rule charges nothing by it.
TSql Cobranca(const TIncidencia& colunas, const TResultadoPesquisa& regra, const TResultadoPesquisa& item,
              bool isenta) {
    // Sets the five columns together, so that a change in the way of charging leaves no amount
    // from the former one.
    const auto como = [&](const char* tipo, TMoeda porUnidade, TMoeda base, TMoeda aliquota, TMoeda valor) {
        return TSql{"?=?,?=?,?=?,?=?,?=?",
                    Identificador(colunas.TipoDeCalculo),
                    tipo,
                    Identificador(colunas.PorUnidade),
                    porUnidade,
                    Identificador(colunas.Base),
                    base,
                    Identificador(colunas.Aliquota),
                    aliquota,
                    Identificador(colunas.Valor),
                    valor};
    };
    if (isenta) return como("Isento", 0, 0, 0, 0);
    // An amount per unit comes before a percentage: 0.50 per unit and a `qtde` of 3 give 1.50,
    // with base and rate zero.
    if (const TMoeda porUnidade = regra[colunas.ValorDaRegra].Moeda(); porUnidade > 0)
        return como("Em Valor", porUnidade, 0, 0, porUnidade.Proporcao(item["qtde"].Moeda(), 1, 2));
    const TMoeda total = item["total"].Moeda();
    // A total of 200.00 at 1.65 gives 3.30.
    if (const TMoeda aliquota = regra[colunas.AliquotaDaRegra].Moeda(); aliquota > 0)
        return como("Percentual", 0, total, aliquota, total.Percentual(aliquota, 2));
    return {};
}

// Handles each contribution by itself: a missing rule skips that one and the other is still
// written.
void GravaContribuicoes(const TFamilia& familia, const TResultadoPesquisa& item, const TResultadoPesquisa& produto) {
    const bool compra = familia.Completa && item["tipo"].Texto() == "2";
    for (const TContribuicao& contribuicao : Contribuicoes) {
        const QString cst = produto[compra ? contribuicao.CstDeCompra : contribuicao.Cst].Texto();
        const TResultadoPesquisa regra = LocalizaTribPisCofins(item["empresa"].Texto(), cst);
        if (!regra) continue;
        // The exemption reaches the own charge alone; the substitution is worked out from its
        // amounts even under an exempt rule.
        Altera(familia.Itens, item,
               TSql::Junta({{"?=?", Identificador(contribuicao.Cst), cst},
                            Cobranca(contribuicao.Propria, regra, item, regra["isento"].Texto() == "S"),
                            Cobranca(contribuicao.Substituicao, regra, item, false)},
                           ","));
    }
}

// Sums the whole document again instead of adding to the head, so a repeated call counts nothing
// twice. The PIS and COFINS come from the stored items, so GravaContribuicoes must have run
// before.
void GravaRetencoes(const TFamilia& familia, const TResultadoPesquisa& item) {
    // Summed as decimals and cut once, so that no centavo is lost on each line.
    const auto retido = [](const char* aliquota) {
        // Two lines of 33.10 at 1.5 hold 0.4965 each: the sum 0.9930 is cut to 0.99, where cutting
        // each line would give 0.98. A negative rate counts as zero.
        return TSql{
            "truncate(sum(cast(d.total as decimal(18,4))*0.01*(select cast(greatest(e.?,0) as decimal(9,4)) from "
            "estoque e where e.codigo=d.codigo and e.empresa=d.empresa order by e.recno limit 1)),2)",
            Identificador(aliquota)};
    };
    const TSql documento{"empresa=? and numero=?", item["empresa"], item["numero"]};
    // An aggregate without `group by` returns one row even when no item matches, so `[0]` exists.
    // Items with a null `tipo` fail the comparison and stay out.
    const TLinha somas = LeSql({"select sum(pisvpis),sum(cofvcofins),?,? from ? d where ? and tipo<>'R'",
                                retido("irrf"), retido("csll"), Identificador(familia.Itens), documento})[0];
    GravaSql({"update ? set servpis=?,servcofins=?,servir=?,servcsll=? where ?", Identificador(familia.Cabecas),
              somas[0].Moeda(), somas[1].Moeda(), somas[2].Moeda(), somas[3].Moeda(), documento});
}

// A filled `contribuinte` other than "F" settles the matter. Otherwise the documents decide, by
// digits and not by mere presence: a state registration of "ISENTO" has none and counts as
// missing.
bool NaoContribuinte(const TResultadoPesquisa& cliente) {
    if (!cliente["contribuinte"].Vazio() && cliente["contribuinte"].Texto() != "F") return false;
    return TemDigitos(cliente["cpf"].Texto()) ||
           (TemDigitos(cliente["cgc"].Texto()) && !TemDigitos(cliente["inscricaoestadual"].Texto()));
}

bool BaseDigitada(const TResultadoPesquisa& linha) {
    return !linha["useraltbasereg"].Vazio() && linha["useraltbasereg"].Texto() != "N";
}

/// The assignments of an item's sharing between the two rows of `estado`.
TSql Partilha(const TResultadoPesquisa& item, const TResultadoPesquisa& origem, const TResultadoPesquisa& destino) {
    const TMoeda interestadual = origem["picmsinter"].Moeda();
    const TMoeda parteDoDestino = origem["picmsinterpart"].Moeda();
    // An item without a positive `icms` still has all eight columns written, from the initial
    // values of these three.
    TMoeda base, interna, fundo;
    if (item["icms"].Moeda() > 0) {
        base = item["valorbcicms"].Moeda() > 0 ? item["valorbcicms"].Moeda() : item["total"].Moeda();
        interna = destino["icmsvenda"].Moeda();
        fundo = destino["pfcpufdest"].Moeda();
    }
    // The divisor is 10000 because the rate difference and the share are both percentages. A base
    // of 1000.00, rates of 18 and 12 and a share of 60 give 1000 * 6 * 60 / 10000 = 36.00, and the
    // remaining 40 gives 24.00.
    const auto quota = [&](TMoeda parte) {
        return base.Proporcao((interna - interestadual) * parte, 10000, 2).Absoluto();
    };
    return {
        "vbcufdest=?,picmsinterpart=?,picmsufdest=?,picmsinter=?,pfcpufdest=?,vfcpufdest=?,vicmsufdest=?,"
        "vicmsufremet=?",
        base,
        parteDoDestino,
        interna,
        interestadual,
        fundo,
        base.Percentual(fundo, 2),
        quota(parteDoDestino),
        quota(100 - parteDoDestino)};
}

}  // namespace

std::optional<TRegraIcms> ReducaoIcms(const QString& empresa, const QString& sitTrib) {
    const TResultadoPesquisa regra = Regra("tributo", empresa, sitTrib);
    if (!regra) return {};
    return TRegraIcms{.Reducao = regra["reducao"].Moeda(), .Icms = regra["icms"].Moeda()};
}

// The condition passes over rules without a `modbcst`, so a company's own rule that lacks one does
// not hide another company's rule that has it.
TValor ModalidadeDaBaseSt(const QString& empresa, const QString& sitTrib) {
    return Regra("tributo", empresa, sitTrib, "modbcst is not null")["modbcst"];
}

void CalculaPisCofinsItem(const QString& tabela, qint64 recno, bool recalcula) {
    const TFamilia* familia = FamiliaDe(tabela);
    if (!familia) return;
    // Opened before the item is read, so that the updates below, with those of
    // CalculaPartilhaIcms, which opens one of its own inside it, belong together.
    TTransacao transacao(TcDb->Rede);
    const TResultadoPesquisa item = Procura(familia->Itens, {{"recno", recno}});
    if (!item) return;
    const QString empresa = item["empresa"].Texto();
    Altera(familia->Itens, item,
           {"tipotributo=?", Regra("tributo", empresa, item["sittrib"].Texto())["tipotributo"].Texto()});
    CalculaPartilhaIcms(tabela, recno);

    const TResultadoPesquisa produto = Procura("estoque", {{"codigo", item["codigo"]}, {"empresa", empresa}});
    // `item` is the copy read above, and the updates since then do not touch `piscst`, so the test
    // still holds.
    if (produto && (recalcula || item["piscst"].Vazio())) GravaContribuicoes(*familia, item, produto);
    // Does not depend on `recalcula`: the retentions cover the whole document and change with the
    // total of any item.
    if (familia->Completa && Iguais(produto["tipoproduto"].Texto(), "SERVIÇO")) GravaRetencoes(*familia, item);
    transacao.Confirma();
}

void CalculaPartilhaIcms(const QString& tabela, qint64 recno, qint64 recnoDaCabeca) {
    const TFamilia* familia = FamiliaDe(tabela);
    if (!familia || !familia->Completa) return;
    const TResultadoPesquisa item = Procura(familia->Itens, {{"recno", recno}});
    // Without the head's recno the item's own columns find the head. With it the item may already
    // be gone, and the head's totals are still summed again.
    const TResultadoPesquisa cabeca =
        recnoDaCabeca
            ? Procura(familia->Cabecas, {{"recno", recnoDaCabeca}})
            : Procura(familia->Cabecas,
                      {{"empresa", item["empresa"]}, {"numero", item["numero"]}, {"maquina", item["maquina"]}});
    if (!cabeca) return;
    const QString ufDeOrigem = Procura("empresa", {{"descricao", cabeca["empresa"]}})["siglaestado"].Texto();
    const TResultadoPesquisa cliente(Localiza({.Tabela = "cliente",
                                               .Chaves = {{"fantasia", cabeca["cliente"]}},
                                               .Ordem = FichasParaAEmpresa(cabeca["empresa"].Texto())}));
    if (!NaoContribuinte(cliente) || Iguais(cliente["uf"].Texto(), ufDeOrigem)) return;
    const TResultadoPesquisa origem = Procura("estado", {{"codigo", ufDeOrigem}});
    const TResultadoPesquisa destino = Procura("estado", {{"codigo", cliente["uf"]}});

    TTransacao transacao(TcDb->Rede);
    // A base typed by hand protects the item and the head separately: an item skipped here still
    // counts in the sums below.
    if (item && destino && item["tipo"].Texto() != "R" && !BaseDigitada(item) && origem["picmsinter"].Moeda() > 0)
        Altera(familia->Itens, item, Partilha(item, origem, destino));
    if (!BaseDigitada(cabeca)) {
        // Must follow the item's update, so that the sums include the values just written.
        const TLinha somas =
            LeSql({"select sum(vfcpufdest),sum(vicmsufdest),sum(vicmsufremet) from ? "
                   "where tipo<>'R' and numero=? and (empresa=? or empresa is null)",
                   Identificador(familia->Itens), cabeca["numero"], cabeca["empresa"]})[0];
        Altera(familia->Cabecas, cabeca,
               {"vfcpufdest=?,vicmsufdest=?,vicmsufremet=?", somas[0].Moeda(), somas[1].Moeda(), somas[2].Moeda()});
    }
    transacao.Confirma();
}

}  // namespace torvic
