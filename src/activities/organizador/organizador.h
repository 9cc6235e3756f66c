#pragma once

#include "activities/dados/filtro.h"
#include "activities/organizador/ficha.h"

namespace torvic {

class TAcompanhamentoDaAtividade;
class TAnexosDaAtividade;
class TArvoreDeAtividades;
class TFiltroDoOrganizador;
class TImpressaoDeAtividades;
class TInclusaoDeAtividade;
class TPagamentosDaAtividade;
class TPaginasDaAtividade;

/// The activity organizer: the tree of what the filter selects, beside the pages of the activity chosen in it.
class TOstrelaOrganizerGestaoAtividade : public TForm {
public:
    TOstrelaOrganizerGestaoAtividade();
    ~TOstrelaOrganizerGestaoAtividade() override;

    /// Shows the one organizer, filtered as asked.
    static void MostraTela(const TAberturaOrganizador& abertura);
    /// Brings an open organizer forward, with its list as of now; a new one lists what the user follows.
    static void MostraDoUsuario();

protected:
    void TeclouEsc() override;
    void Fechando() override;

private:
    void MontaBarra();
    QWidget* MontaLista();
    QWidget* MontaPaginas();

    void Filtra(const TVisaoAtividades& visao);
    void MontaTree();
    void MostraNova(const QString& numero);
    void ExibeLista();
    void TreeAtividadeChange();
    void ExibeAtividade();
    void PreenchePaginas();
    void PgChange();
    void AtualizaComandos();

    void BtSalvarClick();
    void BtAtivoClick();
    void ExcluirClick();

    TFichaDaAtividade ficha_{*this};
    TListaDeAtividades lista_;

    TArvoreDeAtividades* const arvore_;
    TPaginasDaAtividade* const paginas_;
    TAcompanhamentoDaAtividade* const acompanhamento_;
    TAnexosDaAtividade* const anexos_;
    TPagamentosDaAtividade* const pagamentos_;
    TMemo* const RicCompleto = new TMemo({.SomenteLeitura = true});
    QTabWidget* PgSub;
    QSplitter* detalhe_;
    QLabel* const cabecalho_ = Faixa();
    QLabel* const convite_ = Nota("Escolha uma atividade na árvore, ou tecle Insert para incluir uma.");

    TFiltroDoOrganizador* const filtro_;
    TInclusaoDeAtividade* const inclusao_;
    TImpressaoDeAtividades* const impressao_;
    QAbstractButton *salvar_, *cancelar_, *incluir_, *filtrar_, *visao_, *excluir_, *refresh_;
};

}  // namespace torvic
