#pragma once

#include "maintenance/troca/regras.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Which pages the window has. That of the capture is always there, and alone in `Local`.
enum class TModoAntena { Matriz, Filial, Local };

/// The window of the exchange between head office and branches, and of the capture. It lives for one of them. An
/// exchange goes from its button to the period and, at the head office, to a choice of tables or of branches.
class TAntena : public TForm {
public:
    /// True when data came in after which the stock is to be recounted.
    static bool MostraAntena(TModoAntena modo);

private:
    enum class TTroca { MatrizEnviarFilial, MatrizReceberFilial, FilialEnviarMatriz, FilialReceberMatriz };

    explicit TAntena(TModoAntena modo);

    QWidget* PaginaDaMatriz();
    QWidget* PaginaDaFilial();
    QWidget* PaginaDaCaptura();
    QPushButton* BotaoDeTroca(const QString& rotulo, const char* nome, TTroca troca);

    void TeclouEsc() override;
    void MostraPainel(QWidget* painel, const QString& titulo, QWidget* foco);
    void MostraAcoes() { MostraPainel(PnAntena, titulo_, primeiro_); }

    void BtAntena(TTroca troca, QString rotulo);
    void SigaPeriodoClick();
    void EscolhaSigaClick();
    void CbCapturaClickCheck();
    void SigaCapturarClick();
    /// Runs an exchange or a capture, and closes the window unless an error comes out of it.
    void Conclui(const char* direito, const TAcao& procedimento);

    const QString titulo_;
    TTroca troca_ = TTroca::MatrizEnviarFilial;
    TEscopo escopo_;
    /// The first day that the window proposed.
    TData proposto_;
    bool resultado_ = false;
    /// What has the focus on the panel of actions.
    QWidget* primeiro_ = nullptr;

    QWidget* PnAntena;
    TCombo* CbEmpresaWinchester = new TCombo;
    TEditData* InicioWinchester = new TEditData;
    TEditData* FimWinchester = new TEditData;
    TListaMarcavel* CbCaptura = new TListaMarcavel;

    QLabel* LbTroca = Faixa();
    QWidget* PnPeriodo;
    TEditData* Inicio = new TEditData;
    TEditData* Fim = new TEditData;

    QWidget* PnFilial;
    TListaMarcavel* BoxFilial = new TListaMarcavel;

    QPushButton* AntenaSaida;
    QPushButton* Siga;
    QPushButton* Volta;
};

}  // namespace torvic
