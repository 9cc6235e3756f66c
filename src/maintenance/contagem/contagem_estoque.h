#pragma once

#include <QTimer>

#include "platform/widgets/form.h"

namespace torvic {

class TCheck;
class TGauge;
struct TMostrador;

enum class TTipoContagem {
    /// The balances alone. The window then closes.
    Curta,
    /// Repairs the data first. The window stays for a while, with the outcome.
    Completa,
};

/// The window of the stock recount. No menu opens it: work that changed the documents does.
class TFrmContagemEstoque : public TForm {
public:
    explicit TFrmContagemEstoque(bool historico);

    /// Shows the window and returns when the run has ended. False when it failed or was cancelled, which the user has
    /// been told. Call it outside transactions and long work.
    static bool MostraContagem(TTipoContagem tipo, bool historico = false);

private:
    bool BtSigaClick(TTipoContagem tipo);
    void ContagemCurta();
    void ContagemCompleta();
    TMostrador Mostrador();

    TCheck* CkContarHistorico;
    QLabel* LbProgresso = Legenda();
    TGauge* Progresso;
    QPushButton* BtSaida;
    QTimer TempoSaida;
};

}  // namespace torvic
