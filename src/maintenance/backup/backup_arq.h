#pragma once

#include "core/navegacao.h"
#include "maintenance/backup/catalogo_backup.h"
#include "maintenance/myisam/banco_provisorio.h"
#include "platform/widgets/form.h"

namespace torvic {

class TCheck;
class TGauge;
class TListaMarcavel;
class TSeletorPasta;

/// The window that backs tables up and restores them.
class TBackupArq : public TForm {
public:
    explicit TBackupArq(TModoBackup modo);

    /// Opens the window in that mode and waits for it. A restore that succeeds ends the program.
    static void BackupGenerico(TModoBackup modo);

    /// How long the scheduled backup's message of a failure waits for somebody to read it. On a server that nobody
    /// looks at, it must not keep the next day's backup from being made.
    static inline int SegundosAteOProximo = 23 * 3600;

protected:
    void Mostrou() override;

private:
    class TExecucao;

    bool Automatico() const { return modo_ == TModoBackup::NaSaida || modo_ == TModoBackup::Programado; }
    bool Copia() const { return modo_ == TModoBackup::Manual || Automatico(); }
    void MontaBackup();
    void MontaRestaura();
    void MontaLista(std::vector<TItemBackup> itens, bool marcados);
    void MarcaTodos(bool marcados);
    void MarcarClick();
    void MostraTotal();
    QStringList TabelasMarcadas() const;
    QString RessalvaDoParcial() const;
    QStringList TabelasACopiar() const;

    /// Left open overnight, it would put this morning's data in the place of the former day's backup.
    void SegueODia();
    void ExecutaBackupClick();
    /// Asks before a few tables replace their archives among those of an earlier backup.
    void ExigeUmMomento() const;
    void CopiarGenerico();
    /// Offers to tick what has to be of one moment with the ticked tables, and asks before going on without what the
    /// backup lacks of it.
    void CompletaMarcadas();
    void RestaurarGenerico();
    void RestauraRemota();
    /// Abandons the event, after saying why, unless every ticked table was replaced.
    /// False when the server's answer to the exchange of the tables was lost, so that they may be the old or the new.
    bool RestauraMarcadas();

    void Relata(const QString& texto) const;

    const TModoBackup modo_;
    /// The server's clock when the window opened, or when Siga was last pressed.
    TDataHora abertura_;
    /// One for each row of `Box`.
    std::vector<TItemBackup> itens_;
    /// The empty tables, which have no row in `Box` and go only into a full backup.
    qsizetype vazias_ = 0;
    /// Somebody went on typing during the run.
    bool perdeuComandos_ = false;
    /// Of the restore.
    QString liberador_;

    TListaMarcavel* Box;
    TSeletorPasta* Local;
    QLabel* TituloArquivos = Faixa("Selecione os Arquivos");
    QPushButton* Marcar;
    TCheck* CkReparar;
    QWidget* PnBackup;
    QWidget* PnStatus;
    QLabel* Atuando = Legenda();
    QLabel* Atuando1 = Legenda();
    TGauge* Progresso;
    QPushButton* Cancelar = Botao("Cancelar", "cancelar", {}, "Cancelar (Esc)");
};

}  // namespace torvic
