#pragma once

#include <QUndoStack>

#include "platform/widgets/form.h"
#include "reports/carga_de_modelos.h"
#include "reports/editor_modelos/rascunho.h"

namespace torvic {

class TPainelPropriedades;
class TPrancheta;

/// The template designer. It opens the request's template, or a new one when there is none of that name, and saves to
/// the program's "fastreport" folder.
class TEditorModelo : public TForm {
public:
    /// Throws `TErro` for a name that is a path, and for a file that is no template.
    explicit TEditorModelo(TPedidoFast pedido);
    ~TEditorModelo() override;

    const TCaminhoNo& Selecao() const { return estado_.Selecao; }

    TPrancheta* const Prancheta;

protected:
    void Mostrou() override;
    void Fechando() override;

private:
    class TPasso;

    struct TEstado {
        TNoModelo Raiz;
        TCaminhoNo Selecao;
    };
    struct TDefeito {
        QString Motivo;
        TCaminhoNo Onde;
    };

    void MontaBarra();
    void MontaCampos();
    /// An arrow key on the page. False for any other.
    bool Seta(const TTecla& tecla);

    /// Makes one step that can be undone. `mudanca` gives what to select. Steps of one `serie` in a row on the same
    /// node, such as the keys of one field, are undone together.
    void Muda(const std::function<TCaminhoNo(TNoModelo&)>& mudanca, const QString& serie = {});
    void Seleciona(const TCaminhoNo& caminho);
    void Exibe();
    void ExibeEstrutura();

    void Inclui(const QString& tipo, const QString& valor);
    void IncluiCampo();
    void IncluiFigura();
    void ExcluiSelecao();
    QString DadosEscolhidos() const;

    std::optional<TDefeito> Defeito() const;
    void ExigeSemDefeito();
    void Visualiza(bool comDados);
    void Grava();

    TPedidoFast pedido_;
    TEstado estado_;
    QUndoStack historico_;
    QTreeWidget* estrutura_;
    QTreeWidget* campos_;
    TPainelPropriedades* propriedades_;
    QAbstractButton* desfazer_ = nullptr;
    QAbstractButton* refazer_ = nullptr;
    /// False when the template already named what the data lack: then it is meant for other data.
    bool confereNomes_ = true;
    bool digitando_ = false;
};

}  // namespace torvic
