#pragma once

/// The editor's floating panels that serve one table each.
namespace torvic {

class TDataset;
class TForm;
class TPainelFlutuante;

/// Asks for a range of envelope numbers, adds them and reloads `envelopes`.
TPainelFlutuante* PainelGerarNumeros(TForm* form, TDataset& envelopes);

/// Asks for a kit's name. No file format is defined for the import, so "Siga" is grey.
TPainelFlutuante* PainelImportarCsv(TForm* form);

}  // namespace torvic
