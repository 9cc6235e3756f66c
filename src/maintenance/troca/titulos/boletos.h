#pragma once

#include "common/titulos/transacao.h"

/// A title's slip, which is its number and its remittance lot, has a version of its own beside that of the title: no
/// correction at one end takes away what the other one issued or remitted meanwhile, and no slip takes back a
/// correction. `versaoboleto` counts how often the slip changed from one exchange to the next, and both ends keep the
/// one with the greater count, or else the greater number.
namespace torvic {

struct TTitulosQueChegam;

/// The `versaoboleto` of the rows `t` of a table, by what `fatos` has of their last exchange.
TSql VersaoDoBoleto(const TSql& fatos);

/// The slip numbers that this end has heard of for the rows `t` of a package; older installations tell of none, or only
/// of some titles. Version 1.1.0-12 counts no slips: of those that are new to it, it keeps what is in this list, and of
/// its own, what is not.
TSql BoletosConhecidos(const TSql& fatos);

/// How the bank last got the slip of the rows `t` of a package, or that it wrote it off.
TSql BoletoNoBanco(const TSql& fatos);

/// Remembers the slips that a package or a merge told of, from a table with that column. Those that have yet to go from
/// here have a day.
void AnotaBoletos(const TTransacaoDeTitulos& transacao, const TSql& titulos, const TSql& dia = "null");

/// The same of all titles, before the first of these: or a number that is deleted next would pass for one that never
/// was.
void AnotaBoletosDeAntes(const TTransacaoDeTitulos& transacao);

/// The same of the open titles whose slip changed since the last package, with the day. Their `datahoraatualizado` may
/// be from long before its period.
void AnotaBoletosNovos(const TTransacaoDeTitulos& transacao);

/// For titles that a restore brought back without what is remembered of their slips. Each has one again that it had
/// before its last one, which the other end still has: that is no change of here.
void EnvelheceBoletosRestaurados();

/// Open titles of here that go with what gave way to the other end, as the parts of a split do: whoever has their slips
/// would pay what is settled otherwise by now.
QStringList AvisosDosBoletosQueCaem(const std::vector<qint64>& titulos);

/// The title that stays, from either end by `versoes`, gets the slip that stays. Returns what a person must know.
QStringList JuntaBoletos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam);

}  // namespace torvic
