#pragma once

#include <QAbstractNativeEventFilter>
#include <QKeyEvent>
#include <QTimer>

#include "platform/widgets/form.h"
#include "platform/widgets/teclas_desviadas.h"

namespace torvic {

/// Watches the whole application, so that a form sees keys and focus moves before its controls do, and none gets a key
/// or a click that was meant for another window.
class TForm::TVigia : public QObject, public QAbstractNativeEventFilter {
public:
    TVigia();

    bool eventFilter(QObject* alvo, QEvent* evento) override;
    bool nativeEventFilter(const QByteArray& tipo, void* evento, qintptr*) override;

    static TTecla TeclaDe(const QKeyEvent& evento, QWidget* controle);

    static inline TLetraDeComando LetraDeComando;
    static inline TJanelasFechadas Fechadas;
    /// The last window of which the end is awaited.
    static inline QPointer<QWidget> EmExecucao;
    /// The window brought forward since the last click began.
    static inline QPointer<TForm> Aberta;
    /// How long it may yet wait for the keyboard.
    static inline QDeadlineTimer Abrindo;

private:
    /// An accented letter, which two keys make and Qt hands over as soon as X11 has sent the second.
    struct TComposta {
        quint64 Momento;
        QString Letra;
        QPointer<QObject> Alvo;
        const QObject* Foco;
        const QWindow* Janela;
    };

    static bool Saindo();
    bool EhDaQueAbre(const QWindow& janela, const QKeyEvent& tecla);
    void AcompanhaDialogo(QDialog& dialogo);
    bool EhDeOutraJanela(QWindow& janela, QEvent& evento);
    bool FechouLista(const QKeyEvent& tecla) const;
    bool PassaDaFechada(const QWindow& fechada, QInputEvent& evento);
    bool VeioAJanelaFechada(const QWindow& janela, const QKeyEvent& tecla);
    bool SabiaBloqueada(WId clicada, quint32 momento) const;
    void Distingue(quint32& momento, bool apertou);
    bool Adia(const QInputEvent& evento, QWindow* janela = nullptr);
    void EntregaAdiantadas(quint64 antesDe);
    bool Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla);
    bool Compos(QWidget* alvo, const QString& letra);
    void EntregaCompostas(quint64 antesDe);
    bool Sobra(const QKeyEvent& tecla, TForm* form);
    bool SegundoToque(QObject* janela, const QMouseEvent& mouse);

    /// Runs until the keyboard has stayed with one window for a moment.
    QTimer assentou_;
    TRestoDaResposta restoDaResposta_;
    TRajada rajada_;
    TTextoNoBotao texto_;
    /// When the last modal window opened.
    qint64 bloqueou_ = 0;
    /// The last press that X11 has sent.
    quint32 apertou_ = 0;
    /// A click of the mouse that has not come as the pointer's yet, with its moment there and here.
    struct TClique {
        quint32 DoX11, Momento, Lugar[9];
    };
    QList<TClique> cliques_;
    /// The key that X11 has just sent, while Qt looks at it.
    quint64 chegando_ = 0;
    QList<TComposta> compostas_;
    /// The last key that an open list was asked about, which Enter closes before it is pressed.
    quint64 daLista_ = 0;
    std::pair<int, quint64> solta_;
    /// A key that came to a closed window, or a click by the side of it, which must wait for the command that had
    /// opened that one; or a key that must wait for a click.
    struct TAdiantada {
        std::shared_ptr<QInputEvent> Evento;
        /// Null for the window below the closed one.
        QPointer<QWindow> Janela;
    };
    QList<TAdiantada> adiantadas_;
    QPointer<TForm> apertadaEm_;
    QPointer<QObject> clicada_;
    /// The floating panel in it, only to be compared.
    const QWidget* painelClicado_ = nullptr;
    quint64 clicou_ = 0;
    QPoint ponto_;
    bool clicouNoModal_ = false;
};

}  // namespace torvic
