#pragma once

#include <QMap>
#include <set>

#include "finance/titulos/titulo.h"
#include "support/banco.h"

/// The firm's book between two commands, and what must hold from one state of it to the next.
namespace torvic {

/// The day that the walk has come to.
inline TData HojeDoPasseio = HojeDoTeste;

/// The walk's payables go to these, and its commissions to the sellers. Any other payable is a bank's fee, or money
/// given back, which bears the name of its client.
inline const QStringList Fornecedores{"FORNEC", "GAMA"}, Vendedores{"ROSA", "RUI"};

/// Parties, accounts, centres and companies, in the database of `TTesteDeCobranca`.
void PreparaFirma();

/// A row that repeats the money of the title that it names.
bool RepresentaOutro(const TTitulo& titulo);
/// One of the titles that a split settled: its money is in the split's parts.
bool EhOrigemDeDivisao(const TTitulo& titulo);
QString NomeDe(const TTitulo& titulo);

/// What a client owes and what he has paid; for a supplier, what the firm does.
struct TPosicao {
    TMoeda Aberto;
    TMoeda Pago;

    bool operator==(const TPosicao&) const = default;
};

/// What a command says that it does to the parties' money, judging by what the clerk saw and typed.
struct TEfeito {
    /// The change of each party's position, by the name that he had before the command.
    QMap<QString, TPosicao> Posicoes;
    /// The ids of the paid titles that the command may delete under a right of its own.
    std::set<qint64> PagamentosProprios;
    /// The bank corrects payments, which needs no right. The return's report tells of it.
    bool PeloBanco = false;

    void Poe(const TTitulo& titulo, int sinal = 1);
    void Tira(const TTitulo& titulo) { Poe(titulo, -1); }
    /// The title goes, and comes back paid with `valor`; with 0, open.
    void Paga(TTitulo titulo, TMoeda valor);
};

struct TLivro {
    /// Present and archived, by id.
    std::map<qint64, TTitulo> Titulos;
    /// The ids of those in the history.
    std::set<qint64> Arquivados;
    /// The `recno` of each client, by name.
    QMap<QString, qint64> Clientes;
    /// The rows of the tables that the commands write, marks apart, and the remittances.
    QStringList Conteudo;
    QStringList Log;

    static TLivro Le();

    /// By its `id_titulo`; null for one that is not here.
    const TTitulo* Titulo(qint64 identidade) const;
    /// The title with the party and the due date that it has now, for a command that reads these anew.
    TTitulo ComAParteAtual(TTitulo visto) const;
};

/// One line for each thing that does not hold after a command. Without an effect, the command was refused.
QStringList Violacoes(const TLivro& antes, const TLivro& depois, const TEfeito* efeito);

/// One line for each thing that the program says of all the money, and the titles do not bear out.
QStringList TotaisQueDivergem(const TLivro& livro);

}  // namespace torvic
