#include "activities/agenda/agenda_visita.h"

#include "activities/agenda/grade_semana.h"
#include "activities/agenda/painel_filtro.h"
#include "activities/agenda/painel_impressao.h"
#include "activities/agenda/painel_visita.h"
#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "db/relogio.h"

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
      dbgAgenda_(new TGradeDaSemana),
      pnDados_(new TPainelDaVisita(this)),
      pnFiltro_(new TFiltroDaAgenda(this)),
      pnImprimir_(new TImpressaoDaAgenda(this)) {
    const TTermosDaAgenda termos = TermosDaAgenda();
    cbVendedor_->setObjectName("CbVendedor");
    dataInicial_->setObjectName("DataInicial");
    cbSetor_->DefineItens(QStringList{""} + SetoresDaAgenda());
    MontaBarra();
    Monta({Linha({{termos.Funcionario, cbVendedor_, 3},
                  {termos.Setor, cbSetor_, 2},
                  {"Escolher dia", dataInicial_},
                  Botao("&Montar", "agenda", [this] { BtMontarClick(); }),
                  Mola(),
                  Amostra("Confirmado", CorDeConfirmada, Cores::Branco),
                  Amostra("Concluído", CorDeConcluida, Cores::Preto)}),
           dbgAgenda_});
    Status();
    DefineTamanho(1200, 700);
    setWindowState(Qt::WindowMaximized);
    RecolheMensageiro();

    AoEntrar(dbgAgenda_, [this] { pnDados_->SaidaDadosClick(); });
    AoDuploClique(dbgAgenda_, [this] { DbgAgendaDblClick(); });
    AoTeclar(dbgAgenda_, Qt::Key_Space, [this] { DbgAgendaDblClick(); });
    pnFiltro_->AoFiltrar += [this] { Filtrou(); };
    pnDados_->AoGravar += [this] {
        ExibeSemana(SegundaDaSemana(dataInicial_->Valida() ? dataInicial_->Data() : Variaveis.DataHoje));
        Status()->DefineEstado("Gravado");
    };
}

void TAgendaVisita::MontaBarra() {
    TBarraBotoes* barra = Barra();
    Atalho(Qt::Key_Insert, barra->Adiciona("&Incluir", "incluir", [this] { BtIncluirAgendaClick(); }));
    filtro_ = barra->Adiciona("&Filtro", "filtro", [this] {
        pnDados_->SaidaDadosClick();
        pnFiltro_->FiltroOffClick();
    });
    barra->Adiciona(
        "&Refresh", "refresh", [this] { BtMontarClick(); }, "Atualizar Arquivo");
    barra->Adiciona("Im&primir", "imprimir", [this] {
        pnDados_->SaidaDadosClick();
        ReleFuncionarios();
        pnImprimir_->BtImprimirClick(*cbVendedor_, SegundaExibida());
    });
    barra->ADireita();
    barra->Adiciona(
        "Esc", "saida", [this] { close(); }, "Fechar a agenda");
}

void TAgendaVisita::AgendaExecutar(const QString& nome) {
    if (!TemDireito("agendavisitaver", true)) return;
    const QStringList nomes = FuncionariosDaAgenda();
    TAgendaVisita& agenda = *AbreUnico<TAgendaVisita>();
    agenda.cbVendedor_->DefineItens(QStringList{""} + nomes);
    agenda.cbVendedor_->DefineTexto(nomes.contains(nome, Qt::CaseInsensitive) ? nome : QString());
    agenda.dataInicial_->DefineData(DataServidor());
    if (!agenda.cbVendedor_->Vazio() || !agenda.dbgAgenda_->Segunda().Vazia()) agenda.BtMontarClick();
}

void TAgendaVisita::MostraDoUsuario() {
    if (auto* aberta = FormAberto<TAgendaVisita>()) return aberta->TrazParaFrente();
    AgendaExecutar(Variaveis.NomeCompletoUsuario);
}

/// Only the filter and the comment take the key for themselves.
void TAgendaVisita::TeclouEsc() {
    if (PainelAberto() == pnDados_ || PainelAberto() == pnImprimir_) return void(close());
    TForm::TeclouEsc();
}

void TAgendaVisita::Fechando() {
    pnDados_->SaidaDadosClick();
}

TData TAgendaVisita::SegundaDigitada() const {
    ValidaData(dataInicial_->Texto(), "a Data", dataInicial_);
    return SegundaDaSemana(dataInicial_->Data());
}

TData TAgendaVisita::SegundaExibida() const {
    return dbgAgenda_->Segunda().Vazia() ? SegundaDigitada() : dbgAgenda_->Segunda();
}

/// An open agenda may still offer a former name, under which there are no visits.
void TAgendaVisita::ReleFuncionarios() {
    const QString escolhido = cbVendedor_->Texto();
    const QStringList nomes = QStringList{""} + FuncionariosDaAgenda();
    if (nomes == cbVendedor_->Itens()) return;
    const bool consta = nomes.contains(escolhido, Qt::CaseInsensitive);
    cbVendedor_->DefineItens(nomes);
    cbVendedor_->DefineTexto(consta ? escolhido : QString());
    Exige(consta, ", [" + escolhido + "] não está mais na agenda, ou mudou de nome. Escolha de novo !!!", cbVendedor_);
}

void TAgendaVisita::BtMontarClick() {
    ReleFuncionarios();
    ExibeSemana(SegundaDigitada());
    Status()->DefineEstado({});
}

void TAgendaVisita::ExibeSemana(TData segunda) {
    const TSql filtro = pnFiltro_->Filtro().Condicao();
    dbgAgenda_->Exibe(segunda, MontaSemana({segunda, cbVendedor_->Texto(), cbSetor_->Texto(), filtro}));
    filtro_->setIcon(Icone(filtro.Vazio() ? "filtro" : "filtroativo"));
    Status()->DefineTexto(QString(" %1 Agendamentos de Visitas").arg(dbgAgenda_->TotalDeVisitas()) +
                          (filtro.Vazio() ? "" : " no filtro"));
    if (!PainelAberto()) Foco(dbgAgenda_);
}

/// The fields at the top give way to the filter, which they would otherwise leave with nothing to show.
void TAgendaVisita::Filtrou() {
    const TFiltroDeVisitas& filtro = pnFiltro_->Filtro();
    if (filtro.SemVendedor || !filtro.Vendedor.isEmpty()) cbVendedor_->Limpa();
    if (!filtro.Agendado.Inicio.Vazia()) dataInicial_->DefineData(filtro.Agendado.Inicio.Data);
    BtMontarClick();
}

void TAgendaVisita::DbgAgendaDblClick() {
    const int dia = dbgAgenda_->DiaAtual();
    // A panel that is still open is one that the user chose to go back to.
    if (pnDados_->Aberto() || !dbgAgenda_->LinhaAtual() || dia < 0) return;
    const TLinhaDaSemana linha = *dbgAgenda_->LinhaAtual();
    linha.Dias[dia].Recno != 0 ? pnDados_->Altera(linha.Dias[dia].Recno) : Inclui(linha.Vendedor);
}

void TAgendaVisita::BtIncluirAgendaClick() {
    pnDados_->SaidaDadosClick();
    Inclui({});
}

void TAgendaVisita::Inclui(const QString& vendedor) {
    pnDados_->Inclui(vendedor, {SegundaExibida() + std::max(dbgAgenda_->DiaAtual(), 0), DataHoraServidor().Hora});
}

}  // namespace torvic
