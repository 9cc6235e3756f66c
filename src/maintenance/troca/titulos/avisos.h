#pragma once

#include "maintenance/troca/titulos/chegada.h"

/// What a person must know or check after a merge of titles, by `versoes`.
namespace torvic {

/// Titles that a branch posted for other companies, and that stay out.
QStringList AvisosDosQueNaoEntram(const TTitulosQueChegam& chegam);

/// What somebody did at one end and the version that stays does not have. It is read before that one replaces the
/// other.
QStringList AvisosDosQueCedem(const TTitulosQueChegam& chegam);

/// What each end posted for itself, so that all is here twice once the titles are stored.
QStringList AvisosDosRepetidos(const TTitulosQueChegam& chegam);

/// For each `id_titulo` of a select, as `tabela` has the title: that it "foi pago em ... com ...", or is open again,
/// "e" `fim`.
QStringList AvisosDosTitulos(const TTitulosQueChegam& chegam, const QString& tabela, const TSql& quais,
                             const QString& fim);
/// Such a `fim`.
inline const QString RenegociadoLa = "na outra instalação foi renegociado. Ficaram ele e o parcelamento: confira.";
/// For a part of a split: an agreement that takes parts deletes them.
inline const QString SubstituidoLa =
    "na outra instalação foi excluído ou renegociado. Ele ficou: confira o que foi lançado no lugar dele.";

}  // namespace torvic
