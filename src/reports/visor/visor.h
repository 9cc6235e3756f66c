#pragma once

#include "platform/report/impressao.h"
#include "platform/report/visor_paginas.h"
#include "platform/widgets/form.h"
#include "reports/saida.h"

namespace torvic {

class TEdit;
class TEscolhaImpressao;
class TPainelGravar;

/// What every viewer shares: the pages, the keys, the print and save panels, and the bar. Printing, the pages and the
/// zoom come first; each viewer adds its exports, the e-mail and what it alone has; the calculator ends the bar. It
/// opens maximised.
class TVisorRelatorio : public TForm {
public:
    const TDocumento& Documento() const { return *documento_; }

    TVisorPaginas* Paginas;
    QLabel* LblPreviewPage;
    TEdit* SpZoom;
    /// What the print panel offers first.
    TTrabalhoImpressao Trabalho;

protected:
    struct TConfiguracao {
        QString Titulo;
        QString Nome;
        /// "%1" is the page and "%2" the number of pages.
        QString TextoPagina;
        /// Per cent.
        int PassoZoom;
        int ZoomMinimo = 10;
        QString Imprimir = "Imprima";
        QString Anterior = "Anterior";
        QString Proxima = "Próxima";
        QString GrupoImpressora = "Impressora";
        QString RotuloImprimir = "Imprimir ( Enter )";
        QString TituloDaRecusa = "Atenção";
        bool ComCopias = false;
    };

    TVisorRelatorio(TConfiguracao configuracao, TDocumento documento, TSaidaRelatorio saida);

    /// Asks for the file in the system's dialog.
    void BotaoPdf();
    /// `numeroNoFim`: see `GravaPdfEImagens`.
    void BotaoEmail(bool numeroNoFim = false);
    /// With the captions of "top" and "bottom".
    void BotoesDeRolagem(const QString& cima, const QString& baixo);
    /// Ends the bar and shows the first page.
    void Conclui(int zoom);

    /// By default, opens the print panel.
    virtual void Imprime();
    virtual QString TextoDoZoom(int zoom) const;

    void Amplia(int passos);
    bool Teclou(const TTecla& tecla) override;
    void Fechando() override;

    TPainelGravar* PnGravar;

private:
    void MontaBarra();
    void MontaPainelImpressao();
    void SigaImpressaoClick();
    void Atualiza();

    const TConfiguracao configuracao_;
    std::shared_ptr<const TDocumento> documento_;
    TSaidaRelatorio saida_;
    TPainelFlutuante* escolherImpressora_;
    TEscolhaImpressao* escolha_;
};

/// Brings back the form and the control that a report's caller named, if they still exist.
void VoltaAoChamador(const TSaidaRelatorio& saida);

}  // namespace torvic
