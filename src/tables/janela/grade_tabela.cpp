#include "tables/janela/grade_tabela.h"

#include <QMouseEvent>

#include <ranges>

#include "core/janelas/alteracoes.h"
#include "platform/texto.h"
#include "platform/widgets/controles/vinculo.h"

namespace torvic {

TGradeTabela::TGradeTabela(TTabela& tabela) : TGrade(tabela.Dados), tabela_(tabela) {
    // Enter alone passes over a first column that stays the same, such as the company.
    const auto primeira = std::ranges::find_if(Colunas(), [](const TCampo* campo) { return !campo->SomenteLeitura; });
    const QString nome = tabela.Ficha.Renome ? tabela.Ficha.Renome->Coluna : QString();
    if (primeira != Colunas().end() && !Iguais((*primeira)->Nome(), nome))
        ConfirmaTrocaDoNovo(tabela.Dados, (*primeira)->Nome());
    // Whoever takes the list for a search, or for an empty one, types a name over another.
    if (!nome.isEmpty())
        ConfirmaTrocaDoNovo(tabela.Dados, nome,
                            ", [%1] passa a se chamar [%2], também onde já é usado. Confirma ?\n\nPara incluir outro, "
                            "responda Não e tecle Insert.");
    for (const TListaFicha& lista : tabela.Ficha.Opcoes) {
        if (Lista(lista.Coluna).isEmpty()) DefineLista(lista.Coluna, tabela.Opcoes(lista.Coluna));
    }
    AoPintar = [&ficha = tabela.Ficha](const TRegistro& linha, const TCampo& campo, TCelula& celula) {
        if (const TColunaFicha* coluna = ficha.Coluna(campo.Nome())) {
            celula.Alinhamento = coluna->Alinhamento;
            if (coluna->Digitacao == TDigitacao::ReadOnly) celula.Fundo = Cores::SomenteLeitura;
        }
        PintaCelula(ficha.Pintor, linha, campo, celula);
    };
    AoTeclar(this, [this](const TTecla& tecla) { return Teclou(tecla); });
    ConfirmaEscNaInclusao(this, [this] { Cancelar(); });
    tabela.AoRecusar = [this](const TRecusa& recusa, const TFormaRecusa& forma) { MostraRecusa(recusa, forma); };
}

void TGradeTabela::Incluir() {
    Exige(tabela_.PodeIncluir, ", você não tem direito a incluir nessa tabela !!!", this);
    tabela_.Dados.Inclui();
    SelecionaColuna(0);
    Foco(this);
}

void TGradeTabela::Alterar() {
    tabela_.Dados.Edita();
    Foco(this);
}

void TGradeTabela::Cancelar() {
    const bool nova = tabela_.Dados.Incluindo();
    tabela_.Dados.Cancela();
    // Whoever only meant to take back a number types it anew, and the cursor is on another row by then.
    if (nova) VaiAoNome();
}

void TGradeTabela::VaiAoNome() {
    Foco(this);  // a field of a side page may have the keyboard
    SelecionaColuna(tabela_.Ficha.Renome ? IndiceColuna(tabela_.Ficha.Renome->Coluna) : 0);
}

void TGradeTabela::Consultar() {
    if (!CampoAtual() || SomenteLeitura) return;
    const QString coluna = CampoAtual()->Nome();
    const TBuscaFicha* busca = tabela_.BuscaDe(coluna);
    if (!busca) return;
    TDataset& dados = tabela_.Dados;
    // A missing right is told before the user has looked for a value, not after.
    if (dados.Vazio()) {
        Exige(tabela_.PodeIncluir, "você não tem direito a incluir nessa tabela !!!", this);
    } else if (!tabela_.PodeAlterar) {
        dados.Edita();
    }
    TAjudaF3 pedido = PedidoDeBusca(*busca, tabela_.Contexto());
    pedido.Campo = &dados[busca->Destino.isEmpty() ? coluna : busca->Destino];
    if (!AjudaF3(pedido).isEmpty()) {
        if (busca->Avanca) {
            SelecionaColuna(ColunaAtual() + 1);
        } else if (dados.Incluindo() && busca->Destino.isEmpty()) {
            DeixaEscolhida();
        }
    }
    // A name changed in the lookup's editor was carried into these rows.
    if (!busca->Editor.isEmpty() && !dados.EmEdicao()) dados.Recarrega();
}

void TGradeTabela::mouseDoubleClickEvent(QMouseEvent* evento) {
    const bool comBusca = NaCelulaApertada() && CampoAtual() && tabela_.BuscaDe(CampoAtual()->Nome());
    if (!comBusca || detalhe::TemDuploClique(this)) return TGrade::mouseDoubleClickEvent(evento);
    Protege([this] { Consultar(); });
}

void TGradeTabela::DestacaCampo(int indice) {
    for (const TCampo* campo : tabela_.Dados.Campos() | std::views::drop(indice)) {
        if (campo->Visivel) return DestacaColuna(campo->Nome());
    }
}

bool TGradeTabela::Teclou(const TTecla& tecla) {
    // A name typed as soon as its row is there would be lost on the number before it, which the program gives.
    if (const TCampo* campo = CampoAtual(); tecla.Escreve() && tabela_.Dados.Incluindo() && ColunaAtual() == 0 &&
                                            campo->SomenteLeitura && campo->EhNumero())
        SelecionaColuna(1);
    if (tecla == Qt::Key_F3) {
        Consultar();
    } else if (tecla == Qt::Key_Insert || tecla == (Qt::CTRL | Qt::Key_N)) {
        Incluir();
    } else if (tecla == Qt::Key_Up && tabela_.Dados.Incluindo()) {
        if (ConfirmaDescarte(tabela_.Dados)) Cancelar();
    } else {
        return tecla == (Qt::CTRL | Qt::Key_Delete);
    }
    return true;
}

void TGradeTabela::MostraRecusa(const TRecusa& recusa, const TFormaRecusa& forma) {
    QWidget* digitando = window()->focusWidget();
    SelecionaColuna(recusa.Onde);
    Mensagem({.Texto = recusa.what(), .Titulo = forma.Titulo, .Cor = forma.Amarelo ? Cores::Amarelo : Cores::Vermelho});
    if (forma.SoAviso) return;
    // A refused text is dropped, once the control is through with handing it over.
    if (auto* controle = dynamic_cast<TControleDeDados*>(digitando)) {
        Depois(digitando, [controle] { controle->Descarta(); });
    }
    QWidget* daPagina = ControleDoCampo(window(), recusa.Onde, &tabela_.Dados);
    Foco(forma.NoDetalhe ? GradeDoDetalhe : daPagina ? daPagina : this);
}

TAjudaF3 PedidoDeBusca(const TBuscaFicha& busca, const TContextoTabela& contexto) {
    const TLugarTabela lugar = LugarDaTabela(busca.Tabela);
    TAjudaF3 pedido{.Titulo = busca.Titulo,
                    .Tabela = lugar.Nome,
                    .Largura = busca.Largura,
                    .Retorno = busca.Retorno,
                    .Condicao = contexto.Sql(busca.Condicao),
                    .TabelaEditor = busca.Editor,
                    .DireitoEditor = busca.DireitoEditor,
                    .Conexao = &lugar.Conexao};
    for (const auto& [nome, largura] : busca.Exibidas) pedido.Colunas.push_back({nome, largura});
    return pedido;
}

}  // namespace torvic
