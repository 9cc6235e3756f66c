#pragma once

// From the text of a template to a layout with its data. To run one, see modelos.h.

#include "platform/report/leiaute/layout.h"
#include "reports/saida.h"

namespace torvic {

/// The data of a template, which names them by position: Frx01, Frx02 and so on.
using TDbFrp = std::vector<std::shared_ptr<TDados>>;

struct TPedidoFast {
    /// A bare file name, in any case.
    QString Modelo;
    /// "DESIGNREPORT" opens the template in the designer instead of running it.
    QString TituloPrincipal{};
    QString TituloSecundario{};
    QString TituloTerciario{};
    /// For `LogoTipo`, which is else the firm's.
    QImage Logo{};
    /// What a saved file and the printer's queue call the pages; by default the main title, often just the company.
    QString Nome{};
    TDbFrp Dados{};
    /// Further data, which the template calls by these names.
    std::map<QString, std::shared_ptr<TDados>> DadosNomeados{};
    /// Gets the focus when the template cannot be had.
    QWidget* ControleFoco = nullptr;
    TSaidaRelatorio Saida{};
};

/// The file of the template of that name, in lower case: the firm's own or else the built-in one. Empty when there is
/// neither. Throws `TErro` for a name that is a path.
QString ProcuraModelo(const QString& nome);

/// The layout of the request, with its data and the standard variables. The file in the program's "fastreport" folder
/// wins over the built-in one, and one that the firm renewed since on its download server over both. Throws `TErro`,
/// also for a name that the data lack.
TLayout CarregaModelo(const TPedidoFast& pedido);

/// The same from the text of a template, with its names still unchecked (see conferencia.h).
TLayout MontaModelo(const QByteArray& conteudo, const TPedidoFast& pedido);

}  // namespace torvic
