#pragma once

#include "finance/contas/painel_de_contas.h"
#include "finance/impressos/listagens.h"
#include "platform/widgets/controles/marcas.h"
#include "reports/modelos.h"

namespace torvic {

/// Where every printout of the accounts form starts.
class TPainelImprimir : public TPainelDeContas {
public:
    explicit TPainelImprimir(TMesaDeContas& mesa);

private:
    /// One line of the list.
    struct TEntrada {
        QString Texto;
        /// Empty for a listing, and for a template of the firm's.
        void (TPainelImprimir::*Rotina)() = nullptr;
        std::optional<TListagem> Listagem{};
        /// Offers "Apenas os selecionados".
        bool Seleciona = true;
    };

    static std::vector<TEntrada> EntradasDe(TTipoTitulo tipo);

    void EscolheImpressao(TModoRelatorio modo);
    void CbTipoListagemClick();
    void ImprimirClick();

    const TEntrada& Escolhida() const;
    TTitulosAListar Titulos() const;
    void Executa(TPedidoFast pedido);

    void GeraArquivo();
    void Fatura();
    void FaturaCompleta();
    void ListagemFr3();
    void TotalPor();

    QListWidget* const CbTipoListagem = new QListWidget;
    TCheck* const CkApenasSelecionado = new TCheck("Apenas os selecionados");
    TCheck* const CkFr3 = new TCheck("Fast report");
    TModoRelatorio modo_ = TModoRelatorio::Visualizar;
    /// The view for which the choice was made.
    TTipoTitulo tipo_ = TTipoTitulo::Nenhum;
    std::vector<TEntrada> entradas_;
    /// The one that was chosen on the list. Its party is the one whom a template addresses, also after the list was
    /// read again without it.
    TTitulo escolhido_;
};

}  // namespace torvic
