#pragma once

#include <optional>

#include "common/sessao/alcance_em_dia.h"
#include "common/titulos/em_dia.h"
#include "core/navegacao.h"
#include "platform/widgets/form.h"
#include "tables/catalogo/entrada.h"
#include "tables/janela/grade_tabela.h"
#include "tables/janela/painel_filtro.h"

namespace torvic {

class TPainelClonarKit;

/// The editor of every reference table, set up by an entry of the catalogue. Each window owns its rows, so any number
/// may be open at once.
class TTabelasAdmin : public TForm {
public:
    /// Ready to be shown, with its rows read. `pedido.Modal` must say how it will be.
    explicit TTabelasAdmin(const TEntradaTabela& entrada, const TAberturaEntrada& pedido = {});

    const TEntradaTabela& Entrada;
    TTabela Tabela;
    TGradeTabela* const Grid1;
    /// Null when the table has no detail.
    TGradeTabela* DbgQuery = nullptr;
    /// The filter in force, in words; most filters have none.
    QString FiltroDescricao;

protected:
    bool Teclou(const TTecla& tecla) override;
    void TeclouEsc() override;
    void Fechando() override;

private:
    // Building: tabelas_admin_montagem.cpp
    void MontaBarra();
    QToolButton* Comando(TComandoTabela comando, const QString& nome, const QString& rotulo, const QString& icone,
                         const QString& dica, TAcao acao);
    void MontaGrade();
    QTabWidget* MontaPaginas();
    QWidget* MontaPaginaComplementar();
    QWidget* MontaPaginaDetalhe();
    TAba PaginaDeMemo(const TPaginaFicha& pagina, TGradeTabela& grade);
    QWidget* PaginaFormatada(const QString& coluna);
    void Dimensiona();
    /// Gives the side pages that share of the window, in per cent.
    void Reparte(int parte);
    int ParteDasPaginas() const { return Entrada.TamanhoPaginas > 0 ? Entrada.TamanhoPaginas : 30; }

    void Posiciona(const QString& nome, const QString& empresa);

    // Commands.
    void GravarClick();
    void RefreshClick();
    void ExcluirClick();
    void BtExcluirAuxClick();
    void BtImportarAuxClick();
    void Grid1TitleClick(TCampo& campo);
    void DbgQueryTitleClick(TCampo& campo);
    void SigaFiltrarClick();
    void FtCancelarClick();

    // Tools: tabelas_admin_ferramentas.cpp
    void ImprimirClick();
    void SigaImprimirClick(const QString& tipo);
    void BtClonarClick();
    void BtValidarClick();
    void BtOstrelAClick();
    void BloqueiaUsuario(bool bloqueia);
    void BtWordZoomClick();

    /// The entry's own rows and caption.
    void AbreEntrada(const TSql& ordem);
    void MostraFiltroAtivo(bool ativo);
    void AtualizaTitulo();

    const qint64 registro_;
    /// What precedes the row count in the caption.
    QString titulo_;
    /// The order of filtered rows: the last title clicked.
    TSql colunaOrdem_;
    QToolButton* BtFiltro = nullptr;
    TPainelFiltroTabela* PnFiltrar = nullptr;
    /// What the filters run since the last "Cancelar" leave for the listings.
    QHash<QString, QString> variaveisDoFiltro_;
    TPainelFlutuante* PnImprimir = nullptr;
    TPainelClonarKit* PnClonar = nullptr;
    /// Between the grid and the side pages; null when there are none.
    QSplitter* divisao_ = nullptr;
    std::vector<QToolButton*> botoesDeZoom_;
    bool ampliada_ = false;
    TAlcanceEmDia alcance_{*this, [this] { Tabela.Reabre(Tabela.Recorte()); }};
    /// For the Borderô, whose rows follow the titles.
    std::optional<TTitulosEmDia> titulos_;
};

}  // namespace torvic
