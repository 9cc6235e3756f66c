#pragma once

#include "common/titulos/em_dia.h"
#include "core/navegacao.h"
#include "finance/contas/botoes_contas.h"
#include "finance/contas/comandos_titulo.h"
#include "finance/contas/lista_titulos.h"
#include "finance/contas/mesa.h"

namespace torvic {

class TCombo;
class TPainelFiltro;
class TRodapeTitulo;

/// Shows the accounts form and waits, after closing one that is open. Does nothing when the user may see none of the
/// types asked for; with no `Tipos`, all are offered.
void AbreContas(const TAberturaContas& abertura);

/// The working window over the titles. It lists one type at a time.
class TCprContas : public TForm, public TMesaDeContas {
public:
    /// Throws TErro when the user may see none of the types asked for.
    explicit TCprContas(const TAberturaContas& abertura);
    ~TCprContas() override;

    TForm& Janela() override { return *this; }
    TGrade& Grade() override { return *DbgRecPag; }
    TDataset& RecPag() override { return arqPr_.RecPag; }
    const TVisao& Visao() const override { return *visao_; }
    void ConfirmaBaixa(bool digitada = false) override;
    bool NinguemEscolheu() override;
    TSelecao Lista() const override { return lista_.Selecao(); }
    QString RazaoSocialFiltro() const override;
    QString DescricaoFiltro() const override { return lista_.Composto().Descricao; }
    qint64 NaoListados() const override { return lista_.NaoCarregados(); }
    void ListaTodos() override;
    std::vector<qint64> ForaDoFiltro() const override { return lista_.ForaDoFiltro(); }
    std::vector<qint64> DaListaInteira() const override { return lista_.DaListaInteira(); }
    void Recarrega() override;
    void AtualizaParaImprimir() override;
    void MostraMarcas() override;
    void Grava(const TPostagem& postagem = {}) override { arqPr_.Grava(postagem); }
    void GravaEFicaNoTitulo() override { arqPr_.GravaEFicaNoTitulo(); }
    bool PesquisaNaColuna(int tecla) override;
    void Foca(const QString& campo = {}) override;
    void BloqueiaTitulos(bool bloqueia) override;
    QAbstractButton* Botao(TComando comando) override { return botoes_.Botao(comando); }
    void Liga(TComando comando, TAcao acao) override;

protected:
    void Mostrou() override { Foca("cliente"); }
    void Fechando() override;
    bool Teclou(const TTecla& tecla) override;
    void TeclouEsc() override;
    void resizeEvent(QResizeEvent* evento) override;

private:
    /// Closes the filter panel, if that is open, and loads the list by what was changed there. Whether anything was.
    bool AplicaFiltroAberto();
    void LigaBotoes();
    void LigaDados();
    void LigaGrade();

    void CbTipoContaChange();
    void EditarContasRecPag(const TVisao& visao, bool consulta);
    void FiltroSigaClick();
    void DbgRecPagTitleClick(const TCampo& campo);
    void RecPagLotecontaChange();
    /// Runs a load of the list and then shows its caption, order and filter.
    void Carrega(const TAcao& carga);
    void MostraTitulo();
    bool TeclouNaGrade(const TTecla& tecla);
    std::optional<bool> PesquisaParteDigitada(TCampo& parte, int tecla);

    const TVisao* visao_;
    /// Looking at the history, where nothing is changed.
    bool consulta_ = false;
    /// The title that the user went to or entered, or that the filter told. The list may have put the cursor on
    /// another.
    qint64 escolhido_ = 0;
    /// What the lookup of a new title's party brought along, which nobody chose for another whose name is typed next.
    QString empresaDaParte_;
    TArqPr arqPr_;
    TListaTitulos lista_;
    TTitulosEmDia emDia_;
    TCombo* const CbTipoConta;
    TBotoesContas botoes_;
    QLabel* const CorCpr;
    TGrade* const DbgRecPag;
    TRodapeTitulo* const PnRodape;
    TPainelFiltro* PnFiltro;
    TComandosTitulo comandos_;
    std::vector<std::unique_ptr<TOperacaoDeContas>> operacoes_;
};

}  // namespace torvic
