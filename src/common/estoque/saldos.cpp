#include "common/estoque/saldos.h"

#include "common/tabelas/integridade.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/temporaria.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

TSql DosTipos(QLatin1StringView tipos) {
    return {"d.tipo in (?)", QString(tipos).split("", Qt::SkipEmptyParts)};
}

/// The sums of the movement lines that meet a filter, in which the line is `d`. Active and archived lines are summed by
/// the same rules, so archiving a document changes no balance.
class TSomas {
public:
    explicit TSomas(TSql filtro = {}, bool fiscal = false) : filtro_(std::move(filtro)), fiscal_(fiscal) {}

    void MateriaPrima(const QString& itens) const {
        if (!TemLinhas(itens)) return;
        Acrescenta(itens, "d.empresa,d.unidade,null,false,false,-sum(d.qtde),0", "d.tipo in ('0','1')");
    }

    /// A line with an area consumes that area times its quantity.
    void OrdensDeServico(const QString& itens) const {
        if (!TemLinhas(itens)) return;
        LimpaEmpresaDaBaixa(itens);
        Acrescenta(itens,
                   "d.empresa,d.unidade,null,false,coalesce(d.icms,0)<=0,"
                   "-sum(d.qtde*if(d.metroquadrado>0,d.metroquadrado,1)),0",
                   TSql("d.tipo='0'").E(SoFiscais("os")));
    }

    void Documentos(const QString& itens) const {
        if (!TemLinhas(itens)) return;
        LimpaEmpresaDaBaixa(itens);
        EntradasESaidas(itens, DosTipos(TiposEntrada), SoFiscais("venda"));
    }

    /// What is produced enters the stock once it is concluded.
    void Producao(const QString& itens) const {
        if (TemLinhas(itens)) EntradasESaidas(itens, DosTipos(TiposEntrada).E("d.dataconclusao is not null"), {});
    }

    /// The select of what was summed, by code, company and unit. A sum in a derived unit also goes, times its factor,
    /// to the base unit.
    static TSql PorUnidade() {
        const TSql convertidas =
            TemLinhas("unidade")
                ? TSql(
                      " union all select s.codigo,s.empresa,u.unidade,s.qtde*u.relacao from somas s inner join unidade "
                      "u "
                      "on u.recno=(select min(recno) from unidade where descricao=s.unidade and relacao>0) "
                      "where s.converte")
                : TSql();
        return {
            "(index (codigo,empresa)) select codigo,empresa,coalesce(unidade,'') unidade,sum(qtde) qtde from "
            "(select codigo,empresa,unidade,qtde from somas?) s group by 1,2,3",
            convertidas};
    }

    /// A line in a packed unit has been multiplied into the unit of its stock row.
    static void Desembala() {
        GravaSql(
            "update somas s inner join estoque e on e.codigo=s.codigo and e.empresa=s.empresa "
            "set s.unidade=e.unidade where s.embalada");
    }

private:
    void EntradasESaidas(const QString& itens, const TSql& entrada, const TSql& condicao) const {
        const TSql saida = DosTipos(TiposSaida);
        const TSql deOutra{"(? and coalesce(d.empresabaixa,'') not in ('',d.empresa))", saida};
        const TSql qtde{"if(?,-1,1)*d.qtde*coalesce(nullif(d.qtderelacionada,0),1)", saida};
        const TSql embalada = "coalesce(d.qtderelacionada,0)>1";
        // An exit from another company's stock is taken there as it was typed, and from its own company's batch.
        Acrescenta(
            itens,
            {"d.empresa,d.unidade,d.lote,?,coalesce(d.icms,0)<=0,sum(if(?,0,?)),sum(?)", embalada, deOutra, qtde, qtde},
            TSql(entrada).Ou(saida).E(condicao));
        Acrescenta(itens, {"d.empresabaixa,d.unidade,null,?,false,-sum(d.qtde),0", embalada},
                   TSql(deOutra).E(condicao));
    }

    /// `colunas` are those of `somas` after the code.
    void Acrescenta(const QString& itens, const TSql& colunas, TSql condicao) const {
        GravaSql({"insert into somas select d.codigo,? from ? d where ? group by 1,2,3,4,5,6 order by null", colunas,
                  Identificador(itens), condicao.E(filtro_)});
    }

    void LimpaEmpresaDaBaixa(const QString& itens) const {
        GravaSql({"update ? d set d.empresabaixa='' where ?", Identificador(itens),
                  TSql("d.empresabaixa=d.empresa and d.empresa<>''").E(filtro_)});
    }

    TSql SoFiscais(const QString& cabecas) const {
        if (!fiscal_) return {};
        return {
            "d.contagem='X' or exists (select 1 from ? c where c.empresa=d.empresa and c.numero=d.numero and "
            "(c.nf<>'' or c.cupomfiscal<>'' or exists (select 1 from estoque e where e.codigo=d.codigo and "
            "e.empresa=d.empresa and e.tipoproduto='Matéria Prima')))",
            Identificador(cabecas)};
    }

    TSql filtro_;
    bool fiscal_;
    // Aria keeps no undo log, and a rollback throws the sums away in any case.
    TTabelaTemporaria somas_{"somas",
                             "(codigo varchar(60), empresa varchar(60), unidade varchar(20), lote varchar(60), "
                             "embalada bool, converte bool, qtde decimal(30,8), qtdelote decimal(30,8)) "
                             "engine=Aria charset=latin1"};
};

/// The sum for the stock row `t`.
const TSql DoProduto =
    "left join saldos s on s.codigo=t.codigo and s.empresa=t.empresa and s.unidade=coalesce(t.unidade,'')";

/// The rows `t` that a count writes.
TSql Alvo(const TContagemSaldo& contagem) {
    TSql alvo = "true";
    if (!contagem.Codigos.isEmpty()) alvo.E({"t.codigo in (?)", contagem.Codigos});
    if (!contagem.Empresa.isEmpty()) alvo.E({"t.empresa=?", contagem.Empresa});
    return alvo;
}

TSql LinhasContadas(const TContagemSaldo& contagem) {
    TSql filtro{"d.data<=?", contagem.Data};
    if (!contagem.Codigos.isEmpty()) filtro.E({"d.codigo in (?)", contagem.Codigos});
    if (!contagem.Empresa.isEmpty()) filtro.E({"? in (d.empresa,d.empresabaixa)", contagem.Empresa});
    return filtro;
}

void GravaLotes(const TSql& alvo) {
    if (!TemLinhas("validade")) return;
    GravaSql(
        {"update validade t left join (select codigo,empresa,lote,sum(qtdelote) qtde from somas group by 1,2,3) s "
         "on s.codigo=t.codigo and s.empresa=t.empresa and s.lote=t.lote set t.saldo=coalesce(s.qtde,0) where ?",
         alvo});
}

void GravaSaldos(const TSql& tabela, const TSql& alvo) {
    TSomas::Desembala();
    const TTabelaTemporaria saldos("saldos", TSomas::PorUnidade());
    // The row of the same unit, or else any: the product's unit may have been renamed since.
    const TSql arquivado =
        TemLinhas("saldohst")
            ? TSql(
                  "coalesce((select h.saldo from saldohst h where h.codigo=t.codigo and h.empresa=t.empresa "
                  "order by h.unidade<=>t.unidade desc limit 1),0)")
            : TSql("0");
    GravaSql(
        {"update ? t ? set t.saldotmp=coalesce(s.qtde,0),t.saldohistorico=?,"
         "t.saldo=if(t.tipoproduto='Serviço',0,?+coalesce(s.qtde,0)) where ?",
         tabela, DoProduto, arquivado, arquivado, alvo});
}

void Anuncia(const TEtapaDaContagem& etapa, const QString& texto) {
    if (etapa) etapa(texto);
}

}  // namespace

void ContagemSaldo(const TContagemSaldo& contagem) {
    const TSql tabela = Identificador(contagem.Tabela);
    const TSql alvo = Alvo(contagem);
    Anuncia(contagem.Etapa, "Atualizando estoque");
    TTransacao transacao(TcDb->Rede);
    // A sale made meanwhile waits for these rows, and then moves the new balance.
    std::ignore = LeSql({"select count(t.saldo) from ? t where ? for update", tabela, alvo});

    const TSomas somas(LinhasContadas(contagem), contagem.Fiscal);
    Anuncia(contagem.Etapa, "Contando Estoque Matéria prima");
    somas.MateriaPrima("matprima");
    Anuncia(contagem.Etapa, "Contando Estoque Ordem de Serviço");
    somas.OrdensDeServico("osdet");
    Anuncia(contagem.Etapa, "Contando Estoque [vendadet]");
    somas.Documentos("vendadet");
    Anuncia(contagem.Etapa, "Contando Estoque [produtos]");
    somas.Producao("produtos");
    Anuncia(contagem.Etapa, "Contando Reserva");
    if (TabelaExiste(TcDb->Rede, "vendadet") && TabelaExiste(TcDb->Rede, "venda")) RecalculaReserva();
    Anuncia(contagem.Etapa, "Finalizando contagem");
    GravaLotes(alvo);
    GravaSaldos(tabela, alvo);
    transacao.Confirma();
}

void SomaVendasDesde(const QString& empresa, TDataHora momento) {
    std::vector<TSql> vendas;
    for (const char* cabecas : {"venda", "os", "movihst", "oshst"}) {
        if (!TemLinhas(cabecas)) continue;
        vendas.push_back({"select empresa,numero from ? where empresa=? and coalesce(emissao,abertura,data)>?",
                          Identificador(QString(cabecas)), empresa, momento});
    }
    if (vendas.empty()) return;
    TTransacao transacao(TcDb->Rede);
    const TSomas somas({"d.tipo not in ('2','4','5') and (d.empresa,d.numero) in (?)", TSql::Junta(vendas, " union ")});
    for (const char* itens : {"osdet", "osdethst"}) somas.OrdensDeServico(itens);
    for (const char* itens : {"vendadet", "dethst"}) somas.Documentos(itens);
    TSomas::Desembala();
    const TTabelaTemporaria saldos("saldos", TSomas::PorUnidade());
    GravaSql(
        {"update estoque t ? set t.saldo=coalesce(t.saldo,0)+s.qtde where t.empresa=? and s.qtde<>0 and "
         "coalesce(t.tipoproduto,'')<>'Serviço'",
         DoProduto, empresa});
    transacao.Confirma();
}

void ContagemHistorico(const TEtapaDaContagem& etapa) {
    Anuncia(etapa, "Criando histórico");
    std::ignore = Existe("saldohst", "true");  // creates the table when it is missing
    TTransacao transacao(TcDb->Rede);
    const TSomas somas;
    Anuncia(etapa, "Contando histórico [dethst]");
    somas.Documentos("dethst");
    Anuncia(etapa, "Contando histórico [prodthst]");
    somas.Producao("prodthst");
    Anuncia(etapa, "Contando histórico [matphst]");
    somas.MateriaPrima("matphst");
    Anuncia(etapa, "Contando histórico Ordem de Serviço");
    somas.OrdensDeServico("osdethst");

    TSomas::Desembala();
    const TTabelaTemporaria saldos("saldos", TSomas::PorUnidade());
    GravaSql("delete from saldohst");
    GravaSql(
        {"insert into saldohst (codigo,descricao,empresa,unidade,saldo) "
         "select t.codigo,t.descricao,t.empresa,t.unidade,coalesce(s.qtde,0) from estoque t ? order by t.recno",
         DoProduto});
    transacao.Confirma();
}

}  // namespace torvic
