#pragma once

#include <QLabel>

#include "platform/widgets/controles/edit.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"
#include "registry/base/busca.h"

namespace torvic {

/// A search box over a list that follows each key. The arrow keys work in both, and typing in the list goes to the box.
/// It holds one batch of rows at first, and fetches more when its last row is reached.
class TListaBusca : public QWidget {
public:
    /// `dica` says what may be typed. More than two columns give their widths in per cent.
    TListaBusca(TBusca busca, std::vector<TColunaGrade> colunas, const QString& dica);

    /// Searches as if `texto` had been typed.
    void Procura(const QString& texto);
    /// Shows `texto` in the box, and nobody until something is typed.
    void Espera(const QString& texto);
    /// Reads the list again and stays on the same row, or else at the same position.
    void Atualiza();
    /// Reads the list again and goes to that row, searching for its `nome` if need be.
    void VaiPara(qint64 recno, const QString& nome);
    void Foca();
    /// The next name that is typed takes the place of the last one.
    void Seleciona() { texto_->selectAll(); }
    /// Whether what is typed next begins a name.
    bool Comeca() const { return !texto_->hasFocus() || texto_->selectedText() == texto_->text(); }
    /// Begins a new search, and leaves the keyboard to it.
    void Digita(const QString& texto);
    /// Searches another table for the text that is in the box.
    void Troca(TBusca busca, std::vector<TColunaGrade> colunas);
    /// Those columns of all that the search selects, fetched into the list or not.
    TResultado LeTodos(const TSql& colunas) const;

    /// Of the current row; 0 when the list is empty.
    qint64 Recno() const { return linhas_.Recno(); }
    QString Texto() const { return texto_->Texto().trimmed(); }

    /// Another row became the current one, or the list was read again.
    TAcao AoMudar;
    /// Enter or a double click, when there is a row.
    TAcao AoEscolher;

private:
    static constexpr int Lote = 200;

    void DefineColunas(std::vector<TColunaGrade> colunas);
    void DivideLargura();
    void resizeEvent(QResizeEvent* evento) override;
    /// Goes to `recno`, or without it to `posicao`.
    void Carrega(qint64 recno, int posicao);
    void Moveu();
    bool Teclou(const TTecla& tecla);

    TBusca busca_;
    TDataset linhas_;
    TEdit* texto_;
    TGrade* grade_;
    std::vector<int> proporcoes_;
    bool comDocumento_ = false;  ///< The second column holds CNPJs.
    QLabel* total_;
    int limite_ = Lote;
};

}  // namespace torvic
