#pragma once

#include "activities/organizador/ficha.h"

namespace torvic {

/// A comment on one follow-up, or a complement of the activity's description.
class TComentarioDeAtividade : public TPainelDaAtividade {
public:
    explicit TComentarioDeAtividade(TFichaDaAtividade& ficha);

    /// On the current follow-up. Its deadline is the creator's to change from its column, else the responsible's.
    void Comenta(bool pelaColunaDoPrazo);
    void Complementa();

private:
    void Abre(const QString& titulo, qint64 andamento, bool comPrazo);
    void SigaAndamentoClick();

    TEditData* const EdNovoPrazo = new TEditData(TFormatoData::DataHora);
    TMemo* const DadosAndamento = new TMemo({.Linhas = 8});
    /// 0 for a complement.
    qint64 andamento_ = 0;
    /// The comment is on somebody else's follow-up.
    bool paraOutro_ = false;
};

}  // namespace torvic
