#pragma once

#include "common/titulos/documentos.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// Runs `imprime` on the printer that this column of the workstation's settings names, when that one is installed.
void NaImpressoraDaVida(const QString& coluna, const TAcao& imprime);

/// The client desk's own marks on the open titles, and the buttons that issue their documents.
class TDocumentosDaVida {
public:
    /// `abertos` lists titles with their `recno` and `documento`.
    TDocumentosDaVida(TGrade* abertos, TRodape* rodape, TAcao recarrega);

    /// After the list was read: it goes to the title at hand, and only those that it still shows as open stay marked.
    void ListaMudou();
    /// Marks the title at hand, or takes its mark away, and leaves the keyboard there.
    void Marca() {
        if (VaiAosTitulos()) AlternaMarca();
    }
    /// The next document is for this one, unless another is chosen.
    void DefineAMao(qint64 titulo) { aMao_ = titulo; }
    /// Its `recno`. It may be settled.
    qint64 AMao() const { return aMao_; }

private:
    /// A command acts only on what the clerk can see: from another page, the first press just shows the titles.
    bool VaiAosTitulos();
    void AlternaMarca();
    void Emite(TDocumentoDeTitulos documento, const QString& colunaDaImpressora);

    TGrade* const grade_;
    const TAcao recarrega_;
    QSet<qint64> marcados_;
    qint64 aMao_ = 0;
    std::vector<QAbstractButton*> permitidos_;
};

}  // namespace torvic
