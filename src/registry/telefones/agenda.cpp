/*
 * Shows the phone book as tabs over a single search list. Changing the tab hands that page's
 * search and columns to the list, and the list's changes in turn refresh the buttons. Adding,
 * altering and deleting work only on the partners' page and for users with that right, while
 * printing takes whatever the current page's search selects. After an edit or a deletion the list
 * is reloaded and gets the focus back.
 */
#include "registry/telefones/agenda.h"

#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "registry/base/impressos.h"
#include "registry/telefones/parceiro.h"
#include "registry/telefones/regras_parceiro.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {

TAgenda::TAgenda()
    : TForm("Agenda de Telefones", "Agenda"),
      lista_(new TListaBusca(paginas_[0].Busca, paginas_[0].Colunas, "Nome ou telefone")) {
    incluir_ = Barra()->Adiciona(
        "&Incluir", "incluir", [this] { EditaParceiro(0); }, "Incluir um parceiro (Insert)");
    alterar_ = Barra()->Adiciona(
        "&Alterar", "alterar", [this] { EditaParceiro(lista_->Recno()); }, "Alterar o parceiro (Enter)");
    excluir_ = Barra()->Adiciona(
        "&Excluir", "excluir", [this] { ExcluirClick(); }, "Excluir o parceiro");
    for (QToolButton* botao : {incluir_, alterar_, excluir_}) PermiteBotao(botao, AlteraParceiros());
    Barra()->Separa();
    Barra()->Adiciona(
        "Im&primir", "imprimir", [this] { ImprimirClick(); }, "Imprimir o que a busca seleciona nesta página");
    Barra()->ADireita();
    Barra()->Adiciona("&Saída", "saida", [this] { close(); });

    for (const TPaginaDeTelefones& pagina : paginas_) abas_->addTab(pagina.Titulo);
    abas_->setFocusPolicy(Qt::NoFocus);
    abas_->setExpanding(false);
    // Connected after the tabs are added: the first `addTab` already makes a tab current and would
    // otherwise trigger a needless change of the list, which was built with page 0.
    connect(abas_, &QTabBar::currentChanged, this,
            [this] { Protege([this] { lista_->Troca(Pagina().Busca, Pagina().Colunas); }); });
    lista_->AoMudar = [this] { AtualizaBotoes(); };
    // Goes through the button because `click` does nothing while it is disabled, so choosing a row
    // outside the partners' page opens no editor.
    lista_->AoEscolher = [this] { alterar_->click(); };
    for (const QKeyCombination tecla : {QKeyCombination(Qt::Key_Insert), Qt::CTRL | Qt::Key_N}) Atalho(tecla, incluir_);
    Atalho(Qt::CTRL | Qt::Key_F, [this] { lista_->Foca(); });
    Atalho(Qt::CTRL | Qt::Key_Tab, [this] { ViraPagina(1); });
    Atalho(Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab, [this] { ViraPagina(-1); });

    Monta({{abas_, 0}, {lista_, 1}});
    Status()->DefineTexto("Digite um nome ou os dígitos de um telefone   ·   Ctrl+Tab muda de página   ·   Esc sai");
    DefineTamanho(1120, 620);
    lista_->Procura({});
}

void TAgenda::Abre() {
    if (TemDireito("agendaver", true)) TAgenda().Executa();
}

// Turns the pages in a circle. Adding the count keeps the remainder from going negative: with
// seven pages, going back from 0 gives (0 - 1 + 7) % 7 = 6, the last one.
void TAgenda::ViraPagina(int passo) {
    abas_->setCurrentIndex((abas_->currentIndex() + passo + abas_->count()) % abas_->count());
}

// `ExcluirClick` and the editing button take the list's `Recno` unchecked, so both buttons must
// stay disabled while no row is selected, when it is 0. A 0 passed to `EditaParceiro` would open a
// new partner instead.
void TAgenda::AtualizaBotoes() {
    incluir_->setEnabled(AlteraParceiros() && NosParceiros());
    for (QToolButton* botao : {alterar_, excluir_}) botao->setEnabled(incluir_->isEnabled() && lista_->Recno() != 0);
}

void TAgenda::EditaParceiro(qint64 recno) {
    TParceiro parceiro(recno);
    parceiro.Executa();
    // A saved partner is sought by row and name, so a new or renamed one ends up on show. A new
    // one given up still has 0, and the list is just refreshed.
    parceiro.Recno() ? lista_->VaiPara(parceiro.Recno(), parceiro.Nome()) : lista_->Atualiza();
    lista_->Foca();
}

void TAgenda::ExcluirClick() {
    const qint64 recno = lista_->Recno();
    if (!Confirma(", confirma a exclusão de [" + NomeDoParceiro(recno) + "] ?")) return;
    ExcluiParceiro(recno);
    lista_->Atualiza();
    lista_->Foca();
}

void TAgenda::ImprimirClick() {
    constexpr int PixelsPorCento = 10;
    TGenerico01 listagem{
        .Titulos = {"Agenda de Telefones - " + Pagina().Titulo, TimbreDasEmpresas({}).Nome, DescricaoDaBusca(*lista_)},
        .Paisagem = true};
    QStringList campos;
    for (const TColunaGrade& coluna : Pagina().Colunas) {
        // The screen's percentages become pixels at ten to one, so a 13 per cent column starts at
        // 130.
        listagem.Colunas.push_back({.Titulo = coluna.Titulo,
                                    .Campo = coluna.Campo,
                                    .Largura = coluna.Largura * PixelsPorCento,
                                    .Cresce = true});
        // The query asks for the very fields of the printed columns, so a column added to a page
        // is printed without further change here.
        campos << coluna.Campo;
    }
    listagem.Dados = DadosDe(lista_->LeTodos(Identificadores(campos)));
    lista_->Seleciona();
    PreparaRelatorio(listagem.Layout());
}

}  // namespace torvic
