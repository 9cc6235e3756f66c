#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The quick entry: hands an urgent task to a colleague, and stays open for the next.
class TTorvicMegafone : public TForm {
public:
    TTorvicMegafone();

protected:
    void Fechando() override;

private:
    void SigaInclusaoClick();

    TEdit* const tituloAtividade_ = new TEdit({.Tamanho = 60});
    TEdit* const incluirResponsavel_ = new TEdit({.Tamanho = 40});
    TMemo* const incluirDescricaoProblema_ = new TMemo;
    TCheck* const CkPrivado = new TCheck("Privado - Apenas envolvidos");
};

}  // namespace torvic
