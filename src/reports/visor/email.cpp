#include "reports/visor/email.h"

#include "common/correio/html.h"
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
    const QStringList imagens = GravaPdfEImagens(documento, {}, "pdfrel", numeroNoFim);
    QStringList exibidas;
    for (const QString& imagem : imagens) exibidas << "<img src=\"" + imagem.toHtmlEscaped() + "\">";
    Navegacao.CriarEmailUnico({.Mensagem = GravaDocumento("webmail.htm", ImagensEmbutidas(imagens)),
                               .Exibicao = GravaDocumento("webxml.htm", exibidas),
                               .Imagens = imagens,
                               .Pdf = CaminhoPrograma("pdfrel.pdf"),
                               .Destinatario = saida.EmailPendente,
                               .Associado = saida.AssociadoPendente});
}

}  // namespace torvic
