/*
 * Keeps announced keys and clicks in one queue and joins Qt's events to them as they come. Anuncia
 * and AnunciaClique make the entries, Chega and Retem attach copies of the events, and Anda takes
 * entries off the front and hands them to obedece_ once pronto_ agrees. A single-shot timer runs
 * Anda again after it had to stop, and rodadas_ counts those runs, so that a missing event does
 * not hold up the rest for ever. After a loss, perdeu_ and repouso_ keep the presses that follow
 * closely from being obeyed.
 */
#include "platform/widgets/fila_de_entrada.h"

#include <QInputMethodEvent>

#include <algorithm>

namespace torvic {

TFilaDeEntrada::TFilaDeEntrada(std::function<bool(const TEntrada&)> pronto,
                               std::function<void(const TEntrada&)> obedece)
    : pronto_(std::move(pronto)), obedece_(std::move(obedece)) {
    tenta_.setSingleShot(true);
    tenta_.setInterval(5);
    connect(&tenta_, &QTimer::timeout, this, [this] {
        ++rodadas_;
        Anda();
    });
}

void TFilaDeEntrada::Anuncia(QEvent::Type tipo, quint64 momento, WId janela, bool semEfeito) {
    fila_.push_back({{tipo, momento, janela}, 0, {}, semEfeito});
    tenta_.start();
    // Gives whatever Qt still owes four new rounds in QtTemMais.
    rodadas_ = 0;
    // Until the event posted below comes back to event(), a letter is taken for the work of this
    // last key.
    nova_ = true;
    // Before the letters that a service has sent by then.
    QCoreApplication::postEvent(this, new QEvent(QEvent::User), Qt::HighEventPriority);
}

bool TFilaDeEntrada::event(QEvent* evento) {
    if (evento->type() == QEvent::User) nova_ = false;
    return QObject::event(evento);
}

void TFilaDeEntrada::AnunciaClique(quint64 momento, quint32 doX11, const TLugar& lugar, bool semEfeito) {
    // With ComQt false the click does not count in QtTemMais. Anda waits for its Prazo of a second
    // instead, unless VemClique sets the flag first.
    fila_.push_back({{QEvent::MouseButtonPress, momento, lugar[1]}, doX11, lugar, semEfeito, false});
    tenta_.start();
}

bool TFilaDeEntrada::VemClique(quint32& momento, TLugar& lugar) {
    constexpr quint32 UmMomento = 50;  // beside an open list it comes a little later
    // The difference is unsigned: a click told of at 1000 matches a moment of 1049, but neither
    // 1050 nor 999, which wraps to a huge number.
    const auto clique =
        std::ranges::find_if(fila_, [&](const TNaFila& e) { return !e.ComQt && momento - e.DoX11 < UmMomento; });
    if (clique == fila_.end()) return false;
    clique->ComQt = true;
    rodadas_ = 0;
    momento = static_cast<quint32>(clique->Momento);
    // Of one that was held back, X11 tells where the pointer is by now.
    if (lugar[1] == clique->NoX11[1]) lugar = clique->NoX11;
    return true;
}

void TFilaDeEntrada::Chega(const QKeyEvent& tecla, WId janela) {
    auto sua = std::ranges::find_if(fila_, [&](const TNaFila& e) {
        return e.Eventos.empty() && e.Tipo == tecla.type() && e.Momento == tecla.timestamp();
    });
    if (sua == fila_.end()) {  // not announced, or given up, as a service was slow to answer
        // With 100 and 300 in the queue, a key of 200 goes between them. One without a time goes
        // last.
        const auto seguinte = std::ranges::find_if(
            fila_, [&](const TNaFila& e) { return tecla.timestamp() != 0 && e.Momento > tecla.timestamp(); });
        sua = fila_.insert(seguinte, TNaFila{{tecla.type(), tecla.timestamp(), janela}});
    }
    sua->Eventos.emplace_back(tecla.clone());
    Anda();
}

bool TFilaDeEntrada::Chega(const QString& letra) {
    const auto tecla = nova_ && !fila_.empty() ? fila_.end() - 1 : std::ranges::find_if(fila_, Espera);
    if (tecla == fila_.end() || !Espera(*tecla)) return false;
    auto evento = std::make_shared<QInputMethodEvent>();
    evento->setCommitString(letra);
    // A letter made at once becomes the event of that key. A service's letter goes in front of the
    // waiting press, which keeps waiting until PoeLetra.
    if (nova_)
        tecla->Eventos = {evento};
    else
        fila_.insert(tecla, TNaFila{{QEvent::InputMethod, tecla->Momento, tecla->Janela, {evento}}});
    rodadas_ = 0;
    Anda();
    return true;
}

void TFilaDeEntrada::PoeLetra() {
    const TNaFila letra = std::move(fila_.front());
    fila_.pop_front();
    auto tecla = std::ranges::find_if(fila_, Espera);
    if (tecla == fila_.end()) tecla = fila_.insert(fila_.begin(), letra);
    // As a press, the letter does not lead Anda back here.
    tecla->Tipo = QEvent::KeyPress;
    tecla->Eventos = letra.Eventos;
    // If the next press has its event already, it is a plain key and stays.
    const auto segunda = std::find_if(tecla + 1, fila_.end(), [](const TNaFila& e) {
        const auto* outra = e.Eventos.empty() ? nullptr : dynamic_cast<const QKeyEvent*>(e.Eventos[0].get());
        return e.Tipo == QEvent::KeyPress && !(outra && outra->key() == Qt::Key_Shift);
    });
    if (segunda != fila_.end() && Espera(*segunda)) fila_.erase(segunda);
}

bool TFilaDeEntrada::Retem(const QMouseEvent& mouse, WId janela, bool naSua) {
    const bool soltou = mouse.type() == QEvent::MouseButtonRelease;
    auto clique = std::ranges::find_if(fila_, [&](const TNaFila& e) {
        if (!soltou) return e.EhClique() && e.Momento == mouse.timestamp();
        return e.EhClique() && !e.Eventos.empty() && e.Eventos.back()->type() != QEvent::MouseButtonRelease;
    });
    if (clique == fila_.end()) {
        // A release without its press is kept only while Qt still owes an event, and then goes to
        // the front.
        if (!soltou || !QtTemMais()) return false;
        clique = fila_.insert(fila_.begin(), TNaFila{{QEvent::MouseButtonPress, mouse.timestamp(), janela}});
    }
    if (clique->Eventos.empty()) clique->Lugar = mouse.globalPosition();
    clique->Eventos.emplace_back(mouse.clone());
    // Here Qt delivers the event itself, so the entry is dropped without obedece_.
    if (naSua && clique == fila_.begin() && !QtTemMais() && pronto_(*clique)) {
        fila_.pop_front();
        repouso_ = 0;
        return false;
    }
    tenta_.start();  // the second half of a double click follows at once
    return true;
}

void TFilaDeEntrada::Passa(WId janela) {
    for (auto entrada = fila_.begin(); entrada != fila_.end() && !entrada->EhClique(); ++entrada)
        entrada->Janela = janela;
}

void TFilaDeEntrada::Perde(const TEntrada& entrada) {
    perdeu_ = entrada.Momento;
    repouso_ = entrada.EhClique() ? RepousoDoClique : Repouso;
}

// A key lost after the click sets repouso_ to 500, and so ends this.
bool TFilaDeEntrada::SegueCliquePerdido(quint64 momento) const {
    return repouso_ == RepousoDoClique && momento - perdeu_ < repouso_;
}

bool TFilaDeEntrada::Perdeu(quint64 momento) {
    // Each lost press prolongs the loss. After a click lost at 1000, presses at 1900 and 2300 are
    // lost too, but one at 2800 is 500 later and is obeyed.
    if (momento - perdeu_ >= repouso_) repouso_ = 0;
    if (repouso_ != 0) Perde({QEvent::KeyPress, momento});
    return repouso_ != 0;
}

bool TFilaDeEntrada::QtTemMais() const {
    constexpr int RodadasDoQt = 4;
    return rodadas_ < RodadasDoQt &&
           std::ranges::any_of(fila_, [](const TNaFila& e) { return e.ComQt && e.Eventos.empty(); });
}

void TFilaDeEntrada::Anda() {
    while (!fila_.empty()) {
        TNaFila& primeira = fila_.front();
        const bool veio = !primeira.Eventos.empty();
        tenta_.start();  // also for the window that this one may open
        // On return the timer is running and tries again. An entry without its event goes on from
        // here only when its rounds or its Prazo have run out.
        if (QtTemMais() || (veio ? !pronto_(primeira) : !primeira.ComQt && !primeira.Prazo.hasExpired())) return;
        if (primeira.Tipo == QEvent::InputMethod) {
            PoeLetra();
            continue;
        }
        // It leaves the queue before it is obeyed, since obedece_ may lead back here and change
        // the queue.
        const TNaFila entrada = std::move(primeira);
        fila_.pop_front();
        // Releases and clicks are obeyed even during a loss; only presses are put to Perdeu.
        if (!veio) {
            if (!entrada.SemEfeito) Perde(entrada);
        } else if (entrada.Tipo != QEvent::KeyPress || !Perdeu(entrada.Momento)) {
            obedece_(entrada);
        }
    }
}

}  // namespace torvic
