/*
 * Declares a panel whose single set of fields serves both plain forwarding and a handover.
 */
#pragma once

#include "activities/organizador/ficha.h"
#include "activities/organizador/paineis/destinatarios.h"

namespace torvic {

/// Sends a follow-up to other people, and may hand the responsibility over.
class TEncaminhamentoDeAtividade : public TPainelDaAtividade {
public:
    explicit TEncaminhamentoDeAtividade(TFichaDaAtividade& ficha);

    void Abre(bool responsabiliza);

private:
    void CarregaEquipe();
    void MarcarAndamentoEnvolvidoClick();
    void SigaNovoAndamentoClick();

    TCombo* const CbResponsavel = new TCombo;
    TDestinatariosDaAtividade* const PgEncaminhar = new TDestinatariosDaAtividade(Rodape());
    TEditData* const prazoAcompanhamento_ = new TEditData(TFormatoData::DataHora);
    TMemo* const memoAndamento_ = new TMemo({.Linhas = 6});
};

}  // namespace torvic
