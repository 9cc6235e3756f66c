#pragma once

#include "finance/contas/visao.h"
#include "finance/titulos/titulo.h"
#include "platform/dataset/dataset.h"
#include "platform/widgets/form.h"

namespace torvic {

class TGrade;

/// What a posting of the current title is to do beyond the usual.
struct TPostagem {
    /// Off, the title is stored as it stands: no check, no question and no change of type.
    bool ComRegras = true;
    /// Runs in the transaction of the save, after the title was written. It gets the title as stored.
    std::function<void(const TTitulo&)> Junto;
};

/// The accounts form as its dataset, its panels and its dialogs see it.
class TMesaDeContas {
public:
    virtual TForm& Janela() = 0;
    virtual TGrade& Grade() = 0;
    /// The listed titles, with every column of `recpag`.
    virtual TDataset& RecPag() = 0;
    virtual const TVisao& Visao() const = 0;
    TTipoTitulo TipoAtual() const { return Visao().Tipo; }
    /// The title under the cursor, as edited so far. All empty when the list is.
    TTitulo TituloAtual() { return TTitulo::De(RecPag().Atual()); }

    /// Before it is settled, asks which title is meant if the user neither went to it, nor named it in the filter, nor
    /// entered it last: the program may have brought the cursor there. So it does for a command on one that is out of
    /// sight. Aborts when it is not the one; a payment that was typed in it is dropped.
    virtual void ConfirmaBaixa(bool digitada = false) = 0;
    /// Nobody did so, and a question about the title has to name it.
    virtual bool NinguemEscolheu() = 0;

    /// The titles of the view and filter in use, with their order and limit.
    virtual TSelecao Lista() const = 0;
    /// The legal name that the client filter found, when it works on legal names; otherwise empty.
    virtual QString RazaoSocialFiltro() const = 0;
    /// The filter in use, in words.
    virtual QString DescricaoFiltro() const = 0;
    /// How many titles of the filter the list leaves out, as it may show only the first ones.
    virtual qint64 NaoListados() const = 0;
    /// Lists those too.
    virtual void ListaTodos() = 0;
    /// The `recno` of those that are still on show although a save took them out of the filter, in order.
    virtual std::vector<qint64> ForaDoFiltro() const = 0;
    /// The `recno` of those on show that a command on the whole list takes, in order.
    virtual std::vector<qint64> DaListaInteira() const = 0;
    /// Loads the list again, with its count and total, and stays on the current title.
    virtual void Recarrega() = 0;
    /// The same before the list goes to somebody on paper, with the titles that are grouped on top still there.
    virtual void AtualizaParaImprimir() = 0;
    /// Shows the marks as they now are, with their count and total. One settled meanwhile no longer counts.
    virtual void MostraMarcas() = 0;

    /// Posts the title if it is being edited. Aborts when the save is refused.
    virtual void Grava(const TPostagem& postagem = {}) = 0;
    /// The same before a command on the current title. When the save takes that title off the list, it tells the user
    /// and aborts, or the command would fall on the next one.
    virtual void GravaEFicaNoTitulo() = 0;
    /// Opens the lookup that the key (F3 to F6) has on the selected column. False when it has none.
    virtual bool PesquisaNaColuna(int tecla) = 0;
    /// Focuses the control or grid column of a title's field; with none, the grid.
    virtual void Foca(const QString& campo = {}) = 0;
    /// Locks grid, footer and commands while a panel works on the current title. A title posted meanwhile skips the
    /// checks of what was typed, which it has passed already.
    virtual void BloqueiaTitulos(bool bloqueia) = 0;

    virtual QAbstractButton* Botao(TComando comando) = 0;
    /// Gives a button its action. One without an action is grey.
    virtual void Liga(TComando comando, TAcao acao) = 0;

    /// Opens the panel that posts the difference between the expected and the paid value of the title being saved.
    /// The save is abandoned after the call, with the title still in edit.
    std::function<void(TMoeda diferenca)> Diferenca;
    /// The last due date that was typed is months past, and rightly so: whoever enters old debts one after another is
    /// asked at the first.
    bool EntramAntigos = false;
    /// Opens the print panel for listings that go straight to the printer.
    TAcao ImprimeDireto;

protected:
    ~TMesaDeContas() = default;
};

/// A panel or a set of commands that joins the accounts form and lives as long as it does.
class TOperacaoDeContas {
public:
    virtual ~TOperacaoDeContas() = default;
};

/// Creates them all. Each ties itself to its buttons.
std::vector<std::unique_ptr<TOperacaoDeContas>> CriaOperacoes(TMesaDeContas& mesa);

}  // namespace torvic
