/*
 * Builds the queries behind the statistics and ranks people from their results. The counts go
 * through `Conta`, which adds up one or more tables by name, and the times go through `Duracoes`,
 * whose rows `TempoMedio` groups and `TemposDe` lists. `Ranking` runs no query: it joins measures
 * already read, by name.
 */
#include "activities/estatistica/medidas.h"

#include "activities/dados/atividade.h"
#include "db/acesso/comandos.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TSql NoPeriodo(const QString& coluna, const TPeriodoMedido& periodo) {
    // A missing end becomes a condition that matches no row, so the measure comes back empty
    // instead of covering all dates.
    if (periodo.Inicio.Vazia() || periodo.Fim.Vazia()) return "false";
    return {"? between ? and ?", Identificador(coluna), periodo.Inicio, periodo.Fim};
}

// Null and blank names fall into one group. `union all` is needed because equal partial rows must
// both survive: ANA with 3 in each of two tables totals 6, where `union` would leave 3.
TResultado Conta(const QStringList& tabelas, const QString& coluna, const TSql& condicao) {
    std::vector<TSql> parciais;
    for (const QString& tabela : tabelas) {
        parciais.push_back({"select coalesce(?,'') nome,count(*) qtde from ? where ? group by 1", Identificador(coluna),
                            Identificador(tabela), condicao});
    }
    return LeSql({"select nome,sum(qtde) qtde from (?) parciais group by nome order by 2 desc,nome",
                  TSql::Junta(parciais, " union all ")});
}

TResultado ContaAbertas(const TPeriodoMedido& periodo, const QString& coluna, const TSql& condicao) {
    return Conta({"concluid", "atendcli"}, coluna, NoPeriodo("inicio", periodo).E(condicao));
}

/// One row for each activity that enters the average time.
TSql Duracoes(const TPeriodoMedido& periodo, const TSql& condicao = {}) {
    // An activity without a return runs until `Agora`. The limit is strict: exactly 120 seconds is
    // left out and 121 enters. `aberto` is 1 just for an active row without a return, so an
    // archived one without a return is still timed to `Agora` but counts 0.
    const TSql semRetorno = SemData("retornocliente");
    const TSql fim{"if(?,cast(? as datetime),retornocliente)", semRetorno, periodo.Agora};
    const TSql duracao{"timestampdiff(second,inicio,?)", fim};
    const auto de = [&](const TVisaoAtividades& visao, TSql quais) {
        quais.E({"resumoproblema<>'Informativo' and empresa not in ('','0') and ?>120", duracao}).E(condicao);
        return TSql{
            "select numero,cliente,empresa,responsavel,inicio,? retornocliente,? duracao,"
            "(? and ?) aberto from ? atividade where ?",
            fim,
            duracao,
            visao.Concluidas ? 0 : 1,
            semRetorno,
            visao.Atividades(),
            quais};
    };
    // The period and the test on the responsible bind the archived activities alone; the active
    // ones enter whatever their opening date.
    return de(AtividadesConcluidas, NoPeriodo("inicio", periodo).E("responsavel not like 'QUILAR%'")) + " union all " +
           de(AtividadesAtivas, {});
}

}  // namespace

TResultado NaoCiente() {
    return Conta({"andamat"}, "atendente", SemData("ciente"));
}

TResultado NaoVisto() {
    return Conta({"andamat"}, "atendente", SemData("lido"));
}

TResultado Pendente() {
    // Counts every row of `atendcli`, with or without an end date.
    return Conta({"atendcli"}, "responsavel", "true");
}

// Three of a kind worth 2 points and one of a kind worth 5 give 9*2 + 1*5 = 23 points for a count
// of 4. A kind without a row in `icatividade` adds to the count and scores 0.
TResultado Conclusao(const TPeriodoMedido& periodo) {
    return LeSql(
        {"select nome,sum(vezes) qtde,sum(vezes*vezes*coalesce((select max(pontuacao) from icatividade "
         "where nomeatividade=resumoproblema),0)) pontuacao "
         "from (select coalesce(responsavel,'') nome,resumoproblema,count(*) vezes from concluid where ? group by 1,2) "
         "tipos where nome not like 'QUILAR%' group by nome order by qtde desc,nome",
         NoPeriodo("retornocliente", periodo)});
}

TResultado Criacao(const TPeriodoMedido& periodo) {
    return ContaAbertas(periodo, "atendente", "atendente not like 'QUILAR%'");
}

TResultado GerarAtividade(const TPeriodoMedido& periodo) {
    return ContaAbertas(periodo, "resumoproblema", "responsavel not like 'QUILAR%'");
}

TResultado GerarAtividadeQuilar(const TPeriodoMedido& periodo) {
    return ContaAbertas(periodo, "resumoproblema", "responsavel like 'QUILAR%'");
}

qint64 SomaDaColuna(const TResultado& medida, const QString& coluna) {
    qint64 soma = 0;
    for (const TLinha& linha : medida) soma += linha[coluna].Inteiro();
    return soma;
}

TResultado TempoMedio(const TPeriodoMedido& periodo, const QString& grupo) {
    return LeSql(
        {"select coalesce(?,'') nome,count(*) qtde,sum(aberto) aberto,sum(duracao) div count(*) duracao,"
         "sum(duracao) soma from (?) duracoes group by 1 order by 4 desc,1",
         Identificador(grupo), Duracoes(periodo)});
}

// Divides all the seconds by all the activities, so large groups weigh more: 3 activities with 300
// seconds and 1 with 500 give 800 / 4 = 200, not the 300 that averaging the averages would give.
qint64 MediaGeral(const TResultado& tempos) {
    return tempos.Vazio() ? 0 : SomaDaColuna(tempos, "soma") / SomaDaColuna(tempos);
}

// `coalesce` lets the blank name that `TempoMedio` gives to a null responsible find its rows here.
// The final `order by` sorts the whole union, not just its second half.
TResultado TemposDe(const TPeriodoMedido& periodo, const QString& responsavel) {
    const TSql condicao{"coalesce(responsavel,'')=? and ?", responsavel, CondicaoDePrivacidade("atividade")};
    return LeSql(Duracoes(periodo, condicao) + " order by duracao desc,numero");
}

std::vector<TPosicaoNoRanking> Ranking(const TMedidasDoRanking& medidas, const TPeriodoMedido& periodo) {
    // A period within one day has a difference of 0, raised to 1 because the points are divided by
    // it.
    const int dias = std::max(periodo.Fim.Data - periodo.Inicio.Data, 1);
    std::vector<TPosicaoNoRanking> ranking;
    for (const TLinha& pessoa : medidas.Concluido) {
        const QString apelido = pessoa["nome"].Texto();
        const qint64 pontos = pessoa["pontuacao"].Inteiro();
        if (apelido.isEmpty() || pontos == 0) continue;
        // Names are compared by `ChaveDoNome`, computed once for the person and again for each
        // row. The first match counts, and somebody absent from a measure gets 0.
        const auto em = [chave = ChaveDoNome(apelido)](const TResultado& medida) -> qint64 {
            for (const TLinha& linha : medida) {
                if (ChaveDoNome(linha["nome"].Texto()) == chave) return linha["qtde"].Inteiro();
            }
            return 0;
        };
        ranking.push_back({apelido, em(medidas.Criacao), em(medidas.NaoCiente), em(medidas.Pendente),
                           pessoa["qtde"].Inteiro(), pontos, static_cast<double>(pontos) / dias});
    }
    // A stable sort keeps people with equal points in the order of `Concluido`, which `Conclusao`
    // gives by count and then by name.
    std::ranges::stable_sort(ranking, std::greater(), &TPosicaoNoRanking::Pontuacao);
    return ranking;
}

}  // namespace torvic
