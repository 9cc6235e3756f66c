/*
 * Finds out whether a window holds unsaved work and asks before it is lost or overwritten. Bound
 * controls are judged through their dataset's edit state, unbound ones by comparing their texts
 * with those that `TRetrato` took earlier. The questions share one pattern: a yes lets the caller
 * go on, while a refusal either returns false or abandons the event, so that the code after the
 * call does not run.
 */
#include "core/janelas/alteracoes.h"

#include <QApplication>
#include <QCheckBox>
#include <QRadioButton>

#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "platform/texto.h"
#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

QHash<const QWidget*, QString> TextosDe(const QWidget& area) {
    QHash<const QWidget*, QString> textos;
    for (const QWidget* controle : area.findChildren<QWidget*>()) {
        if (const auto* nosso = dynamic_cast<const TControleDeDados*>(controle)) {
            // Read-only controls are left out, since the user cannot have typed there.
            if (!nosso->SomenteLeitura()) textos[controle] = nosso->Texto();
        } else if (qobject_cast<const QCheckBox*>(controle) || qobject_cast<const QRadioButton*>(controle)) {
            textos[controle] = controle->property("checked").toString();
        }
    }
    return textos;
}

constexpr char Descarta[] = ", descarta o que não foi gravado ?";

}  // namespace

void PerguntaSeGrava(const TAcao& grava) {
    if (ConfirmaOuVolta(", deseja gravar as alterações antes de sair ?")) grava();
}

bool TemAlteracoes(TDataset& dados) {
    return dados.EmEdicao() && (dados.Modificado() || dados.TemDigitacao());
}

TDataset* EdicaoAberta(const QWidget& janela) {
    for (const QWidget* controle : janela.findChildren<QWidget*>()) {
        const auto* vinculado = dynamic_cast<const TControleDeDados*>(controle);
        const auto* grade = dynamic_cast<const TGrade*>(controle);
        TDataset* dados = vinculado ? vinculado->Dataset() : grade ? grade->Dataset() : nullptr;
        if (dados && dados->EmEdicao()) return dados;
    }
    return nullptr;
}

void EncerraEdicao(TDataset& dados, const TAcao& grava) {
    // Esc or Voltar abandons the event here, so `Cancela` is not reached and the edit stays open.
    // After Não, `Cancela` drops the changes.
    if (TemAlteracoes(dados)) PerguntaSeGrava(grava ? grava : [&] { dados.Grava(); });
    dados.Cancela();
}

void ExigeDescarte() {
    if (!Confirma(Descarta)) Aborta();
}

bool ConfirmaDescarte(TDataset& dados) {
    return !TemAlteracoes(dados) || Confirma(Descarta);
}

void ConfirmaEscNaInclusao(TGrade* grade, TAcao cancelar) {
    AoTeclar(grade, [grade, cancelar = std::move(cancelar)](const TTecla& tecla) {
        // In an open cell Esc takes back that cell alone.
        if (tecla != Qt::Key_Escape || grade->window()->focusWidget() != grade) return false;
        TDataset* dados = grade->Dataset();
        if (!dados || !dados->Incluindo()) return false;
        if (ConfirmaDescarte(*dados)) cancelar();
        // The key is taken even when the user refuses, so the grid does not act on Esc by itself.
        return true;
    });
}

void ConfirmaDigitado(TDataset& dados, const TCampo& campo, const QString& pergunta) {
    // Read before the question, whose dialog takes the focus.
    auto* digitando = dynamic_cast<TControleDeDados*>(QApplication::focusWidget());
    if (ConfirmaEntreCampos(pergunta)) return;
    // With no other change in the row, the whole edit can go.
    if (!dados.Modificado()) dados.Cancela();
    // It would stay in the cell of a row with other changes, and the next key ask about it again.
    if (digitando && digitando->Campo() == &campo)
        Depois(dynamic_cast<QWidget*>(digitando), [digitando] { digitando->Descarta(); });
    Aborta();
}

void ConfirmaTrocaDoNovo(TDataset& dados, const QString& coluna, const QString& dosOutros) {
    struct TNovo {
        bool Incluindo = false;
        qint64 Recno = 0;
        /// In this edit. The save may put its capitals or its punctuation in order.
        QString Aceito;
    };
    // Shared by the handlers, which live on after this function returns.
    const auto novo = std::make_shared<TNovo>();
    dados.DepoisDeEditar += [novo] { novo->Aceito.clear(); };
    // Noted before the save, while `Incluindo` still tells a new row from an edited one.
    dados.AntesDeGravar += [&dados, novo] { novo->Incluindo = dados.Incluindo(); };
    // Any save but that of a new row sets 0, which ends the special care for the last one added.
    dados.DepoisDeGravar += [&dados, novo] { novo->Recno = std::exchange(novo->Incluindo, false) ? dados.Recno() : 0; };
    dados[coluna].AoValidar += [&dados, novo, dosOutros](TCampo& campo) {
        const QString antes = campo.ValorAnterior().Texto().trimmed();
        const QString agora = campo.Texto().trimmed();
        const bool oNovo = novo->Recno > 0 && dados.Recno() == novo->Recno;
        if (dados.Incluindo() || antes.isEmpty() || Iguais(antes, agora)) return;
        // Emptying the column is asked about in the new row alone.
        if (!oNovo && (dosOutros.isEmpty() || agora.isEmpty())) return;
        // Compares letters and digits only: after a yes to "12-3", a save that turns it into "123"
        // does not ask again.
        if (!novo->Aceito.isEmpty() && Iguais(SoLetrasNumeros(novo->Aceito), SoLetrasNumeros(agora))) return;
        ConfirmaDigitado(dados, campo,
                         oNovo ? ", [" + antes + "] já foi gravado. Deseja trocá-lo por [" + agora +
                                     "] ?\n\nPara incluir outro, responda Não e tecle Insert."
                               : dosOutros.arg(antes, agora));
        // Reached only after a yes, since a refusal abandons the event. With `Recno` at 0 the row
        // counts from now on as any other.
        novo->Aceito = agora;
        if (oNovo) novo->Recno = 0;
    };
}

void TRetrato::Tira(const QWidget* area) {
    area_ = area;
    textos_ = TextosDe(*area);
}

bool TRetrato::Mudou() const {
    if (!area_) return false;
    const auto agora = TextosDe(*area_);
    // A control that is not in the picture is compared with itself, and so counts as unchanged.
    return std::ranges::any_of(agora.keys(), [&](const QWidget* c) { return agora[c] != textos_.value(c, agora[c]); });
}

}  // namespace torvic
