#pragma once

#include <QStringList>
#include <algorithm>

#include "finance/boletos/conta/conta_bancaria.h"

namespace torvic {

/// What a return says about one title, in terms that are the same for every bank.
struct TOcorrenciaDeRetorno {
    /// As it was issued, without leading zeros.
    QString Numero;
    QString Codigo;
    QString Descricao;
    QStringList Motivos;
    /// The rows of `conta` whose slip it may be, the return's own first.
    std::vector<qint64> Contas;
    /// When there is none: "da carteira 26", for an entry of another account, convênio or carteira.
    QString OutroDono;
    /// That other owner is another account of the bank: its lot or its record says so.
    bool DeOutraConta = false;
    /// The record itself contradicts the number, which may then be another title's: by its check digit, or by one digit
    /// of the copy that our own remittances have in "seu número".
    bool DigitoErrado = false, CopiaDifere = false;
    /// The year that the number begins with, unless that copy shows the slip to be ours. Another year's slip may have
    /// the same number. 0 for none.
    int Ano = 0;
    QString Documento;
    /// The bank's code means a payment.
    bool Pagamento = false;
    /// Its code means that no money came, whatever amount it carries: an entry, a rejection, a change, a reversal.
    bool NuncaPaga = false;
    /// One of those: the money is announced and may still fail to come, as with a cheque that has not cleared.
    bool Pendente = false;
    /// Another: a payment that an earlier entry reported or announced was taken back.
    bool Estorno = false;
    /// The bank did not register the slip, so that nobody can pay it.
    bool Recusado = false;
    /// The bank has written it off without a payment, and nobody can pay it any more.
    bool Baixado = false;
    /// The slip is on its way to a notary, or was protested.
    bool Protesto = false;
    /// The due date to which the bank has changed it; empty if the entry tells of no such change.
    TData NovoVencimento;
    /// What the slip was issued for.
    TMoeda Valor;
    /// What the payer paid: with the interest, and before the bank's fee.
    TMoeda Recebido;
    /// The same, had the bank taken its fee the other way, where the entry does not show which. Another file with this
    /// payment may have been read so.
    TMoeda RecebidoTalvez;
    TMoeda Juros;
    TMoeda Tarifa;
    /// What the bank asked less than the slip's value, as somebody of the firm had told it to.
    TMoeda Desconto;
    /// How many payments of the same slip, day and amount the file has before this one: the payer paid twice. Those
    /// that only repeat others are counted apart.
    int IguaisAntes = 0;
    /// Neither is empty: each stands in for the other.
    TData Data;
    TData Credito;

    bool PodeSerDaConta(qint64 conta) const { return std::ranges::find(Contas, conta) != Contas.end(); }
    /// Whether a payment of that day and amount, of the same slip, is this one.
    bool EhPagamentoDe(TData data, TMoeda valor) const {
        return data == Data && (valor == Recebido || valor == RecebidoTalvez);
    }
    /// Whether `Documento` is that one, which went to the bank without its accents. A long one goes without its start
    /// too, and without the zeros that pad it.
    bool NomeiaDocumento(const QString& documento) const;
};

/// The whole file, for the rows of one account of the bank. Throws TErro for one that is cut or unreadable, or is not
/// of the first of them: another bank's, firm's, account's or convênio's.
std::vector<TOcorrenciaDeRetorno> LeRetorno(const QString& arquivo, const std::vector<TContaBancaria>& contas,
                                            TDataHora agora);

}  // namespace torvic
