/*
 * Shows the activity log in a grid, with the detail of the current event below it, and prints the
 * same selection. Nothing is read until the filter panel has been run once. From then on the
 * filter, a click on a column title and the cancel button all go through Lista, which queries
 * again and remembers the filter and order in filtro_ and ordem_. Printing relies on those two,
 * and the detail is fetched apart for the row the user stands on.
 */
#include "maintenance/log/cadastro_log.h"

#include "common/dialogs/calculadora.h"
#include "common/dialogs/calendario.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

// Caps only the lists ordered by a title click. The filter and cancel buttons ask for all the
// rows.
constexpr int LinhasDeUmaOrdenacao = 500;
constexpr char FormatoDaData[] = "dd/mm/yy hh:mm:ss";

// An error is told by its user column, not by its operation.
bool EhErro(const TRegistro& evento) {
    return Iguais(evento["usuario"].Texto(), "ERRO");
}

TResultado Eventos(const TFiltroLog& filtro, const TOrdemLog& ordem, bool comDetalhe) {
    // The notice stays up for as long as this object lives, which covers the whole query below.
    const TTrabalhoLongo trabalho("Montando o Arquivo de Log [ " + Texto(filtro.Inicio.Data) + " a " +
                                  Texto(filtro.Fim.Data) + " ]  Aguarde !!!");
    return EventosDoLog(filtro, ordem, comDetalhe);
}

}  // namespace

void TCadastroLog::EditarLog() {
    AbreUnico<TCadastroLog>();
}

TCadastroLog::TCadastroLog() : TForm("Log de Atividades", "CadastroLog") {
    Imprimir = Barra()->Adiciona("&Imprimir", "imprimir", [this] { ImprimirClick(); });
    // ImprimirClick uses filtro_ without testing it, so the button has to stay off until a first
    // list exists.
    Imprimir->setEnabled(false);
    Filtrar = Barra()->Adiciona("&Filtrar", "filtro", [this] { PnFiltro->Mostra(LogFiltroOperacao); });
    Barra()->Adiciona("Calculadora", "calculadora", [] { AbreCalculadora(false); });
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída ( Esc )");

    DbgLog = new TGrade(Log, {{"empresa", "Empresa", 15},
                              {"sistema", "Sistema", 15},
                              {"data", "Data", 17, FormatoDaData},
                              {"operacao", "Operação", 28},
                              {"usuario", "Usuário", 18},
                              {"recno", "Registro", 8}});
    DbgLog->SomenteLeitura = true;
    DbgLog->AoPintar = [](const TRegistro& evento, const TCampo&, TCelula& celula) {
        if (!EhErro(evento)) return;
        celula.Fundo = Cores::Vinho;
        celula.Cor = Cores::Branco;
    };
    // The order is made by the server over the whole period, not over the rows on screen: a click
    // on "Usuário" brings the first 500 events by user. It is ascending each time, and a second
    // click does not reverse it.
    DbgLog->AoClicarTitulo = [this](TCampo& campo) {
        if (filtro_) Lista(*filtro_, {.Coluna = campo.Nome(), .Decrescente = false, .Limite = LinhasDeUmaOrdenacao});
    };
    // The list is read without detalhe to keep it small, so each move to another row fetches that
    // row's text.
    Log.DepoisDeMover += [this] { MostraDetalhe(); };
    Monta({{DbgLog, 1}, {"Descrição Detalhada da Atividade", Detalhe, 0}});
    Status();
    MontaFiltro();
    DefineTamanho(900, 600);
}

void TCadastroLog::MontaFiltro() {
    PnFiltro = new TPainelFlutuante(this, "Filtrar Log");
    PnFiltro->Monta(
        {Linha({{"Operação", LogFiltroOperacao}, {"Usuário", LogFiltroUsuario}}),
         Linha({{"Empresa", LogFiltroEmpresa}, {"Texto", LogFiltroTexto}}),
         Linha({{"Sistema", LogFiltroSistema}, {"Data início", LogFiltroInicio}, {"Data fim", LogFiltroFim}})});
    PnFiltro->Rodape()->Adiciona(
        "&Filtrar", "siga", [this] { SigaFiltroLogClick(); }, "Executar");
    PnFiltro->Rodape()->Adiciona(
        "&Cancelar", "cancelar", [this] { CancelarFiltroClick(); }, "Cancelar Filtro");
    PnFiltro->Rodape()->AdicionaSaida();
    AoTeclar(LogFiltroFim, Qt::Key_Return, [this] { SigaFiltroLogClick(); });
    for (TEditData* data : {LogFiltroInicio, LogFiltroFim}) AoClicar(RotuloDe(data), [data] { AbreCalendario(data); });
    // Today comes from the server, whose clock may differ from this computer's. The period starts
    // out as 00:01 to 23:59 of that day.
    const TData hoje = DataServidor();
    LogFiltroInicio->DefineDataHora({hoje, {0, 1, 0}});
    LogFiltroFim->DefineDataHora({hoje, {23, 59, 0}});
    ContaDiasInteiros(LogFiltroInicio, LogFiltroFim, TDias::Passados);
}

void TCadastroLog::Mostrou() {
    Mensagem({.Texto = "Defina no Filtro o que deseja Ver !!!", .Cor = Cores::Amarelo});
    PnFiltro->Mostra(LogFiltroOperacao);
}

void TCadastroLog::SigaFiltroLogClick() {
    // Both dates are checked before DataHora reads them, and the focus goes to the wrong one.
    Exige(LogFiltroInicio->Valida(), ", a data de início está incorreta !!!", LogFiltroInicio);
    Exige(LogFiltroFim->Valida(), ", a data de fim está incorreta !!!", LogFiltroFim);
    // Texto is not trimmed, since it is sought inside the detail and its spaces may matter. The
    // column last ordered by is kept, descending only for the date: after a click on "Usuário", a
    // new filter lists by user, ascending and without a limit.
    Lista({.Operacao = LogFiltroOperacao->Texto().trimmed(),
           .Usuario = LogFiltroUsuario->Texto().trimmed(),
           .Empresa = LogFiltroEmpresa->Texto().trimmed(),
           .Texto = LogFiltroTexto->Texto(),
           .Sistema = LogFiltroSistema->Texto().trimmed(),
           .Inicio = LogFiltroInicio->DataHora(),
           .Fim = LogFiltroFim->DataHora()},
          {.Coluna = ordem_.Coluna, .Decrescente = ordem_.Coluna == "data"});
    // Reached only once Lista has set filtro_, which printing needs.
    Imprimir->setEnabled(true);
    Filtrar->setIcon(Icone("filtroativo"));
    PnFiltro->Esconde();
    Foco(DbgLog);
}

void TCadastroLog::CancelarFiltroClick() {
    // What was typed in the panel is not applied. The last filter that ran is read again,
    // ascending and without the 500 row limit; before a first filter the panel just closes.
    if (filtro_) Lista(*filtro_, {.Coluna = ordem_.Coluna, .Decrescente = false});
    PnFiltro->Esconde();
}

void TCadastroLog::Lista(const TFiltroLog& filtro, const TOrdemLog& ordem) {
    // The query comes before the two assignments: if it throws, filtro_ and ordem_ still describe
    // the previous list. The filter passed in may be *filtro_ itself, which makes the assignment a
    // harmless self-copy.
    Log.AbreEmMemoria(Eventos(filtro, ordem, false));
    filtro_ = filtro;
    ordem_ = ordem;
    DbgLog->DestacaColuna(ordem.Coluna);
    // A limited list would give a false count, so after a title click the window title keeps the
    // total of the last full one.
    if (ordem.Limite == 0) setWindowTitle(QString::number(Log.Total()) + " Evento(s)");
    // Reaching the limit is taken as a cut: 500 rows show the notice, 499 the description of the
    // filter.
    const bool cortada = ordem.Limite > 0 && Log.Total() == ordem.Limite;
    Status()->DefineTexto(cortada ? QString("Só os %1 primeiros nesta ordem").arg(ordem.Limite) : filtro.Descricao());
    // An empty list has no row to move to, and the detail of an earlier event would otherwise stay
    // on screen.
    if (Log.Vazio()) MostraDetalhe();
}

void TCadastroLog::MostraDetalhe() {
    const bool erro = !Log.Vazio() && EhErro(Log.Atual());
    DefineCor(Detalhe, erro ? Cores::VermelhoClaro : QColor(), erro ? Cores::Urgencia : QColor());
    // The monthly table goes along with recno, because the number is looked up within one table.
    Detalhe->DefineTexto(Log.Vazio() ? QString() : DetalheDoEvento(Log["tabela"].Texto(), Log["recno"].Inteiro()));
}

void TCadastroLog::ImprimirClick() {
    // Reads the events again, this time with their details. Since ordem_ carries its limit,
    // printing after a title click gives at most the same 500 rows.
    const TGenerico01 listagem{
        .Titulos = {"Log de Atividades ", TimbreDasEmpresas({}).Nome, '(' + filtro_->Descricao() + ')'},
        .Dados = DadosDe(Eventos(*filtro_, ordem_, true)),
        .Colunas = {{"Sistema", "sistema", 70},
                    {"Data", "data", 110, FormatoDaData},
                    {"Usuário", "usuario", 80},
                    {"Operação", "operacao", 100},
                    {.Titulo = "Atividade", .Campo = "detalhe", .Largura = 380, .Cresce = true}}};
    PreparaRelatorio(listagem.Layout(), {.ControleRetornoRelatorio = DbgLog});
}

}  // namespace torvic
