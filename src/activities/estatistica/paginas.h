#pragma once

#include "activities/estatistica/medidas.h"
#include "platform/widgets/controles/grafico.h"
#include "platform/widgets/grade.h"

class QLabel;
class QSplitter;

/// The pages of the statistics that hold more than charts.
namespace torvic {

/// `qtde` by `nome`.
TDadosGrafico GraficoDaMedida(TTipoGrafico tipo, const QString& titulo, const TResultado& medida);
/// "01/03/2024 até 15/03/2024"
QString DatasDoPeriodo(const TPeriodoMedido& periodo);

/// The average time by company and by responsible, and the activities behind it.
class TPaginaTempoMedio : public QWidget {
public:
    TPaginaTempoMedio();

    void Exibe(const TPeriodoMedido& periodo, const TResultado& porEmpresa, const TResultado& porResponsavel);

private:
    void MediaAtendimentoAfterScroll();
    void DbgAtendimentoDblClick();

    TPeriodoMedido periodo_;
    TDataset mediaEmpresa_, mediaAtendimento_, atendimentos_;
    TGrafico* const TempoMedio = new TGrafico({.Titulo = "Tempo Médio"});
    TGrafico* const graficoResponsavel_ = new TGrafico({.Titulo = "Responsável"});
    QLabel *const media_, *const convite_;
    QSplitter* resultado_;
};

class TPaginaRanking : public QWidget {
public:
    TPaginaRanking();

    void Exibe(const TPeriodoMedido& periodo, const std::vector<TPosicaoNoRanking>& ranking);

private:
    TDataset ranking_;
    TGrafico* const grafico_ = new TGrafico;
};

}  // namespace torvic
