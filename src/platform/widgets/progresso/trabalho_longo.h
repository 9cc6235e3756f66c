#pragma once

#include <QString>

#include <functional>
#include <memory>

class QAbstractButton;
class QLabel;
class QWidget;

namespace torvic {

class TGauge;

/// The controls of a window that shows its own progress. Only the gauge is required.
struct TMostrador {
    TGauge* Gauge = nullptr;
    QLabel* Texto = nullptr;
    /// Needs no handler: the work enables it and watches it. Without one the work cannot be cancelled.
    QAbstractButton* Cancelar = nullptr;
    /// Not for work that begins by itself, over a window which somebody may be about to leave.
    bool EscCancela = true;
    /// Hears of each key and click that no window gets, but for the Esc that cancels and clicks on this one.
    std::function<void()> AoPerderComando;
};

/// Long work, for the length of a scope. The work stays on this thread. Meanwhile the windows paint, no timer or
/// periodic task runs, and the only input taken is Cancelar, Esc or closing the window, all of which cancel.
///
///     TTrabalhoLongo trabalho("Arquivando títulos");
///     TTransacao transacao(conexao);
///     for (int i = 0; i < meses; ++i) {
///         trabalho.Etapa(NomeDoMes(i));
///         trabalho.Avanca(i, meses);
///         ArquivaMes(conexao, i);
///     }
///     transacao.Confirma();
///
/// Cancelling throws `TAborto`, which undoes the transaction on its way out and ends the event quietly; catch it to say
/// what was done so far. It comes out of `Etapa`, `Avanca` and `Respira`, and out of a slow SQL statement: on any
/// connection the windows paint while the server works, and a select, or a write inside a `TTransacao`, is interrupted.
/// Other statements, the commit among them, always run to their end.
///
/// Ask before the scope and tell after it. Work begun inside other work is cancelled with it and opens no window.
class TTrabalhoLongo {
public:
    enum TModo {
        Cancelavel,
        /// Has no Cancelar, and a cancel of the work around it waits for its end.
        Inteiro,
    };

    /// Shown in a small window of its own, which opens only if the work takes a while.
    explicit TTrabalhoLongo(const QString& titulo, TModo modo = Cancelavel, std::function<void()> aoPerderComando = {});
    explicit TTrabalhoLongo(const TMostrador& mostrador);
    TTrabalhoLongo(const TTrabalhoLongo&) = delete;
    TTrabalhoLongo& operator=(const TTrabalhoLongo&) = delete;
    ~TTrabalhoLongo();

    /// Says what is being done.
    void Etapa(const QString& texto);
    /// Moves the gauge; a total of 0 (not known) leaves it where it is. Cheap enough to call for every row.
    void Avanca(qint64 feito, qint64 total);
    /// `Avanca` as the progress callback of a transfer or a report. Valid while this object lives.
    std::function<void(qint64 feito, qint64 total)> Andamento();

    /// Whether the user has asked it to stop.
    bool Cancelado() const;

    /// For a loop that has no progress to tell, or does not know its caller. Does nothing outside long work.
    static void Respira();
    static bool EmCurso();
    /// Whether all input goes to it, and none to a question that it has opened.
    static bool TomaEntrada();

    /// A stretch that must not stop half way, such as writes to MyISAM tables. A cancel waits for its end.
    class TSemCancelar {
    public:
        TSemCancelar();
        TSemCancelar(const TSemCancelar&) = delete;
        TSemCancelar& operator=(const TSemCancelar&) = delete;
        ~TSemCancelar();
    };

    /// Takes the progress window away while another, which needs the user, is open.
    class TRecolhido {
    public:
        TRecolhido();
        TRecolhido(const TRecolhido&) = delete;
        TRecolhido& operator=(const TRecolhido&) = delete;
        ~TRecolhido();

    private:
        QWidget* janela_;
    };

private:
    class TEstado;

    std::unique_ptr<TEstado> estado_;
};

}  // namespace torvic
