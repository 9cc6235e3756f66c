#pragma once

#include <QElapsedTimer>
#include <QProgressBar>

namespace torvic {

/// A progress bar that repaints itself while the program is busy.
class TGauge : public QProgressBar {
public:
    explicit TGauge(QWidget* pai = nullptr);

    /// Back to zero, with that many steps ahead.
    void Inicia(int maximo);
    /// Cheap enough to call for every row. Stops at the maximum.
    void Avanca(int passos = 1);
    void DefinePosicao(int posicao);
    int Posicao() const { return posicao_; }

private:
    int posicao_ = 0;
    QElapsedTimer ultimaPintura_;
};

}  // namespace torvic
