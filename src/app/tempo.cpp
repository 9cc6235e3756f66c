#include "app/tempo.h"

#include "core/configuracoes.h"
#include "core/conversao/datas.h"
#include "core/navegacao.h"
#include "core/telas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/erro_sql.h"
#include "platform/sql/transacao.h"
#include "platform/system/maquina.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

/// Lets workstations back in that the server shut out after broken connections.
void LimpaHostsBloqueados() {
    try {
        TcDb->Rede.Executa("flush hosts");
    } catch (const TErroSql&) {
        // It takes a right that a workstation's account lacks.
    }
}

}  // namespace

TTcTempo::TTcTempo() {
    ultimaTentativa_ = {};
    tmRelogio_.setInterval(std::chrono::minutes(1));
    Conecta(&tmRelogio_, &QTimer::timeout, TmRelogioTimer);
    Navegacao.ParaTimers = [this] { ParaTimers(); };
}

TTcTempo::~TTcTempo() {
    Navegacao.ParaTimers = {};
}

void TTcTempo::TmRelogioTimer() {
    if (TTransacao::AlgumaAberta()) return;
    const TDataHora agora = DataHoraServidor();
    LimpaHostsBloqueados();
    if (!Navegacao.BackupGenerico || !BackupDevido(Configuracoes.BackupProgramado, Configuracoes.UltimoBackup, agora) ||
        ultimaTentativa_ == agora.Data || AtivaFormPorNome("BackupArq", Qt::WindowNoState, false)) {
        return;
    }
    ultimaTentativa_ = agora.Data;
    Navegacao.BackupGenerico(TModoBackup::Programado);
    GravaLog("BACKUP PROGRAMADO", "Backup Programado Micro:" + NomeDoMicro() + "  IP=" + IpDoMicro());
}

bool BackupDevido(const QString& horario, const QString& ultimoBackup, TDataHora agora) {
    const THora hora = TextoParaHora(horario);
    // Hour 00 is how the settings say "no backup".
    return hora.Hora() > 0 && hora <= agora.Hora && TextoParaData(ultimoBackup) != agora.Data;
}

}  // namespace torvic
