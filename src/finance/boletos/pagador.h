#pragma once

#include <QHash>
#include <QStringList>
#include <memory>

#include "boleto/titulo.h"

namespace torvic {

struct TFatoDeTitulo;

/// A client as slips name them.
struct TPagador {
    QString Fantasia;
    /// With the billing address, where there is one.
    boleto::TSacado Sacado;
    /// Name, document and address in three lines.
    QString Descricao;
    /// What the bank would miss to register a slip; empty when nothing is lacking.
    QStringList Faltas;
    /// The user may not see more than the name.
    bool Oculto = false;
};

/// Why no slip can be made out to a name that `TPagadores` did not find.
QString AvisoDeAusente(const QString& fantasia);

/// Those who lack something that a remittance needs, each with what it is, on a line of its own. Empty without any.
QString CadastrosIncompletos(const std::vector<TPagador>& pagadores);

/// The digits of the CPF or CNPJ for which a slip was remitted. Older facts have none.
QString PagadorRemetido(const TFatoDeTitulo& remessa);
/// The same as people write it.
QString CpfOuCnpjFormatado(const QString& digitos);

/// Clients that the user may see, read many at a time. Branches may each have a client of one name: `empresa`, a
/// title's, tells which is meant.
class TPagadores {
public:
    explicit TPagadores(QStringList fantasias);
    /// Null for a name that is no client's.
    const TPagador* Procura(const QString& fantasia, const QString& empresa = {}) const;
    /// Throws TErro for a name that is no client's, and for one whose document has letters and is no CNPJ.
    const TPagador& De(const QString& fantasia, const QString& empresa = {}) const;

private:
    /// Whom the name means, though the user may not see them: nobody else must get their slip.
    const TPagador* Chamado(const QString& fantasia, const QString& empresa) const;

    QHash<QString, std::shared_ptr<const TPagador>> porNome_;
    /// By company and name.
    QHash<std::pair<QString, QString>, std::shared_ptr<const TPagador>> daEmpresa_;
};

}  // namespace torvic
