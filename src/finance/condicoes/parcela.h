#pragma once

#include <QHash>
#include <QStringList>
#include <optional>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/sql/sql.h"

/// One future title of the payment terms, and the rules of a single row.
namespace torvic {

struct TParcelaAPagar {
    QString Cliente;
    TData DataVencimento;
    TMoeda ValorPrevisto;
    /// What the card was charged, when the expected value is already net of its fee; otherwise 0.
    TMoeda ValorBruto;
    TData DataPagamento;
    TMoeda ValorReal;
    QString FormaPagamento;
    QString Documento;
    QString Conciliado = "NÃO";
    QString ClienteConta;
    /// Of the cheque or card.
    QString NumeroDocumento;
    QString Historico;
    QString CustoPrincipal;
    QString CustoSecundario;

    bool Paga() const { return !DataPagamento.Vazia(); }
    /// Pays it on its due date, less that percentage, which is from 0 to below 100.
    void Realiza(TMoeda desconto = 0);
    /// Takes its payment back.
    void Reabre();

    bool operator==(const TParcelaAPagar&) const = default;
};

using TParcelasAPagar = std::vector<TParcelaAPagar>;

TMoeda TotalPrevisto(const TParcelasAPagar& parcelas);

struct TFormaDePagamento {
    /// The card operator's fee, in per cent, and the days until it pays.
    TMoeda Administracao;
    int Dias = 0;
    QString ClienteConta;

    /// In whole centavos.
    TMoeda Liquido(TMoeda valor) const { return valor.Percentual(100 - std::max(Administracao, TMoeda()), 2); }
};

/// Takes the fee off rows that are paid in one form, so that in whole centavos they add up to what it leaves of their
/// sum.
class TLiquidos {
public:
    TMoeda Proximo(const TFormaDePagamento& forma, TMoeda bruto) {
        bruto_ += bruto;
        const TMoeda liquido = forma.Liquido(bruto_) - liquido_;
        liquido_ += liquido;
        return liquido;
    }

private:
    TMoeda bruto_, liquido_;
};

/// The payment forms, by `ChaveDoNome` of their names. An unknown one reads as having no fee.
using TFormasDePagamento = QHash<QString, TFormaDePagamento>;
/// Of those with one name, that company's.
TFormasDePagamento LeFormasDePagamento(const QString& empresa);

/// The rows of `conta` that take a sale's money. A new firm's "CAIXA" has no `ativavendas`.
inline const TSql ContasDeVenda = "tipo<>'I' and ativa<>'N' and coalesce(ativavendas,'')<>'N'";

/// The account that takes what is paid in that form; empty if the form has none, or the firm does not use them.
QString ContaVinculada(const QString& forma, const TFormasDePagamento& formas);
/// The account of a row that was to be paid in the form `anterior`: cash does not go to the account of the card that it
/// was to be, but to that of the other rows.
QString ContaSemAForma(const QString& conta, const QString& anterior, const TParcelaAPagar& modelo,
                       const TFormasDePagamento& formas);

/// A row of which a card keeps its fee, after another form was chosen for it: what the client pays stays, less the fee
/// of that one. A value that was typed with that form is by it already.
TParcelaAPagar ComATaxaDe(const TFormaDePagamento& forma, TParcelaAPagar parcela, bool valorDigitado);

/// A row added by hand beside those of a plan. Cash that is due counts as paid, which nobody has said of this one.
TParcelaAPagar ParcelaAvulsa(TParcelaAPagar modelo);
/// The terms that such a row was given were `antes`, and are now `agora`. What it still has of them follows. One that
/// was begun before they were chosen lacks their centre, and takes that and whatever else it lacks.
TParcelaAPagar ComOsTermos(TParcelaAPagar parcela, const TParcelaAPagar& antes, const TParcelaAPagar& agora);

/// The row as it is kept: cash that is due is paid, and a form's linked account replaces the row's. Throws
/// TRecusa.
TParcelaAPagar ConfereParcela(TParcelaAPagar parcela, const TFormasDePagamento& formas, TData hoje);
/// Whether its payment may be left from when it was cash, and due: since then it became a slip, or falls due later.
bool PagamentoIncerto(const TParcelaAPagar& antes, const TParcelaAPagar& parcela, TData hoje);

/// "AT-1-F03"
QString DocumentoDaPrestacao(const QString& numero, int prestacao);
/// For a row added by hand: the first instalment after `ultimoDocumento` that is not in use.
QString ProximoDocumento(const QString& numero, const QString& ultimoDocumento, const QStringList& emUso);

}  // namespace torvic
