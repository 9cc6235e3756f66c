#pragma once

#include <QMap>
#include <QStringList>

/// What a web service, set in `[cnpj]` of servicos.ini, knows of a firm.
namespace torvic {

class TDataset;

/// Plain texts, by the column of `cliente` and `clipot` that takes each; and "situacao", the standing, which none does.
using TDadosCnpj = QMap<QString, QString>;

/// The addresses of the service and of the tax authority's page for that CNPJ; empty when not set.
QString ServicoDeCnpj(const QString& cnpj = {});
QString PaginaDeCnpj(const QString& cnpj = {});

/// Throws `TErro`, with the whole message, for wrong digits and for anything but the expected answer.
TDadosCnpj ConsultaCnpj(const QString& cnpj, int limiteSegundos = 15);

/// The captions of the filled fields of `ficha` that the data would change. `usados` is what an earlier answer
/// filled in during this edit: of another firm, that gives way without a question.
QStringList CamposEmConflito(const TDataset& ficha, const TDadosCnpj& dados, const TDadosCnpj& usados);

/// Puts the row in edit and copies the data in, cut to their columns. A stored trade name always stays; without
/// `substitui` so do the filled fields, and the address is then taken whole or not at all.
void UsaDadosDoCnpj(TDataset& ficha, const TDadosCnpj& dados, TDadosCnpj& usados, bool substitui);

}  // namespace torvic
