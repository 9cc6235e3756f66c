#pragma once

#include "common/sessao/alcance_em_dia.h"
#include "platform/widgets/form.h"
#include "registry/base/lista_busca.h"
#include "registry/clientes/documentos_da_vida.h"

namespace torvic {

/// Prospects are shown with their activities, and have no money.
enum class TTipoVida { Clientes, Potenciais };

/// The client desk: finds a client as one types, shows what that client owes and has paid, and returns the choice.
class TVidaCliente : public TForm {
public:
    /// `empresa` is that of a client added from here, and of the title that the choice is for, and `nomeLiberacao` the
    /// right that releases a client in debt.
    explicit TVidaCliente(QString empresa = {}, QString nomeLiberacao = "Supervisor",
                          TTipoVida tipo = TTipoVida::Clientes);
    explicit TVidaCliente(TTipoVida tipo) : TVidaCliente({}, {}, tipo) {}

    /// Opens on that client, or on a search for that text, and waits. The first document is for `titulo`, if it
    /// is his. Returns the trade name chosen; empty when the user left without choosing.
    QString VidaMostrar(const QString& cliente, qint64 titulo = 0);
    /// Of the client chosen.
    QString EmpresaDoEscolhido() const { return cliente_["empresa"].Texto(); }

protected:
    bool Teclou(const TTecla& tecla) override;

private:
    void MontaNomes();
    void MontaTudo();
    void MontaDocumentos();
    QWidget* MontaResumo();
    QWidget* MontaDivida();
    QWidget* MontaPaginas();
    QWidget* MontaAbertos();
    QWidget* MontaRecebidos();
    void ExibeCliente();
    void ExibeCabecalho();
    void ExibeTitulos();
    void ExibeDivida();
    /// Of the client on show.
    QString Bloqueio() const;

    void EscolherClick();
    void CadastroClick();

    const QString empresa_;
    const QString nomeLiberacao_;
    const bool potenciais_;
    /// The user may choose a client, but not see one.
    const bool soNomes_;
    /// What the client owes and has paid. The credit left to them is for everybody who chooses one.
    const bool veAbertos_, veRecebidos_;
    TDataset cliente_, abertos_, recebidos_, contatos_, atividades_;
    TListaBusca* lista_;
    TGrade* gradeAbertos_ = nullptr;
    std::optional<TDocumentosDaVida> documentos_;
    QLabel *cabecalho_, *identificacao_, *bloqueio_;
    QLabel *aberto_, *vencido_, *corrigido_, *disponivel_;
    QPushButton *escolher_, *cadastro_, *contrato_;
    TAlcanceEmDia alcance_{*this, [this] { lista_->Atualiza(); }};
};

}  // namespace torvic
