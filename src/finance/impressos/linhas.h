#pragma once

#include "common/titulos/tipo.h"
#include "platform/dataset/dataset.h"
#include "platform/report/dados.h"

namespace torvic {

/// The titles to be listed, and what the heading says of them.
struct TTitulosAListar {
    /// As the accounts form lists them. It must not change until the pages are prepared.
    const TDataset& RecPag;
    TTipoTitulo Tipo;
    QString DescricaoFiltro{};
    bool ApenasSelecionados = false;
    /// The filter admits more titles than are listed.
    bool Cortada = false;
    /// The `recno` of those that the form shows although the filter leaves them out, in order. They are listed only
    /// when they are selected.
    std::vector<qint64> ForaDoFiltro{};

    /// The positions in `RecPag` of those that count. The form keeps showing a title that has just been settled,
    /// reopened or given up, but it is no longer one of `Tipo`.
    std::vector<int> Posicoes() const;
    /// Those of them that are repeated shares (finance/titulos/repetidos.h), in the same order.
    std::vector<int> Repetidas() const;
    QString TituloTerciario() const;
    /// The company of all that count; empty when they are of several.
    QString Empresa() const { return DeTodos("empresa"); }
    /// Whose receivables they all are, likewise.
    QString Cliente() const;

private:
    QString DeTodos(const char* coluna) const;
};

struct TOpcoesDasLinhas {
    /// For the collector: no repeated shares, and in `ate7` the client's average delay in the last 180 days.
    bool Romaneio = false;
};

/// The rows of a listing: the titles' columns, with `diasatraso` and `corrigido` as the form shows them; `repetido`, 1
/// for a row that enters no total; and the party's `telefone`, `endereco`, `cpf` and `ate7`. They are a view of
/// `RecPag`, so that a long list is not held twice.
std::shared_ptr<TDados> LinhasDaListagem(const TTitulosAListar& titulos, TOpcoesDasLinhas opcoes = {});

}  // namespace torvic
