#pragma once

#include "platform/widgets/painel.h"

/// The editor's floating panels, but for the filter.
namespace torvic {

class TDataset;
class TEdit;
class TTabela;

/// Offers the kinds of listing, and hands the one chosen to `imprime`.
TPainelFlutuante* PainelImprimir(TForm* form, QStringList tipos, std::function<void(const QString&)> imprime);

/// Asks for a range of envelope numbers, adds them and reloads `envelopes`.
TPainelFlutuante* PainelGerarNumeros(TForm* form, TDataset& envelopes);

/// Asks for a kit's name. No file format is defined for the import, so "Siga" is grey.
TPainelFlutuante* PainelImportarCsv(TForm* form);

/// Copies the items of the current kit to a product that the user looks up.
class TPainelClonarKit : public TPainelFlutuante {
public:
    TPainelClonarKit(TForm* form, TTabela& kits, QWidget* gradeDosItens);

    /// With the current kit's company, and no product.
    void Abre();

private:
    void BtClonePesquisaClick();
    void BtSigaClonarClick();
    void ExigeOutroProduto(const QString& codigo) const;

    TTabela& kits_;
    QWidget* gradeDosItens_;
    TEdit* EdClonarEmpresa;
    TEdit* EdClonarCodigo;
    TEdit* EdClonarDescricao;
};

}  // namespace torvic
