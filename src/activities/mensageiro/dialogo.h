#pragma once

#include <QTextEdit>

#include "activities/mensageiro/conversas.h"
#include "db/periodicas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

class TPainelDistribuir;

/// The chat with one colleague. It stays above the other windows, and usable beside a modal one.
class TRumbelDialogo : public TForm {
public:
    /// Brings that colleague's window forward, opening it if need be, ready for typing.
    static TRumbelDialogo* Abre(const QString& parceiro);
    /// Null when there is none.
    static TRumbelDialogo* Aberto(const QString& parceiro);

    /// One turn of the poll: shows what has arrived and files it.
    void LeituraTimer();

protected:
    void Mostrou() override;
    void Fechando() override;

private:
    explicit TRumbelDialogo(const QString& parceiro);

    QWidget* MontaPessoas();
    void Envia(const QStringList& destinatarios);
    bool Escrevendo() const;
    void BtEnviarClick();
    void Exibe(const TRecado& recado, const QColor& cor);
    void AcompanhaModal();

    const QString parceiro_;
    QTextEdit* const rich_ = new QTextEdit;
    TMemo* const MemoDigitacao = new TMemo({.Linhas = 3});
    TPainelDistribuir* const PnDistribuir;
    /// What the last poll showed, so that nothing shows twice when its filing failed.
    std::vector<qint64> porArquivar_;
    TTarefaPeriodica leitura_{std::chrono::seconds(2), [this] { LeituraTimer(); }};
    /// Nobody answers a service account, so its window closes by itself.
    QTimer tempoQuilar_;
};

}  // namespace torvic
