#pragma once

#include "activities/dados/alteracao.h"
#include "platform/dataset/dataset.h"

/// The files of an activity, kept zipped in the firm's FTP area, each with a row in the view's attachment table.
/// A row is added or deleted only after its transfer has ended well.
namespace torvic {

/// Refuses unless all four settings of the FTP area are filled.
void ExigeAreaDeAnexos();

void EnviaAnexo(const TChaveAtividade& chave, const QString& arquivo);

/// Fetches and extracts the attachment `nome`, and returns the local archive; empty when the transfer failed.
QString TrazAnexo(const TLinha& atividade, const QString& remetente, const QString& nome);

/// Only its sender and the activity's creator may. Local copies stay.
void RemoveAnexo(const TVisaoAtividades& visao, const QString& criador, const TRegistro& anexo);

}  // namespace torvic
