#pragma once

#include <QTabWidget>

#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// Who receives something, ticked by name or by sector.
class TDestinatariosDaAtividade : public QTabWidget {
public:
    /// Adds "Todos" and "Nenhum" to `rodape`.
    explicit TDestinatariosDaAtividade(TRodape* rodape);

    TListaMarcavel* const Nomes;
    TListaMarcavel* const Setores;

    bool PorSetor() const { return currentIndex() == 1; }
    TListaMarcavel* Exibida() const { return PorSetor() ? Setores : Nomes; }
    /// Those that were there keep their mark.
    void Oferece(const QStringList& nomes, const QStringList& setores);
    /// Unticks everything and turns to the names.
    void Limpa();
    /// The listed people of the ticked sectors, while those are on show; else the ticked names.
    QStringList Escolhidos() const;
};

}  // namespace torvic
