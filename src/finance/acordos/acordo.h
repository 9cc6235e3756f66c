#pragma once

#include "finance/acordos/plano.h"
#include "finance/cobranca/devedores.h"
#include "finance/titulos/titulo.h"

/// An agreement replaces some open receivables of a client by a plan of instalments. Nothing undoes one.
namespace torvic {

struct TTituloNegociavel {
    TTitulo Titulo;
    /// 0 for one that is not yet due.
    int Dias = 0;
    /// In whole centavos.
    TMoeda Valor;
    TMoeda Corrigido;

    /// Other titles stand on one of a pair, or of an apportionment by hand.
    bool PodeEntrar() const { return !Titulo.EmGrupoManual() || Titulo.NoGrupo("DT"); }
};

/// The company that a client who is late with nothing owes: the one in use, else his own, else whichever it is. That
/// of one who owes nothing is his own.
QString CredoraDe(const TFichaDevedor& cliente);

/// The client's open receivables of that company, the oldest first. Refuses a party that is no client.
std::vector<TTituloNegociavel> TitulosNegociaveis(const QString& cliente, const QString& empresa, TData hoje);

/// What the new titles are filed under.
struct TClassificacao {
    QString FormaPagamento;
    QString ClienteConta;
    QString CustoPrincipal;
    QString CustoSecundario;
};

/// Each from the firm's settings for slips, or else from the title, whose own company's bank account stays too.
TClassificacao ClassificacaoProposta(const TTitulo& titulo);

struct TAcordo {
    TFichaDevedor Cliente;
    QString Empresa;
    /// Those to be replaced.
    std::vector<TTituloNegociavel> Titulos{};
    TMoeda Negociado{};
    TPlanoDoAcordo Plano{};
    /// The plan's first row is a down payment.
    bool ComEntrada = false;
    QString FormaDaEntrada{};
    TClassificacao Classificacao{};

    TMoeda Principal() const;
    TMoeda Corrigido() const;
};

/// Whether the logged-in user may make agreements.
bool PodeParcelar();

/// Refuses a plan that cannot be worked out, with `TRecusa` on "negociado", "entrada", "dataentrada", "parcelas" or
/// "vencimento".
void ConfereProposta(const TPropostaDeAcordo& proposta, TMoeda principal, TData hoje);

/// Refuses an agreement that cannot be posted, with `TRecusa` on "titulos", "negociado", "plano", "formaentrada" or a
/// column of `recpag`.
void ConfereAcordo(const TAcordo& acordo, TData hoje);

/// The question to put before posting, which names the slips that the bank will go on holding, and a down payment that
/// counts as received.
QString PerguntaDoAcordo(const TAcordo& acordo, TData hoje);

struct TAcordoLancado {
    /// "-00000001"
    QString Numero;
    std::vector<TTitulo> Titulos;
};

/// Posts it, whole or not at all, and logs it. Refuses what `ConfereAcordo` does, and throws `TTituloMudou` when a
/// title is no longer as it was seen. A discount's release is the caller's to ask.
TAcordoLancado LancaAcordo(const TAcordo& acordo, TData hoje);

/// The `recno` of the new titles that the client is to pay by slip: not those for which he gave a cheque, nor a down
/// payment that he will bring in cash or the like.
std::vector<qint64> ParcelasComBoleto(const TAcordoLancado& lancado);

}  // namespace torvic
