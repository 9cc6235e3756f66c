#pragma once

#include "finance/contas/filtro/filtro.h"
#include "platform/dataset/dataset.h"

namespace torvic {

/// Which titles the accounts form lists, in what order, and how many they are.
class TListaTitulos {
public:
    explicit TListaTitulos(TDataset& dados) : dados_(dados) {}

    /// A column of the table. Empty means the usual one of the type.
    QString ColunaOrdem;

    /// Loads the titles of that filter, from the first.
    void Filtra(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo);
    /// Loads them again and stays on the current one.
    void Recarrega();
    /// The same with the marked titles on top, for this load only.
    void Agrupa();
    /// Keeps a title on the list until the next filter, although a save has taken it out of the view.
    void Mantem(qint64 recno) { gravados_.push_back(recno); }
    /// Counts titles that came or went without a new load. The total is no longer known.
    void Conta(int titulos);

    /// Without the titles that are only being kept.
    TSelecao Selecao() const;
    QString ColunaEmUso() const;
    const TFiltroContas& Filtro() const { return filtro_; }
    const TFiltroComposto& Composto() const { return composto_; }
    /// "Contas a Receber => 3 Eventos ( R$ 1.384,50 )"
    QString TituloFormulario() const;

private:
    TSelecao ComGravados() const;
    void Totaliza();

    TDataset& dados_;
    TFiltroContas filtro_;
    TAlvoDoFiltro alvo_{TTipoTitulo::Nenhum};
    TFiltroComposto composto_;
    std::vector<qint64> gravados_;
    qint64 totalEventos_ = 0;
    std::optional<TMoeda> somaEventos_;
};

}  // namespace torvic
