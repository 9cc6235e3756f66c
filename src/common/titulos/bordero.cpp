#include "common/titulos/bordero.h"

#include <optional>
#include <unordered_set>

#include "common/tabelas/homonimos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "common/titulos/valores.h"
#include "db/acesso/comandos.h"
#include "db/acesso/temporaria.h"
#include "db/schema/identidades.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Of the column with a client's names.
constexpr int Largura = 90;

/// `ClienteDoBordero` of a row of `cliente`.
const TSql NomeNoBordero{
    "if(coalesce(trim(nome),'') in ('',fantasia),fantasia,left(concat(fantasia,'/',trim(nome)),?))", Largura};

/// A title that was open when it was split: its parts are owed in its place.
const TSql Dividido = "coalesce(t.documentoauxiliar,'') like 'DT%{M}'";

/// The instalments that meet the condition, each with the titles that it has become: its own, the remainders of those
/// paid in part, and the parts of those split, of which each of those split together has its share.
TSql Sucessores(const TSql& condicao) {
    const TSql aReceber{"s.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)};
    TSql sucessores{"select b.recno,b.id_titulo,1e0 quota from bordero b where ?",
                    TSql("id_titulo is not null").E(condicao)};
    for (const char* tabela : {"recpag", "hstconta"}) {
        sucessores +=
            {" union select a.recno,s.id_titulo,quota from sucessor a straight_join ? s on s.id_origem=a.id_titulo and "
             "? and ?",
             Identificador(tabela), Restante, aReceber};
        for (const char* daOrigem : {"recpag", "hstconta"}) {
            sucessores +=
                {" union select a.recno,s.id_titulo,quota*t.valorprevisto/(select sum(valorprevisto) from ? where "
                 "documentoauxiliar=t.documentoauxiliar) from sucessor a join ? t on t.id_titulo=a.id_titulo and ? "
                 "join ? s on s.documentoauxiliar=substring_index(t.documentoauxiliar,'{',1) and ?",
                 Identificador(daOrigem),
                 Identificador(daOrigem),
                 Dividido,
                 Identificador(tabela),
                 aReceber};
        }
    }
    return sucessores;
}

/// Their payment dates in that table, a zero date while they are open, when they fall due, whether they were given up,
/// the instalment's share of what was to be paid for them and of what was, and whether another agreement took them.
TSql PagamentosEm(const char* tabela) {
    return {
        "select a.recno,a.id_titulo,coalesce(t.datapagamento,'0000-00-00') pagamento,t.datavencimento vencimento,"
        "coalesce(t.tipo in (?),0) perdido,?*quota valor,coalesce(t.valorreal,0)*quota recebido,0 trocado from "
        "sucessor a join ? t using (id_titulo) where not ?",
        CodigosDoTipo(TTipoTitulo::Perdido), ValorDevido, Identificador(tabela), Dividido};
}

/// The same of those that another agreement took, of what remained of one that was paid in part, and of a part of those
/// that were split together.
const TSql Trocados{
    "select a.recno,a.id_titulo,coalesce(t.datapagamento,'0000-00-00'),t.datavencimento,0,null,0,1 from sucessor a "
    "join hstcobra t using (id_titulo) union all select a.recno,s.id_titulo,coalesce(s.datapagamento,'0000-00-00'),"
    "s.datavencimento,0,null,0,1 from hstcobra s straight_join sucessor a on a.id_titulo=s.id_origem where ? union all "
    "select a.recno,t.id_titulo,coalesce(t.datapagamento,'0000-00-00'),t.datavencimento,0,null,0,1 from sucessor a "
    "join fatotitulo f on f.numero=concat(a.id_titulo) and f.fato=? join hstcobra t on t.id_titulo=f.id_titulo",
    Restante, LetraDe(TFato::Dividido)};

/// How an instalment is stored, and how its titles have it now. The whole Borderô may be read, so it goes by position.
enum {
    Recno,
    OcorrenciaGravada,
    PagamentoGravado,
    VencimentoGravado,
    ValorGravado,
    EmAbertoGravado,
    PagoEmParteGravado,
    Pagamento,
    Vencimento,
    SoPerdidos,
    Valor,
    Trocada,
    EmAberto,
    Recebido
};
const TSql Situacao =
    "b.recno,ocorrencia,datapagamento,datavencimento,valorparcela,emaberto,pagoemparte,"
    "if(min(pagamento)=0,'0000-00-00',max(pagamento)),min(if(pagamento=0 and not perdido,vencimento,null)),"
    "min(if(pagamento=0,perdido,null)),"
    // A remainder is owed of the same instalment.
    "max(if(p.id_titulo=b.id_titulo,valor,null)),min(pagamento)<>0 and max(trocado),"
    "sum(if(pagamento=0 and not perdido,valor,0)),sum(recebido)";

/// What `AtualizaBordero` has to write for the instalment; nothing if it is stored as its titles have it.
std::optional<TSql> Mudanca(const TLinha& parcela) {
    const bool trocada = parcela[Trocada].Inteiro() != 0;
    const TData pagamento = trocada ? TData() : TData::DeIso(parcela[Pagamento].Texto().toStdString());
    const QString& ocorrencia = trocada                         ? Bordero::Renegociado
                                : !pagamento.Vazia()            ? Bordero::Liquidado
                                : parcela[SoPerdidos].Inteiro() ? Bordero::Perdido
                                                                : Bordero::Pendente;
    const TData vencia = parcela[VencimentoGravado].Data(), emAberto = parcela[Vencimento].Data();
    const TData vence = emAberto.Vazia() ? vencia : emAberto;
    const TMoeda valia = parcela[ValorGravado].Moeda(), valor = parcela[Valor].Moeda().Arredondada();
    // Whoever left it blank in a row of their own has it so.
    const TMoeda vale = valia > 0 && valor > 0 ? valor : valia;
    // Both unrounded, or those split together would not add up to their parts.
    const TMoeda devido = parcela[EmAberto].Moeda();
    const TMoeda pago = ocorrencia == Bordero::Liquidado ? TMoeda() : parcela[Recebido].Moeda();
    if (parcela[OcorrenciaGravada].Texto() == ocorrencia && parcela[PagamentoGravado].Data() == pagamento &&
        vence == vencia && vale == valia && parcela[EmAbertoGravado].Moeda() == devido &&
        parcela[PagoEmParteGravado].Moeda() == pago)
        return {};
    return TSql{"(?,?,?,?,?,?,?)", parcela[Recno], ocorrencia, pagamento, vence, vale, devido, pago};
}

}  // namespace

QString ClienteDoBordero(const QString& fantasia, const QString& nome) {
    const QString razao = nome.trimmed();
    return razao.isEmpty() || Iguais(razao, fantasia) ? fantasia : (fantasia + '/' + razao).left(Largura);
}

void AcompanhaNomesNoBordero(const TSql& quais) {
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"}) {
        GravaSql({"update bordero b join ? t using (id_titulo) join cliente on ? set b.cliente=? where ?",
                  Identificador(tabela), SeuCliente("t"), NomeNoBordero, quais});
    }
}

void AcompanhaParcelas(const TTransacaoDeTitulos&, const TSql& identidades) {
    // A commission bears the document of its title, too, and an agreement of another installation may have that number.
    GravaSql(
        {"update bordero b join recpag t using (empresa,documento) set b.id_titulo=t.id_titulo where t.id_titulo in "
         "(?) and t.tipo in (?) and documento<>'' and "
         "substring_index(b.cliente,'/',1)=substring_index(t.cliente,'/',1) "
         "and exists (select 1 from fatotitulo f where f.id_titulo=b.id_titulo and fato=?)",
         identidades, CodigosDaFamilia(TFamiliaTitulo::Receber), LetraDe(TFato::Exclusao)});
    AcompanhaNomesNoBordero({"t.id_titulo in (?)", identidades});
}

void AtualizaBordero(const TSql& condicao) {
    VinculaTitulos();
    TTransacao transacao(TcDb->Rede);
    // Worked out once: the statement below names them several times, and the server would plan all of it as often.
    const TTabelaTemporaria sucessores(
        "sucessor",
        {"(key (id_titulo)) engine=MyISAM with recursive sucessor (recno,id_titulo,quota) as (?) select * from "
         "sucessor",
         Sucessores(condicao)});
    const TResultado linhas =
        LeSql({"select ? from bordero b join (? union all ? union all ?) p using (recno) group by b.recno", Situacao,
               PagamentosEm("recpag"), PagamentosEm("hstconta"), Trocados});

    std::vector<qint64> excluidas =
        LeSql({"select recno from bordero where ? and id_titulo in (select id_titulo from fatotitulo where fato=?)",
               TSql{"ocorrencia in (?,?)", Bordero::Pendente, Bordero::Perdido}.E(condicao), LetraDe(TFato::Exclusao)})
            .Inteiros();
    const std::vector<qint64> recnos = linhas.Inteiros();
    const std::unordered_set<qint64> comTitulo(recnos.begin(), recnos.end());
    std::erase_if(excluidas, [&](qint64 recno) { return comTitulo.contains(recno); });

    std::vector<TSql> mudancas;
    for (const TLinha& parcela : linhas)
        if (const auto mudanca = Mudanca(parcela)) mudancas.push_back(*mudanca);
    if (mudancas.empty() && excluidas.empty()) return;
    GravaSql({"update bordero set ocorrencia=?,emaberto=null where recno in (?)", Bordero::Excluido, excluidas});
    if (!mudancas.empty()) {
        GravaSql(
            {"update bordero b join (with agora (recno,situacao,pagamento,vencimento,valor,devido,pago) as (values ?) "
             "select * from agora) a using (recno) set ocorrencia=situacao,datapagamento=pagamento,"
             "datavencimento=vencimento,valorparcela=if(valorparcela>0,valor,valorparcela),emaberto=nullif(devido,0),"
             "pagoemparte=nullif(pago,0)",
             mudancas});
    }
    transacao.Confirma();
}

qint64 TituloDaParcela(qint64 identidade) {
    return LeSql({"with recursive sucessor (recno,id_titulo,quota) as (?) select t.recno from sucessor join recpag t "
                  "using (id_titulo) order by t.tipo in (?) desc,id_titulo=? desc,t.datavencimento limit 1",
                  Sucessores({"id_titulo=?", identidade}), CodigosDoTipo(TTipoTitulo::Receber), identidade})
        .Valor()
        .Inteiro();
}

std::vector<qint64> TitulosDasParcelas(const TSql& condicao) {
    return LeSql({"with recursive sucessor (recno,id_titulo,quota) as (?) select distinct t.recno from sucessor join "
                  "recpag t using (id_titulo)",
                  Sucessores(condicao)})
        .Inteiros();
}

}  // namespace torvic
