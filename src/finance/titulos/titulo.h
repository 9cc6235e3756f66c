#pragma once

#include <algorithm>
#include <span>

#include "common/titulos/tipo.h"
#include "common/titulos/transacao.h"
#include "common/titulos/vinculo.h"
#include "platform/sql/resultado.h"

/// Titles, the rows of `recpag`, and the writes that every command shares. All run on the network connection, throw
/// when they fail, and join the caller's transaction if there is one.
namespace torvic {

class TRegistro;

struct TTitulo {
    qint64 Recno = 0;
    /// Unique across `recpag` and `hstconta`.
    qint64 Id = 0;
    /// `id_titulo`: the same for life, in every table and installation. An insert gives a new one.
    qint64 Identidade = 0;
    TTipoTitulo Tipo = TTipoTitulo::Nenhum;
    /// `Tipo` as it was read, which may be a letter: what a change of state must expect.
    QString CodigoLido;
    QString Empresa;
    /// The other party: a client, supplier or member of staff, by name.
    QString Cliente;
    QString Documento;
    TData DataDocumento;
    TData DataVencimento;
    TMoeda ValorPrevisto;
    TData DataPagamento;
    TMoeda ValorReal;
    bool Conciliado = false;
    QString CustoPrincipal;
    QString CustoSecundario;
    QString FormaPagamento;
    QString ClienteConta;
    /// Of the cheque, card or slip.
    QString NumeroDocumento;
    QString TipoLancamento = Lancamento::Normal;
    /// Links the titles of a group: "RTA-...", "RT-...", "DT-...", "DT-...{M}" or "DOC...".
    QString DocumentoAuxiliar;
    /// The title that this row stands for, or was posted with. A copy does not belong there, so an insert takes
    /// `NovoVinculo`.
    TVinculo Vinculo;
    QString Nf;
    QString Historico;
    /// For an insert, empty means the logged-in user.
    QString Operador;
    /// Its difference was posted or declined: "D" in `numeroprotocolo`. An insert leaves it out.
    bool DiferencaTratada = false;
    /// When it was last written. An insert leaves it out.
    TDataHora Atualizado;
    /// What the client pays when a card's fee was taken off the expected value; otherwise 0.
    TMoeda ValorComTaxa;
    /// For an insert only, and never read back: the value before a card's fee (0 when it is the expected one), the
    /// workstation, and the title to which the new one belongs.
    TMoeda ValorOriginal;
    QString Maquina;
    TVinculo NovoVinculo;

    /// The row must have every column of `recpag`.
    static TTitulo De(const TLinha& linha);
    static TTitulo De(const TRegistro& registro);

    bool Pago() const { return !DataPagamento.Vazia() || ValorReal > 0; }
    /// It is an open receivable.
    bool AReceber() const { return Tipo == TTipoTitulo::Receber && !Pago(); }
    /// The paid value, or the expected one while there is none.
    TMoeda ValorEfetivo() const { return ValorReal > 0 ? ValorReal : ValorPrevisto; }
    /// What the client owes while it is open: when a card did not pay, also what its operator would have kept.
    TMoeda ValorDevido() const { return ValorComTaxa > 0 ? std::max(ValorComTaxa, ValorPrevisto) : ValorPrevisto; }
    bool EhDistribuidor() const;
    bool EhDistribuido() const;
    /// A split settled it, and put others in its place.
    bool EhOrigemDeDivisao() const { return EhDistribuido() && NoGrupo("DT"); }
    bool NoGrupo(const char* prefixo) const { return DocumentoAuxiliar.startsWith(QLatin1StringView(prefixo)); }
    /// One of a paid and a received title that stand for one transfer.
    bool EhPar() const { return NoGrupo("DOC"); }
    /// In a pair, a split or an apportionment by hand, whose link nothing else may take over.
    bool EmGrupoManual() const { return EhPar() || NoGrupo("DT") || NoGrupo("RT-"); }
    /// It stands for the title that it names, and its values are that title's.
    bool Representa() const { return Vinculo.Como == TParentesco::Rateio || Vinculo.Como == TParentesco::Diferenca; }
    /// The same in all that rules and rights depend on: type, values, payment, reconciliation, difference and group.
    bool MesmaSituacao(const TTitulo& outro) const;
};

/// The condition of a title with neither payment date nor paid value.
inline const TSql SemPagamento = "not (coalesce(recpag.datapagamento,0)>0 or coalesce(recpag.valorreal,0)>0)";

std::vector<qint64> IdentidadesDe(std::span<const TTitulo> titulos);
std::vector<qint64> RecnosDe(std::span<const TTitulo> titulos);

/// Those that exist, by `recno`.
std::vector<TTitulo> LeTitulos(const std::vector<qint64>& recnos);
std::vector<TTitulo> LeTitulos(const TSelecao& selecao);

/// Thrown when a title is no longer what the user saw. The windows that show titles then read them again.
class TTituloMudou : public TErro {
public:
    /// Without a word on what happened, the user is advised to repeat the command.
    explicit TTituloMudou(const TTitulo& visto, const QString& oQueHouve = {});
};

/// Whether the title is still of the party that it was seen with, who may have another name by now.
bool DaMesmaParte(const TTitulo& visto, const TTitulo& atual);
/// The same of its company,
bool NaMesmaEmpresa(const TTitulo& visto, const TTitulo& atual);
/// and of its account. That of another company may have the same name.
bool NaMesmaConta(const TTitulo& visto, const TTitulo& atual);

/// Locks the rows until the caller's transaction ends and returns them as they are now, in the order given.
/// Throws TTituloMudou when one is gone, is somebody else's or is no longer in the situation seen, and TErro when the
/// user may not see it.
std::vector<TTitulo> TravaTitulos(std::span<const TTitulo> vistos);
TTitulo TravaTitulo(const TTitulo& visto);

/// The same for whoever settles those on show, gives them up or deletes them: also throws TTituloMudou when a document,
/// a due date or an account is now another. That one may have been renamed.
std::vector<TTitulo> TravaComoMostrados(std::span<const TTitulo> vistos);
TTitulo TravaComoMostrado(const TTitulo& visto);

/// The same for whoever makes something out of titles as they were seen: also throws TTituloMudou when a name, the
/// document, its number or the due date of one of them now reads otherwise.
std::vector<TTitulo> TravaComoVistos(std::span<const TTitulo> vistos);

/// Inserts the titles, all or none, and gives them their `Id`, `Identidade` and `Recno`. Each is stamped with the user
/// and the time, and keeps its expected value and due date as the original ones. A copy of a stored title still has the
/// `Identidade` of that one, by which it is known for what it was made from.
void InsereTitulos(std::span<TTitulo> titulos);
/// Returns the `recno`.
qint64 InsereTitulo(TTitulo titulo);

/// "operador=...,datahoraatualizado=...", for the end of a SET list.
TSql CarimboDoTitulo();

/// Applies a SET list to a title that the caller has locked, and stamps it.
void AlteraTitulo(const TTitulo& travado, const TSql& atribuicoes);

/// Settles a title, provided that it is still unpaid and of the type that was read. False when it no longer is.
/// `extras` are further assignments, such as "conciliado='SIM'".
bool BaixaTitulo(const TTitulo& titulo, TData pagamento, TMoeda valor, const TSql& extras = {});

/// Gives every title of the table the type that its payment calls for, turns the letters into digits, and identifies
/// what an older workstation wrote.
void Translacao();

/// The title as the log tells it, one fact a line.
QString ResumoDoTitulo(const TTitulo& titulo);
/// The title as a releaser sees it, from its party on.
QString DescricaoDoTitulo(const TTitulo& titulo);
/// Says which one a list has chosen, for a question.
QString QualEscolhido(const TTitulo& titulo);
/// What was paid, when, and who entered it.
QString DescricaoDoPagamento(const TTitulo& titulo);

}  // namespace torvic
