#pragma once

#include "platform/widgets/controles.h"
#include "tables/janela/grade_tabela.h"

namespace torvic {

/// The controls that change all the prices of the current price table: by a percentage, on leaving its edit, or from
/// the products' costs, by the button.
class TAjustePreco : public QWidget {
public:
    TAjustePreco(TTabela& tabelas, TGradeTabela* gradeDasTabelas, TGradeTabela* gradeDosPrecos);

private:
    void EdAjustePrecoExit();
    void BtAjusteSigaClick();

    /// Posts what is being typed in the grids, and gives the code of the current table.
    qint64 TabelaAtual();
    void ExigeDaTabela(bool condicao, const QString& coluna, const QString& texto);
    /// Runs the change and tells its count.
    void Ajusta(const std::function<qint64()>& altera);

    TTabela& tabelas_;
    TGradeTabela* gradeDasTabelas_;
    TGradeTabela* gradeDosPrecos_;
    TEdit* EdAjustePrecoSinal = new TEdit({.Largura = 2, .Tamanho = 1});
    TEditNumero* EdAjustePreco = new TEditNumero({.Largura = 8});
    TCheck* CkMargemLucro = new TCheck("em função da margem de lucro");
};

}  // namespace torvic
