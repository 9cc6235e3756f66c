#pragma once

// Modal windows that show or extend a free text.

#include "core/janelas/alteracoes.h"
#include "platform/sql/sql.h"
#include "platform/widgets/form.h"

namespace torvic {

class TDataset;
class TMemo;

/// The text may be changed and saved when there is a dataset or a table.
struct TPedidoTexto {
    QString Texto;
    QString Titulo{};
    /// Gets the focus afterwards.
    QWidget* Controle = nullptr;
    /// Saving writes `Campo` of this dataset's current row, and the window stays open.
    TDataset* Dataset = nullptr;
    /// Otherwise saving writes `Campo` of the rows of this table that meet `Condicao`, and the window closes.
    QString Tabela{};
    QString Campo{};
    TSql Condicao{};
};

class TVisualizar : public TForm {
public:
    explicit TVisualizar(TPedidoTexto pedido);

    TMemo* MemoView;

private:
    void Fechando() override;
    void BtSalvarClick();
    void Salva();

    TPedidoTexto pedido_;
    TRetrato retrato_;
};

/// Answers the text as the user left it.
QString VisualizarTexto(const TPedidoTexto& pedido);

/// Asks for a note and puts it, dated and signed, before what a text column holds.
class TFrmComplementarMemo : public TForm {
public:
    /// True when the note was written.
    static bool Ativar(const QString& tabela, const QString& coluna, qint64 recno, const QString& titulo = {});

    TMemo* MemoDestino;

private:
    TFrmComplementarMemo(QString tabela, QString coluna, qint64 recno, const QString& titulo);
    void Fechando() override;
    void BtSigaClick();

    QString tabela_;
    QString coluna_;
    qint64 recno_;
    bool gravado_ = false;
};

struct TPedidoMemo {
    /// Without a text, the file `Arquivo` of the program's "txt" folder is shown.
    std::optional<QString> Memo{};
    QString Arquivo{};
    bool Centrado = false;
    /// A text without a title cannot be printed.
    QString Titulo{};
    QString TipoImpressora{};
    /// A ".fr3" template, which gets the text as the field `forma` of Frx01.
    QString Modelo{};
    /// Without a template, the print button only closes the window: the caller prints.
    bool ChamadorImprime = false;
};

/// A statement or a text file in a fixed-pitch font, with a print button.
class TShowMemoForm : public TForm {
public:
    /// Throws `TErro` when the file cannot be read.
    explicit TShowMemoForm(TPedidoMemo pedido);

    TMemo* Memo;

private:
    void BtImprimeClick();

    TPedidoMemo pedido_;
};

/// True when the print button closed the window. For the other editions.
bool MostraMemo(const TPedidoMemo& pedido);

}  // namespace torvic
