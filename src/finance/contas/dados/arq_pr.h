#pragma once

#include "finance/contas/dados/conferencia.h"
#include "finance/contas/mesa.h"
#include "finance/titulos/encargos.h"
#include "finance/titulos/nomes.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The titles of the accounts form, with the rules of inserting, editing, saving and deleting them.
class TArqPr {
public:
    explicit TArqPr(TMesaDeContas& mesa);

    TDataset RecPag;

    /// Locks the fields that the user may not change in the form's view, and returns the columns that it shows.
    std::vector<TColunaGrade> AplicaVisao();
    /// To be called when the list is loaded. Clients' own rates and days of grace count only under a filter.
    void ReiniciaEncargos(bool filtroAtivo);

    /// Any other way of inserting is refused unless the list is empty.
    void Inclui();
    /// For a command that has a right of its own: the rule that guards edits does not run.
    void EditaSemRegras();
    /// Ends such an edit, when its save did not go through, unless the user could have begun it by typing.
    void CancelaEdicaoIndevida();
    void Grava(const TPostagem& postagem);
    void GravaEFicaNoTitulo();
    /// The history that a new title of this view gets, given its result centre and chart account.
    QString HistoricoPadrao() const;

    /// A panel is working on the current title.
    bool Bloqueado = false;
    bool HouveGravacao = false;
    /// Runs in the transaction of whichever save ends the present edit, with the title as stored.
    std::function<void(const TTitulo&)> AoGravarEstaEdicao;

    struct TMudanca {
        qint64 Recno = 0;
        /// 1 for an insert, -1 for a delete.
        int Titulos = 0;
        /// Other rows were written too, so the list is out of date.
        bool Outros = false;
        /// The connection was lost at the commit, so only the list can tell whether it happened.
        bool Incerta = false;
    };
    /// When a save or a delete is about to write. A new title has `recno` 0.
    TEvento<qint64> AntesDeMudar;
    /// After a save or a delete.
    TEvento<TMudanca> AoMudar;
    /// The current row now shows what another workstation made of it.
    TEvento<> AoReler;

private:
    /// The firm's defaults for new titles of one family.
    struct TPadroes {
        QString Principal, Secundario, Forma, Conta, Historico, Cliente, Lancamento;
    };

    void LePadroes();
    void DefineCampos();
    TAtraso Atraso(const TRegistro& linha);
    void AborteInclusao();
    void RecPagAfterInsert();
    /// The account that the settings propose for its titles.
    QString ContaDaEmpresa(const QString& empresa) const;
    /// A title may go over to another company, as with a client of that one. Its slip must not go out in the name of
    /// the former one.
    void PropoeConta(const QString& empresa);
    /// A title's history may be its result centre or its chart account, and follows it until it is typed over.
    void PropoeHistorico();
    /// A new title that was left unsaved overnight would be born late.
    void RenovaVencimento(TData hoje);
    void ExigeEditavel() const;
    void RecPagBeforeEdit();

    void GravaTitulo();
    void GravaNaTransacao(TDataHora agora);
    /// The stored title. Throws when it is no longer what this edit goes by.
    TTitulo TravaParaEditar(const TTitulo& editado);
    /// Returns what the time stamps of the rows that go with it are set to.
    TSql EscreveLinha(const TTransacaoDeTitulos& transacao, const TTitulo& travado, TDataHora agora);
    void ExcluiTitulo();
    /// Runs `escrita`. When the title was changed elsewhere: message, the row as it is now, abort.
    void RecusandoConflito(const TAcao& escrita);

    TMesaDeContas& mesa_;
    std::map<TTipoTitulo, TPadroes> padroes_;
    bool rateioCadastrado_;
    bool contaComCnab_;

    TEncargosDosClientes encargos_;
    bool filtroAtivo_ = false;

    bool semGuarda_ = false;
    QString empresaEscolhida_;
    /// None for a stored title whose history repeats nothing, or may only be added to.
    std::optional<QString> historicoProposto_;
    /// The day whose date the title being entered proposes.
    TData proposta_;
    /// The title as it was when its edit began.
    TTitulo visto_;
    /// Those typed in this edit: a question or a panel may stay open between their check and the save.
    TNomesVistos nomesDigitados_;
    TPostagem postagem_;
    TDecisoes decisoes_;
    TMudanca mudanca_;
};

}  // namespace torvic
