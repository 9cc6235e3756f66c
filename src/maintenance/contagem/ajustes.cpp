#include "maintenance/contagem/ajustes.h"

#include "common/chaves/interruptores.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "maintenance/contagem/contadores.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

void AjustaProdutos(const TEtapaDaContagem&) {
    for (const char* coluna : {"saldohistorico", "saldo", "saldotmp", "peso"})
        SeTiverLinhas({"estoque"},
                      {"update estoque set ?=0 where ? is null", Identificador(coluna), Identificador(coluna)});
    SeTiverLinhas({"estoque"}, "update estoque set ativo='S' where ativo is null or ativo=''");
    SeTiverLinhas({"estoque"},
                  "update estoque set indic_producao='T',indic_arredondamento='T' where indic_producao is null");
    SeTiverLinhas({"estoque"},
                  "update estoque set precovenda=round(precovenda,6),precopromocao=round(precopromocao,6),"
                  "precorevenda=round(precorevenda,6),precopromocaorevenda=round(precopromocaorevenda,6)");
    SeTiverLinhas({"unidade"}, "update unidade set relacao=coalesce(relacao,0),unidade=coalesce(unidade,'')");
    for (const char* series : {"seriecp", "serievn", "serie"})
        SeTiverLinhas({series}, {"delete from ? where codigobarra='' or codigobarra is null", Identificador(series)});
}

/// A line takes the date of its head, and the type of its head or of its number. Lines of type "R" keep theirs.
void AjustaDocumentos(const TEtapaDaContagem&) {
    SeTiverLinhas({"os"}, "update os set tipo='0' where numero like 'OS%'");
    SeTiverLinhas({"osdet"}, "update osdet set tipo='0' where numero like 'OS%' and tipo not in ('R','0')");

    const auto daCabeca = [](const char* itens, const char* cabecas, const TSql& mudanca) {
        SeTiverLinhas({itens, cabecas}, {"update ? d inner join ? c on d.numero=c.numero and d.empresa=c.empresa set ?",
                                         Identificador(itens), Identificador(cabecas), mudanca});
    };
    daCabeca("vendadet", "venda",
             "d.data=c.data,d.tipo=if(d.tipo not in ('R','X'),c.tipo,d.tipo) "
             "where not d.data<=>c.data or (d.tipo not in ('R','X') and not d.tipo<=>c.tipo)");
    for (const auto& [itens, cabecas] : {std::pair{"dethst", "movihst"}, {"osdet", "os"}, {"osdethst", "oshst"}})
        daCabeca(itens, cabecas, "d.data=c.data where not d.data<=>c.data");

    const TSql peloNumero =
        "case left(numero,2) when 'VN' then if(tipo in ('7','X'),tipo,'1') when 'CP' then '2' when 'EI' then '4' "
        "when 'SI' then '5' end";
    SeTiverLinhas({"vendadet"}, {"update vendadet set tipo=? where tipo<>'R' and tipo<>?", peloNumero, peloNumero});

    for (const char* itens : {"produtos", "matprima"})
        SeTiverLinhas({itens}, {"delete from ? where numero=''", Identificador(itens)});
}

struct TListaDeReferencia {
    const char* Lista;
    const char* Origem;
    const char* Coluna;
    bool SemApostrofo = false;
};

constexpr TListaDeReferencia Listas[] = {
    {"extra1", "estoque", "estoqueextra1"}, {"extra2", "estoque", "estoqueextra2"},
    {"extra3", "estoque", "estoqueextra3"}, {"funcao", "vendedor", "tipo", true},
    {"grupo", "estoque", "grupo"},          {"subgrupo", "estoque", "subgrupo"},
    {"unidade", "estoque", "unidade"},
};

void CompletaListas(const TEtapaDaContagem&) {
    for (const auto& [lista, origem, coluna, semApostrofo] : Listas) {
        if (!TabelaExiste(TcDb->Rede, lista)) continue;
        TSql novos{"valor<>'' and not exists (select 1 from ? where descricao=valor)", Identificador(lista)};
        if (semApostrofo) novos.E({"locate(?,valor)=0", "'"});
        SeTiverLinhas({origem},
                      {"insert into ? (descricao) select valor from (select distinct ? valor from ?) v where ? "
                       "order by valor",
                       Identificador(lista), Identificador(coluna), Identificador(origem), novos});
    }
}

void AtualizaCustoDosKits(const TEtapaDaContagem&) {
    if (!ConfigAtiva("producaoalteracustoestoque")) return;
    SeTiverLinhas({"kitprima", "estoque"},
                  "update kitprima k inner join estoque e on k.empresabaixa=e.empresa and k.codigo=e.codigo "
                  "set k.precocusto=k.qtde*e.precocusto");
}

void AjustaAtividades(const TEtapaDaContagem&) {
    if (!TabelaExiste(TcDb->Rede, "atendcli")) return;
    // One that names a company is billed by it.
    SeTiverLinhas({"vendedor"},
                  "update atendcli a inner join vendedor v on a.responsavel=v.apelido set a.setor=v.setor,"
                  "a.empresa=if(exists (select 1 from empresa where descricao=a.empresa),a.empresa,v.setor) "
                  "where v.setor is not null and v.setor<>''");
    GravaSql("update atendcli set inicio=prazoconclusao,previsaoconclusao=prazoconclusao where year(inicio)<1900");
    // A follow-up that once had its activity is kept.
    SeTiverLinhas({"andamat"}, "update andamat d inner join atendcli a on d.numero=a.numero set d.checado='1'");
    SeTiverLinhas({"andamat"},
                  "delete from andamat where coalesce(checado,'')='' and "
                  "not exists (select 1 from atendcli a where a.numero=andamat.numero)");
}

struct TPasso {
    const char* Nome;
    void (*Executa)(const TEtapaDaContagem& detalhe);
};

constexpr TPasso Passos[] = {
    {"Ajustando produtos", AjustaProdutos},      {"Ajustando documentos", AjustaDocumentos},
    {"Completando tabelas", CompletaListas},     {"Atualizando custo dos kits", AtualizaCustoDosKits},
    {"Verificando numeração", AjustaContadores}, {"Verificando numeração da empresa", AjustaContadoresDasEmpresas},
    {"Ajustando Ostrela", AjustaAtividades},
};

}  // namespace

void SeTiverLinhas(const QStringList& tabelas, const TSql& comando) {
    if (std::ranges::all_of(tabelas, [](const QString& tabela) { return TemLinhas(tabela); })) GravaSql(comando);
}

QStringList AjustarDados(const TEtapaDaContagem& etapa) {
    QStringList falhas;
    for (const TPasso& passo : Passos) {
        etapa(passo.Nome);
        TTransacao transacao(TcDb->Rede);
        try {
            passo.Executa(etapa);
            transacao.Confirma();
        } catch (const TErroSql& erro) {
            if (erro.Falha() == TFalhaSql::Conexao) throw;
            falhas << passo.Nome;
        }
    }
    return falhas;
}

}  // namespace torvic
