#pragma once

#include <QImage>
#include <QString>

namespace torvic {

/// What a printed document says about one company of the group.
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
    QString RazaoSocial, Fantasia, Endereco, Numero, Bairro, Cep, Telefone, InscricaoEstadual;
};

/// By `empresa.descricao`. An unknown company gets the heading of the firm's settings.
TDadosEmpresa CarregaDadosEmpresa(const QString& empresa);

/// Who gives or gets a receipt: the firm's only company as the settings name it, each of several as it is registered.
TDadosEmpresa EmitenteDeRecibos(const QString& empresa);

}  // namespace torvic
