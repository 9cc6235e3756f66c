/*
 * Looks up the documents that a reference names, offers them in a popup menu and passes the chosen
 * one to `Navegacao`. The menu and the vector of documents run in parallel, and the position of
 * the chosen action finds its document.
 */
#include "activities/vinculos/acesso_modulo.h"

#include <QMenu>

#include "activities/vinculos/referencia.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

void EntrarModulo(const TDocumentoVinculado& documento, QWidget* chamador) {
    // The workshop is another program's.
    if (documento.Tipo == "Oficina") return;
    Navegacao.AbrirDocumentoVinculado(
        {.Tipo = documento.Tipo, .Documento = QString::number(documento.Recno), .FormChamador = chamador});
}

}  // namespace

void VerificarModulos(const QString& referencia, const QString& empresa, QWidget* chamador) {
    // The lambda limits the wait cursor to the search; it is gone before the warning or the menu
    // appears.
    const std::vector<TDocumentoVinculado> documentos = [&] {
        const TCursorEspera espera;
        return DocumentosVinculados(referencia, empresa);
    }();
    if (documentos.empty()) {
        return Adverte(" não foi encontrado nenhum documento relacionado a [" + ReferenciaSemFatura(referencia) +
                       "] !!!");
    }
    QMenu moduloVinculado(chamador);
    for (const TDocumentoVinculado& documento : documentos)
        moduloVinculado.addAction(Icone("vinculo"), documento.Rotulo);
    // The list is known not to be empty here, so there is a first action to highlight.
    moduloVinculado.setActiveAction(moduloVinculado.actions().first());
    // `exec` returns null when the menu is dismissed, and nothing opens. Adding a separator or
    // reordering the actions would break the match by index.
    if (QAction* escolhido = moduloVinculado.exec(QCursor::pos()))
        EntrarModulo(documentos[moduloVinculado.actions().indexOf(escolhido)], chamador);
}

}  // namespace torvic
