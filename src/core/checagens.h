#pragma once

#include <QString>
#include <QStringList>

class QWidget;

/// Checks of typed text, made before a record is saved.
namespace torvic {

/// True, after a message that names the last one, when the text holds any of `proibidos`.
bool ChecaProibidos(const QString& texto, const QString& proibidos);

/// True, after a message, when the text holds a quote of any kind or a slash. For the other editions.
bool ChecaCaracteresEspeciais(const QString& texto);

/// Refuse a text that is no amount ("1234,56", with no thousands) or no integer, naming it by `rotulo`: message, focus
/// on `controle`, abort.
void ValidaValor(const QString& texto, const QString& rotulo, QWidget* controle = nullptr);
void ValidaInteiro(const QString& texto, const QString& rotulo, QWidget* controle = nullptr);

/// Compares as names are stored: in upper case, trimmed and without quotes.
bool ExisteNaLista(const QStringList& lista, const QString& texto);

/// The first item that holds `trecho` in any case; -1 when none does. For the other editions.
int ProcuraNaLista(const QStringList& lista, const QString& trecho);

}  // namespace torvic
