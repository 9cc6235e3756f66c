#pragma once

#include <optional>

#include "maintenance/myisam/banco_provisorio.h"
#include "maintenance/troca/regras.h"

/// A package is one zip archive with the MyISAM files of its tables, each named "ftp" and the table's name.
namespace torvic {

class TPessoasDoPacote;

inline const QString PrefixoDoPacote = "ftp";

/// The name of a company's package on the FTP server: "Norte.zip". Throws `TErro` for a code that is no file name.
QString NomeDoPacote(const QString& codigo);

/// Writes `zip` anew, with the tables as of one moment; those that the firm lacks are left out. It is long work, shown
/// under `aviso`. Any failure throws and leaves no package. False for one that holds no row, the log apart.
bool Empacota(const QString& zip, const TEscopo& escopo, std::vector<TEnvio> envios, const QString& aviso);

/// Where titles go that are settled for good, in the order in which a package takes them.
inline const QStringList OutrasCasasDosTitulos{"hstconta", "hstcobra", "fatotitulo"};

/// Adds rows of another table, by the columns that both have and by those of `valores`.
void Acrescenta(TBancoProvisorio& provisorio, const TSql& destino, const TSql& origem, const TSql& vao,
                QMap<QString, TSql> valores = {});

/// Copies the titles of the database `banco` that meet `vao` into the table `juntos`, with their families, out of
/// `recpag` and of those tables, and all that were renegotiated or deleted in the period `encerrados`. It must have no
/// day of which `vao` leaves out the titles, or an agreement would come without its instalments.
///
/// Those that were renegotiated or deleted say so in the first letter of `situacao`, and have a type that no list
/// shows, by which they leave the books of an installation that does not know the letter. Further columns tell of each:
///
/// - `id_pessoa`: whom it names, as far as `pessoas` knows;
/// - `custodia`: "S" for a payment that a bank credited ahead of the due date;
/// - `atividade`: the activity that it bills, and `defora` "S" that this is one of the installation that gets it back;
/// - `contadesde`: when somebody last gave it another account;
/// - `ordem`: its service order, where the number of a split has taken that one's place;
/// - `versaoboleto`: how often its slip changed, `boletos`: the numbers of all, `nobanco`: how the bank has the present
///   one;
/// - `veiopor`: by which branch's exchange this version came in;
/// - `anotacoes`: when each column was noted.
void JuntaTitulos(TBancoProvisorio& provisorio, const QString& banco, const TSql& juntos, const TSql& vao,
                  const TEscopo& encerrados, const TPessoasDoPacote* pessoas = nullptr);

/// The period for which the package was made, with no company; none when it does not say. Throws `TArquivoRecusado`.
std::optional<TEscopo> PeriodoDoPacote(const QString& zip);

/// The tables of which the package has some file, in lower case and without the prefix. Throws `TArquivoRecusado`.
QStringList TabelasDoPacote(const QString& zip);

}  // namespace torvic
