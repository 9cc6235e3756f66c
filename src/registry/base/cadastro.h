#pragma once

#include "common/sessao/alcance_em_dia.h"
#include "core/navegacao.h"
#include "platform/widgets/form.h"
#include "registry/base/campos.h"
#include "registry/base/impressos.h"
#include "registry/base/lista_busca.h"

namespace torvic {

struct TDireitosCadastro {
    bool Incluir;
    bool Alterar;
    bool Excluir;
};

struct TDefinicaoCadastro {
    QString Titulo;
    /// The title while it is open only to add one name.
    QString TituloInclusao;
    QString Nome;
    TRegrasCadastro Regras;
    TDireitosCadastro Direitos;
    TBusca Busca;
    std::vector<TColunaGrade> Colunas;
    QString DicaBusca;
};

/// The row that was added in a registry, or changed there after it had been opened on it; `Recno` is 0 when none was.
struct TFichaGravada {
    qint64 Recno = 0;
    QString Nome;
};

/// What the registries share: a searchable list at the left and the chosen row, on pages, at the right. Typing in a
/// field starts the edit; the list is locked until the row is saved or the edit is cancelled.
class TCadastro : public TForm {
public:
    /// Shows the row of that name, or starts one with it; with no name, the list.
    void Posiciona(const TAberturaCadastro& abertura);

protected:
    explicit TCadastro(TDefinicaoCadastro definicao);

    /// With a name, or when modal, the registry is waited for in a window of its own, and tells what was saved there;
    /// else the one list is brought forward.
    template <class T>
    static TFichaGravada Edita(const TAberturaCadastro& abertura) {
        if (!abertura.Modal && abertura.Nome.trimmed().isEmpty()) {
            if (T* aberto = FormAberto<T>()) {
                aberto->TrazParaFrente();
                aberto->alcance_.Mudou();  // colleagues may have changed what it shows
                return {};
            }
            auto form = std::make_unique<T>();
            form->Posiciona(abertura);
            form.release()->Mostra();
            return {};
        }
        T form;
        form.Posiciona(abertura);
        form.Executa();
        return form.gravada_;
    }

    /// Returns the page.
    QWidget* AdicionaPagina(const QString& titulo, const TItens& itens);
    /// A button of this registry's own, after the shared ones.
    QToolButton* AdicionaComando(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica = {});
    /// "Imprimir": a card for each row that the search selects.
    void AdicionaImpressao(bool permitida, TFichaImpressa ficha);
    /// "Etiquetas", the mailing labels of the same rows, and "Configurar".
    void AdicionaEtiquetas(bool permitidas);
    /// The control of a field, or null.
    QWidget* ControleDoCampo(const QString& campo) const;
    /// There is a row, and it is stored as it is shown.
    bool Gravado() const { return !Ficha.Vazio() && !Ficha.EmEdicao(); }
    /// Saves the row; a refusal takes the focus to its field.
    void Grava();
    void ConfirmaRenome();
    /// Asks before the client goes out of the user's sight, to another seller.
    void ConfirmaVendedor();
    /// After a command wrote the table behind the row's back.
    void Relista() { lista_->Atualiza(); }

    /// Fills in what a new row starts with, beyond its company.
    virtual void Incluiu() {}
    /// The row, or its state, changed: what is not bound to it catches up here.
    virtual void Exibiu() {}
    /// The place for questions, before the transaction.
    virtual void VaiGravar() {}
    /// After the user confirmed the deletion, before the transaction.
    virtual void VaiExcluir() {}
    /// After a row was saved or deleted.
    virtual void Mudou() {}

    void Mostrou() override;
    void Fechando() override;
    void TeclouEsc() override;
    void keyPressEvent(QKeyEvent* evento) override;
    void mousePressEvent(QMouseEvent* evento) override;

    /// Holds the one row on show.
    TDataset Ficha;
    const TCamposFicha Campos{Ficha};
    QTabWidget* const Paginas;

private:
    void MontaBarra();
    void AbreFicha();
    void RecomecaPaginas();
    void AtualizaEstado();
    void Inclui(const TAberturaCadastro& abertura);
    void FocaChave();
    void ExigeConcluida() const;
    void TeclouIncluir();
    bool ViraPagina();

    void GravarClick();
    void CancelarClick();
    void ExcluirClick();
    void Terminou();

    const TDefinicaoCadastro definicao_;
    TListaBusca* lista_;
    QLabel* cabecalho_;
    QWidget* comandos_;
    QToolButton *incluir_, *alterar_, *gravar_, *cancelar_, *excluir_;
    /// Opened only to add one name, and closes when that is done.
    bool soInclusao_ = false;
    qint64 posicionada_ = 0;
    TFichaGravada gravada_;
    TAlcanceEmDia alcance_{*this, [this] { lista_->Atualiza(); }};
};

}  // namespace torvic
