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
/// its time, or the rest of the word. It would go over the stored record below: S, pressed twice, deleted a title and
/// made the next one's document an "s". In a search box it would seek another client, for the next command, and in a
/// new title it would stand for the bank's lot, which keeps that title from the bank.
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
        if (logo(resposta_) && digitavel && tecla.Escreve() && !resposta_.Texto.isEmpty()) {
            const bool outraVez = palavra.count(letra) == palavra.size();
            if (outraVez || QString("sim").startsWith(palavra) || QString("nao").startsWith(palavra)) {
                const bool inteira = palavra == "sim" || palavra == "nao";
                retida_ = inteira ? TDigitado{} : TDigitado{retida_.Texto + tecla.Texto, momento};
                resposta_ = {palavra, momento};
                return true;
            }
        }
        // Shift and the accents come before a letter. A command says that there is no name.
        if (!logo(retida_) || !(tecla.Escreve() || tecla.Codigo == Qt::Key_Shift || tecla.Codigo >= Qt::Key_AltGr))
            retida_ = {};
        resposta_ = {};
        ultima_ = {tecla.Escreve() ? letra : QString(), momento};
        return false;
    }

    /// To be typed before the key that was just let through: what began a name after all.
    QString Retida() { return std::exchange(retida_, {}).Texto; }

private:
    static constexpr quint64 TempoDeUmEngano = 800;

    struct TDigitado {
        QString Texto;
        quint64 Momento = 0;
    };
    TDigitado ultima_, resposta_, retida_;
};

/// Text that is typed where Enter has stopped at a tick box or a button. Its blanks press nothing: that of "Rua Chile",
/// meant for the address after the box, made a new client inactive.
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

/// What is typed or clicked on while a window opens goes to the one below, and Qt drops it; long work spends what is
/// typed meanwhile. The rest of what was being typed must go too, until the hand rests: without its "Insert", a new
/// title would be typed over a stored one.
class TRajada {
public:
    /// In place of a window, for a click.
    static constexpr quint32 DoMouse = 1;

    /// In order, since what is lost is told only once others have come.
    void Chega(quint64 momento, quint32 janela) {
        aCaminho_.insert(std::ranges::upper_bound(aCaminho_, momento, {}, &TAperto::Momento), {momento, janela});
    }

    /// For the click of that moment, which has reached a window.
    void Atendeu(quint64 momento) {
        std::erase_if(aCaminho_, [=](const TAperto& a) { return a.Momento == momento; });
    }

    /// Whether a click that has reached no window came just before.
    bool SegueCliquePerdido(quint64 momento) const {
        return std::ranges::any_of(aCaminho_, [=](const TAperto& a) {
            return a.Janela == DoMouse && a.Momento < momento && momento - a.Momento < DoMouseAsTeclas;
        });
    }

    /// Whether a click from before that moment may yet come. Some window managers hold each one back, while keys go by:
    /// after a pause of the whole computer, a payment would be for the title before.
    bool EsperaClique(quint64 momento) const {
        return std::ranges::any_of(aCaminho_, [=](const TAperto& a) {
            return a.Janela == DoMouse && a.Momento < momento && !a.Prazo.hasExpired();
        });
    }

    /// For the key of that moment, which has reached a window.
    bool Perdeu(quint64 momento) {
        if (momento == 0) return false;
        const auto depois = std::ranges::find_if(aCaminho_, [=](const TAperto& a) { return a.Momento > momento; });
        const std::vector<TAperto> chegaram(aCaminho_.begin(), depois);
        aCaminho_.erase(aCaminho_.begin(), depois);
        // The same key, on its way through the controls.
        if (momento == julgado_) return perdeu_;
        perdeu_ = julgado_ != 0 && perdeu_ && momento - julgado_ < Repouso;
        for (const TAperto& outro : chegaram) {
            const quint64 repouso = outro.Janela == DoMouse ? DoMouseAsTeclas : Repouso;
            if (outro.Janela != chegaram.back().Janela && momento - outro.Momento < repouso) perdeu_ = true;
        }
        julgado_ = momento;
        return perdeu_;
    }

private:
    static constexpr quint64 Repouso = 500, DoMouseAsTeclas = 1000;

    struct TAperto {
        quint64 Momento;
        quint32 Janela;
        QDeadlineTimer Prazo{300};
    };
    /// Sent by X11, and not yet seen by any window.
    std::vector<TAperto> aCaminho_;
    quint64 julgado_ = 0;
    bool perdeu_ = false;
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

    /// Those that a key closes one after the other count together.
    void Fechou(const QWindow* janela) {
        QWindow* dona = janela ? janela->transientParent() : nullptr;
        if (!dona) {
            // Some desktops would choose a chat, as it stays on top, and the colleague would get what is typed next.
            const auto anterior = std::ranges::find_if(emUso_, [=](const QWindow* outra) {
                const QWidget* form = outra && outra != janela ? QWidget::find(outra->winId()) : nullptr;
                return form && form->isVisible() && !form->isMinimized() && !FicaAcima(form->windowFlags());
            });
            if (janela && janela == QGuiApplication::focusWindow() && anterior != emUso_.end())
                (*anterior)->requestActivate();
            return;
        }
        if (janela != abaixo_) fechadas_.clear();
        fechadas_.emplace_back(janela, janela->winId());
        // The last one in use of those that have the same owner: after the guide, what was typed in the activities over
        // the accounts went to the title below them.
        const auto anterior = std::ranges::find_if(emUso_, [=](const QWindow* outra) {
            return outra && outra->isVisible() && EhOuDepende(outra, *dona) && !EhOuDepende(outra, *janela);
        });
        abaixo_ = anterior == emUso_.end() ? dona : anterior->get();
        // At once, as X11 gives nobody the key that is struck before the desktop does it: 2430,10 became 243010.
        if (janela == QGuiApplication::focusWindow()) abaixo_->requestActivate();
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
    void Esquece() { fechadas_.clear(); }

    bool Tem(const QWindow* janela) const {
        return std::ranges::any_of(fechadas_, [=](const auto& fechada) { return fechada.first == janela; });
    }
    /// By its number, as Qt forgets it at once.
    bool Tem(WId janela) const {
        return std::ranges::any_of(fechadas_, [=](const auto& fechada) { return fechada.second == janela; });
    }

    /// Null unless it is open.
    QWindow* Abaixo() const { return abaixo_ && abaixo_->isVisible() ? abaixo_.get() : nullptr; }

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
    QList<std::pair<QPointer<const QWindow>, WId>> fechadas_;
    QPointer<QWindow> abaixo_;
    quint64 desviada_ = 0;
    QKeyCombination ultima_, resposta_;
};

}  // namespace torvic
