#pragma once

// Which printer the program prints on. The list always holds `ImpressoraPdf`, so there is always one.

#include <QStringList>

#include "platform/report/impressao.h"
#include "platform/system/impressao/impressoras.h"
#include "platform/system/impressao/raw_printer.h"
#include "platform/widgets/form.h"

namespace torvic {

class TCombo;

/// Printers are held by their installed names, which stay right when the system's list changes.
struct TImpressoras {
    /// The choice list: the installed names, trimmed and in upper case.
    QStringList NomeImpressora;
    /// The printer chosen in the dialog or by a setting; templates print on it. Empty: the default one.
    QString ImpressoraEscolhida;
    /// The printer last used, which a viewer offers first. Empty: the default one.
    QString NomeImpressoraAtual;
    /// The program's own default. Empty: the system's.
    QString ImpressoraPadrao;
    /// The paper of the current printer, upright, in millimetres.
    double LarguraPapel = 210;
    double ComprimentoPapel = 297;
    TRAWPrinter PrintDos;

    // The system's side.
    std::function<QStringList()> Instaladas = ImpressorasInstaladas;
    std::function<void(const TDocumento&, const TTrabalhoImpressao&)> Envia = ImprimeDocumento;
};

extern TImpressoras Impressoras;

/// Builds the choice list and takes the current printer. Once, at start-up.
void CarregaImpressoras();

/// The current printer's installed name, also kept in `NomeImpressoraAtual`. One that is gone gives way to the default.
QString GuardaImpressoraAtual();
/// The same name as settings store it: in upper case, without quotes. For the other editions.
QString ImpressoraAtual();

/// Reads the current printer's paper into `LarguraPapel` and `ComprimentoPapel`.
QSizeF LeTamanhoPapel();

/// Makes `ImpressoraEscolhida`, if any, the default of this program. The system's own default is never changed.
void DefineImpressoraPadrao();

/// Makes the printer of that name, case and outer blanks apart, the chosen one; the default one when it is not
/// installed.
void EscolheImpressora(const QString& nome);

/// Whether a printer named in a setting is installed. A missing one is logged under `contexto` and, with `avisar`,
/// told to the user. An empty name is false and silent.
bool VerificaImpressora(const QString& nome, bool avisar = false, const QString& contexto = "Impressora");

class TFrmEscolherImpressora : public TForm {
public:
    TFrmEscolherImpressora();

    TCombo* NomeImpressora;

private:
    void BtSigaClick();
};

void EscolheImpressoraForm();

/// Prints prepared pages, by default on the current printer. The PDF entry asks where to save them; false when the user
/// gives that up.
bool ImprimePaginas(const TDocumento& documento, TTrabalhoImpressao trabalho = {});

}  // namespace torvic
