#pragma once

#include <QStringList>

#include <functional>
#include <vector>

/// Fixed-width text files brought into the registries.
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

/// Which clients of the file have a fine or interest about which the registry asks, for a question before the import:
/// other systems have the interest of a month, which all of them would be charged each day. Empty if none has. A
/// missing layout or file throws as in `ImportaTxt`.
QString TaxasIncomuns(const TImportacao& importacao);

/// Imports the file "txt/NAME.txt" by its stored layout, all of it or nothing: the row that a line means, by its CPF or
/// CNPJ or else by its key, is overwritten with what the line says, and any other is added. Returns the lines read,
/// discarded ones included. A missing layout or file, a layout that does not fit the table and a line that does not fit
/// its row throw `TErro`.
qint64 ImportaTxt(const TImportacao& importacao, const std::function<void(qint64 feito, qint64 total)>& progresso = {});

}  // namespace torvic
