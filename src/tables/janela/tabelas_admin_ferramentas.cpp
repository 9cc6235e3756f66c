// The editor's commands that only some entries have: listings, cloning, the organizer link, user blocking.

#include "common/tabelas/registros.h"
#include "core/mensagem.h"
#include "tables/dados/rotinas.h"
#include "tables/impressao/listagem.h"
#include "tables/janela/paineis.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

/// With a control to focus, the message abandons the event.
void ExigeRegistro(bool existe, const QString& texto, QWidget* grade) {
    if (!existe) Mensagem({.Texto = texto, .Titulo = "Informativo", .ControleFoco = grade});
}

}  // namespace

void TTabelasAdmin::ImprimirClick() {
    // Enter after the last date only goes on to the panel's button.
    if (PnFiltrar && PnFiltrar->Aberto()) SigaFiltrarClick();
    Grid1->VaiAoNome();  // the listing goes to the first row
    if (Entrada.Listagens.isEmpty()) return SigaImprimirClick({});
    if (!PnImprimir) {
        PnImprimir = PainelImprimir(this, Entrada.Listagens, [this](const QString& tipo) { SigaImprimirClick(tipo); });
    }
    PnImprimir->Mostra();
}

void TTabelasAdmin::SigaImprimirClick(const QString& tipo) {
    const TListagemFicha* listagem = Tabela.Ficha.Listagem(tipo);
    if (!listagem) return Informa(", esta tabela não tem listagem para imprimir !!!");
    if (Tabela.Detalhe) Tabela.Detalhe->Dados.ConcluiEdicao();
    Tabela.Dados.ConcluiEdicao();
    // The page bears the time of printing, and instalments may have been paid since the window opened.
    RefreshClick();

    TPedidoListagem pedido{.Contexto = Tabela.Contexto(),
                           .TituloTabela = Tabela.Contexto().Texto(Entrada.Titulo),
                           .FiltroDescricao = FiltroDescricao,
                           .Retorno = ControleAtivo()};
    pedido.Contexto.Argumentos.insert(variaveisDoFiltro_);
    pedido.Contexto.Argumentos["Janela"] = windowTitle();
    const auto formatada = std::ranges::find_if(Entrada.Memos, &TPaginaFicha::Formatada);
    if (formatada != Entrada.Memos.end()) pedido.Carta = Tabela.Dados[formatada->Coluna].Texto();

    for (const TPassoRegra& passo : Tabela.Ficha.Passos) {
        if (passo.Momento != TMomentoRegra::Imprimir) continue;
        ExecutaPasso(passo, pedido.Contexto, [this](const TRecusa& recusa, const TFormaRecusa& forma) {
            if (PnImprimir) PnImprimir->Esconde();
            Tabela.AoRecusar(recusa, forma);
        });
    }
    ImprimeListagem(*listagem, pedido);
}

void TTabelasAdmin::BtClonarClick() {
    TDataset& dados = Tabela.Dados;
    dados.ConcluiEdicao();
    ExigeRegistro(!dados.Vazio(), ", nao existem itens nesta tabela para clonar !!!", Grid1);
    // A row that has a detail is a kit, whose items are what is copied.
    if (Tabela.Detalhe) {
        if (!PnClonar) PnClonar = new TPainelClonarKit(this, Tabela, DbgQuery);
        return PnClonar->Abre();
    }
    const qint64 clone =
        DuplicaRegistro(dados, *dados.Conexao(), dados.Tabela(), TModoCopia::Atual, {{"nome", "clone"}});
    dados.Recarrega();
    dados.Localiza("recno", clone);
}

/// This edition has no check of its files that would add or settle messages, so the list is only read again.
void TTabelasAdmin::BtValidarClick() {
    if (Confirma(", deseja validar os arquivos ?")) Tabela.Dados.Recarrega();
}

void TTabelasAdmin::BtOstrelAClick() {
    ExigeRegistro(Tabela.Dados.Recno() != 0, ", é necessário gravar o registro com conteúdo para acessar o ostrela !!!",
                  Grid1);
    Navegacao.AbreOrganizador({.Documento = Tabela.Contexto().Texto(Tabela.Ficha.Vinculo)});
}

void TTabelasAdmin::BloqueiaUsuario(bool bloqueia) {
    TDataset& usuarios = Tabela.Dados;
    if (usuarios.Vazio()) return;
    DefineBloqueio(usuarios.Atual(), bloqueia);
    usuarios.Recarrega();
}

void TTabelasAdmin::BtWordZoomClick() {
    ampliada_ = !ampliada_;
    Reparte(ampliada_ ? 70 : ParteDasPaginas());
    for (QToolButton* botao : botoesDeZoom_) {
        if (Entrada.PaginasADireita) {
            botao->setToolTip(ampliada_ ? "retrair" : "expandir");
            botao->setIcon(Icone(ampliada_ ? "paradireita" : "paraesquerda"));
        } else {
            botao->setToolTip(ampliada_ ? "reduzir para baixo" : "aumentar para cima");
            botao->setIcon(Icone(ampliada_ ? "parabaixo" : "paracima"));
        }
    }
}

}  // namespace torvic
