#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "registry/ponto/folha.h"

namespace torvic {

class TGrade;

/// The time sheet on the screen, with the corrections of the chosen day below it for those who may enter them.
class TFolhaPonto : public TForm {
public:
    /// Starts on this month. Unless `AdministraPonto`, it shows only `apelido`, whose password the caller has checked.
    explicit TFolhaPonto(const QString& apelido);

private:
    QWidget* MontaCorrecoes();
    TItem MontaMotivo();
    void MontarClick();
    void ImprimirClick();
    void AtualizaEstado();

    void Mostrou() override;
    void Fechando() override;
    void TeclouEsc() override;

    TFolha folha_;
    TCombo* apelido_;
    TEditData *inicio_, *fim_;
    TGrade* grade_;
    QLabel* totais_;
    QToolButton *imprimir_, *gravar_, *cancelar_;
    QWidget* correcoes_ = nullptr;
};

}  // namespace torvic
