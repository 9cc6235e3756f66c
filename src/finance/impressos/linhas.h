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
    /// The one company that the filter admits, if it is one.
    QString EmpresaSelecionada{};
    bool ApenasSelecionados = false;

    /// The positions in `RecPag` of those that count.
    std::vector<int> Posicoes() const;
    QString TituloTerciario() const;
};

struct TOpcoesDasLinhas {
    /// `corrigido` is the one that the form shows, rather than the one by the firm's rates.
    bool CorrigidoDaLista = false;
    /// Fills `ate7` with the client's average delay in the last 180 days.
    bool AtrasoMedio = false;
};

/// The rows of a listing: the titles' columns, `diasatraso`, `corrigido` and `ate7`, and the party's `telefone`,
/// `endereco` and `cpf`. They are a view of `RecPag`, so that a long list is not held twice.
std::shared_ptr<TDados> LinhasDaListagem(const TTitulosAListar& titulos, TOpcoesDasLinhas opcoes = {});

}  // namespace torvic
