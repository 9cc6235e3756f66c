#include "config/visualizador.h"

#include <QScreen>

#include "platform/widgets/botoes.h"
#include "platform/widgets/controles/imagem.h"
#include "platform/widgets/form.h"

namespace torvic {

void VisualizaImagem(const QString& arquivo) {
    TForm janela("Visualizador de Imagens", "TcView");
    auto* imagem = new TImagem;
    janela.Monta({{imagem, 1}});
    janela.Rodape()->Adiciona(
        "Sair", "saida", [&] { janela.close(); }, "Voltar ao tamanho original");
    imagem->CarregaArquivo(arquivo);
    janela.resize(janela.screen()->size() * 0.8);
    janela.Executa();
}

}  // namespace torvic
