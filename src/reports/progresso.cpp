/*
 * Feeds the progress window from a callback, opening it at the first report after 300 ms and
 * closing it on destruction if it was opened.
 */
#include "reports/progresso.h"

#include "core/avisos.h"

namespace torvic {

TProgressoRelatorio::TProgressoRelatorio(QString titulo, bool mostrar) : titulo_(std::move(titulo)), mostrar_(mostrar) {
    relogio_.start();
}

TProgressoRelatorio::~TProgressoRelatorio() {
    if (mostrado_ >= 0) FechaProgresso();
}

TProgressoRelatorio::operator TAoProgredir() {
    if (!mostrar_) return {};
    return [this](int feito, int total) { Avanca(feito, total); };
}

void TProgressoRelatorio::Avanca(int feito, int total) {
    constexpr int EsperaMs = 300;
    if (mostrado_ < 0) {
        if (!relogio_.hasExpired(EsperaMs)) return;
        IniciaProgresso(100, titulo_);
        mostrado_ = 0;
    }
    // Steps up to the percentage reached: 3 of 8 is 37. `100LL` keeps the product from overflowing
    // an `int`.
    for (; mostrado_ < 100LL * feito / total; ++mostrado_) MostraProgresso({});
}

}  // namespace torvic
