#pragma once

#include "platform/sql/sql.h"

/// The HTML messages that the composer builds, as lines.
namespace torvic {

QStringList CorpoDireto(const QString& mensagem);

/// A sale, a production order or a service order.
struct TDocumentoPorEmail {
    /// "venda", "movihst", "producao", "os" or "oshst".
    QString Tabela;
    QString Empresa;
    QString Numero;
    /// Above the number: "Orçamento".
    QString TextoCabecalho;
    /// To whose attention.
    QString Atencao;
    /// Its addresses are suggested, and it owns the vehicle of that plate.
    QString Cliente;
    QString Placa;
    /// Which items, in what order.
    TSql CondicaoDetalhe;
    TSql OrdemDetalhe = "recno";
};

/// The "Nota Simples" of a document: items, vehicle, payments and totals. Throws `TErro` when there is none.
QStringList CorpoDeDocumento(const TDocumentoPorEmail& documento);

}  // namespace torvic
