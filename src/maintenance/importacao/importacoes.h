#pragma once

#include <QStringList>

#include <vector>

namespace torvic {

struct TImportacao {
    /// As it is listed; in lower case, the column of `migratxt` and the name of the file.
    QString Nome;
    QString Tabela;
    QString Chave;
    /// Numbers the new rows.
    QString ColunaId;
    /// What a new row holds in the columns that the layout leaves out.
    std::vector<std::pair<QString, QString>> Padroes;
    /// Codes, in which blanks stand for zeros.
    QStringList Codigos;
    /// How the messages name it and its file.
    QString DeQue;
    QString ArquivoCitado;
    /// A new row gets a participant's code and the default company, as in its registry.
    bool Participante = false;
    /// Companies may each have a row of one key. It is theirs when the layout has their column.
    bool PorEmpresa = false;
};

/// In the order in which they run.
const std::vector<TImportacao>& Importacoes();

}  // namespace torvic
