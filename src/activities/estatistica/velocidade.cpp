/*
 * Builds the statistics window and, when asked, measures one period and fills its four tabs.
 * SigaGraficoClick() turns the two edits into one `TPeriodoMedido`, keeps each measure in a local
 * result, and only then hands the results to the charts and to the two pages. The small functions
 * in front read an edit or turn a result into chart data. The charts live as long as the window
 * and are filled again on each run.
 */
#include "activities/estatistica/velocidade.h"

#include <QRegularExpression>

#include "activities/estatistica/paginas.h"
#include "base/mes.h"
#include "common/dialogs/calendario.h"
#include "core/conversao/textos.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

TEdit* EditDoPeriodo() {
    auto* edit = new TEdit({.Largura = 22, .Mascara = "99/99/9999 99:99:99"});
    AoF3(
        edit, [edit] { AbreCalendario(edit); }, "data");
    return edit;
}

/// No date when blank. The calendar leaves the seconds unfilled.
TDataHora PontaDoPeriodo(TEdit* edit) {
    if (edit->Vazio()) return {};
    // Cuts blanks and colons at the very end only: a time left as `10:20:` becomes `10:20`, and
    // the colon between hour and minute stays. Validation and parsing then work on the same
    // shortened text.
    static const QRegularExpression resto(R"([\s:]+\z)");
    const QString texto = edit->Texto().remove(resto);
    ValidaDataHora(texto, RotuloDe(edit)->text(), edit);
    return TDataHora::DeBrasileiro(texto.toStdString());
}

TGrafico* Grafico(const QString& titulo) {
    auto* grafico = new TGrafico({.Titulo = titulo});
    grafico->setObjectName(titulo);
    return grafico;
}

// The sum of the measure goes into the title: rows of 5 and 7 under "Pendente" give "Pendente =
// 12".
TDadosGrafico ComTotal(TTipoGrafico tipo, const QString& titulo, const TResultado& medida) {
    return GraficoDaMedida(tipo, titulo + " = " + QString::number(SomaDaColuna(medida)), medida);
}

TDadosGrafico PizzaDeAtividades(const QString& titulo, const TResultado& medida) {
    TDadosGrafico pizza = ComTotal(TTipoGrafico::Pizza, titulo, medida);
    for (QString& rotulo : pizza.Rotulos) rotulo = PrimeiraMaiuscula(rotulo);
    return pizza;
}

}  // namespace

TTcVelocidade::TTcVelocidade()
    : TForm(" Statistica de Atividades da Torvic", "TcVelocidade"),
      graficoInicio_(EditDoPeriodo()),
      graficoFim_(EditDoPeriodo()),
      tempoMedio_(new TPaginaTempoMedio),
      ranking_(new TPaginaRanking),
      quilar_(Grafico("Quilar")),
      atividades_(Grafico("Atividades")),
      pendentes_(Grafico("Pendentes")),
      naoCiente_(Grafico("Não Ciente")),
      naoVisto_(Grafico("Não Visto")),
      criacao_(Grafico("Criação")),
      conclusao_(Grafico("Conclusão")) {
    // The server's clock sets the first period, not the workstation's. Opened on the 15th, the
    // window proposes the 1st at 00:00:01 to the 15th at 23:59:59.
    const TDataHora agora = DataHoraServidor();
    graficoInicio_->DefineTexto(Texto(TDataHora{InicioDoMes(agora.Data), {0, 0, 1}}));
    graficoFim_->DefineTexto(Texto(TDataHora{agora.Data, {23, 59, 59}}));
    ContaDiasInteiros(graficoInicio_, graficoFim_, TDias::Passados);
    Barra()->Adiciona(
        "&Siga", "siga", [this] { SigaGraficoClick(); }, "Executar");
    Barra()->ADireita();
    Barra()->Adiciona(
        "Esc", "saida", [this] { close(); }, "Saída (Esc)");
    AoTeclar(graficoFim_, Qt::Key_Return, [this] { SigaGraficoClick(); });
    Monta({Fila({{"Data Hora Começo", graficoInicio_}, {"Data Hora Fim", graficoFim_}}),
           Abas({{"Tempo Médio", tempoMedio_},
                 {"Atividades", Colunas(2, {quilar_, atividades_})},
                 {"Situação do Atendimento", Coluna({{Colunas(3, {pendentes_, naoCiente_, naoVisto_}), 1},
                                                     {Colunas(2, {criacao_, conclusao_}), 1}})},
                 {"Médias e Ranking", ranking_}})});
    DefineTamanho(1200, 700);
    setWindowState(Qt::WindowMaximized);
    RecolheMensageiro();
}

/// Everything is measured before anything is shown, so that a cancelled run leaves the last one whole.
void TTcVelocidade::SigaGraficoClick() {
    // Both ends are read before any measuring starts, so an exception over a date leaves the
    // charts as they were. The server's time is taken once, and whatever gets `periodo` shares
    // that same moment.
    const TPeriodoMedido periodo{PontaDoPeriodo(graficoInicio_), PontaDoPeriodo(graficoFim_), DataHoraServidor()};
    const TCursorEspera espera;
    TTrabalhoLongo trabalho(windowTitle());
    // `feitas` counts the steps already done, so the bar goes from 0 of 9 at the first call to 8
    // of 9 at the last. A step added or removed below must change `Etapas` too.
    auto etapa = [&trabalho, feitas = 0](const QString& texto) mutable {
        constexpr int Etapas = 9;
        trabalho.Etapa(texto);
        trabalho.Avanca(feitas++, Etapas);
    };
    etapa("Gerando Statistica Não Ciente");
    // This measure and the next two are not given `periodo`, which is why their titles below carry
    // no dates.
    const TResultado naoCiente = NaoCiente();
    etapa("Gerando Statistica Não Visto");
    const TResultado naoVisto = NaoVisto();
    etapa("Gerando Statistica Pendente");
    const TResultado pendente = Pendente();
    etapa("Gerando Statistica Concluido");
    const TResultado concluido = Conclusao(periodo);
    etapa("Gerando Statistica Criação");
    const TResultado criacao = Criacao(periodo);
    etapa("Gerando Statistica Atividades");
    const TResultado atividades = GerarAtividade(periodo);
    etapa("Gerando Statistica Atividades Quilar");
    const TResultado quilar = GerarAtividadeQuilar(periodo);
    etapa("Calculando Tempo Médio");
    const TResultado porEmpresa = TempoMedio(periodo, "empresa");
    const TResultado porResponsavel = TempoMedio(periodo, "responsavel");
    etapa("Gerando Média / Ranking");

    using enum TTipoGrafico;
    // It needs a name: a temporary would end on this line, whereas this one lasts until the method
    // returns and so spans all the drawing below.
    const TTrabalhoLongo::TSemCancelar inteiro;
    const QString datas = DatasDoPeriodo(periodo);
    naoCiente_->Mostra(ComTotal(Pizza, "Não Ciente", naoCiente));
    naoVisto_->Mostra(ComTotal(Pizza, "Não Visto", naoVisto));
    pendentes_->Mostra(ComTotal(Barras, "Pendente", pendente));
    conclusao_->Mostra(ComTotal(Barras, "Concluído de " + datas, concluido));
    criacao_->Mostra(ComTotal(Barras, "Criação de " + datas, criacao));
    atividades_->Mostra(PizzaDeAtividades("Atividades de " + datas, atividades));
    quilar_->Mostra(PizzaDeAtividades("Quilar de " + datas, quilar));
    // The ranking is worked out here from four results already at hand; `naoVisto` has no part in
    // it.
    ranking_->Exibe(periodo, Ranking({criacao, naoCiente, pendente, concluido}, periodo));
    tempoMedio_->Exibe(periodo, porEmpresa, porResponsavel);
}

}  // namespace torvic
