#include "finance/contas/lista_titulos.h"

#include "core/variaveis.h"
#include "db/acesso/datasets.h"
#include "finance/contas/visao.h"
#include "platform/texto.h"

namespace torvic {

void TListaTitulos::Filtra(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo) {
    composto_ = CompoeFiltro(filtro, alvo);
    filtro_ = filtro;
    alvo_ = alvo;
    gravados_.clear();
    Totaliza();
    // The rows of another view must not stay under this one's rules.
    if (!AbrirArquivo(dados_, Selecao())) dados_.Fecha();
}

void TListaTitulos::Recarrega() {
    dados_.ConcluiEdicao();
    Totaliza();
    dados_.Aberto() ? dados_.Recarrega(ComGravados()) : void(AbrirArquivo(dados_, Selecao()));
}

void TListaTitulos::Agrupa() {
    dados_.ConcluiEdicao();
    ColunaOrdem = "datavencimento";
    TSelecao selecao = ComGravados();
    selecao.Ordem = "anexado<=>'Z' desc,datavencimento,recno";
    selecao.Limite = 0;
    Totaliza();
    AbrirArquivo(dados_, selecao);
}

void TListaTitulos::Totaliza() {
    const TSql coluna = Identificador(EhQuitado(alvo_.Tipo) ? "valorreal" : "valorprevisto");
    const TLinha totais =
        LeSql({"select count(*),sum(?) from ? where ?", coluna, Identificador(alvo_.Tabela()), composto_.Condicao})
            .Primeira();
    totalEventos_ = totais[0].Inteiro();
    somaEventos_ = totais[1].Moeda();
}

void TListaTitulos::Conta(int titulos) {
    if (titulos == 0) return;
    totalEventos_ = std::max<qint64>(0, totalEventos_ + titulos);
    somaEventos_.reset();
}

QString TListaTitulos::ColunaEmUso() const {
    if (!ColunaOrdem.isEmpty()) return ColunaOrdem;
    return alvo_.Tipo != TipoQuitado(alvo_.Tipo) && alvo_.Tipo != TTipoTitulo::Perdido ? "datavencimento"
                                                                                       : "datadocumento";
}

TSelecao TListaTitulos::Selecao() const {
    const TSql sentido = filtro_.Decrescente ? TSql("desc") : TSql("asc");
    const QString tabela = alvo_.Tabela();
    return {.Tabela = tabela,
            .Condicao = composto_.Condicao,
            .Ordem = {"? ?,? ?", Identificador(tabela + "." + ColunaEmUso()), sentido, Identificador(tabela + ".recno"),
                      sentido},
            .Limite = filtro_.Primeiros50 ? 50 : 0};
}

TSelecao TListaTitulos::ComGravados() const {
    TSelecao selecao = Selecao();
    if (!gravados_.empty()) selecao.Condicao.Ou({"recno in (?)", gravados_});
    return selecao;
}

QString TListaTitulos::TituloFormulario() const {
    QString titulo = QString(alvo_.Historico ? "Histórico de " : "") + VisaoDoTipo(alvo_.Tipo).TituloListagem + " => ";
    titulo += totalEventos_ == 0 ? " Nenhum Evento" : QString::number(totalEventos_) + " Eventos";
    if (totalEventos_ > 0 && somaEventos_)
        titulo += " ( " + Variaveis.MoedaSimbolo + " " + Formatada(*somaEventos_) + " )";
    return filtro_.Primeiros50 ? titulo + "(Exibido 50 registros use filtro)" : titulo;
}

}  // namespace torvic
