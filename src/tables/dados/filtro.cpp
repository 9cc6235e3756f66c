/*
 * Turns the answers given in a filter into the condition, order, description and variables of a
 * listing. MontaFiltro goes through the questions in order and adds to the result the condition
 * that CondicaoDe makes for each, by the question's type.
 */
#include "tables/dados/filtro.h"

#include "platform/sql/condicoes.h"
#include "tables/dados/contexto.h"

namespace torvic {
namespace {

TSql CondicaoDeData(const TPerguntaFiltro& pergunta, const QString& texto) {
    const TDataHora momento = TDataHora::DeBrasileiro(texto.toStdString());
    if (momento.Vazia()) return {};
    const TSql coluna = Identificador(pergunta.Alvo);
    TSql condicao;
    if (pergunta.Tipo != TTipoPergunta::Ate) condicao.E({"?>=?", coluna, momento});
    if (pergunta.Tipo == TTipoPergunta::Desde) return condicao;
    // Without a time the whole day counts: up to 10/03 means before 11/03. A question that is
    // neither Desde nor Ate gets both limits, and so means that one day.
    return condicao.E(pergunta.ComHora ? TSql{"?<=?", coluna, momento} : TSql{"?<?", coluna, momento.Data + 1});
}

/// Any of the question's columns may match.
TSql CondicaoDeTexto(const TPerguntaFiltro& pergunta, const QString& texto) {
    TSql condicao;
    for (const QString& nome : pergunta.Alvo.split(',')) {
        const TSql coluna = Identificador(nome);
        if (pergunta.Tipo == TTipoPergunta::Igual) {
            condicao.Ou({"?=?", coluna, texto});
        } else {
            condicao.Ou(NomeComo(coluna, pergunta.Tipo == TTipoPergunta::Prefixo ? ComecaCom(texto) : Contem(texto)));
        }
    }
    return condicao;
}

TSql CondicaoDe(const TPerguntaFiltro& pergunta, const QString& texto) {
    // A question left empty may still restrict the rows, by its Senao.
    if (texto.isEmpty()) return TSql::DeTextoConfiavel(pergunta.Senao);
    if (pergunta.EhData()) return CondicaoDeData(pergunta, texto);
    switch (pergunta.Tipo) {
        case TTipoPergunta::Prefixo:
        case TTipoPergunta::Contem:
        case TTipoPergunta::Igual: return CondicaoDeTexto(pergunta, texto);
        // For the other types Alvo is itself a piece of SQL with "{?}" for the answer. The context
        // has no row, so a column name in braces would throw.
        default: return TContextoTabela{}.Sql(pergunta.Alvo, texto);
    }
}

}  // namespace

TFiltroMontado MontaFiltro(const TFiltroFicha& filtro, const TRespostasFiltro& respostas) {
    TFiltroMontado montado{.Ordem = filtro.Ordem};
    for (const TPerguntaFiltro& pergunta : filtro.Perguntas) {
        // A question gives way entirely, variables included, when the one named in its Exceto was
        // answered.
        if (!respostas.value(pergunta.Exceto).isEmpty()) continue;
        const QString texto = respostas.value(pergunta.Nome);
        const TSql condicao = CondicaoDe(pergunta, texto);
        montado.Condicao.E(condicao);
        montado.Variaveis["Filtro." + pergunta.Nome] = texto;
        if (texto.isEmpty() || condicao.Vazio()) continue;
        // When several answered questions have an order, the last one wins.
        if (!pergunta.Ordem.isEmpty()) montado.Ordem = pergunta.Ordem;
        if (!pergunta.Variavel.isEmpty()) montado.Variaveis["Filtro." + pergunta.Variavel] = pergunta.ValorDaVariavel;
        montado.Descricao += TContextoTabela{}.Texto(pergunta.Descricao, texto);
    }
    // Conditions that come from Senao count here too, so this can be "S" with every field empty.
    montado.Variaveis["Filtro.Ativo"] = montado.Condicao.Vazio() ? "" : "S";
    return montado;
}

}  // namespace torvic
