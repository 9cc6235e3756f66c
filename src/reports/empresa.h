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

    // As registered; empty for an unknown company.
    QString RazaoSocial, Fantasia, Endereco, Numero, Bairro, Cep, Telefone, InscricaoEstadual;
};

/// By `empresa.descricao`. An unknown company gets the heading of the firm's settings.
TDadosEmpresa CarregaDadosEmpresa(const QString& empresa);

}  // namespace torvic
