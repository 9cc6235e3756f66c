#pragma once

#include <memory>

#include "tables/dados/regras.h"

namespace torvic {

/// Which rows of a table are shown.
struct TRecorteTabela {
    TSql Condicao;
    TSql Ordem;
    int Limite = 0;
};

/// The rows of one reference table under the rules that the catalogue gives it, with its detail table if it has one.
/// Whoever inserts, edits, posts or deletes in `Dados` gets the defaults, checks, cascades and guards; no window is
/// needed. The table is declared when it is missing.
class TTabela {
public:
    explicit TTabela(const TFichaTabela& ficha, QHash<QString, QString> argumentos = {}, TTabela* principal = nullptr);

    const TFichaTabela& Ficha;
    TDataset Dados;
    /// Follows the current row. Null when the table has none.
    std::unique_ptr<TTabela> Detalhe;

    bool PodeIncluir = true;
    bool PodeAlterar = true;
    bool PodeExcluir = true;
    /// Must be set before the rows are changed.
    TAvisaRecusa AoRecusar;
    /// "Inclusão", "Alteração", "Gravado" or nothing.
    TEvento<QString> AoMudarSituacao;

    /// Shows those rows, from the first.
    void Abre(const TRecorteTabela& recorte);
    /// The same, staying on the current row.
    void Reabre(const TRecorteTabela& recorte);
    const TRecorteTabela& Recorte() const { return recorte_; }

    /// What a click on the field's title orders by; empty when it cannot be sorted.
    TSql OrdemPor(const TCampo& campo) const;
    /// The column's pick list.
    QStringList Opcoes(const QString& coluna) const;
    /// What F3 opens on that column or filter field; null when nothing. Its refusals abandon the event.
    const TBuscaFicha* BuscaDe(const QString& coluna);

    /// Posts an edit in progress, then lets `altera` change the current row and, if it answers true, saves that
    /// without the table's checks. For pictures, which an old row must take however it is filled in.
    void AlteraSemConferir(const std::function<bool()>& altera);

    /// Runs the steps of a moment that the dataset has no event for.
    void Executa(TMomentoRegra momento, const QString& coluna = {});
    const TContextoTabela& Contexto() const { return contexto_; }

private:
    // Layout.
    void ListaColunas();
    TSelecao Selecao() const;
    void MontaTabela();
    void MontaCampo(TCampo& campo);
    void Recalcula(const TCampo& mudado);

    // Life cycle.
    void LigaEventos();
    void AntesIncluir();
    void Inserir();
    void AntesEditar();
    void AntesGravar();
    void ConfereRepetidos();
    void ConfereUsos();
    void Reconfere(const TPassoRegra& passo);
    void Gravado();
    void AntesExcluir();
    void Scroll();
    void Recarrega();
    void ConcluiDetalhe();

    TTabela* principal_;
    TContextoTabela contexto_;
    TLugarTabela lugar_;
    TSql colunas_;
    TRecorteTabela recorte_;
    bool conferindo_ = true;
};

}  // namespace torvic
