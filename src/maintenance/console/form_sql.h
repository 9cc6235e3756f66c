#pragma once

#include <QTextEdit>

#include "platform/sql/conexao.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The technician's console: runs any statement on one of the three databases, and logs every attempt.
class TFormSql : public TForm {
public:
    TFormSql();

private:
    struct TPagina {
        QString Nome;
        TMemo* Memo = new TMemo;
        /// Its own, so that a "use", a "set" or an open transaction never reaches the program's sessions.
        TConexao Conexao;
    };

    void AdicionaPagina(const QString& nome, const TConexao& modelo, const QColor& cor);
    void ComandoSqlClick();
    void Anota(const QString& linha, const QColor& cor);

    std::vector<std::unique_ptr<TPagina>> paginas_;
    QTabWidget* Pg = Abas();
    QTextEdit* Historico = new QTextEdit;
};

}  // namespace torvic
