#pragma once

#include "platform/report/impressao.h"
#include "platform/report/visor_paginas.h"
#include "platform/widgets/form.h"
#include "reports/relatorio.h"

namespace torvic {

class TEdit;
class TEscolhaImpressao;
class TPainelGravar;

/// What the three viewers of visores.h share: the pages, the keys, the print and save panels, and the groups of
/// buttons from which each one builds its bar. It opens maximised.
class TVisorRelatorio : public TForm {
public:
    const TDocumento& Documento() const { return *documento_; }

    TVisorPaginas* Paginas;
    QLabel* LblPreviewPage;
    /// Null in a viewer without a zoom box.
    TEdit* spZoom = nullptr;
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
        QString GrupoImpressora = "Impressora";
        QString RotuloImprimir = "Imprimir ( Enter )";
        QString TituloDaRecusa = "Atenção";
        bool ComCopias = false;
    };

    TVisorRelatorio(TConfiguracao configuracao, TDocumento documento, TSaidaRelatorio saida);

    void BotaoImprimir(const QString& rotulo);
    /// `numeroNoFim`: see `GravaPdfEImagens`.
    void BotaoEmail(bool numeroNoFim);
    /// With the captions of "previous" and "next".
    void BotoesDePagina(const QString& anterior, const QString& proxima);
    /// With the captions of "top" and "bottom".
    void BotoesDeRolagem(const QString& cima, const QString& baixo);
    /// With `textoDoZoom`, a box between the buttons shows the zoom.
    void BotoesDeZoom(std::function<QString(int zoom)> textoDoZoom = {});
    void BotaoCalculadora();
    /// Ends the bar and shows the first page.
    void Conclui(int zoom);

    void Amplia(int passos);
    bool Teclou(const TTecla& tecla) override;
    void Fechando() override;

    TPainelGravar* pnGravar_;

private:
    void MontaPainelImpressao();
    void SigaImpressaoClick();
    void Atualiza();

    const TConfiguracao configuracao_;
    std::shared_ptr<const TDocumento> documento_;
    TSaidaRelatorio saida_;
    std::function<QString(int)> textoDoZoom_;
    TPainelFlutuante* escolherImpressora_;
    TEscolhaImpressao* escolha_;
};

/// Brings back the form and the control that a report's caller named, if they still exist.
void VoltaAoChamador(const TSaidaRelatorio& saida);

}  // namespace torvic
