/*
 * Holds the steps that exporters share: walking the requested pages with progress, encoding a
 * picture, and picking out upright texts for row grouping. An exception from the action or from
 * the progress callback ends the walk at once.
 */
#include "platform/report/export/comum.h"

#include <QBuffer>
#include <QPainter>

#include "base/erro.h"
#include "platform/report/metrica.h"

namespace torvic {

void ParaCadaPagina(const TDocumento& documento, const TExportacao& como, const std::function<void(int)>& acao) {
    const auto [de, ate] = como.Paginas.Em(documento);
    for (int pagina = de; pagina <= ate; ++pagina) {
        acao(pagina);
        // Progress counts within the range, so pages 3 to 5 report 1, 2 and 3 of 3.
        if (como.Progresso) como.Progresso(pagina - de + 1, ate - de + 1);
    }
}

QByteArray Codificada(const QImage& imagem, const char* formato, int qualidade) {
    QImage opaca = imagem;
    // Transparent pictures are laid on white first, because a format without alpha, such as JPEG,
    // cannot keep the transparency.
    if (imagem.hasAlphaChannel()) {
        opaca = QImage(imagem.size(), QImage::Format_RGB32);
        opaca.fill(Qt::white);
        QPainter(&opaca).drawImage(0, 0, imagem);
    }
    QBuffer saida;
    if (!opaca.save(&saida, formato, qualidade)) throw TErro(std::string("Não foi possível gerar a imagem ") + formato);
    return saida.data();
}

std::vector<TOpTexto> TextosDe(std::span<const TOperacao> operacoes) {
    std::vector<TOpTexto> textos;
    for (const TOperacao& op : operacoes) {
        const auto* texto = std::get_if<TOpTexto>(&op);
        if (texto && !texto->Girado)
            textos.emplace_back(*texto).Caixa.translate(0, TMetrica::De(texto->Fonte).Ascendente());
    }
    return textos;
}

}  // namespace torvic
