/*
 * Sends one e-mail and deals with the outcome. The account and the body are settled first, then
 * the message goes out over SMTP under a progress display, and the copy in `email` is written only
 * after the sending has succeeded. A failure in sending ends in a log entry, a warning and a
 * result of false, and a refused address opens an activity as well.
 */
#include "common/correio/envio.h"

#include <QFile>

#include "common/atividades/gera_atividade.h"
#include "common/correio/html.h"
#include "common/servicos/internet.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "platform/sql/blob.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

QStringList CorpoDe(const TPedidoEmail& pedido) {
    if (!pedido.Corpo.isEmpty()) return pedido.Corpo;
    // The template under `estoque` is tried before the general one, and pictures rule out both.
    // With neither a template nor pictures, the page below holds just its title and the credit.
    for (const QString& modelo : {CaminhoPrograma("estoque/email.htm"), CaminhoPrograma("email.htm")}) {
        if (pedido.Imagens.isEmpty() && QFile::exists(modelo)) return LeLinhas(modelo);
    }
    return PaginaHtml(pedido.Titulo, ImagensEmbutidas(pedido.Imagens));
}

void Transmite(const TPedidoEmail& pedido, const TContaEmail& conta, const QString& corpo,
               const TMostrador& mostrador) {
    // Mail goes out in the tables' own code, and a copy of it is kept there.
    ExigeGravavel((pedido.Assunto + corpo).toStdString());
    TInternetEnviarEmail remetente(conta.Smtp());
    // The caller's display is used only if it has a gauge; otherwise the work is shown under this
    // title.
    TTrabalhoLongo trabalho = mostrador.Gauge ? TTrabalhoLongo(mostrador) : TTrabalhoLongo("Enviando e-mail");
    remetente.Progresso = trabalho.Andamento();
    remetente.Enviar({.NomeRemetente = Variaveis.EmailAssinaturaUsuario,
                      .Remetente = conta.Conta,
                      .ResponderPara = Variaveis.EmailAssinaturaUsuario,
                      .Para = pedido.Para,
                      .Copia = pedido.Copia,
                      .Assunto = pedido.Assunto,
                      .Texto = corpo,
                      .Html = corpo,
                      .Imagens = pedido.Imagens,
                      .Anexos = pedido.Anexos});
}

/// Somebody has to find the right address: one open activity for each destination. Only `motivo` tells which of the
/// addresses it was, and it may be a copy's.
void AbreAtividadeDeRejeicao(const TPedidoEmail& pedido, const QString& motivo) {
    // The same shortened text serves the search and the new activity, so that a repeated refusal
    // can find the earlier entry. Destinations that agree in their first 60 characters therefore
    // count as one.
    const QString cliente = pedido.Para.simplified().left(60);
    if (Existe("atendcli", "cliente", cliente)) return;
    GeraAtividade({.Atividade = "EMAIL REJEITADO",
                   .Sistema = "TORVIC",
                   .Versao = "9.99.999",
                   .NomeCliente = cliente,
                   .Contato = "O MESMO",
                   .Problema = "Email Rejeitado [" + pedido.Marca2 + "] [" + pedido.Marca1 + "] " + pedido.Para +
                               "\r\n" + ComoGravavel(motivo),
                   .Prazo = Variaveis.DataHoraHoje});
}

void AvisaFalha(const QString& motivo) {
    GravaLog("Email erro", motivo);
    Adverte("envio de email falhou !!!\n" + motivo);
}

void Registra(const TPedidoEmail& pedido, const QString& corpo) {
    // The message has already left by now, so a failed insert is only reported. Passing the error
    // on would make the caller take a sent message for a failed one.
    try {
        GravaSql(
            {"insert into email (numero,datahora,usuario,assinatura,assunto,destino,copia,corpo) "
             "values ('',now(),?,?,?,?,?,?)",
             Variaveis.UsuarioAtivo, Variaveis.EmailAssinaturaUsuario, pedido.Assunto, pedido.Para, pedido.Copia,
             ParaBlob(corpo)});
    } catch (const TErroSql& erro) {
        Adverte("O e-mail foi enviado, mas a sua cópia não foi guardada.\n" + erro.Retorno());
    }
}

}  // namespace

bool EnviaEmail(const TPedidoEmail& pedido, const TMostrador& mostrador) {
    // The login alone decides: a request that has one is taken with its whole account as given,
    // and nothing missing from it is filled in from the firm's.
    const TContaEmail conta = pedido.Conta.Conta.isEmpty() ? LeContaEmail() : pedido.Conta;
    if (!conta.Completa()) {
        // The protocol is the one that looks optional.
        Adverte(QString(", preencha os dados de E-mail na configuração geral do sistema.") +
                (conta.ProtocoloSsl.isEmpty() ? "\nEscolha também o Protocolo SSL." : ""));
        return false;
    }
    const QString corpo = CorpoDe(pedido).join("\r\n");
    // C++ takes the first handler that fits, so the particular errors have to stand before the
    // general `TErro`.
    try {
        Transmite(pedido, conta, corpo, mostrador);
    } catch (const TErroSemConexao& erro) {
        // The internet is tested only now, since a server on the firm's own network needs none.
        AvisaFalha(InternetAtiva() ? erro.what() : ComUsuario(", você não está conectado a Intenet !!!"));
        return false;
    } catch (const TDestinatarioRecusado& erro) {
        AvisaFalha(erro.what());
        AbreAtividadeDeRejeicao(pedido, erro.what());
        return false;
    } catch (const TErro& erro) {
        AvisaFalha(erro.what());
        return false;
    }
    TConexao::Consuma();
    Registra(pedido, corpo);
    return true;
}

}  // namespace torvic
