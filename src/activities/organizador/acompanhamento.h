#pragma once

#include "activities/organizador/paineis/comentarios.h"
#include "activities/organizador/paineis/conclusao.h"
#include "activities/organizador/paineis/encaminhar.h"
#include "activities/organizador/paineis/lembrete.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The follow-up grid, from which the user comments, acknowledges, concludes and forwards.
class TAcompanhamentoDaAtividade : public QWidget {
public:
    TAcompanhamentoDaAtividade(TFichaDaAtividade& ficha, TPaginasDaAtividade& paginas);

    /// The person by whom the list is filtered, whose row stands out.
    QString Destacado;

    /// What the icons of the rows say.
    static QWidget* LegendaDosIcones();

    void Ordena(const QString& campo);
    /// Stamps the current follow-up as seen, if it is the user's.
    void Ve();

private:
    bool DoUsuario() const;
    void Pinta(const TRegistro& linha, const TCampo& campo, TCelula& celula) const;
    void AtualizaBotoes();

    /// Reads the activity anew. False when the chosen follow-up was deleted meanwhile.
    bool ReleOEscolhido();
    void Aciona();
    void Conclui();
    void BtCapturarClick();
    void BtReabrirClick();
    void BtExcluirClick();

    TFichaDaAtividade& ficha_;
    TDataset& andamento_;
    TGrade* const DbgAcompanhamento;
    TComentarioDeAtividade* const PnAndamento;
    TEncaminhamentoDeAtividade* const PnNovoAndamento;
    TLembreteDeAtividade* const PnPrimeiroLembrete;
    TConclusaoDeAtividade* const PnConclusao;
    QPushButton *excluir_, *responsabilizar_, *reabrir_;
};

}  // namespace torvic
