#pragma once

#include "common/dialogs/f3.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"
#include "tables/dados/tabela.h"

namespace torvic {

/// The main or the detail grid of the editor: pick lists, colours, F3, and the showing of the table's refusals.
class TGradeTabela : public TGrade {
public:
    explicit TGradeTabela(TTabela& tabela);

    void Incluir();
    void Alterar();
    void Cancelar();
    /// Goes to the column in which nothing typed replaces what is stored without a question.
    void VaiAoNome();
    /// F3 on the selected column.
    void Consultar();
    /// Highlights the title of the field at that place, or of the first one shown after it.
    void DestacaCampo(int indice);

    QWidget* GradeDoDetalhe = nullptr;

protected:
    /// On a column with a lookup it does what F3 does.
    void mouseDoubleClickEvent(QMouseEvent* evento) override;

private:
    bool Teclou(const TTecla& tecla);
    void MostraRecusa(const TRecusa& recusa, const TFormaRecusa& forma);

    TTabela& tabela_;
};

/// The lookup for the context's row, still without a target.
TAjudaF3 PedidoDeBusca(const TBuscaFicha& busca, const TContextoTabela& contexto);

/// The colours by which a table shows the state of a row.
void PintaCelula(TPintorTabela pintor, const TRegistro& linha, const TCampo& campo, TCelula& celula);

}  // namespace torvic
