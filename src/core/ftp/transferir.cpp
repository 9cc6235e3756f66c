/*
 * Runs FTP operations one at a time behind a small window that shows their progress. The public
 * operations hand a lambda to `Opera`, which resets the display, runs it to its end and notes the
 * success. Meanwhile the client calls back into `MostraAndamento`, which works out speed and
 * remaining time from the clock that `Opera` started. A failure leaves `Opera` as an exception, so
 * the caller gets it and nothing is noted as complete.
 */
#include "core/ftp/transferir.h"

#include <QFileInfo>
#include <QScreen>

#include "core/conversao/datas.h"
#include "core/navegacao.h"
#include "platform/texto.h"

namespace torvic {

TTransferir::TTransferir(const TContaFtp& conta, TExibicao exibicao)
    : TForm("Transferência", "Transferir"), cliente_(conta) {
    setWindowFlags(Qt::Dialog | Qt::WindowStaysOnTopHint);
    setAttribute(Qt::WA_ShowWithoutActivating);
    // Ignored keeps a long file name from widening the window.
    PnTarefa->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    Etapa->setOrientation(Qt::Vertical);
    Etapa->setTextVisible(false);
    Etapa->hide();
    DebugListBox->setFocusPolicy(Qt::NoFocus);
    QWidget* medidas =
        Colunas(3, {{"Conclusão", TempoConclusao}, {"Decorrido", TempoDecorrido}, {"Velocidade", VelocidadeMedia}});
    Monta({PnTarefa, {Linha({Coluna({medidas, Progresso, {DebugListBox, 1}}), {Etapa, 0}}), 1}});
    QAbstractButton* parar = Rodape()->Adiciona("Parar", "stop", {}, "Parar (Esc)");
    resize(420, 270);
    const QRect tela = screen()->availableGeometry();
    move(tela.left(), tela.bottom() - height() - 30);
    if (exibicao == TExibicao::Visivel) show();

    trabalho_.emplace(TMostrador{.Gauge = Progresso, .Cancelar = parar});
    cliente_.Progresso = [this](qint64 feito, qint64 total) { MostraAndamento(feito, total); };
    cliente_.AoConectar = [this] {
        // Noted once per window, however often the client reports a connection.
        if (!std::exchange(conectado_, true)) Anota("Conectado ao Servidor");
    };
    Anota("Conectando a " + conta.Endereco);
}

void TTransferir::DefineEtapas(int arquivos) {
    Etapa->Inicia(arquivos);
    Etapa->setVisible(arquivos > 1);
}

void TTransferir::Envia(const QString& local, const QString& remoto) {
    Opera("Enviando (" + remoto + ")", [&] { cliente_.Envia(local, remoto); });
}

void TTransferir::Recebe(const QString& remoto, const QString& local) {
    setWindowTitle("Donwload");
    try {
        Opera("Donwload (" + QFileInfo(local).fileName() + ")", [&] { cliente_.Recebe(remoto, local); });
    } catch (const TErro& erro) {
        Navegacao.GravaLog("Download", erro.what());
        throw;
    }
}

void TTransferir::Remove(const QString& remoto) {
    Opera("Removendo (" + remoto + ")", [&] { cliente_.Remove(remoto); });
}

QStringList TTransferir::Lista() {
    QStringList nomes;
    Opera("Listando a pasta", [&] { nomes = cliente_.Lista(); });
    return nomes;
}

void TTransferir::Opera(const QString& tarefa, const TAcao& operacao) {
    PnTarefa->setText(tarefa);
    relogio_.start();
    trabalho_->Avanca(0, 1);
    operacao();
    // Reached only when the operation did not throw, so a failed file does not move the step
    // gauge. A listing or a removal counts as a step too.
    Anota(" Transferência completa.");
    Etapa->Avanca();
}

void TTransferir::MostraAndamento(qint64 feito, qint64 total) {
    const qint64 milissegundos = relogio_.elapsed();
    // The divisions below need both above zero. 512000 of 1024000 bytes in 2000 ms make 256000
    // bytes/s, shown as 250 kb/s with 2 s to go.
    if (milissegundos > 0 && feito > 0) {
        const double bytesPorSegundo = 1000.0 * static_cast<double>(feito) / static_cast<double>(milissegundos);
        VelocidadeMedia->setText(FormataReal("0.00", bytesPorSegundo / 1024) + " kb/s");
        // A total below what is done gives zero, not a negative time.
        const auto restam = static_cast<double>(std::max<qint64>(total - feito, 0));
        TempoConclusao->setText(DuracaoRelogio(qRound64(restam / bytesPorSegundo)));
    }
    TempoDecorrido->setText(QTime(0, 0).addMSecs(static_cast<int>(milissegundos)).toString("HH:mm:ss"));
    trabalho_->Avanca(feito, total);
}

void TTransferir::Anota(const QString& situacao) {
    DebugListBox->addItem(situacao);
    DebugListBox->setCurrentRow(DebugListBox->count() - 1);
}

}  // namespace torvic
