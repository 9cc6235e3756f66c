#pragma once

#include <QString>

namespace torvic {

inline constexpr char ArquivoServicos[] = "servicos.ini";

/// A setting of `servicos.ini` in the program folder, as "section/key". A missing file is first written from
/// resources/servicos.ini, which describes every key. An empty address means that the service is not used: make no
/// connection and show no complaint.
QString Servico(const QString& chave);

}  // namespace torvic
