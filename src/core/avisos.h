#pragma once

#include <QColor>
#include <QString>

#include "platform/widgets/aparencia/estilo.h"

/// Windows that tell what is going on. Those that do not wait paint at once. Work that takes a while tells of itself,
/// as a `TTrabalhoLongo`.
namespace torvic {

enum class TTipoAviso {
    Passo,   ///< Adds a line to the running notice, which opens if need be, and does not wait.
    Ok,      ///< Adds the line to those on show and waits for Ok.
    OkNovo,  ///< Replaces the running notice by a fresh one and waits for Ok.
};

struct TAviso {
    QString Texto;
    TTipoAviso Tipo = TTipoAviso::Passo;
    /// The accent of a notice is that of its first line: `CorFundo`, or `CorFonte` where that is white or black.
    QColor CorFundo = Cores::Branco;
    QColor CorFonte = Cores::Texto;
    /// Takes the focus afterwards.
    QWidget* Controle = nullptr;
    /// Seconds until Ok presses itself.
    int Tempo = 0;
};

void Aviso(const TAviso& aviso);
inline void Aviso(const QString& passo) {
    Aviso(TAviso{.Texto = passo});
}
void FechaAviso();

/// A short notice that closes after `segundos`, or with 0 stays until closed. An empty text closes it.
void MostraAlerta(const QString& texto, int segundos = 0);
/// Closes it for a user who pressed Esc: it does not take the keyboard. False when there is none.
bool DispensaAlerta();

struct TPassoProgresso {
    /// An empty title or text leaves the one on show.
    QString Titulo;
    QString Texto;
    /// The number of steps; read when the window opens.
    int Maximo = 0;
    /// Above 0, the position of a small second gauge, whose maximum is the first such value.
    int Secundario = 0;
    int Topo = 0;
};

/// Opens the progress window if need be and advances it by one step. For the other editions, whose work makes one call
/// a step and has no scope to hold a `TTrabalhoLongo`, in which everything here waits.
void MostraProgresso(const TPassoProgresso& passo);
void FechaProgresso();

}  // namespace torvic
