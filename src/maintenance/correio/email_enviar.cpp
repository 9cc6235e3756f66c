/*
 * The window that composes and sends a mail, opened by three static functions for a report, a
 * direct message and a stored document. Each creates the form with its finished body, fills in
 * suggestions and runs it until it closes. The user can change addresses, subject and attachments,
 * but the body is only displayed. `BtEnviarClick` checks the fields and the account before
 * sending, and only success sets `enviado_`, which lets the window close without a question.
 */
#include "maintenance/correio/email_enviar.h"

#include <QFileDialog>
#include <QScrollBar>
#include <QTemporaryDir>

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/correio/envio.h"
#include "common/sessao/supervisor.h"
#include "core/avisos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "maintenance/correio/sugestoes.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// The list shows the file name alone; the full path needed for sending is kept under this role.
constexpr int PapelDoCaminho = Qt::UserRole;

/// Shows page pictures as wide as the addressee will see them.
class TVisorDaMensagem : public QTextBrowser {
protected:
    // A picture 1632 wide and 2000 high is shown as 816 by 1000, and narrower ones keep their
    // size. This touches the display only: the request to send takes the paths in `imagens_`.
    QVariant loadResource(int tipo, const QUrl& nome) override {
        constexpr int LarguraDaPagina = 816;
        const QImage imagem = QImage::fromData(QTextBrowser::loadResource(tipo, nome).toByteArray());
        return imagem.width() > LarguraDaPagina ? imagem.scaledToWidth(LarguraDaPagina, Qt::SmoothTransformation)
                                                : imagem;
    }
};

}  // namespace

void TFormEmailEnviar::CriarEmailUnico(const TEmailRelatorio& relatorio) {
    // Before the mail goes, another instance of the program may send a report, whose files have the same names.
    const QTemporaryDir pasta;
    // The file name is kept, only the folder changes. The folder is declared before the form and
    // so outlives it, and is removed with the copies when this function returns.
    const auto copia = [&](const QString& arquivo) {
        const QString copiado = pasta.filePath(QFileInfo(arquivo).fileName());
        CopiaArquivo(arquivo, copiado);
        return copiado;
    };
    TFormEmailEnviar form("Enviar E-mail", LeLinhas(relatorio.Mensagem));
    for (const QString& imagem : relatorio.Imagens) form.imagens_ << copia(imagem);
    // The viewer gets `Exibicao`, while the body that will be sent remains the `Mensagem` given to
    // the constructor.
    form.Exibe(LeLinhas(relatorio.Exibicao));
    form.Sugere(relatorio.Associado, relatorio.Destinatario, true);
    // Attached before the window runs, so the PDF can be part of the initial state rather than a
    // change by the user.
    if (ConfigAtiva("emailenviarpdf") && QFile::exists(relatorio.Pdf)) form.Anexa(copia(relatorio.Pdf));
    form.setWindowState(Qt::WindowMaximized);
    form.Executa();
}

void TFormEmailEnviar::CriarEmail(const TEmailDireto& email) {
    TFormEmailEnviar form("Enviar Email", CorpoDireto(email.Mensagem));
    // The text was typed before this window opened, so closing asks for confirmation even if
    // nothing was changed here.
    form.corpoDigitado_ = !email.Mensagem.trimmed().isEmpty();
    form.Sugere(email.Cliente, email.Destinatario);
    form.Assunto->DefineTexto(email.Assunto);
    // A subject given by the caller is fixed; only an empty one can be typed.
    form.Assunto->setEnabled(email.Assunto.isEmpty());
    form.Executa();
}

void TFormEmailEnviar::CriarEmailDeDocumento(const TDocumentoPorEmail& documento) {
    // The body is built first, so a document that is not found throws before any window is
    // created.
    TFormEmailEnviar form("Enviar Email", CorpoDeDocumento(documento));
    form.Sugere(documento.Cliente);
    form.Executa();
}

TFormEmailEnviar::TFormEmailEnviar(const QString& titulo, QStringList corpo)
    : TForm(titulo, "FormEmailEnviar"), corpo_(std::move(corpo)), WebBrowser1(new TVisorDaMensagem) {
    BtSiga = Barra()->Adiciona(
        "&Enviar", "enviar", [this] { BtEnviarClick(); }, "EnviarEmail");
    Barra()->Adiciona(
        "&Lista", "contatos", [this] { PnLista->Abre(); }, "Procurar endereços nos cadastros");
    BtConfig = Barra()->Adiciona(
        "C&onfigurar", "config", [this] { PnConfig->Abre(); }, "Conta de e-mail da empresa");
    // The state of this button also serves as the permission check elsewhere: the account is read
    // at opening, and its panel offered on sending, only where it is enabled.
    PermiteBotao(BtConfig, UsuarioSupervisor());
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída (Esc)");

    anexos_->setMinimumHeight(40);
    QWidget* botoesDeAnexo =
        Linha({Botao("&Anexar", "anexo", [this] { BtIncluirAnexoClick(); }),
               Botao("A&pagar", "excluir", [this] { qDeleteAll(anexos_->selectedItems()); }), Mola()});
    QWidget* campos = Coluna({{"Destino", EdDestino},
                              {"Sugestões de destino", ListaDestino},
                              {"Assunto", Assunto},
                              {"Cópia", Copia},
                              {"Sugestões de cópia", ListaCopia},
                              Linha({{"Email Assinatura: ", EmailAssinatura}, {"Foco : ", EdFoco}}),
                              {"Anexos", anexos_, 1},
                              botoesDeAnexo});
    campos->setFixedWidth(400);
    Monta({{Linha({{campos, 0}, {WebBrowser1, 1}}), 1}, PnEnvio});
    PnEnvio->hide();
    PnLista = new TPainelListaEmail(this, EdDestino, Copia);
    PnConfig = new TPainelContaEmail(this);
    DefineTamanho(1100, 600);

    for (const auto& [lista, campo] : {std::pair(ListaDestino, EdDestino), std::pair(ListaCopia, Copia)}) {
        lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        // Choosing a suggestion appends its address to the field, then clears the list so that
        // another can be chosen. The pointers are copied into the lambda because it runs long
        // after the loop has ended.
        lista->AoAlterar += [lista = lista, campo = campo] {
            AcrescentaEndereco(campo, EnderecoDaSugestao(lista->Texto()));
            lista->Limpa();
        };
        // No letter chooses on the closed list: they are the subject's, typed too early.
        AoTeclar(lista, [](const TTecla& tecla) { return tecla.Escreve(); });
        AoTeclar(campo, Qt::Key_Return, [this] { ProximoControle(); });
    }
    LeAssinatura();
    // A click on a link must not replace the message with another page.
    WebBrowser1->setOpenLinks(false);
    DefineCor(WebBrowser1, Cores::Branco);  // also below the message, where a panel has been
    Exibe(corpo_);
    if (BtConfig->isEnabled()) AssimilaConfigEmail();
}

// Taken once the form is filled in, so that `Fechando` can tell the user's changes from what the
// caller supplied.
void TFormEmailEnviar::Mostrou() {
    preenchidoAoAbrir_ = Preenchido();
}

void TFormEmailEnviar::Fechando() {
    // No question after a successful sending, nor when the fields and attachments equal those at
    // opening and no message had been typed beforehand.
    if (enviado_ || (!corpoDigitado_ && Preenchido() == preenchidoAoAbrir_)) return;
    if (!Confirma(", descarta o e-mail que não foi enviado ?")) Aborta();
}

QStringList TFormEmailEnviar::Preenchido() const {
    return QStringList{EdDestino->Texto(), Copia->Texto(), Assunto->Texto()} + Anexos();
}

QStringList TFormEmailEnviar::Anexos() const {
    QStringList caminhos;
    for (int i = 0; i < anexos_->count(); ++i) caminhos << anexos_->item(i)->data(PapelDoCaminho).toString();
    return caminhos;
}

void TFormEmailEnviar::LeAssinatura() {
    // Read again at each sending too, so a signature registered while the window is open is picked
    // up without reopening it.
    Variaveis.EmailAssinaturaUsuario =
        LeSql({"select emailassinatura from vendedor where id_vendedor=?", Variaveis.IdUsuario}).Valor().Texto();
    EmailAssinatura->DefineTexto(Variaveis.EmailAssinaturaUsuario);
}

void TFormEmailEnviar::Exibe(const QStringList& html) {
    WebBrowser1->setHtml(html.join('\n'));
    Depois(this, [this] { WebBrowser1->verticalScrollBar()->setValue(0); });
}

void TFormEmailEnviar::Sugere(const QString& clienteFoco, const QString& destinatario, bool cobranca) {
    EdFoco->DefineTexto(clienteFoco);
    QStringList sugestoes = SugestoesDeEmail(clienteFoco, cobranca, destinatario);
    // A suggestion may hold more than the address, so only its address part is compared. The given
    // addressee is appended when absent and not blank, which avoids listing it twice.
    const bool jaSugerido = std::ranges::any_of(sugestoes, [&](const QString& sugestao) {
        return Iguais(EnderecoDaSugestao(sugestao), destinatario.trimmed());
    });
    if (!jaSugerido && !destinatario.trimmed().isEmpty()) sugestoes << destinatario.trimmed();
    for (TCombo* lista : {ListaDestino, ListaCopia}) {
        lista->DefineItens(sugestoes);
        // With nothing to suggest, both lists are disabled.
        lista->setEnabled(!sugestoes.isEmpty());
    }
}

void TFormEmailEnviar::Anexa(const QString& caminho) {
    // Compares full paths: the same file is attached once, but files of equal name from different
    // folders are both kept.
    if (Anexos().contains(caminho)) return;
    // The list passed as parent owns the item, and deleting the item, as the remove button does,
    // takes it off the list.
    auto* item = new QListWidgetItem(Icone("anexo"), QFileInfo(caminho).fileName(), anexos_);
    item->setData(PapelDoCaminho, caminho);
    item->setToolTip(caminho);
}

void TFormEmailEnviar::BtIncluirAnexoClick() {
    // Cancelling the dialog gives an empty list, so nothing is attached.
    for (const QString& caminho : QFileDialog::getOpenFileNames(this, "Anexar")) Anexa(caminho);
}

// Returns only with account, password and server all filled in. Otherwise it ends in a refusal, so
// the caller needs no check of its own.
TContaEmail TFormEmailEnviar::ContaCompleta() {
    const TContaEmail conta = AssimilaConfigEmail();
    if (!conta.Conta.isEmpty() && !conta.Senha.isEmpty() && !conta.Servidor.isEmpty()) return conta;
    // Typed again here, the password would be sealed with a key that the other workstations lack.
    const bool semChave = conta.Senha.isEmpty() && !LeSql("select 1 from configgeral where senha<>''").Vazio();
    const QString falta =
        semChave ? ", a senha do email foi gravada com uma chave que este micro não tem. Copie o arquivo torvic.key do "
                   "servidor para a pasta do programa; só digite a senha de novo se ele se perdeu"
                 : " você tem que cadastrar os dados da configuração do email [servidor SMTP, conta, porta e senha de "
                   "acesso ao provedor de email global ou do usuário em direitos] antes de Enviar";
    // Users who cannot configure stop here and are sent to the supervisor; the others get the
    // panel opened, with the server field as the place to begin.
    Exige(BtConfig->isEnabled(), falta + " , fale com seu supervisor !!!", EdDestino);
    PnConfig->Abre();
    Recusa(falta + " !!!", PnConfig->Servidor);
}

void TFormEmailEnviar::BtEnviarClick() {
    Exige(!EdDestino->Vazio(), "o destino deve ser preenchido !!!", EdDestino);
    // Only a warning: the sending goes on without a subject.
    if (Assunto->Vazio()) Adverte("O Assunto deve ser Preenchido !!!");
    LeAssinatura();
    Exige(!EmailAssinatura->Vazio(),
          "Você tem que definir em direitos do usuário o email de retorno em caso do destinatário do email queira "
          "retornar [assinatura do email], fale com seu supervisor !!!",
          EmailAssinatura);
    // `ContaCompleta` may refuse while the request is being built, which is before the button is
    // disabled and the progress panel shown.
    TPedidoEmail pedido{.Para = EdDestino->Texto().trimmed(),
                        .Copia = Copia->Texto().trimmed(),
                        .Assunto = Assunto->Texto(),
                        .Corpo = corpo_,
                        .Imagens = imagens_,
                        .Conta = ContaCompleta()};
    pedido.Anexos = Anexos();

    // Prevents a second sending from being started while this one runs.
    BtSiga->setEnabled(false);
    Situacao->setText(" Enviando....");
    PnEnvio->show();
    // Runs on each way out, including cancellation and exceptions, so the window is usable again.
    const auto restaura = qScopeGuard([this] {
        PnEnvio->hide();
        BtSiga->setEnabled(true);
    });
    // On failure or cancellation the window stays open with all that was filled in, ready for
    // another try.
    if (!EnviaEmail(pedido, {.Gauge = GProgresso, .Cancelar = BtCancelar})) return;
    // Set before `accept`, so that the closing check finds the mail already sent.
    enviado_ = true;
    accept();
    MostraAlerta("Envio completado !", 3);
}

}  // namespace torvic
