/*
 * Runs the backup window in all its modes: copying tables to zip files, by hand or by itself, and
 * restoring them or capturing those of a remote company. The list Box and the vector itens_ run in
 * parallel, and the selection is read from the ticks whenever it is needed. ExecutaBackupClick()
 * is the way in for every mode; the automatic ones reach it from Mostrou(). Copies go to
 * CopiarGenerico(), while both kinds of restore end in RestauraMarcadas(). During the work a
 * TExecucao object shows the progress in place of the commands, and its destructor brings them
 * back, also after an exception.
 */
#include "maintenance/backup/backup_arq.h"

#include <QDir>

#include "common/dialogs/liberacao.h"
#include "core/avisos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/encerramento.h"
#include "db/log.h"
#include "db/relogio.h"
#include "maintenance/backup/copia.h"
#include "maintenance/backup/ressalvas.h"
#include "maintenance/backup/restauracao.h"
#include "maintenance/backup/seletor_pasta.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// The text on the button is also its state: MarcarClick() compares it with this constant to know
// whether to tick or clear.
constexpr auto MarcarTudo = "Marcar Tudo";
// Progress arrives as a fraction and is scaled to this many steps, so 0.25 becomes 250 of 1000.
constexpr int PassosDoProgresso = 1000;
// Used when RestauraMarcadas() returns false, that is, when nobody can tell whether the data were
// replaced.
constexpr auto SemResposta =
    "O servidor de dados parou de responder no fim da operação, e não se sabe se a restauração foi concluída. Confira "
    "os dados: se ainda forem os de antes, repita-a.";

QString TituloDe(TModoBackup modo) {
    switch (modo) {
        case TModoBackup::Manual: return "Backup de Arquivos";
        case TModoBackup::Restauracao: return "Restaurar BackUp";
        case TModoBackup::Captura: return "Capturar Dados de Empresa Remota";
        case TModoBackup::NaSaida:
        case TModoBackup::Programado: break;
    }
    return "Backup Automático de Arquivos";
}

// Copies get a folder for each day: on 5 March 2024 it is backup/20240305, so a second backup that
// day lands in the same place. The result of mkpath() is not used here; Mostrou() notices when the
// folder could not be opened.
QString PastaInicial(TModoBackup modo, TData hoje) {
    const QString pasta = CaminhoPrograma(modo == TModoBackup::Restauracao ? "backup"
                                          : modo == TModoBackup::Captura   ? "emp"
                                                                           : "backup/" + FormataData("yyyymmdd", hoje));
    QDir().mkpath(pasta);
    return pasta;
}

/// One line for each of the first few, and the names of some more.
QString TextoDasFalhas(const std::vector<TFalhaDeTabela>& falhas, const QString& extensao = {}) {
    // With 30 failures the text has four lines with a reason, then one line with the next 20 names
    // and "e mais 6".
    constexpr std::size_t ComMotivo = 4;
    constexpr std::size_t ComNome = 24;
    QStringList linhas;
    QStringList outras;
    for (std::size_t i = 0; i < std::min(falhas.size(), ComNome); ++i) {
        const QString nome = falhas[i].Tabela + extensao;
        i < ComMotivo ? linhas << nome + ": " + falhas[i].Motivo : outras << nome;
    }
    if (falhas.size() > ComNome) outras << QString("e mais %1").arg(falhas.size() - ComNome);
    if (!outras.isEmpty()) linhas << outras.join(", ");
    return linhas.join('\n');
}

bool ConfirmaPerigo(const QString& texto) {
    return Mensagem({.Texto = ", Você está realizando uma operação Considerada Perigosa, pois " + texto,
                     .Titulo = "Operação Perigosa",
                     .Tipo = TTipoMensagem::ErroSimNao}) == TResposta::Sim;
}

}  // namespace

/// The window during a run: it shows the progress in place of taking commands.
class TBackupArq::TExecucao {
public:
    // The focus is noted before Alterna() disables the panels, because a widget loses the focus
    // when it is disabled.
    explicit TExecucao(TBackupArq& form)
        : form_(form),
          foco_(form.focusWidget()),
          trabalho_(TMostrador{form.Progresso, form.Atuando, form.Cancelar, !form.Automatico(),
                               [&form] { form.perdeuComandos_ = true; }}) {
        form.Atuando1->clear();
        Alterna(true);
    }
    ~TExecucao() {
        // The panels must be enabled again first, since a disabled widget cannot take the focus.
        Alterna(false);
        if (foco_) foco_->setFocus();
    }

    void MostraPasso(const QString& origem, const QString& destino, double feito) {
        QLabel* para = form_.Atuando1;
        // Shortened in the middle, so that both the start of the path and the file name stay
        // readable.
        para->setText(para->fontMetrics().elidedText("Para: " + destino, Qt::ElideMiddle, form_.PnBackup->width()));
        trabalho_.Etapa(origem);
        trabalho_.Avanca(qRound(feito * PassosDoProgresso), PassosDoProgresso);
    }

private:
    void Alterna(bool executando) {
        form_.PnBackup->setDisabled(executando);
        form_.Rodape()->setDisabled(executando);
        form_.PnStatus->setVisible(executando);
        // Redoes the layout at once instead of waiting for the event loop, so the progress panel
        // has its place before the work begins.
        form_.layout()->activate();
    }

    TBackupArq& form_;
    // A QPointer turns null if the widget is destroyed during the run, which the destructor checks
    // before giving the focus back.
    QPointer<QWidget> foco_;
    TTrabalhoLongo trabalho_;
};

TBackupArq::TBackupArq(TModoBackup modo)
    : TForm(TituloDe(modo), "BackupArq"),
      modo_(modo),
      abertura_(DataHoraServidor()),
      Box(new TListaMarcavel),
      Local(new TSeletorPasta),
      Marcar(Botao(MarcarTudo, "marcar", [this] { MarcarClick(); })),
      CkReparar(new TCheck("Reparar Arquivo Local", true)),
      Progresso(new TGauge) {
    PnBackup = Linha({{Coluna({TituloArquivos, Box, Linha({Marcar, Mola(), CkReparar})}), 1},
                      {Coluna({Faixa(Copia() ? "Destino" : "Origem"), {Local, 1}}), 1}});
    PnStatus = Coluna({Atuando, Atuando1, Linha({{Progresso, 1}, Cancelar})});
    if (Automatico()) Cancelar->setToolTip({});
    QLabel* soLocais =
        Legenda("Nesta estação só entram os arquivos locais. Os dados da empresa ficam no Servidor de Dados.");
    DefineFonte(soLocais, true);
    Monta({soLocais, {PnBackup, 1}, {PnStatus, 0}});
    if (Variaveis.TipoEstacao != TTipoEstacao::Estacao) soLocais->hide();
    if (!Copia()) CkReparar->hide();
    PnStatus->hide();
    // With the width policy Ignored, a long path in these labels does not force the window to
    // grow.
    for (QLabel* legenda : {Atuando, Atuando1}) legenda->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);

    NomeiaTopicos({{PnBackup, "PnBackup"},
                   {TituloArquivos, "TituloArquivos"},
                   {Local, "Local"},
                   {Rodape()->Adiciona("&Siga", "siga", [this] { ExecutaBackupClick(); }), "ExecutaBackup"},
                   {Rodape()->AdicionaSaida(), "Saida"}});
    DefineTamanho(940, 620);
    Box->AoAlterar += [this] { MostraTotal(); };

    if (modo == TModoBackup::Restauracao) {
        // For a restore the list depends on the folder, so it is filled again at each change. A
        // copy takes its list from the database, once, and the folder has no effect on it.
        Local->AoMudar += [this] { MontaRestaura(); };
    } else {
        MontaBackup();
    }
    // Comes after the connection above, so that opening the first folder already fills the list of
    // a restore.
    Local->Abre(PastaInicial(modo, abertura_.Data));
}

void TBackupArq::BackupGenerico(TModoBackup modo) {
    TBackupArq(modo).Executa();
}

void TBackupArq::Mostrou() {
    if (!Automatico()) return;
    // An empty folder here means that the initial one could not be opened.
    if (!Local->Pasta().isEmpty()) return ExecutaBackupClick();
    // Such as a link to a disk that is not there. Nobody may be there either, to choose another folder.
    Relata(", o backup não foi feito.\nNão foi possível abrir a pasta " + PastaInicial(modo_, abertura_.Data) + '.');
    FechaPronta();
}

void TBackupArq::MontaBackup() {
    const TCursorEspera espera;
    std::vector<TItemBackup> itens = ItensParaBackup();
    // How many tables of the complete backup are not in the list because they are empty. With 200
    // in the complete set and 180 listed it is 20. It must be worked out before itens is moved
    // away on the next line.
    vazias_ = TotalDoBackupCompleto() - std::ssize(itens);
    MontaLista(std::move(itens), true);
}

void TBackupArq::MontaRestaura() {
    // Without a folder the list is emptied, so that tables of the previous one cannot stay ticked.
    MontaLista(
        Local->Pasta().isEmpty() ? std::vector<TItemBackup>() : ItensDoCatalogo(ArquivosZip(Local->Pasta()).keys()),
        false);
}

void TBackupArq::MontaLista(std::vector<TItemBackup> itens, bool marcados) {
    // Row i of Box must stand for itens_[i], because TabelasMarcadas() goes from one to the other
    // by index. Sorting or filtering one of them alone would make it return the wrong tables.
    itens_ = std::move(itens);
    Box->clear();
    for (const TItemBackup& item : itens_) {
        Box->Adiciona(item.Descricao);
        Box->item(Box->count() - 1)->setToolTip(item.Tabela);
    }
    MarcaTodos(marcados);
}

void TBackupArq::MarcaTodos(bool marcados) {
    Box->MarcaTodos(marcados);
    // The button offers the opposite of what was just done.
    Marcar->setText(marcados ? "Desmarcar Tudo" : MarcarTudo);
    MostraTotal();
}

void TBackupArq::MostraTotal() {
    const QString titulo = "Selecione os Arquivos Total = ";
    // A restore shows how many tables the folder offers, whatever is ticked; a copy shows how many
    // will be written.
    if (!Copia()) return TituloArquivos->setText(titulo + QString::number(itens_.size()));
    // The empty tables count only when everything is ticked, as only then does TabelasACopiar()
    // ask for the complete set. With 180 listed and 20 empty the total is 200; clearing one row
    // makes it 179.
    const qsizetype vazias = Box->TodosMarcados() ? vazias_ : 0;
    TituloArquivos->setText(titulo + QString::number(TabelasMarcadas().size() + vazias) +
                            (vazias > 0 ? QString(" (%1 vazios, fora da lista)").arg(vazias) : ""));
}

QStringList TBackupArq::TabelasACopiar() const {
    // Everything ticked means the complete set, including the empty tables that the list does not
    // show. Clearing a single row leaves just the tables that are ticked.
    return Box->TodosMarcados() ? TabelasDoBackupCompleto() : TabelasMarcadas();
}

void TBackupArq::MarcarClick() {
    MarcaTodos(Marcar->text() == MarcarTudo);
}

QStringList TBackupArq::TabelasMarcadas() const {
    QStringList tabelas;
    for (int i = 0; i < Box->count(); ++i) {
        if (Box->item(i)->checkState() == Qt::Checked) tabelas << itens_[i].Tabela;
    }
    return tabelas;
}

/// The list has the cursor when the window opens, and the space bar takes a table out. It would pass for the day's
/// backup until somebody had to restore it, or stay behind the restored ones.
QString TBackupArq::RessalvaDoParcial() const {
    QStringList fora = Box->Itens();
    // Takes out one entry for each tick, so if two tables share a description and only one is
    // ticked, the description is still reported as left out.
    for (const QString& marcada : Box->Marcados()) fora.removeOne(marcada);
    if (fora.isEmpty()) return {};
    return (Copia() ? "\n\nEle não é completo. Fora dele: " : "\n\nEla não é completa. Fora dela: ") +
           OsPrimeiros(fora, 3) + '.';
}

void TBackupArq::SegueODia() {
    // The stored time is replaced even when the day is the same, since CarimbaBackup() later
    // receives it as the time of the backup.
    const TData anterior = std::exchange(abertura_, DataHoraServidor()).Data;
    // Follows the date only if the folder is still the one proposed for the old day. A window
    // opened on 5 March and started after midnight moves from 20240305 to 20240306, but a folder
    // the user chose is left alone.
    if (anterior != abertura_.Data && QDir(Local->Pasta()) == QDir(PastaInicial(modo_, anterior)))
        Local->Abre(PastaInicial(modo_, abertura_.Data));
}

void TBackupArq::ExecutaBackupClick() {
    // One that began by itself at 23:59 is that day's, or the next day's would pass for done.
    if (modo_ == TModoBackup::Manual) SegueODia();
    if (!Box->AlgumMarcado()) {
        Mensagem({.Texto = ", não existe arquivos selecionados, impossível continuar, operação não concluída !!!",
                  .Titulo = "Arquivo não Selecionado"});
        return;
    }
    Exige(!Local->Pasta().isEmpty(), Copia() ? ", Você precisa Escolher o Local de Destino do Backup !!!"
                                             : ", Você precisa me Dizer onde estão os Arquivos que quer Restaurar !!!");
    if (Copia()) {
        // Gives up the operation if the user does not want to mix two backups, so it must come
        // before any file is written.
        ExigeUmMomento();
        return CopiarGenerico();
    }
    modo_ == TModoBackup::Captura ? RestauraRemota() : RestaurarGenerico();
}

void TBackupArq::ExigeUmMomento() const {
    // All of a workstation's tables are still few beside the server's.
    const bool todas = Box->TodosMarcados() && Variaveis.TipoEstacao != TTipoEstacao::Estacao;
    if (todas || Automatico()) return;
    // What remains are the zip files this run would not overwrite. If the folder has A, B and C
    // and only A is copied, B and C would be older than A, and the user is asked. An empty folder,
    // or one whose files are all replaced, raises no question.
    QStringList ficam = ArquivosZip(Local->Pasta()).keys();
    for (const QString& tabela : TabelasACopiar()) ficam.removeAll(tabela);
    if (ficam.isEmpty()) return;
    if (!Confirma(", esta pasta tem um backup de outro momento, que deixaria de servir para restaurar tudo: as tabelas "
                  "marcadas ficariam mais novas que as outras. Para conservá-lo, responda Não e escolha outra pasta em "
                  "Procurar. Grava aqui mesmo assim ?"))
        FocoEAborta(Local);
}

void TBackupArq::CopiarGenerico() {
    const QString destino = Local->Pasta();
    QStringList perdas;
    // Only repairs that changed the number of rows are kept. They are shown after the run, not in
    // the middle of it.
    const auto reparou = [&](const TReparo& reparo) {
        if (reparo.LinhasDepois != reparo.LinhasAntes) perdas << reparo.Texto();
    };
    std::vector<TFalhaDeTabela> falhas;
    QString impedimento;
    try {
        // Lives inside the try block, so it is already destroyed, and the commands are back, when
        // the messages further down appear.
        TExecucao execucao(*this);
        const auto passo = [&](const QString& verbo) {
            // The verb is captured by value because it is a parameter of the outer lambda and
            // would be gone by the time FazBackup() calls this one. The other captures refer to
            // variables that last for the whole call.
            return [&, verbo](const QString& tabela, double feito) {
                execucao.MostraPasso(verbo + tabela, destino + '/' + tabela + ".zip", feito);
            };
        };
        execucao.MostraPasso("Preparando as tabelas", destino, 0);
        falhas = FazBackup({.Tabelas = TabelasACopiar(),
                            .Destino = destino,
                            .Reparar = CkReparar->Marcado(),
                            .Reparando = passo("Reparando: "),
                            .Copiando = passo("Copiando "),
                            .Reparou = reparou});
        // That of a few tables does not stand for the day's.
        if (falhas.empty() && Box->TodosMarcados()) CarimbaBackup(abertura_);
    } catch (const TErro& erro) {
        impedimento = QString(", o backup não foi feito.\n") + erro.what();
    } catch (const TAborto&) {
        impedimento = ", o backup foi cancelado. O anterior continua como estava.";
    }

    // Shown first and whatever the outcome, because a repair may have dropped rows even if the
    // backup then failed or was cancelled.
    for (const QString& perda : perdas) Relata(perda);
    if (!impedimento.isEmpty()) {
        Relata(impedimento);
        // Whoever asked for it may want to choose another folder.
        if (!Automatico()) return;
    } else if (!falhas.empty()) {
        // Here the run reached its end but some tables failed, so the backup is incomplete and was
        // not stamped as the day's.
        Relata(", Não foi possível fazer o backup do Arquivo (" + falhas.front().Tabela + ")" +
               (falhas.size() > 1 ? " e de outros" : "") + ". O backup está incompleto.\n" + TextoDasFalhas(falhas));
    } else if (const QString feito =
                   ", o backup foi concluído e gravado em:\n" + destino + RessalvaDaEstacao() + RessalvaDoParcial();
               !Automatico()) {
        // The text feito is declared in the condition just above and is still in scope in the next
        // branch. A backup made on the way out matches neither branch and ends without a success
        // message.
        Informa(feito);
    } else if (modo_ == TModoBackup::Programado) {
        MostraAlerta(ComUsuario(feito), 8);  // nobody may be there to answer
    }
    // The flag is set through the callback that TExecucao gives to its progress display. It
    // matters only for the scheduled backup, which starts while the user may be busy with
    // something else.
    if (modo_ == TModoBackup::Programado && perdeuComandos_) {
        Relata(
            ", o que você digitou ou clicou durante o backup programado não teve efeito. Confira onde está o cursor e "
            "repita.");
    }
    FechaPronta();
}

// Checks that the selection can be restored without splitting tables that exchange rows. It can
// tick more rows or give up the operation, so it has to run before the count and the list of
// tables are used.
void TBackupArq::CompletaMarcadas() {
    const QString porque =
        ", o que se arquiva, parcela, conclui ou exclui muda em mais de uma tabela. Se só uma delas for restaurada, os "
        "mesmos registros podem ficar nas duas, e contar em dobro, ou em nenhuma. ";
    const QStringList marcadas = TabelasMarcadas(), noBackup = TabelasDe(itens_);
    QStringList faltam, semArquivo;
    // With everything ticked, the backup is compared with the complete set. If tables are missing
    // the user decides once, and the check by groups below is skipped.
    if (Box->TodosMarcados()) {
        for (const TItemBackup& item : FaltamParaCompleto(noBackup)) semArquivo << item.Descricao;
        if (!semArquivo.isEmpty()) {
            if (!Confirma(
                    ", este backup não está completo: a pasta foi copiada pela metade, ou ele é de uma versão anterior "
                    "do programa. As tabelas de baixo ficariam como estão hoje. Restaura mesmo assim ?\n\n" +
                    OsPrimeiros(semArquivo, 12)))
                FocoEAborta(Local);
            return;
        }
    }
    // Sorts the related tables that are not ticked. One that is in the backup can be added; one
    // that is not, but has rows today, calls for a warning; one that is not and is empty today
    // needs nothing, as no row can end up in two places.
    for (const TItemBackup& item : ItensDoCatalogo(ComAsQueTrocamLinhas(marcadas))) {
        if (marcadas.contains(item.Tabela)) continue;
        if (noBackup.contains(item.Tabela)) {
            faltam << item.Descricao;
        } else if (TemLinhas(item.Tabela)) {
            semArquivo << item.Descricao;
        }
    }
    // A backup of some tables leaves out the empty ones, such as the history before the first archiving.
    if (!semArquivo.isEmpty() &&
        !Confirma(porque + "Este backup não tem as de baixo, que ficam como estão hoje. Restaura mesmo assim ?\n\n" +
                  semArquivo.join('\n')))
        FocoEAborta(Local);
    if (faltam.isEmpty() || !ConfirmaOuVolta(porque + "Restaura também estas ?\n\n" + faltam.join('\n'))) return;
    // Ticked in the list itself, because RestauraMarcadas() and the messages read the selection
    // from there again.
    for (const QString& descricao : faltam) Box->Marca(descricao);
}

void TBackupArq::RestaurarGenerico() {
    ExigeUmaSoCopia();
    // Runs before the release and the confirmation, since it may enlarge the selection whose size
    // is passed to RessalvaDoAntigo().
    CompletaMarcadas();
    if (!SolicitaLiberacao(
            {.Titulo = "Restaurar BackUp", .TextoLog = "Restauração de " + Local->Pasta(), .Liberador = &liberador_}))
        return;
    if (!ConfirmaPerigo("os dados do Back-up vão sobrepor os dados dos seus arquivos atuais, "
                        "não há com o que se preocupar desde que esteja certo do que vai fazer, "
                        "portanto confirma recuperação de Arquivos ?" +
                        RessalvaDoAntigo(Local->Pasta(), TabelasMarcadas().size()))) {
        return;
    }
    const bool sim = Pergunta({.Texto = ", Para Realizar a Restauração será necessário seguir os passos abaixo: \n"
                                        "1 - Se você está em Rede todos os usuários tem que sair do sistema. \n"
                                        "2 - Ao final da Restauração o Sistema será desligado automaticamente.",
                               .Cor = Cores::Amarelo,
                               .JanelaComum = true});
    if (!sim) return;

    // Must be created before the data are replaced; its remarks are asked for only afterwards.
    const TAntesDaRestauracao antes;
    // A failure or a cancel throws and does not get past this line, so the program goes on with
    // its old data. False means that the outcome is unknown, and the program is shut down just as
    // after a success.
    const bool confirmada = RestauraMarcadas();
    // From here on the program must end whatever happens: what it holds in memory is of the data replaced.
    Navegacao.ParaTimers();
    Protege([] { GravaArquivo(CaminhoPrograma("restaura.txt"), {}); });
    const QString desfecho = confirmada
                                 ? "A restauração foi concluída, com os arquivos de:\n" + Local->Pasta() +
                                       RessalvaDaEstacao() + RessalvaDoParcial() + antes.Ressalvas(TabelasMarcadas())
                                 : QString(SemResposta);
    Mensagem({.Texto = desfecho + "\n\n" +
                       ComUsuario(" O Sistema será Desligado agora, depois pode reativa-lo !!! Tecle (Enter)."),
              .Cor = confirmada ? Cores::Verde : Cores::Amarelo});
    MostraAlerta("Desativando o MySql, Aguarde");
    FecharModulo(0);
}

void TBackupArq::RestauraRemota() {
    if (!ConfirmaPerigo("os dados da Empresa Remota vão sobrepor os dados dos seus arquivos atuais "
                        "referentes a Ela também é necessário se você usa rede que nenhum usuário esteja "
                        "usando o Sitema, não há com o que se preocupar desde que esteja certo do que vai fazer, "
                        "portanto confirma Capturar Empresa ?")) {
        return;
    }
    // Unlike the full restore, a capture does not end the program. If the outcome is unknown the
    // window stays open with the message; otherwise it closes.
    Exige(RestauraMarcadas(), SemResposta);
    accept();
}

// Returns true when the tables were replaced, and false when the server stopped answering at the
// end. Other failures leave by way of Recusa() or Exige() and never return.
bool TBackupArq::RestauraMarcadas() {
    const QString origem = Local->Pasta();
    // The folder is read again, as its files may have changed since the list was filled. Every
    // ticked table is checked before the first one is restored.
    const QMap<QString, QString> zips = ArquivosZip(origem);
    std::vector<TTabelaARestaurar> tabelas;
    for (const QString& tabela : TabelasMarcadas()) {
        Exige(zips.contains(tabela),
              "Atenção: " + origem + '/' + tabela + ".zip não encontrado, não Restaurado.\nNenhum dado foi alterado.");
        tabelas.push_back({tabela, {zips[tabela]}});
        // A capture may bring a second file for the same table, named by the first seven letters
        // and a 1: vendadet gives vendade1, and the shorter caixa gives caixa1. It is added after
        // the main file and is not required to exist.
        const QString segundo = tabela.left(7) + '1';
        if (modo_ == TModoBackup::Captura && zips.contains(segundo)) tabelas.back().Zips << zips[segundo];
    }

    std::vector<TFalhaDeTabela> recusadas;
    try {
        TExecucao execucao(*this);
        recusadas = RestauraTabelas(tabelas, [&](const QString& tabela, double feito) {
            execucao.MostraPasso("Restaurando " + zips[tabela], tabela, feito);
        });
    } catch (const TGravacaoIncerta&) {
        // This is not reported as a failure, since the data may well have been replaced. The
        // caller decides what to do with an unknown outcome.
        return false;
    } catch (const TErro& erro) {
        Recusa(QString(", a restauração não foi concluída.\n") + erro.what());
    } catch (const TAborto&) {
        Recusa(", a restauração foi cancelada. Nenhum dado foi alterado.");
    }
    // One refused file is enough to stop the whole restore, and the message lists those refused.
    Exige(recusadas.empty(),
          "Erro na Descompactação: nenhum dado foi alterado, pois estes arquivos não podem ser "
          "restaurados.\n" +
              TextoDasFalhas(recusadas, ".zip"));
    // Only now, since the log may be among the tables replaced.
    Protege([&] {
        // The name of whoever authorised it is filled in by RestaurarGenerico() alone, so a
        // capture is logged without that line.
        GravaLog("Restauração", "Restaurados de " + origem + ": " + TabelasMarcadas().join(", ") +
                                    (liberador_.isEmpty() ? "" : "\r\nLiberador:" + liberador_));
    });
    return true;
}

void TBackupArq::Relata(const QString& texto) const {
    // On the way out there may be nobody left to read it, and the program must still end.
    constexpr int SegundosNaSaida = 60;
    // The message gets a time limit in the two automatic modes: 60 seconds on the way out, and
    // SegundosAteOProximo for the scheduled one. In the other modes the value is 0.
    Mensagem({.Texto = texto,
              .Tempo = modo_ == TModoBackup::NaSaida      ? SegundosNaSaida
                       : modo_ == TModoBackup::Programado ? SegundosAteOProximo
                                                          : 0,
              .Larga = true,
              .Registrar = true});
}

}  // namespace torvic
