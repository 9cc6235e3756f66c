/*
 * Shows the measured times and the ranking as lists and charts. The pages receive finished results
 * through their `Exibe`; only the list of one person's activities is queried here, as the
 * selection moves. In the time page, the people's list drives the activities' list, and that one
 * opens the organizer. Both pages keep their rows in memory datasets, which each `Exibe` fills
 * again.
 */
#include "activities/estatistica/paginas.h"

#include "activities/dados/atividade.h"
#include "core/conversao/datas.h"
#include "core/navegacao.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

TGrade* Lista(const char* nome, TDataset& dados, std::vector<TColunaGrade> colunas) {
    auto* grade = new TGrade(dados, std::move(colunas));
    grade->setObjectName(nome);
    grade->SomenteLeitura = true;
    return grade;
}

/// Of rows that have a `duracao`, which it shows as `tempo`.
TGrade* ListaDeTempos(const char* nome, TDataset& dados, std::vector<TColunaGrade> colunas) {
    // `tempo` is computed from `duracao` for display, so the seconds stay in the dataset as a
    // number.
    dados.Calcula("tempo", TTipoValor::Texto,
                  [](const TRegistro& linha) { return DuracaoTexto(linha["duracao"].Inteiro()); });
    return Lista(nome, dados, std::move(colunas));
}

}  // namespace

// Reads just `nome` and `qtde`, so a result with those two columns will do. Labels and values are
// added together and must stay the same length, as they match by position.
TDadosGrafico GraficoDaMedida(TTipoGrafico tipo, const QString& titulo, const TResultado& medida) {
    TDadosGrafico grafico{.Tipo = tipo, .Titulo = titulo, .Series = {{}}};
    for (const TLinha& linha : medida) {
        grafico.Rotulos << linha["nome"].Texto();
        grafico.Series.front().Valores.push_back(linha["qtde"].Real());
    }
    return grafico;
}

QString DatasDoPeriodo(const TPeriodoMedido& periodo) {
    return Texto(periodo.Inicio.Data) + " até " + Texto(periodo.Fim.Data);
}

// Starts with the invitation visible and the results hidden; the first `Exibe` swaps them for
// good. The handlers are connected last, once the lists they act on exist.
TPaginaTempoMedio::TPaginaTempoMedio()
    : media_(Faixa("Média da Empresa")), convite_(Nota("Informe o período e clique em Siga.")) {
    const QString momento = "dd/mm/yy hh:mm";
    TGrade* empresas =
        ListaDeTempos("DbgEmpresa", mediaEmpresa_,
                      {{"nome", "Empresa"}, {"aberto", "Aberto"}, {"qtde", "Qtde"}, {"tempo", "Duração"}});
    TGrade* pessoas =
        ListaDeTempos("DbgResponsavel", mediaAtendimento_,
                      {{"nome", "Responsável"}, {"aberto", "Aberto"}, {"qtde", "Quantidade"}, {"tempo", "Duração"}});
    TGrade* atividades = ListaDeTempos("DbgAtendimento", atendimentos_,
                                       {{"numero", "Número"},
                                        {"cliente", "Cliente"},
                                        {"aberto", "Aberto"},
                                        {"tempo", "Tempo"},
                                        {"responsavel", "Responsável"},
                                        {"inicio", "Abertura", 0, momento},
                                        {"retornocliente", "Fechamento", 0, momento}});
    TempoMedio->setObjectName("TempoMedio");
    resultado_ =
        Divisao(Qt::Vertical,
                {Colunas(2, {TempoMedio, Coluna({media_, empresas})}),
                 Colunas(2, {graficoResponsavel_, Coluna({Faixa("Total por Responsável"), pessoas})}), atividades});
    // The sizes act as proportions of the available height, 34, 36 and 30 percent, not as pixels.
    resultado_->setSizes({3400, 3600, 3000});
    resultado_->hide();
    convite_->setAlignment(Qt::AlignCenter);
    Encaixa(this, Coluna({{resultado_, 1}, {convite_, 1}}));

    mediaAtendimento_.DepoisDeMover += [this] { MediaAtendimentoAfterScroll(); };
    AoDuploClique(atividades, [this] { DbgAtendimentoDblClick(); });
    AoTeclar(atividades, Qt::Key_Return, [this] { DbgAtendimentoDblClick(); });
}

void TPaginaTempoMedio::Exibe(const TPeriodoMedido& periodo, const TResultado& porEmpresa,
                              const TResultado& porResponsavel) {
    // Stored before the people's list is opened, because `MediaAtendimentoAfterScroll` reads it to
    // fetch the activities.
    periodo_ = periodo;
    convite_->hide();
    resultado_->show();
    const QString media = DuracaoTexto(MediaGeral(porEmpresa));
    media_->setText("Média da Empresa = " + media);
    TempoMedio->Mostra(GraficoDaMedida(
        TTipoGrafico::Pizza, "Tempo Médio de " + DatasDoPeriodo(periodo) + " Média Geral = " + media, porEmpresa));
    graficoResponsavel_->Mostra(GraficoDaMedida(TTipoGrafico::Pizza, {}, porResponsavel));
    mediaEmpresa_.AbreEmMemoria(porEmpresa);
    // Closed before the people's list opens. With no people, the handler returns early and the
    // activities of the previous period would remain on screen; closed afterwards, it would
    // discard what a move during the opening had loaded.
    atendimentos_.Fecha();
    mediaAtendimento_.AbreEmMemoria(porResponsavel);
}

// Queries the server at each move, hence the wait cursor, which lasts until the method returns.
// `periodo_` still holds the `Agora` of the measurement, so open activities are timed to the same
// moment as in the averages.
void TPaginaTempoMedio::MediaAtendimentoAfterScroll() {
    if (mediaAtendimento_.Vazio()) return;
    const TCursorEspera espera;
    atendimentos_.AbreEmMemoria(TemposDe(periodo_, mediaAtendimento_["nome"].Texto()));
}

// Serves both the double click and the Return key, which can also come while the list is empty.
void TPaginaTempoMedio::DbgAtendimentoDblClick() {
    if (atendimentos_.Vazio()) return;
    // It may have been archived since it was measured.
    const QString numero = atendimentos_["numero"].Texto();
    Navegacao.AbreOrganizador({.Numero = numero, .Concluidas = Existe("concluid", "numero", numero)});
}

TPaginaRanking::TPaginaRanking() {
    const std::vector<TColunaGrade> colunas{
        {"posicao", "Posição"},     {"apelido", "Responsável"},
        {"criacao", "Criação"},     {"naociente", "Não Ciente"},
        {"pendente", "Pendente"},   {"concluido", "Concluído"},
        {"pontuacao", "Pontuação"}, {"mediageral", "Média Concluído", 0, "#,##0.00"}};
    // The dataset fields come from the grid columns, so the two cannot differ. `apelido` is text,
    // a column without a format is an integer and one with a format is real: `posicao` becomes
    // `Inteiro` and `mediageral` becomes `Real`. A new text column needs its own case here.
    for (const TColunaGrade& coluna : colunas) {
        using enum TTipoValor;
        ranking_.Acrescenta(coluna.Campo, coluna.Campo == "apelido"  ? Texto
                                          : coluna.Formato.isEmpty() ? Inteiro
                                                                     : Real);
    }
    TGrade* grade = Lista("DbgRanking", ranking_, colunas);
    // Marks the row of the current user.
    grade->AoPintar = [](const TRegistro& linha, const TCampo&, TCelula& celula) {
        if (EhOUsuario(linha["apelido"].Texto())) celula.Fundo = Cores::Marcada;
    };
    grafico_->setObjectName("Ranking");
    Encaixa(this, Divisao(Qt::Vertical, {grade, grafico_}));
    // An empty ranking opens the dataset and draws the chart under its plain title, so the page is
    // complete before the first measurement.
    Exibe({}, {});
}

// Expects the people already sorted, as `Ranking` returns them: the position is taken from the
// number of rows, so people with equal points still get different positions.
void TPaginaRanking::Exibe(const TPeriodoMedido& periodo, const std::vector<TPosicaoNoRanking>& ranking) {
    TDadosGrafico grafico{.Titulo = "Médias e Ranking", .Series = {{}}};
    double soma = 0;
    ranking_.AbreEmMemoria();
    for (const TPosicaoNoRanking& pessoa : ranking) {
        ranking_.Inclui();
        ranking_["posicao"] = ranking_.Total();
        ranking_["apelido"] = pessoa.Apelido;
        ranking_["criacao"] = pessoa.Criacao;
        ranking_["naociente"] = pessoa.NaoCiente;
        ranking_["pendente"] = pessoa.Pendente;
        ranking_["concluido"] = pessoa.Concluido;
        ranking_["pontuacao"] = pessoa.Pontuacao;
        ranking_["mediageral"] = pessoa.MediaGeral;
        ranking_.Grava();
        grafico.Rotulos << pessoa.Apelido;
        grafico.Series.front().Valores.push_back(pessoa.MediaGeral);
        soma += pessoa.MediaGeral;
    }
    // Without rows the plain title stays and the division by `Total()` is not reached. The figure
    // is the mean of the people's daily averages: 3.0 and 2.0 give 2.5.
    if (ranking_.Primeiro()) {
        grafico.Titulo = "Ranking Melhor Técnico de " + DatasDoPeriodo(periodo) +
                         " Média Geral = " + FormataReal("#,##0.00", soma / ranking_.Total());
    }
    // The chart data is moved away here, so `grafico` must not be read after this.
    grafico_->Mostra(std::move(grafico));
}

}  // namespace torvic
