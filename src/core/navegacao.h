#pragma once

#include <QString>
#include <QStringList>

#include <concepts>
#include <functional>
#include <type_traits>
#include <vector>

#include "base/data.h"

class QWidget;

namespace torvic {

class TConexao;
enum class TDocumentoDeTitulos;
enum class TTipoTitulo;

struct TAberturaTabela {
    /// "formapag", "CentroResultados", "cliente"; any case. Most editors are waited for; a few, `conta` among them,
    /// never are.
    QString Tabela;
    /// The right that opening it takes; none when empty.
    QString Direito;
    /// The name that a registry shows, or offers to add, and on whose row a reference table begins.
    QString Posicao;
    /// Whose row that is, where companies may each have one of that name.
    QString Empresa;
    /// Gets the focus afterwards. When the right is refused and this is set, the event is abandoned.
    QWidget* Controle = nullptr;
    /// Follows the caption of the tax table.
    QString Extra;
};

/// The transport document that owns the rows of a sub-table.
struct TVinculoTransporte {
    QString Id;
    /// "MDFe" or "CTe".
    QString Tipo;
    /// "C" for the places of loading.
    QString Carga;
    QString Destino;
};

struct TAberturaEntrada {
    /// An entry of the table catalogue: "EditarTabOco".
    QString Metodo;
    /// Waits until the editor is closed, unless the entry has a mode of its own.
    bool Modal = false;
    /// The subject of `EditarAssunto`, the variant of a kit or register, or the end of a caption.
    QString Argumento;
    /// Shows only the row with this `recno`.
    qint64 Registro = 0;
    TVinculoTransporte Vinculo;
    /// Begins on the row of that name, which `Empresa` may tell from another company's.
    QString Posicao;
    QString Empresa;
};

/// Companies may each have a client of one name.
struct TClienteEscolhido {
    QString Fantasia;
    QString Empresa{};
};

/// The titles behind a figure of a result centre. Commissions count as expenses, and are shown first where they are
/// all.
enum class TPerfilContas {
    Nenhum,
    APagar,
    Pagas,
    Despesas,
    AReceber,
    Recebidas,
    Receitas,
    ComissoesAPagar,
    ComissoesPagas
};

struct TAberturaDocumento {
    /// "Financeiro", "Movimento", "Orçamento", "Ordem de Serviço" or a union record ("sindicatoprocesso").
    QString Tipo;
    /// A `recno`. For "Financeiro" with a `Perfil` it is a result centre; empty and with no period, all centres.
    QString Documento;
    QWidget* FormChamador = nullptr;
    /// With a result centre: which titles, and the period.
    TPerfilContas Perfil = TPerfilContas::Nenhum;
    TData DataInicial;
    TData DataFinal;
    /// With none, all that the user may see.
    QStringList Empresas;
};

/// What `AbrirDocumentoVinculado` asks of the accounts form.
struct TAberturaContas {
    /// The one title to show, with the type list locked; 0 for a list of titles.
    qint64 Registro = 0;
    QString CentroResultado;
    /// The types to offer, in order. The form keeps those that the user may see, and does not open
    /// when none is left.
    std::vector<TTipoTitulo> Tipos;
    TTipoTitulo TipoSelecionado{};
    /// The period limits the payment date rather than the due date.
    bool PeriodoRealizado = false;
    TData DataInicial;
    TData DataFinal;
    /// Those to tick in the filter; with none, all.
    QStringList Empresas;
    QWidget* FormChamador = nullptr;
};

/// A report ready to be sent. The first four are paths of files.
struct TEmailRelatorio {
    /// The HTML message, whose pictures are `Imagens`, sent inline as IMAGE1, IMAGE2 and so on.
    QString Mensagem;
    /// The same as the composer displays it.
    QString Exibicao;
    QStringList Imagens;
    QString Pdf;
    /// Offered as the address and as the associated name.
    QString Destinatario;
    QString Associado;
};

struct TEmailDireto {
    /// Plain text.
    QString Mensagem;
    /// The client, prospect or supplier whose addresses are suggested.
    QString Cliente;
    /// One more suggested address.
    QString Destinatario;
    /// When given, the user cannot change it.
    QString Assunto;
};

/// The name that a registry shows or offers to add, and the company of a new row.
struct TAberturaCadastro {
    TAberturaCadastro(QString nome = {}, QString empresa = {}) : Nome(std::move(nome)), Empresa(std::move(empresa)) {}
    QString Nome;
    QString Empresa;
    /// Waits even without a name.
    bool Modal = false;
};

/// The state of the follow-ups that the organizer lists.
enum class TSituacaoAndamento { Qualquer, NaoVisto, PendenteConclusao, NaoCiente, Concluido, NaoConcluido };

/// The filter with which the organizer opens; its other fields are cleared.
struct TAberturaOrganizador {
    /// An activity's number. When one activity matches, it is opened.
    QString Numero;
    QString Cliente;
    /// The person who follows the activities.
    QString Acompanhamento;
    /// Without `Acompanhamento`, `NaoConcluido` speaks of the activity itself.
    TSituacaoAndamento Situacao = TSituacaoAndamento::Qualquer;
    bool Concluidas = false;
    /// The key of the record that the activities are about: "Prc=7[7]".
    QString Documento;
};

/// The receivable of an activity, in dated instalments only and without a down payment.
struct TPagamentoDeAtividade {
    /// "atendcli" or "concluid". Its row of that `Numero` is the document, which has `total` and `descontototal`.
    QString Tabela;
    QString Numero;
    QString Empresa;
    QString Cliente;
    QString Vendedor;
    /// The account, which the user may not change.
    QString Conta;
};

enum class TModoBackup {
    Manual,
    Restauracao,
    /// These two start by themselves.
    NaSaida,
    Programado,
    /// Takes in the tables of another company's backup, and the program goes on. No menu of this edition offers it.
    Captura,
};

/// A function that lives in another folder. It may always be called: until it is filled in, as in a test that links one
/// area only, it does nothing and returns an empty value.
template <class TAssinatura>
class TPonte;

template <class TRetorno, class... TArgumentos>
class TPonte<TRetorno(TArgumentos...)> {
public:
    /// Explicit, so that a list of a `TNavegacao`'s members compiles only when it names every one.
    explicit TPonte() : funcao_([](TArgumentos...) { return TRetorno(); }) {}

    template <class TFuncao>
    requires(!std::same_as<TFuncao, TPonte> && std::is_invocable_r_v<TRetorno, TFuncao&, TArgumentos...>)
        TPonte(TFuncao funcao)
        : funcao_(std::move(funcao)) {}

    TRetorno operator()(TArgumentos... argumentos) const { return funcao_(std::forward<TArgumentos>(argumentos)...); }

private:
    std::function<TRetorno(TArgumentos...)> funcao_;
};

/// How one area reaches what lives in another, or above it. `PreencheNavegacao` of `app/` fills in every member at
/// start-up, and does not compile when one is left out, so callers need no test.
struct TNavegacao {
    // What core/ and db/ need of the folders that build on them.

    /// Writes a row of the activity log for the logged-in user.
    TPonte<void(const QString& operacao, const QString& detalhe)> GravaLog;
    /// Called, outside transactions, when a statement meets a missing table. True when it has created the table on
    /// that connection: the statement is then sent again.
    TPonte<bool(const QString& tabela, TConexao& conexao)> DeclaraTabelaAusente;
    /// Seed and sync `cfblob` and this workstation's `cfgrlblob`, which are declared empty.
    TPonte<void()> SincronizaChavesDaRede;
    TPonte<void()> SincronizaChavesDaMaquina;
    /// Stops the background timers, before the program closes, logs off or restores a backup.
    TPonte<void()> ParaTimers;
    /// Opens the help on the control of that name in the window in use: a help file, if the program folder or the
    /// download server has one, or else the user's guide. Either may be empty, for the default.
    TPonte<void(const QString& topico, const QString& arquivo)> AbreAjuda;
    /// True when the internet test was made and failed.
    TPonte<bool()> SemInternet;

    // Filled from tables/

    TPonte<void(const TAberturaTabela&)> AbrirTabelaPorNome;
    TPonte<void(const TAberturaEntrada&)> EditarTabela;
    TPonte<void(const TAberturaDocumento&)> AbrirDocumentoVinculado;

    // Filled from registry/

    /// A registry shows that name or offers to add it; with an empty one it shows its list. Returns the name that was
    /// saved, if any, which may not be the one that was offered.
    TPonte<QString(const TAberturaCadastro&)> EditarCliente;
    TPonte<QString(const TAberturaCadastro&)> EditarFornecedor;
    TPonte<QString(const TAberturaCadastro&)> EditarClientePotencial;
    TPonte<QString(const TAberturaCadastro&)> EditarFuncionario;
    TPonte<void()> EditarDentista;
    /// The client desk, opened on that client and open title. Returns the one chosen there, or else empty texts.
    TPonte<TClienteEscolhido(const QString& cliente, const QString& empresa, qint64 titulo)> VidaMostrar;
    /// As `VidaMostrar`, but a client in debt is released by the right that the activities have for it.
    TPonte<TClienteEscolhido(const QString& cliente, const QString& empresa)> EscolheClienteDaAtividade;
    /// The client desk on the prospects (`clipot`). Returns the trade name chosen, or else the empty text.
    TPonte<QString(const QString& nome)> EscolheClientePotencial;
    /// Returns the company chosen, without asking when there is only one; empty when the user gave up.
    TPonte<QString(const QString& proposta)> EscolheEmpresa;
    /// Runs the phone book and waits.
    TPonte<void()> AgendaDeTelefones;

    // Filled from finance/

    /// Where `AbrirDocumentoVinculado` leads for titles.
    TPonte<void(const TAberturaContas&)> AbrirContas;
    /// Issues a slip, payment book, invoice or receipt for those open receivables, and waits.
    TPonte<void(TDocumentoDeTitulos, const std::vector<qint64>& recnos)> EmiteDocumento;
    /// Runs the slip form, for printing only, on those rows of "recpag" or "hstconta".
    TPonte<void(const QString& tabela, const std::vector<qint64>& recnos)> ImprimeBoletos;
    /// Runs the payment-terms form, which posts titles whose document begins with the activity's number. False when the
    /// user left it without posting any.
    TPonte<bool(const TPagamentoDeAtividade&)> LancaPagamentoDeAtividade;
    /// Whether the seller has a commission on the money of that title in another one.
    TPonte<bool(const QString& vendedor, qint64 titulo)> TemOutraComissao;
    /// Shows the layout designer of the pre-printed payment book, or brings it forward. It is called from a modal
    /// window.
    TPonte<void()> AbreDefinicaoCarne;

    // Filled from activities/

    /// Shows the organizer, or refilters the open one, without waiting.
    TPonte<void(const TAberturaOrganizador&)> AbreOrganizador;
    /// Shows the visit agenda of the staff member with that full name, without waiting.
    TPonte<void(const QString& nome)> AgendaExecutar;
    /// Shows the activity statistics, without waiting.
    TPonte<void()> EstatisticaDeAtividades;
    /// Pops up, at the mouse pointer, the menu of the documents that a reference names.
    TPonte<void(const QString& referencia, const QString& empresa, QWidget* chamador)> VerificarModulos;

    // Filled from maintenance/

    /// Opens the e-mail composer on a report.
    TPonte<void(const TEmailRelatorio&)> CriarEmailUnico;
    /// Opens the e-mail composer on a typed message, and waits.
    TPonte<void(const TEmailDireto&)> CriarEmail;
    /// Runs the window of the label sheet's measures.
    TPonte<void()> ConfigurarEtiqueta;
    /// Runs the backup window, whose name is "BackupArq", and waits for it.
    TPonte<void(TModoBackup)> BackupGenerico;
};

inline TNavegacao Navegacao;

}  // namespace torvic
