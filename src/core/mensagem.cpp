/*
 * Shows the program's messages and questions, and turns the answers into control flow. The short
 * functions fill in a `TMensagem` and go through `Mensagem`, which adds the user's name, logs if
 * asked, shows the dialog and puts the focus back. `Recusa`, and with it `Exige` and the date
 * checks, ends by abandoning the event, so the code after a failed check does not run.
 */
#include "core/mensagem.h"

#include <QApplication>
#include <QPointer>

#include "base/data.h"
#include "core/avisos/display.h"
#include "core/avisos/pecas.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

void ExigeData(bool valida, const QString& rotulo, QWidget* controle) {
    Exige(valida, " " + rotulo + " está Incorreta, por favor Verifique.", controle);
}

/// "Deseja excluir este registro ?" must not stand over a list that the wheel has taken away from it.
void MostraRegistrosAtuais() {
    const QWidget* janela = QApplication::activeWindow();
    if (!janela) return;
    for (QTableView* tabela : janela->findChildren<QTableView*>())
        if (auto* grade = dynamic_cast<TGrade*>(tabela)) grade->MostraLinhaAtual();
}

}  // namespace

TResposta Mensagem(TMensagem mensagem) {
    // Done first, so that the log holds the text as the user sees it.
    mensagem.Texto = ComUsuario(mensagem.Texto);
    // QPointer, because either control may be destroyed while the dialog is open; it then reads as
    // null.
    const QPointer<QWidget> frente = mensagem.ControleFrente;
    const QPointer<QWidget> foco = mensagem.ControleFoco;
    if (mensagem.Registrar) {
        Navegacao.GravaLog("msg:" + mensagem.Titulo, mensagem.Texto);
        Navegacao.GravaLog("Informativo Recebido", mensagem.Texto);
    }
    RetiraAlertaPassageiro();
    MostraRegistrosAtuais();
    // The lambda bounds the life of `semProgresso`, which is gone again before the focus is set.
    const TResposta resposta = [&] {
        const TTrabalhoLongo::TRecolhido semProgresso;
        return TDisplayTorvic(mensagem).Pergunta();
    }();
    if (frente) frente->raise();
    Foco(foco);
    // Naming a control to focus makes a message a refusal; a `Pergunta` must return its answer
    // instead.
    if (mensagem.ControleFoco && mensagem.Tipo != TTipoMensagem::Pergunta) Aborta();
    return resposta;
}

bool Pergunta(TMensagem mensagem) {
    mensagem.Tipo = TTipoMensagem::Pergunta;
    // Any answer but Sim, closing without one included, counts as no.
    return Mensagem(mensagem) == TResposta::Sim;
}

QString ComUsuario(const QString& texto) {
    // A leading comma, full stop or space marks where the name goes: with user ANA, ", deseja sair
    // ?" becomes "ANA, deseja sair ?". Without a user, ", - falta o valor" becomes "Falta o
    // valor".
    if (texto.isEmpty() || !QString(",. ").contains(texto[0])) return texto;
    if (!Variaveis.UsuarioAtivo.isEmpty()) return Variaveis.UsuarioAtivo + texto;
    QString resto = texto.mid(1).trimmed();  // nobody is logged in yet
    if (resto.startsWith("- ")) resto.remove(0, 2);
    return resto.left(1).toUpper() + resto.mid(1);
}

void Adverte(const QString& texto) {
    // Names no control, so the caller goes on afterwards.
    Mensagem({.Texto = texto});
}

void Recusa(const QString& texto, QWidget* controle) {
    Mensagem({.Texto = texto, .ControleFoco = controle});
    // Needed when `controle` is null; with a control, `Mensagem` has already abandoned the event.
    Aborta();
}

void Exige(bool condicao, const QString& texto, QWidget* controle) {
    if (!condicao) Recusa(texto, controle);
}

void Informa(const QString& texto, const QString& titulo) {
    Mensagem({.Texto = texto, .Titulo = titulo, .Cor = Cores::Marinho});
}

bool Confirma(const QString& texto, TResposta padrao) {
    return Pergunta(
        {.Texto = texto, .Titulo = "Responda-me", .Cor = Cores::Amarelo, .FocoNoSim = padrao == TResposta::Sim});
}

bool Confirma(const QString& texto, const QString& titulo) {
    return Pergunta({.Texto = texto, .Titulo = titulo, .Cor = Cores::Amarelo});
}

bool ConfirmaEntreCampos(const QString& texto, const QString& titulo) {
    return Pergunta({.Texto = texto, .Titulo = titulo, .Cor = Cores::Amarelo, .SobreODigitado = true});
}

bool ConfirmaOuVolta(const QString& texto, TResposta padrao) {
    const TResposta resposta = Mensagem({.Texto = texto,
                                         .Titulo = "Responda-me",
                                         .Tipo = TTipoMensagem::SimNaoVoltar,
                                         .Cor = Cores::Amarelo,
                                         .FocoNoSim = padrao == TResposta::Sim});
    // So a false from here is an explicit Não, never a closed dialog.
    if (resposta == TResposta::Nenhuma) Aborta();
    return resposta == TResposta::Sim;
}

void ValidaData(const QString& texto, const QString& rotulo, QWidget* controle) {
    // Text that cannot be read as a date gives an empty one, and that is what gets refused.
    ExigeData(!TData::DeBrasileiro(texto.trimmed().toStdString()).Vazia(), rotulo, controle);
}

void ValidaDataHora(const QString& texto, const QString& rotulo, QWidget* controle) {
    ExigeData(!TDataHora::DeBrasileiro(texto.trimmed().toStdString()).Vazia(), rotulo, controle);
}

}  // namespace torvic
