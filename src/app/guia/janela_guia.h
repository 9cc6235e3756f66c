#pragma once

#include <QTextBrowser>

#include "platform/widgets/form.h"

class QTextTable;

namespace torvic {

class TEdit;

/// The user's guide as a page, with its links and pictures.
class TJanelaGuia : public TForm {
public:
    TJanelaGuia();

    /// Scrolls to the section with that heading, or to the beginning.
    void VaiPara(const QString& secao);

    QTextBrowser* const Pagina;

protected:
    bool Teclou(const TTecla& tecla) override;

private:
    void Formata(const QTextBlock& bloco);
    static void Formata(QTextTable& tabela);
    void Volta();
    void Procura();

    TEdit* const busca_;
    std::vector<int> voltas_;
};

}  // namespace torvic
