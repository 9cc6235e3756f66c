#pragma once

#include <QString>

#include "platform/sql/conexao.h"

namespace torvic {

inline constexpr char ArquivoServicos[] = "servicos.ini";

/// A setting of `servicos.ini` in the program folder, as "section/key". A missing file is first written from
/// resources/servicos.ini, which describes every key. An empty address means that the service is not used: make no
/// connection and show no complaint.
QString Servico(const QString& chave);

/// The value with which a new installation starts.
QString ServicoDeFabrica(const QString& chave);

/// Brings the file of an older version up to date: it gets today's keys and explanations and keeps its own values. What
/// it was stays beside it, as `servicos.ini.anterior`.
void AtualizaServicos();

/// The outside database described by a section of that file. An address that begins with "/" is a local socket.
TParametrosConexao BancoDoServico(const QString& secao);

}  // namespace torvic
