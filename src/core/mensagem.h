#pragma once

#include <QColor>
#include <QString>

#include "base/erro.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"

namespace torvic {

enum class TTipoMensagem {
    Ok,            ///< One button. A warning, or news when its colour is navy or green.
    Pergunta,      ///< Question mark, Sim and Não.
    SimNaoVoltar,  ///< A question that may be left unanswered, with Voltar or Esc.
    ErroSimNao,    ///< Exclamation mark, Sim and Não.
    Stop,          ///< Something was barred.
    Liberado,      ///< Something succeeded.
};

/// `Nao` is also the answer of `Ok`; `Stop`, `Liberado` and Voltar give `Nenhuma`.
enum class TResposta { Nenhuma, Sim, Nao };

struct TMensagem {
    /// One that begins with ",", "." or a blank gets the user's nickname in front; any other stands as it is.
    QString Texto;
    QString Titulo = "Atenção";
    TTipoMensagem Tipo = TTipoMensagem::Ok;
    /// The accent at the side of the box, whose text is always dark on white.
    QColor Cor = Cores::Vermelho;
    /// Seconds until the window answers by itself: Sim, where there is such a button.
    int Tempo = 0;
    int Largura = 0;
    /// A question otherwise opens on Não.
    bool FocoNoSim = false;
    /// Asked in the middle of a row: whoever looks at her paper types the next field, and "S/N 12" is no Sim.
    bool SobreODigitado = false;
    /// At least 600 pixels wide.
    bool Larga = false;
    /// Wide, and not kept above other programs' windows.
    bool JanelaComum = false;
    /// Takes the focus afterwards, and then the event is abandoned, unless the kind is `Pergunta`.
    QWidget* ControleFoco = nullptr;
    /// Also goes to the activity log.
    bool Registrar = false;
    QWidget* ControleFrente = nullptr;
    /// The window's top edge; centred when 0.
    int Topo = 0;
};

/// Every message and question of the program. Waits for the answer.
TResposta Mensagem(TMensagem mensagem);
/// `Mensagem` of the kind `Pergunta`. True for Sim.
bool Pergunta(TMensagem mensagem);

/// The text as a message shows it, for a label or the middle of another text.
QString ComUsuario(const QString& texto);

// Short forms.

/// A red "Atenção"; the event goes on.
void Adverte(const QString& texto);

/// A red "Atenção", then the focus goes to `controle`, if any, and the event is abandoned.
[[noreturn]] void Recusa(const QString& texto, QWidget* controle = nullptr);

/// `Recusa` unless the condition holds.
void Exige(bool condicao, const QString& texto, QWidget* controle = nullptr);

/// Good news, on navy.
void Informa(const QString& texto, const QString& titulo = "Informativo");

/// A yellow "Responda-me", which opens on Não unless `padrao` says otherwise. True for Sim.
bool Confirma(const QString& texto, TResposta padrao = TResposta::Nao);
/// The same under another title.
bool Confirma(const QString& texto, const QString& titulo);
/// One asked as soon as a field or a row is left, while the next one is typed, or the Alt+S that is to save them.
bool ConfirmaEntreCampos(const QString& texto, const QString& titulo = "Responda-me");
/// One that opens on Sim unless `padrao` says otherwise, and also offers Voltar, which aborts.
bool ConfirmaOuVolta(const QString& texto, TResposta padrao = TResposta::Sim);

/// Refuses a text that is no date, naming it by `rotulo`. A two-digit year is of this century.
void ValidaData(const QString& texto, const QString& rotulo, QWidget* controle = nullptr);
void ValidaDataHora(const QString& texto, const QString& rotulo, QWidget* controle = nullptr);

}  // namespace torvic
