#pragma once

#include <QDialog>
#include <QPointer>

#include <vector>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"
#include "platform/widgets/status.h"

namespace torvic {

class TPainelFlutuante;
class TRolagem;

/// The base of every window: button bar, body, footer and status bar, each made when first asked for. It is never
/// larger than the screen: its bars wrap and its body scrolls.
///
/// Enter moves on, Esc closes the top floating panel or else the form, F1 opens the help, and Alt with a caption's
/// letter presses that button if it is visible and enabled, as Ctrl+S does the one that saves. A key is offered, in
/// turn, to the control's `AoTeclar` handlers, to `Teclou`, to the form's `Atalho`s, to the buttons and at last to the
/// control itself.
class TForm : public QDialog, public detalhe::TSeguidorDoFoco {
public:
    /// `nome` is what `AtivaFormPorNome` looks for.
    explicit TForm(const QString& titulo, const QString& nome = {});

    TBarraBotoes* Barra();
    /// Appends rows to the body.
    void Monta(const TItens& itens);
    QBoxLayout* Corpo() const { return corpo_; }
    TRodape* Rodape();
    TBarraStatus* Status();

    /// The size at opening, cut down to the screen. Without it the form is as small as its contents allow.
    void DefineTamanho(int largura, int altura);

    /// Shows the form modally and waits. True when it was closed by `accept()`.
    bool Executa();
    /// Shows a form made with `new` without waiting; it deletes itself when closed, though never under one of its
    /// own handlers. It stays usable even when opened from a modal one.
    void Mostra();
    /// Restores the form and brings it forward.
    void TrazParaFrente();

    void Atalho(QKeyCombination tecla, TAcao acao);
    /// Presses the button, provided that it is visible and enabled; a grey one goes to `AoTeclarCinza`.
    void Atalho(QKeyCombination tecla, QAbstractButton* botao);

    /// The focused control; the grid itself while one of its cells is being edited.
    QWidget* ControleAtivo() const;
    void ProximoControle();
    /// The open floating panel that lies on top, or null.
    TPainelFlutuante* PainelAberto() const;

    /// Runs the exit and entry handlers if the focus has moved. `Foco` and the user's own moves do it by themselves.
    void AcompanhaFoco() final;
    /// Lets `acao` move the focus with no exit or entry handler running.
    void SemEventosDeFoco(const TAcao& acao);

    /// What F1 calls, with the focused control's object name (which may be empty) as the topic.
    static inline std::function<void(const QString& topico)> Ajuda;
    /// What the key of a grey button calls, with its caption. Unless it says so, whoever takes the command for given
    /// types the rest over the record on show.
    static inline std::function<void(const QString& comando)> AoTeclarCinza;

    /// Closes a window that nobody dismissed: its work is done, or its time is over. `accept()` counts as the same.
    void FechaPronta();
    /// Whether the last window to close did so by itself, notices (`Qt::Dialog`) aside unless they used `FechaPronta`.
    /// An Esc pressed next was still meant for it. It is told once.
    static bool FechouPronta() { return std::exchange(fechouPronta_, false); }

    void setVisible(bool visivel) override;
    void done(int resultado) override;

protected:
    // All guarded.
    /// Once, right after the form first appears.
    virtual void Mostrou() {}
    /// Before the form closes, by whatever means. An abort keeps it open. To ask about unsaved work, see
    /// core/janelas/alteracoes.h.
    virtual void Fechando() {}
    /// Sees the keys of all controls. Returning true, or aborting, consumes the key.
    virtual bool Teclou(const TTecla&) { return false; }
    /// Esc, when no control had a use for it.
    virtual void TeclouEsc();

    bool event(QEvent* evento) override;
    void keyPressEvent(QKeyEvent* evento) override;

private:
    class TVigia;

    void CabeNaTela();
    void ApagaQuandoLivre();
    bool TrataTecla(const TTecla& tecla);
    QAbstractButton* BotaoDaTecla(const TTecla& tecla, bool cinza = false) const;
    bool TemAtalho(const TTecla& tecla) const;

    const quint64 nascimento_ = detalhe::TratadoresIniciados();
    QBoxLayout* moldura_;
    QBoxLayout* corpo_;
    TRolagem* rolagem_;
    TBarraBotoes* barra_ = nullptr;
    TRodape* rodape_ = nullptr;
    TBarraStatus* status_ = nullptr;
    std::vector<std::pair<QKeyCombination, TAcao>> atalhos_;
    QPointer<QWidget> ativo_;
    bool focoSuspenso_ = false;
    bool saidaRecusada_ = false;
    bool jaMostrado_ = false;
    static inline bool fechouPronta_ = false;
};

/// The form on which the control stands, or null.
TForm* FormDe(const QWidget* controle);

/// The control after (or before) `atual` in the tab order of `area`, going round at the end. With no `atual`, the
/// first. Null when nothing there takes the focus.
QWidget* VizinhoNoFoco(const QWidget* area, QWidget* atual, bool proximo);

/// The forms on the screen, minimised ones included.
std::vector<TForm*> FormsAbertos();

/// The open form of that class, or null.
template <class T>
T* FormAberto() {
    for (TForm* form : FormsAbertos()) {
        if (auto* achado = dynamic_cast<T*>(form)) return achado;
    }
    return nullptr;
}

/// Brings forward the open form of that class, or else makes one from `args` and shows it without waiting.
template <class T, class... TArgs>
T* AbreUnico(TArgs&&... args) {
    T* form = FormAberto<T>();
    if (!form) form = new T(std::forward<TArgs>(args)...);
    form->Mostra();
    return form;
}

}  // namespace torvic
