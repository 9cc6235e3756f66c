#pragma once

#include <QElapsedTimer>

#include "platform/report/documento.h"

namespace torvic {

/// Follows one piece of report work in the progress window, which opens only if the work takes a while.
class TProgressoRelatorio {
public:
    explicit TProgressoRelatorio(QString titulo, bool mostrar = true);
    ~TProgressoRelatorio();
    TProgressoRelatorio(const TProgressoRelatorio&) = delete;

    /// Valid while this object lives.
    operator TAoProgredir();

private:
    void Avanca(int feito, int total);

    QString titulo_;
    bool mostrar_;
    QElapsedTimer relogio_;
    /// Per cent; negative until the window opens.
    int mostrado_ = -1;
};

}  // namespace torvic
