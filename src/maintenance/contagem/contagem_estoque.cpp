/*
 * Recounts the stock behind a window with a gauge. A short run only sums the balances; a full run
 * first repairs the data and removes lost lines, and adds the tank volumes once the sums are done.
 * Both go through `BtSigaClick`, which turns a failure into `false` and decides when the window
 * closes. The steps share one gauge, so each phase has to know how many steps come before it.
 */
#include "maintenance/contagem/contagem_estoque.h"

#include <QElapsedTimer>

#include "common/estoque/saldos.h"
#include "core/conversao/datas.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/reparos.h"
#include "maintenance/contagem/ajustes.h"
#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/controles/memo.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

// Only a full run that ended well starts this wait, so its outcome can be read before the window
// closes.
constexpr auto TempoAteSair = 20s;
/// The gauge's steps ahead of the sums, in a full run: the repair and the lost lines.
constexpr int PassosDoAjuste = 6;

/// Moves the gauge one step for each text, from `feitos` on.
TEtapaDaContagem PassoAPasso(TTrabalhoLongo& trabalho, int feitos, int total) {
    // The lambda is mutable because it counts in its own copy of `feitos`. From 6, the first text
    // puts the gauge at 6 of `total` and the second at 7, so the gauge shows the steps finished
    // before the one announced. It refers to `trabalho` and must not outlive it.
    return [&trabalho, feitos, total](const QString& texto) mutable {
        trabalho.Etapa(texto);
        trabalho.Avanca(feitos++, total);
    };
}

void ContaSaldos(TTrabalhoLongo& trabalho, bool historico, int feitos) {
    const int total = feitos + (historico ? EtapasDoHistorico : 0) + EtapasDoSaldo;
    if (historico) ContagemHistorico(PassoAPasso(trabalho, feitos, total));
    // The balances start at a position reckoned from the end, because the counter that the history
    // advanced was a copy and its value is not available here.
    ContagemSaldo({.Etapa = PassoAPasso(trabalho, total - EtapasDoSaldo, total)});
}

}  // namespace

TFrmContagemEstoque::TFrmContagemEstoque(bool historico)
    : TForm("Contagem de Estoque", "FrmContagemEstoque"),
      CkContarHistorico(new TCheck("Contar histórico", historico)),
      Progresso(new TGauge) {
    auto* notas = new TMemo({.Linhas = 6, .SomenteLeitura = true});
    notas->DefineTexto(
        "1 - só é necessário contar histórico se foi enviado dados para arquivo morto ou já existirem dados lá.\n"
        "2 - checagem de integridade de arquivos de rede só é feito no servidor ou se só existir uma única máquina ou "
        "se seu sistema estiver em modo de replicação.");
    LbProgresso->setWordWrap(true);
    LbProgresso->setMinimumHeight(2 * fontMetrics().height());
    Monta({CkContarHistorico, notas, LbProgresso, Progresso});
    Rodape()->Adiciona(
        "Siga", "siga", [this] { BtSigaClick(TTipoContagem::Completa); }, "Executar ( Alt + S )");
    BtSaida = Rodape()->AdicionaSaida("Saída ( esc )");
    Atalho(Qt::ALT | Qt::Key_S, [this] { BtSigaClick(TTipoContagem::Curta); });
    setMinimumWidth(480);
    TempoSaida.setSingleShot(true);
    Conecta(&TempoSaida, &QTimer::timeout, [this] { FechaPronta(); });
}

bool TFrmContagemEstoque::MostraContagem(TTipoContagem tipo, bool historico) {
    auto* form = new TFrmContagemEstoque(historico);
    form->Mostra();
    return form->BtSigaClick(tipo);
}

bool TFrmContagemEstoque::BtSigaClick(TTipoContagem tipo) {
    // Without this, the wait left by an earlier full run could close the window in the middle of
    // the new one.
    TempoSaida.stop();
    const bool completa = tipo == TTipoContagem::Completa;
    // After a failure the timer stays stopped, so the window remains open with the message.
    if (!Protege([&] { completa ? ContagemCompleta() : ContagemCurta(); })) {
        LbProgresso->setText(ComUsuario(", a contagem não foi concluída."));
        return false;
    }
    if (completa) {
        TempoSaida.start(TempoAteSair);
    } else {
        FechaPronta();
    }
    return true;
}

TMostrador TFrmContagemEstoque::Mostrador() {
    return {.Gauge = Progresso, .Texto = LbProgresso, .Cancelar = BtSaida};
}

void TFrmContagemEstoque::ContagemCurta() {
    TTrabalhoLongo trabalho(Mostrador());
    ContaSaldos(trabalho, CkContarHistorico->Marcado(), 0);
}

void TFrmContagemEstoque::ContagemCompleta() {
    QElapsedTimer relogio;
    QStringList falhas;
    qint64 fragmentos = 0;
    {
        // The inner block ends `trabalho` before the outcome is written to the same label and the
        // warnings appear.
        TTrabalhoLongo trabalho(Mostrador());
        const TEtapaDaContagem etapa = std::bind_front(&TTrabalhoLongo::Etapa, &trabalho);
        falhas = AjustarDados(etapa);
        relogio.start();
        // The repair counts as half of the six opening steps, so the gauge stands at 3 here and
        // the sums start from 6.
        trabalho.Avanca(PassosDoAjuste / 2, PassosDoAjuste + EtapasDoHistorico + EtapasDoSaldo);
        etapa("Analisando registros fragmentados venda");
        fragmentos = ContagemEstoqueAntiga();
        // An empty `saldohst` forces the history count even when the box is not ticked.
        ContaSaldos(trabalho, CkContarHistorico->Marcado() || !TemLinhas("saldohst"), PassosDoAjuste);
        // This adds litres to `estoque.saldo`, so it has to come after the balances are summed.
        ContagemSandomira(etapa);
        CorrigeIdCliente();
        trabalho.Avanca(1, 1);
    }

    const QString duracao = DuracaoRelogio(relogio.elapsed() / 1000);
    GravaLog("Contagem Saldo", "Duração da Contagem = " + duracao);
    // Either kind of problem blanks the success text; the warnings below then tell the outcome,
    // one after the other if both occurred.
    const bool sucesso = falhas.isEmpty() && fragmentos == 0;
    LbProgresso->setText(sucesso ? ComUsuario(", contagem concluída com sucesso !!! duração da contagem = " + duracao)
                                 : QString());
    if (!falhas.isEmpty())
        Adverte(", o estoque foi contado, mas estes ajustes falharam e constam do Log: " + falhas.join(", ") + ".");
    if (fragmentos > 0) {
        Adverte(QString(", foram detectados registros perdidos em seus arquivos, estes registros foram colocados no "
                        "arquivo de Log, Qtde=%1 !!! Duração da Contagem = %2")
                    .arg(fragmentos)
                    .arg(duracao));
    }
}

}  // namespace torvic
