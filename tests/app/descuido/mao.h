#pragma once

#include <QDeadlineTimer>
#include <QMap>
#include <QPointer>
#include <QSet>
#include <QTimer>

#include <random>

#include "app/descuido/dedos.h"
#include "platform/sql/conexao.h"

namespace torvic {

class TDataset;

/// A careless hand: it presses, double-clicks, drags and scrolls at random over the windows on the screen, and types at
/// random after every message. It fails the test when a stored title changes that was neither under the pointer nor
/// under the cursor that the keys went to, unless a question was answered with Sim.
class TMao : public QObject {
public:
    explicit TMao(unsigned semente);

    /// Opens the window again and again, as it gets closed, until that many gestures were made; then closes all.
    void Passeia(const std::function<void()>& abre, int gestos);

private:
    bool eventFilter(QObject* alvo, QEvent* evento) override;
    void Toca(const QWidget* controle, const QPoint* ponto);
    void TocaAtual(const TDataset* dados);

    void Tique();
    void Gesto();
    void Digita(int teclas);
    void Larga();
    QPoint UmPonto();
    QPoint UmPontoDe(const QWidget& area);

    void Confere();
    void Acusa(const QString& oQue);
    /// What each stored title holds, but for its mark, and for the number that Boleto gives to all listed and its time.
    QMap<qint64, QString> Gravados();
    /// What was typed into titles and is not yet stored.
    static QMap<qint64, QSet<QString>> Digitados();

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }
    template <class TLista>
    auto UmDe(const TLista& lista) {
        return lista[Sorteia(std::ssize(lista))];
    }
    void Anota(const QString& gesto);

    std::mt19937 dados_;
    TDedos dedos_;
    TConexao conexao_;
    QTimer relogio_;
    int restam_ = 0;
    bool haviaMensagem_ = false;
    /// Until it expires the hand rests, or a message would take no answer from it. Then it presses one of its buttons.
    QDeadlineTimer descanso_{0};
    bool descansou_ = false;
    QStringList diario_;

    QMap<qint64, QString> gravados_;
    /// All that was typed into each title since its edit began.
    QMap<qint64, QSet<QString>> digitados_;
    /// The titles touched by the last gesture and by the one before it, since a handler may run a moment later.
    QSet<qint64> tocados_, antes_;
    /// Titles whose typed values were found in order, and which may be stored at any time.
    QSet<qint64> emEdicao_;
    /// Gestures since a question was answered with Sim, or a name was changed.
    int desdeOSim_ = 1000;
    qint64 renomes_ = 0;
};

}  // namespace torvic
