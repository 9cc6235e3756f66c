#pragma once

#include "config/global/paginas/contexto.h"
#include "platform/widgets/form.h"

class QListWidget;
class QStackedWidget;

namespace torvic {

class TArvoreChaves;
class TEdit;

/// The one window on which the firm's and this workstation's settings are edited. Afterwards `ConfiguracaoAlterada`
/// tells whether anything was written.
class TConfiguracaoGlobal : public TForm {
public:
    TConfiguracaoGlobal();

    /// Turns to a page of the catalogue and returns it.
    QWidget* Revela(const QString& pagina);
    /// Also turns to the tab on which that control stands, and returns the control.
    QWidget* Revela(const QString& pagina, const QString& controle);

protected:
    void Fechando() override;

private:
    void MontaBarra();
    void TreeChange(int linha);
    QTabWidget* MontaNo(int linha);
    void MostraControle(QWidget* controle);
    void TrocouDeAba();
    void ConfereDigitado();

    TArvoreChaves* ArvoreAtual() const;
    /// Whether the panel with a dataset of its own holds something typed.
    bool NoCadastro() const;
    /// A panel with something typed that is not stored, or null.
    QWidget* Pendente() const;
    void PreparaArvore();
    void BtLocalizarClick();
    void Busca();

    void Grava();
    void GravarConfigClick();
    void DelClick();
    bool NaLogomarca() const;

    TContextoAjustes contexto_;
    QListWidget* tree_;
    QStackedWidget* PgConfig;
    QLabel* LbBusca;
    TEdit* EdBusca;
    QToolButton* BtDel = nullptr;
    /// By row of the navigation list; null until it is entered.
    std::vector<QTabWidget*> nos_;
    bool conferenciaMarcada_ = false;
};

}  // namespace torvic
