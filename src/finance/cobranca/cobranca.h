#pragma once

#include <QStackedWidget>

#include "common/titulos/em_dia.h"
#include "finance/cobranca/painel_devedor.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// The collection desk: the clients in debt at the left, the chosen one at the right.
class TCobranca : public TForm {
public:
    TCobranca();

    /// Clears the filters, searches for `filtro` and shows the desk maximised.
    void EditarCobranca(const QString& filtro);
    /// Brings the open desk forward, as of now: colleagues may have received titles since.
    void Retoma();

    TEdit* const Busca = new TEdit;
    TCombo* const Empresa;
    TEditNumero* const AtrasoMinimo = new TEditNumero({.Casas = 0, .Largura = 10});
    TCombo* const Ordem;
    TCheck* const RetornosDeHoje = new TCheck("Retornos de &hoje");

    TDataset Clientes;
    TGrade* DbgCobranca;
    TPainelDevedor* const Devedor = new TPainelDevedor;

protected:
    bool Teclou(const TTecla& tecla) override;
    void TeclouEsc() override;

private:
    // cobranca_tela.cpp
    void MontaBarra();
    QWidget* MontaFiltro();
    void MontaClientes();
    void MontaPaginas();
    void LigaTeclas();

    TFiltroDevedores Filtro() const;
    /// Null when the list is empty.
    const TDivida* Escolhida() const;
    /// Blank when the list is empty.
    TFichaDevedor FichaEscolhida() const;
    void Atualiza() { Le(TMotivo::OutrosDados); }
    enum class TMotivo { OutraBusca, OutroFiltro, FiltroLimpo, OutrosDados };
    void Le(TMotivo motivo);
    /// Another search or order goes to the first client. Otherwise the one at hand stays so: with another filter only
    /// if he passes it, else in any case, for the next contact, though he just paid or was called back. With other data
    /// he also keeps his place in the list, whatever its order, or the next one to be called would be lost.
    void Lista(TMotivo motivo);
    /// Reads the list again when a colleague has entered a payment of the chosen client, who is about to be asked for
    /// it.
    void MostraEscolhida();
    /// Goes to the client, and to the title, that the search is for.
    void Procura();
    void MostraTotais();
    void LimpaFiltro();
    void ExigeTitulos() const;
    void ReleOEscolhido();

    // Each waits for the accounts form to close, and then reads the titles again: others work on them too.
    void AbreTitulo();
    void AbreRecebiveis();
    void AbrePagaveis();
    void NovoContato();
    void ConcluirContato();
    void ContatosMudaram();
    void ParcelamentoClick();
    void CartaClick();
    void ImprimirClick();
    void ExtratoClick();

    TTitulosEmDia emDia_{*this, [this] { Atualiza(); }};
    TData hoje_;
    std::vector<TDevedor> devedores_;
    /// The rows of `Clientes`. They point into `devedores_`.
    std::vector<TDivida> dividas_;

    QStackedWidget* const paginas_ = new QStackedWidget;
    QWidget* paginaLista_;
    QWidget* paginaSemDebitos_;
    QWidget* paginaSemResultado_;
    std::vector<QAbstractButton*> botoesDaLista_;
    QLabel* const totalClientes_ = Legenda();
    QLabel* const totalTitulos_ = Legenda();
    QLabel* const totalValor_ = Legenda();
    QLabel* const totalCorrigido_ = Legenda();
};

/// Opens the desk, or brings it forward if it is open.
void AbreCobranca();

}  // namespace torvic
