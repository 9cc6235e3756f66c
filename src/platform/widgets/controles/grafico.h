/*
 * A widget that keeps its own chart data; Mostra replaces them and schedules a repaint, and the
 * drawing happens in paintEvent.
 */
#pragma once

#include <QWidget>

#include "platform/report/grafico.h"

namespace torvic {

class TGrafico : public QWidget {
public:
    explicit TGrafico(TDadosGrafico dados = {});

    void Mostra(TDadosGrafico dados);
    const TDadosGrafico& Dados() const { return dados_; }

    QSize sizeHint() const override { return {420, 280}; }

protected:
    void paintEvent(QPaintEvent*) override;

private:
    TDadosGrafico dados_;
};

}  // namespace torvic
