#include "app/tempo.h"

#include "core/conversao/datas.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/janelas/telas.h"
#include "core/navegacao.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/erro_sql.h"
#include "platform/system/maquina.h"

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
}

void TTcTempo::TmRelogioTimer() {
    ExecutaVez(Tique);
}

void TTcTempo::Tique() {
    LeRelogio(TcDb->Rede);
    const TDataHora agora = Variaveis.DataHoraHoje;
    LimpaHostsBloqueados();
    if (!Navegacao.BackupGenerico || !BackupDevido(Configuracoes.BackupProgramado, Configuracoes.UltimoBackup, agora) ||
        ultimaTentativa_ == agora.Data || AtivaFormPorNome("BackupArq", Qt::WindowNoState, false)) {
        return;
    }
    ultimaTentativa_ = agora.Data;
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
