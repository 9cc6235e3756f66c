#pragma once

#include <QPlainTextEdit>

#include "platform/widgets/controles/vinculo.h"

namespace torvic {

struct TOpcoesMemo {
    /// A fixed height in lines; with 0 the memo takes the spare height.
    int Linhas = 0;
    bool Maiusculas = false;
    bool SomenteLeitura = false;
    /// Fixed-width letters and no wrapping.
    bool Monoespacado = false;
};

/// Several lines of plain text. Enter breaks the line and Tab moves on. Lines end in "\n" in `Texto` and in CR LF in a
/// field.
class TMemo : public QPlainTextEdit, public TControleDeDados {
public:
    explicit TMemo(const TOpcoesMemo& opcoes = {});
    TMemo(TDataset& dados, const QString& campo, const TOpcoesMemo& opcoes = {});

    QString Texto() const override { return toPlainText(); }
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    void Exibe(const QString& texto) override;
    void GravaEm(TCampo& campo) override;
    void Bloqueia(bool somenteLeitura) override;
    void keyPressEvent(QKeyEvent* evento) override;
    void insertFromMimeData(const QMimeData* dados) override;

private:
    int AlturaDe(int linhas) const;
    void Acentua(const QString& acento);

    bool maiusculas_;
    bool exibindo_ = false;
};

}  // namespace torvic
