/*
 * Shows the visits of a week in a grid and lets the user choose person, sector and day, with
 * floating panels to edit a visit, filter and print. Most actions end in BtMontarClick, which
 * checks person and date and hands over to ExibeSemana; that one reads the week and fills the
 * grid. An empty Segunda() in the grid means that no week has been shown yet, and the code that
 * adds or prints visits makes sure of one first. Date and person fields may run ahead of the grid
 * until the week is shown again.
 */
#include "activities/agenda/agenda_visita.h"

#include "activities/agenda/grade_semana.h"
#include "activities/agenda/painel_filtro.h"
#include "activities/agenda/painel_impressao.h"
#include "activities/agenda/painel_visita.h"
#include "common/chaves/direitos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/widgets/controles/lista_em_dia.h"

namespace torvic {
namespace {

QLabel* Amostra(const QString& texto, const QColor& fundo, const QColor& letra) {
    QLabel* amostra = Legenda(texto);
    amostra->setMargin(4);
    DefineCor(amostra, fundo, letra);
    return amostra;
}

}  // namespace

TAgendaVisita::TAgendaVisita()
    : TForm(TermosDaAgenda().Janela, "AgendaVisita"),
      DbgAgenda(new TGradeDaSemana),
      PnDados(new TPainelDaVisita(this)),
      PnFiltro(new TFiltroDaAgenda(this)),
      PnImprimir(new TImpressaoDaAgenda(this)) {
    const TTermosDaAgenda termos = TermosDaAgenda();
    CbVendedor->setObjectName("CbVendedor");
    DataInicial->setObjectName("DataInicial");
    CbSetor->DefineItens(QStringList{""} + SetoresDaAgenda());
    MontaBarra();
    Monta({Linha({{termos.Funcionario, CbVendedor, 3},
                  {termos.Setor, CbSetor, 2},
                  {"Escolher dia", DataInicial},
                  Botao("&Montar", "agenda", [this] { BtMontarClick(); }),
                  Mola(),
                  Amostra("Confirmado", CorDeConfirmada, Cores::Branco),
                  Amostra("Concluído", CorDeConcluida, Cores::Preto)}),
           DbgAgenda});
    Status();
    DefineTamanho(1200, 700);
    setWindowState(Qt::WindowMaximized);
    RecolheMensageiro();

    LeAoUsar(CbVendedor, [this] {
        // The empty first item stands for everybody, so an empty choice always passes the test
        // below.
        const QStringList nomes = QStringList{""} + FuncionariosDaAgenda();
        // A name that is no longer there is told of when the week is to be shown.
        if (nomes.contains(CbVendedor->Texto(), Qt::CaseInsensitive)) CbVendedor->DefineItens(nomes);
    });
    AoEntrar(DbgAgenda, [this] { PnDados->SaidaDadosClick(); });
    AoDuploClique(DbgAgenda, [this] { DbgAgendaDblClick(); });
    AoTeclar(DbgAgenda, Qt::Key_Space, [this] { DbgAgendaDblClick(); });
    PnFiltro->AoFiltrar += [this] { Filtrou(); };
    // A save shows the week again without the checks of BtMontarClick, so no message gets in the
    // way: a name that is gone gives way to everybody, and an invalid date to today.
    PnDados->AoGravar += [this] {
        ReleFuncionarios();
        ExibeSemana(DataInicial->Valida() ? DataInicial->Data() : Variaveis.DataHoje);
        Status()->DefineEstado("Gravado");
    };
}

void TAgendaVisita::MontaBarra() {
    TBarraBotoes* barra = Barra();
    Atalho(Qt::Key_Insert, barra->Adiciona("&Incluir", "incluir", [this] { BtIncluirAgendaClick(); }));
    filtro_ = barra->Adiciona("&Filtro", "filtro", [this] {
        PnDados->SaidaDadosClick();
        PnFiltro->FiltroOffClick();
    });
    barra->Adiciona(
        "&Refresh", "refresh", [this] { BtMontarClick(); }, "Atualizar Arquivo");
    barra->Adiciona("Im&primir", "imprimir", [this] {
        PnDados->SaidaDadosClick();
        // MostraDiaDigitado checks the name only if it has to show the week again, so the check is
        // made here as well. The panel gets Segunda() last, when the grid is on the typed week.
        ExigeFuncionario();
        MostraDiaDigitado();
        PnImprimir->BtImprimirClick(*CbVendedor, DbgAgenda->Segunda());
    });
    barra->ADireita();
    barra->Adiciona(
        "Esc", "saida", [this] { close(); }, "Fechar a agenda");
}

void TAgendaVisita::AgendaExecutar(const QString& nome) {
    if (!TemDireito("agendavisitaver", true)) return;
    const QStringList nomes = FuncionariosDaAgenda();
    TAgendaVisita& agenda = *AbreUnico<TAgendaVisita>();
    agenda.CbVendedor->DefineItens(QStringList{""} + nomes);
    agenda.CbVendedor->DefineTexto(nomes.contains(nome, Qt::CaseInsensitive) ? nome : QString());
    // The proposed day is kept in `hoje_` so that MostraDoUsuario can tell it from a day the user
    // picked: a date still equal to it moves on to the current day, another one stays.
    agenda.DataInicial->DefineData(agenda.hoje_ = DataServidor());
    // On a fresh window without a known name, the user chooses first. A window that already shows
    // a week is brought up to date even then, or it would keep the visits of the person chosen
    // before.
    if (!agenda.CbVendedor->Vazio() || !agenda.DbgAgenda->Segunda().Vazia()) agenda.BtMontarClick();
}

void TAgendaVisita::MostraDoUsuario() {
    auto* aberta = FormAberto<TAgendaVisita>();
    if (!aberta) return AgendaExecutar(Variaveis.NomeCompletoUsuario);
    aberta->TrazParaFrente();
    // With a panel open the week is left alone, and with no week on show the user has yet to
    // choose.
    if (aberta->PainelAberto() || aberta->DbgAgenda->Segunda().Vazia()) return;
    // It may be open since last week, and colleagues have booked visits since.
    if (aberta->DataInicial->Data() == aberta->hoje_) aberta->DataInicial->DefineData(aberta->hoje_ = DataServidor());
    aberta->BtMontarClick();
}

/// Only the filter and the comment take the key for themselves. Who wanted to close the panel alone presses it again.
void TAgendaVisita::TeclouEsc() {
    if (PainelAberto() == PnDados || PainelAberto() == PnImprimir) return FechaPronta();
    TForm::TeclouEsc();
}

void TAgendaVisita::Fechando() {
    PnDados->SaidaDadosClick();
}

/// An open agenda may still offer a former name, under which there are no visits. False when that one was chosen, which
/// gives way to everybody.
bool TAgendaVisita::ReleFuncionarios() {
    const QString escolhido = CbVendedor->Texto();
    const QStringList nomes = QStringList{""} + FuncionariosDaAgenda();
    // With an unchanged list, the choice is taken to be still in it.
    if (nomes == CbVendedor->Itens()) return true;
    const bool consta = nomes.contains(escolhido, Qt::CaseInsensitive);
    CbVendedor->DefineItens(nomes);
    // Put back after the items are replaced. If Bia was chosen and is now listed under another
    // name, the field becomes empty and the result is false.
    CbVendedor->DefineTexto(consta ? escolhido : QString());
    return consta;
}

void TAgendaVisita::ExigeFuncionario() {
    // Kept for the message, since ReleFuncionarios empties the field when the name is gone.
    const QString escolhido = CbVendedor->Texto();
    Exige(ReleFuncionarios(), ", [" + escolhido + "] não está mais na agenda, ou mudou de nome. Escolha de novo !!!",
          CbVendedor);
}

/// The week chosen above is meant also before it is shown.
void TAgendaVisita::MostraDiaDigitado() {
    if (DbgAgenda->Segunda().Vazia() || (DataInicial->Valida() && DataInicial->Data() != DbgAgenda->Dia()))
        BtMontarClick();
}

void TAgendaVisita::BtMontarClick() {
    ExigeFuncionario();
    // The text must pass as a date before Data() is relied on below.
    ValidaData(DataInicial->Texto(), "a Data", DataInicial);
    ExibeSemana(DataInicial->Data());
    Status()->DefineEstado({});
}

void TAgendaVisita::ExibeSemana(TData dia) {
    // The panel's filter comes on top of the fields above the grid. The icon and the status text
    // tell the user that it is active, as it would otherwise go unnoticed that visits are left
    // out.
    const TSql filtro = PnFiltro->Filtro().Condicao();
    DbgAgenda->Exibe(dia, MontaSemana({SegundaDaSemana(dia), CbVendedor->Texto(), CbSetor->Texto(), filtro}));
    filtro_->setIcon(Icone(filtro.Vazio() ? "filtro" : "filtroativo"));
    Status()->DefineTexto(QString(" %1 Agendamentos de Visitas").arg(DbgAgenda->TotalDeVisitas()) +
                          (filtro.Vazio() ? "" : " no filtro"));
    // After a save the panel may still be open, and then it keeps the focus.
    if (!PainelAberto()) Foco(DbgAgenda);
}

/// The fields at the top give way to the filter, which they would otherwise leave with nothing to show.
void TAgendaVisita::Filtrou() {
    // The person is cleared if the filter names one or asks for visits without one, because both
    // conditions would apply together. A start date moves the week: a filter from Wednesday, 15
    // May 2024 shows the week of Monday the 13th.
    const TFiltroDeVisitas& filtro = PnFiltro->Filtro();
    if (filtro.SemVendedor || !filtro.Vendedor.isEmpty()) CbVendedor->Limpa();
    if (!filtro.Agendado.Inicio.Vazia()) DataInicial->DefineData(filtro.Agendado.Inicio.Data);
    BtMontarClick();
}

void TAgendaVisita::DbgAgendaDblClick() {
    // Taken before the week may be shown again, which can select another column. A double click on
    // Thursday, day 3, after another date was typed thus books the Thursday of that other week.
    const int dia = DbgAgenda->DiaAtual();
    // A panel that is still open is one that the user chose to go back to.
    if (PnDados->Aberto() || !DbgAgenda->LinhaAtual() || dia < 0) return;
    // A copy, because MostraDiaDigitado may replace the rows that LinhaAtual() points into.
    const TLinhaDaSemana linha = *DbgAgenda->LinhaAtual();
    if (linha.Dias[dia].Recno != 0) return PnDados->Altera(linha.Dias[dia].Recno);
    MostraDiaDigitado();
    // So is the person chosen there.
    Inclui(PrimeiroPreenchido({CbVendedor->Texto(), linha.Vendedor}), dia);
}

void TAgendaVisita::BtIncluirAgendaClick() {
    PnDados->SaidaDadosClick();
    MostraDiaDigitado();
    // Outside the day columns DiaAtual() is -1, which becomes Monday. The day is read after the
    // week is shown, so a newly typed date decides the column.
    Inclui({}, std::max(DbgAgenda->DiaAtual(), 0));
}

void TAgendaVisita::Inclui(const QString& vendedor, int dia) {
    // Needs a week on show, since the date is counted from its Monday. The proposed time is the
    // server's present one.
    PnDados->Inclui(vendedor, {DbgAgenda->Segunda() + dia, DataHoraServidor().Hora});
}

}  // namespace torvic
