/*
 * Shows one member's time sheet for a period in a grid and, for those who pass `AdministraPonto`,
 * the fields that correct the chosen day. The Montar button, a change of member, Return in the
 * last date and printing all go through `MontarClick`, which loads `folha_` again. The events of
 * `folha_.Dias` then call `AtualizaEstado`, which sets the buttons and the totals. Saving a day
 * runs the other way: the dataset's `Gravador` hands it to `GravaDia`.
 */
#include "registry/ponto/folha_ponto.h"

#include "common/chaves/direitos.h"
#include "common/tabelas/rotulo_tabela.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "platform/widgets/grade.h"
#include "registry/base/campos.h"

namespace torvic {
namespace {

// The grid calls this with one cell at a time, so the styles are chosen by the name of the column.
void PintaDia(const TRegistro& dia, const TCampo& campo, TCelula& celula) {
    const QString& nome = campo.Nome();
    if (nome == "previstas" || nome == "trabalhadas" || nome == "saldo") celula.Alinhamento = Qt::AlignRight;
    // The balance arrives as text, so its first character tells a debt: "-4:00" takes the urgent
    // colour, "+0:25" and "0:00" do not.
    if (nome == "aviso" || (nome == "saldo" && celula.Texto.startsWith('-'))) celula.Cor = Cores::Urgencia;
    celula.Negrito = nome == "aviso" || nome == "saldo";
    // Each cell of a row tests the same date, so a day that is not a working day is shaded across
    // the whole row.
    celula.Fundo = dia["data"].Data().DiaUtil() ? Cores::Branco : Cores::SomenteLeitura;
}

}  // namespace

// The grid is built over `folha_.Dias`, so `folha_` must stay declared before `grade_` in the
// class: members are initialised in the order of their declaration.
TFolhaPonto::TFolhaPonto(const QString& apelido)
    : TForm("Folha de Ponto", "FolhaPonto"),
      apelido_(ComNome("apelido", new TCombo({.Itens = {apelido}, .Largura = 24}))),
      inicio_(ComNome("inicio", new TEditData)),
      fim_(ComNome("fim", new TEditData)),
      grade_(new TGrade(folha_.Dias, {{"dia", "Dia"},
                                      {"previsto", "Horário Previsto"},
                                      {"batidas", "Batidas"},
                                      {"correcoes", "Correções", 20},
                                      {"extra", "Hora Extra"},
                                      {"previstas", "Previstas"},
                                      {"trabalhadas", "Trabalhadas"},
                                      {"saldo", "Saldo"},
                                      {"aviso", "Aviso"},
                                      {"motivo", "Motivo", 10},
                                      {"ocorrencia", "Ocorrência", 14}})),
      totais_(Letreiro({}, Cores::Solida, 11, true)) {
    inicio_->ComecaPeriodoAte(fim_, TDias::Passados);
    Barra()->Adiciona(
        "&Montar", "refresh", [this] { MontarClick(); }, "Mostrar a folha do funcionário no período");
    imprimir_ = Barra()->Adiciona("&Imprimir", "imprimir", [this] { ImprimirClick(); });
    Barra()->Separa();
    gravar_ = Barra()->Adiciona(
        "&Gravar", "gravar", [this] { folha_.Dias.Grava(); }, "Gravar as correções do dia (Ctrl+S)");
    cancelar_ = Barra()->Adiciona("&Cancelar", "cancelar", [this] { folha_.Dias.Cancela(); });
    Barra()->ADireita();
    Barra()->Adiciona("&Saída", "saida", [this] { close(); });
    PermiteBotao(gravar_, AdministraPonto());
    Atalho(Qt::CTRL | Qt::Key_S, gravar_);

    // Anyone else keeps the single name given above. The list also takes members who no longer
    // punch but have rows in `ponto`, so that their old sheets can still be opened.
    if (AdministraPonto()) {
        PreencheCombo(apelido_,
                      {"vendedor", "apelido", "registrapontoeletronico='S' or apelido in (select usuario from ponto)"});
    }
    // The name is set before the handler is attached and before the dates are filled, so it cannot
    // load a sheet for an empty period. The first load is left to `Mostrou`.
    apelido_->DefineTexto(apelido);
    apelido_->AoAlterar += [this] { MontarClick(); };
    const TData hoje = Variaveis.DataHoje;
    // The first of the month: on the 17th, 16 days are taken off.
    inicio_->DefineData(hoje - (hoje.Dia() - 1));
    fim_->DefineData(hoje);
    AoTeclar(fim_, Qt::Key_Return, [this] {
        MontarClick();
        Foco(grade_);
    });
    // The grid takes no typing. What can be changed is in the fields that `MontaCorrecoes` puts
    // below it.
    grade_->SomenteLeitura = grade_->LinhaInteira = true;
    grade_->AoPintar = PintaDia;

    Monta({Linha({{"Funcionário", apelido_}, {"De", inicio_}, {"Até", fim_}, Mola()}), grade_, totais_});
    // For other users `correcoes_` stays null, which `AtualizaEstado` tests before using it.
    if (AdministraPonto()) Monta({correcoes_ = MontaCorrecoes()});
    // The rows carry texts that are not columns of `ponto`, so a posted day is stored by
    // `GravaDia`.
    folha_.Dias.Gravador = [this] { RecusandoEm(this, [this] { folha_.GravaDia(); }); };
    folha_.Dias.AoMudarEstado += [this] { AtualizaEstado(); };
    folha_.Dias.DepoisDeAbrir += [this] { AtualizaEstado(); };
    AtualizaEstado();
    DefineTamanho(1300, 680);
}

QWidget* TFolhaPonto::MontaCorrecoes() {
    const TCamposFicha c(folha_.Dias);
    const auto hora = [&](const QString& rotulo, const QString& campo) {
        return c.Edit(rotulo, campo, {.Largura = 8});
    };
    return Grupo("Correções do dia escolhido",
                 {Linha({hora("1ª Entrada", "correcaoentradaturnoum"), hora("1ª Saída", "correcaosaidaturnoum"),
                         hora("2ª Entrada", "correcaoentradaturnodois"), hora("2ª Saída", "correcaosaidaturnodois"),
                         hora("Extra de", "horaextraprevistainicio"), hora("Extra até", "horaextraprevistafim"),
                         MontaMotivo(), c.Livre("Ocorrência", "ocorrencia"),
                         c.Edit("Lançado por", "usuarioocorrencia", {.Largura = 12, .SomenteLeitura = true})})});
}

// The reasons are read from `pontooco`. Both the label and F4 open that table, so a missing reason
// can be added without leaving the sheet.
TItem TFolhaPonto::MontaMotivo() {
    const TItem item = TCamposFicha(folha_.Dias).Lista("Motivo", "motivo", {"pontooco", "descricao"}, {.Largura = 20});
    const auto edita = [] { Navegacao.EditarTabela({.Metodo = "EditarPontoOco"}); };
    LigaRotuloATabela(item.Controle->findChild<TCombo*>(), "Motivo (F4)", edita);
    Atalho(Qt::Key_F4, edita);
    return item;
}

// An administrator may arrive without a name. There is no sheet to load then, and the cursor goes
// to the choice of member.
void TFolhaPonto::Mostrou() {
    apelido_->Vazio() ? Foco(apelido_) : MontarClick();
}

void TFolhaPonto::MontarClick() {
    // A refusal must not leave one member's days under another's name.
    folha_.Dias.ConcluiEdicao();
    folha_.Dias.Fecha();
    // The time is the server's, so a shift that has not ended is judged by the same clock whatever
    // this computer shows.
    RecusandoEm(this, [this] { folha_.Abre(apelido_->Texto(), inicio_->Data(), fim_->Data(), DataHoraServidor()); });
}

// The sheet is loaded again first, because the dates may have been changed since it was last
// shown.
void TFolhaPonto::ImprimirClick() {
    MontarClick();
    PreparaRelatorio(folha_.Impressa(), {.ControleRetornoRelatorio = grade_});
}

void TFolhaPonto::AtualizaEstado() {
    const TDataset& dias = folha_.Dias;
    gravar_->setEnabled(dias.EmEdicao());
    cancelar_->setEnabled(dias.EmEdicao());
    // The member cannot be changed in the middle of an edit, since that would load another sheet
    // over the day being corrected.
    apelido_->setEnabled(AdministraPonto() && !dias.EmEdicao());
    imprimir_->setEnabled(!dias.Vazio());
    if (correcoes_) correcoes_->setEnabled(!dias.Vazio());
    totais_->setText(dias.Vazio() ? " " : folha_.Totais());
}

void TFolhaPonto::Fechando() {
    EncerraEdicao(folha_.Dias);
}

// Esc closes the form only when no day is being edited. Otherwise it offers to drop the edit, and
// the form stays open.
void TFolhaPonto::TeclouEsc() {
    if (!folha_.Dias.EmEdicao()) return TForm::TeclouEsc();
    if (ConfirmaDescarte(folha_.Dias)) folha_.Dias.Cancela();
}

}  // namespace torvic
