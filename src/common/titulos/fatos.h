#pragma once

#include <QMultiHash>
#include <optional>
#include <span>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"
#include "common/titulos/transacao.h"

/// What became of the firm's slips and of deleted titles, in `fatotitulo`. No edit of a title changes it: not of its
/// number, nor of its account.
namespace torvic {

/// The values are the letters stored in `fatotitulo.fato`. Many statements write them out: look for fato='E' too.
enum class TFato : char {
    /// The title was given this slip number on `Data`, or came with it if there is none.
    Emissao = 'E',
    /// The bank reported this payment, and the title has it. `Documento` is the payment date that this gave the title,
    /// perhaps that of the credit. Older facts have none.
    Pagamento = 'P',
    /// As above, and then the bank took it back.
    Devolvido = 'V',
    /// As `Pagamento`, but somebody took it back by hand, and the title has another one of its slip since.
    Desfeito = 'H',
    /// The entry by which the bank took it back.
    Estorno = 'R',
    /// The slip went to the bank in a remittance, with this value. `Data` is its due date there, and `Documento` the
    /// bank's number, the payer's CPF or CNPJ and the free field of the barcode. Older facts lack the last of these,
    /// the first ones the last two.
    Remessa = 'G',
    /// The bank wrote the slip off on `Data`, without a payment: nobody can pay it any more.
    BaixaDoBanco = 'K',
    /// The bank refused the remittance of the slip, as an entry of `Data` says, and does not have it.
    Recusa = 'Q',
    /// The title is a fee or interest, posted from the slip's payment of that day and amount. One from before such
    /// facts were kept has no day, and its own amount.
    Lancamento = 'L',
    /// The title was deleted. `Numero` is the `situacao` that it has had since, and `Documento` its company. `Valor` is
    /// 1 for a receivable, of which money to give back may be left.
    Exclusao = 'X',
    /// A split or an apportionment made the title, or took it in, with this payment. `Numero` is the link that it had.
    Distribuicao = 'D',
    /// A bank credited this amount ahead of the due date: the client still pays all of the title. `Conta` and
    /// `Documento` are the `recno` of the account and of the payment form that the title had before, or 0, and `Numero`
    /// is that form's name: the exchange replaces its row. Older facts, and those from another installation, have no
    /// `Documento`.
    Custodia = 'C',
    /// The title bills the document `Numero`, such as an activity, whatever its own document is corrected to.
    Cobranca = 'B',
    /// The title came from another installation with the document `Numero`, an activity's number there, by the exchange
    /// of the branch `Documento`; or it was made from one that did. Older facts have no `Documento`.
    DeFora = 'O',
    /// The title was invoiced with the service order `Numero`, which its own link does not tell: it is of a group, or
    /// an agreement has replaced it.
    OrdemDeServico = 'F',
    /// An agreement took the title out of a split. `Numero` is the `id_titulo` of one that was split; or, in a fact of
    /// that one, of the title that it remained of.
    Dividido = 'M',
    /// An agreement made the title, with the document `Numero`. Older ones are known by their row of `bordero` only,
    /// which does not travel.
    Parcela = 'J',
    /// An installation that knows no identities has the title as `Numero`, its company and its `id_recpag`, and paid
    /// with `Valor` on `Data` when it last sent it. `Conta` is a digest of the texts that it had.
    SemIdentidade = 'N',
    /// The title went with this payment to installations of which one knows no identities, and has not gone open since.
    Enviado = 'S',
    /// The title had this slip number at an exchange with another installation, and the remittance lot `Documento`.
    /// `Conta` says how many slips it had had there by then; 0 in facts of which nothing else is known. `Data` is the
    /// day since which packages tell of one from here.
    BoletoNaTroca = 'T',
    /// The title came in from the other end of the exchange of the branch `Documento`, open or paid, as written at
    /// `Numero`. Noted while that end has no later package from here.
    Recebido = 'I',
    /// Somebody wrote the column `Documento` of the title, which is one of its notes, at `Numero`.
    Anotacao = 'A',
};

/// As a statement compares `fatotitulo.fato`.
inline QString LetraDe(TFato fato) {
    return QString(QLatin1Char(static_cast<char>(fato)));
}

struct TFatoDeTitulo {
    /// `recpag.id_titulo`
    qint64 Titulo = 0;
    TFato Fato = TFato::Emissao;
    /// `conta.recno`, which no new name changes.
    qint64 Conta = 0;
    /// Of the slip, without leading zeros.
    QString Numero;
    TData Data;
    TMoeda Valor;
    /// Of the title when it was given the slip's number, as the slip and the bank have it; empty in older facts. Other
    /// kinds of fact say above what they keep here.
    QString Documento = {};
};

void AnotaFatos(const TTransacao& transacao, std::span<const TFatoDeTitulo> fatos);

/// For whoever is about to delete titles for good, by their `id_titulo`: their slips may still be paid, and another
/// installation may still hold them.
void AnotaExclusao(const TTransacaoDeTitulos& transacao, std::span<const qint64> titulos);

/// For an update of `recpag`: what the title had in "numero" or "valor" when it was last split or apportioned. Null
/// when another workstation or installation did that.
TSql AntesDaDistribuicao(const char* coluna);

/// The fact by which what the title had on that day was credited by a bank ahead of its due date. Nothing is missing
/// from such a payment, though it is below the title's value.
std::optional<TFatoDeTitulo> CustodiaDe(qint64 titulo, TData pagamento, TMoeda valor);
bool EmCustodia(qint64 titulo, TData pagamento, TMoeda valor);

/// Whether a split made the title with that payment. No time stamp tells it: a new name of its client changes them all.
bool PagoNaDistribuicao(qint64 titulo, TData pagamento, TMoeda valor);

/// The condition on the titles of a sale or an activity: those posted for it, and those whose document begins with its
/// number, unless they came from another installation, which has other activities of these numbers.
TSql DoDocumento(const QString& numero);

/// For a title that is made from another one: it bills no activity of here either if that one came with its document
/// from another installation.
void HerdaDeFora(const TTransacao& transacao, qint64 titulo, const QString& documento, qint64 anterior);

/// The last title of that company that billed the activity of the document, here or elsewhere, and was deleted. Whoever
/// takes a payment back may have to post the title anew. 0 if there is none.
qint64 ExcluidoDaAtividade(const QString& documento, const QString& empresa);

/// The titles that billed the same document and were deleted before this one did.
std::vector<qint64> CobradosAntes(qint64 titulo);

/// The titles whose split made this one, if an agreement took it out of the split.
std::vector<qint64> DivididosAntes(qint64 titulo);

/// The slip numbers that the titles were given, by `id_titulo`.
QMultiHash<qint64, QString> BoletosEmitidos(const std::vector<qint64>& titulos);

struct TBoletoComConta {
    QString Numero;
    /// As people need it to have the slip written off: "101", or "101 da conta BANCO".
    QString Texto;
};

/// Those of them, and of the ones that another installation remitted, that the bank has not written off. One that
/// another account than `conta` issued names it, since this one may have given its number to somebody else. The first
/// value of a title is the last slip that it got here, if any.
QMultiHash<qint64, TBoletoComConta> BoletosComConta(const std::vector<qint64>& titulos, const QString& conta);

/// Those of these kinds that the slips had in these accounts, oldest first.
std::vector<TFatoDeTitulo> FatosDosBoletos(const QStringList& numeros, const std::vector<qint64>& contas,
                                           std::initializer_list<TFato> quais);
/// Those that it had as a slip of that title, whatever the account.
std::vector<TFatoDeTitulo> FatosDoBoleto(const QString& numero, qint64 titulo, std::initializer_list<TFato> quais);

}  // namespace torvic
