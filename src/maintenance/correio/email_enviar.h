#pragma once

#include <QListWidget>
#include <QTextBrowser>

#include "core/navegacao.h"
#include "maintenance/correio/corpos.h"
#include "maintenance/correio/painel_conta.h"
#include "maintenance/correio/painel_lista.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {

/// The e-mail composer. Its openers wait until the mail has gone or the user has given up; a mail that fails stays.
class TFormEmailEnviar : public TForm {
public:
    static void CriarEmailUnico(const TEmailRelatorio& relatorio);
    static void CriarEmail(const TEmailDireto& email);
    /// For callers that mail a sale, a production order or a service order; the billing windows have none.
    static void CriarEmailDeDocumento(const TDocumentoPorEmail& documento);

private:
    TFormEmailEnviar(const QString& titulo, QStringList corpo);

    void Mostrou() override;
    void Fechando() override;
    /// The addresses, the subject and the paths of the attachments.
    QStringList Preenchido() const;
    QStringList Anexos() const;
    void Sugere(const QString& clienteFoco, const QString& destinatario = {}, bool cobranca = false);
    void Exibe(const QStringList& html);
    void Anexa(const QString& caminho);
    void BtIncluirAnexoClick();
    TContaEmail ContaCompleta();
    /// From the user's record, where it may have been filled in since the login.
    void LeAssinatura();
    void BtEnviarClick();

    const QStringList corpo_;
    QStringList imagens_;
    QStringList preenchidoAoAbrir_;
    /// The user wrote the body before the composer opened, and it is kept nowhere else.
    bool corpoDigitado_ = false;
    bool enviado_ = false;

    TMemo* EdDestino = new TMemo({.Linhas = 2});
    TCombo* ListaDestino = new TCombo({.Dica = "Acrescenta um endereço ao destino"});
    TEdit* Assunto = new TEdit;
    TMemo* Copia = new TMemo({.Linhas = 2});
    TCombo* ListaCopia = new TCombo({.Dica = "Acrescenta um endereço à cópia"});
    TEdit* EmailAssinatura = new TEdit({.SomenteLeitura = true});
    TEdit* EdFoco = new TEdit({.SomenteLeitura = true});
    QListWidget* anexos_ = new QListWidget;
    QTextBrowser* WebBrowser1;
    QLabel* Situacao = Legenda();
    TGauge* GProgresso = new TGauge;
    QAbstractButton* BtCancelar = Botao("Cancelar", "cancelar", {}, "Interrompe o envio (Esc)");
    QWidget* PnEnvio = Linha({{Situacao, 1}, {GProgresso, 3}, BtCancelar});
    QAbstractButton* BtSiga = nullptr;
    QAbstractButton* BtConfig = nullptr;
    TPainelListaEmail* PnLista = nullptr;
    TPainelContaEmail* PnConfig = nullptr;
};

}  // namespace torvic
