#pragma once

#include "base/erro.h"
#include "base/evento.h"
#include "platform/sql/sql.h"

/// What the logged-in user may see of the firm's books. Every query that shows or changes titles, clients, prospects or
/// suppliers takes one of these conditions. They are empty for a user without limits.
///
///     LeSql({"select * from recpag where ?", TSql{"tipo='2'"}.E(Visiveis("recpag"))});
namespace torvic {

/// The rows of `tabela` that the user may see: those of his companies and, without the right to more, only the titles
/// that he wrote last and the clients that have no other seller. `nome` is what the statement calls the table by.
TSql Visiveis(const QString& tabela, const QString& nome);
inline TSql Visiveis(const QString& tabela) {
    return Visiveis(tabela, tabela);
}

/// Those of which the user may also read more than the name.
TSql Legiveis(const QString& tabela, const QString& nome);
inline TSql Legiveis(const QString& tabela) {
    return Legiveis(tabela, tabela);
}

/// Of those limits, the one to companies, for any column that names one. A blank company is everybody's.
TSql DeEmpresaVisivel(const QString& coluna = "empresa");
/// Only those that are at work, which are the companies that windows offer.
TSql DeEmpresaAtiva(const QString& coluna = "empresa");
/// Whether the company is kept from the user, also when it is closed.
bool EmpresaOculta(const QString& empresa);

/// Whether `tabela` has a client, prospect or supplier of that trade name that the user may see,
bool FichaVisivel(const QString& tabela, const QString& fantasia);
/// the one of that name whom a row of `empresa` means,
bool FichaVisivel(const QString& tabela, const QString& fantasia, const QString& empresa);
/// or only such as are kept from him; with a company, whether that one is.
bool FichaOculta(const QString& tabela, const QString& fantasia, const QString& empresa = {});
/// Refuses a command that needs what the record says.
QString AvisoDeOculta(const QString& fantasia);

/// A command met titles that the user may not see.
class TTituloOculto : public TErro {
public:
    TTituloOculto();
};

/// Throws `TTituloOculto` when the user may not see every one of the titles in `tabela` that meet the condition.
void ExigeVisiveis(const QString& tabela, const TSql& condicao);

/// Of a company that an open window has by its name, which another workstation may have changed.
QString NomeAtualDaEmpresa(const QString& nome);

/// The user may see other companies than before, or a record on the screen has left his sight.
inline TEvento<> AlcanceMudou;

}  // namespace torvic
