#pragma once

#include <QSet>

#include "activities/dados/alteracao.h"
#include "core/janelas/alteracoes.h"
#include "db/acesso/pesquisa.h"
#include "platform/dataset/dataset.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// The activity that is open in the organizer, with its follow-ups: what the window's pages and panels share.
class TFichaDaAtividade {
public:
    explicit TFichaDaAtividade(TForm& janela);

    TForm& Janela;
    /// Where the focus goes back to.
    QWidget* Arvore = nullptr;
    QWidget* Grade = nullptr;

    /// Change it only while no activity is open.
    TVisaoAtividades Visao = AtividadesAtivas;
    /// The one row that the pages edit.
    TDataset AtendCli;
    /// Read-only: follow-ups change by the commands of `activities/dados/`.
    TDataset Andamento;
    /// The next save says in the description who returned the activity.
    bool AnotaRetorno = false;
    /// The client typed was picked in the registry, so the activity's company no longer tells which namesake he is.
    bool ClienteEscolhido = false;

    bool Aberta() const { return AtendCli.Aberto(); }
    /// The row as last read, without what is being typed.
    const TLinha& Lida() const { return lida_; }
    QString Numero() const { return lida_["numero"].Texto(); }
    QString Criador() const { return lida_["atendente"].Texto(); }
    QString Responsavel() const { return lida_["responsavel"].Texto(); }
    TChaveAtividade Chave() const { return {Numero(), Visao}; }

    /// False, with nothing open, when the activity is not in this view or not for this user's eyes.
    bool Abre(const QString& numero);
    void Fecha();
    /// Reads everything again. An edit in progress is kept; an activity that has left is closed.
    void Rele();
    /// `Rele` before a command whose first step depends on what others may have changed meanwhile. Abandons the event
    /// when the activity has left.
    void ExigeEmDia();
    /// `Rele` after a command, of which the list hears too.
    void Alterou();
    /// The columns changed in the present edit.
    std::vector<TCampoValor> Mudancas() const;
    void Grava();
    /// Saves what was typed, if anything, before a command that works on the stored row. Abandons the event when the
    /// save archives the activity.
    void GravaPendente();
    /// Says so when the responsible of the reopened activity has left.
    void AvisaDaReabertura() const;

    /// Reads the follow-ups again, each staying in its place and new ones at the end: a double click may be half way.
    void ReleAndamentos();
    /// Sorts the follow-ups by that field, from now on.
    void OrdenaAndamentos(const QString& campo);

    bool ComPainel() const { return !paineis_.isEmpty(); }
    /// Something is being typed about this activity, so the window must not turn to another.
    bool Ocupada() const { return AtendCli.EmEdicao() || ComPainel(); }

    /// An activity was opened, read again or closed.
    TEvento<> AoCarregar;
    /// After a command on the activity of that `recno`, which may be closed by now.
    TEvento<qint64> AoAlterar;
    TEvento<> AoMudarOcupacao;

private:
    friend class TPainelDaAtividade;

    TSelecao Selecao(const QString& numero) const;
    void MontaAndamento();

    TLinha lida_ = TResultado().Primeira();
    QString ordem_ = "lido";
    /// The client typed in the present edit was in a registry then.
    bool clienteCadastrado_ = false;
    /// What the registry tells of the client, and an activity's contact is until somebody types another.
    QString contatoProposto_;
    QSet<TPainelFlutuante*> paineis_;
};

/// A panel that works on the open activity. That activity stays open under it, or else takes the panel along.
class TPainelDaAtividade : public TPainelFlutuante {
public:
    void setVisible(bool visivel) override;

protected:
    /// `siga` is the command of its button.
    TPainelDaAtividade(TFichaDaAtividade& ficha, const QString& titulo, TAcao siga);

    /// Ends the panel's work after its command went through.
    void Conclui(QWidget* foco);
    /// For what was written to somebody else: an archived activity is on nobody's list.
    void AvisaSeArquivada() const;

    TFichaDaAtividade& ficha_;

private:
    TRetrato retrato_;
};

/// The moment typed, or none for a blank; anything else is refused.
TDataHora MomentoDigitado(TEditData* edit);
/// Makes typing into a read-only control say why nothing happens.
void AvisaCampoCinza(QWidget* controle);
inline constexpr char RecusaDeCampoCinza[] = " os Campos em Cinza não podem ser Alterados !!!";

}  // namespace torvic
