#pragma once

#include <QAbstractNativeEventFilter>
#include <QKeyEvent>
#include <QTimer>

#include "platform/widgets/fila_de_entrada.h"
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
    /// The window that the last click chose, or one brought forward since.
    static inline QPointer<TForm> Aberta;
    /// Whether it has no keyboard yet.
    static inline bool Abrindo = false;
    static void Abriu();

private:
    static inline TFilaDeEntrada* Fila = nullptr;

    static bool Saindo();
    void AcompanhaDialogo(QDialog& dialogo);
    bool EhDeOutraJanela(QWindow& janela, QEvent& evento);
    bool PassaDaFechada(const QWindow& fechada, const QMouseEvent& mouse);
    bool SabiaBloqueada(WId clicada, quint32 momento) const;
    void Distingue(quint32& momento, bool apertou);
    struct TTeclaDoX11;
    struct TCliqueDoX11;
    void AnunciaTecla(TTeclaDoX11& tecla, QEvent::Type tipo);
    void AnunciaClique(TCliqueDoX11& clique);
    static QWindow* Destino(WId janela);
    bool Pronto(const TFilaDeEntrada::TEntrada& entrada);
    void Obedece(const TFilaDeEntrada::TEntrada& entrada);
    void Escreve(QObject* foco, const QString& texto);
    bool Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla);
    bool Compos(QWidget* alvo, const QString& letra);
    bool Sobra(const QKeyEvent& tecla, TForm* form);
    bool SegundoToque(QObject* janela, const QMouseEvent& mouse);

    /// Runs until the keyboard has stayed with one window for a moment.
    QTimer assentou_;
    TRestoDaResposta restoDaResposta_;
    TTextoNoBotao texto_;
    /// When the last modal window opened.
    qint64 bloqueou_ = 0;
    /// The last press that X11 has sent.
    quint32 apertou_ = 0;
    TFilaDeEntrada fila_{[this](const auto& entrada) { return Pronto(entrada); },
                         [this](const auto& entrada) { Obedece(entrada); }};
    /// Where X11's keys are sent, as Qt heeds none for a window that has gone, and hands the others to the one in use;
    /// and clicks that have to wait, as no modal window blocks it. Never deleted, as it would outlive Qt.
    QWindow* const entrada_ = new QWindow;
    bool escrevendo_ = false;
    /// Whether the last click has to wait.
    bool naFila_ = false;
    /// A window that is in front, and has not got the keyboard yet.
    QPointer<QWindow> esperada_;
    QDeadlineTimer espera_;
    std::pair<int, quint64> solta_;
    QPointer<TForm> apertadaEm_;
    QPointer<QObject> clicada_;
    /// The floating panel in it, only to be compared.
    const QWidget* painelClicado_ = nullptr;
    quint64 clicou_ = 0;
    QPoint ponto_;
    bool clicouNoModal_ = false;
};

}  // namespace torvic
