#pragma once

#include <QStringList>

namespace torvic {

/// Who can be given work: the employed staff with a login, service accounts apart.
class TEquipeDeAtividades {
public:
    TEquipeDeAtividades();

    /// Sorted, without those on leave today.
    QStringList Nomes;
    QStringList Setores;

    /// `Nomes`, with the user even when on leave.
    QStringList NomesComOUsuario() const;
    /// Everybody in those sectors, on leave or not.
    static QStringList DosSetores(const QStringList& setores);
};

}  // namespace torvic
