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

    /// Loads the titles of that filter, and goes to the one that was meant. False when what was typed does not tell
    /// which.
    bool Filtra(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo);
    /// From the next reading on.
    void DefineEmpresas(const QStringList& empresas);
    /// Loads them again and stays on the current one, which leaves the list only if it is gone, or if the workstation
    /// wants those that were settled to leave it at once. The marked titles go back to their places, unless
    /// `naMesmaOrdem`.
    void Recarrega(bool naMesmaOrdem = false);
    /// The same with the marked titles on top, for this load only.
    void Agrupa();
    /// Keeps a title on the list until the next filter, although a save has taken it out of the view. One that went to
    /// or from "Não Pagar" leaves at the next load: the commands of this view do not suit it.
    void Mantem(qint64 recno) { gravados_.push_back(recno); }
    /// Loads also those beyond the first 50, and goes on with them until the next filter.
    void Completa();
    /// How many titles of the filter are not loaded.
    qint64 NaoCarregados() const;
    /// The `recno` of the titles that are only being kept, in order.
    std::vector<qint64> ForaDoFiltro() const;
    /// The `recno` of those on show that a command on the whole list takes, in order.
    std::vector<qint64> DaListaInteira() const;
    /// Counts and adds all the titles again.
    void Totaliza();
    /// Around a write to one title alone: count and total follow it without the others being read again.
    void AntesDeMudar(qint64 recno);
    void DepoisDeMudar(qint64 recno);

    /// Without the titles that are only being kept.
    TSelecao Selecao() const;
    QString ColunaEmUso() const;
    bool Agrupada() const { return agrupada_; }
    const TFiltroContas& Filtro() const { return filtro_; }
    const TFiltroComposto& Composto() const { return composto_; }
    /// "Contas a Receber => 3 Eventos ( R$ 1.384,50 )"
    QString TituloFormulario() const;

private:
    struct TTotais {
        qint64 Eventos = 0;
        TMoeda Soma;
        bool ComDistribuidor = false;
        bool ComDistribuido = false;
    };

    /// The titles of the filter that the user may see by now.
    TSql Condicao() const;
    TSql ColunaDoValor() const;
    /// Only the first 50 titles are loaded, at most.
    bool SoOsPrimeiros() const { return filtro_.Primeiros50 && !agrupada_; }
    /// Of the listed titles that also meet `condicao`, repeated ones included.
    TTotais Soma(const TSql& condicao) const;
    std::vector<qint64> Mantidos() const;
    TSelecao ComGravados() const;
    bool VaiAoDigitado();
    bool VaiAoNumero(const QString& campo, const QString& numero);
    /// Whether those of the listed titles that meet it are one party's. Branches may each have somebody of one name.
    bool SaoDeUmSo(const std::function<bool(const TRegistro&)>& criterio) const;
    void Abre(const TSelecao& selecao);

    TDataset& dados_;
    TFiltroContas filtro_;
    TAlvoDoFiltro alvo_{TTipoTitulo::Nenhum};
    TFiltroComposto composto_;
    std::vector<qint64> gravados_;
    /// The current title of the last reading.
    qint64 aMao_ = 0;
    qint64 totalEventos_ = 0;
    TMoeda somaEventos_;
    /// What the title being written added to them.
    TTotais anterior_;
    bool agrupada_ = false;
    TSql ordemAgrupada_;
};

}  // namespace torvic
