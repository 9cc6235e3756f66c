#pragma once

#include <QTextEdit>

#include "platform/widgets/controles/vinculo.h"

namespace torvic {

class TTextoFormatado;

/// Text with fonts, styles, alignment and pictures. It shows HTML, RTF or plain text; once changed, its text is HTML.
/// Ctrl+B, Ctrl+I and Ctrl+U switch the styles. No command changes a read-only editor.
///
///     Clausulas = new TEditorFormatado(Dados, "modelocontrato1");
///     Coluna({BarraDeFormatacao(Clausulas), Clausulas});
class TEditorFormatado : public QTextEdit, public TControleDeDados {
public:
    TEditorFormatado();
    TEditorFormatado(TDataset& dados, const QString& campo);

    /// Empty when there is no word and no picture. For the words alone, see `TextoSemFormatacao`.
    QString Texto() const override;

    // These act on the selection, or else on what is typed next.
    void Formata(const QTextCharFormat& formato);
    /// Family, size and style, and the colour when it is valid.
    void AplicaFonte(const QFont& fonte, const QColor& cor = {});
    void Alinha(Qt::Alignment alinhamento);
    void InsereImagem(const QImage& imagem);

    // These ask first, and answer false when the user gave up.
    bool EscolheFonte();
    bool EscolheCor();
    /// Throws `TErro` for a file that is no picture.
    bool EscolheImagem();

    QSize sizeHint() const override { return {420, 160}; }

    /// The format at the cursor, or whether the editor is read-only, may have changed.
    TEvento<> AoMudarEstado;

protected:
    void Exibe(const QString& texto) override;
    void GravaEm(TCampo& campo) override;
    void Bloqueia(bool somenteLeitura) override;
    void keyPressEvent(QKeyEvent* evento) override;
    bool canInsertFromMimeData(const QMimeData* dados) const override;
    void insertFromMimeData(const QMimeData* dados) override;

private:
    TTextoFormatado* documento_;
    /// The text on show, as it was given or stored; nothing once the user has changed it.
    std::optional<QString> original_ = QString();
    bool exibindo_ = false;
};

/// Font, size, styles, colour, alignments and picture, following the editor's cursor.
QWidget* BarraDeFormatacao(TEditorFormatado* editor);

}  // namespace torvic
