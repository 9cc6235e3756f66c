#pragma once

#include "finance/boletos/boletos.h"
#include "platform/dataset/dataset.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Previews, prints or saves the slips of the work table, or writes their remittance. Fill the table first
/// (`GravaBoletos`). It stays open after each output, so that the same slips can be printed and then sent.
class TBoletoBancario : public TForm {
public:
    TBoletoBancario();

    TDataset ArqBoleto;
    /// On, Siga writes the remittance. A caller that only prints hides it.
    TCheck* const CkLote = new TCheck("Arquivo de Lote ( Lazer ou DeskJet )");

protected:
    void Fechando() override;

private:
    void MostraResumo();
    void SigaBoletoClick();
    void Imprime(const std::vector<TBoleto>& boletos);
    void Remete(const std::vector<TBoleto>& boletos);

    QLabel* const conta_ = Faixa();
    QLabel* const total_ = Legenda();
    TMemo* const instrucoes_ = new TMemo({.Linhas = 4});
    TRadio* const saida_ = new TRadio("Boletos", {.Itens = {"Visualizar", "Imprimir", "Salvar em PDF"}, .Colunas = 3});
    /// Slips whose titles were not open to begin with, such as the second copy of a paid one.
    QStringList segundasVias_;
    /// The instructions that the last output carried.
    QString emitidas_;
};

}  // namespace torvic
