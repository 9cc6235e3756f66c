/*
 * Runs the window for exchanging data between head office and branches and for capturing another
 * installation's backup. A button leaves its exchange in `troca_` through BtAntena, and
 * SigaPeriodoClick fills `escopo_` and either runs the exchange or leaves that to
 * EscolhaSigaClick. The capture reads its own fields and needs one step. Whatever does the work
 * goes through Conclui. The panels share one window, and which of them is visible tells the Siga
 * button and the Esc key what to do.
 */
#include "maintenance/troca/antena.h"

#include "base/mes.h"
#include "common/chaves/direitos.h"
#include "common/sessao/filial.h"
#include "common/tabelas/listas.h"
#include "core/avisos.h"
#include "core/estado/configuracoes.h"
#include "core/janelas/ajuda.h"
#include "db/relogio.h"
#include "maintenance/troca/captura.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/procedimentos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char DireitoDeTrocar[] = "utilitarioftp";
constexpr char DireitoDeCapturar[] = "utilitariocapturarempresa";

// Both texts are checked before either date is read. A single day, with Início equal to Fim,
// passes.
TEscopo LeEscopo(const QString& empresa, TEditData* inicio, TEditData* fim) {
    ValidaData(inicio->Texto(), "a data de Início ", inicio);
    ValidaData(fim->Texto(), "a data Fim ", fim);
    Exige(inicio->Data() <= fim->Data(), ", a data Fim não pode ser anterior à de Início !!!", fim);
    return {empresa, inicio->Data(), fim->Data()};
}

}  // namespace

// The result stays false unless a capture ran to its end or MatrizReceberFilial returned true; a
// branch that receives from the head office gets false too.
bool TAntena::MostraAntena(TModoAntena modo) {
    LimpaPastasDaTroca();
    TAntena form(modo);
    form.Executa();
    return form.resultado_;
}

// The first control that a page offers here claims `primeiro_`. MostraAcoes has to stay last: it
// uses the panels and the footer buttons, whose pointers are not set until the lines above have
// run.
TAntena::TAntena(TModoAntena modo)
    : TForm({}, "Antena"), titulo_(modo == TModoAntena::Local ? "Capturar Dados" : "Capturar Dados FTP") {
    QTabWidget* PgAntena = Abas();
    if (modo == TModoAntena::Matriz) AdicionaAba(PgAntena, "1 - Pertinente a Matriz", PaginaDaMatriz());
    if (modo == TModoAntena::Filial) AdicionaAba(PgAntena, "2 -  Pertinentes a Filial", PaginaDaFilial());
    AdicionaAba(PgAntena, "3 - Capturar Hard Disk", PaginaDaCaptura());
    auto* Velox = new TCheck("&Usar Internet não Discada", true);
    PnAntena = Coluna({{PgAntena, 1}, Velox});
    Velox->setVisible(modo != TModoAntena::Local);
    Inicio->ComecaPeriodoAte(Fim, TDias::Passados);
    InicioWinchester->ComecaPeriodoAte(FimWinchester, TDias::Passados);
    PnPeriodo = Coluna({Linha({{"Início", Inicio}, {"Fim", Fim}, Mola()}), Mola()});
    PnFilial = Coluna({{BoxFilial, 1}});
    Monta({LbTroca, {PnAntena, 1}, {PnPeriodo, 1}, {PnFilial, 1}});

    Siga = Rodape()->Adiciona("(Enter) Siga", "siga",
                              [this] { PnPeriodo->isVisible() ? SigaPeriodoClick() : EscolhaSigaClick(); });
    Volta = Rodape()->Adiciona("(Esc) Saída", "saida", [this] { MostraAcoes(); });
    AntenaSaida = Rodape()->Adiciona(
        "Esc", "saida", [this] { close(); }, "Saída");
    AoTeclar(Fim, Qt::Key_Return, [this] { SigaPeriodoClick(); });
    AoTeclar(BoxFilial, Qt::Key_Return, [this] { EscolhaSigaClick(); });
    NomeiaTopicos({{AntenaSaida, "AntenaSaida"}});
    DefineTamanho(540, 460);
    MostraAcoes();
}

QWidget* TAntena::PaginaDaMatriz() {
    using enum TTroca;
    QWidget* naMatriz =
        Colunas(2, {BotaoDeTroca("Enviar Arquivos para Filial", "BtMatrizEnviarFilial", MatrizEnviarFilial),
                    BotaoDeTroca("Receber dados das Filiais", "BtMatrizReceberFilial", MatrizReceberFilial)});
    QWidget* naFilial =
        Colunas(2, {BotaoDeTroca("Enviar Movimento para Matriz", "BtFilialEnviarMatriz1", FilialEnviarMatriz),
                    BotaoDeTroca("Receber dados da Matriz", "BtFilialReceberMatriz1", FilialReceberMatriz)});
    return Coluna({Grupo("Na matriz", {naMatriz}), Grupo("Na filial", {naFilial}), Mola()});
}

QWidget* TAntena::PaginaDaFilial() {
    using enum TTroca;
    return Coluna({BotaoDeTroca("&1 - Enviar Movimento para Matriz", "BtFilialEnviarMatriz", FilialEnviarMatriz),
                   BotaoDeTroca("&2 - Receber dados da Matriz", "BtFilialReceberMatriz", FilialReceberMatriz), Mola()});
}

QWidget* TAntena::PaginaDaCaptura() {
    PreencheCombo(CbEmpresaWinchester, {.Tabela = "empresa", .Campo = "descricao"});
    const TData hoje = DataServidor();
    InicioWinchester->DefineData(InicioDoMes(hoje));
    FimWinchester->DefineData(hoje);
    CbCaptura->DefineItens(ItensDaCaptura());
    CbCaptura->AoAlterar += [this] { CbCapturaClickCheck(); };
    QPushButton* SigaCapturar = Botao(
        "Siga", "siga", [this] { SigaCapturarClick(); }, "Executar");
    EstadoBotao(SigaCapturar, DireitoDeCapturar);
    QLabel* pasta = Nota("Os arquivos do backup da outra instalação são lidos de " + PastaDaCaptura());
    pasta->setWordWrap(true);
    // Only in `Local` is this still empty here, as the page of exchanges is built earlier and its
    // first button has taken it.
    if (!primeiro_) primeiro_ = CbEmpresaWinchester;
    NomeiaTopicos({{SigaCapturar, "SigaCapturar"}});
    return Coluna(
        {Linha({{"Empresa para Capturar", CbEmpresaWinchester}, {"Início", InicioWinchester}, {"Fim", FimWinchester}}),
         {CbCaptura, 1},
         Linha({{pasta, 1}, SigaCapturar})});
}

QPushButton* TAntena::BotaoDeTroca(const QString& rotulo, const char* nome, TTroca troca) {
    const bool envia = troca == TTroca::MatrizEnviarFilial || troca == TTroca::FilialEnviarMatriz;
    // Copies are captured, since the click comes after `rotulo`, a reference, may have ended.
    QPushButton* botao = Botao(rotulo, envia ? "upload" : "download", [=, this] { BtAntena(troca, rotulo); });
    EstadoBotao(botao, DireitoDeTrocar);
    NomeiaTopicos({{botao, nome}});
    if (!primeiro_) primeiro_ = botao;
    return botao;
}

void TAntena::TeclouEsc() {
    PnAntena->isVisible() ? TForm::TeclouEsc() : MostraAcoes();
}

// `painel` has to be one of the three in the loop, or none would be shown. Other methods ask
// `isVisible()` of these panels to learn which step the window is at.
void TAntena::MostraPainel(QWidget* painel, const QString& titulo, QWidget* foco) {
    setWindowTitle(titulo);
    for (QWidget* outro : {PnAntena, PnPeriodo, PnFilial}) outro->setVisible(outro == painel);
    AntenaSaida->setVisible(painel == PnAntena);
    for (QWidget* daTroca : QWidgetList{LbTroca, Siga, Volta}) daTroca->setVisible(painel != PnAntena);
    Foco(foco);
}

void TAntena::BtAntena(TTroca troca, QString rotulo) {
    ExigeConfiguracaoDaTroca();
    // The other end would take the package of the wrong kind for this one's, and never ask for those days again.
    const bool daMatriz = troca == TTroca::MatrizEnviarFilial || troca == TTroca::MatrizReceberFilial;
    const bool naMatriz = EhAMatriz();
    Exige(daMatriz == naMatriz, naMatriz ? ", esta instalação é a Matriz: use os botões de [Na matriz] !!!"
                                         : ", esta instalação é uma filial: use os botões de [Na filial] !!!");
    troca_ = troca;
    LbTroca->setText(rotulo.remove('&'));
    const TData hoje = DataServidor();
    const TData ultima = troca == TTroca::FilialReceberMatriz   ? hoje
                         : troca == TTroca::MatrizReceberFilial ? RecebidoAte(hoje)
                                                                : EnviadoAte(hoje);
    // With a last day of 3 May and today 10 May, the proposal is 3 to 10 May. With none it is
    // today alone, and a mark later than today is cut to today, so that the proposed Início does
    // not pass Fim.
    proposto_ = ultima.Vazia() ? hoje : std::min(ultima, hoje);
    Inicio->DefineData(proposto_);
    Fim->DefineData(hoje);
    MostraPainel(PnPeriodo, "Defina o Período", Inicio);
}

// The two exchanges of a branch run at once, while those of the head office only fill BoxFilial,
// with tables to send or branches to receive from, and wait for EscolhaSigaClick. `escopo_` is a
// member so that it outlasts that wait.
void TAntena::SigaPeriodoClick() {
    escopo_ = LeEscopo(Configuracoes.FilialFtp.trimmed(), Inicio, Fim);
    switch (troca_) {
        case TTroca::FilialEnviarMatriz: return Conclui(DireitoDeTrocar, [this] { FilialEnviarMatriz(escopo_); });
        case TTroca::FilialReceberMatriz: return Conclui(DireitoDeTrocar, [this] { FilialReceberMatriz(escopo_); });
        case TTroca::MatrizEnviarFilial:
            BoxFilial->DefineItens(ItensDaMatriz());
            BoxFilial->Marca("Estoque");
            return MostraPainel(PnFilial, "Escolha os Arquivos", BoxFilial);
        case TTroca::MatrizReceberFilial:
            BoxFilial->DefineItens(FiliaisVisiveis(), true);
            return MostraPainel(PnFilial, "Escolha as Filiais", BoxFilial);
    }
}

// An empty choice is refused only when sending; when receiving it is passed on. As for the start:
// with 10 May proposed and left as it was, and marked tables that last went on 3 May, the package
// starts on 3 May. Had somebody typed 8 May, it would start on 8 May.
void TAntena::EscolhaSigaClick() {
    const QStringList marcados = BoxFilial->Marcados();
    if (troca_ == TTroca::MatrizReceberFilial)
        return Conclui(DireitoDeTrocar, [&] { resultado_ = MatrizReceberFilial(escopo_, marcados); });
    Exige(!marcados.isEmpty(), ", marque o que deseja enviar !!!", BoxFilial);
    // What is not sent on all days goes since it last went, unless somebody chose the period.
    if (const TData ultima = EnviadoAte(DataServidor(), marcados); escopo_.Inicio == proposto_ && !ultima.Vazia())
        escopo_.Inicio = std::min(proposto_, ultima);
    Conclui(DireitoDeTrocar, [&] { MatrizEnviarFilial(escopo_, marcados); });
}

// ConfereEscolha may strike items from `itens`, and the loop carries that over to the list. It
// visits only what is marked, so it takes marks off but adds none: with A, B and C marked and B
// struck out, B alone loses its mark.
void TAntena::CbCapturaClickCheck() {
    QStringList itens = CbCaptura->Marcados();
    const QStringList motivos = ConfereEscolha(itens, InicioWinchester->Data());
    for (const QString& item : CbCaptura->Marcados()) CbCaptura->Marca(item, itens.contains(item));
    for (const QString& motivo : motivos) Adverte(motivo);
}

void TAntena::SigaCapturarClick() {
    const TEscopo escopo = LeEscopo(CbEmpresaWinchester->Texto(), InicioWinchester, FimWinchester);
    Exige(!escopo.Empresa.isEmpty(), "Defina a Empresa a Capturar !!!", CbEmpresaWinchester);
    Conclui(DireitoDeCapturar, [&] {
        CapturarWinchester(escopo, CbCaptura->Marcados());
        resultado_ = true;
    });
}

// Without the right nothing runs and the window stays. `procedimento` runs before this returns, so
// callers may capture their locals by reference. An abort is reported here and then closes the
// window like a success; other exceptions pass through and skip FechaPronta.
void TAntena::Conclui(const char* direito, const TAcao& procedimento) {
    if (!TemDireito(direito, true)) return;
    try {
        procedimento();
    } catch (const TAborto&) {
        MostraAlerta("Operação abortada", 5);
    }
    FechaPronta();
}

}  // namespace torvic
