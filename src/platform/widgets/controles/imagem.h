#pragma once

#include <QFrame>
#include <QImage>

#include "platform/widgets/controles/vinculo.h"

namespace torvic {

/// A picture, scaled down to fit. Bound, it shows a blob field that holds a JPEG, PNG or BMP file.
class TImagem : public QFrame, public TControleDeDados {
public:
    TImagem();
    TImagem(TDataset& dados, const QString& campo);

    /// Null when there is none, or the bytes are no picture.
    const QImage& Imagem() const { return imagem_; }
    /// Bound, these put the row in edit and store the picture as JPEG, scaled down until its column holds it. A null
    /// picture clears the field.
    void DefineImagem(const QImage& imagem);
    /// Throws TErro for a file that is no picture.
    void CarregaArquivo(const QString& caminho);

    /// Not empty while there is a picture, so that `Vazio` tells.
    QString Texto() const override { return imagem_.isNull() ? "" : "(imagem)"; }
    QSize sizeHint() const override { return {140, 140}; }

protected:
    void Exibe(const QString& texto) override;
    void ExibeCampo(const TCampo* campo) override;
    void GravaEm(TCampo& campo) override;
    void Bloqueia(bool) override {}
    void paintEvent(QPaintEvent* evento) override;

private:
    QImage imagem_;
    /// What `imagem_` was decoded from, so that it is not decoded at every change of state.
    std::optional<QByteArray> bytes_;
};

}  // namespace torvic
