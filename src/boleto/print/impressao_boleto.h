#pragma once

#include <QImage>
#include <QString>
#include <functional>

#include "boleto/motor_boleto.h"

class QIODevice;

namespace torvic::boleto {

/// `fiNenhum` is the printer or the preview.
enum class TFiltroImpressaoBoleto { fiNenhum, fiPDF, fiHTML, fiJPG };
using enum TFiltroImpressaoBoleto;

using TEventoObterLogo = std::function<void(QImage& logo, int numeroBanco)>;

/// The settings and the file names of the output of slips. It only checks: `TImpressaoBoletoRelatorio` draws.
/// Every failure is a `TErro`, and leaves the settings as they were. What nothing here calls is for the other
/// editions.
class TImpressaoBoleto : public TSaidaBoleto {
public:
    TFiltroImpressaoBoleto Filtro = fiNenhum;
    bool MostrarPreview = true;
    /// Asks for printer, pages and copies before printing without a preview.
    bool MostrarSetup = true;
    bool MostrarProgresso = true;
    /// Empty: the current printer.
    QString PrinterName;
    /// Printed along the left edge of every slip.
    QString SoftwareHouse;
    /// The PDF of one title is named after its document number.
    bool CalcularNomeArquivoPDFIndividual = true;
    /// Only kept: no output is protected by it.
    QString PdfSenha;
    QString TituloPreview;
    /// Supplies the bank's logo in place of the file.
    TEventoObterLogo OnObterLogo;

    int NumCopias() const { return copias_; }
    void SetNumCopias(int copias) { copias_ = std::max(1, copias); }
    /// By default "logos" (or "Logos") in the program folder.
    QString DirLogo() const;
    void SetDirLogo(const QString& pasta);
    /// A whole path: the folder is by default the program's, and the name "boleto".
    QString NomeArquivo() const;
    void SetNomeArquivo(const QString& nome) { nomeArquivo_ = nome.trimmed(); }

    void ImprimeTitulos() override;
    virtual void ImprimeTitulosEmStream(QIODevice* stream);

    // These three change the extension of `NomeArquivo` for good.
    void GravaPDF();
    void GravaHTML();
    /// One bitmap for each page: boleto001.bmp and so on.
    void GravaJPG();

    /// `indice` counts from 0.
    void GravaPDFDoTitulo(int indice);
    void GravaPDFEmStream(QIODevice* stream);
    void GravaPDFDoTituloEmStream(int indice, QIODevice* stream);
    /// The only title being output, or -1 for all.
    int IndiceTituloUnico() const { return indiceTituloUnico_; }
    QString NomeArquivoPDFIndividual(const QString& base, int indice) const;

    /// A missing file leaves the picture as it is.
    void CarregarLogo(QImage& logo, int numeroBanco) const;
    QString ArquivoLogo() const;
    QString TituloRelatorio() const;

protected:
    const TMotorBoleto& Motor() const;
    const TTitulo& Titulo(int indice) const;
    /// Of `NomeArquivo`. `extensao` has its dot, or is empty to remove it.
    void TrocaExtensao(const QString& extensao);

private:
    void ExigeTitulos() const;
    void ComFiltro(TFiltroImpressaoBoleto filtro, const std::function<void()>& saida);
    void Grava(TFiltroImpressaoBoleto filtro, const QString& extensao);

    int copias_ = 1;
    int indiceTituloUnico_ = -1;
    QString dirLogo_;
    QString nomeArquivo_;
};

}  // namespace torvic::boleto
