#include "tables/janela/ajuste_preco.h"

#include "core/mensagem.h"
#include "platform/quantos.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/leiaute.h"
#include "tables/dados/precos.h"

namespace torvic {
namespace {

bool ConfirmaAjuste(const QString& como) {
    return Confirma(", deseja ajustar preço de venda em todos os produtos " + como + " ?");
}

}  // namespace

TAjustePreco::TAjustePreco(TTabela& tabelas, TGradeTabela* gradeDasTabelas, TGradeTabela* gradeDosPrecos)
    : tabelas_(tabelas), gradeDasTabelas_(gradeDasTabelas), gradeDosPrecos_(gradeDosPrecos) {
    setObjectName("PnAjustarPreco");
    EdAjustePrecoSinal->DefineTexto("+");
    EdAjustePreco->DefineValor(0);
    QToolButton* siga = BotaoDeBarra(
        "Ajustar", "siga", [this] { BtAjusteSigaClick(); }, "Ajusta o preço de venda pelo % x Preço de custo");
    Encaixa(this, Linha({{"+ / -", EdAjustePrecoSinal}, {"% ajuste preço", EdAjustePreco}, CkMargemLucro, siga}));
    AoSair(EdAjustePrecoSinal, [this] {
        if (EdAjustePrecoSinal->Texto() != "-") EdAjustePrecoSinal->DefineTexto("+");
    });
    AoSair(EdAjustePreco, [this] { EdAjustePrecoExit(); });
}

void TAjustePreco::EdAjustePrecoExit() {
    const TMoeda digitado = EdAjustePreco->Valor().Absoluto();
    if (digitado == 0) return;
    EdAjustePreco->DefineValor(digitado);
    // Whatever comes of it: otherwise the next pass through the edit would offer the same change again.
    const auto zera = qScopeGuard([this] { EdAjustePreco->DefineValor(0); });
    const TMoeda percentual = EdAjustePrecoSinal->Texto() == "-" ? -digitado : digitado;
    const qint64 tabela = TabelaAtual();
    Exige(PercentualDeAjusteValido(percentual), ", % de ajuste incorreto, nenhum preço foi alterado !!!");
    if (ConfirmaAjuste("desta tabela")) Ajusta([=] { return ReajustaPrecos(tabela, percentual); });
    Depois(this, [this] { Foco(gradeDosPrecos_); });
}

void TAjustePreco::BtAjusteSigaClick() {
    // The button takes no percentage from the edit.
    EdAjustePreco->DefineValor(0);
    const qint64 tabela = TabelaAtual();
    if (CkMargemLucro->Marcado()) {
        if (ConfirmaAjuste("em função da margem de lucro x o preço de custo")) {
            Ajusta([=] { return AjustaPrecosPelaMargem(tabela); });
        }
    } else if (ConfirmaAjuste("calculando o preço de custo x % de ajuste")) {
        const TMoeda percentual = tabelas_.Dados["ajustepercentual"].Moeda();
        ExigeDaTabela(percentual > 0, "ajustepercentual", ", % de ajuste não pode ficar em branco !!!");
        Ajusta([=] { return AjustaPrecosPeloCusto(tabela, percentual); });
    }
    Foco(gradeDosPrecos_);
}

qint64 TAjustePreco::TabelaAtual() {
    TDataset& tabela = tabelas_.Dados;
    tabelas_.Detalhe->Dados.ConcluiEdicao();
    tabela.ConcluiEdicao();
    ExigeDaTabela(!tabela["empresa"].Vazio(), "empresa", ", empresa não pode ficar em branco !!!");
    ExigeDaTabela(!tabela["tabelacodigo"].Vazio(), "tabelacodigo", ", código da tabela não pode ficar em branco !!!");
    return tabela["tabelacodigo"].Inteiro();
}

void TAjustePreco::ExigeDaTabela(bool condicao, const QString& coluna, const QString& texto) {
    if (condicao) return;
    gradeDasTabelas_->SelecionaColuna(coluna);
    Recusa(texto, gradeDasTabelas_);
}

void TAjustePreco::Ajusta(const std::function<qint64()>& altera) {
    qint64 precos = 0;
    {
        const TCursorEspera espera;
        precos = altera();
        tabelas_.Detalhe->Dados.Recarrega();
    }
    Informa(", " + Quantos(precos, "preço ajustado", "preços ajustados") + " !!!");
}

}  // namespace torvic
