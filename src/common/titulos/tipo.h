#pragma once

#include <QStringList>

namespace torvic {

/// The values are the digits stored in `recpag.tipo`.
enum class TTipoTitulo { Nenhum, Pagar, Receber, Pago, Recebido, ComissaoPagar, ComissaoPaga, NaoPagar, Perdido };

enum class TFamiliaTitulo { Nenhuma, Pagar, Receber, Comissao };

/// "1" to "8". The column is text and also holds letters, so a statement must compare it with text.
QString CodigoDoTipo(TTipoTitulo tipo);
/// The digit, and the letter whose titles are listed with it.
QStringList CodigosDoTipo(TTipoTitulo tipo);
/// A letter gives the type with which it is listed.
TTipoTitulo TipoDoCodigo(const QString& codigo);

/// A lost title is a receivable; one that is not to be paid has no family.
TFamiliaTitulo FamiliaDoTipo(TTipoTitulo tipo);
/// The codes of all its types.
QStringList CodigosDaFamilia(TFamiliaTitulo familia);
/// What a title of that type is once paid. A type without a family stays.
TTipoTitulo TipoQuitado(TTipoTitulo tipo);
/// What it is while unpaid. The lost and those not to be paid stay.
TTipoTitulo TipoAberto(TTipoTitulo tipo);
/// Paid, received or a commission paid.
inline bool EhQuitado(TTipoTitulo tipo) {
    return tipo != TipoAberto(tipo);
}

/// Whether the firm made a field compulsory for that type: `interruptorP` rules payables and paid titles,
/// `interruptorR` receivables and received ones.
bool CampoObrigatorio(TTipoTitulo tipo, const char* interruptorP, const char* interruptorR);

/// The values of `recpag.tipolancamento`.
namespace Lancamento {
inline const QString Normal = "NORMAL";
/// A title that was split: its rows carry the detail.
inline const QString Distribuidor = "DISTRIBUIDOR";
/// A row made by a split.
inline const QString Distribuido = "DISTRIBUIDO";
/// As lists offer them.
inline const QStringList Todos{Normal, Distribuido, Distribuidor};
}  // namespace Lancamento

}  // namespace torvic
