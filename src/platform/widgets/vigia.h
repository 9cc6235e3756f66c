#pragma once

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QKeyEvent>
#include <QTimer>

#include "platform/widgets/fila_do_x11.h"
#include "platform/widgets/form.h"
#include "platform/widgets/modificadores_presos.h"
#include "platform/widgets/tecla_segurada.h"
#include "platform/widgets/teclas_desviadas.h"

namespace torvic {

/// Watches the whole application, so that a form sees keys and focus moves before its controls do, and none gets a key
/// or a click that was meant for another window.
class TForm::TVigia : public QObject, public QAbstractNativeEventFilter {
public:
    TVigia();

    bool eventFilter(QObject* alvo, QEvent* evento) override;
    bool nativeEventFilter(const QByteArray& tipo, void* evento, qintptr*) override;

    static inline TLetraDeComando LetraDeComando;
    static inline TJanelasFechadas Fechadas;
    /// The last window of which the end is awaited.
    static inline QPointer<QWidget> EmExecucao;
    /// The window that the last click chose, or one brought forward since.
    static inline QPointer<TForm> Aberta;
    /// Whether it is still to get the keyboard.
    static inline bool Abrindo = false;
    /// Shows that one to whoever types on.
    static void Abre(TForm& form);

private:
    static inline TFilaDoX11* Fila = nullptr;

    using TAperto = TFilaDoX11::TAperto;
    struct TCliqueDoX11;

    // What X11 sends, before Qt has it: each key and click waits for its turn, and gets its window.
    bool Retem(TAperto& aperto);
    bool Retem(TCliqueDoX11& clique);
    bool Retem(const xcb_client_message_event_t& pedido);
    void Distingue(quint32& momento);
    void LivraDoShift(TAperto& aperto);
    void AcompanhaAlt(const TAperto& tecla);
    void PerdeComAlt();
    bool PodeSerDoTexto(TAperto& tecla, int rodadas) const;
    void Anuncia(TAperto clique);
    void SoltaOndeApertou(TAperto& soltura);
    bool SabiaBloqueada(const TAperto& clique) const;
    bool Gasta(const TAperto& aperto);
    static bool Saindo();
    TFilaDoX11::TVez Vez(TAperto& aperto, int rodadas);
    TFilaDoX11::TVez VezDaTecla(TAperto& tecla, int rodadas);
    TFilaDoX11::TVez VezDoClique(TAperto& clique);
    static QWindow* Destino(WId janela);
    bool RepeteClique(const TAperto& clique, const QWindow* fechada) const;

    // What Qt hands to a window, and then to one of its controls.
    void AbriuOuFechou(QDialog& dialogo, bool abriu);
    void AcompanhaDialogo(QDialog& dialogo);
    bool EhDeOutraJanela(QWindow& janela, QEvent& evento);
    static void ClicaDeNovo(QWindow& janela, const QMouseEvent& duplo);
    bool SegundoToque(QWindow& janela, const QMouseEvent& mouse);
    bool EntregaSo(QWindow& janela, const QKeyEvent& tecla);
    bool Sobra(const QKeyEvent& tecla, TForm* form);
    bool Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla);
    bool Compos(QWidget* alvo, const QString& letra);
    bool Escreve(QWidget& controle, const QString& texto);

    TFilaDoX11 fila_;
    /// The last press that X11 has sent.
    quint32 apertou_ = 0;
    /// The last key that was handed on, by its number on the keyboard.
    int tecla_ = 0;
    /// The last key that it sent, if the Alt that is down came before it, or 0.
    int comAlt_ = 0;
    /// Whether that is a letter which followed another one at once.
    bool seguiuLetra_ = false;
    /// When the last key was struck that a letter followed at once, with the same Alt, and when the last letter that
    /// followed another one with Shift, or when Alt was nearly up.
    quint32 antesDoComando_ = 0, depoisDoComando_ = 0;
    /// When the pointer's last press came.
    quint32 apertouMouse_ = 0;
    /// Releases of the mouse, of which the pointer's has not come yet.
    QList<TAperto> soltas_;
    /// Runs until the keyboard has stayed with one window for a moment.
    QTimer assentou_;
    /// When the last modal window opened.
    qint64 bloqueou_ = 0;

    TTeclaSegurada segurada_;
    QPointer<TForm> apertadaEm_;
    TModificadoresPresos modificadores_;
    TRestoDaResposta restoDaResposta_;
    TTextoNoBotao texto_;
    /// Whether the program itself types a text.
    bool escrevendo_ = false;

    /// The last press of the mouse that was obeyed.
    struct TClique {
        QPointer<QWindow> Janela;
        /// Its number there, by which it is known once it has gone.
        WId NoX11 = 0;
        /// The floating panel in it, only to be compared.
        const QWidget* Painel = nullptr;
        QPoint Ponto;
        quint64 Momento = 0;
        bool NoModal = false;

        /// Whether a press there may be the second one of a double click.
        bool Perto(QPoint outro) const { return (outro - Ponto).manhattanLength() < QApplication::startDragDistance(); }
    } clique_;
    /// Whether a key has come since.
    bool teclou_ = false;
};

}  // namespace torvic
