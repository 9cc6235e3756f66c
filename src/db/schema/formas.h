#pragma once

#include "db/conexoes.h"

/// Each company may have a payment form of one name.
namespace torvic {

/// For an "order by" of the forms of one name, the one first by which a title of the company is paid.
TSql FormasParaAEmpresa(const TSql& empresa);

/// What the firm calls by now a form that a new one has, such as "DINHEIRO".
QString NomeAtualDaForma(const QString& original);

/// The condition that titles or clients have the form of that name.
TSql FormaEmUso(const TSql& nome);

/// What `renome` has in its first column where `antigo` is an identity of the form that is called `novo` here. Each
/// installation gives its forms one, and an exchange brings those that the other one gave them.
inline const QString IdentidadeDaForma = "identidadeforma";
/// Gives one to those that have none.
void IdentificaFormas(TConexao& conexao = TcDb->Rede);
/// To be called when a form gets a new name, before titles and clients do, or when there is a new form, with that name
/// twice. `ficaOutra` is whether another company's goes on bearing the old name: to other installations the two may be
/// one form.
void RenomeiaIdentidades(const QString& antigo, const QString& novo, bool ficaOutra, TConexao& conexao);

/// Whether a card's operator pays by this form, even one that charges nothing now.
bool EhDeCartao(const QString& forma, const QString& empresa);

/// The condition of a title of `tabela` whose form of payment is no slip. Numbers of cheques and cards are typed in the
/// same column as a slip's, so that its number alone says nothing. Slips may have gone out before the form was changed.
TSql PagoSemBoleto(const QString& tabela);
/// Whether it holds of a title with this form, which need not be stored yet, or the client transfers the money or gives
/// goods for it. A form for that usually allows slips too.
bool DispensaBoleto(const QString& forma, const QString& empresa);

}  // namespace torvic
