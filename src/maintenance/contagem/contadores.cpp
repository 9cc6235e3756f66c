#include "maintenance/contagem/contadores.h"

#include <map>

#include "common/chaves/interruptores.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Where the numbers of some series are stored.
struct TFonte {
    const char* Ativa;
    /// Null when there is none.
    const char* Historico;
    /// What tells the series apart.
    TSql Tipo = "tipo";
    /// The count in the highest number of a group.
    TSql Maior = "substring(max(numero),4,8)";
    TSql Condicao = {};
};

const TSql MaiorLongo = "substring(max(numero),4,10)";

const TFonte Ordens{"os", "oshst"};
const TFonte Vendas{"venda", "movihst"};
const TFonte Producao{"producao", "prodhst"};
const TFonte Fichas{"radiog", "radioghst", "if(tipo='1','1',if(tipo<>'1','outro',null))"};
const TFonte Atividades{"atendcli", "concluid", "''"};
const TFonte Davs{"os", "oshst", "tipo", MaiorLongo, "numero like 'DAV%'"};
const TFonte PreVendas{"transito", nullptr, "''", MaiorLongo, "numero like 'PV%'"};
// Characters 21 and 22 of an invoice's access key are its model.
const TFonte Notas{"danfe", "danfehst", "if(danfe<>'',substring(danfe,21,2),'55')", "max(cast(notafiscal as unsigned))",
                   "autorizacao in ('Autorizado','Pendente Autorização') and ambiente='Produção'"};

enum class TSemDocumento { Zera, Mantem };
using enum TSemDocumento;

struct TContador {
    const char* Coluna;
    const TFonte& Fonte;
    /// Null for any.
    const char* Tipo;
    TSemDocumento SemDocumento;
    const char* Etapa = nullptr;
};

// In this order: a dental practice's charts take over the counter of quotations.
const TContador Gerais[] = {
    {"orcamento", Ordens, "3", Zera},
    {"producaoorcamento", Producao, "3", Zera, "Verificando numeração de Produção"},
    {"orcamentocancelado", Ordens, "C", Zera, "Verificando numeração de Orçamento Cancelado"},
    {"os", Ordens, "0", Zera, "Verificando numeração de Ordem de Serviço"},
    {"venda", Vendas, "1", Zera, "Verificando numeração de Venda"},
    {"compra", Vendas, "2", Zera, "Verificando numeração de Compra"},
    {"compraconsignada", Vendas, "F", Zera, "Verificando numeração de Compra Consignada"},
    {"entradainterna", Vendas, "4", Zera, "Verificando numeração de Entrada Interna"},
    {"pedido", Vendas, "6", Zera, "Verificando numeração de Pedido"},
    {"devolucaocliente", Vendas, "7", Zera, "Verificando numeração de Devolução de Cliente"},
    {"devolucaofornecedor", Vendas, "8", Zera, "Verificando numeração de Devolução pro Fornecedor"},
    {"pedidofornecedor", Vendas, "9", Zera, "Verificando numeração de Pedido de Compra"},
    {"vendaconsignada", Vendas, "A", Zera, "Verificando numeração de Consignação"},
    {"devolucaoconsignacao", Vendas, "B", Zera, "Verificando numeração de Devolução de Consignação"},
    {"vendacancelada", Vendas, "C", Zera, "Verificando numeração de Nota Fiscal Cancelada"},
    {"prepedido", Vendas, "D", Zera, "Verificando numeração de Pré-Pedido"},
    {"expedicao", Vendas, "E", Zera, "Verificando numeração de Expedição"},
    {"saidainterna", Vendas, "5", Zera, "Verificando numeração de Saída Interna"},
    {"producao", Producao, "Z", Mantem, "Verificando numeração do Ordem de Produção"},
    {"orcamento", Fichas, "1", Mantem, "Verificando numeração do Dental"},
    {"atendimento", Fichas, "outro", Mantem},
    {"quilar", Atividades, nullptr, Mantem},
    {"dav", Davs, "3", Mantem},
    {"numnotafiscaleletronica", Notas, "55", Mantem, "Verificando numeração de NFe"},
    {"numnotafiscalconsumidoreletronica", Notas, "65", Mantem, "Verificando numeração de NFCe"},
    {"prevenda", PreVendas, nullptr, Mantem},
};

const TContador DaEmpresa[] = {
    {"numeroorcamento", Ordens, "3", Zera},
    {"numeroproducaoorcamento", Producao, "0", Zera},
    {"numeroordemservico", Ordens, "0", Zera},
    {"numerovenda", Vendas, "1", Zera},
    {"numerocompra", Vendas, "2", Zera},
    {"numeroentradainterna", Vendas, "4", Zera},
    {"numerosaidainterna", Vendas, "5", Zera},
    {"numeropedido", Vendas, "6", Zera},
    {"numerodevolucaocliente", Vendas, "7", Zera},
    {"numerodevolucaofornecedor", Vendas, "8", Zera},
    {"numeropedidofornecedor", Vendas, "9", Zera},
    {"numnotafiscaleletronica", Notas, "55", Mantem},
    {"numnotafiscalconsumidoreletronica", Notas, "65", Mantem},
    {"numerodav", Davs, nullptr, Mantem},
    {"numeroprevenda", PreVendas, nullptr, Mantem},
};

/// The highest numbers by type and company. Each table is read once.
class TMaiores {
public:
    /// The assignment of a counter; empty when it stays as it is.
    TSql Atribuicao(const TContador& contador, const std::optional<QString>& empresa = {}) {
        if (&contador.Fonte == &Notas && !contaNotas_) return {};
        std::optional<qint64> maior;
        if (contador.SemDocumento == Zera) maior = 0;
        for (const TLinha& grupo : Grupos(contador.Fonte)) {
            if (contador.Tipo && !Iguais(grupo[0].Texto(), contador.Tipo)) continue;
            if (empresa && ChaveDoNome(grupo[1].Texto()) != ChaveDoNome(*empresa)) continue;
            maior = std::max(maior.value_or(0), grupo[2].Inteiro());
        }
        return maior ? TSql{"?=?", Identificador(contador.Coluna), *maior} : TSql();
    }

private:
    const std::vector<TLinha>& Grupos(const TFonte& fonte) {
        const auto [grupos, nova] = lidas_.try_emplace(&fonte);
        if (!nova) return grupos->second;
        for (const char* tabela : {fonte.Ativa, fonte.Historico}) {
            if (!tabela || !TemLinhas(tabela)) continue;
            const TSelecao selecao{.Tabela = tabela,
                                   .Colunas = {"?,empresa,cast(? as signed)", fonte.Tipo, fonte.Maior},
                                   .Condicao = fonte.Condicao,
                                   .Grupo = "1,2"};
            for (const TLinha& grupo : LeSql(selecao.Sql())) grupos->second.push_back(grupo);
        }
        return grupos->second;
    }

    const bool contaNotas_ = !ConfigAtiva("naocontarnumeracaonfenfce");
    std::map<const TFonte*, std::vector<TLinha>> lidas_;
};

}  // namespace

void AjustaContadores(const TEtapaDaContagem& etapa) {
    GravaSql("update contador set tef=coalesce(tef,0)");
    TMaiores maiores;
    for (const TContador& contador : Gerais) {
        if (contador.Etapa) etapa(contador.Etapa);
        if (const TSql atribuicao = maiores.Atribuicao(contador); !atribuicao.Vazio())
            GravaSql({"update contador set ?", atribuicao});
    }
}

void AjustaContadoresDasEmpresas(const TEtapaDaContagem& etapa) {
    TMaiores maiores;
    for (const TLinha& empresa : LeSql("select recno,descricao from empresa for update")) {
        const QString nome = empresa["descricao"].Texto();
        etapa("Numeração da empresa: " + nome);
        std::vector<TSql> atribuicoes;
        for (const TContador& contador : DaEmpresa) atribuicoes.push_back(maiores.Atribuicao(contador, nome));
        GravaSql({"update empresa set ? where recno=?", TSql::Junta(atribuicoes, ","), empresa["recno"]});
    }
}

}  // namespace torvic
