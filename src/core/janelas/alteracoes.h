#pragma once

#include <QHash>

#include "platform/widgets/guarda.h"

/// No window throws typed work away unasked. Call one of these from `Fechando`, which every way of closing goes
/// through.
namespace torvic {

class TCampo;
class TDataset;
class TGrade;

/// "deseja gravar as alterações antes de sair ?". Sim runs `grava`, whose refusal keeps the window open, and Não
/// returns. Esc and Voltar abandon the event, and so go back to the edit.
void PerguntaSeGrava(const TAcao& grava);

/// Whether the row holds something typed and not saved, a text that its field would refuse included.
bool TemAlteracoes(TDataset& dados);

/// The dataset that is being edited in that window, or null.
TDataset* EdicaoAberta(const QWidget& janela);

/// Leaves the dataset out of edit: asks when it has changes, and saves with `grava`, or else with `Grava`.
void EncerraEdicao(TDataset& dados, const TAcao& grava = {});

/// For work that only its own command can save: abandons the event unless the user agrees to lose it.
void ExigeDescarte();

/// True when the row holds nothing typed, or the user agrees to lose it.
bool ConfirmaDescarte(TDataset& dados);

/// Makes Esc in a new row of the grid do what the window's Cancelar does, and ask before if something was typed there.
void ConfirmaEscNaInclusao(TGrade* grade, TAcao cancelar);

/// Asks about what was just typed into that field. Without a yes it gets back what it had, and the event is abandoned.
void ConfirmaDigitado(TDataset& dados, const TCampo& campo, const QString& pergunta);

/// Asks before that column of the row just added gets another value. To be called for the first column of a grid: Enter
/// on the last one saves the row and stays there, and whoever enters one after another would type the next over it.
/// With `dosOutros`, a question with "%1" for the old value and "%2" for the new, it asks that before any other stored
/// row changes.
void ConfirmaTrocaDoNovo(TDataset& dados, const QString& coluna, const QString& dosOutros = {});

/// For a window of unbound controls: what they held when it was loaded or last saved.
///
///     void Fechando() override { if (retrato_.Mudou()) PerguntaSeGrava([this] { Grava(); }); }
class TRetrato {
public:
    /// Takes the picture of the edits, memos, combos and check boxes in `area`.
    void Tira(const QWidget* area);
    /// False before the first `Tira`.
    bool Mudou() const;

private:
    const QWidget* area_ = nullptr;
    QHash<const QWidget*, QString> textos_;
};

}  // namespace torvic
