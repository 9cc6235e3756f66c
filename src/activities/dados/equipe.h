#pragma once

#include <QStringList>

#include "base/data.h"

namespace torvic {

/// Refuses, with `TRecusa` on `responsavel`, work for somebody who would not see it: who has left, lost their password
/// or has another nickname by now. The lists of an open window may be old.
void ExigeNaEquipe(const QStringList& apelidos);

/// Whether that person has a login, and so sees what waits for them. On leave or not.
bool TemAcesso(const QString& apelido);

/// Who can be given work: the employed staff with a login, service accounts apart.
class TEquipeDeAtividades {
public:
    explicit TEquipeDeAtividades(TData hoje);

    /// Sorted, without those on leave today.
    QStringList Nomes;
    QStringList Setores;

    /// `Nomes`, with the user even when on leave.
    QStringList NomesComOUsuario() const;
    /// Everybody in those sectors, on leave or not.
    static QStringList DosSetores(const QStringList& setores);
};

}  // namespace torvic
