#pragma once

#include <QKeyEvent>
#include <QWindow>

#include <thread>

#include "platform/widgets/botoes.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/gestos.h"

namespace torvic {

/// Long work around what follows, in which Esc is pressed once `chegou`, which runs on another thread.
class TCancelamento {
public:
    explicit TCancelamento(const std::function<bool()>& chegou) : TCancelamento() {
        auto* esc = new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, {});
        esc_ = std::jthread([this, chegou, esc](const std::stop_token& fim) {
            while (!chegou() && !fim.stop_requested()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            QCoreApplication::postEvent(janela_.windowHandle(), esc);
        });
    }

private:
    TCancelamento() {
        janela_.Monta({mostrador_.Gauge, mostrador_.Cancelar});
        Ativa(janela_);
        trabalho_.emplace(mostrador_);
    }

    TForm janela_{"Cancelamento"};
    const TMostrador mostrador_{new TGauge, nullptr, Botao("Cancelar", "cancelar", {})};
    std::optional<TTrabalhoLongo> trabalho_;
    std::jthread esc_;
};

}  // namespace torvic
