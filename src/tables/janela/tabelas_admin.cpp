#include "tables/janela/tabelas_admin.h"

#include <QLineEdit>

#include "common/chaves/interruptores.h"
#include "core/conversao/textos.h"
#include "core/janelas/alteracoes.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "platform/quantos.h"
#include "platform/texto.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/precos.h"

namespace torvic {
namespace {

QHash<QString, QString> ArgumentosDe(const TAberturaEntrada& pedido) {
    return {{"Argumento", pedido.Argumento},
            {"VinculoId", pedido.Vinculo.Id},
            {"VinculoTipo", pedido.Vinculo.Tipo},
            {"VinculoCarga", pedido.Vinculo.Carga},
            {"VinculoDestino", pedido.Vinculo.Destino}};
}

bool PerguntaSeExclui() {
    return Confirma(", deseja excluir este registro ?");
}

}  // namespace

TTabelasAdmin::TTabelasAdmin(const TEntradaTabela& entrada, const TAberturaEntrada& pedido)
    : TForm("Acesso a tabelas", "TabelasAdmin"),
      Entrada(entrada),
      Tabela(CatalogoTabelas().Ficha(entrada.Ficha), ArgumentosDe(pedido)),
      Grid1(new TGradeTabela(Tabela)),
      registro_(pedido.Registro),
      colunaOrdem_(entrada.Reordem.isEmpty() ? Identificador(Tabela.Dados.Campos().front()->Nome())
                                             : TSql::DeTextoConfiavel(entrada.Reordem)) {
    RecolheMensageiro();
    Tabela.PodeIncluir = entrada.Permite(TComandoTabela::Incluir);
    Tabela.PodeAlterar = entrada.Permite(TComandoTabela::Alterar);
    Tabela.PodeExcluir = entrada.Permite(TComandoTabela::Excluir);
    Tabela.AoMudarSituacao += [status = Status()](const QString& situacao) { status->DefineEstado(situacao); };
    Tabela.Dados.DepoisDeMover += [this] { AtualizaTitulo(); };
    AbreEntrada(TSql::DeTextoConfiavel(entrada.Ordem));

    MontaBarra();
    MontaGrade();
    if (QTabWidget* paginas = MontaPaginas()) {
        divisao_ = Divisao(entrada.PaginasADireita ? Qt::Horizontal : Qt::Vertical, {Grid1, paginas});
    }
    Monta({{divisao_ ? static_cast<QWidget*>(divisao_) : Grid1, 1}});
    if (Tabela.Ficha.Filtro) {
        PnFiltrar = new TPainelFiltroTabela(
            this, Tabela, [this] { SigaFiltrarClick(); }, [this] { FtCancelarClick(); });
        PnFiltrar->AoFechar = [this] {
            PnFiltrar->Esconde();
            Grid1->VaiAoNome();
        };
    }
    Dimensiona();
    using TMaximizada = TEntradaTabela::TMaximizada;
    if (entrada.Maximizada == TMaximizada::Sempre || (entrada.Maximizada == TMaximizada::SeNaoModal && !pedido.Modal)) {
        setWindowState(Qt::WindowMaximized);
    }
    if (!entrada.PerguntaDoArgumento.isEmpty() && !pedido.Argumento.isEmpty()) {
        PnFiltrar->Preenche(entrada.PerguntaDoArgumento, pedido.Argumento);
        SigaFiltrarClick();
    }
    Posiciona(pedido.Posicao, pedido.Empresa);
    Grid1->setFocus();
    if (std::ranges::count(Tabela.Ficha.Passos, TMomentoRegra::Abrir, &TPassoRegra::Momento) > 0) {
        titulos_.emplace(
            *this, [this] { RefreshClick(); }, [this] { return Tabela.Dados.EmEdicao(); });
        Tabela.AoMudarSituacao += [this](const QString&) { titulos_->Agenda(); };
    }
}

/// Whoever comes from a field means the row that it names, and would fill in the side page of the first one.
void TTabelasAdmin::Posiciona(const QString& nome, const QString& empresa) {
    const auto& renome = Tabela.Ficha.Renome;
    if (!renome || nome.isEmpty()) return;
    const auto daEmpresa = [&](const TRegistro& linha) {
        return Iguais(linha[renome->Coluna].Texto(), nome) && Iguais(linha["empresa"].Texto(), empresa);
    };
    if (!renome->PorEmpresa || !Tabela.Dados.Localiza(daEmpresa)) Tabela.Dados.Localiza(renome->Coluna, nome);
}

void TTabelasAdmin::AbreEntrada(const TSql& ordem) {
    titulo_ = " " + Tabela.Contexto().Texto(Entrada.Titulo) + " - ";
    const TSql condicao = registro_ ? TSql{"recno=?", registro_} : TSql::DeTextoConfiavel(Entrada.Condicao);
    Tabela.Abre({condicao, ordem, Entrada.Limite});
}

void TTabelasAdmin::AtualizaTitulo() {
    const int gravados = Tabela.Dados.Total() - Tabela.Dados.Incluindo();
    setWindowTitle(titulo_ + QString::number(gravados) + " Registro(s)");
}

bool TTabelasAdmin::Teclou(const TTecla& tecla) {
    if (PainelAberto()) return false;
    if (tecla == Qt::Key_Insert || tecla == (Qt::CTRL | Qt::Key_N)) {
        // On a side page too, where the new row would be typed into the edits of the chosen one.
        Grid1->Incluir();
    } else if (tecla == (Qt::CTRL | Qt::Key_S)) {
        GravarClick();
    } else if (tecla == Qt::Key_F3 && qobject_cast<QLineEdit*>(tecla.Controle)) {
        // The edits of the side pages borrow the lookup of the grid's column.
        Grid1->Consultar();
    } else {
        return false;
    }
    return true;
}

void TTabelasAdmin::TeclouEsc() {
    const bool emEdicao = Tabela.Dados.EmEdicao() || (Tabela.Detalhe && Tabela.Detalhe->Dados.EmEdicao());
    if (!emEdicao || PainelAberto()) return TForm::TeclouEsc();
    Foco(Tabela.Dados.EmEdicao() ? Grid1 : DbgQuery);  // where the next one gives up the row
}

void TTabelasAdmin::Fechando() {
    if (TemAlteracoes(Tabela.Dados) || (Tabela.Detalhe && TemAlteracoes(Tabela.Detalhe->Dados))) {
        PerguntaSeGrava([this] { GravarClick(); });
    }
    if (Tabela.Detalhe) Tabela.Detalhe->Dados.Cancela();
    Tabela.Dados.Cancela();
}

void TTabelasAdmin::GravarClick() {
    Tabela.Dados.Grava();
    if (Tabela.Detalhe) Tabela.Detalhe->Dados.Grava();
}

void TTabelasAdmin::RefreshClick() {
    Tabela.Executa(TMomentoRegra::Abrir);
    Tabela.Dados.Recarrega();
}

void TTabelasAdmin::ExcluirClick() {
    if (Tabela.Dados.Vazio()) return;
    if (ConfigAtiva("confirmaexclusao")) {
        Tabela.Executa(TMomentoRegra::Confirmar);
        if (!PerguntaSeExclui()) return;
    }
    Tabela.Dados.Exclui();
}

void TTabelasAdmin::BtExcluirAuxClick() {
    TDataset& detalhe = Tabela.Detalhe->Dados;
    Exige(!detalhe.Vazio(), ", arquivo vazio !!!", DbgQuery);
    if (!ConfigAtiva("confirmaexclusao") || PerguntaSeExclui()) detalhe.Exclui();
    Foco(DbgQuery);
}

void TTabelasAdmin::BtImportarAuxClick() {
    Tabela.Dados.Grava();
    Tabela.Executa(TMomentoRegra::Importar);
    if (Confirma(", deseja importar o cadastro de estoque para essa tabela ?")) {
        const qint64 itens =
            ImportaEstoqueParaTabelaDePreco(Tabela.Dados["empresa"].Texto(), Tabela.Dados["tabelacodigo"].Inteiro());
        Tabela.Detalhe->Dados.Recarrega();
        Informa(", " + Quantos(itens, "produto importado", "produtos importados") + " !!!");
    }
    Foco(DbgQuery);
}

void TTabelasAdmin::Grid1TitleClick(TCampo& campo) {
    if (Tabela.Dados.EmEdicao() &&
        !Confirma(", Atenção. você clicou no barra de títulos [" + campo.Nome() +
                  "] para ordenar por este campo porém  você está no modo de [" + Status()->Estado() +
                  "] de itens, se o sistema ordenar pelo título que clicou os dados alterados serão perdidos, confirma "
                  "operação ?")) {
        FocoEAborta(Grid1);
    }
    const TSql ordem = Tabela.OrdemPor(campo);
    if (ordem.Vazio()) {
        Mensagem({.Texto = ", esta celula não permite ordenação !!!", .Cor = Cores::Amarelo});
        FocoEAborta(Grid1);
    }
    const TCursorEspera espera;
    Tabela.Dados.Cancela();
    // Without the entry's limit: this is how the older rows of a long table are reached.
    Tabela.Reabre({Tabela.Recorte().Condicao, ordem});
    colunaOrdem_ = ordem;
    Grid1->DestacaColuna(campo.Nome());
    Foco(Grid1);
}

void TTabelasAdmin::DbgQueryTitleClick(TCampo& campo) {
    Tabela.Detalhe->Reabre({.Ordem = Tabela.Detalhe->OrdemPor(campo)});
    DbgQuery->DestacaColuna(campo.Nome());
}

void TTabelasAdmin::SigaFiltrarClick() {
    const TFiltroMontado filtro = PnFiltrar->Filtro();
    if (!filtro.Condicao.Vazio() || !Tabela.Ficha.Filtro->Obrigatorio) {
        Tabela.Dados.ConcluiEdicao();
        const TCursorEspera espera;
        titulo_ = Tabela.Contexto().Texto(Tabela.Ficha.Filtro->Titulo);
        Tabela.Abre({filtro.Condicao, filtro.Ordem.isEmpty() ? colunaOrdem_ : TSql::DeTextoConfiavel(filtro.Ordem)});
        Grid1->DestacaCampo(0);
        FiltroDescricao = filtro.Descricao;
        variaveisDoFiltro_.insert(filtro.Variaveis);
    }
    MostraFiltroAtivo(!filtro.Condicao.Vazio());
}

void TTabelasAdmin::FtCancelarClick() {
    Tabela.Dados.ConcluiEdicao();
    if (Tabela.Ficha.Filtro->Obrigatorio) PnFiltrar->Limpa();
    AbreEntrada(Tabela.Ficha.Fixa ? colunaOrdem_ : TSql::DeTextoConfiavel(Entrada.Ordem));
    if (Tabela.Ficha.Fixa) {
        titulo_ = "Tabela de " + PrimeiraMaiuscula(Tabela.Ficha.Nome) + " - ";
        AtualizaTitulo();
    } else {
        Grid1->DestacaCampo(Entrada.ColunaDestaque);
    }
    FiltroDescricao.clear();
    variaveisDoFiltro_.clear();
    MostraFiltroAtivo(false);
}

void TTabelasAdmin::MostraFiltroAtivo(bool ativo) {
    BtFiltro->setToolTip(ativo ? "Filtro ativo" : "Filtrar");
    BtFiltro->setIcon(Icone(ativo ? "filtroativo" : "filtro"));
    PnFiltrar->Esconde();
    Foco(Grid1);
}

}  // namespace torvic
