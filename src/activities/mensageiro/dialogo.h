#pragma once

#include <QPointer>
#include <QTextEdit>

#include "activities/mensageiro/conversas.h"
#include "db/periodicas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

class TPainelDistribuir;

/// The chat with one colleague. It stays above the other windows, except where it would hide the cursor, and usable
/// beside a modal one.
class TRumbelDialogo : public TForm {
public:
    /// Brings that colleague's window forward, opening it if need be, ready for typing.
    static TRumbelDialogo* Abre(const QString& parceiro);
    /// Null when there is none.
    static TRumbelDialogo* Aberto(const QString& parceiro);
    /// The messages that the open chats show and that still wait for their reader.
    static std::vector<qint64> Exibidos();

    /// Whether this chat would hide where somebody writes or answers: in the window in use, or in the chat used last,
    /// since all open at one place. A "sim" to a colleague would delete a record, take the place of a title's number,
    /// or go to another colleague. So this chat lies below that window, and what arrives here waits, as if it were
    /// closed.
    bool CobreOutraEmUso() const;

    /// One turn of the poll: shows what has arrived, and files it once somebody uses this workstation. Whoever left the
    /// chat open here may be at another one, which announces only what waits.
    void LeituraTimer();

protected:
    void Mostrou() override;
    void Fechando() override;
    bool eventFilter(QObject* alvo, QEvent* evento) override;

private:
    explicit TRumbelDialogo(const QString& parceiro);

    QWidget* MontaPessoas();
    void Envia(const QStringList& destinatarios);
    void Le();
    bool Escrevendo() const;
    void BtEnviarClick();
    void Exibe(const TRecado& recado, const QColor& cor);
    void Arquiva();
    void CedeAoCursor();

    static inline QPointer<TRumbelDialogo> ultimo_;

    const QString parceiro_;
    QTextEdit* const rich_ = new QTextEdit;
    TMemo* const MemoDigitacao = new TMemo({.Linhas = 3});
    TPainelDistribuir* const PnDistribuir;
    /// What is on show and not filed yet, so that nothing shows twice.
    std::vector<qint64> porArquivar_;
    /// Somebody has used the program since the last poll.
    bool presente_ = true;
    TTarefaPeriodica leitura_{std::chrono::seconds(2), [this] { LeituraTimer(); }};
    /// Nobody answers a service account, so its window closes by itself.
    QTimer tempoQuilar_;
};

}  // namespace torvic
