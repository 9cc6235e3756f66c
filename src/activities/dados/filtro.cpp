/*
 * Turns the filter window's fields into the SQL condition of an activity list, together with the
 * texts that describe it. The constructor collects the criteria on the activity's columns first
 * and those on its follow-ups second, so the texts come in that order. Selecao then combines the
 * criteria with the rows to be kept and the privacy condition. Rows kept through Mantem are looked
 * up by `recno` and stay listed even when they stop matching.
 */
#include "activities/dados/filtro.h"

#include "core/conversao/numeros.h"
#include "core/estado/variaveis.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What one follow-up situation means to the filter: the condition on the follow-up, aliased `f`,
// and the words that tell it.
struct TRegraDaSituacao {
    TSql Condicao;
    /// The summary with a person, and the summary and description without one; with no summary it needs a person.
    QString ComPessoa, Resumo, Descricao;
    // Whether the situation can be asked of a person's follow-ups among the concluded activities;
    // otherwise the person is ignored there.
    bool NasConcluidas = false;
    // Whether the limits on the alert date apply to this situation.
    bool ComAlerta = true;
};

TRegraDaSituacao RegraDe(TSituacaoAndamento situacao, const QString& tabela) {
    switch (situacao) {
        using enum TSituacaoAndamento;
        // Has no summary of its own, so it filters nothing until a person is given. The activity's
        // own "Não Concluído" is a separate field.
        case NaoConcluido: return {SemData("f.fim"), "Acompanhamento não concluído"};
        case NaoVisto: return {SemData("f.lido"), "Acompanhamento não visto", "Não visto", "Não Visto"};
        case NaoCiente: return {SemData("f.ciente"), "Acompanhamento não ciente", "Não Ciente", "Não Ciente"};
        case Concluido: return {ComData("f.fim"), "Acompanhamento concluído", "Concluído", "Concluído", true};
        case PendenteConclusao:
            return {ComData(tabela + ".retornocliente").E(ComData("f.lido")).E(SemData("f.fim")),
                    "Acompanhamento Pendente Concluir",
                    "Pendente Concluir",
                    {},
                    true,
                    false};
        case Qualquer: break;
    }
    // Even a supervisor who looks at somebody's list sees only the private activities in which they take part.
    const TSql atividade = Identificador(tabela);
    // `coalesce` lets a null `privado` count as not private; a bare comparison would give null and
    // hide the activity.
    return {{"coalesce(?.privado,'')<>'T' or ? in (?.atendente,?.responsavel,f.atendente)", atividade,
             Variaveis.UsuarioAtivo, atividade, atividade},
            "Responsável ",
            {},
            {},
            true,
            false};
}

}  // namespace

TListaDeAtividades::TListaDeAtividades(const TFiltroDeAtividades& filtro, const TVisaoAtividades& visao)
    : visao_(visao), limite_(filtro.Exibir50 ? 50 : 0), porPessoa_(!filtro.Acompanhamento.trimmed().isEmpty()) {
    FiltraCampos(filtro);
    FiltraAndamentos(filtro);
}

TSelecao TListaDeAtividades::Selecao(const TSql& colunas) const {
    TSql condicao = criterios_;
    // The kept rows are added just when there are criteria. With none, the list already takes
    // everything, and `recno in (...)` alone would narrow it to the kept ones.
    if (!condicao.Vazio() && !mantidas_.empty()) condicao.Ou({"recno in (?)", mantidas_});
    return {.Tabela = visao_.TabelaAtividade,
            .Colunas = colunas,
            .Condicao = condicao.E(CondicaoDePrivacidade(visao_.TabelaAtividade)),
            .Ordem = "inicio desc,recno desc",
            .Limite = limite_};
}

void TListaDeAtividades::Mantem(qint64 recno) {
    // Keeping a row is for active lists without a person; in the others it would show an activity
    // outside the chosen person's or the concluded ones.
    if (!visao_.Concluidas && !porPessoa_) Acrescenta(recno);
}

// Callers pass an empty `condicao` to add words for a criterion whose SQL they add themselves.
void TListaDeAtividades::Soma(const TSql& condicao, const QString& resumo, const QString& descricao) {
    criterios_.E(condicao);
    ResumoFiltro += "[" + resumo + "]";
    if (!descricao.isEmpty()) DescricaoFiltro += " (" + descricao + ")";
}

void TListaDeAtividades::FiltraCampos(const TFiltroDeAtividades& filtro) {
    // A blank value adds neither condition nor text. Cliente "ANA" adds "[Cliente = ANA]" to the
    // summary and " (Cliente=ANA)" to the description.
    const auto campo = [this](const QString& rotulo, const QString& valor, const TSql& condicao,
                              const QString& sinal = "=") {
        if (!valor.trimmed().isEmpty()) Soma(condicao, rotulo + " " + sinal + " " + valor, rotulo + sinal + valor);
    };
    const auto texto = [&](const QString& rotulo, const QString& valor, const char* coluna) {
        campo(rotulo, valor, NomeComo(Identificador(coluna), ComecaCom(valor)));
    };
    const auto periodo = [&](const QString& rotulo, TData inicio, TData fim, const char* coluna) {
        campo(rotulo, Texto(inicio), {"?>=?", Identificador(coluna), inicio}, ">=");
        // The last day counts in full: up to 15/03 becomes `<` 16/03, so 15/03 at 18:00 is in.
        // `<=` with the bare date would stop at midnight.
        campo(rotulo, Texto(fim), ComData(coluna).E({"?<?", Identificador(coluna), fim + 1}), "<=");
    };
    texto("Cliente", filtro.Cliente, "cliente");
    texto("Contato", filtro.Contato, "contato");
    texto("Documento", filtro.Documento, "objeto");
    texto("Prioridade", filtro.Prioridade, "prioridade");
    // A whole number is compared exactly; anything else is searched for as a part, so "123" finds
    // "AT-00000123/26".
    campo("Número", filtro.Numero,
          EhNumeroDeAtividade(filtro.Numero) ? TSql{"numero=?", filtro.Numero}
                                             : TSql{"numero like ?", Contem(filtro.Numero)});
    texto("Criador", filtro.Criador, "atendente");
    if (!filtro.Avisos.trimmed().isEmpty()) {
        // A null counter is taken as 0, so asking for at least 0 leaves nobody out.
        Soma({"coalesce(cobradoquilar,0)>=?", TextoParaReal(filtro.Avisos)}, "Avisos >= " + filtro.Avisos,
             "Avisos=" + filtro.Avisos);
    }
    texto("Responsável", filtro.Responsavel, "responsavel");
    texto("Atividade", filtro.Atividade, "resumoproblema");
    texto("Assunto", filtro.Assunto, "assunto");
    periodo("Abertura", filtro.InicioAbertura, filtro.FimAbertura, "inicio");
    periodo("Conclusão", filtro.InicioConclusao, filtro.FimConclusao, "fim");
    periodo("Prazo", filtro.InicioPrazo, filtro.FimPrazo, "prazoconclusao");
    texto("Setor", filtro.Setor, "setor");
    texto("Empresa", filtro.Empresa, "empresa");
    // As of each reading, since the list may stay open for days.
    if (filtro.Atraso) Soma(ComData("prazoconclusao").E("prazoconclusao<now()"), "Atrasado", "Atrasado");
    if (filtro.NaoConcluido) Soma(SemData("fim"), "Não Concluído", "Não Concluído");
}

void TListaDeAtividades::FiltraAndamentos(const TFiltroDeAtividades& filtro) {
    const TRegraDaSituacao regra = RegraDe(filtro.Situacao, visao_.TabelaAtividade);
    // Wraps a condition on `f` in an `exists`, so an activity appears once however many of its
    // follow-ups match.
    const auto algum = [this](const TSql& condicao) {
        return TSql{"exists (select 1 from ? f where f.numero=?.numero and (?))", visao_.Andamentos(),
                    visao_.Atividades(), condicao};
    };
    if (!porPessoa_) {
        // Without a person, the situation filters active lists alone, and only if it has a
        // summary.
        if (!visao_.Concluidas && !regra.Resumo.isEmpty()) Soma(algum(regra.Condicao), regra.Resumo, regra.Descricao);
        return;
    }
    if (visao_.Concluidas && !regra.NasConcluidas) return;

    // Person, situation and alert limits gather in one condition that becomes a single `exists` at
    // the end. They must hold for the same follow-up; separate ones could be met by different
    // people's rows.
    TSql condicao = TSql{"f.atendente=?", filtro.Acompanhamento}.E(regra.Condicao);
    Soma({}, regra.ComPessoa + " = " + filtro.Acompanhamento);
    const auto limita = [&](const TSql& sinal, TDataHora limite) {
        if (!regra.ComAlerta || limite.Vazia()) return;
        // The first mark takes the sign as SQL, which is why `sinal` is a TSql, and the second
        // takes the date as a value: `f.alerta>=?`.
        condicao.E({"f.alerta??", sinal, limite});
        const QString texto = "Alerta" + sinal.Texto() + FormataData("dd/mm/yyyy hh:nn", limite);
        Soma({}, texto, texto);
    };
    limita(">=", filtro.InicioAlerta);
    limita("<=", filtro.FimAlerta);
    criterios_.E(algum(condicao));
}

}  // namespace torvic
