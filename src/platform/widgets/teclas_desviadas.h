#pragma once

#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QList>
#include <QScopedValueRollback>
#include <QWindow>

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/texto.h"
#include "platform/widgets/dependencia.h"
#include "platform/widgets/form.h"

/// Keys that reach another window than the one that they were meant for, while windows open and close.
namespace torvic {

/// Keeps an Alt letter that is held down, or pressed twice, from also being a command of the window that it opened, or
/// of the one whose panel it closed.
class TLetraDeComando {
public:
    /// While it lives, the key is being obeyed.
    [[nodiscard]] auto Obedece(const TTecla& tecla) { return QScopedValueRollback(emCurso_, CodigoDe(tecla)); }

    void Abriu(const TForm* form) {
        if (emCurso_ == 0) return;
        form_ = form;
        quemAbriu_ = emCurso_;
        prazo_.setRemainingTime(TempoDeUmEngano);
    }

    /// With a click in between the letter is meant, as it is with another key.
    void Clicou() { form_ = nullptr; }

    bool Repete(const TForm* form, const TTecla& tecla, bool segurada) {
        const int letra = CodigoDe(tecla);
        const bool soModifica = tecla.Codigo >= Qt::Key_Shift && tecla.Codigo <= Qt::Key_ScrollLock;
        // With another key in between it is meant: a busy program comes to the next payment's all at once.
        if (letra != quemAbriu_ && !soModifica) form_ = nullptr;
        const bool repete = letra != 0 && form == form_ && letra == quemAbriu_ && !prazo_.hasExpired();
        if (repete) prazo_.setRemainingTime(TempoDeUmEngano);  // until the hand rests
        return repete || (letra != 0 && segurada);
    }

private:
    static constexpr int TempoDeUmEngano = 800;

    static int CodigoDe(const TTecla& tecla) {
        return tecla.Modificadores == Qt::AltModifier && tecla.Codigo < Qt::Key_Escape ? tecla.Codigo : 0;
    }

    int emCurso_ = 0, quemAbriu_ = 0;
    /// A new window may lie in the memory of one that has gone.
    QPointer<const TForm> form_;
    QDeadlineTimer prazo_;
};

/// What a hand types on after the letter that answered a question: the same one, pressed again because the answer took
/// its time, or the rest of the word. It would go over the stored record below: S, pressed twice, would delete a title
/// and make the next one's document an "s". In a search box it would seek another client, for the next command, and in
/// a new title it would stand for the bank's lot, which keeps that title from the bank.
///
/// But a name may begin with that letter, so the next key decides.
class TRestoDaResposta {
public:
    /// For the key that was let through last: it has closed its window, as one that answers does.
    void FechouJanela() { resposta_ = ultima_; }

    /// For each key that reaches a form. With `digitavel` a letter would be typed there.
    bool Inclui(const TTecla& tecla, quint64 momento, bool digitavel) {
        const QString letra = ParaBusca(tecla.Texto), palavra = resposta_.Texto + letra;
        const auto logo = [=](const TDigitado& antes) {
            return momento != 0 && momento - antes.Momento < TempoDeUmEngano;
        };
        // Shift and the accents come before a letter, and decide nothing.
        if (tecla.Codigo == Qt::Key_Shift || tecla.Codigo >= Qt::Key_AltGr) return logo(resposta_) || logo(retida_);
        if (logo(resposta_) && digitavel && tecla.Escreve() && !resposta_.Texto.isEmpty()) {
            const bool outraVez = palavra.count(letra) == palavra.size();
            if (outraVez || QString("sim").startsWith(palavra) || QString("nao").startsWith(palavra)) {
                retida_ = {retida_.Texto + tecla.Texto, momento};
                resposta_ = {palavra, momento};
                return true;
            }
        }
        // A command says that there is no name, and so does a pause after the whole word. But after S came Imobiliária.
        const bool inteira = resposta_.Texto == "sim" || resposta_.Texto == "nao";
        if (!logo(retida_) || !tecla.Escreve() || (inteira && momento - retida_.Momento > EntreLetras)) retida_ = {};
        resposta_ = {};
        ultima_ = {tecla.Escreve() ? letra : QString(), momento};
        return false;
    }

    /// To be typed before the key that was just let through: what began a name after all.
    QString Retida() { return std::exchange(retida_, {}).Texto; }

private:
    static constexpr quint64 TempoDeUmEngano = 800, EntreLetras = 300;

    struct TDigitado {
        QString Texto;
        quint64 Momento = 0;
    };
    TDigitado ultima_, resposta_, retida_;
};

/// Text that is typed where Enter has stopped at a tick box or a button. Its blanks press nothing: that of "Rua Chile",
/// meant for the address after the box, would make a new client inactive.
class TTextoNoBotao {
public:
    /// For each key that reaches a button.
    bool TemEsteBranco(const TTecla& tecla) {
        if (tecla.Codigo == Qt::Key_Space) return tecla.Controle == botao_ && !pausa_.hasExpired();
        if (!tecla.Escreve()) return false;
        botao_ = tecla.Controle;
        pausa_.setRemainingTime(PausaEntreTeclas);
        return false;
    }

private:
    static constexpr int PausaEntreTeclas = 1000;

    QPointer<const QWidget> botao_;
    QDeadlineTimer pausa_;
};

/// On a slow computer, what is typed after the key that answered a question, or closed a list or another window, still
/// comes there. It is for the window below, or the next client's payment would go nowhere.
class TJanelasFechadas {
public:
    /// For each window that gets the keyboard, or is brought forward for it.
    void Ativou(QWindow* janela) {
        emUso_.removeIf([=](const auto& outra) { return !outra || outra == janela; });
        if (janela) emUso_.prepend(janela);
    }

    void Fechou(const QWindow* janela) {
        if (!janela) return;
        // The last one in use of those that have the same owner: after the guide, what is typed in the activities over
        // the accounts is not for the title below them. Where there is none, some desktops would choose a chat, as it
        // stays on top, and the colleague would get what is typed next.
        QWindow* dona = janela->transientParent();
        const auto anterior = std::ranges::find_if(emUso_, [=](const QWindow* outra) {
            if (!outra || outra == janela || !outra->isVisible()) return false;
            if (dona) return EhOuDepende(outra, *dona) && !EhOuDepende(outra, *janela);
            const QWidget* form = QWidget::find(outra->winId());
            return form && !form->isMinimized() && !FicaAcima(form->windowFlags());
        });
        QWindow* abaixo = anterior == emUso_.end() ? dona : anterior->get();
        constexpr int Lembradas = 20;
        fechadas_.prepend({janela->winId(), abaixo ? abaixo->winId() : 0, abaixo});
        if (fechadas_.size() > Lembradas) fechadas_.removeLast();
        // At once, as X11 gives nobody the key that is struck before the desktop does it: 2430,10 would be 243010.
        if (abaixo && janela == QGuiApplication::focusWindow()) abaixo->requestActivate();
        if (!dona) return;
        // Only a message. After a list the next Enter passes the next field, and after a preview Esc leaves the window.
        resposta_ = janela->type() == Qt::Dialog ? ultima_ : QKeyCombination();
    }
    /// The last one in use that is open, or null. Just after a dialog has closed, none has the keyboard yet.
    QWindow* EmUso() const {
        const auto ultima =
            std::ranges::find_if(emUso_, [](const QWindow* outra) { return outra && outra->isVisible(); });
        return ultima == emUso_.end() ? nullptr : ultima->get();
    }
    /// What comes to a window that closed by itself was meant for it.
    void Esquece() {
        if (!fechadas_.empty()) sozinha_ = fechadas_.takeFirst().Numero;
    }
    bool FoiSozinha(WId janela) const { return janela == sozinha_; }

    /// By its number in X11, as Qt forgets it at once.
    bool Tem(WId janela) const { return Onde(janela) != fechadas_.end(); }
    /// The open one that lies below that one, or null. Others may have closed since.
    QWindow* Abaixo(WId janela) const {
        auto antes = fechadas_.end();
        for (auto fechada = Onde(janela); fechada != antes;) {
            if (fechada->DeBaixo && fechada->DeBaixo->isVisible()) return fechada->DeBaixo;
            antes = fechada;
            fechada = std::find_if(fechadas_.begin(), antes,
                                   [=](const TFechada& outra) { return outra.Numero == antes->NumeroDaDeBaixo; });
        }
        return nullptr;
    }
    QWindow* AbaixoDaUltima() const { return fechadas_.empty() ? nullptr : Abaixo(fechadas_.front().Numero); }

    /// For the key of that moment, which came to a closed window.
    void Desviou(quint64 momento) { desviada_ = momento; }

    /// For each key that comes to an open one: whether it is the Enter or Esc that closed the one above, pressed again
    /// because that took its time.
    bool RepeteAResposta(const TTecla& tecla, quint64 momento) {
        if (momento != 0 && momento <= desviada_ && tecla == resposta_) return true;
        resposta_ = {};
        ultima_ = tecla.Escreve() ? QKeyCombination() : QKeyCombination(tecla.Modificadores, Qt::Key(tecla.Codigo));
        return false;
    }

private:
    QList<QPointer<QWindow>> emUso_;
    struct TFechada {
        WId Numero, NumeroDaDeBaixo;
        QPointer<QWindow> DeBaixo;
    };
    QList<TFechada>::const_iterator Onde(WId janela) const {
        return std::ranges::find(fechadas_, janela, &TFechada::Numero);
    }

    /// The last one first.
    QList<TFechada> fechadas_;
    WId sozinha_ = 0;
    quint64 desviada_ = 0;
    QKeyCombination ultima_, resposta_;
};

}  // namespace torvic
