#pragma once

#include <optional>
#include <span>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"
#include "finance/cobranca/ficha.h"
#include "platform/sql/sql.h"

/// Who owes what. The overdue titles are read once; filtering and ordering them then needs no database.
namespace torvic {

/// The condition of a receivable of `recpag` that is still to be collected, due or not.
TSql EmCobranca();

struct TTituloVencido {
    qint64 Recno = 0;
    QString Empresa;
    QString Documento;
    /// Of the slip, cheque or card.
    QString NumeroDocumento;
    QString FormaPagamento;
    TData Vencimento;
    /// Since the due date, days of grace included.
    int Dias = 0;
    /// Both in whole centavos, so that a total is the sum of what is shown.
    TMoeda Valor;
    TMoeda Corrigido;

    /// As its document or that of the slip, cheque or card.
    bool TemNumero(const QString& numero) const;
};

struct TTotalVencido {
    int Titulos = 0;
    int MaiorAtraso = 0;
    TMoeda Valor;
    TMoeda Corrigido;

    void Soma(const TTituloVencido& titulo);
};

struct TDevedor {
    TFichaDevedor Ficha;
    /// The oldest first.
    std::vector<TTituloVencido> Titulos;
    /// The earliest return agreed and not yet concluded.
    TDataHora Retorno;
    /// The names, and the CPF or CNPJ, as a search compares them.
    QString Nomes;
    QString Documento;
};

/// The parties of the open receivables due before `hoje` in the user's companies, by name; clients of one name stay
/// apart. Among them, with no title, are those who owe no more but still have a contact record to conclude, or an
/// agreement to pay, the client `emAtendimento`, and whoever has the name `procurado`.
std::vector<TDevedor> LeDevedores(TData hoje, const TFichaDevedor& emAtendimento = {}, const QString& procurado = {});

/// The same client as registered now, whose name or address may have been corrected since the list was read.
TFichaDevedor FichaAtual(const TFichaDevedor& ficha);

/// Reads `Retorno` again for all of them.
void LeRetornos(std::vector<TDevedor>& devedores);

enum class TOrdemDevedores { Nome, MaiorValor, MaiorAtraso, Retorno };

struct TFiltroDevedores {
    /// Words of the client's names, CPF or CNPJ, in any order; or the whole document or slip number of a title. First
    /// come those who have that title or that very name, and then those whose name begins with the text. Whoever has
    /// that name passes in any case, or another one with it within his own would be taken for him.
    QString Texto;
    /// Empty means all.
    QString Empresa;
    int AtrasoMinimo = 0;
    /// When set, only the clients to be called back on that day or earlier.
    TData RetornoAte;
    /// Passes in any case, with those of the titles that do.
    std::optional<TFichaDevedor> EmAtendimento = {};
    TOrdemDevedores Ordem = TOrdemDevedores::Nome;

    /// For a heading; empty when nothing is left out.
    QString Descricao() const;
};

/// A client with those of their titles that passed a filter. It points into the list that was filtered.
struct TDivida {
    const TDevedor* Devedor = nullptr;
    std::vector<const TTituloVencido*> Titulos;
    TTotalVencido Total;

    /// The company of the titles; empty when they are of several, and the firm answers for them.
    QString Credora() const;
};

/// A party with no title passes only a search or `RetornoAte`, and no filter on titles.
std::vector<TDivida> FiltraDevedores(const std::vector<TDevedor>& devedores, const TFiltroDevedores& filtro);

/// Moves one of the debts before that of the first of `seguintes` who is still there, or to the end, and returns it.
std::vector<TDivida>::iterator PoeAntesDe(std::vector<TDivida>& dividas, std::vector<TDivida>::iterator qual,
                                          std::span<const TDivida> seguintes);

/// Whether any of it was paid, corrected or given up since the list was read on `hoje`.
bool MudouDesdeALeitura(const TDivida& divida, TData hoje);

/// Whether a client has that very name, and the search for it found only others.
bool FaltaOProcurado(const std::vector<TDivida>& dividas, const QString& nome);

/// The same debts, of the same titles, as `devedores` now has them. What is no longer owed is left out.
std::vector<TDivida> ComoEstao(std::span<const TDivida> dividas, const std::vector<TDevedor>& devedores);

TTotalVencido TotalDasDividas(const std::vector<TDivida>& dividas);

}  // namespace torvic
