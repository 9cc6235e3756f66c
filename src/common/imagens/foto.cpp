/*
 * Checks a picture against the limits of a request and stores it as JPEG, in a bound column or in
 * a file. SalvarFotoBanco takes the given path or opens the dialog, and Recusada judges the file
 * before anything is written.
 */
#include "common/imagens/foto.h"

#include <QGridLayout>
#include <QImageReader>

#include "core/mensagem.h"
#include "platform/imagem.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/widgets/controles/imagem.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// A row must travel to the server in one packet.
constexpr qint64 MaiorJpeg = 2 << 20;

// Returns the reason for refusing, or an empty text to accept. The format and size come from the
// header, and the costly full decoding is left for last.
QString Recusada(const TPedidoFoto& pedido, QImageReader& leitor) {
    const QString incompativel = " formato da imagem não compatível use (Bmp ou Jpg ou JPEG). Verifique !!!";
    const bool bitmap = leitor.format() == "bmp";
    const QSize tamanho = leitor.size();
    if ((!bitmap && leitor.format() != "jpeg") || tamanho.isEmpty()) return incompativel;

    // With `Exata` and a limit of 200, a bitmap of 180 is refused while a JPEG of 180 passes.
    const auto fora = [&](int medida, int limite) {
        return pedido.Exata && bitmap ? medida != limite : medida > limite;
    };
    const QString limite = " %1 limite da imagem tem que ser %2 pixels. Verifique !!!";
    if (fora(tamanho.width(), pedido.Largura)) return limite.arg("largura").arg(pedido.Largura);
    if (fora(tamanho.height(), pedido.Altura)) return limite.arg("altura").arg(pedido.Altura);
    if (!bitmap && leitor.device()->size() > MaiorJpeg) return " o arquivo da imagem passa de 2 MB. Verifique !!!";
    // A good header may precede damaged data, which only decoding the picture reveals.
    return QImage(leitor.fileName(), leitor.format()).isNull() ? incompativel : QString();
}

}  // namespace

TFrmTcFoto::TFrmTcFoto(const TPedidoFoto& pedido)
    : QFileDialog(pedido.Imagem, "Escolher imagem", {}, "Imagens (*.jpg *.jpeg *.bmp *.JPG *.JPEG *.BMP)") {
    // The native dialog has no Qt layout to which the sample could be added.
    setOption(DontUseNativeDialog);
    setFileMode(ExistingFile);
    auto* amostra = new TImagem;
    amostra->setFixedWidth(200);
    const QString limites = QString("Até %1 x %2 pixels").arg(pedido.Largura).arg(pedido.Altura);
    if (auto* grade = qobject_cast<QGridLayout*>(layout())) {
        grade->addWidget(Coluna({{limites, amostra}}), 0, grade->columnCount(), grade->rowCount(), 1);
    }
    Conecta(this, &QFileDialog::currentChanged,
            [amostra](const QString& arquivo) { amostra->DefineImagem(QImage(arquivo)); });
    resize(880, 480);
}

bool TFrmTcFoto::SalvarFotoBanco(const TPedidoFoto& pedido) {
    QString arquivo = pedido.Arquivo;
    if (arquivo.isEmpty()) {
        TFrmTcFoto escolha(pedido);
        if (escolha.exec() != Accepted) return false;
        arquivo = escolha.selectedFiles().value(0);
    }
    QImageReader leitor(arquivo);
    // The content decides, not the extension: a JPEG named ".bmp" is treated as a JPEG.
    leitor.setDecideFormatFromContent(true);
    if (const QString motivo = Recusada(pedido, leitor); !motivo.isEmpty()) {
        Adverte(motivo);
        return false;
    }

    // The bytes of a JPEG are kept, since encoding it again would lose quality.
    const QByteArray jpeg = leitor.format() == "jpeg" ? LeArquivo(arquivo) : ComoJpeg(QImage(arquivo, "BMP"));
    if (!pedido.Imagem) {
        GravaArquivo(pedido.Destino, jpeg);
        return true;
    }
    TDataset& dados = *pedido.Imagem->Dataset();
    dados.Edita();
    *pedido.Imagem->Campo() = jpeg;
    if (pedido.Gravar) dados.Grava();
    return true;
}

}  // namespace torvic
