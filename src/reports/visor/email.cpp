/*
 * Turns a report into files and hands their paths, with the pending recipient, to the mail
 * composer. The pictures are made first because both HTML documents are built from their list. The
 * file names used when sending must stay covered by the masks in ApagaRelatorioEnviado.
 */
#include "reports/visor/email.h"

#include <QScopeGuard>

#include "common/correio/html.h"
#include "core/arquivos.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "reports/visor/gravacao.h"

namespace torvic {
namespace {

QString GravaDocumento(const QString& nome, const QStringList& paginas) {
    GravaLinhas(CaminhoPrograma(nome), PaginaHtml("Nota Simples", paginas));
    return CaminhoPrograma(nome);
}

}  // namespace

void EnviaRelatorioPorEmail(const TDocumento& documento, const TSaidaRelatorio& saida, bool numeroNoFim) {
    if (saida.DeVariosClientes &&
        !Confirma(", há aqui documentos de clientes diferentes, e quem receber o e-mail recebe todos. Enviar assim "
                  "mesmo ?\n\nPara que cada um receba só o seu, responda Não e emita os de um cliente por vez."))
        return;
    // Set up before the first file is written, so a failed export is cleaned up too. The files
    // have to last until CriarEmailUnico returns.
    const auto apaga = qScopeGuard([] { Protege(ApagaRelatorioEnviado); });
    const QStringList imagens = GravaPdfEImagens(documento, {}, "pdfrel", numeroNoFim);
    QStringList exibidas;
    for (const QString& imagem : imagens) exibidas << "<img src=\"" + imagem.toHtmlEscaped() + "\">";
    // The message goes out with the result of ImagensEmbutidas, while the version for display
    // refers to the picture files by path.
    Navegacao.CriarEmailUnico({.Mensagem = GravaDocumento("webmail.htm", ImagensEmbutidas(imagens)),
                               .Exibicao = GravaDocumento("webxml.htm", exibidas),
                               .Imagens = imagens,
                               .Pdf = CaminhoPrograma("pdfrel.pdf"),
                               .Destinatario = saida.EmailPendente,
                               .Associado = saida.AssociadoPendente});
}

void ApagaRelatorioEnviado() {
    // Two picture masks, one for each naming of GravaPdfEImagens: "pdfrel.3.jpg" and
    // "p003pdfrel.jpg".
    for (const char* mascara : {"pdfrel.pdf", "pdfrel.*.jpg", "p*pdfrel.jpg", "webmail.htm", "webxml.htm"})
        ApagaArquivosMascara(CaminhoPrograma(mascara));
}

}  // namespace torvic
