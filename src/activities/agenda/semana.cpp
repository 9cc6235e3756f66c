/*
 * Builds the SQL conditions of the agenda and lays out its week in rows. Conditions are joined
 * piece by piece, and a blank criterion yields an empty piece that restricts nothing. MontaSemana
 * reads the visits of seven days, groups them by person, then places each in the cell of its day
 * on a row of its time. People without visits get a blank row when no filter is set.
 */
#include "activities/agenda/semana.h"

#include <map>

#include "activities/agenda/termos.h"
#include "activities/dados/atividade.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/listas.h"
#include "db/acesso/comandos.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TSql NoRamo(TSql condicao) {
    // In a medical clinic the lists are limited to doctors.
    return ClinicaMedica() ? condicao.E("tipo='medico'") : condicao;
}

QStringList DoPessoal(const QString& coluna, TSql condicao) {
    return ValoresDaColuna(
        {.Tabela = "vendedor", .Campo = coluna, .Condicao = NoRamo(condicao.E({"?<>''", Identificador(coluna)}))});
}

// Blank text gives an empty condition, so callers can chain criteria without testing them.
TSql Comeca(const TSql& expressao, const QString& texto) {
    return texto.trimmed().isEmpty() ? TSql() : NomeComo(expressao, ComecaCom(texto.trimmed()));
}

TSql Igual(const QString& coluna, const QString& texto) {
    return texto.isEmpty() ? TSql() : TSql{"?=?", Identificador(coluna), texto};
}

}  // namespace

TSql CondicaoDeAgendavel() {
    // A null or blank setting counts as shown; just an explicit 'N' hides a person.
    return {"coalesce(exibiragendavisita,'')<>'N' and ?", SemData("demissao")};
}

QStringList FuncionariosDaAgenda() {
    return DoPessoal("nome", CondicaoDeAgendavel());
}

QStringList SetoresDaAgenda() {
    return DoPessoal("setor", SemData("demissao"));
}

TData SegundaDaSemana(TData dia) {
    // Monday has number 2: a day numbered 4 goes back two days, and one numbered 1 goes forward
    // one.
    return dia - (dia.DiaDaSemana() - 2);
}

TSql TPeriodoDeVisitas::Condicao(const QString& coluna) const {
    TSql condicao;
    if (!Inicio.Vazia()) condicao.E({"?>=?", Identificador(coluna), Inicio});
    // The end is typed to the minute, and that whole minute counts: 18:00 becomes "before 18:01",
    // which takes in 18:00:45. ComData keeps out rows that have no date.
    if (!Fim.Vazia()) condicao.E({"? and ?<?", ComData(coluna), Identificador(coluna), Fim.MaisSegundos(60)});
    return condicao;
}

TSql TFiltroDeVisitas::Condicao() const {
    TSql condicao = Comeca("vendedor", Vendedor).E(Comeca("fantasia", Cliente));
    // These three are columns of the client, not of the visit, so they are looked up in cliente
    // or, by name, in clipot.
    const TSql doCliente = Comeca("atividade", Atividade).E(Comeca("bairro", Bairro)).E(Comeca("cidade", Cidade));
    if (!doCliente.Vazio()) {
        // Of clients of one name, the visit's own.
        const TSql dele =
            "cliente.fantasia=agenda.fantasia and (cliente.id_cliente<=>agenda.id_cliente or not exists (select 1 from "
            "cliente seu where seu.fantasia=agenda.fantasia and seu.id_cliente=agenda.id_cliente))";
        condicao.E({"exists (select 1 from cliente where ?) or fantasia in (select fantasia from clipot where ?)",
                    TSql(dele).E(doCliente).E(Visiveis("cliente")), TSql(doCliente).E(Visiveis("clipot"))});
    }
    // The end outranks the confirmation: a visit with both dates is 'concluido'. These words have
    // no accents, so the chosen text goes through ParaBusca before being compared.
    const TSql situacao{"if(?,'concluido',if(?,'confirmado','marcado'))", ComData("datafim"),
                        ComData("datahoraconfirmado")};
    if (SemVendedor) condicao.E("coalesce(vendedor,'')=''");
    return condicao.E(Comeca(situacao, ParaBusca(Situacao)))
        .E(Agendado.Condicao("datainicio"))
        .E(Visitado.Condicao("datafim"));
}

std::vector<TLinhaDaSemana> MontaSemana(const TPedidoDeSemana& pedido) {
    // The upper bound is excluded: midnight of the next Monday belongs to the next week.
    TSql condicao{"datainicio>=? and datainicio<?", pedido.Segunda, pedido.Segunda + DiasDaSemana};
    condicao.E(Igual("vendedor", pedido.Vendedor)).E(pedido.Filtro);

    std::map<QString, std::vector<TLinhaDaSemana>> porPessoa;
    for (const TLinha& visita : LeSql({"select recno,vendedor,fantasia,datainicio,datahoraconfirmado,datafim "
                                       "from agenda where ? order by datainicio,recno",
                                       condicao})) {
        const QString vendedor = visita["vendedor"].Texto();
        const TDataHora inicio = visita["datainicio"].DataHora();
        std::vector<TLinhaDaSemana>& suas = porPessoa[ChaveDoNome(vendedor)];
        // Counts from 0 for the Monday; the bounds of the query keep it within the week.
        const int dia = inicio.Data - pedido.Segunda;
        // A second visit at the same moment, such as one that another branch booked, must not hide the first.
        auto linha = std::ranges::find_if(suas, [&](const TLinhaDaSemana& sua) {
            return sua.Inicio.Hora == inicio.Hora && sua.Dias.at(dia).Recno == 0;
        });
        // One person's visits on Tuesday and Thursday at 9:00 share a row; two on Tuesday at 9:00
        // take two.
        if (linha == suas.end()) linha = suas.insert(linha, {vendedor, inicio});
        linha->Dias.at(dia) = {.Recno = visita["recno"].Inteiro(),
                               .Cliente = visita["fantasia"].Texto(),
                               .Confirmada = !visita["datahoraconfirmado"].DataHora().Vazia(),
                               .Concluida = !visita["datafim"].DataHora().Vazia()};
    }

    // Under a filter a blank row would suggest a match. Without one, try_emplace adds people who
    // have no visits and leaves the others' rows untouched.
    if (pedido.Filtro.Vazio()) {
        const TSql pessoas = CondicaoDeAgendavel().E(Igual("nome", pedido.Vendedor)).E(Igual("setor", pedido.Setor));
        for (const QString& nome : DoPessoal("nome", pessoas))
            porPessoa.try_emplace(ChaveDoNome(nome), std::vector<TLinhaDaSemana>{{nome}});
    }

    std::vector<TLinhaDaSemana> linhas;
    for (auto& [pessoa, suas] : porPessoa) std::ranges::move(suas, std::back_inserter(linhas));
    return linhas;
}

}  // namespace torvic
