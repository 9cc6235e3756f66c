#pragma once

#include <QTimer>

#include "core/mensagem.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The window behind `Mensagem`.
class TDisplayTorvic : public TForm {
public:
    explicit TDisplayTorvic(const TMensagem& mensagem);

    TResposta Pergunta();

protected:
    bool Teclou(const TTecla& tecla) override;

private:
    void MontaMensagem(const TMensagem& mensagem);
    void MontaStatus(const TMensagem& mensagem);
    void MontaBotoes(const TItens& botoes);
    void ContaSegundo();

    const bool status_;
    int segundos_;
    QTimer relogio_;
    QPushButton* btSim_ = nullptr;
    QPushButton* btOk_ = nullptr;
};

}  // namespace torvic
