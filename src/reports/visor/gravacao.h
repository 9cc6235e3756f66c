#pragma once

// Saving prepared pages where the user says.

#include "platform/report/exportacao.h"
#include "platform/widgets/painel.h"

class QListWidget;

namespace torvic {

class TEdit;
class TFaixaPaginas;

struct TFormatoArquivo {
    /// Ends the title of the save panel.
    const char* Nome;
    /// Under the program folder; where the choice starts.
    const char* Pasta;
    const char* Extensao;
    const char* Mascara;
    void (*Exporta)(const TDocumento&, const QString&, const TExportacao&);
    /// The others are always saved whole.
    bool ComFaixa = false;
};

inline constexpr TFormatoArquivo FormatoPdf{"PDF", "pdf", ".pdf", "*.pdf", ExportaPdf};
inline constexpr TFormatoArquivo FormatoTxt{"TXT", "txt", ".txt", "*.txt", ExportaTexto};
inline constexpr TFormatoArquivo FormatoXls{"XLS", "xls", ".xlsx", "*.xlsx", ExportaPlanilha};
inline constexpr TFormatoArquivo FormatoHtml{"Html", "htm", ".htm", "*.htm *.html", ExportaHtml, true};

/// Asks for the file in the system's dialog. False when the user gave up; a failure throws.
bool GravaComDialogo(const TDocumento& documento, const TFormatoArquivo& formato, TIntervalo paginas = {});

/// Writes NOME.pdf and its pages as NOME.1.jpg or else p001NOME.jpg, and answers the pictures' paths. `pasta` lies
/// under the program folder and is empty or ends in "/".
QStringList GravaPdfEImagens(const TDocumento& documento, const QString& pasta, const QString& nome, bool numeroNoFim);

/// A viewer's panel of folders, files, pages and file name. It stays open after a failure.
class TPainelGravar : public TPainelFlutuante {
public:
    TPainelGravar(TForm* form, const TDocumento& documento);

    /// Without `sempreExtensao`, only a name with no point gets the format's extension.
    void Abre(const TFormatoArquivo& formato, const QString& titulo, bool sempreExtensao);
    void BtGravarClick();

private:
    void VaiPara(const QString& pasta);

    const TDocumento& documento_;
    TFormatoArquivo formato_ = FormatoPdf;
    bool sempreExtensao_ = false;
    TEdit* pasta_;
    QListWidget* gravarDiretorio_;
    QListWidget* gravarArquivos_;
    TFaixaPaginas* faixa_;
    TEdit* FileName;
};

}  // namespace torvic
