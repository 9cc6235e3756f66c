#pragma once

#include <functional>

#include "platform/sql/sql.h"

/// Each branch may have a client, a supplier or a member of staff of one name. A row that names one of them means that
/// of its own company, else the oldest.
namespace torvic {

/// By this a client or supplier of two companies is known to be one person: the CNPJ, which may have letters, or else
/// the CPF, which beside a CNPJ is only a partner's. Null without either: then nothing tells.
inline const TSql NumeroFiscal =
    "regexp_replace(upper(case when cgc regexp '[1-9]' then cgc when cpf regexp '[1-9]' then cpf end),'[^0-9A-Z]','')";

/// For an "order by" of a registry: whom a row of that company names comes first.
TSql FichasParaAEmpresa(const QString& empresa);

/// Whether a row of `cadastro` is the one whom a row of that company names. Of several who bear the name, a user may
/// see only others. `chave` is where `cadastro` keeps the names.
TSql FichaChamada(const QString& cadastro, const QString& chave, const QString& nome, const QString& empresa);

/// For a list out of which a row of `empresa` is to name somebody: leaves out the namesakes whom it cannot mean.
TSql FichasQueChama(const QString& cadastro, const QString& chave, const TSql& empresa);

/// Whether a row of `cliente` is the client whom a row of `tabela` names, for a statement that joins the two.
TSql SeuCliente(const QString& tabela);

/// Of the rows that bear `nome`, those by which the one whom a row of `empresa` names is meant: the condition on their
/// company, whose column is given. Null when nobody of another company has the name. `chave` is where `cadastro` keeps
/// the names.
std::function<TSql(const TSql& coluna)> EmpresasDoHomonimo(const QString& cadastro, const QString& chave,
                                                           const QString& nome, const QString& empresa);

}  // namespace torvic
