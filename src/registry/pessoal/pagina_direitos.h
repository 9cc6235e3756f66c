#pragma once

#include <QLabel>
#include <QTreeWidget>

#include "platform/widgets/controles.h"

namespace torvic {

class TFolhaConfig;

/// One user's rights as a tree. The space bar or a double click turns a right, and the space bar a whole group; each
/// change is stored at once.
class TPaginaDireitos : public QWidget {
public:
    TPaginaDireitos();

    /// With 0, nobody. The rights are read when the page comes into view.
    void DefineUsuario(int idVendedor, const QString& apelido);

protected:
    void showEvent(QShowEvent* evento) override;

private:
    void Carrega();
    void Filtra();
    void Conta();
    void Alterna(QTreeWidgetItem* item);
    void TodosClick(bool concedidos);
    /// Asks before it turns more than one; `quais` ends the question.
    void Altera(const std::vector<TFolhaConfig*>& folhas, bool conceder, const QString& quais);
    void BtEscolherVendedorSigaClick();

    TEdit* busca_;
    QTreeWidget* arvore_;
    TCombo* modelo_;
    QLabel* total_;
    int idVendedor_ = 0;
    QString apelido_;
};

}  // namespace torvic
