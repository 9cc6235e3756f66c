#pragma once

#include <QDeadlineTimer>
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
    bool eventFilter(QObject* alvo, QEvent* evento) override;

private:
    void MontaBotoes(const TMensagem& mensagem);
    /// Or for the window below, by somebody who types on and has not seen the message.
    bool EhParaAMensagem(const TTecla& tecla);
    void Responde(TResposta resposta);
    void ContaSegundo();

    /// Until a button is pressed, what Esc answers.
    TResposta resposta_;
    int segundos_;
    QTimer relogio_;
    static constexpr int Repouso = 500, EntreDoisCampos = 3 * Repouso;
    /// Good news may go unread.
    const int leituraMinima_;
    /// Before it, nobody can have read the message.
    QDeadlineTimer leitura_{leituraMinima_};
    /// Before it, whoever types on without looking only rests between two fields.
    QDeadlineTimer olhosNoPapel_;
    /// A text was typed over the message, or an answer before it could be read, and no command came since.
    bool escreveu_ = false;
    /// The last key was one of these.
    bool noTexto_ = false;
    QPushButton* BtSim = nullptr;
    QPushButton* BtOk = nullptr;
};

}  // namespace torvic
