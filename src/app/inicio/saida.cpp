/*
 * Carries out the last duties before the process ends. The log-off and the marker's removal come
 * first and happen in both kinds of exit, while the backup depends on the settings, on a pending
 * schedule and, when nothing may be asked, on reaching the network database. The advice to copy
 * the data elsewhere comes last, for a user who chose to leave.
 */
#include "app/inicio/saida.h"

#include "app/acesso/entrada.h"
#include "app/tempo.h"
#include "common/chaves/interruptores.h"
#include "core/estado/marcador.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/se_puder.h"
#include "db/conexoes.h"

namespace torvic {
namespace {

void RecomendaBackup() {
    const bool sim = Pergunta(
        {.Texto =
             "A Torvic Recomenda que seja feito Backup também fora do micro em Disquete ou CD, preferencialmente em "
             "CD por ser uma midia mas segura, porém se sua base de dados ainda pode ser comportada em um unico "
             "disquete, crie um disquete para cada dia da semana, se você usa o Sistema em rede o Backup tem que ser "
             "feito pelo Servidor de Dados !!!, Gostaria de fazer backup para fora do computador Agora ?",
         .Titulo = "Responda-me"});
    if (sim) Navegacao.BackupGenerico(TModoBackup::Manual);
}

}  // namespace

void RotinaSaida(TSaida saida) {
    SaiDoSistema();
    TiraMarcador();
    // A text from Conecta is a failure, and without the database there is nothing to back up. The
    // user's own exit skips this test.
    if (saida == TSaida::SemPerguntas && !Conecta(TcDb->Rede).isEmpty()) return;
    bool backup = ConfigLocal("backupautomatico");
    // Whoever worked until the end left the scheduled one no pause.
    if (!backup) SePuder([&] { backup = TTcTempo::BackupPendente(); });
    if (backup) Navegacao.BackupGenerico(TModoBackup::NaSaida);
    if (saida == TSaida::PeloUsuario) RecomendaBackup();
}

}  // namespace torvic
