#pragma once

#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

namespace torvic {

/// An empty text takes no part. `Texto` is sought anywhere in the detail, and the others at the start of their column.
struct TFiltroLog {
    QString Operacao;
    QString Usuario;
    QString Empresa;
    QString Texto;
    QString Sistema;
    TDataHora Inicio;
    TDataHora Fim;

    /// "(Operação=Backup)(Data>=01/03/2024 00:01)(Data<=31/03/2024 23:59)"
    QString Descricao() const;
};

struct TOrdemLog {
    QString Coluna = "data";
    bool Decrescente = true;
    /// 0 for all the rows.
    int Limite = 0;
};

/// The events of all the monthly tables that the period touches, read in one statement: nothing is created or copied.
/// Their columns are `empresa`, `sistema`, `data`, `operacao`, `usuario`, `recno` and `tabela`, and with `comDetalhe`
/// also `detalhe`, which is most of their size.
TResultado EventosDoLog(const TFiltroLog& filtro, const TOrdemLog& ordem = {}, bool comDetalhe = false);

QString DetalheDoEvento(const QString& tabela, qint64 recno);

/// The known operations and those logged this month, each once, sorted.
QStringList OperacoesDoLog();

}  // namespace torvic
