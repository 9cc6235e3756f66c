#include "reports/visor/email.h"

#include <QFileInfo>

#include "core/navegacao.h"
#include "platform/system/arquivo.h"
#include "platform/system/pasta.h"
#include "reports/visor/gravacao.h"

namespace torvic {
namespace {

QString GravaDocumento(const QString& nome, const QStringList& paginas) {
    QStringList linhas = {"<html>",
                          "<head>",
                          "<title>Nota Simples</title>",
                          R"(<meta http-equiv="Content-Type" content="text/html; charset=iso-8859-1">)",
                          "</head>",
                          R"(<body bgcolor="#FFFFFF" text="#000000">)"};
    linhas << paginas << "    <td>"
           << R"(<font face="Arial" size="1">Software desenvolvido por Torvic</font>)"
           << "    </td>"
           << "</body>"
           << "</html>";
    GravaLinhas(CaminhoPrograma(nome), linhas);
    return CaminhoPrograma(nome);
}

}  // namespace

void EnviaRelatorioPorEmail(const TDocumento& documento, const TSaidaRelatorio& saida, bool numeroNoFim) {
    const QStringList imagens = GravaPdfEImagens(documento, {}, "pdfrel", numeroNoFim);
    QStringList enviadas, exibidas;
    for (qsizetype i = 0; i < imagens.size(); ++i) {
        enviadas << R"(<p class=MsoNormal><img width=816 height=1056 id="Imagem_x0020_3")"
                 << QString(R"(src="cid:IMAGE%1" alt="%2"><o:p></o:p></p>)")
                        .arg(i + 1)
                        .arg(QFileInfo(imagens[i]).fileName());
        exibidas << "<img src=\"" + imagens[i].toHtmlEscaped() + "\">";
    }
    Navegacao.CriarEmailUnico({.Mensagem = GravaDocumento("webmail.htm", enviadas),
                               .Exibicao = GravaDocumento("webxml.htm", exibidas),
                               .Imagens = imagens,
                               .Pdf = CaminhoPrograma("pdfrel.pdf"),
                               .Destinatario = saida.EmailPendente,
                               .Associado = saida.AssociadoPendente});
}

}  // namespace torvic
