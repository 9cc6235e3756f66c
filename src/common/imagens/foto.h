#pragma once

#include <QFileDialog>

namespace torvic {

class TImagem;

struct TPedidoFoto {
    /// The picture file; when empty the user chooses one.
    QString Arquivo{};
    /// The limits, in pixels.
    int Largura;
    int Altura;
    /// A bitmap must measure exactly the limits.
    bool Exata = false;
    /// The bound picture whose column takes the JPEG.
    TImagem* Imagem = nullptr;
    /// Posts the picture's dataset. Off, the picture is part of an edit that goes on.
    bool Gravar = true;
    /// With no `Imagem`, the file to write.
    QString Destino{};
};

/// Chooses a picture file, showing each one as it is pointed at.
class TFrmTcFoto : public QFileDialog {
public:
    explicit TFrmTcFoto(const TPedidoFoto& pedido);

    /// Stores a JPEG as it is and a bitmap as JPEG. False when the user gave up or, after a message, when the file is
    /// of another kind or size.
    static bool SalvarFotoBanco(const TPedidoFoto& pedido);
};

}  // namespace torvic
