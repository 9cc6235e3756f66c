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

    TCombo* const cbResponsavel_;
    TDestinatariosDaAtividade* const pgEncaminhar_;
    TEditData* const prazoAcompanhamento_ = new TEditData(TFormatoData::DataHora);
    TMemo* const memoAndamento_ = new TMemo({.Linhas = 6});
};

}  // namespace torvic
