#pragma once

#include "activities/dados/equipe.h"
#include "activities/organizador/ficha.h"
#include "activities/organizador/paineis/destinatarios.h"

namespace torvic {

/// Sends a follow-up to other people, and may hand the responsibility over.
class TEncaminhamentoDeAtividade : public TPainelDaAtividade {
public:
    TEncaminhamentoDeAtividade(TFichaDaAtividade& ficha, const TEquipeDeAtividades& equipe);

    void Abre(bool responsabiliza);

private:
    void MarcarAndamentoEnvolvidoClick();
    void SigaNovoAndamentoClick();

    TCombo* const responsavel_;
    TDestinatariosDaAtividade* const destinatarios_;
    TEditData* const prazo_ = new TEditData(TFormatoData::DataHora);
    TMemo* const texto_ = new TMemo({.Linhas = 6});
};

}  // namespace torvic
