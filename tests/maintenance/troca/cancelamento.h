/*
 * Shows a window with a gauge and a cancel button, starts the long work on it, and leaves a second
 * thread polling the server until a statement of this database sleeps, when it posts Esc to the
 * window.
 */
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

/// Long work around what follows, in which Esc is pressed while the database sleeps, as a trigger can have it do.
class TCancelamento {
public:
    TCancelamento() {
        janela_.Monta({mostrador_.Gauge, mostrador_.Cancelar});
        Ativa(janela_);
        trabalho_.emplace(mostrador_);
        auto* esc = new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, {});
        esc_ = std::jthread([this, esc, parametros = TcDb->Rede.Parametros](const std::stop_token& fim) {
            TConexao conexao(parametros);
            while (!conexao.Existe("information_schema.processlist", "db=database() and state='User sleep'") &&
                   !fim.stop_requested())
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            QCoreApplication::postEvent(janela_.windowHandle(), esc);
        });
    }

private:
    TForm janela_{"Cancelamento"};
    const TMostrador mostrador_{new TGauge, nullptr, Botao("Cancelar", "cancelar", {})};
    std::optional<TTrabalhoLongo> trabalho_;
    // Declared last, so it is destroyed first: its destructor requests the stop and joins while
    // the window that the thread posts to still exists.
    std::jthread esc_;
};

}  // namespace torvic
