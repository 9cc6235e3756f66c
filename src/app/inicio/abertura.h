#pragma once

#include "platform/widgets/form.h"

class QLabel;

namespace torvic {

class TGauge;

/// The splash. It is an ordinary window, so whatever the start must ask opens above it.
class TMarketing : public TForm {
public:
    explicit TMarketing(int etapas);

    /// Shows the splash if need be and advances it. An empty caption keeps the last one.
    void Etapa(const QString& titulo);

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QLabel* etapa_;
    TGauge* andamento_;
};

}  // namespace torvic
