#pragma once

#include "common/tabelas/homonimos.h"
#include "maintenance/troca/banco_captura.h"

/// A client, or supplier, is the same one at both ends by `id_pessoa`, whatever either calls him. The lists bring it,
/// and so does each row of a package that names one.
namespace torvic {

/// Gives one to those who have none yet: a negative one to all from before there were any, whom another installation
/// may know by another.
void IdentificaPessoas();

/// The tables with a `cliente` whose rows bring it, in a column that is the package's alone. Each is sent with a
/// condition (`TEnvio::Vao`), be it "true".
inline const QStringList NomeiamPessoas{"recpag", "venda", "os", "caixa"};

/// The lists of those whom such a row may name, each with its column of names.
inline constexpr std::pair<const char*, const char*> ListasDosNomes[] = {{"cliente", "fantasia"},
                                                                         {"fornec", "fantasia"},
                                                                         {"vendedor", "nome"},
                                                                         {"revenda", "fantasia"},
                                                                         {"indica", "indicacao"}};
/// A select of each `nome` on those of here, but for the lists in `menos`.
TSql NomesDasPartes(const QStringList& menos = {});

/// The condition of the titles that a supplier is paid for, also of those not to be paid.
TSql DeFornecedores();

/// Whom the rows of a package name.
class TPessoasDoPacote {
public:
    explicit TPessoasDoPacote(TBancoProvisorio& provisorio);
    /// The same for another installation's rows. `tabela` gives each of its lists; none for one that did not come
    /// along.
    TPessoasDoPacote(TBancoProvisorio& provisorio, const std::function<TSql(const QString& nome)>& tabela);
    /// An expression over one of their rows. Of namesakes it takes a client. A row that is `paga` names none: the
    /// supplier of his name may be registered at the other end alone. One that is `deFornecedor` is that one's, also
    /// where somebody else who is paid has his name, and any other such row is not.
    TSql Identidade(const TSql& paga = "false", const TSql& deFornecedor = "false") const;

    /// Has the `nome` of each, the one that he may have at the other end (`aqui`), and the company, the identity
    /// (`pessoa`) and the `recno` of his record (`dona`, `ficha`).
    const TSql Tabela;
};

/// Has all that arrived name people as they are called here. Whoever got his present name there later than the one of
/// here takes it here too, with all that is filed under him, and likewise his company. Nobody takes the name of
/// another: gives what somebody has to look into. `filial` is the branch, at whichever end.
QStringList ReconhecePessoas(const TBancoDeCaptura& captura, const QString& filial, bool naFilial);

/// Whoever is known here has the name and the company that he has here by now. A merge calls it under its locks:
/// somebody may have corrected either since `ReconhecePessoas`.
void SegueNomesDaqui(const TBancoDeCaptura& captura);

/// The `NumeroFiscal` of a supplier, of whom each end may know another branch. These begin alike.
inline const TSql FiscalDoFornecedor{"left(?,if(length(?)=14,8,11))", NumeroFiscal, NumeroFiscal};
/// Whether that table has both columns at either end.
bool TemFiscal(const TBancoDeCaptura& captura, const QString& tabela);

/// Those of one table, "cliente" or "fornec", whom the other does not have. All where one knows no identities.
TSql SemParEm(const TBancoDeCaptura& captura, const QString& tabela, const TSql& outra);

/// Those of a branch's list of clients whom the head office takes though they are another company's, if it does not
/// have them: whoever has titles in the package, and whom the branch gave away and nobody deleted here.
TSql TrazidosDeOutras(const TBancoDeCaptura& captura);

/// A client, or supplier, of this installation.
struct TFichaDaqui {
    qint64 Recno;
    qint64 Id = 0;
    QString Nome;
    TValor Empresa;
};
/// Gives him the name that another installation did, at that moment, and takes along what is filed under the former
/// one.
void RenomeiaCliente(const TFichaDaqui& cliente, const QString& novo, TDataHora momento = {});
void RenomeiaFornecedor(const TFichaDaqui& fornecedor, const QString& novo, TDataHora momento = {});

}  // namespace torvic
