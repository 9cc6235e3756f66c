/*
 * Collects the settings of a print job and offers them as a widget or as a complete dialog. Inicia
 * must come first, as it fills the controls and the page count; Confirma then reads them back into
 * a new TTrabalhoImpressao. ImprimeComDialogo shows the whole sequence.
 */
#include "reports/visor/escolha_impressao.h"

#include <QBoxLayout>

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "reports/impressoras.h"
#include "reports/visor/faixa_paginas.h"

namespace torvic {

TEscolhaImpressao::TEscolhaImpressao(const QString& titulo, bool comCopias)
    : NomeImpressora(new TCombo),
      faixa_(new TFaixaPaginas("Faixa de Impressão")),
      copias_(new TEditNumero({.Casas = 0, .Largura = 5})) {
    NomeImpressora->setObjectName("NomeImpressora");
    NomeImpressora->setMinimumWidth(340);
    copias_->setMaxLength(3);
    auto* coluna = new QVBoxLayout(this);
    coluna->setContentsMargins({});
    coluna->addWidget(Grupo(titulo, {Linha({{"Nome:", NomeImpressora}, {"Cópias", copias_}})}));
    coluna->addWidget(faixa_);
    // Hidden, not left out, so Inicia and Confirma can use it in both cases and the copies asked
    // for by the job still come back.
    copias_->setVisible(comCopias);
    // The Enter that chooses the printer would print all pages there, before anybody could say which.
    NomeImpressora->AoEscolher += [this] { Foco(VizinhoNoFoco(this, NomeImpressora, true)); };
}

void TEscolhaImpressao::Inicia(int paginas, const TTrabalhoImpressao& trabalho) {
    NomeImpressora->DefineItens(Impressoras.Instaladas());
    NomeImpressora->DefineTexto(trabalho.Impressora.isEmpty() ? GuardaImpressoraAtual() : trabalho.Impressora);
    // A job with zero or negative copies starts at 1; Confirma applies the same lower limit to
    // what was typed.
    copias_->DefineValor(std::max(1, trabalho.Copias));
    faixa_->Inicia(paginas);
    // Has no control on the screen and is kept only to be returned by Confirma.
    nome_ = trabalho.Nome;
}

TTrabalhoImpressao TEscolhaImpressao::Confirma(const QString& tituloDaRecusa) const {
    const TTrabalhoImpressao trabalho{.Impressora = NomeImpressora->Texto(),
                                      .Nome = nome_,
                                      .Paginas = faixa_->Intervalo(tituloDaRecusa),
                                      .Copias = std::max(1, static_cast<int>(copias_->Inteiro()))};
    // Reached only after the page range was accepted, so a refused one leaves the current printer
    // as it was.
    Impressoras.NomeImpressoraAtual = trabalho.Impressora;
    return trabalho;
}

bool ImprimeComDialogo(const TDocumento& documento, const TTrabalhoImpressao& trabalho) {
    TForm dialogo("Impressão", "DialogoImpressao");
    auto* escolha = new TEscolhaImpressao("Impressora", true);
    escolha->Inicia(documento.TotalPaginas(), trabalho);
    dialogo.Monta({escolha});
    TTrabalhoImpressao escolhido;
    dialogo.Atalho(Qt::Key_Return, dialogo.Rodape()->Adiciona("Imprimir ( Enter )", "imprimir", [&] {
        // Confirma comes before accept(), so a refused range keeps the dialog open for correction.
        escolhido = escolha->Confirma();
        dialogo.accept();
    }));
    dialogo.Rodape()->Adiciona("Cancela ( Esc )", "saida", [&] { dialogo.close(); });
    // Nothing is printed unless the dialog was accepted. The answer is also false when
    // ImprimePaginas returns false.
    return dialogo.Executa() && ImprimePaginas(documento, escolhido);
}

}  // namespace torvic
