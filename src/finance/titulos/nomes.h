#pragma once

#include <QHash>

#include "finance/titulos/titulo.h"

/// A title names its company, party, account, payment form, centre and chart account. Another workstation may rename or
/// delete any of them while a window holds the name, though never during a `TTransacaoDeTitulos`.
namespace torvic {

using TNomeDoTitulo = QString TTitulo::*;

/// Throws unless the name is blank or in its registry. The party may be in that of any kind of person.
void ExigeNomeCadastrado(const TTransacaoDeTitulos& transacao, TNomeDoTitulo qual, const QString& nome);

/// For titles that a window makes out of others: throws when one has an account, payment form, centre or chart account
/// that it did not take from them, and that is not registered.
void ExigeNomesEscolhidos(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> novos,
                          std::span<const TTitulo> origens);

/// The condition on `ccustos` for a title of that result centre: a centre with chart accounts of its own takes no
/// others.
TSql PlanosDoCentro(const QString& centro);

/// For a window whose rules let some unregistered names pass: only one that has left its registry is refused.
class TNomesVistos {
public:
    /// Keeps those of the title's names that are registered now and differ from `anterior`'s.
    void Anota(const TTitulo& titulo, const TTitulo& anterior = {});
    /// Throws when a title bears one of them that no longer is.
    void Exige(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> titulos) const;

private:
    std::vector<std::pair<TNomeDoTitulo, QString>> nomes_;
};

/// Their company, or none for titles of several: a paper on those is the firm's, and not one company's alone.
QString EmpresaDosTitulos(std::span<const TTitulo> titulos);

/// Tells apart the parties of titles of one family: branches may each have somebody of one name. Those with the same
/// CPF or CNPJ are one person.
class TPartesDosTitulos {
public:
    explicit TPartesDosTitulos(std::span<const TTitulo> titulos);
    /// The same for the titles of one person: "ACME" or, where others bear it too, "ACME, de FILIAL".
    QString Nome(const TTitulo& titulo) const;
    bool SaoUmaSo() const { return umaSo_; }

private:
    /// The companies of those who bear a name.
    QHash<QString, QStringList> empresas_;
    bool umaSo_;
};

}  // namespace torvic
