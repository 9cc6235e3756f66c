#pragma once

#include <QString>
#include <map>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"

/// The arithmetic of an agreement's plan, in whole centavos.
namespace torvic {

/// The documents have two digits for a row's place.
inline constexpr int MaximoDeParcelas = 99;

struct TParcelaDoAcordo {
    TData Vencimento;
    TMoeda Valor;
    TMoeda ValorSemEncargos{};
    QString Cheque{};
    QString Banco{};
};

using TPlanoDoAcordo = std::vector<TParcelaDoAcordo>;

struct TPropostaDeAcordo {
    TMoeda Negociado;
    /// 0 for none.
    TMoeda Entrada{};
    TData DataEntrada{};
    /// Besides the down payment; at least one.
    int Parcelas = 1;
    TData PrimeiroVencimento{};
    /// Between instalments; 0 for the same day of every month.
    int Dias = 0;
};

/// The down payment, then equal instalments, of which the last takes the remainder.
TPlanoDoAcordo GeraPlano(const TPropostaDeAcordo& proposta);

/// Gives each row its share of the principal. When the plan adds up, the last takes the remainder.
void DescontaEncargos(TPlanoDoAcordo& plano, TMoeda principal, TMoeda negociado);

/// What somebody types over the plans that their terms propose, for as long as the terms change.
class TDigitadoNoPlano {
public:
    /// `proposto` with what was typed before. A cheque and its bank stay with their instalment, whether or not a down
    /// payment comes before them all. So does a date, wherever the same one is proposed for it. Values stay where all
    /// of them are proposed as before.
    TPlanoDoAcordo Propoe(TPlanoDoAcordo proposto, bool comEntrada);
    /// The plan last proposed, as it stands now.
    void Guarda(const TPlanoDoAcordo& plano);
    /// Whether this plan has the values proposed, where others had been typed.
    bool ValoresRefeitos(const TPlanoDoAcordo& plano) const;

private:
    TPlanoDoAcordo proposto_;
    bool comEntrada_ = false;
    /// By instalment. They outlast a plan that is shorter for a moment, as while "12" is being typed.
    std::map<qsizetype, std::pair<QString, QString>> cheques_;
    std::map<std::pair<qsizetype, TData>, TData> datas_;
    std::map<std::vector<TMoeda>, std::vector<TMoeda>> valores_;
};

TMoeda TotalDoPlano(const TPlanoDoAcordo& plano);

/// "02/04"
QString PosicaoNoPlano(qsizetype linha, qsizetype linhas);
/// "CO-02/04-00000001", for row 1 (from 0) of 4 of the agreement "-00000001".
QString DocumentoDaParcela(const QString& numero, qsizetype linha, qsizetype linhas);
/// The agreement's number in such a document.
inline QString NumeroDoAcordo(const QString& documento) {
    return documento.mid(8);
}
/// How the history of the agreement's titles, old and new, begins.
inline QString HistoricoDoAcordo(const QString& numero) {
    return "Parcelamento N." + numero;
}

}  // namespace torvic
