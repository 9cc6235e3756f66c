/*
 * Shows a picture of contacts in a window and fetches it from the download server when it is
 * absent or the user asks for a newer one. The picture is one file in the program folder:
 * downloads write to it, and the window reads it again afterwards. The entry function first tries
 * a download without asking, while those started from the window need the user's consent.
 */
#include "app/janelas/telefones.h"

#include <QFile>
#include <QLabel>

#include "common/servicos/downloads.h"
#include "common/servicos/internet.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

const QString Cartao = "telefonetorvic.bmp";

void BaixaCartao() {
    BaixaArquivo("/public/util/" + Cartao, CaminhoPrograma(Cartao));
}

class TFrmTelefonesTorvic : public TForm {
public:
    TFrmTelefonesTorvic() : TForm("Telefones da Torvic", "FrmTelefonesTorvic") {
        cartao_->setAlignment(Qt::AlignCenter);
        Monta({{cartao_, 1}});
        Rodape()
            ->Adiciona(
                "Atualizar", "download",
                [this] {
                    if (Atualiza()) Carrega();
                },
                "Atualiza telefone via internet")
            ->setEnabled(DownloadsConfigurados());
        Rodape()->Adiciona("Saída", "saida", [this] { close(); });
    }

    /// False when there is no card and the user will not fetch it.
    bool Carrega() {
        QPixmap figura;
        // A damaged file counts as a missing one, since both give a null image. The loop ends with
        // a readable picture or a refusal, so a download that brought nothing usable leads back to
        // the message.
        while ((figura = QPixmap::fromImage(QImage(CaminhoPrograma(Cartao)))).isNull()) {
            Mensagem({.Texto = ", não encontrei o arquivo de contatos da Torvic !!!", .Titulo = "Falta de arquivo"});
            if (!DownloadsConfigurados() || !Atualiza()) return false;
        }
        cartao_->setPixmap(figura);
        return true;
    }

private:
    static bool Atualiza() {
        const bool sim = Pergunta({.Texto = ", deseja atualizar o telefones da Torvic via internet ?",
                                   .Titulo = "Atualização de Contatos",
                                   .Cor = Cores::Amarelo});
        if (sim) BaixaCartao();
        // This is the user's answer, not the result of the download; Carrega learns that by
        // reading the file.
        return sim;
    }

    QLabel* cartao_ = new QLabel;
};

}  // namespace

void MostraTelefonesTorvic() {
    // The connection is tested last, so a card already on disk spares the test.
    if (!QFile::exists(CaminhoPrograma(Cartao)) && DownloadsConfigurados() && InternetAtiva()) BaixaCartao();
    TFrmTelefonesTorvic janela;
    // With no card the window still offers "Atualizar", if there is where to fetch it from.
    if (janela.Carrega() || DownloadsConfigurados()) janela.Executa();
}

}  // namespace torvic
