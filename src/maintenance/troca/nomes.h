#pragma once

#include <optional>
#include <vector>

#include "common/sessao/filial.h"
#include "db/conexoes.h"

/// Accounts, cost centres and companies do not travel, but rows name them, and each end may rename its own.
namespace torvic {

/// What one installation gave another name. What was registered under a name has `Antigo` and `Novo` alike.
struct TMudancaDeNome {
    /// The titles' column that has the name.
    QString Campo;
    QString Antigo;
    QString Novo;
    TDataHora Momento;
};
/// The earliest first.
using TMudancasDeNome = std::vector<TMudancaDeNome>;

// What `renome` has in its first column, with a branch in the second one.
/// When the last package that came in was made.
inline const QString Chegou = "chegou";
/// The same of the titles alone, and of the head office's list of clients, which not every package has.
inline const QString Titulos = "titulos";
inline const QString Clientes = "clientes";
/// When the last package was made that came in at the other end.
inline const QString Entregue = "entregue";
/// Until when a branch has the purchases that the head office entered. Both ends remember it.
inline const QString Compras = "compras";

/// Those in `tabela`, which is this installation's `renome` or a copy of it. Whatever names a company does so by its
/// present name.
TMudancasDeNome MudancasDaqui(TConexao& conexao = TcDb->Rede, const QString& tabela = "renome");
/// Those of that column.
TMudancasDeNome MudancasDe(const QString& campo, TMudancasDeNome mudancas);

/// As the database compares names.
bool MesmoNome(const QString& a, const QString& b);

/// Since when something has that name, as far as an installation remembers.
TDataHora ChamadoDesde(const QString& nome, const TMudancasDeNome& mudancas);
/// What had that name at that moment, by its present one.
QString NomeAtual(QString nome, TDataHora desde, const TMudancasDeNome& mudancas);
/// Those of all that ever gave that name up, the first one first: each of two companies' namesakes may have done so.
QStringList NomesAtuais(const QString& nome, const TMudancasDeNome& mudancas);

/// What a company was called before, as far as no other one bears the name today.
QStringList NomesAnteriores(const QString& empresa);

/// As a package carries them, in an entry that older installations pass over.
inline const QString ArquivoDosNomes = "nomes.txt";
QByteArray TextoDasMudancas(const TMudancasDeNome& mudancas);
/// With the companies as they are called here. None when the package does not say. Throws `TErroZip`.
std::optional<TMudancasDeNome> MudancasDoPacote(const QString& zip);

/// Among the changes of a package, in front of a `Campo`: what the member of staff whose `id_pessoa` is `Antigo` is
/// called there. In `renome` it has those who are on no list here, and got another name since somebody else has theirs.
inline const QString DaPessoa = "pessoa ";
/// The same of a supplier who was called otherwise there before.
inline const QString DoFornecedor = DaPessoa + "fornec";
/// A member of staff whom the branch registered itself, and when. The head office has not given her an identity yet.
inline const QString RegistradaLa = DaPessoa + "registrada";
TMudancasDeNome RegistradasAqui();

/// A select of the `nome` of each member of staff here, with the `id_pessoa`.
inline const TSql NomesDosFuncionarios{
    "select nome,id_pessoa from vendedor union all select novo,antigo from renome where campo=?", DaPessoa + "cliente"};

/// The name with a number behind it, for somebody or something that is not what has that name here. The columns that
/// hold it have that width.
QString NomeComNumero(const QString& nome, int largura, const std::function<bool(const QString& livre)>& ocupado);

struct TNomeNovo {
    QString Antigo;
    QString Novo;
};
/// One may wait for another's name, which gets a new one too, and two may change theirs with each other.
void TrocaNomes(std::vector<TNomeNovo> trocas,
                const std::function<void(const QString& antigo, const QString& novo)>& propaga);

struct TTabelaQueChega {
    QString Nome;
    QString Coluna;
    /// The titles' column that has the same names.
    QString Campo;
    /// The rows that name such a thing there, if not all do.
    TSql Quais = {};
    /// The changes made here that concern these rows, if not all do.
    std::optional<TMudancasDeNome> Daqui = {};
    /// Where what both ends name alike is one thing, all that the other end remembers.
    TMudancasDeNome DeLa = {};
};

/// Gives the names that arrive in that column, of what may have been renamed at either end, the ones in use here.
/// `registrados` is a select of each `nome`, for staff with their `id_pessoa`, and `deLa` the changes that the other
/// end remembers.
///
/// A name that is registered here stays, unless `umSo` says that these rows mean one thing by it and that `deLa` is
/// complete, with all that was registered. Then a new thing there under a former name is told from the one that had it,
/// and the result names those of here that are something else there, each with what it is called there.
std::vector<std::pair<QString, QString>> TrazNomes(const TTabelaQueChega& tabela, const TSql& registrados,
                                                   const TMudancasDeNome& deLa, bool umSo = false);

/// The titles of `tabela` that are here, too, keep the name that they have here where it may be what the other end
/// calls otherwise: either may have given something a new name, and its former one to something else. Not those that it
/// has filed anew since: `quais` tells of its titles `o` and those of here, `t`.
void MantemNomesDosTitulos(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa,
                           const TSql& quais);

/// The same of a column that names sellers, operators, cost centres, referrers, activities or sectors, if their table
/// is here.
void TrazNomesDaColuna(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa);

}  // namespace torvic
