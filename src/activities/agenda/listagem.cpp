/*
 * Builds the printed list of one person's open visits, with either the address or the remarks. A
 * single query finds the visits and, for each, the client or else the prospect of that name. The
 * result is copied into rows in memory, where the telephone is chosen, and a second source holds
 * the person as the group above them. Both sets of columns draw on the same rows.
 */
#include "activities/agenda/listagem.h"

#include "common/clientes/telefones.h"
#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"
#include "platform/sql/condicoes.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

// Each field named here must be among the names given to DadosEmMemoria in ListagemDeVisitas.
std::vector<TColunaListagem> ColunasDe(TListagemDeVisitas tipo) {
    const TColunaListagem data{"Data Visita", "datainicio", 84, "dd/mm/yy hh:mm"};
    const TColunaListagem cliente{.Titulo = "Nome Cliente", .Campo = "fantasia", .Largura = 200, .Cresce = true};
    if (tipo == TListagemDeVisitas::ComEndereco) {
        return {data,
                {.Titulo = "Endereço", .Campo = "endereco", .Largura = 250, .Cresce = true},
                {.Titulo = "Bairro", .Campo = "bairro", .Largura = 100, .Cresce = true},
                cliente,
                {"Telefone", "telefone", 100}};
    }
    return {data,
            {"Atendimento", "vendagerada", 96},
            cliente,
            {"Técnico", "tecnico", 80},
            {.Titulo = "Observação", .Campo = "observacao", .Largura = 260, .Cresce = true}};
}

}  // namespace

TLayout ListagemDeVisitas(TListagemDeVisitas tipo, const QString& vendedor, const TPeriodoDeVisitas& periodo) {
    // An open visit has a start and no end date. The period is added to this condition when the
    // query is put together.
    TSql condicao{"a.vendedor=? and ? and ?", vendedor, SemData("a.datafim"), ComData("a.datainicio")};
    // Several clients may share a name, so the subselect settles on one: first the one with the
    // visit's id, as <=> gives 1 for a match and 0 otherwise, even with nulls, then the lowest
    // recno. With clients 10 and 12 at recnos 5 and 9, a visit for 12 takes recno 9, and one
    // without an id takes 5. The user's restriction stands outside the subselect, so a hidden
    // client is not replaced by a namesake. A prospect is joined just where no client was, and
    // coalesce takes whichever is there.
    const TResultado visitas = LeSql(
        {"select a.datainicio,a.fantasia,a.vendagerada,a.observacao,"
         "concat_ws(', ',coalesce(c.endereco,p.endereco),nullif(coalesce(c.numero,p.numero),''),"
         "nullif(coalesce(c.referencia,p.referencia),'')) endereco,"
         "coalesce(c.bairro,p.bairro) bairro,"
         "coalesce(c.fonecomercial,p.fonecomercial) fonecomercial,"
         "coalesce(c.foneresidencial,p.foneresidencial) foneresidencial,"
         "coalesce(c.celular,p.celular) celular,coalesce(c.whatsapp,p.whatsapp) whatsapp,"
         "(select min(apelido) from vendedor where nome=?) tecnico from agenda a "
         "left join cliente c on c.recno=(select recno from cliente where fantasia=a.fantasia order by "
         "id_cliente<=>a.id_cliente desc,recno limit 1) and ? "
         "left join clipot p on c.recno is null and p.recno=(select min(recno) from clipot where fantasia=a.fantasia) "
         "and ? where ? order by a.datainicio,a.recno",
         vendedor, TSql("true").E(Legiveis("cliente", "c")), TSql("true").E(Legiveis("clipot", "p")),
         condicao.E(periodo.Condicao("a.datainicio"))});

    const auto linhas = DadosEmMemoria(
        {"datainicio", "fantasia", "vendagerada", "observacao", "endereco", "bairro", "telefone", "tecnico"});
    for (const TLinha& visita : visitas) {
        const auto texto = [&](const char* campo) { return visita[campo].Texto(); };
        // The values must follow the order of the names above. TelefonesDe reads the phone columns
        // by name, and value(0) gives an empty text when it finds none.
        linhas->Adiciona({DadoDe(visita["datainicio"]), texto("fantasia"), texto("vendagerada"), texto("observacao"),
                          texto("endereco"), texto("bairro"), TelefonesDe(texto).value(0), texto("tecnico")});
    }

    const auto grupos = DadosEmMemoria({"vendedor"});
    // Without visits there is no group either, so the person's heading does not stand above an
    // empty list.
    if (!visitas.Vazio()) grupos->Adiciona({vendedor});
    // There is one group at most, so `Sub` can return all the rows without looking at it.
    return TGenerico02{.Titulos = {"Clientes Agendados", TimbreDasEmpresas({}).Nome, "Todo o Arquivo"},
                       .Grupos = grupos,
                       .MasterLabel = "Vendedor",
                       .MasterDb = "vendedor",
                       .Sub = [linhas](TDados&) { return linhas; },
                       .Colunas = ColunasDe(tipo)}
        .Layout();
}

}  // namespace torvic
