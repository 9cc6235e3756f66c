#pragma once

#include <QColor>
#include <QString>

#include "platform/widgets/aparencia/estilo.h"

/// Windows that tell what is going on. Those that do not wait paint at once, and may be used inside long work.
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

/// Shows the running notice's gauge at `feitos` of `total`; a total of 0 hides it. Does nothing with no notice open.
void ProgressoDoAviso(int feitos, int total);

/// A short notice that closes after `segundos`, or with 0 stays until closed. An empty text closes it.
void MostraAlerta(const QString& texto, int segundos = 0);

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

/// Opens the progress window if need be and advances it by one step.
void MostraProgresso(const TPassoProgresso& passo);
/// Opens the progress window if need be and sets it to 0 of `maximo`.
void IniciaProgresso(int maximo, const QString& titulo = {});
void FechaProgresso();

/// The progress window for the length of a scope, so that an error or an abort closes it too. It only shows: work
/// that may take long, or that the user may give up, is a `TTrabalhoLongo`.
class TProgresso {
public:
    TProgresso(const QString& titulo, int maximo) { IniciaProgresso(maximo, titulo); }
    ~TProgresso() { FechaProgresso(); }
    TProgresso(const TProgresso&) = delete;
    TProgresso& operator=(const TProgresso&) = delete;

    void Avanca(const QString& texto = {}) { MostraProgresso({.Texto = texto}); }
};

}  // namespace torvic
