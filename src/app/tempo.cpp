#include "app/tempo.h"

#include <QCoreApplication>
#include <QLineEdit>

#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "core/conversao/datas.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/instalacao/marca.h"
#include "db/log.h"
#include "db/relogio.h"
#include "maintenance/backup/copia.h"
#include "platform/sql/transacao.h"
#include "platform/system/maquina.h"

namespace torvic {
namespace {

constexpr std::chrono::seconds PausaNaDigitacao{10};

/// Lets workstations back in that the server shut out after broken connections.
void LimpaHostsBloqueados() {
    try {
        TcDb->Rede.Executa("flush hosts");
    } catch (const TErroSql&) {
        // It takes a right that a workstation's account lacks.
    }
}

/// Whether another copy of the program on this computer has made the day's backup, or is making it.
bool OutraCopiaFezBackup(TData hoje) {
    const TValor ultimo =
        LeSql({"select ultimobackup from ? limit 1", Identificador(Variaveis.NomeConfigGrl())}, TcDb->Local).Valor();
    if (ultimo.Data() == hoje) return true;
    try {
        const TTrava livre(TcDb->Local, TravaDoBackup, 0);
        return false;
    } catch (const TErroSql& erro) {
        if (erro.Falha() != TFalhaSql::Bloqueio) throw;
        return true;
    }
}

/// Whether somebody may be in the middle of something. What is typed need not belong to a record, nor be a text: so any
/// window counts, and of the main one what was typed at the login.
bool HaTrabalhoAberto() {
    return std::ranges::any_of(FormsAbertos(), [](const TForm* form) {
        if (form->objectName() != NomeDoMenu) return form->objectName() != NomeDoMensageiro;
        return std::ranges::any_of(form->findChildren<QLineEdit*>(),
                                   [](const QLineEdit* edit) { return edit->isVisible() && edit->isModified(); });
    });
}

}  // namespace

TTcTempo::TTcTempo() {
    ultimaTentativa_ = {};
    qApp->installEventFilter(this);
}

bool TTcTempo::eventFilter(QObject*, QEvent* evento) {
    const QEvent::Type tipo = evento->type();
    if (tipo == QEvent::KeyPress) digitacao_.setRemainingTime(PausaNaDigitacao);
    if (tipo == QEvent::KeyPress || tipo == QEvent::MouseButtonPress || tipo == QEvent::Wheel)
        trabalho_.setRemainingTime(EsperaPeloTrabalho);
    return false;
}

void TTcTempo::TmRelogioTimer() {
    ExecutaVez([] {
        AcertaRelogio();
        FazBackupDevido();
    });
}

void TTcTempo::Tique() const {
    AcertaRelogio();
    if (digitacao_.hasExpired() && (trabalho_.hasExpired() || !HaTrabalhoAberto())) FazBackupDevido();
}

void TTcTempo::AcertaRelogio() {
    ExigeMesmoBanco(TcDb->Rede);
    LeRelogio(TcDb->Rede);
    AtualizaAlcance();
    CarregaFinanceiro();
    CarregaTimbre();
    LimpaHostsBloqueados();
}

bool TTcTempo::BackupPendente() {
    constexpr int UmaHora = 3600;
    const TDataHora agora = Variaveis.DataHoraHoje;
    // An attempt that is still to come is from when the clock was ahead.
    const bool tentouHaPouco = ultimaTentativa_ <= agora && agora < ultimaTentativa_.MaisSegundos(UmaHora);
    return BackupDevido(Configuracoes.BackupProgramado, Configuracoes.UltimoBackup, agora) && !tentouHaPouco &&
           !OutraCopiaFezBackup(agora.Data);
}

void TTcTempo::FazBackupDevido() {
    if (AtivaFormPorNome("BackupArq", Qt::WindowNoState, false) || !BackupPendente()) return;
    ultimaTentativa_ = Variaveis.DataHoraHoje;
    DepoisDaVez([] {
        const QString anterior = Configuracoes.UltimoBackup;
        Navegacao.BackupGenerico(TModoBackup::Programado);
        // One that was cancelled or failed leaves no stamp, and has logged its own outcome.
        if (Configuracoes.UltimoBackup == anterior) return;
        GravaLog("BACKUP PROGRAMADO", "Backup Programado Micro:" + NomeDoMicro() + "  IP=" + IpDoMicro());
    });
}

bool BackupDevido(const QString& horario, const QString& ultimoBackup, TDataHora agora) {
    const THora hora = TextoParaHora(horario);
    // Hour 00 is how the settings say "no backup".
    return hora.Hora() > 0 && hora <= agora.Hora && TextoParaData(ultimoBackup) != agora.Data;
}

}  // namespace torvic
