#pragma once

#include <QImage>
#include <QString>

#include "platform/report/dados.h"

namespace torvic {

/// What a printed document says about the company whose rows it prints.
struct TDadosEmpresa {
    // The heading.
    QString Nome, Linha2, Linha3, Cnpj;
    /// The company's own logo, else the firm's; null when there is neither.
    QImage Logo;

    /// Where it signs its receipts, letters and contracts.
    QString Cidade;

    /// The address that receipts, letters, statements and agreements show. It has the city too, which the heading's
    /// lines lack when they are made of the registered address.
    QString Remetente;

    // As registered; empty for an unknown company.
    QString RazaoSocial, Fantasia, Endereco, Numero, Complemento, Bairro, Cep, Telefone, InscricaoEstadual;

    /// The heading as templates read it: one row with `logomarca`, `empresanomecompleto`, `vendamensagem` and
    /// `vendadados`.
    std::shared_ptr<TDados> ParaModelo() const;
};

/// For any paper on rows of that company (`empresa.descricao`). Each of several companies goes by what is registered
/// for it, whichever is in use. Rows of no company, of an unknown one or of several are the firm's, which the settings
/// name.
TDadosEmpresa TimbreDaEmpresa(const QString& empresa);
/// With none, for a listing of rows that may be of any.
TDadosEmpresa TimbreDasEmpresas(const QStringList& empresas);

/// The same for a paper that claims a debt: a letter, a statement or an agreement. It differs only in a firm of one
/// company, which goes by its legal name there, and by the name in the settings anywhere else.
TDadosEmpresa CarregaDadosEmpresa(const QString& empresa);

}  // namespace torvic
