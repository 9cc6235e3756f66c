#pragma once

#include <QElapsedTimer>
#include <QListWidget>

#include <optional>

#include "platform/system/rede/rede.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

/// Whether the transfer window shows.
enum class TExibicao { Visivel, Oculta };

/// The window through which every FTP transfer goes: one connection, shown for as long as the object lives. It is long
/// work, so tell the outcome after its scope.
///
/// The operations are `TClienteFtp`'s and return when they are done. A failure throws `TErro`, and "Parar" `TAborto`.
class TTransferir : public TForm {
public:
    explicit TTransferir(const TContaFtp& conta, TExibicao exibicao = TExibicao::Visivel);

    /// With more than one, a second gauge counts the files.
    void DefineEtapas(int arquivos);
    void CriaPastasAoEnviar() { cliente_.CriaPastas = true; }

    void Envia(const QString& local, const QString& remoto);
    /// A failure also goes to the activity log.
    void Recebe(const QString& remoto, const QString& local);
    void Remove(const QString& remoto);
    QStringList Lista();

private:
    void Opera(const QString& tarefa, const TAcao& operacao);
    void MostraAndamento(qint64 feito, qint64 total);
    void Anota(const QString& situacao);

    QLabel* PnTarefa = Faixa();
    QLabel* TempoConclusao = Legenda("00:00");
    QLabel* TempoDecorrido = Legenda("00:00:00");
    QLabel* VelocidadeMedia = Legenda("0,00 kb/s");
    TGauge* Progresso = new TGauge;
    TGauge* Etapa = new TGauge;
    QListWidget* DebugListBox = new QListWidget;

    TClienteFtp cliente_;
    std::optional<TTrabalhoLongo> trabalho_;
    QElapsedTimer relogio_;
    bool conectado_ = false;
};

}  // namespace torvic
